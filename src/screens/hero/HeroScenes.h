#pragma once

#include "core/BezierPath.h"
#include "engine/object/Routine.h"
#include "showcase/ViewActorCameraController.h"
#include "showcase/ViewBackground.h"
#include "ui/FadedPanels.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

class UIActorInfo;
class UIScreenFade;

/// A hero's great moment, on a stage of its own and seen by a camera of its own. Meanwhile the screen steps aside, and nobody can touch it.
///
/// One run owns all that it changes: whoever leaves in the middle finds everything as it was.
class UIHeroScenePopup : public UIPopupBase {
    COMPONENT(UIHeroScenePopup, UIPopupBase)
protected:
    /// `over` hears once when it has been played, and at once when it can't be. Never when the screen was left before.
    template <class Scene>
    static void Open(const char* path, const Ptr<ActorSchema>& hero, int32_t oldCostume, Func<void()> over) {
        UIHeroScenePopup* scene = UIPopupBase::Show<Scene>(path, [over](UIPopupResult how) {
            if (how == UIPopupResult::Ok) over();
        });
        if (scene) scene->Begin(hero, oldCostume);
        else over();
    }
    virtual Routine Run() { co_return; }
    void OnLateUpdate() override;
    void OnDestroy() override;

    // ---- what scenes are made of ----
    static constexpr float Dusk = 0.3f;
    /// Waits until nothing can be seen.
    Routine Darken(float seconds = Dusk);
    void Lighten();
    /// In the dark, for the first time; later it only changes what hangs behind.
    void TakeStage(const String& picture);
    /// Alone on the stage. Null without a model.
    Character* Enter(int32_t costume);
    void TurnRound(Character* actor, float seconds);
    void Play(const char* effect, Vec3 place);

    struct Shot {
        Vec3 eye, look;
    };
    Shot ShotOf(const char* cameraConfig) const;
    /// From where the camera is, in a bend.
    void Fly(const Shot& to, Vec3 pull, float seconds);
    void Tremble(float reach);

    Ptr<ActorSchema> hero;
    int32_t oldCostume = 0;
    Ref<ViewBackground> stage;
    Ref<SceneCamera> camera;  // null while somebody else has it
    Shot shot;

private:
    void Begin(const Ptr<ActorSchema>& actor, int32_t costume);

    FadedPanels screen;
    Ref<ViewBackground> behind;  // the screen's own stage
    Ref<UIScreenFade> cover;
    float trembles = 0;
    bool hasStage = false;
};

/// A hero gets another look: he turns round in what he wore, and then he stands there as he is now.
class UIEffectUnlockCostume : public UIHeroScenePopup {
    COMPONENT(UIEffectUnlockCostume, UIHeroScenePopup)
public:
    /// `actorSchema` wears the new one.
    static void Play(const Ptr<ActorSchema>& actorSchema, int32_t oldCostume, Func<void()> callback);

private:
    Routine Run() override;
};

/// The new costume from all sides, also on a device that is held upright.
class UIUnlockCostumeResultPopup : public UIPopupBase {
    COMPONENT(UIUnlockCostumeResultPopup, UIPopupBase)
public:
    static void Show(Character& actor, SceneCamera& camera, UIPopupCallback callback);
    void ToggleScreenOrientation();
    void OnDrag(Vec2 delta);
    /// Upright, it first turns back.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

protected:
    void OnDestroy() override;

private:
    Ptr<UISwitcherByBool> switcherPortrait;
    Ref<UILabel> labelCostumeName;
    float dragSensitivity = 1;
    Ref<ViewActorCameraController> controller;
    bool _isPortrait = false;
};

/// A hero wakes further without a battle.
class UIEffectLevelUpActorAwakeningLevel : public UIHeroScenePopup {
    COMPONENT(UIEffectLevelUpActorAwakeningLevel, UIHeroScenePopup)
public:
    static void Play(const Ptr<ActorSchema>& actorSchema, Func<void()> callback);

private:
    Routine Run() override;
    Ref<UILabel> labelTitle;
};

/// Another star: past those that a hero has, down to him, and back up to see the new one catch fire.
class UIEffectActorEvolution : public UIHeroScenePopup {
    COMPONENT(UIEffectActorEvolution, UIHeroScenePopup)
public:
    /// `actorSchema` has it already.
    static void Play(const Ptr<ActorSchema>& actorSchema, int32_t oldCostume, Func<void()> callback);

private:
    Routine Run() override;
    Routine Fall(Vec3 star, float seconds);
    void ShowInfo(int32_t grade);

    Ref<UIActorInfo> actorInfo;
    Ref<UIPanel> panelInfo;
    Ref<UIWidget> flash;
};

/// Six stars in a row, joined by a thread of light.
class StarRow : public Drawable {
    COMPONENT(StarRow, Drawable)
public:
    void Light(int32_t count);
    Vec3 PlaceOf(int32_t index) const;  // in the world
    void Collect(SceneItems& items) override;

private:
    List<Ref<GameObject>> stars;  // their light
    float lineWidth = 0.03f, hides = 0.45f;
    Color lineColor{1, 1, 1, 0.5f};
};

}  // namespace game
