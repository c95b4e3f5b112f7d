#pragma once

#include <cstdint>
#include <stdexcept>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/PerWorld.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct EnumType;
struct RecordType;
}  // namespace engine

namespace game {

enum class GameResponseType : int32_t {
    OK = 200,
    BadRequest = 400,
    NotAuthorized = 401,
    NotFound = 404,
    RequestTimeout = 408,
    Conflict = 409,
    ServerError = 503,
    UnknownError = 520,
    SpecifiedError = 3000,  // an error of the game; its key is GameClient::LastErrMsg
    RequestLock = 3001,     // the server is busy with another request of the account
    InvalidBody = 3002
};
const EnumType* EnumNames(const GameResponseType*);

/// How a request travels. Flags; Skippable includes NonBlock.
enum class GameRequestOption : int32_t {
    NoOption = 0,
    IncludeAppInfo = 1,
    IncludeSysInfo = 2,
    NoSecurity = 8,         // in plain text, outside the session
    UseBytesResponse = 16,  // answered with bytes in place of an envelope
    NonBlock = 32,          // the player may go on meanwhile
    RouteToEntryServer = 64,
    Skippable = 160  // sent once; nobody hears what became of it
};
constexpr GameRequestOption operator|(GameRequestOption a, GameRequestOption b) { return GameRequestOption(int32_t(a) | int32_t(b)); }

/// Told what became of a request. False: show the player the usual message.
template <class Response>
using GameRequestCallback = Func<bool(GameResponseType, const Ptr<Response>&)>;

/// What requests answered with bytes give: the body as it came.
using RawBytes = std::string;

/// An answer that says it succeeded and can't be read.
class ResponseError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// One request, from its making until its callback has heard. Sent again it keeps its number, by which the server knows it.
struct GameRequestDesc {
    int32_t reqId = 0;
    String path;
    const RecordType* dataType = nullptr;
    Ptr<void> data;
    GameRequestOption option = GameRequestOption::NoOption;

    int32_t autoRetryCnt = 2;     // sent again by itself so often before the player is asked, and once more with the full time
    float autoRetryTimeout = 20;  // seconds, while it is sent again by itself
    float connectTimeout = 30;    // seconds
    float timeout = 30;           // seconds
    int32_t retriedCnt = 0;

    Func<Ptr<void>(std::string_view json)> parser;  // throws ResponseError; none for bytes
    Func<bool(GameResponseType, const Ptr<void>&)> callback;

    bool HasOption(GameRequestOption o) const { return (int32_t(option) & int32_t(o)) == int32_t(o); }
};

/// Numbers requests and puts them together.
class GameRequestMaker {
public:
    template <class Response, class Request>
    static Ptr<GameRequestDesc> Make(const String& path, Request data, GameRequestOption option, GameRequestCallback<Response> callback) {
        Ptr<GameRequestDesc> desc = Make(path, &Request::Type, std::make_shared<Request>(std::move(data)), option);
        if constexpr (!std::is_same_v<Response, RawBytes>) desc->parser = [](std::string_view json) { return Parse(json, Response::Type); };
        desc->callback = [callback = std::move(callback)](GameResponseType type, const Ptr<void>& response) {
            return !callback || callback(type, std::static_pointer_cast<Response>(response));
        };
        return desc;
    }
    static void ResetReqId() { *_reqId = 0; }

private:
    static Ptr<GameRequestDesc> Make(const String& path, const RecordType* type, Ptr<void> data, GameRequestOption option);
    static Ptr<void> Parse(std::string_view json, const RecordType& type);
    static inline PerWorld<int32_t> _reqId;
};

}  // namespace game
