#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/object/Component.h"
#include "engine/ui/UISprite.h"

namespace game {

/// Barro's cart has stopped: told once the report of the battle has been read.
class UIWandererShopOpenAlert : public Component {
    COMPONENT(UIWandererShopOpenAlert, Component)
public:
    /// Waits for the next Show, as long as the cart stands there. However many do, they are told as one.
    static void Push(int64_t closingTime);
    /// Answers when it has been read; false at once if there was nothing to tell.
    static void Show(const Func<void(bool)>& callback);
    /// Whoever touches it stands before the cart.
    void Visit();

private:
    Ref<UITexture> texPortrait;
};

}  // namespace game
