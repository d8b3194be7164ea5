#pragma once

#include <glm/mat3x2.hpp>

#include "engine/render/gl.h"
#include "engine/render/graphics.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

/// Private to the UI: the vertices of quads, four for each, in the graphics card's memory.
class QuadBuffer {
public:
    struct Vertex {
        Vec2 position, uv;
        std::uint32_t color;
    };
    std::vector<Vertex> vertices;
    /// To be cleared when `vertices` change.
    bool uploaded = false;

    /// Binds the vertex array, once it holds the latest vertices.
    void Bind();

private:
    std::size_t indexedQuads_ = 0;
    gl::Object vertexArray_{gl::Object::Kind::VertexArray};
    gl::Object vertexBuffer_{gl::Object::Kind::Buffer}, indexBuffer_{gl::Object::Kind::Buffer};
};

/// Private to the UI: draws one canvas, and keeps its vertices for as long as nothing on it changes.
class CanvasBatch final : public Drawable {
public:
    explicit CanvasBatch(Canvas& canvas) : canvas_(canvas) {}
    virtual ~CanvasBatch() = default;

    /// All of a frame's work that needs no GL context.
    void Prepare();
    void Draw(const View& view, int part) override;

private:
    /// What a node hands down to its children. The clip is in the canvas's space.
    struct Inherited {
        Color tint;
        bool interactable = true;
        Rect clip;
    };
    struct Item {
        /// Borrowed for the frame in which the item was collected.
        const Graphic* graphic;
        std::uint64_t version;
        glm::mat3x2 placement;
        Color color, tint;
        bool additive;
        Rect clip;
        bool operator==(const Item&) const = default;
    };
    struct Call {
        Texture* texture;
        Rect clip;
        bool opaque;
        int firstQuad, quadCount;
    };

    glm::mat3x2 PlacementOf(const Node& node) const;
    void Collect(Node& node, Inherited state);
    void CollectGraphic(Graphic& graphic, const Inherited& state);
    void AddVertices(const Item& item);

    Canvas& canvas_;
    CanvasMode mode_ = CanvasMode::Overlay;
    Mat4 canvasToWorld_{1}, worldToCanvas_{1};
    Rect extent_;
    std::vector<Item> items_, previousItems_;
    QuadBuffer quads_;
    std::vector<Call> calls_;
};

}  // namespace engine
