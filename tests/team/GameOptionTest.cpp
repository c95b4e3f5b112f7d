/*
 * Changes the options one by one, then reads the settings file through a second store, as a
 * restarted program would, and compares. The options come from three places: the saved
 * `GameOption` record, values of the device, and values of the account. While an option is
 * changed, a check for it is put into `expected`; all the checks run at the end against objects
 * that share no memory with the ones that wrote.
 */
#include "account/team/GameOptionManager.h"
#include "account/team/TeamSaveData.h"
#include "core/GlobalSaveData.h"
#include "core/InstallSecret.h"
#include "engine/object/World.h"
#include "tests/team/AccountFixture.h"
#include "text/StringResourceManager.h"

namespace game {

class GameOptionTest : public AccountFixture {
protected:
    // The base class set the home before `here` entered the new world. This body runs after the
    // members are built, so it sets the home once more, now for `client`.
    GameOptionTest() { AppPath::SetHome(home.string()); }

    // Must be declared before `here`, which enters it; on the way out the scope is then left
    // before the world is destroyed.
    World client;  // with a device of its own, whatever other tests have kept on theirs
    const World::Scope here{client};
};

TEST_F(GameOptionTest, EveryChoiceIsThereAfterARestart) {
    GlobalSaveData& device = GlobalSaveData::Instance();
    GameOptionManager& options = GameOptionManager::Instance();
    const auto account = std::make_shared<TeamSchema>();
    account->_id = Id(1);
    // Some options below are kept for the account and not for the device, so somebody has to be
    // signed in before they are set.
    Session::Instance().Init(account);

    // Each option is turned to something else than it was; what a later start reads from the device is compared with that.
    std::vector<std::pair<const char*, Func<bool(const GameOption&, const GlobalSaveData&, const TeamSaveData&)>>> expected;
// Zero becomes one and anything else becomes zero, so the wanted value differs from the old one
// for switches and enums alike: 0 gives 1, 2 gives 0, true gives false. `field` is an expression
// over the lambda's own parameters, which hide the outer `device` and `account` on purpose: it is
// evaluated at the end, on what was read back. The casts to void quiet warnings, as an expression
// uses just one of the three.
#define TURN(Name, field)                                                                                                            \
    {                                                                                                                                \
        const auto was = options.Name();                                                                                             \
        const auto wanted = decltype(options.Name())(int(was) == 0);                                                                 \
        options.Set##Name(wanted);                                                                                                   \
        EXPECT_EQ(options.Name(), wanted) << #Name;                                                                                  \
        expected.emplace_back(#Name, [wanted](const GameOption& option, const GlobalSaveData& device, const TeamSaveData& account) { \
            (void)option, (void)device, (void)account;                                                                               \
            return field == wanted;                                                                                                  \
        });                                                                                                                          \
    }
    TURN(UseRealTimeShadow, option.useRealTimeShadow)
    TURN(Resolution, option.resolution)
    TURN(TextureQuality, option.textureQuality)
    TURN(FrameLimit, option.frameLimitType)
    TURN(SimplifyEffect, option.simplifyEffect)
    TURN(UseBloom, option.useBloom)
    TURN(UseBlur, option.useBlur)
    TURN(ShowFps, option.showFps)
    TURN(ShowActorState, option.showActorState)
    TURN(DisableNotifyByVibrate, option.disableNotifyByVibrate)
    TURN(NotifyInvitationFromOnlyFriend, option.notifyInvitationFromOnlyFriend)
    TURN(AiFocusTimeMode, account.AiFocusTimeMode())
    TURN(AiSkillUseMode, account.AiSkillUseMode())
    TURN(PlayerControllerType, account.PlayerControllerType())
    TURN(AutoBattleMode, account.AutoBattleMode())
    TURN(UseTargetSnap, account.UseTargetSnap())
    TURN(ShowBattleText, account.ShowBattleText())
    TURN(AiAutoAttack, account.AiAutoAttack())
    TURN(AiConcentrate, account.AiConcentrate())
    TURN(ShowDamageInfoActorMode, account.ShowDamageInfoActorMode())
    TURN(RealtimeBattleStatMode, account.RealtimeBattleStatMode())
    TURN(AutoBreakInto, account.AutoBreakInto())
#undef TURN
#define TURN(Name)                                                                                                                      \
    {                                                                                                                                   \
        const bool wanted = !device.Name();                                                                                             \
        device.Set##Name(wanted);                                                                                                       \
        expected.emplace_back(                                                                                                          \
            #Name, [wanted](const GameOption&, const GlobalSaveData& device, const TeamSaveData&) { return device.Name() == wanted; }); \
    }
    TURN(EnablePushNotification)
    TURN(EnableChatNotification)
    TURN(EnableChatNotificationInBattle)
    TURN(UseNightTimePush)
#undef TURN
    device.SetUserVolume("MusicVolume", 35);
    // Like the volume above, this is a fixed value and no switch, so it is compared by itself at
    // the end.
    device.SetVoiceLanguageCode("ja");

    // The store below opens the file on its own and sees what has been written to it by then, so
    // the running store has to be done first.
    ASSERT_TRUE(KeyValueStore::Instance().Finish());
    const String file = AppPath::persistentDataPath() + "/settings";
    KeyValueStore store(file);
    // Built by hand from the new store and the same secret. `Instance()` would give back the
    // object that made the changes, and the test would prove nothing about the file.
    const GlobalSaveData later(store, InstallSecret::StoreSecret());
    // It has to be the account that made the choices: the values are kept apart by account, and
    // another id would find the defaults.
    const TeamSaveData laterAccount(account, store, InstallSecret::StoreSecret());
    const Ptr<GameOption> option = later.LoadGameOption();
    // Null means that no record was saved or that it couldn't be read; the checks below
    // dereference it.
    ASSERT_TRUE(option);
    for (const auto& [name, isKept] : expected) EXPECT_TRUE(isKept(*option, later, laterAccount)) << name;
    EXPECT_EQ(later.GetUserVolume("MusicVolume"), 35);
    EXPECT_EQ(later.VoiceLanguageCode(), "ja");
}

}  // namespace game
