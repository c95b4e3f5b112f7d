#pragma once

#include "engine/json/Json.h"
#include "tools/content/sound/Blocks.h"

namespace content {

using engine::Json;

/// One note of a pitched instrument.
struct Note {
    double hertz;
    double loudness;        // 0 to 1
    double seconds;         // as written; a damper ends it after that
    double longestOff = 9;  // seconds that the damper may take at most
    bool tied = false;      // goes on from the note before
};

/// A note on an instrument of music.json. What the table leaves out has a default: see the functions of the three models.
Wave PlayNote(const Json& instrument, const Note& note, Dice& dice);

/// Resonances of an instrument's or a room's body: [hertz, decibels, q]. A q of 0 cuts below (decibels < 0) or above.
std::vector<Biquad> Body(const Json& peaks);

}  // namespace content
