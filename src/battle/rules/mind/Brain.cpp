/*
 * Decides whom an actor goes for. UpdateByTime drops the dead and the outdated, then lets the
 * hero's or npc's own UpdateAutoTarget pick somebody; GetTarget ranks that pick below a taunt, a
 * lock and the group's common target. UpdateTargeter reports the outcome to the target's brain, so
 * that brains know how many are after their body, and the choosers read those counts to spread
 * attackers. Damage feeds a separate list of aggro points, which the Protection tactics read from
 * friends. Sorters compare two candidates, and First runs a list of them over the enemies in
 * sight.
 */
#include "battle/rules/mind/Brain.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/FragPoint.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"

namespace game {

namespace {

const BrainOf<HeroBrain> hero("hero");
const BrainOf<NpcBrain> npc("npc");
const BrainOf<EmberfiendBrain> emberfiend("emberfiend");

// Built on first use, so that it is ready for creators that register during start-up, whichever
// source file comes first.
std::vector<std::pair<std::string_view, BrainCreator::Make>>& Brains() {
    static std::vector<std::pair<std::string_view, BrainCreator::Make>> brains;
    return brains;
}

}  // namespace

// Only a view of the name is kept, so the text has to live as long as the list does, as a literal
// will.
BrainCreator::BrainCreator(const char* name, Make make) { Brains().emplace_back(name, make); }
std::unique_ptr<Brain> BrainCreator::Create(IActor& actor, std::string_view brainName) {
    // Only the name asked for is turned to small letters: "Hero" finds "hero", but a brain
    // registered with a capital would not be found. The parameter is unsigned because tolower must
    // not be given a negative value.
    const auto lower = [](unsigned char c) { return std::tolower(c); };
    for (const auto& [name, make] : Brains())
        if (std::ranges::equal(name, brainName, {}, {}, lower)) return make(actor);
    return nullptr;
}

// Points stand for thousandths of the victim's life, and this is the whole of it.
constexpr int MaxAggro = 1000;
// Seconds without a new hit after which somebody's points are gone.
constexpr float AggroResetTime = 2;

Brain::Brain(IActor& body) : _body(body) {
    // The handlers below stay with the body's events and may be called after this brain has been
    // replaced by another. The weak pointer tells them that it is gone, before they touch any
    // member.
    const std::weak_ptr<void> lives = _lives;
    body.Events().Damaged.Add([this, lives](IActor&, const DamageInfo& info) {
        constexpr int32_t Lingering = HitTypeDefine::Bleeding | HitTypeDefine::Poisoning | HitTypeDefine::Reflect | HitTypeDefine::Burning;
        // Damage that goes on by itself or is thrown back is no fresh attack, so it neither adds
        // points nor keeps old ones alive.
        if (lives.expired() || !info.attacker || info.amount <= 0 || (info.hitType & Lingering)) return;
        // A hit for 50 on a body with 200 life at most gives 50 / 200 * 1000 = 250 points.
        if (_body.CurHp() > 0 && info.attacker->IsEnemyOf(_body))
            AddAggroPoint(*info.attacker, exact::ToInt(float(info.amount) / _body.MaxHp() * MaxAggro));
    });
    const auto forget = [this, lives] {
        if (lives.expired()) return;
        ResetTarget(true);
        _targeters.clear();
        _aggros.clear();
    };
    body.Events().Died.Add([forget](IActor&, IActor*) { forget(); });
    body.Events().Destroyed.Add([forget](IActor&) { forget(); });
}

// Those who are after this body report only when their target changes, so they would not sign up
// again with a new brain; their list has to be handed over. Targets and aggro are not: the new
// brain finds its own.
void Brain::Inherit(Brain& before) {
    _targeters = std::move(before._targeters);
    MaxTargeterCount = before.MaxTargeterCount;
    _forbidTargetingTime = before._forbidTargetingTime;
    _speech = before._speech;
    _speechCurCount = before._speechCurCount;
    _speechRepeatTime = before._speechRepeatTime;
}

// Passes nobody through as null, so callers can hand in what a reference or a condition gives them
// without testing it first.
IActor* Brain::Recognized(IActor* actor) const {
    return actor && ActorExtensions::CanBeRecognizedForTargetBy(*actor, _body, false) ? actor : nullptr;
}

// The first that applies wins: taunter, lock, the group's common target, that of its anchor, and
// last the own choice. A player's stealthy actor has no target at all, not even a locked one,
// unless he is taunted.
IActor* Brain::GetTarget(bool includeLockOnTarget) const {
    if (IActor* taunter = Recognized(_body.ConditionSystem().GetInvoker(ActorConditionType::Taunt))) return taunter;
    if (_body.ConditionSystem().Has(ActorConditionType::Stealth) && _body.IsControlled()) return nullptr;
    if (IActor* locked = includeLockOnTarget ? GetLockOnTarget() : nullptr) return locked;
    if (_body.HasGroup() && _body.Group().HasGroupAI(ActorGroup::AIType::Attack_Concentrate) && _body.ActorType == ActorType::Hero) {
        if (IActor* common = Recognized(_body.Group().ConcentratedTarget())) return common;
        const IActor* anchor = _body.Group().Anchor();
        // The anchor is asked for his full answer, lock included. He must not be this very body,
        // or the question would come back to itself without end.
        if (IActor* his = anchor && anchor != &_body ? anchor->AISystem().GetTarget(true) : nullptr) return his;
    }
    return GetAutoTarget();
}

// Somebody who can't be recognized is refused, and the old lock stays. Null releases it and is
// accepted in any case.
bool Brain::SetLockOnTarget(IActor* target) {
    if (target && !Recognized(target)) return false;
    // Both sides hear of the release while the old lock is still stored, and of the new one once
    // it is in place. Locking the same target again sends both pairs.
    if (_lockOnTarget) {
        _body.Events().LockOn(_body, nullptr);
        _lockOnTarget->Events().LockedOn(*_lockOnTarget, nullptr);
    }
    _lockOnTarget = target;
    if (!target) return true;
    _body.Events().LockOn(_body, target);
    target->Events().LockedOn(*target, &_body);
    return true;
}

// Keeps two records in step: whom this brain means, and the list of pursuers in the other's brain.
// Changes of target have to come through here, or the counts that others choose by go wrong.
void Brain::UpdateTargeter(IActor* target) {
    if (_meantTarget.Get() == target) return;
    if (_meantTarget) _meantTarget->AISystem().RemoveTargeter(_body);
    _meantTarget = target;
    if (target) target->AISystem().AddTargeter(_body);
}
void Brain::SetAutoTarget(IActor* target) {
    _autoTarget = target;
    // Reports what GetTarget makes of it, which may be a taunter or a locked one instead of the
    // target just set.
    UpdateTargeter(GetTarget(true));
}
void Brain::ResetTarget(bool includeLockOnTarget) {
    if (includeLockOnTarget) SetLockOnTarget(nullptr);
    _autoTarget = nullptr;
    // Signs off from whoever was meant, even a taunter; the next update works the target out anew.
    // With the delay at zero it may also choose at once.
    UpdateTargeter(nullptr);
    ClearAllAggros();
    _targetSwitchDelayTime = 0;
}

IActor* Brain::GetNearestTarget(Vec3 from) const {
    return ActorFinder::FindNearestActorInRange({.actor = _body}, from, std::numeric_limits<float>::max());
}

void Brain::UpdateByTime(float seconds) {
    for (float* delay : {&_fallbackDelayTime, &_forbidTargetingTime}) *delay = std::max(0.0f, *delay - seconds);
    // The dead and the gone are dropped here without waiting for them to sign off, as they would
    // otherwise fill up places among the targeters.
    std::erase_if(_targeters, [](const auto& targeter) { return !targeter || targeter->IsDead(); });
    std::erase_if(_aggros, [](const Aggro& aggro) { return !aggro.actor || aggro.actor->IsDead(); });
    // Points don't fade bit by bit: they stay whole until the time is up and then drop to zero.
    // The entry remains and can gather points again.
    for (Aggro& aggro : _aggros)
        if ((aggro.validTime = std::max(0.0f, aggro.validTime - seconds)) == 0) aggro.point = 0;
    // Taunts, stealth, locks and the group's target change without telling this brain, so the
    // answer is worked out again in each update, before a new choice is made.
    UpdateTargeter(GetTarget(true));
    // A lock whose target no longer qualifies is released the regular way, so that both sides get
    // their events.
    if (_lockOnTarget && !GetLockOnTarget()) SetLockOnTarget(nullptr);
    // If GetTarget has just settled on the auto target, it needs no second test.
    if (_autoTarget.Get() != MeantTarget() && !Recognized(_autoTarget.Get())) _autoTarget = nullptr;
    if (!ForbidTargeting()) UpdateAutoTarget(seconds);
    UpdateSpeech(seconds);
}

void Brain::SetSpeech(const AISpeech& speech) {
    _speech = speech;
    _speechCurCount = 0;
    if (!speech.msgs.empty()) _speechRepeatTime = BattleRandom::Range(speech.startDelay.x, speech.startDelay.y);
}
// The countdown stands last in the condition, so it runs only while there is a line left to say. A
// maximum of -1 means no limit.
void Brain::UpdateSpeech(float seconds) {
    if (_speech.msgs.empty() || (_speech.maxCount != -1 && _speechCurCount >= _speech.maxCount) || (_speechRepeatTime -= seconds) > 0)
        return;
    const auto count = int32_t(_speech.msgs.size());
    // In turn, three lines go 0, 1, 2 and then 0 again.
    const int32_t next = _speech.selectRand ? BattleRandom::Range(0, count) : _speechCurCount % count;
    _body.Events().Said(_body, _speech.msgs[size_t(next)]);
    // The pause counts from the end of the line: 2 seconds of speech and a delay between 3 and 5
    // make 5 to 7 seconds until the next.
    _speechRepeatTime = _speech.duration + BattleRandom::Range(_speech.repeatDelay.x, _speech.repeatDelay.y);
    ++_speechCurCount;
}

void Brain::AddTargeter(IActor& actor) {
    // Taking him out first keeps him from being counted twice.
    RemoveTargeter(actor);
    _targeters.push_back(&actor);
}
void Brain::RemoveTargeter(IActor& actor) {
    std::erase_if(_targeters, [&](const auto& known) { return !known || known.Get() == &actor; });
}

// Summoned ones who have a master are left out of this count.
int Brain::TargeterCountWithoutSlave() const {
    return int(std::count_if(_targeters.begin(), _targeters.end(),
                             [](const auto& targeter) { return targeter && !SummonSlave::MasterOf(*targeter); }));
}
// Counts those who strike from at most 3 away and whom this body can recognize, so it may be lower
// than the number who really are close.
int Brain::MeleeTargeterCount() const {
    constexpr float Arm = 3;
    return int(std::count_if(_targeters.begin(), _targeters.end(), [this](const auto& targeter) {
        return Recognized(targeter.Get()) && targeter->ActionSystem().DefaultAttackRange() <= Arm;
    }));
}

int Brain::GetAggroPoint(const IActor& actor) const {
    for (const Aggro& aggro : _aggros)
        if (aggro.actor.Get() == &actor) return aggro.point;
    return 0;
}
// A new hit adds to the old points up to the maximum, 700 and 400 making 1000, and gives all of
// them the full time again.
void Brain::AddAggroPoint(IActor& actor, int points) {
    for (Aggro& aggro : _aggros)
        if (aggro.actor.Get() == &actor) {
            aggro.point = std::min(aggro.point + points, MaxAggro);
            aggro.validTime = AggroResetTime;
            return;
        }
    _aggros.push_back({&actor, points, AggroResetTime});
}

// The most points win, and among equals the nearer one. Attackers who are hidden or whose points
// have run out are passed over, so this may be null although the list isn't empty.
IActor* Brain::GetAggroTarget() const {
    IActor* worst = nullptr;
    int most = 0;
    float nearest = 0;
    for (const Aggro& aggro : _aggros) {
        IActor* actor = aggro.point > 0 ? aggro.actor.Get() : nullptr;
        if (!actor || actor->ConditionSystem().Has(ActorConditionType::Stealth) || actor->ConditionSystem().Has(ActorConditionType::Hide))
            continue;
        const float distance = MathHelper::ActorDistanceWithRadius(_body.Position(), *actor);
        if (worst && (aggro.point < most || (aggro.point == most && distance >= nearest))) continue;
        worst = actor;
        most = aggro.point;
        nearest = distance;
    }
    return worst;
}

// ---- who comes first ----

static int CompareDist(const IActor& body, const IActor& a, const IActor& b, float same) {
    // Negative when a is nearer. Differences up to `same` count as none and leave the decision to
    // the next sorter: with 1, distances of 4 and 4.8 are equal, 4 and 5.2 are not. Such equality
    // doesn't carry over from pair to pair, so these functions don't suit std::sort.
    const float difference =
        MathHelper::ActorDistanceWithRadius(body.Position(), a) - MathHelper::ActorDistanceWithRadius(body.Position(), b);
    return std::abs(difference) <= same ? 0 : difference < 0 ? -1 : 1;
}
int Brain::SorterDist(const IActor& body, const IActor& a, const IActor& b) { return CompareDist(body, a, b, 0.05f); }
int Brain::SorterNearDist(const IActor& body, const IActor& a, const IActor& b) { return CompareDist(body, a, b, 1); }

int Brain::SorterTargeter(const IActor&, const IActor& a, const IActor& b) {
    const auto count = [](const IActor& actor) {
        // Puts one whose places are all taken behind everybody who has room, however many are
        // after that one. With a limit of 2 and two pursuers he loses to somebody with five of
        // ten. Equal counts are settled by the pursuers who fight at close range.
        constexpr int Taken = 999999;
        const int targeters = actor.AISystem().TargeterCount();
        return targeters > 0 && targeters >= actor.AISystem().MaxTargeterCount() ? Taken : targeters;
    };
    const int difference = count(a) - count(b);
    return difference ? difference : a.AISystem().MeleeTargeterCount() - b.AISystem().MeleeTargeterCount();
}

/// The place of its role in that order; who has none comes last.
static int RolePriority(const IActor& actor, std::initializer_list<ActorRoleType> order) {
    constexpr int Last = 99;
    const RaceData* race = actor.Parameter().CachedRaceData();
    const auto* place = std::find(order.begin(), order.end(), race ? ActorRoleType(race->roleType) : ActorRoleType::None);
    return place == order.end() ? Last : int(place - order.begin());
}
// The leader of a group gets 0, the same as a Warrior, so between those two the next sorter
// decides.
int Brain::SorterTanker(const IActor&, const IActor& a, const IActor& b) {
    const auto priority = [](const IActor& actor) {
        using enum ActorRoleType;
        const bool leads = actor.HasGroup() && const_cast<IActor&>(actor).Group().DefaultAnchor() == &actor;
        return leads ? 0 : RolePriority(actor, {Warrior, Supporter, Specialist, Assassin});
    };
    return priority(a) - priority(b);
}
int Brain::SorterDealer(const IActor&, const IActor& a, const IActor& b) {
    using enum ActorRoleType;
    // The tanker's order turned round, except that those without a role come last in both.
    const auto order = {Assassin, Specialist, Supporter, Warrior};
    return RolePriority(a, order) - RolePriority(b, order);
}
int Brain::SorterHealer(const IActor&, const IActor& a, const IActor& b) {
    const auto priority = [](const IActor& actor) {
        using enum ActorRoleType;
        // The added 1 keeps a Supporter who can't heal behind everybody who can, whatever the
        // role.
        return actor.SkillSystem().HasHealOpSkill() ? 0 : 1 + RolePriority(actor, {Supporter, Specialist, Warrior, Assassin});
    };
    return priority(a) - priority(b);
}

/// Some kinds go after those who carry a mark of theirs, the one with the freshest first.
int Brain::SorterInterestedStacks(const IActor& body, const IActor& a, const IActor& b) {
    const RaceData* race = body.Parameter().CachedRaceData();
    if (!race || race->aiInterestedStackTypes.empty()) return 0;
    // Only the first mark in the list of the race is looked at. With 8 seconds left on one enemy
    // and 3 on another, the first is preferred.
    const auto left = [type = ActorStackType(race->aiInterestedStackTypes.front())](const IActor& actor) {
        return actor.Parameter().Stacks.Duration(type);
    };
    return left(a) == left(b) ? 0 : left(a) > left(b) ? -1 : 1;
}
// Negative, and so first, for a when only a has the tag. SorterNonSpecialTarget swaps the two,
// which puts the tagged ones last.
static int CompareTag(const IActor& a, const IActor& b, int32_t tag) { return int(b.HasTag(tag)) - int(a.HasTag(tag)); }
int Brain::SorterNonSpecialTarget(const IActor&, const IActor& a, const IActor& b) {
    return CompareTag(b, a, EscortTargetActor | DefenseTargetActor);
}
int Brain::SorterEscortTarget(const IActor&, const IActor& a, const IActor& b) { return CompareTag(a, b, EscortTargetActor); }
int Brain::SorterDefenseTarget(const IActor&, const IActor& a, const IActor& b) { return CompareTag(a, b, DefenseTargetActor); }

// ---- friends and enemies ----

template <class Visit>
void Brain::ForEachEnemy(Visit visit) const {
    // Whatever is chosen through here is limited by sight, which an NpcBrain takes from its race;
    // a wider reach given to First doesn't extend it.
    const float sight = Sight();
    const ActorFinder::Query query{.actor = _body};
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && ActorFinder::IsValidTarget(query, *actor) && MathHelper::ActorDistanceWithRadius(_body.Position(), *actor) <= sight)
            visit(*actor);
}
template <class Visit>
void Brain::ForEachFriend(Visit visit) const {
    // Friends are counted wherever they are, without a limit by sight. Neither the body itself nor
    // the dead are among them.
    for (const auto& other : ActorManager::Instance().Actors())
        if (other && other.Get() != &_body && !other->IsDead() && !other->HasTag(ModelViewerActor) && !other->IsEnemyOf(_body) &&
            !ActorTypeUtil::IsNonCharacterType(other->ActorType))
            visit(*other);
}
int Brain::GetFriendCount() const {
    int count = 0;
    ForEachFriend([&](IActor&) { ++count; });
    return count;
}
int Brain::GetEnemyCount() const {
    int count = 0;
    ForEachEnemy([&](IActor&) { ++count; });
    return count;
}

IActor* Brain::First(std::initializer_list<Sorter> sorters, const GameMode::HeroWatch& within) const {
    const Vec3 center = within.center.value_or(_body.Position());
    // About a given centre the reach holds as it is. About himself it grows to his attack range:
    // 2.5 becomes 6 for one who strikes from 6 away.
    const float reach = within.center ? within.reach : std::max(within.reach, _body.ActionSystem().DefaultAttackRange());
    IActor* best = nullptr;
    float nearest = 0;
    ForEachEnemy([&](IActor& enemy) {
        if (MathHelper::ActorDistanceWithRadius(center, enemy) > reach) return;
        const float distance = MathHelper::Distance2D(_body.Position(), enemy.Position());
        int order = 0;
        // The first sorter that sees a difference decides; later ones only break ties. If all of
        // them are undecided, the enemy nearer to the body wins, whatever centre was given.
        if (best)
            for (const Sorter sorter : sorters)
                if ((order = sorter(_body, enemy, *best)) != 0) break;
        if (best && (order > 0 || (order == 0 && distance >= nearest))) return;
        best = &enemy;
        nearest = distance;
    });
    return best;
}

IActor* Brain::GetEnemyByAITargetTactics(AITargetTacticsType tactics) const {
    constexpr Sorter Plain = SorterNonSpecialTarget, Marked = SorterInterestedStacks;
    switch (tactics) {
        case AITargetTacticsType::Protection: {
            // Looks for the attacker of the friend who comes first in the dealers' order: one who
            // is after an Assassin is taken before one who is after a Warrior. Friends without a
            // recognizable attacker don't hold a place, and if nobody is attacked, an ordinary
            // choice follows.
            IActor *attacker = nullptr, *victim = nullptr;
            ForEachFriend([&](IActor& other) {
                if (victim && SorterDealer(_body, other, *victim) >= 0) return;
                IActor* his = Recognized(other.AISystem().GetAggroTarget());
                if (!his) return;
                attacker = his;
                victim = &other;
            });
            return attacker ? attacker : First({Plain, Marked, SorterDist, SorterTargeter});
        }
        case AITargetTacticsType::Destruction:
            return First({Plain, Marked, SorterTanker, SorterDist});
        case AITargetTacticsType::Assassination:
            return First({Plain, Marked, SorterDealer, SorterDist});
        case AITargetTacticsType::Interception:
            return First({Plain, Marked, SorterHealer, SorterDist});
        case AITargetTacticsType::Auto:
            return First({Plain, Marked, SorterTargeter, SorterDist});
        case AITargetTacticsType::EscortTarget:
            // The sorter only prefers the tagged one and doesn't demand him: if he is out of
            // sight, the others are still chosen from.
            return First({SorterEscortTarget, Marked, SorterDist});
        case AITargetTacticsType::DefenseTarget:
            return First({SorterDefenseTarget, Marked, SorterDist});
        default:
            // The points are numbered from 1 in the order of the tactics, so FragPoint1 asks for 1
            // and the one after it for 2.
            if (tactics >= AITargetTacticsType::FragPoint1 && tactics <= AITargetTacticsType::FragPointEnd)
                return FragPointManager::Find(int32_t(tactics) - int32_t(AITargetTacticsType::FragPoint1) + 1);
            if (tactics >= AITargetTacticsType::FlagPvpFreeRole && tactics <= AITargetTacticsType::FlagPvpRangeDealerAssasination)
                return GetLeagueTarget(tactics);
            // Logged once in the whole run, as this is asked again and again. FreeRoll is tested
            // first, so it neither warns nor uses up the one warning.
            if (static bool told = false; tactics != AITargetTacticsType::FreeRoll && !std::exchange(told, true))
                LogWarning("no battle has the target tactics " + std::to_string(int32_t(tactics)));
            return First({Plain, Marked, SorterDist, SorterTargeter});
    }
}

void Brain::SetFallbackDelay() {
    constexpr float Delay = 8;
    _fallbackDelayTime = Delay;
}
bool Brain::CanFallback() const {
    const ActorBalanceData* data = BalanceManager::GetActorBalanceData();
    // Without a friend there is nobody to fall back to. The delay set by SetFallbackDelay keeps
    // him from doing it again within 8 seconds.
    if (_fallbackDelayTime > 0 || !data || _body.IsControlled() || GetFriendCount() == 0) return false;
    if (_body.ActorType == ActorType::Hero && GameModeUtility::IsArenaMode(Stage::CurrentMode().Type)) return false;
    return _body.CurHpRatio() < data->GetHpRatioToFallbackByAggressionTacticsType(AIAggressionTacticsType(_body.AIAggressionTactics));
}

void HeroBrain::UpdateAutoTarget(float seconds) {
    const bool hasOrders = GameModeUtility::IsFlagPvp(Stage::CurrentMode().Type);
    // What the player means takes effect at once, without waiting for the delay. In flag battles
    // orders take its place.
    if (IActor* meant = hasOrders ? nullptr : MeantByPlayer()) return SetAutoTarget(meant);
    if (hasOrders && StaysWithTarget()) return;
    _targetSwitchDelayTime = std::max(0.0f, _targetSwitchDelayTime - seconds);
    // The delay holds him to his present target, or to looking rarely when nobody was there. If he
    // had a target and has lost it, neither is true and he chooses at once.
    if (_targetSwitchDelayTime > 0 && (_seesNobody || MeantTarget())) return;
    IActor* next = hasOrders ? GetEnemyByAITargetTactics(AITargetTacticsType(_body.AITargetTactics)) : Choose();
    _seesNobody = !next;
    const float delay = hasOrders ? BattleRows().flagPvp_targetingSwitchDelay : TargetSwitchDelay;
    _targetSwitchDelayTime = next ? delay : SeesNobodyDelay;
    if (hasOrders) {
        if (next && _firstAutoTargetId.empty()) _firstAutoTargetId = next->Parameter().ActorId();
        return SetAutoTarget(next);
    }
    // Whoever can strike the present one goes on with him.
    const IActor* present = GetAutoTarget();
    // At a range of 3 this is 3.5; at 8 it stays at 5.5, so one who shoots far still changes to a
    // better target when his present one is farther off than that.
    const float reach = std::min(5.5f, _body.ActionSystem().DefaultAttackRange() + 0.5f);
    // Choose has cleared the auto target if the player points at somebody, so `present` is null
    // then and this can't hold back the change. Without a next one, the present one is dropped.
    if (next && present && MathHelper::ActorDistanceWithRadius(_body.Position(), *present) <= reach) return;
    SetAutoTarget(next);
}

/// How far a friend goes by himself whom the player wants to stay about.
static constexpr float Around = 5;

/// Whom the player strikes, his friends go for, too: so whoever is called out falls soon. Unless he has told them to take their own.
IActor* HeroBrain::MeantByPlayer() const {
    const IActor* leader = _body.HasGroup() ? _body.Group().ControlActor() : nullptr;
    if (!leader || leader == &_body || leader->IsDead() || leader->TeamFlag != TeamFlagType::Red || _body.Group().TakesTheirOwn() ||
        Stage::CurrentMode().GetAutoBattleModeOfActor(_body) != AutoBattleModeType::Manual)
        return nullptr;
    const GameOptionManager& options = GameOptionManager::Instance();
    // A locked target counts at any distance, while the aim of the leader's current action is
    // bound by reach below.
    if (IActor* pointedAt = options.AiConcentrate() ? leader->AISystem().GetLockOnTarget() : nullptr) return pointedAt;
    const ActionTarget* aim = leader->ActionSystem().ActionTarget();
    IActor* meant = aim ? Recognized(aim->target.Get()) : nullptr;
    // The leader's action may be aimed at his own side, as with healing; that is no call to
    // attack.
    if (!meant || meant->IsDead() || meant->TeamFlag == leader->TeamFlag) return nullptr;
    const float reach = std::max(Around, _body.ActionSystem().DefaultAttackRange());
    return options.AiAutoAttack() || MathHelper::ActorDistanceWithRadius(_body.Position(), *meant) <= reach ? meant : nullptr;
}

IActor* HeroBrain::Choose() {
    constexpr float CloseBy = 2.5f, Arm = 3;
    const GameMode& rules = Stage::CurrentMode();
    const bool isLive = GameModeUtility::IsArenaMode(rules.Type);  // both sides are companies there
    // Outside the arena modes, heroes of other teams follow no player's settings and take the
    // nearest.
    if (_body.TeamFlag != TeamFlagType::Red && !isLive) return First({SorterDist, SorterTargeter});
    const AutoBattleModeType mode = rules.GetAutoBattleModeOfActor(_body);
    const std::optional<GameMode::HeroWatch> watch = rules.WatchOf(_body);
    if (_body.IsControlled() && mode != AutoBattleModeType::FullAuto) {
        // One whom the player leads by hand turns only to those close by, or within his own attack
        // range if that is wider.
        if (mode != AutoBattleModeType::SemiAuto) return First({SorterDist, SorterTargeter}, {.reach = CloseBy});
        return First({SorterDist, SorterTargeter}, watch.value_or(GameMode::HeroWatch()));
    }

    // From here on he is taken to belong to a group.
    ActorGroup& group = _body.Group();
    const GameOptionManager& options = GameOptionManager::Instance();
    const IActor* leader = group.ControlActor();
    if (IActor* meant = leader && leader != &_body && options.AiConcentrate() ? leader->AISystem().GetLockOnTarget() : nullptr) {
        SetAutoTarget(nullptr);  // also from one whom he could strike
        return meant;
    }
    if (rules.Type == GameModeType::Dominion) return ChooseAmongSeen();
    if (watch) return First({SorterDist, SorterTargeter}, *watch);
    if ((!group.IsControllable() && !group.HasJoined()) || mode != AutoBattleModeType::Manual) {
        // In a battle that plays itself the first one chooses, and the others join in.
        const IActor* anchor = group.Anchor();
        // While the anchor has nobody, the others keep what they have and don't start a fight
        // themselves. If he is barred from choosing, waiting for him would be in vain, so they
        // choose on their own.
        if (anchor && anchor != &_body && !anchor->AISystem().GetTarget(true) && !(anchor->AISystem().TargetFlag() & DontUseAutoTarget))
            return GetAutoTarget();
    } else if (!options.AiAutoAttack()) {
        return First({SorterDist}, {.reach = Around});
    }
    // Of those about as near, one who fights hand to hand leaves the first to the others.
    return _body.ActionSystem().DefaultAttackRange() < Arm ? First({SorterNearDist, SorterTargeter}) : First({SorterDist});
}

/// Fog lies over the ground. Of those who are near heroes come first; of the others the nearest. Guardians never move: all know of them.
IActor* HeroBrain::ChooseAmongSeen() const {
    constexpr float Near = 5;
    const float reach = std::max(Near, _body.ActionSystem().DefaultAttackRange());
    IActor* best = nullptr;
    std::pair<int, float> least;
    ForEachEnemy([&](IActor& enemy) {
        const bool isKnown = enemy.ActorType == ActorType::Guardian || FogOfWar::VisibleManager::IsVisible(_body.TeamFlag, enemy);
        if (!isKnown) return;
        const float distance = MathHelper::ActorDistanceWithRadius(_body.Position(), enemy);
        // Pairs compare by class first, then by distance. With a reach of 5, a hero at 4 is (0, 4)
        // and beats another kind of enemy at 1 with (1, 1), who in turn beats a hero at 6 with (2,
        // 6).
        const std::pair<int, float> rank{distance > reach ? 2 : enemy.ActorType != ActorType::Hero, distance};
        if (best && rank >= least) return;
        best = &enemy;
        least = rank;
    });
    return best;
}

/// How long his kind strikes, circles and rests: its mind reads these.
void NpcBrain::WriteHabits(TreeVariables& variables) const {
    const RaceData* race = _body.Parameter().CachedRaceData();
    const RaceData_AICommonData* habits = race ? race->aiCommonData.get() : nullptr;
    // Without habits, or for a range that is missing, the variables keep the numbers that they
    // had, such as those from the tree's file. The names below have to match the ones that the
    // tree's tasks read.
    if (!habits || !habits->isSet) return;
    const auto write = [&](const char* least, const char* most, const Ptr<Tuple2f>& range) {
        if (!range) return;
        variables.numbers[least] = range->x;
        variables.numbers[most] = range->y;
    };
    write("minDefaultAttackTime", "maxDefaultAttackTime", habits->defaultAttackTime);
    write("minMoveAroundTime", "maxMoveAroundTime", habits->moveAroundTime);
    write("minIdleTime", "maxIdleTime", habits->idleTime);
}

IActor* NpcBrain::GetDefaultAnchor(IActor& enemy) const { return enemy.HasGroup() ? enemy.Group().DefaultAnchor() : nullptr; }

/// How near somebody counts: who leads and who stands ahead draws his enemies, one with a thin coat less than one in mail.
float NpcBrain::CalcDist(IActor& enemy) const {
    // The least share of the leader's defence, and the part of his bonus that goes with it. The
    // first row that fits is taken, so the shares must fall from row to row.
    constexpr std::pair<float, float> Shares[] = {{0.9f, 1.0f}, {0.85f, 0.8f}, {0.8f, 0.7f}, {0.75f, 0.6f}, {0.7f, 0.5f}};
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const auto defence = [rules](const IActor& actor) {
        return rules ? float(rules->CalcDefenseStatic(actor.Parameter(), int32_t(DamageType::Physical)) +
                             rules->CalcDefenseStatic(actor.Parameter(), int32_t(DamageType::Magic)))
                     : 0;
    };
    const auto isAhead = [](const IActor& actor) {
        const RaceData* race = actor.Parameter().CachedRaceData();
        return race && (int32_t(race->roleType) == int32_t(ActorRoleType::Warrior) ||
                        int32_t(race->positionType) == int32_t(ActorPositionType::OffensiveTanker));
    };
    const IActor* leader = GetDefaultAnchor(enemy);
    float bonus = &enemy == leader ? AnchorBonusDist() : isAhead(enemy) ? WarriorBonusDist() : 0;
    const float toughest = leader ? defence(*leader) : 0;
    // If the leader stands ahead himself, only others who do are measured against him; if not,
    // everybody is. Zero defence, or no balance data, skips this and avoids the division.
    if (toughest > 0 && (!isAhead(*leader) || isAhead(enemy))) {
        const float share = defence(enemy) / toughest;
        for (const auto& [least, of] : Shares)
            if (share >= least) {
                // With 200 for the leader and 165 for this enemy the share is 0.825, which fits
                // the row of 0.8 and gives 0.7 of the bonus. The leader himself has a share of 1
                // and keeps his in full; below 0.7 the bonus from above stays.
                bonus = AnchorBonusDist() * of;
                break;
            }
    }
    constexpr float Taken = 1000;
    const int targeters = enemy.AISystem().TargeterCount();
    const bool isTaken = targeters > 0 && targeters >= enemy.AISystem().MaxTargeterCount();
    // One whose places are taken falls behind the rest but isn't ruled out, so somebody is still
    // found when all are taken.
    return MathHelper::ActorDistanceWithRadius(_body.Position(), enemy) + bonus + (isTaken ? Taken : 0);
}

void NpcBrain::UpdateAutoTarget(float seconds) {
    _targetSwitchDelayTime = std::max(0.0f, _targetSwitchDelayTime - seconds);
    if (_targetSwitchDelayTime > 0) return;
    IActor* next = Choose();
    _targetSwitchDelayTime = next ? TargetSwitchDelay : SeesNobodyDelay;
    // Finding nobody leaves the present target alone, unlike with heroes.
    if (next) SetAutoTarget(next);
}

float NpcBrain::Sight() const {
    const RaceData* race = _body.Parameter().CachedRaceData();
    return race && race->sensorbleRange > 0 ? race->sensorbleRange : Brain::Sight();
}

IActor* NpcBrain::Choose() const {
    const auto tactics = AITargetTacticsType(_body.AITargetTactics);
    if (tactics != AITargetTacticsType::Auto) {
        IActor* tanker = ChooseTanker(tactics);
        // Those who block the way come first; the tactics themselves decide only when no such
        // enemy has room.
        return tanker ? tanker : GetEnemyByAITargetTactics(tactics);
    }
    constexpr float Same = 0.1f;
    IActor* best = nullptr;
    float nearest = std::numeric_limits<float>::max();
    ForEachEnemy([&](IActor& enemy) {
        const float distance = CalcDist(enemy);
        const bool asNear = best && std::abs(distance - nearest) < Same;
        // Within 0.1 of the best so far, the one with fewer pursuers is taken: 5.05 with one beats
        // 5.00 with two. Otherwise only a smaller distance counts.
        if (asNear ? enemy.AISystem().TargeterCount() > best->AISystem().TargeterCount() : distance >= nearest) return;
        best = &enemy;
        nearest = distance;
    });
    return best;
}

/// Who is after the cart or the lamp is held up by those who stand before it, but only a few by each.
IActor* NpcBrain::ChooseTanker(AITargetTacticsType tactics) const {
    const bool afterCart = tactics == AITargetTacticsType::EscortTarget;
    if (!afterCart && tactics != AITargetTacticsType::DefenseTarget) return nullptr;
    IActor* best = nullptr;
    float nearest = std::numeric_limits<float>::max();
    ForEachEnemy([&](IActor& enemy) {
        const RaceData* race = enemy.Parameter().CachedRaceData();
        const auto position = race ? ActorPositionType(race->positionType) : ActorPositionType();
        // How many each may hold up; -1 marks those who hold up nobody.
        const int most = position == ActorPositionType::PureTanker ? 2 : position == ActorPositionType::OffensiveTanker ? 1 : -1;
        const float distance = MathHelper::ActorDistanceWithRadius(_body.Position(), enemy);
        // Without taking himself off the count, he would find his own tanker full and leave him:
        // with a limit of 1 and only himself there, others are 0 and he stays.
        const int others = enemy.AISystem().TargeterCount() - int(MeantTarget() == &enemy);  // who has him already stays with him
        // The cart's pursuers get one more place each: three on a PureTanker and two on an
        // OffensiveTanker, against two and one for the lamp's.
        if (most < 0 || distance >= nearest || others >= most + int(afterCart)) return;
        best = &enemy;
        nearest = distance;
    });
    return best;
}

// Whoever has poisoned it comes before even a taunter. As the base class reports the answer of
// GetTarget, the poisoner also learns that he is being pursued.
IActor* EmberfiendBrain::GetTarget(bool includeLockOnTarget) const {
    IActor* poisoner = Recognized(_body.ConditionSystem().GetInvoker(ActorConditionType::Poisoning));
    return poisoner ? poisoner : NpcBrain::GetTarget(includeLockOnTarget);
}

}  // namespace game
