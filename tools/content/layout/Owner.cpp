/*
 * Answers for one component class or one record through the same calls, whichever of the two
 * pointers is set, and gathers the JSON given to its members.
 */
#include <algorithm>

#include "engine/object/Component.h"
#include "tools/content/layout/Builder.h"

namespace content {

const engine::Member* Owner::FindMember(std::string_view name) const { return type ? type->FindMember(name) : record->FindMember(name); }

std::vector<const engine::Member*> Owner::Members() const {
    std::vector<const engine::Member*> all;
    // At most one of these loops has anything to walk. Members of the class itself come before
    // those of its bases.
    for (const engine::ComponentType* at = type; at; at = at->base)
        for (const engine::Member& member : at->members) all.push_back(&member);
    for (const engine::RecordType* at = record; at; at = at->base)
        for (const engine::Member& member : at->members) all.push_back(&member);
    return all;
}

std::string Owner::Name() const { return type ? type->name : record->name; }

void Owner::Add(const engine::Member& member, std::string json) {
    // Members are told apart by address. A list gathers, so two calls leave two texts.
    for (auto& [known, list] : values) {
        if (known != &member) continue;
        if (member.type->kind != engine::Kind::List) list.clear();  // the last one counts
        list.push_back(std::move(json));
        return;
    }
    values.push_back({&member, {std::move(json)}});
}

bool Owner::Has(std::string_view name) const {
    return std::any_of(values.begin(), values.end(), [&](const auto& value) { return value.first->name == name; });
}

}  // namespace content
