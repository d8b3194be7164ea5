#pragma once

#include "screens/map/map_cell.h"
#include "ui/widgets/scroller.h"

namespace Orsol::Map {

/// The glow beside the token in a direction that is open.
class Flash : public Component {
public:
    void Show();
    void Hide() { SetActive(false); }

    void Bind(Fields& f) override { f("tween", tween_); }

private:
    Handle<engine::Tweener> tween_;
};

class Arrow : public Flash {
public:
    void Show(bool isOneway, bool isBlocked);

    void Bind(Fields& f) override;

private:
    Handle<Image> arrow_;
    Handle<Node> oneway_;
    Ref<engine::Sprite> on_, off_;
};

/// A picture larger than the screen, which shifts with the token's place on the board.
class Background : public Component {
public:
    void SetImage(std::string_view bgName);
    void SetPos(float x, float y);

    void Bind(Fields& f) override { f("bg", bg_); }

private:
    Handle<Image> bg_;
};

/// The board: its cells, the token at the centre with its arrows, the steps and the zoom. What a step means is for
/// `MapManager` to say.
class Field : public Component {
public:
    /// `Zoom` is the overview; `ZoomUp` is the way there and `ZoomDown` the way back.
    ENGINE_MEMBER_ENUM(ScaleMode, Default, ZoomUp, Zoom, ZoomDown)

    static inline Handle<Field> Instance;

    /// The player, or the automatic walk, asks for a step that is open.
    Callback<MoveType> preMove;
    /// Empty until `Active`.
    Handle<MapCell> Current;
    ScaleMode Scaling = ScaleMode::Default;
    int MaxRow = 0, MinRow = 0, MaxCol = 0, MinCol = 0;

    /// Needs at least one cell.
    void Build(const RefList<CellData>& data);
    void SetCharacter(int characterId);
    /// Empty outside the board.
    Handle<MapCell> GetMapCell(int row, int col) const;
    /// Where the moving layer brings that cell under the token.
    Vec2 CalcPosition(int row, int col) const;
    /// Puts the token on that cell and opens it.
    void Active(int row, int col);

    /// The arrows are shown while the player may act, and the veil while not.
    void ShowArrow();
    void HideArrow();
    void SetVeil(bool shown) { veil_->SetActive(shown); }
    /// The indicator and the destination marker of `Map`'s walk.
    void ShowWalk(bool shown);

    void PreMove(MoveType direction);
    void PreMoveTop() { PreMove(MoveType::Top); }
    void PreMoveLeft() { PreMove(MoveType::Left); }
    void PreMoveBottom() { PreMove(MoveType::Bottom); }
    void PreMoveRight() { PreMove(MoveType::Right); }
    /// Does nothing in a direction that is not open.
    void Move(MoveType direction, Action finished);
    void ToggleScaling();
    /// To be called on every frame until it is true, for a board that is still shrinking can only grow back once it has
    /// shrunk.
    bool GrowBack();
    void StopAutoMove() { Map::Reset(); }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void HideDirections();
    void Scroll(Vec2 position);
    void SetBackgroundUV();
    Routine MoveRoutine(MoveType direction, Action finished);
    struct View {
        float scale = 1;
        Vec2 position{0};
    };
    /// Frames the cells that the player knows, whatever the board's size.
    View Overview() const;
    Routine ZoomRoutine(View from, View to);
    Routine ZoomUpRoutine();
    Routine ZoomDownRoutine();

    /// In the order of `kDirections`.
    std::vector<Handle<Flash>> flashes_;
    std::vector<Handle<Arrow>> arrows_;
    Handle<Node> maps_, charaBase_, nowAutoMoving_, veil_;
    Handle<Image> character_;
    Handle<Background> background_;
    Handle<Scroller> scroller_;
    std::vector<Handle<MapCell>> mapCells_;
    Vec2 beginPos_{0};
};

}  // namespace Orsol::Map
