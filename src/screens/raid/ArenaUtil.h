#pragma once

#include "data/RecordBasics.h"

namespace game {

class IActor;
struct RaidCardDegreeData;
struct RaidCardSchema;
struct RewardGenData;

/// What leads to raids, and what is asked before. Each check says itself what stands in the way, and answers once.
struct ArenaUtil {
    using Answer = Func<void(bool)>;

    /// Brings the account's cards and counts up to date. Without `fail` the player hears of an error as of any.
    static void RequestEnterRaid(Func<void()> success, Func<void()> fail = nullptr);
    /// Leaves every live server.
    static void MoveToRaidViewFromNonArenaViews();

    // ---- somebody else's raid ----
    static void PreCheckJoinRaid(int32_t gameType, bool isHelper, Answer answer);
    static void BuyPaidRaidJoinTicket();

    // ---- one's own ----
    static void PreCheckCreateRaid(const String& cardId, Answer answer);
    static void PreCheckSweepRaid(const String& cardId, Answer answer);
    /// Opens its room and goes in. Asked of the yard's server, to which there must be a line, also for those who go alone.
    static void CreateRaid(const RaidCardSchema& card, bool isPrivate, int32_t requiredBattlePower, bool isSolo);
    /// Without the lore that comes along.
    static List<Ptr<RewardGenData>> GetVisibleRewards(const RaidCardDegreeData& degree);

    // ---- in the battle, and after it ----
    /// `ask`: says first what it costs.
    static void RequestRevive(IActor& fallen, bool ask);
    /// Those who have fought together part on the field; who has no line any more goes back.
    static void MoveToFinaleView();
};

}  // namespace game
