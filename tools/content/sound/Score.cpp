/*
 * Turns the text of a tune into timed notes and checks the result against rules of harmony. Lines
 * and chords are parsed bar by bar, then the arranger goes through the form section by section,
 * bends pitches to the mode, and lets each part play a line, a chord pattern or drums. Times stay
 * in beats from the start of the tune; the score turns them into seconds through a table of bar
 * starts, which is built last because it needs the final number of bars. The checker runs the same
 * arranger, so it judges the notes that would be played. Text that can't be read throws with the
 * tune, section and often the bar.
 */
#include "tools/content/sound/Score.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <stdexcept>

#include "engine/base/Sort.h"
#include "tools/content/sound/Blocks.h"

namespace content {
namespace {

// Tolerance in beats: lengths such as a third of a bar don't add up exactly.
constexpr double Close = 1e-6;

// Gives one part more than there are marks, empty ones included, so the number of parts between
// '|' is the number of bars. The parts point into `text`, which must outlive them.
std::vector<std::string_view> Split(std::string_view text, char mark) {
    std::vector<std::string_view> parts;
    for (size_t at = 0; at <= text.size();) {
        const size_t end = std::min(text.find(mark, at), text.size());
        parts.push_back(text.substr(at, end - at));
        at = end + 1;
    }
    return parts;
}

std::vector<std::string_view> Words(std::string_view text) {
    std::vector<std::string_view> words;
    for (const std::string_view word : Split(text, ' '))
        if (!word.empty()) words.push_back(word);
    return words;
}

// The % of C++ keeps the sign, so -1 % 12 is -1; adding `by` brings it to 11.
int Modulo(int value, int by) { return (value % by + by) % by; }

/// Semitones above c; moves `text` past the name.
int TakePitch(std::string_view& text) {
    constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // a to g
    // The text must start with a letter from a to g, in either case, or the index leaves the
    // table; callers check user text first. The result isn't wrapped: cb is -1 and b# is 12, so in
    // a line cb4 lands just below c4 and not an octave higher.
    int pitch = steps[(text[0] | 32) - 'a'];
    text.remove_prefix(1);
    if (!text.empty() && (text[0] == '#' || text[0] == 'b')) {
        pitch += text[0] == '#' ? 1 : -1;
        text.remove_prefix(1);
    }
    return pitch;
}
bool IsNoteName(char c) { return (c | 32) >= 'a' && (c | 32) <= 'g'; }

// Takes digits, dots and signs from the front, so "+12@-4" gives 12 and leaves "@-4". Without a
// number it gives 0 and moves nothing, which the line reader then rejects as a length.
double TakeNumber(std::string_view& text) {
    const size_t end = std::min(text.find_first_not_of("0123456789.-+"), text.size());
    const double value = std::strtod(std::string(text.substr(0, end)).c_str(), nullptr);
    text.remove_prefix(end);
    return value;
}

// Semitones above the root; no name means a major chord. The ninth is 14 here, and the chord
// reader wraps it into the octave.
const std::vector<int>& Quality(std::string_view name, const std::string& where) {
    static const std::map<std::string, std::vector<int>, std::less<>> qualities = {
        {"", {0, 4, 7}},       {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},    {"M7", {0, 4, 7, 11}},
        {"m7", {0, 3, 7, 10}}, {"sus4", {0, 5, 7}},      {"sus2", {0, 2, 7}},     {"dim", {0, 3, 6}},
        {"o7", {0, 3, 6, 9}},  {"m7b5", {0, 3, 6, 10}},  {"6", {0, 4, 7, 9}},     {"m6", {0, 3, 7, 9}},
        {"5", {0, 7}},         {"9", {0, 4, 7, 10, 14}}, {"add9", {0, 4, 7, 14}}, {"aug", {0, 4, 8}},
    };
    const auto found = qualities.find(name);
    if (found == qualities.end()) throw std::runtime_error(where + ": no chord \"" + std::string(name) + '"');
    return found->second;
}

template <class T>
bool Contains(const std::vector<T>& all, T one) {
    return std::find(all.begin(), all.end(), one) != all.end();
}

/// 'clarinet=~lead+12@-4': who plays what, how much higher and how loud.
struct Part {
    std::string player, what;
    // In semitones: "+12" is one octave up. It is added after the mode has bent the note.
    int octave = 0;
    double loudness = 1;
    bool below = false;  // chord tones below the line instead of the line

    Part(std::string_view text, const std::string& where) {
        const size_t equals = text.find('=');
        if (equals == text.npos) throw std::runtime_error(where + ": \"" + std::string(text) + "\" names no line or pattern");
        player = text.substr(0, equals);
        text.remove_prefix(equals + 1);
        if (text.starts_with('~')) {
            below = true;
            text.remove_prefix(1);
        }
        // The first '+', '-' or '@' ends the name, so lines and patterns can't have these in
        // theirs. In the example above, `what` is "lead", `octave` 12, and `loudness` the gain for
        // -4.
        const size_t end = std::min(text.find_first_of("+-@"), text.size());
        what = text.substr(0, end);
        text.remove_prefix(end);
        if (!text.empty() && text[0] != '@') octave = int(TakeNumber(text));
        if (text.starts_with('@')) {
            text.remove_prefix(1);
            loudness = Gain(TakeNumber(text));
        }
        if (!text.empty()) throw std::runtime_error(where + ": \"" + std::string(text) + "\" after \"" + player + '=' + what + '"');
    }
};

/// Writes one tune's notes, section by section.
class Arranger {
public:
    explicit Arranger(const Tune& tune)
        : tune(tune), music(tune.Music()), mode(music["modes"][tune["mode"].Text()]), shift(tune["shift"].Int()) {
        std::string_view key = tune["key"].Text("C");
        tonic = Modulo(TakePitch(key), 12);
        score.beatsPerBar = beats = tune["beats"].Double();
        // Bars are divided by this number later on, so it must be above zero.
        if (beats <= 0) throw std::runtime_error(tune.Name() + ": no beats");
    }

    // The order matters: the sections add up the bars, and both the rest at the end and the table
    // of bar starts count back from the total. The score is moved out, so an arranger writes only
    // once.
    Score Write() {
        for (const Json* entry : tune.Form()) WriteSection(*entry);
        Breathe();
        const double pace = 60 / tune["bpm"].Double(100), slow = tune["slow"].Double(1);
        // Holds the start of each bar and, as one more entry, the end of the last. Four bars of 4
        // beats at 120 bpm with "slow" 1.5 give 0, 2, 4, 7, 10.
        score.barSeconds = {0};  // the last two bars may take longer
        for (int bar = 0; bar < score.bars; ++bar)
            score.barSeconds.push_back(score.barSeconds.back() + beats * pace * (score.bars - bar <= 2 ? slow : 1));
        score.swing = tune["swing"].Double();
        return std::move(score);
    }

private:
    /// Another mode: some steps of the scale move.
    int Bend(int pitch) const {
        // The mode is looked up by the distance from the tonic as written, and steps it doesn't
        // list stay put. In C, a mode that maps 4 to 3 turns 64 into 64 + 3 - 4 = 63; the shift
        // moves everything afterwards.
        const int step = Modulo(pitch - tonic, 12);
        return pitch + mode[std::to_string(step)].Int(step) - step + shift;
    }

    // A straight line over the current section: from 0.5 to 1 in 16 beats, the note at beat 8 of
    // the section gets 0.75.
    double LoudAt(double beat) const { return loudFrom + (loudTo - loudFrom) * (beat - start) / (bars * beats); }

    // An entry holds the section's name, its parts, and a loudness or a pair of them to move
    // between. The chords, start, length and loudness must be set before the parts are written,
    // since all the writers read them.
    void WriteSection(const Json& entry) {
        const Json& section = tune["sections"][entry[0].Text()];
        const std::string where = tune.Name() + " " + std::string(entry[0].Text());
        chords = ReadChords(section["chords"].Text(), beats, where);
        bars = int(Split(section["chords"].Text(), '|').size());
        start = score.bars * beats;
        written = chords;
        if (tune["backwards"].Bool()) {
            std::reverse(chords.begin(), chords.end());
            // What ended last now begins first: in 16 beats, a chord at 0 lasting 4 moves to 12.
            // Reversing the list as well keeps it in order of time.
            for (Chord& chord : chords) chord.beat = bars * beats - chord.beat - chord.beats;
            written = chords;
        }
        for (Chord& chord : chords) {
            chord.beat += start;
            for (int& tone : chord.tones) tone = Modulo(Bend(tone), 12);
            // Bending can bring two tones onto the same pitch. The voicings count the tones of a
            // chord to find its inversions, so doubles have to go.
            std::sort(chord.tones.begin(), chord.tones.end());
            chord.tones.erase(std::unique(chord.tones.begin(), chord.tones.end()), chord.tones.end());
            chord.bass = Modulo(Bend(chord.bass), 12);
            chord.root = Modulo(Bend(chord.root), 12);
        }
        // Sections arrive in order of time, so the harmony stays sorted, and the search for the
        // chord at a beat relies on that.
        score.harmony.insert(score.harmony.end(), chords.begin(), chords.end());
        loudFrom = entry[2].IsList() ? entry[2][0].Double() : entry[2].Double();
        loudTo = entry[2].IsList() ? entry[2][1].Double() : loudFrom;

        const std::string parts = std::string(entry[1].Text()) + " " + std::string(tune["add"].Text());
        for (const std::string_view text : Words(parts)) {
            Part part(text, where);
            // A swap such as "cello-12" hands the part to the cello, 12 semitones lower, and
            // "none" drops it. Players not listed keep their part.
            std::string_view other = tune["swap"][part.player].Text(part.player);  // another player, perhaps lower
            if (const size_t dash = other.find('-'); dash != other.npos) {
                part.octave -= std::atoi(std::string(other.substr(dash + 1)).c_str());
                other = other.substr(0, dash);
            }
            if (other == "none") continue;
            part.player = other;
            const Json& instrument = music["instruments"][part.player];
            if (!instrument.IsObject()) throw std::runtime_error(where + ": no instrument \"" + part.player + '"');
            // A line of the section comes before a pattern of the same name, and a pattern of the
            // tune before the common one.
            if (section.Has(part.what)) {
                WriteLine(part, ReadLine(section[part.what].Text(), beats, where + " " + part.what));
                continue;
            }
            const Json& own = tune["patterns"][part.what];
            const std::string_view pattern = own.IsText() ? own.Text() : music["patterns"][part.what].Text();
            if (pattern.empty()) throw std::runtime_error(where + ": no line or pattern \"" + part.what + '"');
            if (instrument["model"].Text() == "kit") WriteDrums(part, pattern);
            else WritePattern(part, instrument, pattern);
        }
        // Moves on only now, because `start` and the bars of this section must hold for all its
        // parts.
        score.bars += bars;
    }

    void WriteLine(const Part& part, std::vector<LineNote> notes) {
        if (part.below)
            for (LineNote& note : notes) {
                // Finds the last written chord that begins at or before the note. The second voice
                // takes the nearest tone of it from 3 to 9 semitones below, or else the octave: e
                // at 64 over C major tries 61, then settles on c at 60. Line and chord are both
                // unbent here; the mode comes later.
                size_t at = written.size() - 1;
                while (at > 0 && written[at].beat > note.beat + Close) --at;
                int pitch = note.pitch - 12;
                for (int p = note.pitch - 3; p > note.pitch - 10; --p)
                    if (Contains(written[at].tones, Modulo(p, 12))) {
                        pitch = p;
                        break;
                    }
                note.pitch = pitch;
            }
        if (tune["backwards"].Bool()) {
            std::reverse(notes.begin(), notes.end());
            for (LineNote& note : notes) note.beat = bars * beats - note.beat - note.beats;
        }
        // The checker groups notes by this name. The leading '~' also keeps a second voice from
        // counting as the lead there.
        const std::string line = (part.below ? "~" : "") + part.what + std::to_string(part.octave);
        std::string_view missing = tune["missing"].Text();
        const int lost = missing.empty() ? -1 : Modulo(TakePitch(missing), 12);
        double end = -1;
        for (const LineNote& note : notes) {
            const int pitch = Bend(note.pitch) + part.octave;
            // Compares without the shift, so the lost note is named in the tune's own key. It
            // leaves a gap, and as `end` stays behind, the note after it doesn't count as joined.
            if (lost >= 0 && Modulo(pitch - shift, 12) == lost) continue;
            const double beat = start + note.beat, loudness = note.loudness * part.loudness * LoudAt(beat);
            // A short note sounds for 0.45 of its length, but `end` below uses the full length, so
            // the next one still counts as following without a gap.
            score.notes.push_back({part.player, beat, note.beats * (note.isShort ? 0.45 : 1), pitch, loudness, end == note.beat, line});
            end = note.beat + note.beats;
            // Names the instrument and the delay in beats. The copy carries no line name and is
            // marked as an echo, which the checker skips.
            if (const Json& late = tune["late"]; late.size())  // an echo on another instrument
                score.notes.push_back(
                    {std::string(late[0].Text()), beat + late[1].Double(), note.beats, pitch, loudness * 0.45, false, {}, true});
        }
    }

    /// 'D.t.|D.tt': steps share the bar, bars take turns.
    void WriteDrums(const Part& part, std::string_view pattern) {
        const auto turns = Split(pattern, '|');
        for (int bar = 0; bar < bars; ++bar) {
            // Turns count from the start of the section. With 4 beats, "D.t." puts D on beat 0 and
            // t on beat 2; eight signs would make steps of half a beat. The letter itself is
            // stored as the pitch.
            const std::string_view steps = turns[size_t(bar) % turns.size()];
            for (size_t i = 0; i < steps.size(); ++i) {
                if (steps[i] == '.') continue;
                const double beat = start + (bar + double(i) / double(steps.size())) * beats;
                score.notes.push_back({part.player, beat, 0.5, steps[i], part.loudness * LoudAt(beat), false, {}});
            }
        }
    }

    /// '0.5: 0 1 2 1': the length of a step, then tones of the chord from below, r for its root, f for the fifth ...
    void WritePattern(const Part& part, const Json& instrument, std::string_view pattern) {
        const size_t colon = pattern.find(':');
        const std::vector<std::string_view> steps = Words(pattern.substr(colon + 1));
        const bool held = pattern.starts_with("hold");
        // The step must be longer than zero, or the loop over a chord would never advance. "hold"
        // has no steps: the first word sounds for the whole chord.
        const double unit = held ? 0 : std::strtod(std::string(pattern.substr(0, colon)).c_str(), nullptr);
        const double legato = instrument["legato"].Double(1) != 0 ? 1 : 0.8;
        const int centre = instrument["centre"].Int() + part.octave, floor = instrument["range"][0].Int() + part.octave;
        const auto add = [&](double beat, double length, int pitch, double loudness) {
            score.notes.push_back({part.player, beat, length, pitch, loudness, false, {}});
        };
        int low = centre - 5;  // voicings move as little as they can
        for (const Chord& chord : chords) {
            std::vector<int> ladder;
            for (int p = centre - 9; p < centre + 30; ++p)
                if (Contains(chord.tones, Modulo(p, 12))) ladder.push_back(p);
            size_t first = 0;
            // Tries each inversion and takes the one whose lowest tone is nearest to the last; on
            // a tie the lower wins. With centre 60, `low` starts at 55: C major begins on g at 55,
            // then F major has 53 and 57 equally near and takes 53.
            for (size_t i = 1; i < std::min(chord.tones.size(), ladder.size()); ++i)
                if (std::abs(ladder[i] - low) < std::abs(ladder[first] - low)) first = i;
            low = ladder[first];
            ladder.erase(ladder.begin(), ladder.begin() + long(first));

            // The lowest bass note the instrument can reach: for a floor of 40 and a bass of c, 40
            // + 8 = 48.
            const int ground = floor + Modulo(chord.bass - floor, 12);
            const auto toneFrom = [&](int from, int to, int otherwise, bool notBass) {
                for (int p = ground + from; p < ground + to; ++p)
                    if (Contains(chord.tones, Modulo(p, 12)) && !(notBass && Modulo(p, 12) == chord.bass)) return p;
                return otherwise;
            };
            // Both are measured from the bass, not the root, and must belong to the chord. Over
            // C/E the fifth becomes c, 8 above e, and the third g, 3 above. If there is no such
            // tone, the octave and the bass itself stand in.
            const int fifth = toneFrom(5, 9, ground + 12, true), third = toneFrom(3, 6, ground, false);
            const auto pick = [&](char c) {
                switch (c) {
                    case 'r':
                        return ground;
                    case 'o':
                        return ground + 12;
                    case 'f':
                        return fifth;
                    case 't':
                        return third;
                    case 'F':
                        return fifth - 12 >= floor ? fifth - 12 : fifth;
                    default:
                        // A digit beyond the ladder plays its top tone.
                        return ladder[std::min(size_t(c - '0'), ladder.size() - 1)];
                }
            };
            if (held) {
                for (size_t i = 0; i < steps[0].size(); ++i)
                    add(chord.beat + 0.02 * double(i), chord.beats, pick(steps[0][i]), part.loudness * LoudAt(chord.beat));
                continue;
            }
            // Stops just short, so that rounding can't add a step on the first beat of the next
            // chord.
            const double end = chord.beat + chord.beats - Close;
            for (double beat = chord.beat; beat < end; beat += unit) {
                // Counts from the start of the section, so the pattern runs on through chord
                // changes instead of starting again.
                const size_t i = size_t(std::lround((beat - start) / unit));
                std::string_view word = steps[i % steps.size()];
                if (beat == chord.beat && beat > start && (steps[0] == "r" || steps[0] == "o"))
                    word = "r";  // a new chord begins on its own bass note
                // A '_' lengthens the note before it and was counted there: in "r _ 0 ." the r
                // lasts two steps. Lengthening stops at the end of the chord, so a '_' that opens
                // the next chord is silent unless the bass note above took its place.
                if (word == "." || word == "_") continue;
                int span = 1;
                while (steps[(i + size_t(span)) % steps.size()] == "_" && beat + span * unit < end) ++span;
                // Several signs in one word make a chord, rolled slightly from the first sign on,
                // with the later tones a little softer.
                for (size_t j = 0; j < word.size(); ++j)
                    add(beat + 0.015 * double(j), unit * span * legato, pick(word[j]), part.loudness * LoudAt(beat) * (j ? 0.9 : 1));
            }
        }
    }

    /// The band breathes before it starts again.
    void Breathe() {
        const double rest = tune["rest"].Double(), breath = score.bars * beats - rest;
        // Runs even without a rest, and then removes echoes that would start after the end. With a
        // rest of 1 in 16 beats, a note at 14 is cut to at most 1 beat, but none becomes shorter
        // than 0.3.
        std::erase_if(score.notes, [&](const ScoreNote& note) { return note.beat >= breath - Close; });
        if (rest)
            for (ScoreNote& note : score.notes) note.beats = std::max(0.3, std::min(note.beats, breath - note.beat));
    }

    const Tune& tune;
    const Json &music, &mode;
    const int shift;
    int tonic = 0, bars = 0;
    double beats = 0, start = 0, loudFrom = 0, loudTo = 0;
    std::vector<Chord> chords, written;  // as played, and as written: in the tune's own key, from the section's start
    Score score;
};

}  // namespace

std::vector<LineNote> ReadLine(std::string_view text, double beatsPerBar, const std::string& where) {
    std::vector<LineNote> notes;
    double at = 0, length = 1;
    // Octave and length carry over to the next notes, across bars too: "c5:0.5 e g:1" gives 72,
    // 76, 79 with 0.5, 0.5 and 1 beats. The octave changes only where written, so "b4 c" falls to
    // c4.
    int octave = 4, bar = 0;
    for (const std::string_view part : Split(text, '|')) {
        const std::string place = where + ", bar " + std::to_string(++bar) + ": ";
        for (const std::string_view word : Words(part)) {
            std::string_view rest = word;
            const char first = rest[0];
            int pitch = 0;
            if (first == '-' || first == '&') rest.remove_prefix(1);
            else if (first >= 'a' && first <= 'g') pitch = TakePitch(rest);
            else throw std::runtime_error(place + '\'' + std::string(word) + '\'');
            if (!rest.empty() && rest[0] >= '0' && rest[0] <= '9') {
                octave = rest[0] - '0';
                rest.remove_prefix(1);
            }
            if (rest.starts_with(':')) {
                rest.remove_prefix(1);
                length = TakeNumber(rest);
            }
            if (rest.find_first_not_of("!',") != rest.npos || length <= 0 || (first == '&' && notes.empty()))
                throw std::runtime_error(place + '\'' + std::string(word) + '\'');
            // A tie makes the last note longer instead of adding one, and is the way to hold a
            // note over a bar line.
            if (first == '&') notes.back().beats += length;
            else if (first != '-')
                notes.push_back({at, length, 12 * (octave + 1) + pitch,
                                 rest.find('!') != rest.npos   ? 1.15
                                 : rest.find(',') != rest.npos ? 0.8
                                                               : 1,
                                 rest.find('\'') != rest.npos});
            at += length;
        }
        // Checked after each bar, so the message names the bar with the mistake and not the end of
        // the line.
        if (std::abs(at - beatsPerBar * bar) > Close)
            throw std::runtime_error(place + "ends at beat " + std::to_string(at) + ", not " + std::to_string(beatsPerBar * bar));
    }
    return notes;
}

std::vector<Chord> ReadChords(std::string_view text, double beatsPerBar, const std::string& where) {
    std::vector<Chord> chords;
    int bar = 0;
    for (const std::string_view part : Split(text, '|')) {
        double at = beatsPerBar * bar++;
        const auto names = Words(part);
        for (std::string_view name : names) {
            // Chords without a length share the bar equally by their number, whatever the others
            // say: in 4 beats, "C:3 G" gives G 2 beats and fails the check below.
            double length = beatsPerBar / double(names.size());
            // The length goes first because it stands behind the bass: "Am7/G:2" leaves "Am7/G",
            // then "Am7" over G.
            if (const size_t colon = name.find(':'); colon != name.npos) {
                std::string_view number = name.substr(colon + 1);
                length = TakeNumber(number);
                name = name.substr(0, colon);
            }
            std::string_view bass;
            if (const size_t slash = name.find('/'); slash != name.npos) {
                bass = name.substr(slash + 1);
                name = name.substr(0, slash);
            }
            if (name.empty() || !IsNoteName(name[0]) || (!bass.empty() && !IsNoteName(bass[0])))
                throw std::runtime_error(where + ": no chord \"" + std::string(name) + '"');
            Chord chord{at, length, {}, 0, Modulo(TakePitch(name), 12)};
            // Taking the root has already moved `name` on, so only the quality is left to look up.
            for (const int step : Quality(name, where)) chord.tones.push_back((chord.root + step) % 12);
            std::sort(chord.tones.begin(), chord.tones.end());
            chord.bass = bass.empty() ? chord.root : Modulo(TakePitch(bass), 12);
            chords.push_back(std::move(chord));
            at += length;
        }
        if (std::abs(at - beatsPerBar * bar) > Close)
            throw std::runtime_error(where + ": chords of bar " + std::to_string(bar) + " don't fill it");
    }
    return chords;
}

double Score::SecondOf(double beat) const {
    // The small addition keeps a beat rounded to just below a bar line in the right bar. Beats
    // past the end run on at the pace of the last bar. There must be at least one bar.
    const size_t bar = std::min(size_t(beat / beatsPerBar + 1e-9), size_t(bars - 1));
    double x = beat - double(bar) * beatsPerBar;
    // Only notes halfway between beats come later: with a swing of 0.3, beat 0.5 sounds at 0.65.
    if (swing && std::abs(x - std::floor(x) - 0.5) < 0.01) x += swing / 2;
    return barSeconds[bar] + x * SecondsPerBeat(beat);
}

double Score::SecondsPerBeat(double beat) const {
    const size_t bar = std::min(size_t(beat / beatsPerBar + 1e-9), size_t(bars - 1));
    return (barSeconds[bar + 1] - barSeconds[bar]) / beatsPerBar;
}

std::vector<const Json*> Tune::Form() const {
    std::vector<const Json*> form;
    if (entry.Has("take"))  // some sections of the other tune
        for (const Json& index : entry["take"]) form.push_back(&base["form"][size_t(index.Int())]);
    else
        for (const Json& section : (*this)["form"]) form.push_back(&section);
    return form;
}

Score ReadScore(const Tune& tune) { return Arranger(tune).Write(); }

std::vector<std::string> FindWrongNotes(const Tune& tune) {
    const Score score = ReadScore(tune);
    const double beats = score.beatsPerBar;
    // A set, so that faults come out in order of bars and the same text appears once.
    std::set<std::pair<int, std::string>> faults;
    const auto fault = [&](const ScoreNote& note, const std::string& text) {
        const int bar = int(note.beat / beats) + 1;
        faults.insert(
            {bar, tune.Name() + ", bar " + std::to_string(bar) + ": " + note.player + " " + std::to_string(note.pitch) + " " + text});
    };
    std::vector<const ScoreNote*> pitched;
    std::map<std::pair<std::string, std::string>, std::vector<const ScoreNote*>> lines;
    std::vector<const ScoreNote*> top;
    for (const ScoreNote& note : score.notes) {
        const Json& instrument = tune.Music()["instruments"][note.player];
        if (instrument["model"].Text() == "kit") continue;
        if (note.echo) continue;  // it may rub
        pitched.push_back(&note);
        if (note.pitch < instrument["range"][0].Int() || note.pitch > instrument["range"][1].Int()) fault(note, "isn't on the instrument");
        if (!note.line.empty()) lines[{note.player, note.line}].push_back(&note);
        // The outer voices are judged by the lead alone, whichever instrument plays it.
        if (note.line.starts_with("lead")) top.push_back(&note);
    }
    const auto chordAt = [&](double beat) -> const Chord& {
        size_t at = score.harmony.size() - 1;
        while (at > 0 && score.harmony[at].beat > beat + Close) --at;
        return score.harmony[at];
    };
    const auto isStrong = [&](double beat) {
        const double x = std::fmod(beat, beats);
        for (const double strong : beats == 4   ? std::vector<double>{0, 2}
                                   : beats == 7 ? std::vector<double>{0, 2, 4}
                                   : beats == 3 ? std::vector<double>{0}
                                                : std::vector<double>{0, 3})
            if (std::abs(x - strong) < 0.0005) return true;
        return false;
    };
    // How far, in semitones, a stranger may be from the note that resolves it.
    const int step = tune["mode"].Text() == "desert" ? 3 : 2;
    for (auto& [key, line] : lines) {
        engine::Sort(line, [](auto* a, auto* b) { return a->beat < b->beat; });
        for (size_t i = 0; i < line.size(); ++i) {
            const ScoreNote &note = *line[i], *next = i + 1 < line.size() ? line[i + 1] : nullptr;
            if (!isStrong(note.beat)) continue;
            std::vector<int> tones = chordAt(note.beat).tones;
            tones.push_back(chordAt(note.beat).bass);
            const auto fits = [&](const ScoreNote& n) { return Contains(tones, Modulo(n.pitch, 12)); };
            // A note outside its chord on a strong beat is forgiven if its line moves on by a
            // small step within two beats: over C major, f to e passes, while f to a is reported.
            if (!fits(note) && !(next && std::abs(next->pitch - note.pitch) <= step && next->beat - note.beat <= 2.01))
                fault(note, "is a stranger to its chord");
            for (const ScoreNote* other : pitched) {
                const int apart = std::abs(other->pitch - note.pitch);
                // Counts only notes that were already sounding and last on, a semitone or an
                // octave more apart, against a note of some length. If both belong to the chord,
                // as b and c do in CM7, the rub is meant.
                if (other != &note && other->beat <= note.beat + 0.01 && other->beat + other->beats > note.beat + 0.3 &&
                    (apart == 1 || apart == 13) && note.beats >= 0.9 && !(fits(note) && fits(*other)))
                    fault(note, "clashes with " + other->player + " " + std::to_string(other->pitch));
            }
        }
    }
    const auto outer = [&](double beat) {
        // 0 means that no such voice sounds, and the comparison below then skips the chord.
        int high = 0, low = 0;
        for (const ScoreNote* note : top)
            if (note->beat <= beat + 0.01 && beat < note->beat + note->beats) high = std::max(high, note->pitch);
        static const std::set<std::string> deep = {"bass", "cello", "harp", "organ", "lute"};
        for (const ScoreNote* note : pitched)
            if (note->beat <= beat + 0.01 && deep.contains(note->player) && note->beat + std::max(note->beats, 2.0) > beat + 0.01 &&
                Modulo(note->pitch, 12) == chordAt(beat).bass)
                low = low ? std::min(low, note->pitch) : note->pitch;
        return std::pair(high, low);
    };
    for (size_t i = 1; i < score.harmony.size(); ++i) {
        const double beat = score.harmony[i].beat;
        const auto [high1, low1] = outer(beat - 0.5);
        const auto [high2, low2] = outer(beat);
        if (!high1 || !high2 || !low1 || !low2) continue;
        const int apart = Modulo(high1 - low1, 12);
        // Compares half a beat before the change with the change itself. 67 over 48 and then 69
        // over 50 are both 7 apart within the octave, and both voices rise, so these are parallel
        // fifths. The product is zero if either voice stays.
        if (apart == Modulo(high2 - low2, 12) && (apart == 0 || apart == 7) && (high2 - high1) * (low2 - low1) > 0) {
            const int bar = int(beat / beats) + 1;
            faults.insert({bar, tune.Name() + ", bar " + std::to_string(bar) + ": parallel " + (apart ? "fifths" : "octaves")});
        }
    }
    std::vector<std::string> texts;
    for (const auto& [bar, text] : faults) texts.push_back(text);
    return texts;
}

}  // namespace content
