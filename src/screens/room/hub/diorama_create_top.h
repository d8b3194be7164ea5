#pragma once

#include "app/diorama_setting_data.h"
#include "screens/room/diorama_storage.h"
#include "screens/room/room_panel.h"
#include "screens/room/slot_dialogs.h"

/// The hub's second tab: the player's slots and latest post.
class DioramaCreateTop : public Component {
public:
    /// Offers the automatic backup, if the editor has left one behind.
    void ShowContents();
    void Init(Ref<OrsolResponse::DioramaTop> response);
    void HideContents() { SetActive(false); }

    void Bind(Fields& f) override;

private:
    Routine OfferBackup(Ref<Diorama::DioramaSettingData> backup);
    void OnClickProfileButton();

    Handle<Text> latestRoonRankText_;
    Handle<DioramaRankingPanel> rankingPanel_;
    Handle<Diorama::DioramaStorage> dioramaStorage_;
    Handle<Node> goUnPostedLatestRomn_;
    Ref<OrsolResponse::DioramaTop> dioramaTopResponse_;
};

class ConfirmDioramaRestoreDialog : public Orsol::UI::BaseDialog {
public:
    /// "はい" is of type Yes, and "いいえ" of type No.
    static Handle<ConfirmDioramaRestoreDialog> CreateDialog(const Diorama::DioramaSettingData& record);
    void Bind(Fields& f) override;

private:
    Handle<Text> mainMessage_;
};

class DioramaRoomStorageAdditonDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<DioramaRoomStorageAdditonDialog> CreateWindow(int prev, int curr);
    void Bind(Fields& f) override;

private:
    Handle<Text> subText_;
};

class DioramaPostCompleteDialog : public SlotDialog {
public:
    /// The numbers are the posts left before and after, and the id that the room was given.
    static Handle<DioramaPostCompleteDialog> CreateDialog(Panel slotPanel, int prev, int curr, int productId);
    void Bind(Fields& f) override;

private:
    Handle<Text> postCountText_, productIdText_;
};
