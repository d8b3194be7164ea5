#pragma once

#include <array>

#include "engine/scene/component.h"

namespace engine {

/// A node's rectangle inside its parent's; y points up. Changes reach the node's position and its children at once.
class RectTransform final : public Component {
public:
    /// As fractions of the parent's rectangle. Changing them keeps the anchored position and the size delta.
    Vec2 AnchorMin() const { return anchorMin_; }
    Vec2 AnchorMax() const { return anchorMax_; }
    void SetAnchors(Vec2 min, Vec2 max);
    /// The point of the rectangle, as a fraction of it, that lies at the node's position.
    Vec2 Pivot() const { return pivot_; }
    void SetPivot(Vec2 pivot);
    /// The pivot's offset from its place between the anchors.
    Vec2 AnchoredPosition() const { return anchored_; }
    void SetAnchoredPosition(Vec2 position);
    /// The size less the distance between the anchors.
    Vec2 SizeDelta() const { return sizeDelta_; }
    void SetSizeDelta(Vec2 delta);

    Vec2 Size() const { return size_; }
    /// Whatever the anchors.
    void SetSize(Vec2 size) { SetSizeDelta(sizeDelta_ + size - size_); }
    void SetWidth(float width) { SetSize({width, size_.y}); }
    void SetHeight(float height) { SetSize({size_.x, height}); }
    /// The corners' offsets from their anchors.
    Vec2 OffsetMin() const { return anchored_ - sizeDelta_ * pivot_; }
    Vec2 OffsetMax() const { return OffsetMin() + sizeDelta_; }
    void SetOffsets(Vec2 min, Vec2 max);
    /// Covers the parent exactly.
    void Fill();

    /// In the node's own space.
    Rect LocalRect() const { return {-size_.x * pivot_.x, -size_.y * pivot_.y, size_.x, size_.y}; }
    /// Bottom-left, top-left, top-right, bottom-right.
    std::array<Vec3, 4> WorldCorners() const;

    void Bind(Fields& f) override;

private:
    friend class Node;
    friend class World;
    Rect ParentRect() const;
    Vec2 AnchorPoint() const;
    void Place();
    void FollowNode();

    Vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, anchored_{0}, sizeDelta_{100}, size_{100};
    Rect placed_;
};

}  // namespace engine
