/*
 * Ties a character to the squares of a grid and to a base side. Its position and base angle give
 * the footprint, its id marks the squares, and turning is limited around the base side by Facing.
 */
#include "battle/rules/manor/PlacedActor.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(PlacedActor)

void PlacedActor::Place(String id, int32_t width, int32_t height, float range, const Sight& sight) {
    _id = std::move(id);
    _width = width;
    _height = height;
    _facing.range = range;
    _sight = sight;
}

bool PlacedActor::IsInWrongPlace() const {
    StageGrid* grid = StageGridManager::Get(Position());
    // Squares held under its own id don't count as taken, so it may stay where it is.
    return !grid || !grid->CanOccupy(Print(), _id);
}
void PlacedActor::TakePlace() {
    LeavePlace();
    StageGrid* grid = StageGridManager::Get(Position());
    if (!grid) return;
    StageGrid::Cells cells;
    grid->CollectCell(Print(), cells);
    grid->Occupy(_id, cells);
}
void PlacedActor::LeavePlace() {
    // Asks each grid, since it may have been moved off the one whose squares it holds.
    for (StageGrid* grid : StageGridManager::Grids()) grid->Return(_id);
}

void PlacedActor::SetBaseAngle(float angle) {
    // The base goes first: SetAngle limits the turn around it and would otherwise use the old
    // side.
    _facing.SetBase(angle);
    SetAngle(angle);
}
void PlacedActor::SetAngle(float degrees) { Character::SetAngle(_facing.Turned(degrees)); }
void PlacedActor::LookAt(Vec3 position, bool force) {
    if (_facing.range >= AllAround) return Character::LookAt(position, force);
    const Vec3 way = (position - Position()) * Vec3{1, 0, 1};
    // Right above or below there is no direction, so it keeps the angle it has.
    if (Length(way) > 0) SetAngle(exact::Atan2(way.x, way.z) * 180 / Pi);
}
bool PlacedActor::IsInSight(const IActor& target) const {
    return _sight.Sees(Position(), _facing, Forward(), target.Position(), target.Radius());
}

}  // namespace game
