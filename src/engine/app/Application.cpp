/*
 * Ties one world to a renderer, sound and input, and drives it. Handle sorts events between the
 * interface and the SystemEvent listeners; Frame moves everything on by one step, draws and then
 * sweeps the world. Handle, Frame and DrawFrame enter the world first, because `running` and
 * `GlyphAtlas::current` hold one value per world.
 */
#include "engine/app/Application.h"

#include "engine/audio/Audio.h"
#include "engine/base/Background.h"
#include "engine/base/Guard.h"
#include "engine/input/Buttons.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

static PerWorld<Application*> running;

Application* Application::Instance() {
    Application* const* const found = running.Find();
    return found ? *found : nullptr;
}

// The world is entered while `ui` is being initialised, so the two assignments in the body already
// go to this world's slots.
Application::Application(Renderer& r)
    : renderer(r), pages(r), glyphs(pages), audio(std::make_unique<Audio>()), ui(world.Enter().Service<UISystem>()) {
    *running = this;
    *GlyphAtlas::current = &glyphs;
}

Application::~Application() {
    const World::Scope here(world);
    world.Quit();
    world.End();  // its objects may still ask for the application
    *GlyphAtlas::current = nullptr;
    *running = nullptr;
    FinishBackground();
}

/// What holds something when the window is left ends far away from it, where letting go means no.
static void LetGo(UISystem& ui) {
    // A copy, since handling a release may change the interface's own list during the loop.
    const std::vector<UITouch> touches = ui.Touches();
    for (const UITouch& touch : touches) {
        if (!touch.down) continue;
        InputEvent up;
        up.kind = InputEvent::Kind::PointerUp;
        up.finger = touch.finger;
        up.position = {-10, -10};
        Guarded("input", [&] { ui.Handle(up); });
    }
}

void Application::Handle(const InputEvent& event) {
    const World::Scope here(world);
    switch (event.kind) {
        case InputEvent::Kind::Quit:
            Quit();
            break;
        case InputEvent::Kind::Unfocus:
        case InputEvent::Kind::Background:
            // Touches are released before the listeners hear that the window was left.
            LetGo(ui);
            [[fallthrough]];
        case InputEvent::Kind::Resized:
        case InputEvent::Kind::Focus:
        case InputEvent::Kind::Foreground:
        case InputEvent::Kind::LowMemory:
            SystemEvent(event);
            break;
        case InputEvent::Kind::KeyDown:
        case InputEvent::Kind::KeyUp:
        case InputEvent::Kind::Wheel:
            SystemEvent(event);  // for whoever plays with them
            [[fallthrough]];
        default:
            // What carries SecondButton as its finger goes to the listeners and not to the
            // interface.
            if (event.finger == SecondButton) SystemEvent(event);
            else Guarded("input", [&] { ui.Handle(event); });
    }
}

void Application::Frame(float delta) {
    const World::Scope here(world);
    seconds += double(delta);
    if (beforeFrame) Guarded("posted work", [&] { beforeFrame(delta); });
    ui.Update();
    world.Step(delta);
    audio->Frame(delta);

    // With `drawnOf` at 3, frames 3, 6 and 9 are drawn, while the world is stepped and swept in
    // all of them. It is a divisor and must not be 0.
    if (++frames % drawnOf == 0) DrawFrame();
    world.Sweep();
}

void Application::DrawFrame() {
    const World::Scope here(world);
    world.Service<SceneSystem>().Draw(renderer);
    pages.NextFrame();
    ui.Draw(renderer);
    renderer.Present();
}

}  // namespace engine
