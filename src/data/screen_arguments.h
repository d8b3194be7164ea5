#pragma once

#include "data/battle_kinds.h"
#include "data/const.h"
#include "data/records/reply.h"

/// What one screen leaves for the next. All of it outlasts scene changes, and Back restores most of it (`hand_over.h`).

struct QuestArgments {
    static Const::QuestType questType;
    static Const::EventQuestType eventType;
    /// The member whose missions are listed, else 0.
    static int questCharaId;
    static Ref<OrsolResponse::Quest> selectQuestData;
    static Ref<OrsolResponse::QuestStage> selectStageData;
    static Ref<OrsolResponse::Supporter> supporter;
    /// The team of the sortie that is being prepared.
    static int selectDeckId;
    /// The team chosen last, from which team windows and maps start. `Init` keeps it.
    static int lastDeckId;
    static Const::DeckTeamID selectSortieTeamId;
    static RefList<OrsolResponse::QuestBunner> bannerList;
    /// A banner's request to open a category; the mission list reads it once and sets it back to `None`.
    static Const::QuestType bannerShortCutQuestType;

    static void Init();
};

struct RaidSelectArgments {
    static Orsol::RaidSelectType selectedType;
};

struct SpecificCostumeArgments {
    static RefList<OrsolResponse::EventCostume> eventCostumes;

    static void Init() { eventCostumes = kEmptyList; }
};

/// For story playback. Whoever opens it calls `Init` first.
struct CommunicationArgments {
    static std::string script;
    /// The script ran to its end.
    static bool isClear;
    /// Shown by the opening screen on return.
    static Ref<OrsolResponse::HappyGiftResult> happyGiftResult;
    /// The member of `happyGiftResult` as she was before it; the member list already holds her new values.
    static Ref<OrsolResponse::UserChara> charaBeforeHappyGift;
    static Ref<OrsolResponse::GetMemberPresentResult> getMemberPresentResult;

    /// Forgets the last story and its results, and names the next one.
    static void Init(std::string nextScript = "");
};

struct StoryArgments {
    ENGINE_MEMBER_ENUM(ListType, MainChapter = 0, EventChapter, MemberScenario, CostumeChapter, VR, Scenario)

    static ListType listType;
    /// Whose stories `MemberScenario` and `CostumeChapter` open.
    static int charaId;
    /// The first story of the chapter whose stories are listed, else 0. Chapters may share a title.
    static int chapter;
    /// Of the list that is open.
    static int page;

    static void Init();
};

struct DeckMakeArgments {
    ENGINE_MEMBER_ENUM(Mode, Deckmake = 0, HelperSetting)

    /// 0 is the supporter team.
    static int deckId;
    static int changeCostumeIndex;
    /// An assist of a group without a main was tapped, so the main is edited instead.
    static bool isNoticeSetMainCostume;
    static Mode mode;
    static Const::Element helplerSettingElement;
};

struct CostumePowerupArgments {
    ENGINE_MEMBER_ENUM(SelectMaterialType, Costume = 0, Item)

    static Ref<OrsolResponse::UserCostume> powerupCostume;
    /// In the order chosen.
    static RefList<OrsolResponse::UserCostume> powerupMaterialCostumes;
    /// Count by item id, with an entry for every listed item; empty until the materials screen has listed them.
    static engine::OrderedMap<int, int> powerupMaterialItems;
    static SelectMaterialType firstViewType;
    static Ref<OrsolResponse::PowerupCostumeResult> confirmPowerupResponse;
    static Ref<OrsolResponse::PowerupCostumeResult> powerupResponse;
    /// The materials screen opens on the page that holds these; 0 for the first.
    static int costumeListRequestPageUserCostumeId;
    static int itemListRequestPageItemId;
    static bool isLevelUp;
    static int useGold;
};

struct LoginBonusArgument {
    static Ref<OrsolResponse::LoginBonus> loginBonus;
};

struct GachaTopArgments {
    /// 0 opens the group list.
    static int gachaId;
    /// Where the player chose it, for a gacha can stand in several groups, and a group in several tabs; 0 for anywhere.
    static int groupId, tabType;
    static bool isShowBoxDetail;

    static void Init(int gacha = 0);
};

struct ExchangeItemArgments {
    static int scheduleId;

    static void Init() { scheduleId = 0; }
};

struct DioramaTopArgments {
    ENGINE_MEMBER_ENUM(ContentsType, DioramaTop = 0, CreateTop)

    /// The tab on which the room hub opens.
    static ContentsType contentsType;
};

struct ChallengeArgments {
    ENGINE_MEMBER_ENUM(ChallengeType, Daily = 1, Beginner, Event, Diorama)

    static ChallengeType RequestChallengeType;
    /// 0 opens the first schedule of that type.
    static int RequestScheduleId;
};
