#pragma once

#include "data/AdventureRecords.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

class QuestGroup;

/// One of the inn's packs of quests, wherever it is shown.
struct UISpecialQuestPackInfoSource {
    int32_t questPackType = 0;

    const SpecialQuestPackData& CachedQuestPackData() const;
    Ptr<SpecialQuestPackSchema> CachedQuestPackSchema() const;  // null: never drawn
    SpecialQuestPackCategory Category() const { return SpecialQuestPackCategory(CachedQuestPackData().questPackCategory); }
    int32_t GetRequiredQuestCount() const;
    int32_t GetAchievedQuestCount() const;
    float GetQuestProgressRate() const;  // 0 without quests
    std::vector<QuestGroup*> GetQuestGroups() const;
    int32_t GetFirstAreaId() const;  // of its first battle; 0: none
};

/// What a pack asks for before it can be taken on.
class UISpecialQuestPackConditionListElem : public UIInfo<const SpecialQuestPackCondData> {
    COMPONENT(UISpecialQuestPackConditionListElem, UIInfo<const SpecialQuestPackCondData>)
public:
    static String Words(const SpecialQuestPackCondData& condition);

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelDesc;
    Ref<GameObject> cleared, notCleared;
};
class UISpecialQuestPackConditionList : public UIList<UISpecialQuestPackConditionListElem, const SpecialQuestPackCondData> {
    COMPONENT(UISpecialQuestPackConditionList, UIList<UISpecialQuestPackConditionListElem, const SpecialQuestPackCondData>)
};

/// A pack on the board, in a popup, or as a chapter of a hero's story.
class UISpecialQuestPackInfo : public UIInfo<UISpecialQuestPackInfoSource> {
    COMPONENT(UISpecialQuestPackInfo, UIInfo<UISpecialQuestPackInfoSource>)
    LAYOUT_ASKS((None, Name, Desc, StartDate, EndDate, MaxAcceptCount, CurAcceptCount, RemainedTime, RemainedAcceptCount, CurQuestProgress,
                 AchievedQuestCount, RequiredQuestCount, FirstQuestAreaName, FirstQuestRecommendBattlePower,
                 FirstQuestSquadSimpleConstraint, SubTitle, StoryChapter, ClientName,
                 FirstCondition  // that doesn't hold yet
                 ),
                (Always, IsAccepted, IsInWaitTime, IsEnded, IsTimeOverButAlreadyAccepted, IsOpened, IsMaxCountInfinity,
                 IsMaxCountNotInifinity, IsProgressZero, IsCoolTimeGreaterThanMatrixResetTime, IsFinishedByCancel, IsFinishedByComplete,
                 IsCancelable = 24, IsCancelableInv, IsPlanDateInfinite = 36, IsPlanDateInfiniteInv, StatusIsConditionPass = 50,
                 StatusIsAccepted, StatusIsCooldown, StatusIsExpired, StatusIsVisible, StatusIsMaxCompleteCount, StatusIsMaxLiveAccepts,
                 StatusIsMaxDailyCompletes, StatusIsAcceptable = 60, StatusIsAcceptableAndConditionPass, IsBattleCategory = 100,
                 IsStoryCategory, IsDailyCategory, IsAbleToAutoRun = 110, IsCancelMakePause, IsStoryBeforeAccept = 120, IsStorySuspended,
                 IsStoryPlaying, IsStoryPlayingWaitReward, IsStoryCompleted, IsStoryReplaying, IsStoryReplayingWaitReward,
                 IsStoryCompletedOnceOrMore, IsStoryNotCompletedOnceOrMore, IsStoryWaitReward, IsStoryAcceptedFirstPlay,
                 IsStoryAcceptedReplay,
                 IsWaitReward = 140,  // all is done, and the pay waits at the inn
                 ComesAgain,          // it has been done, or enough others have
                 HasRoadRewards       // some of the pay comes on the way
                 ))
public:
    enum class SingleStatus : int32_t { IsAcceptedAndInTime, IsAcceptedAndExpired, IsInCooldown, IsAcceptable, IsUnavailable };
    static SingleStatus GetSingleStatus(int32_t questPackType, int64_t serverTick);

    bool LabelFormatterConditionChecker(LabelFormatterConditionType condition) const;
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType value) const;

    // Whoever shows it counts the time.
    void SetRemainedEndTime(int64_t total, int64_t remaining);
    void SetRemainedWaitTime(int64_t remaining);

protected:
    void OnRefresh() override;

private:
    Ptr<TextureAsset> Banner() const;

    Ref<UITexture> bannerTexture;
    Ref<GameObject> paper;  // each hangs a little askew in its own way
    Ref<UIProgressBar> remainedTimeBar, questProgressBar;
    Ref<UILabel> remainedTimeLabel, waitTimeLabel;
    Ref<UIActorInfo> clientActorInfo;
    Ref<GameObject> rewardHeading;
    Vec4 rewardListExtendSize;  // what is seen of the rewards, middle and size, where nothing is paid on the way; zero: as ever
    Ref<UIRewardGenList> rewardList, eachQuestRewardList;
    Ref<UISpecialQuestPackConditionList> listSpecialQuestPackCondition;
    List<Ref<GameObject>> stars;
    Ref<UISpecialQuestPackContextNotifier> notifier;  // it is new, or its pay waits
};

class UISpecialQuestPackListElem : public UISpecialQuestPackInfo {
    COMPONENT(UISpecialQuestPackListElem, UISpecialQuestPackInfo)
};
class UISpecialQuestPackList : public UIList<UISpecialQuestPackListElem, UISpecialQuestPackInfoSource> {
    COMPONENT(UISpecialQuestPackList, UIList<UISpecialQuestPackListElem, UISpecialQuestPackInfoSource>)
};

}  // namespace game
