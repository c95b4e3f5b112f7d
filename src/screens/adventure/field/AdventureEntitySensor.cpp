/*
 * Compares, on each physics step, where the party's leader stands with what the entity's object
 * already believes, and calls the object only when the two differ.
 */
#include "screens/adventure/field/AdventureEntitySensor.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/field/AdventureEntityObject.h"

namespace game {

MEMBERS(AdventureEntitySensor)

void AdventureEntitySensor::Init(AdventureEntityObject& object) {
    _entityObject = &object;
    _area = Object().Get<Collider>();
}

/// Only whoever leads counts: followers and strollers come and go as they like.
bool AdventureEntitySensor::IsPartyInside() {
    const IActor* leader = Stage::PlayerActor();
    if (!leader || !_area) return false;
    const Shape& area = _area->GetShape();
    const Vec3 away = (leader->Position() - area.center) * Vec3{1, 0, 1};
    // Height is ignored. The sides of the box are widened by the radius; with both half sizes 0
    // the area is a circle, so the length cuts off the corners of that square.
    return std::abs(Dot(away, area.x)) <= area.half.x + area.radius && std::abs(Dot(away, area.z)) <= area.half.z + area.radius &&
           (area.half.x > 0 || area.half.z > 0 || Length(away) <= area.radius);
}

void AdventureEntitySensor::OnPhysics() {
    AdventureEntityObject* object = _entityObject.Get();
    if (!object) return;
    const bool isInside = IsPartyInside();
    // A wait of 2 swallows two steps outside, and the third may report the leaving; one step
    // inside ends it.
    if (isInside) _waitsForRevived = 0;
    else if (_waitsForRevived > 0 && _waitsForRevived--) return;
    if (isInside == object->IsSensored()) return;
    isInside ? object->OnEnterEntitySensor() : object->OnLeaveEntitySensor();
}

}  // namespace game
