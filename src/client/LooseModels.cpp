/*
 * Loads models from content and shares them by name while they are in use. The loader and the
 * handler for changed content hold the same LooseModels, so clearing it makes the next request
 * read the file again.
 */
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "engine/base/Dict.h"
#include "engine/base/Log.h"
#include "engine/model/Model.h"
#include "engine/object/Asset.h"

namespace game {
namespace {

/// Models by name, or by their path where they lie among others: "held/21". One is kept only while somebody has it.
struct LooseModels {
    Dict<String, std::weak_ptr<const Model>> known;

    Ptr<const Model> Find(const String& name) {
        // An entry may outlive its model; lock() then gives null and the file is read anew.
        if (const auto* entry = known.Find(name))
            if (auto model = entry->lock()) return model;
        // "held/21" is read from held/21.model, while a plain "wolf" would be read from
        // model/wolf.model.
        const bool isPath = name.View().find('/') != std::string_view::npos;
        const std::optional<std::string> file = ContentFiles::Read((isPath ? "" : "model/") + name + ".model");
        if (!file) {
            LogError("no model " + name);
            return nullptr;
        }
        String error;
        const auto model = Model::Read(*file, &error);
        // A failed read isn't remembered, so the next request tries again.
        if (model) known[name] = model;
        else LogError("model " + name + ": " + error);
        return model;
    }
};

const StartupHook loose(100, "loose models", [](Client&) {
    const auto models = std::make_shared<LooseModels>();
    // Models already handed out stay as they are with their holders.
    ContentFiles::whenChanged.Add([models] { models->known.clear(); });
    AssetLoader<const Model>::load = [models](const String& name) { return models->Find(name); };
});

}  // namespace
}  // namespace game
