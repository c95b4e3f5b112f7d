// What all screens say, for a comparison of two clients.

#include <fstream>
#include <optional>
#include <stdexcept>

#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "engine/object/World.h"
#include "screens/gallery/Pages.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/gallery/Swiftly.h"
#include "screens/gallery/TrialButtons.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

class Reader {
public:
    explicit Reader(const std::string& file) : out(file) {
        if (!out) throw std::runtime_error("can't write " + file);
    }

    bool GoesOn() {
        return Swiftly([this] {
            constexpr int AtOnce = 5;
            if (!hands) Do("open " + screens[next] + "\nalone\nsleep 1.5");
            else if (!hands->Step()) TurnPage();
            return next < screens.size() ? AtOnce : 0;
        });
    }

private:
    void Do(const std::string& steps) {
        hands.emplace(*Application::Instance());
        hands->Load(steps);
    }
    void TurnPage() {
        const std::string name = screens[next] + (tab ? "-" + std::to_string(tab + 1) : std::string()) + " | ";
        const std::string trouble = hands->Error().substr(0, hands->Error().find('\n'));
        if (!trouble.empty()) out << name << trouble << "\n";
        else
            for (const std::string& text : Driver::VisibleTexts(World::Here())) out << name << InOneLine(text) << "\n";
        UIPopupBase::ForceDestroyAllPopup();
        if (trouble.empty() && TurnToTab(++tab, opened)) return Do("sleep 1.5");
        tab = 0;
        opened = Empty;
        ++next;
        hands.reset();
    }

    std::ofstream out;
    std::vector<std::string> screens = PopupTrial::Screens();
    size_t next = 0;
    int tab = 0;
    String opened;  // the tab with which the page has opened
    std::optional<Driver> hands;
};

/// words FILE: what every screen and tab says, a text a line. Where two clients with the same company differ, one of them is wrong.
const DriverStep words("words", [](const std::vector<std::string>& words) {
    return HasEnded<Reader>([&words](auto& reader) { reader.emplace(words.at(1)); });
});

}  // namespace
}  // namespace game
