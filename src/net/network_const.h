#pragma once

#include <string>
#include <string_view>

/// The endpoints and the addresses of the game's servers.
namespace NetworkConst {

/// Its members are in data/api.h, which only those who name one include.
enum class API : int;

inline constexpr float TimeoutSec = 30;
/// Attempts in all, the first included.
inline constexpr int RetryCount = 3;

/// The return codes that have names. They are plain numbers, as the server may send any other.
namespace ReturnCode {
inline constexpr int CODE_HTTP_ERROR = -1;
inline constexpr int CODE_HTTP_ACCESS_ERROR = -1;
inline constexpr int CODE_HTTP_RESPONSE_NODATA = -2;
inline constexpr int CODE_OK = 0;
inline constexpr int CODE_BATTLE_CONTINUE_COST_SHORTAGE = 100;
inline constexpr int CODE_BATTLE_ALREADY_CLEARED = 108;
inline constexpr int CODE_BATTLE_CANT_USE_SKILL = 110;
inline constexpr int CODE_BATTLE_CANT_USE_RUSH = 122;
inline constexpr int CODE_DIORAMA_GOOD_MORE = 337;
}  // namespace ReturnCode

/// Empty for a value that is never posted.
std::string_view API_PATH(API api);

/// Without a trailing slash.
std::string GetApiBaseURL();
/// With a trailing slash.
std::string GetResourceBaseURL();
/// The folder of the asset packs.
std::string GetResourceURL();
/// Relative to the resource base.
std::string GetDioramaThumbBaseURL();
/// Replaces both bases for review mode. An empty text goes back to the configured address.
void ExcahngeBaseURL(std::string apiURL, std::string resourceURL);

std::string GetNewsURL();
std::string GetHomePage();
std::string GetGemInfo();
std::string GetUserPolicy();
std::string GetPrivacyPolicy();
std::string GetUpdateURL();
/// The page that links a social account. It is on the configured API host also in review mode.
std::string GetTwitterAuthenticationURL(std::string_view invitationId);

}  // namespace NetworkConst
