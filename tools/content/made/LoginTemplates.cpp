/*
 * Builds the screens and popups a player meets before the first game (signing in, terms, region,
 * download, closed roads) as trees of nodes, and stores each as JSON under the name it is loaded
 * by. MakeLoginTemplates at the end calls one builder for each template; a builder makes a root
 * node, hangs components and brush-made parts on it, wires them together and returns
 * root.ToJson(). Most popups go through LoginPopup, which gives them the same sheet, title and row
 * of buttons. Component members, event methods and list rows are tied together by plain strings,
 * so a name changed here must also change where it is looked up. Places are absolute on a 1280 by
 * 720 screen, even for nodes deep in the tree.
 */
#include "tools/content/made/LoginTemplates.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

// The screen all places are measured on, from its upper left corner with y going down. The middle
// is 640, 360.
constexpr Area Screen{0, 0, 1280, 720};
// Shares its middle with Screen: -960 + 3200 / 2 = 640 and -360 + 1440 / 2 = 360. So it reaches
// 960 past the left and right edges and 360 past the top and bottom.
constexpr Area Whole{-960, -360, 3200, 1440};  // covers windows of every shape
// The row of buttons also stands 34 above the foot of the sheet. That 34 is written out in
// Content(), in Buttons() and for the ticks of TermsPopup, so the three must change together.
constexpr double Padding = 36, Gap = 16, ButtonHeight = 60;

// These looks are shared and constant, so whoever needs a text key copies one first and sets the
// key on the copy.
const TextLook TitleLook{.size = 32, .face = Face::Display, .color = "paper.text", .at = "Center"};
const TextLook TextLookOnPaper{.color = "paper.text", .at = "Center", .lines = 0};
// For labels that are made empty and get their words while the game runs; isFixed = false sets
// them apart from captions that are written here.
const TextLook Filled{.color = "paper.text", .at = "Center", .lines = 0, .isFixed = false};  // by the code

// One button at the foot of a popup: the name of its node, the brush's look, the caption with its
// text key, and the method of the popup's component that a click calls.
struct Choice {
    const char *name, *look, *caption, *key, *method;
};

/// A popup of the login: a hung sheet in the middle with a title, and buttons at its foot.
class LoginPopup {
public:
    // The members are set up in the order they are declared, and that order matters: component is
    // a reference into root, and sheet is built from both root and area. The sheet is centred, so
    // one of 640 by 440 starts at 320, 140. Name, type and title must be real strings; the key may
    // be null where there is no title.
    LoginPopup(const Brush& brush, const char* name, const char* type, double width, double height, const char* title, const char* key)
        : brush(brush),
          type(type),
          root(name, Screen, game::LayerPopup),
          component(root.With(type).Set("useBlurredBackground", true)),
          area{(1280 - width) / 2, (720 - height) / 2, width, height},
          sheet(brush.HungSheet(root, "Sheet", area)) {
        TextLook look = TitleLook;
        look.key = key;
        // An empty title makes no label. Such popups skip Content(), which leaves 88 for the
        // title, and lay out their own area from 30 below the top.
        if (*title) brush.Label(sheet, "Title", {area.x + Padding, area.y + 30, width - 2 * Padding, 44}, title, look);
    }

    /// Between title and buttons.
    Area Content() const { return {area.x + Padding, area.y + 88, area.width - 2 * Padding, area.height - 88 - 34 - ButtonHeight - Gap}; }

    // Shares the width evenly between the choices. On a sheet 620 wide two buttons get (620 - 72 -
    // 16) / 2 = 266 each and start 282 apart, while a single one takes all 548. The places come
    // from the sheet and not from the node they are put on, so rows on different nodes land on the
    // same spot. There must be at least one choice.
    Node& Buttons(Node& on, std::initializer_list<Choice> choices) {
        const double width = (area.width - 2 * Padding - Gap * double(choices.size() - 1)) / double(choices.size());
        double x = area.x + Padding;
        Node* last = nullptr;
        for (const Choice& choice : choices) {
            Node& button = brush.Button(on, choice.name, {x, area.y + area.height - 34 - ButtonHeight, width, ButtonHeight}, choice.look,
                                        choice.caption, {}, 22, choice.key);
            // The click goes to the component called type on the root, so that component must have
            // a method of this name. The UIButton is looked up on the node the brush has just made
            // and is used without a check.
            Brush::Bind(*button.Find("UIButton"), "OnClick", root, type, choice.method);
            x += width + Gap;
            last = &button;
        }
        // The last button goes back to the caller, for popups that still need something from it,
        // as BlockInfoPopup does.
        return *last;
    }
    // For buttons that stand outside the foot row. The argument `of` names the component on the
    // node that raises the event, and it must already be there.
    void Bind(Node& node, const char* of, const char* event, const char* method) { Brush::Bind(*node.Find(of), event, root, type, method); }

    // Brush and type are kept as a reference and a bare pointer, so both must outlive the popup.
    // Here a popup lives only as long as the function that builds it, and the types are literals.
    const Brush& brush;
    const char* type;
    // The popup owns the whole tree through root, while component and sheet only point into it. A
    // copy of the popup would still point into the tree of the first one.
    Node root;
    Node::Component& component;
    Area area;
    Node& sheet;
};

// Makes the JSON of a switcher that shows one node or the other by a yes or no. ByBool(&film,
// &game) gives two configs, OnTrue with the path of film and OnFalse with the path of game. The
// paths are read at once, so both nodes must already hang where they belong.
std::string ByBool(const Node* onTrue, const Node* onFalse) {
    std::string json;
    // A null node is left out together with its comma, so a switcher can have one side only.
    for (const auto& [op, node] : {std::pair{"OnTrue", onTrue}, std::pair{"OnFalse", onFalse}})
        if (node) json += std::string(json.empty() ? "" : ",") + R"({"op":")" + op + R"(","target":")" + node->Path() + R"("})";
    return R"({"configs":[)" + json + "]}";
}
// The same for a state with more than two values or with names: each entry compares the value with
// a name and points to a node. Names must match the values of the game letter for letter, and
// unlike in ByBool no node may be null.
std::string ByName(std::initializer_list<std::pair<const char*, const Node*>> nodes) {
    std::string json;
    for (const auto& [name, node] : nodes)
        json += std::string(json.empty() ? "" : ",") + R"({"op":"OnEqual","value":")" + name + R"(","target":")" + node->Path() + R"("})";
    return R"({"configs":[)" + json + "]}";
}

/// A grid that a list fills with instances of another template.
void AddList(Node& on, Node::Component& list, Area area, const char* element, double cellWidth, double cellHeight, int columns) {
    // Only x and y of the area count; the grid has no size of its own. The callers choose the
    // point so that it falls on the middle of the first cell's element, not on its corner.
    Node& grid = on.Add("Grid", {area.x, area.y, 0, 0});
    grid.With("UIGrid").Set("cellWidth", cellWidth).Set("cellHeight", cellHeight).Set("perLine", columns).Set("pivot", "TopLeft");
    // The list gets the grid to fill and the name of the template to fill it with. That name must
    // be one of the keys MakeLoginTemplates stores, such as "_Prefab/TeamRow".
    list.Set("cont", grid).Set("contElemPrefab", element);
}

// ---- the screen ----

std::string AccountNames(const Brush& brush, Node& on, Area area, const TextLook& look);

/// Which region the game goes to, with the way to another one. Only there where there are several.
Node& ServerInfo(const Brush& brush, Node& on) {
    // Both the sign and the labels below are placed from this area: the name takes 50 to 180 of
    // its width and the time zone 180 to 286, which leaves 14 at the right as at the left.
    const Area area{24, 22, 300, 52};
    Node& side = Brush::Side(on, "Left", "LeftSafe");
    Node& info = brush.Sprite(side, "Server", area, "white", "night.ground");
    // Replaces the colour that came with night.ground when the sprite was made.
    info.Find("UISprite")->Set("color", "0d1126b3");
    info.With("UICollider");
    // The click is bound to a LoginView component on the node given as `on`, so this must be
    // called with the root of that view.
    Brush::Bind(info.With("UIButton"), "OnClick", on, "LoginView", "DoSelectServer");
    brush.Sign(info, {area.x + 14, area.y + 14, 24, 24}, "map", "night.accent");
    // The same component as on a row of the region list in ServerRow, with fewer of its members
    // set: here there is no ping, no star and no status.
    info.With("UIServerListElem")
        .Set("labelNameOff", brush.Label(info, "Name", {area.x + 50, area.y + 4, 130, 44}, "", {.face = Face::Bold, .isFixed = false}))
        .Set("labelTimezoneOff", brush.Label(info, "Time", {area.x + 180, area.y + 4, 106, 44}, "",
                                             {.size = 18, .color = "night.muted", .at = "Right", .isFixed = false}));
    // Starts hidden; the view gets this node as curServerInfo and can show it from there.
    info.isActive = false;
    return info;
}

// The first screen: logo, three buttons, and a bar at the foot with state, account and version.
// All of it lies under a dark curtain at first, and the opening effect brings in the layers one
// after the other.
std::string LoginView(const Brush& brush) {
    Node root("LoginView", Screen, game::LayerUi);
    // This reference is used down to the end of the function, after more components have been
    // added to the same root. The code relies on With() leaving earlier components where they are.
    Node::Component& view = root.With("LoginView");
    view.Set("embeddedUiFont", "font/FontLogin");
    root.With("UIPanel");

    Node& logo = brush.Picture(root, "Logo", {170, -1, 940, 348}, "look/logo-1.png");

    // As wide as Whole, so the bar has no ends in a wide window. It starts at 668 and goes on to
    // 868, well below the 720 of the screen, for tall ones.
    Node& bottom = brush.Sprite(root, "Bottom", {-960, 668, 3200, 200}, "white", "night.ground");
    bottom.Find("UISprite")->Set("color", "0d1126e6");
    brush.Sprite(bottom, "Edge", {-960, 668, 3200, 1}, "white", "night.line");
    const Node& state = brush.Label(bottom, "State", {40, 670, 900, 50}, "", {.isFixed = false});
    const Node& version = brush.Label(bottom, "Version", {960, 670, 288, 50}, "",
                                      {.size = 18, .color = "night.muted", .at = "Right", .lines = 2, .isFixed = false});

    // One place for the names of all kinds of accounts. It ends at 1030 and so runs under the
    // first part of the version label, which starts at 960 but is set to the right.
    const Area account{700, 670, 330, 50};
    Node& auth = bottom.Add("Account", account);
    auth.With("UIAuthListElem")
        .SetJson("switcherByAuthType", AccountNames(brush, auth, account, {.size = 18, .color = "night.muted", .at = "Right"}));
    // Hidden until an account is known to the view, which gets the node as curAuthInfo just below.
    auth.isActive = false;
    view.Set("curServerInfo", ServerInfo(brush, root)).Set("curAuthInfo", auth);

    // The three buttons hang on one node so that they can be shown, hidden and moved together:
    // stateSDK and the opening effect both get this node. Its 832 is the sum of 214, 372 and 214
    // with two gaps of 16, centred on 640.
    Node& buttons = root.Add("Buttons", {224, 578, 832, 70});
    buttons.With("UIWidget").Set("width", 832).Set("height", 70);
    // Makes a button on the shared node and binds its click to the LoginView on the root. It hands
    // back the node because the view needs one of the three itself.
    const auto button = [&](const char* name, Area area, const char* look, const char* caption, const char* sign, int size, const char* key,
                            const char* method) -> Node& {
        Node& made = brush.Button(buttons, name, area, look, caption, sign, size, key);
        Brush::Bind(*made.Find("UIButton"), "OnClick", root, "LoginView", method);
        return made;
    };
    // The only one of the three that is kept, as the view gets it separately as btnDeveloperLogin
    // and can treat it apart from the others.
    Node& developer =
        button("Developer", {224, 583, 214, 58}, "secondary", "Mail address", "mail", 20, "ui.loginview.developer", "DeveloperLogin");
    button("Start", {454, 578, 372, 70}, "primary", "Step onto the road", "lantern", 26, "ui.loginview.start", "StartGame");
    button("Account", {842, 583, 214, 58}, "secondary", "Other account", "key", 20, "ui.loginview.account", "ChooseAccount");

    // Made after everything else and given a depth of its own, so that it lies over the rest until
    // the opening effect, which gets it as widgetBgBlack, deals with it.
    Node& black = brush.Sprite(root, "Curtain", Whole, "white");
    black.Find("UISprite")->Set("color", "0a0c1a").Set("depth", 50);

    Node::Component& opening = root.With("UILoginOpeningEffect");
    opening.Set("widgetBgBlack", black);
    // Layers are named by their paths, so the nodes must be in the tree by now. With these delays
    // the bar comes from 0.3 to 0.8, the logo from 0.6 to 1.5 and the buttons from 1.4 to 1.9.
    // Logo and buttons also start 60 and 30 off their places; the bar names no such offset.
    opening.SetJson("layers", R"([{"widget":")" + logo.Path() + R"(","delay":0.6,"duration":0.9,"from":[0,60,0]},{"widget":")" +
                                  buttons.Path() + R"(","delay":1.4,"duration":0.5,"from":[0,-30,0]},{"widget":")" + bottom.Path() +
                                  R"(","delay":0.3,"duration":0.5}])");
    view.Set("stateSDK", buttons).Set("btnDeveloperLogin", developer).Set("labelState", state).Set("labelVersion", version);
    // The root is given because the opening effect is a component on it.
    view.Set("loginOpeningEffect", root);
    return root.ToJson();
}

// ---- what comes before the first game ----

std::string LanguageTile(const Brush& brush) {
    // This size is written again in the UIWidget below, and the cells of LanguagePopup (194 by 68)
    // are made to fit it. Change them together.
    const Area area{0, 0, 172, 56};
    Node root("Language", area);
    root.With("UIWidget").Set("width", 172).Set("height", 56);
    root.With("UICollider");
    Node::Component& element = root.With("UILanguageListElem");
    Node& ground = brush.Sprite(root, "Ground", area, "button-paper");
    // The ring of the chosen tile reaches 4 past each side, so it is 180 by 64. That still fits
    // into a cell of 194 by 68 and does not touch the neighbours.
    Node& on = brush.Sprite(root, "On", area.Inset(-4), "ring-choice");
    element.Set("labelNameOff", brush.Label(ground, "Name", area.Inset(6), "",
                                            {.face = Face::Bold, .color = "paper.text", .at = "Center", .isFixed = false}));
    // The toggle gets the ring as its mark, so whether the ring shows follows the toggle.
    root.With("UIToggle").Set("mark", on);
    return root.ToJson();
}

// Touching a tile only tells the popup which language is meant; the button at the foot is what
// confirms it. The list is filled from LanguageTile while the game runs.
std::string LanguagePopup(const Brush& brush) {
    LoginPopup popup(brush, "SelectLanguagePopup", "UISelectLanguagePopup", 640, 440, "Which language?", "ui.selectlanguage.title");
    Node& list = popup.sheet.Add("Languages", popup.Content());
    Node::Component& languages = list.With("UILanguageList");
    // Three tiles of 172 with gaps of 22 take 560 of the 568 there are, which leaves 4 at each
    // side. Half a tile, 86, and those 4 make the 90. A wider tile or another number of columns
    // needs a new sum.
    AddList(list, languages, {popup.Content().x + 90, popup.Content().y + 36, 0, 0}, "_Prefab/LanguageTile", 194, 68, 3);
    Brush::Bind(languages, "SelectedEvent", popup.root, popup.type, "OnSelectedLanguageListElem");
    popup.Buttons(popup.sheet, {{"Confirm", "primary", "This one", "ui.selectlanguage.confirm", "Confirm"}});
    popup.component.Set("listLanguage", list);
    return popup.root.ToJson();
}

// One popup with two modes. The two texts stand side by side on the sheet in both; over them lies
// either the Agreement node with a tick for each text, or the Reading node with a single button to
// close.
std::string TermsPopup(const Brush& brush) {
    LoginPopup popup(brush, "AccessTermsPopup", "UIAccessTermsPopup", 1000, 620, "Before we set out", "ui.accessterms.title");
    const Area content = popup.Content();
    // Two columns with 24 between them: the content is 928 wide, so each gets 452.
    const double width = (content.width - 24) / 2;
    Node& agreement = popup.sheet.Add("Agreement", content);

    // What differs between the two columns. The name begins the names of the column's nodes, and
    // the last three strings are members of the popup's component, set at the end of the loop.
    struct {
        const char *name, *title, *key, *tick, *tickKey, *method, *label, *scroll, *switcher;
    } texts[] = {{"Terms", "Terms of service", "ui.accessterms.terms", "I agree to the terms", "ui.accessterms.agreeterms", "OnToggleTerms",
                  "labelAccessTerms", "scrollAccessTerms", "switcherByTerms"},
                 {"Privacy", "Privacy", "ui.accessterms.privacy", "I agree to the privacy rules", "ui.accessterms.agreeprivacy",
                  "OnTogglePrivacy", "labelPrivacy", "scrollPrivacy", "switcherByPrivacy"}};
    double x = content.x;
    for (const auto& text : texts) {
        const Area whole{x, content.y, width, content.height - 4};
        brush.Label(popup.sheet, text.name, {x + 4, whole.y, width, 30}, text.title,
                    {.size = 22, .face = Face::Bold, .color = "paper.text", .key = text.key});
        // The heading takes the first 34 of the column, and the inset paper has the rest.
        const Area paper{x, whole.y + 34, width, whole.height - 34};
        brush.Sprite(popup.sheet, std::string(text.name) + "Ground", paper, "paper-inset");
        Node& scroll = brush.ScrollView(popup.sheet, std::string(text.name) + "Scroll", paper.Inset(10));
        // Starts 8 inside the scroll view, which is itself 10 inside the paper. With 452 for the
        // column the text is 400 wide and leaves 24 free at the right of the view. The height of
        // 20 is only a beginning.
        Node& label = brush.Label(scroll, "Text", {paper.x + 18, paper.y + 14, width - 52, 20}, "",
                                  {.size = 18, .color = "paper.text", .at = "TopLeft", .lines = 0, .isFixed = false});
        // The label grows with its text, which is not known here. Without this it would keep its
        // height of 20 and leave nothing to scroll.
        label.Find("UILabel")->Set("overflow", "ResizeHeight");

        // The same height and distance from the foot as the row of Buttons(), though the two are
        // split by the columns' 24 instead of Gap. So the ticks and the close button of the other
        // mode share one place.
        const Area tick{x, popup.area.y + popup.area.height - 34 - ButtonHeight, width, ButtonHeight};
        // Each tick is two buttons on the same spot, one for not yet agreed and one for agreed.
        // Both call the same method, which toggles, and the switcher decides which of them is
        // seen.
        Node& off = brush.Button(agreement, std::string("Agree") + text.name, tick, "paper", text.tick, {}, 20, text.tickKey);
        Node& on = brush.Button(agreement, std::string("Agreed") + text.name, tick, "primary", text.tick, "check", 20, text.tickKey);
        // Nothing is agreed to at first, so the agreed button starts hidden, in step with the
        // OnFalse side of its switcher.
        on.isActive = false;
        popup.Bind(off, "UIButton", "OnClick", text.method);
        popup.Bind(on, "UIButton", "OnClick", text.method);
        popup.component.Set(text.label, label).Set(text.scroll, scroll).SetJson(text.switcher, ByBool(&on, &off));
        x += width + 24;
    }
    // Added after the columns, and holds nothing but the close button: the texts stay on the sheet
    // and need no second copy for reading.
    Node& reading = popup.sheet.Add("Reading", content);
    popup.Buttons(reading, {{"Close", "primary", "Close", "PopupBtn_Close", "Close"}});
    reading.isActive = false;
    // True shows the close button, false the two ticks. The false side is the one left active
    // above, so the popup opens ready for agreeing.
    popup.component.SetJson("switcherByViewMode", ByBool(&reading, &agreement));
    return popup.root.ToJson();
}

// A short notice without title or buttons, so it is not built as a LoginPopup. It brings its own
// panel and sits low in the middle, 290 to 990 across; the words are set while the game runs.
std::string AgreementAlert(const Brush& brush) {
    const Area area{290, 496, 700, 72};
    Node root("PushAgreementAlert", Screen, game::LayerPopup);
    root.With("UIPanel");
    Node& ground = brush.Sprite(root, "Ground", area, "paper-plain");
    root.With("UIPushAgreementAlert").Set("label", brush.Label(ground, "Text", area.Inset(10), "", Filled));
    return root.ToJson();
}

/// A text to read and a button to go on.
std::string ReadPopup(const Brush& brush, const char* name, const char* type, const char* title, const char* titleKey, const char* text,
                      const char* textKey) {
    // The type is passed on to the buttons, so every component used here needs a method called Ok.
    LoginPopup popup(brush, name, type, 620, 340, title, titleKey);
    TextLook look = TextLookOnPaper;
    look.key = textKey;
    brush.Label(popup.sheet, "Text", popup.Content(), text, look);
    // A touch beside the sheet gives no result, which leaves the button as the way on.
    popup.component.Set("outsideTouchResult", "None");
    popup.Buttons(popup.sheet, {{"Ok", "primary", "OK", "PopupBtn_Ok", "Ok"}});
    return popup.root.ToJson();
}

// ---- signing in ----

std::string IdLoginPopup(const Brush& brush) {
    // With 372 for the sheet the content is 174 high: fields at 6 and 82, each 60 high, and the
    // hint from 148 to 176. The hint already uses 2 of the gap above the buttons, so another line
    // needs a taller sheet.
    LoginPopup popup(brush, "IdLoginPopup", "UIIdLoginPopup", 560, 372, "Who goes there?", "ui.idlogin.title");
    const Area content = popup.Content();
    Node& id = brush.Field(popup.sheet, "Id", {content.x, content.y + 6, content.width, 60}, "Id");
    Node& password = brush.Field(popup.sheet, "Password", {content.x, content.y + 82, content.width, 60}, "Password");
    // Set on the input that Brush::Field has made, so that the password is not shown as it is
    // typed.
    password.Find("UIInput")->Set("secret", true);
    brush.Label(popup.sheet, "Hint", {content.x, content.y + 148, content.width, 28}, "A new id founds a new company.",
                {.size = 18, .color = "paper.muted", .at = "Center", .key = "ui.idlogin.hint"});
    // Here a touch beside the sheet counts as Cancel, unlike in ReadPopup, where it gives None.
    popup.component.Set("inputId", id).Set("inputPw", password).Set("outsideTouchResult", "Cancel");
    popup.Buttons(popup.sheet, {{"Cancel", "paper", "Not now", "ui.idlogin.cancel", "Cancel"},
                                {"SignIn", "primary", "Sign in", "ui.idlogin.signin", "OnLoginTeam"}});
    return popup.root.ToJson();
}

// The kinds of accounts, used by the login screen, the rows of the list and the account popup
// alike, so a new entry reaches all three. The kind is both the name of the label's node and the
// value the switcher compares with, so it must be spelled as the game spells it and must not occur
// twice.
constexpr struct {
    const char *kind, *name, *key;
} Accounts[] = {{"Guest", "Guest", "ui.account.guest"},
                {"Google", "Google", "ui.account.google"},
                {"Facebook", "Facebook", "ui.account.facebook"},
                {"Naver", "Naver", "ui.account.naver"},
                {"Line", "LINE", "ui.account.line"},
                {"Twitter", "Twitter", "ui.account.twitter"},
                {"Dev", "Mail address", "ui.loginview.developer"}};

/// The account's name, one object for each kind.
std::string AccountNames(const Brush& brush, Node& on, Area area, const TextLook& look) {
    // Lays one label for each account on the same spot, all hidden, and returns a switcher that
    // turns on the one whose kind matches. The JSON is built here and not by ByName because that
    // takes a fixed list written at the call, while this one follows the table.
    std::string json;
    for (const auto& account : Accounts) {
        // A copy for each account, as the key differs while the look handed in stays the same.
        TextLook named = look;
        named.key = account.key;
        Node& label = brush.Label(on, account.kind, area, account.name, named);
        label.isActive = false;
        json +=
            std::string(json.empty() ? "" : ",") + R"({"op":"OnEqual","value":")" + account.kind + R"(","target":")" + label.Path() + "\"}";
    }
    return R"({"configs":[)" + json + "]}";
}

std::string AccountRow(const Brush& brush) {
    // Rows of 250 by 58 in cells of 282 by 72, as AccountList sets them. The size is repeated in
    // the UIWidget below.
    const Area area{0, 0, 250, 58};
    Node root("Account", area);
    Node& ground = brush.Sprite(root, "Ground", area, "button-secondary");
    root.With("UIWidget").Set("width", 250).Set("height", 58);
    root.With("UICollider");
    root.With("UIAuthListElem")
        .SetJson("switcherByAuthType",
                 AccountNames(brush, ground, {10, 0, 230, 53}, {.face = Face::Bold, .color = "onButton.secondary", .at = "Center"}));
    return root.ToJson();
}

/// All kinds of accounts, to choose one by a touch.
Node& AccountList(LoginPopup& popup, Node& on) {
    // Used by both account popups, so each of their components must have OnSelectedAuthListElem.
    // There is no confirming button: the event of the touch is the choice.
    const Area content = popup.Content();
    Node& list = on.Add("Accounts", content);
    Node::Component& accounts = list.With("UIAuthList").Set("selectMode", "EventSelect");
    // Two rows of 250 with 32 between them take 532 of the 548, so 8 stay free at each side; with
    // half a row, 125, that makes 133.
    AddList(list, accounts, {content.x + 133, content.y + 32, 0, 0}, "_Prefab/AccountRow", 282, 72, 2);
    Brush::Bind(accounts, "SelectedEvent", popup.root, popup.type, "OnSelectedAuthListElem");
    return list;
}

std::string OptionAuthPopup(const Brush& brush) {
    // Only the list and a way back. The list goes on the sheet itself, as this popup has a single
    // state.
    LoginPopup popup(brush, "OptionAuthPopup", "UIOptionAuthPopup", 620, 430, "Link which account?", "ui.optionauth.title");
    popup.component.Set("listAuth", AccountList(popup, popup.sheet));
    popup.Buttons(popup.sheet, {{"Back", "paper", "Back", "ui.authlogin.back", "Close"}});
    return popup.root.ToJson();
}

std::string AuthLoginPopup(const Brush& brush) {
    // Two states on one sheet: Login with the list of accounts, and AuthInfo with the company and
    // account now in use. Each node has its own foot button on the same spot. Neither is hidden
    // here, so which one shows is left to switcherByState.
    LoginPopup popup(brush, "AuthLoginPopup", "UIAuthLoginPopup", 620, 430, "With which account?", "ui.authlogin.title");
    const Area content = popup.Content();

    Node& choose = popup.sheet.Add("Login", content);
    Node& list = AccountList(popup, choose);
    popup.Buttons(choose, {{"Back", "paper", "Back", "ui.authlogin.back", "Close"}});

    Node& info = popup.sheet.Add("AuthInfo", content);
    // The card shows the company's name at the left, its level at the right and the account below.
    // The name ends at 422 and the level begins at 424, so a wider name would run into it.
    Node& team = brush.Sprite(info, "Team", {content.x, content.y + 6, content.width, 96}, "paper-inset");
    team.With("UILoginTeamInfo")
        .Set("labelName", brush.Label(team, "Name", {content.x + 24, content.y + 12, content.width - 150, 46}, "",
                                      {.size = 26, .face = Face::Bold, .color = "paper.text", .isFixed = false}))
        .Set("labelLevel", brush.Label(team, "Level", {content.x + content.width - 124, content.y + 12, 100, 46}, "",
                                       {.color = "paper.text", .at = "Right", .isFixed = false}));
    // The account's name lies on the card but is switched by the popup's own component, not by
    // UILoginTeamInfo, which gets only name and level.
    popup.component.SetJson("switcherByInAuthState",
                            AccountNames(brush, team, {content.x + 24, content.y + 56, content.width - 48, 36}, {.color = "paper.muted"}));
    // Two halves with Gap between them: 266 each, the second starting 282 from the left, which is
    // where two buttons of a foot row would stand as well.
    Node& change = brush.Button(info, "Change", {content.x, content.y + 120, (content.width - Gap) / 2, 58}, "paper", "Change account", {},
                                20, "ui.authlogin.change");
    popup.Bind(change, "UIButton", "OnClick", "OnChangeAuth");
    popup.component.Set("btnChangeAuth", change);
    Node& leave = brush.Button(info, "SignOut", {content.x + (content.width + Gap) / 2, content.y + 120, (content.width - Gap) / 2, 58},
                               "paper", "Sign out", {}, 20, "ui.authlogin.signout");
    popup.Bind(leave, "UIButton", "OnClick", "OnLogout");
    popup.Buttons(info, {{"Close", "paper", "Back", "ui.authlogin.back", "Close"}});

    // The card node itself is handed over, as it carries the UILoginTeamInfo that fills the two
    // labels.
    popup.component.Set("listAuth", list).Set("teamInfoInAuthInfoState", team);
    // The names are values of the popup's state, not the names of the nodes, though here the two
    // agree.
    popup.component.SetJson("switcherByState", ByName({{"Login", &choose}, {"AuthInfo", &info}}));
    return popup.root.ToJson();
}

std::string AuthCancelPopup(const Brush& brush) {
    // Waits for something under way. At first a text stands where buttons would be; once the time
    // is up the switcher puts a Cancel button in its place. There is no title, so the area begins
    // 30 below the top.
    LoginPopup popup(brush, "AuthCancelPopup", "UIAuthCancelPopup", 520, 280, "", nullptr);
    const Area content{popup.area.x + Padding, popup.area.y + 30, popup.area.width - 2 * Padding, 130};
    popup.component.Set("labelInProgress", brush.Label(popup.sheet, "State", content, "", Filled)).Set("outsideTouchResult", "None");
    Node& waiting = popup.sheet.Add("Waiting", content);
    // The 94 is 34 and ButtonHeight together, so this text covers exactly the strip in which the
    // Cancel button appears.
    const Node& left = brush.Label(waiting, "Left", {content.x, popup.area.y + popup.area.height - 94, content.width, 60}, "", Filled);
    Node& late = popup.sheet.Add("Late", content);
    popup.Buttons(late, {{"Cancel", "paper", "Cancel", "PopupBtn_Cancel", "Cancel"}});
    // Hidden at first, to agree with the false side of switcherTimeout, which shows the waiting
    // text.
    late.isActive = false;
    popup.component.Set("labelCancel", left).SetJson("switcherTimeout", ByBool(&late, &waiting));
    return popup.root.ToJson();
}

std::string TeamRow(const Brush& brush) {
    // Made for the cells of 520 by 70 in SelectTeamPopup. With its ring, 4 past each side, a row
    // is 68 high and leaves 2 to the next cell.
    const Area area{0, 0, 520, 60};
    Node root("Team", area);
    root.With("UIWidget").Set("width", 520).Set("height", 60);
    root.With("UICollider");
    brush.Sprite(root, "Ground", area, "paper-row");
    Node& on = brush.Sprite(root, "On", area.Inset(-4), "ring-choice");
    root.With("UIToggle").Set("mark", on);
    // The same component as on the card in AuthLoginPopup, so name and level are filled in the
    // same way in both.
    root.With("UILoginTeamInfo")
        .Set("labelName", brush.Label(root, "Name", {20, 4, 360, 48}, "", {.face = Face::Bold, .color = "paper.text", .isFixed = false}))
        .Set("labelLevel", brush.Label(root, "Level", {390, 4, 110, 48}, "", {.color = "paper.text", .at = "Right", .isFixed = false}));
    return root.ToJson();
}

std::string SelectTeamPopup(const Brush& brush) {
    // Touching a row tells the popup which company is meant, and Yes confirms it. The list sits in
    // a scroll view, since there may be more rows than the 302 of height can hold.
    LoginPopup popup(brush, "SelectTeamPopup", "UISelectTeamPopup", 620, 500, "Which company?", "ui.selectteam.title");
    Node& scroll = brush.ScrollView(popup.sheet, "Scroll", popup.Content());
    Node& list = scroll.Add("Teams", popup.Content());
    Node::Component& teams = list.With("UILoginTeamList");
    // One column, so the 274 is simply half of the content's 548: a row of 520 has 14 free at each
    // side.
    AddList(list, teams, {popup.Content().x + 274, popup.Content().y + 34, 0, 0}, "_Prefab/TeamRow", 520, 70, 1);
    Brush::Bind(teams, "SelectedEvent", popup.root, popup.type, "OnSelectedTeamListElem");
    popup.component.Set("teamList", list);
    popup.Buttons(popup.sheet, {{"Cancel", "paper", "Cancel", "PopupBtn_Cancel", "Cancel"},
                                {"Yes", "primary", "This one", "ui.selectlanguage.confirm", "Yes"}});
    return popup.root.ToJson();
}

std::string RecoverTeamPopup(const Brush& brush) {
    // Both buttons lead on: No begins a new company and Yes brings the old one back. The name of
    // the company is set while the game runs, above a text that is fixed.
    LoginPopup popup(brush, "RecoverTeamPopup", "UIRecoverTeamPopup", 620, 340, "Bring them back?", "ui.recoverteam.title");
    const Area content = popup.Content();
    popup.component.Set("labelTeamName",
                        brush.Label(popup.sheet, "Name", {content.x, content.y, content.width, 44}, "",
                                    {.size = 26, .face = Face::Bold, .color = "paper.text", .at = "Center", .isFixed = false}));
    TextLook look = TextLookOnPaper;
    look.key = "ui.recoverteam.text";
    brush.Label(popup.sheet, "Text", {content.x, content.y + 48, content.width, content.height - 48},
                "This company was deleted. It can come back, or you begin a new one.", look);
    popup.Buttons(popup.sheet, {{"No", "paper", "Begin anew", "ui.recoverteam.no", "No"},
                                {"Yes", "primary", "Bring back", "ui.recoverteam.yes", "Yes"}});
    return popup.root.ToJson();
}

// ---- closed roads ----

std::string MaintenancePopup(const Brush& brush) {
    // The lowest 40 of the content are kept for the time that is left, and the message has the 122
    // above them. Both are filled while the game runs; only title and button are fixed.
    LoginPopup popup(brush, "MaintenancePopup", "UIMaintenancePopup", 620, 360, "We hang new lanterns", "ui.maintenance.title");
    const Area content = popup.Content();
    popup.component.Set("labelMessage",
                        brush.Label(popup.sheet, "Message", {content.x, content.y, content.width, content.height - 40}, "", Filled));
    popup.component.Set("labelRemainedTime",
                        brush.Label(popup.sheet, "Left", {content.x, content.y + content.height - 40, content.width, 36}, "",
                                    {.face = Face::Bold, .color = "paper.text", .at = "Center", .isFixed = false}));
    popup.Buttons(popup.sheet, {{"Ok", "primary", "OK", "PopupBtn_Ok", "Ok"}});
    return popup.root.ToJson();
}

std::string BlockInfoPopup(const Brush& brush) {
    // Without a title, as the name takes its place in the same display face. The area below is
    // only a starting point, so its height is 0.
    LoginPopup popup(brush, "BlockInfoPopup", "UIBlockInfoPopup", 620, 420, "", nullptr);
    const Area at{popup.area.x + Padding, popup.area.y + 30, popup.area.width - 2 * Padding, 0};
    // Places a label at y below the starting point and hands it to the component under the given
    // member. The lines run 0 to 44, 50 to 150, 154 to 186 and 190 to 250; the button begins at
    // 296, so there is room for about one line more.
    const auto line = [&](const char* member, const char* name, double y, double height, TextLook look, const char* text = "") {
        popup.component.Set(member, brush.Label(popup.sheet, name, {at.x, at.y + y, at.width, height}, text, look));
    };
    line("labelName", "Name", 0, 44, {.size = 28, .face = Face::Display, .color = "paper.text", .at = "Center", .isFixed = false});
    line("labelReason", "Reason", 50, 100, Filled);
    line("labelDate", "Date", 154, 32, {.face = Face::Bold, .color = "paper.text", .at = "Center", .isFixed = false});
    line("labelNotice", "Notice", 190, 60, {.size = 18, .color = "paper.muted", .at = "Center", .lines = 2, .key = "ui.blockinfo.notice"},
         "If this is a mistake, write to us.");
    // The member wants the caption, not the button. This relies on the brush making the caption
    // the first child of a button; PatchView relies on it too.
    popup.component.Set("labelCloseButton",
                        popup.Buttons(popup.sheet, {{"Close", "primary", "Close", "PopupBtn_Close", "Close"}}).Children()[0]);
    return popup.root.ToJson();
}

// ---- content on its way ----

/// A hero runs on the left, and what he can use comes flying from the right.
Node& CatchingGame(const Brush& brush, Node& on) {
    // The hero stands on Ground with his middle meant for HeroX, and is a square of Hero by Hero.
    // Labels and paths are worked out from these three, so moving him takes the rest along.
    constexpr double Ground = 560, HeroX = 330, Hero = 190;
    Node& game = on.Add("Game", Screen);
    Node::Component& rules = game.With("UIPatchViewInteraction");
    // Nodes are placed from the upper left corner, but UIPatchViewInteraction is given places from
    // the middle of the screen: x - 640 across, and 360 - y upward, as written out below.
    const auto unit = [](double x) { return x - 640; };  // from the middle

    // Starts wholly outside the left edge, from -190 to 0, with his feet on Ground at 560.
    Node& hero = brush.Picture(game, "Hero", {-Hero, Ground - Hero, Hero, Hero}, "picture/runner/run_0.png");
    std::string pictures;
    // The order counts: pictures 0 to 5 are the run and 6 to 11 the jump, all in one list. Another
    // number of pictures for a clip would shift those after it.
    for (const char* clip : {"run", "jump"})
        for (int i = 0; i < 6; ++i)
            pictures += std::string(pictures.empty() ? "" : ",") + "\"picture/runner/" + clip + "_" + std::to_string(i) + ".png\"";
    hero.With("UIPictureAnimation").SetJson("pictures", "[" + pictures + "]");

    std::string items;
    const struct {
        const char* thing;
        double speed;
    } things[] = {{"nails-and-rivets", 0.38}, {"hot-tea", 0.31}, {"lamp-glass", 0.45}, {"biscuit", 0.26}};
    // All things wait on the same spot right of the screen, at 1400, and differ in picture and
    // speed.
    for (const auto& thing : things) {
        Node& item = brush.Picture(game, "Thing", {1400, Ground - 150, 72, 72}, std::string("picture/item/") + thing.thing + ".png");
        items +=
            std::string(items.empty() ? "" : ",") + R"({"itemObj":")" + item.Path() + R"(","speed":)" + std::to_string(thing.speed) + "}";
    }
    // A label with words here is fixed and has a key. One with an empty text, the score and the
    // best row, has a null key and gets its number while the game runs. The text itself may be
    // empty but not null.
    const auto label = [&](const char* name, Area area, const char* text, const char* key, int size, const char* color) -> Node& {
        Node& made = brush.Label(game, name, area, text,
                                 {.size = size, .face = Face::Bold, .color = color, .at = "Center", .isFixed = *text != 0, .key = key});
        brush.Outline(made);
        return made;
    };
    // A node without size at 330, 320, which is just the middle of the combo label. It is the
    // countRootObj, so when countScaleCurve goes from 1.5 to 1 the number shrinks toward its own
    // middle.
    Node& row = game.Add("Row", {HeroX, Ground - Hero - 50, 0, 0});
    rules.Set("countRootObj", row);
    Node& combo = brush.Label(row, "Combo", {HeroX - 60, Ground - Hero - 74, 120, 48}, "",
                              {.size = 40, .face = Face::Display, .color = "night.accent", .at = "Center", .isFixed = false});
    brush.Outline(combo);
    std::string misses;
    // Built like the row above: each label is centred on a place without size at 330, 370, the top
    // of the hero. The rules get the paths of the labels, not of the places.
    for (int i = 0; i < 2; ++i) {
        Node& place = game.Add("Miss", {HeroX, Ground - Hero, 0, 0});
        Node& miss = brush.Label(place, "Label", {HeroX - 80, Ground - Hero - 16, 160, 32}, "Missed",
                                 {.size = 22, .face = Face::Bold, .color = "night.danger", .at = "Center", .key = "ui.patchgame.miss"});
        brush.Outline(miss);
        misses += std::string(i ? "," : "") + "\"" + miss.Path() + "\"";
    }
    // Seen from the middle, a thing flies from 760 to -760. Its height lies between 360 - 500 =
    // -140 and 360 - 360 = 0, and the curve takes it from the first to the second at half time and
    // back. The hero's place is -310, so a thing reaches him after 1070 of 1520, about seven
    // tenths of the way. He himself waits at -780 and leaves at 780, both outside the screen.
    rules.Set("startPosX", unit(1400))
        .Set("endPosX", unit(-120))
        .Set("startPosY", 360 - (Ground - 60))
        .Set("endPosY", 360 - (Ground - 200))
        .SetJson("itemPosYCurve", R"({"keys":[{"time":0,"value":0,"out":3},{"time":0.5,"value":1},{"time":1,"value":0,"in":-3}]})")
        .SetJson("countScaleCurve", R"({"keys":[{"time":0,"value":1.5},{"time":1,"value":1}]})")
        .Set("successRangeRadius", 85.0)
        .SetJson("itemConfigs", "[" + items + "]")
        .Set("actorTrans", hero)
        .Set("actorSprAni", hero)
        .Set("comboAudioClip", "ui_combo_1")
        .Set("labelTapLeft", label("Hint", {440, 290, 400, 46}, "Tap when it's close!", "ui.patchgame.hint", 30, "night.text"))
        .Set("labelTapRight", label("SecondHint", {440, 336, 400, 40}, "Anywhere will do.", "ui.patchgame.hint2", 24, "night.text"))
        .Set("labelCombo", combo)
        .Set("labelTotalScore", label("Score", {1130, 24, 110, 44}, "", nullptr, 30, "night.text"))
        .Set("labelMaxCombo", label("Best", {1130, 70, 110, 36}, "", nullptr, 24, "night.accent"))
        .SetJson("missLabels", "[" + misses + "]")
        .Set("actorReadyTargetPosX", unit(-140))
        .Set("actorStartTargetPosX", unit(HeroX))
        .Set("actorEndTargetPosX", unit(1420));
    // These two are only looked at, so the rules do not get them. The caption ends at 1130, where
    // the number of the best row begins.
    brush.Picture(game, "Bag", {1084, 22, 48, 48}, "picture/item/parcel.png");
    label("BestRow", {960, 70, 170, 36}, "Longest row", "ui.patchgame.best", 20, "night.text");
    return game;
}

/// Who is in the picture, in its upper left corner.
void AddIntroduction(const Brush& brush, Node& on, Node::Component& view) {
    // Makes an empty label, outlines it so that it can be read on a picture, and gives it to the
    // view under the member's name.
    const auto add = [&](const char* member, const char* name, Area area, const TextLook& look) {
        Node& label = brush.Label(on, name, area, "", look);
        brush.Outline(label);
        view.Set(member, label);
    };
    add("labelActorName", "HeroName", {48, 150, 560, 52}, {.size = 40, .face = Face::Display, .isFixed = false});
    add("labelActorNickname", "HeroCalling", {48, 204, 560, 32},
        {.size = 22, .face = Face::Bold, .color = "night.accent", .isFixed = false});
    add("labelActorDesc", "HeroWords", {48, 238, 420, 60}, {.at = "TopLeft", .lines = 2, .isFixed = false});
}

/// A screen for a film that fills the window. What the player works sits below it.
Node& FilmScreen(const Brush& brush, Node& on, Node::Component& of) {
    // The dark ground goes in first and fills more than the screen, so a window of another shape
    // shows dark edges beside the picture. The component that runs the film is passed in, because
    // it sits on the root in one view and on a node of its own in the other.
    Node& film = on.Add("Film", Screen);
    Node& ground = brush.Sprite(film, "Dark", Whole, "white");
    ground.Find("UISprite")->Set("color", "07080f");
    // No image yet: the component gets this picture as videoTexture, next to the player.
    Node& picture = brush.Picture(film, "Picture", Screen, "");
    Node& player = film.Add("Player", Screen);
    player.With("VideoPlayer");
    of.Set("videoPlayer", player).Set("videoTexture", picture);
    return film;
}

std::string IntroVideo1View(const Brush& brush) {
    // The film with two lines of caption over it. The words are added after the film so that they
    // come to lie on top, and they are outlined because the picture behind them changes.
    Node root("IntroVideo1View", Screen, game::LayerUi);
    Node::Component& view = root.With("IntroVideo1View");
    root.With("UIPanel");
    FilmScreen(brush, root, view);
    Node& words = brush.Label(root, "Words", {140, 612, 1000, 72}, "",
                              {.size = 28, .face = Face::Bold, .at = "Center", .lines = 2, .isFixed = false});
    brush.Outline(words);
    view.Set("labelCaption", words);
    return root.ToJson();
}

std::string PatchView(const Brush& brush) {
    // Shown while content is fetched: a hero's picture with his name, a gauge, and either the
    // catching game or a film to pass the time. Before a fetch the sheet with the sizes can ask
    // the player to confirm.
    Node root("PatchView", Screen, game::LayerUi);
    Node::Component& view = root.With("PatchView");
    root.With("UIPanel");
    brush.Backdrop(root);
    // Left without an image, as the view gets it as texBg together with the list of stills to
    // choose from. The backdrop behind it is there in the meantime.
    Node& picture = brush.Picture(root, "Picture", Screen, "");
    picture.With("WideScreenAlignedObject").Set("side", "StretchWidgetMax");
    brush.Picture(root, "Logo", {36, 16, 330, 122}, "look/logo-1.png");
    AddIntroduction(brush, root, view);
    std::string stills;
    // Each number becomes the end of a picture's name, as in Tex_LoadingBG_Hero_21. The stills are
    // marked embedded, since they are needed while other content is still on its way.
    for (const int race : {21, 5, 18, 12, 4, 11, 6})
        stills +=
            std::string(stills.empty() ? "" : ",") + R"({"embedded":true,"texPath":"Tex_LoadingBG_Hero_)" + std::to_string(race) + "\"}";
    view.Set("texBg", picture).SetJson("bgConfigs", "[" + stills + "]");

    // Game and film are two ways to fill the same screen. The film starts hidden and the game
    // shown, which is the false side of the switcher below.
    Node& game = CatchingGame(brush, root);
    Node& film = root.Add("MusicVideo", Screen);
    Node::Component& video = film.With("UIPatchViewMusicVideo");
    FilmScreen(brush, film, video);
    film.isActive = false;
    view.Set("interaction", game).Set("musicVideo", film).SetJson("switchByDownloadingLargeSize", ByBool(&film, &game));

    // Gauge and percent are added after game and film, so they stay in sight over both. The gauge
    // starts empty.
    const Node& gauge = brush.Gauge(root, "Progress", {340, 640, 600, 22}, "fill-amber", 0);
    Node& percent = brush.Label(root, "Percent", {240, 600, 800, 36}, "", {.face = Face::Bold, .at = "Center", .isFixed = false});
    brush.Outline(percent);

    // Centred, 370 to 910 across. It is hidden at first and reaches the view as objPatchInfoRoot,
    // so the view decides when to ask.
    const Area area{370, 300, 540, 264};
    Node& sheet = brush.Sprite(root, "Sizes", area, "paper");
    const Node& size = brush.Label(sheet, "Size", {area.x + 30, area.y + 26, area.width - 60, 44}, "",
                                   {.size = 26, .face = Face::Bold, .color = "paper.text", .at = "Center", .isFixed = false});
    const Node& about = brush.Label(sheet, "About", {area.x + 30, area.y + 76, area.width - 60, 84}, "", Filled);
    Node& start = brush.Button(sheet, "Start", {area.x + 36, area.y + area.height - 88, area.width - 72, 60}, "primary", "Fetch it now", {},
                               22, "login.patchview.download.button_now");
    // Goes to Confirm on the PatchView at the root; there is no LoginPopup here to do the binding.
    Brush::Bind(*start.Find("UIButton"), "OnClick", root, "PatchView", "Confirm");
    sheet.isActive = false;
    view.Set("objPatchInfoRoot", sheet).Set("labelPatchInfo", size).Set("labelPatchInfoDescription", about);
    // The first child of the button is its caption, so that the view can change the words on it.
    view.Set("labelPatchInfoProceedButton", start.Children()[0]).Set("labelPatchProgressPercent", percent).Set("barPatchProgress", gauge);
    return root.ToJson();
}

std::string CdnExceptionPopup(const Brush& brush) {
    // Three texts of falling weight: the message, a detail, and a small technical line. They end
    // 240 below the start and the button begins at 276. The button says "Try again", but the
    // method it calls is the usual Ok.
    LoginPopup popup(brush, "CdnExceptionPopup", "UICdnExceptionPopup", 620, 400, "", nullptr);
    const Area at{popup.area.x + Padding, popup.area.y + 30, popup.area.width - 2 * Padding, 0};
    popup.component.Set("labelMsg",
                        brush.Label(popup.sheet, "Message", {at.x, at.y, at.width, 70}, "",
                                    {.size = 26, .face = Face::Bold, .color = "paper.text", .at = "Center", .lines = 2, .isFixed = false}));
    popup.component.Set("labelDetail", brush.Label(popup.sheet, "Detail", {at.x, at.y + 76, at.width, 100}, "", Filled));
    popup.component.Set("labelExMsg", brush.Label(popup.sheet, "Technical", {at.x, at.y + 180, at.width, 60}, "",
                                                  {.size = 18, .color = "paper.muted", .at = "Center", .lines = 2, .isFixed = false}));
    popup.Buttons(popup.sheet, {{"Ok", "primary", "Try again", "PopupBtn_Retry", "Ok"}});
    return popup.root.ToJson();
}

std::string DiskFullPopup(const Brush& brush) {
    // The message has 180: the sheet's 320 less 30 at the top, 94 for the button row and a gap of
    // 16.
    LoginPopup popup(brush, "CdnDiskFullWarningPopup", "UICdnDiskFullWarningPopup", 620, 320, "", nullptr);
    const Area content{popup.area.x + Padding, popup.area.y + 30, popup.area.width - 2 * Padding, 180};
    popup.component.Set("labelMsg", brush.Label(popup.sheet, "Message", content, "", Filled));
    popup.Buttons(popup.sheet, {{"Ok", "primary", "OK", "PopupBtn_Ok", "Ok"}});
    return popup.root.ToJson();
}

std::string ServerRow(const Brush& brush) {
    // With its ring a row is 74 high, which just fits the cells of 76 in SelectServerPopup.
    const Area area{0, 0, 640, 66};
    Node root("Server", area);
    root.With("UIWidget").Set("width", 640).Set("height", 66);
    root.With("UICollider");
    brush.Sprite(root, "Ground", area, "paper-row");
    Node& on = brush.Sprite(root, "On", area.Inset(-4), "ring-choice");
    root.With("UIToggle").Set("mark", on);
    const TextLook quiet{.color = "paper.muted", .isFixed = false};
    const Node& name = brush.Label(root, "Name", {20, 4, 220, 58}, "", {.face = Face::Bold, .color = "paper.text", .isFixed = false});
    const Node& time = brush.Label(root, "Time", {250, 4, 200, 58}, "", quiet);
    const Node& ping = brush.Label(root, "Ping", {500, 4, 80, 58}, "", {.color = "paper.text", .at = "Right", .isFixed = false});
    Node& best = brush.Sign(root, {456, 21, 24, 24}, "star", "paper.accent");
    // Both spots share one place and differ in colour. The switcher knows only the values Good and
    // Normal, so a further status needs a spot and an entry of its own.
    Node& good = brush.Sprite(root, "Good", {596, 25, 16, 16}, "spot", "paper.good");
    Node& normal = brush.Sprite(root, "Normal", {596, 25, 16, 16}, "spot", "paper.accent");
    root.With("UIServerListElem")
        .Set("labelNameOff", name)
        .Set("labelTimezoneOff", time)
        .Set("labelPing", ping)
        .Set("best", best)
        .SetJson("switcherStatus", ByName({{"Good", &good}, {"Normal", &normal}}));
    return root.ToJson();
}

std::string SelectServerPopup(const Brush& brush) {
    // Touching a row tells the popup which region is meant and Ok confirms it. The round button in
    // the corner leaves by Close, so there is a way out without choosing.
    LoginPopup popup(brush, "SelectServerPopup", "UISelectServerPopup", 760, 560, "Which region?", "ui.selectserver.title");
    Node& scroll = brush.ScrollView(popup.sheet, "Scroll", popup.Content());
    Node& list = scroll.Add("Servers", popup.Content());
    Node::Component& servers = list.With("UIServerList");
    // Half of the content's 688 is 344: a single column, each row with 24 free at its sides.
    AddList(list, servers, {popup.Content().x + 344, popup.Content().y + 38, 0, 0}, "_Prefab/ServerRow", 640, 76, 1);
    Brush::Bind(servers, "SelectedEvent", popup.root, popup.type, "OnSelectedServerListElem");
    Node& close = brush.RoundButton(popup.sheet, "Close", {popup.area.x + popup.area.width - 70, popup.area.y + 16, 56, 56}, "close");
    popup.Bind(close, "UIButton", "OnClick", "Close");
    popup.component.Set("listServer", list).Set("btnClose", close);
    popup.Buttons(popup.sheet, {{"Ok", "primary", "This one", "ui.selectlanguage.confirm", "Ok"}});
    return popup.root.ToJson();
}

}  // namespace

// The keys are the names the templates are loaded by, and the names given to AddList must be among
// them. The order of the calls does not matter, since a popup mentions its rows by name only and
// each builder makes its own tree.
void MakeLoginTemplates(const Brush& brush, MadeTemplates& made) {
    // Cressa with the prompter and the fox, on their way to the next lantern.
    made["login/Travellers"] = R"({"name":"Travellers","children":[
        {"name":"Cressa","position":[0,0,-2],"rotation":[0,154,0],"components":[{"type":"Figure","model":"cressa"}]},
        {"name":"Kew","position":[1.15,0,-1.6],"rotation":[0,168,0],"components":[{"type":"Figure","model":"kew"}]},
        {"name":"Trundle","position":[-1,0,-1.3],"rotation":[0,160,0],"components":[{"type":"Figure","model":"trundle"}]}]})";
    made["ui/prefab/LoginView"] = LoginView(brush);
    made["_Prefab/LanguageTile"] = LanguageTile(brush);
    // One popup under two names, built once, so both hold the same text.
    made["_Prefab/LoginSelectLanguagePopup"] = made["ui/popup/SelectLanguagePopup"] = LanguagePopup(brush);
    made["_Prefab/AccessTermsPopup"] = TermsPopup(brush);
    made["_Prefab/PushAgreementAlert"] = AgreementAlert(brush);
    // The two uses of ReadPopup: they differ only in names, words and text keys.
    made["_Prefab/AppPermissionPopup"] = ReadPopup(brush, "AppPermissionPopup", "UIAppPermissionPopup", "What we ask of your device",
                                                   "ui.apppermission.title", "The system asks you next.", "ui.apppermission.text");
    made["_Prefab/PaymentPolicyPopup"] =
        ReadPopup(brush, "PaymentPolicyPopup", "UIPaymentPolicyPopup", "Before you buy", "ui.paymentpolicy.title",
                  "Some things cost money. Prices are shown before you pay.", "ui.paymentpolicy.text");
    made["_Prefab/IdLoginPopup"] = IdLoginPopup(brush);
    made["_Prefab/AccountRow"] = AccountRow(brush);
    made["_Prefab/AuthLoginPopup"] = AuthLoginPopup(brush);
    made["ui/popup/OptionAuthPopup"] = OptionAuthPopup(brush);
    made["_Prefab/AuthCancelPopup"] = AuthCancelPopup(brush);
    made["_Prefab/TeamRow"] = TeamRow(brush);
    made["_Prefab/SelectTeamPopup"] = SelectTeamPopup(brush);
    made["_Prefab/RecoverTeamPopup"] = RecoverTeamPopup(brush);
    made["_Prefab/MaintenancePopup"] = MaintenancePopup(brush);
    made["ui/prefab/PatchView"] = PatchView(brush);
    made["ui/prefab/IntroVideo1View"] = IntroVideo1View(brush);
    made["_Prefab/LoginCdnExceptionPopup"] = CdnExceptionPopup(brush);
    made["_Prefab/LoginCdnDiskFullWarningPopup"] = DiskFullPopup(brush);
    made["_Prefab/ServerRow"] = ServerRow(brush);
    made["_Prefab/SelectServerPopup"] = SelectServerPopup(brush);
    made["_Prefab/BlockInfoPopup"] = BlockInfoPopup(brush);
}

}  // namespace content
