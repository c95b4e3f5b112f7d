/*
 * Answers from the balance data which skills are open and how far they can grow. Questions about
 * an ordinary skill start from race and skill id: FindRow finds the race's row, and FindData
 * follows its type to the skill's data. Where either is missing they return null, and the caller
 * gives an answer of its own, such as 0 or Error. The tests for a maximum build on one another,
 * down to CheckMaxActorSkillLevel.
 */
#include "account/hero/SkillSchemaUtil.h"

#include <algorithm>

#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"

namespace game {

namespace {

const RaceData_SkillData* FindRow(int32_t raceType, int32_t skillId) {
    const RaceData* race = RowOf::Race(raceType);
    return race ? race->FindActorSkill(skillId) : nullptr;
}
// Race and id give the row, and the row's type gives the data; if either is missing, the result is
// null.
const SkillData* FindData(int32_t raceType, int32_t skillId) {
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    const RaceData_SkillData* row = FindRow(raceType, skillId);
    return skills && row ? skills->FindSkillData(row->skillType) : nullptr;
}

}  // namespace

Ptr<SkillSchema> SkillSchemaUtil::CreateSkillSchema(int32_t id, int32_t level) {
    const auto skill = std::make_shared<SkillSchema>();
    skill->sid = id;
    skill->level = level;
    return skill;
}

int32_t SkillSchemaUtil::GetActorSkillTypeById(int32_t raceType, int32_t skillId) {
    const RaceData_SkillData* row = FindRow(raceType, skillId);
    return row ? row->skillType : 0;
}
bool SkillSchemaUtil::IsActorSkillSlotUnlocked(int32_t skillId, int32_t actorRace, int32_t actorGrade, int32_t actorLevel) {
    const SkillData* data = FindData(actorRace, skillId);
    return data && data->IsUnlocked(0, actorGrade, actorLevel);
}
bool SkillSchemaUtil::IsAwkSkillSlotUnlocked(int32_t skillId, int32_t awkLevel) {
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    const AwkSkillUnlockData* row = skills ? skills->FindAwkSkillUnlockData(skillId) : nullptr;
    return row && awkLevel >= row->reqAwkLevel;
}

int32_t SkillSchemaUtil::GetMaxActorSkillLevel(int32_t skillId, int32_t raceType) {
    const SkillData* data = FindData(raceType, skillId);
    return data ? data->maxLevel : 0;
}
int32_t SkillSchemaUtil::GetMaxActorSkillLevel(int32_t skillId, int32_t raceType, int32_t actorLevel) {
    return std::min(GetMaxActorSkillLevel(skillId, raceType), actorLevel);
}
int32_t SkillSchemaUtil::GetMaxActorSkillLevel(int32_t skillId, const ActorSchema& actor) {
    return GetMaxActorSkillLevel(skillId, actor.race, actor.level);
}

SkillSchemaUtil::CheckMaxActorSkillLevelResult SkillSchemaUtil::CheckMaxActorSkillLevel(int32_t sid, int32_t skillLevel,
                                                                                        const ActorSchema& actor) {
    using enum CheckMaxActorSkillLevelResult;
    const SkillData* data = FindData(actor.race, sid);
    // The skill's own limit is asked before the hero's level: with a maximum of 10 and a hero of
    // level 8, level 9 is NotEnoughActorLevel, but 11 is ReachedToMaxLevel.
    return !data ? Error : skillLevel > data->maxLevel ? ReachedToMaxLevel : skillLevel > actor.level ? NotEnoughActorLevel : Ok;
}
bool SkillSchemaUtil::IsMaxActorSkillLevel(int32_t sid, int32_t skillLevel, const ActorSchema& actor) {
    // Asks whether the next level would pass, so a skill without data, an Error there, also counts
    // as full-grown. INT32_MAX is caught first because adding 1 would overflow.
    return skillLevel == INT32_MAX || CheckMaxActorSkillLevel(sid, skillLevel + 1, actor) != CheckMaxActorSkillLevelResult::Ok;
}
bool SkillSchemaUtil::IsMaxActorSkillLevel(int32_t sid, const ActorSchema& actor) {
    if (const auto own = actor.FindSkillById(sid)) return IsMaxActorSkillLevel(sid, own->level, actor);
    // A skill the hero has no record of is judged at the level in the race's row.
    const RaceData_SkillData* row = FindRow(actor.race, sid);
    return !row || IsMaxActorSkillLevel(sid, row->level, actor);
}

int32_t UnifiedSkillSchema::GetSkillType(int32_t raceType) const {
    return skill ? SkillSchemaUtil::GetActorSkillTypeById(raceType, skill->sid) : awkSkill ? awkSkill->type : 0;
}

}  // namespace game
