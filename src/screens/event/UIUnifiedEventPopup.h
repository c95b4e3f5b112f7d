#pragma once

#include "screens/event/UnifiedEvents.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

class UIUnifiedEventPopup;

/// A notice at the side of the wall: a cut of the event's picture, and its name.
class UIUnifiedEventListElem : public UIInfo<UIUnifiedEventInfoSource> {
    COMPONENT(UIUnifiedEventListElem, UIInfo<UIUnifiedEventInfoSource>)
public:
    /// Something may have been earned, or taken.
    void ShowGift();

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
    Ref<UITexture> texImage;
    Ref<UIUnifiedEventContextNotifier> unifiedEventNotifier;  // also lit while nobody has read the notice
    Ptr<UISwitcherByBool> switcherHasGift;
};
class UIUnifiedEventList : public UIList<UIUnifiedEventListElem, UIUnifiedEventInfoSource> {
    COMPONENT(UIUnifiedEventList, UIList<UIUnifiedEventListElem, UIUnifiedEventInfoSource>)
};

/// The page of one event. The picture, the words and the time that is left are the same for all kinds and stand here; a page is what hangs
/// below them.
class UIUnifiedEventPopupContext : public Component {
    COMPONENT(UIUnifiedEventPopupContext, Component)
public:
    const Ptr<UIUnifiedEventInfoSource>& Source() const { return source; }

    void Init(UIUnifiedEventPopup& popup, const Ptr<UIUnifiedEventInfoSource>& source);
    /// Another page comes, or the popup closes.
    virtual void Cleanup();
    /// Whoever comes back to that screen comes back to this page.
    void ComeBackHereWith(ViewParam& screen) const;
    /// A letter was opened, or something bought, over the page.
    virtual void OnAccountChanged() {}

protected:
    /// Each time the tab is chosen.
    virtual void OnInit() {}
    /// The event ended while the player looks at it.
    virtual void OnOver() {}

    int32_t SubType() const { return source->subType; }
    void ShowGiftsTaken(int32_t taken, int32_t all);
    /// Before the page leads to another screen: who comes back to the camp comes back to it.
    void ComeBackHere() const;

private:
    void CountDown();

    Ref<UIUnifiedEventPopup> popup;
    Ptr<UIUnifiedEventInfoSource> source;
    Ref<UITexture> texImage;
    Ref<UILabel> labelName, labelDesc, labelRewardNum, labelExpireTimeout;
    Ref<GameObject> rootExpireTimeout;  // with its sign; hidden where nobody knows the end
};

/// The festival's wall: whatever runs for a time, each with its own page.
class UIUnifiedEventPopup : public UIPopupBase {
    COMPONENT(UIUnifiedEventPopup, UIPopupBase)
public:
    /// `target`: the event that is shown first; null: the first tab.
    static UIUnifiedEventPopup* Show(const Ptr<UIUnifiedEventInfoSource>& target, UIPopupCallback callback);
    /// Opens by itself when something can be taken, or an event has begun that isn't among the old ones. `callback` hears when nothing is
    /// open any more.
    static void CheckAndShow(const UnifiedEvents& oldSources, Func<void()> callback);

    void OnEventElemSelected(UIUnifiedEventListElem& elem);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    void Init(const Ptr<UIUnifiedEventInfoSource>& target);
    void Hang(const UnifiedEvents& events, const Ptr<UIUnifiedEventInfoSource>& target);
    void ChangeNotices();
    void ChangeContext(const Ptr<UIUnifiedEventInfoSource>& source);
    UIUnifiedEventPopupContext* PageOf(const Ptr<UIUnifiedEventInfoSource>& source);

    Ref<UIUnifiedEventList> listEvent;
    Ref<GameObject> contextRoot, rootNothing;
    List<Ref<UIUnifiedEventPopupContext>> _loadedContexts;
    Ref<UIUnifiedEventPopupContext> _curContext;
};

}  // namespace game
