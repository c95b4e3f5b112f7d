/*
 * Turns a text into the seconds it should stay, by counting its letters and digits and dividing by
 * a reading rate.
 */
#include "battle/show/speech/SpeechConfig.h"

#include "engine/record/Record.h"
#include "engine/text/TextLayout.h"

namespace game {

RECORD(SpeechConfig, balloonReadCharsPerSecondInAdventure, balloonReadCharsPerSecondInBattle, balloonReadCharsPerSecondInCutscene,
       narrationReadCharsPerSecondInAdventure, narrationReadCharsPerSecondInCutscene)

static bool IsLetterOrDigit(uint32_t c) {
    constexpr uint32_t FirstAccented = 0xC0, Times = 0xD7, Divided = 0xF7;
    if (c < 0x80) return std::isalnum(int(c)) != 0;
    // Signs between ASCII and 0xC0 don't count, nor do the two that stand among the accented
    // letters.
    if (c < FirstAccented || c == Times || c == Divided) return false;
    return !(c >= 0x2000 && c < 0x2C00) && !(c >= 0x3000 && c <= 0x3020) && !(c >= 0xFF00 && c <= 0xFF0F);  // signs of all kinds
}

int32_t SpeechConfig::CalculateSpeechLength(const String& text) {
    int32_t count = 0;
    for (size_t at = 0; at < text.size();) count += IsLetterOrDigit(NextCharacter(text.View(), at));
    return count;
}
float SpeechConfig::GetDuration(const String& text, float readCharsPerSecond) {
    // "Hi, Bob!" has 5 that count, so a rate of 10 gives 0.5 seconds.
    return readCharsPerSecond <= 0 ? 0 : float(CalculateSpeechLength(text)) / readCharsPerSecond;
}

}  // namespace game
