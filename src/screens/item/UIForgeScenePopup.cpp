/*
 * Plays the forge's working scene over the view and then lets the result open. Play fills the
 * popup and starts Run, which fades the panels, strikes at the times the worker gives, flashes and
 * closes with Ok. Only that Ok calls `result`; OnDestroy undoes the changes to the view on every
 * way out.
 */
#include "screens/item/UIForgeScenePopup.h"

#include <algorithm>

#include "account/economy/RewardPictures.h"
#include "data/RewardRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/audio/AudioClip.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISprite.h"
#include "screens/item/ForgeView.h"
#include "screens/item/UIEffectItemUpgradeResult.h"
#include "showcase/UIEffectUtil.h"
#include "showcase/ViewBackgroundManager.h"
#include "sound/BackgroundSoundManager.h"

namespace game {

MEMBERS(UIForgeScenePopup, sprThing, flash, upgradeEffect)

void UIForgeScenePopup::Play(ForgeView& view, const Ptr<ItemSchema>& item, UISoundType sound, Func<void()> result,
                             const GameResources& costs) {
    auto* popup = UIPopupBase::Show<UIForgeScenePopup>("Ui/Popup/Item/ForgeScenePopup", [result](UIPopupResult how) {
        if (how == UIPopupResult::Ok) result();
    });
    if (!popup) return result();
    // Run and OnDestroy both work through the view, so it is set before the routine starts.
    popup->view = &view;
    if (popup->sprThing) popup->sprThing->SetSprite(RewardPictures::OfItem(item->type, item->rarity));
    if (popup->upgradeEffect && !costs.empty()) popup->upgradeEffect->Run(costs);
    popup->panels.Add(view.Object());
    BackgroundSoundManager::Instance().PauseSoundFor(*popup);
    popup->GetWorld().Start(*popup, popup->Run(sound));
}

Routine UIForgeScenePopup::Run(UISoundType sound) {
    constexpr float FadeSeconds = 0.08f, FlashSeconds = 0.35f;  // the page has what comes of it already: nobody reads that before the work
    GetWorld().GetTweens().Run(this, 1, 0, {.seconds = FadeSeconds}, [this](float alpha) { panels.Show(alpha); });
    const ForgeView::Worker worker = view->StartWork();
    // A roll swells through all of the work, and what comes of it waits until the roll is over.
    const Ptr<AudioClip> roll = sound == UISoundType::ItemAwakeningAnim ? UISoundTable::Instance().GetAudioClip(sound) : nullptr;
    if (roll) UISoundTable::PlaySound(sound);
    float now = 0;
    for (const float blow : worker.blows) {
        // Blows are times since the start, in rising order: 0.5 and 1.2 give waits of 0.5 and 0.7
        // s.
        co_await Seconds(blow - now);
        now = blow;
        if (!roll) UISoundTable::PlaySound(sound);
        if (sprThing) UIEffectUtil::PushMotion(sprThing->Object(), 1.12f, 0.3f, Ease::OutCubic);
        if (GameObject* stage = ViewBackgroundManager::Instance().GetActorPosition(0))
            if (GameObject* sparks = UIEffectUtil::AttachEffect("Effect/Common/melee_hit", *stage, stage->Layer()))
                sparks->SetPosition(worker.where);
    }
    if (flash) {
        flash->Object().SetActive(true);
        GetWorld().GetTweens().Run(this, 0, 1, {.seconds = 0.3f}, [this](float alpha) { flash->SetAlpha(alpha); });
    }
    // With a roll of 3 s and the last blow at 2, this waits 1 s; with the last blow at 2.9, the
    // flash still gets its 0.35.
    co_await Seconds(std::max(FlashSeconds, roll ? roll->Length() - now : 0));
    Ok();
}

// The view may be gone by now, hence the check.
void UIForgeScenePopup::OnDestroy() {
    panels.Show(1);
    if (view) view->EndWork();
}

}  // namespace game
