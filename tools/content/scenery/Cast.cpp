/*
 * Sets up figures from a list and keeps them ready to draw. The constructor makes each model,
 * starts its state at the given second and creates the meshes. Step moves the players on and
 * writes new bone matrices, and the destructor gives the meshes back to the renderer, which must
 * therefore outlive the cast.
 */
#include "tools/content/scenery/Cast.h"

#include <stdexcept>

#include "engine/model/Pose.h"
#include "engine/render/Renderer.h"

namespace content {
using namespace engine;

Cast::Cast(Renderer& renderer, const ModelMaker& maker, const Json& list) : renderer(renderer) {
    soft.castsShadow = false;
    for (const Json& entry : list) {
        // The player is given the model's address, and a deque leaves its elements where they are
        // when it grows at the end.
        Figure& figure = figures.emplace_back();
        figure.model = maker.Make(std::string(entry[0].Text()));
        figure.player.SetModel(&figure.model);
        if (!figure.player.Play(entry[4].Text()))
            throw std::runtime_error(std::string(entry[0].Text()) + " can't do " + std::string(entry[4].Text()));
        figure.player.Step(entry[5].Float());
        figure.bones.resize(figure.model.bones.size());
        const Json& more = entry[6];
        const float size = more["size"].Float(1);
        figure.costume = more["costume"].Int();
        const Mat4 at = Mat4::Compose({entry[1].Float(), more["y"].Float(), entry[2].Float()}, AxisAngle({0, 1, 0}, entry[3].Float()),
                                      {size, size, size});
        // Two meshes at most: what casts a shadow, and the rest with `soft`. Empty ones are left
        // out.
        for (const bool casts : {true, false}) {
            const MeshData mesh = figure.model.MeshOf(figure.model.CostumeOf(figure.costume), casts);
            if (!mesh.indices.empty()) items.push_back({renderer.CreateMesh(mesh), at, casts ? nullptr : &soft, figure.bones, false});
        }
    }
    // No time passes, but the bones are placed before anyone draws.
    Step(0);
}

Cast::~Cast() {
    for (const DrawItem& item : items) renderer.Release(item.mesh);
}

void Cast::Step(float seconds) {
    for (Figure& figure : figures) {
        figure.player.Step(seconds);
        std::vector<BonePlace> places(figure.bones.size());
        PlaceBones(figure.player, figure.model.CostumeOf(figure.costume), places);
        for (size_t i = 0; i < places.size(); ++i) figure.bones[i] = places[i].Matrix();
    }
}

}  // namespace content
