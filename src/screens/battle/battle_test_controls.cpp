// Handlers for a developer's panel of buttons, which replay single presentations without the server. Only the layout
// "Viewer/Fight" has that panel.
#include "engine/render/camera.h"
#include "screens/battle/battle_manager.h"

namespace orsol::battle2 {
namespace {

// Reads the number from the caption of the chosen entry, not from its position in the list. The
// result is empty if the node or its dropdown is absent, or if the caption is not a number.
std::optional<int> ReadDropdown(std::string_view name) {
    const auto node = engine::Scene::Find(Format("TempButtons/{0}", name));
    const auto dropdown = node ? node->Get<Dropdown>() : nullptr;
    return dropdown ? engine::ParseInt(dropdown->captionText->text) : std::nullopt;
}

}  // namespace

// The strings are the names by which the layout's buttons find their handlers, so a rename has to
// be made in both places.
void BattleManager::BindTestControls(Fields& f) {
    f.Handler("OnClickArrival", this, &BattleManager::OnClickArrival);
    f.Handler("OnClickAttack", this, &BattleManager::OnClickAttack);
    f.Handler("OnClickHeal", this, &BattleManager::OnClickHeal);
    f.Handler("OnClickRevive", this, &BattleManager::OnClickRevive);
    f.Handler("OnClickBuff", this, &BattleManager::OnClickBuff);
    f.Handler("OnClickDebuff", this, &BattleManager::OnClickDebuff);
    f.Handler("OnClickDamaged", this, &BattleManager::OnClickDamaged);
    f.Handler("OnClickWin", this, &BattleManager::OnClickWin);
    f.Handler("OnClickFlyText", this, &BattleManager::OnClickFlyText);
    f.Handler("OnClickPlayEffect", this, &BattleManager::OnClickPlayEffect);
    f.Handler("OnClickChangeMode", this, &BattleManager::OnClickChangeMode);
    f.Handler("OnClickWinEffect", this, &BattleManager::OnClickWinEffect);
}

// Takes a pointer to one of the motions that Actor offers and plays it on the actor with index 0.
// Nothing happens if there is no such actor.
void BattleManager::Demonstrate(Actor::Running (Actor::*motion)()) {
    if (const auto actor = FindActor(actors_, 0)) (*actor.*motion)();
}

Ref<Actor> BattleManager::ChosenActor() const {
    // An unreadable choice becomes -1, and callers test the result before they use it.
    return FindActor(actors_, ReadDropdown("Dropdown_Index").value_or(-1));
}

void BattleManager::OnClickArrival() {
    // The false picks the members' side, so the enemies do not move.
    for (const auto& member : SideOf(actors_, false)) member->Arrival();
}

void BattleManager::OnClickFlyText() {
    // The count goes up before it is used and wraps afterwards, so repeated presses run through
    // the types from 1 up to ModeBreak itself and then start at 1 again. Were ModeBreak 5, the
    // fifth press would show 5 and leave the count at 0.
    const auto type = static_cast<FlyTextType>(++flyTextCount_);
    flyTextCount_ %= static_cast<int>(FlyTextType::ModeBreak);
    FlyText::Create(hudContainer_)
        ->SetPosition(0, 80)
        .Show(type, 9999, type == FlyTextType::Buff ? "攻撃UP" : "攻撃DOWN");
}

void BattleManager::OnClickPlayEffect() {
    const auto effectId = ReadDropdown("Dropdown_EffectId");
    // Needs both an actor and a number, as an effect number of its own has no fallback.
    if (const auto actor = ChosenActor(); actor && effectId) actor->PlayEffect(*effectId);
}

void BattleManager::OnClickChangeMode(ModeType mode) {
    if (const auto actor = ChosenActor()) actor->Mode(mode);
}

Routine BattleManager::OnClickWinEffect() {
    // The celebration plays at normal speed, whatever speed the battle was running at.
    engine::Time::SetScale(SPEED_x1);
    wall_->SetActive(true);
    HideStatuses();
    const Handle<Node> camera = modelCamera_->GetNode();
    // The place and angle of the camera are noted before the celebration and put back after it, so
    // that the battle can go on from the same view.
    const Vec3 position = camera->Position();
    const Quat rotation = camera->Rotation();
    co_await Celebrate();
    co_await engine::Seconds(2);

    camera->SetPosition(position);
    camera->SetRotation(rotation);
    for (const auto& [index, actor] : actors_) {
        // Actors who are not on the field keep their panels hidden. The others get back what
        // HideStatuses took away and return to the idle motion.
        if (!actor->IsOnField()) continue;
        actor->SetVisibleStatus(true);
        actor->Wait();
    }
    speed_->SetIsOn(speed_->IsOn());
    wall_->SetActive(false);
}

}  // namespace orsol::battle2
