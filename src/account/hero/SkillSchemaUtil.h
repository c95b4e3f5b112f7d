#pragma once

#include "data/RewardRecords.h"

namespace game {

/// What the data say of heroes' skills: which are open, how far they go.
class SkillSchemaUtil {
public:
    enum class CheckMaxActorSkillLevelResult : int32_t { Ok, Error, NotEnoughActorLevel, ReachedToMaxLevel };

    static Ptr<SkillSchema> CreateSkillSchema(int32_t id, int32_t level);
    static int32_t GetActorSkillTypeById(int32_t raceType, int32_t skillId);  // 0: the race has no such skill
    static bool IsActorSkillSlotUnlocked(int32_t skillId, int32_t actorRace, int32_t actorGrade, int32_t actorLevel);
    static bool IsAwkSkillSlotUnlocked(int32_t skillId, int32_t awkLevel);

    static int32_t GetMaxActorSkillLevel(int32_t skillId, int32_t raceType);
    /// No skill outgrows its hero.
    static int32_t GetMaxActorSkillLevel(int32_t skillId, int32_t raceType, int32_t actorLevel);
    static int32_t GetMaxActorSkillLevel(int32_t skillId, const ActorSchema& actor);

    /// Whether the skill may have that level.
    static CheckMaxActorSkillLevelResult CheckMaxActorSkillLevel(int32_t sid, int32_t skillLevel, const ActorSchema& actor);
    /// Whether it can grow no further.
    static bool IsMaxActorSkillLevel(int32_t sid, int32_t skillLevel, const ActorSchema& actor);
    static bool IsMaxActorSkillLevel(int32_t sid, const ActorSchema& actor);
};

/// A skill of either kind, so that screens can list both. Refers to the hero's own record.
class UnifiedSkillSchema {
public:
    explicit UnifiedSkillSchema(Ptr<SkillSchema> skill) : skill(std::move(skill)) {}
    explicit UnifiedSkillSchema(Ptr<AwkSkillSchema> awkSkill) : awkSkill(std::move(awkSkill)) {}

    int32_t GetSkillType(int32_t raceType) const;
    int32_t level() const { return skill ? skill->level : awkSkill ? 1 : 0; }
    void SetLevel(int32_t value) {
        if (skill) skill->level = value;  // awakening skills have none
    }
    int32_t sid() const { return skill ? skill->sid : awkSkill ? awkSkill->sid : 0; }
    bool IsAwkSkill() const { return awkSkill != nullptr; }
    const Ptr<SkillSchema>& AsSkillSchema() const { return skill; }

private:
    Ptr<SkillSchema> skill;
    Ptr<AwkSkillSchema> awkSkill;
};

struct UnifiedSkillSchemaUtil {
    template <class Skill>
    static Ptr<UnifiedSkillSchema> ToUnified(const Ptr<Skill>& skill) {
        return std::make_shared<UnifiedSkillSchema>(skill);
    }
    template <class Skill>
    static List<Ptr<UnifiedSkillSchema>> ToUnified(const List<Ptr<Skill>>& skills) {
        List<Ptr<UnifiedSkillSchema>> unified = Empty;
        for (const auto& skill : skills) unified.push_back(ToUnified(skill));
        return unified;
    }
};

}  // namespace game
