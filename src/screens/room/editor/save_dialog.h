#pragma once

#include "ui/popups/base_dialog.h"

namespace Diorama {

class DioramaSlotPanel;
class Main;

/// The contest that a post takes part in; all 0 for a post without a member to vote for.
struct RoomVote {
    static RoomVote For(int voteCharaId);
    int groupId = 0, id = 0;
};

/// Names the open room, and saves or posts it.
class ConfirmDioramaSaveDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<ConfirmDioramaSaveDialog> CreateDialog(Handle<Main> main, std::string_view thumbnail);
    void Bind(Fields& f) override;

private:
    /// Goes on once the player has answered.
    Routine AskTitle();
    Routine OnClickSave();
    void OnClickPost();
    /// It goes on after the popup has closed.
    static Routine Post(Handle<Main> main, Handle<ConfirmDioramaSaveDialog> popup);

    Handle<Main> main_;
    Handle<DioramaSlotPanel> panel_;
    Handle<Node> ownPictureNote_;
    std::string title_;
};

}  // namespace Diorama
