/*
 * Runs the quest system on small stories written as JSON, without a field or a screen. Begin()
 * loads a story into system, the tests move its quests with AcceptQuest(), Finish() and
 * CompleteQuest(), and then compare states, saved records, heard events or the context that Sync()
 * returns. Several tests share the story in Chain, where order matters: a quest can't open before
 * the one ahead of it is completed, and Finish() reaches only targets of the current step.
 */
#include "core/MersenneTwister.h"
#include "data/AdventureSyncContext.h"
#include "tests/adventure/AdventureFixture.h"

namespace game {
namespace {

using State = QuestStateType;

class QuestTest : public AdventureFixture {
protected:
    std::string Targets(int32_t quest) {
        std::string all;
        Q(quest).ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::All,
                                                       [&](const QuestObjectiveTargetContext& c) {
            // The first number is the target's distance from the start of the objective's list, so
            // it tells which target was drawn. The closing space parts one entry from the next,
            // and the seed test relies on it.
            all += std::to_string(c.targetData - c.objectiveData->targets.data()) + ":" + std::to_string(c.dynamicEntityId) + " ";
        });
        return all;
    }
    bool Finish(int32_t quest, int32_t objective, int32_t target) {
        // found keeps no quest if no current objective has this id and index, and the answer is
        // then false, just as when FinishObjectiveTarget() refuses. target counts among the active
        // targets, not among all in the data.
        QuestObjectiveTargetContext found;
        Q(quest).ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::All,
                                                       [&](const QuestObjectiveTargetContext& c) {
            if (c.objectiveData->id == objective && c.activeTargetIdx == target) found = c;
        });
        return found.quest && Q(quest).FinishObjectiveTarget(found);
    }
    QuestGroupSchema& Record(int32_t gid) { return *system.QuestManager().GetQuestGroupByGid(gid)->Schema(); }
};

std::string Objective(int id, int targets, int active) {
    // Objective(5, 2, 1) gives {"id":5,"activeTargetCount":1,"targets":[{},{}]}: two targets, of
    // which one is in play.
    std::string all = "{\"id\":" + std::to_string(id) + ",\"activeTargetCount\":" + std::to_string(active) + ",\"targets\":[";
    for (int i = 0; i < targets; ++i) all += i ? ",{}" : "{}";
    return all + "]}";
}

/// Three quests: one to fight for, one with two steps, one that needs a level that nobody has.
const std::string Chain = R"({"questGroupDatas":[{"groupId":9,"name":"G","quests":[
    {"questId":1,"name":"Fight"},
    {"questId":2,"name":"Gather","steps":[{"id":21,"objectives":[)" +
                          Objective(3, 3, 3) + "," + Objective(4, 1, 1) + R"(]},{"id":22,"objectives":[)" + Objective(5, 2, 1) + R"(]}]},
    {"questId":3,"name":"Never","requirements":[{"type":"Never"}]}]}]})";

// Writes each event as its number and its ids into one string, so that a single comparison shows
// what came, in which order, and that nothing else came. A step event reads "21001/2/21 ".
struct Ear : IAdventureEventHandler {
    void OnQuestEvent(AdventureEventType type, int32_t id) override { Add(type, {id}); }
    void OnQuestStepEvent(AdventureEventType type, int32_t id, int32_t step) override { Add(type, {id, step}); }
    void OnQuestObjectiveEvent(AdventureEventType type, int32_t id, int32_t step, int32_t objective) override {
        Add(type, {id, step, objective});
    }
    void Add(AdventureEventType type, std::initializer_list<int32_t> ids) {
        heard += std::to_string(int32_t(type));
        for (const int32_t id : ids) heard += "/" + std::to_string(id);
        heard += " ";
    }
    std::string heard;
};

/// A screen that is about to go may still ask after the sign-out.
TEST(StoryTest, IsEmptyUntilSomebodySignsIn) {
    const AdventureMainSystem story;
    EXPECT_EQ(story.QuestManager().GetPlayingMainQuest(), nullptr);
    EXPECT_EQ(story.AreaManager().GetAreaCount(), 0);
    EXPECT_EQ(story.EntityManager().GetAreaRepeatReferenceEntityRelation(0).quest, nullptr);
}

}  // namespace

TEST_F(QuestTest, AChainIsPlayedFromItsBeginningToItsEnd) {
    Begin(Chain);
    Ear ear;
    system.AddEventHandler(ear);
    EXPECT_EQ(Q(1).GetState(), State::Ready);
    EXPECT_EQ(Q(2).GetState(), State::Locked);
    EXPECT_EQ(Q(2).GetStepState(21), QuestStepStateType::Ready);
    EXPECT_FALSE(Q(1).AcceptQuest());  // there is nothing to do in it but to win
    EXPECT_FALSE(Q(2).CompleteQuest());
    EXPECT_TRUE(Q(1).CompleteQuest());
    EXPECT_EQ(Q(2).GetState(), State::Ready);
    EXPECT_TRUE(Q(2).AcceptQuest());
    EXPECT_EQ(Q(2).GetState(), State::InProgress);
    // The handler has been there from the start, so this also shows that winning quest 1 told
    // these three methods nothing.
    EXPECT_EQ(ear.heard, "20001/2 ");
    ear.heard.clear();

    EXPECT_TRUE(Finish(2, 3, 0));
    EXPECT_FALSE(Finish(2, 3, 0));
    EXPECT_TRUE(Finish(2, 3, 2));
    // 196613 is 3 * 65536 + 5, which fits objective 3 in the upper half and bits 0 and 2 in the
    // lower one for the two targets finished so far.
    EXPECT_EQ(Record(9).curStepObjProgs, List<int32_t>{196613});
    EXPECT_EQ(Q(2).GetObjectiveProgress(21, 3), 2);
    EXPECT_EQ(Q(2).GetObjectiveProgress(22, 5), 0);
    EXPECT_TRUE(Finish(2, 3, 1));
    EXPECT_EQ(Q(2).GetObjectiveState(21, 3), QuestObjectiveStateType::Done);
    EXPECT_EQ(Q(2).GetObjectiveState(21, 4), QuestObjectiveStateType::InProgress);
    ear.heard.clear();
    EXPECT_TRUE(Finish(2, 4, 0));
    // The objective is told before the step that it closes. The saved progress goes with the step,
    // and objective 3 still reports its full 3 afterwards, as its step is past.
    EXPECT_EQ(ear.heard, "22001/2/21/4 21001/2/21 ");
    EXPECT_TRUE(Record(9).curStepObjProgs.empty());
    EXPECT_EQ(Q(2).GetObjectiveProgress(21, 3), 3);

    // Objective 5 has two targets but only one active, so one is enough. The quest then waits: it
    // takes a call of its own to complete it.
    EXPECT_TRUE(Finish(2, 5, 0));
    EXPECT_EQ(Q(2).GetState(), State::WaitComplete);
    EXPECT_FALSE(Finish(2, 5, 0));
    EXPECT_TRUE(Q(2).CanComplete() && Q(2).CompleteQuest());
    EXPECT_EQ(Q(3).GetState(), State::Locked);
    const QuestGroup::QuestWithState playing = Q(1).Group().GetPlayingQuestWithState();
    // A locked quest can be the playing one: the group has come as far as quest 3, which never
    // opens.
    EXPECT_EQ(playing.quest, &Q(3));
    EXPECT_EQ(playing.state, State::Locked);
    EXPECT_THROW(Q(2).Group().GetQuestObjectiveProgress(Q(2), 21, 99), std::logic_error);
    // ear lives in this function and system in the fixture, so it has to be taken out before it
    // goes.
    system.RemoveEventHandler(ear);
}

TEST_F(QuestTest, QuestsThatWaitForEachOtherBothWait) {
    // Each asks whether the other is ready, so working out one state leads back to itself, and the
    // answer still has to come. The second group is a SubQuest because main groups would be joined
    // into one.
    Begin(R"({"questGroupDatas":[
        {"groupId":1,"name":"a","quests":[{"questId":1,"name":"A","requirements":[{"type":"FromQuestReady","refQuestId":"B"}]}]},
        {"groupId":2,"name":"b","type":"SubQuest","quests":[{"questId":2,"name":"B","requirements":[{"type":"FromQuestReady","refQuestId":"A"}]}]}]})");
    EXPECT_EQ(Q(1).GetState(), State::Locked);
    EXPECT_EQ(Q(2).GetState(), State::Locked);
}

TEST_F(QuestTest, TheSameTargetsAreDrawnWheneverSomebodyAsks) {
    const auto quest = [](const std::string& objectives) {
        return R"({"questGroupDatas":[{"groupId":1,"name":"G","quests":[{"questId":1,"name":"Q","steps":[{"id":1,"objectives":[)" +
               objectives + "]}]}]}]}";
    };
    const auto record = std::make_shared<QuestGroupSchema>();
    record->gid = record->curQid = record->curStepId = record->randSeed = 1;
    // The account holds this very record, so the new randSeed set further down is there when
    // Begin() runs again.
    account->questGroups = {record};
    Begin(quest(Objective(1, 5, 2)));
    EXPECT_EQ(Targets(1), "2:-275145156 3:-649254245 ");
    EXPECT_EQ(Targets(1), "2:-275145156 3:-649254245 ");

    record->randSeed = 3;
    Begin(quest(Objective(1, 5, 2) + "," + Objective(2, 5, 2)));
    const std::string first = Targets(1);
    std::string places;
    // Takes the first character of each entry, which is enough while places have one digit. The
    // last space brings i to size() and ends the loop; without it find() would give npos, npos + 1
    // is 0, and the loop would start again.
    for (size_t i = 0; i < first.size(); i = first.find(' ', i) + 1) places += first[i];
    EXPECT_EQ(places, "1312");
    EXPECT_EQ(Targets(1), first);
}

TEST_F(QuestTest, TheServerGetsEachChangeOnce) {
    const auto gone = std::make_shared<QuestGroupSchema>();
    gone->gid = 77;
    gone->curQid = 1;
    account->questGroups = {gone};
    Begin(Chain);
    // Sync() also brings account->questGroups to the state that it reports, which is why a later
    // call without any change returns nothing.
    Ptr<AdventureSyncContext> context = system.Sync(*account);
    ASSERT_TRUE(context);
    EXPECT_EQ(context->remQuestGroupIds, List<int32_t>{77});  // the data know it no more
    EXPECT_TRUE(context->addQuestGroups.empty() && account->questGroups.empty());
    Q(1).CompleteQuest();
    context = system.Sync(*account);
    ASSERT_TRUE(context && context->addQuestGroups.size() == 1);
    EXPECT_EQ(context->addQuestGroups[0]->curStepId, QuestGroupSchema::StepIdAsCompleted);
    Q(2).AcceptQuest();
    EXPECT_EQ(context->addQuestGroups[0]->curQid, 1);  // what is on its way doesn't change
    context = system.Sync(*account);
    // The record of group 9 has changed since the last call, so the old one is taken away under
    // its gid, and a single record remains in the account.
    EXPECT_EQ(context->remQuestGroupIds, List<int32_t>{9});
    EXPECT_EQ(account->questGroups.size(), 1u);
    EXPECT_FALSE(system.Sync(*account));
    // A group in its initial state needs no record, so the account ends up without one.
    Q(1).Group().SetInitialState();
    context = system.Sync(*account);
    EXPECT_TRUE(context->addQuestGroups.empty() && account->questGroups.empty());
}

TEST_F(QuestTest, MainGroupsAreOneRoad) {
    Begin(R"({"questGroupDatas":[{"groupId":1,"name":"One","quests":[{"questId":1,"name":"A"}]},
        {"groupId":2,"name":"Side","type":"SubQuest","quests":[{"questId":2,"name":"B"}]},
        {"groupId":3,"name":"Two","quests":[{"questId":3,"name":"C"}]}]})");
    // Groups 1 and 3 are both main ones and become one, with quest 3 at index 1 behind quest 1.
    // The side group between them doesn't count, and gid 3 is no longer found.
    EXPECT_EQ(&Q(3).Group(), system.QuestManager().GetMainQuestGroup());
    EXPECT_EQ(Q(3).Index(), 1);
    EXPECT_FALSE(system.QuestManager().GetQuestGroupByGid(3));
    EXPECT_THROW(Begin(R"({"questGroupDatas":[{"groupId":1,"name":"a"},{"groupId":1,"name":"b","type":"SubQuest"}]})"), std::runtime_error);
}

TEST_F(QuestTest, ConditionsAreWorkedOutInBlocks) {
    Begin(Chain);
    Q(1).CompleteQuest();
    // The cases build on quest 1 being Completed, quest 2 Ready and quest 3 Locked. An empty list
    // holds, an empty "any" block doesn't, and invert on the opening turns the result of the whole
    // block. Quest 99 doesn't exist and so isn't completed, which with invert holds.
    struct {
        const char* conditions;
        bool holds;
    } cases[] = {
        {"[]", true},
        {R"([{"type":"BlockEnterAny"},{"type":"BlockLeave"}])", false},
        {R"([{"type":"BlockEnterAny","invert":true},{"type":"BlockLeave"}])", true},
        {R"([{"type":"BlockEnterAny"},{"type":"Never"},{"type":"BlockEnterAll"},{"type":"Always"},{"type":"Always"},{"type":"BlockLeave"},{"type":"BlockLeave"}])",
         true},
        {R"([{"type":"BlockEnterAny"},{"type":"Never"},{"type":"BlockEnterAll"},{"type":"Always"},{"type":"Never"},{"type":"BlockLeave"},{"type":"BlockLeave"}])",
         false},
        {R"([{"type":"BlockEnterAny"},{"type":"Never"},{"type":"Always"}])", true},  // it never closes: all that follows is in it
        {R"([{"type":"IfQuestCompleted","refQuestId":99}])", false},
        {R"([{"type":"IfQuestCompleted","refQuestId":99,"invert":true}])", true},
        {R"([{"type":"QuestState","refQuestId":2,"questStateAsFlag":6}])", true},
        {R"([{"type":"QuestState","refQuestId":1,"questStateAsFlag":6}])", false},
        {R"([{"type":"QuestRange","refQuestId":1,"questState":"Completed","refQuestId2":2,"questState2":"Ready"}])", true},
        {R"([{"type":"BeforeQuestCompleted","refQuestId":2},{"type":"UntilQuestReady","refQuestId":2},{"type":"FromQuestLocked","refQuestId":3}])",
         true},
        {R"([{"type":"BeforeQuestStepInProgress","refQuestId":2,"refQuestStepId":21}])", true},
        {R"([{"type":"HasAnyEntityFlag","refEntityId":5}])", false},
    };
    for (const auto& c : cases) {
        List<AdventureConditionData> conditions;
        ReadJsonValue(*Json::Parse(c.conditions), *TypeOf<List<AdventureConditionData>>(), &conditions);
        EXPECT_EQ(AdventureConditionChecker::Evaluate(conditions, {system}), c.holds) << c.conditions;
    }
    AdventureConditionData unknown;
    unknown.type = AdventureConditionData_Type::RaidEverCleared;
    // A type that can't be worked out here throws instead of passing for false. Named in the list
    // of ignored types, it lets the condition hold.
    EXPECT_THROW(AdventureConditionChecker::Evaluate(unknown, {system}), std::logic_error);
    const AdventureConditionData_Type ignored[] = {unknown.type};
    EXPECT_TRUE(AdventureConditionChecker::Evaluate(List<AdventureConditionData>{unknown}, {system, nullptr, nullptr, ignored}));
}

}  // namespace game
