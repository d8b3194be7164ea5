/*
 * Runs network requests as coroutine steps and stores what they bring in `GameData`. `RunRequest`
 * is the core: it waits for the transport, sends, polls an inbox once a frame, and goes round
 * through the error dialog until a reply is accepted or the player gives up. The refresh functions
 * reach it through `Request` without handled codes, so they see only replies with return code 0.
 * Single-reply lists share `Fetch`, while costumes for a session and the file list collect pages
 * first. A false result travels up and ends the chain.
 */
#include "net/request_chain.h"

#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/records/deck.h"
#include "net/account_endpoints.h"
#include "net/collection_endpoints.h"
#include "net/dialog_util.h"
#include "net/endpoint.h"
#include "net/member_endpoints.h"
#include "net/network_manager.h"
#include "net/social_endpoints.h"

using NetworkConst::API;

namespace {

constexpr int kCostumeBox = 0;
constexpr int kCostumesPerPage = 100;
constexpr int kFilesPerPage = 10'000;
constexpr int kFilesPerFrame = 1'000;

// An empty list handles nothing, so each non-zero code then opens the dialog. With
// `kAnyReturnCode` in the list even -1 comes back to the caller, and such a reply has no `Data` to
// read.
bool Handles(const RequestOptions& options, int code) {
    return std::ranges::any_of(options.handledCodes,
                               [code](int handled) { return handled == code || handled == kAnyReturnCode; });
}

// Both parameters are plain function pointers, so lambdas passed here cannot capture; in return
// nothing can dangle while the request is pending. `store` is skipped when the chain is given up,
// which leaves the old data in place.
Task<bool> Fetch(void (*send)(NetworkAPI::Finished), void (*store)(const OrsolResponse&)) {
    const Reply reply = co_await Request(send);
    if (reply) store(*reply);
    co_return bool(reply);
}

// A page shorter than the limit is the last one. 25,000 files take three requests; exactly 20,000
// also take three, the third coming back empty. A name that appears twice keeps the later version.
Task<bool> GetFileList() {
    std::unordered_map<std::string, int> files;
    for (int offset = 0;; offset += kFilesPerPage) {
        const Reply reply = co_await Request([&](auto done) { NetworkAPI::FileList(offset, kFilesPerPage, done); });
        if (!reply) co_return false;
        int copied = 0;
        for (const auto& file : reply->files) {
            files[file->name] = file->ver;
            // Spreads the copying over frames, so a full page of 10,000 entries gives way ten
            // times instead of holding up one frame.
            if (++copied % kFilesPerFrame == 0) co_await engine::NextFrame();
        }
        if (copied < kFilesPerPage) break;
    }
    // Replaced only after the last page, so giving up midway never leaves a partial list.
    GameData::files = std::move(files);
    co_return true;
}

Task<bool> NothingToFetch() { co_return true; }

}  // namespace

Task<Reply> detail::RunRequest(std::function<void(ResponseCallback)> send, RequestOptions options) {
    // Shared with the callback, which has no owner to end it and may still write here after this
    // routine has finished.
    const auto inbox = std::make_shared<std::optional<ResponseData>>();
    const ResponseCallback deliver{engine::Owner::Forever(),
                                   [inbox](const ResponseData& response) { *inbox = response; }};

    while (NetworkManager::IsConnecting()) co_await engine::NextFrame();
    // Nothing suspends between the wait above and this call, so no other routine can take the
    // transport in between.
    send(deliver);
    // An idle transport right after sending means there is no exchange to wait for; without this
    // exit the loop below could poll forever.
    if (!NetworkManager::IsConnecting()) co_return Reply();
    // Kept here because other requests may become the last one while the dialog is open.
    const auto request = NetworkAPI::LastRequest();

    for (;;) {
        while (!*inbox) co_await engine::NextFrame();
        // Emptying the inbox makes the next round wait for a new response instead of judging the
        // same one again.
        const ResponseData response = *std::exchange(*inbox, std::nullopt);
        if (response.IsOk() || Handles(options, response.ReturnCode())) co_return Reply(response);

        const engine::Pending<bool> choice;
        DialogUtil::ShowErrorForCode(response.ErrorDialogArg, options.canRetry, options.preSceneChangeAction,
                                     choice.Setter());
        const bool retry = co_await choice.Get();
        if (!retry) co_return Reply();
        while (NetworkManager::IsConnecting()) co_await engine::NextFrame();
        // A further response may have arrived while the dialog was open or the transport was busy.
        // It is then judged in the next round, and the request is not posted a second time.
        if (!*inbox) NetworkAPI::Post(request);
    }
}

// The vector is taken by value because the coroutine outlives the braced list it was built from.
// Lists run strictly one after another: if the second of three is given up, the first stays
// refreshed and the third is never requested.
Task<bool> detail::RunInTurn(std::vector<RefreshList> lists) {
    for (const RefreshList refresh : lists) {
        if (!refresh) continue;
        const bool refreshed = co_await refresh();
        if (!refreshed) co_return false;
    }
    co_return true;
}

// One request brings the whole box, so the limit and the list always change together.
Task<bool> RefreshCostumes() {
    return Fetch([](NetworkAPI::Finished done) { NetworkAPI::GetCostumeList(kCostumeBox, done); },
                 [](const OrsolResponse& reply) {
                     GameData::maxCostumeCount = reply.userCostumeData->maxCostumeCount;
                     GameData::userCostumeList = reply.userCostumeData->userCostumeList;
                 });
}

// Stops at an empty page, not at a short one: 250 costumes take four requests, at offsets 0, 100,
// 200 and 300.
Task<bool> RefreshCostumesPaged() {
    RefList<OrsolResponse::UserCostume> costumes = kEmptyList;
    for (int offset = 0;; offset += kCostumesPerPage) {
        const Reply reply = co_await Request(
            [&](auto done) { NetworkAPI::GetCostumeList(kCostumeBox, offset, kCostumesPerPage, done); });
        if (!reply) co_return false;
        const auto page = reply->userCostumeData;
        // Written page by page, unlike the list, so a chain given up later keeps the new limit
        // beside the old costumes.
        if (page) GameData::maxCostumeCount = page->maxCostumeCount;
        if (!page || page->userCostumeList.empty()) break;
        costumes.Append(page->userCostumeList);
    }
    GameData::userCostumeList = costumes;
    co_return true;
}

Task<bool> RefreshCharas() {
    return Fetch(NetworkAPI::GetCharaList, [](const OrsolResponse& reply) {
        GameData::userCharaList = reply.userCharaList;
        GameData::favorites = reply.favorites;
    });
}

Task<bool> RefreshItems() {
    return Fetch([](NetworkAPI::Finished done) { NetworkAPI::GetItemList(int(Const::ItemType::All), done); },
                 [](const OrsolResponse& reply) { ItemUtil::UpdateItems(reply.userItemList); });
}

Task<bool> RefreshDecks() {
    return Fetch(NetworkAPI::GetDeckList, [](const OrsolResponse& reply) {
        GameData::userDeckList = reply.userDeckList;
        // The unlock levels are optional in the reply; without them the deck list is still
        // replaced and the earlier levels stand.
        if (!reply.userDeckData) return;
        GameData::deckTeamBUnlockLevel = reply.userDeckData->teamBUnlockLevel;
        GameData::deckTeamCUnlockLevel = reply.userDeckData->teamCUnlockLevel;
    });
}

Task<bool> RefreshDioramaItems() {
    return Fetch(NetworkAPI::GetDioramaItems,
                 [](const OrsolResponse& reply) { GameData::userDioramaStareNo = reply.userDioramastareNo; });
}

// Not a coroutine itself: it picks a task and hands it to the caller to await. An unlisted value
// yields a task that returns true, so it does not look like a chain given up.
Task<bool> RefreshSessionData(API api) {
    switch (api) {
        case API::GetCostumeList:
            return RefreshCostumesPaged();
        case API::GetDeckList:
            return RefreshDecks();
        case API::GetCharaList:
            return RefreshCharas();
        case API::GetItemList:
            return RefreshItems();
        case API::GetDioramaItems:
            return RefreshDioramaItems();
        case API::FileList:
            return GetFileList();
        case API::GetLevelTable:
            return Fetch(NetworkAPI::GetLevelTable, GameData::SetLevelTables);
        case API::GetMiruModeMaster:
            return Fetch(NetworkAPI::GetMiruModeMaster,
                         [](const OrsolResponse& reply) { GameData::miruModeMaster = reply.staresMaster; });
        case API::GetOptionNames:
            return Fetch(NetworkAPI::GetOptionNamesMaster, [](const OrsolResponse& reply) {
                GameData::optionNamesMaster = reply.optionNames;
                GameData::InitCostumeSortSettings();
            });
        case API::GetItemMaster:
            return Fetch(NetworkAPI::GetItemMaster, [](const OrsolResponse& reply) {
                GameData::itemMaster = reply.mstParams;
                // Must follow the assignment, so that the merge runs with the new master in place.
                ItemUtil::MergeMasterAllData();
            });
        case API::GetExchangeItemMaster:
            return Fetch(NetworkAPI::GetExchangeItemMaster,
                         [](const OrsolResponse& reply) { GameData::itemConvertMaster = reply.mstParams; });
        default:
            return NothingToFetch();
    }
}
