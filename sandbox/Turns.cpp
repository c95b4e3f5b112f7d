#include "sandbox/Turns.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace game {

static constexpr const char* Strangers = "";
static constexpr double ShareOfStrangers = 0.1;  // of what they take: several of them only want to come in

double Turns::Tally::Now(Clock::time_point now) const {
    constexpr double HalfLife = 60;  // seconds
    return seconds * std::exp2(-std::chrono::duration<double>(now - at).count() / HalfLife);
}
double Turns::TakenBy(const std::string& session, Clock::time_point now) const {
    auto found = tallies.find(session);
    if (found == tallies.end()) found = tallies.find(Strangers);
    return found == tallies.end() ? 0 : found->second.Now(now);
}
void Turns::Forget(Clock::time_point now) {
    static constexpr auto Patience = std::chrono::minutes(10);  // as with sessions
    if (now < lastForgotten + std::chrono::minutes(1)) return;
    lastForgotten = now;
    std::erase_if(tallies, [now](const auto& one) { return one.second.at + Patience < now; });
}

size_t Turns::Waiting() {
    const std::lock_guard guard(lock);
    return waiting.size();
}

Turns::Turn::Turn(Turns& t, std::string s) : turns(t), session(std::move(s)) {
    std::unique_lock guard(turns.lock);
    if (std::exchange(turns.isBusy, true)) {
        Waiter self{session, {}};
        turns.waiting.push_back(&self);
        self.called.wait(guard, [&self] { return self.isCalled; });
    }
    begin = turns.clock();
}
Turns::Turn::~Turn() {
    const std::lock_guard guard(turns.lock);
    const auto now = turns.clock();
    const double taken = std::chrono::duration<double>(now - begin).count();
    // He may have been signed in before: what he takes now counts with the strangers'.
    if (!isSignedIn && session != Strangers) turns.tallies.erase(session);
    Tally& tally = turns.tallies[isSignedIn ? session : Strangers];
    tally = {tally.Now(now) + taken * (isSignedIn ? 1 : ShareOfStrangers), now};
    turns.Forget(now);
    const auto next = std::ranges::min_element(turns.waiting, {}, [&](const Waiter* one) { return turns.TakenBy(one->session, now); });
    turns.isBusy = next != turns.waiting.end();
    if (!turns.isBusy) return;
    (*next)->isCalled = true;
    (*next)->called.notify_one();  // under the lock: he takes it with him when he goes
    turns.waiting.erase(next);
}

}  // namespace game
