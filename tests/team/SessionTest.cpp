/*
 * Checks what the program remembers about a session, a device and an account, and when it forgets.
 * Most tests write through `GlobalSaveData` or `TeamSaveData` into a `KeyValueStore` and read back
 * through a fresh object over the same data, which plays the restart. The others cover the
 * installation's key files and the caches, whose age is worked out from times the test passes in.
 */
#include "account/social/ChatBlacklistData.h"
#include "account/team/PerCompany.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/DeviceInfo.h"
#include "core/FileUtil.h"
#include "core/GlobalSaveData.h"
#include "core/InstallSecret.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

class SessionTest : public AccountFixture {
protected:
    static constexpr const char* secret = "0123456789abcdefgh";
    static Ptr<TeamSchema> Account(int number) {
        const auto team = std::make_shared<TeamSchema>();
        team->_id = Id(number);
        return team;
    }
    // The home folder is shared by all tests of the process, so each one gets a store named after
    // itself.
    const std::string path = home.string() + "/" + testing::UnitTest::GetInstance()->current_test_info()->name();
};

}  // namespace

TEST_F(SessionTest, EndsWithAllThatBelongedToTheAccount) {
    Session& session = Session::Instance();
    EXPECT_EQ(session.TeamCache(), nullptr);
    session.IsOnlineMode = true;
    session.ArenaAuthKey = "key";
    session.Init(Account(1));
    EXPECT_EQ(session.Team()._id, Id(1));
    EXPECT_TRUE(session.TeamSaveData());
    Session::End();
    // Has to be asked before the next line, as `Instance()` makes a new session when there is
    // none.
    EXPECT_FALSE(Session::HasInstance());
    EXPECT_FALSE(Session::Instance().IsOnlineMode);
    EXPECT_EQ(Session::Instance().ArenaAuthKey, "");
    EXPECT_EQ(game::Team()._id, NilId);
    // At the start a session without an account had no cache. This new one has, after `Team()` was
    // asked for and gave a company with the nil id.
    EXPECT_TRUE(Session::Instance().TeamCache());
}

TEST_F(SessionTest, SecretsAreNotInTheStoreAndOthersComeBack) {
    {
        // The block closes this store before the same file is opened again below.
        KeyValueStore store(path);
        GlobalSaveData data(store, secret);
        data.SetDevAuthPw("hunter2");
        EXPECT_EQ(data.DevAuthPw(), "hunter2");
        data.SetGuestAuthToken("guest-token");
        data.SetAuth(2, Id(1));
        data.SetUserVolume("Bgm", 30);
        data.GrantAccessTerms("JP");
    }
    KeyValueStore store(path);
    GlobalSaveData data(store, secret);
    EXPECT_EQ(data.DevAuthPw(), "hunter2");
    EXPECT_EQ(data.GuestAuthToken(), "guest-token");
    EXPECT_EQ(data.AuthType(), 2);
    EXPECT_EQ(data.GetUserVolume("Bgm"), 30);
    // This volume was not set before, so it shows the default of 100.
    EXPECT_EQ(data.GetUserVolume("Effect"), 100);
    // Granted as "JP" and asked for as "jp": the case of the country code makes no difference.
    EXPECT_TRUE(data.IsGrantedAccessTerms("jp"));
    EXPECT_FALSE(data.IsGrantedAccessTerms("kr"));
    EXPECT_TRUE(data.LastGameNoticeOnce().IsNull());

    // Under another installation's key the token is worth nothing.
    const LogCapture log;
    // The open store and `secret` stay the same; the home alone changes, and with it the
    // installation's key. The token then reads as empty, the loss is remembered, and a line goes
    // to the log.
    AppPath::SetHome(home.string() + "/other");
    EXPECT_EQ(GlobalSaveData(store, secret).GuestAuthToken(), "");
    EXPECT_TRUE(GlobalSaveData(store, secret).HasLostSecret());
    EXPECT_TRUE(log.Has("can't be read"));
}

TEST_F(SessionTest, AnInstallationKnowsItselfBehindDamagedFiles) {
    const auto damage = [&](const char* file) { WriteFileAtomically(home.string() + "/data/" + file, std::string(32, '\xFF')); };
    // Asking for key and identifier under another home drops what is held in memory, so that
    // coming back reads the files afresh. The key is returned as a copy, to be compared with those
    // of later starts.
    const auto begin = [&] {  // as the program does: from the files
        AppPath::SetHome(home.string() + "/other");
        InstallSecret::Key();
        DeviceInfo::UniqueIdentifier();
        AppPath::SetHome(home.string());
        return Bytes(InstallSecret::Key().begin(), InstallSecret::Key().end());
    };
    const Bytes key = begin();
    // With one file damaged the key comes from the other copy and doesn't count as lost. Further
    // down both are damaged: a different key is made, and `IsLost` says so.
    damage("key");
    EXPECT_EQ(begin(), key);
    EXPECT_EQ(begin(), key) << "and both copies are there again";
    EXPECT_FALSE(InstallSecret::IsLost());
    damage("key");
    damage("key.2");
    EXPECT_NE(begin(), key);
    EXPECT_TRUE(InstallSecret::IsLost());
    // Empty files count as a lost key too.
    for (const char* name : {"key", "key.2"}) WriteFileAtomically(home.string() + "/data/" + name, "");  // a power cut does it
    begin();
    EXPECT_TRUE(InstallSecret::IsLost());

    damage("device");
    begin();
    // The damaged bytes were all 0xFF, which doesn't occur in valid UTF-8; finding none shows that
    // they weren't passed on as the identifier.
    EXPECT_EQ(DeviceInfo::UniqueIdentifier().View().find('\xFF'), std::string_view::npos) << "the server takes text alone";
}

TEST_F(SessionTest, OptionsSurviveARestartInTheFormThatOthersRead) {
    KeyValueStore store(path);
    GlobalSaveData data(store, secret);
    EXPECT_EQ(data.LoadGameOption(), nullptr);
    GameOption option(GameOptionPreset::ForGraphicsTier(0));
    option.language = SystemLanguageId::Korean;
    option.muteSound = true;
    data.SaveGameOption(option);
    const auto loaded = GlobalSaveData(store, secret).LoadGameOption();
    ASSERT_TRUE(loaded);
    EXPECT_TRUE(Same(*loaded, option));

    // Opens up the reading and writing of plain strings, so that the test can see the stored text
    // and spoil it.
    class Raw : public GlobalSaveData {
    public:
        using GlobalSaveData::GetString, GlobalSaveData::GlobalSaveData, GlobalSaveData::SetString;
    } raw(store, secret);
    // Enums are stored by name and the members in a fixed order. Renaming an enum value or a field
    // changes this text, and records already on devices would no longer match.
    EXPECT_EQ(raw.GetString("GameOption"),
              R"({"muteSound":true,"useRealTimeShadow":false,"resolution":"Mid","textureQuality":"Mid","useBloom":false,"useBlur":false,)"
              R"("showFps":false,"simplifyEffect":true,"frameLimitType":"Mid","language":"Korean","showActorState":false,)"
              R"("disableNotifyByVibrate":true,"notifyInvitationFromOnlyFriend":false})");
    // Text that can't be parsed gives null, as if nothing had been saved, and not a half-filled
    // record.
    raw.SetString("GameOption", "{broken");
    EXPECT_EQ(GlobalSaveData(store, secret).LoadGameOption(), nullptr);
}

TEST_F(SessionTest, AccountsOnOneDeviceShareNothing) {
    KeyValueStore store(path);
    TeamSaveData one(Account(1), store, secret), other(Account(2), store, secret);
    one.SetLatestShopTimestamp(10, 5);
    one.SetAutoBattleMode(AutoBattleModeType::FullAuto);
    EXPECT_EQ(one.GetLatestShopTimestamp(10), 5);
    EXPECT_EQ(one.AutoBattleMode(), AutoBattleModeType::FullAuto);
    EXPECT_EQ(other.GetLatestShopTimestamp(10), 0);
    EXPECT_EQ(other.AutoBattleMode(), AutoBattleModeType::Manual);
    // Values that were not set don't all begin at zero: here they are 1, -1 and 2.
    EXPECT_EQ(other.GetLastWorldBossDegree(3), 1);
    EXPECT_EQ(other.LastChessLeagueTier(), -1);
    EXPECT_EQ(other.FlagPvpShowFirstTargetInfoMode(), 2);

    // Nor does the next one who signs in find what was chosen while the program runs.
    const PerCompany<int32_t> lastChoice;
    Session::Instance().Init(Account(1));
    *lastChoice = 7;
    EXPECT_EQ(*lastChoice, 7);
    // The variable is the same, but its value belongs to the company signed in: the 7 stays with
    // the first, and the second begins at 0.
    Session::Instance().Init(Account(2));
    EXPECT_EQ(*lastChoice, 0);
}

TEST_F(SessionTest, PuttingOffEndsAtTheServersMidnight) {
    KeyValueStore store(path);
    TeamSaveData data(Account(1), store, secret);
    TimeUtil::SetServerTimeZoneOffset(9 * 3600000);
    TimeUtil::SyncTick(1704121140000);  // 23:59 of 1 January 2024 in UTC+9
    data.DisableGuildWarOffenseNotifierToday();
    // Put off by the name of the picture, so "b.png" may still be shown on the same day.
    data.DisablePromoPopupToday("a.png");
    EXPECT_FALSE(data.ShouldShowGuildWarOffenseNotifier());
    EXPECT_FALSE(data.ShouldShowPromoPopup("a.png"));
    EXPECT_TRUE(data.ShouldShowPromoPopup("b.png"));
    data.EnableGuildWarOffenseNotifier();
    EXPECT_TRUE(data.ShouldShowGuildWarOffenseNotifier());
    // One minute later, 60000 ms, it is 00:00 of 2 January in UTC+9 but 15:00 of 1 January in UTC.
    // Counting days in UTC would keep the popup away for nine more hours.
    TimeUtil::SyncTick(1704121200000);
    EXPECT_TRUE(data.ShouldShowPromoPopup("a.png"));
}

TEST_F(SessionTest, RecordsBesideTheAccountComeBack) {
    KeyValueStore store(path);
    {
        TeamSaveData data(Account(1), store, secret);
        // The getter gives the record itself, which is changed in memory; the setter on the next
        // line is what stores it.
        data.GetChatBlacklistData().targets.push_back(Read<ChatBlacklistUser>(R"({"teamId":"#9","teamName":"Rude"})"));
        data.SetChatBlacklistData();
        data.SetQuestChaseSource({QuestChaseSource::Type::SubQuest, 12});
        // A raid doesn't replace the quest being followed: below, sub quest 12 comes back.
        data.SetQuestChaseSource({QuestChaseSource::Type::Raid, 3});
        data.SavePrevPossessedChessRaces({3, 5, 8});
        data.SetLastChessGameSeason(700);
        data.SetChessWinningStreak(true);
        // Each victory adds one, so season 700 stands at 2. Asked for season 600, the same record
        // gives 0.
        data.SetChessWinningStreak(true);
    }
    TeamSaveData data(Account(1), store, secret);
    EXPECT_TRUE(data.GetChatBlacklistData().IsChatBlacklistTeam(Id(9)));
    EXPECT_EQ(data.GetQuestChaseSource().type, QuestChaseSource::Type::SubQuest);
    EXPECT_EQ(data.GetQuestChaseSource().id, 12);
    // The company passed in is empty, so the list must come from the store.
    EXPECT_EQ(data.LoadPrevPossessedChessRaces(TeamSchema()), (List<int32_t>{3, 5, 8}));
    EXPECT_EQ(data.GetChessWinningStreak(700), 2);
    EXPECT_EQ(data.GetChessWinningStreak(600), 0);
    data.SetChessLosses(4, 700);  // from before both victories
    EXPECT_EQ(data.GetChessWinningStreak(700), 2);
    // The 4 above was the first count of losses heard of and was just noted. A 5 after it means a
    // defeat since then, and the streak falls from 2 to 0.
    data.SetChessLosses(5, 700);
    EXPECT_EQ(data.GetChessWinningStreak(700), 0);
}

TEST_F(SessionTest, ALostShopIsNewWhenItComesAgain) {
    const GameData rules{{"ItemBalanceData", R"({"shopDatas":[{"shopType":10},{"shopType":20},{"shopType":30}]})"}};
    KeyValueStore store(path);
    const auto team = Account(1);
    team->SetShop(Read<ShopSchema>(R"({"type":10})"));
    TeamSaveData data(team, store, secret);
    data.SetLatestShopTimestamp(10, 5);
    data.SetLatestShopTimestamp(20, 5);
    data.SetLatestShopTimestamp(30, -5);
    // Shop 10 is in the team and keeps its time. Shop 20 is in the rules but not in the team, so
    // its 5 goes back to 0 and it will count as new. Shop 30 is missing as well, but its negative
    // time stays.
    data.Repair();
    EXPECT_EQ(data.GetLatestShopTimestamp(10), 5);
    EXPECT_EQ(data.GetLatestShopTimestamp(20), 0);
    EXPECT_EQ(data.GetLatestShopTimestamp(30), -5);
}

TEST_F(SessionTest, FetchedTeamsGrowOldWithTimeOrWhenTheServerHasOthers) {
    TeamCache::TeamSchemaCache cache(300000);
    EXPECT_TRUE(cache.ShouldSync(1000));
    cache.SetDatas({Account(1), Account(2)}, 1000);
    // Filled at 1000 with a life of 300000, the cache is 299999 old here and still good; at 301000
    // it reaches the limit and is stale.
    EXPECT_FALSE(cache.ShouldSync(300999));
    EXPECT_TRUE(cache.ShouldSync(301000));
    cache.AddData(Account(3));
    cache.RemoveData(Id(1));
    // Nobody has this id, and removing it changes nothing: two teams plus one, less one, leaves
    // two.
    cache.RemoveData(Id(9));
    EXPECT_FALSE(cache.ShouldSync(2000));
    // The server has 5 and the cache holds 2, so it must be fetched again, though at 2000 it is
    // far from old.
    cache.SetDataNumInServer(5);
    EXPECT_TRUE(cache.ShouldSync(2000));
}

TEST_F(SessionTest, MinigameRanksAreGoodForTenMinutesOfOnePeriod) {
    // Without an offset the server's days begin at multiples of 86400000 ms, so `midnight` below
    // parts day 100 from day 101.
    TimeUtil::SetServerTimeZoneOffset(0);
    const GameData rules{{"MiniGameBalanceData",
                          R"({"knifeHit":{"miniGamePlan":{"repeatType":1,"startDate":-1,"timeRanges":[{"start":0,"end":86400000}]}}})"}};
    TeamCache cache(Account(1));
    constexpr int64_t noon = 100 * 86400000ll + 43200000, midnight = 101 * 86400000ll;
    cache.SetCachedMiniGameRank(13, 100, 7, 50, noon);
    ASSERT_TRUE(cache.FindCachedMiniGameRank(13, noon + 600000));
    EXPECT_EQ(cache.FindCachedMiniGameRank(13, noon + 600000)->myRank, 7);
    // Exactly 600000 ms is still good and one more is not, unlike the team cache above, which is
    // stale on reaching its limit.
    EXPECT_FALSE(cache.FindCachedMiniGameRank(13, noon + 600001));
    cache.SetCachedMiniGameRank(13, 100, 7, 50, midnight - 1);
    // The rank is just 1 ms old, but a new period has begun, and that alone makes it worthless.
    EXPECT_FALSE(cache.FindCachedMiniGameRank(13, midnight));
}

}  // namespace game
