/*
 * Turns the state of one piece into what is seen and heard: pose, turning, shake, glow and lasting
 * effects. Advance drives it by stepping the event system, which calls back into OnChangeState,
 * OnHit and the other listener methods, and then the animator by the same time. ChangeState merely
 * queues a request, so a new pose appears with the next Advance. Effects are kept in two lists,
 * one entry per effect in _effectCtxs and one visible object per type in _effectFxCtxs. Init comes
 * before anything else, since it sets the listener that the event system calls.
 */
#include "chess/show/ChessActorBody.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "chess/show/ChessBattleScene.h"
#include "chess/show/ChessCameraController.h"
#include "chess/show/ChessFx.h"
#include "core/VantorHelper.h"
#include "data/BalanceManager.h"
#include "data/ChessSkillDataExtensions.h"
#include "engine/object/Members.h"
#include "sound/SoundManager.h"

namespace game {

MEMBERS(ChessActorBody)

using enum ChessAnimatorState;
namespace Config = ChessBattlePlayerConfig;

namespace {

constexpr float FadeSeconds = 0.1f, TurnSpeed = 520, HatHeight = 0.5f;  // figures are measured without what they wear

// Invalid falls to the default too, so a name for the animator comes back for whatever state is
// given.
const char* NameOf(ChessAnimatorState state) {
    switch (state) {
        case Skill1:
            return "skill1";
        case Skill2:
            return "skill2";
        case Skill3:
            return "skill3";
        case Damage1:
            return "damage1";
        case Die1:
            return "die1";
        case Run1:
            return "run1";
        default:
            return "stay1";
    }
}

/// What has got hold of somebody is seen at him as long as it lasts.
struct LastingFx {
    ChessEffect type;
    const char* path;
    bool isOverHead;
};
// A type without a row here is still recorded by AddEffect, but nothing is shown for it.
constexpr LastingFx LastingFxs[] = {{ChessEffect::Taunt, "Effect/State/Effect_State_Taunt_01", true},
                                    {ChessEffect::Stun, "Effect/State/Effect_State_Down_02", true},
                                    {ChessEffect::Freeze, "Effect/Skill/Scarlet/Effect_Scarlet_SnowballFrozen_01", false},
                                    {ChessEffect::Sleep, "Effect/Chess/Common/Effect_Chess_common_Sleep_01", true}};

}  // namespace

// A race without a row, or a model that can't be spawned, leaves _model, _figure and _animator
// empty; the other methods check for that. Without ModelData the height stays 2 and the impact
// sound -1.
void ChessActorBody::Init(ChessFxManager& fxManager, int32_t externalId, int32_t clientId, int32_t order, int32_t race, ChessAttr attr) {
    _fxManager = &fxManager;
    _externalId = externalId;
    _clientId = clientId;
    _order = order;
    _race = race;
    _attr = attr;
    const ChessRaceData* data = ChessRows().FindChessRaceData(race);
    GameObject* model = data ? ModelLoader::SpawnByModelName(data->modelName) : nullptr;
    if (model) {
        model->SetParent(&Object(), true);
        VantorHelper::SetLayer(*model, LayerActor);
        _model = model;
        _figure = model->Get<Figure>();
        _animator = &_figure->GetAnimator();
        _animator->SetEnabled(false);  // it stands still with the duel, and in ice
        if (const ModelData* known = model->Get<ModelData>()) {
            _height = known->height + HatHeight;
            _impactSound = known->impactSound;
        }
    }
    _events.Init(data ? ChessAnimatorEventSystem::GetTable(data->modelName) : nullptr, *this);
}

// The changes made to the model are undone before it goes back to its loader: the animator was
// switched off in Init, and a shake may have left some sway.
void ChessActorBody::OnDestroy() {
    for (const EffectFxCtx& ctx : _effectFxCtxs)
        if (ctx.fx) EffectLoader::Despawn(ctx.fx.Get());
    if (_animator) _animator->SetEnabled(true);
    if (_figure) _figure->sway = {};
    if (_model) ModelLoader::Despawn(_model.Get());
}

void ChessActorBody::Clear() {
    _curState = Invalid;
    BattleActorId = 0;
    ActionGauge = 0;
    Hp = Shield = MaxHp = OrgMaxHp = 0;
    _effectCtxs.clear();
    // Despawned directly and not through DetachEffectFx, so that clearing a frozen piece doesn't
    // play the breaking of the ice.
    for (const EffectFxCtx& ctx : _effectFxCtxs)
        if (ctx.fx) EffectLoader::Despawn(ctx.fx.Get());
    _effectFxCtxs.clear();
    _targets.clear();
    HitEvent = nullptr;
    _events.Clear();
    if (_animator) {
        _animator->Play("stay1");
        // A step of no time puts the pose on at once; with the animator disabled it would
        // otherwise wait for the next Advance.
        _animator->Step(0);
    }
}

void ChessActorBody::Show(bool shown) {
    if (_model) _model->SetActive(shown);
}
// The first child whose name contains the given text is taken. If there is none the piece's own
// object stands in, so the caller needs no null check.
GameObject& ChessActorBody::Bone(const String& name) const {
    GameObject* bone = _model ? VantorHelper::FindChildRecursiveContainsString(*_model, name.View()) : nullptr;
    return bone ? *bone : Object();
}

// ---- place ----

void ChessActorBody::SetPos(Vec3 position) {
    // A running shake is ended and its sway taken away, or the figure would stand beside its new
    // place.
    _shakeElapsed = Config::actorShakeDuration;
    if (_figure) _figure->sway = {};
    Object().SetLocalPosition(position);
}
void ChessActorBody::SetInitialPosAndRot(Vec3 position, Quat rotation) {
    _initialRot = _desiredRot = rotation;
    SetPos(position);
    Object().SetRotation(rotation);
}
void ChessActorBody::LookAt(Vec3 targetPos) {
    const Vec3 way = targetPos - Pos();
    // A target nearer than 0.5 is ignored, which also keeps a zero vector out of Normalized. Only
    // the wish is stored here; Advance does the turning.
    if (Length(way) >= 0.5f) _desiredRot = LookRotation(Normalized(way));
}

// ---- animation ----

bool ChessActorBody::CanChangeState(ChessAnimatorState state) { return state == Stay1 || _curState != Die1; }

// Called by the event system once CanChangeState has agreed. A dead piece gets here with Stay1
// alone.
void ChessActorBody::OnChangeState(ChessAnimatorState state) {
    const ChessAnimatorState before = std::exchange(_curState, state);
    if (!_animator) return;
    // Rising from death and a second blow during the first are cut to directly, without a blend.
    // Other changes fade over FadeSeconds.
    const bool isAtOnce = (state == Stay1 && before == Die1) || (state == Damage1 && before == Damage1);
    if (isAtOnce) _animator->Play(NameOf(state));
    else _animator->CrossFade(NameOf(state), FadeSeconds);
}

// Die1 takes the place of whatever was queued, such as the Stay1 that Clear leaves. As _curState
// is already Die1, CanChangeState refuses the request at the next Advance, and the fall isn't
// played again.
void ChessActorBody::SetToDieForcefully() {
    _events.ChangeState(Die1);
    _curState = Die1;
    if (!_animator) return;
    _animator->Play("die1", 1);
    _animator->Step(0);
}

// Goes past the state machine, so _curState stays as it was. A looping Stay1 doesn't call
// OnChangeState again, hence the bow isn't cut off by it.
void ChessActorBody::Bow() {
    if (_animator) _animator->CrossFade("victory1", FadeSeconds);
}

void ChessActorBody::OnPlayFx(const ChessFxData& fx) { _fxManager->Emit(fx, *this); }
void ChessActorBody::OnPlaySound(const ChessSoundData& sound) {
    if (!sound.clipPath.empty()) SoundManager::Instance().Play3D(sound.clipPath, CenterPosition());
}
void ChessActorBody::OnHit(const ChessHitData& hit) {
    ChessCameraController* camera = ChessCameraController::Instance();
    if (hit.shakeCamera && camera) camera->PlayShake();
    // A copy is called, so the handler may replace or clear HitEvent while it runs.
    if (const auto landed = HitEvent) landed();
}
// The targets flinch, but HitEvent isn't called. Their Damage1 is queued like any other state, and
// a dead target refuses it.
void ChessActorBody::OnFakeHit() {
    for (const TargetData& target : _targets)
        if (target.body) target.body->ChangeState(Damage1);
}

void ChessActorBody::Advance(float dt) {
    // Ice stops the animation and its events, while shake, glow and turning go on with the full
    // time.
    const float own = HasEffect(ChessEffect::Freeze) ? 0 : dt;
    _events.Advance(own);
    if (_animator && _model->IsActive()) _animator->Step(own);
    UpdateShake(dt);
    UpdateRim(dt);
    const Quat now = Object().LocalRotation();
    // A quaternion and its negative are the same rotation, hence the absolute value. Rounding can
    // lift the product above 1, where acos gives no number, hence the limit.
    const float cosine =
        std::min(1.0f, std::abs(now.x * _desiredRot.x + now.y * _desiredRot.y + now.z * _desiredRot.z + now.w * _desiredRot.w));
    const float degrees = 2 * std::acos(cosine) * 180 / Pi;
    // TurnSpeed is in degrees per second. With 90 degrees to go and dt 0.1 the step is 52 degrees,
    // a share of about 0.58; with dt 0.2 it would be 104, so the share is held at 1 and the turn
    // ends exactly. The lower bound also prevents a division by zero.
    if (degrees > 0.01f) Object().SetLocalRotation(Slerp(now, _desiredRot, std::min(1.0f, TurnSpeed * dt / degrees)));
}

void ChessActorBody::UpdateShake(float dt) {
    if (_shakeElapsed >= Config::actorShakeDuration || !_figure) return;
    _shakeElapsed += dt;
    const float share = std::min(1.0f, _shakeElapsed / Config::actorShakeDuration), left = 1 - share;
    // The cube makes the swing die away quickly: halfway through, an eighth is left. At share 1 it
    // is zero, so the last step leaves no sway behind. A taller figure swings more slowly.
    const float swing = std::sin(share * Config::actorShakeFrequency * 2 * Pi / _height) * left * left * left;
    _figure->sway = Rotate(Object().Rotation(), {0, 0, -1}) * (swing * Config::actorShakeIntensity);
}

void ChessActorBody::UpdateRim(float dt) {
    constexpr float Whole = Config::effectRimDelay + Config::effectRimFadeDuration;
    if (_rimElapsed >= Whole || !_figure) return;
    _rimElapsed += dt;
    // During the delay the quotient is above 1 and is held at 1, so the glow stays full; then it
    // falls evenly to 0 over the fade.
    const float left = Clamp01((Whole - _rimElapsed) / Config::effectRimFadeDuration);
    _figure->look.rim = {1, 0.92f, 0.8f, left};
    _figure->look.flash = {1, 0.96f, 0.9f, 0.45f * left};
}

// ---- effects ----

void ChessActorBody::AddEffect(ChessEffect type, int32_t id, int32_t keepTime) {
    _effectCtxs.push_back({type, id, keepTime});
    // Two stuns with different ids make two entries but one mark over the head.
    if (std::ranges::none_of(_effectFxCtxs, [type](const EffectFxCtx& ctx) { return ctx.type == type; })) AttachEffectFx(type);
}
void ChessActorBody::ChangeEffect(ChessEffect type, int32_t id, int32_t keepTime) {
    for (EffectCtx& ctx : _effectCtxs)
        if (ctx.type == type && ctx.id == id) {
            ctx.keepTime = keepTime;
            return;
        }
}
// The mark goes with the last effect of its type: with stuns 5 and 8, removing 5 leaves it and
// removing 8 takes it away.
void ChessActorBody::RemoveEffect(ChessEffect type, int32_t id) {
    const auto found = std::ranges::find_if(_effectCtxs, [&](const EffectCtx& ctx) { return ctx.type == type && ctx.id == id; });
    if (found != _effectCtxs.end()) _effectCtxs.erase(found);
    if (!HasEffect(type)) DetachEffectFx(type);
}
bool ChessActorBody::HasEffect(ChessEffect type) const {
    return std::ranges::any_of(_effectCtxs, [type](const EffectCtx& ctx) { return ctx.type == type; });
}
bool ChessActorBody::HasCC() const {
    return std::ranges::any_of(_effectCtxs, [](const EffectCtx& ctx) { return ChessEffectExtentions::IsCC(ctx.type); });
}

void ChessActorBody::AttachEffectFx(ChessEffect type) {
    const auto lasting = std::ranges::find(LastingFxs, type, &LastingFx::type);
    GameObject* fx = lasting == std::end(LastingFxs) ? nullptr : EffectLoader::SpawnNormalEffectByPath(lasting->path);
    if (!fx) return;
    fx->SetParent(&Object(), true);
    fx->SetLocalPosition({0, lasting->isOverHead ? _height : 0, 0});
    fx->SetLocalRotation({});
    // An effect around the body grows with the figure: height 2 gives scale 0.8, height 2.5 gives
    // 1.
    fx->SetLocalScale(lasting->isOverHead ? 1 : _height / 2.5f);
    _effectFxCtxs.push_back({type, fx});
}
void ChessActorBody::DetachEffectFx(ChessEffect type) {
    const auto found = std::ranges::find(_effectFxCtxs, type, &EffectFxCtx::type);
    if (found == _effectFxCtxs.end()) return;
    if (found->fx) EffectLoader::Despawn(found->fx.Get());
    _effectFxCtxs.erase(found);
    // The ice breaks only if it was being shown; without an entry the method has already returned.
    if (type == ChessEffect::Freeze) AttachCommonGroundFx("Effect/Skill/Scarlet/Effect_Scarlet_SnowballFrozenF_01");
}
void ChessActorBody::AttachCommonGroundFx(const char* fxPath, float height) {
    PoolingEffect* fx = EffectLoader::SpawnPoolingEffectByPath(fxPath);
    if (!fx) return;
    fx->Follow(&Object(), {0, height, 0});
    fx->ForceUpdate();
}

}  // namespace game
