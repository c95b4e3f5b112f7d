/*
 * Turns key events into touches, so that a key presses a button on the screen just as a finger
 * would. Hear takes the system's events and hands keys to Press and Release, which put a finger on
 * the button that ButtonOf and PlaceOf find, and lift it again. Leading keys only set bits in
 * ways; Steer reads these at every update and holds one finger of its own for them. OnUpdate also
 * drags the other held fingers along with the mouse. ReleaseAll lifts what is still down when the
 * component is switched off or the window loses focus.
 */
#include "battle/show/screen/KeyFingers.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "account/team/GameOptionManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/TouchManager.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "battle/show/screen/UIPlayerController.h"
#include "battle/show/screen/VirtualJoyStick.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/input/Buttons.h"
#include "engine/object/Members.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"
#include "ui/UIPopupBase.h"

namespace game {

MEMBERS(KeyFingers)

namespace {

using Kind = InputEvent::Kind;

// A key's finger gets this number plus the key's own value, so two held keys never share one.
constexpr int LeadingFinger = TouchManager::LeadingKeys;  // the others follow, one for each key

void Touch(Kind kind, int finger, Vec2 position) {
    InputEvent event;
    event.kind = kind;
    event.finger = finger;
    event.position = position;
    Application::Instance()->Handle(event);
}

UISystem& Ui() { return Application::Instance()->Ui(); }

/// Where something of the interface is seen.
std::optional<Vec2> PlaceOf(const GameObject* object) {
    // Without a camera, or for an object that is null or switched off, there is no place, and
    // callers then press nothing.
    const UICamera* camera = Ui().CameraOf(LayerUi);
    if (!camera || !object || !object->IsActive()) return {};
    Vec3 middle = object->Position();
    if (const UIWidget* widget = object->Get<UIWidget>()) {
        // The middle of a widget is halfway between two opposite corners; its position alone need
        // not lie there.
        Vec3 corners[4];
        widget->WorldCorners(corners);
        middle = (corners[0] + corners[2]) * 0.5f;
    }
    // The camera may fill only part of the window. With a place that starts at x 0.1 and is 0.8
    // wide, a share of 0.25 becomes 0.1 + 0.25 * 0.8 = 0.3 of the window.
    const Vec2 share = camera->FromWorld(middle);
    const Rect place = camera->Place();
    return Vec2{place.x + share.x * place.width, place.y + share.y * place.height};
}

/// What lies over it, as a question or the chat does, would get its touch.
bool IsFree(const GameObject& object, Vec2 place) {
    const UICollider* hit = Ui().Pick(place);
    // The collider that is hit may sit on a child of the object or on a parent of it; both count
    // as the object itself.
    return hit && (hit->Object().IsBelow(object) || object.IsBelow(hit->Object()));
}

Vec2 Mouse() {
    // The mouse is the touch with finger 0; while there is none, the place is zero.
    for (const UITouch& touch : Ui().Touches())
        if (touch.finger == 0) return touch.position;
    return {};
}

/// The bit of a key that leads: up, left, down, right.
int WayOf(Key key) {
    // The row gives the bit: up 1, left 2, down 4, right 8. Steer takes them apart in this same
    // order, so the rows can't be moved alone.
    constexpr Key Ways[][2] = {{Key::W, Key::Up}, {Key::A, Key::Left}, {Key::S, Key::Down}, {Key::D, Key::Right}};
    for (int i = 0; i < 4; ++i)
        if (key == Ways[i][0] || key == Ways[i][1]) return 1 << i;
    return 0;
}

/// What a key touches; null: nothing now.
const GameObject* ButtonOf(Key key) {
    const BattleView* view = BattleView::Instance();
    if (!view) return nullptr;
    if (key == Key::Space) return view->AttackButton();
    constexpr Key Skills[] = {Key::Q, Key::E, Key::R, Key::F};
    const UIPlayerController* buttons = UIPlayerController::Controller();
    for (size_t i = 0; i < std::size(Skills) && buttons; ++i)
        if (key == Skills[i] && i < buttons->Skills().size() && buttons->Skills()[i]) return &buttons->Skills()[i]->Object();
    // For a key below Num1 this wraps to a huge number, which is why the range of the key is
    // tested before it serves as an index. Num3 gives 2, the third of the list.
    const size_t hero = size_t(key) - size_t(Key::Num1);
    if (key >= Key::Num1 && key <= Key::Num5 && hero < view->HeroList().size() && view->HeroList()[hero])
        return view->HeroList()[hero]->FaceObject();
    return nullptr;
}

}  // namespace

void KeyFingers::OnEnable() {
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) { Hear(event); });
}
void KeyFingers::OnDisable() {
    Application::Instance()->SystemEvent.RemoveAllOf(this);
    ReleaseAll();
}

void KeyFingers::Hear(const InputEvent& event) {
    PlayerController& player = PlayerController::Instance();
    if (event.finger == SecondButton) {
        // Holds from the press of the button until its next event of another kind.
        player.ForceCancelSkill = event.kind == Kind::PointerDown;
        VirtualJoyStick* aim = VirtualJoyStick::GetJoyStick(VirtualJoyStick::JoyStickType::Skill);
        if (aim && player.ForceCancelSkill) aim->Cancel();
    } else if (event.kind == Kind::KeyDown && !Ui().focus) {
        Press(event.key);
    } else if (event.kind == Kind::KeyUp) {
        // Unlike a press, this is heard even while a text field has the focus: a key that went
        // down before would otherwise keep its finger on the screen.
        Release(event.key);
    } else if (event.kind == Kind::Unfocus || event.kind == Kind::Background) {
        // A key that is let go while another window has the focus may never report it here.
        ReleaseAll();
        player.ForceCancelSkill = false;
    } else if (event.kind == Kind::Wheel && player.IsActive() && !UIPopupBase::GetLastPopup() &&
               ModeLook::Current().CanChangeCameraDistance()) {
        if (std::abs(event.delta.y) <= std::abs(event.delta.x)) return;  // two fingers on a laptop also stroke sideways
        CameraController* camera = CameraController::Instance();
        const bool closer = event.delta.y > 0, isClose = camera && camera->Context().DistanceType() == CameraDistanceModeType::Close;
        // Toggles only if the wheel asks for the other distance: turning closer while it is
        // already close does nothing. A missing camera counts as not close.
        if (closer != isClose && BattleView::Instance()) BattleView::Instance()->ToggleCloseView();
    }
}

void KeyFingers::Press(Key key) {
    if (const int way = WayOf(key)) {
        ways |= way;
        return;
    }
    // Tab has no button, so it goes on below with null and ends at the empty place.
    if (key == Key::Tab && PlayerController::Instance().IsActive() && !UIPopupBase::GetLastPopup()) PlayerController::Instance().Assemble();
    const GameObject* button = ButtonOf(key);
    const std::optional<Vec2> place = PlaceOf(button);
    // The order matters: a null button has no place, so only a button that exists is dereferenced
    // by IsFree.
    if (!place || !IsFree(*button, *place) || std::ranges::find(fingers, key, &Finger::key) != fingers.end())
        return;  // it repeats while it is held
    // The mouse's place is kept as the zero point: later only its way from here counts, not where
    // it is.
    fingers.push_back({key, LeadingFinger + int(key), *place, Mouse()});
    Touch(Kind::PointerDown, fingers.back().id, *place);
}

void KeyFingers::Release(Key key) {
    ways &= ~WayOf(key);
    const auto held = std::ranges::find(fingers, key, &Finger::key);
    if (held == fingers.end()) return;
    // Copied because erase destroys the entry; the list no longer holds the finger when its lift
    // is handled.
    const Finger finger = *held;
    fingers.erase(held);
    // Lifts where the mouse has dragged it: down at (0.8, 0.7), with the mouse gone from (0.5,
    // 0.5) to (0.55, 0.45), it lifts at (0.85, 0.65).
    Touch(Kind::PointerUp, finger.id, finger.from + (Mouse() - finger.mouse));
}

void KeyFingers::ReleaseAll() {
    // Places are shares from 0 to 1, so this is far outside the window, and the lift doesn't land
    // on the button that was pressed.
    constexpr Vec2 Away{-10, -10};
    ways = 0;
    // Both states are emptied before the touches go out, so a second call finds nothing to lift.
    if (std::exchange(leads, false)) Touch(Kind::PointerUp, LeadingFinger, Away);
    for (const Finger& finger : std::exchange(fingers, {})) Touch(Kind::PointerUp, finger.id, Away);
}

void KeyFingers::OnUpdate() {
    Steer();
    for (const Finger& finger : fingers)
        if (const Vec2 moved = Mouse() - finger.mouse; !(moved == Vec2{})) Touch(Kind::PointerMove, finger.id, finger.from + moved);
}

/// A finger that is held a little away from where it came down: on the stick, or on a free spot of the field.
void KeyFingers::Steer() {
    constexpr float Held = 60;  // units
    constexpr Vec2 Spots[] = {{0.3f, 0.75f}, {0.45f, 0.6f}, {0.3f, 0.5f}, {0.5f, 0.35f}, {0.6f, 0.7f}};
    // While nobody is led it lifts. After somebody's entrance, or a pause, it comes down anew: nobody knows of one from before.
    const PlayerController& player = PlayerController::Instance();
    // Only the copy becomes zero; ways keeps its bits, so keys still held lead again afterwards
    // without a new press.
    const int held = player.IsActive() && player.ControlState() != ControlState::Paused ? ways : 0;
    // Right minus left, and down minus up, as y grows downwards. W and D are 1 + 8 = 9 and give
    // (1, -1); A and D together cancel out.
    const Vec2 way{float((held >> 3 & 1) - (held >> 1 & 1)), float((held >> 2 & 1) - (held & 1))};
    if (way == Vec2{}) {
        if (std::exchange(leads, false)) Touch(Kind::PointerUp, LeadingFinger, led);
        return;
    }
    if (!leads) {
        const VirtualJoyStick* stick =
            GameOptionManager::Instance().IsJoystickMode() ? VirtualJoyStick::GetJoyStick(VirtualJoyStick::JoyStickType::Move) : nullptr;
        // Without a stick the first spot that no widget covers is taken. If there is none, nothing
        // comes down and the next update looks again.
        const auto free = std::ranges::find_if(Spots, [](Vec2 spot) { return !Ui().IsOverWidget(spot); });
        const std::optional<Vec2> place = stick ? PlaceOf(&stick->Object()) : free != std::end(Spots) ? std::optional(*free) : std::nullopt;
        if (!place || (stick && !IsFree(stick->Object(), *place))) return;
        // A stick that still slides in would run from under the finger, and lead elsewhere.
        if (stick && !(std::exchange(stickAt, *place) == *place)) return;
        leads = true;
        leadsFrom = *place;
        return Touch(Kind::PointerDown, LeadingFinger, leadsFrom);  // it has to be seen there before it moves
    }
    const UICamera* camera = Ui().CameraOf(LayerUi);
    const Vec2 units = camera ? camera->Size() : Vec2{1280, 720};
    // Keeps the distance at 60 units in every direction: a diagonal has length 1.41, so each axis
    // gets about 42. The length can't be zero, as that case has returned above.
    const float far = Held / Length(way);
    // Units become shares of the screen: 60 to the right of 1280 are about 0.047. It counts from
    // where the finger came down, so a held key doesn't push it further each time.
    led = leadsFrom + Vec2{way.x * far / units.x, way.y * far / units.y};
    Touch(Kind::PointerMove, LeadingFinger, led);
}

}  // namespace game
