/*
 * Plays a short scene for an enchanted pet before its result is shown. Show opens the popup, puts
 * the pet's model into the viewer and starts Run, which moves and turns the model and closes with
 * Ok. That Ok leads the popup's callback on to the upgrade popup. Without item data or a popup,
 * Show goes straight to the result.
 */
#include "screens/item/UIPetEnchantEffectPopup.h"

#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "screens/item/UIItemUpgradePopup.h"
#include "showcase/UIModelViewer.h"

namespace game {

MEMBERS(UIPetEnchantEffectPopup, modelViewer, burstLightEffRoot, petRunFrom, petRunAnimSec, petRotationSec, burstLightEffDelay, popupDelay)

void UIPetEnchantEffectPopup::Show(const Ptr<ItemSchema>& before, const Ptr<ItemSchema>& pet, UIPopupCallback callback) {
    // Captured by value, because it runs after Show has returned.
    const auto showResult = [before, pet, callback] { UIItemUpgradePopup::Show(before, pet, callback); };
    const ItemData* data = pet->CachedItemData();
    auto* popup = data ? UIPopupBase::Show<UIPetEnchantEffectPopup>("Ui/Popup/Item/PetEnchantEffectPopup",
                                                                    [showResult, callback](UIPopupResult how) {
        // Any close other than Ok skips the result and goes to the caller.
        if (how == UIPopupResult::Ok) showResult();
        else if (callback) callback(how);
    })
                       : nullptr;
    if (!popup) return showResult();
    if (popup->modelViewer) popup->modelViewer->SetActorRaceType(data->petRaceType, 0).Refresh();
    popup->GetWorld().Start(*popup, popup->Run());
}

Routine UIPetEnchantEffectPopup::Run() {
    UISoundTable::PlaySound(UISoundType::PetEnchant);
    if (modelViewer) {
        constexpr float Sideways = -90;
        Tweens& tweens = GetWorld().GetTweens();
        GameObject& pet = modelViewer->Object();
        const Vec3 place = pet.LocalPosition();
        // Offsets are measured from the resting place: at -760 the model starts 760 units to one
        // side, and the tween brings the offset to 0.
        pet.SetLocalPosition(place + Vec3{petRunFrom, 0, 0});
        modelViewer->RotateModel(Sideways, true);
        modelViewer->ChangeCharacterState("nrun1");
        tweens.Run(&pet, petRunFrom, 0, {.seconds = petRunAnimSec, .ease = Ease::OutQuad},
                   [&pet, place](float x) { pet.SetLocalPosition(place + Vec3{x, 0, 0}); });
        // Starting a tween doesn't wait for it, so this pause of the same length keeps the turn
        // from beginning during the run.
        co_await Seconds(petRunAnimSec);
        tweens.Run(&pet, Sideways, 0, {.seconds = petRotationSec}, [viewer = modelViewer](float angle) {
            if (viewer) viewer->RotateModel(angle, true);
        });
        co_await Seconds(petRotationSec);
        modelViewer->ChangeCharacterState("social1");
    }
    co_await Seconds(burstLightEffDelay);
    if (burstLightEffRoot) burstLightEffRoot->SetActive(true);
    co_await Seconds(popupDelay);
    Ok();
}

}  // namespace game
