#pragma once

#include "app/picture_slot.h"
#include "kp/singleton.h"

namespace engine {
class CanvasGroup;
class Slider;
class Text;
}  // namespace engine

/// The overlay that covers the screen and swallows touches during a wait. It also opens by itself, in the light look,
/// while a request is in flight. Both looks fade in a moment later, so that short waits do not flash them.
class NowLoading : public SingletonBehaviour<NowLoading> {
public:
    ENGINE_MEMBER_ENUM(Mode, Light, Full)
    static constexpr const char* kTemplate = "System/NowLoading";

    /// Keeps the overlay open while it lives, so a routine lifts it however it ends: `NowLoading::Guard loading;`
    /// Guards nest, and leave an overlay that `Open` put up. `Close` lifts it in spite of them.
    class [[nodiscard]] Guard {
    public:
        explicit Guard(Mode mode = Mode::Light);
        Guard(const Guard&) = delete;
        Guard& operator=(const Guard&) = delete;
        ~Guard() { Release(); }
        /// Lets go early.
        void Release();

    private:
        Handle<NowLoading> overlay_;
        int generation_ = 0;
    };

    /// Freezes the overlay as it is, for a scene with an indicator of its own.
    bool IsDisabled = false;

    void Open(Mode mode, bool isManual = true);
    void Close();
    bool IsOpen() const { return shown_.has_value(); }
    /// Nothing while closed.
    std::optional<Mode> ShownMode() const { return shown_; }

    void Bind(Fields& f) override;

protected:
    void OnSetUp() override { Show(std::nullopt); }
    void OnLateUpdate() override;

private:
    void CheckConnect();
    void Show(std::optional<Mode> mode);

    std::vector<Handle<engine::CanvasGroup>> modeRoots_;
    Handle<Node> blockRaycast_;
    std::optional<Mode> shown_;
    /// In unscaled time.
    double shownSince_ = 0;
    bool manualOpen_ = false;
    int guards_ = 0;
    /// Counts the calls of `Close`, each of which voids the guards before it.
    int generation_ = 0;
};

class NowLoadingGuage : public Component {
public:
    void Show() { SetActive(true); }
    void Hide() { SetActive(false); }
    /// 0 to 1.
    void SetGuage(float value);
    void Bind(Fields& f) override;

private:
    Handle<engine::Slider> loadingGuage_;
};

/// Shows a random tip beside the character who gives it.
class NowLoadingTips : public Component {
public:
    struct Tip {
        int charaId = 0;
        std::string text;
    };
    /// From assets/texts/tips.txt.
    static std::vector<Tip> LoadTips();

    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void ChooseTip();

    Handle<engine::Text> text_;
    Handle<engine::Image> chara_;
    std::vector<Tip> tips_;
    int now_ = -1;
    /// In unscaled time.
    double chosenAt_ = 0;
};
