#pragma once

#include "account/economy/Deal.h"
#include "data/ManorRecords.h"

namespace game {

/// What defending a manor does to an account, and what of it is allowed: client and servers ask the same.
struct ManorDeals {
    // ---- towers ----
    enum class LayoutFault { None, Unknown, TwoOfAKind, TooDear, OffTheGround };
    /// Whether they may be kept so. Where exactly they stand only the scene can tell.
    static LayoutFault FindFault(const ManorData& manor, const ManorLayoutSchema& layout);
    static void SaveLayout(ManorSchema& own, const ManorLayoutSchema& layout);

    // ---- a battle ----
    enum class Obstacle { None, Closed, StepLocked, NoHeroes, NoEnergy, Rested };
    /// Without a try left one fights for the score alone: it costs nothing, and nobody is too tired for it.
    static Obstacle ToStart(TeamSchema& team, const ManorData& manor, int32_t degree, int32_t squadIdx, int64_t now);
    /// It counts from its beginning. False: for the score alone.
    static bool Start(ManorDefenseSchema& own, int64_t now);
    /// The servers have counted a battle, and who fought it.
    static void Follow(ManorDefenseSchema& own, int32_t manorType, const ManorDefenseSchema& counted, const ManorSchema& manor);
    /// `paid`: it was one of the day's tries.
    static Deal EndBattle(TeamSchema& team, const ManorData& manor, int32_t degree, bool paid, bool isCleared, bool isPerfectCleared,
                          int64_t now);
    /// Who stands in a squad.
    static List<String> HeroesOf(const TeamSchema& team, int32_t squadIdx);

    // ---- hired hands ----
    static bool CanPost(const TeamSchema& team, const ManorDefenseSchema& own, const List<int32_t>& slots);
    static Deal Buy(const MercenaryData& hand);
    static Deal Teach(const MercenaryData& hand, int32_t upgradeCnt);
};

}  // namespace game
