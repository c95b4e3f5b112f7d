#pragma once

#include "account/team/Session.h"
#include "engine/record/Record.h"
#include "server/GameClient.h"
#include "server/GameRequest.h"

namespace game {

/// Queues a request whether the player is signed in or not.
template <class R>
void SendRequest(typename R::RequestData data, typename R::Callback callback, Func<void(GameRequestDesc&)> change = nullptr) {
    const Ptr<GameRequestDesc> request =
        GameRequestMaker::Make<typename R::ResponseData>(R::Path, std::move(data), R::Option, std::move(callback));
    if (change) change(*request);
    GameClient::Instance().PushRequest(request);
}

inline bool IsSignedIn() { return Session::Instance().IsOnlineMode; }

}  // namespace game

/// In the .cpp, once for each request: the members it sends and those of the answer. REQUEST_ANY_TIME also goes out before the sign-in.
/// A request that needs more than that has its records listed by RECORD_IN and its Request written out.
#define REQUEST(N, SENT, ANSWERED)                                              \
    REQUEST_RECORDS(N, SENT, ANSWERED)                                          \
    void N::Request(RequestData data, Callback callback) {                      \
        if (IsSignedIn()) SendRequest<N>(std::move(data), std::move(callback)); \
    }
#define REQUEST_ANY_TIME(N, SENT, ANSWERED) \
    REQUEST_RECORDS(N, SENT, ANSWERED)      \
    void N::Request(RequestData data, Callback callback) { SendRequest<N>(std::move(data), std::move(callback)); }
#define REQUEST_RECORDS(N, SENT, ANSWERED) REQUEST_RECORD(N, RequestData, SENT) REQUEST_RECORD(N, ResponseData, ANSWERED)
#define REQUEST_RECORD(N, C, MEMBERS) REQUEST_RECORD_(N, C, ENGINE_STRIP MEMBERS)
#define REQUEST_RECORD_(N, C, ...) __VA_OPT__(RECORD_IN(N, C, __VA_ARGS__))
