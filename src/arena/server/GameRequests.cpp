/*
 * Answers what one connection asks of a room: coming in, choosing heroes, getting ready, acting in
 * battle, running the room. Game::Take builds a RoomRequests for each request, works out whether
 * the sender is a stranger, in a room under preparation or in a game that has begun, and finds the
 * handler in a static table that also says in which states it is heard. Requests without a row go
 * on to the world and then to the game itself. Handlers change the room at once, write their
 * answer into `reply`, and leave to Game::Afterwards what should follow that answer.
 */
#include <algorithm>
#include <cmath>

#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/PacketTable.h"
#include "arena/net/RoomRights.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "arena/server/Game.h"
#include "arena/server/LevelPoints.h"
#include "arena/server/Messages.h"
#include "arena/server/SpawnPoint.h"
#include "data/HeroRecords.h"
#include "data/Rows.h"

namespace game::Arena::Virtual {

using enum ArenaPacketId;

/// What people ask of a room. `own` is the entry of whoever asks; it is there for all requests but a login.
struct RoomRequests {
    // The object lives only as long as one call of Game::Take. Work handed to Afterwards outlasts
    // it, so those lambdas capture the game or the world and copies of ids and messages, but not
    // `this`, `own` or `from`.
    Game& game;
    IVirtualNetwork& from;
    const std::string& data;
    std::string& reply;
    // Members are initialised in the order of their declaration: this one and the two below read
    // `game` and `from`, which must stay above them.
    Arena_GameInfo& room = *game.room;
    World& world = game.world;
    // Null for whoever has no entry. The login handlers set it before they call LogIn; the entry
    // itself belongs to the lists of the game.
    Arena_GameEntryInfo* own = game.EntryOf(from.teamId);

    bool IsCreator() const { return from.teamId == room.creatorId; }

    // ---- coming in ----

    ResultCode LoginByToken() { return own || TakePlaceAgain() ? LogIn() : ResultCode::NoEntry; }

    // The order matters: a kicked team is refused first, and whoever already has a seat, or gets
    // his old one back, logs in without the tests of places, power and name that meet a newcomer.
    ResultCode LoginByGameId() {
        Protocol::ArenaLoginByGameIdMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        if (room.kickList.Contains(from.teamId)) return ResultCode::Kicked;
        if (room.id == sent.gameid()) game.ComeAgain(from.teamId, sent.ishelper());  // else he is back in his own room
        const bool isHired = own && own->isBot;  // somebody has his hero here already: it makes room for him
        if (!isHired && (own || TakePlaceAgain())) return LogIn();
        if (!game.IsPreparing()) return ResultCode::AlreadyStart;
        // A hired hero's entry is about to go and frees its place, so only the others need an
        // empty one.
        if (!isHired && Places() < 1) return ResultCode::MaxEntryExceed;
        if (sent.highestbattlepower() < room.reqBattlePower) return ResultCode::LessThanRequiredBattlePower;
        // From here until it is set anew below, `own` must not be used: it still points to the
        // entry that is being taken out.
        if (isHired) game.RemoveEntry(from.teamId);

        const auto entry = std::make_shared<Arena_GameEntryInfo>();
        entry->id = from.teamId;
        entry->teamName = sent.teamname();
        entry->isHelper = sent.ishelper();
        entry->teamFlag = int32_t(TeamFlagType::Red);
        // Comes before the comparison of names, because the host may change what the client has
        // sent.
        game.host.Introduce(*entry);
        if (FindRow(room.entries, &Arena_GameEntryInfo::teamName, entry->teamName)) return ResultCode::SameTeamNameInGame;
        // The newcomer isn't in the list yet and doesn't count. With two red and one blue he goes
        // to blue; with one on each side he stays red.
        if (game.Rule().isPvp && ArenaExtensions::GetTeamMemberCount(&room, int32_t(TeamFlagType::Red)) >
                                     ArenaExtensions::GetTeamMemberCount(&room, int32_t(TeamFlagType::Blue)))
            entry->teamFlag = int32_t(TeamFlagType::Blue);
        room.entries.push_back(entry);
        own = entry.get();
        return LogIn();
    }

    /// Those who left while the room was being prepared, as long as it is: in the battle nobody stands for them.
    bool TakePlaceAgain() {
        if (!game.IsPreparing()) return false;
        const auto seat = std::find_if(game.away.begin(), game.away.end(), [this](const auto& entry) { return entry->id == from.teamId; });
        if (seat == game.away.end() || Places() < 1) return false;
        // SitWithOthers reads `own`, so it is set first. The entry joins the room only afterwards,
        // so that he isn't counted among those who take up places and sides.
        own = seat->get();
        SitWithOthers();
        room.entries.push_back(*seat);
        // Erased only after the list of entries holds its own shared pointer: that keeps the entry
        // alive, and `own` with it.
        game.away.erase(seat);
        return true;
    }

    /// His side may be full by now, and somebody there may have chosen his hero. Those whom he had added stay away where others have come.
    void SitWithOthers() {
        // The caller has made sure of at least one free place; with none, the subtraction would
        // turn into a huge size. One place is kept for himself: with three free and four added
        // heroes, two of the four remain.
        if (game.Rule().maxSubActorNum < 0) own->subActorInfos.resize(std::min(own->subActorInfos.size(), size_t(Places() - 1)));
        // The sum of both flags less his own gives the other side, which holds only as long as his
        // flag is red or blue.
        if (game.Rule().isPvp && !HasSideRoom(own->teamFlag))
            own->teamFlag = int32_t(TeamFlagType::Red) + int32_t(TeamFlagType::Blue) - own->teamFlag;
        // Tested against the side he ends up on, so it has to follow the change of flag above.
        if (std::ranges::all_of(ArenaExtensions::GetAllActors(*own),
                                [this](const auto& hero) { return MayMove(*hero, own->teamFlag) == ResultCode::Ok; }))
            return;
        // A single hero who may not come costs him all of them. He keeps his seat, but has to
        // choose again, since MayGetReady insists on a main hero.
        own->actorInfo = nullptr;
        own->subActorInfos = Empty;
    }
    // True while one more fits. The division drops the remainder: with a limit of 10 a side takes
    // five, with 5 only two.
    bool HasSideRoom(int32_t flag) const { return ArenaExtensions::GetTeamMemberCount(&room, flag) < game.Rule().maxEntryNum / 2; }
    /// He has been in the room before: whatever power it asks for by now.
    ResultCode MayMove(const ActorSchema& hero, int32_t flag) const {
        const ResultCode may = RoomRights::MayJoin(room, game.Rule(), hero, flag, {});
        return may == ResultCode::LessThanRequiredBattlePower ? ResultCode::Ok : may;
    }

    // The common end of each successful login; `own` must be set by now.
    ResultCode LogIn() {
        own->isConnecting = true;
        own->isEntered = false;                                     // he has yet to see how it stands
        // Works on a copy of the list, as Leave may change the original. It has to come before
        // Join: the new line bears the same team id and would be thrown out along with the old
        // one.
        for (IVirtualNetwork* old : std::vector(world.Networks()))  // a line that nobody knows to be dead yet
            if (old->teamId == from.teamId) world.Leave(*old);
        world.Join(from);
        if (game.IsOver()) StandThereAgain();
        Protocol::ArenaLoginAckMsg answer;
        ArenaProtocolConverter::ConvertToPb(room, *answer.mutable_gameinfo());
        answer.SerializeToString(&reply);
        // The entry is looked up again by id, because he may be gone when this runs.
        game.Afterwards([&game = game, id = from.teamId] {
            const Arena_GameEntryInfo* entry = game.EntryOf(id);
            if (!entry) return;
            Protocol::PlayerConnectNotifyMsg message;
            message.set_teamid(entry->id);
            message.set_teamname(entry->teamName);
            message.set_teamflag(entry->teamFlag);
            message.set_mmr(entry->mmr);
            message.set_tier(entry->tier);
            message.set_guildid(entry->guildId);
            message.set_guildname(entry->guildName);
            message.set_guildmark(entry->guildMark);
            message.set_ishelper(entry->isHelper);
            game.world.Broadcast(NET_ARENA_PLAYER_CONNECT, message);
            if (entry->actorInfo && game.IsPreparing()) game.SendHeroes(*entry);
            game.HandOverMastery();
        });
        return ResultCode::Ok;
    }

    /// Whoever goes when all is over takes his heroes along; he may only have lost his line.
    void StandThereAgain() {
        const auto& actors = world.Actors();
        // One actor of his team is enough to stop here; otherwise his heroes would stand there
        // twice.
        if (std::any_of(actors.begin(), actors.end(), [this](const auto& actor) { return actor->TeamId() == from.teamId; })) return;
        for (const auto& hero : ArenaExtensions::GetAllActors(*own)) game.CreatePlayer(*own, hero, true);
    }

    /// How many more may come.
    int32_t Places() const { return RoomRights::FreePlaces(room, game.Rule()); }

    // ---- choosing heroes ----

    ResultCode Select(const ActorInfo* chosen, const String& previous, const String& wanted) {
        // Whoever has declared himself ready must take that back before he can change heroes.
        if (own->isReady) return ResultCode::NotPreparing;
        // `wanted` is the hero the client believes it has chosen. If the host knows another by
        // now, the request fails; an empty id accepts whichever hero the host names.
        if (!chosen || !chosen->schema || (!wanted.empty() && chosen->schema->_id != wanted)) return ResultCode::NoActor;
        // A copy of its own, so that the team id set below doesn't reach the host's record.
        const auto hero = chosen->schema->Clone();
        hero->teamId = own->id;  // by which he is led
        // The new hero becomes the main one if there is none yet or if `previous` names the
        // present one. Any other `previous` concerns the added heroes.
        const bool isMain = !own->actorInfo || own->actorInfo->_id == previous;
        // The last argument names the hero who makes way, so that he doesn't count against his own
        // successor.
        if (const ResultCode may =
                RoomRights::MayJoin(room, game.Rule(), *hero, own->teamFlag, isMain && own->actorInfo ? own->actorInfo->_id : previous);
            may != ResultCode::Ok)
            return may;
        if (isMain) {
            own->actorInfo = hero;
        } else {
            // If `previous` is among the added heroes, the new one inherits his place, at the end
            // of the list. If nobody was erased, this is one more hero and needs room; a refusal
            // then leaves the list as it was.
            const auto removed = std::erase_if(own->subActorInfos, [&previous](const auto& one) { return one->_id == previous; });
            if (removed == 0 && !RoomRights::HasRoomFor(room, game.Rule(), *own)) return ResultCode::MaxEntryExceed;
            own->subActorInfos.push_back(hero);
        }
        return ResultCode::Ok;
    }
    ResultCode SelectHero() {
        Protocol::SelectHeroMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        const ResultCode result = Select(game.host.HeroOf(from.teamId).get(), sent.prevactorid(), sent.actorid());
        if (result == ResultCode::Ok) game.SendHeroes(*own);
        return result;
    }
    ResultCode SelectRotationHero() {
        // Passing the main hero's own id makes Select treat this as a change of main hero, so this
        // request never adds another.
        const String previous = own->actorInfo ? own->actorInfo->_id : String();
        const ResultCode result = Select(game.host.HeroOf(from.teamId).get(), previous, Empty);
        if (result == ResultCode::Ok)
            game.Afterwards([&game = game, id = from.teamId] {
                if (const Arena_GameEntryInfo* entry = game.EntryOf(id)) game.SendHeroes(*entry);
            });
        return result;
    }
    ResultCode UnSelectHero() {
        Protocol::UnSelectHeroMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        const auto& subs = own->subActorInfos;
        const auto found = std::find_if(subs.begin(), subs.end(), [&sent](const auto& hero) { return hero->_id == sent.actorid(); });
        // Asking twice does no harm. The main hero isn't searched for here: he can be replaced,
        // but not dropped.
        if (found == subs.end()) return ResultCode::Ok;
        own->subActorInfos.erase(found);
        Protocol::UnSelectHeroNotifyMsg message;
        message.set_teamid(own->id);
        message.set_actorid(sent.actorid());
        world.Broadcast(NET_ARENA_UNSELECT_HERO, message);
        return ResultCode::Ok;
    }

    /// Somebody else's hero, or one more of one's own, whom a mind leads.
    ResultCode AddUserBot() {
        // Asked before the host is, so that BotOf isn't called for somebody who may not add
        // anyone.
        if (!RoomRights::MayAddBots(room, from.teamId)) return ResultCode::Error;
        const Ptr<ActorInfo> hired = game.host.BotOf(from.teamId);
        if (!hired || !hired->schema) return ResultCode::Error;
        return game.TakeIn(own->teamFlag, *hired);
    }

    ResultCode ChangeTeam() {
        Protocol::ChangeTeamMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        // The number comes from the client and may be anything; other flags than these two exist
        // as well.
        const bool isSide = sent.flag() == int32_t(TeamFlagType::Red) || sent.flag() == int32_t(TeamFlagType::Blue);
        if (own->isReady) return ResultCode::NotPreparing;
        if (!game.Rule().isPvp || !isSide) return ResultCode::Error;
        // Must precede the test for room: a full side would otherwise refuse somebody who already
        // belongs to it.
        if (own->teamFlag == sent.flag()) return ResultCode::Ok;
        if (!HasSideRoom(sent.flag())) return ResultCode::MaxEntryExceed;
        // They may have his hero over there already.
        if (const ResultCode may = own->actorInfo ? MayMove(*own->actorInfo, sent.flag()) : ResultCode::Ok; may != ResultCode::Ok)
            return may;
        own->teamFlag = sent.flag();
        Protocol::ChangeTeamNotifyMsg message;
        message.set_teamid(own->id);
        message.set_flag(own->teamFlag);
        world.Broadcast(NET_ARENA_CHANGE_TEAM_NOTIFY, message);
        return ResultCode::Ok;
    }

    // ---- getting ready ----

    /// Also asked beforehand, so that nobody pays for a game that doesn't begin.
    ResultCode MayGetReady() {
        // Everybody needs a main hero. Only the creator, when he is about to become ready, also
        // depends on the number of entries and on the others being ready; taking his readiness
        // back is not held up by them.
        if (!own->actorInfo) return ResultCode::NoActorSelect;
        if (!IsCreator() || own->isReady) return ResultCode::Ok;
        if (int32_t(room.entries.size()) < game.Rule().reqEntryNum) return ResultCode::NotEnoughEntry;
        return RoomRights::AwaitedBy(room, from.teamId) ? ResultCode::OtherEntryIsNotReady : ResultCode::Ok;
    }
    ResultCode Ready() {
        if (const ResultCode may = MayGetReady(); may != ResultCode::Ok) return may;
        // The same request sets and withdraws readiness. The new value is copied into the deferred
        // call, so a later change doesn't alter what is told.
        own->isReady = !own->isReady;
        game.Afterwards([&game = game, id = from.teamId, isReady = own->isReady] { game.SetReady(id, isReady); });
        return ResultCode::Ok;
    }

    ResultCode UpdateLoadingProgress() {
        Protocol::UpdateLoadingProgressMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        // Keeps the client's number within 0 to 100 and cuts off the fraction: 99.9 becomes 99,
        // 130 becomes 100.
        game.TellProgress(*own, int32_t(std::clamp(sent.progress(), 0.0f, 100.0f)));
        return ResultCode::Ok;
    }

    ResultCode GetWorldInfo() {
        Protocol::GetWorldInfoAckMsg answer;
        // Fallen heroes are included, since they may be revived; other actors only while they
        // live.
        for (const auto& actor : world.Actors())
            if (actor->IsHero() || !actor->IsDead()) actor->FillInfo(*answer.add_actors());
        for (const auto& potion : world.Potions()) {
            auto& one = *answer.add_potions();
            one.set_id(potion.id);
            one.set_x(potion.pos.x);
            // The world's plane is x and y; in the message the second axis is called z.
            one.set_z(potion.pos.y);
        }
        for (const auto flag : {TeamFlagType::Red, TeamFlagType::Blue}) {
            auto& one = *answer.add_scores();
            one.set_teamflag(int32_t(flag));
            one.set_score(world.GetScore(int32_t(flag)));
        }
        for (const auto& point : world.SpawnPoints()) {
            auto& one = *answer.add_spawnpoints();
            one.set_id(point->Id());
            one.set_activated(point->IsActivated());
            one.set_cleared(point->IsCleared());
            one.set_spawnedcount(point->SpawnedCount());
        }
        for (const auto& trigger : world.Triggers()) {
            auto& one = *answer.add_triggers();
            one.set_id(trigger->Id());
            one.set_triggered(trigger->IsTriggered());
            one.set_invokeseq(trigger->InvokeSeq());
            one.set_triggeredtime(trigger->TriggeredTime());
        }
        world.FillGlobalBuffs(*answer.mutable_globalbuffs());
        answer.SerializeToString(&reply);
        // Comes last, once the whole picture has been written into the reply.
        world.HasSeenAll(from.teamId);
        return ResultCode::Ok;
    }

    ResultCode Enter() {
        Protocol::EnterGameAckMsg answer;
        // Milliseconds to seconds, never below zero: 90500 left gives 90.5, and a game past its
        // end gives 0.
        answer.set_remaintime(float(std::max<int64_t>(0, room.endTime - game.host.Now())) / 1000);
        answer.mutable_rounds()->Add(room.rounds.begin(), room.rounds.end());
        game.FillRecord(*answer.mutable_record());
        answer.SerializeToString(&reply);
        // Queued on each Enter, even a repeated one. The line is searched for by team id in a copy
        // of the list: it may have gone meanwhile, and then nobody is told anything.
        game.Afterwards([&game = game, id = from.teamId] {
            if (game.State() < GameState::Start) return;
            for (IVirtualNetwork* network : std::vector(game.world.Networks()))
                if (network->teamId == id) game.IsOver() ? game.TellEnd(*network) : game.OnComeBack(*network);
        });
        // A second Enter gets its answer but isn't announced again. LogIn resets the mark, so
        // whoever returns on a new line is announced once more.
        if (own->isEntered) return ResultCode::Ok;
        own->isEntered = true;
        game.Afterwards([&game = game, id = from.teamId] {
            // The game may have been waiting for him alone, so each arrival tests anew whether it
            // can begin.
            game.TellEntered(id);
            game.BeginIfLoaded();
        });
        return ResultCode::Ok;
    }

    // ---- in battle ----

    ResultCode UseReviveTicket() {
        Protocol::UseReviveTicketMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        Actor* hero = world.FindActor(sent.id());
        // The id comes from the client: only a hero of the asking team may be revived this way.
        if (!hero || !hero->IsHero() || hero->TeamId() != from.teamId) return ResultCode::Error;
        if (!hero->IsDead()) return ResultCode::ActorIsNotDead;
        if (hero->IsRetired() || game.IsOver()) return ResultCode::Retired;
        // The order of the two tests matters: the host uses up the ticket, so it is asked only
        // when the hero can really come back.
        if (!hero->CanRevive(false) || !game.host.UseReviveTicket(game, *hero)) return ResultCode::NoReviveTicket;
        hero->Revive();
        return ResultCode::Ok;
    }

    /// He has given up. His heroes fight on without him, but don't come back once they have fallen.
    ResultCode Retire() {
        if (own->isRetired) return ResultCode::Ok;
        // Once the outcome is settled, though the game still runs, giving up changes nothing and
        // is answered as if it had worked.
        if (!game.IsOver() && game.IsDecided()) return ResultCode::Ok;
        own->isRetired = true;
        // After the end only the mark on the entry is set; the two lists take in those who go
        // while the game is still running.
        if (!game.IsOver()) {
            game.quitters.push_back(own->id);
            game.absent.push_back(own->id);
        }
        game.Afterwards([&game = game, id = from.teamId] {
            Protocol::RetireNotifyMsg message;
            message.set_teamid(id);
            game.world.Broadcast(NET_ARENA_RETIRE_NOTIFY, message);
            for (const auto& actor : std::vector(game.world.Actors()))
                if (actor->TeamId() == id) {
                    actor->Retire();
                    // Without this a revival already under way would bring back a hero who should
                    // stay down.
                    game.world.Cancel(actor->revivalWait);
                }
            // Whoever gives up usually leaves: he needn't hear on his way that he has lost.
            game.world.After(1, [&game] {
                // The game may have ended during that second, and its result must then stand.
                if (!game.IsOver()) game.OnRetire();
            });
        });
        return ResultCode::Ok;
    }

    ResultCode GetRecord() {
        Protocol::GetRecordAckMsg answer;
        game.FillRecord(*answer.mutable_record());
        answer.SerializeToString(&reply);
        return ResultCode::Ok;
    }

    // ---- whoever opened the room ----

    ResultCode KickPlayer() {
        Protocol::KickPlayerMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        const Arena_GameEntryInfo* entry = game.EntryOf(sent.teamid());
        if (!entry || !RoomRights::MayShowOut(room, from.teamId, sent.teamid())) return ResultCode::Error;
        // Only people are put on the list, which LoginByGameId consults. It must happen before
        // RemoveEntry, after which `entry` may no longer be valid.
        if (!entry->isBot && RoomRights::KeepsOut(room)) room.kickList.push_back(sent.teamid());
        game.RemoveEntry(sent.teamid());
        game.AskWhoeverIsLeft();
        return ResultCode::Ok;
    }
    ResultCode ChangeVisibility() {
        Protocol::ChangeGameVisibilityMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        if (!RoomRights::MayChangeTerms(room, from.teamId)) return ResultCode::Error;
        room.isPrivate = sent.val();
        // The message is copied into the lambda, because `sent` ends with this method.
        game.Afterwards([&world = world, sent] { world.Broadcast(NET_ARENA_CHANGE_GAME_VISIBILITY_NOTIFY, sent); });
        return ResultCode::Ok;
    }
    ResultCode ChangeRequiredBattlePower() {
        Protocol::ChangeRequiredBattlePowerMsg sent;
        if (!Read(data, sent)) return ResultCode::Decode;
        if (!RoomRights::MayChangeTerms(room, from.teamId)) return ResultCode::Error;
        room.reqBattlePower = std::max(0, sent.val());
        // People agreed to the old terms, so they must declare themselves ready again. Companions
        // can't do that and are set ready at once.
        for (const auto& entry : room.entries) entry->isReady = entry->isBot;
        game.Afterwards([&world = world, sent] { world.Broadcast(NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_NOTIFY, sent); });
        return ResultCode::Ok;
    }
};

namespace {

using Packets = PacketTable<ResultCode(RoomRequests& asked)>;
// One bit each, so that a row can name several states: 2 | 4 is 6, heard before and after the
// beginning, but not from strangers.
constexpr uint32_t Stranger = 1, Preparing = 2, Begun = 4;

const Packets& Table() {
    // Turns a handler into a function that takes the request object, which is the form the rows
    // store.
    const auto by = [](ResultCode (RoomRequests::*answer)()) { return [answer](RoomRequests& asked) { return (asked.*answer)(); }; };
    using Room = RoomRequests;
    constexpr uint32_t Anybody = Stranger | Preparing | Begun, Here = Preparing | Begun;
    constexpr auto NotPreparing = ResultCode::NotPreparing;
    // Built once, at the first call. A row's last value, where there is one, is the answer in a
    // state in which the request isn't heard: giving up during preparation yields Ok, choosing a
    // hero in battle NotPreparing.
    static const Packets table{
        {NET_ARENA_LOGIN_BY_TOKEN_REQUEST, Anybody, by(&Room::LoginByToken)},
        {NET_ARENA_LOGIN_BY_GAMEID_REQUEST, Anybody, by(&Room::LoginByGameId)},
        {NET_ARENA_SELECT_HERO_REQUEST, Preparing, by(&Room::SelectHero), NotPreparing},
        {NET_ARENA_SELECT_ROTATION_HERO_REQUEST, Preparing, by(&Room::SelectRotationHero), NotPreparing},
        {NET_ARENA_UNSELECT_HERO_REQUEST, Preparing, by(&Room::UnSelectHero), NotPreparing},
        {NET_ARENA_ADD_USER_BOT_REQUEST, Preparing, by(&Room::AddUserBot), NotPreparing},
        {NET_ARENA_CHANGE_TEAM_REQUEST, Preparing, by(&Room::ChangeTeam), NotPreparing},
        {NET_ARENA_PRE_READY_REQUEST, Preparing, by(&Room::MayGetReady), NotPreparing},
        {NET_ARENA_READY_REQUEST, Preparing, by(&Room::Ready), NotPreparing},
        {NET_ARENA_UPDATE_LOADING_PROGRESS, Here, by(&Room::UpdateLoadingProgress)},
        {NET_ARENA_GET_WORLD_INFO_REQUEST, Here, by(&Room::GetWorldInfo)},
        {NET_ARENA_ENTER_REQUEST, Begun, by(&Room::Enter), NotPreparing},
        {NET_ARENA_USE_REVIVE_TICKET_REQUEST, Here, by(&Room::UseReviveTicket)},
        {NET_ARENA_RETIRE_REQUEST, Begun, by(&Room::Retire), ResultCode::Ok},
        {NET_ARENA_GET_RECORD_REQUEST, Here, by(&Room::GetRecord)},
        {NET_ARENA_KICK_PLAYER_REQUEST, Here, by(&Room::KickPlayer)},
        {NET_ARENA_CHANGE_GAME_VISIBILITY_REQUEST, Here, by(&Room::ChangeVisibility)},
        {NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_REQUEST, Here, by(&Room::ChangeRequiredBattlePower)},
    };
    return table;
}

}  // namespace

// Brings in a hero led by a mind. If his team has no entry, he gets a new one, which needs a free
// place; if it has a companion's entry, he joins that, which needs room there instead.
ResultCode Game::TakeIn(int32_t teamFlag, const ActorInfo& companion) {
    if (!IsPreparing()) return ResultCode::NotPreparing;
    if (const ResultCode may = RoomRights::MayJoin(*room, Rule(), *companion.schema, teamFlag, ""); may != ResultCode::Ok) return may;
    // Copying the info isn't enough, since the schema hangs on a pointer: it is cloned too, so
    // that the room doesn't share it with `companion`.
    ActorInfo bot = companion;
    bot.schema = companion.schema->Clone();
    Arena_GameEntryInfo* entry = EntryOf(bot.schema->teamId);
    if (!entry) {
        if (RoomRights::FreePlaces(*room, Rule()) < 1) return ResultCode::MaxEntryExceed;
        AddBot(teamFlag, bot);
        return ResultCode::Ok;
    }
    // A person's entry takes in no companions here, even if the hero bears that person's team id.
    if (!entry->isBot || !RoomRights::HasRoomFor(*room, Rule(), *entry)) return ResultCode::MaxEntryExceed;
    // The first hero of an entry is its main one, later ones are added to him.
    if (entry->actorInfo) entry->subActorInfos.push_back(bot.schema);
    else entry->actorInfo = bot.schema;
    SendHeroes(*entry);
    return ResultCode::Ok;
}

ResultCode Game::Take(IVirtualNetwork& from, ArenaPacketId request, const std::string& data, std::string& reply) {
    // Must run before `asked` is built: leftover work may change the entries, and `own` is looked
    // up in the constructor.
    Answered();  // whatever the last one has left
    reply.clear();
    RoomRequests asked{*this, from, data, reply};
    const auto& networks = world.Networks();
    // Both are needed, an entry and a line that has joined. A new connection of a seated team is a
    // stranger until it has logged in.
    const bool isHere = asked.own && std::find(networks.begin(), networks.end(), &from) != networks.end();
    const uint32_t state = !isHere ? Stranger : IsPreparing() ? Preparing : Begun;
    const Packets::Row* row = Table().Find(request);
    // Strangers get the same refusal for an unknown request as for a known one that isn't meant
    // for them.
    if (!isHere && !(row && row->IsHeardIn(Stranger))) return ResultCode::Auth;
    if (row) return row->Take(state, asked);

    // Points into `from` without a copy, so it is good only as long as that connection exists.
    speaker = &from.teamId;
    const ResultCode inWorld = world.Take(from, request, data, commands);
    // NoGame means here that the world has no answer to this request; only then is the game itself
    // asked. Any other result, failures included, is final.
    return inWorld != ResultCode::NoGame ? inWorld : OnRequest(from, request, data, reply);
}

}  // namespace game::Arena::Virtual
