/*
 * Tests that a raid's report tells of a new level once and not again when the player returns from
 * another view. The report is pushed with a hand-made result, played to its end, left for the shop
 * and entered again through BackToPrev.
 */
#include "account/team/Session.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "screens/raid/RaidPopups.h"
#include "screens/report/ArenaReports.h"
#include "tests/startup/RoadFixture.h"

namespace game {

/// A notice of the market leads away from the page, and the player comes back to it.
TEST_F(RoadFixture, WhoeverComesBackToARaidsReportHearsNothingTwice) {
    GoToCampAsWorkbench();
    const auto told = std::make_shared<ArenaReportRewardParam>();
    told->gameType = GameType::Make(GameCategoryType::Raid, 1, 1);
    // Going from level 1 to 2 is what makes the report open its level popup.
    told->rewardApplyResult.hunterExp = {.oldLevel = 1, .oldExp = 0, .newLevel = 2, .newExp = 1, .incExp = 50};
    const auto report = std::make_shared<ReportViewParam>();
    report->reportType = ReportType::Raid;
    report->contentsType = BattleContentsType::Raid;
    report->isWin = true;
    report->rewardParams = told;
    ViewLoader::Instance().Push(ViewType::ReportView, report);

    // Looked up anew on each call, because the current view changes during the test. While there
    // is no view it gives null.
    const auto page = [] {
        ViewBase* view = ViewLoader::Instance().CurrentView();
        return view ? view->GetCurrentViewContext<ReportViewContext>() : nullptr;
    };
    // Waits until the popup opens or the report has run to its end, whichever comes first; without
    // the second condition the return visit would wait for a popup that never comes. It closes
    // what it finds, so that the report can go on.
    const auto hearsOfLevel = [&] {
        EXPECT_TRUE(FramesUntil(
            [&] { return dynamic_cast<UIHunterLevelUpPopup*>(UIPopupBase::GetLastPopup()) || (page() && page()->IsLastSequenceDone()); }));
        UIPopupBase* popup = UIPopupBase::GetLastPopup();
        if (popup) popup->Close();
        return popup != nullptr;
    };
    EXPECT_TRUE(hearsOfLevel());
    // The report has to be finished before he leaves, or the second visit might rightly have
    // something left to tell.
    ASSERT_TRUE(FramesUntil([&] { return page()->IsLastSequenceDone(); }));
    ViewLoader::Instance().Push(ViewType::ShopView);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ShopView); }));
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ReportView); }));
    EXPECT_FALSE(hearsOfLevel());
}

}  // namespace game
