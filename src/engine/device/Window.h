#pragma once

#include <memory>
#include <stdexcept>
#include <utility>

#include "engine/base/Func.h"
#include "engine/base/String.h"
#include "engine/input/InputEvent.h"

namespace engine {

class Renderer;

/// Width by height that a picture fills at most in a wide window.
constexpr float WidestPicture = 13.0f / 6;

struct WindowOptions {
    String title = "Lantern Road";
    int width = 1280, height = 720;
    bool visible = true;  // false: draws offscreen, with no display
};

/// This machine has nothing to show a window on.
struct NoScreen : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The one window of the process with its graphics context, which stays open until the process ends.
class Window {
public:
    static Window& Open(const WindowOptions& options);
    /// For what a player must know when the game can't show it: a message of the system's own, until it is closed.
    static void Tell(const String& title, const String& message);
    virtual ~Window() = default;

    virtual Renderer& Draw() = 0;
    /// Hands over what happened since the last call, in order.
    virtual void Poll(const Func<void(const InputEvent&)>& handler) = 0;
    /// From the next frame on; beside it the window is black.
    virtual void SetWidest(float shape) = 0;
    virtual std::pair<int, int> Size() const = 0;
    /// In the middle of the screen, and no larger than that.
    virtual void SetSize(int width, int height) = 0;
    /// F11 changes it, too.
    virtual bool FillsScreen() const = 0;
    virtual void FillScreen(bool on) = 0;
    /// With its frame, by the button in it.
    virtual bool IsMaximized() const = 0;
    virtual void Maximize() = 0;
    /// False while it is minimised or on another desktop.
    virtual bool IsSeen() const = 0;
    /// Shows what was drawn; waits for the display.
    virtual void Swap() = 0;
    virtual void SetTextInput(bool on, float x, float y, float height) = 0;  // where the input method may open
    virtual String Clipboard() const = 0;
    virtual void SetClipboard(const String& text) = 0;
};

}  // namespace engine
