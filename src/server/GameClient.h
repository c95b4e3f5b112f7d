#pragma once

#include <memory>

#include "core/Singleton.h"
#include "engine/base/List.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "server/GameClientHttp.h"
#include "server/GameRequestDesc.h"

namespace game {

class Crypto;

/// The one way to the game's servers: agrees on a session's key, then sends queued requests one at a time, in their order.
///
/// Whatever goes wrong on the way is tried again, at first silently, then when the player says so. What can't go on ends the session
/// with a notice; an error of the game is the business of whoever asked, who may leave it to a short alert.
class GameClient : public Component, public Singleton<GameClient> {
    COMPONENT(GameClient, Component)
public:
    static constexpr const char* ObjectName = "~GameClient";
    /// Of the protocol.
    static constexpr int32_t Version = 178;
    static String VersionString();
    /// Of the downloaded content, for whoever shows versions.
    static inline PerWorld<String> CdnPatchNumber;

    // ---- connecting ----
    GameClient& Init(const String& entryHost, int32_t entryPort);
    GameClient& SetOnConnectionSuccess(Func<void()> action);
    GameClient& SetOnConnectionFail(Func<void()> action);
    GameClient& SetOnDisconnected(Func<void()> action);
    void SetGameServerHost(const String& host, int32_t port);
    void Connect();
    /// Ends the session and tells who asked to hear of it.
    void Disconnect();
    bool IsConnected() const { return _crypto != nullptr; }

    // ---- requests ----
    /// Dropped unheard while not connected, and once the session is ending.
    void PushRequest(Ptr<GameRequestDesc> request);
    /// A page looks by itself whether something has happened: what is asked while this lives never takes the screen out of the player's
    /// hands, however long a bad line keeps the answer.
    class Glance {
    public:
        Glance() { ++*count; }
        ~Glance() { --*count; }
        Glance(const Glance&) = delete;

    private:
        friend GameClient;
        static inline PerWorld<int32_t> count;
    };
    bool HasAnyRequest() const { return IsConnected() && (!_pendingRequests.empty() || _reqInProgress); }
    /// Of the answer that a callback was last given: the error's key, and the server's time.
    const String& LastErrMsg() const { return _lastErrMsg; }
    int64_t LastTimestamp() const;
    /// No block of the screen and no questions: what fails is tried again every five seconds.
    void SetDoNotDisturbMode(bool on);

    GameClientHttpModuleType HttpModuleType = GameClientHttpModuleType::WebRequest;

    // ---- for the chat and other servers that share the session ----
    int32_t GetSessionSid() const { return _sessionSid; }
    const String& GetSessionId() const { return _sessionId; }
    String Encrypt(const String& text) const;
    String Decrypt(const String& text) const;

    // ---- errors ----
    /// What an error's key stands for. An error never counts as OK, whatever its key contains.
    static GameResponseType ToResponseType(std::string_view error);
    static String BuildResponseErrorMessage(GameResponseType type, const String& error);
    /// What a callback that answers false gets.
    static void DefaultErrorCallback(GameResponseType type, const String& error);
    static bool HandleSpecifiedError(const String& error, const String& localizedMsg);
    /// Asks the server why and for how long; then shows that, or `localizedMsg`.
    static void HandleError_Block(const String& localizedMsg, int32_t blockType, bool disconnect);
    static void HandleError_Disconnect(const String& localizedMsg);

    // ---- the wire ----
    String BuildUrl(const GameRequestDesc& request) const;
    std::string BuildBody(const GameRequestDesc& request) const;
    struct Answer {
        GameResponseType type = GameResponseType::OK;
        String errMsg;
        Ptr<void> response;
        int64_t timestamp = 0;
        bool retry = false;
    };
    /// What the body of an answer says. Throws when it says that it succeeded and can't be read. Uses nothing but what it is given: the
    /// client reads long answers on another thread.
    static Answer Read(const GameRequestDesc& request, const std::string& body, const Crypto* crypto);

    /// Tests put something else in the network's place.
    Func<std::shared_ptr<IGameClientHttpResult>(const String& url, std::string body, float connectTimeout, float timeout,
                                                int64_t maxLength)>
        createHttp;

    /// A question covers the screen (true), or is answered. Tutorials wait meanwhile.
    Event<bool> RetryAsked;
    Event<> DisconnectPrepared;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    /// One request on its way and back.
    struct Exchange {
        enum class End { GivenUp, Dropped, Answered } end = End::GivenUp;
        Answer answer = {};
    };
    Routine ProcessRequests(int32_t run);
    Routine SendUntilAnswered(Ptr<GameRequestDesc> request, std::shared_ptr<Exchange> exchange);
    Routine TakeAnswer(Ptr<GameRequestDesc> request, std::shared_ptr<IGameClientHttpResult> transfer, std::shared_ptr<Exchange> exchange);
    Routine AskRetry(Ptr<GameRequestDesc> request, std::shared_ptr<bool> goOn);
    void ShowProgress(const GameRequestDesc& request, const IGameClientHttpResult& transfer, double waited);
    void Deliver(const Ptr<GameRequestDesc>& request, const Answer& answer);

    void RequestExchangeKey();
    bool OnExchangeKey(GameResponseType type, const struct ExchangeKeyResponseData* response);
    void RequestValidateKey();
    bool OnValidateKey(GameResponseType type);

    void ResetConnection();
    void PrepareDisconnect();
    void FailConnection();
    void FailFatally();
    void ShowLastNotice(const String& message);
    void StartRequestProcessor();
    void StopRequestProcessor();
    void InvalidateUIBlock();
    void ReleaseUIBlock();

    String _entryServerHost, _gameServerHost;
    int32_t _entryServerPort = 0, _gameServerPort = 0;
    Func<void()> _onConnectionSuccess, _onConnectionFail, _onDisconnected;
    std::shared_ptr<const Crypto> _crypto;
    String _clientPrivateKey;
    int32_t _sessionSid = 0;
    String _sessionId;

    List<Ptr<GameRequestDesc>> _pendingRequests;
    Ptr<GameRequestDesc> _reqInProgress;
    RoutineHandle _requestProcessor;
    int32_t _run = 0;  // a callback may end or restart the processor that called it

    bool _uiBlocked = false;
    int32_t _blockHandle = 0;
    int32_t _progress = -1;  // what the message below tells; -1: nothing yet
    String _progressMessage;
    String _lastErrMsg;
    int64_t _lastTimestamp = 0;
    bool _doNotDisturbMode = false, _preparingDisconnect = false;
    int32_t _exchangeKeyRetryNum = 0;
};

}  // namespace game
