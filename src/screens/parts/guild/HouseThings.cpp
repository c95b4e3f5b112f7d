/*
 * Answers questions about a mark, a square or an ornament of the player's guild through one table
 * with a row for each kind. HouseThing holds just a kind and a type, and its methods look up the
 * row and ask the guild anew at each call, so nothing here goes stale. HouseThingCountdown builds
 * on them to write the remaining time, and keeps only the second it drew last.
 */
#include "screens/parts/guild/HouseThings.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {
namespace {

// A borrowed pointer, null while the team has no guild; it is fetched for each question and not
// stored.
const GuildSchema* Own() { return Team().guild.get(); }

/// What differs between the kinds.
struct Row {
    GameResourceType resource;
    bool (*isOwned)(const GuildSchema* guild, int32_t type);
    int64_t (*expireTime)(const GuildSchema* guild, int32_t type);
    String (*name)(int32_t type);
    String (*desc)(int32_t type);
    const IconTableBase& (*icons)();
    const char* words;  // of its countdown: ".1" when it is over, ".2" while it runs
};
// Gives the tables one common signature, so that a row can hold a plain function pointer. The
// table is fetched when an icon is asked for, not when the rows are set up.
template <class Table>
const IconTableBase& Icons() {
    return Table::Instance();
}
// The order must be that of HouseThing::Kind, since rows[kind] is read without a range check.
// Ornaments are counted, so owning one means a count above 0.
const Row rows[] = {
    {GameResourceType::GuildMark, GuildApi::HasGuildMark, GuildApi::GetGuildMarkExpireTime, GuildDescTool::BuildGuidMarkName,
     GuildDescTool::BuildGuidMarkDesc, Icons<GuildMarkIconTable>, "code.uiguildmarkinfo."},
    {GameResourceType::GuildSquare, GuildApi::HasGuildSquare, GuildApi::GetGuildSquareExpireTime, GuildDescTool::BuildGuildSquareName,
     GuildDescTool::BuildGuildSquareDesc, Icons<GuildSquareIconTable>, "code.uiguildsquareinfo."},
    {GameResourceType::GuildOrnament, [](const GuildSchema* guild, int32_t type) { return GuildApi::GetGuildOrnamentCnt(guild, type) > 0; },
     GuildApi::GetGuildOrnamentExpireTime, GuildDescTool::BuildGuidOrnamentName, GuildDescTool::BuildGuidOrnamentDesc,
     Icons<GuildOrnamentIconTable>, "code.uiguildornamentinfo."}};

GuildDeals::Lease LeaseOf(const HouseThing& thing) { return GuildDeals::LeaseOf(Own(), rows[thing.kind].resource, thing.type); }

}  // namespace

bool HouseThing::IsOwned() const { return rows[kind].isOwned(Own(), type); }
int64_t HouseThing::ExpireTime() const { return rows[kind].expireTime(Own(), type); }
bool HouseThing::HasExpired() const { return GuildApi::IsExpired(ExpireTime(), Now()); }
int32_t HouseThing::ExtendCost() const { return LeaseOf(*this).cost; }
int64_t HouseThing::ExtendDuration() const { return LeaseOf(*this).duration; }
String HouseThing::Name() const { return rows[kind].name(type); }
String HouseThing::Desc() const { return rows[kind].desc(type); }
String HouseThing::SpriteName() const { return rows[kind].icons().GetSpriteName(type); }

void HouseThingCountdown::Update(const HouseThing& thing, const Ref<UILabel>& label, const Ptr<UISwitcherByBool>& switcherByExpired) {
    const int64_t end = thing.ExpireTime();
    // Things without an end leave here, before the label or the switcher is touched.
    if (end <= 0) return;
    // Rounds up to whole seconds: 2500 left gives 3, and 1 left still gives 1. So 0 comes up only
    // when the time is really over.
    const int64_t left = std::max<int64_t>(0, end - Now()), second = (left + 999) / 1000;
    // Stores the new second and compares it with the old one, so the text is built once a second
    // and not at each update. The -1 from Restart never matches, because second is at least 0.
    if (std::exchange(shown, second) == second) return;
    const std::string words = rows[thing.kind].words;
    Write(label, left == 0 ? Localizer::LT(words + "1") : Localizer::LTFormat(words + "2", TimeFormatter::GetRemainTimeString(left)));
    Switch(switcherByExpired, left == 0);
}

}  // namespace game
