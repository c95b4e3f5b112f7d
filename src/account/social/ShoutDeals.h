#pragma once

#include "account/economy/Deal.h"

namespace game {

struct ChatSchema;

/// Shouts beyond the free ones. The server gives a token; it opens one shout; and then that is paid.
class ShoutDeals {
public:
    enum Step : int32_t { None, Given, Shouted };  // ChatSchema::paidShoutStep

    static bool Opens(const ChatSchema& chat, std::string_view token);
    static bool IsToBePaid(const ChatSchema& chat, std::string_view token);
    /// The shout has been heard: whoever made it pays for it, and the token is used up.
    static Deal Pay(ChatSchema& chat);
};

}  // namespace game
