#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "account/modes/ResultCode.h"
#include "arena/net/ArenaPacketId.h"
#include "engine/base/Func.h"
#include "engine/base/Guard.h"
#include "engine/object/Ref.h"

namespace google::protobuf {
class MessageLite;
}

namespace game {

class NetworkService;

/// What is asked of live servers and what they tell, one class for each packet.
///
/// Each service has one object of each class that is known at its kind of server. A class makes itself known beside what it does:
///
///     struct Retire : Command<ArenaPacketId::NET_ARENA_RETIRE_REQUEST> { void Request(Func<void(Arena::ResultCode)> callback); };
///     const Known<Retire> retire(AtArena);
///
/// Everything here runs on the main thread. Headers forward-declare messages; only .cpp files include arena.pb.h.
namespace ArenaNet {

enum Servers : int32_t { AtArena = 1, AtLobby = 2, AtGuild = 4, Everywhere = 7 };

/// Whoever wants to hear. A handler that another one adds meanwhile hears it, too; those with an owner end with it.
template <class... Args>
class Handlers {
public:
    void Register(const Living* owner, Func<void(Args...)> handler) {
        entries.push_back({Ref<Living>(const_cast<Living*>(owner)), std::move(handler), owner != nullptr});
    }
    void Register(Func<void(Args...)> handler) { Register(nullptr, std::move(handler)); }
    void Unregister(const Living* owner) {
        for (Entry& entry : entries)
            if (entry.isOwned && entry.owner.Get() == owner) entry.handler = {};
    }
    void Unregister(const Func<void(Args...)>& handler) {
        for (Entry& entry : entries)
            if (entry.handler == handler) entry.handler = {};
    }

    void TakeHandlersOf(Handlers& other) {
        entries.insert(entries.end(), other.entries.begin(), other.entries.end());
        other.entries.clear();
    }

protected:
    void Tell(Args... args) {
        ++depth;
        for (size_t i = 0; i < entries.size(); ++i) {
            const Func<void(Args...)> handler = entries[i].handler;  // the list may grow during the call
            const Living* owner = entries[i].isOwned ? entries[i].owner.Get() : nullptr;
            if (!handler || (entries[i].isOwned && (!owner || owner->IsDying()))) continue;
            Guarded("handler of a live server's word", [&] { handler(args...); });
        }
        if (--depth == 0) std::erase_if(entries, [](const Entry& entry) { return !entry.handler || (entry.isOwned && !entry.owner); });
    }

private:
    struct Entry {
        Ref<Living> owner;
        Func<void(Args...)> handler;
        bool isOwned;
    };
    std::vector<Entry> entries;
    int depth = 0;
};

/// Something that can be asked of a server. Whoever has registered hears each success, after the one who asked.
class CommandBase : public Handlers<> {
public:
    /// The reply's bytes are empty where there is no reply; Read (Messages.h) makes a message of them.
    using Answer = Func<void(Arena::ResultCode result, const std::string& reply)>;

    virtual ~CommandBase() = default;

protected:
    /// `answer` hears once: the server's word, or `CantConnect` when the line isn't there or ends before it. Never within this call,
    /// and never after the service has been shut down.
    void EmitAck(const google::protobuf::MessageLite* message, Answer answer);
    /// The same where only the result counts.
    void EmitAck(const google::protobuf::MessageLite* message, Func<void(Arena::ResultCode)> answer);
    /// Nobody answers; without a line it is dropped.
    void Emit(const google::protobuf::MessageLite& message);
    NetworkService& Service() const { return *service; }

private:
    friend game::NetworkService;
    NetworkService* service = nullptr;
    ArenaPacketId packetId = ArenaPacketId::UNKNOWN;
};

template <ArenaPacketId Id>
struct Command : CommandBase {
    static constexpr ArenaPacketId PacketId = Id;
};

class KnownBase;

/// Something that a server tells by itself.
class ResponseBase {
public:
    virtual ~ResponseBase();

protected:
    NetworkService& Service() const { return *service; }

private:
    friend game::NetworkService;
    /// On the socket's thread. Null when the bytes are no such message.
    std::unique_ptr<google::protobuf::MessageLite> Read(const std::string& data);
    void GiveBack(std::unique_ptr<google::protobuf::MessageLite> message);

    NetworkService* service = nullptr;
    const KnownBase* known = nullptr;  // who knows the message: headers don't
    std::mutex lock;                   // of those that wait to be used again
    std::vector<std::unique_ptr<google::protobuf::MessageLite>> idle;
};

/// `Process` changes the game; then whoever has registered hears it.
template <ArenaPacketId Id, class Message>
class ResponseEx : public ResponseBase, public Handlers<const Message&> {
public:
    static constexpr ArenaPacketId PacketId = Id;
    using MessageType = Message;

    void Take(const Message& told) {
        Process(told);
        this->Tell(told);
    }

protected:
    virtual void Process(const Message&) {}
};

/// Says at which servers a class is known, and makes it.
class KnownBase {
protected:
    KnownBase(int32_t servers, ArenaPacketId packetId) : servers(servers), packetId(packetId), next(first) { first = this; }
    ~KnownBase() = default;
    virtual std::unique_ptr<CommandBase> MakeCommand() const { return nullptr; }
    virtual std::unique_ptr<ResponseBase> MakeResponse() const { return nullptr; }
    virtual std::unique_ptr<google::protobuf::MessageLite> MakeMessage() const { return nullptr; }
    virtual void Take(ResponseBase&, const google::protobuf::MessageLite&) const {}
    /// Whoever listened to the former one listens to this one.
    virtual void TakeHandlers(ResponseBase&, ResponseBase&) const {}

private:
    friend game::NetworkService;
    friend ResponseBase;
    static inline const KnownBase* first = nullptr;
    const int32_t servers;
    const ArenaPacketId packetId;
    const KnownBase* const next;
};
/// Where it is made, the message's own header is needed.
template <class T>
struct Known final : KnownBase {
    explicit Known(int32_t servers) : KnownBase(servers, T::PacketId) {}

private:
    static constexpr bool IsCommand = std::is_base_of_v<CommandBase, T>;
    std::unique_ptr<CommandBase> MakeCommand() const override {
        if constexpr (IsCommand) return std::make_unique<T>();
        else return nullptr;
    }
    std::unique_ptr<ResponseBase> MakeResponse() const override {
        if constexpr (!IsCommand) return std::make_unique<T>();
        else return nullptr;
    }
    std::unique_ptr<google::protobuf::MessageLite> MakeMessage() const override {
        if constexpr (!IsCommand) return std::make_unique<typename T::MessageType>();
        else return nullptr;
    }
    void Take(ResponseBase& response, const google::protobuf::MessageLite& message) const override {
        if constexpr (!IsCommand) static_cast<T&>(response).Take(static_cast<const typename T::MessageType&>(message));
    }
    void TakeHandlers(ResponseBase& response, ResponseBase& former) const override {
        if constexpr (!IsCommand) static_cast<T&>(response).TakeHandlersOf(static_cast<T&>(former));
    }
};

}  // namespace ArenaNet
}  // namespace game
