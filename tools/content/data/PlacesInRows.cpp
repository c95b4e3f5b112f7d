/*
 * Copies positions and turns from look/places.json into the start, spawn and capture points of the
 * arena rows. DrawnPoints first gathers all drawn layouts by scene and mode. PutPlaces then walks
 * each kind of game and hands its point lists to Put, which finds the layout and matches point by
 * point. Rows are changed in place, and one without a counterpart keeps its values and adds a line
 * to the faults.
 */
#include <algorithm>
#include <cmath>

#include "data/ArenaRecords.h"
#include "data/LayoutRecords.h"
#include "engine/json/Json.h"
#include "tools/content/data/SourceRows.h"
#include "tools/content/made/PlayWords.h"

namespace content {
namespace {

using namespace game;

/// Every point of the drawn places, for the rows that name it.
class DrawnPoints {
public:
    // One place can be played in several modes, and each becomes a layout of its own under the
    // same scene. The list of faults is kept by reference and must outlive this object.
    DrawnPoints(const Json& places, std::vector<std::string>& faults) : faults(faults) {
        for (const Json& place : places)
            for (PlayedLayout& layout : LayoutsOf(place, Json()))
                layouts.push_back({SceneOf(place), layout.mode->mode, std::move(layout.made.points)});
    }

    /// `where`: the rows, for whoever has to mend them.
    template <class... Lists>
    void Put(const String& scene, GameModeType mode, const char* where, Lists&... lists) {
        // Scene and mode must both fit, and the first such layout is taken.
        const auto layout = std::ranges::find_if(layouts, [&](const Layout& one) { return one.scene == scene.View() && one.mode == mode; });
        // The fold runs PutAll once for each list, whatever its row type.
        if (layout != layouts.end()) return (PutAll(layout->points, where + (": " + layout->scene), lists), ...);
        // A game that lists no points needs no drawing, so the missing layout is a fault only when
        // some list has rows.
        if (((lists.size() > 0) || ...)) Miss(where, std::string(scene.View()) + " isn't played in the mode " + std::to_string(int(mode)));
    }

private:
    struct Layout {
        std::string scene;
        GameModeType mode;
        std::vector<PlayedPoint> points;
    };
    // Start points have no name to go by, so side and index together identify them.
    static bool Is(const StartPointData& row, const PlayedPoint& point) {
        return point.kind == PlayedPoint::Kind::Start && point.side == row.teamFlag && point.index == row.index;
    }
    // The kind is compared too, so a spawn and a capture point may share a name.
    static bool Is(const SpawnPointData& row, const PlayedPoint& point) {
        return point.kind == PlayedPoint::Kind::Spawn && point.name == row.name.View();
    }
    static bool Is(const CapturePointData& row, const PlayedPoint& point) {
        return point.kind == PlayedPoint::Kind::Capture && point.name == row.name.View();
    }
    static std::string NameOf(const StartPointData& row) {
        return "start " + std::to_string(row.index) + " of side " + std::to_string(row.teamFlag);
    }
    template <class Row>
    static std::string NameOf(const Row& row) {
        return std::string(row.name.View());
    }
    // Brings angles from -360 upwards into 0 to below 360: -90 becomes 270, and 360 becomes 0.
    static float Turn(float angle) { return std::fmod(angle + 360, 360.0f); }
    static void SetTurn(StartPointData& row, float angle) { row.angle = Turn(angle); }
    static void SetTurn(SpawnPointData& row, float angle) { row.startAngle = Turn(angle); }
    // Capture points take no angle. The empty overload lets PutAll treat all three row types
    // alike.
    static void SetTurn(CapturePointData&, float) {}

    template <class Row>
    void PutAll(const std::vector<PlayedPoint>& points, const std::string& where, List<Ptr<Row>>& rows) {
        for (const Ptr<Row>& row : rows) {
            const auto point = std::ranges::find_if(points, [&row](const PlayedPoint& one) { return Is(*row, one); });
            // One missing point doesn't stop the others of the list. Drawn points that no row asks
            // for are passed over.
            if (point == points.end()) {
                Miss(where, "the place has no " + NameOf(*row));
                continue;
            }
            // Only x and z come from the drawing, besides the turn.
            row->x = point->at.x;
            row->z = point->at.z;
            SetTurn(*row, point->turn);
        }
    }
    void Miss(const std::string& where, const std::string& what) { faults.push_back("data/ArenaBalanceData.json: " + where + ": " + what); }

    std::vector<std::string>& faults;
    std::vector<Layout> layouts;
};

}  // namespace

void PutPlaces(const std::string& source, ArenaBalanceData& rows, std::vector<std::string>& faults) {
    const Ptr<const Json> places = Json::Load(source + "/look/places.json");
    // Without drawn places the rows stay as they are, and that is no fault.
    if (!places) return;
    DrawnPoints drawn(*places, faults);
    // Here the mode comes from each layout's own row, while the games below have a fixed one.
    for (const auto& level : rows.levels)
        for (const auto& layout : level->layouts)
            drawn.Put(level->name, GameModeType(layout->modeType), "levels", layout->startPoints, layout->spawnPoints,
                      layout->capturePoints);
    for (const auto& game : rows.dominionDatas)
        drawn.Put(game->levelName, GameModeType::Dominion, "dominionDatas", game->startPoints, game->spawnPoints, game->capturePoints);
    // Duels hand over start points alone, so nothing else of theirs is checked against the
    // drawing.
    for (const auto& game : rows.duelDatas) drawn.Put(game->levelName, GameModeType::Duel, "duelDatas", game->startPoints);
    for (const auto& card : rows.raidCards)
        for (const auto& degree : card->degrees)
            for (const auto& level : degree->levelSet)
                drawn.Put(level->name, GameModeType::Raid, "raidCards", level->startPoints, level->spawnPoints);
    // The scene belongs to the difficulty, so all its steps take their points from the same
    // layout.
    for (const auto& season : rows.worldBossDatas)
        for (const auto& difficulty : season->difficulties)
            for (const auto& step : difficulty->steps)
                drawn.Put(difficulty->levelName, GameModeType::WorldBoss, "worldBossDatas", step->startPoints, step->spawnPoints);
}

}  // namespace content
