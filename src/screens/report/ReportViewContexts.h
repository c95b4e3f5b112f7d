#pragma once

#include "account/hero/GrowthAdvice.h"
#include "data/AdventureRecords.h"
#include "screens/report/ReportView.h"
#include "screens/report/ReportViewSequence.h"
#include "ui/UISwitcher.h"

namespace game {

class UIBattleAwardList;
class UIGameObjectiveList;
class UIMissionInfo;
class UINextLamp;
class UIQuestObjectiveList;
class UIRozoSupportInfo;

/// The lamp of the place, once dark and once burning: its light runs from the glass over the ground and the heroes.
void LightLamp(float seconds);

/// A lamp burns again: what all victories over a stage have in common. The grade appears in the lamp's light.
class ReportViewContextCleared : public ReportViewContext, public IReportViewSequenceHandler {
    COMPONENT(ReportViewContextCleared, ReportViewContext)
public:
    bool RunSequence(const Step& step, float& processedDuration) override;

protected:
    void OnStartup() override;
    void OnEnter() override;
    bool OnRetryStage() override;
    /// Which of the stage's objectives are told.
    void ShowObjectives(bool withVictory);

    Ref<UITeamInfo> teamInfo;
    Ref<UINumberCounter> teamExpCounter;
    Ref<UIActorBattleReportList> listActors;
    Ref<UIGameResourceList> gameResourceList;
    Ref<GameObject> stateNoRewards, stateBagIsFull;
    Ref<UILabel> labelTime, labelEnergyCost, labelSpent;
    Ref<UIGameObjectiveList> rankObjectiveList, specialRankObjectiveList;
    Ref<GameObject> rankObjectiveRoot, specialRankObjectiveRoot, rankObjectiveEmpty;
    Ptr<UISwitcherByBool> switcherRetryExists;

private:
    void PlayClearGradeAnim(float duration);
    void PlayClearTextAnim(float duration);

    List<Ref<UIWidget>> anchorMasters;
    List<int32_t> anchorWidths;
    Ref<UIWidget> rootRankEffect;
    Ref<UILabel> labelRank;
    Ptr<Curve> starScaleCurve;
    String clearEffectPath;
    Ref<GameObject> effectRoot;
};

class ReportViewContextMission : public ReportViewContextCleared {
    COMPONENT(ReportViewContextMission, ReportViewContextCleared)
protected:
    void OnEnter() override;

private:
    Ref<UIMissionInfo> missionInfo;
    Ref<UILabel> labelMissionDegree;
};

/// A lamp of the road. What is told depends on what stands there: a stage's objectives, a piece of the story, or a quest's.
class ReportViewContextAdventure : public ReportViewContextCleared {
    COMPONENT(ReportViewContextAdventure, ReportViewContextCleared)
public:
    bool RunSequence(const Step& step, float& processedDuration) override;

protected:
    void OnEnter() override;

private:
    void SetRozoSupportInfo();
    void SetObjectives();
    static bool IsSpecialQuestStoryReplay(int32_t pointUid);
    bool IsSubQuestPoint() const { return _pointData->isSubPoint || _pointData->pointType != WorldPointType::Field; }

    Ref<UIRozoSupportInfo> supportInfo;
    Ptr<UISwitcherByBool> switcherHasRozoSupportAccumBonusReward, switcherIsSpecialQuestStoryReplay;
    Ref<GameObject> stateSubQuestReward, storyObjectiveRoot, subQuestObjectiveRoot;
    Ref<UIQuestObjectiveList> questObjectiveList;
    bool rankObjectiveListContainsVictoryObjective = true;
    Ref<UILabel> labelTitle, labelPlace, labelStageTitle, labelStory;
    List<Ref<UILabel>> labelBack = Empty;  // while battles repeat, and afterwards
    Ref<UINextLamp> nextLamp;
    const WorldPointData* _pointData = nullptr;
};

/// The lamp stays dark. After battles that anybody can win with more practice the page says how.
class ReportViewContextDefeat : public ReportViewContext, public IReportViewSequenceHandler {
    COMPONENT(ReportViewContextDefeat, ReportViewContext)
public:
    void ExitStage() override;
    void GoToHeroView();
    void GoToForgeView();
    void GoToSquadView();
    /// To the squad while somebody is missing there, else to whoever grows most, and where.
    void FollowAdvice();
    void GoToDarkLamp();

    bool PreInit(const Step& step) override;
    bool RunSequence(const Step& step, float& processedDuration) override;

protected:
    void OnEnter() override;
    bool OnRetryStage() override;

private:
    /// What helps before anybody practises: how it is said, and where it leads. Without words: nothing.
    struct Help {
        String words = Empty;
        Func<void()> go;
    };
    bool LacksTowers() const;
    int32_t RoomForMore() const;
    Help FirstHelp();
    void ShowAdvice();
    bool CanFollowAdvice() const;
    void ShowDarkLamp();
    void ShowIdeas();
    void ShowVictor();
    void GoToBasicTab();
    Ptr<ActorSchema> MissingSupporter() const;
    Ptr<ActorSchema> StrongerInCamp() const;
    void GoToTowers();
    void GoToSquad(const Ptr<ActorSchema>& offered = nullptr);  // somebody to take along

    String defeatEffectPath;
    Ref<UIWidget> sprDefeat;
    Ref<GameObject> effectRoot;
    Ptr<Curve> defeatSprScaleCurve;
    Ptr<UISwitcherByBool> switcherCanRetry, switcherHasAdvice, switcherCanFollowAdvice, switcherHelpsForFree, switcherHasDarkLamp,
        switcherHasIdeas, switcherHasCalls, switcherHasVictor;
    Ref<UITexture> texVictor;  // who had the last word
    Ref<UILabel> labelTitle, labelPlace, labelTime, labelDarkLamp, labelIdeas, labelVictor, labelAmong, labelBefore, labelShort;
    List<Ref<UILabel>> labelBack = Empty;                             // beside the other button, and alone
    List<Ref<UILabel>> labelAdvice = Empty, labelEnergyCost = Empty;  // on the amber button, and on the plain one
    Ref<UIBattleAwardList> awardList;                                 // of those who were together
    Help help;
    GrowthAdvice advice;
    int32_t darkLamp = 0;  // a point of the road; 0: none
};

/// A hero has awoken. The first time he is seen in his new costume; then, as after later steps, the way leads on.
class ReportViewContextAwakening : public ReportViewContext {
    COMPONENT(ReportViewContextAwakening, ReportViewContext)
protected:
    void OnStartup() override;
    void OnEnter() override;

private:
    void ShowRest();
    Ref<GameObject> rootRest;  // what is seen afterwards
};

}  // namespace game
