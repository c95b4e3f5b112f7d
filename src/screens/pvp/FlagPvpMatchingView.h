#pragma once

#include "screens/parts/pvp/FlagPvpViewParam.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

class MatchingViewGrandWidget;
class MatchingViewNormalWidget;
class UISquadTabs;

/// Before a league battle: both sides from above, and a last chance to change one's own.
///
/// On the Round Stage one squad of three goes up, and everybody stands on his cell. On the Great Stage all three do, one after the other.
class FlagPvpMatchingView : public ViewBaseEx<FlagPvpMatchingViewParam> {
    COMPONENT(FlagPvpMatchingView, ViewBaseEx<FlagPvpMatchingViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;

    // ---- the buttons ----
    void DoBattle();
    void MoveToSquadView();
    void MoveToHeroView();
    void CompareTactics();
    void OnChangeAtkSquad(int32_t squadIdx);
    void OnSelectInvalidAtkSquad(int32_t squadIdx);
    void OnChangeShowFirstTargetInfoMode();
    void ShowFirstTargetInfo();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Begin();
    bool IsGrand() const { return Param()->type == FlagPvpType::Grand; }
    void ShowMode();

    Ref<MatchingViewNormalWidget> widget;
    Ref<MatchingViewGrandWidget> grandWidget;
    Ref<UISquadTabs> tabAtkSquad;
    Ref<GameObject> effectRoot;
    Ptr<UISwitcherByBool> switcherIsGrand, switcherCanFight;
    Ptr<UISwitcherByInt> switcherByFirstTargetInfoMode;
    bool hasBegun = false;
};

}  // namespace game
