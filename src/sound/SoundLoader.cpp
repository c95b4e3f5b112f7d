/*
 * Turns a path or a key into a clip by asking whichever finder is set, and answers null for an
 * empty name or when there is no finder to ask.
 */
#include "sound/SoundLoader.h"

#include "core/GlobalSaveData.h"
#include "core/SystemLanguageUtil.h"
#include "text/StringResourceManager.h"

namespace game {

String SoundLoader::VoiceLanguageCode() {
    const String chosen = GlobalSaveData::Instance().VoiceLanguageCode();
    return chosen.empty() ? SystemLanguageUtil::GetVoiceLanguageCodeBySystemLanguage(StringResourceManager::Language()) : chosen;
}

Ptr<AudioClip> SoundLoader::Load(const String& path) {
    if (path.empty()) return nullptr;
    // The match is case-sensitive, and the answer is final: a null from here is not tried again
    // with findSound.
    if (findBuiltIn && path.find("Login") != path.npos) return findBuiltIn(path);
    return findSound ? findSound(path, VoiceLanguageCode()) : nullptr;
}

Ptr<AudioClip> SoundLoader::LoadVoice(const String& key) {
    return findVoice && !key.empty() ? findVoice(key, VoiceLanguageCode()) : nullptr;
}

}  // namespace game
