/*
 * Plays randomly damaged copies of the sample scripts and expects the stage to outlive them. The
 * test first fills two pools, whole lines and single words, from the undamaged scripts. Mutate()
 * draws on them to alter a text, and PlayThrough() runs the result to its last line, restarting
 * behind whatever stops it. The pools must be filled before the first mutant, as drawing from an
 * empty list would divide by zero. All draws come from one generator, so an added or dropped draw
 * changes the mutants that follow.
 */
#include <random>
#include <ranges>

#include "engine/platform/files.h"
#include "tests/stage/stage_test.h"
#include "tools/drive/sample_packs.h"

namespace {

/// Damages every sample script at random. Each may fail, but only through its own error.
class Mutation : public StageTest {
protected:
    static Files SampleScripts() {
        const std::filesystem::path root = "sandbox/content/scripts";
        Files scripts;
        // The names are paths relative to the root without extension, the way scripts call each
        // other. The root itself is relative, so the test depends on the directory it is started
        // in.
        for (const auto& file : std::filesystem::recursive_directory_iterator(root))
            if (file.path().extension() == ".txt")
                scripts[file.path().lexically_relative(root).replace_extension()] = *engine::ReadFile(file.path());
        // It has every command, so that its words reach the others too.
        scripts["Test/tour"] = *engine::ReadFile("tests/stage/tour.txt");
        scripts["Test/cast"] = *engine::ReadFile("tests/stage/cast_tour.txt");
        return scripts;
    }

    template <class List>
    auto& Any(List& list) {
        // The list must not be empty, because the remainder by a size of 0 is undefined.
        return list[random_() % list.size()];
    }

    std::string Mutate(const std::string& text) {
        auto lines = engine::Split(text, "\n");
        for (auto changes = 1 + random_() % 4; changes > 0; --changes) {
            auto& line = Any(lines);
            auto fields = engine::Split(line, " ");
            switch (random_() % 6) {
                case 0:
                    // This case and the next two change the line itself and go on with the next
                    // round. A break would lead to the Join() below, which would overwrite the
                    // line with its old fields.
                    line = Any(knownLines);
                    continue;
                case 1:
                    std::swap(line, Any(lines));
                    continue;
                case 2:
                    // The + 1 allows the full length and keeps the divisor above 0 when the line
                    // is empty.
                    line.resize(random_() % (line.size() + 1));
                    continue;
                case 3:
                    Any(fields) = Any(kOddities);
                    break;
                case 4:
                    Any(fields) = std::string(Any(knownWords));
                    break;
                default:
                    fields.erase(fields.begin() + random_() % fields.size());
            }
            line = engine::Join(fields, " ");
        }
        return engine::Join(lines, "\n");
    }

    /// Plays a text to its last line. Where it fails or waits, as it must for the packs that are not here, a new script
    /// takes up the lines that are left.
    void PlayThrough(const std::string& text) {
        SCOPED_TRACE(text);
        auto lines = engine::Split(text, "\n");
        dvn::DvnManager::Instance()->RemoveAll();
        for (std::size_t done = 0; done < lines.size();) {
            // The lines already done are blank but still there, so line numbers in errors and
            // positions match the traced text.
            Start(engine::Join(lines, "\n"), dvn::Args(1, 1, 101, "None"));
            // Messages would otherwise wait for a tap that never comes.
            dvn::SharedData().Auto = true;
            // At most 25 steps of 0.3 seconds, 7.5 seconds of play, before a waiting script is
            // given up.
            for (int frame = 0; frame < 25 && !script->IsFinish() && !script->IsFailed(); ++frame)
                engine::StepFrame(0.3f);
            const auto left = script->DvnsList | std::views::drop(script->Index);
            // Depth 0 marks a line that can start a script. Taking up a nested line would tear it
            // from its block.
            const auto next = std::ranges::find(left, 0, &dvn::ScriptLine::depth);
            done = next == left.end() ? lines.size() : std::max<std::size_t>(done + 1, next->position.line - 1);
            std::fill_n(lines.begin(), done, "");
            dvn::Scripts().Remove();
        }
        for (const auto type : {dvn::Type::Camera, dvn::Type::Chara, dvn::Type::Bg, dvn::Type::Message})
            ASSERT_TRUE(dvn::Stage().GetController(0, type));
    }

    std::vector<std::string> knownLines, knownWords;

private:
    // Among them are both ends of a 32-bit int, and numbers close to the largest float, which
    // overflow once they are added or multiplied.
    static constexpr std::array kOddities{"",  "-1", "0", "99", "2147483647", "-2147483648", "3e38", "3e38,3e38,3e38",
                                          "-", "$",  "@", ",,", "\xff\xfe",   "$target()",   "null", "0,0,0"};
    /// Other mutants come with --gtest_random_seed=N.
    std::mt19937 random_{20240607u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
};

TEST_F(Mutation, NoScriptCrashesOrFreezesTheClient) {
    const auto scripts = SampleScripts();
    SetCommonScripts(scripts);
    for (const auto& [name, text] : scripts) {
        for (const auto& line : engine::Split(text, "\n", false)) knownLines.push_back(line);
        for (const auto& word : engine::Split(text, " \n", false)) knownWords.push_back(word);
    }
    drive::CacheSamplePacks({"Chara/Parts/Hair/hair1", "Chara/Parts/Face/face1", "Chara/Parts/Body/body510",
                             "Chara/Parts/Accessory/hat", "Chara/Motion/m_nod.anim", "UniqueChara/Unique1"});
    // Both tours must run undamaged first. Otherwise a broken sample would pass for the effect of
    // a mutation, since errors are expected from here on.
    ASSERT_GT(Play(scripts.at("Test/cast")), 0);
    Start(scripts.at("Test/tour"));
    Frames(200);
    ASSERT_TRUE(script->IsEnd());

    ExpectError("script error");
    engine::Log::SetConsoleLevel(static_cast<engine::LogLevel>(99));
    for (const auto& [name, text] : scripts) {
        // The tours hold the most commands and get 200 mutants each. Others go by length: 40 line
        // breaks give 2 + 10 = 12.
        const auto rounds = name.starts_with("Test/") ? 200 : 2 + std::ranges::count(text, '\n') / 4;
        for (int round = 0; round < rounds; ++round) PlayThrough(Mutate(text));
    }
}

}  // namespace
