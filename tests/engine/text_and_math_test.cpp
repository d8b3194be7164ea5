/*
 * Compares what the engine's formatting, text, date, maths and ordered map helpers return with
 * literal values. The tests stand apart from each other, except that formatting and parsing both
 * use the `Fruit` enum. Dates, angles and UTF-8 are converted in both directions, so a mistake on
 * either way shows.
 */
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

// Values count on from the one before: Apple is 0 and Plum is 0x10 + 1 = 17. No name has the value
// 3, so `Fruit{3}` prints as a number.
ENGINE_ENUM(Fruit, None = -1, Apple, Pear = 0x10, Plum)

TEST(Format, FollowsItsPatterns) {
    const std::pair<std::string, const char*> cases[] = {
        {Format("{1}{0}{{}}", "b", 'a'), "ab{}"},
        {Format("{0:D2} {1:D2} {2:D3}", 5, 123, -7), "05 123 -007"},
        {Format("{0:X2} {1:x}", 10, -1), "0A ffffffff"},
        {Format("{0:#,0} {1:#,0} {2:N0}", 1234567, 0, -1000), "1,234,567 0 -1,000"},
        {Format("{0:0.00} {1:0.00} {2:F1} {3:0.#}", 1.005f, -0.001f, 99.96, 5.f), "1.01 0.00 100.0 5"},
        {Format("{0:00} {1:0.000}", 7, 0.0005), "07 0.001"},
        {Format("[{0,4}][{1,-3}]", 12, "あ"), "[  12][あ  ]"},
        {Format("{0} {1} {2} {3}", 0.1f, 1.f / 3, 100.f, 12345678.f), "0.1 0.3333333 100 1.234568E+07"},
        {Format("{0} {1} {2} {1:D}", true, Fruit::Plum, Fruit{3}), "True Plum 3 17"},
        {Format("{0:#,0}", INT64_MIN), "-9,223,372,036,854,775,808"}};
    for (const auto& [actual, expected] : cases) EXPECT_EQ(actual, expected);
    for (const char* bad : {"{1}", "{0", "}", "{x}", "{0:?}", "{0,99999999}"})
        EXPECT_THROW(Format(bad, 1), UsageError) << bad;
}

TEST(Text, CountsAndCutsCharacters) {
    EXPECT_EQ(CharacterCount("aあ😀"), 3);
    EXPECT_EQ(Utf16Length("aあ😀"), 4);
    EXPECT_EQ(Substring("aあ😀b", 1, 2), "あ😀");
    EXPECT_EQ(Trim("\u3000 あ い\n\u3000"), "あ い");
    // An unfinished character of two bytes becomes one replacement and spares the `z` after it;
    // the three bytes of an encoded surrogate become one, too.
    EXPECT_EQ(ToUtf32("\xE3\x81z\xED\xA0\x80"), U"\uFFFDz\uFFFD");
    EXPECT_EQ(ToUtf8(ToUtf32("é😀")), "é😀");
    EXPECT_EQ(ParseInt(" +12 "), 12);
    for (const char* bad : {"", "1x", "+-1", "99999999999"}) EXPECT_FALSE(ParseInt(bad)) << bad;
    EXPECT_FALSE(ParseFloat("nan"));
    EXPECT_EQ(ParseEnum<Fruit>("apple", true), Fruit{0});
    EXPECT_FALSE(ParseEnum<Fruit>("apple"));
}

TEST(Dates, ConvertBothWays) {
    // With the offset of 32,400 seconds this is the last second of the leap day, so an offset or a
    // day lost on the way changes the text.
    const auto time = DateTime::FromUnix(951'836'399, 9 * 3600);
    EXPECT_EQ(time.ToString("yyyy/MM/dd HH:mm:ss M月d日"), "2000/02/29 23:59:59 2月29日");
    EXPECT_EQ(time.DayOfWeek(), 2);
    EXPECT_EQ(DateTime::Parse("2000-02-29 23:59:59")->ToUnix(9 * 3600), 951'836'399);
    EXPECT_FALSE(DateTime::Parse("2001-02-29"));
}

TEST(Maths, IsLeftHandedAndReadsAnglesBackInRange) {
    const auto near = [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-3f; };
    EXPECT_TRUE(near(Euler(0, 90, 0) * kForward, kRight));
    EXPECT_TRUE(near(Euler(90, 0, 0) * kForward, -kUp));
    // About z right turns to up, about x up turns to forward, and about y forward turns to right.
    EXPECT_TRUE(near(Euler(90, 90, 90) * kRight, kRight)) << "z, then x, then y";
    EXPECT_TRUE(near(ToEuler(Euler(-30, -100, 370)), {330, 260, 10}));
    // With x at 90 many triples of angles give the same rotation, so the rotations are compared
    // and not the angles.
    EXPECT_LT(Angle(Euler(ToEuler(Euler(90, 40, 10))), Euler(90, 40, 10)), 0.01f);
    EXPECT_TRUE(near(ToEuler(LookRotation({1, 0, 1})), {0, 45, 0}));
    EXPECT_TRUE(near(FromToRotation(kUp, -kUp) * kUp, -kUp));
    EXPECT_EQ(Normalize(Vec3(0)), Vec3(0));
    EXPECT_EQ(RoundToInt(2.5f), 2);
    EXPECT_EQ(RoundToInt(3.5f), 4);
    EXPECT_FLOAT_EQ(Curve::Parse("ease-in")->Evaluate(0.5f), 0.25f);
}

TEST(OrderedMaps, KeepInsertionOrderThroughErasing) {
    OrderedMap<std::string, int> map{{"z", 1}, {"a", 2}, {"m", 3}};
    // Erasing gives up the key's place, so `z` comes back at the end, with 3 + 1 = 4.
    map.erase("z");
    map["z"] = map.at("m") + 1;
    EXPECT_THAT(std::vector(map.begin(), map.end()),
                testing::ElementsAre(testing::Pair("a", 2), testing::Pair("m", 3), testing::Pair("z", 4)));
}

}  // namespace
