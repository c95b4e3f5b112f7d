#pragma once

#include "tools/content/sound/Layers.h"
#include "tools/content/sound/Score.h"

namespace content {

enum class TuneEnd {
    Loops,  // what sounds past the end is laid over the beginning
    Fades,
};

/// A tune played by the band, with room and at its written loudness.
Stereo PlayTune(const SoundTables& tables, const Tune& tune, TuneEnd end);

}  // namespace content
