/*
 * Looks up the texts of cutscenes, their chapter names and titles, and the speech delays set for
 * the current language, with an empty title or a delay of 0 where the tables have no row.
 */
#include "text/CutsceneDescTool.h"

#include <algorithm>

#include "data/tables/SceneTables.h"
#include "text/Localizer.h"

namespace game {

String CutsceneDescTool::GetLocalizedMsg(const String& msg) {
    if (!msg.starts_with('#')) return msg;
    std::string key = msg;
    // Takes out every "#", not just the first: "#a#b" looks up "ab".
    std::erase(key, '#');
    return Localizer::LT(key);
}

String CutsceneDescTool::GetCutsceneChapterName(int32_t chapter) { return Localizer::LT("CutsceneChapter_" + std::to_string(chapter)); }
String CutsceneDescTool::GetCutsceneTitle(int32_t chapter, int32_t order) {
    // Null for a chapter and order that the table doesn't have.
    const CutsceneCollectionData* cutscene = CutsceneCollectionDataTable::Instance().GetCutsceneData(chapter, order);
    return cutscene ? Localizer::LT(cutscene->title) : String(Empty);
}

const CutsceneSpeechDelayConfig* CutsceneDescTool::CurSpeechDelay() {
    return CutsceneSpeechDelayTable::Instance().FindConfig(int32_t(Localizer::CurLanguage()));
}
float CutsceneDescTool::GetVoiceDelay() {
    const CutsceneSpeechDelayConfig* delay = CurSpeechDelay();
    return delay ? delay->voiceDelay : 0;
}

}  // namespace game
