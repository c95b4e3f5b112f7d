/*
 * Puts heroes before a background and lets buttons change the background, the hero and the zoom.
 * Begin loads the built-in rows first, then every change goes through Show, which drops the camera
 * and asks for the background, and Fill, which sets up the actors once that is there. Only the
 * background "Hero" gets a camera; touches, drags and zooming do nothing while there is none.
 */
#include "core/Reply.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/gallery/BuiltInRows.h"
#include "showcase/PortraitModelView.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/ViewLoader.h"

namespace game {

/// Leads the scene "Showcase", in which backgrounds of screens and the camera that frames heroes can be tried without signing in.
class ViewBackgroundTester : public Component {
    COMPONENT(ViewBackgroundTester, Component)
public:
    void Next() {
        // Wraps around: after the last name comes the first.
        current = (current + 1) % int32_t(bgNames.size());
        Show();
    }
    void NextHero() {
        // Races run from 1 to Heroes: 3 becomes 4, and 12 becomes 12 % 12 + 1 = 1.
        hero->race = hero->race % Heroes + 1;
        Show();
    }
    void ToggleZoom() {
        if (camera) camera->OnToggleZoom();
    }
    void ShowPortrait() {
        // The camera isn't kept for the way back: when the null view is current again, the handler
        // set in Begin calls Show, and Fill makes a new one.
        if (camera) camera->Object().Destroy();
        const auto param = std::make_shared<PortraitModelViewParam>();
        param->actorSchema = hero;
        ViewLoader::Instance().Push(ViewType::PortraitModelView, param, nullptr, nullptr);
    }
    void OnTouch(bool isDown) {
        if (!camera) return;
        if (isDown) camera->OnTouchEnter();
        else camera->OnTouchExit();
    }
    void OnDrag(Vec2 delta) {
        if (camera) camera->OnDrag(delta);
    }

protected:
    void OnStart() override { GetWorld().Start(*this, Begin()); }

private:
    static constexpr int32_t Heroes = 12;

    Routine Begin() {
        const Reply<bool> loaded;
        GetWorld().Start(*this, LoadBuiltInRows(this, loaded));
        // The rows must be there before the first hero is shown, and the buttons stay as they are
        // until then.
        co_await loaded;
        hero->race = 1;
        Show();
        if (buttons) buttons->SetActive(true);
        // Only this scene lies beneath what is opened from here.
        ViewLoader::Instance().ClearStack();
        ViewLoader::Instance().PushStackForce(ViewType::NullView);
        // The null view stands for this scene. Any other view switches this object off; the return
        // to the null view switches it on and builds the picture anew.
        ViewLoader::Instance().onAfterStartupView.Add(this, [this](ViewBase& view) {
            const bool isHere = view.ViewType() == ViewType::NullView;
            Object().SetActive(isHere);
            if (isHere) Show();
        });
    }

    void Show() {
        if (camera) camera->Object().Destroy();
        // The answer may come after this component is gone, hence the Ref that is tested before
        // Fill.
        ViewBackgroundManager::Instance().ChangeBackground(bgNames[size_t(current)], [self = Ref<ViewBackgroundTester>(this)] {
            if (self) self->Fill();
        });
    }

    /// One hero before a picture is framed; in a place each spot gets its own.
    void Fill() {
        ViewBackgroundManager& background = ViewBackgroundManager::Instance();
        background.ClearActors();
        Character* first = background.CreateActor(0, hero, false, TeamFlagType::None, 0);
        // Goes on until the background has no further position. The others follow the hero's race
        // and wrap: with race 11, spot 1 gets (11 + 1 - 1) % 12 + 1 = 12 and spot 2 gets 1.
        for (int32_t i = 1; background.GetActorPosition(i); ++i) {
            const auto other = std::make_shared<ActorSchema>();
            other->race = (hero->race + i - 1) % Heroes + 1;
            background.CreateActor(i, other, true, TeamFlagType::None, 0);
        }
        if (!first || bgNames[size_t(current)] != "Hero") return;
        ViewActorCameraControllerCreatorParam param;
        param.getCameraZoomOutConfigNameFunc = [] { return String("Costume"); };
        param.getCameraZoomInConfigNameFunc = [] { return String("CostumeZoomIn"); };
        param.canControlPitch = true;
        // Made only after the actors, as it needs the first of them to look at.
        camera = &ViewActorCameraController::Create(param);
        camera->ChangeActor(*first);
    }

    Ref<GameObject> buttons;  // once there is something to be done
    List<String> bgNames = {"Hero", "Forge", "Squad", "Gotcha"};
    Ptr<ActorSchema> hero = std::make_shared<ActorSchema>();
    Ref<ViewActorCameraController> camera;
    int32_t current = 0;
};

MEMBERS(ViewBackgroundTester, buttons, bgNames)
METHODS(ViewBackgroundTester, Next, NextHero, ToggleZoom, ShowPortrait, OnTouch, OnDrag)

}  // namespace game
