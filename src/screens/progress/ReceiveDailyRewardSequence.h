#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// Takes today's gift and shows what was in it.
class ReceiveDailyRewardSequence : public RequestSequence {
public:
    static void Run(ResultCallback callback);

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;
};

}  // namespace game
