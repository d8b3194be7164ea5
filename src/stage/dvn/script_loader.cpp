/*
 * Finds a stage script, decrypts it and cuts it into numbered lines. LoadScript completes the
 * path, chooses the pack and has ReadScriptAsset fetch and decrypt the text. ConvertScript is a
 * separate step that puts the arguments into such a text and splits it. Oversized scripts throw,
 * whereas an absent or undecryptable one comes back as no value.
 */
#include "kp/crypt.h"
#include "kp/settings.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/dvn_object_controller.h"

namespace dvn::AdvInfo {
namespace {

constexpr std::array<std::string_view, 5> DOWNLOAD_SCRIPT_LIST{"Event", "Chara", "Story", "Costume", "Diorama"};
constexpr std::size_t kMaxFileBytes = 4 << 20, kMaxCopiedBytes = 16 << 20;

std::string Decrypt(std::string_view stored) {
    const auto& settings = Kp::Settings::Current();
    auto text = Kp::Crypt::DecryptText(stored, Kp::PaddingMode::PKCS7, settings.scriptKey, settings.scriptIv);
    // For a text of zeros alone, npos + 1 wraps to 0 and everything is erased.
    text.erase(text.find_last_not_of('\0') + 1);
    text.erase(0, text.find_first_not_of('\0'));
    return engine::Replace(text, "\r\n", "\n");
}

}  // namespace

std::string GetDownloadFilePath(std::string_view scriptPath) {
    for (const auto folder : DOWNLOAD_SCRIPT_LIST) {
        if (!scriptPath.starts_with(folder)) continue;
        // "Event/ev01/intro" gives start 6 and end 10, hence the key "Event/ev01". Without a
        // second slash there is no key, and LoadScript turns to the common pack.
        const auto start = folder.size() + 1, end = scriptPath.find('/', start);
        if (end != std::string_view::npos) return Format("{0}/{1}", folder, scriptPath.substr(start, end - start));
    }
    return {};
}

std::string PackPath(std::string_view key) { return Format("DvnScript/{0}", key); }

std::optional<std::string> ReadScriptAsset(engine::AssetSource& pack, std::string_view name) {
    const auto asset = pack.Load<engine::TextAsset>(name);
    if (!asset) return std::nullopt;
    if (asset->bytes.size() > kMaxFileBytes) throw ScriptError("{0} is too large", name);
    try {
        return Decrypt(asset->bytes);
    } catch (const Kp::DataError&) {
        Log::Error("{0} of {1} cannot be decrypted", name, pack.Name());
        return std::nullopt;
    }
}

std::optional<std::string> LoadScript(const VariableData& variables, std::string_view scriptPath) {
    const auto path = variables.FullPath(scriptPath), key = GetDownloadFilePath(path);
    const auto& packs = *variables.DownloadScriptDic;
    // A pack that is not in the dictionary yields a short script that asks for the download, not
    // an error.
    if (!key.empty() && !packs.contains(key)) return "#script\tdownload\t" + path + "\n\n";

    const auto& pack = key.empty() ? variables.Controller().CommonData().GetAsset() : packs.at(key);
    // A downloaded pack knows its scripts without the key: "Event/ev01/intro" is looked up there
    // as "intro".
    auto text = pack ? ReadScriptAsset(*pack, key.empty() ? path : path.substr(key.size() + 1)) : std::nullopt;
    if (pack && !text) Log::Warning("There is no script {0}", path);
    return text;
}

std::string ReplaceScriptArgs(std::string_view script, const Arguments& args) {
    auto text = engine::Replace(script, "\r\n", "\n");
    std::size_t copied = 0;
    // Downward, or "$arg1" would take the beginning of "$arg10".
    for (auto index = args.size(); index-- > 0;) {
        text = ReplaceName(text, Format("$arg{0}", index), args[index], kMaxFileBytes);
        // A text of 4 MiB may pass four times; a fifth pass would bring the sum to 20 MiB.
        if ((copied += text.size()) > kMaxCopiedBytes)
            throw ScriptError("so long a script cannot take so many arguments");
    }
    return text;
}

ScriptLines ConvertScript(std::string_view script, const Arguments& args, std::string file) {
    const auto name = MakeRef<const std::string>(std::move(file));
    const auto text = ReplaceScriptArgs(script, args);
    // Without arguments nothing has checked the size yet. n line breaks part n + 1 lines, hence
    // the >=.
    if (text.size() > kMaxFileBytes || std::ranges::count(text, '\n') >= std::ptrdiff_t{kMaxLines})
        throw ScriptError("{0} is too long", *name);
    auto texts = engine::Split(text, "\n");
    ScriptLines lines;
    lines.reserve(texts.size());
    // Numbers count from 1 in the text after substitution, so a line break inside an argument
    // shifts them.
    for (auto& line : texts) lines.push_back({std::move(line), {name, static_cast<int>(lines.size()) + 1}});
    return lines;
}

}  // namespace dvn::AdvInfo
