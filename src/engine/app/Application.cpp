#include "engine/app/Application.h"

#include "engine/audio/Audio.h"
#include "engine/base/Guard.h"
#include "engine/scene/SceneCamera.h"

namespace engine {
namespace {
Application* running = nullptr;
}

Application* Application::Instance() { return running; }

Application::Application(Renderer& r)
    : renderer(r), pages(r), glyphs(pages), audio(std::make_unique<Audio>()), ui(world.Service<UISystem>()) {
    running = this;
    GlyphAtlas::current = &glyphs;
}

Application::~Application() {
    world.Quit();
    world.End();  // its objects may still ask for the application
    GlyphAtlas::current = nullptr;
    running = nullptr;
}

void Application::Handle(const InputEvent& event) {
    switch (event.kind) {
        case InputEvent::Kind::Quit:
            Quit();
            break;
        case InputEvent::Kind::Resized:
        case InputEvent::Kind::Focus:
        case InputEvent::Kind::Unfocus:
        case InputEvent::Kind::Background:
        case InputEvent::Kind::Foreground:
        case InputEvent::Kind::LowMemory:
            SystemEvent(event);
            break;
        default:
            Guarded("input", [&] { ui.Handle(event); });
    }
}

void Application::Frame(float delta) {
    seconds += double(delta);
    if (beforeFrame) Guarded("posted work", [&] { beforeFrame(delta); });
    ui.Update();
    world.Step(delta);
    audio->Frame(delta);

    if (++frames % drawnOf == 0) DrawFrame();
    world.Sweep();
}

void Application::DrawFrame() {
    world.Service<SceneSystem>().Draw(renderer);
    pages.NextFrame();
    ui.Draw(renderer);
    renderer.Present();
}

}  // namespace engine
