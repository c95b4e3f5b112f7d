// Steps of animations that move the camera, time, names and parts of a figure.

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/GameOptionExtension.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/EntranceCamera.h"
#include "battle/show/screen/UINamePlate.h"
#include "battle/show/view/LookArg.h"
#include "core/TimeController.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {
namespace {

/// Parts of one figure that are out of sight.
class HiddenChildren : public Component {
    COMPONENT(HiddenChildren, Component)
public:
    // Switches a part off and notes when it may come back. A name that isn't found changes
    // nothing.
    void Hide(IActor& body, const ActionArg::HideChild& arg) {
        GameObject* part = VantorHelper::FindChildRecursive(Object(), arg.childName);
        if (!part) return;
        // The first hiding subscribes, once for the life of this component; later ones only add to
        // the list that the handlers go through.
        if (hidden.empty() && !listens) {
            listens = true;
            body.Events().AnimationStateChanged.Add(this, [this](IActor&, AnimationStateType, AnimationStateType to) { Return(to); });
            // Reviving counts as the state None, so what isn't permanent returns unless its list
            // names None.
            body.Events().Revived.Add(this, [this](IActor&) { Return(AnimationStateType::None); });
        }
        part->SetActive(false);
        hidden.push_back({part, arg.keepInStates, arg.permanent});
    }
    void Show(std::string_view name) {
        GameObject* part = VantorHelper::FindChildRecursive(Object(), name);
        if (part) part->SetActive(true);
        // The part's entries go, or a later change of state would deal with it again. Entries
        // whose part no longer exists are cleared on the way.
        std::erase_if(hidden, [part](const Hidden& entry) { return !entry.part || entry.part.Get() == part; });
    }

private:
    struct Hidden {
        Ref<GameObject> part;
        List<AnimationStateType> keepInStates;
        // True: no change of state brings it back, only ShowChild.
        bool permanent;
    };
    // Called with the state that begins. A part hidden during one skill with Skill2 in
    // keepInStates stays away when Skill2 follows, and returns with Stay1 after it. An entry that
    // is done with leaves the list in the same pass.
    void Return(AnimationStateType state) {
        std::erase_if(hidden, [state](const Hidden& entry) {
            if (entry.permanent || std::ranges::find(entry.keepInStates, state) != entry.keepInStates.end()) return false;
            if (entry.part) entry.part->SetActive(true);
            return true;
        });
    }
    std::vector<Hidden> hidden;
    bool listens = false;
};
MEMBERS(HiddenChildren)

}  // namespace

namespace ActionArg {

RECORD_OF(ShowNamePlate, Header)
RECORD_OF(StartCameraAnimation, Header, boneName, fov, autoStop, cameraAnimationType)
RECORD_OF(StopCameraAnimation, Header)
RECORD_OF(SetFoV, Header, fov)
RECORD_OF(SetTimeScale, Header, fadeInDuration, fadeOutDuration, duration, value, onlyControlActor)
RECORD_OF(ShowChild, Header, childName)
RECORD_OF(HideChild, Header, childName, keepInStates, permanent)

static const ActionKind<ShowNamePlate> showNamePlate("ShowNamePlate");
static const ActionKind<StartCameraAnimation> startCameraAnimation("StartCameraAnimation");
static const ActionKind<StopCameraAnimation> stopCameraAnimation("StopCameraAnimation");
static const ActionKind<SetFoV> setFoV("SetFoV");
static const ActionKind<SetTimeScale> setTimeScale("SetTimeScale");
static const ActionKind<ShowChild> showChild("ShowChild");
static const ActionKind<HideChild> hideChild("HideChild");

void ShowNamePlate::OnExecute(IActor& body) const { UINamePlate::Show(body); }
void StartCameraAnimation::OnExecute(IActor& body) const {
    CameraController* camera = CameraController::Instance();
    if (!camera) return;
    GameObject* bone = VantorHelper::FindChildRecursive(body.Object(), boneName);
    // A bone that the model lacks is no failure: the camera then takes the place that
    // EntranceCamera gives for this body.
    camera->StartCameraAnimation(body, cameraAnimationType, bone ? bone : &EntranceCamera::Before(body), fov, autoStop);
}
void StopCameraAnimation::OnExecute(IActor& body) const {
    if (CameraController* camera = CameraController::Instance()) camera->StopCameraAnimation(&body);
}
void SetFoV::OnExecute(IActor& body) const {
    // An empty curve counts like a missing camera: the field of view stays as it is.
    CameraController* camera = fov.empty() ? nullptr : CameraController::Instance();
    if (camera) camera->SetFoVCurve(body, ConvertToAnimationCurve(fov));
}
// Time is left alone when the mode has this switched off or the battle is stepped by hand. A step
// marked onlyControlActor also asks the options about this body; one without the mark slows time
// whoever carries it out.
void SetTimeScale::OnExecute(IActor& body) const {
    const AIFocusTimeModeType mode = Stage::CurrentMode().AiFocusTimeMode();
    if (mode == AIFocusTimeModeType::Off || BattleManualUpdator::IsActivating() ||
        (onlyControlActor && !GameOptionExtension::ShouldDoTimeScale(mode, body)))
        return;
    // Only the Action layer is set, with its own times to fade in, hold and fade out.
    TimeController::Instance().SetTimeScale(TimeLayerType::Action, value, fadeInDuration, fadeOutDuration, duration);
}
// Both steps use the one component on the actor's object, so a part hidden by one animation can be
// shown by another.
void ShowChild::OnExecute(IActor& body) const { body.Object().GetOrAdd<HiddenChildren>().Show(childName); }
void HideChild::OnExecute(IActor& body) const { body.Object().GetOrAdd<HiddenChildren>().Hide(body, *this); }

}  // namespace ActionArg
}  // namespace game
