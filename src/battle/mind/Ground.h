#pragma once

#include <memory>

#include "core/Game.h"
#include "engine/navigation/NavMesh.h"
#include "engine/object/Component.h"

namespace game {

/// Where one can walk in a scene. The colliders below its object say it: on those of the layer NavMesh, around those of the layers Wall and
/// Background.
class Ground : public Component {
    COMPONENT(Ground, Component)
public:
    /// The mesh of the scene that is loaded; null without a ground.
    static NavMesh* Mesh();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Build();
    std::unique_ptr<NavMesh> mesh;  // once somebody has asked for it
};

}  // namespace game
