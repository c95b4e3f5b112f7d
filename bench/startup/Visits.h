#pragma once

#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "bench/startup/Road.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {

/// Somebody who has come far looks at one screen after another. Each tells how long it let him wait, the most work in a frame until it had
/// come to rest, and what a frame costs while he only looks. The camp comes first, to compare with.
class Visits : public WholeGame {
public:
    explicit Visits(benchmark::State& state) : state(state) {
        DrawOneOf(Passing);
        Play("signin");
        See("camp", [] {});
    }

    void See(const std::string& what, const std::function<void()>& go, const char* then = "sleep 3") {
        const auto begin = SteadyClock::now();
        go();
        FramesUntil([] { return !ViewLoader::Instance().IsLoading(); });
        const double most = mostWork;
        Tell(what, "ms to come", Since(begin) * 1000);
        Play(then);
        Tell(what, "ms longest", std::max(most, mostWork) * 1000);
        Rest(what);
    }
    /// From the camp.
    void See(const std::string& what, ViewType view, const Ptr<ViewParam>& param = nullptr, const char* then = "sleep 3") {
        GoHome();
        See(what, [&] { ViewLoader::Instance().Push(view, param); }, then);
    }
    void GoHome() {
        UIPopupBase::ForceDestroyAllPopup();
        if (ViewLoader::Instance().CurrentViewType() != ViewType::CampView) ViewLoader::Instance().BackTo(ViewType::CampView);
        FramesUntil([] { return ViewLoader::Instance().CurrentViewType() == ViewType::CampView && !ViewLoader::Instance().IsLoading(); });
    }

    /// Nobody touches it. Undrawn, for a time in which texts change, and then drawn.
    void Rest(const std::string& what) {
        constexpr int Undrawn = 300, Drawn = 20;
        DrawOneOf(1);
        Frame();
        DrawOneOf(1'000'000);
        ComeToRest(what);
        int busy = 0;
        uint64_t before = allocations;
        for (int i = 0; i < Undrawn; ++i) {
            const uint64_t now = allocations;
            Frame();
            busy += allocations != now;
        }
        DrawOneOf(1);
        const uint64_t drawnFirst = allocations;  // what has changed meanwhile is put together
        Frame();
        before += allocations - drawnFirst;
        const double begin = ProcessorSeconds();
        const auto clock = SteadyClock::now();
        for (int i = 0; i < Drawn; ++i) {
            const uint64_t now = allocations;
            Frame();
            busy += allocations != now;
        }
        Tell(what, "ms at rest, of all cores", (ProcessorSeconds() - begin) * 1000 / Drawn);
        Tell(what, "ms at rest, by the clock", Since(clock) * 1000 / Drawn);  // counts on a quiet machine only
        Tell(what, "allocations", double(allocations - before) / (Undrawn + Drawn));
        Tell(what, "% of frames that allocate", 100.0 * busy / (Undrawn + Drawn));
        DrawOneOf(Passing);
    }
    /// Long lists come a few entries a frame.
    void ComeToRest(const std::string& what) {
        constexpr int Calm = 30, Patience = 6000;
        int frames = 0;
        for (int calm = 0; calm < Calm && frames < Patience; ++frames) {
            const uint64_t before = allocations;
            Frame();
            calm = allocations == before ? calm + 1 : 0;
        }
        Tell(what, "frames until it rests", frames - Calm);
    }
    /// The most work in a frame, and what each takes, in milliseconds, while this is done before each of so many.
    void Work(const std::string& what, int frames, const std::function<void(int frame)>& act) {
        DrawOneOf(1);
        double most = 0;
        const double begin = ProcessorSeconds();
        const auto clock = SteadyClock::now();
        for (int i = 0; i < frames; ++i) {
            const double start = ProcessorSeconds();
            act(i);
            Frame();
            most = std::max(most, ProcessorSeconds() - start);
        }
        Tell(what, "ms a frame, of all cores", (ProcessorSeconds() - begin) * 1000 / frames);
        Tell(what, "ms a frame, by the clock", Since(clock) * 1000 / frames);
        Tell(what, "ms longest", most * 1000);
        DrawOneOf(Passing);
    }
    void Tell(const std::string& what, const char* figure, double value) { state.counters[what + ": " + figure] = value; }

private:
    static constexpr int Passing = 8;
    benchmark::State& state;
};

}  // namespace game
