/*
 * Runs two kinds of banner: a carousel whose pages turn on a timer and open other scenes, and a
 * popup that steps through large notices. The carousel rebuilds its pages on each Init, stopping
 * the old timer first. The popup moves an index through its names, passes over those the player
 * has hidden and reports once the list is used up. Hidden names live in the local save data and
 * are dropped there when they are no longer offered.
 */
#include "screens/home/home_banner.h"

#include "app/asset_pack_resources.h"
#include "app/local_save_data.h"
#include "data/game_data.h"
#include "data/records/quest.h"
#include "data/screen_arguments.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/widgets/paging.h"
#include "ui/widgets/triggers.h"

using Const::QuestType;
using Kp::SceneID;

namespace {

bool Contains(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

void OpenMissions(QuestType type) {
    PushFromHome(SceneID::QUESTMISSIONSELECT);
    QuestArgments::Init();
    QuestArgments::bannerShortCutQuestType = type;
}

void OpenEvent(int questId) {
    // Until the player is far enough, the tap explains the condition and goes nowhere. This check
    // comes before the one for the id, so the event list is locked as well.
    if (GameData::userData->maxQuestId < Const::UnlockQuestEvent)
        return ShowLocked(Const::Name(static_cast<int>(QuestType::Event)),
                          Format("・メインミッション{0}章クリア", Const::UnlockQuestEvent));
    // Without a definite quest the tap opens the event list instead.
    if (questId < 1) return OpenMissions(QuestType::Event);
    PushFromHome(SceneID::EVENTQUEST);
    QuestArgments::Init();
    // A fresh record in which this code sets just the id; the other fields keep their defaults.
    QuestArgments::selectQuestData = MakeRef<OrsolResponse::Quest>();
    QuestArgments::selectQuestData->questId = questId;
    QuestArgments::questType = QuestType::Event;
}

}  // namespace

ENGINE_COMPONENT(HomeBanner);
ENGINE_COMPONENT(InfoBanner);

void HomeBanner::Bind(Fields& f) {
    f("pageScrollRect", pageScrollRect_);
    f("pager", pager_);
    f("parentObject", parentObject_);
    f("SwitchIntervalTime", SwitchIntervalTime);
    f.Handler("OnClickLeftButton", this, &HomeBanner::OnClickLeftButton);
    f.Handler("OnClickRightButton", this, &HomeBanner::OnClickRightButton);
}

void HomeBanner::OnCreate() {
    // Keeps the page marks in step however the page was changed, by timer, button or drag.
    pageScrollRect_->OnValueChanged = {this, [this](int page, int) { pager_->UpdateIndex(page); }};
    pageScrollRect_->OnEndScroll = {this, [this](int page, int) { pageScrollRect_->JumpToPage(page); }};
}

// The old timer and pages go first, or the timer would keep turning against the new page count. A
// count of 0 leaves the carousel hidden and empty.
void HomeBanner::CreatePages(int count) {
    Destroy();
    SetActive(count > 0);
    if (count < 1) return;
    // A single page can neither be dragged nor turned.
    pageScrollRect_->SetEnabled(count > 1);
    pageScrollRect_->horizontalPages = count;
    pageScrollRect_->Init();
    pageScrollRect_->JumpToPage(0);
    pager_->CreatePages(count);
    pager_->UpdateIndex(0);
    for (int i = 0; i < count; ++i)
        objects_.emplace_back(engine::Instantiate("Prefabs/Home/Banner", parentObject_))
            ->SetName(Format("Banner{0}", i));
    // The interval is in milliseconds and the timer takes seconds: 4000 becomes 4. It is read
    // here, so a later change takes effect with the next Init.
    if (count > 1) timer_ = engine::Every(SwitchIntervalTime / 1000.f, {this, &HomeBanner::TurnPage});
}

void HomeBanner::Init(const RefList<OrsolResponse::HomeBanner>& banners) {
    CreatePages(banners.size());
    for (int i = 0; i < banners.size(); ++i) Fill(*objects_[i], *banners[i]);
}

void HomeBanner::Init(int count) {
    CreatePages(count);
    for (const auto& page : objects_)
        PictureSlot::Set(page->Find("Picture")->Get<Image>(), Sprite::Named("home/banner_dummy"));
}

void HomeBanner::Init(const RefList<OrsolResponse::QuestBunner>& banners) {
    RefList<OrsolResponse::HomeBanner> events;
    // The fields are name, type and id in that order. A quest with id 12 becomes an event banner
    // whose tap calls Open with Event and 12.
    for (const auto& quest : banners) *events.AddNew() = {quest->name, static_cast<int>(Type::Event), quest->questId};
    Init(events);
}

void HomeBanner::Destroy() {
    timer_.Stop();
    // The list is emptied before its pages are destroyed, so calling this again does nothing.
    for (const auto& banner : std::exchange(objects_, {})) banner->Destroy();
}

void HomeBanner::Fill(Node& page, const OrsolResponse::HomeBanner& banner) {
    AssetPackResources::GetBanner(banner.name, page.Find("Picture")->Get<Image>());
    // Type 0 is None: the banner gets its picture but no tap trigger.
    if (banner.type > 0) {
        // Type and id are copied into the handler, since it outlives the banner record passed in.
        page.Add<ObservableTapTrigger>()->OnTapAsObservable().Add(
            {this, [type = static_cast<Type>(banner.type), id = banner.id](const PointerEvent&) { Open(type, id); }});
    }
}

void HomeBanner::TurnPage() {
    // Wraps from the last page to the first: with three pages, index 2 leads to 0. The timer
    // exists only with more than one page, so the divisor is not 0.
    pageScrollRect_->MoveToPage((pageScrollRect_->hIndex + 1) % pageScrollRect_->horizontalPages);
}

void HomeBanner::OnClickLeftButton() { pageScrollRect_->MoveToPage(pageScrollRect_->hIndex - 1); }
void HomeBanner::OnClickRightButton() { pageScrollRect_->MoveToPage(pageScrollRect_->hIndex + 1); }

// The three lottery types share one scene and differ by id. Numbers outside the enum match no case
// and do nothing, like None and Other.
void HomeBanner::Open(Type type, int id) {
    switch (type) {
        case Type::Gacha:
        case Type::New:
        case Type::CameBack:
            PushFromHome(SceneID::GACHATOP);
            GachaTopArgments::Init(id);
            return;
        case Type::Main:
            return OpenMissions(QuestType::Main);
        case Type::Event:
            return OpenEvent(id);
        case Type::Chara:
            return OpenMissions(QuestType::Chara);
        case Type::Exchange:
            return PushFromHome(SceneID::EXCHANGESHOP);
        case Type::None:
        case Type::Other:
            return;
    }
}

void InfoBanner::Bind(Fields& f) {
    f("banner", banner_);
    f("toggle", toggle_);
    f("ToggleDefaultValue", ToggleDefaultValue);
    f.Handler("OnClicked", this, &InfoBanner::OnClicked);
}

void InfoBanner::SetData(std::vector<std::string> bannerNames) {
    bannerNames_ = std::move(bannerNames);
    SetActive(false);
}

void InfoBanner::Show() {
    index_ = 0;
    SetActive(true);
    toggle_->SetActive(IsShowToggle);
    // Cleans the saved list before it is consulted, so a notice that was withdrawn and later
    // offered again is shown.
    RemoveHiddenInfoBannerData();
    UpdateData();
}

// Settles on the next notice from the current index. Of a, b and c with b hidden, a click on a
// moves to 1, skips b and shows c. With the toggle off, none is skipped.
void InfoBanner::UpdateData() {
    const auto& hidden = LocalDataManager::Get<LocalSaveData>()->HiddenInfoBanners;
    while (index_ < bannerNames_.size() && IsShowToggle && Contains(hidden, bannerNames_[index_])) ++index_;
    if (index_ >= bannerNames_.size()) return Hide();
    // Set afresh for each notice, so a tick given to one does not carry over to the next.
    toggle_->SetOn(IsShowToggle && ToggleDefaultValue);
    AssetPackResources::GetBanner(bannerNames_[index_], banner_);
}

void InfoBanner::Hide() {
    SetActive(false);
    OnFinished();
}

void InfoBanner::OnClicked() {
    // The tick belongs to the notice on screen, so it is saved before the index moves on.
    if (toggle_->IsOn()) AddHiddenInfoBannerData(bannerNames_.at(index_));
    ++index_;
    UpdateData();
}

void InfoBanner::AddHiddenInfoBannerData(const std::string& bannerName) const {
    const auto record = LocalDataManager::Load<LocalSaveData>();
    if (!Contains(record->HiddenInfoBanners, bannerName)) record->HiddenInfoBanners.push_back(bannerName);
    record->Write();
}

void InfoBanner::RemoveHiddenInfoBannerData() const {
    const auto record = LocalDataManager::Load<LocalSaveData>();
    // Names not in the current list count as withdrawn, so an empty list clears all saved ones.
    // The save is written only if something was removed.
    const auto isWithdrawn = [&](const std::string& name) { return !Contains(bannerNames_, name); };
    if (std::erase_if(record->HiddenInfoBanners, isWithdrawn) > 0) record->Write();
}
