/*
 * Turns touches on skill buttons into orders for heroes, and keeps the icons, cool times and ready
 * marks of those buttons up to date. A button remembers a body and a skill type, and looks the
 * skill up again whenever it needs it. For the hero who is led, an instant skill fires on release,
 * while any other opens a stick whose push is refined into direction, distance and target until
 * letting go reserves the action. For the other heroes a tap seeks a target and reserves the
 * action, and a longer press offers their other skills. Giving a button another skill first undoes
 * what the previous one left open, since that still needs the old body.
 */
#include "battle/show/screen/SkillButtons.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/effect/StackTypes.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/SkillShotIndicator.h"
#include "battle/show/screen/VirtualJoyStick.h"
#include "battle/show/speech/CallOut.h"
#include "data/HeroRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UISkillControllerBase, texIcon, sliderCoolTime, labelCoolTime, readyState, notReadyState)
MAY_LACK(UISkillControllerBase, notReadyState)
RECORD_IN(UIControlActorSkillController_Joystick, SnapConfig, useSnap, startInnerSnapAngle, startOuterSnapAngle, startSnapOffset,
          endInnerSnapAngle, endOuterSnapAngle, endSnapOffset, snapDecayDelay, snapDecayDuration, snapReleaseDuration)
MEMBERS(UIControlActorSkillController_Joystick, joystick, cancelMark, cancelDistance, autoDirDelayThreshold, autoDirAngleThreshold,
        snapConfig)
MEMBERS(UINonControlActorSkillController, alphaPanel, alphaSmoothTime, selectModeDelay, portrait, deadState, reserveState, choices,
        selectionMarks)

namespace {

// Passed as the range where only the kind of target should limit a search, not the distance.
constexpr float Anywhere = std::numeric_limits<float>::max();

// Height is dropped before normalising, so the result lies along the ground: a way of (3, 2, 4)
// becomes (0.6, 0, 0.8).
Vec3 Towards(const IActor& from, const IActor& to) { return Normalized((to.Position() - from.Position()) * Vec3{1, 0, 1}); }

// Looked up by the animation that comes next, so each step of a combo can be aimed in its own
// manner. The result may be null.
const SkillControlData* ControlOf(const Skill& skill) {
    return SkillControlDataTable::Instance().GetSkillControlData(skill.Body().ModelData().modelName.View(),
                                                                 AnimationStateUtility::Str(skill.NextAnimation()));
}
// A skill without control data counts as Instant: it opens no stick and is used when the finger
// lifts.
SkillControlType ControlTypeOf(const Skill& skill) {
    const SkillControlData* data = ControlOf(skill);
    return data ? data->controlType : SkillControlType::Instant;
}

/// It is nothing without somebody whom it hits, and nobody is near. One that leads away from foes, or ahead, may be wanted for the way;
/// the next steps of a combo that strikes all around, for what the first one has done.
bool IsWasted(const Skill& skill) {
    const SkillControlData* data = ControlOf(skill);
    const TargetType type = skill.TargetType();
    if (!data || (type != TargetType::Enemy && type != TargetType::All && type != TargetType::EnemyAndFriend)) return false;
    const float range = skill.GetActionRange();
    // An instant skill needs foes only on its first step and with a range above zero. An aimed one
    // needs them unless it points away from its target or simply forward by default.
    const bool needsFoes = data->controlType == SkillControlType::Instant
                               ? range > 0 && skill.NextAnimation() == skill.FirstAnimation()
                               : !data->useOppositeDirInDefault && data->defaultDirectionType != SkillDefaultDirectionType::Forward;
    IActor& hero = skill.Body();
    return needsFoes && !ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), range);
}

/// It strikes foes, and none is to be seen: it is ready, and may rest.
bool LacksFoes(const Skill& skill) {
    // The least distance that is searched: a skill with range 4 still looks 9 far, one with range
    // 12 looks 12 far.
    constexpr float Sight = 9;
    const TargetType type = skill.TargetType();
    if (type != TargetType::Enemy && type != TargetType::All && type != TargetType::EnemyAndFriend) return false;
    const IActor& hero = skill.Body();
    return !ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), std::max(Sight, skill.GetActionRange()));
}

/// Somebody on whom he has laid one of his marks.
bool HasMarkOf(const IActor& hero, const IActor& other) {
    bool has = false;
    ForEachStackBy(hero, other, [&has](ActorStackType) { has = true; });
    return has;
}

}  // namespace

// ---- what all buttons show ----

void UISkillControllerBase::Set(game::Skill* skill) {
    // Null empties the button and switches it off. Body and type have to be stored before the icon
    // is refreshed, because that looks the skill up through them and dereferences the result.
    body = skill ? &skill->Body() : nullptr;
    skillType = skill ? skill->Type() : 0;
    // Makes the next refresh see a change even if the new skill's step has the same number as the
    // old one's.
    shownIcon = -1;
    Object().SetActive(skill != nullptr);
    if (skill) InvalidateSkillIcon();
}
// Null when the button is empty or the body has no skill of this type, so callers test it before
// use.
Skill* UISkillControllerBase::Skill() const { return body ? body->SkillSystem().FindSkill(skillType) : nullptr; }

// A skill that can be cancelled counts as well, even if it couldn't be used anew: the press is
// then what ends it. Death, forced movement and hindering conditions rule out both.
bool UISkillControllerBase::CanActivate(bool checkRequiredStack) const {
    const game::Skill* skill = Skill();
    return skill && !body->IsDead() && (skill->IsCancelable() || skill->CanUse(checkRequiredStack)) &&
           !body->ActionSystem().IsInMovingCC() && !body->ConditionSystem().CantExecuteSkillByConditions();
}

void UISkillControllerBase::InvalidateSkillIcon() {
    const game::Skill& skill = *Skill();
    const int32_t step = int32_t(skill.NextAnimation());
    // The step is stored before the test for a picture widget, so it stays current without one.
    // The gradation index below is read only when the step has changed.
    if (std::exchange(shownIcon, step) == step || !texIcon) return;
    const auto pictureOf = [&](int32_t ready) {
        return SkillIconTable::Instance().GetTexture(skillType, ready, skill.Data().maxGradation);
    };
    const Ptr<TextureAsset> ofStep = pictureOf(skill.GradationReadyIdx());
    texIcon->SetPicture(ofStep ? ofStep : pictureOf(-1));  // not every step has one
}

void UISkillControllerBase::OnUpdate() {
    constexpr float Rests = 0.25f;
    const game::Skill* skill = Skill();
    if (!skill) return;
    InvalidateSkillIcon();
    Show(readyState, CanActivate());
    if (readyState && readyState->widget) readyState->widget->SetAlpha(LacksFoes(*skill) ? Rests : 1);
    // Asks without the required stacks, so this mark isn't simply the opposite of the ready mark:
    // a skill that lacks nothing but stacks doesn't count as not ready here.
    Show(notReadyState, !CanActivate(false));
    // For the dead the slider is emptied directly, past UpdateCoolTime, whatever the gauge says.
    if (body->IsDead()) ShowCoolTime(*skill, 0);
    else UpdateCoolTime(*skill);
}
// The slider shows what is left, not what has passed: a gauge of 0.3 fills 0.7 of it, and a gauge
// above 1 counts as 1.
void UISkillControllerBase::UpdateCoolTime(const game::Skill& skill) { ShowCoolTime(skill, 1 - std::min(1.0f, skill.CoolDownGauge())); }

void UISkillControllerBase::ShowCoolTime(const game::Skill& skill, float rests) {
    if (sliderCoolTime) sliderCoolTime->SetFillAmount(rests);
    if (!labelCoolTime) return;
    // Written anew only when it reads differently: whole seconds, then tenths.
    const float rest = body->IsDead() ? 0 : skill.CoolDownDelay();
    // Negative, so that they can't be mistaken for a time, which is counted in tenths from 0 up.
    const int32_t stops = -1, waits = -3;
    // The order of the cases matters: waiting wins over everything, and a skill shows as stoppable
    // only while some cool time is left. From one second up the fraction is cut: 2.7 gives 20 and
    // reads "2". Below that it is rounded to tenths, with at least one: 0.34 gives 3 and reads
    // "0.3", 0.02 gives 1, and 0.97 gives 10 and reads "1". The tiny factor keeps 2.9999998 from
    // being cut to 2.
    const int32_t time = Waits()                ? waits
                         : rest <= 0            ? 0
                         : skill.IsCancelable() ? stops
                         : rest >= 1            ? int32_t(rest * (1 + 1e-6f)) * 10
                                                : std::max(1, int32_t(rest * 10 + 0.5f));
    if (std::exchange(shownTime, time) == time) return;
    labelCoolTime->SetText(time == 0       ? String(Empty)
                           : time == waits ? String("…")
                           : time == stops ? Localizer::LT("code.uiskillcontrollerbase.1")
                           : time >= 10    ? String(std::to_string(time / 10))
                                           : Format("{0:F1}", float(time) / 10));
}

// ---- the hero who is led ----

/// Also while all buttons are just put away: then the aim has to close, too.
bool UIControlActorSkillController_Joystick::IsAiming() const { return joystick && joystick->Object().ActiveSelf(); }
// Up to 12 units count as an unsteady finger and not yet as a push.
bool UIControlActorSkillController_Joystick::IsPushed() const {
    constexpr float Trembles = 12;  // units
    return IsAiming() && joystick->DistanceFromArea() > Trembles;
}

void UIControlActorSkillController_Joystick::OnStart() {
    if (auto* touched = Object().Get<UICollider>()) touched->Pressed.Add(this, [this](bool down) { OnPress(down); });
    if (!joystick) return;
    // Letting go may reserve the action, while a cancelled stick only closes.
    joystick->Unpressed.Add(this, [this](Vec2, float) { OnUnpressJoyStick(); });
    joystick->Canceled.Add(this, [this] {
        Hold(false);
        CancelJoystick();
    });
}
void UIControlActorSkillController_Joystick::OnDisable() {
    UIControlActorSkillControllerBase::OnDisable();
    CancelJoystick();
    // A press that was waiting for its release is dropped, so a release after the button has come
    // back uses nothing.
    _isAtOnce = false;
}

void UIControlActorSkillController_Joystick::Set(game::Skill* skill) {
    CancelJoystick();  // while it is still known which skill was aimed
    UIControlActorSkillControllerBase::Set(skill);
    // The wish and the target were meant for the previous skill and must not pass to the new one.
    _wish.Forget();
    _finalTarget = nullptr;
    _isAtOnce = false;
    if (joystick) joystick->Object().SetActive(false);
}

// Press and release both arrive here. On a press one of four things follows: a running skill is
// cancelled, a wish is noted, the stick opens, or an instant skill waits for the release.
void UIControlActorSkillController_Joystick::OnPress(bool pressed) {
    game::Skill* skill = Skill();
    PlayerController& player = PlayerController::Instance();
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    if (IsAiming() && touch && touch->finger != _finger) return;  // another one on the same button
    if (!pressed) {
        // Goes to the stick before the aim is closed, so that its listeners still find direction
        // and target. If they have closed the aim themselves, the CancelJoystick below returns at
        // once.
        if (IsAiming() && player.IsActive()) joystick->OnPressIndirect(false);
        CancelJoystick();  // whatever happened since: the aim closes
        // The flag is taken down first, so it is spent even when one of the other conditions
        // forbids the use.
        const bool isMeant = std::exchange(_isAtOnce, false) && !player.ForceCancelSkill && player.ControlState() != ControlState::Paused;
        Hold(false);
        // Asked again here, since the hero may have been struck down or hindered between press and
        // release.
        if (isMeant && skill && player.IsActive() && CanActivate()) UseAtOnce(*skill);
        return;
    }
    Hold(true);
    if (!skill || !player.IsActive() || !Stage::CurrentMode().CanControlPlayer()) return;
    const bool can = CanActivate();
    // Not able now but usable in itself means that only his present state is in the way. Such a
    // press goes on to AskFor; one that fails both tests ends here without a sound.
    if (!can && !skill->CanUse()) return;
    UISoundTable::PlaySound(UISoundType::ClickSkill1);
    // A press that Cancel has taken up is spent, and neither opens the stick nor leaves a wish.
    if (can && Cancel()) return;
    if (!can || player.ControlActor() != &skill->Body()) return AskFor(*skill);
    // A new press replaces whatever was still wished for from an earlier one.
    _wish.Forget();
    if (ControlTypeOf(*skill) != SkillControlType::Instant) {
        if (joystick && touch) PressAimed(*skill, touch->finger);
        return;
    }
    _isAtOnce = true;  // when he lets go: who holds it reads what it does
}

void UIControlActorSkillController_Joystick::UseAtOnce(game::Skill& skill) {
    IActor& hero = skill.Body();
    // With nobody near to be hit, nothing is executed and only a wish is noted, so the skill isn't
    // spent on empty ground.
    if (IsWasted(skill)) return _wish.Make(skill, {}, true);
    IActor* target = hero.AISystem().GetTarget(true);
    hero.Exec(&ExecuteActionCmd::Create(hero, skill.NextAnimation(),
                                        target ? ActionTarget{ActionTargetType::Actor, Ref<IActor>(target), {}} : ActionTarget()));
    // An instant skill has no time of aiming, so both events are sent together. Listeners thus get
    // the same pair that an aimed skill sends in PressAimed and CancelJoystick.
    ControllerEventListener::SkillControllerPressEvent(skill);
    ControllerEventListener::SkillControllerReleaseEvent(skill);
}

/// He was thrown about, or can't find the words: it follows once he is himself again. Or he fights by himself, and aims so, too.
void UIControlActorSkillController_Joystick::AskFor(const game::Skill& skill) {
    // The same direction is passed as final and as first one, with no delay, so ReserveSkillAction
    // treats this like a quick tap without a push.
    const Aim aim = GetDefaultDirection();
    ReserveSkillAction(aim.direction, skill.GetActionRange(), aim.target.Get(), aim.direction, 0);
}

void UIControlActorSkillController_Joystick::PressAimed(game::Skill& skill, int finger) {
    _finger = finger;
    _initialTime = GetWorld().Clock().unscaledTime;
    // Zero stands for "not aimed yet" and makes UpdateJoystick look for a default direction.
    _initialDirection = _baseDirection = {};
    _initialAnimState = skill.NextAnimation();
    // Remembers whether the combo step had a time limit at all. Without this, a skill that has
    // none would read as run out in OnUpdate, and its aim would close at once.
    _hasGradationTimeout = skill.GradationTimeLeft() > 0;
    // IsAiming reads this very state, so the stick must be active before UpdateJoystick below,
    // which otherwise returns without doing anything.
    joystick->Object().SetActive(true);
    PlayerController::Instance().PrepareSkill(skill, finger);
    if (PlayerController::Instance().TraitType() == PlayerControllerTraitType::Touch) Hold(false);  // another finger needs to see the field
    joystick->OnPressIndirect(true);
    if (const SkillControlData* control = ControlOf(skill))
        _indicator = SkillShotIndicator::Show(skill.Body(), *control, SkillShotIndicator::Skill);
    ControllerEventListener::SkillControllerPressEvent(skill);
    // Done at once and not only in the next frame, so that a finger lifted right away already
    // finds a direction and distance.
    UpdateJoystick();
}

void UIControlActorSkillController_Joystick::OnUpdate() {
    UIControlActorSkillControllerBase::OnUpdate();
    if (PlayerController::Instance().ForceCancelSkill) {  // he only wanted to read about it, or has thought better of it
        _wish.Forget();
        _isAtOnce = false;
    }
    // After the check above, so that a wish just forgotten isn't followed for one more frame.
    _wish.Follow(Skill(), GetWorld().Clock().delta);
    UpdateJoystick();
    if (!IsAiming()) return;
    // A missing skill is tested first, because the other conditions read from it. The animation
    // noted in PressAimed tells when the aimed step itself is being played.
    const game::Skill* skill = Skill();
    // The step that is aimed has begun, or the combo has run out under the finger.
    const bool isGone = !skill || !PlayerController::Instance().IsPreparingSkill(*skill) || skill->IsCancelable() ||
                        Body()->AnimationSystem().CurState() == _initialAnimState ||
                        (_hasGradationTimeout && skill->GradationTimeLeft() <= 0);
    // Closes the aim without reserving anything, unlike letting go of the stick.
    if (isGone || PlayerController::Instance().ControlState() == ControlState::Paused || !CanActivate()) CancelJoystick();
}

void UIControlActorSkillController_Joystick::UpdateJoystick() {
    const game::Skill* skill = IsAiming() ? Skill() : nullptr;
    if (!skill) return;
    const SkillControlType type = ControlTypeOf(*skill);
    const Vec3 pushed = joystick->GetWorldDirection();
    // A resting finger changes nothing and so keeps the target that was found. A stick back in its
    // middle gives zero length, and the last direction stays.
    if (Length(pushed) > 0 && Length(pushed - _baseDirection) > 1e-5f) {
        _finalTarget = nullptr;
        _baseDirection = pushed;
        ControllerEventListener::SkillControllerDirectionEvent(*Skill(), pushed);
    }
    const float range = skill->GetActionRange();
    // True on the first run after a press, unless the finger has pushed already. From then on the
    // base direction is set.
    if (_baseDirection == Vec3{}) {
        const Aim aim = GetDefaultDirection();
        _baseDirection = _initialDirection = aim.direction;
        _finalTarget = aim.target;
        AdjustJoystickBasePos();
        // Cleared only after AdjustJoystickBasePos, which needs the target to place the stick at
        // his distance. From here on the aim is a spot on the ground.
        if (type == SkillControlType::FreePosition) _finalTarget = nullptr;
    }
    // Each run starts again from what the finger says and not from the last refined direction, so
    // that corrections don't add up.
    _finalDirection = _baseDirection;
    if (type != SkillControlType::FreePosition) {
        const Aim aim = GetFinalDirection(_baseDirection, _finalTarget);
        _finalDirection = aim.direction;
        _finalTarget = aim.target;
    }
    const IActor& hero = skill->Body();
    // A target exactly at the range is kept. Direction skills are exempt: they are given a
    // direction rather than a spot, and may mean somebody further off.
    if (type != SkillControlType::Direction && _finalTarget && MathHelper::Distance2D(hero.Position(), _finalTarget->Position()) > range)
        _finalTarget = nullptr;
    // Only a free position reads how far the stick is pushed: with range 8, half a push gives 4,
    // and more than a full push still 8.
    _finalDist = type == SkillControlType::FreePosition ? std::min(range * Length(joystick->StickPosition()), range) : range;
    // The same limit as in OnUnpressJoyStick, so the cancel mark shows exactly when letting go at
    // this distance would do nothing.
    const bool isFar = joystick->DistanceFromArea() >= cancelDistance || PlayerController::Instance().ForceCancelSkill;
    Show(cancelMark, isFar);
    MarkTarget(isFar ? Ref<IActor>() : _finalTarget);
    if (!_indicator) return;
    _indicator->SetUsable(!isFar);
    _indicator->Rotate(_finalDirection, _finalDist, _finalTarget.Get());
}

void UIControlActorSkillController_Joystick::MarkTarget(const Ref<IActor>& target) {
    // This is called with every update of the stick; without the comparison the circle would be
    // spawned anew each time.
    if (_marked.Get() == target.Get()) return;
    _marked = target;
    if (_mark) _mark->Stop(true);
    // The hero himself gets no circle, and neither does an empty target: then the old one is
    // merely stopped.
    _mark = target && target != Body() ? BattleEffectUtil::Spawn(BattleEffectTable::Instance().targetCircle, *target) : nullptr;
    if (_mark) _mark->SetLoop(true);
}

/// The stick, still under the finger, shows what would be done if it were let go now.
void UIControlActorSkillController_Joystick::AdjustJoystickBasePos() {
    const CameraController* camera = CameraController::Instance();
    const game::Skill* skill = Skill();
    if (!camera || !skill) return;
    // Half a push, as for these skills only the direction counts.
    float share = 0.5f;
    if (ControlTypeOf(*skill) == SkillControlType::FreePosition) {
        const float range = skill->GetActionRange();
        if (!_finalTarget || range <= 0) return;
        // The push that would reach the target: with range 8 and a target 2 away it is a quarter.
        // Targets beyond the range count as a full push.
        share = std::min(range, Length(_finalTarget->Position() - skill->Body().Position())) / range;
    }
    // Along the ground, as the stick is read.
    const auto flat = [](Vec3 axis) { return Normalized(Vec3{axis.x, 0, axis.z}); };
    const Quat turn = camera->Eye().Object().Rotation();
    // The direction on the ground, split into what the player sees as right and as up.
    const Vec2 seen{Dot(flat(Rotate(turn, {1, 0, 0})), _baseDirection), Dot(flat(Rotate(turn, {0, 1, 0})), _baseDirection)};
    // The base moves away from the aim, so that the finger, which stays put, lies on the aimed
    // side of it. With a range of 100, half a push and an aim to the right, the base goes 50 to
    // the left.
    joystick->MoveBasePos(seen * (-joystick->Range() * share));
}

UIControlActorSkillController_Joystick::Aim UIControlActorSkillController_Joystick::GetDefaultDirection() const {
    const game::Skill& skill = *Skill();
    const IActor& hero = skill.Body();
    const SkillControlData* data = ControlOf(skill);
    Aim aim;
    // A valid locked target nearer than the skill's range comes before the skill's own rule.
    // Otherwise that rule decides, with the direction he is steered in, or else faces, to fall
    // back on.
    IActor* locked = hero.AISystem().GetLockOnTarget();
    if (locked && ActorExtensions::IsValidAITarget(&hero, locked, skill.TargetType()) &&
        MathHelper::Distance2D(hero.Position(), locked->Position()) < skill.GetActionRange()) {
        aim = {Towards(hero, *locked), locked};
    } else {
        const Vec3 led = PlayerController::Instance().ControlDirection(), otherwise = led == Vec3{} ? hero.Forward() : led;
        aim = FindDefault(skill, otherwise);
        // The way from him to himself has no length, so the direction comes from steering or
        // facing instead.
        if (aim.target == &hero) aim.direction = otherwise;
    }
    // Only the direction is turned round; the target remains the one it leads away from.
    if (data && data->useOppositeDirInDefault) aim.direction = aim.direction * -1.0f;
    return aim;
}

UIControlActorSkillController_Joystick::Aim UIControlActorSkillController_Joystick::FindDefault(const game::Skill& skill,
                                                                                                Vec3 otherwise) const {
    IActor& hero = skill.Body();
    const SkillControlData* data = ControlOf(skill);
    const ActorFinder::Query query{.actor = hero, .targetType = skill.TargetType()};
    std::vector<IActor*> all = ActorFinder::FindActorsInRange(query, hero.Position(), Anywhere);
    // No target gives the fallback direction and an empty reference, so the cases below needn't
    // test for it.
    const auto at = [&](IActor* target) { return target ? Aim{Towards(hero, *target), target} : Aim{otherwise, {}}; };
    const Vec3 previous = skill.PreviousSkillDirection;
    // Without control data he aims forward.
    switch (data ? data->defaultDirectionType : SkillDefaultDirectionType::Forward) {
        case SkillDefaultDirectionType::MarkedTarget: {
            const auto marked = std::ranges::find_if(all, [&hero](const IActor* actor) { return HasMarkOf(hero, *actor); });
            if (marked != all.end()) return at(*marked);
            [[fallthrough]];
        }
        case SkillDefaultDirectionType::NearestTarget:
            // A foe who was called out goes before the nearest one, but only if he is among those
            // this skill may be meant for.
            if (IActor* called = CalledFoe(hero); called && std::ranges::find(all, called) != all.end()) return at(called);
            return at(ActorFinder::FindNearestActorInRange(query, hero.Position(), Anywhere));
        case SkillDefaultDirectionType::FarthestTarget:
            // The last entry is the farthest only as long as FindActorsInRange lists them from
            // near to far.
            return at(all.empty() ? nullptr : all.back());
        case SkillDefaultDirectionType::PreviousForward:
            // A zero vector means that there is no previous direction to go by.
            return {previous == Vec3{} ? otherwise : previous, {}};
        case SkillDefaultDirectionType::PreviousBackward:
            return {previous == Vec3{} ? otherwise : previous * -1.0f, {}};
        case SkillDefaultDirectionType::LowestHpTarget: {
            const IActor* leader = hero.Group().DefaultAnchor();
            // With companions of other companies all friends count alike.
            const bool prefersOwn = !BattleServer::Of(hero);
            const auto isOwn = [&](const IActor* actor) { return !prefersOwn || hero.Group().IsMember(*actor); };
            // Only one's own count as hurt here. Suppose one's own stand at 1.0 and 0.6 of their
            // health and another friend at 0.2: the one at 0.6 comes first. Where all friends
            // count alike, it is the one at 0.2.
            const bool anyHurt = std::ranges::any_of(all, [&](const IActor* actor) { return actor->CurHpRatio() < 1 && isOwn(actor); });
            // One's own first; the weakest of them, or else whoever leads, and oneself last.
            Sort(all, [&](const IActor* a, const IActor* b) {
                const bool ownA = isOwn(a), ownB = isOwn(b);
                if (ownA != ownB) return ownA;
                if (anyHurt) return a->CurHpRatio() < b->CurHpRatio();
                if ((a == &hero) != (b == &hero)) return b == &hero;
                return prefersOwn && a == leader && b != leader;
            });
            return at(all.empty() ? nullptr : all.front());
        }
        case SkillDefaultDirectionType::Forward:
            return {otherwise, {}};
    }
    // Each case above returns, so this is reached only by a value outside of them.
    throw std::logic_error("a skill's default direction that there isn't");
}

UIControlActorSkillController_Joystick::Aim UIControlActorSkillController_Joystick::GetFinalDirection(Vec3 baseDir,
                                                                                                      const Ref<IActor>& prevTarget) const {
    const game::Skill& skill = *Skill();
    const IActor& hero = skill.Body();
    const SkillControlData* data = ControlOf(skill);
    const bool follows = SkillControlDataTable::Instance().HasFollowTarget(hero.ModelData().modelName.View(),
                                                                           AnimationStateUtility::Str(skill.NextAnimation()));
    if (!follows && snapConfig.useSnap && GameOptionManager::Instance().UseTargetSnap()) {
        // SnapDirection changes state that lasts from frame to frame, hence the cast: each call
        // can catch or drop a target and moves the release time on. The target is read only after
        // it, to match the direction.
        const Vec3 snapped = const_cast<UIControlActorSkillController_Joystick*>(this)->SnapDirection(baseDir);
        return {snapped, _snappedTarget};
    }
    if (!follows) return {baseDir, prevTarget};
    // UpdateJoystick clears the previous target when the finger moves, so the weakest friend stays
    // chosen, and is followed as he walks, until then.
    if (data->defaultDirectionType == SkillDefaultDirectionType::LowestHpTarget && prevTarget)
        return {Normalized(prevTarget->Position() - hero.Position()), prevTarget};
    // Sought along the finger's direction and not the refined one. If nobody is ahead, or only the
    // hero himself, the finger's direction stands.
    IActor* ahead = ActorFinder::FindActorInFwdRange({.actor = hero, .targetType = skill.TargetType()}, hero.Position(), baseDir,
                                                     skill.GetActionRange());
    return ahead && ahead != &hero ? Aim{Normalized(ahead->Position() - hero.Position()), ahead} : Aim{baseDir, ahead};
}

void UIControlActorSkillController_Joystick::OnUnpressJoyStick() {
    const game::Skill* skill = IsAiming() ? Skill() : nullptr;
    // If any of these fails, the aim just closes and nothing is reserved.
    if (skill && CanActivate() && joystick->DistanceFromArea() < cancelDistance && !PlayerController::Instance().ForceCancelSkill) {
        const SkillControlData* data = ControlOf(*skill);
        ReserveSkillAction(data && data->useOppositeLook ? _finalDirection * -1.0f : _finalDirection, _finalDist, _finalTarget.Get(),
                           _initialDirection, float(GetWorld().Clock().unscaledTime - _initialTime));
    }
    // Comes last, because it clears the target and ends the aiming that the lines above rely on.
    CancelJoystick();
}

void UIControlActorSkillController_Joystick::ReserveSkillAction(Vec3 dir, float dist, IActor* target, Vec3 baseDir, float inputDelay) {
    game::Skill& skill = *Skill();
    IActor& hero = skill.Body();
    const SkillControlType type = ControlTypeOf(skill);
    // The spot that is used when neither case below applies: from (2, 0, 0) along (0, 0, 1) with
    // distance 5 it is (2, 0, 5).
    ActionTarget aim{ActionTargetType::Position, {}, hero.Position() + dir * dist};
    const bool isForWhereHeStands = type == SkillControlType::AutoPosition || type == SkillControlType::FreePosition;
    // With a free position a target arrives only through AskFor, since UpdateJoystick clears it;
    // by the stick it goes to the spot.
    if (isForWhereHeStands && target) {
        aim = {ActionTargetType::Actor, target, {}};
    } else if (type == SkillControlType::Direction) {
        // Tapped in the middle of another skill: he still means whom he meant.
        const bool keeps = target && AnimationStateUtility::IsSkillState(hero.AnimationSystem().CurState()) &&
                           inputDelay < autoDirDelayThreshold && Dot(dir, baseDir) > std::cos(autoDirAngleThreshold * Pi / 180);
        aim = {ActionTargetType::Direction, keeps ? Ref<IActor>(target) : Ref<IActor>(), dir};
    }
    // A dot product of 0.99 allows about 8 degrees between the first and the final direction.
    // Somebody who aims longer or further aside wants the skill there, even if it hits nobody.
    const bool isTapped = inputDelay < autoDirDelayThreshold && Dot(dir, baseDir) > 0.99f;
    if (isTapped && IsWasted(skill)) return _wish.Make(skill, {}, true);
    hero.AISystem().ReserveAction(skill.FirstAnimation(), aim);
    _wish.Make(skill, aim, false);
}

/// Straight at a target near the line, and softly back to the finger when it leaves him.
Vec3 UIControlActorSkillController_Joystick::SnapDirection(Vec3 dir) {
    const SnapConfig& how = snapConfig;
    const game::Skill& skill = *Skill();
    IActor& hero = skill.Body();
    // Goes from 0 to 1 while the finger stays down, and moves the angles from their start to their
    // end values. With a delay of 0.5 and a duration of 1, one second gives 0.5, and an angle from
    // 30 to 10 then stands at 20. Without a duration the end values hold from the beginning.
    const float decayed = how.snapDecayDuration > 0 ? Clamp01((joystick->PressTime() - how.snapDecayDelay) / how.snapDecayDuration) : 1;
    const float inner = Lerp(how.startInnerSnapAngle, how.endInnerSnapAngle, decayed),
                outer = Lerp(how.startOuterSnapAngle, how.endOuterSnapAngle, decayed),
                aside = Lerp(how.startSnapOffset, how.endSnapOffset, decayed);
    const auto angleTo = [&](const IActor& target) {  // seen from a little beside him, on the target's side
        const Vec3 side = Cross(dir, {0, 1, 0}), way = target.Position() - hero.Position();
        return MathHelper::GetAngleDiff(hero.Position() + side * (Dot(side, way) < 0 ? -aside : aside), dir, target.Position());
    };
    if (_snappedTarget && _snappedTarget->IsDead()) _snappedTarget = nullptr;
    // A release time below zero means that the target is held, from zero on that he is being let
    // go. Unscaled time keeps slow motion from stretching this.
    if (_snappedTarget && _snapReleaseTime >= 0) {
        if (_snapReleaseTime < how.snapReleaseDuration) _snapReleaseTime += GetWorld().Clock().unscaledDelta;
        else _snappedTarget = nullptr;
    } else if (_snappedTarget && angleTo(*_snappedTarget) > outer) {
        _snapReleaseTime = 0;
    }
    // Catching needs the inner angle, losing the outer one. With 10 and 20 degrees, a target at 15
    // stays if he was caught before but isn't caught anew, so the aim doesn't flicker at the edge.
    IActor* nearest = nullptr;
    for (IActor* other :
         ActorFinder::FindActorsInRange({.actor = hero, .targetType = skill.TargetType()}, hero.Position(), skill.GetActionRange()))
        if (other != &hero && angleTo(*other) <= inner && (!nearest || angleTo(*other) < angleTo(*nearest))) nearest = other;
    if (nearest) {
        _snappedTarget = nearest;
        // Ends a release that has begun, also when the finger comes back to the same target.
        _snapReleaseTime = -1;
    }
    if (!_snappedTarget) return dir;
    // Zero points straight at the target, one along the finger. The cube makes it leave slowly:
    // halfway through the release the share is only 0.125.
    const float left = _snapReleaseTime > 0 && how.snapReleaseDuration > 0 ? Clamp01(_snapReleaseTime / how.snapReleaseDuration) : 0;
    return Swing(Normalized(_snappedTarget->Position() - hero.Position()), dir, left * left * left);
}

void UIControlActorSkillController_Joystick::CancelJoystick() {
    // Makes repeated calls harmless: release, cancel, disabling and a new skill may each close the
    // same aim.
    if (!IsAiming()) return;
    // Sent whether the skill was used or given up, and before the state is cleared.
    if (game::Skill* skill = Skill()) ControllerEventListener::SkillControllerReleaseEvent(*skill);
    MarkTarget({});
    _snappedTarget = nullptr;
    _snapReleaseTime = -1;
    _initialAnimState = AnimationStateType::None;
    joystick->Reset();
    joystick->Object().SetActive(false);
    Show(cancelMark, false);
    if (_indicator) _indicator->Hide();
    _indicator = nullptr;
    _finalTarget = nullptr;
    // Disabling a button leads here too, and the controller may be gone by then.
    if (PlayerController::HasInstance()) PlayerController::Instance().CancelPreparingSkill();
}

// ---- the others ----

void UINonControlActorSkillController::OnStart() {
    if (auto* touched = Object().Get<UICollider>()) touched->Pressed.Add(this, [this](bool down) { OnPress(down); });
}

void UINonControlActorSkillController::Set(game::Skill* skill) {
    // Still the previous skill, as the base class is told of the new one further down. If its hero
    // kept these handlers, his events would change the state of a button that belongs to somebody
    // else.
    if (game::Skill* before = Skill()) {
        ActorEvents& events = before->Body().Events();
        events.AnimationStateChanged.RemoveAllOf(this);
        events.SkillGradationDone.RemoveAllOf(this);
        events.Died.RemoveAllOf(this);
        // Given back to the hero's own judgement, now that no button stands for it.
        before->AutoUseByAi = true;
    }
    CloseSelectMode();
    // Has to run before the base class changes the body, because the order is withdrawn from the
    // old hero.
    CancelReservation();
    _pressed = false;
    _desiredAlpha = 1;
    if (alphaPanel) alphaPanel->SetAlpha(1);
    UIControlActorSkillControllerBase::Set(skill);
    if (!skill) return;
    IActor& hero = skill->Body();
    skill->AutoUseByAi = !PlayerController::Instance().ControlActor();  // where nobody is led, a touch is a wish and no more
    if (portrait)
        portrait->SetPicture(PortraitTable::Instance().GetTexture(hero.Parameter().RaceType(), hero.Parameter().Schema()->costume));
    hero.Events().AnimationStateChanged.Add(this, [this](IActor&, AnimationStateType, AnimationStateType next) {
        // Once the skill's own animation begins, the reservation is fulfilled. If the flag stayed
        // up, OnUpdate would take the order that is no longer there for a dropped one and ask for
        // the skill again.
        const game::Skill* own = Skill();
        if (own && AnimationStateUtility::Category(next) == AnimationStateUtility::Category(own->FirstAnimation())) _reserved = false;
    });
    hero.Events().SkillGradationDone.Add(this, [this](IActor&, game::Skill& done, int32_t gradationIdx) {
        if (gradationIdx == -1 && &done == Skill()) CancelReservation();  // the next step of a combo that has run out
    });
    hero.Events().Died.Add(this, [this](IActor&, IActor*) {
        _pressed = false;
        Hold(false);
        CloseSelectMode();
        CancelReservation();
    });
}

void UINonControlActorSkillController::OnUpdate() {
    UIControlActorSkillControllerBase::OnUpdate();
    const IActor* hero = Skill() ? Body() : nullptr;
    if (!hero) return;
    if (deadState) deadState->SetActive(hero->IsDead());
    if (reserveState) reserveState->SetActive(!hero->IsDead() && IsSkillReserved());
    UpdateSelection();
    // The flag still stands but the hero has no such order any more, so it is asked for again
    // through Use.
    if (_reserved && !hero->AISystem().HasReservedAction(true, true)) {  // dropped before it began
        _reserved = false;
        _reservedToUse = true;
    }
    // Repeated each frame until Use finds a target or the wish is cancelled.
    if (_reservedToUse) Use();
    if (alphaPanel)
        alphaPanel->SetAlpha(Lerp(alphaPanel->Alpha(), _desiredAlpha, std::min(1.0f, GetWorld().Clock().delta / alphaSmoothTime)));
}

void UINonControlActorSkillController::OnPress(bool pressed) {
    const IActor* hero = Skill() ? Body() : nullptr;
    if (!hero || hero->IsDead()) return;
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    // Without this a second finger's release would end the press of the first.
    if (_pressed && touch && touch->finger != _finger) return;  // another one on the same button
    Hold(pressed);
    if (pressed) {
        _finger = touch ? touch->finger : -1;
        _pressed = true;
        _pressTime = GetWorld().Clock().unscaledTime;
    } else if (std::exchange(_pressed, false)) {
        // A short tap works as a switch: it takes back a skill that is reserved and otherwise asks
        // for it. Lifting the finger beside all choices does neither, and UpdateSelection then
        // closes them.
        if (!_selects) {
            if (IsSkillReserved()) CancelReservation();
            else Use();
        } else if (UISkillControllerBase* chosen = _chosen >= 0 ? choices[size_t(_chosen)].Get() : nullptr) {
            // Must come before Set, which closes the selection and so empties the chosen button.
            if (TeamSaveData* save = Session::Instance().TeamSaveData())
                save->SetCurrentlySelectedFriendSkillByRaceType(hero->Parameter().RaceType(), chosen->Skill()->Type());
            Set(chosen->Skill());
        }
    }
}

void UINonControlActorSkillController::Use() {
    const game::Skill* skill = Skill();
    if (!skill || Cancel() || !skill->CanUse()) return;
    IActor& hero = skill->Body();
    IActor* anchor = hero.HasGroup() ? hero.Group().Anchor() : nullptr;
    const TargetType type = skill->TargetType();
    IActor* target = nullptr;
    // The led side's wishes come first: the anchor's locked target, the foe he called out, then
    // his current target. Only after these come the hero's own target and whoever is nearest to
    // the anchor. Without an anchor nobody is looked for, and the wish stays open.
    if (type == TargetType::Enemy || type == TargetType::All || type == TargetType::EnemyAndFriend) {
        if (anchor) target = anchor->AISystem().GetLockOnTarget();
        if (anchor && !target) target = CalledFoe(*anchor);
        if (anchor && !target) target = anchor->AISystem().GetTarget(true);
        // Anything that isn't a character is passed over, even when the anchor has locked on to
        // it, so that the search goes on.
        const auto leaveChest = [&target] {
            if (target && ActorTypeUtil::IsNonCharacterType(target->ActorType)) target = nullptr;
        };
        leaveChest();
        if (anchor && !target) target = hero.AISystem().GetTarget(true);
        leaveChest();
        if (anchor && !target) target = ActorFinder::FindNearestActorInRange({.actor = *anchor}, anchor->Position(), Anywhere);
    } else if (ActorExtensions::IsFriendType(type)) {
        target = anchor;
    } else if (type == TargetType::Self) {
        target = &hero;
    } else {
        throw std::logic_error("a skill that is for nobody in particular can't be asked for");
    }
    // Also takes the wish down again once a target is found, or else OnUpdate would call this each
    // frame.
    _reservedToUse = target == nullptr;  // as soon as there is somebody
    if (!target) return;
    // Raised before the order is given: should the animation begin during that call, the handler
    // from Set lowers the flag, and raising it afterwards would undo that.
    _reserved = true;
    hero.AISystem().ReserveAction(skill->FirstAnimation(), {ActionTargetType::Actor, target, {}});
}
void UINonControlActorSkillController::CancelReservation() {
    _reservedToUse = false;
    // The hero's order is withdrawn only if this button gave it; one from elsewhere is left alone.
    if (std::exchange(_reserved, false) && Body()) Body()->AISystem().CancelReservedAction(true, true);
}

// ---- choosing another of his skills ----

void UINonControlActorSkillController::UpdateSelection() {
    if (!_pressed) return CloseSelectMode();
    // Counted in unscaled time, so slow motion doesn't lengthen the press that opens the choices.
    if (!NoSelectMode && !_selects && GetWorld().Clock().unscaledTime - _pressTime > selectModeDelay) OpenSelectMode();
    if (!_selects) return;
    UISystem& ui = GetWorld().Service<UISystem>();
    // Stays null if the finger is over nothing or no longer down; then no choice is meant.
    UICollider* under = nullptr;
    for (const UITouch& touch : ui.Touches())
        if (touch.down && touch.finger == _finger) under = ui.Pick(touch.position);
    // Found anew each frame, so sliding off a choice gives it up. OnPress reads this on release,
    // which means that the choice last marked is the one taken.
    _chosen = -1;
    for (size_t i = 0; i < choices.size(); ++i) {
        const bool isMeant = under && choices[i] && choices[i]->Skill() && &under->Object() == &choices[i]->Object();
        if (isMeant) _chosen = int32_t(i);
        if (i < selectionMarks.size() && selectionMarks[i]) selectionMarks[i]->SetActive(isMeant);
    }
}
// While a choice is under the finger it is the one meant, otherwise the button's own skill.
const Skill* UINonControlActorSkillController::Meant() const { return _chosen >= 0 ? choices[size_t(_chosen)]->Skill() : Skill(); }
void UINonControlActorSkillController::OpenSelectMode() {
    const game::Skill* own = Skill();
    // Slots are filled in order, leaving out the skill already on the button. With three slots and
    // four others, the fourth isn't offered.
    size_t slot = 0;
    for (game::Skill* other : Body()->SkillSystem().ControllSkills())
        if (other != own && slot < choices.size()) choices[slot++]->Set(other);
    _selects = true;
    // Listeners are told after the choices have been filled, so they find them ready.
    SelectModeChanged(*this, true);
}
void UINonControlActorSkillController::CloseSelectMode() {
    // Returns unless the choices are open. That lets Set, the hero's death and each frame without
    // a press call it freely, and listeners hear of a closing only once.
    if (!std::exchange(_selects, false)) return;
    for (const auto& choice : choices)
        if (choice) choice->Set(nullptr);
    _chosen = -1;
    SelectModeChanged(*this, false);
}

}  // namespace game
