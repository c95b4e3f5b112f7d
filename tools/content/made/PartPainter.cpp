/*
 * Turns planned parts into template nodes, drawing them with the Brush. PaintPage chooses the
 * ground, Paint sends each part to the code for its kind, and lists lead on to PaintEntry and
 * PaintRowPart for what stands in one entry. On the way the painter records which node shows which
 * declared member, along with the lists, the tabs and the back, more and title nodes, so that they
 * can be wired up afterwards. With samples it draws example content in place of what the game
 * would fill in. A scroll view has to be painted before the parts that lie in it.
 */
#include "tools/content/made/PartPainter.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace content {
namespace {

Area AreaOf(const Part& part) { return {double(part.x), double(part.y), double(part.width), double(part.height)}; }
// Null both for a part without an item and for an item without a member; Remember accepts that and
// records nothing.
const DeclaredMember* MemberOf(const Part& part) { return part.item ? part.item->member : nullptr; }
// The pointer may lead into the part's own string, so it is good only as long as the part lives
// unchanged.
const char* NodeName(const Part& part, const char* otherwise) { return part.member.empty() ? otherwise : part.member.c_str(); }

/// Colours and frames of what lies on paper, or over the night.
struct GroundLook {
    const char *text, *muted, *accent;
};
constexpr GroundLook Paper{"paper.text", "paper.muted", "paper.accent"}, Night{"night.text", "night.muted", "night.accent"};

/// "lamp oil" is the picture item/lamp-oil.png.
std::string MoneyPicture(std::string name) {
    // Spaces are replaced before the comparison, so "hero card" and "hero-card" both end up as
    // picture/item/wild-card.png.
    std::replace(name.begin(), name.end(), ' ', '-');
    return "picture/item/" + (name == "hero-card" ? "wild-card" : name) + ".png";
}

}  // namespace

Node& PartPainter::On(const Part& part) {
    // A part whose view isn't known, because it has none or the view comes later in the list,
    // lands directly on the ground without any message.
    const auto view = views.find(part.inView);
    return view == views.end() ? *ground : *view->second;
}

void PartPainter::Remember(const DeclaredMember* member, Node& node, const char* component, Node* whole) {
    // emplace keeps the first record: a member painted a second time still points to its first
    // node. The whole is the node to hide together with the value, such as the row around it, and
    // may be null.
    if (member) shown.emplace(member, Shown{&node, component, whole});
}

void PartPainter::HideWhileEmpty(Node& row, std::initializer_list<const DeclaredMember*> values) {
    // Makes the row the whole of each listed value and names their labels to UIRowWhileFilled. The
    // labels are looked up in shown, so they must be painted first. Null members and those without
    // a record are passed over; if none remains, or with samples, the row gets no component.
    std::string labels;
    for (const DeclaredMember* value : values) {
        const auto found = shown.find(value);
        if (!value || found == shown.end()) continue;
        found->second.whole = &row;
        labels += (labels.empty() ? "\"" : ",\"") + found->second.node->Path() + "\"";
    }
    if (!samples && !labels.empty()) row.With("UIRowWhileFilled").SetJson("values", "[" + labels + "]");
}

/// Marks stand in a line; each is shown while its state holds.
void PartPainter::PaintMarks(const Part& part, Node& on, double x, double y) {
    // markItems runs parallel to marks and needs an entry for each of them. A text measuring 70.2
    // is rounded up to 71 and gives a mark of 95, so the next one starts 103 further on.
    for (size_t i = 0; i < part.marks.size(); ++i) {
        const double width = std::ceil(brush.Width(part.marks[i], 18, Face::Bold)) + 24;
        Node& mark = brush.Sprite(on, "Mark", {x, y, width, 32}, "chip-on");
        brush.Label(mark, "Label", {x, y, width, 30}, part.marks[i],
                    {.size = 18, .face = Face::Bold, .color = "onButton.secondary", .at = "Center"});
        // With samples the marks stay visible, since no state exists there that could switch them
        // on.
        if (!samples) mark.isActive = false;
        Remember(part.markItems[i]->member, mark, "UISprite");
        x += width + 8;
    }
}

void PartPainter::PaintPage(const std::vector<Part>& parts, Node& page) {
    // The ground is swapped for the length of this call and put back afterwards, so painting can
    // go on where it was. The views are cleared because their numbers count within one page, and
    // an old entry would send parts to another page's scroll view.
    Node* const before = std::exchange(ground, &page);
    views.clear();
    Paint(parts);
    ground = before;
}

std::string PartPainter::TextOf(const FittedText& text) const {
    // Undoes the planner's line breaks: "Sign" and "out" become "Sign out". The label gets the
    // whole text and breaks it by its own width.
    std::string whole;
    for (const std::string& line : text.lines) whole += (whole.empty() ? "" : " ") + line;
    return whole;
}

/// A text that the game fills in.
Node& PartPainter::Value(Node& on, const char* name, Area area, const std::string& text, const TextLook& look, const DeclaredMember* member) {
    // Three cases meet here. A member with a source below zero keeps its text and is marked as
    // fixed; one with a source gets its text only when withValues is set, and is otherwise left
    // empty; without a member the text is treated like the second case and no record is made.
    TextLook own = look;
    own.isFixed = member && member->source < 0;  // no class fills it: the words are the template's own
    Node& node = brush.Label(on, name, area, withValues || own.isFixed ? text : "", own);
    Remember(member, node, "UILabel");
    return node;
}

void PartPainter::Paint(const std::vector<Part>& parts) {
    for (const Part& part : parts) {
        Node& on = On(part);
        const Area area = AreaOf(part);
        switch (part.kind) {
            case PartKind::Hung:
                brush.HungSheet(on, "Sheet", area);
                break;
            case PartKind::Page:
                brush.Sprite(on, "Page", area, "paper");
                break;
            case PartKind::View:
                // Later parts find this view through inView, which is why the order of parts
                // matters.
                views[part.view] = &brush.ScrollView(on, "Scroll", area);
                break;
            case PartKind::Title:
                title = &brush.Label(on, "Title", area, TextOf(part.text),
                                     {.size = part.text.size, .face = Face::Display, .color = "paper.text", .at = "Center", .lines = 2});
                break;
            case PartKind::Heading: {
                Node& heading = on.Add("Heading", area);
                heading.With("ViewHeading");
                back = &brush.RoundButton(heading, "Back", {area.x, area.y, 56, 60}, "back");
                // The label is at least 400 wide, which leaves room for a longer title than the
                // planned one. The marks after it go by the planned text: with a text width of 180
                // they start at 72 + 180 + 24 = 276 from the heading's left edge.
                title = &brush.Label(heading, "Title", {area.x + 72, area.y + 3, std::max(400.0, double(part.textWidth)), area.height},
                                     TextOf(part.text), {.size = part.text.size, .face = Face::Display});
                PaintMarks(part, heading, area.x + 72 + part.textWidth + 24, area.y + 13);
                break;
            }
            case PartKind::Marks:
                PaintMarks(part, on, area.x, area.y);
                break;
            // The sign "close" makes the button the back button; any other sign makes it the one
            // that PaintMore opens its sheet from.
            case PartKind::Round:
                (part.sign == "close" ? back : more) = &brush.RoundButton(on, part.sign == "close" ? "Close" : "More", area, part.sign);
                break;
            case PartKind::Note: {
                Node& note = brush.Sprite(on, NodeName(part, "Note"), area, "night-soft");
                double x = area.x + 14;
                // The text moves by 34 only if there is a sign, and the widths below are reckoned
                // from x, so the right edge stays 14 inside the area either way.
                if (!part.sign.empty()) brush.Sign(note, {x, area.y + area.height / 2 - 12, 24, 24}, part.sign, Night.accent), x += 34;
                brush.Label(note, "Label", {x, area.y, area.x + area.width - x - 14, area.height}, TextOf(part.label),
                            {.color = Night.muted});
                Value(note, "Value", {x, area.y, area.x + area.width - x - 14, area.height}, TextOf(part.valueText),
                      {.face = Face::Bold, .at = "Right"}, MemberOf(part));
                // Has to follow Value, which makes the record this call looks up.
                HideWhileEmpty(note, {MemberOf(part)});
                break;
            }
            case PartKind::Button:
            case PartKind::Door:
                PaintButton(part, on);
                break;
            case PartKind::Tabs:
                PaintTabs(part, on);
                break;
            case PartKind::Text:
                Value(on, NodeName(part, "Text"), area, TextOf(part.text),
                      {.color = Paper.text, .at = part.isCentered ? "Center" : "TopLeft", .lines = 0}, MemberOf(part));
                break;
            case PartKind::Caption: {
                const char* color = part.isQuiet ? Paper.muted : Paper.text;
                brush.Label(on, "Caption", area, TextOf(part.text),
                            {.size = part.text.size, .face = part.isQuiet ? Face::Regular : Face::Bold, .color = color});
                break;
            }
            case PartKind::Fact:
                PaintFact(part, on);
                break;
            case PartKind::Gauge:
            case PartKind::Slider:
                PaintGauge(part, on);
                break;
            case PartKind::Switch: {
                Node& row = brush.Sprite(on, NodeName(part, "Switch"), area, part.isNight ? "night-soft" : "paper-row");
                const GroundLook& look = part.isNight ? Night : Paper;
                double x = area.x + 14;
                if (!part.sign.empty()) brush.Sign(row, {x, area.y + area.height / 2 - 12, 24, 24}, part.sign, look.accent), x += 34;
                brush.Label(row, "Label", {x, area.y, area.x + area.width - x - 92, area.height}, TextOf(part.label),
                            {.size = part.label.size, .color = look.text, .lines = 2});
                Node& toggle = brush.Switch(row, "Toggle", {area.x + area.width - 82, area.y + area.height / 2 - 24, 72, 48}, part.isOn);
                // The row is passed as the whole, so hiding the member takes the caption away with
                // the toggle.
                Remember(MemberOf(part), toggle, "UIToggle", &row);
                break;
            }
            case PartKind::Field: {
                brush.Label(on, "Label", {area.x, area.y, area.width, 28}, TextOf(part.label),
                            {.size = part.label.size, .color = Paper.muted});
                // With a go button the field gives up 60, of which the button takes 52 and 8
                // remain as a gap. The field at 34 with height 52 and the button at 32 with height
                // 56 share the same middle, 60 below the top.
                const double button = part.go.empty() ? 0 : 60;
                Node& field = brush.Field(on, NodeName(part, "Field"), {area.x, area.y + 34, area.width - button, 52}, TextOf(part.label));
                Remember(MemberOf(part), field, "UIInput");
                if (part.item && part.item->go)
                    Remember(part.item->go->member, brush.RoundButton(on, "Go", {area.x + area.width - 52, area.y + 32, 52, 56}, part.go),
                             "UIButton");
                break;
            }
            case PartKind::Picture:
                PaintPicture(part, on);
                break;
            case PartKind::Arrow:
                brush.Sign(on, {area.x + area.width / 2 - 12, area.y + area.height / 2 - 12, 24, 24}, "right", Paper.accent);
                break;
            case PartKind::Panel: {
                Node& panel = brush.Sprite(on, "Panel", area, "night");
                // A side width puts the heading at the left, in the middle of the panel's height;
                // zero puts it along the top. With a side of 160 and a sign, the label runs from
                // 50 to 178 from the panel's left edge.
                const double width = part.side ? part.side : area.width - 36, top = part.side ? area.y + area.height / 2 - 15 : area.y + 10;
                double x = area.x + 18;
                if (!part.sign.empty()) brush.Sign(panel, {x, top + 3, 24, 24}, part.sign, Night.text), x += 32;
                brush.Label(panel, "Heading", {x, top, area.x + 18 + width - x, 30}, TextOf(part.label),
                            {.size = part.label.size, .face = Face::Bold, .lines = part.side ? 2 : 1});
                break;
            }
            case PartKind::Tiles:
            case PartKind::Faces:
            case PartKind::Cards:
            case PartKind::Rows:
                PaintList(part, on);
                break;
            case PartKind::Empty:
                brush.Sign(on, {area.x + area.width / 2 - 32, area.y + area.height / 2 - 32, 64, 64}, part.sign,
                           part.isPaper ? Paper.muted : Night.muted);
                break;
            default:
                break;  // the rest stands in rows alone
        }
    }
}

void PartPainter::PaintFact(const Part& part, Node& on) {
    const Area area = AreaOf(part);
    Node& row = brush.Sprite(on, NodeName(part, "Fact"), area, "paper-row");
    double x = area.x + 14;
    // The indent depends on hasSigns and not on this part's own sign, so a fact without a sign
    // still lines up with neighbours that have one.
    if (part.hasSigns) {
        if (!part.sign.empty()) brush.Sign(row, {x, area.y + area.height / 2 - 12, 24, 24}, part.sign, Paper.accent);
        x += 34;
    }
    // On two lines a fact of height 60 has its label at 6 to 30 and its value at 30 to 56. On one
    // line both get the same area, and only the alignment, left and right, keeps them apart.
    const double right = area.x + area.width - 14, half = area.height / 2;
    const Area label{x, area.y + (part.isTwoLines ? 6 : 0), right - x, part.isTwoLines ? half - 6 : area.height},
        value{x, area.y + (part.isTwoLines ? half : 0), right - x, part.isTwoLines ? half - 4 : area.height};
    brush.Label(row, "Label", label, TextOf(part.label), {.size = part.label.size, .color = Paper.muted});

    const Item* item = part.item;
    const TextLook look{.size = part.valueText.size, .face = Face::Bold, .color = Paper.text, .at = part.isTwoLines ? "Left" : "Right"};
    if (!item || (!item->fromMember && !item->plusMember)) {
        Value(row, "Value", value, TextOf(part.valueText), look, MemberOf(part));
        HideWhileEmpty(row, {MemberOf(part)});
        return;
    }
    // Before, after and gain are labels of their own, from the right.
    double end = right;
    // Places one label at the right end of what is still free and moves end to its left edge. The
    // widths come from the planned texts, so a much longer text from the game has no extra room.
    const auto put = [&](const char* name, const std::string& text, const char* color, const DeclaredMember* member) {
        const double width = std::ceil(brush.Width(text, part.valueText.size, Face::Bold)) + 10;
        TextLook own = look;
        own.color = color, own.at = "Right";
        Value(row, name, {end - width, value.y, width, value.height}, text, own, member);
        end -= width;
    };
    // The comparison yields 0 or 1 as the start of substr, so "5" and "+5" both read "+5".
    if (item->plusMember) put("Gain", "+" + item->plus.substr(item->plus.starts_with('+')), "paper.good", item->plusMember);
    put("Value", item->Value().Shown(), Paper.text, item->member);
    if (item->fromMember) {
        // With end at 392, the arrow covers 370 to 386 and the earlier value ends at 366.
        brush.Sign(row, {end - 22, value.y + value.height / 2 - 8, 16, 16}, "right", Paper.muted);
        end -= 26;
        put("Before", item->from, Paper.muted, item->fromMember);
    }
    // Missing members are null here and are skipped, so the row depends only on the labels it has.
    HideWhileEmpty(row, {item->member, item->fromMember, item->plusMember});
}

void PartPainter::PaintGauge(const Part& part, Node& on) {
    const Area area = AreaOf(part);
    const bool isSlider = part.kind == PartKind::Slider, hasText = part.item && part.item->textMember;
    Node& row = on.Add(NodeName(part, "Gauge"), area);
    brush.Label(row, "Label", {area.x, area.y, area.width, part.isTwoLines ? 30 : area.height}, TextOf(part.label),
                {.size = part.label.size, .color = Paper.text});
    // Only a slider on a single line needs a place beside it for the number. A gauge on a single
    // line carries its number on the bar, and with two lines the number stands above.
    const double numberWidth = hasText && isSlider && !part.isTwoLines ? 50 : 0;
    // With a width of 400 and a label of 100, the bar starts at 114 and is 286 long, or 236 if a
    // slider's number follows it.
    Area bar{area.x + part.textWidth + 14, area.y + area.height / 2 - 12, area.width - part.textWidth - 14 - numberWidth, 24};
    if (part.isTwoLines) bar = {area.x, area.y + 34, area.width, 24};
    const double value = part.value.kind == MemberValue::Kind::Number ? part.value.number : 0;
    // A slider gets the planned value in any case, a gauge only when withValues is set. A value
    // that isn't a number counts as 0 for both.
    if (isSlider) Remember(MemberOf(part), brush.Slider(row, "Slider", bar, value), "UISlider", &row);
    else Remember(MemberOf(part), brush.Gauge(row, "Bar", bar, "fill-amber", withValues ? value : 0), "UIProgressBar", &row);
    if (!hasText) return;
    const bool isInside = !isSlider && !part.isTwoLines;
    Node& number = Value(row, "Number", isInside ? bar : Area{area.x, area.y, area.width, part.isTwoLines ? 30 : area.height}, part.number,
                         {.size = isInside ? 18 : 20,
                          .face = Face::Bold,
                          .color = isInside ? "night.text" : Paper.text,
                          .at = isInside ? "Center" : "Right"},
                         part.item->textMember);
    // The number lies across both the filled and the empty part of the bar, so it gets an outline
    // to stay readable.
    if (isInside) brush.Outline(number);
}

void PartPainter::PaintButton(const Part& part, Node& on) {
    const Area area = AreaOf(part);
    const bool isDoor = part.kind == PartKind::Door;
    if (part.hasGlow) brush.Sprite(on, "Glow", area, "button-glow");
    const std::string look = isDoor ? "secondary" : part.look;
    Node* button;
    if (isDoor) {
        button = &brush.Button(on, NodeName(part, "Door"), area, look, "");
        brush.Sign(*button, {area.x + area.width / 2 - 24, area.y + area.height / 2 - 40, 48, 48}, part.sign, Night.accent);
        brush.Label(*button, "Name", {area.x + 12, area.y + area.height / 2 + 12, area.width - 24, area.height / 2 - 24}, TextOf(part.text),
                    {.size = part.text.size, .face = Face::Bold, .color = "onButton.secondary", .at = "Center", .lines = 2});
    } else if (part.cost) {
        // The money's share is the text, at least 60, plus 40 for the picture and the gaps. On a
        // button 300 wide with a short cost it is 100: the name takes 14 to 186, the line stands
        // at 192, the picture at 196 and the cost runs from 226 to 288.
        const double cost = std::max(60.0, std::ceil(brush.Width(part.cost->text, 20, Face::Bold))) + 40;
        // Kept in a variable because the looks below hold only a pointer to its characters.
        const std::string color = "onButton." + look;
        button = &brush.Button(on, NodeName(part, "Button"), area, look, "");
        brush.Label(*button, "Name", {area.x + 14, area.y, area.width - cost - 28, area.height - 5}, TextOf(part.text),
                    {.size = part.text.size, .face = Face::Bold, .color = color.c_str(), .at = "Center", .lines = 2});
        const double left = area.x + area.width - cost - 8;
        brush.Sprite(*button, "Line", {left, area.y + 16, 2, area.height - 37}, "white", color).Find("UISprite")->Set("color", "00000033");
        brush.Picture(*button, "Money", {left + 4, area.y + area.height / 2 - 18, 30, 30}, MoneyPicture(part.cost->of));
        Value(*button, "Cost", {left + 34, area.y, cost - 38, area.height - 5}, part.cost->text,
              {.face = Face::Bold, .color = color.c_str()}, part.item ? part.item->costMember : nullptr);
    } else {
        button = &brush.Button(on, NodeName(part, "Button"), area, look, TextOf(part.text), part.sign, part.text.size);
    }
    Remember(MemberOf(part), *button, "UIButton");
    // The caption is recorded only where a direct child is called "Label". The texts painted here
    // for doors and for buttons with a cost are called "Name" and aren't matched. The cast is
    // legal because the button itself isn't const; only the view of its children is.
    if (part.item && part.item->captionMember)
        for (const Node& child : button->Children())
            if (child.Name() == "Label") Remember(part.item->captionMember, const_cast<Node&>(child), "UILabel");
}

// Needs the more button, so a Round part with a sign other than "close" must have been painted
// before. The actions need members, since each button is named after its own.
void PartPainter::PaintMore(const std::vector<std::pair<const DeclaredMember*, std::string>>& actions) {
    constexpr double Width = 300, Height = 56, Gap = 8, Padding = 14;
    // Three actions give 3 * 64 - 8 + 28 = 212. The sheet grows upwards: its lower edge stays 12
    // above the more button and their right edges are in line.
    const double height = double(actions.size()) * (Height + Gap) - Gap + 2 * Padding;
    const Area area{more->area.x + more->area.width - Width, more->area.y - 12 - height, Width, height};
    Node& sheet = brush.Sprite(root, "MoreActions", area, "night");
    double y = area.y + Padding;
    for (const auto& [member, caption] : actions) {
        Remember(member, brush.Button(sheet, member->name, {area.x + Padding, y, Width - 2 * Padding, Height}, "secondary", caption),
                 "UIButton");
        y += Height + Gap;
    }
    more->With("UIFoldout").Set("content", sheet);
    Brush::Bind(*more->Find("UIButton"), "OnClick", *more, "UIFoldout", "Toggle");
}

// Returns a hidden cover of the button's own size and leaves it to the caller when to show it. As
// a child of the button it goes wherever the button goes, and it is hidden along with it.
Node& PartPainter::PaintLocked(Node& button) {
    const Area area = button.area;
    Node& locked = brush.Sprite(button, "Locked", area, "button-disabled");
    brush.Sign(locked, {area.x + area.width / 2 - 12, area.y + area.height / 2 - 15, 24, 24}, "lock", "onButton.disabled");
    locked.isActive = false;
    return locked;
}

void PartPainter::PaintPicture(const Part& part, Node& on) {
    const Area area = AreaOf(part);
    Node& frame = on.Add(NodeName(part, "Picture"), area);
    brush.Picture(frame, "Stage", area, "look/stage.png");
    // The order of cases matters: samples win over the member's kind, an icon is a sprite, other
    // items are a texture, and a part without an item shows only its sign.
    if (samples) {
        brush.Figure(frame, "Shown", area, samples->FaceOf());
    } else if (part.item && part.item->kind == MemberKind::Icon) {
        // An icon takes 0.6 of the shorter side and is centred: in a frame of 300 by 200 it is 120
        // square, 90 from the left and 40 from the top.
        const double side = std::min(area.width, area.height) * 0.6;
        Remember(MemberOf(part),
                 brush.Sprite(frame, "Icon", {area.x + (area.width - side) / 2, area.y + (area.height - side) / 2, side, side}, ""),
                 "UISprite");
    } else if (part.item) {
        Remember(MemberOf(part), brush.Figure(frame, "Shown", area, ""), "UITexture");
    } else {
        brush.Sign(frame, {area.x + area.width / 2 - 36, area.y + area.height / 2 - 36, 72, 72}, part.sign, "night.muted");
    }
    // Added last, after the stage and the picture whose corners it covers.
    brush.Sprite(frame, "Corners", area, "picture-corners");
}

void PartPainter::PaintTabs(const Part& part, Node& on) {
    const bool isSheet = part.look == "sheet", isPaper = part.look == "paper";
    Node& row = on.Add(NodeName(part, "Tabs"), AreaOf(part));
    // Recorded even if the member is null, unlike what goes through Remember, so users of the tabs
    // have to allow for that.
    PaintedTabs painted{MemberOf(part), &row, {}};
    for (const PlannedTab& planned : part.tabs) {
        const Area area{double(part.x + planned.x), double(part.y), double(planned.width), double(part.height)};
        Node& tab = row.Add(planned.key, area);
        tab.With("UIWidget").Set("width", planned.width).Set("height", part.height);
        tab.With("UICollider");
        const auto state = [&](const char* name, const char* frame, const char* color) {
            Node& node = brush.Sprite(tab, name, area, frame);
            brush.Label(node, "Label", area, planned.text, {.size = planned.size, .face = Face::Bold, .color = color, .at = "Center"});
            return &node;
        };
        // Both states are built for each tab and just one is active, following isOn, so switching
        // needs no new nodes.
        state("Off", isSheet ? "tab" : isPaper ? "button-paper" : "chip", isPaper ? Paper.text : "onButton.quiet")->isActive = !planned.isOn;
        state("On", isSheet ? "tab-on" : "chip-on", isSheet ? Paper.text : "onButton.secondary")->isActive = planned.isOn;
        painted.tabs.push_back(&tab);
    }
    tabs.push_back(std::move(painted));
}

void PartPainter::PaintList(const Part& part, Node& on) {
    const Area area = AreaOf(part);
    Node& list = on.Add(NodeName(part, "List"), area);
    Node& view = brush.ScrollView(list, "Scroll", area);
    const PlannedCell& cell = part.cell;
    // The container has no size and stands in the middle of the first cell; the grid steps by cell
    // plus gap. For cells of 100 by 120 with gaps of 8 it stands at 50, 60 and the steps are 108
    // and 128.
    Node& container = view.Add("Entries", {area.x + cell.width / 2.0, area.y + cell.height / 2.0, 0, 0});
    container.With("UIGrid")
        .Set("perLine", std::max(cell.columns, 1))
        .Set("cellWidth", cell.width + part.gapX)
        .Set("cellHeight", cell.height + part.gapY);
    lists.push_back({MemberOf(part), &list, &container, cell});
    // The examples go into the scroll view beside the container, so the grid itself stays empty.
    if (samples) PaintSampleEntries(part, view);
}

void PartPainter::PaintSampleEntries(const Part& part, Node& view) {
    const PlannedCell& cell = part.cell;
    for (int i = 0; i < part.count; ++i) {
        // With 3 columns, entry 4 stands in column 1 of row 1. Unlike the grid above, this does
        // not raise columns to 1, so there must be at least one column as soon as count is above
        // zero.
        const double x = part.x + i % cell.columns * (cell.width + part.gapX), y = part.y + i / cell.columns * (cell.height + part.gapY);
        PlannedCell shaped = cell;
        if (part.kind == PartKind::Faces) shaped.form = "face";
        Node& entry = view.Add("Entry", {x, y, double(cell.width), double(cell.height)});
        std::vector<const DeclaredMember*> members;
        // An item needs a member here, while the member's own list of members may be missing; the
        // entry is then painted without any.
        if (part.item && part.item->member->of)
            for (const DeclaredMember& member : *part.item->member->of) members.push_back(&member);
        // Each entry gets a painter of its own with the entry as root. What it records goes away
        // with it, so example nodes don't mix with the records of this painter.
        PartPainter(brush, entry, samples).PaintEntry(shaped, members);
        // Shows the second entry as chosen, but only from four entries on. The toggle is added by
        // PaintEntry, so this line has to come after it.
        entry.Find("UIToggle")->Set("startValue", i == 1 && part.count > 3);
    }
}

// ---- one entry ----

void PartPainter::PaintRowPart(const Part& part, Node& on) {
    const Area area = AreaOf(part);
    const DeclaredMember* member = MemberOf(part);
    switch (part.kind) {
        case PartKind::Icon:
        case PartKind::Face:
        case PartKind::Tile: {
            // Samples replace faces and tiles but not icons, which go on to the cases below. A
            // member of kind Panel has no picture to fill, so it gets the sign, or a lantern if
            // none is planned.
            if (samples && part.kind != PartKind::Icon) {
                brush.Picture(on, "Picture", area, part.kind == PartKind::Tile ? samples->Thing() : samples->FaceOf());
            } else if (member && part.item->kind != MemberKind::Panel) {
                const bool isTexture = part.item->kind == MemberKind::Picture;
                Remember(member, isTexture ? brush.Picture(on, "Picture", area, "") : brush.Sprite(on, "Icon", area.Inset(4), ""),
                         isTexture ? "UITexture" : "UISprite");
            } else {
                brush.Sign(on, area.Inset(16), part.sign.empty() ? "lantern" : part.sign, Night.accent);
            }
            break;
        }
        case PartKind::Name:
            Value(on, "Name", area, part.value.Shown(), {.face = Face::Bold}, member);
            break;
        case PartKind::Sub:
            Value(on, "Sub", area, part.value.Shown(), {.size = 18, .color = Night.muted}, member);
            break;
        case PartKind::Value:
            // A label with a size splits the place in two, the label above and the value below;
            // without one the value has the whole height.
            if (part.label.size)
                brush.Label(on, "Label", {area.x, area.y, area.width, area.height / 2}, TextOf(part.label),
                            {.size = 18, .color = Night.muted, .at = "Right"});
            Value(on, "Value", part.label.size ? Area{area.x, area.y + area.height / 2, area.width, area.height / 2} : area,
                  part.value.Shown(), {.face = Face::Bold, .at = "Right"}, member);
            break;
        case PartKind::Next:
            brush.Sprite(on, "Next", area, "sign-right", Night.muted);
            break;
        case PartKind::Gauge:
            Remember(member, brush.Gauge(on, "Bar", area, "fill-amber", 0), "UIProgressBar");
            break;
        case PartKind::Toggle:
            Remember(member, brush.Switch(on, "Toggle", area, false), "UIToggle");
            break;
        case PartKind::Button:
            PaintButton(part, on);
            break;
        case PartKind::Tiles:
        case PartKind::Faces: {
            // A copy that turns the part into a small list: cells of 56 with gaps of 8, and as
            // many columns as entries, so that it stays on one line. The kind is kept, so sample
            // faces still look like faces.
            Part strip = part;
            strip.cell = {56, 56, std::max(part.count, 1), "tile", {}};
            strip.gapX = strip.gapY = 8;
            PaintList(strip, on);
            break;
        }
        default:
            break;
    }
}

void PartPainter::PaintEntry(const PlannedCell& cell, const std::vector<const DeclaredMember*>& members) {
    const bool isRow = cell.form == "row", isCard = cell.form == "standing" || cell.form == "lying", isFace = cell.form == "face";
    const Area area = root.area;
    // Samples run through the grades 1 to 8: a nextThing of 10 gives 10 % 8 + 1 = 3, so a card
    // uses "card-3". Otherwise the frame is grade 1 until the game changes it.
    const std::string rarity = samples ? std::to_string(samples->nextThing % 8 + 1) : "1";
    root.With("UISprite")
        .Set("sprite", isRow ? "row" : (isCard ? "card-" : "tile-") + rarity)
        .Set("width", cell.width)
        .Set("height", cell.height);
    root.With("UICollider");
    root.With("UIDragForwarder");
    Node* ring = nullptr;
    if (isRow) {
        // In a row the mark is added before the contents; on cards and tiles it comes last, after
        // the picture.
        ring = &brush.Sprite(root, "Chosen", area, "row-on");
        // A copy for each part, because its place is moved from the entry's corner to the screen
        // and the same cell serves other entries too. In an entry at 166, a part at 12 moves to
        // 178.
        for (Part part : cell.parts) {
            part.x += int(area.x), part.y += int(area.y);
            PaintRowPart(part, root);
        }
    } else {
        // The picture fills the frame; a number stands in its lower right corner, a name at its foot.
        const double foot = isCard ? 30 : 0;
        const Area inside = area.Inset(isCard ? 6 : 8);
        static const WordSet frames("frame border grade rarity back bg"), counts("count num amount"), names("name title"),
            levels("level lv");
        bool hasPicture = false;
        // An icon member with a word such as frame or grade in its name takes the entry's own
        // sprite. Of the others, the first icon or picture fills the middle, and later ones get no
        // node.
        for (const DeclaredMember* member : members) {
            const MemberKind kind = member->is ? *member->is : MemberKind::None;
            const Words words = WordsOf(member->name);
            if (kind == MemberKind::Icon && frames.HasAny(words)) {
                Remember(member, root, "UISprite");
            } else if ((kind == MemberKind::Icon || kind == MemberKind::Picture) && !hasPicture) {
                hasPicture = true;
                const bool isTexture = kind == MemberKind::Picture;
                Remember(member, isTexture ? brush.Picture(root, "Picture", inside, "") : brush.Sprite(root, "Icon", inside, ""),
                         isTexture ? "UITexture" : "UISprite");
            }
        }
        if (!hasPicture && samples) brush.Picture(root, "Picture", inside, isCard || isFace ? samples->FaceOf() : samples->Thing());
        // Takes the first label member with a fitting word that has no node yet. Because of that
        // check a member is used once, and one that fits two places goes to the earlier call:
        // name, then level, then count.
        const auto label = [&](const char* name, const WordSet& wanted, Area place, const char* at) {
            for (const DeclaredMember* member : members) {
                if (!member->is || *member->is != MemberKind::Label || Find(member) || !wanted.HasAny(WordsOf(member->name))) continue;
                Node& text = Value(root, name, place, member->value.Shown(), {.size = 18, .face = Face::Bold, .at = at}, member);
                brush.Outline(text);
                return;
            }
        };
        const double bottom = inside.y + inside.height;
        label("Name", names, {inside.x, bottom - foot, inside.width, 26}, "Center");
        // Outside cards the level moves up by another 30, so it clears the count at the foot: with
        // bottom at 92 the level starts at 36 and the count at 68.
        label("Level", levels, {inside.x + 2, bottom - 26 - (isCard ? 0 : 30), inside.width - 4, 26}, "Left");
        label("Count", counts, {inside.x, bottom - 24, inside.width - 2, 26}, "Right");
    }
    if (!ring) ring = &brush.Sprite(root, "Chosen", area, "ring-choice");
    // By now either branch has made the ring, so the toggle has a mark for entries of all forms.
    root.With("UIToggle").Set("mark", *ring);
}

}  // namespace content
