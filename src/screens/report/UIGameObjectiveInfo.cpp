/*
 * Turns a stage's rank objectives into lines that say what was asked and whether it was attained.
 * BuildList pairs each row with its bit in the rank, and Refresh shows one such line by its words,
 * its sprites and the objects for either state. Nothing is kept between the two but the source
 * itself.
 */
#include "screens/report/UIGameObjectiveInfo.h"

#include <algorithm>

#include "battle/show/report/GameRankObjectiveDescTool.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIGameObjectiveInfo, labelTextOn, labelTextOff, sprOff, sprOn, activeObjects, grayedObjects)
MEMBERS(UIGameObjectiveListElem)
MEMBERS(UIGameObjectiveList)

using Condition = GameObjectiveConditionType;

List<Ptr<UIGameObjectiveSource>> UIGameObjectiveSource::BuildList(const List<Ptr<RankObjectiveData>>& rankObjectives, int32_t rank,
                                                                  bool forceStageVictoryRankObjective, int32_t earlier) {
    List<Ptr<UIGameObjectiveSource>> lines = Empty;
    const auto add = [&](const Ptr<RankObjectiveData>& row, bool attained, bool isEarlier = false) {
        lines.push_back(std::make_shared<UIGameObjectiveSource>(UIGameObjectiveSource{row, attained, isEarlier}));
    };
    const auto asksForVictory = [](const Ptr<RankObjectiveData>& row) {
        return row && row->objective == int32_t(GameObjectiveType::Rank) && row->condition == int32_t(Condition::StageVictory);
    };
    // The added line has no bit of its own: any bit won implies the victory, and a rank of 0
    // leaves it open. It doesn't shift the others, so row 0 still reads bit 0 though it now stands
    // second.
    if (forceStageVictoryRankObjective && std::ranges::none_of(rankObjectives, asksForVictory)) {
        const auto victory = std::make_shared<RankObjectiveData>();
        victory->objective = int32_t(GameObjectiveType::Rank);
        victory->condition = int32_t(Condition::StageVictory);
        add(victory, rank > 0);
    }
    // A rank of 5, binary 101, marks rows 0 and 2. The cast lets the top bit be read like the
    // others, and the mask keeps the shift below 32.
    const auto holds = [](int32_t bits, size_t i) { return (uint32_t(bits) >> (i & 31) & 1) != 0; };
    for (size_t i = 0; i < rankObjectives.size(); ++i) add(rankObjectives[i], holds(rank, i), holds(earlier, i));
    return lines;
}

// Whatever isn't one of the three kinds tested here gets the sign for time. Refresh appends "On"
// or "Off" to the name.
static std::string SignOf(const RankObjectiveData& row) {
    const std::string kind = row.objective == int32_t(GameObjectiveType::SpecialRank)      ? "Special_"
                             : row.condition == int32_t(Condition::ClearStageSubGoalGroup) ? "Save_"
                             : row.condition == int32_t(Condition::AllPlayerAlived)        ? "Survive_"
                                                                                           : "Time_";
    return "Main_Icon_StageClear_" + kind;
}

void UIGameObjectiveInfo::Refresh() {
    // Without a row the line keeps what it showed before.
    if (!Source() || !Source()->rankObjectiveData) return;
    const RankObjectiveData& row = *Source()->rankObjectiveData;
    const String asked = GameRankObjectiveDescTool::BuildDesc(row),
                 words = Source()->isEarlier ? Localizer::LTFormat("ui.report.wonbefore", asked) : asked;
    for (const auto& label : {labelTextOn, labelTextOff}) Write(label, words);
    const bool isVictory = row.condition == int32_t(Condition::StageVictory);
    if (sprOn) sprOn->SetSprite(isVictory ? "Main_Icon_Slot_Check" : SignOf(row) + "On");
    if (sprOff) sprOff->SetSprite(isVictory ? "Main_Icon_StageClear_Check_Off" : SignOf(row) + "Off");
    // For the active objects the comparison gives attained, for the grayed ones its opposite, so
    // one of the two groups is seen at a time.
    for (const auto* objects : {&activeObjects, &grayedObjects})
        for (const Ref<GameObject>& object : *objects)
            if (object) object->SetActive((objects == &activeObjects) == Source()->attained);
}

}  // namespace game
