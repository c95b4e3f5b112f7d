/*
 * Declares the rows and tables behind model framing, guild squares, cutscenes and inn dialogue. A
 * table pairs an AssetName with plain rows, and its lookup methods search those rows by the fields
 * that serve as keys. The static lookups go through the table's Instance(), while the others are
 * called on a table in hand. Numbers start at zero, so a field that was not filled in reads as
 * zero.
 */
#pragma once

#include "data/tables/TextureTables.h"
#include "engine/base/Math.h"

namespace game {

// A declaration is enough for a List of it as a return type; whoever calls
// GetAllStableCutsceneOrders needs the full type.
struct Tuple2;

// Models on screens, speech, cutscenes, places: rows that one screen each asks for.

struct TeamViewModelInfo {
    int32_t raceType = 0;
    // What GetModelInfo compares its idx with; the position in actorInfos does not matter.
    int32_t locationIdx = 0;
    static const RecordType Type;
};
struct TeamViewModelConfig {
    int32_t roleType = 0;
    List<TeamViewModelInfo> actorInfos;
    static const RecordType Type;
};
struct TeamViewModelTable : AssetTable<TeamViewModelTable> {
    static constexpr const char* AssetName = "TeamViewModelTable";
    List<TeamViewModelConfig> configs;
    const TeamViewModelInfo* GetModelInfo(int32_t roleType, int32_t idx) const;
    const TeamViewModelConfig* GetConfig(int32_t roleType) const;
    static const RecordType Type;
};

/// How somebody who speaks is framed in an animation state.
struct SpeechModelAnimationConfig {
    String animationStateName;
    float distance = 0, height = 0, width = 0, rotation = 0, pitch = 0;
    static const RecordType Type;
};
struct SpeechModelConfig {
    int32_t raceType = 0;
    List<SpeechModelAnimationConfig> animConfigs;
    const SpeechModelAnimationConfig* FindAnimationConfig(std::string_view animationStateName) const;
    static const RecordType Type;
};
// Rows and lookup shared by the two speech tables below, which differ in the asset they name. Type
// lives here as well, so a change to the record reaches both.
struct SpeechModelTableBase {
    // Handed out when the race has no row, or when its rows hold neither the state asked for nor a
    // standing one.
    SpeechModelAnimationConfig defaultConfig;
    List<SpeechModelConfig> configDatas;
    /// Who has no row for the state is framed as when standing.
    const SpeechModelAnimationConfig& GetAnimationConfig(int32_t raceType, std::string_view animationStateName) const;
    const SpeechModelAnimationConfig& GetDefaultAnimationConfig() const { return defaultConfig; }
    static const RecordType Type;
};
struct SpeechModelTable : SpeechModelTableBase, AssetTable<SpeechModelTable> {
    static constexpr const char* AssetName = "SpeechModelTable";
};
struct SpeechModelMiniTable : SpeechModelTableBase, AssetTable<SpeechModelMiniTable> {
    static constexpr const char* AssetName = "SpeechModelMiniTable";
};

struct ActorSideKickConfig {
    // A value for rows, not for callers: a row with costumeType 1000 fits every costume of its
    // race.
    static constexpr int32_t AnyCostume = 1000;
    int32_t raceType = 0;
    int32_t costumeType = 0;
    Vec3 offset;  // from the hero
    float rot = 0;
    // The row fits only the create types listed here; with an empty list it is never found.
    List<int32_t> createTypes;
    static const RecordType Type;
};
struct ActorSideKickConfigTable : AssetTable<ActorSideKickConfigTable> {
    static constexpr const char* AssetName = "ActorSideKickConfigTable";
    List<ActorSideKickConfig> configs;
    // Null when no row fits; the order of configs decides between several that do.
    static const ActorSideKickConfig* GetConfig(int32_t raceType, int32_t costumeType, int32_t createType);
    static const RecordType Type;
};

struct RaidModelConfig {
    int32_t raceType = 0;
    float distance = 0, width = 0, height = 0, rotation = 0;
    static const RecordType Type;
};
struct RaidModelTable : AssetTable<RaidModelTable> {
    static constexpr const char* AssetName = "RaidModelTable";
    // Returned for races absent from configs, so GetConfig always has a row to refer to.
    RaidModelConfig defaultConfig;
    List<RaidModelConfig> configs;
    const RaidModelConfig& GetConfig(int32_t raceType) const;
    static const RecordType Type;
};

struct MissionModelConfig {
    int32_t missionType = 0;
    int32_t modelViewerRaceType = 0;
    static const RecordType Type;
};
struct MissionModelTable : AssetTable<MissionModelTable> {
    static constexpr const char* AssetName = "MissionModelTable";
    List<MissionModelConfig> configs;
    const MissionModelConfig* GetConfig(int32_t missionType) const;
    static const RecordType Type;
};

// ---- guild squares ----

struct GuildOrnamentConfig {
    int32_t type = 0;
    String modelName;
    int32_t size = 0;
    float scale = 0;
    static const RecordType Type;
};
struct GuildOrnamentConfigTable : AssetTable<GuildOrnamentConfigTable> {
    static constexpr const char* AssetName = "GuildOrnamentConfigTable";
    List<GuildOrnamentConfig> configs;
    static const GuildOrnamentConfig* GetGuildOrnamentConfig(int32_t guildOrnamentType);
    static const RecordType Type;
};

struct GuildSquarePlaceConfig {
    int32_t id = 0;
    int32_t size = 0;
    Vec2 uiPos;
    static const RecordType Type;
};
struct GuildSquareConfig {
    int32_t guildSquareType = 0;
    List<GuildSquarePlaceConfig> placeConfigs;
    int32_t previewTextureCnt = 0;
    static const RecordType Type;
};
struct GuildSquareConfigTable : AssetTable<GuildSquareConfigTable> {
    static constexpr const char* AssetName = "GuildSquareConfigTable";
    List<GuildSquareConfig> configs;
    static const GuildSquareConfig* GetGuildSquareConfig(int32_t guildSquareType);
    static const RecordType Type;
};

/// Who stands in a square and reads the guild's notice.
struct GuildSquareNoticeConfig {
    int32_t square = 0;
    String prefabName;
    Vec3 location, rotation, colliderOffset;
    float colliderRadius = 0, obstacleRadius = 0;
    float overrideScale = 0;  // 0: the model's own
    float speechHeight = 0;
    static const RecordType Type;
};
struct GuildSquareNoticeConfigTable : AssetTable<GuildSquareNoticeConfigTable> {
    static constexpr const char* AssetName = "GuildSquareNoticeConfigTable";
    List<GuildSquareNoticeConfig> configs;
    static const GuildSquareNoticeConfig* GetGuildSquareNoticeConfig(int32_t square);
    static const RecordType Type;
};

// ---- cutscenes ----

enum class CutsceneStateType : int32_t { None, Dev, Stable };  // players see stable ones alone
const EnumType* EnumNames(const CutsceneStateType*);
// Decides which of pointUid and questName is handed out; with Always it is neither.
enum class CutsceneUnlockType : int32_t { Always, PointClear, QuestClear };
const EnumType* EnumNames(const CutsceneUnlockType*);

struct CutsceneCollectionData {
    // None keeps a row out of GetAllStableCutsceneOrders just as Dev does.
    CutsceneStateType stateType = CutsceneStateType::None;
    CutsceneUnlockType unlockType = CutsceneUnlockType::Always;
    String cutscenePath, levelPath, cutsceneName, levelName;
    // Counts only under PointClear; otherwise GetCutsceneUnlockPointUid answers -1, whatever
    // stands here.
    int32_t pointUid = 0;
    // Counts only under QuestClear; otherwise GetCutsceneUnlockQuestName answers with an empty
    // text.
    String questName;
    // Together with order the key of a row; when two rows share both, GetCutsceneData gives the
    // first.
    int32_t chapter = 0;
    int32_t order = 0;
    String desc1, desc2, title, bannerTexturePath;
    static const RecordType Type;
};
struct CutsceneCollectionDataTable : AssetTable<CutsceneCollectionDataTable> {
    static constexpr const char* AssetName = "CutsceneCollectionDataTable";
    List<CutsceneCollectionData> datas;
    const CutsceneCollectionData* GetCutsceneData(int32_t chapter, int32_t order) const;
    /// Null without a row or a picture.
    Ptr<TextureAsset> GetCutsceneBannerTexture(int32_t chapter, int32_t order);
    void UnloadCutsceneBannerTexture() { banners.UnloadAll(); }
    /// (chapter, order) of each that players see, sorted.
    List<Tuple2> GetAllStableCutsceneOrders() const;
    int32_t GetCutsceneUnlockPointUid(int32_t chapter, int32_t order) const;  // -1: not by a point
    String GetCutsceneUnlockQuestName(int32_t chapter, int32_t order) const;  // empty: not by a quest
    static const RecordType Type;

private:
    // Used by GetCutsceneBannerTexture, which is not const for that reason. It is no part of the
    // table's record.
    TextureCache banners;
};

struct CutsceneSpeechDelayConfig {
    int32_t lang = 0;
    // At this length or below the delay is minDelay, however many ellipses the text holds.
    int32_t minChars = 0;
    float minDelay = 0;  // seconds, for texts up to minChars
    // From this length on the delay is maxDelay. It is also the divisor for the lengths in
    // between: with 50, a text of 25 plain characters waits half of maxDelay, but not less than
    // minDelay.
    int32_t maxChars = 0;
    float maxDelay = 0;
    int32_t charsPerSec = 0;  // typing speed
    // CalcWaitDelay reckons with neither this nor charsPerSec, so its result holds no typing time.
    float voiceDelay = 0;
    /// How long a page stays once it is written.
    float CalcWaitDelay(const String& msg) const;
    static const RecordType Type;
};
struct CutsceneSpeechDelayTable : AssetTable<CutsceneSpeechDelayTable> {
    static constexpr const char* AssetName = "CutsceneSpeechDelayTable";
    List<CutsceneSpeechDelayConfig> configs;
    const CutsceneSpeechDelayConfig* FindConfig(int32_t lang) const;
    static const RecordType Type;
};

// ---- the inn ----

struct DialogueConfig {
    int32_t type = 0;
    // One is drawn at random for each request; a row without keys counts like a missing row.
    List<String> keys;
    static const RecordType Type;
};
struct HeroDialogueConfig {
    int32_t race = 0;
    List<DialogueConfig> configs;
    static const RecordType Type;
};
struct NpcDialogueConfig {
    List<DialogueConfig> configs;
    static const RecordType Type;
};
/// Keys of what is said there; empty when nobody has anything to say.
struct InnDialogueTable : AssetTable<InnDialogueTable> {
    static constexpr const char* AssetName = "InnDialogueTable";
    // Both enums are cast to int32_t and compared with DialogueConfig::type, so their numbers are
    // part of the data: Cook is 5, and a member put in before it would move it to 6.
    enum class HeroDialogueType : int32_t { Normal };
    enum class NpcDialogueType : int32_t { Normal, Interaction, Meeting, SpecialQuest, Alchemy, Cook, Meal, StoryQuest };
    List<HeroDialogueConfig> heroDatas;
    // One record for all of them: these lines are told apart by type alone.
    NpcDialogueConfig npcData;
    String GetHeroKey(int32_t race, HeroDialogueType type) const;
    String GetNpcKey(NpcDialogueType type) const;
    static const RecordType Type;
};

}  // namespace game
