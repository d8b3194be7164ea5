/*
 * Damages content at random and checks that the engine either copes with it or refuses it with an
 * error that names its source. Mutated() makes the damage, and Play() takes a whole pack through
 * loading, a few frames and a drawn picture. Further tests aim the same damage at the picture
 * decoders and at the archive format, and the last one gives layouts that would grow without end.
 */
#include "engine/assets/pack.h"
#include "engine/render/graphics.h"
#include "tests/engine/sample_model.h"
#include "tests/engine/sample_picture.h"
#include "tests/engine/sample_sound.h"

namespace engine {
namespace {

// Uses many features at once so that a changed number can reach many parsers. The names have to
// agree with the keys of DamagedContent::files and with kClip, or the undamaged pack would not
// play.
constexpr char kLayout[] = R"xml(<Layout count="2"><Node>
  <Camera name="Eye" position="0 1 -5" fieldOfView="60" viewport="0 0 1 1" clearFlags="2"/>
  <Timeline duration="0.1" autoplay="true" loop="true">
    <transform target="Eye"><positionKey time="0" value="0 1 -5"/><positionKey time="1" value="1 1 -4"/></transform>
    <activation target="Sparks" from="0" to="1"/><clip target="Hero" start="0" length="1" state="Sway" fade="0.2"/>
    <ParticleSystem name="Sparks" burst="3" rate="20" duration="1" lifetime="1 2" shape="2" maxParticles="9"/>
    <Model name="Hero" model="flag" layer="1">
      <Add.Animator defaultState="Lift" speed="1"><state name="Sway" clip="sway"/></Add.Animator>
      <Add.AudioSource clip="beep" playOnEnable="true" volume="1"/>
    </Model>
  </Timeline>
  <Screen><GridLayout rows="1" columns="0" cellSize="90 40"><Repeat count="$count">
    <Text text="a" fontSize="$(20 + i)" outline="#000" outlineWidth="2" shrinkToFit="true" minFontSize="8" align="4"/>
    <Image sprite="photo" fill="1" fillAmount="0.5" scale="1"/>
  </Repeat></GridLayout></Screen>
</Node></Layout>)xml";

constexpr char kClip[] = R"(<Clip length="1"><Track node="Tip" property="rotation" keys="0: 0 0 0, 1: 0 90 0"
  ease="0 0, 1 1"/><Track node="Flag" property="SetAlpha" keys="0: 0, 0.5: 1"/></Clip>)";

/// Cuts it short, changes a byte, or swaps a number for an extreme one.
Bytes Mutated(Bytes bytes, bool isText) {
    // These are the limits of a 32-bit int and values near the ends of a float's range; 1e-38 is
    // already below the smallest normal float.
    static const std::vector<std::string> kExtremes = {"-1", "0", "99", "2147483647", "-2147483648", "3e38", "1e-38"};
    const auto pick = [](std::size_t count) { return Random::Range(0, static_cast<int>(count)); };
    // Of ten draws for text, one cuts, two change a byte and seven swap a number. Binary files
    // have no numbers to swap, so nine draws change a byte.
    const int way = pick(10);
    if (way == 0) return bytes.substr(0, pick(bytes.size()));
    if (way < 3 || !isText) return bytes.replace(pick(bytes.size()), 1, 1, static_cast<char>(pick(256)));

    std::vector<std::size_t> starts;
    // Collects where each number starts. A minus is not part of it: "0 1 -5" gives 0, 2 and 5, and
    // putting "-1" in the last place makes "--1", which is welcome damage too.
    for (std::size_t at = 0; (at = bytes.find_first_of("0123456789", at)) != Bytes::npos;
         at = bytes.find_first_not_of("0123456789.", at))
        starts.push_back(at);
    // The text must contain a digit, as at() throws on an empty list.
    const std::size_t at = starts.at(pick(starts.size()));
    return bytes.replace(at, bytes.find_first_not_of("0123456789.", at) - at, kExtremes[pick(kExtremes.size())]);
}

class DamagedContent : public EngineTest {
protected:
    /// False when it is refused. An error log that is not announced, or any other exception, fails the test.
    static bool Play(const Ref<AssetSource>& pack) {
        try {
            const auto layout = pack->Load<Template>("thing");
            // A refusal comes in two forms: a null template after a logged error, or a LoadError
            // thrown later, when the layout's parts are used.
            if (!layout) return false;
            const auto root = layout->Instantiate();
            // Four frames last 0.13 seconds, longer than the timeline's 0.1, so its loop is passed
            // as well.
            Frames(4);
            // Drawing makes the renderer work with the damaged meshes, pictures and texts.
            Graphics::Screenshot(32, 18, 1);
            root->DestroyNow();
            return true;
        } catch (const LoadError& error) {
            EXPECT_THAT(error.what(), testing::StartsWith("test"));
            return false;
        }
    }

    std::map<std::string, Bytes> files = {{"thing.xml", kLayout},
                                          {"sway.clip", kClip},
                                          {"beep.wav", Wave(16)},
                                          {"photo.jpg", EncodeJpeg(Picture(8, 8))},
                                          {"flag.png", EncodePng(Picture(2, 2))},
                                          {"flag.glb", SampleModel().Glb()}};
};

TEST_F(DamagedContent, PlaysOrIsALoadErrorThatNamesItsFile) {
    constexpr int kRoundsPerTextFile = 200, kRoundsPerBinaryFile = 40;
    // If the sound pack did not play, the refusals below would prove nothing.
    ASSERT_TRUE(Play(MakePack(files)));
    for (const auto& [name, whole] : files) {
        SCOPED_TRACE(name);
        // Only errors that name the damaged file are announced, so blaming another file fails the
        // test.
        ExpectError("test/" + name);
        // Both texts are XML and begin with "<", which none of the binary files do. That makes 2 x
        // 200 + 4 x 40 = 560 rounds.
        const bool isText = whole.starts_with('<');
        for (int round = 0; round < (isText ? kRoundsPerTextFile : kRoundsPerBinaryFile); ++round) {
            // Each round damages a new copy, so that faults do not pile up and only one file is
            // wrong.
            auto damaged = files;
            damaged[name] = Mutated(whole, isText);
            // Either result will do; the checks are inside Play().
            Play(MakePack(damaged));
        }
    }
}

TEST_F(DamagedContent, APictureIsWholeOrALoadError) {
    std::vector<Bytes> pictures;
    for (const PngKind& kind : PngKinds())
        for (const bool interlaced : {false, true}) pictures.push_back(MakePng(kind, interlaced));
    for (const bool progressive : {false, true}) {
        pictures.push_back(MakeJpeg(JCS_GRAYSCALE, "\x64", progressive));
        pictures.push_back(MakeJpeg(JCS_RGB, "\xC8\x64\x32", progressive));
        pictures.push_back(MakeJpeg(JCS_CMYK, "\xC8\x64\x32\xFF", progressive));
    }
    int whole = 0, refused = 0;
    for (int round = 0; round < 10'000; ++round) {
        const Bytes& sound = pictures[round % pictures.size()];
        const Bytes damaged = Mutated(Mutated(sound, false), false);
        try {
            // The checksums of a PNG are made to fit again, or nearly every change would be
            // refused there and never reach the decoder.
            const Picture picture =
                DecodePicture(sound.starts_with("\x89PNG") ? WithChecksumsOfPng(damaged) : damaged, "test");
            // A picture that is accepted must have all its pixels, at four bytes each, even if
            // their colours are wrong.
            EXPECT_EQ(picture.pixels.size(), std::size_t{4} * picture.width * picture.height);
            ++whole;
        } catch (const LoadError& error) {
            EXPECT_THAT(error.what(), testing::StartsWith("test: "));
            ++refused;
        }
    }
    // Both ends are reached, so the damage is neither too coarse nor without effect.
    EXPECT_GT(std::min(whole, refused), 1000);
}

TEST_F(DamagedContent, AnArchiveNeverGivesWrongBytes) {
    const Bytes whole = BuildPack(files);
    for (int round = 0; round < 500; ++round) {
        try {
            const auto pack = OpenPack("test", Mutated(whole, false));
            // A file that can no longer be found is acceptable, hence value_or(bytes). Only
            // content that differs from the original fails.
            for (const auto& [name, bytes] : files) EXPECT_EQ(pack->Read(name).value_or(bytes), bytes) << name;
        } catch (const LoadError& error) {
            EXPECT_THAT(error.what(), testing::StartsWith("test: "));
        }
    }
}

TEST_F(DamagedContent, ALayoutCannotInflateWithoutBound) {
    const std::string large(100'000, 'x');
    ExpectError("test/thing.xml:1: a value is too long");
    ExpectError("test/thing.xml:1: the layout is too large");
    // The first layout includes itself with a value four times as long at each level, over a
    // million characters after ten. The second asks for 90,000 names of 100,000 characters, 9
    // billion in all. The added empty string gives both entries of the list the same type.
    for (const std::string& layout :
         {R"(<Layout a="x"><Include layout="thing" a="$a$a$a$a"/></Layout>)" + std::string(),
          R"(<Layout><Repeat count="90000"><Node name=")" + large + R"("/></Repeat></Layout>)"})
        EXPECT_FALSE(Play(MakePack({{"thing.xml", layout}})));
}

}  // namespace
}  // namespace engine
