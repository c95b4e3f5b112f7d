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
    bool HandleError(GameResponseType) override { return isAsking; }

private:
    void Shout(const ResultCallback& report);
    void Pay(const ResultCallback& report);
    String msg, extras;
    bool isAsking = false;  // whether the last shout is out: no is an answer, too
};

}  // namespace game
