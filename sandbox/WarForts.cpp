/*
 * Loads what a company does in the war, carries it over when a new war day begins, and describes a
 * fort's holders to a client. A company that Neighbours knows by its id alone gets a fort worked
 * out from its heroes; for the others the whole state is kept as JSON under the company's id. `Of`
 * hands out a state that may be changed freely, and a change lasts only once `Save` has posted it.
 * Strength is reckoned again on loading and on saving, because the heroes may have changed since
 * they were placed.
 */
#include "sandbox/WarForts.h"

#include <algorithm>
#include <map>
#include <vector>

#include "account/guild/GuildWarHours.h"
#include "account/hero/ActorSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/base/Sort.h"
#include "engine/record/Copy.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"

namespace game {

RECORD(WarCompany, today, tomorrow, entry, yesterday)

namespace {

constexpr const char* Kept = "house war";

Ptr<GuildWarFortressSchema> NewFort(const String& teamId) {
    const auto fort = std::make_shared<GuildWarFortressSchema>();
    fort->teamId = teamId;
    return fort;
}

/// Three of a company's heroes stand in each room, the strongest in the last one.
Ptr<GuildWarFortressSchema> FortOf(const TeamSchema& company) {
    constexpr int32_t Rooms = 4, HeroesEach = 3, Apart = 3;  // the rooms lie one behind the other
    constexpr int32_t FirstRoom = -6, RoomDepth = 20;
    const auto fort = NewFort(company._id);
    std::vector<std::pair<int32_t, String>> heroes;
    for (const auto& hero : company.actors) Neighbours::With(hero->race);  // they fight in what they wear
    for (const auto& hero : company.actors) heroes.emplace_back(ActorSchemaUtil::CalcBattlePower(*hero, 0, 0), hero->_id);
    Sort(heroes, [](const auto& a, const auto& b) { return a.first > b.first; });
    // Twelve at most; a company with fewer heroes leaves the last rooms empty.
    heroes.resize(std::min<size_t>(heroes.size(), Rooms * HeroesEach));
    for (size_t i = 0; i < heroes.size(); ++i) {
        // The list runs from the strongest down, the places from the first room on, so it is
        // counted from the back. Of twelve heroes the strongest has i = 0, place 11, room 3,
        // column 1; the weakest has place 0, room 0, column -1.
        const int32_t place = int32_t(heroes.size() - 1 - i), room = place / HeroesEach, column = place % HeroesEach - 1;
        // Columns stand at -3, 0 and 3, rooms at -6, -26, -46 and -66, and whoever stands at the
        // side is moved by 2. Place 11 thus comes to 3 and -64.
        fort->heroLocations.push_back(std::make_shared<GuildWarFortressHeroLocationSchema>(GuildWarFortressHeroLocationSchema{
            heroes[i].second, float(column * Apart), float(FirstRoom - room * RoomDepth + (column == 0 ? 0 : 2))}));
        fort->bp += heroes[i].first;
    }
    return fort;
}
/// They are the same on every machine and every day.
const GuildWarFortressSchema& NeighboursFort(const TeamSchema& company) {
    // Built when first asked for and kept as long as the program runs. Whoever wants to change a
    // fort must clone it, as `Of` does before it dates it.
    static std::map<String, Ptr<GuildWarFortressSchema>> forts;
    Ptr<GuildWarFortressSchema>& fort = forts[company._id];
    if (!fort) fort = FortOf(company);
    return *fort;
}

void Date(GuildWarFortressSchema& fort, int64_t at) {
    const GuildWarHours hours = GuildWarHours::At(at);
    fort.season = hours.season ? hours.season->season : 0;
    fort.day = hours.day;
}

}  // namespace

WarCompany WarForts::Of(const String& teamId) const {
    const GuildWarHours hours = GuildWarHours::At(caller.Now());
    WarCompany company;
    if (const Ptr<TeamSchema> neighbour = Neighbours::Find(teamId.View())) {
        company.today = Clone(NeighboursFort(*neighbour));
        // A copy of its own, since the two get different days below.
        company.tomorrow = Clone(*company.today);
    } else if (const String kept = caller.GetAccounts().Posted(Kept).ValueOf(teamId); !kept.empty()) {
        company = *FromJson<WarCompany>(kept.View());
        // The list copies pointers, not forts, so the strength is written into the company's own
        // records.
        for (const auto& fort : {company.today, company.tomorrow})
            if (fort) Reckon(*fort);
    }
    if (!company.tomorrow) company.tomorrow = NewFort(teamId);
    if (!company.today) company.today = NewFort(teamId);
    if (!company.entry) {
        company.entry = std::make_shared<GuildWarEntryStateSchema>();
        company.entry->teamId = teamId;
        company.entry->resetTime = hours.reset;
    }
    // The day turns when somebody looks, not at midnight. The order matters: tomorrow's fort moves
    // up before it is copied, and the entry is cloned for `yesterday` while it still has its old
    // reset time and attacks. After several days' absence this happens once, and `yesterday` is
    // then the last entry that was kept.
    if (company.entry->resetTime != hours.reset) {
        company.today = company.tomorrow;
        company.tomorrow = Clone(*company.today);
        company.tomorrow->mercHireCount = 0;
        company.yesterday = Clone(*company.entry);
        company.entry->resetTime = hours.reset;
        company.entry->guilds = Empty;
    }
    Date(*company.today, caller.Now());
    Date(*company.tomorrow, hours.NextReset());
    return company;
}
void WarForts::Reckon(GuildWarFortressSchema& fortress) const {
    fortress.bp = 0;
    // Without a team, or for heroes who have left it, nothing is added: such a fort counts 0.
    const Ptr<TeamSchema> team = fortress.heroLocations.empty() ? nullptr : Neighbours::Find(caller, fortress.teamId);
    for (const auto& location : fortress.heroLocations)
        if (const Ptr<ActorSchema> hero = team ? team->FindActor(location->id) : nullptr)
            fortress.bp += ActorSchemaUtil::CalcBattlePower(*hero, int32_t(EquipPresetIdx::Pvp), 15);
}
void WarForts::Save(const WarCompany& company) const {
    // Needs a company as `Of` returns it, with `tomorrow` and `entry` set.
    Reckon(*company.tomorrow);
    caller.GetAccounts().Post(Kept, company.entry->teamId, ToJson(company));
}

GuildWarEntryStateGuildSchema& WarForts::Against(GuildWarEntryStateSchema& entry, const String& guildId) {
    Ptr<GuildWarEntryStateGuildSchema> state = FindRecord(entry.guilds, &GuildWarEntryStateGuildSchema::guildId, guildId);
    if (!state) {
        state = std::make_shared<GuildWarEntryStateGuildSchema>();
        state->guildId = guildId;
        // The entry shares this record, so what is changed through the returned reference is saved
        // with the company.
        entry.guilds.push_back(state);
    }
    return *state;
}

void WarForts::Tell(const GuildWarFortressSchema& fortress, Ptr<TeamSchema>& card, List<Ptr<ActorSchema>>& actors,
                    List<Ptr<ItemSchema>>& items) const {
    const Ptr<TeamSchema> team = Neighbours::Find(caller, fortress.teamId);
    if (!team) return;
    card = Neighbours::Card(*team);
    for (const auto& location : fortress.heroLocations) {
        const Ptr<ActorSchema> hero = team->FindActor(location->id);
        if (!hero) continue;
        actors.push_back(hero);
        // A thing worn in several presets is sent with the one preset that the hero names for it,
        // so the client gets it once.
        for (size_t preset = 0; preset < hero->presetEquips.size(); ++preset)
            for (const Ptr<ItemSchema>& worn : hero->presetEquips[preset])  // in several, maybe
                if (hero->GetItemEquippedPresetIdx(worn->_id) == int32_t(preset)) items.push_back(worn);
    }
}

}  // namespace game
