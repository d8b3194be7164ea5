/*
 * Drives the blend shapes of one face mesh, by expressions read from text and by macros that keep
 * shapes moving at random. Set binds the mesh and reads the macros, and Init then brings up the
 * neutral face. Expressions and macros act on the same shapes, which set out from their present
 * weight. ManualAfterUpdate lets the macros start movements, advances the shapes and passes the
 * moving weights to the mesh, while ManualUpdate shakes the highlights' textures.
 */
#include "stage/controller/facial_controller.h"

#include "engine/render/renderer.h"
#include "kp/text_utility.h"
#include "stage/dvn/dvn.h"

namespace orsol::controller {
namespace model {

void BlendShape::SetShape(float to, float time) {
    // Drops the delay that a macro's leg may have left, which would otherwise hold the expression
    // back.
    wait_ = 0;
    tween_.ReTarget(tween_.Now(), to, time).AddType(dvn::Tween::LoopType::MOVE);
}

void BlendShape::SetShape(const Leg& leg) {
    wait_ = engine::Random::Range(leg.waitMin, leg.waitMax);
    tween_.ReTarget(tween_.Now(), leg.to, engine::Random::Range(leg.minTime, leg.maxTime)).AddType(leg.type);
}

bool BlendShape::ManualAfterUpdate(float deltaTime) {
    if (!IsMoving()) return false;
    wait_ -= deltaTime;
    // The update that uses up the delay already moves by the full deltaTime. With 0.1 left and
    // steps of 0.04, the third step moves.
    if (wait_ <= 0) tween_.Update(deltaTime);
    return true;
}

void BlendShapeMacro::ManualAfterUpdate(std::vector<BlendShape>& shapes) {
    // Clearing either flag only prevents new legs. One under way plays out, since the controller
    // updates the shapes itself.
    if (!Enable || !Ignore || entries.empty() || shapes[entries[activeNo].shape].IsMoving()) return;
    activeNo = static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(entries.size())));
    const auto& entry = entries[activeNo];
    // A leg that set out from the middle of another movement would return there, and leave the face stuck.
    if (!shapes[entry.shape].IsMoving()) shapes[entry.shape].SetShape(entry.leg);
}

}  // namespace model

namespace {
constexpr std::string_view kFaceMesh = "face_mesh";
constexpr std::array<std::string_view, 2> kHighlights{"eyeHighLightL_mesh", "eyeHighLightR_mesh"};
constexpr auto kExpressionShapes = static_cast<std::size_t>(FacialController::BLEND_SHAPE_ID::MAX);
}  // namespace

void FacialController::Set(Node& face, int charaId) {
    *this = {};
    charaId_ = charaId;
    for (const auto& renderer : face.GetAllInChildren<engine::Renderer>(engine::Inactive::Include)) {
        auto& node = renderer->GetNode();
        // Init puts these flags back, so they are taken from the face as it was bound.
        authoredActivity_.emplace_back(node, node.IsActiveSelf());
        if (std::ranges::count(kHighlights, node.Name())) highlights_.push_back(renderer);
        if (!mesh_ && node.Name() == kFaceMesh) mesh_ = renderer.As<engine::SkinnedMeshRenderer>();
    }
    if (mesh_) shapes_.resize(static_cast<std::size_t>(mesh_->BlendShapeCount()));
    if (shapes_.empty()) return;

    const auto path = Format("Chara/Facial/MacroData/bs_chara{0}", charaId);
    for (const auto& line : engine::Split(dvn::Stage().ReadCommonData(path), "\r\n", false))
        if (!AddMacroLine(engine::Trim(line))) Log::Warning("{0} has a malformed line: {1}", path, line);
}

bool FacialController::AddMacroLine(std::string_view line) try {
    const auto fields = dvn::Words::Split(line, ",");
    const auto shape = static_cast<std::size_t>(fields.Enum<BLEND_SHAPE_ID>(1));
    // Macros index the shapes unchecked, so an entry beyond this mesh must not get in.
    if (shape >= shapes_.size()) return false;
    const model::BlendShape::Leg leg{fields.Enum<dvn::Tween::LoopType>(2),
                                     fields.Float(3),
                                     fields.Float(4),
                                     fields.Float(5),
                                     fields.Float(6),
                                     fields.Float(7)};
    macros_.at(static_cast<std::size_t>(fields.Enum<MACRO_ID>(0))).entries.push_back({shape, leg});
    return true;
} catch (const dvn::ScriptError&) {
    return false;
}

void FacialController::Init() {
    for (auto& shape : shapes_) shape.SetShape(0, 0);
    // Must come before SetFacialData, which may switch blinking on again. Lip sync stays off until
    // SetMacro enables it, whatever the expression allows.
    for (auto& macro : macros_) macro.Enable = macro.Ignore = false;
    for (const auto& [node, active] : authoredActivity_)
        if (node) node->SetActive(active);
    SetWaterEyes(false, 0);
    if (HasBlendShapes()) SetFacialData(GetFacialData(NEUTRAL_FACE), 0);
}

std::string FacialController::GetFacialData(std::string_view facialName) {
    facialName_ = facialName;
    return dvn::Stage().ReadCommonData(Format("Chara/Facial/{0}/{1}", charaId_, facialName));
}

bool FacialController::SetFacialData(std::string_view data, float time) {
    const auto lines = engine::Split(data, "\n");
    if (lines.size() < 2) return false;
    const auto numbers = engine::Split(lines[0], ","), flags = engine::Split(lines[1], ",");
    if (numbers.size() < kExpressionShapes || flags.size() < 2) return false;
    std::array<float, kExpressionShapes> weights;
    for (std::size_t k = 0; k < weights.size(); ++k) {
        const auto weight = engine::ParseFloat(numbers[k]);
        if (!weight) return false;
        weights[k] = *weight;
    }

    for (std::size_t k = 0; k < std::min(weights.size(), shapes_.size()); ++k) shapes_[k].SetShape(weights[k], time);
    // The first flag sets both halves of blinking. The second sets only the permission for lip
    // sync, so a true one has an effect just when Enable is set too.
    SetMacro(MACRO_ID::EYE_BLINK, Kp::StringUtility::ToBool(flags[0]), true);
    macros_[static_cast<std::size_t>(MACRO_ID::LIPSYNC)].Ignore = Kp::StringUtility::ToBool(flags[1]);
    return true;
}

void FacialController::SetMacro(MACRO_ID type, bool enable, bool isIgnore) {
    const auto index = static_cast<std::size_t>(type);
    if (index >= macros_.size()) return;
    macros_[index].Enable = enable;
    // Otherwise the expression's veto stands: lip sync enabled under a face that forbids it waits
    // until a later face permits it.
    if (isIgnore) macros_[index].Ignore = enable;
}

void FacialController::SetWaterEyes(bool enable, float shaking) {
    waterEyes_ = enable ? std::optional(shaking) : std::nullopt;
    // ManualUpdate stops writing now, and the last random shift would stay.
    if (!enable) OffsetHighlights(0);
}

void FacialController::OffsetHighlights(float offset) {
    for (const auto& highlight : highlights_)
        if (highlight) highlight->GetMaterial().textureOffset = Vec2(offset);
}

void FacialController::ManualUpdate() {
    if (waterEyes_) OffsetHighlights(engine::Random::Value() * *waterEyes_);
}

void FacialController::ManualAfterUpdate(float deltaTime) {
    if (!mesh_) return;
    // Macros go first, so a leg without delay moves in the same update. Shapes test for movement
    // before their step, so the final weight still reaches the mesh.
    for (auto& macro : macros_) macro.ManualAfterUpdate(shapes_);
    for (int k = 0; k < std::ssize(shapes_); ++k)
        if (shapes_[k].ManualAfterUpdate(deltaTime)) mesh_->SetBlendShapeWeight(k, shapes_[k].Weight());
}

}  // namespace orsol::controller
