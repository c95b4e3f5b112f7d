#pragma once

#include <variant>

#include "engine/base/Dict.h"
#include "engine/base/String.h"

namespace game {

/// What an actor keeps in mind by name: draws of its skills, on which their later steps depend.
class Blackboard {
public:
    /// T's own beginning (false, 0, no text) when there is no such value, or one of another kind.
    template <class T>
    T Get(const String& key) const {
        const auto* value = _datas.Find(key);
        const T* found = value ? std::get_if<T>(value) : nullptr;
        return found ? *found : T();
    }
    template <class T>
    void Set(const String& key, T value) {
        _datas[key] = std::move(value);
    }

private:
    Dict<String, std::variant<bool, int32_t, String>> _datas = Empty;
};

}  // namespace game
