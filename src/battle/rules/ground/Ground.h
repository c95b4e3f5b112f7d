#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"
#include "engine/navigation/NavMesh.h"
#include "engine/object/Component.h"

namespace game {

/// Where one can walk in a scene. The colliders below its object say it: on those of the layer NavMesh, around those of the layers Wall and
/// Background.
///
/// The content tool builds the mesh of each stage; without it, or when the colliders have changed since, it is built when first asked for.
class Ground : public Component {
    COMPONENT(Ground, Component)
public:
    /// The mesh of the scene that is loaded; null without a ground.
    static NavMesh* Mesh();

    String mesh;  // the name under which the content tool has built it; empty: it hasn't
    /// What the content tool has built under a name. Set once when the program starts.
    static inline Func<std::optional<std::string>(const String& mesh)> load;

    /// As its colliders stand now.
    std::unique_ptr<NavMesh> Build() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::unique_ptr<NavMesh> _built;  // once somebody has asked for it
};

}  // namespace game
