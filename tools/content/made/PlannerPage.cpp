/*
 * Turns the groups read from a page into a flat list of placed parts, measured and rounded.
 * PaperOf puts items in reading order, Column decides whether they fit their box or need a
 * scrolling view, and Flow breaks them into lines and hands each item to PutItem, which appends
 * parts through Put. Heights are worked out beforehand by HeightOf and FlowHeight, so a change to
 * how an item is drawn needs the same change in how it is measured. The number of the open view is
 * shared state: Put stamps it on each part, so a view has to be opened before its content and
 * closed after it.
 */
#include "tools/content/made/Planner.h"

namespace content::made {

// Returns a reference into the growing list, so fill in the part before the next Put, which may
// move the list's storage. Without an item the part has no member name and a null item, as with
// captions and arrows.
Part& Planner::Put(PartKind kind, double x, double y, double w, double h, const Item* item) {
    Part part;
    part.kind = kind;
    part.x = Rounded(x), part.y = Rounded(y), part.width = Rounded(w), part.height = Rounded(h);
    part.inView = openView;
    if (item) part.member = item->name;
    part.item = item;
    parts.push_back(std::move(part));
    return parts.back();
}

int Planner::OpenView(double x, double y, double w, double h, double full) {
    // Cleared first so that the view's own part is not marked as lying in a view. Parts put after
    // this call carry the new number until openView is set back to 0.
    openView = 0;
    Part& view = Put(PartKind::View, x, y, w, h);
    view.view = openView = ++viewCount;
    view.full = Rounded(full);
    // An index instead of a reference, since it stays right while more parts are appended.
    return int(parts.size()) - 1;
}

// ---------------------------------------------------------------- small parts

int Planner::ButtonWidth(const Item& button) const {
    const bool isPrimary = button.look == "primary";
    double width = Width(button.label, isPrimary ? 24 : 22, Face::Bold) + 56;
    if (isPrimary && !button.sign.empty() && !button.cost) width += 38;
    if (button.cost) width += Width(button.cost->text, 20, Face::Bold) + 58;
    // Rounds up to a multiple of 8, then clamps. A plain button whose label measures 130 needs 186
    // and gets 192; a primary one with the same label and no sign or cost gets its minimum of 240.
    return std::min(380, std::max(isPrimary ? 240 : 152, Ceil(width / 8) * 8));
}

Part& Planner::PutButton(const Item& button, std::string_view look, double x, double y, double w, double h) {
    const bool isPrimary = look == "primary";
    double taken = 32;
    // A cost takes the room even when the button is off, so the lock's 34 is reserved only for
    // buttons without a cost.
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
    // A leading plus in the data is cut off before one is added, so \"5\" and \"+5\" both end up
    // as \" +5\".
    if (!fact.plus.empty()) text += " +" + fact.plus.substr(fact.plus[0] == '+' ? 1 : 0);
    return text;
}

bool Planner::FactNeedsTwoLines(const Item& fact, double width) const {
    // Takes 74 off the width, so at 300 wide the label and value together may measure 226 before
    // the fact needs two lines. PutItem reserves the first 62 of these and leaves 10 between label
    // and value, so a fact that passes here has its label fit at full size.
    return Width(fact.label, 20, Face::Regular) + Width(FactText(fact), 20, Face::Bold) > width - 14 - 34 - 14 - 12;
}

// Below 320 a slider, or a gauge with text, takes two lines without measuring. Otherwise the
// label, the bar of at least 150 and, for a slider with text, another 50 have to fit side by side.
bool Planner::GaugeNeedsTwoLines(const Item& gauge, double width) const {
    const bool isSlider = gauge.part == PagePart::Slider, hasText = !gauge.text.empty();
    if (width < 320 && (isSlider || hasText)) return true;
    const double bar = std::max(150.0, hasText ? Width(gauge.text, 18, Face::Bold) + 60 : 0);
    return Width(gauge.label, 20, Face::Regular) + (isSlider && hasText ? 50 : 0) + bar > width;
}

int Planner::StripRows(const Item& list, double width) const {
    // A tile is 80 wide with 12 between, and the last one needs no gap, hence the added 12. At 356
    // wide this gives 368 / 92 = 4 columns, so 9 entries would need 3 rows and are held to 2. An
    // empty list gives 0 rows.
    return std::min(2, Ceil(double(list.Count()) / std::max(1, Floor((width + 12) / 92))));
}

// The height has to match what PutItem draws for the same item and width. Two and Beside measure
// their inner content through FlowHeight, which comes back here for each inner item.
double Planner::HeightOf(const Item& item, double width) const {
    switch (item.part) {
        case PagePart::Fact:
            return FactNeedsTwoLines(item, width) ? 72 : 52;
        case PagePart::Switch:
            // Tall only if the label overflows at both sizes that PutItem offers; one that fits at
            // 18 keeps the lower row.
            return Width(item.label, 20, Face::Regular) > width - 140 && Width(item.label, 18, Face::Regular) > width - 140 ? 64 : 52;
        case PagePart::Field:
        case PagePart::Choice:
            return 86;
        case PagePart::Gauge:
        case PagePart::Slider:
            return GaugeNeedsTwoLines(item, width) ? 62 : 48;
        case PagePart::Text:
            // Uses the same width, size and line limit as PutItem, so the lines counted here are
            // the lines drawn, at 28 each.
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
            // On one line the label gets what the value leaves over, so the value is fitted first.
            // This also has to be read before the value is moved into the part.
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
            // Measured after fitting, with the size the label really got, not the one first tried.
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
            // The caption is finished before PutTabs appends its own part. The tabs start 32 lower
            // and are 48 high, which ends at 80 of the 86 that HeightOf reserves.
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
            // The last row has no gap below it: 2 rows take 2 * 92 - 12 = 172. Starting 36 down,
            // they end at 208 within the 218 from HeightOf.
            Part& part = Put(item.look == "cards" ? PartKind::Faces : PartKind::Tiles, x, y + 36, w, rows * 92 - 12, &item);
            // What can be shown, against the full number kept in part.all: with 4 columns and 2
            // rows, 9 entries give a count of 8 and an all of 9.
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
            // The 44 between the columns holds 8, the arrow's 28 and 8 again. At 444 wide the
            // columns take 200 each, the arrow runs from 208 to 236 and the right column starts at
            // 244.
            Put(PartKind::Arrow, x + column + 8, y + h / 2 - 14, 28, 28);
            break;
        }
        case PagePart::Beside: {
            // The picture's 112 plus 14 of space make the 126 by which the content moves right;
            // HeightOf subtracts the same 126 and never goes below 112.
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
    // Captures size and padding by reference, so it follows the step being tried. After the loop
    // it still gives widths for the step that was settled on, which is why the tabs below add up
    // to sum.
    const auto widthOf = [&](const std::string& key) { return std::max(56, Ceil(Width(KeyText(key), size, Face::Bold)) + 2 * padding); };
    for (const auto& [nextSize, nextPadding] : {std::pair{20, 20}, {20, 14}, {18, 12}}) {
        size = nextSize, padding = nextPadding;
        // Each key adds a gap after itself, and starting at -gap cancels the one after the last.
        // Tabs of 110, 130 and 100 with a gap of 6 make 352.
        sum = int(Sum(keys, -gap, [&](const std::string& key) { return widthOf(key) + gap; }));
        if (sum <= w) break;
    }
    // Without a value the first key counts as open.
    const std::string open = tabs.Value().kind != MemberValue::Kind::None ? tabs.Value().Shown() : keys.empty() ? "" : keys[0];
    Part& part = Put(PartKind::Tabs, x, y, std::min(w, double(sum)), 48, &tabs);
    part.look = form;
    // Zero means the tabs fit; otherwise this is the full length to scroll through, while the part
    // itself is only w wide.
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
        // Looking at the first item of the last line is enough, because an item that stands alone
        // has no neighbours and switches never share a line with other kinds. With 2 columns,
        // three facts and a switch become two facts, one fact, one switch. No line is ever empty,
        // which GapAfter relies on.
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

// Walks the lines exactly as Flow does, without putting anything. The gap is added before the next
// line, so none remains after the last, and empty content has height 0.
double Planner::FlowHeight(const Content& content, double width, int columns) const {
    const double cell = (width - 8 * (columns - 1)) / columns;
    double y = 0, gap = 0;
    for (const Content& line : Lines(content, columns)) {
        y += gap + Largest(line, [&](const Item* item) { return HeightOf(*item, IsAlone(item) ? width : cell); });
        gap = GapAfter(line);
    }
    return y;
}

// Items that share a line get the height of the tallest, so their boxes line up. Returns the y
// just below the last line, or the y passed in when there is no content.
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
    // The content is measured again at 18 less, as narrower text may break into more lines; the
    // view's full height has to come from the width that Flow then uses.
    OpenView(x, y, w, h, FlowHeight(content, w - 18, columns));
    Flow(content, x, y, w - 18, columns);
    // Closes the view, or parts put later elsewhere on the page would be marked as scrolling with
    // it.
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
        // Pairs two panels whose words are the same once the before and after words are taken out.
        // If those lists held \"before\" and \"after\", then {before, stats} and {after, stats}
        // would both leave {stats} and match. The first match is taken.
        if (BeforeWords.HasAny(panel->words))
            for (const Item* other : panels)
                if (!after && other != panel && AfterWords.HasAny(other->words) && Without(other->words, AfterWords) == rest) after = other;
        if (after) {  // two columns and an arrow
            // Keeps the partner from being handled again when the loop reaches it.
            done.push_back(after);
            Groups afterSub = reader.Read(after->member->members);
            const auto column = [&](const Groups& from, const Item* panelOf, const Item* heading, const Content& texts) {
                Content made;
                const Item* picture = !from.pictures.empty() ? from.pictures[0] : !from.icons.empty() ? from.icons[0] : nullptr;
                if (picture) {
                    // Items are held as const, so one that needs another kind, height or sign is
                    // copied first.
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
        // Only a lone panel at the top level gives up its picture, and only if the page has none
        // yet. In this case the picture's own sign wins, and the panel's fills in when it is
        // empty.
        if (picture && panels.size() == 1 && !inPanel && of.pictures.empty()) {  // becomes the page's picture
            Item* face = reader.Copy(*picture);
            if (face->sign.empty()) face->sign = panel->sign;
            of.pictures.push_back(face);
            content.push_back(caption);
            content.insert(content.end(), body.begin(), body.end());
        } else {
            // The caption is left out for a single top-level panel with nothing above it.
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
        // The inner PaperOf call has already added the buttons of deeper panels to sub, so they
        // rise one level at a time.
        of.buttons.insert(of.buttons.end(), sub.buttons.begin(), sub.buttons.end());
    }
    for (const Item* item : of.labels) content.push_back(As(*item, PagePart::Fact));
    for (const Item* item : of.gauges) content.push_back(As(*item, PagePart::Gauge));
    for (const Item* item : of.sliders) content.push_back(As(*item, PagePart::Slider));
    for (const Item* item : of.toggles) content.push_back(As(*item, PagePart::Switch));
    for (const Item* item : of.tabs)
        if (item->isChoice || inPanel) content.push_back(As(*item, PagePart::Choice));
    for (const Item* item : of.inputs) content.push_back(As(*item, PagePart::Field));
    // Lists become tiles only inside a panel, and empty ones are skipped. At the top level they
    // are left in the groups.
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

}  // namespace content::made
