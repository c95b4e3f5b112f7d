#pragma once

#include "server/GameRequestDesc.h"

namespace game {

/// What requests and answers without members carry.
struct NoData {
    static const RecordType Type;
};

}  // namespace game

/// The last line of every request class. Request(data, callback) queues it when the player is signed in; otherwise nothing is sent and the
/// callback never hears:
///
///     GameRequest::BuyShopProduct::Request({shopType, productIdx, 1}, [](GameResponseType type, const auto& response) { ... return true;
///     });
#define GAME_REQUEST(N, OPTION)                               \
    static constexpr const char* Path = #N;                   \
    static constexpr game::GameRequestOption Option = OPTION; \
    using Callback = game::GameRequestCallback<ResponseData>; \
    static void Request(RequestData data, Callback callback = nullptr);
