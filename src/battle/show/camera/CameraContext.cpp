/*
 * Keeps the list of what the camera may follow and clears the view to it. Followed picks one
 * target from the list, and UpdateWall thins whatever stands between the eye and the targets:
 * giants, the scenery of the PlaceView, and objects with colliders on the wall layer. Each of them
 * fades step by step over several calls, so UpdateWall has to go on being called after a wall no
 * longer hides anybody. ClearWall ends the fading of walls and scenery at once.
 */
#include "battle/show/camera/CameraContext.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraTarget.h"
#include "core/VantorHelper.h"
#include "engine/model/Figure.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/PlaceView.h"

namespace game {

bool CameraContext::AddTarget(CameraTarget& target) {
    for (const auto& known : _targets)
        if (known.Get() == &target) return false;
    // Targets are held by references that go empty when the object is gone; those are swept out
    // here, and the other loops skip them.
    std::erase_if(_targets, [](const auto& known) { return !known; });
    _targets.push_back(&target);
    return true;
}
bool CameraContext::RemoveTarget(CameraTarget& target) {
    return std::erase_if(_targets, [&](const auto& known) { return known.Get() == &target; }) > 0;
}
// The order of adding decides: the first target that wants to be followed wins.
CameraTarget* CameraContext::Followed() const {
    for (const auto& target : _targets)
        if (target && target->ShouldFollow()) return target.Get();
    return nullptr;
}

const IActor* CameraContext::NamedFoeOf(const IActor& leader) {
    constexpr float Near = 14;
    const bool isDuel = Stage::CurrentMode().Type == GameModeType::Duel;
    const IActor* nearest = nullptr;
    // Starts as the range and shrinks to the nearest found so far. With bosses at 10 and 6 units
    // the one at 6 is returned; one at exactly 14 still counts.
    float least = Near;
    for (const Ref<IActor>& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->IsDead() || !actor->IsEnemyOf(leader)) continue;
        const float away = Length(actor->Position() - leader.Position());
        // In a duel an enemy hero counts like a boss, but only while the player can see him, or
        // the view would open where he hides.
        const bool isRival = isDuel && actor->ActorType == ActorType::Hero && FogOfWar::VisibleManager::ShowsToPlayer(*actor);
        if ((actor->HpBar < HpBarType::Boss && !isRival) || away > least) continue;
        nearest = actor.Get();
        least = away;
    }
    return nearest;
}

// ---- walls ----

/// Trees that thin out before somebody in the fog or in hiding would tell where he is.
static bool IsKnown(const Ref<CameraTarget>& target) {
    const IActor* actor = target ? target->Object().Get<IActor>() : nullptr;
    return target && (!actor || FogOfWar::VisibleManager::ShowsToPlayer(*actor));
}

void CameraContext::Wall::SetAlpha(float value) {
    alpha = value;
    for (const auto& figure : figures) {
        if (!figure) continue;
        figure->look.tint.a = alpha;
        // Anything below full alpha has to be drawn in the glass queue to be seen through; at 1 it
        // goes back to the solid one.
        figure->look.queue = alpha < 1 ? Queue::Glass : Queue::Solid;
    }
}

void CameraContext::FindWalls(Vec3 eye) {
    // Every mark is cleared first and set again by the rays below, so a wall that no ray hits any
    // more starts to come back.
    for (Wall& wall : _walls) wall.hide = false;
    for (const auto& target : _targets) {
        if (!IsKnown(target)) continue;
        CollisionHit hits[16];
        const Vec3 way = target->Object().Position() - eye;
        // The ray ends at the target, so walls behind it aren't touched. At most 16 hits are taken
        // for each target.
        const size_t count =
            target->GetWorld().Service<Collisions>().Raycast(eye, Normalized(way), Length(way), 1 << LayerWall, std::span(hits));
        for (const CollisionHit& hit : std::span(hits, count)) {
            GameObject& object = hit.collider->Object();
            // A wall hit by several rays, or still fading from before, keeps its one entry and
            // with it its current alpha.
            const auto known = std::find_if(_walls.begin(), _walls.end(), [&](const Wall& wall) { return wall.object.Get() == &object; });
            if (known != _walls.end()) {
                known->hide = true;
                continue;
            }
            std::vector<Figure*> figures;
            object.GetAllInChildren(figures, true);
            // A collider without figures has nothing to fade.
            if (figures.empty()) continue;
            Wall wall;
            wall.object = &object;
            wall.figures.assign(figures.begin(), figures.end());
            if (object.Tag() == "FullyTransparentWall") wall.minAlpha = 0;
            _walls.push_back(std::move(wall));
        }
    }
}

/// The place that the targets stand in.
static PlaceView* PlaceOf(const std::vector<Ref<CameraTarget>>& targets) {
    for (const auto& target : targets)
        if (target) return target->GetWorld().Find<PlaceView>();
    return nullptr;
}

/// None of whoever stands on a page above the world: the road's camera goes on behind Ledga's counter.
static Figure* FigureInWorld(const IActor* actor) {
    return actor && actor->Object().Layer() != LayerShowcase ? actor->Object().Get<Figure>() : nullptr;
}

/// A giant is seen through as long as he hides whom the camera follows.
static void RevealBehindGiants(const std::vector<Vec3>& chests, Vec3 eye, float seconds) {
    constexpr float Giant = 2.2f, Breadth = 0.35f, Least = 0.45f;  // units high; of its height to each side
    for (const auto& actor : ActorManager::Instance().Actors()) {
        Figure* figure = actor && actor->ActorType != ActorType::Hero && actor->Height() > Giant ? FigureInWorld(actor.Get()) : nullptr;
        if (!figure || actor->IsDead()) continue;
        const Vec3 to = (actor->Position() - eye) * Vec3{1, 0, 1};
        const bool hides = std::ranges::any_of(chests, [&](Vec3 chest) {
            const Vec3 way = chest - eye, flat = way * Vec3{1, 0, 1};
            // Seen from above, share is how far along the line from eye to chest the giant stands,
            // 0 at the eye and 1 at the chest. The lower bound of 0.01 avoids dividing by zero
            // when the chest is right below the eye.
            const float share = Dot(to, flat) / std::max(Dot(flat, flat), 0.01f);
            // Take an eye 10 high, a chest 0.8 high and a giant of 4 units standing on the line.
            // At share 0.8 the line is 2.64 high and passes through him; at 0.5 it is 5.4 high and
            // passes over.
            return share > 0 && share < 1 && Length(to - flat * share) < actor->Height() * Breadth &&
                   eye.y + way.y * share < actor->Height();
        });
        float& alpha = figure->look.tint.a;
        // A giant that hides nobody is touched only while it is still in the glass queue, until
        // its alpha is back at 1.
        if (!hides && figure->look.queue != Queue::Glass) continue;
        alpha = hides ? std::max(alpha - seconds * CameraContext::AlphaFadeSpeed, Least)
                      : std::min(alpha + seconds * CameraContext::AlphaFadeSpeed, 1.0f);
        figure->look.queue = alpha < 1 ? Queue::Glass : Queue::Solid;
    }
}

/// Whoever else stands behind a tree is still seen as a shape, by side.
static void OutlineHidden(const PlaceView& place, Vec3 eye) {
    constexpr Color Own{0.32f, 0.55f, 0.86f, 1}, Foe{0.86f, 0.34f, 0.26f, 1};
    const ActorGroup* led = Stage::PlayerGroup();
    // Without a player's group, Red counts as the own side.
    const TeamFlagType own = led ? led->TeamFlag() : TeamFlagType::Red;
    for (const auto& actor : ActorManager::Instance().Actors()) {
        Figure* figure = FigureInWorld(actor.Get());
        if (!figure) continue;
        const bool isBystander = actor->CantBeTarget && actor->ActorType != ActorType::Hero;  // nobody has to find him
        // Whoever is partly see-through or dissolving gets no outline, and neither do the dead.
        const bool hidden = !isBystander && !actor->IsDead() && figure->look.tint.a >= 1 && figure->look.dissolve <= 0 &&
                            place.Hides(eye, actor->Position() + Vec3{0, actor->Height() / 2, 0});
        // Written for each figure in every call, so an outline vanishes as soon as its owner is no
        // longer hidden.
        figure->outline = !hidden ? Color{0, 0, 0, 0} : actor->TeamFlag == own ? Own : Foe;
    }
}

void CameraContext::UpdateWall(Vec3 eye, float seconds) {
    // While isTold says so, things may fade out completely instead of stopping at MinAlpha.
    const float least = isTold && isTold() ? 0 : MinAlpha;
    if (PlaceView* place = PlaceOf(_targets)) {
        const Vec3 chest{0, 0.8f, 0};
        _chests.clear();
        for (const auto& target : _targets)
            if (IsKnown(target)) _chests.push_back(target->Object().Position() + chest);
        if (Stage::Instance()) RevealBehindGiants(_chests, eye, seconds);
        const CameraTarget* led = Stage::Instance() ? Followed() : nullptr;
        const IActor* leader = led ? led->Object().Get<IActor>() : nullptr;
        // Added after the giants are done: the scenery also opens for the named foe, but giants
        // thin only for the targets.
        if (const IActor* foe = leader ? NamedFoeOf(*leader) : nullptr) _chests.push_back(foe->Position() + chest);
        place->Reveal(eye, _chests, least, AlphaFadeSpeed * seconds);
        if (Stage::Instance()) OutlineHidden(*place, eye);  // whoever stands behind a counter isn't looked for
    }
    FindWalls(eye);
    // Marked walls lose alpha and the others gain it, at the same speed. The lower limit is the
    // smaller of the wall's own and the general one, so a FullyTransparentWall can always reach 0.
    for (Wall& wall : _walls)
        wall.SetAlpha(
            std::clamp(wall.alpha + (wall.hide ? -AlphaFadeSpeed : AlphaFadeSpeed) * seconds, std::min(wall.minAlpha, least), 1.0f));
    // A wall is forgotten only once it is opaque again; dropped earlier, it would stay half
    // transparent.
    std::erase_if(_walls, [](const Wall& wall) { return !wall.object || (!wall.hide && wall.alpha >= 1); });
}

void CameraContext::ClearWall() {
    for (Wall& wall : _walls) wall.SetAlpha(1);
    _walls.clear();
    if (PlaceView* place = PlaceOf(_targets)) place->Reveal({}, {}, MinAlpha, 1);
}

}  // namespace game
