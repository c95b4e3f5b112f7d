/*
 * Keeps the room a service is in and answers questions about it, with fixed answers while there is
 * none. SetGameInfo starts everything derived from the room anew: the record, the rule and the
 * bots' names. SetRecord later replaces the record and rebuilds the battle statistics from it,
 * looking each team up among the room's entries, so the room has to be set first.
 */
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/GameModeType.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"

// What a service knows of the room in which the player is.

namespace game {

void NetworkService::SetGameInfo(Ptr<Arena_GameInfo> room) {
    _gameInfo = std::move(room);
    *_record = {};
    // Cleared before the early return, so that the rule of a former room doesn't outlive it when
    // the room is null.
    _rule = nullptr;
    if (!_gameInfo) return;
    for (const auto& entry : _gameInfo->entries) {
        if (entry->isBot) entry->teamName = ArenaDescTool::BuildBotName(*entry);
        // Gives each entry its place in the emptied record, bots included.
        ArenaExtensions::Create(*_record, entry->id);
    }
    _rule = ArenaRows().GetRule(_gameInfo->type, _gameInfo->randBoss, _gameInfo->randSeed);
    // Whoever comes in between the boss's fall and the end hasn't heard of it: his creatures would fight on.
    if (_gameInfo->bossKillTime > 0 && ExGameState() == Arena::ExGameState::None)
        _gameInfo->exState = int32_t(Arena::ExGameState::WaitForEnd);
}

int32_t NetworkService::GameType() const { return _gameInfo ? _gameInfo->type : 0; }
GameModeType NetworkService::GameModeType() const { return ArenaExtensions::ToModeType(game::GameType::GetCategory(GameType())); }
// Without a room the state counts as Play, so whoever asks whether a battle is still being
// prepared hears no.
Arena::GameState NetworkService::GameState() const { return _gameInfo ? Arena::GameState(_gameInfo->state) : Arena::GameState::Play; }
Arena::ExGameState NetworkService::ExGameState() const { return Arena::ExGameState(_gameInfo ? _gameInfo->exState : 0); }
// Without a room both start and end are -1, while the boss's kill time is 0, the value SetGameInfo
// reads as not fallen.
int64_t NetworkService::GameStartTime() const { return _gameInfo ? _gameInfo->startTime : -1; }
int64_t NetworkService::GameEndTime() const { return _gameInfo ? _gameInfo->endTime : -1; }
int64_t NetworkService::BossKillTime() const { return _gameInfo ? _gameInfo->bossKillTime : 0; }
int64_t NetworkService::PlayTime() const { return _gameInfo ? Now() - _gameInfo->startTime : 0; }
int32_t NetworkService::MyTeamFlag() const { return _gameInfo ? ArenaExtensions::GetMyTeamFlag(_gameInfo.get()) : 1; }
Arena_GameEntryInfo* NetworkService::FindEntry(std::string_view teamId) const {
    return ArenaExtensions::FindEntry(_gameInfo.get(), teamId);
}

int32_t NetworkService::GetPlayerEntryCount() const {
    return _gameInfo ? int32_t(std::ranges::count_if(_gameInfo->entries, [](const auto& entry) { return !entry->isBot; })) : 0;
}
int32_t NetworkService::GetConnectingEntryCount() const {
    if (!_gameInfo) return 0;
    return int32_t(std::ranges::count_if(_gameInfo->entries, [](const auto& entry) { return !entry->isBot && entry->isConnecting; }));
}
// A side without a score yet has 0; looking it up adds no row.
float NetworkService::GetScore(int32_t teamFlag) const {
    const auto found = _scores.find(teamFlag);
    return found == _scores.end() ? 0 : found->second;
}

namespace {

/// Heroes' and players' records tell the same by the same names. What they count is whole: nobody has done half a hurt.
template <class Record>
void AddStat(const Record& record, const Arena_GameEntryInfo* entry, std::string_view actorId, int32_t race) {
    // A team that isn't in the room has no side to count for, so its row is dropped.
    if (!entry) return;
    // Rounds up, so 0.2 becomes 1 and 0 stays 0. The clamp comes first because casting a float
    // beyond int32_t's range is undefined; 2e9 still fits below 2147483647.
    const auto up = [](float value) { return int32_t(std::ceil(std::clamp(value, 0.0f, 2e9f))); };
    const auto stat = std::make_shared<BattleStat>();
    stat->teamId = entry->id;
    stat->teamFlag = entry->teamFlag;
    stat->actorId = String(actorId);
    stat->race = race;
    stat->kills = record.kill();
    stat->deaths = record.death();
    stat->assists = record.assist();
    stat->evades = record.evades();
    stat->criticals = record.criticals();
    stat->damageDealt = up(record.damagedealt());
    stat->maxDamageDealt = up(record.maxdamagedealt());
    stat->physicalDamageDealt = up(record.physicaldamagedealt());
    stat->magicDamageDealt = up(record.magicdamagedealt());
    stat->damageTaken = up(record.damagetaken());
    stat->physicalDamageTaken = up(record.physicaldamagetaken());
    stat->magicDamageTaken = up(record.magicdamagetaken());
    // These five fields are floats, yet go through the same rounding, so 10.4 is kept as 11.
    stat->healed = float(up(record.healed()));
    stat->heal = float(up(record.heal()));
    stat->drainedHp = float(up(record.drainedhp()));
    stat->losedHp = float(up(record.losedhp()));
    stat->exploitedHp = float(up(record.exploitedhp()));
    BattleStatManager::Instance().AddBattleStat(stat);
}

}  // namespace

void NetworkService::SetRecord(const ::Arena::Protocol::GameRecord& record) {
    *_record = record;
    // Each record replaces the statistics before it; without this, a second one would add its rows
    // to the first's.
    BattleStatManager::Instance().AllClear();
    for (const auto& hero : record.actors()) AddStat(hero, FindEntry(hero.teamid()), hero.id(), hero.race());
    // Players' rows count only when no hero's row came, or the same deeds would be entered twice.
    if (record.actors_size() > 0) return;
    for (const auto& player : record.players()) {
        const Arena_GameEntryInfo* entry = FindEntry(player.id());
        // A player who has no hero still gets his row, with an empty actor id and race 0.
        const ActorSchema* hero = entry ? entry->actorInfo.get() : nullptr;
        AddStat(player, entry, hero ? hero->_id.View() : std::string_view(), hero ? hero->race : 0);
    }
}

}  // namespace game
