/*
 * Keeps one team's small remembered facts as values under text keys: times of last checks, last
 * missions, quick chat, the chased quest, chess streaks. Most getters have a setter that must
 * build exactly the same key, and a changed spelling loses what was saved before. The chat
 * blacklist differs: it is parsed once, edited in memory and written back as a whole.
 */
#include "account/team/TeamSaveData.h"

#include <cstdio>

#include "account/economy/AccountChanges.h"
#include "account/social/ChatBlacklistData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/ItemRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "text/Localizer.h"

namespace game {

String TeamSaveData::Prefix() const { return "Team_" + _team->_id + "_"; }
void TeamSaveData::OnChanged() { AccountChanges::Note(*_team, AccountPart::Seen); }

void TeamSaveData::Repair() {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    if (!items) return;
    // A time remembered for a shop that the account doesn't have is set back to 0. Those already
    // at 0 are skipped, which spares a needless write.
    for (const auto& shop : items->shopDatas)
        if (!_team->FindShopByShopType(shop->shopType) && GetLatestShopTimestamp(shop->shopType) > 0)
            SetLatestShopTimestamp(shop->shopType, 0);
}

String TeamSaveData::Today() {
    // The day is the server's, not the device's. Padding with zeros gives each part a fixed width,
    // so month 3 becomes 03 and the texts sort in the order of the days.
    const DateTime::Day day = TimeUtil::GetCurrentServerDateTime().GetDay();
    char text[32];
    std::snprintf(text, sizeof text, "%04d%02d%02d", day.year, day.month, day.day);
    return text;
}

int64_t TeamSaveData::GetUnifiedEventCheckTime(int32_t eventType, int32_t subType) const {
    // The typed zero keeps the read 64 bits wide, like the tick that is written.
    return Read(KeyOf("LastUnifiedEventCheckTime_", eventType) + "_" + std::to_string(subType), int64_t(0));
}
void TeamSaveData::SetUnifiedEventCheckTime(int32_t eventType, int32_t subType, int64_t curServerTick) {
    Write(KeyOf("LastUnifiedEventCheckTime_", eventType) + "_" + std::to_string(subType), curServerTick);
}

TeamSaveData::MissionDegrees TeamSaveData::LoadLastBattleNormalMission(int32_t missionType) const {
    const std::string key = KeyOf("LastBattleNormalMission_", missionType);
    // A mission type that was never saved gives 0 for both degrees.
    return {Read(key + "_HigherDegree", 0), Read(key + "_LowerDegree", 0)};
}
void TeamSaveData::SaveLastBattleNormalMission(int32_t missionType, int32_t higherDegree, int32_t lowerDegree) {
    const std::string key = KeyOf("LastBattleNormalMission_", missionType);
    Write(key + "_HigherDegree", higherDegree);
    Write(key + "_LowerDegree", lowerDegree);
}

// ---- chat ----

ChatBlacklistData& TeamSaveData::GetChatBlacklistData() {
    if (!_chatBlackListData) {
        const String kept = GetString("ChatBlacklistData");
        if (!kept.empty()) _chatBlackListData = FromJson<ChatBlacklistData>(kept);
        // This covers both cases, nothing saved and text that gave no object, so the reference
        // returned below has something to refer to.
        if (!_chatBlackListData) _chatBlackListData = std::make_shared<ChatBlacklistData>();
    }
    return *_chatBlackListData;
}
// Edits made through the reference are saved only by this call. If the list wasn't loaded yet, the
// getter loads it first, so saved entries aren't replaced by a blank list.
void TeamSaveData::SetChatBlacklistData() { Write("ChatBlacklistData", String(ToJson(GetChatBlacklistData()))); }

String TeamSaveData::GetQuickChatMsg(int32_t idx, bool useDefaultIfNoMsg) const {
    const String own = GetString(KeyOf("QuickChat_", idx));
    // Without the flag an empty text comes back, which lets a caller tell that the player has
    // written none.
    return own.empty() && useDefaultIfNoMsg ? GetDefaultQuickChatMsg(idx) : own;
}
String TeamSaveData::GetDefaultQuickChatMsg(int32_t idx) { return Localizer::LT(KeyOf("QuickChat_", idx)); }

// ---- quests ----

static const char* const chaseKeys[] = {"QuestChaseSource.mainQuest.Data.questId", "QuestChaseSource.subQuest.Data.questId",
                                        "QuestChaseSource.arealQuest.Data.questId", "QuestChaseSource.specialQuestGroup.Data.groupId"};

QuestChaseSource TeamSaveData::GetQuestChaseSource() const {
    const int32_t type = Read("QuestChaseSource.type", -1);
    // The type is an index into chaseKeys, so the order of that table must follow the values of
    // QuestChaseSource::Type. The -1 of an unsaved type, or a number past the table, gives a
    // default source.
    if (type < 0 || size_t(type) >= std::size(chaseKeys)) return {};
    return {QuestChaseSource::Type(type), Read(chaseKeys[type], 0)};
}
void TeamSaveData::SetQuestChaseSource(const QuestChaseSource& source) {
    const int32_t type = int32_t(source.type);
    if (type < 0 || size_t(type) >= std::size(chaseKeys)) return;
    // Each type has its own key, so ids of other types stay saved; the type written next decides
    // which of them is read.
    Write(chaseKeys[type], source.id);
    Write("QuestChaseSource.type", type);
}

// ---- chess ----

void TeamSaveData::SetChessWinningStreak(bool isWin) {
    // The streak belongs to the season remembered for the last game, so that season has to be
    // saved before the result is.
    const int64_t season = LastChessGameSeason();
    Write(KeyOf("ChessWinningStreak_", season), isWin ? GetChessWinningStreak(season) + 1 : 0);
}
void TeamSaveData::SetChessLosses(int32_t losses, int64_t seasonStartTime) {
    const String key = KeyOf("ChessLosses_", seasonStartTime);
    // The default is the new number itself, so the first report of a season never ends a streak.
    // With 2 saved, a 3 sets it to 0. The comparison has to come before the new number is written.
    if (losses > Read(key, losses)) Write(KeyOf("ChessWinningStreak_", seasonStartTime), 0);
    Write(key, losses);
}
List<int32_t> TeamSaveData::LoadPrevPossessedChessRaces(const TeamSchema& team) const {
    List<int32_t> races = Empty;
    // A saved list without races is still text, so it counts as known and the team's present
    // pieces aren't used instead. Text that can't be parsed gives an empty list.
    if (const String kept = GetString("PrevPossessedChessRaces"); !kept.empty()) {
        if (const auto json = Json::Parse(kept))
            for (const Json& race : *json) races.push_back(race.Int());
    } else if (team.chess) {
        for (const auto& actor : team.chess->actors)
            if (actor) races.push_back(actor->race);
    }
    return races;
}
void TeamSaveData::SavePrevPossessedChessRaces(const List<int32_t>& races) {
    JsonWriter writer;
    writer.BeginList();
    for (const int32_t race : races) writer.Int(race);
    writer.EndList();
    Write("PrevPossessedChessRaces", String(writer.Take()));
}

}  // namespace game
