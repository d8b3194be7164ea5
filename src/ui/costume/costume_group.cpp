/*
 * Fills the rows that show one group of a team: its icons, its totals and, for the player's own
 * teams, locks and skills. The base class draws icons and totals, while the two derived classes
 * find the data: one looks up the player's costumes by id, the other reads the records it is
 * handed. SetData also stores what the tap handlers read later. Taps on the player's own group go
 * to the caller's callback, those on another player's open a window for that costume.
 */
#include "ui/costume/costume_group.h"

#include "data/chara_util.h"
#include "data/deck_util.h"
#include "data/game_data.h"
#include "ui/costume/costume_specs_window.h"
#include "ui/costume/slot_windows.h"
#include "ui/widgets/paged_list.h"

using DeckUtil::MainGroupCostumeCount;

namespace {

constexpr float kAssistIconScale = 0.5f, kAssistLabelScale = 1.5f;

std::string RankText(int rank) { return Format("ランク{0}", rank); }

}  // namespace

ENGINE_COMPONENT(DeckMainCostumeGroup);
ENGINE_COMPONENT(OtherDeckCostumeGroup);

void CostumeGroupRow::Initialize() {
    // Starting from the number of icons already made is what lets ShowSlot call this each time:
    // once every parent has its icon, the loop does nothing.
    for (auto position = static_cast<int>(costumeIcons_.size()); position < std::ssize(tCostumeIconParents_);
         ++position) {
        const auto icon = CostumeIconA::Create(tCostumeIconParents_[position]);
        icon->SetScale(position == 0 ? 1 : kAssistIconScale);
        icon->onTapped = {this, [this, position] { OnCostumeIconClicked(position); }};
        icon->SetActive(false);
        costumeIcons_.push_back(icon);
    }
}

void CostumeGroupRow::ShowSlot(int position, const BaseCostumeIcon::Chara& chara, const CostumeUtil::Costume& costume) {
    Initialize();
    const auto icon = costumeIcons_.at(position);
    icon->SetActive(static_cast<bool>(costume));
    if (!costume) return;
    // Without a character there are no synchro rates to apply, so the costume's values are passed
    // as already calculated. Passing false here with an absent character would make the icon read
    // through a null record.
    icon->SetData(chara, costume, !chara);
    icon->ShowParam(BaseCostumeIcon::ShowParamType::Level, position == 0 ? 1 : kAssistLabelScale);
}

void CostumeGroupRow::ShowTotals(int hp, int atk, int spd) {
    hpText_->text = std::to_string(hp);
    atkText_->text = std::to_string(atk);
    spdText_->text = std::to_string(spd);
}

void CostumeGroupRow::Clear() {
    for (const auto& icon : costumeIcons_) icon->SetActive(false);
    hpText_->text = atkText_->text = spdText_->text = "";
    // The button has to go off with the rest, for the handler of another player's group reads the
    // first entry unchecked.
    overallStatusButton->interactable = false;
}

void CostumeGroupRow::Bind(Fields& f) {
    f("tCostumeIconParents", tCostumeIconParents_);
    f("hpText", hpText_);
    f("atkText", atkText_);
    f("spdText", spdText_);
    f("overallStatusButton", overallStatusButton);
    f.Handler("OnCostumeIconClicked", this, &CostumeGroupRow::OnCostumeIconClicked);
    f.Handler("OnOverallStatusButtonClick", this, &CostumeGroupRow::OnOverallStatusButtonClick);
}

void DeckMainCostumeGroup::SetData(Type type, int deckId, int groupId, std::vector<int> deckCostumeIds) {
    groupId_ = groupId;
    deckCostumeIds_ = std::move(deckCostumeIds);
    // Pads a short list with 0 and cuts a long one, so that the first entry and each position in
    // the loop below exist.
    deckCostumeIds_.resize(MainGroupCostumeCount);
    // ShowLocks reads `groupId_`, so the id must be stored before this call.
    ShowLocks(type, deckId);

    const int mainId = deckCostumeIds_.front();
    const auto main = CostumeUtil::GetUserCostume(mainId);
    const auto options = CostumeUtil::GetOptions(deckCostumeIds_);
    overallStatusButton->interactable = static_cast<bool>(main);
    ShowTotals(CostumeUtil::GetOverallHp(mainId, options), CostumeUtil::GetOverallAtk(mainId, options),
               CostumeUtil::GetOverallSpd(mainId, options));
    for (int position = 0; position < MainGroupCostumeCount; ++position) {
        const auto costume = CostumeUtil::GetUserCostume(deckCostumeIds_[position]);
        ShowSlot(position, costume ? CharaUtil::GetUserChara(costume->charaId) : nullptr, costume);
    }
    if (type == Type::ShowMainSkills && main)
        ShowSkillIcons(*mainSkills_, main->skills, main->limitbreakCount);
    else
        ShowSkillIcons(*mainSkills_, nullptr, 0);
}

void DeckMainCostumeGroup::ShowLocks(Type type, int deckId) {
    const int rank = GameData::userData->rank;
    // The supporter deck is open at any rank; in the others each group has its own unlock rank.
    const bool isOpen = deckId == DeckUtil::kSupporterDeckId || rank >= DeckUtil::GroupUnlockRank(groupId_);
    goMainOpened_->SetActive(isOpen);
    goMainLocked_->SetActive(!isOpen);
    mainUnlockRankText_->text = RankText(DeckUtil::GroupUnlockRank(groupId_));

    const bool showsAssists = type == Type::ShowAssistCostumes, hasAssists = rank >= Const::UnlockRankDeckAssist;
    goAssistGroup_->SetActive(showsAssists && hasAssists);
    for (const auto& text : assistLockTexts_) {
        text->text = RankText(Const::UnlockRankDeckAssist);
        // The assist row and its locks exclude each other, and a row that shows skills has
        // neither. It is the text's parent that is switched, which takes the whole lock with it.
        text->GetNode().Parent()->SetActive(showsAssists && !hasAssists);
    }
}

void DeckMainCostumeGroup::OnCostumeIconClicked(int position) {
    // Turns a position in the group into one in the team: with four slots to a group, position 1
    // of group 2 is 2 * 4 + 1 = 9.
    OnCostumeClicked(groupId_ * MainGroupCostumeCount + position);
}

void DeckMainCostumeGroup::OnOverallStatusButtonClick() {
    CostumeSpecsWindow::CreateOverallStatusWindow(deckCostumeIds_)->Show();
}

void DeckMainCostumeGroup::Bind(Fields& f) {
    CostumeGroupRow::Bind(f);
    f("goMainOpened", goMainOpened_);
    f("goMainLocked", goMainLocked_);
    f("goAssistGroup", goAssistGroup_);
    f("mainUnlockRankText", mainUnlockRankText_);
    f("assistLockTexts", assistLockTexts_);
    f("mainSkills", mainSkills_);
}

void OtherDeckCostumeGroup::SetData(RefList<OrsolResponse::StageDeckData> entries) {
    costumeDataList_ = std::move(entries);
    // Empties the row first, so that a group without a main, or with fewer assists than the last,
    // keeps nothing of the old one.
    Clear();
    if (!HasCostume(0)) return;
    for (int position = 0; position < MainGroupCostumeCount; ++position) {
        if (!HasCostume(position)) continue;
        const auto& entry = costumeDataList_[position];
        // The costume takes over the id of the character beside it. This is written into the
        // entry's own record and is still there when the tap handlers pass that record on.
        entry->userCostume->charaId = entry->userChara->charaId;
        ShowSlot(position, entry->userChara, entry->userCostume);
    }
    const auto& chara = *costumeDataList_.front()->userChara;
    const auto& main = *costumeDataList_.front()->userCostume;
    const auto options = CostumeUtil::GetOptions(Costumes(), MainElement());
    // HP and attack are raised by the main character's synchro rates; speed has no such rate. The
    // assists count through the options.
    ShowTotals(CostumeUtil::GetOverallHpN(chara.hpSynchroRate, main.hp, options),
               CostumeUtil::GetOverallAtkN(chara.atkSynchroRate, main.atk, options),
               CostumeUtil::GetOverallSpdN(main.spd, options));
    overallStatusButton->interactable = true;
}

bool OtherDeckCostumeGroup::HasCostume(int position) const {
    // The list may end before the fourth position, and an entry in it may be null or lack either
    // record. The other methods rely on this check before they read an entry.
    if (position >= costumeDataList_.size()) return false;
    const auto& entry = costumeDataList_[position];
    return entry && entry->userCostume && entry->userChara;
}

CostumeUtil::Costumes OtherDeckCostumeGroup::Costumes() const {
    CostumeUtil::Costumes costumes = kEmptyList;
    // Empty positions are skipped, so an index in the result is not a slot: a main with just the
    // third assist gives two entries.
    for (int position = 0; position < MainGroupCostumeCount; ++position)
        if (HasCostume(position)) costumes.push_back(costumeDataList_[position]->userCostume);
    return costumes;
}

int OtherDeckCostumeGroup::MainElement() const { return costumeDataList_.front()->userCostume->elementId; }

void OtherDeckCostumeGroup::OnCostumeIconClicked(int position) {
    // The main is checked as well as the tapped slot, because MainElement reads the first entry
    // unchecked.
    if (!HasCostume(0) || !HasCostume(position)) return;
    const auto& entry = costumeDataList_[position];
    DeckCosSelectConfirmWindow::Create(DeckUtil::RoleOfSlot(position), entry->userCostume, MainElement(),
                                       entry->userChara)
        ->Show();
}

void OtherDeckCostumeGroup::OnOverallStatusButtonClick() {
    // Reads the first entry without a check; SetData enables the button only after it has found a
    // main.
    CostumeSpecsWindow::CreateOverallStatusWindow(costumeDataList_.front()->userChara, Costumes())->Show();
}
