#pragma once

#include "data/PlanRecords.h"
#include "engine/base/Dict.h"

namespace game {

class Caller;

/// Where companies with a player stood in a ranking when a day ended, whatever they have done since. Made as a static object, like the
/// answers.
class MidnightPlaces {
public:
    struct Place {
        int32_t tier = 0, rank = 0, total = 0;  // of how many
    };
    /// All who stood somewhere at that moment. Only asked about days that are over.
    using Places = Dict<String, Place> (*)(const Caller& caller, int64_t at);
    using Plan = Ptr<PlanSchema> (*)();

    /// Gives a company what the nights since the last time were worth. It may never have been there.
    using Pay = void (*)(const Caller& caller);

    MidnightPlaces(const char* name, Plan days, Places places, Pay pay);
    /// In all rankings. So nobody has to open their pages for what he has earned there.
    static void PayAll(const Caller& caller);
    /// Whoever changes a standing calls this first: the servers may not have looked since midnight.
    void Write(const Caller& caller) const;
    /// All 0 when it had none.
    Place Of(const Caller& caller, const String& teamId, int64_t day) const;

private:
    String On(int64_t day) const;

    const char* name;
    Plan days;
    Places places;
    Pay pay;
};

}  // namespace game
