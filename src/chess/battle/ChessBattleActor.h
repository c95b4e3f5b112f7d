#pragma once

#include <initializer_list>
#include <vector>

#include "chess/battle/ChessBattleEvent.h"

namespace game {

class ChessBattleWorld;

/// What an attack of the current turn has besides. Numbered as the skill actions that give it.
enum class ChessAtkEnhanceType : int32_t {
    None,
    BreakMaxHp,
    IgnoreDmgReduction,
    IgnoreDeathResist,
    AttrAdvantage,
    Vampiric,
    Critical,
    Silent,
    BlockCounterAttack,
    DecDmgByEnemyGoodEffect
};

/// A unit of a duel: abilities, gauge, skills with their cooltimes, health, and the effects on it. It is never removed; the dead may
/// return.
class ChessBattleActor {
public:
    /// A cooltime for each action of each skill. Only the first of a group is ever used.
    struct SkillCooltimeCtx {
        int32_t type = 0, groupId = 0;
        int32_t cooltime = 0;     // turns left
        int32_t appliedTurn = 0;  // the unit's turn in which it was last reserved
        int32_t maxCooltime = 0;
        bool reserved = false;    // by the job that is running
        bool blockReset = false;  // its skill resets others, never itself
        int32_t incCooltimeInTurn = 0;
    };

    struct EffectParam {
        int32_t skillType = 0;
        float v1 = 0, v2 = 0, v3 = 0;
        int32_t keepTime = 0, turn = 0, jobId = 0;
        int32_t invokerId = 0;  // who applied it
        int32_t causerId = 0;   // who set off the skill that did; it ends by this one's turns
        ChessSkillTrigger trigger = ChessSkillTrigger::None;
    };
    struct EffectCtx {
        int32_t id = 0, jobId = 0;
        ChessEffect type = ChessEffect::None;
        int32_t turn = 0, invokerId = 0, causerId = 0;
        int32_t keepTime = 0;  // turns left; Endless ends only by being removed
        float v1 = 0, v2 = 0, v3 = 0;
        int32_t skillType = 0;

        bool CheckIfSameEffect(const EffectCtx& other) const;
    };
    static constexpr int32_t Endless = -1;

    void Init(ChessBattleWorld& world, int32_t id, int32_t externalId, int32_t clientId, int32_t order, int32_t race, int32_t level,
              ChessAttr attr, bool isLeader, bool isAiTeam);
    void AddSkill(int32_t skillType);

    int32_t Id() const { return _id; }
    int32_t ExternalId() const { return _externalId; }  // in the messages of the duel's server
    int32_t ClientId() const { return _clientId; }
    int32_t Order() const { return _order; }
    int32_t Race() const { return _race; }
    int32_t Level() const { return _level; }
    ChessAttr Attr() const { return _attr; }
    bool IsLeader() const { return _isLeader; }
    bool IsAiTeam() const { return _isAiTeam; }

    // ---- abilities and health ----
    void UpdateAbilities();
    const ChessBattleAbilitySet& BaseAbilitySet() const { return _baseAbilitySet; }
    const ChessBattleAbilitySet& PassiveAbilitySet() const { return _passiveAbilitySet; }
    const ChessBattleAbilitySet& DecEnhanceAbilitySet() const { return _decEnhanceAbilitySet; }
    const ChessBattleAbilitySet& FinalAbilitySet() const { return _finalAbilitySet; }  // its hp is the maximum
    int32_t Hp() const { return _hp; }
    void SetHp(int32_t hp) { _hp = hp; }
    float HpPercent() const;
    bool IsDead() const { return _hp < 1; }
    int32_t MaxHpBreakAmt = 0;  // lost for good

    // ---- turns ----
    float ActionGauge() const { return _actionGauge; }
    void UpdateActionGauge();
    void ResetActionGauge() { _actionGauge = 0; }
    void IncActionGauge(int32_t invokerId, int32_t skillType, float amt);
    void DecActionGauge(int32_t invokerId, int32_t skillType, float amt);
    int32_t Turn() const { return _turn; }
    void IncreaseTurn() { ++_turn; }

    // ---- skills ----
    const std::vector<int32_t>& Skills() const { return _skills; }
    int32_t DefaultSkill() const { return _skills.empty() ? 0 : _skills[0]; }
    const std::vector<SkillCooltimeCtx>& SkillCooltimeCtxs() const { return _skillCooltimeCtxs; }
    bool IsCooldown(int32_t skillType, int32_t groupId, ChessSkillTrigger trigger) const;
    void PrepareCooltime();
    bool ReserveCooltime(int32_t skillType, const ChessSkillActionData& actionData);
    void ApplyCooltime();
    void DecreaseCooltimes();
    void DecCooltime(int32_t invokerId, int32_t skillType, int32_t decVal);
    void ResetCooltime(int32_t invokerId, int32_t skillType);
    void MaximizeCooltime(int32_t invokerId);
    int32_t GetSkillCooltime(int32_t skillType) const;  // as players see it
    float GetSkillCoefficient(int32_t skillType) const;
    int32_t GetSkillIndex(int32_t skillType) const;
    bool CanUseSkill(int32_t skillType) const;
    bool IsBlockedSkill(int32_t skillType) const;
    bool HasAnySkillToUse() const;

    void ClearSelectTargets() { _targetIds.clear(); }
    void AddSelectTarget(int32_t targetId) { _targetIds.push_back(targetId); }
    const std::vector<int32_t>& GetSelectTargetIds() const { return _targetIds; }
    /// No skill gives stacks yet.
    int32_t GetStackCount(ChessStack) const { return 0; }

    void ClearAtkEnhanceEffects() { _atkEnhanceEffectCtxs.clear(); }
    void AddAtkEnhanceEffect(ChessAtkEnhanceType type, float value) { _atkEnhanceEffectCtxs.push_back({type, value}); }
    bool HasAtkEnhanceEffect(ChessAtkEnhanceType type) const;
    /// For a damage of that kind: only ordinary ones profit.
    bool HasAtkEnhanceEffect(int32_t dmgType, ChessAtkEnhanceType type) const;
    float GetAtkEnhanceEffectValue(ChessAtkEnhanceType type) const;
    bool CanReflectByAtkEnhanceEffect(int32_t dmgType) const {
        return !HasAtkEnhanceEffect(dmgType, ChessAtkEnhanceType::IgnoreDmgReduction);
    }

    void ClearProcessedSkillActions() { _processedSkillActionCtxs.clear(); }
    void AddProcessedSkillAction(int32_t skillType, int32_t actionIdx, int32_t targetId) {
        _processedSkillActionCtxs.push_back({skillType, actionIdx, targetId});
    }
    bool HasProcessedSkillAction(int32_t skillType, int32_t actionIdx, int32_t targetId) const;

    // ---- effects: at most one of a kind ----
    const std::vector<EffectCtx>& EffectCtxs() const { return _effectCtxs; }
    bool HasEffect(ChessEffect type) const;  // also AnyGood and AnyBad
    bool HasCC() const;
    int32_t GetEffectInvokerId(ChessEffect type) const;
    int32_t GetGoodEffectCount() const;
    int32_t GetBadEffectCount() const;
    // Without the one that the job `excludeJobId` has put on, unless that is 0.
    int32_t GetEffectKeepTime(ChessEffect type, int32_t excludeJobId) const;
    int32_t GetEffectAmount(ChessEffect type, int32_t excludeJobId) const;
    int32_t GetEffectAmount2(ChessEffect type, int32_t excludeJobId) const;
    int32_t GetShieldAmount() const;
    bool CheckTargetEffect(const ChessSkillActionData& actionData) const;
    /// What a brand adds to every damage.
    float BrandFactor() const;

    bool AddEffect(ChessEffect type, const EffectParam& param);
    bool RemoveEffect(ChessEffect type);
    bool RemoveEffectById(int32_t id);
    int32_t RemoveEffectByInvoker(int32_t invokerId, std::initializer_list<ChessEffect> types);
    bool RemoveEffectIfJobIdIsDifferent(ChessEffect type, int32_t jobId);
    /// All of them when `removeCount` is below 1, otherwise so many by chance.
    int32_t RemoveGoodEffect(int32_t removeCount, std::vector<EffectCtx>* removedEffects);
    int32_t RemoveBadEffect(int32_t removeCount);
    int32_t RemoveSuperEffect(int32_t removeCount);
    int32_t RemoveAllEffectsWithoutBuff();
    int32_t RemoveAllCCEffect();
    int32_t RemoveRecovery();
    int32_t RemoveAllEnhnaceEffect();
    void IncGoodEffectKeepTime(int32_t n);
    void DecGoodEffectKeepTime(int32_t n);
    void IncBadEffectKeepTime(int32_t n);
    int32_t DecreaseEffectKeepTimeAfterDamaged(int32_t dmgType, ChessEffect excludeEffect);
    void RemoveShield(int32_t amt);
    void PreProcessEffects();
    void PostProcessEffects();

private:
    struct AtkEnhanceEffectCtx {
        ChessAtkEnhanceType type;
        float value;
    };
    struct ProcessedSkillActionCtx {
        int32_t skillType, actionIdx, targetId;
        friend bool operator==(const ProcessedSkillActionCtx&, const ProcessedSkillActionCtx&) = default;
    };

    void ApplyPassive();
    void ApplyEnhance();
    const EffectCtx* FindEffect(ChessEffect type, int32_t excludeJobId = 0) const;
    void ProcessEffect_Recovery(const EffectCtx& effect);
    void ProcessEffect_ContinuousDamage(const EffectCtx& effect);
    bool ProcessEffect_Bomb(const EffectCtx& effect);
    void ExplodeBomb(const EffectCtx& effect);
    void CheckAndAddBombStun(const EffectCtx& bomb);
    void RemoveAt(size_t index);
    void RemoveAt(size_t index, int32_t reportedInvokerId);
    void ReportChanged(const EffectCtx& effect);
    template <class Is>
    int32_t RemoveAllOf(Is is, std::vector<EffectCtx>* removed = nullptr);
    template <class Is>
    int32_t RemoveSome(int32_t removeCount, Is is, std::vector<EffectCtx>* removed = nullptr);

    ChessBattleWorld* _world = nullptr;
    int32_t _id = 0, _externalId = 0, _clientId = 0, _order = 0, _race = 0, _level = 0;
    ChessAttr _attr = ChessAttr::None;
    bool _isLeader = false, _isAiTeam = false;
    ChessBattleAbilitySet _baseAbilitySet, _passiveAbilitySet, _incEnhanceAbilitySet, _decEnhanceAbilitySet, _finalAbilitySet;
    std::vector<int32_t> _skills;  // the first is the one that never cools down
    std::vector<SkillCooltimeCtx> _skillCooltimeCtxs;
    std::vector<int32_t> _targetIds;
    std::vector<EffectCtx> _effectCtxs;  // in the order in which they came
    std::vector<AtkEnhanceEffectCtx> _atkEnhanceEffectCtxs;
    std::vector<ProcessedSkillActionCtx> _processedSkillActionCtxs;
    float _actionGauge = 0;
    int32_t _turn = 0, _hp = 0;
};

}  // namespace game
