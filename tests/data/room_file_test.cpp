/*
 * Checks the file format of a room: an optional picture, then an encrypted, compressed text with a
 * header and a list of items, then the length of the cipher. Rooms are written and read back,
 * while hand-made envelopes show what other writers may produce and what must be refused. Around
 * wraps any text, even one with wrong lengths, whereas RoomFile::Seal wraps a header and list
 * correctly, so that a test can aim at either layer. The last test shows how values that can be
 * read but are out of range get bounded.
 */
#include "data/room_file.h"

#include <gmock/gmock.h>

#include "kp/gzip_api.h"

namespace {

using namespace Diorama;
using enum StaresListType;

// Built once and shared, so that what one helper encrypts another can decrypt.
const Kp::Settings& Keys() {
    static const auto keys = Kp::Settings::Sandbox();
    return keys;
}

/// The envelope around any text, lengths included.
Bytes Around(std::string_view text) {
    // Compressed first and encrypted second. The number after the last comma counts the bytes of
    // the cipher, not those of the text.
    const auto cipher =
        Kp::Crypt::EnCrypt(Kp::GZipApi::Compress(text), Kp::PaddingMode::PKCS7, Keys().bodyKey, Keys().bodyIv);
    return Format("{0},{1}", cipher, cipher.size());
}

// Passes one item through the whole format. It throws if the file is refused or holds no item.
StageData ReadItem(std::string_view json) {
    return RoomFile::Read(RoomFile::Seal("{}", Format("[{0}]", json), Keys()), Keys()).items.at(0);
}

TEST(RoomFile, ReadsBackTheSameWithOrWithoutAPicture) {
    RoomFile room{{"123456789", 2, 5, "星の部屋🌟, 1", 1700000000, "隊長", {1, 2, 3}, {0, 1, 0}, 41.5f},
                  {StageData::Create(0, Bg, 10001), StageData::Create(5, Chara, 2), StageData::Create(2, Unique, 9)}};
    room.items[1].Holds = {false, true};
    room.items[1].HoldPos[1] = {0.25f, 1.5f, -3};
    room.items[1].Lock = true;
    // The second picture contains commas and a number, like the trailer at the end of the file, so
    // the reader must not take the first match for it. The title has a comma too.
    for (const std::string picture : {"", "\xff\xd8,12,\xff\xd9"}) {
        const auto bytes = room.Write(picture, Keys());
        EXPECT_TRUE(bytes.starts_with(picture));
        const auto read = RoomFile::Read(bytes, Keys());
        EXPECT_EQ(read.header, room.header);
        EXPECT_EQ(read.items, room.items);
    }
    EXPECT_NEAR(room.items[1].Pos.x, std::sin(-40 * engine::kDegToRad), 1e-5);
}

TEST(RoomFile, ReadsWhatAnotherWriterCountsInUtf16Units) {
    // In UTF-16 the two characters and the star take 2 + 2 units, which makes the header 16 long.
    // In UTF-8 it would be 22 bytes, so taking the lengths for bytes would cut it short.
    const auto room = RoomFile::Read(Around(R"({"Title":"部屋🌟"}[{"Scale":2,"type":5,"No":7}],16,29)"), Keys());
    EXPECT_EQ(room.header.Title, "部屋🌟");
    const auto loud = RoomHeader::FromJson(Kp::Json::Object{{"Title", "\n" + std::string(99, 'a')}});
    // The line break is dropped and the rest is cut to the maximum length.
    EXPECT_EQ(loud.Title, std::string(RoomHeader::kMaxTitleLength, 'a'));
    EXPECT_EQ(room.items, (std::vector<StageData>{{.No = 7, .type = Object, .Scale = 2}}));
}

TEST(RoomFile, RefusesWhatIsNoRoom) {
    const auto good = RoomFile::Seal("{}", "[]", Keys());
    const auto cipher = good.substr(0, good.rfind(','));
    const auto many = [](int count, std::string entry) {
        return RoomFile::Seal("{}", "[" + engine::Join(std::vector(count, entry), ",") + "]", Keys());
    };
    // Both must be readable, or the refusals below would prove nothing. The second holds exactly
    // as many items as allowed, and one more is refused further down.
    ASSERT_TRUE(RoomFile::IsReadable(good, Keys()));
    ASSERT_TRUE(RoomFile::IsReadable(many(RoomFile::kMaxItems, JsonHelper::ToJson(StageData())), Keys()));
    // The cases go from the outside in: first the trailer, then the cipher, the two lengths, the
    // unpacked size and the JSON. In \"half a character\" a length of 2 takes the quote and the
    // first half of the star, and the bomb is 4 MiB of spaces that compress to very little.
    const std::map<std::string, Bytes> cases{
        {"no trailer", "a picture and no more"},
        {"no number", cipher + ",12x"},
        {"a negative length", cipher + ",-16"},
        {"a length beyond the file", cipher + ",4096"},
        {"a length beyond any number", cipher + ",99999999999999999999999"},
        {"half a block", cipher + ",15"},
        {"no cipher", std::string(32, 'x') + ",32"},
        {"one length", Around("{}[],2")},
        {"a long header", Around("{}[],5,2")},
        {"a long list", Around("{}[],2,3")},
        {"half a character", Around("\"🌟\"[],2,2")},
        {"a bomb", Around("{}[]" + std::string(4 << 20, ' ') + ",2,2")},
        {"a header that is no object", RoomFile::Seal("[1]", "[]", Keys())},
        {"a list that is none", RoomFile::Seal("{}", "{}", Keys())},
        {"too many items", many(RoomFile::kMaxItems + 1, "{}")},
        {"countless values", many(1, "{\"x\":[" + engine::Join(std::vector<std::string>(200'000, "0"), ",") + "]}")},
        {"not a number", many(1, R"({"Scale":"NaN"})")},
        {"beyond a float", many(1, R"({"Pos":{"x":1e99}})")},
    };
    for (const auto& [name, bytes] : cases) EXPECT_FALSE(RoomFile::IsReadable(bytes, Keys())) << name;
    // This room has two faults, and the message must name the number of items. That shows the
    // count is checked before the items are converted.
    EXPECT_THAT([&] { RoomFile::Read(many(RoomFile::kMaxItems + 1, R"({"Scale":"NaN"})"), Keys()); },
                testing::ThrowsMessage<Kp::DataError>(testing::HasSubstr("too long")))
        << "before any item is read";
}

TEST(RoomFile, BoundsWhatARecordSays) {
    const auto item = ReadItem(R"({"Holds":[true],"HoldPos":[],"Scale":1e30,"Pos":{"y":-1e30},"Rotation":{"z":725},)"
                               R"("MotionSpeed":-4,"MotionNormalize":1e9})");
    // The short Holds list is filled up, 1e30 is cut to 100 and -1e30 to -1000, and 725 degrees
    // become 5 after two full turns. Fields left out here, MotionSpeed among them, must come out
    // with their defaults.
    EXPECT_EQ(
        item,
        (StageData{
            .Holds = {true, false}, .MotionNormalize = 1, .Pos = {0, -1000, 0}, .Rotation = {0, 0, 5}, .Scale = 100}));
    // A missing scale must not become zero, which would make the item vanish.
    EXPECT_GT(ReadItem("{}").Scale, 0);

    EXPECT_EQ(ReadItem(R"({"MotionName":"Battle/bt_win_sd_1"})").MotionName, "Battle/bt_win_sd_1");
    // The last two and the backslash are JSON escapes, so the reader sees the real characters. A
    // name that could leave its folder or change the meaning of a path is dropped whole, not
    // repaired.
    for (const char* name : {"../x", "/x", R"(a\\b)", "a?b", "a#b", "a%2e", R"(a\nb)", R"(a\u0000b)"})
        EXPECT_EQ(ReadItem(std::string(R"({"MotionName":")") + name + "\"}").MotionName, "") << name;
}

}  // namespace
