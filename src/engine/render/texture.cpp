/*
 * Holds pictures in memory, top row first and not premultiplied, and hands them to GL
 * premultiplied and bottom row first. Writing changes the picture and queues patches; binding
 * creates the GL texture when there is none, uploads what waits, then sets the levels and the
 * sampling. A render target keeps no picture: its drawing goes straight into its texture, or into
 * a multisampled framebuffer that is resolved into the texture when the drawing ends. Reading it
 * back therefore shows only finished drawing, and turns the rows and the alpha back.
 */
#include "engine/render/texture.h"

#include <GLES3/gl3.h>

#include <cstring>

#include "engine/platform/window.h"

namespace engine {
namespace {

constexpr int kChannels = 4, kFull = 255;

glm::ivec2 CheckedSize(int width, int height) {
    if (width < 1 || height < 1 || width > Picture::kMaxSide || height > Picture::kMaxSide)
        throw UsageError(Format("a texture cannot be {0} x {1} pixels", width, height));
    return {width, height};
}

bool HasOnlyOpaquePixels(const Picture& picture) {
    for (std::size_t i = kChannels - 1; i < picture.pixels.size(); i += kChannels)
        if (picture.pixels[i] != kFull) return false;
    return true;
}

// Rounds to nearest: a channel of 200 under alpha 128 gives (25600 + 127) / 255 = 100. Clear
// pixels become all zero, so a colour hidden in them cannot bleed into their neighbours when GL
// filters.
void Premultiply(const std::uint8_t* from, std::uint8_t* to, int pixels) {
    std::memcpy(to, from, static_cast<std::size_t>(pixels) * kChannels);
    for (const std::uint8_t* end = to + pixels * kChannels; to != end; to += kChannels) {
        const unsigned alpha = to[3];
        if (alpha == kFull) continue;
        if (alpha == 0)
            std::memset(to, 0, kChannels);
        else
            for (int c = 0; c < 3; ++c) to[c] = static_cast<std::uint8_t>((to[c] * alpha + kFull / 2) / kFull);
    }
}

/// From premultiplied, bottom row first, in place. Added light has colour beyond its alpha, and is given the alpha that
/// it needs to show.
void ConvertReadPixels(Picture& picture) {
    const int rowBytes = picture.width * kChannels;
    for (int top = 0, bottom = picture.height - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(picture.At(0, top), picture.At(0, top) + rowBytes, picture.At(0, bottom));
    for (std::size_t i = 0; i < picture.pixels.size(); i += kChannels) {
        std::uint8_t* pixel = &picture.pixels[i];
        // Taking the largest channel as alpha keeps the division below within 255. Added light of
        // (100, 50, 0, 0) gets alpha 100 and becomes (255, 128, 0, 100).
        const int alpha = pixel[3] = *std::max_element(pixel, pixel + kChannels);
        if (alpha == 0 || alpha == kFull) continue;
        for (int c = 0; c < 3; ++c) pixel[c] = static_cast<std::uint8_t>((pixel[c] * kFull + alpha / 2) / alpha);
    }
}

// Attaches to whichever framebuffer is bound. Zero samples gives plain storage, which GL requires
// beside a texture that is not multisampled.
void AttachStorage(gl::Object& buffer, GLenum attachment, GLenum format, int samples, glm::ivec2 size) {
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Name());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Name());
}

}  // namespace

Ref<Texture> Texture::Load(AssetSource& source, std::string_view name) {
    const auto file = source.Find(name, {".png", ".jpg", ".jpeg", ".svg"});
    if (!file) return nullptr;
    const bool vector = ToLower(file->path).ends_with(".svg");
    return MakeRef<Texture>(vector ? RasterizeSvg(file->bytes, file->path) : DecodePicture(file->bytes, file->path));
}

const Ref<Texture>& Texture::White() {
    static const Ref<Texture> white = [] {
        Picture picture(1, 1);
        std::ranges::fill(picture.pixels, kFull);
        return MakeRef<Texture>(std::move(picture));
    }();
    return white;
}

// The size and the opacity are read from the member, not from the moved-from parameter, so
// `picture_` must stay declared before them.
Texture::Texture(Picture picture)
    : picture_(std::move(picture)),
      size_(CheckedSize(picture_.width, picture_.height)),
      opaque_(HasOnlyOpaquePixels(picture_)) {}

Texture::Texture(int width, int height) : size_(CheckedSize(width, height)) {}

Ref<Texture> Texture::WriteOnly(int width, int height) {
    // MakeRef cannot reach the protected constructor, so a temporary is built here and moved in.
    const auto texture = MakeRef<Texture>(Texture(width, height));
    texture->writeOnly_ = true;
    return texture;
}

void Texture::Write(int x, int y, Picture patch) {
    const glm::ivec2 room = writeOnly_ ? size_ : glm::ivec2(picture_.width, picture_.height);
    // A patch larger than the texture makes the right side negative, so it is refused at every
    // position.
    if (x < 0 || y < 0 || x > room.x - patch.width || y > room.y - patch.height)
        throw UsageError("a patch does not fit its texture");
    if (patch.pixels.empty()) return;
    // A small opaque patch says nothing about the pixels around it, so only one that covers the
    // whole texture can turn this on. One translucent pixel turns it off.
    opaque_ = (opaque_ || glm::ivec2(patch.width, patch.height) == size_) && HasOnlyOpaquePixels(patch);
    for (int row = 0; row < patch.height && !writeOnly_; ++row)
        std::copy_n(patch.At(0, row), patch.width * kChannels, picture_.At(x, y + row));
    // Before the first bind there is nothing to patch, since that bind uploads the whole picture.
    // A write-only texture has no picture to fall back on, so its patches always wait.
    if (writeOnly_ || texture_.Exists()) toUpload_.push_back({x, y, std::move(patch)});
}

void Texture::Bind(Wrap wrap, Filter filter) {
    const bool fresh = !texture_.Exists();
    glBindTexture(GL_TEXTURE_2D, texture_.Name());
    if (fresh) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size_.x, size_.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        Upload(0, 0, picture_);
        // A new GL texture starts with GL's default sampling, so what was remembered no longer
        // holds.
        sampling_.reset();
    }
    for (const Patch& patch : std::exchange(toUpload_, {})) Upload(patch.x, patch.y, patch.picture);

    // A render target changes too often for its levels to be kept up.
    if (picture_.pixels.empty()) filter = Filter::Linear;
    // Comes after the uploads, which clear the flag, so levels are rebuilt from the new pixels and
    // only when some have changed.
    if (filter == Filter::Mipmap && !std::exchange(hasMipmaps_, true)) glGenerateMipmap(GL_TEXTURE_2D);
    if (sampling_ == std::pair(wrap, filter)) return;
    sampling_ = {wrap, filter};
    const GLint mipmapped = gl::IsSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter == Filter::Mipmap ? mipmapped : GL_LINEAR);
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

void Texture::Upload(int x, int y, const Picture& picture) {
    // GL takes the bottom row first. A strip at a time stays in the processor's cache.
    constexpr int kStripRows = 32;
    const std::size_t rowBytes = static_cast<std::size_t>(picture.width) * kChannels;
    std::vector<std::uint8_t> strip(std::min(kStripRows, picture.height) * rowBytes);
    for (int end = picture.height; end > 0; end -= kStripRows) {
        const int rows = std::min(kStripRows, end);
        for (int row = 0; row < rows; ++row)
            Premultiply(picture.At(0, end - 1 - row), &strip[row * rowBytes], picture.width);
        // Turns a row counted from the top into GL's, counted from the bottom. For 40 rows written
        // at y = 10 into a height of 100, the first strip holds rows 39 to 8 and goes to 100 - 10
        // - 40 = 50; the second holds rows 7 to 0 and goes to 82, just above it.
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, size_.y - y - end, picture.width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                        strip.data());
    }
    hasMipmaps_ = false;
}

RenderTexture::RenderTexture(int width, int height, int samples) : Texture(width, height), samples_(samples) {}

// Runs at the first drawing, when a GL context is there, and leaves the framebuffer that is drawn
// into bound and cleared.
void RenderTexture::Allocate() {
    GLint mostSamples = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    samples_ = std::min(samples_, mostSamples);

    Bind();
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_.Name());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, GlName(), 0);
    if (samples_ > 1) {
        glBindFramebuffer(GL_FRAMEBUFFER, sampledFramebuffer_.Name());
        AttachStorage(sampledColor_, GL_COLOR_ATTACHMENT0, GL_RGBA8, samples_, Size());
    }
    // Depth belongs to the framebuffer bound last: the multisampled one if there is one, otherwise
    // the one around the texture.
    AttachStorage(depth_, GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, samples_, Size());
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        // Without this the framebuffer would count as existing, and the next drawing would skip
        // the allocation and use an incomplete target.
        framebuffer_.Release();
        throw GraphicsError(Format("The graphics driver cannot draw a picture of {0} x {1}", Width(), Height()));
    }
    // Clearing obeys the depth mask, so a mask left off by earlier drawing would keep the depth
    // from being cleared.
    glDepthMask(GL_TRUE);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void RenderTexture::BeginDrawing() {
    if (!framebuffer_.Exists()) Allocate();
    glBindFramebuffer(GL_FRAMEBUFFER, samples_ > 1 ? sampledFramebuffer_.Name() : framebuffer_.Name());
}

void RenderTexture::EndDrawing() {
    if (samples_ > 1) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, sampledFramebuffer_.Name());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer_.Name());
        // Resolving samples needs the same rectangle on both sides. Only colour is copied, as
        // depth is not needed once the drawing has ended.
        glBlitFramebuffer(0, 0, Width(), Height(), 0, 0, Width(), Height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Picture RenderTexture::ReadPixels() {
    Picture picture(Width(), Height());
    if (!framebuffer_.Exists()) return picture;
    // Reads the resolved framebuffer, since GL cannot read pixels from a multisampled one.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_.Name());
    glReadPixels(0, 0, Width(), Height(), GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    ConvertReadPixels(picture);
    return picture;
}

}  // namespace engine
