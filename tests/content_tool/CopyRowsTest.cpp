/*
 * Tests the copying of a creature and of a lamp, which writes rows into several source files. The
 * fixture copies the real sources into a scratch folder, the copy is made there, and then the
 * checkers must find no fault in the whole. A test also reads the changed files again to see that
 * the new rows are there.
 */
#include "tools/content/data/CopyRows.h"

#include <gtest/gtest.h>

#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "core/FileUtil.h"
#include "engine/json/Json.h"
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
    // A file that can't be read gives empty text, so the expectation that follows fails on it.
    std::string Read(const char* file) const { return game::ReadFile((folder / file).string()).value_or(""); }
    /// Every row that was told of stands where it was said to: it begins with one of its new names.
    void ExpectTold(const std::vector<content::CopiedRow>& copied, const std::vector<std::string>& names) const {
        for (const content::CopiedRow& row : copied) {
            // A place is "file:line" with lines counted from 1. The last colon parts them, as the
            // path may hold others.
            const size_t colon = row.place.rfind(':');
            if (colon == row.place.npos) continue;  // a whole file
            const std::string text = game::ReadFile(row.place.substr(0, colon)).value_or("");
            size_t begin = 0;
            for (int line = std::stoi(row.place.substr(colon + 1)); line > 1; --line) begin = text.find('\n', begin) + 1;
            const std::string line = text.substr(begin, text.find('\n', begin) - begin);
            EXPECT_TRUE(std::ranges::any_of(names, [&](const std::string& name) { return line.find(name) != line.npos; }))
                << row.place << " " << row.says << ": " << line;
        }
    }

    const fs::path folder = fs::temp_directory_path() / ("copied-rows-" + std::to_string(getpid()));
};

TEST_F(CopyRowsTest, ACreatureComesWithEverythingThatBelongsToIt) {
    const auto copied = content::CopyCreature(folder.string(), 10073, "Trial Whisk", "시험빗자루");
    // Skips the five characters of "race " and takes the five digits after them, so the race must
    // be the first row told of.
    const std::string number = copied[0].says.substr(5, 5);  // "race 10077: ..."
    ExpectTold(copied, {number, "trialwhisk"});
    ExpectNoFaults();
    EXPECT_NE(Read("text/texts-heroes.json").find(R"({"key": "ActorName_)" + number + R"(", "en": "Trial Whisk", "ko": "시험빗자루")"),
              std::string::npos);
    const auto models = engine::Json::Parse(Read("data/models.json"));
    const engine::Json& model = (*models)["trialwhisk"];
    EXPECT_EQ(model["races"][0].Int(), std::stoi(number));
    EXPECT_EQ(model["figure"].Text(), number);
    EXPECT_THROW(content::CopyCreature(folder.string(), 5, "Somebody"), std::runtime_error);
}

TEST_F(CopyRowsTest, ALampStandsBehindTheLastAndCanBeLit) {
    const auto isThere = [this](int lamp) {
        const auto story = engine::Json::Parse(Read("data/AdventureCoreData.json"));
        return std::ranges::any_of((*story)["pointDatas"],
                                   [&](const engine::Json& point) { return point["name"].Text() == "Yard_Stage_" + std::to_string(lamp); });
    };
    // Counts up to the first gap, so the test goes on working when the story gains lamps. If the
    // last is 12, lamp 11 is copied to stand behind 12, and 13 must appear.
    int last = 1;
    while (isThere(last + 1)) ++last;
    const std::string lastLamp = "Yard_Stage_" + std::to_string(last), source = "Yard_Stage_" + std::to_string(last - 1);
    content::CopyLamp(folder.string(), source, lastLamp);
    ExpectNoFaults();  // the story is played through, too
    EXPECT_TRUE(isThere(last + 1));
    // The same call again must be refused, because the lamp it names as the last now has the new
    // one behind it.
    EXPECT_THROW(content::CopyLamp(folder.string(), source, lastLamp), std::runtime_error) << "it is no longer the last";
}

}  // namespace
