/*
 * Declares the view of one survival pvp entry, the param that adds its team and places, and a list
 * of such views. The entry is the view's source; the param is optional and found by its type.
 */
#pragma once

#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

class UITeamInfo;

/// Whose entry it is, and where it stood before.
struct UISurvivalPvpEntryInfoParam : UIParam {
    UISurvivalPvpEntryInfoParam() = default;
    // Leaving out `previous` gives 0, which the view treats as no earlier place.
    UISurvivalPvpEntryInfoParam(Ptr<TeamSchema> team, int32_t total, int32_t previous = 0)
        : teamSchema(std::move(team)), totalRank(total), prevRank(previous) {}

    Ptr<TeamSchema> teamSchema;
    int32_t totalRank = 0, prevRank = 0;
};

/// How far a company has got in the House of Shut Doors, wherever that is shown.
class UISurvivalPvpEntryInfo : public UIInfo<SurvivalPvpEntrySchema> {
    // In the lists below a name without a number follows the one before it: Score is 101,
    // BestCycle 112. A name put into the middle of a run shifts those after it.
    COMPONENT(UISurvivalPvpEntryInfo, UIInfo<SurvivalPvpEntrySchema>)
    LAYOUT_ASKS((None = 0, Name, Rank = 100, Score, PrevRank = 110, BestScore, BestCycle, RemainedBattleCnt = 120, MaxBattleCnt,
                 HonorReward = 130, GloryCoinReward),
                (Always = 0, HasRank = 10, HasNotRank, HasPrevRank = 20, HasNotPrevRank, HasBestCycle = 30, HasNotBestCycle,
                 IsMyEntryInfo = 70, IsNotMyEntryInfo, HasGotReward = 90, HasReward = 100))
protected:
    void OnRefresh() override;

private:
    // Null both without a param and with one of another type, so callers test it first.
    const UISurvivalPvpEntryInfoParam* EntryParam() const { return dynamic_cast<const UISurvivalPvpEntryInfoParam*>(Param().get()); }
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    String RewardOf(GameResourceType type) const;

    Ref<UITeamInfo> teamInfo;
};

// Adds nothing of its own: a row refreshes by the inherited OnRefresh.
class UISurvivalPvpEntryListElem : public UISurvivalPvpEntryInfo {
    COMPONENT(UISurvivalPvpEntryListElem, UISurvivalPvpEntryInfo)
};
class UISurvivalPvpEntryList : public UIList<UISurvivalPvpEntryListElem, SurvivalPvpEntrySchema> {
    COMPONENT(UISurvivalPvpEntryList, UIList<UISurvivalPvpEntryListElem, SurvivalPvpEntrySchema>)
};

}  // namespace game
