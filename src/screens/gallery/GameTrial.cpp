#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "engine/app/Driver.h"
#include "engine/ui/UISystem.h"
#include "screens/gallery/BuiltInRows.h"
#include "screens/minigame/MiniGameUtil.h"
#include "screens/minigame/MiniGameView.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// game NUMBER: one of the stalls' games, at any time. Nobody need have signed in, and no try is used up.
const DriverStep play("game", [](const std::vector<std::string>& words) {
    static bool loads = false, lacksRows = false;
    ViewLoader& loader = ViewLoader::Instance();
    if (loader.IsLoading() || loads) return false;
    if (!BalanceManager::GetMiniGameBalanceData()) {
        if (std::exchange(lacksRows, false)) throw std::runtime_error("there are no rows in the content beside the program");
        loads = true;
        loader.GetWorld().Start(loader, LoadBuiltInRows(&loader, [](bool success) {
                                    loads = false;
                                    lacksRows = !success;
                                }));
        return false;
    }
    if (ViewLoader::IsBeforeContent()) {  // nothing to come back to
        loader.ClearStack();
        loader.PushStackForce(ViewType::NullView);
    }
    MiniGameUtil::Open(MiniGameType(words.size() > 1 ? std::atoi(words[1].c_str()) : 0), 0);
    return true;
});

/// hand SECONDS [MISSES]: plays the game that is open to its end, as somebody who takes about so long for each touch. Of a hundred
/// touches so many come half a second early, or where nothing was asked for.
const DriverStep hand("hand", [](const std::vector<std::string>& words) {
    static const GameObject* wanted = nullptr;
    static double due = 0;
    static bool isDown = false;
    static Vec2 place;
    const auto* view = dynamic_cast<const MiniGameView*>(ViewLoader::Instance().CurrentView());
    if (!view || !view->Mode()) throw std::runtime_error("no game is open");
    Application& app = *Application::Instance();
    const auto touch = [&app](InputEvent::Kind kind, Vec2 at) {
        InputEvent event;
        event.kind = kind;
        event.finger = 1;
        event.position = at;
        app.Handle(event);
    };
    if (std::exchange(isDown, false)) {
        touch(InputEvent::Kind::PointerUp, place);
        return false;
    }
    if (view->IsOver()) return true;
    const double now = app.Seconds();
    if (!view->Mode()->IsStarted) {  // the guide waits for a touch
        constexpr double Reads = 1;
        if (now < due && due < now + Reads) return false;
        due = now + Reads * 0.9;
        touch(InputEvent::Kind::PointerDown, place = {0.5f, 0.5f});
        isDown = true;
        wanted = nullptr;
        return false;
    }
    GameObject* next = view->Mode()->IsRunning() ? view->NextTouch() : nullptr;
    MersenneTwister& random = MersenneTwister::Instance();
    if (next != wanted) {
        wanted = next;
        const double pace = words.size() > 1 ? std::atof(words[1].c_str()) : 0.5;
        due = now + pace * (0.6 + 0.8 * random.NextDouble());
    }
    if (!next || now < due) return false;
    const bool misses = words.size() > 2 && random.NextDouble() * 100 < std::atof(words[2].c_str());
    UICamera* camera = app.Ui().CameraOf(next->Layer());
    if (!camera) return false;
    place = camera->FromWorld(next->Position());
    if (misses) place = {float(0.1 + 0.8 * random.NextDouble()), place.y};
    touch(InputEvent::Kind::PointerDown, place);
    isDown = true;
    wanted = nullptr;
    return false;
});

}  // namespace
}  // namespace game
