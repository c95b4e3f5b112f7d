#pragma once

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <thread>

#include "battle/rules/actor/Character.h"
#include "battle/rules/stage/Stage.h"
#include "client/Client.h"
#include "engine/app/Driver.h"
#include "engine/device/Window.h"
#include "sandbox/Sandbox.h"
#include "screens/camp/CampModelLocations.h"
#include "ui/ViewLoader.h"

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

/// A new player's first way onto the road and home into the camp, with pictures, on what `content make` has built.
class Road {
public:
    /// With so many pieces of gear in the new player's bag.
    explicit Road(int startingPieces = 0) {
        fs::remove_all(home);
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        servers = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "servers").string(), .startingPieces = startingPieces});
        const auto start = Clock::now();
        client = std::make_unique<Client>(Window::Open({.visible = false}).Draw(),
                                          ClientOptions{.home = (home / "device").string(), .servers = servers->Ports()});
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
        longestFrame = 0;
        auto button = Clock::now();
        Play("tap \"Yes\"\n wait AdventureView 60");
        const auto waitFor = [&](const char* what, const auto& there) {
            for (int i = 0; !there(); ++i) {
                if (i > 1000) throw std::runtime_error(std::string(what) + " stays empty: " + std::to_string(Figures()));
                FrameInTime();
            }
        };
        longestOnTheWay = longestFrame;
        waitFor("the road", [] { return Stage::Instance() && Stage::PlayerActor() && !ViewLoader::Instance().IsLoading(); });
        toRoad = Since(button);
        longestOnTheWay = std::max(longestOnTheWay, longestFrame);
        // Without a question, whatever is being said on the road.
        const auto unasked = std::make_shared<ViewLoaderParam>();
        unasked->ignoreCheckCurrentViewToBackOrPush = true;
        longestFrame = 0;
        button = Clock::now();
        ViewLoader::Instance().BackTo(ViewType::CampView, unasked);
        waitFor("the camp", [this] { return Figures() >= 5; });
        toFifthFigure = Since(button);
        longestOnTheWay = std::max(longestOnTheWay, longestFrame);
        for (int i = 0; i < 300; ++i) Frame();  // until notices and slides have come to rest
    }
    ~Road() { fs::remove_all(home); }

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

    double toLogin = 0, toRoad = 0, toFifthFigure = 0, longestOnTheWay = 0;

private:
    /// As on a screen: who waits for an answer has to wait for it.
    void FrameInTime() {
        Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    size_t Figures() const {
        const CampModelLocations* camp = CampModelLocations::Instance();
        return camp ? camp->ActorCount() : 0;
    }

    const fs::path home = fs::temp_directory_path() / "lantern-road-bench";
    std::unique_ptr<Sandbox> servers;
    std::unique_ptr<Client> client;
    double longestFrame = 0;
};

}  // namespace game
