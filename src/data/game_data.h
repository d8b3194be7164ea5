#pragma once

#include "data/battle_arguments.h"
#include "data/list_settings.h"
#include "data/records/player.h"
#include "data/scene_id.h"
#include "data/vote_argument.h"

namespace NetworkConst {
enum class API : int;
}

namespace orsol::service {
class ServiceBase;
}

/// What the loading scene fetches, and where it goes afterwards.
struct ChangeSceneLoadingArgment {
    std::vector<NetworkConst::API> apiList;
    Kp::SceneID nextSceneId = Kp::SceneID::NON_SCENE;
    bool isPushScene = false;
    /// The back stack to lay down before a push.
    std::vector<Kp::SceneID> stackScenes;
    bool fadeOut = false;
};

/// A character who stands on the home screen.
struct HomeCharaData {
    /// Whether a happiness gift or a sudden event waits.
    ENGINE_MEMBER_ENUM(CharaState, None = 0, Happy, Sudden)

    Ref<OrsolResponse::UserChara> homeChara;
    CharaState State = CharaState::None;
};

/// The player's session. It shares its records with the replies that brought them, and none of it is saved.
class GameData {
public:
    static orsol::service::ServiceBase& Service();
    static constexpr const char* VersionPrefix = "a";
    static bool IsReview;

    static std::string GetAppVersion();
    /// The version as the server knows it.
    static std::string GetPlatformVersion() { return VersionPrefix + GetAppVersion(); }

    // The player and what they own
    /// Never absent.
    static Ref<OrsolResponse::UserData> userData;
    static RefList<OrsolResponse::UserChara> userCharaList;
    static RefList<OrsolResponse::UserCostume> userCostumeList;
    static int maxCostumeCount;
    /// How far purchases can raise `maxCostumeCount`.
    static int costumeLimitCount;
    /// Team 0 is the supporter team.
    static RefList<OrsolResponse::UserDeck> userDeckList;
    static int deckTeamBUnlockLevel;
    static int deckTeamCUnlockLevel;
    /// Changed only through `ItemUtil`.
    static RefList<OrsolResponse::UserItem> userItemList;
    static List<int> userDioramaStareNo;

    // Masters
    /// By level group. In both tables, entry i is the total experience at which level i + 1 is reached.
    static std::map<int, std::vector<int>> costumeLevelTable;
    static std::vector<int> charaLevelTable;
    static RefList<OrsolResponse::Stares> miruModeMaster;
    static RefList<OrsolResponse::OptionName> optionNamesMaster;
    static RefList<OrsolResponse::MstParam> itemConvertMaster;
    static RefList<OrsolResponse::MstParam> itemMaster;
    static RefList<OrsolResponse::Favorites> favorites;
    /// Version by asset-pack cache name.
    static std::unordered_map<std::string, int> files;

    /// Builds both level tables from the reply of `NetworkAPI::GetLevelTable`.
    static void SetLevelTables(const OrsolResponse& reply);

    // Login and home
    static Ref<OrsolResponse::LoginData> loginData;
    /// Another player's invitation id that this one has entered.
    static std::string usedInvitationId;
    static List<int> tutorialCharaIds;
    static RefList<HomeCharaData> homeChara;
    /// The home characters must be chosen again.
    static bool isUpdateHomeChara;
    static bool isShowHomeInfoBanner;
    static int homeSceneCount;
    static bool IsCostumePowerupCampaign;
    static bool IsMemberCampaign;
    static bool IsActiveGerillaQuest;
    static int MaxTweetTextLength;
    static Ref<OrsolResponse::SgDatg> sgData;
    static VoteArgument voteArgment;

    // Hand-overs
    static ChangeSceneLoadingArgment changeSceneLoadingArgment;
    static BattleArgument battleArgument;
    static orsol::battle2::BattleArgument battle2Argument;
    static BattleResultArgument battleResultArgument;
    static MapArgument mapArgument;
    static int charaDetailsCharaId;
    /// Never absent.
    static Ref<OrsolResponse::MemberDetails> memberDetails;

    // List settings
    static CostumeSortSettings costumeSortSettings;
    static CostumeSortSettings powerupCostumeMaterialsSortSettings;
    static CostumeSortSettings lbCostumeSortSettings;
    static CostumeSortSettings sellCostumeSortSettings;
    static CostumeSortSettings deckMakeCostumeSortSettings;
    static CostumeSortSettings warehouseSortSettings;
    static MultipleSellSettings multipleSellSettings;
    static CostumePowerupRecommendMaterialArgments costumePowerupRecommendMaterialArgs;
    static DeckMakeAutoSetArgments deckMakeAutoSetArgments;
    static DeckMakeAutoTeamSetArgments deckMakeAutoTeamSetArgments;
    static DeckMakeAutoTeamSetArgments helperAutoSetArgments;
    static FriendSortArgments friendSortArgments;

    /// Drops the choices of the costume lists and the bulk sale. Call it after storing `optionNamesMaster`.
    static void InitCostumeSortSettings();
};
