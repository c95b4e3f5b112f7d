/*
 * Sends requests to the servers one at a time and hands the answers to those who asked. Connect
 * queues a key exchange; its answer brings the cipher and the session and queues the validation,
 * whose success ends the connecting. PushRequest fills the queue, and the ProcessRequests routine
 * takes its front, sends it until there is an answer, has it read and delivers it. _run numbers
 * the runs of that routine: stopping raises it, and code that comes back from a wait or a callback
 * compares it to learn whether its run is over. The block on the player's input follows the queue.
 */
#include "server/GameClient.h"

#include <future>
#include <utility>

#include "account/economy/AccountChanges.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/Almanac.h"
#include "data/BalanceManager.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/object/Members.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "server/Envelope.h"
#include "server/PlayerVoice.h"
#include "server/ServerSettings.h"
#include "server/requests/AccountRequests.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(GameClient)

namespace {

constexpr float Pace = 5;                // seconds between two sendings of one request
constexpr int MaxExchanges = 3;          // after the first
constexpr size_t LongAnswer = 64 << 10;  // bytes; reading so many takes a millisecond
// The richest accounts answer a sign-in with 5 MB, all rows together are 1 MB.
constexpr int64_t LongestAnswer = 24 << 20, LongestArchive = 64 << 20;

String Text(const char* key) { return Localizer::LT(key); }

// When the player won't repeat one of these, the connecting fails and _onConnectionFail is called;
// for other requests there is a last notice instead.
bool MakesConnection(const GameRequestDesc& request) { return request.path == "ExchangeKey" || request.path == "ValidateKey"; }

}  // namespace

String GameClient::VersionString() { return std::to_string(Version); }

void GameClient::OnCreate() {
    // One that was set before the creation is kept.
    if (!createHttp)
        createHttp = [this](const String& url, std::string body, float connectTimeout, float timeout, int64_t maxLength) {
            return std::make_shared<GameClientHttp>(HttpModuleType, url, std::move(body), connectTimeout, timeout, maxLength);
        };
}

void GameClient::OnDestroy() { ReleaseUIBlock(); }

// ---- connecting ----

GameClient& GameClient::Init(const String& entryHost, int32_t entryPort) {
    // Init drops the callbacks, so they have to be set after it and before Connect. It and the
    // setters return the client so that the calls can be chained.
    _entryServerHost = entryHost;
    _entryServerPort = entryPort;
    _onConnectionSuccess = _onConnectionFail = _onDisconnected = nullptr;
    ResetConnection();
    GameRequestMaker::ResetReqId();
    return *this;
}
GameClient& GameClient::SetOnConnectionSuccess(Func<void()> action) {
    _onConnectionSuccess = std::move(action);
    return *this;
}
GameClient& GameClient::SetOnConnectionFail(Func<void()> action) {
    _onConnectionFail = std::move(action);
    return *this;
}
GameClient& GameClient::SetOnDisconnected(Func<void()> action) {
    _onDisconnected = std::move(action);
    return *this;
}
void GameClient::SetGameServerHost(const String& host, int32_t port) {
    _gameServerHost = host;
    _gameServerPort = port;
}

// The count starts at 0 here and not in RequestExchangeKey, which OnValidateKey calls again for
// each repetition; otherwise those would never reach MaxExchanges.
void GameClient::Connect() {
    _exchangeKeyRetryNum = 0;
    RequestExchangeKey();
}

void GameClient::RequestExchangeKey() {
    ExchangeKeyRequestData data;
    // Each exchange has a fresh key pair. The private half waits in the member until OnExchangeKey
    // needs it.
    SharedKeyMaker::GenerateClientKey(_clientPrivateKey, data.clientPublicKey);
    using enum GameRequestOption;
    const auto request = GameRequestMaker::Make<ExchangeKeyResponseData>(
        "ExchangeKey", std::move(data), RouteToEntryServer | NoSecurity | IncludeSysInfo | IncludeAppInfo,
        [this](GameResponseType type, const Ptr<ExchangeKeyResponseData>& response) { return OnExchangeKey(type, response.get()); });
    request->autoRetryTimeout = 30;
    request->connectTimeout = request->timeout = 60;
    PushRequest(request);
    // In a repeated exchange this runs inside the old routine's Deliver. The new run number makes
    // that routine end after the callback, and the new one takes the request from the queue.
    StartRequestProcessor();
}

bool GameClient::OnExchangeKey(GameResponseType type, const ExchangeKeyResponseData* response) {
    if (type != GameResponseType::OK || !response || response->serverPublicKey.empty()) {
        FailConnection();
        return true;
    }
    // Cipher and session are set before the validation is queued: its body is enciphered with the
    // one and its URL carries the other.
    _crypto = std::make_shared<const Crypto>(SharedKeyMaker::GetSharedKey(_clientPrivateKey, response->serverPublicKey));
    _sessionSid = response->sessionSid;
    _sessionId = response->sessionId;
    RequestValidateKey();
    // Minutes west of UTC become milliseconds east of it: UTC+9 arrives as -540 and is set as
    // 32400000.
    TimeUtil::SetServerTimeZoneOffset(-response->timeZoneOffset * 60000);
    return true;
}

void GameClient::RequestValidateKey() {
    const auto request = GameRequestMaker::Make<ValidateKeyResponseData>(
        "ValidateKey", ValidateKeyRequestData{ServerSettings::Instance().validationCode}, GameRequestOption::RouteToEntryServer,
        [this](GameResponseType type, const Ptr<ValidateKeyResponseData>&) { return OnValidateKey(type); });
    request->autoRetryTimeout = 30;
    request->connectTimeout = request->timeout = 60;
    PushRequest(request);
}

// NotAuthorized starts over with new keys, at most three times, so one Connect makes up to four
// exchanges. Other failures end the connecting at once. The result is true in each case, which
// keeps DefaultErrorCallback out of it.
bool GameClient::OnValidateKey(GameResponseType type) {
    if (type == GameResponseType::OK) {
        if (_onConnectionSuccess) _onConnectionSuccess();
    } else if (_lastErrMsg == "NotAuthorized" && _exchangeKeyRetryNum < MaxExchanges) {
        ++_exchangeKeyRetryNum;
        RequestExchangeKey();
    } else {
        FailConnection();
    }
    return true;
}

void GameClient::FailConnection() {
    // Copied because the callback may call Init, which clears the member. It runs last, after the
    // reset, so it can start a new connection without having it wiped.
    const Func<void()> failed = _onConnectionFail;
    ResetConnection();
    if (failed) failed();
}

// Forgets the session and drops the waiting requests without calling their callbacks. The queue
// and the request in progress go first, so that InvalidateUIBlock finds nothing that blocks and
// lifts the block. Hosts and connection callbacks stay.
void GameClient::ResetConnection() {
    _crypto = nullptr;
    _clientPrivateKey = _sessionId = nullptr;
    _sessionSid = 0;
    _pendingRequests.clear();
    _reqInProgress = nullptr;
    _doNotDisturbMode = _preparingDisconnect = false;
    InvalidateUIBlock();
    StopRequestProcessor();
}

// The first half of leaving: nothing more is sent, and PushRequest turns new requests away, but
// the session's data stay until Disconnect resets them. In between the player can be told why.
void GameClient::PrepareDisconnect() {
    _preparingDisconnect = true;
    StopRequestProcessor();
    DisconnectPrepared();
    ReleaseUIBlock();
}

void GameClient::Disconnect() {
    if (!IsConnected()) return;
    const Func<void()> disconnected = _onDisconnected;
    ResetConnection();
    if (disconnected) disconnected();
}

// ---- the queue ----

void GameClient::PushRequest(Ptr<GameRequestDesc> request) {
    // A request turned away here is dropped silently: its callback won't be called.
    if (_preparingDisconnect || (!IsConnected() && request->path != "ExchangeKey")) return;
    // What is asked while the count is above zero doesn't block the player, whatever options it
    // came with.
    if (*Glance::count > 0) request->option = request->option | GameRequestOption::NonBlock;
    _pendingRequests.push_back(std::move(request));
    InvalidateUIBlock();
}

int64_t GameClient::LastTimestamp() const { return IsConnected() ? _lastTimestamp : Now(); }

void GameClient::SetDoNotDisturbMode(bool on) {
    if (!IsConnected()) return;
    _doNotDisturbMode = on;
    InvalidateUIBlock();
}

void GameClient::InvalidateUIBlock() {
    // One request without NonBlock, in progress or waiting, is enough to block, unless the
    // do-not-disturb mode is on. Call this after each change to the queue, the request in progress
    // or the mode. _uiBlocked pairs each Block with one Release, so repeated calls do no harm.
    bool blocks = _reqInProgress && !_reqInProgress->HasOption(GameRequestOption::NonBlock);
    if (!blocks)
        for (const auto& request : _pendingRequests) blocks |= !request->HasOption(GameRequestOption::NonBlock);
    if (_doNotDisturbMode || !blocks) return ReleaseUIBlock();
    if (_uiBlocked) return;
    _blockHandle = PlayerVoice::Current().Block(Empty);
    _uiBlocked = true;
}

void GameClient::ReleaseUIBlock() {
    if (!_uiBlocked) return;
    _uiBlocked = false;
    PlayerVoice::Current().Release(_blockHandle);
}

void GameClient::StartRequestProcessor() {
    // Stopping first raises _run, so the number given to the new routine is its own and an older
    // routine no longer matches.
    StopRequestProcessor();
    _requestProcessor = GetWorld().Start(*this, ProcessRequests(_run));
}
void GameClient::StopRequestProcessor() {
    // Raised as well as stopped, because the call may come from a callback inside the routine
    // itself, which then sees after Deliver that it has to end.
    ++_run;
    _requestProcessor.Stop();
}

Routine GameClient::ProcessRequests(int32_t run) {
    for (;;) {
        if (_pendingRequests.empty()) {
            // A delivered request stays in progress until the queue is found empty, so a blocking
            // request queued by its callback takes over without the block being lifted in between.
            if (_reqInProgress) {
                _reqInProgress = nullptr;
                InvalidateUIBlock();
            }
            co_await NextFrame();
            continue;
        }
        const Ptr<GameRequestDesc> request = _pendingRequests.front();
        _pendingRequests.erase(_pendingRequests.begin());
        _reqInProgress = request;
        InvalidateUIBlock();

        const auto exchange = std::make_shared<Exchange>();
        co_await SendUntilAnswered(request, exchange);
        // Whoever gave up, AskRetry or FailFatally, has already dealt with the connection, so the
        // routine just ends.
        if (exchange->end == Exchange::End::GivenUp) co_return;
        if (exchange->end == Exchange::End::Dropped) continue;
        if (exchange->answer.retry) {
            const auto goOn = std::make_shared<bool>(false);
            co_await AskRetry(request, goOn);
            if (!*goOn) co_return;
            // Back to the front, so that later requests don't overtake it. SendUntilAnswered then
            // builds a new body with a new reqTime but the same reqId, and the raised count marks
            // the answer as one to a repeated request.
            _pendingRequests.insert(_pendingRequests.begin(), request);
            ++request->retriedCnt;
            continue;
        }
        Deliver(request, exchange->answer);
        // The callback may have stopped the processing or started a new routine; the queue is then
        // no longer this one's to read.
        if (run != _run) co_return;
    }
}

/// What fails on the way goes out again: by itself as often as the request allows, then when the player wants it.
Routine GameClient::SendUntilAnswered(Ptr<GameRequestDesc> request, std::shared_ptr<Exchange> exchange) {
    const bool wantsBytes = request->HasOption(GameRequestOption::UseBytesResponse);
    const String url = BuildUrl(*request);
    // Built once, so each repetition inside the loop sends the same text, with the same reqId and
    // reqTime.
    const std::string body = BuildBody(*request);
    for (;; ++request->retriedCnt) {
        // With an autoRetryCnt of 2, sendings 0, 1 and 2 wait for autoRetryTimeout and are
        // repeated unasked when they fail. Sending 3 has the request's own timeouts, and once it
        // fails too the player is asked. With 0, the first failure already leads to the question.
        const bool retriesItself = request->autoRetryCnt >= 1 && request->retriedCnt <= request->autoRetryCnt;
        if (request->retriedCnt > 0) {
            PlayerVoice::Current().SetMessage(Format(Text("code.gameclient.3"), Text("Error_NetworkDelayed"), request->retriedCnt));
            PlayerVoice::AnswerIsLate(true);
        }
        // A download of bytes keeps its full timeout even while it repeats by itself; just the
        // connecting is cut to autoRetryTimeout.
        const std::shared_ptr<IGameClientHttpResult> transfer = createHttp(
            url, body, retriesItself ? request->autoRetryTimeout : request->connectTimeout,
            retriesItself && !wantsBytes ? request->autoRetryTimeout : request->timeout, wantsBytes ? LongestArchive : LongestAnswer);
        // Ends the transfer however this routine ends.
        const std::shared_ptr<void> disposing(nullptr, [transfer](void*) { transfer->Dispose(); });

        double waited = 0;
        // No progress has this value, so the first one shown gets its text made.
        _progress = -1;
        while (!transfer->IsDone()) {
            ShowProgress(*request, *transfer, waited);
            co_await NextFrame();
            waited += GetWorld().Clock().unscaledDelta;
        }
        // Of a skippable request just the sending counts: whether the transfer worked or failed,
        // nothing is read, repeated or delivered, and the callback isn't called.
        if (request->HasOption(GameRequestOption::Skippable)) {
            exchange->end = Exchange::End::Dropped;
            co_return;
        }

        const int32_t status = transfer->StatusCode();
        // A status from 400 to 599 is the server's own refusal, even if the transfer reports no
        // error.
        const bool refused = status >= 400 && status < 600;
        if (!refused && transfer->Error().empty()) {
            co_await TakeAnswer(request, transfer, exchange);
            co_return;
        }
        LogWarning(Format("{0}: {1}", request->path, transfer->Error()));
        // A sending that fails after 2 seconds waits 3 more, which keeps repetitions at least 5
        // seconds apart; one that took longer is followed up at once.
        if (waited < Pace) co_await UnscaledSeconds(float(Pace - waited));
        if (request->autoRetryCnt > 0 && request->retriedCnt <= request->autoRetryCnt) continue;
        if (refused) {  // asked with a new body, behind nobody
            exchange->answer.type = GameResponseType(status);
            exchange->answer.retry = true;
            exchange->end = Exchange::End::Answered;
            co_return;
        }
        const auto goOn = std::make_shared<bool>(false);
        co_await AskRetry(request, goOn);
        if (!*goOn) co_return;
    }
}

/// What can't be read won't get better by asking again.
Routine GameClient::TakeAnswer(Ptr<GameRequestDesc> request, std::shared_ptr<IGameClientHttpResult> transfer,
                               std::shared_ptr<Exchange> exchange) {
    // A long answer is read on another thread while the frames go on. For a short one wait_for
    // reports deferred, not timeout, so the loop ends at once and get() reads it right here. The
    // lambda shares ownership of request, transfer and cipher, so a reset in the meantime can't
    // take them away.
    auto reading = std::async(transfer->Body().size() > LongAnswer ? std::launch::async : std::launch::deferred,
                              [request, transfer, crypto = _crypto] { return Read(*request, transfer->Body(), crypto.get()); });
    while (reading.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) co_await NextFrame();
    try {
        // get() rethrows here what Read threw on either thread. Answered is set after it, so a
        // failed reading is not delivered.
        exchange->answer = reading.get();
        exchange->end = Exchange::End::Answered;
    } catch (const std::exception& error) {
        LogError(Format("the answer to {0}: {1}", request->path, error.what()));
        FailFatally();
    }
}

void GameClient::ShowProgress(const GameRequestDesc& request, const IGameClientHttpResult& transfer, double waited) {
    // Lies outside the 0 to 100 of a percentage, so one number can stand for either message.
    constexpr int32_t Delayed = 1000;
    const int64_t length = transfer.DownloadLength();
    const bool bytes = request.HasOption(GameRequestOption::UseBytesResponse);
    int32_t progress;
    // 3 MB of 12 give 25. Without a known length, or for other requests, there is just the notice
    // of delay after 10 seconds, and that on the first sending alone: repetitions already have
    // their message from SendUntilAnswered.
    if (length > 0 && (bytes || request.path == "LoginTeam")) progress = int32_t(transfer.Downloaded() * 100 / length);
    else if (request.retriedCnt == 0 && waited >= 10) progress = Delayed;
    else return;
    // The text is looked up and formatted when the number changes, not in each frame.
    if (std::exchange(_progress, progress) != progress)
        _progressMessage =
            progress == Delayed ? Text("Error_NetworkDelayed") : Format(Text(bytes ? "code.gameclient.2" : "code.gameclient.4"), progress);
    PlayerVoice::Current().SetMessage(_progressMessage);  // each frame: others write there too
}

// May run on another thread, so it works on its arguments alone and touches no member of the
// client. An error the server names comes back in the Answer; data that can't be deciphered, or
// that has no parser, throws and ends the session through TakeAnswer.
GameClient::Answer GameClient::Read(const GameRequestDesc& request, const std::string& body, const Crypto* crypto) {
    Answer answer;
    if (request.HasOption(GameRequestOption::UseBytesResponse)) {
        // Bytes come without an envelope, so there is no error text to look for and nothing to
        // decipher.
        answer.response = std::make_shared<RawBytes>(body);
        return answer;
    }
    // Who is told that it worked always has an answer to read, be it an empty one.
    const auto nothing = [&request] { return request.parser ? request.parser("{}") : nullptr; };
    if (body.empty()) {
        answer.response = nothing();
        return answer;
    }
    const Ptr<HttpResponseData> envelope = FromJson<HttpResponseData>(body);
    if (!envelope) {
        // No envelope at all: ProcessRequests asks the player and sends the request again, and the
        // callback hears nothing of it yet.
        answer.retry = true;
        return answer;
    }
    if (!envelope->errMsg.empty()) {
        answer.errMsg = envelope->errMsg;
        answer.type = ToResponseType(answer.errMsg);
        // These two lead to another sending instead of the callback. Other errors are delivered.
        answer.retry = answer.type == GameResponseType::RequestLock || answer.type == GameResponseType::InvalidBody;
        return answer;
    }
    if (envelope->data.empty()) {
        answer.response = nothing();
    } else {
        if (!request.parser) throw ResponseError("data where none is expected");
        // The same two conditions under which BuildBody leaves the data plain.
        const bool plain = request.HasOption(GameRequestOption::NoSecurity) || !crypto;
        answer.response = request.parser(plain ? envelope->data : crypto->AESDecrypt(envelope->data));
    }
    answer.timestamp = envelope->timestamp;
    return answer;
}

namespace {

void SetClock(int64_t time) {
    TimeUtil::SyncTick(time);
    Almanac::Turn(Now());
}

/// What was done long before its answer came through is reckoned by the time at which it was done. After that the clock goes on from where
/// it was: the first answer to a request that was repeated would set it back by as long as the line was gone.
class TimeOfAnswer {
public:
    // The old time is taken before SetClock changes it. An answer to a first sending sets the
    // clock for good, even backwards; so does a repeated one whose time isn't behind the clock.
    TimeOfAnswer(int64_t time, bool isRepeated) : was(Now()), tick(TimeUtil::GetCurrentClientTick()), isLate(isRepeated && time < was) {
        SetClock(time);
    }
    ~TimeOfAnswer() {
        // Say a repeated request is answered at 12:10:00 with the time 12:00:01. The callback runs
        // at 12:00:01, and if it takes 2 seconds the clock then goes on from 12:10:02.
        if (isLate) SetClock(was + TimeUtil::GetCurrentClientTick() - tick);
    }
    TimeOfAnswer(const TimeOfAnswer&) = delete;

private:
    // Must stay declared before isLate: members are initialised in this order, and isLate is
    // reckoned from was.
    const int64_t was, tick;
    const bool isLate;
};

}  // namespace

void GameClient::Deliver(const Ptr<GameRequestDesc>& request, const Answer& answer) {
    // Lives to the end of Deliver, so the callback, the error handling and the note to
    // AccountChanges all run at the time of the answer.
    const TimeOfAnswer decided(answer.timestamp, request->retriedCnt > 0);
    if (request->retriedCnt > 0) PlayerVoice::AnswerIsLate(false);
    // Set before the callback, because OnValidateKey reads the error text from here.
    _lastErrMsg = answer.errMsg;
    _lastTimestamp = answer.timestamp;
    bool handled = true;
    // A callback returns whether it has dealt with the answer; having none counts as dealt with.
    // It must return true for OK too, since DefaultErrorCallback would end the session over it. A
    // callback that fails is fatal.
    if (!Guarded(request->path.c_str(), [&] { handled = !request->callback || request->callback(answer.type, answer.response); }))
        return FailFatally();
    if (!handled) DefaultErrorCallback(answer.type, answer.errMsg);
    // Whoever asked has done to the account what the server did: badges and open pages follow.
    if (answer.type == GameResponseType::OK && Session::Instance().IsOnlineMode) AccountChanges::Note(Team(), AccountPart::Records);
}

// ---- questions and errors ----

Routine GameClient::AskRetry(Ptr<GameRequestDesc> request, std::shared_ptr<bool> goOn) {
    // Nobody is asked in this mode: the request goes out again after each pause until it succeeds
    // or the processing is stopped.
    if (_doNotDisturbMode) {
        co_await UnscaledSeconds(Pace);
        *goOn = true;
        co_return;
    }
    // The player may take long to reply. If the connection was reset or restarted by then, the
    // reply no longer counts, and goOn stays false so that the caller ends as well.
    const int32_t run = _run;
    RetryAsked(true);
    const bool blocked = _uiBlocked;
    // Lifted so that the player can reach the question, and put back after the reply if it was
    // there before.
    ReleaseUIBlock();

    const auto wantsTo = std::make_shared<bool>(false);
    co_await PlayerVoice::Current().AskRetry(wantsTo);
    if (run != _run) co_return;
    if (blocked) InvalidateUIBlock();
    if (*wantsTo) {
        RetryAsked(false);
        *goOn = true;
    } else if (MakesConnection(*request)) {
        FailConnection();
    } else {
        PrepareDisconnect();
        ShowLastNotice(Text("Error_Disconnect"));
    }
}

/// Nothing goes on after this.
void GameClient::FailFatally() {
    // Without a connection there is none to take leave of, so the attempt to connect fails
    // instead.
    if (!IsConnected()) return FailConnection();
    PrepareDisconnect();
    ShowLastNotice(Text("Error_Network"));
}

void GameClient::ShowLastNotice(const String& message) {
    PlayerVoice::Current().Tell(message, [] {
        // The client may be gone by the time this runs, so it is looked up anew and not captured.
        if (HasInstance()) Instance().Disconnect();
    });
}

// A known name may stand anywhere in the error text, and the first in the enum's order wins. OK is
// passed over, since it would also be found inside a word like TOKEN and turn an error into a
// success. A text without a known name is a SpecifiedError.
GameResponseType GameClient::ToResponseType(std::string_view error) {
    for (const EnumType::Name& known : EnumTypeOf<GameResponseType>()->names)
        if (known.value != int32_t(GameResponseType::OK) && error.find(known.name) != error.npos) return GameResponseType(known.value);
    return GameResponseType::SpecifiedError;
}

String GameClient::BuildResponseErrorMessage(GameResponseType type, const String& error) {
    if (type == GameResponseType::SpecifiedError) {
        // The error CashShopBlocked, for example, looks for the text Error_CashShopBlocked.
        const String own = Format("Error_{0}", error);
        if (Localizer::Contains(own)) return Localizer::LT(own);
        LogWarning("there is no text " + own);
        return Localizer::LT("Error_Refused");
    }
    const String key = Format("ResponseType_{0}", type);
    return Localizer::LT(Localizer::Contains(key) ? key : String("Error_Network"));
}

// A SpecifiedError is a refusal after which the game goes on, unless HandleSpecifiedError knows
// better. Each other type ends the session.
void GameClient::DefaultErrorCallback(GameResponseType type, const String& error) {
    const String message = BuildResponseErrorMessage(type, error);
    if (type != GameResponseType::SpecifiedError) HandleError_Disconnect(message);
    else if (!HandleSpecifiedError(error, message)) {
        PlayerVoice::Current().Alert(message);
        PlayerVoice::Refused(error);
    }
}

bool GameClient::HandleSpecifiedError(const String& error, const String& localizedMsg) {
    // Compared as a whole, unlike in ToResponseType: a longer text that merely contains one of
    // these doesn't end the session.
    for (const char* ending : {"InvalidVersion", "InvalidBalanceVersion", "UnderMaintenance", "InvalidatedSession"})
        if (error == ending) {
            HandleError_Disconnect(localizedMsg);
            return true;
        }
    if (!(error == "CashShopBlocked")) return false;
    HandleError_Block(localizedMsg, int32_t(GameRequest::BlockType::CashShopBlock), false);
    return true;
}

void GameClient::HandleError_Disconnect(const String& localizedMsg) {
    Instance().PrepareDisconnect();
    Instance().ShowLastNotice(localizedMsg);
}

void GameClient::HandleError_Block(const String& localizedMsg, int32_t blockType, bool disconnect) {
    // The player is told once this second answer is there, with the server's reason if it gives
    // one and localizedMsg otherwise. The callback returns true even for an error, so a failed
    // question brings up no message of its own.
    GameRequest::GetBlockInfo::Request(
        {blockType}, [localizedMsg, disconnect](GameResponseType type, const Ptr<GameRequest::GetBlockInfo::ResponseData>& response) {
        const bool told = type == GameResponseType::OK && response && !response->blockReason.empty();
        const String message = told ? response->blockReason : localizedMsg;
        if (disconnect) HandleError_Disconnect(message);
        else PlayerVoice::Current().Tell(message);
        return true;
    });
}

// ---- the wire ----

String GameClient::Encrypt(const String& text) const { return _crypto ? _crypto->AESEncrypt(text) : text; }
String GameClient::Decrypt(const String& text) const { return _crypto ? _crypto->AESDecrypt(text) : text; }

String GameClient::BuildUrl(const GameRequestDesc& request) const {
    const bool entry = request.HasOption(GameRequestOption::RouteToEntryServer);
    String url = Format("{0}://{1}:{2}/{3}", ServerSettings::Instance().scheme, entry ? _entryServerHost : _gameServerHost,
                        entry ? _entryServerPort : _gameServerPort, request.path);
    if (!_sessionId.empty() && !request.HasOption(GameRequestOption::NoSecurity))
        url = Format("{0}/{1}/{2}", url, _sessionSid, EscapeForUrl(_sessionId));
    return url;
}

std::string GameClient::BuildBody(const GameRequestDesc& request) const {
    GameRequestHeader header;
    header.clientVer = Version;
    header.balanceVer = BalanceManager::Version();
    header.channel = ServerSettings::Instance().channel;
    header.useBytesResponse = request.HasOption(GameRequestOption::UseBytesResponse);

    JsonWriter dataSet;
    // The data set becomes a JSON text of its own and travels as one string inside the body's
    // JSON. The header is within it and so is enciphered along with the data, while reqId, reqTime
    // and the app and device records stay outside.
    dataSet.BeginObject().Name("header");
    WriteJson(dataSet, GameRequestHeader::Type, &header);
    dataSet.Name("data");
    WriteJson(dataSet, *request.dataType, request.data.get());
    dataSet.EndObject();

    HttpRequestBody body;
    body.reqId = request.reqId;
    body.reqTime = TimeUtil::GetCurrentClientTick();
    const bool plain = request.HasOption(GameRequestOption::NoSecurity) || !_crypto;
    body.encodedDataSet = plain ? String(dataSet.Take()) : _crypto->AESEncrypt(dataSet.Result());
    if (request.HasOption(GameRequestOption::IncludeAppInfo)) body.appInfo = GameRequestAppInfo::Info();
    if (request.HasOption(GameRequestOption::IncludeSysInfo)) body.sysInfo = GameRequestSysInfo::Info();
    return ToJson(body);
}

}  // namespace game
