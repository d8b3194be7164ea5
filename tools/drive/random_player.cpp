#include "tools/drive/random_player.h"

#include "engine/platform/http.h"
#include "engine/platform/input.h"
#include "engine/ui/controls.h"
#include "net/network_manager.h"
#include "screens/battle_panel/battle_manager.h"
#include "screens/map/map.h"
#include "tools/drive/battle.h"

namespace drive {
namespace {

using namespace engine;
using Kp::SceneID;

/// In frames. The first outlasts three attempts at a request, the second the longest story.
constexpr int kLongestFreeze = 2 * Driver::kPatience, kLongestStay = 5 * Driver::kPatience;

/// In seconds.
constexpr std::array kLatencies{0.f, 0.f, 0.05f, 0.1f, 0.2f, 0.6f};

constexpr std::array kTexts{
    "ハルカ",     "sunrise7",     "100000001", "　",
    "<b>{0}</b>", "a\"\\,%s$[1]", "😀é\n\t",    "とてもとてもとてもとてもとてもとても長い名前 with 0123456789"};

/// Parts of a control's path or label, and how much likelier that makes it. The first match counts.
constexpr std::pair<std::string_view, double> kLeanings[] = {
    {"タイトル", 0.2}, {"リタイア", 0.2}, {"Footer", 0.15},  {"Header", 0.15}, {"出撃", 30}, {"決定", 8},
    {"再開", 8},       {"同意する", 8},   {"はじめから", 8}, {"はい", 3},      {"Quest", 3}, {"Positive", 2},
};

/// What closes a popup or leaves a screen.
constexpr std::array kWaysOut{"閉じる", "OK",   "キャンセル",  "いいえ",     "戻る",
                              "退出",   "はい", "closeButton", "backButton", "BackButton"};
/// The frames in one scene after which each of those draws as much as something untried.
constexpr double kFramesToTire = 800, kFramesToTireInAHurry = 100;
/// In untried controls.
constexpr double kSignpostPull = 25;

struct Area {
    std::string_view name;
    SceneID scene;
    /// Parts of the paths or labels of the controls that lead toward it.
    std::vector<std::string_view> signposts;
};

constexpr std::string_view kPanelBattle = "panel battle";
const Area kAreas[] = {
    {"title", SceneID::TITLE, {"MenuButton", "titleButton"}},
    {"home", SceneID::HOME, {"AreaHome"}},
    {"options", SceneID::MENUOPTIONSOUND, {"MenuButton", "settingButton"}},
    {"stories", SceneID::STORY, {"MenuButton", "storyButton"}},
    {"quests", SceneID::QUESTSTAGESELECT, {"AreaQuest", "Category", "QuestListPlate"}},
    {"battle", SceneID::BATTLE2, {"AreaQuest", "CategoryMain", "QuestListPlate", "StageListPlate"}},
    {"map", SceneID::MAP, {"AreaQuest", "CategoryEvent", "QuestListPlate", "忘れられた街道"}},
    {kPanelBattle,
     SceneID::BATTLE2,
     {"AreaQuest", "CategoryEvent", "QuestListPlate", "忘れられた街道", "Arrow", "Choose"}},
    {"teams", SceneID::DECKMAKE2, {"AreaCostumeSet"}},
    {"costume growth", SceneID::COSTUMEPOWERUP, {"AreaCostumePowerup"}},
    {"warehouses", SceneID::WAREHOUSETOP, {"MenuButton", "warehouseButton"}},
    {"members", SceneID::MEMBERTOP, {"AreaMember"}},
    {"bag", SceneID::ITEM, {"MenuButton", "itemButton"}},
    {"exchanges", SceneID::EXCHANGESHOP, {"MenuButton", "exchangeShopButton"}},
    {"lotteries", SceneID::GACHATOP, {"AreaGacha"}},
    {"shop", SceneID::SHOPGEMS, {"GemButton"}},
    {"gifts", SceneID::GIFTBOX, {"MenuButton", "giftBoxButton"}},
    {"challenges", SceneID::CHALLENGE, {"MenuButton", "challengeButton"}},
    {"friends", SceneID::FRIENDLIST, {"MenuButton", "friendButton"}},
    {"vote", SceneID::VOTETOP, {"AreaHome", "voteDrawGroup"}},
    {"room hub", SceneID::DIORAMATOP, {"AreaDiorama"}},
    {"room", SceneID::DIORAMA, {"AreaDiorama", "ランダム", "訪問する"}},
};

/// Empty for a scene that stands for none.
std::string_view ActiveArea() {
    // Both kinds of battle have one scene.
    if (orsol::battle::BattleManager::Instance()) return kPanelBattle;
    const auto area = std::ranges::find(kAreas, ActiveScene(), &Area::scene);
    return area == std::end(kAreas) ? "" : area->name;
}

bool Mentions(const Control& control, std::string_view part) {
    return Contains(control.label, part) || Contains(control.path, part);
}

double Leaning(const Control& control) {
    for (const auto& [part, factor] : kLeanings)
        if (Mentions(control, part)) return factor;
    return 1;
}

std::string WithoutDigits(std::string text) {
    std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
    return text;
}

std::string KeyOf(const Control& control) {
    return WithoutDigits(Format("{0} {1} {2}", ActiveScene(), control.path, control.label));
}

/// Depends only on its arguments, for calls that are under way together reach the server in any order.
std::optional<sandbox::Fault> RandomFault(const std::string& path, int call, std::uint32_t seed) {
    using Kind = sandbox::Fault::Kind;
    constexpr sandbox::Fault kFaults[] = {{Kind::Unavailable},
                                          {Kind::Garbage},
                                          {Kind::Code, sandbox::kRefused},
                                          {Kind::Unavailable},
                                          {Kind::Garbage},
                                          {Kind::Code, sandbox::kRefused},
                                          {Kind::Timeout},
                                          {Kind::Code, sandbox::kNotLoggedIn}};
    constexpr std::size_t kCallsPerFault = 30;
    const std::size_t roll = std::hash<std::string>()(Format("{0} {1} {2}", path, call, seed));
    if (roll % kCallsPerFault != 0) return std::nullopt;
    return kFaults[roll / kCallsPerFault % std::size(kFaults)];
}

}  // namespace

RandomPlayer::~RandomPlayer() {
    if (!rough_) return;
    driver_.SetSaboteur(nullptr);
    Http::SetLatency(0);
}

void RandomPlayer::MakeItRough() {
    rough_ = true;
    driver_.SetSaboteur([seed = dice_(), calls = std::map<std::string, int>()](const std::string& path) mutable {
        return RandomFault(path, calls[path]++, seed);
    });
}

bool RandomPlayer::Play(int frames, const std::function<bool()>& done) {
    while (frames > 0) {
        if (done && done()) return true;
        const auto scene = ActiveScene();
        const auto start = Time::FrameCount();
        Act();
        // Sometimes the next press follows at once, while the screen is still answering this one.
        driver_.Frames(Chance(25) ? 0 : Below(12));
        const int passed = static_cast<int>(Time::FrameCount() - start);
        frames -= passed;
        framesIn_[scene] += passed;
        unseen_.erase(ActiveArea());
        CheckForDeadEnd(passed);

        // Not while a reply is on its way, whose time the game would take for the present.
        if (Below(400) == 0 && !NetworkManager::IsConnecting()) driver_.Play(Format("pass-time {0}", Below(8 * 3600)));
        if (rough_ && Chance(10)) Http::SetLatency(kLatencies[Below(kLatencies.size())]);
        if (rough_ && Below(1000) == 0) driver_.Play("restart");
    }
    return false;
}

void RandomPlayer::PlayEverywhere(int frames) {
    constexpr int kMostExtraRounds = 9;
    for (const Area& area : kAreas) unseen_.insert(area.name);
    Play(frames);
    hurried_ = true;
    if (!Play(kMostExtraRounds * frames, [this] { return unseen_.empty(); }))
        throw Failure("the player has not found: " +
                      Join(std::vector<std::string>(unseen_.begin(), unseen_.end()), ", "));
}

bool RandomPlayer::LeadsSomewhereNew(const Control& control) const {
    return std::ranges::any_of(kAreas, [&](const Area& area) {
        return unseen_.contains(area.name) && std::ranges::any_of(area.signposts, std::bind_front(Mentions, control));
    });
}

Vec2 RandomPlayer::Anywhere() { return Vec2{Below(ToInt(kScreenSize.x)), Below(ToInt(kScreenSize.y))}; }

void RandomPlayer::Act() {
    if (InputField::Focused() && Chance(70)) Type();
    if (const auto enemy = PointOnCombatant(std::nullopt); enemy && Chance(65)) return driver_.Press(*enemy);
    if (Chance(5)) return Gesture();

    // Where there are few controls, the way on is often a tap beside them.
    const auto controls = ReachableControls();
    if (controls.empty() || Chance(controls.size() < 5 ? 35 : 8)) return driver_.Press(Anywhere());
    const Control& control = Choose(controls);
    ++presses_[KeyOf(control)];
    driver_.Press(control.point, Chance(6) ? 35 : 1);
    if (Chance(8)) driver_.Press(control.point);
}

void RandomPlayer::Type() {
    if (Chance(60)) Input::PostKey(Key::SelectAll);
    Input::PostText(kTexts[Below(kTexts.size())]);
    if (Chance(30)) Input::PostKey(EnumValues<Key>()[Below(EnumValues<Key>().size())]);
    driver_.Frames();
}

void RandomPlayer::Gesture() {
    const Vec2 from = Anywhere();
    if (Chance(75)) {
        const Vec2 by = (Anywhere() - from) / 2.f;
        return driver_.Slide(from, by, Chance(15));
    }
    Input::PostPointerMove(from);
    Input::PostWheel(static_cast<float>(Below(11) - 5));
    driver_.Frames();
}

const Control& RandomPlayer::Choose(const std::vector<Control>& controls) {
    std::vector<double> weights;
    const double tiredness = std::pow(place_.frames / (hurried_ ? kFramesToTireInAHurry : kFramesToTire), 2);
    for (const auto& control : controls) {
        const bool leadsOut = std::ranges::any_of(kWaysOut, [&](auto part) { return Mentions(control, part); });
        double weight = Leaning(control) / (1 + presses_[KeyOf(control)]) + (leadsOut ? tiredness : 0);
        // The header and the footer are always there, and must not draw the player away before a scene has been tried.
        if (LeadsSomewhereNew(control))
            weight += kSignpostPull * (Mentions(control, "Header") || Mentions(control, "Footer") ? tiredness : 1);
        weights.push_back(weight);
    }
    return controls[std::discrete_distribution<std::size_t>(weights.begin(), weights.end())(dice_)];
}

int RandomPlayer::Standstill::Update(std::string now, int passed) {
    frames = now == state ? frames + passed : 0;
    state = std::move(now);
    return frames;
}

// Countdowns and tips go on behind a dead end, so neither is a change; a new call to the server is one. A screen that
// answers but cannot be left is a dead end too; each turn of a battle and each step on a map leads toward leaving.
void RandomPlayer::CheckForDeadEnd(int passed) {
    const auto calls = driver_.History();
    const auto turns = std::ranges::count(calls, "/battleAction") + std::ranges::count(calls, "/battleCommandAttack");
    const auto steps = Format("{0}+{1}", std::ranges::count(calls, "/mapMove"), Orsol::Map::Map::MoveRoutes.size());
    const auto place = Format("{0} {1} {2}", ActiveScene(), turns, steps);
    const auto progress = Format("{0} {1}", place, calls.size());
    if (sight_.Update(progress + WithoutDigits(VisibleTexts()), passed) > kLongestFreeze)
        throw Failure("nothing that the player does changes the screen");
    // The fade lets presses through, but a player cannot see what to press.
    if (veil_.Update(progress + (IsVeiled() ? " veiled" : ""), passed) > kLongestFreeze && IsVeiled())
        throw Failure("the fade or the loading overlay does not lift");
    if (place_.Update(place, passed) > kLongestStay) throw Failure("the player finds no way out of this scene");
}

std::string RandomPlayer::Itinerary() const {
    std::vector<std::string> stays;
    for (const auto& [scene, frames] : framesIn_) stays.push_back(Format("{0} {1}", scene, frames));
    return Join(stays, ", ");
}

}  // namespace drive
