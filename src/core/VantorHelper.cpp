/*
 * Searches trees of game objects by name and attaches, destroys or re-layers objects in them. Both
 * searches share one recursive walk and differ only in their test of the name.
 */
#include "core/VantorHelper.h"

#include "engine/base/LetterCase.h"

namespace game {

template <class Fits>
static GameObject* FindBelow(const GameObject& object, const Fits& fits) {
    // Direct children are tested before any descent. Below that the walk goes branch by branch, so
    // a deep match under the first child beats a shallower one under the second. Dying children
    // are skipped with all below them.
    for (const auto& child : object.Children())
        if (!child->IsDying() && fits(child->Name().View())) return child.get();
    for (const auto& child : object.Children())
        if (GameObject* found = child->IsDying() ? nullptr : FindBelow(*child, fits)) return found;
    return nullptr;
}

GameObject* VantorHelper::FindChildRecursive(GameObject& object, std::string_view childName) {
    if (childName.empty() || childName == "None") return &object;
    return FindBelow(object, [childName](std::string_view name) { return SameIgnoringCase(name, childName); });
}
GameObject* VantorHelper::FindChildRecursiveContainsString(GameObject& object, std::string_view str) {
    // An empty text is part of every name and finds the first living child.
    return FindBelow(object, [str](std::string_view name) { return name.find(str) != name.npos; });
}

void VantorHelper::AddChild(GameObject& parent, GameObject& object) {
    object.SetParent(&parent, true);
    object.SetLocalPosition({});
    object.SetLocalRotation({});
    object.SetLocalScale(1);
    object.SetLayer(parent.Layer());
}
void VantorHelper::DestroyAllChilds(GameObject& parent) {
    // Backwards, so that the indexes still to come hold even if a child leaves the list at once.
    for (size_t i = parent.Children().size(); i-- > 0;) parent.Children()[i]->Destroy();
}

void VantorHelper::SetLayer(GameObject& object, int layer) {
    if (object.Layer() != LayerPicking) object.SetLayer(layer);
    for (const auto& child : object.Children()) SetLayer(*child, layer);
}

}  // namespace game
