/*
 * Runs the gacha screen, which shows either the list of a tab's groups or the panel of one gacha.
 * GetGachaTop fetches the catalogue into `gachaTopInfo_`, and SetGachaTop then chooses between the
 * two views; most other methods read that catalogue and need the fetch to have succeeded. The
 * chosen tab, group and gacha live in `GachaTopArgments`, so they outlast a new fetch. The panel
 * reports back through callbacks, either to change the costume on the stage or to have the
 * catalogue fetched again.
 */
#include "screens/gacha/gacha_top.h"

#include "app/asset_pack_resources.h"
#include "app/local_save_data.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/local_date_time.h"
#include "data/screen_arguments.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/gacha/gacha_contents.h"
#include "screens/gacha/gacha_member_change_window.h"
#include "screens/gacha/gacha_select_list_contents.h"
#include "ui/flows/costume_flows.h"
#include "ui/navigation/footer_button.h"
#include "ui/navigation/header_ui.h"

using namespace GachaCatalog;

ENGINE_COMPONENT(GachaTop);

namespace {

constexpr int kAtRandom = -1;
// The tab bar counts from 0, and its first tab stands for this type. `Top` has no tab.
constexpr int kFirstTab = int(GachaTop::GachaType::Special);

}  // namespace

void GachaTop::Bind(Fields& f) {
    f("selectListTemplate", selectListTemplate_);
    f("contentsTemplate", contentsTemplate_);
    f("goContentsBase", goContentsBase_);
    f("goDisplayModelInfo", goDisplayModelInfo_);
    f("goDisplayGacha", goDisplayGacha_);
    f("ChangeDisplayCostumeButton", changeDisplayCostumeButton_);
    f("costumeInfoButton", costumeInfoButton_);
    f("tabs", tabs_);
    f("displayCostumeName", displayCostumeName_);
    f("displayMemberName", displayMemberName_);
    f("displayCostumeRarityIcon", displayCostumeRarityIcon_);
    f("displayGachaBanner", displayGachaBanner_);
    f("rarityIcons", rarityIcons_);
    f("modelEvent", modelEvent_);
    f.Handler("OnClickTab", this, &GachaTop::OnClickTab);
    f.Handler("OnClickDisplayGachaButton", this, &GachaTop::OnClickDisplayGachaButton);
    f.Handler("OnClickChangeDisplayCostume", this, &GachaTop::OnClickChangeDisplayCostume);
    f.Handler("OnClickCostumeInfoButton", this, &GachaTop::OnClickCostumeInfoButton);
}

void GachaTop::OnStart() {
    HeaderUI::GetComponent()->onClickBackButton = {this, &GachaTop::OnClickBackButton};
    CostumeUtil::CheckAndShowCostumeOverAlertDialog();
    StartRoutine(GetGachaTop());
}

void GachaTop::UpdateGachaTop(int gachaId) {
    // GetGachaTop takes no id; it reads this one once the new catalogue has arrived.
    GachaTopArgments::gachaId = gachaId;
    StartRoutine(GetGachaTop());
}

Routine GachaTop::GetGachaTop() {
    // Held as a local, the guard spans both requests and is released on the early returns too.
    const NowLoading::Guard loading(NowLoading::Mode::Full);
    // Which gachas can be drawn, and how often, depends on the tickets that an interrupted play has left.
    const bool refreshed = co_await PlayGachaConnections();
    // A failure here ends the routine only while the scene is still loading. Later on, the
    // catalogue is requested all the same.
    if (!refreshed && SceneControlHelper::IsLoading()) co_return;
    const Reply reply = co_await Request(NetworkAPI::GetGachaTop);
    if (!reply) co_return;
    gachaTopInfo_ = reply->lotTop;
    // Must be set before SetGachaTop runs below, which compares it with today and would otherwise
    // start another fetch.
    listedOn_ = LocalDateTime::Today();

    // The ids are taken from the reply as it came, before the filter further down works on it.
    std::vector<int> groupIds;
    for (const auto& group : gachaTopInfo_->lotGroup) groupIds.push_back(group->id);
    UpdateGachaBadge(groupIds);
    FooterButton::GetComponent()->ShowGachaBadge(false);

    FilteringValidGacha(*gachaTopInfo_);
    EndTimeLimitIfDrawn(*gachaTopInfo_);
    // A tab chosen earlier wins, and 0 leaves the choice to the server. The tab has to be set
    // first, since SetGachaTop reads it to pick the groups and the recommendation.
    SetGachaType(GachaTopArgments::tabType ? GachaTopArgments::tabType : gachaTopInfo_->firstTab);
    // A gacha that the catalogue no longer has falls back to the list.
    SetGachaTop(CheckValidGacha(GachaTopArgments::gachaId) ? GachaTopArgments::gachaId : 0);
}

void GachaTop::UpdateGachaBadge(const std::vector<int>& lotGroupId) {
    const auto record = LocalDataManager::Load<LocalSaveData>();
    auto& seen = record->HiddenGachaGroupIds;
    // Saved ids 3 and 5 with listed groups 5 and 8 become 5 and 8: first the vanished ones go,
    // then the new ones are added without duplicates.
    std::erase_if(seen, [&](int id) { return std::ranges::count(lotGroupId, id) == 0; });
    for (const int id : lotGroupId)
        if (std::ranges::count(seen, id) == 0) seen.push_back(id);
    record->Write();
}

bool GachaTop::CheckValidGacha(int gachaId) const { return static_cast<bool>(GetGachaGroup(*gachaTopInfo_, gachaId)); }

void GachaTop::SetGachaType(int tabType) {
    GachaTopArgments::tabType = tabType;
    tabs_->Select(tabType - kFirstTab);
}

void GachaTop::SetGachaTop(int gachaId) {
    // Midnight has brought back the day's draws.
    if (listedOn_ != LocalDateTime::Today()) return UpdateGachaTop(gachaId);
    if (gachaId >= 1) return SetGachaContents(gachaId);
    SetGachaSelectListContents();
    ShowRecommendation(Recommend(*gachaTopInfo_, GachaTopArgments::tabType));
}

void GachaTop::SetGachaSelectListContents() {
    isGachaTop_ = true;
    GachaTopArgments::gachaId = 0;
    // The box that was asked for is gone, and the next panel may be of another kind.
    GachaTopArgments::isShowBoxDetail = false;
    goDisplayModelInfo_->SetActive(false);
    modelEvent_->StartTopScript();

    // List and panel share this parent, so whichever was there has to go first.
    goContentsBase_->DestroyChildren();
    const auto list = selectListTemplate_->Instantiate(goContentsBase_)->Get<GachaSelectListContents>();
    list->onPlateTapped = {this, &GachaTop::OnTapSelectListPlate};
    // The group id has not been cleared with the gacha id, so coming back from a panel opens the
    // list at the group just left.
    list->CreateContents(GroupsFor(*gachaTopInfo_, GachaTopArgments::tabType), GachaTopArgments::groupId,
                         gachaTopInfo_->lotParamDictionary);
}

void GachaTop::ShowRecommendation(int gachaId) {
    // An id without a valid gacha gives null, which hides the button that would open it.
    const Gacha gacha = CheckValidGacha(gachaId) ? FindGacha(gachaTopInfo_->lotParamDictionary, gachaId) : nullptr;
    goDisplayGacha_->SetActive(static_cast<bool>(gacha));
    displayGachaId_ = gachaId;
    if (gacha)
        AssetPackResources::GetBanner(AssetPackResources::BannerType::Gacha, gacha->bannerId, displayGachaBanner_);
}

void GachaTop::SetGachaContents(int gachaId) {
    const int tabType = GachaTopArgments::tabType;
    const Group group = GetGachaGroup(*gachaTopInfo_, gachaId, GachaTopArgments::groupId, tabType);
    // The panel's page is the gacha's place in its group: 12 among 11, 12 and 13 gives page 1. The
    // gacha must belong to a group of the catalogue, as `group` is used unchecked.
    const int page = static_cast<int>(std::ranges::find(group->lotIds, gachaId) - group->lotIds.begin());
    isGachaTop_ = false;
    // Groups without characters start with a random costume, the others with the first one of the
    // gacha.
    isDispRandom_ = group->charaIds.empty();
    GachaTopArgments::groupId = group->id;
    // The group may sit under another tab than the current one. The tab follows it, so that going
    // back leads to the list which holds the group.
    if (const auto tab = TabOfGroup(*gachaTopInfo_, group->id, tabType)) SetGachaType(tab->tabType);
    goDisplayGacha_->SetActive(false);

    goContentsBase_->DestroyChildren();
    const auto panel = contentsTemplate_->Instantiate(goContentsBase_)->Get<GachaContents>();
    // Both callbacks are in place before the panel is filled, so that nothing it reports meanwhile
    // is lost.
    panel->onChangeGacha = {this, &GachaTop::OnChangeGacha};
    panel->onOutOfDate = {this, &GachaTop::UpdateGachaTop};
    panel->CreateContents(group, gachaTopInfo_->lotParamDictionary, page);
}

void GachaTop::OnTapSelectListPlate(Group group) {
    PlayOk();
    GachaTopArgments::groupId = group->id;
    // Without characters there is no member to choose, so the group's first gacha opens directly.
    if (group->charaIds.empty()) return SetGachaTop(group->lotIds[0]);
    const auto picker = GachaMemberChangeWindow::CreateWindow();
    picker->CreateList(*group, 0, gachaTopInfo_->lotParamDictionary);
    // The picker's page is an index into `lotIds`. The group is captured by value because the
    // choice comes after this method has returned.
    picker->memberSelectAction = {this, [this, group](int page) { SetGachaTop(group->lotIds[page]); }};
    picker->Show();
}

void GachaTop::OnChangeGacha(Gacha gacha) { SetDisplayModelInfo(std::move(gacha), isDispRandom_ ? kAtRandom : 0); }

void GachaTop::SetDisplayModelInfo(Gacha gacha, int index) {
    // Stored first, because `costumes` below refers into `displayed_`. The parameter is a copy, so
    // a caller may pass `displayed_` itself.
    displayed_ = std::move(gacha);
    const auto& costumes = displayed_->lotDisplayCostumes;
    goDisplayModelInfo_->SetActive(!costumes.empty());
    // With nothing to show, the index and the script on the stage stay as they were.
    if (costumes.empty()) return;

    currentDisplayCostumeIndex_ = index < 0 ? engine::Random::Range(0, costumes.size()) : index;
    const auto& costume = costumes[currentDisplayCostumeIndex_];
    const bool isBox = GachaContentsBase::IsBox(*displayed_);
    costumeInfoButton_->SetActive(!isBox);
    displayCostumeRarityIcon_->SetActive(!isBox);
    changeDisplayCostumeButton_->SetActive(costumes.size() > 1);
    // Rarities count from 1 and the icons from 0, so rarity 3 takes icon 2.
    ShowSpriteAt(displayCostumeRarityIcon_, rarityIcons_, costume->rarity - 1);
    displayCostumeName_->text = costume->name;
    displayMemberName_->text = costume->charaName;
    modelEvent_->StartDetailScript(costume->charaId, costume->costumeId);
}

void GachaTop::OnClickTab(int index) {
    PlayOk();
    // After an error the tabs are the way to ask again.
    if (!gachaTopInfo_) return UpdateGachaTop(0);
    SetGachaType(kFirstTab + index);
    GachaTopArgments::groupId = 0;
    SetGachaTop(0);
}

void GachaTop::OnClickDisplayGachaButton() {
    PlayOk();
    // The recommended gacha need not be in the group visited last, so that group is forgotten.
    GachaTopArgments::groupId = 0;
    SetGachaTop(displayGachaId_);
}

void GachaTop::OnClickChangeDisplayCostume() {
    PlayOk();
    // Wraps round: with three costumes, index 2 leads to (2 + 1) % 3 = 0. The list cannot be empty
    // here, as the button is only active for more than one costume.
    SetDisplayModelInfo(displayed_, (currentDisplayCostumeIndex_ + 1) % displayed_->lotDisplayCostumes.size());
}

Routine GachaTop::OnClickCostumeInfoButton() {
    PlayOk();
    const auto& costume = displayed_->lotDisplayCostumes[currentDisplayCostumeIndex_];
    return maxParamCostumes_.GetMaxParamCostume(costume->costumeId, costume->charaId);
}

// Goes back one level at a time, from the panel to the list and from the list out of the scene.
// While the header is blocked, the tap has no effect and makes no sound.
void GachaTop::OnClickBackButton() {
    if (HeaderUI::GetComponent()->IsBlock()) return;
    if (isGachaTop_)
        SceneControlHelper::PopScene();
    else
        SetGachaTop(0);
    orsol::SoundHelper::PlaySe(orsol::SoundHelper::SeID::Back);
}
