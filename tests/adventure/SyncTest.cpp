/*
 * Follows a quest's completion from AdventureQuestProcessor through AdventureSyncController into
 * the account's copy, and checks what holds a sync back. Completing a quest reserves an event.
 * Propagating it runs the entities' behaviors and starts the next quest, and the sync after that
 * records in propagatedQid how far this has come. The last test adds rewards, whose answers from
 * the server may come late. The tests share the fixture's account, which is read to see what was
 * sent.
 */
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/AdventureSyncController.h"
#include "server/GameClient.h"
#include "tests/adventure/AdventureFixture.h"

namespace game {
namespace {

using Report = AdventureSyncController::SyncReport;

/// A player who is signed in, and whose server doesn't matter: what would be sent is what his account's copy gets.
class SyncTest : protected WithClient, public AdventureFixture {
protected:
    // The team must hold the account before syncs start, and the controller is made last because
    // it works on the system that Begin has filled. In the story, A and B carry rewards and B
    // needs both its targets. The entity E cheers when A is completed, and its button leads to
    // point 101 for A.
    SyncTest() {
        Session::Instance().Init(team);
        team->adventure = account;
        Begin(R"({"questGroupDatas":[{"groupId":9,"name":"G","quests":[
                {"questId":1,"name":"A","rewardAchievementId":501},
                {"questId":2,"name":"B","steps":[{"id":1,"objectives":[{"id":1,"activeTargetCount":2,"targets":[
                    {"rewardAchievementId":502},{"rewardAchievementId":503}]}]}]},
                {"questId":3,"name":"C"}]}],
            "entityGroupDatas":[{"entities":[{"staticEntityId":1,"name":"E","behaviors":[
                {"name":"cheer","evt":{"type":"OnCompleteQuest","refQuestId":"A"},"actions":[{}]},
                {"evt":{"type":"OnClickActionButton"},"actions":[{"type":"ShowAdventureEntryPopup","refWorldPointUid":101,"refQuestId":"A"}]}]}]}]})");
        AdventureSyncController::CreateController(system);
    }
    ~SyncTest() override {
        // A test may have pointed this at a local object that is gone by now, so the old value
        // goes back before anything else is torn down.
        AdventureSurroundings::current = before;
        AdventureSyncController::DestroyController();
        Session::End();
    }
    AdventureSyncController& Sync() { return *AdventureSyncController::Instance(); }
    // Null until a first sync has written the quest group into the account.
    const QuestGroupSchema* Sent() const { return account->questGroups.empty() ? nullptr : account->questGroups[0].get(); }

    Ptr<TeamSchema> team = std::make_shared<TeamSchema>();
    AdventureSurroundings* before = AdventureSurroundings::current;
};

}  // namespace

TEST_F(SyncTest, TheServerLearnsOfACompletionBeforeItsConsequences) {
    EXPECT_TRUE(AdventureQuestProcessor::CompleteQuest(Q(1)));
    ASSERT_TRUE(Sent());
    EXPECT_EQ(Sent()->curStepId, QuestGroupSchema::StepIdAsCompleted);
    // The completion is sent while its event is still waiting. Were the program to end here, the 0
    // would show the next sign-in that the event of quest 1 is still to be raised.
    EXPECT_EQ(Sent()->propagatedQid, 0);
    EXPECT_EQ(Q(2).GetState(), QuestStateType::Ready);
    EXPECT_EQ(AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents(), 1);
    EXPECT_EQ(handler.Log(), "begin E.cheer, do cheer 0, end E.cheer");
    EXPECT_EQ(Q(2).GetState(), QuestStateType::InProgress);
    // One frame is enough for the controller to send the rest by itself, which is why the sync
    // asked for below finds nothing to do.
    app.Frame(0.03f);
    EXPECT_EQ(Sent()->curQid, 2);
    EXPECT_EQ(Sent()->propagatedQid, 1);
    EXPECT_EQ(Sync().DoSync(0), Report::NotRequired);
    EXPECT_EQ(AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents(), 0);
}

TEST_F(SyncTest, AnEventThatTheProgramsEndCameBeforeIsRaisedAgain) {
    const LogCapture log;
    AdventureQuestProcessor::CompleteQuest(Q(1));
    // Starting over on the same account drops the reserved event, so the next call raises none.
    // What is left is the account's record: quest 1 completed, nothing propagated. From that the
    // missed event is reserved again.
    system.Init(Story(R"({"questGroupDatas":[{"groupId":9,"name":"G","quests":[{"questId":1,"name":"A"},{"questId":2,"name":"B"}]}]})"),
                account,
                nullptr);  // the next sign-in
    EXPECT_EQ(AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents(), 0);
    AdventureQuestProcessor::ReserveMissedOnCompleteQuestEvent();
    EXPECT_EQ(AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents(), 1);
    AdventureQuestProcessor::ReserveMissedOnCompleteQuestEvent();  // raised, and not sent yet
    EXPECT_EQ(AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents(), 0);
}

TEST_F(SyncTest, NothingGoesOutInTheMiddleOfAScene) {
    Sync().OnEnterCustomSyncBlock("ShowCutscene:Dawn");
    // Gives the sync something to send, so that the block is what stops it.
    system.PlayContext().SetCurrentPosition(1, 2);
    EXPECT_EQ(Sync().DoSync(0), Report::InSyncBlock);
    EXPECT_TRUE(Sync().GetCustomSyncBlockInfoWithString("showcutscene:", AdventureSyncController::StringMatchType::StartsWith));
    // Another name must not end the block, so one is still running. With 1 in place of 0, DoSync
    // goes through all the same.
    Sync().OnLeaveCustomSyncBlock("ShowCutscene:Dusk");
    EXPECT_EQ(Sync().RunningSyncBlockCount(), 1);
    EXPECT_EQ(Sync().DoSync(1), Report::SuccessWithRequest);
    Sync().OnLeaveCustomSyncBlock("ShowCutscene:Dawn");

    const EntityData& entity = E(1).Data();
    // All three are alike in content, so their addresses are what tells them apart. Blocks 0 and 1
    // are entered; leaving with 2 ends block 1, leaving with 0 ends the other, and none remains.
    const EntityActionData actions[3];
    for (const int action : {0, 1}) Sync().OnEnterEntitySyncBlock(entity, entity.behaviors[0], &actions[action]);
    Sync().OnLeaveEntitySyncBlock(entity, entity.behaviors[0], &actions[2]);  // not one of them: the last such goes
    Sync().OnLeaveEntitySyncBlock(entity, entity.behaviors[0], &actions[0]);
    EXPECT_EQ(Sync().RunningSyncBlockCount(), 0);

    E(1).SetFlag(1);
    Sync().ReserveSync();
    // A flag whose event is still pending holds back an ordinary sync, but not SyncImmediately,
    // after which the entity is in the account.
    EXPECT_EQ(Sync().DoSync(0), Report::PendingEntityFlagEvents);
    Sync().SyncImmediately(0);
    EXPECT_EQ(account->entities.size(), 1u);
}

TEST_F(SyncTest, WhatWasWonIsCompletedAndEachRewardClaimedOnce) {
    // Stands in for the server: it notes each claim and keeps the callback, so that the test
    // decides when the answer comes.
    struct Screens : AdventureSurroundings {
        void CompleteAchievement(const Quest&, int32_t id, Func<void()> done) override {
            claims.push_back(id);
            waiting.push_back(done);
        }
        std::vector<int32_t> claims;
        std::vector<Func<void()>> waiting;
    } screens;
    AdventureSurroundings::current = &screens;
    const auto point = std::make_shared<WorldPointSchema>();
    point->pointUid = 101;
    // Quest A is won through this rank, since the entity's popup action ties A to point 101.
    point->SetRank(3, 0);
    account->points = {point};

    int done = 0;
    AdventureQuestProcessor::ProcessWhileAdventure({}, 0, [&] { ++done; });
    EXPECT_EQ(Q(1).GetState(), QuestStateType::Completed);
    EXPECT_EQ(screens.claims, std::vector{501});
    // The claim is still open, so no second one goes out and this call is done at once. The first
    // call's callback waits for the answer, which brings the count to 2.
    AdventureQuestProcessor::ProcessWhileAdventure({}, 0, [&] { ++done; });  // a second tap, before the server has answered
    EXPECT_EQ(screens.claims, std::vector{501});
    EXPECT_EQ(done, 1);
    team->adventure = account;
    screens.waiting[0]();
    EXPECT_EQ(done, 2);

    AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents();
    // B asks for two targets, and each is reported as fought. That makes it wait for completion,
    // and the next call completes it.
    Q(2).ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::All, [&](const QuestObjectiveTargetContext& target) {
        AdventureQuestProcessor::ProcessOnBattleEnd(&target);
    });
    EXPECT_EQ(Q(2).GetState(), QuestStateType::WaitComplete);
    screens.claims.clear();
    AdventureQuestProcessor::ProcessWhileAdventure({&Q(2)}, 0);
    EXPECT_EQ(Q(2).GetState(), QuestStateType::Completed);
    AdventureMainSystem::DestroySystem();
    // The list is moved out first, so a claim made by an answer can't upset the loop. The first
    // answer is still in it and is given a second time.
    for (const auto& answer : std::exchange(screens.waiting, {})) answer();  // signed out meanwhile
}

}  // namespace game
