#pragma once

#include <set>
#include <string>
#include <utility>

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"

namespace game {

/// What the story has told a company since the program began: whoever tries a night again has heard it.
class ToldBefore {
public:
    static bool Has(const String& what) { return told->contains(Key(what)); }
    static void Add(const String& what) { told->insert(Key(what)); }

private:
    using Entry = std::pair<std::string, std::string>;  // the company, and a scene or a line
    static Entry Key(const String& what) { return {std::string(Team()._id.View()), std::string(what.View())}; }
    static inline PerWorld<std::set<Entry>> told;
};

}  // namespace game
