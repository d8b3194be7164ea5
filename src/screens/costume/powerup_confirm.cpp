/*
 * Confirms a power-up, carries it out and shows its outcome. The materials scene leaves the
 * target, the chosen materials and the server's preview in CostumePowerupArgments; the confirm
 * scene displays them and, in Commit, trades them for an outcome while correcting the local
 * costumes, items and gold. The result scene reads that outcome and puts the fresh record back as
 * the target, ready for another round. Materials are either costumes or items, and an empty
 * costume list means items.
 */
#include "screens/costume/powerup_confirm.h"

#include "data/game_data.h"
#include "data/item_util.h"
#include "data/screen_arguments.h"
#include "data/user_data_util.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/costume/confirm_windows.h"
#include "screens/costume/costume_selection.h"
#include "screens/costume/limitbreak.h"
#include "screens/costume/powerup_rules.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"

using Args = CostumePowerupArgments;
using Kp::SceneID;

ENGINE_COMPONENT(CostumePowerupConfirm);
ENGINE_COMPONENT(CostumePowerupResult);

namespace {

// Used on a copy for the preview and on the owned record after the commit, so both show the same
// set of fields.
void Apply(const OrsolResponse::PowerupCostumeResult& result, OrsolResponse::UserCostume& costume) {
    costume.level = result.level;
    costume.exp = result.exp;
    costume.nextLevelExp = result.nextLevelExp;
    costume.hp = result.hp;
    costume.atk = result.atk;
    costume.spd = result.spd;
    costume.extendCount = result.extendCount;
    costume.skills = result.skills;
    costume.options = result.options;
}

}  // namespace

void CostumePowerupConfirm::OnStart() {
    // The preview is void once the target or a material has been put away or locked.
    const bool stands =
        Args::confirmPowerupResponse && std::ranges::all_of(PossessionIds(Args::powerupMaterialCostumes), [](int id) {
            // A power-up by items has no costume ids, and all_of over an empty list is true, so
            // there the preview alone decides.
            return CostumeUtil::IsExpendable(CostumeUtil::GetUserCostume(id));
        });
    // The target in the arguments is dereferenced only when the preview stands. Otherwise id 0
    // sends the player back to the target pick.
    target = TargetOrReturn(stands ? Args::powerupCostume->possessionId : 0);
    if (!target) return;

    const auto after = MakeRef<OrsolResponse::UserCostume>(*target);
    Apply(*Args::confirmPowerupResponse, *after);
    targetCostumeInfoPanel->SetDiffData(target, after);
    useGoldText->text = Format(Const::GoldTextFormat, Args::useGold);
    okButton->interactable = true;
    // Old page requests are dropped first, so that the materials scene does not open on the page
    // of an earlier choice.
    Args::costumeListRequestPageUserCostumeId = Args::itemListRequestPageItemId = 0;
    Args::powerupMaterialCostumes.empty() ? ShowItemIcons() : ShowCostumeIcons();
}

void CostumePowerupConfirm::ShowCostumeIcons() {
    // Going back without tapping a material opens the page of the costume chosen last; a tap below
    // overrides this before the scene is popped.
    Args::costumeListRequestPageUserCostumeId = Args::powerupMaterialCostumes.back()->possessionId;
    const auto goBack = [](BaseCostumeIcon::Chara, CostumeUtil::Costume tapped) {
        Args::costumeListRequestPageUserCostumeId = tapped->possessionId;
        SceneControlHelper::PopScene();
    };
    for (const auto& material : Args::powerupMaterialCostumes)
        AddSmallIcon(tIconGrid_, material)->onTapped = {this, goBack};
}

void CostumePowerupConfirm::ShowItemIcons() {
    const auto goBack = [](Handle<ItemIcon> tapped) {
        Args::itemListRequestPageItemId = tapped->ItemId();
        SceneControlHelper::PopScene();
    };
    // The map puts the icons in order of item id. Each unit gets its own icon: two of item 7 and
    // one of item 3 give 3, 7, 7.
    const std::map<int, int> byId(Args::powerupMaterialItems.begin(), Args::powerupMaterialItems.end());
    for (const auto& [id, count] : byId)
        for (int i = 0; i < count; ++i)
            ItemIcon::Create(tIconGrid_)->SetData(id, ItemUtil::DescribeItem(id)->icon, 0, {this, goBack});
}

void CostumePowerupConfirm::OnOkButtonClicked() {
    // Items are sent without a further question, and the base handler plays the sound itself.
    // Costumes are lost for good, so their window comes first and StartCommit is left to it.
    if (Args::powerupMaterialCostumes.empty()) return GrowthConfirm::OnOkButtonClicked();
    PlayOk();
    ShowThen(CostumePowerupConfirmWindow::CreateWindow(Args::powerupMaterialCostumes),
             {this, &CostumePowerupConfirm::StartCommit});
}

Task<bool> CostumePowerupConfirm::Commit() {
    // Both lists are taken before the request, because the arguments are cleared below while the
    // ids and counts are still needed to correct the local data.
    const auto costumes = PossessionIds(Args::powerupMaterialCostumes);
    const auto items = Powerup::UsedItems(Args::powerupMaterialItems);
    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::PowerupCostume(target->possessionId, target->level, costumes, items, done); });
    if (!reply) co_return false;

    // The preview stands in when the reply has no result, so this must come before the preview is
    // cleared.
    Args::powerupResponse = reply->powerupCostumeResult ? reply->powerupCostumeResult : Args::confirmPowerupResponse;
    // The comparison has to precede Apply. Going from level 10 to 12 counts as a level-up here;
    // afterwards both sides would read 12.
    Args::isLevelUp = target->level < Args::powerupResponse->level;
    // With the preview gone, this confirm scene cannot be entered again for materials that have
    // been used up.
    Args::confirmPowerupResponse = nullptr;
    Args::powerupMaterialCostumes = nullptr;
    Args::powerupMaterialItems.clear();
    UserDataUtil::TakeGold(reply->userData);
    Apply(*Args::powerupResponse, *target);
    // The used costumes and items are taken out locally at once, so the lists are right even if
    // the fetch that follows fails.
    RemoveCostumes(GameData::userCostumeList, costumes);
    for (const auto& [id, count] : items) ItemUtil::DecreaseItem(id, count);
    co_return true;
}

void CostumePowerupConfirm::OpenResult() {
    std::vector below{SceneID::HOME, SceneID::COSTUMEPOWERUP};
    // The target already has its new values here. At a level with room to grow, the stack is HOME,
    // COSTUMEPOWERUP, COSTUMEPOWERUPMATERIALS and then the result; otherwise the materials scene
    // is left out.
    if (Powerup::CanGrow(target)) below.push_back(SceneID::COSTUMEPOWERUPMATERIALS);
    SceneControlHelper::SetScenes(below);
    SceneControlHelper::PushScene(SceneID::COSTUMEPOWERUPRESULT);
}

void CostumePowerupConfirm::Bind(Fields& f) {
    GrowthConfirm::Bind(f);
    f("tIconGrid", tIconGrid_);
}

void CostumePowerupResult::OnStart() {
    using Effect = UIEffectConst::UIEffectName;
    using Sound = orsol::SoundHelper::SeID;
    const auto outcome = Args::powerupResponse;
    if (!Present(outcome ? outcome->possessionId : 0)) return;
    // The materials scene below looks up its target through this argument, so it is pointed at the
    // record just found.
    const auto& costume = *(Args::powerupCostume = resultCostume);

    const bool great = outcome->greatSuccessFlag == 1;
    powerupButton->SetActive(Powerup::CanGrow(resultCostume));
    // Offered only at the level cap, and only while the costume has limit breaks left.
    limitbreakButton_->SetActive(costume.level == costume.maxLevel &&
                                 costume.limitbreakCount < costume.maxLimitbreakCount);
    // The index picks the layout's headline: 0 for a plain success, 1 for a great one. A return
    // from a detour ends here, without effects, dialog or voice.
    if (!Announce(great ? 1 : 0)) return;
    Celebrate(great ? Effect::BigPowerUp : Effect::PowerUp,
              great ? Sound::CostumePowerupGreatSuccess : Sound::CostumePowerupSuccess);
    // A level-up adds its effect and sound to those of the success instead of replacing them.
    if (Args::isLevelUp) Celebrate(Effect::LevelUp, Sound::CostumeLevelup);
    if (outcome->unlockScenario == 1)
        Orsol::UI::ConfirmDialog::CreateOkDialog("戦衣ストーリー解放",
                                                 Format("{0}の\n戦衣ストーリーが解放されました", costume.name))
            ->Show();
    // One voice line is played, and a level-up outranks a great success: with both, cos_3 is
    // heard.
    Say(Args::isLevelUp ? "cos_3" : great ? "cos_1_1" : "cos_1_0");
}

void CostumePowerupResult::OnOkButtonClicked() {
    PlayOk();
    // A pop could land on the materials scene, so the way to the target pick is built anew from
    // home.
    PushFromHome(SceneID::COSTUMEPOWERUP);
}

void CostumePowerupResult::OnPowerupButtonClicked() {
    PlayOk();
    // The button shows under the same CanGrow test that put the materials scene underneath, so the
    // pop is meant to land there.
    SceneControlHelper::PopScene();
}

Routine CostumePowerupResult::OnLimitbreakButtonClicked() {
    PlayOk();
    return OpenLimitbreak(resultCostume->possessionId);
}

void CostumePowerupResult::Bind(Fields& f) {
    GrowthResult::Bind(f);
    f("limitbreakButton", limitbreakButton_);
    f.Handler("OnOkButtonClicked", this, &CostumePowerupResult::OnOkButtonClicked);
    f.Handler("OnPowerupButtonClicked", this, &CostumePowerupResult::OnPowerupButtonClicked);
    f.Handler("OnLimitbreakButtonClicked", this, &CostumePowerupResult::OnLimitbreakButtonClicked);
}
