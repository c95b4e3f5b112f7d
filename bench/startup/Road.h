#pragma once

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <thread>

#include "battle/rules/actor/Character.h"
#include "client/Client.h"
#include "engine/app/Driver.h"
#include "engine/device/Window.h"
#include "sandbox/Sandbox.h"
#include "screens/camp/CampModelLocations.h"

namespace game {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

inline double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

inline double MemoryInMb() {
    long pages = 0;
    if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%*d %ld", &pages) != 1) pages = 0;
        std::fclose(file);
    }
    return double(pages) * 4096 / 1e6;
}

/// The whole game with its servers and with pictures, on what `content make` has built.
class WholeGame {
public:
    /// New players have so many pieces of gear in their bag.
    explicit WholeGame(int startingPieces = 0) {
        fs::remove_all(home);
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        servers = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "servers").string(), .startingPieces = startingPieces});
        client = std::make_unique<Client>(Window::Open({.visible = false}).Draw(),
                                          ClientOptions{.home = (home / "device").string(), .servers = servers->Ports()});
    }
    ~WholeGame() { fs::remove_all(home); }

    void Frame() {
        const auto start = Clock::now();
        client->App().Frame(1 / 60.0f);
        longestFrame = std::max(longestFrame, Since(start));
    }

    /// What the hands do there, and how long the longest frame took.
    double Play(const char* script) {
        longestFrame = 0;
        Driver hands(client->App());
        hands.Load(script);
        while (hands.Step()) FrameInTime();
        if (!hands.Error().empty()) throw std::runtime_error(hands.Error());
        return longestFrame;
    }

protected:
    /// As on a screen: who waits for an answer has to wait for it.
    void FrameInTime() {
        Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }

    const Clock::time_point start = Clock::now();
    double longestFrame = 0;

private:
    const fs::path home = fs::temp_directory_path() / "lantern-road-bench";
    std::unique_ptr<Sandbox> servers;
    std::unique_ptr<Client> client;
};

/// A new player's first way: onto the road, where companies begin, and from there into the camp.
class Road : public WholeGame {
public:
    explicit Road(int startingPieces = 0) : WholeGame(startingPieces) {
        Play("wait \"This one\"");
        toLogin = Since(start);
        Play(R"(
            tap "This one"
            wait "I agree to the terms"
            tap "I agree to the terms"
            tap "I agree to the privacy rules"
            wait "Step onto the road"
            tap "Step onto the road"
            wait "Play as a guest?" 120)");
        const auto button = Clock::now();
        longestOnTheWay = Play("tap \"Yes\"\nwait AdventureView 120\nwait Back 60");
        toRoad = Since(button);
        Play("sleep 3\ntap Back\nwait Yes\ntap Yes\nwait CampView 60");
        for (int i = 0; Figures() < 5; ++i) {
            if (i > 10'000) throw std::runtime_error("the camp stays empty");
            FrameInTime();
        }
        Play("sleep 2\nkey escape");            // what greets new players
        for (int i = 0; i < 300; ++i) Frame();  // until notices and slides have come to rest
    }

    double toLogin = 0, toRoad = 0, longestOnTheWay = 0;

private:
    size_t Figures() const {
        const CampModelLocations* camp = CampModelLocations::Instance();
        return camp ? camp->ActorCount() : 0;
    }
};

}  // namespace game
