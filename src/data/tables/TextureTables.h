#pragma once

#include "data/tables/AssetTable.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"

namespace engine {
struct TextureAsset;
}

namespace game {

/// Pictures that a table has handed out, kept by their paths until it is told to let go.
class TextureCache {
public:
    /// Null when it can't be loaded; it is tried again next time.
    Ptr<TextureAsset> Get(const String& path);
    bool IsLoaded(const String& path) const { return textures.Contains(path); }
    void UnloadAll() { textures.clear(); }

private:
    Dict<String, Ptr<TextureAsset>> textures;
};

struct TextureConfig {
    int32_t type = 0;
    String texturePath;
    static const RecordType Type;
};

/// Pictures by number. The first row of a number counts.
struct TextureTableBase {
    String defaultTexturePath;
    List<TextureConfig> datas;

    /// The row's own path; null without a row.
    String GetTexturePath(int32_t type) const;
    /// The row's picture, or the default one.
    Ptr<TextureAsset> GetTexture(int32_t type);
    Ptr<TextureAsset> GetTextureWithPath(const String& path) { return cache.Get(path); }
    bool IsLoaded(int32_t type) const { return cache.IsLoaded(GetTexturePath(type)); }
    void UnloadAll() { cache.UnloadAll(); }
    static const RecordType Type;

protected:
    /// "hero_7.png" is "hero_7_2.png" for variant 2. The plain picture where there is none, if asked for.
    Ptr<TextureAsset> GetVariant(int32_t type, int32_t variant, bool orPlain);
    TextureCache cache;
};

/// Heroes' faces, in their costumes.
struct PortraitTable : TextureTableBase, AssetTable<PortraitTable> {
    static constexpr const char* AssetName = "PortraitTable";
    using TextureTableBase::GetTexture;
    Ptr<TextureAsset> GetTexture(int32_t raceType, int32_t costumeType) { return GetVariant(raceType, costumeType, true); }
    Ptr<TextureAsset> GetEnemyCommonTexture() { return cache.Get("Texture/Ui/Portrait/Portrait_Enemy_Common.png"); }
    Ptr<TextureAsset> GetTreasureCommonTexture() { return cache.Get("Texture/Ui/Portrait/Portrait_Treasure_Common.png"); }
};
struct ChessPortraitTable : TextureTableBase, AssetTable<ChessPortraitTable> {
    static constexpr const char* AssetName = "ChessPortraitTable";
    Ptr<TextureAsset> GetTexture(int32_t raceType, int32_t costumeType) { return GetVariant(raceType, costumeType, true); }
};
/// Heroes from head to foot, in their costumes.
struct IllustTable : TextureTableBase, AssetTable<IllustTable> {
    static constexpr const char* AssetName = "IllustTable";
    using TextureTableBase::GetTexture;
    Ptr<TextureAsset> GetTexture(int32_t raceType, int32_t costumeType) { return GetVariant(raceType, costumeType, true); }
};
struct SkillIconTable : TextureTableBase, AssetTable<SkillIconTable> {
    static constexpr const char* AssetName = "SkillIconTable";
    /// Of a skill with steps: `gradationReadyIdx` is the step that is ready, -1 none.
    using TextureTableBase::GetTexture;
    Ptr<TextureAsset> GetTexture(int32_t skillType, int32_t gradationReadyIdx, int32_t maxGradation);
    Ptr<TextureAsset> GetRageSkillTexture() { return TextureTableBase::GetTexture(-2); }
    Ptr<TextureAsset> GetFriendshipSkillTexture() { return TextureTableBase::GetTexture(-3); }
};
struct ChessSkillIconTable : TextureTableBase, AssetTable<ChessSkillIconTable> {
    static constexpr const char* AssetName = "ChessSkillIconTable";
};
/// By one element of RaceTag. What is no element has no picture.
struct RaceTagIconTable : TextureTableBase, AssetTable<RaceTagIconTable> {
    static constexpr const char* AssetName = "RaceTagIconTable";
    Ptr<TextureAsset> GetTexture(int32_t raceTag) { return GetVariant(raceTag, 0, true); }
};

/// By a hero and its costume in one number (RaceTypeUtil).
struct CostumeImageTable : TextureTableBase, AssetTable<CostumeImageTable> {
    static constexpr const char* AssetName = "CostumeImageTable";
};
struct GotchaAskPopupTextureTable : TextureTableBase, AssetTable<GotchaAskPopupTextureTable> {
    static constexpr const char* AssetName = "GotchaAskPopupTextureTable";
};
struct MissionTypeTextureTable : TextureTableBase, AssetTable<MissionTypeTextureTable> {
    static constexpr const char* AssetName = "MissionTypeTextureTable";
};
struct DominionTierTextureTable : TextureTableBase, AssetTable<DominionTierTextureTable> {
    static constexpr const char* AssetName = "DominionTierTextureTable";
};
struct FlagPvpGrandPortraitTable : TextureTableBase, AssetTable<FlagPvpGrandPortraitTable> {
    static constexpr const char* AssetName = "FlagPvpGrandPortraitTable";
};
struct GuildSquareLayoutTextureTable : TextureTableBase, AssetTable<GuildSquareLayoutTextureTable> {
    static constexpr const char* AssetName = "GuildSquareLayoutTextureTable";
};
struct GuildSquareThumbnailTextureTable : TextureTableBase, AssetTable<GuildSquareThumbnailTextureTable> {
    static constexpr const char* AssetName = "GuildSquareThumbnailTextureTable";
};
/// By square type x 100 + number of the picture.
struct GuildSquarePreviewTextureTable : TextureTableBase, AssetTable<GuildSquarePreviewTextureTable> {
    static constexpr const char* AssetName = "GuildSquarePreviewTextureTable";
};
/// By pack type; the area tables, for packs of battles, by area.
struct SpecialQuestPackElemTextureTable : TextureTableBase, AssetTable<SpecialQuestPackElemTextureTable> {
    static constexpr const char* AssetName = "SpecialQuestPackElemTextureTable";
};
struct SpecialQuestPackElemAreaTextureTable : TextureTableBase, AssetTable<SpecialQuestPackElemAreaTextureTable> {
    static constexpr const char* AssetName = "SpecialQuestPackElemAreaTextureTable";
};
struct SpecialQuestPackPopupTextureTable : TextureTableBase, AssetTable<SpecialQuestPackPopupTextureTable> {
    static constexpr const char* AssetName = "SpecialQuestPackPopupTextureTable";
};
struct SpecialQuestPackPopupAreaTextureTable : TextureTableBase, AssetTable<SpecialQuestPackPopupAreaTextureTable> {
    static constexpr const char* AssetName = "SpecialQuestPackPopupAreaTextureTable";
};

struct CountryFlagTextureConfig {
    String code;
    String texturePath;
    static const RecordType Type;
};
struct CountryFlagTable : AssetTable<CountryFlagTable> {
    static constexpr const char* AssetName = "CountryFlagTable";
    String defaultTexturePath;
    List<CountryFlagTextureConfig> datas;

    String GetTexturePath(std::string_view code) const;
    Ptr<TextureAsset> GetTexture(std::string_view code);
    bool IsLoaded(std::string_view code) const { return cache.IsLoaded(GetTexturePath(code)); }
    void UnloadAll() { cache.UnloadAll(); }
    static const RecordType Type;

private:
    TextureCache cache;
};

struct LoadingScreenBgConfig {
    int32_t type = 0;
    List<String> texturePaths;
    static const RecordType Type;
};
/// What is seen while a place is loaded: one of its pictures, by chance.
struct LoadingScreenBgTable : AssetTable<LoadingScreenBgTable> {
    static constexpr const char* AssetName = "LoadingScreenBgTable";
    enum class Place : int32_t { None, Camp, Adventure, Plaza, Battle, Void };
    List<LoadingScreenBgConfig> configs;

    Ptr<TextureAsset> GetTexture(Place place);
    void UnloadAll() { cache.UnloadAll(); }
    static const RecordType Type;

    /// Of a still, as the first download shows them, too.
    static String PathOfStill(const String& name) { return "film/stills/" + name + ".jpg"; }
    /// "Tex_LoadingBG_Hero_3" shows hero 3, who is introduced beside it. 0: nobody.
    static int32_t HeroOn(const String& name);

private:
    TextureCache cache;
};

}  // namespace game
