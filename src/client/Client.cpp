/*
 * Collects the start-up hooks that static objects register and builds the client on them. The
 * constructor sets the home folder, runs the hooks by rising order, and then checks what they have
 * left behind, the content folder and the picture atlas, before it opens the first scene. What a
 * player or developer must put right is thrown as a runtime_error.
 */
#include "client/Client.h"

#include <stdexcept>
#include <system_error>

#include "content/ContentFiles.h"
#include "core/AppPath.h"
#include "core/AssertApplicationRunning.h"
#include "engine/base/Guard.h"
#include "engine/base/Sort.h"
#include "engine/device/Window.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/ui/UISprite.h"
#include "text/Words.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// A local static is made at the first call, so hooks in other source files can register during
// static initialisation, whose order between files isn't fixed.
std::vector<const StartupHook*>& Hooks() {
    static std::vector<const StartupHook*> hooks;
    return hooks;
}

/// What the log names by its file, as the player reads it who sees no more of the game.
std::string DamagedGame() {
    return std::string(LTOr("ui.startup.damaged", "The game's files are damaged, so it can't open. Please install it again.").View());
}

}  // namespace

StartupHook::StartupHook(int o, const char* n, void (*r)(Client&)) : order(o), name(n), run(r) { Hooks().push_back(this); }

// Until a ViewLoader exists the answer is that for NoView; asking for the width doesn't make one.
float Client::WidestView() {
    const World::Scope here(app.GetWorld());
    const ViewType view = ViewLoader::HasInstance() ? ViewLoader::Instance().CurrentViewType() : ViewType::NoView;
    return Screens::Of(view).fillsWideWindows ? engine::WidestPicture : 16.0f / 9;
}

Client::Client(Renderer& renderer, const ClientOptions& o) : options(o), app(renderer) {
    try {
        AppPath::SetHome(options.home);
    } catch (const std::system_error& error) {  // elsewhere he might find another's company
        throw std::runtime_error("there is no place for your settings: " + std::string(options.home) + " can't be made (" +
                                 error.code().message() + ")");
    }
    // Hooks with the same number must not rely on each other: they register in no fixed order
    // across files.
    Sort(Hooks(), [](const StartupHook* a, const StartupHook* b) { return a->order < b->order; });
    for (const StartupHook* hook : Hooks()) Guarded(hook->name, [&] { hook->run(*this); });
    // Can't be asked before the hooks have run, for the one at -900 sets the folder that is read
    // here.
    if (!ContentFiles::Read("look/look.json"))
        throw std::runtime_error("no content in " + std::string(options.content) + ": run `content make` first");
    // The description is there, yet the hook at -800 made no atlas from it, so a page or the
    // description itself is unusable.
    if (!*UISprite::defaultAtlas) throw std::runtime_error(DamagedGame());

    const String scene = options.scene.empty() ? String("Logo") : options.scene;
    if (const Ptr<const Template> first = LoadAsset<const Template>("scene/" + scene)) {
        app.GetWorld().AddScene(scene);
        first->InstantiateScene(app.GetWorld());
    } else {
        throw std::runtime_error(options.scene.empty() ? DamagedGame() : "there is no scene \"" + std::string(scene) + "\"");
    }
}

// This body runs before the members are destroyed, so the renderer is still there to release the
// atlas.
Client::~Client() {
    AssertApplicationRunning::SetApplicationQuitting(true);
    ContentFiles::whenChanged.Clear();
    Ptr<Atlas>& atlas = *UISprite::defaultAtlas;
    if (atlas) atlas->Release(app.Draw());
    atlas = nullptr;
}

}  // namespace game
