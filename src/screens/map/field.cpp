/*
 * Draws the map board and moves the player's token over it. The token rests at the centre while
 * the board scrolls beneath, so a cell's place is expressed as the board offset that centres it.
 * Build creates the cells and must run first; Active then makes one of them current, and arrows
 * and moves work from there. A step and the zoom between the near view and the overview run as
 * per-frame coroutines, with Scaling as the shared state that keeps them from overlapping.
 */
#include "screens/map/field.h"

#include "app/asset_pack_resources.h"
#include "app/sound_helper.h"
#include "screens/map/map_registries.h"

namespace Orsol::Map {
namespace {

using engine::NextFrame;
using engine::Time;
using orsol::SoundHelper;

// Distance between the centres of neighbouring cells, by column and by row.
constexpr Vec2 kPitch{168, 160};
constexpr float kStepSeconds = 0.5f, kZoomSeconds = 0.5f;

// Fast at first and slow at the end: half the time gives 1 - 0.125 = 0.875 of the way.
float EaseOutCubic(float t) { return 1 - (1 - t) * (1 - t) * (1 - t); }

}  // namespace

ENGINE_COMPONENT_AS(Flash, "MapFlash");
ENGINE_COMPONENT_AS(Arrow, "MapArrow");
ENGINE_COMPONENT_AS(Background, "MapBackground");
ENGINE_COMPONENT_AS(Field, "MapField");

void Flash::Show() {
    tween_->Restart();
    SetActive(true);
}

void Arrow::Bind(Fields& f) {
    Flash::Bind(f);
    f("arrow", arrow_);
    f("oneway", oneway_);
    f("on", on_);
    f("off", off_);
}

void Arrow::Show(bool isOneway, bool isBlocked) {
    Flash::Show();
    arrow_->sprite = isBlocked ? off_ : on_;
    oneway_->SetActive(isOneway);
}

void Background::SetImage(std::string_view bgName) { AssetPackResources::GetMapBg(bgName, bg_); }

void Background::SetPos(float x, float y) {
    // x is mirrored and y is not, so 0.25 and 0.5 give the anchor 0.75, 0.5. Values outside 0 to 1
    // are clamped to the edges.
    const Vec2 anchor{1 - std::clamp(x, 0.f, 1.f), std::clamp(y, 0.f, 1.f)};
    bg_->GetRect().SetAnchors(anchor, anchor);
    bg_->GetRect().SetPivot(anchor);
}

void Field::Bind(Fields& f) {
    f("flashes", flashes_);
    f("arrows", arrows_);
    f("maps", maps_);
    f("charaBase", charaBase_);
    f("character", character_);
    f("nowAutoMoving", nowAutoMoving_);
    f("background", background_);
    f("scroller", scroller_);
    f("veil", veil_);
    f.Handler("PreMoveTop", this, &Field::PreMoveTop);
    f.Handler("PreMoveLeft", this, &Field::PreMoveLeft);
    f.Handler("PreMoveBottom", this, &Field::PreMoveBottom);
    f.Handler("PreMoveRight", this, &Field::PreMoveRight);
    f.Handler("ToggleScaling", this, &Field::ToggleScaling);
    f.Handler("StopAutoMove", this, &Field::StopAutoMove);
}

void Field::OnCreate() {
    Instance = this;
    scroller_->BeginDrag = {this, [this] { beginPos_ = GetRect().AnchoredPosition(); }};
    scroller_->Drag = {this, [this](Vec2 offset) {
                           // Ignores a drag that goes on after the overview has begun to close.
                           if (Scaling == ScaleMode::Zoom) GetRect().SetAnchoredPosition(beginPos_ + offset);
                       }};
}

void Field::Build(const RefList<CellData>& data) {
    std::vector<Ref<CellData>> cells = data;
    // Sorts a copy, leaving the caller's list alone. Places order by row first, so the two ends
    // give the row range, while columns need a scan of their own. The list must not be empty, as
    // at(0) would throw.
    std::ranges::stable_sort(cells, {}, [](const auto& cell) { return PlaceOf(*cell); });
    MinRow = cells.at(0)->row;
    MaxRow = cells.back()->row;
    const auto [left, right] = std::ranges::minmax(cells, {}, [](const auto& cell) { return cell->col; });
    MinCol = left->col;
    MaxCol = right->col;

    // The member is emptied before the old views are destroyed, so GetMapCell cannot return one of
    // them.
    for (const auto& view : std::exchange(mapCells_, {})) view->GetNode().DestroyNow();
    for (const auto& cell : cells) {
        mapCells_.push_back(MapCell::Create(cell));
        mapCells_.back()->GetRect().SetAnchoredPosition(-CalcPosition(cell->row, cell->col));
    }
    // Separate passes: the whole board is in mapCells_ before InitArroundCell first runs, and that
    // has run on all cells before the first Apply.
    for (const auto& view : mapCells_) view->InitArroundCell();
    for (const auto& view : mapCells_) view->Apply();
    HideDirections();
    // A warp may be taken in the overview, which can then still be dragged.
    scroller_->SetActive(Scaling == ScaleMode::Zoom);
}

void Field::SetCharacter(int characterId) { AssetPackResources::GetSdCharacterIcon(characterId, character_); }

Handle<MapCell> Field::GetMapCell(int row, int col) const {
    const auto found = std::ranges::find(mapCells_, Place{row, col}, [](auto& view) { return PlaceOf(*view->Cell); });
    return found == mapCells_.end() ? nullptr : *found;
}

// The board offset that brings a cell to the centre: three columns and two rows on from the first
// cell gives (-504, 320). The cell itself sits at the negative of this.
Vec2 Field::CalcPosition(int row, int col) const { return Vec2(MinCol - col, row - MinRow) * kPitch; }

void Field::Scroll(Vec2 position) {
    maps_->GetRect().SetAnchoredPosition(position);
    SetBackgroundUV();
}

void Field::SetBackgroundUV() {
    const Vec2 position = maps_->GetRect().AnchoredPosition(), farthest = CalcPosition(MaxRow, MaxCol);
    // Gives 0 at the first column or row and 1 at the last. A single one would divide by zero, so
    // it takes the middle.
    background_->SetPos(MinCol < MaxCol ? position.x / farthest.x : 0.5f,
                        MinRow < MaxRow ? position.y / farthest.y : 0.5f);
}

void Field::Active(int row, int col) {
    const auto view = GetMapCell(row, col);
    if (!view) return;
    Scroll(CalcPosition(row, col));
    Current = view;
    // The exchange opens the cell and tells whether it was closed, so the redraw happens on the
    // first visit alone.
    if (!std::exchange(view->Cell->isOpened, true)) {
        view->Apply();
        view->ApplyArroundCell();
    }
    view->ShowArroundCell();
}

void Field::ShowArrow() {
    if (!Current) return;
    for (std::size_t i = 0; i < kDirections.size(); ++i) {
        const bool open = Current->CanMove(kDirections[i]), blocked = Current->IsBlocked(kDirections[i]);
        if (open) flashes_.at(i)->Show();
        // An open direction gets a flash and an arrow, a blocked one just the arrow. Both lists
        // must follow the order of kDirections.
        if (open || blocked) arrows_.at(i)->Show(Current->IsOneway(kDirections[i]), blocked);
    }
    SetVeil(false);
}

void Field::HideArrow() {
    HideDirections();
    SetVeil(true);
}

// Leaves the veil as it is, unlike HideArrow.
void Field::HideDirections() {
    for (const auto& flash : flashes_) flash->Hide();
    for (const auto& arrow : arrows_) arrow->Hide();
}

void Field::ShowWalk(bool shown) {
    nowAutoMoving_->SetActive(shown && !Map::IsAdjacent);
    if (const auto destination = GetMapCell(Map::Row, Map::Col)) destination->SetDestination(shown);
}

// Reports the wish through preMove and starts no step itself. Needs a current cell, so Active must
// have run.
void Field::PreMove(MoveType direction) {
    if (Current->CanMove(direction)) {
        PlayOk();
        preMove(direction);
    } else if (Current->IsBlocked(direction)) {
        SoundHelper::PlaySe(SoundHelper::SeID::CloseWindow);
    }
}

// If the way is closed, finished is not called.
void Field::Move(MoveType direction, Action finished) {
    if (Current->CanMove(direction)) StartRoutine(MoveRoutine(direction, std::move(finished)));
}

Routine Field::MoveRoutine(MoveType direction, Action finished) {
    const Place curr = PlaceOf(*Current->Cell), next = curr.After(direction);
    HideArrow();
    // The overview frames the board as it stands; a step would carry it off the screen.
    while (!GrowBack()) co_await NextFrame();
    Current->HideArroundCell(direction);
    co_await NextFrame();

    const Vec2 from = CalcPosition(curr.row, curr.col), way = CalcPosition(next.row, next.col) - from;
    for (float elapsed = 0; elapsed < kStepSeconds; elapsed += Time::Delta()) {
        const float t = elapsed / kStepSeconds;
        Scroll(from + way * EaseOutCubic(t));
        // The token rides on the cell that it leaves for half the time, and then glides to the centre.
        const float carried = t < 0.5f ? EaseOutCubic(t) : EaseOutCubic(0.5f) * (1 - EaseOutCubic(2 * t - 1));
        // Moving with the board keeps the token over its old cell until half time. Both formulas
        // give 0.875 there, so it does not jump, and the second then falls to 0 at the end.
        charaBase_->GetRect().SetAnchoredPosition(way * carried);
        co_await NextFrame();
    }
    co_await NextFrame();
    // The loop ends before t reaches 1, so the token and, through Active, the board are put in
    // their exact places here.
    charaBase_->GetRect().SetAnchoredPosition({0, 0});
    Active(next.row, next.col);
    finished();
}

Field::View Field::Overview() const {
    constexpr float kSmallest = 0.3f, kLargest = 0.75f;
    /// What the controls along the edges leave free.
    constexpr Vec2 kRoom{1000, 450}, kCentre{0, 14};
    // The box starts at the origin, where the current cell rests, so that cell is part of the
    // overview.
    Vec2 low(0), high(0);
    for (const auto& view : mapCells_) {
        if (!view->IsKnown()) continue;
        const Vec2 place = maps_->GetRect().AnchoredPosition() - CalcPosition(view->Cell->row, view->Cell->col);
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    // The box spans cell centres, so one pitch is added for the outer halves. Ten columns by five
    // rows measure 1680 by 800, which gives 0.595 and 0.5625; the smaller one fits both ways.
    const Vec2 fitting = kRoom / (high - low + kPitch);
    const float scale = std::clamp(std::min(fitting.x, fitting.y), kSmallest, kLargest);
    // Brings the middle of the box, as scaled, to kCentre.
    return {scale, kCentre - (low + high) / 2.f * scale};
}

Routine Field::ZoomRoutine(View from, View to) {
    const auto show = [this](const View& view) {
        GetNode().SetLocalScale(Vec3(view.scale));
        GetRect().SetAnchoredPosition(view.position);
    };
    for (float elapsed = 0; elapsed < kZoomSeconds; elapsed += Time::Delta()) {
        const float t = elapsed / kZoomSeconds;
        show({std::lerp(from.scale, to.scale, t * t), engine::Lerp(from.position, to.position, t * t)});
        co_await NextFrame();
    }
    co_await NextFrame();
    // The last step of the loop falls short of t = 1, so the end view is set exactly.
    show(to);
}

// While a zoom is running neither branch applies, so further taps do nothing.
void Field::ToggleScaling() {
    if (Scaling == ScaleMode::Zoom) {
        SoundHelper::PlaySe(SoundHelper::SeID::Cancel);
        StartRoutine(ZoomDownRoutine());
    } else if (Scaling == ScaleMode::Default) {
        PlayOk();
        StartRoutine(ZoomUpRoutine());
    }
}

// Made for polling: starts closing the overview if it is open, and is true once the board is back
// in the near view. A zoom that is still opening is waited out first.
bool Field::GrowBack() {
    if (Scaling == ScaleMode::Zoom) ToggleScaling();
    return Scaling == ScaleMode::Default;
}

Routine Field::ZoomUpRoutine() {
    Scaling = ScaleMode::ZoomUp;
    const View near, overview = Overview();
    co_await ZoomRoutine(near, overview);
    Scaling = ScaleMode::Zoom;
    scroller_->SetActive(true);
}

Routine Field::ZoomDownRoutine() {
    // Input stops before the animation takes over the position.
    scroller_->SetActive(false);
    Scaling = ScaleMode::ZoomDown;
    // Starts from the actual transform, since the overview may have been dragged since it opened.
    const View near, overview{GetNode().LocalScale().x, GetRect().AnchoredPosition()};
    co_await ZoomRoutine(overview, near);
    Scaling = ScaleMode::Default;
}

}  // namespace Orsol::Map
