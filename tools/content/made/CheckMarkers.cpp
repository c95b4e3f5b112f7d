/*
 * Registers the check "markers", which finds places in battle templates where nobody could stand.
 * It makes the templates in memory, instantiates each in a World of its own, builds the navigation
 * mesh of the ground in it and measures eight kinds of markers below that ground against the mesh.
 * Each marker that is too far off becomes one line in the returned list.
 */
#include "battle/rules/fort/GuildFortress.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/stage/LayoutMarkers.h"
#include "battle/rules/stage/MinionSpawnPoint.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "tools/content/Command.h"
#include "tools/content/made/BattleTemplates.h"

namespace content {
namespace {

using namespace game;

template <class Marker>
void CheckMarkers(const GameObject& root, NavMesh& mesh, const std::string& where, std::vector<std::string>& faults) {
    // How far the nearest ground may be from a marker that still passes.
    constexpr float Step = 0.5f;
    std::vector<Marker*> markers;
    root.GetAllInChildren(markers, true);
    for (const Marker* marker : markers) {
        NavHit hit;
        if (!mesh.FindNearest(marker->Object().Position(), Step, hit))
            faults.push_back("look/places.json: " + where + ": nobody can stand at \"" + std::string(marker->Object().Name()) + "\"");
    }
}

/// Somebody begins where there is no ground, and never moves.
const Checker markers("markers", [](const std::string& source) {
    std::vector<std::string> faults;
    MadeTemplates made;
    MakeBattleTemplates(source, made);
    for (const auto& [path, text] : made) {
        // Lives until the end of each round, so it covers instantiating, building and measuring.
        // Faults are collected in the list and not logged, so they are not lost with it.
        const LogCapture silence;  // what stands there beside the ground may need other templates
        World world;
        Template::Read(Json::Parse(text), path)->Instantiate(world);
        const game::Ground* ground = world.Find<game::Ground>();
        // Templates without a ground have nothing to measure against and are passed over.
        if (!ground) continue;
        const std::unique_ptr<NavMesh> mesh = ground->Build();
        CheckMarkers<StartPoint>(ground->Object(), *mesh, path, faults);
        CheckMarkers<SpawnPoint>(ground->Object(), *mesh, path, faults);
        CheckMarkers<CapturePoint>(ground->Object(), *mesh, path, faults);
        CheckMarkers<CeremonyPoint>(ground->Object(), *mesh, path, faults);
        CheckMarkers<MinionSpawnPoint>(ground->Object(), *mesh, path, faults);
        CheckMarkers<MinionTargetPoint>(ground->Object(), *mesh, path, faults);
        CheckMarkers<AIWaypointPath>(ground->Object(), *mesh, path, faults);
        CheckMarkers<GuildFortressAreaEntryPoint>(ground->Object(), *mesh, path, faults);
    }
    return faults;
});

}  // namespace
}  // namespace content
