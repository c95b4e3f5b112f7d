/*
 * Builds interface widgets as trees of nodes that carry an area and components. Most methods add
 * one object under the node they are given and return it, and the larger widgets are put together
 * from Sprite, Label, Sign and Fill. A child's area is worked out from the same origin as its
 * parent's, not from the parent's corner. The constructor reads the theme's colours into one map,
 * which the later calls only look up.
 */
#include "tools/content/made/Brush.h"

#include <cmath>

#include "data/tables/SoundTables.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/text/TextLayout.h"
#include "tools/content/LoadJson.h"

namespace content {
namespace {

// Indexed by Face, so the order has to follow that enum: Bold is 1 and gives "Bold".
const char* const FontOf[] = {"Text", "Bold", "Display"};

// Components take whole numbers, rounded to the nearest: a height of 35.5 is written as 36.
void SetSize(Node::Component& widget, const Area& area) {
    widget.Set("width", int(std::lround(area.width))).Set("height", int(std::lround(area.height)));
}

}  // namespace

Brush::Brush(const std::string& source) {
    // The lambda gets itself as an argument in order to recurse. Names are joined with dots on the
    // way down, so "accent" within "paper" is stored as "paper.accent"; the empty path at the root
    // keeps a dot from leading.
    const auto collect = [&](const auto& self, const engine::Json& colours, const std::string& path) -> void {
        // The first character, the '#', is dropped here, so that the map holds colours in the form
        // that ColorOf returns.
        if (colours.IsText()) colors[path] = colours.Text().substr(1);
        for (const engine::Json& colour : colours) self(self, colour, (path.empty() ? "" : path + ".") + std::string(colour.Name()));
    };
    collect(collect, (*LoadJson(source + "/look/theme.json"))["colours"], "");
}

std::string Brush::ColorOf(const std::string& path) const {
    // A literal colour needs no entry in the theme: "#fdf7e8" gives "fdf7e8", unchecked.
    if (path.starts_with('#')) return path.substr(1);
    if (const auto found = colors.find(path); found != colors.end()) return found->second;
    engine::LogWarning("the theme has no colour \"" + path + "\"");
    return "ffffff";
}

// Measures the text on one layout without a width limit. The cast needs Face to keep the same
// order as engine::FontStyle.
double Brush::Width(std::string_view text, int size, Face face) const {
    engine::TextLayout layout;
    layout.Set(text, {.font = engine::FontStyle(face), .size = float(size)});
    return double(layout.Size().x);
}

Node& Brush::Sprite(Node& on, std::string name, Area area, std::string_view sprite, std::string_view color) const {
    Node& node = on.Add(std::move(name), area);
    Node::Component& widget = node.With("UISprite").Set("sprite", std::string(sprite));
    SetSize(widget, area);
    // Without a colour the property is left out, and the component's own default holds.
    if (!color.empty()) widget.Set("color", ColorOf(std::string(color)));
    return node;
}

// An empty path leaves the picture unset, for one that is filled in later; size and "covers" are
// written all the same.
Node& Brush::Picture(Node& on, std::string name, Area area, std::string_view path) const {
    Node& node = on.Add(std::move(name), area);
    Node::Component& widget = node.With("UITexture").Set("covers", true);
    if (!path.empty()) widget.Set("picture", std::string(path));
    SetSize(widget, area);
    return node;
}

// The object shrinks to the side or corner that the pivot names, while the UILabel keeps the size
// of the full area. For {100, 50, 200, 40}, "Right" puts the object at x 300 with width 0 and
// height 40, and "TopLeft" gives {100, 50, 0, 0}. "Center" matches none of the tests and keeps the
// area.
Node& Brush::Label(Node& on, std::string name, Area area, std::string_view text, const TextLook& look) const {
    // Pivots say where the text stands, so the object goes to that side of its area.
    const std::string_view at = look.at;
    Area place = area;
    if (at.ends_with("Left")) place.width = 0;
    else if (at.ends_with("Right")) place.x += area.width, place.width = 0;
    if (at.starts_with("Top")) place.height = 0;
    else if (at.starts_with("Bottom")) place.y += area.height, place.height = 0;
    Node& node = on.Add(std::move(name), place);
    Node::Component& label = node.With("UILabel").Set("text", std::string(text)).Set("fontSize", look.size);
    SetSize(label, area);
    label.Set("pivot", look.at).Set("color", ColorOf(look.color));
    // Defaults are left out: Regular writes no font, and 0 lines writes no maxLines.
    if (look.face != Face::Regular) label.Set("font", FontOf[int(look.face)]);
    if (look.lines) label.Set("maxLines", look.lines);
    // An empty text gets no key, even when look.key is set. Texts that are filled in while running
    // should pass isFixed = false.
    if (look.isFixed && !text.empty()) node.With("UILabelLocalString").Set("key", look.key ? std::string(look.key) : std::string(text));
    return node;
}

// Above a width of 30 the name gets "-large", so a sign that is used at both sizes needs two
// sprites.
Node& Brush::Sign(Node& on, Area area, std::string_view sign, std::string_view color) const {
    return Sprite(on, "Sign", area, "sign-" + std::string(sign) + (area.width > 30 ? "-large" : ""), color);
}

// Sets the caption in the middle, or sign and caption together as one group. `look` becomes part
// of the sprite names and of the colour path, so a new look needs a "button-" frame, its
// "-pressed" twin and a colour below "onButton".
Node& Brush::Button(Node& on, std::string name, Area area, std::string_view look, std::string_view caption, std::string_view sign, int size,
                    const char* key) const {
    const std::string frame = "button-" + std::string(look), color = "onButton." + std::string(look);
    Node& node = Sprite(on, std::move(name), area, frame);
    node.With("UICollider");
    Node::Component& button = node.With("UIButton");
    if (!look.ends_with("disabled")) button.Set("pressedSprite", frame + "-pressed").Set("disabledSprite", "button-disabled");
    // The face is a little shorter than the block.
    const double depth = look == "quiet" ? -2 : 3, room = area.width - 24 - (sign.empty() ? 0 : 34);
    // With a sign, the group of sign and text is centred. In a button 200 wide with a caption of
    // 80, room is 142 and textWidth 82, so the sign starts at 42 and the text at 76, ending at 158
    // with 42 left over. The 2 is slack and is taken off again for UISignedCaption. A caption
    // wider than the room counts as the room's width.
    const double textWidth = std::min(room, Width(caption, size, Face::Bold) + 2);
    double left = area.x + 12;
    // Kept while Label adds another child to the same node, so Node has to leave its children
    // where they are in memory when it grows.
    const Node* shownSign = nullptr;
    if (!sign.empty()) {
        left = area.x + (area.width - textWidth - 34) / 2;
        // Half the sign's 24 is taken off the middle of the face. Rounding keeps the sign on whole
        // units: at height 60 and depth 3 the offset of 16.5 would not be one.
        shownSign = &Sign(node, {std::round(left), std::round(area.y + (area.height - depth) / 2 - 12), 24, 24}, sign, color);
        left += 34;
    }
    const Area place{left, area.y, room, area.height - depth};
    // TextLook holds bare pointers, so `color` has to live until Label returns; Label makes its
    // own string of it.
    Node& label =
        Label(node, "Label", place, caption,
              {.size = size, .face = Face::Bold, .color = color.c_str(), .at = sign.empty() ? "Center" : "Left", .lines = 2, .key = key});
    if (shownSign) label.With("UISignedCaption").Set("sign", *shownSign).Set("width", textWidth - 2);
    button.Set("caption", label);
    return node;
}

Node& Brush::RoundButton(Node& on, std::string name, Area area, std::string_view sign, std::string_view look) const {
    // Only "primary" and the disabled looks have frames of their own; "secondary" and others share
    // "button-round".
    const std::string frame = look == "primary" || look.ends_with("disabled") ? "button-round-" + std::string(look) : "button-round";
    Node& node = Sprite(on, std::move(name), area, frame);
    node.With("UICollider");
    Node::Component& button = node.With("UIButton");
    if (!look.ends_with("disabled")) button.Set("pressedSprite", frame + "-pressed").Set("disabledSprite", "button-round-disabled");
    // The sign takes half the width and sits 2 above the middle, since 4 of the height are left
    // for the button's edge. At 56 by 56 it is 28 wide, 12 from the top and 16 from the bottom.
    // From a width of 61 on, Sign picks the large sprite.
    const double side = std::round(area.width / 2);
    Sign(node, {area.x + (area.width - side) / 2, area.y + (area.height - 4 - side) / 2, side, side}, sign,
         look == "primary"          ? "onButton.primary"
         : look == "disabled"       ? "onButton.disabled"
         : look == "paper-disabled" ? "onButton.paper-disabled"
                                    : "onButton.secondary");
    return node;
}

// Both states are always in the template, each with its own knob: at the left for off, at the
// right for on. The toggle gets the lit one as its mark.
Node& Brush::Switch(Node& on, std::string name, Area area, bool isOn) const {
    Node& node = on.Add(std::move(name), area);
    SetSize(node.With("UIWidget"), area);
    node.With("UICollider");
    // The track is 36 high whatever the area is: in a height of 50 it starts 7 down. The knob of
    // 30 leaves 3 around it, and its sign of 20 leaves 5 more.
    const double top = area.y + (area.height - 36) / 2, knob = top + 3;
    Node& off = Sprite(node, "Off", {area.x, top, area.width, 36}, "toggle-off");
    Sign(Sprite(off, "Knob", {area.x + 3, knob, 30, 30}, "knob-off"), {area.x + 8, knob + 5, 20, 20}, "lantern", "night.ground");
    Node& lit = Sprite(node, "On", {area.x, top, area.width, 36}, "toggle-on");
    Sign(Sprite(lit, "Knob", {area.x + area.width - 33, knob, 30, 30}, "knob-on"), {area.x + area.width - 28, knob + 5, 20, 20}, "lantern",
         "paper.accent");
    // The sound is written as the enum's number, so renumbering UISoundType changes what templates
    // made earlier refer to.
    Node::Component& toggle = node.With("UIToggle").Set("mark", lit).Set("sound", int(game::UISoundType::ClickSwitch));
    if (isOn) toggle.Set("startValue", true);
    return node;
}

/// Grows from its left end.
Node& Brush::Fill(Node& on, Area area, std::string_view sprite) const {
    // As in Label, the object has no width and stands at the pivot's side, while the sprite keeps
    // the full width.
    Node& fill = on.Add("Fill", {area.x, area.y, 0, area.height});
    SetSize(fill.With("UISprite").Set("sprite", std::string(sprite)).Set("pivot", "Left"), area);
    return fill;
}

Node& Brush::Gauge(Node& on, std::string name, Area area, std::string_view fill, double value, std::string_view trough) const {
    Node& node = trough.empty() ? on.Add(std::move(name), area) : Sprite(on, std::move(name), area, trough);
    Node& front = Fill(node, area.Inset(3), fill);
    // Raised, as there is no trough of its own beneath it, only the gauge that it lies over.
    if (trough.empty()) front.Find("UISprite")->Set("depth", 3);
    node.With("UIProgressBar").Set("front", front).Set("stretches", true).Set("value", value);
    return node;
}

// `value` runs from 0 to 1. The track is shorter than the area by one knob, half at each end. In a
// width of 330 it is 300 long; at 0.5 the thumb starts at 150 and its middle is at 165, and at 1
// it ends at 330, the slider's edge.
Node& Brush::Slider(Node& on, std::string name, Area area, double value) const {
    Node& node = on.Add(std::move(name), area);
    SetSize(node.With("UIWidget"), area);
    node.With("UICollider");
    constexpr double Knob = 30;  // at both ends it stays within the slider
    const Area track{area.x + Knob / 2, area.y + (area.height - 20) / 2, area.width - Knob, 20};
    Node& trough = Sprite(node, "Track", track, "trough");
    const Node& front = Fill(trough, track.Inset(3), "fill-amber");
    const Node& thumb = Sprite(node, "Thumb", {area.x + track.width * value, area.y + (area.height - Knob) / 2, Knob, Knob}, "knob-on");
    node.With("UISlider").Set("stretches", true).Set("front", front).Set("track", trough).Set("thumb", thumb).Set("value", value);
    return node;
}

Node& Brush::Field(Node& on, std::string name, Area area, std::string_view placeholder, bool manyLines) const {
    Node& node = Sprite(on, std::move(name), area, "input");
    node.With("UICollider");
    const double above = manyLines ? 12 : 0;
    const Area room{area.x + 14, area.y + above, area.width - 28, area.height - 2 * above};
    // Not fixed, because this label holds what is typed and must not be replaced by a translation.
    Node& label = Label(node, "Text", room, "",
                        {.color = "paper.text", .at = manyLines ? "TopLeft" : "Left", .lines = manyLines ? 0 : 1, .isFixed = false});
    if (manyLines) label.Find("UILabel")->Set("lineHeight", 1.4);  // Hangul's, so that lines stay apart as they are while others go by
    node.With("UIInput")
        .Set("label", label)
        .Set("frame", node)
        .Set("placeholder", std::string(placeholder))
        .Set("placeholderColor", ColorOf("paper.muted"));
    // The key goes on the input's object and not on its label: it is the placeholder that follows
    // the language.
    node.With("UILabelLocalString").Set("key", std::string(placeholder));
    return node;
}

// The strings are added to `on` before the sheet, as its siblings, and the pins are children of
// the sheet. Whoever hides or moves the returned sheet therefore leaves the strings where they
// are.
Node& Brush::HungSheet(Node& on, std::string name, Area area) const {
    // Narrow sheets bring the strings closer to their edges: 70 in at a width of 600, 50 in at
    // 300.
    const double inset = std::min(70.0, area.width / 6);
    for (const double x : {area.x + inset, area.x + area.width - inset})  // far up, so that taller windows see no end
        Sprite(on, "String", {x - 1, area.y - 1000, 2, 1002}, "white", "paper.line");
    Node& sheet = Sprite(on, std::move(name), area, "paper");
    for (const double x : {area.x + inset, area.x + area.width - inset}) Sprite(sheet, "Pin", {x - 8, area.y - 6, 16, 16}, "pin");
    return sheet;
}

// Three objects work together: the outer one takes touches and forwards drags, "View" clips and
// scrolls, and the bar stands beside the view, so that it is not clipped with the content.
Node& Brush::ScrollView(Node& on, std::string name, Area area, bool hasBarAtLeft) const {
    constexpr double Room = 8;  // for shadows and rings beside the content
    Node& touch = on.Add(std::move(name), area);
    SetSize(touch.With("UIWidget"), area);
    touch.With("UICollider");
    Node::Component& forwarder = touch.With("UIDragForwarder");
    Node& view = touch.Add("View", area);
    const auto pair = [](double x, double y) {
        engine::JsonWriter json;
        json.BeginList().Float(float(x)).Float(float(y)).EndList();
        return json.Take();
    };
    // The clip is larger than the area by Room on each side, and its soft edge is as wide as that
    // margin, so content within the area is not faded. An area of 400 by 300 gets a clip of 416 by
    // 316.
    view.With("UIPanel")
        .Set("clips", true)
        .Set("depth", 1)
        .SetJson("clipSize", pair(area.width + 2 * Room, area.height + 2 * Room))
        .SetJson("clipSoftness", pair(Room, Room));
    view.With("UIScrollView");
    forwarder.Set("scrollView", view);

    constexpr double BarWidth = 8;
    // The bar lies outside the area: at the right it takes from 2 to 10 past the edge, at the left
    // from 16 to 8 before it. Callers have to keep that strip free.
    const double across = hasBarAtLeft ? area.x - 2 * BarWidth : area.x + area.width + 2;  // beside the content
    Node& bar = Sprite(touch, "Bar", {across, area.y, BarWidth, area.height}, "scroll");
    bar.With("UICollider");
    const Node& thumb = Sprite(bar, "Thumb", {across, area.y, BarWidth, 64}, "scroll-thumb");
    bar.With("UIScrollBar").Set("view", view).Set("track", bar).Set("thumb", thumb);
    return view;
}

Node& Brush::Backdrop(Node& on) const {
    constexpr double Side = 1600;  // the picture's own size; its lower part is the landscape
    // Centred, with the lower edges together: on 1280 by 720 the picture starts at -160, -880 and
    // reaches beyond the top and both sides.
    Node& backdrop = Picture(on, "Backdrop", {on.area.x + (on.area.width - Side) / 2, on.area.y + on.area.height - Side, Side, Side},
                             "look/backdrop.png");
    Sprite(backdrop, "Light", {on.area.x - 180, on.area.y - 380, 760, 760}, "spot").Find("UISprite")->Set("color", "ffb4546b");
    return backdrop;
}

// The area is cut to a square, centred and at the bottom: 200 by 300 gives a side of 200 that
// starts 100 down.
Node& Brush::Figure(Node& on, std::string name, Area area, std::string_view path) const {
    const double side = std::min(area.width, area.height);
    return Picture(on, std::move(name), {area.x + (area.width - side) / 2, area.y + area.height - side, side, side}, path);
}

// The node must carry a UILabel itself, as those from Label do; a button has to pass its "Label"
// child.
void Brush::Outline(Node& label) const { label.Find("UILabel")->Set("outlineColor", ColorOf("outline")); }

// The holder spans 1280 by 720 from the origin whatever the area of `on` is, so what goes inside
// is placed in coordinates of the whole screen.
Node& Brush::Side(Node& on, const char* name, const char* side) {
    Node& node = on.Add(name, {0, 0, 1280, 720});
    node.With("WideScreenAlignedObject").Set("side", side);
    return node;
}

}  // namespace content
