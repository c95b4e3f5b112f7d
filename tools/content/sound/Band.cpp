/*
 * Plays a tune from its score into a stereo recording. Notes are sorted by player, and each
 * player's notes are mixed into a bus that is filtered and added to the dry sum and, at its own
 * level, to what the room hears. The room then joins the sum, the end is folded back or trimmed,
 * and loudness is set last. Chance comes from dice seeded with names and note data, so the order
 * of their throws is part of the result.
 */
#include "tools/content/sound/Band.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <tuple>

#include "engine/base/Sort.h"

namespace content {
namespace {

constexpr double Tail = 4;  // seconds that may sound past the end

/// One player's notes. The same note again is one of three takes.
class Player {
public:
    Player(const SoundTables& tables, const Score& score, std::string_view name)
        : tables(tables), score(score), name(name), instrument(tables.Instrument(name)) {}

    void Play(const ScoreNote& note, Dice& dice, Stereo& out) {
        const double x = std::fmod(note.beat, score.beatsPerBar);
        // The first beat of a bar is strongest, other whole beats less, the rest least. With four
        // beats per bar, beat 4 gets 1.06, beat 5 gets 0.97 and beat 4.5 gets 0.9.
        const double accent = x < 0.01 ? 1.06 : std::abs(x - std::round(x)) < 0.01 ? 0.97 : 0.9;
        // Swells and fades over four bars: 1 at the start, 1.08 after two bars, then back.
        const double arc = 1 + 0.08 * std::sin(std::numbers::pi * std::fmod(note.beat / score.beatsPerBar, 4) / 4);
        const double loudness = note.loudness * accent * arc * (1 + 0.06 * dice.Uniform(-1, 1));
        const double second = score.SecondOf(note.beat) + instrument["loose"].Double(0.006) * dice.Normal() + 0.012;
        const Wave& wave = Take(note, std::clamp(int(loudness * 4), 0, 3), dice.Below(3));

        const bool kit = IsKit();
        // Pitch spreads an instrument across the stage: 24 steps above the centre shift it by the
        // whole spread. A kit stays in one place.
        const double place = std::clamp(
            instrument["place"].Double() + (kit ? 0 : instrument["spread"].Double() * (note.pitch - instrument["centre"].Int()) / 24), -1.0,
            1.0);
        // Keeps the power equal wherever the player sits: -1 is all left, 0 gives both sides about
        // 0.71, and 1 is all right.
        const double angle = (place + 1) * std::numbers::pi / 4;
        const size_t late = Samples(std::abs(place) * 0.0003), at = Samples(second);  // the far ear hears later
        for (size_t side = 0; side < 2; ++side) {
            const size_t from = at + ((side == 0) == (place > 0) ? late : 0);
            const float gain = float((side ? std::sin(angle) : std::cos(angle)) * loudness);
            for (size_t i = 0; i < wave.size() && from + i < out.Frames(); ++i) out.samples[2 * (from + i) + side] += wave[i] * gain;
        }
    }

private:
    bool IsKit() const { return instrument["model"].Text() == "kit"; }

    // Makes a take when it is first asked for and keeps it. Lengths count in hundredths of a
    // second, so nearly equal notes share one. The reference stays valid, because a map doesn't
    // move its elements.
    const Wave& Take(const ScoreNote& note, int strength, int take) {
        const double seconds = note.beats * score.SecondsPerBeat(note.beat);
        const auto key = std::tuple(note.pitch, int(seconds * 100 + 0.5), strength, note.tied, take);
        const auto [found, isNew] = takes.try_emplace(key);
        if (!isNew) return found->second;
        // The seed comes from the key, so a take sounds the same whichever note asks first.
        // Strength stays below 4 and tied with take below 8, so they don't run into each other.
        Dice dice(name, uint32_t(((note.pitch * 1000 + std::get<1>(key)) * 4 + strength) * 8 + note.tied * 4 + take));
        // For a kit, the pitch is the code of a character that names the drum.
        if (IsKit()) found->second = MakeHit(tables, instrument["kit"][std::string(1, char(note.pitch))].Text(), dice);
        else
            found->second = PlayNote(
                instrument, {.hertz = Hertz(note.pitch), .loudness = (strength + 0.5) / 4, .seconds = seconds, .tied = note.tied}, dice);
        return found->second;
    }

    const SoundTables& tables;
    const Score& score;
    std::string_view name;
    const Json& instrument;
    std::map<std::tuple<int, int, int, bool, int>, Wave> takes;
};

}  // namespace

Stereo PlayTune(const SoundTables& tables, const Tune& tune, TuneEnd end) {
    Score score = ReadScore(tune);
    // Brings each player's notes together, as the loop below handles one run of equal names at a
    // time.
    engine::Sort(score.notes, [](const auto& a, const auto& b) { return std::tie(a.player, a.beat) < std::tie(b.player, b.beat); });

    const size_t length = Samples(score.barSeconds.back()), tail = Samples(Tail);
    Stereo out(length + tail), far(length + tail), bus(length + tail);
    Dice dice(tune.Name());
    for (auto note = score.notes.begin(); note != score.notes.end();) {
        const std::string& name = note->player;
        const Json& instrument = tables.Instrument(name);
        Player player(tables, score, name);
        std::fill(bus.samples.begin(), bus.samples.end(), 0.0f);
        auto last = note;
        for (; last != score.notes.end() && last->player == name; ++last) player.Play(*last, dice, bus);
        note = last;
        Filter(Body(instrument["body"]), bus);
        // The share for the room includes the player's own level, so a quieter player is quieter
        // there as well.
        const float near = Gain(instrument["level"].Double()), send = near * instrument["room"].Float(0.3f) * tune["far"].Float(1);
        for (size_t i = 0; i < bus.samples.size(); ++i) {
            out.samples[i] += bus.samples[i] * near;
            far.samples[i] += bus.samples[i] * send;
        }
    }
    Stereo room = Room(far, tune["hall"].Double(0.9));
    const Biquad dull[] = {Biquad::Make(Biquad::High, 160, 0.7), Biquad::Make(Biquad::Low, 9000, 0.7)};
    Filter(dull, room);
    for (size_t i = 0; i < out.samples.size(); ++i) out.samples[i] += room.samples[i];
    const Biquad master[] = {Biquad::Make(Biquad::High, 32, 0.7), Biquad::Make(Biquad::Shelf, 3200, 0.6, tune["air"].Double(7))};
    Filter(master, out);

    if (end == TuneEnd::Loops) {
        // What sounds past the end is added to the beginning, so the loop goes round without a
        // cut.
        for (size_t i = 0; i < tail * 2; ++i) out.samples[i] += out.samples[length * 2 + i];
        out.Resize(length);
    } else {
        float peak = 0;
        for (const float s : out.samples) peak = std::max(peak, std::abs(s));
        // Drops the end where it stays within 0.2 percent of the peak, but keeps at least one
        // frame.
        size_t last = out.samples.size();
        while (last > 2 && std::abs(out.samples[last - 1]) <= peak * 0.002f) --last;
        out.Resize(last / 2);
    }
    // Starts above zero so that silence doesn't divide by zero.
    double power = 1e-12;
    for (const float s : out.samples) power += double(s) * s;
    Amplify(out, 0.08 / std::sqrt(power / double(out.samples.size())));  // what counts as silence is an absolute level
    // Makes up the difference in decibels: measured at -21 with -18 wanted, it adds 3.
    Amplify(out, Gain(tune["lufs"].Double(-18) - Measure(out).whole));
    // Comes after the last gain, which may have raised peaks too far.
    SoftClip(out);
    return out;
}

}  // namespace content
