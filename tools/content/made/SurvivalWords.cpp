// The ring of the House of Shut Doors, and what comes up in it.

#include "tools/content/made/PlayWords.h"

namespace content {
namespace {

using namespace engine;

const PlayMode survivalPvp("survivalPvp", game::GameModeType::SurvivalPvp);

/// Places by name, for rules that look for them: one, or several numbered from 0. [x, z] and a turn, or a radius where something lies
/// about.
const PlayWord dummy("dummy", PlayWord::OneWay, [](const Json& said, Played& layout) {
    for (const Json& places : said) {
        const std::string key(places.Name());
        const bool turns = key.starts_with("cannon");
        int id = turns ? 1 : 0;  // each cannon aims at the frag point of its number
        const auto add = [&](const Json& place) {
            const std::string number = std::to_string(id++);
            layout.thing.Add({.name = key + number,
                              .at = Point(place),
                              .turn = turns ? place[2].Float() : 0,
                              .components = {Component("DummyPoint", ",\"key\":\"" + key + "\",\"id\":" + number +
                                                                         (turns ? "" : ",\"range\":" + Number(place[2].Double())))},
                              .children = {}});
        };
        if (places[0].IsNumber()) add(places);
        else
            for (const Json& place : places) add(place);
    }
});

/// [x, z] of what cannons are told to fire at, numbered from 1.
const PlayWord frags("frags", PlayWord::OneWay, [](const Json& said, Played& layout) {
    int id = 0;
    for (const Json& place : said) {
        const std::string number = std::to_string(++id);
        layout.thing.Add({.name = "Frag" + number, .at = Point(place), .components = {Component("CreateFragPoint", ",\"id\":" + number)}});
    }
});

}  // namespace
}  // namespace content
