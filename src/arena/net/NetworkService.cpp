/*
 * Runs the client's lines to live servers: it connects, asks questions, matches the answers, hands
 * out notices and keeps the clocks in step. Start fills a service with the commands and responses
 * of its kind of server, and must come before Connect. Packets are decoded in handlers that return
 * work, and that work touches the service's state later. Open questions wait in one list until
 * they are answered, the line is lost or it is shut down, and ShowWaiting derives the blocking
 * message from that list. The manager owns the services and updates them every frame.
 */
#include "arena/net/NetworkService.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include <google/protobuf/message_lite.h>

#include "arena/net/Messages.h"
#include "core/ByItself.h"
#include "core/MainThreadWorker.h"
#include "core/TimeUtil.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "text/Localizer.h"
#include "ui/UIBlockerManager.h"

namespace game {

using ArenaNet::CommandBase;
using ArenaNet::ResponseBase;
using engine::SocketArg;
using engine::SocketArgs;
using engine::SocketPacket;

MEMBERS(NetworkServiceManager)

namespace {

/// Nothing can go on before these are answered.
bool IsLogin(ArenaPacketId id) {
    using enum ArenaPacketId;
    return id == NET_LOBBY_LOGIN_REQUEST || id == NET_GUILD_LOGIN_REQUEST || id == NET_ARENA_LOGIN_BY_TOKEN_REQUEST ||
           id == NET_ARENA_LOGIN_BY_GAMEID_REQUEST || id == NET_LOBBY_ENTER_PLAZA_REQUEST || id == NET_GUILD_ENTER_SQUARE_REQUEST;
}

}  // namespace

// ---- what is asked and told ----

void CommandBase::EmitAck(const google::protobuf::MessageLite* message, Answer answer) {
    service->EmitAck(*this, message, std::move(answer));
}
void CommandBase::EmitAck(const google::protobuf::MessageLite* message, Func<void(Arena::ResultCode)> answer) {
    // An empty callback must stay empty. Wrapped in the lambda below it would look like a real
    // one, pass the check in Answered and then be called with nothing inside.
    if (!answer) return EmitAck(message, Answer());
    EmitAck(message, Answer([answer = std::move(answer)](Arena::ResultCode result, const std::string&) { answer(result); }));
}
void CommandBase::Emit(const google::protobuf::MessageLite& message) { service->Emit(*this, message); }

ResponseBase::~ResponseBase() = default;
std::unique_ptr<google::protobuf::MessageLite> ResponseBase::Read(const std::string& data) {
    std::unique_ptr<google::protobuf::MessageLite> message;
    {
        // Spent messages are reused. The lock is held only while one is taken from the pool, not
        // while it is made or parsed, so a GiveBack elsewhere needn't wait for a long parse.
        const std::lock_guard guard(lock);
        if (!idle.empty()) {
            message = std::move(idle.back());
            idle.pop_back();
        }
    }
    if (!message) message = known->MakeMessage();
    if (ArenaNet::Read(data, static_cast<google::protobuf::Message&>(*message))) return message;
    // A message that couldn't be parsed returns to the pool too; the caller sees only null.
    GiveBack(std::move(message));
    return nullptr;
}
void ResponseBase::GiveBack(std::unique_ptr<google::protobuf::MessageLite> message) {
    const std::lock_guard guard(lock);
    idle.push_back(std::move(message));
}

// ---- the line ----

void NetworkPolicy::Read(std::string_view json) {
    const Ptr<const Json> told = Json::Parse(json);
    if (!told) return engine::LogError("the server's policy can't be read");
    const float interval = (*told)["pingInterval"].Float(pingInterval);
    // Zero, negative and non-finite intervals leave the old one in place, while a small one is
    // raised: 0.01 becomes 0.05, at most twenty pings a second.
    if (std::isfinite(interval) && interval > 0) pingInterval = std::max(interval, 0.05f);
    // Unlike the interval, a lag out of range is pulled to the nearest bound: 5000 becomes 2000
    // and -5 becomes 0.
    localLag = std::clamp((*told)["localLag"].Int(localLag), 0, 2000);
}

NetworkService::NetworkService() : _record(std::make_unique<::Arena::Protocol::GameRecord>()) {}
// The derived part is gone by now, so Kind() can't be called. EndLine clears the questions and
// `isConnecting` first, which makes ShowWaiting return before it gets there.
NetworkService::~NetworkService() { EndLine(); }

// Not part of the constructor, because Kind() is virtual and answers only once the derived object
// is complete.
void NetworkService::Start() {
    for (const ArenaNet::KnownBase* known = ArenaNet::KnownBase::first; known; known = known->next) {
        // `servers` is a set of bits, so one packet can belong to several kinds of server.
        if (!(known->servers & Kind())) continue;
        if (auto command = known->MakeCommand()) {
            command->service = this;
            command->packetId = known->packetId;
            _commands.push_back(std::move(command));
        }
        if (auto response = known->MakeResponse()) {
            response->service = this;
            response->known = known;
            _responses.push_back(std::move(response));
        }
    }
}

// Asking for a packet of another kind of server is a programming error and throws. The reference
// holds as long as the service, since the list is filled only in Start.
CommandBase& NetworkService::CommandOf(ArenaPacketId id) {
    for (const auto& command : _commands)
        if (command->packetId == id) return *command;
    throw std::logic_error(std::string(Type()) + " servers aren't asked for " + ArenaExtensions::ConvertToString(id));
}
ResponseBase& NetworkService::ResponseOf(ArenaPacketId id) {
    for (const auto& response : _responses)
        if (response->known->packetId == id) return *response;
    throw std::logic_error(std::string(Type()) + " servers don't tell " + ArenaExtensions::ConvertToString(id));
}

void NetworkService::TakeHandlersOf(NetworkService& former) {
    _diffTime = former._diffTime;  // until the server has told its clock on this line
    // Both services took their entries from the same list of known packets, so equal `known`
    // pointers mean the same packet.
    for (const auto& response : _responses)
        for (const auto& old : former._responses)
            if (old->known == response->known) response->known->TakeHandlers(*response, *old);
}

void NetworkService::Connect(const String& ip, int32_t port, Func<void(bool)> callback) {
    Shutdown();
    // The line gets only a weak pointer to its service, so the two don't keep each other alive.
    // The service must be owned by a shared_ptr, as the manager's Create makes it.
    const std::shared_ptr<LiveLine> opened = line = std::make_shared<LiveLine>(weak_from_this());
    // Set before Open, so that OnOpened or OnFailed finds the callback; set after Shutdown, which
    // drops the one of the former attempt unheard.
    _connectCallback = std::move(callback);
    isConnecting = true;
    opened->Open(ip, port, {[this] { OnOpened(); }, [this] { OnLost(); }, [this] { OnFailed(); }});
    for (const auto& response : _responses) Listen(*response);
    ShowWaiting();
}

void NetworkService::Listen(ResponseBase& response) {
    // Works in two steps: the handler decodes the packet, and the work it returns calls the
    // listeners. An empty work means there is nothing to run. The captured response lives as long
    // as the service.
    line->Hear(ArenaExtensions::ConvertToString(response.known->packetId), [&response](const SocketPacket& packet) -> LiveLine::Work {
        const std::string* data = PacketHelper::GetData(packet);
        if (!data) return {};
        std::unique_ptr<google::protobuf::MessageLite> message = response.Read(*data);
        if (!message) return engine::LogError("the server has told rubbish as " + packet.name), LiveLine::Work();
        return [&response, message = std::move(message)]() mutable {
            const ByItself happens;
            response.known->Take(response, *message);
            response.GiveBack(std::move(message));
        };
    });
}

void NetworkService::EndLine() {
    // Questions and callback are dropped first, so nobody is told. `line` is null before End()
    // runs, and whatever that sets off finds no line here.
    questions.clear();
    _connectCallback = {};
    isConnecting = false;
    if (const auto ended = std::exchange(line, nullptr)) ended->End();
    ShowWaiting();
}
void NetworkService::Shutdown() {
    // Must be read before EndLine clears it. A first Connect, which also comes through here, has
    // no line to end and so removes no fighters.
    const bool wasThere = line != nullptr;
    EndLine();
    if (wasThere && removeFighters) removeFighters(*this);
}
void NetworkService::Disconnect() {
    if (line) line->Disconnect();
}

void NetworkService::OnOpened() {
    isConnecting = false;
    line->Ask("policy", {}, [this](const SocketPacket& packet) -> LiveLine::Work {
        // A policy that isn't text is ignored, and the values in force stay.
        if (packet.Count() == 0 || !packet.Arg(0).IsText()) return {};
        return [this, text = std::string(packet.Arg(0).Text())] { _policy.Read(text); };
    });
    ShowWaiting();
    // The callback is taken out before it is called, so it hears once, and it may call Connect and
    // leave a new callback behind.
    if (const auto callback = std::exchange(_connectCallback, {})) callback(true);
}
void NetworkService::OnFailed() {
    isConnecting = false;
    ShowWaiting();
    if (const auto callback = std::exchange(_connectCallback, {})) callback(false);
}
void NetworkService::OnLost() {
    // Kept to compare with after each round of callbacks, for one of them may connect anew or shut
    // the service down.
    const std::shared_ptr<LiveLine> lost = line;
    // Lowered before the answers run: an answer may call Connect, which raises it again for the
    // new line.
    isConnecting = false;
    // The list is emptied first, so questions asked from within an answer go into a fresh list and
    // aren't failed with the old ones.
    for (const Question& question : std::exchange(questions, {}))
        if (question.answer) Guarded("answer of a live server", [&] { question.answer(Arena::ResultCode::CantConnect, {}); });
    if (line != lost) return;  // somebody has already connected anew
    ShowWaiting();
    if (const auto callback = std::exchange(_connectCallback, {})) callback(false);
    if (removeFighters) removeFighters(*this);
    // The callbacks above may have replaced the line; listeners then don't hear of a loss that is
    // already mended.
    if (line == lost) DisconnectedEvent(*this);
}

// ---- questions ----

void NetworkService::EmitAck(CommandBase& command, const google::protobuf::MessageLite* message, CommandBase::Answer answer) {
    const int32_t id = ++lastQuestion;
    if (!IsConnected()) {
        if (!answer) return;
        // Queued instead of called at once, so the caller never gets its answer before EmitAck has
        // returned. If the service is gone by then, nobody is answered.
        MainThreadWorker::Instance().Queue([kept = weak_from_this(), answer = std::move(answer)] {
            if (const auto service = kept.lock()) answer(Arena::ResultCode::CantConnect, {});  // which may end it
        });
        return;
    }
    const bool blocks = !Silent && command.packetId != ArenaPacketId::NET_ACTOR_EXEC_CMD;
    // Entered before it is sent, so that the answer is sure to find it. The id stands for the
    // question because entries move within the vector and may vanish.
    questions.push_back({id, &command, std::move(answer), TimeUtil::GetCurrentClientTick(), blocks});
    SocketArgs args;
    args.push_back(message ? SocketArg::Bytes(message->SerializeAsString()) : SocketArg::Null());
    line->Ask(ArenaExtensions::ConvertToString(command.packetId), std::move(args),
              [this, id](const SocketPacket& packet) -> LiveLine::Work {
        const std::string* data = PacketHelper::GetData(packet);
        // Code and bytes are copied out here, because `data` points into the packet and the work
        // runs later.
        return [this, id, result = PacketHelper::GetResultCode(&packet), reply = data ? *data : std::string()] {
            Answered(id, result, reply);
        };
    });
    if (blocks) ShowWaiting();
}
void NetworkService::Emit(CommandBase& command, const google::protobuf::MessageLite& message) {
    // Without a line the message is dropped and nobody is told.
    if (line) line->Tell(ArenaExtensions::ConvertToString(command.packetId), {SocketArg::Bytes(message.SerializeAsString())});
}

void NetworkService::Answered(int32_t id, Arena::ResultCode result, const std::string& reply) {
    const auto found = std::find_if(questions.begin(), questions.end(), [id](const Question& question) { return question.id == id; });
    // The question is gone if the line was ended or lost in the meantime; a late answer is then
    // ignored.
    if (found == questions.end()) return;
    // Moved out and erased before the answer runs, since the answer may ask again or end the line,
    // and either changes the vector.
    const Question question = std::move(*found);
    questions.erase(found);
    if (question.blocks) ShowWaiting();
    const std::shared_ptr<LiveLine> asked = line;
    if (question.answer) question.answer(result, reply);
    // Tell runs only after Ok and only if the answer left the line as it was. Holding `asked` also
    // keeps a new line from getting the old one's address and passing for it.
    if (result == Arena::ResultCode::Ok && line == asked) question.command->Tell();
}

/// While somebody waits, nothing can be touched, and the player reads why.
void NetworkService::ShowWaiting() {
    const Question* waiting = nullptr;
    // No break: the blocking question asked last gives the message.
    for (const Question& question : questions)
        if (question.blocks) waiting = &question;
    if (Silent || (!isConnecting && !waiting)) {
        // -1 means that no block is held, so repeated calls neither block twice nor unblock twice.
        if (_blockHandle != -1) UIBlockerManager::Unblock(std::exchange(_blockHandle, -1));
        return;
    }
    const char* connecting = Kind() == ArenaNet::AtLobby   ? "code.networkservice.2"
                             : Kind() == ArenaNet::AtGuild ? "code.networkservice.4"
                                                           : "code.networkservice.1";
    const String message =
        waiting ? Localizer::LTFormat("code.networkservice.3", int32_t(waiting->command->packetId)) : Localizer::LT(connecting);
    if (_blockHandle == -1) _blockHandle = UIBlockerManager::BlockWithProgress(message);
    else UIBlockerManager::SetMessage(message);
}

// ---- clocks ----

void NetworkService::Update(int64_t now) {
    bool gaveUp = false;
    for (Question& question : questions) {
        // With a patience of 30000, a question asked at 1000 still waits at 31000 and is given up
        // at 31001.
        if (now - question.since <= patience) continue;
        // Returns at once, because losing the line empties the list that this loop walks.
        if (IsLogin(question.command->packetId)) return Disconnect();  // whoever waits to be let in hears that nobody is there
        // The question stays in the list and its late answer is still heard; it only stops
        // blocking. The exchange yields true just the first time, so the display isn't refreshed
        // every frame.
        gaveUp |= std::exchange(question.blocks, false);
    }
    if (gaveUp) ShowWaiting();
    if (isConnecting || !IsConnected()) return;
    if (IsSolo()) return SyncTick(now, Now(), 0);
    line->Ping(now, _policy.pingInterval, [this](const LiveLine::Pong& pong) {
        // Assumes that the way there and back take equally long. Sent at 1000 and received at 1100
        // with a server tick of 5000, the difference is 1100 - 5000 - 50 = -3950, so server tick
        // 5000 falls on client tick 1050, halfway. A tick of 0 tells no clock.
        if (pong.serverTick > 0) SyncTick(pong.received, pong.serverTick, (pong.received - pong.sent) / 2);
    });
}

// ---- all lines of this client ----

void NetworkServiceManager::Add(std::shared_ptr<NetworkService> service) {
    service->Start();
    _services.push_back(std::move(service));
}
NetworkService* NetworkServiceManager::FindByType(std::string_view type) {
    if (!HasInstance()) return nullptr;
    for (const auto& service : Instance()._services)
        if (service->Type() == type) return service.get();
    return nullptr;
}
// True as soon as a service is registered, even if its line isn't open.
bool NetworkServiceManager::HasConnection() { return HasInstance() && !Instance()._services.empty(); }
void NetworkServiceManager::Shutdown(NetworkService& service) {
    // The list may hold the last owner, so this pointer keeps the service alive through its own
    // Shutdown. It is erased first, and callbacks that run meanwhile no longer find it.
    const std::shared_ptr<NetworkService> kept = service.shared_from_this();
    std::erase(Instance()._services, kept);
    kept->Shutdown();
}
void NetworkServiceManager::ShutdownAll() {
    if (!HasInstance()) return;
    while (!Instance()._services.empty()) Shutdown(*Instance()._services.front());
}
void NetworkServiceManager::OnUpdate() {
    const int64_t now = TimeUtil::GetCurrentClientTick();
    // Goes by index and rereads the size, because an update may add or remove services, which
    // would break iterators. If one is removed, its successor may be skipped until the next frame.
    for (size_t i = 0; i < _services.size(); ++i) std::shared_ptr(_services[i])->Update(now);  // it may be shut down meanwhile
}

}  // namespace game
