#pragma once

#include "engine/ui/UIPanel.h"
#include "screens/hero/RozoSupports.h"

namespace game {

/// What a cheer does, before Kew begins.
class UIRozoSupportDetailPopup : public UIPopupBase {
    COMPONENT(UIRozoSupportDetailPopup, UIPopupBase)
public:
    /// Yes: she cheers now.
    static void Show(const RozoSupportData& support, UIPopupCallback callback);
    void OnUse();

private:
    void ShowWhyNot();

    Ref<UIRozoSupportInfo> infoSupport;
    Ref<UILabel> labelWhyNot;
    Ptr<UISwitcherByBool> switcherCanUse;
};

/// She has begun. It leaves by itself.
class UIRozoSupportStartPopup : public UIPopupBase {
    COMPONENT(UIRozoSupportStartPopup, UIPopupBase)
public:
    static void Show(int32_t supportType, UIPopupCallback callback);

private:
    void PlayAnim();

    Ref<UIRozoSupportInfo> infoSupport;
    Ref<UIPanel> alphaPanel;
    float duration = 1.2f;
};

/// What the last cheer has brought, gift by gift.
class UIRozoSupportRewardHistoryPopup : public UIPopupBase {
    COMPONENT(UIRozoSupportRewardHistoryPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
    /// A line for each gift that its rows know.
    static String BuildHistory(const RozoSupportData& support, const List<Ptr<RozoSupportRewardHistorySchema>>& histories);

private:
    Ref<UIRozoSupportInfo> infoSupport;
    Ref<UILabel> labelHistory;
    Ptr<UISwitcherByBool> switcherHasNoSupport;
};

}  // namespace game
