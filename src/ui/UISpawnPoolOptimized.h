#pragma once

#include <algorithm>
#include <deque>
#include <vector>

#include "core/Game.h"
#include "core/VantorHelper.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace game {

/// For what comes and goes many times a second, like the numbers over a blow: instances of one template that are never switched, moved in
/// the tree or destroyed. Those that nobody has stand far outside the picture.
template <class T>
class UISpawnPoolOptimized {
public:
    UISpawnPoolOptimized(int initCapacity, GameObject& parent, Ptr<const Template> prefab) : _prefab(std::move(prefab)), _parent(&parent) {
        Grow(initCapacity);
    }

    const Ptr<const Template>& Prefab() const { return _prefab; }
    /// The one that has waited longest, where it stands: the caller places it. Null when the parent has gone or the template has no T.
    T* Pop() {
        if (_queue.empty()) Grow(2);
        if (_queue.empty() || !_queue.front()) return nullptr;
        T& instance = *_queue.front();
        _queue.pop_front();
        _spawned.push_back(&instance.Object());
        return &instance;
    }
    /// False, and nothing happens, when it isn't out of this pool.
    bool Push(T& instance) {
        const auto found = std::find(_spawned.begin(), _spawned.end(), &instance.Object());
        if (found == _spawned.end()) return false;
        _spawned.erase(found);
        _queue.push_back(&instance);
        instance.Object().SetLocalPosition(_subspacePos);
        return true;
    }
    bool IsSpawned(const GameObject& instance) const { return std::find(_spawned.begin(), _spawned.end(), &instance) != _spawned.end(); }

private:
    void Grow(int count) {
        for (int i = 0; i < count && _prefab && _parent; ++i) {
            GameObject& object = _prefab->Instantiate(_parent->GetWorld(), _parent.Get());
            object.SetLocalPosition(_subspacePos);
            VantorHelper::SetLayer(object, _parent->Layer());
            if (T* instance = object.template Get<T>()) {
                _queue.push_back(instance);
                continue;
            }
            LogError(_prefab->Path() + ": no " + T::StaticType().name + " on its root");
            object.Destroy();
            return;
        }
    }

    static constexpr Vec3 _subspacePos{20000, 20000, 20000};
    Ptr<const Template> _prefab;
    Ref<GameObject> _parent;
    std::deque<Ref<T>> _queue;
    std::vector<const GameObject*> _spawned;  // in the order in which they went out
};

}  // namespace game
