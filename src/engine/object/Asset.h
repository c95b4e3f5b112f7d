#pragma once

#include "engine/base/Func.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {

/// A shared thing that templates name by its path: a template, texture, sound, material ...
///
/// A class T becomes one by `static constexpr const char* AssetKind = "texture";`. Whoever can load such things
/// sets the loader once; without one, or for an unknown path, the asset is absent and the loader has said so.
template <class T>
struct AssetLoader {
    static inline Func<Ptr<T>(const String& path)> load;
};

template <class T>
Ptr<T> LoadAsset(const String& path) {
    return AssetLoader<T>::load && !path.empty() ? AssetLoader<T>::load(path) : nullptr;
}

/// What templates know of a member that names an asset.
class AssetPath {
public:
    const String& Path() const { return path; }
    void SetPath(const String& value) {
        path = value;
        tried = false;
    }

protected:
    String path;
    mutable bool tried = false;
};

/// A member that names an asset. Loaded at first use, then kept.
template <class T>
class AssetRef : public AssetPath {
public:
    AssetRef() = default;
    AssetRef(const String& p) { path = p; }
    AssetRef(Ptr<T> a) : asset(std::move(a)) { tried = true; }

    bool IsSet() const { return tried || !path.empty(); }
    const Ptr<T>& Get() const {
        if (!tried) {
            tried = true;
            asset = LoadAsset<T>(path);
        }
        return asset;
    }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return Get().get(); }

private:
    mutable Ptr<T> asset;
};

}  // namespace engine
