#pragma once

#include "screens/report/UIGameObjectiveInfo.h"
#include "ui/UIInfo.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace engine {
class UILabel;
}

namespace game {

class UIModelViewer;
struct SpawnUnitData;
struct StageData;

/// For which point of the map the stage is fought.
struct UIStageInfoParam : UIParam {
    int32_t rozoSupportContType = 0;
    int32_t pointUid = 0;
};

/// What a stage has in store before the battle: who waits there, what may be won, and what it costs.
class UIStageInfo : public UIInfo<const StageData> {
    COMPONENT(UIStageInfo, UIInfo<const StageData>)
public:
    /// One of those who wait.
    struct Foe {
        Ref<GameObject> root;
        Ref<UIModelViewer> model;
        Ref<UILabel> labelName, labelLevel;
        static const RecordType Type;
    };

    /// What was reached there; set before the stage is. While something is missing, its prize is shown, too.
    int32_t CurRank = 0;

    static List<const SpawnUnitData*> WhoWaits(const StageData& stage, size_t places);
    static List<Ptr<RewardGenData>> ConvertRewardGenList(const List<Ptr<RewardGenData>>& rewardGens);
    /// What each star asks for unfolds under the stars, and folds again.
    void ToggleObjectives();

protected:
    void OnRefresh() override;

private:
    void ShowFoes();
    bool IsToldAgain() const;
    void ShowRewards();
    void ShowObjectives();

    List<Ptr<Foe>> foes;
    Ref<UILabel> labelAbout;                                    // what is told of whoever is new there, or was touched
    Ref<UILabel> labelLevel, labelEnergyCost, labelEnergyEach;  // of one battle, and of each in a series
    Ref<UIRewardGenList> rewardGenList;
    Ref<UIRewardGenList> prizeList;  // what all three stars bring; without it, that ends the other list
    Ref<GameObject> rewardRoot;      // all of it
    Ref<GameObject> prizeForAll;     // says what the last prize takes
    Ref<UIGameObjectiveList> rankObjectiveList, specialRankObjectiveList;
    Ref<GameObject> objectivesSheet;
    bool rankObjectiveListContainsVictoryObjective = false;
};

}  // namespace game
