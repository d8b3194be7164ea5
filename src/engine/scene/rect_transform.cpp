/*
 * Turns anchors, pivot, anchored position and size delta into the node's size and local position.
 * The setters store their values and end in Place, directly or through one another. Place reads
 * the parent's rectangle, moves the node and passes a changed rectangle down to the children,
 * while FollowNode works backwards from the node's position.
 */
#include "engine/scene/rect_transform.h"

#include "engine/scene/fields.h"

namespace engine {

ENGINE_COMPONENT(RectTransform);

void RectTransform::Bind(Fields& f) {
    f("anchorMin", anchorMin_);
    f("anchorMax", anchorMax_);
    f("pivot", pivot_);
    f("anchoredPosition", anchored_);
    f("sizeDelta", sizeDelta_);
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    anchorMin_ = min;
    anchorMax_ = max;
    Place();
}

void RectTransform::SetPivot(Vec2 pivot) {
    pivot_ = pivot;
    Place();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    anchored_ = position;
    Place();
}

void RectTransform::SetSizeDelta(Vec2 delta) {
    sizeDelta_ = delta;
    Place();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    // Solves OffsetMin for the anchored position: offsets 10 and -10 with pivot 0.5 give a delta
    // of -20 and a position of 0.
    sizeDelta_ = max - min;
    SetAnchoredPosition(min + sizeDelta_ * pivot_);
}

void RectTransform::Fill() {
    anchored_ = sizeDelta_ = Vec2(0);
    SetAnchors(Vec2(0), Vec2(1));
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Vec2 min = LocalRect().Min(), max = LocalRect().Max();
    const Node& node = GetNode();
    return {node.TransformPoint({min, 0}), node.TransformPoint({min.x, max.y, 0}), node.TransformPoint({max, 0}),
            node.TransformPoint({max.x, min.y, 0})};
}

Rect RectTransform::ParentRect() const {
    const Node* parent = GetNode().parent_;
    return parent && parent->rect_ ? parent->rect_->LocalRect() : Rect{};
}

// In the parent's space: a parent from -100 to 100, anchors 0 and 1 and pivot 0.25 give -100 + 200
// * 0.25 = -50.
Vec2 RectTransform::AnchorPoint() const {
    const Rect parent = ParentRect();
    return parent.Min() + parent.Size() * (anchorMin_ + (anchorMax_ - anchorMin_) * pivot_);
}

void RectTransform::Place() {
    Node& node = GetNode();
    size_ = ParentRect().Size() * (anchorMax_ - anchorMin_) + sizeDelta_;
    if (const Vec3 position(AnchorPoint() + anchored_, node.position_.z); position != node.position_) {
        node.position_ = position;
        node.MarkWorldStale();
    }
    // Children depend only on this local rectangle, so an unchanged one ends the descent.
    if (std::exchange(placed_, LocalRect()) == LocalRect()) return;
    for (const auto& child : node.children_)
        if (child->rect_) child->rect_->Place();
}

void RectTransform::FollowNode() { anchored_ = Vec2(GetNode().position_) - AnchorPoint(); }

}  // namespace engine
