/*
 * Checks how a server's JSON reply becomes an OrsolResponse, is written back and is copied, and
 * which input is refused with a ReadError. One sample reply serves most of this: it is read,
 * written, deep-copied, turned into level tables and finally damaged at random. Further tests
 * cover size limits and lists that share their contents. GameData is global state, which the tests
 * on lists and level tables change.
 */
#include <random>

#include "data/game_data.h"
#include "data/record_io.h"
#include "data/records.h"
#include "kp/gzip_api.h"
#include "tests/support/engine_test.h"

namespace {

using record::ReadReply;
using testing::ElementsAre;
using Records = EngineTest;

// Holds the awkward cases on purpose: an unknown key, a null list, a null within a list, a server
// time beyond 32 bits, empty objects, and level tables with entries that do not belong there.
constexpr std::string_view kSample = R"({
    "status": {"code": "api-0", "message": "良い \"知らせ\"\n"}, "unknown": [{"a": 1}],
    "quest_list": null, "stage_list": [{"stage_id": 3}, null], "supporter_list": {}, "home": {"script": "Night"},
    "extra_data": {"is_tutorial": true, "url": null, "server_time": 5000000000},
    "battle": {"result": 10, "next": {"enemies": [{"type": 2, "conditions": [{"type": 77}]}]}},
    "lot_top": {"lot_param": {"12": {"resources": {"6": {"condition": {"1": {"cost": [0, 5]}}}}}, "3": {}}},
    "stage_clear_info": [{"data": [[{"user_costume": {"hp": 9, "skill": [{"name": "斬"}]}}], []]}],
    "vozud_event_info": {"event_costumes": [{"hp": 4, "event_item_rate": 1.5, "event_point_rate": 2}]},
    "costume_level_table": {"3": [100, "x", 250, 500], "4": [], "five": [1, 2], "6": 7}, "character_level_table": []
})";

void ExpectSample(const OrsolResponse& reply) {
    EXPECT_EQ(reply.status->message, "良い \"知らせ\"\n");
    EXPECT_FALSE(reply.questList);
    // The sample has no entry for this list or the next, yet one exists and the other does not. An
    // absent key leaves a member as the record starts out.
    EXPECT_TRUE(reply.userItemList);
    EXPECT_FALSE(reply.userCharaList);
    EXPECT_FALSE(reply.userData);
    EXPECT_TRUE(reply.questStageList[0]->conditions);
    // A null element keeps its place, so the positions of its neighbours stay the same.
    EXPECT_FALSE(reply.questStageList[1]);
    EXPECT_THAT(reply.supporterList->supportCostumeSetList.Items(), ElementsAre(0, 0, 0));
    // The sample gives only the script, Night. The 32 is the option's initial value, which a
    // missing key leaves alone.
    EXPECT_EQ(reply.homeData->script + reply.homeData->scriptOption, "Night32");
    EXPECT_EQ(reply.extraData->serverTime, 5'000'000'000);
    EXPECT_TRUE(reply.extraData->isTutorial);
    EXPECT_EQ(reply.battle->result, OrsolResponse::Battle::Result::ErrorBattleFinished);
    EXPECT_EQ(int(reply.battle->next->enemies[0]->conditions[0]->type), 77);
    const auto& [firstId, firstLot] = *reply.lotTop->lotParamDictionary.begin();
    // The keys are text, and \"12\" comes before \"3\" as text, though not as a number.
    EXPECT_EQ(firstId, "12");
    EXPECT_EQ(firstLot->lotResourcesDictionary.at("6")->lotConditionDictionary.at("1")->cost[1], 5);
    EXPECT_EQ(reply.stageClearInfoList[0]->data[0][0]->userCostume->skills[0]->name, "斬");
    const auto costume = reply.vozudEventInfo->eventCostumes[0];
    // 4 + 1.5 + 2 makes 7.5, so the fractions survive.
    EXPECT_EQ(costume->hp + costume->eventItemRate + costume->eventPointRate, 7.5f);
}

TEST_F(Records, ReadingWritingAndCopyingKeepAbsentApartFromEmpty) {
    const auto reply = ReadReply(kSample);
    ExpectSample(*reply);
    // The same expectations hold after a round trip, so writing must keep null, absent and empty
    // apart too.
    ExpectSample(*ReadReply(record::WriteReply(*reply)));

    const OrsolResponse copy = record::DeepCopy(*reply);
    // The original is changed deep inside and in a list. Lists share their contents when assigned,
    // so a shallow copy would show both changes.
    reply->stageClearInfoList[0]->data[0][0]->userCostume->skills[0]->name = "changed";
    reply->supporterList->supportCostumeSetList.clear();
    ExpectSample(copy);
}

TEST_F(Records, AValueThatDoesNotFitIsRefusedByKey) {
    // The gold is a 32-bit integer: 2147483648 is one more than it can hold. Text, fractions and
    // truth values are refused and not converted.
    for (const std::string value : {"\"1\"", "1.5", "2147483648", "true", "[]", "{}"})
        EXPECT_THAT([&] { ReadReply(R"({"user_data":{"gold":)" + value + "}}"); },
                    testing::ThrowsMessage<record::ReadError>(testing::HasSubstr("gold")))
            << value;
    // The first three are no object at all, the next two have the wrong kind of container, and
    // 1e300 is too large for the rate.
    for (const char* json :
         {"", "null", "[]", R"({"files":{}})", R"({"home":[]})", R"({"favorites":[{"rate":1e300}]})"})
        EXPECT_THROW(ReadReply(json), record::ReadError) << json;
}

TEST_F(Records, AReplyFarLargerThanAnyAccountIsUnreadable) {
    const auto reply = [](int count) {
        return R"({"favorites":[)" + engine::Join(std::vector<std::string>(count, "{}"), ",") + "]}";
    };
    // 40,000 list elements pass and 60,000 do not. Dictionary entries weigh more: the 20,001 below
    // are already too many.
    EXPECT_EQ(ReadReply(reply(40'000))->favorites.size(), 40'000);
    EXPECT_THROW(ReadReply(reply(60'000)), record::ReadError);

    std::string entries;
    for (int id = 0; id < 20'000; ++id) entries += engine::Format(R"("{0}":null,)", id);
    EXPECT_THROW(ReadReply(R"({"lot_top":{"lot_param":{)" + entries + R"("last":null}}})"), record::ReadError);
}

TEST_F(Records, ListsAreSharedEvenWhileEmpty) {
    const OrsolResponse reply;
    GameData::userDioramaStareNo = reply.userDioramastareNo;
    // Assigning a list shares it, while Copy makes a separate one. The 4 pushed through GameData
    // therefore shows up in the reply but not in the copy, which exists and stays empty.
    List<int> own = reply.userDioramastareNo.Copy();
    GameData::userDioramaStareNo.push_back(4);
    EXPECT_THAT(reply.userDioramastareNo.Items(), ElementsAre(4));
    EXPECT_TRUE(own && own.empty());
    EXPECT_THROW(own[0], std::out_of_range);
}

TEST_F(Records, LevelTablesStartAtZeroAndSkipWhatIsNoTable) {
    GameData::SetLevelTables(*ReadReply(kSample));
    // A zero is put in front, the text \"x\" is passed over and the last entry, 500, is left out,
    // so [100, \"x\", 250, 500] becomes 0, 100, 250. The key \"five\" is no number and the value
    // of \"6\" is no list, so neither gives a table.
    EXPECT_THAT(GameData::costumeLevelTable,
                ElementsAre(testing::Pair(3, ElementsAre(0, 100, 250)), testing::Pair(4, ElementsAre(0))));
    EXPECT_THAT(GameData::charaLevelTable, ElementsAre(0));
}

TEST_F(Records, MutatedRepliesAreReadOrRefusedAndNothingElse) {
    const std::vector<std::string> values{"null",  "true", "-1", "1e39",   "9223372036854775808",
                                          "\"x\"", "[]",   "{}", "[null]", "[[{}]]"};
    // The fixed seed makes each run the same, so the run number in a failure is enough to find it
    // again.
    std::mt19937 random(20260101);
    const auto damage = [&](std::string bytes) {
        const std::size_t place = random() % bytes.size();
        // Half the time one byte is overwritten, otherwise up to 15 are erased. The bytes must not
        // be empty, as the place is a remainder of their number.
        if (random() % 2)
            bytes[place] = char(random());
        else
            bytes.erase(place, random() % 16);
        return bytes;
    };
    // Random bytes rarely leave valid JSON, so a third of the runs put another value behind a real key.
    const auto retype = [&](std::string text) {
        // The search starts before the last colon, so it finds one. The old value moves behind a
        // new key: \"hp\":9 becomes \"hp\":-1,\"was\":9, which is still valid JSON.
        const std::size_t colon = text.find(':', random() % text.rfind(':'));
        return text.insert(colon + 1, values[random() % values.size()] + ",\"was\":");
    };
    const Bytes zipped = Kp::GZipApi::Compress(kSample);
    int read = 0, refused = 0;
    for (int run = 0; run < 6000; ++run) {
        std::string written;
        try {
            const std::string text = run % 3 == 0   ? retype(std::string(kSample))
                                     : run % 3 == 1 ? damage(std::string(kSample))
                                                    : Kp::GZipApi::Decompress(damage(zipped));
            written = record::WriteReply(*ReadReply(text));
        } catch (const record::ReadError&) {
            ++refused;
            continue;
        } catch (const Kp::DataError&) {
            // An archive too damaged to unpack says nothing about the reader, so it counts neither
            // as read nor as refused. Other exceptions escape and fail the test.
            continue;
        }
        ++read;
        // What was written must be readable and come out the same when written again. The damaged
        // text itself cannot be compared, since reading may drop parts of it.
        ASSERT_EQ(record::WriteReply(*ReadReply(written)), written) << "run " << run;
    }
    // Guards against a test that proves nothing because nearly all runs end the same way.
    EXPECT_GT(read, 500);
    EXPECT_GT(refused, 500);
}

}  // namespace
