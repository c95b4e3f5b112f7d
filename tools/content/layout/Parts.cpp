/*
 * Walks the members of components and of the records within them, and notes for each pair of class
 * and member whether it was found filled and which templates lack it. Faults belongs after the
 * last Look, since a lack counts only once the same part has been found filled somewhere. It then
 * leaves out what the classes excuse by MayLack and reports the rest.
 */
#include "tools/content/layout/Parts.h"

#include <algorithm>

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"

using namespace engine;

namespace content {
namespace {

// A list is there with its first entry, whatever that entry holds. A record held by value has no
// null to test, so one filled part anywhere in it or its bases is enough.
bool IsThere(const Type& type, const void* value) {
    switch (type.kind) {
        case Kind::Object:
        case Kind::Component:
            return static_cast<const ReferenceOps*>(type.reference)->get(value);
        case Kind::List:
            return type.list->size(value) > 0;
        case Kind::RecordPtr:
            return type.ptr->get(value);
        default:  // a record that the class always has: whether anything stands in it
            for (const RecordType* at = type.record; at; at = at->base)
                for (const Member& member : at->members)
                    if (IsPart(*member.type) && IsThere(*member.type, member.In(value))) return true;
            return false;
    }
}

}  // namespace

// Goes by the type alone, without a value: a list is a part when its elements are, a record when
// one member of it or its bases is.
bool IsPart(const Type& type) {
    switch (type.kind) {
        case Kind::Object:
        case Kind::Component:
            return true;
        case Kind::List:
            return IsPart(*type.element);
        case Kind::Record:
        case Kind::RecordPtr:
            for (const RecordType* at = type.record; at; at = at->base)
                for (const Member& member : at->members)
                    if (IsPart(*member.type)) return true;
            return false;
        default:
            return false;
    }
}

bool IsAskedByName(std::string_view member) { return member == "labelFormatters" || member == "switchers"; }

void Parts::Look(const Component& component, const std::string& path) {
    // Each member is filed under the class that declares it, so classes with a common base share
    // the entries of that base.
    for (const ComponentType* type = &component.GetType(); type; type = type->base)
        for (const Member& member : type->members) Look(type->name, member, &component, path);
}

void Parts::Look(const char* owner, const Member& member, const void* holder, const std::string& path) {
    const Type& type = *member.type;
    if (!IsPart(type) || IsAskedByName(member.name)) return;
    const void* value = member.In(holder);
    // This makes the entry even when the part is lacking; ReadMayLack needs it to tell a known
    // part from a misspelt one.
    Found& part = found[{owner, member.name}];
    if (!IsThere(type, value)) {
        // Nothing inside a lacking record is looked at, so one missing record isn't reported again
        // for each of its parts.
        part.lacks.insert(path);
        return;
    }
    part.isTaken = true;

    // For an object or a component the record stays null and the loop doesn't run: the walk goes
    // into records, not through references.
    const auto lookInside = [&](const Type& inner, const void* at) {
        const void* record = inner.kind == Kind::Record ? at : inner.kind == Kind::RecordPtr ? inner.ptr->get(at) : nullptr;
        for (const RecordType* of = inner.record; of && record; of = of->base)
            for (const Member& own : of->members) Look(of->name, own, record, path);
    };
    if (type.kind != Kind::List) return lookInside(type, value);
    for (size_t i = 0, count = type.list->size(value); i < count; ++i)
        lookInside(*type.element, type.list->at(const_cast<void*>(value), i));
}

std::set<Parts::Part> Parts::ReadMayLack(std::vector<std::string>& faults) const {
    std::set<Part> said;
    for (const MayLack* one : MayLack::All()) {
        const std::string names = one->parts;
        if (names.empty()) said.insert({one->owner, ""});
        // With "icon, title" the first round takes 0 to 4, the second starts at 6 and ends at the
        // size of the text, and the next start lies beyond it.
        for (size_t at = 0, end; at < names.size(); at = end + 2) {
            end = std::min(names.find(", ", at), names.size());
            const Part part{one->owner, names.substr(at, end - at)};
            said.insert(part);
            // The empty name sorts before the others, so this finds the first entry of the class.
            // A class that no template showed has none, and its names can't be judged.
            const auto own = found.lower_bound({one->owner, ""});
            const bool isSeen = own != found.end() && own->first.first == one->owner;
            if (isSeen && !found.contains(part)) faults.push_back("MAY_LACK(" + part.first + ", " + part.second + "): it has no such part");
        }
    }
    return said;
}

std::vector<std::string> Parts::Faults() const {
    std::vector<std::string> faults;
    const std::set<Part> mayLack = ReadMayLack(faults);
    for (const auto& [part, where] : found) {
        // A part that was never found filled is no fault, as no template sets the example. The
        // pair with an empty member excuses the whole class.
        if (!where.isTaken || where.lacks.empty() || mayLack.contains({part.first, ""}) || mayLack.contains(part)) continue;
        // Three paths give the first in sorted order "and 2 more".
        const size_t others = where.lacks.size() - 1;
        faults.push_back(*where.lacks.begin() + (others ? " and " + std::to_string(others) + " more" : "") + ": no " + part.first + "." +
                         part.second + ", which others have: show it, or let the class say MAY_LACK(" + part.first + ", " + part.second +
                         ")");
    }
    return faults;
}

}  // namespace content
