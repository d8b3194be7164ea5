/*
 * Builds the paged list of members and the popups that greet the player there. On start it sorts
 * the members into pages, then requests the list; the reply hands each page the present campaigns
 * and decides which popups to show. Pages are filled only as they come into view, and the update
 * loop loads an ordinal's title once its page is filled. The page number outlives the scene in a
 * variable of this file, written on destruction and read on the next return.
 */
#include "screens/member/member_top.h"

#include "app/asset_pack_resources.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/levelup_bonus.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/gacha_gift_window.h"
#include "ui/widgets/view_rect_observer.h"

using Orsol::UI::BaseDialog;

ENGINE_COMPONENT(MemberPresentNoticeDialog);
ENGINE_COMPONENT(MemberTop);

namespace {

/// The page that was shown when the screen was last left.
int lastIndex = 0;
const engine::OnReset reset{[] { lastIndex = 0; }};

Handle<BaseDialog> PresentWindow(const OrsolResponse::ReceivedGift& gift) {
    const auto window = GachaGiftWindow::CreateWindow();
    window->SetTitle("プレゼント");
    window->SetData(gift.costumes, gift.items, nullptr, Total(gift.gem), 0, Total(gift.gold));
    return window;
}

}  // namespace

// Fills in all but the icon, which the two public creators take from the sprites bound to the
// template.
Handle<MemberPresentNoticeDialog> MemberPresentNoticeDialog::CreateNotice(const std::string& title, const char* message,
                                                                          int count) {
    const auto dialog = LoadTemplate<MemberPresentNoticeDialog>("Prefabs/MemberPresentNoticeDialog");
    dialog->Create(title, {Orsol::UI::ButtonArgment::Ok()});
    dialog->message_->text = message;
    dialog->message2_->text = "のメンバーをタッチして受け取ってください";
    dialog->message3_->text = Format("プレゼントを受け取れる残り人数：<color=red>{0}人</color>", count);
    return dialog;
}

Handle<MemberPresentNoticeDialog> MemberPresentNoticeDialog::CreatePresentNoticeDialog(const std::string& title,
                                                                                       int count) {
    const auto dialog = CreateNotice(title, "メンバーからプレゼントがあります！", count);
    dialog->icon_->sprite = dialog->presentIcon_;
    return dialog;
}

Handle<MemberPresentNoticeDialog> MemberPresentNoticeDialog::CreateBirthdayNoticeDialog(const std::string& title,
                                                                                        int count) {
    const auto dialog = CreateNotice(title, "誕生日を迎えたメンバーがいます！", count);
    dialog->icon_->sprite = dialog->birthdayIcon_;
    return dialog;
}

void MemberPresentNoticeDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("message", message_);
    f("message2", message2_);
    f("message3", message3_);
    f("icon", icon_);
    f("presentIcon", presentIcon_);
    f("birthdayIcon", birthdayIcon_);
}

void MemberTop::Bind(Fields& f) {
    f("pageScrollRect", pageScrollRect_);
    f("pageNode", pageNode_);
    f("ordinalTitleImage", ordinalTitleImage_);
    f.Handler("OnPrevAction", this, &MemberTop::OnPrevAction);
    f.Handler("OnNextAction", this, &MemberTop::OnNextAction);
}

void MemberTop::OnStart() {
    // After a present, fewer are left.
    const auto left = SceneControlHelper::GetPopBeforeSceneID();
    // The notices are due on a fresh entry or a return from a communication, not when the player
    // comes back from another screen.
    hasNews_ = left == Kp::SceneID::NON_SCENE || left == Kp::SceneID::COMMUNICATION;
    CreatePages();
    StartRoutine(GetMemberList());
}

void MemberTop::OnDestroy() { lastIndex = pageScrollRect_->hIndex; }

void MemberTop::CreatePages() {
    const int pageSize = pageNode_->Get<MemberListGroup>()->Size();
    auto charas = GameData::userCharaList.Copy();
    // The loop below opens a page whenever the ordinal changes, so members of one ordinal must
    // stand together. Sorting a copy leaves the order of the shared list alone.
    std::ranges::stable_sort(charas, {}, [](const auto& chara) { return std::pair(chara->ordinal, chara->charaId); });
    std::vector<RefList<OrsolResponse::UserChara>> pages;
    int startPage = 0;
    for (const auto& chara : charas) {
        // With six panels to a page, eight members of one ordinal give pages of six and two, and
        // the next ordinal opens a third.
        if (pages.empty() || pages.back().size() == pageSize || pages.back().back()->ordinal != chara->ordinal)
            pages.emplace_back();
        pages.back().push_back(chara);
        // The last favourite in sorted order wins; with none, the list opens on its first page.
        if (chara->favoriteFlag == 1) startPage = static_cast<int>(pages.size()) - 1;
    }
    // On a return, the page that was left takes precedence over the favourite's.
    if (SceneControlHelper::GetPopBeforeSceneID() != Kp::SceneID::NON_SCENE) startPage = lastIndex;

    for (const auto& members : pages) {
        const auto page = pageNode_->Clone(pageScrollRect_->content->GetNode());
        page->SetName(engine::ToString(members.front()->ordinal));
        page->SetActive(true);
        const auto group = memberGroup_.emplace_back(page->Get<MemberListGroup>());
        // Inactive panels are included, so that those not yet shown can also ask for a refresh
        // after a refusal.
        for (const auto& panel : page->GetAllInChildren<MemberListPanel>(engine::Inactive::Include))
            panel->onPresentRefused = {this, &MemberTop::GetMemberList};
        // The members are captured by value, as the observer can call this long after pages is
        // gone.
        const auto fill = [group, shown = members](bool visible) { group->PanelActive(visible, shown); };
        page->Add<ViewRectObserveComponent>()->Initialize(pageScrollRect_->GetRect(), {group, fill}, false);
    }
    // The clones need their places before the scroll rect is set up and jumps to one of them.
    engine::LayOutNow(pageScrollRect_->GetNode());
    pageScrollRect_->horizontalPages = static_cast<int>(pages.size());
    pageScrollRect_->Init();
    pageScrollRect_->JumpToPage(startPage);
}

Routine MemberTop::GetMemberList() {
    using Type = Const::MemberPresentCampaignType;
    const Reply reply = co_await Request(NetworkAPI::GetMemberList);
    if (!reply) co_return;
    const MemberCampaigns campaigns = reply->memberPresentCampaign;
    for (const auto& group : memberGroup_) group->UpdateData(campaigns);

    std::vector<Handle<BaseDialog>> popups;
    // Taken before Init resets the arguments, which keeps a later refresh from showing the same
    // present again.
    const auto received = CommunicationArgments::getMemberPresentResult;
    if (CommunicationArgments::isClear && received && received->gift) popups.push_back(PresentWindow(*received->gift));
    CommunicationArgments::Init();

    const auto first = [&](Type type) {
        return campaigns.Find([=](const auto& one) { return one->type == int(type); });
    };
    const auto birthday = first(Type::Birthday), present = first(Type::Normal);
    GameData::IsMemberCampaign = birthday || present;
    // Cleared by the first successful reply, so a refresh after a refused present doesn't repeat
    // the notices.
    const bool hasNews = std::exchange(hasNews_, false);
    if (hasNews && birthday)
        popups.push_back(MemberPresentNoticeDialog::CreateBirthdayNoticeDialog(birthday->title, birthday->count));
    if (hasNews && present)
        popups.push_back(MemberPresentNoticeDialog::CreatePresentNoticeDialog(present->title, present->count));
    co_await CharaUtil::ShowWindow(popups);
}

void MemberTop::OnUpdate() {
    const int index = pageScrollRect_->hIndex;
    // nowIndex_ starts at -1, so the first page counts as a change too. An unfilled page leaves it
    // untouched, and the next update tries again.
    if (index == nowIndex_ || index >= std::ssize(memberGroup_) || !memberGroup_[index]->IsInit()) return;
    nowIndex_ = index;
    AssetPackResources::GetOrdinalPanel(memberGroup_[index]->Ordinal(),
                                        PictureSlot::Request(ordinalTitleImage_, {this, [this] { SlideTitleIn(); }}));
}

void MemberTop::SlideTitleIn() { ordinalTitleImage_->GetComponent<engine::Tweener>()->Restart(); }

void MemberTop::TurnPage(int by) {
    PlayOk();
    const int pages = std::max(pageScrollRect_->horizontalPages, 1);
    // Wraps round at both ends: of five pages, back from 0 is (0 - 1 + 5) % 5 = 4, and on from 4
    // is 10 % 5 = 0. The minimum of one page avoids a division by zero.
    pageScrollRect_->MoveToPage((pageScrollRect_->hIndex + by + pages) % pages);
}
