/*
 * Looks through a record, depth first, for the first absent record in a list or dictionary and
 * gives the path to it. InValue returns the end of the path, and each caller puts its own piece in
 * front, so an empty text means that nothing is missing.
 */
#include "engine/record/Gaps.h"

namespace engine {
namespace {

std::string InValue(const Type& type, const void* value, bool mayBeNull, bool mayHoldNull) {
    void* place = const_cast<void*>(value);
    switch (type.kind) {
        case Kind::Record:
            return FindGap(*type.record, value);
        case Kind::RecordPtr:
            if (const void* record = type.ptr->get(value)) return FindGap(*type.record, record);
            return mayBeNull ? "" : " is absent";
        case Kind::List:
            // Relies on the order of Kind: what can hold records must stand from Record to Dict.
            if (type.element->kind < Kind::Record || type.element->kind > Kind::Dict) break;  // numbers, words: most lists
            for (size_t i = 0, count = type.list->size(value); i < count; ++i)
                if (const std::string gap = InValue(*type.element, type.list->at(place, i), mayHoldNull, mayHoldNull); !gap.empty())
                    return "[" + std::to_string(i) + "]" + gap;
            break;
        case Kind::Dict:
            if (type.element->kind < Kind::Record || type.element->kind > Kind::Dict) break;
            // The number in braces is the entry's place, not its key: {2} is the third.
            for (size_t i = 0, count = type.dict->size(value); i < count; ++i)
                if (const std::string gap = InValue(*type.element, type.dict->valueAt(place, i), mayHoldNull, mayHoldNull); !gap.empty())
                    return "{" + std::to_string(i) + "}" + gap;
            break;
        default:
            break;
    }
    return "";
}

}  // namespace

std::string FindGap(const RecordType& type, const void* record) {
    // A member itself may be null; only what its lists hold is asked for.
    for (const Member& member : type.members)
        if (const std::string gap = InValue(*member.type, member.In(record), true, member.mayHoldNull); !gap.empty())
            return "." + (member.name + gap);
    return type.base ? FindGap(*type.base, record) : "";
}

}  // namespace engine
