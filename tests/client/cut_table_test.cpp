// Ends the program in the middle of a deal of several requests, and goes back to what the player is then owed.

#include "tests/support/game_test.h"

namespace {

using sandbox::Fault;

/// A request that times out has been carried out, so only its reply is lost.
constexpr auto kNotSent = Fault::Kind::Unavailable, kNotAnswered = Fault::Kind::Timeout;

// A row is played in three parts: `before` runs undisturbed, `deal` runs until its request to
// `path` is made to fail, and `back` runs after a restart. A deal that finishes without reaching
// `path` fails the test.
struct Cut {
    // Becomes part of the test's name, so it must be unique and hold only letters, digits and
    // underscores.
    const char* name;
    /// The program ends during the deal, at the first request to `path`.
    std::string before, deal;
    const char* path;
    Fault::Kind how;
    /// From the next start.
    std::string back;
};

// Each piece ends with a line break, because pieces are joined by plain concatenation and a step
// must not run into the next one.
const std::string kLogin = "include include/login.steps\n", kVeteran = "include include/veteran.steps\n";
const std::string kFirstStage = "tap AreaQuest\ntap CategoryMain\ntap \"第1章\"\ntap \"草原の入り口\"\n";
const std::string kRaidStage =
    "tap AreaQuest\ntap CategoryEvent\ntap questBanner @2\ntap questButton\ntap \"イワモリの行進\"\n";
const std::string kWin = "wait-text Skill0/Selected\nwound enemies\nuntil-scene TITLE aim any\n";
const std::string kRetire = "tap \"リタイアする\"\ntap \"はい\"\nwait-text \"リザルトに移行します\"\ntap \"OK\"\n";
const std::string kReward = "wait-text \"STAGE CLEAR\"\n";

// Built at start-up from the strings above, in order of definition, so a piece used here must be
// defined before it.
const Cut kCuts[] = {
    {"battle", kVeteran, "battle 1 1\n" + kWin, "/battleResult", kNotSent,
     kLogin + kFirstStage + "tap \"再開する\"\n" + kReward},
    {"extreme", kVeteran, "battle 6 4\n" + kWin, "/battleResult", kNotSent,
     kLogin +
         "tap AreaQuest\ntap CategoryExtream\nuntil-text \"リタイアする\" try \"閉じる\" \"次へ\" \"OK\" "
         "\"第四の試練\"\n" +
         kRetire + kReward},
    {"raid", kVeteran, "battle 5 3\ntap \"キャンセル\"\n" + kWin, "/battleResult", kNotSent,
     kLogin + "tap AreaQuest\ntap \"レイドバトルへ\"\ntap \"イワモリ\"\n" + kReward},
    {"sortie", kVeteran + kFirstStage, "include include/set_out.steps\nwait-text Skill0/Selected", "/battleBegin",
     kNotAnswered, kLogin + "include include/resume_battle.steps\nwait-text Skill0/Selected"},
    {"encounter", kVeteran + "battle 14 1\ntap Cell_1_1\ninclude include/panel_begin.steps",
     "until-scene TITLE try \"OK\" TeamA/Choose rushButton/ComboBurst attackButton", "/battleResult", kNotSent,
     kLogin + "include include/resume_map.steps\nwait-text ArrowRight"},
    {"raid_beside_a_battle", kVeteran + "battle 1 1\nwait-text Skill0/Selected\nrestart\n" + kLogin + kRaidStage,
     "include include/set_out.steps\nwait-text Skill0/Selected", "/battleBegin", kNotAnswered,
     kLogin + kRaidStage + "tap \"再開する\"\nwait-text raidLogs"},
    {"login_bonus", "account fresh", "until-scene HOME try 568 200", "/loginBonus", kNotAnswered,
     "until-scene LOGINBONUS try 568 200"},
    {"supporters",
     "account fresh\n" + kLogin + kFirstStage + "include include/set_out.steps\nwait-text Skill0/Selected\n" +
         "wound enemies\ninclude include/win_battle.steps\n" + kReward +
         "pass-time 86400\nrestart\nuntil-scene COMMUNICATION try BonusOkButton 568 200",
     "until-scene HOME try 568 320\nwait-text talks0/Frame", "/getHome", kNotSent,
     "until-scene HOME try BonusOkButton 568 200\n"
     "until-text \"1人のユーザをサポートしました\" try InfoBanner/clickButton \"閉じる\""},
};

class CutTable : public GameTest, public testing::WithParamInterface<Cut> {};

TEST_P(CutTable, LeadsBackToWhatIsOwed) {
    // A type of its own, so that a step's own failure inside the deal cannot pass for the cut.
    struct End {};
    const Cut& cut = GetParam();
    Play(cut.before);
    std::atomic<bool> reached = false;
    driver.SetSaboteur([&](const std::string& path) -> std::optional<Fault> {
        // Only a matching path gets as far as the exchange, which lets just the first match fail:
        // a second /battleBegin would find the flag true and go through.
        if (path != cut.path || reached.exchange(true)) return std::nullopt;
        return Fault{cut.how};
    });
    // The cut is thrown from this hook because it runs inside Play, so the exception abandons the
    // rest of the deal's steps.
    driver.interruption = [&] {
        if (reached) throw End();
    };
    ASSERT_THROW(Play(cut.deal), End);
    // `reached` stays true, so a hook left in place would throw End again on the way back.
    driver.interruption = nullptr;
    driver.SetSaboteur(nullptr);
    // The steps are the check: one that cannot be done throws, which fails the test.
    Play("restart server\n" + cut.back);
}

INSTANTIATE_TEST_SUITE_P(, CutTable, testing::ValuesIn(kCuts), [](const auto& test) { return test.param.name; });

}  // namespace
