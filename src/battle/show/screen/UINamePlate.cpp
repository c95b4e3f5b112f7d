/*
 * Shows an actor's name during a camera animation that follows him. Show only notes who is wanted;
 * each frame OnUpdate compares that note with the camera's target, and on a match ShowInternal
 * fills both labels, slides the plate in and stops time for a moment. When the animation is over
 * the plate slides out and the note is dropped. FallEvening runs in every update too and moves the
 * alpha of `evening` towards whatever `shows` asks for.
 */
#include "battle/show/screen/UINamePlate.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "core/TimeController.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIWidget.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UISlide.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(UINamePlate, slide, labelName, labelSub, evening)

void UINamePlate::OnCreate() { instance = this; }
void UINamePlate::Show(IActor& actor) {
    const bool isRecorded = ViewRoot::Instance() && ViewRoot::Instance()->IsRecodingMode();
    if (instance && !isRecorded) instance->wanted = &actor;
}

void UINamePlate::OnUpdate() {
    FallEvening();
    const CameraController* camera = CameraController::Instance();
    const IActor* star = camera && camera->IsPlayingCameraAnimation() ? camera->CameraAnimationTarget() : nullptr;
    // Both branches act only when `shows` has to change, so the slide starts once for an entrance
    // and once for its end. Since `wanted` is emptied here, the same actor needs a new Show before
    // he is named again.
    if (!star && shows) {
        shows = false;
        wanted = nullptr;
        if (slide) slide->BeginSlide(false);
    } else if (star && !shows && wanted == star) {
        shows = true;
        ShowInternal(*star);
    }
}

/// Around him, for as long as his name is there.
void UINamePlate::FallEvening() {
    constexpr float Speed = 3;
    // Unscaled, because ShowInternal sets a time scale of 0 and the fade must go on during it. At
    // speed 3 a frame of 0.02 s moves it by 0.06, so the whole way takes a third of a second.
    const float wanted = shows ? 1.0f : 0.0f, step = Speed * GetWorld().Clock().unscaledDelta;
    // `dark` starts at -1, which differs from both goals: the first update while hidden gives
    // max(0, -1 - step) = 0 and writes that alpha once. After that nothing is written until
    // `shows` changes.
    if (!evening || dark == wanted) return;
    dark = shows ? std::min(wanted, dark + step) : std::max(wanted, dark - step);
    evening->SetAlpha(dark);
}

/// Where he is met, for battles that have a place.
static String SubName() {
    const GameMode& mode = Stage::CurrentMode();
    if (mode.Type == GameModeType::Raid) return Localizer::LT("code.uinameplate.1");
    if (mode.Type == GameModeType::WorldBoss) return Localizer::LT("code.uinameplate.3");
    const BattleViewParam* battle = Stage::Instance() ? Stage::Instance()->Battle() : nullptr;
    if (!battle) return Empty;
    // A mission type other than 0 goes before the stage; with neither, the second label stays
    // empty.
    return battle->missionType ? StageDescTool::BuildMissionName(MissionType(battle->missionType))
           : battle->stageData ? StageDescTool::BuildStageName(battle->stageData->stageId)
                               : Empty;
}

void UINamePlate::ShowInternal(const IActor& actor) {
    constexpr float Fade = 0.1f, Holds = 0.8f;
    const int32_t race = actor.Parameter().RaceType();
    const String sub = ActorDescTool::GetActorSubName(race), name = ActorDescTool::GetActorName(race);
    Write(labelName, sub.empty() ? name : Format("{0} {1}", sub, name));
    Write(labelSub, SubName());
    if (slide) slide->BeginSlide(true);
    if (!BattleManualUpdator::IsActivating()) TimeController::Instance().SetTimeScale(TimeLayerType::System, 0, Fade, Fade, Holds);
}

}  // namespace game
