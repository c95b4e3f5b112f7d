#pragma once

#include <deque>

#include "engine/json/Json.h"
#include "engine/record/Type.h"
#include "tools/content/made/Plan.h"

namespace engine {
struct ComponentType;
}

namespace content {

/// One thing that a class wants to have in its template.
struct Source {
    std::string name;                              // the member's, or the method's
    int owner = -1;                                // the panel or list entry whose class declares it; -1: the screen itself
    const engine::Member* field = nullptr;         // null: a method
    int index = -1;                                // in an array of objects
    const engine::ComponentType* type = nullptr;   // the class that fits; null for plain objects
    const engine::ComponentType* entry = nullptr;  // of a list: its entries' class
    std::vector<std::string> methods{};            // of `owner`'s class, which its event calls
    const engine::Json* made = nullptr;            // what the class said of it
    std::string switcher{};                        // the record's class, of what shows and hides others
};

/// Turns component classes into the declarations that screens are laid out from.
class ClassReader {
public:
    /// The members of a class as a screen shows them, those of its panels within.
    std::vector<DeclaredMember> Read(const engine::ComponentType& type, int owner = -1);
    const Source& SourceOf(int index) const { return sources[size_t(index)]; }
    size_t Count() const { return sources.size(); }

    /// What a class said for itself, and its bases before it.
    static engine::Ptr<const engine::Json> MadeOf(const engine::ComponentType& type);
    static bool Is(const engine::ComponentType& type, std::string_view base);  // by name: class templates have many types
    /// The class itself, or the first that derives from it and can be made. Null when there is none.
    static const engine::ComponentType* Concrete(const engine::ComponentType& type);

private:
    void ReadClass(const engine::ComponentType& type, int owner, std::vector<DeclaredMember>& members);
    void ReadField(const engine::Member& field, const engine::Type& fieldType, int index, int owner, const engine::Json& made,
                   std::vector<DeclaredMember>& members);
    void ReadMethods(const engine::ComponentType& type, int owner, const engine::Json& made, std::vector<DeclaredMember>& members);
    void ReadSwitcher(const engine::Member& field, int owner, const engine::Json& made, std::vector<DeclaredMember>& members);
    int AddSource(Source source);

    std::deque<Source> sources;
    std::vector<const engine::ComponentType*> open;  // whose panels are being read: none holds itself
    std::vector<engine::Ptr<const engine::Json>> texts;
};

}  // namespace content
