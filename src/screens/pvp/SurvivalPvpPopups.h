#pragma once

#include "screens/pvp/UIRankingPopupBase.h"
#include "screens/pvp/UISurvivalPvpEntryInfo.h"
#include "server/requests/SurvivalPvpRequests.h"

namespace game {

class UIActorList;
class UIActorRaceTagList;
class UIGameResourceList;
class UIRankRewardList;

/// On the doorstep: who guards one's own door, which one to open first, or whether an unfinished run goes on.
class UISurvivalPvpEntryPopup : public UIPopupBase {
    COMPONENT(UISurvivalPvpEntryPopup, UIPopupBase)
public:
    enum class Mode : int32_t { AssignTier, StartBattle, ContinueBattle };
    /// `start` hears the first door of a new run. Yes: knock, or go on; No: the old run is given up for a new one.
    static void Show(Mode mode, const SurvivalPvpEntrySchema& entry, Func<void(int32_t)> start, UIPopupCallback callback);
    void IncreaseCycleCount() { Choose(_curCycleCount + 1, "code.uisurvivalpvpentrypopup.5"); }
    void DecreaseCycleCount() { Choose(_curCycleCount - 1, "code.uisurvivalpvpentrypopup.6"); }
    void StartBattle();
    void Restart();

private:
    void Choose(int32_t cycle, const char* whyNot);

    Ref<UILabel> labelCycle, labelBonusScore, labelMaxCycleDesc, labelDefaultScore;
    List<Ref<GameObject>> doorArrows;  // gone while there is only one door to begin at
    Ref<UIActorList> listActor;
    Ptr<UISwitcherByString> switcherByMode;
    Ptr<UISwitcherByBool> switcherCanRestart, switcherHasEarlierDoor, switcherHasLaterDoor;
    int32_t _curCycleCount = 1, _maxCycleCount = 1, _remainedBattleCnt = 0;
    Func<void(int32_t)> _start;
};

/// In which order the elements come, day after day.
class UISurvivalPvpAttrTagRotationInfoPopup : public UIPopupBase {
    COMPONENT(UISurvivalPvpAttrTagRotationInfoPopup, UIPopupBase)
public:
    static void Show();

private:
    Ref<UIActorRaceTagList> listTags;
};

/// A place among the others, found out before one's eyes. It can be closed once that has been seen.
class UISurvivalPvpNewRankPopup : public UIPopupBase {
    COMPONENT(UISurvivalPvpNewRankPopup, UIPopupBase)
public:
    enum class Mode : int32_t { AssignTier, ResetBestScore };
    static void Show(int32_t rank, Mode mode, UIPopupCallback callback);
    void CheckWhenClose(UIPopupResult, Func<void(bool)> callback) override { callback(_done); }

private:
    Routine Run();

    Ref<UILabel> labelDesc;
    Ptr<UISwitcherByString> switcherByState;  // Assigning, Assigned
    Ptr<UISwitcherByBool> switcherByDone;
    String effectPath;
    Ref<GameObject> effectRoot;
    float assigningTime = 1, assignedTime = 0.8f;
    bool _done = false;
};

/// What yesterday's place is worth.
class UISurvivalPvpGetRewardPopup : public UIPopupBase {
    COMPONENT(UISurvivalPvpGetRewardPopup, UIPopupBase)
public:
    /// Closes with Yes once it is taken.
    static void Show(const Ptr<SurvivalPvpEntrySchema>& entry, UIPopupCallback callback);
    void GetReward();

private:
    GameResources Rewards() const;

    Ref<UISurvivalPvpEntryInfo> myEntryInfo;
    Ref<UILabel> labelMyRankRate;
    Ref<UIGameResourceList> listReward;
    Ptr<SurvivalPvpEntrySchema> _myEntrySchema;
};

/// What every place is worth; the best have something beside it.
class UISurvivalPvpRewardPopup : public UIPopupBase {
    COMPONENT(UISurvivalPvpRewardPopup, UIPopupBase)
public:
    static void Show(int32_t rank, int32_t totalRank);

private:
    Ref<UIRankRewardList> listReward, listHigherRankReward;
};

class UISurvivalPvpRankingPopup : public UIRankingPopupBase {
    COMPONENT(UISurvivalPvpRankingPopup, UIRankingPopupBase)
public:
    static void Show(const Ptr<SurvivalPvpEntrySchema>& entry, int32_t prevRank);

protected:
    void RequestPage(bool isTop, int32_t page, int32_t place) override;
    void RequestTrend(int32_t place) override;
    int64_t TrendStart() const override;

private:
    void ShowEntries(const GameRequest::GetSurvivalPvpRankingPaged::ResponseData& page);

    Ref<UISurvivalPvpEntryInfo> myEntryInfo;
    Ref<UISurvivalPvpEntryList> listEntries;
    Ptr<SurvivalPvpEntrySchema> _myEntrySchema;
    int32_t _prevRank = 0;
};

}  // namespace game
