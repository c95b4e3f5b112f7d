#pragma once

#include "battle/rules/league/FlagPvpBattle.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
}

namespace game {

class UIActorList;
class UIActorListElem;

/// Both line-ups as lists, with everybody's orders. Lies over the board while it is open.
class UIMatchingTactics : public Component {
    COMPONENT(UIMatchingTactics, Component)
public:
    /// Each side with a squad for every round. `hasReserves`: who comes in later can be read, too.
    void Open(const FlagPvpBattle::Side& ours, const FlagPvpBattle::Side& theirs, bool hasReserves);
    void Close();
    /// Others of ours go, or in another order, while the lists are open.
    void ChangeOurs(const List<Ptr<SquadSchema>>& squads);
    bool IsOpen() const { return isOpen; }

    void OnChangeTacticsSquad(int32_t round);
    void OnChangeTacticsMode(const String& mode);  // Main, BreakInto
    /// Others' heroes keep their secrets, but not those of a tournament's game.
    void ShowActorDetailPopup(UIActorListElem& element);
    bool showsEverybody = false;

private:
    void Refresh();
    void ShowSide(const Ref<UIActorList>& list, const Ref<UILabel>& power, const FlagPvpBattle::Side& side) const;

    Ref<UIActorList> listMyTacticsActor, listOppTacticsActor;
    Ref<UILabel> labelMyTeam, labelOppTeam, labelMyBattlePower, labelOppBattlePower;
    Ref<UITabInt> tabTacticsSquad;
    Ref<UITabString> tabTacticsMode;

    FlagPvpBattle::Side ours, theirs;
    int32_t round = 0;
    bool isReserve = false, isOpen = false;
};

}  // namespace game
