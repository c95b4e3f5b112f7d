/*
 * Turns events of play and the state of a team into named events and user properties for the
 * platform plugin. Events go through Log and properties through SetProperty; both drop what they
 * get while the client isn't connected, and nothing is kept for later. UpdateAll names the user
 * first and then sends what can be read from the team. The world boss degree and the colosseum
 * rank aren't part of it, because they come from the caller.
 */
#include "platform/FirebaseHelper.h"

#include <algorithm>
#include <optional>

#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"
#include "platform/PlatformPlugin.h"
#include "server/GameClient.h"

namespace game {
namespace {

using Values = Dict<String, String>;

void Log(const char* event, const Values& values) {
    if (GameClient::Instance().IsConnected()) PlatformPlugin::Instance().TrackEvent(event, values);
}
void SetProperty(const char* name, const String& value) {
    if (GameClient::Instance().IsConnected()) PlatformPlugin::Instance().SetUserProperty(name, value);
}
void SetProperty(const char* name, int32_t value) { SetProperty(name, String(std::to_string(value))); }

// The event's name is the verb and the currency joined: "get_" with Gold gives "get_gold". Other
// resource types leave `point` null and send nothing.
void LogPoint(const String& verb, AnalyticsActionType actionType, GameResourceType type, int32_t amount) {
    const char* point = type == GameResourceType::Gold ? "gold" : type == GameResourceType::Crystal ? "crystal" : nullptr;
    if (!point) return;
    const char* cause = EnumTypeOf<AnalyticsActionType>()->NameOf(int32_t(actionType));
    // An action type for which no name is found is still sent, with an empty "loc".
    Log((verb + point).c_str(), {{"loc", cause ? cause : ""}, {"amt", std::to_string(amount)}});
}
void LogRank(const char* event, int32_t rank) {
    if (rank > 0) Log(event, {{"rank", std::to_string(rank)}});
}

// Without adventure data the list is empty, and AdventureDegree then finds no degree.
List<int32_t> AllAreas() {
    List<int32_t> ids = Empty;
    const AdventureData* data = StageRows().adventureData.get();
    if (!data) return ids;
    for (const auto& area : data->adventureAreaDatas) ids.push_back(area->areaId);
    return ids;
}

/// None: nothing of the world is cleared.
std::optional<int32_t> AdventureDegree(const WorldSchemaBase& world) {
    // Takes the place after the last point of an area, so a wholly cleared area ranks above its
    // points as long as their openOrder stays below 99.
    constexpr int32_t WholeArea = 99;
    const List<int32_t> areas = FirebaseHelper::availableMapAreaIds ? FirebaseHelper::availableMapAreaIds() : AllAreas();
    // The first area in the map's order that isn't cleared. Its index is also the number of
    // cleared areas before it; when all are cleared it is the number of areas.
    const auto open = std::find_if(areas.begin(), areas.end(), [&](int32_t id) { return !world.IsAreaCleared(id); });
    const auto index = int32_t(open - areas.begin());
    if (const WorldData* data = open != areas.end() ? world.GetWorldData() : nullptr) {
        // Searched from the back, so the last cleared point of the open area in the list decides.
        // With two areas cleared and openOrder 7 reached in the third, index is 2 and the degree
        // 207.
        for (size_t i = data->points.size(); i-- > 0;) {
            const WorldPointData& point = *data->points[i];
            if (point.areaId == *open && world.IsOrderCleared(point.areaId, point.openOrder)) return index * 100 + point.openOrder;
        }
    }
    // No point of the open area is cleared, or no area is open, so the last whole area counts.
    // With index 2 that gives 199; with five areas, all cleared, it gives 499.
    if (index == 0) return {};
    return (index - 1) * 100 + WholeArea;
}

}  // namespace

void FirebaseHelper::GetPoint(AnalyticsActionType actionType, GameResourceType type, int32_t amount) {
    LogPoint("get_", actionType, type, amount);
}
void FirebaseHelper::UsePoint(AnalyticsActionType actionType, GameResourceType type, int32_t amount) {
    LogPoint("use_", actionType, type, amount);
}
void FirebaseHelper::PlayWorldBoss(int32_t degree) { Log("play_worldboss", {{"degree", std::to_string(degree)}}); }
void FirebaseHelper::PlayMission(int32_t type, int32_t degree) {
    Log("play_mission", {{"type", std::to_string(type)}, {"degree", std::to_string(degree)}});
}
void FirebaseHelper::PlayRaid(int32_t degree) { Log("play_raid", {{"degree", std::to_string(degree)}}); }
void FirebaseHelper::PlayChess(int32_t rank) { LogRank("play_tactics", rank); }
void FirebaseHelper::PlayGuildWar(int32_t rank) { LogRank("play_guildwar", rank); }
void FirebaseHelper::PlayFlagPvp(int32_t rank) { LogRank("play_colosseum", rank); }
void FirebaseHelper::WatchAd(const String& type) { Log("watch_ad", {{"type", type}}); }

void FirebaseHelper::UpdateAll(const TeamSchema& team) {
    // The user is named before the properties below are sent.
    if (GameClient::Instance().IsConnected()) PlatformPlugin::Instance().SetAnalyticsUser(team._id);
    UpdateGuildJoined(team);
    UpdateRaidClearDegree(team);
    UpdateMissionClearDegree(team);
    UpdateTeamLevel(team);
    UpdateAdventureDegree(team);
}
void FirebaseHelper::UpdateGuildJoined(const TeamSchema& team) {
    // A team without a guild may carry either an empty id or NilId.
    SetProperty("guild_joined", team.guildId.empty() || team.guildId == NilId ? "No" : "Yes");
}
void FirebaseHelper::UpdateRaidClearDegree(const TeamSchema& team) {
    // The raid record may be null, and a degree of 0 means there is nothing to tell.
    if (team.raid && team.raid->maxDegree > 0) SetProperty("raid_clear_degree", team.raid->maxDegree);
}
void FirebaseHelper::UpdateMissionClearDegree(const TeamSchema& team) {
    int32_t highest = 0;
    // The highest degree over all of the team's missions, whatever their type: degrees 3, 7 and 5
    // send 7.
    for (const auto& mission : team.missions) highest = std::max(highest, mission->degree);
    if (highest > 0) SetProperty("mission_clear_degree", highest);
}
void FirebaseHelper::UpdateTeamLevel(const TeamSchema& team) { SetProperty("team_level", team.level); }
void FirebaseHelper::UpdateAdventureDegree(const TeamSchema& team) {
    // A team without an adventure record is treated like one that has cleared nothing: no property
    // is sent.
    const std::optional<int32_t> degree = team.adventure ? AdventureDegree(*team.adventure) : std::nullopt;
    if (degree) SetProperty("adventure_degree", *degree);
}
void FirebaseHelper::UpdateWorldBossClearDegree(int32_t degree) { SetProperty("worldboss_clear_degree", degree); }
void FirebaseHelper::UpdateFlagPvpRank(int32_t rank) {
    if (rank > 0) SetProperty("colosseum_rank", rank);
}

}  // namespace game
