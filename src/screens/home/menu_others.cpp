/*
 * Answers the buttons of a menu by opening web pages or pushing scenes, and runs a form that sends
 * an ID and a password to the server. The form and the view of the linked account are two panels
 * of one screen, and `GameData::sgData` decides which of them shows. `ShowPanel` reads that record
 * both on creation and after a successful request, so a reply must be stored before it is called.
 */
#include "screens/home/menu_others.h"

#include "app/orsol_helper.h"
#include "data/game_data.h"
#include "data/records/home.h"
#include "net/account_endpoints.h"
#include "net/request_chain.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"

ENGINE_COMPONENT(MenuOthers);
ENGINE_COMPONENT(MenuSgInputForm);

void MenuOthers::Bind(Fields& f) {
    f.Handler("OnClickPurchaseInfo", this, &MenuOthers::OnClickPurchaseInfo);
    f.Handler("OnClickUserPolicy", this, &MenuOthers::OnClickUserPolicy);
    f.Handler("OnClickPrivacyPolicy", this, &MenuOthers::OnClickPrivacyPolicy);
    f.Handler("OnClickRewardForm", this, &MenuOthers::OnClickRewardForm);
}

void MenuOthers::OnClickPurchaseInfo() {
    PlayOk();
    PushFromHome(Kp::SceneID::MENUPURCHASEINFO);
}

void MenuOthers::OnClickUserPolicy() {
    PlayOk();
    OrsolHelper::OpenWebview(NetworkConst::GetUserPolicy());
}

void MenuOthers::OnClickPrivacyPolicy() {
    PlayOk();
    OrsolHelper::OpenWebview(NetworkConst::GetPrivacyPolicy());
}

void MenuOthers::OnClickRewardForm() { PushWithOk(Kp::SceneID::MENUSGINPUTFORM); }

void MenuSgInputForm::Bind(Fields& f) {
    f("goInputForm", goInputForm_);
    f("goResult", goResult_);
    f("inputFormMessage", inputFormMessage_);
    f("invitationInputField", invitationInputField_);
    f("passwordInputField", passwordInputField_);
    f("rankText", rankText_);
    f("userName", userName_);
    f.Handler("OnClickOkButton", this, &MenuSgInputForm::OnClickOkButton);
}

void MenuSgInputForm::OnCreate() { ShowPanel(""); }

void MenuSgInputForm::ShowPanel(std::string_view afterGame) {
    // Without a record an empty one is put in place, because everything below reads through it.
    if (!GameData::sgData) GameData::sgData = MakeRef<OrsolResponse::SgDatg>();
    const auto& account = *GameData::sgData;
    // The panels test for 0 and 1 separately, so any other value hides both.
    goInputForm_->SetActive(account.exists == 0);
    goResult_->SetActive(account.exists == 1);
    inputFormMessage_->text = Format("{0}の{1}招待IDとパスワードを入力してください", account.text, afterGame);
    rankText_->text = Format("RANK {0}", account.rank);
    userName_->text = account.name;
}

void MenuSgInputForm::OnClickOkButton() {
    // A tap while a request is still running is dropped, so the form is not sent twice.
    if (sending_.IsRunning()) return;
    sending_ = StartRoutine(SgMigration(invitationInputField_->GetText(), passwordInputField_->GetText()));
}

// The texts are taken by value because the routine outlives the click; the request lambda refers
// to these copies.
Routine MenuSgInputForm::SgMigration(std::string id, std::string password) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SgMigration(id, password, done); });
    // On failure the typed texts and the panel stay, ready for another try.
    if (!reply) co_return;
    invitationInputField_->SetText("");
    passwordInputField_->SetText("");
    Orsol::UI::ConfirmDialog::CreateOkDialog("情報入力成功", "情報の入力に成功しました")->Show();
    GameData::sgData = reply->sgData;
    ShowPanel("\n");
}
