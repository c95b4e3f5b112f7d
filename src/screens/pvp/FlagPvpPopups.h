#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "data/PvpRecords.h"
#include "screens/rank/UIRankInfo.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class UIFlagPvpEntryInfo;
class UIGameResourceList;

/// The company is given its lamp. It can be closed once that has been seen.
class UIFlagPvpAssignTierPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpAssignTierPopup, UIPopupBase)
public:
    static void Show(const FlagPvpEntrySchema& entry, UIPopupCallback callback);
    void CheckWhenClose(UIPopupResult, Func<void(bool)> callback) override { callback(done); }

private:
    Routine Run(Ptr<FlagPvpEntrySchema> entry);

    Ptr<UISwitcherByString> switcherByState;  // Assigning, Assigned
    Ptr<UISwitcherByBool> switcherByDone;
    Ref<UITexture> texPromotionIcon;
    Ref<UILabel> labelPromotion, labelResult;
    Ref<GameObject> wingEffectRoot;
    String wingEffectPath;
    float assigningTime = 1.2f, assignedTime = 0.8f;
    bool done = false;
};

/// What yesterday's place is worth.
class UIFlagPvpGetRewardPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpGetRewardPopup, UIPopupBase)
public:
    /// Closes with Yes once it is taken.
    static void Show(const Ptr<FlagPvpEntrySchema>& entry, UIPopupCallback callback);
    void GetReward();

private:
    void Init(const Ptr<FlagPvpEntrySchema>& entry);
    GameResources Rewards() const;

    Ref<UIFlagPvpEntryInfo> myEntryInfo;
    Ref<UILabel> labelMyRankRate;
    Ref<UIGameResourceList> listReward;
    Ptr<FlagPvpEntrySchema> _entry;
};

/// What every place of every tier is worth, and where one stands oneself.
class UIFlagPvpRewardPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpRewardPopup, UIPopupBase)
public:
    /// `lastTier`: where whoever has no place now had his last one.
    static void Show(const Ptr<FlagPvpEntrySchema>& entry, int32_t totalRank, int32_t lastTier = 0);
    void ShowLowerTier() { ShowTier(_tier - 1); }
    void ShowHigherTier() { ShowTier(_tier + 1); }

private:
    void ShowTier(int32_t tier);

    Ref<UILabel> labelTier, labelCurReward;
    Ref<UIRankRewardList> listRankRewards, listHigherRankRewards;
    Ptr<UISwitcherByBool> switcherHasHigherRewards;
    Ptr<FlagPvpEntrySchema> _entry;
    int32_t _totalRank = 0, _tier = 0;
};

struct UIFlagPvpRecordInfoParam : UIParam {
    bool isAtkRecord = true;
    FlagPvpType flagPvpType{};
};
/// One battle of the last days.
class UIFlagPvpRecordListElem : public UIInfo<FlagPvpRecordSchema> {
    COMPONENT(UIFlagPvpRecordListElem, UIInfo<FlagPvpRecordSchema>)
public:
    void ShowRival();

protected:
    void OnRefresh() override;
    void OnUpdate() override;

private:
    void WriteSince();

    int64_t second = 0;  // that has been written
    Ref<UILabel> labelTeamName, labelElapsedTime, labelBattlePower, labelResult;
    Ref<UITexture> texPortrait;
    Ptr<UISwitcherByBool> switcherWin;
};
class UIFlagPvpRecordList : public UIList<UIFlagPvpRecordListElem, FlagPvpRecordSchema> {
    COMPONENT(UIFlagPvpRecordList, UIList<UIFlagPvpRecordListElem, FlagPvpRecordSchema>)
};
class UIFlagPvpRecordPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpRecordPopup, UIPopupBase)
public:
    static void Show(const List<Ptr<FlagPvpRecordSchema>>& attacks, const List<Ptr<FlagPvpRecordSchema>>& defenses, FlagPvpType type);
    void OnChangeTab(const String& tab);

private:
    Ref<UIFlagPvpRecordList> listAtkRecords, listDefRecords;
    Ref<UITabString> tabRecord;
    Ptr<UISwitcherByBool> switcherNoRecord, switcherIsAtkRecord;
};

}  // namespace game
