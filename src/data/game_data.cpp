/*
 * Defines the storage and starting values of the session, which the rest of the program reads and
 * writes directly as statics. A reset puts the values back to their start, and those defined as
 * hand-overs are also noted by the back stack. The order of the definitions matters, because the
 * list settings read the option names while they are constructed. The functions turn the server's
 * level totals into lookup tables and renew the list settings once those names have arrived.
 */
#include "data/game_data.h"

#include "data/hand_over.h"
#include "data/records/member.h"
#include "kp/device.h"
#include "kp/platform_service.h"

DEFINE_RESETTABLE(GameData::IsReview);
// Starts as a blank record, so code may read its fields before any login reply.
DEFINE_RESETTABLE(GameData::userData, MakeRef<OrsolResponse::UserData>());
DEFINE_RESETTABLE(GameData::userCharaList);
DEFINE_RESETTABLE(GameData::userCostumeList);
DEFINE_RESETTABLE(GameData::maxCostumeCount);
DEFINE_RESETTABLE(GameData::costumeLimitCount);
DEFINE_RESETTABLE(GameData::userDeckList);
DEFINE_RESETTABLE(GameData::deckTeamBUnlockLevel);
DEFINE_RESETTABLE(GameData::deckTeamCUnlockLevel);
DEFINE_RESETTABLE(GameData::userItemList, kEmptyList);
DEFINE_RESETTABLE(GameData::userDioramaStareNo, kEmptyList);
DEFINE_RESETTABLE(GameData::costumeLevelTable);
DEFINE_RESETTABLE(GameData::charaLevelTable);
DEFINE_RESETTABLE(GameData::miruModeMaster);
DEFINE_RESETTABLE(GameData::optionNamesMaster);
DEFINE_RESETTABLE(GameData::itemConvertMaster);
DEFINE_RESETTABLE(GameData::itemMaster);
DEFINE_RESETTABLE(GameData::favorites);
DEFINE_RESETTABLE(GameData::files);
DEFINE_RESETTABLE(GameData::loginData);
DEFINE_RESETTABLE(GameData::usedInvitationId);
DEFINE_RESETTABLE(GameData::tutorialCharaIds, kEmptyList);
DEFINE_RESETTABLE(GameData::homeChara, kEmptyList);
// Starts true, so the home characters are chosen afresh after every reset.
DEFINE_RESETTABLE(GameData::isUpdateHomeChara, true);
DEFINE_RESETTABLE(GameData::isShowHomeInfoBanner);
DEFINE_RESETTABLE(GameData::homeSceneCount);
DEFINE_RESETTABLE(GameData::IsCostumePowerupCampaign);
DEFINE_RESETTABLE(GameData::IsMemberCampaign);
DEFINE_RESETTABLE(GameData::IsActiveGerillaQuest);
DEFINE_RESETTABLE(GameData::MaxTweetTextLength);
DEFINE_RESETTABLE(GameData::sgData);
DEFINE_RESETTABLE(GameData::voteArgment);
DEFINE_RESETTABLE(GameData::changeSceneLoadingArgment);
DEFINE_RESETTABLE(GameData::battleArgument);
// Unlike `battleArgument` above, this one is kept with each scene that is left and comes back with
// it.
DEFINE_HAND_OVER(GameData::battle2Argument);
DEFINE_RESETTABLE(GameData::battleResultArgument);
DEFINE_HAND_OVER(GameData::mapArgument);
DEFINE_HAND_OVER(GameData::charaDetailsCharaId);
DEFINE_HAND_OVER(GameData::memberDetails, MakeRef<OrsolResponse::MemberDetails>());
// These read `optionNamesMaster`, so they come after it.
DEFINE_RESETTABLE(GameData::costumeSortSettings);
DEFINE_RESETTABLE(GameData::powerupCostumeMaterialsSortSettings);
DEFINE_RESETTABLE(GameData::lbCostumeSortSettings);
DEFINE_RESETTABLE(GameData::sellCostumeSortSettings);
DEFINE_RESETTABLE(GameData::deckMakeCostumeSortSettings);
DEFINE_RESETTABLE(GameData::warehouseSortSettings);
DEFINE_RESETTABLE(GameData::multipleSellSettings);
DEFINE_RESETTABLE(GameData::costumePowerupRecommendMaterialArgs);
DEFINE_RESETTABLE(GameData::deckMakeAutoSetArgments);
DEFINE_RESETTABLE(GameData::deckMakeAutoTeamSetArgments);
DEFINE_RESETTABLE(GameData::helperAutoSetArgments);
DEFINE_RESETTABLE(GameData::friendSortArgments);

namespace {

orsol::service::PhoneService service;
// Assigns a fresh value to the same object, so references handed out by `Service()` stay valid
// across a reset.
const engine::OnReset resetService{[] { service = {}; }};

/// The server lists the total needed to leave each level; the tables hold the total at which each is entered.
std::vector<int> ToLevelTable(std::vector<int> totals) {
    // The last total is dropped and a 0 put in front, so the length stays the same: 100, 300, 600
    // becomes 0, 100, 300. An empty list becomes a single 0, which is level 1.
    if (!totals.empty()) totals.pop_back();
    totals.insert(totals.begin(), 0);
    return totals;
}

}  // namespace

orsol::service::ServiceBase& GameData::Service() { return service; }

std::string GameData::GetAppVersion() { return AndroidVersion::GetAppVersionName_Android(); }

void GameData::SetLevelTables(const OrsolResponse& reply) {
    // Cleared first, so that groups absent from the new reply do not linger.
    costumeLevelTable.clear();
    // The reply keys its groups by text. A key that does not parse as a number is skipped.
    for (const auto& [key, totals] : reply.costumeLevelTable)
        if (const auto group = engine::ParseInt(key)) costumeLevelTable[*group] = ToLevelTable(totals);
    charaLevelTable = ToLevelTable(reply.charaLevelTable);
}

// The settings take up the option names when constructed, so those made before the names were
// stored have to be replaced. The automatic deck settings and the friend list's settings are not
// touched here.
void GameData::InitCostumeSortSettings() {
    for (auto* settings : {&costumeSortSettings, &lbCostumeSortSettings, &powerupCostumeMaterialsSortSettings,
                           &sellCostumeSortSettings, &deckMakeCostumeSortSettings, &warehouseSortSettings})
        *settings = CostumeSortSettings();
    multipleSellSettings = {};
}
