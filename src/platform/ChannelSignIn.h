#pragma once

#include "engine/base/Func.h"
#include "platform/ChannelSignInResult.h"

namespace game {

/// Signs in with another company's account. One answer for each attempt, whatever that company's kit does: cancelling gives it at once,
/// and what the kit says later of a cancelled or replaced attempt goes unheard.
class ChannelSignIn {
public:
    using Callback = Func<void(const ChannelSignInResult&)>;

    static void SignIn(ChannelType channel, Callback callback);
    static void Cancel(ChannelType channel);
    /// The next attempt asks the player again.
    static void ClearCache(ChannelType channel);
};

}  // namespace game
