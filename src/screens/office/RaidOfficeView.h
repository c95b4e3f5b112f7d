#pragma once

#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UINpcSpeech;
struct RaidOfficeSlotData;

struct RaidOfficeViewParam : ViewParam {
    String startupMode = "Slot";  // a page's name
    bool startsNear = false;      // rankings begin around the player's own place
};

/// The Night Watch's office, where Ledga writes down who lends heroes to whom.
class RaidOfficeView : public ViewBaseEx<RaidOfficeViewParam> {
    COMPONENT(RaidOfficeView, ViewBaseEx<RaidOfficeViewParam>)
public:
    void OnClickModel();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    String GetTargetViewContextName() const override { return tabMenu ? tabMenu->Source() : String(Empty); }

private:
    Ref<UITabString> tabMenu;
};

/// A place in the book, and the hero whose picture is in it.
class UIRaidOfficeSlotListElem : public UIInfo<RaidOfficeSlotData> {
    COMPONENT(UIRaidOfficeSlotListElem, UIInfo<RaidOfficeSlotData>)
    LAYOUT_ASKS((None, ReqHunterLv = 30), (Always, IsLocked, IsNotLocked, IsAssigned, IsNotAssigned))
protected:
    void OnRefresh() override;

private:
    Ref<UIActorInfo> actorInfo;
    Ref<UIRaidOfficeSlotContextNotifier> notifier;
};
class UIRaidOfficeSlotList : public UIList<UIRaidOfficeSlotListElem, RaidOfficeSlotData> {
    COMPONENT(UIRaidOfficeSlotList, UIList<UIRaidOfficeSlotListElem, RaidOfficeSlotData>)
};

/// The company's own page: who is out, and what that has earned.
class RaidOfficeViewContextSlot : public ViewContextEx<RaidOfficeView, RaidOfficeViewParam> {
    COMPONENT(RaidOfficeViewContextSlot, ViewContextEx<RaidOfficeView, RaidOfficeViewParam>)
public:
    void OnGetReward();
    void OnSelectedRaidOfficeSlotListElem(UIRaidOfficeSlotListElem& elem);

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    void RequestEnterRaidOffice();
    void RefreshAll();
    void RefreshInfo();
    void WaitForPay();
    void Lend(int32_t slotId, const String& actorId);

    Ref<UILabel> labelHunterLevel, labelHunterExp, labelAssignedCount, labelResetTime, labelGold;
    Ref<UIProgressBar> barHunterExp;
    Ptr<UISwitcherByBool> switcherCanGetReward;
    Ref<UIRaidOfficeSlotList> officeSlotList;
    Ref<UINpcSpeech> npcSpeech;
};

}  // namespace game
