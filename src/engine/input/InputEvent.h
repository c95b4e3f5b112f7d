#pragma once

#include <cstdint>

#include "engine/base/Math.h"
#include "engine/base/String.h"

namespace engine {

/// Keys that the game knows. Others arrive as Other.
enum class Key : uint8_t {
    None,
    Other,
    Escape,
    Back,
    Enter,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    Space,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Num0,
    Num1,
    Num2,
    Num3,
    Num4,
    Num5,
    Num6,
    Num7,
    Num8,
    Num9,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
};

/// One thing that the player or the system did. Positions are shares of the window: 0,0 top left, 1,1 bottom right.
struct InputEvent {
    enum class Kind : uint8_t {
        PointerDown,
        PointerMove,
        PointerUp,  // `finger`: 0 is the mouse, touches count from 1
        Wheel,      // `delta`
        KeyDown,
        KeyUp,      // `key`, with `shift` and `control`
        Text,       // typed text, finished by the input method
        Composing,  // text that the input method still works on
        Resized,
        Focus,
        Unfocus,
        Background,
        Foreground,
        LowMemory,
        Quit,
    };
    Kind kind{};
    int finger = 0;
    Vec2 position;
    Vec2 delta;
    Key key = Key::None;
    bool shift = false, control = false;
    String text;
};

}  // namespace engine
