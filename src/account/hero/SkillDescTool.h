#pragma once

#include <optional>

#include "data/Enums.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

enum class ActorStackType : int32_t;
struct ActorSchema;
struct SkillData;

/// Whose skill it is, as far as texts ask.
struct SkillOwner {
    int32_t raceType = -1;
    List<int64_t> skills = Empty;  // the type in the high half, its level in the low one

    SkillOwner() = default;
    explicit SkillOwner(int32_t race) : raceType(race) {}
    explicit SkillOwner(const ActorSchema& actor);
};

/// The words about skills, and about what skills do.
///
/// Descriptions are templates: "Damage <op[0].dmg[0].weight:%>" names a number of the skill's data, which is worked out for a level and
/// coloured by its kind. What stands behind a colon follows the number.
///
///     op[i].KIND[j].FIELD     dmg, buff, drain, cond, heal, stack, removecond, summon, reducecooldown, global
///     autouse[i].FIELD        cond, selfcooltime
///     rprecharge.FIELD        amount, and the same two
///     createaoe[n].FIELD      duration, interval
///     skill[type].KEY         the same of another skill
///
/// Amounts have their sign; "rawamount" is the bare number. What names nothing shows "NULL".
struct SkillDescTool {
    static String ParseSkillDesc(const String& desc, const SkillOwner* owner, int32_t skillType, int32_t skillLevel);

    // ---- descriptions; empty for skills without such a text ----
    static String BuildSkillDesc(const SkillOwner* owner, int32_t skillType, int32_t skillLevel);
    static String BuildSkillUse(int32_t skillType);  // whom it hits, and when it is good
    static String BuildTowerSkillDesc_Left(const SkillOwner* owner, int32_t skillType, int32_t skillLevel);  // without colours
    static String BuildTowerSkillDesc_Right(const SkillOwner* owner, int32_t skillType, int32_t skillLevel);
    static String BuildSkillChainDesc(const SkillOwner* owner, int32_t skillType, int32_t skillLevel);
    // ---- these show their key instead ----
    static String BuildSkillAbilDesc(const SkillOwner* owner, int32_t skillType, int32_t skillLevel);
    static String BuildSkillAutoUseCondition(int32_t skillType, int32_t skillLevel);
    /// With a range for each number that grows: "+12.5 ~ 20.0%".
    static String BuildSkillMinMaxAbilDesc(const SkillOwner* owner, int32_t skillType, int32_t minSkillLevel, int32_t maxSkillLevel);
    /// What another level changes: "Damage 276.0 > 282.0%".
    static String BuildSkillGrowthDesc(const SkillOwner* owner, int32_t skillType, int32_t fromLevel, int32_t toLevel);
    /// Only the lines that it changes.
    static String BuildSkillGains(const SkillOwner* owner, int32_t skillType, int32_t fromLevel, int32_t toLevel);

    // ---- names ----
    /// As a hero of that race calls it. The prefix says whether it is used or always works.
    static String BuildSkillName(int32_t skillType, int32_t raceType, bool addPrefix = true);
    static String BuildSkillName(int32_t skillType, bool addPrefix);
    /// What the hero says when the skill starts; mostly nothing.
    static String BuildSkillDialogue(int32_t raceType, const SkillData& skillData);
    static String BuildConditionName(ActorConditionType type);
    static String BuildStackName(ActorStackType type);  // empty for those that players don't see
    static String BuildRefAbilityName(int32_t refAbilityType);
    static String BuildAbilityName(ActorAbilityType type);
    static String BuildSkillTagTypeName(int32_t skillTagType);
    static String BuildAwkSkillCategoryName(int32_t categoryType);
    static String BuildAwkSkillCategoryDesc(int32_t categoryType);
    static String BuildGlobalBuffTargetName(int32_t targetType);

    // ---- what opens a skill ----
    /// One line for each condition.
    static String BuildSkillUnlockConstraint(int32_t skillId, int32_t actorRace);
    static String BuildAwkSkillUnlockCond(int32_t sid, int32_t race);

    /// Seconds of the n-th thing of a kind ("createaoe", "fireproj", "absorb") that a skill's animations bring about. Nothing when there
    /// is no such thing. Set by the battles.
    static inline Func<std::optional<float>(const String& modelName, const List<String>& animations, std::string_view kind, int32_t n,
                                            std::string_view field)>
        timeOfAction;
};

}  // namespace game
