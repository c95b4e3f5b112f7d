#pragma once

#include <vector>

#include "chess/show/ChessAnimatorEventSystem.h"
#include "engine/model/Figure.h"
#include "engine/object/Event.h"

namespace game {

class ChessFxManager;

/// A piece on the board, as it is seen: its figure with what happens to it, and the numbers that stand over it.
///
/// It is what the playback makes of it: the duel itself may be further. A piece without a figure has everything but that.
class ChessActorBody : public Component, private IChessAnimatorEventSystemListener {
    COMPONENT(ChessActorBody, Component)
public:
    struct TargetData {
        Ref<ChessActorBody> body;
        int32_t skillType;
        ChessSkillTrigger trigger;
    };
    struct EffectCtx {
        ChessEffect type;
        int32_t id, keepTime;
    };
    static constexpr int32_t NoExternalId = -1;  // the duel itself has made the piece

    void Init(ChessFxManager& fxManager, int32_t externalId, int32_t clientId, int32_t order, int32_t race, ChessAttr attr);
    /// As if no duel had begun. It stays where it is.
    void Clear();

    int32_t ExternalId() const { return _externalId; }
    int32_t ClientId() const { return _clientId; }
    int32_t Order() const { return _order; }
    void ChangeOrder(int32_t order) { _order = order; }
    int32_t Race() const { return _race; }
    ChessAttr Attr() const { return _attr; }
    float Height() const { return _height; }
    Vec3 CenterPosition() const { return Object().Position() + Vec3{0, _height / 2, 0}; }
    Vec3 HeadPosition() const { return Object().Position() + Vec3{0, _height, 0}; }
    GameObject& Bone(const String& name) const;
    int32_t ImpactSound() const { return _impactSound; }
    void Show(bool shown);  // the figure

    // What stands over it; the player of the duel sets them.
    int32_t BattleActorId = 0;
    float ActionGauge = 0;
    int32_t Hp = 0, Shield = 0, MaxHp = 0, OrgMaxHp = 0;
    float ActionGaugePercent() const { return ActionGauge / 100; }

    // ---- place ----
    void SetInitialPosAndRot(Vec3 position, Quat rotation);
    Vec3 Pos() const { return Object().LocalPosition(); }
    void SetPos(Vec3 position);
    void LookAt(Vec3 targetPos);
    void BackToInitialRot() { _desiredRot = _initialRot; }

    // ---- what it does ----
    void ChangeState(ChessAnimatorState state) { _events.ChangeState(state); }
    float GetActionLength(ChessAnimatorState state) const { return _events.GetActionLength(state); }
    void SetToDieForcefully();
    void Bow();
    void ClearTargets() { _targets.clear(); }
    void AddTarget(ChessActorBody& body, int32_t skillType, ChessSkillTrigger trigger) { _targets.push_back({&body, skillType, trigger}); }
    const std::vector<TargetData>& Targets() const { return _targets; }
    /// Its blow lands: the first one of a skill brings all that the skill does.
    Func<void()> HitEvent;
    void Advance(float dt);

    // ---- what happens to it ----
    void AddEffect(ChessEffect type, int32_t id, int32_t keepTime);
    void ChangeEffect(ChessEffect type, int32_t id, int32_t keepTime);
    void RemoveEffect(ChessEffect type, int32_t id);
    bool HasEffect(ChessEffect type) const;
    bool HasCC() const;
    const std::vector<EffectCtx>& EffectCtxs() const { return _effectCtxs; }
    void AttachCommonGroundFx(const char* fxPath, float height = 0);
    void PlayDamageEffectRim() { _rimElapsed = 0; }
    void PlayShake() { _shakeElapsed = 0; }

protected:
    void OnDestroy() override;

private:
    bool CanChangeState(ChessAnimatorState state) override;
    void OnChangeState(ChessAnimatorState state) override;
    void OnPlayFx(const ChessFxData& fx) override;
    void OnPlaySound(const ChessSoundData& sound) override;
    void OnHit(const ChessHitData& hit) override;
    void OnFakeHit() override;

    void AttachEffectFx(ChessEffect type);
    void DetachEffectFx(ChessEffect type);
    void UpdateShake(float dt);
    void UpdateRim(float dt);

    int32_t _externalId = 0, _clientId = 0, _order = 0, _race = 0, _impactSound = -1;
    ChessAttr _attr = ChessAttr::None;
    float _height = 2;
    ChessFxManager* _fxManager = nullptr;
    Ref<GameObject> _model;
    Ref<Figure> _figure;
    Ref<Animator> _animator;
    ChessAnimatorEventSystem _events;
    ChessAnimatorState _curState = ChessAnimatorState::Invalid;
    Quat _initialRot, _desiredRot;
    std::vector<TargetData> _targets;
    std::vector<EffectCtx> _effectCtxs;
    struct EffectFxCtx {
        ChessEffect type;
        Ref<GameObject> fx;
    };
    std::vector<EffectFxCtx> _effectFxCtxs;
    float _shakeElapsed = 1000, _rimElapsed = 1000;  // long ago
};

}  // namespace game
