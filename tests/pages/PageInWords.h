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
class PagesInWords {
public:
    std::vector<std::string> Read(World& world, const std::string& name);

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
