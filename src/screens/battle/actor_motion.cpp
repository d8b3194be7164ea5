// A combatant's motions, moves and effect scripts.
#include "kp/sound_manager.h"
#include "screens/battle/actor.h"
#include "stage/controller/base_chara_controller.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/options/motion.h"

namespace orsol::battle2 {
namespace {

using engine::Random;

constexpr float kMoveSeconds = 0.5f, kIdleFade = 0.5f;
constexpr float kStepLength = 1, kRunLength = 5;
/// The first number in a voice's name.
constexpr int kAttackVoice = 6, kDebuffVoice = 7, kBuffVoice = 8, kHealVoice = 9, kDeathVoice = 12;

// For "bt_step" and a draw of 2 this gives "Battle/bt_step_2".
std::string OneOfThree(std::string_view motion) { return Format("Battle/{0}_{1}", motion, Random::Range(1, 4)); }

}  // namespace

Actor::Running Actor::PlayMotion(std::string name, bool isLoop, float speed, float transition) {
    return Start(MotionRoutine(std::move(name), isLoop, speed, transition));
}

// Ends when the motion finishes, when a newer motion starts or when the controller goes. Without
// the second condition, whoever awaits an interrupted motion could wait forever. With no
// controller it ends at once and leaves motions_ as it was.
Routine Actor::MotionRoutine(std::string name, bool isLoop, float speed, float transition) {
    if (!controller) co_return;
    const auto motion = MakeRef<dvn::SubBase::Motion>(name, transition);
    motion->Loop = isLoop;
    motion->Speed = speed;
    motion->RequiredFinished = true;
    const int number = ++motions_;
    controller->PlayMotion(motion);
    while (controller && number == motions_ && !motion->IsMotionFinish) co_await engine::NextFrame();
}

Actor::Running Actor::Perform(std::string charaMotion, const char* uniqueMotion) {
    return PlayMotion(IsCharaModel() ? std::move(charaMotion) : uniqueMotion);
}

// Other models are silent. Occasion 6 with a draw of 0 asks for "battle_6_0".
void Actor::Speak(int occasion, int takes) const {
    if (!IsCharaModel()) return;
    Kp::SoundManager::Instance()->PlayVoice(data.textureId,
                                            Format("battle_{0}_{1}", occasion, Random::Range(0, takes)));
}

// The slightly random speed lets combatants that idle side by side fall out of step.
void Actor::Wait() {
    PlayMotion(IsCharaModel() ? Format("Battle/bt_wait_sd_{0}", data.gacha) : "ene_wait", false,
               Random::Range(0.9f, 1.1f), kIdleFade);
}

Actor::Running Actor::Step() { return Perform(OneOfThree("bt_step"), "ene_step"); }
Actor::Running Actor::Backstep() { return Perform(OneOfThree("bt_backstep"), "ene_backstep"); }
Actor::Running Actor::Damaged() { return Perform(OneOfThree("bt_dm"), "ene_dm"); }
// An enemy gets an empty handle and plays nothing.
Actor::Running Actor::Win() { return isEnemy ? Running() : PlayMotion(Format("Battle/bt_win_sd_{0}", data.gacha)); }
Actor::Running Actor::Attack() { return Start(AttackRoutine()); }

Routine Actor::AttackRoutine() {
    Speak(kAttackVoice, 3);
    const Running swing = Perform(Format("Battle/bt_atp_{0}", data.personality), "ene_at");
    // Read after the swing has taken its number and compared once it is over. If the swing is
    // number 8 and Damaged raises the count to 9 meanwhile, the idle is not started, as it would
    // cut the newer motion short.
    const int number = motions_;
    co_await swing;
    if (number == motions_) Wait();
}

// Like Buff and Debuff, this does not go back to the idle by itself; only AttackRoutine does.
Actor::Running Actor::Heal() {
    Speak(kHealVoice, 2);
    return Perform("Battle/bt_sk_heal_1", "ene_at");
}

Actor::Running Actor::Buff() {
    Speak(kBuffVoice, 2);
    return Perform("Battle/bt_sk_heal_2", "ene_at");
}

Actor::Running Actor::Debuff() {
    Speak(kDebuffVoice, 2);
    return Perform("Battle/bt_sk_at_1", "ene_at");
}

/// A later move takes over from an earlier one.
Actor::Running Actor::Move(Routine routine) {
    // Two slides running at once would both set the position in each frame. A stopped slide leaves
    // the combatant wherever it had got to.
    moving_.Stop();
    return moving_ = controller ? Start(std::move(routine)) : Running();
}

Routine Actor::Slide(Vec3 from, Vec3 to) {
    for (float elapsed = 0; elapsed < kMoveSeconds; elapsed += engine::Time::Delta()) {
        SetPosition(engine::Lerp(from, to, elapsed / kMoveSeconds));
        co_await engine::NextFrame();
    }
    // The loop usually ends just short of the goal: a frame at 0.48 seconds sets 96 percent of the
    // way, and the next, at 0.51, leaves the loop.
    SetPosition(to);
    Wait();
}

Actor::Running Actor::Active() {
    current_ = true;
    return Move(ActiveRoutine());
}

Routine Actor::ActiveRoutine() {
    // Not awaited, so that the motion plays during the slide, whose end replaces it with the idle.
    Step();
    const Vec3 ahead = home.position + Model().LocalRotation() * engine::kForward * kStepLength;
    co_await Slide(home.position, ahead);
    // Comes after the slide because a member's marker copies the position only once.
    SetActiveCurrent(true);
}

// Clearing the flag in the same step makes a second call do nothing, so only a combatant that
// stepped forward steps back.
Actor::Running Actor::Inactive() { return std::exchange(current_, false) ? Move(InactiveRoutine()) : Running(); }

Routine Actor::InactiveRoutine() {
    SetActiveCurrent(false);
    Backstep();
    // Starts from the present position rather than from the full step ahead, since Active may have
    // been stopped halfway.
    co_await Slide(Model().LocalPosition(), home.position);
}

Actor::Running Actor::Arrival() { return Move(ArrivalRoutine()); }

Routine Actor::ArrivalRoutine() {
    PlayMotion(IsCharaModel() ? "m_norm_run" : "ene_step", true);
    // The combatant must already stand at its goal: facing along z at z = 3, it is put back to z =
    // -2 and runs to 3.
    const Vec3 end = Model().LocalPosition();
    const Vec3 behind = end - Model().LocalRotation() * engine::kForward * kRunLength;
    co_await Slide(behind, end);
}

Actor::Running Actor::PlayEffect(std::string name) { return Start(EffectRoutine(std::move(name))); }

Routine Actor::EffectRoutine(std::string name) {
    if (!controller) co_return;
    // Insertion succeeds only for a name not used before, so the script is passed 1 the first time
    // and 0 on repeats. With no controller the name stays unused.
    const bool playSe = used.insert(name).second;
    auto script = dvn::Run(name, dvn::Args(bank, IsCharaModel() ? "Chara" : "Unique", playSe ? 1 : 0));
    co_await script;
}

Actor::Running Actor::Dead(int ordinal) {
    data.ordinal = ordinal;
    UpdateHp(0);
    return dying_ = Start(DeadRoutine());
}

// The model stays visible until the effect script has ended. After that the markers go too, but
// the automatic target is cleared only if it is this combatant, so that a choice of another enemy
// survives. Normal mode hides both the overdrive and the break marker.
Routine Actor::DeadRoutine() {
    if (!isEnemy) Speak(kDeathVoice, 2);
    co_await EffectRoutine(Format("Battle2/EffectDead{0}", !isEnemy ? "Member" : IsBoss() ? "Boss" : "Enemy"));
    SetVisible(false);
    HideTarget();
    if (AutoTargetIndex == data.index) ClearAutoTarget();
    Mode(ModeType::Normal);
}

}  // namespace orsol::battle2
