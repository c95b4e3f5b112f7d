#pragma once

#include <memory>

#include "engine/input/InputEvent.h"
#include "engine/object/World.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/ui/UISystem.h"

namespace engine {

class Audio;

/// One client's world with its picture and its input. Whoever has a window or a test calls Frame. A thread that has made an application
/// is in its world; where there are several, World::Scope says for which one it speaks.
class Application {
public:
    explicit Application(Renderer& renderer);
    ~Application();

    /// One frame, in the order in which things happen.
    void Frame(float seconds);
    void Handle(const InputEvent& event);
    bool WantsToQuit() const { return quitting; }
    void Quit() { quitting = true; }

    World& GetWorld() { return world; }
    UISystem& Ui() { return ui; }
    Renderer& Draw() { return renderer; }
    AtlasPages& Pages() { return pages; }
    Audio& Sound() { return *audio; }  // silent until it is given a device
    static Application* Instance();    // of the world that this thread is in; null for none

    /// Work from other threads, before anything else of a frame. Set by the game.
    Func<void(float seconds)> beforeFrame;
    Event<const InputEvent&> SystemEvent;  // background, foreground, low memory ...
    double Seconds() const { return seconds; }
    /// The shortest time from one frame to the next, for whoever calls Frame by a real clock.
    float frameSeconds = 0;
    /// Where nobody looks, one frame of so many is drawn; who takes a photograph draws before.
    int drawnOf = 1;
    void DrawFrame();

private:
    Renderer& renderer;
    AtlasPages pages;
    GlyphAtlas glyphs;
    std::unique_ptr<Audio> audio;
    World world;
    UISystem& ui;
    double seconds = 0;
    int frames = 0;
    bool quitting = false;
};

}  // namespace engine
