#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <vector>

#include "arena/net/ArenaNet.h"
#include "arena/net/LiveLine.h"
#include "core/Singleton.h"
#include "engine/object/Event.h"

namespace Arena::Protocol {
class GameRecord;
class ScoreInfo;
}  // namespace Arena::Protocol

namespace game {

enum class GameModeType : int32_t;
namespace Arena {
enum class ExGameState : int32_t;
enum class GameState : int32_t;
}  // namespace Arena
struct ArenaRule;
struct Arena_GameEntryInfo;
struct Arena_GameInfo;
struct Arena_MatchingInfo;

/// What a live server may set for all who play on it.
struct NetworkPolicy {
    float pingInterval = 0.25f;  // seconds
    int32_t localLag = 0;        // ms by which everybody begins his own moves later; 0: moves travel with all other orders

    /// Keeps what the text doesn't tell, and whatever is out of reason.
    void Read(std::string_view json);
};

/// One client's line to one live server, and what can be said on it.
///
///     if (NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>()) arena->GetCommand<ArenaNet::Retire>().Request(callback);
///
/// Whatever arrives is posted to the main thread and runs there, once a frame, in the order in which the server has sent it. What comes
/// from a line that was shut down or replaced is dropped; what came before a line was merely lost still runs, for it is often the end.
class NetworkService : public std::enable_shared_from_this<NetworkService> {
public:
    virtual ~NetworkService();
    virtual const char* Type() const = 0;
    virtual ArenaNet::Servers Kind() const = 0;

    /// `callback` hears once whether the line stands. What was there before is shut down.
    void Connect(const String& ip, int32_t port, Func<void(bool)> callback);
    /// Ends without a word; whoever waits for an answer never hears one.
    void Shutdown();
    /// Ends as if the server had hung up.
    void Disconnect();
    bool IsConnected() const { return line && line->IsOpen(); }
    /// The server is the one inside this client.
    bool IsSolo() const { return line && line->IsSolo(); }
    /// After a line that was lost, or that ended by Disconnect. Those who waited for answers have heard `CantConnect` before.
    Event<NetworkService&> DisconnectedEvent;

    template <class T>
    T& GetCommand() {
        return static_cast<T&>(CommandOf(T::PacketId));
    }
    template <class T>
    T& GetResponse() {
        return static_cast<T&>(ResponseOf(T::PacketId));
    }
    /// Those who listened to the line before this one, which was lost, go on listening.
    void TakeHandlersOf(NetworkService& former);

    /// Ms from a word to its answer; 9999 without a line. Grows while an answer is late.
    int32_t Latency() const { return IsConnected() ? line->Latency() : 9999; }
    /// Ms without a word from the server.
    int64_t Silence() const { return IsConnected() ? line->Silence() : 0; }
    void SyncTick(int64_t clientTick, int64_t serverTick, int64_t halfLatency) { _diffTime = clientTick - serverTick - halfLatency; }
    int64_t ToClientTick(int64_t serverTick) const { return serverTick + _diffTime; }
    int64_t ToServerTick(int64_t clientTick) const { return clientTick - _diffTime; }
    const NetworkPolicy& Policy() const { return _policy; }

    /// Takes whoever was moved by this line out of the battle or the yard. Called when it ends, however it does.
    static inline Hook<void(NetworkService&)> removeFighters{"NetworkService::removeFighters", "battles on live servers"};

    /// The line to a yard is gone: lessons that were given there end.
    static inline Hook<void()> yardLost{"NetworkService::yardLost", "lessons in yards"};

    // ---- the room in which the player is; it outlives the line, for somebody may come back ----
    /// Null: in none. Whoever changes what it points at is a notice of the server.
    Arena_GameInfo* GameInfo() const { return _gameInfo.get(); }
    const Ptr<Arena_GameInfo>& GameInfoPtr() const { return _gameInfo; }
    /// Begins a new record and works out the rules.
    void SetGameInfo(Ptr<Arena_GameInfo> room);
    const ArenaRule* Rule() const { return _rule.get(); }
    int32_t GameType() const;
    game::GameModeType GameModeType() const;
    Arena::GameState GameState() const;  // without a room as if it was being played
    Arena::ExGameState ExGameState() const;
    int64_t GameStartTime() const, GameEndTime() const, BossKillTime() const;
    int64_t PlayTime() const;  // ms
    int32_t MyTeamFlag() const;
    Arena_GameEntryInfo* FindEntry(std::string_view teamId) const;
    int32_t GetPlayerEntryCount() const, GetConnectingEntryCount() const;  // bots aside

    /// What has been counted in this game. A whole one from the server also refills the battle's statistics.
    ::Arena::Protocol::GameRecord& Record() { return *_record; }
    void SetRecord(const ::Arena::Protocol::GameRecord& record);
    float GetScore(int32_t teamFlag) const;
    void SetScore(int32_t teamFlag, float score) { _scores[teamFlag] = score; }
    void ClearScores() { _scores.clear(); }

    // ---- what leads to one ----
    int32_t MatchMakingGameType = 0;  // 0: nobody looks for a game
    Ptr<Arena_MatchingInfo> MatchingInfo;
    String ServerName = Empty;  // of the yard
    int32_t ChannelId = 0;
    Event<NetworkService&> OnPlazaEntered;

    /// Ms after which a question without an answer gives back the player's hands, and a login has failed.
    static inline int64_t patience = 30'000;

    /// A silent line never keeps the player from touching anything while it waits.
    bool Silent = false;

protected:
    NetworkService();

private:
    friend class NetworkServiceManager;
    friend ArenaNet::CommandBase;

    struct Question {
        int32_t id;
        ArenaNet::CommandBase* command;
        ArenaNet::CommandBase::Answer answer;
        int64_t since;
        bool blocks;
    };

    void Start();
    ArenaNet::CommandBase& CommandOf(ArenaPacketId id);
    ArenaNet::ResponseBase& ResponseOf(ArenaPacketId id);
    void Listen(ArenaNet::ResponseBase& response);
    void EmitAck(ArenaNet::CommandBase& command, const google::protobuf::MessageLite* message, ArenaNet::CommandBase::Answer answer);
    void Emit(ArenaNet::CommandBase& command, const google::protobuf::MessageLite& message);
    void Answered(int32_t question, Arena::ResultCode result, const std::string& reply);
    void OnOpened();
    void OnFailed();
    void OnLost();
    void Update(int64_t now);
    void ShowWaiting();
    void EndLine();

    std::vector<std::unique_ptr<ArenaNet::CommandBase>> _commands;
    std::vector<std::unique_ptr<ArenaNet::ResponseBase>> _responses;
    std::shared_ptr<LiveLine> line;
    Func<void(bool)> _connectCallback;
    std::vector<Question> questions;
    int32_t lastQuestion = 0;

    NetworkPolicy _policy;
    int64_t _diffTime = 0;  // of this client's clock from the server's

    int32_t _blockHandle = -1;
    bool isConnecting = false;

    Ptr<Arena_GameInfo> _gameInfo;
    Ptr<ArenaRule> _rule;
    std::unique_ptr<::Arena::Protocol::GameRecord> _record;
    std::map<int32_t, float> _scores;  // by side
};

/// Owns the lines of this client, one of each kind at most, and keeps them alive while the frames go on.
class NetworkServiceManager : public Component, public Singleton<NetworkServiceManager> {
    COMPONENT(NetworkServiceManager, Component)
public:
    static constexpr const char* ObjectName = "~NetworkServiceManager";

    /// A new one; the former one of its kind is shut down.
    template <class T>
    static T& Create() {
        Shutdown<T>();
        const auto made = std::make_shared<T>();
        Instance().Add(made);
        return *made;
    }
    /// Null when there is none, whether connected or not.
    template <class T>
    static T* Find() {
        return static_cast<T*>(FindByType(T::TypeName));
    }
    static NetworkService* FindByType(std::string_view type);
    static bool HasConnection();

    template <class T>
    static void Shutdown() {
        if (T* service = Find<T>()) Shutdown(*service);
    }
    static void Shutdown(NetworkService& service);
    static void ShutdownAll();

protected:
    void OnUpdate() override;
    void OnQuit() override { ShutdownAll(); }

private:
    void Add(std::shared_ptr<NetworkService> service);

    std::vector<std::shared_ptr<NetworkService>> _services;
};

/// A room and its battle.
class NS_Arena final : public NetworkService {
public:
    static constexpr const char* TypeName = "arena";
    /// The service is null unless the result is Ok. Where the game server refuses, it says so itself, and the callback never hears.
    using Callback = Func<void(NS_Arena*, Arena::ResultCode)>;
    /// Into a room that is open. `auth`: with a new key.
    static void ConnectByGameId(const String& ip, int32_t port, const String& gameId, bool silent, bool auth, bool isHelper,
                                Callback callback);
    /// Into the room that waits for the player.
    static void ConnectByToken(const String& ip, int32_t port, Callback callback);
    /// The same once more, after the line was lost in the middle of a game.
    static void Reconnect(const String& ip, int32_t port, Callback callback);

    const char* Type() const override { return TypeName; }
    ArenaNet::Servers Kind() const override { return ArenaNet::AtArena; }
};
/// The yard, and whatever leads from there to a room.
class NS_Lobby final : public NetworkService {
public:
    static constexpr const char* TypeName = "lobby";
    using Callback = Func<void(NS_Lobby*, Arena::ResultCode)>;
    /// The line that is there, or a new one.
    static void Connect(Callback callback);

    const char* Type() const override { return TypeName; }
    ArenaNet::Servers Kind() const override { return ArenaNet::AtLobby; }
};
/// A house's own yard.
class NS_Guild final : public NetworkService {
public:
    static constexpr const char* TypeName = "guild";
    using Callback = Func<void(NS_Guild*, Arena::ResultCode)>;
    static void Connect(int32_t squareType, Callback callback);

    const char* Type() const override { return TypeName; }
    ArenaNet::Servers Kind() const override { return ArenaNet::AtGuild; }
};

}  // namespace game
