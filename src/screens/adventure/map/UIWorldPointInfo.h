#pragma once

#include "data/AdventureRecords.h"
#include "ui/UIInfo.h"

namespace game {

class Quest;
enum class GameObjectiveType : int32_t;
struct StageData;

/// How hard the battle is of which a point tells; 0 is the usual one.
struct UIWorldPointInfoParam : UIParam {
    int32_t degree = 0;
};

/// A lamp, or another point of the road where one fights: its words, and how well it went there. Stands on the map and at the lamp.
class UIWorldPointInfo : public UIInfo<WorldPointSchema> {
    COMPONENT(UIWorldPointInfo, UIInfo<WorldPointSchema>)
    /// Grade is the letter of the best battle, or nothing.
    LAYOUT_ASKS((None, Name = 100, Code, Desc, AreaNum = 110, AreaName, Story = 130, Grade = 140),
                (Always, IfIsInNormal = 100, IfIsInHard, IfIsNormalPoint = 110, IfIsSubPoint, IfIsRepeatPoint = 114, HasRankObjective = 120,
                 NotHasRankObjective, HasStory = 130, NotHasStory, NotHasRankObjectiveAndStory = 140, IfIsSubQuest = 150, IfIsNotSubQuest,
                 IfIsSubOrRepeatQuest = 160, IfIsNotSubOrRepeatQuest, IsSpecialQuestStoryPoint = 170, IsSpecialQuestStoryReplayingPoint))
public:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;

protected:
    void OnRefresh() override;

private:
    const WorldPointData& PointData() const;
    const StageData* Stage() const;
    const Quest* RelatedQuest() const;
    int32_t Degree() const;
    bool HasObjective(GameObjectiveType type) const;

    Ref<GameObject> starNull, starSilver, starGold;  // never won, won, and with all that the lamp wished for
};

}  // namespace game
