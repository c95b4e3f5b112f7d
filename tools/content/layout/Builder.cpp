/*
 * Turns the written description of a screen, popup, panel, tooltip or object into a tree of nodes
 * with components, and returns that tree as JSON. Build reads the parts, settles the root's area,
 * arranges the parts in it and only then paints them: Paint calls PaintKind for the part itself
 * and PaintInside for its children, which come back to Paint. A chain of owners goes down with the
 * painting, from the innermost class or record outwards, and names in the layout are looked up
 * along it. Two more things go down: the node to paint on and the tone, from which colours and
 * button looks follow. What may depend on parts painted later is queued in `later`, and Write is
 * called once the tree stands. Lists whose entries need a layout of their own put it into
 * `wanted`.
 */
#include "tools/content/layout/Builder.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "core/VantorHelper.h"
#include "data/tables/SoundTables.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "tools/content/layout/ClassReader.h"
#include "tools/content/layout/Vocabulary.h"
#include "ui/UISwitcher.h"

namespace content {

using engine::ComponentType;

namespace {

// Popups without a sheet, views and objects fill this area; sheets and tooltips are centred in it.
// MakeStrip relies on the same width where it keeps arrows 4 units inside the right edge (1276).
constexpr Area Screen{0, 0, 1280, 720};

// Only the first letter changes: "center" becomes "Center". An empty word gives "Left", the same
// default that AlignmentOf ends with.
std::string PivotOf(const std::string& word) {
    return word.empty() ? "Left" : std::string(1, char(std::toupper(word[0]))) + word.substr(1);
}

std::string Quoted(const std::string& text) { return "\"" + text + "\""; }

/// Texts in a group stand as the group does.
std::string AlignmentOf(const LayoutPart& part) {
    // The part's own `align` counts whatever its flow. An ancestor's counts only if it is a column
    // or a stack; a row is passed over and the climb goes on. So a text in a row that stands in a
    // centred column is centred too, even if the row has an `align` of its own.
    for (const LayoutPart* at = &part; at; at = at->parent)
        if (at->Has("align") && (at == &part || at->flow == "column" || at->flow == "stack")) return at->words["align"].Text();
    return "left";
}

// The prefix catches every paper ground, "paper-inset" for one. "button-paper" begins otherwise
// and so has to be listed.
bool IsOnPaper(const std::string& ground) { return ground.starts_with("paper") || ground == "input" || ground == "button-paper"; }

/// A button that leaves the popup and does nothing else.
bool HasWayOut(const LayoutPart& part) {
    // Only buttons and round buttons are asked, at any depth. Besides the five words, names such
    // as "OnCloseShopPopup" count, while a bare "OnClose" doesn't. HangSheet asks this before it
    // adds a cross of its own, or the cross would be found as the way out.
    static const std::set<std::string_view> ways{"Close", "No", "Cancel", "Ok", "Ignore"};
    const std::string does = part.kind == "button" || part.kind == "round" ? part.What().Text() : "";
    if (ways.contains(does) || (does.starts_with("OnClose") && does.ends_with("Popup"))) return true;
    return std::ranges::any_of(part.parts, HasWayOut);
}

// Only the topmost part is asked for its kind, so the parents must have been set before.
bool IsOnPopup(const LayoutPart& part) { return part.parent ? IsOnPopup(*part.parent) : part.kind == "popup"; }

/// On paper a dead button is flat and pale: that of the night would be the heaviest thing there.
std::string ButtonLook(const LayoutPart& part, const std::string& tone) {
    // The default hangs on two things: a wide button on paper is "paper", and round ones and those
    // elsewhere are "secondary". The pale variant keeps the ending "disabled", by which the
    // painting of buttons and of money recognises a dead button.
    const std::string look = part["look"].Text(part.kind == "round" || tone != "paper" ? "secondary" : "paper");
    return look == "disabled" && tone == "paper" ? "paper-disabled" : look;
}

/// Where a part's own words begin to count for its children.
std::string ToneOf(const LayoutPart& part, const std::string& around) {
    // `over` goes before the part's own ground. A part without ground, or with "none", hands on
    // the tone it was given, which may also be that of a button; any ground that isn't paper
    // starts the night tone.
    const std::string ground = part["over"].Text(part.Ground());
    return ground.empty() || ground == "none" ? around : IsOnPaper(ground) ? "paper" : "night";
}

}  // namespace

std::string Builder::ColorWay(const std::string& color, const std::string& tone) const {
    // The order matters: a colour that is complete already, such as "paper.muted", is kept even on
    // a button, whose tone would otherwise replace it. A plain word is joined to the tone: "muted"
    // in the night becomes "night.muted".
    if (color.find('.') != color.npos || color == "outline" || color == "dim" || color.starts_with("#")) return color;
    if (tone.starts_with("onButton")) return tone;  // one colour for everything
    return tone + "." + color;
}

// ---- whole layouts ----

/// "UIHeroLevelPopup" is opened as "HeroLevelPopup".
static std::string OpenedAs(const LayoutPart& part) {
    // The prefix is dropped for popups alone; a view keeps its full class name. Build names the
    // root by this, too, except for panels and objects, which take the name of their layout.
    const std::string className = part.What().Text();
    return part.kind == "popup" && className.starts_with("UI") ? className.substr(2) : className;
}

/// Where the game looks for it, if the layout doesn't say.
static std::vector<std::string> PathsOf(const LayoutPart& part, const std::string& file) {
    std::vector<std::string> paths;
    const Value& path = part["path"];
    for (const Value& one : path.items) paths.push_back(one.Text());
    if (path.IsText()) paths.push_back(path.text);
    // The default is used only if no path is written; it isn't added to written ones. A panel goes
    // by the name of its layout and not by its class, so that two layouts of one panel class get
    // different paths.
    if (paths.empty())
        paths.push_back(part.kind == "popup"   ? "ui/popup/" + OpenedAs(part)
                        : part.kind == "panel" ? "ui/panel/" + file
                                               : "ui/prefab/" + OpenedAs(part));
    return paths;
}

const ComponentType* Builder::ClassOf(const LayoutPart& part) {
    const std::string className = part.What().Text();
    // An object may leave its class out and is then a plain UIWidget. For any other name that
    // isn't known the fault suggests the nearest class, and Build gives back an empty result.
    if (const ComponentType* type = ComponentType::Find(part.kind == "object" && className.empty() ? "UIWidget" : className)) return type;
    std::vector<std::string> known;
    for (const ComponentType* other : ComponentType::All()) known.emplace_back(other->name);
    Fault(part.What(), "there is no class \"" + className + "\"" + NearestOf(className, known));
    return nullptr;
}

// `type` goes before the class that the layout names, which then isn't looked up at all. That is
// how one layout can be built for another class, as the entries that PaintList puts into `wanted`
// need it. Without either the result is empty and nothing is painted.
Builder::Made Builder::Build(const std::string& file, const Value& written, const ComponentType* type) {
    name = file;
    LayoutPart part = places.Read(files.Expanded(written, faults));
    if (!type) type = ClassOf(part);
    if (!type) return {};
    Made made{.paths = PathsOf(part, file), .type = type};
    // AlignmentOf and IsOnPopup climb by these links. They point to the parts themselves, so
    // `part` has to stay where it is from here on, and whoever adds parts must set the links
    // again, as HangSheet does.
    Places::SetParents(part);

    const bool isPopup = part.kind == "popup", isPanel = part.kind == "panel", isTooltip = part.kind == "tooltip",
               isObject = part.kind == "object";
    Area area = Screen;
    if (isPanel || isTooltip) {
        // These are as large as their content asks. The width comes first, since the height is
        // asked for that width. A tooltip is then centred: one that is 400 wide stands at (1280 -
        // 400) / 2 = 440; a panel stays at the origin.
        area = {0, 0, places.Width(part), 0};
        area.height = places.Height(part, area.width);
        if (isTooltip) area.x = std::round((Screen.width - area.width) / 2), area.y = std::round((Screen.height - area.height) / 2);
    }
    // The word "popup" as `layer` is tested first and so lifts any kind, panels included. Other
    // panels get -1, and the rest may give a number of their own.
    const int layer = isPopup || isTooltip || part["layer"].Text() == "popup" ? game::LayerPopup
                      : isPanel                                               ? -1
                                                                              : int(part["layer"].Number(game::LayerUi));
    Node root(isPanel || isObject ? file : OpenedAs(part), area, layer);
    Node* ground = &root;
    std::string tone = "night";
    // The class of a popup sits on the root, but its parts hang on the sheet. HangSheet changes
    // `area` to that of the sheet, so that Arrange below places the parts on it. With the ground
    // "none" there is no sheet: the parts have the whole screen and the night tone.
    if (isPopup) {
        root.With(type->name).Set("useBlurredBackground", true);
        if (part.Ground() != "none") {
            tone = ToneOf(part, "paper");
            ground = &HangSheet(part, root, area);
        }
    } else if (isPanel || isTooltip) {
        // The default ground has to be set before the two lines that read it. It isn't paper, so
        // the words on it keep to the night tone.
        if (isTooltip && part.Ground().empty()) part.words.Set(Value::OfText("ground", "tooltip", part.words));
        tone = ToneOf(part, tone);
        PaintPlate(part, root);
        root.With(type->name);
        entryRoot = &root;
    } else {
        if (!isObject) root.With("UIPanel");
        root.With(type->name);
        // Only views have a backdrop, and they have it unless they say "backdrop": false.
        if (part.kind == "view" && !part["backdrop"].IsFalse()) brush.Backdrop(root);
        // Below the bar that every screen has.
        if (!isObject && part.IsFlow() && part.flow != "stack" && !part.Has("padding"))
            part.words.Set(Value::Read(R"({"padding": [92, 24, 24, 24]})", *part.words.file).items[0]);
    }
    // By now every word that moves something has been set: the usual padding, the sheet's title
    // and cross, the tooltip's ground. Painting reads the areas that are given here, so words
    // added later would move nothing.
    places.Arrange(part, area);
    // This owner has no outer one: every search along the chain ends here. Its component must
    // already be on the root, which each branch above has seen to.
    Owner& owner = AddOwner({.node = &root, .component = root.Find(type->name), .type = type});
    PaintInside(part, *ground, &owner, tone);
    if (part.Has("calls")) Call(part, root, part["calls"].Text());
    SetRest(part, root, &owner);
    Write();
    // Counts for the root's own class only: the members bound to it, and the words of the part
    // that are called like one of its members. What nested panels or components hold isn't listed.
    for (const auto& [member, values] : owner.values) made.bound.emplace_back(member->name);
    for (const Value& word : part.words.items)
        if (type->FindMember(word.name)) made.bound.push_back(word.name);  // "member": "part"
    made.json = root.ToJson();
    return made;
}

// Completes the popup's words and parts, then measures it and paints the paper it stands on.
// Written words win over the usual ones. `area` is an output: the caller arranges the parts in it.
// Title and cross have to be among the parts before the height is asked and before Arrange is
// called.
Node& Builder::HangSheet(LayoutPart& part, Node& root, Area& area) {
    const Value usual = Value::Read(R"({"align": "center", "gap": 20, "padding": [30, 36, 36, 36], "width": 520})", *part.words.file);
    for (const Value& word : usual.items)
        if (!part.Has(word.name)) part.words.Set(word);
    const std::vector<Value>& at = part["at"].items;
    // Four numbers in `at` fix the sheet's place and size entirely. The width is needed already
    // here, because both the cross and the height depend on it.
    const double width = at.size() == 4 ? at[2].Number() : places.Width(part);
    const bool hasCross = part["outsideTouchResult"].Text() != "None" && !HasWayOut(part);
    // The title becomes an ordinary text part in front of the others. The whole written value is
    // taken over under the name "text", not just its words, and the heading gets the line of the
    // written title instead of the template's.
    if (part.Has("title")) {
        Value title = Value::Read(R"({"text": "", "look": "title"})", *part.words.file);
        title.line = part["title"].line;
        Value words = part["title"];
        words.name = "text";
        title.Set(words);
        part.parts.push_front(places.Read(title));
    }
    if (hasCross) {  // on the sheet's corner, where it covers nothing that stands on the paper
        // For a sheet 520 wide the cross begins at 484 and ends at 536, so it hangs over the right
        // edge by 16, as it does over the upper edge.
        const std::string x = std::to_string(int(width) - 36);
        part.parts.push_back(places.Read(
            Value::Read(R"({"round": "Close", "name": "Shut", "sign": "close", "at": [)" + x + ", -16, 52, 52]}", *part.words.file)));
    }
    // Title and cross have come in since Build set the parents, and they have none yet.
    Places::SetParents(part);
    const double height = places.Height(part, width);
    // A sheet of 520 by 400 comes to (380, 160). Four numbers in `at` then replace this, the
    // measured height included.
    area = {(Screen.width - width) / 2, std::round((Screen.height - height) / 2), width, height};
    if (at.size() == 4) area = {at[0].Number(), at[1].Number(), at[2].Number(), at[3].Number()};
    return part.Ground().empty() ? brush.HungSheet(root, "Sheet", area) : brush.Sprite(root, "Sheet", area, part.Ground());
}

void Builder::PaintPlate(LayoutPart& part, Node& root) {
    // The plate lies on the root itself, not on a child, and takes its size from the root's area,
    // which therefore has to be settled before. The ground "none" leaves a widget of the same size
    // without a picture.
    const std::string sprite = part.Ground() == "none" ? "" : part.Ground();
    Node::Component& widget = root.With(sprite.empty() ? "UIWidget" : "UISprite");
    if (!sprite.empty()) widget.Set("sprite", sprite);
    widget.Set("width", int(root.area.width)).Set("height", int(root.area.height));
    if (part.kind == "panel") {
        root.With("UIDragForwarder");
        root.With("UICollider");
    } else {  // a touch anywhere ends a tooltip
        // Set as a word of the part, as if the layout had said it, so it must be there before
        // Build has the remaining words set. The collider is far larger than the screen of 1280 by
        // 720 and thus can't take its size from the widget.
        part.words.Set(Value::Read(R"({"Clicked": "DestroySelf"})", *part.words.file).items[0]);
        root.With("UICollider").Set("fitsWidget", false).SetJson("size", "[3200,1440]");
    }
}

// ---- parts ----

void Builder::PaintInside(LayoutPart& part, Node& node, Owner* owner, const std::string& tone) {
    // Each component named in `with` becomes the innermost owner for the next one and for all
    // children, and what it lacks is sought further out. `owner` is this method's own copy of the
    // pointer, so the caller's chain stays as it was. An unknown component or member is reported
    // and skipped, and the others are still made.
    for (const Value& component : part["with"].items) {
        const ComponentType* type = ComponentType::Find(component.name);
        if (!type) {
            std::vector<std::string> known;
            for (const ComponentType* other : ComponentType::All()) known.emplace_back(other->name);
            Fault(component, "there is no component \"" + component.name + "\"" + NearestOf(component.name, known));
            continue;
        }
        if (component.name == "UICollider" && !component.Has("size")) GiveSize(node);
        // Painting may have put this component on the node already, a collider on a button for
        // example. Then the written values go to that one.
        Node::Component* made = node.Find(type->name);
        if (!made) made = &node.With(type->name);
        owner = &AddOwner({.outer = owner, .node = &node, .component = made, .type = type});
        for (const Value& value : component.items) {
            const engine::Member* member = type->FindMember(value.name);
            if (!member) {
                std::vector<std::string> known;
                for (const engine::Member* other : owner->Members()) known.emplace_back(other->name);
                Fault(value, component.name + " has no \"" + value.name + "\"" + NearestOf(value.name, known));
                continue;
            }
            // The value is copied, but component and node are kept by address until the queue is
            // run. Nodes and components therefore must not move in memory while more of them are
            // added.
            later.emplace_back([this, made, member, value, &node] { made->SetJson(member->name, Converted(*member->type, value, node)); });
        }
        if (component.name == "UISlide" && !component.Has("to") && !component.Has("target")) LetSlide(*made, component["from"], node);
    }
    for (LayoutPart& child : part.parts) Paint(child, node, owner, tone);
}

/// To where the part stands; `from` counts from there.
void Builder::LetSlide(Node::Component& slide, const Value& from, const Node& node) {
    // The slide works with centres, measured from the centre of the parent and upwards, while
    // areas count from the upper left corner and downwards. In a parent of 400 by 200 at the
    // origin, a node at (100, 50) of 100 by 40 rests at x = 150 - 200 = -50 and y = 100 - 70 = 30.
    // With "from": [0, -80] it begins at (-50, -50). Numbers left out count as 0, and a node
    // without parent has nothing to measure from.
    if (!node.Parent()) return;
    const Area &own = node.area, &around = node.Parent()->area;
    const double x = own.x + own.width / 2 - around.x - around.width / 2, y = around.y + around.height / 2 - own.y - own.height / 2;
    const auto place = [](double right, double up) {
        engine::JsonWriter json;
        json.BeginList().Float(float(right)).Float(float(up)).Float(0).EndList();
        return json.Take();
    };
    const std::vector<Value>& way = from.items;
    const std::string begin = place(x + (way.empty() ? 0 : way[0].Number()), y + (way.size() < 2 ? 0 : way[1].Number()));
    // Queued behind the component's written values, among which the raw `from` may be; this one is
    // the place already reckoned out.
    later.emplace_back([&slide, begin, end = place(x, y)] { slide.SetJson("from", begin).SetJson("to", end); });
}

// Paints one part with everything on and in it. The order is fixed by what each step needs: the
// node to hang it on and the record it belongs to, then the node itself, then names, depth, badge,
// calls and conditions on that node, then the children, and at last the raising, which has to find
// the children painted.
void Builder::Paint(LayoutPart& part, Node& on, Owner* owner, const std::string& tone) {
    Node* ground = &on;
    if (const std::string side = part["side"].Text(); side == "left" || side == "right")
        ground = &Brush::Side(on, side == "left" ? "Left" : "Right", side == "left" ? "LeftSafe" : "RightSafe");
    if (const std::string list = part["record"].Text(); !list.empty()) {
        // The list may belong to any owner further out; `holder` is the one that has it. A member
        // that isn't a list serves as well if it is a record itself. The new owner keeps the old
        // one as its outer, so names that the record lacks are still found. After a fault the old
        // owner simply goes on.
        Owner* holder = owner;
        while (holder && !holder->FindMember(list)) holder = holder->outer;
        const engine::Member* member = holder ? holder->FindMember(list) : nullptr;
        const engine::Type* type = member && member->type->kind == engine::Kind::List ? member->type->element
                                   : member                                           ? member->type
                                                                                      : nullptr;
        if (type && type->record) owner = &AddOwner({.outer = owner, .record = type->record, .holder = holder, .heldBy = member});
        else Fault(part["record"], "\"" + list + "\" is no list of records in " + owner->Name());
    }
    // PaintKind may put another owner into `inner`, if the part is a panel with a class of its
    // own. The children are bound to that one, but the part's own name, calls, conditions and
    // remaining words belong to the owner around it.
    Owner* inner = owner;
    Node& node = PaintKind(part, *ground, inner, tone);

    if (const std::string own = part["name"].Text(); !own.empty()) {
        Node& called = part.kind == "scroll" ? node.Children().front() : node;  // what moves, not what lies around it
        named.emplace(own, &called);
        Bind(part, called, owner, own, false);
    }
    const std::string side = part["side"].Text();
    // Left and right were dealt with above by hanging the part on another node. Stretching is a
    // component on the part's own node and has to wait until that exists.
    if (side == "stretch") node.With("WideScreenAlignedObject").Set("side", "StretchWidgetMax");
    else if (!side.empty() && side != "left" && side != "right") Fault(part["side"], "a side is \"left\", \"right\" or \"stretch\"");
    if (part.Has("depth"))
        for (Node::Component& component : node.Components())
            if (const ComponentType* type = ComponentType::Find(component.Type()); type && ClassReader::Is(*type, "UIWidget"))
                component.Set("depth", int(part["depth"].Number()));
    if (part["hidden"].IsTrue()) node.isActive = false;
    // Lists scroll by what their entries cover, the mark of the chosen one among it.
    if (part["when"].Text() == "chosen" && !node.Find("UIWidget") && !node.Find("UISprite") && !node.Find("UITexture"))
        node.With("UIWidget").Set("width", int(part.area.width)).Set("height", int(part.area.height));
    // TellOfTabs looks pages up by the key of a tab, so a key can lead to one node only. The first
    // part keeps the place.
    if (part.Has("page") && !pages.emplace(part["page"].Text(), &node).second)
        Fault(part["page"], "another part is this page already: put both into one");
    if (part.Has("tag")) {
        // The innermost owner with a member `tags` gets the entry, and the climb stops there. The
        // fault comes only at the outermost one, so it is reported once and not for each owner on
        // the way.
        for (Owner* at = owner; at; at = at->outer) {
            if (const engine::Member* tags = at->FindMember("tags")) {
                at->Add(*tags, R"({"name":")" + part["tag"].Text() + R"(","tagObject":")" + node.Path() + "\"}");
                break;
            }
            if (!at->outer) Fault(part["tag"], at->Name() + " has no tags");
        }
    }
    PaintBadge(part["badge"], node);
    if (part.Has("calls")) Call(part, node, part["calls"].Text());
    ShowWhen(part, node, owner);
    SetRest(part, node, owner);
    // PaintKind has already painted what a scroll holds, because it belongs into the moving view
    // and not on the node that is returned. Doing it here again would paint it twice. The children
    // of a button get the button's tone, in which plain colour words give way to one colour.
    if (part.kind != "scroll") {
        std::string inside = ToneOf(part, tone);
        if (part.kind == "button") inside = "onButton." + ButtonLook(part, tone);
        PaintInside(part, node, inner, inside);
    }
    // What stands on a button comes along with it, and so does all that a group holds together. Nothing is left under a raised ground.
    const bool isBare = std::ranges::none_of(node.Components(), [](const Node::Component& component) {
        const ComponentType* type = ComponentType::Find(component.Type());
        return type && (ClassReader::Is(*type, "UIWidget") || ClassReader::Is(*type, "UIPanel"));
    });
    if (!part.Has("depth")) return;
    const int depth = int(part["depth"].Number());
    // The part's own widgets have had their depth set outright; here the children are moved up by
    // the same number. Under a bare node or a button all of them rise. Under a ground only those
    // rise that would lie lower than it: with depth 5 a child at 2 goes to 7, and one at 6 stays.
    const bool takesAll = isBare || part.kind == "button" || part.kind == "round";
    if (takesAll || (depth > 0 && part.IsFlow()))
        for (Node& child : node.Children()) Raise(child, depth, takesAll ? std::numeric_limits<int>::max() : depth);
}

/// Whatever lies lower than `below`.
void Builder::Raise(Node& node, int by, int below) {
    // Children are visited even if the node itself wasn't lifted. Inner parts have been raised
    // before outer ones, so the numbers add up: a label at 1 in a bare group of depth 3, itself in
    // a bare group of depth 2, goes to 4 and then to 6.
    for (Node::Component& component : node.Components())
        if (const ComponentType* type = ComponentType::Find(component.Type()); type && ClassReader::Is(*type, "UIWidget"))
            if (const int depth = component.NumberOf("depth"); depth < below) component.Set("depth", depth + by);
    for (Node& child : node.Children()) Raise(child, by, below);
}

// Without a ground the node is bare; with one the node is itself the sprite. "words" lies between:
// the plate is a child, so that the node carries no widget, and what belongs to the part goes on
// the node and not on the plate.
Node& Builder::PaintGroup(LayoutPart& part, Node& on) {
    const std::string ground = part.Ground(),
                      called = part["name"].Text(part["is"].Text(part.kind == "panel" ? part.What().Text() : "Group"));
    if (ground.empty() || ground == "none") return on.Add(called, part.area);
    if (ground == "words") {
        Node& node = on.Add(called, part.area);
        Node& plate = brush.Sprite(node, "Plate", part.area, "night-soft");
        plate.With("UIWordsPlate");
        return node;
    }
    return brush.Sprite(on, called, part.area, ground);
}

// `shows` is the picture seen at first and goes before `what`. The caller passes nothing as `what`
// if that is the name of a member, which would otherwise be taken for the name of a picture.
Node& Builder::Shown(const LayoutPart& part, Node& on, const std::string& called, const Value& what, bool isSprite) {
    const Value& shows = part["shows"];
    const std::string first = shows.IsNull() ? what.Text() : shows.Text();
    if (isSprite) return brush.Sprite(on, called, part.area, first);
    return part.kind == "figure" ? brush.Figure(on, called, part.area, first) : brush.Picture(on, called, part.area, first);
}

// Half the height within bounds: 50 gives 32, 80 gives 40, and 120 gives 44.
static double ArrowSize(double height) { return std::clamp(height / 2, 32.0, 44.0); }

/// Moves to the side. In place of a bar it has an arrow at each end that hides something. Its place may reach beyond what it shows.
void Builder::MakeStrip(Node& view, double end) {
    // The view moves; its parent is the window that stays, and so the arrows hang on the parent.
    // The bar is switched off and not removed.
    Node& touch = *view.Parent();
    view.Find("UIScrollView")->Set("movement", "Horizontal");
    for (Node& child : touch.Children())
        if (child.Name() == "Bar") child.isActive = false;
    const Area& area = touch.area;
    const double size = ArrowSize(area.height);
    // Take a window from 100 to 660, 80 high, in a place that ends at 700. The arrows are 40 wide.
    // The one that leads on wants to stand at 700 - 24 = 676, but may lie only between 640 and
    // 664, so it gets 664. The one that leads back stands at 100 - 20 = 80. On the screen they
    // keep 4 units from the edges. Within the loop the node called `end` hides the number of that
    // name, which has to be read before.
    for (const bool leadsBack : {true, false}) {
        // Beside the strip as far as there is room, so that the last one in view can be read; but in the window.
        const double right = std::clamp(end - size * 0.6, area.x + area.width - size / 2, area.x + area.width + 4);
        const double x = leadsBack ? std::max(area.x - size / 2, 4.0) : std::min(right, 1276 - size);
        const Area at{x, area.y + (area.height - size) / 2, size, size};
        Node& end = touch.Add(leadsBack ? "Back" : "On", at);
        end.With("UIPanel").Set("depth", 2);
        Node& button = brush.RoundButton(end, "Turn", at, leadsBack ? "left" : "right");
        // The button starts hidden. The component on the node around it knows both view and
        // button, and that node has to stay active.
        button.isActive = false;
        end.With("UIScrollArrow").Set("view", view).Set("button", button).Set("leadsBack", leadsBack);
    }
}

// Chooses by kind how a part is made and returns the node that stands for it. `owner` is a
// reference to the caller's pointer: only a group or panel with a class of its own puts a new
// owner there. Kinds not named here fall through to the end and are painted as groups.
Node& Builder::PaintKind(LayoutPart& part, Node& on, Owner*& owner, const std::string& tone) {
    const std::string &kind = part.kind, what = part.What().Text(), called = part["name"].Text(what);
    // Registers the node under what the part names and binds it to the owner. A part that names
    // nothing stays unbound.
    const auto bound = [&](Node& node) -> Node& {
        if (!what.empty()) {
            named.emplace(what, &node);
            Bind(part, node, owner, what, true);
        }
        return node;
    };
    const std::string color = ColorWay(part["color"].Text("text"), tone);
    if (kind == "text") return PaintText(part, on, owner, tone);
    if (kind == "button" || kind == "round") return PaintButton(part, on, owner, tone);
    if (kind == "tabs") return PaintTabs(part, on, owner, tone);
    if (kind == "list") return PaintList(part, on, owner);
    if (kind == "sign") {
        const std::string own = part["name"].Text("Sign");
        // The large drawing is taken above a width of 30: a "close" of 24 is "sign-close", one of
        // 52 "sign-close-large".
        return brush.Sprite(on, own, part.area, "sign-" + what + (part.area.width > 30 ? "-large" : ""),
                            ColorWay(part["color"].Text("accent"), tone));
    }
    if (kind == "sprite" || kind == "picture" || kind == "figure") {
        // The same word can be a member or a picture. If any owner along the chain has such a
        // member, the node is called after it, is bound, and stays empty unless `shows` gives a
        // first picture. Otherwise the word is the picture itself and nothing is bound.
        Owner* at = owner;
        while (at && !at->FindMember(what)) at = at->outer;
        const bool isMember = at != nullptr;
        const bool isSprite = kind == "sprite";
        static const Value nothing;
        Node& node = Shown(part, on,
                           part["name"].Text(isMember   ? what
                                             : isSprite ? "Sprite"
                                                        : "Picture"),
                           isMember ? nothing : part.What(), isSprite);
        if (part.Has("color")) node.Find(isSprite ? "UISprite" : "UITexture")->Set("color", brush.ColorOf(color));
        // Both true and "whole" make the picture round; only true also cuts it down to a part of
        // the texture.
        if (part["round"].IsTrue() || part["round"].Text() == "whole") node.Find("UITexture")->Set("round", true);
        if (part["round"].IsTrue()) node.Find("UITexture")->SetJson("uvRect", "[0.17,0.04,0.66,0.6]");  // a hero's face
        return isMember ? bound(node) : node;
    }
    if (kind == "model") {
        // A number is the model to show and is set at once. A word names a member, and the node is
        // bound to it.
        const bool isRace = part.What().IsNumber();
        Node& node = on.Add(part["name"].Text(isRace || what.empty() ? "Model" : what), part.area);
        node.With("UIWidget").Set("width", int(part.area.width)).Set("height", int(part.area.height));
        Node::Component& viewer = node.With("UIModelViewer");
        if (isRace) viewer.Set("defaultActorType", int(part.What().Number()));
        return isRace ? node : bound(node);
    }
    if (kind == "gauge") {
        const std::string trough = part.Ground() == "none" ? "" : "trough";
        return bound(brush.Gauge(on, called, part.area, part["fill"].Text("fill-amber"), part["value"].Number(), trough));
    }
    if (kind == "slider") return bound(brush.Slider(on, called, part.area, part["value"].Number()));
    if (kind == "switch") return bound(brush.Switch(on, called, part.area, part["on"].IsTrue()));
    if (kind == "field") {
        const FixedText hint = places.Fixed(part["hint"]);
        Node& node = brush.Field(on, called, part.area, hint.english, part["manyLines"].IsTrue());
        if (!hint.IsEmpty()) node.Find("UILabelLocalString")->Set("key", hint.key);
        return bound(node);
    }
    if (kind == "line") return brush.Sprite(on, "Line", part.area, "white", ColorWay(part["color"].Text("line"), tone));
    if (kind == "space") return on.Add("Space", part.area);
    if (kind == "template") return on.AddTemplate(part["name"].Text("Nested"), part.area, what);
    if (kind == "scroll") {
        Node& view = brush.ScrollView(on, part["name"].Text("Scroll"), part.area);
        if (part["runs"].Text() == "right") MakeStrip(view, part.area.x + part.area.width);
        PaintInside(part, view, owner, ToneOf(part, tone));
        return *view.Parent();
    }
    Node& node = PaintGroup(part, on);
    // A group without a class is done; its children go on with the owner from outside.
    if (kind != "panel" && !part.Has("class")) return node;

    // A panel has a class of its own, to which everything in it is bound.
    const std::string className = kind == "panel" ? what : part["class"].Text(), member = kind == "panel" ? part["is"].Text() : "";
    const ComponentType* type = ComponentType::Find(className);
    // The name isn't a class, so it may be a member that refers to a component. The nearest owner
    // that has one decides, and the class is what that reference points to. If there is none, the
    // node still stays, and its children are bound to the owner around it.
    if (!type) {
        for (Owner* at = owner; at && !type; at = at->outer)
            if (const engine::Member* held = at->FindMember(className); held && held->type->kind == engine::Kind::Component)
                type = ClassReader::Concrete(*static_cast<const engine::ReferenceOps*>(held->type->reference)->target());
        if (!type) {
            std::vector<std::string> known;
            for (Owner* at = owner; at; at = at->outer)
                for (const engine::Member* other : at->Members()) known.emplace_back(other->name);
            Fault(part.What(),
                  "\"" + className + "\" is neither a panel of " + owner->Name() + " nor a class" + NearestOf(className, known));
            return node;
        }
        Node::Component& component = node.With(type->name);
        // Must come before the new owner is set: the member that holds this panel belongs to the
        // class outside, not to the panel itself. The same order holds for `is` further down.
        bound(node);
        owner = &AddOwner({.outer = owner, .node = &node, .component = &component, .type = type});
        return node;
    }
    Node::Component& component = node.With(type->name);
    if (!member.empty()) {
        named.emplace(member, &node);
        Bind(part, node, owner, member, true);
    }
    owner = &AddOwner({.outer = owner, .node = &node, .component = &component, .type = ComponentType::Find(component.Type())});
    return node;
}

// Paints a label, whose words come from one of three sources: a fixed text, a member that the game
// fills, or a format put together from several values. A fixed text is finished at once; the
// others still have to be bound.
Node& Builder::PaintText(LayoutPart& part, Node& on, Owner* owner, const std::string& tone) {
    const TextStyle style = Places::StyleOf(part);
    const bool isOverScene = part["outline"].IsTrue();  // there muted letters would drown in their outline
    const std::string way = isOverScene && style.color == "muted" ? "onButton.quiet" : ColorWay(style.color, tone),
                      pivot = PivotOf(AlignmentOf(part));
    const Value& what = part.What();
    const bool hasFirstWords = part.Has("says");  // until the game says otherwise
    const FixedText fixed = places.Fixed(hasFirstWords ? part["says"] : what);
    std::vector<std::string> values;
    if (what.IsText()) WrittenWords::Numbered(what.text, values);
    // Numbered collects the values that stand within the text. One is enough to make it a format,
    // and so are a list, an object or a separate `values`.
    const bool isFormat = !values.empty() || part.Has("values") || what.IsList() || what.IsObject();
    const std::string called = part["name"].Text(hasFirstWords      ? what.text
                                                 : !fixed.IsEmpty() ? fixed.english.substr(0, 24)
                                                 : isFormat         ? values.empty() ? "Text" : values[0]
                                                                    : what.text);
    // The look holds bare pointers into `way`, `pivot` and the key of `fixed`. These strings have
    // to live until the label is made, so don't replace them by temporaries.
    TextLook look{.size = style.size, .face = style.face, .color = way.c_str(), .at = pivot.c_str()};
    look.lines = int(part["lines"].Number(fixed.IsEmpty() || part.Has("values") ? 1 : 0));
    // A text with `values` has a key but isn't fixed: its label starts empty, and its lines
    // default to 1 as for words that come from the game.
    look.isFixed = !fixed.IsEmpty() && !part.Has("values");
    look.key = fixed.key.empty() ? nullptr : fixed.key.c_str();
    Node& node = brush.Label(on, called.empty() ? "Text" : called, part.area, look.isFixed ? fixed.english : "", look);
    if (isOverScene) brush.Outline(node);
    // With `says` the fixed words are only the first ones, and the member named by the text must
    // still be bound.
    if (look.isFixed && !hasFirstWords) return node;
    if (what.IsObject()) {
        // Of all that hold the last is read: what is said otherwise comes first.
        for (const bool isOtherwise : {true, false})
            for (const Value& one : what.items)
                if ((one.name == "Always") == isOtherwise) AddFormatter(part, node, owner, one, one.name);
    } else if (isFormat) AddFormatter(part, node, owner, what, {});
    else if (!what.text.empty()) {
        named.emplace(what.text, &node);
        Bind(part, node, owner, what.text, true);
    }
    return node;
}

// A button can name several things, by a list or by a single word. The first gives the node its
// name, and each is handled by itself: a member is bound, anything else is taken as something to
// call when it is touched.
Node& Builder::PaintButton(LayoutPart& part, Node& on, Owner* owner, const std::string& tone) {
    const bool isRound = part.kind == "round";
    const std::string look = ButtonLook(part, tone);
    std::vector<std::string> names;
    for (const Value& one : part.What().items) names.push_back(one.Text());
    if (part.What().IsText()) names.push_back(part.What().text);
    const std::string called = part["name"].Text(names.empty() ? "Button" : names[0]);
    Node& node = isRound ? PaintRound(part, on, called, look, tone == "paper") : PaintWide(part, on, owner, called, look);
    // On paper the disabled state gets the same pale look that ButtonLook gives to a dead button.
    // A bare frame that is dead from the start has no such sprite and is left alone.
    if (Node::Component* button = node.Find("UIButton"); tone == "paper" && button->Has("disabledSprite"))
        button->Set("disabledSprite", isRound ? "button-round-paper-disabled" : "button-paper-disabled")
            .Set("disabledColor", brush.ColorOf("onButton.paper-disabled"));
    for (const std::string& one : names) {
        named.emplace(one, &node);
        bool isMember = false;
        // The whole chain is asked, so a member of any outer class goes before a call of the same
        // name.
        for (Owner* at = owner; at; at = at->outer) isMember |= at->FindMember(one) != nullptr;
        if (isMember) Bind(part, node, owner, one, true);
        else Call(part, node, one);
        // A primary button outside a popup doesn't get it, nor does one that calls something else.
        if (look == "primary" && IsOnPopup(part) && (one == "Ok" || one == "Close" || one == "No")) node.With("UIEnterButton");
    }
    return node;
}

/// What it says stands below it, and can be touched, too.
Node& Builder::PaintRound(const LayoutPart& part, Node& on, const std::string& called, const std::string& look, bool isOnPaper) {
    const Value& says = part["says"];
    Area face = part.area;
    // The part's area includes the caption, so the button itself takes only the upper piece: 64
    // wide gives 68 high.
    if (!says.IsNull()) face.height = face.width + 4;
    Node& node = brush.RoundButton(on, called, face, part["sign"].Text("more"), look);
    if (says.IsNull()) return node;
    const FixedText fixed = places.Fixed(says);
    // Only a written word without a text is a fault; the label is made nevertheless, and stays
    // empty.
    if (fixed.IsEmpty() && says.IsText() && !says.text.empty()) Fault(says, "there is no text \"" + says.text + "\"");
    Node& name = brush.Label(
        node, "Label", {face.x - 22, face.y + face.height + 4, face.width + 44, 24}, fixed.english,
        {.size = 18, .face = Face::Bold, .color = isOnPaper ? "paper.text" : "night.text", .at = "Center", .key = fixed.key.c_str()});
    if (!isOnPaper) brush.Outline(name);
    // The touch area takes the caption in. With a face of 64 by 68 it is 88 by 104, and its centre
    // lies 14 lower than that of the face. So it reaches from 4 above the face to 100 below its
    // top, while the caption ends at 68 + 4 + 24 = 96.
    const std::string size = std::to_string(int(face.width) + 24) + "," + std::to_string(int(face.height) + 36);
    node.Find("UICollider")->Set("fitsWidget", false).SetJson("center", "[0,-14]").SetJson("size", "[" + size + "]");
    return node;
}

Node& Builder::PaintWide(LayoutPart& part, Node& on, Owner* owner, const std::string& called, const std::string& look) {
    const Value& says = part["says"];
    const FixedText fixed = places.Fixed(says);
    const std::string sign = part["sign"].Text();
    // Only the frame is made here; the part's own children are painted on it afterwards. A button
    // that is dead from the start needs no sprites for other states. With no words beside it the
    // money goes to the middle, hence the 0.
    if (says.IsNull() && sign.empty()) {  // what stands on it is drawn by others
        const std::string frame = "button-" + look;
        Node& node = brush.Sprite(on, called, part.area, frame);
        node.With("UICollider");
        Node::Component& button = node.With("UIButton");
        if (!look.ends_with("disabled")) button.Set("pressedSprite", frame + "-pressed").Set("disabledSprite", "button-disabled");
        if (part["justify"].Text() == "center") node.With("UIMiddledButton");
        PaintMoney(part, node, owner, look, 0);
        return node;
    }
    const int size = Places::StyleOf(part).size;
    Node& node = brush.Button(on, called, part.area, look, fixed.english, sign, size, fixed.key.empty() ? nullptr : fixed.key.c_str());
    // A price has ample room where the words leave it.
    const double words = std::max(brush.Width(fixed.english, size, Face::Bold), brush.Width(fixed.korean, size, Face::Bold));
    // The longer of the English and the Korean words decides, so that the layout holds in both.
    // With a width of 300 and words of 120 it is 120 + 170 = 290, and the price gets 150. A sign
    // adds 34, which makes 324, and the price has to do with 118.
    const bool isWide = part.area.width >= 280 && words + 170 + (sign.empty() ? 0 : 34) <= part.area.width;
    const double cost = !(part.Has("cost") || part.Has("gain")) || says.IsNull() ? 0 : isWide ? 150 : 118;
    for (Node& child : node.Children()) {
        if (part["font"].Text() == "display" && child.Find("UILabel")) child.Find("UILabel")->Set("font", "Display");
        // Words and sign move left by half of what the money takes, and so stay in the middle of
        // the rest. At 300 wide with 150 for the price the label keeps 300 - 150 - 20 = 130.
        if (cost > 0) child.area.x -= std::round(cost / 2);
        // Large words get a large sign: the area grows by 5 on each side around the same centre.
        if (child.Name() == "Sign" && size >= 28) {
            child.area = child.area.Inset(-5);
            child.Find("UISprite")->Set("sprite", "sign-" + sign + "-large").Set("width", 34).Set("height", 34);
        }
        if (child.Name() != "Label") continue;
        if (cost > 0) child.Find("UILabel")->Set("width", int(part.area.width - cost - 20 - (part.Has("sign") ? 34 : 0)));
        // A word that is no known text is the name of a member, and the label is bound to it.
        if (fixed.IsEmpty() && says.IsText() && !says.text.empty()) Bind(part, child, owner, says.text, true);
    }
    PaintMoney(part, node, owner, look, cost);
    return node;
}

/// The picture of the money, and how much of it. `room`: at the right of what the button says; 0: it says nothing else.
void Builder::PaintMoney(const LayoutPart& part, Node& button, Owner* owner, const std::string& look, double room) {
    // Two entries are needed, the picture and the amount; with any other number nothing is drawn.
    // `gain` goes before `cost` if both are there. On a button 300 wide at 0 with 150 of room the
    // line stands at 150, the picture at 162 and the amount at 208. Without room, on one of 200,
    // the picture stands at 47 and the amount at 93, so that the pair sits about the middle.
    const std::vector<Value>& money = part[part.Has("gain") ? "gain" : "cost"].items;
    if (money.size() != 2) return;
    const std::string color = "onButton." + look;
    const double height = part.area.height - (look == "quiet" ? -2 : 3),
                 left = part.area.x + (room > 0 ? part.area.width - room + 12 : std::round(part.area.width / 2) - 53);
    if (room > 0) brush.Sprite(button, "Line", {left - 12, part.area.y + 16, 1, part.area.height - 36}, "white", color);
    // The amount always names a member, but the picture may be one or a sprite. For a member the
    // crystal is only what is seen before the game sets another.
    const bool isMember = owner->FindMember(money[0].Text());
    Node& picture = brush.Sprite(button, isMember ? money[0].Text() : "Money", {left, part.area.y + std::round((height - 42) / 2), 42, 42},
                                 isMember ? "Item_Icon_Crystal" : money[0].Text());
    if (isMember) Bind(part, picture, owner, money[0].Text(), true);
    Node& price = brush.Label(button, money[1].Text(), {left + 46, part.area.y, part.area.x + part.area.width - left - 56, height}, "",
                              {.size = 24, .face = Face::Bold, .color = color.c_str(), .isFixed = false});
    // The twin repeats the other label and must not take its name, so this returns before the
    // amount is registered and bound. The search waits in the queue because the button that can be
    // pressed may be painted after this one. If it isn't found, the twin gets no reference.
    if (look.ends_with("disabled")) {  // the member is the label of the button that can be pressed
        Node::Component& twin = price.With("UILabelTwin");
        later.emplace_back([this, &twin, &price, from = money[1]] {
            if (const Node* member = FindPart(from.Text(), price)) twin.SetJson("of", "\"" + member->Reference("UILabel") + "\"");
        });
        return;
    }
    // Only what is paid is marked as a price; what is gained stays a plain label.
    if (part.Has("cost")) price.With("UIPriceLabel");
    named.emplace(money[1].Text(), &price);
    Bind(part, price, owner, money[1].Text(), true);
}

/// One of several, each by its key: the class says by a switcher which it is, and hears from `calls` which was touched.
Node& Builder::PaintChoice(LayoutPart& part, Node& on, Owner* owner, const std::string& tone) {
    const bool isPaper = tone == "paper";
    const std::string what = part.What().Text();
    // A copy, since the word is removed on the next line and each choice still needs it. Paint
    // looks for `calls` only after the kind has been painted, and so finds none on the row.
    const Value calls = part["calls"];
    part.words.Remove("calls");  // it isn't the row that is touched
    Node& row = brush.Sprite(on, part["name"].Text(what), part.area, isPaper ? "paper-inset" : "hollow");
    const std::vector<Value>& keys = part["keys"].items;
    const double width = part.area.width / std::max<double>(1, double(keys.size()));
    double x = part.area.x;
    for (const Value& key : keys) {
        // Both edges are rounded, not the width, so neighbours meet without gap or overlap. Three
        // choices in 100 units become 33, 34 and 33 wide.
        const Area whole{std::round(x), part.area.y, std::round(x + width) - std::round(x), part.area.height}, face = whole.Inset(2);
        x += width;
        Node& choice = row.Add(key.name, whole);
        choice.With("UIWidget").Set("width", int(whole.width)).Set("height", int(whole.height));
        choice.With("UICollider");
        choice.With("UIButton").Set("sound", int(game::UISoundType::ClickOpenTab));
        Node::Component& button = choice.With("UIKeyButton").Set("key", key.name);
        later.emplace_back([this, &button, calls, &choice] { button.SetJson("OnClick", MethodJson(calls, choice)); });
        const FixedText text = places.Fixed(key);
        for (const bool isOn : {false, true}) {
            Node& state = isOn ? brush.Sprite(choice, "On", face, isPaper ? "button-secondary" : "chip-on") : choice.Add("Off", face);
            const char* color = isOn ? "onButton.secondary" : isPaper ? "paper.muted" : "onButton.quiet";
            brush.Label(state, "Label", {face.x + 4, face.y, face.width - 8, face.height - 3}, text.english,
                        {.size = int(part["size"].Number(18)),
                         .face = isOn ? Face::Bold : Face::Regular,
                         .color = color,
                         .at = "Center",
                         .key = text.key.c_str()});
            // Both states hang on the same condition, the member being equal to the key, once as
            // it is and once reversed. Until it is first checked every choice is seen as not
            // chosen.
            AddCondition(part, state, owner, what + "=" + key.name, isOn);
            state.isActive = !isOn;
        }
    }
    return row;
}

Node& Builder::PaintTabs(LayoutPart& part, Node& on, Owner* owner, const std::string& tone) {
    const std::string look = part["look"].Text(tone == "paper" ? "paper" : "chips"), what = part.What().Text();
    // The same kind of part is made in two ways. If what it names is a switcher by string, in
    // whatever owner along the chain, the class decides what is chosen, and PaintChoice makes the
    // row. Everything below is for rows whose own component switches pages.
    for (const Owner* at = owner; at; at = at->outer)
        if (const engine::Member* member = at->FindMember(what); member && member->type->record == &game::UISwitcherByString::Type)
            return PaintChoice(part, on, owner, tone);
    const Area area = part.area;
    Node& row = on.Add(part["name"].Text(what.empty() ? "Tabs" : what), area);
    named.emplace(what, &row);
    const int size = int(part["size"].Number(20));
    const double gap = part["gap"].Number(look == "sheet" ? 4 : 6);
    std::vector<double> widths;
    double taken = 0;
    for (const Value& key : part["keys"].items) {
        const FixedText text = places.Fixed(key.IsObject() ? key["says"] : key);
        const double words =
            text.IsEmpty() ? 0 : std::max(brush.Width(text.english, size, Face::Bold), brush.Width(text.korean, size, Face::Bold));
        // Words of 61.3 with a sign need 62 + 26 + 40 = 128. The 40 is the room at both sides,
        // from which narrow rows take.
        widths.push_back(std::ceil(words) + (key["sign"].IsText() ? 26 : 0) + 40);
        taken += widths.back() + gap;
    }
    // `taken` has one gap too many, which is given back here. Three tabs of 128 with gaps of 6
    // take 402; in a row of 600 that leaves (600 - 402 + 6) / 3 = 68 for each. With `grow` they
    // become 196 wide, and 3 * 196 + 2 * 6 is 600 again. A shortage is always shared out, but
    // beyond 24 for each tab it is a fault.
    const double spare = (area.width - taken + gap) / std::max<double>(1, double(widths.size()));
    if (spare < -24)
        Fault(part.words, "these tabs need " + std::to_string(int(taken)) + ", and there are " + std::to_string(int(area.width)));
    const bool isAlone = widths.size() == 1;  // nothing to choose: a caption, no button
    // The pointers lead into the words of the part and to the row's nodes, and are used again when
    // the queue is run. Neither the keys nor the tabs may be moved until then.
    std::vector<std::pair<const Value*, Node*>> tabs;
    double x = area.x;
    for (size_t i = 0; i < widths.size(); ++i) {
        const Value& key = part["keys"].items[i];
        const Area place{x, area.y, std::round(widths[i] + (spare < 0 || (part.Has("grow") && !isAlone) ? spare : 0)), area.height};
        x += place.width + gap;
        Node& tab = row.Add(key.name, place);
        named.emplace(key.name, &tab);
        tab.With("UIWidget").Set("width", int(place.width)).Set("height", int(place.height));
        tab.With("UICollider");
        tab.With("UIDragForwarder");  // a strip of them is pulled by its tabs
        PaintTabStates(key, tab, look, size, isAlone);
        // PaintTabStates adds the state that isn't chosen first and the chosen one second. The
        // first tab starts as chosen, the others don't. A badge has to come after this, so that
        // the two states keep their places.
        tab.Children()[i == 0 ? 0 : 1].isActive = false;
        if (key.IsObject()) PaintBadge(key["badge"], tab);
        tabs.emplace_back(&key, &tab);
    }
    // Only a row that was really bound is told of its tabs.
    if (!what.empty() && Bind(part, row, owner, what, true)) TellOfTabs(row, tabs);
    return row;
}

/// Chosen and not: one of both is seen.
void Builder::PaintTabStates(const Value& key, Node& tab, const std::string& look, int size, bool isAlone) {
    // The names "On" and "Off" and their order are relied upon: PaintTabs hides one of them by its
    // index, and TellOfTabs writes their paths. A single tab gets plain nodes instead of frames
    // and its words at the left.
    const bool isSheet = look == "sheet", isPaper = look == "paper";
    const FixedText text = places.Fixed(key.IsObject() ? key["says"] : key);
    const std::string sign = key["sign"].Text();
    const Area& place = tab.area;
    for (const bool isOn : {false, true}) {
        const char* frame = isSheet ? (isOn ? "tab-on" : "tab") : isOn ? "chip-on" : isPaper ? "button-paper" : "chip";
        const char* color = isAlone   ? (isPaper ? "paper.muted" : "night.muted")
                            : isSheet ? (isOn ? "paper.text" : "onButton.quiet")
                            : isOn    ? "onButton.secondary"
                            : isPaper ? "paper.text"
                                      : "onButton.quiet";
        const char* name = isOn ? "On" : "Off";
        Node& state = isAlone ? tab.Add(name, place) : brush.Sprite(tab, name, place, frame);
        if (!sign.empty()) {
            // Without words the sign stands in the middle. Otherwise it begins 14 from the left
            // and is 24 wide, and the words get what lies beyond 30.
            const double left = text.IsEmpty() ? place.x + place.width / 2 - 12 : place.x + 14;
            brush.Sign(state, {left, place.y + place.height / 2 - 12, 24, 24}, sign, color);
        }
        const double room = sign.empty() ? 0 : 30;
        if (!text.IsEmpty())
            brush.Label(state, "Label", {place.x + room, place.y, place.width - room, place.height}, text.english,
                        {.size = size, .face = Face::Bold, .color = color, .at = isAlone ? "Left" : "Center", .key = text.key.c_str()});
    }
}

/// The row's own component learns which objects are its tabs, and which pages they open.
void Builder::TellOfTabs(Node& row, const std::vector<std::pair<const Value*, Node*>>& tabs) {
    // The component is recognised by its member for the first tab and not by its class. The type
    // of that member also says how keys are written: as numbers or in quotes.
    for (Node::Component& component : row.Components()) {
        const ComponentType* type = ComponentType::Find(component.Type());
        const engine::Member* first = type ? type->FindMember("initialTabOnStart") : nullptr;
        if (!first) continue;
        const bool isNumber = first->type->kind == engine::Kind::Int32;
        // Waits in the queue because `pages` is filled while painting, and the pages may come
        // after the tabs. A first tab that the layout has set is kept, otherwise the first key is
        // taken. Of the pages only the one of the first tab in the row is left active. A tab
        // without a page still gets its entry, just without a `context`.
        later.emplace_back([this, tabs, isNumber, &component] {
            std::string configs;
            for (const auto& [key, tab] : tabs) {
                const std::string value = isNumber ? key->name : Quoted(key->name), path = tab->Path();
                if (configs.empty() && !component.Has("initialTabOnStart")) component.SetJson("initialTabOnStart", value);
                configs += (configs.empty() ? "" : ",") + (R"({"type":)" + value) + R"(,"gameObject":")" + path + "\"";
                if (const auto page = pages.find(key->name); page != pages.end()) {
                    page->second->isActive = key == tabs[0].first;
                    configs += R"(,"context":")" + page->second->Path() + "\"";
                }
                configs += R"(,"stateOn":")" + path + R"(/On","stateOff":")" + path + "/Off\"}";
            }
            component.SetJson("tabConfigs", "[" + configs + "]");
        });
    }
}

/// A sliver of the next entry looks like a mistake: either a good part of it is seen, also beside an arrow that lies there, or it is left
/// out.
static double WithoutSliver(double room, double entry, double gap, double arrow = 0) {
    constexpr double GoodPart = 0.4, Hint = 4;  // so little of the next one is lost in the soft edge,
    constexpr double Edge = 8;                  // which reaches so far beyond the room
    // Entries of 120 with gaps of 10 make steps of 130. A room of 500 holds three and 110 of the
    // fourth, more than the 48 wanted, and stays as it is. A room of 420 shows only 30 of it and
    // is cut to 390 - 10 = 380, just three entries and two gaps. For a room of exactly 380 `rest`
    // is -10, and the result is 380 again. Where not even one entry fits, the room isn't changed.
    const double step = entry + gap, whole = std::floor((room + gap) / step), rest = room - whole * step;
    const double least = GoodPart * entry + (whole > 1 ? arrow : 0);  // one alone wouldn't look like several
    return whole >= 1 && rest < least ? whole * step - std::max(gap, std::min(gap + Hint, Edge)) : room;
}

/// Where the last entry lacks a few units it gets them from the gaps, by half of each at most.
static double GapThatFits(double room, double entry, double gap) {
    // Counts one entry more than fits and asks what it would take. With a room of 390, entries of
    // 120 and gaps of 20 a third one lacks 10, so each of two gaps gives 5: 3 * 120 + 2 * 15 =
    // 390. With a room of 370 it would be 15 each, more than half a gap, and the gap stays. More
    // than a fifth of an entry isn't made up for, either.
    const double count = std::floor((room + gap) / (entry + gap)) + 1, lacks = count * entry + (count - 1) * gap - room;
    const double less = count > 1 ? std::ceil(lacks / (count - 1)) : gap;
    return less > 0 && less <= gap / 2 && lacks <= entry / 5 ? gap - less : gap;
}

// Makes a window with a grid in it and tells the list's component where entries go and which
// prefab they are made from. No entries are painted here. The names in the tree are fixed:
// "Scroll" for the window, unless the list says "scroll": false, and "Entries" for the grid.
Node& Builder::PaintList(LayoutPart& part, Node& on, Owner* owner) {
    const std::string what = part.What().Text();
    const Area area = part.area, cell = places.EntrySize(part);
    const double gap = Places::GapOf(part);
    double gapDown = Places::GapOf(part, true);
    Node& list = on.Add(part["name"].Text(what.empty() ? "List" : what), area);
    named.emplace(what, &list);
    const bool isStrip = part["runs"].Text() == "right";
    const double before =
        isStrip && !part["scroll"].IsFalse() ? Places::Inside(part, area).x - area.x : 0;  // for what the first one holds out
    // Before WithoutSliver, which then finds the last entry fitting and doesn't cut it off.
    if (!isStrip && !part["scroll"].IsFalse()) gapDown = GapThatFits(area.height, cell.height, gapDown);
    // As many as fit, with the gap after the last one not counted: 500 wide, with cells of 120 and
    // gaps of 10, gives 510 / 130, so three. It is never less than one, unless the layout gives
    // its own number.
    const int columns = int(part["columns"].Number(std::max(1.0, std::floor((area.width + gap) / (cell.width + gap)))));
    const double width = columns * (cell.width + gap) - gap;
    if (!isStrip && !part["scroll"].IsFalse() && width > area.width + 1)
        Fault(part.words, "its entries are " + std::to_string(int(width)) + " wide, and there are " + std::to_string(int(area.width)));
    Node* ground = &list;
    if (!part["scroll"].IsFalse()) {
        Area shown = area;
        // The margin before the first entry isn't room for entries: it is taken off for the
        // reckoning and added again.
        if (isStrip) shown.width = before + WithoutSliver(area.width - before, cell.width, gap, ArrowSize(area.height));
        else shown.height = WithoutSliver(area.height, cell.height, gapDown);
        ground = &brush.ScrollView(list, "Scroll", shown, part["scrollBar"].Text() == "left");
        // Paint gives a depth to widgets only, and this panel is none, so it gets it here.
        if (part.Has("depth")) ground->Find("UIPanel")->Set("depth", int(part["depth"].Number()));
        // The end of the whole place is passed, not that of the window, which may have been cut
        // shorter. So the arrow can stand in the room that was left.
        if (isStrip) MakeStrip(*ground, area.x + area.width);
        // A widget without a picture that takes up the margin, so that the first entry isn't the
        // edge of what scrolls.
        if (before > 0) ground->Add("Margin", {area.x, area.y, before, cell.height}).With("UIWidget").Set("width", int(before));
        if (isStrip && part["align"].Text() == "center") ground->Find("UIScrollView")->Set("contentPivot", "Top");  // while all of it fits
    }
    const bool isCentered = part["align"].Text() == "center" && part["scroll"].IsFalse();
    // The grid counts from the centre of the first entry, hence half a cell. A centred list
    // without scrolling starts from the middle of its place instead, and its pivot is set to
    // match.
    Node& entries = ground->Add("Entries", isCentered ? Area{area.x + area.width / 2, area.y + area.height / 2, 0, 0}
                                                      : Area{area.x + before + cell.width / 2, area.y + cell.height / 2, 0, 0});
    entries.With("UIGrid")
        .Set("perLine", isStrip ? 0 : columns)
        .Set("cellWidth", cell.width + gap)
        .Set("cellHeight", cell.height + gapDown);
    if (isCentered) entries.Find("UIGrid")->Set("pivot", "Center");
    if (!what.empty() && !part.Has("class")) Bind(part, list, owner, what, true);
    if (part.Has("class")) {
        // Put on before binding, so that the node that is bound already carries the list's class.
        list.With(part["class"].Text());
        if (!what.empty()) Bind(part, list, owner, what, true);
    }
    // A component that takes entries is known by its member `predefinedElems`, whose element type
    // says of which class an entry must be.
    for (Node::Component& component : list.Components()) {
        const ComponentType* type = ComponentType::Find(component.Type());
        const engine::Member* elements = type ? type->FindMember("predefinedElems") : nullptr;
        if (!elements) continue;
        component.Set("cont", entries);
        const ComponentType* entryType =
            ClassReader::Concrete(*static_cast<const engine::ReferenceOps*>(elements->type->element->reference)->target());
        // An entry is given in one of three ways. Written out in the list it becomes a layout of
        // its own: in "Heroes" with the list "Rows" its path is "ui/entry/Heroes.Rows", and it is
        // queued in `wanted`. A name leads to another layout, whose path is used. Anything with a
        // slash is taken as a path as it stands. What is left is a fault.
        const Value& entry = part["entry"];
        std::string path = entry.Text();
        if (entry.IsObject()) {
            path = "ui/entry/" + name + "." + what;
            Value root = entry;
            Value panel = Value::OfText("panel", entryType->name, entry);
            root.items.insert(root.items.begin(), panel);
            root.Set(Value::OfText("path", path, entry));
            wanted.push_back({name + "." + what, root, entryType});
        } else if (const Value* file = files.Find(path)) {
            const ComponentType* own = ComponentType::Find((*file)["panel"].Text());
            path = (*file)["path"].IsText() ? (*file)["path"].text : "ui/panel/" + path;
            // The other layout's class can't stand in this list, so the layout is wanted once
            // more, for the class of the entries and under a path made from both names. That
            // leaves the first one as it is.
            if (own && !own->DerivesFrom(*entryType)) {  // the same panel, as an entry of this list
                path = "ui/entry/" + entry.text + "." + entryType->name;
                Value root = *file;
                root.Set(Value::OfText("path", path, entry));
                wanted.push_back({entry.text, root, entryType});
            }
        } else if (path.find('/') == path.npos) {
            std::vector<std::string> known;
            for (const auto& [other, value] : files.All()) known.push_back(other);
            Fault(entry.IsNull() ? part.words : entry, path.empty() ? "a list needs an \"entry\": the layout of one of them"
                                                                    : "there is no layout \"" + path + "\"" + NearestOf(path, known));
        }
        component.Set("contElemPrefab", path);
    }
    return list;
}

/// Doors to one place are marked alike: {"DeedsBadge": {"notifierName": "Deeds"}} asks all that the badge in that file does. What stands
/// there besides is this door's own.
static Value WrittenOut(const Value& badge, const LayoutFiles& files) {
    Value whole = badge;
    whole.items.clear();
    for (const Value& about : badge.items) {
        // A name that isn't a layout with a badge is kept as written. Otherwise all that the other
        // badge asks takes its place in the order, and this door's own words are set on the first
        // of it only, replacing those of the same name.
        const Value* shared = files.Find(about.name);
        if (!shared || !shared->Has("badge")) {
            whole.items.push_back(about);
            continue;
        }
        std::vector<Value> asked = (*shared)["badge"].items;
        for (const Value& own : about.items)
            if (!asked.empty()) asked.front().Set(own);
        whole.items.insert(whole.items.end(), asked.begin(), asked.end());
    }
    return whole;
}

/// Players want to know how many letters, gifts and people wait. Of all else it is enough that something is there.
static bool IsCounted(const Value& badge) {
    constexpr std::string_view Counted[] = {"MailOpened",  "GuildMailOpened",  "GameNoticeOpened",
                                            "DailyReward", "RaidOfficeReward", "GuildApplicant"};
    // One type that isn't counted makes the whole badge a mere mark, since there is a single
    // number for all of it.
    return std::ranges::all_of(badge.items, [&](const Value& about) {
        return std::ranges::all_of((about.IsObject() ? about["types"] : about).items, [&](const Value& type) {
            return type.text.starts_with("Achievement") || std::ranges::find(Counted, type.text) != std::end(Counted);
        });
    });
}

/// At the upper right, the mark that something waits, and what it is: {"Mail": ["MailOpened"]}.
void Builder::PaintBadge(const Value& written, Node& node) {
    if (!written.IsObject()) return;
    const Value badge = WrittenOut(written, files);
    const bool isCounted = IsCounted(badge);
    const double size = isCounted ? 26 : 14;
    // The centre is the same for both sizes, 7 from the right edge and 8 below the upper one. On a
    // node 100 wide at the origin the large one begins at (80, -5) and the small one at (86, 1).
    const Area area{node.area.x + node.area.width - 7 - size / 2, node.area.y + 8 - size / 2, size, size};
    Node& notifier = node.Add("Notifier", area);
    Node* dot = nullptr;
    for (const Value& about : badge.items) {
        // The short form is tried only if the name is no class: "Mail" becomes
        // "UIMailContextNotifier".
        const std::string type = ComponentType::Find(about.name) ? about.name : "UI" + about.name + "ContextNotifier";
        if (!ComponentType::Find(type)) {
            std::vector<std::string> known;
            for (const ComponentType* other : ComponentType::All())
                if (ClassReader::Is(*other, "UINotifier")) known.emplace_back(other->name);
            Fault(about, "there is no badge \"" + about.name + "\"" + NearestOf(type, known));
            continue;
        }
        // The first notifier sits on the node itself and gets the dot and, if counted, the number.
        // Each further one gets a node of its own named "More" and has no dot. One that was
        // skipped for a fault doesn't count as the first.
        Node::Component& component = (dot ? notifier.Add("More", area) : notifier).With(type);
        component.Set("useDefaultContext", true).SetJson("types", (about.IsObject() ? about["types"] : about).ToJson());
        // The members come after the defaults, so "useDefaultContext" can be overridden by the
        // layout.
        if (about.IsObject())
            for (const Value& member : about.items) component.SetJson(member.name, member.ToJson());
        if (dot) continue;
        dot = &notifier.Add("Dot", area);
        brush.Sprite(*dot, "Ground", area, isCounted ? "badge" : "mark").Find("UISprite")->Set("depth", 5);
        // Hidden until the notifier, which has it as its target, shows it. The number hangs on the
        // dot and is hidden along with it; its depth is one above the ground's, so that it isn't
        // covered.
        dot->isActive = false;
        component.Set("target", *dot);
        if (!isCounted) continue;
        Node& number = brush.Label(*dot, "Number", area, "",
                                   {.size = 18, .face = Face::Bold, .color = "onButton.danger", .at = "Center", .isFixed = false});
        number.Find("UILabel")->Set("depth", 6);
        component.Set("countLabel", number);
    }
}

}  // namespace content
