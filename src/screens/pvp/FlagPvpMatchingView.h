#pragma once

#include "arena/FlagPvpViewParam.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

class MatchingViewNormalWidget;
class UISquadTabs;

/// Before a league battle: both line-ups from above, and a last chance to move somebody.
///
/// On the Round Stage the tabs are one's squads, of which one goes up. On the Great Stage they are the rounds, and neighbours can change
/// places.
class FlagPvpMatchingView : public ViewBaseEx<FlagPvpMatchingViewParam> {
    COMPONENT(FlagPvpMatchingView, ViewBaseEx<FlagPvpMatchingViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::FlagPvpMatchingView; }
    void CheckWhenBack(Func<void(bool)> callback) override;

    // ---- the buttons ----
    void DoBattle();
    void MoveToSquadView();
    void CompareTactics();
    void OnChangeAtkSquad(int32_t squadIdx);
    void OnSelectInvalidAtkSquad(int32_t squadIdx);
    void OnChangeShowFirstTargetInfoMode();
    void SwapSquad1Between2();
    void SwapSquad2Between3();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Begin();
    bool IsGrand() const { return Param()->type == FlagPvpType::Grand; }
    /// Whom one's squad meets.
    Ptr<SquadSchema> RivalsSquad(int32_t mySquadIdx) const;
    void ShowMode();

    Ref<MatchingViewNormalWidget> widget;
    Ref<UISquadTabs> tabAtkSquad;
    Ptr<UISwitcherByBool> switcherIsGrand, switcherIsShowingTactics;
    Ptr<UISwitcherByInt> switcherByFirstTargetInfoMode;
    bool hasBegun = false;
};

}  // namespace game
