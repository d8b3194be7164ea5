/*
 * Turns a draw option into a priced offer, asks the player about it, sends the play and moves on
 * to its presentation. `PlayGacha` stores the option's key and cap before it asks, and `TakePlay`
 * adds the reply, the currency and the gacha's id, so that `GachaOffer::Replay` can later rebuild
 * the same option from `GachaResultArgments`. What a play has made out of date is marked in
 * `stale`, and the draw is presented only after `PlayGachaConnections` has fetched it.
 */
#include "screens/gacha/gacha_play.h"

#include "app/now_loading.h"
#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/hand_over.h"
#include "data/screen_arguments.h"
#include "data/user_data_util.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/gacha/gacha_catalog.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using Kp::SceneID;

DEFINE_HAND_OVER(GachaResultArgments::playGachaResultData, MakeRef<OrsolResponse::PlayLot>());
DEFINE_HAND_OVER(GachaResultArgments::use);
DEFINE_HAND_OVER(GachaResultArgments::playGachaId);
DEFINE_HAND_OVER(GachaResultArgments::variableCount);
DEFINE_HAND_OVER(GachaResultArgments::forcePlayCount);
DEFINE_HAND_OVER(GachaResultArgments::isPresented);

namespace {

// Positions in an option's `cost`: the first applies while its count is 0, the second from then
// on.
constexpr int kFirstPrice = 0, kLaterPrice = 1;

/// What `GameData` has yet to learn of the plays so far.
struct {
    bool lists = false, members = false;
} stale;

const engine::OnReset reset{[] { stale = {}; }};

// A variable option is priced per draw, any other as a whole. At a cost of 50, seven variable
// draws come to 350, while a "10" option costing 500 stays at 500.
int PriceOf(const GachaOffer& offer, const OrsolResponse::LotCondition& option, int which) {
    return option.cost[which] * (offer.IsVariable() ? offer.playCount : 1);
}

// An offer that is too dear has no OK button, so it cannot be sent. One paid in gems gets a button
// of type `Other` instead, which `PlayGacha` takes as the way to the shop.
ButtonList ButtonsFor(const GachaOffer& offer) {
    if (offer.IsAffordable()) return {ButtonArgment::Cancel(), ButtonArgment::Ok()};
    if (!offer.IsPaidInGems()) return {ButtonArgment::Close()};
    return {ButtonArgment::Cancel(), ButtonArgment::Of(ButtonType::Other, nullptr, "ショップへ")};
}

void TakePlay(const OrsolResponse& reply, int gachaId, const GachaOffer& offer) {
    UserDataUtil::TakeCurrencies(reply.userData);
    stale.lists = true;
    // Or-ed, not assigned: if the fetch after an earlier play failed, its new member must still be
    // fetched even when this play brings none.
    stale.members |= !reply.playLot->getNewCharaIds.empty();

    GachaResultArgments::playGachaResultData = reply.playLot;
    GachaResultArgments::use = offer.use;
    GachaResultArgments::playGachaId = gachaId;
    // Cleared for each play, or the result screen would take the new draw for one already seen and
    // skip its announcements.
    GachaResultArgments::isPresented = false;
}

}  // namespace

void GachaResultArgments::Init() {
    playGachaResultData = MakeRef<OrsolResponse::PlayLot>();
    use = playGachaId = forcePlayCount = 0;
    variableCount.clear();
    isPresented = false;
}

void GachaResultArgments::ToAnimOrResult() {
    const bool animated = OptionUtil::EffectsFlag && OptionUtil::GachaEffectsFlag && !GameData::IsReview &&
                          !playGachaResultData->getCostumeList.empty();
    if (!animated) return ToResult();
    SceneControlHelper::PushScene(SceneID::GACHAANIM);
}

void GachaResultArgments::ToResult() {
    // Back leads to the lottery that was played.
    GachaTopArgments::gachaId = playGachaId;
    SceneControlHelper::SetScenes({SceneID::HOME, SceneID::GACHATOP});
    SceneControlHelper::PushScene(SceneID::GACHARESULT);
}

GachaOffer GachaOffer::Of(int use, const OrsolResponse::LotCost& cost, const std::string& variableCount,
                          int forcePlayCount) {
    // The key must be in the dictionary. `Replay` makes sure of that with `Find` before it calls
    // this.
    const auto& option = cost.lotConditionDictionary.at(variableCount);
    GachaOffer offer{.use = use,
                     .ticketId = cost.ticketId,
                     .ticketName = cost.ticketName,
                     .variableCount = variableCount,
                     .forcePlayCount = forcePlayCount,
                     .currentCount = option->count};
    // A player who can pay for none is shown one draw, and may yet afford it: in gems, or at a first price.
    offer.playCount = offer.IsVariable() ? std::max(GachaUtil::GetPlayCount(option, use, cost.ticketId), 1)
                                         : *engine::ParseInt(variableCount);
    // The cap comes after the minimum of 1 and before the price, which depends on the final count.
    // With means for 12 draws and a cap of 10, the offer is 10 draws at the price of 10.
    if (forcePlayCount >= 1) offer.playCount = std::min(offer.playCount, forcePlayCount);
    offer.useCount = PriceOf(offer, *option, option->count == 0 ? kFirstPrice : kLaterPrice);
    return offer;
}

std::optional<GachaOffer> GachaOffer::Replay(const OrsolResponse::LotParamDictionaryValue& gacha) {
    using Last = GachaResultArgments;
    const auto* cost = gacha.lotResourcesDictionary.Find(std::to_string(Last::use));
    const auto* option = cost ? (*cost)->lotConditionDictionary.Find(Last::variableCount) : nullptr;
    if (!option || GachaCatalog::IsUsedUp(**option)) return std::nullopt;
    GachaOffer offer = Of(Last::use, **cost, Last::variableCount, Last::forcePlayCount);
    // Replaces the price set by `Of`, which would be the first price if the option's count were
    // still 0.
    offer.useCount = PriceOf(offer, **option, kLaterPrice);
    offer.isReplay = true;
    return offer;
}

// A key that is not a number counts as variable, just like "0". Every other key has therefore
// parsed to at least 1, which lets `Of` dereference the parsed value unchecked.
bool GachaOffer::IsVariable() const { return engine::ParseInt(variableCount).value_or(0) < 1; }

bool GachaOffer::IsPaidInGems() const {
    return GachaCostType(use) == GachaCostType::FreeGem || GachaCostType(use) == GachaCostType::PaidGem;
}

std::string GachaOffer::Question(const std::string& gachaName) const {
    std::string text = Format("{0}\nを引きます\n\n", gachaName);
    // A replay always shows what the player holds and the price, even when that price is 0.
    text += IsFree() && !isReplay ? "<color=yellow>無料です</color>"
                                  : Format("{0}\n{1}", GachaUtil::GetPossessionResourceText(use, ticketId, ticketName),
                                           GachaUtil::GetCostText(use, useCount, ticketName));
    if (IsVariable()) text += Format("\nガチャ実施回数:{0}回", playCount);
    if (!IsAffordable())
        text += Format("\n<color=red>{0}が足りません</color>", GachaUtil::ConvertGachaTypeToText(use, ticketName));
    return text;
}

Routine PlayGacha(int gachaId, std::string gachaName, GachaOffer offer, Action reloadTop) {
    GachaResultArgments::variableCount = offer.variableCount;
    GachaResultArgments::forcePlayCount = offer.forcePlayCount;

    const auto box = ConfirmDialog::CreateDialog(gachaName, offer.Question(gachaName), ButtonsFor(offer));
    box->SetHeight(300);
    const DialogResult choice = co_await box->ShowAndWait();
    if (choice.type == ButtonType::Other) SceneControlHelper::PushScene(SceneID::SHOPGEMS);
    if (choice.type != ButtonType::OK) co_return;

    // Taken after the dialog has closed and held to the end of the routine, so it spans both the
    // play and the fetching that follows.
    const NowLoading::Guard loading;
    // The lambda refers to the routine's own copies of its parameters. They live on while the
    // request is awaited here.
    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::PlayGacha(offer.use, offer.playCount, offer.currentCount, gachaId, done); });
    bool refreshed = false;
    if (reply) {
        TakePlay(*reply, gachaId, offer);
        refreshed = co_await PlayGachaConnections();
    }
    // False both for a refused play and for a fetch that was given up. `reloadTop` is skipped
    // while a scene is loading, since this screen is then already being left.
    if (refreshed)
        GachaResultArgments::ToAnimOrResult();
    else if (!SceneControlHelper::IsLoading())
        reloadTop();
}

Task<bool> PlayGachaConnections() {
    if (!stale.lists) co_return true;
    const bool refreshed =
        co_await RefreshInTurn(RefreshCostumes, stale.members ? RefreshCharas : nullptr, RefreshItems);
    // The marks are cleared only on success, so after a failure the next call fetches everything
    // again.
    if (refreshed) stale = {};
    co_return refreshed;
}
