/*
 * Carries a recovery from its creation to the moment it runs, where the actor's gain is announced
 * if there was one; an actor who is gone by then is passed over.
 */
#include "battle/rules/actor/RecoveryCmd.h"

#include <algorithm>
#include <cmath>

namespace game {

// Turns 2.9 into 2, but 0 and less into 1, so callers must leave out empty recoveries themselves.
static float Whole(float amount) { return std::max(1.0f, std::trunc(amount)); }

RecoveryHpCmd& RecoveryHpCmd::Create(IActor& actor, float amount) {
    RecoveryHpCmd& command = Pop(&actor);
    command._amount = Whole(amount);
    return command;
}
void RecoveryHpCmd::OnRun() {
    const float gained = _actor ? _actor->IncreaseHp(_amount) : 0;
    if (gained > 0) _actor->Events().Healed(*_actor, {_actor.Get(), gained, false});
}

RecoveryMpCmd& RecoveryMpCmd::Create(IActor& actor, float amount) {
    RecoveryMpCmd& command = Pop(&actor);
    command._amount = Whole(amount);
    return command;
}
void RecoveryMpCmd::OnRun() {
    const float gained = _actor ? _actor->IncreaseMp(_amount) : 0;
    if (gained > 0) _actor->Events().MpRecorvered(*_actor, gained);
}

}  // namespace game
