/*
 * Draws a sample screen of the widgets that Brush can make and returns it as scene JSON.
 * GalleryScene makes the root node with its camera, Paint fills it group by group, and SceneJson
 * turns the finished tree into text, so painting has to end before that call. Places are fixed by
 * hand in the root's 1280 by 720 units, and children use those same units instead of counting from
 * their parent. States that a player would cause, such as pressed, chosen or wrong, are set
 * directly on the nodes' components.
 */
#include "core/VantorHelper.h"
#include "tools/content/made/Scenes.h"

namespace content {
namespace {

/// Every widget in every state, on one screen.
class Gallery {
public:
    // Both are kept as references, so they must outlive the gallery. GalleryScene uses it as a
    // temporary and paints within the same statement.
    Gallery(const Brush& brush, Node& root) : brush(brush), root(root) {}

    // The two backdrops come first and the groups after them. The backdrops begin at -160 and are
    // 1600 wide, so they end at 1440 and reach 160 beyond the root on both sides, for windows
    // wider than 16 to 9.
    void Paint() {
        brush.Sprite(root, "Night", {-160, 0, 1600, 720}, "white").Find("UISprite")->Set("color", "1a2149");
        brush.Sprite(root, "Dusk", {-160, 0, 1600, 720}, "shade-bottom").Find("UISprite")->Set("color", "ffffffc8");
        Buttons();
        Fields();
        Gauges();
        Rarities();
        Tiles();
        RoundOnes();
        Tabs();
        Rows();
    }

private:
    void Heading(double x, double y, const char* text) {
        brush.Label(root, "Heading", {x, y, 700, 26}, text, {.size = 18, .face = Face::Bold, .color = "night.muted"});
    }

    /// As it looks under a finger.
    static void Press(Node& button) {
        // The button must carry both a UISprite and a UIButton, as both are used without a test.
        // The pressed picture is the one the button would itself change to, so the sample can't
        // drift from the real look.
        Node::Component* sprite = button.Find("UISprite");
        const std::string pressed = button.Find("UIButton")->TextOf("pressedSprite");
        sprite->Set("sprite", pressed);
        // The area of the button stays and its direct children go down by 4, so that sign and
        // caption follow the pressed face. Children are handed out as const, hence the cast.
        for (const Node& child : button.Children()) const_cast<Node&>(child).area.y += 4;
    }

    void Buttons() {
        Heading(28, 18, "Buttons: one primary on a screen, secondary, danger, disabled, quiet");
        // The glow has the same rectangle as the Start button and is added before it. It is a
        // sibling, not a part of the button, so the pressed sample beside it has none.
        brush.Sprite(root, "Glow", {28, 50, 150, 56}, "button-glow");
        brush.Button(root, "Start", {28, 50, 150, 56}, "primary", "Start");
        Press(brush.Button(root, "Start pressed", {192, 50, 150, 56}, "primary", "Start"));
        brush.Button(root, "Change", {356, 50, 190, 56}, "secondary", "Change the line");
        Press(brush.Button(root, "Change pressed", {560, 50, 190, 56}, "secondary", "Change the line"));
        brush.Button(root, "Dismiss", {28, 118, 150, 56}, "danger", "Dismiss");
        Press(brush.Button(root, "Dismiss pressed", {192, 118, 150, 56}, "danger", "Dismiss"));
        brush.Button(root, "Not yet", {356, 118, 190, 56}, "disabled", "Not yet", "lock");
        brush.Button(root, "Cancel", {560, 118, 190, 56}, "quiet", "Cancel");
    }

    void Fields() {
        Heading(28, 206, "Field: empty, chosen, wrong");
        brush.Field(root, "Empty field", {28, 238, 216, 48}, "House name");
        Node& chosen = brush.Field(root, "Chosen field", {258, 238, 216, 48}, "House name");
        chosen.Find("UIInput")->Set("text", "Wick & Thread");
        // The tween is wanted for its end: after 0.01 seconds "Finished" calls Focus on the
        // field's own UIInput, and the field shows itself as chosen without being touched.
        Node::Component& begin = chosen.With("UITween").Set("property", "Alpha").Set("seconds", 0.01);
        Brush::Bind(begin, "Finished", chosen, "UIInput", "Focus");
        Node& wrong = brush.Field(root, "Wrong field", {488, 238, 216, 48}, "House name");
        // "Lan" has three letters, one fewer than the reason below asks for. The flag is set by
        // hand; nothing here counts letters.
        wrong.Find("UIInput")->Set("text", "Lan").Set("wrong", true);
        brush.Label(root, "Reason", {490, 290, 220, 26}, "At least 4 letters", {.size = 18, .face = Face::Bold, .color = "night.danger"});
    }

    void Gauges() {
        Heading(28, 328, "Gauges: work, life with late damage, power, danger, slider");
        // The share and the text are written separately and must agree: 640 of 1,000 is 0.64. The
        // cast below is allowed because Gauge returns a node that can be changed.
        const Node& work = brush.Gauge(root, "Work", {28, 360, 163, 26}, "fill-amber", 0.64);
        Node& number = brush.Label(const_cast<Node&>(work), "Number", {28, 360, 163, 26}, "640 / 1,000",
                                   {.size = 18, .face = Face::Bold, .at = "Center", .isFixed = false});
        brush.Outline(number);
        // Two gauges share one area: the late one is filled to 0.74 and life, its descendant, to
        // 0.52. The strip between them, 0.22 of the bar, is the damage just taken. Life must stay
        // the smaller of the two, or the strip is gone.
        Node& late = brush.Gauge(root, "Late", {207, 363, 163, 20}, "fill-late", 0.74);
        Node& life = late.Add("Life", late.area);
        brush.Gauge(life, "Bar", late.area, "fill-hp", 0.52).Find("UISprite")->Set("sprite", "");
        brush.Gauge(root, "Power", {386, 363, 163, 20}, "fill-mp", 0.82);
        brush.Gauge(root, "Danger", {565, 363, 163, 20}, "fill-danger", 0.18);
        brush.Sign(root, {28, 407, 24, 24}, "sound", "night.text");
        // The slider's 0.56 and the "56" to its right are not connected; change both together.
        brush.Slider(root, "Slider", {70, 404, 620, 30}, 0.56);
        brush.Label(root, "Loudness", {690, 404, 38, 30}, "56", {.face = Face::Bold, .at = "Right", .isFixed = false});
    }

    // Puts the marks of a rarity on the upper edge of a tile. Rarities 1 to 4 get that many
    // diamonds, 5 to 8 get one to four stars, so 7 has three stars. For 0 or less the loop adds
    // nothing.
    void Marks(Node& tile, int rarity) {
        const bool isStar = rarity > 4;
        const int count = isStar ? rarity - 4 : rarity;
        // The row is centred on the tile: marks are 14 wide and 12 apart. On a tile at x 28 that
        // is 78 wide, three marks begin at 48, 60 and 72. The division by 2.0 matters for even
        // counts: two marks go to -6 and +6, where whole numbers would give 0 and 12. Taking 7
        // from y puts half of a mark above the edge.
        for (int i = 0; i < count; ++i)
            brush.Sprite(tile, "Mark", {tile.area.x + tile.area.width / 2 - 7 + (i - (count - 1) / 2.0) * 12, tile.area.y - 7, 14, 14},
                         isStar ? "mark-star" : "mark-diamond", "rarity." + std::to_string(rarity) + ".text");
    }

    // The picture is a file name without folder or ending, and the glow is six colour digits
    // without alpha; Tile adds the rest. The number may not be null, because Tile reads its first
    // character to learn whether there is a text.
    struct Thing {
        const char *picture, *glow, *number;
    };
    // Layers are added from back to front: ground, glow, picture, ring, marks, number. The rarity
    // picks the ground by name, "tile-3" for 3, and also the marks, so both agree.
    Node& Tile(Area area, int rarity, const Thing& thing, bool isChosen = false) {
        const auto& [picture, glow, number] = thing;
        Node& tile = brush.Sprite(root, "Tile", area, "tile-" + std::to_string(rarity));
        // The glow stays 74 wide whatever the size of the tile: it is inset by 2 on a tile of 78
        // and by 3 on one of 80. The "99" becomes the fourth pair of colour digits, the alpha.
        brush.Sprite(tile, "Glow", area.Inset((area.width - 74) / 2), "spot").Find("UISprite")->Set("color", glow + std::string("99"));
        brush.Picture(tile, "Picture", area, std::string("picture/item/") + picture + ".png");
        if (isChosen) brush.Sprite(tile, "Ring", area, "ring-choice");
        Marks(tile, rarity);
        if (*number) {
            const TextLook look{.size = 18, .face = Face::Bold, .at = "Right", .isFixed = false};
            // The label is 6 narrower than the tile and set to the right, which leaves a margin
            // there. It begins 27 above the lower edge and is 26 high, so it ends 1 above it.
            Node& label = brush.Label(tile, "Number", {area.x, area.y + area.height - 27, area.width - 6, 26}, number, look);
            brush.Outline(label);
        }
        // Given back so that more can be laid over it, as Tiles does with its shade and check.
        return tile;
    }

    void Rarities() {
        Heading(28, 456, "Eight rarities, told apart by counting: diamonds first, then stars");
        struct {
            const char* name;
            Thing thing;
        } const tiles[] = {{"Plain", {"nails-and-rivets", "8fb4ff", "34"}}, {"Sanded", {"hot-tea", "ff9a78", "12"}},
                           {"Stained", {"ring-mill-3", "7fe0c8", ""}},      {"Carved", {"charm-moor-4", "ff9a78", ""}},
                           {"Brassb.", {"bow-harbour-5", "7fe0c8", ""}},    {"Gilded", {"chain-curtain-6", "7fe0c8", ""}},
                           {"Storied", {"lamp-glass", "7fe0c8", "3"}},      {"Starlit", {"staff-lamp-8", "7fe0c8", ""}}};
        // Index i stands for rarity i + 1, so the order of the table matters, and the 8 must match
        // its length. The third tile also shows the ring of a choice.
        for (int i = 0; i < 8; ++i) {
            const Area area{28.0 + 90 * i, 488, 78, 78};
            Tile(area, i + 1, tiles[i].thing, i == 2);
            // The same colour key that Marks uses, so name and marks match. The name is 90 wide,
            // as much as the step between tiles, so neighbouring names touch but don't overlap.
            const std::string color = "rarity." + std::to_string(i + 1) + ".text";
            brush.Label(root, "Rarity", {area.x - 6, 567, 90, 26}, tiles[i].name, {.size = 18, .color = color.c_str(), .at = "Center"});
        }
    }

    void Tiles() {
        // The first pair is spelled out because the type of the list is taken from it; bare braces
        // give none. The sign sits in the middle of its place: (80 - 28) / 2 = 26.
        for (const auto& [x, sign] : {std::pair{28.0, "plus"}, {120.0, "lock"}}) {
            brush.Sprite(root, "Free place", {x, 608, 80, 80}, "hollow");
            brush.Sign(root, {x + 26, 634, 28, 28}, sign, {}).Find("UISprite")->Set("color", "5f6ba6");
        }
        // Shade and check are children added after the tile's own layers, so they lie over the
        // picture. The check is centred: 212 + (80 - 36) / 2 = 234.
        Node& done = Tile({212, 608, 80, 80}, 3, {"biscuit", "ffc06a", ""});
        brush.Sprite(done, "Shade", Area{212, 608, 80, 80}.Inset(6), "white").Find("UISprite")->Set("color", "0e122b99");
        brush.Sign(done, {234, 630, 36, 36}, "check", "night.good");
        const Area tip{304, 602, 320, 92};
        Node& tooltip = brush.Sprite(root, "Tooltip", tip, "tooltip");
        brush.Label(tooltip, "Name", {320, 612, 290, 28}, "Stained Mill Ring", {.face = Face::Bold, .color = "rarity.3.text"});
        brush.Label(tooltip, "About", {320, 638, 290, 48}, "Smells of wet thread. It creaks when you lie.",
                    {.size = 18, .at = "TopLeft", .lines = 2});
    }

    void RoundOnes() {
        Heading(790, 18, "Round");
        Heading(1096, 18, "Toggle");
        brush.RoundButton(root, "Back", {790, 50, 56, 60}, "back");
        Press(brush.RoundButton(root, "Settings", {860, 50, 56, 60}, "settings"));
        brush.RoundButton(root, "Plus", {930, 50, 56, 60}, "plus", true);
        // The badge hangs on the button's node but not within its area: the button ends at 1056
        // and the badge at 1064, and it begins 6 higher.
        brush.Badge(brush.RoundButton(root, "Mail", {1000, 50, 56, 60}, "mail"), "Badge", {1038, 44, 26, 26}, "3");
        brush.Switch(root, "Off", {1096, 50, 72, 36}, false);
        brush.Switch(root, "On", {1182, 50, 72, 36}, true);
        brush.Badge(root, "Nine", {1096, 102, 26, 26}, "9");
        brush.Badge(root, "Many", {1134, 102, 42, 26}, "99+");
        brush.Badge(root, "Some", {1188, 106, 24, 24}, "");
    }

    void Tabs() {
        brush.Sprite(root, "Open page", {790, 177, 462, 42}, "paper-plain");
        struct {
            double x, width;
            const char* name;
        } const tabs[] = {{800, 116, "Numbers"}, {920, 86, "Skills"}, {1010, 85, "Story"}};
        for (const auto& tab : tabs) {
            // The open tab is found by its x, so whoever moves the first tab must change the 800
            // here too. The open one begins 4 higher and ends at 178, 1 inside the page that
            // begins at 177, which hides the seam. The others end at 177 exactly.
            const bool isOn = tab.x == 800;
            const Area area{tab.x, isOn ? 128.0 : 132.0, tab.width, isOn ? 50.0 : 45.0};
            Node& node = brush.Sprite(root, "Tab", area, isOn ? "tab-on" : "tab");
            brush.Label(node, "Label", area, tab.name,
                        {.face = Face::Bold, .color = isOn ? "paper.text" : "onButton.quiet", .at = "Center"});
        }
        // Belongs to the root, not to the Story tab whose corner it marks (that tab ends at 1095),
        // so it must be moved along with it by hand.
        brush.Badge(root, "News", {1081, 127, 24, 24}, "");
        brush.Label(root, "Page text", {808, 177, 430, 36}, "The open tab is paper, as is its page.", {.color = "paper.text"});
    }

    void Rows() {
        Node& panel = brush.Sprite(root, "Panel", {790, 240, 462, 456}, "night");
        brush.Label(panel, "Heading", {806, 252, 200, 30}, "Rows", {.face = Face::Bold});
        brush.Label(panel, "Count", {1036, 252, 200, 30}, "3 of 24", {.size = 18, .color = "night.muted", .at = "Right", .isFixed = false});
        struct {
            const char *name, *about, *face;
        } const rows[] = {{"Tallo", "Mace, level 56", "tallo"}, {"Linsa", "Orb, level 50", "linsa"}, {"Fletta", "Bow, level 55", "fletta"}};
        // Rows are 80 apart and 72 high, which leaves 8 between them. The second is the chosen
        // one, shown by three things at once: its ground, its sign and the colour of that sign.
        for (int i = 0; i < 3; ++i) {
            const Area area{806, 290.0 + 80 * i, 416, 72};
            Node& row = brush.Sprite(panel, "Row", area, i == 1 ? "row-on" : "row");
            brush.Picture(row, "Face", {area.x + 8, area.y + 6, 58, 60}, std::string("picture/face/") + rows[i].face + ".png");
            brush.Label(row, "Name", {area.x + 78, area.y + 11, 260, 28}, rows[i].name, {.face = Face::Bold, .isFixed = false});
            brush.Label(row, "About", {area.x + 78, area.y + 36, 260, 26}, rows[i].about,
                        {.size = 18, .color = "night.muted", .isFixed = false});
            brush.Sign(row, {area.x + 379, area.y + 24, 24, 24}, i == 1 ? "check" : "right", i == 1 ? "night.accent" : "night.line");
        }
        brush.Sprite(panel, "Scroll", {1232, 294, 8, 232}, "scroll");
        brush.Sprite(panel, "Thumb", {1232, 294, 8, 90}, "scroll-thumb");
        brush.Button(panel, "Not now", {806, 538, 208, 56}, "paper", "Not now");
        Press(brush.Button(panel, "Not now pressed", {1028, 538, 208, 56}, "paper", "Not now"));
        Node& fact = brush.Sprite(panel, "Fact", {806, 608, 286, 56}, "paper-row");
        brush.Sign(fact, {820, 624, 24, 24}, "clock", "paper.accent");
        brush.Label(fact, "Label", {854, 608, 120, 56}, "Remaining", {.color = "paper.text"});
        brush.Label(fact, "Value", {960, 608, 118, 56}, "02:14:36",
                    {.face = Face::Bold, .color = "paper.text", .at = "Right", .isFixed = false});
        Node& sum = brush.Sprite(panel, "Sum", {1106, 608, 130, 56}, "paper-inset");
        brush.Label(sum, "Value", {1106, 608, 130, 56}, "+1,240",
                    {.size = 22, .face = Face::Bold, .color = "paper.text", .at = "Center", .isFixed = false});
    }

    const Brush& brush;
    Node& root;
};

}  // namespace

std::string GalleryScene(const Brush& brush) {
    // References into a deque stay valid when more is added at its end, so `root` would survive
    // further roots. SceneJson takes the whole deque.
    std::deque<Node> roots;
    Node& root = roots.emplace_back("Gallery", Area{0, 0, 1280, 720}, game::LayerUi);
    root.With("UIRoot");
    // A mask with just the bit of the layer the root is on, so the camera draws this layer and no
    // other.
    root.With("UICamera").Set("mask", 1 << game::LayerUi);
    Gallery(brush, root).Paint();
    return SceneJson(roots);
}

}  // namespace content
