#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/GameObject.h"

namespace engine {
class UICamera;
}

namespace game {

/// Makes a page smaller where the window is narrower than what stands on it, so that tablets cut nothing off at the sides. Layouts that
/// need it get it by themselves.
class UIFitWidth : public Component {
    COMPONENT(UIFitWidth, Component)
public:
    /// The page that an object stands on has been made smaller: its sides are where they were drawn.
    static bool IsShrunkAround(const GameObject& object);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Back {
        Ref<GameObject> object;
        Vec3 place;
    };
    int width = 1280;             // units that the page takes
    List<Ref<GameObject>> backs;  // what lies behind the page, or along the whole window: it stays as it is
    List<Back> _backs;
    Ref<UICamera> _cam;
    float _scale = 1, _backsScale = 1;
};

}  // namespace game
