/*
 * Checks how rewards are drawn from weighted tables, with seeded random numbers so that results
 * repeat. GotchaSelector::Select takes guaranteed units first, then ordinary ones until the count
 * is reached or the packs are used up. DistributedTables keeps numbers under a name that change
 * with what was drawn, and Save puts them into a folder from which a new object can go on.
 */
#include "account/economy/GotchaSelector.h"

#include <unistd.h>

#include <filesystem>

#include "account/economy/DistributedTables.h"
#include "core/MersenneTwister.h"
#include "data/GotchaRecords.h"
#include "data/RewardRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

/// The marks that the units carry, in the order in which they came.
std::string Marks(const List<Ptr<RewardGenData>>& units) {
    std::string text;
    for (const auto& unit : units) text += std::to_string(unit->point->max) + " ";
    return text;
}

TEST(GotchaSelector, AGuaranteeComesFirstAndTakesAPlace) {
    const auto gotcha = FromJson<GotchaData>(R"({"gotchaId":1,"countRange":{"x":2,"y":2},"guaranteeChances":[500],
        "guaranteeTable":{"groupPacks":[{"groups":[{"chance":1,"units":[{"chance":1,"point":{"max":9}}]}]}]},
        "table":{"groupPacks":[{"groups":[{"chance":60,"units":[{"chance":1,"point":{"max":1}}]},
                                          {"chance":40,"units":[{"chance":1,"point":{"max":2}}]}]}]}})");
    MersenneTwister random(1), same(1);
    // countRange is 2 to 2: the guarantee's 9 takes the first place and leaves one for the table.
    // A twin with the same seed then shows that six random numbers were used; another amount would
    // put later draws out of step.
    EXPECT_EQ(Marks(GotchaSelector::Select(random, *gotcha, {}, nullptr)), "9 1 ");
    for (int i = 0; i < 6; ++i) same.Next();
    EXPECT_EQ(random.Next(), same.Next()) << "servers take six numbers too";
}

TEST(GotchaSelector, FullPacksGiveNoMore) {
    const auto gotcha = FromJson<GotchaData>(R"({"gotchaId":1,"countRange":{"x":5,"y":5},"table":{"groupPacks":[
        {"maxCount":1,"rarityGroup":1,"groups":[{"chance":900,"units":[{"chance":1,"point":{"max":1}}]}]},
        {"maxCount":1,"rarityGroup":2,"groups":[{"chance":100,"units":[{"chance":1,"point":{"max":2}}]}]},
        {"rarityGroup":3,"groups":[{"chance":0,"units":[{"chance":1,"point":{"max":3}}]}]}]}})");
    for (int seed = 0; seed < 20; ++seed) {
        MersenneTwister random(seed);
        DistributedTables tables(0);
        // Five are asked for, but two packs give one each and the third has chance 0, so it ends
        // at two for each seed.
        EXPECT_EQ(GotchaSelector::Select(random, *gotcha, {}, &tables).size(), 2u);
    }
}

TEST(DistributedTables, WhatWasDrawnComesLaterAgain) {
    MersenneTwister random(1);
    DistributedTables tables(0);
    std::vector<int32_t> drawn;
    const auto draw = [&] { drawn.push_back(tables.GetDistributedPartition("a", {900, 100}, 1.01f, random)); };
    draw();
    // The drawn entry stands at 1.01 times its share: 0.9 gives 0.909, and after the next draw 0.1
    // gives 0.101. The other one is at 1.
    EXPECT_NEAR((*tables.Find("a"))[0], 0.909f, 1e-4f);
    EXPECT_EQ((*tables.Find("a"))[1], 1.0f);
    draw();
    EXPECT_EQ((*tables.Find("a"))[0], 1.0f);
    EXPECT_NEAR((*tables.Find("a"))[1], 0.101f, 1e-4f);
    for (int i = 0; i < 6; ++i) draw();
    EXPECT_EQ(drawn, (std::vector<int32_t>{0, 1, 0, 0, 0, 0, 0, 1}));
    // Without a weight above zero there is nothing to choose, which -1 tells.
    EXPECT_EQ(tables.GetDistributedPartition("b", {0, -4}, 1.01f, random), -1);
}

TEST(DistributedTables, ADeviceRemembersThemHoweverLongTheirNames) {
    const String folder = (std::filesystem::temp_directory_path() / ("tables" + std::to_string(getpid()))).string();
    List<int32_t> many = Empty;
    // A hundred three-digit numbers come to 300 digits when spelled out like the first name, more
    // than the 255 bytes that common file systems allow a file name.
    for (int i = 0; i < 100; ++i) many.push_back(100 + i);
    const std::string names[] = {DistributedTables::GetRarityDatabaseName(401, "normal", {900, 100}),
                                 DistributedTables::GetGroupDatabaseName(401, "normal", 3, many)};
    EXPECT_EQ(names[0], "401_normal_rarity{900_100}");

    std::vector<int32_t> together, apart;
    // Both passes start with an empty folder and the same seed; the second makes its tables anew
    // from the folder before each round. The results agree only if what Save wrote carries the
    // state on exactly.
    for (const bool restart : {false, true}) {
        std::filesystem::remove_all(std::string(folder));
        MersenneTwister random(5);
        auto tables = std::make_unique<DistributedTables>(folder);
        for (int i = 0; i < 20; ++i) {
            if (restart) tables = std::make_unique<DistributedTables>(folder);
            for (const std::string& name : names)
                (restart ? apart : together)
                    .push_back(tables->GetDistributedPartition(name, name == names[0] ? List<int32_t>{900, 100} : many, 1.01f, random));
            tables->Save();
        }
    }
    EXPECT_EQ(together, apart);
    std::filesystem::remove_all(std::string(folder));
}

}  // namespace
}  // namespace game
