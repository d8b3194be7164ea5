/*
 * Asks the device for a picture file, turns it into a screen-shaped texture and reports the
 * outcome through the caller's callback. `OpenGallery` stores the callback in the one slot that
 * `ResultGallery` empties when the answer arrives. The cheap checks of the answer and the file
 * size come first; reading, decoding and cutting then run in the background, and the routine makes
 * the texture from the finished pixels.
 */
#include "kp/plugin_manager.h"

#include "engine/core/background.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/render/texture.h"
#include "kp/device.h"

namespace Kp {
namespace {

// Also drops a callback that is still waiting, with all it has captured.
const engine::OnReset reset{[] { PluginManager::Instance() = {}; }};

/// Its middle, in the shape of the screen and at most twice its size, as the largest photographs of the stage are: all
/// that a phone's camera sees would hold up the frame that first shows it.
engine::Picture CutToFill(const engine::Picture& photo) {
    const Vec2 size(photo.width, photo.height), share = size / engine::kScreenSize;
    // The smaller share decides, so the cut fills the screen's shape without leaving the photo:
    // for a screen of 100 by 200 and a photo of 400 by 400 the shares are 4 and 2, `kept` is 200
    // by 400 and `corner` is (100, 0). The minimum of 1 keeps a side of a very narrow photo from
    // becoming zero.
    const glm::ivec2 kept(glm::max(glm::round(engine::kScreenSize * std::min(share.x, share.y)), 1.f));
    const glm::ivec2 corner = (glm::ivec2(size) - kept) / 2;
    const glm::ivec2 shown = glm::min(kept, glm::ivec2(engine::kScreenSize * 2.f));
    engine::Picture cut(shown.x, shown.y);
    for (int y = 0; y < shown.y; ++y)
        for (int x = 0; x < shown.x; ++x) {
            // The block of photo pixels behind one result pixel. With 5 kept columns and 2 shown,
            // the blocks are columns 0 to 1 and 2 to 4: they meet without gap or overlap. As
            // `shown` never exceeds `kept`, no block is empty and `count` is at least 1.
            const glm::ivec2 from = kept * glm::ivec2(x, y) / shown, to = kept * glm::ivec2(x + 1, y + 1) / shown;
            glm::ivec4 sum(0);
            for (int row = from.y; row < to.y; ++row)
                for (int column = from.x; column < to.x; ++column) {
                    const auto* pixel = photo.At(corner.x + column, corner.y + row);
                    sum += glm::ivec4(pixel[0], pixel[1], pixel[2], pixel[3]);
                }
            const int count = (to.x - from.x) * (to.y - from.y);
            for (int c = 0; c < 4; ++c) cut.At(x, y)[c] = static_cast<std::uint8_t>(sum[c] / count);
        }
    return cut;
}

}  // namespace

PluginManager& PluginManager::Instance() {
    static PluginManager instance;
    return instance;
}

void PluginManager::OpenGallery(ResultAction resultAction) {
    resultAction_ = std::move(resultAction);
    Device::Current().PickPicture({engine::Owner::Forever(), [this](const std::string& answer) {
                                       engine::RoutineRunner::StartNow(engine::Owner::Forever(), ResultGallery(answer));
                                   }});
}

// `param` is taken by value because the routine suspends and may outlive the string it was called
// with.
Routine PluginManager::ResultGallery(std::string param) {
    // The slot is emptied before reporting, so the callback may itself open the gallery again.
    const auto report = std::exchange(resultAction_, nullptr);
    if (param == "error") co_return report(STATUS::ERROR, nullptr);
    if (param == "cancel") co_return report(STATUS::CANCEL, nullptr);
    std::error_code noFile;
    const auto size = std::filesystem::file_size(param, noFile);
    if (noFile) co_return report(STATUS::ERROR_PATH, nullptr);
    // Checked before the file is read, so that an oversized one is never loaded. Exactly
    // `kMaxFileSize` bytes still pass.
    if (size > kMaxFileSize) co_return report(STATUS::ERROR_SIZE_OVER, nullptr);

    Ref<engine::Texture> picture;
    try {
        constexpr int kFrames = 1;
        auto cutting = engine::InBackground([param] {
            const Bytes photo = engine::ReadFile(param).value_or("");
            return CutToFill(engine::DecodePhoto(photo, "the picked picture"));
        });
        engine::Picture cut = co_await engine::ResultAfter(kFrames, std::move(cutting));
        picture = MakeRef<engine::Texture>(std::move(cut));
    } catch (const std::runtime_error& error) {
        Log::Warning("{0}", error.what());
    }
    // Outside the `try`, so that an exception from the callback is not mistaken for a bad picture.
    // A `std::runtime_error` above has left `picture` null.
    report(picture ? STATUS::OK : STATUS::ERROR_PATH, picture);
}

void PluginManagerDummy::OpenGallery(ResultAction resultAction) {
    const auto picture = engine::BuiltIn().Load<engine::Texture>("Room/room0_Texture/1000");
    // Builds a separate texture from the pixels, so the callback does not receive the shared
    // built-in one.
    resultAction(STATUS::OK, MakeRef<engine::Texture>(picture->ReadPixels()));
}

}  // namespace Kp
