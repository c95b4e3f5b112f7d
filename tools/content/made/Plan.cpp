#include "tools/content/made/Plan.h"

#include <algorithm>
#include <cmath>

namespace content {
namespace {

constexpr double Gap = 16;
constexpr const char* Arrow = " → ";

int Rounded(double value) { return int(std::floor(value + 0.5)); }
int Floor(double value) { return int(std::floor(value)); }
int Ceil(double value) { return int(std::ceil(value)); }

bool Has(const Words& words, std::string_view word) { return std::find(words.begin(), words.end(), word) != words.end(); }
template <class List, class Test>
bool Any(const List& items, Test test) {
    return std::any_of(items.begin(), items.end(), test);
}
template <class List, class Test>
bool All(const List& items, Test test) {
    return std::all_of(items.begin(), items.end(), test);
}
template <class List, class Size>
double Sum(const List& items, double start, Size size) {
    for (const auto& item : items) start += size(item);
    return start;
}
template <class List, class Size>
double Largest(const List& items, Size size) {
    double largest = -1e9;
    for (const auto& item : items) largest = std::max(largest, double(size(item)));
    return largest;
}

/// The cell that shows `count` things largest in a space.
struct CellShape {
    const char* form;
    double least, most;  // width by height
    double liking = 1;
};
std::optional<PlannedCell> BestCell(int count, double width, double height, double gap, std::initializer_list<CellShape> shapes,
                                    double lowest, double highest) {
    std::optional<PlannedCell> best;
    double bestArea = 0;
    for (const CellShape& shape : shapes) {
        for (int columns = 1; columns <= count; ++columns) {
            const int rows = (count + columns - 1) / columns;
            double w = (width - gap * (columns - 1)) / columns, h = (height - gap * (rows - 1)) / rows;
            if (w / h > shape.most) w = h * shape.most;
            if (w / h < shape.least) h = w / shape.least;
            if (h > highest) {
                h = highest;
                w = std::min(w, h * shape.most);
            }
            if (h < lowest) continue;
            const double area = w * h * (columns * rows == count ? 1.08 : 1) * shape.liking;
            if (best && area <= bestArea) continue;
            best = PlannedCell{Floor(w), Floor(h), columns, shape.form, {}};
            bestArea = area;
        }
    }
    return best;
}

class Planner {
public:
    Planner(const Declaration& declaration, const PlanOptions& options)
        : declaration(declaration),
          options(options),
          reader(options.text),
          isTall(options.width < options.height * 1.2),
          isPopup(declaration.isPopup),
          windowWidth(options.width),
          windowHeight(options.height),
          margin(std::max(options.safe, options.width < 1000 ? 16 : 24)) {}

    std::vector<Part> Run();

private:
    using PagePart = Item::Part;
    using Content = std::vector<const Item*>;

    // ---- putting down ----
    Part& Put(PartKind kind, double x, double y, double w, double h, const Item* item = nullptr);
    int OpenView(double x, double y, double w, double h, double full);
    double Width(std::string_view text, int size, Face face) const { return options.measure(text, size, face); }
    FittedText Fitted(std::string_view text, double width, std::initializer_list<int> sizes, Face face, int lines) const {
        return Fit(text, width, sizes, face, lines, options.measure);
    }
    std::string KeyText(std::string_view key) const {
        const std::string text = reader.Translated(key);
        return text.empty() ? Say(WordsOf(key)) : text;
    }

    // ---- small parts: each knows its height ----
    int ButtonWidth(const Item& button) const;
    Part& PutButton(const Item& button, std::string_view look, double x, double y, double w, double h);
    static std::string FactText(const Item& fact);
    bool FactNeedsTwoLines(const Item& fact, double width) const;
    bool GaugeNeedsTwoLines(const Item& gauge, double width) const;
    int StripRows(const Item& list, double width) const;
    double HeightOf(const Item& item, double width) const;
    void PutItem(const Item& item, double x, double y, double w, double h);
    double PutTabs(const Item& tabs, double x, double y, double w, const char* form);

    // ---- a page of them ----
    static bool IsAlone(const Item* item);  // takes the whole width
    static std::vector<Content> Lines(const Content& content, int columns);
    static double GapAfter(const Content& line);
    double FlowHeight(const Content& content, double width, int columns) const;
    double Flow(const Content& content, double x, double y, double width, int columns);
    void Column(const Content& content, double x, double y, double w, double h, int columns);
    const Item* As(const Item& item, PagePart part) {
        Item* copy = reader.Copy(item);
        copy->part = part;
        return copy;
    }
    Content PaperOf(Groups& groups, bool inPanel);

    // ---- lists ----
    std::string ListLook(const Item& list);
    static bool HasPrices(const Item& list);
    bool IsShortStrip(const Item& list) { return ListLook(list) == "tiles" && list.Count() > 0 && list.Count() <= 8 && !HasPrices(list); }
    PlannedCell Row(const Item& list, int width);
    void PutList(const Item& list, double x, double y, double w, double h, double side);
    double WantedHeight(const Item& list, double width);
    struct Strip {
        std::vector<std::pair<const Item*, double>> lists;  // with the width that each needs
        double sum = 0, side = 0, height = 0;
    };
    struct Arrangement {
        Content large;
        std::vector<Strip> strips;
        double stripsHeight = 0;
    };
    Arrangement Arrange(const Content& lists, double width);
    static bool StandBeside(size_t count, double w, double h);
    double ListsHeight(const Content& lists, double width);
    void PutLists(const Content& lists, double x, double y, double w, double h);

    // ---- whole screens ----
    void SmallPopup(const Content& paper);
    double NoteWidth(const Item& note) const;
    void PutNote(const Item& note, double x, double y, double w, double h);
    void PutActions(Content& paper, Content& notes, bool isSheet);

    const Declaration& declaration;
    const PlanOptions& options;
    MemberReader reader;
    const bool isTall, isPopup;
    const double windowWidth, windowHeight, margin;

    std::vector<Part> parts;
    Groups groups;
    std::string title;
    int openView = 0, viewCount = 0;
    bool hasSigns = true;

    // The area that the content stands in; narrowed as heading, actions and tabs take their room.
    double areaX = 0, areaY = 0, areaWidth = 0, areaBottom = 0;
    double sheetX = 0, sheetWidth = 0;
};

Part& Planner::Put(PartKind kind, double x, double y, double w, double h, const Item* item) {
    Part part;
    part.kind = kind;
    part.x = Rounded(x), part.y = Rounded(y), part.width = Rounded(w), part.height = Rounded(h);
    part.inView = openView;
    if (item) part.member = item->name;
    parts.push_back(std::move(part));
    return parts.back();
}

int Planner::OpenView(double x, double y, double w, double h, double full) {
    openView = 0;
    Part& view = Put(PartKind::View, x, y, w, h);
    view.view = openView = ++viewCount;
    view.full = Rounded(full);
    return int(parts.size()) - 1;
}

// ---------------------------------------------------------------- small parts

int Planner::ButtonWidth(const Item& button) const {
    const bool isPrimary = button.look == "primary";
    double width = Width(button.label, isPrimary ? 24 : 22, Face::Bold) + 56;
    if (isPrimary && !button.sign.empty() && !button.cost) width += 38;
    if (button.cost) width += Width(button.cost->text, 20, Face::Bold) + 58;
    return std::min(380, std::max(isPrimary ? 240 : 152, Ceil(width / 8) * 8));
}

Part& Planner::PutButton(const Item& button, std::string_view look, double x, double y, double w, double h) {
    const bool isPrimary = look == "primary";
    double taken = 32;
    if (button.cost) taken += Width(button.cost->text, 20, Face::Bold) + 50;
    else if (button.isOff) taken += 34;
    Part& part = Put(PartKind::Button, x, y, w, h, &button);
    part.look = button.isOff ? "disabled" : look;
    part.cost = button.cost;
    if (button.isOff) part.sign = "lock";
    else if (isPrimary && !button.cost && Width(button.label, 24, Face::Bold) + 90 <= w) part.sign = button.sign;
    part.text = isPrimary && h > 60 ? Fitted(button.label, w - taken, {24, 22, 20, 18}, Face::Bold, 2)
                                    : Fitted(button.label, w - taken, {22, 20, 18}, Face::Bold, 2);
    return part;
}

std::string Planner::FactText(const Item& fact) {
    std::string text = fact.from.empty() ? "" : fact.from + Arrow;
    text += fact.Value().Shown();
    if (!fact.plus.empty()) text += " +" + fact.plus.substr(fact.plus[0] == '+' ? 1 : 0);
    return text;
}

bool Planner::FactNeedsTwoLines(const Item& fact, double width) const {
    return Width(fact.label, 20, Face::Regular) + Width(FactText(fact), 20, Face::Bold) > width - 14 - 34 - 14 - 12;
}

bool Planner::GaugeNeedsTwoLines(const Item& gauge, double width) const {
    const bool isSlider = gauge.part == PagePart::Slider, hasText = !gauge.text.empty();
    if (width < 320 && (isSlider || hasText)) return true;
    const double bar = std::max(150.0, hasText ? Width(gauge.text, 18, Face::Bold) + 60 : 0);
    return Width(gauge.label, 20, Face::Regular) + (isSlider && hasText ? 50 : 0) + bar > width;
}

int Planner::StripRows(const Item& list, double width) const {
    return std::min(2, Ceil(double(list.Count()) / std::max(1, Floor((width + 12) / 92))));
}

double Planner::HeightOf(const Item& item, double width) const {
    switch (item.part) {
        case PagePart::Fact:
            return FactNeedsTwoLines(item, width) ? 72 : 52;
        case PagePart::Switch:
            return Width(item.label, 20, Face::Regular) > width - 140 && Width(item.label, 18, Face::Regular) > width - 140 ? 64 : 52;
        case PagePart::Field:
        case PagePart::Choice:
            return 86;
        case PagePart::Gauge:
        case PagePart::Slider:
            return GaugeNeedsTwoLines(item, width) ? 62 : 48;
        case PagePart::Text:
            return double(Fitted(item.Value().Shown(), width - 4, {20}, Face::Regular, 99).lines.size()) * 28;
        case PagePart::Caption:
            return 30;
        case PagePart::Tiles:
            return 34 + StripRows(item, width) * 92;
        case PagePart::Two:
            return std::max(FlowHeight(item.a, (width - 44) / 2, 1), FlowHeight(item.b, (width - 44) / 2, 1));
        case PagePart::Beside:
            return std::max(112.0, FlowHeight(item.a, width - 126, 1));
        case PagePart::Picture:
            return item.height ? item.height : 150;
        case PagePart::None:
            break;
    }
    return 0;
}

void Planner::PutItem(const Item& item, double x, double y, double w, double h) {
    switch (item.part) {
        case PagePart::Fact: {
            const bool two = FactNeedsTwoLines(item, w);
            const double room = w - 14 - 34 - 14;
            FittedText value = Fitted(FactText(item), two ? room : w - 28, {20, 18}, Face::Bold, 1);
            const double labelRoom = two ? room : room - Width(value.lines[0], value.size, Face::Bold) - 10;
            Part& part = Put(PartKind::Fact, x, y, w, h, &item);
            part.label = Fitted(item.label, labelRoom, {two ? 18 : 20, 18}, Face::Regular, 1);
            part.valueText = std::move(value);
            part.from = item.from, part.plus = item.plus;
            part.sign = hasSigns ? item.sign : "";
            part.hasSigns = hasSigns;
            part.isTwoLines = two;
            break;
        }
        case PagePart::Text: {
            Part& part = Put(PartKind::Text, x, y, w, h, &item);
            part.text = Fitted(item.Value().Shown(), w - 4, {20}, Face::Regular, 99);
            part.isCentered = item.isCentered;
            break;
        }
        case PagePart::Caption:
            Put(PartKind::Caption, x, y, w, h).text = Fitted(item.label, w, {20, 18}, Face::Bold, 1);
            break;
        case PagePart::Gauge:
        case PagePart::Slider: {
            const bool two = GaugeNeedsTwoLines(item, w);
            const double room = two ? w - 20 - (item.text.empty() ? 0 : Width(item.text, 20, Face::Bold)) : w - 150;
            Part& part = Put(item.part == PagePart::Gauge ? PartKind::Gauge : PartKind::Slider, x, y, w, h, &item);
            part.label = Fitted(item.label, room, {20, 18}, Face::Regular, 1);
            part.value = item.Value();
            part.number = item.text;
            part.isTwoLines = two;
            part.textWidth = Rounded(Width(part.label.lines[0], part.label.size, Face::Regular));
            break;
        }
        case PagePart::Switch: {
            Part& part = Put(PartKind::Switch, x, y, w, h, &item);
            part.label = Fitted(item.label, w - 140, {20, 18}, Face::Regular, 2);
            part.isOn = item.Value().IsTrue();
            part.sign = item.sign;
            break;
        }
        case PagePart::Field: {
            Part& part = Put(PartKind::Field, x, y, w, h, &item);
            part.label = Fitted(item.label, w, {20, 18}, Face::Regular, 1);
            part.valueText =
                Fitted(item.Value().IsTrue() ? item.Value().Shown() : "", w - 32 - (item.go ? 60 : 0), {20, 18}, Face::Regular, 1);
            if (item.go) part.go = item.go->sign.empty() ? "right" : item.go->sign;
            break;
        }
        case PagePart::Choice: {
            Part& caption = Put(PartKind::Caption, x, y, w, 30);
            caption.text = Fitted(item.label, w, {20, 18}, Face::Regular, 1);
            caption.isQuiet = true;
            PutTabs(item, x, y + 32, w, "paper");
            break;
        }
        case PagePart::Picture:
            Put(PartKind::Picture, x, y, w, h, &item).sign = item.sign.empty() ? "lantern" : item.sign;
            break;
        case PagePart::Tiles: {
            Part& caption = Put(PartKind::Caption, x, y, w, 30);
            caption.text = Fitted(item.label, w - 50, {20, 18}, Face::Bold, 1);
            caption.count = item.Count();
            const int columns = Floor((w + 12) / 92), rows = StripRows(item, w);
            Part& part = Put(item.look == "cards" ? PartKind::Faces : PartKind::Tiles, x, y + 36, w, rows * 92 - 12, &item);
            part.count = std::min(item.Count(), columns * rows);
            part.all = item.Count();
            part.cell = {80, 80, columns, "tile", {}};
            part.gapX = part.gapY = 12;
            break;
        }
        case PagePart::Two: {
            const double column = (w - 44) / 2;
            Flow(item.a, x, y, column, 1);
            Flow(item.b, x + column + 44, y, column, 1);
            Put(PartKind::Arrow, x + column + 8, y + h / 2 - 14, 28, 28);
            break;
        }
        case PagePart::Beside: {
            Part& face = Put(PartKind::Picture, x, y, 112, 112, &item);
            face.sign = item.sign.empty() ? "hero" : item.sign;
            face.isFace = true;
            Flow(item.a, x + 126, y, w - 126, 1);
            break;
        }
        case PagePart::None:
            break;
    }
}

/// Less room between, then smaller; after that they scroll sideways. Returns the width taken.
double Planner::PutTabs(const Item& tabs, double x, double y, double w, const char* form) {
    static const std::vector<std::string> none;
    const std::vector<std::string>& keys = tabs.member->keys ? *tabs.member->keys : none;
    const int gap = std::string_view(form) == "sheet" ? 4 : 6;
    int size = 0, padding = 0, sum = 0;
    const auto widthOf = [&](const std::string& key) { return std::max(56, Ceil(Width(KeyText(key), size, Face::Bold)) + 2 * padding); };
    for (const auto& [nextSize, nextPadding] : {std::pair{20, 20}, {20, 14}, {18, 12}}) {
        size = nextSize, padding = nextPadding;
        sum = int(Sum(keys, -gap, [&](const std::string& key) { return widthOf(key) + gap; }));
        if (sum <= w) break;
    }
    const std::string open = tabs.Value().kind != MemberValue::Kind::None ? tabs.Value().Shown() : keys.empty() ? "" : keys[0];
    Part& part = Put(PartKind::Tabs, x, y, std::min(w, double(sum)), 48, &tabs);
    part.look = form;
    part.full = sum > w ? sum : 0;
    int at = 0;
    for (const std::string& key : keys) {
        const int width = widthOf(key);
        part.tabs.push_back({at, width, key, KeyText(key), size, key == open});
        at += width + gap;
    }
    return std::min(w, double(sum));
}

// ---------------------------------------------------------------- a page

bool Planner::IsAlone(const Item* item) {
    return item->part != PagePart::Fact && item->part != PagePart::Switch && item->part != PagePart::Gauge &&
           item->part != PagePart::Slider;
}

std::vector<Planner::Content> Planner::Lines(const Content& content, int columns) {
    std::vector<Content> lines;
    for (const Item* item : content) {
        const bool startsLine = lines.empty() || IsAlone(item) || IsAlone(lines.back()[0]) || int(lines.back().size()) == columns ||
                                (lines.back()[0]->part == PagePart::Switch) != (item->part == PagePart::Switch);
        if (startsLine) lines.push_back({item});
        else lines.back().push_back(item);
    }
    return lines;
}

double Planner::GapAfter(const Content& line) {
    switch (line[0]->part) {
        case PagePart::Text:
        case PagePart::Picture:
        case PagePart::Tiles:
        case PagePart::Two:
        case PagePart::Beside:
            return 14;
        case PagePart::Caption:
            return 4;
        default:
            return 8;
    }
}

double Planner::FlowHeight(const Content& content, double width, int columns) const {
    const double cell = (width - 8 * (columns - 1)) / columns;
    double y = 0, gap = 0;
    for (const Content& line : Lines(content, columns)) {
        y += gap + Largest(line, [&](const Item* item) { return HeightOf(*item, IsAlone(item) ? width : cell); });
        gap = GapAfter(line);
    }
    return y;
}

double Planner::Flow(const Content& content, double x, double y, double width, int columns) {
    const double cell = (width - 8 * (columns - 1)) / columns;
    double gap = 0;
    for (const Content& line : Lines(content, columns)) {
        const double height = Largest(line, [&](const Item* item) { return HeightOf(*item, IsAlone(item) ? width : cell); });
        y += gap;
        for (size_t i = 0; i < line.size(); ++i) PutItem(*line[i], x + double(i) * (cell + 8), y, IsAlone(line[i]) ? width : cell, height);
        y += height;
        gap = GapAfter(line);
    }
    return y;
}

/// Content in a box; too much of it scrolls.
void Planner::Column(const Content& content, double x, double y, double w, double h, int columns) {
    if (FlowHeight(content, w, columns) <= h) {
        Flow(content, x, y, w, columns);
        return;
    }
    OpenView(x, y, w, h, FlowHeight(content, w - 18, columns));
    Flow(content, x, y, w - 18, columns);
    openView = 0;
}

/// What stands on paper, in order. Pictures and buttons of panels go to the groups.
Planner::Content Planner::PaperOf(Groups& of, bool inPanel) {
    Content content;
    for (const Item* item : of.paragraphs) content.push_back(As(*item, PagePart::Text));
    const Items panels = of.panels;
    Content done;
    for (const Item* panel : panels) {
        if (std::find(done.begin(), done.end(), panel) != done.end()) continue;
        done.push_back(panel);
        Groups sub = reader.Read(panel->member->members);
        const Content body = PaperOf(sub, true);
        const Item* caption = As(*panel, PagePart::Caption);

        const Words rest = Without(Without(panel->words, BeforeWords), AfterWords);
        const Item* after = nullptr;
        if (BeforeWords.HasAny(panel->words))
            for (const Item* other : panels)
                if (!after && other != panel && AfterWords.HasAny(other->words) && Without(other->words, AfterWords) == rest) after = other;
        if (after) {  // two columns and an arrow
            done.push_back(after);
            Groups afterSub = reader.Read(after->member->members);
            const auto column = [&](const Groups& from, const Item* panelOf, const Item* heading, const Content& texts) {
                Content made;
                const Item* picture = !from.pictures.empty() ? from.pictures[0] : !from.icons.empty() ? from.icons[0] : nullptr;
                if (picture) {
                    Item* face = reader.Copy(*picture);
                    face->part = PagePart::Picture;
                    face->height = 160;
                    face->sign = panelOf->sign;
                    made.push_back(face);
                }
                made.push_back(heading);
                made.insert(made.end(), texts.begin(), texts.end());
                return made;
            };
            Item* two = reader.Copy(*panel);
            two->part = PagePart::Two;
            two->a = column(sub, panel, caption, body);
            two->b = column(afterSub, after, As(*after, PagePart::Caption), PaperOf(afterSub, true));
            content.push_back(two);
            continue;
        }

        const Item* picture = !sub.pictures.empty() ? sub.pictures[0] : nullptr;
        for (const Item* icon : sub.icons)
            if (!picture && Has(icon->words, "portrait")) picture = icon;
        if (picture && panels.size() == 1 && !inPanel && of.pictures.empty()) {  // becomes the page's picture
            Item* face = reader.Copy(*picture);
            if (face->sign.empty()) face->sign = panel->sign;
            of.pictures.push_back(face);
            content.push_back(caption);
            content.insert(content.end(), body.begin(), body.end());
        } else {
            if (panels.size() > 1 || !content.empty() || inPanel) content.push_back(caption);
            if (picture && !body.empty()) {
                Item* beside = reader.Copy(*picture);
                beside->part = PagePart::Beside;
                if (!panel->sign.empty()) beside->sign = panel->sign;
                beside->a = body;
                content.push_back(beside);
            } else {
                content.insert(content.end(), body.begin(), body.end());
            }
        }
        of.buttons.insert(of.buttons.end(), sub.buttons.begin(), sub.buttons.end());
    }
    for (const Item* item : of.labels) content.push_back(As(*item, PagePart::Fact));
    for (const Item* item : of.gauges) content.push_back(As(*item, PagePart::Gauge));
    for (const Item* item : of.sliders) content.push_back(As(*item, PagePart::Slider));
    for (const Item* item : of.toggles) content.push_back(As(*item, PagePart::Switch));
    for (const Item* item : of.tabs)
        if (item->isChoice || inPanel) content.push_back(As(*item, PagePart::Choice));
    for (const Item* item : of.inputs) content.push_back(As(*item, PagePart::Field));
    if (inPanel) {
        for (const Item* item : of.lists) {
            if (!item->Count()) continue;
            Item* tiles = reader.Copy(*item);
            tiles->part = PagePart::Tiles;
            tiles->look = ListLook(*item);
            content.push_back(tiles);
        }
    }
    return content;
}

// ---------------------------------------------------------------- lists

/// Tiles, cards or rows: by what the records have to say, then by the name, then by the type.
std::string Planner::ListLook(const Item& list) {
    if (!list.look.empty()) return list.look;
    if (list.member->of) {
        static const WordSet plain("count num amount level name");
        std::vector<Member> samples = *list.member->of;  // as if every member had something to show
        for (Member& sample : samples) {
            if (sample.value.kind == MemberValue::Kind::None) sample.value = "1";
            if (!sample.count) sample.count = 1;
            if (sample.members.empty()) sample.members.resize(1);
        }
        MemberReader sampleReader(options.text);
        const Groups record = sampleReader.Read(samples);
        size_t more = record.lists.size() + record.gauges.size() + record.buttons.size() + record.paragraphs.size() + record.toggles.size();
        for (const Item* label : record.labels) more += !CostWords.HasAny(label->words) && !plain.HasAny(label->words);
        if (more > 0) return "rows";
    }
    static const WordSet notTypes("ui list");
    const Words type = Without(WordsOf(list.member->type), notTypes);
    const auto is = [&](const WordSet& words) { return words.Has(Head(list.words)) || words.HasAny(type); };
    return is(TileWords) ? "tiles" : is(CardWords) ? "cards" : "rows";
}

bool Planner::HasPrices(const Item& list) {
    return list.member->of && Any(*list.member->of, [](const Member& member) { return CostWords.HasAny(WordsOf(member.name)); });
}

/// One record as a row: picture, two texts, numbers, strips of tiles, buttons. What has no room is left out from the middle.
PlannedCell Planner::Row(const Item& list, int width) {
    PlannedCell cell{width, 72, 1, "row", {}};
    const auto put = [&](PartKind kind, int x, int y, int w, int h, const Item* item = nullptr) -> Part& {
        Part part;
        part.kind = kind;
        part.x = x, part.y = y, part.width = w, part.height = h;
        if (item) part.member = item->name;
        cell.parts.push_back(std::move(part));
        return cell.parts.back();
    };
    if (!list.member->of) {
        put(PeopleWords.HasAny(list.words) ? PartKind::Face : PartKind::Icon, 8, 6, 56, 60).sign = list.sign;
        put(PartKind::Name, 76, 12, width - 120, 24).text.size = 20;
        put(PartKind::Sub, 76, 38, width - 120, 22).text.size = 18;
        put(PartKind::Next, width - 34, 26, 20, 20);
        return cell;
    }

    static const WordSet persons("actor hero team user member guild unit"), faces("portrait actor hero"), names("name title subject");
    const Groups record = reader.Read(*list.member->of);
    const Items strips(record.lists.begin(), record.lists.begin() + std::min<ptrdiff_t>(width > 860   ? 3
                                                                                        : width > 700 ? 2
                                                                                                      : 1,
                                                                                        ptrdiff_t(record.lists.size())));
    const Item *person = nullptr, *thing = nullptr;
    for (const Item* panel : record.panels) {
        if (!person && persons.HasAny(panel->words)) person = panel;
        if (!thing && TileWords.HasAny(panel->words)) thing = panel;
    }
    const bool hasTile = thing || (TileWords.Has(Head(list.words)) && !person && strips.empty());

    Items labels = record.labels;
    labels.insert(labels.end(), record.paragraphs.begin(), record.paragraphs.end());
    for (const Item* panel : record.panels) {
        const Groups sub = reader.Read(panel->member->members);
        labels.insert(labels.end(), sub.labels.begin(), sub.labels.end());
    }
    const Item* name = nullptr;
    for (const Item* label : labels)
        if (!name && names.HasAny(label->words)) name = label;
    if (!name && !labels.empty()) name = labels[0];
    std::erase(labels, name);
    const Item* sub = nullptr;
    for (const Item* label : labels)
        if (!sub && (LongWords.HasAny(label->words) || !IsNumber(label->Value().Shown()))) sub = label;
    if (!sub && labels.size() <= 2 && record.gauges.empty() && !labels.empty()) sub = labels[0];
    std::erase(labels, sub);

    const int height = cell.height = strips.empty() ? 72 : 80;
    int x = 14, end = width - 12;
    if (person || hasTile || !record.pictures.empty() || !record.icons.empty()) {
        const bool isFace = person || Any(record.pictures, [](const Item* i) { return faces.HasAny(i->words); });
        const Item* shown = person                     ? person
                            : thing                    ? thing
                            : !record.pictures.empty() ? record.pictures[0]
                            : !record.icons.empty()    ? record.icons[0]
                                                       : nullptr;
        put(isFace    ? PartKind::Face
            : hasTile ? PartKind::Tile
                      : PartKind::Icon,
            8, Rounded((height - 60) / 2.0), 56, 60, shown)
            .sign = list.sign;
        x = 76;
    }
    const size_t buttonCount = std::min<size_t>(width > 560 ? 2 : 1, record.buttons.size());
    for (size_t i = 0; i < buttonCount; ++i) {
        const Item& button = *record.buttons[record.buttons.size() - 1 - i];
        FittedText text = Fitted(button.label, 160, {20, 18}, Face::Bold, 1);
        const int w = Rounded(std::max(96.0, Ceil(Width(text.lines[0], text.size, Face::Bold)) + 36 +
                                                 (button.cost ? Width(button.cost->text, 18, Face::Bold) + 34 : 0)));
        if (end - w - x < 80) continue;
        end -= w;
        Part& part = put(PartKind::Button, end, Rounded((height - 52) / 2.0), w, 52, &button);
        part.look = button.rank < 2 ? "quiet" : "secondary";
        part.text = std::move(text);
        part.cost = button.cost;
        end -= 10;
    }
    if (!record.toggles.empty() && end - 72 - x >= 90) {
        end -= 72;
        put(PartKind::Toggle, end, Rounded((height - 36) / 2.0), 72, 36, record.toggles[0]);
        end -= 12;
    }
    if (!buttonCount && record.toggles.empty()) {
        put(PartKind::Next, end - 22, Rounded(height / 2.0 - 10), 20, 20);
        end -= 34;
    }

    const double least = x + std::min(220.0, width * 0.34);  // the name keeps this much
    for (size_t i = strips.size(); i-- > 0;) {
        const Item& strip = *strips[i];
        const int count = std::min(strip.Count(), Floor((end - least) / 64));
        if (count < 1) break;
        end -= count * 64;
        Part& part = put(CardWords.Has(Head(strip.words)) ? PartKind::Faces : PartKind::Tiles, end, 12, count * 64 - 8, 56, &strip);
        part.count = count;
        part.all = strip.Count();
        end -= 16;
    }
    for (size_t i = std::min<size_t>(2, labels.size()); i-- > 0;) {
        const Item& label = *labels[i];
        const std::string value = label.Value().Shown();
        const bool isNamed = label.words != Words{"time"};
        const double labelWidth = isNamed ? std::min(110.0, Width(label.label, 18, Face::Regular)) : 0;
        const int w = Ceil(std::max(Width(value, 20, Face::Bold), labelWidth)) + 12;
        if (end - w < least) break;
        end -= w;
        Part& part = put(PartKind::Value, end, Rounded(height / 2.0 - 24), w - 8, 48, &label);
        part.value = value;
        if (isNamed) part.label = Fitted(label.label, w - 8, {18}, Face::Regular, 1);
        part.sign = label.sign;
        end -= 12;
    }
    const int textWidth = end - x - 6;
    if (name) {
        const bool hasSecond = sub || !record.gauges.empty();
        Part& part = put(PartKind::Name, x, Rounded(height / 2.0 - (hasSecond ? 25 : 13)), textWidth, 26, name);
        part.text.size = 20;
        part.value = name->Value();
    }
    if (!record.gauges.empty()) {
        put(PartKind::Gauge, x, Rounded(height / 2.0 + 5), std::min(textWidth, 320), 18, record.gauges[0]).value =
            record.gauges[0]->Value();
    } else if (sub) {
        Part& part = put(PartKind::Sub, x, Rounded(height / 2.0 + 1), textWidth, 24, sub);
        part.text.size = 18;
        part.value = sub->Value();
    }
    return cell;
}

/// A night panel with its heading, above or (`side` wide) at the left.
void Planner::PutList(const Item& list, double x, double y, double w, double h, double side) {
    constexpr double padding = 18, heading = 46;
    const int count = list.Count();
    const double innerWidth = w - 2 * padding, innerHeight = side ? 84 : h - heading - padding;
    const std::string look = ListLook(list);
    const bool isPriced = HasPrices(list), hasPager = groups.hasPager && !groups.isPagerUsed;
    if (hasPager) groups.isPagerUsed = true;

    Part& panel = Put(PartKind::Panel, x, y, w, h, &list);
    panel.label = Fitted(list.label, (side ? side : innerWidth) - 70 - (hasPager ? 130 : 0), {20, 18}, Face::Bold, side ? 2 : 1);
    panel.count = count;
    panel.sign = list.sign;
    panel.side = int(side);
    if (hasPager) panel.number = groups.pager;
    if (!count) {
        Put(PartKind::Empty, x + padding, y + heading, innerWidth, innerHeight, &list).sign = list.sign.empty() ? "lantern" : list.sign;
        return;
    }

    const double cellsX = x + padding + side, cellsY = y + (side ? padding : heading), cellsWidth = innerWidth - side;
    PlannedCell cell;
    if (look == "tiles") {
        const int columns = std::max(1, Floor((cellsWidth - (side ? 0 : 14) + 12) / 96));
        cell = {84, isPriced ? 112 : 84, columns, isPriced ? "priced" : SkillWords.Has(Head(list.words)) ? "skill" : "tile", {}};
    } else if (look == "cards") {
        const std::optional<PlannedCell> best =
            BestCell(count, innerWidth, innerHeight, 12, {{"standing", 0.72, 0.8, 1.25}, {"lying", 1.15, 1.75}}, 116, 190);
        if (best) {
            cell = *best;
        } else {
            const int columns = std::max(1, Floor((innerWidth - 18 + 12) / 140)),
                      width = Floor((innerWidth - 18 - 12 * (columns - 1)) / columns);
            cell = {width, Floor(width * 1.28), columns, "standing", {}};
        }
    } else {
        const int columns = innerWidth > 860 && !list.member->of ? 2 : 1;
        const int full = Floor((innerWidth - 12 * (columns - 1)) / columns);
        const bool fits = Ceil(double(count) / columns) * 80 <= innerHeight + 8;
        cell = Row(list, fits ? full : full - (columns > 1 ? 9 : 18));
        cell.columns = columns;
    }

    int near = 0;
    if (look == "tiles" && !isPriced && innerHeight < 110 && count > cell.columns) {  // a strip: a little smaller rather than scrolling
        const int size = Floor((cellsWidth + 8) / count) - 8;
        if (size >= 64) {
            cell.width = cell.height = size;
            cell.columns = count;
            near = 8;
        }
    }
    const int gapY = look == "rows" ? 8 : isPriced ? 10 : 12;
    const int full = Ceil(double(count) / cell.columns) * (cell.height + gapY) - gapY;
    const bool scrolls = full > innerHeight + 2;
    int gapX = 12;
    if (near) {
        gapX = near;
    } else if (look != "rows" && cell.columns > 1 && count >= cell.columns) {
        const double spread = (cellsWidth - (scrolls ? 18 : 0) - cell.columns * cell.width) / (cell.columns - 1);
        gapX = Floor(std::max(12.0, std::min(look == "cards" ? 28.0 : 22.0, spread)));
    }
    Part& part = Put(look == "tiles"   ? PartKind::Tiles
                     : look == "cards" ? PartKind::Cards
                                       : PartKind::Rows,
                     cellsX, cellsY, cellsWidth, innerHeight, &list);
    part.count = count;
    part.cell = std::move(cell);
    part.gapX = gapX, part.gapY = gapY;
    part.full = scrolls ? full : 0;
}

/// The height at which a list shows everything.
double Planner::WantedHeight(const Item& list, double width) {
    const double inner = width - 36;
    const int count = list.Count();
    if (!count) return 240;
    const std::string look = ListLook(list);
    if (look == "tiles") return 64 + Ceil(double(count) / std::max(1, Floor((inner + 12) / 96))) * (HasPrices(list) ? 122 : 96) - 10;
    if (look == "cards") return 64 + Ceil(double(count) / std::max(1, Floor((inner + 12) / 140))) * 180 - 12;
    return 64 + Ceil(double(count) / (inner > 860 && !list.member->of ? 2 : 1)) * (Row(list, Floor(inner)).height + 8) - 8;
}

/// Strips of tiles come first, as many beside each other as fit; the others share the rest.
Planner::Arrangement Planner::Arrange(const Content& lists, double width) {
    Arrangement made;
    for (const Item* list : lists)
        if (ListLook(*list) != "tiles" || lists.size() == 1 || HasPrices(*list)) made.large.push_back(list);
    if (made.large.empty()) {
        const Item* longest = lists[0];
        for (const Item* list : lists)
            if (list->Count() > longest->Count()) longest = list;
        made.large.push_back(longest);
    }
    for (const Item* list : lists) {
        if (std::find(made.large.begin(), made.large.end(), list) != made.large.end()) continue;
        const double label = Ceil(Width(list->label, 20, Face::Bold));
        const double need = std::min(width, std::max({190.0, label + 100, std::min(list->Count(), 8) * 96.0 + 24}));
        if (!made.strips.empty() && made.strips.back().sum + Gap + need <= width) {
            made.strips.back().lists.push_back({list, need});
            made.strips.back().sum += Gap + need;
        } else {
            made.strips.push_back({{{list, need}}, need});
        }
    }
    for (Strip& strip : made.strips) {
        const Item* list = strip.lists[0].first;
        const double side = std::min(260.0, std::max(150.0, double(Ceil(Width(list->label, 20, Face::Bold)) + 64)));
        strip.side = strip.lists.size() == 1 && side + 36 + list->Count() * 96 <= width ? side : 0;
        strip.height = strip.side ? 120 : 148;
        made.stripsHeight += strip.height + Gap;
    }
    return made;
}

bool Planner::StandBeside(size_t count, double w, double h) {
    const double n = double(count), width = (w - Gap * (n - 1)) / n;
    return count > 1 && (width >= 380 || ((h - Gap * (n - 1)) / n < 224 && width >= 290));
}

double Planner::ListsHeight(const Content& lists, double width) {
    const Arrangement arrangement = Arrange(lists, width);
    const size_t count = arrangement.large.size();
    const bool beside = StandBeside(count, width, 460);
    const double each = beside ? (width - Gap * double(count - 1)) / double(count) : width;
    const auto height = [&](const Item* list) { return WantedHeight(*list, each); };
    const double filters = Any(groups.tabs, [](const Item* tabs) { return !tabs->isChoice; }) ? 58 : 0;
    return filters + arrangement.stripsHeight +
           (beside ? Largest(arrangement.large, height)
                   : Sum(arrangement.large, -Gap, [&](const Item* list) { return height(list) + Gap; }));
}

void Planner::PutLists(const Content& lists, double x, double y, double w, double h) {
    const double bottom = y + h;
    double at = x;
    bool hasFilters = false;
    for (const Item* filter : groups.tabs) {
        if (filter->isChoice) continue;
        hasFilters = true;
        if (at > x && at + 200 > x + w) break;
        at += PutTabs(*filter, at, y, x + w - at, isPopup ? "paper" : "chips") + 20;
    }
    if (hasFilters) y += 58;

    const Arrangement arrangement = Arrange(lists, w);
    const size_t count = arrangement.large.size();
    const double height = bottom - y - arrangement.stripsHeight;
    const bool beside = StandBeside(count, w, height);
    const double each = beside ? height : (height - Gap * double(count - 1)) / double(count);
    const bool scrolls = each < 170;  // all of them together
    int view = -1;
    if (scrolls) {
        view = OpenView(x, y, w, bottom - y, 0);
        w -= 18;
    }
    const double top = y;
    for (const Strip& strip : arrangement.strips) {
        const double more = Floor((w - strip.sum) / double(strip.lists.size()));
        double stripX = x;
        for (const auto& [list, need] : strip.lists) {
            PutList(*list, stripX, y, need + more, strip.height, strip.side);
            stripX += need + more + Gap;
        }
        y += strip.height + Gap;
    }
    const double width = beside ? (w - Gap * double(count - 1)) / double(count) : w;
    for (size_t i = 0; i < count; ++i) {
        const Item& list = *arrangement.large[i];
        const double listHeight = scrolls ? WantedHeight(list, width) : each;
        PutList(list, beside ? x + double(i) * (width + Gap) : x, y, width, listHeight, 0);
        if (!beside) y += listHeight + Gap;
    }
    if (beside) y += (scrolls ? Largest(arrangement.large, [&](const Item* list) { return WantedHeight(*list, width); }) : each) + Gap;
    if (view >= 0) {
        parts[size_t(view)].full = Rounded(y - Gap - top);
        openView = 0;
    }
}

// ---------------------------------------------------------------- whole screens

/// One sheet on two strings, as wide as its longest line needs; up to three buttons of equal width.
void Planner::SmallPopup(const Content& paper) {
    Content content;
    if (!groups.pictures.empty()) content.push_back(As(*groups.pictures[0], PagePart::Picture));
    for (const Item* item : paper) {
        if (item->part == PagePart::Text && CountSigns(item->Value().Shown()) < 90) {
            Item* centered = reader.Copy(*item);
            centered->isCentered = true;
            item = centered;
        }
        content.push_back(item);
    }
    for (const Item* list : groups.lists) content.push_back(As(*list, PagePart::Tiles));
    const Items buttons(groups.buttons.end() - std::min<ptrdiff_t>(3, ptrdiff_t(groups.buttons.size())), groups.buttons.end());

    double need = Width(title, 32, Face::Display) + 96;
    if (Any(content, [](const Item* item) { return item->part == PagePart::Two; })) need = std::max(need, 860.0);
    for (const Item* fact : groups.labels)
        need = std::max(need, Width(fact->label, 20, Face::Regular) + Width(FactText(*fact), 20, Face::Bold) + 160);
    for (const Item* list : groups.lists) need = std::max(need, list->Count() * 92.0 + 60);
    need = std::max(need, Sum(buttons, 56, [&](const Item* button) { return ButtonWidth(*button) + 16; }));
    double w = 900;
    for (const double width : {900, 760, 620, 520})
        if (width >= need) w = width;
    w = std::min(windowWidth - 2 * margin, w);

    constexpr double padding = 36;
    const double inner = w - 2 * padding, x = Rounded((windowWidth - w) / 2);
    const FittedText heading = Fitted(title, inner, {32, 28, 26}, Face::Display, 2);
    const double headingHeight = double(heading.lines.size()) * 40;
    const auto isShort = [](const Item* item) { return item->part == PagePart::Fact || item->part == PagePart::Switch; };
    const int columns = inner > 560 && std::count_if(content.begin(), content.end(), isShort) > 4 ? 2 : 1;
    const double head = 34 + headingHeight + (groups.marks.empty() ? 0 : 42) + (content.empty() ? 0 : 18);
    const double foot = (buttons.empty() ? 0 : 28 + 60) + 34, room = windowHeight - 60 - head - foot;
    const double h = head + std::min(FlowHeight(content, inner, columns), room) + foot;
    const double top = Rounded(std::max(24.0, (windowHeight - h) * 0.46));

    Put(PartKind::Hung, x, top, w, h);
    Put(PartKind::Title, x + padding, top + 34, inner, headingHeight).text = heading;
    if (!groups.marks.empty()) {
        Part& marks = Put(PartKind::Marks, x + padding, top + 34 + headingHeight + 8, inner, 32);
        for (const Item* mark : groups.marks) marks.marks.push_back(mark->label);
    }
    Column(content, x + padding, top + head, inner, room, columns);
    const double count = double(buttons.size()), each = (inner - 16 * (count - 1)) / std::max(1.0, count), y = top + h - 34 - 60;
    for (size_t i = 0; i < buttons.size(); ++i) {
        const std::string& look = buttons[i]->look;
        PutButton(*buttons[i], look == "secondary" || look == "quiet" ? "paper" : look, x + padding + double(i) * (each + 16), y, each, 60);
    }
    if (buttons.empty()) Put(PartKind::Round, x + w - 46, top - 12, 56, 60).sign = "close";
}

double Planner::NoteWidth(const Item& note) const {
    return Ceil(Width(note.label, 20, Face::Regular) + Width(FactText(note), 20, Face::Bold)) + 40 + (note.sign.empty() ? 0 : 34);
}

void Planner::PutNote(const Item& note, double x, double y, double w, double h) {
    Part& part = Put(PartKind::Note, x, y, w, h, &note);
    part.label = {20, {note.label}};
    part.valueText = {20, {FactText(note)}};
    part.sign = note.sign;
}

/// From the right: primary, secondary, quiet. What has no room waits behind "more". Notes and switches may stand before them.
void Planner::PutActions(Content& paper, Content& notes, bool isSheet) {
    constexpr double barHeight = 64;
    const double y = areaBottom - barHeight;
    areaBottom = y - Gap;
    const Items buttons(groups.buttons.rbegin(), groups.buttons.rend());
    double free = sheetWidth, left = sheetX, right = sheetX + sheetWidth;
    const double firstFour = Sum(Items(buttons.begin(), buttons.begin() + std::min<ptrdiff_t>(4, ptrdiff_t(buttons.size()))), -Gap,
                                 [&](const Item* button) { return ButtonWidth(*button) + Gap; });
    if (firstFour > free || buttons.size() > 4) free -= 72;
    std::vector<std::pair<const Item*, double>> shown;
    for (const Item* button : buttons) {
        const double width = ButtonWidth(*button);
        if (shown.size() == 4 || free < width) break;
        shown.push_back({button, width});
        free -= width + Gap;
    }
    if (shown.empty()) shown.push_back({buttons[0], sheetWidth - (buttons.size() > 1 ? 72 : 0)});
    const bool hasPrimary = Any(buttons, [](const Item* button) { return button->look == "primary"; });
    for (const auto& [button, width] : shown) {
        const bool atLeft = button->look == "danger" && !hasPrimary;
        const double x = atLeft ? left : right - width;
        if (atLeft) left += width + Gap;
        else right -= width + Gap;
        const bool onPaper = isPopup && (button->look == "secondary" || button->look == "quiet");
        PutButton(*button, onPaper ? "paper" : button->look, x, y, width, barHeight).hasGlow =
            button->look == "primary" && !button->isOff && !isPopup;
    }

    if (shown.size() < buttons.size()) {
        Part& more = Put(PartKind::Round, right - 56, y + 2, 56, 60);
        more.sign = "more";
        more.count = int(buttons.size() - shown.size());
        return;
    }
    if (Sum(notes, 0, [&](const Item* note) { return NoteWidth(*note) + 12; }) <= right - left) {
        for (const Item* note : notes) {
            const double width = NoteWidth(*note);
            PutNote(*note, left, y + 6, width, 52);
            left += width + 12;
        }
        notes.clear();
    }
    if (isSheet || isPopup || groups.toggles.empty() || groups.toggles.size() > 3) return;
    const auto switchWidth = [&](const Item* item) {
        return Ceil(Width(item->label, 20, Face::Regular)) + (item->sign.empty() ? 0 : 34) + 72 + 36;
    };
    if (Sum(groups.toggles, 0, [&](const Item* item) { return switchWidth(item) + 12; }) > right - left) return;
    std::erase_if(paper, [](const Item* item) { return item->part == PagePart::Switch; });
    for (const Item* item : groups.toggles) {
        const int width = switchWidth(item);
        Part& part = Put(PartKind::Switch, left, y + 6, width, 52, item);
        part.label = {20, {item->label}};
        part.isOn = item->Value().IsTrue();
        part.sign = item->sign;
        part.isNight = true;
        left += width + 12;
    }
}

std::vector<Part> Planner::Run() {
    std::vector<const Member*> members;
    const Member* titleMember = nullptr;
    for (const Member& member : declaration.members) {
        const Item* item = reader.Understood(member);
        if (!titleMember && item->kind == MemberKind::Label && item->words == Words{"title"}) titleMember = &member;
        else members.push_back(&member);
    }
    title = declaration.title;
    if (title.empty() && titleMember && titleMember->value.IsTrue()) title = titleMember->value.Shown();
    groups = reader.Read(members);

    // Facts show signs only if three in five have one of their own.
    size_t facts = 0, signs = 0;
    const auto countFacts = [&](const Items& labels) {
        for (const Item* label : labels) ++facts, signs += !label->sign.empty();
    };
    countFacts(groups.labels);
    for (const Item* panel : groups.panels) countFacts(reader.Read(panel->member->members).labels);
    hasSigns = signs * 5 >= facts * 3;

    const Content paper = PaperOf(groups, false);
    const Items pictures = groups.pictures;
    Content lists(groups.lists.begin(), groups.lists.end());
    const bool onlyStrips = All(lists, [&](const Item* list) { return IsShortStrip(*list); });
    if (isPopup && onlyStrips) {
        SmallPopup(paper);
        return std::move(parts);
    }
    const std::string titleSign = SignOf(WordsOf(title));

    // Little to read beside lists: a band over them in a popup, notes beside the buttons on a screen.
    const int bandColumns =
        int(std::clamp<ptrdiff_t>(std::count_if(paper.begin(), paper.end(), [](const Item* i) { return !IsAlone(i); }), 1, 3));
    const bool isBand = isPopup && !lists.empty() && !paper.empty() && pictures.empty() && FlowHeight(paper, 796, bandColumns) <= 84;
    Content notes;
    if (!isPopup && !lists.empty() && pictures.empty() && paper.size() < 3 && !onlyStrips &&
        All(paper, [](const Item* item) { return item->part == PagePart::Fact; }))
        notes = paper;
    const bool hasNotes = !notes.empty();

    // ---- heading
    double headingTextEnd = 0;
    int purse = 0;
    if (isPopup) {  // a large sheet: the same order as on a screen
        const bool onlyLists = paper.empty() && pictures.empty();
        const double w = std::min(windowWidth - 2 * margin, (onlyLists || isBand) && lists.size() < 2 ? 860.0 : 1160.0);
        const double x = Rounded((windowWidth - w) / 2), inner = w - 64;
        const double listWidth =
            onlyLists || isBand || isTall ? inner : inner - Rounded(std::min(400.0, std::max(320.0, inner * 0.29))) - 24;
        const double need = isTall && !onlyLists && !isBand
                                ? ListsHeight(lists, inner) + FlowHeight(paper, inner, 1) + (pictures.empty() ? 0 : 164) + Gap
                                : std::max(ListsHeight(lists, listWidth) + (isBand ? FlowHeight(paper, inner, bandColumns) + 14 : 0),
                                           onlyLists || isBand ? 0 : FlowHeight(paper, inner * 0.29, 1) + (pictures.empty() ? 0 : 260));
        const double h = std::min(windowHeight - 56, std::max(340.0, 82 + need + (groups.buttons.empty() ? 0 : 80) + 30));
        const double top = Rounded(std::max(34.0, (windowHeight - h) * 0.44));
        Put(PartKind::Hung, x, top, w, h);
        Put(PartKind::Title, x + 70, top + 24, w - 140, 42).text = Fitted(title, w - 170, {32, 28, 26}, Face::Display, 1);
        Put(PartKind::Round, x + w - 56, top - 10, 56, 60).sign = "close";
        areaX = x + 32, areaWidth = w - 64;
        areaY = top + 82, areaBottom = top + h - 28;
    } else {
        purse = windowWidth >= 1000 ? 2 : 1;
        const double moneyWidth = purse * 180;
        Part& heading = Put(PartKind::Heading, margin, 14, windowWidth - 2 * margin, 56);
        heading.text = Fitted(title, windowWidth - 2 * margin - 72 - moneyWidth - 24, {36, 32, 28, 24}, Face::Display, 1);
        heading.purse = purse;
        heading.textWidth = Ceil(Width(heading.text.lines[0], heading.text.size, Face::Display));
        headingTextEnd = margin + 72 + heading.textWidth + 24;
        const double marks = Sum(groups.marks, 0, [&](const Item* mark) { return Width(mark->label, 18, Face::Bold) + 32; });
        if (headingTextEnd + marks < windowWidth - margin - moneyWidth)
            for (const Item* mark : groups.marks) heading.marks.push_back(mark->label);
        areaX = margin, areaWidth = windowWidth - 2 * margin;
        areaY = 90, areaBottom = windowHeight - margin;
    }

    // ---- doors, if there is nothing to list
    Content doors;
    if (lists.empty() && !isPopup) {
        const auto isDoor = [&](const Item* button) { return button->rank == 2 || (button->rank == 3 && !groups.hasPlainPrimary); };
        if (std::count_if(groups.buttons.begin(), groups.buttons.end(), isDoor) > 3) {
            std::copy_if(groups.buttons.rbegin(), groups.buttons.rend(), std::back_inserter(doors), isDoor);
            std::erase_if(groups.buttons, isDoor);
        }
    }
    const bool stripsOnPaper = !lists.empty() && onlyStrips && !isTall && !isPopup && !(paper.empty() && pictures.empty());
    const bool isSheet = (stripsOnPaper || lists.empty()) && doors.empty();
    Content content = hasNotes ? Content() : paper;
    if (stripsOnPaper) {
        for (const Item* list : lists) content.push_back(As(*list, PagePart::Tiles));
        lists.clear();
    }

    // ---- the sheet's width must be known before the actions
    constexpr double padding = 22;
    const auto isTwo = [](const Item* item) { return item->part == PagePart::Two; };
    const ptrdiff_t cells = std::count_if(content.begin(), content.end(), [](const Item* item) { return !IsAlone(item); });
    const bool pictureAtSide = isSheet && !pictures.empty() && !isTall && !content.empty();
    sheetX = areaX, sheetWidth = areaWidth;
    int columns = 1;
    double pictureWidth = 0;
    if (isSheet && !isTall && !isPopup) {
        const double room = areaBottom - (groups.buttons.empty() ? 0 : 64 + Gap) - areaY - (groups.pages ? 47 : 0);
        for (const auto& [w, c] : {std::pair{760.0, 1}, {860.0, 2}, {1040.0, 2}, {areaWidth, 3}}) {
            if (w > areaWidth) continue;
            sheetWidth = w, columns = c;
            pictureWidth = pictureAtSide ? Rounded((w - 2 * padding) * 0.38) : 0;
            const double textWidth = w - 2 * padding - (pictureWidth ? pictureWidth + 16 : 0);
            const bool fits = FlowHeight(content, textWidth, pictureWidth ? std::min(2, c) : c) <= room - 2 * padding;
            if (fits && (w - 2 * padding - pictureWidth) / c >= 240 && !(c == 1 && (cells > 5 || pictureAtSide || Any(content, isTwo))))
                break;
        }
        if (pictureWidth) columns = std::min(columns, 2);
        sheetX = Rounded((windowWidth - sheetWidth) / 2);
    } else if (isSheet) {
        columns = areaWidth > 560 && cells > 5 ? 2 : 1;
    }
    const bool isSingleList = !isPopup && !isTall && lists.size() == 1 && pictures.empty() &&
                              All(content, [](const Item* item) { return item->part == PagePart::Switch; });
    if (isSingleList && ListLook(*lists[0]) == "rows" && areaWidth > 1080) {
        sheetWidth = 1080;
        sheetX = Rounded((windowWidth - sheetWidth) / 2);
    }

    if (!groups.buttons.empty()) PutActions(content, notes, isSheet);
    for (const Item* note : notes) {  // no room beside the buttons: beside the title, else on a page after all
        const double width = NoteWidth(*note);
        if (!content.empty() || headingTextEnd + width > windowWidth - margin - purse * 180) {
            content.push_back(note);
            continue;
        }
        PutNote(*note, headingTextEnd, 18, width, 48);
        headingTextEnd += width + 12;
    }

    // ---- tabs with pages
    const size_t firstOnSheet = parts.size();
    if (groups.pages) {
        std::erase(groups.tabs, groups.pages);
        const bool onSheet = isSheet && !isPopup;
        PutTabs(*groups.pages, sheetX + (onSheet ? 14 : 0), areaY, sheetWidth - (onSheet ? 28 : 0),
                onSheet   ? "sheet"
                : isPopup ? "paper"
                          : "chips");
        areaY += onSheet ? 47 : 58;
    }
    const double areaHeight = areaBottom - areaY;
    const double p = isPopup ? 0 : padding;

    if (isSheet) {  // one sheet in the middle
        for (const Item* filter : groups.tabs)
            if (!filter->isChoice) content.push_back(As(*filter, PagePart::Choice));
        if (content.empty() && pictures.empty()) {
            if (!isPopup) Put(PartKind::Page, sheetX, areaY, sheetWidth, std::min(areaHeight, 300.0));
            Part& empty = Put(PartKind::Empty, sheetX, areaY, sheetWidth, std::min(areaHeight, 300.0));
            empty.sign = titleSign.empty() ? "lantern" : titleSign;
            empty.isPaper = true;
            return std::move(parts);
        }
        const double inner = sheetWidth - 2 * p, beside = pictureAtSide && pictureWidth ? pictureWidth + 16 : 0, textWidth = inner - beside;
        const double above = pictureAtSide || pictures.empty() ? 0 : std::min(isTall ? 300.0 : 220.0, areaHeight - 2 * p) + 14;
        const double need =
            std::min(areaHeight - 2 * p, std::max(pictureAtSide ? 260.0 : 0, above + FlowHeight(content, textWidth, columns)));
        const double h = need + 2 * p, down = isPopup ? 0 : Rounded(std::max(0.0, (areaHeight - h) * (groups.pages ? 0.3 : 0.42))),
                     y = areaY + down;
        if (groups.pages)
            for (size_t i = firstOnSheet; i < parts.size(); ++i) parts[i].y += int(down);
        if (!isPopup) Put(PartKind::Page, sheetX, y, sheetWidth, h);
        if (pictureAtSide) {
            Part& picture = Put(PartKind::Picture, sheetX + p, y + p, pictureWidth, need, pictures[0]);
            picture.sign = !pictures[0]->sign.empty() ? pictures[0]->sign : titleSign.empty() ? "lantern" : titleSign;
        } else if (!pictures.empty()) {
            Put(PartKind::Picture, sheetX + p, y + p, inner, above - 14, pictures[0]).sign =
                pictures[0]->sign.empty() ? "lantern" : pictures[0]->sign;
        }
        if (!content.empty()) Column(content, sheetX + p + beside, y + p + above, textWidth, need - above, columns);
        return std::move(parts);
    }

    double listX = sheetX, listWidth = sheetWidth, listY = areaY;
    if (isBand) {
        listY = Flow(paper, areaX, areaY, areaWidth, bandColumns) + 14;
    } else if (!content.empty() || !pictures.empty()) {  // page at the left, above in an upright window
        if (isTall) {
            const Item* picture = pictures.empty() ? nullptr : pictures[0];
            const double inner = areaWidth - 2 * p, above = picture ? 150 + 14 : 0;
            const int c = cells > 2 ? 2 : 1;
            const double h = std::min(areaHeight * 0.5, above + FlowHeight(content, inner, c) + 2 * p);
            if (!isPopup) Put(PartKind::Page, areaX, areaY, areaWidth, h);
            if (picture)
                Put(PartKind::Picture, areaX + p, areaY + p, inner, 150, picture).sign = picture->sign.empty() ? "lantern" : picture->sign;
            if (!content.empty()) Column(content, areaX + p, areaY + p + above, inner, h - 2 * p - above, c);
            listY = areaY + Rounded(h) + Gap;
        } else {
            double w = Rounded(std::min(400.0, std::max(320.0, areaWidth * 0.29)));
            int c = 1;
            const double innerHeight = areaHeight - 2 * p;
            if (FlowHeight(content, w - 2 * p, 1) + (pictures.empty() ? 0 : 134) > innerHeight || Any(content, isTwo)) {
                w = Rounded(std::min(areaWidth * 0.46, 600.0));
                c = 2;
            }
            size_t lead = 0;  // captions and texts at the beginning
            while (lead < content.size() && (content[lead]->part == PagePart::Caption || content[lead]->part == PagePart::Text)) ++lead;
            const bool isSmallPicture = c == 2 && !pictures.empty() && lead > 0;
            if (isSmallPicture) {
                Item* beside = reader.Copy(*pictures[0]);
                beside->part = PagePart::Beside;
                beside->a.assign(content.begin(), content.begin() + ptrdiff_t(lead));
                content.erase(content.begin(), content.begin() + ptrdiff_t(lead));
                content.insert(content.begin(), beside);
            }
            const double inner = w - 2 * p, rest = innerHeight - FlowHeight(content, inner, c) - 14;
            const Item* picture = isSmallPicture || pictures.empty() ? nullptr : pictures[0];
            const bool hasPicture = picture || (rest > 150 && !isPopup && !isSmallPicture);  // what is left is better filled than bare
            const double pictureHeight = hasPicture ? Rounded(std::max(120.0, std::min(rest, isPopup ? 260.0 : 999.0))) : 0;
            if (!isPopup) Put(PartKind::Page, areaX, areaY, w, areaHeight);
            if (hasPicture) {
                const std::string& sign = picture ? picture->sign : !lists.empty() && !lists[0]->sign.empty() ? lists[0]->sign : titleSign;
                Put(PartKind::Picture, areaX + p, areaY + p, inner, content.empty() ? innerHeight : pictureHeight, picture).sign =
                    sign.empty() ? "lantern" : sign;
            }
            const double above = pictureHeight ? pictureHeight + 14 : 0;
            if (!content.empty()) Column(content, areaX + p, areaY + p + above, inner, innerHeight - above, c);
            listX = areaX + w + (isPopup ? 24 : Gap);
            listWidth = areaWidth - w - (isPopup ? 24 : Gap);
        }
    }

    if (!doors.empty()) {
        const std::optional<PlannedCell> best =
            BestCell(int(doors.size()), listWidth, areaBottom - listY, Gap, {{"door", 0.9, 2}}, 96, 240);
        const PlannedCell cell = best ? *best : PlannedCell{Rounded((listWidth - 48) / 4), 96, 4, "door", {}};
        const double left = listX + Rounded((listWidth - cell.columns * cell.width - (cell.columns - 1) * Gap) / 2);
        for (size_t i = 0; i < doors.size(); ++i) {
            const int column = int(i) % cell.columns, row = int(i) / cell.columns;
            Part& door = Put(PartKind::Door, left + column * (cell.width + Gap), listY + row * (cell.height + Gap), cell.width, cell.height,
                             doors[i]);
            door.text = Fitted(doors[i]->label, cell.width - 24, {22, 20, 18}, Face::Bold, 2);
            door.sign = doors[i]->sign.empty() ? "star" : doors[i]->sign;
            door.isOff = doors[i]->isOff;
        }
        return std::move(parts);
    }
    const double room = areaBottom - listY;
    PutLists(lists, listX, listY, listWidth, isSingleList ? std::min(room, std::max(280.0, ListsHeight(lists, listWidth))) : room);
    return std::move(parts);
}

}  // namespace

const char* NameOf(PartKind kind) {
    static const char* const names[] = {"hung",  "page",    "panel", "view",  "title",   "heading", "marks", "note",   "button",
                                        "round", "door",    "tabs",  "text",  "caption", "fact",    "gauge", "slider", "switch",
                                        "field", "picture", "arrow", "tiles", "faces",   "cards",   "rows",  "empty",  "icon",
                                        "face",  "tile",    "name",  "sub",   "value",   "next",    "toggle"};
    return names[size_t(kind)];
}

std::vector<Part> Plan(const Declaration& declaration, const PlanOptions& options) { return Planner(declaration, options).Run(); }

}  // namespace content
