// The inn's flows, those of its quests, and of what runs for a time.

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "account/inn/InnDeals.h"
#include "account/progress/SeasonPassUtil.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/EventRecords.h"
#include "data/ForgeRecords.h"
#include "data/InnRecords.h"
#include "screens/adventure/SpecialQuestSequences.h"
#include "screens/chess/ChessSequences.h"
#include "screens/friend/FriendSequences.h"
#include "screens/inn/AlchemySequences.h"
#include "screens/inn/InnSequences.h"
#include "screens/progress/EventRewardSequences.h"
#include "tests/sandbox/FlowFixture.h"
#include "tests/sandbox/HeroRecords.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;

// Guest goes in as a race, Herbs and PieceTicket as item types, InnPack as a pack type, so they
// have to match rows of the loaded records.
constexpr int32_t Guest = 9, Hello = 10, Herbs = 27112, PieceTicket = 80003, InnPack = 1;

// Leaves the state untouched. Rows put it in their last field when they have nothing more to set
// up there; BuySeasonPassPt and ChargeChessPaidCoin change the team in that place instead.
void StaysForbidden(TeamState&) {}

// ---- guests ----

void Know(TeamState& state, int32_t closeness) {
    Afford(state, Empty);
    // The whole inn is replaced, so the one relation below is the only one the team has. The
    // closeness is chosen by each row, for instance 249 for the talk and 100 for the scouting.
    state.inn = std::make_shared<InnSchema>();
    state.inn->teamId = state.team->_id;
    state.inn->relations = {std::make_shared<InnRelationSchema>(InnRelationSchema{.race = Guest, .closeness = closeness})};
}

// ---- kettles ----

void Brew(TeamState& state, int32_t batches, int64_t since) {
    const auto kettle = std::make_shared<AlchemySchema>();
    kettle->teamId = state.team->_id;
    kettle->slotIdx = 0;
    kettle->gameResourceType = int32_t(GameResourceType::Item);
    kettle->itemType = Herbs;
    // The slot takes the race of the team's first hero, so the kettle is manned by somebody the
    // team really has.
    kettle->slots = {std::make_shared<AlchemyActorSlotSchema>(AlchemyActorSlotSchema{.idx = 0, .race = FirstHero(state).race, .grade = 1})};
    kettle->tryCnt = batches;
    // Times are in milliseconds: 5 batches with 25000 mean a kettle lit 25 seconds ago. With no
    // batches the start is 0 and since is ignored, which is the idle kettle that the recipe, slot
    // and start rows need.
    kettle->lastCraftStartTime = batches > 0 ? Now() - since : 0;
    state.alchemies = {kettle};
    Afford(state, Empty);
}
// Builds the list with a single unit for both StartAlchemy and GetAlchemyReward. The requires test
// is settled at compile time, so a unit type without tryCnt still compiles and simply keeps its
// defaults.
template <class Unit>
List<Ptr<Unit>> FirstKettle() {
    const auto unit = std::make_shared<Unit>();
    if constexpr (requires { unit->tryCnt; }) unit->tryCnt = 2;
    return {unit};
}

// ---- quests ----

const QuestGroupData& GroupOf(std::string_view questName) {
    // A quest's name or its group's name will do. The comparison sits inside the loop over quests,
    // so a group without quests isn't found even by its own name. The reference points into the
    // story, which must stay loaded while it is used.
    for (const QuestGroupData& group : FlowFixture::story->questGroupDatas)
        for (const QuestData& quest : group.quests)
            if (quest.name == questName || group.name == questName) return group;
    throw std::runtime_error("no quest " + std::string(questName));
}
// Marks a group as completed by standing on its last quest with the completed step. The group must
// have at least one quest, because back() is read unchecked; whatever GroupOf returns has one.
void Finish(TeamState& state, const QuestGroupData& group) {
    // An adventure that exists is kept: CompleteSpecialQuestPack finishes two groups one after the
    // other, the pack's condition and the pack's own, and the second mustn't wipe out the first.
    if (!state.adventure) state.adventure = std::make_shared<AdventureSchema>();
    const auto record = std::make_shared<AdventureCore_QuestGroupSchema>();
    record->gid = group.groupId;
    record->curQid = record->propagatedQid = group.quests.back().questId;
    record->curStepId = AdventureCore_QuestGroupSchema::StepIdAsCompleted;
    state.adventure->AddQuestGroupSchema(record);
}
/// The pack is on offer, with one of its quests.
SpecialQuestPackSchema& Offer(TeamState& state) {
    const SpecialQuestPackData& data = *SpecialQuestRows().FindSpecialQuestPackData(InnPack);
    // The quest that the pack names as its first condition is finished beforehand, so that the
    // offer rests on a met condition.
    Finish(state, GroupOf(data.conds.at(0)->questName));
    const auto pack = std::make_shared<SpecialQuestPackSchema>();
    pack->teamId = state.team->_id;
    pack->type = InnPack;
    // Takes the first candidate of the first quest group, and reward index 0 to go with it.
    pack->gids = {GroupOf(data.questGroups.at(0)->candidates.at(0)->questName).groupId};
    pack->rewardIdxs = {0};
    state.specialQuestPacks = {pack};
    // The reference stays valid after the local pointer is gone, because the state's list shares
    // ownership of the pack. It ends when that list is replaced.
    return *pack;
}
// An accepted pack is an offered one with an accept time, here one second in the past.
void TakeOn(TeamState& state) { Offer(state).lastAcceptTime = Now() - 1000; }

// ---- what runs for a time ----

int32_t SeasonsList() {
    // The moment is taken once, so all sets are measured against the same now. The start belongs
    // to the window and the end doesn't. The result is dereferenced without a check, so one set
    // must be running when the tests are.
    const auto runs = [now = Now()](const auto& set) { return set->dailyEventJoinStartTime <= now && now < set->dailyEventJoinEndTime; };
    return (*std::ranges::find_if(AchievementRows().achievementSetDatas, runs))->type;
}
// Looked up afresh at each call, and a pass must be open at that time. Preparation and request
// both go through here and so speak of the same pass.
int32_t PassType() { return SeasonPassUtil::FindOpenedSeasonPassData(Now())->type; }

void HavePass(TeamState& state, int32_t points) {
    Afford(state, Empty);
    const auto pass = std::make_shared<SeasonPassSchema>();
    pass->teamId = state.team->_id;
    pass->type = PassType();
    // The points decide what the row can show: 0 leaves room to buy 30, the pass's maximum leaves
    // none, and 400 is what the reward row starts with.
    pass->pt = points;
    state.seasonPasses = {pass};
}

// One row is one flow: the request's name, the state to prepare, the sequence to run, a flag, and
// a second change of state. The functions capture nothing, so whatever a row needs comes from the
// constants above, the records or the signed-in team.
const FlowCase innFlows[] = {
    {"CreateInnRelation", [](TeamState& state) { Afford(state, Empty); },
     [](Report report) { CreateInnRelationSequence::Run(Guest, report); }, true, StaysForbidden},
    {"DestroyInnRelation", [](TeamState& state) { Know(state, 10); }, [](Report report) { DestroyInnRelationSequence::Run(Guest, report); },
     true, StaysForbidden},
    {"InteractionWithInnActor", [](TeamState& state) { Know(state, 249); },  // the next word wins him
     [](Report report) { InteractionWithInnActorSequence::Run(Guest, Hello, report); }, false, StaysForbidden},
    {"ScoutInnActor", [](TeamState& state) { Know(state, 100); }, [](Report report) { ScoutInnActorSequence::Run(Guest, report); }, true,
     StaysForbidden},

    {"ChangeAlchemyRecipe", [](TeamState&) {},
     [](Report report) { ChangeAlchemyRecipeSequence::Run(0, int32_t(GameResourceType::Item), Herbs, report); }, false, StaysForbidden},
    {"RemoveAlchemyRecipe", [](TeamState& state) { Brew(state, 0, 0); }, [](Report report) { RemoveAlchemyRecipeSequence::Run(0, report); },
     false, StaysForbidden},
    {"ChangeAlchemyActorSlot", [](TeamState& state) { Brew(state, 0, 0); },
     [](Report report) { ChangeAlchemyActorSlotSequence::Run(0, 0, Team().actors.at(1)->_id, true, report); }, false, StaysForbidden},
    {"StartAlchemy", [](TeamState& state) { Brew(state, 0, 0); },
     [](Report report) { StartAlchemySequence::Run(FirstKettle<GameRequest::StartAlchemy::RequestUnit>(), true, nullptr, report); }, false,
     StaysForbidden},
    {"ImmediateAlchemy", [](TeamState& state) { Brew(state, 30, 15000); },
     [](Report report) { ImmediateAlchemySequence::Run(0, 1, report); }, false, StaysForbidden},
    {"GetAlchemyReward", [](TeamState& state) { Brew(state, 5, 25000); },
     [](Report report) { GetAlchemyRewardSequence::Run(FirstKettle<GameRequest::GetAlchemyReward::RequestUnit>(), nullptr, report); },
     false, StaysForbidden},

    {"AcceptSpecialQuestPack", [](TeamState& state) { Offer(state); },
     [](Report report) {
    // The three rows for quest packs begin the story before their sequence runs; the other rows do
    // without it.
    FlowFixture::BeginStory();
    // This sequence reports two flags where a flow expects one. A changed date counts as failure
    // even if the sequence says it is done.
    AcceptSpecialQuestPackSequence::Run(InnPack, 0, [report](bool done, bool dateChanged) { report(done && !dateChanged); });
}, false, StaysForbidden},
    {"CancelSpecialQuestPack", TakeOn,
     [](Report report) {
    FlowFixture::BeginStory();
    CancelSpecialQuestPackSequence::Run(InnPack, false, report);
}, true, StaysForbidden},
    {"CompleteSpecialQuestPack",
     [](TeamState& state) {
    TakeOn(state);
    // The group is looked up by the id that Offer has put into the pack, so this row follows along
    // if the records name another candidate.
    for (const QuestGroupData& group : FlowFixture::story->questGroupDatas)
        if (group.groupId == state.specialQuestPacks[0]->gids[0]) Finish(state, group);
},
     [](Report report) {
    FlowFixture::BeginStory();
    CompleteSpecialQuestPackSequence::Run(InnPack, report);
}, false, StaysForbidden},

    {"BuySeasonPassPt", [](TeamState& state) { HavePass(state, 0); },
     [](Report report) { BuySeasonPassPtSequence::Run(PassType(), 30, report); }, true,
     [](TeamState& state) { HavePass(state, SeasonPassRows().FindSeasonPassData(PassType())->GetMaxPt()); }},
    {"GetSeasonPassReward", [](TeamState& state) { HavePass(state, 400); },
     [](Report report) { GetSeasonPassRewardSequence::Run(PassType(), 2, report); }, false, StaysForbidden},
    {"GetDailyAchievementEventReward",
     [](TeamState& state) {
    const auto own = std::make_shared<DailyAchievementEventSchema>();
    own->teamId = state.team->_id;
    own->setType = SeasonsList();
    // Six completed achievements against the 5 that the request names, so the count is above what
    // is asked for.
    own->completedCnt = 6;
    state.dailyAchievementEvents = {own};
}, [](Report report) { GetDailyAchievementEventRewardSequence::Run(SeasonsList(), 5, report); }, false, StaysForbidden},

    {"UseChessActorRewardTicket", [](TeamState& state) { Afford(state, {GameResourceDataUtil::MakeMaterialCost(PieceTicket, 2)}); },
     [](Report report) { UseChessActorRewardTicketSequence::Run(PieceTicket, 2, report); }, false, StaysForbidden},
    {"ChargeChessPaidCoin", [](TeamState& state) { Afford(state, Empty); },
     [](Report report) { ChargeChessPaidCoinSequence::Run(1, 7, report); }, false, [](TeamState& state) { state.team->crystal = 3; }},
};
class KettleTest : public FlowFixture {};
TEST_F(KettleTest, KeepWhatTheBagHasNoRoomFor) {
    // The preparation is null because the test prepares the state itself, twice and differently,
    // for the same request.
    constexpr FlowCase Take = {"GetAlchemyReward", nullptr, [](RequestSequence::ResultCallback report) {
        GetAlchemyRewardSequence::Run(FirstKettle<GameRequest::GetAlchemyReward::RequestUnit>(), nullptr, report);
    }};
    Prepare([](TeamState& state) {
        Brew(state, 5, 25000);
        const auto herbs = std::make_shared<ItemSchema>();
        herbs->_id = "0000000000000000000000a7";
        herbs->teamId = state.team->_id;
        herbs->type = Herbs;
        // The stack is filled to its limit, so the five batches in the kettle have nowhere to go.
        herbs->count = ItemRows().GetMaxStackableCnt(Herbs);
        state.items.push_back(herbs);
    });
    SignIn();
    EXPECT_FALSE(Run(Take));
    // The refusal must come before anything is sent: the sandbox hasn't executed the request even
    // once.
    EXPECT_EQ(sandbox->TimesExecuted(Take.request), 0);

    // Only the stack shrinks; the kettle is as it was. back() relies on the herbs still being the
    // last item, as the first preparation has left them.
    Prepare([](TeamState& state) { state.items.back()->count = 1; });
    SignIn();
    EXPECT_TRUE(Run(Take)) << "it waited in the kettle";
    EXPECT_EQ(Difference(), "");
}

class ToldStoryTest : public FlowFixture {};
TEST_F(ToldStoryTest, OneThatIsToldAgainNeedsNoRoomForItsPrize) {
    // This pack differs from InnPack, so the preparation turns the accepted pack into it.
    constexpr int32_t Tale = 1001;
    constexpr FlowCase HandIn = {"CompleteSpecialQuestPack", nullptr, [](RequestSequence::ResultCallback report) {
        BeginStory();
        CompleteSpecialQuestPackSequence::Run(Tale, report);
    }};
    Prepare([](TeamState& state) {
        // TakeOn supplies the accept time and the reward index. Type and group ids are then
        // overwritten, and the new group is finished, or the pack couldn't be handed in.
        TakeOn(state);
        SpecialQuestPackSchema& tale = *state.specialQuestPacks[0];
        const SpecialQuestPackData& data = *SpecialQuestRows().FindSpecialQuestPackData(Tale);
        const QuestGroupData& quests = GroupOf(data.questGroups.at(0)->candidates.at(0)->questName);
        tale.type = Tale;
        tale.gids = {quests.groupId};
        Finish(state, quests);
        const auto cards = std::make_shared<ItemSchema>();
        cards->_id = "0000000000000000000000a7";
        cards->teamId = state.team->_id;
        // The bag is filled with the very item that the pack's first completion reward gives, up
        // to its stack limit, so that the prize has no room.
        cards->type = data.completeRewards.at(0)->item->itemType;
        cards->count = ItemRows().GetMaxStackableCnt(cards->type);
        state.items = {cards};
    });
    SignIn();
    EXPECT_FALSE(Run(HandIn));
    EXPECT_EQ(sandbox->TimesExecuted(HandIn.request), 0);

    // The bag stays full. The one change is that the tale has been completed before, so the
    // success below can't come from new room.
    Prepare([](TeamState& state) { state.specialQuestPacks[0]->completedCnt = 1; });
    SignIn();
    EXPECT_TRUE(Run(HandIn));
    EXPECT_EQ(Difference(), "");
}

// Turns each row into a test of its own, named by FlowsTest::Name. A new flow needs just a row in
// the table.
INSTANTIATE_TEST_SUITE_P(Inn, FlowsTest, testing::ValuesIn(innFlows), FlowsTest::Name);

}  // namespace

/// Two companies on one pair of servers: what one does, the other finds when he comes home.
TEST_F(FlowFixture, TwoCompaniesBecomeFriendsAndPart) {
    // The second company logs in by asking the sandbox directly, so the client side of the test
    // stays with the first one.
    const auto other = FromJson<TeamState>(
        sandbox->Ask(GameRequest::LoginTeam::Path, Empty, ToJson(GameRequest::LoginTeam::RequestData{1, "moss", "secret", "", "Moss"})));
    // Static, so that the lambdas in the flow cases can use it without a capture. It is assigned
    // on a line of its own because an initialiser would run only once.
    static String moss;
    moss = other->team->_id;
    // Loads the account again at each call, so the checks see what the server has stored since the
    // last one.
    const auto ofMoss = [&] { return sandbox->GetAccounts().Load(moss)->team; };
    const auto has = [this](const List<Ptr<FriendSchema>>& list) { return FindRecord(list, &FriendSchema::id, teamId.View()) != nullptr; };
    SignIn();

    const FlowCase invite{"InviteFriend", nullptr,
                          [](RequestSequence::ResultCallback report) { InviteFriendSequence::Run(moss, true, report); }};
    EXPECT_TRUE(Run(invite));
    EXPECT_TRUE(has(ofMoss()->inviters));
    EXPECT_EQ(Difference(), "");

    // Moss has asked too: that is as good as a yes.
    Prepare([](TeamState& state) { state.team->inviters = {std::make_shared<FriendSchema>(FriendSchema{.id = moss, .time = 1})}; });
    // Each Prepare is followed by a new sign-in before the next flow runs.
    SignIn();
    const FlowCase accept{"AcceptFriendInvitation", nullptr,
                          [](RequestSequence::ResultCallback report) { AcceptFriendInvitationSequence::Run(moss, true, report); }};
    EXPECT_TRUE(Run(accept));
    EXPECT_TRUE(has(ofMoss()->friends));
    // Accepting has to clear the invitation as well as add the friend.
    EXPECT_FALSE(has(ofMoss()->inviters));
    EXPECT_EQ(Difference(), "");
    EXPECT_FALSE(Run(accept)) << "friends already";

    const FlowCase part{"RemoveFriend", nullptr,
                        [](RequestSequence::ResultCallback report) { RemoveFriendSequence::Run(moss, true, report); }};
    EXPECT_FALSE(Run(part)) << "not on the first day";
    // The friendship's start is moved to the beginning of time, which lifts the first day's ban
    // that the line above has met.
    Prepare([](TeamState& state) { state.team->friends[0]->time = 1; });
    SignIn();
    EXPECT_TRUE(Run(part));
    EXPECT_FALSE(has(ofMoss()->friends));
    EXPECT_EQ(Difference(), "");
}

}  // namespace game
