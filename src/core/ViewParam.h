#pragma once

#include <any>

#include "core/Game.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

class ViewBase;

/// What a view is started with, and where it keeps what must survive visits to other views: the parameter stays with its entry of
/// the view stack, the view itself is cached and started anew.
class ViewParam {
public:
    virtual ~ViewParam() = default;

    bool ContainsMetaData(const String& key) const { return _metaData.Contains(key); }
    template <class T>
    void SetMetaData(const String& key, const T& value) {
        _metaData[key] = value;
    }
    /// An absent key reads as T's default; a value of another type is an error.
    template <class T>
    T GetMetaData(const String& key) const {
        const std::any* value = _metaData.Find(key);
        return value ? std::any_cast<T>(*value) : T();
    }
    void DeleteMetaDeata(const String& key) {
        if (!key.empty()) _metaData.Remove(key);
    }

    /// Runs once, right after the view has next been started.
    void ReserveStartupAction(Func<void(ViewBase&)> action) { _reservedStartupActions.push_back(std::move(action)); }
    void DoAndClearStartupActions(ViewBase& view);

protected:
    ViewParam() = default;

private:
    Dict<String, std::any> _metaData;
    List<Func<void(ViewBase&)>> _reservedStartupActions;
};

}  // namespace game
