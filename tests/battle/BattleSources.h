#pragma once

#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "tests/battle/MadeModels.h"
#include "tools/content/ActionFiles.h"

namespace game {

/// Figures, what they do and how they think, from the authors' own files, for as long as it lives. For clients that have all else.
class BattleSources {
public:
    BattleSources() {
        AssetLoader<const Model>::load = [this](const String& name) { return models.Find(name); };
        RuntimeActionData::load = [](const String& model) { return content::LoadActions("content/actiondata/" + model + ".json"); };
        BehaviorTree::load = [](const String& name) { return Json::Load("content/tree/" + name + ".json"); };
    }
    ~BattleSources() {
        AssetLoader<const Model>::load = nullptr;
        RuntimeActionData::load = nullptr;
        BehaviorTree::load = nullptr;
    }
    BattleSources(const BattleSources&) = delete;

private:
    MadeModels models;
};

}  // namespace game
