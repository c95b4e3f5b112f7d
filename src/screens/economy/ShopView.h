/*
 * Declares the market view and the base of the counters it switches between. The view keeps the
 * tab menu, the type of the current shop and the goods on display, together with the moment that
 * shop opened. A counter derives from ShopViewContext, answers ShopType() with its own type and
 * overrides OnRefresh and OnClear to fill or empty its list. Texts reach a counter's labels
 * through setters that pass over a label it lacks.
 */
#pragma once

#include "data/ShopRecords.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

class TimeEventSystem;
class ShopViewContext;
class UIUnlockInfo;

/// The market: one visit shows the counters of one group. Keeps their goods up to date with the server, and their times.
class ShopView : public ViewBaseEx<ShopViewParam> {
    COMPONENT(ShopView, ViewBaseEx<ShopViewParam>)
public:
    struct UnlockConfig {
        int32_t unlockId = 0;
        Ref<UIUnlockInfo> unlockInfo;
        static const RecordType Type;
    };

    static Ptr<ShopSchema> FindShopByShopType(int32_t shopType);

    UITabString* TabMenu() const { return _tabMenu.Get(); }
    ShopViewContext* CurContext() const;
    int32_t GetCurShopType() const { return _curShopType; }
    /// Brings the current counter up to date, asking the server when its goods are old.
    void Refresh() { Refresh(true); }
    void OnChangeTab(const String& tab);
    void OnClickModel();
    void ShowLockedTab(const String& tab);

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void ResetPrivateVariables() override;
    void OnContextEntered(ViewContext& context) override;
    String GetTargetViewContextName() const override;

private:
    String LockTabs(const String& wanted);
    // The overload without arguments passes true here.
    void Refresh(bool mayAsk);
    bool MustAsk(const ShopData& data, const ShopSchema* shop) const;
    void ShowCurrent(const ShopData* data, const ShopSchema* shop);
    void RequestRefreshShop(int32_t shopType);
    void LookForArrival();
    void SetTimeEventSystem();
    void SetTimes(const ShopData& data, const ShopSchema& shop);
    void KeepLatestSeen();

    List<int32_t> shopTypes;
    Ref<UITabString> tabMenuShop, tabMenuGotcha;
    List<Ptr<UnlockConfig>> unlockConfigs;
    Ptr<UISwitcherByBool> switcherEventShopOpened;
    Ref<GameObject> wayToDraws, wayToShops;

    Ref<UITabString> _tabMenu;
    // -1 stands until a shop is chosen, and GetCurShopType hands it out as it is.
    int32_t _prevShopType = -1, _curShopType = -1;
    Ptr<ShopSchema> _shown;
    int64_t _shownOpening = 0;  // when the shop opened whose goods are shown
    bool _canRequestRefreshShop = true;
};

/// One counter.
class ShopViewContext : public ViewContextEx<ShopView, ShopViewParam> {
    COMPONENT(ShopViewContext, ViewContextEx<ShopView, ShopViewParam>)
public:
    // A counter overrides this; the base answers None, so it stands for no shop by itself.
    virtual int32_t ShopType() const { return int32_t(game::ShopType::None); }
    void Refresh();
    void ShowNothing();
    /// Whoever keeps it answers a touch.
    virtual void ForcePlayModelAction(const String&) {}

    // These four go through Write, so a caller need not know which labels a counter has.
    void SetLabelRemainedTime(const String& text) { Write(labelRemainedRefreshTime, text); }
    void SetLabelEndTime(const String& text) { Write(labelEndTime, text); }
    void SetLabelRemainedOpenCnt(const String& text) { Write(labelRemainedOpenCnt, text); }
    void SetLabelRemainedBuyCnt(const String& text) { Write(labelRemainedBuyCnt, text); }

protected:
    // Both hooks are empty, so a counter without a list or timers of its own need not override
    // them.
    virtual void OnRefresh() {}
    virtual void OnClear() {}
    // A null label is passed over in silence; callers lean on that instead of testing first.
    static void Write(const Ref<UILabel>& label, const String& text) {
        if (label) label->SetText(text);
    }

    Ref<UIGameResourceList> listProduct;
    Ref<UILabel> labelRemainedRefreshTime, labelEndTime, labelRemainedOpenCnt, labelRemainedBuyCnt;
    Ptr<UISwitcherByBool> switcherIsOpen, switcherCanOpen;
};

}  // namespace game
