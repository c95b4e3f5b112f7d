#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// A reward that is one ticket with a choice: the player chooses before he takes it, and the ticket is used as soon as it has come.
struct PreRewardSelectUtil {
    /// False: he didn't want to choose, and nothing is to be taken. The flow, if there is one, is to be executed after the reward has come.
    using Callback = Func<void(bool isChosen, Ptr<RequestSequence> ticket)>;
    static void Select(const List<Ptr<RewardGenData>>& rewards, Callback callback);
};

}  // namespace game
