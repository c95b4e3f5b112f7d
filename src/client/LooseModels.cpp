#include <fstream>
#include <iterator>

#include "client/Client.h"
#include "engine/base/Dict.h"
#include "engine/base/Log.h"
#include "engine/model/Model.h"
#include "engine/object/Asset.h"

namespace game {
namespace {

/// Models from the folder that the content tool has built, by name. One is kept only while somebody has it.
struct LooseModels {
    String folder;
    Dict<String, std::weak_ptr<const Model>> known;

    Ptr<const Model> Find(const String& name) {
        if (const auto* entry = known.Find(name))
            if (auto model = entry->lock()) return model;
        std::ifstream file(folder + "/model/" + name + ".model", std::ios::binary);
        if (!file) {
            LogError("no model " + name);
            return nullptr;
        }
        String error;
        const auto model = Model::Read(std::string{std::istreambuf_iterator<char>(file), {}}, &error);
        if (model) known[name] = model;
        else LogError("model " + name + ": " + error);
        return model;
    }
};

const StartupHook loose(100, "loose models", [](Client& client) {
    const auto models = std::make_shared<LooseModels>();
    models->folder = client.Options().content;
    AssetLoader<const Model>::load = [models](const String& name) { return models->Find(name); };
});

}  // namespace
}  // namespace game
