#pragma once

#include <string>

#include "engine/base/Ptr.h"
#include "tools/content/sound/Instruments.h"

namespace content {

/// The authored tables: sounds with their materials, and the band's instruments and scores.
struct SoundTables {
    engine::Ptr<const Json> sounds, music;

    static SoundTables Load(const std::string& folder);
    const Json& Instrument(std::string_view name) const;
};

/// One layer of a sound, mono. `loop` is how long a sound without end must last; 0 for others.
Wave MakeLayer(const SoundTables& tables, const Json& layer, Dice& dice, double pitch = 1, double loop = 0);

/// All layers of a sound in one place: the band's drums.
Wave MakeHit(const SoundTables& tables, std::string_view sound, Dice& dice);

/// A sound with its layers placed in time and space, brought to the loudness of its group. Takes differ a little.
Stereo MakeSound(const SoundTables& tables, std::string_view name, int take = 0);

}  // namespace content
