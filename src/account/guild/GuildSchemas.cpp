/*
 * Holds the logic of guild and guild war records that goes beyond reading a field: comparing
 * squares, resolving descriptions, adding up scores and counting battles and units. Rules are
 * fetched from BalanceManager at each call, and their absence leads to a plain answer such as
 * null, false or 0. The questions about battles share one lookup of the entry for the guild asked
 * about.
 */
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "text/Localizer.h"

namespace game {

// Places are compared by index, so the same places in another order are not equal. A null place
// makes the result false, even if both sides have one there.
bool GuildSquareSchema::Equals(const GuildSquareSchema& other) const {
    if (guildId != other.guildId || type != other.type || places.size() != other.places.size()) return false;
    for (size_t i = 0; i < places.size(); ++i) {
        const auto &a = places[i], &b = other.places[i];
        if (!a || !b || a->id != b->id || a->type != b->type || a->rot != b->rot) return false;
    }
    return true;
}

String GuildSchema::GetLocalizedDesc() const {
    const GuildBalanceData* data = BalanceManager::GetGuildBalanceData();
    // The description is either a text key or free text. Just the keys listed in the balance data
    // are translated; other text is returned as it stands.
    return data && data->defaultGuildDescKeys.Contains(desc) ? Localizer::LT(desc) : desc;
}

// ---- guild war ----

const GuildWarSeasonData* GuildWarDailySchema::CachedSeasonData() const {
    const GuildWarBalanceData* rules = BalanceManager::GetGuildWarBalanceData();
    return rules ? rules->FindSeason(season) : nullptr;
}
int32_t GuildWarDailySchema::GetTotalOffenseScore(const String& targetGuildId) const {
    int32_t sum = 0;
    for (const auto& fortress : offForts) {
        // A null id means no filter: the scores against all guilds are summed.
        if (!fortress || (!targetGuildId.IsNull() && fortress->guildId != targetGuildId)) continue;
        for (const auto& record : fortress->records) sum += record ? record->score : 0;
    }
    return sum;
}

static Ptr<GuildWarEntryStateGuildSchema> Against(const GuildWarEntryStateSchema& state, std::string_view guildId) {
    return FindRecord(state.guilds, &GuildWarEntryStateGuildSchema::guildId, guildId);
}
bool GuildWarEntryStateSchema::HasRemainedBattleCount(int32_t season, std::string_view guildId, int32_t type) const {
    const GuildWarBalanceData* rules = BalanceManager::GetGuildWarBalanceData();
    const GuildWarSeasonData* data = rules ? rules->FindSeason(season) : nullptr;
    const auto state = Against(*this, guildId);
    // No entry means no battle against that guild yet. With maxBattleCount 3 and battleCnt 3 the
    // answer is false, unless this fortress is already in combat. An unknown season is false in
    // any case.
    return data && (!state || state->fortressesInCombat.Contains(type) || data->maxBattleCount > state->battleCnt);
}
int32_t GuildWarEntryStateSchema::GetBattleCount(std::string_view guildId) const {
    const auto state = Against(*this, guildId);
    return state ? state->battleCnt : 0;
}
bool GuildWarEntryStateSchema::IsTried(std::string_view guildId, int32_t type) const {
    const auto state = Against(*this, guildId);
    return state && state->fortressesTried.Contains(type);
}
bool GuildWarEntryStateSchema::IsInCombat(std::string_view guildId, int32_t type) const {
    const auto state = Against(*this, guildId);
    return state && state->fortressesInCombat.Contains(type);
}

Ptr<ActorSchema> GuildWarFortressSchema::FindActor(std::string_view id) const { return team ? team->FindActor(id) : nullptr; }
Ptr<GuildWarFortressUnitSchema> GuildWarFortressSchema::FindUnit(std::string_view id) const {
    return FindRecord(units, &GuildWarFortressUnitSchema::id, id);
}
int32_t GuildWarFortressSchema::GetUnitCount(GuildFortressUnitCategoryType category) const {
    const GuildWarBalanceData* rules = BalanceManager::GetGuildWarBalanceData();
    int32_t count = 0;
    for (const auto& unit : units) {
        const GuildFortressUnitData* data = unit && rules ? rules->FindUnit(unit->type) : nullptr;
        // The comparison adds 1 or 0; a null unit or a type unknown to the rules adds nothing.
        count += data && data->category == int32_t(category);
    }
    return count;
}

}  // namespace game
