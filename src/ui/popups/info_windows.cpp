/*
 * Makes the notices for new costumes, badge slots, missions and stories, and a separate list of
 * bonus options. Each notice creator words its own message and picks its button, then leaves
 * loading and filling to one shared helper. The two costume notices go on to shift the message and
 * put an icon in the space; the others keep the message where the layout has it.
 */
#include "ui/popups/info_windows.h"

#include "ui/costume/costume_icon.h"

using namespace Orsol::UI;
using Notice = GetItemWindow::Notice;

ENGINE_COMPONENT(GetItemWindow);
ENGINE_COMPONENT(OptionInfoDialog);

void GetItemWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("iconPlace", iconPlace_);
    f("messageText", messageText_);
}

Notice GetItemWindow::CreateNotice(const std::string& title, const std::string& message, const ButtonArgment& button) {
    const auto notice = LoadTemplate<GetItemWindow>("Prefabs/UI/Window/GetItemWindow");
    notice->messageText_->text = message;
    notice->Create(title, {button});
    return notice;
}

// Sets the left edge of the message to the right edge of the icon place and keeps its other three
// edges. If the icon place ends at 130, the message starts at 130. This counts on the layout
// measuring both offsets from the same edge. A repeated call changes nothing more.
Handle<Node> GetItemWindow::MakeRoomForIcon() {
    iconPlace_->SetActive(true);
    auto& message = messageText_->GetRect();
    message.SetOffsets({iconPlace_->GetRect().OffsetMax().x, message.OffsetMin().y}, message.OffsetMax());
    return iconPlace_;
}

Notice GetItemWindow::CreateNewCostumeDialog(Ref<OrsolResponse::UserChara> chara,
                                             Ref<OrsolResponse::UserCostume> costume, Action okAction) {
    // The color tag is markup, so the text component has to have rich text on for the last line to
    // turn lime.
    const auto message = Format("【{0}】\n{1}\n<color=lime>（＋コスチューム追加）</color>", chara->name, costume->name);
    const auto notice = CreateNotice("新戦衣獲得", message, ButtonArgment::Ok(okAction));
    // The icon goes in last, since its parent node is switched on only by MakeRoomForIcon.
    CostumeIconA::GetCostumeIcon(chara, costume, notice->MakeRoomForIcon());
    return notice;
}

Notice GetItemWindow::CreateNewModelCostumeDialog(const std::string& charaName, const std::string& costumeName,
                                                  int iconId, Action okAction) {
    const auto message = Format("【{0}】\n{1}\n<color=lime>（コスチュームのみ）</color>", charaName, costumeName);
    const auto notice = CreateNotice("新コスチューム獲得", message, ButtonArgment::Ok(okAction));
    // The caller passes names and an icon id but no records, so the picture is requested by that
    // id alone.
    ModelCostumeIcon::GetCostumeIcon(0, nullptr, iconId, notice->MakeRoomForIcon());
    return notice;
}

Notice GetItemWindow::CreateNewBadgeBoxDialog(const std::string& charaName, Action okAction) {
    return CreateNotice("バッジ枠解放", Format("【{0}】\nバッジ枠が新たに解放されました", charaName),
                        ButtonArgment::Ok(okAction));
}

// The Close button carries no action and counts as Cancel, so a caller who has to react must wait
// for the popup to close and not look for an OK.
Notice GetItemWindow::CreateNewCharaQuestDialog(const std::string& questName) {
    return CreateNotice("メンバーミッション追加",
                        Format("新しいメンバーミッション\n【{0}】\nが追加されました！", questName),
                        ButtonArgment::Close());
}

Notice GetItemWindow::CreateNewCharaScenarioDialog(const std::string& scenarioName) {
    return CreateNotice("メンバーストーリー追加",
                        Format("新しいストーリー\n【{0}】\nがアルバムに追加されました！", scenarioName),
                        ButtonArgment::Close());
}

Handle<OptionInfoDialog> OptionInfoDialog::CreateDialog(const std::vector<std::string>& optionList) {
    const auto popup = LoadTemplate<OptionInfoDialog>("Prefabs/OptionInfoDialog");
    // Options are added to whatever text the layout already holds, each followed by a line break,
    // the last one included. An empty list leaves the layout's text as it is.
    for (const auto& option : optionList) popup->optionText_->text += option + "\n";
    popup->Create("ボーナスオプションリスト", {ButtonArgment::Close()});
    return popup;
}

void OptionInfoDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("optionText", optionText_);
}
