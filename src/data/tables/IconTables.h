#pragma once

#include "data/Cached.h"
#include "data/tables/AssetTable.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"

namespace game {

struct IconConfig {
    int32_t type = 0;
    int32_t subType = 0;
    String spriteName;
    static const RecordType Type;
};

/// Names of sprites by number. The first row of a number counts, and one without a name stands for the default.
struct IconTableBase {
    String defaultSpriteName = Empty;
    List<IconConfig> datas;

    const String& GetSpriteName(int32_t type) const;
    const String& GetSpriteName(int32_t type, int32_t subType) const;
    static const RecordType Type;

private:
    const String& Name(const int32_t* row) const;
    struct Index {
        Dict<int32_t, int32_t> byType;
        Dict<int64_t, int32_t> byBoth;
    };
    const Index& GetIndex() const;
    Cached<Index> index;
};

/// By item type; the second key is the rarity.
struct ItemIconTable : IconTableBase, AssetTable<ItemIconTable> {
    static constexpr const char* AssetName = "ItemIconTable";
};
struct GotchaIconTable : IconTableBase, AssetTable<GotchaIconTable> {
    static constexpr const char* AssetName = "GotchaIconTable";
};
struct CookingRecipeIconTable : IconTableBase, AssetTable<CookingRecipeIconTable> {
    static constexpr const char* AssetName = "CookingRecipeIconTable";
};
struct TowerIconTable : IconTableBase, AssetTable<TowerIconTable> {
    static constexpr const char* AssetName = "TowerIconTable";
};
struct MercenaryIconTable : IconTableBase, AssetTable<MercenaryIconTable> {
    static constexpr const char* AssetName = "MercenaryIconTable";
};
struct GuildMarkIconTable : IconTableBase, AssetTable<GuildMarkIconTable> {
    static constexpr const char* AssetName = "GuildMarkIconTable";
};
struct GuildOrnamentIconTable : IconTableBase, AssetTable<GuildOrnamentIconTable> {
    static constexpr const char* AssetName = "GuildOrnamentIconTable";
};
struct GuildSquareIconTable : IconTableBase, AssetTable<GuildSquareIconTable> {
    static constexpr const char* AssetName = "GuildSquareIconTable";
};

struct MedalIconConfig {
    int32_t category = 0;
    int32_t grade = 0;
    String spriteName;
    static const RecordType Type;
};

struct MedalIconTable : AssetTable<MedalIconTable> {
    static constexpr const char* AssetName = "MedalIconTable";
    List<MedalIconConfig> configs;

    /// Null when there is none.
    String GetSpriteName(int32_t medalType) const;
    /// Of the medal that a hero's rank earns; an unranked hero has the one for everybody.
    String GetSpriteNameByActorRank(int32_t rank) const;
    static const RecordType Type;
};

}  // namespace game
