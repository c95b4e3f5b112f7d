/*
 * Connects stage triggers with cutscenes, camera, effects, animation and music. Constants at file
 * scope pair each kind of condition or action with the function that serves it. Conditions listen
 * to CutsceneEventManager and meet their trigger when the scene of that name begins or ends;
 * actions take their arguments from the general parameters of the Action. A scene with a delay
 * goes by way of BeforeScene, which slows time and blocks play until the wait is over, then starts
 * it.
 */
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageTrigger.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/view/StageScenery.h"
#include "core/TimeController.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "sound/BackgroundSoundManager.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIPopupBase.h"

// What triggers of stages do for eye and ear, and the scenes that they wait for.

namespace game {
namespace {

using Condition = StageTrigger::TriggerCondition;
using Action = StageTrigger::TriggerAction;

// ---- scenes ----

/// objParameter: the scene.
template <Event<CutsceneEvent&> CutsceneEventManager::* told>
bool WatchCutscene(StageTrigger& trigger, Condition& condition) {
    // Without a scene to wait for, false tells that nothing is being watched.
    const CutsceneEvent* scene = condition.objParameter ? condition.objParameter->Get<CutsceneEvent>() : nullptr;
    if (!scene) return false;
    (CutsceneEventManager::Instance().*told).Add(&trigger, [&trigger, &condition, name = scene->cutsceneName](CutsceneEvent& event) {
        // The event may come from another scene, so the name decides. The exchange lets only the
        // first match through: when the same scene comes a second time, isOver is already true and
        // Meet isn't called again.
        if (event.cutsceneName != name || std::exchange(condition.isOver, true)) return;
        trigger.Meet();
    });
    return true;
}
const TriggerConditionKind sceneBegins(StageTrigger::ConditionType::CutsceneBegin,
                                       WatchCutscene<&CutsceneEventManager::CutsceneBeginEvent>),
    sceneEnds(StageTrigger::ConditionType::CutsceneEnd, WatchCutscene<&CutsceneEventManager::CutsceneEndEvent>);

/// The moment before a scene: everything slows down, and nobody can do anything. It gives back what it holds, however the battle ends.
class BeforeScene : public Component {
    COMPONENT(BeforeScene, Component)
public:
    void Begin(float seconds, CutsceneEvent& scene) {
        constexpr float Slow = 0.2f;
        UIBlockerManager::HoldFor(*this);
        BattleViewController::IncFlag(BattleViewController::DisablePlayable);
        TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::Cutscene, Slow);
        // Counts unscaled time, since the line above slows the scaled one: at 0.2 a wait of 1
        // second would take 5. The scene is held as a Ref and tested again, as it may be gone by
        // then.
        GetWorld().GetTweens().After(this, seconds, [this, next = Ref<CutsceneEvent>(&scene)] {
            Object().Destroy();
            if (next) CutsceneEventManager::Instance().Play(*next, -1, -1, false);
        }, TweenClock::Unscaled);
    }

protected:
    // Takes back the three holds of Begin, whether the time ran out or the object went earlier.
    // Begin must have run exactly once, since the flag is raised there and lowered here.
    void OnDestroy() override {
        BattleViewController::DecFlag(BattleViewController::DisablePlayable);
        UIBlockerManager::ReleaseFor(*this);
        TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::Cutscene, 1);
    }
};
MEMBERS(BeforeScene)

/// floatParameter: seconds before it.
void PlayScene(StageTrigger& trigger, const Action& action) {
    CutsceneEvent* scene = action.GetObject<CutsceneEvent>();
    if (!scene) return;
    // Popups close at once, even when the scene itself still has to wait.
    UIPopupBase::CloseAllPopup();
    if (action.floatParameter <= 0) return CutsceneEventManager::Instance().Play(*scene, -1, -1, false);
    trigger.GetWorld().Create("BeforeScene", &Stage::Instance()->Object()).Add<BeforeScene>().Begin(action.floatParameter, *scene);
}

// ---- all else ----

/// floatParameter: for how long.
void LookThere(StageTrigger& trigger, const Action& action) {
    CameraController* camera = CameraController::Instance();
    Stage* stage = Stage::Instance();
    if (!camera || !stage || !action.objParameter) return;
    camera->ForcedCameraTarget = action.objParameter;
    stage->GetTweens().After(&trigger, action.floatParameter, [there = action.objParameter] {
        CameraController* now = CameraController::Instance();
        // Lets go only if the camera still looks there. If a second trigger has chosen another
        // target in the meantime, that one stays until its own time is over.
        if (now && now->ForcedCameraTarget == there) now->ForcedCameraTarget = nullptr;
    });
}
/// strParameter: its path.
void PlayEffect(StageTrigger&, const Action& action) {
    PoolingEffect* effect = action.objParameter ? EffectLoader::SpawnPoolingEffectByPath(action.strParameter) : nullptr;
    // The effect's own position serves as an offset: one built at height 1 appears 1 above the
    // target.
    if (effect) effect->Object().SetPosition(action.objParameter->Position() + effect->Object().LocalPosition());
}
/// strParameter: the state.
void PlayState(StageTrigger&, const Action& action) {
    Figure* figure = action.objParameter ? action.objParameter->GetInChildren<Figure>() : nullptr;
    if (figure) figure->GetAnimator().Play(action.strParameter);
}
void Glow(StageTrigger&, const Action& action) {
    if (EmissionController* glow = action.GetObject<EmissionController>()) glow->Play(action.strParameter);
}

using Type = StageTrigger::ActionType;
const TriggerActionKind scene(Type::CutsceneEvent, PlayScene), camera(Type::SetForcedCameraTarget, LookThere),
    effect(Type::PlayEffectAtTargetPosition, PlayEffect), animator(Type::PlayAnimator, PlayState), glow(Type::PlayEmissionAnimation, Glow),
    music(Type::PlayMusic, [](StageTrigger&, const Action& action) {
        // Zero leaves the music as it is.
        if (action.intParameter) BackgroundSoundManager::Instance().OnStageTrigger(SoundCategory(action.intParameter));
    });

}  // namespace
}  // namespace game
