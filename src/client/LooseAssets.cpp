#include "client/Client.h"
#include "content/ContentFiles.h"
#include "engine/base/Log.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "ui/UILoader.h"

namespace game {
namespace {

/// Templates by path, read once.
struct LooseTemplates {
    Dict<String, Ptr<const Template>> read;
    uint32_t version = 0;

    Ptr<const Template> Find(const String& path) {
        if (version != ContentFiles::version) {
            read.clear();
            UILoader::ForgetMissing();
        }
        version = ContentFiles::version;
        if (const auto* known = read.Find(path)) return *known;
        Ptr<const Template> made;
        String error;
        String file = "template/" + path + ".json";
        // What is built in for the time before the content is the same popup.
        constexpr std::string_view BuiltIn = "_Prefab/";
        if (path.starts_with(BuiltIn) && !ContentFiles::Exists(file)) file = "template/ui/popup/" + path.substr(BuiltIn.size()) + ".json";
        const std::optional<std::string> text = ContentFiles::Read(file);
        if (!text) LogWarning("no template " + path);  // whoever can't do without says so
        else if (const Ptr<const Json> json = Json::Parse(*text, &error))
            made = Template::Read(json, path, [this](const String& p) { return Find(p); });
        else LogError("template " + path + ": " + error);
        read.Add(path, made);
        return made;
    }
};

const StartupHook loose(100, "loose assets", [](Client&) {
    const auto templates = std::make_shared<LooseTemplates>();
    AssetLoader<const Template>::load = [templates](const String& path) { return templates->Find(path); };
    AssetLoader<Template>::load = [templates](const String& path) { return std::const_pointer_cast<Template>(templates->Find(path)); };
});

}  // namespace
}  // namespace game
