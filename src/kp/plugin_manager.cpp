#include "kp/plugin_manager.h"

#include "engine/platform/files.h"
#include "engine/render/texture.h"
#include "kp/device.h"
#include "kp/local_save.h"

namespace Kp {
namespace {

const engine::OnReset reset{[] { PluginManager::Instance() = {}; }};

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
        picture = Utility::LocalSave::ByteToTexture(engine::ReadFile(param).value_or(""));
    } catch (const engine::FileError& error) {
        Log::Warning("{0}", error.what());
    }
    report(picture ? STATUS::OK : STATUS::ERROR, picture);
}

void PluginManagerDummy::OpenGallery(ResultAction resultAction) {
    const auto picture = engine::BuiltIn().Load<engine::Texture>("Room/room0_Texture/1000");
    resultAction(STATUS::OK, MakeRef<engine::Texture>(picture->ReadPixels()));
}

}  // namespace Kp
