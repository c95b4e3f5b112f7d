#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>

#include "core/TimeUtil.h"
#include "sandbox/Battles.h"

/// A device of the tests' own, for as long as anything may still write to it: what the builder has saved as a player stays untouched.
static const struct Home : std::filesystem::path {
    Home() : path(std::filesystem::temp_directory_path() / ("tests-home" + std::to_string(getpid()))) {
        setenv("XDG_DATA_HOME", (*this / "data").c_str(), 1);
        setenv("XDG_CACHE_HOME", (*this / "cache").c_str(), 1);
    }
    ~Home() {
        std::error_code ignored;
        std::filesystem::remove_all(*this, ignored);
    }
} home;

// `tests --folder=hero` runs the tests whose files lie in tests/hero/, `--days=365.5` as if it were a year and half a day later; all of
// Google Test's own flags work too.
static std::string FilterForFolder(const std::string& folder) {
    std::string filter;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s) {
        const testing::TestSuite& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t) {
            const testing::TestInfo& test = *suite.GetTestInfo(t);
            if (std::strstr(test.file(), ("tests/" + folder + "/").c_str())) filter += std::string(suite.name()) + "." + test.name() + ":";
        }
    }
    return filter;
}

/// The device's clock, so many days ahead.
struct ClockAhead final : game::Clock {
    explicit ClockAhead(double days) : ahead(int64_t(days * 24 * 60 * 60 * 1000)) {}
    int64_t UtcMs() const override { return device.UtcMs() + ahead; }
    int64_t MonotonicMs() const override { return device.MonotonicMs(); }
    int64_t LocalOffsetMs(int64_t utcMs) const override { return device.LocalOffsetMs(utcMs); }
    const game::Clock& device = game::Clock::Device();
    const int64_t ahead;
};

int main(int argc, char** argv) {
    game::Battles::shortest = 0;  // tests fight faster than anybody
    testing::InitGoogleTest(&argc, argv);
    for (int i = 1; i < argc; ++i) {
        if (std::strncmp(argv[i], "--days=", 7) != 0) continue;
        static const ClockAhead clock(std::atof(argv[i] + 7));
        game::Clock::StandInForDevice(clock);
        game::TimeUtil::Reset();
    }
    for (int i = 1; i < argc; ++i) {
        const bool isNamed = testing::GTEST_FLAG(filter) != "*";  // tests of that folder by their names
        if (std::strncmp(argv[i], "--folder=", 9) != 0 || isNamed) continue;
        const std::string filter = FilterForFolder(argv[i] + 9);
        if (filter.empty()) {
            std::fprintf(stderr, "no tests in tests/%s\n", argv[i] + 9);
            return 1;
        }
        testing::GTEST_FLAG(filter) = filter;
    }
    return RUN_ALL_TESTS();
}
