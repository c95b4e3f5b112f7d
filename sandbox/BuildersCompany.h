#pragma once

#include "engine/base/String.h"

namespace game {

class Caller;
struct AdventureCoreData;

/// Companies for builders, each of which has come far, and in some of which something is at its end: there one sees which buttons promise
/// what can't be done. The name says which it is; whatever follows makes it another one.
struct BuildersCompany {
    enum Need {
        Nothing,  // "workbench"
        Spent,    // "workbench-spent": no money, no materials, all of today's tries, calls and purchases used
        Busy,     // "workbench-busy": full purses, but nothing to make anything of, and every hero out or at work
        AtEnd     // "workbench-end": highest levels, full bags, all won, all bought
    };
    static bool IsCalled(const String& name) { return name.starts_with("workbench"); }
    static Need NeedOf(const String& name);
    /// The last quest that it has done.
    static String StoryOf(Need need, const AdventureCoreData& story);
    /// Once it has all that such companies have.
    static void Bring(Caller& caller, Need need);
    /// By this coupon, as often as one likes, a company that has used up its day has one more of all tries, rested
    /// heroes, and oil for one battle.
    static constexpr const char* SpareTry = "SPARETRY";
    static void LeaveATry(Caller& caller);
};

}  // namespace game
