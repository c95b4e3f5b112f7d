/*
 * Bringing helpers into a battle runs in two steps, and sending one home in a single step. Create
 * settles who comes, how strong, where and facing which way, and stores it all in the command;
 * OnRun later reads the stored fields and looks up the skill and the action again by their keys.
 * On a battle server OnRun only binds the actors listed in _slaves to their master, while
 * elsewhere it makes them through the createSlave hook. Both ways end by registering each helper
 * with the master's SummonMaster and running the skill's operation on the master himself.
 */
#include "battle/rules/skill/SummonCmd.h"

#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/FreePlace.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"

namespace game {

/// Without what the battle gives him beside.
static int32_t OwnPower(ActorParameter& hero) {
    // The extra buffs are lifted only while the power is counted and then put back. A return in
    // between would leave the hero without them.
    const List<int32_t> given = hero.ExtraBuffOps();
    if (!given.empty()) hero.SetExtraBuffOps(Empty);
    const int32_t power = BattleRows().CalcActorBattlePower(hero, false);
    if (!given.empty()) hero.SetExtraBuffOps(given);
    return power;
}
/// As strong as a share of the master: of his level where he is a creature, of his power where he is a hero.
static int32_t CalcSummonedSlaveLevel(ActorParameter& master, float bpWeight) {
    // A hero of power 2250 with weight 0.5 gives 1125 - 225 = 900, and 900 / 45 + 1 = level 21. A
    // remainder of 45 or less, negative ones included, gives level 1. A race type from 1000 up
    // skips this and scales the level instead: level 10 at 0.5 gives 5.
    constexpr int32_t FirstHelper = 1000, PowerAtLevel1 = 225, PowerPerLevel = 45;
    if (master.RaceType() >= FirstHelper) return std::max(1, exact::ToInt(float(master.Level()) * bpWeight));
    const int32_t power = exact::ToInt(float(OwnPower(master)) * bpWeight) - PowerAtLevel1;
    return power <= PowerPerLevel ? 1 : power / PowerPerLevel + 1;
}

// The operation is looked up before Pop, so a skill that summons nobody takes no command from the
// pool.
SummonCmd* SummonCmd::Create(IActor& actor, const Skill& skill, const Param& param) {
    const SkillSummonOpData* op = skill.GetSummonOp(param.opIdx);
    if (!op) return nullptr;
    SummonCmd& command = Pop(&actor);
    command._argKey = param.refArg ? param.refArg->key : Empty;
    command._skillType = skill.Type();
    command._opIdx = param.opIdx;
    command._selfOpIdx = param.selfOpIdx;
    command._raceType = op->raceType;
    // A level of -1 in the operation means that it follows the master; other values are taken as
    // they stand.
    command._level = op->level == -1 ? CalcSummonedSlaveLevel(actor.ChangeParameter(), op->bpWeight) : op->level;
    command._duration = op->duration;
    command._maxSummonCount = op->maxSummonCount;
    // This has to come after the race, the level and _opIdx are set, because WorkOutHealth reads
    // all three.
    if (BattleServer::Of(actor)) command.WorkOutHealth(skill);
    const RaceData* race = RowOf::Race(op->raceType);
    command._costume = race && race->IsSideKick() ? actor.Parameter().Schema()->costume : 0;

    // With a stack type set, the master's stacks add to the number: a count of 2 and 3 stacks
    // bring 5.
    const int32_t count = op->count + (op->stackType != 0 ? actor.Parameter().GetStackCount(ActorStackType(op->stackType)) : 0);
    float angle = BattleRandom::Range(0.0f, 360.0f);  // drawn even for nobody
    const bool isAside = Length(actor.Position() - param.pos) >= 1e-5f;
    for (int32_t i = 0; i < count; ++i) {
        Vec3 place = param.pos;
        // A single helper called to a spot away from the master stands right on that spot, even
        // with a range. Otherwise they spread evenly round it: three of them with a first angle of
        // 40 stand at 40, 160 and 280 degrees.
        if (param.range && !(count == 1 && isAside)) {
            place = place + Vec3{exact::Cos(angle * Pi / 180), 0, exact::Sin(angle * Pi / 180)} * *param.range;
            angle += 360 / float(count);
        }
        // Both lists grow together, so that one index gives the place and the direction of the
        // same helper.
        command._posList.push_back(command.FreePlace(actor, place, param.allowOverlap));
        command._dirList.push_back(actor.Forward());
    }
    return &command;
}

/// A server doesn't work out what somebody can do, nor what health the skill lends him.
void SummonCmd::WorkOutHealth(const Skill& skill) {
    // These numbers are built only to read the two maxima from them and are then dropped. The
    // health buffs count here, which is why BindSlaves can leave them out.
    const auto schema = std::make_shared<ActorSchema>();
    schema->race = _raceType;
    schema->grade = _grade;
    schema->level = _level;
    ActorParameterBase numbers;
    ActorParameterBase::SetupParam setup;
    setup.extraBuffOps = BuffsFor(skill, true);
    numbers.Setup(schema, setup);
    _maxHp = numbers.MaxHp();
    _maxMp = numbers.MaxMp();
}

Vec3 SummonCmd::FreePlace(const IActor& master, Vec3 wanted, bool allowOverlap) const {
    constexpr float Step = 1.5f, Turn = 45, Round = 360;
    // Before the two colons the name means the ground rules' FreePlace and not this method, since
    // C++ skips functions in such a lookup.
    if (allowOverlap || (!FreePlace::IsOverlappedPos(master, wanted) && PathFinder::CanMove(master.Position(), wanted))) return wanted;
    const Vec3 way = (wanted - master.Position()) * Vec3{1, 0, 1};
    // When the wanted place lies on the master, or straight above or below him, there is no way to
    // normalize, so the search goes along his facing.
    return FreePlace::GetNotOverlappedPos(master, master.Position(), wanted, Length(way) > 0 ? Normalized(way) : master.Forward(), Step,
                                          Turn, Round);
}

// The two lists are moved out and back so that their memory outlives the reset; everything else
// returns to its defaults.
void SummonCmd::Clear() {
    auto places = std::move(_posList);
    auto directions = std::move(_dirList);
    *this = SummonCmd();
    places.clear();
    directions.clear();
    _posList = std::move(places);
    _dirList = std::move(directions);
}

// Start state, effect and rim are not among the fields. Only _argKey is, and ArrivalOf finds the
// rest by it.
void SummonCmd::Travel(CmdArchive& archive) {
    archive.Field("argKey", _argKey);
    archive.Field("skillType", _skillType);
    archive.Field("opIdx", _opIdx);
    archive.Field("selfOpIdx", _selfOpIdx);
    archive.Field("raceType", _raceType);
    archive.Field("level", _level);
    archive.Field("grade", _grade);
    archive.Field("maxHp", _maxHp);
    archive.Field("maxMp", _maxMp);
    archive.Field("duration", _duration);
    archive.Field("maxSummonCount", _maxSummonCount);
    archive.Field("costume", _costume);
    const auto point = [&](Vec3& value) { archive.Point("x", "y", value); };
    archive.Each("posList", _posList, point);
    archive.Each("dirList", _dirList, point);
    archive.Field("slaveIds", _slaves);
}

// A negative index, which is the default, means that nothing is done to the master.
void SummonCmd::ServeSelf(IActor& master, Skill& skill, int32_t opIdx) {
    if (opIdx < 0) return;
    HitContext own;
    own.origin = master.Position();
    own.maxDist = 1;
    own.targetType = TargetType::Self;
    skill.Execute(master, opIdx, own);
}

// The key may name a summoning action or a projectile that carries a summon of its own. If neither
// is found, the casts give null and the defaults of Arrival hold.
SummonCmd::Arrival SummonCmd::ArrivalOf(const IActor& master) const {
    const auto told = [](const auto& arg) { return Arrival{arg.startState, arg.effectPath, arg.rimType, arg.rimDuration, arg.rimColor}; };
    const RuntimeActionData* data = master.ActionSystem().ActionData();
    const ActionArg::Header* action = data ? data->FindArg(_argKey) : nullptr;
    if (const auto* summon = dynamic_cast<const ActionArg::Summon*>(action)) return told(*summon);
    if (const auto* shot = dynamic_cast<const ActionArg::FireProjectile*>(action)) return told(shot->summon);
    return {};
}
void SummonCmd::Arrival::Show(IActor& slave) const {
    if (!effectPath.empty()) slave.EffectSystem().PlayEffect(effectPath, true);
    ShowRim(slave, rimType, rimColor, rimDuration);
}

List<int32_t> SummonCmd::BuffsFor(const Skill& skill, bool withHealth) const {
    List<int32_t> buffs = Empty;
    const SkillOpDataGroup* group = skill.OpGroup(_opIdx);
    if (!group) return buffs;
    // An amount grows by amountInc for each level above the first: 100 fixed and 20 more per level
    // make 160 at level 4.
    for (const auto& op : group->addBuffOp)
        if (withHealth || (op->abilityType != int32_t(ActorAbilityType::Hp) && op->abilityType != int32_t(ActorAbilityType::HpRate)))
            buffs.push_back(ExtraBuffOpUtil::MakeOpVal(op->abilityType, op->fixAmount + float(skill.Level() - 1) * op->amountInc));
    return buffs;
}

/// They are there already: their server has brought them.
void SummonCmd::BindSlaves(IActor& master, Skill& skill, const Arrival& arrival, int32_t summonId) const {
    const List<int32_t> buffs = BuffsFor(skill, false);
    for (size_t i = 0; i < _slaves.size(); ++i) {
        IActor* slave = _slaves[i].Get();
        if (!slave) continue;
        arrival.Show(*slave);
        if (i < _dirList.size()) slave->LookAt(slave->Position() + _dirList[i], true);
        SummonSlave& bond = slave->AddSystem<SummonSlave>();
        bond.SetInfo(master, -1);
        bond.SummonId = summonId;
        master.SummonMaster().AddSlave(*slave);
        // If the skill lends nothing, the helper's list stays untouched. Otherwise it is replaced
        // by the master's extra buffs followed by those of the skill.
        if (!buffs.empty()) {
            List<int32_t> all = master.Parameter().ExtraBuffOps().IsNull() ? List<int32_t>(Empty) : master.Parameter().ExtraBuffOps();
            all.insert(all.end(), buffs.begin(), buffs.end());
            slave->ChangeParameter().SetExtraBuffOps(all);
        }
        ServeSelf(master, skill, _selfOpIdx);
    }
}

void SummonCmd::OnRun() {
    IActor* master = _actor.Get();
    if (!master) return;
    // One id is shared by all who come in this run.
    const int32_t summonId = master->SummonMaster().GenSummonId();
    Skill* skill = master->SkillSystem().FindSkill(_skillType);
    if (!skill) return;
    const Arrival arrival = ArrivalOf(*master);
    if (BattleServer::Of(*master)) return BindSlaves(*master, *skill, arrival, summonId);
    const List<int32_t> buffs = BuffsFor(*skill, true);
    for (size_t i = 0; i < _posList.size(); ++i) {
        const Vec3 facing = i < _dirList.size() ? _dirList[i] : master->Forward();
        if (!createSlave) return;
        Character* slave =
            createSlave(*master, _raceType, _costume, _level, _duration, _posList[i], _posList[i] + facing, arrival.startState, buffs);
        if (!slave) continue;
        // Whoever fills createSlave must hand back a character that already has a SummonSlave, as
        // it is used here without a check.
        slave->FindSystem<SummonSlave>()->SummonId = summonId;
        arrival.Show(*slave);
        master->SummonMaster().AddSlave(*slave);
        const auto* summoner = dynamic_cast<const SummonMaster*>(&master->SummonMaster());
        // The newcomer is already registered and counts too: with a limit of 2, the third brings
        // the count to 3 and the oldest of that race goes. A limit below 1 means no limit.
        if (_maxSummonCount >= 1 && summoner && summoner->LiveSlaveCount(_raceType) > _maxSummonCount)
            if (IActor* oldest = summoner->GetOldestSlave(_raceType)) oldest->FindSystem<SummonSlave>()->Despawn(false);
        ServeSelf(*master, *skill, _selfOpIdx);
    }
}

UnsummonCmd& UnsummonCmd::Create(IActor& actor, IActor& target) {
    UnsummonCmd& command = Pop(&actor);
    command._target = &target;
    return command;
}
void UnsummonCmd::OnRun() {
    SummonSlave* bond = _target ? _target->FindSystem<SummonSlave>() : nullptr;
    // Only the master to whom the target is bound can send him away; for anybody else, or a target
    // without a bond, nothing happens.
    if (bond && _actor && bond->Master() == _actor.Get()) bond->Despawn(false);
}

}  // namespace game
