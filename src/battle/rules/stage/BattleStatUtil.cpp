/*
 * Answers questions about a battle's records by the kind of value, given as an enum or by its
 * name. A name is first turned into a BattleStatValueType by TypeNamed(); then one record is read
 * by GetBattleStatValue(), or several are put together in a Total. The records are read from
 * BattleStatManager at each call and nothing is kept here, so an answer given during a battle is
 * only that moment's.
 */
#include "battle/rules/stage/BattleStatUtil.h"

#include <algorithm>
#include <optional>

#include "account/team/Session.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/GameMode.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(BattleStatValueType, DamageDealt, DamageTaken, MinDamageDealt, MaxDamageDealt, PhysicalDamageDealt, MagicDamageDealt,
            PhysicalDamageTaken, MagicDamageTaken, Heal, Healed, Critical, Evade, Kill, Death, Assist, Default)

namespace {

using enum BattleStatValueType;

// Empty when no value has that name; the callers turn that into 0. The null pointer only picks the
// overload of EnumNames() by its type.
std::optional<BattleStatValueType> TypeNamed(const String& name) {
    int32_t type = 0;
    if (!EnumNames(static_cast<BattleStatValueType*>(nullptr))->Parse(name.View(), type)) return {};
    return BattleStatValueType(type);
}

/// The least blow, the hardest, or all together.
class Total {
public:
    explicit Total(BattleStatValueType type) : _type(type) {}
    void Add(const BattleStat& stat) {
        const float value = BattleStatUtil::GetBattleStatValue(stat, _type);
        // With records of 12, 0 and 5 the hardest is 12, the least 5 and the sum 17. The least
        // skips the 0, and stays 0 if nobody has struck.
        if (_type == MaxDamageDealt) _value = std::max(_value, value);
        else if (_type != MinDamageDealt) _value += value;
        else if (value > 0) _value = _value > 0 ? std::min(_value, value) : value;  // 0: he has struck nobody
    }
    float Value() const { return _value; }

private:
    BattleStatValueType _type;
    float _value = 0;
};

}  // namespace

// Counters become floats here, which hold whole numbers exactly up to 16777216; greater ones are
// rounded.
float BattleStatUtil::GetBattleStatValue(const BattleStat& stat, BattleStatValueType type) {
    switch (type) {
        case DamageDealt:
            return float(stat.damageDealt) + stat.drainedHp;
        case DamageTaken:
            return float(stat.damageTaken) + stat.losedHp;
        case MinDamageDealt:
            return float(stat.minDamageDealt);
        case MaxDamageDealt:
            return float(stat.maxDamageDealt);
        case PhysicalDamageDealt:
            return float(stat.physicalDamageDealt);
        case MagicDamageDealt:
            // Drained life counts as magic, as lost life does among the damage taken, so it is
            // also in DamageDealt but not in the physical part.
            return float(stat.magicDamageDealt) + stat.drainedHp;
        case PhysicalDamageTaken:
            return float(stat.physicalDamageTaken);
        case MagicDamageTaken:
            return float(stat.magicDamageTaken) + stat.losedHp;
        case Heal:
            // Drained and exploited life are in both Heal and Healed, so adding the two up would
            // count them twice.
            return stat.drainedHp + stat.heal + stat.exploitedHp;
        case Healed:
            return stat.drainedHp + stat.healed + stat.exploitedHp;
        case Critical:
            return float(stat.criticals);
        case Evade:
            return float(stat.evades);
        case Kill:
            return float(stat.kills);
        case Death:
            return float(stat.deaths);
        case Assist:
            return float(stat.assists);
        case Default:
            // The bare damage, without the drained life that DamageDealt adds.
            return float(stat.damageDealt);
    }
    return 0;
}
float BattleStatUtil::GetBattleStatValue(const BattleStat& stat, const String& typeName) {
    const auto type = TypeNamed(typeName);
    return type ? GetBattleStatValue(stat, *type) : 0;
}

float BattleStatUtil::GetBattleStatValue(const String& actorId, const String& typeName) {
    const auto type = TypeNamed(typeName);
    // An empty id must stop here: it would equal the masterId of everybody who wasn't summoned and
    // add up all of them.
    if (!type || actorId.empty()) return 0;
    Total total(*type);
    for (const auto& stat : BattleStatManager::Instance().BattleStats())
        if (stat->actorId == actorId || stat->masterId == actorId) total.Add(*stat);
    return total.Value();
}

float BattleStatUtil::CalcTotalStat(const String& typeName, TeamFlagType teamFlag, ActorType actorType) {
    const auto type = TypeNamed(typeName);
    if (!type) return 0;
    Total total(*type);
    for (const auto& stat : BattleStatManager::Instance().BattleStats()) {
        // A hero's summoned Npc counts among the heroes and not among the Npcs.
        const int32_t counts = stat->masterId.empty() ? stat->actorType : stat->masterActorType;
        if (counts == int32_t(actorType) && (int32_t(teamFlag) == 0 || stat->teamFlag == int32_t(teamFlag))) total.Add(*stat);
    }
    return total.Value();
}

// Leaves out whoever was summoned. The team has to match exactly: an empty id gives those without
// a team, not everybody as in CollectBattleStats().
List<String> BattleStatUtil::GetEntryActorIds(const String& teamId) {
    List<String> ids = Empty;
    for (const auto& stat : BattleStatManager::Instance().BattleStats())
        if (stat->teamId == teamId && stat->masterId.empty()) ids.push_back(stat->actorId);
    return ids;
}

List<Ptr<BattleStat>> BattleStatUtil::GetTold(GameModeType mode) {
    const bool isAgainstOthers =
        GameModeUtility::IsArenaMode(mode) || GameModeUtility::IsFlagPvp(mode) || mode == GameModeType::GuildWarOffense;
    // An empty team asks CollectBattleStats() for all sides.
    return BattleStatManager::Instance().CollectBattleStats(isAgainstOthers ? String(Empty) : Team()._id);
}

}  // namespace game
