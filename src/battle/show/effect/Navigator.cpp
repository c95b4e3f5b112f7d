/*
 * Leads the player's heroes to a goal, or to where the next wave comes from, with a light that
 * moves ahead of them. OnUpdate asks each frame whether leading is allowed, then starts the
 * routine Lead or stops it; Lead finds a path, lights up and glides from corner to corner. When
 * Lead ends by itself it clears _running, so the next permitted update starts it anew, delay
 * included. The mark of the goal outlives single runs of Lead and stays until DestroyInstance.
 */
#include "battle/show/effect/Navigator.h"

#include <algorithm>
#include <cmath>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(Navigator, guideTemplate, dissolveTemplate, followTemplate, goalTemplate, heightOffset, reduceSpeedRange)

namespace {

constexpr const char* Prefab = "Effect/Stage/Navigator";
constexpr float AboveGround = 0.1f;               // of the mark below the light
constexpr float Patience = 2, BeforeTheNext = 8;  // seconds until whoever stands is told how to walk, and until he is told again

PerWorld<Ref<Navigator>> current;

/// Whom the light leads.
IActor* Anchor() {
    const ActorGroup* group = Stage::PlayerGroup();
    return group ? group->Anchor() : nullptr;
}
bool IsDecided() { return Stage::Instance() && Stage::Instance()->Result() != BattleResult::None; }
Vec3 OnGround(Vec3 point, float above) { return {point.x, PathFinder::GetBottomHeight(point) + above, point.z}; }
PoolingEffect* Loop(const AssetRef<const Template>& prefab, Vec3 place) {
    PoolingEffect* effect = EffectLoader::SpawnPoolingEffectByPrefab(prefab.Get());
    if (!effect) return nullptr;
    // Without this the effect's own check would despawn it once its particles are spent. A loop
    // stays until someone ends it, as DestroyInstance and RemoveEffects do.
    effect->SetLoop(true);
    effect->Object().SetPosition(place);
    return effect;
}

}  // namespace

void Navigator::Preload() { EffectLoader::Preload(Prefab, 1); }
void Navigator::Create(float delay, std::optional<Vec3> goal) {
    if (current) return;
    GameObject* object = EffectLoader::SpawnNormalEffectByPath(Prefab);
    current = object ? object->Get<Navigator>() : nullptr;
    if (!current) return;
    current->_delay = delay;
    current->_goal = goal;
    if (goal) current->_goalMark = Loop(current->goalTemplate, OnGround(*goal, AboveGround));
}
void Navigator::DestroyInstance() {
    const Ref<Navigator> last = current;
    current = nullptr;
    if (!last) return;
    last->Stop();
    if (last->_goalMark) last->_goalMark->Despawn();
    last->_goalMark = nullptr;
    EffectLoader::Despawn(&last->Object());
}

bool Navigator::MayLead() {
    const CameraController* camera = CameraController::Instance();
    return camera && camera->StartCameraState() == StartCameraStateType::Done &&
           !ActorManager::Instance().HasEnemyByTeamFlag(TeamFlagType::Red, false) && !CutsceneEventManager::IsPlaying() &&
           Stage::CurrentMode().AutoBattleMode() != AutoBattleModeType::FullAuto;
}

void Navigator::OnUpdate() {
    if (!MayLead()) return Stop();
    if (_running) return;
    _running = true;
    _run = GetWorld().Start(*this, Lead());
}
void Navigator::Stop() {
    // OnUpdate calls this in every frame that forbids leading, so only the first call after a
    // start does anything. The routine is stopped first, so it can't go on after its effects are
    // gone.
    if (!std::exchange(_running, false)) return;
    _run.Stop();
    RemoveEffects();
}

bool Navigator::Repath(Vec3 from, std::vector<Vec3>& path, bool& isWhole) const {
    constexpr float Around = 10;
    path.clear();
    const Stage* stage = Stage::Instance();
    isWhole = true;
    // Way points of the layout come first, but only where no goal was set. Such a path counts as
    // whole, so Lead doesn't ask for a continuation.
    if (!_goal && stage && stage->Layout() && stage->Layout()->FindWayPointPath(from, path)) return !path.empty();
    const std::optional<Vec3> goal = _goal ? _goal : stage ? stage->NextWavePosition(from) : std::nullopt;
    NavPath found;
    if (!goal || !PathFinder::FindPathNonAlloc(from, PathFinder::SamplePosition(*goal, Around), found)) return false;
    path = std::move(found.corners);
    isWhole = found.status == NavPathStatus::Complete;
    return !path.empty();
}

Routine Navigator::Lead() {
    co_await Seconds(_delay);
    std::vector<Vec3> path;
    bool isWhole = false;
    constexpr float Arrived = 1;
    const IActor* anchor = Anchor();
    // path.back() exists, since Repath returns true only for a path with corners. An anchor within
    // 1 of its end gets no light, and the search is repeated after another delay.
    if (anchor && Repath(anchor->Position(), path, isWhole) && MathHelper::Distance2D(anchor->Position(), path.back()) > Arrived) {
        Show(anchor->Position());
        co_await NextFrame();
        for (bool goesOn = bool(_effect); goesOn;) {
            // Glide is false at a reached corner, and the next one is taken. If the heroes are
            // lost or an enemy is there, the remaining corners fail too, so the path runs out
            // within the same frame.
            for (const Vec3 corner : path)
                while (_effect && !HasLostThem() && Glide(corner)) co_await NextFrame();
            // Only a path that was cut short is continued, from where the light now is. The wait
            // for the next frame keeps a path that ends right there from spinning within one
            // frame.
            goesOn = !isWhole && _effect && !HasLostThem() && !IsDecided() && Repath(_effect->Object().Position(), path, isWhole);
            if (goesOn) co_await NextFrame();
        }
    }
    RemoveEffects();
    _running = false;
}

void Navigator::Show(Vec3 from) {
    if (!_goal && !_start) {
        _start = from;
        // The first light reminds after 2 seconds of standing; later ones start at 2 - 8 = -6 and
        // so take 8.
        _waited = std::exchange(_hasLed, true) ? Patience - BeforeTheNext : 0;  // who has walked before may be looking around
    }
    _effect = Loop(guideTemplate, OnGround(from, heightOffset));
    _followEffect = Loop(followTemplate, OnGround(from, AboveGround));
}

// Needs a light: _effect is used unchecked here and in Glide, so Lead tests it first. With the
// range 3 to 6, they are lost beyond 7.
bool Navigator::HasLostThem() const {
    constexpr float Astray = 1;  // it never gets as far ahead by itself
    const IActor* anchor = Anchor();
    return anchor && MathHelper::Distance2D(anchor->Position(), _effect->Object().Position()) > reduceSpeedRange.y + Astray;
}

bool Navigator::Glide(Vec3 corner) {
    constexpr float Reached = 0.01f, Faster = 1.5f, Bob = 0.1f;
    const IActor* anchor = Anchor();
    GameObject& light = _effect->Object();
    const Vec3 at = light.Position();
    const float remaining = MathHelper::Distance2D(at, corner);
    if (!anchor || remaining < Reached || ActorManager::Instance().HasEnemy(*anchor) || IsDecided()) return false;

    const WorldClock& clock = GetWorld().Clock();
    const float ahead = MathHelper::Distance2D(anchor->Position(), at);
    // 0 up to the near end of the range, 1 from the far end on. With 3 and 6, a lead of 4.5 gives
    // half speed; at 6 the step is 0, yet Glide stays true and the light waits.
    const float slower = Clamp01((ahead - reduceSpeedRange.x) / (reduceSpeedRange.y - reduceSpeedRange.x));
    const float step = std::min((anchor->MoveSpeed() + Faster) * clock.delta * (1 - slower), remaining);
    // remaining is at least Reached here, so this never divides by zero, and since step doesn't
    // exceed it the light can't overshoot the corner.
    const Vec3 way{corner.x - at.x, 0, corner.z - at.z}, next = at + way * (step / remaining);
    const float bob = Bob * clock.scale * float(std::sin(clock.unscaledTime));
    RemindToWalk(anchor->Position());
    light.SetPosition(OnGround(next, heightOffset + bob));
    light.SetRotation(LookRotation(way));
    if (_followEffect) _followEffect->Object().SetPosition(OnGround(next, AboveGround));
    return true;
}

void Navigator::RemindToWalk(Vec3 anchor) {
    constexpr float AStep = 1;
    if (!_start) return;
    // More than one step away from the start ends the reminders, until Show sets a new start.
    if (MathHelper::Distance2D(anchor, *_start) > AStep) {
        _start.reset();
        return RemoveHand();
    }
    const float passed = GetWorld().Clock().delta;
    if (_hand) _hand->SetActive(passed > 0);  // not over a paused battle
    if (_hand) ShowDrag(anchor);
    if ((_waited += passed) < Patience) return;
    const PlayerControllerType leads = GameOptionManager::Instance().PlayerControllerType();
    if (HudRoot* hud = HudRoot::Instance(); hud && !_hand && leads != PlayerControllerType::Joystick) {
        _hand = UILoader::Instantiate("Ui/Prefab/DragHint");
        if (_hand) _hand->SetParent(&hud->Object(), true);
    }
    UIAlert::Tell(GameOptionManager::Instance().KeyForLeading("ui.battle.walk"));
    _waited = Patience - BeforeTheNext;
}

void Navigator::ShowDrag(Vec3 anchor) {
    constexpr double Stroke = 1.2, Rest = 0.4;  // seconds
    const HudRoot* hud = HudRoot::Instance();
    if (!hud || !_effect) return;
    // Runs from 0 to 1.6 / 1.2 = 1.33 and is capped at 1 below, so the hand rests at the light for
    // the last 0.4 seconds. The easing starts and ends slowly: 0.3 seconds in, a share of 0.25
    // becomes 0.16.
    const double passed = std::fmod(GetWorld().Clock().unscaledTime, Stroke + Rest) / Stroke;
    const bool isTap = GameOptionManager::Instance().PlayerControllerType() == PlayerControllerType::Touch;
    const float share = isTap ? 1 : Clamp01(float(passed));
    // The light may be outside the picture, or under buttons: no finger gets there.
    constexpr float Wide = 72 / UnitsPerWorld, High = 96 / UnitsPerWorld;
    const Vec3 light = hud->Sight().Place(_effect->Object().Position());
    const Vec3 end = light + hud->WayOut({light.x - Wide / 2, light.y, Wide, High});
    _hand->SetPosition(Lerp(hud->Sight().Place(anchor), end, share * share * (3 - 2 * share)));
}

void Navigator::RemoveHand() {
    if (_hand) _hand->Destroy();
    _hand = nullptr;
}

void Navigator::RemoveEffects() {
    if (_effect) {
        // Placed where the light is, so it must come before the despawn. It isn't looped and ends
        // by itself.
        if (PoolingEffect* end = EffectLoader::SpawnPoolingEffectByPrefab(dissolveTemplate.Get()))
            end->Object().SetPosition(_effect->Object().Position());
        _effect->Despawn();
    }
    if (_followEffect) _followEffect->Despawn();
    _effect = _followEffect = nullptr;
    RemoveHand();
}

}  // namespace game
