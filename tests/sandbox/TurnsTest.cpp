/*
 * Checks in which order Turns serves sessions that wait together, by a clock that moves only when
 * Take says so. Take holds a turn for a session and moves the shared time on, which gives that
 * session a known past. Served keeps the turn occupied while threads line up behind it, then tells
 * who came through first.
 */
#include "sandbox/Turns.h"

#include <gtest/gtest.h>

#include <thread>

namespace game {
namespace {

struct TurnsTest : testing::Test {
    static inline Turns::Clock::time_point now;  // nobody else's work takes time here
    Turns turns{[] { return now; }};
    void Take(const char* session, int milliseconds, bool isSignedIn = true) {
        Turns::Turn turn(turns, session);
        turn.isSignedIn = isSignedIn;
        now += std::chrono::milliseconds(milliseconds);
    }
    /// Who is served when, of those who have come in this order while somebody was there.
    std::vector<std::string> Served(std::initializer_list<const char*> sessions) {
        std::vector<std::string> served;  // by turns
        std::vector<std::thread> waiting;
        {
            const Turns::Turn somebody(turns, "somebody");
            for (const char* session : sessions) {
                // The wait below lets one thread join the queue before the next one starts, so the
                // list's order is the order of arrival.
                waiting.emplace_back([&, session] {
                    const Turns::Turn turn(turns, session);
                    served.push_back(session);
                });
                while (turns.Waiting() < waiting.size()) std::this_thread::yield();
            }
        }
        for (std::thread& one : waiting) one.join();
        return served;
    }
};

TEST_F(TurnsTest, WhoeverAsksForLittleGoesAheadOfWhoeverAsksWithoutEnd) {
    Take("honest", 0);
    Take("liar", 100);
    EXPECT_EQ(Served({"liar", "honest"}), (std::vector<std::string>{"honest", "liar"}));
}

TEST_F(TurnsTest, WhoeverIsSignedInNoMoreCountsWithTheStrangers) {
    Take("honest", 5);
    Take("liar", 0);
    Take("liar", 400, false);
    EXPECT_EQ(Served({"liar", "", "honest"}), (std::vector<std::string>{"honest", "liar", ""}));
}

}  // namespace
}  // namespace game
