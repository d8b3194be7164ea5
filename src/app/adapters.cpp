/*
 * Scene components that adapt a node to the device, the options or the shape of the screen. Their
 * settings come in through Bind and most act once in OnCreate, by switching the node off or by
 * setting a camera's viewport. The camera components then remove themselves, while SpecLimitation
 * switches other components on and off through SetSpec.
 */
#include "app/adapters.h"

#include "app/option_util.h"
#include "app/ports.h"
#include "data/game_data.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/graphic.h"
#include "kp/device.h"

ENGINE_COMPONENT(PlatformActiveObject);
ENGINE_COMPONENT(SpecLimitation);
ENGINE_COMPONENT(LowSpecHideObject);
ENGINE_COMPONENT(ReviewHideObject);
ENGINE_COMPONENT(QEVHideObject);
ENGINE_COMPONENT(CameraAspectFixed);

namespace {
// Taken from the constant screen size, so the viewports below do not follow a window that is
// resized.
constexpr float kScreenAspect = engine::kScreenSize.x / engine::kScreenSize.y;
}

void PlatformActiveObject::Bind(Fields& f) {
    f("Light", Light);
    f("PC", PC);
    f("ANDROID", ANDROID);
    f("IOS", IOS);
    f("X", X);
    f("N", N);
}

// ANDROID and N must both be set. Light adds a condition only when it is set: the light option
// must then be on as well.
void PlatformActiveObject::OnCreate() { SetActive((!Light || OptionUtil::IsLight()) && ANDROID && N); }

void SpecLimitation::LimitScripts::Bind(Fields& f) {
    f.Optional("go", go);
    f("behaviour", behaviour);
}

void SpecLimitation::Bind(Fields& f) {
    f.Optional("behaviorList", behaviorList_);
    f.Handler("HighSpec", this, &SpecLimitation::HighSpec);
    f.Handler("LowSpec", this, &SpecLimitation::LowSpec);
}

void SpecLimitation::SetSpec(bool high) {
    for (const auto& [go, behaviour] : behaviorList_) {
        // "go" is optional in the data, so an entry may have no node.
        if (!go) continue;
        for (const auto& handle : go->GetAll<Component>()) {
            auto& component = *handle;
            // Looks up the actual class of the component. One that is not registered has no name
            // to compare and is left alone; every component with a matching name is switched.
            const auto* type = engine::ComponentType::Find(typeid(component));
            if (type && type->name == behaviour) component.SetEnabled(high);
        }
    }
}

void LowSpecHideObject::OnCreate() {
    // Memory equal to the limit still counts as enough.
    if (Kp::Device::Current().SystemMemoryMegabytes() < LowMemoryStandardSize) SetActive(false);
}

void ReviewHideObject::Bind(Fields& f) {
    f("IsDestroy", IsDestroy);
    f("ImageEnableOff", ImageEnableOff);
}

void ReviewHideObject::OnCreate() {
    if (!GameData::IsReview) return;
    // ImageEnableOff goes before IsDestroy if both are set, and it needs an Image on the same
    // node.
    if (ImageEnableOff)
        GetComponent<engine::Image>()->SetEnabled(false);
    else if (IsDestroy)
        GetNode().Destroy();
    else
        SetActive(false);
}

namespace orsol {

ENGINE_COMPONENT(CameraForAspectChange);

engine::Rect CameraForAspectChange::ViewportFor(float screenAspect) {
    // A screen of 4:3 gives 1.333 / 1.778 = 0.75, so the picture starts at 0.125 with bars above
    // and below. From 16:9 upwards the height stays 1.
    const float height = std::min(screenAspect / (16.f / 9), 1.f);
    return {0, (1 - height) / 2, 1, height};
}

void CameraForAspectChange::OnCreate() {
    const auto camera = GetComponent<engine::Camera>();
    camera->viewport = ViewportFor(kScreenAspect);
    camera->orthographicSize = engine::kScreenSize.x / 2;
    // A scene may have no script stage; if there is one, it is told the viewport just set.
    if (auto* stage = ScriptStage::Find()) stage->SetOriginViewPort(GetNode(), camera->viewport);
    RemoveComponent();
}

}  // namespace orsol

engine::Rect CameraAspectFixed::ViewportFor(float screenAspect, float targetAspect) {
    // One ratio is the inverse of the other, so the smaller never exceeds 1. A 16:9 screen with a
    // 4:3 target gives a width of 0.75, starting at 0.125.
    const float width = std::min(screenAspect / targetAspect, targetAspect / screenAspect);
    return {(1 - width) / 2, 0, width, 1};
}

void CameraAspectFixed::Bind(Fields& f) {
    f("baseScreenWidth", baseScreenWidth_);
    f("baseScreenHeight", baseScreenHeight_);
}

void CameraAspectFixed::OnCreate() {
    // Bind must have run before, since the target aspect comes from the two bound sizes.
    GetComponent<engine::Camera>()->viewport = ViewportFor(kScreenAspect, baseScreenWidth_ / baseScreenHeight_);
    RemoveComponent();
}
