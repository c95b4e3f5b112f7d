#pragma once

#include "core/Singleton.h"
#include "data/BattleStatRecords.h"
#include "engine/object/Component.h"

namespace game {

class IActor;

/// Who did how much in this battle. Every fighter has a record, which outlives him.
class BattleStatManager : public Component, public Singleton<BattleStatManager> {
    COMPONENT(BattleStatManager, Component)
public:
    static constexpr const char* ObjectName = "~BattleStatManager";
    static constexpr bool DiesWithItsScene = true;

    /// From here on whoever comes is counted.
    void Init();
    const List<Ptr<BattleStat>>& BattleStats() const { return _battleStats; }
    /// Null for a stranger.
    Ptr<BattleStat> GetBattleStat(std::string_view actorId) const;
    void RemoveBattleStat(std::string_view actorId);
    /// Of somebody whom a server has counted.
    void AddBattleStat(Ptr<BattleStat> stat) { _battleStats.push_back(std::move(stat)); }
    /// Whoever still holds a record sees that it is outdated.
    void AllClear();

    /// One record for each of the team's heroes, with what those did whom he had summoned, and for each of its towers. Without a team, of
    /// everybody's.
    List<Ptr<BattleStat>> CollectBattleStats(const String& teamId) const;

private:
    struct Fighter {
        Ref<IActor> actor;
        Ptr<BattleStat> stat;
        std::vector<Ptr<BattleStat>> assistors;  // who has hurt him
    };
    void OnActorAdded(IActor& actor);
    Fighter& Of(IActor& actor);
    BattleStat& StatOf(IActor& actor) { return *Of(actor).stat; }
    Ptr<BattleStat> Make(const IActor& actor);

    List<Ptr<BattleStat>> _battleStats = Empty;
    std::vector<Fighter> _fighters;
};

}  // namespace game
