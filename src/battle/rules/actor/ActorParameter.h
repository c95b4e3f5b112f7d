#pragma once

#include <array>
#include <optional>

#include "battle/rules/actor/AbilityValue.h"
#include "battle/rules/actor/ActorStacks.h"
#include "data/RewardRecords.h"

namespace game {

struct ActorParameterTableData;
struct ItemBuffOpResultData;
struct SkillAddBuffOpData;

/// All that an actor can do, in numbers: 108 abilities worked out from a hero's record, and the skills that it has.
///
/// Battles read them, and so does every screen that shows or compares a hero.
class ActorParameterBase {
public:
    static constexpr int32_t AbilityCount = 108;
    enum ApplyFlagType : int32_t { Equips = 1, Skills = 2, Attrs = 4, Runes = 8, ElStones = 16, Pets = 32, Foods = 64, All = 127 };

    struct SetupParam {
        List<int32_t> extraBuffOps, globalBuffOps;  // packed, see ExtraBuffOpUtil
        List<int64_t> extraSkills;
        int32_t equipPresetIdx = 0;
        int32_t equipPresetApplyFlag = 15;  // groups that preset 0 lends where the preset has none
        int32_t applyFlag = All;
        bool isInPvP = false;
        float additionalHpRate = 0;
        Ptr<ActorParameterTableData> parameterTable;  // in place of what the hero was born with
    };

    virtual ~ActorParameterBase() = default;

    void Setup(Ptr<ActorSchema> actorSchema, const SetupParam& param);
    /// Nobody: an empty record, no race, all abilities 0.
    void SetEmpty() { _actorSchema = std::make_shared<ActorSchema>(); }
    /// Works everything out again. Buffs of the battle stay when asked to.
    void Reset(bool keepDynamicValues = false);
    void SetExtraBuffOps(const List<int32_t>& ops);
    void SetExtraAutoBuffOps(const List<int32_t>& ops);
    const List<int32_t>& ExtraBuffOps() const { return _extraBuffOps; }
    const List<int32_t>& ExtraAutoBuffOps() const { return _extraAutoBuffOps; }
    const List<int32_t>& GlobalBuffOps() const { return _globalBuffOps; }
    void SetGlobalBuffOps(const List<int32_t>& ops);

    // ---- abilities; 0 for a type that is none ----
    float GetFinalAbility(ActorAbilityType type) const;
    float GetStaticAbility(ActorAbilityType type, bool applyItems = true, bool applySkills = true, bool includeInitial = true) const;
    float GetDynamicAbility(ActorAbilityType type) const;
    float GetDynamicAndExtraAbility(ActorAbilityType type) const;
    float GetDynamicAbilityOnlyLimitedTime(ActorAbilityType type) const;
    float GetDynamicAbilityNotSubtracted(ActorAbilityType type) const;  // shields as they were given

    // ---- who it is ----
    bool IsValid() const { return _raceData != nullptr; }
    const Ptr<ActorSchema>& Schema() const { return _actorSchema; }
    const RaceData* CachedRaceData() const { return _raceData; }
    const String& ActorId() const { return _actorSchema->_id; }
    const String& TeamId() const { return _actorSchema->teamId; }
    int32_t RaceType() const { return _actorSchema->race; }
    int32_t Level() const { return _actorSchema->level; }
    int32_t RaceTag() const;
    void SetRaceTag(int32_t value) { _raceTag = value; }
    bool HasRaceTag(int32_t tag) const;
    bool IsHero() const;
    int32_t DamageType() const;  // bits
    int32_t MaxLife() const;
    int32_t MaxHp() const, MaxMp() const, MaxRp() const;
    /// In some battles whoever strikes softly acts first.
    int32_t TurnAttack() const;
    bool DoesApplyStrongWeakTagDamage() const { return _isInPvP; }

    // ---- what a battle changes ----
    /// Shields take it; gives what went through. With `simulate` they stay as they are.
    float DecreaseShield(float amount, bool simulate);
    bool AddBuffDebuff(ActorAbilityType type, const DynamicValue::Buff& buff, BuffFlag flag = BuffFlag::None);
    bool HasUniqueBuff(int32_t uniqueBuffId, ActorAbilityType type) const;
    void RemoveBuffDebuff(int32_t uniqueBuffId, ActorAbilityType type, const IActor* invoker, bool checkInvoker = true);
    void UpdateByTime(float seconds);
    bool UpdateByEvent(SkillKeepType keepType, int32_t count);
    bool UpdateByGradationDone(int32_t skillType, int32_t gradationIdx);
    bool UpdateBySlaveDied(int32_t summonId);
    bool UpdateByStack(ActorStackType type, int32_t count);

    /// Type and level of each (Global::MakeLong). One type may stand in it twice.
    const List<int64_t>& SkillList() const { return _skills; }
    const List<Ptr<ItemSchema>>& Items() const { return _items; }

protected:
    struct Ability {
        float initialValue = 0, finalValue = 0;
        StaticValue item, skill, food;
        DynamicValue dynamic;
    };
    /// Passive skills of those who fight beside it.
    virtual void ApplyPassiveSkillsOfOthers() {}
    void ApplySkillStaticBuff(int32_t skillType, int32_t skillLevel, const List<Ptr<SkillAddBuffOpData>>& ops);
    void CalcAbility(int32_t type);
    Ability* Find(ActorAbilityType type);
    const Ability* Find(ActorAbilityType type) const { return const_cast<ActorParameterBase*>(this)->Find(type); }

    std::array<Ability, AbilityCount> _abilities;

private:
    std::array<uint64_t, (AbilityCount + 63) / 64> _buffed{};  // a bit for each that may have buffs: few of them have
    mutable int32_t _turnAttack = -1;                          // below 0: to be worked out
    template <class Changes>
    bool UpdateAll(Changes changes);
    void DistributeBornAbilities();
    void MakeSkills();
    void AddAwkSkill(int32_t skillType);
    void ApplyPassiveSkills();
    void ApplyAttrs();
    // What equipment gives: Equipment.cpp.
    void ApplyItems();
    bool IsAppliableByFlag(const ItemSchema& item) const;
    void ApplyItem(const ItemSchema& item);
    void ApplyItemBuffOps(const List<ItemBuffOpResultData>& options);
    void ApplyItemSkillOps(const List<int32_t>& skillOps);
    void ApplyItemSet();
    bool HasExactApplyFlag(int32_t flag) const { return (_applyFlag & flag) == flag; }
    void ApplyFoodAbilities();
    void ApplyAdditionalBuffOps();

    Ptr<ActorSchema> _actorSchema;
    const RaceData* _raceData = nullptr;
    Ptr<ActorParameterTableData> _parameterTable;
    List<int64_t> _skills = Empty;
    List<Ptr<ItemSchema>> _items = Empty;
    List<int32_t> _extraBuffOps, _extraAutoBuffOps, _globalBuffOps;
    List<int64_t> _extraSkills;
    int32_t _applyFlag = All;
    bool _isInPvP = false;
    float _additionalHpRate = 0;
    int32_t _raceTag = 0;
};

/// The numbers of somebody who fights: with what he has gathered, and what friends give him by standing beside him.
class ActorParameter : public ActorParameterBase {
public:
    ActorParameter() = default;
    ActorParameter(const ActorParameter&) = delete;

    IActor* Owner() const { return _owner.Get(); }
    void SetOwner(IActor* owner);
    ActorStacks Stacks{*this};
    int32_t GetStackCount(ActorStackType type) const { return Stacks.Count(type); }

    /// What a skill's operation gives for a while. Its amount; nothing when it is none of those.
    std::optional<float> ApplySkillBuff(IActor* invoker, int32_t skillType, int32_t skillLevel, const SkillAddBuffOpData& op);

    // ---- passive links: some skills help every friend on the field, for as long as both are there ----
    void JoinFriends();
    void LeaveFriends();

protected:
    void ApplyPassiveSkillsOfOthers() override;

private:
    bool Helps(const IActor& other) const;
    void RefreshFriends();

    Ref<IActor> _owner;
    bool _isLinked = false;
};

}  // namespace game
