#include "battle/mind/BehaviorTree.h"
#include "battle/skill/ActionData.h"
#include "client/Client.h"
#include "content/ContentFiles.h"

namespace game {

/// What fighters do during their animations, and how they think.
static const StartupHook battles(100, "loose battle data", [](Client&) {
    RuntimeActionData::load = [](const String& model) { return ContentFiles::ReadJson("actiondata/" + model + ".json"); };
    BehaviorTree::load = [](const String& name) {
        Ptr<const Json> tree = ContentFiles::ReadJson("tree/" + name + ".json");
        if (!tree) LogError("no tree " + name);
        return tree;
    };
});

}  // namespace game
