/*
 * Checks that PNG and JPEG files become rows of plain four-channel pixels, and that broken or
 * hostile ones end in a LoadError. The files are made in memory by the sample helpers and then
 * altered byte by byte where a test needs a certain fault. DecodePicture shows a file as it is
 * stored, while DecodePhoto also turns it according to its orientation tag.
 */
#include "engine/assets/picture.h"

#include <random>

#include "engine/core/error.h"
#include "tests/engine/sample_picture.h"
#include "tests/support/engine_test.h"

namespace engine {
namespace {

using testing::ElementsAreArray;

// Returns ints so that a failed comparison prints numbers instead of characters. The coordinates
// must lie within the picture.
std::array<int, 4> PixelAt(const Picture& picture, int x, int y) {
    const std::uint8_t* pixel = picture.At(x, y);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

TEST(Pictures, EveryKindOfPngBecomesPlainColoursAsStored) {
    for (const PngKind& kind : PngKinds()) {
        for (const bool interlaced : {false, true}) {
            SCOPED_TRACE(Format("colour type {0}, {1} bits, interlaced {2}", kind.colorType, kind.bits, interlaced));
            const Picture picture = DecodePicture(MakePng(kind, interlaced), "sample");
            // This has to stop the test, because the loops below read pixels by the expected size.
            ASSERT_EQ(glm::ivec2(picture.width, picture.height), glm::ivec2(kSampleSide));
            for (int y = 0; y < kSampleSide; ++y)
                for (int x = 0; x < kSampleSide; ++x)
                    ASSERT_THAT(PixelAt(picture, x, y), ElementsAreArray(kind.shown[IsMarked(x, y)]));
        }
    }
}

TEST(Pictures, EveryKindOfJpegBecomesPlainColours) {
    // Both inks mean the same colour: 0x37, 0x9B and 0xCD are 55, 155 and 205, which are 255 minus
    // 200, 100 and 50. The length is given because the last byte is zero and would otherwise end
    // the string early.
    const Bytes ink("\x37\x9B\xCD\0", 4), invertedInk("\xC8\x64\x32\xFF");
    const std::array color{200, 100, 50, 255}, grey{100, 100, 100, 255};
    const std::pair<Bytes, std::array<int, 4>> cases[] = {
        {MakeJpeg(JCS_RGB, "\xC8\x64\x32"), color},     {MakeJpeg(JCS_RGB, "\xC8\x64\x32", true), color},
        {MakeJpeg(JCS_GRAYSCALE, "\x64"), grey},        {MakeJpeg(JCS_CMYK, invertedInk), color},
        {MakeJpeg(JCS_CMYK, ink, false, false), color},
    };
    for (int index = 0; const auto& [file, shown] : cases) {
        SCOPED_TRACE(index++);
        // The last pixel is taken because it is right only if the decoder got through to the end.
        const auto pixel = PixelAt(DecodePicture(file, "sample"), kSampleSide - 1, kSampleSide - 1);
        // JPEG is lossy, so a difference of 2 is allowed.
        for (int c = 0; c < 4; ++c) EXPECT_NEAR(pixel[c], shown[c], 2);
    }
}

/// With its first scan given so often.
Bytes WithScans(const Bytes& progressive, int count) {
    const std::string_view mark = "\xFF\xDA";
    // Needs a file with more than one scan, as a progressive one has.
    const auto first = progressive.find(mark), second = progressive.find(mark, first + 1);
    // A scan may have its tables before it.
    const auto end = std::min(second, progressive.find("\xFF\xC4", first));
    Bytes file = progressive.substr(0, first);
    // A count of 1 gives the file back unchanged; 2 puts the first scan in twice, which is still
    // valid.
    for (; count > 0; --count) file += progressive.substr(first, end - first);
    return file + progressive.substr(end);
}

TEST(Pictures, FilesMadeToDoHarmAreRefused) {
    const Bytes jpeg = MakeJpeg(JCS_RGB, "\xC8\x64\x32"), progressive = MakeJpeg(JCS_RGB, "\xC8\x64\x32", true);
    const auto tables = jpeg.find("\xFF\xC4"), scan = jpeg.find("\xFF\xDA");

    constexpr int kCodes = 510;
    Bytes crowdedTable = jpeg;
    // The 16 counts say how many codes there are of each length. Here the last two are 255 each,
    // so the table lists 510 codes where JPEG allows 256. Its length field 0x0211 is 529 = 2 + 1 +
    // 16 + 510, so the segment itself is well formed.
    const Bytes counts = Bytes(14, '\0') + "\xFF\xFF";
    crowdedTable.insert(tables, Bytes("\xFF\xC4\x02\x11\0", 5) + counts + Bytes(kCodes, '\1'));
    Bytes absentTable = jpeg;
    // Six bytes after the scan's mark stands the choice of tables for the first component. 0x33
    // picks number 3 of both sorts, which the file does not define.
    absentTable[scan + 6] = '\x33';

    Bytes arithmetic = jpeg;
    // Turns the mark of a baseline frame into that of an arithmetic-coded one.
    arithmetic[jpeg.find("\xFF\xC0") + 1] = '\xC9';

    Picture noise(8000, 9);
    std::minstd_rand random;
    for (auto& byte : noise.pixels) byte = static_cast<std::uint8_t>(random());
    const Bytes png = EncodePng(noise);
    // The height follows 8 bytes of signature, 8 of chunk head and 4 of width, so it fills bytes
    // 20 to 23.
    constexpr std::size_t kLowByteOfHeight = 23;
    Bytes moreThanItsRows = png;
    // The header now promises one row, but the data still holds nine.
    moreThanItsRows[kLowByteOfHeight] = '\1';

    // These two show that a repeated scan and the noise are fine in themselves, so the refusals
    // below come from the excess.
    EXPECT_EQ(DecodePicture(WithScans(progressive, 2), "sound").width, kSampleSide);
    EXPECT_EQ(DecodePicture(png, "sound").pixels, noise.pixels);
    for (int index = 0; const Bytes& file :
                        {crowdedTable, absentTable, arithmetic, WithScans(progressive, 38'000),
                         WithChecksumsOfPng(moreThanItsRows), jpeg.substr(0, scan + 20), Bytes("\xFF\xD8"), Bytes()})
        EXPECT_THROW(DecodePicture(file, "harmful"), LoadError) << index++;
}

TEST(Pictures, AJpegNeedsNoEndMark) {
    for (const bool progressive : {false, true}) {
        const Bytes whole = MakeJpeg(JCS_RGB, "\xC8\x64\x32", progressive);
        // Without its last two bytes a JPEG lacks only the end mark. Two more belong to the
        // picture's data, and their loss must be noticed.
        const Picture cut = DecodePicture(whole.substr(0, whole.size() - 2), "cut");
        EXPECT_EQ(cut.pixels, DecodePicture(whole, "whole").pixels);
        EXPECT_THROW(DecodePicture(whole.substr(0, whole.size() - 4), "damaged"), LoadError);
    }
}

TEST(Pictures, APhotoIsShownAsItsCameraWasHeld) {
    // A JPEG is coded in blocks of 8 x 8, so the white corner ends exactly between blocks and does
    // not bleed into its neighbours.
    constexpr int kBlock = 8, kWidth = 3 * kBlock, kHeight = 2 * kBlock;
    Picture drawn(kWidth, kHeight);
    for (int y = 0; y < kBlock; ++y) std::fill_n(drawn.At(0, y), kBlock * 4, 255);
    const Bytes jpeg = EncodeJpeg(drawn, 95);

    // Where the white corner, the first of the file, comes to lie.
    struct Case {
        int orientation;
        bool sideways, right, bottom;
    };
    // The tag knows 1 to 8; 0 and 9 must leave the picture as it is. With 6, for example, the 24 x
    // 16 photo becomes 16 x 24 and the white corner moves to the top right.
    const Case cases[] = {{0, false, false, false}, {1, false, false, false}, {2, false, true, false},
                          {3, false, true, true},   {4, false, false, true},  {5, true, false, false},
                          {6, true, true, false},   {7, true, true, true},    {8, true, false, true},
                          {9, false, false, false}};
    for (const auto& [orientation, sideways, right, bottom] : cases)
        for (const bool lowFirst : {false, true}) {
            SCOPED_TRACE(orientation);
            const Bytes file = WithOrientation(jpeg, orientation, lowFirst);
            const Picture photo = DecodePhoto(file, "photo");
            ASSERT_EQ(photo.width, sideways ? kHeight : kWidth);
            // Of the four corners just the expected one may be bright, which tells turning from
            // mirroring.
            for (const int x : {0, photo.width - 1})
                for (const int y : {0, photo.height - 1})
                    EXPECT_EQ(*photo.At(x, y) > 128, (x > 0) == right && (y > 0) == bottom);
            EXPECT_EQ(DecodePicture(file, "picture").width, kWidth);
        }
}

/// Anybody may send such files. A cost that grows with the square of their size outlasts the test's time limit.
TEST(Pictures, AnyNumberOfEmptySegmentsIsPassedOver) {
    constexpr int kFileSize = 4 << 20, kTurnedRight = 6;
    const auto crowded = [](const Bytes& file, std::size_t at, std::string_view segment) {
        Bytes crowd;
        while (crowd.size() < kFileSize) crowd += segment;
        return file.substr(0, at) + crowd + file.substr(at);
    };
    constexpr std::size_t kMark = 2, kPngHeader = 33;
    // The first is a segment whose length of 2 covers only the length field itself. The second is
    // a text chunk with no content, and its zero checksum is put right before decoding.
    const Bytes emptyNotes("\xFF\xE1\0\2", 4), emptyText("\0\0\0\0tEXt\0\0\0\0", 12);
    const Bytes jpeg = WithOrientation(EncodeJpeg({16, 8}), kTurnedRight), png = EncodePng({16, 8});
    // A width of 8 proves that the orientation was still found behind a million empty segments of
    // the same type.
    EXPECT_EQ(DecodePhoto(crowded(jpeg, kMark, emptyNotes), "jpeg").width, 8);
    EXPECT_EQ(DecodePhoto(WithChecksumsOfPng(crowded(png, kPngHeader, emptyText)), "png").width, 16);
}

}  // namespace
}  // namespace engine
