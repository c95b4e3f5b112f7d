#pragma once

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <functional>
#include <memory>
#include <thread>

#include "account/economy/AccountEvents.h"
#include "battle/rules/actor/Character.h"
#include "client/Client.h"
#include "engine/app/Driver.h"
#include "engine/device/Window.h"
#include "sandbox/Sandbox.h"
#include "screens/camp/CampModelLocations.h"
#include "screens/lesson/TutorialManager.h"
#include "ui/ViewLoader.h"

namespace game {

namespace fs = std::filesystem;
using SteadyClock = std::chrono::steady_clock;

inline double Since(SteadyClock::time_point start) { return std::chrono::duration<double>(SteadyClock::now() - start).count(); }

/// Of all threads together: what others do on the machine meanwhile doesn't count.
inline double ProcessorSeconds() { return double(std::clock()) / CLOCKS_PER_SEC; }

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
        TutorialManager::SetSuppressStartTutorial(true);  // these hands know the way
    }
    ~WholeGame() {
        client.reset();
        // Its listeners mean a client that has gone.
        AccountEvents::GuildAchievementsProgressed.Clear();
        AccountEvents::TeamLevelChanged.Clear();
        AccountEvents::HeroCountChanged.Clear();
        AccountEvents::HeroRewarded.Clear();
        AccountEvents::ItemObtained.Clear();
        AccountEvents::PointChanged.Clear();
        fs::remove_all(home);
    }

    void Frame(float seconds = 1 / 60.0f) {
        const auto start = SteadyClock::now();
        const double before = ProcessorSeconds();
        client->App().Frame(seconds);
        longestFrame = std::max(longestFrame, Since(start));
        mostWork = std::max(mostWork, ProcessorSeconds() - before);
    }
    /// Until it holds; the longest frame on the way, in seconds.
    double FramesUntil(const std::function<bool()>& holds) {
        longestFrame = mostWork = 0;
        for (const auto begin = SteadyClock::now(); !holds(); FrameInTime())
            if (Since(begin) > 60) throw std::runtime_error("it never comes");
        return longestFrame;
    }

    /// What the hands do there, and how long the longest frame took.
    double Play(const char* script) {
        longestFrame = mostWork = 0;
        Driver hands(client->App());
        hands.Load(script);
        while (hands.Step()) FrameInTime();
        if (!hands.Error().empty()) throw std::runtime_error(hands.Error());
        return longestFrame;
    }

    /// How many frames one picture stands for: who only passes by needn't see all.
    void DrawOneOf(int frames) { client->App().drawnOf = frames; }

protected:
    /// As on a screen: who waits for an answer has to wait for it, and time goes on meanwhile.
    void FrameInTime() {
        const auto now = SteadyClock::now();
        Frame(std::min(float(Since(last)), 0.1f));
        last = now;
        std::this_thread::sleep_until(now + std::chrono::milliseconds(16));
    }

    SteadyClock::time_point last = SteadyClock::now();
    const SteadyClock::time_point start = SteadyClock::now();
    double longestFrame = 0;
    double mostWork = 0;  // of a frame, in seconds of the processor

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
        const auto button = SteadyClock::now();
        longestOnTheWay = Play("tap \"Yes\"\nwait AdventureView 120\nwait Back 60");
        toRoad = Since(button);
        DrawOneOf(8);
        FramesUntil([] { return !ViewLoader::Instance().IsLoading(); });
        ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
        Play("wait CampView 60");
        for (int i = 0; Figures() < 5; ++i) {
            if (i > 10'000) throw std::runtime_error("the camp stays empty");
            FrameInTime();
        }
        Play("sleep 2\nalone");                 // without what greets new players
        for (int i = 0; i < 300; ++i) Frame();  // until notices and slides have come to rest
        DrawOneOf(1);
    }

    double toLogin = 0, toRoad = 0, longestOnTheWay = 0;

private:
    size_t Figures() const {
        const CampModelLocations* camp = CampModelLocations::Instance();
        return camp ? camp->ActorCount() : 0;
    }
};

}  // namespace game
