#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Kp {

/// The message names the setting and never shows its value.
class SettingsError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The addresses and secrets of one deployment; see docs/settings.md. None of them may reach a log.
struct Settings {
    /// Without a closing '/', like every address here but `resourceUrl` and `storeUrl`.
    std::string apiUrl;
    /// Ends with '/'.
    std::string resourceUrl;
    std::string bodyKey, bodyIv;
    std::string scriptKey, scriptIv;

    /// The base of the notice pages; the resource host unless given.
    std::string webUrl;

    // These may be left out. They are then empty, and what needs them is unavailable.
    std::string storeUrl;
    std::string recordSalt, recordPass;
    std::string consumerKey, consumerSecret;
    std::string socialWebUrl, socialApiUrl, socialUploadUrl, lineUrl;
    std::string supportMail;

    /// These three throw `SettingsError` for a missing or malformed value.
    static Settings Parse(std::string_view json);
    static Settings Load(const std::filesystem::path& file);
    /// Makes them the current ones. The choice outlasts `engine::ResetAll`.
    static void Use(Settings settings);

    /// The development values that ship as config/sandbox.json, with the game's own addresses on `server` if given.
    static Settings Sandbox(std::string_view server = "");

    /// Where the account on this game server, and its packs, are kept apart from those of others: a folder name that
    /// does not tell the address. Empty for the sandbox that ships with the game.
    std::string OwnFolder() const;

    /// Throws `SettingsError` before the first `Use`.
    static const Settings& Current();
};

/// Whether the game may talk to this address: https, or plain http to this machine only.
bool IsServerUrl(std::string_view url);

}  // namespace Kp
