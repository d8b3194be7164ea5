/*
 * Checks the form in which local records reach the key-value store, and what is made of stored
 * text that is absent, odd, damaged or another account's. Tests either write with one object and
 * read with another, or plant raw text under a key, so that they see the store and not just an
 * object's memory. OptionUtil and GameData::userData are global: a test sets the account or the
 * options there first and then loads, saves or looks up records.
 */
#include "app/battle_setting_data.h"
#include "app/costume_sort_setting_data.h"
#include "app/diorama_main_data.h"
#include "app/diorama_setting_data.h"
#include "app/local_save_data.h"
#include "app/option_util.h"
#include "data/game_data.h"
#include "engine/platform/files.h"
#include "engine/platform/key_value_store.h"
#include "kp/device.h"
#include "tests/app/app_test.h"

using Diorama::DioramaSettingData;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The account record's key. Backups of damaged text lie under this key with a suffix appended.
const std::string kUserKey = "dXNlcmRhdGE=";

using LocalDataTest = AppTest;

engine::KeyValueStore& Store() { return engine::KeyValueStore::Default(); }

TEST_F(LocalDataTest, TheAccountRecordKeepsItsStoredForm) {
    const auto record = LocalDataManager::Load<LocalSaveData>();
    EXPECT_FALSE(record->IsExist());
    record->GUID = "g";
    record->HiddenInfoBanners = {"a\""};
    record->HiddenGachaGroupIds = {1, 2};
    ASSERT_TRUE(record->Write());
    // Pins names, order and number format of the whole record. The lists are strings that hold
    // JSON of their own, so they are escaped twice: the entry a" is \" in the inner list and \\\"
    // in the outer text.
    EXPECT_EQ(Kp::FromBase64(Store().Get(kUserKey).value()),
              R"({"guid":"g","user_id":"","sound_flag":true,"bgm_volume":0.3,"se_volume":0.5,"voice_volume":0.7,)"
              R"("other_effects_flag":true,"battle_effects_flag":true,"gacha_effects_flag":true,"light_flag2":0,)"
              R"("ss_type":0,"notify_flag":true,"selected_deck_id":1,"invitation_id":"",)"
              R"("hidden_info_banners":"[\"a\\\"\"]","selected_mission_tab":0,"selected_member_mission_chara":0,)"
              R"("hidden_gacha_group_ids":"[1,2]","followlist_sort":0,"profile_sort":0})");
    LocalSaveData read;
    read.Read();
    EXPECT_EQ(read.HiddenInfoBanners, record->HiddenInfoBanners);
    EXPECT_EQ(read.HiddenGachaGroupIds, record->HiddenGachaGroupIds);
    EXPECT_EQ(read.BgmVolume, 0.3f);
    // 32 hex digits without hyphens: the 13th is 4 and the 17th is 8, 9, a or b, as in a random
    // (version 4) UUID.
    EXPECT_THAT(LocalSaveData::GenGUID(), testing::MatchesRegex("[0-9a-f]{12}4[0-9a-f]{3}[89ab][0-9a-f]{15}"));
}

TEST_F(LocalDataTest, MissingAndOddValuesFollowTheReadingRules) {
    // Each value has the wrong type or an odd size, and the other fields are absent. The number 12
    // is read as the text "12", 2.5 is cut to 2, the text "1" becomes 1, and a followlist_sort of
    // 4 falls back to 0 while a profile_sort of 3 is kept.
    Store().Set(kUserKey,
                Kp::ToBase64(R"({"guid":12,"ss_type":2.5,"light_flag2":"1","followlist_sort":4,"profile_sort":3})"));
    OptionUtil::Load();
    const auto& record = *LocalDataManager::Get<LocalSaveData>();
    // An absent user_id reads as "0", although a new record writes it as an empty text.
    EXPECT_EQ(std::tie(record.GUID, record.UserID, record.InivitationID), std::make_tuple("12", "0", ""));
    EXPECT_EQ(std::tie(record.FollowListSortPriority, record.ProfileListSortPriority), std::make_tuple(0, 3));
    EXPECT_EQ(std::tie(OptionUtil::SSType, OptionUtil::LightType, OptionUtil::SelectedDeckId),
              std::make_tuple(2, 1, 1));
    EXPECT_TRUE(OptionUtil::EffectsFlag);
    // An absent notify_flag reads as false, although a new record starts with true. The two sets
    // of defaults must not be merged.
    EXPECT_FALSE(OptionUtil::NotifyFlag);
}

// Both key and value are compared with literals. Writing and reading back would still agree after
// a change to the encryption, but records already stored would become unreadable; the literals
// catch that.
TEST_F(LocalDataTest, TheEncryptedFormMatchesTheOpensslCommand) {
    BattleSettingData record, read;
    // The flag belongs to each object, so the reader needs it as well as the writer.
    record.bEncryption = read.bEncryption = true;
    record.IsAuto = true;
    record.Write();
    EXPECT_EQ(
        Store().Get("ulrNfA/facg2KF9QTupxjbGvO7I6CZLFgXm2B/LlgGk="),
        "uTJCwb9vUYMLX8J68nepn1S//hX2KIJblYR+1jECgb4PtInk6dLF/C51VcahVhszO2LwkiWMR6ea/2YxBwLJgsvROvzznLYibhpdSTNNuiA=");
    read.Read();
    EXPECT_TRUE(read.IsAuto);
}

TEST_F(LocalDataTest, ADamagedRecordIsReportedOnceAndBackedUpBeforeItIsReplaced) {
    ExpectError("userdata");
    engine::Scope listening;
    Log::Listen({listening, [](engine::LogLevel, const std::string& message) {
                     // The damaged text may hold account data, so no log line may quote it. Every
                     // case below contains this word.
                     EXPECT_THAT(message, testing::Not(HasSubstr("secret")));
                 }});
    // Four depths of damage: not Base64, JSON that breaks off, JSON that is not an object, and a
    // sound object whose inner list has text where numbers belong. The suffix is plain for the
    // first backup and counts from 2 after that.
    const std::pair<std::string, const char*> cases[] = {
        {"secret!", ".damaged"},
        {Kp::ToBase64(R"({"guid":"secret)"), ".damaged2"},
        {Kp::ToBase64(R"(["secret"])"), ".damaged3"},
        {Kp::ToBase64(R"({"guid":"secret","hidden_gacha_group_ids":"[\"x\"]"})"), ".damaged4"}};
    std::size_t told = 0;
    for (const auto& [text, suffix] : cases) {
        Store().Set(kUserKey, text);
        // The record is loaded twice, here and by OptionUtil, yet the count below may grow by only
        // one message.
        const auto record = LocalDataManager::Load<LocalSaveData>();
        OptionUtil::Load();
        EXPECT_EQ(record->GUID, "");
        EXPECT_TRUE(OptionUtil::SoundFlag);
        EXPECT_EQ(Messages().size(), ++told);
        // Saving is what replaces the damaged text, so the next load finds a sound record.
        OptionUtil::Save();
        EXPECT_FALSE(LocalDataManager::Load<LocalSaveData>()->IsDamaged());
    }
    EXPECT_THAT(Messages().at(0), HasSubstr("データ連携"));
    // Checked after all four rounds, so that a later backup which overwrote an earlier one would
    // be noticed.
    for (const auto& [text, suffix] : cases) EXPECT_EQ(Store().Get(kUserKey + suffix), text);
}

TEST_F(LocalDataTest, ACorruptStoreIsLeftAloneAndThePlayerIsTold) {
    ExpectError("userdata");
    // Something has to be stored first, or there would be no file to spoil.
    Store().Set("any", "thing");
    // Lets go of the open store, so that the next use reads the files again. The notices have to
    // be connected anew afterwards.
    engine::ResetAll();
    const Bytes junk(8192, 'x');
    std::vector<std::filesystem::path> files(std::filesystem::directory_iterator(engine::Folders::Data()), {});
    ASSERT_FALSE(files.empty());
    for (const auto& file : files) engine::WriteFile(file, junk);
    ConnectNotices();

    OptionUtil::Load();
    // Saves twice, but the failure to save is told once: the list below has one message for
    // loading and one for saving.
    OptionUtil::Save();
    OptionUtil::Save();
    EXPECT_THAT(Messages(), ElementsAre(HasSubstr("読み込めません"), HasSubstr("保存できません")));
    for (const auto& file : files) EXPECT_EQ(engine::ReadFile(file), junk);
}

TEST_F(LocalDataTest, SavingOptionsKeepsTheAccountAndSwitchesTheNotification) {
    const auto device = Kp::RecordingDevice::Install();
    LocalSaveData stored;
    stored.UserID = "42";
    // The order matters: the options are loaded before the user id is stored. Save must therefore
    // fetch the record again, or it would write back an account without its id.
    OptionUtil::Load();
    stored.Write();
    // Lies ahead of the test clock, which stands at 1'800'000'000, so there is a recovery to
    // announce.
    GameData::userData->apRecoveryTime = 1'900'000'000;
    OptionUtil::BgmVolume = 0.9f;
    OptionUtil::Save();
    stored.Read();
    EXPECT_EQ(std::tie(stored.UserID, stored.BgmVolume), std::make_tuple("42", 0.9f));
    EXPECT_EQ(device->notifications.size(), 1u);
    OptionUtil::NotifyFlag = false;
    OptionUtil::Save();
    EXPECT_TRUE(device->notifications.empty());
}

TEST_F(LocalDataTest, EachCostumeListHasATextOfItsOwn) {
    const auto lists = engine::EnumValues<CostumeSortSettingData::DataType>();
    CostumeSortSettingData written, read;
    // Each list gets its own name as its text. If two lists shared a key, the later name would
    // show up in both.
    for (const auto list : lists) written.Text(list) = engine::EnumName(list);
    ASSERT_TRUE(written.Write());
    read.Read();
    for (const auto list : lists) EXPECT_EQ(read.Text(list), engine::EnumName(list));
}

TEST_F(LocalDataTest, RoomSlotsBelongToOneAccount) {
    GameData::userData->invitationId = "AAA";
    const auto slot = DioramaSettingData::LoadSlot(1);
    slot->Title = "部屋";
    // The length is given because the first byte is zero and would end a C string. The room's data
    // is binary and must come back whole.
    slot->Json = Bytes("\0\xff", 2);
    slot->Write();
    slot->Init();
    EXPECT_EQ(DioramaSettingData::LoadSlot(1)->Json, Bytes("\0\xff", 2));
    EXPECT_EQ(slot->Time, 1'800'000'000);

    GameData::userData->invitationId = "BBB";
    EXPECT_FALSE(DioramaSettingData::LoadSlot(1)->Json);
    slot->Delete();
    slot->Read();
    EXPECT_FALSE(slot->Json);
}

TEST_F(LocalDataTest, ABackupIsFoundByItsOwnerAlone) {
    const auto playAs = [](const char* id) { GameData::userData->invitationId = id; };
    const auto title = [] {
        // No backup and a backup without a title look the same here, so the titles used below are
        // not empty.
        const auto backup = DioramaSettingData::LoadBackup();
        return backup ? backup->Title : "";
    };
    // The room file names its owner. Only the shared backup is judged by it: BBB finds its own
    // backup below although that holds this same file.
    const Bytes file = Diorama::RoomFile{{.InvitationId = "AAA"}, {}}.Write();
    const auto write = [&](std::string name) {
        Diorama::MainData header;
        header.Title = std::move(name);
        EXPECT_TRUE(DioramaSettingData::WriteBackup(header, file));
    };
    // As earlier versions kept it, for all accounts together.
    DioramaSettingData shared(DioramaSettingData::AUTO_SAVE_NAME);
    ASSERT_TRUE(shared.Store("old", file));

    playAs("BBB");
    EXPECT_EQ(title(), "");
    write("other");
    EXPECT_EQ(title(), "other");
    // BBB clears only its own backup. The shared one belongs to AAA and must survive, as the "old"
    // title shows further down.
    DioramaSettingData::ClearBackup();
    EXPECT_EQ(title(), "");

    playAs("AAA");
    EXPECT_EQ(title(), "old");
    write("new");
    EXPECT_EQ(title(), "new");
    // Has to remove the shared backup too, or the title "old" would come back.
    DioramaSettingData::ClearBackup();
    EXPECT_EQ(title(), "") << "the newer one had superseded it";
}

TEST_F(LocalDataTest, ARoomHeaderMergesOnlyWhatItHas) {
    Diorama::MainData header{{.InvitationId = "AAA", .ProductId = 5, .Title = "old"}};
    // Init empties the title but keeps the owner and the product.
    header.Init(Diorama::ViewerMode::Edit, 1);
    // Name is taken over, and a target with only y gets 0 for x and z. The absent CameraPos leaves
    // the header's own position, and a CameraFov of 2 ends up as 30.
    header.GetJsonToData(
        JsonHelper::FromJson<Diorama::RoomHeader>(R"({"Name":"n","CameraFov":2,"CameraTargetPos":{"y":1.5}})"));
    EXPECT_EQ(
        JsonHelper::ToJson(header),
        R"({"InvitationId":"AAA","Ver":0,"ProductId":5,"Title":"","Time":0,"Name":"n",)"
        R"("CameraPos":{"x":0.014,"y":2.98,"z":2.65},"CameraTargetPos":{"x":0.0,"y":1.5,"z":0.0},"CameraFov":30.0})");

    const Diorama::RoomHeader stored{.InvitationId = "BBB", .ProductId = 6};
    // In View mode the owner and product already in the header win over the stored ones. Only an
    // empty owner is filled from the stored header, as the last step shows.
    header.Mode = Diorama::ViewerMode::View;
    header.GetJsonToData(stored);
    EXPECT_EQ(std::pair(header.InvitationId, header.ProductId), std::pair(std::string("AAA"), 5)) << "the server's";
    header.InvitationId.clear();
    header.GetJsonToData(stored);
    EXPECT_EQ(header.InvitationId, "BBB");
}

}  // namespace
