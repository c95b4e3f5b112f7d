/*
 * Builds a small story of five lamps and one favour and asks the naming helpers, the chase list
 * and the map what they make of it. The constructor writes points, quests and entities as JSON,
 * puts the account where the helpers find it and then starts system; the destructor takes the
 * words away again. Two tests at the end need no story: one turns places into positions on the map
 * picture, the other turns reached objectives into a grade.
 */
#include "account/adventure/WorldMap.h"
#include "account/modes/StageRank.h"
#include "account/progress/QuestWords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/UIAdventureMapObjectManager.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "tests/adventure/AdventureFixture.h"
#include "text/Localizer.h"

namespace game {
namespace {

/// Five lamps on a road that leads from field 5 to 6 and back, one of them without a number of its own, and a favour for Bill.
class QuestWordsTest : public AdventureFixture {
protected:
    QuestWordsTest() {
        Localizer::AddTable(R"({"MQHeadChapterLong": "{0}, Night {1}", "MQHeadChapterShort": "Night {0}", "MQDesc": "{0}",
            "MQHeadAndDescShort": "{0}: {1}", "WorldAreaName_5": "Yard", "WorldAreaName_6": "Wood", "Q1": "Damp", "SQHeadShort": "{0}",
            "SubQuest_77": "A wheel", "SubQuestStep_77_Start": "Ask", "SubQuestStep_77_End": "Back", "QuestCode_77_Wheel": "Look"})");
        std::string points, quests, entities;
        // order is the lamp's place within its field, and more goes as it stands into the JSON of
        // its quest.
        const struct {
            int32_t area, order;
            const char* more;
        } lamps[] = {{5, 0, ""}, {5, 1, R"(, "ignoreQuestAutoPathFind": true)"}, {5, 2, ""}, {6, 0, ""}, {5, 3, ""}};
        // One round makes a point, a quest and an entity with the same number. They are tied by
        // name: entity 2 names point "A_Stage_2" and quest "Q2" in its action, so these names have
        // to change together.
        for (int i = 1; i <= 5; ++i) {
            const auto& lamp = lamps[i - 1];
            const std::string n = std::to_string(i), area = std::to_string(lamp.area), comma = i > 1 ? "," : "";
            points += comma + R"({"name": "A_Stage_)" + n + R"(", "uid": )" + n + R"(, "pointType": "Field", "areaId": )" + area +
                      R"(, "openOrder": )" + std::to_string(lamp.order) + "}";
            quests += comma + R"({"questId": )" + n + R"(, "name": "Q)" + n + "\"" + lamp.more + "}";
            entities += comma + R"({"staticEntityId": )" + n + R"(, "name": "A_Stage_)" + n +
                        R"(", "lifetimes": [{"conditions": []}], "locations": [{"areaId": )" + area +
                        R"(, "x": 32, "z": 32}], "behaviors": [{"name": "Go", "evt": {"type": "OnClickActionButton"}, "actions": [
                            {"type": "ShowAdventureEntryPopup", "refWorldPointUid": "A_Stage_)" +
                        n + R"(", "refQuestId": "Q)" + n + R"("}]}]})";
        }
        const Ptr<AdventureCoreData> story = Story(R"({"areaDatas": [{"areaId": 5}, {"areaId": 6}], "pointDatas": [)" + points + R"(],
            "questGroupDatas": [{"groupId": 1, "name": "Main", "type": "MainQuest", "quests": [)" +
                                                   quests + R"(]},
                {"groupId": 2, "name": "Side", "type": "SubQuest", "quests": [{"questId": 77, "name": "Side", "rewardAchievementId": 77,
                    "steps": [{"id": 1, "objectives": [{"id": 1, "code": "Wheel", "type": "Search", "activeTargetCount": 1,
                        "targets": [{"type": "DynamicEntity", "refEntityId": "Wheel", "areaId": 5}]}]}]}]}],
            "entityGroupDatas": [{"groupId": 1, "name": "All", "entities": [)" +
                                                   entities + R"(,
                {"staticEntityId": 70, "name": "Wheel", "isTemplate": true},
                {"staticEntityId": 71, "name": "Bill", "lifetimes": [{"conditions": []}], "locations": [{"areaId": 5}], "behaviors": [{"name": "Ask",
                    "evt": {"type": "OnClickActionButton"}, "actions": [{"type": "ShowQuestAcceptancePopup", "refQuestId": "Side"}]}]}]}]})");
        account->SetWorldData(WorldProcessor::CreateWorldData(story->pointDatas));
        // SetupPoints() is given only the account, so the world data have to be in it by now.
        WorldProcessor::SetupPoints(*account);
        // QuestWords and AdventureMapUtil are asked without an account, so it has to lie where
        // Team() leads.
        game::Team().adventure = account;
        system.Init(story, account,
                    [this](int32_t uid) -> const WorldPointData* { return account->GetWorldData()->GetWorldPointData(uid); });
    }
    // The words are added by a static call and would otherwise still be there for whatever test
    // comes next.
    ~QuestWordsTest() override { Localizer::Clear(); }
};

}  // namespace

TEST_F(QuestWordsTest, NightsAreCountedAsOneWalksAndHiddenOnesShareANumber) {
    const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
    // Counting starts anew when the road enters a field: lamp 5 is Night 1 in the Yard again,
    // although three lamps stood there before. Lamp 2, which path finding ignores, shares its
    // number with lamp 3.
    EXPECT_EQ(names.GetCommonQuestHead(Q(1)), "Yard, Night 1");
    EXPECT_EQ(names.GetCommonQuestHead(Q(2)), "Yard, Night 2");
    EXPECT_EQ(names.GetCommonQuestHead(Q(3)), "Yard, Night 2");
    EXPECT_EQ(names.GetCommonQuestHead(Q(4)), "Wood, Night 1");
    EXPECT_EQ(names.GetCommonQuestHead(Q(5)), "Yard, Night 1");
    EXPECT_EQ(names.GetCommonQuestBattleEntryPopupTitle(Q(1)), "Night 1: Damp");
    // Others ask by name and by place.
    EXPECT_EQ(QuestWords::Head("Q4"), "Wood, Night 1");
    // Field 5 with order 2 is the third lamp. The story has no field 7, so there the heading is a
    // fixed text.
    EXPECT_EQ(QuestWords::OfPoint(5, 2).heading, "Yard, Night 2");
    EXPECT_EQ(QuestWords::OfPoint(7, 0).heading, "NO POINT");
}

TEST_F(QuestWordsTest, AFavourTellsWhatComesNext) {
    const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
    EXPECT_EQ(names.GetCommonQuestHead(Q(77)), "A wheel");
    EXPECT_EQ(names.GetSubQuestDesc(Q(77)), "Ask");
    EXPECT_FALSE(UIQuestChaseSource::FromQuest(&Q(77))->IsAvailableInAutoPathFind());  // nobody has agreed to it
    EXPECT_FALSE(UIQuestChaseSource::IsTakenOn(Q(77)));
    EXPECT_TRUE(Q(77).AcceptQuest());
    EXPECT_TRUE(UIQuestChaseSource::IsTakenOn(Q(77)));
    EXPECT_FALSE(UIQuestChaseSource::IsTakenOn(Q(1)));
    EXPECT_TRUE(UIQuestChaseSource::FromQuest(&Q(77))->IsAvailableInAutoPathFind());

    QuestChaseManager& chase = QuestChaseManager::Instance();
    EXPECT_FALSE(chase.TryToChaseQuest(&Q(1)));  // the road has a strip of its own
    EXPECT_TRUE(chase.TryToChaseQuest(&Q(77)));
    // What is followed already is refused the second time, so a false here doesn't mean that the
    // favour isn't followed.
    EXPECT_FALSE(chase.TryToChaseQuest(&Q(77)));
    EXPECT_FALSE(chase.TryAutoChaseQuest());
}

TEST_F(QuestWordsTest, TheMapKnowsWhatIsOpen) {
    // Lamps 1, 2, 3 and 5 stand in field 5, lamp 4 in field 6.
    EXPECT_EQ(AdventureMapUtil::GetAreaChapterRelations(5).size(), 4u);
    EXPECT_TRUE(AdventureMapUtil::IsMainQuestOpen(Q(1)));
    EXPECT_FALSE(AdventureMapUtil::IsMainQuestOpen(Q(3)));
    // With 0 the favour is found although Bill stands in field 5; with 6 it isn't.
    ASSERT_EQ(AdventureMapUtil::GetAreaLiveSubQuestRelations(0, true).size(), 1u);
    EXPECT_EQ(AdventureMapUtil::GetAreaLiveSubQuestRelations(6, true).size(), 0u);
}

TEST(RoadMap, PlacesLieWhereThePictureHasThem) {
    const UIAdventureMapTexManager picture;  // half height 32, looking down 43 degrees
    const Vec2 middle = picture.Convert({32, 0, 32}), corner = picture.Convert({64, 0, 64});
    EXPECT_NEAR(middle.x, 0, 1e-6);
    EXPECT_NEAR(middle.y, 0, 1e-6);
    // The corner is 32 away from the middle in both directions, which is one half height. Across,
    // that gives 1 * 9/16 = 0.5625; downwards it is shortened by the view to sin 43° = 0.682.
    EXPECT_NEAR(corner.x, 0.5625, 1e-4);
    EXPECT_NEAR(corner.y, -0.682, 1e-3);  // the south lies below
}

TEST(StageRank, MarksFollowTheObjectives) {
    StageData stage;
    for (const auto condition : {GameObjectiveConditionType::StageVictory, GameObjectiveConditionType::WithinTimeLimit,
                                 GameObjectiveConditionType::AllPlayerAlived}) {
        stage.rankObjectives.push_back(std::make_shared<RankObjectiveData>());
        stage.rankObjectives.back()->condition = int32_t(condition);
    }
    // The index is read as bits in the order of the objectives: 1 for the victory, 2 for the time,
    // 4 for everybody alive. 5 is 4 + 1 and gives S, 7 gives SS, and 6 lacks the victory and gives
    // no rank however much else was reached.
    const ClearGradeType grades[] = {ClearGradeType::NoRank, ClearGradeType::A, ClearGradeType::NoRank, ClearGradeType::S,
                                     ClearGradeType::NoRank, ClearGradeType::S, ClearGradeType::NoRank, ClearGradeType::SS};
    for (int32_t rank = 0; rank < 8; ++rank) EXPECT_EQ(StageRank::GetClearGrade(stage, rank), grades[rank]) << rank;
}

}  // namespace game
