#pragma once

#include <string_view>
#include <vector>

#include "engine/json/Json.h"
#include "engine/model/Model.h"

namespace content {

/// One figure of content/look/figures.json with all that it takes over: the defaults, the figure that it is "like", its own values,
/// and on top those of a costume.
class Recipe {
public:
    /// Throws when there is no such figure. Costume 0 is the figure itself.
    Recipe(const engine::Json& table, std::string_view figure, int costume = 0);

    /// A value from the topmost layer that has it.
    const engine::Json& operator[](std::string_view name) const;

    /// Names in one of the table's groups of parts ("hat", "outfit" ...), or none.
    std::vector<std::string_view> Pieces(std::string_view group) const;
    /// The figure's own shapes, beside its parts.
    std::vector<const engine::Json*> OwnShapes() const;
    std::vector<int> Costumes() const;

    engine::Costume::Surface Surface(std::string_view material) const;

private:
    const engine::Json& table;
    std::vector<const engine::Json*> layers;  // the topmost first
    const engine::Json* own;
};

/// The look of a material of the table, with its "$name" colours from `colors`.
engine::Costume::Surface SurfaceOf(const engine::Json& material, const engine::Json& colors, const engine::Json& defaults);

}  // namespace content
