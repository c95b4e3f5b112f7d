#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"

namespace engine {
struct RecordType;
struct EnumType;
}  // namespace engine

namespace game {

class IActor;

enum class HitAreaType : int32_t { Sector, Circle, Self, Target, CollisionTarget, Line };
const EnumType* EnumNames(const HitAreaType*);

/// A shape on the ground, from where somebody stands, along how he looks.
struct HitAreaData {
    HitAreaType type = HitAreaType::Sector;
    float value = 0;   // radius; of a line its length
    float value2 = 0;  // of a sector half its angle; of a line its width
    float offset = 0;  // ahead
    float angle = 0;   // turned by, before anything else
    static const RecordType Type;
};

struct HitAreaUtility {
    /// Whether any part of the target's body lies in it.
    static bool IsIntesect(const HitAreaData& area, Vec3 origin, Vec3 forward, const IActor& target);
    /// How far ahead they reach.
    static float GetMaxRange(const List<HitAreaData>& areas);
};

}  // namespace game
