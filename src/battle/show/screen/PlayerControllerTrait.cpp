/*
 * Turns fingers, a screen stick and drawn keys into commands for the hero whom the player leads.
 * Make picks one trait per control scheme. Its Startup hooks handlers into TouchManager, Update
 * does the work of each frame, and Cleanup must unhook what Startup hooked before the trait goes.
 * The three schemes for play share a base that handles the attack button, locking on, leading and
 * assembling, while the paused one merely selects whom a touch hits. They ask the context for the
 * hero each time and keep no pointer to him, since he can change or be missing between two events.
 */
#include "battle/show/screen/PlayerControllerTrait.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/PickingHelper.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/screen/BattleActorSelector.h"
#include "battle/show/screen/BriefIndicators.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/SkillShotIndicator.h"
#include "battle/show/screen/SkillWish.h"
#include "battle/show/screen/TouchManager.h"
#include "battle/show/screen/UISkillControlGuide.h"
#include "battle/show/screen/VirtualJoyStick.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"

namespace game {

// Null without a group, and whatever the group says otherwise, so callers check it before use.
IActor* ControlContext::Actor() const { return group ? group->ControlActor() : nullptr; }

namespace {

World& TheWorld() { return Application::Instance()->GetWorld(); }
bool IsOverInterface(const CustomInput& touch) { return TheWorld().Service<UISystem>().IsOverWidget(touch.position); }

/// Where a finger meets the ground on which somebody stands.
std::optional<Vec3> GroundUnder(Vec2 position, const IActor& actor) {
    const SceneCamera* camera = TheWorld().Service<SceneSystem>().CameraFor("");
    if (!camera) return {};
    Vec3 from, direction;
    camera->Ray(position, from, direction);
    // A ray that is level or goes up doesn't meet the ground ahead, and a level one would divide
    // by zero below.
    if (direction.y >= 0) return {};
    // Stretches the ray until it reaches the actor's height. With the camera at height 10, the
    // actor at 0 and direction.y at -0.5, the factor is (0 - 10) / -0.5 = 20.
    return from + direction * ((actor.Position().y - from.y) / direction.y);
}

/// The way that a finger has gone, along the ground.
std::optional<Vec3> WayOf(Vec2 start, Vec2 now, const IActor& actor) {
    // Both points lie on the plane at the actor's height, so their difference is level and the
    // perspective of the camera is already taken out. If either misses the ground there is no way
    // at all.
    const auto from = GroundUnder(start, actor), to = GroundUnder(now, actor);
    return from && to ? std::optional(Normalized(*to - *from)) : std::nullopt;
}

/// Round a barrel he finds his way. Where a wall or a river lies before him, the way to its other side would lead him back: there he keeps
/// along it. Nothing: he can go on.
std::optional<Vec3> AlongWall(Vec3 from, Vec3 to) {
    constexpr float Detour = 1.5f;
    NavHit wall;
    NavPath path;
    if (!PathFinder::Raycast(from, to, wall) || wall.normal == Vec3()) return {};  // off the ground he goes straight
    // Multiplying by {1, 0, 1} drops the height, so that slopes count neither here nor in the
    // path's length below.
    const Vec3 way = (to - from) * Vec3{1, 0, 1}, beyond = PathFinder::SamplePosition(to, PathFinder::Anywhere);
    if (PathFinder::FindPathNonAlloc(from, beyond, path)) {
        float length = 0;
        for (size_t i = 1; i < path.corners.size(); ++i) length += MathHelper::Distance2D(path.corners[i - 1], path.corners[i]);
        // A path is a fair way round if it is at most one and a half times the straight one. Lead
        // looks 2 ahead, so on level ground a path of 3 still lets him go on, and one of 3.5 makes
        // him keep along the wall.
        if (length <= Detour * Length(way)) return {};
    }
    // A hand's breadth off it, as far as the next one.
    constexpr float Off = 0.05f;
    // Takes from the remaining way the part that goes into the wall. With rest (1, 0, 1) and
    // normal (-1, 0, 0) the dot product is -1, and (0, 0, 1) is left, which runs along the wall.
    // The start is moved off the wall so that the next ray doesn't begin in it.
    const Vec3 here = wall.position + wall.normal * Off, rest = (to - wall.position) * Vec3{1, 0, 1},
               there = here + rest - wall.normal * Dot(rest, wall.normal);
    // The second ray writes into the same hit, so wall.position is now where the next wall stops
    // him, not the first one.
    return PathFinder::Raycast(here, there, wall) ? wall.position : there;
}

/// Who can't be made out, or has fallen, isn't what a finger means: it goes for whoever stands beside him, or for the ground.
bool CanMean(const IActor& hero, const IActor& actor) {
    // The hero himself is left out and whoever isn't his enemy passes at once. Just enemies have
    // to be recognizable.
    return &actor != &hero && (!hero.IsEnemyOf(actor) || ActorExtensions::CanBeRecognizedForTargetBy(actor, hero, false));
}

/// What all schemes with an attack button share.
class TraitWithButton : public PlayerControllerTrait {
public:
    using PlayerControllerTrait::PlayerControllerTrait;

    void PressDefaultAttack() override {
        // Also sets the held time back to zero, so each press counts from its own start.
        HideRange();
        IActor* hero = ctx.Actor();
        if (!hero || hero->IsDead()) return;
        SkillControlData reach;
        reach.indicators.emplace_back().indicatorType = SkillIndicatorType::Preset;
        reach.indicators.back().presetKey = "action_range_circle";
        reach.variables.push_back({"actionRange", String(std::to_string(hero->ActionSystem().DefaultAttackRange()))});
        range = SkillShotIndicator::Show(*hero, reach, SkillShotIndicator::DefaultAttackRange);
    }
    void Update() override {
        // The indicator doubles as the sign that the button is held: without it there is nothing
        // to count or to show.
        const IActor* hero = range ? ctx.Actor() : nullptr;
        if (!hero) return;
        // Unscaled time, so slow motion doesn't stretch how long a press seems.
        heldFor += TheWorld().Clock().unscaledDelta;
        TellToLetGo(*hero);
        range->Rotate({0, 0, 1}, 0, nullptr);
        // The pointer to the nearest one in reach is turned into a yes or no: null shows the range
        // as not usable.
        range->SetUsable(
            ActorFinder::FindNearestActorInRange({.actor = *hero}, hero->Position(), hero->ActionSystem().DefaultAttackRange()));
    }
    bool HoldsAttack() const override {
        constexpr float Long = 0.5f;  // no tap
        // PlayerController::IsAiming reads this, so a press counts as aiming after half a second
        // and a short tap doesn't. HideRange ends it by zeroing heldFor.
        return heldFor > Long;
    }
    /// One blow: at whom the hero means, or else at the nearest. Where nobody is in reach he goes for the next one whom he sees.
    void ReleaseDefaultAttack() override {
        // Comes before the checks, so that the circle goes away even if the hero has died or
        // changed while the button was held.
        HideRange();
        IActor* hero = ctx.Actor();
        if (!hero || hero->IsDead()) return;
        const float range = hero->ActionSystem().DefaultAttackRange();
        const auto nearest = [&](int32_t flags) {
            return ActorFinder::FindNearestActorInRange({.actor = *hero, .flag = flags, .primaryTarget = hero->AISystem().GetTarget(true)},
                                                        hero->Position(), range);
        };
        // On the move with no recognizable enemy in reach, the button does nothing and he walks
        // on. The flags for chests and props are left out here, so those don't stop him.
        if (hero->ActionSystem().IsMoving() && !nearest(ActorFinder::RecognizableOnly)) return;
        hero->AISystem().CancelReservedAction(false, true);
        // Looked at after the cancelling above: a reserved action that outlives it has priority,
        // and so has a blow that is already under way.
        if (hero->AISystem().HasReservedAction(true, false) || hero->ActionSystem().IsInMovingCC() ||
            hero->ActionSystem().IsInActionMove() || hero->ConditionSystem().CantCommandActorByConditions() ||
            AnimationStateUtility::IsAttackState(hero->AnimationSystem().CurState()))
            return;
        const AnimationStateType blow = hero->ActionSystem().NextDefaultAttackState();
        const Skill* skill = hero->SkillSystem().GetBindingSkill(blow);
        if (!skill || !hero->ActionSystem().CanExecute(blow, false)) return;
        IActor* target = hero->AISystem().GetLockOnTarget();
        // The locked enemy counts if he is still an enemy and nearer than this skill reaches; at
        // exactly that range he is passed over. Then comes a chest at arm's length, and after it
        // the nearest one in reach.
        if (!target || !hero->IsEnemyOf(*target) || MathHelper::Distance2D(hero->Position(), target->Position()) >= skill->GetActionRange())
            target = ChestBeside(*hero);
        if (!target) target = nearest(ActorFinder::RecognizableOnly | ActorFinder::IncludeChest | ActorFinder::IncludeProp);
        // Looks further off just when nobody is in reach. If the command to attack is taken, he
        // walks there and no blow is struck now.
        IActor* next = target ? nullptr : PickingHelper::NextInSight(*hero);
        if (next && hero->ControlSystem().CommandAttack(*next)) return;
        hero->ControlSystem().DeleteAllCommand();
        // Without a target he strikes all the same, with an empty ActionTarget.
        hero->Exec(&ExecuteActionCmd::Create(*hero, blow,
                                             target ? ActionTarget{ActionTargetType::Actor, Ref<IActor>(target), {}} : ActionTarget()));
    }
    void OnControlActorChanged(IActor* previous, IActor*) override {
        HideRange();
        // The lock belongs to the one who was led before. It is taken from him because the later
        // calls go to the new hero and wouldn't reach it.
        if (previous) previous->AISystem().SetLockOnTarget(nullptr);
    }
    void Cleanup() override {
        // The handlers capture this trait's bare pointer, so they have to be gone before the trait
        // is. Schemes that override Cleanup end with this one.
        TouchManager::Instance().TouchStart.RemoveAllOf(this);
        TouchManager::Instance().Drag.RemoveAllOf(this);
        TouchManager::Instance().TouchEnd.RemoveAllOf(this);
        HideRange();
        if (IActor* hero = ctx.Actor()) hero->AISystem().SetLockOnTarget(nullptr);
    }

protected:
    /// What was asked of him comes first. Only from the way up to somebody he can be called back.
    static bool IsBound(IActor& hero) {
        // This doesn't merely ask: if he is on the way up to somebody, the reserved action is
        // cancelled and he counts as free. Call it when a new order is about to follow.
        if (!hero.AISystem().HasReservedAction(true, false)) return false;
        if (!SkillWish::WalksUp(hero)) return true;
        hero.AISystem().CancelReservedAction(true, false);
        return false;
    }
    /// Whoever has gone up to a chest wants it open, also while enemies are near.
    static IActor* ChestBeside(const IActor& hero) {
        constexpr float ArmsLength = 0.8f;
        const auto isChest = [](const IActor& actor) { return actor.ActorType == ActorType::Chest; };
        return ActorFinder::FindNearestActorInRange({.actor = hero, .flag = ActorFinder::IncludeChest, .filter = isChest}, hero.Position(),
                                                    ArmsLength);
    }
    /// Only to whoever waits for a blow: while enemies are close, the hero strikes by himself, held button or not.
    void TellToLetGo(const IActor& hero) {
        constexpr float Patience = 1;
        // Each frame within a blow moves the mark along. With the last blow at 2.0 and heldFor at
        // 3.1 the hint shows, as 1.1 is over 1; a blow at 3.2 makes the difference 0 and hides it
        // again.
        if (AnimationStateUtility::IsAttackState(hero.AnimationSystem().CurState())) struckAt = heldFor;
        const bool waits = heldFor - struckAt > Patience;
        // The guide is asked for just when the hint has to change. If there is none, isTold stays
        // as it was and the next frame tries again.
        UISkillControlGuide* guide = waits != isTold ? UISkillControlGuide::Instance() : nullptr;
        if (!guide) return;
        isTold = waits;
        if (waits) guide->Say("ui.battle.letgo");
        else guide->Hide();
    }
    void HideRange() {
        // The exchange clears the mark and tells whether a hint was up, so a guide that shows
        // something else isn't hidden by this.
        UISkillControlGuide* guide = std::exchange(isTold, false) ? UISkillControlGuide::Instance() : nullptr;
        if (guide) guide->Hide();
        heldFor = struckAt = 0;
        if (range) range->Hide();
        range = nullptr;
    }
    Ref<SkillShotIndicator> range;  // while the attack button is held
    float heldFor = 0, struckAt = 0;
    bool isTold = false;

    /// True: there was an enemy under the finger, and the hero means him from now on.
    bool LockOn(IActor& hero, Vec2 position) {
        if (ctx.mode != ControlMode::Battle) return false;
        const auto isEnemy = [&hero](const IActor& actor) {
            return hero.IsEnemyOf(actor) && actor.ActorType != ActorType::FragPoint && CanMean(hero, actor);
        };
        const auto picked = PickingHelper::ProcessPicking(position, isEnemy, true);
        IActor* enemy = picked ? picked->actor : nullptr;
        if (!enemy) {
            // A tap beside all enemies lets go of the one he meant.
            if (hero.AISystem().GetLockOnTarget()) hero.AISystem().SetLockOnTarget(nullptr);
            return false;
        }
        if (enemy != hero.AISystem().GetLockOnTarget()) {
            hero.AISystem().SetLockOnTarget(enemy);
            // A new target in the middle of a blow restarts his AI. Touching the same enemy again
            // comes to nothing here, so repeated taps don't break off his blows.
            if (AnimationStateUtility::IsAttackState(hero.AnimationSystem().CurState())) hero.AISystem().Restart();
        }
        return true;
    }
    /// True: on a square there was somebody under the finger, who is shown now.
    bool LookAtSomebody(Vec2 position) {
        if (ctx.mode != ControlMode::Plaza) return false;
        const auto isShown = [](const IActor& actor) {
            return (actor.ActorType == ActorType::Hero && !actor.HasTag(CampActor)) || actor.ActorType == ActorType::Puppet;
        };
        IActor* somebody = PickingHelper::Foremost(position, isShown);
        if (somebody && PlayerController::touched) PlayerController::touched(*somebody);
        // True even if nobody listens to the hook: the touch was on somebody, and callers then
        // don't take it for one on the ground.
        return somebody != nullptr;
    }
    /// In a yard a tap on the ground leads there, as it does on the road.
    void StrollTo(IActor& hero, Vec2 position) {
        const auto place = ctx.mode == ControlMode::Plaza ? GroundUnder(position, hero) : std::nullopt;
        // The mark on the ground appears when the command has been taken, so it doesn't promise a
        // walk that won't happen.
        if (place && hero.ControlSystem().CommandMoveTo(*place)) BattleEffectUtil::ShowTouchEffect(*place);
    }
    /// A little further every frame, for as long as the player leads.
    void Lead(IActor& hero, Vec3 direction) {
        constexpr float Ahead = 2;
        // Comes before IsBound, which then judges what is still reserved after this.
        hero.AISystem().CancelReservedAction(false, true);
        if (IsBound(hero)) return;
        hero.AISystem().ClearAllAggros();
        // The goal is renewed before he gets there. From (0, 0, 0) with direction (1, 0, 0) he is
        // sent to (2, 0, 0), and the next call measures from wherever he is by then, so he doesn't
        // halt in between.
        const Vec3 ahead = hero.Position() + direction * Ahead;
        hero.ControlSystem().CommandMoveTo(AlongWall(hero.Position(), ahead).value_or(ahead));
    }
    void AssembleAt(IActor& hero, Vec2 position) {
        if (ctx.mode != ControlMode::Battle) return;
        if (const auto point = GroundUnder(position, hero)) PlayerController::Instance().Assemble(*point);
    }
    static constexpr double DoubleTouchDelay = 0.3;
    // Below zero, so that the first tap isn't taken for a second one: at time 0 the difference is
    // already 1, more than the delay.
    double lastTouchTime = -1;
};

/// A finger anywhere on the field: the hero goes the way it is dragged.
class DragTrait : public TraitWithButton {
public:
    using TraitWithButton::TraitWithButton;
    PlayerControllerTraitType TraitType() const override { return PlayerControllerTraitType::Drag; }

    void Startup() override {
        TouchManager& touches = TouchManager::Instance();
        touches.TouchStart.Add(this, [this](const CustomInput& touch) { Begin(touch); });
        touches.Drag.Add(this, [this](const CustomInput& touch) { Drag(touch); });
        touches.TouchEnd.Add(this, [this](const CustomInput& touch) { End(touch); });
        // One that is still held after somebody's entrance, or a pause, goes on leading.
        const IActor* hero = ctx.Actor();
        for (const UITouch& touch : TheWorld().Service<UISystem>().Touches())
            if (hero && touch.down && !touch.pressed)
                fingers.push_back(
                    {touch.finger, touch.downPosition, TouchManager::InUnits(touch.downPosition), hero->Forward(), false, {}});
    }
    void Cleanup() override {
        // Each finger's drawing is hidden first, since emptying the list would lose the references
        // to it.
        for (Finger& finger : fingers) finger.Hide();
        fingers.clear();
        TraitWithButton::Cleanup();
    }
    // Just notes the finger. Begin, Drag and End pass over it, so that aiming a skill doesn't move
    // the hero as well.
    void PrepareSkill(Skill&, int touchId) override { skillTouch = touchId; }
    void CancelPreparingSkill() override { skillTouch = NoTouch; }
    // The oldest finger speaks for all. Until it has been dragged, its direction is the way the
    // hero faced when it was noted.
    Vec3 GetControlDirection() const override { return fingers.empty() ? Vec3{} : fingers.front().direction; }
    bool IsTryingMove() const override {
        return std::ranges::any_of(fingers, [](const Finger& finger) { return finger.dragged; });
    }

private:
    static constexpr int NoTouch = -999;
    struct Finger {
        int id;
        // The first is where the ground is looked up from; the second is what distances such as
        // the dead zone are measured in. They aren't interchangeable.
        Vec2 start, startOnScreen;
        Vec3 direction;
        bool dragged = false;
        Ref<UIDragControlState> shown;
        void Hide() {
            if (shown) shown->Hide();
            shown = nullptr;
        }
    };
    Finger* Find(int id) {
        // Points into the vector, so it is good only until a finger is added or removed.
        const auto found = std::ranges::find(fingers, id, &Finger::id);
        return found == fingers.end() ? nullptr : &*found;
    }
    void Forget(int id) {
        if (Finger* finger = Find(id)) finger->Hide();
        std::erase_if(fingers, [id](const Finger& finger) { return finger.id == id; });
    }

    void Begin(const CustomInput& touch) {
        if (touch.touchId == skillTouch) return;
        // A finger whose end was missed would otherwise leave a second entry with the same id.
        Forget(touch.touchId);
        const IActor* hero = ctx.Actor();
        // A touch that begins on a widget isn't noted, so its Drag and End find no finger and do
        // nothing.
        if (hero && !IsOverInterface(touch))
            fingers.push_back({touch.touchId, touch.position, touch.screenPosition, hero->Forward(), false, {}});
    }

    void Drag(const CustomInput& touch) {
        constexpr float DeadZone = 10;
        IActor* hero = ctx.Actor();
        Finger* finger = Find(touch.touchId);
        // The first finger that gets dragged leads until it is lifted. Others may rest on the
        // field, but can't start to drag meanwhile.
        if (touch.touchId == skillTouch || !hero || !finger || (!finger->dragged && IsTryingMove())) return;
        if (finger->shown) finger->shown->Drag(touch.position);
        // A move of (6, 8) is exactly 10 long and still counts as a tap. A finger that comes back
        // into the zone later stays dragged, but gives no new direction there.
        if (Length(touch.screenPosition - finger->startOnScreen) <= DeadZone) return;
        if (!finger->shown) finger->shown = UIDragControlState::Show(finger->start);
        finger->dragged = true;
        // Measured from where the finger came down, not from its last place, so it works like a
        // stick: holding it further out doesn't change the way.
        const auto way = WayOf(finger->start, touch.position, *hero);
        if (!way) return;
        finger->direction = *way;
        // The direction is kept even while the mode forbids control; merely the command is left
        // out.
        if (Stage::CurrentMode().CanControlPlayer()) Lead(*hero, finger->direction);
    }

    void End(const CustomInput& touch) {
        constexpr float DoubleTouchDistance = 50;
        const Finger* finger = Find(touch.touchId);
        if (touch.touchId == skillTouch || !finger) return;
        // Copied because Forget erases the entry that finger points to.
        const bool dragged = finger->dragged;
        Forget(touch.touchId);
        IActor* hero = ctx.Actor();
        if (!hero || !Stage::CurrentMode().CanControlPlayer()) return;
        // Without this he would still walk to the last point that Lead set ahead of him.
        if (dragged) hero->ControlSystem().DeleteAllCommand();
        if (!dragged && LookAtSomebody(touch.position)) return;
        if (!dragged) StrollTo(*hero, touch.position);
        const bool meantEnemy = !dragged && LockOn(*hero, touch.position);
        const double now = TheWorld().Clock().unscaledTime;
        // Compared with the previous tap, so it has to come before the two are overwritten. Taps
        // at 1.0 and 1.2 that lie 30 apart call everybody together, for 0.2 is under 0.3 and 30
        // under 50.
        if (now - lastTouchTime < DoubleTouchDelay && Length(touch.screenPosition - lastTouchPlace) < DoubleTouchDistance)
            AssembleAt(*hero, touch.position);
        if (meantEnemy) return;  // ends a double tap, but begins none
        lastTouchTime = now;
        lastTouchPlace = touch.screenPosition;
    }

    std::vector<Finger> fingers;  // on the field, the oldest first
    int skillTouch = NoTouch;
    Vec2 lastTouchPlace;
};

/// A stick at the screen's edge leads; fingers on the field point out enemies.
class JoystickTrait : public TraitWithButton {
public:
    using TraitWithButton::TraitWithButton;
    PlayerControllerTraitType TraitType() const override { return PlayerControllerTraitType::Joystick; }

    void Startup() override {
        FindStick();
        TouchManager::Instance().TouchStart.Add(this, [this](const CustomInput& touch) {
            IActor* hero = ctx.Actor();
            // In these cases pointing isn't set, so letting go of this finger leads nowhere
            // either.
            if (!hero || IsOverInterface(touch) || LookAtSomebody(touch.position)) return;
            LockOn(*hero, touch.position);
            pointing = touch;
        });
        TouchManager::Instance().TouchEnd.Add(this, [this](const CustomInput& touch) {
            constexpr float Still = 10;
            // The stick's finger and those that began on a widget end here as well, and they
            // mustn't count as taps on the field.
            if (!pointing || touch.touchId != pointing->touchId) return;  // the stick's
            const Vec2 from = std::exchange(pointing, std::nullopt)->screenPosition;
            const double now = TheWorld().Clock().unscaledTime;
            IActor* hero = ctx.Actor();
            // A finger that has slid further than this isn't a tap on a spot.
            if (hero && Length(touch.screenPosition - from) <= Still) StrollTo(*hero, touch.position);
            if (hero && now - lastTouchTime < DoubleTouchDelay) AssembleAt(*hero, touch.position);
            lastTouchTime = now;
        });
    }
    void Cleanup() override {
        if (stick) stick->Unpressed.RemoveAllOf(this);
        TraitWithButton::Cleanup();
    }
    void Update() override {
        TraitWithButton::Update();
        // Tried every frame until the stick is there. FindStick also adds the handler for letting
        // go, so it mustn't run again for a stick already found.
        if (!stick) FindStick();
        IActor* hero = ctx.Actor();
        const Vec3 direction = GetControlDirection();
        if (hero && Length(direction) > 0) Lead(*hero, direction);
    }
    Vec3 GetControlDirection() const override { return stick ? stick->GetWorldDirection() : Vec3{}; }

private:
    /// A screen may show it only after its heroes have come.
    void FindStick() {
        stick = VirtualJoyStick::GetJoyStick(VirtualJoyStick::JoyStickType::Move);
        if (!stick) return;
        stick->Unpressed.Add(this, [this](Vec2, float) {
            // Lead has set a goal ahead of him; deleting it makes him stop when the stick is let
            // go.
            if (IActor* hero = ctx.Actor()) hero->ControlSystem().DeleteAllCommand();
        });
    }

    Ref<VirtualJoyStick> stick;
    std::optional<CustomInput> pointing;  // the finger on the field, as it came down
};

/// A tap sends the hero to a spot, or at an enemy. While another finger holds a skill's button he stands still, and the tap says at whom.
/// Keys lead as elsewhere: their finger is drawn, and means no spot.
class TouchTrait : public TraitWithButton {
public:
    using TraitWithButton::TraitWithButton;
    PlayerControllerTraitType TraitType() const override { return PlayerControllerTraitType::Touch; }

    void Startup() override {
        TouchManager& touches = TouchManager::Instance();
        const auto isOfKeys = [](const CustomInput& touch) { return touch.touchId == TouchManager::LeadingKeys; };
        touches.TouchStart.Add(this, [this, isOfKeys](const CustomInput& touch) {
            // Drags of the keys' drawn finger are measured from here, and it doesn't reach Point,
            // which would take it for a tap.
            if (isOfKeys(touch)) keysFrom = touch.position;
            else Point(touch);
        });
        touches.Drag.Add(this, [this, isOfKeys](const CustomInput& touch) {
            if (isOfKeys(touch)) LeadByKeys(touch.position);
        });
        touches.TouchEnd.Add(this, [this, isOfKeys](const CustomInput& touch) {
            IActor* hero = ctx.Actor();
            // While a skill is being prepared the hero is held by a sleep command, and deleting
            // all commands would free him.
            if (isOfKeys(touch) && hero && !prepared) hero->ControlSystem().DeleteAllCommand();
        });
    }
    void Cleanup() override {
        if (ctx.Actor()) CancelPreparingSkill();  // a pause or somebody's entrance: he would stand there for good
        // Cancelling does this too, but it is skipped when there is no hero.
        HideReach();
        TraitWithButton::Cleanup();
    }
    void Update() override {
        TraitWithButton::Update();
        if (prepared) ShowReach(*prepared);
        // A walk that was refused is tried again every frame until its time is up. Send clears
        // waiting once he goes.
        if (waiting && TheWorld().Clock().unscaledTime < waitsUntil) Send(*waiting);
    }
    void OnControlActorChanged(IActor* previous, IActor* next) override {
        TraitWithButton::OnControlActorChanged(previous, next);
        // The spot was meant for the previous hero; the next one would run there.
        waiting.reset();
    }
    void PrepareSkill(Skill& skill, int) override {
        // A skill of somebody else in the group isn't prepared, as the taps that follow steer the
        // one who is led.
        if (&skill.Body() != ctx.Actor()) return;
        prepared = &skill;
        skill.Body().AISystem().Restart();
        // He has to stand still for as long as the button is held. Nothing ends this by itself:
        // CancelPreparingSkill has to delete it.
        skill.Body().ControlSystem().CommandSleep(Forever, true);
    }
    void CancelPreparingSkill() override {
        HideReach();
        if (!prepared) return;
        // Clears prepared and takes the skill's owner in one step, so he is freed even if another
        // hero is led by now. A second call finds null and returns.
        IActor& hero = std::exchange(prepared, nullptr)->Body();
        hero.ControlSystem().DeleteAllCommand();
        hero.AISystem().Restart();
    }
    bool IsPreparingSkill(const Skill& skill) const override { return prepared == &skill; }

private:
    static constexpr float Forever = std::numeric_limits<float>::max();

    void LeadByKeys(Vec2 now) {
        IActor* hero = ctx.Actor();
        // If the keys' finger is where it began, there is no way to work out.
        if (!hero || prepared || !keysFrom || now == *keysFrom || !Stage::CurrentMode().CanControlPlayer()) return;
        // Keys overrule a tap that is still waiting, or Update would send him back to its spot.
        waiting.reset();
        if (const auto way = WayOf(*keysFrom, now, *hero)) Lead(*hero, *way);
    }

    /// Whom one may touch now stands on it.
    void ShowReach(const Skill& skill) {
        constexpr Vec3 AboveGround = {0, 0.3f, 0};
        // Spawned once and then moved along each frame. If the effect isn't there yet, the next
        // frame tries again.
        if (!reach) reach = EffectLoader::SpawnPoolingEffectByPath("Effect/Skill/Common/Effect_Common_SkillRange_03");
        if (!reach) return;
        // The range is a radius and the scale a width: a range of 4 gives 8.
        const float width = 2 * skill.GetActionRange();
        reach->SetLoop(true);
        reach->Object().SetPosition(skill.Body().Position() + AboveGround);
        reach->Object().SetLocalScale({width, 1, width});
    }
    void HideReach() {
        if (reach) reach->Stop(true);
        reach = nullptr;
    }

    void Aim(IActor& hero, const CustomInput& touch) {
        const auto picked =
            PickingHelper::ProcessPicking(touch.position, [&hero](const IActor& actor) { return CanMean(hero, actor); }, true);
        if (!picked || !picked->groundPos) return;
        PlayerController& player = PlayerController::Instance();
        // The spot on the ground decides, also when somebody was picked. A tap outside the circle
        // gives the skill up.
        if (MathHelper::Distance2D(hero.Position(), *picked->groundPos) > prepared->GetActionRange()) return player.CancelPreparingSkill();
        using enum TargetType;
        const TargetType wanted = prepared->TargetType();
        // For these kinds of target a tap on a person can't name anybody, so it counts as one on
        // the ground.
        const bool namesNobody = wanted == None || wanted == CurTarget || wanted == MySlave || wanted == MyMaster;
        if (!picked->actor || namesNobody || !ActorExtensions::CheckTargetType(hero, *picked->actor, wanted)) {
            // The skill stays prepared: he goes to the spot and is put to sleep again there, still
            // waiting for a target. If the walk is refused, the first sleep is left as it is.
            if (hero.ControlSystem().CommandMoveTo(*picked->groundPos)) hero.ControlSystem().CommandSleep(Forever, false);
            return;
        }
        // Read before the cancelling, which sets prepared to null. The action is reserved after
        // it, since cancelling restarts his AI and deletes his commands.
        const AnimationStateType action = prepared->FirstAnimation();
        player.CancelPreparingSkill();
        hero.AISystem().ReserveAction(action, {ActionTargetType::Actor, Ref<IActor>(picked->actor), {}});
        // A friend can be the target of the skill, but isn't locked on.
        if (hero.IsEnemyOf(*picked->actor)) hero.AISystem().SetLockOnTarget(picked->actor);
        LastTargetIndicator::Show(*picked->actor);
    }

    void Point(const CustomInput& touch) {
        constexpr double Patience = 1;
        IActor* hero = ctx.Actor();
        if (!hero || IsOverInterface(touch)) return;
        if (prepared) return Aim(*hero, touch);
        if (LookAtSomebody(touch.position)) return;
        // A tap during an action that was asked of him is dropped, and not kept for later.
        if (IsBound(*hero)) return;
        hero->AISystem().CancelReservedAction(false, true);
        waiting.reset();
        const auto picked =
            PickingHelper::ProcessPicking(touch.position, [hero](const IActor& actor) { return CanMean(*hero, actor); }, true);
        // If the attack is refused, or it was no enemy, the tap still counts for the ground under
        // it.
        if (!picked || (picked->actor && hero->IsEnemyOf(*picked->actor) && hero->ControlSystem().CommandAttack(*picked->actor))) return;
        if (!picked->groundPos) return;
        const Vec3 place = ctx.mode == ControlMode::NonBattle ? Beside(*hero, *picked->groundPos) : *picked->groundPos;
        BattleEffectUtil::ShowTouchEffect(place);
        // Set before Send, which may put the place into waiting; Update then goes on trying for
        // this one second.
        waitsUntil = TheWorld().Clock().unscaledTime + Patience;
        Send(place);
    }
    /// Not into somebody: before him, on this side.
    static Vec3 Beside(const IActor& hero, Vec3 place) {
        constexpr int Tries = 9;
        constexpr float Touching = 0.1f, Apart = 0.2f;
        for (int i = 0; i < Tries; ++i) {
            const IActor* inTheWay = nullptr;
            // Looks for the one who overlaps the place most. Negative values mean that it lies
            // within his radius.
            float least = Touching;
            for (const auto& other : ActorManager::Instance().Actors()) {
                if (!other || other.Get() == &hero || other->IsDead()) continue;
                const float away = MathHelper::Distance2D(other->Position(), place) - other->Radius();
                if (away >= least) continue;
                least = away;
                inTheWay = other.Get();
            }
            // Moving away from one may lead into another, hence the rounds. They end as soon as
            // nobody is in the way, or after nine at the latest.
            if (!inTheWay) break;
            const Vec3 back = (hero.Position() - inTheWay->Position()) * Vec3{1, 0, 1};
            // The hero stands exactly where the other does, so there is no side to choose and
            // nothing to normalize.
            if (Length(back) <= 0) break;
            // For somebody at (0, 0, 0) with radius 0.5 and the hero at (5, 0, 0), a tap at (0.2,
            // 0, 0) becomes (0.7, 0, 0). The gap is then 0.2, more than Touching, so the next
            // round leaves it alone.
            place = inTheWay->Position() + Normalized(back) * (inTheWay->Radius() + Apart);
        }
        return place;
    }
    /// In the middle of a blow nobody walks off: he goes as soon as it has landed.
    void Send(Vec3 place) {
        IActor* hero = ctx.Actor();
        const bool goes = hero && !hero->AISystem().HasReservedAction(true, false) && hero->ControlSystem().CommandMoveTo(place);
        // A refusal keeps the place for Update, and success clears it. Update passes the content
        // of waiting, but place is a copy, so overwriting it here is harmless.
        waiting = goes ? std::nullopt : std::optional(place);
        if (!goes) return;
        // The others drop their own commands once he really goes. The group is there, since the
        // hero was got from it.
        for (const auto& member : ctx.group->Actors())
            if (member && member != hero) member->ControlSystem().DeleteAllCommand();
    }
    Skill* prepared = nullptr;  // its button is being held
    Ref<PoolingEffect> reach;
    std::optional<Vec3> waiting;  // where he is to go
    double waitsUntil = 0;
    // Where the keys' drawn finger began; empty until keys have been used, and LeadByKeys does
    // nothing then.
    std::optional<Vec2> keysFrom;
};

/// Whoever is touched shows his card.
class PausedTrait : public PlayerControllerTrait {
public:
    using PlayerControllerTrait::PlayerControllerTrait;
    PlayerControllerTraitType TraitType() const override { return PlayerControllerTraitType::Pause; }

    void Startup() override {
        TouchManager::Instance().TouchStart.Add(this, [](const CustomInput& touch) {
            if (IsOverInterface(touch)) return;
            // The fallen and those who can't be targets are passed over, so a touch on them clears
            // the selection.
            const auto isShown = [](const IActor& actor) { return !actor.CantBeTarget && !actor.IsDead(); };
            const auto picked = PickingHelper::ProcessPicking(touch.position, isShown, true);
            IActorSelector& selector = ActorServiceLocator::ActorSelector();
            // A touch on empty ground closes the card that was open.
            if (picked && picked->actor) selector.Select(ActorSelectorType::InPause, picked->actor);
            else selector.Unselect(ActorSelectorType::InPause);  // the heroes' list is beneath his card
        });
    }
    void Cleanup() override {
        TouchManager::Instance().TouchStart.RemoveAllOf(this);
        // The selection is made just for the pause, so the card has to go with it.
        ActorServiceLocator::ActorSelector().Unselect(ActorSelectorType::InPause);
    }
};

}  // namespace

std::unique_ptr<PlayerControllerTrait> PlayerControllerTrait::Make(PlayerControllerTraitType type, const ControlContext& context) {
    switch (type) {
        case PlayerControllerTraitType::Touch:
            return std::make_unique<TouchTrait>(context);
        case PlayerControllerTraitType::Joystick:
            return std::make_unique<JoystickTrait>(context);
        case PlayerControllerTraitType::Drag:
            return std::make_unique<DragTrait>(context);
        case PlayerControllerTraitType::Pause:
            return std::make_unique<PausedTrait>(context);
        case PlayerControllerTraitType::None:
            break;
    }
    // The plain trait stands for no control, so the caller gets an object for None too and not a
    // null pointer.
    return std::make_unique<PlayerControllerTrait>(context);
}

}  // namespace game
