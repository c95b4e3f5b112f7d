#pragma once

#include <string>

#include "tools/content/sound/Blocks.h"

namespace content {

/// Writes Ogg Vorbis. A sound that loops says so in its tags: LOOPSTART and LOOPLENGTH, in samples.
void WriteSound(const Stereo& sound, bool loops, const std::string& path);

}  // namespace content
