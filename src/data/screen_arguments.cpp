/*
 * Defines the static variables that carry choices and results between screens, grouped by topic.
 * Where a group has an `Init` here, it runs before the new values are written, since it overwrites
 * the group's earlier ones. Variables defined with `DEFINE_RESETTABLE` also return to their
 * initial value when `engine::ResetAll` runs.
 */
#include "data/screen_arguments.h"

#include "data/hand_over.h"
#include "data/records/login.h"

DEFINE_HAND_OVER(QuestArgments::questType, Const::QuestType::Main);
DEFINE_HAND_OVER(QuestArgments::eventType);
DEFINE_HAND_OVER(QuestArgments::questCharaId);
DEFINE_HAND_OVER(QuestArgments::selectQuestData);
DEFINE_HAND_OVER(QuestArgments::selectStageData);
DEFINE_HAND_OVER(QuestArgments::supporter);
DEFINE_HAND_OVER(QuestArgments::selectDeckId);
// `Init` leaves this one alone, so the number outlives a new quest selection; `engine::ResetAll`
// puts it back to 1.
DEFINE_RESETTABLE(QuestArgments::lastDeckId, 1);
DEFINE_HAND_OVER(QuestArgments::selectSortieTeamId);
DEFINE_HAND_OVER(QuestArgments::bannerList);
DEFINE_HAND_OVER(QuestArgments::bannerShortCutQuestType);

void QuestArgments::Init() {
    questType = Const::QuestType::Main;
    eventType = {};
    questCharaId = 0;
    selectQuestData = nullptr;
    selectStageData = nullptr;
    supporter = nullptr;
    selectDeckId = 0;
    selectSortieTeamId = Const::DeckTeamID::TeamA;
    bannerList = nullptr;
    bannerShortCutQuestType = Const::QuestType::None;
}

DEFINE_HAND_OVER(RaidSelectArgments::selectedType);

DEFINE_HAND_OVER(SpecificCostumeArgments::eventCostumes, kEmptyList);

// The macro names its reset hook after the line number, so two of these on one line would clash.
DEFINE_RESETTABLE(CommunicationArgments::script);
DEFINE_RESETTABLE(CommunicationArgments::isClear);
DEFINE_RESETTABLE(CommunicationArgments::happyGiftResult);
DEFINE_RESETTABLE(CommunicationArgments::charaBeforeHappyGift);
DEFINE_RESETTABLE(CommunicationArgments::getMemberPresentResult);

// Drops the results that went with the previous script, so new ones have to be set after this
// call.
void CommunicationArgments::Init(std::string nextScript) {
    script = std::move(nextScript);
    isClear = false;
    happyGiftResult = nullptr;
    charaBeforeHappyGift = nullptr;
    getMemberPresentResult = nullptr;
}

DEFINE_HAND_OVER(StoryArgments::listType);
DEFINE_HAND_OVER(StoryArgments::charaId);
DEFINE_HAND_OVER(StoryArgments::chapter);
DEFINE_HAND_OVER(StoryArgments::page);

// A caller that wants a certain character, chapter or page sets it afterwards.
void StoryArgments::Init() {
    listType = ListType::MainChapter;
    charaId = chapter = page = 0;
}

DEFINE_HAND_OVER(DeckMakeArgments::deckId);
DEFINE_HAND_OVER(DeckMakeArgments::changeCostumeIndex);
DEFINE_HAND_OVER(DeckMakeArgments::isNoticeSetMainCostume);
DEFINE_HAND_OVER(DeckMakeArgments::mode);
DEFINE_HAND_OVER(DeckMakeArgments::helplerSettingElement);

DEFINE_HAND_OVER(CostumePowerupArgments::powerupCostume);
DEFINE_HAND_OVER(CostumePowerupArgments::powerupMaterialCostumes);
DEFINE_HAND_OVER(CostumePowerupArgments::powerupMaterialItems);
DEFINE_HAND_OVER(CostumePowerupArgments::firstViewType);
DEFINE_HAND_OVER(CostumePowerupArgments::confirmPowerupResponse);
DEFINE_HAND_OVER(CostumePowerupArgments::powerupResponse);
DEFINE_RESETTABLE(CostumePowerupArgments::costumeListRequestPageUserCostumeId);
DEFINE_RESETTABLE(CostumePowerupArgments::itemListRequestPageItemId);
DEFINE_HAND_OVER(CostumePowerupArgments::isLevelUp);
DEFINE_HAND_OVER(CostumePowerupArgments::useGold);

// The macro repeats the expression inside its hook, so a reset makes a new record instead of
// bringing back the first one, which may have been changed since. Readers find a record here, not
// null, even before a login bonus is stored.
DEFINE_RESETTABLE(LoginBonusArgument::loginBonus, MakeRef<OrsolResponse::LoginBonus>());

DEFINE_HAND_OVER(GachaTopArgments::gachaId);
DEFINE_HAND_OVER(GachaTopArgments::groupId);
DEFINE_HAND_OVER(GachaTopArgments::tabType);
DEFINE_HAND_OVER(GachaTopArgments::isShowBoxDetail);

// Group, tab and box detail go back to their start, so that none carries over from the gacha shown
// before.
void GachaTopArgments::Init(int gacha) {
    gachaId = gacha;
    groupId = tabType = 0;
    isShowBoxDetail = false;
}

DEFINE_HAND_OVER(ExchangeItemArgments::scheduleId);

DEFINE_HAND_OVER(DioramaTopArgments::contentsType);

// Stays at `Daily` until a caller asks for another type.
DEFINE_HAND_OVER(ChallengeArgments::RequestChallengeType, ChallengeArgments::ChallengeType::Daily);
DEFINE_HAND_OVER(ChallengeArgments::RequestScheduleId);
