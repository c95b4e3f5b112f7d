#pragma once

namespace game {

class UIPopupBase;

/// For a popup that comes by itself: while it comes up, a touch that was meant for what lay there before does nothing. Keys still work.
struct TouchShield {
    static void Cover(UIPopupBase& popup);
};

}  // namespace game
