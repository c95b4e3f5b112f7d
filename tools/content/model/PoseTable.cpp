/*
 * Turns key poses into clips of evenly spaced frames. The constructor reads states and keys into
 * arrays that run in the skeleton's order of bones, and lags, angles and a figure's Manner are all
 * indexed that way. StateFor chooses which pose a figure plays for a state, and MakeClip samples
 * that pose with the figure's Manner applied. The table must outlive this object, since names and
 * eases are views into it.
 */
#include "tools/content/model/PoseTable.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/LetterCase.h"
#include "engine/scenery/SceneryParts.h"

namespace content {

using namespace engine;

namespace {

constexpr float FramesPerSecond = 30;

// Maps the share of the way from 0 to 1, with both ends kept. "back" overshoots on its way,
// reaching 1.1125 at t = 0.5 before it settles at 1. An unknown or missing name gives a soft start
// and a soft end.
float Eased(std::string_view ease, float t) {
    if (ease == "linear") return t;
    if (ease == "in") return t * t;
    if (ease == "out") return 1 - (1 - t) * (1 - t);
    if (ease == "snap") return 1 - (1 - t) * (1 - t) * (1 - t) * (1 - t);
    if (ease == "drop") return t * t * t;
    if (ease == "back") {
        constexpr float Over = 1.9f;
        const float u = t - 1;
        return 1 + (Over + 1) * u * u * u + Over * u * u;
    }
    return t * t * (3 - 2 * t);
}

Clip::Turn Packed(Quat q, const Clip::Turn* before) {
    // The limit of 32767 on both sides means that -32768 never comes up, so the turn can be
    // negated below without leaving 16 bits.
    const auto part = [](float v) { return int16_t(std::lround(Clamp(v, -1, 1) * 32767)); };
    Clip::Turn turn{part(q.x), part(q.y), part(q.z), part(q.w)};
    // Neighbouring frames stand on the same side, or the way between them leads round the back.
    if (before && int(before->x) * turn.x + int(before->y) * turn.y + int64_t(before->z) * turn.z + int64_t(before->w) * turn.w < 0)
        turn = {int16_t(-turn.x), int16_t(-turn.y), int16_t(-turn.z), int16_t(-turn.w)};
    return turn;
}

}  // namespace

// Keys stay in the table's order and aren't sorted, while MakeClip's search counts on rising
// times.
PoseTable::PoseTable(const Json& table, const Json& skeleton) : table(table) {
    for (const Json& bone : skeleton) lags.push_back(table["lag"][bone["name"].Text()].Float());
    for (const Json& from : table["states"]) {
        State& state = states.emplace_back(State{from.Name(), from["length"].Float(1), from["loop"].Bool(), from["lag"].Bool(true), {}});
        for (const Json& k : from["keys"]) {
            Key& key = state.keys.emplace_back(Key{k["t"].Float(), k["air"].Float(), k["ease"].Text(), Vec3Of(k["root"]), {}});
            for (const Json& bone : skeleton) key.angles.push_back(Vec3Of(k["rot"][bone["name"].Text()]));
        }
        // MakeClip takes keys.size() - 1, which would wrap round for an empty list.
        if (state.keys.empty()) throw std::runtime_error("the pose " + std::string(from.Name()) + " has no keys");
    }
}

const PoseTable::State* PoseTable::Find(std::string_view name) const {
    for (const State& state : states)
        if (state.name == name) return &state;
    return nullptr;
}

// Goes from the particular to the general: for the way "boxer" and "attack1" it tries "boxer
// attack1", then the table's "instead" for that pair, then plain "attack1". Other names are
// replaced first, without regard to case, and a later row can replace the result of an earlier
// one. A name from "instead" isn't checked here, so a wrong one shows up when MakeClip throws.
std::string PoseTable::StateFor(std::string_view way, std::string_view state) const {
    for (const Json& other : table["also"])  // other names for the same movement
        if (SameIgnoringCase(other.Name(), state)) state = other.Text();
    const std::string own = std::string(way) + " " + std::string(state);
    if (Has(own)) return own;
    const Json& instead = table["instead"][way][state];
    if (instead.IsText()) return std::string(instead.Text());
    return Has(state) ? std::string(state) : std::string();
}

float PoseTable::Length(std::string_view state) const {
    const State* found = Find(state);
    return found ? found->length : 0;
}
bool PoseTable::Loops(std::string_view state) const {
    const State* found = Find(state);
    return found && found->loop;
}

Clip PoseTable::MakeClip(std::string_view name, const Manner& manner) const {
    const State* state = Find(name);
    if (!state) throw std::runtime_error("no pose " + std::string(name));
    const std::vector<Key>& keys = state->keys;
    const size_t bones = lags.size();
    // The Manner needs an entry for each bone. An angle of 40 with a motion of 0.5 and a bias of 5
    // becomes 25 degrees.
    const auto turn = [&](size_t bone, Vec3 angles) { return Euler(angles * manner.motion[bone] + manner.bias[bone]); };

    std::vector<float> heights;  // of the root, by key
    for (const Key& key : keys) {
        float height = key.root.y;
        if (manner.lowest) {
            std::vector<Quat> turns;
            for (size_t b = 0; b < bones; ++b) turns.push_back(turn(b, key.angles[b]));
            // Puts the lowest point of the body at `air` above the ground: with a lowest point of
            // -0.8 and an air of 0.1 the root stands at 0.9. This is worked out at the keys;
            // heights between them are interpolated.
            height = key.air - manner.lowest(turns);
        }
        heights.push_back(height);
    }

    /// The keys around a time, and how far it is from one to the other.
    struct Between {
        size_t from, to;
        float share;
    };
    const auto around = [&](float time) {
        // A bone that lags asks for times before the start. In a loop of length 1, -0.1 becomes
        // 0.9, and the end falls on the beginning; without a loop the bone waits in the first
        // pose.
        if (state->loop) time -= std::floor(time / state->length) * state->length;
        else time = Clamp(time, 0, state->length);
        // Stops at the last key but one, so that there is a next key to move to. With a single key
        // both ends are that key, the span is 0 and so is the share.
        size_t i = 0;
        while (i + 2 < keys.size() && keys[i + 1].time <= time) ++i;
        const size_t next = std::min(i + 1, keys.size() - 1);
        const float span = keys[next].time - keys[i].time;
        // The ease belongs to the key that is being reached. After the last key's time the share
        // stays at 1, which holds that pose.
        return Between{i, next, Eased(keys[next].ease, span > 0 ? Clamp01((time - keys[i].time) / span) : 0)};
    };

    Clip clip;
    // One more frame than there are steps, so that the last one falls exactly on the end: a length
    // of 0.5 gives 16 frames. At least two are made, as timeOf divides by frames - 1.
    clip.frames = std::max(int(std::ceil(state->length * FramesPerSecond)) + 1, 2);
    const auto timeOf = [&](int frame) { return state->length * float(frame) / float(clip.frames - 1); };
    for (int f = 0; f < clip.frames; ++f) {
        const Between at = around(timeOf(f));
        Vec3 a = keys[at.from].root, b = keys[at.to].root;
        a.y = heights[at.from];
        b.y = heights[at.to];
        clip.root.push_back(Lerp(a, b, at.share));
    }
    // The turns of all bones lie one after another in a single list, and a track remembers where
    // its own begin. The first frame gets no predecessor, or it would be matched with the last
    // turn of the bone before.
    for (size_t b = 0; b < bones; ++b) {
        Clip::Track track{uint32_t(clip.turns.size()), 0};
        for (int f = 0; f < clip.frames; ++f) {
            const Between at = around(timeOf(f) - (state->lags ? lags[b] : 0));
            clip.turns.push_back(
                Packed(turn(b, Lerp(keys[at.from].angles[b], keys[at.to].angles[b], at.share)), f ? &clip.turns.back() : nullptr));
        }
        const auto first = clip.turns.begin() + track.first;
        const auto differs = [&](const Clip::Turn& t) { return t.x != first->x || t.y != first->y || t.z != first->z || t.w != first->w; };
        // A bone that doesn't move keeps one turn instead of one for every frame, and `still`
        // marks that. The comparison is exact, on the packed values.
        if (std::none_of(first, clip.turns.end(), differs)) {
            clip.turns.resize(track.first + 1);
            track.still = 1;
        }
        clip.tracks.push_back(track);
    }
    const auto moved = [&](Vec3 v) { return !(v == clip.root[0]); };
    if (std::none_of(clip.root.begin(), clip.root.end(), moved)) clip.root.resize(1);
    return clip;
}

}  // namespace content
