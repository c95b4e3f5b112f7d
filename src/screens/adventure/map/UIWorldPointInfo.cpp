/*
 * Answers what a layout asks about one point of the map and shows one of three stars for the rank
 * reached there. OnRefresh hands ValueOf and Holds to AnswerLayout as callbacks; both look up the
 * point, its stage and its quest anew from the pointUid of Source(), so this class keeps no copy
 * that could grow old. Neither checks Source() itself: whoever calls them directly must have set
 * it before.
 */
#include "screens/adventure/map/UIWorldPointInfo.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/modes/StageDescTool.h"
#include "account/modes/StageRank.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIWorldPointInfo, starNull, starSilver, starGold, labelFormatters, switchers)
MAY_LACK(UIWorldPointInfo, starNull, starSilver, starGold)

const WorldPointData& UIWorldPointInfo::PointData() const {
    // Stands in for an unknown uid, so callers read default fields and need no null check. It is
    // static because a reference to it is returned.
    static const WorldPointData nowhere;
    const WorldPointData* data = AdventureMainSystem::Instance().GetWorldPointData(Source()->pointUid);
    return data ? *data : nowhere;
}
const StageData* UIWorldPointInfo::Stage() const { return RowOf::Stage(PointData().stageId); }
const Quest* UIWorldPointInfo::RelatedQuest() const { return AdventureContextHelper::GetRelatedQuestFromWorldPoint(Source()->pointUid); }
int32_t UIWorldPointInfo::Degree() const {
    // The param is optional; without it the battle is the usual one, degree 0.
    const auto* param = static_cast<const UIWorldPointInfoParam*>(Param().get());
    return param ? param->degree : 0;
}
bool UIWorldPointInfo::HasObjective(GameObjectiveType type) const {
    // A point without a stage has no objectives, so NotHasRankObjective holds for it.
    const StageData* stage = Stage();
    return stage && std::ranges::any_of(stage->rankObjectives, [type](const auto& row) { return row->objective == int32_t(type); });
}

void UIWorldPointInfo::OnRefresh() {
    if (!Source()) return;
    AnswerLayout([this](auto value) { return ValueOf(value); }, [this](auto condition) { return Holds(condition); });
    const StageData* stage = Stage();
    const int32_t rank = Source()->GetRank(Degree());
    // Rank 0 has to be ruled out first: without a stage the perfect rank is taken as 0 and would
    // match it. If the perfect rank is 3, rank 0 shows starNull, 1 starSilver and 3 starGold; the
    // three conditions exclude each other.
    const bool isPerfect = rank != 0 && rank == (stage ? StageRank::GetPerfectRank(*stage) : 0);
    Show(starNull, rank == 0);
    Show(starSilver, rank != 0 && !isPerfect);
    Show(starGold, isPerfect);
}

FormatValue UIWorldPointInfo::ValueOf(LabelFormatterValueType value) const {
    const int32_t uid = Source()->pointUid;
    switch (value) {
        case LabelFormatterValueType::Name:
            return StageDescTool::BuildWorldPointName(uid);
        case LabelFormatterValueType::Code:
            return PointData().code;
        case LabelFormatterValueType::Desc:
            return StageDescTool::BuildWorldPointDesc(uid);
        case LabelFormatterValueType::AreaNum:
            return PointData().areaId;
        case LabelFormatterValueType::AreaName:
            return StageDescTool::BuildWorldAreaName(PointData().areaId);
        case LabelFormatterValueType::Story:
            return StageDescTool::BuildStoryText(uid);
        case LabelFormatterValueType::Grade: {
            // Without a stage there is nothing to grade, and the text stays empty.
            const StageData* stage = Stage();
            return stage ? StageRank::GetGradeLetter(*stage, Source()->GetRank(Degree())) : String(Empty);
        }
        case LabelFormatterValueType::None:
            break;
    }
    return String(Empty);
}

bool UIWorldPointInfo::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const WorldPointData& point = PointData();
    // Both ends belong to the range. Outside it neither IfIsNormalPoint nor IfIsSubPoint holds, so
    // these two are not opposites.
    const bool isNormalArea = point.areaId >= WorldDataDefines::FirstNormalAreaId && point.areaId <= WorldDataDefines::LastNormalAreaId;
    switch (condition) {
        case Always:
            return true;
        case IfIsInNormal:
            return Degree() == 0;
        case IfIsInHard:
            return Degree() > 0;
        case IfIsNormalPoint:
            return isNormalArea && !point.isSubPoint;
        case IfIsSubPoint:
            return isNormalArea && point.isSubPoint;
        case IfIsRepeatPoint:
            return point.pointType == WorldPointType::Repeat;
        case HasRankObjective:
            return HasObjective(GameObjectiveType::Rank);
        case NotHasRankObjective:
            return !HasObjective(GameObjectiveType::Rank);
        case HasStory:
            // Goes by the kind of point, not by whether there is a text to tell.
            return point.isSubPoint;
        case NotHasStory:
            return !point.isSubPoint;
        case NotHasRankObjectiveAndStory:
            return !HasObjective(GameObjectiveType::Rank) && !point.isSubPoint;
        case IfIsSubQuest:
            return point.pointType == WorldPointType::SubQuest;
        case IfIsNotSubQuest:
            // Asks the positive case and turns it round, so that the two can't drift apart when
            // one is changed.
            return !Holds(IfIsSubQuest);
        case IfIsSubOrRepeatQuest:
            return Holds(IfIsSubQuest) || Holds(IfIsRepeatPoint);
        case IfIsNotSubOrRepeatQuest:
            return !Holds(IfIsSubOrRepeatQuest);
        case IsSpecialQuestStoryPoint: {
            const Quest* quest = RelatedQuest();
            return quest && quest->Group().IsChapter();
        }
        case IsSpecialQuestStoryReplayingPoint: {
            const SpecialQuestManager* inn = SpecialQuestManager::Instance();
            // Without a manager the pack is 0, and the test below ends before it touches inn. The
            // check for 0 must therefore stay in front.
            const int32_t pack = inn ? inn->GetStoryQuestPackTypeByQuest(RelatedQuest()) : 0;
            return pack != 0 && SpecialQuestStoryQuestStateHelper::IsCompletedOnceOrMore(inn->GetStoryQuestPackState(pack));
        }
    }
    return false;
}

}  // namespace game
