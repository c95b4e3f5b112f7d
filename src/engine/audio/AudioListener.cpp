/*
 * Remembers the listener that was enabled last and hands it out only while it is active, otherwise
 * null.
 */
#include "engine/audio/AudioListener.h"

#include "engine/object/Members.h"

namespace engine {

MEMBERS(AudioListener)

static PerWorld<Ref<AudioListener>> current;

AudioListener* AudioListener::Current() {
    AudioListener* found = current.Get();
    return found && found->IsActive() ? found : nullptr;
}

void AudioListener::OnEnable() { current = this; }

}  // namespace engine
