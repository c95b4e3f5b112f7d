#include "tools/content/data/CopyRows.h"

#include <gtest/gtest.h>

#include <unistd.h>

#include <filesystem>

#include "core/FileUtil.h"
#include "tools/content/Command.h"

namespace fs = std::filesystem;

namespace {

/// The game's own sources, to write into.
class CopyRowsTest : public testing::Test {
protected:
    CopyRowsTest() { fs::copy("content", folder, fs::copy_options::recursive); }
    ~CopyRowsTest() override { fs::remove_all(folder); }

    void ExpectNoFaults() const {
        for (const content::Checker* checker : content::Checker::All())
            for (const std::string& fault : checker->run(folder.string())) ADD_FAILURE() << checker->name << ": " << fault;
    }
    std::string Read(const char* file) const { return game::ReadFile((folder / file).string()).value_or(""); }
    /// Every row that was told of stands where it was said to.
    void ExpectTold(const std::vector<content::CopiedRow>& copied, const std::string& word) const {
        for (const content::CopiedRow& row : copied) {
            const size_t colon = row.place.rfind(':');
            if (colon == row.place.npos) continue;  // a whole file
            const std::string text = game::ReadFile(row.place.substr(0, colon)).value_or("");
            size_t begin = 0;
            for (int line = std::stoi(row.place.substr(colon + 1)); line > 1; --line) begin = text.find('\n', begin) + 1;
            EXPECT_NE(text.substr(begin, text.find('\n', begin) - begin).find(word), std::string::npos) << row.place << " " << row.says;
        }
    }

    const fs::path folder = fs::temp_directory_path() / ("copied-rows-" + std::to_string(getpid()));
};

TEST_F(CopyRowsTest, ACreatureComesWithEverythingThatBelongsToIt) {
    ExpectTold(content::CopyCreature(folder.string(), 10073, "Ash Whisk", "잿빗자루"), "10077");
    ExpectNoFaults();
    EXPECT_NE(Read("text/texts-heroes.json").find(R"({"key": "ActorName_10077", "en": "Ash Whisk", "ko": "잿빗자루")"), std::string::npos);
    EXPECT_NE(Read("data/models.json").find(R"("ashwhisk": {"races": [10077], "figure": "10077")"), std::string::npos);
    EXPECT_THROW(content::CopyCreature(folder.string(), 5, "Somebody"), std::runtime_error);
}

TEST_F(CopyRowsTest, ALampStandsBehindTheLastAndCanBeLit) {
    content::CopyLamp(folder.string(), "Yard_Stage_11", "Yard_Stage_12");
    ExpectNoFaults();  // the story is played through, too
    const std::string story = Read("data/AdventureCoreData.json");
    EXPECT_NE(story.find(R"({"name": "Yard_Stage_13", "uid": 113, )"), std::string::npos);
    EXPECT_NE(story.find(R"("questId": 116, "name": "MainQuest_1_16")"), std::string::npos);
    EXPECT_THROW(content::CopyLamp(folder.string(), "Yard_Stage_11", "Yard_Stage_12"), std::runtime_error) << "it is no longer the last";
}

}  // namespace
