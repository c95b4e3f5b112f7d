/*
 * Builds stage layouts from a place's play description. Words and modes add themselves to lists
 * when constructed, and LayoutsOf looks up the names found in the JSON there and lets each
 * matching word add its points to a Played. Each point is recorded twice, as a plain PlayedPoint
 * and as a child thing with its component. The level rows have to be set before the words run,
 * because spawns take their guid from them.
 */
#include "tools/content/made/PlayWords.h"

#include <algorithm>
#include <cctype>

namespace content {

using namespace engine;

// ---- points ----

void Played::AddStart(int side, const Json& said) {
    // Counted before the new point is added, so numbers start at 0 for each side: the third start
    // of side 1 is named Start1_2 and has id 2.
    const int index = int(std::ranges::count_if(
        points, [side](const PlayedPoint& point) { return point.kind == PlayedPoint::Kind::Start && point.side == side; }));
    points.push_back({PlayedPoint::Kind::Start, "", side, index, Point(said), said[2].Float()});
    const std::string number = std::to_string(index);
    thing.Add({.name = "Start" + std::to_string(side) + "_" + number,
               .at = Point(said),
               .turn = said[2].Float(),
               .components = {Component(
                   "StartPoint", ",\"range\":0.5,\"teamFlag\":" + std::to_string(side) + ",\"id\":" + number + ",\"index\":" + number)}});
}
// The members text is pasted straight after the guid, so it has to be empty or start with a comma.
// The guid stays 0 without rows or without a row of that name; if several rows match, the last one
// counts.
void Played::AddSpawn(std::string_view name, const Json& said, const std::string& members) {
    const std::string called(name);
    int guid = 0;
    if (rows)
        for (const Json& row : (*rows)["spawnPoints"])
            if (row["name"].Text() == name) guid = row["guid"].Int();
    points.push_back({PlayedPoint::Kind::Spawn, called, 0, 0, Point(said), said[2].Float()});
    thing.Add({.name = called,
               .at = Point(said),
               .components = {Component("SpawnPoint", ",\"pointName\":\"" + called + R"(","spawnMethod":"OnManual","useStartAngle":true,)" +
                                                          "\"startAngle\":" + Number(said[2].Double()) +
                                                          ",\"guid\":" + std::to_string(guid) + members)}});
}
// The third value is the range here, not a turn as for starts and spawns, so the point's turn is
// 0.
void Played::AddCapture(std::string_view name, const Json& said) {
    const std::string called(name);
    points.push_back({PlayedPoint::Kind::Capture, called, 0, 0, Point(said), 0});
    thing.Add({.name = called,
               .at = Point(said),
               .components = {Component("CapturePoint", ",\"pointName\":\"" + called + "\",\"range\":" + Number(said[2].Double()))}});
}

// ---- words ----

static std::vector<const PlayWord*>& Words() {
    // Created on first use, so words constructed during static start-up in other source files can
    // register whatever the order. Only pointers are kept, so a registered word has to outlive its
    // use.
    static std::vector<const PlayWord*> words;
    return words;
}
PlayWord::PlayWord(const char* name, Scope scope, Make make) : name(name), scope(scope), make(make) { Words().push_back(this); }
const PlayWord* PlayWord::Find(std::string_view name) {
    // Compares as string_view, by text and not by pointer. With equal names the first one
    // registered is found.
    const auto found = std::ranges::find(Words(), name, [](const PlayWord* word) { return std::string_view(word->name); });
    return found == Words().end() ? nullptr : *found;
}
void PlayWord::MakeAll(const Json& play, Scope scope, Played& into) {
    for (const Json& said : play)
        if (const PlayWord* word = Find(said.Name()); word && word->scope == scope) word->make(said, into);
}

static std::vector<const PlayMode*>& Modes() {
    static std::vector<const PlayMode*> modes;
    return modes;
}
PlayMode::PlayMode(const char* name, game::GameModeType mode, int customLayoutId) : name(name), mode(mode), customLayoutId(customLayoutId) {
    Modes().push_back(this);
}
const PlayMode* PlayMode::Find(std::string_view name) {
    const auto found = std::ranges::find(Modes(), name, [](const PlayMode* mode) { return std::string_view(mode->name); });
    return found == Modes().end() ? nullptr : *found;
}

// ---- layouts ----

std::vector<PlayedLayout> LayoutsOf(const Json& place, const Json& levels) {
    const Json& play = place["play"];
    const std::string scene = SceneOf(place);
    std::vector<PlayedLayout> layouts;
    const auto add = [&](const PlayMode& mode, const Json& words) {
        std::string name(mode.name);
        // The cast matters because toupper is undefined for negative char values.
        name[0] = char(std::toupper(uint8_t(name[0])));
        const std::string id = mode.customLayoutId ? ",\"customLayoutId\":" + std::to_string(mode.customLayoutId) : "";
        Played made{{.name = name, .components = {Component("StageLayout", ",\"modeType\":" + std::to_string(int(mode.mode)) + id)}}, {}};
        made.mode = mode.mode;
        for (const Json& level : levels)
            for (const Json& rows : level["layouts"])
                if (level["name"].Text() == scene && rows["modeType"].Int() == int(mode.mode)) made.rows = &rows;
        if (&words != &play)
            for (const Json& said : play)
                if (const PlayWord* word = PlayWord::Find(said.Name());
                    word && word->scope == PlayWord::EveryWay && !words.Has(said.Name()))
                    word->make(said, made);
        PlayWord::MakeAll(words, PlayWord::EveryWay, made);
        PlayWord::MakeAll(words, PlayWord::OneWay, made);
        layouts.push_back({&mode, std::move(made)});
    };
    for (const Json& name : play["modes"])
        if (const PlayMode* mode = PlayMode::Find(name.Text())) add(*mode, play);
    for (const Json& words : play)
        if (const PlayMode* mode = PlayMode::Find(words.Name())) add(*mode, words);
    return layouts;
}

std::string SceneOf(const Json& place) {
    constexpr std::string_view Mark = "battle-";
    // A scene given outright wins over one derived from the name, and a name without the prefix
    // gives an empty string.
    if (place["play"].Has("scene")) return std::string(place["play"]["scene"].Text());
    if (!place.Name().starts_with(Mark)) return {};
    std::string name = "Battle_" + std::string(place.Name().substr(Mark.size()));
    // sizeof counts the closing zero, so 8 - 1 = 7 is the first letter after the prefix:
    // battle-forest becomes Battle_Forest.
    name[sizeof "Battle_" - 1] = char(std::toupper(uint8_t(name[sizeof "Battle_" - 1])));
    return name;
}

}  // namespace content
