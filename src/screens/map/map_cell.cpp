/*
 * Draws a board cell with its passages, picture and fog, and turns a tap into an automatic walk.
 * Fog is the alpha of the images: `Apply` sets it from `isOpened`, `ChangeArroundCell` fades it
 * around a cell, and `IsKnown` reads it back to decide whether a tap counts. A cell gets its data
 * on creation and its neighbours later from `InitArroundCell`; movement tests and passages depend
 * on those links. A tap arms the walk in `Map` and then runs `AutoMove` on the manager.
 */
#include "screens/map/map_cell.h"

#include "screens/map/map_manager.h"
#include "screens/map/map_registries.h"
#include "ui/popups/confirm_dialog.h"

namespace Orsol::Map {
namespace {

using Type = CellData::Type;

constexpr float kFogSeconds = 0.2f;

}  // namespace

void Extensions::SetAlpha(Image& image, float alpha, bool recursive) {
    image.color.a = alpha;
    if (!recursive) return;
    // Inactive images are included, so that one switched on later already has the right alpha.
    for (const auto& below : image.GetNode().GetAllInChildren<Image>(engine::Inactive::Include)) below->color.a = alpha;
}

ENGINE_COMPONENT(MapCell);

void MapCell::Bind(Fields& f) {
    f("rootTop", rootTop_);
    f("rootLeft", rootLeft_);
    f("grid", grid_);
    // A type without an entry here has no picture, and `ApplyDecorationCell` leaves such a cell
    // bare.
    f("start", decorations_[Type::Start]);
    f("goal", decorations_[Type::Goal]);
    f("reward", decorations_[Type::Reward]);
    f("gold", decorations_[Type::Gold]);
    f("bossBattle", decorations_[Type::BossBattle]);
    f("fixedBattle", decorations_[Type::FixedBattle]);
    f("randomBattle", decorations_[Type::RandomBattle]);
    f("highHealing", decorations_[Type::HighHealing]);
    f("healing", decorations_[Type::Healing]);
    f("damaging", decorations_[Type::Damaging]);
    f("warp", decorations_[Type::Warp]);
    f("specialReward", decorations_[Type::SpecialReward]);
    f("destination", destination_);
}

Handle<MapCell> MapCell::Create(Ref<CellData> data) {
    const auto view = MapTemplates::MapCell()->Instantiate(MapContainers::Field())->Get<MapCell>();
    view->Init(std::move(data));
    return view;
}

void MapCell::Init(Ref<CellData> data) {
    Cell = std::move(data);
    GetNode().SetName(Format("Cell_{0}_{1}", Cell->row, Cell->col));
    ApplyDecorationCell();
}

// Belongs after the whole board is created, for a cell that `Field` does not know yet would stay
// absent here.
void MapCell::InitArroundCell() {
    for (const MoveType direction : kDirections) {
        const Place place = PlaceOf(*Cell).After(direction);
        // Directions count from 1, so Top goes to index 0 and Right to index 3.
        neighbours_.at(int(direction) - 1) = Field::Instance->GetMapCell(place.row, place.col);
    }
}

void MapCell::ApplyDecorationCell() {
    // A finished cell loses its picture, except for the start and the goal.
    const bool lasts = !Cell->isFinished || Cell->type == Type::Start || Cell->type == Type::Goal;
    for (const auto& [type, decoration] : decorations_) decoration->SetActive(type == Cell->type && lasts);
}

// On an unopened cell this sets the alpha to 0, which also undoes what `ShowArroundCell` has
// lifted, so the cell no longer counts as known.
void MapCell::Apply() {
    grid_->sprite = Cell->isOpened ? MapResources::OpenMapCell() : MapResources::CloseMapCell();
    Extensions::SetAlpha(*grid_, Cell->isOpened ? 1 : 0, true);

    const auto draw = [this](Image& passage, MoveType side, int value, auto open, auto close) {
        // False without a neighbour, which is what allows `Neighbour(side)` to be used below.
        const bool exists = CanMove(side) || IsBlocked(side);
        passage.SetActive(exists);
        if (!exists) return;
        // One reached end is enough to show a passage, so opening a cell changes what its
        // neighbours draw too.
        const bool lit = Cell->isOpened || Neighbour(side)->Cell->isOpened;
        passage.sprite = lit ? open(value) : close(value);
        Extensions::SetAlpha(passage, lit ? 1 : 0, true);
    };
    draw(*rootTop_, MoveType::Top, int(Cell->rootTop), MapResources::OpenMapRootV, MapResources::CloseMapRootV);
    draw(*rootLeft_, MoveType::Left, int(Cell->rootLeft), MapResources::OpenMapRootH, MapResources::CloseMapRootH);
}

// The passages below and to the right are held by the neighbours, so `Apply` on this cell alone
// would leave them as they were.
void MapCell::ApplyArroundCell() {
    for (const auto& neighbour : neighbours_)
        if (neighbour) neighbour->Apply();
}

bool MapCell::CanMove(MoveType direction) const {
    const auto next = Neighbour(direction);
    return next && Leads(*Cell, direction, *next->Cell);
}

bool MapCell::CanReturn(MoveType direction) const {
    const auto next = Neighbour(direction);
    return next && next->CanMove(Opposite(direction));
}

bool MapCell::HasMessage(MoveType direction) const {
    if (!IsOneway(direction)) return false;
    // `IsOneway` has shown that the neighbour exists. Top and Left, 1 and 2, are held by this
    // cell, the other two by the neighbour.
    const CellData& holder = direction <= MoveType::Left ? *Cell : *Neighbour(direction)->Cell;
    return direction == MoveType::Top || direction == MoveType::Bottom ? holder.hasMessageTop : holder.hasMessageLeft;
}

bool MapCell::IsDirectMoveCellType(Type type) {
    return type != Type::Goal && type != Type::BossBattle && type != Type::FixedBattle && type != Type::RandomBattle &&
           type != Type::Warp;
}

bool MapCell::CanDirectMove(MoveType direction) const {
    if (!CanMove(direction)) return false;
    const CellData& next = *Neighbour(direction)->Cell;
    // Once finished, even a battle or a warp can be entered directly.
    return next.isFinished || IsDirectMoveCellType(next.type);
}

Handle<Image> MapCell::Passage(MoveType direction) const {
    if (direction == MoveType::Top) return rootTop_;
    // Bottom and Right become the neighbour's Top and Left, so the call goes at most one cell
    // further.
    return direction == MoveType::Left ? rootLeft_ : Neighbour(direction)->Passage(Opposite(direction));
}

void MapCell::ChangeArroundCell(float from, float to, MoveType moveTo) {
    for (const MoveType direction : kDirections) {
        // `MoveType{}` equals none of the directions, so `ShowArroundCell` leaves out no side. A
        // passage that only leads here also reveals its cell.
        if (direction == moveTo || !(CanMove(direction) || IsBlocked(direction))) continue;
        const auto next = Neighbour(direction);
        if (next->Cell->isOpened) continue;
        TweenAlpha(next->grid_, from, to);
        // Fades the passages between two unopened cells. One that touches an opened cell is left
        // alone, since it stays lit.
        for (const MoveType onward : kDirections)
            if (const auto beyond = next->Neighbour(onward); beyond && !beyond->Cell->isOpened)
                TweenAlpha(next->Passage(onward), from, to);
    }
}

void MapCell::TweenAlpha(Handle<Image> image, float from, float to) {
    engine::Tween(kFogSeconds, {this, [=](float t) { Extensions::SetAlpha(*image, std::lerp(from, to, t), true); }});
}

void MapCell::OnPointerClick(const engine::PointerEvent&) {
    const CellData& current = *Field::Instance->Current->Cell;
    // The token's own cell is dropped here, because `Search` finds no walk to it and the error
    // would appear.
    if (!IsKnown() || PlaceOf(current) == PlaceOf(*Cell)) return;
    if (Map::Search(current.row, current.col, Cell->row, Cell->col))
        MapManager::Instance->StartRoutine(AutoMove());
    else
        UI::ConfirmDialog::CreateOkDialog("エラー", "その場所には移動することが出来ません。")->SetHeight(200).Show();
}

// Asks `GrowBack` once a frame under the veil, then asks for the step at `Map::Index`. The walk
// may be stopped during the wait, so it is tested twice: in the loop to end the waiting, and
// afterwards to keep the index inside `Route`.
Routine MapCell::AutoMove() {
    const auto field = Field::Instance;
    field->SetVeil(true);
    while (Map::IsRouteExists() && !field->GrowBack()) co_await engine::NextFrame();
    field->SetVeil(false);
    if (Map::IsRouteExists()) field->PreMove(Map::Route[Map::Index]);
}

}  // namespace Orsol::Map
