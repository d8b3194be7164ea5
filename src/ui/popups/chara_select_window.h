#pragma once

#include "data/records/player.h"
#include "engine/ui/layout_group.h"
#include "ui/costume/icons.h"
#include "ui/popups/base_dialog.h"

namespace Orsol::UI {

/// Base of the popups that pick one member from a grid of faces. Its layout is sized for one row, grows with more
/// as far as the screen allows, and then scrolls.
class MemberPicker : public BaseDialog {
public:
    /// 0 until a pick. It counts only when OK closed the popup.
    int SelectCharaId() const { return selectCharaId_; }
    void SetTitle(std::string title) { titleText->text = std::move(title); }
    void Bind(Fields& f) override;

protected:
    /// Makes the buttons Cancel and "決定", which waits for a pick.
    void CreateButtons(Action onOk = nullptr);
    void CreateCharaIcons(const RefList<OrsolResponse::UserChara>& charaList, bool ignorePossessionFlag);
    void SetWindowHeight(int iconCount);
    void SetCursor(const Handle<Node>& icon);
    void Pick(const Handle<Node>& icon, const OrsolResponse::UserChara& member);

    Handle<engine::Text> confirmText;
    Handle<engine::GridLayout> grid;

private:
    Handle<Node> goCursor_;
    int selectCharaId_ = 0;
};

class CharaSelectWindow : public MemberPicker {
public:
    /// With `ignorePossessionFlag`, members who are not owned can be picked too.
    static Handle<CharaSelectWindow> CreateWindow(const RefList<OrsolResponse::UserChara>& charaList, std::string title,
                                                  std::string messageText, std::string confirmText,
                                                  bool ignorePossessionFlag);
    void Bind(Fields& f) override;

private:
    Handle<engine::Text> messageText_;
};

/// For the member quests: only owned members can be picked.
class CharaQuestSelectWindow : public MemberPicker {
public:
    static Handle<CharaQuestSelectWindow> CreateWindow();
    void CreateCharaIcons(const RefList<OrsolResponse::UserChara>& charaList) {
        MemberPicker::CreateCharaIcons(charaList, false);
    }
};

}  // namespace Orsol::UI

/// Lists all of the player's members.
class MemberSelectWindow : public Orsol::UI::MemberPicker {
public:
    static Handle<MemberSelectWindow> CreateWindow();
    /// Makes the buttons and the faces; `CreateWindow` has done so.
    void CreateList();

private:
    void OnTapMemberIcon(Handle<Node> icon, int memberId);
};
