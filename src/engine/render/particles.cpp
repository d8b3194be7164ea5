/*
 * Simulates particles on the CPU and builds one mesh of quads from them for each draw. A late
 * update moves and ages the particles, drops the dead and then lets `AdvanceEmission` add new ones
 * through `Emit`. `Restart` sets the clock that paces emission, and `emitting_` says whether it
 * runs. Cameras reach a system through the queue that `Enqueue` fills; one with `overlay` set
 * stays out of it and is drawn by the overlay pass, from a roster of its own.
 */
#include "engine/render/particles.h"

#include <GLES3/gl3.h>

#include "engine/render/roster.h"
#include "engine/render/surface.h"

namespace engine {
namespace {

constexpr int kMostParticles = 10000;
/// After the canvases.
constexpr int kOverlayOrder = 100;

Roster<ParticleSystem> systems;

const OnOverlayPass drawOverlay{[](const View& view) {
                                    systems.ForEachRunning([&](ParticleSystem& system) {
                                        if (system.overlay) system.Draw(view, 0);
                                    });
                                },
                                kOverlayOrder};

// White all over, with alpha falling from the middle to 0 at the rim. Pixels 0 and 31 map to -1
// and 1, so the dot reaches the picture's edges without being cut off.
const Ref<Texture>& SoftDot() {
    static const Ref<Texture> dot = [] {
        constexpr int kSide = 32;
        Picture picture(kSide, kSide);
        for (int y = 0; y < kSide; ++y) {
            for (int x = 0; x < kSide; ++x) {
                const float inside = Clamp01(1 - glm::length(Vec2(x, y) / (kSide - 1.f) * 2.f - 1.f));
                std::fill_n(picture.At(x, y), 3, 255);
                picture.At(x, y)[3] = static_cast<std::uint8_t>(255 * glm::smoothstep(0.f, 1.f, inside));
            }
        }
        return MakeRef<Texture>(std::move(picture));
    }();
    return dot;
}

float Pick(Vec2 range) { return Lerp(range.x, range.y, Random::Value()); }

Vec3 AroundUp() { return Euler(0, Pick({0, 360}), 0) * kForward; }

/// Evenly spread over the directions within `degrees` of straight up.
Vec3 WithinCone(float degrees) {
    // Bands of equal height on a sphere have equal areas, so an even height gives even directions.
    // 25 degrees picks from about 0.906 to 1, and 180 from -1 to 1, the whole sphere. The `max`
    // below keeps rounding from putting a negative number under the root.
    const float height = Pick({std::cos(degrees * kDegToRad), 1});
    return kUp * height + AroundUp() * std::sqrt(std::max(0.f, 1 - height * height));
}

/// Where a particle starts, and its heading.
Ray Launch(const ParticleSystem& system) {
    using enum ParticleSystem::Shape;
    // The square root spreads the starts evenly over the disc: half of them lie beyond 0.71 of the
    // radius, where half of the area is.
    if (system.shape == Cone)
        return {AroundUp() * (system.radius * std::sqrt(Random::Value())), WithinCone(system.coneAngle)};
    if (system.shape == Box)
        return {system.box * (Vec3{Random::Value(), Random::Value(), Random::Value()} - 0.5f), kUp};
    const Vec3 outward = system.shape == Ring ? AroundUp() : WithinCone(180);
    return {outward * system.radius, outward};
}

// Full from 0.1 to 0.6 of the life; at 0.05 and at 0.8 it is 0.5.
float FadeInAndOut(float life) { return Clamp01(std::min(life * 10, (1 - life) * 2.5f)); }

}  // namespace

ENGINE_COMPONENT(ParticleSystem);

void ParticleSystem::Play() {
    for (const auto& system : GetNode().GetAllInChildren<ParticleSystem>()) system->Restart();
}

void ParticleSystem::Stop() {
    for (const auto& system : GetNode().GetAllInChildren<ParticleSystem>()) system->emitting_ = false;
}

void ParticleSystem::Clear() {
    for (const auto& system : GetNode().GetAllInChildren<ParticleSystem>()) system->particles_.clear();
}

// A system that still waits out its delay counts too, as `Restart` sets `emitting_` at once.
bool ParticleSystem::IsPlaying() const {
    return std::ranges::any_of(GetNode().GetAllInChildren<ParticleSystem>(),
                               [](const auto& system) { return system->emitting_ || !system->particles_.empty(); });
}

void ParticleSystem::Restart() {
    emitting_ = burstDue_ = true;
    // Emission waits until this has risen to 0. Particles that are still alive stay.
    time_ = -delay;
    owed_ = 0;
}

void ParticleSystem::Emit(int count) {
    // With 200 allowed and 190 alive, a request for 50 makes 10, and the rest is dropped, not
    // postponed. A negative count makes none.
    count = std::min(count, Clamp(maxParticles, 0, kMostParticles) - ParticleCount());
    const Mat4 space = worldSpace ? GetNode().LocalToWorld() : Mat4(1);
    for (int i = 0; i < count; ++i) {
        const Ray start = Launch(*this);
        particles_.push_back({.position = space * Vec4(start.origin, 1),
                              .velocity = space * Vec4(start.direction * Pick(speed), 0),
                              .age = 0,
                              .lifetime = Pick(lifetime),
                              .size = Pick(startSize),
                              .angle = Pick(angle),
                              .spin = Pick(spin)});
    }
}

void ParticleSystem::AdvanceEmission(float seconds) {
    const float before = std::exchange(time_, time_ + seconds);
    if (time_ < 0) return;
    if (std::exchange(burstDue_, false)) Emit(burst);
    // Pays neither for the delay, which lies before 0, nor, without `loop`, for time past
    // `duration`. At a rate of 10, a step of 0.02 s owes 0.2; the fraction is carried over, so low
    // rates still emit.
    owed_ += rate * ((loop ? time_ : std::min(time_, duration)) - std::max(before, 0.f));
    Emit(ToInt(owed_));
    owed_ -= std::floor(owed_);
    if (time_ < duration) return;
    // A loop has its next burst due at the following update and keeps the overshoot: 1.05 in
    // rounds of 1 goes on from 0.05. Without `loop` the emission ends here.
    emitting_ = burstDue_ = loop;
    time_ = duration > 0 ? Repeat(time_, duration) : 0;
}

void ParticleSystem::OnLateUpdate() {
    const float seconds = Time::Delta();
    for (Particle& particle : particles_) {
        // Clamped so that strong drag in a long frame stops a particle instead of turning it
        // round: 5 over 0.3 s would give -0.5.
        particle.velocity = (particle.velocity + gravity * seconds) * Clamp01(1 - drag * seconds);
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
        particle.age += seconds;
    }
    // Comes before emission, so that the dead make room under the cap.
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (emitting_) AdvanceEmission(seconds);
}

Vec3 ParticleSystem::WorldPosition(const Particle& particle) const {
    return worldSpace ? particle.position : GetNode().TransformPoint(particle.position);
}

Bounds ParticleSystem::WorldBounds() const {
    Bounds bounds;
    const float scale = std::abs(GetNode().WorldScale().x);
    for (const Particle& particle : particles_)
        bounds.Add(Bounds::Around(WorldPosition(particle), Vec3(particle.size * scale)));
    return bounds;
}

void ParticleSystem::Enqueue(const View&, DrawQueue& queue) {
    // The system is sorted as a whole, by its node's position; its own particles are drawn in list
    // order.
    if (!overlay && !particles_.empty()) queue.AddTransparent(*this, GetNode().Position(), sortingOrder);
}

void ParticleSystem::Draw(const View& view, int) {
    if (particles_.empty()) return;
    MeshData data;
    const float scale = GetNode().WorldScale().x;
    for (const Particle& particle : particles_) {
        const float life = InverseLerp(0, particle.lifetime, particle.age);
        Color color = Lerp(startColor, endColor, life);
        color.a *= alphaOverLife.keys.empty() ? FadeInAndOut(life) : alphaOverLife.Evaluate(life);
        const float size = particle.size * scale * (sizeOverLife.keys.empty() ? 1 : sizeOverLife.Evaluate(life));
        const Quat turn = AngleAxis(particle.angle, view.forward);
        const Vec3 center = WorldPosition(particle), right = turn * view.right * size, up = turn * view.up * size;

        const auto first = static_cast<std::uint32_t>(data.positions.size());
        for (const Vec2& uv : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
            data.positions.push_back(center + right * (uv.x - 0.5f) + up * (uv.y - 0.5f));
            data.uvs.push_back(uv);
            data.colors.push_back(color);
        }
        // Two triangles, clockwise as `MeshData` asks. The third particle has `first` = 8 and adds
        // 8, 9, 10 and 8, 10, 11.
        data.indices.insert(data.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    data.normals.assign(data.positions.size(), -view.forward);

    // A copy, so that the changes below don't reach the component's own material.
    Material material = GetMaterial();
    material.shading = Shading::Unlit;
    if (!material.IsBlended()) material.blend = BlendMode::Additive;
    if (!material.texture) material.texture = SoftDot();
    Mesh mesh(std::move(data));
    mesh.BindForDrawing();
    // The vertices are in world space already, hence the identity matrix. `parts` was left empty,
    // so the mesh has one part of all indices.
    Surface(view, Mat4(1), GetNode().Position(), GetNode().Layer()).Draw(material, mesh.Data().parts.front());
    glBindVertexArray(0);
}

void ParticleSystem::Bind(Fields& f) {
    Renderer::Bind(f);
    f("playOnEnable", playOnEnable);
    f("loop", loop);
    f("delay", delay);
    f("duration", duration);
    f("rate", rate);
    f("burst", burst);
    f("maxParticles", maxParticles);
    f("shape", shape);
    f("radius", radius);
    f("coneAngle", coneAngle);
    f("box", box);
    f("lifetime", lifetime);
    f("speed", speed);
    f("startSize", startSize);
    f("angle", angle);
    f("spin", spin);
    f("gravity", gravity);
    f("drag", drag);
    f("startColor", startColor);
    f("endColor", endColor);
    f("sizeOverLife", sizeOverLife);
    f("alphaOverLife", alphaOverLife);
    f("worldSpace", worldSpace);
    f("overlay", overlay);
    f.Handler("Play", this, &ParticleSystem::Play);
}

void ParticleSystem::OnCreate() {
    Renderer::OnCreate();
    systems.Add(*this);
}

void ParticleSystem::OnEnable() {
    if (playOnEnable) Restart();
}

void ParticleSystem::OnDisable() {
    emitting_ = false;
    particles_.clear();
}

}  // namespace engine
