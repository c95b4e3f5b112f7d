#pragma once

#include <string>
#include <vector>

#include "battle/rules/actor/GameModeType.h"
#include "tools/content/made/Thing.h"

namespace content {

/// A point where somebody begins or something lies, which rows of the game may name, too: by name, or by side and number.
struct PlayedPoint {
    enum class Kind { Start, Spawn, Capture };

    Kind kind;
    std::string name;         // a start has none
    int side = 0, index = 0;  // of a start: TeamFlagType, and its number on that side
    engine::Vec3 at;
    float turn = 0;
};

/// What words of `play` have made so far: the place itself, or one layout of it.
struct Played {
    Thing thing;
    std::vector<PlayedPoint> points;
    const engine::Json* rows = nullptr;  // what the game's rows say of this layout (StageLayoutData)
    game::GameModeType mode{};           // whose layout it is

    /// `said`: [x, z, turn].
    void AddStart(int side, const engine::Json& said);
    /// Somebody comes here whom the rows or a server name. The number by which they ask for it is the rows', too. `members` are more of
    /// the marker's, beginning with a comma.
    void AddSpawn(std::string_view name, const engine::Json& said, const std::string& members = {});
    void AddCapture(std::string_view name, const engine::Json& said);  // [x, z, radius]
};

/// A word of `play` in the table of places, beside what it makes:
///
///     const PlayWord ceremony("ceremony", PlayWord::EveryWay, [](const Json& said, Played& layout) {
///         layout.thing.Add({.name = "Ceremony", .at = Point(said), .components = {Component("CeremonyPoint")}});
///     });
class PlayWord {
public:
    enum Scope {
        Place,     // once: ground and what stands there
        EveryWay,  // in each layout, unless a way to play says it anew
        OneWay,    // in the layout of the way that says it
    };
    using Make = void (*)(const engine::Json& said, Played& into);
    PlayWord(const char* name, Scope scope, Make make);

    static const PlayWord* Find(std::string_view name);
    /// All that are said in `play` and belong to the scope, in its order.
    static void MakeAll(const engine::Json& play, Scope scope, Played& into);

    const char* const name;
    const Scope scope;
    const Make make;
};

/// A way to play, and the rules that look for its layout. A place lists it in "modes", or has its words below its name: "raid": {...}.
///
///     const PlayMode raid("raid", GameModeType::Raid);
class PlayMode {
public:
    /// `customLayoutId`: by which a battle asks for it, where it asks for a layout and no rules.
    PlayMode(const char* name, game::GameModeType mode, int customLayoutId = 0);
    static const PlayMode* Find(std::string_view name);

    const char* const name;
    const game::GameModeType mode;
    const int customLayoutId;
};

/// A layout for each way to play that `play` tells in words.
struct PlayedLayout {
    const PlayMode* mode;
    Played made;
};
/// `levels`: of ArenaBalanceData, by which servers ask for points.
std::vector<PlayedLayout> LayoutsOf(const engine::Json& place, const engine::Json& levels);

/// The scene in which one plays there: "Battle_Wood" for battle-wood, or what `play` says.
std::string SceneOf(const engine::Json& place);

}  // namespace content
