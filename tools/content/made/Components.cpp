/*
 * Builds one scene that shows ready-made components at work, and a header and a cell template for
 * grid tables. MakeComponents sets up a root with a camera, then Components lays its groups out on
 * that root at fixed coordinates of a 1280 by 720 screen. The groups share the ComponentGallery
 * component on the root: they store in it the parts it works with and bind touches to its methods
 * by name. The results go into the map as JSON texts under their template paths.
 */
#include "core/VantorHelper.h"
#include "tools/content/made/Scenes.h"

namespace content {
namespace {

const TextLook Number{.face = Face::Bold, .at = "Center", .isFixed = false};

/// What screens put together from records, at work: see ComponentGallery, which feeds it.
class Components {
public:
    // Making the object already changes the root: it adds the ComponentGallery component, which
    // Table, Counters, Talk and Buttons fill through show. Paint is meant to run once, as a second
    // run would add the nodes again.
    Components(const Brush& brush, Node& root) : brush(brush), root(root), show(root.With("ComponentGallery")) {}

    void Paint() {
        // Runs from -160 to 1440, which is 160 past the screen at either side, so that wider
        // windows show no bare edge.
        brush.Sprite(root, "Night", {-160, 0, 1600, 720}, "white").Find("UISprite")->Set("color", "1a2149");
        Table();
        Faces();
        Counters();
        Tabs();
        Talk();
        Buttons();
        Notices();
        Node& things = brush.Button(root, "Things", {1064, 34, 190, 60}, "secondary", "One of each");
        Brush::Bind(*things.Find("UIButton"), "OnClick", root, "ComponentGallery", "ShowThings");
    }

private:
    Node& Heading(double x, double y, const char* text) {
        return brush.Label(root, "Heading", {x, y, 560, 26}, text, {.size = 18, .face = Face::Bold, .color = "night.muted"});
    }

    /// The first column stays while the others scroll; all rows scroll below the headers.
    void Table() {
        Heading(28, 18, "Grid table: a header sorts, a drag scrolls");
        const Area area{28, 50, 500, 268};
        brush.Sprite(root, "Table ground", area.Inset(-8), "night");
        // Corner, Right, Headers and Left share the top left corner of the area. Sideways lies
        // within Right, so the cells at the right move up and down with the outer panel and
        // sideways with the inner one, while the headers move sideways alone and the left column
        // up and down alone.
        Node& table = root.Add("Table", {area.x, area.y, 0, 0});
        const auto panel = [&](Node& on, const char* name, const char* movement) -> Node& {
            Node& made = on.Add(name, {area.x, area.y, 0, 0});
            made.With("UIPanel").Set("clips", true).Set("depth", 2);
            // With an empty movement the panel still clips but gets no scroll view.
            if (*movement) made.With("UIScrollView").Set("movement", movement);
            return made;
        };
        const auto grid = [&](Node& on, const char* name = "Grid") -> Node& { return on.Add(name, {area.x, area.y, 0, 0}); };
        Node& limit = table.Add("Limit", {area.x, area.y, 0, 0});
        // The other nodes of the table are made without a size, so this one carries the visible
        // size, 500 by 268, for the scroller.
        limit.With("UIWidget").Set("width", int(area.width)).Set("height", int(area.height)).Set("pivot", "TopLeft");
        Node& corner = panel(table, "Corner", "");
        Node& right = grid(panel(table, "Right", "Vertical"));
        table.With("UIGridTable")
            .Set("gridFixed", grid(corner, "Place"))
            .Set("gridHeader", grid(panel(table, "Headers", "Horizontal")))
            .Set("gridLeftCell", grid(panel(table, "Left", "Vertical")))
            .Set("gridRightCell", grid(panel(right, "Sideways", "Horizontal")))
            .SetJson("defaultCellPadding", "[24,0]")
            .Set("fixedHeaderNum", 1);
        table.With("UIGridTableScroller").Set("widgetLimitArea", limit).Set("panelFixed", corner);
        show.Set("table", table);
    }

    void Faces() {
        Heading(560, 18, "Faces, cut to their frames");
        const char* const faces[] = {"tallo", "linsa", "fletta"};
        for (int i = 0; i < 3; ++i) {
            // Frames are 84 wide and 96 apart: at 560, 656 and 752. The picture is inset by 6 on
            // each side, which leaves 84 - 12 = 72. The sizes written as JSON below repeat both
            // numbers and must change with them.
            const Area frame{560.0 + 96 * i, 52, 84, 84};
            brush.Sprite(root, "Frame", frame, "tile-" + std::to_string(i + 2));
            Node& face = brush.Picture(root, "Face", frame.Inset(6), std::string("picture/face/") + faces[i] + ".png");
            face.With("PortraitBorderHelper").SetJson("outerSize", "[84,84]").SetJson("innerSize", "[72,72]");
        }
    }

    void Counters() {
        Heading(560, 160, "A counter over a rise in level, and what a blow takes");
        Node& gauge = brush.Gauge(root, "Experience", {560, 192, 300, 26}, "fill-amber", 0);
        Node& number = brush.Label(gauge, "Number", gauge.area, "", Number);
        brush.Outline(number);
        Node& counter = root.Add("Counter", {560, 192, 0, 0});
        show.Set("counter", counter);
        counter.With("UINumberCounter")
            .Set("label", number)
            .Set("progressBar", gauge, "UIProgressBar")
            .Set("soundType", 401)
            .Set("soundInterval", 0.1);

        Node& late = brush.Gauge(root, "Late", {560, 240, 300, 20}, "fill-late", 1);
        // Life is a child of Late over the same area, so the two bars cover each other exactly.
        // Both start full at 1.
        Node& life = brush.Gauge(late, "Life", late.area, "fill-hp", 1);
        life.Find("UISprite")->Set("sprite", "");
        Node& health = root.Add("Health", {560, 240, 0, 0});
        health.With("UIAnimatedSlider").Set("mainSlider", life, "UIProgressBar").Set("subSlider", late, "UIProgressBar");
        show.Set("health", health);
        Node& strike = brush.Button(root, "Strike", {880, 222, 130, 56}, "secondary", "Strike");
        Brush::Bind(*strike.Find("UIButton"), "OnClick", root, "ComponentGallery", "Strike");
    }

    void Tabs() {
        Heading(560, 300, "Tabs: the last one is locked");
        Node& row = root.Add("Tabs", {560, 332, 0, 0});
        std::string configs;
        const struct {
            const char *key, *caption, *text;
        } tabs[] = {{"Numbers", "Numbers", "What can be counted."}, {"Story", "Story", "What can be told."}, {"Later", "Later", ""}};
        double x = 560;
        for (const auto& tab : tabs) {
            const Area area{x, 332, 130, 45};
            Node& touch = row.Add(tab.key, area);
            touch.With("UIWidget").Set("width", 130).Set("height", 45);
            touch.With("UICollider");
            // The chosen state starts 4 higher than the tab and is 50 high against 45, so it
            // stands out above the row. Both labels use the tab's own area, so the caption keeps
            // its place when the state changes.
            Node& on = brush.Sprite(touch, "On", {x, 328, 130, 50}, "tab-on");
            brush.Label(on, "Label", area, tab.caption, {.face = Face::Bold, .color = "paper.text", .at = "Center"});
            Node& off = brush.Sprite(touch, "Off", area, "tab");
            brush.Label(off, "Label", area, tab.caption, {.face = Face::Bold, .color = "onButton.quiet", .at = "Center"});
            // A tab without text counts as locked. Its Off sprite then goes into the configuration
            // as stateLocked instead of stateOff.
            const bool isLocked = !*tab.text;
            Node& page = brush.Label(root, "Page", {560, 384, 400, 30}, tab.text, {});
            // The JSON is joined by hand and nothing is escaped, so keys and node paths must be
            // free of quotes and backslashes. A comma goes before each entry but the first.
            configs += std::string(configs.empty() ? "" : ",") + R"({"type":")" + tab.key + R"(","gameObject":")" + touch.Path() +
                       R"(","stateOn":")" + on.Path() + R"(",")" + (isLocked ? "stateLocked" : "stateOff") + R"(":")" + off.Path() +
                       R"(","context":")" + page.Path() + R"(","isLocked":)" + (isLocked ? "true" : "false") + "}";
            x += 134;
        }
        // The initial tab is given by the key that was written as type above; renaming that key
        // means changing it here too.
        row.With("UITabString").SetJson("tabConfigs", "[" + configs + "]").Set("initialTabOnStart", "Numbers");
    }

    void Talk() {
        Heading(28, 350, "Speech, page by page");
        brush.Sprite(root, "Balloon", {28, 382, 500, 84}, "paper-row");
        Node& words =
            brush.Label(root, "Speech", {48, 392, 460, 64}, "", {.color = "paper.text", .at = "TopLeft", .lines = 2, .isFixed = false});
        words.With("UINpcSpeech");
        show.Set("speech", words);
    }

    void Buttons() {
        Heading(560, 440, "Touches: a sound of the table, a clip, a repeating one, a link");
        brush.Button(root, "Click", {560, 474, 150, 56}, "secondary", "Click");
        Node& bell = brush.Sprite(root, "Clip", {724, 474, 150, 56}, "button-paper");
        brush.Label(bell, "Label", bell.area, "Ring", {.face = Face::Bold, .color = "paper.text", .at = "Center"});
        // This node and More are sprites and not made by brush.Button, so they get their colliders
        // here.
        bell.With("UICollider");
        bell.With("UIButtonSoundClip").Set("clip", "ui_good");
        Node& more = brush.Sprite(root, "More", {888, 474, 150, 56}, "button-paper");
        Node& count =
            brush.Label(more, "Count", more.area, "0", {.face = Face::Bold, .color = "paper.text", .at = "Center", .isFixed = false});
        more.With("UICollider");
        Node::Component& repeat = more.With("UIRepeatButtonVantorEvent");
        // The first interval is 0.3; the entry with afterCnt 4 shortens it to 0.05, so a long
        // press counts faster.
        repeat.SetJson("intervalConfigs", R"([{"interval":0.3},{"afterCnt":4,"interval":0.05}])").Set("soundType", 100);
        Brush::Bind(repeat, "onPress", root, "ComponentGallery", "CountOne");
        show.Set("count", count);
        Node& link = brush.Label(root, "Link", {560, 548, 500, 30}, "", {.isFixed = false});
        link.Find("UILabel")->Set("text", "Written in [url=https://example.org]a letter[/url].");
        link.With("UILabelLinkOpener");
    }

    void Notices() {
        Heading(560, 596, "What the operator says to everybody");
        const std::pair<const char*, const char*> kinds[] = {{"While it counts", "SayWhile"}, {"Once", "SayOnce"}};
        double x = 560;
        for (const auto& [caption, method] : kinds) {
            // The method's name is also the name of the node, which keeps the two buttons apart.
            Node& button = brush.Button(root, method, {x, 630, 200, 56}, "quiet", caption);
            Brush::Bind(*button.Find("UIButton"), "OnClick", root, "ComponentGallery", method);
            x += 214;
        }
    }

    const Brush& brush;
    Node& root;
    Node::Component& show;
};

std::string TableCell(const Brush& brush, bool isHeader) {
    // Header and cell have the same size, 80 by 38. They differ in name, colour, face, component
    // class and the touch that sorts.
    Node root(isHeader ? "TableHeader" : "TableCell", {0, 0, 80, 38});
    Node& ground = brush.Sprite(root, "Ground", root.area, "white");
    ground.Find("UISprite")->Set("color", isHeader ? "3b4680" : "232d5e");
    ground.With("UICollider").Set("fitsWidget", true);
    ground.With("UIDragForwarder");
    Node& label = brush.Label(ground, "Label", root.area, "",
                              {.size = 18, .face = isHeader ? Face::Bold : Face::Regular, .at = "Center", .isFixed = false});
    Node::Component& cell = root.With(isHeader ? "UIGridTableHeader" : "UIGridTableCell").Set("labelData", label).Set("spriteBg", ground);
    if (isHeader) {
        Node::Component& touch = *ground.Find("UICollider");
        // The binding names the component UIGridTableHeader on the root, which has been added just
        // before.
        Brush::Bind(touch, "Clicked", root, "UIGridTableHeader", "SwitchingSortOrder");
        cell.Set("colliderSortingBtn", ground);
    }
    return root.ToJson();
}

}  // namespace

void MakeComponents(const Brush& brush, MadeTemplates& made) {
    std::deque<Node> roots;
    Node& root = roots.emplace_back("Components", Area{0, 0, 1280, 720}, game::LayerUi);
    root.With("UIRoot");
    // Shifts bind tighter than |, so the mask has one bit for each of the two layers, and this
    // single camera shows both.
    root.With("UICamera").Set("mask", 1 << game::LayerUi | 1 << game::LayerPopup);
    Components(brush, root).Paint();
    made["scene/Components"] = SceneJson(roots);
    made["ui/prefab/TableHeader"] = TableCell(brush, true);
    made["ui/prefab/TableCell"] = TableCell(brush, false);
}

}  // namespace content
