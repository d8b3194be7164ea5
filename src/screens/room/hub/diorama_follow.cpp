/*
 * Shows the followed players as a sortable, paged list, and opens the searches for a player or a
 * room. The list's panels read their records from followed_ by index, so each change to followed_
 * or its order is followed by a redraw of the list. The sort order is not kept in the component:
 * SortList reads it from the local save data whenever it runs. A tap on a panel and the search by
 * invitation id both end in UserSearch, which passes GetFollowList along as a callback so that the
 * list can be fetched anew.
 */
#include "screens/room/hub/diorama_follow.h"

#include "app/local_save_data.h"
#include "data/const.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/room/hub/list_windows.h"
#include "screens/room/user_info_window.h"
#include "screens/room/visit_dialogs.h"

ENGINE_COMPONENT(DioramaFollowUserPanel);
ENGINE_COMPONENT(DioramaFollow);

namespace {

using Priority = FollowListSortSettingWindow::Priority;

/// Dates are compared as the texts that they are.
bool ComesBefore(Priority priority, const FollowedUser& a, const FollowedUser& b) {
    // Each case sorts in descending order, with the latest or largest first. The comparison must
    // stay strict, as the standard sorts require. Comparing dates as texts gives the right order
    // only while their parts have a fixed width: "10" sorts above "09", but "9" would sort above
    // "10".
    switch (priority) {
        case Priority::FollowDate:
            return a->followDate > b->followDate;
        case Priority::LastUploadDate:
            return a->lastUploadDate > b->lastUploadDate;
        case Priority::IineCount:
            return a->totalIine > b->totalIine;
        default:
            return a->followerCount > b->followerCount;
    }
}

}  // namespace

void DioramaFollowUserPanel::Bind(Fields& f) {
    f("thumbnail", thumbnail_);
    f("userNameText", userNameText_);
    f("follwerCountText", follwerCountText_);
    f("likeCountText", likeCountText_);
    f("lastUploadDateText", lastUploadDateText_);
    f.Handler("OnClick", this, &DioramaFollowUserPanel::OnClick);
}

void DioramaFollowUserPanel::SetData(FollowedUser data) {
    panelData_ = data;
    ShowRoomThumbnail(data->texture, thumbnail_, true);
    userNameText_->text = data->userName;
    follwerCountText_->text = Format(Const::GoldTextFormat, data->followerCount);
    likeCountText_->text = Format(Const::GoldTextFormat, data->totalIine);
    lastUploadDateText_->text = data->lastUploadDate;
}

void DioramaFollowUserPanel::OnClick() {
    PlayOk();
    onClick(panelData_);
}

void DioramaFollow::Bind(Fields& f) {
    f("sortButtonText", sortButtonText_);
    f("followCountText", followCountText_);
    f("list", list_);
    f.Handler("OnClickSortButton", this, &DioramaFollow::OnClickSortButton);
    f.Handler("OnClickUserSearchButton", this, &DioramaFollow::OnClickUserSearchButton);
    f.Handler("OnClickRoomSearchButton", this, &DioramaFollow::OnClickRoomSearchButton);
}

void DioramaFollow::OnStart() {
    list_->FillWith<DioramaFollowUserPanel>(this, [this](auto& panel, int index) {
        panel.onClick = {this, [this](FollowedUser user) {
                             StartRoutine(UserSearch(user->invitationId));
                             PlayOk();
                         }};
        panel.SetData(followed_[index]);
    });
    // Nothing has been fetched yet, so this call only labels the sort button; the list is sorted
    // when the reply arrives.
    SortList();
    StartRoutine(GetFollowList());
}

Routine DioramaFollow::GetFollowList() {
    const Reply reply = co_await Request(NetworkAPI::GetFollowList);
    // After a failed request the previous list and count stay on screen.
    if (!reply) co_return;
    followCountText_->text = Format("{0}/{1}", reply->follow->count, reply->follow->max);
    followed_ = reply->follow->list;
    // The reply has the server's order, so it must be sorted before the panels are drawn from it.
    SortList();
    list_->Refresh(followed_.size());
}

void DioramaFollow::SortList() {
    static constexpr std::array kLabels{"フォロー日時", "投稿日時", "総イイネ数", "フォロワー数"};
    // The saved number serves both as the index of a label and as a Priority, so the labels must
    // keep the order of that enum. A number past the last label makes at() throw.
    const int priority = LocalDataManager::Load<LocalSaveData>()->FollowListSortPriority;
    sortButtonText_->text = kLabels.at(priority);
    // A stable sort leaves players with equal values in the order they already had, so they do not
    // swap places when the same order is applied again.
    if (followed_) std::ranges::stable_sort(followed_.Edit(), std::bind_front(ComesBefore, Priority(priority)));
}

void DioramaFollow::OnClickSortButton() {
    const auto saved = LocalDataManager::Load<LocalSaveData>();
    const auto choose = [this, saved](int priority) {
        // The choice is stored before SortList runs, because SortList takes the priority from the
        // save data and not from an argument.
        saved->FollowListSortPriority = priority;
        saved->Write();
        SortList();
        if (followed_) list_->Show(followed_.size());
    };
    FollowListSortSettingWindow::CreateWindow(saved->FollowListSortPriority, {this, choose})->Show();
    PlayOk();
}

void DioramaFollow::OnClickUserSearchButton() {
    IDSearchWindow::CreateWindow("ユーザ検索", "招待IDで検索して相手をフォローしましょう", "半角数字9文字を入力",
                                 {this, &DioramaFollow::UserSearch})
        ->Show();
    PlayOk();
}

void DioramaFollow::OnClickRoomSearchButton() {
    const auto search = [this](std::string id) { StartRoutine(RoomSearch(std::move(id))); };
    IDSearchWindow::CreateWindow("作品検索", "作品IDで検索して訪問しましょう", "半角数字を入力", {this, search})
        ->Show();
    PlayOk();
}

Routine DioramaFollow::UserSearch(std::string invitationId) {
    return ShowRoomUser(std::move(invitationId), {this, &DioramaFollow::GetFollowList});
}
