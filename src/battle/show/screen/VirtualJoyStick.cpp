/*
 * Turns a finger's place into a stick position of length 0 to 1, and draws the line of a drag. A
 * Move stick listens to its own collider, whose presses arrive in OnPressIndirect; Begin then
 * notes the finger's id and its starting place. OnUpdate follows that id, and Place works out the
 * base, the picture and `stickPosition` from it. A release raises Unpressed and Cancel raises
 * Canceled, both before Reset clears the values. UIDragControlState works apart from this: Show
 * takes it from a pool, Drag redraws it and Hide gives it back.
 */
#include "battle/show/screen/VirtualJoyStick.h"

#include "battle/show/camera/CameraController.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

RECORD_ENUM_NAMED(VirtualJoyStick::JoyStickType, "JoyStickType", Move, Skill)
RECORD_ENUM_NAMED(VirtualJoyStick::JoyStickAxisType, "JoyStickAxisType", Dynamic, Static)
MEMBERS(VirtualJoyStick, type, axisType, area, stick, range, deadZone)
MEMBERS(UIDragControlState, point, pointTarget, lineAnchor, line, lineStartOffset, lineEndOffset)

namespace {

// Must differ from every real finger id. The header starts `touchId` with the same number written
// out, so the two have to change together.
constexpr int NoTouch = -100;

/// Where a finger is, in the units of an object of the interface.
Vec2 PlaceOn(GameObject& object, Vec2 windowShare) {
    const UICamera* camera = object.GetWorld().Service<UISystem>().CameraOf(LayerUi);
    if (!camera) return {};
    // Goes through world space into the object's own space, so the result can be compared with
    // local positions such as those of `stick` and `area`.
    const Vec3 place = object.WorldMatrix().Inverted().Point(camera->ToWorld(windowShare));
    return {place.x, place.y};
}
void Put(const Ref<GameObject>& object, Vec2 place) {
    if (object) object->SetLocalPosition({place.x, place.y, 0});
}

}  // namespace

VirtualJoyStick* VirtualJoyStick::GetJoyStick(JoyStickType type) {
    // Sticks are listed in the order they were enabled, so of several of one type the earliest
    // still enabled is found.
    for (VirtualJoyStick* one : *all)
        if (one->type == type) return one;
    return nullptr;
}

void VirtualJoyStick::OnEnable() {
    all->push_back(this);
    if (UICollider* own = type == JoyStickType::Move ? Object().Get<UICollider>() : nullptr)
        own->Pressed.Add(this, [this](bool down) { OnPressIndirect(down); });
    Reset();
}
void VirtualJoyStick::OnDisable() {
    std::erase(*all, this);
    if (UICollider* own = Object().Get<UICollider>()) own->Pressed.RemoveAllOf(this);
    Reset();
}

void VirtualJoyStick::OnPressIndirect(bool pressed) {
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    // While one finger holds the stick, presses and releases of other fingers are ignored.
    if (!touch || (touchId != NoTouch && touchId != touch->finger)) return;
    if (!pressed) {
        // Listeners must be told before Reset, which clears both values. A release that comes when
        // no finger is held only resets.
        if (touchId != NoTouch) Unpressed(stickPosition, pressTime);
        return Reset();
    }
    Begin(touch->finger, touch->position);
}

void VirtualJoyStick::Begin(int id, Vec2 position) {
    Reset();
    touchId = id;
    base = pressStart = finger = PlaceOn(Object(), position);
    Put(stick, finger);
    if (axisType == JoyStickAxisType::Dynamic) Put(area, base);
}

/// It was put away under a finger, for a pause or somebody's entrance: back in its place, it leads on.
void VirtualJoyStick::TakeUp() {
    const UICollider* own = type == JoyStickType::Move ? Object().Get<UICollider>() : nullptr;
    // The exchange has to happen in each call, also in those that return at once, or the next
    // comparison would use an old place. Only an object that stood still between two calls takes
    // up a finger, since the press is measured in its own space.
    const bool stands = std::exchange(seenAt, Object().Position()) == Object().Position();
    if (!own || !stands) return;
    // Begins where the finger first came down, not where it is now. OnUpdate goes on in the same
    // frame with its present place, so the stick is at once pushed as far as the finger has gone.
    for (const UITouch& touch : GetWorld().Service<UISystem>().Touches())
        if (touch.down && touch.pressed.Get() == own) return Begin(touch.finger, touch.downPosition);
}

void VirtualJoyStick::Reset() {
    touchId = NoTouch;
    base = pressStart = finger = stickPosition = {};
    pressTime = 0;
    inDeadZone = true;
    Put(stick, {});
    Put(area, {});
}
void VirtualJoyStick::Cancel() {
    Canceled();
    Reset();
}

void VirtualJoyStick::MoveBasePos(Vec2 offset) {
    base = base + offset;
    // Without this a finger still within the dead zone would go on reading zero. An offset of (0,
    // -10) makes the way 10 units longer upwards.
    inDeadZone = false;
    Place();
}
float VirtualJoyStick::DistanceFromArea() const { return Length(finger - pressStart); }

void VirtualJoyStick::OnUpdate() {
    if (touchId == NoTouch) TakeUp();
    // Asked a second time because TakeUp may just have found a finger.
    if (touchId == NoTouch) return;
    pressTime += GetWorld().Clock().unscaledDelta;
    for (const UITouch& touch : GetWorld().Service<UISystem>().Touches())
        if (touch.finger == touchId) finger = PlaceOn(Object(), touch.position);
    Place();
}

void VirtualJoyStick::Place() {
    Vec2 way = finger - base;
    // With a range of 100 and a finger 150 to the right, the way is cut to 100 and the stick reads
    // (1, 0). A Dynamic base moves 50 after the finger, so turning back takes effect at once; a
    // Static one stays.
    if (const float length = Length(way); length > range) {
        const Vec2 furthest = way * (range / length);
        if (axisType == JoyStickAxisType::Dynamic) base = finger - furthest;
        way = furthest;
    }
    Put(stick, base + way);
    if (axisType == JoyStickAxisType::Dynamic) Put(area, base);
    // Measured from the press, not from the base, which may move. With a dead zone of 4, a finger
    // 3 units away moves the picture but reads zero. Once it has gone 5 away the zone is over
    // until Reset, and coming back to 2 reads 0.02 at a range of 100.
    if (inDeadZone && Length(finger - pressStart) <= deadZone) return;
    inDeadZone = false;
    stickPosition = way * (1 / range);
}

Vec3 VirtualJoyStick::GetWorldDirection() const {
    const CameraController* camera = CameraController::Instance();
    if (!camera || Length(stickPosition) <= 0) return {};
    const auto flat = [](Vec3 axis) { return Normalized(Vec3{axis.x, 0, axis.z}); };
    const Quat turn = camera->Eye().Object().Rotation();
    // The camera's up axis is flattened instead of its forward one: seen from above, it is what
    // points up the screen along the ground. The sum is normalized, so only the direction remains
    // and not how far the stick is pushed.
    return Normalized(flat(Rotate(turn, {0, 1, 0})) * stickPosition.y + flat(Rotate(turn, {1, 0, 0})) * stickPosition.x);
}

// ---- dragging ----

UIDragControlState* UIDragControlState::Show(Vec2 position) {
    UICamera* camera = Application::Instance()->GetWorld().Service<UISystem>().CameraOf(LayerUi);
    GameObject* object = camera ? UISpawnPool::Spawn(UILoader::LoadPrefab("Ui/Prefab/UIDragControlState"), &camera->Object()) : nullptr;
    auto* state = object ? object->Get<UIDragControlState>() : nullptr;
    if (!state) return nullptr;
    state->start = PlaceOn(*object, position);
    Put(state->point, state->start);
    // Draws the first state at once, because a pooled object may still carry the end and the line
    // of its last use.
    state->Drag(position);
    return state;
}
void UIDragControlState::Drag(Vec2 position) {
    const Vec2 end = PlaceOn(Object(), position), way = end - start;
    const float length = Length(way);
    Put(pointTarget, end);
    if (!line || !lineAnchor) return;
    // With a way of 100 and offsets of 10 and 20, the line is 70 long and begins 10 from the
    // start. The return below also keeps a way of length 0 from the division, as long as the
    // offsets are not negative.
    const float seen = length - lineStartOffset - lineEndOffset;
    line->Object().SetActive(seen > 1);
    if (seen <= 1) return;
    line->SetWidth(int(seen));
    Put(lineAnchor, start + way * (lineStartOffset / length));
    lineAnchor->SetLocalRotation(AxisAngle({0, 0, 1}, std::atan2(way.y, way.x) * 180 / Pi));
}
void UIDragControlState::Hide() { UISpawnPool::Despawn(&Object()); }

}  // namespace game
