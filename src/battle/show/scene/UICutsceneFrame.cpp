/*
 * Builds the frame from its template below the UI camera, offers the skip button after a delay and
 * moves the tail sideways to the speaker. The speaker is kept per world, apart from the frame, so
 * PointAt may come before Create. A frame without a button or a tail just leaves out the step that
 * needs it.
 */
#include "battle/show/scene/UICutsceneFrame.h"

#include <algorithm>

#include "battle/show/scene/CutsceneEvent.h"
#include "battle/show/speech/Fingers.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UICutsceneFrame, tail, skipButton, skipDelay)
METHODS(UICutsceneFrame, Skip)

UICutsceneFrame* UICutsceneFrame::Create(Func<void()> skip) {
    GameObject* object = UILoader::Instantiate("Ui/Prefab/Cutscene/CutsceneSkipButton");
    UICutsceneFrame* frame = object ? object->Get<UICutsceneFrame>() : nullptr;
    const UICamera* camera = object ? object->GetWorld().Service<UISystem>().CameraOf(LayerUi) : nullptr;
    if (!frame || !camera) {
        if (object) object->Destroy();
        return nullptr;
    }
    object->SetParent(&camera->Object(), true);
    object->SetLocalPosition({});
    object->SetLocalScale(1);
    frame->skip = std::move(skip);
    Show(frame->skipButton, false);
    instance = frame;
    // Needs the instance set above: it shows or hides the tail for a speaker named before the
    // frame was there.
    PointAt(speaker.Get());
    return frame;
}

void UICutsceneFrame::OnUpdate() {
    if (!skipButton || skipDelay <= 0) return;
    // It lies where a fight has its sword: it waits until nobody strikes there any more.
    skipDelay = std::max(skipDelay - GetWorld().Clock().unscaledDelta, 0.001f);
    // The floor of 0.001 keeps the wait open until the fingers rest too; 0 would end it at the
    // check above without showing the button.
    if (skipDelay > 0.001f || FingersRestFor(GetWorld()) < FingersCalm) return;
    skipDelay = 0;
    skipButton->SetActive(true);
}

void UICutsceneFrame::PointAt(const GameObject* value) {
    speaker = const_cast<GameObject*>(value);
    if (const UICutsceneFrame* frame = Instance(); frame && frame->tail) frame->tail->SetActive(value != nullptr);
}

void UICutsceneFrame::OnLateUpdate() {
    const SceneCamera* camera = CutsceneCamera::LastEnabledCamera();
    const UICamera* ui = GetWorld().Service<UISystem>().CameraOf(LayerUi);
    if (!speaker || !tail || !camera || !ui) return;
    constexpr float Reach = 380;  // units from the middle: the tail stays at its box
    // 0.5 is the middle of the picture. On a UI 1000 wide, 0.7 gives 200, and 0.95 gives 450,
    // which is held at 380.
    const float x = (camera->FromWorld(speaker->Position()).x - 0.5f) * ui->Size().x;
    const Vec3 at = tail->LocalPosition();
    tail->SetLocalPosition({std::clamp(x, -Reach, Reach), at.y, at.z});
}

}  // namespace game
