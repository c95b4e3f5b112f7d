#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/Game.h"
#include "engine/object/GameObject.h"

namespace game {

/// What a player sees on a page, in words, in the order in which it was built. What belongs together and is short stands on one line:
///
///     Hold the Lamps | (clock) | 14:00:00     words, and pictures that say something
///     [(lantern) | Set out, pale]             can be touched; here it is pale
///     [* Level up] | [Refining]               the first is chosen
///     = 85%                                   a gauge
///     {Calm | Step 1…, as on MissionView}     all of it stands there already
///     (figure 12)                             a hero or creature, by its race
///     on GuildSquare_desert_LV01              where it is, if the page has a place of its own
class PagesInWords {
public:
    /// "": whatever stood there before.
    static std::string Ground();
    std::vector<std::string> Read(World& world, const std::string& name);
    /// Where nothing but their colour tells pictures apart: (lantern a8651e).
    bool tellsColours = false;

private:
    struct Sight {
        std::vector<std::string> whole, shown;  // the latter without what stands elsewhere
    };
    Sight Look(const GameObject& object);
    void LeaveOutKnown(Sight& sight);

    std::string page;
    std::map<std::string, std::string> known;  // on which page it stood first
};

}  // namespace game
