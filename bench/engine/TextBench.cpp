/*
 * Times the making and measuring of 10,000 typical labels. One benchmark formats and lays out, one
 * formats alone, and one formats and adds up raw glyph advances from FreeType. Since LabelText
 * runs inside all three loops, FormatAlone is the share to subtract from the other two before
 * layout and plain advances are compared.
 */
#include <benchmark/benchmark.h>
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

#include "engine/text/Format.h"
#include "engine/text/TextLayout.h"

using namespace engine;

namespace {

constexpr int Labels = 10000;

/// What screens are full of: names, facts with numbers, prices, sentences, two languages.
String LabelText(int i) {
    // The number picks the text and fills it: 9 takes the second one and gives "9 / 63", from 9 *
    // 7 % 1000. It must not be negative, as it serves as an index.
    static constexpr const char* Texts[] = {"Level {0}",
                                            "{0:N0} / {1:N0}",
                                            "[ffd36b]{0:N0}[-] coins",
                                            "Somebody has lit the mill again, {0} nights ago.",
                                            "남은 시간 {0}일 {1}시간",
                                            "Smells of wet thread. It creaks when you lie.",
                                            "Brassbound Lantern +{0}",
                                            "{0:0.0}%"};
    return Format(Texts[i % 8], i, i * 7 % 1000);
}

void FormatAndMeasure(benchmark::State& state) {
    TextLayout layout;
    int first = 0;
    for (auto _ : state) {
        for (int i = 0; i < Labels; ++i) {
            layout.Set(LabelText(first + i).View(), {.width = 240});
            benchmark::DoNotOptimize(layout.Size());
        }
        first += Labels;  // other numbers each time
    }
    state.SetItemsProcessed(state.iterations() * Labels);
}
BENCHMARK(FormatAndMeasure)->Unit(benchmark::kMillisecond);

void FormatAlone(benchmark::State& state) {
    for (auto _ : state)
        for (int i = 0; i < Labels; ++i) benchmark::DoNotOptimize(LabelText(i).size());
    state.SetItemsProcessed(state.iterations() * Labels);
}
BENCHMARK(FormatAlone)->Unit(benchmark::kMillisecond);

/// The least that anybody could do: the sum of a face's own advances, without kerning, lines, markup or other faces.
void PlainAdvances(benchmark::State& state) {
    FT_Library library;
    FT_Face face;
    FT_Init_FreeType(&library);
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>("PT Sans"));
    // Fontconfig wants both substitutions done before a match. The match is the nearest installed
    // font, so results depend on the machine if the wanted one is absent.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcChar8* file = nullptr;
    // The path belongs to the pattern that was found, so the face must be opened before that
    // pattern is destroyed.
    if (FcPatternGetString(found, FC_FILE, 0, &file) != FcResultMatch || FT_New_Face(library, reinterpret_cast<char*>(file), 0, &face))
        return state.SkipWithError("no font");
    FcPatternDestroy(found);
    FcPatternDestroy(wanted);
    // A width of 0 means the same as the height.
    FT_Set_Pixel_Sizes(face, 0, 1000);
    for (auto _ : state) {
        for (int i = 0; i < Labels; ++i) {
            const String text = LabelText(i);
            FT_Fixed width = 0, advance = 0;
            // NextCharacter moves the position on by a whole character, which may be several
            // bytes, as in the Korean text.
            for (size_t at = 0; at < text.size();) {
                FT_Get_Advance(face, FT_Get_Char_Index(face, NextCharacter(text.View(), at)), FT_LOAD_NO_HINTING, &advance);
                width += advance;
            }
            benchmark::DoNotOptimize(width);
        }
    }
    state.SetItemsProcessed(state.iterations() * Labels);
    FT_Done_Face(face);
    FT_Done_FreeType(library);
}
BENCHMARK(PlainAdvances)->Unit(benchmark::kMillisecond);

}  // namespace
