#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

namespace game {

/// Who is served next: of all who wait, whoever has taken least of the servers' time lately. A hundred who ask without end keep nobody
/// waiting who asks for little.
///
/// Whoever hasn't signed in yet shares one reckoning with all others like him: anybody could be a thousand of them.
class Turns {
public:
    using Clock = std::chrono::steady_clock;
    explicit Turns(Clock::time_point (*time)() = Clock::now) : clock(time) {}

    /// His turn, from the moment at which nobody else has one until this object ends.
    class Turn {
    public:
        Turn(Turns& turns, std::string session);
        ~Turn();
        Turn(const Turn&) = delete;
        bool isSignedIn = false;  // say so while it lasts: from then on he is reckoned with alone

    private:
        Turns& turns;
        const std::string session;
        Clock::time_point begin;
    };

    size_t Waiting();

private:
    struct Tally {
        double seconds = 0;  // half of them are forgotten each minute
        Clock::time_point at;
        double Now(Clock::time_point now) const;
    };
    struct Waiter {
        const std::string& session;
        std::condition_variable called;
        bool isCalled = false;
    };
    double TakenBy(const std::string& session, Clock::time_point now) const;
    void Forget(Clock::time_point now);

    Clock::time_point (*const clock)();
    std::mutex lock;
    bool isBusy = false;
    std::vector<Waiter*> waiting;  // in the order in which they came
    std::unordered_map<std::string, Tally> tallies;
    Clock::time_point lastForgotten;
};

}  // namespace game
