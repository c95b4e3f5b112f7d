#pragma once

#include "engine/render/Renderer.h"
#include "engine/scenery/Outlines.h"

namespace engine {

/// Many small spots in the air that drift, rise or fall inside a box: motes around a lantern, snow, sparks.
class Swarm {
public:
    Vec3 from, to;
    int count = 20;
    float size = 0.07f;
    Color color;
    float rise = 0;  // units a second; negative: falls. What leaves the box comes in at the other side.
    bool shines = true;

    void Scatter(Chance& chance);
    /// Where all of them are after so many seconds; good until the next call.
    const MeshData& At(double seconds);

private:
    struct Spot {
        Vec3 place;
        float size, phase;
    };
    std::vector<Spot> spots;
    MeshData mesh;
};

}  // namespace engine
