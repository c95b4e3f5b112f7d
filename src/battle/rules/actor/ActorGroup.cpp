/*
 * Keeps actors together as a group: who belongs to it, who leads it and which orders their minds
 * are to follow. Add listens to each member's events, so the lead passes on when the leader dies,
 * and the group's own events tell others what happened. Orders are a set of types plus options by
 * key; a new member or option invalidates the formation. Join ties two groups: the joined one
 * takes its leader from the other, which hands its attack and assemble orders down.
 */
#include "battle/rules/actor/ActorGroup.h"

#include <algorithm>

#include "battle/rules/actor/IStage.h"
#include "battle/rules/ground/MathHelper.h"

namespace game {

std::shared_ptr<ActorGroup> ActorGroup::Create(bool controllable) { return std::make_shared<ActorGroup>(controllable); }

int ActorGroup::LiveActorCount() const {
    return int(std::count_if(_actors.begin(), _actors.end(), [](const auto& actor) { return actor && !actor->IsDead(); }));
}
int ActorGroup::HearingCount() const {
    const auto hears = [](const auto& actor) { return actor && !actor->IsDead() && actor->HasControlAuthority(); };
    // This goes one way: the leaders count their allies, but a joined group doesn't count its
    // leaders.
    return int(std::count_if(_actors.begin(), _actors.end(), hears)) + (_allies ? _allies->HearingCount() : 0);
}
TeamFlagType ActorGroup::TeamFlag() const {
    if (const IActor* anchor = Anchor()) return anchor->TeamFlag;
    // Without an anchor the first member answers, dead or alive, so a beaten group still has a
    // side.
    return _actors.empty() || !_actors.front() ? TeamFlagType::None : _actors.front()->TeamFlag;
}
float ActorGroup::AverageMoveSpeed() const {
    float sum = 0;
    for (const auto& actor : _actors)
        if (actor && !actor->IsDead()) sum += actor->MoveSpeed();
    // At least 1, so that a group with nobody alive gives 0 / 1 = 0 and not a division by zero.
    return sum / float(std::max(1, LiveActorCount()));
}

// ---- members ----

void ActorGroup::Add(IActor& actor, bool isControlActor) {
    // This needs a shared_ptr that already owns the group, so a group has to come from Create or
    // another make_shared.
    actor.SetGroup(shared_from_this());
    ActorEvents& events = actor.Events();
    events.Died.Add(this, [this](IActor& who, IActor*) {
        // The lead passes on first, so whoever listens to ActorDied no longer finds the dead one
        // leading.
        if (&who == _controlActor.Get()) SwitchControlActor();
        ActorDied(who);
    });
    events.Revived.Add(this, [this](IActor& who) {
        // Nobody leads once the last one has fallen, so a revival looks for a leader again. A
        // leader who is there keeps the lead.
        if (!_controlActor) SwitchControlActor();
        ActorRevived(who);
    });
    events.HpChanged.Add(this, [this](IActor& who) { ActorHpChanged(who); });
    _actors.push_back(&actor);
    ActorAdded(actor);
    // Only after he is in the list: ChangeControlActor turns down whoever isn't a member.
    if (isControlActor) ChangeControlActor(&actor);
    _formation.Invalidate(true);
}

void ActorGroup::Remove(IActor& actor) {
    if (!IsMember(actor)) return;
    // Taking the group from the actor may drop its last other owner. This one keeps it alive until
    // ActorRemoved has been told.
    const auto kept = shared_from_this();
    const bool led = &actor == _controlActor.Get();
    // Before he is erased, as the search for a successor starts from his place in the list.
    if (led) SwitchControlActor();
    actor.Events().Died.RemoveAllOf(this);
    actor.Events().Revived.RemoveAllOf(this);
    actor.Events().HpChanged.RemoveAllOf(this);
    std::erase_if(_actors, [&](const auto& member) { return member.Get() == &actor; });
    actor.SetGroup(nullptr);
    ActorRemoved(actor);
}
void ActorGroup::MoveTo(IActor& member, size_t place) {
    if (!IsMember(member)) return;
    std::erase_if(_actors, [&](const auto& other) { return other.Get() == &member; });
    // A place beyond the end means the end: of three members two are left after the erase, so
    // place 7 becomes 2.
    _actors.insert(_actors.begin() + std::ptrdiff_t(std::min(place, _actors.size())), &member);
}
bool ActorGroup::IsMember(const IActor& actor) const {
    return std::any_of(_actors.begin(), _actors.end(), [&](const auto& member) { return member.Get() == &actor; });
}

// ---- who leads ----

void ActorGroup::Join(ActorGroup& leaders) {
    _leaders = &leaders;
    leaders._allies = this;
}
IActor* ActorGroup::ControlActor() const {
    if (!_leaders) return _controlActor.Get();
    // A joined group's own _controlActor is still kept up but isn't asked here. If the leaders'
    // anchor is dead or missing nobody leads, even while members live.
    IActor* leader = _leaders->Anchor();
    return leader && !leader->IsDead() ? leader : nullptr;
}
bool ActorGroup::IsKeptBy(const IActor& actor) const {
    if (!_leaders) return Anchor() == &actor;
    // List order decides in a joined group, so MoveTo can hand the duty to another. When all are
    // dead nobody has it.
    const auto first = std::find_if(_actors.begin(), _actors.end(), [](const auto& member) { return member && !member->IsDead(); });
    return first != _actors.end() && first->Get() == &actor;
}

IActor* ActorGroup::Anchor() const {
    const IActor* initial = InitialControlActor.Get();
    const bool initialStands = initial && !initial->IsDead();
    // Under FullAuto the initial leader goes before whoever leads now. Otherwise he only stands in
    // when nobody leads, and the formation's default comes last, when he is dead or was never set.
    if (initialStands && IStage::CurrentRules().GetAutoBattleModeOfActorGroup(*this) == AutoBattleModeType::FullAuto)
        return InitialControlActor.Get();
    if (IActor* leader = ControlActor()) return leader;
    return initialStands ? InitialControlActor.Get() : _formation.DefaultAnchor();
}

bool ActorGroup::ChangeControlActor(IActor* actor) {
    // Null passes and leaves the group without a leader. A controllable group accepts only a
    // member who is controllable himself; another group accepts any member.
    if (actor && ((_controllable && !actor->IsControllable) || !IsMember(*actor))) return false;
    IActor* previous = _controlActor.Get();
    _controlActor = actor;
    if (actor) actor->AISystem().Restart();
    ControlActorChanged(previous, actor);
    return true;
}

void ActorGroup::SwitchControlActor() {
    const auto current = std::find_if(_actors.begin(), _actors.end(), [this](const auto& actor) { return actor == _controlActor; });
    // With the leader at 1 of three, the places tried are 2, 0, 1. If he isn't in the list, from
    // is the last place and the search begins at 0. In an empty list count - 1 wraps around, but
    // the loop doesn't run then.
    const size_t count = _actors.size(), from = current == _actors.end() ? count - 1 : size_t(current - _actors.begin());
    for (size_t i = 1; i <= count; ++i) {
        const auto& next = _actors[(from + i) % count];
        // The present leader is passed over even if he lives. Remove relies on this, as he is
        // still in the list when it looks for a successor.
        if (next == _controlActor || !next || next->IsDead()) continue;
        ChangeControlActor(next.Get());
        return;
    }
    ChangeControlActor(nullptr);
}

// ---- orders ----

bool ActorGroup::HasGroupAI(AIType type) const {
    return std::find(_groupAITypes.begin(), _groupAITypes.end(), type) != _groupAITypes.end();
}
void ActorGroup::AddGroupAI(AIType type) {
    if (!HasGroupAI(type)) _groupAITypes.push_back(type);
}

void ActorGroup::AddGroupAIOption(const AIOption& option) {
    std::erase_if(_groupAIOptions, [&](const AIOption& known) { return known.key == option.key; });
    _groupAIOptions.push_back(option);
    // A new formation type invalidates with true, as a new member does; other options with false,
    // as UpdateByTime does.
    _formation.Invalidate(option.key == AIOptionType::Group_FormationType);
}
const AIOption* ActorGroup::GetGroupAIOption(AIOptionType key) const {
    const auto found = std::ranges::find(_groupAIOptions, key, &AIOption::key);
    // The pointer reaches into the list, so it holds only until options are added or cleared.
    return found == _groupAIOptions.end() ? nullptr : &*found;
}
void ActorGroup::ClearGroupAIOption() {
    _groupAIOptions.clear();
    _formation.Invalidate(true);
}
Vec3 ActorGroup::GetKeepPos() const {
    const AIOption* center = GetGroupAIOption(AIOptionType::Group_KeepPoint_CenterPos);
    // Without a centre this gives the origin, which looks like a real post there. IsInKeepRange
    // therefore looks for the option itself.
    return center ? center->As<Vec3>() : Vec3{};
}
float ActorGroup::GetKeepRange() const {
    const AIOption* range = HasGroupAI(AIType::KeepPoint) ? GetGroupAIOption(AIOptionType::Group_KeepPoint_Range) : nullptr;
    return range ? range->As<float>() : 0;
}
bool ActorGroup::IsInKeepRange(Vec3 position) const {
    constexpr float OnTheSpot = 0.15f;
    // If the order or one of its two options is missing, nothing binds the group and every
    // position counts as inside.
    if (!HasGroupAI(AIType::KeepPoint) || !GetGroupAIOption(AIOptionType::Group_KeepPoint_CenterPos) ||
        !GetGroupAIOption(AIOptionType::Group_KeepPoint_Range))
        return true;
    const float range = GetKeepRange();
    // A range of 0 means the spot itself, with a little room: 0.1 away is still inside, 0.2 is
    // not.
    return MathHelper::Distance2D(GetKeepPos(), position) <= (range > 0 ? range : OnTheSpot);
}

void ActorGroup::ConcentrateAttack(IActor* target) {
    _concentratedTarget = target;
    // The target is set in either case. A group that concentrates already gets the new one without
    // a change of orders, and nobody says anything.
    if (HasGroupAI(AIType::Attack_Free)) ToggleAttackType();
}
void ActorGroup::FreeAttack() {
    _concentratedTarget = nullptr;
    if (HasGroupAI(AIType::Attack_Concentrate)) ToggleAttackType();
}
void ActorGroup::ToggleAttackType() {
    // One alone has nobody to attack together with unless there are allies, and somebody has to
    // lead, as he speaks below.
    if ((_actors.size() < 2 && !_allies) || !_controlActor) return;
    // Read once before the loop, which changes it: both groups are to end with the same order,
    // whatever the allies had before.
    const bool wasFree = HasGroupAI(AIType::Attack_Free);
    for (ActorGroup* group : {this, _allies.Get()}) {
        if (!group) continue;
        group->RemoveGroupAI(wasFree ? AIType::Attack_Free : AIType::Attack_Concentrate);
        group->AddGroupAI(wasFree ? AIType::Attack_Concentrate : AIType::Attack_Free);
        group->_takesTheirOwn = !wasFree;
    }
    _controlActor->Events().Said(*_controlActor, wasFree ? "code.actorgroup.2" : "code.actorgroup.3");
}

bool ActorGroup::Assemble(std::optional<Vec3> position, bool untilSuccess) {
    constexpr float NearEnough = 0.5f, Here = 3;
    IActor* leader = ControlActor();
    // It takes two to assemble, the leader and one who comes. For a joined group one is enough, as
    // its leader stands in the other group.
    if (!IStage::CurrentRules().SupportAssembleGroupAI() || !leader || HearingCount() < (_leaders ? 1 : 2)) return false;
    const Vec3 point = position.value_or(leader->Position());
    // Allies get the point as worked out now, while this group stores what it was given: without a
    // position its AssemblePos stays empty.
    if (_allies) _allies->Assemble(point, untilSuccess);
    if (!_leaders) {  // he says it once, to all of them
        const bool isHere = MathHelper::Distance2D(point, leader->Position()) < Here;
        leader->Events().Said(*leader, isHere ? "code.actorgroup.4" : "code.actorgroup.1");
    }
    for (const auto& actor : _actors) {
        if (!actor || actor.Get() == leader || !actor->HasControlAuthority()) continue;
        actor->AISystem().Restart();
        // The order belongs to the whole group, so one member farther away than 0.5 is enough to
        // set it. If all are near it isn't added, yet their minds have been restarted and the call
        // still succeeds.
        if (MathHelper::Distance2D(actor->Position(), point) > NearEnough) AddGroupAI(AIType::Assemble);
    }
    AssemblePos = position;
    AssembleUntilSuccess = untilSuccess;
    return true;
}
// Asked of a joined group, this says nothing about its leaders.
bool ActorGroup::IsAssembling() const { return HasGroupAI(AIType::Assemble) || (_allies && _allies->IsAssembling()); }

}  // namespace game
