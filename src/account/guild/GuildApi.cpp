#include "account/guild/GuildApi.h"

#include <algorithm>

#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/RecordLists.h"

namespace game {

int32_t GuildApi::GetGuildLevel(int64_t accumExp) {
    const GuildBalanceData* data = BalanceManager::GetGuildBalanceData();
    return data && data->expTableData ? std::min(data->maxLevel, data->expTableData->CalcLevelAndExpFromAccumulatedExp(accumExp).level) : 0;
}
int64_t GuildApi::GetGuildExp(int64_t accumExp) {
    const GuildBalanceData* data = BalanceManager::GetGuildBalanceData();
    return data && data->expTableData ? data->expTableData->CalcLevelAndExpFromAccumulatedExp(accumExp).exp : 0;
}

bool GuildApi::IsFormalGuildSchema(const GuildSchema* guild) {
    return guild && !guild->masterId.empty() && guild->masterId != NilId && !guild->members.empty() && guild->mark != 0 &&
           guild->square != 0 && !guild->name.empty();
}

/// 0: it stays for good.
template <class Row>
static int64_t ExpireTime(const Row* row, int64_t timestamp) {
    return row && row->extendDuration > 0 ? timestamp + row->extendDuration : 0;
}
template <class T, class Row>
static Ptr<T> FindOrAdd(List<Ptr<T>>& owned, int32_t type, const Row* row, int64_t timestamp) {
    if (const auto known = FindRecord(owned, &T::type, type)) return known;
    const auto made = std::make_shared<T>();
    made->type = type;
    made->expireTime = ExpireTime(row, timestamp);
    owned.push_back(made);
    return made;
}

void GuildApi::AddToSetGuildMark(GuildSchema& guild, int32_t type, int64_t timestamp) {
    const GuildBalanceData* data = BalanceManager::GetGuildBalanceData();
    FindOrAdd(guild.marks, type, data ? data->FindMarkData(type) : nullptr, timestamp);
}
void GuildApi::AddToSetGuildSquare(GuildSchema& guild, int32_t type, int64_t timestamp) {
    const GuildBalanceData* data = BalanceManager::GetGuildBalanceData();
    FindOrAdd(guild.squares, type, data ? data->FindSquareData(type) : nullptr, timestamp);
}
void GuildApi::IncGuildOrnament(GuildSchema& guild, int32_t type, int64_t timestamp) {
    const GuildBalanceData* data = BalanceManager::GetGuildBalanceData();
    ++FindOrAdd(guild.ornaments, type, data ? data->FindOrnamentData(type) : nullptr, timestamp)->cnt;
}

}  // namespace game
