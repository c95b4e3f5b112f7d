/*
 * Checks that a poster stays away if its picture was shown shortly before, and that signing in
 * anew doesn't undo this. Shows offers a single promo, gives the popup time to appear, closes it
 * and reports whether it was there.
 */
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/KeyValueStore.h"
#include "data/PlanRecords.h"
#include "data/TeamRecords.h"
#include "screens/economy/UIPromoPopup.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class PromoPopupTest : public GameFixture {
protected:
    PromoPopupTest() {
        templates["scene/S"] = SceneText("NoView");
        templates["ui/popup/PromoPopup"] = R"({"name":"PromoPopup","components":[{"type":"UIPromoPopup"}]})";
        // The store is a singleton that outlives the fixture, so entries left by an earlier test
        // could hide the first poster.
        KeyValueStore::Instance().DeleteAll();
        Open("S");
    }
    ~PromoPopupTest() override { Session::End(); }

    void SignIn() {
        const auto team = std::make_shared<TeamSchema>();
        team->_id = "one";
        Session::Instance().Init(team);
    }
    /// Whether a poster comes for it, which is closed again.
    bool Shows(const String& picture) {
        const auto promo = std::make_shared<PromoActionData>();
        promo->imageUrl = picture;
        promo->action = "CostumeShop";
        UIPromoPopup::ShowSequentially({promo}, [](bool) {});
        Frames(2);
        UIPopupBase* popup = UIPopupBase::GetLastPopup();
        if (popup) popup->Close();
        // These frames let the closing finish, or the next call might find this popup as the last
        // one.
        Frames(10);
        return popup != nullptr;
    }

    // 86400000 ms is one day, far longer than the test runs, so the repeated picture falls within
    // the delay.
    const GameData data{{"NotificationBalanceData", R"({"showPromoPopupDelay": 86400000})"}};
};

}  // namespace

TEST_F(PromoPopupTest, WhoeverSignsInAgainOnTheSameDayHasSeenTheSale) {
    SignIn();
    EXPECT_TRUE(Shows("banner/one.png"));
    SignIn();
    EXPECT_FALSE(Shows("banner/one.png"));
    SignIn();
    EXPECT_TRUE(Shows("banner/two.png")) << "another one is news";
}

}  // namespace game
