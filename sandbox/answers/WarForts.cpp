// A company's fort in the war of the houses: who stands in it tomorrow, its towers and hired hands, and who holds it for the house.

#include <algorithm>
#include <cmath>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildWarDeals.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/RecordLists.h"
#include "sandbox/HouseWar.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "server/requests/GuildWarRequests.h"

namespace game {
namespace {

using namespace GameRequest;

// These handlers let a company plan, arm and inspect its fort for tomorrow, and let the master of
// the house choose who defends it. Each one opens a HouseWar, and nearly all fetch a WarCompany
// from war.forts, which pairs tomorrow's fort with the company's entry. A handler that changes the
// company ends with war.forts.Save, so a refusal thrown earlier leaves that call out. The guards
// belong to the house instead and are changed directly in home.war.guards. Units have to be bought
// or hired before a layout can place them, because the plan is checked against the units that the
// fort owns.
constexpr int32_t Tower = int32_t(GuildFortressUnitCategoryType::Tower), Mercenary = int32_t(GuildFortressUnitCategoryType::Mercenary);

const Answers<GetTomorrowGuildWarFortress> getTomorrow([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    // The fort is looked up only for a company of the caller's own house; for others the request
    // ends here.
    if (!GuildApi::HasMember(caller.Home().guild.get(), sent.teamId.View())) throw Refusal("Guild_Changed");
    const WarCompany company = war.forts.Of(sent.teamId);
    answer.fortress = company.tomorrow;
    answer.refuseAssign = company.entry->refuseAssign;
    war.forts.Tell(*answer.fortress, answer);
});

// ---- the plan ----

void DemandTomorrow(const HouseWar& war, int32_t season, int32_t day) {
    // Tomorrow is whatever the war's hours say at the moment of the next reset, so season and day
    // roll over together there.
    const GuildWarHours tomorrow = GuildWarHours::At(war.hours.NextReset());
    // Season 0 with day 0 stands for tomorrow without naming it, which is how assign calls this.
    // Otherwise both numbers must match, so a request made for a day that has since passed is
    // turned away. The season is tested for null before its number is read.
    const bool isTomorrow = (season == 0 && day == 0) || (tomorrow.season && season == tomorrow.season->season && day == tomorrow.day);
    if (!isTomorrow || war.hours.state != GuildWarHours::State::Open) throw Refusal("GuildWar_Preparing");
}

template <class Location>
bool AreTwice(const List<Ptr<Location>>& locations) {
    // Each location is compared with those before it, so a pair is looked at once. The time grows
    // with the square of the length, which is why IsPossible bounds the lists before it calls
    // this.
    for (size_t i = 0; i < locations.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            if (locations[i]->id == locations[j]->id) return true;
    return false;
}

/// Where exactly they may stand only the scene can tell. The limits hold for each room.
bool IsPossible(const TeamSchema& team, const GuildWarFortressSchema& fort, const SaveGuildWarFortressLayout::RequestData& sent) {
    // The season is the one written in the fort, not the one that the request names. Without its
    // row, or without a fortress in it, there are no limits to check against and the plan is
    // refused.
    const GuildWarSeasonData* season = GuildWarRows().FindSeason(fort.season);
    if (!season || season->fortresses.empty()) return false;
    // Null entries and coordinates that are infinite or not a number are sorted out first, since
    // everything below follows these pointers without asking again.
    const auto stands = [](const auto& location) { return location && std::isfinite(location->x) && std::isfinite(location->z); };
    if (!std::ranges::all_of(sent.units, stands) || !std::ranges::all_of(sent.heroes, stands)) return false;
    const auto rooms = int64_t(season->fortresses[0]->areaClearScores.size());
    // The limit for a category is its population for one room times the number of rooms, counted
    // by the scores of the first fortress. With 3 rooms and a population of 4 it is 12 for the
    // whole fort. A category that isn't listed gets 0.
    const auto most = [&](int32_t category) { return rooms * season->populations.ValueAt(category, 0); };
    // Category 0 holds the limit for heroes. These are plain counts of entries; what the units
    // weigh is added up below.
    if (int64_t(sent.heroes.size()) > most(0) || int64_t(sent.units.size()) > most(Tower) + most(Mercenary)) return false;
    int64_t towers = 0, hands = 0;
    for (const auto& location : sent.units) {
        // A unit has to be among those of the fort, and its type must still have a row. An unknown
        // id therefore refuses the whole plan instead of being skipped.
        const auto unit = fort.FindUnit(location->id);
        const GuildFortressUnitData* row = unit ? GuildWarRows().FindUnit(unit->type) : nullptr;
        if (!row || !std::isfinite(location->angle)) return false;
        (row->category == Tower ? towers : hands) += row->population;
    }
    // Heroes must belong to the team that sends the plan.
    const auto isOwn = [&](const auto& location) { return team.FindActor(location->id) != nullptr; };
    return towers <= most(Tower) && hands <= most(Mercenary) && std::ranges::all_of(sent.heroes, isOwn) && !AreTwice(sent.heroes) &&
           !AreTwice(sent.units);
}

// The new layout replaces the old one as a whole: what isn't in the request no longer stands
// anywhere, though the unit itself stays in the fort's list. Both lists are checked before either
// is written.
const Answers<SaveGuildWarFortressLayout> save([](Caller& caller, const auto& sent, auto&) {
    const HouseWar war(caller);
    caller.Home();
    DemandTomorrow(war, sent.season, sent.day);
    WarCompany company = war.forts.Of(caller.Team()._id);
    GuildWarFortressSchema& fort = *company.tomorrow;
    if (!IsPossible(caller.Team(), fort, sent)) throw Refusal("BadRequest");
    fort.unitLocations = sent.units;
    fort.heroLocations = sent.heroes;
    war.forts.Save(company);
});

// ---- towers and hired hands ----

Ptr<GuildWarFortressUnitSchema> Add(GuildWarFortressSchema& fort, int32_t type) {
    // The unit gets a fresh id of its own, so two towers of one type can be placed and removed
    // separately.
    fort.units.push_back(std::make_shared<GuildWarFortressUnitSchema>(GuildWarFortressUnitSchema{Global::CreateObjectId(), type}));
    return fort.units.back();
}

const Answers<BuyGuildWarFotressTower> buy([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    caller.Home();
    const GuildFortressUnitData* row = GuildWarRows().FindUnit(sent.type);
    // The type comes from the request, and mercenaries share the same table, so the category must
    // be checked or they could be bought as towers.
    if (!row || row->category != Tower) throw Refusal("BadRequest");
    WarCompany company = war.forts.Of(caller.Team()._id);
    answer.unit = Add(*company.tomorrow, sent.type);
    Agree(caller, answer, GuildWarDeals::BuyTower(*row));
    war.forts.Save(company);
});

// The player doesn't choose: the mercenary is drawn at random, and the request's content isn't
// read.
const Answers<HireGuildWarFortressMercenary> hire([](Caller& caller, const auto&, auto& answer) {
    const HouseWar war(caller);
    caller.Home();
    WarCompany company = war.forts.Of(caller.Team()._id);
    GuildWarFortressSchema& fort = *company.tomorrow;
    const GuildFortressUnitData* who = GuildWarRows().GetRandomMercenary();
    if (!who || fort.GetUnitCount(GuildFortressUnitCategoryType::Mercenary) >= GuildWarRows().maxMercenarySlot)
        throw Refusal("Guild_Changed");
    // The deal is made from the count before this hire, and the count is raised only afterwards.
    // With 2 hires so far the deal is that for 2, while the fort and the answer both say 3.
    const Deal deal = GuildWarDeals::Hire(fort.mercHireCount);
    answer.unit = Add(fort, who->type);
    answer.mercHireCount = ++fort.mercHireCount;
    answer.costs = deal.costs;
    Agree(caller, answer, deal);
    war.forts.Save(company);
});

// Only mercenaries can be dismissed; a tower's id is refused like an unknown one.
const Answers<FireGuildWarFortressMercenary> dismiss([](Caller& caller, const auto& sent, auto&) {
    const HouseWar war(caller);
    WarCompany company = war.forts.Of(caller.Team()._id);
    const auto unit = company.tomorrow->FindUnit(sent.unitId);
    const GuildFortressUnitData* row = unit ? GuildWarRows().FindUnit(unit->type) : nullptr;
    if (!row || row->category != Mercenary) throw Refusal("Guild_Changed");
    RemoveRecord(company.tomorrow->units, &GuildWarFortressUnitSchema::id, sent.unitId);
    // Its place in the layout goes with it, or a location would be left that names no unit of the
    // fort.
    RemoveRecord(company.tomorrow->unitLocations, &GuildWarFortressUnitLocationSchema::id, sent.unitId);
    war.forts.Save(company);
});

// ---- who defends the house ----

const Answers<EnterGuildWarMgrView> enterManagement([](Caller& caller, const auto&, auto& answer) {
    const HouseWar war(caller);
    const HouseState& home = caller.Home();
    const GuildWarHours tomorrow = GuildWarHours::At(war.hours.NextReset());
    answer.tomorrow = std::make_shared<GuildWarDailySchema>();
    answer.tomorrow->guildId = home.guild->_id;
    answer.tomorrow->season = tomorrow.season ? tomorrow.season->season : 0;
    answer.tomorrow->day = tomorrow.day;
    for (const String& guard : war.GuardsOf(home)) {
        const auto fort = std::make_shared<GuildWarDefenseFortressSchema>();
        const GuildFortressData& row = *tomorrow.season->fortresses[answer.tomorrow->defForts.size()];
        fort->type = row.type;
        fort->teamId = guard;
        fort->hp = row.hp;
        answer.tomorrow->defForts.push_back(fort);
    }
    for (const auto& member : home.guild->members) {
        const WarCompany company = war.forts.Of(member->teamId);
        Neighbours::Show(caller, answer, member->teamId);
        answer.fortresses.push_back(company.tomorrow);
        answer.entryStates.push_back(company.entry);
    }
});

// Only the company whose id is the guild's masterId gets the house back in a form that may be
// changed.
HouseState& HouseOfKeyholder(const Caller& caller) {
    HouseState& home = caller.Home();
    if (home.guild->masterId != caller.Team()._id) throw Refusal("Guild_NoPermission");
    return home;
}

// Ids that don't qualify are passed over without an error, and assignedIds tells which ones were
// taken. With 4 fortresses and 3 guards, the first suitable id gets the last post and the next
// finds the list full.
const Answers<AssignGuildFortressEntry> assign([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    HouseState& home = HouseOfKeyholder(caller);
    DemandTomorrow(war, 0, 0);
    home.war.guards = war.GuardsOf(home);  // whoever can't any more makes room
    const GuildWarHours tomorrow = GuildWarHours::At(war.hours.NextReset());
    // Without a season tomorrow there are 0 posts, so nobody is assigned.
    const size_t most = tomorrow.season ? tomorrow.season->fortresses.size() : 0;
    for (const String& id : sent.targetIds) {
        if (home.war.guards.size() >= most || home.war.guards.Contains(id) || !GuildApi::HasMember(home.guild.get(), id.View())) continue;
        const WarCompany company = war.forts.Of(id);
        if (!GuildWarRows().IsAssignable(company.tomorrow.get()) || company.entry->refuseAssign) continue;
        home.war.guards.push_back(id);
        answer.assignedIds.push_back(id);
    }
});
// Erasing closes the gap: when A leaves the guards A, B, C, the list is B, C. An id that isn't a
// guard changes nothing.
const Answers<DeassignGuildFortressEntry> release([](Caller& caller, const auto& sent, auto&) {
    const HouseWar war(caller);
    HouseState& home = HouseOfKeyholder(caller);
    DemandTomorrow(war, sent.season, sent.day);
    std::erase(home.war.guards, sent.targetId);
});
const Answers<SetRefuseAssignGuildFortressEntry> refuse([](Caller& caller, const auto& sent, auto&) {
    const HouseWar war(caller);
    WarCompany company = war.forts.Of(caller.Team()._id);
    company.entry->refuseAssign = sent.refuse;
    war.forts.Save(company);  // his post waits for him until somebody else is given it
});

}  // namespace
}  // namespace game
