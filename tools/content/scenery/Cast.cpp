#include "tools/content/scenery/Cast.h"

#include <stdexcept>

#include "engine/model/Pose.h"

namespace content {
using namespace engine;

Cast::Cast(Renderer& renderer, const ModelMaker& maker, const Json& list) : renderer(renderer) {
    soft.castsShadow = false;
    for (const Json& entry : list) {
        const Model model = maker.Make(std::string(entry[0].Text()));
        const Costume& costume = model.CostumeOf(0);
        StatePlayer player(&model);
        if (!player.Play(entry[4].Text()))
            throw std::runtime_error(std::string(entry[0].Text()) + " can't do " + std::string(entry[4].Text()));
        player.Step(entry[5].Float());
        std::vector<BonePlace> places(model.bones.size());
        PlaceBones(player, costume, places);
        std::vector<Mat4>& own = bones.emplace_back();
        for (const BonePlace& place : places) own.push_back(place.Matrix());
        const Mat4 at = Mat4::Compose({entry[1].Float(), 0, entry[2].Float()}, AxisAngle({0, 1, 0}, entry[3].Float()), {1, 1, 1});
        for (const bool casts : {true, false}) {
            const MeshData mesh = model.MeshOf(costume, casts);
            if (!mesh.indices.empty()) items.push_back({renderer.CreateMesh(mesh), at, casts ? nullptr : &soft, own, false});
        }
    }
}

Cast::~Cast() {
    for (const DrawItem& item : items) renderer.Release(item.mesh);
}

}  // namespace content
