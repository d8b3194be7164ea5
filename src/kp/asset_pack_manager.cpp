/*
 * Loads asset packs and other web data by path, and shares one entry among the callers who ask for
 * the same path. A load is a coroutine: Begin runs its first part at once, and OnUpdate moves it
 * on in each pass. It joins or creates the entry, waits its turn on `isDownload_`, fills the entry
 * from a kept copy or the network, and ends in Finish, which calls back. Entries can be dropped
 * during any wait, so after waiting a load checks that the map still holds its own.
 */
#include "kp/asset_pack_manager.h"

#include "engine/assets/pack.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "kp/device.h"
#include "kp/local_save.h"
#include "kp/settings.h"
#include "kp/uri.h"

using engine::NextFrame;
using engine::PackCache;

namespace Kp {

ENGINE_COMPONENT(AssetPackManager);

namespace {

using Result = AssetPackManager::Result;

constexpr int kNotFound = 404;
constexpr const char* kBadPath = "invalid path";
constexpr const char* kNoData = "null data";
constexpr const char* kRetryTitle = "通信エラー";
constexpr const char* kRetryMessage =
    "通信状態をご確認の上、電波の良好な場所で再度お試し下さい。\n改善されない場合はお知らせ内の「FAQ」をご確認下さい。";

std::string WebUrl(const std::string& path) {
    auto* host = AssetPackHost::Find();
    return (host ? host->ResourceBaseURL() : Settings::Current().resourceUrl) + RFC3986Uri::EscapeUriString(path);
}

std::string PackUrl(const std::string& cacheName, int version) {
    auto* host = AssetPackHost::Find();
    const auto folder = host ? host->ResourceURL() : WebUrl("assets/" + Utility::Platform::GetName() + "/");
    return Format("{0}{1}?version={2}", folder, RFC3986Uri::PercentEncodeString(cacheName, "-._~/"), version);
}

/// Unknown until the player has logged in.
std::optional<int> VersionOf(const std::string& cacheName) {
    auto* host = AssetPackHost::Find();
    return host ? host->FileVersion(cacheName) : std::nullopt;
}

/// Paths hold text from servers and scripts.
bool IsSafePath(std::string_view path) { return engine::PathInside("root", path).has_value(); }

/// The body, or nothing with the entry's `Error` set.
Task<std::optional<Bytes>> Fetch(std::string url, Ref<Result> entry) {
    // An earlier attempt may have left its error here, and the retry loop judges by this field.
    entry->Error.clear();
    const auto transfer =
        engine::Http::Send({.url = url, .timeoutSeconds = AssetPackManager::CONNECTION_TIMEOUT_SECOND});
    while (!transfer->IsDone()) {
        entry->Progress = transfer->progress;
        co_await NextFrame();
    }
    auto& response = transfer->response;
    // Noted apart from the error, because LoadIfAny does not try again for a pack that the server
    // lacks.
    entry->IsMissing = response.status == kNotFound;
    entry->Error = response.outcome == engine::HttpResponse::Outcome::TimedOut ? "timeout" : response.error;
    // An empty answer counts as a failure even when the transfer went well.
    if (entry->Error.empty() && response.body.empty()) entry->Error = kNoData;
    if (!entry->Error.empty()) co_return std::nullopt;
    co_return std::move(response.body);
}

// Looks the host up when called, as the one that was there when the load began may be gone.
void TellNotKept() {
    if (auto* host = AssetPackHost::Find()) host->OnPackNotKept();
}

Routine FetchPack(std::string cacheName, std::optional<int> known, Ref<Result> entry) {
    const int version = known.value_or(AssetPackManager::kDefaultVersion);
    auto archive = co_await Fetch(PackUrl(cacheName, version), entry);
    if (!archive) co_return;
    try {
        entry->SetAsset(
            PackCache::Store(cacheName, version, std::move(*archive), {engine::Owner::Forever(), TellNotKept}));
    } catch (const engine::LoadError&) {
        // An archive that cannot be opened is reported like an empty one, so that DownLoad's loop
        // may fetch it again.
        entry->Error = kNoData;
    }
}

/// Whether to try again. A scene change may take the question away, and the next scene may have asked for the same
/// pack, so no answer is a yes.
Task<bool> AskRetry(AssetPackHost& host) {
    // Shared between this coroutine and the host's callback. Once the question is taken away and
    // the callback destroyed, the count falls to 1, and the wait ends without an answer.
    const auto answer = std::make_shared<std::optional<bool>>();
    host.AskRetry(kRetryTitle, kRetryMessage, {engine::Owner::Forever(), [answer](bool again) { *answer = again; }});
    while (!*answer && answer.use_count() > 1) co_await NextFrame();
    co_return answer->value_or(true);
}

// Callers must have passed the path through IsSafePath, since it is joined to the data folder as
// it stands.
std::filesystem::path LocalCopy(const std::string& path) { return engine::Folders::Data() / path; }

// A copy that cannot be read is treated like none, so the data comes from the network instead.
std::optional<Bytes> ReadLocalCopy(const std::string& path) {
    try {
        return engine::ReadFile(LocalCopy(path));
    } catch (const engine::FileError& error) {
        Log::Warning("{0}", error.what());
        return std::nullopt;
    }
}

void WriteLocalCopy(const std::string& path, const Bytes& body) {
    try {
        engine::WriteFile(LocalCopy(path), body);
    } catch (const engine::FileError& error) {
        // The data is still delivered; it is just not kept for the next time.
        Log::Warning("{0}", error.what());
    }
}

}  // namespace

Ref<engine::Texture> Result::GetTexture() {
    // Decoded on the first request and kept, so that data never used as a picture is not decoded.
    // Null when there are no bytes.
    if (!tex_ && bytes_) tex_ = Utility::LocalSave::ByteToTexture(*bytes_);
    return tex_;
}

void Result::SetTexture(Ref<engine::Texture> texture) {
    if (texture) tex_ = std::move(texture);
}

void Result::Dispose() {
    IsDone = IsDownload = IsExit = false;
    // A template that is still in use keeps its pack, but need not keep what was loaded from it.
    if (asset_) asset_->ForgetLoaded();
    asset_ = nullptr;
    tex_ = nullptr;
    bytes_.reset();
}

std::string AssetPackManager::GetFileName(std::string_view filePath) {
    // Repeats the folders in the name: "a/b/c" gives "a/b/a_b_c". Without a slash the path comes
    // back unchanged, for `rfind` then gives npos, and adding one wraps it to 0.
    return std::string(filePath.substr(0, filePath.rfind('/') + 1)) + engine::Replace(filePath, "/", "_");
}

void AssetPackManager::Load(std::string_view filePath, Loaded callback, bool retry) {
    // Paths are put in lower case on every way in, so that different spellings share one entry.
    // The coroutine takes its arguments by value because it outlives this call.
    Begin(DownLoad(engine::ToLower(filePath), std::move(callback), retry ? Retry::Always : Retry::Never, false));
}

void AssetPackManager::LoadIfAny(std::string_view filePath, Loaded callback) {
    Begin(DownLoad(engine::ToLower(filePath), std::move(callback), Retry::UnlessMissing, true));
}

void AssetPackManager::WebDataLoad(std::string_view filePath, Loaded callback, bool isCache) {
    Begin(WebDataDownLoad(engine::ToLower(filePath), std::move(callback), isCache));
}

void AssetPackManager::ForgetLocalCopy(std::string_view filePath) {
    std::error_code ignored;
    // The overload with an error code, so that a file which is not there is no failure.
    if (IsSafePath(filePath)) std::filesystem::remove(LocalCopy(engine::ToLower(filePath)), ignored);
}

Ref<Result> AssetPackManager::GetResult(std::string_view filePath) const {
    const auto found = assetPackLoadData_.find(engine::ToLower(filePath));
    return found == assetPackLoadData_.end() ? nullptr : found->second;
}

void AssetPackManager::Dispose(std::string_view filePath) {
    const auto entry = GetResult(filePath);
    if (!entry) return;
    // Each caller that joined the entry has raised the count. With it at 2, two calls merely lower
    // it, and the third releases the entry.
    if (entry->Count > 0) {
        --entry->Count;
        return;
    }
    entry->Dispose();
    assetPackLoadData_.erase(engine::ToLower(filePath));
}

// Finished entries go if they are marked for it. Those still waiting for their turn are dropped,
// and their loads notice it. One that is being downloaded stays in the map as left, so that it may
// finish but asks the player nothing.
void AssetPackManager::AllDispose() {
    std::erase_if(assetPackLoadData_, [](const auto& item) {
        auto& entry = *item.second;
        if (entry.IsDone) {
            if (entry.IsDispose) entry.Dispose();
            return entry.IsDispose;
        }
        entry.IsExit = !entry.IsDownload;
        entry.IsLeft = entry.IsDownload;
        return entry.IsExit;
    });
    isDownload_ = false;
}

void AssetPackManager::Begin(Routine load) {
    // A load that finishes in its first step is never listed, and its callback has then run inside
    // the caller's own call.
    if (load.Step()) downloadActiveList_.push_back(std::move(load));
}

void AssetPackManager::OnUpdate() {
    // Loads that a callback adds wait for the next pass.
    auto load = downloadActiveList_.begin();
    for (auto left = downloadActiveList_.size(); left > 0 && !gaveUp_; --left) {
        engine::Guarded("an asset load", [&] { load->Step(); });
        load = load->IsDone() ? downloadActiveList_.erase(load) : std::next(load);
    }
    // Left until the loop is over, since the load that gave up is itself in the list and must not
    // be destroyed while it runs.
    if (gaveUp_) DropEverything();
}

void AssetPackManager::OnDestroy() {
    // Callers may still hold an entry, so its contents are released here and not left to the last
    // holder.
    for (const auto& [path, entry] : assetPackLoadData_) entry->Dispose();
}

void AssetPackManager::DropEverything() {
    OnDestroy();
    assetPackLoadData_.clear();
    downloadActiveList_.clear();
    isDownload_ = gaveUp_ = false;
}

/// Gives a new entry to fill, or nothing once an existing one has served the caller or was dropped.
Task<Ref<Result>> AssetPackManager::ShareOrCreate(std::string path, Loaded callback) {
    // A loop, because the entry may be released while this caller waits. It then joins a newer
    // entry for the path, or creates one.
    while (const auto shared = GetResult(path)) {
        ++shared->Count;
        // Someone wants the entry again, so its load may once more ask about a retry.
        shared->IsLeft = false;
        while (!shared->IsDone && GetResult(path) == shared) co_await NextFrame();
        // The load was abandoned, so this caller's callback is not called either.
        if (shared->IsExit) co_return nullptr;
        if (shared->IsDone) {
            callback(shared);
            co_return nullptr;
        }
    }
    // Entered in the map before any wait, so that the next caller for the path joins it.
    co_return assetPackLoadData_[path] = MakeRef<Result>(path);
}

/// False when the entry was dropped or released meanwhile.
Task<bool> AssetPackManager::WaitForSlot(std::string path, Ref<Result> entry) {
    while (isDownload_ && GetResult(path) == entry) co_await NextFrame();
    entry->IsDownload = GetResult(path) == entry;
    co_return entry->IsDownload;
}

void AssetPackManager::Finish(const std::string& path, const Ref<Result>& entry, const Loaded& callback) {
    // The entry was dropped or replaced in the meantime, so its contents are released and nobody
    // is called.
    if (GetResult(path) != entry) return entry->Dispose();
    if (entry->Error.empty()) entry->Progress = 1;
    // Set before the callback, which may dispose of the entry or ask for the same path again.
    // Failures arrive here too, so a callback has to look at `Error`.
    entry->IsDone = true;
    callback(entry);
}

/// A new login may name another version of a pack that has been kept since the last.
void AssetPackManager::DropOutdated(const std::string& path) {
    const auto kept = GetResult(path);
    // A load under way is left alone, as others may be waiting for it.
    if (!kept || !kept->IsDone || kept->IsDispose) return;
    const auto newest = VersionOf(GetFileName(path));
    // While the version is unknown, the kept pack stays. If it has version 3 and the host now
    // names 4, it goes, and the load that called this makes a new entry.
    if (!newest || newest == kept->Version) return;
    kept->Dispose();
    assetPackLoadData_.erase(path);
}

Routine AssetPackManager::DownLoad(std::string path, Loaded callback, Retry retry, bool atOnce) {
    DropOutdated(path);
    const auto entry = co_await ShareOrCreate(path, callback);
    if (!entry) co_return;
    const bool wanted = co_await WaitForSlot(path, entry);
    if (!wanted) co_return;

    const auto name = GetFileName(path);
    const auto version = entry->Version = VersionOf(name);
    // An unsafe path gets an error here and so reaches neither the cache nor the network.
    if (IsSafePath(path))
        entry->SetAsset(PackCache::Open(name, version));
    else
        entry->Error = kBadPath;

    if (entry->GetAsset() || !entry->Error.empty()) {
        // Callers with a callback count on a first load not answering inside its call.
        if (!atOnce) co_await NextFrame();
    } else {
        isDownload_ = true;
        co_await FetchPack(name, version, entry);
        const auto mayTryAgain = [&] { return retry == Retry::Always || (retry != Retry::Never && !entry->IsMissing); };
        while (!entry->Error.empty() && mayTryAgain() && AssetPackHost::Find()) {
            Log::Warning("Error:{0} version {1} / {2}", name, version.value_or(kDefaultVersion), entry->Error);
            bool again = true;
            // With the entry left, nobody is there to answer, so the question is skipped and the
            // check below ends the load.
            if (!entry->IsLeft) again = co_await AskRetry(*AssetPackHost::Find());
            if (!again) {
                // OnUpdate sees this and drops every entry and load, so no callback follows.
                gaveUp_ = true;
                co_return;
            }
            // Read again after the question, for AllDispose may have run while it was open.
            if (entry->IsLeft) {
                entry->IsExit = true;
                // Compared first, so that a newer entry under the same path is not erased.
                if (GetResult(path) == entry) assetPackLoadData_.erase(path);
                co_return;
            }
            co_await FetchPack(name, version, entry);
        }
    }
    // Cleared before the callback runs, since that may begin another load, whose first step looks
    // at this flag.
    isDownload_ = false;
    Finish(path, entry, callback);
}

Routine AssetPackManager::WebDataDownLoad(std::string path, Loaded callback, bool isCache) {
    const auto entry = co_await ShareOrCreate(path, callback);
    if (!entry) co_return;
    // Must come before the local copy is read or written, as both use the path.
    if (!IsSafePath(path)) {
        entry->Error = kBadPath;
        co_return Finish(path, entry, callback);
    }
    // A kept copy needs neither a turn nor the network, so its callback may run inside the call to
    // WebDataLoad.
    if (auto copy = isCache ? ReadLocalCopy(path) : std::nullopt) {
        entry->SetBinary(std::move(*copy));
        co_return Finish(path, entry, callback);
    }
    const bool wanted = co_await WaitForSlot(path, entry);
    if (!wanted) co_return;

    isDownload_ = true;
    auto body = co_await Fetch(WebUrl(path), entry);
    isDownload_ = false;
    // Written before the next line moves the body away.
    if (body && isCache) WriteLocalCopy(path, *body);
    if (body) entry->SetBinary(std::move(*body));
    Finish(path, entry, callback);
}

}  // namespace Kp
