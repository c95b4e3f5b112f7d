/*
 * Keeps the register of component classes and answers questions about them by walking from a class
 * up through its bases. Each ComponentType enters itself when it is constructed; lookups by name
 * and the order of updates then draw on that one registry. Switching a component on or off is
 * passed to the World here.
 */
#include "engine/object/Component.h"

#include "engine/base/Dict.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace engine {
namespace {

struct TypeRegistry {
    std::vector<const ComponentType*> all;
    Dict<String, const ComponentType*> byName;
    Dict<String, int> order;
};
// Built at first use, because types may be constructed as statics of other source files, before a
// global here would be ready.
TypeRegistry& Registry() {
    static TypeRegistry registry;
    return registry;
}

}  // namespace

ComponentType::ComponentType(const char* n, const ComponentType* b, Component* (*c)(), std::span<const Member> m, uint8_t p, bool s)
    : name(n), base(b), create(c), members(m), phases(p), hasStart(s) {
    Registry().all.push_back(this);
    // Abstract classes have no `create`: they appear in All, but Find doesn't know them.
    if (create && !Registry().byName.Add(name, this)) LogError(std::string("two component classes are named ") + name);
}

const Member* ComponentType::FindMember(std::string_view wanted) const {
    // The search starts at the class itself, so a member hides one of the same name in a base.
    for (const ComponentType* type = this; type; type = type->base)
        for (const Member& member : type->members)
            if (wanted == member.name) return &member;
    return nullptr;
}

const Method* ComponentType::FindMethod(std::string_view wanted) const {
    for (const ComponentType* type = this; type; type = type->base)
        for (const Method& method : type->methods)
            if (wanted == method.name) return &method;
    return nullptr;
}

bool ComponentType::DerivesFrom(const ComponentType& other) const {
    for (const ComponentType* type = this; type; type = type->base)
        if (type == &other) return true;
    return false;
}

int ComponentType::Order() const {
    // A class without a place of its own takes that of its nearest listed base. With the table A,
    // B, a class derived from B gets 1, and one with no listed base INT32_MAX.
    for (const ComponentType* type = this; type; type = type->base)
        if (const int* order = Registry().order.Find(type->name)) return *order;
    return INT32_MAX;
}

const ComponentType* ComponentType::Find(std::string_view name) { return Registry().byName.ValueOf(name); }
std::span<const ComponentType* const> ComponentType::All() { return Registry().all; }

void ComponentType::SetOrder(std::span<const char* const> names) {
    Registry().order.clear();
    for (const char* name : names) Registry().order.Add(name, int(Registry().order.size()));
}

const ComponentType& Component::StaticType() {
    static const ComponentType type("Component", nullptr, nullptr, {}, 0, false);
    return type;
}

World& Component::GetWorld() const { return object->GetWorld(); }
bool Component::IsActive() const { return enabled && object->IsActive(); }

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    // Under an inactive object only the flag changes, as the component isn't active either way.
    if (!object->IsActive()) return;
    if (value) GetWorld().GoLive(*this);
    else GetWorld().GoQuiet(*this);
}

}  // namespace engine
