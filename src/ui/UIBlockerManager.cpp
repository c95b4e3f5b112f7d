/*
 * Keeps one count of who wants input blocked and drives the scene's blocker by it. Plain blocks,
 * blocks with a message and holds by an owner all go through Add and Remove. The collider goes on
 * when the count leaves 0 and off again through Uncover, which may wait a moment after a click.
 * Messages lie on a stack, of which RefreshProgress shows the newest. The count goes on while
 * there is no blocker, and CheckAndCreateBlocker brings a new one up to it.
 */
#include "ui/UIBlockerManager.h"

#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "ui/OptionalParts.h"
#include "ui/PopupLayer.h"
#include "ui/SceneLoader.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIBlocker, root, progressObj, withoutMsg, labelMsg)
MEMBERS(UIBlockerManager)

// ---- the blocker ----

void UIBlocker::SetColliderEnable(bool on) {
    if (UICollider* collider = Object().GetInChildren<UICollider>(true)) collider->SetEnabled(on);
    if (UIPanel* panel = Object().GetInChildren<UIPanel>(true)) panel->SetEnabled(on);
}
void UIBlocker::ShowProgress(const String& message) {
    _activeProgressTimer = true;
    // Starts the wait anew at each call; a spinner that already shows stays on.
    _progressTimer = 0.3f;
    SetMsg(message);
}
void UIBlocker::HideProgress() {
    // Without this a spinner that is still due would show after the wait is over.
    _activeProgressTimer = false;
    Show(progressObj, false);
}
void UIBlocker::SetMsg(const String& message) {
    Write(labelMsg, message);
    Show(withoutMsg, message.empty());
}
void UIBlocker::SetLocation(LocationType type) {
    constexpr float AboveTheBar = 44;  // in which the login says where it is
    if (root && (type == LocationType::Bottom || type == LocationType::Center))
        root->SetLocalPosition({0, type == LocationType::Bottom ? AboveTheBar : 0.0f, 0});
}
void UIBlocker::OnUpdate() {
    if (!_activeProgressTimer) return;
    // Unscaled, so the spinner comes on time even while game time stands still.
    _progressTimer -= GetWorld().Clock().unscaledDelta;
    if (_progressTimer > 0) return;
    _activeProgressTimer = false;
    Show(progressObj, true);
}

// ---- the manager ----

void UIBlockerManager::Block() { Instance().Add(nullptr); }
int32_t UIBlockerManager::BlockWithProgress(const String& message) { return Instance().Add(&message); }
void UIBlockerManager::Unblock(int32_t handle) {
    if (HasInstance()) Instance().Remove(handle);
}
bool UIBlockerManager::IsBlocked() { return HasInstance() && Instance()._counter > 0; }

void UIBlockerManager::BlockForSeconds(float seconds) {
    UIBlockerManager& manager = Instance();
    manager.Add(nullptr);
    manager.GetWorld().Start(manager, manager.Release(seconds));
}

Routine UIBlockerManager::Release(float seconds) {
    co_await UnscaledSeconds(seconds);
    // The blocker may have gone with its scene; the block is then kept until a new one stands.
    co_await Until([this] { return bool(_blocker); });
    Remove(PlainHandle);
}

void UIBlockerManager::SetMessage(const String& message) {
    UIBlockerManager& manager = Instance();
    if (!manager._blocker) return;
    // Lasts until RefreshProgress next writes the message of the newest stack entry over it.
    manager._msg = message;
    manager._blocker->SetMsg(message);
    manager._blocker->SetLocation(manager._blockerLocationType);
}
// Only noted here: the blocker moves at the next SetMessage or RefreshProgress.
void UIBlockerManager::SetLocation(UIBlocker::LocationType type) { Instance()._blockerLocationType = type; }

void UIBlockerManager::HoldFor(const Living& owner) {
    UIBlockerManager& manager = Instance();
    // Only an owner that is new to `holders` adds to the count, since ReleaseFor and OnUpdate take
    // off one for each owner.
    if (manager.holders.Add(owner)) manager.Add(nullptr);
}

void UIBlockerManager::ReleaseFor(const Living& owner) {
    if (!HasInstance()) return;
    UIBlockerManager& manager = Instance();
    if (manager.holders.Remove(owner)) manager.Remove(PlainHandle);
}

void UIBlockerManager::OnUpdate() {
    if (isEchoAwaited) Uncover();
    for (size_t ended = holders.Tidy(); ended > 0; --ended) Remove(PlainHandle);
}

int32_t UIBlockerManager::Add(const String* message) {
    // Looks for exactly 0: after an early release the count is -1, and the block that follows
    // brings it to 0 with the collider still off.
    if (_counter == 0 && _blocker) _blocker->SetColliderEnable(true);
    ++_counter;
    int32_t handle = -1;
    if (message) {
        static int32_t last = 0;  // any number that no other holds
        // Runs from 0 to INT32_MAX - 1 and then starts over, so it meets neither PlainHandle nor
        // the -1 of a plain block.
        handle = last = last == INT32_MAX - 1 ? 0 : last + 1;
        _showProgressCtxStack.push_back({handle, *message});
    }
    RefreshProgress();
    return handle;
}

void UIBlockerManager::Remove(int32_t handle) {
    if (quitting) return;
    if (handle != PlainHandle) {
        for (size_t i = 0; i < _showProgressCtxStack.size(); ++i) {
            if (_showProgressCtxStack[i].handle != handle) continue;
            _showProgressCtxStack.erase(_showProgressCtxStack.begin() + ptrdiff_t(i));
            break;
        }
    }
    RefreshProgress();
    // Drops even if the handle was not found, so a handle must be given back only once.
    if (--_counter == 0) Uncover();
}

/// Who has clicked twice out of habit means one deed, and not what stands there after it.
void UIBlockerManager::Uncover() {
    constexpr double Quick = 0.2;  // seconds between a double click's halves; who wants something again and again is slower
    // A click at 10.00 whose answer comes at 10.05 leaves the collider on; OnUpdate asks again
    // each frame and takes it off once 0.2 seconds have passed. A new block in between ends the
    // waiting.
    isEchoAwaited = _counter == 0 && GetWorld().Clock().unscaledTime - clickedAt < Quick;
    if (_blocker && _counter <= 0 && !isEchoAwaited) _blocker->SetColliderEnable(false);
}

void UIBlockerManager::RefreshProgress() {
    if (!_blocker) return;
    if (_showProgressCtxStack.empty()) {
        _blocker->HideProgress();
        return;
    }
    _msg = _showProgressCtxStack.back().message;
    _blocker->ShowProgress(_msg);
    _blocker->SetLocation(_blockerLocationType);
}

/// What was pressed before hears that the finger has left it, as if that had been a moment sooner. Only while nothing but answers is
/// awaited: under a page that changes nobody presses anything.
void UIBlockerManager::EndTouch(const UICollider* over) {
    const auto clicks = [this] { clickedAt = GetWorld().Clock().unscaledTime; };
    if (!_blocker || !over || over != _blocker->Object().GetInChildren<UICollider>(true)) return clicks();
    UISystem& ui = GetWorld().Service<UISystem>();
    const UITouch touch = *ui.CurrentTouch();
    // Goes on only if the press began elsewhere and every block has a message: one plain block or
    // hold makes the count differ from the stack's size.
    if (!touch.pressed || touch.pressed == over || _counter != std::ssize(_showProgressCtxStack)) return;
    if (clickedAt >= touch.downTime) return;  // another finger has asked for that
    // Off just for this Pick, to learn whether the pressed collider still lies under the finger.
    _blocker->SetColliderEnable(false);
    const bool isThere = ui.Pick(touch.position) == touch.pressed;
    _blocker->SetColliderEnable(true);
    if (!isThere) return;
    // Noted before the handler runs, so a block it takes and gives back at once already counts as
    // following a click.
    clicks();
    touch.pressed->Clicked();
}

void UIBlockerManager::OnCreate() {
    GetWorld().Service<UISystem>().AnyClicked.Add(this, [this](UICollider* over) { EndTouch(over); });
    UIInput::isAnswerAwaited = IsBlocked;
    SceneLoader::Instance().onSceneLoadComplete.Add(this, [this] { CheckAndCreateBlocker(); });
    CheckAndCreateBlocker();
}

void UIBlockerManager::CheckAndCreateBlocker() {
    if (_blocker) return;
    UISystem& ui = GetWorld().Service<UISystem>();
    UICamera* popups = PopupLayer::Instance() ? ui.CameraOf(LayerPopup) : nullptr;
    UICamera* camera = popups ? popups : ui.CameraOf(LayerUi);
    const Ptr<const Template> prefab = camera ? UILoader::LoadFromResource("_Prefab/UIBlocker") : nullptr;
    // Without a camera or prefab nothing is made; the next scene load tries again.
    if (!prefab) return;
    GameObject& object = prefab->Instantiate(GetWorld(), &camera->Object());
    VantorHelper::SetLayer(object, popups ? LayerPopup : LayerUi);
    object.SetLocalPosition({});
    _blocker = object.Get<UIBlocker>();
    if (!_blocker) return;
    if (UIPanel* panel = object.GetInChildren<UIPanel>(true)) panel->SetSortingOrder(SortingOrder);
    _blocker->SetColliderEnable(_counter >= 1);
    if (_counter < 1) _blocker->HideProgress();
    else RefreshProgress();
}

}  // namespace game
