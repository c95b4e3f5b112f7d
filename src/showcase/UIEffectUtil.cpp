/*
 * Hangs effect templates below widgets, and runs the named effects that icons switch on and off.
 * AttachEffect makes a bare instance that the caller has to end. The named ones are child objects
 * with a UIEffectTexture, found again by name, so an icon that is filled anew reuses its child
 * instead of gathering more.
 */
#include "showcase/UIEffectUtil.h"

#include "battle/show/effect/EffectLoader.h"
#include "core/VantorHelper.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UISolids.h"
#include "showcase/UIEffectTexture.h"

namespace game {

MEMBERS(UIEffectDestroyOnDisable)

GameObject* UIEffectUtil::AttachEffect(const Ptr<const Template>& prefab, GameObject& target, int layer) {
    if (!prefab) return nullptr;
    // The stand carries the scale from world units to interface units, which leaves the template's
    // own scale as it is. It is also what the caller gets: destroying it takes the effect below it
    // along.
    GameObject& stand = target.GetWorld().Create("Effect", &target);
    stand.SetLayer(layer);
    stand.SetLocalScale({UnitsPerWorld, UnitsPerWorld, UnitsPerWorld});
    stand.Add<UISolids>();
    GameObject& effect = prefab->Instantiate(target.GetWorld(), &stand);
    effect.SetActive(true);
    VantorHelper::SetLayer(effect, LayerUi);  // no camera of the world sees it
    return &stand;
}
GameObject* UIEffectUtil::AttachEffect(const String& effectPath, GameObject& target, int layer) {
    return AttachEffect(EffectLoader::LoadPrefab(effectPath), target, layer);
}

void UIEffectUtil::FlashVersus(const String& effectPath, GameObject& target) {
    constexpr float ToBeSeen = 1.4f;
    GameObject* versus = AttachEffect(effectPath, target, target.Layer());
    if (versus) versus->GetWorld().GetTweens().After(versus, ToBeSeen, [versus] { versus->Destroy(); });
}

TweenHandle UIEffectUtil::PushMotion(GameObject& target, float targetScale, float duration, Ease ease) {
    if (targetScale == 0) return {};
    // The target jumps to the other size at once and then eases back to 1: with 0.9 it is seen to
    // shrink and recover. The way back ends at scale 1 whatever the scale was before.
    target.SetLocalScale({targetScale, targetScale, targetScale});
    return target.GetWorld().GetTweens().Scale(target, {1, 1, 1}, {.seconds = duration, .ease = ease});
}

void UIEffectUtil::DestroyOnDisable(GameObject& effect) { effect.Add<UIEffectDestroyOnDisable>(); }

// ---- effects by name ----

static GameObject* ChildOf(const GameObject& target, const String& name) {
    for (const auto& child : target.Children())
        if (child->Name() == name) return child.get();
    return nullptr;
}

void UIEffectUtil::AttachUIEffectTexture(const String& effectPath, GameObject& target, const String& name) {
    // The path counts only when the child is made; a later call with the same name and another
    // path plays the first effect again.
    GameObject* child = ChildOf(target, name);
    if (!child) {
        child = &target.GetWorld().Create(name, &target);
        child->SetLayer(target.Layer());
        UIEffectTexture& made = child->Add<UIEffectTexture>();
        made.SetEffect("default", effectPath);
        made.parent = target.Get<UIWidget>();
    }
    // Must come before Spawn, since a UIEffectTexture shows nothing while its object is inactive.
    child->SetActive(true);
    if (UIEffectTexture* effect = child->Get<UIEffectTexture>()) effect->Spawn("default");
}
void UIEffectUtil::DisableUIEffectTexture(GameObject& target, const String& name) {
    if (GameObject* child = ChildOf(target, name)) child->SetActive(false);
}

void UIEffectUtil::AttachRarityEffect(int32_t rarity, GameObject& target) {
    // Visits all four names, so that an icon used again loses its former glow: rarity 6 switches
    // EftRarity6 on and 5, 7 and 8 off, and 0 switches all of them off.
    for (int32_t each = 5; each <= 8; ++each) {
        const String name = Format("EftRarity{0}", each);
        if (each == rarity) AttachUIEffectTexture(Format("Ui/Prefab/Effect/PrefabEffect_Item_T{0}", each), target, name);
        else DisableUIEffectTexture(target, name);
    }
}

void UIEffectUtil::AttachHeroOpEffect(const ItemSchema* item, const ActorSchema* hero, GameObject& target) {
    // Without an item or a hero this is false, which is how DetachHeroOpEffect switches the effect
    // off.
    const bool applies = item && hero && ItemTypeUtil::IsEquipment(item->type) && !ItemTypeUtil::IsRune(item->type) &&
                         item->MatchHeroBonusRequirement(hero->race);
    if (applies) AttachUIEffectTexture("Ui/Prefab/Effect/PrefabEffect_Item_HeroOp", target, "EftHeroOp");
    else DisableUIEffectTexture(target, "EftHeroOp");
}

void UIEffectUtil::AttachAwkSkillEmptyEffect(bool isNull, GameObject& target) {
    if (isNull) AttachUIEffectTexture("Ui/Prefab/Effect/PrefabEffect_AwakenSkillEmpty", target, "AwkSkillEmpty");
    else DisableUIEffectTexture(target, "AwkSkillEmpty");
}

}  // namespace game
