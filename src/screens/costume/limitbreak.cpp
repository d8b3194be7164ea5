/*
 * Takes a costume through a limit break: OpenLimitbreak fetches a preview, the confirm scene shows
 * its effect and price, and the result scene celebrates. The scenes pass data through the static
 * fields of CostumeLimitbreakArgments, which outlive them. The preview is used up by a granted
 * commit, while the outcome stays, so the result scene can be shown again after a detour. Both
 * scenes are stacked directly over the target pick, so closing one leads back there.
 */
#include "screens/costume/limitbreak.h"

#include "app/asset_pack_resources.h"
#include "data/game_data.h"
#include "data/hand_over.h"
#include "data/item_util.h"
#include "data/user_data_util.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/costume_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/widgets/paged_list.h"

using Args = CostumeLimitbreakArgments;
using Kp::SceneID;

ENGINE_COMPONENT(LimitbreakUseItem);
ENGINE_COMPONENT(CostumeLimitbreakConfirm);
ENGINE_COMPONENT(CostumeLimitbreakResult);
DEFINE_HAND_OVER(CostumeLimitbreakArgments::limitbreakUserCostumeId);
DEFINE_HAND_OVER(CostumeLimitbreakArgments::confirmResponse);
DEFINE_HAND_OVER(CostumeLimitbreakArgments::limitbreakResponse);

namespace {

// SetScenes replaces the scenes underneath, wherever the player came from, so a pop from the
// pushed scene lands on COSTUMEPOWERUP.
void PushOverTargetPick(SceneID scene) {
    SceneControlHelper::SetScenes({SceneID::HOME, SceneID::COSTUMEPOWERUP});
    SceneControlHelper::PushScene(scene);
}

// Serves both the preview, on a copy, and the commit, on the owned record. A result without a
// costume leaves the record unchanged.
void Apply(const OrsolResponse::LimitbreakCostumeResult& result, OrsolResponse::UserCostume& costume) {
    if (!result.userCostume) return;
    costume.maxLevel = result.userCostume->maxLevel;
    costume.limitbreakCount = result.userCostume->limitbreakCount;
    costume.spd = result.userCostume->spd;
}

}  // namespace

Routine OpenLimitbreak(int possessionId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::ConfirmLimitbreakCostume(possessionId, done); });
    if (!reply) co_return;
    PushOverTargetPick(SceneID::COSTUMELIMITBREAKCONFIRM);
    // Nothing is awaited between the push and these assignments. They have to be in place by the
    // time the confirm scene's OnStart reads them.
    Args::limitbreakUserCostumeId = possessionId;
    Args::confirmResponse = reply->limitbreakCostumeResult;
}

void LimitbreakUseItem::Show(const OrsolResponse::UseItem& item) {
    AssetPackResources::GetItemIcon(item.icon, itemIcon_);
    useCountText_->text = std::to_string(item.useCount);
    haveCountText_->text = std::to_string(item.haveCount);
}

void LimitbreakUseItem::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("useCountText", useCountText_);
    f("haveCountText", haveCountText_);
}

void CostumeLimitbreakConfirm::OnStart() {
    const auto preview = Args::confirmResponse;
    // Without a preview the lookup uses id 0, which must match no owned costume, because the
    // preview is dereferenced once a target is found.
    target = TargetOrReturn(preview ? Args::limitbreakUserCostumeId : 0);
    if (!target) return;

    // The preview goes onto a copy, so that looking at the scene does not alter the owned record.
    const auto after = MakeRef<OrsolResponse::UserCostume>(*target);
    Apply(*preview, *after);
    targetCostumeInfoPanel->SetDiffData(target, after);
    useGoldText->text = Format(Const::GoldTextFormat, preview->requireGold);

    // The player may have been to the bag for what was missing.
    const bool isBack = SceneControlHelper::GetPopBeforeSceneID() != SceneID::NON_SCENE;
    bool lacksItems = false;
    for (const auto& item : preview->useItemList) {
        // The preview still holds the counts from when it was fetched. If 5 are needed and it says
        // 3, a player back with 5 now reads 5 and the item no longer blocks OK.
        if (isBack) item->haveCount = ItemUtil::GetUserItemCount(item->itemId);
        lacksItems |= item->haveCount < item->useCount;
    }
    useItems_->FillWith<LimitbreakUseItem>(
        this, [preview](LimitbreakUseItem& row, int index) { row.Show(*preview->useItemList[index]); });
    useItems_->Show(preview->useItemList.size());
    // A limit break needs the costume at its present cap: level 40 of 50 blocks it, 50 of 50 does
    // not.
    const bool lacksLevels = target->level < target->maxLevel;
    const bool lacksGold = GameData::userData->gold < preview->requireGold;
    goErrorLevel_->SetActive(lacksLevels);
    goErrorItem_->SetActive(lacksItems);
    goErrorGold_->SetActive(lacksGold);
    okButton->interactable = !lacksLevels && !lacksItems && !lacksGold;
}

Task<bool> CostumeLimitbreakConfirm::Commit() {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::LimitbreakCostume(target->possessionId, done); });
    if (!reply) co_return false;

    // Clearing the shared preview keeps it from being offered again, while the local reference
    // keeps the price list alive for the item loop below. It also stands in as the outcome when
    // the reply carries no result.
    const auto preview = std::exchange(Args::confirmResponse, nullptr);
    Args::limitbreakResponse = reply->limitbreakCostumeResult ? reply->limitbreakCostumeResult : preview;
    UserDataUtil::TakeGold(reply->userData);
    // The owned record is corrected in place, before the lists are fetched, so it holds the new
    // cap even if that fetch fails.
    Apply(*Args::limitbreakResponse, *target);
    for (const auto& item : preview->useItemList) ItemUtil::DecreaseItem(item->itemId, item->useCount);
    co_return true;
}

void CostumeLimitbreakConfirm::OpenResult() { PushOverTargetPick(SceneID::COSTUMELIMITBREAKRESULT); }

void CostumeLimitbreakConfirm::Bind(Fields& f) {
    GrowthConfirm::Bind(f);
    f("useItems", useItems_);
    f("goErrorLevel", goErrorLevel_);
    f("goErrorItem", goErrorItem_);
    f("goErrorGold", goErrorGold_);
}

void CostumeLimitbreakResult::OnStart() {
    const auto outcome = Args::limitbreakResponse;
    // A missing outcome or one without a costume becomes id 0, and Present then starts the way
    // out.
    if (!Present(outcome && outcome->userCostume ? outcome->userCostume->possessionId : 0)) return;
    // The limit break has normally raised the cap above the level, which makes room for another
    // power-up.
    powerupButton->SetActive(resultCostume->level < resultCostume->maxLevel);
    if (!Announce(0)) return;
    Celebrate(UIEffectConst::UIEffectName::LimitBreak, orsol::SoundHelper::SeID::CostumeLimitbreak);
    PlayVoice(resultCostume->limitbreakCount);
}

void CostumeLimitbreakResult::PlayVoice(int limitbreakCount) const {
    static constexpr std::array kVoices{"cos_2_0", "cos_2_1", "cos_2_1", "cos_2_2"};
    // The count starts at 1 and the array at 0: count 1 plays cos_2_0, 2 and 3 play cos_2_1, and 4
    // plays cos_2_2. Counts outside 1 to 4 stay silent.
    if (limitbreakCount >= 1 && limitbreakCount <= std::ssize(kVoices)) Say(kVoices[limitbreakCount - 1]);
}

void CostumeLimitbreakResult::OnOkButtonClicked() {
    PlayOk();
    SceneControlHelper::PopScene();
}

void CostumeLimitbreakResult::OnPowerupButtonClicked() {
    PlayOk();
    CostumeUtil::ShowSelectWindow(resultCostume->possessionId);
}

void CostumeLimitbreakResult::Bind(Fields& f) {
    GrowthResult::Bind(f);
    f.Handler("OnOkButtonClicked", this, &CostumeLimitbreakResult::OnOkButtonClicked);
    f.Handler("OnPowerupButtonClicked", this, &CostumeLimitbreakResult::OnPowerupButtonClicked);
}
