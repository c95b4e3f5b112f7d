#pragma once

#include "core/RecordBasics.h"

namespace game {

class IActor;
enum class ViewType : int32_t;
struct Arena_GameInfo;
struct Arena_GameToken;
struct RaidCardDegreeData;
struct RaidCardSchema;
struct RewardGenData;
namespace Arena {
enum class ResultCode : int32_t;
}

/// What leads to raids and into rooms, and what is asked before. Each check says itself what stands in the way, and answers once.
struct ArenaUtil {
    using Answer = Func<void(bool)>;

    /// Brings the account's cards and counts up to date. Without `fail` the player hears of an error as of any.
    static void RequestEnterRaid(Func<void()> success, Func<void()> fail = nullptr);
    /// Leaves every live server.
    static void MoveToRaidViewFromNonArenaViews();

    // ---- somebody else's raid ----
    static void PreCheckJoinRaid(int32_t gameType, bool isHelper, Answer answer);
    /// The company can't go there yet: what it lacks.
    static void TellWhatRaidAsks(int32_t gameType);
    static void BuyPaidRaidJoinTicket();
    /// Whether nothing but the price of a ticket could stop him there.
    static bool MayJoinRaid(int32_t gameType, bool isHelper);

    // ---- one's own ----
    static void PreCheckCreateRaid(const String& cardId, Answer answer);
    static void PreCheckSweepRaid(const String& cardId, Answer answer);
    /// Into a room for it, to which `companions` are called.
    static void SetOut(const RaidCardSchema& card, bool isSolo, const List<String>& companions = Empty);
    /// Against a great boss.
    static void SetOut(int32_t gameType, bool isHelper, bool isSolo);
    /// The player stands in the room that he has opened by SetOut.
    static void CallCompanions(const Arena_GameInfo& room);
    /// Opens its room and goes in. Asked of the yard's server, to which there must be a line, also for those who go alone.
    static void CreateRaid(const RaidCardSchema& card, bool isPrivate, int32_t requiredBattlePower, bool isSolo);
    /// Without the lore that comes along.
    static List<Ptr<RewardGenData>> GetVisibleRewards(const RaidCardDegreeData& degree);

    // ---- rooms of every kind ----
    static ViewType RoomViewOf(int32_t gameType);
    /// As layouts call it: "Raid", "Duel".
    static const char* KindOf(int32_t gameType);
    /// Hears what the yard answers to CreateCustomGame, and goes in. The keys say that there is no room, or that it doesn't let him in;
    /// both are told why.
    static Func<void(Arena::ResultCode, const Ptr<Arena_GameToken>&)> IntoRoom(ViewType room, const char* notOpened, const char* notLetIn);
    static void TellWhy(const char* key, Arena::ResultCode why);
    /// Others wait for the player's answer. He may have switched this off.
    static void VibrateForAnswer();

    // ---- in the battle, and after it ----
    /// `ask`: says first what it costs.
    static void RequestRevive(IActor& fallen, bool ask);
    /// Those who have fought together part on the field; whoever is alone goes home.
    static void MoveToFinaleView();
    /// At once. Who leads on from there sees to the next page.
    static void LeaveField();
};

}  // namespace game
