#pragma once

#include "engine/engine.h"

namespace Kp {

/// Logging and drawing for development. Unless it says otherwise, nothing here acts while it is not enabled.
class Debug {
public:
    struct Line {
        Vec3 start, end;
        engine::Color color;
        bool depthTest;
        double until;
    };

    /// Off after a reset.
    static bool IsEnable();
    static void SetEnable(bool enable);

    /// Stops scaled time.
    static void Break();
    static void Log(const std::string& message);
    static void LogWarning(const std::string& message);
    static void LogError(const std::string& message);
    /// Throws `engine::UsageError`, enabled or not.
    static void Assert(bool condition);

    /// Runs a function, enabled or not, and gives its result.
    template <class F, class... Args>
    static decltype(auto) MethodRuntimeCalculate(F&& function, Args&&... arguments) {
        return std::invoke(std::forward<F>(function), std::forward<Args>(arguments)...);
    }

    static void DrawLine(Vec3 start, Vec3 end, engine::Color color = {}, float duration = 0, bool depthTest = true);
    static void DrawRay(Vec3 start, Vec3 direction, engine::Color color = {}, float duration = 0,
                        bool depthTest = true);
    /// The three axes of a pose.
    static void DrawVector3(Vec3 position, Quat rotation, float length);
    static void DebugDrawCube(Vec3 center, Vec3 halfExtents, engine::Color color);
    /// The lines whose time has not run out. They are for tools and tests; the game's cameras do not draw them.
    static const std::vector<Line>& Lines();
};

/// Removes its node on creation.
class DebugObject : public Component {
protected:
    void OnCreate() override { GetNode().Destroy(); }
};

/// Texts for debug logs; empty while `Debug` is not enabled.
class CreateString {
public:
    static std::string Vector2(Vec2 v);
    static std::string Vector3(Vec3 v);
    static std::string Vector4(engine::Vec4 v);
    static std::string Color(engine::Color c);
};

}  // namespace Kp
