#include <filesystem>
#include <iterator>

#include "battle/rules/ground/Ground.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/made/BattleTemplates.h"

namespace content {
namespace {

namespace fs = std::filesystem;

/// Read by the game as they were written.
const Maker trees("tree", {"tree"}, [](const std::string& source, const std::string& output) {
    for (const auto& file : fs::directory_iterator(source + "/tree"))
        fs::copy_file(file.path(), fs::path(output) / file.path().filename(), fs::copy_options::overwrite_existing);
});

void MakeMesh(const engine::Ptr<const engine::Json>& json, const std::string& name, const std::string& output) {
    const engine::LogCapture silence;  // what stands there beside the ground may need other templates
    engine::World world;
    const engine::World::Scope here(world);
    engine::Template::Read(json, name)->Instantiate(world);
    const game::Ground* ground = world.Find<game::Ground>();
    if (!ground || ground->mesh.empty()) return;
    WriteFile(output + "/" + std::string(ground->mesh) + ".navmesh", ground->Build()->Write());
}
/// Where one can walk on each stage, so that no battle begins with reckoning it.
void MakeMeshes(const std::string& source, const std::string& output) {
    MadeTemplates made;
    MakeBattleTemplates(source, made);
    for (const auto& [path, text] : made) MakeMesh(engine::Json::Parse(text), path, output);
    for (const auto& file : fs::directory_iterator(source + "/template/battle")) {  // those made by hand replace others
        const engine::Ptr<const engine::Json> json = LoadJson(file.path().string());
        MakeMesh(json, file.path().stem().string(), output);
    }
}
const Maker meshes("navmesh", {"template/battle", "look/places.json"}, MakeMeshes);

}  // namespace
}  // namespace content
