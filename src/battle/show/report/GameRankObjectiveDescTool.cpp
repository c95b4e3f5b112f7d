/*
 * Puts one rank objective into words. The condition makes the key of a localized sentence and
 * decides which field of the record fills the gap in it.
 */
#include "battle/show/report/GameRankObjectiveDescTool.h"

#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "data/StageRecords.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"

namespace game {

String GameRankObjectiveDescTool::BuildDesc(const RankObjectiveData& data) {
    using enum GameObjectiveConditionType;
    const GameObjectiveConditionType condition = GameObjectiveConditionType(data.condition);
    const String key = Format("Objective_{0}", condition);
    // Sub-goal groups share one condition but not one sentence, so their own key is appended after
    // an underscore.
    const String words = Localizer::LT(condition == ClearStageSubGoalGroup ? String(key + "_" + data.subGoalGroupLocalKey) : key);
    switch (condition) {
        case ActorDead:
        case ActorIncluded:
            return Format(words, ActorDescTool::GetActorName(data.actorRaceType));
        case WithinTimeLimit:
            return Format(words, TimeFormatter::GetSpecifiedTimeString(data.time, -1));
        case CriticalCount:
        case ActorKillCount:
        case PropBroked:
            return Format(words, data.count);
        case MaxDamage:
            return Format(words, data.value);
        case RoleExcluded:
            return Format(words, ActorDescTool::BuildRoleName(data.roleType));
        case SkillNotUsed:
            return Format(words, SkillDescTool::BuildSkillTagTypeName(data.skillTagType));
        case ClearStageSubGoalGroup:
            return Format(words, data.subGoalGroupLocalParam);
        // Other conditions return the sentence as it stands, without formatting. A new condition
        // whose sentence has a gap needs a case above, or the placeholder would be shown to the
        // player.
        default:
            return words;
    }
}

}  // namespace game
