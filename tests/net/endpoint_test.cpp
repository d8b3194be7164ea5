/*
 * Pins what the NetworkAPI calls send and what their replies change. Each table row sends one
 * request to a fake server, and its path and JSON body are compared, key order included, with a
 * line of text. The two tables part the calls that take campaign switches from a reply from those
 * that ignore them. A further test checks which player fields a reply copies into
 * GameData::userData and whether a stamina reminder is planned. GameData is static and outlives a
 * request, so the tests reset what they compare before sending.
 */
#include "data/api.h"
#include "data/game_data.h"
#include "data/record_io.h"
#include "kp/device.h"
#include "kp/push_manager.h"
#include "net/account_endpoints.h"
#include "net/collection_endpoints.h"
#include "net/member_endpoints.h"
#include "net/quest_endpoints.h"
#include "net/social_endpoints.h"
#include "tests/net/net_test.h"

namespace {

using namespace NetworkAPI;
using BattleBeginRequest::BattleType;
using MapBeginRequest::RootType;
using ResultType = BattleResultArgument::ResultType;
using Move = MapMoveRequest::MoveType;
using Endpoints = NetTest;

/// The path, then each key=value in order, with * for the common parameters and ' for ".
std::string Describe(const FakeServer::Received& request) {
    // These parameters appear by name alone, so the expected lines do not depend on their values.
    // Other keys are written with their value as JSON.
    const std::set<std::string> common{"ver", "guid", "device", "user_id", "session_id", "r", "t"};
    const auto body = Kp::Json::Parse(request.Text());
    std::string text = request.path;
    // The walk follows the order of the body, which is what makes the order of keys part of the
    // comparison.
    for (const auto& [key, value] : body.AsObject())
        text += " " + key + (common.contains(key) ? "" : "=" + value.Dump());
    // The star replaces the seven names only where they stand together in just this order. If one
    // is missing or out of place, they stay spelled out and the row fails. The star's position
    // also shows whether the call puts its own keys before or after the common ones.
    return engine::Replace(engine::Replace(text, "ver guid device user_id session_id r t", "*"), "\"", "'");
}

// The overload of BattleBegin without an argument takes its values from GameData::battle2Argument,
// so they have to be stored before the call.
void BeginBattle(BattleType type, Finished done) {
    // The numbers 1 to 7 show which field ends up under which key. In the expected rows 1, 2 and 3
    // are quest, stage and deck, 4 is supporter_no, 5 and 6 are the wave group and 7 is
    // extreme_id, while the final 1 is the trial flag.
    GameData::battle2Argument = {type, "b", 1, 2, 3, "s", 4, 5, 6, 7, 1};
    BattleBegin(done);
}

// This overload gets its values as an argument and leaves GameData alone. It shares the path with
// the one above but sends team_index and no supporter_no.
void BeginPanel(BattleType type, Finished done) { BattleBegin(BattleArgument{type, "b", 1, 2, 3, 4, "s", 5, 6}, done); }

// One call and the text that Describe must give for it.
struct Row {
    // A plain function pointer, so the lambda from CALL cannot capture anything and its arguments
    // have to be constants or globals.
    void (*send)(Finished);
    // Keys that a call leaves out are checked as well, because the whole line is compared.
    // BattleResult, for example, sends no ids for None, the battle's id for Battle, and quest and
    // stage for Story. Binary data shows up as Base64: "fo" is sent as Zm8=, and for a tweet with
    // a data address in front.
    const char* expected;
};

// __VA_OPT__ adds the comma before done only if there are arguments, so CALL(Login) calls
// Login(done) and CALL(GetCostumeList, 3) calls GetCostumeList(3, done). The preprocessor splits a
// braced list such as {15, 9} at its comma, but __VA_ARGS__ puts it back unchanged. Braces can
// therefore be used without extra brackets.
#define CALL(operation, ...) [](Finished done) { operation(__VA_ARGS__ __VA_OPT__(, ) done); }

// clang-format off
const Row kReadingCampaigns[] = {
    {CALL(Login), "/login *"},
    {CALL(GetLoginBonus), "/loginBonus *"},
    {CALL(GetHome), "/getHome *"},
    {CALL(DataLink, "i", "p", "q", 1), "/dataLink * invitation_id='i' password='p' qev_id='q' is_confirm=1"},
    {CALL(SavePassword, "p"), "/setPassword * password='p'"},
    {CALL(BattleResult, ResultType::None, "b", 1, 2), "/battleResult type=0 *"},
    {CALL(BattleResult, ResultType::Battle, "b", 1, 2), "/battleResult type=1 battle_id='b' *"},
    {CALL(BattleResult, ResultType::Story, "b", 1, 2), "/battleResult type=2 quest_id=1 stage_id=2 *"},
    {CALL(RaidSelect, Orsol::RaidSelectType::Search, "p"), "/raidSelect type=3 passphrase='p' *"},
    {CALL(GetCostumeList, 3), "/getCostumeList * no=3"},
    {CALL(GetCostumeList, 1, 2, 3), "/getCostumeList * no=1 offset=2 length=3"},
    {CALL(LockCostume, {1}, {}), "/lockCostume costumes={'lock':[1],'unlock':[]} *"},
    {CALL(SellCostumes, {1, 2}), "/sellCostumes costumes=[1,2] *"},
    {CALL(ConfirmPowerupCostume, 1, 2, {3}, {}),
     "/confirmPowerupCostume target_costume=1 costumes=[3] use_items=[] level=2 *"},
    {CALL(PowerupCostume, 1, 2, {}, {{9, 1}, {4, 5}}), "/powerupCostume target_costume=1 costumes=[] "
     "use_items=[{'item_id':9,'count':1},{'item_id':4,'count':5}] level=2 *"},
    {CALL(ConfirmLimitbreakCostume, 1), "/confirmLimitbreakCostume target_costume=1 *"},
    {CALL(LimitbreakCostume, 1), "/limitbreakCostume target_costume=1 *"},
    {CALL(GetDeckList), "/getDeckList *"},
    {CALL(SetDeck, 1, {2, 0}), "/setDeck deck_id=1 deck=[2,0] *"},
    {CALL(SaveDeckName, 1, "隊"), "/setDeckName deck_id=1 deck_name='隊' *"},
    {CALL(BuyDeck, 3), "/buyDeck deck_count=3 *"},
    {CALL(GetBadgeList), "/getBadgeList *"},
    {CALL(ConfirmPowerupBadge, 1), "/confirmPowerupBadge target_badge_id=1 level=0 *"},
    {CALL(PowerupBadge, 1), "/powerupBadge target_badge_id=1 level=0 *"},
    {CALL(SellBadge, {1}), "/sellBadge badges=[1] *"},
    {CALL(SetBadge, 1, {2}), "/setBadge chara_id=1 badges=[2] *"},
    {CALL(GetUsedDecks), "/getUsedDecks *"},
    {CALL(GetStageClearInfo, 1, 2), "/getStageClearInfo * quest_id=1 stage_id=2"},
    {CALL(GetCharaList), "/getCharaList *"},
    {CALL(GetMemberList), "/getMemberList *"},
    {CALL(GetMemberDetails, 1), "/getMemberDetails chara_id=1 *"},
    {CALL(SetFavoriteMember, 1), "/setFavoriteMember chara_id=1 *"},
    {CALL(ConfirmLimitbreakMember, 1), "/confirmLimitbreakMember chara_id=1 *"},
    {CALL(LimitbreakMember, 1), "/limitbreakMember chara_id=1 *"},
    {CALL(GiveItem, 1, 2, 3, 0), "/giveItem chara_id=1 use_items=[{'item_id':3,'count':0}] level=2 *"},
    {CALL(GetModelCostumeList, 1), "/getModelCostumeList chara_id=1 *"},
    {CALL(SetModelCostume, 1, 2), "/setModelCostume chara_id=1 costume_id=2 *"},
    {CALL(SetAccessory, 1, 0), "/setAccessory chara_id=1 equipped_accessory_flag=0 *"},
    {CALL(GetItemList, 0), "/getItemList type=0 *"},
    {CALL(ExchangeItem, 1, 2, 3), "/exchangeItem src_item_id=1 dest_item_id=2 count=3 *"},
    {CALL(GetLevelTable), "/getLevelTable *"},
    {CALL(GetMemberPresent, 1, 2), "/getMemberPresent chara_id=1 id=2 *"},
    {CALL(GetGachaTop), "/lotTop *"},
    {CALL(GetGachaHistory), "/lotHistory *"},
    {CALL(GetGachaContents, 1), "/lotContents lot_id=1 *"},
    {CALL(ResetBox, 1), "/resetBox lot_id=1 *"},
    {CALL(PlayGacha, 1, 2, 3, 4), "/playLot use=1 play_count=2 count=3 lot_id=4 *"},
    {CALL(GetScenarios), "/getScenarios *"},
    {CALL(ReadScenario, 1), "/readScenario id=1 *"},
    {CALL(GetGiftBox), "/giftbox *"},
    {CALL(GetGift, {1, 2}), "/getGift ids=[1,2] *"},
    {CALL(ReadMessage, 1), "/readMessage id=1 *"},
    {CALL(GetQuestTop), "/getQuestTop *"},
    {CALL(GetQuestList, 3, 12), "/getQuestList quest_type=3 chara_id=12 *"},
    {CALL(GetQuestCostumeList, 1, 2), "/getQuestCostume quest_type=1 quest_id=2 *"},
    {CALL(GetQuestStageList, 1), "/getStageList quest_id=1 *"},
    {CALL(GetQuestSupporterList, 0, 11), "/getSupporterList * offset=0 length=11"},
    {CALL(GetBattleInfo, 1, 2), "/getBattleInfo quest_id=1 stage_id=2 *"},
    {CALL(ScenarioBegin, 1, 2), "/scenarioBegin quest_id=1 stage_id=2 *"},
    {CALL(BeginEventStory, 1), "/beginEventStory id=1 *"},
    {CALL(GetExtremeTop), "/getExtremeTop *"},
    {CALL(GetExtremeRanking, 1, 2, 3), "/getExtremeRanking * extreme_id=1 offset=2 length=3"},
    {CALL(FriendRequest, "u"), "/friendRequest target_user_id='u' *"},
    {CALL(GetFriendList), "/getFriendList *"},
    {CALL(FriendRequest2, "i"), "/friend request_type=1 invitation_id='i' *"},
    {CALL(FriendApprove, "i"), "/friend request_type=2 invitation_id='i' *"},
    {CALL(FriendReject, "i"), "/friend request_type=3 invitation_id='i' *"},
    {CALL(FriendRemove, "i"), "/friend request_type=4 invitation_id='i' *"},
    {CALL(FriendAllReject), "/friend request_type=5 invitation_id='' *"},
    {CALL(FriendSearch, "i"), "/friendSearch invitation_id='i' *"},
    {CALL(FriendInvite, "i"), "/friendInvite invitation_id='i' *"},
    {CALL(GetTweetBonus), "/getTweetBonus *"},
    {CALL(ApRecovery), "/apRecovery *"},
    {CALL(ApRecovery, 3, 2), "/apRecovery type=3 *"},
    {CALL(ApRecovery, 4, 0), "/apRecovery type=4 *"},
    {CALL(ApRecovery, 4, 2), "/apRecovery type=4 use_items=[{'item_id':710,'count':2}] *"},
    {CALL(BpRecovery, 3, 0), "/bpRecovery type=3 *"},
    {CALL(BpRecovery, 4, 3), "/bpRecovery type=4 use_items=[{'item_id':700,'count':3}] *"},
    {CALL(BuyCostumeBox, 1, 2), "/buyCostumeBox count=1 costume_ceiling=2 *"},
    {CALL(GetSerialcodes), "/getSerialCodes *"},
    {CALL(SendSerialcode, 1, "c"), "/sendSerialCode id=1 serial_code='c' *"},
    {CALL(GetHappyGift, 1), "/getHappyGift chara_id=1 *"},
    {CALL(BeginSuddenEvent, 1), "/beginSuddenEvent chara_id=1 *"},
    {CALL(GetGems), "/getGems *"},
    {CALL(GetGemLostInfo), "/getGemLostInfo *"},
    {CALL(SetSettings, "n", 2), "/setSettings user_name='n' auto_lock=2 *"},
    {CALL(GetVozudEventInfo, 1), "/getVozudEventInfo quest_id=1 *"},
    {CALL(GetItemExchangeShops), "/getItemExchangeShops *"},
    {CALL(GetEventItemExchangeList, 41), "/getEventItemExchangeList id=41 *"},
    {CALL(ExchangeEventItem, 41, 7, 3), "/exchangeEventItem count=3 id=41 exchange_item_id=7 *"},
    {CALL(SgMigration, "i", "p"), "/sgMigration * sg_id='i' sg_pw='p'"},
    {CALL(FileList, 1, 2), "/fileList * offset=1 length=2"},
    {CALL(GetTeamSkillDetails, 1, 2, "s"), "/getTeamSkillDetails deck_id=1 team_index=2 supporter_id='s' *"},
    {CALL(TutorialSkip, 1), "/tutorialSkip skip=1 *"},
    {CALL(TutorialEnd, 1), "/tutorialEnd no=1 *"},
    {CALL(GetChallenges), "/getChallenges *"},
    {CALL(GetChallengeReward, -1, 8), "/getChallengeReward id=-1 schedule_id=8 *"},
    {CALL(GetMaxParamCostume, 3021), "/getMaxParamCostumes ids=[3021] *"},
    {CALL(GetWarehouseTop), "/getWarehouseTop *"},
    {CALL(SetWarehouseName, 1, "n"), "/setWarehouseName no=1 name='n' *"},
    {CALL(MoveCostumes, 0, {15, 9}), "/moveCostumes no=0 costumes=[15,9] *"},
    {CALL(CreateWarehouse, 1), "/createWarehouse no=1 *"},
    {CALL(GetDioramaShop), "/getDioramaShop *"},
    {CALL(BuyDioramaItems, {}), "/buyDioramaItems * ids=[]"},
    {CALL(GetDioramaItems), "/getDioramaItems *"},
    {CALL(GetDioramaTop, 1), "/getDioramaTop * group_id=1"},
    {CALL(GetFollowList), "/getFollowList *"},
    {CALL(GetProfileList), "/getDioramaProfile *"},
    {CALL(SearchDioramaUser, "i"), "/searchDioramaUser * invitation_id='i'"},
    {CALL(SearchDioramaRoom, "120"), "/searchDioramaRoom * id='120'"},
    {CALL(GetDioramaRanking), "/getDioramaRanking *"},
    {CALL(GetDioramaRanking, 12, 6), "/getDioramaRanking * offset=12 length=6"},
    {CALL(Follow, "i"), "/follow * invitation_id='i'"},
    {CALL(DeleteFollow, "i"), "/deleteFollow * invitation_id='i'"},
    {CALL(Iine, 120), "/iine * id=120"},
    {CALL(SaveDiorama, "n", "fo", 1, 2, 3), "/saveDiorama * name='n' data='Zm8=' group_id=1 id=2 chara_id=3"},
    {CALL(TweetDiorama, "x", "fo", 1, 2, 3),
     "/tweetDiorama * text='x' data='data:image/jpeg;base64,Zm8=' group_id=1 id=2 chara_id=3"},
    {CALL(VisitDioramaRoom, 120), "/visitDioramaRoom * id=120"},
    {CALL(GetDioramaPost, 36, 18), "/getDioramaPost * offset=36 length=18"},
    {CALL(GetVoteTop, 1), "/getVoteTop * group_id=1"},
    {CALL(SendVote, 1, 2, 3, 4), "/sendVote * group_id=1 id=2 chara_id=3 count=4"},
    {CALL(GetVoteRanking, 1), "/getVoteRanking * group_id=1"},
    {CALL(GetVoteHistory, 1), "/getVoteHistory * group_id=1"},
};

// The calls here must leave the campaign switches alone even if the reply carries them; a call
// moved between the tables has to change its behaviour too. Several share a path and differ by
// content: the type of battle decides whether /battleBegin sends quest and deck, the battle's id,
// or the wave group. Enumerations and truth values travel as numbers, so the moves Top, Top, Right
// become [1,1,4] and false becomes 0.
const Row kIgnoringCampaigns[] = {
    {CALL(StatusCheck), "/statusCheck *"},
    {CALL(Register, "n", "q"), "/register user_name='n' qev_id='q' *"},
    {CALL(QevCheck, "q"), "/qevCheck qev_id='q' *"},
    {CALL(GetMiruModeMaster), "/getMaster master_id=45 *"},
    {CALL(GetOptionNamesMaster), "/getMaster master_id=94 *"},
    {CALL(GetItemMaster), "/getMaster master_id=11 *"},
    {CALL(GetExchangeItemMaster), "/getMaster master_id=12 *"},
    {CALL(MapBegin, RootType::Begin, 1, 2, 3, 4, "s"),
     "/mapBegin type=1 quest_id=1 stage_id=2 deck_id=3 team_index=4 supporter_id='s' *"},
    {CALL(MapResume), "/mapBegin type=3 *"},
    {CALL(MapMove, {Move::Top, Move::Top, Move::Right}, 2, 3), "/mapMove type=[1,1,4] row=2 col=3 *"},
    {CALL(MapRetire), "/mapRetire *"},
    {CALL(BeginBattle, BattleType::Begin),
     "/battleBegin type=1 quest_id=1 stage_id=2 deck_id=3 supporter_id='s' supporter_no=4 extreme_id=7 trial=1 *"},
    {CALL(BeginBattle, BattleType::Rescue),
     "/battleBegin type=2 battle_id='b' deck_id=3 supporter_id='s' supporter_no=4 *"},
    {CALL(BeginBattle, BattleType::Resume), "/battleBegin type=3 battle_id='b' *"},
    {CALL(BeginBattle, BattleType::MapBegin), "/battleBegin type=4 wave_group_id=5 wave_group_no=6 *"},
    {CALL(BattleReload, "b"), "/battleReload battle_id='b' *"},
    {CALL(BattleCheer, "b"), "/battleCheer battle_id='b' *"},
    {CALL(BattleMemberAction, "b", 1, 2, 3), "/battleAction battle_id='b' index=1 skill_index=2 target_index=3 *"},
    {CALL(BattleEnemyAction, "b", 10), "/battleAction battle_id='b' index=10 *"},
    {CALL(BattleRescue, "b", 1, 0), "/battleRescue battle_id='b' is_all=1 is_friend=0 *"},
    {CALL(BattleContinue, "b"), "/battleContinue battle_id='b' *"},
    {CALL(BattleRetire, "b", false), "/battleRetire battle_id='b' in_battle=0 *"},
    {CALL(BattleEntrantList, "b"), "/battleEntrantList battle_id='b' *"},
    {CALL(BeginPanel, BattleType::Begin),
     "/battleBegin type=1 quest_id=1 stage_id=2 deck_id=3 team_index=4 supporter_id='s' *"},
    {CALL(BeginPanel, BattleType::Rescue),
     "/battleBegin type=2 battle_id='b' deck_id=3 team_index=4 supporter_id='s' *"},
    {CALL(BeginPanel, BattleType::MapBegin), "/battleBegin type=4 wave_group_id=5 wave_group_no=6 team_index=4 *"},
    {CALL(BattleBegin, "b"), "/battleBegin type=3 battle_id='b' *"},
    {CALL(BattleTeamChange, "b", 1), "/battleTeamChange battle_id='b' team_index=1 *"},
    {CALL(BattleCommandReload, "b"), "/battleCommandReload battle_id='b' *"},
    {CALL(BattleCommandAttack, "b", 1), "/battleCommandAttack battle_id='b' target_index=1 *"},
    {CALL(BattleCommandUseSkill, "b", 1, 2, 3),
     "/battleCommandUseSkill battle_id='b' target_index=1 member_index=2 skill_index=3 *"},
    {CALL(BattleCommandRush, "b"), "/battleCommandRush battle_id='b' *"},
};
// clang-format on

TEST_F(Endpoints, EachHasItsPathAndKeysInOrder) {
    // Sends the rows of one table one after the other, with readsCampaigns telling what must
    // become of the switches.
    const auto check = [this](std::span<const Row> rows, bool readsCampaigns) {
        for (const Row& row : rows) {
            // The switches are static, so without this a row would still see what the row before
            // it had set.
            GameData::IsCostumePowerupCampaign = GameData::IsActiveGerillaQuest = false;
            // The reply is queued before the call is sent. Return code 0 means success here, and
            // the extra data turns both campaigns on, whichever table the row is from.
            server.Queue(FakeServer::Reply(0, R"("extra_data":{"costume_powerup_campaign":1,"gerilla_quest":1})"));
            row.send(Keep());
            // The request has to be through before the checks, since the switches change with the
            // reply and not with the sending.
            Finish();
            // The server keeps the requests of the whole test, so the newest one belongs to this
            // row. The full list is needed again below.
            EXPECT_EQ(Describe(server.Requests().back()), row.expected);
            EXPECT_EQ(GameData::IsCostumePowerupCampaign && GameData::IsActiveGerillaQuest, readsCampaigns)
                << row.expected;
        }
    };
    check(kReadingCampaigns, true);
    check(kIgnoringCampaigns, false);
    // One stored response for each row means that no callback was left out and none ran twice.
    EXPECT_EQ(responses.size(), std::size(kReadingCampaigns) + std::size(kIgnoringCampaigns));

    // Starts with the path of each API value and strikes out those that were requested. A value
    // added to the enumeration without a row in the tables stays behind and fails the test.
    std::set<std::string> unused;
    for (const auto api : engine::EnumValues<NetworkConst::API>()) unused.emplace(NetworkConst::API_PATH(api));
    for (const auto& request : server.Requests()) unused.erase(request.path);
    // The set is sorted, so the empty path comes first. A row for /getCostumeTop would have to
    // take it off this list.
    EXPECT_THAT(unused, testing::ElementsAre("", "/getCostumeTop"));
}

TEST_F(Endpoints, ARecoveryOfAnUnknownTypeSendsNothing) {
    // The tables show types 3 and 4 being sent. For type 4 a count other than 0 adds the item, 710
    // for AP and 700 for BP, and for type 3 a count is ignored. With other types, such as 2 and 0
    // here, no request may be started, whatever the count.
    ApRecovery(2, 5, Keep());
    BpRecovery(0, 1, Keep());
    EXPECT_FALSE(NetworkManager::IsConnecting());
}

TEST_F(Endpoints, ThePlayersRecordIsUpdatedEvenWhenTheCallerIsGone) {
    // Names of fields in the order in which the record is written as JSON. The copied names are
    // gathered in that order and compared as one text, so a new field must be put in its right
    // place here.
    const std::string stamina = "ap max_ap ap_recover_time bp max_bp bp_recover_time";
    // Contains the stamina fields in the middle, because the record's order has them between the
    // experience and the gold.
    const std::string progress = "rank rank_exp next_rank_exp rankup_exp " + stamina + " gold free_gem paid_gem";
    // A row that leaves out reminds gets false. A failed ApRecovery copies nothing, but a return
    // code other than 0 does not rule copying out: MapResume with 1 and BattleContinue with 100
    // still copy their fields. GetHome is the reverse case, as it copies none of these numbers and
    // yet plans a reminder.
    const struct {
        void (*send)(Finished);
        int returnCode;
        std::string copied;
        bool reminds;
    } cases[] = {
        {CALL(ApRecovery, 3, 0), 0, "ap max_ap ap_recover_time free_gem paid_gem", true},
        {CALL(ApRecovery, 3, 0), 1, ""},
        {CALL(BpRecovery, 3, 0), 0, "bp max_bp bp_recover_time free_gem paid_gem"},
        {CALL(GetGift, {1}), 0, "gold free_gem paid_gem friend_point"},
        {CALL(GetHome), 0, "", true},
        {CALL(CreateWarehouse, 1), 0, "free_gem paid_gem"},
        {CALL(GetQuestTop), 0, "cp"},
        {CALL(GetQuestList, 1, 0), 0, "cp"},
        {CALL(GetQuestStageList, 1), 0, "cp"},
        {CALL(MapResume), 1, stamina, true},
        {CALL(BattleBegin), 0, stamina, true},
        {CALL(BattleBegin, "b"), 0, stamina, true},
        {CALL(BattleContinue, "b"), 100, "free_gem paid_gem"},
        {CALL(MapMove, {}, 0, 0), 0, progress, true},
        {CALL(BattleResult, ResultType::Battle, "b", 0, 0), 0, progress + " friend_point", true},
    };
    // Reads the record through its JSON form, so fields added later are covered without a change
    // here.
    const auto numbers = [] { return Kp::Json::Parse(record::ToJson(*GameData::userData)).AsObject(); };
    // One value serves two ends: it marks a field as copied, and as a recovery time it lies far
    // enough ahead for a reminder to be due. It is also below 2,147,483,647 and so fits a signed
    // field of 32 bits.
    constexpr int kFarFuture = 2'000'000'000;
    // Becomes the user data of the replies. Fields that read 0 get the mark, and others, such as
    // texts, keep what they have.
    Kp::Json::Object user = numbers();
    for (auto& [key, value] : user)
        if (value.Dump() == "0") value = kFarFuture;
    // With the switch off no reminder would be planned, and the rows that expect one would fail.
    PushManager::IsEnableLocalNotification = true;

    for (const auto& expected : cases) {
        // A new device for each case, so a reminder planned by the case before cannot be taken for
        // this one's. The record is emptied for the same reason.
        const auto device = Kp::RecordingDevice::Install();
        *GameData::userData = {};
        // The reply holds all the marked fields each time, so it is the call that decides which of
        // them are taken over.
        server.Queue(FakeServer::Reply(expected.returnCode, R"("user_data":)" + Kp::Json(user).Dump()));
        expected.send(Keep());
        // Ends the caller's scope while the request is under way. The reply then finds no one to
        // call back, but the record and the reminder must be updated all the same.
        scope.Renew();
        Finish();
        // Names the path in the message of a failed check, since the loop would otherwise not show
        // which case it was.
        SCOPED_TRACE(server.Requests().back().path);
        std::vector<std::string> copied;
        // The record was emptied before the call, so a field that holds the mark must have come
        // from this reply.
        for (const auto& [key, value] : numbers())
            if (value.Dump() == std::to_string(kFarFuture)) copied.push_back(key);
        EXPECT_EQ(engine::Join(copied, " "), expected.copied);
        // The reminder concerns stamina alone: BpRecovery copies a recovery time as well but must
        // not plan one.
        EXPECT_EQ(device->notifications.contains(PushManager::StaminaRecoverNotificationID), expected.reminds);
    }
    // The callbacks given to Keep belonged to scopes that had been renewed, so none may have
    // stored a response.
    EXPECT_TRUE(responses.empty());
}

}  // namespace
