/*
 * Runs one game from the room where heroes are chosen to the record sent at its end. Its state
 * goes from Prepare to Ready in BeginLoading, to Start in Begin and to Play by a timer; SetWinTeam
 * fixes the result and Destroy closes the room. Step drives this: it runs put-off calls, looks at
 * the clock, updates the world, and then lets the hooks and the score decide. Entries of the room
 * stand for people and bots, actors of the world for their heroes, and the team id ties them
 * together. Delays are timers of the world, so their callbacks look at the state anew.
 */
#include "arena/server/Game.h"

#include <algorithm>

#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "arena/server/LevelPoints.h"
#include "arena/server/Messages.h"
#include "arena/server/SpawnPoint.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"

namespace game::Arena::Virtual {
namespace {

constexpr float PatienceWithLoaders = 30;       // seconds after the first has loaded
constexpr int64_t PatienceWithLeader = 4000;    // ms without a word from him, for which foes stand still
// Stricter than the patience with a leader: whoever takes over must have been heard within 2
// seconds, while whoever leads keeps it for up to 4. So the lead doesn't swing to and fro on a
// slow line.
constexpr int64_t SlowLine = 2000;              // ms between two words of somebody who is heard all the same
constexpr float PatienceWithCreator = 30;       // whose room can't begin without him, and whose friends may not want to go on
constexpr int64_t PatienceWithAbsent = 60'000;  // ms for which a lost line costs nobody a victory over others
constexpr int32_t BossEndDelay = 5000;          // ms between a boss's death and the end
// Seconds between the end and the moment at which the fallen get up: people part on their feet. Whoever has lost first hears it.
constexpr float GetUpDelay = 2, GetUpAfterDefeat = 10;

}  // namespace

// ---- kinds ----

const GameKind* GameKind::first = nullptr;

// Each kind puts itself at the head of a linked list while it is constructed. The head is null
// before any constructor runs, so static kinds in different files may register in whatever order
// they are built.
GameKind::GameKind(GameCategoryType category, Maker make) : category(category), make(make), next(first) { first = this; }
GameKind::Maker GameKind::Find(GameCategoryType category) {
    for (const GameKind* kind = first; kind; kind = kind->next)
        if (kind->category == category) return kind->make;
    return nullptr;
}
std::unique_ptr<Game> Game::Make(GameHost& host, Ptr<Arena_GameInfo> room, int32_t seed) {
    // A category for which no kind has registered gets the plain Game.
    if (const auto make = GameKind::Find(GameType::GetCategory(room->type))) return make(host, std::move(room), seed);
    return std::make_unique<Game>(host, std::move(room), seed);
}

// ---- the whole of it ----

Game::Game(GameHost& host, Ptr<Arena_GameInfo> info, int32_t seed) : host(host), room(std::move(info)), world(host, seed) {
    // Decides whether whoever is speaking may command an actor. For somebody else's hero the kind
    // of game is asked first, through CanBeLedByOthers, and then the room. Heroes of the speaker's
    // own team skip the first question.
    commands = [this](const Actor& actor) {
        const Arena_GameEntryInfo* owner = *speaker != actor.TeamId() ? EntryOf(actor.TeamId()) : nullptr;
        if (owner && !CanBeLedByOthers(*owner)) return ResultCode::NoControl;
        if (ArenaExtensions::IsCommandedBy(*room, *speaker, actor.TeamId())) return ResultCode::Ok;
        // Whoever has led may again, and after NoControl his machine never would.
        return leaders.Contains(*speaker) ? ResultCode::Error : ResultCode::NoControl;
    };
    world.actorDied = [this](Actor& actor, Actor* killer) { OnActorDie(actor, killer); };
    world.onArea = [this](Actor& actor, const String& name, bool isInside) { OnArea(actor, name, isInside); };
    // Must come before all that follows in here, since the bonuses and the time to prepare are
    // read from the rule.
    world.LoadRule(ArenaRows().GetRule(room->type, room->randBoss, room->randSeed), host.HuntScoreOf(*room));
    for (const auto& bonus : Rule().bonusScores)
        if (bonus) _bonusScores.push_back(std::make_unique<BonusScore>(bonus));
    // Only rooms that nobody has opened run on this clock. When the time is up, a connected person
    // without a hero gets everybody PatienceWithChoice more; otherwise the choice ends with the
    // next timer.
    if (room->creatorId.empty() && Rule().prepareDuration > 0)
        world.After(float(Rule().prepareDuration) / 1000, [this] {
            const bool isAwaited =
                std::ranges::any_of(room->entries, [](const auto& entry) { return entry->isConnecting && !entry->actorInfo; });
            world.After(isAwaited ? PatienceWithChoice : 0, [this] {
                if (IsPreparing()) OnTimeToChooseUp();
            });
        });
}
Game::~Game() = default;

void Game::Step(float seconds) {
    Answered();
    // An end time of 0 means there is no limit. When time is up, the world isn't updated any more
    // in this step.
    if (!IsOver() && room->endTime > 0 && room->endTime < host.Now()) return OnTimeUp();
    world.Update(seconds);
    if (IsPreparing()) OnPrepare(seconds);
    // The update or the preparation may have ended the game, and before Start there is nothing to
    // play.
    if (IsOver() || State() < GameState::Start) return;
    HearSilence();
    OnPlay(seconds);
    if (IsOver()) return;
    const float red = world.GetScore(int32_t(TeamFlagType::Red)), blue = world.GetScore(int32_t(TeamFlagType::Blue));
    // A winning score below 1 switches this off. A tie is played on: with 1000 to win, 1000
    // against 1000 continues and 1010 against 1000 ends.
    if (Rule().winScore >= 1 && red != blue && std::max(red, blue) >= float(Rule().winScore)) End();
}

void Game::Answered() {
    // The list is emptied before the calls run, so one that puts off another call adds to a fresh
    // list, and that call waits for the next time.
    const auto now = std::exchange(afterwards, {});
    for (const Func<void()>& then : now) then();
}

void Game::Abandon() {
    // Only a game between people that has left the room is decided, by how it stands now. For
    // others this does nothing.
    if (Rule().isPvp && State() > GameState::Prepare) End();
}

void Game::Destroy() {
    // A second call is harmless: the message goes out once.
    if (State() == GameState::Destroy) return;
    room->state = int32_t(GameState::Destroy);
    world.Broadcast(ArenaPacketId::NET_ARENA_GAME_DESTROY, Protocol::GameDestroyNotifyMsg());
}

Arena_GameEntryInfo* Game::PlaceOf(std::string_view teamId) const {
    Arena_GameEntryInfo* entry = EntryOf(teamId);
    // Those who left a custom room while it was preparing are no longer among its entries, but
    // their place is kept in the other list.
    if (!entry && IsPreparing()) entry = FindRecord(away, &Arena_GameEntryInfo::id, teamId).get();
    return entry && !entry->isBot ? entry : nullptr;
}
void Game::ComeAgain(std::string_view teamId, bool asHelper) {
    // Once the room has closed, the role can't be changed any more and the call does nothing.
    Arena_GameEntryInfo* place = IsPreparing() ? PlaceOf(teamId) : nullptr;
    if (place) place->isHelper = asHelper;
}

// ---- from the room into the battle ----

void Game::SendHeroes(const Arena_GameEntryInfo& entry) {
    Protocol::SelectHeroNotifyMsg message;
    message.set_teamid(entry.id);
    // Without a chosen hero the message carries the team id and no actor.
    if (entry.actorInfo) ArenaProtocolConverter::ConvertToPb(*entry.actorInfo, *message.mutable_actor());
    for (const auto& actor : entry.subActorInfos) ArenaProtocolConverter::ConvertToPb(*actor, *message.add_subactors());
    world.Broadcast(ArenaPacketId::NET_ARENA_SELECT_HERO, message);
}

/// Everybody is ready: clients load, and the heroes take their places.
void Game::BeginLoading() {
    // Set first, so that IsPreparing is false for all that follows and the room can't begin a
    // second time.
    room->state = int32_t(GameState::Ready);
    world.Broadcast(ArenaPacketId::NET_ARENA_GAME_READY, Protocol::GameReadyNotifyMsg());
    // Bots come before the heroes are placed, because they become entries too and get their actors
    // in the same loop.
    if (Rule().fillBot) FillBots();
    for (const auto& entry : room->entries)
        for (const auto& hero : ArenaExtensions::GetAllActors(*entry)) CreatePlayer(*entry, hero);
    // Needs all heroes in the world, since it sums over each side.
    ApplyPassiveHpBuffs();
    // A bot may be the room's master only while it prepares, so somebody who can lead must take
    // over now.
    HandOverMastery();
}

void Game::SetReady(const String& teamId, bool isReady) {
    Arena_GameEntryInfo* entry = EntryOf(teamId);
    if (!entry) return;
    entry->isReady = isReady;
    Protocol::PlayerReadyNotifyMsg message;
    message.set_teamid(teamId);
    message.set_isready(isReady);
    world.Broadcast(ArenaPacketId::NET_ARENA_PLAYER_READY, message);
    // Bots are added as ready and so hold nobody up.
    if (IsPreparing() && std::all_of(room->entries.begin(), room->entries.end(), [](const auto& one) { return one->isReady; }))
        BeginLoading();
}

/// They don't wait for ever for one of them.
void Game::OnTimeToChooseUp() {
    // Walks over a copy, because RemoveEntry changes the room's list. The copy also keeps each
    // entry alive, and with it the id that is passed by reference. People who are away or have
    // chosen nobody must go; bots stay.
    for (const auto& entry : std::vector(room->entries.begin(), room->entries.end()))
        if (!entry->isBot && (!entry->isConnecting || !entry->actorInfo)) RemoveEntry(entry->id);
    // The rest begins without them, and an empty room closes.
    room->entries.empty() ? Destroy() : BeginLoading();
}

/// He hears it, too, and nothing after it.
void Game::RemoveEntry(const String& teamId) {
    ArenaExtensions::RemoveEntry(room.get(), teamId);
    Protocol::KickPlayerNotifyMsg message;
    message.set_teamid(teamId);
    world.Broadcast(ArenaPacketId::NET_ARENA_KICK_PLAYER_NOTIFY, message);
    // His line is cut only after the message has gone out. The list is copied because Leave
    // changes it.
    for (IVirtualNetwork* network : std::vector(world.Networks()))
        if (network->teamId == teamId) world.Leave(*network);
}

/// Nobody sets out because the one for whom he waited has gone: whoever speaks for the room now says so anew.
void Game::AskWhoeverIsLeft() {
    // If somebody still isn't ready, the room waits for him anyway and nobody need be asked.
    if (!IsPreparing() || !std::ranges::all_of(room->entries, [](const auto& entry) { return entry->isReady; })) return;
    const Arena_GameEntryInfo* host = EntryOf(room->master);
    // The master is asked if he is a person; otherwise the first person among the entries.
    for (const auto& entry : room->entries)
        if (!host || host->isBot) host = entry.get();
    // Taking his readiness back is enough: the room can't begin until he gives it again.
    if (host && !host->isBot) SetReady(host->id, false);
}

// Lends the shared generator a new state seeded from the world's luck, lets the caller draw, and
// puts the old state back. Draws made through the shared instance thus follow from this game's
// seed and don't shift the numbers that everybody else gets.
void Game::DrawFromOwnLuck(const Func<void()>& draw) {
    MersenneTwister& common = MersenneTwister::Instance();
    const MersenneTwister kept = std::exchange(common, MersenneTwister(world.Luck().Next()));
    draw();
    common = kept;
}

void Game::FillBots() {
    DrawFromOwnLuck([this] {
        for (const auto flag : {TeamFlagType::Red, TeamFlagType::Blue}) {
            List<List<Ptr<ActorSchema>>> heroes;
            // Heroes already on this side are handed over, so that the bots can be chosen with
            // regard to them.
            for (const auto& entry : ArenaExtensions::GetEntries(room.get(), int32_t(flag)))
                heroes.push_back(ArenaExtensions::GetAllActors(*entry));
            for (const auto& hero : ArenaRows().GetListOfBotsToFill(room->type, heroes)) {
                ActorInfo bot;
                bot.schema = hero;
                // Both ids are new in this world. The team id becomes the id of the bot's entry in
                // AddBot.
                hero->_id = world.CreateObjectId();
                hero->teamId = world.CreateObjectId();
                bot.teamName = host.NameOfBot(*this);
                AddBot(int32_t(flag), bot);
            }
        }
    });
}

void Game::AddBot(int32_t teamFlag, const ActorInfo& bot) {
    const auto entry = std::make_shared<Arena_GameEntryInfo>();
    entry->id = bot.schema->teamId;
    // Not entered, for a bot has no machine that loads; BeginIfLoaded passes over it.
    entry->isBot = entry->isReady = entry->isConnecting = true;
    entry->teamName = bot.teamName;
    entry->teamFlag = teamFlag;
    entry->guildId = bot.guildId;
    entry->guildName = bot.guildName;
    entry->guildMark = bot.guildMark;
    // The entry shares the schema with the caller; it isn't copied.
    entry->actorInfo = bot.schema;
    room->entries.push_back(entry);

    Protocol::AddBotNotifyMsg message;
    message.set_id(entry->id);
    message.set_flag(teamFlag);
    message.set_teamname(entry->teamName);
    message.set_guildid(entry->guildId);
    message.set_guildname(entry->guildName);
    message.set_guildmark(entry->guildMark);
    ArenaProtocolConverter::ConvertToPb(*bot.schema, *message.mutable_actor());
    world.Broadcast(ArenaPacketId::NET_ARENA_ADD_BOT_NOTIFY, message);
}

void Game::CreatePlayer(const Arena_GameEntryInfo& entry, const Ptr<ActorSchema>& hero, bool notify) {
    // Changes the schema itself, which the room's entry shares, and not only the actor.
    if (!Rule().levelUpExpTable.empty()) hero->level = 1, hero->exp = 0;  // levels are won anew
    int32_t index = 0;                                                    // within the side
    // Counts the entries of the same side that come before this one. In the order red, blue, red,
    // the third gets index 1. Several heroes of one entry share an index.
    for (const auto& other : room->entries) {
        if (other.get() == &entry) break;
        index += other->teamFlag == entry.teamFlag;
    }
    ActorTraits traits;
    traits.teamFlag = entry.teamFlag;
    traits.startPos = world.GetStartPosition(entry.teamFlag, index);
    traits.angle = world.GetStartAngle(entry.teamFlag, index);
    traits.startPositionIdx = index;
    traits.guildName = entry.guildName;
    traits.isAi = entry.isBot;
    world.AddActor(std::make_shared<Actor>(world, std::move(traits), hero), notify);
}

/// Passive skills of heroes raise the health of those who fight beside them, not their own.
void Game::ApplyPassiveHpBuffs() {
    if (Rule().isPvp) return;
    float sums[int32_t(TeamFlagType::Max)] = {};
    // Calls act for each hero whose side fits into the array, with that side's sum and his own
    // share. Other flags are left out, since they would reach beyond the array.
    const auto each = [this, &sums](const auto& act) {
        for (const auto& actor : world.Actors())
            if (actor->IsHero() && actor->TeamFlag() >= 0 && actor->TeamFlag() < int32_t(std::size(sums)))
                act(*actor, sums[actor->TeamFlag()], ArenaBalanceData::CalcFriendPassiveHpRateBuff(actor->Schema()));
    };
    // The sums must be complete before anybody is given a part of them, hence two passes.
    each([](Actor&, float& sum, float own) { sum += own; });
    each([](Actor& actor, float sum, float own) {
        // With shares of 0.1, 0.2 and 0.05 on one side, the first gets 0.25, the second 0.15 and
        // the third 0.3.
        if (sum - own > 0) actor.SetAdditionalHpRate(sum - own);
    });
}

void Game::BeginIfLoaded() {
    if (State() != GameState::Ready) return;
    bool hasSomebody = false, isAll = true;
    for (const auto& entry : room->entries) {
        // Bots load nothing, and whoever is away isn't waited for.
        if (entry->isBot || !entry->isConnecting) continue;
        hasSomebody |= entry->isEntered;
        isAll &= entry->isEntered;
    }
    // While nobody has loaded, the clock for the others doesn't start.
    if (!hasSomebody) return;
    if (isAll) return Begin();
    // Started once, by the first who has loaded; later calls find it running.
    if (loadingWait == 0) loadingWait = world.After(PatienceWithLoaders, [this] { Begin(); });
}

void Game::Begin() {
    // Both the timer and the last to load can get here, and only the first call counts.
    if (State() != GameState::Ready) return;
    world.Cancel(loadingWait);
    room->state = int32_t(GameState::Start);
    // Lies ahead by the start delay, and the end is reckoned from it: the delay costs no playing
    // time. Without a duration the end is 0, which Step takes as no limit.
    room->startTime = host.Now() + Rule().startDelay;
    room->endTime = Rule().gameDuration > 0 ? room->startTime + Rule().gameDuration : 0;
    world.Start();
    Protocol::GameStartNotifyMsg start;
    start.set_starttime(room->startTime);
    world.Broadcast(ArenaPacketId::NET_ARENA_GAME_START, start);
    OnStart();
    // One second ahead of the start time: a delay of 5000 ms makes 4 seconds.
    world.After(float(Rule().startDelay) / 1000 - 1, [this] {  // so that nobody stands idle when the moment has come
        // The game may have ended or been closed meanwhile.
        if (State() != GameState::Start) return;
        room->state = int32_t(GameState::Play);
        Protocol::GamePlayNotifyMsg play;
        play.set_starttime(room->startTime);
        play.set_endtime(room->endTime);
        world.Broadcast(ArenaPacketId::NET_ARENA_GAME_PLAY, play);
    });
}

// ---- who is there ----

void Game::Leave(IVirtualNetwork& from) {
    const auto& networks = world.Networks();
    // A line that isn't in this world, or has left already, is passed over, so a second call does
    // no harm.
    if (std::find(networks.begin(), networks.end(), &from) == networks.end()) return;
    // Goes first, so that he is no longer among those who hear of his leaving.
    world.Leave(from);
    Arena_GameEntryInfo* entry = EntryOf(from.teamId);
    if (!entry) return;
    entry->isConnecting = entry->isEntered = false;
    // Read again by the timer for the creator below and by SetWinTeam, which asks how long he has
    // been away.
    leftAt[entry->id] = host.Now();
    host.OnLeave(*this, entry->id);

    Protocol::PlayerDisconnectNotifyMsg message;
    message.set_teamid(entry->id);
    message.set_teamname(entry->teamName);
    message.set_lostcontrol(true);
    world.Broadcast(ArenaPacketId::NET_ARENA_PLAYER_DISCONNECT, message);
    if (IsPreparing()) {
        entry->isReady = false;
        if (room->isCustom) {  // clients forget him; here he keeps his place
            // The entry is put into the other list before it is erased here. That keeps it alive,
            // and with it the pointer from above.
            const size_t index = size_t(ArenaExtensions::FindEntryIndex(room.get(), from.teamId));
            away.push_back(room->entries[index]);
            room->entries.erase(room->entries.begin() + int64_t(index));
        }
    }
    if (IsOver())  // whoever comes back to a field on which there is only talk brings them along
        for (const auto& actor : std::vector(world.Actors()))
            if (actor->TeamId() == from.teamId) world.RemoveActor(*actor, true);
    // The time at which he left marks this absence. If it has changed when the timer fires, he
    // came back and left again, and the later timer decides. If he has simply come back, his entry
    // is connected and nothing happens.
    if (from.teamId == room->creatorId)
        world.After(PatienceWithCreator, [this, since = leftAt.ValueOf(from.teamId)] {
            if (leftAt.ValueOf(room->creatorId) != since) return;  // he has been back meanwhile
            const Arena_GameEntryInfo* creator = EntryOf(room->creatorId);
            if (creator && (creator->isConnecting || creator->isRetired)) return;
            // A room that hasn't begun closes without its creator. In a battle the others are only
            // told, and not once the boss is dead.
            if (IsPreparing()) Destroy();
            else if (creator && !IsOver() && room->bossKillTime == 0)  // not if he had left before it began
                world.Broadcast(ArenaPacketId::NET_ARENA_CREATOR_DISCONNECT, Protocol::CreatorDisconnectNotifyMsg());
        });
    // In this order: the lead is settled before the room's master is asked, and then the game may
    // begin, because whoever left may have been the last for whom the loaders waited.
    HandOverMastery();
    AskWhoeverIsLeft();
    BeginIfLoaded();
}

/// Whose machine could lead others now. In a battle it must have loaded, and be heard.
bool Game::CanLead(const Arena_GameEntryInfo& entry, int64_t patience) const {
    if (entry.isBot || !entry.isConnecting) return false;
    // Before the battle being connected is enough; silence doesn't matter yet.
    if (State() < GameState::Start) return true;
    return entry.isEntered && std::ranges::any_of(world.Networks(), [&](const IVirtualNetwork* network) {
        return network->teamId == entry.id && network->SilentFor() <= patience;
    });
}

/// Somebody must lead monsters, and those who have no player: whoever does so is told before his first batch, and after his last. Before
/// the battle it says who may change the room, which may be a company's whom nobody plays. Whoever opened it and comes back has it again:
/// he gets ready last, and so does its master.
void Game::HandOverMastery() {
    const Arena_GameEntryInfo* master = EntryOf(room->master);
    const auto isHosts = [this](const auto& entry) { return entry->id == room->creatorId && CanLead(*entry, SlowLine); };
    // Only in a custom room that still prepares does its creator come before a master who could go
    // on.
    const auto host = room->isCustom && IsPreparing() ? std::ranges::find_if(room->entries, isHosts) : room->entries.end();
    const bool isBack = host != room->entries.end() && host->get() != master;
    // A master who can still lead stays, and so does a bot while the room prepares. Otherwise the
    // creator or the first who can lead takes over.
    if (isBack || !master || !(CanLead(*master, PatienceWithLeader) || (master->isBot && IsPreparing()))) {
        const auto next =
            isBack ? host : std::ranges::find_if(room->entries, [this](const auto& entry) { return CanLead(*entry, SlowLine); });
        // If nobody can lead, the old master's id stays in the room until a later call finds
        // somebody.
        if (next == room->entries.end()) return;
        room->master = (*next)->id;
        Protocol::ChangeMasterMsg message;
        message.set_teamid(room->master);
        world.Broadcast(ArenaPacketId::NET_ARENA_CHANGE_MASTER, message);
    }
    // Nobody is taken off this list. The commands callback answers Error instead of NoControl to
    // those on it, so that a former leader can take over again.
    if (!leaders.Contains(room->master)) leaders.push_back(room->master);
}

/// A line may be dead long before it ends. Others see that he is away, as while he loads; whoever is heard again has missed nothing, but is
/// told anew where everybody stands, as if he had just come in.
void Game::HearSilence() {
    for (IVirtualNetwork* one : world.Networks()) {
        const bool isSilent = one->SilentFor() > PatienceWithLeader;
        // Acts only when silence begins or ends, not at each step while it lasts. The change is
        // noted even where the entry gives no reason to tell it.
        if (std::exchange(one->wasSilent, isSilent) == isSilent) continue;
        Arena_GameEntryInfo* entry = EntryOf(one->teamId);
        if (!entry || !entry->isEntered || State() < GameState::Start) continue;
        // A progress of 0 shows him to others as still loading; being heard again sets it to 100.
        if (isSilent) TellProgress(*entry, 0);
        else TellEntered(entry->id);
    }
    // Follows the loop in every step, so that a master who has fallen silent loses the lead.
    HandOverMastery();
}
void Game::TellEntered(const String& teamId) {
    if (Arena_GameEntryInfo* entry = EntryOf(teamId)) entry->loadingProgress = 100;
    Protocol::GameEnterNotifyMsg message;
    message.set_teamid(teamId);
    world.Broadcast(ArenaPacketId::NET_ARENA_ENTER_NOTIFY, message);
}

void Game::TellProgress(Arena_GameEntryInfo& entry, int32_t percent) {
    entry.loadingProgress = percent;
    Protocol::UpdateLoadingProgressNotifyMsg message;
    message.set_id(entry.id);
    message.set_val(percent);
    world.Broadcast(ArenaPacketId::NET_ARENA_UPDATE_LOADING_PROGRESS, message);
}

bool Game::AnyPerson(const Func<bool(const Actor&)>& is) const {
    for (const auto& actor : world.Actors()) {
        // Monsters, summons, bots and heroes whose entry has gone don't count as persons.
        const Arena_GameEntryInfo* entry = actor->IsHero() ? EntryOf(actor->TeamId()) : nullptr;
        if (entry && !entry->isBot && is(*actor)) return true;
    }
    return false;
}

// ---- deaths ----

void Game::OnActorDie(Actor& actor, Actor* killer) {
    // Heroes have their own rules about coming back and bring no bonus score here.
    if (actor.IsHero()) return Fallen(actor);
    // Once the boss is dead or the game is over, further deaths of monsters change nothing.
    if (_endTimer != 0 || IsOver()) return;
    if (Rule().clearCondition == ClearConditionType::KillBoss && actor.Type() == NetActorType::Boss) {
        // From now on WinTeamFlag reckons the winner anew whenever it is asked, until the end is
        // fixed.
        room->bossKillTime = host.Now();
        room->endTime = room->bossKillTime + BossEndDelay;  // whoever comes back now reads how long it still is
        _endTimer = world.After(float(BossEndDelay) / 1000, [this] { End(); });
        host.OnBossKilled(*this);
        Protocol::KillBossNotifyMsg message;
        message.set_endtime(room->bossKillTime);
        message.set_delay(BossEndDelay);
        return world.Broadcast(ArenaPacketId::NET_ARENA_KILL_BOSS_NOTIFY, message);
    }
    // Bonuses hang on the name of a spawn point, so summons bring none.
    const int32_t score = actor.Traits().spawnPoint ? ProcessBonusScore(actor.Traits().spawnPoint->Name()) : 0;
    if (score < 1) return;
    Protocol::GainKillBonusScoreNotifyMsg message;
    message.set_killer(killer ? killer->Id() : 0);
    message.set_racetype(actor.RaceType());
    message.set_score(score);
    world.Broadcast(ArenaPacketId::NET_ARENA_GAIN_KILL_BONUS_SCORE_NOTIFY, message);
}

/// Whoever comes back does so after his death has been told, even without a delay.
void Game::Fallen(Actor& hero) {
    // Makes a timer that looks the hero up by id when it fires, since he may have left, been
    // revived otherwise, or seen the game end. The action is a plain function pointer, so what it
    // needs is passed to it.
    const auto after = [this, id = hero.Id()](int32_t delay, void (*then)(Game&, Actor&)) {
        return world.After(float(delay) / 1000, [this, id, then] {
            Actor* hero = world.FindActor(id);
            if (hero && hero->IsDead() && !IsOver()) then(*this, *hero);
        });
    };
    const auto revive = [](Game&, Actor& hero) { hero.Revive(); };
    const auto retire = [](Game& game, Actor& hero) {
        // A last chance before he is out for good: the host may use a ticket for him.
        if (hero.CanRevive(false) && game.host.UseLateReviveTicket(game, hero)) return hero.Revive();
        hero.Retire();
        game.OnRetire();
    };
    const Arena_GameEntryInfo* entry = EntryOf(hero.TeamId());
    const auto type = Arena_ReviveType(Rule().reviveType);
    // Holds for bots as well, so it is asked before them.
    if (type == Arena_ReviveType::Auto) {
        hero.revivalWait = after(Rule().reviveDuration, revive);
    } else if (!entry || entry->isBot) {
        // A bot has nobody to choose for it: it comes back after its delay or is out at once.
        if (hero.CanRevive(true)) hero.revivalWait = after(Rule().botAutoReviveDelay, revive);
        else hero.Retire();
    } else if (type == Arena_ReviveType::Select) {  // so long he may decide
        // Whoever can't come back has nothing to decide and waits 0 seconds, but he still passes
        // through the timer and the ticket in it.
        hero.revivalWait = after(hero.CanRevive(false) ? Rule().reviveDuration : 0, retire);
    }
}

void Game::OnRetire() {
    // With no person left who could still play, neither side wins; bots alone don't keep a game
    // going.
    if (!AnyPerson([](const Actor& hero) { return !hero.IsRetired(); })) SetWinTeam(TeamFlagType::Yellow);
}

int32_t Game::ProcessBonusScore(const String& spawnPoint) {
    int32_t sum = 0;
    // Each bonus is asked, so one death may bring several at once.
    for (const auto& bonus : _bonusScores) sum += bonus->Gain(Arena_BonusScoreConditionType::Kill, spawnPoint);
    return sum;
}

// ---- the end ----

void Game::End() { SetWinTeam(Winner()); }

TeamFlagType Game::Winner() const {
    const auto& actors = world.Actors();
    switch (Rule().clearCondition) {
        case ClearConditionType::KillBoss: {
            const auto boss = std::find_if(actors.begin(), actors.end(), [](const auto& one) { return one->Type() == NetActorType::Boss; });
            // A dead boss isn't enough: at least one person must be on his feet. If the last of
            // them falls during the delay after the boss's death, the game is lost.
            const bool isWon = boss != actors.end() && (*boss)->IsDead() &&
                               AnyPerson([](const Actor& hero) { return !hero.IsDead() && !hero.IsRetired(); });
            return isWon ? TeamFlagType::Red : TeamFlagType::Yellow;
        }
        case ClearConditionType::Score: {
            const float red = world.GetScore(int32_t(TeamFlagType::Red)), blue = world.GetScore(int32_t(TeamFlagType::Blue));
            return red > blue ? TeamFlagType::Red : blue > red ? TeamFlagType::Blue : TeamFlagType::Yellow;
        }
        // Has no winner of its own here, so it ends with Yellow, as a tie does.
        case ClearConditionType::KillHero:
            break;
    }
    return TeamFlagType::Yellow;
}
// Between the boss's death and the end the result isn't fixed yet, but may be asked for already.
int32_t Game::WinTeamFlag() const { return !IsOver() && room->bossKillTime > 0 ? int32_t(Winner()) : _winTeamFlag; }

void Game::SetWinTeam(TeamFlagType winner) {
    // The first decision holds; a timer or score that comes later changes nothing.
    if (IsOver()) return;
    _winTeamFlag = int32_t(winner);
    for (const auto& entry : room->entries) {
        // Somebody who left 45 seconds ago still counts as present, and after 61 seconds as
        // absent. Whoever has retired is absent at once.
        const bool isGone = !entry->isConnecting && host.Now() - leftAt.ValueOf(entry->id) > PatienceWithAbsent;
        if (Rule().isPvp && !entry->isBot && (entry->isRetired || isGone)) absent.push_back(entry->id);
    }
    host.OnEnd(*this);  // whoever hears of it may ask at once what has come of it
    // Kept after the end, because TellEnd copies it for each who asks later.
    end = std::make_unique<Protocol::GameEndNotifyMsg>();
    end->set_endtime(host.Now());
    FillRecord(*end->mutable_record());
    for (IVirtualNetwork* network : std::vector(world.Networks())) TellEnd(*network);
    // Comes after the record is filled and everybody has been told.
    world.Deactivate();
    // Two timers: the first, after 2 seconds, raises those who haven't lost, and the second, after
    // 10, the defeated. Each one's result is looked up when the timer fires.
    for (const bool haveLost : {false, true})
        world.After(haveLost ? GetUpAfterDefeat : GetUpDelay, [this, haveLost] {
            for (const auto& actor : std::vector(world.Actors()))
                if (actor->IsHero() && actor->IsDead() && (ResultOf(actor->TeamFlag()) == GameResultState::Defeat) == haveLost)
                    actor->StandUp();
        });
}

/// Also to somebody whose line was down when it ended.
void Game::TellEnd(IVirtualNetwork& who) const {
    const Arena_GameEntryInfo* entry = EntryOf(who.teamId);
    // A copy, because the state differs for each receiver while the rest is shared. Whoever has no
    // entry gets the result for flag 0.
    Protocol::GameEndNotifyMsg message = *end;
    message.set_state(int32_t(entry ? ResultFor(*entry) : ResultOf(0)));
    who.Send(ArenaPacketId::NET_ARENA_GAME_END, message.SerializeAsString());
}

int32_t Game::CalcGameScore(std::string_view teamId) const {
    const Arena_GameEntryInfo* entry = EntryOf(teamId);
    // Only the winning side has a score.
    if (!entry || entry->teamFlag != WinTeamFlag()) return 0;
    int32_t bonus = 0;
    for (const auto& one : _bonusScores)
        if (one->IsGained()) bonus += one->Score();
    float left = 0;  // seconds
    if (Rule().clearCondition == ClearConditionType::KillBoss) {
        // Before the boss is dead the time runs on, so the score sinks with each call. Afterwards
        // it is fixed.
        const int64_t end = room->bossKillTime > 0 ? room->bossKillTime : host.Now();
        // With 300000 ms of play and the boss dead after 120 seconds, 180 are left. A factor of 2,
        // a clear score of 1000 and bonuses of 50 then make 360 + 1050 = 1410.
        left = float(Rule().gameDuration) / 1000 - float(end - room->startTime) / 1000;
    }
    return exact::ToInt(Rule().remainTimeBonusScoreFactor * left + float(Rule().clearScore + bonus));
}

namespace {

// Adds a tally to what the record holds already, so that several heroes can go into one player.
// The hardest blow is the exception: of 300 and 500 it keeps 500 and not their sum.
template <class Record>
void Add(const Actor::Tally& tally, Record& to) {
    to.set_kill(to.kill() + tally.kill);
    to.set_death(to.death() + tally.death);
    to.set_assist(to.assist() + tally.assist);
    to.set_damagedealt(to.damagedealt() + tally.damageDealt);
    to.set_maxdamagedealt(std::max(to.maxdamagedealt(), tally.maxDamageDealt));
    to.set_physicaldamagedealt(to.physicaldamagedealt() + tally.physicalDamageDealt);
    to.set_magicdamagedealt(to.magicdamagedealt() + tally.magicDamageDealt);
    to.set_damagetaken(to.damagetaken() + tally.damageTaken);
    to.set_physicaldamagetaken(to.physicaldamagetaken() + tally.physicalDamageTaken);
    to.set_magicdamagetaken(to.magicdamagetaken() + tally.magicDamageTaken);
    to.set_healed(to.healed() + tally.healed);
    to.set_heal(to.heal() + tally.heal);
    to.set_drainedhp(to.drainedhp() + tally.drainedHp);
    to.set_losedhp(to.losedhp() + tally.losedHp);
    to.set_exploitedhp(to.exploitedhp() + tally.exploitedHp);
    to.set_criticals(to.criticals() + tally.criticals);
    to.set_evades(to.evades() + tally.evades);
}

}  // namespace

void Game::FillRecord(Protocol::GameRecord& record) const {
    // A player's numbers are the sums over all his heroes in the world, while the second loop
    // gives each hero a record of his own.
    for (const auto& entry : room->entries) {
        auto& player = *record.add_players();
        player.set_id(entry->id);
        // Race 0 where he never chose a hero.
        player.set_race(entry->actorInfo ? entry->actorInfo->race : 0);
        for (const auto& actor : world.Actors())
            if (actor->IsHero() && actor->TeamId() == entry->id) Add(actor->tally, player);
    }
    for (const auto& actor : world.Actors()) {
        if (!actor->IsHero()) continue;
        auto& hero = *record.add_actors();
        hero.set_id(actor->Schema()._id);
        hero.set_teamid(actor->TeamId());
        hero.set_race(actor->RaceType());
        Add(actor->tally, hero);
        if (actor->TeamFlag() == int32_t(TeamFlagType::Red)) {
            // The hero's record is new, so it holds just his own kills, and each is counted once
            // for the side. Whoever isn't Red counts as Blue.
            record.set_redteamkill(record.redteamkill() + hero.kill());
            record.set_redteamassist(record.redteamassist() + hero.assist());
        } else {
            record.set_blueteamkill(record.blueteamkill() + hero.kill());
            record.set_blueteamassist(record.blueteamassist() + hero.assist());
        }
    }
}

}  // namespace game::Arena::Virtual
