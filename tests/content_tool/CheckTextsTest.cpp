/*
 * Tests the checker named "texts", which finds keys and names that lack words, on the real sources
 * and on small ones made for a test. A test with sources of its own puts the process id into the
 * folder's name, runs the checker through FaultsIn and removes the folder before it looks at the
 * faults, since no fixture would do so after a failed ASSERT.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "data/Purses.h"
#include "tools/content/Command.h"

namespace {

std::vector<std::string> FaultsIn(const std::string& source) {
    for (const content::Checker* checker : content::Checker::All())
        if (checker->name == std::string("texts")) return checker->run(source);
    return {"there is no checker"};
}

}  // namespace

TEST(CheckTexts, EverythingThatPlayersReadHasWords) { EXPECT_EQ(FaultsIn("content"), std::vector<std::string>()); }

TEST(CheckTexts, KeysInTheProgramHaveWordsHoweverTheyAreUsed) {
    namespace fs = std::filesystem;
    // The checker is given content and also finds the program's code in src beside it, so both
    // must lie in the same folder.
    const fs::path folder = fs::temp_directory_path() / ("check-keys-" + std::to_string(getpid()));
    fs::create_directories(folder / "content/text");
    fs::create_directories(folder / "src");
    std::ofstream(folder / "content/text/some.json") << R"({"texts": [{"key": "ui.log.full", "en": "Full", "ko": "가득"}]})";
    // The key in the comment isn't counted. Those in an initialiser and in both branches of a
    // condition are, and of these only ui.log.full has words.
    std::ofstream(folder / "src/LogView.cpp") << "/// As \"ui.log.example\".\n"
                                                 "const Screen<LogView> screen({.title = \"ui.log.title\"});\n"
                                                 "const char* words = isFull ? \"ui.log.full\" : \"ui.log.empty\";\n";
    std::vector<std::string> faults = FaultsIn((folder / "content").string());
    fs::remove_all(folder);
    std::erase_if(faults, [](const std::string& fault) { return fault.find("LogView.cpp") == fault.npos; });
    ASSERT_EQ(faults.size(), 2u);
    // The empty key comes before title though it stands later in the code: the faults don't follow
    // the order of the lines.
    EXPECT_TRUE(faults[0].ends_with("there is no text ui.log.empty")) << faults[0];
    EXPECT_TRUE(faults[1].ends_with("there is no text ui.log.title")) << faults[1];
}

TEST(CheckTexts, NamesWithoutWordsAreFound) {
    namespace fs = std::filesystem;
    const fs::path source = fs::temp_directory_path() / ("check-texts-" + std::to_string(getpid())) / "content";
    fs::create_directories(source / "text");
    fs::create_directories(source / "data");
    std::ofstream(source / "text/some.json") << R"({"texts": [{"key": "Half", "en": "Only English"}]})";
    std::ofstream(source / "data/ActorBalanceData.json") << R"({"raceDataMap": {"10001": {"type": 10001}}})";
    std::ofstream(source / "data/GotchaBalanceData.json") << R"({"gotchas": [{"gotchaId": 801}, {"gotchaId": 50094}]})";
    std::vector<std::string> faults = FaultsIn(source.string());
    fs::remove_all(source.parent_path());
    // The number of these faults depends on game::Purses, not on the sources above. They are
    // counted and taken out first, because the places 0 to 3 below hold only without them.
    EXPECT_EQ(std::erase_if(faults, [](const std::string& fault) { return fault.starts_with("a company's purses"); }),
              2 * std::size(game::Purses))
        << "each money's name, and what is said when it lacks";
    ASSERT_EQ(faults.size(), 4u);
    EXPECT_TRUE(faults[0].ends_with("Half has only one language")) << faults[0];
    EXPECT_EQ(faults[1], "GotchaBalanceData.gotchas[1]: there is no text GotchaDesc_50094");
    EXPECT_EQ(faults[2], "GotchaBalanceData.gotchas[1]: there is no text GotchaName_50094");
    EXPECT_EQ(faults[3], "there is no text ActorName_10001");
}
