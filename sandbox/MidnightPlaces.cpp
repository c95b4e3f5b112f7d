#include "sandbox/MidnightPlaces.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "engine/text/Format.h"
#include "sandbox/Sandbox.h"

namespace game {

static std::vector<const MidnightPlaces*>& Rankings() {
    static std::vector<const MidnightPlaces*> all;
    return all;
}
static const Duty midnight([](Caller& caller) {
    for (const MidnightPlaces* ranking : Rankings()) ranking->Write(caller);
});

MidnightPlaces::MidnightPlaces(const char* name, Plan days, Places places, Pay pay) : name(name), days(days), places(places), pay(pay) {
    Rankings().push_back(this);
}
void MidnightPlaces::PayAll(const Caller& caller) {
    if (!BalanceManager::GetStageBalanceData()) return;  // in one process with a client that reads them anew
    for (const MidnightPlaces* ranking : Rankings()) ranking->pay(caller);
}
String MidnightPlaces::On(int64_t day) const { return Format("{0} on {1}", name, day); }

/// After days on which no servers ran, nobody's standing has changed: they are written as they were. Of a long pause only the first week
/// is, in which all days lie that are still to be paid, and the last one. New servers know of last midnight only.
void MidnightPlaces::Write(const Caller& caller) const {
    constexpr int64_t Day = PlanSchemaUtil::OneDay, Week = 7 * Day;  // as long as a tier lasts, and as far back as anybody is told
    Accounts& accounts = caller.GetAccounts();
    const int64_t today = PlanSchemaUtil::GetPeriodStart(days(), caller.Now());
    const int64_t written = std::atoll(accounts.Posted("midnights").ValueOf(name).c_str());
    if (written >= today) return;
    const int64_t first = written ? written : today - Day;
    for (int64_t day = first; day < today; day += Day) {
        if (day >= first + Week && day < today - Week) continue;
        for (const auto& [team, place] : places(caller, day + Day - 1))
            accounts.Post(On(day), team, Format("{0} {1} {2}", place.tier, place.rank, place.total));
    }
    accounts.Post("midnights", name, Format("{0}", today));
}

MidnightPlaces::Place MidnightPlaces::Of(const Caller& caller, const String& teamId, int64_t day) const {
    Place place;
    std::sscanf(caller.GetAccounts().Posted(On(day), teamId).c_str(), "%d %d %d", &place.tier, &place.rank, &place.total);
    return place;
}

}  // namespace game
