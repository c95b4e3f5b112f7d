/*
 * Answers lookups in lists of configured rows: which model, framing, place, cutscene or dialogue
 * key belongs to a given key. The searches run through the lists and leave the rows as they are;
 * the banner lookup alone also uses a texture cache. A key without a row gives null, -1 or an
 * empty text, except in the speech and raid model tables, which hand out a default row. Returned
 * pointers and references lead into the table's own lists and hold only as long as those do.
 */
#include "data/tables/SceneTables.h"

#include <algorithm>

#include "core/MersenneTwister.h"
#include "data/Rows.h"
#include "engine/record/Record.h"

namespace game {

// Each list names an enum's members or a struct's fields. CutsceneCollectionDataTable leaves out
// banners, which is filled at run time, and the two speech tables share the list of their base.
RECORD_ENUM(CutsceneStateType, None, Dev, Stable)
RECORD_ENUM(CutsceneUnlockType, Always, PointClear, QuestClear)
RECORD(TeamViewModelInfo, raceType, locationIdx)
RECORD(TeamViewModelConfig, roleType, actorInfos)
RECORD(TeamViewModelTable, configs)
RECORD(SpeechModelAnimationConfig, animationStateName, distance, height, width, rotation, pitch)
RECORD(SpeechModelConfig, raceType, animConfigs)
RECORD(SpeechModelTableBase, defaultConfig, configDatas)
RECORD(ActorSideKickConfig, raceType, costumeType, offset, rot, createTypes)
RECORD(ActorSideKickConfigTable, configs)
RECORD(RaidModelConfig, raceType, distance, width, height, rotation)
RECORD(RaidModelTable, defaultConfig, configs)
RECORD(MissionModelConfig, missionType, modelViewerRaceType)
RECORD(MissionModelTable, configs)
RECORD(GuildOrnamentConfig, type, modelName, size, scale)
RECORD(GuildOrnamentConfigTable, configs)
RECORD(GuildSquarePlaceConfig, id, size, uiPos)
RECORD(GuildSquareConfig, guildSquareType, placeConfigs, previewTextureCnt)
RECORD(GuildSquareConfigTable, configs)
RECORD(GuildSquareNoticeConfig, square, prefabName, location, rotation, colliderOffset, colliderRadius, obstacleRadius, overrideScale,
       speechHeight)
RECORD(GuildSquareNoticeConfigTable, configs)
RECORD(CutsceneCollectionData, stateType, unlockType, cutscenePath, levelPath, cutsceneName, levelName, pointUid, questName, chapter, order,
       desc1, desc2, title, bannerTexturePath)
RECORD(CutsceneCollectionDataTable, datas)
RECORD(CutsceneSpeechDelayConfig, lang, minChars, minDelay, maxChars, maxDelay, charsPerSec, voiceDelay)
RECORD(CutsceneSpeechDelayTable, configs)
RECORD(DialogueConfig, type, keys)
RECORD(HeroDialogueConfig, race, configs)
RECORD(NpcDialogueConfig, configs)
RECORD(InnDialogueTable, heroDatas, npcData)

// ---- models ----

const TeamViewModelInfo* TeamViewModelTable::GetModelInfo(int32_t roleType, int32_t idx) const {
    // Several rows may carry the same role: when one lacks the location, the search goes on to the
    // next.
    for (const TeamViewModelConfig& config : configs)
        if (config.roleType == roleType)
            if (const TeamViewModelInfo* info = FindRow(config.actorInfos, &TeamViewModelInfo::locationIdx, idx)) return info;
    return nullptr;
}
const TeamViewModelConfig* TeamViewModelTable::GetConfig(int32_t roleType) const {
    return FindRow(configs, &TeamViewModelConfig::roleType, roleType);
}

const SpeechModelAnimationConfig* SpeechModelConfig::FindAnimationConfig(std::string_view animationStateName) const {
    return FindRow(animConfigs, &SpeechModelAnimationConfig::animationStateName, animationStateName);
}
const SpeechModelAnimationConfig& SpeechModelTableBase::GetAnimationConfig(int32_t raceType, std::string_view animationStateName) const {
    // All three states are tried within one row before the next row of the race is looked at. If
    // the row has "talk" and "nstay1", asking for "walk" finds "nstay1", even when a later row of
    // the same race has "walk".
    for (const SpeechModelConfig& config : configDatas)
        if (config.raceType == raceType)
            for (const std::string_view state : {animationStateName, std::string_view("nstay1"), std::string_view("stay1")})
                if (const SpeechModelAnimationConfig* found = config.FindAnimationConfig(state)) return *found;
    return defaultConfig;
}

// The first fitting row wins, so a row for one costume has to stand before the AnyCostume row of
// the same race and create type. With costumes 1000 and then 5 listed, asking for 5 gives the 1000
// row.
const ActorSideKickConfig* ActorSideKickConfigTable::GetConfig(int32_t raceType, int32_t costumeType, int32_t createType) {
    for (const ActorSideKickConfig& row : Instance().configs)
        if (row.raceType == raceType && row.createTypes.Contains(createType) &&
            (row.costumeType == ActorSideKickConfig::AnyCostume || row.costumeType == costumeType))
            return &row;
    return nullptr;
}

const RaidModelConfig& RaidModelTable::GetConfig(int32_t raceType) const {
    const RaidModelConfig* row = FindRow(configs, &RaidModelConfig::raceType, raceType);
    return row ? *row : defaultConfig;
}
const MissionModelConfig* MissionModelTable::GetConfig(int32_t missionType) const {
    return FindRow(configs, &MissionModelConfig::missionType, missionType);
}

const GuildOrnamentConfig* GuildOrnamentConfigTable::GetGuildOrnamentConfig(int32_t type) {
    return FindRow(Instance().configs, &GuildOrnamentConfig::type, type);
}
const GuildSquareConfig* GuildSquareConfigTable::GetGuildSquareConfig(int32_t type) {
    return FindRow(Instance().configs, &GuildSquareConfig::guildSquareType, type);
}
const GuildSquareNoticeConfig* GuildSquareNoticeConfigTable::GetGuildSquareNoticeConfig(int32_t square) {
    return FindRow(Instance().configs, &GuildSquareNoticeConfig::square, square);
}

// ---- cutscenes ----

const CutsceneCollectionData* CutsceneCollectionDataTable::GetCutsceneData(int32_t chapter, int32_t order) const {
    // Chapter and order form the key together. stateType is not looked at, so a Dev row is found
    // here too.
    for (const CutsceneCollectionData& row : datas)
        if (row.chapter == chapter && row.order == order) return &row;
    return nullptr;
}
Ptr<TextureAsset> CutsceneCollectionDataTable::GetCutsceneBannerTexture(int32_t chapter, int32_t order) {
    const CutsceneCollectionData* row = GetCutsceneData(chapter, order);
    return row ? banners.Get(row->bannerTexturePath) : nullptr;
}
List<Tuple2> CutsceneCollectionDataTable::GetAllStableCutsceneOrders() const {
    std::vector<std::pair<int32_t, int32_t>> orders;
    for (const CutsceneCollectionData& row : datas)
        if (row.stateType == CutsceneStateType::Stable) orders.push_back({row.chapter, row.order});
    // std::unique drops only equal neighbours, so the sorting has to come first. Rows (2,1),
    // (1,3), (1,3), (1,1) end up as (1,1), (1,3), (2,1).
    std::sort(orders.begin(), orders.end());
    orders.erase(std::unique(orders.begin(), orders.end()), orders.end());
    List<Tuple2> pairs = Empty;
    for (const auto& [chapter, order] : orders) pairs.push_back({chapter, order});
    return pairs;
}
int32_t CutsceneCollectionDataTable::GetCutsceneUnlockPointUid(int32_t chapter, int32_t order) const {
    const CutsceneCollectionData* row = GetCutsceneData(chapter, order);
    // -1 stands for a missing row as well as for another kind of unlocking.
    return row && row->unlockType == CutsceneUnlockType::PointClear ? row->pointUid : -1;
}
String CutsceneCollectionDataTable::GetCutsceneUnlockQuestName(int32_t chapter, int32_t order) const {
    const CutsceneCollectionData* row = GetCutsceneData(chapter, order);
    return row && row->unlockType == CutsceneUnlockType::QuestClear ? row->questName : String(Empty);
}

// Between minChars and maxChars the delay is in proportion to the length, and an ellipsis weighs
// three characters. With minChars 10, maxChars 50, minDelay 1 and maxDelay 3, a text of 20
// characters with one ellipsis gets 3 * (20 + 2) / 50 = 1.32 seconds.
float CutsceneSpeechDelayConfig::CalcWaitDelay(const String& msg) const {
    String text = msg;
    // Line breaks do not count as length. The pairs must go first: taking out '\n' alone would
    // leave each '\r' behind to be counted.
    for (size_t at; (at = text.find("\r\n")) != std::string::npos;) text.erase(at, 2);
    std::erase(text, '\n');
    const int32_t length = int32_t(text.Length16());
    if (length <= minChars) return minDelay;
    if (length >= maxChars) return maxDelay;
    // From here on length is below maxChars, so maxChars is at least 1 and the division cannot be
    // by zero.
    int32_t pauses = 0;
    for (size_t at = 0; (at = text.find("\u2026", at)) != std::string::npos; ++at) ++pauses;
    // Just above minChars the proportion can fall below minDelay, and many ellipses can lift it
    // above maxDelay.
    return Clamp(maxDelay * float(length + 2 * pauses) / float(maxChars), minDelay, maxDelay);
}
const CutsceneSpeechDelayConfig* CutsceneSpeechDelayTable::FindConfig(int32_t lang) const {
    return FindRow(configs, &CutsceneSpeechDelayConfig::lang, lang);
}

// ---- the inn ----

namespace {

String AnyKey(const List<DialogueConfig>& configs, int32_t type) {
    const DialogueConfig* row = FindRow(configs, &DialogueConfig::type, type);
    // Range includes its upper bound, hence size - 1; the check for empty keys has to come first,
    // as there would be no index to draw.
    return row && !row->keys.empty() ? row->keys[size_t(MersenneTwister::Range(0, int32_t(row->keys.size()) - 1))] : String(Empty);
}

}  // namespace

String InnDialogueTable::GetHeroKey(int32_t race, HeroDialogueType type) const {
    // An empty key does not end the search: a later row of the same race may still have one.
    for (const HeroDialogueConfig& row : heroDatas)
        if (row.race == race)
            if (String key = AnyKey(row.configs, int32_t(type)); !key.empty()) return key;
    return Empty;
}
String InnDialogueTable::GetNpcKey(NpcDialogueType type) const { return AnyKey(npcData.configs, int32_t(type)); }

}  // namespace game
