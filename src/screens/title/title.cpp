#include "screens/title/title.h"

#include "app/local_save_data.h"
#include "app/now_loading.h"
#include "app/option_util.h"
#include "app/orsol_helper.h"
#include "app/ports.h"
#include "app/scene_control_helper.h"
#include "app/session.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/tutorial_progress.h"
#include "engine/assets/pack.h"
#include "kp/platform_service.h"
#include "kp/push_manager.h"
#include "kp/settings.h"
#include "kp/sound_manager.h"
#include "net/account_endpoints.h"
#include "net/network_const.h"
#include "net/request_chain.h"
#include "screens/title/account_link.h"
#include "stage/dvn/dvn.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/option_dialog.h"
#include "ui/popups/system_dialogs.h"
#include "ui/popups/text_windows.h"
#include "ui/widgets/triggers.h"

using namespace Orsol::UI;
using Kp::SceneID;

namespace {

constexpr float kFadeSeconds = 0.3f;

std::string BuiltInText(std::string_view name) {
    return std::string(engine::TrimEnd(engine::BuiltIn().Load<engine::TextAsset>(name)->bytes));
}

/// The first run makes the device's GUID.
Ref<LocalSaveData> ReadAccount() {
    LocalDataManager::Initialize();
    const auto record = LocalDataManager::Load<LocalSaveData>();
    OptionUtil::Load();
    if (record->GUID.empty()) {
        record->GUID = LocalSaveData::GenGUID();
        record->Write();
    }
    return record;
}

void PlayTitleVoice() { Kp::SoundManager::Instance()->PlayVoice(CharaUtil::GetRandomTitleVoiceCharaID(), "title_2"); }

bool OnCacheClear() {
    Kp::AssetPackManager::Instance()->AllDispose();
    ClearStage();
    return engine::PackCache::Clear();
}

Routine FadeOutTo(SceneID scene) {
    const engine::Pending<> faded;
    dvn::Utility::FadeOut(faded.Signal(), kFadeSeconds);
    co_await faded.Get();
    SceneControlHelper::SceneChange(scene);
}

Task<bool> AskForNewGame() {
    const ButtonList buttons{ButtonArgment::Ok(nullptr, "はじめから"),
                             ButtonArgment::Of(ButtonType::Other, nullptr, "データ連携")};
    const auto box = ConfirmDialog::CreateDialog("開始状態の確認",
                                                 "新しくゲームを始める場合は「はじめから」を\n"
                                                 "すでにプレイ中のゲームと同じデータを使う場合は\n"
                                                 "「データ連携」を選んでください",
                                                 buttons);
    box->SetSize(500, 250);
    const DialogResult result = co_await box->ShowAndWait();
    co_return result.IsPositive();
}

Task<bool> AskForConsent() {
    const ButtonList buttons{ButtonArgment::Cancel(nullptr, "同意しない"), ButtonArgment::Ok(nullptr, "同意する")};
    const auto box = ConfirmDialog::CreateScrollDialog("利用規約の確認", BuiltInText("texts/terms_of_use"), buttons);
    box->SetSize(940, 560);
    const DialogResult result = co_await box->ShowAndWait();
    co_return result.IsPositive();
}

}  // namespace

ENGINE_COMPONENT(Title);

void Title::Bind(Fields& f) {
    f("goBackground", goBackground_);
    f("userIdText", userIdText_);
    f("appVersionText", appVersionText_);
    f.Optional("goResetButton", goResetButton_);
    f.Handler("OnClickCacheClear", this, &Title::OnClickCacheClear);
    f.Handler("OnClickOption", this, &Title::OnClickOption);
    f.Handler("OnClickNews", this, &Title::OnClickNews);
    f.Handler("OnClickLink", this, &Title::OnClickLink);
    f.Handler("OnClickTextAreaTestButton", this, &Title::OnClickTextAreaTestButton);
}

void Title::OnCreate() {
    NowLoading::Instance()->Close();
    goBackground_->OnTapAsObservable().Add({this, &Title::OnTap});
    LocalDateTime::SetTime(0);
    TutorialProgress::Init();

    const auto record = ReadAccount();
    PushManager::IsEnableLocalNotification = OptionUtil::NotifyFlag;
    Session::UseStoredAccount();
    userIdText_->text = record->InivitationID.empty() ? "" : Format("ID：{0}", record->InivitationID);
    appVersionText_->text = "Ver." + GameData::GetAppVersion();
    if (goResetButton_) goResetButton_->SetActive(false);
}

void Title::OnStart() {
    Kp::SoundManager::Instance()->Load();
    SceneControlHelper::PlayBgm(SceneID::TITLE);
}

void Title::Begin(Routine (Title::*activity)()) {
    if (!activity_.IsRunning()) activity_ = StartRoutine((this->*activity)());
}

void Title::OnTap() { Begin(&Title::CheckStatus); }
void Title::OnClickCacheClear() { Begin(&Title::ClearCache); }
void Title::OnClickLink() { Begin(&Title::DataLink); }

void Title::OnClickOption() {
    if (activity_.IsRunning()) return;
    PlayOk();
    OptionDialog::CreateDialog()->Show();
}

void Title::OnClickNews() {
    if (activity_.IsRunning()) return;
    PlayOk();
    OrsolHelper::OpenWebview(NetworkConst::GetNewsURL());
}

void Title::OnClickTextAreaTestButton() {
    constexpr int kCharacterLimit = 140;
    TextAreaWindow::CreateDialog("テスト", "あいう", kCharacterLimit, "", "ここをクリックしてテキスト入力")->Show();
}

Task<bool> Title::InitService() {
    const engine::Pending<bool> ready;
    StartRoutine(GameData::Service().Init(ready.Setter()));
    return ready.Get();
}

Routine Title::CheckStatus() {
    PlayTitleVoice();
    const bool serviceReady = co_await InitService();
    if (!serviceReady) co_return;
    // Another window may have made or replaced the account since this one opened.
    const bool hasAccount = !LocalDataManager::Load<LocalSaveData>()->UserID.empty();
    Session::UseStoredAccount();
    if (!hasAccount) {
        co_await StartWithoutAccount();
        co_return;
    }
    bool ready = co_await Session::Login();
    if (ready) ready = co_await Session::GetLoginBonus();
    if (!ready) co_return;
    Session::PrepareLoading();
    co_await FadeOutTo(SceneID::CHANGESCENELOADING);
}

Routine Title::StartWithoutAccount() {
    bool newGame = true;
    if (!GameData::IsReview) newGame = co_await AskForNewGame();
    if (!newGame) {
        co_await DataLink();
        co_return;
    }
    const bool agreed = co_await AskForConsent();
    if (agreed) co_await FadeOutTo(SceneID::TUTORIALCONTROL);
}

Routine Title::DataLink() {
    const auto notes = ConfirmDialog::CreateScrollOkDialog("データ連携時の注意", BuiltInText("texts/data_link_notes"));
    notes->SetSize(800, 500);
    co_await notes->ShowAndWait();
    co_await InitService();
    const auto form = InputLinkDialog::CreateDialog(!NetworkAPI::UserID.empty());
    form->onClickOkButton = {this, [] { SceneControlHelper::SceneChange(SceneID::TITLE); }};
    form->Show();
}

Routine Title::ClearCache() {
    PlayOk();
    const std::string title = "キャッシュクリア";
    const auto question = ConfirmDialog::CreateCancelOkDialog(title, "キャッシュを削除します。\nよろしいですか？");
    const DialogResult result = co_await question->ShowAndWait();
    if (!result.IsPositive()) co_return;
    const bool cleared = OnCacheClear();
    ConfirmDialog::CreateOkDialog(title, cleared ? "キャッシュを削除しました" : "キャッシュを削除できませんでした")
        ->Show();
}

Task<bool> Title::Status() {
    GameData::IsReview = false;
    NetworkConst::ExcahngeBaseURL("", "");
    const Reply reply = co_await Request(NetworkAPI::StatusCheck);
    if (!reply) co_return false;
    GameData::IsReview = reply->extraData && reply->extraData->isReview != 0;
    if (GameData::IsReview) UseReviewServers(reply->extraData->url);
    co_return true;
}

void Title::UseReviewServers(std::string_view addresses) {
    const auto urls = engine::Split(addresses, ",");
    if (urls.size() >= 2 && Kp::IsServerUrl(urls[0]) && Kp::IsServerUrl(urls[1]))
        NetworkConst::ExcahngeBaseURL(urls[0], urls[1]);
}

Task<bool> Title::QevCheck(std::string platformId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::QevCheck(platformId, done); });
    if (!reply) co_return false;
    const auto& found = *reply->userData;
    const LocalSaveData stored = *LocalDataManager::Get<LocalSaveData>();
    if (found.userId.empty() || found.userId == "0")
        Session::StoreAccount("", stored.GUID, "");
    else
        Session::StoreAccount(found.userId, found.guid, stored.InivitationID);
    co_return true;
}
