/*
 * Works out where a figure's bones stand at the moment a StatePlayer has reached. The player's
 * layers become samples of clips, Local mixes them into a bone's place beside its parent, and
 * PlaceBones multiplies these places down the skeleton. PlaceOfBone and PlaceOfSocket go the same
 * way for a single chain of bones, so they agree with a full pose.
 */
#include "engine/model/Pose.h"

#include <algorithm>

namespace engine {
namespace {

/// What one layer shows of its clip.
struct Sample {
    const Clip* clip;
    float share;
    float faded;
};

int Samples(const StatePlayer& player, Sample (&samples)[4]) {
    int count = 0;
    const Model& model = *player.GetModel();
    for (const StatePlayer::Layer& layer : player.Layers()) {
        const ModelState& state = model.states[size_t(layer.state)];
        float share = layer.time / state.length;
        // A loop's time runs past its length: 2.5 s in a state of 2 s are 1.25 turns, so the share
        // is 0.25.
        if (state.loop) share -= std::floor(share);
        samples[count++] = {state.clip < 0 ? nullptr : &model.clips[size_t(state.clip)], share, layer.faded};
    }
    return count;
}

Quat Blend(Quat a, Quat b, float t) {
    // q and -q are the same turn; a negative dot product flips b, so that the blend goes the short
    // way round.
    const float wb = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -t : t, wa = 1 - t;
    const Quat q{a.x * wa + b.x * wb, a.y * wa + b.y * wb, a.z * wa + b.z * wb, a.w * wa + b.w * wb};
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return length > 0 ? Quat{q.x / length, q.y / length, q.z / length, q.w / length} : b;
}

BonePlace Local(const Model& model, const Costume& costume, std::span<const Sample> samples, size_t bone, int head) {
    BonePlace place{model.bones[bone].at, {}, int(bone) == head ? costume.headScale : 1};
    for (const Sample& s : samples) {
        const Quat own = s.clip ? s.clip->TurnAt(bone, s.share) : Quat();
        // Layers come oldest first: one at 0.25 over one at 1 gives a quarter of its own turn and
        // three quarters of what lies below.
        place.turn = s.faded >= 1 ? own : Blend(place.turn, own, s.faded);
    }
    if (bone == 0) {
        Vec3 moved;
        for (const Sample& s : samples) moved = Lerp(moved, s.clip ? s.clip->RootAt(s.share) : Vec3(), s.faded);
        place.at += moved;
    }
    return place;
}

}  // namespace

void PlaceBones(const StatePlayer& player, const Costume& costume, std::span<BonePlace> bones, uint64_t which) {
    const Model& model = *player.GetModel();
    Sample storage[4];
    const std::span<const Sample> samples(storage, size_t(Samples(player, storage)));
    const int head = costume.headScale == 1 ? -1 : model.FindBone("head");
    const BonePlace whole{{}, {}, costume.scale};
    for (size_t b = 0; b < std::min(bones.size(), model.bones.size()); ++b) {
        if (!(which >> b & 1)) continue;
        const int parent = model.bones[b].parent;
        // Works because parents stand before children: the parent's place is already in `bones`.
        bones[b] = (parent < 0 ? whole : bones[size_t(parent)]) * Local(model, costume, samples, b, head);
    }
}

BonePlace PlaceOfBone(const StatePlayer& player, const Costume& costume, int bone) {
    const Model& model = *player.GetModel();
    uint64_t which = 0;
    // Bone 5 under 2 under 0 sets bits 5, 2 and 0, and PlaceBones leaves out the rest.
    for (int at = bone; at >= 0; at = model.bones[size_t(at)].parent) which |= uint64_t(1) << at;
    BonePlace places[MostBones];
    PlaceBones(player, costume, places, which);
    return bone < 0 ? BonePlace{{}, {}, costume.scale} : places[bone];
}

BonePlace PlaceOfSocket(const StatePlayer& player, const Costume& costume, const Socket& socket) {
    return PlaceOfBone(player, costume, socket.bone) * BonePlace{socket.at, socket.turn, 1};
}

}  // namespace engine
