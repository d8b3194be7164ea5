#pragma once

#include "data/game_data.h"
#include "engine/ui/ui.h"
#include "stage/controller/abstract_touch_chara.h"

class ButtonSpriteSwap;
class DrawCanvasGroupAlpha;
class FooterButton;
class HeaderUI;
class HomeBanner;
class HomeBeginner;
class HomeHappyChara;
class HomeModelEvent;
class InfoBanner;

namespace Orsol::UI {
class BaseDialog;
}

/// The hub. Each visit asks the server for the home state, dresses the screen with it, and shows what is due on
/// arrival: the notices, then the popups, then the members' greeting. Its node also carries the `HomeModelEvent`.
class Home : public orsol::controller::AbstractTouchChara {
public:
    static constexpr int kMaxCharas = 3;

    /// The partner, then other owned members at random.
    static RefList<HomeCharaData> GetHomeChara();
    /// Whether one of these lottery groups is still new to the player.
    static bool ShowFooterGachaBadge(const std::vector<int>& lotGroupId);

    /// Dresses the screen and begins the arrival. Once a visit.
    void Decorate(const OrsolResponse::HomeData& home);
    void InputKey(const dvn::TouchEventData& desc) override;
    void HomeTapEvent(Ref<HomeCharaData> chara);

    void OnClickPresentButton();
    void OnClickNewsButton();
    void OnClickRaidButton();
    void OnClickInfoBannerButton();
    void OnClickChallengeButton();
    void OnClickVoteButton();
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine GetHome();
    void TakePlayer(const OrsolResponse& reply);
    void ShowButtons(const OrsolResponse::HomeData& home);
    void ShowVoteEntry();
    void QueueDialogs();
    Routine ShowNotices(std::vector<std::string> names);
    void ShowDialogs();
    void FinishArrival();

    /// False when the player has given up on an error.
    Task<bool> BeginEventStory(int id, std::string script);
    Routine BeginSuddenEvent(int charaId);
    Routine GetHappiGiftConnections(int charaId);

    Handle<Text> giftCountText_;
    Handle<Node> goRaidButton_, goChallengeButtonBadge_, goInfoBannerButton_, noticeRoot_;
    Handle<HeaderUI> headerUI_;
    Handle<FooterButton> footerButton_;
    Handle<HomeBanner> bannerUI_;
    Handle<ButtonSpriteSwap> challengeButtonSpriteSwap_;
    Handle<HomeHappyChara> homeHappyChara_;
    Handle<HomeBeginner> homeBeginner_;
    Handle<DrawCanvasGroupAlpha> voteDrawGroup_;
    Handle<HomeModelEvent> modelEvent_;
    Handle<InfoBanner> infoBanner_;
    std::vector<Handle<Orsol::UI::BaseDialog>> dialogs_;
    bool receivedBeginnerChallengesRewards_ = false;
    /// The date or sudden event that is being fetched.
    engine::RoutineHandle event_;
};
