/*
 * Keeps what the player knows of games with others: the open rooms, the invitations, the people he
 * met and a battle that still goes on. Lists come from the yard's line or from the server, are
 * filtered and sorted here, and are then announced through the OnUpdate calls. Every way into a
 * room, from the list or by an invitation, runs through Join and GoTo, which settle entry
 * conditions before connecting and tidy the lists by the result. Many answers arrive late, so
 * callbacks check whether the manager still exists. Changing to a screen that keeps no lines shuts
 * them all down.
 */
#include "screens/room/ArenaManager.h"

#include <algorithm>

#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/battle/NetworkActorBuilder.h"
#include "arena/battle/StartArenaBattleUtil.h"
#include "arena/chat/Chat.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameMode.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/RecordJson.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/chat/ChatUtil.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/raid/RaidPopups.h"
#include "screens/room/ArenaRoom.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/RaidRequests.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ArenaManager)

namespace {

using Arena::ResultCode;

constexpr float Pause = 10;  // seconds between two requests that the player can make

// Unscaled time, so that a slowed or halted game clock doesn't stretch the pauses between
// requests.
double Seconds() { return World::Here().Clock().unscaledTime; }

// The eleventh id pushes out the oldest. An id remembered twice takes two places.
void Remember(List<String>& games, const String& id) {
    constexpr size_t Most = 10;
    games.push_back(id);
    if (games.size() > Most) games.erase(games.begin());
}

/// Where a line to the yard or to a room still leads somewhere.
bool KeepsLines(ViewType next, const ViewParam* param) {
    const auto* battle = dynamic_cast<const BattleViewParam*>(param);
    // A battle counts only with a BattleViewParam of an arena mode. Without a parameter the cast
    // gives null, and the lines are dropped.
    return Screens::Of(next).keepsLines || (next == ViewType::BattleView && battle && GameModeUtility::IsArenaMode(battle->modeType));
}

/// Whoever waited in another room has left it by asking for this one, also when that doesn't let him in.
void MoveInto(ViewType room, ResultCode result) {
    ViewLoader& views = ViewLoader::Instance();
    const bool hasWaited = views.CurrentView() && (views.CurrentView()->Object().Get<ArenaRoom>() ||
                                                   views.CurrentViewType() == ViewType::RaidFinaleView);  // with others
    // From a room the new one takes the place of the current view, so that going back doesn't lead
    // into a room already left. From elsewhere it is put on top.
    if (result == ResultCode::Ok) return hasWaited ? views.ChangeCurrent(room, nullptr, Unasked()) : views.Push(room);
    if (!hasWaited) return;
    views.BackToPrev(Unasked());
    if (result == ResultCode::NoGame) UIAlert::Refuse("code.arenainvitationmanager.1");
    else UIAlert::Show(ArenaDescTool::BuildErrorMsg(result));  // what was said in the room went with it
}

const LoginReset fresh(LoginReset::Arena, ArenaManager::DestroyManager);

const EnterMainViewsUtil::Resumes comesBack(EnterMainViewsUtil::Unfinished::PlayingGame,
                                            [](Func<void(bool)> done) { ArenaManager::Instance().CheckPlayingGame(std::move(done)); });

// The hooks look up the instance at each call and don't keep it, since DestroyManager may have
// ended the one before.
const Fills filled([] {
    NetworkActorBuilder::met = [](IActor& actor) { ArenaManager::Instance().AddRecentMetUser(actor); };
    UITeamInfo::metTime = [](const String& teamId) { return ArenaManager::Instance().GetMetTime(teamId.View()); };
    ChatDirectMessage::invited = [](const String& hostId) { ArenaManager::Instance().BeInvited(hostId); };
    ChatDirectMessage::calledOff = [](const String& gameId) { return ArenaManager::Instance().ForgetInvitation(gameId); };
});

}  // namespace

void ArenaManager::DestroyManager() {
    if (HasInstance()) Instance().Object().Destroy();
}

void ArenaManager::OnCreate() {
    ViewLoader::Instance().onBeginChangeView.Add(
        this, [this](ViewType, const Ptr<ViewParam>&, ViewType next, const Ptr<ViewParam>& param) { OnBeginChangeView(next, param); });
}

/// Whoever goes home leaves the yard, and forgets which one it was. Nor does he hear any more what is said in a battle that he has left.
void ArenaManager::OnBeginChangeView(ViewType next, const Ptr<ViewParam>& param) {
    // A battle of an arena mode clears the list but keeps the lines. Another battle also shuts the
    // lines, yet the saved yard stays, to return to. A screen that keeps lines changes nothing,
    // and any other forgets list, yard and lines.
    const bool isBattle = next == ViewType::BattleView, keepsLines = KeepsLines(next, param.get());
    if (isBattle || !keepsLines) gameList.clear();
    if (keepsLines) return;
    if (TeamSaveData* save = isBattle ? nullptr : Session::Instance().TeamSaveData()) {
        save->SetLastLobbyServerName(Empty);
        save->SetLastPlazaId(-1);
    }
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    NetworkServiceManager::ShutdownAll();
}

void ArenaManager::OnUpdate() {
    // The pause runs down only while there is a line to the yard. Zero or less means that the list
    // may be asked for again.
    if (gameListRefreshDelay <= 0 || !NetworkServiceManager::Find<NS_Lobby>()) return;
    gameListRefreshDelay -= GetWorld().Clock().unscaledDelta;
    if (gameListRefreshDelay <= 0) gameListRefreshDelay = -1;
}

// ---- rooms ----

bool ArenaManager::RefreshGameList(bool force) {
    // Within the pause the listeners get the known list once more, and false says that nothing was
    // requested. With force the pause is passed over, but it starts anew below.
    if (!force && gameListRefreshDelay > 0) {
        OnUpdateGameList(gameList);
        return false;
    }
    if (!NetworkServiceManager::Find<NS_Lobby>()) return false;
    RequestGameList(nullptr);
    gameListRefreshDelay = Pause;
    lastGameListRefresh = Seconds();
    return true;
}

/// Without a line to the yard `done` hears of the list that there is.
void ArenaManager::RequestGameList(Func<void()> done) {
    NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
    if (!yard) {
        if (done) done();
        return;
    }
    // Silent is set just around the Request call and put back right after it, without waiting for
    // the answer. Only a request without a callback turns it on.
    const bool wasSilent = std::exchange(yard->Silent, yard->Silent || !done);  // whoever only looks around goes on walking
    yard->GetCommand<ArenaNet::GetGameList>().Request([self = Ref<ArenaManager>(this), done](const Rooms* rooms) {
        if (!self) return;
        // An answer without rooms empties the list rather than leaving the old one. The newest
        // rooms come first.
        self->gameList = rooms ? *rooms : Rooms();
        std::ranges::sort(self->gameList, std::greater(), &ArenaNet::OpenRoom::createdTime);
        self->OnUpdateGameList(self->gameList);
        if (done) done();
    });
    yard->Silent = wasSilent;
}

void ArenaManager::AutoJoin(int32_t gameType, bool isHelper) {
    RequestGameList([self = Ref<ArenaManager>(this), gameType, isHelper] {
        if (!self) return;
        Rooms rooms = self->gameList;
        // A great boss's lighter steps will do; raids are what they are.
        std::erase_if(rooms, [gameType](const auto& room) {
            // Lighter means the same boss with a smaller type number. A room of a harder step is
            // dropped, and for anything but a world boss the type must match exactly.
            const bool isEasier = GameType::IsWorldBoss(gameType) && GameType::IsWorldBoss(room.type) &&
                                  GameType::GetSubType(room.type) == GameType::GetSubType(gameType) && room.type < gameType;
            return room.type != gameType && !isEasier;
        });
        if (rooms.empty()) return UIAlert::Tell("code.arenamanager.7");  // he has asked, and this is the answer
        // The type asked for comes first, then the lighter ones downwards. Rooms of one type may
        // lose their order by age, as this sort isn't stable.
        std::ranges::sort(rooms, std::greater(), &ArenaNet::OpenRoom::type);
        UIArenaAutoJoinPopup::Show(std::move(rooms), isHelper);
    });
}

void ArenaManager::Join(const Found& room, bool isHelper, Func<void(Arena::ResultCode)> callback) {
    const ViewLoader& views = ViewLoader::Instance();
    // Here the callback isn't called: it hears only of attempts that have reached the connection.
    if (!views.CanShow(ArenaUtil::RoomViewOf(room.type))) return UIAlert::Refuse("ui.viewloader.notyet");
    const auto* here = views.CurrentView() ? views.CurrentView()->Object().Get<ArenaRoom>() : nullptr;
    if (!here) return GoTo(room, isHelper, std::move(callback));
    here->AskBeforeGoing([=] { GoTo(room, isHelper, callback); });
}
void ArenaManager::GoTo(const Found& room, bool isHelper, Func<void(Arena::ResultCode)> callback) {
    // The last step for every kind of game. The branches below call it only when their own
    // conditions are met, so a refusal there ends without a connection.
    const auto goIn = [room, callback](bool helps) {
        NS_Arena::ConnectByGameId(room.ip, room.port, room.id, false, true, helps, [room, callback](NS_Arena* arena, ResultCode result) {
            // Whoever finds nobody there may be back in a room of his own.
            MoveInto(ArenaUtil::RoomViewOf(arena ? arena->GameType() : room.type), result);
            if (arena && arena->GameInfo() && arena->GameInfo()->id != room.id) UIAlert::Refuse("code.arenainvitationmanager.1");
            // With these results the invitation has served its purpose: he is in, or nobody can
            // get in any more. A full room only leaves the list of rooms; its invitation stays and
            // can be tried again.
            const bool isOver = result == ResultCode::Ok || result == ResultCode::NoGame || result == ResultCode::AlreadyStart;
            if (isOver && HasInstance()) Instance().ForgetInvitation(room.id);  // however he has found it
            if ((isOver || result == ResultCode::MaxEntryExceed) && HasInstance()) Instance().ForgetRoom(room.id);
            // Having come in after all, he no longer refuses this room, and SyncInvitation may
            // show a later call to it.
            if (arena && HasInstance()) std::erase(Instance().refused, room.id);
            if (callback) callback(result);
        });
    };
    if (GameType::IsRaid(room.type)) {
        ArenaUtil::RequestEnterRaid([=] {
            ArenaUtil::PreCheckJoinRaid(room.type, isHelper, [=](bool may) {
                if (!may) return;
                // Helpers never pay. Others pay once their free joins are used up: with one left
                // the join is free, with none it is paid. The server must accept the join before
                // the line to the room is opened.
                const bool isPaid = !isHelper && Team().raid->GetRemainedFreeJoinCount() == 0;
                AskServer<GameRequest::JoinRaid>({room.creatorId, isPaid, isHelper}, [=] { goIn(isHelper); });
            });
        });
    } else if (GameType::IsWorldBoss(room.type)) {
        // The room's type holds both the season and the difficulty. The season decides whether he
        // may start, and both are needed to check the room in his bag.
        const int32_t season = GameType::GetSubType(room.type), difficulty = GameType::GetDifficulty(room.type);
        WorldBossUtil::RequestEnterWorldBoss([=](const auto&) {
            if (!WorldBossUtil::PreCheckStartWorldBoss(season, isHelper, true)) return;
            WorldBossUtil::CheckBagSpaceForWorldBoss(season, difficulty, isHelper, [=](bool fits) {
                if (fits) goIn(isHelper);
            });
        });
    } else {
        // Games of other kinds know no helpers, so isHelper is dropped here.
        goIn(false);
    }
}

// ---- invitations ----

static bool MayInvite(const String& hostId, const String& hostsHouse) {
    const TeamSchema& own = Team();
    // Two players without a house would match by their empty ids, so having one is tested first.
    // Both an empty id and NilId stand for none.
    const bool isHousemate = !own.guildId.empty() && own.guildId != NilId && hostsHouse == own.guildId;
    return ChatUtil::MayInvite(hostId, isHousemate);
}

void ArenaManager::CheckAndSyncInvitation() {
    constexpr int64_t Patience = 10 * 60'000;  // ms: nobody waits longer for an answer
    // 10 * 60'000 ms are ten minutes. They count from invitedTime, which SyncInvitation sets when
    // an invitation is first seen.
    const int64_t oldest = TimeUtil::GetCurrentClientTick() - Patience;
    const NS_Arena* here = NetworkServiceManager::Find<NS_Arena>();
    const auto isOver = [oldest, here](const auto& room) {
        const Arena_GameEntryInfo* host = here ? here->FindEntry(room->creatorId) : nullptr;
        return room->invitedTime < oldest || (host && host->isConnecting) ||  // whoever is here waits nowhere else
               !MayInvite(room->creatorId, room->creatorGuildId);             // the player has chosen so meanwhile
    };
    if (std::erase_if(invitationList, isOver) > 0) OnUpdateInvitationList();
    if (isSyncReserved && SyncInvitation(true)) isSyncReserved = false;  // whoever calls while one is under way isn't in its answer
}
// Four seconds after a request 6 remain, after twelve the answer is 0 and not -2. The difference
// is taken in double before it is narrowed.
float ArenaManager::RemainInvitationSyncDelay() const { return std::max(0.0f, Pause - float(Seconds() - lastSync)); }

void ArenaManager::BeInvited(const String& hostId) {
    // Gathers who has called since the last request, each host once. The next sync uses it to lift
    // an earlier refusal.
    if (!callers.Contains(hostId)) callers.push_back(hostId);
    ReserveInvitationSync();
}

/// What the server doesn't name any more stays until the player has answered it: then he hears that it is gone.
bool ArenaManager::SyncInvitation(bool force) {
    // Force passes over the pause but not over a request under way, so two answers are never
    // mixed. False tells the caller to try again later.
    if (isSyncing || (!force && RemainInvitationSyncDelay() > 0)) return false;
    isSyncing = true;
    lastSync = Seconds();
    // The callers are taken out as the request goes off. Whoever calls before the answer comes is
    // gathered for the next one.
    AskServer<GameRequest::GetArenaInvitationList>(this, {}, [this, anew = std::exchange(callers, Empty)](const auto& answer) {
        isSyncing = false;
        const NS_Arena* here = NetworkServiceManager::Find<NS_Arena>();
        for (const auto& room : answer.list) {
            // This must come before the test for refusals: a host who has called anew is shown
            // again, even for a room that was refused. Without a new call the refusal holds.
            if (anew.Contains(room->creatorId)) std::erase(refused, room->id);
            if (refused.Contains(room->id)) continue;
            if (here && here->GameInfo() && here->GameInfo()->id == room->id) continue;  // nobody waits for whoever has come
            const Ptr<Arena_GameInfo> known = FindInvitation(room->id);
            // A known invitation keeps its first time. Otherwise each sync would start its ten
            // minutes again, and it would move to the top of the list.
            room->invitedTime = known ? known->invitedTime : TimeUtil::GetCurrentClientTick();
            // The old entry goes before the new one is added, so an id stands in the list once. If
            // its host has been blocked meanwhile, it goes and nothing takes its place.
            RemoveInvitation(room->id);
            if (!ChatUtil::IsChatBlacklistTeam(room->creatorId) && MayInvite(room->creatorId, room->creatorGuildId))
                invitationList.push_back(room);
        }
        std::ranges::sort(invitationList, std::greater(), [](const auto& room) { return room->invitedTime; });
        OnUpdateInvitationList();
    }, [this] {
        // Without this a failed request would bar every later one.
        isSyncing = false;
        return true;
    });
    return true;
}

Ptr<Arena_GameInfo> ArenaManager::FindInvitation(std::string_view id) const {
    const auto found = std::ranges::find_if(invitationList, [id](const auto& room) { return room->id == id; });
    return found == invitationList.end() ? nullptr : *found;
}
void ArenaManager::RemoveInvitation(std::string_view id) {
    std::erase_if(invitationList, [id](const auto& room) { return room->id == id; });
}
void ArenaManager::RejectInvitation(const String& id) {
    // The server may go on naming the room. The remembered id keeps the next sync from bringing it
    // back.
    Remember(refused, id);
    ForgetInvitation(id);
}
void ArenaManager::ForgetRoom(const String& id) {
    if (std::erase_if(gameList, [&id](const auto& room) { return room.id == id; }) > 0) OnUpdateGameList(gameList);
}
String ArenaManager::ForgetInvitation(const String& id) {
    // The pointer shares the record, so the host's name can still be read after the invitation has
    // left the list.
    const Ptr<Arena_GameInfo> room = FindInvitation(id);
    if (!room) return Empty;
    RemoveInvitation(id);
    OnUpdateInvitationList();
    // Only a duel gives a name. An empty answer means either another kind of game or that there
    // was no such invitation.
    return GameType::IsDuel(room->type) ? room->creatorName : String(Empty);
}

void ArenaManager::AcceptInvitation(const String& id, bool isHelper) {
    const Ptr<Arena_GameInfo> room = FindInvitation(id.View());
    if (!room) return UIAlert::Refuse("code.arenainvitationmanager.1");
    // The invitation stays in the list for now. GoTo removes it once the result is known, so a
    // failed connection doesn't lose it.
    Join({room->type, room->id, room->arenaServerIp, room->arenaServerPort, room->creatorId}, isHelper);
}

bool ArenaManager::HasInvitations() const {
    // Whoever leaves those with whom he was brought together has lost: others wait until he has played.
    const NS_Arena* here = NetworkServiceManager::Find<NS_Arena>();
    if (here && here->Rule() && here->Rule()->escapePenaltyDuration > 0) return false;
    // Asked again here, since the player's choice may have changed after the list was last
    // cleaned.
    return std::ranges::any_of(invitationList, [](const auto& room) { return MayInvite(room->creatorId, room->creatorGuildId); });
}

// ---- people ----

void ArenaManager::AddRecentMetUser(const IActor& actor) {
    constexpr size_t Most = 21;
    const String& teamId = actor.Parameter().TeamId();
    // Only other players' heroes count. Temporary ids and the player's own bots lead to nobody who
    // could be met again.
    if (actor.ActorType != ActorType::Hero || teamId.empty() || Global::IsTempObjectId(teamId) || Global::IsMyHeroBotTeamId(teamId) ||
        teamId == Team()._id)
        return;
    // Whoever is known gets a new time but keeps his place. At 21 people the one to go is
    // therefore whoever was added first, even if he was met again just now.
    const auto met = std::ranges::find_if(recentMetUsers, [&](const auto& team) { return team->_id == teamId; });
    if (met != recentMetUsers.end()) {
        (*met)->lastActiveTime = Now();
        return;
    }
    if (recentMetUsers.size() >= Most) recentMetUsers.erase(recentMetUsers.begin());
    // Put together from what the battle knows. The one hero seen stands both for the team's face
    // and for all its members.
    const auto team = std::make_shared<TeamSchema>();
    const Ptr<ActorSchema> hero = actor.Parameter().Schema();
    team->_id = teamId;
    team->name = actor.ActorName;
    team->repActorId = hero->_id;
    team->lastActiveTime = Now();
    team->actors = {hero};
    recentMetUsers.push_back(team);
}
int64_t ArenaManager::GetMetTime(std::string_view teamId) const {
    for (const auto& team : recentMetUsers)
        if (team->_id == teamId) return team->lastActiveTime;
    // 0 stands for never met, or for somebody who has dropped out of the list since.
    return 0;
}

// ---- a game that goes on ----

/// The one that is known stays until the answer is there.
void ArenaManager::CheckPlayingGame(Func<void(bool)> done) {
    const auto know = [self = Ref(this), done](const Ptr<Arena_GameToken>& game) {
        const NS_Arena* line = NetworkServiceManager::Find<NS_Arena>();
        const bool isHere = game && line && line->IsConnected() && line->GameInfo() && line->GameInfo()->id == game->gameId;
        // Set also for a game that he has declined or is already in, because that one still has an
        // end to come. A game with the id "solo" isn't waited for.
        if (self) self->awaitsEnd = game && game->gameId != "solo";
        // Only a game to which he could return is kept: neither the one he is connected to nor one
        // he has declined.
        if (self) self->playingGame = self->awaitsEnd && !isHere && !self->declined.Contains(game->gameId) ? game : nullptr;
        if (self && !self->playingGame && self->asked) self->asked->Close();  // nobody fights there any more
        if (done) done(false);
    };
    AskServer<GameRequest::GetArenaToken>({}, [know](const auto& answer) {
        // An empty token means no game. A failed request is treated in the same way below, so done
        // is called in either case.
        know(answer.token.empty() ? nullptr : FromJson<Arena_GameToken>(answer.token.View()));
    }, [know] { know(nullptr); });
}

void ArenaManager::ReconnectToPlayingGame(Func<void()> isOver) {
    if (!playingGame) return;
    // The game is captured as it was when the question was put, since a check may replace
    // playingGame while the popup is open. Closing it without an answer changes nothing.
    const auto answer = [self = Ref<ArenaManager>(this), game = playingGame, isOver](UIPopupResult result) {
        if (!self || (result != UIPopupResult::Yes && result != UIPopupResult::No)) return;
        if (result == UIPopupResult::No) {
            self->playingGame = nullptr;
            // Remembered so that later checks don't offer the same game again.
            return Remember(self->declined, game->gameId);
        }
        // It may have ended while he read: its field, on which there is only talk, would still let him in.
        self->CheckPlayingGame([self, game, isOver](bool) {
            if (!self) return;
            // Taken out before connecting, so it isn't offered a second time meanwhile. If the
            // check found no game or another one, the question no longer fits and isOver is told.
            const Ptr<Arena_GameToken> now = std::exchange(self->playingGame, nullptr);
            if (!now || now->gameId != game->gameId) return isOver ? isOver() : void();
            self->awaitsEnd = false;
            NS_Arena::ConnectByToken(game->ip, game->port, [](NS_Arena* arena, ResultCode) {
                // Three ends: without a line he is told so, past the preparation he goes back into
                // the battle, and before that he enters the room.
                if (!arena) UIMessagePopup::Show(Localizer::LT("code.arenamanager.2"), nullptr);
                else if (arena->GameState() > Arena::GameState::Prepare) StartArenaBattleUtil::ComeBack(*arena);
                else MoveInto(ArenaUtil::RoomViewOf(arena->GameType()), ResultCode::Ok);  // they are still choosing their heroes
            });
        });
    };
    // Kept so that CheckPlayingGame can close the question when the game has ended.
    asked = UIArenaAskJoingPlayingGamePopup::Show(playingGame, answer);
}

}  // namespace game
