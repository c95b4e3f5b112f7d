/*
 * Gathers, at its creation, the marked objects of the scenes that the world has by then, files
 * them by key and switches them off.
 */
#include "screens/adventure/field/ControllableSceneObjectManager.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(ControllableSceneObject, key)
MEMBERS(ControllableSceneObjectManager)

void ControllableSceneObjectManager::OnCreate() {
    std::vector<ControllableSceneObject*> marked;
    for (const auto& scene : GetWorld().Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(marked, true);
    for (const ControllableSceneObject* mark : marked) {
        // Of two marks with the same key the later one is found; both are hidden.
        _sceneObjectsMap[mark->key.empty() ? mark->Object().Name() : mark->key] = &mark->Object();
        mark->Object().SetActive(false);
    }
}

}  // namespace game
