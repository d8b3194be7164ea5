/*
 * Loads records from JSON files in the install folder's `sandbox-data`. When reading fails, the
 * text is parsed a second time, only to find the line of a syntax mistake for the error message.
 */
#include "sandbox/server/data_files.h"

#include <nlohmann/json.hpp>

#include "engine/platform/files.h"

namespace sandbox {
namespace {

/// Where that text stops being JSON, and why; nothing when the mistake is another.
std::optional<std::string> SyntaxError(const std::string& text) {
    try {
        [[maybe_unused]] const auto document = nlohmann::json::parse(text);
        return std::nullopt;
    } catch (const nlohmann::json::parse_error& error) {
        const auto line = 1 + std::count(text.begin(), text.begin() + std::min(error.byte, text.size()), '\n');
        const std::string_view what = error.what();
        return Format("{0}: {1}", line, what.substr(what.find(": ") + 2));
    }
}

}  // namespace

void ReadDataFile(std::string_view name, const record::Type& type, void* target) {
    const auto file = engine::Folders::Install() / "sandbox-data" / Format("{0}.json", name);
    const std::string text = engine::ReadFile(file).value_or("");
    try {
        record::Read(type, target, text);
    } catch (const record::ReadError& failure) {
        throw engine::LoadError(
            Format("{0}:{1}", file.native(), SyntaxError(text).value_or(Format(" {0}", failure.what()))));
    }
}

std::vector<ListedDataFile>& ListedDataFiles() {
    // Built on first use, so `DataFile` objects at namespace scope can register in whatever order
    // they are constructed. It also outlives them, which their destructors need.
    static std::vector<ListedDataFile> files;
    return files;
}

}  // namespace sandbox
