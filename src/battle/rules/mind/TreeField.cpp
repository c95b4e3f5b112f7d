#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/mind/TreeTools.h"

// How those walk who don't fight: the player's company on the road, and whoever strolls about there.

namespace game {
namespace {

TaskStatus StatusOf(MoveResult result) { return result == MoveResult::Fail ? TaskStatus::Failure : TaskStatus::Running; }

/// Behind the one who leads, each in his place of the row.
struct AdvMoveByFormation : TreeTask {
    float DistanceThreshold = 0.5f, RepositionInterval = 0.25f;
    static const engine::RecordType Type;
    void Start(IActor&) override {
        untilNext = untilArrived = 0;
        walks = false;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float Turned = 45, Settles = 0.1f;
        untilNext -= seconds;
        untilArrived -= seconds;
        const IActor* leader = body.HasGroup() ? body.Group().ControlActor() : nullptr;
        if (!leader || leader == &body) return TaskStatus::Failure;
        if (untilNext <= 0 || MathHelper::Angle(leader->Forward(), ahead) > Turned) {
            ahead = leader->Forward();
            place = body.AISystem().GetAdventureFormationPosition();
            untilNext = RepositionInterval;
        }
        if (MathHelper::Distance2D(body.Position(), place) > DistanceThreshold) {
            const MoveResult result = body.ActionSystem().MoveTo(place, MoveType::Formation, false);
            if (result != MoveResult::Arrived) {
                walks = true;
                untilArrived = Settles;
                return StatusOf(result);
            }
        }
        return untilArrived <= 0 ? TaskStatus::Success : TaskStatus::Running;
    }
    void End(IActor& body) override {
        if (!std::exchange(walks, false)) return;
        body.ActionSystem().Stop();
        if (const IActor* leader = body.HasGroup() ? body.Group().ControlActor() : nullptr)
            body.LookAt(body.Position() + leader->Forward() * 10.0f, false);
    }

private:
    Vec3 place, ahead;
    float untilNext = 0, untilArrived = 0;
    bool walks = false;
};
TREE_TASK(AdvMoveByFormation, DistanceThreshold, RepositionInterval)

/// About a place, with a rest wherever he gets to. Where and how far, the variables say.
struct AdvMoveByWander : TreeTask {
    static const engine::RecordType Type;
    void Start(IActor&) override {
        const auto number = [this](const char* name) { return variables->numbers.ValueOf(name); };
        place = PathFinder::GetRandomPositionInCircle({number("walkCenterX"), 0, number("walkCenterZ")}, number("walkRange"));
        rests = walks = false;
        rested = 0;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        if (rests) return (rested += seconds) >= variables->numbers.ValueOf("sleepTime") ? TaskStatus::Success : TaskStatus::Running;
        walks = body.ActionSystem().MoveTo(place, MoveType::Normal, false) == MoveResult::Success;
        if (!walks) {  // there, or as far as he gets
            rests = true;
            body.ActionSystem().Stop();
        }
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        if (std::exchange(walks, false)) body.ActionSystem().Stop();
    }

private:
    Vec3 place;
    float rested = 0;
    bool rests = false, walks = false;
};
TREE_TASK(AdvMoveByWander)

/// With a body's breadth around it, and nothing between.
bool HasRoom(Vec3 from, Vec3 place) {
    constexpr float Room = 0.45f;
    NavHit wall;
    return !PathFinder::Raycast(from, place, wall) &&
           !(PathFinder::FindClosestEdge(place, wall) && MathHelper::Distance2D(wall.position, place) < Room);
}

}  // namespace

Vec3 AISystem::GetAdventureFormationPosition() const {
    constexpr float Between = 1.5f, Behind = 1.5f;
    const IActor* leader = _body->HasGroup() ? _body->Group().ControlActor() : nullptr;
    if (!leader) return _body->Position();
    int count = 0, own = 0;
    for (const auto& member : _body->Group().Actors()) {
        if (!member || member.Get() == leader) continue;
        if (member.Get() == _body) own = count;
        ++count;
    }
    // A row, from the right to the left.
    const Vec3 ahead = leader->Forward();
    const float aside = (float(count - 1) / 2 - float(own)) * Between;
    const Vec3 place = leader->Position() - ahead * Behind + MathHelper::RotateVector(ahead, 90) * aside;
    // Where a fence or a wagon stands he goes further round, and each a little further out than the one before.
    constexpr float Turns[] = {0, 35, -35, 70, -70, 105, -105, 140, -140}, Wider = 0.3f;
    for (const float turn : Turns) {
        const Vec3 offset = MathHelper::RotateVector(place - leader->Position(), turn) * (turn == 0 ? 1 : 1 + Wider * float(own));
        if (HasRoom(leader->Position(), leader->Position() + offset)) return leader->Position() + offset;
    }
    return PathFinder::SamplePosition(place, float(own) * Between);
}

}  // namespace game
