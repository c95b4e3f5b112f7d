#pragma once

#include "data/PvpRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
}

namespace game {

struct FlagPvpStatSchema;
class UIGridTable;

/// What each hero has done in a league, one line for each. A touch on a column's head sorts by it.
class UIFlagPvpStatPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpStatPopup, UIPopupBase)
public:
    static void Show(FlagPvpType type);
    void ShowStat(const FlagPvpStatSchema* stat);  // null: there are none
    void ShowFilter();

private:
    void Invalidate(const FlagPvpStatSchema& stat);

    Ref<UIGridTable> gridTable;
    int32_t fixedColumnWidth = 150, columnWidth = 108;
    Ptr<UISwitcherByBool> switcherHasInited, switcherHasData;
};

/// By which column a table is sorted, and which way. Whoever shows the table hears of every choice at once.
class UIFlagPvpStatFilterPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpStatFilterPopup, UIPopupBase)
public:
    using SortCallback = Func<void(int32_t column, bool isDescending)>;
    static void Show(int32_t column, bool isDescending, SortCallback callback);
    void OnSort(int32_t column);
    void OnResetSort();
    void OnToggleDescending();
    void SortAscending();
    void SortDescending();

private:
    void ShowOrder();
    void Tell() const {
        if (sortCallback && tabSorts) sortCallback(tabSorts->Source(), isDescending);
    }

    Ref<UITabInt> tabSorts;
    Ptr<UISwitcherByBool> switcherIsDescending;
    Ref<GameObject> sortAscending, sortDescending;
    List<Ref<UILabel>> labelsDescending, labelsAscending;
    SortCallback sortCallback;
    bool isDescending = true;
};

}  // namespace game
