#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "battle/mind/Ground.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "tools/content/Command.h"

namespace content {
namespace {

namespace fs = std::filesystem;

/// What the game reads as it was written.
void Copy(const std::string& source, const std::string& output, const char* folder) {
    for (const auto& file : fs::directory_iterator(source + "/" + folder))
        fs::copy_file(file.path(), fs::path(output) / file.path().filename(), fs::copy_options::overwrite_existing);
}

const Maker actions("actiondata", {"actiondata"},
                    [](const std::string& source, const std::string& output) { Copy(source, output, "actiondata"); });
const Maker trees("tree", {"tree"}, [](const std::string& source, const std::string& output) { Copy(source, output, "tree"); });

/// Where one can walk on each stage, so that no battle begins with reckoning it.
void MakeMeshes(const std::string& source, const std::string& output) {
    for (const auto& file : fs::directory_iterator(source + "/template/battle")) {
        engine::String error;
        const engine::Ptr<const engine::Json> json = engine::Json::Load(file.path().string(), &error);
        if (!json) throw std::runtime_error(error);
        const engine::LogCapture silence;  // what stands there beside the ground may need other templates
        engine::World world;
        engine::Template::Read(json, file.path().stem().string())->Instantiate(world);
        const game::Ground* ground = world.Find<game::Ground>();
        if (!ground || ground->mesh.empty()) continue;
        std::ofstream out(output + "/" + std::string(ground->mesh) + ".navmesh", std::ios::binary);
        if (!(out << ground->Build()->Write()).flush()) throw std::runtime_error(output + ": can't be written");
    }
}
const Maker meshes("navmesh", {"template/battle"}, MakeMeshes);

}  // namespace
}  // namespace content
