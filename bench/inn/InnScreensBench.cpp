/*
 * Opens the inn's pages one after another with a simulated player, each by its startup mode, and
 * prepares the kettles in the team's data between two visits.
 */
#include "account/inn/AlchemyDeals.h"
#include "account/team/Session.h"
#include "bench/startup/Visits.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "screens/inn/InnViewParam.h"

using namespace game;

namespace {

/// Posset's guests, from the tap to their picture, and six kettles that boil.
void LookAtTheInn(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        const auto see = [&player](const char* what, const char* mode) {
            const auto param = std::make_shared<InnViewParam>();
            param->startupMode = mode;
            player.See(what, ViewType::InnView, param);
        };
        see("guests", "Interaction");
        see("new faces", "Relation");
        TeamSchema& team = Team();
        // The kettles are set going before their page is opened, so it finds them at work. Each
        // gets its recipe first and is started afterwards, at the present time.
        team.alcLevel = 20;
        for (int32_t i = 0; i < 6; ++i) {
            AlchemyDeals::ChangeRecipe(team, i, int32_t(GameResourceType::Gold), 0);
            AlchemyDeals::Start(team, i, 1, Now());
        }
        see("six kettles", "Alchemy");
    }
}
BENCHMARK(LookAtTheInn)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
