#pragma once

#include "kp/singleton.h"

class UIEffectConst {
public:
    ENGINE_MEMBER_ENUM(UIEffectName, LevelUp, LimitBreak, PowerUp, BigPowerUp)
    static std::string TemplateName(UIEffectName name);
};

/// Plays the particle effects of the templates "Effect/<name>" below the scene's node "UI".
class UIEffectManager : public SingletonBehaviour<UIEffectManager> {
public:
    /// `finishAction` runs once, when the particles have died. The effect's node stays until it is destroyed.
    void CreateEffect(const std::string& effectName, Action finishAction = nullptr);
    void DestroyEffect(std::string_view effectName);
    void DestroyAllEffect();

protected:
    void OnUpdate() override;

private:
    struct UIEffect {
        Handle<Node> goEffect;
        Action onFinishAction;
    };
    std::vector<UIEffect> uiEffectList_;
};
