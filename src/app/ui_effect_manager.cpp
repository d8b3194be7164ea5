/*
 * Creates particle effects from templates and keeps a list of them, each with the action to run
 * when its particles stop. The update drops entries whose node is gone, then fires the actions
 * that are due. An entry outlives its action and leaves the list only when its node is destroyed.
 */
#include "app/ui_effect_manager.h"

#include "engine/render/particles.h"

ENGINE_COMPONENT(UIEffectManager);

std::string UIEffectConst::TemplateName(UIEffectName name) {
    // The order must match UIEffectName, whose value is the index; a value past the end makes at()
    // throw.
    constexpr std::array kNames{"ui_levelup", "ui_limit_break", "ui_upresult_1", "ui_upresult_2"};
    return kNames.at(static_cast<std::size_t>(name));
}

void UIEffectManager::CreateEffect(const std::string& effectName, Action finishAction) {
    const auto parent = engine::Scene::Find("UI");
    if (!parent) return Log::Error("UI Not Found");
    const auto source = engine::BuiltIn().Load<engine::Template>("Effect/" + effectName);
    if (!source) return Log::Error("EffectName:[{0}] Not Found", effectName);

    const auto effect = source->Instantiate(parent);
    effect->SetName(effectName);
    effect->SetLocalPosition(Vec3(0));
    uiEffectList_.push_back({effect, std::move(finishAction)});
}

void UIEffectManager::DestroyEffect(std::string_view effectName) {
    const auto found = std::ranges::find_if(uiEffectList_, [&](const UIEffect& effect) {
        return effect.goEffect && effect.goEffect->Name() == effectName;
    });
    // Only the first effect of that name goes, and its finish action is dropped without being run.
    if (found == uiEffectList_.end()) return;
    found->goEffect->Destroy();
    uiEffectList_.erase(found);
}

void UIEffectManager::DestroyAllEffect() {
    for (const auto& effect : std::exchange(uiEffectList_, {}))
        if (effect.goEffect) effect.goEffect->Destroy();
}

void UIEffectManager::OnUpdate() {
    // Must come first, as the loop below uses each node without checking it.
    std::erase_if(uiEffectList_, [](const UIEffect& effect) { return !effect.goEffect; });
    std::vector<Action> due;
    for (auto& effect : uiEffectList_) {
        const auto particles = effect.goEffect->GetInChildren<engine::ParticleSystem>();
        if (!particles || !particles->IsPlaying()) due.push_back(std::exchange(effect.onFinishAction, nullptr));
    }
    // Runs after the loop because an action may create or destroy effects, which would change the
    // list while it is being walked.
    for (const auto& action : due) action();
}
