/*
 * Declares a ranking popup, which gives the shared mini-game ranking its own request and score
 * text, and a rule popup that needs no data of its own.
 */
#pragma once

#include "screens/minigame/UIMiniGameRankingListPopup.h"

namespace game {

/// Who has held a manor best.
class UIManorDefenseRankingListPopup : public UIMiniGameRankingListPopup {
    COMPONENT(UIManorDefenseRankingListPopup, UIMiniGameRankingListPopup)
public:
    static void Show(int32_t manorType);

protected:
    void Ask(bool isTop, int32_t page, Answer answer) override;
    String ScoreOf(const RankDataSchema& rank) const override;

private:
    // Show replaces this starting value before Init runs.
    int32_t _manorType = 1;
};

class UIManorDefenseRulePopup : public UIPopupBase {
    COMPONENT(UIManorDefenseRulePopup, UIPopupBase)
public:
    static void Show() { UIPopupBase::Show<UIManorDefenseRulePopup>("Ui/Popup/ManorDefense/ManorDefenseRulePopup"); }
};

}  // namespace game
