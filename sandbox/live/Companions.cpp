/*
 * Keeps rooms of the road's companies open while people are in the yard, and brings invited
 * companies into the rooms of others. Step first lets in those whose time has come, then sees to
 * the hosted rooms, then looks about once a second for a kind of room that is missing. LiveRooms
 * holds the rooms themselves; here only their ids are kept, so a room is looked up anew each time
 * and may be gone by then. HeroesFor and RoomOf build heroes and rooms from a company's account
 * and touch none of this state.
 */
#include "sandbox/live/Companions.h"

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/WorldBossRules.h"
#include "arena/server/ActorInfo.h"
#include "arena/server/Game.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Whereabouts.h"
#include "sandbox/live/Rooms.h"
#include "sandbox/live/Yards.h"

namespace game {
namespace {

using Arena::ResultCode;
using Arena::Virtual::ActorInfo;
using Arena::Virtual::Game;

constexpr int64_t PatienceOfHosts = 600'000;  // ms that they wait alone
constexpr int64_t Second = 1000;

/// As hard as this guest may play. 0: there is nothing for him.
int32_t HardestRaid(const TeamSchema& guest) {
    // A guest without a raid record is measured by this blank one, so the easiest raids can still
    // pass.
    RaidSchema none;  // before the first one
    none.hunterLv = 1;
    const RaidSchema& raid = guest.raid ? *guest.raid : none;
    int32_t hardest = 0;
    // The last degree that passes wins, in the order of the rows. It is the hardest one only as
    // long as the cards and their degrees stand from easy to hard.
    for (const auto& card : ArenaRows().raidCards)
        for (const auto& degree : card->degrees)
            if (raid.CheckRequirements(*degree, guest)) hardest = GameType::Make(GameCategoryType::Raid, card->type, degree->degree);
    return hardest;
}
int32_t FirstRaid() {
    const auto& cards = ArenaRows().raidCards;
    return cards.empty() || cards[0]->degrees.empty()
               ? 0
               : GameType::Make(GameCategoryType::Raid, cards[0]->type, cards[0]->degrees[0]->degree);
}
int32_t BossFor(const TeamSchema& guest, int64_t now) {
    const WorldBossData* season = ArenaRows().GetLastWorldBossData(now);
    if (!season || !season->IsOpen(now)) return 0;
    return GameType::Make(GameCategoryType::WorldBoss, season->season, WorldBossRules::Recommend(*season, guest.actors).degree);
}

/// They come as friends, but for a challenge: then as rivals.
int32_t SideFor(const Arena_GameInfo& room) {
    const auto on = [&room](TeamFlagType side) { return ArenaExtensions::GetEntries(&room, int32_t(side)).size(); };
    // Blue takes a PvP game and fewer entries on that side. With only the host in Red, 1 against
    // 0, the next one goes to Blue; at 1 against 1 the tie sends him to Red.
    const bool isOther = GameType::IsPvP(room.type) && on(TeamFlagType::Blue) < on(TeamFlagType::Red);
    return int32_t(isOther ? TeamFlagType::Blue : TeamFlagType::Red);
}

}  // namespace

// ---- who they are ----

List<Ptr<ActorInfo>> Companions::HeroesFor(const TeamSchema& company, int32_t gameType, int32_t count) {
    const int32_t preset = ArenaExtensions::ToEquipPresetIdx(GameType::GetCategory(gameType));
    // A challenge is for whoever stood in the yard.
    const bool isDuel = GameType::GetCategory(gameType) == GameCategoryType::Duel;
    List<Ptr<ActorSchema>> heroes = company.actors;
    // Pairs compare by their first half, so in a duel the representative leads however weak he is.
    // In other games that half is false for all of them and battle power decides; equals keep the
    // company's order.
    std::ranges::stable_sort(heroes, std::greater(), [&](const auto& hero) {
        return std::pair(isDuel && hero->_id == company.repActorId, ActorSchemaUtil::CalcBattlePower(*hero, 0, 15));
    });
    List<Ptr<ActorInfo>> chosen = Empty;
    for (const auto& hero : heroes) {
        if (int32_t(chosen.size()) >= count) break;
        Neighbours::With(hero->race);
        chosen.push_back(ActorInfo::Create(*hero, preset));
        chosen.back()->teamName = company.name;
        chosen.back()->schema->teamId = company._id;
    }
    return chosen;
}

Ptr<Arena_GameInfo> Companions::RoomOf(const LiveServer& server, const TeamSchema& company, int32_t gameType) {
    const auto room = std::make_shared<Arena_GameInfo>();
    room->id = Global::CreateObjectId();
    room->type = gameType;
    if (GameType::IsRaid(gameType)) room->sourceId = room->id;  // the host's card: without one nobody is paid
    room->isCustom = true;
    room->randBoss = GameType::IsRaid(gameType) ? LiveRooms::AnyBoss(gameType) : -1;
    room->randSeed = NewSeed();
    room->creatorId = room->master = company._id;
    room->creatorName = company.name;
    room->creatorLevel = company.level;
    room->arenaServerIp = "127.0.0.1";
    room->arenaServerPort = server.Port();
    room->createdTime = server.Now();

    // The boss and the seed must be drawn before this, as the rule is asked for with both. A
    // maxSubActorNum of 2 makes 3 heroes, a negative one still makes 1. Without a rule or a hero
    // there is no room, and callers must expect null.
    const auto rule = ArenaRows().GetRule(gameType, room->randBoss, room->randSeed);
    const auto heroes = HeroesFor(company, gameType, 1 + (rule ? std::max(0, rule->maxSubActorNum) : 0));
    if (!rule || heroes.empty()) return nullptr;
    room->creatorRaceType = heroes[0]->schema->race;
    const auto host = std::make_shared<Arena_GameEntryInfo>();
    host->id = company._id;
    host->teamName = company.name;
    host->teamFlag = int32_t(TeamFlagType::Red);
    // SeeTo tells the host from his guests by this flag alone.
    host->isBot = true;
    // The first hero finds actorInfo empty and becomes the leader; the rest follow as sub actors,
    // in the order of HeroesFor.
    for (const auto& hero : heroes)
        if (host->actorInfo) host->subActorInfos.push_back(hero->schema);
        else host->actorInfo = hero->schema;
    room->entries = {host};
    return room;
}

// ---- their own rooms ----

void Companions::Open(const Ptr<Arena_GameInfo>& room, Kind kind) {
    rooms.push_back({room->id, room->creatorId, kind});
    server.Part<LiveRooms>().Add(room).patience = PatienceOfHosts;
}

/// By somebody who has time, and doesn't stroll about the yard with it.
void Companions::OpenAnother(Kind kind, int64_t now) {
    const List<String> people = server.Part<LiveYards>().People();
    if (people.empty()) return;
    List<Ptr<TeamSchema>> hosts = Empty;  // the weakest first
    for (const auto& company : Neighbours::All()) {
        // Whoever hosted this kind last is passed over, so that the hosts change. The kind must be
        // one of those before Call, because lastHosts has no place for Call itself.
        const bool isBusy = !Whereabouts::HasTime(*company, now) || Whereabouts::IsInChannel(company->_id, now) ||
                            company->_id == lastHosts[kind] || std::ranges::find(rooms, company->_id, &Hosted::teamId) != rooms.end();
        if (!isBusy) hosts.push_back(company);
    }
    if (hosts.empty()) return;
    const TeamSchema& host = *(kind == FirstRaid ? hosts.front() : hosts.back());
    Ptr<Arena_GameInfo> room;
    // The guest whom the room is made for changes with the seconds: at 7'000 ms and with three
    // people, 7 % 3 = 1 takes the second of them. RoomOf wants the accounts' lock, so it is called
    // within this look, and the room is opened after it.
    server.See(people[size_t(now / Second) % people.size()], [&](const TeamSchema& guest) {
        // The game:: is needed: within the class the plain name means the kind of room, not the
        // function.
        const int32_t type = kind == FirstRaid ? game::FirstRaid() : kind == HardRaid ? HardestRaid(guest) : BossFor(guest, now);
        if (type != 0) room = RoomOf(server, host, type);
    });
    // Nothing suits the guest, or no room could be made. The last host stays as he was, and the
    // next look tries again with somebody else's needs if several people are there.
    if (!room) return;
    lastHosts[kind] = host._id;
    room->plazaId = 1;
    Open(room, kind);
}

/// False: it needs nobody who sees to it any more.
bool Companions::SeeTo(Hosted& hosted, int64_t now) {
    LiveRooms::Room* room = server.Part<LiveRooms>().Find(hosted.gameId);
    if (!room) return false;
    Game& game = *room->game;
    if (game.State() != Arena::GameState::Prepare) return false;
    const auto& entries = game.Info().entries;
    const bool hasGuests = std::ranges::any_of(entries, [](const auto& one) { return !one->isBot; });
    const bool areReady = std::ranges::all_of(entries, [](const auto& one) { return one->isBot || one->isReady; });
    // The host gets ready three seconds after the last guest. All ready at 10'000 sets begins to
    // 13'000, and the first step from then on starts him. If a guest leaves or takes it back
    // before, the count starts afresh. Without hasGuests a room of bots alone would count as
    // ready.
    if (!hasGuests || !areReady) hosted.begins = 0;
    else if (hosted.begins == 0) hosted.begins = now + 3 * Second;
    else if (now >= hosted.begins) game.SetReady(hosted.teamId, true);
    return true;
}

// ---- in others' rooms ----

void Companions::Invite(const String& gameId, List<Ptr<ActorInfo>> heroes) {
    if (heroes.empty()) return;
    // Whoever comes doesn't wait in a room of his own as well, unless he has guests there.
    for (const Hosted& own : rooms)
        if (LiveRooms::Room* room = server.Part<LiveRooms>().Find(own.gameId);
            room && own.teamId == heroes[0]->schema->teamId && room->game->IsDeserted())
            room->patience = 0;
    // The loop above compares with the company's real id, so it must run before the ids are
    // replaced. All heroes of one invitation share the new id.
    const String teamId = Global::CreateRandomMyHeroBotTeamId();  // so that nobody is asked to pay for them
    for (const auto& hero : heroes) hero->schema->teamId = teamId;
    coming.push_back({gameId, std::move(heroes), server.Now() + MersenneTwister::Range(3000, 8000)});
}

void Companions::Step(int64_t now) {
    std::erase_if(coming, [&](const Coming& one) {
        if (now < one.arrives) return false;
        LiveRooms::Room* room = server.Part<LiveRooms>().Find(one.gameId);
        // The name is compared and not the id, since Invite has given these heroes a random one.
        const auto isHis = [&one](const auto& entry) { return entry->isBot && entry->teamName == one.heroes[0]->teamName; };
        if (!room || std::ranges::any_of(room->game->Info().entries, isHis)) return true;  // he was asked twice
        for (const auto& hero : one.heroes) {
            // One hero comes at most. Only a hero or a role that is already taken leads on to the
            // next one; success or any other refusal ends the attempt, and the invitation is
            // dropped either way.
            const ResultCode result = room->game->TakeIn(SideFor(room->game->Info()), *hero);
            if (result != ResultCode::SameHeroSelected && result != ResultCode::SameRoleSelected) break;
        }
        return true;
    });
    std::erase_if(rooms, [&](Hosted& hosted) { return !SeeTo(hosted, now); });
    if (now < nextLook) return;
    OpenMissing(now);
}
// Welcome comes here directly and doesn't wait for nextLook. One room of each kind is enough, and
// those opened as Call don't count for any of the three.
void Companions::OpenMissing(int64_t now) {
    nextLook = now + Second;
    for (const Kind kind : {FirstRaid, HardRaid, GreatBoss})
        if (std::ranges::find(rooms, kind, &Hosted::kind) == rooms.end()) OpenAnother(kind, now);
}

}  // namespace game
