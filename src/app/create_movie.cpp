/*
 * Renders a camera into a texture of its own in each late update while recording, and saves the
 * result as a numbered picture. Texture, camera and clear colour are settled once, on creation.
 */
#include "app/create_movie.h"

#include "app/ports.h"
#include "engine/platform/input.h"
#include "kp/local_save.h"

ENGINE_COMPONENT(CreateMovie);

void CreateMovie::Bind(Fields& f) {
    f("texSize", texSize);
    f.Optional("camera", camera);
    f("savePath", savePath);
    f("rec", rec);
}

void CreateMovie::OnCreate() {
    constexpr int kSamples = 8;
    const glm::ivec2 size(texSize == Vec2(0) ? engine::kScreenSize : texSize);
    rt_ = MakeRef<engine::RenderTexture>(size.x, size.y, kSamples);
    if (auto* stage = ScriptStage::Find()) {
        if (!camera) camera = stage->MainCamera();
        stage->HideBackground();
    }
    // Alpha 0 leaves whatever the camera does not draw over transparent in the picture.
    camera->clearFlags = engine::ClearFlags::SolidColor;
    camera->backgroundColor = engine::Color::White().WithAlpha(0);
}

void CreateMovie::OnLateUpdate() {
    if (!rec) {
        // Reset while idle, so the next recording counts from 0 again.
        cnt_ = 0;
        return;
    }
    camera->Render(*rt_);
    // Waited for, since frames come faster than they can be saved.
    Kp::Utility::LocalSave::SaveToFile(*rt_, Format("{0}/{1}.png", savePath, cnt_++)).get();
}
