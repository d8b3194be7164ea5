#pragma once

#include "engine/assets/asset.h"
#include "engine/assets/picture.h"
#include "engine/render/gl.h"

namespace engine {

/// A picture to draw with. Texture coordinates start bottom-left. It needs no GL context until it is drawn.
class Texture : public Asset {
public:
    enum class Wrap { Clamp, Repeat };
    /// `Mipmap` is for pictures that are seen much smaller than they are; it builds its levels at first use.
    enum class Filter { Linear, Mipmap };

    /// "<name>.png", ".jpg", ".jpeg" or ".svg".
    static Ref<Texture> Load(AssetSource& source, std::string_view name);
    /// One opaque white pixel.
    static const Ref<Texture>& White();

    explicit Texture(Picture picture);
    /// Takes half the memory, for it keeps what is written only until that is uploaded. It cannot be read back, and
    /// what was never written is undefined.
    static Ref<Texture> WriteOnly(int width, int height);

    int Width() const { return size_.x; }
    int Height() const { return size_.y; }
    Vec2 Size() const { return size_; }
    /// Whether no pixel lets anything through, so that blending can be left out.
    bool IsOpaque() const { return opaque_; }

    /// Whether a write-only texture's pixels have gone with the GL context.
    bool IsLost() const { return writeOnly_ && sampling_ && !texture_.Exists(); }

    /// Not premultiplied, top row first.
    virtual Picture ReadPixels() { return picture_; }
    /// Copies `patch` in with its top-left corner at (x, y), counted from the top-left. Throws when it does not fit.
    void Write(int x, int y, Picture patch);

    /// Binds it to the active texture unit, uploading what has changed. Samples are premultiplied.
    void Bind(Wrap wrap = Wrap::Clamp, Filter filter = Filter::Linear);

protected:
    /// Has no pixels in memory.
    Texture(int width, int height);
    unsigned GlName() { return texture_.Name(); }

private:
    struct Patch {
        int x, y;
        Picture picture;
    };
    void Upload(int x, int y, const Picture& picture);

    Picture picture_;
    glm::ivec2 size_;
    bool opaque_ = false, writeOnly_ = false;
    gl::Object texture_{gl::Object::Kind::Texture};
    std::vector<Patch> toUpload_;
    bool hasMipmaps_ = false;
    std::optional<std::pair<Wrap, Filter>> sampling_;
};

/// A texture that cameras draw into, with alpha, depth and, for `samples` above 1, multisampling.
class RenderTexture final : public Texture {
public:
    RenderTexture(int width, int height, int samples = 1);

    /// Transparent until something has been drawn.
    Picture ReadPixels() override;

    /// For drawing code: makes it the GL target; makes what was drawn readable.
    void BeginDrawing();
    void EndDrawing();

private:
    void Allocate();

    int samples_;
    gl::Object framebuffer_{gl::Object::Kind::Framebuffer}, sampledFramebuffer_{gl::Object::Kind::Framebuffer};
    gl::Object depth_{gl::Object::Kind::Renderbuffer}, sampledColor_{gl::Object::Kind::Renderbuffer};
};

}  // namespace engine
