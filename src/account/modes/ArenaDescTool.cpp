/*
 * Turns arena data into text for players: names of games, bosses, ranks and tiers, raid
 * requirements and tags, lap times, squad limits and errors. Most words come from numbered entries
 * that Own looks up, and heroes and achievements are named by their own tools. Where the balance
 * data have no row, the functions that look one up give a general text, bare numbers or an empty
 * string. Nothing here keeps state, so the calls may come in whatever order.
 */
#include "account/modes/ArenaDescTool.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/ResultCode.h"
#include "account/progress/AchievementDescTool.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Record.h"
#include "text/Words.h"

namespace game {

namespace Arena {
RECORD_ENUM(ResultCode, Ok, Error, Decode, Auth, DBError, NoGameToken, NoGameInfo, NoGame, NoWaitingLine, NoArenaServer, NoInvitation,
            AlreadyStart, MaxEntryExceed, CantConnect, NoReceipt, DifferentReceipt, NotPreparing, NoEntry, NoActorSelect, NoActor, NoWorld,
            BalanceVersion, NoReviveTicket, InvalidReviveTicket, HasToken, HasTicket, NoLobbyServer, CantJoin, SameTeamNameInGame, Kicked,
            SamePlaza, PlazaIsFull, OtherEntryIsNotReady, ContentsLocked, ClosedGame, ActorIsNotDead, NoMatchingInfo, SameHeroSelected,
            LessThanRequiredBattlePower, SameRoleSelected, Retired, NoGuildServer, NoControl, DuplicateLogin, NotEnoughEntry, ClientError)
}  // namespace Arena

namespace {

// Own(31) reads the entry "code.arenadesctool.31". The numbers below are therefore keys into the
// texts and can't be renumbered on their own.
String Own(int32_t number) { return Localizer::LT(Format("code.arenadesctool.{0}", number)); }

// Null as soon as one step of the search finds nothing: no arena data, no such season, or no such
// difficulty in it.
const WorldBossDifficultyData* FindDifficulty(int32_t season, int32_t difficulty) {
    const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
    const WorldBossData* boss = arena ? arena->FindWorldBossData(season) : nullptr;
    return boss ? boss->GetDifficultyData(difficulty) : nullptr;
}

// For categories that have no entry among the texts: the number itself, or "None".
String NameWithoutWords(GameCategoryType category) {
    return category == GameCategoryType::None ? String("None") : String(std::to_string(int32_t(category)));
}

/// Difficulties count down from 200, so that a smaller number is a better result.
constexpr int32_t EasiestLap = 200, PerDifficulty = 1'000'000;

}  // namespace

String ArenaDescTool::GetGameName(const Arena_GameInfo& gameInfo) { return GetGameName(gameInfo.type, gameInfo.randBoss); }
String ArenaDescTool::GetGameName(const Arena_GameToken& token) { return GetGameName(token.type, token.randBoss); }
// A raid goes by the boss that was drawn for it, a world boss by its season and difficulty; the
// other games have only the name of their category.
String ArenaDescTool::GetGameName(int32_t type, int32_t randBoss) {
    switch (GameType::GetCategory(type)) {
        case GameCategoryType::Raid:
            return ActorDescTool::GetActorName(randBoss);
        case GameCategoryType::WorldBoss:
            return GetWorldBossName(type);
        default:
            return GetCategoryName(type);
    }
}

String ArenaDescTool::GetCategoryName(int32_t gameType) {
    const GameCategoryType category = GameType::GetCategory(gameType);
    switch (category) {
        case GameCategoryType::Dominion:
            return Own(31);
        case GameCategoryType::Raid:
            return Own(54);
        case GameCategoryType::Duel:
            return Own(32);
        case GameCategoryType::WorldBoss:
            return Own(55);
        default:
            return NameWithoutWords(category);
    }
}

String ArenaDescTool::GetWorldBossName(int32_t gameType) {
    const WorldBossDifficultyData* difficulty = FindDifficulty(GameType::GetSubType(gameType), GameType::GetDifficulty(gameType));
    if (!difficulty) return Own(61);
    // The name comes from the boss that really spawns. It is race 0 when the first step has none.
    const int32_t race = GetBossRaceType(*difficulty);
    return Format("{0} {1}", ActorDescTool::GetActorSubName(race), ActorDescTool::GetActorName(race));
}
String ArenaDescTool::GetWorldBossDifficultyTypeName(int32_t difficultyType) { return Format(Own(67), difficultyType); }
String ArenaDescTool::GetWorldBossDifficultyName(int32_t worldBossType, int32_t difficulty) {
    const WorldBossDifficultyData* data = FindDifficulty(worldBossType, difficulty);
    // Without a row the numbers stand in, as "3-12" for season 3 and difficulty 12.
    return data ? GetWorldBossDifficultyTypeName(data->type) : Format("{0}-{1}", worldBossType, difficulty);
}

// Each type reads only its own fields of the record. A type that isn't handled here gives an empty
// text.
String ArenaDescTool::GetRaidRequirement(const RaidRequirementData& asked) {
    using enum RaidRequirementData_Type;
    const auto words = [](const char* key, auto... values) { return Localizer::LTFormat(key, values...); };
    switch (asked.type) {
        case ActorGrade:
            return words("code.uiraidrequirementinfo.1", ActorDescTool::GetActorName(asked.actorRaceType), asked.actorGrade);
        case ActorAwkLevel:
            return words("code.uiraidrequirementinfo.2", ActorDescTool::GetActorName(asked.actorRaceType), asked.actorAwkLevel);
        case TeamLevel:
            return words("code.uiraidrequirementinfo.3", asked.teamLevel);
        case Achievement:
            return AchievementDescTool::BuildDesc(asked.aid);
        case HunterLv:
            return words("code.uiraidrequirementinfo.4", asked.hunterLv);
        case HeroBattlePower:
            return words("code.uiraidrequirementinfo.5", Format("{0:N0}", asked.battlePower));
    }
    return Empty;
}

String ArenaDescTool::GetRaidRankName(int32_t rank) {
    // The fifth rank has its words apart from the others, so rank 4 reads entry 45. Rank 5, just
    // past the list, is "Max", and anything else shows its number.
    constexpr int32_t words[] = {1, 2, 3, 4, 45};
    if (rank >= 0 && rank < int32_t(std::size(words))) return Own(words[rank]);
    return rank == int32_t(std::size(words)) ? String("Max") : String(std::to_string(rank));
}

// The entries of the tiers lie in two runs: tiers 1 to 25 read 5 to 29, and tiers 26 to 31 read 46
// to 51. Tier 0 has an entry of its own.
String ArenaDescTool::GetTierName(int32_t tier) {
    if (tier == 0) return Own(35);
    if (tier >= 1 && tier <= 25) return Own(tier + 4);
    if (tier >= 26 && tier <= 31) return Own(tier + 20);
    return std::to_string(tier);
}

String ArenaDescTool::BuildBotName(const Arena_GameEntryInfo& info) {
    // A team name wins; only without one is the bot called after its hero, or after race 0 when it
    // has no hero either.
    if (!info.teamName.empty()) return info.teamName;
    return Format("{0} {1}", ActorDescTool::GetActorName(info.actorInfo ? info.actorInfo->race : 0), Own(43));
}
// Bots are listed with their leader first, then the other heroes, and the team name in brackets.
// Players keep just their team name.
String ArenaDescTool::BuildNameWithHero(const Arena_GameEntryInfo& info) {
    if (!info.isBot || !info.actorInfo) return info.teamName;
    List<String> heroes{ActorDescTool::GetActorName(info.actorInfo->race)};
    for (const Ptr<ActorSchema>& hero : info.subActorInfos)
        if (hero) heroes.push_back(ActorDescTool::GetActorName(hero->race));
    return Format("{0} ({1})", Joined(heroes, ", "), info.teamName);
}

// Only the first step is searched, and the first unit of the first fitting boss point decides. 0
// means that no boss was found.
int32_t ArenaDescTool::GetBossRaceType(const WorldBossDifficultyData& difficulty) {
    if (difficulty.steps.empty() || !difficulty.steps.front()) return 0;
    for (const Ptr<SpawnPointData>& point : difficulty.steps.front()->spawnPoints)
        if (SpawnType(point->spawnType) == SpawnType::Boss && !point->spawnUnits.empty() && point->spawnUnits.front())
            return point->spawnUnits.front()->raceType;
    return 0;
}

String ArenaDescTool::GetRaidHashTags(int32_t type, int32_t degree, int32_t bossType, int32_t randSeed) {
    const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
    const RaidCardData* card = arena ? arena->FindRaidCardData(type) : nullptr;
    const RaidCardDegreeData* data = card ? card->GetDegreeData(degree) : nullptr;
    // Data can only be found through arena, so arena is there whenever data is. The rule is built
    // for this very boss and seed, as the same raid may spawn differently with others.
    const Ptr<ArenaRule> rule = data ? arena->GetRule(GameType::Make(GameCategoryType::Raid, type, degree), bossType, randSeed) : nullptr;
    const SpawnPointData* boss = rule ? rule->GetBossSpawnPoint() : nullptr;
    if (!boss) return Empty;
    // Units are compared by race, since the spawned ones need not be the same objects as those in
    // the set.
    const auto isMiddleBoss = [data](const Ptr<SpawnUnitData>& unit) {
        for (const Ptr<SpawnUnitData>& one : data->midBossSet)
            if (unit && one && unit->raceType == one->raceType) return true;
        return false;
    };
    bool hasMiddleBoss = false;
    for (const Ptr<SpawnPointData>& point : rule->spawnPoints)
        hasMiddleBoss |= std::any_of(point->spawnUnits.begin(), point->spawnUnits.end(), isMiddleBoss);
    List<String> tags = Empty;
    // The first tag is for a boss with spawn phases, the second for a middle boss somewhere among
    // the spawn points. With neither, the text is empty.
    if (!boss->spawnPhases.empty()) tags.push_back(Own(65));
    if (hasMiddleBoss) tags.push_back(Own(66));
    return Joined(tags, " ");
}

// A lap time holds the difficulty in its millions and the time in hundredths of a second below
// that. 198012345 leaves 12345, which is 123 seconds and 45 hundredths, shown as 2 minutes, 3
// seconds and 45. Under a minute, a text without minutes is used.
String ArenaDescTool::GetPlayTimeFromLapTime(int32_t lapTime) {
    const int32_t hundredths = lapTime % PerDifficulty, seconds = hundredths / 100;
    return seconds < 60 ? Format(Own(39), seconds, hundredths % 100) : Format(Own(38), seconds / 60, seconds % 60, hundredths % 100);
}
// The count runs backwards: 198012345 has 198 millions, so 200 - 198 + 1 gives difficulty 3.
String ArenaDescTool::GetDifficultyFromLapTime(int32_t lapTime) { return std::to_string(EasiestLap - lapTime / PerDifficulty + 1); }

// Adds to both lists without emptying them, so several constraints can be gathered in one pair.
// Race tags and damage types can only be demanded; races and roles go to either list, as their
// flag says.
void ArenaDescTool::GetSquardConstraint(const SquadConstraint* constraint, List<String>& filter, List<String>& banned) {
    if (!constraint) return;
    for (const String& tag : ActorDescTool::BuildRaceTagList(constraint->raceTagFilter)) filter.push_back(tag);
    for (const String& type : ActorDescTool::BuildDamageTypeList(constraint->damageTypeFilter)) filter.push_back(type);
    for (const int32_t race : constraint->raceTypesFilter)
        (constraint->useRaceTypesFilterToExclude ? banned : filter).push_back(ActorDescTool::GetActorName(race));
    for (const int32_t role : constraint->roleTypesFilter)
        (constraint->useRoleTypesFilterToExclude ? banned : filter).push_back(ActorDescTool::BuildRoleName(role));
}

String ArenaDescTool::BuildSquadConstraintDesc(const List<String>& filter, const List<String>& banned) {
    // No limits at all have a text of their own.
    if (filter.empty() && banned.empty()) return Own(40);
    std::string text;
    if (!filter.empty()) text += Joined(filter, ",") + Own(41);
    // The dash stands only between two parts. Demanded A and B with banned C give "A,B" and entry
    // 41, then " / ", then "C" and entry 42.
    if (!filter.empty() && !banned.empty()) text += " / ";
    if (!banned.empty()) text += Joined(banned, ",") + Own(42);
    return text;
}

String ArenaDescTool::BuildErrorMsg(Arena::ResultCode code) {
    if (code == Arena::ResultCode::Ok) return Empty;
    // Looks for a text made for this code first; entry 33, with the code filled in, is the general
    // one behind it.
    return LTOr(Format("ArenaResultCode_{0}", code), Format(Own(33), code));
}

}  // namespace game
