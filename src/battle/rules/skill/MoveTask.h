#pragma once

#include "battle/rules/actor/ActionTarget.h"
#include "battle/rules/skill/ActionTask.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"

namespace game {

/// Walks an actor along a path. Every ordinary walk ends here, whoever asked for it.
class MoveTask : public ActionTask {
public:
    /// Begins a walk, or leads the present one elsewhere. One that already leads there goes on unchanged.
    static void Play(IActor& actor, MoveType moveType, Vec3 dest, float overrideMoveSpeed = -1, Func<void()> onComplete = nullptr);
    /// One step of `seconds` towards a goal, as the actor would walk it, without moving the actor. False: no way leads there.
    static bool Simulate(const IActor& actor, Vec3 destPos, float seconds, Vec3& movePos);

    Vec3 Dest() const { return wayPoints.empty() ? Vec3() : wayPoints.back(); }
    bool IsActive() const override { return pathIndex >= 0; }
    void Update(IActor& body, float seconds) override;
    void Stop() override { pathIndex = -1; }

    MoveType moveType = MoveType::None;
    List<Vec3> wayPoints = Empty;
    int pathIndex = -1;            // of the point walked to; below 0: at rest
    float overrideMoveSpeed = -1;  // below 0: the actor's own

private:
    Vec3 ordered;
    Func<void()> onComplete;
};

}  // namespace game
