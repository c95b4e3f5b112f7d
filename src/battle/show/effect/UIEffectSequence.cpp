#include "battle/show/effect/UIEffectSequence.h"

#include <algorithm>

#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "ui/UILoader.h"

namespace game {

RECORD_IN(UIEffectSequence, Sequence, delay, gameObject)
MEMBERS(UIEffectSequence, sequences, lasts)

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

void UIEffectSequence::OnEnable() {
    for (const auto& part : sequences)
        if (part->gameObject) part->gameObject->SetActive(false);
    GetWorld().Start(*this, RunSequence());
}

Routine UIEffectSequence::RunSequence() {
    float time = 0;
    for (const auto& part : sequences) {  // in the order in which they come
        if (part->delay > time) co_await UnscaledSeconds(part->delay - time);
        time = std::max(time, part->delay);
        if (part->gameObject) part->gameObject->SetActive(true);
    }
    if (lasts > time) co_await UnscaledSeconds(lasts - time);
    Object().Destroy();
    if (const Func<void()> told = std::exchange(finished, nullptr)) told();
}

}  // namespace game
