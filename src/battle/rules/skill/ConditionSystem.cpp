/*
 * Keeps the conditions that lie on one actor and turns their coming, ticking and ending into
 * effects on his movement, AI, orders and listeners. Init has to come first, since it stores the
 * actor and hangs the updates on his events. On each update the conditions report damage ticks and
 * finished units into two shared lists, which are worked off only after the walk over the
 * conditions is over. Entries leave the list through Drop alone, so every end is followed by
 * OnRemoved.
 */
#include "battle/rules/skill/ConditionSystem.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/skill/DamageCmd.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"

namespace game {

using enum ActorConditionType;

// The handlers hold a bare this, so this system has to live as long as the events can fire. A
// second call would add every handler again.
void ConditionSystem::Init(IActor& actor) {
    _body = &actor;
    ActorEvents& events = actor.Events();
    events.Died.Add([this](IActor&, IActor*) { RemoveAll(); });
    events.Destroyed.Add([this](IActor&) { RemoveAll(); });
    events.TimeUpdate.Add([this](float seconds, bool passes) {
        if (passes && !_conditions.empty()) UpdateByTime(seconds);
    });
    events.SkillGradationDone.Add([this](IActor&, Skill& skill, int32_t gradationIdx) {
        for (const auto& condition : _conditions) condition->UpdateByGradationDone(skill.Type(), gradationIdx, _finished);
        GiveFinishStacks();
        DropEmpty();
    });
    // Only a slave that still has its SummonSlave with a positive SummonId matters; the conditions
    // get that id and decide themselves whether a unit of theirs ends with it.
    events.SlaveDied.Add([this](IActor&, IActor& slave) {
        const SummonSlave* bond = slave.FindSystem<SummonSlave>();
        if (!bond || bond->SummonId <= 0) return;
        for (const auto& condition : _conditions) condition->UpdateBySlaveDied(bond->SummonId, _finished);
        GiveFinishStacks();
        DropEmpty();
    });
}

// False means refused. The checks go from cheap to costly, and the drops come late because they
// already tell listeners.
bool ConditionSystem::Add(ActorConditionType type, IActor* invoker, float value, ConditionKeepType keepType, int32_t keepValue, int32_t tag,
                          const KillBonusStack* finish) {
    if (type == None || type == AllCC || type == AllAbnormal || _body->IsDead()) return false;
    if (invoker == _body && !BattleBalanceData::CheckConditionApplyToSelf(type)) return false;
    // Another invoker may join a condition that is present, unless its type allows a single one.
    // If A has made the actor bleed, A is refused a second time, while B adds his own unit to the
    // same entry.
    if (const Condition* present = Find(type))
        if (present->IsInvoker(invoker) || BattleBalanceData::CheckConditionSingleInvoker(type)) return false;
    // The index stays put after a Drop, because the next entry slides into that place. The size is
    // read anew each round, as listeners may have changed the list.
    for (size_t i = 0; i < _conditions.size();) {
        const ActorConditionType other = _conditions[i]->Type();
        bool removes = false;
        if (other != type && !BattleBalanceData::CheckConditionPriority(other, type, removes)) return false;
        if (removes) Drop(i);
        else ++i;
    }
    // Looked up only after the drops above, because their listeners can change the list and an
    // earlier pointer might be dead.
    Condition* condition = Find(type);
    if (!condition) condition = _conditions.emplace_back(std::make_unique<Condition>(type)).get();
    const float duration =
        condition->Add(invoker, keepType, keepValue, TransformConditionValue(invoker, type, value), tag, finish).keepTime;
    OnAdded(invoker, type, duration);
    return true;
}

// For the three damaging types the value is a percentage and becomes points per tick; other types
// keep it as it is. With a weight of 3, an invoker of 1000 health and a body of 50000, the base is
// 3000, so 5 percent gives 150. Without an invoker a tick is worth 1, and no share falls below
// that.
float ConditionSystem::TransformConditionValue(const IActor* invoker, ActorConditionType type, float value) const {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    if (!rules || (type != Bleeding && type != Poisoning && type != Burning)) return value;
    if (!invoker) return 1;
    // A share of health, but not of a giant's.
    const float health = std::min(rules->opponentMaxHPOperationMaxWeightBaseOnSelf * invoker->MaxHp(), _body->MaxHp());
    return std::max(1.0f, std::floor(value / 100 * health));
}

void ConditionSystem::RestartMind() {
    _body->AnimationSystem().ChangeState(AnimationStateType::Stay1);
    _body->AISystem().Restart();
    _body->ControlSystem().DeleteAllCommand();
}

// The condition is already in the list here, so listeners that ask Has get true. The duration
// matters to Airborne alone.
void ConditionSystem::OnAdded(IActor* invoker, ActorConditionType type, float duration) {
    switch (type) {
        case Airborne:
            _body->ActionSystem().Airborne(invoker, duration);
            // Whoever is airborne is also down. OnRemoved calls StopDown for the same three types,
            // so both places have to change together.
            [[fallthrough]];
        case Limiting:
        case Down:
            _body->ActionSystem().StartDown();
            _body->ControlSystem().DeleteAllCommand();
            break;
        case Hold:
        case Charm:
        case Fear:
        case Taunt:
            RestartMind();
            break;
        case Stealth: {
            constexpr int32_t StrikesOnUnseen = 17;
            _body->AISystem().ResetTarget(true);
            // This one race type only loses its target; the AI of the others starts over.
            if (_body->Parameter().RaceType() != StrikesOnUnseen) _body->AISystem().Restart();
            break;
        }
        default:
            break;
    }
    if (invoker) {
        ActorManager::Instance().AddFocusTimeTarget(*invoker, *_body);
        invoker->Events().ConditionGave(*invoker, *_body, type);
    }
    _body->Events().ConditionAdded(*_body, invoker, type);
}
// Frozen restarts the mind when it ends, whereas Hold, Charm, Fear and Taunt do so when they
// begin.
void ConditionSystem::OnRemoved(ActorConditionType type) {
    if (type == Limiting || type == Down || type == Airborne) _body->ActionSystem().StopDown();
    else if (type == Frozen) RestartMind();
    _body->Events().ConditionRemoved(*_body, type);
}

/// It is out of the list before anybody hears of it, so its end comes only once.
void ConditionSystem::Drop(size_t index) {
    // Copied first, since erasing destroys the condition.
    const ActorConditionType type = _conditions[index]->Type();
    _conditions.erase(_conditions.begin() + ptrdiff_t(index));
    OnRemoved(type);
}
void ConditionSystem::DropEmpty() {
    for (size_t i = 0; i < _conditions.size();)
        if (_conditions[i]->GetUnitCount()) ++i;
        else Drop(i);
}

void ConditionSystem::UpdateByTime(float seconds) {
    _ticks.clear();
    for (const auto& condition : _conditions) condition->Update(seconds, _ticks, _finished);
    // Damage can kill, and so end everything here: it comes when nobody walks the list.
    for (size_t i = 0; i < _ticks.size() && !_body->IsDead(); ++i) {
        const auto [type, invoker, value] = _ticks[i];
        const int32_t amount = exact::ToInt(value);
        // The last branch takes whatever is neither bleeding nor poisoning, so a new ticking type
        // needs a branch of its own.
        if (type == Bleeding) _body->Exec(&BleedingCmd::Create(*_body, invoker.Get(), amount));
        else if (type == Poisoning) _body->Exec(&PoisoningCmd::Create(*_body, invoker.Get(), amount));
        else _body->Exec(&BurningCmd::Create(*_body, invoker.Get(), amount));
    }
    GiveFinishStacks();
    DropEmpty();
}
void ConditionSystem::GiveFinishStacks() {
    // The list is emptied before the first stack is given, so units that finish because of a stack
    // land in a fresh list and not in the one being walked.
    for (const Condition::Finished& one : std::exchange(_finished, {}))
        _body->ChangeParameter().Stacks.Add(one.invoker.Get(), ActorStackType(one.stack.stackType), ActorStackTag::None, one.stack.duration,
                                            one.stack.addCount, one.stack.maxCount);
}

void ConditionSystem::RemoveAll() {
    while (!_conditions.empty()) Drop(_conditions.size() - 1);
}
void ConditionSystem::Remove(ActorConditionType type, IActor* invoker, int32_t tag) {
    // Backwards, so a Drop leaves the smaller indices valid. If the last of four goes and its
    // listeners take two more, one is left: 2 and 1 are skipped and 0 is still looked at.
    for (size_t i = _conditions.size(); i-- > 0;) {
        if (i >= _conditions.size()) continue;  // whoever heard of the last one took more away
        Condition& condition = *_conditions[i];
        const bool meant = type == AllCC         ? ActorConditionTypeUtil::IsRemovableCC(condition.Type())
                           : type == AllAbnormal ? ActorConditionTypeUtil::IsAbnormal(condition.Type())
                                                 : condition.Type() == type;
        if (!meant) continue;
        condition.Remove(invoker, tag);
        // Other units may keep the condition alive; it ends only with its last one.
        if (!condition.GetUnitCount()) Drop(i);
    }
}

// ---- what it is asked ----

Condition* ConditionSystem::Find(ActorConditionType type) const {
    const auto found = std::find_if(_conditions.begin(), _conditions.end(), [type](const auto& one) { return one->Type() == type; });
    return found == _conditions.end() ? nullptr : found->get();
}
// Immunity by race counts here only. GetInvoker, GetValue and HasAny look at the list alone, so
// for an inborn immunity they give null, 0 and false.
bool ConditionSystem::Has(ActorConditionType type) const { return Find(type) || HasByBirth(type); }
bool ConditionSystem::HasByBirth(ActorConditionType type) const {
    const auto has = [this](bool RaceData::* immunity) {
        const RaceData* race = _body->Parameter().CachedRaceData();
        return race && race->*immunity;
    };
    switch (type) {
        // One flag of the race answers for both kinds.
        case CCImmune:
        case MovingCCImmune:
            return has(&RaceData::hasCCImmune);
        case AbnormalImmune:
            return has(&RaceData::hasAbnormalImmune);
        case PhyDmgImmune:
            return has(&RaceData::hasPhyDmgImmune);
        case MagDmgImmune:
            return has(&RaceData::hasMagDmgImmune);
        default:
            return false;
    }
}
IActor* ConditionSystem::GetInvoker(ActorConditionType type) const {
    const Condition* condition = Find(type);
    return condition ? condition->GetInvoker() : nullptr;
}
float ConditionSystem::GetValue(ActorConditionType type) const {
    const Condition* condition = Find(type);
    return condition ? condition->GetValue() : 0;
}
// The action must not add or remove conditions, as that would break the running loop.
void ConditionSystem::ForEach(const Func<void(const Condition&)>& action) const {
    for (const auto& condition : _conditions) action(*condition);
}

bool ConditionSystem::HasAny(std::initializer_list<ActorConditionType> types) const {
    return std::ranges::any_of(_conditions, [types](const auto& one) { return std::ranges::find(types, one->Type()) != types.end(); });
}
// Hold stops the feet but still lets orders through; Charm, Fear and Taunt do the opposite.
bool ConditionSystem::CantMoveByConditions() const { return HasAny({Down, Limiting, Hold, Airborne, Frozen}); }
bool ConditionSystem::CantCommandActorByConditions() const { return HasAny({Charm, Fear, Frozen, Down, Limiting, Airborne, Taunt}); }
bool ConditionSystem::CantExecuteSkillByConditions() const { return CantCommandActorByConditions() || HasAny({Silence}); }

}  // namespace game
