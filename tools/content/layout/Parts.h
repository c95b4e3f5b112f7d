#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/record/Type.h"

namespace engine {
class Component;
}

namespace content {

/// Whether members of this type are parts of a page, which a class writes on, switches or fills. Numbers and names have a usual value,
/// which a layout may change; a part that isn't there shows nothing.
bool IsPart(const engine::Type& type);
/// By these lists a layout asks for values and conditions by their names: whether it does is its own affair.
bool IsAskedByName(std::string_view member);

/// What classes find in their templates, and what lacks there.
class Parts {
public:
    void Look(const engine::Component& component, const std::string& path);
    /// Parts that a template lacks and another one has, unless their class says that they may lack (engine/object/MayLack.h).
    std::vector<std::string> Faults() const;

private:
    using Part = std::pair<std::string, std::string>;  // class and member
    void Look(const char* owner, const engine::Member& member, const void* holder, const std::string& path);

    /// Without a member: whatever that class has.
    std::set<Part> ReadMayLack(std::vector<std::string>& faults) const;

    struct Found {
        bool isTaken = false;
        std::set<std::string> lacks;  // paths of templates
    };
    std::map<Part, Found> found;
};

}  // namespace content
