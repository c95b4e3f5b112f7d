#pragma once

#include "battle/rules/league/FlagPvpBattle.h"
#include "screens/team/SquadFigures.h"
#include "screens/team/SquadGrid.h"

namespace game {

/// Half of the floor on which two squads are shown before they meet: who stands there, and on which cells.
struct MatchingBoard {
    FlagPvpBattle::Side who;
    Ptr<SquadSchema> squad;
    SquadFigures figures;
    SquadGrid grid;

    /// On the left, and opposite. Asks for the background's places, so it has to be there.
    static MatchingBoard Ours(const FlagPvpBattle::Side& who, const Ptr<SquadSchema>& squad);
    static MatchingBoard Theirs(const FlagPvpBattle::Side& who, const Ptr<SquadSchema>& squad);

    void ShowFigures();
    void Arrange() const {
        if (squad) grid.Arrange(*squad, figures);
    }
};

}  // namespace game
