#include <algorithm>
#include <vector>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/mind/TreeTools.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"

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

/// How near the company is to the way from one place to another.
float NearestHero(Vec3 from, Vec3 to) {
    constexpr float Far = 100;
    const Vec3 way = (to - from) * Vec3{1, 0, 1};
    float nearest = Far;
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->ActorType != ActorType::Hero) continue;
        const float along = Length(way) > 0 ? Clamp01(Dot(actor->Position() - from, way) / Dot(way, way)) : 0;
        nearest = std::min(nearest, MathHelper::Distance2D(actor->Position(), from + way * along));
    }
    return nearest;
}

/// About a place, with a rest wherever he gets to. Where and how far, the variables say. He walks through nobody of the company, and makes
/// room for it.
struct AdvMoveByWander : TreeTask {
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr int Tries = 8;
        const auto number = [this](const char* name) { return variables->numbers.ValueOf(name); };
        float best = -1;
        for (int i = 0; i < Tries && best < 2 * Room; ++i) {
            const Vec3 goal = PathFinder::GetRandomPositionInCircle({number("walkCenterX"), 0, number("walkCenterZ")}, number("walkRange"));
            const float free = std::min(NearestHero(goal, goal), Room) + std::min(NearestHero(body.Position(), goal), Room);
            if (free > best) place = goal, best = free;
        }
        if (NearestHero(body.Position(), place) < std::min(Room / 2, NearestHero(body.Position(), body.Position())))
            place = body.Position();  // no way past them: he waits
        rests = walks = false;
        rested = went = 0;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float Notices = 0.5f;  // seconds
        if ((went += seconds) > Notices && NearestHero(body.Position(), rests ? body.Position() : place) < (rests ? Room : Room / 2))
            return TaskStatus::Success;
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
    static constexpr float Room = 1.2f;
    Vec3 place;
    float rested = 0, went = 0;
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

/// Where he walks behind or beside the leader. `taken`: there others do.
Vec3 PlaceInRow(IActor& body, const IActor& leader, const std::vector<Vec3>& taken) {
    constexpr float Between = 1.5f, Behind = 1.5f, Beside = 0.5f, Apart = 1.3f;
    // The first friends walk at the leader's left, all others in a row behind him. Seen from above, +90 degrees lead to the left.
    const auto isFriend = [rules = BalanceManager::GetStageBalanceData()](const IActor& one) {
        return rules && rules->IsAdventureDefaultActor(one.Parameter().RaceType());
    };
    const bool isBeside = isFriend(body);
    int count = 0, own = 0;
    for (const auto& member : body.Group().Actors()) {
        if (!member || member.Get() == &leader || isFriend(*member) != isBeside) continue;
        if (member.Get() == &body) own = count;
        ++count;
    }
    const Vec3 ahead = leader.Forward();
    const float aside = isBeside ? float(own + 1) * Between : (float(count - 1) / 2 - float(own)) * Between;
    const Vec3 place = leader.Position() - ahead * (isBeside ? Beside : Behind) + MathHelper::RotateVector(ahead, 90) * aside;
    const auto isFree = [&](Vec3 found) {
        return std::ranges::none_of(taken, [found](Vec3 other) { return MathHelper::Distance2D(other, found) < Apart; }) &&
               HasRoom(leader.Position(), found);
    };
    if (isFree(place)) return place;
    // Where a fence or a wagon stands they keep close, however long their row is on free ground: each a little further out than the one
    // before, and as near as he can to where he would stand.
    constexpr float Close = 1.6f, Wider = 0.3f, Turn = 20;
    const Vec3 usual = place - leader.Position(), wanted = usual * (std::min(1.0f, Close / Length(usual)) * (1 + Wider * float(own))),
               nearby = leader.Position() + wanted;
    std::vector<Vec3> around;
    for (const float out : {0.75f, 1.0f, 1.4f})
        for (float turn = 0; turn < 360; turn += Turn) around.push_back(leader.Position() + MathHelper::RotateVector(wanted, turn) * out);
    std::ranges::sort(around, {}, [nearby](Vec3 other) { return MathHelper::Distance2D(other, nearby); });
    const auto found = std::ranges::find_if(around, isFree);
    return found != around.end() ? *found : PathFinder::SamplePosition(nearby, float(own) * Between);
}

}  // namespace

Vec3 AISystem::GetAdventureFormationPosition() const {
    const IActor* leader = _body->HasGroup() ? _body->Group().ControlActor() : nullptr;
    if (!leader || leader == _body) return _body->Position();
    // Each leaves to those before him what they have chosen.
    std::vector<Vec3> taken;
    for (const auto& member : _body->Group().Actors()) {
        if (!member || member.Get() == leader) continue;
        taken.push_back(PlaceInRow(*member, *leader, taken));
        if (member.Get() == _body) break;
    }
    return taken.back();
}

}  // namespace game
