#include "showcase/PortraitModelView.h"

#include "account/hero/ActorDescTool.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(PortraitModelView, labelCostumeName)
METHODS(PortraitModelView, OnTouch, OnDrag, OnPinch, GoBack)

static const Screen<PortraitModelView> screen({.needsParam = true, .cover = Cover::NowhereAndBack, .bar = Bar::None});

void PortraitModelView::OnStartup() {
    _isOpen = true;
    ViewBackgroundManager::Instance().ChangeBackground("PortraitModel", [self = Ref<PortraitModelView>(this)] {
        if (self && self->_isOpen) self->ShowHero();
    });
}

void PortraitModelView::ShowHero() {
    Character* hero = ViewBackgroundManager::Instance().CreateActor(0, Param()->actorSchema, false, TeamFlagType::None, 0);
    if (!hero) return;
    ViewActorCameraControllerCreatorParam param;
    param.getCameraZoomInConfigNameFunc = [] { return String("CostumeZoomIn"); };
    param.getCameraZoomOutConfigNameFunc = [] { return String("Costume"); };
    param.canControlPitch = true;
    param.pitchThreshold = 20;
    param.pitchZoomRate = 0.85f;
    ViewActorCameraController& camera = ViewActorCameraController::Create(param);
    _viewActorCameraController = &camera;
    camera.SetCameraRollOffset(90);
    camera.ChangeActor(*hero);
    const ActorSchema& schema = *Param()->actorSchema;
    Write(labelCostumeName, ActorDescTool::GetCostumeName(schema.race, schema.costume));
}

void PortraitModelView::OnCleanup() {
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
    if (_viewActorCameraController) _viewActorCameraController->OnDrag({-delta.y, delta.x});
}
void PortraitModelView::OnPinch(float delta) {
    if (_viewActorCameraController) _viewActorCameraController->OnZoom(delta);
}

void PortraitModelView::GoBack() { ViewLoader::Instance().BackToPrev(); }

}  // namespace game
