#pragma once

#include "data/records/home.h"
#include "engine/ui/ui.h"

namespace Orsol::UI {
class Pager;
class PageScrollRect;
}  // namespace Orsol::UI

/// The carousel of small banners. It turns by itself, and a tap leads to what the banner advertises.
class HomeBanner : public Component {
public:
    ENGINE_MEMBER_ENUM(Type, None, Gacha, Main, Event, Chara, Other, Exchange, New, CameBack)

    /// Milliseconds.
    int SwitchIntervalTime = 4000;

    /// Replaces the banners. Without any, the carousel is hidden.
    void Init(const RefList<OrsolResponse::HomeBanner>& banners);
    /// For the banners of a quest list, each of which opens its event.
    void Init(const RefList<OrsolResponse::QuestBunner>& banners);
    /// Placeholders, which lead nowhere.
    void Init(int count);
    void Destroy();
    void OnClickLeftButton();
    void OnClickRightButton();
    void Bind(Fields& f) override;

    /// `id` is the lottery or the event quest, where the type has one.
    static void Open(Type type, int id);

protected:
    void OnCreate() override;

private:
    /// Replaces the pages by so many empty ones.
    void CreatePages(int count);
    void Fill(Node& page, const OrsolResponse::HomeBanner& banner);
    void TurnPage();

    Handle<Orsol::UI::PageScrollRect> pageScrollRect_;
    Handle<Orsol::UI::Pager> pager_;
    Handle<Node> parentObject_;
    std::vector<Handle<Node>> objects_;
    engine::RoutineHandle timer_;
};

/// Large notices, one after another. The player can ask not to see one again, for as long as the server offers it.
class InfoBanner : public Component {
public:
    Action OnFinished;
    /// False shows the hidden notices too, and hides no more.
    bool IsShowToggle = true;
    bool ToggleDefaultValue = false;

    /// Takes the banner names and hides the popup.
    void SetData(std::vector<std::string> bannerNames);
    /// From the first notice. With none to show it ends at once.
    void Show();
    void Hide();
    void OnClicked();
    void Bind(Fields& f) override;

private:
    void UpdateData();
    void AddHiddenInfoBannerData(const std::string& bannerName) const;
    void RemoveHiddenInfoBannerData() const;

    Handle<Image> banner_;
    Handle<Toggle> toggle_;
    std::vector<std::string> bannerNames_;
    std::size_t index_ = 0;
};
