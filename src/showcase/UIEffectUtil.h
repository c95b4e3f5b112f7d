#pragma once

#include "core/Game.h"
#include "engine/object/Ease.h"
#include "engine/object/GameObject.h"
#include "engine/object/Template.h"
#include "engine/object/Tween.h"

namespace game {

struct ActorSchema;
struct ItemSchema;

/// Effects on what stands on a screen: spawned below a widget, or named ones that icons switch on and off.
struct UIEffectUtil {
    /// Below the target, in its middle and in the effect's own size. Null when there is no such effect.
    static GameObject* AttachEffect(const Ptr<const Template>& prefab, GameObject& target, int layer);
    static GameObject* AttachEffect(const String& effectPath, GameObject& target, int layer);
    /// Two sides meet: it flares up between them, and goes before it hides them.
    static void FlashVersus(const String& effectPath, GameObject& target);
    /// Starts at another size and comes back to its own. 0 does nothing.
    static TweenHandle PushMotion(GameObject& target, float targetScale, float duration, Ease ease);
    static void DestroyOnDisable(GameObject& effect);

    /// The effect of that name on the target, made when it is first asked for.
    static void AttachUIEffectTexture(const String& effectPath, GameObject& target, const String& name);
    static void DisableUIEffectTexture(GameObject& target, const String& name);

    /// Things of rarity 5 to 8 glow, each in its own way.
    static void AttachRarityEffect(int32_t rarity, GameObject& target);
    static void DetachRarityEffect(GameObject& target) { AttachRarityEffect(0, target); }
    /// A thing that was made for this hero.
    static void AttachHeroOpEffect(const ItemSchema* item, const ActorSchema* hero, GameObject& target);
    static void DetachHeroOpEffect(GameObject& target) { AttachHeroOpEffect(nullptr, nullptr, target); }
    static void AttachAwkSkillEmptyEffect(bool isNull, GameObject& target);
};

/// Ends with the screen that it was played on.
class UIEffectDestroyOnDisable : public Component {
    COMPONENT(UIEffectDestroyOnDisable, Component)
protected:
    void OnDisable() override { Object().Destroy(); }
};

}  // namespace game
