/*
 * Works out what one side of a battle sees, hides the rest and draws the darkness over the ground.
 * Visions, units and bushes enter themselves in VisibleManager while enabled. Refresh updates who
 * stands in which bush, then what each vision sees, and from both which units are shown.
 * FogProjector runs on its own clock: it fills a grid from the outlines of the visions, blurs it,
 * and blends from the previous picture to the new one. Begin starts it all by giving actors a
 * vision and creating the projector.
 */
#include "battle/rules/fog/FogOfWar.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/Outlines.h"
#include "engine/scenery/PaperSheet.h"
#include "engine/scenery/PlaceView.h"

namespace game::FogOfWar {

MEMBERS(Vision, viewRadius, viewAngle, viewDepth, meshResolution, edgeResolveIterations, edgeDstThreshold)
MEMBERS(Unit)
MEMBERS(Bush)
MEMBERS(VisibleManager)
MEMBERS(FogProjector, blendSpeed, updateDelay, color)

namespace {

constexpr uint32_t Targets = 1 << LayerActor, Obstacles = 1 << LayerBackground | 1 << LayerWall;
constexpr int LayerVision = 25;

// Degrees run from +z towards +x: 0 gives (0, 0, 1) and 90 gives (1, 0, 0). AngleOf turns a
// direction back in the same sense.
Vec3 DirFromAngle(float degrees) { return {exact::Sin(degrees * Pi / 180), 0, exact::Cos(degrees * Pi / 180)}; }
float AngleOf(Vec3 forward) { return exact::Atan2(forward.x, forward.z) * 180 / Pi; }

/// From whoever leads somebody against him.
bool Hides(const IActor& actor) {
    const IActor* leader = IStage::PlayerActor();
    return leader && leader->TeamFlag != actor.TeamFlag && actor.ConditionSystem().Has(ActorConditionType::Stealth);
}

}  // namespace

// ---- what one sees ----

Vision& Vision::Attach(GameObject& target, TeamFlagType team) {
    // The Unit marks somebody who can be seen, the child object carries what sees; Begin takes the
    // Unit as a sign that both are there.
    target.GetOrAdd<Unit>();
    GameObject& object = target.GetWorld().Create("Vision", &target);
    object.SetLayer(LayerVision);
    Vision& made = object.Add<Vision>();
    made._teamFlag = team;
    return made;
}
void Vision::Detach(GameObject& target) {
    if (Vision* vision = target.GetInChildren<Vision>(true)) vision->Object().Destroy();
    if (Unit* unit = target.Get<Unit>()) unit->GetWorld().Destroy(*unit);
}
void Vision::OnEnable() { VisibleManager::Instance()._visions.push_back(this); }
void Vision::OnDisable() {
    // Asks _instance rather than Instance(), which would make a new manager just to sign off from.
    if (VisibleManager* manager = VisibleManager::_instance.Get()) std::erase(manager->_visions, this);
}

bool Vision::CanSee(const Unit& unit) const {
    return std::any_of(_visibleTargets.begin(), _visibleTargets.end(), [&](const auto& seen) { return seen.Get() == &unit.Object(); });
}

void Vision::UpdateVisibleTargets() {
    _visibleTargets.clear();
    // One sees oneself, whatever the angle; being listed already, he is also skipped below, where
    // the way to himself would have no length.
    if (GameObject* self = Object().Parent()) _visibleTargets.push_back(self);
    const Collisions& collisions = GetWorld().Service<Collisions>();
    const Vec3 here = Object().Position(), forward = Rotate(Object().Rotation(), {0, 0, 1});
    Collider* around[128];
    const size_t count = collisions.Overlap(Shape::Sphere(here, viewRadius), Targets, around);
    for (Collider* collider : std::span(around, count)) {
        const Unit* unit = collider->Object().Get<Unit>();
        if (!unit || CanSee(*unit)) continue;
        const Vec3 way = unit->Object().Position() - here, to = Normalized(way);
        // Rounding can bring the product slightly past 1, where the arc cosine isn't a number.
        const float angle = exact::Acos(std::clamp(Dot(forward, to), -1.0f, 1.0f)) * 180 / Pi;
        CollisionHit hit;
        // viewAngle is the whole opening: 90 lets in less than 45 to either side. The ray ends at
        // the unit, so walls behind it don't matter.
        if (angle >= viewAngle / 2 || collisions.Raycast(here, to, Length(way), Obstacles, hit)) continue;
        _visibleTargets.push_back(&collider->Object());
    }
}

ObstacleInfo Vision::FindObstacles(float angle) const {
    const Vec3 here = Object().Position(), way = DirFromAngle(angle);
    CollisionHit hit;
    // The point lies viewDepth behind the surface that was hit, so that the front of an obstacle
    // is still inside the outline; the distance stays that of the surface, for comparisons.
    if (GetWorld().Service<Collisions>().Raycast(here, way, viewRadius, Obstacles, hit))
        return {true, hit.point - hit.normal * viewDepth, hit.distance, angle};
    // With a radius of 10 and a depth of 0.5 the point lies at 9.5, but the distance says 10.
    return {false, here + way * (viewRadius - viewDepth), viewRadius, angle};
}

/// Both sides of where an obstacle ends between two rays.
void Vision::AddEdge(ObstacleInfo low, ObstacleInfo high) {
    std::optional<Vec3> a, b;
    for (int i = 0; i < edgeResolveIterations; ++i) {
        const ObstacleInfo middle = FindObstacles((low.angle + high.angle) / 2);
        // Each round halves the gap: between 10 and 12 degrees, a middle ray at 11 like the low
        // one leaves 11 to 12. Only the angle of low moves, so every comparison is with the first
        // ray.
        if (middle.hit == low.hit && std::abs(low.dst - middle.dst) <= edgeDstThreshold) {
            a = middle.point;
            low.angle = middle.angle;
        } else {
            b = middle.point;
            high.angle = middle.angle;
        }
    }
    // Low before high keeps the outline in order of the angle. A side on which no middle ray fell
    // adds nothing, as the caller's own ray stands there.
    if (a) _outline.push_back(*a);
    if (b) _outline.push_back(*b);
}

// Sends meshResolution + 1 rays from one side of the view to the other: 90 degrees at 30 gives
// steps of 3 and 31 rays. The result is the member _outline, which the next call overwrites.
const std::vector<Vec3>& Vision::UpdateFieldOfView() {
    _outline.clear();
    const float from = AngleOf(Rotate(Object().Rotation(), {0, 0, 1})) - viewAngle / 2, step = viewAngle / float(meshResolution);
    ObstacleInfo previous;
    for (int i = 0; i <= meshResolution; ++i) {
        const ObstacleInfo ray = FindObstacles(from + step * float(i));
        // An edge is a change between hit and miss, or two hits at clearly different distances;
        // the first ray has nothing before it.
        if (i > 0 && (ray.hit != previous.hit || (ray.hit && std::abs(ray.dst - previous.dst) > edgeDstThreshold))) AddEdge(previous, ray);
        _outline.push_back(ray.point);
        previous = ray;
    }
    return _outline;
}

// ---- who is seen ----

void Unit::OnEnable() { VisibleManager::Of(GetWorld())._units.push_back(this); }
void Unit::OnDisable() {
    if (VisibleManager* manager = VisibleManager::_instance.Get()) std::erase(manager->_units, this);
}
TeamFlagType Unit::TeamFlag() const {
    const IActor* actor = Object().Get<IActor>();
    return actor ? actor->TeamFlag : TeamFlagType::None;
}

void Unit::SetVisible(bool value) {
    _visible = value;
    if (const IActor* actor = Object().Get<IActor>()) {
        if (actor->RenderingSystem().Enabled() != value) actor->RenderingSystem().SetEnabled(value);
        return;
    }
    std::vector<Drawable*> parts;
    Object().GetAllInChildren(parts, true);
    for (Drawable* part : parts) part->SetEnabled(value);
}

void Unit::EnterBush(Bush& bush) {
    _bushes.push_back(&bush);
    if (const IActor* actor = Object().Get<IActor>()) actor->RenderingSystem().SetTintColor({0.5f, 0.5f, 0.5f, 0.5f});
}
void Unit::LeaveBush(Bush& bush) {
    // Bushes may overlap: the tint goes only with the last one.
    std::erase_if(_bushes, [&](const auto& known) { return !known || known.Get() == &bush; });
    const IActor* actor = Object().Get<IActor>();
    if (_bushes.empty() && actor) actor->RenderingSystem().Fade(false);  // to his own colour: minions have their side's
}

void Bush::OnEnable() { VisibleManager::Of(GetWorld())._bushes.push_back(this); }
void Bush::OnDisable() {
    // Without this, units would keep the tint of a bush that is gone.
    for (const auto& unit : std::exchange(_units, {}))
        if (unit) unit->LeaveBush(*this);
    if (VisibleManager* manager = VisibleManager::_instance.Get()) std::erase(manager->_bushes, this);
}
void Bush::Look() {
    const Collider* place = Object().Get<Collider>();
    if (!place) return;
    _contacts.Update(GetWorld().Service<Collisions>(), place->GetShape(), Targets);
    for (const auto& collider : _contacts.Entered())
        if (Unit* unit = collider ? collider->Object().Get<Unit>() : nullptr) {
            unit->EnterBush(*this);
            _units.push_back(unit);
        }
    for (const auto& collider : _contacts.Left())
        if (Unit* unit = collider ? collider->Object().Get<Unit>() : nullptr) {
            unit->LeaveBush(*this);
            std::erase_if(_units, [&](const auto& known) { return known.Get() == unit; });
        }
    std::erase_if(_units, [](const auto& unit) { return !unit; });
}

// ---- who sees whom ----

VisibleManager& VisibleManager::Instance() { return Of(Application::Instance()->GetWorld()); }
VisibleManager& VisibleManager::Of(World& world) {
    if (!_instance || _instance->IsDying()) _instance = &world.Create("~VisibleManager").Add<VisibleManager>();
    return *_instance;
}

bool VisibleManager::IsVisible(TeamFlagType observer, const IActor& target) {
    // Without a projector there is no fog, and what has no Unit can't be hidden by it: both count
    // as visible.
    const Unit* unit = FogProjector::Instance() ? target.Object().Get<Unit>() : nullptr;
    return !unit || Instance().IsVisible(observer, *unit);
}

bool VisibleManager::ShowsToPlayer(const IActor& target) {
    if (Hides(target)) return false;
    return !FogProjector::Instance() || IsVisible(Instance().VisibleTeamFlag, target);
}

bool VisibleManager::IsVisible(TeamFlagType observer, const Unit& target) const {
    // Needs a vision of the observer's side first, and for somebody in a bush also one of that
    // side in the same bush. The target is among those units himself, so his own side passes.
    if (!std::any_of(_visions.begin(), _visions.end(),
                     [&](const Vision* vision) { return vision->TeamFlag() == observer && vision->CanSee(target); }))
        return false;
    if (target.Bushes().empty()) return true;
    for (const auto& bush : target.Bushes())
        for (const auto& other : bush ? bush->Units() : std::vector<Ref<Unit>>())
            if (other && other->TeamFlag() == observer) return true;
    return false;
}

void VisibleManager::UpdateVisibility() {
    // A copy, so that units coming or going through SetVisible don't upset the loop.
    for (Unit* unit : std::vector(_units)) {
        const IActor* actor = unit->Object().Get<IActor>();
        const bool isGone = actor && (!actor->Enabled() || Hides(*actor));  // wherever he stands
        unit->SetVisible(!isGone && IsVisible(VisibleTeamFlag, *unit));
    }
}

void VisibleManager::OnLateUpdate() {
    if (!Stage::Instance()) Refresh();
}
void VisibleManager::Refresh() {
    VisibleManager* manager = _instance.Get();
    // Without any vision, everybody stays as last shown.
    if (!manager || manager->_visions.empty()) return;
    for (Bush* bush : manager->_bushes) bush->Look();
    for (Vision* vision : manager->_visions) vision->UpdateVisibleTargets();
    manager->UpdateVisibility();
}

// ---- the picture ----

FogProjector& FogProjector::CreateProjector() {
    return Application::Instance()->GetWorld().Create("FogOfWarProjector").Add<FogProjector>();
}

void FogProjector::OnDestroy() {
    // Collect sets _renderer before it makes either of them.
    if (_texture) _renderer->Release(_texture);
    if (_ground) _renderer->Release(_ground);
}

void FogProjector::OnLateUpdate() {
    const float seconds = GetWorld().Clock().delta;
    _sinceRender += seconds;
    _blend = std::min(_blend + blendSpeed * seconds, 1.0f);
    if (_sinceRender < updateDelay) return;
    _sinceRender = 0;
    // The picture shown so far becomes the start of the blend; the first one is its own start and
    // appears at once. At a blendSpeed of 4 the change takes a quarter of a second.
    _old = std::move(_new);
    Render();
    if (_old.empty()) _old = _new;
    _blend = 0;
}

/// Cells in the middle of a side's outlines are light; their neighbours are half so.
void FogProjector::Render() {
    constexpr float Cell = 2 * HalfSize / Cells;
    std::vector<float> dark(size_t(Cells) * Cells, 1);
    const VisibleManager& manager = VisibleManager::Instance();
    for (Vision* vision : manager._visions) {
        if (vision->TeamFlag() != manager.VisibleTeamFlag) continue;
        // Starting at the eye closes the fan of rays to an area.
        Outline outline{{vision->Object().Position().x, vision->Object().Position().z}};
        for (const Vec3 point : vision->UpdateFieldOfView()) outline.push_back({point.x, point.z});
        Vec2 low = outline[0], high = outline[0];
        for (const Vec2 p : outline) {
            low = {std::min(low.x, p.x), std::min(low.y, p.y)};
            high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        }
        const auto cell = [](float at) { return std::clamp(int((at + HalfSize) / Cell), 0, Cells - 1); };
        for (int y = cell(low.y); y <= cell(high.y); ++y)
            for (int x = cell(low.x); x <= cell(high.x); ++x)
                if (Contains(outline, {(float(x) + 0.5f) * Cell - HalfSize, (float(y) + 0.5f) * Cell - HalfSize}))
                    dark[size_t(y * Cells + x)] = 0;
    }
    // Sums are taken from dark, so cells already blurred don't flow into their neighbours. At a
    // straight border the lit cell gets 3/9 and the dark one 6/9; the outermost cells stay as they
    // are.
    _new = dark;
    for (int y = 1; y + 1 < Cells; ++y)
        for (int x = 1; x + 1 < Cells; ++x) {
            float sum = 0;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx) sum += dark[size_t((y + dy) * Cells + x + dx)];
            _new[size_t(y * Cells + x)] = sum / 9;
        }
}

float FogProjector::DarknessAt(Vec3 place) const {
    // Before the first picture nothing is dark. Afterwards _old is filled as well.
    if (_new.empty()) return 0;
    const auto cell = [](float at) { return std::clamp(int((at + HalfSize) * Cells / (2 * HalfSize)), 0, Cells - 1); };
    const size_t at = size_t(cell(place.z) * Cells + cell(place.x));
    return Lerp(_old[at], _new[at], _blend);
}

void FogProjector::Collect(SceneItems& items) {
    if (_new.empty()) return;
    Pixels picture(Cells, Cells);
    for (size_t i = 0; i < _new.size(); ++i) {
        uint8_t* pixel = picture.data.data() + i * 4;
        // White, so that the tint alone gives the colour; darkness goes into the alpha.
        pixel[0] = pixel[1] = pixel[2] = 255;
        pixel[3] = uint8_t(Lerp(_old[i], _new[i], _blend) * 255);
    }
    _renderer = &items.GetRenderer();
    if (!_texture) {
        _texture = _renderer->CreateTexture(picture);
        // The picture's first row lies at the lowest z.
        MeshData ground;
        AddQuad(ground, {2 * HalfSize, 2 * HalfSize}, {1, 1, 1, 1}, Mat4::Compose({0, 0.06f, 0}, AxisAngle({1, 0, 0}, 90), {1, 1, 1}));
        _ground = _renderer->CreateMesh(ground);
        _material.texture = _texture;
        _material.queue = Queue::Glass;
        _material.lit = _material.castsShadow = _material.takesShadow = false;
        _material.twoSided = true;
        _material.fog = 0;
    } else {
        _renderer->UpdateTexture(_texture, 0, 0, picture);
    }
    _material.tint = color;
    items.Add({_ground, {}, &_material, {}, false});
    if (PlaceView* place = GetWorld().Find<PlaceView>())
        place->Shade([this](Vec3 foot) {
            constexpr float Steps = 4;  // few, so that what stands under a resting camera is seldom drawn anew
            // Darkness 0.6 becomes 2.4, rounds to 2 and counts as 0.5.
            return Lerp(Color{1, 1, 1, 1}, color, std::round(DarknessAt(foot) * Steps) / Steps * color.a);
        });
}

void Begin(TeamFlagType playersSide) {
    VisibleManager& sight = VisibleManager::Instance();
    sight.VisibleTeamFlag = playersSide;
    if (!FogProjector::Instance()) FogProjector::CreateProjector();
    const auto look = [](IActor& actor) {
        if (!actor.Object().Get<Unit>()) Vision::Attach(actor.Object(), actor.TeamFlag);
    };
    ActorManager& actors = ActorManager::Instance();
    for (const auto& actor : actors.Actors())
        if (actor) look(*actor);
    // Removed first, so a second Begin doesn't leave two listeners; the test for a Unit keeps it
    // from attaching twice.
    actors.ActorAdded.RemoveAllOf(&sight);
    actors.ActorAdded.Add(&sight, look);
}

}  // namespace game::FogOfWar
