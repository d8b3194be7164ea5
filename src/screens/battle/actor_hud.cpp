// What a combatant shows around its model: markers, gauges, floating texts and drops.
#include "screens/battle/actor.h"
#include "screens/battle/battle_status.h"
#include "stage/controller/base_chara_controller.h"
#include "stage/dvn/dvn.h"

namespace orsol::battle2 {
namespace {

/// Clear of the banks of markers, bullets and whole-field effects. A drop has an even bank, and the object that shows
/// it being collected the next one.
constexpr int kDropBanks = 1'000'000;
// Waited out in full by PickRoutine once the collecting objects are enabled. It is a fixed time,
// not the length of their animation.
constexpr float kPickSeconds = 0.5f;

}  // namespace

// The marker is shared by all combatants, which is why the follower below captures no actor.
// Enabling it here moves it to this combatant, and disabling it hides it whoever had it. The old
// follower is stopped first, since it would otherwise keep pulling the marker back to the previous
// enemy.
void Actor::SetActiveCurrent(bool enable) {
    markerFollow_.Stop();
    if (!currentMarker_) return;
    currentMarker_->SetActive(enable && controller);
    if (!enable || !controller) return;
    currentMarker_->SetLocalPosition(Model().LocalPosition());
    currentMarker_->SetLocalScale(Vec3(Scale()));
    // For a member the position copied above is final, so the marker has to be enabled after the
    // member has stopped moving. For an enemy it is updated as the model moves.
    if (!isEnemy) return;
    markerFollow_ = engine::Watch(
        scope_, [this] { return controller ? Model().LocalPosition() : Vec3(0); },
        [](Vec3 position) {
            if (currentMarker_) currentMarker_->SetLocalPosition(position);
        });
}

// Works as a toggle: with AutoTargetIndex at 11, a call on enemy 11 puts it back to -1, and a call
// on enemy 12 moves it there. Members and enemies without HP are ignored.
void Actor::SetAutoTarget() {
    if (!isEnemy || data.curHp < 1 || !autoTarget_) return;
    if (AutoTargetIndex == data.index) return ClearAutoTarget();
    AutoTargetIndex = data.index;
    autoTarget_->GetNode().SetLocalScale(Vec3(Spread()));
    autoTarget_->SetActive(true);
    autoTarget_->Init(IsCharaModel() ? Anchor("TargetRoot") : center_);
}

void Actor::ClearAutoTarget() {
    AutoTargetIndex = -1;
    if (autoTarget_) autoTarget_->SetActive(false);
}

void Actor::ShowTarget(Target::Type type, Action chosen) {
    if (target_) target_->Show(type, status_->ConditionsHeight(), std::move(chosen));
}

void Actor::HideTarget() {
    if (target_) target_->Hide();
}

void Actor::Mode(ModeType type) {
    if (overdriveMarker_) overdriveMarker_->SetActive(type == ModeType::Overdrive);
    if (breakMarker_) breakMarker_->SetActive(type == ModeType::Break);
}

void Actor::UpdateHp(int curHp) {
    data.curHp = curHp;
    if (status_) status_->ChangeHp(curHp, false);
}

void Actor::UpdateAction(int curAction) {
    data.curAction = curAction;
    if (status_) status_->ChangeAction(curAction, false);
}

// Unlike UpdateHp and UpdateAction, this shows the list without storing it, so a later
// UpdateStatus goes back to data.conditions.
void Actor::UpdateConditions(const ConditionList& conditions) {
    if (status_) status_->ResetConditions(conditions);
}

void Actor::UpdateStatus() {
    UpdateConditions(data.conditions);
    UpdateHp(data.curHp);
    UpdateAction(data.curAction);
}

void Actor::ChangeNextIcon() {
    if (status_) status_->ChangeNextSkillIcon(data.nextSkillIconId);
}

void Actor::ShowFlyText(FlyTextType type, int value, const std::string& message) {
    if (type == FlyTextType::None) return;
    const Vec2 point = HudControl::Project(Center(), *hudContainer_);
    FlyText::Create(hudContainer_)->SetPosition(point.x, point.y).Show(type, value, message);
}

Actor::Running Actor::DropItems(std::vector<int> items) { return dropping_ = Start(DropRoutine(std::move(items))); }

Routine Actor::DropRoutine(std::vector<int> items) {
    // Taken before DropItems overwrites dropping_ with this very routine, which would then wait
    // for itself.
    const Running earlier = dropping_;
    std::vector<DropItem> drops;
    std::vector<Task<bool>> scripts;
    for (const int item : items) {
        // The counter moves on by one for each item, so banks are not reused: at a count of 3 the
        // drop gets 1000006 and its collecting object 1000007.
        drops.push_back({item, kDropBanks + 2 * DropItemCount++, nullptr});
        scripts.push_back(dvn::Run("Battle2/DropItem", dvn::Args(drops.back().bank, item)));
    }
    for (auto& script : scripts) co_await script;
    // Overlapping drops thus enter items_ in the order of the calls.
    co_await earlier;

    const Vec3 base = controller ? Model().LocalPosition() : home.position;
    for (DropItem& drop : drops) {
        drop.controller = dvn::Stage().GetController(drop.bank, dvn::Type::Template);
        // Such a drop is not recorded, so PickRoutine never meets it.
        if (!drop.controller) continue;
        // With a base x of 2 and a spread of 1.5, the drop lands between 0.5 and 3.5. Its height
        // is 0 whatever the model's is.
        const float x = engine::Random::Range(-Spread(), Spread()), z = engine::Random::Range(-Spread(), Spread());
        drop.controller->GetNode().SetLocalPosition({base.x + x, 0, base.z + z});
        drop.controller->Enable(true);
        items_.push_back(drop);
    }
}

Actor::Running Actor::PickItems() { return Start(PickRoutine()); }

Routine Actor::PickRoutine() {
    // Waits until the drops are on the field. The list is then emptied in one step, so a second
    // call cannot collect the same items again.
    co_await dropping_;
    const auto drops = std::exchange(items_, {});
    std::vector<Task<bool>> scripts;
    for (const DropItem& drop : drops)
        scripts.push_back(dvn::Run("Battle2/PickItem", dvn::Args(drop.bank + 1, drop.index)));
    for (auto& script : scripts) co_await script;

    for (const DropItem& drop : drops) {
        if (!drop.controller) continue;
        drop.controller->Enable(false);
        // The collecting object takes over the place where the drop lay, which is still readable
        // after the drop is disabled.
        if (const auto pick = dvn::Stage().GetController(drop.bank + 1, dvn::Type::Template)) {
            pick->GetNode().SetLocalPosition(drop.controller->GetNode().LocalPosition());
            pick->Enable(true);
        }
    }
    co_await engine::Seconds(kPickSeconds);
}

}  // namespace orsol::battle2
