/*
 * Lets the player pick a partner from a staged line-up and confirms the choice with the server.
 * TutorialEndModelEvent owns the stage: a touch on a member runs the detail script, then
 * ToDetailStep shows her profile. From there Back returns to the line-up through SelectScript,
 * while OK asks, sends the choice, stores the account, clears the stage with FinishScript and
 * shows the last panel. A tap there fades out and pops the scene. The two components hold handles
 * to each other, and selectedBank_ tells whether a touch chooses a member or is a reaction of the
 * chosen one.
 */
#include "screens/story/tutorial_end.h"

#include "app/asset_pack_resources.h"
#include "app/scene_control_helper.h"
#include "app/session.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "net/account_endpoints.h"
#include "net/request_chain.h"
#include "stage/controller/performer.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"
#include "ui/popups/confirm_dialog.h"

using orsol::SoundHelper;

ENGINE_COMPONENT(TutorialEnd);
ENGINE_COMPONENT(TutorialEndModelEvent);

namespace {

constexpr float kFadeSeconds = 0.3f;

// Script arguments are text, so the ids are turned into strings, in the order the server gave
// them.
dvn::Arguments OfferedIds() {
    dvn::Arguments ids;
    for (const int id : GameData::tutorialCharaIds) ids.push_back(engine::ToString(id));
    return ids;
}

}  // namespace

void TutorialEnd::Bind(Fields& f) {
    f("goSelect", goSelect_);
    f("goDetail", goDetail_);
    f("goLast", goLast_);
    f("charaNameImages", charaNameImages_);
    f("charaName", charaName_);
    f("birthday", birthday_);
    f("constellation", constellation_);
    f("bloodType", bloodType_);
    f("height", height_);
    f("description", description_);
    f("voice", voice_);
    f("okButton", okButton_);
    f("modelEvent", modelEvent_);
    f.Handler("OnClickBack", this, &TutorialEnd::OnClickBack);
    f.Handler("OnClickOk", this, &TutorialEnd::OnClickOk);
    f.Handler("OnTapLast", this, &TutorialEnd::OnTapLast);
}

void TutorialEnd::OnStart() {
    const auto& ids = GameData::tutorialCharaIds;
    // Stops at the shorter list: three ids with two images fill two images.
    for (int i = 0; i < ids.size() && i < std::ssize(charaNameImages_); ++i)
        AssetPackResources::GetCharaTutorialName(ids[i], charaNameImages_[i]);
    dvn::Utility::FadeIn(nullptr, kFadeSeconds);
}

// Shows the given panel and hides the other two, so no caller has to know which one was open.
void TutorialEnd::ShowPanel(const Handle<Node>& panel) const {
    for (const auto& each : {goSelect_, goDetail_, goLast_}) each->SetActive(each == panel);
}

void TutorialEnd::ToDetailStep(int charaId) {
    ShowPanel(goDetail_);
    SetData(charaId);
}

void TutorialEnd::SetData(int charaId) {
    // Cleared before the lookup, so a member without a record doesn't show the profile of the one
    // before.
    for (const auto& field : {charaName_, birthday_, constellation_, bloodType_, height_, description_, voice_})
        field->text.clear();
    selectChara_ = CharaUtil::GetUserChara(charaId);
    // OnClickOk reads the record without a null check, so it depends on this button being off when
    // there is none.
    okButton_->interactable = static_cast<bool>(selectChara_);
    if (!selectChara_) return;

    const auto& chara = *selectChara_;
    charaName_->text = Format("{0}<size=12>（{1}）</size>", chara.name, chara.ruby);
    birthday_->text = Format("{0}生まれ", chara.birthday);
    constellation_->text = chara.constellation;
    bloodType_->text = Format("{0}型", chara.bloodType);
    height_->text = Format("身長:{0}cm", chara.height);
    description_->text = chara.description;
    voice_->text = chara.cv;
}

void TutorialEnd::OnClickBack() {
    SoundHelper::PlaySe(SoundHelper::SeID::Cancel);
    // Also forgets the selected bank, so the next touch picks a member again.
    modelEvent_->SelectScript();
    ShowPanel(goSelect_);
}

Routine TutorialEnd::OnClickOk() {
    PlayOk();
    constexpr int kBoxHeight = 260;
    // A local reference keeps the asked-about record through the waits, so the id sent belongs to
    // the name shown in the dialog.
    const auto chara = selectChara_;
    const auto box =
        Orsol::UI::ConfirmDialog::CreateCancelOkDialog("確認", Format("{0}\nでよろしいですか？", chara->name));
    box->SetHeight(kBoxHeight);
    const auto answer = co_await box->ShowAndWait();
    if (answer.IsPositive()) co_await ConnectTurorialEnd(chara->charaId);
}

Routine TutorialEnd::ConnectTurorialEnd(int charaId) {
    // Asked ahead of the request, so a refusal here leaves nothing accepted on the server.
    if (!Session::CanStoreNewAccount()) co_return;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::TutorialEnd(charaId, done); });
    if (!reply) co_return;
    // Reached only after a good reply. A failed request leaves the profile panel as it was, and
    // the player can press OK again. UserID was set by the registration in TutorialStart.
    Session::StoreAccount(NetworkAPI::UserID, NetworkAPI::GUID, "");

    modelEvent_->FinishScript();
    ShowPanel(goLast_);
}

void TutorialEnd::OnTapLast() {
    PlayOk();
    // Blocks a second tap during the fade, which would pop another scene.
    goLast_->GetOrAdd<engine::CanvasGroup>()->blocksRaycasts = false;
    dvn::Utility::FadeOut({this, [] { SceneControlHelper::PopScene(); }}, kFadeSeconds);
}

void TutorialEndModelEvent::Bind(Fields& f) {
    f("tutorialEnd", tutorialEnd_);
    f("loadingBlock", loadingBlock_);
    f("loadingBar", loadingBar_);
}

void TutorialEndModelEvent::OnStart() {
    StartRoutine(StageMembers());
    // Gestures can arrive while the line-up is still loading; OnGesture ignores new touches until
    // the script has ended.
    dvn::Stage().AddClick({this, &TutorialEndModelEvent::OnGesture});
}

Routine TutorialEndModelEvent::StageMembers() {
    loadingBlock_->SetActive(true);
    StartScript("Tutorial/init", OfferedIds());
    // Follows StartScript, as the bar shows the progress of the running script.
    ShowProgress(loadingBar_);
    const bool staged = co_await WaitEnd();
    if (!staged) co_return;
    loadingBar_->fillAmount = 1;
    loadingBlock_->SetActive(false);
}

void TutorialEndModelEvent::OnGesture(const dvn::TouchEventData& event) {
    using State = dvn::TouchEventData::State;
    constexpr float kPixelsPerDegree = 18;
    // Touches that begin during a script are dropped, so a second member can't be chosen while the
    // first is being brought forward. Drags need a selected member instead.
    if (event.Desc.State == State::Began && Script()->IsEnd()) TouchBegan(event);
    if (event.Desc.State == State::Moved && selectedBank_) {
        Node& member = *dvn::Stage().GetTransform(*selectedBank_, dvn::Type::Chara);
        // Turns her about the up axis against the drag: MovePoint.x of 90 gives 90 / 18 = 5, so
        // her angle drops by 5 degrees.
        member.SetLocalEuler(member.LocalEuler() - engine::kUp * (event.Desc.MovePoint.x / kPixelsPerDegree));
    }
}

void TutorialEndModelEvent::TouchBegan(const dvn::TouchEventData& event) {
    Handle<orsol::controller::Performer> member;
    // GetClickPos also fills in the member that was hit; a null one means the touch met nobody.
    const auto pos = event.GetClickPos(member);
    if (!member) return;
    // With a profile open, the tap goes to the selected bank, and the member hit serves only to
    // show that somebody was touched.
    if (selectedBank_)
        ReplaceScript("Tutorial/detailTap", dvn::Args(*selectedBank_, pos));
    else
        StartRoutine(DetailScript(member->Bank, member->ID()));
}

Routine TutorialEndModelEvent::DetailScript(int bank, int charaId) {
    ReplaceScript("Tutorial/detail", dvn::Args(bank));
    const bool staged = co_await WaitEnd();
    if (!staged) co_return;
    // Set only once the detail script has ended, so drags don't turn her while the script is still
    // placing her.
    selectedBank_ = bank;
    tutorialEnd_->ToDetailStep(charaId);
}

void TutorialEndModelEvent::SelectScript() {
    // Reset before the script starts, so drags stop turning her at once.
    selectedBank_.reset();
    ReplaceScript("Tutorial/select", OfferedIds());
}

void TutorialEndModelEvent::FinishScript() {
    // Without this, a later drag would look up a member on a stage that has been cleared.
    selectedBank_.reset();
    StopScript();
    dvn::Stage().Init();
}
