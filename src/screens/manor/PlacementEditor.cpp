/*
 * Turns the presses, drags and releases of a single finger into moves of an actor over the squares
 * of a stage, or into pans of the camera. A press chooses or lifts somebody, a drag snaps him
 * along the grid, and the release or EndEdit puts him down; the screen's overrides decide who may
 * come out, be held, be kept or go back. At most one actor is in hand (_held) and one finger is
 * followed (_finger). Begin hooks up the touches, and End has to get the same screen to unhook
 * them.
 */
#include "screens/manor/PlacementEditor.h"

#include <utility>

#include "battle/rules/actor/ActorManager.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/LayoutCameraStrategy.h"
#include "battle/show/camera/PickingHelper.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "data/tables/ColorTable.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"

namespace game {
namespace {

// Width and height fill the two places in the path: a footprint of 2 by 1 asks for a name ending
// in 2x1. When no effect is spawned, nothing is shown.
void PlayEffect(const PlacedActor& placed, const char* path) {
    const Footprint print = placed.Print();
    if (PoolingEffect* effect = EffectLoader::SpawnPoolingEffectByPath(Format(path, print.width, print.height)))
        effect->Object().SetPosition(placed.Position());
}

}  // namespace

// ---- coming and going ----

void PlacementEditor::Begin(ViewBase& screen, const Ways& ways) {
    // Whatever an earlier visit left is reset before the touches are hooked up, so no old finger,
    // card or count of refusals reaches the new one.
    _ways = ways;
    _held = nullptr;
    _hasCard = _wasMoved = false;
    _finger = NoFinger;
    _refusals = 0;
    _pause.End();
    if (CameraController* camera = CameraController::Instance()) {
        camera->ChangeType(ways.camera);
        camera->SetCameraDistanceMode(CameraDistanceModeType::Default);
        CameraArea::ActivateCameraAreaLayout(ways.area, false);
        if (CameraArea* area = CameraArea::FindCameraAreaByLayoutId(ways.area)) CameraArea::OnEnteredToCameraArea(*area);
    }
    UISystem& touches = screen.GetWorld().Service<UISystem>();
    // The screen is the key by which End removes these handlers. They capture the editor itself,
    // so it must live until then.
    touches.AnyPressed.Add(&screen, [this](const UITouch& touch) { OnTouched(touch); });
    touches.AnyDragged.Add(&screen, [this](const UITouch& touch) { OnDragged(touch); });
    touches.AnyReleased.Add(&screen, [this](const UITouch& touch) { OnReleased(touch); });
}
void PlacementEditor::End(ViewBase& screen) {
    UISystem& touches = screen.GetWorld().Service<UISystem>();
    for (auto* event : {&touches.AnyPressed, &touches.AnyDragged, &touches.AnyReleased}) event->RemoveAllOf(&screen);
}
void PlacementEditor::AskToLeave(const char* why, const Func<void(bool)>& callback) {
    UIMessagePopup::Show(Empty, Localizer::LT(why), Localizer::LT("ui.squad.leave"), UIMessagePopup::OwnNo,
                         [callback](UIPopupResult result) { callback(result == UIPopupResult::Yes); });
}
void PlacementEditor::LeaveRefused(const char* why, const Func<void(bool)>& callback) {
    // The first refusal answers false at once and the player stays; from the second on he is
    // asked. Begin sets the count back to 0.
    ++_refusals >= 2 ? AskToLeave(why, callback) : callback(false);
}
LayoutCameraStrategy* PlacementEditor::Camera() const {
    const CameraController* camera = CameraController::Instance();
    return camera ? camera->GetCameraStrategy<LayoutCameraStrategy>(_ways.camera) : nullptr;
}

// ---- what is seen ----

void PlacementEditor::ShowSquares() {
    StageGrid* ground = Ground();
    if (!ground) return;
    // The marks of the last position go first, even with nobody in hand, or a dragged actor would
    // leave a trail. His own squares are marked after ShowGround, so that they come on top of the
    // ground's state.
    ground->Hide(StageGridCell::Required);
    ShowGround();
    if (!_held) return;
    const bool fits = !_held->IsInWrongPlace();
    StageGrid::Cells cells;
    ground->CollectCell(_held->Print(), cells);
    for (StageGridCell* cell : cells)
        cell->Show(StageGridCell::Required,
                   ColorTable::GetColor(fits ? ColorType::ManorDefense_OccupiableCell : ColorType::ManorDefense_NotOccupiableCell));
}

// ---- fingers ----

PlacedActor* PlacementEditor::Under(Vec2 position) const {
    // The model under the finger counts first, then whoever occupies the square there, so a touch
    // that misses a thin model but hits his squares still finds him. The static casts rely on this
    // filter.
    const auto isPlaced = [](const IActor& actor) { return dynamic_cast<const PlacedActor*>(&actor) != nullptr; };
    const auto picked = PickingHelper::ProcessPicking(position, isPlaced, true);
    if (picked && picked->actor) return static_cast<PlacedActor*>(picked->actor);
    const auto spot = Camera() ? Camera()->GroundUnder(position) : std::nullopt;
    const StageGridCell* cell = spot && Ground() ? Ground()->GetCell(*spot) : nullptr;
    if (!cell || cell->OccupiedId().empty()) return nullptr;
    return static_cast<PlacedActor*>(ActorManager::Instance().FindActorByFilter(
        [&](const IActor& actor) { return isPlaced(actor) && static_cast<const PlacedActor&>(actor).Id() == cell->OccupiedId(); }));
}

void PlacementEditor::OnTouched(const UITouch& touch) {
    // A second finger is ignored while one is followed, and so is any press while a popup is open.
    if (!UIPopupBase::Popups().empty() || _finger != NoFinger) return;
    _wasMoved = false;
    if (touch.pressed) {  // something of the screen: only cards can be dragged out of it
        // The finger is followed only if the screen accepts the card. Otherwise _finger stays
        // NoFinger and OnDragged lets the touch pass.
        _hasCard = TakeCard(touch.pressed->Object());
        if (_hasCard) _finger = touch.finger;
        const UIDragForwarder* card = touch.pressed->Object().Get<UIDragForwarder>();
        _strip = card ? card->ScrollView() : nullptr;
        return;
    }
    PlacedActor* one = Under(touch.position);
    if (one && one != _held.Get()) {
        // The former one is settled before CanHold is asked and before Hold overwrites _held. If
        // the new one is refused, nobody is in hand.
        EndEdit();
        if (!CanHold(*one)) return;
        UISoundTable::PlaySound(UISoundType::ClickListItem);
        Hold(*one);
        // Without liftsAtOnce this touch only chooses him: the finger isn't followed, and it takes
        // a second touch on him to lift him.
        if (!_ways.liftsAtOnce) return;
    }
    _finger = touch.finger;
    _fingerAt = touch.position;
    if (one) one->LeavePlace();  // he is lifted
    else EndEdit();
}
void PlacementEditor::OnDragged(const UITouch& touch) {
    if (touch.finger != _finger) return;
    // The old position is kept for Pan, which needs both ends of the step.
    const Vec2 before = std::exchange(_fingerAt, touch.position);
    if (_held || _hasCard) Move(touch.position);
    else if (LayoutCameraStrategy* camera = _ways.pansGround ? Camera() : nullptr) camera->Pan(before, touch.position);
}
void PlacementEditor::OnReleased(const UITouch& touch) {
    if (touch.finger != _finger) return;
    // The finger is forgotten before PutDown and ShowHand, so that IsMoving is already false for
    // them. If he can't stand here he stays in hand where he is, and EndEdit decides about him
    // later.
    _finger = NoFinger;
    _hasCard = false;
    if (_held) PutDown();
    ShowHand();
}

// ---- whoever is in hand ----

void PlacementEditor::Hold(PlacedActor& one) {
    _held = &one;
    one.ShowsSensor = true;
    ShowSquares();
    ShowHand();
}

void PlacementEditor::Move(Vec2 position) {
    const auto spot = Camera() ? Camera()->GroundUnder(position) : std::nullopt;
    StageGrid* ground = Ground();
    // While the finger is over no square nothing moves, so a card brings nobody out before the
    // finger reaches the grid.
    if (!spot || !ground || !ground->GetCell(*spot)) return;
    if (!_held) {
        PlacedActor* one = BringOut(*spot);
        if (!one) {
            // He can't come: with the finger forgotten, the rest of this drag is ignored instead
            // of asking again at each step.
            _finger = NoFinger;
            _hasCard = false;
            return;
        }
        if (_strip) _strip->Press(false);
        one->LeavePlace();
        Hold(*one);
    }
    const Vec3 at = ground->Snapped(_held->Print(*spot)).at;
    // Set before the distance is looked at, so a drag that ends on the same squares still counts
    // as a move for PutDown.
    _wasMoved = true;
    // His height is taken as 0 here. A step that snaps to the same spot changes no position and
    // redraws no squares.
    if (Length(at - _held->Position() * Vec3{1, 0, 1}) < 0.01f) return;
    _held->SetPosition(at);
    ShowSquares();
}

/// False: he can't stand there.
bool PlacementEditor::PutDown() {
    const bool fits = !_held->IsInWrongPlace();
    // The exchange makes sound and effect play once for each move: a mere tap is silent, and so is
    // EndEdit after a release.
    if (std::exchange(_wasMoved, false)) {
        _pause.BeginAnew();
        UISoundTable::PlaySound(fits ? UISoundType::ManorDefense_PlaceTowerSuccess : UISoundType::ManorDefense_PlaceTowerFail);
        PlayEffect(*_held, fits ? "Effect/Npc/Tower_Common/Effect_Tower_Common_PlaceSuccess_{0}x{1}"
                                : "Effect/Npc/Tower_Common/Effect_Tower_Common_PlaceFail_{0}x{1}");
    }
    if (!fits) return false;
    // Done without a move as well, since the touch that lifted him made him leave his place.
    _held->TakePlace();
    Keep(*_held);
    return true;
}

void PlacementEditor::EndEdit() {
    if (_held) {
        _held->ShowsSensor = false;
        // PutBack is asked only if he doesn't fit where he is. TakeHeldAway clears _held and
        // refreshes the view by itself, hence the early return.
        if (!PutDown() && !PutBack(*_held)) return TakeHeldAway();
    }
    _held = nullptr;
    ShowSquares();
    ShowHand();
}

void PlacementEditor::TurnHeld() {
    StageGrid* ground = Ground();
    if (!_held || !ground) return;
    // Turning can shift the footprint as well as its angle, so both are taken over below. A
    // refused turn leaves him as he was.
    const Footprint turned = ground->Turned(_held->Print(), Facing::GetNextAngle(_held->BaseAngle()));
    if (!ground->CanOccupy(turned, _held->Id())) return UIAlert::Refuse("code.manortowerlayoutview.3");
    _held->SetBaseAngle(turned.angle);
    _held->SetPosition(turned.at);
    _pause.BeginAnew();
    PutDown();
    ShowSquares();
}

void PlacementEditor::TakeHeldAway() {
    if (!_held) return;
    // He gives up his squares while he still exists, and _held is cleared before Gone, so that the
    // screen finds nobody in hand there.
    _held->LeavePlace();
    _held->DestroyActor(0);
    _held = nullptr;
    _pause.BeginAnew();
    Gone();
    ShowSquares();
    ShowHand();
}

}  // namespace game
