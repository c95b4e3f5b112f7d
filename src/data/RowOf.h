#pragma once

#include <cstdint>

namespace game {

struct AchievementData;
struct GotchaData;
struct ItemData;
struct MissionData;
struct RaceData;
struct ShopData;
struct SkillData;
struct StageData;

/// What the rules know about a thing by its number: RowOf::Item(type). Null when there is no such row, or no rules yet.
struct RowOf {
    static const AchievementData* Achievement(int32_t aid);
    static const GotchaData* Gotcha(int32_t gotchaId);
    static const ItemData* Item(int32_t itemType);
    static const MissionData* Mission(int32_t missionType);
    static const RaceData* Race(int32_t raceType);
    static const ShopData* Shop(int32_t shopType);
    static const SkillData* Skill(int32_t skillType);
    static const StageData* Stage(int32_t stageId);
};

}  // namespace game
