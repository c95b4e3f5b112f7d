#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Template.h"

namespace game {

/// Reads templates by path, each once. What nobody has asked for in ten minutes is forgotten at the next change of scene.
struct PrefabLoader {
    static Ptr<const Template> Load(const String& path);  // null, with the reason logged, when there is none
    static void ClearCache();
    static void ClearUnusedCache();
};

/// Fills its object with an instance of a template, in place of whatever stood there.
class AutoLoadPrefab : public Component {
    COMPONENT(AutoLoadPrefab, Component)
protected:
    void OnCreate() override;

private:
    String path;
};

}  // namespace game
