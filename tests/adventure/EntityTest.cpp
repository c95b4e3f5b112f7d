/*
 * Checks how entities answer events with their behaviours: which one is chosen, what may interrupt
 * it, how its end is told, and what Sync reports of changed flags and party members. A test
 * usually begins a story made by One, raises an event on an entity or through the system, and
 * compares the handler's log with the expected course. Where the handler waits, the test decides
 * when an action is over and can raise another event in between. The two AdventureCoreUtil tests
 * need no system: they build a stage from two rows and take numbers apart.
 */
#include "account/adventure/AdventureCoreUtil.h"
#include "data/AdventureSyncContext.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"
#include "tests/adventure/AdventureFixture.h"

namespace game {
namespace {

using Event = AdventureEventType;

class EntityTest : public AdventureFixture {};

/// One entity with these behaviours, another that only listens.
std::string One(const std::string& behaviors) {
    return R"({"entityGroupDatas":[{"entities":[{"staticEntityId":1,"name":"A","behaviors":[)" + behaviors +
           R"(]},{"staticEntityId":2,"name":"B"}]}]})";
}

// Event and entity share one number, type * 10 + id, which can be told apart only while ids stay
// below 10: 100111 is event 10011 of entity 1. The flag itself isn't kept.
struct Ear : IAdventureEventHandler {
    void OnEnityEvent(AdventureEventType type, int32_t id) override { heard.push_back(int32_t(type) * 10 + id); }
    void OnEnityFlagEvent(AdventureEventType type, int32_t id, int32_t) override { heard.push_back(int32_t(type) * 10 + id); }
    std::vector<int32_t> heard;
};

}  // namespace

// Of the four, never fails its condition, hers waits for B, and own is the first that fits, so
// late has no turn although it fits as well. As the handler answers at once, both actions and the
// end are logged before the call returns.
TEST_F(EntityTest, TheFirstBehaviourThatFitsAnswers) {
    Begin(One(R"({"name":"never","evt":{"type":"OnClickActionButton"},"conditions":[{"type":"Never"}],"actions":[{}]},
                 {"name":"hers","evt":{"type":"OnClickActionButton","refEntityId":"B"},"actions":[{}]},
                 {"name":"own","evt":{"type":"OnClickActionButton"},"actions":[{},{}]},
                 {"name":"late","evt":{"type":"OnClickActionButton"},"actions":[{}]})"));
    Ear ear;
    system.AddEventHandler(ear);
    E(1).RunBehaviorWithEntityEvent(Event::OnClickActionButton, nullptr, true);
    EXPECT_EQ(handler.Log(), "begin A.own, do own 0, do own 1, end A.own");
    EXPECT_EQ(ear.heard, std::vector{100111});
    // Nobody hears of an event that the one concerned has no answer to.
    E(2).RunBehaviorWithEntityEvent(Event::OnClickActionButton, nullptr, true);
    EXPECT_EQ(ear.heard.size(), 1u);
    // Through the system B's event comes to A as well, where hers refers to B. The direct call
    // before it had asked B alone.
    system.PropagateEntityEvent(2, Event::OnClickActionButton);
    EXPECT_EQ(handler.Log(), "begin A.hers, do hers 0, end A.hers");
    EXPECT_THROW(E(1).RunBehaviorWithEntityEvent(Event::OnAcceptQuest, nullptr, true), std::logic_error);
    // Ear lives on this test's stack, but the system lives until the fixture is destroyed, so it
    // has to be taken out here.
    system.RemoveEventHandler(ear);
}

// The smaller number is the more important: urgent with 2 breaks into talk with 3, while equal
// with 3 changes nothing. Yet gone gets its turn with 9, so the destroy event isn't held back by
// priority.
TEST_F(EntityTest, OnlyWhatIsMoreImportantInterrupts) {
    Begin(One(R"({"name":"talk","priority":3,"evt":{"type":"OnClickActionButton"},"actions":[{},{}]},
                 {"name":"equal","priority":3,"evt":{"type":"OnEnterEntitySensor"},"actions":[{}]},
                 {"name":"urgent","priority":2,"evt":{"type":"OnLeaveEntitySensor"},"actions":[{}]},
                 {"name":"gone","priority":9,"evt":{"type":"OnDestroyEntityObject"},"actions":[{}]})"));
    handler.waits = true;
    std::string ends;
    const auto raise = [&](Event event) {
        E(1).RunBehaviorWithEntityEvent(
            event, [&](IEntityActionHandlerResult r) { ends += r == IEntityActionHandlerResult::Ok ? "+" : "-"; }, true);
    };
    raise(Event::OnClickActionButton);
    raise(Event::OnEnterEntitySensor);
    EXPECT_EQ(handler.Log(), "begin A.talk, do talk 0");
    raise(Event::OnLeaveEntitySensor);
    // Urgent has begun without waiting for talk, so two answers are open and the older one is
    // talk's. Its stop is logged only now, behind urgent's first action.
    handler.Answer();  // the talk learns that its time is over
    EXPECT_EQ(handler.Log(), "begin A.urgent, do urgent 0, stop A.talk");
    EXPECT_EQ(E(1).CurrentBehaviorData()->name, "urgent");
    raise(Event::OnDestroyEntityObject);
    EXPECT_EQ(E(1).CurrentBehaviorData()->name, "gone");
    // Again two answers are open, urgent's first and then gone's. In all, four events bring three
    // ends: two that aren't Ok, and the Ok of gone, which is answered last.
    handler.Answer();
    handler.Answer();
    EXPECT_EQ(ends, "--+");
    EXPECT_FALSE(E(1).CurrentBehaviorData());
}

// Stopping logs the stop at once, but the actions go on: the first answer starts action 1 and the
// second finishes it. Neither may log another end or call the callback again, so ends stays 1.
TEST_F(EntityTest, ABehaviourLeftAloneRunsOnAndEndsOnce) {
    Begin(One(R"({"name":"scene","evt":{"type":"OnClickActionButton"},"actions":[{},{}]})"));
    handler.waits = true;
    int ends = 0;
    E(1).RunBehaviorWithEntityEvent(Event::OnClickActionButton, [&](IEntityActionHandlerResult) { ++ends; }, true);
    E(1).EndBehaviorActions(nullptr, nullptr, IEntityActionHandlerResult::Stop, true);  // the field is left
    EXPECT_EQ(handler.Log(), "begin A.scene, do scene 0, stop A.scene");
    handler.Answer();
    handler.Answer();
    EXPECT_EQ(handler.Log(), "do scene 1");
    EXPECT_EQ(ends, 1);

    // A handler that refuses the beginning is told of the stop right away. No action runs, and the
    // callback gets Stop, which brings ends from 1 to 2.
    handler.refuses = true;
    E(1).RunBehaviorWithEntityEvent(Event::OnClickActionButton,
                                    [&](IEntityActionHandlerResult r) { ends += r == IEntityActionHandlerResult::Stop; }, true);
    EXPECT_EQ(handler.Log(), "begin A.scene, stop A.scene");
    EXPECT_EQ(ends, 2);
    EXPECT_FALSE(E(1).CurrentBehaviorData());

    handler.refuses = false;
    E(1).RunBehaviorWithEntityEvent(Event::OnClickActionButton, nullptr, true);
    // The fixture's handler still holds the callback of action 0 when the system is gone. Nothing
    // is asked of the answer but that it returns.
    AdventureMainSystem::DestroySystem();
    handler.Answer();  // signed out meanwhile: nobody is there
}

// Each of the four calls reserves an event, whether it changes a flag or not, and the count
// returned is of events let go, not of behaviours run. Both events of B run any, while own names
// one local flag and runs for just one of the two unset calls. Afterwards nothing is kept, so the
// second round returns 0.
TEST_F(EntityTest, FlagEventsWaitUntilTheyAreLetGo) {
    Begin(One(R"({"name":"any","evt":{"type":"OnSetEntityFlag","refEntityId":"B"},"actions":[{}]},
                 {"name":"own","evt":{"type":"OnUnsetEntityLocalFlag","entityFlag":"LocalFlag1"},"actions":[{}]})"));
    E(2).SetFlag(6);
    E(2).SetFlag(2);  // was set already: an event nevertheless
    E(1).UnsetLocalFlag(1);
    E(1).UnsetLocalFlag(3);
    EXPECT_EQ(handler.Log(), "");
    EXPECT_EQ(system.EntityManager().PropagateReservedEntityFlagEvents(), 4);
    EXPECT_EQ(handler.Log(), "begin A.any, do any 0, end A.any, begin A.any, do any 0, end A.any, begin A.own, do own 0, end A.own");
    EXPECT_EQ(system.EntityManager().PropagateReservedEntityFlagEvents(), 0);
    // Flags are bits: 6 is 4 + 2, so all of 6 are set, but 7 lacks its lowest bit. For
    // CheckFlagAny one common bit is enough.
    EXPECT_TRUE(E(2).CheckFlagAll(6) && !E(2).CheckFlagAll(7) && E(2).CheckFlagAny(7));
}

// A stands before B in the story, so if its bad condition ended the round, B's answer would be
// missing from the log.
TEST_F(EntityTest, OneBadConditionDoesNotKeepTheEventFromOthers) {
    const LogCapture log;
    Begin(R"({"entityGroupDatas":[{"entities":[
        {"staticEntityId":1,"name":"A","behaviors":[{"evt":{"type":"OnAcceptQuest"},"conditions":[{"type":"RaidEverCleared"}]}]},
        {"staticEntityId":2,"name":"B","behaviors":[{"name":"b","evt":{"type":"OnAcceptQuest"},"actions":[{}]}]}]}]})");
    system.PropagateQuestEvent(0, Event::OnAcceptQuest);
    EXPECT_EQ(handler.Log(), "begin B.b, do b 0, end B.b");
}

// One match is enough: quest 7 with step 2 fits by the step, quest 5 with step 9 by the quest.
// Only 7 with 9 fits by neither and runs nothing.
TEST_F(EntityTest, StepEventsNeedTheQuestOrTheStep) {
    Begin(One(R"({"name":"s","evt":{"type":"OnDoneQuestStep","refQuestId":5,"stepId":2},"actions":[{}]})"));
    for (const auto& [quest, step, runs] : {std::tuple{7, 2, true}, {5, 9, true}, {7, 9, false}}) {
        system.PropagateQuestStepEvent(quest, Event::OnDoneQuestStep, step);
        EXPECT_EQ(handler.Log().empty(), !runs) << quest << " " << step;
    }
}

// In the first case a sensor behaviour without actions stands before the click behaviour, and the
// count is 0. Given an action, the sensor behaviour counts itself. The last case shows that a
// click behaviour needs no actions to count.
TEST_F(EntityTest, ASensorAloneShowsNoActionButton) {
    const EntityBehaviorData* buffer[1];
    struct {
        const char* behaviors;
        int count;
    } cases[] = {
        {R"({"evt":{"type":"OnEnterEntitySensor"}},{"evt":{"type":"OnClickActionButton"}})", 0},
        {R"({"evt":{"type":"OnEnterEntitySensor"},"actions":[{"type":"Teleport"}]})", 1},
        {R"({"evt":{"type":"OnClickActionButton","refEntityId":"B"}},{"evt":{"type":"OnClickActionButton"}})", 1},
    };
    for (const auto& c : cases) {
        // Every round begins another story on the same system, so Init has to replace the one
        // before it.
        Begin(One(c.behaviors));
        EXPECT_EQ(E(1).GetRunnableBehaviorsWithActionButtonNonAlloc(buffer), c.count) << c.behaviors;
    }
}

TEST_F(EntityTest, TheServerHearsOfChangedFlagsOnly) {
    // The account is filled before Begin, since Init takes the known flags from it: B starts with
    // 4, and setting 1 makes 5. A changed entity is sent as a removal and an addition with its
    // whole flag, and Sync writes the same into the account. Setting 1 once more changes nothing,
    // so there is no context to send.
    account->entities = {std::make_shared<EntitySchema>(), std::make_shared<EntitySchema>()};
    account->entities[0]->eid = 1;  // with no flag: as good as none
    account->entities[1]->eid = 2;
    account->entities[1]->flag = 4;
    Begin(One(""));
    const auto sync = [&] {
        const Ptr<AdventureSyncContext> context = system.Sync(*account);
        return context ? ToJson(*context) : "";
    };
    EXPECT_EQ(sync(), R"({"play":null,"remEntityIds":[1],"addEntities":[],"remQuestGroupIds":[],"addQuestGroups":[]})");
    EXPECT_EQ(account->entities.size(), 1u);
    E(2).SetFlag(1);
    EXPECT_EQ(sync(), R"({"play":null,"remEntityIds":[2],"addEntities":[{"eid":2,"flag":5}],"remQuestGroupIds":[],"addQuestGroups":[]})");
    E(2).SetFlag(1);
    EXPECT_EQ(sync(), "");
    EXPECT_EQ(account->entities[0]->flag, 5);
}

TEST_F(EntityTest, PartyMembersAreThereOnceInTheirLastCostume) {
    Begin(One(""));
    PlayContext& play = system.PlayContext();
    constexpr int32_t R = 49, S = 7, InCostume = 5000049;
    const auto members = [&] {
        std::string all;
        play.ForEachMembersWithCostume([&](int32_t member) { all += std::to_string(member) + " "; });
        return all;
    };
    // 49 and 5000049 are the same member in different dress: adding 5000049 takes the place of
    // -49, and removing plain 49 takes 5000049 away. Once the costume is known, neither adding its
    // negative number nor removing -49 changes the party.
    play.SetNewMembers({-R, S});
    play.ChangeMembers({}, {InCostume});
    EXPECT_EQ(members(), "7 5000049 ");
    play.ChangeMembers({}, {-InCostume});
    EXPECT_EQ(members(), "7 5000049 ");
    // ContainsMember finds R in whatever costume, while ContainsMemberWithCostume wants the very
    // number that is listed.
    EXPECT_TRUE(play.ContainsMember(R) && play.ContainsMemberWithCostume(InCostume) && !play.ContainsMemberWithCostume(R));
    play.ChangeMembers({-R}, {});
    EXPECT_EQ(members(), "7 5000049 ");
    play.ChangeMembers({R}, {});
    EXPECT_EQ(members(), "7 ");
    ASSERT_TRUE(system.Sync(*account));
    EXPECT_EQ(account->play->memberRaceVars, List<int32_t>{S});
    EXPECT_FALSE(system.Sync(*account));
}

// The enemies and the weight of their levels come from source, the rewards and the weight of gold
// from reward, and the id is the last argument. The type isn't taken over: a Defense stage becomes
// a Normal one. The levels must be written into a copy, since source is a row that others read,
// too.
TEST(AdventureCoreUtil, ARepeatedBattleIsFoughtAtOneStageAndPaysAsAnother) {
    const auto read = [](const char* json) {
        const auto stage = std::make_shared<StageData>();
        ReadJson(*Json::Parse(json), StageData::Type, stage.get());
        return stage;
    };
    const auto source = read(R"({"stageId": 104010, "stageType": "Defense", "repeatBalanceData": {"weightMobLevel": 1.5, "weightGold": 9},
        "enemies": [{"raceType": 5, "level": {"x": 3, "y": 5}}], "rankObjectives": [{"condition": 8}, {"condition": 20}]})");
    const auto reward = read(R"({"stageId": 104020, "repeatBalanceData": {"weightGold": 2.5, "weightHexp": 3},
        "rewardGens": [{"type": 101, "point": {"min": 1, "max": 3}}, {"type": 400, "item": {"itemType": 25001}}, {"type": 400, "item": {"itemType": 52}}],
        "rewardGensForPerfectRank": [{"type": 101}]})");
    const Ptr<StageData> stage = AdventureCoreUtil::GetRepeatStageData(1, *source, *reward, 9000010);
    EXPECT_EQ(stage->stageId, 9000010);
    EXPECT_EQ(stage->stageType, StageType::Normal);
    EXPECT_EQ(stage->enemies[0]->level->x, 4);  // 4.5 to the even one
    // The weight is 1.5, so 5 becomes 7.5, and here the even neighbour is the upper one, 8.
    EXPECT_EQ(stage->enemies[0]->level->y, 8);
    EXPECT_EQ(source->enemies[0]->level->x, 3) << "the row itself was changed";
    ASSERT_EQ(stage->rewardGens.size(), 2u) << "materials are no reward here";
    // The weight is the 2.5 of reward, not the 9 of source: 1 becomes 2.5 and then 2, 3 becomes
    // 7.5 and then 8.
    EXPECT_EQ(stage->rewardGens[0]->point->min, 2);
    EXPECT_EQ(stage->rewardGens[0]->point->max, 8);
    EXPECT_TRUE(stage->rewardGensForPerfectRank.empty());
    EXPECT_EQ(stage->rankObjectives.size(), 1u);
    EXPECT_TRUE(stage->breakIntoData);
    // Nothing but the source's id differs from the call before, so breakIntoData depends on it:
    // set for 104010, not for 104009.
    source->stageId = 104009;
    EXPECT_FALSE(AdventureCoreUtil::GetRepeatStageData(1, *source, *reward, 9000010)->breakIntoData);
}

TEST(AdventureCoreUtil, NumbersSayWhatTheyMean) {
    using U = AdventureCoreUtil;
    // The parts are read by their place in the number: 9003021 holds area 3 and type 2, and 1203
    // below holds theme 12 and local 3. A number that is no repeat stage, such as 9000021, gives
    // -1 instead of a type.
    EXPECT_EQ(U::GetRepeatAreaAndType(9003021).area, 3);
    EXPECT_EQ(U::GetRepeatAreaAndType(9003021).type, 2);
    EXPECT_TRUE(U::IsRepeatPoint(9099990) && !U::IsRepeatPoint(9099991));
    EXPECT_EQ(U::GetRepeatStageType(9000020), 2);
    EXPECT_EQ(U::GetRepeatStageType(9000021), -1);
    EXPECT_EQ(U::GetAreaTheme(1203), 12);
    EXPECT_EQ(U::GetAreaLocal(1203), 3);
    List<EntityLocationData> places = Empty;
    places.resize(4);
    // Areas 5 and 7 have two places each, and the tie goes to 5, which stands first in the list.
    for (const auto& [i, area] : {std::pair{0, 5}, {1, 7}, {2, 7}, {3, 5}}) places[size_t(i)].areaId = area;
    EXPECT_EQ(U::GetMajorAreaFromLocationDataArray(places, -1), 5);
    QuestData quest;
    quest.name = "MainQuest_3_12";
    EXPECT_EQ(U::ParseMainQuestNumbers(quest).number, 12);
    // Another word in front, a missing second number and one that isn't a number are all refused
    // by an exception, not answered with zeros.
    for (const char* wrong : {"Glue_1", "MainQuest_3", "MainQuest_3_x"}) {
        quest.name = wrong;
        EXPECT_THROW(U::ParseMainQuestNumbers(quest), std::invalid_argument) << wrong;
    }
    List<EntityActionData> actions = Empty;
    actions.resize(5);
    EXPECT_EQ(U::EntityActionIndexOfActionType(actions, EntityActionType::None, 10, -1, false), 4);
    EXPECT_EQ(U::EntityActionIndexOfActionType(actions, EntityActionType::None, 2, 2), -1);
}

}  // namespace game
