/*
 * Moves objects in small random steps for a set time and then sets them back. Shake notes where a
 * target stands, and each update works through the entries, dropping those whose time is up or
 * whose target is gone. A target has at most one entry.
 */
#include "battle/show/effect/ShakeManager.h"

#include <algorithm>

#include "core/MersenneTwister.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {
namespace {

constexpr float Interval = 0.03f;  // seconds between two jumps

/// Somewhere in a ball of the radius 1.
Vec3 Anywhere() {
    MersenneTwister& random = MersenneTwister::Instance();
    while (true) {
        const Vec3 point{random.NextFloat() * 2 - 1, random.NextFloat() * 2 - 1, random.NextFloat() * 2 - 1};
        if (Dot(point, point) <= 1) return point;
    }
}

}  // namespace

RECORD(ShakeConfig, intensity, decay, duration)
MEMBERS(ShakeManager)

void ShakeManager::Shake(GameObject& target, const ShakeConfig& config) {
    // A second entry would note a place that is already jolted, and the object would be left there
    // in the end.
    if (std::ranges::none_of(_descrs, [&target](const Descr& shake) { return shake.target == &target; }))
        _descrs.push_back({&target, target.LocalPosition(), config});
}

void ShakeManager::OnUpdate() { UpdateByTime(GetWorld().Clock().delta); }

void ShakeManager::UpdateByTime(float seconds) {
    if (seconds <= 0) return;
    std::erase_if(_descrs, [seconds](Descr& shake) {
        if (!shake.target) return true;
        if ((shake.config.duration -= seconds) <= 0) {
            shake.target->SetLocalPosition(shake.position);
            return true;
        }
        if ((shake.timer += seconds) > Interval) {
            shake.timer = 0;
            // Steps add up from wherever it is now, so only the noted position brings it back.
            shake.target->SetLocalPosition(shake.target->LocalPosition() + Anywhere() * shake.config.intensity);
        }
        shake.config.intensity -= shake.config.decay * seconds;
        return false;
    });
}

}  // namespace game
