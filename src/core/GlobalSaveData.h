#pragma once

#include "core/LocalSaveData.h"
#include "engine/base/Func.h"
#include "engine/base/Ptr.h"

namespace game {

struct GameOption;

/// What this device remembers whoever plays on it: how he signed in last, what he agreed to, volumes, options.
class GlobalSaveData : public LocalSaveData {
public:
    enum class CdnQualityType : int32_t { None, Normal, Low };

    static GlobalSaveData& Instance();
    GlobalSaveData(KeyValueStore& store, std::string_view secret) : LocalSaveData(store, secret) {}

#define SETTING(Type, Name, key, defaultValue)                  \
    Type Name() const { return Read(key, Type(defaultValue)); } \
    void Set##Name(Type value) { Write(key, value); }

    // ---- signing in ----
    int32_t AuthType() const { return Read("authType", 0); }  // 0: not signed in
    String AuthTeamId() const { return GetString("authTeamId"); }
    void SetAuth(int32_t authType, const String& authTeamId);
    void ClearAuth() { SetAuth(0, Empty); }  // the developer's and the guest's entries stay

    SETTING(String, DevAuthId, "devAuthId", Empty)
    SETTING(String, GuestAuthId, "guestAuthId", Empty)
    // Whoever has one of these has the account: kept sealed. Empty when absent or unreadable.
    String DevAuthPw() const { return ReadSealed("devAuthPw"); }
    void SetDevAuthPw(const String& password) { WriteSealed("devAuthPw", password); }
    String GuestAuthToken() const { return ReadSealed("guestAuthToken"); }
    void SetGuestAuthToken(const String& token) { WriteSealed("guestAuthToken", token); }
    /// One of them is there and can't be opened any more: its key has gone.
    bool HasLostSecret() const;
    SETTING(bool, IfRecentlyConnectedGameService, "ifRecentlyConnectedGameService", false)

    // ---- first start ----
    bool IsGrantedAccessTerms(const String& regionId) const;
    void GrantAccessTerms(const String& regionId);
    /// From before terms were granted by region: whoever did has chosen language and server too.
    bool IsGrantedAccessTermsOnceBefore() const { return Read("grantedAccessTermsV2", false); }
    bool IsSelectedLanguageBefore() const { return IsGrantedAccessTermsOnceBefore() || Read("isSelectedLanguageBefore", false); }
    void SetIsSelectedLanguageBefore(bool value) { Write("isSelectedLanguageBefore", value); }
    bool IsSelectedServerBefore() const { return IsGrantedAccessTermsOnceBefore() || Read("isSelectedServerBefore", false); }
    void SetIsSelectedServerBefore(bool value) { Write("isSelectedServerBefore", value); }
    SETTING(bool, IsPaymentPolicyShown, "isPaymentPolicyShown", false)
    SETTING(int32_t, UserProgress, "userProgress", 0)
    SETTING(String, RegionId, "regionId", Empty)

    // ---- content ----
    CdnQualityType CdnQuality() const { return Read("cdnQuality", CdnQualityType::None); }
    void SetCdnQuality(CdnQualityType value) { Write("cdnQuality", value); }
    bool IsSelectedCdnQualityBefore() const { return CdnQuality() != CdnQualityType::None; }
    SETTING(bool, IsConfirmedLowCdnQualityBefore, "isConfirmedLowCdnQualityBefore", false)
    SETTING(bool, IsOldBundleConverted, "IsOldBundleConverted", false)
    SETTING(int32_t, CDNGameTotalScore, "SetCDNGameTotalScore", 0)  // of the game played while content comes in
    SETTING(String, VoiceLanguageCode, "voiceLanguageCode", Empty)

    // ---- notices ----
    /// The notice that is shown once. Null when there was none, or on another device.
    String LastGameNoticeOnce() const;
    void SetLastGameNoticeOnce(const String& notice);
    int32_t GetPushRevId(int32_t defaultRevId) const { return Read("PushRevId", defaultRevId); }
    void SetPushRevId(int32_t id) { Write("PushRevId", id); }
    SETTING(bool, EnablePushNotification, "EnablePushNotification", true)
    SETTING(bool, EnableChatNotification, "EnableChatNotification", true)
    SETTING(bool, EnableChatNotificationInBattle, "EnableChatNotificationInBattle", true)
    SETTING(bool, UseNightTimePush, "UseNightTimePush", true)
    void TurnOffAllPushs() { TurnAllPushs(false); }
    void TurnOnAllPushs() { TurnAllPushs(true); }
    /// Told when all are switched on or off. Whoever brings the notices sets it.
    static inline Func<void(bool enabled)> onPushNotificationEnabled;
    SETTING(int32_t, SuggestToWriteReview, "SuggestToWriteReview", 0)

    // ---- options ----
    SETTING(bool, FillsScreen, "fillsScreen", false)
    SETTING(int32_t, WindowWidth, "windowWidth", 0)  // 0: nobody has played here yet
    SETTING(int32_t, WindowHeight, "windowHeight", 0)
    SETTING(bool, WindowMaximized, "windowMaximized", false)
    void SaveGameOption(const GameOption& option);
    Ptr<GameOption> LoadGameOption() const;  // null: none, or damaged
    int32_t GetUserVolume(const String& group) const { return Read("UserVolume_" + group, 100); }
    void SetUserVolume(const String& group, int32_t vol) { Write("UserVolume_" + group, vol); }

#undef SETTING

protected:
    String Prefix() const override { return "Global_"; }

private:
    void TurnAllPushs(bool on);
    String ReadSealed(std::string_view key) const;
    void WriteSealed(std::string_view key, const String& secret);
};

}  // namespace game
