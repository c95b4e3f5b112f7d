#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

enum class MissionType : int32_t;

/// Names and descriptions of the road's places and of missions and their steps.
struct StageDescTool {
    // ---- the road ----
    static String BuildWorldPointName(int32_t uid);  // empty for most
    static String BuildWorldPointDesc(int32_t uid);
    static String BuildWorldAreaName(int32_t areaId);
    static String BuildStoryText(int32_t worldPointUid);
    static String BuildStageName(int32_t stageId);  // empty for most
    /// By the quest that is played there. Side points can leave out its head.
    static String BuildWorldPointTitle(int32_t uid, bool removeHeadOnStoryPoint);
    static String BuildStoryTitle(int32_t uid) { return BuildWorldPointTitle(uid, true); }

    // ---- missions ----
    static String BuildMissionName(MissionType type);
    static String BuildMissionDesc(MissionType type);
    static String BuildMissionDescShort(MissionType type);
    static String BuildMissionSpriteName(MissionType type);
    static String BuildMissionDifficulty(MissionType type, int32_t difficulty);
    static String BuildMissionLowerDegree(int32_t lowerDegree);
    /// Difficulty and step, as far as the mission has several of them.
    static String BuildMissionDegree(MissionType type, int32_t degree);
    static String BuildNormalMissionLockedDesc(const String& questName);
    static String BuildAdventMissionLockedDesc(const String& questName);
};

/// What a mission is good for. Only the everyday ones have such words.
struct MissionDescTool {
    static String BuildMissionRewardIconName(MissionType type);
    static String BuildMissionRewardDesc(MissionType type);
};

}  // namespace game
