/*
 * Fills two option screens from the stored settings and writes the player's choices back. In
 * `MenuOptionOther` the toggles of the lock and the screenshot size change only members of the
 * component; the save button sends the name and the lock to the server, and `SetSettings` copies
 * all the choices into `GameData` and `OptionUtil` once that succeeds. `MenuOptionBattle` writes
 * its toggles when it is destroyed. Both set the toggles before they attach the click sound, so
 * filling in stored values cannot trigger it.
 */
#include "screens/home/other_options.h"

#include "app/battle_setting_data.h"
#include "app/option_util.h"
#include "data/game_data.h"
#include "net/account_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/nickname.h"
#include "ui/navigation/header_ui.h"
#include "ui/navigation/scene_links.h"

namespace {

bool IsBlank(const InputField& field) { return engine::Trim(field.GetText()).empty(); }

void SoundOnChange(Toggle& toggle) {
    toggle.onValueChanged.Add({&toggle, [](bool) { PlayOk(); }});
}

}  // namespace

ENGINE_COMPONENT(MenuOptionOther);
ENGINE_COMPONENT(MenuOptionBattle);

void MenuOptionOther::Bind(Fields& f) {
    f("userName", userName_);
    f("inputField", inputField_);
    f("noLockedToggle", noLockedToggle_);
    f("SRToggle", srToggle_);
    f("SSRToggle", ssrToggle_);
    f("ssToggle", ssToggle_);
    f("notifyToggle", notifyToggle_);
    f.Optional("headerUI", headerUI_);
    f.Handler("OnClickSaveButton", this, &MenuOptionOther::OnClickSaveButton);
}

void MenuOptionOther::OnCreate() {
    userName_->text = GameData::userData->name;
    inputField_->characterLimit = Const::UserNameLength;
    inputField_->SetText(GameData::userData->name);
    inputField_->onValueChanged.Add({this, [this](const std::string&) { ValueChangedCheck(); }});
    inputField_->onEndEdit.Add({this, [this](const std::string&) { OnEndEdit(); }});

    costumeAutoLock_ = GameData::userData->costumeAutoLock;
    ssType_ = OptionUtil::SSType;
    ChooseWith(LockToggles(), &MenuOptionOther::costumeAutoLock_);
    ChooseWith(ScreenshotToggles(), &MenuOptionOther::ssType_);
    notifyToggle_->SetOn(OptionUtil::NotifyFlag);
    SoundOnChange(*notifyToggle_);
}

// The pointer to member lets one function serve both groups. With `LockToggles()`, turning on
// `srToggle_`, which is at index 1, stores 1 in `costumeAutoLock_`.
void MenuOptionOther::ChooseWith(const std::vector<Handle<Toggle>>& toggles, int MenuOptionOther::*choice) {
    // A stored choice that has no toggle leaves the layout's own on.
    if (this->*choice >= 0 && this->*choice < std::ssize(toggles)) toggles[this->*choice]->SetOn(true);
    for (int index = 0; index < std::ssize(toggles); ++index) {
        const auto take = [this, choice, index](bool on) {
            // A toggle going off is not a choice; without this line it could overwrite the index
            // of the one that came on.
            if (!on) return;
            this->*choice = index;
            PlayOk();
        };
        toggles[index]->onValueChanged.Add({this, take});
    }
}

void MenuOptionOther::ValueChangedCheck() {
    // Text of nothing but blanks is emptied as it is typed, while blanks beside other characters
    // are left alone.
    if (IsBlank(*inputField_)) inputField_->SetText("");
}

void MenuOptionOther::OnEndEdit() {
    // A field left empty goes back to the name on display, which is the last one stored.
    if (IsBlank(*inputField_)) inputField_->SetText(userName_->text);
}

void MenuOptionOther::OnClickSaveButton() {
    if (saving_.IsRunning()) return;
    PlayOk();
    // A name that fails the check stops the whole save, the toggles included.
    if (!Nickname::Check(inputField_->GetText())) return;
    saving_ = StartRoutine(SetSettings(inputField_->GetText(), costumeAutoLock_));
}

Routine MenuOptionOther::SetSettings(std::string name, int autoLock) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SetSettings(name, autoLock, done); });
    if (!reply) co_return;
    GameData::userData->costumeAutoLock = autoLock;
    GameData::userData->name = name;
    userName_->text = name;
    // The header is bound as optional, so this screen must also work without one.
    if (headerUI_) headerUI_->UpdateUserName();
    // These two are read after the reply and so take the state of that moment, while the name and
    // the lock are the values that were sent.
    OptionUtil::NotifyFlag = notifyToggle_->IsOn();
    OptionUtil::SSType = ssType_;
    OptionUtil::Save();
    OptionUtil::ShowSaveCompletedDialog();
}

void MenuOptionBattle::Bind(Fields& f) {
    f("battleToggle1", battleToggle1_);
    f("battleToggle2", battleToggle2_);
    f("battleToggle3", battleToggle3_);
}

void MenuOptionBattle::OnCreate() {
    const auto settings = LocalDataManager::Load<BattleSettingData>();
    battleToggle1_->SetOn(settings->IsAutoStartMapBattle);
    battleToggle2_->SetOn(settings->IsAutoTeamSelectNextTeam);
    battleToggle3_->SetOn(settings->IsAutoTeamSelectNextWave);
    for (const auto& toggle : {battleToggle1_, battleToggle2_, battleToggle3_}) SoundOnChange(*toggle);
}

// There is no way to cancel: whatever the three toggles show by now is written, changed or not.
void MenuOptionBattle::OnDestroy() {
    const auto settings = LocalDataManager::Get<BattleSettingData>();
    settings->IsAutoStartMapBattle = battleToggle1_->IsOn();
    settings->IsAutoTeamSelectNextTeam = battleToggle2_->IsOn();
    settings->IsAutoTeamSelectNextWave = battleToggle3_->IsOn();
    settings->Write();
}
