/*
 * Points at one thing on the screen or in the world, restricts touches to it and reports what the
 * player touched. The manager keeps one guide at a time: creating one removes the last, and
 * removal goes through `CleanUp`, which undoes the locks that `Init` set. Touch events go through
 * `Tell`, which calls the owner's callback a frame later. Meanwhile the guide is placed anew in
 * each late update, so it follows its target, and the speech box is told which room to leave. A
 * pause of the lesson hides the guide and lifts its exclusive lock until the lesson resumes.
 */
#include "screens/lesson/UIGuide.h"

#include "battle/show/screen/TouchManager.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"
#include "screens/lesson/UITutorialDialog.h"
#include "ui/OptionalParts.h"
#include "ui/PopupLayer.h"
#include "ui/UILoader.h"
#include "ui/UILock.h"

namespace game {

MEMBERS(UIGuide, pointer)

bool UIGuideManager::CreateGuide(GameObject& target, UIGuideType type, UIGuideObjectType objType, Vec2 offset, float scale,
                                 UIGuide::Callback onEvent) {
    // The old guide goes first, so when the new one can't be made and the result is false, none is
    // left.
    DestroyCurGuide();
    // Click and Press share a prefab. None has no path and therefore ends in false.
    const char* path = type == UIGuideType::Click || type == UIGuideType::Press ? "Ui/Prefab/Guide/UIGuideTouch"
                       : type == UIGuideType::Drag                              ? "Ui/Prefab/Guide/UIGuideDrag"
                       : type == UIGuideType::Highlight                         ? "Ui/Prefab/Guide/UIGuideHighlight"
                                                                                : nullptr;
    GameObject* object = path && PopupLayer::Instance() ? UILoader::Instantiate(path) : nullptr;
    if (!object) return false;
    // The parent must be set before `Init`, which places the guide in the coordinates of that
    // parent.
    object->SetParent(&PopupLayer::Instance()->Object(), true);
    VantorHelper::SetLayer(*object, LayerPopup);
    _curGuide = &object->GetOrAdd<UIGuide>();
    _curGuide->Init(target, type, objType, offset, scale, std::move(onEvent));
    return true;
}

void UIGuideManager::DestroyCurGuide() {
    // The member is emptied before the clean-up, so a call that comes back here from within finds
    // no guide to remove a second time.
    const Ref<UIGuide> guide = _curGuide;
    _curGuide = nullptr;
    if (!guide) return;
    guide->CleanUp();
    guide->Object().Destroy();
}

// Drag is the one kind of guide that gets no mask.
bool UIGuide::UseMaskObj(UIGuideType type) {
    return type == UIGuideType::Click || type == UIGuideType::Highlight || type == UIGuideType::Press;
}

void UIGuide::Init(GameObject& target, UIGuideType guideType, UIGuideObjectType guideObjType, Vec2 offset, float scale, Callback onEvent) {
    _target = &target;
    _guideType = guideType;
    _guideObjType = guideObjType;
    _offset = offset;
    _scale = scale;
    _onEvent = std::move(onEvent);
    _inited = true;

    TutorialManager& lessons = TutorialManager::Instance();
    // The guide keeps its subscriptions through a pause; only its looks and the exclusive lock are
    // taken away, and `onResume` brings both back.
    lessons.onPause.Add(this, [this] {
        SetShown(false);
        SetLocked(false);
    });
    lessons.onResume.Add(this, [this] {
        SetShown(true);
        SetLocked(true);
    });
    UISystem& ui = GetWorld().Service<UISystem>();
    if (guideType == UIGuideType::Click) {
        ui.AnyClicked.Add(this, [this](UICollider* clicked) { Tell(clicked ? &clicked->Object() : nullptr); });
        // A touch that starts during a pause is not remembered, so its end after the pause doesn't
        // count as an answer.
        TouchManager::Instance().TouchStart.Add(this,
                                                [this](const CustomInput&) { _touchStarted = !TutorialManager::Instance().IsPaused(); });
        TouchManager::Instance().TouchEnd.Add(this, [this](const CustomInput&) {
            // The exchange lets each start count for one end. The target itself is reported here,
            // as these events aren't asked what was hit.
            if (std::exchange(_touchStarted, false)) Tell(_target.Get());
        });
    }
    // Both the press and the release are told, each with the object that was pressed, or null if
    // there was none.
    if (guideType == UIGuideType::Press)
        for (auto* event : {&ui.AnyPressed, &ui.AnyReleased})
            event->Add(this, [this](const UITouch& touch) { Tell(touch.pressed ? &touch.pressed->Object() : nullptr); });
    if (guideType == UIGuideType::Click || guideType == UIGuideType::Press) {
        // The list must not scroll the target away from under the finger. One that was already
        // disabled is forgotten, so that `CleanUp` doesn't enable it.
        _scrollView = target.GetInParent<UIScrollView>();
        if (_scrollView && _scrollView->Enabled()) _scrollView->SetEnabled(false);
        else _scrollView = nullptr;
    }
    // A highlight is only looked at, so it neither lets fingers through nor locks anything.
    if (guideType != UIGuideType::Highlight) {
        input.Open();
        SetLocked(true);
        if (lockPicking) unlockPicking = lockPicking(target, [this] { Tell(_target.Get()); });
    }
    // Placed at once, without waiting for the first late update.
    Place();
}

// Does nothing for a highlight or once the target is gone. `UILock` and `TouchManager` each hold
// the lock and have to change together.
void UIGuide::SetLocked(bool locked) {
    if (_guideType == UIGuideType::Highlight || !_target) return;
    if (locked) UILock::AddExclusiveLock(_target.Get());
    else UILock::RemoveExclusiveLock(_target.Get());
    TouchManager::Instance().exclusiveLockObj = locked ? _target : nullptr;
    if (UITutorialDialog* box = UITutorialDialog::Instance()) box->AccompanyGuide(locked);
}

// The mask hangs beside the guide under the same parent, not below it, so it has to be switched
// separately.
void UIGuide::SetShown(bool shown) {
    Object().SetActive(shown);
    Show(_maskObj, shown);
}

// Works once and only after `Init`; further calls return at the exchange.
void UIGuide::CleanUp() {
    if (!_inited || std::exchange(_cleaned, true)) return;
    if (_scrollView) _scrollView->SetEnabled(true);
    SetLocked(false);
    // Cleared here again because `SetLocked` returns early when the target no longer exists, which
    // would leave the old lock in place. The speech box is told again below for the same reason.
    if (TouchManager::HasInstance()) TouchManager::Instance().exclusiveLockObj = nullptr;
    if (unlockPicking) unlockPicking();
    input.Close();
    if (UITutorialDialog::HasInstance()) UITutorialDialog::Instance()->AccompanyGuide(false);
    if (_maskObj) _maskObj->Destroy();
}

// Only schedules the answer. The callback runs a frame later, when the touch event that led here
// is no longer being handed round.
void UIGuide::Tell(const GameObject* touched) {
    if (_cleaned || !_onEvent || TutorialManager::Instance().IsPaused()) return;  // fingers mean something else meanwhile
    telling = GetWorld().Start(*this, TellNextFrame(const_cast<GameObject*>(touched)));
}
Routine UIGuide::TellNextFrame(Ref<GameObject> touched) {
    co_await NextFrame();
    // Copied to the routine's own frame, because the callback may destroy the guide and `_onEvent`
    // with it while it is still running.
    const Callback callback = _onEvent;
    callback(touched);  // which takes the guide away
}

// The middle of the target's widget in the window, halfway between two opposite corners: (0, 0)
// and (100, 40) give (50, 20). Empty for things in the world, and without a widget or a camera for
// its layer.
std::optional<Vec2> UIGuide::PlaceOfTarget() const {
    const UIWidget* widget = _target && _guideObjType == UIGuideObjectType::UI ? _target->GetInChildren<UIWidget>() : nullptr;
    const UICamera* camera = widget ? GetWorld().Service<UISystem>().CameraOf(widget->Object().Layer()) : nullptr;
    if (!camera) return std::nullopt;
    Vec3 corners[4];
    widget->WorldCorners(corners);
    return camera->InWindow(Lerp(corners[0], corners[2], 0.5f));
}
// True if a touch at the target's middle would hit something unrelated. A hit above or below the
// target in the hierarchy doesn't count as cover, and neither does hitting nothing.
bool UIGuide::IsCovered() const {
    const std::optional<Vec2> finger = _guideType == UIGuideType::Highlight ? std::nullopt : PlaceOfTarget();
    const UICollider* hit = finger ? GetWorld().Service<UISystem>().Pick(*finger) : nullptr;
    return hit && !hit->Object().IsBelow(*_target) && !_target->IsBelow(hit->Object());
}

// ---- where it hangs ----

void UIGuide::OnLateUpdate() {
    if (_inited && !_cleaned && _target) Place();
}

// Measures the target in the coordinates of the parent layer, then sets the guide, its arrow and
// the mask from that one box.
void UIGuide::Place() {
    const GameObject& layer = *Object().Parent();
    const auto below = [&layer](Vec3 place) {
        const Vec3 at = layer.WorldMatrix().Inverted().Point(place);
        return Vec2{at.x, at.y};
    };
    UIBounds bounds;
    if (_guideObjType == UIGuideObjectType::NonUI) {
        const SceneCamera* scene = GetWorld().Service<SceneSystem>().CameraOf(_target->Layer());
        const UICamera* ui = GetWorld().Service<UISystem>().CameraOf(LayerPopup);
        // Without both cameras the guide stays where it was.
        if (!scene || !ui) return;
        // A thing in the world gets a fixed box around its point, 140 wide and 180 high. Its
        // offset is added in world units before the conversion, while that of an interface target
        // is added afterwards in the layer's units.
        constexpr Vec2 Reach{70, 90};
        const Vec2 at = below(ui->ToWorld(scene->FromWorld(_target->Position() + Vec3{_offset.x, _offset.y, 0})));
        bounds.Add(at - Reach);
        bounds.Add(at + Reach);
    } else if (const UICollider* collider = _target->Get<UICollider>()) {
        const Rect own = collider->LocalRect();
        for (const Vec2 corner : {Vec2{own.x, own.y}, Vec2{own.x + own.width, own.y + own.height}})
            bounds.Add(below(_target->WorldMatrix().Point({corner.x, corner.y, 0})) + _offset);
    } else {
        bounds = BoundsOf(*_target, layer);
        bounds.min = bounds.min + _offset;
        bounds.max = bounds.max + _offset;
    }
    const Vec2 middle = bounds.Center(), size = bounds.Size();
    Object().SetLocalScale(_scale);
    Object().SetLocalPosition({middle.x, middle.y, 0});
    UIBounds withArrow = bounds;
    if (pointer) {
        constexpr float Length = 120, HalfWindow = 360;
        // The arrow stands above if it fits. A top edge at 200 gives 320, under 360; one at 250
        // gives 370, so the arrow goes below and is turned round.
        const bool fitsAbove = bounds.max.y + Length < HalfWindow;
        // Divided by the scale because the guide's own scale multiplies it again: a height of 80
        // at scale 2 gives 20 here, which shows as 40, half the height.
        pointer->SetLocalPosition({0, (fitsAbove ? size.y : -size.y) / 2 / _scale, 0});
        pointer->SetLocalAngles({0, 0, fitsAbove ? 0.0f : 180.0f});
        withArrow.Add({middle.x, fitsAbove ? bounds.max.y + Length : bounds.min.y - Length});
    }
    if (UseMaskObj(_guideType)) PlaceMask(middle, size);
    if (UITutorialDialog::HasInstance()) UITutorialDialog::Instance()->LeaveRoomFor(bounds, withArrow);
}

void UIGuide::PlaceMask(Vec2 middle, Vec2 size) {
    // Made at the first placing and then reused, since this runs in every late update. If the
    // prefab can't be made, the next placing tries again.
    if (!_maskObj) {
        _maskObj = UILoader::Instantiate("Ui/Prefab/Guide/UIGuideMask");
        if (!_maskObj) return;
        _maskObj->SetParent(Object().Parent(), true);
        VantorHelper::SetLayer(*_maskObj, LayerPopup);
    }
    _maskObj->SetLocalPosition({middle.x, middle.y, 0});
    // The mask isn't below the scaled guide, so the scale is applied by hand: 100 by 40 at 1.5
    // becomes 150 by 60. Fractions are cut off.
    if (UIWidget* hole = _maskObj->GetInChildren<UIWidget>()) hole->SetSize(int(size.x * _scale), int(size.y * _scale));
}

}  // namespace game
