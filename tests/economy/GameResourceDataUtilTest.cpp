/*
 * Checks the arithmetic of resource lists, such as merging, what is lacking and what overflows,
 * and the reward lottery. Many cases are short texts that List turns into resources and Text turns
 * back, so that results compare as strings. The lottery tests also compare random generators that
 * began with the same seed: if their next numbers differ, one side has drawn more often than the
 * other.
 */
#include "account/economy/GameResourceDataUtil.h"

#include <algorithm>
#include <map>

#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "data/GotchaRecords.h"
#include "data/Purses.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/record/Copy.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

using enum GameResourceType;
using Util = GameResourceDataUtil;

// Kind 1 goes into a bag of 50, and a stack holds 999 at most. The overflow cases stand right at
// these limits and at the 1000 of point 102 in the team's rules.
constexpr const char* itemRules = R"({
    "itemDataMap": {"25001": {"kindType":20,"minRarity":3}, "25002": {"kindType":20}, "10": {"kindType":1}},
    "kindTypeToBagId": [{"x":20,"y":3},{"x":1,"y":1}], "baseBagSizes": [{"x":1,"y":50},{"x":3,"y":-1}],
    "defaultMaxStackableCnt": 999})";
constexpr const char* teamRules = R"({"maxEnergyBase":10,"maxEnergyIncPerLevel":1,"maxEnergyLimit":100,"rechargeEnergyTime":300,
    "pointMaxAmountDatas": [{"pointType":102,"maxAmount":1000}]})";

// Lotteries 1 and 2 name each other as a bonus, so following the bonus of a bonus would go round
// in circles. Number 7 is named as a bonus but not defined.
constexpr const char* draws = R"({
    "gotchas": [{"gotchaId":1,"guaranteeChances":[],
                 "guaranteeTable":{"groupPacks":[{"groups":[{"units":[{"type":101,"point":{"max":9}}]}]}]},
                 "table":{"groupPacks":[{"groups":[{"units":[{"type":101,"point":{"max":1}},{"type":102,"point":{"max":2}}]}]}]}},
                {"gotchaId":2,"guaranteeChances":[500],
                 "guaranteeTable":{"groupPacks":[{"groups":[{"units":[{"type":102,"point":{"max":3}}]}]}]}}],
    "specialGotchaBonusGroups": [{"gotchaId":1,"bonusDatas":[{"gotchaId":2},{"gotchaId":7}]},{"gotchaId":2,"bonusDatas":[{"gotchaId":1}]}]})";

class ResourcesTest : public AccountFixture {
protected:
    /// "101+100 101-30 25001+3 295-5@7": points and items, won or paid; @ a hero's race.
    static GameResources List(const std::string& text) {
        GameResources list = Empty;
        std::istringstream in(text);
        for (std::string word; in >> word;) {
            // The race stays 0 when there is no @, as sscanf then fills just three values. A sign
            // other than + or -, such as =, makes an entry with no operation.
            int type = 0, amount = 0, race = 0;
            char sign = 0;
            sscanf(word.c_str(), "%d%c%d@%d", &type, &sign, &amount, &race);
            const auto op = sign == '+' ? GameResourceOpType::Reward : sign == '-' ? GameResourceOpType::Cost : GameResourceOpType::Nothing;
            // Numbers below 100 and from 20000 up become items, the rest points: 10 and 25001 are
            // items, 101 and 295 are points.
            list.push_back(type >= 20000 || type < 100 ? Util::MakeMaterial(type, op, amount)
                                                       : Util::MakePoint(GameResourceType(type), op, amount, race));
        }
        return list;
    }
    static std::string Text(const GameResources& list) {
        std::string text;
        for (const auto& one : list) {
            const int amount = one->item ? one->item->count : one->point;
            text += (text.empty() ? "" : " ") + std::to_string(one->item ? one->item->type : one->type) + (one->op == 1 ? "-" : "+") +
                    std::to_string(amount);
            if (one->chessActorCardRace) text += "@" + std::to_string(one->chessActorCardRace);
        }
        return text;
    }
    const GameData data{{"ItemBalanceData", itemRules}, {"TeamBalanceData", teamRules}, {"GotchaBalanceData", draws}};
};

}  // namespace

TEST_F(ResourcesTest, ListsMergeByKindAndMultiply) {
    // Entries join when type, operation and race agree, and stand where the first of them stood.
    // 25001 adds up to 7 while the equipment of type 10 stays as two entries. An entry with no
    // operation falls out, and a sum of 4000000000 stops at INT32_MAX.
    struct {
        const char *list, *merged;
    } cases[] = {
        {"101+100 101+50 101-30", "101+150 101-30"},
        {"25001+3 102+1 25001+4 10+1 10+1", "25001+7 102+1 10+1 10+1"},
        {"295+5@7 295+2@9 295+1@7", "295+6@7 295+2@9"},  // cards of two heroes
        {"101=100 101+1", "101+1"},
        {"101+2000000000 101+2000000000", "101+2147483647"},
    };
    for (const auto& c : cases) EXPECT_EQ(Text(Util::MergeGameResources(List(c.list))), c.merged);
    EXPECT_EQ(Text(Util::GetMultipliedResources(List("101+5 25001-2 101+2000000000"), 3)), "101+15 25001-6 101+2147483647");
    EXPECT_EQ(Text(Util::GetMultipliedResources(List("101+5"), 0)), "101+0");
    EXPECT_EQ(Util::GetTotalPointCost(List("101-2000000000 101-2000000000"), Gold), INT32_MAX);
    EXPECT_EQ(Util::ChangedAmount(*List("25001-5")[0], 2), -10);
    EXPECT_TRUE(Util::GetCosts(nullptr).empty());
}

TEST_F(ResourcesTest, CopiesHaveEveryMember) {
    GameResourceData full;
    // The offset plus one gives each of these members a value of its own that is not 0, so one
    // that is left out of the copy shows. They come from the type's own list, so another Int32 in
    // that list is tested without a change here.
    for (const Member& member : GameResourceData::Type.members)
        if (member.type->kind == Kind::Int32) *static_cast<int32_t*>(member.In(&full)) = int32_t(member.offset + 1);
    full.item = std::make_shared<ItemSchema>();
    const auto copy = Clone(full);
    EXPECT_TRUE(Same(*copy, full));
    EXPECT_NE(copy->item, full.item);
}

TEST_F(ResourcesTest, WhatIsLackingIsToldThingByThing) {
    const auto team = Team(1, R"({"items":[{"_id":"#1","teamId":"#1","type":25001,"count":4}],
                                  "chess":{"teamId":"#1","actors":[{"race":7,"cardNum":5}]}})");
    team->level = 1;
    team->energy = 3;
    team->gold = 100;
    // What is lacking is the sum of the costs less what is owned: 60 + 50 - 100 leaves 10 of 101.
    // Rewards in the list do not help to pay. The answer has an order of its own, as the third
    // case shows, where the costs came the other way round. Without a guild the whole cost of 220
    // is lacking.
    struct {
        const char *costs, *lacking;
    } cases[] = {
        {"101-60 101-50", "101-10"},
        {"101-100 101+50", ""},
        {"102-1 101-101 100-5", "100-2 101-1 102-1"},
        {"101-2000000000 101-2000000000", "101-2147483647"},  // no bulk price is so high that it is free
        {"25001-2 25001-3 25002-1 25002-0", "25001-1 25002-1"},
        {"295-3@7 295-4@7 295-1@8", "295-2@7 295-1@8"},
        {"220-5", "220-5"},  // no guild
        {"120-1 220-5 210-2 292-3", "210-2 220-5 120-1 292-3"},  // the house's coin after its members' own
    };
    for (const auto& c : cases) EXPECT_EQ(Text(Util::GetRequiredCosts(List(c.costs), *team, 0)), c.lacking) << c.costs;
    EXPECT_THROW(Util::CanPayCosts({Util::MakeGotcha(1, GameResourceOpType::Cost)}, *team, 0), std::logic_error);
}

TEST_F(ResourcesTest, NoPurseIsForgottenWhenACompanyIsKept) {
    TeamSchema team;
    int32_t amount = 0;
    // Counting up from 1 gives each purse a different amount, so one that is lost or swapped with
    // another shows.
    for (const Purse& purse : Purses) team.*purse.amount = ++amount;
    const auto kept = Clone(team);
    for (const Purse& purse : Purses) EXPECT_EQ((*kept).*purse.amount, team.*purse.amount) << int32_t(purse.type);
}

TEST_F(ResourcesTest, OnlyWhatIsFullAlreadyOverflows) {
    // Points and equipment overflow if the limit is reached beforehand and the end sum is above
    // it: 990 + 500 passes, 1000 + 500 does not. Costs count too, so 1000 + 300 - 300 passes,
    // while 1100 stays above. A stack is judged by its end sum alone: 998 + 1 + 1 is over 999. The
    // whole reward is listed then, not just the surplus.
    struct {
        int crystal, materials, swords;
        const char *rewards, *overflow;
    } cases[] = {
        {990, 0, 0, "102+500", ""},
        {1000, 0, 0, "102+500", "102+500"},
        {1000, 0, 0, "102+0", ""},
        {1000, 0, 0, "102+300 102-300", ""},
        {1100, 0, 0, "102+300 102-300", "102+300"},
        {0, 0, 0, "101+2147483647", ""},
        {0, 0, 49, "10+10", ""},
        {0, 0, 50, "10+1", "10+1"},
        {0, 0, 50, "10+1 10-1", ""},
        {0, 0, 51, "10+1 10-1", "10+1"},
        {0, 998, 0, "25001+1", ""},
        {0, 998, 0, "25001+1 25001+1", "25001+2"},
        {0, 0, 0, "220+2147483647", ""},
    };
    for (const auto& c : cases) {
        const auto team = Team(1, R"({"items":[{"_id":"#1","teamId":"#1","type":25001,"count":)" + std::to_string(c.materials) +
                                      R"(},{"_id":"#2","teamId":"#1","type":10,"count":)" + std::to_string(c.swords) + "}]}");
        team->crystal = c.crystal;
        EXPECT_EQ(Text(Util::GetOverflowRewards(List(c.rewards), *team)), c.overflow) << c.rewards << " at " << c.crystal;
    }
}

TEST_F(ResourcesTest, ABagHasRoomForTheMostThatCanBeWon) {
    // CheckBagSpace is not handed a team, so the full purse has to be set on this one and not on a
    // team built from text.
    TeamSchema& team = game::Team();
    team.crystal = 1000;
    GameResources tooMuch;
    EXPECT_FALSE(ViewCommonUtil::CheckBagSpace(*RowOf::Gotcha(1), tooMuch));
    // 2 come from the table of lottery 1 and 3 from the guarantee table of lottery 2. The 101 that
    // could be won is not listed, as the rules set no limit for it.
    EXPECT_EQ(Text(tooMuch), "102+5") << "its own and its bonus's";

    const auto stage = Read<StageData>(R"({"rewardGens":[{"type":400,"item":{"itemType":25001,"numMin":1,"numMax":600}}],
        "rewardGensForPerfectRank":[{"type":400,"item":{"itemType":25001,"numMin":1,"numMax":600}}]})");
    EXPECT_TRUE(ViewCommonUtil::CheckBagSpace(*stage, tooMuch)) << "each by itself has room";
    // Together 600 and 600 would be over 999, but the two rewards are weighed apart. 1000 is too
    // much by itself. The list is filled anew, so the 102+5 from before is gone.
    stage->rewardGensForPerfectRank[0]->item->numMax = 1000;
    EXPECT_FALSE(ViewCommonUtil::CheckBagSpace(*stage, tooMuch));
    EXPECT_EQ(Text(tooMuch), "25001+1000");
}

/// Whoever lacks oil reads how much he has, and the purse beside it says the same.
TEST_F(ResourcesTest, OilThatHasRefilledCounts) {
    TeamSchema& team = game::Team();
    team.energy = 0;
    team.lastEnergyTime = Now() - 1'000'000;
    // With a maximum of 0 the comparison below would hold without any refill.
    ASSERT_GT(team.GetMaxEnergy(), 0);
    EXPECT_EQ(ViewCommonUtil::CountOwned(*List("100-50")[0]), team.GetMaxEnergy());
}

TEST_F(ResourcesTest, TheLotteryGivesTheRarestOfAGroupFirst) {
    const auto gen = [](int point, int chance, int group = 0, int count = 0, int race = 0) {
        const auto made = std::make_shared<RewardGenData>();
        made->type = int32_t(Gold);
        made->chance = chance;
        made->setGroupInfo(group, count);
        made->point = std::make_shared<PointRewardGenData>();
        // With equal bounds the amount is fixed, so it tells in the text which generator has won.
        made->point->min = made->point->max = point;
        if (race) {
            made->constraint = std::make_shared<RewardGenConstraintData>();
            made->constraint->reqRaceType = race;
        }
        return made;
    };
    const game::List<int32_t> races = {12};
    for (int seed = 0; seed < 200; ++seed) {
        MersenneTwister random(seed);
        // Chances are out of 1000. The second generator can't win, and the fourth wants race 13
        // where there is just 12.
        EXPECT_EQ(Text(RewardMaker::MakeGameResourcesFromRewardGenDatas(
                      {gen(1, 1000), gen(2, 0), gen(3, 1000, 0, 0, 12), gen(4, 1000, 0, 0, 13)}, &races, random)),
                  "101+1 101+3");
        // Two chances in one group: of each one may win, and there is room for one.
        const std::string won = Text(
            RewardMaker::MakeGameResourcesFromRewardGenDatas({gen(5, 1000, 1, 1), gen(6, 999, 1, 1), gen(7, 999, 1, 1)}, nullptr, random));
        // The lower chance goes first, so 6 or 7 takes the single place unless the roll against
        // 999 fails, which leaves it to 5. With seed 0 that must not happen.
        EXPECT_TRUE(won == "101+6" || won == "101+7" || (won == "101+5" && seed)) << won;
        const GameResources two =
            RewardMaker::MakeGameResourcesFromRewardGenDatas({gen(1, 1000, 2, 2), gen(2, 1000, 2, 2), gen(3, 1000, 2, 2)}, nullptr, random);
        ASSERT_EQ(two.size(), 2u);
        EXPECT_NE(two[0]->point, two[1]->point);
    }
    // The draws as they are on every machine: a generator that can't win is asked all the same.
    MersenneTwister random(1), same(1);
    RewardMaker::MakeGameResourcesFromRewardGenDatas({gen(1, 1000), gen(2, 0), gen(3, 1000, 0, 0, 13)}, &races, random);
    // Two numbers are used, for the chances of 1000 and 0. The generator barred by its race takes
    // none, and neither does the fixed amount.
    same.Next();
    same.Next();
    EXPECT_EQ(random.Next(), same.Next());
}

/// The lottery as another server might have written it: straight from its rules, without a thought for speed.
static GameResources DrawPlainly(const game::List<Ptr<RewardGenData>>& gens, MersenneTwister& random) {
    struct Candidate {
        int32_t chance;
        Ptr<GameResourceData> reward;
    };
    GameResources won = Empty;
    std::vector<int32_t> ids;  // groups and their chances, in the order in which they come up
    std::map<int32_t, std::vector<int32_t>> chances;
    std::map<std::pair<int32_t, int32_t>, std::vector<Ptr<RewardGenData>>> filed;
    std::map<int32_t, std::vector<Candidate>> candidates;
    // This uses up one number even where the chance is 1000. Both lotteries must draw in the same
    // order, so a roll that is skipped or moved changes all that follows.
    const auto passes = [&random](int32_t chance) { return random.Next() % 1000 < chance; };
    const auto make = [&random](const RewardGenData& gen) { return RewardMaker::MakeGameResource(gen, {}, random); };
    for (const auto& gen : gens) {
        const int32_t id = gen->getGroupId();
        if (id < 1) {
            // What has no group is won at once and so stands before the winners of all groups,
            // wherever it was in the list.
            if (passes(gen->chance)) won.push_back(make(*gen));
            continue;
        }
        if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
        if (std::ranges::find(chances[id], gen->chance) == chances[id].end()) chances[id].push_back(gen->chance);
        filed[{id, gen->chance}].push_back(gen);
    }
    std::vector<int32_t> order;  // a group begins with its first candidate
    std::map<int32_t, int32_t> caps;
    for (const int32_t id : ids)
        for (const int32_t chance : chances[id]) {
            // One roll decides for all generators that share a group and a chance.
            if (!passes(chance)) continue;
            auto winners = filed[{id, chance}];
            // In a group with several chances, a chance that passes sends a single generator on,
            // and the number is drawn even if there is just one to pick from. In a group with one
            // chance all of them go on.
            if (chances[id].size() > 1) winners = {winners[size_t(random.Next()) % winners.size()]};
            for (const auto& gen : winners) {
                // emplace succeeds for the group's first candidate alone, so that one's count is
                // the room for the whole group.
                if (caps.emplace(id, gen->getGroupCount()).second) order.push_back(id);
                candidates[id].push_back({chance, make(*gen)});
            }
        }
    for (const int32_t id : order) {
        auto left = candidates[id];
        size_t room = size_t(caps[id]);
        // Ascending order puts the rarest in front. The sort has to be stable, because the number
        // drawn below is a position among equals.
        if (left.size() > room) std::ranges::stable_sort(left, {}, &Candidate::chance);
        while (room > 0 && !left.empty()) {
            size_t tier = left.size();
            if (left.size() > room) tier = size_t(std::ranges::count(left, left[0].chance, &Candidate::chance));
            // A number is drawn when the candidates of the lowest chance outnumber the room. Three
            // equals with room for two mean a draw among 3 and then one among 2. If all fit, they
            // are taken in turn without a draw.
            const size_t at = tier > room ? size_t(random.Next()) % tier : 0;
            won.push_back(left[at].reward);
            left.erase(left.begin() + long(at));
            --room;
        }
    }
    return won;
}

TEST_F(ResourcesTest, AnotherServerDrawsTheSameFromAThousandSeeds) {
    constexpr int32_t chances[] = {1000, 999, 500, 300, 1};
    for (int32_t seed = 0; seed < 1000; ++seed) {
        // The lists are shaped by a generator apart, so that client and server both start fresh
        // from the same seed.
        MersenneTwister form(seed + 5000);
        game::List<Ptr<RewardGenData>> gens = Empty;
        for (int32_t i = 0; i < 12; ++i) {
            gens.push_back(Read<RewardGenData>(R"({"type":101,"point":{"min":1,"max":1000}})"));
            gens.back()->chance = chances[form.Next(0, 4)];
            gens.back()->setGroupInfo(form.Next(0, 3), form.Next(1, 3));
        }
        MersenneTwister client(seed), server(seed);
        EXPECT_EQ(Text(RewardMaker::MakeGameResourcesFromRewardGenDatas(gens, nullptr, client)), Text(DrawPlainly(gens, server))) << seed;
        EXPECT_EQ(client.Next(), server.Next()) << seed;
    }
}

TEST_F(ResourcesTest, GeneratorsWithASeedOfTheirOwnLeaveTheCallersLuckAlone) {
    const auto card = Read<RewardGenData>(R"({"type":400,"item":{"itemType":69998,"numMin":1,"numMax":9,"randSeed":7}})");
    const game::List<int32_t> races = {3, 9};
    RewardMaker::Param param;
    param.raceTypes = &races;
    MersenneTwister one(1), other(2), untouched(1);
    const auto first = RewardMaker::MakeGameResource(*card, param, one), second = RewardMaker::MakeGameResource(*card, param, other);
    EXPECT_EQ(first->item, nullptr);  // this world has no such cards
    EXPECT_EQ(second->item, nullptr);
    EXPECT_EQ(one.Next(), untouched.Next());
    card->item->itemType = 25001;
    // The two generators have different seeds, yet the counts agree, as the amount is drawn from
    // the card's own randSeed.
    EXPECT_EQ(RewardMaker::MakeGameResource(*card, param, one)->item->count,
              RewardMaker::MakeGameResource(*card, param, other)->item->count);
    EXPECT_EQ(RewardMaker::MakeMaxGameResourcesFromRewardGenDatas({card})[0]->item->count, 9);
    EXPECT_EQ(RewardMaker::MakeGameResource(RewardGenData(), param, one), nullptr);
}

}  // namespace game
