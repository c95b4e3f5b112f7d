#pragma once

#include "screens/parts/hero/UIActorInfo.h"
#include "screens/progress/AchievementViewParam.h"
#include "screens/progress/UIAchievementInfo.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UINpcSpeech;

/// Kew's book of things done.
class AchievementView : public ViewBaseEx<AchievementViewParam> {
    COMPONENT(AchievementView, ViewBaseEx<AchievementViewParam>)
public:
    void OnClickModel();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    String GetTargetViewContextName() const override { return Param()->contextName; }

private:
    Ref<UINpcSpeech> npcSpeech;
};

/// What the company has done. What comes first stands large on the left page, all else is a line on the right one.
class AchievementViewContextTeam : public ViewContextEx<AchievementView, AchievementViewParam> {
    COMPONENT(AchievementViewContextTeam, ViewContextEx<AchievementView, AchievementViewParam>)
public:
    void ChangeTab(const String& tabName);
    void OnCompleteAllAchievement();
    void OnActorChallengeSelected(UIActorListElem& element);
    void ShowToday() { tabMode->SetSourceOnly("Daily"); }
    void OnPrevPage() { Turn(-1); }
    void OnNextPage() { Turn(1); }

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    void RenewAchievementList();
    void ShowFirst(AchievementSources& shown);
    void Turn(int32_t pages);
    void RefreshLabelPage();
    void SetTimeEventSystem(const AchievementSetData& set);
    void Arrive();
    Routine ComeBy();
    void RequestResetAchievementsByTime();
    void OpenChallengePopup(int32_t race);
    static List<Ptr<ActorSchema>> GetActorChallengeListSources();

    Ref<UITabString> tabMode;
    Ref<UIAchievementInfo> infoFirst, infoNext;  // the next one only when it waits for its reward, too
    Ref<UIAchievementList> listAchievement;
    Ref<UIActorList> listActorChallenge;
    Ref<UILabel> labelResetTime, labelAchievementProgress, labelNormalTabPage;
    Ptr<UISwitcherByBool> switcherUseAchievementProgress, switcherUseResetTime, switcherIsNotCompletionTab, switcherHasAchievement,
        switcherActorChallengeList, switcherUsePageBtn, switcherHasPrevPage, switcherHasNextPage;
    Ptr<UISwitcherByBool> switcherHasList;       // besides what stands on the left page
    Ptr<UISwitcherByBool> switcherHasMore;       // gifts wait besides the first on this page, on whatever page
    Ptr<UISwitcherByBool> switcherIsNextToTake;  // and none on this one: they come before anything that is still to be done

    String openTab = Empty;
    AchievementSources all = Empty;  // on it, shown or not
    Subscription reached, counted;
    bool hasChanged = false;  // something was reached, and is counted still
    int32_t _selectedChallengeActorRace = -1;
};

}  // namespace game
