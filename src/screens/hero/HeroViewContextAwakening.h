#pragma once

#include "screens/hero/HeroView.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

struct AchievementData;
struct ActorAwakeningConditionData;
class UIAchievementLocationInfo;

/// One thing that an awakening waits for; without `data`, that the hero is full-grown.
struct UIActorAwakeningConditionInfoSource {
    int32_t awkLevel = 0, actorRaceType = 0;
    const ActorAwakeningConditionData* data = nullptr;
    bool IsSatisfied() const;
    bool IsAboutGrowth() const { return !data && awkLevel == 0; }
    const AchievementData* Deed() const;  // that has still to be done
};

class UIActorAwakeningConditionInfo : public UIInfo<UIActorAwakeningConditionInfoSource> {
    COMPONENT(UIActorAwakeningConditionInfo, UIInfo<UIActorAwakeningConditionInfoSource>)
public:
    /// To his stars, or to what is left to refine.
    void GrowFirst();

protected:
    void OnRefresh() override;

private:
    String Words() const;
    /// How far whoever has to do a thing several times has come.
    String Progress() const;
    Ref<UILabel> labelDesc, labelProgress;
    Ref<UIAchievementLocationInfo> locationInfo;
    Ptr<UISwitcherByBool> switcherIsSatisfied, switcherHasToGrow;
};
class UIActorAwakeningConditionListElem : public UIActorAwakeningConditionInfo {
    COMPONENT(UIActorAwakeningConditionListElem, UIActorAwakeningConditionInfo)
};
class UIActorAwakeningConditionList : public UIList<UIActorAwakeningConditionListElem, UIActorAwakeningConditionInfoSource> {
    COMPONENT(UIActorAwakeningConditionList, UIList<UIActorAwakeningConditionListElem, UIActorAwakeningConditionInfoSource>)
};

/// The way to waking: conditions, then the temple, then a battle or only the price.
class HeroViewContextAwakening : public HeroViewContext {
    COMPONENT(HeroViewContextAwakening, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override { Refresh(); }
    bool ShowAppearAnim() const override { return false; }
    void OnOpenTemple();
    void OnLevelUp();
    void OnBattle();

private:
    void Refresh();

    Ref<UILabel> labelDegree, labelGain;
    Ref<UILabel> labelGoldCost, labelLevelUpGoldCost;  // of opening the way, and of a step that takes no battle
    Ref<UIActorAwakeningConditionList> listCondition;
    Ref<UIGameResourceList> listMaterialCost;
    Ptr<UISwitcherByBool> switcherCanOpenTemple, switcherCanLevelUp;
    Ptr<UISwitcherByString> switcherState;  // "Closed", "Open", "Paid": a step without a battle, "Max"
};

}  // namespace game
