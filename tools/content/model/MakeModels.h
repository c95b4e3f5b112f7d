#pragma once

#include <string>
#include <vector>

#include "engine/json/Json.h"
#include "engine/model/Model.h"
#include "tools/content/model/PoseTable.h"
#include "tools/content/model/Recipe.h"

namespace content {

/// Makes models from the tables of figures, poses and states. The same tables give the same bytes.
class ModelMaker {
public:
    /// Reads look/figures.json, look/poses.json, data/models.json and actiondata/ below this folder.
    explicit ModelMaker(const std::string& source);

    /// Every model's name: those that races have, then things of scenes and battles ("lamppost", "crate" ...).
    std::vector<std::string> Names() const;
    engine::Model Make(const std::string& name) const;

private:
    const engine::Json* FindProp(std::string_view name) const;
    void AddStates(engine::Model& model, const engine::Json& entry, std::string_view way) const;
    void AddEvents(engine::Model& model) const;

    std::string source;
    engine::Ptr<const engine::Json> figures, poses, models, places, effects;
    PoseTable poseTable;
};

/// Writes all models, as NAME.model.
void MakeModels(const std::string& source, const std::string& output);

}  // namespace content
