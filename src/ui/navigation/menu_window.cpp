/*
 * Builds the menu popup and turns the buttons of its layout into scene changes, web pages and a
 * support mail. `Bind` registers the handlers under the names that the layout uses, and a handler
 * plays the OK sound itself or through `PushWithOk`. Contact takes two steps: a box with notes,
 * then the mail, which is handed to `ShowThen`.
 */
#include "ui/navigation/menu_window.h"

#include "app/orsol_helper.h"
#include "app/ports.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "kp/device.h"
#include "kp/settings.h"
#include "kp/system_info.h"
#include "net/network_const.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"

using Kp::SceneID;

namespace Orsol::UI {
namespace {

// The placeholder takes the support address, so that players can let its replies through their
// mail filter.
std::string ContactNotes() {
    return Format(
        "※「ヘルプ」内、「FAQ」「遊び方」を確認頂くことで問題が解決する場合が\n"
        "ございますので、お問い合わせ前に一度ご確認をお願い致します。\n"
        "\n"
        "【ご注意】\n"
        "・ゲームの仕様に関してのご質問にはご回答は出来ません\n"
        "・ご意見・ご要望には個別の回答は差し上げておりません\n"
        "・不具合のご報告につきましては個別の回答が行われない場合がございます\n"
        "・日本語以外でのお問い合わせにはご回答出来ません\n"
        "・返答にはしばらくお時間を頂く場合がございます\n"
        "・返答は送信されたメールアドレスにお送り致します\n"
        "・必ず「{0}」からのメールを受取可能な設定にしてください\n"
        "\n"
        "上記内容をあらかじめご了承の上、メールにて問い合わせをお願いいたします",
        Kp::Settings::Current().supportMail);
}

// The arguments follow the order of `{0}` to `{3}`; the text asks the player to leave that part of
// the mail unchanged.
void OpenContactMail() {
    const auto body = Format(
        "お問い合わせ内容を入力してください。\nメールアドレスとタイトルは修正しないでください。\n\n"
        "////////////////////////////\n以下は編集・削除しないでください。\n"
        "GameVersion: {0}\n招待ID: {1}\nModel: {2}\nOS: {3}\n",
        GameData::GetAppVersion(), GameData::userData->invitationId, Kp::SystemInfo::DeviceModel(),
        Kp::SystemInfo::OperatingSystem());
    Kp::Utility::SocialUtility::OpenMail(Kp::Settings::Current().supportMail, "【お問い合わせ】ヴェルナゼルス2", body);
}

}  // namespace

ENGINE_COMPONENT(MenuWindow);

Handle<MenuWindow> MenuWindow::CreateDialog() {
    const auto menu = LoadTemplate<MenuWindow>("Prefabs/MenuWindow");
    // `BaseDialog::Create` skips an empty title, so the template's own text stays. The caller
    // still has to call `Show`.
    menu->Create("", {ButtonArgment::Close()});
    return menu;
}

void MenuWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f.Handler("OnClickScene", this, &MenuWindow::OnClickScene);
    f.Handler("OnClickStory", this, &MenuWindow::OnClickStory);
    f.Handler("OnClickChallenge", this, &MenuWindow::OnClickChallenge);
    f.Handler("OnClickContact", this, &MenuWindow::OnClickContact);
    f.Handler("OnClickHelp", this, &MenuWindow::OnClickHelp);
    f.Handler("OnClickNews", this, &MenuWindow::OnClickNews);
    f.Handler("OnClickTitle", this, &MenuWindow::OnClickTitle);
}

// The layout passes the name of a `SceneID`. `value()` relies on a match, so a renamed scene needs
// its layout changed too.
void MenuWindow::OnClickScene(std::string sceneName) {
    PushWithOk(engine::ParseEnum<SceneID>(sceneName).value(), true);
}

void MenuWindow::OnClickStory() {
    PushWithOk(SceneID::STORY);
    StoryArgments::Init();
}

void MenuWindow::OnClickChallenge() {
    PushWithOk(SceneID::CHALLENGE);
    // The push carries only the scene's ID; the wanted type travels in this shared argument.
    ChallengeArgments::RequestChallengeType = ChallengeArgments::ChallengeType::Daily;
}

void MenuWindow::OnClickContact() {
    PlayOk();
    // Without an address there is nothing to write to, so a notice replaces the box.
    if (Kp::Settings::Current().supportMail.empty()) return Notices::ShowNotAvailable();
    const ButtonList buttons{ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "問い合わせ")};
    const auto box = ConfirmDialog::CreateDialog("お問い合わせについて", ContactNotes(), buttons);
    box->SetSize(800, 450).SetMessageAnchor(engine::Alignment::MiddleLeft).SetMessageFontSize(20);
    ShowThen(box, {this, OpenContactMail});
}

void MenuWindow::OnClickHelp() {
    // Help is the news page, opened at its `help` fragment.
    PlayOk();
    OrsolHelper::OpenWebview(NetworkConst::GetNewsURL() + "#help");
}

void MenuWindow::OnClickNews() {
    PlayOk();
    OrsolHelper::OpenWebview(NetworkConst::GetNewsURL());
}

void MenuWindow::OnClickTitle() {
    PlayOk();
    SceneControlHelper::SceneChange(SceneID::TITLE);
}

}  // namespace Orsol::UI
