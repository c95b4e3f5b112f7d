#pragma once

#include "core/Game.h"
#include "data/BattleStatRecords.h"

namespace game {

enum class TeamFlagType : int32_t;
enum class ActorType : int32_t;
enum class GameModeType : int32_t;

/// What one can ask of a battle's records. Tabs and panels name these.
enum class BattleStatValueType : int32_t {
    DamageDealt,
    DamageTaken,
    MinDamageDealt,
    MaxDamageDealt,
    PhysicalDamageDealt,
    MagicDamageDealt,
    PhysicalDamageTaken,
    MagicDamageTaken,
    Heal,
    Healed,
    Critical,
    Evade,
    Kill,
    Death,
    Assist,
    Default
};
const EnumType* EnumNames(const BattleStatValueType*);

/// Reads the records of a battle: life drawn from somebody counts as damage to him and as help for oneself. A name that nothing has is 0.
struct BattleStatUtil {
    static float GetBattleStatValue(const BattleStat& stat, BattleStatValueType type);
    static float GetBattleStatValue(const BattleStat& stat, const String& typeName);
    /// His own, and that of those whom he has summoned.
    static float GetBattleStatValue(const String& actorId, const String& typeName);
    /// Of all who fight as such for that side, None: for any; whoever was summoned counts as his master does.
    static float CalcTotalStat(const String& typeName, TeamFlagType teamFlag, ActorType actorType);
    static List<String> GetEntryActorIds(const String& teamId);
    /// Whose deeds a battle's record tells: against other players everybody's, elsewhere those of one's own heroes.
    static List<Ptr<BattleStat>> GetTold(GameModeType mode);
};

}  // namespace game
