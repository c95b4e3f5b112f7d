/*
 * Puts signs over fighters' heads and takes them away again. Show spawns a prefab under the
 * HudRoot and gives it its owner; from then on OnLateUpdate sets size, colour and place in each
 * frame and sends the sign back when the owner is gone. The called sign adds a time limit and the
 * owner's death as reasons to end.
 */
#include "battle/show/hud/UITargetIcon.h"

#include "battle/show/effect/EffectLoader.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/screen/BattleActorSelector.h"
#include "core/ResourceManager.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UITargetIcon, spr)
MAY_LACK(UITargetIcon, spr)
MEMBERS(UIAttackTargetIcon)
MEMBERS(UIMoveTargetIcon)
MEMBERS(UICalledTargetIcon)

void UITargetIcon::Show(const char* path, IActor& owner) {
    HudRoot* hud = HudRoot::Instance();
    GameObject* icon = hud ? ResourceManager::Instance().Spawn(EffectLoader::LoadPrefab(path), &hud->Object()) : nullptr;
    // Show does nothing without a HudRoot or a spawned object.
    if (icon) icon->Get<UITargetIcon>()->_owner = &owner;
}

void UITargetIcon::Destroy() {
    _owner = nullptr;
    ResourceManager::Despawn(&Object());
}

void UITargetIcon::OnLateUpdate() {
    constexpr float OverHead = 0.5f, Small = 0.5f;
    constexpr Color White{1, 1, 1, 1}, Grey{0.5f, 0.5f, 0.5f, 1};
    // IsSet tells an owner who has gone from one who was not given yet; the latter doesn't end the
    // sign.
    if (_owner.IsSet() && !_owner) return Destroy();
    const bool isLarge = IsLarge();
    Object().SetLocalScale(isLarge ? 1 : Small);
    if (spr) spr->SetColor(isLarge ? White : Grey);
    const HudRoot* hud = HudRoot::Instance();
    if (hud && _owner) Object().SetPosition(hud->Sight().Place(_owner->Position() + Vec3{0, _owner->Height() + OverHead, 0}));
}

bool UITargetIcon::IsLarge() const { return ActorServiceLocator::ActorSelector().GetActorByPriority() == _owner.Get(); }

void UICalledTargetIcon::OnLateUpdate() {
    constexpr float Lasts = 10;
    // Scaled time, so the ten seconds stretch with a slowed battle. OnEnable sets the count back,
    // as a sign from the store still carries its old one.
    if (!Owner() || Owner()->IsDead() || (_shown += GetWorld().Clock().delta) > Lasts) return Destroy();
    UITargetIcon::OnLateUpdate();
}

}  // namespace game
