/*
 * Plays the closing lesson as a chain of coroutines: PlaySkill awaits a fight against a lesser
 * boss, then one against the last boss, clears the field and ends the step. The second fight stops
 * action time, first so that Richard can be asked for his skill, then so that the player takes
 * over Mirelle and calls for hers. Both fights set `boss` and `framesFight`, from which the update
 * of IntroTutorial steers the camera. The waits count a vanished boss, hero or button as done, so
 * the tale goes on instead of hanging.
 */
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/Brain.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/intro/GameMode_IntroTutorial.h"
#include "battle/show/intro/IntroTutorial.h"
#include "battle/show/panel/UIBattleTargetHp.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "battle/show/screen/UIPlayerController.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "core/TimeController.h"
#include "core/VantorHelper.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "sound/BackgroundSoundManager.h"
#include "ui/OptionalParts.h"
#include "ui/UILock.h"

// The last lesson: skills, one's own and the others', and who is led.

namespace game {
namespace {

constexpr float Beaten = 0.02f;  // of the last foe's health: the tale goes on by itself

// Under any other game mode the cast yields null and nothing happens.
void SetAiSkillUseMode(AISkillUseModeType mode) {
    if (auto* rules = Stage::CurrentMode().As<GameMode_IntroTutorial>()) rules->SetAiSkillUseMode(mode);
}
/// While a great skill fills the picture there is nothing to touch, and were time to stand still then, it would never end.
bool PlayerHasPicture() {
    // ActiveAllUi and SetActivePlayerControl raise these same two flags, so the answer is also no
    // while a lesson itself hides the picture or holds the control.
    return !BattleViewController::IsOff(BattleViewController::DisableHudRoot) &&
           !BattleViewController::IsOff(BattleViewController::DisablePlayerController);
}
// Whoever passes 0 must pass 1 afterwards; TeachTeamSkill and TeachChange do so once their waits
// are over.
void SetActionTime(float scale) { TimeController::Instance().SetTimeScale(TimeLayerType::Action, scale); }

/// Nothing else can be touched meanwhile. Without the thing there is nothing to wait for.
struct OnlyThis {
    /// What is to be done with it stands in `words`: they stay bright.
    OnlyThis(GameObject* object, GameObject* guide, GameObject* words)
        : object(object), guide(guide), words(words), layer(words ? words->Layer() : 0) {
        constexpr int AboveTheMask = 28200;  // and its arrow
        // The lock lasts as long as the local variable, so the wait for the touch has to stand in
        // the same block.
        UILock::AddExclusiveLock(object);
        if (guide && words) Lift(LayerPopup, AboveTheMask);
    }
    // The destructor of a copy would release the lock while the first holder is still waiting.
    OnlyThis(const OnlyThis&) = delete;
    // Undoes the constructor: the lock goes, the guide is destroyed, and the words return to their
    // old layer with sorting order 0. Guide and words may have vanished during the wait, so each
    // is tested first.
    ~OnlyThis() {
        UILock::RemoveExclusiveLock(object.Get());
        if (guide) guide->Destroy();
        if (words) Lift(layer, 0);
    }
    // Dereferences `words` untested; both callers check it beforehand.
    void Lift(int layer, int order) const {
        VantorHelper::SetLayer(*words, layer);
        if (UIPanel* panel = words->Get<UIPanel>()) panel->SetSortingOrder(order);
    }
    Ref<GameObject> object, guide, words;
    // Read in the initializer list, because the constructor's body already moves the words to
    // another layer.
    int layer;
};

/// The arrow of a mark hangs above, unless it would cover something there: then it comes from the right (1) or the left (-1).
void PointFromBeside(GameObject& guide, float side) {
    constexpr float Apart = 45;
    GameObject* arrow = guide.Find("pointer");
    if (!arrow) return;
    // With side 1 the arrow sits at x 45 and is turned by -90 degrees, with side -1 at x -45 and
    // turned by 90, so that it points back at the thing from either side.
    arrow->SetLocalPosition({side * Apart, 0, 0});
    arrow->SetLocalAngles({0, 0, side * -90});
}

}  // namespace

Routine IntroTutorial::PlaySkill() {
    co_await FightMidBoss();
    co_await FightBoss();
    // Commands are deleted after the mind is off, so that it can't issue new ones in between.
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor) continue;
        actor->AISystem().SetEnabled(false);
        actor->ControlSystem().DeleteAllCommand();
    }
    DestroyAllNpc();
    // The last scene leaves this off when it has played, since FightBoss doesn't restore it.
    _canOpenSkipPopup = true;
    EndStep(IntroTutorialType::Skill);
}

Routine IntroTutorial::FightMidBoss() {
    // The heroes of the earlier lessons are destroyed and made anew with their skills learnt.
    // Handlers and settings tied to the old ones are gone, so everything below starts from the new
    // ones.
    CreatePlayerTeam(true);
    const BattleView* view = BattleView::Instance();
    if (view && view->SkillButtons()) view->SkillButtons()->SetActive(true);
    SetEnableHeroListCollider(false);
    PlaceHeroes(skill.startPosForMidBoss, skill.objLookPosForMidBoss);
    if (teaches) common.ShowSubGuide("code.introtutorial.25");
    if (skill.spawnPointsForMidBoss) skill.spawnPointsForMidBoss->Activate();
    // Must come before the other spawn points are activated: LastEnemy takes the last foe in the
    // actor list, which would then be one of the mob.
    boss = LastEnemy();
    if (!boss) LogError("the lesson about skills has nobody to fight");
    co_await UnscaledSeconds(0.3f);
    for (const auto& point : skill.spawnPointsForMob)
        if (point) point->Activate();
    co_await UnscaledSeconds(0.3f);
    // From here on OnUpdate moves the camera target each frame between the leader and `boss`;
    // without a boss it leaves the camera alone.
    framesFight = true;
    ActiveAllUi(true);
    SetActivePlayerControl(true);
    co_await UnscaledSeconds(0.21f);

    // A mark on every button, until it has been used.
    struct Guide {
        int32_t skillType;
        Ref<GameObject> shown;
    };
    // Shared, because the handler on SkillUse holds its own copy of `forget` and must see the same
    // list as this routine.
    const auto guides = std::make_shared<std::vector<Guide>>();
    // A player who needs no lesson gets a null panel here, so the list stays empty and `forget`
    // has nothing to do.
    if (const UIPlayerController* panel = teaches ? UIPlayerController::Controller() : nullptr)
        for (const auto& button : panel->Skills())
            if (const Skill* one = button ? button->Skill() : nullptr) {
                GameObject* guide = AttachTouchGuideOn(&button->Object(), one->IsUltimateSlot() ? 1.5f : 1.0f, false);
                if (guide && one->IsUltimateSlot()) PointFromBeside(*guide, -1);  // another button is above it
                guides->push_back({one->Type(), Ref<GameObject>(guide)});
            }
    // Destroys and drops the marks of one skill type, or all of them for 0. With marks for types 7
    // and 9, forget(9) keeps the first and removes the second; forget(0) then clears what is left.
    const auto forget = [guides](int32_t skillType) {
        std::erase_if(*guides, [skillType](const Guide& guide) {
            if (skillType != 0 && guide.skillType != skillType) return false;
            if (guide.shown) guide.shown->Destroy();
            return true;
        });
    };
    // Registered under `this`, so that RemoveAllOf(this) can take it off after the fight. That
    // call concerns SkillUse alone; the HpChanged handler from KeepStanding stays.
    if (IActor* halvard = Hero(Halvard))
        halvard->Events().SkillUse.Add(this, [forget](IActor&, const Skill& used) { forget(used.Type()); });
    EnableAI({Halvard, Mirelle, Richard, Brannoc}, true);
    SetTargetFlag({Halvard, Mirelle, Richard, Brannoc}, 0);
    SetAiSkillUseMode(AISkillUseModeType::Full);
    // A boss that was not found or has been destroyed counts as beaten.
    co_await Until([this] { return !boss || boss->IsDead(); });

    if (IActor* halvard = Hero(Halvard)) halvard->Events().SkillUse.RemoveAllOf(this);
    forget(0);
    for (const auto& point : skill.spawnPointsForMob)
        if (point) point->Deactivate();
    // The foes still alive are frozen in a standing pose for the scene. The dead are skipped, or
    // they would be put back on their feet. Without Halvard nobody can be told for a foe, so
    // nobody is touched.
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->IsDead() || !Hero(Halvard) || !actor->IsEnemyOf(*Hero(Halvard))) continue;
        actor->AISystem().SetEnabled(false);
        actor->AnimationSystem().ChangeState(AnimationStateType::Stay1);
    }
    SetTargetFlag({Halvard, Mirelle}, DontUseAllTarget);
    common.Reset();
    // Switched off before LookAt, or the next FrameFight would pull the camera back to its own
    // target.
    framesFight = false;
    LookAt(boss ? &boss->Object() : nullptr);
    ActiveAllUi(false);
    co_await UnscaledSeconds(1);
    SetActivePlayerControl(false);
    co_await UnscaledSeconds(1);
    if (PlayCutscene("CSIG_00_00C")) co_await Until([] { return !CutsceneEventManager::IsPlaying(); });
    // PlayCutscene leaves this off after a successful start, so the caller has to turn it on
    // again.
    _canOpenSkipPopup = true;
}

Routine IntroTutorial::FightBoss() {
    // Clears away the lesser boss and his mob, so that no old foe stands in the second fight.
    DestroyAllNpc();
    LookAt(nullptr);
    Reset();
    Show(skill.objBridge, false);
    PlaceHeroes(skill.startPosForBoss, skill.objLookPosForBoss);
    SetTargetFlag({Halvard, Mirelle}, 0);
    EnableAI({Halvard, Mirelle, Richard, Brannoc}, false);
    // Richard must be able to use his skill at once, because TeachTeamSkill stops time until it
    // has been asked for.
    ResetSkillCooldownTime(Hero(Richard));
    if (skill.spawnPointsForBoss) skill.spawnPointsForBoss->Activate();
    // The point may be missing or may have produced nobody; both are ruled out before element 0 is
    // read.
    const bool came = skill.spawnPointsForBoss && !skill.spawnPointsForBoss->Actors().empty();
    boss = came ? skill.spawnPointsForBoss->Actors()[0].Get() : nullptr;
    // He stands idle through the speech and the first lesson; TeachTeamSkill wakes him.
    if (boss) boss->AISystem().SetEnabled(false);
    else LogError("the last lesson has no boss");
    framesFight = true;
    co_await UnscaledSeconds(0.5f);

    co_await TeachTeamSkill();
    co_await Until([this] {
        // TeachChange stops time and then waits for Mirelle's skill, so it may begin only when she
        // is able to use one: the boss is below 60 percent, the picture is the player's, and no
        // condition holds her back.
        constexpr float Hurt = 0.6f;
        const IActor* mirelle = Hero(Mirelle);
        return !boss || !mirelle ||
               (boss->CurHpRatio() < Hurt && PlayerHasPicture() && !mirelle->ActionSystem().IsInMovingCC() &&
                !mirelle->ConditionSystem().CantExecuteSkillByConditions());
    });
    co_await TeachChange();
    // TeachTeamSkill keeps the boss at 1 percent or more, so he gets below these 2 percent without
    // dying.
    co_await Until([this] { return !boss || boss->CurHpRatio() < Beaten; });

    EnableAI({Halvard, Mirelle, Richard, Brannoc}, false);
    common.Reset();
    framesFight = false;
    SetActivePlayerControl(false);
    SetTargetFlag({Halvard, Mirelle}, DontUseAllTarget);
    if (boss) {
        boss->AISystem().SetEnabled(false);
        boss->AnimationSystem().ForceChangeState(AnimationStateType::CriDamage1);
        LookAt(&boss->Object());
    }
    ActiveAllUi(false);
    // A quarter of the speed for four unscaled seconds, about one second of the slowed time, and
    // then back to normal.
    TimeController::Instance().SetTimeScale(TimeLayerType::System, 0.25f);
    co_await UnscaledSeconds(4);
    TimeController::Instance().SetTimeScale(TimeLayerType::System, 1);
    BackgroundSoundManager::Instance().ForceFadeOutAll(0);
    // Without the scene the camera's eye stays on and the health display stays up.
    if (!PlayCutscene("CSIG_00_00D")) co_return;
    co_await Until([] { return !CutsceneEventManager::IsPlaying(); });
    if (CameraController* camera = CameraController::Instance()) camera->Eye().SetEnabled(false);
    if (BattleView* view = BattleView::Instance()) view->HideSubUI("UIBattleTargetHp");
}

/// Time stands still until the player has asked Richard for his greatest skill.
Routine IntroTutorial::TeachTeamSkill() {
    SetActionTime(0);
    co_await ShowSpeech(heroes[Richard], "code.introtutorial.28");
    if (teaches) common.ShowSubGuide("code.introtutorial.26");
    ActiveAllUi(true);
    SetActivePlayerControl(true);
    const BattleView* view = BattleView::Instance();
    if (view && view->TeamSkillButtons()) view->TeamSkillButtons()->SetActive(true);
    UIPlayerController::Invalidate(true);

    // A Ref, because the button may vanish while the wait below is running.
    Ref<UINonControlActorSkillController> button;
    if (const UIPlayerController* panel = UIPlayerController::Controller())
        for (const auto& one : panel->NonControlHeroSkills())
            if (!button && one && one->Skill() && one->Body() == Hero(Richard)) button = one;
    Skill* ultimate = Hero(Richard) ? Hero(Richard)->SkillSystem().UltimateSkill() : nullptr;
    // Who needs no lesson gets the skill on the button, but no lock, no mark and no wait.
    if (button && ultimate && !teaches) {
        button->Set(ultimate);
    } else if (button && ultimate) {
        button->Set(ultimate);
        button->NoSelectMode = true;
        SetActiveSkipPopup(false);
        // Lives to the end of this block, so lock and mark go as soon as the wait is over.
        const OnlyThis locked(&button->Object(), AttachTouchGuideOn(&button->Object(), 1, true), common.objSubGuide.Get());
        co_await Until([button] { return !button || button->IsSkillReserved(); });
    } else {
        LogError("there is no button to ask a friend for his skill");
    }
    SetActionTime(1);
    // Reset outside the branches, so that the button is left in its usual mode whichever way was
    // taken.
    if (button) button->NoSelectMode = false;
    EnableAI({Halvard, Mirelle, Richard, Brannoc}, true);
    if (boss) {
        boss->AISystem().SetEnabled(true);
        // The floor has to lie below the threshold FightBoss waits for. Beaten / 2 is 0.01: of
        // 1000 health 10 remain, and 0.01 is less than 0.02. A floor of 0.02 or more would keep
        // that wait from ending.
        KeepStanding(*boss, Beaten / 2);
    }
    SetAiSkillUseMode(AISkillUseModeType::Auto);
}

/// And again, until he leads Mirelle and has called for hers.
Routine IntroTutorial::TeachChange() {
    // The short way: the faces can be touched and her skill is ready, but time runs on and nothing
    // has to be done.
    if (!teaches) {
        SetEnableHeroListCollider(true);
        ResetSkillCooldownTime(Hero(Mirelle));
        co_await ShowSpeechBalloon(heroes[Mirelle], "code.introtutorial.29", 0, 0, false);
        co_return;
    }
    // Whatever her own mind had reserved is dropped before time stops.
    if (IActor* mirelle = Hero(Mirelle)) mirelle->AISystem().CancelReservedAction(true, true);
    PlayerController::Instance().SetIsActive(false);
    SetEnableHeroListCollider(true);
    ResetSkillCooldownTime(Hero(Mirelle));
    SetActionTime(0);
    co_await ShowSpeech(heroes[Mirelle], "code.introtutorial.29");
    PlayerController::Instance().SetIsActive(true);

    Ref<UIBattleHeroListElem> element;
    if (const BattleView* view = BattleView::Instance())
        for (const auto& one : view->HeroList())
            if (one && one->Actor() && one->Actor() == Hero(Mirelle)) element = one;
    SetActiveSkipPopup(false);
    if (element) {
        // The lock goes on the object that carries the collider, while the mark is attached to the
        // element itself.
        UICollider* touched = element->Object().GetInChildren<UICollider>(true);  // it may lie below
        const OnlyThis locked(touched ? &touched->Object() : &element->Object(), AttachTouchGuideOn(&element->Object(), 1, true),
                              common.objSubGuide.Get());
        if (locked.guide) {  // there is no room above the faces
            locked.guide->SetPosition(element->Face());
            PointFromBeside(*locked.guide, 1);
        }
        // Hero(Mirelle) is looked up anew at each test, since she may be gone by then.
        co_await Until([this] { return !Hero(Mirelle) || PlayerController::Instance().ControlActor() == Hero(Mirelle); });
    } else {
        LogError("there is no face to touch for a change of leader");
    }

    // Searched for after the change of leader, so that the panel is read with Mirelle in the lead.
    Ref<UISkillControllerBase> button;
    if (const UIPlayerController* panel = UIPlayerController::Controller())
        for (const auto& one : panel->Skills())
            if (!button && one && one->Skill() && one->Skill()->IsUltimateSlot()) button = one;
    // The wait below ends on a reserved action. One left over from her own mind would end it
    // before the player has touched the button.
    if (IActor* mirelle = Hero(Mirelle)) mirelle->AISystem().CancelReservedAction(true, true);
    SetActiveSkipPopup(false);
    if (button) {
        const OnlyThis locked(&button->Object(), AttachTouchGuideOn(&button->Object(), 1.5f, true), common.objSubGuide.Get());
        co_await Until([this] { return !Hero(Mirelle) || Hero(Mirelle)->AISystem().HasReservedAction(true, true); });
    } else {
        LogError("there is no button for the greatest skill");
    }
    // Time runs again, and what she has reserved can be carried out.
    SetActionTime(1);
}

}  // namespace game
