#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {

enum class FontStyle : int32_t { Text, Bold, Display };
struct EnumType;
const EnumType* EnumNames(const FontStyle*);

/// A font file that comes with the program or its content.
struct DynamicFont {
    static constexpr const char* AssetKind = "font";
    String path;
    std::string bytes;
};

/// The faces of the interface, found on this machine by family name, each with others for the characters that it lacks.
class FontSet {
public:
    static FontSet& Instance();

    /// Decides how Chinese characters look where languages draw them differently: "ko", "ja", "zh-cn", "zh-tw". Fonts that were given
    /// for another language are taken back.
    void SetLanguage(const String& code);

    /// The first face of a style that has the character; the style's own when none has.
    int FaceFor(FontStyle style, uint32_t character);
    /// What a style's own face lacks is taken from this font before all others. Null takes it back.
    void SetDynamicFont(FontStyle style, Ptr<const DynamicFont> font);
    const Ptr<const DynamicFont>& GetDynamicFont(FontStyle style) const { return given[size_t(style)]; }
    /// Grows when texts that were laid out before may look otherwise now.
    uint32_t Version() const { return version; }

    /// Above and below the line, for size 1.
    float Ascent(int face) const;
    float Descent(int face) const;

    struct Glyph {
        uint32_t id;
        uint32_t cluster;  // index of its first character
        float advance;     // for size 1, scale included
        float x, y;
    };
    /// Turns characters of one face into glyphs, which are added to `out`. Letters that join (fi) do so unless `spaced`.
    void Shape(int face, const uint32_t* characters, size_t count, std::vector<Glyph>& out, bool spaced = false);

    /// A glyph as a picture of alphas at `pixels` size, moved right by quarters of a pixel, drawn out by `outline` pixels.
    struct Bitmap {
        int width = 0, height = 0;
        int left = 0, top = 0;  // from the origin to the upper left corner; top counts upwards
        std::vector<uint8_t> alpha;
    };
    Bitmap Draw(int face, uint32_t glyph, float pixels, int quarter, float outline);

    ~FontSet();

private:
    FontSet();
    struct Face;
    int Load(const std::string& family, int weight, float scale);
    int Open(const std::string& name, std::shared_ptr<Face> face, float scale);
    void PutInOrder();

    std::vector<std::shared_ptr<Face>> faces;  // each stays at its place: laid-out texts and drawn letters know its number
    std::vector<std::string> names;            // family and weight, or a font's path
    std::vector<int> order[3];                 // by style
    Ptr<const DynamicFont> given[3];
    int givenFace[3] = {-1, -1, -1};
    std::vector<std::unique_ptr<uint8_t[]>> faceOf[3];  // by style and character: 1 + the face; 0 is not known yet
    void* library = nullptr;
    void* buffer = nullptr;
    String language = "ko";
    uint32_t version = 1;
};

}  // namespace engine
