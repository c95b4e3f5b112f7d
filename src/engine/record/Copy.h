#pragma once

#include "engine/record/Type.h"

namespace engine {

/// Members copied one by one, records behind them made anew; `to` may exist and keeps its place.
void CopyRecord(const RecordType& type, const void* from, void* to);
/// Null differs from empty.
bool SameRecord(const RecordType& type, const void* a, const void* b);
bool SameValue(const Type& type, const void* a, const void* b);

template <class T>
Ptr<T> Clone(const T& record) {
    const auto copy = std::make_shared<T>();
    CopyRecord(T::Type, &record, copy.get());
    return copy;
}
template <class T>
Ptr<T> Clone(const Ptr<T>& record) {
    return record ? Clone(*record) : nullptr;
}
template <class T>
bool Same(const T& a, const T& b) {
    return SameRecord(T::Type, &a, &b);
}

}  // namespace engine
