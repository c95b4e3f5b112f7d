/*
 * Checks which notices are planned when the player leaves the game and that they are gone when he
 * returns. Leave sets the session and the server's time and then sends the game to the background;
 * the manager plans its notices with a device that only writes them into a map. At reads them back
 * by type. The manager has to exist before the game goes to the background, and the device before
 * the manager.
 */
#include "screens/startup/PushNotificationManager.h"

#include "core/GlobalSaveData.h"
#include "data/ForgeRecords.h"
#include "engine/app/Application.h"
#include "engine/render/Renderer.h"
#include "platform/PlatformPlugin.h"
#include "platform/Push.h"
#include "tests/team/AccountFixture.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

constexpr int64_t Hour = 3600, Day = 24 * Hour;  // seconds

struct Notice {
    int64_t seconds, interval;
};

// Keeps the last notice for each id, so planning one again replaces it.
struct DeviceWithNotices : PlatformPlugin {
    std::map<int32_t, Notice> notices;
    bool CanNotify() override { return true; }
    bool AreNoticesAllowed() override { return true; }
    void ScheduleNotice(int32_t id, int64_t seconds, int64_t interval, const String&, const String&) override {
        notices[id] = {seconds, interval};
    }
    void CancelNotices() override { notices.clear(); }
};

// Stands still at zero, so that the time in a test moves only when Leave sets it.
struct StandingClock : Clock {
    int64_t UtcMs() const override { return 0; }
    int64_t MonotonicMs() const override { return 0; }
    int64_t LocalOffsetMs(int64_t) const override { return 0; }
};

class PushNotificationTest : public AccountFixture {
protected:
    // The manager comes last, when the clock, the device and the player's choices are in place.
    // The destructor goes the other way and removes the manager before the device.
    PushNotificationTest() {
        TimeUtil::Reset(clock);
        PlatformPlugin::Use(device);
        SDK::Push::Init();
        GlobalSaveData::Instance().SetEnablePushNotification(true);
        GlobalSaveData::Instance().SetUseNightTimePush(true);
        PushNotificationManager::CreateManager();
    }
    ~PushNotificationTest() override {
        PushNotificationManager::DestroyManager();
        PlatformPlugin::Use(nullptr);
    }
    /// At an hour of the first day of 2024.
    void Leave(const Ptr<TeamSchema>& team, double hour) {
        Session::Instance().Init(team);
        // The hour may be a fraction: 22.5 becomes 81'000'000 milliseconds after midnight.
        TimeUtil::SyncTick(Midnight + int64_t(hour * 3600'000));
        InputEvent event;
        event.kind = InputEvent::Kind::Background;
        app.Handle(event);
    }
    Notice At(PushNotificationType type) {
        // A notice that was not planned reads as -1, which can't be mistaken for one that is due
        // at once.
        const auto found = device->notices.find(int32_t(type));
        return found == device->notices.end() ? Notice{-1, -1} : found->second;
    }

    static constexpr int64_t Midnight = 1704067200'000;
    // Members are built in the order of their lines: the renderer before the application that
    // refers to it, and the data before the constructor's body creates the manager.
    const StandingClock clock;
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    std::shared_ptr<DeviceWithNotices> device = std::make_shared<DeviceWithNotices>();
    // Times in these tables are in milliseconds. Notices may come from 28800000 to 79200000, which
    // is 8:00 to 22:00; the daily one has a moment at 12:00 and another a second before midnight.
    GameData data{
        {"TeamBalanceData", R"({"rechargeEnergyTime": 360000, "maxEnergyBase": 10, "maxEnergyLimit": 10})"},
        {"NotificationBalanceData", R"({
            "pushEnableTime": {"startDate": -1, "repeatType": 1, "timeRanges": [{"start": 28800000, "end": 79200000}]},
            "pushNotificationDatas": [
                {"type": 4, "repeatPlan": {"startDate": -1, "repeatType": 1, "timeRanges": [{"start": 43200000, "end": 46800000},
                                                                                          {"start": 86399000, "end": 86400000}]}},
                {"type": 5}]})"},
        {"ItemBalanceData", R"({"alchemyDatas": [{"gameResourceType": 1, "itemType": 7, "craftTime": 3600000}]})"},
    };
};

}  // namespace

TEST_F(PushNotificationTest, TellsOfWhatEndsWhileThePlayerIsAway) {
    // Each point of oil takes 6 minutes: 3 of 10 were there 15 minutes ago, so two have come since and the next is half way.
    const auto team = Team(1, "{}");
    team->energy = 3;
    // The last point was counted at 8:45. The 7 missing ones take 42 minutes, of which 15 have
    // passed at 9:00, so 27 are left.
    team->lastEnergyTime = Midnight + 9 * 3600'000 - 15 * 60'000;
    // Started at 8:00 with an hour for each try, the first is done at 9:00 and the second at
    // 11:00. The third has no tries and so nothing to wait for.
    team->alchemies = {Read<AlchemySchema>(R"({"gameResourceType": 1, "itemType": 7, "tryCnt": 1})"),
                       Read<AlchemySchema>(R"({"gameResourceType": 1, "itemType": 7, "tryCnt": 3})"),
                       Read<AlchemySchema>(R"({"gameResourceType": 1, "itemType": 7})")};
    for (const auto& slot : team->alchemies) slot->lastCraftStartTime = Midnight + 8 * 3600'000;
    device->notices[99] = {};  // of a run that ended otherwise
    // The constructor has already made a manager, so a new one is needed to see how a fresh start
    // treats notices left on the device.
    PushNotificationManager::DestroyManager();
    PushNotificationManager::CreateManager();
    EXPECT_TRUE(device->notices.empty());
    Leave(team, 9);

    EXPECT_EQ(At(PushNotificationType::FullEnergy).seconds, 27 * 60);
    EXPECT_EQ(At(PushNotificationType::CompleteAlchemy).seconds, 2 * Hour) << "one notice, when the last kettle is done";
    // From 9:00 to the first moment at 12:00.
    EXPECT_EQ(At(PushNotificationType::DailyLoginRewardForenoon).seconds, 3 * Hour);
    EXPECT_EQ(At(PushNotificationType::DailyLoginRewardForenoon).interval, Day / 2) << "two moments a day";
    EXPECT_EQ(device->notices.size(), 3u) << "expeditions, chess and a row without a plan have nothing to tell";

    InputEvent back;
    back.kind = InputEvent::Kind::Foreground;
    app.Handle(back);
    EXPECT_TRUE(device->notices.empty());
}

TEST_F(PushNotificationTest, LeavesSleepersAlone) {
    const auto team = Team(1, "{}");
    team->energy = 5;
    // The 5 missing points take 30 minutes from 22:30, so the store is full at 23:00, which lies
    // outside the allowed hours.
    team->lastEnergyTime = Midnight + 22 * 3600'000 + 1800'000;
    Leave(team, 22.5);
    EXPECT_EQ(At(PushNotificationType::FullEnergy).seconds, Hour / 2);
    GlobalSaveData::Instance().SetUseNightTimePush(false);
    Leave(team, 22.5);
    // From 22:30 to 8:00 are nine and a half hours: the notice is put off to the morning and not
    // dropped.
    EXPECT_EQ(At(PushNotificationType::FullEnergy).seconds, 9 * Hour + Hour / 2) << "at eight in the morning";
    // The offset is in milliseconds, hence the 1000. The moment given to Leave stays the same, and
    // the wait must come out the same too.
    TimeUtil::SetServerTimeZoneOffset(-9 * Hour * 1000);  // as for Seoul
    Leave(team, 22.5);
    EXPECT_EQ(At(PushNotificationType::FullEnergy).seconds, 9 * Hour + Hour / 2) << "at eight in the player's morning";
    // The notice from the last Leave is still on the device, so an empty map shows that leaving
    // also clears what was planned before.
    GlobalSaveData::Instance().SetEnablePushNotification(false);
    Leave(team, 22.5);
    EXPECT_TRUE(device->notices.empty());
}

}  // namespace game
