/*
 * Serves the mixing of items: one class puts a fixed sprite on a result that is still wrapped, the
 * other plays an effect and two motions, one after the other, when something is selected. The
 * effect is kept in a field, so that the next selection or an unselect can remove it.
 */
#include "screens/item/UIItemMixResultInfo.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIEffectUtil.h"

namespace game {

MEMBERS(UIItemMixResultInfo, sprWrapped)
MEMBERS(UIEffectItemMixSelect, mixItem_1, mixItem_2, itemScaleDelay_1, itemScaleDelay_2, sequenceEffectPath, sequenceEffectTarget)

void UIItemMixResultInfo::OnRefresh() {
    UIItemInfo::OnRefresh();
    if (Source() && sprWrapped) sprWrapped->SetSprite("Icon_Equip_Weapon");
}

void UIEffectItemMixSelect::OnSelect() {
    // The old run is stopped first, or its remaining motions would mix with those of the new one.
    running.Stop();
    OnUnSelect();
    running = GetWorld().Start(*this, Run());
}
void UIEffectItemMixSelect::OnUnSelect() {
    // The field is emptied before the object is destroyed, so a second call finds nothing to do.
    if (const Ref<GameObject> old = std::exchange(effect, nullptr)) old->Destroy();
}
Routine UIEffectItemMixSelect::Run() {
    const auto stir = [](const Ref<GameObject>& thing) {
        if (thing) UIEffectUtil::PushMotion(*thing, 0.9f, 2, Ease::OutExpo);
    };
    if (sequenceEffectTarget && !sequenceEffectPath.empty())
        effect = UIEffectUtil::AttachEffect(sequenceEffectPath, *sequenceEffectTarget, sequenceEffectTarget->Layer());
    // The delays add up: with 0 and 0.15 the second item stirs without delay, the first 0.15
    // seconds after it.
    co_await Seconds(itemScaleDelay_2);
    stir(mixItem_2);
    co_await Seconds(itemScaleDelay_1);
    stir(mixItem_1);
}

}  // namespace game
