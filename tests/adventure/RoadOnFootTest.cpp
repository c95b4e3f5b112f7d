/*
 * Plays the running game as a person would and looks at what comes of it: Do() carries out a
 * script of taps, waits and sleeps, and FramesUntil() lets frames pass until a condition holds. A
 * test begins on the road or in the camp, often skips ahead with "road" and a number, and then
 * reads the state from singletons such as Stage, AdventureMainSystem and SpecialQuestManager. The
 * sandbox counts which requests were executed, which shows that nothing is paid or fought twice.
 * Loading and answers take frames, so each step has to wait for the one before.
 */
#include <set>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/EntityManager.h"
#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/hud/OffScreenIndicator.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/app/Application.h"
#include "engine/model/Model.h"
#include "engine/ui/UICollider.h"
#include "platform/Attribution.h"
#include "platform/PlatformPlugin.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureLayoutBuilder.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/field/StartAdventureBattleUtil.h"
#include "screens/adventure/field/UIHeadMark.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/packs/SpecialQuestRunner.h"
#include "screens/adventure/packs/UISpecialQuestPackPopup.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/UIQuestAcceptancePopup.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "screens/adventure/quests/UISubQuestDetailPopup.h"
#include "screens/item/TouchTooltip.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/progress/DeedWays.h"
#include "screens/report/ReportView.h"
#include "server/GameClient.h"
#include "sound/BackgroundSoundManager.h"
#include "tests/adventure/RoadWalker.h"
#include "tests/data/PointsIn.h"
#include "ui/UIBlockerManager.h"

namespace game {

class RoadOnFootTest : public RoadWalker {
protected:
    /// One of the inn, once so many lamps burn.
    void OpenList(int32_t list, int lamps) {
        // An ASSERT that fails here leaves only this helper, not the test that called it. Callers
        // therefore ask HasFailure() before they go on with a list that may not be open.
        BeginOnTheRoad();
        ASSERT_EQ(Do("road " + std::to_string(lamps)), "");
        // Shared with the callback, which may still come after a failed wait has ended this
        // function. The popup is shown only once the list has been picked.
        const auto isPicked = std::make_shared<bool>(false);
        SpecialQuestManager::EnsureQuestPackPicked(list, [isPicked](bool done) { *isPicked = done; });
        ASSERT_TRUE(FramesUntil([&] { return *isPicked; }));
        UISpecialQuestPackPopup::Show(list, nullptr);
    }
};

TEST_F(RoadOnFootTest, WhoWalksAlongStandsByTheRoadOnlyWhileAQuestIsHis) {
    BeginOnTheRoad();
    TeamSchema& team = Team();
    constexpr int32_t Burrel = 9;
    // The squad's slot finds its actor by _id, so the same name goes into the schema and into slot
    // 1. The race is what walks() looks for in the party.
    const auto hero = std::make_shared<ActorSchema>();
    hero->_id = "burrel";
    hero->race = Burrel;
    team.actors.push_back(hero);
    team.GetSquad(0)->slots[1]->actorId = hero->_id;
    Do("field 2");
    const auto walks = [] {
        const auto party = Stage::Instance() ? Stage::Instance()->ControlGroup() : nullptr;
        // There may be no stage or group yet while the field loads, and the party may hold empty
        // places; both count as "doesn't walk".
        return party &&
               std::ranges::any_of(party->Actors(), [](const auto& actor) { return actor && actor->Parameter().RaceType() == Burrel; });
    };
    const auto stands = [] {
        bool isThere = false;
        AdventureEntityObject::ForEachEntityObject([&](const AdventureEntityObject& object) {
            // An object that is marked for destruction is still visited for a while, so only the
            // others count as standing there.
            isThere |= !object.isLazyDestruction && object.Entity().Data().name == "Wood_Burrel";
        });
        return isThere;
    };
    ASSERT_TRUE(FramesUntil([] { return AdventureMainSystem::Instance().PlayContext().CurrentAreaId() == 2 && Stage::PlayerActor(); }));
    // Both halves are asked in the same frame: it isn't enough that each comes true at some time,
    // as he must not be seen twice or not at all in the end.
    EXPECT_TRUE(FramesUntil([&] { return walks() && !stands(); }));

    Quest* snail = AdventureMainSystem::Instance().QuestManager().GetQuestByName("Side_30204");
    Do("road 99");  // he asks late in the story
    ASSERT_EQ(snail->GetState(), QuestStateType::Ready);
    // With the quest ready he has to stand by the road to ask, so he leaves the party although he
    // is still in the squad.
    EXPECT_TRUE(FramesUntil([&] { return stands() && !walks(); }));
    snail->AcceptQuest();
    // Only targets in progress are visited, and finishing them directly spares the walk to each.
    // CompleteQuest() follows when none is left open.
    snail->ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::OnlyInProgress,
                                                 [&](const auto& target) { snail->FinishObjectiveTarget(target); });
    snail->CompleteQuest();
    AdventureLayoutBuilder::Invalidate();
    EXPECT_TRUE(FramesUntil([&] { return walks() && !stands(); }));
}

TEST_F(RoadOnFootTest, ThePartyStaysWhereItStoodWhoeverLeads) {
    BeginOnTheRoad();
    // Slot 3 becomes the one leader: the mark is taken from the other slots first, so that two
    // never have it.
    for (const auto& slot : Team().GetSquad(0)->slots) slot->isControlActor = false;
    Team().GetSquad(0)->slots[3]->isControlActor = true;
    const auto lookElsewhere = [&] {
        EXPECT_EQ(Do("tap Back\n wait CampView"), "");
        EXPECT_TRUE(IsInCamp());
        ViewLoader::Instance().Push(ViewType::AdventureView);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) && Stage::PlayerActor(); }));
        return Stage::PlayerActor() ? Stage::PlayerActor()->Position() : Vec3();
    };
    // The first trip into the camp and back brings the new leader onto the field, and only the
    // second is measured. Comparing with the place before the first trip would mix the change of
    // leader with the return.
    const Vec3 before = lookElsewhere();
    EXPECT_LT(Length(lookElsewhere() - before), 0.5f);
}

TEST_F(RoadOnFootTest, WhoeverHasChosenTheStickWalksWithItFromTheStart) {
    BeginOnTheRoad();
    // Set before the field is left and entered again, so the stick has to work from the option
    // alone, without anybody touching the settings on the field.
    GameOptionManager::Instance().SetPlayerControllerType(PlayerControllerType::Joystick);
    ASSERT_EQ(Do("tap Back\n wait CampView"), "");
    ASSERT_TRUE(IsInCamp());
    ViewLoader::Instance().Push(ViewType::AdventureView);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) && Stage::PlayerActor(); }));
    ASSERT_EQ(Do("sleep 1"), "");
    const Vec3 before = Stage::PlayerActor()->Position();
    // The finger goes down at 135 and is drawn 55 to the left, is held there for a second and is
    // then lifted. A finger that stays down would go on steering.
    EXPECT_EQ(Do("finger 2 135 585\n sleep 0.2\n finger 2 80 585\n sleep 1\n finger 2 up"), "");
    EXPECT_GT(Length(Stage::PlayerActor()->Position() - before), 1);
}

TEST_F(RoadOnFootTest, WhoeverLeansOnAWallKeepsAlongIt) {
    BeginOnTheRoad();
    GameOptionManager::Instance().SetPlayerControllerType(PlayerControllerType::Joystick);
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !UIBlockerManager::IsBlocked(); }));
    // The stick is then drawn 40 to the left and 40 down. The wall takes the way down, and what is
    // left has to carry him along it, away from the gate: his x falls by more than 1.
    const Vec3 before{8.5f, 0, 39.5f};  // below him in the picture runs a wall, with its gate on the right
    Stage::PlayerActor()->SetPosition(before);
    ASSERT_EQ(Do("sleep 1\n finger 2 135 585\n sleep 0.2\n finger 2 95 625\n sleep 1\n finger 2 up"), "");
    EXPECT_LT(Stage::PlayerActor()->Position().x, before.x - 1);
}

TEST_F(RoadOnFootTest, TheCompanyStaysCloseWhereverItStops) {
    BeginOnTheRoad();
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !UIBlockerManager::IsBlocked(); }));
    constexpr float Row = 4.75f;  // on free ground its last one is so far away
    std::vector<Vec3> things;
    // The places are copied first, so that the loops below work on plain positions and hold no
    // objects while the leader is set from one to the next.
    AdventureEntityObject::ForEachEntityObject([&](const AdventureEntityObject& object) { things.push_back(object.Object().Position()); });
    for (const Vec3 thing : things)
        for (const float side : {60, 150, 240, 330}) {
            constexpr float Away = 1.85f;
            IActor& leader = *Stage::PlayerActor();
            leader.SetPosition(PathFinder::SamplePosition(thing + MathHelper::RotateVector({0, 0, 1}, side) * Away, 1));
            leader.LookAt(thing, true);
            for (const auto& companion : Stage::Instance()->ControlGroup()->Actors()) {
                // The place that the companion would take is asked for, not where he stands, so no
                // frames are needed. A thing, wall or edge nearby may draw the row together but
                // mustn't stretch it beyond what it is on free ground.
                const Vec3 place = companion->AISystem().GetAdventureFormationPosition();
                EXPECT_LT(MathHelper::Distance2D(place, leader.Position()), Row) << thing.x << " " << thing.z << " " << side;
            }
        }
}

TEST_F(RoadOnFootTest, LampsAreLitOnTheWay) {
    BeginOnTheRoad();
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(PlayTo("MainQuest_1_1"));
    EXPECT_EQ(sandbox->TimesExecuted("EndAdventureBattle"), 1);
    const auto litLamps = [] {
        int count = 0;
        // Adds a bool for each object, so the result is the number of lit lamps on the field.
        // Waiting for exactly 1 notices a second lit lamp as well as a missing one.
        AdventureEntityObject::ForEachEntityObject(
            [&](const AdventureEntityObject& object) { count += object.AppearanceData().prefabName == "RoadLampLit"; });
        return count;
    };
    EXPECT_TRUE(FramesUntil([&] { return litLamps() == 1; }));
    // Taken after the lamp burns and before the camp, so the check after the return covers both
    // the player's place and the lamp's light.
    const Vec3 before = Stage::PlayerActor()->Position();

    // Into the camp, and out again: everything stands where it stood.
    EXPECT_EQ(Do("tap Back\n wait CampView"), "");
    ASSERT_TRUE(IsInCamp());
    ViewLoader::Instance().Push(ViewType::AdventureView);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) && Stage::PlayerActor(); }));
    // The return is allowed to miss by less than 1, so a small shift to free ground passes, but
    // not a start at the field's entry farther away.
    EXPECT_LT(Length(Stage::PlayerActor()->Position() - before), 1);
    EXPECT_TRUE(FramesUntil([&] { return litLamps() == 1; }));
}

TEST_F(RoadOnFootTest, WhoeverStillStrikesDoesntStrikeTheReportAway) {
    // At 0.05 seconds a frame, 6000 frames are 300 seconds of game time. The bound makes a road
    // that doesn't lead to a report fail with the texts on the screen instead of running on.
    constexpr int Patience = 6000;
    BeginOnTheRoad();
    for (int i = 0; i < Patience && !IsIn(ViewType::ReportView); ++i) {
        App().Frame(0.05f);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        GoOn();
    }
    ASSERT_TRUE(IsIn(ViewType::ReportView)) << Texts();
    const std::string sword = "tap 1177 640\n";  // the report's way out lies where it was
    // Three quick blows at the place of the button must leave the report open for the 20 frames
    // that follow. The same tap, made once more after the texts are there and 2 seconds have gone,
    // has to close it.
    EXPECT_EQ(Do(sword + sword + sword), "");
    Frames(20);
    EXPECT_TRUE(IsIn(ViewType::ReportView));
    EXPECT_EQ(Do("wait \"Next: Broom Steps\"\n wait \"Somebody is sweeping\"\n sleep 2"), "") << "what comes next is promised";
    EXPECT_EQ(Do(sword), "");
    EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); })) << "but he can leave";
}

TEST_F(RoadOnFootTest, TheReportPromisesWhoeverTheStoryLeadsToBeforeTheNextLamp) {
    constexpr int Patience = 6000;
    BeginOnTheRoad();
    ASSERT_TRUE(PlayTo("MainQuest_1_1"));
    // Starts from a road on which the first night is won, so the report that this loop reaches
    // belongs to a later fight, after which the story leads to a person and not to a lamp.
    for (int i = 0; i < Patience && !IsIn(ViewType::ReportView); ++i) {
        App().Frame(0.05f);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        GoOn();
    }
    ASSERT_TRUE(IsIn(ViewType::ReportView)) << Texts();
    EXPECT_EQ(Do("wait \"On we go\"\n tap \"On we go\"\n wait \"Next: Rivetta\"\n wait \"Three small lamps\""), "") << Texts();
}

TEST_F(RoadOnFootTest, WhateverPeopleDoThePlayerIsFreeAfterwards) {
    BeginOnTheRoad();
    // Free means that nothing holds him on any side: no guard on the field, no blocker over the
    // screen, an actor to move and a camera that is switched on.
    const auto isFree = [] {
        const AdventureViewContextNew* field = AdventureViewContextNew::GetCurrentContext();
        const CameraController* camera = CameraController::Instance();
        return field && field->GetGuardFlags() == 0 && !UIBlockerManager::IsBlocked() && Stage::PlayerActor() && camera &&
               camera->Enabled();
    };
    ASSERT_TRUE(FramesUntil(isFree));
    Ptr<Entity> kew;
    AdventureMainSystem::Instance().EntityManager().ForEachEntity([&](Entity& entity) {
        if (entity.Data().name == "Yard_Kew") kew = entity.shared_from_this();
    });
    ASSERT_TRUE(kew);
    // Everything that actions name is missing once, and once something is named that doesn't exist.
    const EntityActionType* const kinds = nullptr;
    // The first round leaves all but the kind unset, the second fills in ids and names that belong
    // to nothing. Each kind of action thus has to cope with both, and new kinds are covered as
    // soon as the enum names them.
    for (const bool namesNothing : {true, false})
        for (const EnumType::Name& kind : EnumNames(kinds)->names) {
            EntityBehaviorData behavior;
            behavior.evt.type = AdventureEventType::OnClickActionButton;
            EntityActionData& action = behavior.actions.emplace_back();
            action.type = EntityActionType(kind.value);
            if (!namesNothing) {
                action.refEntityId = action.refQuestId = action.refWorldPointUid = 987654;
                action.cutsceneName = action.animState = "nothing_like_it";
                action.speechDatas.emplace_back().targets.emplace_back().raceVar = 987654;
            }
            AdventureEntityActionHandler& handler = *AdventureEntityActionHandler::GetInstance();
            // Shared, because an answer may come in a later frame. It is a count and not a flag,
            // so that an action that answers twice is noticed as well as one that never does.
            const auto answers = std::make_shared<int>(0);
            ASSERT_TRUE(handler.OnBeginEntityBehavior(*kew, behavior)) << kind.name;
            // The context points into behavior, which lives until the end of this round. That is
            // why the answer is awaited before the next kind gets its turn.
            EntityActionHandlerContext context;
            context.owner = kew;
            context.behavior = &behavior;
            context.curAction = &action;
            handler.OnEntityAction(context, [answers](IEntityActionHandlerResult) { ++*answers; });
            EXPECT_TRUE(FramesUntil([&] { return *answers > 0; })) << kind.name;
            // Closes what OnBeginEntityBehavior() opened, so the next kind begins anew. The count
            // is read after it, and an answer given a second time on closing would show.
            handler.OnEndEntityBehavior(*kew, behavior, false);
            EXPECT_EQ(*answers, 1) << kind.name;
        }
    // Asked once after all kinds: a guard, a blocker or a camera that any of them left behind
    // shows here.
    EXPECT_TRUE(FramesUntil(isFree)) << Texts();
}

TEST_F(RoadOnFootTest, WhoeverHasWordsOfHisOwnSaysThem) {
    BeginOnTheRoad();
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() != nullptr; }));
    const std::string leader = std::to_string(Stage::PlayerActor()->Parameter().RaceType());
    // Each key exists twice, once plain and once with the leader's race behind it. The two texts
    // differ, so the screen shows which of the two was taken.
    Localizer::AddTable(R"({"Lit": "It is lit", "Lit_)" + leader + R"(": "I lit it", "Wait": "We wait", "Wait_)" + leader +
                        R"(": "I wait"})");
    Ptr<Entity> anybody;
    // Overwritten at each visit, so the last entity remains. Any of them will do, as the line is
    // spoken by the leader and the entity is only the owner of the action.
    AdventureMainSystem::Instance().EntityManager().ForEachEntity([&](Entity& entity) { anybody = entity.shared_from_this(); });
    ASSERT_EQ(Do("wait \"Dry Post\""), "");
    struct {
        EntityActionType kind;
        const char *key, *words;
    } const cases[] = {{EntityActionType::BalloonText, "Lit", "[I lit it]"}, {EntityActionType::Speech, "Wait", "[I wait]"}};
    // Both ways of speaking, the balloon and the speech, have to look for the leader's own words.
    for (const auto& c : cases) {
        EntityBehaviorData behavior;
        EntityActionData& action = behavior.actions.emplace_back();
        action.type = c.kind;
        EntityActionSpeechData& line = action.speechDatas.emplace_back();
        line.textKey = c.key;
        line.targets.emplace_back().type = EntityActionSpeechTargetData_Type::ControlActor;
        EntityActionHandlerContext context;
        context.owner = anybody;
        context.behavior = &behavior;
        context.curAction = &action;
        AdventureEntityActionHandler::GetInstance()->OnEntityAction(context, [](IEntityActionHandlerResult) {});
        EXPECT_TRUE(FramesUntil([&] { return Texts().find(c.words) != std::string::npos; })) << c.key << Texts();
    }
    EXPECT_EQ(Do("gone \"Dry Post\""), "") << "the road's buttons leave the words their room";

    // Where several sentences would do, each is heard before one is heard again.
    EntityBehaviorData behavior;
    EntityActionData& action = behavior.actions.emplace_back();
    action.type = EntityActionType::BalloonText;
    std::set<std::string> left = {"[moth]", "[feet]", "[warm]", "[far off]"};
    // The set holds the texts as Texts() shows them, in brackets, and the keys are the same words
    // without them: "[moth]" becomes "moth". The table below gives each key a text that equals it.
    for (const std::string& words : left) {
        EntityActionSpeechData& line = action.speechDatas.emplace_back();
        line.textKey = String(words.substr(1, words.size() - 2));
        line.targets.emplace_back().type = EntityActionSpeechTargetData_Type::ControlActor;
    }
    Localizer::AddTable(R"({"moth": "moth", "feet": "feet", "warm": "warm", "far off": "far off"})");
    EntityActionHandlerContext context;
    context.owner = anybody;
    context.behavior = &behavior;
    context.curAction = &action;
    // Each round plays the same action once and has to bring at least one sentence not heard so
    // far. If one came again before its turn, nothing would be taken out of left and the wait
    // would fail. With four sentences there are at most four rounds.
    while (!left.empty()) {
        AdventureEntityActionHandler::GetInstance()->OnEntityAction(context, [](IEntityActionHandlerResult) {});
        const auto isHeard = [&] {
            // What was heard earlier is no longer in left, so a balloon that still hangs there
            // from the last round isn't counted again.
            return std::erase_if(left, [&](const std::string& words) { return Texts().find(words) != std::string::npos; }) > 0;
        };
        ASSERT_TRUE(FramesUntil(isHeard)) << Texts();
    }
}

TEST_F(RoadOnFootTest, NobodyIsOfferedATalkWithALampOrASignpost) {
    BeginOnTheRoad();
    struct {
        const char *beside, *offers, *lacks;
    } cases[] = {
        {"Yard_Sign", "Read", "Talk"}, {"Yard_Rivetta", "Talk", "Read"}, {"Yard_Stage_3", "Go on", "Talk"},  // its night hasn't come
    };
    for (const auto& c : cases) {
        // Without this a name missing from the field would leave the player where he was, and the
        // buttons of somebody else would be judged.
        bool isThere = false;
        AdventureEntityObject::ForEachEntityObject([&](const AdventureEntityObject& object) {
            if (object.Entity().Data().name != c.beside) return;
            isThere = true;
            Stage::PlayerActor()->SetPosition(object.Object().Position() + Vec3{0, 0, 1.2f});
        });
        ASSERT_TRUE(isThere) << c.beside;
        EXPECT_EQ(Do("sleep 1"), "");
        EXPECT_EQ(Do(std::string("wait \"") + c.offers + "\""), "") << c.beside;
        // Compares whole texts, so a longer one that only contains the word doesn't count. The
        // button that is offered has been awaited by then, so the list isn't read too early.
        const auto texts = engine::Driver::VisibleTexts(App().GetWorld());
        EXPECT_EQ(std::ranges::count(texts, c.lacks), 0) << c.beside;
    }
}

TEST_F(RoadOnFootTest, WhoeverTapsOnAtOnceTurnsTheLine) {
    BeginOnTheRoad();
    // The tap comes before the speech on purpose: having just touched the screen must not make the
    // speech deaf to the taps that follow.
    ASSERT_EQ(Do("tap 640 300"), "");  // as one who has just touched whom he talks to
    SpeechParam param;
    param.localKey = "code.introvideo1view.1";
    param.waitForInput = param.clickToNext = true;
    SpeechManager& speech = SpeechManager::Instance();
    ASSERT_TRUE(speech.Show(param, nullptr));
    // Five taps, 0.6 seconds apart, have to be enough to turn this line and close it.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Do("sleep 0.6\ntap 640 620"), "");
    EXPECT_FALSE(speech.IsShowing()) << "only after a fight do fingers strike on that mean something else";
}

TEST_F(RoadOnFootTest, AFavourIsPaidOnce) {
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 3"), "");
    // Kept in a member, not a local, and accepted by hand; PlayTo() then goes on until this favour
    // is done.
    favour = AdventureMainSystem::Instance().QuestManager().GetQuestByName("Side_30101");
    ASSERT_TRUE(favour && favour->AcceptQuest());
    // The reward's id comes from the quest's own data, so the test follows if the reward is
    // changed there, and the sum below is read from the same row.
    const int32_t reward = favour->Data().rewardAchievementId;
    ASSERT_TRUE(PlayTo("Side_30101"));
    const TeamSchema& team = Team();
    // The mark on the team and the count of requests are both asked: the first shows that it was
    // paid, the second that it was asked for only once.
    EXPECT_TRUE(FramesUntil([&] { return team.IsCompletedAchievement(reward); }));
    EXPECT_EQ(sandbox->TimesExecuted("CompleteAchievement"), 1);
    const int32_t buttons = PointsIn(RowOf::Achievement(reward)->rewardGens, GameResourceType::Gold);
    EXPECT_EQ(Do(Format("wait \"{0:N0}\"", buttons)), "") << "and the player sees what it was";
}

TEST_F(RoadOnFootTest, ATouchLeadsToWhatIsSoughtAndFindsIt) {
    constexpr int Idle = 100;  // frames
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 3"), "");
    Quest* wheel = AdventureMainSystem::Instance().QuestManager().GetQuestByName("Side_30101");
    ASSERT_TRUE(wheel && wheel->AcceptQuest());
    // Neither on his way nor held up by a blocker: only then does the next tap on the strip mean a
    // new start.
    const auto stands = [] { return !AdventureAutoPathFinder::IsFinding() && !UIBlockerManager::IsBlocked(); };
    ASSERT_EQ(Do("tap \"A wheel for\""), "") << Texts();
    ASSERT_TRUE(FramesUntil([&] { return wheel->GetState() == QuestStateType::WaitComplete; })) << Texts();
    // The favour is found but not yet handed in. For 100 frames nothing may set him walking, since
    // the way back begins with a touch of his own.
    Frames(Idle);
    EXPECT_FALSE(AdventureAutoPathFinder::IsFinding()) << "the way back is his, too";
    ASSERT_TRUE(FramesUntil(stands));
    ASSERT_EQ(Do("tap \"A wheel for\""), "") << Texts();
    // ListenOn() in the condition turns the talk on in each frame; without it the giver's words
    // would stay and the quest would never get past WaitComplete.
    EXPECT_TRUE(FramesUntil([&] {
        ListenOn();
        return wheel->GetState() == QuestStateType::Completed;
    })) << Texts();
}

TEST_F(RoadOnFootTest, WhoeverTouchesAgainOnTheWayIsThereSoonerAndNobodyEndsInsideAnother) {
    constexpr float Shoulders = 0.8f;
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 3"), "");
    ASSERT_TRUE(AdventureMainSystem::Instance().QuestManager().GetQuestByName("Side_30101")->AcceptQuest());
    // Read before the first touch, because the second one makes him faster while he is on his way.
    const float usual = Stage::PlayerActor()->MoveSpeed();
    ASSERT_EQ(Do("tap \"A wheel for\""), "") << Texts();
    ASSERT_TRUE(FramesUntil([] { return AdventureAutoPathFinder::IsFinding(); }));
    ASSERT_EQ(Do("tap \"A wheel for\""), "") << Texts();
    EXPECT_TRUE(AdventureAutoPathFinder::IsFinding()) << "who can't wait doesn't want to stand still";
    // The speed is awaited and not read at once. More than twice the usual one is asked for, so a
    // small change of pace doesn't pass.
    EXPECT_TRUE(FramesUntil([usual] { return Stage::PlayerActor()->MoveSpeed() > 2 * usual; }));
    ASSERT_TRUE(FramesUntil([] { return !AdventureAutoPathFinder::IsFinding(); }));
    // Exactly equal: the old speed has to be put back as it was, and nothing of the hurry may stay
    // with him.
    EXPECT_EQ(Stage::PlayerActor()->MoveSpeed(), usual);

    const std::vector<Ref<IActor>> party = Stage::PlayerGroup()->Actors();
    ASSERT_GT(party.size(), 2u);
    EXPECT_TRUE(FramesUntil([&] {
        for (const auto& one : party)
            for (const auto& other : party)
                if (one.Get() < other.Get() && Length(one->Position() - other->Position()) < Shoulders) return false;
        // Distance alone could hold for a moment while they pass each other, so nobody may be
        // moving either.
        return std::ranges::none_of(party, [](const auto& one) { return one->AnimationSystem().IsMoving(); });
    }));
}

/// Who has said "Not now" and comes back is asked at once.
TEST_F(RoadOnFootTest, WhoeverIsWantedForSomethingElseHasOneArrowStill) {
    BeginOnTheRoad();
    AdventureEntityObject* farthest = nullptr;
    const auto away = [](const AdventureEntityObject& object) {
        return Length(object.Object().Position() - Stage::PlayerActor()->Position());
    };
    AdventureEntityObject::ForEachEntityObject([&](AdventureEntityObject& object) {
        // The one farthest from the leader is taken, as the arrows belong to those who stand
        // outside the picture.
        if (!farthest || away(object) > away(*farthest)) farthest = &object;
    });
    ASSERT_TRUE(farthest);
    const auto arrows = [farthest] {
        std::vector<UIHeadMark*> signs;
        OffScreenIndicatorManager::Instance()->Object().GetAllInChildren(signs, false);
        // Counts the signs whose Whose is this object. Signs of others may be there and change
        // nothing.
        return std::ranges::count(signs, farthest, &UIHeadMark::Whose);
    };
    // The first kind comes back at the end, so going to another mark and returning to the first
    // are both covered. None of the changes may leave the old arrow beside the new one.
    for (const HeadMark wanted : {HeadMark::ArealQuest, HeadMark::SpecialQuest, HeadMark::ArealQuest}) {
        farthest->ShowMark({wanted, MainQuest()});
        Frames(3);
        EXPECT_EQ(arrows(), 1);
    }
}

TEST_F(RoadOnFootTest, WhatWasToldBeforeAQuestionIsToldOnce) {
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 3"), "");
    const auto isAsked = [] { return App().GetWorld().Find<UIQuestAcceptancePopup>() != nullptr; };
    enum { First, Again, AfterSignIn };
    // First hears the talk, Again comes back in the same session, and AfterSignIn shows that it is
    // also remembered when everything has been loaded anew.
    for (const int time : {First, Again, AfterSignIn}) {
        if (time == AfterSignIn) {
            SignInAgain();
            if (!IsIn(ViewType::AdventureView)) ViewLoader::Instance().Push(ViewType::AdventureView);
            ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) && Stage::PlayerActor(); }));
        }
        // Looked up in each round, because kew and asks point into the story, and that is set up
        // again by the sign-in.
        const AdventureMainSystem& story = AdventureMainSystem::Instance();
        Ptr<Entity> kew;
        const EntityBehaviorData* asks = nullptr;
        for (const auto& relation : story.RelationManager().GetEntityAndQuestRelations(*story.QuestManager().GetQuestByName("Side_30101")))
            if (relation.actionData->type == EntityActionType::ShowQuestAcceptancePopup) {
                kew = relation.entity;
                for (const EntityBehaviorData& behavior : kew->Data().behaviors)
                    for (const EntityActionData& action : behavior.actions)
                        if (&action == relation.actionData) asks = &behavior;
            }
        ASSERT_TRUE(asks);
        // A popup or a speech left from before would be counted as heard or block the question.
        ASSERT_TRUE(FramesUntil([] { return !UIPopupBase::GetLastPopup() && !SpeechManager::Instance().IsShowing(); })) << Texts();
        int heard = 0;
        ASSERT_TRUE(kew->RunBehaviorActions(*asks, nullptr));
        ASSERT_TRUE(FramesUntil([&] {
            // Counts frames in which somebody speaks, and only whether there were any matters. The
            // popup has to come in all three rounds, with or without talk before it.
            heard += SpeechManager::Instance().IsShowing();
            ListenOn();
            return isAsked();
        })) << Texts();
        EXPECT_EQ(heard > 0, time == First) << time;
        // Refusing leaves the quest open, so the next round can be asked the same question.
        ASSERT_EQ(Do("sleep 1\n tap \"Not now\"\n gone \"Not now\""), "") << Texts();
    }
}

TEST_F(RoadOnFootTest, OneTouchTellsAWholeChapterWhichPaysOnce) {
    constexpr int32_t NinthName = 1001;
    constexpr int Patience = 6000;  // frames
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 15"), "");
    // Asked before and after: here the chapter can be told, and once it has been told it can't be
    // told again.
    ASSERT_TRUE(SpecialQuestManager::Instance()->CanBeToldNow(NinthName));
    SpecialQuestWay::Tell(NinthName);
    const auto isTold = [] { return SpecialQuestManager::Instance()->GetQuestPackSchema(NinthName)->completedCnt == 1; };
    // FramesUntil() would not do, as popups that the road has brought have to be closed on the way
    // or the telling would stop behind them.
    for (int i = 0; i < Patience && !isTold(); ++i) {
        App().Frame(0.05f);
        std::this_thread::sleep_for(std::chrono::microseconds(200));                           // the server has its own thread
        if (!ListenOn() && UIPopupBase::GetLastPopup()) UIPopupBase::GetLastPopup()->Close();  // what the road has brought
    }
    EXPECT_TRUE(isTold()) << Texts();
    EXPECT_EQ(sandbox->TimesExecuted("CompleteSpecialQuest"), 0) << "nothing interrupts it";
    EXPECT_FALSE(SpecialQuestManager::Instance()->CanBeToldNow(NinthName));
}

TEST_F(RoadOnFootTest, APausedChapterLeavesItsPlaceToOthers) {
    constexpr int32_t NinthName = 1001;
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 15"), "");
    const auto isThere = [] {
        bool found = false;
        AdventureEntityObject::ForEachEntityObject([&found](const AdventureEntityObject& object) {
            const QuestObjectiveTargetContext* target = object.Entity().DynamicContext();
            // Not everybody on the field has a dynamic context, so the pointer is checked first.
            // Those who stand there for a chapter are known by the group of the quest they belong
            // to.
            found = found || (target && target->quest->Group().IsChapter());
        });
        return found;
    };
    // The second round starts from a paused chapter. It has to put its people back on the field,
    // and pausing must again take them away without losing the quest, which stays InProgress.
    for (int i = 0; i < 2; ++i) {  // and it goes on where it stopped
        SpecialQuestWay::Tell(NinthName);
        ASSERT_TRUE(FramesUntil([&] { return isThere(); })) << i << Texts();
        UISpecialQuestPackPopup::CancelSpecialQuestPack(NinthName, true, nullptr);
        EXPECT_TRUE(FramesUntil([&] { return !isThere(); })) << i << Texts();
        EXPECT_EQ(SpecialQuestManager::Instance()->GetStoryQuestGroupByQuestPackType(NinthName)->GetPlayingQuest()->GetState(),
                  QuestStateType::InProgress);
    }
}

TEST_F(RoadOnFootTest, OneTouchOnTheMapLeadsToWhoeverAsksInAnotherField) {
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 3\n field 2"), "");
    const auto isIn = [](int32_t field) {
        // The view and the area alone could hold while a field is still being loaded, so the actor
        // and the end of loading are asked for, too.
        return IsIn(ViewType::AdventureView) && Stage::PlayerActor() && !ViewLoader::Instance().IsLoading() &&
               AdventureMainSystem::Instance().PlayContext().CurrentAreaId() == field;
    };
    ASSERT_TRUE(FramesUntil([&] { return isIn(2); }));
    Quest* wheel = AdventureMainSystem::Instance().QuestManager().GetQuestByName("Side_30101");
    // The relation is looked up for field 1 while the player is in field 2, so the map has to know
    // the giver without his standing there as an object.
    const auto* asks = AdventureMapUtil::GetLiveSubQuestRelation(*wheel, 1, true);
    ASSERT_TRUE(asks);
    EXPECT_TRUE(AdventureMapUtil::AutoFind_Launch(wheel, asks->entity));
    // Two waits: first the other field has to be loaded, then he walks to the giver and the
    // question opens. ListenOn() passes over what is said before it.
    ASSERT_TRUE(FramesUntil([&] { return isIn(1); })) << Texts();
    EXPECT_TRUE(FramesUntil([] {
        ListenOn();
        return App().GetWorld().Find<UIQuestAcceptancePopup>() != nullptr;
    })) << Texts();
}

TEST_F(RoadOnFootTest, GoOnLeadsThroughAFavourNotPastIt) {
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 7\n sleep 1"), "");
    const auto leadsTo = [this](Quest& quest) {
        EXPECT_EQ(Do("wait \"Go on\"\n tap \"Go on\""), "") << Texts();
        const bool isOnItsWay = FramesUntil([&] { return UIQuestChaseSource::FromQuest(&quest)->IsChaseRunning(); });
        // Stopped once it is clear for whom he has set out, so that the next question starts from
        // a player who isn't under way.
        AdventureAutoPathFinder::StopFinding();
        return isOnItsWay;
    };
    QuestManager& quests = AdventureMainSystem::Instance().QuestManager();
    Quest* wheel = quests.GetQuestByName("Side_30101");
    ASSERT_TRUE(wheel && wheel->AcceptQuest());
    // Goes to another view and back, so that "Go on" is judged on a field that was entered after
    // the favour had been accepted.
    ViewLoader::Instance().Push(ViewType::TeamView);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::TeamView); }));
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) && Stage::PlayerActor(); }));
    EXPECT_TRUE(leadsTo(*wheel)) << Texts();

    Quest* paper = quests.GetQuestByName("Side_30103");
    ASSERT_TRUE(paper && paper->AcceptQuest());
    ASSERT_EQ(Do("sleep 1"), "");
    // Both favours are under way now, and the button follows the one accepted last. It stays with
    // it when its targets are done and only the way back is left.
    EXPECT_TRUE(leadsTo(*paper)) << "to its fight: " << Texts();
    paper->ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::OnlyInProgress,
                                                 [&](const auto& target) { paper->FinishObjectiveTarget(target); });
    ASSERT_EQ(paper->GetState(), QuestStateType::WaitComplete);
    ASSERT_EQ(Do("sleep 1"), "");
    EXPECT_TRUE(leadsTo(*paper)) << Texts();
}

/// Nothing of what he seeks stands on a field before he has been there since he signed in.
TEST_F(RoadOnFootTest, TheQuestBookLeadsOnFromTheCampToWhatIsSought) {
    GoToCampAsWorkbench();
    Quest* favour = AdventureMainSystem::Instance().QuestManager().GetQuestByName("Side_30103");
    ASSERT_TRUE(favour->AcceptQuest());
    UISubQuestDetailPopup::Show(*favour);
    // The popup must be gone after the tap, and then the road has to come up from the camp without
    // another touch.
    EXPECT_EQ(Do("wait \"Walk there\"\n tap \"Walk there\"\n gone \"Walk there\""), "");
    EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); })) << Texts();
}

TEST_F(RoadOnFootTest, ALampThatTheCampNamesIsFoughtForWhereItStands) {
    GoToCampAsWorkbench();
    const WorldPointData* lamp = DarkLamp::Find(0);
    ASSERT_TRUE(lamp);
    // BeginAt() is given only the lamp's uid, so finding the field, loading it and walking to the
    // lamp are all left to it.
    ASSERT_TRUE(QuestLead::BeginAt(lamp->uid));
    ASSERT_TRUE(FramesUntil([lamp] {
        ListenOn();
        const auto* popup = App().GetWorld().Find<UIAdventureEntryPopup>();
        // A card of another lamp on the way doesn't count: the uid has to be the one that was
        // asked for.
        return popup && popup->PointData().uid == lamp->uid;
    })) << Texts();
    EXPECT_TRUE(IsIn(ViewType::AdventureView)) << "the road goes on from here";
    EXPECT_EQ(AdventureMainSystem::Instance().PlayContext().CurrentAreaId(), lamp->areaId);
}

TEST_F(RoadOnFootTest, AreasWhereTheStoryGoesOnAreFoundWhileItSeeksSomething) {
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 2"), "");
    // Accepted first, as it is the state in progress, and not only the state ready, in which the
    // filter has to find the quest's area.
    ASSERT_TRUE(AdventureMainSystem::Instance().QuestManager().GetQuestByName("MainQuest_1_3")->AcceptQuest());
    ASSERT_EQ(Do("sleep 1"), "");
    AdventureViewContextNew::GetCurrentContext()->ShowMap();
    // Waiting until another area has gone shows that the filter is at work. The heading followed
    // directly by the yard then shows that the yard heads the filtered list.
    ASSERT_EQ(Do("wait Fields\n tap Fields\n wait Filter\n tap Filter\n wait Story\n tap Story\n gone \"Bobbin Mill\""), "") << Texts();
    EXPECT_NE(Texts().find("[On the map] [Workshop Yard]"), std::string::npos) << Texts();
}

/// Kew says a word by the way while somebody comes back from his squad: that, too, is a lesson.
TEST_F(RoadOnFootTest, ALampsCardIsThereAgainAfterALesson) {
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 4"), "");
    const auto card = [] { return App().GetWorld().Find<UIAdventureEntryPopup>(); };
    constexpr int32_t First = 20101;
    UIAdventureEntryPopup::Show(Team().adventure->GetWorldPoint(First), nullptr);
    ASSERT_EQ(Do("sleep 1\n tap \"Change squad\"\n wait SquadView\n sleep 1"), "") << Texts();
    bool isTaught = true;
    const auto usual = std::exchange<Func<bool()>>(Tutorials::hasRunningOrDelayed, [&isTaught] { return isTaught; });
    EXPECT_EQ(Do("tap Ready\n gone SquadView\n sleep 1"), "") << Texts();
    // The squad is closed but the lesson still runs, so the card has to wait. It comes as soon as
    // isTaught is false, without another tap.
    EXPECT_FALSE(card());
    isTaught = false;
    EXPECT_TRUE(FramesUntil([&] { return card() != nullptr; })) << Texts();
    Tutorials::hasRunningOrDelayed = usual;
}

TEST_F(RoadOnFootTest, OnlyALampThatIsUsedUpSaysWhenItsBattlesComeAgain) {
    BeginOnTheRoad();
    ASSERT_EQ(Do("road 99"), "");
    constexpr int32_t First = 20101;
    const WorldPointRelation& night = AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(First)[0];
    // Completes the first two quests of the road by hand, so that the lamp's card has a second
    // spot to turn to.
    for (const int i : {0, 1}) ASSERT_TRUE(night.quest->Group().GetQuestAt(i)->CompleteQuest());
    ASSERT_EQ(Do("sleep 1"), "");
    // The count and the time are written into the local record below. An answer that came after
    // that could overwrite them.
    ASSERT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }))
        << "the servers' lamps are full, and come with answers";
    const Ptr<WorldPointSchema> lamp = Team().adventure->GetWorldPoint(First);
    // The count reaches the day's maximum, and the last battle is set to now, so this lamp has
    // none left and its time of waiting runs.
    lamp->dailyBattleCnt = AdventureMainSystem::Instance().GetWorldPointData(First)->maxDailyBattleCnt;
    lamp->lastBattleTime = GameClient::Instance().LastTimestamp();
    const auto says = [this](const char* words) { return Texts().find(words) != std::string::npos; };
    UIAdventureEntryPopup* popup = UIAdventureEntryPopup::Show(lamp, nullptr);
    ASSERT_TRUE(FramesUntil([&] { return says("[New battles in"); })) << Texts();
    // The card turns to the next spot. The notice must go with the old lamp and the full number of
    // the new one must appear, so nothing is carried over.
    popup->OnSpotNext();
    EXPECT_TRUE(FramesUntil([&] { return says("[Left today: 5 of 5]") && !says("[New battles in"); })) << Texts();
}

TEST_F(RoadOnFootTest, AListThatIsClosedSaysWhy) {
    BeginOnTheRoad();
    // Nothing of the story has been played, so the list isn't open yet. Its button can still be
    // tapped and leads to the reason.
    UISpecialQuestPackPopup::Show(1, nullptr);
    EXPECT_EQ(Do("wait \"Not yet\"\n tap \"Not yet\"\n wait \"See what it asks for\""), "");
}

TEST_F(RoadOnFootTest, EnterDoesWhatTheGreatButtonSays) {
    GoToCampAsWorkbench();
    EXPECT_EQ(Do("open AdventureView\n sleep 4\n alone\n wait \"Go on\"\n sleep 1\n key enter\n wait \"The wheat came for us\" 60"), "");
}

/// The second errand waits at the board until the first is done.
TEST_F(RoadOnFootTest, GoOnLeadsThroughAListOfTheInnToItsEnd) {
    constexpr int32_t List = 1;
    OpenList(List, 8);
    ASSERT_FALSE(HasFailure());
    ASSERT_EQ(Do("wait \"Take it on\"\n tap \"Take it on\"\n wait \"I'll do it\"\n tap \"I'll do it\"\n gone \"I'll do it\""), "");
    // Closes the list's own popup, which would lie over the road and its buttons.
    UIPopupBase::GetLastPopup()->Close();
    const auto& list = SpecialQuestManager::Instance()->GetQuestPackSchema(List);
    // The first errand is accepted directly; the later ones have to be reached through "Go on" and
    // the answer at the board.
    ASSERT_TRUE(AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(list->gids[0])->GetPlayingQuest()->AcceptQuest());

    bool isNamed = false;
    // At most 300 rounds of half a second, or 150 seconds and the time that the taps take.
    for (int i = 0; i < 300 && !list->IsAllQuestsCompleted(Team()); ++i) {
        const std::string texts = Texts();
        isNamed |= texts.find("[Next: ") != std::string::npos;
        // The order counts: only the first button found is tapped in a round, and "Go on" comes
        // last so that open questions and rewards are answered before he walks on.
        for (const char* answer : {"I'll see to it", "Put away", "Welcome", "Go on"})
            if (texts.find("[" + std::string(answer) + "]") != std::string::npos) {
                Do("tap \"" + std::string(answer) + "\"");
                break;
            }
        Do("sleep 0.5");
    }
    EXPECT_TRUE(list->IsAllQuestsCompleted(Team())) << Texts();
    EXPECT_TRUE(isNamed);
    EXPECT_EQ(Do("wait \"Put away\"\n tap \"Put away\"\n wait \"Go to the inn\""), "");
}

TEST_F(RoadOnFootTest, AListOfTheInnPlaysItselfAndIsPaidOnce) {
    constexpr int32_t List = 1, Another = 2;
    constexpr int Patience = 12000;  // frames
    OpenList(List, 8);
    ASSERT_FALSE(HasFailure());
    SpecialQuestManager& inn = *SpecialQuestManager::Instance();

    // Begun, stopped by its button, and begun again.
    ASSERT_EQ(Do("wait \"Take it on\"\n tap \"Take it on\"\n wait \"Let it run\"\n tap \"Let it run\"\n wait Stop\n tap Stop"), "");
    // The button ends the run, but the errands stay accepted. The player has to get the field
    // back, with an actor and without a blocker.
    EXPECT_FALSE(inn.IsAutoRunning());
    EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) && Stage::PlayerActor() && !UIBlockerManager::IsBlocked(); }));

    // Whoever sets out for something else meanwhile goes there, and isn't called back.
    constexpr int32_t FarLamp = 105;
    ASSERT_TRUE(SpecialQuestWay::Run(List));
    // The start of loading is awaited before its end. Asked at once, the second condition would
    // still hold for the old field, and the test would go on too early.
    ASSERT_TRUE(FramesUntil([] { return ViewLoader::Instance().IsLoading(); }));
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !ViewLoader::Instance().IsLoading() && !UIBlockerManager::IsBlocked(); }));
    EXPECT_TRUE(QuestLead::GoTo(*AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(FarLamp)[0].entity));
    // Setting out for a lamp ends the run at once. After 0.2 seconds he is still on his way there,
    // so the list hasn't taken him back.
    EXPECT_FALSE(inn.IsAutoRunning());
    EXPECT_EQ(Do("sleep 0.2"), "");
    EXPECT_TRUE(AdventureAutoPathFinder::IsFinding()) << Texts();
    ASSERT_TRUE(SpecialQuestWay::Run(List));
    ASSERT_TRUE(FramesUntil([] { return ViewLoader::Instance().IsLoading(); }));
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !ViewLoader::Instance().IsLoading() && !UIBlockerManager::IsBlocked(); }));
    ASSERT_TRUE(inn.IsAutoRunning());
    // The other way to leave the run: the strip of the main story instead of a lamp. The run has
    // been started anew for it and is checked to be on just before.
    EXPECT_TRUE(UIQuestAutoPathFinder::StartPathFinding(*UIQuestChaseSource::FromQuest(MainQuest()), {})) << "the strip of the story";
    EXPECT_FALSE(inn.IsAutoRunning());

    // On foot: the map comes up and shows where to.
    ASSERT_TRUE(SpecialQuestWay::Lead(List));
    ASSERT_TRUE(FramesUntil([] { return ViewLoader::Instance().IsLoading(); }));
    const auto isOnMap = [] {
        return IsIn(ViewType::AdventureView) && *UIAdventureMapContextSwitcher::isOpen && Stage::PlayerActor() &&
               !ViewLoader::Instance().IsLoading();
    };
    ASSERT_TRUE(FramesUntil(isOnMap));
    // A list chosen earlier is still noted here. The tab must show the one for which he comes now,
    // or there would be nothing to walk to.
    AdventureMapGlobalController::Instance().questPackType = Another;  // for which he came first, and which is over
    EXPECT_EQ(Do("sleep 1\n tap \"Nights\"\n sleep 1\n tap \"From the inn\"\n wait \"Walk there\""), "") << Texts();
    EXPECT_EQ(Do("tap OnClickBack"), "") << Texts();
    EXPECT_FALSE(*UIAdventureMapContextSwitcher::isOpen);
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !UIBlockerManager::IsBlocked(); }));

    // A lesson comes first, and the map after it.
    bool isTaught = true;
    const auto usual = std::exchange<Func<bool()>>(Tutorials::hasRunningOrDelayed, [&isTaught] { return isTaught; });
    EXPECT_TRUE(SpecialQuestWay::Lead(List));
    EXPECT_TRUE(FramesUntil([] { return ViewLoader::Instance().IsLoading(); }));
    EXPECT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !ViewLoader::Instance().IsLoading(); }));
    EXPECT_FALSE(*UIAdventureMapContextSwitcher::isOpen);
    isTaught = false;
    EXPECT_TRUE(FramesUntil(isOnMap));
    Tutorials::hasRunningOrDelayed = usual;
    ASSERT_EQ(Do("sleep 1\n tap OnClickBack"), "") << Texts();
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !UIBlockerManager::IsBlocked(); }));

    // The board asks for one of them at a time: for that one for which he came.
    const QuestManager& quests = AdventureMainSystem::Instance().QuestManager();
    // Goes to the board once for each errand and refuses each time, so that all of them are still
    // to be asked for when the next one comes.
    for (const int32_t gid : inn.GetQuestPackSchema(List)->gids) {
        Quest& errand = *quests.GetQuestGroupByGid(gid)->GetPlayingQuest();
        UISubQuestDetailPopup::Show(errand);
        ASSERT_EQ(Do("wait \"Walk there\"\n tap \"Walk there\"\n gone \"Walk there\""), "") << gid << Texts();
        ASSERT_TRUE(FramesUntil([] { return App().GetWorld().Find<UIQuestAcceptancePopup>() != nullptr; })) << gid << Texts();
        // The popup has to name this errand, as the board has several to offer and could just as
        // well show its first.
        EXPECT_NE(Texts().find(AdventureQuestNameHelper::Instance().GetCommonQuestHead(errand).View()), std::string::npos) << Texts();
        App().GetWorld().Find<UIQuestAcceptancePopup>()->No();
        ASSERT_TRUE(FramesUntil([] { return !UIPopupBase::GetLastPopup(); }));
    }

    // He has said yes to one of them already, and what it seeks lies there.
    ASSERT_TRUE(quests.GetQuestGroupByGid(inn.GetQuestPackSchema(List)->gids[0])->GetPlayingQuest()->AcceptQuest());
    ASSERT_EQ(Do("sleep 1"), "");
    *DeedWays::fightsAt = DeedWays::AnyLamp;  // from the book of deeds, and then he did this instead
    ASSERT_TRUE(SpecialQuestWay::Run(List));
    // Whoever looks at the map meanwhile may read it through, and who waits at a lamp; the menu says why it stays shut.
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !ViewLoader::Instance().IsLoading() && !UIBlockerManager::IsBlocked(); }));
    // The menu refuses with a reason while the run is on, but the map opens, and six seconds later
    // the run must not have closed it.
    ASSERT_EQ(Do("tap Menu\n wait \"Not while the list does itself\"\n tap Map\n sleep 6"), "") << Texts();
    EXPECT_TRUE(*UIAdventureMapContextSwitcher::isOpen) << Texts();
    ASSERT_EQ(Do("tap \"Nights\"\n sleep 1\n tap Again\n wait \"Face them\"\n sleep 2"), "") << Texts();
    // A lamp's card is open for two seconds. If the run went on behind it, it could start a battle
    // by itself, and the count would no longer be 0.
    EXPECT_EQ(sandbox->TimesExecuted("StartAdventureBattle"), 0) << Texts();
    ASSERT_EQ(Do("key escape\n gone \"Face them\"\n tap OnClickBack"), "") << Texts();
    bool staysThere = true;
    // 12000 frames of 0.05 seconds are 600 seconds of game time. No button is tapped here: the
    // loop only wins the battles that the run has begun.
    for (int i = 0; i < Patience && inn.IsAutoRunning(); ++i) {
        App().Frame(0.05f);
        staysThere &= AdventureMainSystem::Instance().PlayContext().CurrentAreaId() == 1;
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        const bool isFighting = IsIn(ViewType::BattleView) && BattleView::Instance()->IsPlayed();
        // Decided only while there is no result yet, as the view stays a battle for some frames
        // after the decision.
        if (isFighting && Stage::Instance()->Result() == BattleResult::None) Stage::Instance()->Decide(BattleResult::GameClear);
    }
    EXPECT_FALSE(inn.IsAutoRunning()) << Texts();
    EXPECT_TRUE(staysThere) << "all that they ask for is in this field";
    ASSERT_TRUE(inn.GetQuestPackSchema(List)->IsAllQuestsCompleted(Team())) << Texts();

    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); }));
    ASSERT_EQ(Do("wait \"Put away\"\n tap \"Put away\"\n gone \"Put away\""), "") << "what the last quest pays";
    ASSERT_EQ(Do("wait \"Go to the inn\"\n tap \"Not now\"\n gone \"Not now\""), "") << "where the whole list is paid";
    UISpecialQuestPackPopup::Show(Another, nullptr);
    App().GetWorld().Find<UISpecialQuestPackPopup>()->OnAcceptBtnClicked();
    // With the first list done but not handed in, another can't be taken. "Stay with it" closes
    // the question, and the popup under it is closed by hand.
    ASSERT_EQ(Do("wait \"Hand that one in first\"\n sleep 1\n tap \"Stay with it\"\n gone \"Stay with it\""), "") << Texts();
    UIPopupBase::GetLastPopup()->Close();
    UISpecialQuestPackPopup::Show(List, nullptr);
    ASSERT_EQ(Do("wait \"Hand it in\"\n tap \"Hand it in\""), "");
    // Waits for the request and then for the answer's effect: the list counts as accepted until
    // the payment has gone through.
    EXPECT_TRUE(FramesUntil([this] { return sandbox->TimesExecuted("CompleteSpecialQuestPack") == 1; }));
    EXPECT_TRUE(FramesUntil([&] { return !inn.GetQuestPackSchema(List)->IsAccepted(); }));
}

TEST_F(RoadOnFootTest, AnErrandsFightIsWonOnceWhenTheGameIsClosedOnItsReport) {
    constexpr int32_t List = 100;
    constexpr int Patience = 12000;  // frames
    OpenList(List, 30);
    ASSERT_FALSE(HasFailure());
    ASSERT_EQ(Do("wait \"Take it on\"\n tap \"Take it on\"\n wait \"Let it run\"\n tap \"Let it run\""), "");
    int32_t foughtFor = 0;
    for (int i = 0; i < Patience && sandbox->TimesExecuted("EndAdventureBattle") == 0; ++i) {
        App().Frame(0.05f);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        // Passes over frames on the road, battles that haven't begun to play and battles already
        // decided; what follows needs a battle under way.
        if (!IsIn(ViewType::BattleView) || !BattleView::Instance()->IsPlayed() || Stage::Instance()->Result() != BattleResult::None)
            continue;
        const auto& target = Stage::Instance()->Battle()->As<AdventureBattleParam>()->questObjectiveTargetContext;
        ASSERT_TRUE(target);
        // The id is kept and not the quest, which is looked up again after the new sign-in.
        foughtFor = target->quest->Data().questId;
        Stage::Instance()->Decide(BattleResult::GameClear);
    }
    ASSERT_NE(foughtFor, 0) << Texts();
    // The report is open and no request is under way, so the victory is with the server, while the
    // errand hasn't been handed in on the road yet.
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ReportView) && !GameClient::Instance().HasAnyRequest(); }));
    GameClient::Instance().Disconnect();
    ASSERT_EQ(
        Do("wait \"We've stopped\" 100\n sleep 1\n tap \"OK\"\n wait \"Step onto the road\" 900\n sleep 1\n tap \"Step onto the road\""),
        "");
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) || IsIn(ViewType::CampView); }));
    const Quest& quest = *AdventureMainSystem::Instance().QuestManager().GetQuestById(foughtFor);
    // The states are in order, so this accepts WaitComplete as well as Completed. What matters is
    // that the fight isn't asked for again.
    EXPECT_GT(quest.GetState(), QuestStateType::InProgress);
    if (!IsIn(ViewType::AdventureView)) ViewLoader::Instance().Push(ViewType::AdventureView);
    // Back on the road, the errand has to come to its end without a second fight.
    EXPECT_TRUE(FramesUntil([&] { return quest.GetState() == QuestStateType::Completed; })) << Texts();
}

/// Kew's cheers last ten battles, and so does a series that begins with them, unless the player stops it.
TEST_F(RoadOnFootTest, ALampIsFoughtForAgainUntilThePlayerHasHadEnough) {
    // Takes the place of the platform and counts only the events for the first clearing of a
    // point; others pass unnoticed.
    struct Statistics : PlatformPlugin {
        int firstClears = 0;
        void TrackEvent(const String& event, const Dict<String, String>&) override { firstClears += event.starts_with("point_clear_"); }
    };
    const auto statistics = std::make_shared<Statistics>();
    PlatformPlugin::Use(statistics);
    SDK::Attribution::Allow();
    BeginOnTheRoad();
    ASSERT_TRUE(PlayTo("MainQuest_1_1"));
    // A series would otherwise end when the energy is used up, and not when the player stops it.
    for (const auto& [id, stage] : StageRows().stageDataMap) stage->energyCost = 0;
    // The baseline for what follows, since battles fought to get here are already in the count.
    // Starts are compared with it as well, as each battle so far has been both started and ended.
    const int before = sandbox->TimesExecuted("EndAdventureBattle");
    ASSERT_EQ(Do("lamp 101\n wait Repeat\n tap Repeat\n sleep 1"), "");
    ASSERT_TRUE(UIPopupBase::GetLastPopup());
    UIPopupBase::GetLastPopup()->Yes();
    const auto fightUntil = [this](Func<bool()> holds) {
        // The condition also acts: in each frame it first wins a battle that is under way and
        // undecided, and then asks whether the goal is reached.
        return FramesUntil([&] {
            const bool isFighting = IsIn(ViewType::BattleView) && BattleView::Instance()->IsPlayed();
            if (isFighting && Stage::Instance()->Result() == BattleResult::None) Stage::Instance()->Decide(BattleResult::GameClear);
            return holds();
        });
    };
    // Two more battles after a single yes, so the second has been started by the series itself.
    ASSERT_TRUE(fightUntil([&] { return sandbox->TimesExecuted("EndAdventureBattle") == before + 2; })) << Texts();

    // Whoever reads what he has found may do so.
    const auto found = []() -> UICollider* {  // once all of it lies there
        auto* report = IsIn(ViewType::ReportView) ? dynamic_cast<ReportView*>(ViewLoader::Instance().CurrentView()) : nullptr;
        const auto* page = report ? report->GetCurrentViewContext<ReportViewContext>() : nullptr;
        // The first thing with a tooltip is taken, but only once the report has shown its last
        // part and takes taps; before that there is no collider and the wait goes on.
        UITouchTooltip* thing = page && page->IsLastSequenceDone() ? page->Object().GetInChildren<UITouchTooltip>() : nullptr;
        return thing && !UIBlockerManager::IsBlocked() ? thing->Object().Get<UICollider>() : nullptr;
    };
    ASSERT_TRUE(FramesUntil(found)) << Texts();
    found()->Clicked();
    ASSERT_TRUE(UITooltipBase::IsAnyShown());
    // Long enough for the series to have moved on if the open tooltip didn't hold it. Closing it
    // with escape lets the third battle begin.
    ASSERT_EQ(Do("sleep 8"), "");
    EXPECT_TRUE(IsIn(ViewType::ReportView)) << Texts();
    ASSERT_EQ(Do("key escape"), "");
    ASSERT_TRUE(FramesUntil([&] {
        return sandbox->TimesExecuted("StartAdventureBattle") == before + 3 && IsIn(ViewType::BattleView) &&
               BattleView::Instance()->IsPlayed();
    }));
    EXPECT_EQ(BackgroundSoundManager::Instance().CurCategoryType(), SoundCategory::AdventureBattle_1) << "as the lamp's area sounds";
    // Stopped during the third battle, which is still fought to its end. Then the report stays for
    // 8 seconds, and the number of starts stays at three.
    ASSERT_EQ(Do("wait Stop\n tap Stop"), "");
    ASSERT_TRUE(fightUntil([&] { return sandbox->TimesExecuted("EndAdventureBattle") == before + 3; }));
    EXPECT_EQ(Do("sleep 8"), "");
    EXPECT_EQ(ViewLoader::Instance().CurrentViewType(), ViewType::ReportView);
    EXPECT_EQ(sandbox->TimesExecuted("StartAdventureBattle"), before + 3);
    // The lamp has been won several times by now, but a point is cleared for the first time only
    // once.
    EXPECT_EQ(statistics->firstClears, 1);
}

TEST_F(RoadOnFootTest, WhoeverWentForEnergyFindsTheLampAgain) {
    BeginOnTheRoad();
    ASSERT_TRUE(PlayTo("MainQuest_1_1"));
    TeamSchema& team = Team();
    // With no energy the card's button leads to the question about lamp oil instead of into the
    // battle.
    team.energy = 0;
    ASSERT_EQ(Do("lamp 101\n wait \"Face them\"\n tap \"Face them\"\n sleep 1"), "");
    // The first time he comes back with nothing, so the card has to ask again, and that question
    // is the one which the second round answers. The second time he brings 100 and finds the card
    // alone.
    for (const int32_t brought : {0, 100}) {
        ASSERT_EQ(Do("wait \"enough lamp oil\"\n tap \"Go there\"\n sleep 1"), "");
        // Waits until he has really left the road, as BackToPrev() would otherwise take him back
        // from the wrong view.
        ASSERT_TRUE(FramesUntil([] { return !IsIn(ViewType::AdventureView) && !ViewLoader::Instance().IsLoading(); })) << Texts();
        team.energy = brought;
        ViewLoader::Instance().BackToPrev();
        EXPECT_EQ(Do("wait \"Face them\"\n sleep 1"), "");
        EXPECT_EQ(Texts().find("enough lamp oil") != std::string::npos, brought == 0) << Texts();
    }
}

/// Whoever leaves after any night finds everything as it was, and gets nothing twice.
TEST_F(RoadOnFootTest, ASignOutBetweenNightsCostsNothing) {
    BeginOnTheRoad();
    // Each night is played on what the last sign-in brought back, so anything lost shows when
    // PlayTo() goes on. HasFailure() is asked because a check that fails inside a helper doesn't
    // end this function.
    for (const char* night : {"MainQuest_1_1", "MainQuest_1_2", "MainQuest_1_3"}) {
        ASSERT_TRUE(PlayTo(night));
        SignInAgain();
        ASSERT_FALSE(HasFailure()) << night;
        if (!IsIn(ViewType::AdventureView)) ViewLoader::Instance().Push(ViewType::AdventureView);
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) && Stage::PlayerActor(); }));
    }
}

/// Two clients in one process: each has a field, a camera and fighters of his own.
TEST_F(RoadOnFootTest, OneFightsWhileAnotherWalks) {
    BeginOnTheRoad();
    ASSERT_TRUE(PlayTo("MainQuest_1_1"));
    OtherPlayer other(*this);
    // Making the other player also makes his application the current one, so the plain calls from
    // here on are meant for him.
    ASSERT_EQ(Application::Instance(), &other.app);
    BeginOnTheRoad();
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !UIBlockerManager::IsBlocked(); }));
    const Vec3 from = Stage::PlayerActor()->Position();
    {
        // Within this block the singletons belong to the first player's world. When as goes, they
        // belong to the other one again.
        const World::Scope as(app.GetWorld());
        GameOptionManager::Instance().SetAutoBattleMode(AutoBattleModeType::FullAuto);  // whoever stands aside never wins
        ASSERT_EQ(Do("lamp 101\n wait \"Face them\"\n tap \"Face them\""), "");
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); })) << Texts();
    }
    float farthest = 0;
    // Has the type that count_if() returns, since std::max() wants two of the same type. The
    // greatest number is kept because enemies disappear as they fall.
    ptrdiff_t enemies = 0;
    // Looks into the first player's world for a moment and notes his enemies on the way. He also
    // counts as done when he has left the battle view or has no stage.
    const auto isFought = [&] {
        const World::Scope as(app.GetWorld());
        const Stage* stage = Stage::Instance();
        enemies = std::max(enemies, std::ranges::count_if(ActorManager::Instance().Actors(), [](const auto& actor) {
            return actor && actor->TeamFlag == TeamFlagType::Blue;
        }));
        return !IsIn(ViewType::BattleView) || !stage || stage->Result() != BattleResult::None;
    };
    constexpr int Patience = 12000;  // frames
    // What a battle has brought is told on the road.
    for (int i = 0; i < Patience && !(isFought() && farthest > 3 && IsIn(ViewType::AdventureView)); ++i) {
        GoOn();
        other.app.Frame(0.05f);
        if (const IActor* leader = Stage::PlayerActor()) farthest = std::max(farthest, Length(leader->Position() - from));
        app.Frame(0.05f);
    }
    EXPECT_TRUE(isFought());
    EXPECT_GT(enemies, 0);
    EXPECT_GT(farthest, 3);
    EXPECT_TRUE(IsIn(ViewType::AdventureView)) << "his own road goes on";
    // The first call signs the other player in anew; then as switches to the first for the rest of
    // the test, who must have come to his own report undisturbed.
    SignInAgain();
    const World::Scope as(app.GetWorld());
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ReportView); })) << Texts();
    SignInAgain();
}

TEST_F(RoadOnFootTest, EverybodyOnEveryFieldAnswers) {
    BeginOnTheRoad();
    for (const int32_t field : {1, 2, 3, 4, 5, 6, 201}) {
        const auto arrive = [&] {
            const auto isThere = [field] {
                return IsIn(ViewType::AdventureView) && Stage::PlayerActor() &&
                       AdventureMainSystem::Instance().PlayContext().CurrentAreaId() == field;
            };
            // Returns at once if he is still there. Otherwise, as after an answer that led
            // elsewhere, the field is loaded again before the next one is asked.
            if (isThere()) return true;
            EXPECT_EQ(Do("field " + std::to_string(field)), "");
            return FramesUntil(isThere);
        };
        ASSERT_TRUE(arrive()) << field;
        // Ids are kept and not objects, because an answer can take people away or load the field
        // anew. Only those with something to do on a touch are listed.
        std::vector<int32_t> people;
        AdventureEntityObject::ForEachEntityObject([&](const AdventureEntityObject& object) {
            const auto isTouched = [](const EntityBehaviorData& behavior) {
                return behavior.evt.type == AdventureEventType::OnClickActionButton;
            };
            if (std::ranges::any_of(object.Entity().Data().behaviors, isTouched)) people.push_back(object.EntityId());
        });
        EXPECT_FALSE(people.empty()) << field;
        for (const int32_t id : people) {
            ASSERT_TRUE(arrive());
            AdventureEntityObject* somebody = AdventureEntityObject::FindEntityObjectById(id);
            if (!somebody) continue;  // has gone with what was done before
            const std::string name(somebody->Entity().Data().name.View());
            Stage::PlayerActor()->SetPosition(somebody->Object().Position() + Vec3{0, 0, 1.2f});
            ASSERT_EQ(Do("sleep 1"), "") << "the camera follows: nobody speaks beside the picture";
            // Looked up once more, as the second of waiting could have removed him or put another
            // object in his place.
            somebody = AdventureEntityObject::FindEntityObjectById(id);
            if (!somebody) continue;
            bool answers = false;
            somebody->OnClickActionButton();
            // Asked in each frame and helps along: it notes a sign of an answer, turns the speech
            // and says no to popups. As an answer counts a balloon, a speech, a popup, loading, or
            // that he himself has gone.
            const auto isFree = [&] {
                SpeechManager& speech = SpeechManager::Instance();
                answers = answers || App().GetWorld().Find<SpeechBalloon>() || speech.IsShowing() || UIPopupBase::GetLastPopup() ||
                          ViewLoader::Instance().IsLoading() || !AdventureEntityObject::FindEntityObjectById(id);
                if (speech.IsShowing()) speech.CurSpeech()->OnClick();
                if (UIPopupBase* popup = UIPopupBase::GetLastPopup()) popup->No();
                const AdventureViewContextNew* context = AdventureViewContextNew::GetCurrentContext();
                return IsIn(ViewType::AdventureView) && context && context->GetGuardFlags() == 0 && !speech.IsShowing() &&
                       !UIPopupBase::GetLastPopup() && !UIBlockerManager::IsBlocked();
            };
            // Gives the answer time to begin; asked at once, the field could look free because
            // nothing had happened yet.
            EXPECT_EQ(Do("sleep 0.5"), "");
            EXPECT_TRUE(FramesUntil(isFree)) << name;
            EXPECT_TRUE(answers) << name;
        }
    }
}

/// Takes some minutes, most of which hands and servers wait for each other.
TEST_F(RoadOnFootTest, TheWholeStoryCanBePlayed) {
    BeginOnTheRoad();
    ASSERT_FALSE(HasFailure());
    for (const auto& [id, stage] : StageRows().stageDataMap) stage->energyCost = 0;  // no time to rest
    // The story and the account each have a list of points, and both are changed. The elements are
    // pointers, so the 0 reaches the points themselves.
    for (const auto& points : {sandbox->Story()->pointDatas, Team().adventure->GetWorldData()->points})
        for (const Ptr<WorldPointData>& point : points) point->reqTeamLevel = 0;  // nor to grow
    // One stop for each of the six chapters, in the story's order, so a failure tells which
    // chapter couldn't be finished.
    for (const char* end : {"MainQuest_1_15", "MainQuest_2_15", "MainQuest_3_15", "MainQuest_4_6", "MainQuest_5_6", "MainQuest_6_6"})
        ASSERT_TRUE(PlayTo(end));
}

TEST(AdventureAutoPathFinder, WhoComesThroughAGateStandsBeforeItAndLooksAway) {
    // He arrives at 5, 5 facing 90 degrees. He is set 1 farther along x, from 5 to 6, and turned
    // by half a circle: 90 + 180 = 270.
    const auto place = AdventureAutoPathFinder::AdjustTeleportPositionAndRotation({5, 5, 90});
    EXPECT_NEAR(place.x, 6, 0.01);
    EXPECT_NEAR(place.rot, 270, 0.01);
}

}  // namespace game
