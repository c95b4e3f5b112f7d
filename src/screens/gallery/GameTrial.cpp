#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "core/MersenneTwister.h"
#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "engine/ui/UISystem.h"
#include "screens/gallery/BattleTrial.h"
#include "screens/minigame/MiniGameUtil.h"
#include "screens/minigame/MiniGameView.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// game NUMBER: one of the stalls' games, at any time. Nobody need have signed in, and no try is used up.
const DriverStep play("game", [](const std::vector<std::string>& words) {
    if (!IsReadyForTrial()) return false;
    MakeWayForTrial();
    MiniGameUtil::Open(MiniGameType(words.size() > 1 ? std::atoi(words[1].c_str()) : 0), 0);
    return true;
});

/// hand SECONDS [MISSES] [FOR]: plays the game that is open to its end or for so many seconds, as somebody who takes about so long to find
/// the next thing, and meets a moment that he waits for within about a tenth of that. Of a hundred touches so many go astray, and come too
/// late for a moment.
class Hand {
public:
    /// True: the game is over.
    bool Plays(const MiniGameView& view, double pace, double missesOf100) {
        if (std::exchange(isDown, false)) {
            Send(InputEvent::Kind::PointerUp);
            return false;
        }
        if (view.IsOver()) return true;
        if (!view.Mode()->IsStarted) return Begin();
        if (!aim) {
            GameObject* next = view.Mode()->IsRunning() && Now() >= ready ? view.NextTouch() : nullptr;
            if (!next) return false;
            aim = next;
            strays = Random() * 100 < missesOf100;
            due = Now() + pace * (strays ? 0.5 : std::max(0.0, 0.1 + 0.08 * Deviation()));
        }
        if (Now() < due) return false;
        UICamera* camera = App().Ui().CameraOf(aim->Layer());
        if (!camera) return false;
        place = camera->FromWorld(aim->Position());
        if (strays) place.x = float(0.1 + 0.8 * Random());
        Touch();
        ready = Now() + pace * (0.5 + 0.7 * Random());
        return false;
    }

private:
    static Application& App() { return *Application::Instance(); }
    static double Now() { return App().Seconds(); }
    static double Random() { return MersenneTwister::Instance().NextDouble(); }
    static double Deviation() { return 2 * (Random() + Random() + Random()) - 3; }  // about as spread as 1 says

    void Send(InputEvent::Kind kind) const {
        InputEvent event;
        event.kind = kind;
        event.finger = 1;
        event.position = place;
        App().Handle(event);
    }
    void Touch() {
        Send(InputEvent::Kind::PointerDown);
        isDown = true;
        aim = nullptr;
    }
    /// The guide waits for a touch.
    bool Begin() {
        constexpr double Reads = 1;
        if (ready > Now() && ready < Now() + Reads) return false;
        ready = Now() + Reads * 0.9;
        place = {0.5f, 0.5f};
        Touch();
        return false;
    }

    Ref<GameObject> aim;  // what he is about to touch
    double due = 0;       // and when
    double ready = 0;     // when he has found the next thing
    bool strays = false, isDown = false;
    Vec2 place;
};
const DriverStep hand("hand", [](const std::vector<std::string>& words) {
    static Hand one;
    const auto* view = dynamic_cast<const MiniGameView*>(ViewLoader::Instance().CurrentView());
    if (!view || !view->Mode()) throw std::runtime_error("no game is open");
    const auto number = [&words](size_t i, double usual) { return words.size() > i ? std::atof(words[i].c_str()) : usual; };
    static double since = 0;
    const double now = Application::Instance()->Seconds();
    if (since == 0) since = now;
    if (!one.Plays(*view, number(1, 0.5), number(2, 0)) && now - since < number(3, 1e9)) return false;
    since = 0;
    return true;
});

}  // namespace
}  // namespace game
