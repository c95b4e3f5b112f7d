#include <fnmatch.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <sstream>
#include <string>

#include "core/TimeUtil.h"
#include "sandbox/Battles.h"
#include "tests/Today.h"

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

/// Whether one of the patterns fits, which have colons between them.
static bool FitsOne(const std::string& name, const std::string& patterns) {
    std::istringstream each(patterns);
    for (std::string pattern; std::getline(each, pattern, ':');)
        if (fnmatch(pattern.c_str(), name.c_str(), 0) == 0) return true;
    return false;
}

// `tests --folder=hero` runs the tests whose files lie in tests/hero/, `--days=365.5` does so a year and half a day after tests::Today; all
// of Google Test's own flags work too. With `--gtest_filter=Bag*:Mill*-*Sold*` beside it, those of the folder that this allows.
static std::string FilterForFolder(const std::string& folder, const std::string& allowed) {
    const size_t minus = std::min(allowed.find('-'), allowed.size());
    const std::string wanted = minus > 0 ? allowed.substr(0, minus) : "*", unwanted = allowed.substr(std::min(minus + 1, allowed.size()));
    std::string filter;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s) {
        const testing::TestSuite& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t) {
            const testing::TestInfo& test = *suite.GetTestInfo(t);
            const std::string name = std::string(suite.name()) + "." + test.name();
            if (std::strstr(test.file(), ("tests/" + folder + "/").c_str()) && FitsOne(name, wanted) && !FitsOne(name, unwanted))
                filter += name + ":";
        }
    }
    return filter;
}

/// Begins so many days after today, and goes on as the device's does. Tests stand in Greenwich, wherever they run.
struct TestClock final : game::Clock {
    explicit TestClock(double days) : ahead(game::tests::Today + int64_t(days * 24 * 60 * 60 * 1000) - device.UtcMs()) {}
    int64_t UtcMs() const override { return device.UtcMs() + ahead; }
    int64_t MonotonicMs() const override { return device.MonotonicMs(); }
    int64_t LocalOffsetMs(int64_t) const override { return 0; }
    const game::Clock& device = game::Clock::Device();
    const int64_t ahead;
};

int main(int argc, char** argv) {
    game::Battles::shortest = 0;  // tests fight faster than anybody
    testing::InitGoogleTest(&argc, argv);
    double days = 0;
    for (int i = 1; i < argc; ++i)
        if (std::strncmp(argv[i], "--days=", 7) == 0) days = std::atof(argv[i] + 7);
    static const TestClock clock(days);
    game::Clock::StandInForDevice(clock);
    game::TimeUtil::Reset();
    for (int i = 1; i < argc; ++i) {
        if (std::strncmp(argv[i], "--folder=", 9) != 0) continue;
        const std::string allowed = testing::GTEST_FLAG(filter), filter = FilterForFolder(argv[i] + 9, allowed);
        if (filter.empty()) {
            std::fprintf(stderr, "no tests in tests/%s that %s allows\n", argv[i] + 9, allowed.c_str());
            return 1;
        }
        testing::GTEST_FLAG(filter) = filter;
    }
    return RUN_ALL_TESTS();
}
