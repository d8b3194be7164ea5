#pragma once

#include "data/const.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

/// Base of the two shop screens that refill a pool by an item or by a gem.
class ShopRecovery : public Component {
public:
    void Bind(Fields& f) override;

protected:
    explicit ShopRecovery(Const::ItemID item) : itemId_(static_cast<int>(item)) {}

    void OnStart() override { SetData(); }
    /// Each opens the flow, or says why it cannot.
    virtual void RecoverByItem(Action recovered) = 0;
    virtual void RecoverByGem(Action recovered) = 0;

private:
    void SetData();
    void OnItemUseButtonClicked();
    void OnGemUseButtonClicked();

    int itemId_;
    Handle<Image> itemIcon_;
    Handle<Text> itemText_, gemText_;
    Handle<Button> itemUseButton_;
};

class ShopAp : public ShopRecovery {
public:
    ShopAp() : ShopRecovery(Const::ItemID::APRecoveryItem) {}

protected:
    void RecoverByItem(Action recovered) override;
    void RecoverByGem(Action recovered) override;
};

class ShopBp : public ShopRecovery {
public:
    ShopBp() : ShopRecovery(Const::ItemID::BPRecoveryItem) {}

protected:
    void RecoverByItem(Action recovered) override;
    void RecoverByGem(Action recovered) override;
};
