#pragma once

#include "data/screen_arguments.h"
#include "screens/room/room_panel.h"

class DioramaCreateTop;
class NumCount;

/// The room hub: other players' rooms and the ways to all room screens, or else the create tab. It opens on the tab in
/// `DioramaTopArgments`.
class DioramaTop : public Component {
public:
    ENGINE_MEMBER_ENUM(ListViewType, Popularity, Newest)
    using ContentsType = DioramaTopArgments::ContentsType;

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine GetDioramaTop();
    void ShowContents(ContentsType type);
    void SetListData(ListViewType type);
    /// Each of the reply's reports is shown once.
    void ShowDialogs();

    void OnClickChallengeButton();
    void OnClickRandomUserVisitButton();
    void OnClickDioramaPostButton();
    void OnClickTwitterSearchButton();
    void OnClickRankingButton();
    void OnClickMakingButton();
    void OnClickShopButton();
    void OnClickFollowingButton();
    void OnClickRankingSwitchButton();
    void OnClickBackButton();

    Handle<NumCount> likeCount_, followerCount_;
    Handle<Text> rankingTitle_;
    Handle<PagedList> list_;
    Handle<Node> goDioramaTopContents_, goCreateLock_;
    Handle<DioramaCreateTop> createTopContentsSpript_;
    Handle<class ButtonSpriteSwap> createSpriteSwap_;
    Handle<Image> voteIcon_;

    Ref<OrsolResponse::DioramaTop> dioramaTopResponse_;
    PostedRooms dailyRanking_;
    ListViewType listViewType_ = ListViewType::Newest;
};
