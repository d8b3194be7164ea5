/*
 * Shows a list of players, page by page, from two lists: the one the caller gave and the sorted
 * one that the rows index into. New data and a newly chosen order both end in `UpdateList`, which
 * sorts again, fills the rows, picks the page and then reports the sorted list. The order itself
 * is kept in `GameData`, not here.
 */
#include "screens/social/friend_list_contents.h"

#include "data/friend_util.h"
#include "data/game_data.h"
#include "screens/social/friend_sort_window.h"
#include "ui/flows/popup_flows.h"

ENGINE_COMPONENT(FriendListPanel);
ENGINE_COMPONENT(FriendListContents);

void FriendListPanel::Bind(Fields& f) {
    f("costumeIcon", costumeIcon_);
    f("friendMark", friendMark_);
    f("userRank", userRank_);
    f("userName", userName_);
    f("lastPlayTimeText", lastPlayTimeText_);
    f.Handler("OnDetailButtonClicked", this, &FriendListPanel::OnDetailButtonClicked);
}

void FriendListPanel::SetData(Ref<OrsolResponse::Friend> player) {
    friend_ = player;
    costumeIcon_->SetData(player->userChara, player->userCostume, true);
    friendMark_->SetActive(player->friendFlag == 1);
    userRank_->text = engine::ToString(player->rank);
    userName_->text = player->name;
    lastPlayTimeText_->text = Format("最終プレイ:{0}", player->lastPlayTime);
}

void FriendListContents::Bind(Fields& f) {
    f("list", list_);
    f("goNoFriends", goNoFriends_);
    f("haveCountText", haveCountText_);
    f("maxCountText", maxCountText_);
    f.Handler("OnClickSortButton", this, &FriendListContents::OnClickSortButton);
}

void FriendListContents::SetData(RefList<OrsolResponse::Friend> players, int maximum) {
    srcFriendData_ = std::move(players);
    goNoFriends_->SetActive(srcFriendData_.empty());
    haveCountText_->text = engine::ToString(srcFriendData_.size());
    maxCountText_->text = engine::ToString(maximum);
    // Keeps the player on the same page when the data changes, whereas a new sort order starts
    // again at page 0.
    UpdateList(list_->Page());
}

void FriendListContents::UpdateList(int page) {
    sortedFriendData_ = FriendUtil::SortFriendList(srcFriendData_, GameData::friendSortArgments);
    list_->FillWith<FriendListPanel>(this, [this](FriendListPanel& panel, int index) {
        // The row takes the callback as it is when the row is filled, so `onFriendSelected` has to
        // be set before `SetData`.
        panel.onTapped = onFriendSelected;
        panel.SetData(sortedFriendData_[index]);
    });
    // `Show` takes a row, not a page: page 2 with 10 rows a page starts at index 20.
    list_->Show(sortedFriendData_.size(), page * list_->PageSize());
    onUpdateList(sortedFriendData_);
}

void FriendListContents::OnClickSortButton() {
    if (!sortedFriendData_) return;
    // `UpdateList` reads the order back from `GameData`, so this has to run before it.
    const auto store = [](const FriendSortArgments& chosen) { GameData::friendSortArgments = chosen; };
    ShowThen(FriendSortWindow::CreateWindow(GameData::friendSortArgments, {this, store}),
             {this, [this] { UpdateList(0); }});
}
