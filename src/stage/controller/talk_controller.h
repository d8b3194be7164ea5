#pragma once

#include "stage/controller/base_controller.h"

namespace engine {
class CanvasGroup;
class Text;
}  // namespace engine

namespace orsol::controller {

/// One choice button.
class BranchElement : public Component {
public:
    void Fade(float alpha, bool takesTouches);
    void SetSelectDelegate(Callback<int> select) { select_ = std::move(select); }
    /// Button `no` of `max`; they stand in rows of up to three.
    void SetElement(int no, int max, std::string text);
    void Select() { select_(no_); }
    void Bind(Fields& f) override;

private:
    void OnCreate() override;

    Handle<engine::CanvasGroup> group_;
    Handle<engine::Text> text_;
    int no_ = 0;
    Callback<int> select_;
};

/// A talk window: the speaker's name, the message, and the buttons of a choice. It fades in and out.
class TalkController : public BaseController {
public:
    TalkController() : BaseController(dvn::Type::Message) {}

    void SetName(std::string text);
    void SetMessage(std::string text);
    /// Chooses the size of the letters for a message that is yet to type itself out.
    void FitMessage(std::string text);
    /// False hides the window and its choices, whatever scripts ask for.
    void WindowDisp(bool dispOption) { dispOption_ = dispOption; }
    bool DispOption() const { return dispOption_; }
    /// How far it has faded in.
    float GetAlpha() const;

    /// Shows a button for each text until `HideBranch` or a newer choice, which both end the claim. `select` gets the
    /// index of one that is pressed.
    [[nodiscard]] Kp::Ownership::Claim CreateBranch(const std::vector<std::string>& texts, Callback<int> select);
    void HideBranch();

    void SetTransform(Vec3 position, Vec3 euler, Vec3 scale) override;
    void Init() override;
    /// The message that it shows.
    std::string GetId() const override;
    void Bind(Fields& f) override;

private:
    static constexpr float kFadeSeconds = 0.3f;

    void OnCreate() override;
    void OnUpdate() override;
    void Ramp(float seconds);
    void FadeChoices(float seconds);

    Ref<engine::Template> branchElement_;
    Handle<engine::CanvasGroup> group_;
    Handle<engine::Text> message_, name_;
    /// Shown only while there is a name.
    Handle<Node> namePlate_;
    std::vector<Handle<BranchElement>> elements_;
    Kp::Ownership choice_;
    dvn::Plus fade_{kFadeSeconds}, choicesFade_{kFadeSeconds};
    /// For how many seconds the player has had the choice before him.
    float choicesSeen_ = 0;
    bool dispOption_ = true;
    Vec2 defaultSize_{0}, defaultPosition_{0};
    Vec3 defaultEuler_{0}, defaultScale_{1};
};

}  // namespace orsol::controller
