#pragma once

#include <vector>

#include "battle/skill/ActionArg.h"
#include "battle/skill/Skill.h"
#include "engine/object/Component.h"

namespace game {

/// Something shot or thrown. It flies after whom it is meant for, or straight ahead until it meets somebody.
class Projectile : public Component {
    COMPONENT(Projectile, Component)
public:
    /// One for each shot of the action.
    static void Fire(IActor& shooter, const ActionArg::FireProjectile& arg);
    void UpdateByTime(float seconds);

protected:
    void OnUpdate() override;

private:
    /// What it meets on its way to `next`: somebody, or a wall. False: nothing.
    bool MeetsOnTheWay(Vec3 next, IActor*& met);
    void Hit(const std::vector<IActor*>& met);

    Ref<IActor> _shooter, _target;
    const ActionArg::FireProjectile* _arg = nullptr;
    int32_t _skillType = 0;
    Vec3 _direction, _goal;
    float _left = 0;  // of its way
};

}  // namespace game
