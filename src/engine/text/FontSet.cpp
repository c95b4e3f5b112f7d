/*
 * Finds and opens fonts, chooses a face for each character, turns characters into placed glyphs
 * and draws glyphs as alpha pictures. SetLanguage and SetDynamicFont decide the order in which
 * FaceFor asks the faces of a style; the face number it returns is what Shape and Draw take. Shape
 * adds up remembered widths and kerning where it can and calls HarfBuzz for whole words where it
 * can't. Measuring and drawing share one FreeType face at different sizes, and drawnAt tells which
 * size is set. Nothing here takes a lock, so callers have to take turns.
 */
#include "engine/text/FontSet.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <unordered_map>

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
// Stands in the pair tables instead of a distance and is compared exactly, so no real kerning may
// reach it.
constexpr float Joined = 1e9f;
constexpr float CjkScale = 0.95f;  // Chinese, Japanese and Korean letters fill their squares and look larger

/// Characters that stand for themselves: nothing but a neighbour's kerning moves them, and no mark is set over or under them.
bool StandsAlone(uint32_t c) {
    // Among what the gaps leave out are combining marks (from 0x300, 0x483, 0x302A and 0x3099),
    // the soft hyphen 0xAD and scripts such as Arabic, whose letters change beside each other.
    // LetterOf marks all these as Shaped, which sends their words to ShapeWhole.
    return (c >= 0x20 && c < 0x7F) || (c >= 0xA0 && c < 0x300 && c != 0xAD) || (c >= 0x370 && c < 0x483) || (c >= 0x48A && c < 0x530) ||
           (c >= 0x1E00 && c < 0x1F00) || (c >= 0x2010 && c < 0x2028) || (c >= 0x2030 && c < 0x205F) || (c >= 0x20A0 && c < 0x20C0) ||
           (c >= 0x2100 && c < 0x2C00) || (c >= 0x2E80 && c < 0x302A) || (c >= 0x3030 && c < 0x3099) || (c >= 0x309B && c < 0xA000) ||
           (c >= 0xAC00 && c < 0xD7A4) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0);
}

}  // namespace

/// An open face, and what is known of its letters: most texts need no more than these numbers.
struct FontSet::Face {
    FT_Face face = nullptr;
    hb_font_t* font = nullptr;
    // FreeType reads from these bytes without copying them, so they have to live as long as the
    // face. The destructor's body closes the face before this member goes.
    Ptr<const DynamicFont> file;  // of a face from memory
    float scale = 1;
    // The pixel size that Draw set last; 0 while the face stands at DesignSize.
    float drawnAt = 0;

    struct Letter {
        uint32_t glyph = 0;
        float advance = 0;
        enum : uint8_t { Unknown, Alone, Shaped } kind = Unknown;
    };
    // 0x1100 pages of 256 cover all of Unicode. A page is made when one of its characters is first
    // asked for, and it never moves, so references to letters stay good.
    std::vector<std::unique_ptr<Letter[]>> letters{0x1100};  // by character, in pages of 256
    // What follows a letter closer or farther, for size 1; Joined where two letters become one or change.
    std::vector<float> plainPairs = std::vector<float>(96 * 96, NAN);
    // For pairs that are not both ASCII; the first character is in the upper 32 bits of the key.
    std::unordered_map<uint64_t, float> pairs;

    hb_buffer_t* buffer = nullptr;  // the set's

    ~Face() {
        hb_font_destroy(font);
        FT_Done_Face(face);
    }
    const Letter& LetterOf(uint32_t c);
    /// How much closer `b` stands to `a` than alone.
    float Between(uint32_t a, uint32_t b);
    void ShapeWhole(const uint32_t* characters, size_t count, uint32_t cluster, std::vector<Glyph>& out, bool spaced);
};

// Has HarfBuzz shape the characters together and appends the glyphs to `out`, measured for size 1.
// `cluster` is the index of the first character in the whole text, so that glyphs of a later word
// still point at the right characters.
void FontSet::Face::ShapeWhole(const uint32_t* characters, size_t count, uint32_t cluster, std::vector<Glyph>& out, bool spaced) {
    if (drawnAt != 0) {
        FT_Set_Pixel_Sizes(face, 0, DesignSize);
        // HarfBuzz keeps the font's scale to itself and has to be told that the size of the face
        // changed.
        hb_ft_font_changed(font);
        drawnAt = 0;
    }
    hb_buffer_t* b = buffer;
    hb_buffer_clear_contents(b);
    hb_buffer_add_utf32(b, characters, int(count), 0, int(count));
    hb_buffer_set_language(b, hb_language_from_string("en", 2));  // not the machine's: texts are as wide everywhere
    // Fills in only what is not set yet, so the language above stays and the script comes from the
    // text. The direction is set afterwards, because a guess could be right to left.
    hb_buffer_guess_segment_properties(b);
    hb_buffer_set_direction(b, HB_DIRECTION_LTR);
    // The display face's own digits hang below the line and differ in width.
    static const hb_feature_t features[] = {{HB_TAG('l', 'n', 'u', 'm'), 1, 0, UINT32_MAX},
                                            {HB_TAG('t', 'n', 'u', 'm'), 1, 0, UINT32_MAX},
                                            {HB_TAG('l', 'i', 'g', 'a'), 0, 0, UINT32_MAX}};
    // The third feature, which turns ligatures off, counts only for spaced text.
    hb_shape(font, b, features, spaced ? 3 : 2);
    unsigned length = 0;
    const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(b, &length);
    const hb_glyph_position_t* at = hb_buffer_get_glyph_positions(b, &length);
    // HarfBuzz answers in 64ths of a pixel at DesignSize: an advance of 32000 is 0.5 at scale 1
    // and 0.475 at scale 0.95.
    const float unit = scale / (64.0f * DesignSize);
    for (unsigned i = 0; i < length; ++i)
        out.push_back({info[i].codepoint, cluster + info[i].cluster, float(at[i].x_advance) * unit, float(at[i].x_offset) * unit,
                       float(at[i].y_offset) * unit});
}

// Shapes the pair once and remembers by how much the first advance differs from that of the letter
// alone. Shape asks only for letters that LetterOf found to be Alone, so both are at least 0x20
// and the table index can't be negative.
float FontSet::Face::Between(uint32_t a, uint32_t b) {
    if (a >= 0x2E80 || b >= 0x2E80) return 0;  // signs that fill a square
    const bool plain = a < 128 && b < 128;
    // NAN means not measured yet. For A (65) and V (86) the place is 33 * 96 + 54 = 3222.
    float* known = plain ? &plainPairs[(a - 32) * 96 + b - 32] : &pairs.try_emplace(uint64_t(a) << 32 | b, NAN).first->second;
    if (!std::isnan(*known)) return *known;
    const uint32_t two[] = {a, b};
    std::vector<Glyph> shaped;
    ShapeWhole(two, 2, 0, shaped, false);
    const Letter &first = LetterOf(a), &second = LetterOf(b);
    // Only if both glyphs stay the same and the second neither moves nor changes its width can one
    // number describe the pair. Comparing floats exactly works, as equal advances come from the
    // same integers times the same unit.
    const bool same = shaped.size() == 2 && shaped[0].id == first.glyph && shaped[1].id == second.glyph && shaped[1].x == 0 &&
                      shaped[1].y == 0 && shaped[1].advance == second.advance;
    return *known = same ? shaped[0].advance - first.advance : Joined;
}

const FontSet::Face::Letter& FontSet::Face::LetterOf(uint32_t c) {
    static const Letter outside{0, 0, Letter::Shaped};
    if (c >= 0x110000) return outside;
    auto& page = letters[c >> 8];
    if (!page) page = std::make_unique<Letter[]>(256);
    Letter& letter = page[c & 255];
    if (letter.kind != Letter::Unknown) return letter;
    // Set before the tests, so that each way out leaves an answer and the character isn't tried
    // again.
    letter.kind = Letter::Shaped;
    if (!StandsAlone(c)) return letter;
    std::vector<Glyph> shaped;
    ShapeWhole(&c, 1, 0, shaped, false);
    // A letter that becomes several glyphs or is moved can't be told by one advance and stays
    // Shaped.
    if (shaped.size() == 1 && shaped[0].x == 0 && shaped[0].y == 0) letter = {shaped[0].id, shaped[0].advance, Letter::Alone};
    return letter;
}

FontSet& FontSet::Instance() {
    static FontSet set;
    return set;
}

FontSet::FontSet() {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("fonts can't be read on this machine");
    library = made;
    buffer = hb_buffer_create();
    // Needs the library and the buffer from above, as it opens faces. The language is the same as
    // before, but without faces SetLanguage goes on all the same.
    SetLanguage(language);
}

FontSet::~FontSet() {
    hb_buffer_destroy(static_cast<hb_buffer_t*>(buffer));
    // Faces have to be closed while the library is still there.
    faces.clear();
    FT_Done_FreeType(static_cast<FT_Library>(library));
}

// Returns the number of a face, opening it only the first time. The scale is not part of the name,
// so a face that is asked for again keeps its first one.
int FontSet::Load(const std::string& family, int weight, float scale) {
    const std::string fullName = family + ":" + std::to_string(weight);
    for (size_t i = 0; i < faces.size(); ++i)
        if (names[i] == fullName) return int(i);
    const auto* asked = reinterpret_cast<const FcChar8*>(family.c_str());
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddString(wanted, FC_FAMILY, asked);
    FcPatternAddInteger(wanted, FC_WEIGHT, weight);
    FcPatternAddInteger(wanted, FC_SLANT, FC_SLANT_ROMAN);
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcPatternDestroy(wanted);
    FcChar8* file = nullptr;
    int index = 0;
    if (!found || FcPatternGetString(found, FC_FILE, 0, &file) != FcResultMatch)
        throw std::runtime_error("there is no font on this machine");
    // The upper 16 bits can name an instance of a variable font; only the lower ones, the face's
    // place in the file, go to FreeType.
    FcPatternGetInteger(found, FC_INDEX, 0, &index);
    // Fontconfig gives the nearest font rather than none, so only the names tell whether it is the
    // one asked for.
    bool isAsked = false;  // a face has its family's name in several languages
    FcChar8* name = nullptr;
    for (int i = 0; !isAsked && FcPatternGetString(found, FC_FAMILY, i, &name) == FcResultMatch; ++i)
        isAsked = FcStrCmpIgnoreCase(name, asked) == 0;
    if (!isAsked && FcPatternGetString(found, FC_FAMILY, 0, &name) == FcResultMatch)
        LogWarning("font \"" + family + "\" is missing; \"" + reinterpret_cast<const char*>(name) + "\" stands in");

    auto face = std::make_shared<Face>();
    const bool opened =
        FT_New_Face(static_cast<FT_Library>(library), reinterpret_cast<const char*>(file), index & 0xFFFF, &face->face) == 0;
    // The file's path and the name belong to this pattern, so it can go only after the face is
    // opened.
    FcPatternDestroy(found);
    if (!opened) throw std::runtime_error("font can't be read: " + family);
    return Open(fullName, std::move(face), scale);
}

int FontSet::Open(const std::string& name, std::shared_ptr<Face> face, float scale) {
    // Comes before the HarfBuzz font, which takes its scale from the size set here, and agrees
    // with a drawnAt of 0.
    FT_Set_Pixel_Sizes(face->face, 0, DesignSize);
    face->font = hb_ft_font_create_referenced(face->face);
    hb_ft_font_set_load_flags(face->font, FT_LOAD_NO_HINTING);
    face->scale = scale;
    face->buffer = static_cast<hb_buffer_t*>(buffer);
    // A known name keeps its number and only the face behind it changes, as when a font with the
    // same path is given again.
    const size_t place = size_t(std::find(names.begin(), names.end(), name) - names.begin());
    if (place == names.size()) {
        names.push_back(name);
        faces.emplace_back();
    }
    faces[place] = std::move(face);
    return int(place);
}

void FontSet::SetLanguage(const String& code) {
    if (!faces.empty() && code == language) return;
    language = code;
    for (const FontStyle style : {FontStyle::Text, FontStyle::Bold, FontStyle::Display})
        SetDynamicFont(style, nullptr);  // for the former one
    // The order matters: "zh-cn" is caught before the general "zh", which leaves "zh-tw" for TC.
    // Every other language, such as "en", gets KR.
    const char* region = code.starts_with("ja")                            ? "JP"
                         : code == "zh-cn" || code == "zh" || code == "cn" ? "SC"
                         : code.starts_with("zh") || code == "tw"          ? "TC"
                                                                           : "KR";
    const std::string sans = std::string("Noto Sans CJK ") + region, serif = std::string("Noto Serif CJK ") + region;
    const int text = Load("PT Sans", FC_WEIGHT_REGULAR, 1), bold = Load("PT Sans", FC_WEIGHT_BOLD, 1);
    const int display = Load("Vollkorn", FC_WEIGHT_EXTRABOLD, 1);
    order[0] = {text, Load(sans, FC_WEIGHT_REGULAR, CjkScale)};
    order[1] = {bold, Load(sans, FC_WEIGHT_BOLD, CjkScale)};
    order[2] = {display, Load(serif, FC_WEIGHT_BOLD, CjkScale)};
    PutInOrder();
}

// Brings each style's list up to date after a change: {0, 1} with a given face 5 becomes {0, 5,
// 1}, and {0, 1} again when it is taken back. Remembered choices are dropped, since they follow
// the old order.
void FontSet::PutInOrder() {
    for (size_t style = 0; style < 3; ++style) {
        auto& list = order[style];
        // The style's own face, what was given for it, and the machine's for everything that is missing still.
        if (list.size() > 2) list.erase(list.begin() + 1);
        if (givenFace[style] >= 0) list.insert(list.begin() + 1, givenFace[style]);
        faceOf[style].clear();
    }
    ++version;
}

void FontSet::SetDynamicFont(FontStyle style, Ptr<const DynamicFont> font) {
    const size_t s = size_t(style);
    if (given[s] == font) return;
    // The number stays valid for texts that still hold it, but now leads to the style's own face.
    if (givenFace[s] >= 0) faces[size_t(givenFace[s])] = faces[size_t(order[s].front())];  // its file is given free
    given[s] = std::move(font);
    givenFace[s] = -1;
    if (given[s]) {
        auto face = std::make_shared<Face>();
        face->file = given[s];
        const std::string& bytes = face->file->bytes;
        if (FT_New_Memory_Face(static_cast<FT_Library>(library), reinterpret_cast<const FT_Byte*>(bytes.data()), FT_Long(bytes.size()), 0,
                               &face->face)) {
            LogError("the font " + given[s]->path + " can't be read");
            // An unreadable font counts as none, so the style goes on with its other faces.
            given[s] = nullptr;
        } else {
            givenFace[s] = Open(given[s]->path, std::move(face), CjkScale);
        }
    }
    PutInOrder();
}

int FontSet::FaceFor(FontStyle style, uint32_t character) {
    auto& pages = faceOf[size_t(style)];
    if (pages.empty()) pages.resize(0x1100);
    // Whatever lies outside Unicode is treated as the replacement character.
    if (character >= 0x110000) character = 0xFFFD;
    auto& page = pages[character >> 8];
    if (!page) page = std::make_unique<uint8_t[]>(256);
    uint8_t& known = page[character & 255];
    if (known) return known - 1;
    const auto& list = order[size_t(style)];
    int found = list.front();
    for (const int face : list)
        if (FT_Get_Char_Index(faces[size_t(face)]->face, character)) {
            found = face;
            break;
        }
    // One byte holds the face's number plus 1, so numbers up to 254 fit. That no face has the
    // character is remembered as well, as the style's own face.
    known = uint8_t(found + 1);
    return found;
}

// Counted in the font's design units, so the size set at the moment doesn't matter: 880 of 1000 at
// scale 0.95 gives 0.836.
float FontSet::Ascent(int face) const {
    const FT_Face f = faces[size_t(face)]->face;
    return float(f->ascender) / float(f->units_per_EM) * faces[size_t(face)]->scale;
}
float FontSet::Descent(int face) const {
    const FT_Face f = faces[size_t(face)]->face;
    // FreeType counts downwards as negative; the sign is turned so that the result is positive
    // below the line.
    return -float(f->descender) / float(f->units_per_EM) * faces[size_t(face)]->scale;
}

void FontSet::Shape(int index, const uint32_t* characters, size_t count, std::vector<Glyph>& out, bool spaced) {
    Face& face = *faces[size_t(index)];
    // Where the current word begins, in the text and in `out`, so that its glyphs can be taken
    // back.
    size_t word = 0, wordGlyphs = out.size();
    for (size_t i = 0; i < count; ++i) {
        const uint32_t c = characters[i];
        const Face::Letter& letter = face.LetterOf(c);
        const bool alone = letter.kind == Face::Letter::Alone;
        const bool hasNeighbour = i > word || (i > 0 && characters[i - 1] == ' ');
        const float before = alone && hasNeighbour ? face.Between(characters[i - 1], c) : 0;
        if (alone && before != Joined) {
            // Kerning goes to the glyph before, which may be a space, so the new glyph needs no
            // offset.
            if (before != 0) out.back().advance += before;
            out.push_back({letter.glyph, uint32_t(i), letter.advance, 0, 0});
            if (c == ' ') {
                word = i + 1;
                wordGlyphs = out.size();
            }
            continue;
        }
        // A word with letters that change beside each other is shaped as a whole.
        size_t end = i;
        while (end < count && characters[end] != ' ') ++end;
        // Drops what was added letter by letter. In "of fi", with f and i joined, the word begins
        // at 3: three glyphs stay, and both letters are shaped again with clusters counted from 3.
        out.resize(wordGlyphs);
        face.ShapeWhole(characters + word, end - word, uint32_t(word), out, spaced);
        word = end;
        wordGlyphs = out.size();
        // The loop's step then lands on the space or the end. The word's last letter is no
        // neighbour for what follows.
        i = end - 1;
    }
}

FontSet::Bitmap FontSet::Draw(int index, uint32_t glyph, float pixels, int quarter, float outline) {
    Face& face = *faces[size_t(index)];
    if (face.drawnAt != pixels) {
        // At 72 dpi a point is a pixel: 20 pixels at scale 0.95 are 1216 64ths, or 19 pixels.
        // HarfBuzz isn't told here; ShapeWhole sets the size back before it measures.
        FT_Set_Char_Size(face.face, 0, FT_F26Dot6(std::lround(pixels * face.scale * 64)), 72, 72);
        face.drawnAt = pixels;
    }
    Bitmap picture;
    // Without embedded bitmaps there is an outline to widen and shift. A glyph that can't be
    // loaded gives an empty picture.
    if (FT_Load_Glyph(face.face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return picture;
    FT_Glyph shape;
    if (FT_Get_Glyph(face.face->glyph, &shape)) return picture;
    if (outline > 0) {
        FT_Stroker stroker;
        FT_Stroker_New(static_cast<FT_Library>(library), &stroker);
        FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border alone, so the result is a fatter filled letter and not a ring.
        // The former shape is freed.
        FT_Glyph_StrokeBorder(&shape, stroker, 0, 1);
        FT_Stroker_Done(stroker);
    }
    // In 64ths of a pixel: quarter 3 is 48, or 0.75 pixels.
    FT_Vector move{quarter * 16, 0};
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &move, 1) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
        picture.width = int(drawn->bitmap.width);
        picture.height = int(drawn->bitmap.rows);
        picture.left = drawn->left;
        picture.top = drawn->top;
        picture.alpha.resize(size_t(picture.width) * size_t(picture.height));
        // Row by row, as FreeType's rows may be longer than the picture is wide.
        for (int y = 0; y < picture.height; ++y)
            std::copy_n(drawn->bitmap.buffer + y * drawn->bitmap.pitch, picture.width,
                        picture.alpha.data() + size_t(y) * size_t(picture.width));
    }
    // On success this is the bitmap, which replaced the outline; on failure it is still the
    // outline.
    FT_Done_Glyph(shape);
    return picture;
}

}  // namespace engine
