/*
 * Limits touches to the objects in a list for as long as that list isn't empty. AddExclusiveLock
 * fills the list and installs a touch filter, which asks IsEnabled and also lets through panels
 * sorted above the blocker. The filter stays when the last lock goes, since IsEnabled then says
 * yes to everything.
 */
#include "ui/UILock.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewRoot.h"

namespace game {

/// A lost connection has to be answered, whatever else is being taught.
static bool IsPromptOfTheClient(const UICollider* target) {
    const UIPanel* panel = target ? target->Object().GetInParent<UIPanel>() : nullptr;
    // Strictly above: a panel of the same order stays shut out, as does a collider without a
    // panel.
    return panel && panel->SortingOrder() > UIBlockerManager::SortingOrder;
}

std::vector<Ref<GameObject>>& UILock::Locked() {
    static PerWorld<std::vector<Ref<GameObject>>> all;
    std::vector<Ref<GameObject>>& _lockObjs = *all;
    std::erase_if(_lockObjs, [](const Ref<GameObject>& object) { return !object; });  // nobody shall wait for what can't be touched
    return _lockObjs;
}

void UILock::AddExclusiveLock(GameObject* lockObj) {
    if (!lockObj) return;
    if (std::ranges::find(Locked(), lockObj, &Ref<GameObject>::Get) == Locked().end()) Locked().push_back(lockObj);
    lockObj->GetWorld().Service<UISystem>().filter = [](const UITouch& touch, UICollider* target, bool down) {
        // A press is judged by what it lands on, what follows by where the finger went down, so a
        // drag that slides off an allowed object can still end.
        const UICollider* meant = down ? target : touch.pressed.Get();
        return IsEnabled(meant ? &meant->Object() : nullptr) || IsPromptOfTheClient(meant);
    };
    static bool locksBack = false;
    // One registration serves every later lock, because it hands over the question and not its
    // present answer.
    if (!std::exchange(locksBack, true)) ViewRoot::AddBackLock(HasAnyExclusiveLock);
}
void UILock::RemoveExclusiveLock(GameObject* lockObj) {
    std::erase_if(Locked(), [lockObj](const Ref<GameObject>& object) { return object.Get() == lockObj; });
}
bool UILock::HasAnyExclusiveLock() { return !Locked().empty(); }
bool UILock::IsEnabled(const GameObject* obj) {
    return Locked().empty() || std::ranges::any_of(Locked(), [obj](const Ref<GameObject>& object) { return object.Get() == obj; });
}

}  // namespace game
