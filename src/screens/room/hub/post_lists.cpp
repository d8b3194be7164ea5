/*
 * Drives three lists of posted rooms. The ranking and the player's posts are requested page by
 * page, as an offset and a count, while the profile is fetched whole and sorted here, so a new
 * order needs no request. Each list is filled through FillWithRooms first and shown after that.
 */
#include "screens/room/hub/post_lists.h"

#include "app/local_save_data.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/room/hub/list_windows.h"
#include "screens/room/visit_dialogs.h"

ENGINE_COMPONENT(DioramaRanking);
ENGINE_COMPONENT(DioramaPost);
ENGINE_COMPONENT(DioramaProfile);

void DioramaRanking::Bind(Fields& f) {
    f("pageControlScript", pageControlScript_);
    f("dailyRankingScript", daily_);
    f("weeklyRankingScript", weekly_);
    f("monthlyRankingScript", monthly_);
}

void DioramaRanking::OnStart() {
    pageControlScript_->SetOnPageChanged({this, &DioramaRanking::GetRanking});
    StartRoutine(GetRanking(0));
}

Routine DioramaRanking::GetRanking(int page) {
    // The bar shows a page only once it has arrived.
    pageControlScript_->CurrentPageIndex = shownPage_;
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::GetDioramaRanking(page * Length, Length, done); });
    // A failed request leaves the lists and the bar on the page shown before.
    if (!reply) co_return;
    const auto& ranking = *reply->dioramaRanking;
    pageControlScript_->CurrentPageIndex = shownPage_ = page;
    // One total serves all three rankings, because they share the bar. Page 2 starts at offset 12
    // in each of them.
    pageControlScript_->SetItemCount(ranking.maxCount, Length);
    for (const auto& [list, rooms] :
         {std::pair(daily_, ranking.daily), {weekly_, ranking.weekly}, {monthly_, ranking.monthly}}) {
        FillWithRooms(*list, rooms, true, VisitOffer());
        list->Show(rooms.size());
    }
}

void DioramaPost::OnStart() {
    // Later pages are requested by the list through this callback; the first is requested by hand
    // below.
    list_->fetchPage = {this, &DioramaPost::GetPost};
    StartRoutine(GetPost(0));
}

Routine DioramaPost::GetPost(int page) {
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::GetDioramaPost(page * MaxCountPerPage, MaxCountPerPage, done); });
    if (!reply) co_return;
    const auto& posts = *reply->dioramaPost;
    FillWithRooms(*list_, posts.post, false, VisitOffer());
    // The list gets the size of this page and the total separately: page 1 starts at offset 18 and
    // may hold fewer than 18 posts.
    list_->ShowFetched(page, posts.post.size(), posts.maxCount);
}

void DioramaProfile::Bind(Fields& f) {
    f("list", list_);
    f("sortButtonText", sortButtonText_);
    f.Handler("OnClickSortButton", this, &DioramaProfile::OnClickSortButton);
}

void DioramaProfile::OnStart() {
    // Without a profile this sets only the button's label, so the saved order is visible while the
    // request runs.
    ShowSorted();
    StartRoutine(GetProfileList());
}

Routine DioramaProfile::GetProfileList() {
    const Reply reply = co_await Request(NetworkAPI::GetProfileList);
    if (!reply) co_return;
    profile_ = reply->profile;
    ShowSorted();
}

void DioramaProfile::OnClickSortButton() {
    PlayOk();
    const auto saved = LocalDataManager::Load<LocalSaveData>();
    const auto choose = [this, saved](int priority) {
        // Saved before ShowSorted, which takes the order from the save data and not from an
        // argument.
        saved->ProfileListSortPriority = priority;
        saved->Write();
        ShowSorted();
    };
    ProfileListSortSettingWindow::CreateWindow(saved->ProfileListSortPriority, {this, choose})->Show();
}

void DioramaProfile::ShowSorted() {
    using Priority = ProfileListSortSettingWindow::Priority;
    // Any saved number other than that of IineCount sorts by date.
    const bool byLikes =
        Priority(LocalDataManager::Load<LocalSaveData>()->ProfileListSortPriority) == Priority::IineCount;
    sortButtonText_->text = byLikes ? "総イイネ数" : "投稿日時";
    if (!profile_) return;
    // The kept list itself is rearranged, and ties stay as the previous order left them: likes of
    // 5, 9, 5 become 9, 5, 5 with the two fives in their former sequence. The comparison must stay
    // strict, as the sort requires.
    if (profile_->list)
        std::ranges::stable_sort(profile_->list.Edit(), [=](const auto& a, const auto& b) {
            return byLikes ? a->iine > b->iine : a->date > b->date;
        });
    const auto offer = [this](PostedRoom room) {
        ConfirmDioramaRestorationDialog::CreateDialog(room, profile_)->Show();
    };
    FillWithRooms(*list_, profile_->list, false, {this, offer});
    list_->Show(profile_->list.size());
}
