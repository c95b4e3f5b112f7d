// A hand that touches whatever it finds. It knows no road, so it finds what no test thinks of.

#include <cstdio>
#include <optional>
#include <random>

#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "screens/gallery/PopupTrial.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

class Fumbler {
public:
    Fumbler(double seconds, unsigned seed) : end(app.Seconds() + seconds), luck(seed) {}

    bool GoesOn() {
        if (app.Seconds() > end) return false;
        if (hands && hands->Step()) return true;
        const std::string step = Next();
        std::printf("%s: %s\n", EnumNames(&view)->NameOf(int32_t(view)), step.c_str());
        std::fflush(stdout);  // the last line is what has ended the program
        hands.emplace(app);
        hands->Load(step + "\nsleep 0.2");
        return true;
    }

private:
    std::string Next() {
        view = ViewLoader::Instance().CurrentViewType();
        const int choice = Any(100);
        if (choice < 3 && !Screens::Of(view).isBeforeGame) return "open " + everything[Any(everything.size())];
        if (choice < 12 && view != ViewType::CampView) return "key escape";  // there it leads out of the game
        if (choice < 20) return "drag " + Place() + " " + Place();
        const auto touchables = Driver::Touchables(app);
        if (touchables.empty()) return "tap " + Place();
        const auto& [name, place] = touchables[Any(touchables.size())];
        return "tap " + std::to_string(int(place.x)) + " " + std::to_string(int(place.y)) + " # " + name;
    }
    size_t Any(size_t count) { return luck() % count; }
    std::string Place() { return std::to_string(Any(1280)) + " " + std::to_string(Any(720)); }

    Application& app = *Application::Instance();
    double end;
    std::mt19937 luck;
    std::vector<std::string> everything = PopupTrial::Everything();
    ViewType view{};
    std::optional<Driver> hands;
};

/// fumble SECONDS [SEED]: touches, drags and opens at random, and prints each step.
const DriverStep fumble("fumble", [](const std::vector<std::string>& words) {
    static std::optional<Fumbler> hand;
    if (!hand) hand.emplace(words.size() > 1 ? std::stod(words[1]) : 60, words.size() > 2 ? std::stoul(words[2]) : 1);
    if (hand->GoesOn()) return false;
    hand.reset();
    return true;
});

}  // namespace
}  // namespace game
