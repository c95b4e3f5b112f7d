/*
 * Computes where each part of a declared screen or popup stands and how large it is. Run reads the
 * members into groups, then places heading, actions, notes and tabs, and gives what is left to a
 * sheet, to a page with lists, or to doors. The steps share one free rectangle (areaX, areaY,
 * areaWidth, areaBottom), which each shrinks for those after it, and they move items between
 * content, notes, doors and lists, so their order matters. A popup whose lists are short strips
 * takes a path of its own that sizes the sheet to its content.
 */
#include "tools/content/made/Plan.h"

#include "tools/content/made/Planner.h"

namespace content::made {

static constexpr double Padding = 22;  // inside a sheet of paper
// ChooseSheetWidth reserves this height before PutActions uses it, so both must share the
// constant.
static constexpr double ActionsHeight = 64;

// Returns a reference to one of its arguments. A literal passed as `otherwise` becomes a
// temporary, so the result must be copied within the same expression, as the callers do by
// assigning it to a part's sign.
static const std::string& Either(const std::string& sign, const std::string& otherwise) { return sign.empty() ? otherwise : sign; }
static const std::string Lantern = "lantern";

// The parts are moved out at the end, so a planner can run only once.
std::vector<Part> Planner::Run() {
    ReadMembers();
    if (isPopup && hasOnlyStrips) {
        PutSmallPopup();
        return std::move(parts);
    }
    if (isPopup) PutLargePopup();
    else PutHeading();
    SortContent();
    ChooseSheetWidth();
    if (!groups.buttons.empty()) PutActions();
    PutLeftNotes();
    // Marks where the tabs begin among the parts, because PutSheet settles its vertical position
    // later and has to move them along.
    const size_t firstTab = parts.size();
    if (groups.pages) PutPageTabs();
    if (isSheet) {
        PutSheet(firstTab);
        return std::move(parts);
    }

    const double width = sheetWidth;
    // Content stands in a low band over the lists, above them in an upright window, or beside
    // them. With neither content nor pictures the lists take the width chosen for the sheet.
    if (isBand) areaY = Flow(paper, areaX, areaY, areaWidth, bandColumns) + 14;
    else if (content.empty() && groups.pictures.empty()) areaX = sheetX, areaWidth = width;
    else if (isTall) PutPageAboveLists();
    else PutPageBesideLists();
    if (!doors.empty()) {
        // Doors exist only where there were no lists, so nothing remains to be placed after them.
        PutDoors();
        return std::move(parts);
    }
    const double room = areaBottom - areaY;
    // A single list is only as high as it needs, but at least 280 if there is room: one that needs
    // 150 gets 280. Otherwise the lists get the whole remaining height.
    PutLists(lists, areaX, areaY, areaWidth, isSingleList ? std::min(room, std::max(280.0, ListsHeight(lists, areaWidth))) : room);
    return std::move(parts);
}

void Planner::ReadMembers() {
    std::vector<const DeclaredMember*> members;
    const DeclaredMember* titleMember = nullptr;
    for (const DeclaredMember& member : declaration.members) {
        const Item* item = reader.Understood(member);
        // Only the first label whose sole word is "title" is taken out of the members. It is left
        // out even when the declaration has a title of its own, which then wins.
        if (!titleMember && item->kind == MemberKind::Label && item->words == Words{"title"}) titleMember = &member;
        else members.push_back(&member);
    }
    title = declaration.title;
    if (title.empty() && titleMember && titleMember->value.IsTrue()) title = titleMember->value.Shown();
    titleSign = SignOf(WordsOf(title));
    groups = reader.Read(members);

    // Facts show signs only if three in five have one of their own.
    size_t facts = 0, signs = 0;
    const auto countFacts = [&](const Items& labels) {
        for (const Item* label : labels) ++facts, signs += !label->sign.empty();
    };
    countFacts(groups.labels);
    // Labels inside panels count as well, so one decision holds for the whole screen.
    for (const Item* panel : groups.panels) countFacts(reader.Read(panel->member->members).labels);
    // Whole numbers avoid a division: 3 signs in 5 facts give 15 >= 15 and signs are shown, 2 in 4
    // give 10 >= 12 and they are not. Without facts the result is true.
    hasSigns = signs * 5 >= facts * 3;

    paper = PaperOf(groups, false);
    // A copy, because SortContent may empty it while groups.lists keeps the original.
    lists.assign(groups.lists.begin(), groups.lists.end());
    hasOnlyStrips = All(lists, [&](const Item* list) { return IsShortStrip(*list); });
}

/// One sheet on two strings, as wide as its longest line needs; up to three buttons of equal width.
void Planner::PutSmallPopup() {
    if (!groups.pictures.empty()) content.push_back(As(*groups.pictures[0], PagePart::Picture));
    for (const Item* item : paper) {
        if (item->part == PagePart::Text && CountSigns(item->Value().Shown()) < 90) {
            // Items are shared and constant, so centring works on a copy that the reader makes.
            Item* centered = reader.Copy(*item);
            centered->isCentered = true;
            item = centered;
        }
        content.push_back(item);
    }
    for (const Item* list : groups.lists) content.push_back(As(*list, PagePart::Tiles));
    // The most important buttons stand last in the group, so the last three are kept: of five, the
    // third to the fifth. The order among them stays.
    const Items buttons(groups.buttons.end() - std::min<ptrdiff_t>(3, ptrdiff_t(groups.buttons.size())), groups.buttons.end());

    // `need` grows to the widest of title, facts, lists and the row of buttons. The numbers added
    // are room for margins, signs and gaps.
    double need = Width(title, 32, Face::Display) + 96;
    if (Any(content, [](const Item* item) { return item->part == PagePart::Two; })) need = std::max(need, 860.0);
    for (const Item* fact : groups.labels)
        need = std::max(need, Width(fact->label, 20, Face::Regular) + Width(FactText(*fact), 20, Face::Bold) + 160);
    for (const Item* list : groups.lists) need = std::max(need, list->Count() * 92.0 + 60);
    need = std::max(need, Sum(buttons, 56, [&](const Item* button) { return ButtonWidth(*button) + 16; }));
    // Runs from wide to narrow and keeps the last width that still suffices: a need of 700 passes
    // 900 and 760 but not 620, giving 760. A need above 900 leaves 900.
    double w = 900;
    for (const double width : {900, 760, 620, 520})
        if (width >= need) w = width;
    w = std::min(windowWidth - 2 * margin, w);

    constexpr double padding = 36;
    const double inner = w - 2 * padding, x = Rounded((windowWidth - w) / 2);
    const FittedText heading = Fitted(title, inner, {32, 28, 26}, Face::Display, 2);
    const double headingHeight = double(heading.lines.size()) * 40;
    const auto isShort = [](const Item* item) { return item->part == PagePart::Fact || item->part == PagePart::Switch; };
    // Two columns take more than four short items and enough width: a sheet of 760 has 688 inside
    // and qualifies, one of 620 has 548 and does not.
    const int columns = inner > 560 && std::count_if(content.begin(), content.end(), isShort) > 4 ? 2 : 1;
    const double head = 34 + headingHeight + (groups.marks.empty() ? 0 : 42) + (content.empty() ? 0 : 18);
    // `room` is what the content may take at most, so the sheet stays at least 60 lower than the
    // window however long the content is.
    const double foot = (buttons.empty() ? 0 : 28 + 60) + 34, room = windowHeight - 60 - head - foot;
    const double h = head + std::min(FlowHeight(content, inner, columns), room) + foot;
    // Slightly above the middle: in a window of 720, a sheet of 400 has 320 free and starts at
    // about 147.
    const double top = Rounded(std::max(24.0, (windowHeight - h) * 0.46));

    Put(PartKind::Hung, x, top, w, h);
    Put(PartKind::Title, x + padding, top + 34, inner, headingHeight).text = heading;
    if (!groups.marks.empty()) {
        Part& marks = Put(PartKind::Marks, x + padding, top + 34 + headingHeight + 8, inner, 32);
        for (const Item* mark : groups.marks) marks.marks.push_back(mark->label), marks.markItems.push_back(mark);
    }
    Column(content, x + padding, top + head, inner, room, columns);
    // Buttons share the inner width with gaps of 16: three in 688 get (688 - 32) / 3, about 218.7
    // each. The maximum keeps the division valid when there are none.
    const double count = double(buttons.size()), each = (inner - 16 * (count - 1)) / std::max(1.0, count), y = top + h - 34 - 60;
    for (size_t i = 0; i < buttons.size(); ++i) {
        const std::string& look = buttons[i]->look;
        PutButton(*buttons[i], look == "secondary" || look == "quiet" ? "paper" : look, x + padding + double(i) * (each + 16), y, each, 60);
    }
    // Without buttons the sheet needs another way out, so a close button hangs 10 over its right
    // edge and 12 over its top.
    if (buttons.empty()) Put(PartKind::Round, x + w - 46, top - 12, 56, 60).sign = "close";
}

/// A large sheet: the same order as on a screen.
void Planner::PutLargePopup() {
    // One column for each item that doesn't stand alone, but at least one and at most three.
    bandColumns = int(std::clamp<ptrdiff_t>(std::count_if(paper.begin(), paper.end(), [](const Item* i) { return !IsAlone(i); }), 1, 3));
    // The band is measured at 796, the inside of the narrower sheet (860 - 64). Paper that needs
    // more than 84 there becomes a page instead.
    isBand = !lists.empty() && !paper.empty() && groups.pictures.empty() && FlowHeight(paper, 796, bandColumns) <= 84;
    const bool onlyLists = (paper.empty() && groups.pictures.empty()) || isBand;
    const double w = std::min(windowWidth - 2 * margin, onlyLists && lists.size() < 2 ? 860.0 : 1160.0);
    const double x = Rounded((windowWidth - w) / 2), inner = w - 64;

    double need;
    if (isTall && !onlyLists) {
        // Stacked in an upright window, the heights of lists, texts and picture add up.
        need = ListsHeight(lists, inner) + FlowHeight(paper, inner, 1) + (groups.pictures.empty() ? 0 : 164) + Gap;
    } else {
        // The same width formula and gap of 24 as in PutPageBesideLists, whose areaWidth will
        // equal `inner`. They must change together, or the sheet gets a height meant for another
        // layout.
        const double pageWidth = Rounded(std::min(400.0, std::max(320.0, inner * 0.29)));
        need = ListsHeight(lists, onlyLists ? inner : inner - pageWidth - 24) + (isBand ? FlowHeight(paper, inner, bandColumns) + 14 : 0);
        // Side by side, the taller of page and lists decides.
        if (!onlyLists) need = std::max(need, FlowHeight(paper, inner * 0.29, 1) + (groups.pictures.empty() ? 0 : 260));
    }
    // 82 is the head above areaY and 80 the row of actions. The result stays between 340 and the
    // window's height less 56; the latter wins in a very low window.
    const double h = std::min(windowHeight - 56, std::max(340.0, 82 + need + (groups.buttons.empty() ? 0 : 80) + 30));
    const double top = Rounded(std::max(34.0, (windowHeight - h) * 0.44));
    Put(PartKind::Hung, x, top, w, h);
    Put(PartKind::Title, x + 70, top + 24, w - 140, 42).text = Fitted(title, w - 170, {32, 28, 26}, Face::Display, 1);
    Put(PartKind::Round, x + w - 56, top - 10, 56, 60).sign = "close";
    // From here on the free rectangle lies inside the sheet, so the following steps work as they
    // do on a screen.
    areaX = x + 32, areaWidth = w - 64;
    areaY = top + 82, areaBottom = top + h - 28;
}

void Planner::PutHeading() {
    // Wide windows show two purses, each 180 wide. moneyWidth keeps that space clear of title,
    // marks and notes.
    const int purse = windowWidth >= 1000 ? 2 : 1;
    moneyWidth = purse * 180;
    Part& heading = Put(PartKind::Heading, margin, 14, windowWidth - 2 * margin, 56);
    heading.text = Fitted(title, windowWidth - 2 * margin - 72 - moneyWidth - 24, {36, 32, 28, 24}, Face::Display, 1);
    heading.purse = purse;
    heading.textWidth = Ceil(Width(heading.text.lines[0], heading.text.size, Face::Display));
    // The 72 before the title is the same that the fitting above subtracts. PutLeftNotes continues
    // from this position.
    headingEnd = margin + 72 + heading.textWidth + 24;
    const double marks = Sum(groups.marks, 0, [&](const Item* mark) { return Width(mark->label, 18, Face::Bold) + 32; });
    // Marks appear together or not at all; a partial row is never placed.
    if (headingEnd + marks < windowWidth - margin - moneyWidth)
        for (const Item* mark : groups.marks) heading.marks.push_back(mark->label), heading.markItems.push_back(mark);
    areaX = margin, areaWidth = windowWidth - 2 * margin;
    areaY = 90, areaBottom = windowHeight - margin;
}

/// What becomes a note, a door, or a strip on paper.
void Planner::SortContent() {
    const bool hasPictures = !groups.pictures.empty();
    const auto isFact = [](const Item* item) { return item->part == PagePart::Fact; };
    // One or two plain facts beside lists don't deserve a page. They wait as notes, which
    // PutActions or PutLeftNotes places.
    if (!isPopup && !lists.empty() && !hasPictures && paper.size() < 3 && !hasOnlyStrips && All(paper, isFact)) notes = paper;
    else content = paper;

    if (lists.empty() && !isPopup) {
        // Buttons of rank 2 become doors; those of rank 3 join them only if no plain primary
        // button exists.
        const auto isDoor = [&](const Item* button) { return button->rank == 2 || (button->rank == 3 && !groups.hasPlainPrimary); };
        // It takes at least four candidates; with three or fewer they stay ordinary buttons.
        if (std::count_if(groups.buttons.begin(), groups.buttons.end(), isDoor) > 3) {
            // Copied in reverse, as PutActions also reads buttons from the back, and then erased,
            // so that no button appears both as a door and as an action.
            std::copy_if(groups.buttons.rbegin(), groups.buttons.rend(), std::back_inserter(doors), isDoor);
            std::erase_if(groups.buttons, isDoor);
        }
    }
    if (hasOnlyStrips && !isTall && !isPopup && (!paper.empty() || hasPictures)) {
        // The strips move onto the sheet as tiles. Clearing the lists is what makes isSheet true
        // below and keeps them from being placed twice.
        for (const Item* list : lists) content.push_back(As(*list, PagePart::Tiles));
        lists.clear();
    }
    // Has to follow the two steps above, which fill the doors and may empty the lists.
    isSheet = lists.empty() && doors.empty();
    isSingleList = !isPopup && !isTall && lists.size() == 1 && !hasPictures &&
                   All(content, [](const Item* item) { return item->part == PagePart::Switch; });
}

/// Must be known before the actions, which end where the sheet does.
void Planner::ChooseSheetWidth() {
    sheetX = areaX, sheetWidth = areaWidth;
    const ptrdiff_t cells = std::count_if(content.begin(), content.end(), [](const Item* item) { return !IsAlone(item); });
    if (isSheet && !isTall) {
        const bool pictureBeside = !groups.pictures.empty() && !content.empty();
        const bool needsRoom = cells > 5 || pictureBeside || Any(content, [](const Item* item) { return item->part == PagePart::Two; });
        // Actions and tabs are not placed yet, so their heights are subtracted in advance. The 47
        // is what PutPageTabs takes on a sheet.
        const double room = areaBottom - (groups.buttons.empty() ? 0 : ActionsHeight + Gap) - areaY - (groups.pages ? 47 : 0) - 2 * Padding;
        // Tries narrow sheets first and stops at the first whose content fits, whose columns are
        // at least 240 wide and which isn't a single column for content that needs room. The
        // values are set before the test, so if none passes, the last one tried stays.
        for (const auto& [width, columns] : {std::pair{760.0, 1}, {860.0, 2}, {1040.0, 2}, {areaWidth, 3}}) {
            // The last candidate equals areaWidth, so at least one is always tried.
            if (width > areaWidth) continue;
            const double inner = width - 2 * Padding;
            sheetWidth = width;
            // Beside text the picture takes 38 percent: at 760 the inside is 716 and the picture
            // 272, which leaves 428 after the gap of 16.
            pictureWidth = pictureBeside ? Rounded(inner * 0.38) : 0;
            sheetColumns = pictureBeside ? std::min(columns, 2) : columns;
            const bool fits = FlowHeight(content, inner - (pictureBeside ? pictureWidth + 16 : 0), sheetColumns) <= room;
            if (fits && (inner - pictureWidth) / columns >= 240 && !(columns == 1 && needsRoom)) break;
        }
    } else if (isSheet) {
        sheetColumns = areaWidth > 560 && cells > 5 ? 2 : 1;
    } else if (isSingleList && ListLook(*lists[0]) == "rows") {
        sheetWidth = std::min(areaWidth, 1080.0);
    }
    if (sheetWidth < areaWidth || (isSheet && !isTall)) sheetX = Rounded((windowWidth - sheetWidth) / 2);
}

/// From the right: primary, secondary, quiet. What has no room waits behind "more".
void Planner::PutActions() {
    const double y = areaBottom - ActionsHeight;
    // Raises the lower edge for the steps that follow. PutSwitchesBesideActions adds the gap back
    // to find this row again.
    areaBottom = y - Gap;
    const Items buttons(groups.buttons.rbegin(), groups.buttons.rend());
    const auto widthWithGap = [&](const Item* button) { return ButtonWidth(*button) + Gap; };
    double free = sheetWidth, left = sheetX, right = sheetX + sheetWidth;
    // Sets aside room for the "more" button beforehand if there are over four buttons or they
    // don't fit together. The sum starts at -Gap because the last button needs no gap after it.
    if (buttons.size() > 4 || Sum(buttons, -Gap, widthWithGap) > free) free -= 72;
    std::vector<std::pair<const Item*, double>> shown;
    for (const Item* button : buttons) {
        const double width = ButtonWidth(*button);
        // Stops at the first button without room instead of skipping it, so that a less important
        // one never takes the place of a more important one.
        if (shown.size() == 4 || free < width) break;
        shown.push_back({button, width});
        free -= width + Gap;
    }
    // The most important button is shown even if too wide; it then gets the full width, less the
    // space for "more" if others exist.
    if (shown.empty()) shown.push_back({buttons[0], sheetWidth - (buttons.size() > 1 ? 72 : 0)});

    const bool hasPrimary = Any(buttons, [](const Item* button) { return button->look == "primary"; });
    for (const auto& [button, width] : shown) {
        const std::string& look = button->look;
        // A dangerous action stands apart at the left unless there is a primary one; then it lines
        // up from the right with the rest.
        const bool atLeft = look == "danger" && !hasPrimary, onPaper = isPopup && (look == "secondary" || look == "quiet");
        Part& part = PutButton(*button, onPaper ? "paper" : look, atLeft ? left : right - width, y, width, ActionsHeight);
        part.hasGlow = look == "primary" && !button->isOff && !isPopup;
        if (atLeft) left += width + Gap;
        else right -= width + Gap;
    }
    if (shown.size() < buttons.size()) {
        Part& more = Put(PartKind::Round, right - 56, y + 2, 56, 60);
        more.sign = "more";
        // The hidden buttons are counted here. Returning leaves notes and switches untouched, so
        // they are placed elsewhere.
        more.count = int(buttons.size() - shown.size());
        return;
    }
    // Either all notes fit between the two groups of buttons or none goes here. Those left over
    // are handled by PutLeftNotes.
    if (Sum(notes, 0, [&](const Item* note) { return NoteWidth(*note) + 12; }) <= right - left) {
        for (const Item* note : notes) {
            const double width = NoteWidth(*note);
            PutNote(*note, left, y + 6, width, 52);
            left += width + 12;
        }
        notes.clear();
    }
    if (!isSheet && !isPopup && !groups.toggles.empty() && groups.toggles.size() < 4) PutSwitchesBesideActions(left, right);
}

/// Switches stand beside the button that they change, if they fit.
void Planner::PutSwitchesBesideActions(double left, double right) {
    const auto widthOf = [&](const Item* item) {
        return Ceil(Width(item->label, 20, Face::Regular)) + (item->sign.empty() ? 0 : 34) + 72 + 36;
    };
    // Leaves before anything is changed, so switches that don't fit together stay in the content.
    if (Sum(groups.toggles, 0, [&](const Item* item) { return widthOf(item) + 12; }) > right - left) return;
    // Taken out of the content, or they would be drawn a second time on the page.
    std::erase_if(content, [](const Item* item) { return item->part == PagePart::Switch; });
    for (const Item* item : groups.toggles) {
        // areaBottom was already raised, so adding Gap gives the top of the actions. The 6 centres
        // a height of 52 in 64.
        Part& part = Put(PartKind::Switch, left, areaBottom + Gap + 6, widthOf(item), 52, item);
        part.label = {20, {item->label}};
        part.isOn = item->Value().IsTrue();
        part.sign = item->sign;
        part.isNight = true;
        left += part.width + 12;
    }
}

double Planner::NoteWidth(const Item& note) const {
    // Uses the size and text that PutNote writes, so the two have to stay in step.
    return Ceil(Width(note.label, 20, Face::Regular) + Width(FactText(note), 20, Face::Bold)) + 40 + (note.sign.empty() ? 0 : 34);
}

void Planner::PutNote(const Item& note, double x, double y, double w, double h) {
    Part& part = Put(PartKind::Note, x, y, w, h, &note);
    part.label = {20, {note.label}};
    part.valueText = {20, {FactText(note)}};
    part.sign = note.sign;
}

/// Notes that found no room beside the buttons stand beside the title, else on a page after all.
void Planner::PutLeftNotes() {
    for (const Item* note : notes) {
        const double width = NoteWidth(*note);
        // Once one note goes to the page, content is no longer empty and the remaining notes
        // follow it, even those that would fit beside the title.
        if (!content.empty() || headingEnd + width > windowWidth - margin - moneyWidth) {
            content.push_back(note);
            continue;
        }
        PutNote(*note, headingEnd, 18, width, 48);
        headingEnd += width + 12;
    }
}

void Planner::PutPageTabs() {
    // Removed from the other tabs, or PutSheet would offer them again as a choice.
    std::erase(groups.tabs, groups.pages);
    const char* form = isSheet ? "sheet" : isPopup ? "paper" : "chips";
    const double inset = isSheet ? 14 : 0;
    PutTabs(*groups.pages, sheetX + inset, areaY, sheetWidth - 2 * inset, form);
    // On a sheet the step must equal the 47 that ChooseSheetWidth reserved.
    areaY += isSheet ? 47 : 58;
}

/// One sheet in the middle. Its tabs, from part `firstTab` on, go down with it.
void Planner::PutSheet(size_t firstTab) {
    const double height = areaBottom - areaY;
    const Items& pictures = groups.pictures;
    const bool pictureBeside = !pictures.empty() && !isTall && !content.empty();
    for (const Item* filter : groups.tabs)
        if (!filter->isChoice) content.push_back(As(*filter, PagePart::Choice));
    if (content.empty() && pictures.empty()) {
        Put(PartKind::Page, sheetX, areaY, sheetWidth, std::min(height, 300.0));
        Part& empty = Put(PartKind::Empty, sheetX, areaY, sheetWidth, std::min(height, 300.0));
        empty.sign = Either(titleSign, Lantern);
        empty.isPaper = true;
        return;
    }
    // pictureWidth is zero unless a picture stands beside the text, and then the text has the
    // whole inside.
    const double inner = sheetWidth - 2 * Padding, beside = pictureWidth ? pictureWidth + 16 : 0, textWidth = inner - beside;
    // Height of a picture over the text with its gap of 14; zero if there is none or it stands
    // beside.
    const double above = pictureBeside || pictures.empty() ? 0 : std::min(isTall ? 300.0 : 220.0, height - 2 * Padding) + 14;
    // Capped by the free height, with at least 260 asked for when a picture stands beside short
    // text.
    const double need =
        std::min(height - 2 * Padding, std::max(pictureBeside ? 260.0 : 0, above + FlowHeight(content, textWidth, sheetColumns)));
    // Of the height left over, 42 percent goes above the sheet, or 30 with tabs: 100 free moves it
    // down by 42 or 30.
    const double free = height - need - 2 * Padding, down = Rounded(std::max(0.0, free * (groups.pages ? 0.3 : 0.42)));
    const double y = areaY + down;
    // The tabs were placed at the old height and must move as far as the sheet does, or they would
    // come apart from it.
    for (size_t i = firstTab; i < parts.size(); ++i) parts[i].y += int(down);
    Put(PartKind::Page, sheetX, y, sheetWidth, need + 2 * Padding);
    if (pictureBeside) {
        Put(PartKind::Picture, sheetX + Padding, y + Padding, pictureWidth, need, pictures[0]).sign =
            Either(pictures[0]->sign, Either(titleSign, Lantern));
    } else if (!pictures.empty()) {
        Put(PartKind::Picture, sheetX + Padding, y + Padding, inner, above - 14, pictures[0]).sign = Either(pictures[0]->sign, Lantern);
    }
    if (!content.empty()) Column(content, sheetX + Padding + beside, y + Padding + above, textWidth, need - above, sheetColumns);
}

/// In an upright window.
void Planner::PutPageAboveLists() {
    // A popup already is a sheet of paper, so it gets neither a page nor padding here.
    const double p = isPopup ? 0 : Padding, inner = areaWidth - 2 * p;
    const Item* picture = groups.pictures.empty() ? nullptr : groups.pictures[0];
    const double above = picture ? 150 + 14 : 0;
    const int columns = std::count_if(content.begin(), content.end(), [](const Item* item) { return !IsAlone(item); }) > 2 ? 2 : 1;
    // The page takes at most half of the free height, so the lists below keep the rest.
    const double height = std::min((areaBottom - areaY) * 0.5, above + FlowHeight(content, inner, columns) + 2 * p);
    if (!isPopup) Put(PartKind::Page, areaX, areaY, areaWidth, height);
    if (picture) Put(PartKind::Picture, areaX + p, areaY + p, inner, 150, picture).sign = Either(picture->sign, Lantern);
    if (!content.empty()) Column(content, areaX + p, areaY + p + above, inner, height - 2 * p - above, columns);
    areaY += Rounded(height) + Gap;
}

void Planner::PutPageBesideLists() {
    const double p = isPopup ? 0 : Padding, height = areaBottom - areaY, innerHeight = height - 2 * p;
    const Items& pictures = groups.pictures;
    double width = Rounded(std::min(400.0, std::max(320.0, areaWidth * 0.29)));
    int columns = 1;
    // 134 is the smallest picture, 120, with its gap of 14. If texts and picture don't fit in one
    // column, the page grows wider and gets two.
    const bool isFull = FlowHeight(content, width - 2 * p, 1) + (pictures.empty() ? 0 : 134) > innerHeight;
    if (isFull || Any(content, [](const Item* item) { return item->part == PagePart::Two; })) {
        width = Rounded(std::min(areaWidth * 0.46, 600.0));
        columns = 2;
    }

    // With little room the picture stands small beside the first texts.
    const auto lead = std::find_if(content.begin(), content.end(),
                                   [](const Item* i) { return i->part != PagePart::Caption && i->part != PagePart::Text; });
    const bool isSmallPicture = columns == 2 && !pictures.empty() && lead != content.begin();
    if (isSmallPicture) {
        Item* beside = reader.Copy(*pictures[0]);
        beside->part = PagePart::Beside;
        // The leading texts move into the copied picture item. They must be copied before the
        // erase, which invalidates `lead`.
        beside->a.assign(content.begin(), lead);
        content.erase(content.begin(), lead);
        content.insert(content.begin(), beside);
    }
    // Measured only now, because the width and the content may both have changed above.
    const double inner = width - 2 * p, rest = innerHeight - FlowHeight(content, inner, columns) - 14;
    const Item* picture = isSmallPicture || pictures.empty() ? nullptr : pictures[0];
    const bool hasPicture = picture || (rest > 150 && !isPopup && !isSmallPicture);  // what is left is better filled than bare
    if (!isPopup) Put(PartKind::Page, areaX, areaY, width, height);
    double above = 0;
    if (hasPicture) {
        // At least 120 high even if less is left, and at most 260 in a popup. Without content the
        // part below takes the whole inner height instead.
        const double pictureHeight = Rounded(std::max(120.0, std::min(rest, isPopup ? 260.0 : 999.0)));
        const std::string& listSign = lists.empty() ? titleSign : Either(lists[0]->sign, titleSign);
        Part& part = Put(PartKind::Picture, areaX + p, areaY + p, inner, content.empty() ? innerHeight : pictureHeight, picture);
        part.sign = Either(picture ? picture->sign : listSign, Lantern);
        above = pictureHeight + 14;
    }
    if (!content.empty()) Column(content, areaX + p, areaY + p + above, inner, innerHeight - above, columns);
    // What lies right of the page is left for PutLists. The 24 in a popup is the one that
    // PutLargePopup counted on.
    const double taken = width + (isPopup ? 24 : Gap);
    areaX += taken;
    areaWidth -= taken;
}

void Planner::PutDoors() {
    const PlannedCell cell = DoorCell(int(doors.size()), areaWidth, areaBottom - areaY);
    // Centres the whole grid, gaps included, in the free width.
    const double left = areaX + Rounded((areaWidth - cell.columns * cell.width - (cell.columns - 1) * Gap) / 2);
    for (size_t i = 0; i < doors.size(); ++i) {
        const Item& item = *doors[i];
        // Fills row by row: with three columns, door 4 stands in column 1 of row 1, counting from
        // zero.
        const int column = int(i) % cell.columns, row = int(i) / cell.columns;
        Part& door =
            Put(PartKind::Door, left + column * (cell.width + Gap), areaY + row * (cell.height + Gap), cell.width, cell.height, &item);
        door.text = Fitted(item.label, cell.width - 24, {22, 20, 18}, Face::Bold, 2);
        door.sign = Either(item.sign, "star");
        door.isOff = item.isOff;
    }
}

}  // namespace content::made

namespace content {

const char* NameOf(PartKind kind) {
    // Indexed by the enumerator's value without a check, so the order must follow PartKind; a new
    // kind needs its name at the same place.
    static const char* const names[] = {"hung",  "page",    "panel", "view",  "title",   "heading", "marks", "note",   "button",
                                        "round", "door",    "tabs",  "text",  "caption", "fact",    "gauge", "slider", "switch",
                                        "field", "picture", "arrow", "tiles", "faces",   "cards",   "rows",  "empty",  "icon",
                                        "face",  "tile",    "name",  "sub",   "value",   "next",    "toggle"};
    return names[size_t(kind)];
}

// The parts refer to items that the planner owns, so these are taken over after Run and must live
// as long as the parts are used.
PlannedScreen PlanScreen(const Declaration& declaration, const PlanOptions& options) {
    made::Planner planner(declaration, options);
    PlannedScreen screen;
    screen.parts = planner.Run();
    screen.items = planner.TakeItems();  // a deque keeps its elements where they are
    return screen;
}

}  // namespace content
