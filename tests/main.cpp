#include <gtest/gtest.h>

#include <cstring>
#include <string>

// `tests --folder=hero` runs the tests whose files lie in tests/hero/; all of Google Test's own flags work too.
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

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    for (int i = 1; i < argc; ++i) {
        if (std::strncmp(argv[i], "--folder=", 9) != 0) continue;
        const std::string filter = FilterForFolder(argv[i] + 9);
        if (filter.empty()) {
            std::fprintf(stderr, "no tests in tests/%s\n", argv[i] + 9);
            return 1;
        }
        testing::GTEST_FLAG(filter) = filter;
    }
    return RUN_ALL_TESTS();
}
