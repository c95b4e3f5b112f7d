#include "sandbox/Turns.h"

#include <gtest/gtest.h>

#include <thread>

namespace game {

TEST(Turns, WhoeverAsksForLittleGoesAheadOfWhoeverAsksWithoutEnd) {
    Turns turns;
    const auto take = [&turns](const char* session, int milliseconds) {
        Turns::Turn turn(turns, session);
        turn.isSignedIn = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    };
    take("honest", 0);
    take("liar", 100);

    std::vector<std::string> served;  // by turns
    std::vector<std::thread> waiting;
    {
        const Turns::Turn somebody(turns, "somebody");
        for (const char* session : {"liar", "liar", "honest"}) {
            waiting.emplace_back([&, session] {
                const Turns::Turn turn(turns, session);
                served.push_back(session);
            });
            while (turns.Waiting() < waiting.size()) std::this_thread::yield();
        }
    }
    for (std::thread& one : waiting) one.join();
    EXPECT_EQ(served, (std::vector<std::string>{"honest", "liar", "liar"}));
}

}  // namespace game
