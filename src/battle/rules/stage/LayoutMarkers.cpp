/*
 * Lists the markers' enum names and fields through the engine's macros, and picks places around a
 * StartPoint with the PathFinder's help.
 */
#include "battle/rules/stage/LayoutMarkers.h"

#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(StartPointType, Hero, EscortTarget)
RECORD_ENUM(WayPointType, Default, EnemyCommon, FriendCommon)

MEMBERS(StartPoint, id, range, startType, teamFlag, index)
MEMBERS(DummyPoint, key, id, range)
MEMBERS(CameraPoint)
MEMBERS(CeremonyPoint)
MEMBERS(WayPoint, escortMode_stopTime, escortMode_waitSpawnGroupIds, defenseMode_KeepRange, defenseMode_Dir, keepPointMode, wayType)
MEMBERS(CapturePoint, pointName, range)
MEMBERS(GuildSquarePoint, id)

Vec3 StartPoint::GetRandomPosition() const { return PathFinder::GetRandomPosition(Object().Position(), range); }

// The place must be from 0 to 5, since it indexes the table directly, and the direction should
// have length 1, as it is multiplied by the distance. Place 2 lies 1.4 straight ahead, place 5
// lies 1 behind.
Vec3 StartPoint::GetFixedPosition(Vec3 direction, int place) const {
    static constexpr struct {
        float angle, distance;
    } Places[FixedPositions] = {{-60, 1.6f}, {60, 1.6f}, {0, 1.4f}, {-120, 1.6f}, {120, 1.6f}, {180, 1}};
    const auto [angle, distance] = Places[place];
    return PathFinder::SamplePosition(Object().Position() + MathHelper::Rotate(direction, angle) * distance, distance);
}

}  // namespace game
