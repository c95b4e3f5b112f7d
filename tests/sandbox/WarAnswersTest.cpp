/*
 * Plays guild war days against the sandbox and checks what it answers: joining, planning a fort,
 * attacking, and rewards that are fetched or come by mail. GoTo sets the clock, so a test crosses
 * midnight or a season's end where it likes and sees the consequences in the next answers.
 * Requests go out for teamId, which As exchanges for a while, so several players can meet in one
 * test. Change, Do and Prepare reach into the stored state where a test needs what its requests
 * don't bring about.
 */
#include <algorithm>

#include "account/guild/GuildSyncUnit.h"
#include "account/guild/GuildWarHours.h"
#include "account/social/MailSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/Global.h"
#include "data/GuildWarRecords.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "engine/record/Copy.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"
#include "server/requests/GuildWarRequests.h"
#include "server/requests/MailRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

class WarAnswersTest : public ServerFixture {
protected:
    WarAnswersTest() {
        GoTo(3, 12);
        // The clock has been set first because lastActiveTime takes Now(): in the other order the
        // team would carry the time from before the jump.
        sandbox->Change(teamId, [](TeamSchema& team) {
            team.level = 40;
            team.lastActiveTime = Now();
        });
    }
    ~WarAnswersTest() override { TimeUtil::SyncTick(before); }
    /// Hours after midnight of that day of the first season.
    void GoTo(int32_t day, int64_t hour) {
        const GuildWarSeasonData& season = *GuildWarRows().seasons[0];
        // Asks for the reset that belongs to a moment one day after the start date, then steps
        // back a day: that is hour 0 of day 1. GoTo(3, 12) adds two days and twelve hours to it.
        const int64_t first = GuildWarHours::At(season.seasonOpenPlan->startDate + PlanSchemaUtil::OneDay).reset - PlanSchemaUtil::OneDay;
        TimeUtil::SyncTick(first + (day - 1) * PlanSchemaUtil::OneDay + hour * PlanSchemaUtil::OneHour);
    }
    /// Into a house that stands on the road, with eight people.
    String MoveIn() {
        const String id = Ask<FindGuildByName>({"The Long Lunch"})->guild->_id;
        return Ask<RequestGuildJoin>({id, false})->joinedGuild->_id;
    }
    /// The same questions, asked by others.
    String SignUp(const char* name) {
        // Goes through sandbox->Ask, so teamId stays as it is and the newcomer is known by the
        // returned id alone.
        const String id =
            FromJson<TeamState>(sandbox->Ask(LoginTeam::Path, Empty, ToJson(LoginTeam::RequestData{1, name, "secret", "", name})))
                ->team->_id;
        sandbox->Change(id, [](TeamSchema& team) {
            team.level = 40;
            team.gold = 100'000;
            team.crystal = 10'000;
        });
        return id;
    }
    // Whatever act asks goes out as the other team, and teamId is put back before the answer is
    // returned. act has to return a value, hence the "return 0" of those with nothing to tell; for
    // the same reason ASSERT_ macros, which return nothing, can't stand directly in it.
    template <class Act>
    auto As(const String& team, Act act) {
        const String own = std::exchange(teamId, team);
        auto answer = act();
        teamId = own;
        return answer;
    }
    String Found(const char* name) {
        return Ask<CreateGuild>({name, "We meet at the bridge", 1, int32_t(GuildOpenType::Open), 1, 1, 1})->guild->_id;
    }
    /// All of the company's heroes stand in the first rooms. A new one has few: it gets some.
    SaveGuildWarFortressLayout::RequestData Plan(size_t heroes = 3) {
        // Missing heroes are copies of the first one, each with an id of its own: a plan names
        // heroes by id, and one that names the same hero twice is refused.
        Prepare([heroes](TeamState& state) {
            while (state.actors.size() < heroes) {
                state.actors.push_back(Clone(*state.actors[0]));
                state.actors.back()->_id = Global::CreateObjectId();
            }
        });
        SaveGuildWarFortressLayout::RequestData plan;
        for (size_t i = 0; i < heroes; ++i)
            plan.heroes.push_back(std::make_shared<GuildWarFortressHeroLocationSchema>(
                GuildWarFortressHeroLocationSchema{Account()->actors[i]->_id, float(i), -6}));
        return plan;
    }
    static int32_t PaidBy(const List<Ptr<MailSchema>>& letters, const char* kind) {
        // Adds up the least amount of every gift, whatever the gift is, so the sum is good for
        // comparing letters of one title but isn't an amount of any one currency.
        int32_t sum = 0;
        for (const auto& letter : letters)
            if (letter->title == kind)
                for (const auto& gift : letter->rewardGens) sum += gift->point->min;
        return sum;
    }
    // Member initialisers run ahead of the constructor's body, so this is the time from before the
    // first GoTo. The destructor gives it back to the clock, which outlives the fixture.
    const int64_t before = Now();
};

}  // namespace

TEST_F(WarAnswersTest, WhoeverMovesInAttacksTodaysRival) {
    EXPECT_EQ(Refused<EnterGuildWarMainView>({}), "Guild_NotMember");
    const String home = MoveIn();
    const auto war = Ask<EnterGuildWarMainView>({});
    ASSERT_EQ(war->guilds.size(), 1u);
    const String rival = war->guilds[0]->_id;
    const auto own = FindRecord(war->dailies, &GuildWarDailySchema::guildId, home);
    ASSERT_TRUE(own);
    EXPECT_EQ(own->day, 3);
    EXPECT_EQ(own->offForts.size(), 8u);
    EXPECT_EQ(ToJson(*Ask<EnterGuildWarMainView>({})), ToJson(*war)) << "the same question has the same answer";

    // The target has to be guarded as well as standing: an attack on an empty place begins without
    // a fortress, and the checks on fortress and team below would fail.
    const auto target = std::ranges::find_if(own->offForts, [](const auto& fort) { return fort->hp > 0 && !fort->teamId.empty(); });
    ASSERT_NE(target, own->offForts.end());
    const auto begun = Ask<StartGuildWarOffense>({rival, (*target)->type});
    ASSERT_TRUE(begun->fortress && begun->team);
    EXPECT_EQ(begun->actors.size(), 12u);
    EXPECT_GE(begun->items.size(), begun->actors.size()) << "they fight in what they wear, whoever has asked for them before";
    // A second start before the end hands back the same battle: the seed is equal and the count
    // stays at 1. That seed then names the battle when it is ended.
    EXPECT_EQ(Ask<StartGuildWarOffense>({rival, (*target)->type})->battleSeed, begun->battleSeed) << "left in between, it goes on";
    EXPECT_EQ(Ask<EnterGuildWarMainView>({})->entryState->GetBattleCount(rival.View()), 1);

    // Neither refusal uses up the battle: the proper end two lines on, with the same seed, is
    // still accepted. After that one the seed is spent.
    EXPECT_EQ(Refused<EndGuildWarOffense>({{-1}, 0, 0, begun->battleSeed}), "BadRequest");
    EXPECT_EQ(Refused<EndGuildWarOffense>({{1, 1, 1, 1, 1}, 0, 0, begun->battleSeed}), "BadRequest") << "there are four rooms";
    const auto result = Ask<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed});
    EXPECT_EQ(result->score, 206 + 81);
    EXPECT_EQ(Refused<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed}), "Mission_NoBattle");
    EXPECT_NE(Refused<StartGuildWarOffense>({rival, (*target)->type}), "") << "once each";

    const auto after = Ask<EnterGuildWarMainView>({});
    const auto hit = FindRecord(FindRecord(after->dailies, &GuildWarDailySchema::guildId, home)->offForts,
                                &GuildWarOffenseFortressSchema::type, (*target)->type);
    // The target still belongs to the answer from before the attack, so this compares old and new:
    // the fort has lost exactly the score that the attacker was told.
    EXPECT_EQ(hit->hp, (*target)->hp - result->score);
    EXPECT_EQ(hit->records.back()->teamId, teamId);
    EXPECT_TRUE(after->entryState->IsTried(rival.View(), hit->type));
    const auto people = Ask<GetGuildWarMemberRankingPaged>({home, true, 0});
    ASSERT_TRUE(FindRecord(people->pageRanks, &RankDataSchema::m, teamId));
    EXPECT_EQ(FindRecord(people->pageRanks, &RankDataSchema::m, teamId)->s, result->score) << "it counts at once";
}

TEST_F(WarAnswersTest, EveryDayBringsAnotherRivalAndTheFirstOneNone) {
    MoveIn();
    const auto rival = [this](int32_t day) {
        GoTo(day, 12);
        const auto war = Ask<EnterGuildWarMainView>({});
        return war->guilds.empty() ? String("nobody") : war->guilds[0]->_id;
    };
    const auto lastPlace = [this]() -> int32_t {
        return Ask<SyncGuild>({Empty, int32_t(GuildSyncUnit::LastSeasonGuildWarRank), 0})->lastSeasonGuildWarRank;
    };
    // Each call moves the clock, so the order counts: the checks below run on day 4, until the
    // call for day 32 moves on into the next season.
    const String third = rival(3), fourth = rival(4);
    EXPECT_NE(third, "nobody");
    EXPECT_NE(fourth, "nobody");
    EXPECT_NE(third, fourth);
    EXPECT_EQ(lastPlace(), 0);
    // Day 31 is the season's last, so day 32 is the first of the next one: no rival yet, but now
    // there is a finished season in which the house has a place.
    EXPECT_EQ(rival(32), "nobody");
    EXPECT_GT(lastPlace(), 0) << "some goods are for whoever has stood well in the season before";
}

TEST_F(WarAnswersTest, WhatIsBuiltTodayIsAttackedTomorrow) {
    sandbox->Change(teamId, [](TeamSchema& team) { team.crystal = 10'000; });
    const String keys = SignUp("keys"), stranger = SignUp("stranger");
    const String home = As(keys, [&] { return Found("Seven Chairs"); });
    ASSERT_TRUE(Ask<RequestGuildJoin>({home, false})->isMember);
    const String own = teamId;
    const String theirs = As(stranger, [&] {
        const String id = Found("Eight Chairs");
        Ask<SaveGuildWarFortressLayout>(Plan());
        Ask<AssignGuildFortressEntry>({{stranger}});
        return id;
    });
    EXPECT_TRUE(Ask<EnterGuildWarMainView>({})->guilds.empty()) << "a new house has no rival today";

    EXPECT_NE(Refused<AssignGuildFortressEntry>({{teamId}}), "") << "only the keyholder posts";
    EXPECT_TRUE(As(keys, [&] { return Ask<AssignGuildFortressEntry>({{own}})->assignedIds; }).empty()) << "his fort is empty";
    Ask<SaveGuildWarFortressLayout>(Plan());
    const auto post = [&] { return As(keys, [&] { return Ask<AssignGuildFortressEntry>({{own}})->assignedIds; }); };
    EXPECT_EQ(post(), List<String>{own});
    const auto guards = [&] { return As(keys, [&] { return Ask<EnterGuildWarMgrView>({})->tomorrow->defForts.size(); }); };
    // A refusal hides the post without giving it up: the guards go from 1 to 0 and back to 1 with
    // no call of post in between. If the keyholder posts him while he refuses, nobody is assigned,
    // and he has to be posted again afterwards.
    Ask<SetRefuseAssignGuildFortressEntry>({true});
    EXPECT_EQ(guards(), 0u) << "he rests at once";
    Ask<SetRefuseAssignGuildFortressEntry>({false});
    EXPECT_EQ(guards(), 1u) << "a slip of the finger costs nobody his post";
    Ask<SetRefuseAssignGuildFortressEntry>({true});
    EXPECT_TRUE(post().empty());
    Ask<SetRefuseAssignGuildFortressEntry>({false});
    EXPECT_EQ(post(), List<String>{own});
    // The fort's strength is reckoned from the heroes as they are when somebody asks, not as they
    // were when the plan was saved, so levels gained later show without another save.
    const auto power = [this] { return Ask<GetTomorrowGuildWarFortress>({teamId})->fortress->bp; };
    const int32_t posted = power();
    EXPECT_GT(posted, 0);
    sandbox->Change(teamId, [](TeamSchema& team) {
        for (const auto& hero : team.actors) hero->level += 10;
    });
    EXPECT_GT(power(), posted) << "those who stand there grow";

    // Past midnight the forts prepared on day 3 are the ones under attack, and the two houses
    // founded by players have each other as rivals.
    GoTo(4, 12);
    As(stranger, [&] {
        const auto war = Ask<EnterGuildWarMainView>({});
        EXPECT_EQ(war->guilds.at(0)->_id, home) << "players meet players";
        const auto forts = Ask<EnterGuildWarOffenseView>({home});
        EXPECT_EQ(forts->fortresses.at(0)->teamId, own);
        const auto begun = Ask<StartGuildWarOffense>({home, 1});
        EXPECT_EQ(begun->actors.size(), 3u);
        Ask<EndGuildWarOffense>({{10, 0, 0, 0}, 0, 0, begun->battleSeed});

        // A place without a fort is still started and ended in two steps with a seed. There are no
        // rooms to report, so the list is empty, and it scores all the same.
        const auto empty = Ask<StartGuildWarOffense>({home, 2});
        EXPECT_FALSE(empty->fortress) << "nobody guards it";
        EXPECT_EQ(Ask<EndGuildWarOffense>({Empty, 0, 0, empty->battleSeed})->score, 250);
        return 0;
    });
    const auto defence = Ask<EnterGuildWarDefenseView>({});
    const auto& fort = *defence->fortresses.at(0);
    // Two attacks were made on the house, but the second went to the empty place and doesn't count
    // for this fort.
    EXPECT_EQ(fort.defCount, 1);
    EXPECT_LT(fort.totalDef, 10);
    EXPECT_EQ(defence->oppDaily->offForts.at(0)->hp, fort.hp);
    EXPECT_EQ(defence->oppTeams.at(0)->_id, stranger);

    // An hour into day 5, day 4 is closed: its reward is among the new mails, the house has a
    // rank, and the fort that was attacked is now shown as yesterday's.
    GoTo(5, 1);
    const auto mails = As(stranger, [&] { return Ask<EnterMainViews>({})->newMails; });
    EXPECT_TRUE(std::ranges::any_of(mails, [](const auto& mail) { return mail->title == "$GuildWarMemberReward"; }));
    EXPECT_GT(Ask<GetGuildRewardRanking>({theirs})->myGuildRank, 0);
    EXPECT_EQ(Ask<EnterGuildWarDefenseView>({})->yesterdayFortresses.at(0)->defCount, 1);
}

TEST_F(WarAnswersTest, AFallenFortPaysEachMemberOnce) {
    const String home = MoveIn();
    GoTo(4, 23);
    std::vector<int32_t> fallen;
    const auto war = Ask<EnterGuildWarMainView>({});
    for (const auto& fort : FindRecord(war->dailies, &GuildWarDailySchema::guildId, home)->offForts)
        if (fort->hp <= 0) fallen.push_back(fort->type);
    ASSERT_FALSE(fallen.empty()) << "eight people fell one in a day";
    const String rival = war->guilds.at(0)->_id;
    EXPECT_TRUE(Ask<EnterMainViews>({})->canGetGuildWarOccupyReward);
    const auto byLetter = [this] { return PaidBy(Ask<GetMails>({})->newMails, "$GuildWarOccupyReward"); };
    // What the letters hold before anything of day 4 is fetched. The checks below compare with
    // this sum, so shares from earlier days don't disturb them.
    const int32_t dayBefore = byLetter();
    const int64_t gold = Account()->team->gold;
    EXPECT_EQ(Ask<GetGuildWarOccupyReward>({rival, fallen})->appliedTargetTypes.size(), fallen.size());
    EXPECT_GT(Account()->team->gold, gold);
    EXPECT_NE(Refused<GetGuildWarOccupyReward>({rival, fallen}), "");
    EXPECT_FALSE(Ask<EnterMainViews>({})->canGetGuildWarOccupyReward);
    // Day 4 has closed in between, but its share was fetched by hand, so the letters bring no more
    // than before. Day 5 is left unfetched, and by day 6 its share has come by letter.
    GoTo(5, 23);
    EXPECT_EQ(byLetter(), dayBefore) << "he has had his share of that day";
    GoTo(6, 1);
    const int32_t atNight = byLetter();
    EXPECT_GT(atNight, dayBefore) << "what nobody has fetched comes at night";
    GoTo(6, 23);
    ASSERT_TRUE(Ask<EnterMainViews>({})->canGetGuildWarOccupyReward);
    // He leaves an hour before midnight, when day 6 isn't closed yet, so the rise can't come from
    // the night: leaving itself pays out the share.
    Ask<LeaveGuild>({home});
    EXPECT_GT(byLetter(), atNight) << "whoever moves out takes his share along";
}

TEST_F(WarAnswersTest, WhoeverIsAwayFindsOneLetterOfEachKindWithAllThatOthersGotDayByDay) {
    const String home = MoveIn(), daily = SignUp("daily");
    As(daily, [&] { return Ask<RequestGuildJoin>({home, false})->isMember; });
    const char* const kinds[] = {"$GuildWarMemberReward", "$GuildWarOccupyReward"};
    int32_t dayByDay[2] = {};
    for (int32_t day = 4; day <= 9; ++day) {
        GoTo(day, 12);
        As(daily, [&] {
            const auto letters = Ask<GetMails>({})->newMails;
            for (int i = 0; i < 2; ++i) dayByDay[i] += PaidBy(letters, kinds[i]);
            // The letters are thrown away once counted, so the next day's sum holds only what has
            // come since. Left in place, they would be counted again every day. The other member
            // asks for nothing until day 9.
            Prepare([](TeamState& state) { state.team->mails = Empty; });
            return 0;
        });
    }
    const auto letters = Ask<GetMails>({})->newMails;
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(std::ranges::count(letters, String(kinds[i]), [](const auto& letter) { return letter->title; }), 1) << kinds[i];
        EXPECT_GT(dayByDay[i], 0);
        EXPECT_EQ(PaidBy(letters, kinds[i]), dayByDay[i]) << kinds[i];
    }
    const auto latest = FindRecord(letters, &MailSchema::title, kinds[0]);
    // At noon of day 9 the last day that is over is 8; on day 12, further down, it is 11. The one
    // letter has to name the latest day it covers.
    EXPECT_NE(latest->msg.View().find(R"("day":8,)"), std::string_view::npos) << latest->msg.c_str();
    EXPECT_NE(latest->msg.View().find(R"("days":5,)"), std::string_view::npos) << latest->msg.c_str();
    GoTo(12, 12);
    const auto atHome = Ask<LoginTeam>({1, "fern", "secret", "", "Fern"})->team->mails;
    EXPECT_NE(FindRecord(atHome, &MailSchema::title, kinds[0])->msg.View().find(R"("day":11,)"), std::string_view::npos)
        << "a client that knows a letter doesn't read it again";
    EXPECT_EQ(Ask<GetGuildMails>({home, 0})->newMails.size(), 1u);
}

/// His client has read them.
TEST_F(WarAnswersTest, WhoeverStaysSignedInOverMidnightFindsALetterForEachDay) {
    MoveIn();
    Ask<GetMails>({});
    std::string known;
    const auto shares = [this] {
        List<Ptr<MailSchema>> all = Ask<GetMails>({})->newMails;
        std::erase_if(all, [](const auto& letter) { return letter->title != "$GuildWarMemberReward"; });
        return all;
    };
    for (const int32_t day : {4, 5, 6}) {
        GoTo(day, 12);
        const auto letters = shares();
        // Day 4 brings one letter, day 5 two and day 6 three, the newest last and about the day
        // before. The letter before it must be the same, character for character, as when he first
        // read it.
        ASSERT_EQ(letters.size(), size_t(day - 3));
        EXPECT_NE(letters.back()->msg.View().find(Format(R"("day":{0},)", day - 1).View()), std::string_view::npos);
        if (day > 4) EXPECT_EQ(ToJson(*letters[letters.size() - 2]), known);
        known = ToJson(*letters.back());
        GoTo(day, 13);
        // He asks twice a day; had the second time added a letter, the count on the next day would
        // be wrong.
        Ask<GetMails>({});
    }
    // The sum has to be taken before he signs in again, because that folds the three letters into
    // one. What they pay together must not change.
    const int32_t all = PaidBy(shares(), "$GuildWarMemberReward");
    Ask<LoginTeam>({1, "fern", "secret", "", "Fern"});
    ASSERT_EQ(shares().size(), 1u);
    EXPECT_EQ(PaidBy(shares(), "$GuildWarMemberReward"), all);
}

/// Whoever has the keys opens it, once: what it brings is the house's.
TEST_F(WarAnswersTest, AHousesLetterIsOpenedAsOneAndThenItIsGone) {
    const String home = MoveIn();
    for (const int32_t day : {4, 5}) {
        GoTo(day, 12);
        Ask<GetMails>({});
    }
    // Moving in doesn't make him the keyholder, so the stored guild is changed directly before he
    // opens the letter. Two nights have passed, yet there is one letter for both.
    sandbox->Do([&](Caller& caller) { caller.Houses().Find(home)->guild->masterId = teamId; });
    const auto letters = Ask<GetGuildMails>({home, 0})->newMails;
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(MailSchemaUtil::GetMailType(*letters[0]), MailSchemaType::GuildMail);
    EXPECT_FALSE(Ask<ConfirmGuildMail>({home, letters[0]->_id})->rewards.empty());
    EXPECT_EQ(Refused<ConfirmGuildMail>({home, letters[0]->_id}), "Guild_Changed");
}

TEST_F(WarAnswersTest, AnAttackMayEndAfterMidnight) {
    const String home = MoveIn();
    const String rival = Ask<EnterGuildWarMainView>({})->guilds.at(0)->_id;
    const auto begun = Ask<StartGuildWarOffense>({rival, 8});
    GoTo(4, 1);
    EXPECT_GT(Ask<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed})->score, 0);
    EXPECT_EQ(Refused<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed}), "Mission_NoBattle");
    const auto people = Ask<GetGuildWarMemberRankingPaged>({home, true, 0});
    EXPECT_TRUE(FindRecord(people->pageRanks, &RankDataSchema::m, teamId)) << "it counts for the day on which it began";
}

TEST_F(WarAnswersTest, AnAttackOfASeasonsLastNightDoesntCountForTheNextSeason) {
    const String home = MoveIn();
    GoTo(31, 23);
    const String rival = Ask<EnterGuildWarMainView>({})->guilds.at(0)->_id;
    const auto begun = Ask<StartGuildWarOffense>({rival, 8});
    // This is the very moment of the change, 31 days after the season began. The attack still ends
    // with a score, but the list of the new season stays empty.
    GoTo(32, 0);
    EXPECT_GT(Ask<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed})->score, 0);
    EXPECT_TRUE(Ask<GetGuildWarGuildRankingPaged>({home, true, 0})->pageRanks.empty());
}

TEST_F(WarAnswersTest, AFortThatFallsAfterMidnightPaysItsShares) {
    const String home = MoveIn();
    GoTo(3, 23);
    const String rival = Ask<EnterGuildWarMainView>({})->guilds.at(0)->_id;
    sandbox->Do([&](Caller& caller) {
        // One point is left at most, so whatever the attack scores will fell the fort. Taking the
        // smaller value keeps forts that have already fallen from standing up again.
        for (const auto& fort : caller.Houses().Find(home)->war.days.back()->offForts) fort->hp = std::min(fort->hp, 1);
    });
    const auto begun = Ask<StartGuildWarOffense>({rival, 8});
    GoTo(4, 1);
    const auto byLetter = [this] { return PaidBy(Ask<GetMails>({})->newMails, "$GuildWarOccupyReward"); };
    // By now the night has paid for the forts that fell in time. Asking before the attack ends
    // leaves the late one as the reason for the rise.
    const int32_t atNight = byLetter();
    Ask<EndGuildWarOffense>({{30}, 4, 2, begun->battleSeed});
    EXPECT_GT(byLetter(), atNight);
}

TEST_F(WarAnswersTest, TheServersTakeOnlyPlansThatCanBe) {
    MoveIn();
    sandbox->Change(teamId, [](TeamSchema& team) { team.gold = 5'000; });
    const String tower = Ask<BuyGuildWarFotressTower>({101})->unit->id;
    EXPECT_EQ(Account()->team->gold, 3'000);
    EXPECT_NE(Refused<BuyGuildWarFotressTower>({106}), "") << "too dear";
    EXPECT_NE(Refused<BuyGuildWarFotressTower>({201}), "") << "hands are hired";
    const auto at = [](const String& id, float x) {
        return std::make_shared<GuildWarFortressUnitLocationSchema>(GuildWarFortressUnitLocationSchema{id, x, -4, 90});
    };
    const auto plan = Plan(13);
    // The plan has 13 heroes, one more than 4 rooms of 3 can hold. Dropping the last leaves 12, a
    // plan that is accepted, so each case is judged by its one change. An empty answer means that
    // the plan was taken.
    auto with = [&](auto change) {
        SaveGuildWarFortressLayout::RequestData changed = plan;
        changed.heroes.pop_back();
        change(changed);
        return Refused<SaveGuildWarFortressLayout>(changed);
    };
    EXPECT_EQ(Refused<SaveGuildWarFortressLayout>(plan), "BadRequest") << "three in each of four rooms";
    EXPECT_EQ(with([&](auto& sent) { sent.units = {at(tower, 0)}; }), "");
    EXPECT_EQ(with([&](auto& sent) { sent.units = {at("somebody else's", 0)}; }), "BadRequest");
    EXPECT_EQ(with([&](auto& sent) { sent.units = {at(tower, 0), at(tower, 2)}; }), "BadRequest");
    EXPECT_EQ(with([&](auto& sent) { sent.heroes[1] = sent.heroes[0]; }), "BadRequest");
    EXPECT_EQ(with([&](auto& sent) { sent.season = 1, sent.day = 3; }), "GuildWar_Preparing") << "that fort is being attacked";
    // Of all the plans sent, the one with the single tower was accepted, and the refused ones
    // after it have changed nothing.
    EXPECT_EQ(Ask<GetTomorrowGuildWarFortress>({teamId})->fortress->unitLocations.size(), 1u);

    // Two hands come free and the third has a price: it takes the 3,000 gold that the tower left
    // over.
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Ask<HireGuildWarFortressMercenary>({})->costs.empty());
    EXPECT_EQ(Ask<HireGuildWarFortressMercenary>({})->costs.size(), 1u);
    EXPECT_EQ(Account()->team->gold, 0);
    const auto fort = Ask<GetTomorrowGuildWarFortress>({teamId})->fortress;
    Ask<FireGuildWarFortressMercenary>({fort->units.back()->id});
    EXPECT_NE(Refused<FireGuildWarFortressMercenary>({tower}), "") << "towers stay";
    EXPECT_EQ(Ask<GetTomorrowGuildWarFortress>({teamId})->fortress->units.size(), fort->units.size() - 1);
    GoTo(4, 1);
    // Midnight starts the count of hired hands anew, while the saved plan with its 12 heroes
    // carries over to the next day.
    EXPECT_EQ(Ask<GetTomorrowGuildWarFortress>({teamId})->fortress->mercHireCount, 0);
    EXPECT_EQ(Ask<GetTomorrowGuildWarFortress>({teamId})->fortress->heroLocations.size(), 12u);
}

}  // namespace game
