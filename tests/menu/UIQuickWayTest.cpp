/*
 * Tests that a shortcut button is greyed and its badge silent while its screen is missing or still
 * locked, and that groups of shortcuts close with their entries. One menu is switched off and on
 * after each change of templates, data or player level, and button and badge are read anew.
 */
#include "screens/menu/UIQuickWay.h"

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/ui/UIButton.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

struct Coins : NotifierContextBase {};
class CoinsNotifier : public UINotifierEx<Coins> {
    COMPONENT(CoinsNotifier, UINotifierEx<Coins>)
};
// Counts 1 whatever the context holds, so a badge at 0 shows that the way is closed.
MEMBERS(CoinsNotifier)
const Notifies<Coins> coins(NotifierType::JumpingEvent, [](const Coins&) { return 1; });

}  // namespace

TEST_F(GameFixture, AWayThatLeadsNowhereIsGreyAndHasNoBadge) {
    templates["ui/Menu"] = R"({"name":"Menu","children":[{"name":"Forge","components":[
        {"type":"UIWidget"},{"type":"UIButton"},{"type":"UIQuickWay","way":"ClickEquipForge"}],"children":[
        {"name":"Badge","components":[{"type":"CoinsNotifier","useDefaultContext":true,"types":["JumpingEvent"]}]}]}]})";
    GameObject& menu = LoadAsset<const Template>("ui/Menu")->Instantiate(app.GetWorld());
    const auto opensAgain = [&] {
        menu.SetActive(false);
        menu.SetActive(true);
        Frames(3);
        const int badge = menu.Find("Forge/Badge")->Get<CoinsNotifier>()->NotifyCount();
        // Button and badge must agree, so the result stands for both.
        EXPECT_EQ(badge, int(menu.Find("Forge")->Get<UIButton>()->Usable()));
        return badge == 1;
    };
    EXPECT_FALSE(opensAgain()) << "there is no such screen";
    templates["ui/prefab/ForgeView"] = R"({"name":"ForgeView"})";
    EXPECT_TRUE(opensAgain());
    {
        // The screen has its template by now, so what closes the way is the team level of 4 that
        // the unlock asks for.
        const GameData data{{"UnlockBalanceData", R"({"unlockDatas":[{"id":32500,"cond":{"type":0,"reqTeamLevel":4}}]})"}};
        Session::Instance().IsOnlineMode = true;
        EXPECT_FALSE(opensAgain()) << "the player hasn't come so far";
        Team().level = 4;
        EXPECT_TRUE(opensAgain());
        Session::End();
    }

    // A group is closed when all of its entries are.
    EXPECT_TRUE(UIQuickMenu::WhyClosed(UIQuickMenu::DepthMenuType::Forge).IsNull());
    EXPECT_FALSE(UIQuickMenu::WhyClosed(UIQuickMenu::DepthMenuType::Hero).IsNull());
    EXPECT_FALSE(UIQuickWays::WhyClosed("ClickAdmobShopPopup").IsNull());
    Ways::adverts = [] {};
    EXPECT_TRUE(UIQuickWays::WhyClosed("ClickAdmobShopPopup").IsNull());
    // Ways::adverts is shared and would otherwise stay set for later tests.
    Ways::adverts.open = nullptr;
}

}  // namespace game
