/*
 * Tests the rules for authored adventure stories and then plays them through. Story() wraps quests
 * and entities, given as JSON text, in the smallest adventure around them: one area, one point,
 * one quest group and one entity group. CheckStory's findings are compared case by case with the
 * expected fault; the real story is read from the content folder, relative to the working
 * directory, and must give no faults either when read or when played.
 */
#include "tools/content/data/Story.h"

#include <gtest/gtest.h>

#include "account/adventure/AdventureNames.h"
#include "data/AdventureRecords.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "tests/team/AccountFixture.h"

namespace content {
namespace {

using namespace game;

Ptr<AdventureCoreData> Story(const std::string& quests, const std::string& entities) {
    const auto json = Json::Parse(R"({"areaDatas":[{"areaId":1}],"pointDatas":[{"name":"P","uid":5,"areaId":1}],
        "questGroupDatas":[{"groupId":1,"name":"G","quests":[)" +
                                  quests + R"(]}],"entityGroupDatas":[{"entities":[)" + entities + "]}]}");
    EXPECT_TRUE(json);
    const auto story = std::make_shared<AdventureCoreData>();
    const AdventureNames names(*json);
    // The names object was made from the same JSON and lives until the return. Nothing here uses
    // it directly, yet the texts refer to quests and entities by name, as in "refQuestId":"Q", so
    // it has to exist before the records are read.
    ReadJson(*json, AdventureCoreData::Type, story.get());
    return story;
}
// Ends each line with a newline, so no faults give an empty text and a single one gives "fault\n".
std::string Joined(const std::vector<std::string>& lines) {
    std::string all;
    for (const std::string& line : lines) all += line + "\n";
    return all;
}

class PlayedStory : public AccountFixture {};

}  // namespace

TEST(StoryRules, WhatWouldStopTheGameIsNamed) {
    // Left open within the objectives list; each case adds its objectives and closes list, step,
    // steps and quest with "]}]}".
    const std::string step = R"({"questId":1,"name":"Q","steps":[{"id":1,"objectives":[)";
    // An entity that offers quest 1, so that cases about objectives don't depend on a quest nobody
    // offers.
    const std::string offers = R"({"staticEntityId":7,"name":"Kew","behaviors":[{"actions":[{"type":"AcceptQuest","refQuestId":1}]}]})";
    // Two entities that set each other off: A answers B's flag 1 by setting 3, and B answers A's
    // flag 2 by setting 1. The circle closes only if setting 3 also counts as setting 2, as it
    // does when flags are bits.
    const std::string fan =
        R"({"staticEntityId":7,"name":"A","behaviors":[{"name":"b","evt":{"type":"OnSetEntityFlag","refEntityId":"B","entityFlag":1},
        "actions":[{"type":"SetEntityFlag","entityFlag":3}]}]},{"staticEntityId":8,"name":"B","behaviors":[
        {"name":"a","evt":{"type":"OnSetEntityFlag","refEntityId":"A","entityFlag":2},"actions":[{"type":"SetEntityFlag","entityFlag":1}]}]})";
    struct {
        std::string quests, entities, fault;
    } cases[] = {
        {R"({"questId":1,"name":"Q"})", "", ""},
        {R"({"questId":1,"name":"Q"},{"questId":1,"name":"R"})", "", "quest R: another has its number 1"},
        {R"({"questId":2,"name":"Old"})", "", "quest Old: was number 1: players' progress would be lost"},
        {step + "]}]}", "", "quest Q: nobody offers it"},
        {step + R"({"id":40000}]}]})", offers, "objectives have numbers from 1 to 32767"},
        {step + R"({"id":3},{"id":3}]}]})", offers, "objective 3 stands twice in its group"},
        {step + R"({"id":3,"activeTargetCount":2,"targets":[{"refEntityId":7}]}]}]})", offers, "2 of 1 targets"},
        {step + R"({"id":3,"targets":[{"type":"StaticEntity","refEntityId":7}]}]}]})", offers,
         "nothing ends a target that always stands there"},
        {R"({"questId":1,"name":"Q","requirements":[{"type":"RaidEverCleared"}]})", "", "quest Q: nobody can decide RaidEverCleared"},
        {R"({"questId":1,"name":"Q","requirements":[{"type":"BlockEnterAny"}]})", "", "don't close as they open"},
        {R"({"questId":1,"name":"Q"})", fan, "its flags lead back to itself"},
    };
    // The numbers as they were kept from before: Old had 1, while its case now gives it 2.
    const StoryIds kept{{"quest Old", 1}};
    for (const auto& c : cases) {
        const bool isOld = c.quests.find("Old") != std::string::npos;
        const auto story = Story(c.quests, c.entities);
        // Only the case with Old is held against the kept numbers. The others are compared with
        // their own, so the rule about changed numbers has nothing to report there.
        const std::string faults = Joined(CheckStory(*story, isOld ? kept : IdsOf(*story), nullptr));
        // An empty fault demands that nothing at all is found; otherwise the expected words must
        // occur, and further faults may stand beside them.
        if (c.fault.empty()) EXPECT_EQ(faults, "");
        else EXPECT_NE(faults.find(c.fault), std::string::npos) << c.fault << "\nfound: " << faults;
    }
}

TEST_F(PlayedStory, CanBePlayedToItsEnd) {
    std::vector<std::string> faults;
    const auto story = ReadStory("content", faults);
    EXPECT_EQ(Joined(faults), "");
    EXPECT_EQ(Joined(PlayStory(story)), "");

    const auto broken = Story(R"({"questId":1,"name":"Q"},{"questId":2,"name":"R"})",
                              R"({"staticEntityId":7,"name":"Kew","lifetimes":[{}],"behaviors":[{"evt":{"type":"OnClickActionButton"},
                                 "actions":[{"type":"ShowAdventureEntryPopup","refWorldPointUid":"P","refQuestId":"Q"}]}]})");
    // Kew's popup leads to Q alone, so R is the only quest without a beginning. The exact
    // comparison also shows that Q causes no complaint.
    EXPECT_EQ(Joined(PlayStory(broken)), "quest R: nobody can begin it\n");
}

}  // namespace content
