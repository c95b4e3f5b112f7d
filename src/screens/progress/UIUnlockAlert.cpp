/*
 * Unlock ids gather in a PerWorld list, and the registered alert tells them in rising order, each
 * for `duration` seconds. Push only queues an id; nothing is seen until Show starts the coroutine,
 * which takes ids from the front until the list is empty. An id pushed meanwhile is therefore
 * still told, at the end.
 */
#include "screens/progress/UIUnlockAlert.h"

#include <algorithm>

#include "account/progress/UnlockDescTool.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "ui/OptionalParts.h"

namespace game {
namespace {

PerWorld<Ref<UIUnlockAlert>> _instance;
PerWorld<List<int32_t>> _pendedUnlockIds;

}  // namespace

MEMBERS(UIUnlockAlert, label)

void UIUnlockAlert::Push(int32_t id) { _pendedUnlockIds->push_back(id); }

void UIUnlockAlert::Show() {
    // Without a living alert the ids stay in the list for a later Show.
    if (!_instance || _instance->IsDying() || _pendedUnlockIds->empty()) return;
    _instance->Object().SetActive(true);
    std::sort(_pendedUnlockIds->begin(), _pendedUnlockIds->end());
    _instance->StopShowOneByOne();  // one showing takes all
    _instance->_showOneByOneCoroutine = _instance->GetWorld().Start(*_instance, _instance->ShowOneByOne());
}

Routine UIUnlockAlert::ShowOneByOne() {
    while (!_pendedUnlockIds->empty()) {
        const int32_t id = _pendedUnlockIds->front();
        _pendedUnlockIds->erase(_pendedUnlockIds->begin());
        SetText(UnlockDescTool::BuildUnlockAlertText(id));
        co_await Seconds(duration);
    }
}

void UIUnlockAlert::Close() {
    if (!_instance || _instance->IsDying()) return;
    _pendedUnlockIds->clear();
    // With the list cleared the coroutine has nothing more to tell, but it could still be in its
    // wait.
    _instance->StopShowOneByOne();
    _instance->HideImmediately();
}

void UIUnlockAlert::StopShowOneByOne() { _showOneByOneCoroutine.Stop(); }

void UIUnlockAlert::SetText(const String& text) {
    Write(label, text);
    PlayAnim();
}

void UIUnlockAlert::OnCreate() {
    _instance = this;
    if (alphaPanel) alphaPanel->Object().SetActive(false);
}
void UIUnlockAlert::OnDestroy() {
    // A newer alert may have registered itself already; its entry must stay.
    if (_instance == this) _instance = nullptr;
}

}  // namespace game
