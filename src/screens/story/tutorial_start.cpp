#include "screens/story/tutorial_start.h"

#include "app/option_util.h"
#include "app/orsol_helper.h"
#include "app/scene_control_helper.h"
#include "app/session.h"
#include "data/game_data.h"
#include "engine/ui/literal.h"
#include "kp/platform_service.h"
#include "kp/sound_manager.h"
#include "net/account_endpoints.h"
#include "net/request_chain.h"
#include "screens/story/tutorial_control.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"
#include "ui/flows/nickname.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/widgets/animations.h"

using Orsol::UI::ButtonArgment;
using Orsol::UI::ConfirmDialog;

ENGINE_COMPONENT(TutorialStart);

namespace {

constexpr float kFadeSeconds = 0.3f;

/// A panel that has been answered takes no second press on its way out.
void Retire(Node& panel) { panel.GetOrAdd<engine::CanvasGroup>()->blocksRaycasts = false; }

// Moves both panels left together. On a screen 1000 wide, a panel of 600 rests at (1000 + 600) / 2
// = 800 from the middle, where its near edge just touches the screen's edge. The coming panel ends
// at 0.
void SlidePanels(Node& leaving, Node& coming) {
    const auto offScreen = [](Node& panel) { return (OrsolHelper::ScreenSize().x + panel.GetRect().Size().x) / 2; };
    const auto slide = [](Node& panel, float from, float to) {
        panel.GetOrAdd<Orsol::UI::SlideAnimation>()->MoveX(from, to, dvn::Tween::EaseType::easeOutCubic);
    };
    Retire(leaving);
    slide(leaving, leaving.GetRect().AnchoredPosition().x, -offScreen(leaving));
    slide(coming, offScreen(coming), 0);
}

}  // namespace

void TutorialStart::Bind(Fields& f) {
    f("goSound", goSound_);
    f("goNameInput", goNameInput_);
    f("goTutorialSkip", goTutorialSkip_);
    f("goDownLoad", goDownLoad_);
    f("inputField", inputField_);
    f("nameInputOkButton", nameInputOkButton_);
    f("loadingBar", loadingBar_);
    f.Handler("OnClickSound", this, &TutorialStart::OnClickSound);
    f.Handler("ValueChangedCheck", this, &TutorialStart::ValueChangedCheck);
    f.Handler("OnClickNameOk", this, &TutorialStart::OnClickNameOk);
    f.Handler("OnClickSkip", this, &TutorialStart::OnClickSkip);
}

void TutorialStart::OnStart() {
    goDownLoad_->SetActive(false);
    inputField_->characterLimit = Const::UserNameLength;
    inputField_->SetText(GameData::Service().Name);
    // Called by hand so that OK starts in the right state for the preset name.
    ValueChangedCheck(inputField_->GetText());
    dvn::Utility::FadeIn(nullptr, kFadeSeconds);
}

void TutorialStart::OnClickSound(bool soundOn) {
    OptionUtil::Load();
    OptionUtil::SoundFlag = soundOn;
    OptionUtil::Save();
    // The choice is saved and the sound manager reloaded before PlayOk, so the click sound comes
    // after the new setting.
    Kp::SoundManager::Instance()->Load();
    PlayOk();
    SlidePanels(*goSound_, *goNameInput_);
}

void TutorialStart::ValueChangedCheck(std::string text) {
    const bool blank = engine::Trim(text).empty();
    nameInputOkButton_->interactable = !blank;
    // Input of nothing but spaces is wiped, while spaces around other characters are left in the
    // field.
    if (blank) inputField_->SetText("");
}

Routine TutorialStart::OnClickNameOk() {
    PlayOk();
    // Copied once, so the name that is checked, shown for confirmation and registered is the same,
    // whatever happens to the field meanwhile.
    const std::string name = inputField_->GetText();
    if (!Nickname::Check(name)) co_return;
    constexpr int kBoxHeight = 270;
    const auto box =
        ConfirmDialog::CreateDialog("ニックネーム確認", engine::Literal(name) + "\nでよろしいですか？",
                                    {ButtonArgment::Cancel(nullptr, "いいえ"), ButtonArgment::Ok(nullptr, "はい")});
    box->SetHeight(kBoxHeight);
    const auto answer = co_await box->ShowAndWait();
    if (!answer.IsPositive()) co_return;
    const bool registered = co_await Register(name, GameData::Service().Id);
    if (!registered) co_return;

    // A review run never sees the question and counts as skipped.
    if (GameData::IsReview)
        co_await TutorialSkip(true);
    else
        SlidePanels(*goNameInput_, *goTutorialSkip_);
}

// The parameters are taken by value because the request's lambda refers to them after this
// coroutine has suspended; references to a caller's temporaries could be dead by then.
Task<bool> TutorialStart::Register(std::string name, std::string qevId) {
    if (!Session::CanStoreNewAccount()) co_return false;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::Register(name, qevId, done); });
    if (!reply) co_return false;
    // The extra part can be absent, and then the session id stays as it was.
    if (reply->extraData) NetworkAPI::SessionID = reply->extraData->sessionId;
    NetworkAPI::UserID = reply->userData->userId;
    // TutorialEnd stages its line-up from these ids.
    GameData::tutorialCharaIds = reply->characterIds;
    GameData::userData = MakeRef<OrsolResponse::UserData>();
    GameData::userData->name = name;
    co_return true;
}

Routine TutorialStart::OnClickSkip(bool skip) {
    PlayOk();
    return TutorialSkip(skip);
}

Routine TutorialStart::TutorialSkip(bool skip) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::TutorialSkip(skip, done); });
    if (!reply) co_return;
    // Set only after the server has taken the answer. TutorialControl reads it to leave out the
    // prologue, and the download script gets it as an argument.
    TutorialControl::IsTutorialSkip = skip;
    // Both panels are retired because in a review run the name panel is still the one showing.
    Retire(*goNameInput_);
    Retire(*goTutorialSkip_);
    // The panels are swapped in the callback, once the fade has covered them.
    dvn::Utility::FadeOut({this, &TutorialStart::ToDownloadStep}, kFadeSeconds);
}

void TutorialStart::ToDownloadStep() {
    goNameInput_->SetActive(false);
    goTutorialSkip_->SetActive(false);
    goDownLoad_->SetActive(true);
    StartRoutine(Download());
}

Routine TutorialStart::Download() {
    dvn::Scripts().AddStartScript("tutorial", "screen\trdraw\t0.3\t@,@,@,@\t@,@,@,0", {}, nullptr);
    // The download script is started only when the common scripts have loaded.
    const bool loaded = co_await dvn::LoadCommonScripts();
    if (!loaded) co_return;

    StartScript("Tutorial/first_download", dvn::Args(TutorialControl::IsTutorialSkip));
    ShowProgress(loadingBar_);
    const bool downloaded = co_await WaitEnd();
    // Popping is kept for success, since returning to TutorialControl moves the tutorial on to a
    // step that expects the files.
    if (downloaded) SceneControlHelper::PopScene();
}
