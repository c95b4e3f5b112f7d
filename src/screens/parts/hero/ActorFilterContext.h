#pragma once

#include "data/HeroRecords.h"
#include "engine/base/Func.h"
#include "ui/FilterContextBase.h"

namespace game {

/// Which heroes a list shows, and in which order.
struct ActorFilterContext : FilterContextBase {
    int32_t sortSquadIdx = -1;   // whose members come first; -1: nobody's
    int32_t equipPresetIdx = 0;  // in which gear their power counts
    String role = "Basic";       // all of them, or "Warrior", "Supporter", "Specialist", "Assassin"
    int32_t raceContentsFilter = int32_t(RaceContentsFilter::AllBattle);  // where they must be able to go (RaceContentsFilter)
    List<int32_t> raceTypesFilter;                                        // null: every race
    Func<bool(const String& role)> actorRoleValidityPredicate;            // which roles can be chosen; without it all
    bool isCollectionView = false;                                        // "Basic" is then the order of the collection
};

}  // namespace game
