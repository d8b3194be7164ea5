/*
 * Maps endpoints to paths and builds the addresses the game uses. Two replacement bases, one for
 * the API and one for resources, override the configured ones while they are not empty; the
 * getters look at them at every call, so a change by ExcahngeBaseURL takes effect with the next
 * address asked for. News and the pages under it follow the resource replacement, whereas the
 * store address and the account link page keep to the settings. Addresses are joined as plain
 * text, so slashes at the ends matter.
 */
#include "net/network_const.h"

#include "data/api.h"
#include "data/game_data.h"
#include "kp/device.h"
#include "kp/settings.h"
#include "kp/uri.h"

namespace NetworkConst {
namespace {

// Each path starts with a slash because the API base has none at its end. A path need not match
// the name of its value: GetQuestStageList posts to /getStageList and GetProfile to
// /getDioramaProfile. Four values share /getMaster, so a path does not identify a value, and the
// lookup goes only from value to path. A value left out of this table gets an empty path, and a
// request for it would go to the bare API base.
constexpr std::pair<API, std::string_view> kPaths[] = {
    {API::Status, "/statusCheck"},
    {API::Register, "/register"},
    {API::Login, "/login"},
    {API::LoginBonus, "/loginBonus"},
    {API::GetHome, "/getHome"},
    {API::BattleBegin, "/battleBegin"},
    {API::BattleReload, "/battleReload"},
    {API::BattleCheer, "/battleCheer"},
    {API::BattleAction, "/battleAction"},
    {API::BattleRescue, "/battleRescue"},
    {API::BattleContinue, "/battleContinue"},
    {API::BattleResult, "/battleResult"},
    {API::BattleRetire, "/battleRetire"},
    {API::BattleEntrantList, "/battleEntrantList"},
    {API::GetCostumeTop, "/getCostumeTop"},
    {API::GetCostumeList, "/getCostumeList"},
    {API::LockCostume, "/lockCostume"},
    {API::SellCostumes, "/sellCostumes"},
    {API::ConfirmPowerupCostume, "/confirmPowerupCostume"},
    {API::PowerupCostume, "/powerupCostume"},
    {API::ConfirmLimitbreakCostume, "/confirmLimitbreakCostume"},
    {API::LimitbreakCostume, "/limitbreakCostume"},
    {API::GetDeckList, "/getDeckList"},
    {API::SetDeck, "/setDeck"},
    {API::SetDeckName, "/setDeckName"},
    {API::BuyDeck, "/buyDeck"},
    {API::GetQuestTop, "/getQuestTop"},
    {API::GetQuestList, "/getQuestList"},
    {API::GetQuestCostume, "/getQuestCostume"},
    {API::GetQuestStageList, "/getStageList"},
    {API::GetSupportList, "/getSupporterList"},
    {API::GetBattleInfo, "/getBattleInfo"},
    {API::ScenarioBegin, "/scenarioBegin"},
    {API::GetBadgeList, "/getBadgeList"},
    {API::ConfirmPowerupBadge, "/confirmPowerupBadge"},
    {API::PowerupBadge, "/powerupBadge"},
    {API::SellBadge, "/sellBadge"},
    {API::SetBadge, "/setBadge"},
    {API::GetCharaList, "/getCharaList"},
    {API::GetMemberList, "/getMemberList"},
    {API::GetMemberDetails, "/getMemberDetails"},
    {API::SetFavoriteMember, "/setFavoriteMember"},
    {API::ConfirmLimitbreakMember, "/confirmLimitbreakMember"},
    {API::LimitbreakMember, "/limitbreakMember"},
    {API::GiveItem, "/giveItem"},
    {API::GetModelCostumeList, "/getModelCostumeList"},
    {API::SetModelCostume, "/setModelCostume"},
    {API::SetAccessory, "/setAccessory"},
    {API::GetItemList, "/getItemList"},
    {API::ExchangeItem, "/exchangeItem"},
    {API::GetLevelTable, "/getLevelTable"},
    {API::GetMiruModeMaster, "/getMaster"},
    {API::FriendRequest, "/friendRequest"},
    {API::QevCheck, "/qevCheck"},
    {API::LotTop, "/lotTop"},
    {API::LotHistory, "/lotHistory"},
    {API::LotContents, "/lotContents"},
    {API::ResetBox, "/resetBox"},
    {API::RaidSelect, "/raidSelect"},
    {API::PlayLot, "/playLot"},
    {API::GetFriendList, "/getFriendList"},
    {API::Friend, "/friend"},
    {API::FriendSearch, "/friendSearch"},
    {API::FriendInvite, "/friendInvite"},
    {API::GetTweetBonus, "/getTweetBonus"},
    {API::ApRecovery, "/apRecovery"},
    {API::BuyCostumeBox, "/buyCostumeBox"},
    {API::BpRecovery, "/bpRecovery"},
    {API::GetSerialcodes, "/getSerialCodes"},
    {API::SendSerialcode, "/sendSerialCode"},
    {API::GetMemberPresent, "/getMemberPresent"},
    {API::GetHappyGift, "/getHappyGift"},
    {API::BeginSuddenEvent, "/beginSuddenEvent"},
    {API::GetScenarios, "/getScenarios"},
    {API::ReadScenario, "/readScenario"},
    {API::GetGems, "/getGems"},
    {API::GetGemLostInfo, "/getGemLostInfo"},
    {API::GiftBox, "/giftbox"},
    {API::GetGift, "/getGift"},
    {API::ReadMessage, "/readMessage"},
    {API::SetSettings, "/setSettings"},
    {API::GetVozudEventInfo, "/getVozudEventInfo"},
    {API::GetItemExchangeShops, "/getItemExchangeShops"},
    {API::GetEventItemExchangeList, "/getEventItemExchangeList"},
    {API::ExchangeEventItem, "/exchangeEventItem"},
    {API::FileList, "/fileList"},
    {API::GetTeamSkillDetails, "/getTeamSkillDetails"},
    {API::TutorialSkip, "/tutorialSkip"},
    {API::TutorialEnd, "/tutorialEnd"},
    {API::GetChallenges, "/getChallenges"},
    {API::GetChallengeReward, "/getChallengeReward"},
    {API::MapBegin, "/mapBegin"},
    {API::MapMove, "/mapMove"},
    {API::MapRetire, "/mapRetire"},
    {API::GetMaxParamCostumes, "/getMaxParamCostumes"},
    {API::BeginEventStory, "/beginEventStory"},
    {API::GetWarehouseTop, "/getWarehouseTop"},
    {API::SetWarehouseName, "/setWarehouseName"},
    {API::MoveCostumes, "/moveCostumes"},
    {API::CreateWarehouse, "/createWarehouse"},
    {API::GetdioramaShop, "/getDioramaShop"},
    {API::BuyDioramaItems, "/buyDioramaItems"},
    {API::GetDioramaItems, "/getDioramaItems"},
    {API::GetDioramaTop, "/getDioramaTop"},
    {API::GetFollowList, "/getFollowList"},
    {API::GetProfile, "/getDioramaProfile"},
    {API::SearchDioramaUser, "/searchDioramaUser"},
    {API::SearchDioramaRoom, "/searchDioramaRoom"},
    {API::GetDioramaRanking, "/getDioramaRanking"},
    {API::Follow, "/follow"},
    {API::DeleteFollow, "/deleteFollow"},
    {API::Iine, "/iine"},
    {API::SaveDiorama, "/saveDiorama"},
    {API::TweetDiorama, "/tweetDiorama"},
    {API::VisitDioramaRoom, "/visitDioramaRoom"},
    {API::GetDioramaPost, "/getDioramaPost"},
    {API::SgMigration, "/sgMigration"},
    {API::GetOptionNames, "/getMaster"},
    {API::BattleTeamChange, "/battleTeamChange"},
    {API::BattleCommandReload, "/battleCommandReload"},
    {API::BattleCommandAttack, "/battleCommandAttack"},
    {API::BattleCommandUseSkill, "/battleCommandUseSkill"},
    {API::BattleCommandRush, "/battleCommandRush"},
    {API::GetUsedDecks, "/getUsedDecks"},
    {API::GetItemMaster, "/getMaster"},
    {API::GetExchangeItemMaster, "/getMaster"},
    {API::GetVoteTop, "/getVoteTop"},
    {API::SendVote, "/sendVote"},
    {API::GetVoteRanking, "/getVoteRanking"},
    {API::GetVoteHistory, "/getVoteHistory"},
    {API::GetStageClearInfo, "/getStageClearInfo"},
    {API::GetExtremeTop, "/getExtremeTop"},
    {API::GetExtremeRanking, "/getExtremeRanking"},
    {API::DataLink, "/dataLink"},
    {API::SetPassword, "/setPassword"},
};

// Empty means that no replacement is set and the configured address holds.
std::string apiBaseUrl, resourceBaseUrl;
// A reset drops the replacements, so the configured servers are used again.
const engine::OnReset reset{[] { ExcahngeBaseURL("", ""); }};

/// The replacement addresses come from the server, and are held to the same rule as the configured ones.
std::string Accepted(std::string url) {
    // An empty text passes without a check, because it asks to go back to the configured address.
    // A refused one turns into the same empty text, so it also ends up at the configured address
    // and does not keep the previous replacement.
    if (url.empty() || Kp::IsServerUrl(url)) return url;
    Log::Warning("Ignored a replacement server address that is not secure");
    return "";
}

}  // namespace

std::string_view API_PATH(API api) {
    // The first match wins, so a second row for the same value would have no effect.
    for (const auto& [value, path] : kPaths)
        if (value == api) return path;
    return "";
}

std::string GetApiBaseURL() { return apiBaseUrl.empty() ? Kp::Settings::Current().apiUrl : apiBaseUrl; }

std::string GetResourceBaseURL() {
    return resourceBaseUrl.empty() ? Kp::Settings::Current().resourceUrl : resourceBaseUrl;
}

// With the base `B/` and the platform name `P` this gives `B/assets/P/`, which relies on the base
// ending in a slash.
std::string GetResourceURL() { return GetResourceBaseURL() + "assets/" + Kp::Utility::Platform::GetName() + "/"; }

std::string GetDioramaThumbBaseURL() { return "thumbnails/"; }

void ExcahngeBaseURL(std::string apiURL, std::string resourceURL) {
    // The two are judged apart, so one may be replaced while the other falls back. Neither is
    // given or stripped of a slash: `apiURL` must come without one at its end and `resourceURL`
    // with one.
    apiBaseUrl = Accepted(std::move(apiURL));
    resourceBaseUrl = Accepted(std::move(resourceURL));
}

std::string GetNewsURL() {
    // The configured web address has no slash at its end and gets one here, while a replacement
    // brings its own: the setting `W` gives `W/notice/` and a replacement `R/` gives `R/notice/`.
    // The configured resource address plays no part.
    return (resourceBaseUrl.empty() ? Kp::Settings::Current().webUrl + "/" : resourceBaseUrl) + "notice/";
}

// This page and the three below hang off the news address and so move with a replacement, too.
std::string GetHomePage() { return GetNewsURL() + "official/"; }
std::string GetGemInfo() { return GetNewsURL() + "geminfo/"; }
std::string GetUserPolicy() { return GetNewsURL() + "kiyaku/"; }
std::string GetPrivacyPolicy() { return GetNewsURL() + "privacy/"; }
std::string GetUpdateURL() { return Kp::Settings::Current().storeUrl; }

std::string GetTwitterAuthenticationURL(std::string_view invitationId) {
    // The id is escaped so that a character such as `&` stays part of it: `a&b` goes out as
    // `a%26b` and cannot start a new parameter.
    return Format("{0}/twtrLink?invitation_id={1}&os={2}", Kp::Settings::Current().apiUrl,
                  RFC3986Uri::EscapeDataString(invitationId), GameData::VersionPrefix);
}

}  // namespace NetworkConst
