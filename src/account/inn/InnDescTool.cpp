/*
 * Puts conditions of inn guests and buffs of supports into words for the player. The type in the
 * data chooses the branch, which fetches a localized text or asks another description tool for the
 * name. Types without a branch give an empty text, so a caller has to expect one.
 */
#include "account/inn/InnDescTool.h"

#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/QuestWords.h"
#include "data/InnRecords.h"
#include "data/tables/ColorTable.h"

namespace game {

// Has to keep step with InnDeals::IsSatisfied, which judges the same condition types; a new type
// needs a branch in both.
String InnDescTool::BuildInnRelationCondDesc(const InnRelationCondData& data) {
    switch (InnRelationCondType(data.type)) {
        case InnRelationCondType::ClearWorldPoint:
            return Format(Localizer::LT("code.inndesctool.1"), data.areaId, data.openOrder, StageDescTool::BuildWorldAreaName(data.areaId),
                          QuestWords::OfPoint(data.areaId, data.openOrder).heading);
        case InnRelationCondType::CompleteQuest:
            return QuestWords::CompleteCondition(data.questName);
        case InnRelationCondType::TeamLevel:
            return Format(Localizer::LT("code.inndesctool.3"), data.teamLevel);
        case InnRelationCondType::HasActor:
            return Format(Localizer::LT("code.inndesctool.4"), ActorDescTool::GetActorName(data.race));
        default:
            return Empty;
    }
}

String RozoSupportDescTool::BuildBuffDesc(const RozoSupportBuffData& data, int32_t color) {
    String name;
    switch (RozoSupportBuffType(data.buffType)) {
        case RozoSupportBuffType::ActorBuff:
            name = SkillDescTool::BuildAbilityName(ActorAbilityType(data.actorAbilityType));
            break;
        case RozoSupportBuffType::PointRewardBoost:
            // The key is put together from the point type, so a new boosted type needs a text
            // under its own key.
            name = Localizer::LT(Format("PointRewardBoost_{0}", GameResourceType(data.pointType)));
            break;
        default:
            return Empty;
    }
    // The colour encloses the bonus alone: the name stands before the opening tag, and [-] ends
    // the colour after the percent sign.
    return color == 0 ? Format("{0} +{1}%", name, data.incValue)
                      : Format("{0} [{1}]+{2}%[-]", name, ColorTable::GetColorHexRGB(ColorType(color)), data.incValue);
}

}  // namespace game
