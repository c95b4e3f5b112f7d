#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct CutsceneSpeechDelayConfig;

struct CutsceneDescTool {
    /// A line of the story stands there itself, or as "#" and its key.
    static String GetLocalizedMsg(const String& msg);

    // Of the cutscenes that players can see again.
    static String GetCutsceneChapterName(int32_t chapter);
    static String GetCutsceneTitle(int32_t chapter, int32_t order);  // empty when there is none

    /// How fast the player's language is written, and how long it is read. Null when nobody has said so.
    static const CutsceneSpeechDelayConfig* CurSpeechDelay();
    static float GetVoiceDelay();  // seconds after a spoken line
};

}  // namespace game
