/*
 * Turns the words of a layout into a tree of parts and gives each part an area in whole units.
 * Read builds the tree, SetParents links the finished tree, and Arrange then works from the
 * outside in: it asks the children how large they want to be, shares out the room and calls itself
 * for each child. Width and Height work the other way, from the children up, and change nothing.
 * Fixed texts are measured in both languages, so that the larger one decides. What doesn't fit
 * goes into the caller's list of faults, and the work goes on.
 */
#include "tools/content/layout/Places.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <numeric>
#include <set>

#include "engine/json/Json.h"
#include "engine/text/TextLayout.h"
#include "tools/content/layout/Vocabulary.h"

namespace content {
namespace {

// Only CheckFits uses this. A style with smaller letters is checked at its own size instead.
constexpr int SmallestText = 18;

// Lays the text out within this width and returns the size it takes. A word wider than the room is
// parted, which the size alone wouldn't tell, hence the extra answer.
engine::Vec2 Printed(const std::string& text, const TextStyle& style, double width, int size, bool* isParted = nullptr) {
    engine::TextLayout layout;
    layout.Set(text, {.font = engine::FontStyle(style.face), .size = float(size), .width = float(width)});
    if (isParted) *isParted = layout.IsWordParted();
    return layout.Size();
}

/// Of pictures "size" is width and height, of what carries words the size of the letters.
bool HasBox(const LayoutPart& part) {
    // One number makes a square; a list gives the width first, then the height.
    return part.Has("size") &&
           (part.kind == "sign" || part.kind == "sprite" || part.kind == "picture" || part.kind == "figure" || part.kind == "template");
}

// "topRight" becomes "TopRight" and "left" becomes "Left", so that Arrange can compare beginnings
// and endings in one spelling.
std::string PlaceIn(const std::string& word) {
    return word.empty() ? "Center" : std::string(1, char(std::toupper(word[0]))) + word.substr(1);
}

}  // namespace

TextKeys::TextKeys(const std::string& source) {
    // Without the folder there are simply no keys. Files that can't be loaded are passed over, and
    // where a key comes twice the file read last wins, in whatever order the file system lists
    // them.
    if (!std::filesystem::exists(source + "/text")) return;
    for (const auto& file : std::filesystem::directory_iterator(source + "/text")) {
        const auto json = engine::Json::Load(file.path().string());
        if (!json) continue;
        for (const engine::Json& text : (*json)["texts"]) {
            const std::string key(text["key"].Text());
            texts[key] = {key, std::string(text["en"].Text()), std::string(text["ko"].Text())};
        }
    }
}
FixedText TextKeys::Find(const std::string& key) const {
    const auto found = texts.find(key);
    // An unknown key gives an empty text, which is then measured like one whose words come from
    // the game.
    return found == texts.end() ? FixedText() : found->second;
}

std::string LayoutPart::Ground() const { return words["ground"].Text(); }

FixedText Places::Fixed(const Value& text) const {
    if (text.IsText()) return texts.Find(text.text);
    if (!WrittenWords::Are(text)) return {};
    const WrittenWords words(text);
    // Words with values in them have no fixed length, so they count as empty here and get the
    // sizes for unknown texts.
    return words.values.empty() ? FixedText{words.key, words.english, words.korean} : FixedText();
}

TextStyle Places::StyleOf(const LayoutPart& part) {
    static const std::map<std::string, TextStyle> styles{{"title", {32, Face::Display}},
                                                         {"heading", {22, Face::Display}},
                                                         {"strong", {20, Face::Bold}},
                                                         {"big", {26, Face::Bold}},
                                                         {"small", {18, Face::Regular, "muted"}},
                                                         {"muted", {20, Face::Regular, "muted"}},
                                                         {"accent", {20, Face::Bold, "accent"}}};
    TextStyle style;
    // A button has its own style and doesn't heed "look". Size, color and font then replace single
    // fields: "small" with size 24 stays regular and muted.
    if (part.kind == "button") style = {22, Face::Bold};
    else if (const auto found = styles.find(part["look"].Text()); found != styles.end()) style = found->second;
    if (part["size"].IsNumber()) style.size = int(part["size"].Number());
    if (part.Has("color")) style.color = part["color"].Text();
    const std::string font = part["font"].Text();
    if (!font.empty()) style.face = font == "display" ? Face::Display : font == "bold" ? Face::Bold : Face::Regular;
    return style;
}

// ---- reading ----

LayoutPart Places::Read(const Value& expanded) {
    LayoutPart part;
    part.words = expanded;
    for (const Value& word : expanded.items) {
        // The first known word gives the kind, so the order of words in a layout matters. A flow
        // word counts only with a list behind it, and of several the last one wins.
        if (part.kind.empty() && FindKind(word.name)) part.kind = word.name;
        if (IsFlowWord(word.name) && word.IsList()) part.flow = word.name;
    }
    if (part.kind.empty()) {
        Fault(part, "nothing says what this part is" + NearestOf(expanded.items.empty() ? "" : expanded.items[0].name, KindNames()));
        // Measuring uses what FindKind returns without a test, so a part has to leave here with a
        // kind that is known.
        part.kind = "stack";
    }
    if (!part.flow.empty())
        for (const Value& child : expanded[part.flow].items) part.parts.push_back(Read(child));
    return part;
}

void Places::SetParents(LayoutPart& part) {
    // Children keep the address of their parent, so the tree must stay where it is from here on.
    // The root keeps null. Fills asks the parent which way a space or a line runs.
    for (LayoutPart& child : part.parts) {
        child.parent = &part;
        SetParents(child);
    }
}

// ---- sizes ----

double Places::GapOf(const LayoutPart& part, bool acrossRows) {
    const Value& gap = part["gap"];
    // A list holds the gap between columns, then the one between rows: [8, 16] gives 8 along a row
    // and 16 between the lines of a grid. A single number serves for both.
    if (gap.IsList()) return gap.items.size() == 2 ? gap.items[acrossRows].Number() : 0;
    return gap.Number(part.kind == "list" ? 10 : 12);
}

Places::Edges Places::PaddingOf(const LayoutPart& part) {
    const Value& padding = part["padding"];
    if (padding.IsNumber()) return {padding.Number(), padding.Number(), padding.Number(), padding.Number()};
    // Starts over when the list is short: [10, 20] gives 10 above and below and 20 at the sides.
    const auto at = [&](size_t i) { return padding.items[i % padding.items.size()].Number(); };
    if (padding.IsList() && !padding.items.empty()) return {at(0), at(1), at(2), at(3)};
    if (part.kind == "button") return {6, 14, 10, 14};
    const std::string ground = part.Ground();
    // Without a word about padding the ground decides: 28 on paper, 20 on night, nothing on none
    // or words, 14 on others.
    const double usual = ground.empty() || ground == "none" || ground == "words" ? 0 : ground == "paper" ? 28 : ground == "night" ? 20 : 14;
    return {usual, usual, usual, usual};
}

Area Places::Inside(const LayoutPart& part, Area area) {
    const Edges edge = PaddingOf(part);
    return {area.x + edge.left, area.y + edge.top, area.width - edge.left - edge.right, area.height - edge.top - edge.bottom};
}

Area Places::EntrySize(const LayoutPart& list) const {
    const Value& entry = list["entry"];
    const Value* root = entry.IsText() ? files.Find(entry.text) : entry.IsObject() ? &entry : nullptr;
    const Value& cell = list["cell"];
    // A "cell" of two numbers goes before the size that the entry itself gives, be it a named
    // layout or one written in place.
    if (cell.IsList() && cell.items.size() == 2) return {0, 0, cell.items[0].Number(), cell.items[1].Number()};
    return root ? Area{0, 0, (*root)["width"].Number(100), (*root)["height"].Number(100)} : Area{0, 0, 100, 100};
}

double Places::TextWidth(const FixedText& text, const TextStyle& style) const {
    // The wider language counts, rounded up and with 2 to spare: 81.3 becomes 84.
    return std::ceil(std::max(brush.Width(text.english, style.size, style.face), brush.Width(text.korean, style.size, style.face))) + 2;
}

/// Whether a part takes whatever room there is.
bool Places::Fills(const LayoutPart& part, bool inWidth) const {
    // A size that is written down is kept, so such a part never takes more.
    if (part.Has(inWidth ? "width" : "height") || HasBox(part)) return false;
    const KindOfPart& kind = *FindKind(part.kind);
    // The length of a text from the game isn't known, so it takes the width it can get. No text
    // takes spare height.
    if (part.kind == "text") return inWidth && Fixed(part.What()).IsEmpty();
    // A space without a number stretches along its parent: in width within a row, in height
    // elsewhere. Without a parent it doesn't stretch.
    if (part.kind == "space") return !part.What().IsNumber() && part.parent && inWidth == (part.parent->flow == "row");
    if (part.kind == "list") {
        const bool isStrip = part["runs"].Text() == "right";
        return inWidth || !(isStrip || part.Has("rows"));
    }
    // A line stretches across its parent, the other way from a space: in height within a row, in
    // width elsewhere.
    if (part.kind == "line") return inWidth == (!part.parent || part.parent->flow != "row");
    if (!part.IsFlow() || kind.width > 0 || kind.fillsHeight || (inWidth && part.kind == "button"))
        return inWidth ? kind.fillsWidth : kind.fillsHeight;
    if (inWidth && !part.Ground().empty()) return true;
    // A part with a flow passes on the wish of its children: one that fills makes the whole fill.
    // Children with "at" stand outside the flow and have no say.
    return std::any_of(part.parts.begin(), part.parts.end(),
                       [&](const LayoutPart& child) { return !child.Has("at") && Fills(child, inWidth); });
}

double Places::GrowthOf(const LayoutPart& part, bool inWidth) const {
    if (part.Has(inWidth ? "width" : "height")) return 0;
    // "grow": 2 takes twice the share of a usual filling part, and "grow": 0 keeps a part that
    // would fill at its own size.
    return part["grow"].Number(Fills(part, inWidth) ? 1 : 0);
}

/// How long each part is along a row or column.
std::vector<double> Places::Shares(const LayoutPart& part, double room, bool inWidth, double across) const {
    std::vector<double> lengths, growths;
    // Begins one gap below zero, since each child adds a gap and there is one gap fewer than
    // children. In a room of 304 with gaps of 12, a child of 100 leaves 180, which growths of 1
    // and 2 share as 60 and 120.
    double taken = -GapOf(part), growing = 0;
    for (const LayoutPart& child : part.parts) {
        const bool isPlaced = child.Has("at");
        growths.push_back(isPlaced ? 0 : GrowthOf(child, inWidth));
        // Growing parts stay at 0 until what the others take is known. Heights are measured at the
        // width across, because texts wrap.
        lengths.push_back(isPlaced || growths.back() > 0 ? 0 : inWidth ? Width(child) : Height(child, across));
        taken += isPlaced ? 0 : lengths.back() + GapOf(part);
        growing += growths.back();
    }
    for (size_t i = 0; i < lengths.size(); ++i)
        if (growths[i] > 0) lengths[i] = std::max(0.0, (room - taken) * growths[i] / growing);
    return lengths;
}

double Places::Width(const LayoutPart& part) const {
    // The order of these tests is the order of precedence: a written width, then a box, then what
    // the kind wants. The room there is plays no part; Arrange sees to that.
    if (part["width"].IsNumber()) return part["width"].Number();
    if (HasBox(part)) return part["size"].IsList() ? part["size"].items[0].Number() : part["size"].Number();
    const KindOfPart& kind = *FindKind(part.kind);
    if (part.kind == "text") {
        const FixedText text = Fixed(part.What());
        return text.IsEmpty() ? 80 : TextWidth(text, StyleOf(part));
    }
    if (part.kind == "button" && !part.IsFlow()) {
        const FixedText text = Fixed(part["says"]);
        // A text of 70 with a sign and a cost makes 70 + 34 + 120 + 48 = 272. Short or missing
        // texts still give at least 96.
        return std::max(96.0, (text.IsEmpty() ? 40 : TextWidth(text, StyleOf(part))) + (part.Has("sign") ? 34 : 0) +
                                  (part.Has("cost") || part.Has("gain") ? 120 : 0) + 48);
    }
    if (part.kind == "space") return part.What().Number();
    if (part.kind == "line") return 1;
    if (part.kind == "round" && part.Has("says")) return 64;
    if (!part.IsFlow()) return kind.width;
    const Edges edge = PaddingOf(part);
    double width = 0;
    if (part.flow == "row") {
        width = -GapOf(part);
        for (const LayoutPart& child : part.parts) width += child.Has("at") ? 0 : Width(child) + GapOf(part);
    } else {
        // Elsewhere the widest child decides. One with all four numbers in "at" reaches to its x
        // plus its width.
        for (const LayoutPart& child : part.parts)
            width = std::max(width,
                             child["at"].items.size() == 4 ? child["at"].items[0].Number() + child["at"].items[2].Number() : Width(child));
        // Columns are equally wide, so the widest child sets them all: three columns of 50 with
        // gaps of 12 need 174.
        if (part.flow == "grid") width = width * part["columns"].Number(2) + GapOf(part) * (part["columns"].Number(2) - 1);
    }
    return std::max(kind.width, width + edge.left + edge.right);
}

double Places::Height(const LayoutPart& part, double width) const {
    // The width has to be settled first, since it decides how texts wrap and how wide the cells of
    // a grid are.
    return part["height"].IsNumber() ? part["height"].Number() : ContentHeight(part, width);
}

double Places::ContentHeight(const LayoutPart& part, double width) const {
    // Leaves a written "height" aside, so that Arrange can ask how much the contents of a scroll
    // need.
    if (HasBox(part)) return part["size"].IsList() ? part["size"].items[1].Number() : part["size"].Number();
    const KindOfPart& kind = *FindKind(part.kind);
    if (part.kind == "text") {
        const TextStyle style = StyleOf(part);
        const FixedText text = Fixed(part.What());
        const double line = std::ceil(style.size * 1.4);
        // Unknown texts and those with "lines" reserve whole lines of 1.4 times the letters: size
        // 20 with 3 lines gives 84.
        if (text.IsEmpty() || part.Has("lines")) return line * std::max(1.0, part["lines"].Number(1));
        // A fixed text is wrapped at its full size in both languages, and the higher result
        // counts.
        return std::ceil(
            std::max(double(Printed(text.english, style, width, style.size).y), double(Printed(text.korean, style, width, style.size).y)) +
            2);
    }
    if (part.kind == "list") {
        const double cell = EntrySize(part).height, gap = GapOf(part, true);
        // Three rows of 40 with gaps of 10 make 140, as no gap follows the last row.
        return part["rows"].Number(1) * (cell + gap) - gap;
    }
    if (part.kind == "space") return part.What().Number();
    if (part.kind == "line") return 1;
    if (part.kind == "round" && part.Has("says")) return 100;  // its name stands below it
    if (part.kind == "tabs") return part["look"].Text() == "sheet" ? 48 : 44;
    if (!part.IsFlow()) return kind.height;
    const Edges edge = PaddingOf(part);
    const double inner = width - edge.left - edge.right;
    double height = 0;
    if (part.flow == "column") {
        height = -GapOf(part);
        for (const LayoutPart& child : part.parts) height += child.Has("at") ? 0 : Height(child, inner) + GapOf(part);
    } else if (part.flow == "row") {
        // The widths are shared out just as Arrange will do it, because each child's height
        // depends on the width it ends up with. The 0 for the room across isn't used when sharing
        // widths.
        const std::vector<double> widths = Shares(part, inner, true, 0);
        for (size_t i = 0; i < widths.size(); ++i)
            if (!part.parts[i].Has("at")) height = std::max(height, Height(part.parts[i], widths[i]));
    } else if (part.flow == "grid") {
        const int columns = int(part["columns"].Number(2));
        const double cell = (inner - GapOf(part) * (columns - 1)) / columns, gap = GapOf(part, true);
        // Each round is one line of the grid, as high as its highest child. Five children in two
        // columns make three lines with two gaps.
        for (size_t i = 0; i < part.parts.size(); i += size_t(columns)) {
            double line = 0;
            for (size_t k = i; k < std::min(part.parts.size(), i + size_t(columns)); ++k)
                line = std::max(line, Height(part.parts[k], cell));
            height += line + (i ? gap : 0);
        }
    } else {
        // In a stack the children lie over each other, so the one that reaches lowest decides.
        for (const LayoutPart& child : part.parts)
            height = std::max(height, child["at"].items.size() == 4 ? child["at"].items[1].Number() + child["at"].items[3].Number()
                                                                    : Height(child, inner));
    }
    return std::max(kind.height, height + edge.top + edge.bottom);
}

// ---- places ----

void Places::Arrange(LayoutPart& part, Area area) {
    // The edges are rounded, not the width, so neighbours keep meeting without a slit or an
    // overlap: x 10.4 with width 20.3 ends at 30.7, which gives 10 and 21, and the next part
    // starts at 31.
    part.area = {std::round(area.x), std::round(area.y), std::round(area.x + area.width) - std::round(area.x),
                 std::round(area.y + area.height) - std::round(area.y)};
    if (part.kind == "text") CheckFits(part, part.area);
    Area inner = Inside(part, part.area);
    // What scrolls may be higher than what shows. With the full height as room, a long column
    // isn't reported as too high.
    if (part.kind == "scroll") inner.height = std::max(inner.height, ContentHeight(part, part.area.width));
    const bool isRow = part.flow == "row", isColumn = part.flow == "column", isGrid = part.flow == "grid";
    const double gap = GapOf(part);
    std::vector<double> lengths;
    double begin = 0;
    double between = gap;
    if (isRow || isColumn) {
        lengths = Shares(part, isRow ? inner.width : inner.height, isRow, inner.width);
        // Adds up as Shares does, but with the final lengths: one gap too few at first, then one
        // for each child in the flow.
        double taken = std::accumulate(lengths.begin(), lengths.end(), -gap);
        int count = 0;
        for (const LayoutPart& child : part.parts)
            if (!child.Has("at")) taken += gap, ++count;
        const double room = isRow ? inner.width : inner.height;
        // Half a unit is left for fractions. Parts that need too much are reported but not shrunk,
        // and stand past the end.
        if (taken > room + 0.5 && count)
            Fault(part, "what stands in this " + part.flow + " needs " + std::to_string(int(std::ceil(taken))) + ", and there are " +
                            std::to_string(int(room)));
        // This matters only where room is left; a growing part has normally taken it all. For
        // "between", three parts of 80 with gaps of 12 in a room of 300 leave 36, so each gap
        // becomes 12 + 18 = 30.
        const std::string justify = part["justify"].Text(part.kind == "button" ? "center" : "start");
        if (justify == "center") begin = std::max(0.0, (room - taken) / 2);
        else if (justify == "end") begin = std::max(0.0, room - taken);
        else if (justify == "between" && count > 1) between += std::max(0.0, (room - taken) / (count - 1));
    }
    double line = 0, top = inner.y;
    int column = 0;
    // At least one column, as the width of a cell is divided by this.
    const int columns = std::max(1, int(part["columns"].Number(2)));
    for (size_t i = 0; i < part.parts.size(); ++i) {
        LayoutPart& child = part.parts[i];
        // Counted from the outer corner of the part, so its padding doesn't shift the child. A
        // missing width or height is the one the child wants, and the width is found first because
        // the height needs it.
        if (const std::vector<Value>& at = child["at"].items; !at.empty()) {
            const double width = at.size() > 2 ? at[2].Number() : Width(child),
                         height = at.size() > 3 ? at[3].Number() : Height(child, width);
            if (at.size() < 2) Fault(child, "\"at\" is [x, y] or [x, y, width, height]");
            else Arrange(child, {part.area.x + at[0].Number(), part.area.y + at[1].Number(), width, height});
            continue;
        }
        // Covers the inside of the part less this margin, and moves neither the next cell of a row
        // or column nor that of a grid.
        if (child.Has("inset")) {
            Arrange(child, inner.Inset(child["inset"].Number()));
            continue;
        }
        Area cell = inner;
        if (isRow) cell.x += begin, cell.width = lengths[i], begin += lengths[i] + between;
        else if (isColumn) cell.y += begin, cell.height = lengths[i], begin += lengths[i] + between;
        else if (isGrid) {
            // In a width of 324 with gaps of 12, three columns are 100 wide and start at 0, 112
            // and 224.
            cell.width = (inner.width - gap * (columns - 1)) / columns;
            cell.x += column * (cell.width + gap);
            cell.y = top;
            cell.height = Height(child, cell.width);
            line = std::max(line, cell.height);
            // The next line starts below the highest child of this one, so top moves only when a
            // line is full.
            if (++column == columns) column = 0, top += line + GapOf(part, true), line = 0;
        }
        // Across its cell a part is as large as it wants to be, and stands where it is told.
        const bool takesWidth = Fills(child, true) || child.kind == "text" || (child.IsFlow() && !child.Has("width")) || isRow;
        const double width = takesWidth && !child.Has("width") ? cell.width : std::min(Width(child), cell.width);
        const bool takesHeight = Fills(child, false) || child.kind == "text" || !child.Ground().empty() || isColumn ||
                                 (child.flow == "stack" && part.flow == "stack");
        // In a column even a written height is already in the cell. Elsewhere the child's own
        // height counts, measured at the width just found and not held to the cell.
        const double height = takesHeight && !child.Has("height") ? cell.height : isColumn ? cell.height : Height(child, width);
        // What a child doesn't say itself comes from the flow: left in a row, the middle in a
        // stack, otherwise the "align" of the part.
        const std::string usual = isRow ? "left" : part.flow == "stack" ? "center" : part["align"].Text("left");
        const std::string place = PlaceIn(child["place"].Text(usual));
        // Shares of the spare room before the child: "TopRight" gives 1 and 0, "Left" gives 0 and
        // 0.5. A child of 100 placed right in a cell of 300 moves by 200.
        const double dx = place.ends_with("Left") ? 0 : place.ends_with("Right") ? 1 : 0.5;
        const double dy = place.starts_with("Top") ? 0 : place.starts_with("Bottom") ? 1 : 0.5;
        Arrange(child, {cell.x + (cell.width - width) * dx, cell.y + (cell.height - height) * dy, width, height});
    }
}

/// Texts shrink to the smallest readable size, not below it.
void Places::CheckFits(const LayoutPart& part, Area area) {
    const FixedText text = Fixed(part.What());
    const TextStyle style = StyleOf(part);
    // Measured at the size to which the text may shrink: a title of 32 is a fault only when it
    // doesn't fit at 18 either.
    const int smallest = std::min(style.size, SmallestText);
    // Half the height of two printed lines is the step from one line to the next. The first line
    // needs only its letters: if two lines print 48 high, three lines at 18 need 18 + 2 * 24 = 66.
    const double more = part["lines"].Number(1) - 1, needed = smallest + more * Printed("A\nA", style, 0, smallest).y / 2;
    if (text.IsEmpty() && more > 0 && needed > area.height + 0.5)  // else they end with "…" after the first
        Fault(part, std::to_string(int(more) + 1) + " lines need " + std::to_string(int(std::ceil(needed))) + ", and there are " +
                        std::to_string(int(area.height)));
    for (const std::string* words : {&text.english, &text.korean}) {
        bool isParted = false;
        const engine::Vec2 size = Printed(*words, style, area.width, smallest, &isParted);
        // An empty language has nothing to check. A parted word is a fault even when the size
        // fits, while 3 in height and 1 in width are let pass.
        if (words->empty() || (!isParted && size.y <= area.height + 3 && size.x <= area.width + 1)) continue;
        Fault(part, "\"" + *words + "\" doesn't fit into " + std::to_string(int(area.width)) + " by " + std::to_string(int(area.height)));
        // One fault for each text is enough, so the second language isn't tried after the first
        // has failed.
        return;
    }
}

}  // namespace content
