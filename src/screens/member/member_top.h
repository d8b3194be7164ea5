#pragma once

#include "screens/member/member_list.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/page_scroll_rect.h"

/// Tells that members have presents waiting. The creators return it unshown.
class MemberPresentNoticeDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<MemberPresentNoticeDialog> CreatePresentNoticeDialog(const std::string& title, int count);
    static Handle<MemberPresentNoticeDialog> CreateBirthdayNoticeDialog(const std::string& title, int count);

    void Bind(Fields& f) override;

private:
    static Handle<MemberPresentNoticeDialog> CreateNotice(const std::string& title, const char* message, int count);

    Handle<Text> message_, message2_, message3_;
    Handle<Image> icon_;
    Ref<Sprite> presentIcon_, birthdayIcon_;
};

/// The scene MEMBERTOP: all members. Each ordinal begins a page, and goes on on the next where it does not fit.
class MemberTop : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void CreatePages();
    Routine GetMemberList();
    void SlideTitleIn();
    void OnPrevAction() { TurnPage(-1); }
    void OnNextAction() { TurnPage(1); }
    void TurnPage(int by);

    Handle<Orsol::UI::PageScrollRect> pageScrollRect_;
    Handle<Node> pageNode_;
    Handle<Image> ordinalTitleImage_;
    std::vector<Handle<MemberListGroup>> memberGroup_;
    int nowIndex_ = -1;
    /// Whose presents are waiting has yet to be told.
    bool hasNews_ = false;
};
