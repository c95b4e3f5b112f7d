// A manor: the squares for its towers, the ways that lead to its door, and who comes along them.

#include "tools/content/made/PlayWords.h"

namespace content {
namespace {

using namespace engine;

const PlayMode manorDefense("manorDefense", game::GameModeType::Custom, 1);

/// "at" its lowest corner, its "size" in squares, and "cells": a text a row, "o" where a tower may stand. One looks at all of it while one
/// plans, and along the ways while one fights.
const PlayWord grid("grid", PlayWord::OneWay, [](const Json& said, Played& layout) {
    std::string rows;
    for (const Json& row : said["cells"]) rows += (rows.empty() ? "\"" : ",\"") + std::string(row.Text()) + "\"";
    layout.thing.Add({.name = "Grid",
                      .at = Point(said["at"]),
                      .components = {Component("StageGrid", ",\"gridWidth\":" + std::to_string(said["size"][0].Int()) + ",\"gridHeight\":" +
                                                                std::to_string(said["size"][1].Int()) + ",\"rows\":[" + rows + "]")}});
    const float width = said["size"][0].Float(), depth = said["size"][1].Float();
    const Vec3 middle = Point(said["at"]) + Vec3{width / 2, 0, depth / 2};
    const auto area = [&](const char* name, int id) {
        layout.thing.Add({.name = name,
                          .at = middle,
                          .components = {Component(
                              "CameraArea", ",\"extents\":[60,0,60],\"config\":{\"angle\":-90,\"layoutId\":" + std::to_string(id) + "}")}});
    };
    constexpr int ManorTowerLayoutView = 40, ManorDefenseBattle = 41, ManorTowerLayout = 7;
    area("PlanCamera", ManorTowerLayoutView);
    area("BattleCamera", ManorDefenseBattle);
    layout.thing.Add(
        {.name = "PlanCameraBox",
         .at = middle,
         .components = {Component("CameraAreaConstraint", ",\"cameraType\":" + std::to_string(ManorTowerLayout) + ",\"extents\":[" +
                                                              Number(width / 2) + ",0," + Number(depth / 2) + "]")}});
});

/// Where they come from. In every wave the first sends two groups and the second one between them; a little later the next wave may be
/// called.
const PlayWord spawns("spawns", PlayWord::OneWay, [](const Json& said, Played& layout) {
    constexpr int Waves = 6, Skippable = 18;
    struct Group {
        int time;
        char name;
        size_t point;
    };
    constexpr Group Groups[] = {{2, 'a', 0}, {9, 'b', 1}, {16, 'c', 0}};
    for (size_t i = 0; i < said.size(); ++i) {
        std::string actions;
        const auto add = [&actions](int wave, int time, const std::string& more) {
            actions += (actions.empty() ? "{\"wave\":" : ",{\"wave\":") + std::to_string(wave) + ",\"time\":" + std::to_string(time) +
                       ",\"activityRadius\":3" + more + "}";
        };
        for (int wave = 1; wave <= Waves; ++wave) {
            for (const Group& group : Groups)
                if (group.point == i) add(wave, group.time, ",\"setName\":\"" + std::to_string(wave) + group.name + "\"");
            if (i == 0) add(wave, Skippable, ",\"type\":\"ChangeWaveToBeSkippable\"");
        }
        layout.thing.Add({.name = "Minions" + std::to_string(i + 1),
                          .at = Point(said[i]),
                          .components = {Component("MinionSpawnPoint", ",\"actions\":[" + actions + "]")}});
    }
});

/// For each of the spawns, which are said before.
const PlayWord ways("ways", PlayWord::OneWay, [](const Json& said, Played& layout) {
    for (size_t i = 0; i < said.size(); ++i)
        for (Thing& point : layout.thing.children) {
            if (point.name != "Minions" + std::to_string(i + 1)) continue;
            int index = 0;
            for (const Json& step : said[i]) {
                const std::string number = std::to_string(++index);
                point.Add({.name = "Way" + number,
                           .at = Point(step) - point.at,
                           .components = {Component("AIWaypointPath", ",\"index\":" + number)}});
            }
        }
});

const PlayWord target("target", PlayWord::OneWay, [](const Json& said, Played& layout) {
    layout.thing.Add({.name = "Door", .at = Point(said), .components = {Component("MinionTargetPoint")}});
});

/// Where heroes fight who are left to themselves, and how far around: the one that matters most first.
const PlayWord posts("posts", PlayWord::OneWay, [](const Json& said, Played& layout) {
    for (const Json& post : said)
        layout.thing.Add({.name = "Post",
                          .at = Point(post),
                          .components = {Component(
                              "WayPoint", ",\"defenseMode_KeepRange\":" + Number(post[2].Double()) + R"(,"wayType":"FriendCommon")")}});
});

}  // namespace
}  // namespace content
