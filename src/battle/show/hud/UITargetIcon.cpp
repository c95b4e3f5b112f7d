#include "battle/show/hud/UITargetIcon.h"

#include "battle/show/hud/HudRoot.h"
#include "battle/show/screen/BattleActorSelector.h"
#include "core/ResourceManager.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UITargetIcon, spr)
MEMBERS(UIAttackTargetIcon)
MEMBERS(UIMoveTargetIcon)

void UITargetIcon::Destroy() {
    _owner = nullptr;
    ResourceManager::Despawn(&Object());
}

void UITargetIcon::OnLateUpdate() {
    constexpr float OverHead = 0.5f, Small = 0.5f;
    constexpr Color White{1, 1, 1, 1}, Grey{0.5f, 0.5f, 0.5f, 1};
    if (_owner.IsSet() && !_owner) return Destroy();
    const bool isChosen = ActorServiceLocator::ActorSelector().GetActorByPriority() == _owner.Get();
    Object().SetLocalScale(isChosen ? 1 : Small);
    if (spr) spr->SetColor(isChosen ? White : Grey);
    const HudRoot* hud = HudRoot::Instance();
    if (hud && _owner) Object().SetPosition(hud->Sight().Place(_owner->Position() + Vec3{0, _owner->Height() + OverHead, 0}));
}

}  // namespace game
