/*
 * Runs the lessons on walking, striking and fighting together, each as a coroutine that takes
 * picture and control from the player, sets the scene, gives both back and waits for the goal to
 * be reached. EndStep closes each lesson and starts the next, so it has to be the last call. The
 * lessons hand their state on through the heroes: minds, target flags and positions are as the
 * lesson before left them. PlayCutscene is also used by the skill lesson and ties scenes to the
 * question about leaving.
 */
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/Brain.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/effect/EffectSystem.h"
#include "battle/show/effect/Navigator.h"
#include "battle/show/intro/IntroTutorial.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "ui/OptionalParts.h"

// The first lessons: to walk, to strike, to fight beside others.

namespace game {

// Starts a scene and tells whether it runs. On success the skip question stays barred, and the
// caller must wait for the end and set _canOpenSkipPopup again; on failure it is freed here.
bool IntroTutorial::PlayCutscene(const String& name) {
    // Has to come before the flag is cleared: SetActiveSkipPopup returns at once when the flag is
    // off, and an open popup would stay.
    SetActiveSkipPopup(false);
    _canOpenSkipPopup = false;
    if (CutsceneEventManager::PlayByName(name)) return true;
    _canOpenSkipPopup = true;
    return false;
}

Routine IntroTutorial::PlayMove() {
    constexpr float Shot = 0.2f, Near = 1;
    common.SetEdgeGradation(true);
    ActiveAllUi(false);
    SetActivePlayerControl(false);
    if (const BattleView* view = BattleView::Instance()) {
        for (GameObject* part : {view->AttackButton(), view->SkillButtons(), view->TeamSkillButtons()})
            if (part) part->SetActive(false);  // each comes with its lesson
    }
    // Both views are read by index, so fewer than two targets skip the whole sweep.
    if (move.useStartCameraTarget && move.startCameraTargets.size() >= 2) {
        LookAt(move.startCameraTargets[0].Get());
        co_await UnscaledSeconds(Shot);
        LookAt(move.startCameraTargets[1].Get());
    }
    co_await UnscaledSeconds(move.delayActorMove);
    co_await Until([] { return Stage::CurrentMode().IsPlayed(); });  // nobody walks before

    if (IActor* halvard = Hero(Halvard); halvard && move.targetMovePosHalvard) {
        // Copied, so the wait doesn't depend on the marker object.
        const Vec3 goal = move.targetMovePosHalvard->Position();
        halvard->ControlSystem().CommandMoveTo(goal);
        co_await Until([this, goal] {
            const IActor* hero = Hero(Halvard);
            // Height is left out: with the goal at (10, 0, 4) and the hero at (10.6, 2, 4.5) the
            // distance is about 0.78, which is less than 1 and counts as arrived. A hero who has
            // lost his command would not get there any more, so that ends the wait too.
            return !hero || Length((hero->Position() - goal) * Vec3{1, 0, 1}) < Near || !hero->ControlSystem().HasMoveCommand();
        });
    }
    co_await UnscaledSeconds(0.5f);

    LookAt(move.wallCameraTarget.Get());
    co_await UnscaledSeconds(2);
    if (PlayCutscene("CSIG_00_00AB")) co_await Until([] { return !CutsceneEventManager::IsPlaying(); });
    _canOpenSkipPopup = true;

    common.SetEdgeGradation(false);
    ActiveAllUi(true);
    UISoundTable::PlaySound(UISoundType::OpenMoveTutorialPopup);
    SetActivePlayerControl(true);
    LookAt(nullptr);
    // Without Halvard this is true at once, so the guide doesn't wait for somebody who can't run.
    const auto runs = [this] { return !Hero(Halvard) || Hero(Halvard)->AnimationSystem().CurState() == AnimationStateType::Run1; };
    // Also whoever knows how to fight: elsewhere a tap has led his heroes.
    co_await ShowMainGuide("code.introtutorial.12", false, false, true, runs, move.objGuide);

    if (IntroTutorialTrigger* goal = move.moveTargetPoint.Get()) {
        // Shared with the handler, which stays on the trigger after this routine has ended and so
        // can't refer to a local variable of it.
        const auto arrived = std::make_shared<bool>(false);
        Navigator::Create(0, goal->Object().Position());
        common.ShowSubGuide("code.introtutorial.13");  // also whoever needs no lesson must know where the tale goes on
        // The subscription also wakes the trigger: one of kind MoveTargetPoint checks no distances
        // while its event is empty.
        goal->MoveTargetPointEvent.Add(this, [arrived] { *arrived = true; });
        co_await Until([arrived] { return *arrived; });
        Navigator::DestroyInstance();
        if (!teaches) common.Reset();  // no other line takes its place
    }
    EndStep(IntroTutorialType::Move);
}

Routine IntroTutorial::PlayAttack() {
    common.SetEdgeGradation(true);
    ActiveAllUi(false);
    SetActivePlayerControl(false);
    // An IntroTutorialTrigger can start the next step before PlayMove has come to its end, and
    // then its marker is still there.
    Navigator::DestroyInstance();
    co_await UnscaledSeconds(0.2f);

    for (const auto& hero : heroes)
        if (hero) hero->AnimationSystem().ForceChangeState(AnimationStateType::Stay1);
    if (attack.spawnPoint) attack.spawnPoint->Activate();
    // Taken right after the spawn, so that the newcomer is the last foe in the list. May be null;
    // then the wait below ends as soon as no enemies are left.
    const Ref<IActor> enemy = LastEnemy();
    if (!enemy) LogError("the lesson about blows has nobody to strike");
    co_await UnscaledSeconds(0.2f);
    // He keeps still during the speeches and is woken further down with another behaviour.
    if (enemy) enemy->AISystem().SetEnabled(false);
    EnableAI({Halvard, Mirelle, Richard, Brannoc}, false);
    for (const auto& hero : heroes)
        if (hero && enemy) hero->LookAt(enemy->Position(), false);  // from wherever they came
    co_await UnscaledSeconds(1);

    co_await ShowSpeech(heroes[Halvard], "code.introtutorial.14", true);
    co_await ShowSpeech(heroes[Halvard], "code.introtutorial.15");
    common.SetEdgeGradation(false);
    ActiveAllUi(true);
    SetActivePlayerControl(true);
    EnableAI({Halvard}, true);
    if (enemy) {  // he stays where the first blow reaches him
        // Behaviour and target are set while his mind is still off, so he doesn't act on the old
        // ones in between.
        enemy->AISystem().ChangeBehaviorTree("Npc_Steady");
        enemy->AISystem().SetLockOnTarget(Hero(Halvard));
        enemy->AISystem().SetEnabled(true);
    }
    if (teaches) common.ShowSubGuide("code.introtutorial.16");
    const BattleView* view = BattleView::Instance();
    const Ref<GameObject> button(view ? view->AttackButton() : nullptr);
    Show(button, true);
    co_await UnscaledSeconds(0.21f);
    const Ref<GameObject> guide(teaches ? AttachTouchGuideOn(button.Get(), 1.4f, false) : nullptr);
    // The flag is set anew at each test. With a reach of 2, a foe 5 away leaves it at 0, so that
    // Halvard may pick a target and go there; at 1.5 it becomes DontUseAllTarget.
    co_await Until([this] {
        // Whom the player has led away the sword's button brings back. In reach each blow is the player's own.
        if (IActor* halvard = Hero(Halvard)) {
            const float reach = halvard->ActionSystem().DefaultAttackRange();
            const bool isNear = ActorFinder::FindNearestActorInRange({.actor = *halvard}, halvard->Position(), reach);
            SetTargetFlag({Halvard}, isNear ? DontUseAllTarget : 0);
        }
        // Also ends the wait when Halvard himself is gone.
        return !HasEnemies();
    });

    SetActivePlayerControl(false);
    // Mind off first, then the commands are deleted: otherwise it could give him new ones during
    // the pause.
    EnableAI({Halvard}, false);
    SetTargetFlag({Halvard}, DontUseAllTarget);
    if (IActor* halvard = Hero(Halvard)) halvard->ControlSystem().DeleteAllCommand();
    if (guide) guide->Destroy();
    co_await UnscaledSeconds(0.5f);
    // PlayBattle relies on this: it switches on the minds of the other three and leaves Halvard
    // out.
    EnableAI({Halvard}, true);
    EndStep(IntroTutorialType::Attack);
}

Routine IntroTutorial::PlayBattle() {
    common.SetEdgeGradation(true);
    ActiveAllUi(false);
    SetEnableHeroListCollider(false);
    co_await UnscaledSeconds(1);
    for (const auto& point : battle.spawnPointsForBattle)
        if (point) point->Activate();
    co_await ShowSpeechBalloon(heroes[Halvard], "code.introtutorial.17", 2, 0, true);
    if (battle.cameraTarget && Hero(Richard) && Hero(Mirelle)) {
        // The middle between the two: (2, 0, 4) and (6, 0, 8) give (4, 0, 6).
        battle.cameraTarget->SetPosition((Hero(Richard)->Position() + Hero(Mirelle)->Position()) * 0.5f);
        LookAt(battle.cameraTarget.Get());
    }
    co_await UnscaledSeconds(1);
    co_await ShowSpeech(heroes[Brannoc], "code.introtutorial.18");

    common.SetEdgeGradation(false);
    ActiveAllUi(true);
    SetActivePlayerControl(true);
    LookAt(nullptr);
    EnableAI({Mirelle, Richard, Brannoc}, true);
    SetTargetFlag({Halvard, Mirelle, Richard, Brannoc}, 0);  // the sword's button sends him at somebody, too
    // The foes have stood there since before the speeches; their minds are switched on when the
    // player has the control back.
    for (const auto& point : battle.spawnPointsForBattle) {
        if (!point) continue;
        for (const auto& enemy : point->Actors())
            if (enemy) enemy->AISystem().SetEnabled(true);
    }
    co_await ShowSpeechBalloon(heroes[Mirelle], "code.introtutorial.19", 1, 0, false);
    co_await ShowSpeechBalloon(heroes[Richard], "code.introtutorial.20", 1, 0.5f, false);
    co_await ShowSpeechBalloon(heroes[Brannoc], "code.introtutorial.21", 1, 0.5f, false);
    if (teaches) common.ShowSubGuide("code.introtutorial.27");
    co_await Until([this] { return !HasEnemies(); });

    common.Reset();
    common.SetEdgeGradation(true);
    ActiveAllUi(false);
    SetActivePlayerControl(false);
    // Put back on below once the arrival has been shown. If the step is cut short before that,
    // Stop does it.
    EffectSystem::SetShowBuffDebuffMark(false);  // boons that end with the fight would come up before whoever arrives
    SetTargetFlag({Halvard, Mirelle, Richard, Brannoc}, DontUseAllTarget);
    for (const auto& point : battle.spawnPointsForFinish)
        if (point) point->Activate();
    co_await UnscaledSeconds(0.6f);
    // List, point and its actors are each checked before element 0 is read.
    const bool arrived =
        !battle.spawnPointsForFinish.empty() && battle.spawnPointsForFinish[0] && !battle.spawnPointsForFinish[0]->Actors().empty();
    const Ref<IActor> arrival(arrived ? battle.spawnPointsForFinish[0]->Actors()[0].Get() : nullptr);
    // Copied now, because DestroyAllNpc may remove him before the heroes turn towards this place.
    // Without an arrival it is the origin.
    const Vec3 there = arrival ? arrival->Position() : Vec3{};
    LookAt(arrival ? &arrival->Object() : nullptr);
    co_await UnscaledSeconds(4);
    LookAt(nullptr);
    DestroyAllNpc();
    EffectSystem::SetShowBuffDebuffMark(true);
    EnableAI({Mirelle, Richard, Brannoc}, false);
    for (const auto& hero : heroes)
        if (hero) hero->LookAt(there, false);
    co_await UnscaledSeconds(0.3f);

    if (PlayCutscene("CSIG_00_00B")) co_await Until([] { return !CutsceneEventManager::IsPlaying(); });
    common.SetEdgeGradation(false);
    _canOpenSkipPopup = true;
    EndStep(IntroTutorialType::Battle);
}

}  // namespace game
