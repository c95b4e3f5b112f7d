// Where companies meet each other, or a great foe together: what the words of such places make.

#include "data/LayoutRecords.h"
#include "engine/record/Type.h"
#include "tools/content/made/PlayWords.h"

namespace content {
namespace {

using namespace engine;
using game::GameModeType;
using game::TeamFlagType;

const PlayMode dominion("dominion", GameModeType::Dominion);
const PlayMode duel("duel", GameModeType::Duel);
const PlayMode raid("raid", GameModeType::Raid);
const PlayMode worldBoss("worldBoss", GameModeType::WorldBoss);
const PlayMode league("league", GameModeType::FlagPvpNormal), grandLeague("grandLeague", GameModeType::FlagPvpGrand);

/// [x, z, width, depth] of what the camera looks at, and how high it stands. Foes come from all sides, so whoever is followed stands in the
/// middle.
const PlayWord camera("camera", PlayWord::EveryWay, [](const Json& said, Played& layout) {
    constexpr float Around = 30, High = 13.6f;
    const std::string height = Number(said[4].Float(High));
    const Vec3 middle = Point(said);
    const float width = said[2].Float(), depth = said[3].Float();
    const auto extents = [](float x, float z) { return ",\"extents\":[" + Number(x) + ",0," + Number(z) + "]"; };
    layout.thing.Add(
        {.name = "CameraArea",
         .at = middle,
         .components = {Component("CameraArea", extents(width / 2 + Around, depth / 2 + Around) +
                                                    R"(,"config":{"angle":-90,"useDefaultSetting":false,"cameraDistance":13.6,)"
                                                    R"("cameraHeight":)" +
                                                    height + R"(,"fov":28})")}});
    layout.thing.Add({.name = "CameraBox", .at = middle, .components = {Component("CameraAreaConstraint", extents(width / 2, depth / 2))}});
});
const PlayWord ceremony("ceremony", PlayWord::EveryWay, [](const Json& said, Played& layout) {
    layout.thing.Add({.name = "Ceremony", .at = Point(said), .components = {Component("CeremonyPoint")}});
});

bool IsPoint(const Json& said) { return said[0].IsNumber(); }

/// One point, or one for each hero.
void AddStarts(TeamFlagType side, const Json& said, Played& layout) {
    if (IsPoint(said)) return layout.AddStart(int(side), said);
    for (const Json& start : said) layout.AddStart(int(side), start);
}
const PlayWord start("start", PlayWord::OneWay, [](const Json& said, Played& layout) { AddStarts(TeamFlagType::Red, said, layout); });
/// By side: "Red", "Blue".
const PlayWord starts("starts", PlayWord::OneWay, [](const Json& said, Played& layout) {
    int32_t flag = 0;
    for (const Json& side : said)
        if (EnumNames(static_cast<const TeamFlagType*>(nullptr))->Parse(side.Name(), flag)) AddStarts(TeamFlagType(flag), side, layout);
});

const PlayWord boss("boss", PlayWord::OneWay,
                    [](const Json& said, Played& layout) { layout.AddSpawn("Boss", said, R"(,"spawnType":"Boss")"); });
/// Several points by their names.
void AddSpawns(const Json& said, Played& layout, const std::string& members) {
    for (const Json& point : said) layout.AddSpawn(point.Name(), point, members);
}
const PlayWord slaves("slaves", PlayWord::OneWay,
                      [](const Json& said, Played& layout) { AddSpawns(said, layout, R"(,"spawnType":"Slave")"); });
const PlayWord supplies("supplies", PlayWord::OneWay,
                        [](const Json& said, Played& layout) { AddSpawns(said, layout, R"(,"spawnType":"Supply")"); });
const PlayWord camps("camps", PlayWord::OneWay,
                     [](const Json& said, Played& layout) { AddSpawns(said, layout, R"(,"teamFlag":"Green")"); });
const PlayWord capture("capture", PlayWord::OneWay, [](const Json& said, Played& layout) {
    for (const Json& point : said) layout.AddCapture(point.Name(), point);
});

}  // namespace
}  // namespace content
