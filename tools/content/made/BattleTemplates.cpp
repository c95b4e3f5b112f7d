#include "tools/content/made/BattleTemplates.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/GameModeType.h"
#include "core/VantorHelper.h"
#include "data/SoundCategory.h"
#include "engine/base/Math.h"
#include "engine/json/Json.h"
#include "tools/content/LoadJson.h"
#include "tools/content/made/PlayWords.h"

namespace content {
namespace {

using namespace engine;

// ---- what stands there ----

constexpr float High = 4;
constexpr double Opens = 104;  // degrees that a leaf of a door turns

void AddProps(Thing& root, const Json& props) {
    constexpr double Wide = 0.62, Tall = 0.7;
    Thing& all = root.Add({.name = "Props"});
    for (const Json& prop : props)
        all.Add({.name = "Prop",
                 .at = {prop[1].Float(), 0, prop[2].Float()},
                 .turn = prop[3].Float(),
                 .layer = game::LayerProp,
                 .components = {Component("Collider", ",\"center\":[0," + Number(Tall / 2) + ",0],\"size\":[" + Number(Wide) + "," +
                                                          Number(Tall) + "," + Number(Wide) + "]"),
                                Component("Prop", ",\"isBreakable\":true,\"modelName\":\"" + std::string(prop[0].Text()) + "\"")}});
}

/// Two leaves between posts. They open for the group that waits behind them.
void AddDoor(Thing& root, const Json& door) {
    constexpr float Deep = 0.3f, Tall = 2;
    const double half = door["half"].Double();
    Thing& prop = root.Add({.name = "Door",
                            .at = Point(door["at"]),
                            .layer = game::LayerProp,
                            .components = {Component("Collider", ",\"center\":[0," + Number(Tall / 2) + ",0],\"size\":[" +
                                                                     Number(half * 2) + "," + Number(Tall) + "," + Number(Deep) + "]"),
                                           Component("Prop", R"(,"animationSounds":[{"name":"Open","clipPath":"sfx_door_open"}])")}});
    const std::string figure = Component("Figure", ",\"model\":\"" + std::string(door["leaf"].Text()) + "\"");
    for (const float side : {-1.0f, 1.0f})
        prop.Add({.name = "Leaf",
                  .at = {float(half) * side, 0, 0},
                  .turn = side > 0 ? 180.0f : 0.0f,
                  .scale = door["size"].Float(1),
                  .layer = game::LayerProp,
                  .components = {figure, Component("PropLeaf", ",\"opensTo\":" + Number(side * Opens))}});
}

/// It lies off the quay, and brings a group there.
void AddFerry(Thing& root, const Json& ferry) {
    constexpr double Thick = 0.2;
    const Json &way = ferry["way"], &size = ferry["size"];
    std::string paths;
    for (size_t i = 0; i < way.size(); ++i) {
        const std::string name = "Landing" + std::to_string(i + 1);
        root.Add({.name = name, .at = Point(way[i]), .components = {Component("MovingPlatformPath")}});
        paths += (i ? ",\"" : "\"") + name + "\"";
    }
    root.Add(
        {.name = "Ferry",
         .at = Point(way[0]),
         .layer = game::LayerProp,
         .components = {Component("Figure", ",\"model\":\"" + std::string(ferry["model"].Text()) + "\""),
                        Box(size[0].Double(), Thick, size[1].Double()),
                        Component("MovingPlatform", R"(,"activateType":"OnManual","stayTime":1,"speed":3.4,"paths":[)" + paths + "]")}});
}

/// On the ground, or on something that stands there.
void AddCrows(Thing& root, const Json& crows) {
    Thing& flock = root.Add({.name = "Crows"});
    for (const Json& crow : crows)
        flock.Add({.name = "Crow",
                   .at = {crow[0].Float(), crow[1].Float(), crow[2].Float()},
                   .turn = crow[3].Float(),
                   .components = {Component("Figure", R"(,"model":"crow")"),
                                  Component("StageCrow", crow[1].Float() > 0 ? "" : R"(,"isOnGround":true)")}});
}

/// How far away, and who stands where in the picture, is the same everywhere: DefaultCameraAreaConfig. Only where foes come from all sides
/// whoever is followed stands in the middle, and one sees further.
Thing CameraArea(bool fromAllSides = false) {
    const std::string all = R"("angle":-86,"useDefaultSetting":false,"cameraDistance":13.6,"cameraHeight":13.6,"fov":28,)"
                            R"("targetOffset":[1.05,0,0])";
    return {.name = "CameraArea",
            .components = {Component("CameraArea", R"(,"extents":[40,0,30],"config":{)" + (fromAllSides ? all : R"("angle":-90)") + "}")}};
}

/// The first look is a wide one, ahead of the heroes, at those who wait for them. While everybody gets ready it comes down to the heroes.
Thing FirstLook() {
    return {.name = "FirstLook",
            .components = {Component("CameraArea", R"(,"extents":[0,0,0],"config":{"isStartCamera":true,"angle":-90,"cameraDistance":17,)"
                                                   R"("cameraHeight":15.5,"fov":30,"easeDuration":1.3,"targetOffset":[-4.5,0,0]})")}};
}

/// Where the great foe stands one sees further, and up to his hat.
void AddCameraForBoss(Thing& layout, const Json& play) {
    constexpr float Near = 10, West = -40, East = 40, Deep = 30;
    const float border = play["boss"][0].Float() + Near;
    const auto add = [&layout](const char* name, float from, float to, const std::string& how) {
        const std::string extents = ",\"extents\":[" + Number((to - from) / 2) + ",0," + Number(Deep) + "]";
        layout.Add({.name = name,
                    .at = {(from + to) / 2, 0, 0},
                    .components = {Component("CameraArea", extents + ",\"config\":{\"angle\":-90" + how + "}")}});
    };
    add("CameraArea", border, East, "");
    add("CameraAreaBoss", West, border,
        R"(,"useDefaultSetting":false,"cameraDistance":14.2,"cameraHeight":14.2,"fov":28,"targetOffset":[-1.2,0.9,-0.9])");
}

/// What the camera looks at stays within it.
void AddCameraBox(Thing& layout, Vec3 middle, float width, float depth) {
    layout.Add({.name = "CameraBox",
                .at = middle,
                .components = {Component("CameraAreaConstraint", ",\"extents\":[" + Number(width / 2) + ",0," + Number(depth / 2) + "]")}});
}
void AddCameraBox(Thing& layout, const Json& play) {
    const Json& box = play["camera"];
    AddCameraBox(layout, Point(box), box[2].Float(), box[3].Float());
}

// ---- who comes, and when ----

constexpr double Breath = 1.5;  // between the end of one group and the next

std::string SetId(int id) { return ",\"constraints\":[{\"type\":\"SpawnSetId\",\"intValue\":" + std::to_string(id) + "}]"; }
/// Those who come face the heroes, who come from the right.
std::string Spawn(const std::string& members) {
    return Component("SpawnPoint", ",\"useFixedPos\":true,\"incfixedPosRange\":1.3,\"useStartAngle\":true,\"startAngle\":90" + members);
}
std::string Action(const std::string& type, const std::string& target, double delay = 0, const std::string& word = {}) {
    return "{\"type\":\"" + type + "\",\"objParameter\":\"" + target + "\",\"delay\":" + Number(delay) +
           (word.empty() ? "" : ",\"strParameter\":\"" + word + "\"") + "}";
}
/// A trigger listens only with a collider; `box` is where somebody has to stand, for those that ask it.
Thing Trigger(const std::string& name, const std::string& condition, const std::vector<std::string>& actions, const std::string& box = {}) {
    std::string all;
    for (const std::string& action : actions) all += (all.empty() ? "" : ",") + action;
    return {.name = name,
            .components = {box.empty() ? Box(1, 1, 1) : box,
                           Component("StageTrigger", ",\"conditions\":[" + condition + "],\"actions\":[" + all + "]")}};
}
std::string Condition(const std::string& type, int number = 0) {
    return "{\"type\":\"" + type + "\",\"intParameter\":" + std::to_string(number) + "}";
}

Thing Layout(const char* name, int mode, int customLayoutId = 0) {
    return {.name = name,
            .components = {Component("StageLayout", ",\"modeType\":" + std::to_string(mode) +
                                                        (customLayoutId ? ",\"customLayoutId\":" + std::to_string(customLayoutId) : ""))}};
}
Thing Start(const Json& start, const char* more = "") {
    return {.name = "Start", .at = Point(start), .turn = start[2].Float(), .components = {Component("StartPoint", more)}};
}
Thing Ceremony(const Json& play) { return {.name = "Ceremony", .at = Point(play["ceremony"]), .components = {Component("CeremonyPoint")}}; }

/// Where a group begins: in its place, behind a door, or on a ferry.
const Json& PlaceOf(const Json& play, int group) {
    if (play["door"]["group"].Int() == group) return play["door"]["behind"];
    if (play["ferry"]["group"].Int() == group) return play["ferry"]["way"][0];
    return play["groups"][size_t(group - 1)];
}
/// What lets it in.
void LetIn(const Json& play, int group, double delay, std::vector<std::string>& actions) {
    constexpr double UnderWay = 2;
    if (play["door"]["group"].Int() == group) actions.push_back(Action("Animation", "Door", delay, "Open"));
    if (play["ferry"]["group"].Int() != group) return;
    actions.push_back(Action("ActivateMovingPlatform", "Ferry", delay));
    actions.push_back(Action("DeactivateMovingPlatform", "Ferry", delay + UnderWay));  // it stays where it arrives
}

/// The groups of a place, each when the one before has gone. The boss comes with the last.
/// `isLed`: and when the heroes have come there, which takes somebody who leads them on. Then they go for whoever is nearest, and nobody
/// who stands in front is run past.
void AddGroups(Thing& layout, const Json& play, bool hasBoss, bool isLed) {
    constexpr double Before = 13, Beyond = 6.5, Deep = 14;  // of where they appear
    constexpr const char* Nearest = R"(,"aiTargetTactics":"FreeRoll")";
    constexpr const char* LastTrick = R"(,"extraSkillInfos":[{"skillType":10000033}])";  // he doesn't go without a word
    const std::string LeaderComes = R"({"type":"Enter","strParameter":"Leader"})";
    const int count = int(play["groups"].size());
    const auto path = [&](const std::string& name) { return layout.name + "/" + name; };
    for (int i = 1; i <= count; ++i) {
        std::string members = ",\"groupId\":" + std::to_string(i) + SetId(i);
        if (i == 1) members += R"(,"spawnMethod":"OnStart")";
        if (isLed) members += Nearest;
        if (isLed && !hasBoss && i == count) members += R"(,"spawnGrade":"Elite","useEliteRimEffect":true)";  // the best come last
        layout.Add({.name = "Group" + std::to_string(i), .at = Point(PlaceOf(play, i)), .components = {Spawn(members)}});
    }
    if (hasBoss)
        layout.Add({.name = "Boss",
                    .at = Point(play["boss"]),
                    .components = {Spawn(",\"groupId\":" + std::to_string(count) +
                                         R"(,"spawnType":"Boss","spawnGrade":"Elite","hpBarType":"BigBoss","startState":"Appear1")" +
                                         Nearest + LastTrick)}});
    for (int i = 2; i <= count; ++i) {
        const double delay = isLed ? 0 : Breath;
        std::vector<std::string> actions = {Action("ActivateSpawnPoint", path("Group" + std::to_string(i)), delay)};
        if (hasBoss && i == count) {
            actions.push_back(Action("ActivateSpawnPoint", path("Boss"), delay));
            actions.push_back("{\"type\":\"PlayMusic\",\"intParameter\":" + std::to_string(int(game::SoundCategory::StoryStageBoss)) + "}");
        }
        LetIn(play, i, delay, actions);
        const std::string gone = Condition("SpawnPointGroupClear", i - 1);
        const std::string name = "Then" + std::to_string(i);
        if (isLed)
            layout.Add(Trigger(name, gone + "," + LeaderComes, actions, Box(Beyond + Before, High, Deep))).at =
                Point(play["groups"][size_t(i - 1)]) + Vec3{float(Before - Beyond) / 2, 0, 0};
        else layout.Add(Trigger(name, gone, actions));
    }
}

/// It stands there from the beginning, and holds something for whoever breaks it.
void AddChest(Thing& layout, const Json& chest) {
    layout.Add({.name = "Chest",
                .at = Point(chest),
                .components = {
                    Component("SpawnPoint", R"(,"spawnType":"Chest","spawnMethod":"OnStart","range":0,"useStartAngle":true,"startAngle":)" +
                                                Number(chest[2].Double()) + (chest[3].Text() == "rare" ? R"(,"chestType":"Rare")" : ""))}});
}

Thing EverybodyLayout(const Json& play, const char* name, int mode, int customLayoutId) {
    Thing layout = Layout(name, mode, customLayoutId);
    if (customLayoutId) AddCameraForBoss(layout, play);
    else layout.Add(CameraArea());
    layout.Add(FirstLook());
    AddCameraBox(layout, play);
    layout.Add(Start(play["start"]));
    layout.Add(Ceremony(play));
    AddGroups(layout, play, customLayoutId != 0, true);
    if (play.Has("chest")) AddChest(layout, play["chest"]);
    return layout;
}

/// The road, with a rest at each way point until the group there is beaten.
Thing EscortLayout(const Json& play) {
    const Json& escort = play["escort"];
    Thing layout = Layout("Escort", int(game::GameModeType::Escort));
    layout.Add(CameraArea());
    layout.Add(FirstLook());
    AddCameraBox(layout, play);
    layout.Add(Start(play["start"]));
    layout.Add(Start(escort["start"], R"(,"startType":"EscortTarget")")).name = "CartStart";
    layout.Add(Ceremony(play));
    AddGroups(layout, escort, false, false);
    layout.Add({.name = "Way0", .at = Point(escort["start"]), .components = {Component("WayPoint")}});  // the heroes begin around it
    int number = 0;
    for (const Json& point : escort["way"]) {
        const std::string group = std::to_string(++number);
        layout.Add({.name = "Way" + group,
                    .at = Point(point),
                    .components = {Component("WayPoint", ",\"escortMode_waitSpawnGroupIds\":[" + group + "]")}});
    }
    const Json& end = escort["end"];
    layout.Add({.name = "End", .at = Point(end), .components = {Box(end[2].Double(), High, end[3].Double()), Component("EscortPoint")}});
    return layout;
}

/// Something in the middle, a post for each hero around it, and waves from all sides.
Thing DefenseLayout(const Json& play) {
    const Json& defence = play["defence"];
    const Vec3 middle = Point(defence["target"]);
    Thing layout = Layout("Defense", int(game::GameModeType::Defense));
    layout.Add(CameraArea(true));
    AddCameraBox(layout, middle, 7, 2);  // it stays in sight, wherever one fights
    layout.Add(Start(play["start"]));
    layout.Add(Ceremony(play));
    layout.Add({.name = "Target",
                .at = middle,
                .components = {Component("SpawnPoint", R"(,"spawnType":"DefenseTarget","spawnMethod":"OnStart","range":0,)"
                                                       R"("teamFlag":"Red")")}});
    int number = 0;
    for (const Json& point : defence["way"]) {
        const Vec3 out = Point(point) - middle;
        layout.Add({.name = "Post" + std::to_string(++number),
                    .at = Point(point),
                    .components = {Component(
                        "WayPoint", ",\"defenseMode_KeepRange\":8,\"defenseMode_Dir\":" + Number(std::atan2(out.x, out.z) * 180 / Pi))}});
    }
    layout.Add({.name = "Enemies",  // where all of them gather
                .at = middle,
                .components = {Component("WayPoint", R"(,"defenseMode_KeepRange":2,"wayType":"EnemyCommon")")}});
    for (size_t i = 0; i < defence["waves"].size(); ++i) {
        const int wave = int(i) + 1;
        const std::string name = "Wave" + std::to_string(wave);
        const Vec3 at = Point(defence["waves"][i]), in = middle - at;
        layout.Add({.name = name,
                    .at = at,
                    .components = {Component("SpawnPoint", ",\"groupId\":" + std::to_string(wave) + SetId(wave) +
                                                               R"(,"spawnType":"Wave","range":1.5,"useStartAngle":true,"startAngle":)" +
                                                               Number(std::atan2(in.x, in.z) * 180 / Pi))}});
        layout.Add(Trigger("Begin" + name, Condition("WaveStart", wave), {Action("ActivateSpawnPoint", layout.name + "/" + name)}));
    }
    return layout;
}

/// Out of the dark on all sides, one after the other, again and again.
Thing SurvivalLayout(const Json& play) {
    constexpr double Pause = 14, Rest = 16;  // between the first ones, and until somebody's next come
    const Json& survival = play["survival"];
    Thing layout = Layout("Survival", int(game::GameModeType::Survival));
    layout.Add(CameraArea(true));
    AddCameraBox(layout, play);
    layout.Add(Start(survival["start"]));
    layout.Add(Ceremony(play));
    std::vector<std::string> actions;
    for (size_t i = 0; i < survival["points"].size(); ++i) {
        const std::string name = "Wing" + std::to_string(i + 1);
        const Vec3 at = Point(survival["points"][i]);
        layout.Add({.name = name,
                    .at = at,
                    .components = {Component("SpawnPoint", ",\"spawnCount\":-1,\"spawnDelay\":" + Number(i == 0 ? 0 : Rest) +
                                                               ",\"range\":1,\"useStartAngle\":true,\"startAngle\":" +
                                                               Number(std::atan2(-at.x, -at.z) * 180 / Pi))}});
        actions.push_back(Action("ActivateSpawnPoint", layout.name + "/" + name, double(i) * Pause));
    }
    // The heroes stand there from the beginning.
    layout.Add(Trigger("Begin", Condition("Enter"), actions, Box(60, High, 40)));
    return layout;
}

/// A place with its ground.
Thing Place(const std::string& name, const Json& play) {
    Played place{{.name = name, .components = {Component("Stage"), Component("Ground", ",\"mesh\":\"" + name + "\"")}}, {}};
    PlayWord::MakeAll(play, PlayWord::Place, place);
    return std::move(place.thing);
}
/// Ways to play that are told in words.
void AddLayouts(Thing& root, const Json& place, const Json& levels) {
    for (PlayedLayout& layout : LayoutsOf(place, levels)) root.Add(std::move(layout.made.thing));
}

std::string Battle(const std::string& name, const Json& place, const Json& props, const Json& levels) {
    const Json& play = place["play"];
    Thing root = Place(name, play);
    AddProps(root, props);
    if (play.Has("door")) AddDoor(root, play["door"]);
    if (play.Has("ferry")) AddFerry(root, play["ferry"]);
    if (play.Has("crows")) AddCrows(root, play["crows"]);
    root.Add(EverybodyLayout(play, "Normal", int(game::GameModeType::Normal), 0));
    root.Add(EverybodyLayout(play, "WithBoss", int(game::GameModeType::Custom), 1));
    if (play.Has("escort")) root.Add(EscortLayout(play));
    if (play.Has("defence")) root.Add(DefenseLayout(play));
    if (play.Has("survival")) root.Add(SurvivalLayout(play));
    AddLayouts(root, place, levels);
    return root.Template();
}

// ---- the road on foot ----

/// A field of the story: where one can walk, and what stands in the way there. Who else stands there, the story says.
std::string Road(const std::string& name, const Json& play) {
    constexpr float Thick = 0.2f;
    const Json &from = play["ground"], &blocked = play["blocked"];  // west, north, east, south; see NavMesh::Obstacle
    const float width = from[2].Float() - from[0].Float(), depth = from[3].Float() - from[1].Float();
    const Vec3 middle{from[0].Float() + width / 2, 0, from[1].Float() + depth / 2};
    Thing root{.name = name, .components = {Component("Stage"), Component("Ground", ",\"mesh\":\"" + name + "\"")}};
    root.Add({.name = "Floor", .at = middle - Vec3{0, 0.5f, 0}, .layer = game::LayerFloor, .components = {Box(width + 20, 1, depth + 20)}});
    root.Add({.name = "Walk", .at = middle - Vec3{0, Thick / 2, 0}, .layer = game::LayerNavMesh, .components = {Box(width, Thick, depth)}});
    Thing& things = root.Add({.name = "Things"});
    for (const Json& thing : blocked) {
        const bool isRound = thing.size() == 3;
        const std::string size = std::string(",\"size\":[0,") + Number(High) + ",0],\"radius\":" + Number(thing[2].Double());
        things.Add({.name = "Thing",
                    .at = Point(thing, High / 2),
                    .turn = thing[4].Float(),
                    .layer = game::LayerWall,
                    .components = {isRound ? Component("Collider", size) : Box(thing[2].Double() * 2, High, thing[3].Double() * 2)}});
    }
    const std::string area = ",\"extents\":[50,0,50],\"config\":{\"layoutId\":10,\"angle\":-90}";
    root.Add({.name = "CameraArea", .at = middle, .components = {Component("CameraArea", area)}});
    return root.Template();
}

}  // namespace

void MakeBattleTemplates(const std::string& source, MadeTemplates& made) {
    const auto load = [&](const char* file) { return LoadJson(source + "/" + file); };
    const Ptr<const Json> places = load("look/places.json"), props = load("look/props.json"), arenas = load("data/ArenaBalanceData.json");
    const Json& levels = (*arenas)["levels"];
    constexpr std::string_view Mark = "battle-", Field = "Adventure_";
    for (const Json& place : *places) {
        if (place.Name().starts_with(Field)) {
            const std::string name(place.Name());
            made.emplace("field/" + name, Road(name, place["play"]));
            continue;
        }
        if (place["play"].Has("modes")) {
            const std::string name = SceneOf(place);
            Thing root = Place(name, place["play"]);
            AddLayouts(root, place, levels);
            made.emplace("battle/" + name, root.Template());
        }
        if (!place.Name().starts_with(Mark) || !place["play"].Has("groups")) continue;
        const std::string_view plain = place.Name().substr(Mark.size());
        std::string name(plain);
        name[0] = char(std::toupper(uint8_t(name[0])));
        made.emplace("battle/" + name, Battle(name, place, (*props)[plain], levels));
    }
}

}  // namespace content
