/*
 * Checks how a place that is built on another takes over its values, and that a broken chain of
 * places is refused. Load writes the given JSON into a temporary folder and reads it back through
 * the real loader.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "tools/content/scenery/PlaceTable.h"

using namespace engine;

namespace {

class PlaceTableTest : public testing::Test {
protected:
    PlaceTableTest() { std::filesystem::create_directories(folder / "look"); }
    ~PlaceTableTest() override { std::filesystem::remove_all(folder); }
    Ptr<const Json> Load(const char* places) {
        // The stream is a temporary that closes at the end of this line, so the file is complete
        // before it is read.
        std::ofstream(folder / "look/places.json") << places;
        return content::LoadPlaces(folder);
    }
    // Set up before the constructor's body runs, which already needs it.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("places-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(PlaceTableTest, APlaceOnAnotherChangesOnlyWhatItSaysItself) {
    // The alley's "recolor" changes what it takes from the yard, so the floor turns from #112233
    // to #445566, while its own motes keep #112233. Its "props" replace the yard's list instead of
    // adding to it.
    const Ptr<const Json> places = Load(R"({
        "yard": {"plain": "#aabbcc", "floor": {"color": "#112233"}, "props": [["log", 1]]},
        "alley": {"on": "yard", "props": [["fence", 2]], "motes": [{"color": "#112233"}], "recolor": {"#112233": "#445566"}}})");
    const Json &yard = (*places)["yard"], &alley = (*places)["alley"];
    EXPECT_EQ(alley["plain"].Text(), "#aabbcc");
    EXPECT_EQ(alley["floor"]["color"].Text(), "#445566");
    EXPECT_EQ(alley["motes"][0]["color"].Text(), "#112233") << "its own colours are meant as they are";
    ASSERT_EQ(alley["props"].size(), 1u);
    EXPECT_EQ(alley["props"][0][0].Text(), "fence");
    EXPECT_EQ(yard["floor"]["color"].Text(), "#112233");
}

TEST_F(PlaceTableTest, ThePlaceBelowHasToBeThereAndWhole) {
    EXPECT_THROW(Load(R"({"alley": {"on": "yard"}})"), std::runtime_error);
    // Two places that rest on each other never reach a ground, so loading has to fail.
    EXPECT_THROW(Load(R"({"yard": {"on": "alley"}, "alley": {"on": "yard"}})"), std::runtime_error);
}
