#pragma once

#include "stage/controller/model/head_look.h"
#include "stage/controller/model/spring.h"
#include "stage/dvn/options/motion.h"

namespace engine {
class Animator;
class AudioClip;
class AudioSource;
class Collider;
}  // namespace engine

namespace orsol::controller {

class AccessoryController;

/// What a sequence saves of a model, to put it back afterwards. Position and angles are in the world.
struct TempCharaData {
    Vec3 Position{0}, Euler{0}, Scale{1};
    std::string Motion, Face;
};

/// A rigged model: a character or a unique model. It shows while its colour's alpha is above 0. It owns its look and
/// spring rigs and borrows its accessories, which belong to their manager.
class BaseCharaController : public Performer {
public:
    using Performer::Performer;

    int ID() const override { return id_; }
    /// Of its footprint.
    float Radius() const { return radius_; }
    float ModelSize() const { return modelSize_ * Scale(); }
    /// How far a character's height category lifts her.
    float BodyHeight() const { return bodyHeight_; }
    /// Empty until a model is loaded.
    Handle<engine::Animator> Animator() const { return animator_; }
    Handle<engine::AudioSource> AudioSource() const { return audioSource_; }
    model::SpringManager& SpringManager() { return springs_; }
    model::HeadLookController& HeadLookController() { return look_; }
    const std::vector<Handle<engine::Renderer>>& Renderers() const { return renderers_; }
    const std::vector<Handle<engine::Collider>>& TouchCollider() const { return colliders_; }
    const std::vector<Handle<AccessoryController>>& AccessoryList() const { return accessories_; }

    /// A motion that cannot be played counts as playing and finished at once.
    virtual void PlayMotion(Ref<dvn::SubBase::Motion> motion) = 0;
    /// Poses the current motion at that time and lets it play on; speed 0 holds the pose.
    virtual void PlayFrame(float normalizedTime, float speed) = 0;
    /// Absent before the first motion, and while a character's next one downloads.
    const Ref<dvn::SubBase::Motion>& Motion() const { return motion_; }
    /// The one asked for last, which may still be downloading.
    virtual Ref<dvn::SubBase::Motion> LatestMotion() const { return motion_; }
    float MotionNormalizedTime() const { return motionNormalizedTime_; }
    /// On the model's own audio source, if it has one.
    void Play(Ref<engine::AudioClip> clip, bool oneShot);

    void HeadLook(bool enable, Handle<Node> target, float speed = 1);

    /// The switch for the accessories that are not required.
    void EnableAccessory(bool enable);
    /// What that switch should be; with `raw`, what it is.
    virtual bool GetAccessaryFlag(bool /*raw*/) { return enableAccessory_; }
    void AddAccessory(AccessoryController& accessory);
    void RemoveAccessory(AccessoryController& accessory);

    void ResetRenderers();
    void ResetCollider();
    virtual TempCharaData GetCharaData() const;
    virtual void RevertCharaData(const TempCharaData& data);

    void Enable(bool enable) override;
    void Paint(engine::Color color) override;
    /// An empty path gives `Center` if there is one, and "Root" the own node.
    Handle<Node> GetTransform(std::string_view path = "") const override;
    void SetTransform(Vec3 position, Vec3 euler, Vec3 scale) override;
    /// Hides it and resets its rigs.
    void Init() override;
    std::string GetId() const override { return engine::ToString(id_); }
    std::string ReplaceUserData(std::string_view text) const override;
    void SpringReset(int warpNum, bool animeUpdate) override;
    void SetSpringForceAll(SpringUseFlag flag, Vec3 force) override { springs_.SetSpringForceAll(flag, force); }
    void SetLipSync(bool) override {}
    Action SaveCharaData() override;
    void Bind(Fields& f) override;

    /// A character's height category.
    int ScaleType = 0;
    Handle<Node> Center;
    bool EnableShadow = false;

protected:
    /// Plays the current motion again, when it loops and has come to its end.
    virtual void RestartMotion() = 0;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDestroy() override { DropMotion(); }

    /// Binds the springs, or the head if the animator has one, of a model that is at rest.
    void InitSprings();
    bool InitHeadLook();
    /// Marks it active and shows it as was asked for while it loaded.
    void Activate(std::string shadowPath);
    /// As was asked for, with her accessories by their rule.
    void ShowCostume();
    /// Lets go of all that belongs to the model, before that is destroyed.
    void ReleaseModel();

    /// Adopts a "skip" motion if one of its name is playing.
    bool SkipsTo(const Ref<dvn::SubBase::Motion>& motion);
    /// Makes way for another motion, releasing whoever must hear of the end of the current one.
    void EndMotion();
    /// No other motion follows.
    void DropMotion();

    int id_ = 0;
    float radius_ = 0.5f, modelSize_ = 1, bodyHeight_ = 0;
    Handle<engine::Animator> animator_;
    Ref<dvn::SubBase::Motion> motion_;
    bool enableAccessory_ = false;

private:
    void BaseCharaVisible(bool visible);
    void ShowAccessories();
    void SetShadow(bool visible);
    void UpdateMotionState();

    model::SpringManager springs_;
    model::HeadLookController look_;
    float motionNormalizedTime_ = 0;
    Handle<engine::AudioSource> audioSource_;
    std::string shadowPath_;
    Handle<engine::Renderer> shadow_;
    std::vector<Handle<AccessoryController>> accessories_;
    std::vector<Handle<engine::Renderer>> renderers_;
    std::vector<Handle<engine::Collider>> colliders_;
};

}  // namespace orsol::controller
