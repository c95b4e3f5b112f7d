#pragma once

#include "battle/rules/actor/IActor.h"
#include "data/tables/BattleTables.h"

namespace engine {
class UICollider;
class UILabel;
class UIPanel;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class Skill;
class SkillShotIndicator;
class VirtualJoyStick;

/// A button that stands for one skill of one hero: its picture, and how long it still rests.
class UISkillControllerBase : public Component {
    COMPONENT(UISkillControllerBase, Component)
public:
    /// Without a skill the button is hidden.
    virtual void Set(game::Skill* skill);
    /// Null once its hero has gone.
    game::Skill* Skill() const;
    IActor* Body() const { return body.Get(); }
    /// Whether a press would be taken now.
    bool CanActivate() const;

protected:
    void OnUpdate() override;

private:
    void InvalidateSkillIcon();

    Ref<UITexture> texIcon;
    Ref<UISprite> sliderCoolTime;  // falls as the skill gets ready
    Ref<UILabel> labelCoolTime;
    Ref<GameObject> readyState, notReadyState;
    Ref<IActor> body;
    int32_t skillType = 0, shownIcon = -1;
    String shownTime = "-";
};

/// A skill of the hero whom the player leads. One that is aimed opens a stick under the finger; let go beside the button, it isn't used.
class UIControlActorSkillController_Joystick : public UISkillControllerBase {
    COMPONENT(UIControlActorSkillController_Joystick, UISkillControllerBase)
public:
    void Set(game::Skill* skill) override;
    void CancelJoystick();

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct Aim {
        Vec3 direction;
        Ref<IActor> target;
    };
    void OnPress(bool pressed);
    void OnUnpressJoyStick();
    void UpdateJoystick();
    void AdjustJoystickBasePos();
    Aim GetDefaultDirection() const;
    Aim FindDefault(const game::Skill& skill, Vec3 otherwise) const;
    Aim GetFinalDirection(Vec3 baseDir, const Ref<IActor>& prevTarget) const;
    void ReserveSkillAction(Vec3 dir, float dist, IActor* target, Vec3 baseDir, float inputDelay);
    bool IsAiming() const;

    Ref<VirtualJoyStick> joystick;
    Ref<GameObject> cancelMark;  // shown while letting go would cancel
    float cancelDistance = 150;  // units
    float autoDirDelayThreshold = 0.2f, autoDirAngleThreshold = 45;

    int _finger = -1;  // the one that aims
    double _initialTime = 0;
    Vec3 _initialDirection, _baseDirection, _finalDirection;
    float _finalDist = 0;
    Ref<IActor> _finalTarget;
    Ref<SkillShotIndicator> _indicator;
};

/// A skill of somebody who fights by himself: a tap asks him for it, a second one takes that back. A long press offers his others.
class UINonControlActorSkillController : public UISkillControllerBase {
    COMPONENT(UINonControlActorSkillController, UISkillControllerBase)
public:
    void Set(game::Skill* skill) override;
    bool IsSkillReserved() const { return _reservedToUse || _reserved; }
    void SetAlpha(float alpha) { _desiredAlpha = alpha; }
    bool NoSelectMode = false;
    Event<UINonControlActorSkillController&, bool> SelectModeChanged;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void OnPress(bool pressed);
    void Use();
    void CancelReservation();
    void UpdateSelection();
    void OpenSelectMode();
    void CloseSelectMode();

    Ref<UIPanel> alphaPanel;
    float alphaSmoothTime = 0.1f, selectModeDelay = 0.5f;  // seconds
    Ref<UITexture> portrait;
    Ref<GameObject> deadState, reserveState;
    List<Ref<UISkillControllerBase>> choices;  // his other skills
    List<Ref<GameObject>> selectionMarks;      // of each choice

    float _desiredAlpha = 1;
    bool _pressed = false, _selects = false, _reservedToUse = false, _reserved = false;
    int _finger = -1;
    double _pressTime = 0;
    int32_t _chosen = -1;
};

}  // namespace game
