/*
 * Gives the living members of a group fixed places around an anchor and turns a place into a point
 * on the ground. Invalidate sorts the members, by default with StandsAhead, and pairs them in that
 * order with the places of the chosen shape. GetPosition then takes a member's offset relative to
 * the anchor's, rotates it and checks that the point can be reached. Places are as current as the
 * last Invalidate, so it has to run before positions are asked for.
 */
#include "battle/rules/actor/Formation.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/PathFinder.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/GameObject.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(FormationType, None, Triangle, Rect)

namespace {

constexpr float Spacing = 1.5f;
constexpr Vec3 Triangle[] = {{0, 0, 0}, {-0.5f, 0, -1}, {0.5f, 0, -1}, {-0.5f, 0, -2}, {0.5f, 0, -2}};
constexpr Vec3 Rectangle[] = {{0, 0, 0}, {-1, 0, 0}, {1, 0, 0}, {-1, 0, -1}, {0, 0, -1}, {1, 0, -1}, {-1, 0, -2}, {0, 0, -2}, {1, 0, -2}};

bool StandsAhead(const IActor& a, const IActor& b) {
    constexpr int32_t Warrior = 1;
    const auto isWarrior = [](const IActor& actor) {
        const RaceData* race = actor.Parameter().CachedRaceData();
        return race && (race->roleType & Warrior) != 0;
    };
    // The role decides first; defence, the physical and magic values summed, is compared just
    // between two of the same kind. Without balance data both sums are 0, so neither goes before
    // the other.
    if (isWarrior(a) != isWarrior(b)) return isWarrior(a);
    const BattleBalanceData* data = BalanceManager::GetBattleBalanceData();
    const auto defence = [&](const IActor& actor) {
        return data ? data->CalcDefenseStatic(actor.Parameter(), 1) + data->CalcDefenseStatic(actor.Parameter(), 2) : 0;
    };
    return defence(a) > defence(b);
}

/// From somebody towards the middle of his enemies; as he looks when there are none.
Quat TowardsEnemies(const IActor& actor) {
    Vec3 sum;
    int count = 0;
    for (const auto& other : ActorManager::Instance().Actors())
        if (other && !other->IsDead() && !other->HasTag(ModelViewerActor) && !ActorTypeUtil::IsNonCharacterType(other->ActorType) &&
            other->IsEnemyOf(actor)) {
            sum = sum + other->Position();
            ++count;
        }
    // Enemies at (2, 0, 0) and (4, 0, 6) have their middle at (3, 0, 3). Height is dropped so that
    // nobody tilts, and a zero direction, which can't be turned into a rotation, keeps the present
    // one.
    const Vec3 way = count ? (sum * (1 / float(count)) - actor.Position()) * Vec3{1, 0, 1} : Vec3{};
    return way == Vec3{} ? actor.Object().Rotation() : LookRotation(way);
}

}  // namespace

FormationType FormationTypeUtil::Convert(const AIOption* option) {
    int32_t type = 0;
    if (!option || !EnumNames(static_cast<const FormationType*>(nullptr))->Parse(option->As<String>().View(), type))
        return FormationType::None;
    return FormationType(type);
}

void Formation::SetCustomPrioritySorter(Func<bool(const IActor&, const IActor&)> before) {
    _before = std::move(before);
    Invalidate(true);
}

void Formation::Invalidate(bool force) {
    const auto stands = [](const Ref<IActor>& actor) { return actor && !actor->IsDead(); };
    // Allies form up around him who leads the others.
    IActor* leader = _group.HasJoined() ? _group.ControlActor() : nullptr;
    const auto living = size_t(std::count_if(_group.Actors().begin(), _group.Actors().end(), stands)) + (leader ? 1 : 0);
    // The count notices those who joined, the search a new leader, and the last test a death that
    // a newcomer has made up for in number. A changed formation option alone isn't noticed without
    // force.
    if (!force && living == _units.size() && (!leader || Find(leader)) &&
        std::all_of(_units.begin(), _units.end(), [&](const Unit& unit) { return stands(unit.actor); }))
        return;
    std::vector<Ref<IActor>> sorted;
    std::copy_if(_group.Actors().begin(), _group.Actors().end(), std::back_inserter(sorted), stands);
    if (leader) sorted.emplace_back(leader);
    Sort(sorted, [this](const auto& a, const auto& b) { return _before ? _before(*a, *b) : StandsAhead(*a, *b); });
    const FormationType type = FormationTypeUtil::Convert(_group.GetGroupAIOption(AIOptionType::Group_FormationType));
    // None falls back to the triangle.
    const std::span<const Vec3> places = type == FormationType::Rect ? std::span<const Vec3>(Rectangle) : std::span<const Vec3>(Triangle);
    _units.clear();
    // The triangle has 5 places and the rectangle 9; whoever is sorted behind the last one gets
    // none.
    for (size_t i = 0; i < std::min(sorted.size(), places.size()); ++i) _units.push_back({sorted[i], places[i] * Spacing});
}

IActor* Formation::DefaultAnchor() const {
    for (const Unit& unit : _units)
        if (unit.actor && !unit.actor->IsDead()) return unit.actor.Get();
    return nullptr;
}
const Formation::Unit* Formation::Find(const IActor* actor) const {
    for (const Unit& unit : _units)
        if (unit.actor.Get() == actor) return &unit;
    return nullptr;
}

size_t Formation::IndexOf(const IActor& actor) const {
    const Unit* unit = Find(&actor);
    return unit ? size_t(unit - _units.data()) : 0;
}

Vec3 Formation::GetPosition(const IActor& actor, Vec3 anchorPos, Quat rotation, Vec3 anchorOffset) const {
    const Unit* unit = Find(&actor);
    if (!unit) return actor.Position();
    // Subtracting the anchor's offset keeps the shape when the anchor isn't first. If he holds
    // (-0.75, 0, -1.5), the first place lies at (0.75, 0, 1.5) from him before the rotation.
    const Vec3 target = anchorPos + Rotate(rotation, unit->offset - anchorOffset);
    NavHit hit;
    // A straight way that meets no obstacle is taken as it is; otherwise a point near the place is
    // sought from the anchor's side, within at least 3 units.
    if (!PathFinder::Raycast(actor.Position(), target, hit)) return target;
    return PathFinder::SamplePositionWithPathValidation(anchorPos, target, std::max(3.0f, Length(unit->offset)));
}
Vec3 Formation::GetPosition(const IActor& actor, bool towardsEnemies) const {
    const IActor* anchor = _group.Anchor();
    if (!anchor || anchor == &actor) return actor.Position();
    // An anchor without a place counts as standing at the formation's origin.
    const Unit* own = Find(anchor);
    return GetPosition(actor, anchor->Position(), towardsEnemies ? TowardsEnemies(*anchor) : anchor->Object().Rotation(),
                       own ? own->offset : Vec3{});
}

}  // namespace game
