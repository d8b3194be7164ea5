#pragma once

#include "screens/battle/battle_assets.h"

/// The small pieces of the battle's HUD.
namespace orsol::battle2 {

/// A piece that is shown and hidden as a whole.
class HudPiece : public Component {
public:
    void Show() { SetActive(true); }
    void Hide() { SetActive(false); }
};

/// Keeps a widget over a point of the stage.
class HudControl : public Component {
public:
    void Init(Handle<Node> target);
    /// Where the main camera shows a point of the stage, in the space of a HUD node.
    static Vec2 Project(Vec3 world, const Node& layer);

private:
    void OnLateUpdate() override;

    Handle<Node> target_;
};

/// A number or a word that rises over a combatant and then removes itself.
class FlyText : public Component {
public:
    static Handle<FlyText> Create(const Handle<Node>& parent);

    FlyText& SetPosition(float x, float y);
    /// Damage and healing show `value`, buffs and debuffs `message`, the other kinds their own word.
    void Show(FlyTextType type, int value = 0, const std::string& message = "");
    void OnFinished() { GetNode().Destroy(); }

    void Bind(Fields& f) override;

private:
    struct Data {
        Handle<Node> container;
        Handle<Text> value;
        void Bind(Fields& f);
    };

    void Init();

    Handle<Node> baseObject_;
    /// In the order of `FlyTextType`, from `NormalDamage`.
    std::vector<Data> kinds_;
};

/// The arrow over a combatant that can be chosen.
class Target : public Component {
public:
    enum class Type { Normal, Advantage, Disadvantage };

    static Handle<Target> Create(const Handle<Node>& parent);

    /// `clearance` lifts it over the icons on the panel below it; a click on it runs `chosen`.
    void Show(Type type, float clearance, Action chosen);
    void Hide();

    void Bind(Fields& f) override;

private:
    void Choose() { chosen_(); }

    Handle<Image> arrow_;
    Action chosen_;
    Ref<Sprite> normal_, advantage_, disadvantage_;
};

/// The mark on the enemy that automatic play attacks.
class AutoTarget : public Component {
public:
    static Handle<AutoTarget> Create(const Handle<Node>& parent);
};

/// The banner that covers the scene while a wave loads.
class Ready : public HudPiece {
public:
    float Loading() const { return loading_->LocalScale().x; }
    void SetLoading(float progress) { loading_->SetLocalScale({engine::Clamp01(progress), 1, 1}); }

    /// With the loading bar alone.
    void Show() { ShowWith(nullptr); }
    void ShowBegin(const List<int>& items, const std::string& questName, const std::string& stageName);
    void ShowNext(const List<int>& items, int wave, int waveTotal);
    void SetDropItems(const List<int>& items);
    /// True for a moment after the names or the wave number have appeared.
    bool IsBeingRead() const { return engine::Time::Now() < readAt_; }

    void Bind(Fields& f) override;

private:
    void ShowWith(const Handle<Node>& panel);

    Handle<Node> loading_, dropItems_, begin_, next_;
    std::vector<Handle<Text>> items_;
    Handle<Text> questName_, stageName_, waveCount_;
    float readingSeconds_ = 0;
    double readAt_ = 0;
};

class Wave : public HudPiece {
public:
    void Show(int current, int max);
    void Bind(Fields& f) override;

private:
    Handle<Text> current_, max_;
};

/// The battle's own sign of a request in flight. It fades in late, so that quick answers do not make it flicker.
class NowLoading : public Component {
public:
    void Open();
    void Close() { SetActive(false); }
};

/// An on and off button whose change can be refused.
class ToggleButton : public Component {
public:
    struct CancelEventArgs {
        bool Cancel = false;
    };

    /// Raised by every `SetIsOn`, also without a change.
    Callback<bool> onValueChanged;
    Callback<bool, CancelEventArgs&> onPrevToggle;

    bool IsOn() const { return isOn_; }
    void SetIsOn(bool on);
    void Toggle();

    void Bind(Fields& f) override;

private:
    void OnCreate() override { SetIsOn(isOn_); }

    Handle<Image> target_;
    Ref<Sprite> on_, off_;
    bool isOn_ = false;
};

/// The widgets that follow a combatant are drawn at this size.
inline constexpr float kHudScale = 0.7f;

}  // namespace orsol::battle2
