#pragma once

#include <map>
#include <optional>
#include <string>

#include "core/Game.h"
#include "engine/model/Model.h"
#include "tools/content/model/HeldThings.h"
#include "tools/content/model/MakeModels.h"

namespace game {

/// Models by the names that the game asks for, each made from the sources once: whoever walks far meets everybody again.
class MadeModels {
public:
    Ptr<const Model> Find(const String& name) {
        Ptr<const Model>& model = made[std::string(name.View())];
        if (!model) model = std::make_shared<const Model>(Make(std::string(name.View())));
        return model;
    }

private:
    Model Make(const std::string& name) {
        const std::string held = "held/";
        if (!name.starts_with(held)) return figures.Make(name);
        if (!things) things.emplace("content");
        return things->Make(std::stoi(name.substr(held.size())));
    }

    content::ModelMaker figures{"content"};
    std::optional<content::HeldThings> things;
    std::map<std::string, Ptr<const Model>> made;
};

}  // namespace game
