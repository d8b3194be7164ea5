#include "screens/title/account_link.h"

#include "app/local_save_data.h"
#include "app/session.h"
#include "data/const.h"
#include "data/game_data.h"
#include "engine/ui/literal.h"
#include "kp/platform_service.h"
#include "net/account_endpoints.h"
#include "net/request_chain.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

namespace {

void SetUpPasswordField(InputField& field) {
    field.characterLimit = Const::LinkPassWordMaxLength;
    field.placeholder->text =
        Format("半角英数字{0}～{1}文字を入力", Const::LinkPassWordMinLength, Const::LinkPassWordMaxLength);
}

bool HasPasswordLength(const InputField& field) {
    const int length = engine::CharacterCount(field.GetText());
    return length >= Const::LinkPassWordMinLength && length <= Const::LinkPassWordMaxLength;
}

}  // namespace

ENGINE_COMPONENT(InputLinkDialog);
ENGINE_COMPONENT(MenuPassword);

Handle<InputLinkDialog> InputLinkDialog::CreateDialog(bool isData) {
    const auto popup = LoadTemplate<InputLinkDialog>("Prefabs/InputLinkDialog");
    popup->isData_ = isData;
    popup->inputFieldId_->characterLimit = Const::InvitationIDLength;
    popup->inputFieldId_->placeholder->text = Format("半角数字{0}文字を入力", Const::InvitationIDLength);
    SetUpPasswordField(*popup->inputFieldPass_);
    const auto ok = ButtonArgment::Ok({popup.Get(), &InputLinkDialog::OnClickOkButton}).KeepingOpen();
    popup->Create("データ連携入力", {ButtonArgment::Cancel(), ok});
    return popup;
}

void InputLinkDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("inputFieldId", inputFieldId_);
    f("inputFieldPass", inputFieldPass_);
}

void InputLinkDialog::OnClickOkButton() {
    if (action_.IsRunning()) return;
    const std::string& id = inputFieldId_->GetText();
    if (engine::CharacterCount(id) == Const::InvitationIDLength && HasPasswordLength(*inputFieldPass_))
        action_ = StartRoutine(CheckUserData(id, inputFieldPass_->GetText()));
    else
        ConfirmDialog::CreateOkDialog("入力エラー", "招待ID、またはパスワードの文字数が指定範囲内ではありません。")
            ->Show();
}

Routine InputLinkDialog::CheckUserData(std::string inputId, std::string inputPass) {
    int checkOnly = 1;
    const auto send = [&](auto done) {
        NetworkAPI::DataLink(inputId, inputPass, GameData::Service().Id, checkOnly, done);
    };
    const Reply check = co_await Request(send);
    if (!check) co_return;
    const OrsolResponse::UserData account = *check->userData;
    const bool linkOk = co_await Confirm(account.name, account.invitationId);
    if (!linkOk) co_return Hide();

    if (!LocalDataManager::Get<LocalSaveData>()->CanWrite()) co_return;
    checkOnly = 0;
    const Reply transfer = co_await Request(send);
    if (!transfer) co_return;
    Session::StoreAccount(account.userId, account.guid, account.invitationId);
    onClickOkButton();
}

Task<bool> InputLinkDialog::Confirm(std::string name, std::string invitationId) {
    constexpr auto kWarning =
        "\n<color=red>データ連携すると、現在プレイ中のデータから\nデータ連携したゲームに切り替わります。</color>";
    const auto message =
        Format("ユーザー名：{0}\n\n招待ID：{1}\n\n上記アカウントとデータ連携します。{2}\nよろしいですか",
               engine::Literal(name), invitationId, isData_ ? kWarning : "");
    const ButtonList buttons{ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "連携する").WithId(1)};
    const auto box = ConfirmDialog::CreateDialog("データ連携確認", message, buttons);
    box->SetSize(500, 350);
    const DialogResult result = co_await box->ShowAndWait();
    co_return result.IsPositive();
}

void MenuPassword::Bind(Fields& f) {
    f("inputFieldPass", inputFieldPass_);
    f("inputFieldPassCheck", inputFieldPassCheck_);
    f.Handler("OnClickOkButton", this, &MenuPassword::OnClickOkButton);
}

void MenuPassword::OnCreate() {
    SetUpPasswordField(*inputFieldPass_);
    SetUpPasswordField(*inputFieldPassCheck_);
}

void MenuPassword::OnClickOkButton() {
    if (action_.IsRunning()) return;
    PlayOk();
    if (!HasPasswordLength(*inputFieldPass_) || !HasPasswordLength(*inputFieldPassCheck_))
        ConfirmDialog::CreateOkDialog("入力エラー", "文字数が指定範囲内ではありません。")->Show();
    else if (inputFieldPass_->GetText() != inputFieldPassCheck_->GetText())
        ConfirmDialog::CreateOkDialog("パスワード失敗",
                                      "入力した2つのパスワードが一致していません\n再度入力を行ってください")
            ->Show();
    else
        action_ = StartRoutine(SendPasswordData(inputFieldPass_->GetText()));
}

Routine MenuPassword::SendPasswordData(std::string password) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SavePassword(password, done); });
    if (!reply) co_return;
    const auto message = Format(
        "パスワードの設定に成功しました\n\n招待ID:{0}\n\n\n"
        "<color=red>招待ID、パスワードは忘れないように\nメモに残すなどして、大切に保管してください。</color>",
        GameData::userData->invitationId);
    ConfirmDialog::CreateOkDialog("パスワード成功", message)->SetSize(600, 400).Show();
}
