/*
 * Holds the plain values that the duel's systems hand to each other and the log they write. Damage
 * and heal kinds tell the systems how to treat an amount, and ability sets add up field by field.
 * A change in the duel is one flat event record, and the iterator walks over a range of such
 * records without owning them.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "data/ChessSkillDataExtensions.h"

namespace game {

// Normal actions wait for cooltimes and start them; ChessBattleSkillJobSystem skips both for a
// CounterAttack.
enum class ChessActionType : int32_t { Normal, CounterAttack };
// Vampiric and Steal are shares of damage dealt, sent by ProcessVampiricAndStealHp.
enum class ChessHealType : int32_t { Normal, Vampiric, Continuous, Steal };

/// What a damage is: any of these at once.
struct ChessDamageType {
    // Each value is a bit of its own, so kinds are joined with | and asked for with &. A critical
    // normal hit is 1 + 1024 = 1025.
    enum : int32_t {
        Normal = 1,
        Bomb = 2,
        Continuous = 4,
        Counter = 8,
        Reflect = 16,
        Critical = 1024,
        StealHp = 2048,
        Guard = 0x2000000,  // taken in another's place
        StrongAttrDamage = 0x10000000,
        WeakAttrDamage = 0x20000000,
    };
};

struct ChessBattleAbilitySet {
    int32_t hp = 0, attack = 0, defense = 0, attackSpeed = 0, effectHit = 0, effectRes = 0, criticalHit = 0, criticalRes = 0,
            criticalDmg = 0;

    /// 0 for whatever is no ability.
    int32_t Get(ChessAbilityType type) const { return IsAbility(type) ? this->*Member(type) : 0; }
    // Unlike Get, this doesn't check the range: the type must be one of the nine abilities.
    int32_t& operator[](ChessAbilityType type) { return this->*Member(type); }

    friend bool operator==(const ChessBattleAbilitySet&, const ChessBattleAbilitySet&) = default;
    // The left set comes by value and becomes the result, so neither operand changes.
    friend ChessBattleAbilitySet operator+(ChessBattleAbilitySet a, const ChessBattleAbilitySet& b) {
        for (int32_t i = 0; i < Count; ++i) a[ChessAbilityType(i)] += b.Get(ChessAbilityType(i));
        return a;
    }

private:
    // Must equal the number of entries in the table below and cover the values 0 to 8 of
    // ChessAbilityType.
    static constexpr int32_t Count = 9;
    static constexpr bool IsAbility(ChessAbilityType type) { return int32_t(type) >= 0 && int32_t(type) < Count; }
    static constexpr int32_t ChessBattleAbilitySet::* Member(ChessAbilityType type) {
        // The order must follow the values of ChessAbilityType, which serve as index. Two swapped
        // entries would still compile and silently read the wrong ability.
        constexpr int32_t ChessBattleAbilitySet::* all[] = {
            &ChessBattleAbilitySet::hp,          &ChessBattleAbilitySet::attack,      &ChessBattleAbilitySet::defense,
            &ChessBattleAbilitySet::attackSpeed, &ChessBattleAbilitySet::effectHit,   &ChessBattleAbilitySet::effectRes,
            &ChessBattleAbilitySet::criticalHit, &ChessBattleAbilitySet::criticalRes, &ChessBattleAbilitySet::criticalDmg};
        return all[int32_t(type)];
    }
};

// The numbers follow from the order, so a kind put in the middle shifts those after it.
enum class ChessBattleEventType : int32_t {
    ActorCreated,
    ActionGaugeSetup,
    TurnStart,
    TurnEnd,
    PreTurnStart,
    PreTurnEnd,
    PostTurnStart,
    PostTurnEnd,
    CreateSkillStart,
    CreateSkillEnd,
    CounterStart,
    CounterEnd,
    SelectSkillPrepare,
    SelectSkillStart,
    SelectSkillEnd,
    SkillActionStart,
    SkillActionEnd,
    EffectAdded,
    EffectChanged,
    EffectRemoved,
    ActionGaugeIncreased,
    ActionGaugeDecreased,
    CooltimeDecreased,
    CooltimeReset,
    CooltimeMaximized,
    ActionBlocked,
    Hit,
    Missed,
    Damaged,
    Healed,
    Died,
    ResurrectionAdded,
    ResurrectionChanged,
    Resurrected,
    MaxHpChanged
};

/// One change in a duel. Members that a kind doesn't use are zero.
struct ChessBattleEvent {
    // Set by ChessBattleEventSystem::Add, which overwrites whatever the caller put here.
    int32_t tick = 0;
    ChessBattleEventType type = ChessBattleEventType::ActorCreated;
    int32_t invokerId = 0;  // who caused it
    int32_t targetId = 0;   // who was changed
    std::vector<int32_t> targetIds{};
    int32_t clientId = 0, order = 0, race = 0, level = 0;
    ChessAttr attr = ChessAttr::None;
    bool isLeader = false;
    int32_t skillType = 0;
    int32_t damageType = 0;
    ChessEffect effectType = ChessEffect::None;
    int32_t effectId = 0;
    ChessSkillAction action = ChessSkillAction::None;
    ChessSkillTrigger trigger = ChessSkillTrigger::None;
    int32_t keepTime = 0;  // turns left: of an effect, a cooltime or until a revival
    float amt = 0;
    int32_t damage = 0, defDamage = 0, decShieldAmt = 0;
    int32_t groupId = 0;
    int32_t chance = 0, actionHitRate = 0, rand = 0;
    bool result = false;
    int32_t hp = 0, maxHp = 0, orgMaxHp = 0, shield = 0;
    ChessHealType healType = ChessHealType::Normal;
    float actionGauge = 0;
    float v1 = 0, v2 = 0, v3 = 0;
    int32_t globalTurn = 0;
    ChessSkillActionChanceCalcMethod chanceCalcMethod = ChessSkillActionChanceCalcMethod::Always;

    // Compares all members, floats exactly, so two logs match only if even the last digit agrees.
    friend bool operator==(const ChessBattleEvent&, const ChessBattleEvent&) = default;
};

/// Reads a part of the log. Ask HasNextEvent first.
class ChessBattleEventIterator {
public:
    // The range is cut to the log: a start of -3 becomes 0, an end of 50 in a log of 20 becomes
    // 20. The end is fixed here, so events added later aren't reached. The vector must outlive the
    // iterator.
    ChessBattleEventIterator(const std::vector<ChessBattleEvent>& events, int32_t startIdx, int32_t endIdx)
        : _events(events), _evtIdx(std::max(startIdx, 0)), _endIdx(std::min(endIdx, int32_t(events.size()))) {}

    int32_t CurEventIdx() const { return _evtIdx; }
    bool HasNextEvent() const { return _evtIdx < _endIdx; }
    // at() checks against the log's size, not against _endIdx, so reading past the range doesn't
    // throw while the log goes on.
    const ChessBattleEvent& PeekEvent() const { return _events.at(size_t(_evtIdx)); }
    const ChessBattleEvent& NextEvent() { return _events.at(size_t(_evtIdx++)); }
    void MoveToNextEvent() { ++_evtIdx; }

private:
    const std::vector<ChessBattleEvent>& _events;
    int32_t _evtIdx, _endIdx;
};

}  // namespace game
