/*
 * Reads the settings of a deployment from JSON, checks and normalises them, and keeps one set in
 * use. `Load` reads a file and passes its text to `Parse`, which fills the fields by the table
 * `kRules` and hands them to `Checked`. `Use` and `Sandbox` run `Checked` again, because fields
 * may have been changed since parsing. `Current` therefore returns only values that passed it, and
 * throws until `Use` has succeeded.
 */
#include "kp/settings.h"

#include <arpa/inet.h>

#include "engine/engine.h"
#include "engine/platform/files.h"
#include "kp/crypt.h"
#include "kp/json.h"

namespace Kp {
namespace {

// How `Checked` treats a value. `Text` is not looked at as an address; the others must pass
// `IsServerUrl`. `Base` then loses a closing '/', `Folder` gains one if it has none, and `Page`
// stays as written.
enum class Form { Text, Base, Folder, Page };

struct Rule {
    const char* key;
    std::string Settings::*field;
    bool required;
    Form form;
    /// In bytes; 0 for any.
    std::size_t length = 0;
};

// `Parse` and `Checked` both walk this table in order, so the first failing row is the one
// reported. A setting without a row is neither read nor checked.
constexpr Rule kRules[] = {
    {"api_url", &Settings::apiUrl, true, Form::Base},
    {"resource_url", &Settings::resourceUrl, true, Form::Folder},
    {"body_key", &Settings::bodyKey, true, Form::Text, 32},
    {"body_iv", &Settings::bodyIv, true, Form::Text, 16},
    {"script_key", &Settings::scriptKey, true, Form::Text, 32},
    {"script_iv", &Settings::scriptIv, true, Form::Text, 16},
    {"web_url", &Settings::webUrl, false, Form::Base},
    {"store_url", &Settings::storeUrl, false, Form::Page},
    {"record_salt", &Settings::recordSalt, false, Form::Text, 16},
    {"record_pass", &Settings::recordPass, false, Form::Text, 11},
    {"consumer_key", &Settings::consumerKey, false, Form::Text, 25},
    {"consumer_secret", &Settings::consumerSecret, false, Form::Text, 50},
    {"social_web_url", &Settings::socialWebUrl, false, Form::Base},
    {"social_api_url", &Settings::socialApiUrl, false, Form::Base},
    {"social_upload_url", &Settings::socialUploadUrl, false, Form::Base},
    {"line_url", &Settings::lineUrl, false, Form::Base},
    {"support_mail", &Settings::supportMail, false, Form::Text},
};

std::optional<Settings> current;

[[noreturn]] void Refuse(const Rule& rule, std::string_view problem) {
    throw SettingsError(Format("The setting \"{0}\" {1}.", rule.key, problem));
}

Settings Checked(Settings settings) {
    // Done before the loop, so the borrowed address is normalised as a `Base`: it loses the
    // closing '/' that `resourceUrl` keeps.
    if (settings.webUrl.empty()) settings.webUrl = settings.resourceUrl;
    for (const auto& rule : kRules) {
        auto& value = settings.*rule.field;
        if (value.empty()) {
            if (rule.required) Refuse(rule, "is missing");
            continue;
        }
        // `size` counts bytes, so a character outside ASCII counts as more than one.
        if (rule.length != 0 && value.size() != rule.length)
            Refuse(rule, Format("must be {0} bytes long, not {1}", rule.length, value.size()));
        if (rule.form == Form::Text) continue;
        if (!IsServerUrl(value)) Refuse(rule, "must be an https address (plain http is for loopback only)");
        if (rule.form == Form::Base && value.ends_with('/')) value.pop_back();
        if (rule.form == Form::Folder && !value.ends_with('/')) value += '/';
    }
    return settings;
}

// Expects the host with an optional port. The IPv6 form is handled first because it has colons of
// its own, while the rest is cut at the first colon. `inet_pton` accepts only a complete dotted
// IPv4 address, so a host name that merely begins with "127." is refused.
bool IsLoopback(std::string_view authority) {
    if (authority == "[::1]" || authority.starts_with("[::1]:")) return true;
    const std::string host(authority.substr(0, authority.find(':')));
    in_addr address{};
    return host == "localhost" || (inet_pton(AF_INET, host.c_str(), &address) == 1 && host.starts_with("127."));
}

}  // namespace

bool IsServerUrl(std::string_view url) {
    const bool secure = url.starts_with("https://");
    if (!secure && !url.starts_with("http://")) return false;
    // One of the two schemes has matched, so "//" is certain to be found.
    const auto rest = url.substr(url.find("//") + 2);
    const auto authority = rest.substr(0, rest.find_first_of("/?#"));
    // In "http://localhost:1@elsewhere" the host is what follows the '@'.
    if (authority.empty() || authority.find_first_of("@\\ ") != std::string_view::npos) return false;
    return secure || IsLoopback(authority);
}

Settings Settings::Parse(std::string_view json) {
    Json document;
    try {
        document = Json::Parse(json).AsObject();
    } catch (const DataError& error) {
        throw SettingsError(Format("The settings are not a JSON object: {0}.", error.what()));
    }
    Settings settings;
    for (const auto& rule : kRules) {
        const auto& value = document[rule.key];
        // Null is let through here; `Checked` decides whether the setting may be empty.
        if (!value.IsNull() && !std::holds_alternative<std::string>(value.Get())) Refuse(rule, "must be a text");
        settings.*rule.field = value.AsString();
    }
    return Checked(std::move(settings));
}

Settings Settings::Load(const std::filesystem::path& file) {
    try {
        const auto text = engine::ReadFile(file);
        // Thrown inside the `try`, so that the handler below puts the file's name before the
        // message.
        if (!text) throw SettingsError("There is no such settings file.");
        return Parse(*text);
    } catch (const SettingsError& error) {
        throw SettingsError(Format("{0}: {1}", file.string(), error.what()));
    } catch (const engine::FileError& error) {
        throw SettingsError(error.what());
    }
}

// `Checked` runs before the assignment, so a refused set leaves the current one in place. Once a
// set is in use, a later call assigns into the same object, and references from `Current` then
// show the new values.
void Settings::Use(Settings settings) { current = Checked(std::move(settings)); }

Settings Settings::Sandbox(std::string_view server) {
    auto settings = Load(engine::Folders::Install() / "config/sandbox.json");
    if (server.empty()) return settings;
    // One address serves all three: `Checked` adds the '/' that `resourceUrl` needs and removes it
    // from the other two. The keys stay those of the sandbox file.
    settings.apiUrl = settings.resourceUrl = settings.webUrl = server;
    return Checked(std::move(settings));
}

std::string Settings::OwnFolder() const {
    try {
        // Both sides should have been through `Checked`, or a closing '/' alone would make them
        // differ. `Sandbox` reads its file at each call.
        if (apiUrl == Sandbox().apiUrl) return "";
    } catch (const SettingsError&) {
        // This copy of the game comes without a sandbox.
    }
    // The same address always gives the same folder. A change to the hash, or to how `Checked`
    // trims `apiUrl`, would lead existing players to a new, empty folder.
    return "servers/" + Crypt::CalculateMD5(Crypt::CalculateHashType::SHA256, apiUrl);
}

const Settings& Settings::Current() {
    if (!current) throw SettingsError("No settings are in use.");
    return *current;
}

}  // namespace Kp
