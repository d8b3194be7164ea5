// Opening, saving and leaving a room.

#include <random>

#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/records/room.h"
#include "kp/gzip_api.h"
#include "screens/room/editor/edit_controller.h"
#include "stage/controller/bg_controller.h"
#include "stage/dvn/dvn.h"
#include "tests/screens/room/editor_test.h"

namespace {

using namespace Diorama;
using enum StaresListType;
using testing::ElementsAre;

using RoomLoading = RoomEditorTest;

// The member carries its own outfit, face, motion and hold, and two sofas share a number, so a
// field or a duplicate lost on the way shows in the comparison. Leaving through another scene then
// shows whether the stage is emptied.
TEST_F(RoomLoading, BringsBackAllThatWasSavedAndLeavesTheStageEmpty) {
    auto member = At(Chara, 1, {0.5f, 0, 1});
    member.CostumeId = 103;
    member.Accessory = false;
    member.Holds = {true, false};
    member.HoldPos[0] = {2, 1, 3};
    member.FacialNo = 1202;
    member.FacialName = "smile";
    member.MotionName = "m_think";
    member.MotionNormalize = 0.25f;
    // A motion that ran on would have left 0.25 by the time it is saved, so it stands still.
    member.MotionSpeed = 0;
    auto sofa = At(Object, kSofa, {-1, 0, -2});
    sofa.Scale = 3;
    sofa.Lock = true;
    const auto room = drive::RoomOf({member, sofa, At(Unique, kSlime, {2, 0, 0}), At(Object, kSofa, {2, 0, -3})});
    Open(room);
    Select(2);
    Play("shot restored");

    auto saved = RoomFile::Read(Editor().CreateSaveData(false, false).get());
    for (auto& item : saved.items) item.Bank = 0;
    EXPECT_EQ(JsonHelper::ToJson(saved.items), JsonHelper::ToJson(room.items));
    EXPECT_EQ(saved.header.CameraPos, room.header.CameraPos);
    EXPECT_EQ(saved.header.InvitationId, GameData::userData->invitationId);
    EXPECT_EQ(Placed(1)->BaseController->GetColor(), Main::NonSelectColor);

    // The controller is looked at again after the room is left. It has to be switched off and to
    // have lost the tint of things not selected.
    const auto bank = Placed(1)->BaseController;
    SceneControlHelper::PushScene(Kp::SceneID::MENUPASSWORD);
    Play("wait-scene MENUPASSWORD");
    EXPECT_FALSE(bank->IsActive);
    EXPECT_EQ(bank->GetColor().r, 1);
    EXPECT_FALSE(dvn::Stage().GetController(0, dvn::Type::Bg)->IsActive);
    EXPECT_TRUE(dvn::Stage().GetManager(dvn::Type::Template)->GetAll().empty());
}

TEST_F(RoomLoading, NineBytesAreTheDefaultRoomAndTenABrokenOneThatIsLeftAsItIs) {
    drive::EnterRoom(driver, "123456789", ViewerMode::Edit);
    ASSERT_TRUE(driver.WaitUntil([] { return Editor().IsComplete(); }));
    EXPECT_EQ(Editor().TotalCost(), 600) << "a background and five members";
    Play("tap \"リセット\"");
    EXPECT_EQ(Editor().Touch->GetFov(), 30);
    Play("tap \"退出\"\ntap \"はい\"\nwait-scene HOME");

    drive::EnterRoom(driver, "1234567890", ViewerMode::Edit);
    // The message has to wait for the player, hence the long run of frames before the tap. Neither
    // the slot nor the backup may be written, or the player's broken file would be lost.
    Play("wait-text \"読み込めませんでした\"\nframes 400\nshot broken_room\ntap \"OK\"\nwait-scene HOME");
    EXPECT_EQ(Record::LoadSlot(1)->Json, "1234567890");
    EXPECT_EQ(Backup(), "");
}

TEST_F(RoomLoading, SkipsWhatCannotBePlacedAndAsksForNoPackThatDoesNotExist) {
    std::vector items(6, At(Chara, 2));
    items[0].MotionName = "no_such_motion";
    items[1].CostumeId = 987654;
    auto monster = At(Unique, kSlime);
    monster.MotionName = "no_such_motion";
    monster.MotionSpeed = 0;
    // Pose, face and costume entries are no things to place, so they are passed over, and of the
    // six members five stay. The slime is placed although its motion does not exist.
    items.insert(items.end(), {At(Pose, 1101), At(Face, 1201), At(Costume, 1), At(Object, kChair), monster});
    Open(items, ViewerMode::View);
    EXPECT_THAT(PlacedNumbers(), ElementsAre(10001, 2, 2, 2, 2, 2, kChair, kSlime));
}

TEST_F(RoomLoading, AVisitPassesOverWhatOnlyTheMemberViewerCanShow) {
    constexpr int kGuildHall = 1301;
    auto member = At(Chara, 1);
    member.MotionNo = 1102;
    member.MotionName = "m_think";
    // The pose loses its script in the catalogue, but a visit still plays the motion that the
    // record names. The guild hall gives way to the default background.
    GameData::miruModeMaster.Find([&](const auto& entry) { return entry->no == member.MotionNo; })->scriptDiorama = "";
    Open({At(Bg, kGuildHall), member}, ViewerMode::View);
    ASSERT_THAT(PlacedNumbers(), ElementsAre(10001, 1));
    EXPECT_EQ(Placed(1)->Save().MotionName, "m_think");
}

TEST_F(RoomLoading, AVisitStopsFarAboveTheCostLimitButOnesOwnRoomLosesNothing) {
    const std::vector sofas(60, At(Object, kSofa));
    Open(sofas, ViewerMode::View);
    // 52 sofas and the background make 7900, and one more sofa would make 8050. The limit for
    // adding is 4000, but the owner's room opens whole even above it: 60 * 150 + 100 = 9100.
    EXPECT_EQ(Editor().TotalCost(), 100 + 52 * 150);
    Play("tap Return\nwait-scene HOME");
    Open(sofas);
    EXPECT_EQ(Editor().TotalCost(), 100 + 60 * 150);
}

TEST_F(RoomLoading, AVisitWithoutRoomDataShowsTheDefaultRoom) {
    drive::EnterRoom(driver, "123456789", ViewerMode::View);
    ASSERT_TRUE(driver.WaitUntil([] { return Editor().IsComplete(); }));
    EXPECT_EQ(Editor().BgData()->Stares->no, 10001);
}

TEST_F(RoomLoading, OpensWithoutWhatTheCatalogueLacksAndTellsTheOwner) {
    constexpr int kFountain = 10209, kUnknown = 987654;
    auto room = drive::RoomOf(
        {At(Object, kUnknown), At(Object, kFountain), At(Object, kChair), At(Unique, kUnknown), At(Object, kSofa)});
    for (const auto& entry : GameData::miruModeMaster)
        if (entry->no == kSofa) entry->scriptDiorama.clear();
    Open(room, ViewerMode::View);
    EXPECT_THAT(PlacedNumbers(), ElementsAre(10001, kFountain, kChair));
    Play("frames 400\ntap Return\nwait-scene HOME");
    EXPECT_EQ(Backup(), "") << "a visit saves nothing";

    // Index 0 is the background, so three items now carry the unknown number. The message names it
    // once, then the fountain, which the visit did show, and the sofa, whose script was cleared
    // above.
    room.items[0].No = kUnknown;
    Open(room);
    Play("wait-text \"Code:987654, 10209, 10202\"\nframes 10\nshot room_without\ntap \"OK\"");
    EXPECT_THAT(PlacedNumbers(), ElementsAre(kChair, 10001)) << "a room has a background";
    EXPECT_EQ(RoomFile::Read(Record::LoadSlot(1)->Json.value()).items.size(), 6u) << "until the player saves";
}

TEST_F(RoomLoading, AShortFileListCostsNoOutfitInOnesOwnRoom) {
    auto member = At(Chara, 1);
    member.CostumeId = 103;
    const auto isHers = [](const auto& file) { return engine::Contains(file.first, "costume_103_1"); };
    // Exactly one file is taken off the list, the outfit's own. In one's own room the list must
    // not decide, or a list that is too short would undress the member.
    ASSERT_EQ(std::erase_if(GameData::files, isHers), 1u);
    Open({member});
    EXPECT_EQ(Placed(1)->CostumeId(), 103);
}

TEST_F(RoomLoading, WhatTheServerHasWithdrawnGivesWayToHerUsual) {
    auto undressed = At(Chara, 1), still = At(Chara, 2), reachable = At(Chara, 1);
    // Taken before the records are changed, so this is how plain members are saved. Both have to
    // end up like this, with the motion, the zero speed and the start at 0.25 gone as well.
    const auto usual = JsonHelper::ToJson(std::vector{undressed, still});
    undressed.CostumeId = 987654;
    undressed.MotionNo = StageData::kSpecialPose;
    undressed.MotionName = "m_pose_7";
    still.MotionNo = 1202;
    still.MotionName = "no_such_motion";
    still.MotionNormalize = 0.25f;
    still.MotionSpeed = 0;
    reachable.CostumeId = 103;
    const auto room = drive::RoomOf({undressed, still, reachable});
    const auto placed = [] {
        std::vector records{Placed(1)->Save(), Placed(2)->Save()};
        for (auto& record : records) record.Bank = record.FacialNo = 0;
        return JsonHelper::ToJson(records);
    };

    // Two kinds of failure are mixed here. After the retries costume_103_1 loads, while
    // costume_987654 is still missing and is reported as withdrawn.
    Play(R"(allow-missing "costume_987654"
            allow-missing "no_such_motion"
            fail costume_987654 503
            fail costume_103_1 503)");
    drive::EnterRoom(driver, room.Write(), ViewerMode::Edit);
    Play("tap \"リトライ\"\ntap \"リトライ\"\nwait-text \"配信終了\"\nframes 10\nshot withdrawn\ntap \"OK\"");
    EXPECT_EQ(placed(), usual);
    EXPECT_EQ(Placed(3)->CostumeId(), 103);
    EXPECT_EQ(Record::LoadSlot(1)->Json, room.Write()) << "until the player saves";
    Play("tap \"退出\"\ntap \"はい\"\nwait-scene HOME");

    // A visitor hears nothing of it, even without a list that tells what there is.
    GameData::files.clear();
    Open(room, ViewerMode::View);
    Play("frames 10\nexpect-no-text \"配信終了\"");
    EXPECT_EQ(placed(), usual);
}

TEST_F(RoomLoading, AMemberWhoseOutfitsAreRefusedIsPlacedWithoutThem) {
    // The refusal meets one request. The second member has the same number but still gets the list
    // of outfits.
    Play("fail /getModelCostumeList code 330");
    drive::EnterRoom(driver, drive::RoomOf({At(Chara, 1), At(Chara, 1)}).Write(), ViewerMode::Edit);
    Play("tap \"OK\"");
    ASSERT_TRUE(driver.WaitUntil([] { return Editor().IsComplete(); }));
    EXPECT_EQ(Placed(1)->ModelCostumeList.size(), 0);
    EXPECT_GT(Placed(2)->ModelCostumeList.size(), 0);
}

TEST_F(RoomLoading, TheBackupComesSeventySecondsAfterAnyNumberOfSaves) {
    Open({At(Object, kChair)});
    // A save puts the backup off for 70 seconds, at 30 frames a second. After 2070 frames, or 69
    // seconds, there is none, and 60 frames later it has come. Several saves in a row must not
    // shift that moment.
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(Editor().Save(false));
    driver.Frames(69 * 30);
    EXPECT_EQ(Backup(), "");
    driver.Frames(2 * 30);
    EXPECT_EQ(RoomFile::Read(Backup()).items.size(), 2u);
    Play("tap \"退出\"\ntap \"はい\"\nwait-scene HOME");
    EXPECT_EQ(Backup(), "");
}

TEST_F(RoomLoading, ASaveThatFailsSaysSoAndKeepsTheBackup) {
    Open({At(Object, kChair)});
    // Eleven seconds without a save give the first backup time to be written. The failed save must
    // not clear it.
    driver.Frames(11 * 30);
    const auto before = Record::LoadSlot(1)->Json;
    RefuseWritesOf(*Record::LoadSlot(1));
    Play("tap SaveButton\ntap \"保存する\"\nwait-text \"保存できませんでした\"\nexpect-no-text \"保存完了\"");
    EXPECT_NE(Backup(), "");
    EXPECT_EQ(Record::LoadSlot(1)->Json, before);
}

TEST_F(RoomLoading, ARoomCanBePostedAfterTheContestAndOnTheNextDay) {
    // The top screen is visited before the clock moves on. The first post is then turned down
    // because voting has closed, and the same button leads to a post that succeeds.
    Play("goto DIORAMATOP\nwait-text voteIcon");
    Open(drive::RoomOf({}));
    Play(R"(pass-time 1300000
            tap SaveButton
            tap "投稿する"
            until-text "投稿しますか？" try CharaSelectWindow/DialogPositiveButton CharaSelectWindow/CharaIcon
            tap ConfirmDioramaPostDialog/DialogPositiveButton
            wait-text "投票の受付は終了しました。"
            tap "OK"
            tap "投稿する"
            tap ConfirmDioramaPostDialog/DialogPositiveButton
            wait-text "投稿できました。"
            tap "キャンセル")");

    // The server tells of likes once, here first with a record that the editor asked for.
    const auto liked = [&](int before, int now) {
        // Amends just the next reply, so the notice comes once and is lost unless the code that
        // asked keeps it.
        driver.Server().TheGame().AmendNext(NetworkConst::API::GetDioramaTop, [=](OrsolResponse& reply) {
            using Change = OrsolResponse::ValueChangeDialogData;
            reply.dioramaTop->iineDialog = MakeRef<Change>(Change{before, now});
        });
    };
    liked(3, 5);
    // With a count of 0 the editor asks the server again. The first answer is an error, so no
    // confirmation opens. The second brings a fresh count, and the dialog shows it going from 2 to
    // 1.
    Editor().MainData.SetUploadNum(0);
    Play(R"(fail /getDioramaTop code 330
            tap SaveButton
            tap "投稿する"
            tap "OK"
            frames 10
            expect-no-text ConfirmDioramaPostDialog
            tap "投稿する"
            wait-text "2 → 1")");
    // The earlier notice, 3 to 5, came with the editor's request. Together with this one, 5 to 6,
    // it makes 2 + 1 = 3 likes, the number expected on the screen.
    liked(5, 6);
    Play("goto DIORAMATOP\nwait-text \"イイネ獲得\"\nexpect-text \"3回\"");
}

TEST_F(RoomLoading, ANewRoomThatCannotBeWrittenLeavesItsSlotEmpty) {
    RefuseWritesOf(*Record::LoadSlot(1));
    Play("include include/create_tab.steps\ntap Slot1\ntap \"はい\"\nwait-text \"保存できませんでした\"\ntap \"OK\"");
    EXPECT_FALSE(Record::LoadSlot(1)->Json);
}

TEST_F(RoomLoading, ACaptureThatCannotBeWrittenSaysSo) {
    Open(std::vector<StageData>());
    const auto pictures = engine::Folders::Pictures() / "velnazelth";
    constexpr auto kCapture = "tap \"撮影\"\nwait-text \"画像を保存できませんでした\"\ntap \"OK\"";
    engine::WriteFile(pictures, "a file in the folder's place");
    Play(kCapture);
    // Even the superuser cannot look into a link to itself.
    std::filesystem::remove(pictures);
    std::filesystem::create_symlink(pictures, pictures);
    Play(kCapture);
}

TEST_F(RoomLoading, EverythingInTheCatalogueCanBeShownAndPicked) {
    std::vector<StageData> things, backgrounds;
    for (const auto& entry : GameData::miruModeMaster) {
        if (entry->scriptDiorama.empty() || entry->useFlag == 2) continue;
        if (TypeOf(entry) == Bg) backgrounds.push_back(At(Bg, entry->no));
        if (TypeOf(entry) == Object || TypeOf(entry) == Unique) things.push_back(At(TypeOf(entry), entry->no));
    }
    for (const auto& background : backgrounds) {
        std::vector items{background};
        // Takes up to nine things from the end of the list and sets them in rows of three. For i =
        // 4, x is 1 * 2.2 - 2.2 = 0 and z is 1 * -2 + 1.5 = -0.5, since i / 3 is a whole number.
        for (int i = 0; i < 9 && !things.empty(); ++i, things.pop_back()) {
            items.push_back(things.back());
            items.back().Pos = {i % 3 * 2.2f - 2.2f, 0, i / 3 * -2.f + 1.5f};
        }
        Open(items, ViewerMode::View);
        Play(Format("shot showroom_{0}", background.No));
        for (const auto& item : Editor().TargetData())
            EXPECT_TRUE(item == Editor().BgData() || item->BaseController->Height > 0) << item->Stares->name;
        Play("tap Return\nwait-scene HOME");
    }
    // Nine things per background have to be enough. If the catalogue outgrows that, this fails
    // instead of leaving things untried.
    EXPECT_TRUE(things.empty());
}

// Damages rooms at random but repeatably: the generator starts from a fixed number plus the seed
// flag, and the helpers draw their choices from it. Adding or removing a draw changes the mutants
// that come after it.
class RoomMutation : public RoomEditorTest {
protected:
    // Gives 0 to limit - 1. The limit must not be 0, as that would divide by zero.
    int Below(std::size_t limit) { return static_cast<int>(random_() % limit); }

    Bytes Damaged(Bytes bytes) {
        // Makes one to three edits, but stops when an erase has left nothing, since there is no
        // position to draw then.
        for (int edits = 1 + Below(3); edits > 0 && !bytes.empty(); --edits) {
            // The lengths are at the end.
            const std::size_t at =
                Below(2) ? Below(bytes.size()) : bytes.size() - 1 - Below(std::min<std::size_t>(bytes.size(), 12));
            switch (Below(4)) {
                case 0:
                    bytes[at] ^= static_cast<char>(1 << Below(8));
                    break;
                case 1:
                    bytes.erase(at, 1 + Below(20));
                    break;
                case 2:
                    // The random shift varies the length of the number, from ten digits down to a
                    // single 0 or 1.
                    bytes.insert(at, std::to_string(random_() >> Below(32)));
                    break;
                default:
                    bytes[at] = ",-0\"{]"[Below(6)];
            }
        }
        return bytes;
    }

    /// Still well-formed, with one value in `rarity` replaced. Those named in `kept` stay.
    Kp::Json Absurd(const Kp::Json& value, int rarity, const std::set<std::string>& kept = {}) {
        using Json = Kp::Json;
        // Now and then a whole branch gives way to one of four values, whatever its type: about
        // once in 120 values at rarity 3. A record can vanish this way along with the names in
        // kept.
        if (Below(rarity * 40) == 0) return std::array<Json, 4>{"NaN", 1e300, Json::Array{1, 2, 3}, Json()}[Below(4)];
        if (const auto* members = std::get_if<Json::Object>(&value.Get())) {
            Json::Object changed;
            for (const auto& [key, member] : *members)
                changed.emplace_back(key, kept.contains(key) ? member : Absurd(member, rarity, kept));
            return changed;
        }
        if (const auto* entries = std::get_if<Json::Array>(&value.Get())) {
            Json::Array changed;
            // About one entry in rarity gets 0 to 3 copies, and the others stay single. Each copy
            // is changed on its own, so repeated entries can differ.
            for (const auto& entry : *entries)
                for (int copies = Below(rarity) == 0 ? Below(4) : 1; copies > 0; --copies)
                    changed.push_back(Absurd(entry, rarity, kept));
            return changed;
        }
        // Strings and doubles below are replaced by their own type, so they get past a check of
        // types and reach the code that uses them. The doubles include one too small for a normal
        // float and two near its limits.
        if (Below(rarity) != 0) return value;
        if (std::holds_alternative<std::string>(value.Get()))
            return std::array<Json, 5>{"", "../..", "$arg0\n#finish", "<size=9999>{0}",
                                       std::string(5000, 'm')}[Below(5)];
        if (std::holds_alternative<double>(value.Get()))
            return std::array<Json, 6>{0.0, -1.0, 1e-40, 3e38, -3e38, 1e9}[Below(6)];
        return std::array<Json, 4>{0, -1, INT32_MAX, INT32_MIN}[Below(4)];
    }

    static RoomFile Sample() {
        return drive::RoomOf({At(Chara, 1), At(Unique, kSlime, {1, 0, 0}), At(Object, kSofa, {0, 0, -2})});
    }

    /// Other mutants come with --gtest_random_seed=N.
    std::mt19937 random_{20240901u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
};

TEST_F(RoomMutation, ADamagedFileIsReadOrRefused) {
    // Rebuilds the outer layers: the cipher text, a comma and its length. Damage beneath them then
    // gets past decryption and reaches the inner checks.
    const auto sealed = [](const Bytes& packed) {
        const auto cipher = Kp::Crypt::EnCrypt(packed, Kp::PaddingMode::PKCS7, Kp::Crypt::AesKey(), Kp::Crypt::AesIV());
        return Format("{0},{1}", cipher, cipher.size());
    };
    const auto header = JsonHelper::ToJson(Sample().header), items = JsonHelper::ToJson(Sample().items);
    const auto text = Format("{0}{1},{2},{3}", header, items, engine::Utf16Length(header), items.size());
    int read = 0;
    // Each round damages the same room at four depths: the finished file, the packed bytes, the
    // text before packing, and the items alone. That makes 4000 mutants, of which fewer than half
    // may be readable.
    for (int round = 0; round < 1000; ++round)
        for (const Bytes& mutant :
             {Damaged(Sample().Write("picture")), sealed(Damaged(Kp::GZipApi::Compress(text))),
              sealed(Kp::GZipApi::Compress(Damaged(text))), RoomFile::Seal(header, Damaged(items))})
            read += RoomFile::IsReadable(mutant);
    EXPECT_GT(read, 0) << "some mutants get past every check";
    EXPECT_LT(read, 2000);
}

TEST_F(RoomMutation, ARoomOfAbsurdValuesIsShownOrLeft) {
    int shown = 0;
    for (int round = 0; round < 24; ++round) {
        const auto mode = round % 2 ? ViewerMode::Edit : ViewerMode::View;
        const auto items = Kp::Json::Parse(JsonHelper::ToJson(Sample().items));
        // The number and type stay, so that an item can still be found in the catalogue and get as
        // far as being placed.
        std::set<std::string> kept{"No", "type"};
        // In one's own room a pack that does not exist is asked for, which no journey may do.
        if (mode == ViewerMode::Edit) kept.insert({"CostumeId", "MotionName"});
        const auto file = RoomFile::Seal(Absurd(Sample().header.ToJson(), 3).Dump(), Absurd(items, 6, kept).Dump());
        drive::EnterRoom(driver, file, mode);
        // The editor has to agree with IsReadable: a file that it refuses must end in a message
        // and the way home.
        if (!RoomFile::IsReadable(file)) {
            Play("tap \"OK\"\nwait-scene HOME");
            continue;
        }
        ASSERT_TRUE(driver.WaitUntil([] { return Editor().IsComplete(); })) << round;
        // Selects each item in turn, the background included, so that absurd places and scales go
        // through selection too.
        for (int i = 0; i < std::ssize(Editor().TargetData()); ++i) Select(i);
        Play("drag 568 400 90 -200\npinch 568 400 3\nframes 5");
        EXPECT_TRUE(RoomFile::IsReadable(Editor().CreateSaveData(true, false).get())) << "drawn, and written back";
        ++shown;
        SceneControlHelper::PopScene();
        Play("wait-scene HOME");
    }
    // If nearly all of the 24 rooms were refused, the editor would hardly be tried, so a minimum
    // has to be shown.
    EXPECT_GT(shown, 4);
}

}  // namespace
