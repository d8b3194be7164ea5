#pragma once

#include "engine/ui/text.h"

namespace engine {

/// Overrides what a node asks of the layout group or fitter that sizes it. Negative values say nothing.
class LayoutItem final : public Component {
public:
    /// The group neither moves nor counts the node.
    bool ignoreLayout = false;
    Vec2 preferredSize{-1};
    /// Its weight when spare room along a row or column is shared out.
    float flexible = 0;

    void Bind(Fields& f) override;
};

/// Places the active children of its node, in every frame's layout phase. Axis 0 is x and 1 is y.
class LayoutGroup : public Component {
public:
    Edges padding;
    Alignment align = Alignment::UpperLeft;
    /// Scales the node down, toward its pivot, until its rectangle holds all children. It never grows beyond scale 1.
    bool shrinkToFit = false;

    /// The extent that holds all children.
    virtual float Preferred(int axis) const = 0;
    virtual void Arrange(int axis) = 0;
    /// The scale at which the rectangle holds something of that extent.
    float FittingScale(Vec2 extent) const;

    void Bind(Fields& f) override;
};

/// Children in a line. They keep their own sizes unless told otherwise.
class LineLayout : public LayoutGroup {
public:
    float spacing = 0;
    /// Gives each child its preferred width or height, such as that of its text.
    bool controlWidth = false, controlHeight = false;
    /// Along the line: shares the spare room among the children. Across it: stretches them to the group.
    bool expandWidth = false, expandHeight = false;

    float Preferred(int axis) const override;
    void Arrange(int axis) override;
    void Bind(Fields& f) override;

protected:
    explicit LineLayout(int axis) : along_(axis) {}

private:
    bool Expands(int axis) const { return axis == 0 ? expandWidth : expandHeight; }
    float Wanted(Node& child, int axis) const;

    int along_;
};

class RowLayout final : public LineLayout {
public:
    RowLayout() : LineLayout(0) {}
};

class ColumnLayout final : public LineLayout {
public:
    ColumnLayout() : LineLayout(1) {}
};

/// Children of one size, row by row; column by column when `rows` is given.
class GridLayout final : public LayoutGroup {
public:
    Vec2 cellSize{100};
    Vec2 spacing{0};
    /// With neither, as many columns as fit, or those with which `shrinkToFit` shrinks least.
    int columns = 0, rows = 0;

    float Preferred(int axis) const override;
    void Arrange(int axis) override;
    void Bind(Fields& f) override;

private:
    glm::ivec2 Shape(int count) const;
    float Extent(glm::ivec2 shape, int axis) const;
};

/// Gives its node the size that its layout group or graphic prefers.
class ContentFitter final : public Component {
public:
    bool fitWidth = false, fitHeight = false;

    void Bind(Fields& f) override;
};

/// Runs the groups and fitters on and below a node now, for code that needs their result within this frame.
void LayOutNow(Node& node);

}  // namespace engine
