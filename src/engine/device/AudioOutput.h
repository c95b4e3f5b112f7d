#pragma once

#include "engine/audio/Audio.h"

namespace engine {

/// The system's own output, and whatever takes its place when it is unplugged. Where there is none, time passes in silence.
std::unique_ptr<AudioDevice> OpenAudioOutput(AudioMixer& mixer);

}  // namespace engine
