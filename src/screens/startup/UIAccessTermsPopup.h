#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIScrollView;
}  // namespace engine

namespace game {

/// The terms of service and the privacy policy. Before the first game in a region the player has to tick both; until then no way of
/// closing leads past it. Later it opens for reading.
class UIAccessTermsPopup : public UIPopupBase {
    COMPONENT(UIAccessTermsPopup, UIPopupBase)
public:
    /// For reading it always opens; else only when the player hasn't agreed yet. `callback` runs once, when it is closed.
    static void Show(bool readOnly, Func<void()> callback);

    void OnToggleTerms();
    void OnTogglePrivacy();
    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override { answer(readOnly || granted); }

private:
    void Init(bool readOnly, const String& region);
    void SetTerms(const String& terms, const String& privacy);
    struct Consent {
        bool isGiven = false;
        double touched = -1;  // when
    };
    void Toggle(Consent& consent, const Ptr<UISwitcherByBool>& switcher);
    void CheckAndClose();

    Ref<UILabel> labelAccessTerms, labelPrivacy;
    Ref<UIScrollView> scrollAccessTerms, scrollPrivacy;
    Ptr<UISwitcherByBool> switcherByViewMode;  // true: for reading only
    Ptr<UISwitcherByBool> switcherByTerms, switcherByPrivacy;

    String region;
    bool readOnly = false, downloaded = false, granted = false;
    Consent terms, privacy;
};

}  // namespace game
