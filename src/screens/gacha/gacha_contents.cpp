/*
 * Shows one gacha group, a page for each gacha, and starts draws and detail popups from it.
 * CreateContents stores the group and the records and shows a page; SetListItemData then makes
 * that page's gacha the current one and refreshes the texts and buttons. The handlers work on this
 * current gacha, so a page has to be shown before they run. A play button hands its own offer back
 * through a callback, and stale data is reported through onOutOfDate.
 */
#include "screens/gacha/gacha_contents.h"

#include "app/asset_pack_resources.h"
#include "data/records/quest.h"
#include "data/screen_arguments.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/gacha/box_gacha_detail_window.h"
#include "screens/gacha/gacha_member_change_window.h"
#include "screens/gacha/gacha_text_windows.h"
#include "ui/navigation/scene_links.h"

ENGINE_COMPONENT(PlayGachaButton);
ENGINE_COMPONENT(GachaContents);

namespace {

using R = OrsolResponse;

/// Absent when the gacha cannot be paid that way.
Ref<R::LotCost> CostOf(const R::LotParamDictionaryValue& gacha, GachaCostType type) {
    // The dictionary is keyed by the number of the cost type, written as text.
    const auto* cost = gacha.lotResourcesDictionary.Find(std::to_string(int(type)));
    return cost ? *cost : nullptr;
}

}  // namespace

void PlayGachaButton::Bind(Fields& f) {
    f("badge", badge_);
    f("gachaCountText", gachaCountText_);
    f("CostText", costText_);
    f.Optional("playSpriteSwap", playSpriteSwap_);
    f.Handler("OnClickPlayGachaButton", this, &PlayGachaButton::OnClickPlayGachaButton);
}

void PlayGachaButton::SetData(GachaOffer offer, const Ref<R::LotCondition>& condition) {
    offer_ = std::move(offer);
    // A used-up option hides its button. The rest is still filled, so the condition must be
    // present either way.
    SetActive(!GachaCatalog::IsUsedUp(*condition));
    badge_->Show(GachaUtil::GetBonusBadgeIndex(condition));
    gachaCountText_->text = std::to_string(offer_.playCount);
    costText_->text = GetCostText();
    if (playSpriteSwap_) playSpriteSwap_->SetSwapped(GachaCostType(offer_.use) == GachaCostType::PaidGem);
}

std::string PlayGachaButton::GetCostText() const {
    using enum GachaCostType;
    // Tested before the unit is chosen, so a free draw never shows a price.
    if (offer_.IsFree()) return "無料";
    const auto type = GachaCostType(offer_.use);
    // A type that is not listed here gets no unit, just the number.
    const char* unit = offer_.IsPaidInGems()                   ? "ジェム"
                       : type == FriendPoint || type == Ticket ? "枚"
                       : type == Gold                          ? "ゴールド"
                                                               : "";
    return Format("{0}<size=20>{1}</size>", offer_.useCount, unit);
}

void PlayGachaButton::OnClickPlayGachaButton() {
    PlayOk();
    onClickPlayGacha(offer_);
}

void GachaContents::Bind(Fields& f) {
    GachaContentsBase::Bind(f);
    f("gachaPanel", gachaPanel_);
    f("period", period_);
    f("gachaNameText", gachaNameText_);
    f("costText", costText_);
    f("possessionCostText", possessionCostText_);
    f("currentBoxText", currentBoxText_);
    f("remainTreasureText", remainTreasureText_);
    f("detailButton", detailButton_);
    f("boxDetailButton", boxDetailButton_);
    f("memberChangeButton", memberChangeButton_);
    f("pageControl", pageControl_);
    f("goBoxContents", goBoxContents_);
    f("goEventQuestButton", goEventQuestButton_);
    f("boxWays", boxWays_);
    f("paidWays", paidWays_);
    f("usualWays", usualWays_);
    f.Handler("OnClickMemberChange", this, &GachaContents::OnClickMemberChange);
    f.Handler("OnClickEventQuestButton", this, &GachaContents::OnClickEventQuestButton);
    f.Handler("OnClickDetailButton", this, &GachaContents::OnClickDetailButton);
    f.Handler("OnClickBoxDetailButton", this, &GachaContents::OnClickBoxDetailButton);
}

void GachaContents::CreateContents(GachaCatalog::Group group, GachaCatalog::Gachas gachaParamDict, int page) {
    gachaGroup_ = std::move(group);
    gachas = std::move(gachaParamDict);
    memberChangeButton_->SetActive(!gachaGroup_->charaIds.empty());
    pageControl_->SetActive(gachaGroup_->lotIds.size() > 1);
    // The page callback reads the group and the records, so all three have to be set before
    // pages->Show.
    pages->onPageShown = {this, &GachaContents::SetListItemData};
    pages->Show(gachaGroup_->lotIds.size(), page);
}

void GachaContents::SetListItemData(int pageIndex) {
    // Reads the request and clears it in one step, so the box popup opens for one page only and
    // not again when the player turns to the next. It is cleared even if the gacha turns out to be
    // unknown.
    const bool wantsBoxDetail = std::exchange(GachaTopArgments::isShowBoxDetail, false);
    const int gachaId = gachaGroup_->lotIds[pageIndex];
    const auto gacha = GachaCatalog::FindGacha(gachas, gachaId);
    // An id without a record leaves the previous gacha current. The id and the record are set
    // together below, so they always belong to the same gacha.
    if (!gacha) return;
    GachaTopArgments::gachaId = gachaId_ = gachaId;
    gacha_ = gacha;

    AssetPackResources::GetBanner(AssetPackResources::BannerType::GachaInfo, gacha->bannerId, gachaPanel_);
    gachaNameText_->text = gacha->name;
    period_->Show(gacha);
    SetPlayButtons(*gacha);
    SetBoxData(*gacha);
    SetCostText(*gacha);
    SetDetailButtonActive(*gacha);
    onChangeGacha(gacha);
    if (wantsBoxDetail) StartRoutine(GetLotContents(true));
}

// Collects the ways to pay first and then fills the three button lists. A box gacha puts them all
// under box; otherwise paid gems get a list of their own and the rest are usual. The lists left
// empty are shown with size 0, so buttons of the previous gacha do not remain.
void GachaContents::SetPlayButtons(const Gacha& gacha) {
    constexpr int kNoCap = 0, kMultipleCap = 10, kSingleCap = 1;
    struct Way {
        GachaOffer offer;
        Ref<R::LotCondition> option;
    };
    std::vector<Way> box, paid, usual;
    for (const auto& [costType, cost] : gacha.lotResourcesDictionary) {
        const int use = engine::ParseInt(costType).value_or(0);
        auto& ways = IsBox(gacha) ? box : GachaCostType(use) == GachaCostType::PaidGem ? paid : usual;
        for (const auto& [key, option] : cost->lotConditionDictionary) {
            const auto offerOf = [&](int cap) { return GachaOffer::Of(use, *cost, key, cap); };
            const GachaOffer offer = offerOf(kNoCap);
            // A variable offer of a box gacha gets three buttons in this order: capped at 1,
            // capped at 10, and without a cap. Other offers get just the last.
            if (IsBox(gacha) && offer.IsVariable())
                for (const int cap : {kSingleCap, kMultipleCap}) ways.push_back({offerOf(cap), option});
            ways.push_back({offer, option});
        }
    }
    for (const auto& [buttons, ways] : {std::pair{boxWays_, box}, {paidWays_, paid}, {usualWays_, usual}}) {
        // The ways are copied into the filler, because the vectors end with this method while the
        // list may ask for buttons later.
        buttons->FillWith<PlayGachaButton>(this, [this, ways](PlayGachaButton& button, int index) {
            button.onClickPlayGacha = {this, &GachaContents::OnClickPlayGachaButton};
            button.SetData(ways[index].offer, ways[index].option);
        });
        buttons->Show(static_cast<int>(ways.size()));
    }
}

void GachaContents::SetBoxData(const Gacha& gacha) {
    goBoxContents_->SetActive(IsBox(gacha));
    currentBoxText_->text = Format("現在のBOX：{0}/{1}", gacha.boxNo, gacha.maxBoxNo);
    // What is left is the maximum less the plays so far: 30 played of 100 reads 70/100.
    remainTreasureText_->text =
        Format("残り報酬：{0}/{1}", gacha.boxMaxPlayCount - gacha.boxPlayCount, gacha.boxMaxPlayCount);
    boxDetailButton_->SetActive(IsBox(gacha));
    // A questId below 1 means that there is no quest to go to.
    goEventQuestButton_->SetActive(IsBox(gacha) && gacha.questId >= 1);
}

// The header shows gold and gems.
void GachaContents::SetCostText(const Gacha& gacha) {
    // Tickets win when both are accepted. When neither is, the cost below is absent and the parent
    // node of the amount is hidden.
    const auto type = CostOf(gacha, GachaCostType::Ticket) ? GachaCostType::Ticket : GachaCostType::FriendPoint;
    const auto cost = CostOf(gacha, type);
    possessionCostText_->GetNode().Parent()->SetActive(static_cast<bool>(cost));
    if (!cost) return;
    costText_->text = type == GachaCostType::Ticket ? cost->ticketName : "所持トモダチメダル";
    possessionCostText_->text =
        Format("{0}<size=12>枚</size>", GachaUtil::GetPossessionResourceCount(int(type), cost->ticketId));
}

void GachaContents::SetDetailButtonActive(const Gacha& gacha) {
    using enum GachaCostType;
    // Needs a gem price, free or paid; a box gacha has its own detail button instead.
    detailButton_->SetActive(!IsBox(gacha) && (CostOf(gacha, FreeGem) || CostOf(gacha, PaidGem)));
}

// Copies the id when the action is made, so a report that arrives after the player has turned the
// page still names the gacha it was about. It keeps the owner of onOutOfDate as its own.
Action GachaContents::Reload() const {
    return {onOutOfDate.GetOwner(), [report = onOutOfDate, gachaId = gachaId_] { report(gachaId); }};
}

void GachaContents::OnClickPlayGachaButton(GachaOffer offer) {
    StartRoutine(PlayGacha(gachaId_, gacha_->name, std::move(offer), Reload()));
}

void GachaContents::OnClickMemberChange() {
    PlayOk();
    const auto picker = GachaMemberChangeWindow::CreateWindow();
    picker->CreateList(*gachaGroup_, pages->Page(), gachas);
    picker->memberSelectAction = {this, &GachaContents::SetGachaPage};
    picker->Show();
}

void GachaContents::OnClickEventQuestButton() {
    PushWithOk(Kp::SceneID::EVENTQUEST);
    QuestArgments::Init();
    // A fresh record in which only the id is filled in, so its other fields hold their defaults.
    QuestArgments::selectQuestData = MakeRef<R::Quest>();
    QuestArgments::selectQuestData->questId = gacha_->questId;
    QuestArgments::questType = Const::QuestType::Event;
}

// Not a coroutine itself: the sound plays at once, and the routine of GetLotContents is handed on
// to the caller.
Routine GachaContents::OnClickDetailButton() {
    PlayOk();
    return GetLotContents(false);
}

Routine GachaContents::OnClickBoxDetailButton() {
    PlayOk();
    return GetLotContents(true);
}

// One request serves both popups, and `isBox` decides which part of the reply is read.
Routine GachaContents::GetLotContents(bool isBox) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetGachaContents(gachaId_, done); });
    if (!reply) {
        // A failure is reported as stale data, so that the owner can react, unless a scene change
        // is already under way.
        if (!SceneControlHelper::IsLoading()) Reload()();
        co_return;
    }
    if (isBox) {
        const auto popup = BoxGachaDetailWindow::CreateWindow();
        popup->SetData(reply->boxLotContents, gachaId_);
        // The box can change while the popup stays open, so the popup reports it through the same
        // action as a failed request.
        popup->onBoxChanged = Reload();
        popup->Show();
    } else {
        const auto popup = GachaContentsWindow::CreateWindow();
        popup->SetData(*reply->lotContents);
        popup->Show();
    }
}
