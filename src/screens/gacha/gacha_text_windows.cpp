/*
 * Turns lottery records into lines of text for two popups: the rates and contents of a gacha, and
 * the past plays. Describe builds one long string for the first, while the second gets a
 * HistoryTexts row for each play. Both sorts of costume line share GetRarityText, so their columns
 * line up alike. The creators only load a popup and give it a close button; the caller sets the
 * data and then shows it.
 */
#include "screens/gacha/gacha_text_windows.h"

#include "data/const.h"
#include "data/records/player.h"

using Orsol::UI::ButtonArgment;

ENGINE_COMPONENT(GachaContentsWindow);
ENGINE_COMPONENT(HistoryTexts);
ENGINE_COMPONENT(GachaHistoryWindow);

namespace {

/// The short words end in a tab, which lines the next column up.
std::string GetRarityText(int rarity) {
    // Rarities count from 1, so 0 and anything beyond the table give an empty text instead of
    // reading outside it.
    if (rarity < 1 || rarity >= std::ssize(Const::RarityNames)) return "";
    const std::string name = Const::RarityNames[rarity];
    return name.size() == 1 ? name + "\t" : name;
}

std::string GetElementText(int element) {
    static constexpr std::array kWords{"（火）", "（水）", "（土）", "（風）", "（光）", "（闇）"};
    // Element ids also count from 1: id 1 takes the first word and id 6 the last. Other ids add
    // nothing to the line.
    return element >= 1 && element <= std::ssize(kWords) ? kWords[element - 1] : "";
}

}  // namespace

Handle<GachaContentsWindow> GachaContentsWindow::CreateWindow() {
    const auto popup = LoadTemplate<GachaContentsWindow>("Prefabs/GachaContentsWindow");
    popup->Create("", {ButtonArgment::Close()});
    return popup;
}

std::string GachaContentsWindow::Describe(const OrsolResponse::LotContents& contents) {
    std::string text = "◆レアリティ別　提供割合\n";
    for (const auto& line : contents.rarityText) text += line + "\n";
    text +=
        "◆注意事項\n"
        "・確率は小数点第３位で四捨五入しているため、合算が100%にならない事があります\n"
        "・獲得できる戦衣は重複する場合があります\n"
        "・各レアリティ内の戦衣の提供割合は一律ではありません\n";

    auto costumes = contents.lotContentsCostumeList.Items();
    text += Format("◆獲得可能な戦衣一覧(全 {0}種類)\n", costumes.size());
    // Highest rarity first. The headings below rely on equal rarities standing together, and the
    // stable sort keeps the order of the record within each rarity.
    std::ranges::stable_sort(costumes, std::greater(), [](const auto& costume) { return costume->rarity; });
    int heading = 0;
    for (const auto& costume : costumes) {
        const std::string rarity = GetRarityText(costume->rarity);
        // The exchange stores the new rarity and returns the one before it, so a heading appears
        // only where the rarity changes. Rarities 4, 4, 3 give headings before the first and the
        // third costume.
        if (std::exchange(heading, costume->rarity) != costume->rarity) text += Format("\n◆{0}\n", rarity);
        text += Format("{0}\t【{1}】 {2}{3}\n", rarity, costume->name, costume->charaName,
                       GetElementText(costume->elementId));
    }
    return text;
}

void GachaContentsWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("ContentsText", contentsText_);
}

// Meant for one call on a fresh row: the lines are appended to the text that is there, and the
// heights grow from their present values.
void HistoryTexts::SetData(const OrsolResponse::LotHistory& play) {
    gachaName_->text = Format("◆{0}", play.lotName);
    receiveDateTime_->text = play.time;
    std::string& lines = getCostumeText_->text;
    for (const auto& costume : play.lotHistoryCostumeList)
        lines += Format("{0}\t【{1}】\t{2}\n", GetRarityText(costume->rarity), costume->name, costume->charaName);
    for (const auto& item : play.lotHistoryItemList) lines += Format("{0}×{1}\n", item->name, item->count);
    // Drops the last line break, which would otherwise add an empty line that the height below
    // does not count.
    if (!lines.empty()) lines.pop_back();

    // The layout gives the text the height of one line.
    auto& textRect = getCostumeText_->GetRect();
    const int lineCount = play.lotHistoryCostumeList.size() + play.lotHistoryItemList.size();
    const float height = textRect.Size().y * static_cast<float>(lineCount);
    textRect.SetHeight(height);
    GetRect().SetHeight(GetRect().Size().y + height);
}

void HistoryTexts::Bind(Fields& f) {
    f("gachaName", gachaName_);
    f("receiveDateTime", receiveDateTime_);
    f("getCostumeText", getCostumeText_);
}

Handle<GachaHistoryWindow> GachaHistoryWindow::CreateWindow() {
    const auto popup = LoadTemplate<GachaHistoryWindow>("Prefabs/GachaHistoryWindow");
    popup->Create("", {ButtonArgment::Close()});
    return popup;
}

void GachaHistoryWindow::SetData(const RefList<OrsolResponse::LotHistory>& gachaHistory) {
    for (const auto& play : gachaHistory)
        engine::Instantiate<HistoryTexts>("Prefabs/HistoryTexts", rectTransformGroup_)->SetData(*play);
    // The notice stands in for the rows, so it shows only when there are none.
    goNoContentText_->SetActive(gachaHistory.empty());
}

void GachaHistoryWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("rectTransformGroup", rectTransformGroup_);
    f("goNoContentText", goNoContentText_);
}
