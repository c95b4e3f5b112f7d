#pragma once

#include <span>

#include "engine/model/StatePlayer.h"

namespace engine {

/// Where a bone is, in the model's space.
struct BonePlace {
    Vec3 at;
    Quat turn;
    float scale = 1;

    BonePlace operator*(const BonePlace& below) const {
        return {at + Rotate(turn, below.at * scale), turn * below.turn, scale * below.scale};
    }
    Mat4 Matrix() const { return Mat4::Compose(at, turn, {scale, scale, scale}); }
};

/// Places the bones of which `which` has the bit, and must have those of their parents too. The same whether drawn or not.
void PlaceBones(const StatePlayer& player, const Costume& costume, std::span<BonePlace> bones, uint64_t which = ~uint64_t(0));

/// One bone alone.
BonePlace PlaceOfBone(const StatePlayer& player, const Costume& costume, int bone);
BonePlace PlaceOfSocket(const StatePlayer& player, const Costume& costume, const Socket& socket);

/// Calls `use(part, point)` for every corner of the figure as it stands when nothing happens.
template <class Use>
void EachStandingPoint(const Model& model, const Costume& costume, Use use) {
    BonePlace places[MostBones];
    const bool isThing = model.bones.empty();
    if (!isThing) PlaceBones(StatePlayer(&model), costume, places);
    for (const uint16_t index : costume.parts)
        for (const ModelVertex& vertex : model.parts[index].vertices)
            use(model.parts[index], isThing ? vertex.position : places[vertex.bone].Matrix().Point(vertex.position));
}

}  // namespace engine
