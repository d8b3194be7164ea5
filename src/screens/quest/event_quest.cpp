/*
 * Shows an event's front page from a single reply and stages a costume on it. OnStart requests the
 * data, SetData stores it in eventInfo_ and fills the page from it, and the click handlers later
 * read the same record to open windows or push other scenes. currentDisplayCostumeIndex_ ties the
 * staged costume to the buttons that change it or show its details.
 */
#include "screens/quest/event_quest.h"

#include "app/asset_pack_resources.h"
#include "app/scene_control_helper.h"
#include "data/records/item.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/quest/event_windows.h"
#include "stage/dvn/dvn.h"

using Const::EventQuestType;
using Kp::SceneID;

namespace {

constexpr const char* kTopScript = "IncEventQuest/top";

// Decides whether the page shows its raid node; a type that is not listed here hides it.
bool HasRaids(EventQuestType type) {
    using enum EventQuestType;
    return type == Raid || type == ItemCollectionRaid || type == ItemCollectionRaidPointBonus ||
           type == UniqueRaidEvent;
}

}  // namespace

ENGINE_COMPONENT(EventQuestModelEvent);
ENGINE_COMPONENT(EventQuest);

void EventQuestModelEvent::OnStart() { dvn::Scripts().AddStartScript("IncEventQuest/init"); }

void EventQuestModelEvent::CharaLoad(int charaId, int costumeId, EventQuestType type) {
    ReplaceScript(kTopScript, dvn::Args(StagedMember::kChosenBank, charaId, costumeId, type));
}

void EventQuestModelEvent::MainCharaLoad(EventQuestType type) {
    auto arguments = StagedMember::Partner();
    // The type goes last, as in CharaLoad, because both run the same script. It is added by name
    // to the argument list that Partner() has already built.
    arguments.push_back(engine::EnumName(type));
    ReplaceScript(kTopScript, arguments);
}

void EventQuest::Bind(Fields& f) {
    f("eventPanel", eventPanel_);
    f("eventEndDate", eventEndDate_);
    f("endPlate", endPlate_);
    f("goRaid", goRaid_);
    f("goEventItem", goEventItem_);
    f("eventItemList", eventItemList_);
    f("eventItemIconPlate", eventItemIconPlate_);
    f("goPointPlate", goPointPlate_);
    f("possessionEventPoint", possessionEventPoint_);
    f("nextRewardEventPoint", nextRewardEventPoint_);
    f("goDisplayCostume", goDisplayCostume_);
    f("displayCostumeName", displayCostumeName_);
    f("displayCostumeRarityIcon", displayCostumeRarityIcon_);
    f("rarityIcons", rarityIcons_);
    f("goSpecificCostumeButton", goSpecificCostumeButton_);
    f("goChallengeButton", goChallengeButton_);
    f("gachaBanner", gachaBanner_);
    f("destinationButton", destinationButton_);
    f("destinationSceneName", destinationSceneName_);
    f("questButton", questButton_);
    f("modelEvent", modelEvent_);
    f.Handler("OnClickGachaBanner", this, &EventQuest::OnClickGachaBanner);
    f.Handler("OnClickEventDetailButton", this, &EventQuest::OnClickEventDetailButton);
    f.Handler("OnClickConfirmRewardButton", this, &EventQuest::OnClickConfirmRewardButton);
    f.Handler("OnClickQuestButton", this, &EventQuest::OnClickQuestButton);
    f.Handler("OnClickSceneTransitionButton", this, &EventQuest::OnClickSceneTransitionButton);
    f.Handler("OnClickSpecificCostumeButton", this, &EventQuest::OnClickSpecificCostumeButton);
    f.Handler("OnClickChangeDisplayCostume", this, &EventQuest::OnClickChangeDisplayCostume);
    f.Handler("OnClickCostumeInfoButton", this, &EventQuest::OnClickCostumeInfoButton);
    f.Handler("OnClickChallengeButton", this, &EventQuest::OnClickChallengeButton);
}

void EventQuest::OnStart() {
    const auto& quest = QuestArgments::selectQuestData;
    // With no quest selected, the request is sent with 0.
    StartRoutine(GetVozudEventInfo(quest ? quest->questId : 0));
}

Routine EventQuest::GetVozudEventInfo(int questId) {
    // The lambda holds questId by reference. That works because the parameter lives in the
    // routine's frame, which stays suspended here until the reply.
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetVozudEventInfo(questId, done); });
    // After a failed request eventInfo_ stays null, which is what the null checks in the click
    // handlers test for.
    if (reply) SetData(reply->vozudEventInfo);
}

void EventQuest::SetData(Ref<OrsolResponse::VozudEventInfo> info) {
    // Stored first, since Is, ShowItems, ShowPoints and SetDisplayModelInfo all read the record
    // from here.
    eventInfo_ = info;
    AssetPackResources::GetBanner(AssetPackResources::BannerType::Event, info->eventBannerId, eventPanel_);
    // An open event takes the first label whatever its main type. With isOpen at 0, an exchange
    // event is labelled by its exchange period instead, and a Normal one gets no word before 期間.
    const char* running = info->isOpen == 1             ? "開催"
                          : Is(MainEventType::Exchange) ? "交換"
                          : Is(MainEventType::Gacha)    ? "ガチャ"
                                                        : "";
    eventEndDate_->text = Format("{0}期間：{1} まで", running, info->endDate);
    ShowItems();
    ShowPoints();
    goSpecificCostumeButton_->SetActive(!info->eventCostumes.empty());
    destinationButton_->SetActive(info->mainEventId > 0);
    destinationSceneName_->text = Is(MainEventType::Gacha) ? "ガチャ" : "交換所";
    // The plate needs exactly 0 and the quest button exactly 1, so any other value would show no
    // plate and still keep the button disabled.
    endPlate_->SetActive(info->isOpen == 0);
    questButton_->interactable = info->isOpen == 1;
    goRaid_->SetActive(HasRaids(EventQuestType(info->eventType)));
    // The same field is more than a flag: OnClickChallengeButton passes its value on as the
    // schedule id.
    goChallengeButton_->SetActive(info->challangeExists != 0);
    gachaBanner_->SetActive(info->banner && info->banner->lotId > 0);
    SetDisplayModelInfo(-1);
}

void EventQuest::ShowItems() {
    const auto& items = eventInfo_->eventItems;
    goEventItem_->SetActive(!items.empty());
    // The number of slots is fixed by the bound list. With three slots and two items the third
    // slot is hidden; items beyond the last slot are not shown.
    for (int i = 0; i < std::ssize(eventItemList_); ++i) {
        const auto& slot = eventItemList_[i];
        slot->SetActive(i < items.size());
        if (i >= items.size()) continue;
        slot->SetData(items[i]->itemId, items[i]->icon, items[i]->count);
        slot->ShowCountText(items[i]->itemId > 0);
    }
    // The size is tested before items[2] is read. The plate swaps only for an exchange event with
    // exactly three items, the third having a real id.
    eventItemIconPlate_->SetSwapped(Is(MainEventType::Exchange) && items.size() == 3 && items[2]->itemId > 0);
}

void EventQuest::ShowPoints() {
    // Other types leave here with the point plate untouched, so it keeps the state it was bound
    // with.
    if (EventQuestType(eventInfo_->eventType) != EventQuestType::ItemCollectionRaidPointBonus) return;
    goPointPlate_->SetActive(true);
    possessionEventPoint_->text = Format("{0}ポイント", eventInfo_->eventPoints);
    // A next threshold below 1 means that there is none to show, hence the dashes.
    nextRewardEventPoint_->text =
        eventInfo_->nextEventPoints < 1 ? "---" : Format("{0}ポイント", eventInfo_->nextEventPoints);
}

void EventQuest::SetDisplayModelInfo(int index) {
    const auto& costumes = eventInfo_->displayCostumes;
    const auto type = EventQuestType(eventInfo_->eventType);
    // Without featured costumes the partner is staged, and the costume's name and rarity icon are
    // left as they are.
    if (costumes.empty()) return modelEvent_->MainCharaLoad(type);

    // The index is kept because the change button steps on from it and the info button looks up
    // the costume by it.
    currentDisplayCostumeIndex_ = index < 0 ? engine::Random::Range(0, costumes.size()) : index;
    const auto& costume = costumes[currentDisplayCostumeIndex_];
    goDisplayCostume_->SetActive(true);
    // Rarity counts from 1 and the icons from 0, so rarity 3 takes the icon at index 2.
    ShowSpriteAt(displayCostumeRarityIcon_, rarityIcons_, costume->rarity - 1);
    displayCostumeName_->text = Format("{0}\n{1}", costume->name, costume->charaName);
    modelEvent_->CharaLoad(costume->charaId, costume->costumeId, type);
}

void EventQuest::OnClickGachaBanner() {
    // This handler, like the others that pass arguments, pushes the scene first and sets them
    // afterwards, so the new scene must not read them before the handler is done.
    SceneControlHelper::PushScene(SceneID::GACHATOP);
    GachaTopArgments::Init(eventInfo_->banner->lotId);
}

void EventQuest::OnClickEventDetailButton() {
    if (!eventInfo_) return;
    const auto popup = EventDetailWindow::CreateWindow();
    popup->SetData(eventInfo_->eventDetailsImages);
    popup->Show();
}

void EventQuest::OnClickConfirmRewardButton() {
    if (!eventInfo_) return;
    const auto popup = EventPointRewardWindow::CreateWindow();
    popup->SetData(eventInfo_->eventPointRewards, eventInfo_->eventPoints);
    popup->Show();
}

void EventQuest::OnClickQuestButton() { PushWithOk(SceneID::QUESTSTAGESELECT); }

void EventQuest::OnClickSceneTransitionButton() {
    // mainEventId has two meanings: a lot id for a gacha event, and an exchange schedule id for
    // the rest. The choice here matches the label that SetData gave the button.
    const bool isGacha = Is(MainEventType::Gacha);
    PushWithOk(isGacha ? SceneID::GACHATOP : SceneID::EXCHANGEITEM);
    if (isGacha)
        GachaTopArgments::Init(eventInfo_->mainEventId);
    else
        ExchangeItemArgments::scheduleId = eventInfo_->mainEventId;
}

void EventQuest::OnClickSpecificCostumeButton() {
    if (!eventInfo_) return;
    PushWithOk(SceneID::SPECIFICCOSTUME);
    SpecificCostumeArgments::eventCostumes = eventInfo_->eventCostumes;
}

void EventQuest::OnClickChangeDisplayCostume() {
    // The check for an empty list also keeps the remainder below from dividing by zero.
    if (!eventInfo_ || eventInfo_->displayCostumes.empty()) return;
    // Steps round the list: with three costumes, index 2 is followed by 0.
    SetDisplayModelInfo((currentDisplayCostumeIndex_ + 1) % eventInfo_->displayCostumes.size());
    PlayOk();
}

void EventQuest::OnClickCostumeInfoButton() {
    PlayOk();
    if (!eventInfo_ || eventInfo_->displayCostumes.empty()) return;
    const auto& shown = eventInfo_->displayCostumes[currentDisplayCostumeIndex_];
    // The routine belongs to a member object, not a local, so what it works on is still there
    // after this handler returns.
    StartRoutine(maxParamCostumes_.GetMaxParamCostume(shown->costumeId, shown->charaId));
}

void EventQuest::OnClickChallengeButton() {
    if (!eventInfo_) return;
    PushWithOk(SceneID::CHALLENGE);
    // The type is set together with the id, so that the challenge scene takes the id as that of an
    // event schedule.
    ChallengeArgments::RequestChallengeType = ChallengeArgments::ChallengeType::Event;
    ChallengeArgments::RequestScheduleId = eventInfo_->challangeExists;
}
