#pragma once

#include <map>

#include "engine/model/Model.h"
#include "tools/content/model/PoseTable.h"
#include "tools/content/model/Recipe.h"

namespace content {

/// Builds the skeleton, parts and costumes of a figure. A piece that several costumes wear is built once.
class BodyBuilder {
public:
    BodyBuilder(engine::Model& model, const engine::Json& table, std::string_view figure);

    void AddSkeleton();
    void AddCostumes();
    /// How this body takes its poses. Lives no longer than the builder.
    Manner MannerOfMoving() const;

private:
    using Indexes = std::vector<uint16_t>;

    engine::Costume MakeCostume(int number);
    void WearPiece(engine::Costume& costume, const char* group, std::string_view piece);
    void AddFacials(engine::Costume& costume, std::string_view face);
    void Wear(engine::Costume& costume, const std::string& name, const engine::Func<Indexes()>& build);
    Indexes BuildShapes(const std::string& name, const std::vector<const engine::Json*>& shapes, bool castsShadow);
    Indexes BuildHeld(const std::string& socket, const std::string& group, const std::string& name);
    void AddTo(engine::MeshData& mesh, const engine::Json& shape, std::string_view bone, const engine::Mat4& before);
    Indexes Keep(const std::string& name, const engine::MeshData& casting, const engine::MeshData& soft);
    uint8_t BoneNumber(std::string_view name) const;

    engine::Model& model;
    const engine::Json& table;
    std::string figure;
    Recipe recipe;
    std::vector<std::string> materials;  // in the order of the palettes
    std::map<std::string, Indexes> built;
    Indexes held;  // parts that are carried: they don't touch the ground
};

/// Moves a mesh, whose colours are numbers in a palette, into parts of at most 65,536 vertices' worth of indexes.
void AddPart(engine::Model& model, const std::string& name, const engine::MeshData& mesh, bool castsShadow);

}  // namespace content
