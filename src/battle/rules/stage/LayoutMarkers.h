#pragma once

#include "core/Game.h"
#include "data/LayoutRecords.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

// What authors put below a stage's layout, which finds it by kind, key or id (StageLayout.h). "type" names the component in templates, so
// the markers' own kinds have longer names.

namespace game {

enum class StartPointType : int32_t { Hero, EscortTarget };
const EnumType* EnumNames(const StartPointType*);

/// Where the player's heroes begin, and how they look: along the object's own forward.
class StartPoint : public Component {
    COMPONENT(StartPoint, Component)
public:
    int32_t id = 0;
    float range = 3;
    StartPointType startType = StartPointType::Hero;
    TeamFlagType teamFlag = TeamFlagType::None;
    int32_t index = 0;

    /// Somewhere within the range. Draws twice from the battle's generator.
    Vec3 GetRandomPosition() const;
    /// One of six places around the point, for those who look along `direction`.
    static constexpr int FixedPositions = 6;
    Vec3 GetFixedPosition(Vec3 direction, int place) const;
};

/// A free place with a name, for whatever rules look for it.
class DummyPoint : public Component {
    COMPONENT(DummyPoint, Component)
public:
    String key;
    int32_t id = 0;
    float range = 0;
};

/// A camera's place and direction.
class CameraPoint : public Component {
    COMPONENT(CameraPoint, Component)
};

/// Where the heroes celebrate.
class CeremonyPoint : public Component {
    COMPONENT(CeremonyPoint, Component)
};

enum class WayPointType : int32_t { Default, EnemyCommon, FriendCommon };
const EnumType* EnumNames(const WayPointType*);

/// A step of the way through a stage, which runs through them in the order of the tree. Also a post to defend.
class WayPoint : public Component {
    COMPONENT(WayPoint, Component)
public:
    float escortMode_stopTime = 0;
    List<int32_t> escortMode_waitSpawnGroupIds = Empty;
    float defenseMode_KeepRange = 0;
    float defenseMode_Dir = -1;
    bool keepPointMode = false;  // read from the first one: the whole stage is played so
    WayPointType wayType = WayPointType::Default;
};

/// Ground that a side can take.
class CapturePoint : public Component {
    COMPONENT(CapturePoint, Component)
public:
    String pointName;
    float range = 3.2f;
};

/// Where an ornament of a guild's square stands.
class GuildSquarePoint : public Component {
    COMPONENT(GuildSquarePoint, Component)
public:
    int32_t id = 0;
};

}  // namespace game
