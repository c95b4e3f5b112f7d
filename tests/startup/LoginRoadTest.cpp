/*
 * Plays whole sign-in journeys through the game's own screens against a sandbox server. Do runs a
 * script of waits, taps and typing and gives back an empty string when each step came off;
 * FramesUntil keeps the game running until an answer has arrived. Requests are sent with callbacks
 * that note the outcome in local variables, and the tests then compare the client's account with
 * what the sandbox counted or stored. Later steps build on earlier ones: a company has to reach
 * the camp before it can disconnect, delete itself or be refused at the door.
 */
#include <fstream>

#include "account/adventure/AdventureMainSystem.h"
#include "content/CdnSetting.h"
#include "core/GlobalSaveData.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "platform/PlatformPlugin.h"
#include "platform/Push.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/option/UIOption.h"
#include "server/ApplyAnswer.h"
#include "server/GameClient.h"
#include "server/requests/MissionRequests.h"
#include "server/requests/SpecialQuestRequests.h"
#include "tests/data/PointsIn.h"
#include "tests/startup/RoadFixture.h"
#include "ui/ProgressBlock.h"

namespace game {
namespace {

/// What the account has, to be compared with itself.
String Holdings() {
    // Needs at least one actor in the team, since the first one's level and experience are part of
    // the text.
    const TeamSchema& now = Team();
    std::string all = std::to_string(now.gold) + " " + std::to_string(now.crystal) + " " + std::to_string(now.level) + " " +
                      std::to_string(now.exp) + " " + std::to_string(now.actors[0]->level) + " " + std::to_string(now.actors[0]->exp);
    // Items are written in the order of the list, so two accounts give equal texts only if their
    // items also stand in the same order.
    for (const auto& item : now.items) all += " " + std::string(item->_id.View()) + "x" + std::to_string(item->count);
    return all;
}

}  // namespace

using LoginRoadTest = RoadFixture;

// The steps share one account and the sandbox's running counts, so their order matters: each count
// is compared with all that went before it in this test.
TEST_F(LoginRoadTest, LeadsFromNothingToTheCampAndBackAfterTheConnectionIsLost) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    // Kept as a copy, because Team() is asked again after the second sign-in and has to show the
    // same id.
    const String team = Team()._id;
    EXPECT_TRUE(Session::Instance().IsOnlineMode);
    EXPECT_EQ(Team().squads.size(), TeamRows().initialTeamData->squads.size());
    EXPECT_EQ(GlobalSaveData::Instance().UserProgress(), 85);
    EXPECT_EQ(sandbox->TimesExecuted("LoginTeam"), 1);

    // Looks the quest up on each call, so the check after the second sign-in reads the state of
    // that moment and not through a pointer from before it.
    const auto firstNight = [] { return AdventureMainSystem::Instance().QuestManager().GetQuestByName("MainQuest_1_1"); };
    EXPECT_EQ(firstNight()->GetState(), QuestStateType::Ready);
    EXPECT_TRUE(AdventureQuestProcessor::CompleteQuest(*firstNight()));
    // Completing the quest on the client has to send its own request. The test waits for the
    // sandbox to have run it before it goes on.
    ASSERT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("SyncAdventure") == 1; }));

    // A quest of the inn: drawn by the server, accepted, played, and paid once.
    constexpr int32_t Pack = 1;
    // The conditions are emptied in the loaded data itself, so the pack can be drawn for a new
    // guest. The same row is read again at the end for its rewards.
    const_cast<SpecialQuestPackData*>(SpecialQuestManager::Instance()->GetQuestPackData(Pack))->conds = Empty;  // it waits for a lamp
    const auto pack = [] { return SpecialQuestManager::Instance()->GetQuestPackSchema(Pack); };
    SpecialQuestManager::EnsureQuestPackPicked(Pack, [](bool drawn) { EXPECT_TRUE(drawn); });
    // The list of groups stays empty until the draw has been answered, and the accept request
    // below needs the pick time that belongs to that draw.
    ASSERT_TRUE(FramesUntil([&] { return !pack()->gids.empty(); }));
    GameRequest::AcceptSpecialQuestPack::Request({Pack, pack()->pickTime}, [&](GameResponseType type, const auto&) {
        EXPECT_EQ(type, GameResponseType::OK);
        // The callback does the client's half of accepting: it stamps the pack with the server's
        // time and passes the news on to the quests. The wait below sees the pack as running only
        // after that.
        pack()->lastAcceptTime = GameClient::Instance().LastTimestamp();
        SpecialQuestManager::Instance()->PropagateQuestAccept(Pack);
        return true;
    });
    ASSERT_TRUE(FramesUntil([&] { return !SpecialQuestManager::Instance()->RunningQuestPacks().empty(); }));
    // One completion request is expected for each group, so this number is the target of the wait
    // below and of the count at the very end.
    const int groups = int(pack()->gids.size());
    // Taken before anything is played, so that a change in the text shows that a reward has
    // reached the client.
    const String poor = Holdings();
    for (const int32_t gid : pack()->gids)
        AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(gid)->ForEachQuest([](Quest& quest) {
            // A quest goes through its states in order: accepted first, then each target of the
            // current objectives finished, and only then completed.
            EXPECT_TRUE(quest.AcceptQuest());
            quest.ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::All,
                                                        [&](const auto& target) { quest.FinishObjectiveTarget(target); });
            EXPECT_TRUE(AdventureQuestProcessor::CompleteQuest(quest));
        });
    // The count tells that the sandbox has run the requests, the changed holdings that a reward
    // has also been applied here. Either alone could be true too early.
    ASSERT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("CompleteSpecialQuest") == groups && Holdings() != poor; }));
    bool isPaidOnce = false;  // who asks again isn't paid again
    // Asks again for the first group, which is already completed. The refusal must not add to the
    // sandbox's count, which is compared with the number of groups once more at the end.
    GameRequest::CompleteSpecialQuest::Request({Pack, pack()->gids[0], -1}, [&](GameResponseType type, const auto&) {
        isPaidOnce = type != GameResponseType::OK;
        return true;
    });
    EXPECT_TRUE(FramesUntil([&] { return isPaidOnce; }));

    // A mission is won, paid once, and its battle counted; both sides come to the same account.
    constexpr int32_t Escort = 1, Yard = 2, Stage = 300023, Perfect = 7;
    // Zero means that no answer has come yet. Both waits below watch for another value, so a
    // battle that pays no gold would end in a failed wait.
    int32_t seed = 0, wonGold = 0;
    // The pairs are mission and stage: 1 with 300010, and 2 with 300023 + 1 = 300024. Both have to
    // be refused while stage 300023 of mission 2 is open.
    constexpr std::pair<int32_t, int32_t> Closed[] = {{Escort, 300010}, {Yard, Stage + 1}};  // the story comes first; the easier one does
    for (const auto& [mission, stage] : Closed)
        GameRequest::StartMissionBattle::Request({mission, stage}, [](GameResponseType type, const auto&) {
            EXPECT_NE(type, GameResponseType::OK);
            return true;
        });
    GameRequest::StartMissionBattle::Request({Yard, Stage}, [&](GameResponseType type, const auto& answer) {
        EXPECT_EQ(type, GameResponseType::OK);
        // The refused try at stage 300024 was for this same mission, so a count of 1 also shows
        // that it left no mark.
        EXPECT_EQ(answer->mission->battleCnt, 1);
        seed = answer->battleSeed;
        return true;
    });
    ASSERT_TRUE(FramesUntil([&] { return seed != 0; }));
    // A reference and not a copy, so that the gold read in the callback is the amount after the
    // answer has been applied.
    TeamSchema& account = Team();
    // Energy grows with time, so the amount is worked out for the last server time instead of read
    // from the stored field. The price of 5 is taken from this amount.
    const int32_t energy = account.GetCurEnergy(GameClient::Instance().LastTimestamp()), gold = account.gold;
    const List<String> survivors = {account.actors[0]->_id};
    // The same result is sent again further down, with the same seed, to show that one battle
    // can't be handed in twice.
    GameRequest::EndMissionBattle::RequestData result;
    result.battleSeed = seed;
    result.stageRank = Perfect;
    result.actorIds = survivors;
    // The fault has to be set before the request leaves. It cuts the answer off in its body, after
    // the sandbox has already done the work.
    sandbox->Spoil("EndMissionBattle", HttpFault::CloseInBody);  // paid, and the client asks again
    GameRequest::EndMissionBattle::Request(result, [&](GameResponseType type, const auto& answer) {
        EXPECT_EQ(type, GameResponseType::OK);
        EXPECT_EQ(answer->mission->degree, 1);
        EXPECT_EQ(answer->mission->ranks, List<int32_t>{Perfect});
        // The answer must be applied before the gold is compared; taken the other way round,
        // wonGold would stay 0 and the wait would run out.
        EXPECT_TRUE(ApplyAnswer(*answer, {.cause = AnalyticsActionType::EndMissionBattle, .actorIds = survivors}).isApplied);
        wonGold = account.gold - gold;
        return true;
    });
    ASSERT_TRUE(FramesUntil([&] { return wonGold != 0; }));
    // The client asked twice because the first answer was cut off, yet the battle may be carried
    // out just once.
    EXPECT_EQ(sandbox->TimesExecuted("EndMissionBattle"), 1);
    const auto& pays = RowOf::Stage(Stage)->rewardGens;
    // Finds the first reward row that gives gold. The check for the end comes before the row is
    // used, since there would be nothing to point to.
    const auto buttons = std::ranges::find(pays, int32_t(GameResourceType::Gold), &RewardGenData::type);
    ASSERT_NE(buttons, pays.end());
    // Both ends of the range count as valid, and the amount is printed if it lies outside.
    EXPECT_TRUE(wonGold >= (*buttons)->point->min && wonGold <= (*buttons)->point->max) << wonGold;
    EXPECT_EQ(account.energy, energy - 5);
    // Noted before the refused request and compared after the next sign-in, so it covers both: the
    // refusal pays nothing, and the server's account equals the one the client had.
    const String held = Holdings();
    bool isRefused = false;
    GameRequest::EndMissionBattle::Request(result, [&](GameResponseType type, const auto&) {
        isRefused = type != GameResponseType::OK;
        return true;
    });
    ASSERT_TRUE(FramesUntil([&] { return isRefused; }));

    GameClient::Instance().Disconnect();
    ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");  // the device knows its guest now
    ASSERT_TRUE(ComesHome());
    EXPECT_EQ(Team()._id, team);
    EXPECT_EQ(Holdings(), held);
    EXPECT_EQ(sandbox->TimesExecuted("LoginTeam"), 2);
    EXPECT_EQ(firstNight()->GetState(), QuestStateType::Completed);
    EXPECT_TRUE(pack()->IsAccepted() && pack()->IsAllQuestsCompleted(Team()));

    // The pack's own reward waited for the next day. Asked for twice, it is paid once.
    const int32_t amber = Team().crystal;
    int refused = 0;
    // Both requests leave without a wait between them. The wait for one refusal relies on the paid
    // answer coming first, as the crystals are read straight after it.
    for (int i = 0; i < 2; ++i)
        GameRequest::CompleteSpecialQuestPack::Request({Pack, Empty}, [&](GameResponseType type, const auto& answer) {
            if (type == GameResponseType::OK) ApplyAnswer(*answer, {AnalyticsActionType::CompleteSpecialQuestPack});
            else ++refused;
            return true;
        });
    ASSERT_TRUE(FramesUntil([&] { return refused == 1; }));
    const int32_t paid = Team().crystal - amber;
    EXPECT_EQ(paid, PointsIn(SpecialQuestManager::Instance()->GetQuestPackData(Pack)->completeRewards, GameResourceType::Crystal));
    // The client's own sum is not enough: the account stored by the sandbox has to hold the same
    // number of crystals.
    EXPECT_EQ(sandbox->GetAccounts().Load(team)->team->crystal, amber + paid);
    EXPECT_EQ(sandbox->TimesExecuted("CompleteSpecialQuest"), groups);
}

TEST_F(LoginRoadTest, TheChosenLanguageIsThatOfTheTermsAndOfAllContent) {
    // The two buttons read "Korean" and "OK", and the heading awaited next is "Before you begin".
    // One choice has to set both the shown texts and the language code of the content.
    ASSERT_EQ(Do("wait \"한국어\"\n tap \"한국어\"\n wait \"확인\"\n tap \"확인\""), "");
    EXPECT_EQ(Do("wait \"시작하기 전에\""), "");
    EXPECT_EQ(CdnSetting::languageCode, "kr");
}

TEST_F(LoginRoadTest, AnIdAsksForItsPasswordOnce) {
    GoToLoginOfNewDevice();
    EXPECT_EQ(Do(R"(
        tap "Player ID"
        wait "A new ID founds a new company" 900
        tap "Sign in"
        wait "Type your ID"
        tap "OK"
        gone "Type your ID")"
                 "\n type wick\u00A0\n"
                 R"(
        key tab
        type lantern
        tap "Sign in"
        wait "wick is a new ID"
        tap "OK"
        gone "wick is a new ID"
        tap Id
        key enter  # on to the password
        type lamtern
        key enter
        wait "That isn't the password you typed before"
        sleep 0.5  # he reads it
        tap "OK"
        gone "That isn't the password you typed before"
        type lantern
        tap "Sign in")"),
              "");
    ASSERT_TRUE(ComesHome());
    const String team = Team()._id;
    EXPECT_EQ(GlobalSaveData::Instance().DevAuthId(), "wick") << "without the space of a telephone's keyboard";

    GameClient::Instance().Disconnect();
    // Nothing is typed here, so what the first sign-in left on the device has to be enough to
    // reach the same company.
    EXPECT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
    ASSERT_TRUE(ComesHome());
    EXPECT_EQ(Team()._id, team);

    // A slip is told, and can be mended in place.
    GameClient::Instance().Disconnect();
    // The password field has to be filled already: one more letter makes "lantern" into
    // "lanterns", which is refused, and one backspace makes it right again.
    EXPECT_EQ(Do(R"(
        wait "Player ID" 900
        tap "Player ID"
        wait "A new ID founds a new company" 900
        tap Password
        type s
        key enter
        wait "This password doesn't belong to this ID"
        sleep 0.5  # he reads it
        key enter
        gone "This password doesn't belong to this ID"
        tap Password
        key backspace
        tap "Sign in")"),
              "");
    ASSERT_TRUE(ComesHome());
    EXPECT_EQ(Team()._id, team);
}

/// Deletes the company that plays, and stands before the door again.
static constexpr const char* Delete = R"(
    wait "Delete the company"
    sleep 1
    tap "Delete the company"
    wait "Delete your company?"
    tap "Delete"
    wait "Your company is deleted"
    tap "OK"
    wait "Step onto the road" 300
    sleep 1)";
// Stops at the question, so that each caller can give its own answer.
static constexpr const char* Return = R"(
    tap "Step onto the road"
    wait "Bring them back?" 900)";

TEST_F(LoginRoadTest, ADeletedCompanyComesBackOrMakesRoomForANewOne) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    const String first = Team()._id, name = Team().name;
    // An ASSERT leaves only the function it stands in. If a step fails here the lambda ends, but
    // the checks after the call still run.
    const auto deleteAnd = [this](const char* choice) {
        UIOption::Show({});
        ASSERT_EQ(Do(Delete), "");
        ASSERT_EQ(Do(Return), "");
        ASSERT_EQ(Do(choice), "");
        ASSERT_TRUE(ComesHome());
    };
    // Bringing back has to be tried first, because beginning anew gives up the old company for
    // good.
    deleteAnd("tap \"Bring back\"");
    EXPECT_EQ(Team()._id, first);
    EXPECT_EQ(sandbox->GetAccounts().TeamNamed(name), first);

    deleteAnd("tap \"Begin anew\"");
    EXPECT_NE(Team()._id, first);
    EXPECT_NE(sandbox->GetAccounts().TeamNamed(name), first) << "what is gone for good is found no more";
    // The device must remember the new company, or the next sign-in would look for the one that is
    // gone.
    EXPECT_EQ(GlobalSaveData::Instance().AuthTeamId(), Team()._id);
}
TEST_F(LoginRoadTest, AnIdIsAskedAboutItsDeletedCompany) {
    GoToCampAsWorkbench();
    const String first = Team()._id;
    UIOption::Show({});
    ASSERT_EQ(Do(Delete), "");
    // Nothing is typed between the two taps, so the form has to hold the ID of the deleted company
    // already.
    ASSERT_EQ(Do(R"(
        tap "Player ID"
        wait "A new ID founds a new company" 900
        tap "Sign in"
        wait "Bring them back?"
        tap "Begin anew")"),
              "");
    ASSERT_TRUE(ComesHome());
    EXPECT_NE(Team()._id, first);
}

TEST_F(LoginRoadTest, NoticesAtNightGoAndComeWithTheOthers) {
    GoToCampAsWorkbench();
    struct DeviceWithNotices : PlatformPlugin {
        bool CanNotify() override { return true; }
        bool AreNoticesAllowed() override { return true; }
    };
    // Put in place before Init, so that Init meets this device. The plugin is shared by the whole
    // program and is taken out again at the end.
    PlatformPlugin::Use(std::make_shared<DeviceWithNotices>());
    SDK::Push::Init();
    const GlobalSaveData& kept = GlobalSaveData::Instance();
    GlobalSaveData::Instance().TurnOnAllPushs();
    UIOption::Show({});
    // From everything on, the main switch goes off. A tap on the night switch then turns both on,
    // and a second tap turns off the night alone.
    EXPECT_EQ(Do("sleep 1\n tap Notification\n sleep 1\n tap togglePush\n sleep 1"), "");
    EXPECT_FALSE(kept.EnablePushNotification());
    EXPECT_EQ(Do("tap toggleUseNightTimePush\n sleep 1"), "");
    EXPECT_TRUE(kept.EnablePushNotification() && kept.UseNightTimePush()) << "it stood on off, and wakes both";
    EXPECT_EQ(Do("tap toggleUseNightTimePush\n sleep 1"), "");
    EXPECT_TRUE(kept.EnablePushNotification() && !kept.UseNightTimePush());
    PlatformPlugin::Use(nullptr);
}

TEST_F(LoginRoadTest, WhoeverWaitsReadsWhatFor) {
    GoToLoginOfNewDevice();
    for (const auto place : {UIBlocker::LocationType::Center, UIBlocker::LocationType::Bottom}) {
        UIBlockerManager::SetLocation(place);
        // Lives until the end of the loop's body, so the script reads the text while the block
        // stands, and the next place starts with a block of its own.
        const ProgressBlock wait("Somebody looks for the key");
        EXPECT_EQ(Do("wait \"Somebody looks for the key\" 5"), "") << int(place);
    }
}

/// Whatever goes wrong on the way in, the player is told and stands before the same door again.
TEST_F(LoginRoadTest, EveryFailureLeadsBackToTheLogin) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    // Each row names the request to refuse, the error to give, the key of the text the player must
    // read, and the button that closes it. A row without a button takes "OK".
    const struct {
        const char *request, *error, *told, *button = "OK";
    } rows[] = {
        {"SetupUser", "DeviceBlocked", "Error_DeviceBlocked", "OK"},
        {"CheckMaintenance", "UnderMaintenance", "Error_UnderMaintenance"},
        {"GetTeamsByAuthId", "InvalidVersion", "Error_InvalidVersion"},
        {"GetTeamsByAuthId", "InvalidatedSession", "code.loginview.11"},  // nobody has signed in yet, here or elsewhere
        {"LoginTeam", "UnderMaintenance", "Error_UnderMaintenance"},
        {"LoginTeam", "InvalidBalanceVersion", "Error_InvalidBalanceVersion"},
        {"EnterMainViews", "InvalidatedSession", "Error_InvalidatedSession"},
    };
    for (const auto& row : rows) {
        GameClient::Instance().Disconnect();
        // Set before the tap on the door, so that the refusal is waiting when the request arrives.
        sandbox->Refuse(row.request, row.error);
        // A refused SetupUser shows its message before the door can be tapped, so that row goes
        // straight to the wait. The std::string makes this a comparison of letters and not of
        // pointers.
        if (row.request != std::string("SetupUser")) ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
        const std::string told(Localizer::LT(row.told).View());
        // Waiting for the door after the message is both the check and the starting point of the
        // next row.
        EXPECT_EQ(Do("wait \"" + told + "\" 900\n tap \"" + row.button + "\"\n wait \"Step onto the road\" 900"), "")
            << row.request << " " << row.error;
    }
    // Nothing here lifts the last refusal, so this way in also shows that a refusal holds for one
    // try only.
    EXPECT_EQ(Do("tap \"Step onto the road\""), "");
    EXPECT_TRUE(ComesHome());
}

}  // namespace game
