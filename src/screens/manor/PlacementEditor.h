#pragma once

#include "battle/rules/manor/PlacedActor.h"
#include "battle/show/camera/CameraConfig.h"
#include "battle/show/camera/ICameraStrategy.h"
#include "screens/parts/flow/PauseAfterDeeds.h"

namespace engine {
class UIScrollView;
struct UITouch;
}  // namespace engine

namespace game {

class LayoutCameraStrategy;
class ViewBase;

/// Moves about by a finger what stands on the squares of a stage: for screens that plan a manor or a fort.
///
/// Whoever is in hand holds no squares. Put down where he can't stand, he goes back to where he was, or away.
class PlacementEditor {
public:
    virtual ~PlacementEditor() = default;

protected:
    // ---- what the screen says ----
    virtual StageGrid* Ground() const = 0;  // whose squares are planned now; null: none
    /// A finger went down on something of the screen: whether it is the card of somebody who may be dragged out of the list.
    virtual bool TakeCard(const GameObject& touched) = 0;
    /// He is over the ground. Null: he can't come.
    virtual PlacedActor* BringOut(Vec3 at) = 0;
    /// He was touched where he stands. False: he isn't to be moved now.
    virtual bool CanHold(PlacedActor&) { return true; }
    /// He stands there now, or was turned there.
    virtual void Keep(PlacedActor& placed) = 0;
    /// Where he was before. False: he is new, or doesn't go back, and so he goes away.
    virtual bool PutBack(PlacedActor&) { return false; }
    virtual void Gone() {}
    /// Whoever is in hand is another, or is being moved: what belongs to him follows.
    virtual void ShowHand() = 0;
    /// The squares themselves. Those under him in hand show by themselves whether he may stand there.
    virtual void ShowGround() = 0;

    struct Ways {
        CameraType camera;
        CameraLayoutId area;
        bool liftsAtOnce = false;  // whoever is touched may be moved without being chosen first
        bool pansGround = false;   // with a finger beside everybody
    };
    void Begin(ViewBase& screen, const Ways& ways);
    void End(ViewBase& screen);
    /// What can't be kept may be left behind: whether the player goes all the same.
    static void AskToLeave(const char* why, const Func<void(bool)>& callback);
    /// The server doesn't take it. Once it has said so twice, the player may go without: nobody is locked in.
    void LeaveRefused(const char* why, const Func<void(bool)>& callback);

    PlacedActor* Held() const { return _held.Get(); }
    bool IsMoving() const { return _finger != NoFinger; }
    LayoutCameraStrategy* Camera() const;
    void Hold(PlacedActor& one);
    void EndEdit();
    void TurnHeld();
    void TakeHeldAway();
    void ShowSquares();
    void WasChanged() { _pause.BeginAnew(); }  // by something else than a finger on the ground
    bool IsToBeKept(float delta) { return !IsMoving() && _pause.IsOver(delta); }
    void IsBeingKept() { _pause.End(); }

private:
    void OnTouched(const UITouch& touch);
    void OnDragged(const UITouch& touch);
    void OnReleased(const UITouch& touch);
    PlacedActor* Under(Vec2 position) const;
    void Move(Vec2 position);
    bool PutDown();

    static constexpr int NoFinger = -999;
    Ways _ways{};
    Ref<PlacedActor> _held;
    bool _hasCard = false;     // of somebody who is still to be dragged out of the list
    Ref<UIScrollView> _strip;  // where it lies. It moves with the finger until he is out
    bool _wasMoved = false;
    int _finger = NoFinger;
    Vec2 _fingerAt;
    int _refusals = 0;  // of the server, in a row
    PauseAfterDeeds _pause;
};

}  // namespace game
