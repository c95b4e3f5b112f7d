/*
 * Puts a sandboxed server through the requests by which a hero grows, dresses, is ranked and is
 * rated, and checks what it refuses as well as what it grants. A test writes the stored account
 * with Prepare, sends requests through Ask or Refused, and reads the outcome from the answers or
 * from the account. Refused returns the reason as text, and an empty text means that the request
 * went through.
 */
#include "account/hero/ActorGrowth.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ExpRecords.h"
#include "data/MedalUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RaceUtil.h"
#include "data/RankRecords.h"
#include "data/RowOf.h"
#include "server/requests/HeroRequests.h"
#include "server/requests/SkillRequests.h"
#include "tests/sandbox/HeroRecords.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

class HeroAnswersTest : public ServerFixture {
protected:
    HeroAnswersTest() : heroId(Account()->actors.at(0)->_id), race(Account()->actors.at(0)->race) {}
    // Looks the hero up again at each call and returns a copy. Call it after a request to see the
    // change, for a copy taken earlier stays as it was.
    ActorSchema Hero() const { return *FindRecord(Account()->actors, &ActorSchema::_id, heroId); }

    const String heroId;
    const int32_t race;
};

TEST_F(HeroAnswersTest, PolishRaisesAHeroUpToItsCap) {
    constexpr int32_t Polish = 50002;
    const auto jars = [](int32_t type, int32_t count) { return GameResourceDataUtil::MakeMaterialCost(type, count); };
    Prepare([&](TeamState& state) {
        // Afford adds to a stack that is already there, so the bag is emptied first. That makes
        // 9000 the exact stock on which the numbers below depend.
        state.items = Empty;
        state.team->exp = 100000;  // more than the next level takes: levels were dearer when it was earned
        Afford(state, {jars(Polish, 9000)});
    });
    using Request = GameRequest::LevelUpActor;
    // One jar more than the stock. None of these refusals may use up a jar, since the accepted
    // requests below take 1 + 8999 = 9000.
    EXPECT_EQ(Refused<Request>({heroId, {jars(Polish, 9001)}}), "NotEnoughResource");
    EXPECT_NE(Refused<Request>({heroId, {jars(Polish, -5)}}), "");
    EXPECT_NE(Refused<Request>({heroId, {jars(Polish, 1), jars(Polish, 1)}}), "") << "named twice";
    EXPECT_NE(Refused<Request>({heroId, {jars(25001, 1)}}), "") << "no Polish";
    EXPECT_NE(Refused<Request>({"nobody", {jars(Polish, 1)}}), "");

    const int32_t gain = RowOf::Item(Polish)->expAmount;
    Ask<Request>({heroId, {jars(Polish, 1)}});
    // Level and remaining exp are turned back into one total, because a single jar may carry the
    // hero over a level and change both. The total equals one jar's gain as long as the hero
    // starts from nothing.
    EXPECT_EQ(ActorRows().expTableData->CalcAccumulatedExp(Hero().level, Hero().exp), gain);
    Ask<Request>({heroId, {jars(Polish, 8999)}});
    EXPECT_EQ(Hero().level, Hero().MaxLevel());
    // A stack that is used up has to leave the bag and not stay behind with a count of 0.
    EXPECT_EQ(FindRecord(Account()->items, &ItemSchema::type, Polish), nullptr);
}

TEST_F(HeroAnswersTest, AnAttributeWaitsForWhatMustBeDone) {
    constexpr int32_t Monster = int32_t(ActorAttrType::Monster);
    const ActorAttrData& data = *Hero().CachedRaceData()->FindAttrData(Monster);
    Prepare([&](TeamState& state) {
        // The costs of all levels are covered beforehand, so the refusal after the loop can't come
        // from an empty purse.
        for (const auto& costs : data.costsByLevel) Afford(state, costs);
    });
    int32_t level = data.defaultLevel;
    // Climbs while the current level names no deed, and stops at the first one that does. If the
    // default were 1 and level 3 were the first to name one, two requests would be sent and level
    // would end at 3.
    for (; data.GetReqAids(level).empty(); ++level) Ask<GameRequest::LevelUpActorAttr>({heroId, Monster});
    EXPECT_EQ(Hero().FindAttr(Monster)->level, level);
    EXPECT_NE(Refused<GameRequest::LevelUpActorAttr>({heroId, Monster}), "");
    // The request that follows is the same one that was just refused, so the deed alone makes the
    // difference.
    Prepare([&](TeamState& state) { Reach(state, data.GetReqAids(level)[0]); });
    Ask<GameRequest::LevelUpActorAttr>({heroId, Monster});
    EXPECT_EQ(Hero().FindAttr(Monster)->level, level + 1);
    EXPECT_NE(Refused<GameRequest::LevelUpActorAttr>({heroId, 7}), "");
}

TEST_F(HeroAnswersTest, TheFirstAwakeningIsWonInABattle) {
    Prepare([&](TeamState& state) {
        MakeReadyToAwaken(FirstHero(state));
        // The costs are worked out on a clone, so the stored hero still has its temple shut when
        // the test begins.
        Afford(state, ActorGrowth::OpenTemple(*FirstHero(state).Clone()).costs);
    });
    const int32_t stage = Hero().CachedRaceData()->awakeningData->stageIdAndCustomLayoutsByLevel[0]->x;
    EXPECT_NE(Refused<GameRequest::LevelUpActorAwakeningLevel>({heroId}), "");
    EXPECT_NE(Refused<GameRequest::StartAwakeningBattle>({heroId, stage}), "") << "the temple is shut";
    Ask<GameRequest::OpenAwakeningTemple>({heroId});
    EXPECT_NE(Refused<GameRequest::StartAwakeningBattle>({heroId, stage + 1}), "");

    // The seed names the battle when its end is reported. A defeat leaves the temple open, which
    // is why the second battle starts without another OpenAwakeningTemple.
    const int32_t lost = Ask<GameRequest::StartAwakeningBattle>({heroId, stage})->battleSeed;
    Ask<GameRequest::EndAwakeningBattle>({lost, false, heroId, nullptr});
    EXPECT_EQ(Hero().awkLevel, 0);
    EXPECT_NE(Refused<GameRequest::EndAwakeningBattle>({lost, true, heroId, nullptr}), "") << "it is over";
    const int32_t won = Ask<GameRequest::StartAwakeningBattle>({heroId, stage})->battleSeed;
    Ask<GameRequest::EndAwakeningBattle>({won, true, heroId, nullptr});
    EXPECT_EQ(Hero().awkLevel, 1);
    EXPECT_EQ(Hero().costume, 2);
    EXPECT_FALSE(Hero().isTempleOpened);

    const Ptr<ActorSchema> later = Hero().Clone();
    later->costume = 1;
    ActorGrowth::WinAwakening(*later);
    EXPECT_EQ(later->costume, 1) << "the player has chosen it";
}

TEST_F(HeroAnswersTest, ClientsCannotTakeWhatNoScreenOffers) {
    Prepare([](TeamState& state) {
        FirstHero(state).awkLevel = 4;
        state.team->costumes = {RaceTypeUtil::BuildRaceAndCostumeType(FirstHero(state).race, 3)};
    });
    // The pair 41 and 940001 is the one accepted below. Each of these two refusals changes one
    // half of it, first the skill and then the place.
    EXPECT_NE(Refused<GameRequest::SelectActorAwkSkill>({heroId, 41, 941001}), "") << "another hero's own skill";
    EXPECT_NE(Refused<GameRequest::SelectActorAwkSkill>({heroId, 43, 940001}), "") << "that place is the hero's own";
    EXPECT_EQ(Refused<GameRequest::SelectActorAwkSkill>({heroId, 41, 940001}), "");
    EXPECT_NE(Refused<GameRequest::EnchantActor>({heroId, 1000000}), "");
    const struct {
        int32_t costume;
        bool isWorn;
    } costumes[] = {{0, true}, {1, false}, {2, true}, {3, true}, {9, false}, {-1, false}};
    // The refusal is empty when the costume was put on, so {2, true} passes on an empty text and
    // {9, false} on any reason at all. Costume 3 counts as wearable here because Prepare put it
    // among the team's costumes.
    for (const auto& c : costumes) EXPECT_EQ(Refused<GameRequest::ChangeCostume>({heroId, c.costume}).empty(), c.isWorn) << c.costume;
}

TEST_F(HeroAnswersTest, RankingsComeInPagesWithThoseWhoStandInThem) {
    // With an index of -1 the server picks the page: the first one for the top list, and otherwise
    // the page on which the asking team stands.
    const auto page = [&](bool isTop, int32_t index) { return Ask<GameRequest::GetActorBattlePowerRankingPaged>({race, isTop, index}); };
    const auto top = page(true, -1);
    ASSERT_EQ(top->pageRanks.size(), 10u);
    EXPECT_EQ(top->page, 0);
    EXPECT_EQ(top->teams.size(), 10u);
    EXPECT_EQ(top->actorRanks[9]->teamId, top->pageRanks[9]->m);
    EXPECT_GT(top->actorRanks[0]->challengeProgress, 0) << "nobody grows strong without deeds";
    // A rank of 0 means that the team hasn't entered. Ranks themselves count from 1, while pages
    // count from 0.
    EXPECT_EQ(top->myRank, 0);
    EXPECT_FALSE(top->guilds.empty());
    for (const auto& team : top->teams)
        EXPECT_TRUE(team->guildId.empty() || FindRecord(top->guilds, &GuildSchema::_id, team->guildId.View())) << team->name;
    EXPECT_TRUE(page(false, -1)->pageRanks.empty()) << "not entered yet";
    EXPECT_GT(page(true, 1)->pageTopRank, 10);

    // Entering adds one place to the ranking, so totalRank below must be exactly one more than in
    // the answer fetched before.
    Ask<GameRequest::PostActorBattlePowerOnRanking>({race});
    EXPECT_NE(Refused<GameRequest::PostActorBattlePowerOnRanking>({race}), "") << "not again so soon";
    const auto near = page(false, -1);
    EXPECT_GT(near->myRank, 0);
    EXPECT_EQ(near->page, near->myPageIndex);
    EXPECT_TRUE(FindRecord(near->pageRanks, &RankDataSchema::m, teamId));
    EXPECT_EQ(near->totalRank, top->totalRank + 1);

    const auto detail = Ask<GameRequest::GetActorRankDetailInfo>({top->pageRanks[0]->m, race});
    EXPECT_EQ(detail->actor->race, race);
    EXPECT_FALSE(detail->equips.empty());
    EXPECT_NE(Refused<GameRequest::GetActorRankDetailInfo>({"nobody", race}), "");
}

TEST_F(HeroAnswersTest, WhoeverStandsInAHerosRankingWearsItsMedalTheNextWeek) {
    Ask<GameRequest::PostActorBattlePowerOnRanking>({race});
    const int64_t before = Now();
    TimeUtil::SyncTick(before + 7 * PlanSchemaUtil::OneDay);
    // The old sandbox goes first. With the assignment alone, the new one would be built on the
    // same state folder while the old one was still alive.
    sandbox = nullptr;
    sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string(), .keepsHours = true});
    sandbox->Rest();
    // The clock is put back before anything is checked, so a failed assertion can't leave it a
    // week ahead for later tests.
    TimeUtil::SyncTick(before);
    const auto medals = Account()->team->medals;
    ASSERT_EQ(medals.size(), 1u);
    EXPECT_EQ(medals[0]->type, MedalUtil::Make(int32_t(MedalCategoryType::ActorRank), race, 0));
}

TEST_F(HeroAnswersTest, AHeroIsRatedOnceAPeriod) {
    const auto opinion = [](std::initializer_list<int32_t> ratings) {
        List<Ptr<ActorRatingSchema>> all = Empty;
        // The size before the push serves as the number of the question: {9, 8, 7} becomes (0, 9),
        // (1, 8), (2, 7). This is why ratings[2] is compared with 7 below and the total of
        // ratings[1] with 8 more than before.
        for (const int32_t rating : ratings)
            all.push_back(std::make_shared<ActorRatingSchema>(ActorRatingSchema{int32_t(all.size()), rating}));
        return all;
    };
    using Rate = GameRequest::SetActorRatings;
    const int32_t before = Ask<GameRequest::GetActorTotalRatings>({race})->ratings[1]->totalRating;
    EXPECT_NE(Refused<Rate>({race, opinion({9, 8, 7})}), "") << "the hero is too young";
    Prepare([](TeamState& state) { FirstHero(state).grade = 6; });
    EXPECT_NE(Refused<Rate>({race, opinion({9, 8, 11})}), "");
    EXPECT_NE(Refused<Rate>({race, opinion({9, 8})}), "");
    EXPECT_EQ(Refused<Rate>({race, opinion({9, 8, 7})}), "");
    EXPECT_NE(Refused<Rate>({race, opinion({1, 1, 1})}), "");
    EXPECT_EQ(Ask<GameRequest::GetActorRatings>({race})->ratings[2]->rating, 7);
    // Had a refused opinion been counted, or the second one of {1, 1, 1}, the total would have
    // grown by something other than 8.
    EXPECT_EQ(Ask<GameRequest::GetActorTotalRatings>({race})->ratings[1]->totalRating, before + 8);
}

}  // namespace
}  // namespace game
