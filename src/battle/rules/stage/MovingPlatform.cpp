/*
 * Moves a box between stops and keeps its riders and the walkable ground in line with it. Step
 * counts down the rest or moves toward the stop that _cur names, Leave chooses the next stop, and
 * MoveTo shifts the object together with whoever stands on it. CloseGaps lays two obstacles on
 * each leg, before and behind the platform. Activating and deactivating set flags that Leave
 * reads, so a platform under way first goes on to the stop it is heading for.
 */
#include "battle/rules/stage/MovingPlatform.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StagePart.h"
#include "engine/object/Members.h"
#include "engine/physics/Collider.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM_NAMED(MovingPlatform::ActivateType, "MovingPlatform.ActivateType", OnStart, OnManual)
MEMBERS(MovingPlatformPath, connector)
MEMBERS(MovingPlatform, activateType, paths, stayTime, speed)

constexpr Vec3 Level{1, 0, 1};

void MovingPlatformPath::Connect(bool on) {
    if (connector) connector->SetActive(on);
}

void MovingPlatform::OnStart() {
    // Empty references have to go first, as all later code uses the paths unchecked.
    std::erase_if(paths, [](const auto& path) { return !path; });
    for (const auto& path : paths) path->Depart();
    Stage* stage = Stage::Instance();
    // Step is not subscribed without two stops and a collider. Leave needs the second stop to turn
    // around, and MoveTo, which is called from Step alone, uses the collider unchecked.
    if (!stage || paths.size() < 2 || !Object().Get<Collider>()) return;
    StagePart<MovingPlatform>::AddAll(*this);
    Jump(0);
    stage->Stepped.Add(this, [this](float seconds) { Step(seconds); });
    if (activateType == ActivateType::OnStart) Activate();
}

void MovingPlatform::Activate() {
    _activated = true;
    // When it still runs, this merely takes back a Deactivate: the rest or the ride under way goes
    // on with its time unchanged.
    if (std::exchange(_runs, true)) return;  // it hasn't even stopped yet
    _rest = stayTime;
}

// Riders are not taken along, unlike in MoveTo. The old stop has to depart before _cur changes, or
// its gangway would stay out.
void MovingPlatform::Jump(size_t path) {
    if (path >= paths.size()) return;
    paths[_cur]->Depart();
    _cur = path;
    _moving = false;
    Object().SetPosition(paths[_cur]->Object().Position());
    CloseGaps();
    paths[_cur]->Arrive();
}

void MovingPlatform::Step(float seconds) {
    if (!_runs || ActorManager::Instance().HoldsActions || seconds <= 0) return;
    if (!_moving) {
        if ((_rest -= seconds) <= 0) Leave();
        return;
    }
    const Vec3 here = Object().Position(), way = paths[_cur]->Object().Position() - here;
    const float length = Length(way), step = speed * seconds;
    constexpr float There = 0.01f;
    // With 4 to go, a speed of 1 and half a second, it covers an eighth of the way left. The last
    // 0.01 is not walked but set exactly at the stop.
    if (length - step > There) return MoveTo(here + way * (step / length));
    MoveTo(paths[_cur]->Object().Position());
    CloseGaps();
    // Stops between the two ends are passed without a rest and without Arrive or Opened.
    if (_cur > 0 && _cur + 1 < paths.size()) return Leave();
    _moving = false;
    _rest = stayTime;
    paths[_cur]->Arrive();
    Opened(true);
}

/// For the next stop; at either end of the way it turns.
void MovingPlatform::Leave() {
    if (!_activated) {
        _runs = _moving = false;
        return;
    }
    // With three stops, at index 2 and going forward, the direction flips and the next stop is 1.
    if (_moveToNext ? _cur + 1 == paths.size() : _cur == 0) _moveToNext = !_moveToNext;
    paths[_cur]->Depart();
    _cur = _moveToNext ? _cur + 1 : _cur - 1;
    // Already moving means a stop is merely passed: the riders are remembered and Opened isn't
    // raised again.
    if (std::exchange(_moving, true)) return;
    _riders.clear();
    Opened(false);
}

void MovingPlatform::MoveTo(Vec3 place) {
    const Shape& deck = Object().Get<Collider>()->GetShape();
    const Vec3 way = place - Object().Position();
    // Measured along the deck's own axes, so a turned platform works too. Height plays no part.
    const auto stands = [&deck](const IActor& actor) {
        const Vec3 from = actor.Position() - deck.center;
        return std::abs(Dot(from, deck.x)) <= deck.half.x + deck.radius && std::abs(Dot(from, deck.z)) <= deck.half.z + deck.radius;
    };
    // Collected before the platform moves, while their positions and the deck still belong
    // together.
    std::vector<IActor*> riders;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType != ActorType::Prop && stands(*actor)) riders.push_back(actor.Get());
    Object().SetPosition(place);
    for (IActor* rider : riders) rider->SetPosition(rider->Position() + way);
    // The loop runs over the riders of the last step, while _riders already holds the present
    // ones. Keep can therefore add to it without disturbing the loop.
    for (const Ref<IActor>& rider : std::exchange(_riders, {riders.begin(), riders.end()}))
        if (rider && !rider->IsDead() && std::ranges::find(riders, rider.Get()) == riders.end()) Keep(*rider);
    constexpr float Unnoticed = 0.1f;
    // Obstacles follow once the platform has gone more than 0.1 on the level, which spares the nav
    // mesh a change at each step.
    if (Length((place - _gapsFor) * Level) > Unnoticed) CloseGaps();
}

/// A blow pushes, and a leap carries, to a place that was on the platform when it began: whoever would stand in the gap stays at its edge.
void MovingPlatform::Keep(IActor& rider) {
    constexpr float Nearby = 1, Inside = 0.1f;
    NavHit ground;
    // Whoever has walkable ground within 0.1 stands well where he is and is let go.
    if (PathFinder::SamplePosition(rider.Position(), ground, Inside)) return;
    const Shape& deck = Object().Get<Collider>()->GetShape();
    const Vec3 from = rider.Position() - deck.center;
    // Gives the shift back to just inside the edge. With a half of 2 and no radius the limit is
    // 1.9, so somebody at 2.3 is moved by -0.4, and somebody at 1 not at all.
    const auto within = [&](Vec3 side, float half) {
        const float along = Dot(from, side), most = std::max(0.0f, half + deck.radius - Inside);
        return side * (std::clamp(along, -most, most) - along);
    };
    const Vec3 back = within(deck.x, deck.half.x) + within(deck.z, deck.half.z);
    if (Length(back) > Nearby) return;
    rider.SetPosition(rider.Position() + back);
    _riders.push_back(&rider);
}

/// Before and behind it nobody can walk.
void MovingPlatform::CloseGaps() {
    constexpr float High = 50;
    NavMesh* ground = Ground::Mesh();
    if (!ground) return;
    const Shape deck = Object().Get<Collider>()->GetShape();
    const auto reach = [&deck](Vec3 along) {
        return std::abs(Dot(along, deck.x)) * (deck.half.x + deck.radius) + std::abs(Dot(along, deck.z)) * (deck.half.z + deck.radius);
    };
    _gapsFor = Object().Position();
    for (size_t leg = 0; leg + 1 < paths.size(); ++leg) {
        const Vec3 from = paths[leg]->Object().Position(), way = (paths[leg + 1]->Object().Position() - from) * Level;
        const Vec3 ahead = Normalized(way), aside{ahead.z, 0, -ahead.x};
        // On a leg of 10 with a half of 2 the strip runs from -2 to 12. A platform at 4 leaves
        // gaps from -2 to 2 and from 6 to 12.
        const float half = reach(ahead), wide = reach(aside), begin = -half, end = Length(way) + half;
        float at = Dot(_gapsFor - from, ahead);
        if (std::abs(Dot(_gapsFor - from, aside)) >= 2 * wide) at = end + half;  // it is on another leg: all of this one is a gap
        const auto close = [&](size_t index, float first, float last) {
            const float length = std::max(0.0f, last - first);
            const NavMesh::Obstacle gap{
                from + ahead * (first + length / 2), {length > 0 ? wide : 0, High, length / 2}, exact::Atan2(ahead.x, ahead.z) * 180 / Pi};
            // An empty gap is shrunk to nothing instead of removed, so that a leg keeps its
            // indices 2 * leg and 2 * leg + 1. This needs the first pass to add them in that
            // order.
            if (index < _gaps.size()) ground->MoveObstacle(_gaps[index], gap);
            else _gaps.push_back(ground->AddObstacle(gap));
        };
        close(2 * leg, begin, std::min(end, at - half));
        close(2 * leg + 1, std::max(begin, at + half), end);
    }
}

}  // namespace game
