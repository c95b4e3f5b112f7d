#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
class Atlas;
class GameObject;
class Template;
}  // namespace engine

namespace game {

/// Gives screens, widgets and popups their templates, by the file name at the end of a path. PrefabLoader keeps them.
struct UILoader {
    static Ptr<const Template> LoadPrefab(const String& path);
    static Ptr<const Template> LoadPopupPrefab(const String& path);
    /// From what is built into the application, usable before any content is there.
    static Ptr<const Template> LoadFromResource(const String& path);
    static Ptr<Atlas> LoadAtlas(const String& path);
    static GameObject* Instantiate(const String& path);

    static void ClearCache();
    static void ClearUnusedCache();
};

}  // namespace game
