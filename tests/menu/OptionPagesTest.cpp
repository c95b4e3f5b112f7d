/*
 * Tests the option pages: how support texts are chosen, what mail address is made from them, and
 * how the sound and notice controls act on the saved settings. Device takes the platform's place
 * and keeps the last address it was asked to show, so that a test can read what would have left
 * the game. The pages with controls are built from small JSON scenes, whose fields name the
 * objects that hold the bar, label or toggle.
 */
#include "account/team/Session.h"
#include "core/GlobalSaveData.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIToggle.h"
#include "platform/PlatformPlugin.h"
#include "screens/option/UICustomerSupportPopup.h"
#include "screens/option/UIOptionNotification.h"
#include "screens/option/UIOptionSound.h"
#include "tests/data/GameData.h"
#include "tests/text/GameTexts.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

struct Device : PlatformPlugin {
    bool ShowAddress(const String& address) override {
        shown = address;
        return true;
    }
    String shown;
};

class OptionPages : public GameFixture {
protected:
    // The member device is made before this body runs, so the plugin in use is the one that the
    // tests read.
    OptionPages() { PlatformPlugin::Use(device); }
    ~OptionPages() override {
        PlatformPlugin::Use(nullptr);
        Session::End();
    }
    const Ptr<Device> device = std::make_shared<Device>();
};

TEST_F(OptionPages, SupportsTextsAreThoseOfTheRegionAndLanguageOrTheCommonOnes) {
    const GameTexts texts(R"({"a.default": "common", "b.English": "own", "b.default": "common", "c.default.English": "both"})");
    // Each placeholder falls back to default on its own: "c.{{Region}}.{{Language}}" finds
    // c.default.English, with only the region replaced.
    const struct {
        const char *key, *text;
    } cases[] = {{"a.{{Region}}", "common"},
                 {"a.{{Language}}", "common"},
                 {"b.{{Language}}", "own"},
                 {"c.{{Region}}.{{Language}}", "both"},
                 {"a.default", "common"}};
    for (const auto& c : cases) EXPECT_EQ(UICustomerSupportPopup::LocalizeSpecial(c.key), c.text) << c.key;
    // Without a text the Try variant gives null, while the plain one gives the key itself back.
    EXPECT_TRUE(UICustomerSupportPopup::TryLocalizeSpecial("d.{{Region}}").IsNull());
    EXPECT_EQ(UICustomerSupportPopup::LocalizeSpecial("d"), "d");
}

TEST_F(OptionPages, ALetterToTheSupportHasOneReceiverAndSaysWhoWrites) {
    const GameTexts texts(R"({"to": "help@example.org?bcc=them@example.org", "subject": "From {3}", "body": "1 + 1 & more"})");
    const GameData data{{"CustomerSupportBalanceData", R"({"mailAddressKey": "to", "mailSubjectKey": "subject", "mailBodyKey": "body"})"}};
    const auto team = std::make_shared<TeamSchema>();
    team->name = "Alice";
    team->nameNo = "1234";
    Session::Instance().Init(team);
    app.GetWorld().Create("Support").Add<UICustomerSupportPopup>().OnEvent_MailClick();
    // The question mark and equals sign inside the receiver are escaped, so the bcc stays part of
    // the one address instead of becoming a mail header. The {3} of the subject is filled with
    // name, # and number, and %23 is that #.
    EXPECT_EQ(device->shown,
              "mailto:help@example.org%3Fbcc%3Dthem%40example.org?subject=From%20Alice%231234&body=1%20%2B%201%20%26%20more");
}

TEST_F(OptionPages, AVolumeFollowsItsBarAndComesBackInFullAfterSilence) {
    templates["scene/S"] =
        R"({"roots":[{"name":"Page","components":[{"type":"UIOptionSound","barMusicVolumeRate":"Bar","labelMusicVolume":"Label"}],
        "children":[{"name":"Bar","components":[{"type":"UIProgressBar"}]},{"name":"Label","components":[{"type":"UILabel"}]}]}]})";
    GlobalSaveData& save = GlobalSaveData::Instance();
    save.SetUserVolume("MusicVolume", 35);
    Open("S");
    UIOptionSound& page = *app.GetWorld().Find<UIOptionSound>();
    UIProgressBar& bar = *app.GetWorld().Find<UIProgressBar>();
    const UILabel& label = *app.GetWorld().Find<UILabel>();
    EXPECT_FLOAT_EQ(bar.Value(), 0.35f);
    // Shares are rounded to whole percent: 0.996 gives 99.6 and so 100, where cutting off would
    // give 99.
    for (const auto& [share, volume] : {std::pair{0.004f, 0}, {0.996f, 100}, {0.5f, 50}}) {
        bar.Set(share);
        page.OnChangeMusicVolume();
        EXPECT_EQ(save.GetUserVolume("MusicVolume"), volume);
        EXPECT_EQ(label.Text(), std::to_string(volume) + "%");
    }
    page.ToggleMuteMusic();
    EXPECT_EQ(save.GetUserVolume("MusicVolume"), 0);
    // The volume before the silence was 50, yet 100 comes back.
    page.ToggleMuteMusic();
    EXPECT_EQ(save.GetUserVolume("MusicVolume"), 100);
}

TEST_F(OptionPages, NoticesStayOffWhereTheDeviceForbidsThem) {
    templates["scene/S"] = R"({"roots":[{"name":"Page","components":[{"type":"UIOptionNotification","togglePush":"Push"}],
        "children":[{"name":"Push","components":[{"type":"UIToggle"}]}]}]})";
    GlobalSaveData& save = GlobalSaveData::Instance();
    save.SetEnablePushNotification(false);
    Open("S");
    UIToggle& push = *app.GetWorld().Find<UIToggle>();
    // Switching on is taken back at once: both the toggle and the saved setting are off
    // afterwards.
    push.Set(true);
    EXPECT_FALSE(push.Value());
    EXPECT_FALSE(save.EnablePushNotification());
}

}  // namespace
}  // namespace game
