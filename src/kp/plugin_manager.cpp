#include "kp/plugin_manager.h"

#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/render/texture.h"
#include "kp/device.h"

namespace Kp {
namespace {

const engine::OnReset reset{[] { PluginManager::Instance() = {}; }};

/// Its middle, in the shape of the screen.
engine::Picture CutToFill(const engine::Picture& photo) {
    const Vec2 size(photo.width, photo.height), share = size / engine::kScreenSize;
    const glm::ivec2 kept(glm::max(glm::round(engine::kScreenSize * std::min(share.x, share.y)), 1.f));
    const glm::ivec2 corner = (glm::ivec2(size) - kept) / 2;
    engine::Picture cut(kept.x, kept.y);
    for (int y = 0; y < kept.y; ++y) std::copy_n(photo.At(corner.x, corner.y + y), kept.x * 4, cut.At(0, y));
    return cut;
}

}  // namespace

PluginManager& PluginManager::Instance() {
    static PluginManager instance;
    return instance;
}

void PluginManager::OpenGallery(ResultAction resultAction) {
    resultAction_ = std::move(resultAction);
    Device::Current().PickPicture(
        {engine::Owner::Forever(), [this](const std::string& answer) { ResultGallery(answer); }});
}

void PluginManager::ResultGallery(const std::string& param) {
    const auto report = std::exchange(resultAction_, nullptr);
    if (param == "error") return report(STATUS::ERROR, nullptr);
    if (param == "cancel") return report(STATUS::CANCEL, nullptr);
    std::error_code noFile;
    const auto size = std::filesystem::file_size(param, noFile);
    if (noFile) return report(STATUS::ERROR_PATH, nullptr);
    if (size > kMaxFileSize) return report(STATUS::ERROR_SIZE_OVER, nullptr);

    Ref<engine::Texture> picture;
    try {
        const Bytes photo = engine::ReadFile(param).value_or("");
        picture = MakeRef<engine::Texture>(CutToFill(engine::DecodePhoto(photo, "the picked picture")));
    } catch (const std::runtime_error& error) {
        Log::Warning("{0}", error.what());
    }
    report(picture ? STATUS::OK : STATUS::ERROR, picture);
}

void PluginManagerDummy::OpenGallery(ResultAction resultAction) {
    const auto picture = engine::BuiltIn().Load<engine::Texture>("Room/room0_Texture/1000");
    resultAction(STATUS::OK, MakeRef<engine::Texture>(picture->ReadPixels()));
}

}  // namespace Kp
