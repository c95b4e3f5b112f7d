/*
 * Counts what fighters do and suffer by listening to the events of the actors that ActorManager
 * announces. OnActorAdded() hooks the handlers on; they reach a fighter's record through Of(),
 * which makes one at first need, and CollectBattleStats() later folds the records of the summoned
 * into their masters'. _battleStats holds the records, shared with whoever asks for them, and
 * _fighters ties an actor to his record and to those who have hurt him. An actor added before the
 * first Init() isn't hooked on.
 */
#include "battle/rules/stage/BattleStatManager.h"

#include <algorithm>
#include <limits>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(BattleStatManager)

namespace {

bool IsSummoned(const BattleStat& stat) { return !stat.masterId.empty(); }
/// A long battle may deal more than fits.
void Add(int32_t& sum, int64_t more) { sum = int32_t(std::min<int64_t>(sum + more, std::numeric_limits<int32_t>::max() - 1)); }
/// 0: none yet.
void Range(int32_t& least, int32_t& most, int32_t value) {
    // 0 stands for no value yet, so a blow of 0 must not become the least. From 0 and 0, a 7 gives
    // 7 and 7, and a 3 after it gives 3 and 7.
    if (value < 1) return;
    least = least < 1 ? value : std::min(least, value);
    most = std::max(most, value);
}
// The kinds are bits. A blow with both counts as physical, and one with neither goes into no kind,
// though the callers still add it to the whole.
void AddByKind(int32_t& physical, int32_t& magic, int32_t damageType, int32_t amount) {
    if (damageType & int32_t(DamageType::Physical)) Add(physical, amount);
    else if (damageType & int32_t(DamageType::Magic)) Add(magic, amount);
}

}  // namespace

void BattleStatManager::Init() {
    AllClear();
    // Takes off its own handler first, so that a second Init() doesn't count everybody twice.
    ActorManager::Instance().ActorAdded.RemoveAllOf(this);
    ActorManager::Instance().ActorAdded.Add(this, [this](IActor& actor) { OnActorAdded(actor); });
}
void BattleStatManager::AllClear() {
    for (const auto& stat : _battleStats) stat->outdated = true;
    _battleStats.clear();
    // Has to go together with the list: Of() would otherwise go on writing into records that are
    // no longer in it.
    _fighters.clear();
}

Ptr<BattleStat> BattleStatManager::GetBattleStat(std::string_view actorId) const {
    // An empty id finds nobody, so two actors without an id don't end up sharing a record.
    if (!actorId.empty())
        for (const auto& stat : _battleStats)
            if (stat->actorId == actorId) return stat;
    return nullptr;
}
void BattleStatManager::RemoveBattleStat(std::string_view actorId) { std::erase(_battleStats, GetBattleStat(actorId)); }

// The reference points into a vector that grows here, so it holds only until the next call for a
// new fighter. The records are allocated apart and don't move, which is why handlers may keep a
// BattleStat& for longer.
BattleStatManager::Fighter& BattleStatManager::Of(IActor& actor) {
    for (Fighter& fighter : _fighters)
        if (fighter.actor == &actor) return fighter;
    // A hero who comes a second time goes on with his record; whoever was summoned has no id.
    Ptr<BattleStat> stat = GetBattleStat(actor.Parameter().Schema()->_id);
    if (!stat) stat = Make(actor);
    return _fighters.emplace_back(Fighter{&actor, stat, {}});
}

Ptr<BattleStat> BattleStatManager::Make(const IActor& actor) {
    const ActorSchema& schema = *actor.Parameter().Schema();
    const auto stat = std::make_shared<BattleStat>();
    const IActor* master = SummonSlave::MasterOf(actor);
    stat->actorId = schema._id;
    if (master) {
        stat->masterId = master->Parameter().ActorId();
        stat->masterActorType = int32_t(master->ActorType);
    }
    // Team and side are the master's for whoever was summoned, while race, grade and level stay
    // his own.
    stat->teamId = master ? master->Parameter().Schema()->teamId : schema.teamId;
    // Having no team is not the same as being in ours, even while the session's own id is empty.
    stat->owned = !stat->teamId.empty() && stat->teamId == Team()._id;
    stat->actorType = int32_t(actor.ActorType);
    stat->teamFlag = int32_t((master ? *master : actor).TeamFlag);
    stat->race = schema.race;
    stat->grade = schema.grade;
    stat->level = schema.level;
    stat->encLevel = schema.encLevel;
    stat->awkLevel = schema.awkLevel;
    if (const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData())
        stat->battlePower = rules->CalcActorBattlePower(actor.Parameter(), true);
    _battleStats.push_back(stat);
    return stat;
}

// Those passed over here aren't hooked on, but one of them still gets a record through Of() when
// he hurts a counted fighter who wasn't summoned.
void BattleStatManager::OnActorAdded(IActor& actor) {
    if (actor.HasTag(ShownActor) || ActorTypeUtil::IsNonCharacterType(actor.ActorType)) return;
    ActorEvents& events = actor.Events();
    events.Attack.Add(this, [this](IActor& who, IActor&, const DamageInfo& blow) {
        BattleStat& stat = StatOf(who);
        Add(stat.damageDealt, blow.amount);
        Range(stat.minDamageDealt, stat.maxDamageDealt, blow.amount);
        AddByKind(stat.physicalDamageDealt, stat.magicDamageDealt, blow.damageType, blow.amount);
        stat.criticals += blow.isCritical;
    });
    const auto hurt = [this](IActor& who, const DamageInfo& blow) {
        BattleStat& stat = StatOf(who);
        // What the blow would have been without defence: with an amount of 30 and 20 defended,
        // damageTaken grows by 30 and pureDamageTaken by 50. A blow that was defended whole still
        // makes its attacker an assistor.
        const int32_t pure = blow.amount + blow.defended;
        Add(stat.damageTaken, blow.amount);
        AddByKind(stat.physicalDamageTaken, stat.magicDamageTaken, blow.damageType, blow.amount);
        Add(stat.pureDamageTaken, pure);
        Range(stat.minPureDamageTaken, stat.maxPureDamageTaken, pure);
        if (pure < 1 || !blow.attacker || IsSummoned(stat)) return;
        const Ptr<BattleStat> attacker = Of(*blow.attacker).stat;
        if (IsSummoned(*attacker)) return;
        // Asked for only now, because Of() for the attacker may have added a fighter and moved the
        // others.
        std::vector<Ptr<BattleStat>>& assistors = Of(who).assistors;
        // Each attacker is listed once, however often he strikes, so one kill gives him one assist
        // at most.
        if (std::find(assistors.begin(), assistors.end(), attacker) == assistors.end()) assistors.push_back(attacker);
    };
    events.Damaged.Add(this, hurt);
    events.DamageIgnored.Add(this, hurt);
    events.Evaded.Add(this, [this](IActor& who, IActor*, int32_t) { ++StatOf(who).evades; });
    events.Healed.Add(this, [this](IActor& who, const HealInfo& help) {
        if (!help.isPotion) StatOf(who).healed += help.amount;
    });
    // Whoever only recovers hasn't healed anybody.
    events.Heal.Add(this, [this](IActor& who, IActor&, const HealInfo& help) { StatOf(who).heal += help.amount; });
    events.HpDrained.Add(this, [this](IActor& who, float amount) { StatOf(who).drainedHp += amount; });
    events.HpLosed.Add(this, [this](IActor& who, float amount) { StatOf(who).losedHp += amount; });
    events.HpExploited.Add(this, [this](IActor& who, float amount) { StatOf(who).exploitedHp += amount; });
    // Whoever was summoned is no trophy, and what he does is his master's.
    events.Kill.Add(this, [this](IActor& who, IActor& fallen) {
        if (IsSummoned(StatOf(fallen))) return;
        const Ptr<BattleStat> killer = Of(who).stat;
        killer->kills += &who != &fallen;  // whoever falls by what came back to him is his own killer
        // Neither the killer nor his master gets an assist. When hero A and hero B have hurt
        // somebody and A's summoned fighter finishes him, that fighter has the kill, B an assist
        // and A nothing here; the kill reaches A in CollectBattleStats(). Whoever kills himself
        // gets no kill, but his helpers get their assists.
        for (const auto& helper : Of(fallen).assistors)
            if (helper != killer && helper->actorId != killer->masterId) ++helper->assists;
    });
    events.Died.Add(this, [this](IActor& who, IActor*) {
        BattleStat& stat = StatOf(who);
        stat.deaths += !IsSummoned(stat);
    });
    // Makes the record at once, so that one who never strikes or is struck is listed too.
    StatOf(actor);
}

List<Ptr<BattleStat>> BattleStatManager::CollectBattleStats(const String& teamId) const {
    List<Ptr<BattleStat>> merged = Empty;
    for (const auto& stat : _battleStats) {
        const bool isSummoned = IsSummoned(*stat);
        // A hero's summoned fighters are let through by their master's type, whatever their own
        // is.
        const bool isHeros = (isSummoned ? stat->masterActorType : stat->actorType) == int32_t(ActorType::Hero);
        if ((!teamId.empty() && stat->teamId != teamId) || (!isHeros && stat->towerType == 0)) continue;
        const String& key = isSummoned ? stat->masterId : stat->actorId;
        const auto known = std::find_if(merged.begin(), merged.end(), [&](const auto& each) { return each->actorId == key; });
        // A summoned fighter's record may come before his master's. It then opens the merged one
        // under the master's id, and the master's own record fills in the rest when its turn
        // comes. These are new records, so the counted ones stay as they are.
        BattleStat& to = known != merged.end() ? **known : *merged.emplace_back(std::make_shared<BattleStat>());
        to.actorId = key;
        to.teamId = stat->teamId;
        to.teamFlag = stat->teamFlag;
        // Taken over from the hero's own record and not summed: deaths and pure damage of those he
        // summoned are left out.
        if (!isSummoned)
            for (const auto member :
                 {&BattleStat::race, &BattleStat::grade, &BattleStat::level, &BattleStat::encLevel, &BattleStat::awkLevel,
                  &BattleStat::towerType, &BattleStat::cellX, &BattleStat::cellY, &BattleStat::battlePower, &BattleStat::deaths,
                  &BattleStat::pureDamageTaken, &BattleStat::minPureDamageTaken, &BattleStat::maxPureDamageTaken})
                to.*member = (*stat).*member;
        // Summed over the hero and his summoned: 300 dealt by him and 120 by them make 420.
        for (const auto member : {&BattleStat::kills, &BattleStat::assists, &BattleStat::evades, &BattleStat::criticals,
                                  &BattleStat::damageDealt, &BattleStat::physicalDamageDealt, &BattleStat::magicDamageDealt,
                                  &BattleStat::damageTaken, &BattleStat::physicalDamageTaken, &BattleStat::magicDamageTaken})
            Add(to.*member, (*stat).*member);
        for (const auto member :
             {&BattleStat::healed, &BattleStat::heal, &BattleStat::drainedHp, &BattleStat::losedHp, &BattleStat::exploitedHp})
            to.*member += (*stat).*member;
        // Both ends go through Range(), and zeros fall out there. A hero with 5 to 40 and a
        // summoned fighter with 3 to 20 give 3 to 40.
        Range(to.minDamageDealt, to.maxDamageDealt, stat->minDamageDealt);
        Range(to.minDamageDealt, to.maxDamageDealt, stat->maxDamageDealt);
    }
    return merged;
}

}  // namespace game
