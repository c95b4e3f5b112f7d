#pragma once

#include "core/Game.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/String.h"
#include "platform/ChannelSignInResult.h"

namespace game {

/// What only the device's own system, or another company's kit on it, can do. One for the whole program.
///
/// This class is the device that offers none of it: each answer says so, and is given once, at once. A platform's own class overrides
/// what it has and is put in place by Use before the first scene.
class PlatformPlugin {
public:
    static constexpr const char* NotAvailable = "Not available here";

    static PlatformPlugin& Instance();
    static void Use(std::shared_ptr<PlatformPlugin> plugin);
    virtual ~PlatformPlugin() = default;

    // ---- permissions ----
    virtual bool IfNeedRequestPermissions() { return false; }
    virtual void RequestPermissions(const String& rationale, Func<void(bool)> answer);

    // ---- the system around the game ----
    /// Shows an address that `OpenAddress` has found harmless. False when nothing can.
    virtual bool ShowAddress(const String&) { return false; }
    /// Whoever is shown a picture that stands upright turns the device.
    virtual bool CanBeTurned() { return true; }
    /// Once, briefly: somebody wants the player's attention.
    virtual void Vibrate() {}

    // ---- signing in with another company's account ----
    virtual bool HasSignIn(ChannelType) { return false; }
    virtual void SignIn(ChannelType channel, Func<void(const ChannelSignInResult&)> answer);
    virtual void CancelSignIn(ChannelType) {}
    virtual void ForgetSignIn(ChannelType) {}

    // ---- notices outside the game ----
    virtual bool CanNotify() { return false; }          // the platform has them
    virtual bool AreNoticesAllowed() { return false; }  // and its user lets this game show them
    virtual bool AreRemoteNoticesOn() { return false; }
    virtual void SetRemoteNoticesOn(bool) {}
    virtual String NoticeRegistrationId() { return Empty; }  // by which a server reaches this device
    /// `interval` 0: once. Another notice with the same id is replaced.
    virtual void ScheduleNotice(int32_t id, int64_t seconds, int64_t interval, const String& title, const String& text);
    virtual void CancelNotices() {}

    // ---- adverts ----
    /// Answers null when one is there to be shown, else what went wrong.
    virtual void LoadAdvert(const String& unitId, Func<void(const String& error)> answer) { (void)unitId, answer(NotAvailable); }
    /// Shows the one that was loaded last. `earned` may be told before `closed`; `closed` ends the show, with what went wrong or null.
    virtual void ShowAdvert(Func<void()> earned, Func<void(const String& error)> closed) { (void)earned, closed(NotAvailable); }

    // ---- achievements and boards of the platform ----
    virtual bool IsInGameService() { return false; }
    virtual void EnterGameService(Func<void(bool)> answer) { answer(false); }
    /// "ShowAchievements" or "ShowLeaderboard"; answers with the name of a GameServiceResult.
    virtual void ShowGameService(const char* screen, Func<void(const String& resultName)> answer) { (void)screen, answer("Fail"); }
    /// Which of an achievement's ids is this platform's; empty: none.
    virtual String AchievementId(const String& google, const String& apple) { return (void)google, (void)apple, String(Empty); }
    virtual void LoadUnlockedAchievements(Func<void(const List<String>&)> answer) { (void)answer; }
    virtual void UnlockAchievement(const String&) {}
    virtual void SetLeaderboardScore(const String&, int64_t) {}

    // ---- what the maker counts ----
    virtual void TrackEvent(const String&, const Dict<String, String>&) {}
    virtual void SetUserProperty(const String&, const String&) {}
    virtual void SetAnalyticsUser(const String&) {}
};

/// Opens a web address, a store page or a new letter outside the game. Other kinds are refused: the address may come from a server, and
/// anybody on the way can write one. Where nothing can show it, the player is told the address.
bool OpenAddress(const String& address);

}  // namespace game
