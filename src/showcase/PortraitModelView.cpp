/*
 * Puts one hero on a background stage and lets the player turn him, zoom in and step through his
 * costumes. The background reports back through a callback, and only then does ShowHero make the
 * camera controller and the first figure; until then touches, drags and costume steps fall
 * through. Dress builds the figure from the schema held in the view's parameter, so Step replaces
 * that schema first and then calls Dress again.
 */
#include "showcase/PortraitModelView.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "platform/PlatformPlugin.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(PortraitModelView, labelCostumeName, rootSteps)
METHODS(PortraitModelView, OnTouch, OnDrag, OnPinch, GoBack, ChangeNextCostume, ChangePrevCostume)

static const Screen<PortraitModelView> screen({.needsParam = true, .cover = Cover::NowhereAndBack, .bar = Bar::None, .isQuiet = true});

void PortraitModelView::OnStartup() {
    _isOpen = true;
    Show(rootSteps, Param()->costumes.size() > 1);
    if (!PlatformPlugin::Instance().CanBeTurned()) StandUpright();
    // The answer can come late: the Ref is empty if the view has been destroyed, and _isOpen is
    // false if it was closed but still exists.
    ViewBackgroundManager::Instance().ChangeBackground("PortraitModel", [self = Ref<PortraitModelView>(this)] {
        if (self && self->_isOpen) self->ShowHero();
    });
}

void PortraitModelView::StandUpright() {
    const struct {
        const char* part;
        Vec3 at;
    } places[] = {{"Name", {0, -334, 0}}, {"Steps/Prev", {-300, -312, 0}}, {"Steps/Next", {300, -312, 0}}, {"Back", {-588, 308, 0}}};
    for (const auto& place : places) {
        GameObject* part = Object().Find(place.part);
        if (!part) continue;
        part->SetLocalPosition(place.at);
        part->SetLocalAngles({});
    }
}

void PortraitModelView::ShowHero() {
    ViewActorCameraControllerCreatorParam param;
    param.getCameraZoomInConfigNameFunc = [] { return String("CostumeZoomIn"); };
    param.getCameraZoomOutConfigNameFunc = [] { return String("Costume"); };
    param.canControlPitch = true;
    param.pitchThreshold = 20;
    param.pitchZoomRate = 0.85f;
    ViewActorCameraController& camera = ViewActorCameraController::Create(param);
    _viewActorCameraController = &camera;
    if (PlatformPlugin::Instance().CanBeTurned()) camera.SetCameraRollOffset(90);
    Dress();
}

void PortraitModelView::Dress() {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    const Ptr<ActorSchema>& schema = Param()->actorSchema;
    // The figure before must go first, as the new one takes place 0 again. If none can be made the
    // camera gets no new target, yet the name is still written.
    stage.ClearActors();
    Character* hero = stage.CreateActor(0, schema, false, TeamFlagType::None, 0);
    if (hero && _viewActorCameraController) _viewActorCameraController->ChangeActor(*hero);
    Write(labelCostumeName, ActorDescTool::GetCostumeName(schema->race, schema->costume));
}

/// Round and round.
void PortraitModelView::Step(int32_t offset) {
    const List<int32_t>& costumes = Param()->costumes;
    // A copy is changed, since whoever opened the view may hold the same schema.
    const Ptr<ActorSchema> dressed = Param()->actorSchema->Clone();
    const auto at = std::ranges::find(costumes, dressed->costume);
    if (at == costumes.end() || !_viewActorCameraController) return;
    const int32_t count = int32_t(costumes.size());
    // Adding count keeps the index from going negative: of 3 costumes, a step of -1 from index 0
    // gives (0 - 1 + 3) % 3 = 2, and a step of 1 from index 2 gives 0.
    dressed->costume = costumes[size_t((int32_t(at - costumes.begin()) + offset + count) % count)];
    Param()->actorSchema = dressed;
    if (Param()->lookedAt) Param()->lookedAt(dressed->costume);
    Dress();
}

void PortraitModelView::OnCleanup() {
    // Cleared before the background is changed, so that an answer still on its way finds the view
    // closed.
    _isOpen = false;
    ViewBackgroundManager::Instance().ChangeBackground({});
    if (_viewActorCameraController) _viewActorCameraController->Object().Destroy();
    _viewActorCameraController = nullptr;
}

void PortraitModelView::OnTouch(bool isDown) {
    if (!_viewActorCameraController) return;
    if (isDown) _viewActorCameraController->OnTouchEnter();
    else _viewActorCameraController->OnTouchExit();
}

/// Turned a quarter with the picture.
void PortraitModelView::OnDrag(Vec2 delta) {
    const bool isTurned = PlatformPlugin::Instance().CanBeTurned();
    // With the picture turned, a drag of (10, 0) reaches the camera as (0, 10).
    if (_viewActorCameraController) _viewActorCameraController->OnDrag(isTurned ? Vec2{-delta.y, delta.x} : delta);
}
void PortraitModelView::OnPinch(float delta) {
    if (_viewActorCameraController) _viewActorCameraController->OnZoom(delta);
}

void PortraitModelView::GoBack() { ViewLoader::Instance().BackToPrev(); }

}  // namespace game
