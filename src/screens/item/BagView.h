#pragma once

#include "screens/parts/item/BagViewParam.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UINpcSpeech;

/// Everything that the company owns, a tab for each kind of thing.
class BagView : public ViewBaseEx<BagViewParam> {
    COMPONENT(BagView, ViewBaseEx<BagViewParam>)
public:
    void ChangeMode(const String& mode);
    void SetUiVisible(bool visible);
    void OnClickModel();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void CheckWhenBack(Func<void(bool)> callback) override;
    String GetTargetViewContextName() const override { return tabMenu ? tabMenu->Source() : String(Empty); }

private:
    Ref<UITabString> tabMenu;
    Ref<UINpcSpeech> npcSpeech;
    Ptr<UISwitcherByBool> switcherVisibleUi;
};

/// One tab of the bag.
class BagViewContext : public ViewContextEx<BagView, BagViewParam> {
    COMPONENT(BagViewContext, ViewContextEx<BagView, BagViewParam>)
public:
    virtual void ChangeFilter(const String&) {}
    virtual void OnSelectedItem(UIItemListElem&) {}
    virtual void OnUnselectedItem(UIItemListElem&) {}
    void ExtendBagSize();
    void RefreshBagSize();
    /// Mail that is opened over the bag brings things, and so do events.
    virtual void OnAccountChanged() { RefreshBagSize(); }
    /// A way has led here while the tab was open: what it led to is chosen.
    virtual void ShowWanted() {}
    /// False: nothing has been begun here that one goes back from.
    virtual bool GoBack() { return false; }

protected:
    void OnStartup() override;
    void OnCleanup() override { beforeCleanup = {}; }
    /// Before another screen covers the bag: remembers in its parameter what was open.
    virtual void Remember() {}
    /// Whoever looks into another tab finds chosen here what he had chosen.
    void KeepChoice();
    void ChooseAgain();
    /// After `renew` the thing with that id is chosen; once it is gone, what lies in its place now: whoever sells one after the other goes
    /// on. A thing that neither list has leaves the choice as it is.
    void ChooseOrNext(String id, const Func<void()>& renew);
    int32_t BagId() const;

    Ref<UITabString> tabFilter;
    Ref<UIItemList> listItem;
    Ref<UILabel> labelBagSize;
    Ptr<UISwitcherByBool> switcherHasFilterItem, switcherIsInfinityBagSize, switcherCanExtend;
    Ptr<UISwitcherByBool> switcherIsFromElsewhere;  // what the chip lists, than the tab's other things

private:
    Subscription beforeCleanup;
    Ptr<ItemSchema> _chosen;  // when he left for another tab
};

}  // namespace game
