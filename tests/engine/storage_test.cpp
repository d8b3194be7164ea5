/*
 * Puts the key-value store, the file functions, the pack cache and the picture codecs through
 * failures: killed writers, full disks, unreadable folders and damaged bytes. FullDisk and
 * OneOpenFile bring about such failures by lowering a limit of the whole process for as long as
 * they live, so checks of what survived come after their scope. The cache writes packs in the
 * background and reports a failure some frames later, so its tests step frames or wait for the
 * writing to finish.
 */
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
#include <thread>

#include "engine/assets/pack.h"
#include "engine/assets/picture.h"
#include "engine/platform/files.h"
#include "engine/platform/key_value_store.h"
#include "tests/support/engine_test.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

using Storage = EngineTest;

// Gives nullopt if nothing was thrown. Exceptions of other types pass through and fail the test.
std::optional<StoreError::Kind> FailureOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const StoreError& failure) {
        return failure.kind;
    }
    return std::nullopt;
}

/// While it lives, writing past a small size fails as it does on a full disk.
struct FullDisk {
    // By now the member initializer has set SIGXFSZ to be ignored; otherwise a write past the
    // limit would kill the process instead of returning an error. Only the soft limit is lowered,
    // so the destructor may raise it again.
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{40'000, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
    }
    rlimit before{};
    void (*handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

/// While it lives, one file or folder can be open at a time, so that those below an open folder cannot be read.
struct OneOpenFile {
    OneOpenFile() {
        getrlimit(RLIMIT_NOFILE, &before);
        const int lowestFree = open("/", O_RDONLY);
        close(lowestFree);
        // The limit is one above the highest descriptor number allowed, and open() returns the
        // lowest free one. If 0 to 5 are taken it returns 6, and a limit of 7 leaves just that
        // number.
        const rlimit one{static_cast<rlim_t>(lowestFree) + 1, before.rlim_max};
        setrlimit(RLIMIT_NOFILE, &one);
    }
    ~OneOpenFile() { setrlimit(RLIMIT_NOFILE, &before); }
    rlimit before{};
};

TEST_F(Storage, AProcessKilledWhileWritingLeavesAWholeValue) {
    const fs::path file = folder / "store";
    const std::string values[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
    KeyValueStore(file).Set("key", values[0]);
    for (int round = 0; round < 12; ++round) {
        const pid_t writer = fork();
        if (writer == 0) {
            KeyValueStore store(file);
            for (int i = 1;; ++i) store.Set("key", values[i % 2]);
        }
        // The kill comes after 5 to 38 milliseconds, so that it hits different moments of a write.
        // The two values differ in length and letter, so a mixture equals neither.
        std::this_thread::sleep_for(std::chrono::milliseconds(5 + round * 3));
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        const auto value = KeyValueStore(file).Get("key");
        EXPECT_TRUE(value == values[0] || value == values[1]);
    }
}

TEST_F(Storage, AFullDiskKeepsTheOldContents) {
    KeyValueStore::Default().Set("key", "old");
    WriteFile(folder / "files/file", "old");
    {
        const FullDisk full;
        const std::string large(100'000, 'x');
        EXPECT_EQ(FailureOf([&] { KeyValueStore::Default().Set("key", large); }), StoreError::Kind::Full);
        EXPECT_THROW(WriteFile(folder / "files/file", large), FileError);
    }
    EXPECT_EQ(KeyValueStore::Default().Get("key"), "old");
    EXPECT_EQ(ReadFile(folder / "files/file"), "old");
    // The failed write must not leave a partial file beside the old one.
    EXPECT_EQ(std::distance(fs::directory_iterator(folder / "files"), {}), 1);
}

TEST_F(Storage, ADamagedStoreIsToldFromAnUnreadableOneAndLeftAlone) {
    const std::string rubbish(5000, 'x');
    WriteFile(folder / "damaged", rubbish);
    EXPECT_EQ(FailureOf([&] { KeyValueStore{folder / "damaged"}; }), StoreError::Kind::Corrupt);
    EXPECT_EQ(ReadFile(folder / "damaged"), rubbish);
    // The braces matter: with parentheses this statement would declare a variable named folder.
    EXPECT_EQ(FailureOf([&] { KeyValueStore{folder}; }), StoreError::Kind::Unreadable);
    EXPECT_THROW(ReadFile(folder), FileError);
    EXPECT_FALSE(ReadFile(folder / "absent"));
}

TEST_F(Storage, OnlyTheOwnerCanReadWhatIsStored) {
    KeyValueStore::Default().Set("key", "");
    WriteFile(Folders::Data() / "a/b", "");
    EXPECT_EQ(KeyValueStore::Default().Get("key"), "");
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        EXPECT_EQ(entry.status().permissions() & ~fs::perms::owner_all, fs::perms::none) << entry.path();
}

TEST_F(Storage, DamagedPacksAreLoadErrors) {
    const Bytes good = BuildPack({{"aa/Text.txt", std::string(5000, 'x')}});
    EXPECT_EQ(OpenPack("p", good)->Load<TextAsset>("AA/text")->bytes.size(), 5000u);
    EXPECT_TRUE(MakePack({})->Files().empty());

    Bytes bomb = good;
    // In a zip's central directory, the unpacked size stands 24 bytes into an entry. This claims
    // almost 2 GB for 5000 bytes, and the next one claims 257.
    bomb.replace(bomb.find("PK\1\2") + 24, 4, "\xF0\xFF\xFF\x7F");
    Bytes understated = good;
    understated.replace(understated.find("PK\1\2") + 24, 2, "\1\1");
    for (const Bytes& bad : {Bytes(), good.substr(0, good.size() / 2), Replace(good, "aa/", "../"), bomb, understated})
        EXPECT_THROW(PackCache::Store("bad", 1, bad), LoadError);
    EXPECT_FALSE(PackCache::Has("bad", 1));
}

TEST_F(Storage, TheCacheKeepsOneVersionAndDropsTheLongestUnused) {
    const Bytes pack = BuildPack({{"a.txt", "a"}});
    PackCache::SetLimit(pack.size() * 2);
    PackCache::Store("../old", 1, pack);
    PackCache::Store("../old", 2, pack);
    EXPECT_FALSE(PackCache::Has("../old", 1));
    EXPECT_TRUE(PackCache::Open("../OLD", 2));

    // Makes the first pack an hour older than the two that follow, so it is the one to go when the
    // third exceeds the limit of two.
    for (const auto& entry : fs::recursive_directory_iterator(Folders::Cache()))
        fs::last_write_time(entry, entry.last_write_time() - std::chrono::hours(1));
    PackCache::Store("b", 1, pack);
    PackCache::Store("c", 1, pack);
    EXPECT_FALSE(PackCache::Has("../old", 2));
    EXPECT_TRUE(PackCache::Has("b", 1));

    for (const auto& entry : fs::recursive_directory_iterator(Folders::Cache()))
        if (entry.is_regular_file()) fs::resize_file(entry, 10);
    EXPECT_FALSE(PackCache::Open("c", 1));
    EXPECT_FALSE(PackCache::Has("c", 1));
}

TEST_F(Storage, AFailedWriteOfAPackIsToldOnTheSameFrameHoweverSlowTheDisk) {
    const Bytes pack = BuildPack({{"a.txt", "a"}});
    std::vector<std::int64_t> told;
    const Callback<> tell{Owner::Forever(), [&] { told.push_back(Time::FrameCount()); }};
    PackCache::Store("kept", 1, pack, tell);
    EXPECT_TRUE(PackCache::Open("kept", 1)) << "a pack on its way to the disk is not downloaded again";
    EXPECT_TRUE(PackCache::Has("kept", 1));

    WriteFile(Folders::Cache() / "blocked", "");
    // The new root is a plain file, so no folder can be created under it and the write must fail.
    Folders::UseRoot(Folders::Cache() / "blocked");
    EXPECT_TRUE(PackCache::Store("lost", 1, pack, tell)->Has("a.txt"));
    const auto start = Time::FrameCount();
    Frames(100);
    // One report, exactly 60 frames after the call, whenever the disk's error came. It also shows
    // that the pack named "kept" reported nothing.
    EXPECT_THAT(told, testing::ElementsAre(start + 60));
}

TEST_F(Storage, FoldersThatCannotBeReadCostNoOtherPack) {
    const Bytes pack = BuildPack({{"a.txt", "a"}});
    const Callback<> tell{Owner::Forever(), [] { ADD_FAILURE() << "the pack was kept"; }};
    PackCache::SetLimit(pack.size());
    PackCache::Store("unreadable", 1, pack, tell);
    PackCache::FinishWriting();
    {
        const OneOpenFile one;
        PackCache::Store("b", 1, pack, tell);
        // Has to happen before the limit is lifted, or the pack might be written under normal
        // conditions.
        PackCache::FinishWriting();
    }
    // A failure is told after 60 frames, so one more would let it reach the callback, which fails
    // the test.
    Frames(61);
    EXPECT_TRUE(PackCache::Open("b", 1));
}

TEST_F(Storage, PacksOnTheirWayToTheDiskGetThereWhenTheProgramExits) {
    // The other process keeps its files inside this one's folder.
    const std::string before = fs::temp_directory_path();
    // The "threadsafe" style runs the program anew for the death test, and that process inherits
    // this variable. The files it leaves are therefore found below this test's folder.
    setenv("TMPDIR", folder.c_str(), 1);
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWhileWriting = [] {
        for (int i = 0; i < 20; ++i) PackCache::Store(Format("pack{0}", i), 1, BuildPack({{"a.txt", "a"}}));
        std::exit(0);
    };
    EXPECT_EXIT(exitWhileWriting(), testing::ExitedWithCode(0), "");
    setenv("TMPDIR", before.c_str(), 1);
    EXPECT_EQ(std::ranges::count(fs::recursive_directory_iterator(folder), ".zip",
                                 [](const auto& entry) { return entry.path().extension(); }),
              20);
}

TEST_F(Storage, ACachedPackWhoseContentsRotIsFetchedAgain) {
    PackCache::Store("a", 1, BuildPack({{"a.png", "sound"}}));
    ASSERT_TRUE(PackCache::Has("a", 1));
    // The replacement has the same length, so the archive's layout stays valid and opening
    // succeeds. Only reading the entry reveals that its contents do not match the checksum.
    for (const auto& entry : fs::recursive_directory_iterator(Folders::Cache()))
        if (entry.is_regular_file()) WriteFile(entry, Replace(*ReadFile(entry), "sound", "round"));
    EXPECT_THROW(PackCache::Open("a", 1)->Read("a.png"), LoadError);
    EXPECT_FALSE(PackCache::Has("a", 1));
}

TEST_F(Storage, PicturesSurviveEncodingAndDamageIsNamed) {
    const Picture drawn = RasterizeSvg(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="2" height="2"><rect width="2" height="1" fill="#f00" opacity=".5"/></svg>)",
        "a.svg", 2);
    const Bytes png = EncodePng(drawn);
    const Picture read = DecodePicture(png, "a.png");
    // At a scale of 2 the picture is 4 by 4 with the upper two rows filled. The eight bytes are
    // the last pixel of row 1, red at half alpha, and the first of row 2, which is empty.
    EXPECT_THAT(std::vector(read.At(3, 1), read.At(3, 1) + 8), testing::ElementsAre(255, 0, 0, 128, 0, 0, 0, 0));
    EXPECT_EQ(DecodePicture(EncodeJpeg(drawn), "a.jpg").width, 4);
    const auto named = testing::ThrowsMessage<LoadError>(testing::HasSubstr("bad"));
    // The signature takes 8 bytes and the header chunk 25, so 45 bytes give the size but break off
    // within the next chunk.
    EXPECT_THAT([&] { DecodePicture(png.substr(0, 45), "bad"); }, named);
    EXPECT_THAT([&] { RasterizeSvg("<svg", "bad"); }, named);
}

}  // namespace
