#pragma once

#include "battle/rules/league/FirstTargets.h"
#include "screens/parts/flow/PauseAfterDeeds.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/pvp/MatchingBoard.h"

namespace engine {
class UILabel;
struct UITouch;
}  // namespace engine

namespace game {

class SquadTacticsBalloonWidget;
class UIAimLines;
class UIFlagPvpEntryInfo;
class UIFollowTarget;
class UIMatchingTactics;
class UITargetTacticsList;
class UITargetTacticsListElem;

/// Two line-ups on the boards that they will fight on: who stands where, and for whom everybody will go first.
///
/// The player may carry his own heroes to other cells and give them other orders. The lines follow at once, the server hears of it in each
/// pause, and when he goes on.
class MatchingViewNormalWidget : public Component {
    COMPONENT(MatchingViewNormalWidget, Component)
public:
    /// Whose lines are drawn. Stored on the device, so the numbers stay.
    enum FirstTargetMode : int32_t { Nobodys, Everybodys, Ours, Theirs };

    /// The player's squad on the left. Asks for the background's places, so it has to be there.
    void OnEnter(int32_t mySquadIdx, const FlagPvpBattle::Side& rival);
    /// Two others, whom nobody moves.
    void OnEnter(const FlagPvpBattle::Side& left, const FlagPvpBattle::Side& right);
    void OnExit();

    void SetMySquad(int32_t squadIdx);
    void SetShowFirstTargetInfoMode(int32_t mode);
    static int32_t ShowFirstTargetInfo();

    /// Tells the server what has changed. `done` comes in any case.
    void ApplyModifiedMySquad(Func<void()> done);

    // ---- both line-ups as lists, with everybody's orders ----
    void CompareTactics();
    bool IsShowingTactics() const;

    void OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element);

protected:
    void OnUpdate() override;
    void OnDestroy() override { OnExit(); }

private:
    void Begin();
    void ShowSide(MatchingBoard& side);
    bool HasReserves() const;
    void Rearrange();
    void ShowLines();
    void ShowBalloons();
    void Crown(const Ref<UIFollowTarget>& crown, const MatchingBoard& side) const;
    void Select(const String& actorId);
    void OnTouched(const UITouch& touch);
    void OnCarried(const UITouch& touch);
    void OnReleased(const UITouch& touch);

    Ref<UIFlagPvpEntryInfo> myInfo, opponentInfo;
    Ref<UIMatchingTactics> tactics;
    Ref<GameObject> rootTargetTactics;
    Ref<UILabel> labelSelectedActor;
    Ref<UITargetTacticsList> listTargetTactics;
    Ref<UIAimLines> aimLines;
    Ref<UIFollowTarget> crown, rivalsCrown;  // over whoever leads

    MatchingBoard mine, theirs;
    std::unique_ptr<SquadViewParam> changes;  // what the server has of the player's squads. Null: both sides are others'
    SquadEditor editor;
    PauseAfterDeeds pause;
    FirstTargets targets;
    std::vector<Ref<SquadTacticsBalloonWidget>> balloons;
    String selected = Empty;
    bool isEntered = false, isTouchedAgain = false;  // the latter: whoever was selected already
};

}  // namespace game
