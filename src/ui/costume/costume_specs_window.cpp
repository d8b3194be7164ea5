/*
 * Opens the costume details window in its various forms and handles its lock and friend buttons.
 * Each static creator loads the same prefab through Open, fills one of the two status panels and
 * switches on the titles or buttons that its form needs. Forms for a single costume use the single
 * panel, while groups and player cards use the overall one. A lock press goes to the server first;
 * only a successful reply changes the record, after which the buttons are redrawn and the opener
 * is told. Friend buttons pass on the record kept in friendData_.
 */
#include "ui/costume/costume_specs_window.h"

#include "data/chara_util.h"
#include "data/friend_util.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/popup_flows.h"

using SpecsWindow = Handle<CostumeSpecsWindow>;

ENGINE_COMPONENT(CostumeSpecsWindow);

namespace {

constexpr const char* kCostumeTitle = "戦衣詳細";
constexpr const char* kGroupTitle = "総ステータス";

// Both parameters are taken by value because the routine is suspended during the request and
// outlives the call that started it; references could dangle by then.
Routine SendLock(CostumeUtil::Costume costume, Action changed) {
    // Settled before the request, so the flag written afterwards is the state that was asked for,
    // even if the record changed in between.
    const bool locking = costume->lockFlag != 1;
    // Only one of the two lists gets the id: a costume with lockFlag 0 goes into lock and leaves
    // unlock empty, one with lockFlag 1 the reverse.
    std::vector<int> lock, unlock;
    (locking ? lock : unlock).push_back(costume->possessionId);
    RequestOptions once;
    once.canRetry = false;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::LockCostume(lock, unlock, done); }, once);
    // On failure the record stays as it was and changed is not called, so the window keeps showing
    // the old state.
    if (!reply) co_return;
    costume->lockFlag = locking;
    changed();
}

// Finds the member who wears one of the player's own costumes. Both lookups are dereferenced, so
// the id must belong to an owned costume whose charaId leads to a member.
const OrsolResponse::UserChara& WearerOf(int possessionId) {
    return *CharaUtil::GetUserChara(CostumeUtil::GetUserCostume(possessionId)->charaId);
}

}  // namespace

void ToggleCostumeLock(CostumeUtil::Costume costume, Action changed) {
    RunInScene(SendLock(std::move(costume), std::move(changed)));
}

SpecsWindow CostumeSpecsWindow::Open(const std::string& title) {
    const auto dialog = LoadTemplate<CostumeSpecsWindow>("Prefabs/UI/Window/CostumeSpecsWindow");
    dialog->Create(title);
    return dialog;
}

// Serves the different user records that carry rank, name, lastPlayTime and invitationId. The
// title is left blank and the player's details are shown instead. Without a costume the details
// still appear, and the overall sheet stays hidden because it is never filled.
template <class User>
SpecsWindow CostumeSpecsWindow::OpenCard(const User& user, const Costume& costume, int charaLevel) {
    const auto dialog = Open("");
    dialog->userRankText_->GetNode().Parent()->SetActive(true);
    dialog->userRankText_->text = std::to_string(user.rank);
    dialog->userName_->text = user.name;
    dialog->lastPlayText_->text = Format("最終プレイ：{0}", user.lastPlayTime);
    dialog->invitationIdText_->text = Format("招待ID：{0}", FriendUtil::GetIDforDisplay(user.invitationId));
    if (costume) dialog->overallStatusPanel_->SetData(costume, charaLevel);
    return dialog;
}

SpecsWindow CostumeSpecsWindow::CreateSingleStatusWindow(int possessionId) {
    const auto costume = CostumeUtil::GetUserCostume(possessionId);
    // Both records are the player's own, so the lock is offered.
    return CreateSingleStatusWindow(CharaUtil::GetUserChara(costume->charaId), costume, false);
}

SpecsWindow CostumeSpecsWindow::CreateSingleStatusWindow(const Chara& chara, const Costume& costume, bool other) {
    const auto& wearer = *chara;
    const auto dialog = Open(kCostumeTitle);
    dialog->singleStatusPanel_->SetMyData(costume, wearer);
    // The lock belongs to the player's own costumes; for another player's neither button is set
    // up.
    if (!other) dialog->OfferLock(costume);
    return dialog;
}

SpecsWindow CostumeSpecsWindow::CreateSingleMaxStatusWindow(const Chara& chara, const Costume& costume) {
    const auto dialog = Open(kCostumeTitle);
    // Shows the record's stats unscaled, since a sample may have no wearer; level 1 stands in when
    // there is none. No lock is offered either.
    dialog->singleStatusPanel_->SetData(costume, chara ? chara->level : 1);
    dialog->goSampleCostumeTitle_->SetActive(true);
    return dialog;
}

SpecsWindow CostumeSpecsWindow::CreateSinglePowerupStatusWindow(const Costume& powerupCostume) {
    // The preview carries the possessionId of the costume it is made from, and that leads to the
    // wearer whose synchro rates apply.
    const auto& wearer = WearerOf(powerupCostume->possessionId);
    const auto dialog = Open(kCostumeTitle);
    dialog->singleStatusPanel_->SetPowerupData(powerupCostume, wearer);
    dialog->goPowerupCostumeTitle_->SetActive(true);
    // The lock acts on the owned record, not on the preview, so a change reaches the costume that
    // the player keeps. This also sets the sheet's icon from the owned record's lock state.
    dialog->OfferLock(CostumeUtil::GetUserCostume(powerupCostume->possessionId));
    return dialog;
}

SpecsWindow CostumeSpecsWindow::CreateOverallStatusWindow(const std::vector<int>& possessionIds) {
    // Looked up before the window opens, so an empty list throws at at() without leaving an
    // unfilled window behind.
    const int level = WearerOf(possessionIds.at(0)).level;
    const auto dialog = Open(kGroupTitle);
    dialog->overallStatusPanel_->SetData(possessionIds, level);
    return dialog;
}

SpecsWindow CostumeSpecsWindow::CreateOverallStatusWindow(const Chara& userChara,
                                                          const CostumeUtil::Costumes& costumeList) {
    const auto dialog = Open(kGroupTitle);
    dialog->overallStatusPanel_->SetData(costumeList, *userChara);
    return dialog;
}

SpecsWindow CostumeSpecsWindow::CreateHelperOverallStatusWindow(const Ref<OrsolResponse::SupportUser>& user,
                                                                const Ref<OrsolResponse::SupportCostume>& costume) {
    // The costume itself may be null, but userChara is read for its level in any case and must be
    // present.
    return OpenCard(*user, costume->userCostume, costume->userChara->level);
}

SpecsWindow CostumeSpecsWindow::CreateHelperOverallStatusWindow(const Friend& data, const Costume& userCostume) {
    // Only the costume is passed here, with no member for it, so the level is given as 1.
    return OpenCard(*data, userCostume, 1);
}

SpecsWindow CostumeSpecsWindow::CreateRequestFriendOverallStatusWindow(const Friend& data) {
    const auto dialog = OpenCard(*data, data->userCostume, data->userChara->level);
    dialog->friendData_ = data;
    // The request button appears only for a player who is not a friend yet.
    dialog->requestFriendButon_->SetActive(data->friendFlag == 0);
    return dialog;
}

SpecsWindow CostumeSpecsWindow::CreateFriendOverallStatusWindow(const Friend& data) {
    const auto dialog = OpenCard(*data, data->userCostume, data->userChara->level);
    // The flag chooses between two sets of buttons: a friend can be removed, and anyone else can
    // be accepted or denied.
    const bool isFriend = data->friendFlag != 0;
    dialog->friendData_ = data;
    dialog->removeFriendButon_->SetActive(isFriend);
    dialog->denyFriendButon_->SetActive(!isFriend);
    dialog->acceptFriendButon_->SetActive(!isFriend);
    return dialog;
}

// Runs when the window opens and again after each change, so that the buttons and the icon follow
// the record. Exactly one of the two buttons is shown. The sheet should be filled first, as its
// icon is updated here.
void CostumeSpecsWindow::OfferLock(Costume costume) {
    userCostume_ = std::move(costume);
    lockCostumeButon_->SetActive(userCostume_->lockFlag == 0);
    unlockCostumeButon_->SetActive(userCostume_->lockFlag != 0);
    singleStatusPanel_->ChangeCostumeIconLockStat(userCostume_);
}

void CostumeSpecsWindow::OnLockCostumeButtonClick() {
    PlayOk();
    // The opener hears of the change even if the window has closed by then.
    const auto changed = [self = SpecsWindow(this), costume = userCostume_, report = onChangedCostumeLockStat] {
        // The handle tests false once the window is gone, which skips the redraw. The costume and
        // the callback were copied at the press, so the report needs nothing from the window.
        if (self) self->OfferLock(costume);
        report(costume);
    };
    // Owned by Forever instead of the window, so that closing it does not cancel the callback. One
    // handler serves locking and unlocking, because the routine reads the direction from the
    // record.
    ToggleCostumeLock(userCostume_, {engine::Owner::Forever(), changed});
}

// Passes the player kept by the friend creators to the action, then hides the window as soon as
// that call returns. The other forms leave friendData_ unset.
void CostumeSpecsWindow::AnswerFriend(const Callback<Friend>& action) {
    PlayOk();
    action(friendData_);
    Hide();
}

void CostumeSpecsWindow::Bind(Fields& f) {
    // None of the fields below is optional, since every form of the window loads the same prefab
    // and differs only in what it switches on.
    BaseDialog::Bind(f);
    f("goPowerupCostumeTitle", goPowerupCostumeTitle_);
    f("goSampleCostumeTitle", goSampleCostumeTitle_);
    f("userRankText", userRankText_);
    f("userName", userName_);
    f("lastPlayText", lastPlayText_);
    f("invitationIdText", invitationIdText_);
    f("singleStatusPanel", singleStatusPanel_);
    f("overallStatusPanel", overallStatusPanel_);
    f("requestFriendButon", requestFriendButon_);
    f("removeFriendButon", removeFriendButon_);
    f("denyFriendButon", denyFriendButon_);
    f("acceptFriendButon", acceptFriendButon_);
    f("lockCostumeButon", lockCostumeButon_);
    f("unlockCostumeButon", unlockCostumeButon_);
    f.Handler("OnRequestFriendButtonClick", this, &CostumeSpecsWindow::OnRequestFriendButtonClick);
    f.Handler("OnRemoveFriendButtonClick", this, &CostumeSpecsWindow::OnRemoveFriendButtonClick);
    f.Handler("OnDenyFriendButonClick", this, &CostumeSpecsWindow::OnDenyFriendButonClick);
    f.Handler("OnAcceptFriendButonClick", this, &CostumeSpecsWindow::OnAcceptFriendButonClick);
    f.Handler("OnLockCostumeButtonClick", this, &CostumeSpecsWindow::OnLockCostumeButtonClick);
    f.Handler("CnCloseButtonClick", this, &CostumeSpecsWindow::Cancel);
}
