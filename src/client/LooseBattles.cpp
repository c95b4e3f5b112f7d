#include "battle/mind/BehaviorTree.h"
#include "battle/skill/ActionData.h"
#include "client/Client.h"
#include "content/ContentFiles.h"

namespace game {

/// What fighters do during their animations, and how they think.
static const StartupHook battles(100, "loose battle data", [](Client&) {
    const auto read = [](const String& path) -> Ptr<const Json> {
        const std::optional<std::string> file = ContentFiles::Read(path);
        if (!file) return nullptr;
        String error;
        Ptr<const Json> json = Json::Parse(*file, &error);
        if (!json) LogError(path + ": " + error);
        return json;
    };
    RuntimeActionData::load = [read](const String& model) { return read("actiondata/" + model + ".json"); };
    BehaviorTree::load = [read](const String& name) {
        Ptr<const Json> tree = read("tree/" + name + ".json");
        if (!tree) LogError("no tree " + name);
        return tree;
    };
});

}  // namespace game
