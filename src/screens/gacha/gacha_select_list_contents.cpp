/*
 * Fills the paged list of gacha groups, one plate to a page, and opens the play history.
 * CreateContents stores the catalogue in `gachas` before filling the pages, because the plates
 * look up their badge and period in it. Each plate keeps its group and hands it to the callback
 * that the list has given it, so `onPlateTapped` must be set on the list before CreateContents
 * runs.
 */
#include "screens/gacha/gacha_select_list_contents.h"

#include "app/asset_pack_resources.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/gacha/gacha_text_windows.h"

ENGINE_COMPONENT(GachaSelectPlate);
ENGINE_COMPONENT(GachaSelectListContents);

void GachaSelectPlate::Bind(Fields& f) {
    f("banner", banner_);
    f("description", description_);
    f("period", period_);
    f("bonusBadge", bonusBadge_);
    f.Handler("OnClickPlate", this, &GachaSelectPlate::OnClickPlate);
}

void GachaSelectPlate::SetData(GachaCatalog::Group group, const GachaCatalog::Gachas& gachas) {
    lotGroup_ = std::move(group);
    AssetPackResources::GetBanner(AssetPackResources::BannerType::GachaGroup, lotGroup_->id, banner_);
    description_->text = lotGroup_->description;
    bonusBadge_->Show(GachaCatalog::BestBadgeIndex(*lotGroup_, gachas));

    // The period comes from the last id that the catalogue still knows: for lots 5, 6 and 7 with 7
    // missing, it is that of 6. When none is found, `last` stays null.
    GachaCatalog::Gacha last;
    for (const int gachaId : lotGroup_->lotIds)
        if (const auto gacha = GachaCatalog::FindGacha(gachas, gachaId)) last = gacha;
    period_->Show(last);
}

void GachaSelectListContents::Bind(Fields& f) {
    GachaContentsBase::Bind(f);
    f.Handler("OnClickGachaHistory", this, &GachaSelectListContents::ShowGachaHistory);
}

void GachaSelectListContents::CreateContents(RefList<OrsolResponse::LotGroup> groups, int groupId,
                                             GachaCatalog::Gachas lotParamDictionary) {
    gachas = std::move(lotParamDictionary);
    pages->FillWith<GachaSelectPlate>(this, [this, groups](GachaSelectPlate& plate, int index) {
        plate.SetData(groups[index], gachas);
        plate.onPlateTapped = onPlateTapped;
    });
    pages->ShowAt(groups, [=](const auto& group) { return group->id == groupId; });
}

Routine GachaSelectListContents::ShowGachaHistory() {
    PlayOk();
    const Reply reply = co_await Request(NetworkAPI::GetGachaHistory);
    // A failed request ends here, before any popup has been created.
    if (!reply) co_return;
    const auto popup = GachaHistoryWindow::CreateWindow();
    popup->SetData(reply->lotHistory);
    popup->Show();
}
