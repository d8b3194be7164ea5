/*
 * Builds the popup that shows the teams and, in its choosing form, lets one of them be sent into
 * battle. Both Create forms go through Build, which makes a hidden window with its optional parts
 * off; the choosing form then turns on what its kind of battle needs. The caller sets the flags
 * and callbacks on the returned window and calls Show after that, since Show reads the flags. A
 * confirmed choice first runs the caller's callback and then destroys the window.
 */
#include "ui/battle/team_select.h"

#include "ui/battle/battle_boxes.h"
#include "ui/battle/catalogs.h"
#include "ui/flows/costume_flows.h"

namespace orsol::battle {

using Orsol::UI::ConfirmDialog;

ENGINE_COMPONENT(TeamSelect);

void TeamSelect::TeamObject::Bind(Fields& f) {
    f("container", container);
    f("button", button);
    f("panels", panels);
}

void TeamSelect::Bind(Fields& f) {
    f("team", teams_);
    f("nextWave", nextWave_);
    f("enemyInfo", enemyInfo_);
    f("nodeCommon", nodeCommon_);
    f("retireButton", retireButton_);
    f("backHomeButton", backHomeButton_);
    f("infoButton", infoButton_);
    f("closeButton", closeButton_);
    f.Handler("OnBattleBeginClicked", this, &TeamSelect::OnBattleBeginClicked);
    f.Handler("OnRetireButtonClicked", this, &TeamSelect::OnRetireButtonClicked);
    f.Handler("OnBackHomeButtonClicked", this, &TeamSelect::OnBackHomeButtonClicked);
    f.Handler("OnBattleInfoClicked", this, &TeamSelect::OnBattleInfoClicked);
    f.Handler("OnCloseButtonClicked", this, &TeamSelect::OnCloseButtonClicked);
}

Handle<TeamSelect> TeamSelect::Create(int, const Teams& teams, int waveIndex, const Waves& waves, int teamCount,
                                      bool isMapBattle) {
    const auto window = Build(teams, teamCount, true);
    // Kept for OnBattleInfoClicked, which lists all the waves long after this call has returned.
    window->waves_ = waves;
    if (isMapBattle) {
        window->enemyInfo_->SetActive(true);
        window->enemyInfo_->SetEnemies(RecordAt(waves, waveIndex));
        // The info button stays hidden on the map board, so its place is free: retire moves to the
        // home button's place and home to the info button's. The order matters, because retire has
        // to read the home button's position before that changes.
        window->retireButton_->SetAnchoredPosition(window->backHomeButton_->AnchoredPosition());
        window->backHomeButton_->SetAnchoredPosition(window->infoButton_->AnchoredPosition());
    } else {
        window->nextWave_->SetActive(true);
        // `waveIndex` counts from 0 and the card from 1: index 0 of 3 waves is shown as 1/3. An
        // index outside the list gives an absent wave, and so a card without enemies.
        window->nextWave_->InitTeamSelect(waveIndex + 1, waves.size(), RecordAt(waves, waveIndex));
        window->infoButton_->SetActive(true);
    }
    return window;
}

Handle<TeamSelect> TeamSelect::Create(const Teams& teams, int teamCount) { return Build(teams, teamCount, false); }

Handle<TeamSelect> TeamSelect::Build(const Teams& teams, int teamCount, bool canChoose) {
    const auto window = BattleTemplates::TeamSelect().Instantiate(BattleContainers::Popup())->Get<TeamSelect>();
    window->SetActive(false);
    for (int index = 0; index < std::ssize(window->teams_); ++index) {
        const TeamObject& block = window->teams_[index];
        const auto team = RecordAt(teams, index);
        // A place without a team still gets a status for each slot, all of them empty, so its
        // panels can be drawn like the others.
        const auto members = BuildMemberStatuses(team ? team->members : nullptr);
        block.panels->Show(members, index);
        block.button->SetActive(canChoose);
        // One member with HP left is enough. A fallen or missing team can be seen but not picked.
        block.button->interactable = std::ranges::any_of(members, [](const auto& member) { return member->IsAlive(); });
    }
    window->Arrange(teamCount);
    window->nodeCommon_->SetActive(canChoose);
    window->closeButton_->SetActive(!canChoose);
    window->nextWave_->SetActive(false);
    window->enemyInfo_->SetActive(false);
    window->infoButton_->SetActive(false);
    return window;
}

/// Centres one or two teams among the three places.
void TeamSelect::Arrange(int teamCount) {
    const int places = static_cast<int>(teams_.size());
    // A count that fills the places, or makes no sense, leaves the layout as it is. Getting past
    // this check also means that there are at least two places, which the pitch needs.
    if (teamCount < 1 || teamCount >= places) return;
    const Vec2 pitch = teams_[1].container->AnchoredPosition() - teams_[0].container->AnchoredPosition();
    for (int index = 0; index < places; ++index) {
        auto& block = *teams_[index].container;
        block.SetActive(index < teamCount);
        // With places at x = -300, 0 and 300 the pitch is 300. One team moves by 300 * 2 / 2 to 0;
        // two teams move by 150, to -150 and 150. The shift starts from the present position, so a
        // second call would move the blocks again.
        block.SetAnchoredPosition(block.AnchoredPosition() + pitch * static_cast<float>(places - teamCount) / 2.f);
    }
}

void TeamSelect::Show() {
    retireButton_->SetActive(IsInBattle && !IsTutorial);
    backHomeButton_->SetActive(IsInBattle && !IsTutorial);
    SetActive(true);
}

void TeamSelect::Close() {
    SetActive(false);
    GetNode().Destroy();
}

void TeamSelect::OnBattleBeginClicked(int index) {
    PlayOk();
    const auto chosen = [this, index] {
        // The callback has to run before Close, which destroys the node this window belongs to.
        onBattleBeginClicked(index);
        Close();
    };
    DeckUtil::ShowConfirmBattleStartTeam(static_cast<Const::DeckTeamID>(index), {this, chosen});
}

void TeamSelect::Confirm(const ConfirmDialog::Box& box, Action action) {
    PlayOk();
    // The answer is read once the box has finished hiding. Anything but a positive result leaves
    // the window open, so the player can still choose something else.
    box->onFinishedHideAction = {this, [this, box, action] {
                                     if (!box->Result().IsPositive()) return;
                                     action();
                                     Close();
                                 }};
    Sized(box)->Show();
}

void TeamSelect::OnRetireButtonClicked() {
    Confirm(ConfirmDialog::CreateNoYesDialog(
                "リタイア",
                "バトル中に獲得したアイテムやゴールドはGETできなくなります。\n\n本当にリタイアしてよろしいですか？"),
            onRetireButtonClicked);
}

void TeamSelect::OnBackHomeButtonClicked() {
    Confirm(IsRaid ? CreateHomeConfirmation(true)
                   : ConfirmDialog::CreateCancelOkDialog("ホームに戻る",
                                                         "ホームに戻りますか？\n\nこのバトルはいつでも再開できます。\n"
                                                         "他のミッションを実行する場合、このバトルに\n"
                                                         "勝利またはリタイアする必要があります。"),
            onBackHomeButtonClicked);
}

void TeamSelect::OnBattleInfoClicked() {
    PlayOk();
    BattleInfoDialog::Create(waves_)->Show();
}

void TeamSelect::OnCloseButtonClicked() {
    SoundHelper::PlaySe(SoundHelper::SeID::Cancel);
    Close();
}

}  // namespace orsol::battle
