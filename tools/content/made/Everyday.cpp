/*
 * Builds popups, loading covers and whole scenes and stores them as JSON under their template
 * paths. MakeEverydayTemplates calls the builders; a builder sets up a tree of nodes at fixed
 * coordinates of a 1280 by 720 screen, hands labels and parts to the component that works them,
 * and turns the root into text. Scene joins an optional stage with the root from AddInterfaceRoot.
 * Layers, camera masks and camera orders keep interface, popups and cover apart. Components,
 * methods and other templates are referred to by name, so a renaming has to reach both ends.
 */
#include "tools/content/made/Everyday.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};
// Reaches 960 past the screen at the left and right and 360 above and below. The colliders that
// catch touches repeat its size, 3200 by 1440, as text.
constexpr Area Whole{-960, -360, 3200, 1440};  // covers windows of every shape
constexpr int LayerCover = 9;                  // stays on when the interface is hidden
// The first two are orders of cameras, the third sorts panels under the popup camera. So the cover
// stays above alerts although its number is smaller.
constexpr int PopupCameraOrder = 10, CoverCameraOrder = 100, AlertSorting = 25000;

/// A message, a title above it, and buttons of equal width at the bottom: by numbers that the game's own popups share.
struct MessageBox {
    Area sheet{330, 190, 620, 316};
    double padding = 36;

    Area Title() const { return {sheet.x + padding, sheet.y + 30, sheet.width - 2 * padding, 44}; }
    // Leaves 82 above for the title and 108 below for the buttons. On the default sheet 316 - 82 -
    // 108 = 126, so the message spans 272 to 398 and the buttons start at 412. A sheet must be
    // higher than 190 to leave room for a message.
    Area Message() const { return {sheet.x + padding, sheet.y + 82, sheet.width - 2 * padding, sheet.height - 82 - 108}; }
    // Buttons share the width between the paddings, with gaps of 16. Two on the default sheet are
    // (620 - 72 - 16) / 2 = 266 wide and start at 366 and 648; a single one takes the full 548.
    // count must be at least 1, and index runs from 0.
    Area Button(int index, int count) const {
        const double width = (sheet.width - 2 * padding - 16 * (count - 1)) / count;
        return {sheet.x + padding + index * (width + 16), sheet.y + sheet.height - 94, width, 60};
    }
};

const TextLook TitleLook{.size = 32, .face = Face::Display, .color = "paper.text", .at = "Center"};
const TextLook MessageLook{.color = "paper.text", .at = "Center", .lines = 0};

// on is the parent in the tree, popup the node that carries the component of the given type. They
// differ because buttons sit on sheets and grids below the root. type and method are bound as text
// and must match the popup's class.
void PopupButton(const Brush& brush, Node& popup, Node& on, const char* name, const char* type, const char* method, Area area,
                 const char* look, const char* caption, const char* key) {
    Node& button = brush.Button(on, name, area, look, caption, {}, 22, key);
    Brush::Bind(*button.Find("UIButton"), "OnClick", popup, type, method);
}

/// As a lantern hangs in the wind.
void Swing(Node& node) {
    node.With("UITween")
        .Set("property", "Turn")
        .SetJson("from", "[0,0,-14]")
        .SetJson("to", "[0,0,14]")
        .Set("seconds", 1.1)
        .Set("ease", "InOutSine")
        .Set("repeat", "ThereAndBack");
}

/// One button, or two: the question's own words come from whoever asks.
std::string MessagePopup(const Brush& brush) {
    // Both arrangements of buttons are built, One and Two, and the switcher chooses between them.
    const MessageBox box;
    Node root("MessagePopup", Screen, game::LayerPopup);
    Node::Component& popup = root.With("UIMessagePopup").Set("outsideTouchResult", "No").Set("useBlurredBackground", true);
    Node& sheet = brush.HungSheet(root, "Sheet", box.sheet);
    popup.Set("labelTitle", brush.Label(sheet, "Title", box.Title(), "", TitleLook));
    popup.Set("labelMessage", brush.Label(sheet, "Message", box.Message(), "", MessageLook));

    Node& one = sheet.Add("One", box.sheet);
    PopupButton(brush, root, one, "Yes", "UIMessagePopup", "Yes", box.Button(0, 1), "primary", "OK", "PopupBtn_Ok");
    // Takes the label as the first child of the button, so it depends on the order in which
    // brush.Button adds children. The same holds for labelNo and labelYes2 below.
    popup.Set("labelYes", one.Children()[0].Children()[0]);

    // Who swaps them names them anew and lets the grid sort.
    Node& two = sheet.Add("Two", box.sheet);
    const Area left = box.Button(0, 2), right = box.Button(1, 2);
    // The grid's origin is the centre of the left button, 366 + 133 = 499. A cell is 266 + 16 =
    // 282 wide, so the second one lands at 781, the centre of the right button, and sorting leaves
    // the buttons where they were drawn.
    Node& grid = two.Add("Buttons", {left.x + left.width / 2, left.y + left.height / 2, 0, 0});
    grid.With("UIGrid").Set("cellWidth", left.width + 16).Set("cellHeight", left.height).Set("pivot", "TopLeft");
    PopupButton(brush, root, grid, "No", "UIMessagePopup", "No", left, "paper", "No", "PopupBtn_No");
    PopupButton(brush, root, grid, "Yes", "UIMessagePopup", "Yes", right, "primary", "Yes", "PopupBtn_Yes");
    // No was added before Yes, so child 0 is No and child 1 is Yes. Swapping the two calls above
    // would swap the labels too.
    popup.Set("labelNo", grid.Children()[0].Children()[0]).Set("labelYes2", grid.Children()[1].Children()[0]);
    // The two sets overlap, so one of them has to start hidden.
    two.isActive = false;
    popup.SetJson("switcherIsOneButton", R"({"configs":[{"op":"OnTrue","target":"Sheet/One"},{"op":"OnFalse","target":"Sheet/Two"}]})");
    return root.ToJson();
}

std::string NoticePopup(const Brush& brush) {
    const MessageBox box;
    Node root("NoticePopup", Screen, game::LayerPopup);
    Node::Component& popup = root.With("UINoticePopup").Set("useBlurredBackground", true);
    Node& sheet = brush.HungSheet(root, "Sheet", box.sheet);
    popup.Set("labelTitle", brush.Label(sheet, "Title", box.Title(), "", TitleLook));
    popup.Set("labelMessage", brush.Label(sheet, "Message", box.Message(), "", MessageLook));
    PopupButton(brush, root, sheet, "Ok", "UINoticePopup", "Close", box.Button(0, 1), "primary", "OK", "PopupBtn_Ok");
    return root.ToJson();
}

std::string ClosePopup(const Brush& brush) {
    // The layout follows the smaller sheet: buttons become (520 - 72 - 16) / 2 = 216 wide and the
    // message is 264 - 190 = 74 high.
    const MessageBox box{.sheet = {380, 214, 520, 264}};
    Node root("ClosePopup", Screen, game::LayerPopup);
    root.With("UIClosePopup").Set("outsideTouchResult", "No").Set("useBlurredBackground", true);
    Node& sheet = brush.HungSheet(root, "Sheet", box.sheet);
    brush.Label(sheet, "Title", box.Title(), "Leaving already?", TitleLook);
    brush.Label(sheet, "Message", box.Message(), "Your place by the fire stays warm.", MessageLook);
    // Yes means leaving here, and the primary look goes to No, which stays.
    PopupButton(brush, root, sheet, "Yes", "UIClosePopup", "Yes", box.Button(0, 2), "paper", "Leave", "Leave");
    PopupButton(brush, root, sheet, "No", "UIClosePopup", "No", box.Button(1, 2), "primary", "Stay", "Stay");
    return root.ToJson();
}

/// Try again, or leave the game: the login screen after several failures.
std::string NetworkErrorPopup(const Brush& brush) {
    const MessageBox box;
    Node root("LoginNetworkErrorPopup", Screen, game::LayerPopup);
    Node::Component& popup = root.With("UINetworkErrorPopup").Set("outsideTouchResult", "None").Set("useBlurredBackground", true);
    Node& sheet = brush.HungSheet(root, "Sheet", box.sheet);
    // A copy, so that the key belongs to this message and not to the look that the popups share.
    TextLook message = MessageLook;
    message.key = "Error_NetworkRetry";
    brush.Label(sheet, "Title", box.Title(), "The line is down", TitleLook);
    brush.Label(sheet, "Message", box.Message(), "The line is down. Nothing is lost. Try again?", message);
    Node& two = sheet.Add("WithExit", box.sheet);
    PopupButton(brush, root, two, "Exit", "UINetworkErrorPopup", "Exit", box.Button(0, 2), "paper", "Leave", "Leave");
    PopupButton(brush, root, two, "Retry", "UINetworkErrorPopup", "Yes", box.Button(1, 2), "primary", "Try again", "PopupBtn_Retry");
    // Retry is bound to Yes in both sets, so the component handles one answer whichever set is
    // shown. The sets overlap, and this one starts hidden.
    Node& one = sheet.Add("WithoutExit", box.sheet);  // where programs may not end themselves
    PopupButton(brush, root, one, "Retry", "UINetworkErrorPopup", "Yes", box.Button(0, 1), "primary", "Try again", "PopupBtn_Retry");
    one.isActive = false;
    popup.Set("android", two).Set("ios", one);
    return root.ToJson();
}

std::string Blocker(const Brush& brush) {
    Node root("UIBlocker", Screen, game::LayerPopup);
    Node::Component& blocker = root.With("UIBlocker");
    Node& catcher = root.Add("Catcher", Screen);
    catcher.With("UIPanel");
    // Touches beside the 1280 by 720 screen must be caught too, so the collider gets a size of its
    // own instead of fitting a widget.
    catcher.With("UICollider").Set("fitsWidget", false).SetJson("size", "[3200,1440]");
    Node& place = catcher.Add("Place", Screen);
    Node& progress = place.Add("Progress", Screen);
    // Hidden while the catcher stays active, so touches can be blocked without the chip being
    // shown.
    progress.isActive = false;
    // Centred on the screen: 490 + 150 = 640 and 328 + 32 = 360. Light and lantern share a centre
    // 40 to the right of the chip's corner and 32 below it. The message starts at 72 and leaves 20
    // at the right.
    const Area chip{490, 328, 300, 64};
    Node& ground = brush.Sprite(progress, "Ground", chip, "night");
    Node& light = brush.Sprite(ground, "Light", {chip.x + 12, chip.y + 4, 56, 56}, "spot", "night.accent");
    Node& sign = brush.Sprite(light, "Lantern", {chip.x + 28, chip.y + 20, 24, 24}, "sign-lantern", "paper.raised");
    Swing(sign);
    const Node& message =
        brush.Label(ground, "Message", {chip.x + 72, chip.y, chip.width - 92, chip.height}, "", {.lines = 2, .isFixed = false});
    blocker.Set("root", place).Set("progressObj", progress).Set("labelMsg", message);
    return root.ToJson();
}

/// Outlives the scenes that load behind it, so it brings its own root and camera.
std::string ScreenFade(const Brush& brush) {
    Node root("ScreenFade", Screen, LayerCover);
    root.With("UIRoot");
    // The mask has one bit, so this camera shows the cover layer and nothing of the scenes behind
    // it.
    root.With("UICamera").Set("mask", 1 << LayerCover).Set("order", CoverCameraOrder);
    Node& cover = root.Add("Cover", Screen);
    cover.With("UIPanel");
    // Kept by reference while a collider is added to the same node, and filled at the end, when
    // the parts it refers to exist.
    Node::Component& fade = cover.With("UIScreenFade");
    cover.With("UICollider").Set("fitsWidget", false).SetJson("size", "[3200,1440]");

    Node& ground = brush.Sprite(cover, "Ground", Whole, "white", "night.ground");
    // Picture, lantern and the actor's labels hang on full and go away with it. Tip, error and
    // branch hang on cover, so they don't depend on the type that the switcher looks at.
    Node& full = cover.Add("Full", Screen);
    const Node& picture = brush.Picture(full, "Picture", {-160, 0, 1600, 720}, "look/backdrop.png");
    Node& decoration = full.Add("Decoration", Screen);
    brush.Sprite(decoration, "Glow", {440, 130, 400, 400}, "spot", "night.accent").Find("UISprite")->Set("color", "ffb45466");
    Swing(brush.Sprite(decoration, "Lantern", {592, 282, 96, 96}, "sign-lantern-large", "night.accent"));

    Node& progress = cover.Add("Progress", Screen);
    const Node& gauge = brush.Gauge(progress, "Gauge", {440, 610, 400, 22}, "fill-amber", 0);
    const Node& percent = brush.Label(progress, "Percent", {440, 574, 400, 30}, "", {.face = Face::Bold, .at = "Center", .isFixed = false});

    const TextLook quiet{.color = "night.muted", .at = "Center", .lines = 2, .isFixed = false};
    const Node& tip = brush.Label(cover, "Tip", {240, 640, 800, 60}, "", quiet);
    const Node& error =
        brush.Label(cover, "Error", {240, 500, 800, 60}, "", {.color = "night.danger", .at = "Center", .lines = 2, .isFixed = false});
    const Node& branch = brush.Label(cover, "Branch", {24, 16, 400, 24}, "", {.size = 18, .color = "night.muted", .isFixed = false});
    const Node& name = brush.Label(full, "Name", {60, 520, 500, 44}, "", {.size = 36, .face = Face::Display, .isFixed = false});
    const Node& nickname = brush.Label(full, "Nickname", {60, 492, 500, 28}, "", {.color = "night.accent", .isFixed = false});
    const Node& about =
        brush.Label(full, "About", {60, 568, 360, 60}, "", {.color = "night.muted", .at = "TopLeft", .lines = 2, .isFixed = false});
    fade.Set("gaugeProgress", gauge).Set("texBg", picture).Set("decoration", decoration);
    fade.Set("labelError", error).Set("labelBranch", branch).Set("labelTip", tip);
    fade.Set("labelActorName", name).Set("labelActorNickname", nickname).Set("labelActorDesc", about);
    fade.SetJson("progressLabelConfigs", R"([{"fmt":"{0}%","label":")" + percent.Path() + R"("}])");
    // Full shows the picture and the progress, SimpleWithProgress the progress alone, and another
    // type matches neither. The component stands on Cover, yet the targets begin with Cover, as
    // they count from the root of the template.
    fade.SetJson("switcherByType", R"({"configs":[
        {"op":"OnEqual","value":"Full","target":"Cover/Full"},{"op":"OnEqual","value":"Full","target":"Cover/Progress"},
        {"op":"OnEqual","value":"SimpleWithProgress","target":"Cover/Progress"}]})");
    (void)ground;
    return root.ToJson();
}

/// On the cover, and seen by its camera, while players of a live battle wait for each other.
std::string ArenaWait(const Brush& brush, const std::string& type) {
    // type names both the root and its component, so one builder serves several kinds of battle.
    Node root(type, Screen, LayerCover);
    root.With("UIRoot");
    root.With("UIPanel").Set("sortingOrder", 1);
    Node::Component& screen = root.With(type);
    Node& content = root.Add("Content", Screen);
    brush.Backdrop(content);
    Swing(brush.Sprite(content, "Lantern", {592, 282, 96, 96}, "sign-lantern-large", "night.accent"));
    const Node& message = brush.Label(content, "Message", {240, 440, 800, 72}, "",
                                      {.size = 26, .face = Face::Bold, .at = "Center", .lines = 2, .isFixed = false});
    screen.Set("root", content).Set("labelMsg", message);
    return root.ToJson();
}

std::string ArenaTeams(const Brush& brush) {
    constexpr int Players = 4;
    Node root("LoadingScreenContextDominion", Screen, LayerCover);
    root.With("UIRoot");
    // Unlike ArenaWait this brings a camera, with the same mask and order as that of ScreenFade.
    root.With("UICamera").Set("mask", 1 << LayerCover).Set("order", CoverCameraOrder);
    root.With("UIPanel");
    Node::Component& screen = root.With("LoadingScreenContextDominion");
    brush.Backdrop(root);
    for (const bool isBlue : {true, false}) {
        std::string team;
        for (int i = 0; i < Players; ++i) {
            // Blue stands at the left, from 60 to 620, and red at the right, from 660 to 1220.
            // Rows are 120 high and 136 apart, at 100, 236, 372 and 508, so the fourth ends at
            // 628.
            const Area row{isBlue ? 60.0 : 660, 100.0 + i * 136, 560, 120};
            Node& player = brush.Sprite(root, isBlue ? "Blue" : "Red", row, "night");
            const Node& picture = brush.Picture(player, "Hero", {row.x + 12, row.y + 10, 100, 100}, "");
            const Node& name =
                brush.Label(player, "Name", {row.x + 128, row.y + 20, 300, 34}, "",
                            {.size = 24, .face = Face::Bold, .color = isBlue ? "night.text" : "night.danger", .isFixed = false});
            const Node& power =
                brush.Label(player, "Power", {row.x + 128, row.y + 62, 300, 30}, "", {.color = "night.muted", .isFixed = false});
            const Node& progress = brush.Label(player, "Progress", {row.x + 440, row.y + 40, 100, 40}, "",
                                               {.size = 26, .face = Face::Bold, .at = "Right", .isFixed = false});
            player.With("UIDominionLoadingScreenEntryInfo")
                .Set("texActorPort", picture)
                .Set("labelTeamName", name)
                .Set("labelBattlePower", power)
                .Set("labelLoadingProgress", progress);
            // Collects the paths as JSON strings, with a comma before each but the first. The list
            // is handed over once the team's four rows exist.
            team += (i ? ",\"" : "\"") + player.Path() + "\"";
        }
        screen.SetJson(isBlue ? "blueTeam" : "redTeam", "[" + team + "]");
    }
    return root.ToJson();
}

std::string MessageTooltip(const Brush& brush) {
    // The root has the size of the tooltip and not of the screen, as popups have. The labels are
    // still placed in screen coordinates, 480 + 16 = 496, so they must be moved along with the
    // area.
    const Area area{480, 308, 320, 104};
    Node root("UIMessageTooltip", area, game::LayerPopup);
    root.With("UICollider").Set("fitsWidget", true);
    Node& ground = brush.Sprite(root, "Ground", area, "tooltip");
    const Node& title =
        brush.Label(ground, "Title", {496, 318, 288, 28}, "", {.face = Face::Bold, .color = "night.accent", .isFixed = false});
    const Node& message =
        brush.Label(ground, "Message", {496, 348, 288, 54}, "", {.size = 18, .at = "TopLeft", .lines = 2, .isFixed = false});
    root.With("UIMessageTooltip").Set("labelTitle", title).Set("labelMsg", message);
    return root.ToJson();
}

/// Cameras, popup layer, alert, pool and view root: each scene that replaces the others brings its own.
void AddInterfaceRoot(const Brush& brush, std::deque<Node>& roots, const char* mainView, const char* preloaded) {
    Node& root = roots.emplace_back("UIRoot", Screen, game::LayerUi);
    root.With("UIRoot");
    Node& camera = root.Add("UICamera", Screen);
    camera.With("UICamera").Set("mask", 1 << game::LayerUi);
    Node& popups = root.Add("PopupCamera", Screen);
    popups.layer = game::LayerPopup;
    // A second camera with an order of its own draws the popup layer, which keeps popups above the
    // views of the first one.
    popups.With("UICamera").Set("mask", 1 << game::LayerPopup).Set("order", PopupCameraOrder);
    popups.Add("PopupLayer", Screen).With("PopupLayer");

    Node& alert = popups.Add("UIAlert", Screen);
    Node& panel = alert.Add("Panel", Screen);
    panel.With("UIPanel").Set("sortingOrder", AlertSorting);
    const Area ground{360, 92, 560, 64};  // below the top bar, away from faces and speech
    Node& sheet = brush.Sprite(panel, "Ground", ground, "night");
    const Node& text = brush.Label(sheet, "Text", ground.Inset(12), "", {.at = "Center", .lines = 2, .isFixed = false});
    alert.With("UIAlert").Set("alphaPanel", panel).Set("label", text);

    Node& achieved = popups.Add("UIAchievementAlert", Screen);
    Node& card = achieved.Add("Panel", Screen);
    card.With("UIPanel").Set("sortingOrder", AlertSorting);
    // The sign spans 16 to 56 from the left edge. The texts start at 70 and end 14 before the
    // right edge: 480 - 84 = 396 wide.
    const Area strip{400, 92, 480, 76};
    Node& paper = brush.Sprite(card, "Ground", strip, "paper-plain");
    brush.Sprite(paper, "Sign", {strip.x + 16, strip.y + 18, 40, 40}, "sign-star-large", "paper.accent");
    const Node& name = brush.Label(paper, "Name", {strip.x + 70, strip.y + 8, strip.width - 84, 32}, "",
                                   {.size = 22, .face = Face::Bold, .color = "paper.text", .isFixed = false});
    const Node& what = brush.Label(paper, "What", {strip.x + 70, strip.y + 40, strip.width - 84, 26}, "",
                                   {.size = 18, .color = "paper.text", .isFixed = false});
    achieved.With("UIAchievementAlert").Set("alphaPanel", card).Set("labelAchievementName", name).Set("labelAchievementDesc", what);

    Node& views = root.Add("ViewRoot", Screen);
    views.With("UISpawnPool");
    // The main view is given by its name alone. A preloaded one is placed in the scene as a
    // template and handed over by its path; with null, preloadedViews stays unset.
    Node::Component& viewRoot = views.With("ViewRoot").Set("mainViewType", mainView);
    if (preloaded) {
        const Node& view = views.AddTemplate(preloaded, Screen, std::string("ui/prefab/") + preloaded);
        viewRoot.SetJson("preloadedViews", "[\"" + view.Path() + "\"]");
    }
}

/// See ViewBackgroundTester and ArenaWaitTester.
std::string ShowcaseTester(const Brush& brush) {
    Node root("Tester", Screen, game::LayerUi);
    root.With("UIPanel").Set("depth", -1);
    Node::Component& tester = root.With("ViewBackgroundTester");
    Node& ground = root.Add("Ground", Screen);
    ground.With("UIWidget").Set("width", 1600).Set("height", 720);
    Node::Component& touch = ground.With("UICollider");
    Brush::Bind(touch, "Pressed", root, "ViewBackgroundTester", "OnTouch");
    Brush::Bind(touch, "Dragged", root, "ViewBackgroundTester", "OnDrag");
    const std::pair<const char*, const char*> buttons[] = {
        {"Next background", "Next"}, {"Next hero", "NextHero"}, {"Near or far", "ToggleZoom"}, {"On its side", "ShowPortrait"}};
    Node& row = root.Add("Buttons", Screen);
    row.isActive = false;
    tester.Set("buttons", row);
    double x = 24;
    for (const auto& [caption, method] : buttons) {
        Node& button = brush.Button(row, method, {x, 640, 220, 56}, "quiet", caption);
        Brush::Bind(*button.Find("UIButton"), "OnClick", root, "ViewBackgroundTester", method);
        x += 236;
    }
    root.With("ArenaWaitTester");
    // x has moved on to 24 + 4 * 236 = 968, so this is the fifth button of the row and ends at
    // 1188. It is bound to ArenaWaitTester, which is why that component is added first.
    Brush::Bind(*brush.Button(row, "Wait", {x, 640, 220, 56}, "quiet", "Wait for others").Find("UIButton"), "OnClick", root,
                "ArenaWaitTester", "Next");
    return root.ToJson();
}

std::string Scene(const Brush& brush, const char* mainView, const char* preloaded, const char* place, const char* usage,
                  const char* figures = nullptr, const char* tools = nullptr) {
    // Adding to the end of a deque leaves references to earlier roots valid.
    std::deque<Node> roots;
    // Without a place there is no stage, and neither usage nor figures is read, so both may be
    // null. With a place usage must be a text, since the comparison with "Battle" reads it.
    if (place) {
        Node& stage = roots.emplace_back("Stage", Screen);
        Node& camera = stage.Add("Camera", Screen);
        camera.With("SceneCamera").Set("usage", usage);
        if (std::string_view(usage) == "Battle") camera.With("CameraController");
        stage.With("PlaceView").Set("place", place).Set("camera", camera);
        if (figures) stage.AddTemplate("Figures", Screen, figures);
    }
    AddInterfaceRoot(brush, roots, mainView, preloaded);
    // AddInterfaceRoot has just put its root at the end, so back() is UIRoot and not the stage.
    if (tools) roots.back().AddTemplate("Tools", Screen, tools);
    return SceneJson(roots);
}

}  // namespace

void MakeEverydayTemplates(const Brush& brush, MadeTemplates& made) {
    made["_Prefab/UIBlocker"] = Blocker(brush);
    made["_Prefab/LoginScreenFade"] = ScreenFade(brush);
    // The builder runs once and the same text is stored under both paths.
    made["_Prefab/LoginMessagePopup"] = made["ui/popup/MessagePopup"] = MessagePopup(brush);
    made["_Prefab/LoginNoticePopup"] = made["ui/popup/NoticePopup"] = NoticePopup(brush);
    made["_Prefab/LoginNetworkErrorPopup"] = NetworkErrorPopup(brush);
    made["ui/popup/ClosePopup"] = ClosePopup(brush);
    made["scene/Login_Season3"] = Scene(brush, "LoginView", "LoginView", "login", "Login", "login/Travellers");
    made["scene/Camp"] = Scene(brush, "CampView", nullptr, "camp", "Camp", "camp/Spots");
    // These scenes have the same content and differ in their path alone; Shan below has figures of
    // its own.
    for (const char* name : {"Yard", "Wood", "Pond", "Mill", "Fields", "Harbour", "Gate", "Stage"})
        made[std::string("scene/Battle_") + name] = Scene(brush, "BattleView", nullptr, "battle", "Battle", "battle/Field");
    made["scene/Shan"] = Scene(brush, "BattleView", nullptr, "battle", "Battle", "battle/Shan");
    made["ui/prefab/UIMessageTooltip"] = MessageTooltip(brush);
    for (const char* type : {"LoadingScreenContextDuel", "LoadingScreenContextRaid", "LoadingScreenContextWorldBoss"})
        made[std::string("ui/prefab/") + type] = ArenaWait(brush, type);
    made["ui/prefab/LoadingScreenContextDominion"] = ArenaTeams(brush);
    made["scene/Gallery"] = GalleryScene(brush);
    MakeComponents(brush, made);
    made["showcase/Tester"] = ShowcaseTester(brush);
    // No place is given, so this scene has no stage. Its tools are the template stored just above,
    // found by the same path.
    made["scene/Showcase"] = Scene(brush, "NullView", nullptr, nullptr, nullptr, nullptr, "showcase/Tester");
    made["scene/Void"] = Scene(brush, "NoView", nullptr, nullptr, nullptr);
}

}  // namespace content
