/*
 * Keeps the feature records of a company in a short list searched by the address of their
 * RecordType, and gathers the declared parts as members of one shared type.
 */
#include "data/TeamParts.h"

#include <stdexcept>
#include <string>

#include "engine/record/Type.h"

namespace game {

const Ptr<void>* TeamParts::Find(const RecordType& type) const {
    for (const auto& [known, record] : parts)
        if (known == &type) return &record;
    return nullptr;
}

Ptr<void>& TeamParts::Slot(const RecordType& type) {
    if (const Ptr<void>* known = Find(type)) return const_cast<Ptr<void>&>(*known);
    // Adding may move the list, so a reference from an earlier Slot or Find call must not be used
    // afterwards.
    return parts.emplace_back(&type, nullptr).second;
}

RecordType& TeamParts::Declared() {
    static RecordType type("<TeamParts>", sizeof(TeamParts), nullptr, {}, nullptr, nullptr, nullptr);
    return type;
}

void TeamParts::Declare(const Member& part) {
    static std::vector<Member> all = {{"", 0, nullptr}};  // readers expect a last one without a name
    for (const Member& known : Declared().members)
        if (known.type->record == part.type->record || std::string_view(known.name) == part.name)
            throw std::logic_error(std::string("two parts of the company are ") + part.name + ", or are kept in one kind of record");
    all.insert(all.end() - 1, part);
    // Set again each time because the insert may have moved the array.
    Declared().members = {all.data(), all.size() - 1};
}

}  // namespace game
