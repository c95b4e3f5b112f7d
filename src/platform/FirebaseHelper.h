#pragma once

#include "account/economy/AnalyticsActionType.h"
#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/List.h"

namespace game {

enum class GameResourceType : int32_t;
struct TeamSchema;

/// What the maker's statistics hear of the play, while the client is connected and if this build has any.
class FirebaseHelper {
public:
    // ---- what happens ----
    /// Only gold and crystals are counted.
    static void GetPoint(AnalyticsActionType actionType, GameResourceType type, int32_t amount);
    static void UsePoint(AnalyticsActionType actionType, GameResourceType type, int32_t amount);
    static void PlayWorldBoss(int32_t degree);
    static void PlayMission(int32_t type, int32_t degree);
    static void PlayRaid(int32_t degree);
    // Without a rank (0) nothing was played.
    static void PlayChess(int32_t rank);
    static void PlayGuildWar(int32_t rank);
    static void PlayFlagPvp(int32_t rank);
    static void WatchAd(const String& type);

    // ---- who plays ----
    static void UpdateAll(const TeamSchema& team);
    static void UpdateGuildJoined(const TeamSchema& team);
    static void UpdateRaidClearDegree(const TeamSchema& team);
    static void UpdateMissionClearDegree(const TeamSchema& team);
    static void UpdateTeamLevel(const TeamSchema& team);
    /// Hundreds count the areas of the world, the rest the points within one.
    static void UpdateAdventureDegree(const TeamSchema& team);
    static void UpdateWorldBossClearDegree(int32_t degree);
    static void UpdateFlagPvpRank(int32_t rank);

    /// The areas that the map shows, in its order. Set by the map; all areas without it.
    static inline Hook<List<int32_t>()> availableMapAreaIds{"FirebaseHelper::availableMapAreaIds", "the world map"};
};

}  // namespace game
