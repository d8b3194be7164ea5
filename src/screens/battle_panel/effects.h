#pragma once

#include "data/battle_kinds.h"
#include "engine/ui/ui.h"

/// What a hit leaves on the screen. A position is an anchored one in the popup layer.
namespace orsol::battle {

/// Plays its curves once, on the game's clock, and then removes itself.
class FloatingMark : public Component {
public:
    void Finish() { GetNode().Destroy(); }

protected:
    /// Gives `Animate` the progress of each frame, from 0 to exactly 1.
    Routine Play(float seconds);
    virtual void Animate(float t) = 0;
};

/// A number that tells of damage or healing.
class Damage : public FloatingMark {
public:
    static Handle<Damage> Create(DamageType type, ElementType element, int value, Vec2 position);

    void Bind(Fields& f) override;

private:
    struct AnimationGroup {
        engine::Curve posY = engine::Curve::Linear(0, 0, 1, 0), scale = engine::Curve::Linear(0, 1, 1, 1),
                      alpha = scale;
        void Bind(Fields& f);
    };

    void Init(DamageType type, ElementType element, int value);
    void Animate(float t) override;

    Handle<Node> group_;
    Handle<Text> value_;
    Handle<Graphic> weak_, critical_, miss_;
    float animationDuration_ = 1;
    AnimationGroup normalAnimation_, weakAnimation_, resistAnimation_, playing_;
};

/// Tells how an attempt to put a condition on someone has ended.
class ConditionText : public FloatingMark {
public:
    static Handle<ConditionText> Create(ConditionMode mode, ConditionType type, bool isBuff, ElementType element,
                                        const std::string& text, Vec2 position);

    void Bind(Fields& f) override;

private:
    void Animate(float t) override;

    float duration_ = 1;
    engine::Curve alpha_ = engine::Curve::Linear(0, 1, 1, 1);
    std::vector<Handle<Graphic>> graphics_;
    Handle<Node> success_, miss_, guard_, noEffect_;
    Handle<Image> icon_;
    Handle<Text> message_;
    engine::Color buffColor_, debuffColor_;
};

/// A flash over a member's panel, which removes itself.
class LightEffect : public Component {
public:
    /// A miss, and a hit without an element, show nothing.
    static Handle<LightEffect> Create(DamageType type, ElementType element, Vec2 position);
    static Handle<LightEffect> Create(bool isBuff, Vec2 position);

    void Finish() { GetNode().Destroy(); }

private:
    static Handle<LightEffect> Spawn(const Ref<engine::Template>& effect, Vec2 position);
};

/// The glow on the burst button while its gauge is full.
class ComboBurst : public Component {
public:
    static Handle<ComboBurst> Create();
    void Finish() { GetNode().Destroy(); }
};

}  // namespace orsol::battle
