/*
 * Lists the serial code campaigns and lets the player send a code for one of them. A tapped plate
 * passes its campaign to Serialcode, which opens the input window, sends the text with the
 * campaign's id and reports the server's verdict in a dialog.
 */
#include "screens/shop/serialcode.h"

#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(SerialcodePlate);
ENGINE_COMPONENT(SerialcodeListContents);
ENGINE_COMPONENT(SerialcodeInputWindow);
ENGINE_COMPONENT(Serialcode);

namespace {

// The default branch also takes numbers from the server that match no named verdict, so they read
// as a wrong code.
const char* VerdictText(SerialcodeVerdict verdict) {
    switch (verdict) {
        case SerialcodeVerdict::Accepted:
            return "シリアルコードの入力に成功しました\nプレゼントは受信箱からお受け取りください";
        case SerialcodeVerdict::Used:
            return "使用済みのシリアルコードです";
        case SerialcodeVerdict::OutOfPeriod:
            return "キャンペーン期間外です";
        default:
            return "シリアルコードが間違っています";
    }
}

}  // namespace

void SerialcodePlate::Bind(Fields& f) {
    f("campaignName", campaignName_);
    f("description", description_);
    f("endDate", endDate_);
    f.Handler("OnClick", this, &SerialcodePlate::OnClick);
}

// The campaign must not be null. The plate keeps it, because OnClick has to pass on the whole
// record.
void SerialcodePlate::SetData(Ref<OrsolResponse::Serialcode> campaign) {
    serialcode_ = std::move(campaign);
    campaignName_->text = serialcode_->title;
    description_->text = serialcode_->description;
    endDate_->text = Format("期日：{0}まで", serialcode_->enddate);
}

void SerialcodePlate::OnClick() {
    PlayOk();
    onTapped(serialcode_);
}

Handle<SerialcodeInputWindow> SerialcodeInputWindow::CreateWindow(const std::string& title) {
    const auto popup = LoadTemplate<SerialcodeInputWindow>("Prefabs/SerialcodeInputWindow");
    // OK has no handler of its own here; AskForCode supplies the next step through ShowThen.
    popup->Create(title, {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "送信")});
    return popup;
}

void SerialcodeInputWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("inputField", inputField_);
}

void Serialcode::OnStart() {
    // This must come before the list is filled, as each plate copies onTapped when its data is
    // set.
    listContents_->onTapped = {this, &Serialcode::AskForCode};
    StartRoutine(GetSerialcodes());
}

Routine Serialcode::GetSerialcodes() {
    const Reply reply = co_await Request(NetworkAPI::GetSerialcodes);
    if (reply) listContents_->SetData(reply->serialcodes);
}

void Serialcode::AskForCode(Ref<OrsolResponse::Serialcode> campaign) {
    const auto form = SerialcodeInputWindow::CreateWindow(campaign->title);
    // The code is read when the callback runs, not when the window opens, so it holds what the
    // player typed. Capturing form and campaign keeps both within reach until then.
    ShowThen(form, {this, [this, form, campaign] { StartRoutine(SendSerialcode(campaign->id, form->GetCode())); }});
}

// The code is taken by value so that the routine owns it while the request is pending. The inner
// lambda refers to these parameters, which live as long as the routine does.
Routine Serialcode::SendSerialcode(int campaignId, std::string code) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SendSerialcode(campaignId, code, done); });
    if (!reply) co_return;
    const auto verdict = SerialcodeVerdict(reply->invalid);
    const auto box = ConfirmDialog::CreateOkDialog(
        verdict == SerialcodeVerdict::Accepted ? "シリアルコード入力成功" : "エラー", VerdictText(verdict));
    // The sizes are added to the dialog's own, so a width of 400 becomes 430.
    box->SetWidth(box->GetWidth() + 30).SetHeight(box->GetHeight() + 50).SetMessageFontSize(16).Show();
}
