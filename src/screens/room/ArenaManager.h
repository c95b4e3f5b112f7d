#pragma once

#include "arena/room/LobbyCommands.h"
#include "core/Singleton.h"
#include "data/ArenaGameRecords.h"

namespace game {

class IActor;
class UIPopupBase;
class ViewParam;
enum class ViewType : int32_t;
struct TeamSchema;
namespace Arena {
enum class ResultCode : int32_t;
}

/// What outlives a visit to the yard or to a room: rooms that are open, invitations, whom the player has met, and a game that he may come
/// back to.
class ArenaManager : public Component, public Singleton<ArenaManager> {
    COMPONENT(ArenaManager, Component)
public:
    static constexpr const char* ObjectName = "~ArenaManager";
    static void DestroyManager();
    using Rooms = std::vector<ArenaNet::OpenRoom>;

    // ---- rooms of the yard ----
    const Rooms& GameList() const { return gameList; }  // the newest first
    /// False: not yet again. Whoever listens hears the list that there is, all the same.
    bool RefreshGameList(bool force);
    float GameListRefreshDelay() const { return gameListRefreshDelay; }     // seconds
    double GameListLastRefreshTime() const { return lastGameListRefresh; }  // on the unscaled clock; 0: never
    Event<const Rooms&> OnUpdateGameList;
    /// Into one that is as hard as that, or a great boss a little easier.
    void AutoJoin(int32_t gameType, bool isHelper);

    /// A room that somebody else has opened, however it was found.
    struct Found {
        int32_t type = 0;
        String id, ip;
        int32_t port = 0;
        String creatorId;
    };
    /// Asks what its kind asks for, pays what it costs, and goes in. `callback` hears whether the room has let the player in; never when
    /// something before has kept him from it.
    static void Join(const Found& room, bool isHelper, Func<void(Arena::ResultCode)> callback = nullptr);

    // ---- invitations ----
    const List<Ptr<Arena_GameInfo>>& InvitationList() const { return invitationList; }  // the newest first
    /// Those that the player wants to hear of.
    bool HasInvitations() const;
    Event<> OnUpdateInvitationList;
    /// They are fetched as soon as nothing else has the player's attention.
    void ReserveInvitationSync() { isSyncReserved = true; }
    /// Somebody has told that there is one, also to a room where the player has said no before.
    void BeInvited(const String& hostId);
    void CheckAndSyncInvitation();
    bool SyncInvitation(bool force);
    float RemainInvitationSyncDelay() const;  // seconds
    Ptr<Arena_GameInfo> FindInvitation(std::string_view id) const;
    /// He has said no, or has left somebody who can ask again: it isn't shown any more, unless he is invited anew.
    void RejectInvitation(const String& id);
    /// That room takes nobody any more. Who had asked for a duel there; empty: it was another game, or the player has answered already.
    String ForgetInvitation(const String& id);
    void AcceptInvitation(const String& id, bool isHelper);

    // ---- whom the player has met in games ----
    const List<Ptr<TeamSchema>>& RecentMetUsers() const { return recentMetUsers; }
    void AddRecentMetUser(const IActor& actor);
    int64_t GetMetTime(std::string_view teamId) const;  // 0: not lately

    // ---- a game that goes on without him ----
    bool HasPlayingGame() const { return playingGame != nullptr; }
    /// One that he could come back to, or has left to the others: he is to hear its end.
    bool AwaitsEnd() const { return awaitsEnd; }
    const Ptr<Arena_GameToken>& PlayingGameToken() const { return playingGame; }
    void CheckPlayingGame(Func<void(bool)> done = nullptr);
    /// Asks whether he wants to. `isOver` hears that he did, too late.
    void ReconnectToPlayingGame(Func<void()> isOver = nullptr);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    static void GoTo(const Found& room, bool isHelper, Func<void(Arena::ResultCode)> callback);
    void RequestGameList(Func<void()> done);
    void OnBeginChangeView(ViewType next, const Ptr<ViewParam>& param);
    void RemoveInvitation(std::string_view id);
    void ForgetRoom(const String& id);  // it takes nobody now: the list doesn't name it until it is asked for anew

    Rooms gameList;
    float gameListRefreshDelay = 0;
    double lastGameListRefresh = 0;

    List<Ptr<Arena_GameInfo>> invitationList = Empty;
    double lastSync = -1e9;
    bool isSyncReserved = true, isSyncing = false;
    List<String> callers = Empty;  // who have invited him since the last sync
    List<String> refused = Empty;  // rooms to which he doesn't want to come

    List<Ptr<TeamSchema>> recentMetUsers = Empty;  // in the order of first meeting
    Ptr<Arena_GameToken> playingGame;
    bool awaitsEnd = false;
    Ref<UIPopupBase> asked;         // whether he wants to go back there
    List<String> declined = Empty;  // games to which he didn't want to come back
};

}  // namespace game
