#pragma once

#include "engine/record/Type.h"
#include "tools/content/layout/Names.h"

namespace engine {
struct ComponentType;
}

namespace content {

/// One thing that a class can show: a member, or a method that a button calls.
struct DeclaredMember {
    std::string name;
    MemberKind kind = MemberKind::None;           // None: a place, or a part that only comes and goes
    const engine::ComponentType* type = nullptr;  // of a panel its class, of a list that of its entries
    std::vector<DeclaredMember> members{};        // of that class
};

/// Reads component classes as those see them who draw their layouts.
class ClassReader {
public:
    /// What the class shows, and its panels within.
    std::vector<DeclaredMember> Read(const engine::ComponentType& type);

    static bool Is(const engine::ComponentType& type, std::string_view base);  // by name: class templates have many types
    /// The class itself, or the first that derives from it and can be made. Null when there is none.
    static const engine::ComponentType* Concrete(const engine::ComponentType& type);

private:
    void ReadClass(const engine::ComponentType& type, std::vector<DeclaredMember>& members);
    void ReadField(const engine::Member& field, const engine::Type& fieldType, std::vector<DeclaredMember>& members);

    std::vector<const engine::ComponentType*> open;  // whose panels are being read: none holds itself
};

}  // namespace content
