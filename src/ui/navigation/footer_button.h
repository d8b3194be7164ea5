#pragma once

#include "ui/widgets/button_effects.h"
#include "ui/widgets/sliding_bar.h"

/// The bar across the bottom of the main screens, with a button for each main scene.
class FooterButton : public SlidingBar {
public:
    ENGINE_MEMBER_ENUM(MainScene, Home, Quest, Member, CostumeSet, CostumePowerup, Gacha, Diorama)

    /// The scene's footer; empty when it has none.
    static Handle<FooterButton> GetComponent();
    /// Slide it out of view and back; nothing happens without one.
    static void Hide();
    static void Show();
    /// The time left of the time-limited gacha as rich text; empty once it is over.
    static std::string LimitCountDown(bool isBackWhite);

    void SwapSprite(MainScene scene);
    /// Locks the room button while the player's rank is too low.
    void UpdateDioramaCondition();
    /// Later footers remember it.
    void ShowGachaBadge(bool isShow);
    void OnClick(MainScene scene);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void UpdateGachaTimeLimit();

    /// By `MainScene`.
    std::vector<Handle<ButtonSpriteSwap>> swaps_;
    Handle<Node> goPowerupCampaignMark_, goMemberCampaignMark_, goGerillaQuestBadge_, goGachaBadge_, goDioramaLock_;
    Handle<ButtonSpriteSwap> gachaTimeLimitSwap_;
    Handle<Text> gachaTimeLimitText_;
    std::optional<MainScene> selected_;
};

/// In a layout, an empty text stands for none.
inline bool ParseField(std::string_view text, std::optional<FooterButton::MainScene>& scene) {
    return text.empty() || engine::ParseField(text, scene.emplace());
}
