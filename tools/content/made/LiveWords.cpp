// Where companies meet each other, or a great foe together: what the words of such places make.

#include "core/VantorHelper.h"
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
const PlayMode plaza("plaza", GameModeType::Plaza);
const PlayMode square("square", GameModeType::GuildSquare);
const PlayMode worldBoss("worldBoss", GameModeType::WorldBoss);
const PlayMode league("league", GameModeType::FlagPvpNormal), grandLeague("grandLeague", GameModeType::FlagPvpGrand);

/// Foes come from all sides, so whoever is followed stands in the middle.
std::string OverBattle(const std::string& height) {
    return R"(,"config":{"angle":-90,"useDefaultSetting":false,"cameraDistance":13.6,"cameraHeight":)" + height + R"(,"fov":28})";
}
/// The picture is as in other battles, and can be brought closer: it sees to it that the rival is in it.
constexpr const char* BetweenTwo = R"(,"config":{"angle":-90})";
/// Where people only walk about one looks them in the face.
constexpr const char* AmongPeople = R"(,"config":{"layoutId":10,"angle":-90,"useDefaultSetting":false,"cameraDistance":8.6,)"
                                    R"("cameraHeight":3.4,"fov":34,"closeCameraDistance":6.8,"closeCameraHeight":2.6,"closeFov":34,)"
                                    R"("targetOffset":[0,1.3,0]})";

/// [x, z, width, depth] of what the camera looks at, and how high it stands.
const PlayWord camera("camera", PlayWord::EveryWay, [](const Json& said, Played& layout) {
    constexpr float Around = 30, High = 13.6f;
    const std::string height = Number(said[4].Float(High));
    const Vec3 middle = Point(said);
    const float width = said[2].Float(), depth = said[3].Float();
    const bool isYard = layout.mode == GameModeType::Plaza || layout.mode == GameModeType::GuildSquare;
    const std::string how = isYard ? AmongPeople : layout.mode == GameModeType::Duel ? BetweenTwo : OverBattle(height);
    const auto extents = [](float x, float z) { return ",\"extents\":[" + Number(x) + ",0," + Number(z) + "]"; };
    layout.thing.Add({.name = "CameraArea",
                      .at = middle,
                      .components = {Component("CameraArea", extents(width / 2 + Around, depth / 2 + Around) + how)}});
    layout.thing.Add({.name = "CameraBox", .at = middle, .components = {Component("CameraAreaConstraint", extents(width / 2, depth / 2))}});
});
const PlayWord ceremony("ceremony", PlayWord::EveryWay, [](const Json& said, Played& layout) {
    layout.thing.Add({.name = "Ceremony", .at = Point(said), .components = {Component("CeremonyPoint")}});
});

/// [id, size, x, z] of each ornament's place in the yard of a house.
const PlayWord places("places", PlayWord::OneWay, [](const Json& said, Played& layout) {
    for (const Json& place : said)
        layout.thing.Add({.name = "Place" + std::to_string(place[0].Int()),
                          .at = {place[2].Float(), 0, place[3].Float()},
                          .components = {Component("GuildSquarePoint", ",\"id\":" + std::to_string(place[0].Int()))}});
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
    for (const Json& point : said) {
        layout.AddCapture(point.Name(), point);
        layout.thing.Add({.name = "Post", .at = Point(point), .components = {Component("Figure", R"(,"model":"capturepost")")}});
    }
});

/// [x, z, radius] of each patch in which one is hidden, where fog lies over the battle.
const PlayWord bush("bush", PlayWord::OneWay, [](const Json& said, Played& layout) {
    constexpr float Tall = 2;
    for (const Json& patch : said)
        layout.thing.Add({.name = "Bush",
                          .at = Point(patch),
                          .components = {Component("Collider", ",\"center\":[0," + Number(Tall / 2) + ",0],\"size\":[0," + Number(Tall) +
                                                                   ",0],\"radius\":" + Number(patch[2].Float())),
                                         Component("Bush")}});
});

/// [x, z, turn, width]: two leaves across a way, which sink when the battle is played.
const PlayWord gates("gates", PlayWord::OneWay, [](const Json& said, Played& layout) {
    constexpr float Deep = 0.3f, Tall = 2, Leaf = 0.95f;  // as its figure is wide
    for (const Json& gate : said) {
        const float half = gate[3].Float() / 2;
        Thing& stands =
            layout.thing.Add({.name = "Gate",
                              .at = Point(gate),
                              .turn = gate[2].Float(),
                              .layer = game::LayerProp,
                              .components = {Component("Collider", ",\"center\":[0," + Number(Tall / 2) + ",0],\"size\":[" +
                                                                       Number(half * 2) + "," + Number(Tall) + "," + Number(Deep) + "]"),
                                             Component("Prop"), Component("DominionGate")}});
        for (const float side : {-1.0f, 1.0f})
            stands.Add({.name = "Leaf",
                        .at = {half * side, 0, 0},
                        .turn = side > 0 ? 180.0f : 0.0f,
                        .scale = half / Leaf,
                        .layer = game::LayerProp,
                        .components = {Component("Figure", R"(,"model":"gateleaf")")}});
    }
});

}  // namespace
}  // namespace content
