/*
 * Opens one popup after another, presses enter on each and gathers what that asks of the server.
 * The forger records the requests and refuses them while the key is pressed, so that no popup's
 * answer changes the state for the next.
 */
#include <set>

#include "tests/pages/PagesFixture.h"
#include "tests/server/Forger.h"

namespace game {
namespace {

class EnterTest : public PagesFixture {
protected:
    EnterTest() {
        // Reads the flag at each request, so setting isPressed is enough to switch refusal on and
        // off.
        forger.refuses = [this](const std::string&) { return isPressed; };
    }
    /// Whoever comes to another page asks how things stand.
    static bool OnlyLooks(const std::string& path) {
        return path.starts_with("Get") || path == "EnterMainViews" || path == "SyncAdventure";
    }

    Forger forger;
    bool isPressed = false;
};

/// Whoever presses it out of habit pays nothing, sends nobody and loses nothing.
TEST_F(EnterTest, ClosesWhatTellsAndTakesWhatIsGiven) {
    ComeIn();
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    std::set<std::string> asked;
    size_t closed = 0;
    for (const Page& page : AllPages()) {
        if (Page::LeadsOut(page.name) || page.steps.ends_with("now") || page.place.empty()) continue;
        BeginAnew();
        Take("open BagView\n" + std::string(page.place) + "\nsleep 1\n" + page.steps + "\nsleep 1");
        const UIPopupBase* popup = UIPopupBase::GetLastPopup();
        // Forgets what opening the popup has asked for.
        forger.sent.clear();
        isPressed = popup;
        if (popup) Take("key enter\nsleep 0.6");
        isPressed = false;
        // A path ending in "Reward" counts although it starts with "Get": GetFlagPvpReward takes
        // something.
        for (const auto& request : forger.sent)
            if (popup && (!OnlyLooks(request.path) || request.path.ends_with("Reward"))) asked.insert(page.name + ": " + request.path);
        closed += popup && !UIPopupBase::GetLastPopup();
        UIPopupBase::ForceDestroyAllPopup();
    }
    // The whole set is compared, so a popup that newly asks for something fails here, and so does
    // one that no longer does.
    EXPECT_EQ(asked,
              (std::set<std::string>{
                  "UIArenaGameListPopup: EnterRaid", "UIDailyRewardPopup: ReceiveDailyReward", "UIFlagPvpGetRewardPopup: GetFlagPvpReward",
                  "UIGuildAchievementPopup: CompleteGuildAchievement", "UIMailBoxPopup: ConfirmMail", "UIMailPopup: ConfirmMail",
                  "UISpecialQuestPackPopup: AcceptSpecialQuestPack", "UISurvivalPvpGetRewardPopup: GetSurvivalPvpReward"}));
    EXPECT_GT(closed, 50u);
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

}  // namespace
}  // namespace game
