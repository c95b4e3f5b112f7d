#pragma once

#include <cstdint>
#include <string_view>

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace engine {
struct EnumType;
}

namespace game {

/// What an actor can be seen doing. The numbers stand in messages and in data.
enum class AnimationStateType : int32_t {
    None,
    Stay1,
    NStay1,
    Damage1,
    Damage2,
    CriDamage1,
    Die1,
    Victory1,
    Attack1 = 10,
    Attack2 = 13,
    Attack3 = 16,
    Skill1 = 21,
    Skill1_2,
    Skill1_3,
    Skill1_4,
    Skill2 = 27,
    Skill2_2,
    Skill2_3,
    Skill2_4,
    Skill3 = 33,
    Skill3_2,
    Skill3_3,
    Skill3_4,
    Skill4,
    Skill4_2,
    Skill4_3,
    Skill4_4,
    Charge1 = 42,
    Run1,
    NRun1,
    Walk1,
    NWalk1,
    Down1,
    Tactics1,
    Spawn1,
    Action1,
    Action2,
    Action3,
    Action4,
    Collect1,
    TurnLeft,
    TurnRight,
    TurnBack,
    BackStep,
    Social,
    Appear1 = 63,
    Facial,
    Costume1,
    Costume2,
    Costume3,
    Costume4,
    Skill5 = 70,
    Skill5_2,
    Skill5_3,
    Skill5_4,
    Skill6,
    Skill6_2,
    Skill6_3,
    Skill6_4,
    Skill7,
    Skill7_2,
    Skill7_3,
    Skill7_4,
    Skill8,
    Skill8_2,
    Skill8_3,
    Skill8_4,
    Skill9,
    Skill9_2,
    Skill9_3,
    Skill9_4,
    Skill10,
    Skill10_2,
    Skill10_3,
    Skill10_4,
    Skill11,
    Skill11_2,
    Skill11_3,
    Skill11_4,
    Max
};
const EnumType* EnumNames(const AnimationStateType*);

/// Something for each state. For a number that is none, as others' machines may send it, there is nothing.
template <class T>
class PerState {
public:
    T operator[](AnimationStateType state) const { return size_t(state) < Count ? values[size_t(state)] : T(); }
    void Set(AnimationStateType state, T value) {
        if (size_t(state) < Count) values[size_t(state)] = value;
    }
    template <class Make>
    void Fill(Make of) {
        for (size_t state = 0; state < Count; ++state) values[state] = of(AnimationStateType(state));
    }

private:
    static constexpr size_t Count = size_t(AnimationStateType::Max) + 1;
    T values[Count] = {};
};

enum class AnimationStateCategoryType : int32_t {
    None,
    Attack1,
    Attack2,
    Attack3,
    Skill1,
    Skill2,
    Skill3,
    Skill4,
    Skill5,
    Skill6,
    Skill7,
    Skill8,
    Skill9,
    Skill10,
    Skill11
};

enum class AnimationWalkingState : int32_t { Walking, Running };
/// How an actor stands and moves: at peace, or ready to fight.
enum class AnimationNormalState : int32_t { Normal, Battle };

struct AnimationStateUtility {
    using Type = AnimationStateType;

    /// As models name the state: "skill1_2". Empty for a number that is none.
    static std::string_view Str(Type type);
    /// A state's or clip's name in any case; "social..." and "facial..." are one state each. None when it is none.
    static Type Parse(std::string_view name);
    static AnimationStateCategoryType Category(Type type);
    static List<Type> GetCategoryAnimStates(AnimationStateCategoryType category);
    /// A state gives way only to those with the same number or a lower one.
    static int32_t GetPriority(Type type);

    static constexpr bool IsStayState(Type t) { return t == Type::Stay1 || t == Type::NStay1; }
    static constexpr bool IsNormalState(Type t) { return t == Type::NStay1 || t == Type::NRun1 || t == Type::NWalk1; }
    static constexpr bool IsMovingState(Type t) { return (t >= Type::Run1 && t <= Type::NWalk1) || t == Type::BackStep; }
    static constexpr bool IsWalkingState(Type t) { return t == Type::Walk1 || t == Type::NWalk1; }
    static constexpr bool IsAttackState(Type t) { return t == Type::Attack1 || t == Type::Attack2 || t == Type::Attack3; }
    static bool IsSkillState(Type t) { return Category(t) >= AnimationStateCategoryType::Skill1; }
    static constexpr bool IsDamageState(Type t) { return t == Type::Damage1 || t == Type::Damage2; }
    static constexpr bool IsTurnState(Type t) { return t >= Type::TurnLeft && t <= Type::TurnBack; }
    static constexpr bool IsActionState(Type t) { return t >= Type::Action1 && t <= Type::Action4; }
    static constexpr bool IsCostumeState(Type t) { return t >= Type::Costume1 && t <= Type::Costume4; }
};

}  // namespace game
