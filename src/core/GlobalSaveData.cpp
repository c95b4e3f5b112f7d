/*
 * Keeps the device-wide settings as entries of the key-value store, through the Read and Write of
 * LocalSaveData. Passwords and tokens are sealed under the installation's key and stored as
 * Base64; one that can't be opened reads as empty, and HasLostSecret tells that case from an
 * absent one. Graphics and other options go in as one JSON text.
 */
#include "core/GlobalSaveData.h"

#include "core/GameOption.h"
#include "core/InstallSecret.h"
#include "core/crypto/BasicCrypto.h"
#include "engine/base/LetterCase.h"
#include "engine/base/Log.h"
#include "engine/base/PerWorld.h"
#include "engine/record/RecordJson.h"

namespace game {

namespace {

// Lower case makes "KR" and "kr" the same entry, and the test for "_kr" in IsGrantedAccessTerms
// depends on it.
String GrantKey(const String& regionId) { return "grantedAccessTermsV2_" + Lower(regionId); }

}  // namespace

GlobalSaveData& GlobalSaveData::Instance() {
    static PerWorld<GlobalSaveData> data;
    return data.Get([] { return std::make_unique<GlobalSaveData>(KeyValueStore::Instance(), InstallSecret::StoreSecret()); });
}

void GlobalSaveData::SetAuth(int32_t authType, const String& authTeamId) {
    Write("authType", authType);
    Write("authTeamId", authTeamId);
}

String GlobalSaveData::ReadSealed(std::string_view key) const {
    const String sealed = GetString(key);
    // Nothing stored is the normal case before a first sign-in, so it passes without a warning.
    if (sealed.empty()) return Empty;
    try {
        return TextOf(Unseal(InstallSecret::Key(), FromBase64(sealed)));
    } catch (const CryptoError& error) {
        LogWarning("the secret \"" + std::string(key) + "\" can't be read: " + error.what());
        return Empty;
    }
}
void GlobalSaveData::WriteSealed(std::string_view key, const String& secret) {
    // An empty secret is stored as empty text, not sealed. Sealed, it would be an entry that opens
    // to nothing, and HasLostSecret would report it as lost.
    Write(key, secret.empty() ? String(Empty) : ToBase64(Seal(InstallSecret::Key(), BytesOf(secret))));
}

bool GlobalSaveData::HasLostSecret() const {
    // Something is stored, yet it opens to nothing.
    const auto isLost = [this](const char* key) { return !GetString(key).empty() && ReadSealed(key).empty(); };
    return isLost("devAuthPw") || isLost("guestAuthToken");
}

bool GlobalSaveData::IsGrantedAccessTerms(const String& regionId) const {
    const String key = GrantKey(regionId);
    // The older grant without a region counts only where the key ends in "_kr"; for other regions
    // the entry of that region decides.
    return (key.ends_with("_kr") && IsGrantedAccessTermsOnceBefore()) || Read(key, false);
}
void GlobalSaveData::GrantAccessTerms(const String& regionId) { Write(GrantKey(regionId), true); }

String GlobalSaveData::LastGameNoticeOnce() const {
    const String kept = GetString("lastGameNoticeOnce");
    // Null, not empty text, means that there is no notice to compare with.
    if (kept.empty()) return nullptr;
    try {
        return BasicCrypto::Decrypt(BasicCrypto::GetDefaultKey(), kept);
    } catch (const CryptoError&) {
        return nullptr;  // written on another device
    }
}
void GlobalSaveData::SetLastGameNoticeOnce(const String& notice) {
    Write("lastGameNoticeOnce", BasicCrypto::Encrypt(BasicCrypto::GetDefaultKey(), notice));
}

void GlobalSaveData::TurnAllPushs(bool on) {
    SetEnablePushNotification(on);
    SetUseNightTimePush(on);
    // Told after both settings are written, so a listener that reads them finds the new values. It
    // may be unset.
    if (onPushNotificationEnabled) onPushNotificationEnabled(on);
}

void GlobalSaveData::SaveGameOption(const GameOption& option) {
    JsonWriter writer;
    WriteJson(writer, GameOption::Type, &option, true);
    // The whole record is one entry, so its fields are replaced together and can't come from
    // different saves.
    Write("GameOption", String(writer.Take()));
}
Ptr<GameOption> GlobalSaveData::LoadGameOption() const {
    const String text = GetString("GameOption");
    return text.empty() ? nullptr : FromJson<GameOption>(text);
}

}  // namespace game
