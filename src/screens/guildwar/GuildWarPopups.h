#pragma once

#include "data/GuildWarRecords.h"
#include "engine/ui/UIGrid.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UITexture;
}

namespace game {

class UIGameResourceInfo;
class UIRankRewardList;

/// A bed for a hired hand of the house war. One without an id is free.
class UIGuildWarMercenaryListElem : public UIInfo<GuildWarFortressUnitSchema> {
    COMPONENT(UIGuildWarMercenaryListElem, UIInfo<GuildWarFortressUnitSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelDesc, labelLevel;
    Ref<UITexture> texPortrait;
    List<Ref<GameObject>> objStars;
    Ref<UIGrid> gridStars;
    Ptr<UISwitcherByBool> switcherByIsNull;
};
class UIGuildWarMercenaryList : public UIList<UIGuildWarMercenaryListElem, GuildWarFortressUnitSchema> {
    COMPONENT(UIGuildWarMercenaryList, UIList<UIGuildWarMercenaryListElem, GuildWarFortressUnitSchema>)
};

/// Who comes along when one attacks. Whoever is touched can be let go.
class UIGuildWarMercenaryPopup : public UIPopupBase {
    COMPONENT(UIGuildWarMercenaryPopup, UIPopupBase)
public:
    /// `callback` hears whenever somebody has come or gone.
    static void Show(const Ptr<GuildWarFortressSchema>& fortress, Func<void()> callback = nullptr);
    void Hire();
    void OnSelectedMercenaryListElem(UIGuildWarMercenaryListElem& elem);

private:
    void Refresh();
    void Changed();
    void Fire(const String& unitId);
    bool HasFreePlace() const;

    Ref<UIGuildWarMercenaryList> mercList;
    Ref<UILabel> labelFreeCount;
    Ref<UIGameResourceInfo> hireCost;
    Ptr<UISwitcherByBool> switcherByHasFreeCount, switcherHasFreePlace;
    Ptr<GuildWarFortressSchema> _fortress;
    Func<void()> _callback;
};

/// Somebody has come.
class UIGuildWarMercenaryHireResultPopup : public UIPopupBase {
    COMPONENT(UIGuildWarMercenaryHireResultPopup, UIPopupBase)
public:
    static void Show(const Ptr<GuildWarFortressUnitSchema>& unit);

private:
    Ref<UIGuildWarMercenaryList> unitList;
};

/// What the house's place is worth to each of its people, day by day.
class UIGuildWarRewardPopup : public UIPopupBase {
    COMPONENT(UIGuildWarRewardPopup, UIPopupBase)
public:
    static void Show(int32_t rank, int32_t totalRank, int32_t score);
    void OnChangeTabMode(const String& mode);

private:
    Ref<UITabString> tabMode;  // "Honor": every place; "Glory": what the best have besides
    Ref<UIRankRewardList> listReward;
    Ref<UILabel> labelGuildWarRank, labelGuildWarScore, labelCurHigherRewardAmount, labelCurHonorRewardAmount;
    Ptr<UISwitcherByBool> switcherPaysGlory;
    int32_t _guildWarRank = 0, _guildWarTotalRank = 0;
};

}  // namespace game
