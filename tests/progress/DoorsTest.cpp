/*
 * Plays the game through its screens to check which doors are closed to a company, what they say
 * they wait for, and that an opening is told once, also when the game was left in between. A level
 * is raised by handing the client an answer with experience; the level report has to be read
 * before the popups of new doors come, one after another. The unlock rules are also checked
 * without screens on a small table, and the last test follows the amber button through the pages
 * of the achievement book.
 */
#include "account/economy/AccountEvents.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/UnlockManager.h"
#include "core/SaveSettings.h"
#include "data/ExpRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/progress/UIUnlockPopup.h"
#include "screens/progress/DeedWays.h"
#include "screens/progress/UIAchievementInfo.h"
#include "screens/team/UITeamLevelUpPopup.h"
#include "server/ApplyAnswer.h"
#include "server/GameClient.h"
#include "tests/data/GameData.h"
#include "tests/startup/RoadFixture.h"
#include "tests/team/AccountFixture.h"
#include "tests/ui/AmberButtons.h"

namespace game {
namespace {

class DoorsTest : public RoadFixture {
protected:
    static void EarnLevel(int32_t level) {
        const TeamSchema& team = Team();
        int32_t need = 0;
        // Adds up the cost of each level from the current one to the one below the target; less
        // the experience already held, the reward then lands exactly on `level`. From 1 to 3 that
        // is the cost of levels 1 and 2.
        for (int32_t at = team.level; at < level; ++at) need += TeamRows().expTableData->CalcMaxExp(at);
        const struct {
            GameResources rewards;
        } answer{GameResourceDataSet().AddPointReward(GameResourceType::TeamExp, need - team.exp).ToList()};
        ApplyAnswer(answer);
        EXPECT_EQ(team.level, level);
    }
    /// The doors come after it.
    void ReadNewLevel() { EXPECT_EQ(Do("wait \"On we go\"\n sleep 1\n tap \"On we go\"\n gone \"On we go\""), ""); }
    void RaiseCompanyTo(int32_t level) {
        EarnLevel(level);
        UITeamLevelUpPopup::ShowReached(nullptr);  // as after a battle
        bool goesOn = false;
        // The callback must not run at once but after the report has been read. It writes to a
        // local variable by reference, so the report has to be closed before this method returns.
        UITeamLevelUpPopup::ShowReached([&goesOn] { goesOn = true; });  // rewards of an errand have lain over it
        EXPECT_FALSE(goesOn);
        ReadNewLevel();
        EXPECT_TRUE(goesOn);
    }
    /// What has opened, as told over the screen now; "" when nothing is.
    static String News() {
        // The cast gives null when no popup is open and also when the last one is of another kind,
        // so neither is taken for news.
        const auto* popup = dynamic_cast<UIUnlockPopup*>(UIPopupBase::GetLastPopup());
        return popup ? popup->Object().FindDeep("labelName")->Get<UILabel>()->Text() : String(Empty);
    }
    /// Those that lie over the screen now or come within the next seconds, each closed by its button.
    List<String> Announced() {
        List<String> names;
        for (int frame = 0; frame < 200; ++frame) {
            Frames(1);
            const String name = News();
            if (name.empty()) continue;
            names.push_back(name);
            EXPECT_EQ(Do("tap \"Good to know\""), "");
            // Waits for another name or none, so that a popup still on its way out is not listed a
            // second time.
            EXPECT_TRUE(FramesUntil([&] { return News() != name; }));
        }
        return names;
    }
};

class UnlockRulesTest : public AccountFixture {};

}  // namespace

TEST_F(DoorsTest, ANewCompanyFindsItsFirstEveningOpenAndTheRestSaysWhatItWaitsFor) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    for (const char* way :
         {"ClickCamp", "ClickGrowth", "ClickBag", "ClickNormalMission", "ClickGotcha", "ClickShop", "ClickMail", "ClickAttendance"})
        EXPECT_EQ(UIQuickWays::WhyClosed(way), String()) << way;
    const std::pair<const char*, const char*> closed[] = {{"ClickEquipForge", "Opens at company level 3."},
                                                          {"ClickFlagPvpNormal", "Opens at company level 6."},
                                                          {"ClickRuneForge", "Opens at company level 6."}};
    for (const auto& [way, why] : closed) EXPECT_EQ(UIQuickWays::WhyClosed(way), why) << way;
    const std::pair<int32_t, const char*> laterDeeds[] = {{4110, "Opens at company level 20."},  // an awakening, on a page that is open
                                                          {10017, "Opens at company level 6."},  // buy in the Green Room
                                                          {10028, "Opens at company level 8."},  // cook, where kettles boil sooner
                                                          {3230, "Opens after "}};               // a mission by its name
    // Position 0 means that the text begins with `why`, so the mission's name need not be spelled
    // out for 3230.
    for (const auto& [deed, why] : laterDeeds) EXPECT_EQ(DeedWays::WhyClosed(*RowOf::Achievement(deed)).find(why), 0u) << deed;
    const auto deedOf = [](int32_t aid) { return UIAchievementInfoSource::OfTeam(*RowOf::Achievement(aid)); };
    AchievementSources deeds{deedOf(4110), deedOf(4221)};  // an awakening, and a skill raised
    // 4110 waits for company level 20 and cannot be done yet, so 4221 has to move ahead of it.
    UIAchievementListSorter::PutDoableFirst(deeds);
    EXPECT_EQ(deeds[0]->CachedAchievementData()->aid, 4221);
    // The sorter has changed the order, so the list is built anew to have 4221 at index 1 again.
    deeds = {deedOf(4110), deedOf(4221)};
    AchievementContSchemaUtil::SetProgress(deeds[1]->achievement, AchievementContSchemaUtil::Completed);
    UIAchievementListSorter::PutDoableFirst(deeds);
    EXPECT_EQ(deeds[0]->CachedAchievementData()->aid, 4110) << "what is done stays behind";
    EXPECT_NE(UIQuickWays::WhyClosed("ClickExpedition").find('6'), String::npos) << "heroes";

    EXPECT_EQ(Announced(), List<String>()) << "what was always open is no news";
    RaiseCompanyTo(3);
    EXPECT_EQ(Announced(), (List<String>{"Inn", "Rivetta's anvil"}));
    EXPECT_EQ(Announced(), List<String>());
    // The lower level is excluded: what opened at 3 is not listed again.
    EXPECT_EQ(UIQuickWays::DoorsOpenedBetween(3, 4), List<int32_t>{int32_t(UnlockId::SpecialQuest)}) << "a cart comes and goes";

    // Leaves and enters once more, to show that what was told is remembered beyond one connection.
    GameClient::Instance().Disconnect();
    ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
    ASSERT_TRUE(ComesHome());
    EXPECT_EQ(Announced(), List<String>()) << "told once";
}

TEST_F(DoorsTest, WhoClosesTheGameOverAReportReadsOfHisLevelAndWhatHasOpenedWhenHeComesBack) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    // Unlike RaiseCompanyTo, this shows no report, so the player leaves before he has read of
    // level 3 or its doors.
    EarnLevel(3);
    SaveSettings();
    // EarnLevel hands its answer to the client alone, so the server's record of the team is raised
    // to 3 as well; the second game would otherwise come back to the old level.
    Prepare(Team()._id, [](TeamState& state) { state.team->level = 3; });
    OtherPlayer again(*this, "");
    // From here to the end of the test, calls act in the world of the second game.
    const World::Scope as(again.app.GetWorld());
    ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
    ReadNewLevel();
    ASSERT_TRUE(ComesHome());
    EXPECT_TRUE(FramesUntil([] { return !News().empty(); }));
    EXPECT_EQ(Announced(), (List<String>{"Inn", "Rivetta's anvil"}));
}

TEST_F(UnlockRulesTest, EachConditionOpensItsContents) {
    const GameData data{{"UnlockBalanceData", R"({"unlockDatas":[
        {"id":10200,"cond":{"type":0,"reqTeamLevel":2}},
        {"id":32500,"cond":{"type":0,"reqTeamLevel":4}},
        {"id":33500,"cond":{"type":2,"questName":"MainQuest_1_8"}},
        {"id":33600,"cond":{"type":3,"actorCount":2}}]})"}};
    using Ids = List<int32_t>;
    EXPECT_EQ(UnlockManager::GetUnlockedTeamLevelContentIds(4), (Ids{10200, 32500}));
    // The lower bound is excluded and the upper one included: 10200 opens at 2 and is left out,
    // 32500 opens at 4 and is in. Equal bounds therefore give nothing.
    EXPECT_EQ(UnlockManager::GetNewUnlocksByTeamLevel(2, 4), Ids{32500});
    EXPECT_EQ(UnlockManager::GetNewUnlocksByTeamLevel(4, 4), Ids());
    // Going from 1 hero to 5 passes the 2 that 33600 asks for; starting from 2, it was open
    // before.
    EXPECT_EQ(UnlockManager::GetNewUnlocksByActorCount(1, 5), Ids{33600});
    EXPECT_EQ(UnlockManager::GetNewUnlocksByActorCount(2, 5), Ids());
    EXPECT_EQ(UnlockManager::GetUnlocksByQuest("MainQuest_1_8"), Ids{33500});

    const auto team = Team(1, R"({"actors":[{"_id":"#11","teamId":"#1","race":1}]})");
    team->level = 2;
    // The same question gets three answers: closed for a team that is not the session's, open for
    // the session's own team while it plays offline, and closed again by its level once
    // IsOnlineMode is set.
    EXPECT_FALSE(UnlockManager::IsUnlock(*team, UnlockId::EquipCraft)) << "servers ask about companies that nobody plays here";
    Session::Instance().Init(team);
    EXPECT_TRUE(UnlockManager::IsUnlock(*team, UnlockId::EquipCraft)) << "without a server nothing is locked";
    Session::Instance().IsOnlineMode = true;
    const std::pair<UnlockId, bool> open[] = {{UnlockId::None, true},        {UnlockId::ActorEnchant, true},
                                              {UnlockId::EquipCraft, false}, {UnlockId::Expedition, false},
                                              {UnlockId::Guild, false},      {UnlockId::RepeatQuest, false}};
    for (const auto& [id, isOpen] : open) EXPECT_EQ(UnlockManager::IsUnlock(*team, id), isOpen) << int(id);
    // A second actor meets the `actorCount` of 2, and the answer follows the team at once, with no
    // other call in between.
    team->actors.push_back(std::make_shared<ActorSchema>());
    EXPECT_TRUE(UnlockManager::IsUnlock(*team, UnlockId::Expedition));
}

/// Gifts come before whatever is still to be done, also those that wait on other pages.
TEST_F(RoadFixture, TheAmberButtonOfTheBookTakesWhileSomethingWaits) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("open AchievementView\n wait \"Take from all pages\"\n sleep 1"), "");
    using Names = std::vector<std::string>;
    // Each page must offer one of the two ways to take, its own or the one for all pages. The loop
    // ends on Daily, the page from which the gifts below are taken.
    for (const char* page : {"Growing", "Adventure", "Actor", "Daily"}) {
        ASSERT_EQ(Do(Format("tap {0}\n sleep 0.3", page).c_str()), "");
        const Names amber = AmberButtons();
        EXPECT_TRUE(amber == Names{"Take"} || amber == Names{"TakeAll"}) << page;
    }
    // The number of gifts is not fixed, so they are taken until Take is no longer the amber
    // button. HasFailure keeps the loop from starting when a page above has already failed.
    while (!HasFailure() && AmberButtons() == Names{"Take"})  // the day's own: some wait at noon and in the evening alone
        ASSERT_EQ(Do("tap Take\n wait \"Put away\"\n sleep 1\n tap \"Put away\"\n gone \"Put away\"\n sleep 0.3"), "");
    EXPECT_EQ(AmberButtons(), Names{"TakeAll"}) << "the other pages have some";
    ASSERT_EQ(Do("tap TakeAll\n wait \"Put away\"\n sleep 1\n tap \"Put away\"\n gone \"Put away\"\n tap Daily\n sleep 0.3"), "");
    // With nothing left to take on the pages, amber passes on to the button that leads to a deed.
    EXPECT_EQ(AmberButtons(), Names{"GoThere"});
}

}  // namespace game
