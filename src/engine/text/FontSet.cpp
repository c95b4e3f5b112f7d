#include "engine/text/FontSet.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb-ft.h>
#include <hb.h>

#include "engine/base/Log.h"
#include "engine/record/Record.h"

namespace engine {

RECORD_ENUM(FontStyle, Text, Bold, Display)

namespace {

constexpr int DesignSize = 1000;  // glyphs are measured at this size, so that widths grow evenly

}  // namespace

struct FontSet::Face {
    FT_Face face = nullptr;
    hb_font_t* font = nullptr;
    std::vector<uint8_t> bytes;  // of a face from memory
    float scale = 1;
    float drawnAt = 0;
    ~Face() {
        hb_font_destroy(font);
        FT_Done_Face(face);
    }
};

FontSet& FontSet::Instance() {
    static FontSet set;
    return set;
}

FontSet::FontSet() {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("fonts can't be read on this machine");
    library = made;
    buffer = hb_buffer_create();
    SetLanguage(language);
}

FontSet::~FontSet() {
    hb_buffer_destroy(static_cast<hb_buffer_t*>(buffer));
    faces.clear();
    FT_Done_FreeType(static_cast<FT_Library>(library));
}

int FontSet::Load(const char* family, int weight, float scale, const char* lang) {
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
    FcPatternAddInteger(wanted, FC_WEIGHT, weight);
    FcPatternAddInteger(wanted, FC_SLANT, FC_SLANT_ROMAN);
    if (lang) FcPatternAddString(wanted, FC_LANG, reinterpret_cast<const FcChar8*>(lang));
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcPatternDestroy(wanted);
    FcChar8 *file = nullptr, *name = nullptr;
    int index = 0;
    if (!found || FcPatternGetString(found, FC_FILE, 0, &file) != FcResultMatch)
        throw std::runtime_error("there is no font on this machine");
    FcPatternGetInteger(found, FC_INDEX, 0, &index);
    FcPatternGetString(found, FC_FAMILY, 0, &name);
    if (name && std::strncmp(reinterpret_cast<const char*>(name), family, std::strlen(family)) != 0)
        LogWarning(std::string("font \"") + family + "\" is missing; \"" + reinterpret_cast<const char*>(name) + "\" stands in");

    auto face = std::make_unique<Face>();
    const bool opened =
        FT_New_Face(static_cast<FT_Library>(library), reinterpret_cast<const char*>(file), index & 0xFFFF, &face->face) == 0;
    FcPatternDestroy(found);
    if (!opened) throw std::runtime_error(std::string("font can't be read: ") + family);
    FT_Set_Pixel_Sizes(face->face, 0, DesignSize);
    face->font = hb_ft_font_create_referenced(face->face);
    hb_ft_font_set_load_flags(face->font, FT_LOAD_NO_HINTING);
    face->scale = scale;
    faces.push_back(std::move(face));
    return int(faces.size()) - 1;
}

void FontSet::SetLanguage(const String& code) {
    if (!faces.empty() && code == language) return;
    language = code;
    const char* region = code.starts_with("ja")                            ? "JP"
                         : code == "zh-cn" || code == "zh" || code == "cn" ? "SC"
                         : code.starts_with("zh") || code == "tw"          ? "TC"
                                                                           : "KR";
    // Faces stay where they are: laid-out texts hold their numbers.
    static constexpr float Cjk = 0.95f;
    const std::string sans = std::string("Noto Sans CJK ") + region, serif = std::string("Noto Serif CJK ") + region;
    if (faces.empty()) {
        order[0] = {Load("PT Sans", FC_WEIGHT_REGULAR, 1)};
        order[1] = {Load("PT Sans", FC_WEIGHT_BOLD, 1)};
        order[2] = {Load("Vollkorn", FC_WEIGHT_EXTRABOLD, 1)};
    }
    for (auto& list : order) list.resize(1);
    order[0].push_back(Load(sans.c_str(), FC_WEIGHT_REGULAR, Cjk));
    order[1].push_back(Load(sans.c_str(), FC_WEIGHT_BOLD, Cjk));
    order[2].push_back(Load(serif.c_str(), FC_WEIGHT_BOLD, Cjk));
}

void FontSet::Add(FontStyle style, std::vector<uint8_t> bytes, float scale) {
    auto face = std::make_unique<Face>();
    face->bytes = std::move(bytes);
    if (FT_New_Memory_Face(static_cast<FT_Library>(library), face->bytes.data(), FT_Long(face->bytes.size()), 0, &face->face))
        throw std::runtime_error("a font that came with the content can't be read");
    FT_Set_Pixel_Sizes(face->face, 0, DesignSize);
    face->font = hb_ft_font_create_referenced(face->face);
    face->scale = scale;
    faces.push_back(std::move(face));
    auto& list = order[size_t(style)];
    list.insert(list.begin(), int(faces.size()) - 1);
}

int FontSet::FaceFor(FontStyle style, uint32_t character) {
    const auto& list = order[size_t(style)];
    for (const int face : list)
        if (FT_Get_Char_Index(faces[size_t(face)]->face, character)) return face;
    return list.front();
}

float FontSet::ScaleOf(int face) const { return faces[size_t(face)]->scale; }
float FontSet::Ascent(int face) const {
    const FT_Face f = faces[size_t(face)]->face;
    return float(f->ascender) / float(f->units_per_EM) * faces[size_t(face)]->scale;
}
float FontSet::Descent(int face) const {
    const FT_Face f = faces[size_t(face)]->face;
    return -float(f->descender) / float(f->units_per_EM) * faces[size_t(face)]->scale;
}

void FontSet::Shape(int index, const uint32_t* characters, size_t count, std::vector<Glyph>& out) {
    Face& face = *faces[size_t(index)];
    if (face.drawnAt != 0) {
        FT_Set_Pixel_Sizes(face.face, 0, DesignSize);
        hb_ft_font_changed(face.font);
        face.drawnAt = 0;
    }
    auto* b = static_cast<hb_buffer_t*>(buffer);
    hb_buffer_clear_contents(b);
    hb_buffer_add_utf32(b, characters, int(count), 0, int(count));
    hb_buffer_guess_segment_properties(b);
    hb_buffer_set_direction(b, HB_DIRECTION_LTR);
    // The display face's own digits hang below the line.
    static const hb_feature_t features[] = {{HB_TAG('l', 'n', 'u', 'm'), 1, 0, UINT32_MAX}};
    hb_shape(face.font, b, features, 1);
    unsigned length = 0;
    const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(b, &length);
    const hb_glyph_position_t* at = hb_buffer_get_glyph_positions(b, &length);
    const float unit = face.scale / (64.0f * DesignSize);
    for (unsigned i = 0; i < length; ++i)
        out.push_back({info[i].codepoint, info[i].cluster, float(at[i].x_advance) * unit, float(at[i].x_offset) * unit,
                       float(at[i].y_offset) * unit});
}

FontSet::Bitmap FontSet::Draw(int index, uint32_t glyph, float pixels, int quarter, float outline) {
    Face& face = *faces[size_t(index)];
    if (face.drawnAt != pixels) {
        FT_Set_Char_Size(face.face, 0, FT_F26Dot6(std::lround(pixels * face.scale * 64)), 72, 72);
        face.drawnAt = pixels;
    }
    Bitmap picture;
    if (FT_Load_Glyph(face.face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return picture;
    FT_Glyph shape;
    if (FT_Get_Glyph(face.face->glyph, &shape)) return picture;
    if (outline > 0) {
        FT_Stroker stroker;
        FT_Stroker_New(static_cast<FT_Library>(library), &stroker);
        FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&shape, stroker, 0, 1);
        FT_Stroker_Done(stroker);
    }
    FT_Vector move{quarter * 16, 0};
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &move, 1) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
        picture.width = int(drawn->bitmap.width);
        picture.height = int(drawn->bitmap.rows);
        picture.left = drawn->left;
        picture.top = drawn->top;
        picture.alpha.resize(size_t(picture.width) * size_t(picture.height));
        for (int y = 0; y < picture.height; ++y)
            std::copy_n(drawn->bitmap.buffer + y * drawn->bitmap.pitch, picture.width,
                        picture.alpha.data() + size_t(y) * size_t(picture.width));
    }
    FT_Done_Glyph(shape);
    return picture;
}

}  // namespace engine
