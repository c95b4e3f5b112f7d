#pragma once

#include "battle/rules/league/FirstTargets.h"
#include "battle/rules/league/FlagPvpBattle.h"
#include "screens/team/SquadEditor.h"
#include "screens/team/SquadFigures.h"
#include "screens/team/SquadGrid.h"
#include "screens/team/SquadViewParam.h"

namespace engine {
class UILabel;
struct UITouch;
}  // namespace engine

namespace game {

class SquadTacticsBalloonWidget;
class UIActorList;
class UIAimLines;
class UIFlagPvpEntryInfo;
class UIFollowTarget;
class UITargetTacticsList;
class UITargetTacticsListElem;

/// Two line-ups on the boards that they will fight on: who stands where, and for whom everybody will go first.
///
/// The player may carry his own heroes to other cells and give them other orders. The lines follow at once, the server hears of it when he
/// goes on.
class MatchingViewNormalWidget : public Component {
    COMPONENT(MatchingViewNormalWidget, Component)
public:
    /// Whose lines are drawn. Stored on the device, so the numbers stay.
    enum FirstTargetMode : int32_t { Nobodys, Everybodys, Ours, Theirs };

    /// The player's squad on the left. Asks for the background's places, so it has to be there.
    void OnEnter(int32_t mySquadIdx, const FlagPvpBattle::Side& rival, const Ptr<SquadSchema>& theirSquad);
    /// Two others, whom nobody moves.
    void OnEnter(const FlagPvpBattle::Side& left, const FlagPvpBattle::Side& right);
    void OnExit();

    void SetMySquad(int32_t squadIdx);
    void SetOppSquad(const Ptr<SquadSchema>& squad);
    void SetShowFirstTargetInfoMode(int32_t mode);
    static int32_t ShowFirstTargetInfo();

    /// All of one squad for all of the other. Both are as before when the server says no.
    void SwapSquads(int32_t squadIdxA, int32_t squadIdxB);
    /// Tells the server what has changed. `done` comes in any case.
    void ApplyModifiedMySquad(Func<void()> done);

    // ---- both line-ups as lists, with everybody's orders ----
    void CompareTactics();
    bool IsShowingTactics() const { return isComparing; }

    void OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element);

protected:
    void OnDestroy() override { OnExit(); }

private:
    struct Side {
        FlagPvpBattle::Side who;
        Ptr<SquadSchema> squad;
        SquadFigures figures;
        SquadGrid grid;
    };
    void Begin();
    void ShowSide(Side& side);
    void ShowTactics(const Ref<UIActorList>& list, const Side& side) const;
    void Rearrange();
    void ShowLines();
    void ShowBalloons();
    void Select(const String& actorId);
    void OnTouched(const UITouch& touch);
    void OnCarried(const UITouch& touch);

    Ref<UIFlagPvpEntryInfo> myInfo, opponentInfo;
    Ref<UIActorList> listMyTacticsActor, listOppTacticsActor;
    Ref<GameObject> rootTactics, rootTargetTactics;
    Ref<UILabel> labelSelectedActor;
    Ref<UITargetTacticsList> listTargetTactics;
    Ref<UIAimLines> aimLines;
    Ref<UIFollowTarget> crown;  // over whoever leads

    Side mine, theirs;
    std::unique_ptr<SquadViewParam> changes;  // what the server has of the player's squads. Null: both sides are others'
    SquadEditor editor;
    FirstTargets targets;
    std::vector<Ref<SquadTacticsBalloonWidget>> balloons;
    String selected = Empty;
    bool isComparing = false, isEntered = false;
};

}  // namespace game
