#pragma once

#include "engine/object/Event.h"
#include "engine/text/AtlasPages.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UIWidget.h"

namespace engine {

enum class TextOverflow : int32_t {
    Shrink,        // smaller until it fits, then cut
    Clamp,         // cut with "…"
    ResizeFreely,  // the widget takes the text's size, in one line for each of the text's own
    ResizeHeight,  // lines end at the widget's width
};
const EnumType* EnumNames(const TextOverflow*);

/// A text. Its size is exact in the very call that sets it.
class UILabel : public UIWidget {
    COMPONENT(UILabel, UIWidget)
public:
    const String& Text() const { return text; }
    void SetText(const String& value);
    /// Escapes what players have written.
    void SetPlainText(const String& value) { SetText(markup ? EscapeMarkup(value.View()) : value); }

    float FontSize() const { return fontSize; }
    void SetFontSize(float value);
    void SetAlignment(TextAlignment value);
    void SetOverflow(TextOverflow value);
    void SetMaxLines(int value);
    void SetMarkup(bool value);
    void SetLetterSpacing(float value);

    const TextLayout& Layout() const;
    TextOptions Options() const;  // without what shrinking and the height make of them
    /// The text's upper left corner, in units below this object.
    Vec2 TextOrigin() const;
    Vec2 PrintedSize() const { return Layout().Size(); }
    float PrintedFontSize() const;  // after shrinking
    /// How many characters of a text would fit into this label.
    int CharactersThatFit(const String& candidate) const;
    /// The address of the link at a place below this object, or "".
    std::string_view LinkAt(Vec2 localPoint) const;

    // ---- typewriter ----
    void Type(float charactersPerSecond);  // from the first character again
    void FinishTyping();
    bool IsTyping() const { return typed >= 0; }
    Event<> Typed;

protected:
    void OnEnable() override;
    void Draw(UIQuads& quads) override;
    void Prepare() override;
    void SizeChanged() override;

private:
    void Relayout() const;
    void TextChanged();

    String text;
    FontStyle font = FontStyle::Text;
    float fontSize = 20, lineHeight = 1.3f, letterSpacing = 0;
    TextAlignment alignment = TextAlignment::Automatic;
    TextOverflow overflow = TextOverflow::Shrink;
    int32_t maxLines = 0;
    bool markup = true;
    Color outlineColor{0, 0, 0, 0};
    float outlineWidth = 2;

    mutable TextLayout layout;
    mutable float printedSize = 20;
    mutable bool laidOut = false;
    bool resizing = false;
    float typed = -1, typingSpeed = 0;  // characters shown; -1: all
    double typingSince = 0;             // by the clock, for not every frame is drawn
    std::vector<AtlasStrip> strips;     // where the drawn glyphs come from
    float pixelScale = 1;
    float seenScale = 0;  // in the frame before, while it grows or shrinks: letters wait until it stands still
    uint32_t fontVersion = 0;
};

}  // namespace engine
