/*
 * Holds an actor's state and runs its tick: who steers it, what it has left, and whether blows or
 * conditions take hold. Changes arrive as commands, which are dropped, queued for the link or run
 * at once, depending on who has authority. Setters for health and the other pools raise an event
 * only when the stored value changes. Each tick runs the events first, then the delays, which
 * stand still while the time checker says no.
 */
#include "battle/rules/actor/IActor.h"

#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/actor/ModelData.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(ActorType, Hero, Npc, Prop, AoE, Chest, FragPoint, Tower, Guardian, Minion, Puppet, Invalid)
MEMBERS(IActor)

template <class Interface>
static Interface* Nothing() {
    // One idle instance per interface, shared by every actor that lacks such a system. The
    // accessors can therefore return references without a null check, and nothing about a single
    // actor may be kept in it.
    static Interface none;
    return &none;
}

IActor::IActor()
    : _animation(Nothing<IAnimationSystem>()),
      _rendering(Nothing<IRenderingSystem>()),
      _sound(Nothing<ISoundSystem>()),
      _ai(Nothing<IAISystem>()),
      _effect(Nothing<IEffectSystem>()),
      _action(Nothing<IActionSystem>()),
      _skill(Nothing<ISkillSystem>()),
      _condition(Nothing<IConditionSystem>()),
      _control(Nothing<IControlSystem>()),
      _summon(Nothing<ISummonMaster>()) {
    // The same empty parameter serves all actors without a record, so it gets no owner, and
    // writing to it through one actor would show in the others.
    static const Ptr<ActorParameter> nobody = [] {
        const auto parameter = std::make_shared<ActorParameter>();
        parameter->SetEmpty();
        return parameter;
    }();
    _parameter = nobody;
}

IActor::~IActor() {
    for (ActorCmd* cmd : _pending) cmd->Release();  // nobody sends them any more
}

bool IActor::IsEnemyOf(const IActor& other) const {
    // Yellow on either side rules out enmity, and so does being the same actor; otherwise
    // different flags are enough.
    return &other != this && TeamFlag != TeamFlagType::Yellow && other.TeamFlag != TeamFlagType::Yellow && TeamFlag != other.TeamFlag;
}

game::ModelData& IActor::ModelData() const {
    // Looked up once and then kept, and added to the object if it has none.
    if (!_modelData) _modelData = &Object().GetOrAdd<game::ModelData>();
    return *_modelData;
}
float IActor::Radius() const { return ModelData().radius; }
float IActor::Height() const { return ModelData().height; }

void IActor::OnUpdate() {
    // While a battle is stepped by hand, the frame must not tick as well, or time would pass
    // twice.
    if (!BattleManualUpdator::IsActivating()) UpdateByTime(GetWorld().Clock().delta);
}

void IActor::UpdateByTime(float seconds) {
    // Runs even while time is held, unlike the delays below.
    _events.Update();
    const bool passes = !TimeUpdateChecker || TimeUpdateChecker();
    if (passes) {
        _evadeDelay = std::max(0.0f, _evadeDelay - seconds);
        // A group has no step of its own here: it moves on within the tick of the member that
        // keeps it, so it waits when that one is paused or its AI is off.
        if (_group && AISystem().Enabled() && _group->IsKeptBy(*this)) _group->UpdateByTime();
    }
    // Listeners are told of held ticks too, with the flag to tell them apart. The two delays below
    // run down afterwards, so one set by a listener already loses this tick's seconds.
    _events.TimeUpdate(seconds, passes);
    if (!passes) return;
    if (_targetFollowDelay > 0) _targetFollowDelay -= seconds;
    if (_keepPointDelay > 0) _keepPointDelay -= seconds;
}

bool IActor::CanInvokeTrigger() const {
    if (!HasControlAuthority()) return false;
    // A rule set from outside replaces all that follows, even the limit to heroes, but not the
    // check for authority above.
    if (_canInvokeTrigger) return _canInvokeTrigger(*this);
    if (ActorType != ActorType::Hero) return false;
    if (BattleServer::Of(*this)) return true;  // everybody's heroes set them off, each on the machine that leads him
    const bool playsItself = IStage::CurrentRules().AutoBattleMode() == AutoBattleModeType::FullAuto;
    // In full auto nobody is steered by hand, so the group's default anchor counts as the leader.
    const bool leads = playsItself ? _group && _group->DefaultAnchor() == this : IsControlled();
    return leads || !ActorManager::Instance().HasEnemy(*this);
}

ActorGroup& IActor::Group() {
    // Add has to hand the group back through SetGroup, because the next line dereferences it.
    if (!_group) ActorGroup::Create(false)->Add(*this, false);
    return *_group;
}

void IActor::SetParameter(Ptr<ActorParameter> parameter) {
    // Must not be null: the owner is set through it right away, and Parameter() dereferences it
    // unchecked.
    _parameter = std::move(parameter);
    _parameter->SetOwner(this);
}

bool IActor::HasControlAuthority() const { return !_link || _link->HasControl(*this); }
void IActor::Exec(ActorCmd* cmd) {
    if (!cmd) return;
    // The actor takes the command over. Without authority it is released unrun; with a link it
    // waits for SendCommands, which releases it after sending.
    if (!HasControlAuthority()) cmd->Release();
    else if (_link) _pending.push_back(cmd);
    else cmd->Run();
}
void IActor::SendCommands() {
    if (_pending.empty()) return;
    // The queue is emptied before sending, so commands that Send gives rise to land in a fresh one
    // and aren't released with this batch.
    std::vector<ActorCmd*> batch = std::exchange(_pending, {});
    if (_link) _link->Send(*this, batch);  // what comes of it goes with the next one
    for (ActorCmd* cmd : batch) cmd->Release();
    batch.clear();
    // The old buffer is put back only if nothing new has been queued, otherwise those commands
    // would be lost.
    if (_pending.empty()) _pending = std::move(batch);  // its room
}

bool IActor::IsControlled() const { return IStage::PlayerActor() == this; }

bool IActor::MayHave(int32_t raceTag) const { return (Parameter().RaceTag() & raceTag) != 0; }
bool IActor::IsTrap() const { return MayHave(int32_t(RaceTag::Trap)); }
bool IActor::IsSwitch() const { return MayHave(int32_t(RaceTag::Switch)); }
bool IActor::IsTreasureBox() const { return Parameter().HasRaceTag(int32_t(RaceTag::TreasureBox)); }
bool IActor::IsSupply() const { return Parameter().HasRaceTag(int32_t(RaceTag::Supply)); }
Vec3 IActor::Forward() const { return Rotate(Object().Rotation(), {0, 0, 1}); }

// ---- what it has left ----

void IActor::SetCurHp(float value) {
    // An immortal actor reads as full, so writes are ignored and the stored value stays for when
    // the flag is cleared.
    if (IsImmortal || value == _curHp) return;
    _curHp = value;
    _events.HpChanged(*this);
}
void IActor::SetCurMp(float value) {
    if (IsNoMpLose || value == _curMp) return;
    _curMp = value;
    _events.MpChanged(*this);
}
void IActor::SetCurRp(float value) {
    if (value == _curRp) return;
    _curRp = value;
    _events.RpChanged(*this);
}

/// What fits into it of `amount`.
static float Room(float current, float most, float amount) { return std::max(0.0f, std::min(amount, most - current)); }

float IActor::IncreaseHp(float amount, float hpRet) {
    if (amount <= 0 || IsDead()) return 0;
    // With 80 of 100 left, an amount of 30 adds 20. An hpRet of 95 adds 15 whatever the amount,
    // though the amount must still be above 0.
    const float current = CurHp(), added = hpRet > 0 ? std::max(0.0f, hpRet - current) : Room(current, MaxHp(), amount);
    if (added > 0) SetCurHp(current + added);
    return added;
}
float IActor::IncreaseMp(float amount) {
    // The dead gain nothing; adding 0 then leaves the value as it was, and the setter raises no
    // event.
    const float added = amount <= 0 || IsDead() ? 0 : Room(CurMp(), MaxMp(), amount);
    SetCurMp(CurMp() + added);
    return added;
}
float IActor::IncreaseRp(float amount) {
    const float added = amount <= 0 || IsDead() ? 0 : Room(CurRp(), MaxRp(), amount);
    SetCurRp(CurRp() + added);
    return added;
}

float IActor::CurAllShield() const {
    return Parameter().GetDynamicAbility(ActorAbilityType::Shield) + Parameter().GetDynamicAbility(ActorAbilityType::UsableShield);
}

float IActor::ApplyDamage(float shieldDmg, float hpDmg, float hpRet) {
    if (!ActorManager::Instance().Playable || IStage::CurrentRules().IsEnded()) return 0;
    if (Parameter().MaxLife() > 0 && !BattleServer::Of(*this)) shieldDmg = 0, hpDmg = 1;  // every blow counts for one
    // DecreaseShield's result is taken as the part that the shield didn't stop: of 50 with 20 left
    // over, 30 were absorbed.
    const float absorbed = shieldDmg > 0 ? shieldDmg - _parameter->DecreaseShield(shieldDmg, false) : 0;
    // A given result overrides the damage, even the flat 1 above: from 40 with hpRet 10, the
    // damage becomes 30.
    if (hpRet > 0) hpDmg = CurHp() - hpRet;
    SetCurHp(CurHp() - hpDmg);
    if (CurHp() < 0) SetCurHp(0);
    return absorbed + hpDmg;
}

bool IActor::ApplyEvade(const IActor& attacker) {
    const BattleBalanceData* data = BalanceManager::GetBattleBalanceData();
    if (!data || ActorTypeUtil::IsNonCharacterType(ActorType)) return false;
    float chance = data->CalcEvadeChance(attacker.Parameter(), Parameter());
    // A blinded attacker gives the highest chance and also skips the wait since the last dodge,
    // which otherwise bars another one.
    if (attacker.ConditionSystem().Has(ActorConditionType::Blind)) chance = float(data->maxEvdRate);
    else if (_evadeDelay > 0) return false;
    // The chance is in percent and drawn in thousandths: 12.5 becomes 125, so draws from 0 to 124
    // dodge. Only a dodge starts the delay.
    if (BattleRandom::Range(0, 1000) >= exact::ToInt(chance * 10)) return false;
    _evadeDelay = data->evadeDelay;
    return true;
}

bool IActor::ApplyConditionIgnore(ActorConditionType type) const {
    using enum ActorConditionType;
    using Ability = ActorAbilityType;
    // Conditions not in this table can't be shrugged off and end in false without a draw.
    constexpr std::pair<ActorConditionType, Ability> Resistances[] = {{Frozen, Ability::CCFrozenIgnChance},
                                                                      {Down, Ability::CCDownIgnChance},
                                                                      {Charm, Ability::CCCharmIgnChance},
                                                                      {Fear, Ability::CCFearIgnChance}};
    for (const auto& [condition, ability] : Resistances) {
        if (condition != type) continue;
        const int32_t chance = exact::ToInt(Parameter().GetFinalAbility(ability) * 10);
        // With no chance at all the draw is skipped, so no random number is used up.
        return chance >= 1 && BattleRandom::Range(0, 1000) < chance;
    }
    return false;
}

Vec3 IActor::Position() const { return Object().Position(); }
void IActor::SetPosition(Vec3 position) { Object().SetPosition(position); }
float IActor::Angle() const { return Object().LocalAngles().y; }

void IActor::SetLayer(int layer) {
    Object().SetLayer(layer);
    _events.LayerChanged(*this, layer);
}
void IActor::Show() {
    // Enabled before the event, so listeners find the actor in its new state; Hide keeps the same
    // order.
    SetEnabled(true);
    _events.Showed(*this);
}
void IActor::Hide() {
    SetEnabled(false);
    _events.Hided(*this);
}

}  // namespace game
