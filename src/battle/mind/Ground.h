#pragma once

#include <memory>

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/navigation/NavMesh.h"
#include "engine/object/Component.h"

namespace engine {
struct RecordType;
}

namespace game {

/// Where one can walk in a scene: a flat rectangle around its object, without what stands on it.
class Ground : public Component {
    COMPONENT(Ground, Component)
public:
    /// A box, or with a radius something round.
    struct Obstacle {
        Vec3 center, size;
        float angle = 0, radius = 0;
        static const RecordType Type;
    };
    /// The mesh of the scene that is loaded; null without a ground.
    static NavMesh* Mesh();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vec3 extents{10, 0, 10};  // half its sides
    List<Obstacle> obstacles;
    std::unique_ptr<NavMesh> mesh;
};

}  // namespace game
