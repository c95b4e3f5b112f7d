/*
 * Stands in while no interface has taken its place: shows nothing, but lets callers go on.
 */
#include "server/PlayerVoice.h"

namespace game {

static PlayerVoice silence;
// Set before any constructor of a static object runs, so none of them can find it null.
constinit PlayerVoice* PlayerVoice::current = &silence;

int32_t PlayerVoice::Block(const String&) { return 0; }
void PlayerVoice::Release(int32_t) {}
void PlayerVoice::SetMessage(const String&) {}
void PlayerVoice::Alert(const String&) {}
// Called at once, since what waits for the closing would otherwise never happen.
void PlayerVoice::Tell(const String&, Func<void()> closed) {
    if (closed) closed();
}
Routine PlayerVoice::AskRetry(Ptr<bool>) { co_return; }

}  // namespace game
