/*
 * Turns animation states into lower-case names and back, and sorts them into categories and
 * priorities. The names come from the enum's type record and stand in one array indexed by state
 * number, which Str, Parse and the category listing share. Category reckons with the numbers
 * themselves, so it depends on how both enums are laid out.
 */
#include "battle/rules/actor/AnimationState.h"

#include <array>
#include <string>

#include "engine/base/LetterCase.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(AnimationStateType, None, Stay1, NStay1, Damage1, Damage2, CriDamage1, Die1, Victory1, Attack1, Attack2, Attack3, Skill1,
            Skill1_2, Skill1_3, Skill1_4, Skill2, Skill2_2, Skill2_3, Skill2_4, Skill3, Skill3_2, Skill3_3, Skill3_4, Skill4, Skill4_2,
            Skill4_3, Skill4_4, Charge1, Run1, NRun1, Walk1, NWalk1, Down1, Tactics1, Spawn1, Action1, Action2, Action3, Action4, Collect1,
            TurnLeft, TurnRight, TurnBack, BackStep, Social, Appear1, Facial, Costume1, Costume2, Costume3, Costume4, Skill5, Skill5_2,
            Skill5_3, Skill5_4, Skill6, Skill6_2, Skill6_3, Skill6_4, Skill7, Skill7_2, Skill7_3, Skill7_4, Skill8, Skill8_2, Skill8_3,
            Skill8_4, Skill9, Skill9_2, Skill9_3, Skill9_4, Skill10, Skill10_2, Skill10_3, Skill10_4, Skill11, Skill11_2, Skill11_3,
            Skill11_4, Max)

namespace {

// Filled once, on first use. Numbers that no state has, such as 8 and 9, keep an empty string.
const std::array<std::string, size_t(AnimationStateType::Max) + 1>& Names() {
    static const auto names = [] {
        std::array<std::string, size_t(AnimationStateType::Max) + 1> all;
        for (const EnumType::Name& name : EnumTypeOf<AnimationStateType>()->names) all[size_t(name.value)] = Lower(name.name);
        return all;
    }();
    return names;
}

}  // namespace

std::string_view AnimationStateUtility::Str(Type type) {
    return type >= Type::None && type <= Type::Max ? std::string_view(Names()[size_t(type)]) : std::string_view();
}

AnimationStateType AnimationStateUtility::Parse(std::string_view name) {
    std::string lower = Lower(name);
    // Without this, an empty name would match the empty slot of number 8.
    if (lower.empty()) return Type::None;
    if (lower.starts_with("social")) return Type::Social;
    if (lower.starts_with("facial")) return Type::Facial;
    // A first part is named without its suffix: "Skill1_1" becomes "skill1".
    for (size_t at; (at = lower.find("_1")) != lower.npos;) lower.erase(at, 2);
    for (size_t i = 0; i < Names().size(); ++i)
        if (Names()[i] == lower) return Type(i);
    return Type::None;
}

AnimationStateCategoryType AnimationStateUtility::Category(Type type) {
    using C = AnimationStateCategoryType;
    const int32_t t = int32_t(type);
    // Skill4_2 is 38, and (38 - 33) / 4 is 1, so it lands one past Skill3, on Skill4. States and
    // categories must both run without gaps inside a block.
    const auto block = [t](Type first, C category) {  // four states each
        return C(int32_t(category) + (t - int32_t(first)) / 4);
    };
    // The attacks stand three apart: 10, 13 and 16 give 1, 2 and 3.
    if (IsAttackState(type)) return C((t - 10) / 3 + 1);
    if (type >= Type::Skill1 && type <= Type::Skill1_4) return C::Skill1;
    if (type >= Type::Skill2 && type <= Type::Skill2_4) return C::Skill2;
    if (type >= Type::Skill3 && type <= Type::Skill4_4) return block(Type::Skill3, C::Skill3);
    if (type >= Type::Skill5 && type <= Type::Skill11_4) return block(Type::Skill5, C::Skill5);
    return C::None;
}

List<AnimationStateType> AnimationStateUtility::GetCategoryAnimStates(AnimationStateCategoryType category) {
    List<Type> states = Empty;
    // None gives an empty list, not the states that have no category.
    if (category != AnimationStateCategoryType::None)
        for (int32_t t = 1; t < int32_t(Type::Max); ++t)
            if (Category(Type(t)) == category && !Names()[size_t(t)].empty()) states.push_back(Type(t));
    return states;
}

// The lower number is the stronger: Down1 at 2 gives way to CriDamage1 at 1, but not to Run1 at
// 10.
int32_t AnimationStateUtility::GetPriority(Type type) {
    return type == Type::Die1 ? 0 : type == Type::CriDamage1 ? 1 : type == Type::Down1 ? 2 : 10;
}

}  // namespace game
