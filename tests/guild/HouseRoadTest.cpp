/*
 * Lives through the pages of a house as a player does, together with the news that others cause
 * meanwhile. The sandbox keeps an account for the server and Team() is the client's copy, so
 * rights such as the master's are given to both. Changes by others are made with sandbox->Change
 * alone and then announced through ChatDirectMessage, after which the client fetches them. Scripts
 * for Do tap and wait on the screen, and FramesUntil waits for what shows only in the data.
 * Tables, clocks and functions shared by the process are put back by the tests that replace them.
 */
#include "account/guild/GuildApi.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "arena/chat/Chat.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIToggle.h"
#include "sandbox/RoadHouses.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guild/UIGuildMemberInfo.h"
#include "screens/parts/guild/HouseBook.h"
#include "screens/parts/guild/HouseThings.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "server/AskServer.h"
#include "server/requests/FriendRequests.h"
#include "server/requests/GuildRequests.h"
#include "tests/battle/BattleSources.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// Somebody who has just moved into a house that has grown without him.
class HouseRoadTest : public RoadFixture {
protected:
    // The function is replaced before the camp is entered, because gifts would be shown on the way
    // in.
    HouseRoadTest() {
        EnterMainViewsUtil::isInMenu = [] { return true; };  // no gift greets him
        GoToCampAsWorkbench();
        EXPECT_EQ(Do("house"), "");
    }
    ~HouseRoadTest() override { EnterMainViewsUtil::isInMenu = usual; }
    // Takes the function in use before the constructor's body replaces it.
    const Func<bool()> usual = EnterMainViewsUtil::isInMenu;
};

}  // namespace

TEST_F(HouseRoadTest, EveryRewardThatWaitsIsListed) {
    // Waits for the first and the last of the five, so a list that is cut short at either end is
    // noticed.
    EXPECT_EQ(Do("open UIGuildAchievementPopup\n wait \"Raise the house to level 2\" 10\n wait \"Raise the house to level 6\" 1"), "");
    const NullContext anybody;
    EXPECT_EQ(NotifierManager::Check({NotifierType::AchievementGuild}, &anybody), 5) << "levels 2 to 6";
}

TEST_F(HouseRoadTest, TheBookOpensAtTheDeedThatSomebodyHasComeFor) {
    constexpr int32_t TenthLevel = 20010;  // brings a well; the seventh comes first
    HouseBook::openAt(TenthLevel);
    EXPECT_EQ(Do("wait \"Raise the house to level 10\" 10"), "");
}

TEST_F(HouseRoadTest, ABookInWhichAllIsDoneSaysSo) {
    const auto* mine = AchievementRows().FindAchievementSetData(AchievementSetType::GuildMemberAchievement);
    // Starts from nothing, so that the loop below is the only source of finished deeds.
    for (const auto& cont : Team().achievementConts) cont->achieves = Empty;
    for (const auto& deed : mine->achievementDatas) {
        // Deeds of one type share a record, which is made for the first of them. Each adds a pair
        // of numbers, its key made of set and id, and then the mark for completed.
        List<int32_t>& done = AchievementProgressUpdater::GetOrAddCont(Team(), AchievementType(deed->type))->achieves;
        done.insert(done.end(), {AchievementContSchemaUtil::MakeHighInt(mine->type, deed->aid), AchievementContSchemaUtil::Completed});
    }
    // The two texts exclude each other: a page without open deeds could otherwise take the one for
    // a fresh start.
    EXPECT_EQ(Do("open UIGuildAchievementPopup\n tap \"Each of us\"\n wait \"All of it is done\" 10\n gone \"Nothing is done yet\""), "");
}

TEST_F(HouseRoadTest, OnlyWhoLeadsIsOfferedChanges) {
    // The button for leaving is awaited first; only then does the missing one show that it isn't
    // offered, and not merely that the page is still loading.
    EXPECT_EQ(Do("open GuildMgrView\n tap \"The house\"\n wait \"Leave the house\" 10\n gone \"Save the text\""), "");
}

TEST_F(HouseRoadTest, WhatHasWorkedDoesntSoundLikeARefusal) {
    TeamSchema& team = Team();
    // Run on the server's account and on the client's, since each has its own house. With only one
    // of them changed, the page and the server would disagree about who leads.
    const auto giveHouse = [id = team._id](TeamSchema& member) { GuildApi::SetMasterLocal(*member.guild, id); };
    sandbox->Change(team._id, giveHouse);
    giveHouse(team);
    constexpr int32_t Unable = 506;
    int32_t refusals = 0;
    // Counts only the sound for something that can't be done, and keeps the usual function for
    // later.
    const auto usual = std::exchange(UIButton::playSound, [&refusals](int32_t sound) { refusals += sound == Unable; });
    // Checked with EXPECT, which goes on after a failure, so the sound function is put back in any
    // case.
    EXPECT_EQ(Do("open GuildMgrView\n tap \"The house\"\n wait \"By invitation\" 10\n sleep 0.5\n tap \"By invitation\"\n wait \"How "
                 "people join is changed.\" 10"),
              "");
    EXPECT_EQ(refusals, 0);
    // The counter refers to a variable of this test and must not be called once the test is over.
    UIButton::playSound = usual;
}

TEST_F(HouseRoadTest, WhatSomebodyWritesAboutHisHouseStaysUntilItIsSaved) {
    TeamSchema& team = Team();
    const auto giveHouse = [id = team._id](TeamSchema& member) { GuildApi::SetMasterLocal(*member.guild, id); };
    sandbox->Change(team._id, giveHouse);
    giveHouse(team);
    // The text is typed but not saved, and has to survive all that follows.
    ASSERT_EQ(Do("open GuildMgrView\n tap \"The house\"\n wait \"Save the text\" 10\n sleep 0.5\n tap descInput\n type Soup at eight"), "");
    sandbox->Refuse("SetGuildName", "Guild_Changed");
    // Typing adds to the present name, so s makes Long Lunchs of Long Lunch. After the refusal
    // that name must go, while the text in the other field stays.
    EXPECT_EQ(Do("tap nameInput\n type s\n tap \"Rename\"\n wait \"Give the house\"\n sleep 0.5\n tap Yes\n gone \"Lunchs\" 10\n wait "
                 "\"Soup at eight\" 1"),
              "")
        << "a name that is refused";
    ASSERT_EQ(Do("tap More"), "");
    // The level after More, changed in the client's house only.
    const int32_t tried = team.guild->joinReqTeamLv;
    // Only the server knows the new text so far; the message below makes the client fetch it.
    sandbox->Change(team._id, [](TeamSchema& member) { member.guild->desc = "By the old mill"; });
    ChatDirectMessage::atDoor(ChatDirectMessage::MessageType::HouseKeys);  // somebody has moved out
    ASSERT_TRUE(FramesUntil([] { return Team().guild->desc == "By the old mill"; }));
    // The house has the other text now, yet the field still shows what the player was typing.
    EXPECT_EQ(Do("sleep 0.5\n wait \"Soup at eight\" 1"), "");
    EXPECT_EQ(team.guild->joinReqTeamLv, tried) << "a level that isn't saved yet";
    // Takes the trial back. With nothing left unsaved, the next level from the server may replace
    // the one shown.
    ASSERT_EQ(Do("tap Less"), "");
    ASSERT_EQ(team.guild->joinReqTeamLv, tried - 1) << "as it was";
    sandbox->Change(team._id, [tried](TeamSchema& member) { member.guild->joinReqTeamLv = tried + 4; });
    ChatDirectMessage::atDoor(ChatDirectMessage::MessageType::HouseKeys);
    EXPECT_TRUE(FramesUntil([tried] { return Team().guild->joinReqTeamLv == tried + 4; }));
    EXPECT_EQ(Do("sleep 0.5"), "");
    EXPECT_EQ(team.guild->joinReqTeamLv, tried + 4) << "nothing is tried any more";
    // Without crystals renaming fails before it is done, and here the typed name Long Luncher
    // stays, unlike the one that the server refused.
    team.crystal = 0;
    EXPECT_EQ(Do("tap nameInput\n type er\n tap \"Rename\"\n wait \"more Amber\" 5\n wait \"Long Luncher\" 1"), "");
}

TEST_F(HouseRoadTest, WhoeverHasTheSpareKeysMayMoveOut) {
    TeamSchema& team = Team();
    const auto giveKeys = [id = team._id](TeamSchema& member) { GuildApi::AddViceMasterLocal(*member.guild, id); };
    sandbox->Change(team._id, giveKeys);
    giveKeys(team);
    // One letter, so that the empty list at the end means something.
    team.guildMails = {std::make_shared<MailSchema>()};
    // Nothing can be said to the house before its room is connected.
    ASSERT_TRUE(FramesUntil([] { return SDK::Chat::GetFirstOnlineRoom(ChatRoomType::Guild) != nullptr; }));
    SDK::Chat::SendMessageToRoom(ChatRoomType::Guild, team.guildId, "Between us");
    // Looks for the sentence in one list of the chat. It stands both in the house's list and in
    // the one for everything, and both have to forget it.
    const auto isHeard = [](ChatRoomType category) {
        return std::ranges::any_of(UIChatMsgManager::Instance().GetMsgList(category),
                                   [](const auto& msg) { return msg->message == "Between us"; });
    };
    ASSERT_TRUE(FramesUntil([&] { return isHeard(ChatRoomType::Guild) && isHeard(ChatRoomType::All); }));
    ASSERT_EQ(Do("open GuildMgrView\n tap \"The house\"\n wait \"Leave the house\" 10\n sleep 0.5\n tap \"Leave the house\"\n wait Yes "
                 "10\n sleep 0.5\n tap \"Leave\""),
              "");
    EXPECT_TRUE(FramesUntil([&] { return !team.guild; }));
    EXPECT_TRUE(team.guildMails.empty()) << "the house's letters stay there";
    EXPECT_TRUE(FramesUntil([&] { return !isHeard(ChatRoomType::Guild) && !isHeard(ChatRoomType::All); })) << "and so does its talk";
    // The server's account must have left as well, and not only the client's copy.
    EXPECT_FALSE(GuildApi::IsValidObjectId(sandbox->GetAccounts().Load(team._id)->team->guildId.View()));
}

TEST_F(HouseRoadTest, WhoeverIsShownOutWhileHisPageLooksTwiceHearsItOnce) {
    bool hasLeft = false;
    // Asks the server directly, past the code that would tidy up the client, so Team() still
    // believes in the house.
    AskServer<GameRequest::LeaveGuild>({Team().guildId}, [&hasLeft] { hasLeft = true; });  // of which this client takes no notice
    ASSERT_TRUE(FramesUntil([&] { return hasLeft; }));
    int answers = 0;
    // Both requests meet the same refusal, and together they may open only one popup.
    for (const GuildSyncUnit unit : {GuildSyncUnit::Team, GuildSyncUnit::Member})
        GuildRequestUtil::RequestSync(unit, [&answers](auto) { ++answers; });
    ASSERT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));
    EXPECT_EQ(UIPopupBase::Popups().size(), 1u);
    EXPECT_EQ(Do("wait \"You no longer live in that house.\" 10\n sleep 0.5\n tap \"OK\"\n sleep 1"), "");
    // A second message hidden under the first would show here.
    EXPECT_TRUE(UIPopupBase::Popups().empty());
    // Each request calls back even though the house is gone, so nobody who waits for it is left
    // hanging.
    EXPECT_EQ(answers, 2);
}

/// One panel shows what is chosen, whatever it showed before.
TEST_F(HouseRoadTest, OnlyWhatIsLentSaysHowLongItStays) {
    // Rows for two yards and two ornaments, so that the pages have something to list. One of each
    // is given to the house with an end below, the other serves for comparison.
    for (const int32_t yard : {101, 102}) GuildSquareConfigTable::Instance().configs.emplace_back().guildSquareType = yard;
    for (const int32_t ornament : {1001, 2001}) GuildOrnamentConfigTable::Instance().configs.emplace_back().type = ornament;
    // Only these two have a time that runs out, counted from now.
    GuildApi::AddToSetGuildSquare(*Team().guild, 102, Now());
    GuildApi::IncGuildOrnament(*Team().guild, 2001, Now());
    // Goes from a lent thing to another and back, through both tabs, since one panel serves them
    // all. Each gone catches a remaining time that was left over from the choice before.
    EXPECT_EQ(Do(R"(
open GuildSquareMgrView
wait "Dune Terrace" 10
sleep 0.5
tap "Dune Terrace"
wait " left" 2
tap "Sand Court"
gone " left" 2
tap "Ornaments"
wait "Well" 5
sleep 0.5
tap "Well"
wait " left" 2
tap "Street lamp"
gone " left" 2
tap "Yards"
wait "Dune Terrace" 5
sleep 0.5
tap "Dune Terrace"
wait " left" 2
gone "Keep it longer" 1
)"),
              "");
    const int64_t now = Now();
    // One second after the end, while the page stays open, so the offer to keep it longer has to
    // appear without a new touch.
    TimeUtil::SyncTick(HouseThing{HouseThing::Square, 102}.ExpireTime() + 1000);
    EXPECT_EQ(Do("wait \"Keep it longer\" 5"), "") << "its time runs out while one looks";
    // The clock is shared, so it goes back before the test ends; so do the tables.
    TimeUtil::SyncTick(now);
    GuildSquareConfigTable::Forget();
    GuildOrnamentConfigTable::Forget();
}

TEST_F(HouseRoadTest, TwoWhoFurnishTheYardDontUndoEachOther) {
    constexpr int32_t Lamp = 1001;
    GuildSquareConfig& yard = GuildSquareConfigTable::Instance().configs.emplace_back();
    // The row describes the yard that the house has now, with two places to put something.
    yard.guildSquareType = Team().guild->square;
    for (const int32_t id : {1, 2}) yard.placeConfigs.push_back({id, 1, {}});
    GuildOrnamentConfig& lamp = GuildOrnamentConfigTable::Instance().configs.emplace_back();
    lamp.type = Lamp;
    lamp.size = 1;
    // Both sides get the right to furnish and two lamps, one for each place.
    const auto prepare = [](TeamSchema& member) {
        GuildApi::AddViceMasterLocal(*member.guild, member._id);
        for (int i = 0; i < 2; ++i) GuildApi::IncGuildOrnament(*member.guild, Lamp, 0);
    };
    prepare(Team());
    sandbox->Change(Team()._id, prepare);
    // Gives the plan of the present yard out of either copy, so the same check serves the client
    // and the server.
    const auto plan = [](TeamSchema& member) {
        return GuildApi::AddGuildSquare(member.guildId, member.guild->square, member.guildSquares);
    };
    const auto lamps = [](const Ptr<GuildSquareSchema>& square) {
        return std::pair(GuildApi::GetGuildOrnamentAtPlace(square.get(), 1), GuildApi::GetGuildOrnamentAtPlace(square.get(), 2));
    };
    // The player has a lamp in hand and has turned it, but hasn't saved yet.
    ASSERT_EQ(Do("open GuildSquareMgrView\n tap \"Where they stand\"\n sleep 0.5\n tap \"Put it there\"\n sleep 0.5\n tap TurnIt"), "");
    // Somebody else fills place 2 on the server in the meantime.
    sandbox->Change(Team()._id, [&](TeamSchema& member) { GuildApi::SetGuildOrnamentAtPlace(*plan(member), Lamp, 2, 90); });
    ChatDirectMessage::inYard(ChatDirectMessage::MessageType::GuildOrnamentChange);
    // The lamp of the other must be known here before the player goes on, or the test would not
    // show the two plans meeting.
    ASSERT_TRUE(FramesUntil([&] { return lamps(plan(Team())).second == Lamp; }));
    ASSERT_EQ(Do("sleep 0.5\n tap \"Put it there\"\n sleep 0.5\n key escape\n sleep 1"), "");
    // Leaving the page saves the plan; the server may be looked at only after the request is done.
    ASSERT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));
    sandbox->Change(Team()._id, [&](TeamSchema& member) {
        // Place 1 holds the player's lamp and place 2 the other's. A plan saved as a whole from an
        // older state would have lost the second.
        EXPECT_EQ(lamps(plan(member)), std::pair(Lamp, Lamp));
        EXPECT_EQ(GuildApi::GetGuildOrnamentRotAtPlace(plan(member).get(), 1), 225) << "as he had turned it when the other came";
    });
    GuildSquareConfigTable::Forget();
    GuildOrnamentConfigTable::Forget();
}

TEST_F(HouseRoadTest, WhoeverTouchesAHouseThatIsGoneHearsIt) {
    const String gone = "000000010000000000000100";
    Ways::guildOf(gone);
    // Waits until the message has gone again, so the second way into the house can't pass on the
    // message of the first.
    EXPECT_EQ(Do("wait \"That house is gone\" 10\n gone \"That house is gone\" 10"), "");
    GuildViewUtil::Visit(gone);
    EXPECT_EQ(Do("wait \"That house is gone\" 10"), "");
}

TEST_F(HouseRoadTest, WhoeverLooksAtAHouseOnMondaysMidnightReadsTheNewWeeksPoints) {
    Ways::guildOf(RoadHouses::Make().front()->guild->_id);
    EXPECT_EQ(Do("wait \"Points this week\" 10"), "");
    // This wait has to fail: if the points were 0 already, the change at midnight would prove
    // nothing.
    EXPECT_NE(Do("wait \"Points this week: 0\" 0.1"), "") << "on a Wednesday";
    // The eleventh of January 2027 is a Monday, and the clock is set one second past its midnight.
    TimeUtil::SyncTick(DateTime(2027, 1, 11).WallMs() + 1000);
    EXPECT_EQ(Do("wait \"Points this week: 0\" 10"), "");
}

TEST_F(HouseRoadTest, WhoeverMovesInAtOnceIsAmongThePeople) {
    TeamSchema& team = Team();
    const auto giveHouse = [id = team._id](TeamSchema& member) { GuildApi::SetMasterLocal(*member.guild, id); };
    sandbox->Change(team._id, giveHouse);
    giveHouse(team);
    String homeless;  // nobody plays that company, so it doesn't think about it
    // Looks for a company without a house. If there are several, the last one found is kept.
    AskServer<GameRequest::FindNewFriends>({"Wagons"}, [&homeless](const auto& answer) {
        for (const auto& company : answer.teams)
            if (!GuildApi::IsValidObjectId(company->guildId.View())) homeless = company->name;
    });
    // The answer fills the name; before that there is nobody to invite.
    ASSERT_TRUE(FramesUntil([&] { return !homeless.empty(); }));
    EXPECT_EQ(Do("open GuildMgrView\n wait \"Requests\" 10\n sleep 0.5\n tap \"Requests\"\n wait \"Invite somebody\" 10\n sleep 0.5"), "");
    const size_t before = team.guild->members.size();  // a visitor may have moved in since the house was founded
    EXPECT_EQ(Do("tap \"Invite somebody\"\n sleep 1\n tap Name\n type " + std::string(homeless.View())), "");
    EXPECT_EQ(Do("tap Search\n wait Invite 10\n sleep 0.5\n tap Invite\n wait \"Somebody new has moved in\" 10"), "");
    // Compared with the number just before the invitation, because the starting number isn't
    // fixed.
    EXPECT_EQ(team.guild->members.size(), before + 1);
}

TEST_F(HouseRoadTest, NobodyIsAskedIntoAFullHouse) {
    // Run on both copies, which must be full alike. Numbers from 100 on keep the ids at one
    // length, since three digits are added each time.
    const auto fill = [id = Team()._id](TeamSchema& member) {
        GuildApi::SetMasterLocal(*member.guild, id);
        for (int32_t next = 100; !GuildApi::IsFull(*member.guild); ++next)
            GuildApi::AddMemberLocal(*member.guild, "000000010000000000000" + String(std::to_string(next)), Now());
    };
    sandbox->Change(Team()._id, fill);
    fill(Team());
    EXPECT_EQ(Do("open GuildMgrView\n wait \"Requests\" 10\n sleep 0.5\n tap \"Requests\"\n wait \"Invite somebody\" 10\n sleep 0.5\n "
                 "tap \"Invite somebody\"\n wait \"Every bed in this house is taken\" 10"),
              "");
    // The message comes instead of the popup for inviting, not on top of it.
    EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr);
}

TEST_F(HouseRoadTest, WhoeverOnlyLooksInWalksAboutTheYard) {
    const BattleSources sources;
    // Without a house in the client's team the player is only a visitor to the yard.
    Team().guild = nullptr;
    ASSERT_EQ(Do("open GuildSquareView\n sleep 1"), "");
    const IActor* hero = Stage::PlayerActor();
    ASSERT_TRUE(hero);
    const Vec3 door = hero->Position();
    EXPECT_EQ(Do("key d 1"), "");
    // A second of the key must carry him more than one unit from where he came in.
    EXPECT_GT(Length(hero->Position() - door), 1);
}

TEST_F(HouseRoadTest, WhatOthersDoThereTakesNothingOutOfOnesHand) {
    TeamSchema& team = Team();
    const auto giveHouse = [id = team._id](TeamSchema& member) { GuildApi::SetMasterLocal(*member.guild, id); };
    sandbox->Change(team._id, giveHouse);
    giveHouse(team);
    using enum ChatDirectMessage::MessageType;
    // Finds the row whose toggle is on and gives the id of its company, or a word that is no id if
    // none is chosen. The id is compared because the rows themselves may be made anew when the
    // list changes.
    const auto chosen = [] {
        std::vector<UIGuildMemberListElem*> rows;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(rows);
        // The type of the row is open in this lambda, so the language wants the word template
        // before Get.
        const auto one = std::ranges::find_if(rows, [](const auto* row) { return row->Object().template Get<UIToggle>()->Value(); });
        return one == rows.end() ? String("nobody") : (*one)->Source()->teamId;
    };
    ASSERT_EQ(Do("open GuildMgrView\n wait StandingPerson 10\n sleep 1\n tap StandingPerson 3\n sleep 0.5"), "");
    const String held = chosen();
    // Makes sure that something was chosen; two empty choices would agree below as well.
    EXPECT_NE(held, "nobody");
    // News of a newcomer concerns the very list in which the player has somebody chosen.
    ChatDirectMessage::atDoor(HouseNewcomer);
    EXPECT_EQ(Do("sleep 1"), "");
    EXPECT_EQ(chosen(), held);
    ASSERT_EQ(Do("tap \"The house\"\n wait \"Save the text\" 10\n sleep 0.5\n tap descInput\n type We sing"), "");
    // The same for a text in the making: a change of keys concerns this page, and what was typed
    // has to stay.
    ChatDirectMessage::atDoor(HouseKeys);
    EXPECT_EQ(Do("sleep 1\n wait \"We sing\" 1"), "");
}

}  // namespace game
