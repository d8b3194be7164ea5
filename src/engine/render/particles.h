#pragma once

#include "engine/render/renderer.h"

namespace engine {

/// Emits small pictures that face the camera, on scaled time. Ranges are "least most". See docs/assets.md.
class ParticleSystem : public Renderer {
public:
    /// Where particles start and head: outward from a ball, outward from a ring in the xz plane, or up +y from a
    /// disc (`Cone`) or a box.
    ENGINE_MEMBER_ENUM(Shape, Sphere, Ring, Cone, Box)

    bool playOnEnable = true, loop = false;
    float delay = 0, duration = 1;
    /// Particles a second, and particles at the start of each round.
    float rate = 0;
    int burst = 0, maxParticles = 200;
    Shape shape = Shape::Sphere;
    float radius = 0, coneAngle = 25;
    Vec3 box{1};
    Vec2 lifetime{1}, speed{1}, startSize{0.1f}, angle{0}, spin{0};
    Vec3 gravity{0};
    float drag = 0;
    /// Each particle's colour goes from one to the other during its life.
    Color startColor, endColor;
    /// Factors over a life from 0 to 1. Without keys the size stays and the alpha fades in and out.
    Curve sizeOverLife, alphaOverLife;
    /// Particles stay behind when the node moves.
    bool worldSpace = false;
    /// Drawn over the overlay canvases, in screen units, instead of by cameras.
    bool overlay = false;

    /// These four include the systems below this node. `Stop` ends the emission and lets the particles die.
    void Play();
    void Stop();
    void Clear();
    /// Whether any still emits or has particles.
    bool IsPlaying() const;
    int ParticleCount() const { return static_cast<int>(particles_.size()); }

    Bounds WorldBounds() const override;
    void Enqueue(const View& view, DrawQueue& queue) override;
    void Draw(const View& view, int part) override;
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    struct Particle {
        Vec3 position, velocity;
        float age, lifetime, size, angle, spin;
    };
    void Restart();
    void Emit(int count);
    void AdvanceEmission(float seconds);
    Vec3 WorldPosition(const Particle& particle) const;

    std::vector<Particle> particles_;
    bool emitting_ = false, burstDue_ = false;
    float time_ = 0, owed_ = 0;
};

}  // namespace engine
