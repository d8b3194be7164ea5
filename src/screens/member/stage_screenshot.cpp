/*
 * Renders the stage's main camera into an off-screen picture with a transparent backdrop, then
 * passes it to a save that yields a future. A scoped object changes the camera and background for
 * the render and restores them afterwards.
 */
#include "screens/member/stage_screenshot.h"

#include "app/option_util.h"
#include "data/local_date_time.h"
#include "kp/local_save.h"
#include "stage/controller/bg_controller.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/commands/bg.h"
#include "stage/dvn/dvn.h"

using orsol::controller::BgController;

namespace {

/// While it lives, the stage's camera sees nothing where the empty background is.
class ClearBackdrop {
public:
    ClearBackdrop() {
        const auto& set = background_->Set();
        hidesBackground_ = background_->Visible && set && set->BgId == BgController::TWO_BG_ID &&
                           set->Texture == BgController::ALPHA_TEXTURE_NO;
        // Remembered in a flag, so that the destructor shows the background again only if it was
        // hidden here.
        if (hidesBackground_) background_->Enable(false);
    }
    ClearBackdrop(const ClearBackdrop&) = delete;
    ~ClearBackdrop() {
        camera->clearFlags = clearFlags_;
        camera->backgroundColor = backgroundColor_;
        if (hidesBackground_) background_->Enable(true);
    }

    // Must stay declared above clearFlags_ and backgroundColor_: members are initialised in order,
    // and those two read and change the camera.
    const Handle<engine::Camera> camera = dvn::Stage().MainCamera()->Camera();

private:
    const Handle<BgController> background_ = dvn::Stage().GetComponent<BgController>(0, dvn::Type::Bg);
    const engine::ClearFlags clearFlags_ = std::exchange(camera->clearFlags, engine::ClearFlags::SolidColor);
    const engine::Color backgroundColor_ = std::exchange(camera->backgroundColor, {1, 1, 1, 0});
    bool hidesBackground_ = false;
};

}  // namespace

std::future<std::string> SaveStageScreenshot() {
    constexpr int kSamples = 8;
    const Vec2 size = engine::kScreenSize * (OptionUtil::SSType == 0 ? 1.f : OptionUtil::SSType == 1 ? 1.5f : 2.f);
    engine::RenderTexture picture(static_cast<int>(size.x), static_cast<int>(size.y), kSamples);
    // The temporary dies at the end of this statement, so the stage has its own settings back
    // before the save begins.
    ClearBackdrop().camera->Render(picture);
    return Kp::Utility::LocalSave::SaveToNewFile(picture, LocalDateTime::Now().ToString("VZ_yyyy_MM_dd_HH_mm_ss"));
}
