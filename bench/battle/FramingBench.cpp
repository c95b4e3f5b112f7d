/*
 * Measures how well the battle camera keeps the leader's fights in the part of the picture that no
 * controls cover. Each iteration plays a battle with a new seed and a live camera, and listeners
 * on the actors gather whom the leader strikes or is struck by. After each frame those foes and
 * the leader are projected onto the screen and checked against Free. The sums over all iterations
 * become percentages of the blows.
 */
#include <benchmark/benchmark.h>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/Skill.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/CameraTarget.h"
#include "data/tables/AssetTable.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// What list, strip and buttons leave of a picture of 1280 by 720.
constexpr Rect Free{170.0f / 1280, 85.0f / 720, 950.0f / 1280, 530.0f / 720};

/// From foot to hat, in a window so many times as wide as high.
bool IsFree(const IActor& actor, const SceneCamera& eye, float aspect) {
    const CameraView seen = eye.View({aspect, 1});
    // Both the feet and the top must be inside; one of them outside is enough to fail.
    for (const float height : {0.0f, actor.Height()}) {
        const Vec3 p = seen.view.Point(actor.Position() + Vec3{0, height, 0});
        const Vec4 c = seen.projection.Transform({p.x, p.y, p.z, 1});
        // Turns -1 to 1 into shares of the picture from 0 to 1, with y downwards: x = 0 becomes
        // 0.5, y = 1 becomes 0, the upper edge. Free is in shares too, so it fits every aspect.
        if (!Free.Contains({0.5f + c.x / c.w / 2, 0.5f - c.y / c.w / 2})) return false;
    }
    return true;
}

/// How often whoever strikes the leader, or is struck by him, stands in the free part of the picture, in percent of the blows. Look at it
/// before and after a change of DefaultCameraAreaConfig.
void SeeTheBlowsOfTheLeader(benchmark::State& state, const char* ground) {
    const BattleContent content;
    // The camera's tables come from files here; the loader is taken away again after the last
    // battle.
    TableFiles::load = [](const String& name) { return Json::Load("content/table/" + name + ".json"); };
    TableFiles::Changed();
    // Camera parts stand behind the actors, so that they work with where the actors are in this
    // frame.
    static constexpr const char* Order[] = {"BattleManualUpdator", "ActorManager", "Character", "CameraArea", "CameraController"};
    ComponentType::SetOrder(Order);
    int32_t seed = 0;
    double blows = 0, seen = 0, leaderSeen = 0, seenNarrow = 0;
    for (auto _ : state) {
        BattleRunner battle(int32_t(state.range(0)), ++seed, ground);
        World& world = Application::Instance()->GetWorld();
        // Made after the runner, because it goes into the world of that battle.
        CameraController& camera = world.Create("Camera").Add<CameraController>();
        camera.SetCameraDistanceMode(CameraDistanceModeType::Close);
        CameraArea::ActivateCameraAreaLayout(CameraLayoutId::BattleFullAuto, false);
        // References, as a foe may be gone by the time the frame is over.
        std::vector<Ref<IActor>> foes;
        const auto listen = [&](IActor& actor) {
            actor.Events().Damaged.Add([&foes](IActor& hurt, const DamageInfo& blow) {
                const IActor* leader = CameraTargetForPlayer::Leader();
                // Harm without an attacker has no foe to look for and isn't counted.
                if (leader == &hurt && blow.attacker) foes.push_back(blow.attacker);
                // The leader is checked for null first: without a leader, a blow without an
                // attacker would otherwise match.
                if (leader && leader == blow.attacker) foes.push_back(&hurt);
            });
        };
        // Those already on the field; ActorAdded below takes care of later ones, who are listened
        // to but not added as camera targets.
        for (const auto& actor : ActorManager::Instance().Actors()) {
            listen(*actor);
            if (CameraTarget* target = actor->Object().Get<CameraTargetForPlayer>()) camera.AddTarget(*target);
        }
        ActorManager::Instance().ActorAdded.Add(listen);
        while (battle.Result() == BattleResult::None && battle.Seconds() < 300) {
            battle.Frame(1 / 30.0f);
            // Judged after the frame, when the camera has moved too. A foe who struck twice counts
            // twice.
            for (const Ref<IActor>& foe : foes) {
                const IActor* leader = CameraTargetForPlayer::Leader();
                if (!foe || !leader) continue;
                ++blows;
                seen += IsFree(*foe, camera.Eye(), 16.0f / 9);
                leaderSeen += IsFree(*leader, camera.Eye(), 16.0f / 9);
                // The same moment in a narrower window, without playing the battle again.
                seenNarrow += IsFree(*foe, camera.Eye(), 4.0f / 3);
            }
            // Otherwise the same blows would be counted again in the next frame.
            foes.clear();
        }
    }
    TableFiles::load = nullptr;
    state.counters["blows"] = blows;
    // 30 of 40 blows give 75; without any blow the result is 0 instead of a division by zero.
    state.counters["foe free %"] = 100 * seen / std::max(blows, 1.0);
    state.counters["leader free %"] = 100 * leaderSeen / std::max(blows, 1.0);
    state.counters["foe free at 4:3 %"] = 100 * seenNarrow / std::max(blows, 1.0);
}
// Four iterations are seeds 1 to 4, for each stage anew, so runs before and after a change compare
// the same battles.
BENCHMARK_CAPTURE(SeeTheBlowsOfTheLeader, Yard, "Yard")
    ->ArgName("stage")
    ->Arg(101110)
    ->Arg(101120)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(4);
// The same stages and seeds on other ground, which shows what the place itself does to the view.
BENCHMARK_CAPTURE(SeeTheBlowsOfTheLeader, Gate, "Gate")
    ->ArgName("stage")
    ->Arg(101110)
    ->Arg(101120)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(4);

}  // namespace
