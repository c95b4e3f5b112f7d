/*
 * Checks two services of the platform without real adverts or real commands. For adverts, a kit
 * keeps the callbacks it is given and the test calls them when it likes, while frames carry the
 * answers to the main thread. For desktop notices, a function that records command lines takes the
 * place of running them, so the tests can read the words and times that would have been used.
 */
#include "core/MainThreadWorker.h"
#include "platform/DesktopPlugin.h"
#include "platform/GoogleAdMob.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

/// An advert kit that says what the test wants, when it wants.
struct AdvertKit : PlatformPlugin {
    // These stay empty until the service loads or shows an advert, so a test can also tell from
    // them whether that has happened.
    Func<void(const String&)> loaded, closed;
    Func<void()> earned;
    void LoadAdvert(const String&, Func<void(const String&)> answer) override { loaded = std::move(answer); }
    void ShowAdvert(Func<void()> reward, Func<void(const String&)> end) override { earned = std::move(reward), closed = std::move(end); }
};

class RewardedAdTest : public GameFixture {
protected:
    // Each test begins with one advert already asked for and still waiting for the kit. The frame
    // hook runs the work left for the main thread.
    RewardedAdTest() {
        PlatformPlugin::Use(kit);
        app.beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };
        SDK::GoogleAdMob::Instance().ShowRewardedAd("unit", [this](bool earned) { answers.push_back(earned); });
        Frames(1);
    }
    ~RewardedAdTest() override { PlatformPlugin::Use(nullptr); }

    std::shared_ptr<AdvertKit> kit = std::make_shared<AdvertKit>();
    std::vector<bool> answers;
};
using Answers = std::vector<bool>;

}  // namespace

TEST_F(RewardedAdTest, AnEarnedRewardIsAnsweredOnceHoweverTheAdvertEnds) {
    // The advert from the constructor is still under way, so this second wish is refused at once,
    // before another frame has run.
    SDK::GoogleAdMob::Instance().ShowRewardedAd("unit", [this](bool earned) { answers.push_back(earned); });
    EXPECT_EQ(answers, Answers{false}) << "one at a time";
    kit->loaded(nullptr);
    // The kit gets its reward and closing callbacks only when the advert is shown, so frames have
    // to pass before they can be called.
    Frames(3);
    kit->earned();
    kit->closed(nullptr);
    Frames(3);
    EXPECT_EQ(answers, (Answers{false, true}));
    EXPECT_FALSE(SDK::GoogleAdMob::Instance().IsShowing());
}

TEST_F(RewardedAdTest, ASilentKitEndsTheWait) {
    // The kit says nothing for 620 frames, after which the waiting caller has to be told that no
    // reward was earned.
    Frames(20 * 31);
    EXPECT_EQ(answers, Answers{false});
    kit->loaded(nullptr);  // too late
    Frames(3);
    EXPECT_FALSE(kit->closed) << "nobody wants it any more";
}

TEST(DesktopPluginTest, NoticesGoToTheSessionWithoutAShell) {
    std::vector<std::vector<String>> commands;
    DesktopPlugin desktop([&](const std::vector<String>& command) {
        commands.push_back(command);
        return true;
    });
    EXPECT_TRUE(desktop.AreNoticesAllowed());
    // Asking for permission may have left commands of its own; only those of the notice are to be
    // counted.
    commands.clear();
    desktop.ScheduleNotice(4, 60, 43200, "Lantern Road", "$(rm -rf ~)");
    ASSERT_EQ(commands.size(), 1u);
    // The double dash ends the options, and the text after it stays one word of the command, with
    // its shell signs unchanged.
    const std::vector<String> end(commands[0].end() - 4, commands[0].end());
    EXPECT_EQ(end, (std::vector<String>{"notify-send", "--", "Lantern Road", "$(rm -rf ~)"}));
}

TEST(DesktopPluginTest, NoticesComeInTimeAfterTheMachineHasSlept) {
    struct NightClock final : Clock {
        int64_t UtcMs() const override { return DateTime(2027, 1, 5, 22, 30).WallMs(); }  // a Tuesday
        int64_t MonotonicMs() const override { return 0; }
        int64_t LocalOffsetMs(int64_t) const override { return 0; }
    };
    // Static, because the clock is handed over by reference and has to exist as long as it stands
    // in for the device's.
    static const NightClock night;
    const Clock& before = Clock::Device();
    Clock::StandInForDevice(night);
    std::vector<String> times;
    DesktopPlugin desktop([&times](const std::vector<String>& command) {
        std::ranges::copy_if(command, std::back_inserter(times), [](const String& word) { return word.View().starts_with("--on-"); });
        return true;
    });
    constexpr int64_t Hour = 3600;
    // Four hours after 22:30 is 02:30 on the next day. An interval of 0 means one fixed date.
    desktop.ScheduleNotice(1, 4 * Hour, 0, "Lantern Road", "once");
    EXPECT_EQ(times, std::vector<String>{"--on-calendar=2027-01-06 02:30:00 UTC"});
    times.clear();
    // Two hours after Tuesday 22:30 is Wednesday 00:30, and 84 hours later is Saturday 12:30. As
    // 84 hours go twice into a week, two weekly times cover the whole interval.
    desktop.ScheduleNotice(2, 2 * Hour, 84 * Hour, "Lantern Road", "twice a week");
    EXPECT_EQ(times, (std::vector<String>{"--on-calendar=Wed *-*-* 00:30:00 UTC", "--on-calendar=Sat *-*-* 12:30:00 UTC"}));
    Clock::StandInForDevice(before);
}

}  // namespace game
