#pragma once

#include "data/tables/AssetTable.h"

namespace game {

/// How fast players read, in letters and digits a second: it decides how long words stay.
struct SpeechConfig : AssetTable<SpeechConfig> {
    static constexpr const char* AssetName = "SpeechConfig";
    float balloonReadCharsPerSecondInAdventure = 0, balloonReadCharsPerSecondInBattle = 0, balloonReadCharsPerSecondInCutscene = 0;
    float narrationReadCharsPerSecondInAdventure = 0, narrationReadCharsPerSecondInCutscene = 0;

    /// Letters and digits, of whatever script.
    static int32_t CalculateSpeechLength(const String& text);
    /// Seconds; 0 for a rate that is none.
    static float GetDuration(const String& text, float readCharsPerSecond);
    static float GetBalloonDurationInAdventure(const String& text) {
        return GetDuration(text, Instance().balloonReadCharsPerSecondInAdventure);
    }
    static float GetBalloonDurationInBattle(const String& text) { return GetDuration(text, Instance().balloonReadCharsPerSecondInBattle); }
    static float GetBalloonDurationInCutscene(const String& text) {
        return GetDuration(text, Instance().balloonReadCharsPerSecondInCutscene);
    }
    static float GetNarrationDurationInAdventure(const String& text) {
        return GetDuration(text, Instance().narrationReadCharsPerSecondInAdventure);
    }
    static float GetNarrationDurationInCutscene(const String& text) {
        return GetDuration(text, Instance().narrationReadCharsPerSecondInCutscene);
    }
    static const RecordType Type;
};

}  // namespace game
