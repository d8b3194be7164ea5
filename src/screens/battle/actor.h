#pragma once

#include "screens/battle/hud.h"
#include "stage/dvn/types.h"

namespace orsol::controller {
class BaseCharaController;
class BaseController;
}  // namespace orsol::controller

namespace orsol::battle2 {

class BattleStatus;

ENGINE_ENUM(ModeType, Normal = 0, Overdrive, Break)

/// One combatant: the server's values, a model that it borrows from the stage, and the HUD widgets that follow it.
///
/// What takes time starts inside the call and returns a handle, which the caller may await or drop. All of it ends with
/// `Dispose` or with the actor.
class Actor {
public:
    using Running = engine::RoutineHandle;
    using EnemyType = Battle::Update::Enemy::Type;
    using ModelType = Battle::Update::Enemy::ModelType;

    static constexpr float BOSS_SCALE = 6.5f, MIDBOSS_SCALE = 3;

    /// It shares its lists with the reply.
    struct Data {
        explicit Data(const Battle::Update::Member& member);
        explicit Data(const Battle::Update::Enemy& enemy);

        int index = 0, ordinal = 0, iconId = 0;
        ModelType modelType = ModelType::Enemy;
        /// Of a member: her id and her costume's.
        int textureId = 0, modelId = 0;
        int personality = 0, gacha = 0, level = 0;
        Const::Element element = Const::Element::None;
        EnemyType enemyType = EnemyType::Normal;
        int maxHp = 0, curHp = 0, curAction = 0;
        RefList<Battle::Update::Member::Skill> skills;
        RefList<Battle::Update::Condition> conditions;
        List<int> items;
        int nextSkillIconId = 0;
    };

    Actor(Data values, bool enemy, int modelBank, Handle<Node> hud);
    Actor(const Actor&) = delete;

    /// The enemy that automatic play attacks, or -1.
    static inline int AutoTargetIndex = -1;
    /// Numbers the banks of the drops.
    static inline int DropItemCount = 0;
    /// The effect scripts that have sounded in the current action.
    static inline std::set<std::string> used;

    Data data;
    const bool isEnemy;
    const int bank;
    BattlePosition::Position home;
    Ref<Sprite> orderIcon, inputIcon;
    /// One for each entry of `data.skills`.
    std::vector<Ref<Sprite>> skillIcons;
    Handle<orsol::controller::BaseCharaController> controller;

    bool IsBoss() const { return data.enemyType == EnemyType::Boss || data.enemyType == EnemyType::MidBoss; }
    bool IsOnField() const { return data.curHp > 0 && (isEnemy || data.ordinal < BattlePosition::kMemberPlaces); }
    float Scale() const;
    /// The middle of its body, in the world.
    Vec3 Center() const;

    // Set-up and placement
    void LoadIcons();
    /// False when a script failed; the player has then been told.
    Task<bool> LoadModel();
    void CreateStatus();
    bool Visible() const { return visible_; }
    void SetVisible(bool visible);
    bool VisibleStatus() const;
    void SetVisibleStatus(bool visible);
    void SetPosition(Vec3 position);
    void ClearPosition() { SetPosition(home.position); }
    void SetAngle(Vec3 degrees);
    void ClearAngle() { SetAngle(home.rotation); }
    /// Turns it around.
    void Invert();
    /// Its HUD widgets, markers and drops stay.
    void Dispose(bool isRemoveModel);

    // Motions and effects
    Running PlayMotion(std::string name, bool isLoop = false, float speed = 1, float transition = 0);
    void Wait();
    Running Step();
    Running Backstep();
    /// Goes back to `Wait` by itself.
    Running Attack();
    Running Heal();
    Running Revive() { return Heal(); }
    Running Buff();
    Running Debuff();
    Running Damaged();
    Running Win();
    /// Steps forward for its turn, and back after it.
    Running Active();
    Running Inactive();
    /// Runs in to where it stands.
    Running Arrival();
    Running PlayEffect(int effectId) { return PlayEffect(Format("Battle2/Effect{0}", effectId)); }
    Running PlayEffect(std::string name);
    Running Dead(int ordinal);
    /// Its death's effect, which hides it at the end.
    Running Dying() const { return dying_; }

    // Markers and HUD
    void SetActiveCurrent(bool enable);
    /// A second call removes the mark.
    void SetAutoTarget();
    static void ClearAutoTarget();
    static Handle<Node> CurrentMarker() { return currentMarker_; }
    /// `chosen` runs at a click on the arrow.
    void ShowTarget(Target::Type type, Action chosen = nullptr);
    void HideTarget();
    void Mode(ModeType type);
    void UpdateHp(int curHp);
    void UpdateAction(int curAction);
    void UpdateConditions(const RefList<Battle::Update::Condition>& conditions);
    void UpdateStatus();
    void ChangeNextIcon();
    void ShowFlyText(FlyTextType type, int value = 0, const std::string& message = "");
    Running DropItems(std::vector<int> items);
    Running PickItems();

private:
    struct DropItem {
        int index = 0, bank = 0;
        Handle<orsol::controller::BaseController> controller;
    };

    bool IsCharaModel() const { return !isEnemy || data.modelType != ModelType::Enemy; }
    dvn::Type ModelKind() const { return IsCharaModel() ? dvn::Type::Chara : dvn::Type::Unique; }
    Node& Model() const;
    /// "StatusRoot" or "TargetRoot", in its boss's form where that applies.
    Handle<Node> Anchor(const std::string& name) const;
    /// How much wider than an ordinary combatant it stands.
    float Spread() const;
    Running Start(Routine routine) { return engine::RoutineRunner::StartNow(scope_, std::move(routine)); }

    void AddAnchors();
    void AddCollider();
    /// What a script has left in that bank, hidden and at the combatant's scale.
    Handle<Node> TakeMarker(int markerBank) const;

    Running Perform(std::string charaMotion, const char* uniqueMotion);
    void Speak(int occasion, int takes) const;
    Running Move(Routine routine);
    Routine MotionRoutine(std::string name, bool isLoop, float speed, float transition);
    Routine AttackRoutine();
    Routine Slide(Vec3 from, Vec3 to);
    Routine ActiveRoutine();
    Routine InactiveRoutine();
    Routine ArrivalRoutine();
    Routine EffectRoutine(std::string name);
    Routine DeadRoutine();
    Routine DropRoutine(std::vector<int> items);
    Routine PickRoutine();

    /// Shared by all combatants; each is made again once its node is gone.
    static inline Handle<Node> currentMarker_;
    static inline Handle<HudControl> autoTarget_;

    engine::Scope scope_;
    Handle<Node> hudContainer_;
    std::vector<Handle<Node>> controllerAddObject_;
    Handle<Node> center_;
    Handle<BattleStatus> status_;
    Handle<Target> target_;
    Handle<Node> overdriveMarker_, breakMarker_;
    std::vector<DropItem> items_;
    Running moving_, dying_, dropping_, markerFollow_;
    /// Counts the motions asked for, to tell whether one has been replaced.
    int motions_ = 0;
    bool current_ = false, visible_ = false;
};

/// By index, members first.
using ActorTable = engine::OrderedMap<int, Ref<Actor>>;

/// Absent when there is none.
Ref<Actor> FindActor(const ActorTable& actors, int index);
/// Those of one side, in the table's order.
std::vector<Ref<Actor>> SideOf(const ActorTable& actors, bool enemies);
/// Waits for them all.
Routine AllOf(std::vector<engine::RoutineHandle> running);

/// Loads a member's model for tools and tests.
class BattleModelController {
public:
    /// The loader must outlive the routine.
    Routine Load(int bank, int costumeId, int characterId);

    Handle<orsol::controller::BaseCharaController> controller;
};

}  // namespace orsol::battle2
