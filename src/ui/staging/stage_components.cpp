/*
 * Ties scene nodes to the stage that the scripts fill. Set-up is done when a node is created or
 * starts: a sorting order is applied, a disc mesh built, a stage part looked up, or a test script
 * put together and handed to the script runner. The backdrop and the attached part are then
 * refreshed in each late update from what the stage holds at that moment.
 */
#include "ui/staging/stage_components.h"

#include "engine/render/collider.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "stage/dvn/dvn.h"

ENGINE_COMPONENT(ChangeOrderInLayer);
ENGINE_COMPONENT(CircleMeshRender);
ENGINE_COMPONENT(CommunicationAttachObject);
ENGINE_COMPONENT(StageSky);
ENGINE_COMPONENT(PlaySampleSequencer);

namespace {

// A room that is active but still hidden does not count, so the sky stays up until something can
// be seen in front of it.
bool HasRoom() {
    for (int bank = 0; bank < dvn::BG_BANK_MAX; ++bank) {
        const auto room = dvn::Stage().GetController(bank, dvn::Type::Bg);
        if (room->IsActive && room->Visible) return true;
    }
    return false;
}

}  // namespace

void ChangeOrderInLayer::Bind(Fields& f) {
    f.Optional("target", target_);
    f("orderInLayer", orderInLayer_);
}

void ChangeOrderInLayer::OnStart() {
    if (target_) target_->sortingOrder = orderInLayer_;
}

void CircleMeshRender::Bind(Fields& f) {
    f("partition", partition_);
    f("startAngle", startAngle_);
    f("arcAngle", arcAngle_);
}

void CircleMeshRender::SetCircle(int from, int arc) {
    constexpr int kTurn = 360;
    startAngle_ = arc < from ? (from + kTurn) % kTurn : from;
    arcAngle_ = arc < from ? (arc + kTurn) % kTurn : arc;
    // The second angle is the length of the sweep, not its end. With 100 partitions, a start of 90
    // and an arc of 180 give first 25 and 50 segments, which covers 90 to 270 degrees. The integer
    // division rounds down, so an arc of 45 gives 12 segments, or 43.2 degrees.
    const int first = partition_ * startAngle_ / kTurn;
    const int segments = partition_ * arcAngle_ / kTurn;

    engine::MeshData fan;
    fan.positions.emplace_back(0);
    fan.uvs.emplace_back(0.5f);
    // The upper bound is included because n segments need n + 1 rim points; a full circle repeats
    // its first point at the end.
    for (int k = first; k <= first + segments; ++k) {
        const float angle = static_cast<float>(k) * (2 * engine::kPi / static_cast<float>(partition_));
        fan.positions.emplace_back(fan.uvs.emplace_back(std::cos(angle), std::sin(angle)), 0);
    }
    for (std::uint32_t j = 0; std::cmp_less(j, segments); ++j) fan.indices.insert(fan.indices.end(), {0, j + 1, j + 2});

    const auto mesh = MakeRef<engine::Mesh>(std::move(fan));
    mesh->name = "CircleMesh";
    GetNode().GetOrAdd<engine::MeshRenderer>()->mesh = mesh;
    if (const auto collider = GetComponent<engine::MeshCollider>()) collider->mesh = mesh;
}

void CommunicationAttachObject::Bind(Fields& f) {
    f("type", type_);
    f("bank", bank_);
    f("attachName", attachName_);
}

void CommunicationAttachObject::OnStart() {
    // Without a controller in that bank, part_ stays empty and the late update does nothing.
    if (const auto object = dvn::Stage().GetController(bank_, type_)) part_ = object->GetNode().FindDeep(attachName_);
}

void CommunicationAttachObject::OnLateUpdate() {
    if (part_) part_->SetPosition(GetNode().Position());
}

void StageSky::OnCreate() {
    group_ = GetNode().GetOrAdd<engine::CanvasGroup>();
    group_->alpha = 0;
}

void StageSky::OnLateUpdate() {
    constexpr float kFadeSeconds = 0.3f;
    // The sky returns at full alpha in one frame when no room shows, but fades out over 0.3
    // seconds once one does; a frame of 0.06 seconds takes off 0.2.
    group_->alpha = HasRoom() ? std::max(group_->alpha - engine::Time::SmoothDelta() / kFadeSeconds, 0.f) : 1;
}

void PlaySampleSequencer::Bind(Fields& f) {
    f("path", path_);
    f("changeChara", changeChara_);
}

void PlaySampleSequencer::OnStart() {
    constexpr auto kChara = "ch {0} costume 101 1\nwait\n\nch {0} pos 100,0,0\nvisible true\n\n";
    constexpr auto kUnique = "uniq {0} pos 1000,0,0\nset 1\nwait\n\nuniq {0} visible true\n\n";
    std::string script, cast;
    for (int bank = 0; bank < std::ssize(changeChara_); ++bank) {
        script += Format(changeChara_[bank] == dvn::Type::Chara ? kChara : kUnique, bank);
        // The list index serves as the bank, so each cast entry names the model that the block
        // above placed in that bank.
        cast += Format(" {0},{1}", changeChara_[bank], bank);
    }
    script += Format("prefab -1 lset $arg0 $arg1\nwait\n\nprefab -1 change{0}\n\nprefab -1 play\nwait\n", cast);
    const auto slash = path_.rfind('/');
    const std::string folder = slash == std::string::npos ? "-" : path_.substr(0, slash);
    // "Battle/BattleTest1" is split into "Battle" and "BattleTest1". Without a slash, npos + 1
    // wraps to 0, so the whole path becomes the name and the folder is "-".
    dvn::Scripts().AddStartScript("test", script, dvn::Args(folder, path_.substr(slash + 1)), nullptr);
}
