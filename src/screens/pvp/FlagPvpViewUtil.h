#pragma once

#include "battle/rules/league/FlagPvpBattle.h"
#include "engine/base/Func.h"

namespace game {

/// The ways into league battles. All of them begin here, whoever has asked for one.
struct FlagPvpViewUtil {
    /// Asks the server for a seed and goes up.
    static void StartBattle(FlagPvpType type, int32_t atkSquadIdx, FlagPvpBattle::Side rival);
    /// The same against the first of them; from its report on the others come by themselves.
    static void StartSeries(FlagPvpType type, int32_t atkSquadIdx, const std::vector<FlagPvpBattle::Side>& rivals);
    /// The battle with that seed, instead of what stands on the screen, or over it.
    static void Begin(const Ptr<FlagPvpBattle>& battle, int32_t seed);
    /// The same once more, from its report. Nobody hears of it.
    static void Replay(const BattleViewParam& battle, int32_t prevLp, int32_t newLp);

    /// A battle that was never reported is lost. Calls back in any case; true: there was one.
    static void CheckUnfinishedFlagPvpBattle(Func<void(bool)> callback);
    /// Whether the strongest heroes fall short of what the player's tier asks for. He is told so.
    static bool CheckHasRequiredBattlePowerAndShowNoticeMsg(FlagPvpType type);
    /// The strongest first, without those who aren't there.
    static List<Ptr<ActorSchema>> SortActorSchemasByBattlePower(const List<Ptr<ActorSchema>>& heroes);
    /// A rival with the squads in which he is met.
    static FlagPvpBattle::Side RivalOf(FlagPvpType type, const Ptr<TeamSchema>& team, const Ptr<FlagPvpEntrySchema>& entry);

private:
    static void Start(const Ptr<FlagPvpBattle>& battle, int32_t atkSquadIdx);
};

}  // namespace game
