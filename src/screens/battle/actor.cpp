// A combatant's data, model and placement.
#include "screens/battle/actor.h"

#include "app/asset_pack_resources.h"
#include "engine/render/collider.h"
#include "screens/battle/battle_status.h"
#include "stage/controller/base_chara_controller.h"
#include "stage/dvn/dvn.h"

namespace orsol::battle2 {
namespace {

using orsol::controller::BaseCharaController;

// Enemy 3 has its overdrive marker in bank 103 and its break marker in bank 203. The two ranges
// stay apart while indices are below 100.
constexpr int kCurrentMarkerBank = 0, kOverdriveBanks = 100, kBreakBanks = 200;
/// Above a character's feet.
constexpr float kAnchorHeight = 1.7f, kBossAnchorHeight = 0.7f, kCenterHeight = 0.9f;
// In world units: a boss at scale 6.5 gets a local height of 2 / 6.5, about 0.31, which its scale
// brings back to 2.
constexpr float kColliderHeight = 2;

// These values outlive any one actor. The shared marker handles need no entry, as they are made
// again once their nodes are gone.
const engine::OnReset reset{[] {
    Actor::AutoTargetIndex = -1;
    Actor::DropItemCount = 0;
    Actor::used.clear();
}};

template <class Entry>
void CopyCommon(Actor::Data& data, const Entry& entry) {
    data.index = entry.index;
    data.ordinal = entry.ordinal;
    data.iconId = entry.iconId;
    data.personality = entry.personality;
    data.gacha = entry.gacha;
    data.level = entry.level;
    data.element = entry.element;
    data.maxHp = entry.maxHp;
    data.curHp = entry.curHp;
    data.curAction = entry.curAction;
    data.conditions = entry.conditions;
}

}  // namespace

// modelType keeps its default, ModelType::Enemy, for a member too. IsCharaModel therefore looks at
// isEnemy first.
Actor::Data::Data(const Battle::Update::Member& member)
    : textureId(member.characterId), modelId(member.costumeId), skills(member.skills) {
    CopyCommon(*this, member);
}

// An enemy's skills stay absent; LoadIcons returns before it would read them.
Actor::Data::Data(const Battle::Update::Enemy& enemy)
    : modelType(enemy.modelType),
      textureId(enemy.textureId),
      modelId(enemy.modelId),
      enemyType(enemy.type),
      items(enemy.items),
      nextSkillIconId(enemy.nextSkillIconId) {
    CopyCommon(*this, enemy);
}

// Neither the home nor the model is set here. The caller assigns home, and LoadModel fills in the
// controller.
Actor::Actor(Data values, bool enemy, int modelBank, Handle<Node> hud)
    : data(std::move(values)), isEnemy(enemy), bank(modelBank), hudContainer_(std::move(hud)) {}

float Actor::Scale() const { return data.enemyType == EnemyType::Boss ? BOSS_SCALE : IsBoss() ? MIDBOSS_SCALE : 1; }
float Actor::Spread() const { return data.enemyType == EnemyType::Boss ? 2 : IsBoss() ? 1.6f : 1; }
// Needs a controller, so callers check for one first.
Node& Actor::Model() const { return controller->GetNode(); }
// Falls back to the home position before the model is loaded and after the center node is gone.
Vec3 Actor::Center() const { return center_ ? center_->Position() : home.position; }

// Only a Boss gets the prefix, so "StatusRoot" becomes "BossStatusRoot"; a MidBoss uses the
// ordinary anchors. A model without the anchor offers its center instead.
Handle<Node> Actor::Anchor(const std::string& name) const {
    const auto anchor =
        controller ? controller->GetTransform((data.enemyType == EnemyType::Boss ? "Boss" : "") + name) : nullptr;
    return anchor ? anchor : center_;
}

void Actor::LoadIcons() {
    const auto into = [this](Ref<Sprite>& icon) {
        return PictureCallback(scope_, [&icon](Ref<Sprite> sprite) { icon = std::move(sprite); });
    };
    // An enemy has just the icon for the turn order; inputIcon and skillIcons stay empty.
    if (isEnemy)
        return AssetPackResources::GetUniqueIcon(IsCharaModel() ? 0 : data.modelId, data.textureId, into(orderIcon));
    AssetPackResources::GetCharaIcon(data.iconId, false, into(orderIcon));
    AssetPackResources::GetBattleMemberIconLarge(data.iconId, into(inputIcon));
    // Sized before the loop because the callbacks keep references to the elements, which a later
    // reallocation would leave dangling. An absent skill keeps its empty entry, so the indices
    // match those of data.skills.
    skillIcons.resize(data.skills.size());
    for (int slot = 0; slot < data.skills.size(); ++slot)
        if (data.skills[slot]) AssetPackResources::GetSkillIconLarge(data.skills[slot]->iconId, into(skillIcons[slot]));
}

Task<bool> Actor::LoadModel() {
    // The markers have banks of their own, so their scripts run beside the model's and add nothing to the wait.
    std::vector<Task<bool>> markers;
    if (isEnemy) {
        markers.push_back(dvn::Run("Battle2/OverdriveMarker", dvn::Args(kOverdriveBanks + data.index)));
        markers.push_back(dvn::Run("Battle2/BreakMarker", dvn::Args(kBreakBanks + data.index)));
    } else if (!currentMarker_) {
        // Members that load side by side may each start this script while currentMarker_ is still
        // empty. The second check, after the wait, lets just one of them take the marker.
        markers.push_back(dvn::Run("Battle2/CurrentMarker"));
    }
    auto script =
        dvn::Run(IsCharaModel() ? "Battle2/Member" : "Battle2/Enemy", dvn::Args(bank, data.modelId, data.textureId));
    if (!co_await script) co_return false;
    controller = dvn::Stage().GetController(bank, ModelKind()).As<BaseCharaController>();
    if (!controller) throw engine::LoadError(Format("The battle's script left no model in bank {0}", bank));

    center_ = controller->GetTransform();
    if (IsCharaModel()) AddAnchors();
    AddCollider();
    // TakeMarker looks into the markers' banks, so their scripts have to end first. Their results
    // are ignored: a missing marker does not make the load fail.
    for (auto& marker : markers) co_await marker;
    if (!isEnemy) {
        if (!currentMarker_) currentMarker_ = TakeMarker(kCurrentMarkerBank);
        co_return true;
    }

    Model().SetLocalScale(Vec3(Scale()));
    overdriveMarker_ = TakeMarker(kOverdriveBanks + data.index);
    breakMarker_ = TakeMarker(kBreakBanks + data.index);
    // The enemy's markers are not attached to the model, so they are moved whenever its position
    // changes. The watch ends with the scope.
    engine::Watch(
        scope_, [this] { return controller ? Model().LocalPosition() : Vec3(0); },
        [this](Vec3 position) {
            for (const auto& marker : {overdriveMarker_, breakMarker_})
                if (marker) marker->SetLocalPosition(position);
        });
    co_return true;
}

void Actor::AddAnchors() {
    const auto hips = controller->GetTransform("Hips");
    const Handle<Node> feet = hips ? hips->Parent() : Handle<Node>(Model());
    const auto add = [&](const char* name, float height) {
        const auto anchor = controllerAddObject_.emplace_back(Node::Create(name, feet));
        anchor->SetLocalPosition({0, height, 0});
        return anchor;
    };
    if (!controller->Center) center_ = add("Center", kCenterHeight);
    add("StatusRoot", kAnchorHeight);
    add("TargetRoot", kAnchorHeight);
    if (!isEnemy) return;
    add("BossStatusRoot", kBossAnchorHeight);
    add("BossTargetRoot", kBossAnchorHeight);
}

// Runs after center_ has its final value, since the capsule is attached to that node. The radius
// is not divided by the scale and so grows with a boss.
void Actor::AddCollider() {
    const auto capsule = center_->GetOrAdd<engine::CapsuleCollider>();
    capsule->radius = controller->Radius();
    // A boss's enlargement must not raise a column that takes the taps meant for those behind it.
    capsule->height = kColliderHeight / Scale();
    controller->ResetCollider();
}

Handle<Node> Actor::TakeMarker(int markerBank) const {
    const auto marker = dvn::Stage().GetTransform(markerBank, dvn::Type::Template);
    if (marker) {
        marker->SetActive(false);
        marker->SetLocalScale(Vec3(Scale()));
    }
    return marker;
}

// Call it after LoadModel, which supplies the anchors that the widgets follow. The automatic
// target's mark is shared, so only the first actor that finds none creates it.
void Actor::CreateStatus() {
    if (!autoTarget_) {
        autoTarget_ = AutoTarget::Create(hudContainer_)->GetComponent<HudControl>();
        ClearAutoTarget();
    }
    status_ =
        (isEnemy ? BattleStatus::CreateEnemy : BattleStatus::CreateMember)(hudContainer_, data.element, data.level);
    status_->MaxHp = data.maxHp;
    // The square root softens the growth: a spread of 2 enlarges the widget by about 1.41, and 1.6
    // by about 1.26.
    status_->GetNode().SetLocalScale(status_->GetNode().LocalScale() * std::sqrt(Spread()));
    UpdateStatus();
    ChangeNextIcon();
    status_->GetComponent<HudControl>()->Init(Anchor("StatusRoot"));

    target_ = Target::Create(hudContainer_);
    target_->Hide();
    // Copies the enlarged scale, so the status has to be scaled first.
    target_->GetNode().SetLocalScale(status_->GetNode().LocalScale());
    target_->GetComponent<HudControl>()->Init(Anchor("TargetRoot"));
}

// The flag records the last request, even if there is no model or status to apply it to yet.
// SetVisibleStatus alone leaves it unchanged.
void Actor::SetVisible(bool visible) {
    visible_ = visible;
    if (controller) controller->Enable(visible);
    SetVisibleStatus(visible);
}

bool Actor::VisibleStatus() const { return status_ && status_->GetNode().IsActiveSelf(); }

void Actor::SetVisibleStatus(bool visible) {
    if (status_) status_->SetActive(visible);
}

// Does nothing without a model and stores nothing, so a position given before LoadModel has to be
// given again.
void Actor::SetPosition(Vec3 position) {
    if (controller) Model().SetLocalPosition(position);
}

void Actor::SetAngle(Vec3 degrees) {
    if (controller) Model().SetLocalEuler(degrees);
}

// Turns the model about its own vertical axis from wherever it faces, so a second call turns it
// back.
void Actor::Invert() {
    if (controller) Model().SetLocalRotation(Model().LocalRotation() * engine::Euler(0, 180, 0));
}

// The scope goes first, so that no routine or watch is left running on the nodes destroyed next.
// Those nodes were added to a borrowed model and would otherwise stay on it. The model itself is
// only disabled, and a repeated call finds no nodes left to destroy.
void Actor::Dispose(bool isRemoveModel) {
    scope_.Renew();
    for (const auto& added : std::exchange(controllerAddObject_, {}))
        if (added) added->Destroy();
    if (isRemoveModel && controller) controller->Enable(false);
}

Ref<Actor> FindActor(const ActorTable& actors, int index) {
    const auto* actor = actors.Find(index);
    return actor ? *actor : nullptr;
}

// Includes the fallen and those in reserve; IsOnField tells them apart.
std::vector<Ref<Actor>> SideOf(const ActorTable& actors, bool enemies) {
    std::vector<Ref<Actor>> side;
    for (const auto& [index, actor] : actors)
        if (actor->isEnemy == enemies) side.push_back(actor);
    return side;
}

// An empty list ends at once, without waiting a frame.
Routine AllOf(std::vector<engine::RoutineHandle> running) {
    while (std::ranges::any_of(running, &engine::RoutineHandle::IsRunning)) co_await engine::NextFrame();
}

// The script's result is not checked, so callers should test the controller before they use it.
Routine BattleModelController::Load(int bank, int costumeId, int characterId) {
    auto script = dvn::Run("Battle/Load/Member", dvn::Args(bank, costumeId, characterId));
    co_await script;
    controller = dvn::Stage().GetController(bank, dvn::Type::Chara).As<BaseCharaController>();
}

}  // namespace orsol::battle2
