#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Game.h"

namespace game {

/// What a trial of all pages opens: its name, the steps that open it, and those that lead to the screen beneath it, if there is one.
struct Page {
    std::string name, steps, place;

    /// Touches there may end the game or the session.
    static bool LeadsOut(std::string_view name);
    /// All that leads here for whoever stands at `before`, and waits until it has opened.
    std::string StepsFrom(const std::string& before) const;

    /// A file that says what opens above which screen: the screen's steps stand at the line's beginning, what opens there is set in below,
    /// "UIMailPopup" or "UIMailPopup: tap Letters; tap Mail". All of it, or what is wanted.
    static std::vector<Page> Read(const std::string& file, const std::vector<std::string>& wanted);
    /// The 2nd of 3 shares of them is "2/3". What opens above one screen stays together, and battles, which take long, are everybody's.
    static void TakeShare(std::vector<Page>& pages, const std::string& share);
};

/// Turns to another tab of the screen, counted from 1. The one with which it has opened is remembered, and left out. False: there are no
/// more.
bool TurnToTab(int which, String& opened);

}  // namespace game
