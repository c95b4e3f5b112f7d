#pragma once

#include "tools/content/made/Members.h"

namespace content {

/// A screen of which only its class is known.
struct Declaration {
    std::string title;
    bool isPopup = false;
    std::vector<DeclaredMember> members;
};

struct PlanOptions {
    int width = 1280, height = 720;
    int safe = 0;  // kept free at the sides, for cameras and round corners
    MeasureText measure;
    engine::Func<std::string(std::string_view)> text;  // translated text of a member or key; an empty one where there is none
};

enum class PartKind : uint8_t {
    // grounds
    Hung /* a sheet on two strings */,
    Page /* a sheet */,
    Panel /* night, with the heading of a list */,
    View /* a clip that scrolls */,
    // above and below
    Title,
    Heading,
    Marks,
    Note,
    Button,
    Round,
    Door,
    Tabs,
    // on paper
    Text,
    Caption,
    Fact,
    Gauge,
    Slider,
    Switch,
    Field,
    Picture,
    Arrow,
    // lists
    Tiles,
    Faces,
    Cards,
    Rows,
    Empty,
    // only in a row
    Icon,
    Face,
    Tile,
    Name,
    Sub,
    Value,
    Next,
    Toggle
};
const char* NameOf(PartKind kind);

struct PlannedTab {
    int x = 0, width = 0;
    std::string key, text;
    int size = 0;
    bool isOn = false;
};

struct Part;

/// How the entries of a list stand.
struct PlannedCell {
    int width = 0, height = 0, columns = 0;
    std::string form;         // "tile", "priced", "skill", "standing", "lying" or "row"
    std::vector<Part> parts;  // of a row, from its upper left corner
};

/// One piece of a screen: a rectangle in whole units from the upper left corner, and what stands in it.
/// Members that a kind does not name stay at their defaults.
struct Part {
    PartKind kind = PartKind::Page;
    int x = 0, y = 0, width = 0, height = 0;
    int inView = 0;              // the view that clips and scrolls it; 0: none
    int view = 0;                // View: its own number
    std::string member;          // the member of the class that it shows
    const Item* item = nullptr;  // all that is known of it, while its planner lives

    FittedText text;         // Title, Heading, Text, Caption, Button, Door, Name, Sub
    FittedText label;        // what the value is
    FittedText valueText;    // Fact, Note; the hint of a Field
    MemberValue value;       // Gauge, Slider, and in rows Name, Sub, Value
    std::string number;      // Gauge, Slider: the text on it; Panel: the page, as "1 / 3"
    std::string from, plus;  // Fact: the value before, and what was gained
    std::string sign;
    std::string look;  // Button: "primary", "secondary", "quiet", "paper", "danger", "disabled"; Tabs: "sheet", "chips", "paper"
    std::optional<Cost> cost;
    std::string go;  // Field: the sign of its button
    std::vector<std::string> marks;
    std::vector<const Item*> markItems;  // whose they are
    std::vector<PlannedTab> tabs;
    PlannedCell cell;

    int count = 0;           // entries shown; behind "more": buttons that wait
    int all = 0;             // entries there are
    int gapX = 0, gapY = 0;  // between cells
    int full = 0;            // length of the whole content, where it scrolls
    int side = 0;            // Panel: the heading stands at the left, this wide
    int textWidth = 0;
    int purse = 0;            // Heading: sums of money at the right
    bool hasSigns = false;    // Fact: the facts of this screen have signs, so leave room
    bool isTwoLines = false;  // label above, value below
    bool isOn = false, isOff = false, isCentered = false, isQuiet = false, isNight = false, isPaper = false, isFace = false,
         hasGlow = false;
};

/// A screen laid out: its parts, and the items that they were made from.
struct PlannedScreen {
    std::vector<Part> parts;
    std::deque<Item> items;
};

/// Lays out a screen from its members alone: grounds, texts, lists and buttons as parts, back to front. The declaration must outlive
/// the result.
PlannedScreen PlanScreen(const Declaration& declaration, const PlanOptions& options);
inline std::vector<Part> Plan(const Declaration& declaration, const PlanOptions& options) { return PlanScreen(declaration, options).parts; }

}  // namespace content
