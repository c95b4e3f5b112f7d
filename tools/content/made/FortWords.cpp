// A house's fort: rooms one behind the other, each with squares for those who hold it.

#include "tools/content/made/PlayWords.h"

namespace content {
namespace {

using namespace engine;

const PlayMode houseWar("houseWar", game::GameModeType::GuildWarOffense);

/// By the number of its "area": "grid" [x, z, squares across, squares deep], "entries" [x, z, turn] at which those come in who attack it,
/// and "camera" [x, z], what one looks at.
const PlayWord areas("areas", PlayWord::OneWay, [](const Json& said, Played& layout) {
    constexpr int GuildFortressLayout = 43;
    for (const Json& room : said) {
        const std::string area = std::to_string(room["area"].Int()), id = ",\"areaId\":" + area;
        const Json& grid = room["grid"];
        layout.thing.Add({.name = "Grid" + area,
                          .at = Point(grid),
                          .components = {Component("StageGrid", id + ",\"gridWidth\":" + std::to_string(grid[2].Int()) +
                                                                    ",\"gridHeight\":" + std::to_string(grid[3].Int()))}});
        int index = 0;
        for (const Json& entry : room["entries"]) {
            const std::string number = std::to_string(++index);
            layout.thing.Add({.name = "Entry" + area + "_" + number,
                              .at = Point(entry),
                              .turn = entry[2].Float(),
                              .components = {Component("GuildFortressAreaEntryPoint", id + ",\"index\":" + number)}});
        }
        layout.thing.Add(
            {.name = "Look" + area, .at = Point(room["camera"]), .components = {Component("GuildFortressAreaCameraPoint", id)}});
    }
    const Vec3 first = Point(said[0]["camera"]), last = Point(said[said.size() - 1]["camera"]);
    const auto look = [&](const char* name, Vec3 at, const std::string& config) {
        layout.thing.Add({.name = name,
                          .at = at,
                          .components = {Component("CameraArea", ",\"extents\":[60,0,200],\"config\":{\"angle\":-90," + config + "}")}});
    };
    look("RoomCamera", first, "\"layoutId\":" + std::to_string(GuildFortressLayout));
    // Whoever attacks goes away from the viewer: his foes are seen ahead of him.
    look("CameraArea", first, R"("useDefaultSetting":false,"cameraDistance":13,"cameraHeight":14.5,"fov":28,"targetOffset":[0,0,-2.2])");
    constexpr float Aside = 3, Around = 7;
    layout.thing.Add({.name = "CameraBox",
                      .at = (first + last) * 0.5f,
                      .components = {Component("CameraAreaConstraint",
                                               ",\"extents\":[" + Number(Aside) + ",0," + Number((first.z - last.z) / 2 + Around) + "]")}});
});

}  // namespace
}  // namespace content
