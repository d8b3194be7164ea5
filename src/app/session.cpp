/*
 * Takes the account kept on the device through login to the argument for the loading scene. The
 * record's ids are copied into the API client's statics, and a login reply is spread over the
 * shared statics of GameData, replacing what an earlier account left there. GetLoginBonus leaves
 * its reply in another static, which PrepareLoading reads to pick the next scene, so the bonus has
 * to be fetched before the loading is prepared.
 */
#include "app/session.h"

#include "app/local_save_data.h"
#include "app/option_util.h"
#include "app/ports.h"
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/records/login.h"
#include "data/screen_arguments.h"
#include "net/account_endpoints.h"
#include "net/dialog_util.h"
#include "net/request_chain.h"

using Kp::SceneID;

void Session::UseStoredAccount() {
    const auto record = LocalDataManager::Get<LocalSaveData>();
    NetworkAPI::UserID = record->UserID;
    NetworkAPI::GUID = record->GUID;
}

void Session::StoreAccount(const std::string& userId, const std::string& guid, const std::string& invitationId) {
    const auto record = LocalDataManager::Get<LocalSaveData>();
    record->UserID = userId;
    record->GUID = guid;
    record->InivitationID = invitationId;
    record->Write();
    // Takes the ids back from the record just filled, so the API client and the record hold the
    // same account.
    UseStoredAccount();
}

bool Session::CanStoreNewAccount() {
    const auto record = LocalDataManager::Get<LocalSaveData>();
    if (!record->CanWrite()) return false;
    // Another window may have written an account since this record was loaded, so it is read again
    // before its UserID is trusted to be empty. Without this, the new account would overwrite the
    // other one.
    record->Read();
    if (record->UserID.empty()) return true;
    Notices::Show("データの確認",
                  "別のウィンドウで始めたゲームのデータがあります。\nタイトルからそのデータで遊べます。");
    SceneControlHelper::SceneChange(SceneID::TITLE);
    return false;
}

Task<bool> Session::Login() {
    const Reply reply = co_await Request(NetworkAPI::Login);
    // Nothing in GameData has been touched yet, so a login that fails here or at the next check
    // leaves the earlier values in place.
    if (!reply) co_return false;
    if (!reply->loginData) {
        DialogUtil::ShowNetworkErrorOkDialog(NetworkErrorDialogArgment::DIALOG_DEFAULT_TITLE,
                                             NetworkErrorDialogArgment::DIALOG_DEFAULT_MESSAGE);
        co_return false;
    }
    if (reply->extraData) {
        NetworkAPI::SessionID = reply->extraData->sessionId;
        LocalDateTime::SetTime(reply->extraData->serverTime);
    }
    // Spares the header a blank player, or the previous account's, until the home reply.
    if (reply->userData) GameData::userData = reply->userData;
    GameData::loginData = reply->loginData;
    GameData::usedInvitationId = reply->loginData->usedInvitationId;
    // Item lists are merged in, so the items of an account that was replaced would stay.
    GameData::userItemList = kEmptyList;
    GameData::homeChara = kEmptyList;
    GameData::costumeLimitCount = reply->loginData->costumeLimitCount;
    GameData::isShowHomeInfoBanner = true;
    QuestArgments::lastDeckId = OptionUtil::SelectedDeckId;
    co_return true;
}

Task<bool> Session::GetLoginBonus() {
    const Reply reply = co_await Request(NetworkAPI::GetLoginBonus);
    // A failed request leaves the earlier bonus as it was.
    if (reply) LoginBonusArgument::loginBonus = reply->loginBonus;
    co_return static_cast<bool>(reply);
}

void Session::PrepareLoading() {
    using enum NetworkConst::API;
    constexpr int kNothingToShow = 1;
    const auto& bonus = LoginBonusArgument::loginBonus;
    // A missing bonus and one whose get is 1 both lead to HOME; a bonus with any other value, such
    // as 0 or 2, leads to LOGINBONUS.
    const bool showsBonus = bonus && bonus->get != kNothingToShow;

    auto& loading = GameData::changeSceneLoadingArgment;
    loading.apiList = {GetCharaList,    GetCostumeList,    GetDeckList,   GetLevelTable,
                       GetItemList,     GetMiruModeMaster, FileList,      DvnCommonFile,
                       GetDioramaItems, GetOptionNames,    GetItemMaster, GetExchangeItemMaster};
    loading.nextSceneId = showsBonus ? SceneID::LOGINBONUS : SceneID::HOME;
    loading.isPushScene = true;
}
