/*
 * Drives BroadcastNotices frame by frame and reads back what two banners say. Notices made by Say
 * go in through Receive. Scrolling ones appear on the object named Strip, Once ones on the object
 * named Sheet, and Shown looks up a label below either by name. The fixture supplies both banner
 * templates and an empty scene before a test starts, so the tests have only to send notices and
 * let time pass. The last test needs no scene and compares notices directly.
 */
#include "screens/social/BroadcastNotices.h"

#include "core/GlobalSaveData.h"
#include "core/KeyValueStore.h"
#include "core/TimeUtil.h"
#include "data/CommonRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/social/UINoticeAlert.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

using Notice = SDK::GameNotice;

// Each notice gets the same id, so two of them differ by revision, kind and text alone. The
// pointer is shared with the receiver, which lets a test change a notice after it has been sent.
Ptr<Notice> Say(Notice::Kind kind, const char* text, int64_t revision = 1) {
    const auto notice = std::make_shared<Notice>();
    notice->_id = "n";
    notice->type = kind;
    notice->msg = text;
    notice->active = true;
    notice->revId = revision;
    return notice;
}

class BroadcastNoticesTest : public GameFixture {
protected:
    BroadcastNoticesTest() {
        // The device remembers which notices it has shown. Since they share one id, a record left
        // by an earlier test could keep a notice from appearing here.
        KeyValueStore::Instance().DeleteAll();
        templates["ui/prefab/UINoticeAlert"] =
            R"({"name":"Strip","layer":22,"components":[{"type":"UINoticeAlert","slide":"Clip"}],"children":[
            {"name":"Clip","components":[{"type":"UIPanel","clips":true,"clipSize":[300,30]},{"type":"UINoticeSlide","noticeSlidePanel":"Clip",
              "noticeSlideLabel":"Clip/Runs/Text","noticeFixedLabel":"Clip/Standing","noticeSlideTween":"Clip/Runs"}],"children":[
              {"name":"Runs","components":[{"type":"UITween","property":"Position","repeat":"Again","playOnEnable":false}],
               "children":[{"name":"Text","components":[{"type":"UILabel","overflow":"ResizeFreely"}]}]},
              {"name":"Standing","components":[{"type":"UILabel"}]}]}]})";
        templates["ui/prefab/UINoticeAlertOnce"] =
            R"({"name":"Sheet","layer":22,"components":[{"type":"UINoticeAlertOnce","alphaPanel":"Panel",
            "alertLabel":"Panel/Text","duration":3,"noticeKeepTime":4}],"children":[{"name":"Panel","components":[{"type":"UIPanel"}],
            "children":[{"name":"Text","components":[{"type":"UILabel"}]}]}]})";
        templates["scene/S"] = SceneText("NoView");
        Open("S");
    }
    // The extra frame makes up for the fraction that int() cuts off, so at least the given time
    // passes: 2 seconds become 41 frames of 0.05.
    void Seconds(float seconds) { Frames(int(seconds / 0.05f) + 1); }
    /// What a banner says; "" when it isn't there.
    std::string Shown(const char* banner, const char* label) {
        const GameObject* object = app.GetWorld().FindObject(banner);
        const GameObject* text = object ? object->FindDeep(label) : nullptr;
        // An inactive label counts as silent too. That is how a test tells the running text from
        // the standing one, as both labels exist in the strip.
        return text && text->IsActive() ? std::string(text->Get<UILabel>()->Text()) : "";
    }
    BroadcastNotices& notices = BroadcastNotices::Instance();
};

}  // namespace

TEST_F(BroadcastNoticesTest, TheFirstNoticeThatCountsStaysUntilItExpires) {
    // What follows the two slashes is a remark and isn't shown to the player.
    const auto over = Say(Notice::Scrolling, "Over"), first = Say(Notice::Scrolling, "At noon // for the night shift"),
               second = Say(Notice::Scrolling, "Later");
    over->expireTime = Now() - 1;
    notices.Receive({over, first, second});
    Seconds(2);
    EXPECT_EQ(Shown("Strip", "Standing"), "At noon");
    // The notice already on show is changed through the shared pointer, so its end must be noticed
    // without another Receive.
    first->expireTime = 1;
    Seconds(2);
    EXPECT_EQ(Shown("Strip", "Standing"), "Later");
    notices.Receive({});
    Frames(1);
    EXPECT_FALSE(app.GetWorld().FindObject("Strip"));
}

TEST_F(BroadcastNoticesTest, OnlyALongNoticeRunsAndTheSameOneNeverStartsAnew) {
    const std::string text = "The lamps go out for a quarter of an hour at noon, and everybody should be home by then.";
    notices.Receive({Say(Notice::Scrolling, text.c_str())});
    Seconds(2);
    ASSERT_EQ(Shown("Strip", "Text"), text);
    EXPECT_EQ(Shown("Strip", "Standing"), "");
    const GameObject& runs = *app.GetWorld().FindObject("Strip")->FindDeep("Runs");
    const float before = runs.LocalPosition().x;
    // The clip is 300 wide, so its right edge lies 150 from the middle.
    EXPECT_GT(before, 150) << "it comes from beyond the right edge";
    Seconds(4);
    // It moves left by 50 a second, about 200 in these four seconds. Starting anew would put it
    // back near its first place.
    EXPECT_NEAR(runs.LocalPosition().x, before - 4 * 50, 8);
}

TEST_F(BroadcastNoticesTest, ADeviceSeesANoticeOnceForItsOwnTime) {
    notices.Receive({Say(Notice::Once, "The mill is open // {6}")});
    Seconds(2);
    EXPECT_EQ(Shown("Sheet", "Text"), "The mill is open");
    Seconds(5);
    EXPECT_EQ(Shown("Sheet", "Text"), "The mill is open") << "shown for six seconds, not the template's four";
    Seconds(2);
    EXPECT_EQ(Shown("Sheet", "Text"), "");

    notices.Object().Destroy();  // as after a restart: only the device remembers
    Frames(1);
    // The old component is gone, and the fixture's reference with it, so Instance() is asked again
    // from here on.
    BroadcastNotices::Instance().Receive({Say(Notice::Once, "The mill is open // {6}")});
    Seconds(3);
    EXPECT_EQ(Shown("Sheet", "Text"), "");
    // {soon} is no number, so the template's four seconds hold: still there after three, gone
    // after seven.
    BroadcastNotices::Instance().Receive({Say(Notice::Once, "The mill is open // {soon}", 2)});
    Seconds(3);
    EXPECT_EQ(Shown("Sheet", "Text"), "The mill is open") << "a new revision is a new notice";
    Seconds(4);
    EXPECT_EQ(Shown("Sheet", "Text"), "");
}

TEST_F(BroadcastNoticesTest, InTheNextSceneANoticeGoesOnForTheRestOfItsTime) {
    notices.Receive({Say(Notice::Once, "The mill is open // {9}")});
    Seconds(8);
    ASSERT_EQ(Shown("Sheet", "Text"), "The mill is open");
    app.GetWorld().FindObject("Sheet")->Destroy();  // with the camera of the scene that goes
    Seconds(2.2f);
    EXPECT_EQ(Shown("Sheet", "Text"), "The mill is open");
    // About 14 seconds have passed since the notice was sent. Had its nine seconds begun again
    // with the new banner, it would still be on show.
    Seconds(4);
    EXPECT_EQ(Shown("Sheet", "Text"), "") << "it doesn't begin anew";
}

TEST(GameNotice, TwoAreTheSameByTheirRevisionOrElseByTheirTexts) {
    const auto local = [](const char* code, const char* text) {
        const auto made = std::make_shared<LocalizedMsgSchema>();
        made->code = code;
        made->msg = text;
        return made;
    };
    const auto a = Say(Notice::Once, "a"), b = Say(Notice::Once, "b");
    EXPECT_TRUE(Notice::Equals(a.get(), b.get())) << "one revision";
    EXPECT_FALSE(Notice::Equals(a.get(), nullptr));
    // Revision 0 means none, and from here the texts decide.
    a->revId = b->revId = 0;
    EXPECT_FALSE(Notice::Equals(a.get(), b.get()));
    b->msg = "a";
    a->locals = {local("en", "x")};
    EXPECT_FALSE(Notice::Equals(a.get(), b.get()));
    // The language codes differ but the texts agree, and that is enough. GetMsg below ignores the
    // case of a code and falls back to the notice's own text for a language it lacks.
    b->locals = {local("de", "x")};
    EXPECT_TRUE(Notice::Equals(a.get(), b.get()));
    EXPECT_EQ(a->GetMsg("EN"), "x");
    EXPECT_EQ(a->GetMsg("fr"), "a");
}

}  // namespace game
