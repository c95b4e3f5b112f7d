/*
 * Puts the opening words over a screen, plays their sequence, destroys their object and calls
 * back. If the template can't be made or lacks the component, the callback runs at once, so
 * whoever waits isn't stuck.
 */
#include "battle/show/effect/UIEffectSequence.h"

#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIEffectSequence, lasts)

void UIEffectSequence::PlayReadyGo(GameObject& screen, Func<void()> done) {
    GameObject* object = UILoader::Instantiate("Effect/UX/MissionEffect/Effect_UX_MissionCommonReadyGo_01");
    UIEffectSequence* words = object ? object->Get<UIEffectSequence>() : nullptr;
    if (!words) {
        if (object) object->Destroy();
        return done();
    }
    object->SetParent(&screen, true);
    UISoundTable::PlaySound(UISoundType::ReadyState);
    words->SetFinishCallback(std::move(done));
}

Routine UIEffectSequence::RunSequence() {
    // Taken before the sequence runs: if that takes 0.4 of 1 second, the wait below is 0.6.
    const double ends = GetWorld().Clock().unscaledTime + double(lasts);
    co_await EffectSequenceBase::RunSequence();
    co_await UnscaledSeconds(float(ends - GetWorld().Clock().unscaledTime));
    Object().Destroy();
    if (const Func<void()> told = std::exchange(finished, nullptr)) told();
}

}  // namespace game
