/*
 * Times the screens where a guild's fort and a manor's towers are laid out. The player's company
 * is first filled up to 300 heroes, on which FullFort relies for its twelve, then the manor and
 * the fort are visited. With the fort still open, single actions are repeated and their mean times
 * told: renewing the list, sorting by power, dragging a hero and the bare test of a footprint.
 */
#include "account/guild/GuildWarHours.h"
#include "account/team/Session.h"
#include "battle/rules/fort/GuildFortress.h"
#include "battle/show/camera/CameraController.h"
#include "bench/startup/Visits.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/base/Sort.h"
#include "engine/record/Copy.h"
#include "engine/scene/SceneCamera.h"
#include "engine/text/Format.h"
#include "screens/guildwar/GuildWarFortressView.h"
#include "screens/manor/ManorTowerLayoutView.h"
#include "screens/parts/hero/HeroPower.h"

using namespace game;

namespace {

// The mean wall time of one call: 20 calls in half a second give 25. The act gets the number of
// the call, which lets it alternate; times must not be 0.
template <class Act>
double MillisecondsOf(int times, Act act) {
    const auto begin = SteadyClock::now();
    for (int i = 0; i < times; ++i) act(i);
    return Since(begin) * 1000 / times;
}

/// Three heroes, two towers and a hired hand in each of four rooms.
Ptr<GuildWarFortressViewParam> FullFort() {
    constexpr int32_t Rooms = 4, Hand = 201, Tower = 101;
    const auto param = std::make_shared<GuildWarFortressViewParam>();
    const auto fort = param->_fortress = std::make_shared<GuildWarFortressSchema>();
    fort->teamId = Team()._id;
    fort->season = GuildWarHours::At(Now()).season->season;
    for (int32_t room = 0; room < Rooms; ++room)
        for (int32_t i = 0; i < 6; ++i) {
            // Three columns at -3, 0 and 3, and two rows a room, each room 20 further back. In
            // room 2, place 4 is x = 0, z = -48. The first row is for heroes, the second for
            // units.
            const auto x = float(i % 3 * 3 - 3), z = float(-20 * room - (i < 3 ? 4 : 8));
            if (i < 3) {
                const String& hero = Team().actors[size_t(room * 3 + i)]->_id;
                fort->heroLocations.push_back(
                    std::make_shared<GuildWarFortressHeroLocationSchema>(GuildWarFortressHeroLocationSchema{hero, x, z}));
                continue;
            }
            // Ties a unit to its location, so both records must carry the same id. Counting by six
            // a room keeps the ids apart: place 4 of room 2 is "unit 16".
            const String id = Format("unit {0}", room * 6 + i);
            fort->units.push_back(std::make_shared<GuildWarFortressUnitSchema>(GuildWarFortressUnitSchema{id, i < 5 ? Tower : Hand}));
            fort->unitLocations.push_back(
                std::make_shared<GuildWarFortressUnitLocationSchema>(GuildWarFortressUnitLocationSchema{id, x, z, 0}));
        }
    return param;
}

/// A fort of 24, for a company of 300 heroes, and a manor's ground beside it.
void FurnishForts(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        TeamSchema& team = Team();
        // The list grows by one a round, so the index stays within it as long as there is one hero
        // to begin with. Once the originals are used up, twins are copied in turn, each under a
        // new id.
        for (size_t i = 0; team.actors.size() < 300; ++i) {
            const Ptr<ActorSchema> twin = Clone(team.actors[i]);
            twin->_id = Format("twin {0}", int32_t(i));
            team.AddActor(twin);
        }
        player.See("manor", ViewType::ManorTowerLayoutView);
        ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
        player.Play("wait CampView");
        player.See("fort", ViewType::GuildWarFortressView, FullFort());

        World& world = Application::Instance()->GetWorld();
        auto& view = *world.Find<GuildWarFortressView>();
        player.Tell("300 heroes", "ms to renew the list", MillisecondsOf(20, [&](int) { view.OnUnitCategoryChanged(0); }));
        // Sorts a fresh copy each time, since a list already in order would be another task.
        // Powers are worked out in each comparison, which belongs to the measured cost.
        player.Tell("300 heroes", "ms to sort their powers", MillisecondsOf(20, [&](int) {
            auto heroes = team.actors;
            const auto power = [](const auto& hero) { return HeroPower::Of(*hero, int32_t(EquipPresetIdx::Pvp)); };
            Sort(heroes, [&](const auto& a, const auto& b) { return power(a) > power(b); });
        }));

        // Turns a spot in the world into a place on the screen and hands the event to the
        // application, so a drag goes the way of real input.
        const auto finger = [&](InputEvent::Kind kind, Vec3 spot) {
            InputEvent event;
            event.kind = kind;
            event.position = CameraController::Instance()->Eye().FromWorld(spot);
            Application::Instance()->Handle(event);
        };
        StageGrid& room = *StageGridManager::FindByAreaId(1);
        // Presses where FullFort put the first hero of the first room, x = -3, z = -4. The moves
        // that follow count as a drag because of this press.
        finger(InputEvent::Kind::PointerDown, {-3, 0.3f, -4});
        // The spot alternates between two places, so no step repeats the one before.
        player.Tell("one of 24", "ms a drag step",
                    MillisecondsOf(1000, [&](int i) { finger(InputEvent::Kind::PointerMove, {i % 2 ? -3.0f : -1.0f, 0, -1.5f}); }));
        // The same two spots, asked of the grid alone: what a drag step takes beyond this is input
        // and display.
        player.Tell("one of 24", "ms for the footprint alone", MillisecondsOf(1000, [&](int i) {
            benchmark::DoNotOptimize(room.CanOccupy({{i % 2 ? -3.0f : -1.0f, 0, -1.5f}, 0, 2, 2}, "somebody"));
        }));
        finger(InputEvent::Kind::PointerUp, {-3, 0, -1.5f});
    }
}
BENCHMARK(FurnishForts)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
