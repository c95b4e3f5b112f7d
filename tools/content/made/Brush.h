#pragma once

#include <cstdint>
#include <map>

#include "tools/content/made/Node.h"

namespace content {

enum class Face : uint8_t { Regular, Bold, Display };

/// How a text stands: the defaults are body text on night.
struct TextLook {
    int size = 20;
    Face face = Face::Regular;
    const char* color = "night.text";  // by its way through look/theme.json
    const char* at = "Left";           // where in its area: a pivot's name
    int lines = 1;                     // 0: as many as fit
    bool isFixed = true;               // words of the template's own, which follow the language
    const char* key = nullptr;         // of the text table; without one the words themselves are the key
};

/// Puts the game's widgets into a template. Each returns the object that holds it.
class Brush {
public:
    /// With the colours of SOURCE/look/theme.json.
    explicit Brush(const std::string& source);

    Node& Sprite(Node& on, std::string name, Area area, std::string_view sprite, std::string_view color = {}) const;
    Node& Picture(Node& on, std::string name, Area area, std::string_view path) const;
    Node& Label(Node& on, std::string name, Area area, std::string_view text, const TextLook& look) const;
    Node& Sign(Node& on, Area area, std::string_view sign, std::string_view color) const;

    /// `look`: "primary", "secondary", "quiet", "paper", "danger" or "disabled". The caption is its child "Label".
    Node& Button(Node& on, std::string name, Area area, std::string_view look, std::string_view caption, std::string_view sign = {},
                 int size = 22, const char* key = nullptr) const;
    Node& RoundButton(Node& on, std::string name, Area area, std::string_view sign, std::string_view look = "secondary") const;
    /// Off and on as two children, of which a toggle shows one.
    Node& Switch(Node& on, std::string name, Area area, bool isOn) const;
    /// Without a trough it is only a filling, to lie over another gauge.
    Node& Gauge(Node& on, std::string name, Area area, std::string_view fill, double value, std::string_view trough = "trough") const;
    Node& Slider(Node& on, std::string name, Area area, double value) const;
    Node& Field(Node& on, std::string name, Area area, std::string_view placeholder, bool manyLines = false) const;
    /// A sheet of paper on two strings from the window's upper edge.
    Node& HungSheet(Node& on, std::string name, Area area) const;
    /// A clip that scrolls, with its bar at the right edge. Content goes into the returned object.
    /// Its bar stands within the right edge, or left of it all.
    Node& ScrollView(Node& on, std::string name, Area area, bool hasBarAtLeft = false) const;
    /// Hills of paper with one warm light, behind screens without a scene of their own.
    Node& Backdrop(Node& on) const;
    /// A picture as large as fits whole, standing on the area's lower edge.
    Node& Figure(Node& on, std::string name, Area area, std::string_view path) const;

    /// Text that stands on a scene.
    void Outline(Node& label) const;
    /// Holds what follows a side of a wide window: "LeftSafe", "RightSafe" ...
    static Node& Side(Node& on, const char* name, const char* side);

    /// As templates write colours: of "paper.accent", "rarity.3.text" or "#fdf7e8". White for an unknown one, which is logged.
    std::string ColorOf(const std::string& path) const;
    double Width(std::string_view text, int size, Face face) const;

private:
    Node& Fill(Node& on, Area area, std::string_view sprite) const;

    std::map<std::string, std::string> colors;
};

}  // namespace content
