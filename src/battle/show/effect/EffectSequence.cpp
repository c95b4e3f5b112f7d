/*
 * Switches a list of objects on, each after its own delay. ResetSequence hides them and clears
 * their marks, and PlaySequence starts RunSequence, which looks at the list once a frame until
 * nothing is left to wait for.
 */
#include "battle/show/effect/EffectSequence.h"

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD_IN(EffectSequenceBase, Sequence, delay, gameObject)
MEMBERS(EffectSequenceBase, resetOnEnable, playOnEnable, sequences)
MAY_LACK(EffectSequenceBase, sequences)
MEMBERS(EffectSequence)

void EffectSequenceBase::OnEnable() {
    if (resetOnEnable) ResetSequence();
    if (playOnEnable) PlaySequence();
}

void EffectSequenceBase::ResetSequence() {
    // Stops the routine first, or it could switch on again what is hidden here.
    _running.Stop();
    for (const auto& part : sequences) {
        part->done = false;
        Show(part->gameObject, false);
    }
}
void EffectSequenceBase::PlaySequence() {
    _running.Stop();
    _running = GetWorld().Start(*this, RunSequence());
}

Routine EffectSequenceBase::RunSequence() {
    const double start = GetWorld().Clock().unscaledTime;
    for (bool waits = true; waits;) {
        // Delays count from the start, not from the part before: 0.5 and 0.7 come 0.2 s apart. The
        // difference is taken in double, so a long running time costs no precision.
        const auto elapsed = float(GetWorld().Clock().unscaledTime - start);
        waits = false;
        for (const auto& part : sequences) {
            // A part whose object is gone is passed over, so it cannot keep the routine waiting.
            if (!part->gameObject || part->done) continue;
            part->done = part->delay <= elapsed;
            if (part->done) part->gameObject->SetActive(true);
            else waits = true;
        }
        if (waits) co_await NextFrame();
    }
}

}  // namespace game
