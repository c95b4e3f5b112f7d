#pragma once

#include "account/economy/Deal.h"
#include "data/PvpRecords.h"

namespace game {

/// The leagues' rules about an account: its tier and its rivals last for a period, its battles bring points. Screens and servers ask here.
struct FlagPvpDeals {
    static const FlagPvpData* DataOf(int32_t type);  // null: no such league
    /// Those who attack, and all that one needs before one may come in.
    static List<int32_t> AttackSquadsOf(const TeamSchema& team, int32_t type);
    static bool HasSquads(const TeamSchema& team, int32_t type);

    // ---- its calendar ----
    /// The stage is being swept, between one week and the next.
    static int64_t PreparationLeft(const FlagPvpData& data, int64_t now);
    static bool IsPreparing(const FlagPvpData& data, int64_t now) { return PreparationLeft(data, now) > 0; }
    /// It has been given a lamp in this period.
    static bool HasTier(const FlagPvpEntrySchema& entry, int64_t now);
    static void ResetTier(FlagPvpEntrySchema& entry);
    /// Below its own points' bound a tier gives fixed amounts.
    static int32_t PointsFor(const FlagPvpEntrySchema& entry, int32_t rivalPoints, bool isWin, bool isBreakInto);

    // ---- rivals ----
    static bool IsFought(const FlagPvpEntrySchema& entry, const String& teamId);
    /// Never fought, or lost to and not yet tried again.
    static bool CanFight(const FlagPvpEntrySchema& entry, const String& teamId);
    static bool HasUnfought(const FlagPvpEntrySchema& entry);
    /// Those whom he turns down count as battles lost: 0 or less.
    static int32_t PointsForTurningDown(const FlagPvpEntrySchema& entry);
    static bool IsFreeReset(const FlagPvpEntrySchema& entry);
    /// New ones, for Amber once the free ones are used up.
    static Deal CallRivals(FlagPvpEntrySchema& entry);

    // ---- battles ----
    /// As the records keep those who fought: the places of later squads follow those of the first, reserves have their own.
    static List<Ptr<FlagPvpRecordActorSchema>> Recorded(const TeamSchema& team, const List<Ptr<SquadSchema>>& squads, bool withReserves);
    struct Result {
        String rival;
        bool isWin = false;
        int32_t rank = 0, lpDelta = 0;  // as the server says
    };
    static Deal EndBattle(TeamSchema& team, FlagPvpEntrySchema& entry, const Result& result, const List<int32_t>& squads, int64_t now);

    // ---- rewards ----
    /// `rewardRank` as long as there is none.
    static constexpr int32_t Taken = -1, Waits = -2;
    static Deal TakeReward(FlagPvpEntrySchema& entry);
};

}  // namespace game
