#pragma once

#include <string>
#include <vector>

#include "engine/json/Json.h"

namespace content {

using engine::Json;

/// A note of a written line. Beats count from the line's start.
struct LineNote {
    double beat, beats;
    int pitch;  // as instruments number them: 60 is the middle c
    double loudness;
    bool isShort;
};

/// 'a4:1 d5 e | a:2 f#': name, octave, ':' beats; what is left out stays as it was. '-' rests, '&' ties, ' is short, ! strong and a
/// comma soft. '|' ends a bar. Throws with `where` when a bar isn't full.
std::vector<LineNote> ReadLine(std::string_view text, double beatsPerBar, const std::string& where);

struct Chord {
    double beat, beats;
    std::vector<int> tones;  // 0 to 11, as played: moved into the tune's mode
    int bass, root;
};
/// 'D | G/B:2 A7:1': chords share their bar evenly unless a length stands there.
std::vector<Chord> ReadChords(std::string_view text, double beatsPerBar, const std::string& where);

/// What one player does at one time.
struct ScoreNote {
    std::string player;
    double beat, beats;
    int pitch;  // for drums: the letter of the kit's sound
    double loudness;
    bool tied = false;
    std::string line;  // the written line that it is from; empty: from a pattern
    bool echo = false;
};

/// A tune with everything musical decided: notes, chords, bars. Nothing of it sounds yet.
struct Score {
    std::vector<ScoreNote> notes;
    std::vector<Chord> harmony;
    int bars = 0;
    double beatsPerBar = 0;
    std::vector<double> barSeconds;  // where each bar begins, and where the last one ends
    double swing = 0;

    double SecondOf(double beat) const;
    double SecondsPerBeat(double beat) const;
};

/// A tune of music.json: members of a variation stand before those of the tune that it is of.
class Tune {
public:
    Tune(const Json& music, const Json& entry) : music(music), entry(entry), base(music["tunes"][entry["of"].Text()]) {}

    const Json& operator[](const char* name) const { return entry.Has(name) ? entry[name] : base[name]; }
    std::string Name() const { return std::string(entry.Name()); }
    const Json& Music() const { return music; }
    /// The form's sections in playing order.
    std::vector<const Json*> Form() const;

private:
    const Json &music, &entry, &base;
};

Score ReadScore(const Tune& tune);

/// Wrong notes: strangers to the chord on strong beats, semitone clashes, parallel fifths and octaves of the outer voices, notes that
/// the instrument doesn't have. Empty: none.
std::vector<std::string> FindWrongNotes(const Tune& tune);

}  // namespace content
