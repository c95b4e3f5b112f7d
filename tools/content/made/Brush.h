#pragma once

#include "engine/base/Ptr.h"
#include "engine/ui/Theme.h"
#include "tools/content/made/Node.h"
#include "tools/content/made/Plan.h"

namespace content {

/// How a text stands: the defaults are body text on night.
struct TextLook {
    int size = 20;
    Face face = Face::Regular;
    const char* color = "night.text";  // a way through the theme
    const char* at = "Left";           // where in its area: a pivot's name
    int lines = 1;                     // 0: as many as fit
    bool isFixed = true;               // words of the template's own, which follow the language
    const char* key = nullptr;         // of the text table; without one the words themselves are the key
};

/// Puts the game's widgets into a template. Each returns the object that holds it.
class Brush {
public:
    explicit Brush(engine::Ptr<engine::Theme> theme) : theme(std::move(theme)) {}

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
    Node& Badge(Node& on, std::string name, Area area, std::string_view number) const;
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

    /// An event with the method that it calls.
    static void Bind(Node::Component& component, const char* event, const Node& target, const std::string& type, const std::string& method);

    std::string ColorOf(std::string_view path) const;  // as templates write colours
    double Width(std::string_view text, int size, Face face) const;

private:
    Node& Fill(Node& on, Area area, std::string_view sprite) const;

    engine::Ptr<engine::Theme> theme;
};

}  // namespace content
