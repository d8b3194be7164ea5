#pragma once

#include "data/records/gift.h"
#include "data/records/lottery.h"
#include "ui/costume/costume_icon.h"
#include "ui/popups/base_dialog.h"

/// One row of the reward list.
class FreeGiftPlate : public Component {
public:
    void SetData(std::string text) { giftText_->text = std::move(text); }
    /// Without a picture the row keeps only its text.
    void SetIcon(Ref<engine::Sprite> sprite);
    void SetIcon(BaseCostumeIcon::Chara chara, BaseCostumeIcon::Costume costume);
    void Bind(Fields& f) override;

private:
    Handle<Node> tConstumeIconContainer_;
    Handle<CostumeIconA> costumeIcon_;
    Handle<engine::Image> giftIcon_;
    Handle<engine::Text> giftText_;
};

/// Lists what the player has just received. A second `SetData` adds its rows after the first.
class GachaGiftWindow : public Orsol::UI::BaseDialog {
public:
    using Costumes = RefList<OrsolResponse::UserCostume>;
    using Items = RefList<OrsolResponse::LotGiftItem>;
    using ModelCostumes = RefList<OrsolResponse::GiftModelCostume>;

    static Handle<GachaGiftWindow> CreateWindow();

    void SetTitle(std::string text) { titleText->text = std::move(text); }
    void SetMessage(std::string text);
    void SetHeight(float height) { window->SetHeight(height); }
    /// An amount of 0 gets no row.
    void SetData(const Costumes& costumes, const Items& items, const ModelCostumes& modelCostumes, int freeGem,
                 int friendPoint, int gold);
    /// Every amount gets a row.
    void SetData(const Costumes& costumes, const Items& items, const ModelCostumes& modelCostumes,
                 const List<int>& freeGem, const List<int>& friendPoint, const List<int>& gold);

    void Bind(Fields& f) override;

private:
    Handle<FreeGiftPlate> AddRow(std::string text);
    void AddAmount(std::string_view name, int count, int iconId);

    Handle<Node> plateTemplate_, goContent_;
    Handle<engine::Text> message_;
};
