#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/enum.h"
#include "engine/core/math.h"

/// Helpers for the engine's own drawing code, which includes <GLES3/gl3.h> in its source files. Objects can be made
/// and destroyed with no context; all other calls are for use while drawing.
namespace engine::gl {

/// Owns one GL object, made at first use and made again if the context was replaced.
class Object {
public:
    enum class Kind { Buffer, VertexArray, Texture, Framebuffer, Renderbuffer, Program };

    explicit Object(Kind kind) : kind_(kind) {}
    Object(Object&& other) noexcept;
    Object& operator=(Object&& other) noexcept;
    ~Object() { Release(); }

    /// False until `Name` has been called in the current context: the contents must then be uploaded.
    bool Exists() const;
    unsigned Name();
    void Release();

private:
    Kind kind_;
    unsigned name_ = 0;
    int context_ = 0;
};

/// A shader pair in GLSL ES 3.00, given without the #version and precision lines, and compiled at first use.
/// Attributes state their own `layout(location = n)`; samplers read unit 0 unless set.
class Program {
public:
    Program(std::string vertexSource, std::string fragmentSource);

    /// Throws `GraphicsError` when it does not compile.
    void Use();
    /// For the program in use. `uniform` must be a string literal; one that the shaders lack is ignored.
    void Set(const char* uniform, int value);
    void Set(const char* uniform, float value);
    void Set(const char* uniform, Vec2 value);
    void Set(const char* uniform, Vec3 value);
    void Set(const char* uniform, Vec4 value);
    void Set(const char* uniform, const Mat4& value);

private:
    int Location(const char* uniform);

    std::string vertexSource_, fragmentSource_;
    Object program_{Object::Kind::Program};
    std::vector<std::pair<const char*, int>> locations_;
};

/// Textures and targets hold premultiplied alpha, and so must a shader's output. Alpha 0 with a colour adds light.
enum class Blend { Off, Premultiplied };
enum class Depth { Off, Test, TestAndWrite };
/// Front faces are clockwise.
enum class Cull { Off, Back, Front };

/// Every drawable sets these three before it draws. It leaves the scissor and stencil tests off.
void SetState(Blend blend, Depth depth, Cull cull = Cull::Off);

inline Vec4 Premultiplied(Color c) { return {c.r * c.a, c.g * c.a, c.b * c.a, c.a}; }

/// Draws triangles from the bound vertex array's 32-bit indices, and counts the call.
void DrawTriangles(int firstIndex, int indexCount);
/// For code that calls glDraw* itself.
void CountDrawCall();
/// Since the start of the last drawn frame.
int DrawCallCount();
void ResetDrawCallCount();

/// Whether the context draws on the CPU.
bool IsSoftware();

/// For the window.
void OnContextCreated();
void OnContextDestroyed();

}  // namespace engine::gl
