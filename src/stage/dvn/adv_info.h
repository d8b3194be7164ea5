#pragma once

#include "stage/dvn/words.h"

namespace dvn {
class Command;
class DvnMain;
class VariableData;
}  // namespace dvn

/// From a script's path to its commands: loading, substitution and parsing. The language is in docs/scripts.md.
namespace dvn::AdvInfo {

inline constexpr std::string_view COMMON_SCRIPT_PATH = "DvnScript/WebCommon";
/// Of a running script, with all that it has included.
inline constexpr std::size_t kMaxLines = 500'000, kMaxBytes = 64 << 20;

/// The key of the pack that holds the script, such as "Story/Main"; empty for a script of the common pack.
std::string GetDownloadFilePath(std::string_view scriptPath);
/// The pack's name for such a key.
std::string PackPath(std::string_view key);
/// The plain text of a script asset with LF line ends. Nothing when it is absent or cannot be decrypted.
/// Throws `ScriptError` when it is too large.
std::optional<std::string> ReadScriptAsset(engine::AssetSource& pack, std::string_view name);
/// The script's text, or a "#script download" line while its pack is not loaded. Nothing when it cannot be read.
std::optional<std::string> LoadScript(const VariableData& variables, std::string_view scriptPath);
std::string ReplaceScriptArgs(std::string_view script, const Arguments& args);
/// Replaces the arguments and cuts the text into lines, which remember `file`. Throws `ScriptError` when they are too
/// many.
ScriptLines ConvertScript(std::string_view script, const Arguments& args, std::string file);

/// Throws `ScriptError` when the text would grow beyond `most` bytes.
std::string ReplaceName(std::string_view text, std::string_view name, std::string_view value, std::size_t most);
/// Replaces the variables in a text. Throws `ScriptError` when it grows beyond reason.
void ReplaceScriptVariable(const VariableData& variables, std::string& text);
/// Applies one component of a value text, such as "@" or "m2", to a value. Throws `ScriptError` when it is malformed.
float ReplaceCurrentStatus(std::string_view status, float value);
/// Runs a "$defArg" line on all of `lines`; false when the line is something else.
bool IsArgDefault(std::string_view line, ScriptLines& lines);
/// Runs an assignment; false when the line is something else.
bool VariableCalculation(VariableData& variables, std::string_view line);

/// Parses the script's next block and moves its index past it.
std::vector<Ref<Command>> AnalysisType(DvnMain& script);

}  // namespace dvn::AdvInfo
