#pragma once

#include <span>
#include <string_view>

#include "engine/base/ForEach.h"
#include "engine/object/Ref.h"

namespace engine {

class GameObject;
class World;
struct ComponentType;
struct Member;
struct Method;

/// One behaviour of a GameObject. Its hooks are called by the World, each under its own guard.
///
/// Classes are declared with COMPONENT in the header and MEMBERS (and METHODS) in the .cpp; see Members.h.
class Component : public Living {
public:
    GameObject& Object() const { return *object; }
    World& GetWorld() const;

    bool Enabled() const { return enabled; }
    void SetEnabled(bool value);
    /// Enabled, and its object is active with all above it.
    bool IsActive() const;

    virtual const ComponentType& GetType() const = 0;
    static const ComponentType& StaticType();

protected:
    virtual void OnCreate() {}  // inside the call that made it, or when its object first becomes active
    virtual void OnEnable() {}
    virtual void OnStart() {}    // before its first update; see World::StartPending
    virtual void OnPhysics() {}  // every step of physics
    virtual void OnUpdate() {}
    virtual void OnAnimate() {}     // after routines and tweens
    virtual void OnLateUpdate() {}  // after animation: cameras, then what follows the picture
    virtual void OnDisable() {}
    virtual void OnDestroy() {}  // at the end of the frame; children can still be moved out
    virtual void OnQuit() {}     // the program ends; nothing is destroyed yet

private:
    friend class GameObject;
    friend class World;
    friend struct ComponentType;
    GameObject* object = nullptr;
    bool enabled = true;
    bool created = false, live = false, started = false;
    bool listed = false;  // in the world's lists of phases
};

/// Where a component takes part in a frame.
enum Phase : uint8_t { PhysicsPhase, UpdatePhase, AnimatePhase, LatePhase, PhaseCount };

/// What the program knows of a component class: its members for templates, its methods for events, its place in a frame.
struct ComponentType {
    const char* name;
    const ComponentType* base;
    Component* (*create)();  // null for abstract classes
    std::span<const Member> members;
    uint8_t phases;  // bit by Phase
    bool hasStart;
    mutable std::span<const Method> methods{};

    ComponentType(const char* name, const ComponentType* base, Component* (*create)(), std::span<const Member> members, uint8_t phases,
                  bool hasStart);

    /// Members and methods of base classes included.
    const Member* FindMember(std::string_view name) const;
    const Method* FindMethod(std::string_view name) const;
    bool DerivesFrom(const ComponentType& other) const;
    /// Classes that run earlier in update and late update stand earlier in the table given to SetOrder; others follow them all.
    int Order() const;

    static const ComponentType* Find(std::string_view name);
    static std::span<const ComponentType* const> All();
    static void SetOrder(std::span<const char* const> names);
};

}  // namespace engine

/// In the class, first: COMPONENT(UIActorLevelUpPopup, UIPopupBase). The base may have type parameters.
#define COMPONENT(C, ...)                                                                                                   \
public:                                                                                                                     \
    struct DeclaredMembers;                                                                                                 \
    struct DeclaredMethods;                                                                                                 \
    using BaseComponent = __VA_ARGS__;                                                                                      \
    static const engine::ComponentType& StaticType();                                                                       \
    const engine::ComponentType& GetType() const override { return StaticType(); }                                          \
    static constexpr uint8_t DeclaredPhases() {                                                                             \
        return uint8_t(!std::is_same_v<decltype(&C::OnPhysics), void (engine::Component::*)()> << engine::PhysicsPhase |    \
                       !std::is_same_v<decltype(&C::OnUpdate), void (engine::Component::*)()> << engine::UpdatePhase |      \
                       !std::is_same_v<decltype(&C::OnAnimate), void (engine::Component::*)()> << engine::AnimatePhase |    \
                       !std::is_same_v<decltype(&C::OnLateUpdate), void (engine::Component::*)()> << engine::LatePhase);    \
    }                                                                                                                       \
    static constexpr bool DeclaredStart() { return !std::is_same_v<decltype(&C::OnStart), void (engine::Component::*)()>; } \
                                                                                                                            \
private:
