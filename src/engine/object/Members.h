/*
 * Ties component classes to what templates hold: which members can be set, how a reference is
 * filled and how an event reaches a method. MEMBERS and METHODS build static tables and attach
 * them to the class's ComponentType while static objects are constructed. The TypeMaker
 * specialisations give Ref and Event members tables of functions that work on void pointers. When
 * a bound event is told, the handler from Bind wraps the value with MakeArgument, and Method::call
 * unpacks it through detail::Parameter or returns false when it doesn't fit.
 */
#pragma once

#include "engine/base/Log.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"
#include "engine/record/Type.h"

namespace engine {

/// An argument on its way from an event to a bound method.
struct MethodArgument {
    const void* type = nullptr;  // TypeKey of the value; null: no argument
    // Borrowed, not owned: it points at the caller's value and is good for the length of the call.
    const void* value = nullptr;
    Component* component = nullptr;  // set when the value is a component, which a method may take by a base class
    GameObject* object = nullptr;
};

/// A method that templates bind to events, and that others call by name: none or one argument.
struct Method {
    const char* name;
    const void* argument;                                             // TypeKey of what it takes; null: nothing
    bool (*call)(Component& target, const MethodArgument& argument);  // false: the argument doesn't fit
    const ComponentType* (*component)() = nullptr;                    // what class it takes, when it takes a component
};

// The address of the static is the key: each T has its own, and it is the same in every source
// file. The char's value plays no part. const T and T would give different keys, so callers strip
// qualifiers first.
template <class T>
const void* TypeKey() {
    static constexpr char key = 0;
    return &key;
}

template <class T>
MethodArgument MakeArgument(const T& value) {
    MethodArgument a;
    a.type = TypeKey<T>();
    a.value = &value;
    if constexpr (std::is_base_of_v<Component, T>) a.component = const_cast<T*>(&value);
    else if constexpr (std::is_same_v<GameObject, T>) a.object = const_cast<T*>(&value);
    return a;
}
// A null pointer still carries its type. That tells "a component, but none" from "no argument",
// where type is null as well.
template <class T>
MethodArgument MakeArgument(T* value) {
    MethodArgument a;
    a.type = TypeKey<std::remove_const_t<T>>();
    a.value = value;
    if constexpr (std::is_base_of_v<Component, T>) a.component = const_cast<std::remove_const_t<T>*>(value);
    else if constexpr (std::is_same_v<GameObject, T>) a.object = value;
    return a;
}
// A Ref travels as the plain pointer, so methods take T* or T& and needn't know about Ref.
template <class T>
MethodArgument MakeArgument(const Ref<T>& value) {
    return MakeArgument(value.Get());
}

namespace detail {

template <class P>
struct Parameter {  // by value or reference: bool, int, String, records, components
    using Value = std::remove_cvref_t<P>;
    static const void* Key() { return TypeKey<Value>(); }
    // Gives null when the argument doesn't fit. Components are cast at run time, so a method that
    // takes a base class accepts a derived one. Other values need the very same type: an int isn't
    // turned into a float.
    static std::remove_reference_t<P>* Find(const MethodArgument& a) {
        if constexpr (std::is_base_of_v<Component, Value>) return dynamic_cast<Value*>(a.component);
        else if constexpr (std::is_same_v<GameObject, Value>) return a.object;
        else return a.type == Key() ? const_cast<Value*>(static_cast<const Value*>(a.value)) : nullptr;
    }
};

// Strips reference, pointer and const in that order: const Component*& becomes Component.
template <class P>
using ValueOf = std::remove_const_t<std::remove_pointer_t<std::remove_cvref_t<P>>>;

/// The class of components that P is, or null.
template <class P>
constexpr auto ComponentClass() -> const ComponentType* (*)() {
    // A function instead of the type itself, so that StaticType runs when somebody asks and not
    // while the table is being built.
    if constexpr (std::is_base_of_v<Component, ValueOf<P>>) return []() -> const ComponentType* { return &ValueOf<P>::StaticType(); };
    else return nullptr;
}

// Left undefined on purpose: a method of a shape that has no specialisation below, such as one
// with two arguments, fails to compile.
template <class M>
struct MethodOf;
template <class C, class R>
struct MethodOf<R (C::*)()> {
    template <auto method>
    static constexpr Method Make(const char* name) {
        // The method is a template argument, so the lambda captures nothing and fits a plain
        // function pointer. The cast isn't checked: target must be a C. What the method returns is
        // dropped.
        return {name, nullptr, [](Component& target, const MethodArgument&) {
            (static_cast<C&>(target).*method)();
            return true;
        }};
    }
};
template <class C, class R, class P>
struct MethodOf<R (C::*)(P)> {
    template <auto method>
    static Method Make(const char* name) {
        if constexpr (std::is_pointer_v<P>) {  // may be null
            using Value = std::remove_const_t<std::remove_pointer_t<P>>;
            return {name, TypeKey<Value>(), [](Component& target, const MethodArgument& a) {
                Value* value = a.value ? Parameter<Value&>::Find(a) : nullptr;
                // A typed null goes through as null. Refused are a value that is there but of
                // another class, and a call with no argument at all.
                if (!value && (a.value || !a.type)) return false;
                (static_cast<C&>(target).*method)(value);
                return true;
            }, ComponentClass<P>()};
        } else {
            return {name, Parameter<P>::Key(), [](Component& target, const MethodArgument& a) {
                // There must be an object to refer to, so a null component is refused here, unlike
                // in the pointer form.
                auto* value = a.type ? Parameter<P>::Find(a) : nullptr;
                if (!value) return false;
                (static_cast<C&>(target).*method)(*value);
                return true;
            }, ComponentClass<P>()};
        }
    }
};
// Make is inherited, as calling a const method through a non-const object needs nothing else.
template <class C, class R>
struct MethodOf<R (C::*)() const> : MethodOf<R (C::*)()> {};

template <auto method>
Method MakeMethod(const char* name) {
    return MethodOf<decltype(method)>::template Make<method>(name);
}

struct MethodRegistration {
    // The span points into the static array that METHODS makes, which must live as long as the
    // type does. The type arrives as const, yet its methods are filled in here, after its
    // construction.
    MethodRegistration(const ComponentType& type, std::span<const Method> methods) { type.methods = methods; }
};

template <class C>
Component* CreateComponent() {
    // Null is what makes GameObject::Add throw for an abstract class. Otherwise the new object
    // belongs to the caller, and Add puts it into a unique_ptr at once.
    if constexpr (std::is_abstract_v<C>) return nullptr;
    else return new C();
}

}  // namespace detail

/// How a template's value finds its way into a Ref<T>, whatever T is.
struct ReferenceOps {
    // The void pointer must really point to a Ref of the T whose table this is; nothing checks it.
    bool (*assign)(void* ref, Living* target);  // false: the target is of another class
    Living* (*get)(const void* ref);
    const ComponentType* (*target)();  // the class that fits, or a base of those that do; null for objects and interfaces
};
/// How a template binds an event to a method.
struct EventOps {
    // Asked about the method's declared types, before any value is there; call still has the last
    // word about each value.
    bool (*fits)(const Method& method);  // false: the method takes something that this event never tells
    void (*bind)(void* event, Component* target, const Method* method);
};

template <class T>
struct TypeMaker<Ref<T>> {
    // T may be an interface that doesn't derive from Living, hence the dynamic_cast in both
    // directions.
    static constexpr ReferenceOps ops = {
        [](void* ref, Living* target) {
        // A target of the wrong class leaves the Ref empty and returns false. A null target
        // empties it as well, but counts as success.
        T* typed = dynamic_cast<T*>(target);
        *static_cast<Ref<T>*>(ref) = typed;
        return typed != nullptr || !target;
    },
        [](const void* ref) { return dynamic_cast<Living*>(static_cast<const Ref<T>*>(ref)->Get()); },
        []() -> const ComponentType* {
        if constexpr (std::is_base_of_v<Component, T>) return &T::StaticType();
        else return nullptr;
    },
    };
    static constexpr Type Make() {
        // Interfaces go under Kind::Component, too; they are told apart by target() returning
        // null.
        Type t{std::is_same_v<T, GameObject> ? Kind::Object : Kind::Component, sizeof(Ref<T>)};
        t.reference = &ops;
        return t;
    }
    static constexpr Type value = Make();
};

template <class T>
struct TypeMaker<AssetRef<T>> {
    static constexpr Type Make() {
        Type t{Kind::Asset, sizeof(AssetRef<T>)};
        // For assets the same field holds the address of the asset class's AssetKind, not a table
        // of functions, so readers must look at the Kind before they cast it.
        t.reference = &T::AssetKind;
        return t;
    }
    static constexpr Type value = Make();
};

template <class... Args>
struct TypeMaker<Event<Args...>> {
    static_assert(sizeof...(Args) <= 1, "an event in a template tells one thing at most");
    template <class T>
    struct Told {
        using Value = detail::ValueOf<T>;
    };
    // Unwraps the Ref as MakeArgument does, so that an event of Ref<T> is matched with methods
    // that take a T.
    template <class T>
    struct Told<Ref<T>> {
        using Value = T;
    };
    template <class T>
    static bool Tells(const Method& method) {
        using Value = typename Told<std::remove_cvref_t<T>>::Value;
        if (method.argument == TypeKey<Value>()) return true;
        const auto told = detail::ComponentClass<Value>();
        // Either may be the base. A method that takes a base of what is told fits each value; one
        // that takes a derived class fits some of them, and call finds out which.
        return told && method.component && (told()->DerivesFrom(*method.component()) || method.component()->DerivesFrom(*told()));
    }
    // A method without an argument fits any event. For an event that tells nothing the fold over
    // no types is false, so methods that want an argument are turned down.
    static bool Fits(const Method& method) { return !method.argument || (Tells<Args>(method) || ...); }
    static void Bind(void* event, Component* target, const Method* method) {
        // The target is added as owner, so the binding ends with it and the captured pointer isn't
        // used after that. The Method is captured by address and must outlive the event; those
        // from METHODS are static.
        static_cast<Event<Args...>*>(event)->Add(target, [target, method](Args... args) {
            bool fits;
            if constexpr (sizeof...(Args) == 0) fits = method->call(*target, {});
            else fits = method->argument ? method->call(*target, MakeArgument(args...)) : method->call(*target, {});
            // Reached when the method wants a derived class and this value is of another one, or
            // when a reference is wanted and the value is null.
            if (!fits) LogError(std::string("event's argument doesn't fit method ") + method->name);
        });
    }
    static constexpr EventOps ops = {&Fits, &Bind};
    static constexpr Type Make() {
        Type t{Kind::Event, sizeof(Event<Args...>)};
        t.reference = &ops;
        return t;
    }
    static constexpr Type value = Make();
};

}  // namespace engine

/// In the class's .cpp, once for every component class, with the members that a template may set (there may be none).
#define MEMBERS(C, ...)                                                                                                           \
    struct C::DeclaredMembers {                                                                                                   \
        using Class = C;                                                                                                          \
        static std::span<const engine::Member> All() {                                                                            \
            static const engine::Member members[] = {__VA_OPT__(ENGINE_FOR_EACH(COMPONENT_MEMBER, __VA_ARGS__)){"", 0, nullptr}}; \
            return {members, sizeof members / sizeof members[0] - 1};                                                             \
        }                                                                                                                         \
    };                                                                                                                            \
    const engine::ComponentType& C::StaticType() {                                                                                \
        static const engine::ComponentType type(#C, &BaseComponent::StaticType(), &engine::detail::CreateComponent<C>,            \
                                                DeclaredMembers::All(), DeclaredPhases(), DeclaredStart());                       \
        return type;                                                                                                              \
    }                                                                                                                             \
    [[maybe_unused]] static const engine::ComponentType& C##Registered = C::StaticType();

// The name in templates is the member's spelling, so renaming a member changes what they must say.
// Class is the alias inside DeclaredMembers, which as a nested struct may reach private members.
// MEMBERS puts an empty row after these, so that the array is valid without any member, and leaves
// it out of the count: two members make three rows and a span of two.
#define COMPONENT_MEMBER(m) {#m, ENGINE_OFFSET(Class, m), engine::TypeOf<decltype(Class::m)>()},

/// The same for a class template, in its header: TEMPLATE_MEMBERS((class T, class S), UISource, (T, S), source).
#define TEMPLATE_MEMBERS(PARAMETERS, C, ARGUMENTS, ...)                                                                              \
    template <ENGINE_STRIP PARAMETERS>                                                                                               \
    struct C<ENGINE_STRIP ARGUMENTS>::DeclaredMembers {                                                                              \
        using Class = C<ENGINE_STRIP ARGUMENTS>;                                                                                     \
        static std::span<const engine::Member> All() {                                                                               \
            static const engine::Member members[] = {__VA_OPT__(ENGINE_FOR_EACH(COMPONENT_MEMBER, __VA_ARGS__)){"", 0, nullptr}};    \
            return {members, sizeof members / sizeof members[0] - 1};                                                                \
        }                                                                                                                            \
    };                                                                                                                               \
    template <ENGINE_STRIP PARAMETERS>                                                                                               \
    const engine::ComponentType& C<ENGINE_STRIP ARGUMENTS>::StaticType() {                                                           \
        static const engine::ComponentType type(#C, &BaseComponent::StaticType(), nullptr, DeclaredMembers::All(), DeclaredPhases(), \
                                                DeclaredStart());                                                                    \
        return type;                                                                                                                 \
    }

/// In the class's .cpp: the methods that a template may bind to events or others call by name. None or one argument each.
#define METHODS(C, ...)                                                                               \
    struct C::DeclaredMethods {                                                                       \
        using Class = C;                                                                              \
        static std::span<const engine::Method> All() {                                                \
            static const engine::Method methods[] = {ENGINE_FOR_EACH(COMPONENT_METHOD, __VA_ARGS__)}; \
            return methods;                                                                           \
        }                                                                                             \
    };                                                                                                \
    static const engine::detail::MethodRegistration C##MethodsRegistered(C::StaticType(), C::DeclaredMethods::All());
// Callers find the method by this spelling. An overloaded method can't be listed, since its name
// alone doesn't say which one is meant.
#define COMPONENT_METHOD(m) engine::detail::MakeMethod<&Class::m>(#m),
