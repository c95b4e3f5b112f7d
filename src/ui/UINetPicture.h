#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace engine {
class UITexture;
}

namespace game {

/// Shows the picture that a row or the operator names: one that is built in, or one of the content network. The screen is usable at
/// once; the picture comes when it comes, unless something else is shown by then.
class UINetPicture : public Component {
    COMPONENT(UINetPicture, Component)
public:
    /// An empty path shows nothing.
    static void Show(const Ref<UITexture>& target, const String& path);

private:
    void Load(const String& path);
    String wanted;
};

}  // namespace game
