/*
 * Plays the scene between a draw and its result: it picks one costume, starts the script that
 * suits its rarity, and moves on when a touch begins. With no costume to stage it starts no
 * script, and a touch still leads on to the result.
 */
#include "screens/gacha/gacha_anim.h"

#include "app/scene_control_helper.h"
#include "data/costume_util.h"
#include "screens/gacha/gacha_play.h"

ENGINE_COMPONENT(GachaAnim);

Ref<OrsolResponse::UserCostume> GachaAnim::BestCostume(const RefList<OrsolResponse::LotGetCostume>& drawn) {
    Ref<OrsolResponse::UserCostume> best;
    for (const auto& entry : drawn) {
        const auto costume = CostumeUtil::GetUserCostume(entry->possessionId);
        if (!costume) continue;
        // An equal replaces the best only if it is new: of rarities 4, 5, 5 new and 5 old, the
        // third wins.
        if (!best || costume->rarity > best->rarity || (costume->rarity == best->rarity && entry->newFlag != 0))
            best = costume;
    }
    return best;
}

void GachaAnim::OnStart() {
    AbstractTouchChara::OnStart();
    const auto costume = BestCostume(GachaResultArgments::playGachaResultData->getCostumeList);
    if (!costume) return;
    const bool isHigh = costume->rarity >= static_cast<int>(Const::Rarity::SSR);
    dvn::Scripts().AddStartScript(isHigh ? "Gacha/animHigh" : "Gacha/animNormal",
                                  dvn::Args(costume->charaId, costume->costumeId, costume->rarity));
}

void GachaAnim::InputKey(const dvn::TouchEventData& desc) {
    if (desc.Desc.State == dvn::TouchEventData::State::Began && !SceneControlHelper::IsLoading()) GachaAnimFinish();
}

void GachaAnim::GachaAnimFinish() {
    GachaResultArgments::ToResult();
    dvn::DvnManager::Instance()->Init();
}
