#pragma once

#include <deque>

#include "engine/model/StatePlayer.h"
#include "engine/render/Renderer.h"
#include "tools/content/model/MakeModels.h"

namespace content {

/// Figures that stand in a place for a picture: [[model, x, z, yaw, state, second], ...] of the table of places. A seventh value
/// may lift one and make him larger: {"y": 0.4, "size": 1.2, "costume": 3}.
class Cast {
public:
    Cast(engine::Renderer& renderer, const ModelMaker& maker, const engine::Json& list);
    ~Cast();
    Cast(const Cast&) = delete;

    const std::vector<engine::DrawItem>& Items() const { return items; }
    /// They go on with what they do.
    void Step(float seconds);

private:
    struct Figure {
        engine::Model model;
        int costume = 0;
        engine::StatePlayer player;
        std::vector<engine::Mat4> bones;
    };
    engine::Renderer& renderer;
    std::vector<engine::DrawItem> items;
    std::deque<Figure> figures;
    engine::Material soft;  // throws no shadow
};

}  // namespace content
