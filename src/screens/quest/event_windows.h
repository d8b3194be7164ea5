/*
 * Two popups for an event and the row that one of them repeats. The first turns through pictures:
 * both arrow handlers go through TurnTo, and the page they start from is read from the scroll
 * rect, as no page number is kept here. The second lists point rewards against the player's
 * points. Both are made by a static CreateWindow and filled by a separate SetData.
 */
#pragma once

#include "data/records/event.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/page_scroll_rect.h"

/// An event's description, one picture a page.
class EventDetailWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<EventDetailWindow> CreateWindow();

    void SetData(const std::vector<std::string>& bannerNames);
    // With hIndex 2 this asks for page 1.
    void OnClickPrevArrow() { TurnTo(pageScrollRect_->hIndex - 1); }
    void OnClickNextArrow() { TurnTo(pageScrollRect_->hIndex + 1); }

    void Bind(Fields& f) override;

private:
    void TurnTo(int page);
    /// Shows the dot and the arrows of the view's page.
    void SetPage();

    Handle<Orsol::UI::PageScrollRect> pageScrollRect_;
    Handle<Node> goList_, pageTemplate_, goPrevButton_, goNextButton_;
    std::vector<Handle<Toggle>> toggles_;
};

class EventPointRewardListPlate : public Component {
public:
    void SetData(const OrsolResponse::VozudEventPointReward& reward, int currentPoints);
    void Bind(Fields& f) override;

private:
    void ShowCostume(const Ref<OrsolResponse::UserCostume>& costume);

    Handle<Text> necessaryEventPoint_, rewardItemName_, rewardItemCount_;
    Handle<Node> goAchieveBadge_;
    Handle<Image> itemIcon_;
};

class EventPointRewardWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<EventPointRewardWindow> CreateWindow();

    void SetData(const RefList<OrsolResponse::VozudEventPointReward>& rewards, int currentPoints);
    void Bind(Fields& f) override;

private:
    Handle<Node> plateTemplate_, goContent_;
    Handle<Text> possessionEventPoint_;
};
