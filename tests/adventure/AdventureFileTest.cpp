/*
 * Tests how adventure stories are stored and looked up. The first three tests concern the binary
 * file: its exact bytes, the way there and back, and damaged input; the latter two share the large
 * story that Everything builds. The other two read small stories from JSON, to check that names
 * are turned into numbers and that the relations between entities, quests and points are found.
 */
#include <gtest/gtest.h>

#include "account/adventure/AdventureFile.h"
#include "account/adventure/AdventureNames.h"
#include "account/adventure/DetaildRelations.h"
#include "data/AdventureRecords.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"

namespace game {
namespace {

using AdventureTool::FileHandler;

std::string Hex(std::span<const uint8_t> bytes) {
    std::string text;
    // Two digits and the terminating zero that snprintf adds.
    char digits[3];
    for (const uint8_t byte : bytes) {
        std::snprintf(digits, sizeof digits, "%02X", byte);
        text += digits;
    }
    return text;
}
template <class T>
std::string Written(T record) {
    // A file made without bytes writes what it is called with, and one made from bytes reads into
    // it, as the test of damaged files does.
    AdventureFile file;
    file(record);
    return Hex(file.Take());
}

/// One record of every type that the file knows, each with all that it can carry.
Ptr<AdventureCoreData> Everything() {
    const auto all = std::make_shared<AdventureCoreData>();
    // Goes through the enum's own table of names, so a value added there is covered without a
    // change here.
    const auto every = [](const EnumType* names, auto make) {
        for (const EnumType::Name& name : names->names) make(name.value);
    };
    EntityBehaviorData behavior;
    behavior.name = "말하기";
    behavior.priority = -3;
    every(EnumNames(static_cast<AdventureConditionData_Type*>(nullptr)), [&](int32_t type) {
        AdventureConditionData c;
        c.type = AdventureConditionData_Type(type);
        c.invert = true;
        // Only fields that go with the kind are set. One that the file left out for this type
        // would come back as its default, and the comparison of the whole story would fail.
        switch (KindOf(c.type)) {
            case ConditionKind::EntityFlag:
                // INT32_MIN is the highest flag alone, the bit that makes the number negative.
                c.refEntityId = 11, c.entityFlag = INT32_MIN;
                break;
            case ConditionKind::QuestRange:
                c.refQuestId = 1, c.questState = QuestStateType::Ready, c.refQuestId2 = 2, c.questState2 = QuestStateType::Completed;
                break;
            case ConditionKind::QuestState:
                c.refQuestId = 3, c.questStateAsFlag = 6;
                break;
            case ConditionKind::Quest:
                c.refQuestId = 4;
                break;
            case ConditionKind::QuestStep:
                c.refQuestId = 5, c.refQuestStepId = 6;
                break;
            case ConditionKind::TeamLevel:
                c.teamLevel = 7;
                break;
            case ConditionKind::RaidState:
                c.raidStateAsFlag = 8;
                // A condition on the state of a raid names the raid as well.
                [[fallthrough]];
            case ConditionKind::Raid:
                c.raidType = 9;
                break;
            default:
                break;
        }
        behavior.conditions.push_back(c);
    });
    every(EnumNames(static_cast<EntityActionType*>(nullptr)), [&](int32_t type) {
        EntityActionData a;
        a.type = EntityActionType(type);
        // Speech comes in two forms, by key with targets and as plain text. The Korean text takes
        // several bytes for each character, so a length in characters would not do.
        if (type >= 100 && type < 110) {
            EntityActionSpeechData keyed, plain;
            keyed.textKey = "Key";
            keyed.targets.resize(2);
            keyed.targets[1].type = EntityActionSpeechTargetData_Type::ByEntity;
            keyed.targets[1].refEntityId = 3;
            plain.text = "안녕";
            plain.textKey = Empty;
            a.speechDatas = {keyed, plain};
        } else if (type >= 410 && type < 413) {
            a.memberRaceVars = {49, -5000007};
            // A 1 and no other id: the test of the bytes shows that a 7 is not written as a 7 for
            // AddMembers, so it could not come back.
            a.refEntityId = 1;
        } else if (type == 514) {
            a.cutsceneSceneName = Empty;
            // At 300 characters the length no longer fits into a single byte.
            a.cutsceneName = std::string(300, 'x');
            a.amount = 0.1f;
            a.entityFlag = 2;
        }
        behavior.actions.push_back(a);
    });
    EntityData entity;
    entity.staticEntityId = 7;
    // The behaviour has all its conditions and actions by now, so each type of event is stored
    // with the full set of them.
    every(EnumNames(static_cast<AdventureEventType*>(nullptr)), [&](int32_t type) {
        behavior.evt.type = AdventureEventType(type);
        // Only events numbered between 20000 and 30000 get a quest.
        behavior.evt.refQuestId = type > 20000 && type < 30000 ? 5 : 0;
        entity.behaviors.push_back(behavior);
    });
    every(EnumNames(static_cast<EntityAppearanceData_Type*>(nullptr)), [&](int32_t type) {
        EntityAppearanceData look;
        look.type = EntityAppearanceData_Type(type);
        // The remainder takes the sensor through shapes 0 to 3, of which only 2 and 3 get a size:
        // look type 6 gives shape 2 with sizeX 2.5, look type 5 gives shape 1 with 0.
        look.sensor.type = AdventureShapeData_Type(type % 4);
        look.sensor.sizeX = type % 4 >= 2 ? 2.5f : 0;
        look.raidType = type == 4 ? 6 : 0;
        look.hideAnimEffects = type == 1;
        entity.appearances.push_back(look);
    });
    entity.locations.resize(2);
    entity.locations[0].lookAtSyncEntities = {7, 8};
    entity.locations[1].type = EntityLocationData_Type::Patrol;
    entity.locations[1].patrolRange = 3;
    entity.animations.resize(2);
    entity.animations[0].animName = "wave";
    entity.animations[1].type = EntityAnimationData_Type::MissionSpot;
    entity.timers.resize(1);
    entity.lifetimes.resize(1);
    all->entityGroupDatas.resize(1);
    // The second entity has nothing set, so that defaults make the journey too.
    all->entityGroupDatas[0].entities = {entity, EntityData()};

    QuestObjectiveData objective;
    objective.targets.resize(2);
    // Each target gets what its type carries: a place for the first, an achievement for the one
    // that names an entity.
    objective.targets[0].x = 1.25f;
    objective.targets[1].type = QuestObjectiveTargetData_Type::StaticEntity;
    objective.targets[1].rewardAchievementId = 4;
    QuestStepData step;
    step.objectives = {objective};
    QuestData quest;
    quest.steps = {step};
    quest.requirements = {AdventureConditionData()};
    all->questGroupDatas.resize(1);
    all->questGroupDatas[0].quests = {quest};
    all->areaDatas = {AreaData{2, 1, 3}};
    all->pointDatas = {std::make_shared<WorldPointData>()};
    all->pointDatas[0]->pointType = WorldPointType::None;
    all->pointDatas[0]->openOrder = -1;
    return all;
}

}  // namespace

TEST(AdventureFile, BytesAreThoseThatThePeersWrite) {
    // These strings fix the format. If one of them changes, files written before can no longer be
    // read the same way.
    EXPECT_EQ(Written(AdventureCoreData()), "DEADCCE0DEADCCE100000000DEADCCE100000000DEADCCE100000000DEADCCE100000000");
    QuestObjectiveTargetData target;
    target.type = QuestObjectiveTargetData_Type::StaticEntity;
    target.refEntityId = 7;
    target.rewardAchievementId = 9;
    // After the mark come type 1, entity 7 and achievement 9, four bytes each with the lowest
    // first. The place is left out for this type.
    EXPECT_EQ(Written(target), "DEADCCE0010000000700000009000000");
    // A default String and Empty must stay apart: the first ends in 00, the second in 01 and a
    // length of 00. The next one has length 03, as its single character takes three bytes.
    EXPECT_EQ(Written(String()), "CCE200");
    EXPECT_EQ(Written(String(Empty)), "CCE20100");
    EXPECT_EQ(Written(String("가")), "CCE20103EAB080");
    EntityActionData members;
    members.type = EntityActionType::AddMembers;
    members.refEntityId = 7;
    // 9A010000 is 0x19A, the type 410. The entity's 7 does not appear.
    EXPECT_EQ(Written(members), "DEADCCE09A010000DEADCCE1000000000100");
}

TEST(AdventureFile, EveryRecordComesBackAsItWent) {
    const LogCapture log;  // the two old conditions are mentioned
    const Ptr<AdventureCoreData> story = Everything();
    const std::vector<uint8_t> bytes = FileHandler::Save(*story);
    const Ptr<AdventureCoreData> back = FileHandler::LoadFromServerData(bytes);
    ASSERT_TRUE(back);
    // The JSON texts stand for the records: a member that JSON carries and the file loses shows up
    // as a difference.
    EXPECT_EQ(ToJson(*back), ToJson(*story));
    std::vector<uint8_t> fronted = bytes;
    const std::string_view front = "***Lib:Compiled*";
    // The loader has to find the first record behind this text as well.
    fronted.insert(fronted.begin(), front.begin(), front.end());
    fronted.push_back(99);  // nobody reads on behind the last record
    EXPECT_TRUE(FileHandler::LoadFromServerData(fronted));
}

TEST(AdventureFile, DamagedFilesGiveNothingAndTakeNothing) {
    const LogCapture log;
    const std::vector<uint8_t> whole = FileHandler::Save(*Everything());
    // Cuts fall every 997 bytes, beginning with an empty file. Each must give null, not a story
    // that is half filled.
    for (size_t length = 0; length < whole.size(); length += 997)
        EXPECT_FALSE(FileHandler::LoadFromServerData(std::span(whole).first(length))) << length;
    std::vector<uint8_t> bytes = whole;
    // Two marks of four bytes stand before the first count, so it begins at byte 8. FF FF FF 7F
    // with the lowest byte first is 2147483647, which the loader must refuse although the marks
    // are right.
    for (size_t i = 0; i < 4; ++i) bytes[8 + i] = i == 3 ? 0x7F : 0xFF;  // 2^31 - 1 groups
    EXPECT_FALSE(FileHandler::LoadFromServerData(bytes));
    for (size_t at = 0; at < whole.size(); at += 401) {  // whatever stands there: no crash
        bytes = whole;
        // Turning all eight bits changes the byte whatever it was. The result is not looked at,
        // since a changed number may still make a valid story.
        bytes[at] ^= 0xFF;
        FileHandler::LoadFromServerData(bytes);
    }

    EntityTimerData timer;
    const auto deep = [&](int count) {
        timer.conditions.resize(size_t(count));
        for (auto& condition : timer.conditions) condition.type = AdventureConditionData_Type::BlockEnterAll;
        AdventureFile file;
        file(timer);
        return file.Take();
    };
    // Writing 33 such conditions succeeds; it is the reader that takes 32 and throws at one more.
    const std::vector<uint8_t> fine = deep(32), tooDeep = deep(33);
    EXPECT_NO_THROW(AdventureFile{fine}(timer));
    EXPECT_THROW(AdventureFile{tooDeep}(timer), AdventureFile::Error);
}

TEST(AdventureFile, AuthorsWriteNamesForNumbers) {
    const Ptr<const Json> json = Json::Parse(R"({"pointDatas":[{"name":"Mill","uid":101}],
        "questGroupDatas":[{"quests":[{"questId":7,"name":"Lamps"}]}],
        "entityGroupDatas":[{"entities":[{"staticEntityId":5,"name":"Kew","behaviors":[{"actions":[
            {"type":"ShowAdventureEntryPopup","refWorldPointUid":"Mill","refQuestId":"Lamps"},
            {"type":"SetEntityLocalFlag","refEntityId":"Kew","entityFlag":"LocalFlag1 | LocalFlag31"},
            {"type":"ChangeAnimationState","refEntityIds":["Kew","Nobody"]}]}]}]}]})");
    ASSERT_TRUE(json);
    AdventureCoreData story;
    std::vector<JsonProblem> problems;
    {
        // `names` is handed to neither ReadJson nor WriteJson, so it has to be alive around both.
        // The block ends it before the checks of the plain numbers.
        const AdventureNames names(*json);
        ReadJson(*json, AdventureCoreData::Type, &story, &problems);
        EXPECT_NE(ToJson(story).find("\"refQuestId\":7"), std::string::npos);
        JsonWriter named;
        // The last argument asks for names; ToJson above gives the number 7 for the same quest.
        WriteJson(named, AdventureCoreData::Type, &story, true);
        EXPECT_NE(named.Result().find("\"refQuestId\":\"Lamps\""), std::string::npos);
    }
    const auto& actions = story.entityGroupDatas[0].entities[0].behaviors[0].actions;
    EXPECT_EQ(actions[0].refWorldPointUid, 101);
    // LocalFlag1 is 1 << 1 = 2 and LocalFlag31 is the sign bit, so both together are INT32_MIN |
    // 2.
    EXPECT_EQ(actions[1].entityFlag, INT32_MIN | 2);
    // An unknown name becomes 0 and keeps its place in the list, and one problem tells of it.
    EXPECT_EQ(actions[2].refEntityIds, (List<int32_t>{5, 0}));
    ASSERT_EQ(problems.size(), 1u);
    EXPECT_EQ(problems[0].what, "entity has no \"Nobody\"");
}

TEST(DetaildRelations, TellWhatAChangeTouches) {
    const Ptr<const Json> json = Json::Parse(R"({"questGroupDatas":[{"quests":[{"questId":7},
            {"questId":8,"requirements":[{"type":"IfQuestCompleted","refQuestId":7}],
             "steps":[{"objectives":[{"targets":[{"refEntityId":6}]}]}]}]}],
        "entityGroupDatas":[{"entities":[
            {"staticEntityId":5,"behaviors":[{"conditions":[{"type":"HasAnyEntityFlag","refEntityId":0},{"type":"QuestRange","refQuestId":7,"refQuestId2":8}],
                "actions":[{"type":"ShowAdventureEntryPopup","refWorldPointUid":101,"refQuestId":7},{"type":"SetEntityFlag","refEntityId":6}]}]},
            {"staticEntityId":6,"isTemplate":true,"behaviors":[{"actions":[{"type":"ShowAdventureEntryPopup","refWorldPointUid":102,"refQuestId":7}]}]}]}]})");
    AdventureCoreData story;
    ReadJson(*json, AdventureCoreData::Type, &story);
    const DetaildRelations relations(story);
    using enum DetaildRelations::Element;
    using Ids = std::vector<int32_t>;
    EXPECT_EQ(relations.Modified(Entity, 5, Quest), (Ids{7}));
    // SetEntityFlag names 6. Entity 5 is in the answer too, though no reference names it.
    EXPECT_EQ(relations.Modified(Entity, 5, Entity), (Ids{5, 6}));
    // An entity's id with a minus finds the same entity.
    EXPECT_EQ(relations.Modified(Entity, -5, Point), (Ids{101}));
    // Asked from the quest, the answer is who changes it. Entity 6 has such an action as well but
    // is a template, and so is missing.
    EXPECT_EQ(relations.Modified(Quest, 7, Entity), (Ids{5}));
    // Both ends of the QuestRange condition count.
    EXPECT_EQ(relations.ListenedTo(Entity, 5, Quest), (Ids{7, 8}));
    EXPECT_EQ(relations.ListenedTo(Quest, 8, Quest), (Ids{7}));
    // A target of an objective counts as listened to, even if that entity is a template.
    EXPECT_EQ(relations.ListenedTo(Quest, 8, Entity), (Ids{6}));
    EXPECT_EQ(relations.ListenedTo(Quest, 7, Point), (Ids{101}));
    // The template's own popup for point 102 is left out, which is also why quest 7 gave only 101.
    EXPECT_TRUE(relations.Modified(Entity, 6, Point).empty());
}

}  // namespace game
