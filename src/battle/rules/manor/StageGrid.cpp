/*
 * Divides the ground into square cells and keeps who stands on them. A footprint is turned into a
 * list of cells by CollectCell, on which the checks, the snapping and the taking of squares are
 * built; GetPivot goes the other way, from cells to a point. Enabled grids register in a list per
 * world, from which StageGridManager picks the one for a position.
 */
#include "battle/rules/manor/StageGrid.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/stage/StagePart.h"
#include "engine/base/PerWorld.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(StageGrid, baseColor, areaId, gridWidth, gridHeight, rows)

namespace {

PerWorld<std::vector<StageGrid*>> grids;

// One by one is no line: exactly one of the sides has to be 1.
bool IsSingleLine(const Footprint& print) { return (print.width == 1) != (print.height == 1); }

/// `count` cells along one side. A line runs on from its point, a block lies around it; an even one ends on the nearest border.
std::pair<int32_t, int32_t> Range(float at, int32_t count, bool isLine, bool backwards) {
    const int32_t cell = exact::ToInt(at);
    if (count == 1) return {cell, 1};
    // The sign carries the direction: three cells from cell 5 are 5, 6, 7, or backwards, as -3,
    // they are 5, 4, 3.
    if (isLine) return {cell, backwards ? -count : count};
    const int32_t half = count / 2;
    const bool isEven = count % 2 == 0, isInNearHalf = at - std::trunc(at) < 0.5f;
    // An odd block is centred on its cell: three at 4.3 are 3, 4, 5. An even one goes by the
    // nearer border: two at 4.3 are 3 and 4, at 4.7 they are 4 and 5.
    return {cell - half + (isEven && !isInNearHalf ? 1 : 0), count};
}

}  // namespace

// ---- where ----

void StageGrid::OnCreate() {
    // A size of zero or less gives no cells, so the loop below never divides by a width of 0.
    _cells.resize(size_t(std::max(0, gridWidth) * std::max(0, gridHeight)));
    for (size_t i = 0; i < _cells.size(); ++i) {
        StageGridCell& cell = _cells[i];
        cell.x = int32_t(i) % gridWidth;
        cell.y = int32_t(i) / gridWidth;
        const String* row = rows.At(cell.y);
        // Without rows the whole grid is open. With them, a cell needs its 'o', and one beyond a
        // missing or short row stays closed.
        cell.placeable = rows.empty() || (row && size_t(cell.x) < row->size() && (*row)[size_t(cell.x)] == 'o');
    }
}
void StageGrid::OnStart() { StagePart<StageGrid>::AddAll(*this); }
void StageGrid::OnEnable() { grids->push_back(this); }
void StageGrid::OnDisable() { std::erase(*grids, this); }

// Asks for the origin: that gives the sole grid if there is just one, else the one that lies
// around it.
StageGrid* StageGrid::Instance() { return StageGridManager::Get({}); }

Vec3 StageGrid::Center() const {
    const Vec3 corner = Object().Position();
    return {corner.x + float(gridWidth) * CellSize / 2, 0, corner.z + float(gridHeight) * CellSize / 2};
}

// The result is in cells, not in world units: 2.5 is the middle of cell 2.
Vec3 StageGrid::Local(Vec3 position) const { return Object().WorldMatrix().Inverted().Point(position) * (1 / CellSize); }
StageGridCell* StageGrid::GetCellByGridPos(int32_t x, int32_t y) {
    return x >= 0 && x < gridWidth && y >= 0 && y < gridHeight ? &_cells[size_t(x + y * gridWidth)] : nullptr;
}
StageGridCell* StageGrid::GetCell(Vec3 position) {
    const Vec3 local = Local(position);
    return GetCellByGridPos(exact::ToInt(local.x), exact::ToInt(local.z));
}

// ---- what stands there ----

void StageGrid::CollectCell(const Footprint& print, Cells& cells) {
    // At 90 or 270 degrees width and depth change places; at 0 and 180 they don't.
    const bool lies = int32_t(print.angle) % 180 != 0;
    const int32_t across = lies ? print.height : print.width, deep = lies ? print.width : print.height;
    const Vec3 local = Local(print.at);
    // A wrapped base angle may give the same side as 270 or as -90, so both ends are asked.
    const bool isLine = across == 1 || deep == 1, backwards = print.angle >= 180 || print.angle < 0;
    const auto [column, columns] = Range(local.x, across, isLine, backwards);
    const auto [row, rowCount] = Range(local.z, deep, isLine, backwards);
    cells.clear();
    // Cells beyond the edge are left out silently. For a line the cell under its point comes
    // first, as GetPivot expects.
    for (int32_t i = 0; i < std::abs(columns); ++i)
        for (int32_t j = 0; j < std::abs(rowCount); ++j)
            if (StageGridCell* cell = GetCellByGridPos(column + (columns < 0 ? -i : i), row + (rowCount < 0 ? -j : j)))
                cells.push_back(cell);
}

bool StageGrid::CanOccupy(const Footprint& print, std::string_view id) {
    CollectCell(print, _asked);
    // The count catches what hangs over the edge: a 3 by 2 print with one column outside yields 4
    // cells, not 6.
    return int64_t(_asked.size()) >= int64_t(print.width) * print.height &&
           std::ranges::all_of(_asked, [id](const StageGridCell* cell) { return cell->CanOccupy(id); });
}

Vec3 StageGrid::GetPivot(const Cells& cells, const Footprint& print) const {
    const auto place = [this](const StageGridCell& cell) {
        return Object().WorldMatrix().Point(Vec3{float(cell.x) + 0.5f, 0, float(cell.y) + 0.5f} * CellSize);
    };
    // Wholly off the grid there is nothing to snap to, and the point stays as it was.
    if (cells.empty()) return print.at;
    if (IsSingleLine(print)) return place(*cells.front());  // which it begins with
    Vec3 sum;
    // The mean of the middles: cells 3 and 4 give 4.0, their common border, from which Range finds
    // the same two again. Snapping twice therefore moves nothing.
    for (const StageGridCell* cell : cells) sum += place(*cell);
    return sum * (1 / float(cells.size()));
}

Footprint StageGrid::Snapped(const Footprint& print) {
    CollectCell(print, _asked);
    Footprint snapped = print;
    snapped.at = GetPivot(_asked, print);
    return snapped;
}
Footprint StageGrid::Turned(const Footprint& print, float angle) {
    // What has one odd side and one even one lies half a cell aside when it is turned: to one side, and then back.
    constexpr float Hair = 0.01f;
    // A 3 by 2 block around (4.5, 4.0), in cells, goes to (5.0, 4.5) when turned to 90, as the
    // hair tips it over the middle. Turned back to 0, the hair pulls the other way and it returns
    // to (4.5, 4.0). Without this it would creep across the grid with each turn.
    const float aside = int32_t(angle) % 180 == 0 ? -Hair : Hair;
    return Snapped({print.at + Vec3{aside, 0, aside}, angle, print.width, print.height});
}

void StageGrid::Occupy(std::string_view id, const Cells& cells) {
    // Frees what the id held before, so that a move leaves no squares behind.
    Return(id);
    for (StageGridCell* cell : cells) cell->Occupy(id);
}
void StageGrid::Return(std::string_view id) {
    for (StageGridCell& cell : _cells) cell.Return(id);
}
void StageGrid::Reset() {
    for (StageGridCell& cell : _cells) cell.Reset();
}
void StageGrid::Hide(StageGridCell::Layer layer) {
    for (StageGridCell& cell : _cells) cell.Hide(layer);
}

// ---- all of them ----

const std::vector<StageGrid*>& StageGridManager::Grids() { return *grids; }

StageGrid* StageGridManager::Get(Vec3 position) {
    constexpr float Around = 2.5f;
    // A single grid answers for any position, however far away.
    if (grids->size() == 1) return grids->front();
    for (StageGrid* grid : *grids) {
        const Vec3 local = grid->Local(position);
        // The margin is in cells: a grid 10 wide takes x from -2.5 to 12.5. Where margins overlap,
        // the grid enabled first wins.
        if (local.x >= -Around && local.x <= float(grid->gridWidth) + Around && local.z >= -Around &&
            local.z <= float(grid->gridHeight) + Around)
            return grid;
    }
    return nullptr;
}
StageGrid* StageGridManager::FindByAreaId(int32_t areaId) {
    const auto found = std::ranges::find(*grids, areaId, [](const StageGrid* grid) { return grid->areaId; });
    return found == grids->end() ? nullptr : *found;
}

}  // namespace game
