#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// One more shout when the free ones are used up: asks whether the player pays, gets a token, shouts, and then pays.
class PaidShoutSequence : public RequestSequence {
public:
    static void Offer(const String& msg, const String& extras, Func<void(bool)> callback);
    PaidShoutSequence(const String& msg, const String& extras) : msg(msg), extras(extras) {}

protected:
    void Ask(ResultCallback report) override;
    void PostCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    void Pay(const ResultCallback& report, int64_t tick, const String& token);
    String msg, extras;
};

}  // namespace game
