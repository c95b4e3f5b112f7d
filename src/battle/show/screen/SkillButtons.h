#pragma once

#include "battle/rules/actor/IActor.h"
#include "battle/show/screen/SkillWish.h"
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
class PoolingEffect;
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
    /// Whether a press would be taken now: it begins the skill, or breaks it off where that is possible. Without `checkRequiredStack`:
    /// as if what it has to gather first were there.
    bool CanActivate(bool checkRequiredStack = true) const;

protected:
    void OnUpdate() override;
    /// What is left until it is ready.
    virtual void UpdateCoolTime(const game::Skill& skill);
    void ShowCoolTime(const game::Skill& skill, float rests);  // a share, 0: nothing
    /// It was asked for, and follows as soon as it can: the button glows and has dots till then.
    virtual bool Waits() const { return false; }

private:
    void InvalidateSkillIcon();

    Ref<UITexture> texIcon;
    Ref<UISprite> sliderCoolTime;  // falls as the skill gets ready
    Ref<UILabel> labelCoolTime;
    Ref<GameObject> readyState, notReadyState;
    Ref<IActor> body;
    int32_t skillType = 0, shownIcon = -1;
    int32_t shownTime = -2;  // in tenths of a second
};

/// What the player presses: beside the rest, it counts what the skill has gathered, says how long a combo's next step is still to be had,
/// and flashes when it gets ready. All of it is optional in a layout. A finger that rests on it reads what the skill does, while the battle
/// stands still where it may; lifted then, it doesn't use the skill.
class UIControlActorSkillControllerBase : public UISkillControllerBase {
    COMPONENT(UIControlActorSkillControllerBase, UISkillControllerBase)
public:
    void Set(game::Skill* skill) override;

protected:
    void OnUpdate() override;
    void OnDisable() override { Hold(false); }
    /// The skill goes on now, and may be broken off: a press does it. True: it did.
    bool Cancel();
    void Hold(bool pressed);
    /// The one that would be used, or chosen, if the finger were lifted now.
    virtual const game::Skill* Meant() const { return Skill(); }
    /// The finger has left its place, and aims.
    virtual bool IsPushed() const { return false; }

private:
    void Read(bool reads);
    void UpdateStacks(const game::Skill& skill);
    void ShowStackLines(int32_t needed, int32_t missing);
    void UpdateEffects(const game::Skill& skill);

    Ref<GameObject> rootStackCount, rootStackSector, gradationRoot, effectRoot;
    Ref<UILabel> labelStackCount;
    Ref<UISprite> sliderStackSector, sliderGradation;  // what is still missing; the time that is left
    List<Ref<UISprite>> lineStackSectors;              // one between each two that are still missing
    int32_t _lastStackCount = -1;
    AnimationStateType _readyStep = AnimationStateType::None;  // for which it has flashed
    bool _showReadyEffect = false, _showsLoop = false;
    float _flashes = 0;      // seconds
    double _heldSince = -1;  // below 0: it isn't
    bool _reads = false;
};

/// Hears of aimed skills: a lesson that waits for the player to try one.
struct ControllerEventListener {
    static inline Event<Skill&> SkillControllerPressEvent, SkillControllerReleaseEvent;
    static inline Event<Skill&, Vec3> SkillControllerDirectionEvent;
};

/// A skill of the hero whom the player leads. One that is aimed opens a stick under the finger; let go beside the button, it isn't used.
class UIControlActorSkillController_Joystick : public UIControlActorSkillControllerBase {
    COMPONENT(UIControlActorSkillController_Joystick, UIControlActorSkillControllerBase)
public:
    void Set(game::Skill* skill) override;
    void CancelJoystick();

    /// How the aim is drawn to targets near its line. Angles in degrees, which the first moments of a press change from `start` to `end`.
    struct SnapConfig {
        bool useSnap = false;
        float startInnerSnapAngle = 0, startOuterSnapAngle = 0, startSnapOffset = 0;
        float endInnerSnapAngle = 0, endOuterSnapAngle = 0, endSnapOffset = 0;
        float snapDecayDelay = 0, snapDecayDuration = 0, snapReleaseDuration = 0;  // seconds
        static const RecordType Type;
    };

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
    void AskFor(const game::Skill& skill);
    bool Waits() const override { return _wish.Waits(); }
    bool IsAiming() const;
    bool IsPushed() const override;
    void PressAimed(game::Skill& skill, int finger);
    void UseAtOnce(game::Skill& skill);

    Vec3 SnapDirection(Vec3 dir);

    SnapConfig snapConfig;
    void MarkTarget(const Ref<IActor>& target);

    Ref<PoolingEffect> _mark;  // under whom it would hit now
    Ref<IActor> _marked, _snappedTarget;
    float _snapReleaseTime = -1;  // since the aim left it; below 0: it holds
    AnimationStateType _initialAnimState = AnimationStateType::None;
    bool _isAtOnce = false;             // one that needs no aim, under the finger
    bool _hasGradationTimeout = false;  // begun while a combo waited for its next step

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
    SkillWish _wish;
};

/// A skill of somebody who fights by himself: a tap asks him for it, a second one takes that back. A long press offers his others.
class UINonControlActorSkillController : public UIControlActorSkillControllerBase {
    COMPONENT(UINonControlActorSkillController, UIControlActorSkillControllerBase)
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
    const game::Skill* Meant() const override;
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
