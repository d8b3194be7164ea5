#pragma once

#include "engine/engine.h"
#include "stage/dvn/tween.h"

namespace engine {
class Renderer;
class SkinnedMeshRenderer;
}  // namespace engine

namespace orsol::controller {
namespace model {

/// The weight of one blend shape, and its way to the next.
class BlendShape {
public:
    /// A movement that a macro starts, with the ranges of its duration and its delay.
    struct Leg {
        dvn::Tween::LoopType type;
        float to, minTime, maxTime, waitMin, waitMax;
    };

    void SetShape(float to, float time);
    void SetShape(const Leg& leg);
    /// False when it is at rest.
    bool ManualAfterUpdate(float deltaTime);
    bool IsMoving() const { return tween_.IsActive(); }
    float Weight() const { return tween_.Now(); }

private:
    dvn::Tween tween_{0, 0, 0};
    float wait_ = 0;
};

/// Keeps a face moving by itself: whenever one entry has played, another is drawn.
struct BlendShapeMacro {
    struct MacroData {
        std::size_t shape;
        BlendShape::Leg leg;
    };
    void ManualAfterUpdate(std::vector<BlendShape>& shapes);

    std::vector<MacroData> entries;
    /// It runs while both are set. An expression forbids it by clearing `Ignore`.
    bool Enable = false, Ignore = false;
    std::size_t activeNo = 0;
};

}  // namespace model

/// A character's expression, blinking and lip sync. It borrows the face part, and does nothing without one.
class FacialController {
public:
    ENGINE_MEMBER_ENUM(MACRO_ID, EYE_BLINK, LIPSYNC)
    /// In the order of the face mesh.
    ENGINE_MEMBER_ENUM(BLEND_SHAPE_ID, ALL_NORMAL, EYEBROW_ANGRY, EYEBROW_SAD, EYEBROW_SURPRISED, EYEBROW_TROUBLE,
                       EYEBROW_UP, EYEBROW_DOWN, EYE_SQUINT, EYE_BLINK, EYE_DULL, EYE_SMILE, EYE_TROUBLE, EYE_SURPRISED,
                       EYE_WINK_L, EYE_WINK_R, EYE_ANGRY, MOUTH_LAUGH, MOUTH_A, MOUTH_I, MOUTH_O, MOUTH_TONGUE,
                       MOUTH_SURPRISED, MOUTH_TRIANGLE, MOUTH_SMILE, MOUTH_ANGRY, MOUTH_U, MAX)

    /// The expression that a character shows at first, and again after `Init`.
    static constexpr const char* NEUTRAL_FACE = "normal";

    /// Binds a face part, and reads that character's macros.
    void Set(Node& face, int charaId);
    /// Back to the neutral face; to the mesh at rest when the character has none.
    void Init();
    bool HasBlendShapes() const { return !shapes_.empty(); }
    Handle<engine::SkinnedMeshRenderer> BlendShapeRenderer() const { return mesh_; }

    /// The character's expression of that name; empty when she has none.
    std::string GetFacialData(std::string_view facialName);
    /// The name last asked for.
    const std::string& GetId() const { return facialName_; }
    /// Data that is short or malformed leaves the face as it is, and gives false.
    bool SetFacialData(std::string_view data, float time);
    /// With `isIgnore` it also overrules what the expression allows.
    void SetMacro(MACRO_ID type, bool enable, bool isIgnore);
    const model::BlendShapeMacro& Macro(MACRO_ID type) const { return macros_.at(static_cast<std::size_t>(type)); }
    /// Makes the eyes' highlights tremble.
    void SetWaterEyes(bool enable, float shaking);
    bool IsWaterEye() const { return waterEyes_.has_value(); }

    void ManualUpdate();
    void ManualAfterUpdate(float deltaTime);

private:
    bool AddMacroLine(std::string_view line);
    void OffsetHighlights(float offset);

    int charaId_ = 0;
    std::string facialName_;
    Handle<engine::SkinnedMeshRenderer> mesh_;
    std::vector<model::BlendShape> shapes_;
    std::array<model::BlendShapeMacro, 2> macros_;
    std::vector<std::pair<Handle<Node>, bool>> authoredActivity_;
    std::vector<Handle<engine::Renderer>> highlights_;
    std::optional<float> waterEyes_;
};

}  // namespace orsol::controller
