/*
 * Keeps GL objects usable when a context is lost and replaced, and sets the conventions that
 * drawing relies on. The window reports contexts through `OnContextCreated` and
 * `OnContextDestroyed`, which maintain one global context number. An `Object` remembers the number
 * it was made under, so a name from an older context is neither used nor deleted. `Program` builds
 * on that: `Use` links again when its object is gone and forgets the old uniform locations. Blend
 * function, depth function and winding are set once for a context, and `SetState` relies on them.
 */
#include "engine/render/gl.h"

#include <GLES3/gl3.h>
// Needs the types of the one above.
#include <GLES2/gl2ext.h>
#include <malloc.h>

#include "engine/platform/window.h"

namespace engine::gl {
namespace {

/// Each context gets a new number; 0 while there is none.
int currentContext = 0, contextsMade = 0;
bool software = false;
int drawCalls = 0;

void AttachShader(GLuint program, GLenum type, const std::string& source) {
    // Half precision is slower in software, where it has to be converted to and fro.
    const char* pieces[] = {"#version 300 es\nprecision highp float;\nprecision highp sampler2D;\n", source.c_str()};
    const GLuint shader = glCreateShader(type);
    // GL reads the two pieces as one text, in which `#version` has to come first. Null lengths
    // mean that both end in a zero.
    glShaderSource(shader, 2, pieces, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    char log[1024] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    glAttachShader(program, shader);
    // An attached shader is only marked here and lives as long as its program. Doing this before
    // the check means that a failed compile leaves no shader behind.
    glDeleteShader(shader);
    if (!compiled) throw GraphicsError(Format("A shader does not compile: {0}", log));
}

Object Link(const std::string& vertexSource, const std::string& fragmentSource) {
    // If anything below throws, this local deletes the half-made program.
    Object program(Object::Kind::Program);
    AttachShader(program.Name(), GL_VERTEX_SHADER, vertexSource);
    AttachShader(program.Name(), GL_FRAGMENT_SHADER, fragmentSource);
    glLinkProgram(program.Name());
    GLint linked = 0;
    glGetProgramiv(program.Name(), GL_LINK_STATUS, &linked);
    char log[1024] = "";
    glGetProgramInfoLog(program.Name(), sizeof log, nullptr, log);
    if (!linked) throw GraphicsError(Format("A shader does not link: {0}", log));
    return program;
}

/// A software renderer allocates and frees tens of megabytes in every frame. Handing them back to the system each
/// time, as the allocator would, nearly doubles the time of a crowded frame.
void KeepFreedMemory() {
#ifdef __GLIBC__
    mallopt(M_TRIM_THRESHOLD, 128 << 20);
    // Smaller blocks then come from the heap, where the threshold above applies, and not from
    // mappings of their own, which are returned as soon as they are freed.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    // Otherwise every thread would keep a hoard of its own.
    mallopt(M_ARENA_MAX, 1);
#endif
}

void Switch(GLenum feature, bool on) { on ? glEnable(feature) : glDisable(feature); }

}  // namespace

// The source is left with context 0, so its destructor deletes nothing.
Object::Object(Object&& other) noexcept
    : kind_(other.kind_), name_(other.name_), context_(std::exchange(other.context_, 0)) {}

// The object held until now goes to `other`, whose destructor deletes it. The kind has to travel
// along, since it selects the delete call.
Object& Object::operator=(Object&& other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(name_, other.name_);
    std::swap(context_, other.context_);
    return *this;
}

// Without the first test, an object that was never made would seem to exist while no window is
// open, as both numbers are 0 then.
bool Object::Exists() const { return context_ != 0 && context_ == currentContext; }

unsigned Object::Name() {
    if (Exists()) return name_;
    if (currentContext == 0) throw UsageError("drawing with no window open");
    switch (kind_) {
        case Kind::Buffer:
            glGenBuffers(1, &name_);
            break;
        case Kind::VertexArray:
            glGenVertexArrays(1, &name_);
            break;
        case Kind::Texture:
            glGenTextures(1, &name_);
            break;
        case Kind::Framebuffer:
            glGenFramebuffers(1, &name_);
            break;
        case Kind::Renderbuffer:
            glGenRenderbuffers(1, &name_);
            break;
        case Kind::Program:
            name_ = glCreateProgram();
            break;
    }
    context_ = currentContext;
    return name_;
}

// Does nothing for a name from an earlier context: in the current one, the same number may belong
// to another object.
void Object::Release() {
    if (!Exists()) return;
    context_ = 0;
    switch (kind_) {
        case Kind::Buffer:
            return glDeleteBuffers(1, &name_);
        case Kind::VertexArray:
            return glDeleteVertexArrays(1, &name_);
        case Kind::Texture:
            return glDeleteTextures(1, &name_);
        case Kind::Framebuffer:
            return glDeleteFramebuffers(1, &name_);
        case Kind::Renderbuffer:
            return glDeleteRenderbuffers(1, &name_);
        case Kind::Program:
            return glDeleteProgram(name_);
    }
}

Program::Program(std::string vertexSource, std::string fragmentSource)
    : vertexSource_(std::move(vertexSource)), fragmentSource_(std::move(fragmentSource)) {}

void Program::Use() {
    if (!program_.Exists()) {
        // If this throws, `program_` still does not exist, and the next `Use` tries again.
        program_ = Link(vertexSource_, fragmentSource_);
        locations_.clear();
    }
    glUseProgram(program_.Name());
}

int Program::Location(const char* uniform) {
    // Compares addresses, not text, which is why names must be literals. A location of -1 is
    // remembered too, and GL ignores values set there.
    for (const auto& [known, location] : locations_)
        if (known == uniform) return location;
    return locations_.emplace_back(uniform, glGetUniformLocation(program_.Name(), uniform)).second;
}

void Program::Set(const char* uniform, int value) { glUniform1i(Location(uniform), value); }
void Program::Set(const char* uniform, float value) { glUniform1f(Location(uniform), value); }
void Program::Set(const char* uniform, Vec2 value) { glUniform2fv(Location(uniform), 1, &value.x); }
void Program::Set(const char* uniform, Vec3 value) { glUniform3fv(Location(uniform), 1, &value.x); }
void Program::Set(const char* uniform, Vec4 value) { glUniform4fv(Location(uniform), 1, &value.x); }
void Program::Set(const char* uniform, const Mat4& value) {
    glUniformMatrix4fv(Location(uniform), 1, GL_FALSE, &value[0].x);
}

void SetState(Blend blend, Depth depth, Cull cull) {
    Switch(GL_BLEND, blend != Blend::Off);
    Switch(GL_DEPTH_TEST, depth != Depth::Off);
    // The mask also governs clearing: after `Off` or `Test`, a depth clear has no effect until
    // writing is on again.
    glDepthMask(depth == Depth::TestAndWrite);
    Switch(GL_CULL_FACE, cull != Cull::Off);
    if (cull != Cull::Off) glCullFace(cull == Cull::Back ? GL_BACK : GL_FRONT);
}

void DrawTriangles(int firstIndex, int indexCount) {
    // GL wants an offset in bytes: index 6 starts at byte 24.
    glDrawElements(GL_TRIANGLES, indexCount, GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(firstIndex * sizeof(std::uint32_t)));
    CountDrawCall();
}

void CountDrawCall() { ++drawCalls; }
int DrawCallCount() { return drawCalls; }
void ResetDrawCallCount() { drawCalls = 0; }

bool IsSoftware() { return software; }

void OnContextCreated() {
    // Numbers are not reused, so objects of context 1 do not pass for objects of context 2.
    currentContext = ++contextsMade;
    const auto* renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string name = ToLower(renderer ? renderer : "");
    software = Contains(name, "llvmpipe") || Contains(name, "soft");
    if (software) KeepFreedMemory();
    // Half-transparent red is stored as (0.5, 0, 0, 0.5); over opaque blue it gives (0.5, 0, 0.5).
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthFunc(GL_LEQUAL);
    glFrontFace(GL_CW);
    glDisable(GL_DITHER);
    // Some windows encode what is drawn as sRGB, which all our colours are already. A driver that has no such switch
    // ignores this.
    glDisable(GL_FRAMEBUFFER_SRGB_EXT);
}

void OnContextDestroyed() { currentContext = 0; }

}  // namespace engine::gl
