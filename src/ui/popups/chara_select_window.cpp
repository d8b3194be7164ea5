/*
 * Builds popups in which the player picks one member from a grid of icons. They share the picker's
 * steps: the buttons come first, with OK locked, then the icons, and then the height is fitted to
 * their number. A tap on a permitted icon ends in `Pick`, which records the character, unlocks OK,
 * moves the cursor and puts the question into `confirmText`.
 */
#include "ui/popups/chara_select_window.h"

#include "data/chara_util.h"
#include "data/game_data.h"

ENGINE_COMPONENT(MemberSelectWindow);

namespace Orsol::UI {

ENGINE_COMPONENT(CharaSelectWindow);
ENGINE_COMPONENT(CharaQuestSelectWindow);

void MemberPicker::CreateButtons(Action onOk) {
    Create("メンバー選択", {ButtonArgment::Cancel(), ButtonArgment::Ok(std::move(onOk), "決定")});
    // Works only after `Create` has added the button. It stays locked until `Pick`, so OK cannot
    // come without a choice.
    GetButton(ButtonType::OK)->SetInteractable(false);
}

void MemberPicker::CreateCharaIcons(const RefList<OrsolResponse::UserChara>& charaList, bool ignorePossessionFlag) {
    for (const auto& member : charaList) {
        const bool allowed = member->possessionFlag != 0 || ignorePossessionFlag;
        const auto icon = CharaIcon::Create(grid->GetNode());
        icon->SetData(member->charaId, !allowed);
        // Captured by value, since the tap comes long after the loop's reference has ended.
        if (allowed) icon->onTapped = {this, [this, icon, member] { Pick(icon->GetNode(), *member); }};
    }
    SetWindowHeight(charaList.size());
}

// Takes the template's height as that of one row and adds a cell and a gap for each further one.
// With 5 columns, 10 icons give (10 - 1) / 5 = 1 extra row and 11 give 2. The columns stay at 1 or
// more because they divide here. Columns and height are both overwritten, so a second call would
// build on the first.
void MemberPicker::SetWindowHeight(int iconCount) {
    // A short row is centred.
    grid->columns = std::clamp(iconCount, 1, grid->columns);
    constexpr float kMargin = 10;
    const int extraRows = std::max(iconCount - 1, 0) / grid->columns;
    const float height = window->Size().y + static_cast<float>(extraRows) * (grid->cellSize.y + grid->spacing.y);
    window->SetHeight(std::min(height, GetRect().Size().y - 2 * kMargin));
}

void MemberPicker::SetCursor(const Handle<Node>& icon) {
    goCursor_->SetActive(true);
    PlaceCursor(goCursor_, icon);
    goCursor_->SetAsFirstSibling();
}

// A later pick replaces the earlier one, up to the closing.
void MemberPicker::Pick(const Handle<Node>& icon, const OrsolResponse::UserChara& member) {
    selectCharaId_ = member.charaId;
    GetButton(ButtonType::OK)->SetInteractable(true);
    SetCursor(icon);
    confirmText->text = Format("「{0}」でよろしいですか？", member.name);
}

void MemberPicker::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("confirmText", confirmText);
    f("grid", grid);
    f("goCursor", goCursor_);
}

Handle<CharaSelectWindow> CharaSelectWindow::CreateWindow(const RefList<OrsolResponse::UserChara>& charaList,
                                                          std::string title, std::string messageText,
                                                          std::string confirmText, bool ignorePossessionFlag) {
    const auto dialog = LoadTemplate<CharaSelectWindow>("Prefabs/UI/Dialog/CharaSelectWindow");
    dialog->CreateButtons();
    // Replaces the title from `CreateButtons`, so it has to come later.
    dialog->SetTitle(std::move(title));
    dialog->messageText_->text = std::move(messageText);
    // Stands only until the first pick, which writes its question here.
    dialog->confirmText->text = std::move(confirmText);
    dialog->CreateCharaIcons(charaList, ignorePossessionFlag);
    return dialog;
}

void CharaSelectWindow::Bind(Fields& f) {
    MemberPicker::Bind(f);
    f("messageText", messageText_);
}

Handle<CharaQuestSelectWindow> CharaQuestSelectWindow::CreateWindow() {
    const auto dialog = LoadTemplate<CharaQuestSelectWindow>("Prefabs/CharaQuestSelectWindow");
    // Adds no icons, so OK stays locked until some are added and one is picked.
    dialog->CreateButtons();
    return dialog;
}

}  // namespace Orsol::UI

Handle<MemberSelectWindow> MemberSelectWindow::CreateWindow() {
    const auto dialog = LoadTemplate<MemberSelectWindow>("Prefabs/UI/Window/MemberSelectWindow");
    dialog->CreateList();
    return dialog;
}

void MemberSelectWindow::CreateList() {
    CreateButtons();
    for (const auto& member : GameData::userCharaList) {
        const auto icon = engine::Instantiate<StoryMemberIcon>(StoryMemberIcon::kTemplate, grid->GetNode());
        icon->SetData(member->charaId, member->possessionFlag);
        // Here every icon gets a handler; `OnTapMemberIcon` sorts out the members that cannot be
        // picked.
        icon->tapAction = {this, &MemberSelectWindow::OnTapMemberIcon};
    }
    SetWindowHeight(GameData::userCharaList.size());
}

void MemberSelectWindow::OnTapMemberIcon(Handle<Node> icon, int memberId) {
    const auto member = CharaUtil::GetUserChara(memberId);
    // An unknown member, or one with a `possessionFlag` of 0, leaves the choice as it was and
    // makes no sound.
    if (!member || member->possessionFlag == 0) return;
    Pick(icon, *member);
    PlayOk();
}
