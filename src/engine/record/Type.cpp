/*
 * Keeps the program-wide table of record classes and answers lookups by name for records, their
 * members and enumeration values. Each RecordType enters itself while being constructed, so Find
 * and All see just those constructed so far. Member lookup and DerivesFrom both walk the base
 * chain, from the most derived class upwards.
 */
#include "engine/record/Type.h"

#include <charconv>

#include "engine/base/LetterCase.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

// Built on first call, so a static RecordType in another source file can register whatever the
// order of static initialisation.
Dict<String, const RecordType*>& AllRecords() {
    static Dict<String, const RecordType*> all;
    return all;
}

}  // namespace

const char* EnumType::NameOf(int32_t value) const {
    for (const Name& n : names)
        if (n.value == value) return n.name;
    return nullptr;
}

// Exact names win over those differing in case, and names over numbers. The whole text must be a
// number: "12x" returns false, though value already holds 12.
bool EnumType::Parse(std::string_view text, int32_t& value) const {
    for (const Name& n : names) {
        if (text == n.name) {
            value = n.value;
            return true;
        }
    }
    for (const Name& n : names)
        if (SameIgnoringCase(text, n.name)) return value = n.value, true;
    const char* end = text.data() + text.size();
    const auto [at, error] = std::from_chars(text.data(), end, value);
    return error == std::errc() && at == end;
}

const EnumType* EnumNames(const void*) {
    static constexpr EnumType none{"", {}};
    return &none;
}

RecordType::RecordType(const char* n, uint32_t s, const RecordType* b, std::span<const Member> m, Ptr<void> (*c)(), void (*co)(void*),
                       void (*d)(void*))
    : name(n), size(s), base(b), members(m), create(c), construct(co), destroy(d) {
    // Such types are absent from Find and All.
    if (*name == '<') return;  // an instance of a class template: found through its members alone
    if (!AllRecords().Add(name, this)) LogError(std::string("two record classes are named ") + name);
}

/// Member by member this is asked of every record that is read.
static bool IsCalled(const Member& member, std::string_view wanted) {
    const char* name = member.name;
    for (const char c : wanted)
        if (*name == 0 || *name++ != c) return false;
    return *name == 0;
}

// Tries the member after `previous` first, which spares the search when a text keeps the declared
// order. An empty name must not take this path, as it would match the nameless end entry.
const Member* RecordType::FindMember(std::string_view wanted, const Member* previous) const {
    // The table ends with a member without a name.
    if (previous && *previous->name && !wanted.empty() && IsCalled(previous[1], wanted)) return previous + 1;
    for (const RecordType* type = this; type; type = type->base)
        for (const Member& member : type->members)
            if (IsCalled(member, wanted)) return &member;
    return nullptr;
}

bool RecordType::DerivesFrom(const RecordType& other) const {
    for (const RecordType* type = this; type; type = type->base)
        if (type == &other) return true;
    return false;
}

const RecordType* RecordType::Find(std::string_view wanted) { return AllRecords().ValueOf(wanted); }

std::vector<const RecordType*> RecordType::All() {
    std::vector<const RecordType*> all;
    for (const auto& [name, type] : AllRecords()) all.push_back(type);
    return all;
}

}  // namespace engine
