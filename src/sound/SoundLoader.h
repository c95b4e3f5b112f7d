#pragma once

#include "core/Game.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Func.h"
#include "engine/base/Hook.h"

namespace game {

/// Finds recordings by path or by the key of a spoken line, in the voice language that the player has chosen.
class SoundLoader {
public:
    static Ptr<AudioClip> Load(const String& path);
    static Ptr<AudioClip> LoadVoice(const String& key);
    /// As chosen, or that of the texts.
    static String VoiceLanguageCode();

    /// Whoever brings in the content sets these. The first is asked for sounds of the log-in screen, which are there before any
    /// download; without the others there are no sounds.
    static inline Func<Ptr<AudioClip>(const String& path)> findBuiltIn;
    static inline Func<Ptr<AudioClip>(const String& path, const String& languageCode)> findSound;
    static inline Hook<Ptr<AudioClip>(const String& key, const String& languageCode)> findVoice{"SoundLoader::findVoice", "voices"};
};

}  // namespace game
