#pragma once

#include "content/CdnConfig.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// A region: its name, what time it is there, and how fast its server answers.
class UIServerListElem : public UIInfo<const CdnRegionConfig> {
    COMPONENT(UIServerListElem, UIInfo<const CdnRegionConfig>)
public:
    enum class ServerStatus { Good, Normal, Unknown };
    void SetStatus(ServerStatus status);
    void SetPing(const String& text);
    void SetAsBest();

protected:
    void OnRefresh() override;

private:
    Routine RefreshTimes();

    Ref<UILabel> labelNameOn, labelNameOff, labelTimezoneOn, labelTimezoneOff, labelPing;
    Ref<GameObject> best;
    Ptr<UISwitcherByString> switcherStatus;
    RoutineHandle clock;
};

class UIServerList : public UIList<UIServerListElem, const CdnRegionConfig> {
    COMPONENT(UIServerList, UIList<UIServerListElem, const CdnRegionConfig>)
};

/// The player's choice of a region, the nearest ones first. Measures them while it is open.
class UISelectServerPopup : public UIPopupBase {
    COMPONENT(UISelectServerPopup, UIPopupBase)
public:
    /// Null when the player has changed nothing.
    static void Show(const CdnRegionConfig* initial, bool cancelable, Func<void(const CdnRegionConfig*)> chosen);
    void OnSelectedServerListElem(UIServerListElem& element);
    /// Only Ok chooses, and only a region that was touched.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override { answer(result != UIPopupResult::Ok || selected); }

    /// Which of two regions is nearer to a player whose clock is so far ahead of UTC. Negative: the first.
    static int64_t Compare(const CdnRegionConfig& a, const CdnRegionConfig& b, int64_t offsetMs);

private:
    void Init(const CdnRegionConfig* initial, bool cancelable);
    Routine CheckLatencies();

    Ref<GameObject> btnClose;
    Ref<UIServerList> listServer;
    Ptr<UISwitcherByBool> switcherIsChosen;
    const CdnRegionConfig* selected = nullptr;
    Ptr<const CdnConfig> config;  // the regions lie in it
};

}  // namespace game
