#pragma once

#include "stage/controller/base_chara_controller.h"
#include "stage/dvn/commands/chara.h"

namespace engine {
class AnimationClip;
class Texture;
}  // namespace engine
namespace dvn::SubAccessory {
class Preset;
}

namespace orsol::controller {

/// A character bank. She is put together from downloaded hair, face and body parts, and plays downloaded motions.
class CharaController : public BaseCharaController {
public:
    enum class PARTS { Hair, Face, Body };
    /// Values of the player's record of her.
    ENGINE_MEMBER_ENUM(MASTER, Personal, Idle, Glad, Gree, Gacha)

    /// The pack of a motion, as a pattern for its name.
    static constexpr std::string_view DOWNLOAD_MOTION_PATH = "Chara/Motion/{0}.anim";

    CharaController() : BaseCharaController(dvn::Type::Chara) {}

    /// Unloads her and downloads the preset, unless she wears that costume already.
    void LoadStart(Ref<dvn::SubChara::Preset> costume);
    /// Builds her from parts. While another load runs the set counts as loaded, and is dropped.
    void LoadStart(Ref<dvn::SubChara::Set> set);
    /// Downloads the preset's script into it. While another load runs it counts as loaded, and is dropped.
    void LoadStart(Ref<dvn::SubAccessory::Preset> preset);
    bool IsChangeCostume(const dvn::SubChara::Preset& costume) const;
    bool IsLoading() const { return static_cast<bool>(loading_); }
    /// Nothing waits for the load or the motion that this drops.
    void StopLoading();
    /// Absent when she was built from parts alone.
    const Ref<dvn::SubChara::Preset>& Costume() const { return costume_; }
    Handle<Node> GetPart(PARTS part) const { return parts_.at(static_cast<std::size_t>(part)); }
    Ref<engine::Texture> GetPartTexture(PARTS part) const { return textures_.at(static_cast<std::size_t>(part)); }

    void PlayFacial(Ref<dvn::SubChara::Facial> facial);
    /// The last one played; absent before the first.
    const Ref<dvn::SubChara::Facial>& Facial() const { return facial_; }
    controller::FacialController& FacialController() { return face_; }

    /// Both are 0 for a character that the player does not own.
    int GetLevel() const;
    int GetMasterId(MASTER id) const;
    /// 1 for a costume that the player does not own.
    int GetElementId() const;

    void PlayMotion(Ref<dvn::SubBase::Motion> motion) override;
    Ref<dvn::SubBase::Motion> LatestMotion() const override { return pending_.motion ? pending_.motion : motion_; }
    void PlayFrame(float normalizedTime, float speed) override;
    void SequencerPlay(const engine::TimelineClip& clip, float sequenceTime, float normalizedTime) override;
    bool GetAccessaryFlag(bool raw) override;
    /// Also "$personal", "$element" and "$bEType".
    std::string ReplaceUserData(std::string_view text) const override;
    void SetLipSync(bool enable) override;
    TempCharaData GetCharaData() const override;
    void RevertCharaData(const TempCharaData& data) override;
    /// The names of humanoid bones give the body's.
    Handle<Node> GetTransform(std::string_view path = "") const override;
    void Init() override;
    void Remove() override;

private:
    /// A motion whose clip is on its way, and how to start it.
    struct MotionRequest {
        Ref<dvn::SubBase::Motion> motion;
        std::function<void()> start;
    };

    void OnCreate() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;
    void OnSceneChanged(int oldScene, int newScene);
    void RestartMotion() override;
    bool IsSD() const { return costume_ && costume_->IsSD; }

    /// `standIn` takes the place of a preset that the server does not have.
    Routine DownloadPreSet(Ref<dvn::SubBase::PreSet> preset, std::string standIn);
    Routine DownloadAndCreateObject(Ref<dvn::SubChara::Set> set);
    Task<bool> LoadParts(Ref<dvn::SubChara::Set> set);
    void FailPart(dvn::SubChara::Set& set, PARTS part);
    /// Gives the part that lacks what the rig needs.
    std::optional<PARTS> JoinParts();
    bool InitEyeLook();
    void SetScale(int scaleType);
    void DestroyParts();

    void Request(Ref<dvn::SubBase::Motion> motion, std::function<void()> start);
    void DropPendingMotion();
    Routine MotionDownload(Ref<dvn::SubBase::Motion> motion);
    void Begin(Ref<engine::AnimationClip> clip);

    Ref<dvn::SubChara::Preset> costume_;
    /// Other parts have replaced the costume's. The next costume command then asks for its own again.
    bool isRedressed_ = false;
    /// Some of the costume was missing. It is asked for again with the next scene's first costume command.
    bool lacksSomething_ = false;
    Ref<dvn::SubChara::Facial> facial_;
    controller::FacialController face_;
    std::array<Handle<Node>, dvn::SubChara::Set::PARTS_MAX> parts_;
    std::array<Ref<engine::Texture>, dvn::SubChara::Set::PARTS_MAX> textures_;
    Handle<Node> bodyRoot_;
    /// The option that the running load works for.
    Ref<dvn::SubBase::Loading> loading_;
    engine::RoutineHandle load_;
    MotionRequest pending_;
    /// The motion before goes on looping until the pending one is here, or for good if that never comes.
    bool loopsOn_ = false;
};

}  // namespace orsol::controller
