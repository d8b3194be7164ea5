/*
 * Builds two popups from prefabs and fills their party slots from the actor table, slot i taking
 * what FindActor gives for i. The menu passes its buttons on to callbacks that the owner sets,
 * retiring and going home by way of a confirmation. The member dialog lets one of the fallen be
 * picked and reports the choice after it has closed.
 */
#include "screens/battle/party_dialogs.h"

#include "app/picture_slot.h"
#include "ui/battle/battle_boxes.h"
#include "ui/battle/status.h"

namespace orsol::battle2 {

using namespace Orsol::UI;

ENGINE_COMPONENT_AS(MenuDialog, "BattleMenuDialog");
ENGINE_COMPONENT(SelectMemberDialog);

void MenuDialog::Member::Bind(Fields& f) {
    f("icon", icon);
    f("dead", dead);
    f("hp", hp);
    f("hpGauge", hpGauge);
    f("empty", empty);
}

// A null actor shows an empty slot. Below 1 HP the member counts as fallen: the HP display gives
// way to the dead mark and the icon turns half transparent.
void MenuDialog::Member::Show(const Ref<Actor>& actor) const {
    const bool fallen = actor && actor->data.curHp < 1;
    empty->SetActive(!actor);
    dead->SetActive(fallen);
    hp->SetActive(actor && !fallen);
    PictureSlot::Set(icon, actor ? actor->orderIcon : nullptr);
    icon->color.a = fallen ? 0.5f : 1;
    if (actor) hpGauge->fillAmount = battle::GaugeFill(actor->data.curHp, actor->data.maxHp);
}

void MenuDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("member", members_);
    f("items", items_);
    f("rescueButton", rescueButton_);
    f("entrantButton", entrantButton_);
    f.Handler("OnRetireButtonClicked", this, &MenuDialog::OnRetireButtonClicked);
    f.Handler("OnHomeButtonClicked", this, &MenuDialog::OnHomeButtonClicked);
    f.Handler("OnRescueButtonClicked", this, &MenuDialog::OnRescueButtonClicked);
    f.Handler("OnEntrantButtonClicked", this, &MenuDialog::OnEntrantButtonClicked);
}

Handle<MenuDialog> MenuDialog::Create() {
    const auto dialog = LoadTemplate(BattleCache::GetTemplate("Prefabs/MenuDialog"))->Get<MenuDialog>();
    dialog->BaseDialog::Create("", {ButtonArgment::Close()});
    return dialog;
}

void MenuDialog::SetData(const ActorTable& actors, const List<int>& items, bool isRaid) {
    isRaid_ = isRaid;
    for (int index = 0; index < std::ssize(members_); ++index) members_[index].Show(FindActor(actors, index));
    const int counts = static_cast<int>(items_.size());
    // A list shorter than the texts ends the call here, with the counts, the height and the raid
    // buttons untouched.
    if (items.size() < counts) return;
    for (int i = 0; i < counts; ++i)
        items_[i]->text = Format(i + 1 == counts ? Const::GoldTextFormat : "{0}", items[i]);
    window->SetHeight(isRaid ? 450 : 370);
    rescueButton_->SetActive(isRaid);
    entrantButton_->SetActive(isRaid);
}

// IsCorridor is read at the click, so the owner may set it at any time before that.
Routine MenuDialog::OnRetireButtonClicked() {
    return ConfirmAndClose(this, CreateRetireConfirmation(IsCorridor), onRetire);
}

Routine MenuDialog::OnHomeButtonClicked() { return ConfirmAndClose(this, CreateHomeConfirmation(isRaid_), onHome); }

void SelectMemberDialog::Member::Bind(Fields& f) {
    f("button", button);
    f("icon", icon);
    f("dead", dead);
    f("empty", empty);
}

void SelectMemberDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("member", members_);
    f.Handler("Select", this, &SelectMemberDialog::Select);
}

Handle<SelectMemberDialog> SelectMemberDialog::Create(const ActorTable& actors, Callback<const Actor&> onSelected) {
    const auto dialog = LoadTemplate(BattleCache::GetTemplate("Prefabs/SelectMemberDialog"))->Get<SelectMemberDialog>();
    dialog->BaseDialog::Create("", {ButtonArgment::Cancel()});
    for (int index = 0; index < std::ssize(dialog->members_); ++index) {
        const Member& slot = dialog->members_[index];
        const auto actor = FindActor(actors, index);
        const bool fallen = actor && actor->data.curHp < 1;
        slot.button->SetActive(static_cast<bool>(actor));
        slot.button->interactable = fallen;
        slot.empty->SetActive(!actor);
        slot.dead->SetActive(fallen);
        PictureSlot::Set(slot.icon, actor ? actor->orderIcon : nullptr);
    }
    // The table and the callback are captured by copy, because they are used after Create has
    // returned, once the dialog has gone. Select passes the slot index as the id with type Other,
    // so Cancel reports nothing. The id must therefore also be the actor's key in the table.
    dialog->onFinishedHideAction = {dialog, [actors, onSelected](int id, ButtonType type) {
                                        if (type == ButtonType::Other) onSelected(*actors.at(id));
                                    }};
    return dialog;
}

}  // namespace orsol::battle2
