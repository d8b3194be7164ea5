#include "data/screen_arguments.h"

#include "data/records/login.h"
#include "data/resettable.h"

DEFINE_RESETTABLE(QuestArgments::questType, Const::QuestType::Main);
DEFINE_RESETTABLE(QuestArgments::eventType);
DEFINE_RESETTABLE(QuestArgments::questCharaId);
DEFINE_RESETTABLE(QuestArgments::selectQuestData);
DEFINE_RESETTABLE(QuestArgments::selectStageData);
DEFINE_RESETTABLE(QuestArgments::supporter);
DEFINE_RESETTABLE(QuestArgments::selectDeckId, 1);
DEFINE_RESETTABLE(QuestArgments::selectSortieTeamId);
DEFINE_RESETTABLE(QuestArgments::bannerList);
DEFINE_RESETTABLE(QuestArgments::bannerShortCutQuestType);

void QuestArgments::Init() {
    questType = Const::QuestType::Main;
    eventType = {};
    questCharaId = 0;
    selectQuestData = nullptr;
    selectStageData = nullptr;
    supporter = nullptr;
    selectSortieTeamId = Const::DeckTeamID::TeamA;
    bannerList = nullptr;
    bannerShortCutQuestType = Const::QuestType::None;
}

DEFINE_RESETTABLE(RaidSelectArgments::selectedType);

DEFINE_RESETTABLE(SpecificCostumeArgments::eventCostumes, kEmptyList);

DEFINE_RESETTABLE(CommunicationArgments::script);
DEFINE_RESETTABLE(CommunicationArgments::isClear);
DEFINE_RESETTABLE(CommunicationArgments::happyGiftResult);
DEFINE_RESETTABLE(CommunicationArgments::charaBeforeHappyGift);
DEFINE_RESETTABLE(CommunicationArgments::getMemberPresentResult);

void CommunicationArgments::Init(std::string nextScript) {
    script = std::move(nextScript);
    isClear = false;
    happyGiftResult = nullptr;
    charaBeforeHappyGift = nullptr;
    getMemberPresentResult = nullptr;
}

DEFINE_RESETTABLE(StoryArgments::listType);
DEFINE_RESETTABLE(StoryArgments::charaId);

void StoryArgments::Init() {
    listType = ListType::MainChapter;
    charaId = 0;
}

DEFINE_RESETTABLE(DeckMakeArgments::deckId);
DEFINE_RESETTABLE(DeckMakeArgments::changeCostumeIndex);
DEFINE_RESETTABLE(DeckMakeArgments::isNoticeSetMainCostume);
DEFINE_RESETTABLE(DeckMakeArgments::mode);
DEFINE_RESETTABLE(DeckMakeArgments::helplerSettingElement);

DEFINE_RESETTABLE(CostumePowerupArgments::powerupCostume);
DEFINE_RESETTABLE(CostumePowerupArgments::powerupMaterialCostumes);
DEFINE_RESETTABLE(CostumePowerupArgments::powerupMaterialItems);
DEFINE_RESETTABLE(CostumePowerupArgments::firstViewType);
DEFINE_RESETTABLE(CostumePowerupArgments::confirmPowerupResponse);
DEFINE_RESETTABLE(CostumePowerupArgments::powerupResponse);
DEFINE_RESETTABLE(CostumePowerupArgments::costumeListRequestPageUserCostumeId);
DEFINE_RESETTABLE(CostumePowerupArgments::itemListRequestPageItemId);
DEFINE_RESETTABLE(CostumePowerupArgments::isLevelUp);
DEFINE_RESETTABLE(CostumePowerupArgments::useGold);

DEFINE_RESETTABLE(LoginBonusArgument::loginBonus, MakeRef<OrsolResponse::LoginBonus>());

DEFINE_RESETTABLE(GachaTopArgments::gachaId);
DEFINE_RESETTABLE(GachaTopArgments::isShowBoxDetail);

void GachaTopArgments::Init() {
    gachaId = 0;
    isShowBoxDetail = false;
}

DEFINE_RESETTABLE(ExchangeItemArgments::scheduleId);

DEFINE_RESETTABLE(DioramaTopArgments::contentsType);

DEFINE_RESETTABLE(ChallengeArgments::RequestChallengeType, ChallengeArgments::ChallengeType::Daily);
DEFINE_RESETTABLE(ChallengeArgments::RequestScheduleId);
