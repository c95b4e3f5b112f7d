#pragma once

#include "data/PvpRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

struct FlagPvpStatSchema;
class UIGridTable;

/// What each hero has done in a league, one line for each. A touch on a column's head sorts by it.
class UIFlagPvpStatPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpStatPopup, UIPopupBase)
public:
    static void Show(FlagPvpType type);

private:
    void Invalidate(const FlagPvpStatSchema& stat);

    Ref<UIGridTable> gridTable;
    int32_t fixedColumnWidth = 150, columnWidth = 108;
    Ptr<UISwitcherByBool> switcherHasInited, switcherHasData;
};

}  // namespace game
