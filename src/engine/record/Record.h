#pragma once

#include "engine/base/ForEach.h"
#include "engine/record/Type.h"

/// Put into a record's .cpp, once: RECORD(ItemData, itemType, grade, buffOps). The class declares `static const engine::RecordType Type;`.
/// The order of the members is the order of the compiled form and of JSON; those of a base class come after its own.
///
/// A member that needs more than its name is written in brackets: (analyticsActionType, JsonOnly), (rarity, Everywhere, &SetRarity), or
/// HOLDS(kind, ItemKind) for a number whose meaning an enumeration names, or HOLDS_NULL(stages) for a list of records in which some may
/// be absent, or HOLDS_AMOUNTS(buffOps, ActorAbilityType, &Pack) for numbers of which each packs one of these and an amount.
#define RECORD(C, ...) RECORD_TABLE(C, #C, nullptr, __VA_ARGS__)
#define RECORD_OF(C, B, ...) RECORD_TABLE(C, #C, &B::Type, __VA_ARGS__)
/// For a class that files and messages call by another name than we do.
#define RECORD_NAMED(C, NAME, ...) RECORD_TABLE(C, NAME, nullptr, __VA_ARGS__)

/// For a class template, in its header: RECORD_TEMPLATE((class V, class C), LabelFormatterBase, (V, C), UIInfoLabelFormatter, condition,
/// args).
#define RECORD_TEMPLATE(PARAMETERS, C, ARGUMENTS, BASE, ...)                                                               \
    template <ENGINE_STRIP PARAMETERS>                                                                                     \
    const engine::RecordType C<ENGINE_STRIP ARGUMENTS>::Type("<" #C ">", sizeof(C<ENGINE_STRIP ARGUMENTS>), BASE, [] {     \
        using Class = C<ENGINE_STRIP ARGUMENTS>;                                                                           \
        static const engine::Member members[] = {__VA_OPT__(ENGINE_FOR_EACH(RECORD_MEMBER, __VA_ARGS__)){"", 0, nullptr}}; \
        return std::span<const engine::Member>(members, sizeof members / sizeof members[0] - 1);                           \
    }(), [] { return std::static_pointer_cast<void>(std::make_shared<C<ENGINE_STRIP ARGUMENTS>>()); }, [](void* p) {       \
        new (p) C<ENGINE_STRIP ARGUMENTS>();                                                                               \
    }, [](void* p) { static_cast<C<ENGINE_STRIP ARGUMENTS>*>(p)->~C(); });

/// For a record declared inside another class.
#define RECORD_IN(OUTER, C, ...) RECORD_TABLE_AS(OUTER##C, OUTER::C, #OUTER "." #C, nullptr, __VA_ARGS__)

#define RECORD_TABLE(C, NAME, BASE, ...) RECORD_TABLE_AS(C, C, NAME, BASE, __VA_ARGS__)
#define RECORD_TABLE_AS(ID, C, NAME, BASE, ...)                                                                                \
    namespace {                                                                                                                \
    struct ID##Members {                                                                                                       \
        using Class = C;                                                                                                       \
        static std::span<const engine::Member> All() {                                                                         \
            static const engine::Member members[] = {__VA_OPT__(ENGINE_FOR_EACH(RECORD_MEMBER, __VA_ARGS__)){"", 0, nullptr}}; \
            return {members, sizeof members / sizeof members[0] - 1};                                                          \
        }                                                                                                                      \
    };                                                                                                                         \
    }                                                                                                                          \
    const engine::RecordType C::Type(NAME, sizeof(C), BASE, ID##Members::All(), [] {                                           \
        return std::static_pointer_cast<void>(std::make_shared<C>());                                                          \
    }, [](void* p) { new (p) C(); }, [](void* p) { std::destroy_at(static_cast<C*>(p)); });

#define RECORD_MEMBER(m) ENGINE_IF_BRACKETED(m, RECORD_MEMBER_MORE, RECORD_MEMBER_PLAIN)(m)
#define RECORD_MEMBER_PLAIN(m) {#m, ENGINE_OFFSET(Class, m), engine::TypeOf<decltype(Class::m)>()},
#define RECORD_MEMBER_MORE(m) RECORD_MEMBER_MORE_ m
#define RECORD_MEMBER_MORE_(m, carry, ...) \
    {#m, ENGINE_OFFSET(Class, m), engine::TypeOf<decltype(Class::m)>(), engine::Carried::carry __VA_OPT__(, ) __VA_ARGS__},

#define HOLDS(m, E) (m, Everywhere, nullptr, &engine::EnumTypeOf<E>)
#define HOLDS_NULL(m) (m, Everywhere, nullptr, nullptr, true)
#define HOLDS_AMOUNTS(m, E, PACK) (m, Everywhere, nullptr, &engine::EnumTypeOf<E>, false, PACK)

/// Names of an enumeration, in a .cpp: RECORD_ENUM(ItemKind, None, Weapon). Beside the enumeration, in its header, stands
/// `const engine::EnumType* EnumNames(const ItemKind*);`. A name that C++ reserves is written as (Explorer, "__Explorer").
#define RECORD_ENUM(E, ...) RECORD_ENUM_NAMED(E, #E, __VA_ARGS__)
#define RECORD_ENUM_NAMED(E, NAME, ...)                                                                     \
    const engine::EnumType* EnumNames(const E*) {                                                           \
        using Enumeration = E;                                                                              \
        static constexpr engine::EnumType::Name names[] = {ENGINE_FOR_EACH(RECORD_ENUM_NAME, __VA_ARGS__)}; \
        static constexpr engine::EnumType type{NAME, names};                                                \
        return &type;                                                                                       \
    }
#define RECORD_ENUM_NAME(n) ENGINE_IF_BRACKETED(n, RECORD_ENUM_NAME_AS, RECORD_ENUM_NAME_PLAIN)(n)
#define RECORD_ENUM_NAME_PLAIN(n) {#n, int32_t(Enumeration::n)},
#define RECORD_ENUM_NAME_AS(n) RECORD_ENUM_NAME_AS_ n
#define RECORD_ENUM_NAME_AS_(n, printed) {printed, int32_t(Enumeration::n)},
