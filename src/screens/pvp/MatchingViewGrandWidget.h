#pragma once

#include "screens/parts/team/SquadViewParam.h"
#include "screens/pvp/MatchingBoard.h"

namespace game {

class UIFlagPvpEntryInfo;
class UIFlagPvpGrandSquadList;
class UIMatchingTactics;

/// The rounds of a battle on the Great Stage, one below the other: who leads there, who comes along and how strong they are. Neighbouring
/// squads of one's own can change places; the server hears of it at once.
class MatchingViewGrandWidget : public Component {
    COMPONENT(MatchingViewGrandWidget, Component)
public:
    /// Asks for the background's places, so it has to be there.
    void OnEnter(const FlagPvpBattle::Side& rival);
    void OnExit();

    void SwapSquad1Between2() { SwapSquads(SquadSchema::FlagPvpGrandSquad1Idx, SquadSchema::FlagPvpGrandSquad2Idx); }
    void SwapSquad2Between3() { SwapSquads(SquadSchema::FlagPvpGrandSquad2Idx, SquadSchema::FlagPvpGrandSquad3Idx); }
    void CompareTactics();
    bool IsShowingTactics() const;

protected:
    void OnDestroy() override { OnExit(); }

private:
    /// All of one for all of the other. Both are as before when the server says no.
    void SwapSquads(int32_t squadIdxA, int32_t squadIdxB);
    void ShowSquads();
    static void ShowLeaders(MatchingBoard& board);

    Ref<UIFlagPvpEntryInfo> myInfo, opponentInfo;
    Ref<UIFlagPvpGrandSquadList> listMySquad, listOppSquad;
    Ref<UIMatchingTactics> tactics;

    MatchingBoard ours, theirs;
    std::unique_ptr<SquadViewParam> changes;  // what the server has of the player's squads. Null: nobody is shown
    SquadEditor editor;
};

}  // namespace game
