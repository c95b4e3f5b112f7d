/*
 * Creates a FragPoint actor under each marker, registers it by number and finds it again for
 * whoever asks.
 */
#include "battle/rules/actor/FragPoint.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"

namespace game {

MEMBERS(FragPoint)
MEMBERS(CreateFragPoint, id)
MEMBERS(FragPointManager)

FragPoint::FragPoint() {
    ActorType = game::ActorType::FragPoint;
    FixedMaxHp = FixedMaxMp = FixedMaxRp = 1;
}

void CreateFragPoint::OnCreate() {
    FragPointManager::Register(id, GetWorld().Create(Format("FragPoint_{0}", id), &Object()).Add<FragPoint>());
}

// Gives null when no manager exists or no living point has this number; destroyed points are
// passed over.
IActor* FragPointManager::Find(int32_t id) {
    if (HasInstance())
        for (const auto& [known, point] : Instance()._fragPoints)
            if (known == id && point) return point.Get();
    return nullptr;
}

}  // namespace game
