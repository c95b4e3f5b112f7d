#pragma once

#include "engine/base/ForEach.h"
#include "engine/record/Type.h"

/// Put into a record's .cpp, once: RECORD(ItemData, itemType, grade, buffOps), or with a base RECORD_OF(Derived, Base, own, members).
/// The order of the members is the order of the compiled form and of JSON. The class declares `static const engine::RecordType Type;`.
///
/// A member that needs more than its name is written in brackets: (analyticsActionType, JsonOnly), (rarity, Everywhere, &SetRarity).
#define RECORD(C, ...) RECORD_TABLE(C, nullptr, __VA_ARGS__)
#define RECORD_OF(C, B, ...)                                                                  \
    static_assert(std::is_base_of_v<B, C> && !std::is_polymorphic_v<C>, "wrong base of " #C); \
    RECORD_TABLE(C, &B::Type, __VA_ARGS__)

#define RECORD_TABLE(C, base, ...)                                                                                             \
    namespace {                                                                                                                \
    struct C##Members {                                                                                                        \
        using Class = C;                                                                                                       \
        static std::span<const engine::Member> All() {                                                                         \
            static const engine::Member members[] = {__VA_OPT__(ENGINE_FOR_EACH(RECORD_MEMBER, __VA_ARGS__)){"", 0, nullptr}}; \
            return {members, sizeof members / sizeof members[0] - 1};                                                          \
        }                                                                                                                      \
    };                                                                                                                         \
    }                                                                                                                          \
    const engine::RecordType C::Type(                                                                                          \
        #C, sizeof(C), base, C##Members::All(), [] { return std::static_pointer_cast<void>(std::make_shared<C>()); },          \
        [](void* p) { new (p) C(); }, [](void* p) { static_cast<C*>(p)->~C(); });

#define RECORD_MEMBER(m) ENGINE_IF_BRACKETED(m, RECORD_MEMBER_MORE, RECORD_MEMBER_PLAIN)(m)
#define RECORD_MEMBER_PLAIN(m) {#m, ENGINE_OFFSET(Class, m), engine::TypeOf<decltype(Class::m)>()},
#define RECORD_MEMBER_MORE(m) RECORD_MEMBER_MORE_ m
#define RECORD_MEMBER_MORE_(m, carry, ...) \
    {#m, ENGINE_OFFSET(Class, m), engine::TypeOf<decltype(Class::m)>(), engine::Carried::carry __VA_OPT__(, ) __VA_ARGS__},

/// Names of an enumeration, after its definition, in its own namespace: RECORD_ENUM(ItemKind, None, Weapon).
#define RECORD_ENUM(E, ...)                                                                                 \
    inline const engine::EnumType* EnumNames(const E*) {                                                    \
        using enum E;                                                                                       \
        static constexpr engine::EnumType::Name names[] = {ENGINE_FOR_EACH(RECORD_ENUM_NAME, __VA_ARGS__)}; \
        static constexpr engine::EnumType type{#E, names};                                                  \
        return &type;                                                                                       \
    }
#define RECORD_ENUM_NAME(n) {#n, int32_t(n)},
