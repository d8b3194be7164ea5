/*
 * Sizes and places nodes one axis at a time. LayOutNow lists the fitters and groups from a node
 * downward, runs them for widths, then for heights, and finally sets the scales. Wishes travel up,
 * since PreferredOf may ask a nested group, which asks its own children; sizes travel down, since
 * an outer group places a nested one before that arranges its content. Lines and grids share the
 * same helpers for padding, alignment and run length, so what they measure and what they place
 * agree.
 */
#include "engine/ui/layout_group.h"

#include "engine/scene/fields.h"
#include "engine/ui/roles.h"

namespace engine {
namespace {

using ui::Role;

const LayoutItem* ItemOn(const Node& node) { return ui::EnabledIn<LayoutItem>(node, Role::LayoutItem); }

bool Fits(const ContentFitter* fitter, int axis) {
    return fitter && (axis == 0 ? fitter->fitWidth : fitter->fitHeight);
}

// Measuring and arranging both use this list, so they see the same children in the same order.
std::vector<Node*> PlacedChildren(const Node& parent) {
    std::vector<Node*> children;
    for (int i = 0; i < parent.ChildCount(); ++i) {
        Node& child = parent.Child(i);
        const LayoutItem* item = ItemOn(child);
        if (child.IsActiveSelf() && !(item && item->ignoreLayout)) children.push_back(&child);
    }
    return children;
}

float PreferredOf(Node& node, int axis) {
    // The item's own size wins, then a group's wish, then a graphic's, and last the present size.
    // Zero counts as a size; only a negative value passes the question on.
    if (const auto* item = ItemOn(node); item && item->preferredSize[axis] >= 0) return item->preferredSize[axis];
    if (const auto* group = ui::EnabledIn<LayoutGroup>(node, Role::LayoutGroup)) return group->Preferred(axis);
    if (const auto* graphic = ui::EnabledIn<Graphic>(node, Role::Graphic))
        return axis == 0 ? graphic->PreferredWidth() : graphic->PreferredHeight();
    return node.GetRect().Size()[axis];
}

void Resize(RectTransform& rect, int axis, float extent) {
    Vec2 size = rect.Size();
    // Leaves the rectangle untouched when the difference is mere rounding.
    if (std::abs(size[axis] - extent) < 0.001f) return;
    size[axis] = extent;
    rect.SetSize(size);
}

/// `start` counts from the parent's left or top edge.
void Place(Node& child, int axis, float start, float extent) {
    constexpr Vec2 kTopLeft{0, 1};
    RectTransform& rect = child.GetRect();
    if (rect.AnchorMin() != kTopLeft || rect.AnchorMax() != kTopLeft) {
        // Between stretched anchors the size depends on the parent, so it is read before they
        // move. Once they coincide, the size delta is the size itself.
        const Vec2 size = rect.Size();
        rect.SetAnchors(kTopLeft, kTopLeft);
        rect.SetSizeDelta(size);
    }
    Resize(rect, axis, extent);
    Vec2 position = rect.AnchoredPosition();
    // The position is that of the pivot. With start 10, extent 100 and pivot 0.5, x becomes 60.
    // Downward is negative: with extent 40, y becomes -30.
    position[axis] = axis == 0 ? start + extent * rect.Pivot().x : -start - extent * (1 - rect.Pivot().y);
    if (position != rect.AnchoredPosition()) rect.SetAnchoredPosition(position);
}

float RoomIn(const LayoutGroup& group, int axis) { return (group.GetRect().Size() - group.padding.Total())[axis]; }

/// Where something of that extent starts when the group aligns it.
float AlignedStart(const LayoutGroup& group, int axis, float extent) {
    // With room 300, extent 200, left padding 10 and a share of 0.5, the start is 10 + 50 = 60.
    // Content larger than the room makes this negative, so a centred run overhangs on both sides.
    const float spare = RoomIn(group, axis) - extent;
    return (axis == 0 ? group.padding.left : group.padding.top) + spare * AlignmentShare(group.align)[axis];
}

/// How many lines of that length the cells take.
int LinesFor(int cells, int perLine) { return cells > 0 ? (cells - 1) / perLine + 1 : 0; }

// Three of 100 with spacing 10 take 3 * 110 - 10 = 320. None take 0, not minus one spacing.
float RunLength(int count, float each, float spacing) { return count > 0 ? count * (each + spacing) - spacing : 0; }

// Either pointer may be null, but a listed node has at least one. They are borrowed for the length
// of one LayOutNow.
struct Controlled {
    Node* node;
    ContentFitter* fitter;
    LayoutGroup* group;
};

void CollectControlled(Node& node, std::vector<Controlled>& found) {
    Controlled own{&node, nullptr, nullptr};
    for (int i = 0; i < node.ComponentCount(); ++i) {
        Component& component = node.ComponentAt(i);
        const Role role = component.IsEnabled() ? ui::RoleOf(component) : Role::None;
        if (role == Role::Fitter) own.fitter = &static_cast<ContentFitter&>(component);
        if (role == Role::LayoutGroup) own.group = &static_cast<LayoutGroup&>(component);
    }
    // Added before its descendants, which puts outer groups ahead of the nested ones whose room
    // they set.
    if (own.fitter || own.group) found.push_back(own);
    for (int i = 0; i < node.ChildCount(); ++i)
        if (node.Child(i).IsActiveSelf()) CollectControlled(node.Child(i), found);
}

}  // namespace

ENGINE_COMPONENT(LayoutItem);
ENGINE_COMPONENT(RowLayout);
ENGINE_COMPONENT(ColumnLayout);
ENGINE_COMPONENT(GridLayout);
ENGINE_COMPONENT(ContentFitter);

void LayOutNow(Node& node) {
    std::vector<Controlled> controlled;
    CollectControlled(node, controlled);
    // All widths come first, because the height of a text follows from its width.
    for (int axis : {0, 1})
        for (const auto& [at, fitter, group] : controlled) {
            // The fitter goes first, so the group arranges its children in the size just set.
            if (Fits(fitter, axis)) Resize(at->GetRect(), axis, PreferredOf(*at, axis));
            if (group) group->Arrange(axis);
        }
    for (const auto& [at, fitter, group] : controlled) {
        if (!group || !group->shrinkToFit) continue;
        // Needs the wishes of both axes, so it waits until widths and heights are done.
        const Vec3 scale(group->FittingScale({group->Preferred(0), group->Preferred(1)}));
        if (scale != at->LocalScale()) at->SetLocalScale(scale);
    }
}

void LayoutItem::Bind(Fields& f) {
    f("ignoreLayout", ignoreLayout);
    f("preferredSize", preferredSize);
    f("flexible", flexible);
}

void ContentFitter::Bind(Fields& f) {
    f("fitWidth", fitWidth);
    f("fitHeight", fitHeight);
}

void LayoutGroup::Bind(Fields& f) {
    f("padding", padding);
    f("align", align);
    f("shrinkToFit", shrinkToFit);
}

float LayoutGroup::FittingScale(Vec2 extent) const {
    // A rectangle of 200 by 100 around an extent of 400 by 100 gives shares 0.5 and 1, hence scale
    // 0.5 for both axes.
    const Vec2 share = GetRect().Size() / extent;
    return std::min({1.f, share.x, share.y});
}

void LineLayout::Bind(Fields& f) {
    LayoutGroup::Bind(f);
    f("spacing", spacing);
    f("controlWidth", controlWidth);
    f("controlHeight", controlHeight);
    f("expandWidth", expandWidth);
    f("expandHeight", expandHeight);
}

float LineLayout::Wanted(Node& child, int axis) const {
    const LayoutItem* item = ItemOn(child);
    // A wish counts if the group controls this axis, the child's item names a size or the child
    // fits itself. Otherwise the present size stands, unless the group itself hands it out.
    if ((axis == 0 ? controlWidth : controlHeight) || (item && item->preferredSize[axis] >= 0) ||
        Fits(ui::EnabledIn<ContentFitter>(child, Role::Fitter), axis))
        return PreferredOf(child, axis);
    // The present size of a child that gets a share of the spare room is this group's own doing.
    const bool shares = axis == along_ && (Expands(axis) || (item && item->flexible > 0));
    return shares ? 0 : child.GetRect().Size()[axis];
}

float LineLayout::Preferred(int axis) const {
    const auto children = PlacedChildren(GetNode());
    // Begins with the gaps alone: three children with spacing 10 give 20, to which their extents
    // are added. Across the line the largest child decides.
    float extent = axis == along_ ? RunLength(static_cast<int>(children.size()), 0, spacing) : 0;
    for (Node* child : children)
        extent = axis == along_ ? extent + Wanted(*child, axis) : std::max(extent, Wanted(*child, axis));
    return extent + padding.Total()[axis];
}

void LineLayout::Arrange(int axis) {
    const auto children = PlacedChildren(GetNode());
    const float room = RoomIn(*this, axis);
    // Across the line each child is aligned by itself, and no room is shared out.
    if (axis != along_) {
        for (Node* child : children) {
            const float extent = Expands(axis) ? room : Wanted(*child, axis);
            Place(*child, axis, AlignedStart(*this, axis, extent), extent);
        }
        return;
    }
    const auto weightOf = [&](const Node& child) {
        const LayoutItem* item = ItemOn(child);
        // A child's own weight takes precedence over the 1 that expanding gives to the others.
        return item && item->flexible > 0 ? item->flexible : Expands(axis) ? 1.f : 0.f;
    };
    float weights = 0;
    for (const Node* child : children) weights += weightOf(*child);
    const float wanted = Preferred(axis) - padding.Total()[axis];
    // Without weights nobody gets the spare room, which also avoids dividing by zero below.
    // Children that need more than the room keep their wishes and are not squeezed.
    const float spare = weights > 0 ? std::max(room - wanted, 0.f) : 0;
    // When spare room is shared out the run fills the group, so the alignment shows only when it
    // is not.
    float start = AlignedStart(*this, axis, wanted + spare);
    for (Node* child : children) {
        // Controlled widths 50 and 100 with spacing 10 in a room of 300 leave 140. Weights 1 and 3
        // make them 85 and 205, and with the gap that is 300 again.
        const float extent = Wanted(*child, axis) + (spare > 0 ? spare * weightOf(*child) / weights : 0);
        Place(*child, axis, start, extent);
        start += extent + spacing;
    }
}

void GridLayout::Bind(Fields& f) {
    LayoutGroup::Bind(f);
    f("cellSize", cellSize);
    f("spacing", spacing);
    f("columns", columns);
    f("rows", rows);
}

/// Columns and rows. A short first row keeps the columns that a full one would have.
glm::ivec2 GridLayout::Shape(int count) const {
    // A given number of rows overrides the columns. Seven cells in 3 rows take (7 - 1) / 3 + 1 = 3
    // columns.
    if (rows > 0) return {LinesFor(count, rows), rows};
    if (columns <= 0 && shrinkToFit) {
        const auto scaleOf = [&](glm::ivec2 shape) { return FittingScale({Extent(shape, 0), Extent(shape, 1)}); };
        glm::ivec2 best(count, 1);
        // Tries fewer columns until the best shape needs no shrinking; on a tie the fewer win.
        // Four cells of 100 without gaps or padding in 200 by 200 scale to 0.5 as 4 by 1, to 0.67
        // as 3 by 2 and to 1 as 2 by 2, which ends the search.
        for (int across = count - 1; across > 0 && scaleOf(best) < 1; --across)
            if (const glm::ivec2 shape(across, LinesFor(count, across)); scaleOf(shape) >= scaleOf(best)) best = shape;
        return best;
    }
    // The last column needs no gap after it, so one spacing is added to the room: (320 + 10) /
    // (100 + 10) = 3. The small addition keeps rounding from losing a column that fits exactly.
    const int fitting = ToInt((RoomIn(*this, 0) + spacing.x + 0.001f) / (cellSize.x + spacing.x));
    // At least one column, however narrow the group, since LinesFor divides by this.
    const int across = columns > 0 ? columns : Clamp(fitting, 1, INT16_MAX);
    return {across, LinesFor(count, across)};
}

float GridLayout::Extent(glm::ivec2 shape, int axis) const {
    return RunLength(shape[axis], cellSize[axis], spacing[axis]) + padding.Total()[axis];
}

float GridLayout::Preferred(int axis) const {
    // Where the columns follow from the room, the height depends on the present width, which the
    // earlier pass has settled.
    return Extent(Shape(static_cast<int>(PlacedChildren(GetNode()).size())), axis);
}

void GridLayout::Arrange(int axis) {
    const auto children = PlacedChildren(GetNode());
    const int count = static_cast<int>(children.size());
    const glm::ivec2 shape = Shape(count);
    const float start = AlignedStart(*this, axis, RunLength(shape[axis], cellSize[axis], spacing[axis]));
    for (int i = 0; i < count; ++i) {
        // With 3 rows, cell 5 stands in column 1, row 2; with 3 columns it stands in column 2, row
        // 1.
        const glm::ivec2 cell = rows > 0 ? glm::ivec2(i / rows, i % rows) : glm::ivec2(i % shape.x, i / shape.x);
        Place(*children[i], axis, start + cell[axis] * (cellSize[axis] + spacing[axis]), cellSize[axis]);
    }
}

}  // namespace engine
