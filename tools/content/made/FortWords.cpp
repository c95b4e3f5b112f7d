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
    layout.thing.Add({.name = "RoomCamera",
                      .at = Point(said[0]["camera"]),
                      .components = {Component("CameraArea", ",\"extents\":[60,0,200],\"config\":{\"angle\":-90,\"layoutId\":" +
                                                                 std::to_string(GuildFortressLayout) + "}")}});
});

}  // namespace
}  // namespace content
