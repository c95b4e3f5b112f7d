#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace engine {

class World;
class Scene;
class UIPanel;
class UIWidget;

/// A node of a scene: a name, a place, children and components. Made by a World, destroyed through it.
class GameObject final : public Living {
public:
    // ---- identity ----
    const String& Name() const { return name; }
    void SetName(const String& value) { name = value; }
    const String& Tag() const { return tag; }
    void SetTag(const String& value) { tag = value; }
    int Layer() const { return layer; }
    void SetLayer(int value);  // calls LayerChanged handlers of the world, so that panels and physics follow at once
    World& GetWorld() const { return *world; }

    // ---- activity ----
    bool ActiveSelf() const { return activeSelf; }
    /// Active with all above it.
    bool IsActive() const { return active; }
    /// The hooks of everything that this switches on or off run inside the call. Switching off ends routines for good.
    void SetActive(bool value);

    // ---- tree ----
    GameObject* Parent() const { return parent; }
    /// Keeps the place in the world, or with `keepLocal` the place below the parent.
    void SetParent(GameObject* value, bool keepLocal = false);
    const std::vector<std::unique_ptr<GameObject>>& Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    bool IsBelow(const GameObject& other) const;  // or is it
    /// A direct child, or with slashes one further down. Dying ones are not found.
    GameObject* Find(std::string_view path) const;
    /// The first below (depth first) with this name, ignoring case.
    GameObject* FindDeep(std::string_view name) const;

    // ---- place ----
    Vec3 LocalPosition() const { return localPosition; }
    void SetLocalPosition(Vec3 value);
    Quat LocalRotation() const { return localRotation; }
    void SetLocalRotation(Quat value);
    /// Degrees from 0 up to 360, exactly as they were set.
    Vec3 LocalAngles() const;
    void SetLocalAngles(Vec3 degrees);
    Vec3 LocalScale() const { return localScale; }
    void SetLocalScale(Vec3 value);
    void SetLocalScale(float value) { SetLocalScale(Vec3{value, value, value}); }
    const Mat4& WorldMatrix() const;
    Vec3 Position() const;
    void SetPosition(Vec3 value);
    Quat Rotation() const;
    void SetRotation(Quat value);
    /// Raised by every change of the world matrix: caches compare it.
    uint32_t PlaceVersion() const;

    // ---- components ----
    template <class C>
    C& Add() {
        return static_cast<C&>(Add(C::StaticType()));
    }
    Component& Add(const ComponentType& type);  // throws for an abstract class
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    /// The first by class, base or interface, in the order in which they were added. Null when there is none.
    template <class T>
    T* Get() const {
        for (const auto& c : components)
            if (T* found = Cast<T>(c.get())) return found;
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    T* GetInParent() const {  // here first, then upwards
        for (const GameObject* at = this; at; at = at->parent)
            if (T* found = at->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* GetInChildren(bool withInactive = false) const {  // here first, then depth first
        if (dying || (!withInactive && !active)) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const auto& child : children)
            if (T* found = child->GetInChildren<T>(withInactive)) return found;
        return nullptr;
    }
    template <class T>
    void GetAllInChildren(std::vector<T*>& found, bool withInactive = false) const {
        if (dying || (!withInactive && !active)) return;
        for (const auto& c : components)
            if (T* typed = Cast<T>(c.get())) found.push_back(typed);
        for (const auto& child : children) child->GetAllInChildren(found, withInactive);
    }

    void Destroy();

    // The interface's own marks, so that widgets find what they belong to in a few steps upwards.
    UIPanel* panel = nullptr;    // the live panel on this very object
    UIWidget* widget = nullptr;  // the live widget on it; the first, if there are several

    ~GameObject() override;

private:
    friend class World;
    friend class Component;
    friend class Scene;
    GameObject(World& world, const String& name);

    template <class T>
    static T* Cast(Component* c) {
        if (c->IsDying()) return nullptr;
        if constexpr (std::is_same_v<T, Component>) return c;
        else return dynamic_cast<T*>(c);
    }

    void UpdateActivity();  // brings `active` of this tree up to date and runs its hooks
    void MarkActive(bool value, std::vector<Ref<Component>>& changed);
    void MarkDying(bool value);
    void MoveTo(Scene& target);
    void PlaceChanged();
    std::vector<std::unique_ptr<GameObject>>& Siblings() const;

    World* world;
    Scene* scene = nullptr;
    GameObject* parent = nullptr;
    std::vector<std::unique_ptr<GameObject>> children;
    std::vector<std::unique_ptr<Component>> components;
    String name, tag;
    Vec3 localPosition, localScale{1, 1, 1};
    Quat localRotation;
    mutable Vec3 localAngles;
    mutable Mat4 worldMatrix;
    mutable uint32_t placeVersion = 1;
    int layer = 0;
    bool hadRoutines = false;  // so that switching off need not search when there are none
    bool activeSelf = true, active = false;
    bool destroyed = false;  // itself, not only something above it
    mutable bool anglesKnown = true, matrixKnown = false;
};

}  // namespace engine
