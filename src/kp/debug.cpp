/*
 * Holds the development switch and a list of timed lines, both shared by the static methods and
 * cleared together on an engine reset. Log calls pass through one gate that tests the switch.
 * Drawing appends lines with an end time, and a hook in the input phase removes those that have
 * run out, so readers of the list need not check times.
 */
#include "kp/debug.h"

using engine::Color;
using engine::Time;

namespace Kp {

ENGINE_COMPONENT(DebugObject);

namespace {

bool enabled = false;
std::vector<Debug::Line> lines;

const engine::OnReset reset{[] {
    enabled = false;
    lines.clear();
}};

// The strict comparison keeps a line of zero duration until the first input phase at a later time.
// Unscaled time lets lines expire even while scaled time is stopped, and the hook runs whether or
// not the switch is on.
const engine::OnPhase expireLines{
    engine::Phase::Input,
    [] { std::erase_if(lines, [](const Debug::Line& line) { return line.until < Time::UnscaledNow(); }); }};

void Write(engine::LogLevel level, const std::string& message) {
    if (enabled) engine::Log::Write(level, message);
}

}  // namespace

bool Debug::IsEnable() { return enabled; }
void Debug::SetEnable(bool enable) { enabled = enable; }

// Nothing in this class restores the scale, so the caller has to set it again to resume.
void Debug::Break() {
    if (enabled) Time::SetScale(0);
}

void Debug::Log(const std::string& message) { Write(engine::LogLevel::Info, message); }
void Debug::LogWarning(const std::string& message) { Write(engine::LogLevel::Warning, message); }
void Debug::LogError(const std::string& message) { Write(engine::LogLevel::Error, message); }

void Debug::Assert(bool condition) {
    if (!condition) throw engine::UsageError("assertion failed");
}

void Debug::DrawLine(Vec3 start, Vec3 end, Color color, float duration, bool depthTest) {
    if (enabled) lines.push_back({start, end, color, depthTest, Time::UnscaledNow() + duration});
}

void Debug::DrawRay(Vec3 start, Vec3 direction, Color color, float duration, bool depthTest) {
    DrawLine(start, start + direction, color, duration, depthTest);
}

// Forward is blue, right is red and up is green. No duration is passed, so a lasting display has
// to be drawn anew each frame.
void Debug::DrawVector3(Vec3 position, Quat rotation, float length) {
    DrawRay(position, rotation * engine::kForward * length, {0, 0, 1});
    DrawRay(position, rotation * engine::kRight * length, {1, 0, 0});
    DrawRay(position, rotation * engine::kUp * length, {0, 1, 0});
}

void Debug::DebugDrawCube(Vec3 center, Vec3 halfExtents, Color color) {
    // Bits 0, 1 and 2 choose the side on x, y and z: 5 is +x, -y, +z.
    const auto corner = [&](int bits) {
        return center + halfExtents * Vec3(bits & 1 ? 1 : -1, bits & 2 ? 1 : -1, bits & 4 ? 1 : -1);
    };
    // An edge joins two corners that differ in one bit. Starting only where that bit is clear
    // gives each of the 12 edges once.
    for (int from = 0; from < 8; ++from)
        for (const int axis : {1, 2, 4})
            if (!(from & axis)) lines.push_back({corner(from), corner(from | axis), color, true, Time::UnscaledNow()});
}

// This is the live list: drawing or expiry can invalidate iterators into it.
const std::vector<Debug::Line>& Debug::Lines() { return lines; }

// The switch is tested before formatting, so a disabled call does no formatting work.
std::string CreateString::Vector2(Vec2 v) { return enabled ? Format("x : {0} y : {1} ", v.x, v.y) : ""; }

std::string CreateString::Vector3(Vec3 v) { return enabled ? Format("x : {0} y : {1} z : {2}", v.x, v.y, v.z) : ""; }

std::string CreateString::Vector4(engine::Vec4 v) {
    return enabled ? Format("x : {0} y : {1} z : {2} w : {3}", v.x, v.y, v.z, v.w) : "";
}

std::string CreateString::Color(engine::Color c) {
    return enabled ? Format("r : {0} g : {1} b : {2} a : {3}", c.r, c.g, c.b, c.a) : "";
}

}  // namespace Kp
