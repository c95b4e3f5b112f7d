#pragma once

#include <memory>

#include "core/Game.h"
#include "engine/app/Application.h"

namespace game {

struct ClientOptions {
    String home = "home";              // what this installation keeps
    String content = "build/content";  // what the content tool has made
    String servers = {};               // one line of JSON with the ports of servers on this machine; empty: as configured
    String scene = {};                 // where to begin; empty: at the beginning
};

/// The game on top of the engine: brings in the content, runs the start-up hooks and opens the first scene.
class Client {
public:
    Client(Renderer& renderer, const ClientOptions& options);
    ~Client();

    Application& App() { return app; }
    const ClientOptions& Options() const { return options; }
    /// How wide the screen that is open lets its picture become.
    float WidestView();

private:
    ClientOptions options;
    Application app;
};

/// What a feature does when the program starts, after the content is there and before the first scene. Made as a static object;
/// lower numbers run first.
struct StartupHook {
    int order;
    const char* name;
    void (*run)(Client& client);
    StartupHook(int order, const char* name, void (*run)(Client& client));
};

}  // namespace game
