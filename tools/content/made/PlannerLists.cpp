/*
 * Chooses how lists look and lays them out as panels of tiles, cards or rows. PutLists takes an
 * area, puts the filter tabs on top, has Arrange split the lists into low strips and large lists,
 * and calls PutList for each. PutList asks ListLook for the form, sizes the cells with BestCell or
 * Row, and adds the parts to the planner. ListsHeight and WantedHeight measure the same layout
 * without placing panels, so their fixed numbers have to change together with those in PutList and
 * PutLists. The pager flag in groups is shared: the first list put down takes the pager.
 */
#include "tools/content/made/Planner.h"

namespace content::made {

/// The cell that shows `count` things largest in a space.
struct CellShape {
    const char* form;
    // A cell outside these limits loses width or height until it is back at the nearer limit; it
    // is not rejected for that.
    double least, most;  // width by height
    // Multiplies the area in the comparison only, so a form can win although its cells are
    // somewhat smaller.
    double liking = 1;
};
// Tries each number of columns for each shape and keeps the largest weighted cell. For 6 doors in
// 1000 by 400 with a gap of 16, three columns give two lines of 322 by 192, which beats 238 by 192
// in four columns. The result is empty when count is 0 or when all cells come out lower than
// `lowest`, so callers need a fallback.
static std::optional<PlannedCell> BestCell(int count, double width, double height, double gap, std::initializer_list<CellShape> shapes,
                                           double lowest, double highest) {
    std::optional<PlannedCell> best;
    double bestArea = 0;
    for (const CellShape& shape : shapes) {
        for (int columns = 1; columns <= count; ++columns) {
            const int rows = (count + columns - 1) / columns;
            double w = (width - gap * (columns - 1)) / columns, h = (height - gap * (rows - 1)) / rows;
            if (w / h > shape.most) w = h * shape.most;
            if (w / h < shape.least) h = w / shape.least;
            // The cap on height comes after the limits of the shape, so the width has to be cut
            // again or the cell would become too wide for its new height.
            if (h > highest) {
                h = highest;
                w = std::min(w, h * shape.most);
            }
            if (h < lowest) continue;
            // A grid without holes in its last line gets 8 percent more weight, so 6 things prefer
            // 3 by 2 over a slightly larger cell that leaves places empty.
            const double area = w * h * (columns * rows == count ? 1.08 : 1) * shape.liking;
            // On a tie the earlier candidate stays: the shape listed first, and within it fewer
            // columns.
            if (best && area <= bestArea) continue;
            best = PlannedCell{Floor(w), Floor(h), columns, shape.form, {}};
            bestArea = area;
        }
    }
    return best;
}

PlannedCell Planner::DoorCell(int count, double w, double h) {
    const std::optional<PlannedCell> best = BestCell(count, w, h, Gap, {{"door", 0.9, 2}}, 96, 240);
    // Where no door reaches a height of 96, four columns of that height are used whatever the
    // space; 48 is the three gaps of 16 between them.
    return best ? *best : PlannedCell{Rounded((w - 48) / 4), 96, 4, "door", {}};
}

/// Tiles, cards or rows: by what the records have to say, then by the name, then by the type.
std::string Planner::ListLook(const Item& list) {
    if (!list.look.empty()) return list.look;
    if (list.member->of) {
        static const WordSet plain("count num amount level name");
        // A copy, because the declaration itself must stay as it is; the samples and their reader
        // are needed only until the groups are counted.
        std::vector<DeclaredMember> samples = *list.member->of;  // as if every member had something to show
        for (DeclaredMember& sample : samples) {
            if (sample.value.kind == MemberValue::Kind::None) sample.value = "1";
            if (!sample.count) sample.count = 1;
            if (sample.members.empty()) sample.members.resize(1);
        }
        MemberReader sampleReader(options.text);
        const Groups record = sampleReader.Read(samples);
        // Anything here needs room that a tile or card does not have. Pictures, icons and panels
        // are not counted, as a tile can stand for them.
        size_t more = record.lists.size() + record.gauges.size() + record.buttons.size() + record.paragraphs.size() + record.toggles.size();
        // Prices and plain words such as name or count do not force rows. A record of name, count
        // and price leaves `more` at 0, and the words of the list then decide.
        for (const Item* label : record.labels) more += !CostWords.HasAny(label->words) && !plain.HasAny(label->words);
        if (more > 0) return "rows";
    }
    static const WordSet notTypes("ui list");
    // Words such as "ui" and "list" say nothing about the look, so they are dropped before the
    // type is compared.
    const Words type = Without(WordsOf(list.member->type), notTypes);
    // Of the list's own words only the head counts, while any word of the type will do. Tiles are
    // asked for before cards, so they win where both match.
    const auto is = [&](const WordSet& words) { return words.Has(Head(list.words)) || words.HasAny(type); };
    return is(TileWords) ? "tiles" : is(CardWords) ? "cards" : "rows";
}

// False where the members of the record are unknown. Arrange, PutList and WantedHeight all rely on
// it, so that a priced list is taller in each of them.
bool Planner::HasPrices(const Item& list) {
    return list.member->of && Any(*list.member->of, [](const DeclaredMember& member) { return CostWords.HasAny(WordsOf(member.name)); });
}

/// One record as a row: picture, two texts, numbers, strips of tiles, buttons. What has no room is left out from the middle.
PlannedCell Planner::Row(const Item& list, int width) {
    // Parts are placed relative to the row's own corner. The height of 72 holds for records with
    // unknown members; other records may raise it below.
    PlannedCell cell{width, 72, 1, "row", {}};
    // The returned reference points into cell.parts and holds only until the next put, which may
    // move the vector.
    const auto put = [&](PartKind kind, int x, int y, int w, int h, const Item* item = nullptr) -> Part& {
        Part part;
        part.kind = kind;
        part.x = x, part.y = y, part.width = w, part.height = h;
        if (item) part.member = item->name;
        part.item = item;
        cell.parts.push_back(std::move(part));
        return cell.parts.back();
    };
    // Nothing is known of the record, so the row gets fixed places for a picture, a name, a second
    // text and an arrow, without items behind the texts.
    if (!list.member->of) {
        put(PeopleWords.HasAny(list.words) ? PartKind::Face : PartKind::Icon, 8, 6, 56, 60).sign = list.sign;
        put(PartKind::Name, 76, 12, width - 120, 24).text.size = 20;
        put(PartKind::Sub, 76, 38, width - 120, 22).text.size = 18;
        put(PartKind::Next, width - 34, 26, 20, 20);
        return cell;
    }

    static const WordSet persons("actor hero team user member guild unit"), faces("portrait actor hero"), names("name title subject");
    const Groups record = reader.Read(*list.member->of);
    // Wider rows take more strips: three above 860, two above 700, otherwise one. Further lists of
    // the record are not shown.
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
    // Labels from nested panels go behind the record's own, so the record's own label wins when
    // name and second text are searched from the front.
    for (const Item* panel : record.panels) {
        const Groups sub = reader.Read(panel->member->members);
        labels.insert(labels.end(), sub.labels.begin(), sub.labels.end());
    }
    const Item* name = nullptr;
    for (const Item* label : labels)
        if (!name && names.HasAny(label->words)) name = label;
    // Without a label that is named like a title, the first one serves as name. It is then erased
    // from the labels so that it does not appear again as a value.
    if (!name && !labels.empty()) name = labels[0];
    std::erase(labels, name);
    const Item* sub = nullptr;
    for (const Item* label : labels)
        if (!sub && (LongWords.HasAny(label->words) || !IsNumber(label->Value().Shown()))) sub = label;
    // With no text to show, a number may fill the second line, but only if few labels are left and
    // no gauge needs that line.
    if (!sub && labels.size() <= 2 && record.gauges.empty() && !labels.empty()) sub = labels[0];
    std::erase(labels, sub);

    const int height = cell.height = strips.empty() ? 72 : 80;
    // From here the free room lies between x and end: the picture moves x to the right, and
    // everything else is taken off at end. The order of the steps is therefore the order of
    // priority, and the name gets what remains.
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
        // Buttons are taken from the back of the list and placed from the right, so they keep
        // their order on the screen.
        const Item& button = *record.buttons[record.buttons.size() - 1 - i];
        FittedText text = Fitted(button.label, 160, {20, 18}, Face::Bold, 1);
        const int w = Rounded(std::max(96.0, Ceil(Width(text.lines[0], text.size, Face::Bold)) + 36 +
                                                 (button.cost ? Width(button.cost->text, 18, Face::Bold) + 34 : 0)));
        // A button that would leave less than 80 for the texts is skipped, not the end of the
        // loop, since the next one may be narrower.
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
    // The arrow appears only where the record has neither buttons nor toggles, even if those found
    // no room.
    if (!buttonCount && record.toggles.empty()) {
        put(PartKind::Next, end - 22, Rounded(height / 2.0 - 10), 20, 20);
        end -= 34;
    }

    // In a row 600 wide with a picture, x is 76 and the share is 204, so strips and values must
    // stay right of 280.
    const double least = x + std::min(220.0, width * 0.34);  // the name keeps this much
    for (size_t i = strips.size(); i-- > 0;) {
        const Item& strip = *strips[i];
        // Each entry takes 64, a tile of 56 and a gap of 8; the part is 8 narrower because the
        // last gap is not needed. `all` keeps the full number, so a shortened strip can be
        // recognized.
        const int count = std::min(strip.Count(), Floor((end - least) / 64));
        if (count < 1) break;
        end -= count * 64;
        Part& part = put(CardWords.Has(Head(strip.words)) ? PartKind::Faces : PartKind::Tiles, end, 12, count * 64 - 8, 56, &strip);
        part.count = count;
        part.all = strip.Count();
        end -= 16;
    }
    // At most two values, the second placed first so that the first ends up left of it. The loop
    // stops at the first one that would cut into the room of the name.
    for (size_t i = std::min<size_t>(2, labels.size()); i-- > 0;) {
        const Item& label = *labels[i];
        const std::string value = label.Value().Shown();
        // A time is shown without its label.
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
        // With a second line the name moves up by 25 from the middle instead of 13, which would
        // center its height of 26.
        const bool hasSecond = sub || !record.gauges.empty();
        Part& part = put(PartKind::Name, x, Rounded(height / 2.0 - (hasSecond ? 25 : 13)), textWidth, 26, name);
        part.text.size = 20;
        part.value = name->Value();
    }
    // A gauge takes the second line before any text, so `sub` is not shown where both exist.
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
    // Both forms of a strip leave 84, one line of tiles: 120 less two paddings beside the heading,
    // or 148 less heading and padding below it. Arrange sets those two heights.
    const double innerWidth = w - 2 * padding, innerHeight = side ? 84 : h - heading - padding;
    const std::string look = ListLook(list);
    const bool isPriced = HasPrices(list), hasPager = groups.hasPager && !groups.isPagerUsed;
    // Marked as used at once, so only the first list put down shows the pager and the order of the
    // calls decides which one that is.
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
        // A tile of 84 and its gap make 96; 12 is added because the last tile has no gap. At 600
        // wide without a side heading, 598 / 96 gives 6 columns.
        const int columns = std::max(1, Floor((cellsWidth - (side ? 0 : 14) + 12) / 96));
        cell = {84, isPriced ? 112 : 84, columns, isPriced ? "priced" : SkillWords.Has(Head(list.words)) ? "skill" : "tile", {}};
    } else if (look == "cards") {
        // First a size at which all cards are visible without scrolling. Standing cards are
        // weighted by 1.25, so lying ones must be clearly larger to win.
        const std::optional<PlannedCell> best =
            BestCell(count, innerWidth, innerHeight, 12, {{"standing", 0.72, 0.8, 1.25}, {"lying", 1.15, 1.75}}, 116, 190);
        if (best) {
            cell = *best;
        } else {
            // No size fits, so the cards scroll and 18 is kept free at the right. At 600 wide this
            // gives 4 columns of 136 by 174.
            const int columns = std::max(1, Floor((innerWidth - 18 + 12) / 140)),
                      width = Floor((innerWidth - 18 - 12 * (columns - 1)) / columns);
            cell = {width, Floor(width * 1.28), columns, "standing", {}};
        }
    } else {
        const int columns = innerWidth > 860 && !list.member->of ? 2 : 1;
        const int full = Floor((innerWidth - 12 * (columns - 1)) / columns);
        // Counts rows of 72 with a gap of 8; the 8 on the right side stands for the gap that the
        // last row does not have.
        const bool fits = Ceil(double(count) / columns) * 80 <= innerHeight + 8;
        // When the rows scroll, 18 must stay free in total: 9 from each of two columns, or all of
        // it from a single one.
        cell = Row(list, fits ? full : full - (columns > 1 ? 9 : 18));
        cell.columns = columns;
    }

    int near = 0;
    if (look == "tiles" && !isPriced && innerHeight < 110 && count > cell.columns) {  // a strip: a little smaller rather than scrolling
        // Puts all tiles in one line with gaps of 8. Seven tiles in 600 become 78 wide and take
        // 594 together; below 64 the strip keeps its size and scrolls.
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
        // Spreads the spare width over the gaps, within limits. Six tiles in 600 leave 96 for five
        // gaps, so each becomes 19. A list that does not fill its first line keeps 12, or it would
        // look torn apart.
        const double spread = (cellsWidth - (scrolls ? 18 : 0) - cell.columns * cell.width) / (cell.columns - 1);
        gapX = Floor(std::max(12.0, std::min(look == "cards" ? 28.0 : 22.0, spread)));
    }
    Part& part = Put(look == "tiles"   ? PartKind::Tiles
                     : look == "cards" ? PartKind::Cards
                                       : PartKind::Rows,
                     cellsX, cellsY, cellsWidth, innerHeight, &list);
    part.count = count;
    // The cell is moved away here, so everything derived from it must be computed before.
    part.cell = std::move(cell);
    part.gapX = gapX, part.gapY = gapY;
    // 0 says that the list does not scroll.
    part.full = scrolls ? full : 0;
}

/// The height at which a list shows everything.
double Planner::WantedHeight(const Item& list, double width) {
    // Takes off the padding at both sides, as PutList does; the 64 in the sums below is its
    // heading and lower padding.
    const double inner = width - 36;
    const int count = list.Count();
    if (!count) return 240;
    const std::string look = ListLook(list);
    if (look == "tiles") return 64 + Ceil(double(count) / std::max(1, Floor((inner + 12) / 96))) * (HasPrices(list) ? 122 : 96) - 10;
    if (look == "cards") return 64 + Ceil(double(count) / std::max(1, Floor((inner + 12) / 140))) * 180 - 12;
    // The row is laid out only for its height, which depends on whether the record has strips.
    return 64 + Ceil(double(count) / (inner > 860 && !list.member->of ? 2 : 1)) * (Row(list, Floor(inner)).height + 8) - 8;
}

/// Strips of tiles come first, as many beside each other as fit; the others share the rest.
Planner::Arrangement Planner::Arrange(const Content& lists, double width) {
    // Needs at least one list, as the first is read when none counts as large. `large` is then
    // never empty, and the callers divide by its size.
    Arrangement made;
    for (const Item* list : lists)
        if (ListLook(*list) != "tiles" || lists.size() == 1 || HasPrices(*list)) made.large.push_back(list);
    if (made.large.empty()) {
        // With nothing but strips, the longest list becomes the large one and fills the remaining
        // height; among equals the first is taken.
        const Item* longest = lists[0];
        for (const Item* list : lists)
            if (list->Count() > longest->Count()) longest = list;
        made.large.push_back(longest);
    }
    for (const Item* list : lists) {
        if (std::find(made.large.begin(), made.large.end(), list) != made.large.end()) continue;
        const double label = Ceil(Width(list->label, 20, Face::Bold));
        // Room for the label or for up to 8 tiles, at least 190, but never more than the whole
        // width. Five tiles ask for 504, so two such lists need 1024 with their gap.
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
        // The heading goes to the left only if the list is alone in its strip and all its tiles
        // still fit beside it, which makes the strip 28 lower.
        strip.side = strip.lists.size() == 1 && side + 36 + list->Count() * 96 <= width ? side : 0;
        strip.height = strip.side ? 120 : 148;
        made.stripsHeight += strip.height + Gap;
    }
    return made;
}

// Lists stand beside each other when each gets 380 in width, or already from 290 if stacking would
// leave each less than 224 in height.
bool Planner::StandBeside(size_t count, double w, double h) {
    const double n = double(count), width = (w - Gap * (n - 1)) / n;
    return count > 1 && (width >= 380 || ((h - Gap * (n - 1)) / n < 224 && width >= 290));
}

double Planner::ListsHeight(const Content& lists, double width) {
    const Arrangement arrangement = Arrange(lists, width);
    const size_t count = arrangement.large.size();
    // The real height is not known yet. At 460 even two stacked lists get only 222 each, below the
    // limit of 224, so here 290 in width is enough to stand beside each other.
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
        // The first filter is always put down; later ones are dropped once less than 200 is left
        // in the line.
        if (at > x && at + 200 > x + w) break;
        at += PutTabs(*filter, at, y, x + w - at, isPopup ? "paper" : "chips") + 20;
    }
    if (hasFilters) y += 58;

    const Arrangement arrangement = Arrange(lists, w);
    const size_t count = arrangement.large.size();
    const double height = bottom - y - arrangement.stripsHeight;
    const bool beside = StandBeside(count, w, height);
    const double each = beside ? height : (height - Gap * double(count - 1)) / double(count);
    // Below 170 a list would show too little, so one view scrolls strips and lists together and
    // each list gets its wanted height instead of a share.
    const bool scrolls = each < 170;  // all of them together
    int view = -1;
    if (scrolls) {
        // Kept as an index and not as a reference, because the lists put down next add to `parts`.
        // The full length is filled in once it is known.
        view = OpenView(x, y, w, bottom - y, 0);
        w -= 18;
    }
    const double top = y;
    for (const Strip& strip : arrangement.strips) {
        // Spare width is shared equally. It can be negative, as the strips were arranged before
        // the 18 for scrolling was taken off; the lists then shrink a little to stay inside.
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
    // Lists beside each other leave y in place, so it moves once, past the tallest, to make the
    // full length right.
    if (beside) y += (scrolls ? Largest(arrangement.large, [&](const Item* list) { return WantedHeight(*list, width); }) : each) + Gap;
    if (view >= 0) {
        parts[size_t(view)].full = Rounded(y - Gap - top);
        // Back to no view, so that what is put down after the lists does not belong to this one.
        openView = 0;
    }
}

}  // namespace content::made
