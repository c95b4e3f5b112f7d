/*
 * Finds a row by number, country code or place, takes a path from it and has the table's own cache
 * turn that path into a texture. A path loads once and is then shared until the cache is emptied.
 * Plain lookups and flags fall back on the default path; variants and loading screens do not, so
 * their callers must expect null.
 */
#include "data/tables/TextureTables.h"

#include <charconv>

#include "core/MersenneTwister.h"
#include "data/Rows.h"
#include "engine/object/Asset.h"
#include "engine/record/Record.h"
#include "engine/ui/UISprite.h"

namespace game {

RECORD(TextureConfig, type, texturePath)
RECORD(TextureTableBase, defaultTexturePath, datas)
RECORD(CountryFlagTextureConfig, code, texturePath)
RECORD(CountryFlagTable, defaultTexturePath, datas)
RECORD(LoadingScreenBgConfig, type, texturePaths)
RECORD(LoadingScreenBgTable, configs)

Ptr<TextureAsset> TextureCache::Get(const String& path) {
    if (path.empty()) return nullptr;
    if (const Ptr<TextureAsset>* known = textures.Find(path)) return *known;
    Ptr<TextureAsset> texture = LoadAsset<TextureAsset>(path);
    // A failed load is not stored, since a null entry would count as loaded and block later tries.
    if (texture) textures.Add(path, texture);
    return texture;
}

String TextureTableBase::GetTexturePath(int32_t type) const {
    const TextureConfig* row = FindRow(datas, &TextureConfig::type, type);
    return row ? row->texturePath : String();
}
Ptr<TextureAsset> TextureTableBase::GetTexture(int32_t type) {
    const String path = GetTexturePath(type);
    return cache.Get(path.empty() ? defaultTexturePath : path);
}
Ptr<TextureAsset> TextureTableBase::GetVariant(int32_t type, int32_t variant, bool orPlain) {
    const String path = GetTexturePath(type);
    const size_t end = path.rfind(".png");
    // Without a row the path is empty, so this is skipped and the last line yields null.
    if (variant != 0 && end != std::string::npos) {
        Ptr<TextureAsset> texture = cache.Get(path.substr(0, end) + "_" + std::to_string(variant) + ".png");
        if (texture || !orPlain) return texture;
    }
    return cache.Get(path);
}

Ptr<TextureAsset> SkillIconTable::GetTexture(int32_t skillType, int32_t gradationReadyIdx, int32_t maxGradation) {
    // The picture follows the step after the ready one, wrapping round: of 3 steps, ready 0 gives
    // variant 2, ready 1 gives 3, ready 2 gives the plain icon, as does -1. Variant 1 is never
    // asked for.
    const int32_t next = gradationReadyIdx >= 0 && maxGradation > 0 ? (gradationReadyIdx + 1) % maxGradation : 0;
    return GetVariant(skillType, next >= 1 ? next + 1 : 0, false);
}

String CountryFlagTable::GetTexturePath(std::string_view code) const {
    const CountryFlagTextureConfig* row = FindRow(datas, &CountryFlagTextureConfig::code, code);
    return row ? row->texturePath : String();
}
Ptr<TextureAsset> CountryFlagTable::GetTexture(std::string_view code) {
    const String path = GetTexturePath(code);
    return cache.Get(path.empty() ? defaultTexturePath : path);
}

Ptr<TextureAsset> LoadingScreenBgTable::GetTexture(Place place) {
    const LoadingScreenBgConfig* row = FindRow(configs, &LoadingScreenBgConfig::type, int32_t(place));
    if (!row || row->texturePaths.empty()) return nullptr;
    const String& name = row->texturePaths[size_t(MersenneTwister::Range(0, int32_t(row->texturePaths.size()) - 1))];
    if (name.empty()) return nullptr;
    // A hero's name becomes a still's path with ".jpg" added; other names are appended unchanged.
    return cache.Get(HeroOn(name) ? PathOfStill(name) : "Ui/Texture/Loading/" + name);
}

int32_t LoadingScreenBgTable::HeroOn(const String& name) {
    constexpr std::string_view OfHero = "Tex_LoadingBG_Hero_";
    const std::string_view text = name;
    int32_t race = 0;
    const char* end = text.data() + text.size();
    // The number must reach the end of the name: "Tex_LoadingBG_Hero_3b" stops at "b" and gives 0.
    // With no digits, or too many for an int32_t, race keeps its 0.
    const bool isHero = text.starts_with(OfHero) && std::from_chars(text.data() + OfHero.size(), end, race).ptr == end;
    return isHero ? race : 0;
}

}  // namespace game
