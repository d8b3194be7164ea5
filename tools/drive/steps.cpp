/*
 * Plays scripts of one-line steps against the running game and its sandbox server. Play splits a
 * text into lines, Do looks up the first word of each in the table of Steps, and the method found
 * there reads its own arguments from the same Words, which shrinks from the front as it is read.
 * Steps act through posted input, edits of the sandbox player or a restart of the game, and check
 * by polling the screen. A step that cannot go on throws a Failure, to which Play adds the screen
 * dump, the file and the line.
 */
#include <iostream>

#include "app/local_save_data.h"
#include "app/scene_control_helper.h"
#include "engine/assets/pack.h"
#include "engine/platform/http.h"
#include "engine/platform/input.h"
#include "engine/platform/key_value_store.h"
#include "kp/local_save.h"
#include "sandbox/server/rewards.h"
#include "tools/drive/battle.h"
#include "tools/drive/desktop.h"
#include "tools/drive/driver.h"
#include "tools/drive/random_player.h"

namespace drive {
namespace {

using namespace engine;

/// A failure that already names its line.
struct PlacedFailure : Failure {
    using Failure::Failure;
};

// An active scene may still be loading, so both conditions must hold before a step acts on it.
bool IsIn(Kp::SceneID scene) { return ActiveScene() == scene && !SceneControlHelper::IsLoading(); }

// The id is checked even when count is zero. The level is turned into experience through
// DescribeCostume, and each copy gets the same amount.
void GiveCostumes(sandbox::Player& player, int costumeId, int count, int level) {
    if (!sandbox::ById(sandbox::Master::Get().costumes, costumeId)) throw Failure("there is no such costume");
    for (int i = 0; i < count; ++i) player.AddCostume(costumeId)->exp = sandbox::DescribeCostume(costumeId, level)->exp;
}

}  // namespace

/// The words of one line, taken from the front.
class Driver::Words {
public:
    // Only a view is kept, so the text must outlive this object.
    explicit Words(std::string_view line) : rest_(Trim(line)) {}

    // A # ends the line only where a word would begin; inside a word or within quotation marks it
    // is ordinary text.
    bool AtEnd() const { return rest_.empty() || rest_.starts_with('#'); }
    // A number in quotation marks does not count, which lets Thing take "12" as a text to look
    // for.
    bool AtNumber() const { return !AtEnd() && ParseFloat(rest_.substr(0, rest_.find(' '))); }

    // The flag quoted doubles as 0 or 1 to skip the marks. For "Go on" @2 the closing mark is at
    // 6, so the word is the 5 characters from 1, and the rest from 7 is trimmed to @2. Without
    // quotation marks the word runs to the next space or the end. A backslash followed by n
    // becomes a line break.
    std::string Word() {
        if (AtEnd()) throw Failure("a word is missing");
        const bool quoted = rest_.starts_with('"');
        const std::size_t end = quoted ? rest_.find('"', 1) : std::min(rest_.find(' '), rest_.size());
        if (end == std::string_view::npos) throw Failure("a quotation mark is missing");
        const std::string word = Replace(rest_.substr(quoted, end - quoted), "\\n", "\n");
        rest_ = TrimStart(rest_.substr(end + quoted));
        return word;
    }

    // Looks ahead on a copy, so a word that does not match stays in place for the next read.
    bool Take(std::string_view word) {
        if (AtEnd() || Words(*this).Word() != word) return false;
        Word();
        return true;
    }

    float Number() { return Parsed(ParseFloat(Word()), "number"); }
    int Integer() { return Parsed(ParseInt(Word()), "whole number"); }
    int IntegerOr(int otherwise) { return AtNumber() ? Integer() : otherwise; }
    // Braces evaluate from left to right, so x is read before y; as arguments in parentheses the
    // two reads would have no fixed order.
    Vec2 Point() { return Vec2{Number(), Number()}; }
    Kp::SceneID SceneId() { return Parsed(ParseEnum<Kp::SceneID>(Word()), "scene"); }

    // A number starts a point, a quotation mark a text, and anything else is a path, or an object
    // if it begins with 3d:. For example, 3d:Room/Door @2 is the second match of the object
    // Room/Door. The braces matter here too: the kind must be settled before Word moves on.
    Target Thing() {
        if (AtNumber()) return {.point = Point()};
        Target target{rest_.starts_with('"') ? Target::Kind::Text : Target::Kind::Path, Word()};
        if (constexpr std::string_view k3d = "3d:"; target.kind == Target::Kind::Path && target.name.starts_with(k3d))
            target = {Target::Kind::Object, target.name.substr(k3d.size())};
        if (rest_.starts_with('@')) target.ordinal = Parsed(ParseInt(Word().substr(1)), "number after @");
        return target;
    }

    template <class T>
    static T Parsed(const std::optional<T>& value, const char* what) {
        if (!value) throw Failure(Format("a {0} is expected", what));
        return *value;
    }

private:
    std::string_view rest_;
};

// Built once, on the first call. A new step needs an entry here and a method that reads all its
// words, or Do will refuse the line.
const std::map<std::string_view, Driver::Step>& Driver::Steps() {
    static const std::map<std::string_view, Step> steps = {
        {"tap", &Driver::Tap},
        {"hold", &Driver::Hold},
        {"drag", &Driver::Drag},
        {"pinch", &Driver::Pinch},
        {"type", &Driver::Type},
        {"key", &Driver::PressKey},
        {"wait-scene", &Driver::WaitScene},
        {"wait-text", &Driver::WaitShown},
        {"wait-no-text", &Driver::WaitGone},
        {"expect-text", &Driver::ExpectShown},
        {"expect-no-text", &Driver::ExpectGone},
        {"until-scene", &Driver::UntilScene},
        {"until-text", &Driver::UntilShown},
        {"until-no-text", &Driver::UntilGone},
        {"try", &Driver::Try},
        {"frames", &Driver::PassFrames},
        {"pass-time", &Driver::PassTime},
        {"restart", &Driver::Restart},
        {"new-device", &Driver::NewDevice},
        {"time-zone", &Driver::TimeZone},
        {"goto", &Driver::GoTo},
        {"include", &Driver::Include},
        {"shot", &Driver::Shot},
        {"dump", &Driver::Dump},
        {"account", &Driver::Account},
        {"damage", &Driver::Damage},
        {"give", &Driver::Give},
        {"pick", &Driver::Pick},
        {"expect-clipboard", &Driver::ExpectClipboard},
        {"expect-url", &Driver::ExpectUrl},
        {"follow-url", &Driver::FollowUrl},
        {"expect-picture", &Driver::ExpectPicture},
        {"unlock", &Driver::UnlockStage},
        {"battle", &Driver::Battle},
        {"aim", &Driver::AimInBattle},
        {"wound", &Driver::Wound},
        {"fail", &Driver::Fail},
        {"expect-error", &Driver::ExpectError},
        {"allow-missing", &Driver::AllowMissing},
        {"monkey", &Driver::Monkey},
    };
    return steps;
}

// For an included file that is missing, the failure is placed at the line with the include.
void Driver::PlayFile(const std::filesystem::path& file) {
    const auto steps = ReadFile(file);
    Require(steps.has_value(), Format("there is no {0}", file.native()));
    Play(*steps, file);
}

// Stops at the first line that fails. Blank lines and comments are counted too, so the number
// reported is that of the line in the file.
void Driver::Play(std::string_view steps, const std::filesystem::path& origin) {
    int number = 0;
    for (const auto& line : Split(steps, "\n")) {
        ++number;
        Words words(line);
        if (words.AtEnd()) continue;
        try {
            // Set anew for each line, because an include leaves origin_ at the included file and
            // the next relative include would start from the wrong folder.
            origin_ = origin;
            Do(words);
        } catch (const PlacedFailure&) {
            // This handler must stand before the one for Failure, its base. It keeps the place in
            // the innermost file and avoids a second dump at each level of includes.
            throw;
        } catch (const Failure& failure) {
            const std::string dump = DumpScreen();
            SaveShot("failure");
            throw PlacedFailure(Format("{0}\n{1}:{2}: {3}\n  in {4}: {5}", dump, origin.native(), number, Trim(line),
                                       ActiveScene(), failure.what()));
        }
    }
    // The caller may go on to look at the folders, or to damage them.
    PackCache::FinishWriting();
}

// Leftover words are noticed only after the step has run, so its effects have already taken place
// when the line fails.
void Driver::Do(Words& words) {
    const auto step = Steps().find(words.Word());
    Require(step != Steps().end(), "there is no such step");
    (this->*step->second)(words);
    Require(words.AtEnd(), "the line has words left over");
}

void Driver::Tap(Words& words) { Press(Reach(words.Thing()), 1); }

// The number after the target is optional; without it Press gets 45, where a tap gives 1.
void Driver::Hold(Words& words) {
    const Vec2 point = Reach(words.Thing());
    Press(point, words.IntegerOr(45));
}

// Each read moves the line forward, so the reads are separate statements: the order in which
// function arguments are evaluated is not fixed.
void Driver::Drag(Words& words) {
    const Vec2 from = Reach(words.Thing());
    const Vec2 by = words.Point();
    Slide(from, by, words.Take("two-fingers"));
}

// The wheel event carries no position, so the pointer has to be moved to the target first.
void Driver::Pinch(Words& words) {
    Input::PostPointerMove(Reach(words.Thing()));
    Input::PostWheel(words.Number());
    Frames(8);
}

void Driver::Type(Words& words) {
    Input::PostText(words.Word());
    Frames(2);
}

void Driver::PressKey(Words& words) {
    Input::PostKey(Words::Parsed(ParseEnum<Key>(words.Word(), true), "key"));
    Frames(2);
}

// The scene is read once, when the lambda is made, and not at each poll. The other waits below
// capture their words in the same way.
void Driver::WaitScene(Words& words) {
    Require(WaitUntil([scene = words.SceneId()] { return IsIn(scene); }), "the scene did not come");
}

// Long enough for a request to time out three times.
void Driver::WaitShown(Words& words) {
    Require(WaitUntil([thing = words.Thing()] { return IsShown(thing); }, 2 * kPatience), "it did not appear");
}

void Driver::WaitGone(Words& words) {
    Require(WaitUntil([thing = words.Thing()] { return !IsShown(thing); }), "it did not go away");
}

// These two look once, at the current screen, and do not wait.
void Driver::ExpectShown(Words& words) { Require(IsShown(words.Thing()), "it is not on the screen"); }
void Driver::ExpectGone(Words& words) { Require(!IsShown(words.Thing()), "it is on the screen"); }

// Runs the rest of the line as a step of its own until done holds. The condition is polled before
// each round, so the step may not run at all if it holds already.
void Driver::RepeatUntil(Words& step, const std::function<bool()>& done) {
    constexpr int kPause = 8, kMostRounds = 10 * kPatience / kPause;
    for (int round = 0; !WaitUntil(done, kPause); ++round) {
        Require(round < kMostRounds, "the repetition did not come to an end");
        // Do uses up the words it is given, so each round works on a fresh copy.
        Words again = step;
        Do(again);
    }
    // Marks the line as used up; otherwise Do would complain of words left over.
    step = Words("");
}

// Unlike wait-scene, this is content as soon as the scene is active, even if it is still loading.
void Driver::UntilScene(Words& words) {
    const auto scene = words.SceneId();
    RepeatUntil(words, [scene] { return ActiveScene() == scene; });
}

void Driver::UntilShown(Words& words) {
    const Target thing = words.Thing();
    RepeatUntil(words, [&] { return IsShown(thing); });
}

void Driver::UntilGone(Words& words) {
    const Target thing = words.Thing();
    RepeatUntil(words, [&] { return !IsShown(thing); });
}

// Presses the first target in the list that can be reached, and does nothing if there is none. The
// later targets are still read, so that the line is used up and mistakes in them are noticed.
void Driver::Try(Words& words) {
    std::optional<Vec2> point;
    while (!words.AtEnd())
        if (const Target thing = words.Thing(); !point) point = AimAt(thing).point;
    if (point) Press(*point, 1);
}

void Driver::PassFrames(Words& words) { Frames(words.Integer()); }

void Driver::PassTime(Words& words) {
    now_ += words.Number();
    Frames();
}

// The server is replaced only while the game is shut down; without the word server the same one
// goes on with its state.
void Driver::Restart(Words& words) {
    Shutdown();
    if (words.Take("server")) StartServer();
    StartGame();
}

void Driver::NewDevice(Words&) {
    ++device_;
    StartGame();
}

// Whole hours, kept as seconds: 9 becomes 32400. It is set before StartGame so that the new run
// begins with it.
void Driver::TimeZone(Words& words) {
    utcOffset_ = words.Integer() * 3600;
    StartGame();
}

// The layout is checked first, so a scene without one fails at once instead of after a wait.
void Driver::GoTo(Words& words) {
    const auto scene = words.SceneId();
    Require(engine::Scene::Exists(static_cast<int>(scene)), "the scene has no layout");
    SceneControlHelper::PushScene(scene);
    Require(WaitUntil([scene] { return IsIn(scene); }), "the scene did not come");
}

// Allows 15 levels, so a file that includes itself ends in a failure rather than endless
// recursion.
void Driver::Include(Words& words) {
    Require(++includeDepth_ < 16, "the includes nest too deeply");
    // Relative to the folder of the file that holds this line, not to the working directory.
    PlayFile(origin_.parent_path() / words.Word());
    --includeDepth_;
}

// The picture is saved before the texts are judged, so it is there to look at when the step fails.
void Driver::Shot(Words& words) {
    SaveShot(words.Word());
    const std::string flaws = TextFlaws();
    Require(flaws.empty(), "some text is flawed:" + flaws);
}

void Driver::Dump(Words&) { std::cout << DumpScreen() << std::flush; }

// Seeds a player on the server, then writes its ids to the local save. The save must be written
// before StartGame for the game to start as that player.
void Driver::Account(Words& words) {
    const bool veteran = words.Take("veteran");
    Require(veteran || words.Take("fresh"), "an account is fresh or veteran");
    const sandbox::Player player = server_->TheGame().Seed(veteran);
    const auto save = LocalDataManager::Load<LocalSaveData>();
    save->UserID = player.userId;
    save->GUID = player.guid;
    save->InivitationID = player.invitationId;
    save->Write();
    StartGame();
}

void Driver::Damage(Words& words) {
    const auto record = LocalDataManager::GetData(words.Word());
    Require(static_cast<bool>(record), "there is no such local record");
    KeyValueStore::Default().Set(record->Key(), "not a record");
}

// The number is an amount for ap, bp, exp, medals and paid-gems, but an id for affection, costume,
// outfit and room-item. Any other first word must itself be an item id: give 30 5 adds five of
// item 30.
void Driver::Give(Words& words) {
    using Pool = sandbox::Player::Pool;
    const std::string what = words.Word();
    const int number = words.Integer();
    const auto give = [&](sandbox::Player& player) {
        if (what == "ap" || what == "bp") {
            player.Change(what == "ap" ? Pool::Ap : Pool::Bp, number);
        } else if (what == "exp") {
            player.GainRankExp(number);
        } else if (what == "medals") {
            player.AddItem(sandbox::Player::kMedalItem, number);
        } else if (what == "paid-gems") {
            player.AddPaidGems(number);
        } else if (what == "affection") {
            Require(static_cast<bool>(sandbox::ById(player.members, number)), "that member has not joined");
            player.GainMemberExp(number, words.Integer());
        } else if (what == "costume") {
            // Read ahead of the call to keep the order: costume 101 2 5 means two copies at level
            // 5. Both default to 1.
            const int count = words.IntegerOr(1);
            GiveCostumes(player, number, count, words.IntegerOr(1));
        } else if (what == "outfit" || what == "room-item") {
            sandbox::Give(player, {what == "outfit" ? Const::RewardType::Model : sandbox::kRoomItemReward, number});
        } else {
            player.AddItem(Words::Parsed(ParseInt(what), "kind of gift or item id"), number);
        }
    };
    server_->TheGame().Edit(LocalDataManager::Load<LocalSaveData>()->UserID, give);
}

// For picture and garbage a file is written and its path becomes the answer; cancel and error are
// passed on as words. The answer must be set before the game asks for it.
void Driver::Pick(Words& words) {
    std::string answer = words.Word();
    if (answer == "picture" || answer == "garbage") {
        const auto file = dataFolder_ / (answer + ".png");
        WriteFile(file, answer == "picture" ? SamplePhoto() : "not a picture");
        answer = file;
    } else {
        Require(answer == "cancel" || answer == "error", "the picker answers picture, garbage, cancel or error");
    }
    Desktop().pickerAnswer = answer;
}

void Driver::ExpectClipboard(Words& words) {
    const bool holds = WaitUntil([text = words.Word()] { return Contains(Desktop().clipboard, text); });
    Require(holds, Format("the clipboard holds \"{0}\"", Desktop().clipboard));
}

// Only the latest address counts, and a part of it is enough. The list is held by reference, so
// the poll sees addresses opened meanwhile.
void Driver::ExpectUrl(Words& words) {
    const auto& urls = Desktop().openedUrls;
    const bool opened = WaitUntil([&, part = words.Word()] { return !urls.empty() && Contains(urls.back(), part); });
    Require(opened, urls.empty() ? "no address was opened" : "the latest address is " + urls.back());
}

void Driver::FollowUrl(Words&) {
    const auto& urls = Desktop().openedUrls;
    Require(WaitUntil([&] { return !urls.empty(); }), "no address was opened");
    // The slash keeps a server on port 80 from matching an address on port 8080.
    Require(urls.back().starts_with(server_->Url() + "/"), urls.back() + " is not on the sandbox");
    const auto visit = Http::Send({urls.back()});
    Require(WaitUntil([&] { return visit->IsDone(); }) && visit->response.status == 200, "the page did not come");
}

// Lets a pending save finish, then takes a picture not seen before. It is added to seenPictures_,
// so the next such step needs another one.
void Driver::ExpectPicture(Words& words) {
    const std::string name = words.Word();
    Frames(Kp::Utility::LocalSave::kFramesToSave + 1);
    Require(NewPicture(seenPictures_).has_value(), "no picture was saved");
    const auto file = *seenPictures_.insert(*NewPicture(seenPictures_)).first;
    const Bytes bytes = ReadFile(file).value();
    if (!shotFolder_.empty()) WriteFile(shotFolder_ / (name + file.extension().native()), bytes);
    const Picture picture = DecodePicture(bytes, file.native());
    if (words.Take("transparent")) Require(IsCutOut(picture), "it is not a figure on a clear ground");
    if (words.Take("opaque")) Require(IsOpaque(picture), "it is not opaque");
}

// HandOverStage tells which scene to open. Its name goes through Words because GoTo reads its
// argument from there, and the string must live until GoTo returns.
void Driver::Battle(Words& words) {
    const int questId = words.Integer(), stageId = words.Integer();
    std::string name;
    EditPlayer([&](sandbox::Player& player) { name = EnumName(HandOverStage(player, questId, stageId)); });
    Words scene(name);
    GoTo(scene);
}

void Driver::UnlockStage(Words& words) {
    const int questId = words.Integer(), stageId = words.Integer();
    server_->TheGame().Edit(LocalDataManager::Load<LocalSaveData>()->UserID,
                            [=](sandbox::Player& player) { Unlock(player, questId, stageId); });
}

// With any, a missing combatant is no failure and nothing is pressed. With an index the step waits
// for that combatant, then asks for the point again, since it may have moved.
void Driver::AimInBattle(Words& words) {
    if (words.Take("any")) {
        if (const auto point = PointOnCombatant(std::nullopt)) Press(*point, 1);
        return;
    }
    const int index = words.Integer();
    Require(WaitUntil([index] { return PointOnCombatant(index).has_value(); }), "it cannot be chosen");
    Press(*PointOnCombatant(index), 1);
}

void Driver::Wound(Words& words) {
    const bool enemies = words.Take("enemies");
    Require(enemies || words.Take("party"), "the party or the enemies can be wounded");
    EditPlayer([enemies](sandbox::Player& player) { LeaveOneHp(player, enemies); });
}

// Only code takes a number after it; the other kinds pass 0. The word is checked before at(),
// which would throw an exception that Play does not turn into a placed failure.
void Driver::Fail(Words& words) {
    using Kind = sandbox::Fault::Kind;
    const std::string path = words.Word(), how = words.Word();
    const std::map<std::string, Kind> kinds = {{"503", Kind::Unavailable},
                                               {"404", Kind::Missing},
                                               {"timeout", Kind::Timeout},
                                               {"garbage", Kind::Garbage},
                                               {"code", Kind::Code}};
    Require(kinds.contains(how), "a call fails by 503, 404, timeout, garbage or code N");
    server_->FailNext(path, {kinds.at(how), how == "code" ? words.Integer() : 0});
}

// Naming the same error again sets its mark back to false.
void Driver::ExpectError(Words& words) { expectedErrors_[words.Word()] = false; }
void Driver::AllowMissing(Words& words) { allowedMissing_.push_back(ToLower(words.Word())); }

// The order is fixed: two numbers, then rough, then everywhere. With the last two swapped, rough
// is left over and the line fails after the play.
void Driver::Monkey(Words& words) {
    const int frames = words.Integer();
    RandomPlayer player(*this, words.Integer());
    if (words.Take("rough")) player.MakeItRough();
    if (words.Take("everywhere"))
        player.PlayEverywhere(frames);
    else
        player.Play(frames);
    std::cout << "frames by scene: " << player.Itinerary() << std::endl;
}

}  // namespace drive
