#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/base/Ptr.h"

namespace engine {

struct RecordType;
class Component;
class GameObject;
template <class T>
class Ref;
template <class T>
class AssetRef;

/// What a value is made of. One table serves compiled data, JSON, templates, deep copies, comparison and printing.
enum class Kind : uint8_t {
    Bool,
    Int32,
    Int64,
    Float,
    Double,
    String,
    Enum,
    Record,     // a record held by value
    RecordPtr,  // Ptr<R>; may be null
    List,
    Dict,
    Vec2,
    Vec3,
    Vec4,
    Color,
    Rect,
    Object,     // Ref<GameObject>, in templates only
    Component,  // Ref<C>, in templates only
    Asset,      // AssetRef<A>: a template, texture, sound ... named by its path
    Event,      // engine::Event<...>, in templates only
};

/// Names of an enumeration. A number without a name is valid: it prints as itself.
struct EnumType {
    struct Name {
        const char* name;
        int32_t value;
    };
    const char* name;
    std::span<const Name> names;

    const char* NameOf(int32_t value) const;                  // null when there is none; the first of equal ones
    bool Parse(std::string_view text, int32_t& value) const;  // a name, or a whole number
};

/// How to reach into a List<T> or Dict<K, V> whose types only their declaration knows.
struct ListOps {
    size_t (*size)(const void* list);
    bool (*isNull)(const void* list);
    void* (*at)(void* list, size_t index);
    void (*resize)(void* list, size_t count);  // grown elements are default values; the list is not null afterwards
    void (*reset)(void* list);                 // null
};
struct DictOps {
    size_t (*size)(const void* dict);
    bool (*isNull)(const void* dict);
    const void* (*keyAt)(const void* dict, size_t index);
    void* (*valueAt)(void* dict, size_t index);
    void* (*add)(void* dict, const void* key);  // the new value's place, or null when the key is there already
    void (*makeEmpty)(void* dict);
    void (*reset)(void* dict);
};
struct PtrOps {
    void* (*get)(const void* ptr);  // null when absent
    void* (*make)(void* ptr);       // a new record with its constructor's values
    void (*reset)(void* ptr);
};

struct Type {
    Kind kind;
    uint32_t size;
    const Type* element = nullptr;       // of a list; value of a dictionary
    const Type* key = nullptr;           // of a dictionary
    const RecordType* record = nullptr;  // of Record and RecordPtr
    const EnumType* (*enumeration)() = nullptr;
    const ListOps* list = nullptr;
    const DictOps* dict = nullptr;
    const PtrOps* ptr = nullptr;
    const void* reference = nullptr;  // of Object, Component, Asset and Event: see object/Members.h
};

/// Which formats carry a member.
enum class Carried : uint8_t { Everywhere, CompiledOnly, JsonOnly };

struct Member {
    const char* name;
    uint32_t offset;
    const Type* type;
    Carried carried = Carried::Everywhere;
    void (*set)(void* record, void* value) = nullptr;  // a setter with logic, used by readers of JSON in place of plain storing
    const EnumType* (*holds)() = nullptr;              // what the numbers of an int32 member (or of its elements) mean
    bool mayHoldNull = false;                          // a list of records, some of which may be absent
    /// A list of numbers, each of which packs one of what it holds and an amount: authors write {"HpRate": 380}.
    int32_t (*pack)(int32_t held, float amount) = nullptr;

    /// What each number means by itself; null without such names.
    const EnumType* Names() const { return holds && !pack ? holds() : nullptr; }
    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

/// The type table of one record class. RECORD makes it, in the class's .cpp.
struct RecordType {
    const char* name;
    uint32_t size;
    const RecordType* base;  // its members are not repeated here; it lies at the record's start
    std::span<const Member> members;
    Ptr<void> (*create)();
    void (*construct)(void* place);
    void (*destroy)(void* place);

    /// Base classes included. Texts name members mostly in their order: whoever reads one gives the `previous` one.
    const Member* FindMember(std::string_view name, const Member* previous = nullptr) const;
    bool DerivesFrom(const RecordType& other) const;
    static const RecordType* Find(std::string_view name);  // every record class of the program, by name
    static std::vector<const RecordType*> All();

    RecordType(const char* name, uint32_t size, const RecordType* base, std::span<const Member> members, Ptr<void> (*create)(),
               void (*construct)(void*), void (*destroy)(void*));
};

/// Specialised by RECORD_ENUM. An enumeration without names still reads and prints as numbers.
template <class E>
const EnumType* EnumTypeOf() {
    return EnumNames(static_cast<E*>(nullptr));
}
const EnumType* EnumNames(const void*);  // the fallback: no names

template <class T>
struct TypeMaker;

/// The type table of any member's type.
template <class T>
const Type* TypeOf() {
    return &TypeMaker<T>::value;
}

// ---- how each type makes its table; nothing below is called by hand ----

template <class T>
concept IsRecord = requires {
    { T::Type } -> std::convertible_to<const RecordType&>;
};

template <class T>
struct TypeMaker {
    static constexpr Type Make() {
        if constexpr (std::is_same_v<T, bool>) return {Kind::Bool, 1};
        else if constexpr (std::is_same_v<T, int32_t>) return {Kind::Int32, 4};
        else if constexpr (std::is_same_v<T, int64_t>) return {Kind::Int64, 8};
        else if constexpr (std::is_same_v<T, float>) return {Kind::Float, 4};
        else if constexpr (std::is_same_v<T, double>) return {Kind::Double, 8};
        else if constexpr (std::is_same_v<T, String>) return {Kind::String, sizeof(T)};
        else if constexpr (std::is_same_v<T, Vec2>) return {Kind::Vec2, sizeof(T)};
        else if constexpr (std::is_same_v<T, Vec3>) return {Kind::Vec3, sizeof(T)};
        else if constexpr (std::is_same_v<T, Vec4>) return {Kind::Vec4, sizeof(T)};
        else if constexpr (std::is_same_v<T, Color>) return {Kind::Color, sizeof(T)};
        else if constexpr (std::is_same_v<T, Rect>) return {Kind::Rect, sizeof(T)};
        else if constexpr (std::is_enum_v<T>) {
            static_assert(sizeof(T) == 4, "stored enumerations are int32");
            Type t{Kind::Enum, 4};
            t.enumeration = &EnumTypeOf<T>;
            return t;
        } else {
            static_assert(IsRecord<T>, "this type can't be a member of a record");
            Type t{Kind::Record, sizeof(T)};
            t.record = &T::Type;
            return t;
        }
    }
    static constexpr Type value = Make();
};

template <class T>
struct TypeMaker<Ptr<T>> {
    static constexpr PtrOps ops = {
        [](const void* p) -> void* { return static_cast<const Ptr<T>*>(p)->get(); },
        [](void* p) -> void* { return (*static_cast<Ptr<T>*>(p) = std::make_shared<T>()).get(); },
        [](void* p) { static_cast<Ptr<T>*>(p)->reset(); },
    };
    static constexpr Type Make() {
        Type t{Kind::RecordPtr, sizeof(Ptr<T>)};
        t.record = &T::Type;
        t.ptr = &ops;
        return t;
    }
    static constexpr Type value = Make();
};

template <class T>
struct TypeMaker<List<T>> {
    static constexpr ListOps ops = {
        [](const void* l) { return static_cast<const List<T>*>(l)->size(); },
        [](const void* l) { return static_cast<const List<T>*>(l)->IsNull(); },
        [](void* l, size_t i) -> void* { return static_cast<List<T>*>(l)->data() + i; },
        [](void* l, size_t n) {
        auto& list = *static_cast<List<T>*>(l);
        if (list.IsNull()) list = Empty;
        list.resize(n);
    },
        [](void* l) { *static_cast<List<T>*>(l) = nullptr; },
    };
    static constexpr Type Make() {
        Type t{Kind::List, sizeof(List<T>)};
        t.element = &TypeMaker<T>::value;
        t.list = &ops;
        return t;
    }
    static constexpr Type value = Make();
};

template <class K, class V>
struct TypeMaker<Dict<K, V>> {
    static constexpr DictOps ops = {
        [](const void* d) { return static_cast<const Dict<K, V>*>(d)->size(); },
        [](const void* d) { return static_cast<const Dict<K, V>*>(d)->IsNull(); },
        [](const void* d, size_t i) -> const void* { return &(static_cast<const Dict<K, V>*>(d)->begin() + ptrdiff_t(i))->key; },
        [](void* d, size_t i) -> void* { return &(static_cast<Dict<K, V>*>(d)->begin() + ptrdiff_t(i))->value; },
        [](void* d, const void* key) -> void* {
        auto& dict = *static_cast<Dict<K, V>*>(d);
        const K& k = *static_cast<const K*>(key);
        return dict.Add(k, V()) ? &(dict.end() - 1)->value : nullptr;
    },
        [](void* d) { *static_cast<Dict<K, V>*>(d) = Dict<K, V>(Empty); },
        [](void* d) { *static_cast<Dict<K, V>*>(d) = nullptr; },
    };
    static constexpr Type Make() {
        Type t{Kind::Dict, sizeof(Dict<K, V>)};
        t.element = &TypeMaker<V>::value;
        t.key = &TypeMaker<K>::value;
        t.dict = &ops;
        return t;
    }
    static constexpr Type value = Make();
};

}  // namespace engine
