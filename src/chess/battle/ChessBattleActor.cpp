/*
 * Sets a unit up from its race row and level, derives its abilities, and keeps its action gauge,
 * its skill cooltimes and the attack extras of a turn. Init has to come first, since it sets the
 * base abilities and the world to which events are reported. UpdateAbilities then rebuilds the
 * passive, enhanced and final sets from the fixed base set and the effects now on the unit. A
 * cooltime is set by ReserveCooltime, begins to block after ApplyCooltime and runs down in
 * DecreaseCooltimes, with the unit's own turn number deciding what is too fresh to count.
 */
#include "chess/battle/ChessBattleActor.h"

#include <algorithm>

#include "chess/battle/ChessBattleFormula.h"
#include "chess/battle/ChessBattleWorld.h"
#include "data/BalanceManager.h"
#include "engine/base/Math.h"

// A unit's abilities, turns and skills. Its effects have a file of their own.

namespace game {

using engine::exact::ToInt;

void ChessBattleActor::Init(ChessBattleWorld& world, int32_t id, int32_t externalId, int32_t clientId, int32_t order, int32_t race,
                            int32_t level, ChessAttr attr, bool isLeader, bool isAiTeam) {
    _world = &world;
    _id = id;
    _externalId = externalId;
    _clientId = clientId;
    _order = order;
    _race = race;
    _level = level;
    _attr = attr;
    _isLeader = isLeader;
    _isAiTeam = isAiTeam;
    if (const ChessRaceData* row = ChessRows().FindChessRaceData(race)) {
        // The order matters: whichever skill is added first gets index 0, and that one stays
        // usable under Taunt and Silence. Empty slots are skipped, so a later slot can move up to
        // index 0.
        for (const int32_t skill : {row->skill1, row->skill2, row->skill3, row->skill4})
            if (skill > 0) AddSkill(skill);
        if (isLeader && row->leaderSkill != 0) AddSkill(row->leaderSkill);
    }
    // Casting a running number to the type needs the abilities to be numbered from 0 without gaps,
    // with CriticalDmg as the last.
    for (int32_t i = 0; i <= int32_t(ChessAbilityType::CriticalDmg); ++i)
        _baseAbilitySet[ChessAbilityType(i)] = ChessBattleFormula::CalcAbility(ChessAbilityType(i), race, level);
    // No passive or enhancement is counted yet, so final equals base and the unit starts at full
    // health.
    _finalAbilitySet = _baseAbilitySet;
    _hp = _baseAbilitySet.hp;
}

// An unknown skill is ignored altogether, so it gets no index and later counts as blocked.
void ChessBattleActor::AddSkill(int32_t skillType) {
    const ChessSkillData* skill = ChessRows().FindChessSkillData(skillType);
    if (!skill) return;
    _skills.push_back(skillType);
    for (const Ptr<ChessSkillActionData>& row : skill->actionDatas) {
        const bool resets = row->action == ChessSkillAction::ResetCooltime;
        const auto known = std::find_if(_skillCooltimeCtxs.begin(), _skillCooltimeCtxs.end(),
                                        [&](const auto& ctx) { return ctx.type == skillType && ctx.groupId == row->groupId; });
        // A resetting action only marks the group's existing entry, which ResetCooltime then
        // passes over. Without an earlier entry it makes one of its own, marked from the start.
        if (resets && known != _skillCooltimeCtxs.end()) known->blockReset = true;
        else _skillCooltimeCtxs.push_back({.type = skillType, .groupId = row->groupId, .maxCooltime = row->cooltime, .blockReset = resets});
    }
}

// ---- abilities ----

float ChessBattleActor::HpPercent() const { return _finalAbilitySet.hp > 0 ? float(_hp) / float(_finalAbilitySet.hp) * 100 : 0; }

// Passives must come before enhancements, which are shares of base plus passive. With a base
// attack of 1000, a passive of 10 gives 100, IncATK of 20 then gives 220, and the final attack is
// 1320.
void ChessBattleActor::UpdateAbilities() {
    const int32_t oldMax = _finalAbilitySet.hp;
    ApplyPassive();
    ApplyEnhance();
    _finalAbilitySet = _baseAbilitySet + _passiveAbilitySet + _incEnhanceAbilitySet + _decEnhanceAbilitySet;
    const int32_t orgMaxHp = _finalAbilitySet.hp;
    if (MaxHpBreakAmt >= 1) {
        // The broken maximum can't fall below a set percentage of the unbroken one. If that rate
        // were 50, a maximum of 1000 with 700 broken would stop at 500, not 300. The product is
        // taken in 64 bits so that large health can't overflow it.
        const int64_t least = ToInt(float(int64_t(ChessRows().maxHpBreakableRate) * orgMaxHp) / 100);
        _finalAbilitySet.hp = int32_t(std::max(int64_t(orgMaxHp) - MaxHpBreakAmt, least));
    }
    const int32_t newMax = _finalAbilitySet.hp;
    // An unchanged maximum leaves health alone and sends no event. Otherwise 500 of 1000 becomes
    // 750 when the maximum rises to 1500. A dead unit keeps its health as it is, but the event is
    // still sent.
    if (newMax == oldMax) return;
    // Health keeps its share, and nobody dies of it: a death needs somebody who caused it.
    if (newMax >= 1 && _hp >= 1 && oldMax >= 1) _hp = std::max(1, ToInt(float(newMax) * (float(_hp) / float(oldMax))));
    _world->EventSystem.AddMaxHpChangedEvent(_id, _hp, newMax, orgMaxHp);
}

void ChessBattleActor::ApplyPassive() {
    _passiveAbilitySet = {};
    for (const EffectCtx& effect : _effectCtxs) {
        if (effect.type < ChessEffect::MaxHP || effect.type > ChessEffect::CriticalDmg) continue;
        // The effects from MaxHP to CriticalDmg must stand in the same order as the abilities,
        // because the distance from MaxHP is used as the ability's number. An effect inserted
        // between them would shift the rest.
        const auto ability = ChessAbilityType(int32_t(effect.type) - int32_t(ChessEffect::MaxHP));
        _passiveAbilitySet[ability] += ToInt(effect.v1 / 100 * float(_baseAbilitySet.Get(ability)));
    }
}

void ChessBattleActor::ApplyEnhance() {
    _incEnhanceAbilitySet = {};
    _decEnhanceAbilitySet = {};
    for (const EffectCtx& effect : _effectCtxs) {
        // Increases and decreases both take their share of base plus passive, never of each other.
        // At 1000 attack, IncATK 20 and DecATK 20 give +200 and -200 and cancel out, in whatever
        // order they came.
        const auto share = [&](ChessAbilityType ability) {
            return ToInt(effect.v1 / 100 * float(_baseAbilitySet.Get(ability) + _passiveAbilitySet.Get(ability)));
        };
        switch (effect.type) {
            case ChessEffect::IncATK:
                _incEnhanceAbilitySet.attack += share(ChessAbilityType::Attack);
                break;
            case ChessEffect::IncDEF:
                _incEnhanceAbilitySet.defense += share(ChessAbilityType::Defense);
                break;
            case ChessEffect::IncATKSpd:
                _incEnhanceAbilitySet.attackSpeed += share(ChessAbilityType::AttackSpeed);
                break;
            case ChessEffect::DecATK:
                _decEnhanceAbilitySet.attack -= share(ChessAbilityType::Attack);
                break;
            case ChessEffect::DecDEF:
                _decEnhanceAbilitySet.defense -= share(ChessAbilityType::Defense);
                break;
            case ChessEffect::DecATKSpd:
                _decEnhanceAbilitySet.attackSpeed -= share(ChessAbilityType::AttackSpeed);
                break;
            default:
                break;
        }
    }
}

// ---- turns ----

void ChessBattleActor::UpdateActionGauge() { _actionGauge += float(_finalAbilitySet.attackSpeed) / ChessRows().actionGuageFactor; }

void ChessBattleActor::IncActionGauge(int32_t invokerId, int32_t skillType, float amt) {
    _actionGauge += amt;
    _world->EventSystem.AddActionGaugeIncreasedEvent(invokerId, _id, skillType, _actionGauge, amt);
}

void ChessBattleActor::DecActionGauge(int32_t invokerId, int32_t skillType, float amt) {
    // The gauge stops at zero, but the event carries the full amount asked for: taking 50 from 30
    // leaves 0 and reports 50.
    _actionGauge = std::max(0.0f, _actionGauge - amt);
    _world->EventSystem.AddActionGaugeDecreasedEvent(invokerId, _id, skillType, _actionGauge, amt);
}

// ---- cooltimes ----

bool ChessBattleActor::IsCooldown(int32_t skillType, int32_t groupId, ChessSkillTrigger trigger) const {
    // A reserved entry is passed over, so a job isn't stopped by the cooltime it has just set
    // itself.
    return std::any_of(_skillCooltimeCtxs.begin(), _skillCooltimeCtxs.end(), [&](const SkillCooltimeCtx& ctx) {
        // What began to cool in this very turn doesn't stop the rest of the skill.
        return ctx.type == skillType && ctx.groupId == groupId && !ctx.reserved && ctx.cooltime >= 1 &&
               (trigger != ChessSkillTrigger::SelectTarget || ctx.appliedTurn != _turn);
    });
}

void ChessBattleActor::PrepareCooltime() {
    // From here on DecCooltime gathers its changes anew, for reservations still to come.
    for (SkillCooltimeCtx& ctx : _skillCooltimeCtxs) ctx.incCooltimeInTurn = 0;
}

bool ChessBattleActor::ReserveCooltime(int32_t skillType, const ChessSkillActionData& actionData) {
    // An action without a cooltime needs no entry and succeeds. False means that it has one but no
    // entry was found for its skill and group.
    if (actionData.cooltime <= 0) return true;
    for (SkillCooltimeCtx& ctx : _skillCooltimeCtxs) {
        if (ctx.type != skillType || ctx.groupId != actionData.groupId) continue;
        ctx.reserved = true;
        // Reductions made before the skill was used still count: with a maximum of 4 and an
        // earlier DecCooltime of 1, the entry starts at 3.
        ctx.cooltime = std::max(0, ctx.maxCooltime + ctx.incCooltimeInTurn);
        ctx.appliedTurn = _turn;
        return true;
    }
    return false;
}

void ChessBattleActor::ApplyCooltime() {
    // The turns left were already set by ReserveCooltime; dropping the flag lets IsCooldown see
    // them.
    for (SkillCooltimeCtx& ctx : _skillCooltimeCtxs) ctx.reserved = false;
}

void ChessBattleActor::DecreaseCooltimes() {
    for (size_t i = _skillCooltimeCtxs.size(); i-- > 0;) {
        SkillCooltimeCtx& ctx = _skillCooltimeCtxs[i];
        // The turn of the reservation itself isn't counted. A cooltime of 3 reserved in turn 5 is
        // still 3 after that turn's call and becomes 2 in turn 6.
        if (ctx.appliedTurn == _turn || ctx.cooltime < 1) continue;
        --ctx.cooltime;
        _world->EventSystem.AddCooltimeDecreasedEvent(_id, _id, ctx.type, ctx.groupId, ctx.cooltime);
    }
}

void ChessBattleActor::DecCooltime(int32_t invokerId, int32_t skillType, int32_t decVal) {
    for (SkillCooltimeCtx& ctx : _skillCooltimeCtxs) {
        // A skill type below 1 means all skills.
        if (skillType >= 1 && ctx.type != skillType) continue;
        ctx.cooltime = std::max(0, ctx.cooltime - decVal);
        // The full amount is remembered even if the cooltime was already 0, so that a reservation
        // later in the turn starts lower.
        ctx.incCooltimeInTurn -= decVal;
        _world->EventSystem.AddCooltimeDecreasedEvent(invokerId, _id, ctx.type, ctx.groupId, ctx.cooltime);
    }
}

void ChessBattleActor::ResetCooltime(int32_t invokerId, int32_t skillType) {
    for (SkillCooltimeCtx& ctx : _skillCooltimeCtxs) {
        if ((skillType >= 1 && ctx.type != skillType) || ctx.blockReset) continue;
        ctx.cooltime = 0;
        _world->EventSystem.AddCooltimeResetEvent(invokerId, _id, ctx.type, ctx.groupId, 0);
    }
}

void ChessBattleActor::MaximizeCooltime(int32_t invokerId) {
    if (HasEffect(ChessEffect::Immunity)) return;
    // The applied turn stays as it was, so an entry not reserved in this turn may lose its first
    // turn at the next DecreaseCooltimes.
    for (SkillCooltimeCtx& ctx : _skillCooltimeCtxs) ctx.cooltime = ctx.maxCooltime;
    // One event with skill and group 0 covers all entries, unlike the other changes, which report
    // each entry.
    _world->EventSystem.AddCooltimeMaximizedEvent(invokerId, _id, 0, 0, 0);
}

int32_t ChessBattleActor::GetSkillCooltime(int32_t skillType) const {
    // Only group 1 speaks for the skill. Without such an entry the skill counts as ready, whatever
    // its other groups hold.
    for (const SkillCooltimeCtx& ctx : _skillCooltimeCtxs)
        if (ctx.type == skillType && ctx.groupId == 1) return ctx.cooltime;
    return 0;
}

float ChessBattleActor::GetSkillCoefficient(int32_t) const { return 0; }  // nothing raises a single skill yet

int32_t ChessBattleActor::GetSkillIndex(int32_t skillType) const {
    const auto found = std::find(_skills.begin(), _skills.end(), skillType);
    return found == _skills.end() ? -1 : int32_t(found - _skills.begin());
}

bool ChessBattleActor::IsBlockedSkill(int32_t skillType) const {
    const int32_t index = GetSkillIndex(skillType);
    // A skill the unit doesn't have is blocked too. Index 0 is exempt, which leaves a taunted or
    // silenced unit something to use.
    return index < 0 || (index > 0 && (HasEffect(ChessEffect::Taunt) || HasEffect(ChessEffect::Silence)));
}
bool ChessBattleActor::CanUseSkill(int32_t skillType) const { return GetSkillCooltime(skillType) <= 0 && !IsBlockedSkill(skillType); }
bool ChessBattleActor::HasAnySkillToUse() const {
    return std::any_of(_skills.begin(), _skills.end(), [this](int32_t skill) { return CanUseSkill(skill); });
}

// ---- what belongs to the current turn ----

bool ChessBattleActor::HasAtkEnhanceEffect(ChessAtkEnhanceType type) const {
    return std::any_of(_atkEnhanceEffectCtxs.begin(), _atkEnhanceEffectCtxs.end(), [&](const auto& ctx) { return ctx.type == type; });
}
bool ChessBattleActor::HasAtkEnhanceEffect(int32_t dmgType, ChessAtkEnhanceType type) const {
    return (dmgType & ChessDamageType::Normal) && HasAtkEnhanceEffect(type);
}
// The first one added wins if there are several of a type. A 0 may mean none at all, so ask
// HasAtkEnhanceEffect where that matters.
float ChessBattleActor::GetAtkEnhanceEffectValue(ChessAtkEnhanceType type) const {
    for (const AtkEnhanceEffectCtx& ctx : _atkEnhanceEffectCtxs)
        if (ctx.type == type) return ctx.value;
    return 0;
}
bool ChessBattleActor::HasProcessedSkillAction(int32_t skillType, int32_t actionIdx, int32_t targetId) const {
    const ProcessedSkillActionCtx wanted{skillType, actionIdx, targetId};
    return std::find(_processedSkillActionCtxs.begin(), _processedSkillActionCtxs.end(), wanted) != _processedSkillActionCtxs.end();
}

}  // namespace game
