#pragma once

#include "screens/room/room_panel.h"
#include "ui/popups/base_dialog.h"

/// Base of the popups that show a posted room and fetch its file. All buttons but Cancel wait for the file.
class PostedRoomDialog : public Orsol::UI::BaseDialog {
public:
    void Bind(Fields& f) override;

protected:
    void Fetch(PostedRoom room);
    /// The visit goes on after the popup has closed.
    Orsol::UI::ButtonArgment VisitButton();

    PostedRoom metadata_;
    Bytes thumbnailBytes_;

private:
    void OnFinishedThumbnailDownload(const Bytes& bytes);
    void EnableButtons(bool enabled);

    Handle<DioramaRankingPanel> panel_;
    Handle<Node> goSubMessageText_;
};

class ConfirmDioramaRoomVistDialog : public PostedRoomDialog {
public:
    static Handle<ConfirmDioramaRoomVistDialog> CreateDialog(PostedRoom data);
    void Bind(Fields& f) override;

private:
    Handle<Text> messageText_;
};

/// One of the player's own posts: visit it, or copy it into the first empty slot.
class ConfirmDioramaRestorationDialog : public PostedRoomDialog {
public:
    static Handle<ConfirmDioramaRestorationDialog> CreateDialog(PostedRoom room,
                                                                Ref<OrsolResponse::DioramaProfile> profile);

private:
    void OnClickRestoreButton();

    Ref<OrsolResponse::DioramaProfile> profile_;
};

/// What a tap on a room's tile does, with its sound.
Callback<PostedRoom> VisitOffer();
/// Looks a room up by its id, and offers the visit or says that there is none.
Routine RoomSearch(std::string roomId);
