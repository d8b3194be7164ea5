/*
 * Reads the generator's sources and writes its results, where `Svg`, `Picture`, `Asset` and `Pack`
 * each convert their input and pass it to the next, down to `File`, which alone writes to disk.
 */
#include "sandbox/content/generator/output.h"

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/assets/pack.h"
#include "engine/platform/files.h"
#include "kp/asset_pack_manager.h"

namespace content {

engine::Bytes ReadSource(const std::filesystem::path& file) {
    auto bytes = engine::ReadFile(file);
    if (!bytes) throw engine::FileError(file.string() + " is missing");
    return std::move(*bytes);
}

nlohmann::json ReadJson(const std::filesystem::path& file) {
    try {
        // Only parse errors get the file's name added here, as the error for a missing file
        // already carries it.
        return nlohmann::json::parse(ReadSource(file));
    } catch (const nlohmann::json::parse_error& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

void Output::File(const std::filesystem::path& name, std::string_view bytes) const {
    const auto file = root_ / name;
    // Not `WriteFile`: syncing a thousand files that can be made again would take longer than making them.
    std::filesystem::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    // Flushing before the check brings out errors that would otherwise appear only when the stream
    // closes.
    stream << bytes << std::flush;
    if (!stream) throw engine::FileError("Cannot write " + file.string());
}

void Output::Pack(std::string_view path, const Files& files) const {
    // The path is lower-cased first, so spellings that differ only in case lead to the same pack.
    File("assets/Android/" + Kp::AssetPackManager::GetFileName(engine::ToLower(path)), engine::BuildPack(files));
}

void Output::Asset(std::string_view path, std::string_view extension, engine::Bytes bytes) const {
    const std::string name(path.substr(path.rfind('/') + 1));
    Pack(path, {{name + std::string(extension), std::move(bytes)}});
}

void Output::Picture(std::string_view path, const engine::Picture& picture) const {
    Asset(path, ".png", engine::EncodePng(picture));
}

void Output::Svg(std::string_view path, std::string_view svg) const { Picture(path, engine::RasterizeSvg(svg, path)); }

}  // namespace content
