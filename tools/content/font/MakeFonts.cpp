/*
 * Registers two makers of font files. The first finds a bold Japanese font through fontconfig, has
 * HarfBuzz cut it to the characters that EUC-JP can express, and writes the result; the second
 * writes small JSON files that name a style. Find, AddCharacters and Subset do the first one's
 * work in that order.
 */
#include <cstdint>
#include <filesystem>
#include <memory>
#include <stdexcept>

#include <fontconfig/fontconfig.h>
#include <hb-subset.h>
#include <iconv.h>

#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"

namespace content {
namespace {

struct FontFile {
    std::string path;
    int face = 0;  // of a file with several
};

FontFile Find(const char* family, int weight) {
    const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> wanted(FcPatternCreate(), FcPatternDestroy);
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, weight);
    // Both substitutions have to come before the match, which expects a pattern with its gaps
    // filled.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> found(FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy);
    FcChar8* file = nullptr;
    // The match is the nearest installed font, so this fails when there is none to give, not when
    // the family is another.
    if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch)
        throw std::runtime_error(std::string("no font for ") + family);
    // The path belongs to the found pattern and is copied before that is freed.
    FontFile font{reinterpret_cast<const char*>(file), 0};
    FcPatternGetInteger(found.get(), FC_INDEX, 0, &font.face);
    // The upper 16 bits can name an instance of a variable font; the face is in the lower ones, so
    // 0x20001 means face 1.
    font.face &= 0xFFFF;
    return font;
}

FontFile JapaneseFont() { return Find("Noto Sans CJK JP", FC_WEIGHT_BOLD); }

/// All characters that a language's own encoding has.
void AddCharacters(const char* encoding, hb_set_t* characters) {
    const iconv_t to = iconv_open(encoding, "UTF-32LE");
    // Leaves out control characters and what lies beyond 16 bits.
    for (uint32_t c = 0x20; c < 0x10000; ++c) {
        uint32_t from = c;
        char out[8], *in = reinterpret_cast<char*>(&from), *end = out;
        size_t inLeft = sizeof from, outLeft = sizeof out;
        // Resets the converter, so that a character which failed can't affect the next.
        iconv(to, nullptr, nullptr, nullptr, nullptr);
        // 0 means an exact conversion. A failure gives -1 and a mere likeness a count above 0, and
        // neither is added.
        if (iconv(to, &in, &inLeft, &end, &outLeft) == 0) hb_set_add(characters, c);
    }
    iconv_close(to);
}

/// One face of a font file with the characters of one language: a fifth of the whole.
std::string Subset(const FontFile& font, const char* encoding) {
    hb_blob_t* file = hb_blob_create_from_file(font.path.c_str());
    hb_face_t* face = hb_face_create(file, unsigned(font.face));
    hb_subset_input_t* input = hb_subset_input_create_or_fail();
    // Fills the input's own set in place, so there is nothing to hand back.
    AddCharacters(encoding, hb_subset_input_unicode_set(input));
    hb_face_t* part = hb_subset_or_fail(face, input);
    hb_blob_t* made = hb_face_reference_blob(part);
    unsigned size = 0;
    const char* data = hb_blob_get_data(made, &size);
    // The data lies inside the blob and has to be copied before the blob goes.
    std::string bytes(data, size);
    hb_blob_destroy(made);
    hb_face_destroy(part);
    hb_subset_input_destroy(input);
    hb_face_destroy(face);
    hb_blob_destroy(file);
    // Checked after everything is given back, so the exception leaks nothing.
    if (bytes.empty()) throw std::runtime_error(font.path + " can't be cut to " + encoding);
    return bytes;
}

/// Letters for languages that need others than the interface's own; the sign-in brings them in.
const Maker replacements("Font_Replacement", {}, [](const std::string&, const std::string& output) {
    WriteFile(output + "/NotoSansCJKjp-Bold.otf", Subset(JapaneseFont(), "EUC-JP"));
}, nullptr, [] { return JapaneseFont().path; });

/// The interface's styles of letters, whose source can be exchanged.
const Maker styles("font", {}, [](const std::string&, const std::string& output) {
    for (const char* name : {"FontDefaultKor", "FontLogin"}) WriteFile(output + "/" + name + ".json", R"({"style": "Bold"})");
});

}  // namespace
}  // namespace content
