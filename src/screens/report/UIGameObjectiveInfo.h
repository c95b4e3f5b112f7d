#pragma once

#include "data/StageRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

/// One thing that a stage asks for, and whether the player has done it.
struct UIGameObjectiveSource {
    Ptr<RankObjectiveData> rankObjectiveData;
    bool attained = false, isEarlier = false;  // the latter: not this time

    /// `rank` has a bit for each row, and so has `earlier`: what stays won. `forceStageVictoryRankObjective`: the victory itself comes
    /// first, where no row asks for it.
    static List<Ptr<UIGameObjectiveSource>> BuildList(const List<Ptr<RankObjectiveData>>& rankObjectives, int32_t rank,
                                                      bool forceStageVictoryRankObjective, int32_t earlier = 0);
};

class UIGameObjectiveInfo : public UIInfo<UIGameObjectiveSource> {
    COMPONENT(UIGameObjectiveInfo, UIInfo<UIGameObjectiveSource>)
public:
    void Refresh() override;

private:
    Ref<UILabel> labelTextOn, labelTextOff;
    Ref<UISprite> sprOff, sprOn;
    List<Ref<GameObject>> activeObjects, grayedObjects;
};

class UIGameObjectiveListElem : public UIGameObjectiveInfo {
    COMPONENT(UIGameObjectiveListElem, UIGameObjectiveInfo)
public:
    using UIGameObjectiveInfo::SetSourceOnly;
    UISource<UIGameObjectiveSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIGameObjectiveInfo::SetSourceOnly(source, param);
    }
};
class UIGameObjectiveList : public UIList<UIGameObjectiveListElem, UIGameObjectiveSource> {
    COMPONENT(UIGameObjectiveList, UIList<UIGameObjectiveListElem, UIGameObjectiveSource>)
};

}  // namespace game
