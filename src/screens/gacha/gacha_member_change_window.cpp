/*
 * Lets the player pick a member of a group and reports the pick as a page number. `CreateWindow`
 * wires the OK button, `CreateList` fills the grid, each tap overwrites the stored page, and OK
 * hands on whatever page is stored then.
 */
#include "screens/gacha/gacha_member_change_window.h"

#include "data/chara_util.h"
#include "screens/gacha/gacha_contents_base.h"

ENGINE_COMPONENT(GachaMemberChangeWindow);

Handle<GachaMemberChangeWindow> GachaMemberChangeWindow::CreateWindow() {
    const auto popup = LoadTemplate<GachaMemberChangeWindow>("Prefabs/GachaMemberChangeWindow");
    popup->CreateButtons({popup.Get(), &GachaMemberChangeWindow::OnClickOkButton});
    return popup;
}

void GachaMemberChangeWindow::CreateList(const OrsolResponse::LotGroup& gachaGroup, int pageIndex,
                                         const GachaCatalog::Gachas& gachas) {
    // Preset, so that OK without a tap reports the page passed in.
    selectedPageIndex_ = pageIndex;
    // Members and lots are matched by position, so the shorter list sets the end: 5 members with 4
    // lots give pages 0 to 3.
    const int count = std::min(gachaGroup.charaIds.size(), gachaGroup.lotIds.size());
    for (int page = 0; page < count; ++page) {
        const auto gacha = GachaCatalog::FindGacha(gachas, gachaGroup.lotIds[page]);
        const bool hasBadge = gacha && !GachaContentsBase::IsBox(*gacha) && GachaCatalog::HasLimitedDraws(*gacha);
        const auto icon = CharaIcon::Create(grid->GetNode());
        icon->SetData(gachaGroup.charaIds[page], false, hasBadge);
        icon->onTapped = {this, [this, page](Handle<CharaIcon> tapped) { OnTapIcon(tapped, page); }};
    }
    SetWindowHeight(count);
}

void GachaMemberChangeWindow::OnTapIcon(const Handle<CharaIcon>& icon, int pageIndex) {
    selectedPageIndex_ = pageIndex;
    const auto member = CharaUtil::GetUserChara(icon->CharaId());
    // When the lookup finds no member only the cursor moves. The page is already stored, so OK
    // still reports it.
    if (!member) return SetCursor(icon->GetNode());
    Pick(icon->GetNode(), *member);
    confirmText->text = Format("「{0}」のガチャでよろしいですか？", member->name);
}
