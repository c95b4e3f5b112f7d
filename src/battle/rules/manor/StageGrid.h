#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace game {

class StageGrid;

/// A square on which something may stand. Who stands there is known by an id; numbers count as their text.
class StageGridCell {
public:
    enum Layer { Base, Required, Max };  // the ground itself, and what somebody in hand would cover

    bool placeable = true;
    int32_t x = 0, y = 0;

    const String& OccupiedId() const { return _occupiedId; }
    bool CanOccupy(std::string_view id) const { return placeable && (_occupiedId.empty() || _occupiedId == id); }
    void Occupy(std::string_view id) { _occupiedId = id; }
    void Return(std::string_view id) {
        if (_occupiedId == id) Reset();
    }
    void Reset() { _occupiedId = Empty; }

    /// Whoever shows the grid fades to it. Clear: not to be seen.
    void Show(Layer layer, Color color) { _colors[layer] = color; }
    void Hide(Layer layer) { _colors[layer] = {0, 0, 0, 0}; }
    Color ColorOf(Layer layer) const { return _colors[layer]; }

private:
    String _occupiedId = Empty;
    std::array<Color, Max> _colors{Color{0, 0, 0, 0}, Color{0, 0, 0, 0}};
};

/// How much ground something covers, and how it is turned: 0 or 180 leave width and height as they are.
struct Footprint {
    Vec3 at;
    float angle = 0;
    int32_t width = 1, height = 1;
};

/// A part of a stage on which towers and the like are placed, square by square. Its object stands at the lowest corner; columns run along
/// x, rows along z.
class StageGrid : public Component {
    COMPONENT(StageGrid, Component)
public:
    static constexpr float CellSize = 1;
    using Cells = std::vector<StageGridCell*>;

    /// The one under the middle of the world: in a manor there is no other.
    static StageGrid* Instance();

    Color baseColor{1, 1, 1, 0.3f};
    int32_t areaId = 0;
    int32_t gridWidth = 10, gridHeight = 10;

    Vec3 Center() const;              // at height 0
    Vec3 Local(Vec3 position) const;  // in cells, from its corner
    /// Null outside. The first column and row reach half a cell further out.
    StageGridCell* GetCell(Vec3 position);
    StageGridCell* GetCellByGridPos(int32_t x, int32_t y);
    std::vector<StageGridCell>& AllCells() { return _cells; }

    /// Those under something, column by column. What is one cell wide begins at the cell under its point and runs ahead; all else lies
    /// around the point. Fewer than its size: a part of it lies outside.
    void CollectCell(const Footprint& print, Cells& cells);
    bool CanOccupy(const Footprint& print, std::string_view id);
    /// Where it stands exactly, on these cells.
    Vec3 GetPivot(const Cells& cells, const Footprint& print) const;
    /// The same on its squares, and turned to another side there. Four turns lead back.
    Footprint Snapped(const Footprint& print);
    Footprint Turned(const Footprint& print, float angle);

    /// In place of those that it held.
    void Occupy(std::string_view id, const Cells& cells);
    void Return(std::string_view id);
    void Reset();
    void Hide(StageGridCell::Layer layer);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    List<String> rows = Empty;  // from the first on, a letter a cell: "o" where something may stand. Empty: everywhere

    std::vector<StageGridCell> _cells;
    Cells _asked;  // in every frame while something is in hand
};

/// The grids of the scene that is loaded.
struct StageGridManager {
    static const std::vector<StageGrid*>& Grids();  // in the order of the tree
    /// The one there, or close by. The only one is everywhere.
    static StageGrid* Get(Vec3 position);
    static StageGrid* FindByAreaId(int32_t areaId);
};

}  // namespace game
