#pragma once

#include "showcase/ViewActorCameraController.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

struct PortraitModelViewParam : ViewParam {
    Ptr<ActorSchema> actorSchema;  // with the costume to look at
    List<int32_t> costumes;        // of his that one can go on to; without others there are no arrows
    Func<void(int32_t)> lookedAt;  // hears to which
};

/// One hero in a costume, as tall as the screen is wide: the player turns the device. On a desk he is as tall as the window.
class PortraitModelView : public ViewBaseEx<PortraitModelViewParam> {
    COMPONENT(PortraitModelView, ViewBaseEx<PortraitModelViewParam>)
public:
    void OnTouch(bool isDown);
    void OnDrag(Vec2 delta);
    void OnPinch(float delta);
    void GoBack();
    void ChangeNextCostume() { Step(1); }
    void ChangePrevCostume() { Step(-1); }

protected:
    void ResetPrivateVariables() override { _viewActorCameraController = nullptr; }
    void OnStartup() override;
    void OnCleanup() override;

private:
    void StandUpright();
    void ShowHero();
    void Dress();
    void Step(int32_t offset);

    Ref<UILabel> labelCostumeName;
    Ref<GameObject> rootSteps;
    Ref<ViewActorCameraController> _viewActorCameraController;
    bool _isOpen = false;  // the background may come after the player has left
};

}  // namespace game
