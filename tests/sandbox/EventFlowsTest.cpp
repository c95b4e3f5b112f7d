/*
 * Runs the sequences behind the event and expedition screens against the sandbox and checks the
 * helpers that decide what these screens offer. The first half builds accounts and lists them in a
 * table, which FlowsTest runs row by row. The tests after it mostly call Prepare and then SignIn,
 * in this order, because the client works on the account it receives when it signs in. Where a
 * date matters, they move the clock or the record's own times instead of waiting.
 */
#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/progress/Mornings.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/Almanac.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "screens/event/EventSteps.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/mission/ExpeditionSequences.h"
#include "screens/progress/EventRewardSequences.h"
#include "screens/progress/ReceiveDailyRewardSequence.h"
#include "tests/sandbox/FlowFixture.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;

constexpr int32_t FirstWeek = 0, Growing = 0, Practice = 1, Yard = 2, SawpitHouse = 1;
constexpr int64_t Minute = 60000;

// Makes the record of a team that joined an event a minute ago. It fits any record type with a
// teamId, a type and a startTime.
template <class Record>
Ptr<Record> Joined(const TeamState& state, int32_t type) {
    const auto record = std::make_shared<Record>();
    record->teamId = state.team->_id;
    record->type = type;
    record->startTime = Now() - Minute;
    return record;
}

// The two journeys that are sent out and brought back below. One test also expects FindExpeditions
// to arrive at the same ManorUid by itself.
constexpr int32_t YardUid = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(ExpeditionType::NormalMission), Yard, 1);
constexpr int32_t ManorUid = ExpeditionSchemaUtil::MakeUidOfManorDefense(SawpitHouse, 2);

/// Squads that have won on the Yard's first degree and at a manor's, and are far stronger than that.
void KnowTheWay(TeamState& state) {
    state.team->energy = 100;
    state.team->level = 30;
    state.missions = {std::make_shared<MissionSchema>(MissionSchema{.type = Yard, .teamId = state.team->_id, .degree = 1})};
    state.manorDefense = std::make_shared<ManorDefenseSchema>();
    state.manorDefense->teamId = state.team->_id;
    state.manorDefense->GetManor(SawpitHouse)->degree = 1;
    // Both squads are made of all the heroes the account has at this point. Those added further
    // down stay at level 1 and belong to neither.
    for (const int32_t idx : {SquadSchema::MissionSquadIdx_Begin + Yard, SquadSchemaUtil::GetManorDefenseSquadIdx(SawpitHouse, 1)}) {
        const auto squad = std::make_shared<SquadSchema>();
        squad->teamId = state.team->_id;
        squad->idx = idx;
        for (const auto& hero : state.actors) {
            hero->level = 400;  // they wear nothing, and a manor asks for much
            const auto slot = std::make_shared<SquadSlotSchema>();
            slot->actorId = hero->_id;
            squad->slots.push_back(slot);
        }
        // Takes away a squad that already has this index, as two with the same one would leave
        // open which of them is found.
        std::erase_if(state.squads, [&squad](const auto& other) { return other->idx == squad->idx; });
        state.squads.push_back(squad);
    }
    constexpr size_t ForTheDoor = 6;  // with fewer nobody is sent ahead
    // Tries races from 1 upwards and skips those the account has, until there are six heroes. An
    // account with six or more is left as it is.
    for (int32_t race = 1; state.actors.size() < ForTheDoor; ++race) {
        if (FindRecord(state.actors, &ActorSchema::race, race)) continue;
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = Global::CreateObjectId();
        hero->teamId = state.team->_id;
        hero->race = race;
        hero->grade = hero->level = 1;
        state.actors.push_back(hero);
    }
}

// Two journeys that began 90 minutes ago and ended a minute ago, so that their rewards are
// waiting. KnowTheWay must come first, because the travellers are taken from the last squad it
// adds, the manor's.
void BeBack(TeamState& state) {
    KnowTheWay(state);
    state.expeditions = Empty;
    for (const int32_t uid : {YardUid, ManorUid}) {
        const auto expedition = std::make_shared<ExpeditionSchema>();
        expedition->teamId = state.team->_id;
        expedition->uid = uid;
        expedition->startTime = Now() - 90 * Minute;
        expedition->endTime = Now() - Minute;
        // The Yard was fought three times on one journey, the manor once.
        expedition->repeatCnt = uid == YardUid ? 3 : 1;
        for (const auto& slot : state.squads.back()->slots) expedition->curActorIds.push_back(slot->actorId);
        state.expeditions.push_back(expedition);
    }
}

// Each row gives the request's name, the account it needs and the sequence to run. The lambdas
// capture nothing; whatever they need comes from the state or the constants above.
const FlowCase flows[] = {
    {"ReceiveSpecialDailyReward", [](TeamState& state) { state.spDailyRewards = {Joined<SpecialDailyRewardSchema>(state, FirstWeek)}; },
     [](Report report) { ReceiveSpecialDailyRewardSequence::Run(FirstWeek, report); }, false, [](TeamState&) {}},
    {"ReceiveSpecialGrowReward",
     [](TeamState& state) {
    state.team->level = 30;
    state.spGrowRewards = {Joined<SpecialGrowRewardSchema>(state, Growing)};
}, [](Report report) { ReceiveSpecialGrowRewardSequence::Run(Growing, 1, report); }, false, [](TeamState&) {}},
    {"ReceiveJumpingEventReward",
     [](TeamState& state) {
    state.team->level = 30;
    state.jumpingEvents = {Joined<JumpingEventSchema>(state, Practice)};
}, [](Report report) { ReceiveJumpingEventRewardSequence::Run(Practice, 1, 1, report); }, true, [](TeamState&) {}},
    {"GetCashShopAccumEventReward",
     [](TeamState& state) {
    const auto own = std::make_shared<CashShopAccumEventSchema>();
    own->teamId = state.team->_id;
    own->type = ItemRows().cashShopAccumEvent->eventType;
    // 150 points have been gathered, more than the 100 whose reward is asked for below.
    own->accumPoint = 150;
    state.cashShopAccumEvent = own;
    // A purchase dated now goes with the points, so that the account agrees with itself.
    state.cashShopProducts = {std::make_shared<CashShopProductSchema>(
        CashShopProductSchema{.teamId = own->teamId, .productId = "amber_3", .lastBuyTime = Now()})};
}, [](Report report) { GetCashShopAccumEventRewardSequence::Run(100, report); }, false, [](TeamState&) {}},
    {"StartExpedition", KnowTheWay,
     [](Report report) {
    List<Ptr<ExpeditionSchema>> both = Empty;
    for (const int32_t uid : {YardUid, ManorUid}) {
        // The uid alone says where a journey goes; the other fields keep their defaults.
        both.push_back(std::make_shared<ExpeditionSchema>());
        both.back()->uid = uid;
    }
    StartExpeditionSequence::Run(both, report);
}, false, [](TeamState&) {}},
    {"GetExpeditionReward", BeBack, [](Report report) { GetExpeditionRewardSequence::Run(Team().expeditions, report); }, false,
     [](TeamState&) {}},
};
INSTANTIATE_TEST_SUITE_P(Events, FlowsTest, testing::ValuesIn(flows), FlowsTest::Name);

class EventsTest : public FlowFixture {};

TEST_F(EventsTest, TabsStandByWhatCanBeTakenThenByTheirKind) {
    SignIn();
    using Type = UIUnifiedEventInfoSource::EventType;
    const UIUnifiedEventInfoSource draw{Type::EventGotcha, 10010}, pass2{Type::SeasonPass, 2}, pass1{Type::SeasonPass, 1},
        practice{Type::JumpingEvent, Practice};
    UnifiedEvents events = Empty;
    // The tabs go in exactly the reverse of the expected order, so a sort that did nothing would
    // fail for each of them.
    for (const auto& event : {draw, pass2, pass1, practice}) {
        events.push_back(std::make_shared<UIUnifiedEventInfoSource>(event));
        // All four get the same check time, so that it can't decide their order.
        Session::Instance().TeamSaveData()->SetUnifiedEventCheckTime(int32_t(event.eventType), event.subType, TimeUtil::Never);
    }
    UnifiedEventKind::Sort(events);
    const UIUnifiedEventInfoSource expected[] = {practice, pass1, pass2, draw};
    for (size_t i = 0; i < events.size(); ++i) EXPECT_EQ(*events[i], expected[i]) << i;
}

TEST_F(EventsTest, WhatWaitsAtTheFestivalComesWithTheDaysGift) {
    Prepare([](TeamState& state) {
        state.team->level = 4;  // two steps of its growth
        state.spDailyRewards = {Joined<SpecialDailyRewardSchema>(state, FirstWeek)};
        state.spGrowRewards = {Joined<SpecialGrowRewardSchema>(state, Growing)};
    });
    SignIn();
    // True as long as some running event still has a reward to take.
    const auto waits = [] {
        return std::ranges::any_of(UnifiedEventKind::Running(Now()), [](const auto& event) { return event->CanGetReward(Now()); });
    };
    // Nothing to prepare here, since the account was written before SignIn.
    const FlowCase gift{"ReceiveDailyReward", nullptr, [](auto report) { ReceiveDailyRewardSequence::Run(report); }};
    ASSERT_TRUE(waits());
    // One of the two festival requests is made to fail. The daily gift must still succeed, the
    // other festival reward must still be fetched, and the refused one stays waiting.
    sandbox->Refuse("ReceiveSpecialGrowReward", "Event_NotRunning");
    EXPECT_TRUE(Run(gift)) << "one that is refused costs none of the others";
    EXPECT_TRUE(waits());
    // Tried once and not again, although two steps of growth were open.
    EXPECT_EQ(sandbox->TimesExecuted("ReceiveSpecialGrowReward"), 1);
    EXPECT_EQ(sandbox->TimesExecuted("ReceiveSpecialDailyReward"), 1);
    EXPECT_EQ(Difference(), "");
    EXPECT_EQ(timesLedBack, 0);
}

TEST_F(EventsTest, ThanksForPurchasesEndWithTheMonth) {
    // Covers a February with and without a leap day, a late hour on the last day of April and the
    // turn of the year. The end is always the first moment of the next month.
    const struct {
        DateTime now, end;
    } cases[] = {
        {{2027, 2, 26}, {2027, 3, 1}}, {{2028, 2, 29}, {2028, 3, 1}}, {{2027, 4, 30, 23}, {2027, 5, 1}}, {{2027, 12, 31}, {2028, 1, 1}}};
    const auto* thanks = UnifiedEventKind::Find(UIUnifiedEventInfoSource::EventType::CashShopAccumEvent);
    for (const auto& c : cases) {
        // The end is worked out from the present month, so the clock has to be set before asking.
        TimeUtil::SyncTick(c.now.WallMs());
        EXPECT_EQ(thanks->end(1), c.end.WallMs()) << c.now.Month();
    }
}

TEST_F(EventsTest, WhatOnlyAFestivalHadSaysThatItIsOver) {
    SignIn();
    constexpr int32_t MaskNight = 109, Battles = 109009;
    // Gathers the keys of the steps that are over, so one comparison shows both that the expected
    // step is there and that no other is.
    const auto states = [] {
        std::string all;
        for (const auto& step : events::StepsOfSet(*AchievementRows().FindAchievementSetData(AchievementSetType(MaskNight))))
            if (step->state == EventStep::State::Over) all += std::to_string(step->key) + " ";
        return all;
    };
    const int64_t end = AchievementRows().FindAchievementSetData(AchievementSetType(MaskNight))->resetPlan->endDate;
    // One second before the end nothing is over; at endDate itself the step is, so that moment no
    // longer belongs to the festival.
    for (const int64_t now : {end - 1000, end}) {
        TimeUtil::SyncTick(now);
        // Turned after the clock has moved, so that the almanac and the steps speak of the same
        // time.
        Almanac::Turn(now);
        EXPECT_EQ(states(), now < end ? "" : std::to_string(Battles) + " ");
    }
}

TEST_F(EventsTest, TheNewsOfTheMorningAreToldUntilSomebodyHasReadThem) {
    // 1440 minutes are a day, so the company was founded HoldTheStall days ago and today is the
    // morning with that news.
    Prepare([](TeamState& state) { state.team->createdTime = Now() - Mornings::HoldTheStall * 1440 * Minute; });
    SignIn();
    using Type = UIUnifiedEventInfoSource::EventType;
    const auto news = UnifiedEventKind::NewToday(Now());
    ASSERT_TRUE(news);
    EXPECT_EQ(*news, (UIUnifiedEventInfoSource{Type::MiniGameEvent, int32_t(MiniGameType::EllaDefense)}));
    // Noting the present time as the tab's last check is what counts as having read it.
    Session::Instance().TeamSaveData()->SetUnifiedEventCheckTime(int32_t(news->eventType), news->subType, Now());
    const auto others = UnifiedEventKind::NewToday(Now());
    // There may be other news or none; just the one already read must not return.
    EXPECT_TRUE(!others || !(*others == *news));
}

TEST_F(EventsTest, AManorThatSomebodyHoldsByHimselfIsOneOfTheDaysTries) {
    Prepare(KnowTheWay);
    SignIn();
    TeamSchema& team = Team();
    const int64_t now = Now();
    const auto found = ExpeditionUtil::FindExpeditions(team, ExpeditionType::ManorDefense, now);
    ASSERT_EQ(found.size(), 1u) << "one squad has been put together";
    EXPECT_EQ(found[0]->uid, ManorUid);
    // Taken before the start, so that the cost can be measured as a difference: one try and the
    // energy of one manor battle.
    const int32_t energy = team.GetCurEnergy(now), tries = team.GetManorDefense()->GetRemainedBattleCount(now);
    bool isOut = false;
    // The sequence waits for the server's answer, so the flag is set some frames later, and the
    // checks must come after it.
    StartExpeditionSequence::Run(found, [&isOut](bool done) { isOut = done; });
    ASSERT_TRUE(FramesUntil([&isOut] { return isOut; }));
    EXPECT_EQ(team.GetManorDefense()->GetRemainedBattleCount(now), tries - 1);
    EXPECT_EQ(team.GetCurEnergy(now), energy - ManorDefenseRows().energyCost);
    EXPECT_FALSE(team.GetManorDefense()->GetManor(SawpitHouse)->GetUsedActorIds(now).empty()) << "they rest until tomorrow";
    // The manor is still found, but now as the journey under way, whose end lies ahead.
    EXPECT_TRUE(ExpeditionUtil::FindExpeditions(team, ExpeditionType::ManorDefense, now).at(0)->endTime > now);
}

TEST_F(EventsTest, NobodyIsSentToAGuestWhoIsntThere) {
    constexpr int32_t Guest = 7;
    Prepare([](TeamState& state) {
        KnowTheWay(state);
        state.missions.push_back(std::make_shared<MissionSchema>(MissionSchema{.type = Guest, .teamId = state.team->_id, .degree = 1}));
        // A copy of the manor's squad under the guest's index, so the strength is certain and the
        // date alone can stand in the way.
        const auto squad = std::make_shared<SquadSchema>(*state.squads.back());
        squad->idx = SquadSchema::MissionMultiSqudIdx_Begin + Guest * 10;
        state.squads.push_back(squad);
    });
    SignIn();
    TeamSchema& team = Team();
    const int64_t now = Now();
    const auto tonight = ExpeditionUtil::FindExpeditions(team, ExpeditionType::AdventMission, now);
    ASSERT_EQ(tonight.size(), 1u);
    // A null pointer means that nothing speaks against it; otherwise the key of a text is
    // returned.
    EXPECT_EQ(ExpeditionUtil::WhyNot(team, *tonight[0], now), nullptr);
    // Moves the start in the rules themselves to a minute from now. The guest is no longer
    // offered, and the journey found before must be refused as well, since WhyNot looks at the
    // rules afresh.
    RowOf::Mission(Guest)->plan->startDate = now + Minute;
    EXPECT_TRUE(ExpeditionUtil::FindExpeditions(team, ExpeditionType::AdventMission, now).empty());
    EXPECT_STREQ(ExpeditionUtil::WhyNot(team, *tonight[0], now), "code.expeditionutil.5");
}

TEST_F(EventsTest, ASquadIsOnItsWayUntilAMillisecondAfterItsTime) {
    Prepare(BeBack);
    SignIn();
    TeamSchema& team = Team();
    const ExpeditionSchema& expedition = *team.GetExpedition(YardUid);
    // At endTime itself the squad still counts as travelling; the reward waits from the next
    // millisecond on.
    EXPECT_EQ(ExpeditionUtil::GetExpeditionState(team, expedition, expedition.endTime), ExpeditionState::Started);
    EXPECT_EQ(ExpeditionUtil::GetExpeditionState(team, expedition, expedition.endTime + 1), ExpeditionState::WaitComplete);
}

}  // namespace
}  // namespace game
