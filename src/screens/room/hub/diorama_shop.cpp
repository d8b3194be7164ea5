/*
 * Sells room items for medals, singly or as the rest of a bundle. The tab, the open bundle, the
 * chosen character and the pose/face switch are kept as state; the click handlers change them and
 * call UpdateCurrentContents, which works out the matching offers and redraws. Both kinds of
 * purchase go through BuyDioramaItems, which asks, sends the request, fetches the shop again and
 * redraws the same page. The shop's data has to be loaded before anything can be drawn, so the
 * first tab is opened only after the fetch has succeeded.
 */
#include "screens/room/hub/diorama_shop.h"

#include "app/asset_pack_resources.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/header_ui.h"
#include "ui/popups/story_member_change_window.h"
#include "ui/widgets/paged_list.h"
#include "ui/widgets/tab_bar.h"

using orsol::SoundHelper;

ENGINE_COMPONENT(DioramaShop);

namespace {

bool IsForSale(const RoomOffer& offer) { return offer->isPurchased == 0; }

// Moves bought offers to the end and otherwise keeps the order: with A and C bought, A B C D
// becomes B D A C.
void PutBoughtLast(RefList<OrsolResponse::DioramaShopIndividualItem> offers) {
    if (offers) std::ranges::stable_partition(offers.Edit(), IsForSale);
}

}  // namespace

void DioramaShop::Bind(Fields& f) {
    f("menuButtons", menuButtons_);
    f("bundleContents", bundleContents_);
    f("individualContents", individualContents_);
    f("medalCountText", medalCountText_);
    f("poseFaceSwitchButtonLabel", poseFaceSwitchButtonLabel_);
    f("bundleBanner", banner_);
    f("gobulkBuyingButton", gobulkBuyingButton_);
    f("goPoseFaceSwitchButton", goPoseFaceSwitchButton_);
    f("goMemeberSwitchButton", goMemeberSwitchButton_);
    f.Handler("OnClickTab", this, &DioramaShop::OnClickTab);
    f.Handler("OnClickFaceAndPoseTabButton", this, &DioramaShop::OnClickFaceAndPoseTabButton);
    f.Handler("OnClickPoseFaceSwitchButton", this, &DioramaShop::OnClickPoseFaceSwitchButton);
    f.Handler("OnClickBulkBuyingButton", this, &DioramaShop::OnClickBulkBuyingButton);
}

void DioramaShop::OnStart() {
    HeaderUI::GetComponent()->onClickBackButton = {this, &DioramaShop::OnClickBackButton};
    bundleContents_->FillWith<DioramaShopBundleItemPanel>(this, [this](auto& panel, int index) {
        panel.onClick = {this, &DioramaShop::OnClickBundleDetailsButton};
        panel.SetData(dioramaShopData_->bundle[index]);
    });
    individualContents_->FillWith<DioramaShopIndividualItemPanel>(this, [this](auto& panel, int index) {
        panel.onClick = {this, &DioramaShop::OnClickSeparateBuyingButton};
        panel.SetData(shown_[index]);
    });
    StartRoutine(Open());
}

Routine DioramaShop::Open() {
    const bool loaded = co_await GetDioramaShop();
    if (!loaded) co_return;
    // With no bundles on sale, the shop opens on the poses and faces of character 1 directly,
    // without asking the player to pick a member.
    dioramaShopData_->bundle.empty() ? ActivePoseAndFaceTab(1) : OnClickTab(Group::Bundle);
}

Task<bool> DioramaShop::GetDioramaShop() {
    const Reply reply = co_await Request(NetworkAPI::GetDioramaShop);
    // On failure the data from the last successful fetch stays in place, which the purchase
    // routine counts on.
    if (!reply) co_return false;
    dioramaShopData_ = reply->dioramaShop;
    PutBoughtLast(dioramaShopData_->individual);
    co_return true;
}

Routine DioramaShop::BuyDioramaItems(Handle<RoomPurchaseDialog> question, Offers offers) {
    const Orsol::UI::DialogResult answer = co_await question->ShowAndWait();
    if (!answer.IsPositive()) co_return;

    std::vector<int> ids;
    for (const auto& offer : offers) ids.push_back(offer->id);
    // Lives until the routine ends, so the loading display also covers the second fetch of the
    // shop.
    NowLoading::Guard loading;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BuyDioramaItems(ids, done); });
    if (!reply) co_return;
    GameData::userDioramaStareNo = reply->userDioramastareNo;
    // This stands if the shop cannot be fetched again.
    for (const auto& offer : offers) {
        // Records the purchase in the data at hand: with 500 medals, offers at 120 and 80 leave
        // 300. A successful fetch then replaces these figures with the server's.
        offer->isPurchased = 1;
        dioramaShopData_->medals -= offer->requireMedals;
    }
    co_await GetDioramaShop();
    // From now on the open bundle keeps its own order, so that what was just bought does not jump
    // to the end under the player's eyes.
    bundleIsFresh_ = false;
    UpdateCurrentContents(individualContents_->Page());
}

DioramaShop::Offers DioramaShop::CurrentOffers() const {
    const Offers all = dioramaShopData_->individual;
    // Needs an open bundle, as selectedBundle_ is dereferenced here; UpdateCurrentContents returns
    // early when there is none. The bundle holds only ids, which are looked up in the current
    // list, so a bundle opened before a new fetch still shows the new purchase marks. An id
    // without an offer is skipped.
    if (group_ == Group::Bundle) {
        Offers offers = kEmptyList;
        for (const int id : selectedBundle_->ids)
            if (const auto offer = all.Find([id](const auto& other) { return other->id == id; }))
                offers.push_back(offer);
        if (bundleIsFresh_) PutBoughtLast(offers);
        return offers;
    }
    return all.Where([this](const RoomOffer& offer) {
        using Category = Const::DioramaItemCategory;
        const auto category = Category(offer->category);
        if (group_ == Group::Room) return category == Category::Room;
        if (group_ == Group::Unique) return category == Category::Unique || category == Category::Object;
        // The switch works by exclusion: poses pass unless it is set to faces, and faces pass
        // unless it is set to poses, so the setting for everything lets both through.
        return offer->charaId == selectedCharaId_ &&
               ((category == Category::Pose && poseFaceSwitchType_ != PoseFaceSwitchType::Face) ||
                (category == Category::Face && poseFaceSwitchType_ != PoseFaceSwitchType::Pose));
    });
}

void DioramaShop::UpdateCurrentContents(int page) {
    // The bundle tab has two levels: the list of bundles, and the contents of one once it is
    // opened. The second level shares its list with the other tabs.
    const bool listsBundles = group_ == Group::Bundle && !selectedBundle_;
    menuButtons_->Select(int(group_));
    medalCountText_->text = Format(Const::GoldTextFormat, dioramaShopData_->medals);
    bundleContents_->SetActive(listsBundles);
    individualContents_->SetActive(!listsBundles);
    if (listsBundles) return bundleContents_->Show(dioramaShopData_->bundle.size());

    shown_ = CurrentOffers();
    // Turns the page into the index of its first offer: page 2 with 6 offers to a page starts at
    // 12.
    individualContents_->Show(shown_.size(), page * individualContents_->PageSize());
    goPoseFaceSwitchButton_->SetActive(group_ == Group::FaceAndPose);
    goMemeberSwitchButton_->SetActive(group_ == Group::FaceAndPose);
    // Bulk buying is offered only inside a bundle that still has something to buy, so its handler
    // does not start from an empty purchase.
    gobulkBuyingButton_->SetActive(selectedBundle_ && std::ranges::any_of(shown_, IsForSale));
    // Without the clearing branch, the banner of the bundle opened before would stay on other tabs
    // and on bundles that have none.
    if (selectedBundle_ && !selectedBundle_->banner.empty())
        AssetPackResources::GetBanner(selectedBundle_->banner, banner_);
    else
        PictureSlot::Clear(banner_);
}

void DioramaShop::ShowGroup(Group group) {
    group_ = group;
    // Leaving the bundle here means that selectedBundle_ is set only while the bundle tab is
    // showing one, which the drawing code and the back button both use as their test.
    selectedBundle_ = nullptr;
    UpdateCurrentContents();
}

void DioramaShop::ActivePoseAndFaceTab(int charaId) {
    // Set before ShowGroup, which filters the offers by this character at once.
    selectedCharaId_ = charaId;
    ShowGroup(Group::FaceAndPose);
}

void DioramaShop::OnClickTab(Group group) {
    if (!dioramaShopData_) return;
    // Poses and faces need a character first, so the current tab stays until the picker's callback
    // switches it. The return also comes before PlayOk, since that handler plays the sound itself.
    if (group == Group::FaceAndPose) return OnClickFaceAndPoseTabButton();
    PlayOk();
    ShowGroup(group);
}

void DioramaShop::OnClickFaceAndPoseTabButton() {
    PlayOk();
    const auto picker = StoryMemberChangeWindow::CreateWindow();
    picker->CreateList();
    picker->SetTitle("メンバー選択");
    ShowThen(picker, {this, [this, picker] { ActivePoseAndFaceTab(picker->SelectCharaId()); }});
}

void DioramaShop::OnClickBundleDetailsButton(RoomBundle bundle) {
    selectedBundle_ = bundle;
    // A newly opened bundle lists its bought items last, until a purchase is made in it.
    bundleIsFresh_ = true;
    UpdateCurrentContents();
}

void DioramaShop::OnClickPoseFaceSwitchButton() {
    static constexpr std::array kLabels{"全部", "ポーズ", "表情"};
    // Steps through the three settings and wraps round, as (2 + 1) % 3 is 0. The labels must keep
    // the order of the enum's values.
    poseFaceSwitchType_ = PoseFaceSwitchType((int(poseFaceSwitchType_) + 1) % std::ssize(kLabels));
    poseFaceSwitchButtonLabel_->text = kLabels.at(int(poseFaceSwitchType_));
    UpdateCurrentContents();
}

void DioramaShop::OnClickSeparateBuyingButton(RoomOffer offer) {
    const auto question = ConfirmDioramaSeparatelyBuyingDialog::CreateDialog(
        offer->name, offer->icon, UseFlagOf(offer).value_or(0), offer->requireMedals, dioramaShopData_->medals);
    StartRoutine(BuyDioramaItems(question, Offers{offer}));
}

Routine DioramaShop::OnClickBulkBuyingButton() {
    // Only what is not yet owned is charged and sent: in a bundle of three items at 100 medals
    // each, with one already bought, the price is 200.
    const Offers offers = shown_.Where(IsForSale);
    std::int64_t price = 0;
    for (const auto& offer : offers) price += offer->requireMedals;
    const auto question =
        ConfirmDioramaBulkBuyingDialog::CreateDialog(selectedBundle_->name, price, dioramaShopData_->medals);
    return BuyDioramaItems(question, offers);
}

void DioramaShop::OnClickBackButton() {
    SoundHelper::PlaySe(SoundHelper::SeID::Back);
    // From inside a bundle, back returns to the list of bundles; otherwise it leaves the shop.
    if (selectedBundle_)
        OnClickTab(Group::Bundle);
    else
        SceneControlHelper::PopScene();
}
