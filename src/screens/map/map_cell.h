#pragma once

#include "engine/ui/ui.h"
#include "screens/map/map.h"

namespace Orsol::Map {

namespace Extensions {

/// With `recursive`, for every image on its node and below.
void SetAlpha(Image& image, float alpha, bool recursive);

}  // namespace Extensions

/// One cell of the board, with the passages above it and on its left. A tap on it walks there.
class MapCell : public Component, public engine::PointerHandler {
public:
    static Handle<MapCell> Create(Ref<CellData> data);
    /// Whether the client can play that kind of cell without asking the server.
    static bool IsDirectMoveCellType(CellData::Type type);

    /// Shared with the reply and with `Map`.
    Ref<CellData> Cell;

    void Init(Ref<CellData> data);
    void InitArroundCell();
    /// Empty where the board has no cell.
    Handle<MapCell> Neighbour(MoveType direction) const { return neighbours_.at(int(direction) - 1); }

    /// Draws it as reached or, if it is not, as hidden by the fog.
    void Apply();
    void ApplyArroundCell();
    void ApplyDecorationCell();
    void SetDestination(bool shown) { destination_->SetActive(shown && !Map::IsAdjacent); }

    bool CanMove(MoveType direction) const;
    /// The passage only leads here.
    bool IsBlocked(MoveType direction) const { return !CanMove(direction) && CanReturn(direction); }
    /// The passage only leads away.
    bool IsOneway(MoveType direction) const { return CanMove(direction) && !CanReturn(direction); }
    /// The step asks for confirmation.
    bool HasMessage(MoveType direction) const;
    bool CanDirectMove(MoveType direction) const;

    bool IsKnown() const { return grid_->color.a > 0; }
    /// Lifts the fog from the unreached neighbours, and lets it fall on all but the one that is being entered.
    void ShowArroundCell() { ChangeArroundCell(0, 1, MoveType{}); }
    void HideArroundCell(MoveType moveTo) { ChangeArroundCell(1, 0, moveTo); }

    void OnPointerClick(const engine::PointerEvent&) override;
    void Bind(Fields& f) override;

private:
    static Routine AutoMove();

    bool CanReturn(MoveType direction) const;
    /// The picture of the passage to an existing neighbour, whichever of the two holds it.
    Handle<Image> Passage(MoveType direction) const;
    void ChangeArroundCell(float from, float to, MoveType moveTo);
    void TweenAlpha(Handle<Image> image, float from, float to);

    Handle<Image> rootTop_, rootLeft_, grid_;
    std::map<CellData::Type, Handle<Node>> decorations_;
    Handle<Node> destination_;
    std::array<Handle<MapCell>, kDirections.size()> neighbours_;
};

}  // namespace Orsol::Map
