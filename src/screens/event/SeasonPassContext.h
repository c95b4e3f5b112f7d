#pragma once

#include "engine/object/Routine.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace engine {
class UIProgressBar;
}

namespace game {

struct SeasonPassData;
struct SeasonPassSchema;

/// A lamp of the season: one rank of the pass.
struct UISeasonPassRankInfoSource {
    Ptr<SeasonPassSchema> seasonPass;
    int32_t rank = 0;  // from 1
};

/// What stands under a lamp: a gift for everybody, and one for who has the pass.
class UISeasonPassRankInfo : public UIInfo<UISeasonPassRankInfoSource> {
    COMPONENT(UISeasonPassRankInfo, UIInfo<UISeasonPassRankInfoSource>)
    LAYOUT_ASKS((None, Rank, Pt, ReqPt), (Always, IsMainRank, IsUnlocked, IsFreeRewardGained, IsPremiumRewardGained, CanGetFreeReward,
                                          CanGetPremiumReward, IsRankReached,
                                          IsNextRank,    // the player is on the way to it
                                          HasAnyReward,  // something can be taken
                                          IsPremiumLocked))
public:
    /// The gift for everybody first, then the other.
    void OnGetReward();
    Func<void()> onGetReward;
    bool CanGet(bool isPremium) const;
    /// The pass has just opened what waits here for its holders.
    void GlowIfOpen();

protected:
    void OnRefresh() override;

private:
    const SeasonPassData& Data() const;
    int32_t IdxOf(bool isPremium) const;  // -1: there is none
    bool IsGained(bool isPremium) const;
    bool Holds(LabelFormatterConditionType condition) const;

    Ref<UIRewardGenInfo> infoFreeReward, infoPremiumReward;
    Ref<UIProgressBar> barPt;
    bool isTaking = false;
};

class UISeasonPassRankListElem : public UISeasonPassRankInfo {
    COMPONENT(UISeasonPassRankListElem, UISeasonPassRankInfo)
};
class UISeasonPassRankList : public UIList<UISeasonPassRankListElem, UISeasonPassRankInfoSource> {
    COMPONENT(UISeasonPassRankList, UIList<UISeasonPassRankListElem, UISeasonPassRankInfoSource>)
};

/// What points are given for, and how many today.
class UISeasonPassInfoPopup : public UIPopupBase {
    COMPONENT(UISeasonPassInfoPopup, UIPopupBase)
public:
    static void Show(int32_t type, UIPopupCallback callback);

    /// Something that one does anyway, and what it brings.
    struct Deed {
        Ref<GameObject> root;
        Ref<UILabel> labelPoints, labelCount;
        static const RecordType Type;
    };

private:
    void Count(int32_t type);
    List<Ptr<Deed>> deeds;  // in the order of SeasonPassDailyActionType
};

namespace events {

/// The season's string of lamps. One stands in front of the others: the first under which something waits, or the next to be lit.
class SeasonPassContext : public UIUnifiedEventPopupContext {
    COMPONENT(SeasonPassContext, UIUnifiedEventPopupContext)
public:
    void OnRankSelected(UISeasonPassRankListElem& elem);
    void OnNextMainRank() { ShowInFront(infoNextMainRank->Source()->rank); }
    void OnRankUpBtn();
    void OnBuyPackageBtn();
    void OnInfoBtn();

protected:
    void OnInit() override;
    void OnOver() override { Refresh(); }
    void OnLateUpdate() override;

private:
    Routine GlowWhenSeen();
    void Refresh() { Refresh(RankToShow()); }
    void Refresh(int32_t inFront);
    void ShowInFront(int32_t rank);
    int32_t RankToShow() const;

    Ref<UILabel> labelCurPt, labelBuyPtCost;
    Ref<UISeasonPassRankList> listRank;
    Ref<UISeasonPassRankInfo> infoRank, infoNextMainRank;
    Ptr<UISwitcherByBool> switcherIsUnlocked;
    Ptr<UISwitcherByBool> switcherIsThrough;  // it is over, or nothing is left to light
    const SeasonPassData* _seasonPassData = nullptr;
    Ptr<SeasonPassSchema> _seasonPass;
    List<Ptr<UISeasonPassRankInfoSource>> _ranks = Empty;
};

}  // namespace events
}  // namespace game
