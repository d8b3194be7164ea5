#pragma once

#include "ui/popups/base_dialog.h"
#include "ui/widgets/count_field.h"

/// What tells stamina (AP) from RP (BP) in the recovery windows.
struct RecoveryPool;

/// Chooses how many recovery items to use. Its opener sends the request when OK closes it.
class RecoveryItemWindow : public Orsol::UI::BaseDialog {
public:
    int UseItemCount() const { return countField_->Value(); }
    void Bind(Fields& f) override;

protected:
    /// OK is offered only while one more item fits under the pool's limit.
    void Init(const RecoveryPool& pool, int before);

private:
    Handle<Image> icon_;
    Handle<Text> itemCountText_, previewText_;
    Handle<CountField> countField_;
};

class ApRecoveryItemWindow : public RecoveryItemWindow {
public:
    static Handle<ApRecoveryItemWindow> CreateWindow(int currentAp);
};

class BpRecoveryItemWindow : public RecoveryItemWindow {
public:
    static Handle<BpRecoveryItemWindow> CreateWindow(int currentBp);
};

/// Chooses between items and a gem, and hands on to `ShopUtil`.
class RecoverySelectWindow : public Orsol::UI::BaseDialog {
public:
    void Bind(Fields& f) override;

protected:
    void Init(const RecoveryPool& pool, int itemCount, Action callback);

private:
    void OnItemUseButtonCliecke();
    void OnGemUseButtonCliecke();

    Handle<Image> itemIcon_;
    Handle<Text> itemText_, gemText_;
    Handle<Button> itemUseButton_, gemUseButton_;

    const RecoveryPool* pool_ = nullptr;
    Action callback_;
};

class ApRecoverySelectWindow : public RecoverySelectWindow {
public:
    static Handle<ApRecoverySelectWindow> CreateWindow(int itemCount, Action callback);
};

class BpRecoverySelectWindow : public RecoverySelectWindow {
public:
    static Handle<BpRecoverySelectWindow> CreateWindow(int itemCount);
};
