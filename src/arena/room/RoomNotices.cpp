/*
 * Carries what the arena's server announces into the service's room: its state and clocks, who is
 * there, with which heroes, and who is ready. The Process methods mostly go through ChangeRoom or
 * ChangeEntry, which do nothing when the room or the team's entry is gone, so late notices are
 * harmless there. Where a message or a LiveBattle hook follows, the room is changed first, so that
 * it sees the new state. The hooks may be unset and are tested before they are called.
 */
#include "arena/room/RoomNotices.h"

#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LiveBattle.h"
#include "engine/text/TextLayout.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game::ArenaNet {

// Defines one registration object per notice; HERE(OnGameReady) becomes knownOnGameReady. A new
// notice needs its own line in the list.
#define HERE(Name) const Known<Name> known##Name(AtArena);
HERE(OnGameReady)
HERE(OnGameStart)
HERE(OnGamePlay)
HERE(OnGameEnd)
HERE(OnGameDestroy)
HERE(OnRoundReady)
HERE(OnRoundStart)
HERE(OnRoundEnd)
HERE(OnSelectHero)
HERE(OnUnSelectHero)
HERE(OnPlayerReady)
HERE(OnChangeTeam)
HERE(OnAddBot)
HERE(OnGameEnter)
HERE(OnUpdateLoadingProgress)
HERE(OnPlayerConnect)
HERE(OnPlayerDisconnect)
HERE(OnCreatorDisconnect)
HERE(OnChangeMaster)
HERE(OnRetire)
HERE(OnKickPlayer)
HERE(OnChangeGameVisibility)
HERE(OnChangeGameRequiredBattlePower)
#undef HERE

namespace {

using Arena::GameState;

/// Changes the room, if there is one: the player may have left it meanwhile.
template <class Change>
void ChangeRoom(NetworkService& service, Change change) {
    if (Arena_GameInfo* room = service.GameInfo()) change(*room);
}
template <class Change>
void ChangeEntry(NetworkService& service, std::string_view teamId, Change change) {
    if (Arena_GameEntryInfo* entry = service.FindEntry(teamId)) change(*entry);
}
void ChangeState(NetworkService& service, GameState state) {
    ChangeRoom(service, [state](Arena_GameInfo& room) { room.state = int32_t(state); });
}
/// Others' names are never read as markup.
void TellOf(const char* key, const std::string& teamName) {
    // The player isn't told of his own coming and going.
    if (Team().name != teamName) UIAlert::Tell(key, String(EscapeMarkup(teamName)));
}

}  // namespace

// ---- the course ----

void OnGameReady::Process(const Protocol::GameReadyNotifyMsg&) { ChangeState(Service(), GameState::Ready); }
void OnGameStart::Process(const Protocol::GameStartNotifyMsg& told) {
    ChangeState(Service(), GameState::Start);
    ChangeRoom(Service(), [&](Arena_GameInfo& room) { room.startTime = told.starttime(); });
}
void OnGamePlay::Process(const Protocol::GamePlayNotifyMsg& told) {
    ChangeState(Service(), GameState::Play);
    ChangeRoom(Service(), [&](Arena_GameInfo& room) {
        room.startTime = told.starttime();
        room.endTime = told.endtime();
    });
    // Runs after state and times are set, so that the battle can read them from the room.
    if (LiveBattle::played) LiveBattle::played(Service());
}
void OnGameEnd::Process(const Protocol::GameEndNotifyMsg& told) {
    ChangeRoom(Service(), [&](Arena_GameInfo& room) {
        // The end is kept in `exState`, while `state` stays as it was. Revive looks at this field
        // to tell whether its answer has come too late.
        room.exState = int32_t(Arena::ExGameState::End);
        room.endTime = told.endtime();
    });
    // In a solo game the record in the message isn't taken over, and the one the service has
    // stays.
    if (!Service().IsSolo()) Service().SetRecord(told.record());
    // When the hook returns true, it has dealt with the ending itself. Otherwise, or without a
    // hook, a plain message leads the player back.
    if (LiveBattle::ended && LiveBattle::ended(Service(), Arena::GameResultState(told.state()))) return;
    UIMessagePopup::Show(Localizer::LT("code.ongameend.1"), [](auto) { ViewLoader::Instance().BackToPrev(); });
}
void OnGameDestroy::Process(const Protocol::GameDestroyNotifyMsg&) { ChangeState(Service(), GameState::Destroy); }

void OnRoundReady::Process(const Protocol::RoundReadyNotifyMsg& told) {
    // Round times are converted to the client's ticks, unlike the game's start and end times,
    // which are stored as they were told.
    ChangeRoom(Service(), [&](Arena_GameInfo& room) { room.roundStartTime = Service().ToClientTick(told.starttime()); });
}
void OnRoundStart::Process(const Protocol::RoundStartNotifyMsg& told) {
    ChangeState(Service(), GameState::Play);
    ChangeRoom(Service(),
               [&](Arena_GameInfo& room) { room.roundEndTime = told.endtime() > 0 ? Service().ToClientTick(told.endtime()) : 0; });
}
void OnRoundEnd::Process(const Protocol::RoundEndNotifyMsg& told) {
    ChangeRoom(Service(), [&](Arena_GameInfo& room) {
        // Adds one flag per round, so the list's length is the number of rounds ended. EnterGame
        // replaces the list when somebody enters.
        room.rounds.push_back(told.teamflag());
        room.roundEndTime = 0;  // its clock stands still
    });
}

// ---- who is there ----

void OnSelectHero::Process(const Protocol::SelectHeroNotifyMsg& told) {
    ChangeEntry(Service(), told.teamid(), [&](Arena_GameEntryInfo& entry) {
        // Without an actor in the message the hero is cleared, and Ready::Execute then refuses
        // until one is chosen. The further heroes are replaced as a whole, too.
        entry.actorInfo = told.has_actor() ? ArenaProtocolConverter::ConvertTo(told.actor()) : nullptr;
        entry.subActorInfos = ArenaProtocolConverter::ConvertTo(told.subactors());
    });
}
void OnUnSelectHero::Process(const Protocol::UnSelectHeroNotifyMsg& told) {
    ChangeEntry(Service(), told.teamid(), [&](Arena_GameEntryInfo& entry) {
        // Takes the hero out of the further ones; `actorInfo` isn't touched. An id that isn't
        // among them changes nothing.
        const auto found = std::ranges::find_if(entry.subActorInfos, [&](const auto& hero) { return hero->_id == told.actorid(); });
        if (found != entry.subActorInfos.end()) entry.subActorInfos.erase(found);
    });
}
void OnPlayerReady::Process(const Protocol::PlayerReadyNotifyMsg& told) {
    ChangeEntry(Service(), told.teamid(), [&](Arena_GameEntryInfo& entry) { entry.isReady = told.isready(); });
}
void OnChangeTeam::Process(const Protocol::ChangeTeamNotifyMsg& told) {
    ChangeEntry(Service(), told.teamid(), [&](Arena_GameEntryInfo& entry) { entry.teamFlag = told.flag(); });
}
void OnAddBot::Process(const Protocol::AddBotNotifyMsg& told) {
    const auto bot = std::make_shared<Arena_GameEntryInfo>();
    bot->id = told.id();
    bot->teamName = told.teamname();
    bot->teamFlag = told.flag();
    // A bot sends no notices of its own about loading or being ready, so it starts out as present,
    // ready and fully loaded. Otherwise the host's Ready::Execute would wait for it.
    bot->isBot = bot->isReady = bot->isConnecting = bot->isEntered = true;
    if (told.has_actor()) bot->actorInfo = ArenaProtocolConverter::ConvertTo(told.actor());
    bot->loadingProgress = 100;
    bot->tier = told.tier();
    bot->mmr = float(told.mmr());
    bot->guildId = told.guildid();
    bot->guildName = told.guildname();
    bot->guildMark = told.guildmark();
    // Comes last because the name is built from the filled entry; it replaces the one told above.
    bot->teamName = ArenaDescTool::BuildBotName(*bot);
    ChangeRoom(Service(), [&](Arena_GameInfo& room) { room.entries.push_back(bot); });
}
void OnGameEnter::Process(const Protocol::GameEnterNotifyMsg& told) {
    ChangeEntry(Service(), told.teamid(), [](Arena_GameEntryInfo& entry) {
        entry.loadingProgress = 100;
        entry.isEntered = true;
    });
}
void OnUpdateLoadingProgress::Process(const Protocol::UpdateLoadingProgressNotifyMsg& told) {
    if (Team()._id == told.id()) return;  // the loading screen knows better
    ChangeEntry(Service(), told.id(), [&](Arena_GameEntryInfo& entry) { entry.loadingProgress = int32_t(told.val()); });
}

void OnPlayerConnect::Process(const Protocol::PlayerConnectNotifyMsg& told) {
    ChangeRoom(Service(), [&](Arena_GameInfo& room) {
        Arena_GameEntryInfo* entry = Service().FindEntry(told.teamid());
        // Somebody who comes back may still have his entry, since OnPlayerDisconnect keeps it once
        // the battle is under way. It is used again, so the team isn't listed twice and its heroes
        // and other fields stay.
        if (!entry) {
            room.entries.push_back(std::make_shared<Arena_GameEntryInfo>());
            entry = room.entries.back().get();
            entry->id = told.teamid();
        }
        entry->isConnecting = true;
        entry->teamName = told.teamname();
        entry->teamFlag = told.teamflag();
        entry->tier = told.tier();
        entry->mmr = float(told.mmr());
        entry->guildId = told.guildid();
        entry->guildName = told.guildname();
        entry->guildMark = told.guildmark();
        entry->isHelper = told.ishelper();
    });
    TellOf("code.networkservice_arena.6", told.teamname());
}
void OnPlayerDisconnect::Process(const Protocol::PlayerDisconnectNotifyMsg& told) {
    ChangeEntry(Service(), told.teamid(), [](Arena_GameEntryInfo& entry) { entry.isConnecting = entry.isEntered = false; });
    bool isItsEnd = false;  // a room waits for its host, but not for long; a duel's doesn't
    ChangeRoom(Service(), [&](Arena_GameInfo& room) {
        // In a custom room that is still preparing, the one who leaves is removed. Elsewhere his
        // entry stays, marked as not connected, and he finds it when he returns.
        if (!room.isCustom || room.state != int32_t(GameState::Prepare)) return;
        ArenaExtensions::RemoveEntry(&room, told.teamid());
        // With host H and guest G in a raid room: G leaves, H is still found, and the usual
        // message appears. H leaves, nobody with the creator's id is found, and the text about the
        // host is shown.
        isItsEnd = !ArenaExtensions::FindEntry(&room, room.creatorId) && !GameType::IsDuel(room.type);  // also when others go with him
    });
    // From the Ring of Lamps everybody goes home by himself, whoever still reads how it went.
    if (GameType::IsDominion(Service().GameType()) && Service().ExGameState() == Arena::ExGameState::End) return;
    TellOf(isItsEnd ? "ui.room.hostleft" : "code.networkservice_arena.7", told.teamname());
}
void OnCreatorDisconnect::Process(const Protocol::CreatorDisconnectNotifyMsg&) {}
void OnChangeMaster::Process(const Protocol::ChangeMasterMsg& told) {
    // Changes `master` and leaves `creatorId` alone. Ready::Execute goes by `creatorId`, so the
    // one who pays stays the same.
    ChangeRoom(Service(), [&](Arena_GameInfo& room) { room.master = told.teamid(); });
}
void OnRetire::Process(const Protocol::RetireNotifyMsg& told) {
    ChangeEntry(Service(), told.teamid(), [](Arena_GameEntryInfo& entry) { entry.isRetired = true; });
    // The entry is marked for whoever retires, but the hook concerns the player himself.
    if (Team()._id == told.teamid()) {
        if (LiveBattle::retired) LiveBattle::retired();
    }
}

void OnKickPlayer::Process(const Protocol::KickPlayerNotifyMsg& told) {
    const Arena_GameEntryInfo* entry = Service().FindEntry(told.teamid());
    if (!entry) return;
    // Kind and name are read before RemoveEntry, because the entry may not outlive it.
    const bool isBot = entry->isBot;
    const String name = ArenaDescTool::BuildNameWithHero(*entry);
    ArenaExtensions::RemoveEntry(Service().GameInfo(), told.teamid());
    if (Team()._id != told.teamid())  // the company's own hired heroes have its name, too
        return UIAlert::Tell(isBot ? "code.onkickplayer.2" : "code.onkickplayer.3", String(EscapeMarkup(name.View())));
    // The player himself was shown out. The lines are closed at once, before he has read the
    // message; the views are rebuilt when he closes it.
    NetworkServiceManager::ShutdownAll();
    UIMessagePopup::Show(Localizer::LT("code.onkickplayer.1"), [](auto) {
        ViewLoader::Instance().ProcessQueue(
            {ViewStackUpdaterCreator::BackTo(ViewType::LoginView), ViewStackUpdaterCreator::Push(ViewType::CampView),
             ViewStackUpdaterCreator::Push(ViewType::PlazaView)},
            Unasked());
    });
}

void OnChangeGameVisibility::Process(const Protocol::ChangeGameVisibilityNotifyMsg& told) {
    ChangeRoom(Service(), [&](Arena_GameInfo& room) { room.isPrivate = told.val(); });
}
void OnChangeGameRequiredBattlePower::Process(const Protocol::ChangeRequiredBattlePowerNotifyMsg& told) {
    ChangeRoom(Service(), [&](Arena_GameInfo& room) {
        room.reqBattlePower = told.val();
        // Asked before the loop below, which clears the mark. The player hears of it when he had
        // been ready and must say so again.
        if (const auto* own = ArenaExtensions::FindEntry(&room, Team()._id); own && own->isReady) UIAlert::Tell("ui.room.readyagain");
        for (const auto& entry : room.entries)
            if (!entry->isBot) entry->isReady = false;
    });
}

}  // namespace game::ArenaNet
