/*
 * Feeds texts to the script interpreter and checks the language itself: substitution, conditions,
 * jumps, includes, waiting and errors. The scripts report through event commands, whose texts
 * collect in events with a bar between them, while error messages collect in dialogs.
 * SetCommonScripts supplies the files that #include, #start and @ refer to. Play gives 1 for a
 * script that ends at once and -1 for one that still waits, so its result shows what a command
 * costs in frames.
 */
#include "data/local_date_time.h"
#include "stage/dvn/command.h"
#include "stage/dvn/options/loading.h"
#include "tests/stage/stage_test.h"

namespace {

using Language = StageTest;
using testing::ElementsAre;
using testing::StartsWith;

TEST_F(Language, ScriptsSayWhatTheyShould) {
    // $defArg1 fills argument 1 where the caller passes none: @say one gives one two, while @say
    // one 2 keeps the 2. The file ends its first line with \r\n, which must not get into the
    // value.
    SetCommonScripts({{"Common/say", "$defArg1 = two\r\nevent $arg0 $arg1"}, {"Test/Sub/x", "event sub $arg0"}});
    // This is 22:13 UTC on 14 November 2023. The $date case expects 07 on the 15th, which is nine
    // hours ahead.
    LocalDateTime::SetTime(1'700'000'000);
    // Of two labels with one name the first is the target. A #next without its label goes back to
    // the top, so $num0 counts 1, 2, 3. The longest variable name wins: $value10 is not $value1
    // and a 0. Functions run in an assignment but stay plain text in an event, and $random leaves
    // out its upper end, so 3,4 gives 3. The result of % takes the sign of the left side, as in -7
    // % 3 = -1.
    const std::pair<const char*, const char*> cases[]{
        // Lines
        {"// event no\n  \tevent a\tb\nlog event no", "a b"},
        {"event a\n#finish\nevent b", "a"},
        {"@say one\nevent after", "one two|after"},
        {"@say one 2", "one 2"},
        {"#include /Sub/x y\n#include Common/absent\nevent end", "sub y|end"},
        {"#label a\n$num0 = $num0 + 1\n#include /Sub/x $num0\n#if $num0 < 3\n#next a\n#endif", "sub 1|sub 1|sub 1"},
        {"cache 0 download ignored\nevent a", "a"},
        {"#next b\n#label a\nevent a\n#finish\n#label b\nevent b\n#next a\n#label a\nevent second", "b|a"},
        {"$num0 = $num0 + 1\nevent $num0\n#if $num0 < 3\n#next nowhere\n#endif", "1|2|3"},
        // Substitution
        {"event $value29 $num4 [$return] $branch $common $auto $adult $review $platform $environment",
         "0 0 [] 0 0 False false False Android a"},
        {"$value1 = a\n$value10 = b\nevent $value10$value1", "ba"},
        {"$return\t=\tx\n$common = 2 * 3\nauto true\nevent $return $common $auto\nauto false", "x 6 True"},
        {"event $random(3,4)\n$value0 = $random(3,4)\nevent $value0", "$random(3,4)|3"},
        {"$num0 = 1\n$value0 = $split($num0,a,b,c)\n$value1 = $date(yyyy/MM/dd_HH)\nevent $value0 $value1",
         "b 2023/11/15_07"},
        {"camera 1 pos 1,2,3\n\n$value0 = $target(Camera,1) + $targetL(Camera,1)\nevent $value0", "2,4,6"},
        {"$value0 = $state(Visible,Camera,1)\n$value1 = $state(Active,Camera,1)\n$value2 = $state(Name,Chara,9)\n"
         "$value3 = $state(EquipCostume,9)\nevent $value0 $value1 $value2 $value3",
         "False True CharaName 25001"},
        // Expressions
        {"$value0 = 7 / 2\n$value1 = -7 % 3\n$value2 = 1 / 3\n$value3 = 1 ^ 2\nevent $value0 $value1 $value2 $value3",
         "3.5 -1 0.3333333 0"},
        {"$value0 = 1,2,3 - @,a1,1\n$value1 = 1,2,3 * 1,1,1\n$value2 = 1 + 2 + 3\n$value3 = a + 1\n"
         "event $value0 $value1 $value2 $value3",
         "1,1,2 0,0,0 1 0,0,0"},
        // Conditions
        {"#if 1 == 2\n#if 1 == 1\nevent inner\n#else\nevent no\n#endif\n#elif 1 == 1.0\nevent yes\n\nevent too\n"
         "#elif 2 == 2\nevent no\n#else\nevent no\n#endif\nevent end",
         "yes|too|end"},
        {"event a\n#if 1 == 2\nevent never", "a"},
    };
    for (const auto& [text, expected] : cases) {
        // Jumps, includes and events cost no time, so each of these scripts is over in its first
        // frame.
        EXPECT_EQ(Play(text), 1) << text;
        EXPECT_EQ(events, expected) << text;
    }

    // Numbers are compared by value, so 10 < 9 is false although it would hold for text. Words can
    // be tested for equality but have no order. A condition that is incomplete counts as false
    // instead of failing the script.
    const std::pair<const char*, bool> conditions[]{{"10 < 9", false},       {"9 <= 9", true},
                                                    {"abc == abc", true},    {"abc < abd", false},
                                                    {"a != A", true},        {"1", false},
                                                    {"1 ==", false},         {"1 == 1 && 2 == 3", false},
                                                    {"1 == 1 2 == 2", true}, {"1 == 2 && 1 == 1 || 3 > 2", true}};
    for (const auto& [condition, holds] : conditions) {
        // The condition comes in as an argument, so it is put into the #if line before that line
        // is evaluated.
        Play("#if $arg0\nevent True\n#else\nevent False\n#endif", {condition});
        EXPECT_EQ(events, engine::ToString(holds)) << condition;
    }

    // The number after $arg is read as the longest index that exists. There are eleven arguments,
    // so $arg10 is k, while $arg11 is read as $arg1 followed by a 1, and $arg09 as $arg0 followed
    // by a 9.
    Play("event $arg1 $arg10 $arg09 $arg11", dvn::Args("a", "b", 2, 3, 4, 5, 6, 7, 8, 9, "k"));
    EXPECT_EQ(events, "b k a9 b1");
}

// One wait frame 3 makes 5 frames, and a second in the next block adds 4, which gives 9. Inside
// braces the two run side by side and make 5 again.
TEST_F(Language, BlocksLastAsLongAsTheyWait) {
    // A block that waited lets the next one, or the end, come in the following frame.
    const std::pair<const char*, int> cases[]{
        {"", 1},
        {"wait 0\n\nwait 0\n\ncamera 0 pos 1,1,1\nlwait", 1},
        {"wait frame", 3},
        {"wait frame 3", 5},
        {"wait 0.49", 16},
        {"wait frame 3\n\nwait frame 3", 9},
        {"{\nwait frame 3\n\nwait frame 3\n}", 5},
        {"wait frame 3\nlwait", 5},
        {"system\ngc\nres\nwait", 1},
        {"all Camera\npos 0.49 @,@,@ 1,1,1\nwait", 16},
        {"all Camera pos 0.49 @,@,@ 1,1,1\nlwait\n\nwait frame", 18},
        {"all Camera pos 0.49 @,@,@ 1,1,1\n- loop true MOVE\n\nall Camera pos 0 @,@,@ @,@,@ stop", 1},
        {"msg\n- nothing takes this", 1},
        {"acc 0 preset hat 1\nlwait", 1},
        {"all Bg\nanything\nwait", 1},
        {"screen fade 0.49 1\nui 0 fade 0.19 1\nlwait\n\nwait frame 20", 28},
        {"screen fade 0.49 1\nui 0 fade 0.19 1\nwait\n\nwait frame 20", 37},
        {"auto true\n\nclick\n\nauto false", 1},
        {"func nobody listens\nlwait", 1},
        {"click", -1},
        {"wait event", -1},
    };
    // lwait holds for the command before it, wait for the whole block. The screen fade takes 15
    // frames, the ui fade 6, and wait frame 20 adds 21. That gives 1 + 6 + 21 = 28 after lwait and
    // 1 + 15 + 21 = 37 after wait.
    for (const auto& [text, frames] : cases) EXPECT_EQ(Play(text), frames) << text;

    // The last case is still held by wait event, and clearing this flag is what lets it go.
    script->VariableData()->EventWait = false;
    Frames(2);
    EXPECT_TRUE(script->IsFinish());
}

TEST_F(Language, BadScriptsFailAloneAndSayWhere) {
    SetCommonScripts({{"Common/self", "@self\n@self"}, {"Common/bad", "\n\ncamera 7"}});
    // Waits for a tap all through the failures, to show that they do not reach other scripts.
    const auto bystander = Start("click");
    const std::pair<const char*, const char*> cases[]{
        {"#if 1 == 1\n#else", "1500 通信エラー：aGet Not EndIf"},
        {"camera 0\njump", "6700 通信エラー：aNot Option"},
        {"bg 0 set 9\nlwait", "30009 通信エラー：aRoom/room9"},
        {"prefab 0 wset x_y_z -\nlwait", "5000 通信エラー：ax_y_z/x_y_z_y_z"},
        {"#include Story/None/x", "6000 通信エラー：aStory/None"},
    };
    for (const auto& [text, dialog] : cases) {
        // Cleared before each script, so that the check finds exactly one message for each
        // failure.
        dialogs.clear();
        Play(text);
        EXPECT_THAT(dialogs, ElementsAre(dialog));
        EXPECT_FALSE(script->IsEnd());
    }

    // The texts that jump back to label a let no frame pass between two rounds, so they have to be
    // broken off with an error. A click and wait do not help there, since waiting takes effect at
    // the end of a block, and the jump comes before that.
    for (const char* text : {"pos 1,1,1",
                             "lwait",
                             "camera 0\n- ease linear",
                             "camera",
                             "camera x",
                             "camera 2",
                             "bg -1 init",
                             "ui 1",
                             "camera 0 pos 1,2",
                             "camera 0 pos 1 0,0,0",
                             "camera 0 pos d0,0,0",
                             "camera 0 pos $target(Prefab,3)",
                             "camera 0 pos 1 0,0,0 1,1,1 ease wobble",
                             "camera 0 fov 30 ease linear",
                             "camera 0 parent Camera 0",
                             "camera 0 layer Nowhere",
                             "all Template",
                             "wait soon",
                             "sound Max",
                             "msg\nwType 2",
                             "msg\nspeed 0",
                             "branch",
                             "prefab 0 play",
                             "ui 0 dialog size 1 1",
                             "$value30 = 1",
                             "$num-1 = 1",
                             "$num0 = abc",
                             "$common = 0.5",
                             "$value0 = $split(2,a,b)",
                             "$value0 = $state(Id,Bg,2)",
                             "$value0 = $state(Scale,Bg,0)",
                             "$value0 = $date",
                             "#next nowhere",
                             "#label a\ncamera 0 pos 1,1,1\n\n#next a",
                             "#label a\nclick\nwait\n#next a",
                             "#label a\nscreen rdraw 1 0,0,0,0 1,1,1,1 loop true MOVE\n\n#next a",
                             "#label a\nprefab -1 lset Stage Image\n#next a",
                             "#label a\nprefab 0 lset Stage Image\n#next a",
                             "all Camera\n- ease linear",
                             "@self",
                             "@bad",
                             "#label a\n$value0 = $value0$value0\n#next a",
                             "$defArg0 = $arg0$arg0\n#next a",
                             "#script download x"}) {
        dialogs.clear();
        Play(text);
        EXPECT_THAT(dialogs, ElementsAre(StartsWith("6800"))) << text;
    }
    ExpectError("Common/bad:3: script error 6800: Camera has no bank 7");
    ExpectError("Test/main:2: script error 6700");
    ExpectError("script error");

    Tap();
    EXPECT_TRUE(bystander->IsFinish());
}

TEST_F(Language, LongStoriesPlayAndAFileMayGoOnByIncludingItself) {
    SetCommonScripts({{"Common/say", "$defArg1 = two\nevent $arg0 $arg1\n"},
                      {"Common/round", "wait frame\n\n$num0 = $arg0 + 1\n#if $num0 < 100\n@round $num0\n#endif"}});
    std::string story;
    for (int line = 0; line < 1000; ++line) story += "@say one\n";
    // A thousand includes one after another fit into a single frame, so they must not be mistaken
    // for a file that includes itself without end.
    EXPECT_EQ(Play(story + "event end"), 1);
    EXPECT_TRUE(events.ends_with("one two|end"));

    // From 1 the file includes itself until $num0 reaches 100, which makes 99 rounds. Each has a
    // wait frame, so time passes, and that sets it apart from the failing @self.
    EXPECT_GT(Play("@round 1\nevent $num0"), 100);
    EXPECT_EQ(events, "100");
}

TEST_F(Language, ScriptsThatStartThemselvesDoNotHoldTheFrame) {
    // Each script starts two more, so without a limit their number would double again and again
    // within one frame. The failure is reported once, not for each script.
    SetCommonScripts({{"Common/again", "#start Common/again\n#start Common/again"}});
    ExpectError("too many scripts");
    Play("@again");
    EXPECT_EQ(dialogs.size(), 1u);
}

TEST_F(Language, ACraftedScriptDoesNotHoldTheGameUp) {
    const auto many = [](int count, const std::string& text) {
        std::string all;
        while (count-- > 0) all += text;
        return all;
    };
    // The first jumps round and round behind 400,000 blank lines. The second reads about 3.2
    // million characters in each round. The third would grow to 50,000 * 8000 = 400 million
    // characters, because arguments are filled in even in comment lines.
    const std::pair<std::string, const char*> cases[]{
        {"#next z\n" + many(400'000, "        \n") + "#label z\n#next z", "holds the game up"},
        {"#label a\n" + many(400, "event " + many(4000, "a ") + "\n") + "#next a", "holds the game up"},
        {"$defArg0 = " + many(8000, "a") + "\n" + many(50'000, "//$arg0\n"), "grows without end"}};
    ExpectError("script error");
    for (const auto& [text, problem] : cases) {
        dialogs.clear();
        Play(text);
        // Prints just the beginning, since a whole text can run to several megabytes.
        EXPECT_THAT(dialogs, testing::Contains(testing::HasSubstr(problem))) << text.substr(0, 20);
    }
}

TEST_F(Language, ScriptsStartAndEndEachOther) {
    SetCommonScripts({{"Test/Sub/a", "#include /b $arg0\nclick"}, {"Test/Sub/b", "$common = $common + $arg0"}});
    Play("#start /Sub/a 5\n#start /Sub/a 2\n#start /Sub/a 1\nwait frame\n\nevent $common\n#end /Sub/a");
    // $common is shared by the scripts, so the three started ones add up to 5 + 2 + 1.
    EXPECT_EQ(events, "8");
    // Three were waiting at their click. #end with a name takes one of them, and the script that
    // called it is no longer listed once it has ended.
    EXPECT_EQ(dvn::Scripts().GetAllDvnScript().size(), 2u);

    // With the slash #end all spares the script that calls it, so its next block still runs.
    // Without the slash, as below, that script ends too.
    Play("#end all /\n\nevent kept");
    EXPECT_EQ(events, "kept");
    EXPECT_TRUE(dvn::Scripts().GetAllDvnScript().empty());

    // The rest of its block starts once, and then nothing of it is left.
    EXPECT_EQ(Play("#end all\ncamera 0 fov 11\nclick\nbranch a b\n\nevent never"), 1);
    EXPECT_EQ(events, "");
    EXPECT_TRUE(dvn::Scripts().GetAllDvnScript().empty());
    EXPECT_FALSE(engine::Scene::Find("Choice"));
}

TEST_F(Language, AScreenMayStopOrRestartAScriptFromItsEvent) {
    Start("screen fade 9 1\n\nclick\nevent restart\nevent never");
    // The handler calls back into the script from the middle of a block. After Init the old block
    // must not go on, and the new script raises reset, at which SceneChangeInit stops everything.
    // Neither event never may be seen.
    script->VariableData()->EventAction.Add({script.Get(), [this](const dvn::Words& fields, dvn::VariableData&) {
                                                 if (fields[1] == "restart")
                                                     script->Init("Other", "event reset\n\nevent never", {});
                                                 else
                                                     dvn::DvnManager::Instance()->SceneChangeInit();
                                             }});
    Frames(3);
    EXPECT_EQ(events, "restart|reset");
    EXPECT_TRUE(script->IsFinish());
}

// Takes the words by value, because the routine is still using them after it has been suspended
// for a frame. What it stores in ValueReturn is what scripts read as $return.
Routine AnswerLater(dvn::Words fields, dvn::VariableData& variables) {
    co_await engine::NextFrame();
    variables.ValueReturn = fields[1];
}

TEST_F(Language, FuncRunsTheScreensRoutineOnlyWhenItWaits) {
    Start("func a\n\nevent [$return]\nfunc b\nlwait\n\nevent [$return]");
    script->VariableData()->EventFunc = {script.Get(), AnswerLater};
    Frames(3);
    // func a is not waited for, so $return is still empty. func b has lwait and its answer is
    // there for the next block.
    EXPECT_EQ(events, "[]|[b]");
}

TEST_F(Language, DownloadsAScriptsPackOnce) {
    // The path Story/Main/001/a splits into the pack Story/Main and the entry 001/a. The include
    // /b is then looked up beside it, as 001/b.
    AddPack("DvnScript/Story/Main", Encrypted({{"001/a", "event a $arg0\n#include /b"}, {"001/b", "event b"}}));
    script = dvn::Scripts().AddStartScript("Story/Main/001/a", {"x"});
    ASSERT_TRUE(StepUntil([&] { return script->IsFinish(); }));
    EXPECT_EQ(script->DvnsList.at(1).text, "event b");
    // Removing the script has to release its pack as well, which the missing result shows. The
    // include further down therefore has to fetch the pack again.
    script->RemoveAll();
    EXPECT_FALSE(Kp::AssetPackManager::Instance()->GetResult("DvnScript/Story/Main"));

    Play("#include Story/Main/001/b\nevent after");
    EXPECT_EQ(events, "b|after");

    ExpectError("6500: 001/c");
    // The pack exists but has no such entry, which gives 6500. Run has to come to its end all the
    // same, or whoever waits for it would hang.
    auto waiting = dvn::Run("Story/Main/001/c");
    EXPECT_TRUE(StepUntil([&] { return !waiting.Step(); }));
    EXPECT_THAT(dialogs, ElementsAre(StartsWith("6500")));
}

// A preset that takes its script from the words of the command itself, so nothing has to be
// fetched and it is loaded within StartLoad. DownLoad is the name under which errors report the
// script.
struct InlinePreset : dvn::SubBase::PreSet {
    InlinePreset() : PreSet(dvn::OptionType::COSTUME) {}
    void StartLoad() override {
        DownLoad = "Preset";
        // Starts at 1 to leave out the first word, the option's own name, which is not part of the
        // script.
        PresetScript = engine::Join(Oicmds().From(1).All(), " ");
        MarkLoaded();
    }
};
DVN_OPTION(Camera, "testPreset", InlinePreset);

TEST_F(Language, APresetWaitsForItsScriptAndSharesItsFailure) {
    // Inside the preset $arg0 is the bank of the command, here 1. lwait holds until the preset has
    // run, so the next block already finds the camera visible.
    Play("camera 1 testPreset camera $arg0 visible true\nlwait\n\n$value0 = $state(Visible,Camera,1)\nevent $value0");
    EXPECT_EQ(events, "True");

    ExpectError("Preset:1");
    // There is no camera 9, so the preset fails and takes the calling script with it: the run
    // ends, but event never is not reached.
    EXPECT_GT(Play("camera 1 testPreset camera 9\nlwait\n\nevent never"), 0);
    Frames(2);
    EXPECT_EQ(events, "");
    // Two scripts are stopped by one fault, which must be shown once, and the preset's script must
    // not stay in the list.
    EXPECT_EQ(dialogs.size(), 1u);
    EXPECT_FALSE(dvn::Scripts().GetScript("Preset"));
}

}  // namespace
