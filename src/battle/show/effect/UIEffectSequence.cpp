#include "battle/show/effect/UIEffectSequence.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {

RECORD_IN(UIEffectSequence, Sequence, delay, gameObject)
MEMBERS(UIEffectSequence, sequences, lasts)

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
