#include "screens/adventure/field/UIHeadMark.h"

#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

MEMBERS(UIHeadMark, switcherByKind)

UIHeadMark* UIHeadMark::Show(AdventureEntityObject& object, const AdventureEntityObject::Mark& mark) {
    static constexpr const char* Kinds[] = {"", "Main", "Sub", "Areal", "Special", "Target", "Speech"};
    GameObject* root = AdventureViewContextNew::MarkRoot();
    GameObject* made = mark.kind != HeadMark::None && root ? UISpawnPool::Spawn(UILoader::LoadPrefab("ui/prefab/HeadMark"), root) : nullptr;
    UIHeadMark* shown = made ? made->Get<UIHeadMark>() : nullptr;
    if (!shown) return nullptr;
    shown->switcherByKind.Switch(Kinds[size_t(mark.kind)]);
    UIFollowTarget& place = UIFollowTarget::Attach(*made, *root, 0, object.Height());
    place.target = &object.Object();
    place.UpdatePosition();
    return shown;
}
void UIHeadMark::Remove(UIHeadMark* mark) {
    if (mark) UISpawnPool::Despawn(&mark->Object());
}
void UIHeadMark::SetShown(bool on) { Object().SetActive(on); }

}  // namespace game
