/*
 * Copies and compares records through the member lists of their classes. CopyRecord and SameRecord
 * go over the members and then the base class; CopyValue and SameValue switch over the kind and
 * come back to them for records within. All members take part, also those that one of the stored
 * forms leaves out.
 */
#include "engine/record/Copy.h"

#include <cstring>

namespace engine {
namespace {

void CopyValue(const Type& type, const void* from, void* to) {
    switch (type.kind) {
        case Kind::String:
            *static_cast<String*>(to) = *static_cast<const String*>(from);
            break;
        case Kind::Record:
            CopyRecord(*type.record, from, to);
            break;
        case Kind::RecordPtr:
            // `to` gets a record of its own instead of sharing the one behind `from`.
            if (const void* record = type.ptr->get(from)) CopyRecord(*type.record, record, type.ptr->make(to));
            else type.ptr->reset(to);
            break;
        case Kind::List: {
            type.list->reset(to);
            if (type.list->isNull(from)) break;
            const size_t count = type.list->size(from);
            type.list->resize(to, count);
            void* list = const_cast<void*>(from);
            for (size_t i = 0; i < count; ++i) CopyValue(*type.element, type.list->at(list, i), type.list->at(to, i));
            break;
        }
        case Kind::Dict: {
            type.dict->reset(to);
            if (type.dict->isNull(from)) break;
            type.dict->makeEmpty(to);
            void* dict = const_cast<void*>(from);
            // The keys of a dictionary differ, so add finds none of them there already and gives a
            // place for each.
            for (size_t i = 0, count = type.dict->size(from); i < count; ++i)
                CopyValue(*type.element, type.dict->valueAt(dict, i), type.dict->add(to, type.dict->keyAt(from, i)));
            break;
        }
        default:
            std::memcpy(to, from, type.size);  // plain values, and references into scenes
    }
}

}  // namespace

void CopyRecord(const RecordType& type, const void* from, void* to) {
    // CopyValue empties a list before it fills it, so a record copied onto itself would lose its
    // lists and dictionaries.
    if (from == to) return;
    for (const Member& member : type.members) CopyValue(*member.type, member.In(from), member.In(to));
    if (type.base) CopyRecord(*type.base, from, to);
}

bool SameRecord(const RecordType& type, const void* a, const void* b) {
    for (const Member& member : type.members)
        if (!SameValue(*member.type, member.In(a), member.In(b))) return false;
    return !type.base || SameRecord(*type.base, a, b);
}

bool SameValue(const Type& type, const void* a, const void* b) {
    switch (type.kind) {
        case Kind::Float:
            // By value and not by bytes: 0 equals -0, and a NaN differs even from itself.
            return *static_cast<const float*>(a) == *static_cast<const float*>(b);
        case Kind::Double:
            return *static_cast<const double*>(a) == *static_cast<const double*>(b);
        case Kind::String: {
            const String &x = *static_cast<const String*>(a), &y = *static_cast<const String*>(b);
            // Asked on its own, so that null and empty differ whatever == makes of them.
            return x == y && x.IsNull() == y.IsNull();
        }
        case Kind::Record:
            return SameRecord(*type.record, a, b);
        case Kind::RecordPtr: {
            const void *x = type.ptr->get(a), *y = type.ptr->get(b);
            // One record that both share, or null on both sides, is equal without a look at the
            // members; null on one side alone is not.
            return x == y || (x && y && SameRecord(*type.record, x, y));
        }
        case Kind::List: {
            const size_t count = type.list->size(a);
            if (count != type.list->size(b) || type.list->isNull(a) != type.list->isNull(b)) return false;
            for (size_t i = 0; i < count; ++i)
                if (!SameValue(*type.element, type.list->at(const_cast<void*>(a), i), type.list->at(const_cast<void*>(b), i))) return false;
            return true;
        }
        case Kind::Dict: {
            const size_t count = type.dict->size(a);
            if (count != type.dict->size(b) || type.dict->isNull(a) != type.dict->isNull(b)) return false;
            // Compared place by place: the same entries in another order count as different.
            for (size_t i = 0; i < count; ++i)
                if (!SameValue(*type.key, type.dict->keyAt(a, i), type.dict->keyAt(b, i)) ||
                    !SameValue(*type.element, type.dict->valueAt(const_cast<void*>(a), i), type.dict->valueAt(const_cast<void*>(b), i)))
                    return false;
            return true;
        }
        default:
            return std::memcmp(a, b, type.size) == 0;
    }
}

}  // namespace engine
