/*
 * Visits the mission screens with a simulated player and checks how often figures are loaded on
 * the way. The loader for models is wrapped for as long as the counter lives, and the counts are
 * read after the taps through the degrees and again after a hero has been replaced. The mission is
 * chosen and opened up in the team's data before its page is shown. The events come last, from the
 * home screen.
 */
#include <map>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorManager.h"
#include "bench/startup/Visits.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "engine/model/Model.h"
#include "engine/object/Asset.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/mission/MissionWidgets.h"
#include "screens/mission/NormalMissionEntryView.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/team/SquadView.h"

using namespace game;

namespace {

/// How often each model is read from its file.
struct ModelsRead {
    ModelsRead() {
        // The lambda holds a pointer to this counter, so the counter has to stay where it is while
        // the loader is replaced.
        AssetLoader<const Model>::load = [this](const String& name) {
            Ptr<const Model> model = usual(name);
            // A use count of 1 means that the returned pointer is the sole owner, so the model
            // wasn't held elsewhere. If a cache holds it too, the count is at least 2 and nothing
            // is added; a null model adds nothing either.
            times[name] += model && model.use_count() == 1;  // nobody else has it
            return model;
        };
    }
    ~ModelsRead() { AssetLoader<const Model>::load = usual; }
    // Initialised before the constructor's body runs, so it keeps the loader that was there
    // before, which the destructor puts back.
    const decltype(AssetLoader<const Model>::load) usual = AssetLoader<const Model>::load;
    std::map<String, int> times;
};

/// A mission of which all degrees are tapped through, the list of missions, and the wall of events, whose pages count down.
void LookAtMissions(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.See("missions", ViewType::NormalMissionView);
        Ptr<MissionSchema> mission;
        size_t steps = 0;
        // Finds the normal mission with the most degrees; of several equal ones the first stays.
        // At least one must have stages, or mission remains null below.
        for (const MissionData* data : StageRows().GetAllMissionDatas())
            if (data->setType == int32_t(MissionSetType::Normal) && data->stageIdsByDegree.size() > steps) {
                mission = Team().GetMission(data->missionType);
                steps = data->stageIdsByDegree.size();
            }
        mission->degree = int32_t(steps);
        const auto entry = std::make_shared<NormalMissionEntryViewParam>();
        entry->missionSchema = mission;
        player.See("a mission", ViewType::NormalMissionEntryView, entry);
        auto& degrees = *ViewLoader::Instance().CurrentView()->Object().GetInChildren<UIDegreeList>();
        // Counting starts after the page has opened, but includes the way back down to the lowest
        // degrees.
        ModelsRead models;
        auto& view = *ViewLoader::Instance().GetView<NormalMissionEntryView>(ViewType::NormalMissionEntryView);
        while (degrees.Sources()[0]->degree > 0) view.OnPrevHigherDegreeSelected();
        constexpr int Between = 5;  // frames from tap to tap
        int next = 0;
        // Every fifth frame is a tap, as many as the mission has degrees: 30 degrees take 150
        // frames. When the page's entries are used up, the same tap turns to the next page and
        // selects its first one.
        player.Work("degrees", mission->degree * Between, [&](int frame) {
            if (frame % Between) return;
            if (next == degrees.FilteredSourceCount()) {
                view.OnNextHigherDegreeSelected();
                next = 0;
            }
            degrees.SelectIndex(next++);
        });
        player.Tell("degrees", "count", mission->degree);
        int twice = 0;
        for (const auto& [name, times] : models.times) twice += times > 1;
        player.Tell("degrees", "figures read twice", twice);

        // One hero leaves the squad of the strongest and is called back: his figure alone comes anew.
        player.See("squad", [&view] { view.MoveToSquadView(); });
        auto& squad = *ViewLoader::Instance().GetView<SquadView>(ViewType::SquadView);
        squad.SetAutoAssignSquad();
        player.Play("sleep 1");
        // Selects the hero whom the removal below is to act on.
        squad.Object().GetInChildren<UIActorList>()->SelectIndex(0);
        // Forgets the models read so far, so that only those loaded during the replacement are
        // counted.
        models.times.clear();
        size_t fewest = SIZE_MAX, most = 0;
        player.Work("a hero replaced", 40, [&](int frame) {
            if (frame == 1) squad.OnRemoveSelectedSquadActor();
            if (frame == 20) squad.SetAutoAssignSquad();
            // Counted after the frame's own change, so a removal or a return that takes effect at
            // once shows in the same frame.
            const size_t there = ActorManager::Instance().Actors().size();
            fewest = std::min(fewest, there);
            most = std::max(most, there);
        });
        // The gap between the fullest and the emptiest frame: 5 figures that drop to 4 for a while
        // give 1.
        player.Tell("a hero replaced", "figures gone meanwhile", double(most - fewest));
        int read = 0;
        for (const auto& [name, times] : models.times) read += times;
        player.Tell("a hero replaced", "figures read", read);

        player.GoHome();
        player.See("events", [] { UIUnifiedEventPopup::Show(nullptr, nullptr); });
    }
}
BENCHMARK(LookAtMissions)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
