#include <filesystem>

#include "client/Client.h"
#include "engine/base/Log.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/ui/Atlas.h"

namespace game {
namespace {

/// Finds assets in the folder that the content tool has built, where no content server is asked.
struct LooseTemplates {
    String folder;
    Dict<String, Ptr<const Template>> read;

    Ptr<const Template> Find(const String& path) {
        if (const auto* known = read.Find(path)) return *known;
        Ptr<const Template> made;
        String error;
        String file = folder + "/template/" + path + ".json";
        // What is built in for the time before the content is the same popup.
        constexpr std::string_view BuiltIn = "_Prefab/";
        if (path.starts_with(BuiltIn) && !std::filesystem::exists(file.c_str()))
            file = folder + "/template/ui/popup/" + path.substr(BuiltIn.size()) + ".json";
        if (!std::filesystem::exists(file.c_str())) LogError("no template " + path);
        else if (const Ptr<const Json> json = Json::Load(file, &error))
            made = Template::Read(json, path, [this](const String& p) { return Find(p); });
        else LogError(error);
        read.Add(path, made);
        return made;
    }
};

const StartupHook loose(100, "loose assets", [](Client& client) {
    const auto templates = std::make_shared<LooseTemplates>();
    templates->folder = client.Options().content;
    AssetLoader<const Template>::load = [templates](const String& path) { return templates->Find(path); };
    AssetLoader<Template>::load = [templates](const String& path) { return std::const_pointer_cast<Template>(templates->Find(path)); };
});

}  // namespace
}  // namespace game
