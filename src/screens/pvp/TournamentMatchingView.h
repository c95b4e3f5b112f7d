#pragma once

#include "battle/rules/league/FlagPvpBattle.h"
#include "data/TournamentRecords.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

class MatchingViewNormalWidget;

struct TournamentMatchingViewParam : ViewParam {
    Ptr<TournamentMatchSchema> matchSchema;
    FlagPvpBattle::Side a, b;  // as they were when they signed up
};

/// A game of the tournament before one watches it again: who stood where.
class TournamentMatchingView : public ViewBaseEx<TournamentMatchingViewParam> {
    COMPONENT(TournamentMatchingView, ViewBaseEx<TournamentMatchingViewParam>)
public:
    void Replay();
    void CompareTactics();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void CheckWhenBack(Func<void(bool)> callback) override;

private:
    Ref<MatchingViewNormalWidget> widget;
    Ref<UILabel> labelTeamNameA, labelTeamNameB;
    Ref<GameObject> rootNames;  // both tables of tactics have them as headings
    Ptr<UISwitcherByBool> switcherIsDecided;
};

}  // namespace game
