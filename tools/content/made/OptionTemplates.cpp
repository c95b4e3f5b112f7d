/*
 * Builds the options popup, the support popup with its question row, and the frame counter as node
 * trees, and stores the JSON of each under its template name. Page lays out one page of controls
 * and writes them into members of the page's component; the page functions call it, and SheetTabs
 * then ties the finished pages to their tabs. Areas are in screen units, so a child's place is
 * worked out from its parent's area but not given relative to it. Configurations name nodes by
 * Path(), and references to nodes are kept while siblings are added, so a Node must keep its
 * address.
 */
#include "core/VantorHelper.h"
#include "tools/content/made/HubTemplates.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};
constexpr Area Sheet{130, 116, 1020, 548};
constexpr double Padding = 36, RowHeight = 58, RowStep = 68, ColumnGap = 24;
// Two columns and the gap between them fill the sheet inside its padding: (1020 - 72 - 24) / 2 =
// 462. FullWidth below joins them again to 948.
constexpr double ColumnWidth = (Sheet.width - 2 * Padding - ColumnGap) / 2;
const TextLook OnPaper{.color = "paper.text"};

Area Row(int column, int row, double width = ColumnWidth) {
    // Column 1 starts at 130 + 36 + 486 = 652, and row 3 at 116 + 34 + 204 = 354. Rows step by 68
    // and are 58 high, which leaves 10 between them. Row 6 starts at 558 and still ends above the
    // sheet's lower edge at 664; row 7 would not, and nothing here checks for it.
    return {Sheet.x + Padding + column * (ColumnWidth + ColumnGap), Sheet.y + 34 + row * RowStep, width, RowHeight};
}
constexpr double FullWidth = 2 * ColumnWidth + ColumnGap;

/// One page of the options. Its component stands on it, and every control fills one of its members.
class Page {
public:
    // The component is made on the member node, so node has to stay declared before component:
    // members are initialised in the order of their declaration, not of this list.
    Page(const Brush& brush, Node& on, const char* name, const char* type)
        : brush(brush), type(type), node(on.Add(name, Sheet)), component(node.With(type)) {}

    /// On or off.
    void Switch(const char* member, Area area, const char* caption, const char* key) {
        // The ground sprite carries the member's name as its node name, and the same name is the
        // field that receives the toggle. The toggle is 68 wide and starts 86 before the right
        // edge, so 18 stay free there.
        Node& row = Ground(member, area, caption, key);
        component.Set(member, brush.Switch(row, "Switch", {area.x + area.width - 86, area.y + 4, 68, 50}, false), "UIToggle");
    }

    /// One of several, each by its key.
    struct Option {
        // The key is what the button hands on and what the states are compared with; caption is
        // the text put into the label, and text is the key that label is looked up by. Changing a
        // caption is harmless to the logic, changing a key is not.
        const char *key, *caption, *text;
    };
    void Choice(const char* member, const char* method, Area area, const char* caption, const char* key,
                std::initializer_list<Option> options) {
        constexpr double Width = 112, Gap = 8;
        Node& row = Ground(member, area, caption, key);
        // The strip is right-aligned, 12 from the row's edge. Three options take 3 * 112 + 2 * 8 =
        // 352, so the first button starts 364 before the edge; the last Gap is added back because
        // no button follows the last one.
        double x = area.x + area.width - 12 - double(options.size()) * (Width + Gap) + Gap;
        std::string looks;
        for (const Option& option : options) {
            const Area place{x, area.y + 8, Width, 42};
            Node& button = row.Add(option.key, place);
            button.With("UIWidget").Set("width", int(place.width)).Set("height", int(place.height));
            button.With("UICollider");
            button.With("UIButton");
            // The buttons of one choice share a single method; only the key on UIKeyButton tells
            // them apart.
            Brush::Bind(button.With("UIKeyButton").Set("key", option.key), "OnClick", node, type, method);
            // Paints one state of the button and adds the rule that shows it. It returns a pointer
            // because a plain auto return type would turn a returned reference into a copy, and
            // isActive would then be set on that copy.
            const auto look = [&](const char* name, const char* frame, const char* color, const char* op) {
                Node& state = brush.Sprite(button, name, place, frame);
                brush.Label(state, "Label", place.Inset(4), option.caption,
                            {.size = 18, .face = Face::Bold, .color = color, .at = "Center", .key = option.text});
                looks += (looks.empty() ? "" : ",") + (R"({"op":")" + std::string(op)) + R"(","value":")" + option.key + R"(","target":")" +
                         state.Path() + "\"}";
                return &state;
            };
            look("Off", "paper-inset", "paper.muted", "OnNotEqual");
            // The template starts with On hidden and Off shown for all options, so no option looks
            // chosen until the rules in the member's configs are applied to a value.
            look("On", "chip-on", "onButton.secondary", "OnEqual")->isActive = false;
            x += Width + Gap;
        }
        // Two rules per option have been gathered by now: OnNotEqual shows Off and OnEqual shows
        // On, both against the option's key. Three options give six entries.
        component.SetJson(member, R"({"configs":[)" + looks + "]}");
    }

    Node& Button(const char* method, Area area, const char* look, const char* caption, const char* sign, const char* key) {
        Node& button = brush.Button(node, method, area, look, caption, sign, 20, key);
        // The method's name doubles as the node's name, so two buttons on one page that call the
        // same method would also be called the same.
        Brush::Bind(*button.Find("UIButton"), "OnClick", node, type, method);
        return button;
    }

    /// Sign and silence, how loud, and the number.
    void Volume(const char* what, Area area, const char* caption, const char* key) {
        // The name is built into five others. "Music" gives the method ToggleMuteMusic, the
        // handler OnChangeMusicVolume, and the members switcherIsMuteMusic, barMusicVolumeRate and
        // labelMusicVolume. The component type has to know them all in exactly this spelling.
        const std::string name = what;
        Node& row = Ground(what, area, caption, key);
        Node& mute = row.Add("Mute", {area.x + 300, area.y + 5, 48, 48});
        mute.With("UIWidget").Set("width", 48).Set("height", 48);
        mute.With("UICollider");
        mute.With("UIButton");
        Brush::Bind(*mute.Find("UIButton"), "OnClick", node, type, "ToggleMute" + name);
        // Both signs lie on the same spot, and the configuration below shows one or the other. The
        // second starts hidden, which matches a sound that isn't muted.
        Node& loud = brush.Sign(mute, {area.x + 312, area.y + 17, 24, 24}, "sound", "paper.accent");
        Node& silent = brush.Sign(mute, {area.x + 312, area.y + 17, 24, 24}, "mute", "paper.muted");
        silent.isActive = false;
        component.SetJson("switcherIsMute" + name, R"({"configs":[{"op":"OnFalse","target":")" + loud.Path() +
                                                       R"("},{"op":"OnTrue","target":")" + silent.Path() + "\"}]}");
        // The slider takes what the fixed parts leave: on a full row 948 - 460 = 488, ending 10
        // before the number. On a single column of 462 only 2 would be left, so this control needs
        // a full row.
        Node& slider = brush.Slider(row, "Slider", {area.x + 360, area.y + 9, area.width - 460, 40}, 1);
        Brush::Bind(*slider.Find("UISlider"), "Changed", node, type, "OnChange" + name + "Volume");
        component.Set(("bar" + name + "VolumeRate").c_str(), slider, "UISlider");
        component.Set(("label" + name + "Volume").c_str(),
                      brush.Label(row, "Number", {area.x + area.width - 90, area.y, 70, area.height}, "",
                                  {.face = Face::Bold, .color = "paper.text", .at = "Right", .isFixed = false}));
    }

    // The shared base of Switch, Choice and Volume: a row with its caption on the left. The
    // caption ends 92 before the right edge, just short of a switch that starts 86 before it.
    Node& Ground(const char* name, Area area, const char* caption, const char* key) {
        Node& row = brush.Sprite(node, name, area, "paper-row");
        // A copy, because the key differs from row to row while OnPaper is shared by the whole
        // namespace.
        TextLook look = OnPaper;
        look.key = key;
        brush.Label(row, "Caption", {area.x + 18, area.y, area.width - 110, area.height}, caption, look);
        return row;
    }

    const Brush& brush;
    const char* type;
    Node& node;
    Node::Component& component;
};

// A choice has a row once something follows it. Still without one: chat, invitations, vibration, voices and their language, effects of
// others in live battles, the reserve, what happens to a fighter beside blows, statistics during a battle.

Node& InfoPage(const Brush& brush, Node& on) {
    // Page is only a helper on the stack. The node it made belongs to the tree under on, which is
    // why returning a reference to it is valid after the helper is gone. The other page functions
    // do the same.
    Page page(brush, on, "Info", "UIOptionInfo");
    // One line of caption and value. The member's name is used for both the row's node and the
    // component's field; the value starts empty and is marked as not fixed.
    const auto fact = [&](const char* member, int row, const char* caption, const char* key) {
        const Area area = Row(0, row);
        Node& ground = brush.Sprite(page.node, member, area, "paper-row");
        brush.Label(ground, "Caption", {area.x + 18, area.y, 150, area.height}, caption, {.color = "paper.muted", .key = key});
        page.component.Set(member, brush.Label(ground, "Value", {area.x + 170, area.y, area.width - 188, area.height}, "",
                                               {.face = Face::Bold, .color = "paper.text", .at = "Right", .isFixed = false}));
        return &ground;
    };
    // Who plays.
    const Area who = Row(0, 0);
    Node& plate = brush.Sprite(page.node, "Company", who, "paper-row");
    Node& name = brush.Label(plate, "Name", {who.x + 18, who.y, 300, who.height}, "",
                             {.size = 22, .face = Face::Bold, .color = "paper.text", .isFixed = false});
    Node& level = brush.Label(plate, "Level", {who.x + 320, who.y, who.width - 338, who.height}, "",
                              {.color = "paper.accent", .at = "Right", .isFixed = false});
    // The plate has a component of its own that fills both labels: the name through the bare
    // format {0}, the level through a text key with the level as its argument. The page's
    // component only refers to it.
    plate.With("UITeamInfo")
        .SetJson("labelFormatters", R"([{"fmt":"{0}","args":["Name"],"label":")" + name.Path() +
                                        R"("},{"key":"ui.topbar.level","args":["Level"],"label":")" + level.Path() + "\"}]");
    page.component.Set("infoTeam", plate, "UITeamInfo");
    fact("labelServer", 1, "Region", "ui.option.region");
    fact("labelTimezone", 2, "Time there", "ui.option.time");
    fact("labelGameVersion", 3, "Version", "ui.option.version");
    const Area id = Row(0, 4);
    Node& number = brush.Sprite(page.node, "Id", id, "paper-row");
    page.component.Set("labelId", brush.Label(number, "Value", {id.x + 18, id.y, id.width - 140, id.height}, "",
                                              {.size = 18, .color = "paper.muted", .isFixed = false}));
    // The label before it ends at 18 + 462 - 140 = 340 of the row's width and this button starts
    // at 346, so a longer number has no room to grow.
    page.Button("CopyIdToClipboard", {id.x + id.width - 116, id.y + 6, 108, 48}, "paper", "Copy", "", "ui.option.copy");

    const struct {
        const char *method, *look, *caption, *sign, *key;
    } buttons[] = {
        {"SelectLanguage", "paper", "Language", "chat", "ui.option.language"},
        {"ShowCustomerSupportPopup", "paper", "Help", "info", "ui.option.help"},
        {"UseCoupon", "paper", "Code", "gift", "ui.option.coupon"},
        {"ShowTerms", "paper", "Terms", "scroll", "ui.option.terms"},
        {"Logout", "paper", "Sign out", "exit", "ui.option.signout"},
        {"ExitGame", "paper", "Close the game", "close", "ui.option.exit"},
    };
    int i = 0;
    for (const auto& button : buttons) {
        // Two buttons share a row, each (462 - 12) / 2 = 225 wide; the second is shifted by 237
        // and ends flush with the column. Button 3 lands in row 1 on the right. Six buttons fill
        // rows 0 to 2, and a seventh would cover the link button in row 3.
        Area area = Row(1, i / 2, (ColumnWidth - 12) / 2);
        area.x += (i % 2) * (area.width + 12);
        page.Button(button.method, area, button.look, button.caption, button.sign, button.key);
        ++i;
    }
    page.component.Set("btnBindTeam", page.Button("BindTeam", Row(1, 3), "paper", "Link another account", "key", "ui.option.link"));
    // Rows 4 and 5 of this column stay empty, so the link button ends at 412 and this one starts
    // only at 558.
    Area away = Row(1, 6);
    away.height = 52;
    page.Button("DeleteTeam", away, "danger", "Delete the company", "bin", "ui.option.delete");
    return page.node;
}

Node& BattlePage(const Brush& brush, Node& on) {
    Page page(brush, on, "Battle", "UIOptionBattle");
    page.Switch("toggleAiAutoAttack", Row(0, 0), "Heroes strike by themselves", "ui.option.autoattack");
    page.Switch("toggleAiConcentrate", Row(1, 0), "All at one enemy", "ui.option.concentrate");
    // "ui.option.all" is used by three choices on this page, each time with the caption "All". A
    // new caption for one of them needs a text key of its own.
    page.Choice("switcherByAISkillUseMode", "ChangeAISkillUseMode", Row(0, 1, FullWidth), "The others' skills", "ui.option.skilluse",
                {{"Auto", "Some", "ui.option.some"}, {"Full", "All", "ui.option.all"}, {"Manual", "Ask me", "ui.option.askme"}});
    page.Choice("switcherByAIFocusTimeMode", "ChangeFocusTimeMode", Row(0, 2, FullWidth), "Others wait for great skills",
                "ui.option.focustime",
                {{"None", "My hero's", "ui.option.waitforleader"},
                 {"Simple", "Near ones", "ui.option.waitfornear"},
                 {"Full", "All", "ui.option.all"}});
    page.Choice("switcherByShowDamageInfoActorMode", "ChangeShowDamageInfoActorMode", Row(0, 3, FullWidth), "Whose numbers",
                "ui.option.damageof",
                {{"All", "All", "ui.option.all"}, {"Control", "Mine", "ui.option.mine"}, {"Off", "Nobody's", "ui.option.nobody"}});
    page.Choice("switcherByPlayerControllerType", "ChangePlayerControllerType", Row(0, 4, FullWidth), "How heroes are led",
                "ui.option.leading",
                {{"Drag", "Drag", "ui.option.drag"}, {"Touch", "Tap", "ui.option.tap"}, {"Joystick", "Stick", "ui.option.stick"}});
    return page.node;
}

Node& GraphicsPage(const Brush& brush, Node& on) {
    Page page(brush, on, "Graphics", "UIOptionGraphics");
    page.Choice("switcherByResolution", "ChangeResolution", Row(0, 0, FullWidth), "Sharpness", "ui.option.sharpness",
                {{"Low", "Low", "ui.option.low"},
                 {"Mid", "Middle", "ui.option.middle"},
                 {"High", "High", "ui.option.high"},
                 {"Native", "Full", "ui.option.full"}});
    // Keys and captions differ on purpose of use: the button captioned "Simple" sends "Mid". Four
    // options take 472, so the strip starts 484 before the row's right edge.
    page.Choice("switcherByTextureQuality", "ChangeTextureQuality", Row(0, 1, FullWidth), "Edges and shadows", "ui.option.fineness",
                {{"Low", "Rough", "ui.option.rough"},
                 {"Mid", "Simple", "ui.option.simple"},
                 {"High", "Fine", "ui.option.fine"},
                 {"VeryHigh", "Finest", "ui.option.finest"}});
    // These captions are bare numbers, and the text key repeats the number; what is sent is still
    // Low, Mid or High.
    page.Choice("switcherByFrameLimit", "ChangeFrameLimit", Row(0, 2, FullWidth), "Pictures a second", "ui.option.frames",
                {{"Low", "20", "20"}, {"Mid", "30", "30"}, {"High", "60", "60"}});
    page.Switch("toggleRealTimeShadow", Row(0, 3), "Shadows", "ui.option.shadows");
    page.Switch("toggleBlur", Row(1, 3), "Blur behind sheets", "ui.option.blur");
    page.Switch("toggleBloom", Row(0, 4), "Lights glow", "ui.option.bloom");
    Area reset = Row(1, 6);
    reset.height = 52;
    page.Button("UsePreset", reset, "paper", "As it was at first", "refresh", "ui.option.preset");
    return page.node;
}

Node& NotificationPage(const Brush& brush, Node& on) {
    Page page(brush, on, "Notification", "UIOptionNotification");
    page.Switch("togglePush", Row(0, 0, FullWidth), "Call me while I'm away", "ui.option.push");
    page.Switch("toggleUseNightTimePush", Row(0, 1, FullWidth), "At night, too", "ui.option.nightpush");
    return page.node;
}

Node& SoundPage(const Brush& brush, Node& on) {
    Page page(brush, on, "Sound", "UIOptionSound");
    // Volume needs the full width, and the first argument must match the spelling within the
    // member and method names of UIOptionSound.
    page.Volume("Music", Row(0, 0, FullWidth), "Music", "ui.option.music");
    page.Volume("Effect", Row(0, 1, FullWidth), "Sounds", "ui.option.sounds");
    return page.node;
}

Node& DevPage(const Brush& brush, Node& on) {
    Page page(brush, on, "Dev", "UIOptionDev");
    page.Switch("toggleFps", Row(0, 0, FullWidth), "Count the pictures", "ui.option.fps");
    page.Switch("toggleRecording", Row(0, 1, FullWidth), "Film without the interface, until the back key", "ui.option.film");
    page.Switch("toggleShowActorState", Row(0, 2, FullWidth), "Over fighters, what they are at", "ui.option.actorstate");
    return page.node;
}

/// Tabs that stand on the sheet's upper edge, each with its page. Without pages the code shows what belongs to a tab.
struct TabWithPage {
    // The key names the tab's node and is the type in the tab's configuration. A null page is
    // allowed and simply leaves the context out.
    const char *key, *caption, *text;
    Node* page;
};
Node& SheetTabs(const Brush& brush, Node& root, const std::vector<TabWithPage>& all) {
    Node& tabs = root.Add("Tabs", Screen);
    double x = Sheet.x + 24;
    std::string configs;
    for (const TabWithPage& each : all) {
        // A caption gets 24 on either side but a tab is at least 116 wide: a text of 60 gives 116,
        // one of 100 gives 148. Tabs are not wrapped or shrunk, so many long captions run past the
        // sheet.
        const double width = std::max(116.0, brush.Width(each.caption, 20, Face::Bold) + 48);
        // The tab starts 47 above the sheet and is 49 high, so it overlaps the sheet's upper edge
        // by 2.
        const Area area{x, Sheet.y - 47, width, 49};
        Node& tab = tabs.Add(each.key, area);
        tab.With("UIWidget").Set("width", int(width)).Set("height", 49);
        tab.With("UICollider");
        const auto state = [&](const char* name, const char* frame, const char* color) {
            Node& node = brush.Sprite(tab, name, area, frame);
            brush.Label(node, "Label", area, each.caption, {.face = Face::Bold, .color = color, .at = "Center", .key = each.text});
        };
        state("Off", "tab", "night.text");
        state("On", "tab-on", "paper.text");
        // The paths end in /On and /Off, the names given to the two states just above; renaming a
        // state there means changing it here too.
        configs += (configs.empty() ? "" : ",") + (R"({"type":")" + std::string(each.key)) + R"(","gameObject":")" + tab.Path() +
                   R"(","stateOn":")" + tab.Path() + R"(/On","stateOff":")" + tab.Path() + "/Off\"";
        if (each.page) {
            configs += R"(,"context":")" + each.page->Path() + "\"";
            // Pages are hidden in the template, so none shows until a tab is selected.
            each.page->isActive = false;
        }
        configs += "}";
        x += width + 4;
    }
    tabs.With("UITabString").Set("initOnStart", false).SetJson("tabConfigs", "[" + configs + "]");
    return tabs;
}

void CloseButton(const Brush& brush, Node& root, const char* type) {
    // The button covers the sheet's upper right corner and sticks out 16 beyond its right edge
    // (1106 + 60 against 1150). The type passed in must be a component of root that has a Close
    // method.
    const Area area{Sheet.x + Sheet.width - 44, Sheet.y - 40, 60, 64};
    Brush::Bind(*brush.RoundButton(root, "Close", area, "close").Find("UIButton"), "OnClick", root, type, "Close");
}

std::string Options(const Brush& brush) {
    Node root("UIOption", Screen, game::LayerPopup);
    Node::Component& popup = root.With("UIOption").Set("useBlurredBackground", true);
    brush.HungSheet(root, "Sheet", Sheet);
    Node& pages = root.Add("Pages", Screen);
    // The braced list is evaluated from left to right, and before SheetTabs runs. The pages
    // therefore hang under Pages in the order of their tabs, and Tabs is added to root after them.
    Node& tabs = SheetTabs(brush, root,
                           {{"Info", "Company", "ui.option.company", &InfoPage(brush, pages)},
                            {"Battle", "Battle", "ui.option.battle", &BattlePage(brush, pages)},
                            {"Graphics", "Picture", "ui.option.picture", &GraphicsPage(brush, pages)},
                            {"Notification", "Notices", "ui.option.notices", &NotificationPage(brush, pages)},
                            {"Sound", "Sound", "ui.option.sound", &SoundPage(brush, pages)},
                            {"Dev", "Workshop", "ui.option.dev", &DevPage(brush, pages)}});
    // btnDev is taken as the last tab, so "Dev" has to stay at the end of the list above; a tab
    // added behind it would be taken instead.
    popup.Set("tabMenu", tabs, "UITabString").Set("btnDev", tabs.Children().back());
    CloseButton(brush, root, "UIOption");
    return root.ToJson();
}

// ---- questions and answers ----

std::string Question(const Brush& brush) {
    // As wide as a cell of the list in SupportPopup and 10 lower than its step of 68, which makes
    // the gap between two questions.
    const Area area{0, 0, FullWidth, RowHeight};
    Node root("Question", area);
    root.With("UIWidget").Set("width", int(area.width)).Set("height", int(area.height));
    root.With("UICollider");
    root.With("UIToggle");
    Node& ground = brush.Sprite(root, "Ground", area, "paper-row");
    root.With("UICustomerSupportListElem")
        .Set("labelSubject",
             brush.Label(ground, "Subject", {18, 0, area.width - 70, area.height}, "", {.color = "paper.text", .isFixed = false}));
    brush.Sign(ground, {area.width - 40, 18, 22, 22}, "right", "paper.accent");
    return root.ToJson();
}

std::string SupportPopup(const Brush& brush) {
    Node root("CustomerSupportPopup", Screen, game::LayerPopup);
    Node::Component& popup = root.With("UICustomerSupportPopup").Set("useBlurredBackground", true);
    const auto bind = [&](Node& button, const char* method) {
        Brush::Bind(*button.Find("UIButton"), "OnClick", root, "UICustomerSupportPopup", method);
    };
    brush.HungSheet(root, "Sheet", Sheet);

    const Area first = Row(0, 0, FullWidth), content{first.x, first.y, FullWidth, 480};
    Node& questions = root.Add("Questions", Screen);
    Node& list = questions.Add("List", content);
    // The grid has no size and stands in the middle of the first row, at 640, 179, with one entry
    // per line.
    list.Add("Grid", {first.x + FullWidth / 2, first.y + RowHeight / 2, 0, 0})
        .With("UIGrid")
        .Set("cellWidth", FullWidth)
        .Set("cellHeight", RowStep)
        .Set("perLine", 1)
        .Set("pivot", "TopLeft");
    // The container is the list's first child, so nothing may be added to the list before the
    // grid. The prefab's name must equal the key under which MakeOptionTemplates stores Question.
    Node::Component& entries = list.With("UICustomerSupportList").Set("cont", list.Children()[0]).Set("contElemPrefab", "_Prefab/Question");
    Brush::Bind(entries, "SelectedEvent", root, "UICustomerSupportPopup", "OnEvent_FaqElemClick");

    Node& answer = root.Add("Answer", Screen);
    popup.Set("labelFaqSubject", brush.Label(answer, "Subject", {content.x, content.y, FullWidth, 44}, "",
                                             {.size = 26, .face = Face::Display, .color = "paper.text", .isFixed = false}));
    popup.Set("labelFaqBody", brush.Label(answer, "Body", {content.x, content.y + 62, FullWidth, 330}, "",
                                          {.color = "paper.text", .at = "TopLeft", .lines = 0, .isFixed = false}));
    bind(brush.Button(answer, "Back", {content.x, content.y + content.height - 56, 240, 56}, "paper", "All questions", "back", 20,
                      "ui.support.back"),
         "OnEvent_FaqCloseClick");

    Node& letter = root.Add("Letter", Screen);
    brush.Label(letter, "Text", {content.x + 120, content.y + 70, FullWidth - 240, 90}, "Nothing here that helps? Write to us.",
                {.size = 22, .color = "paper.text", .at = "Center", .lines = 0, .key = "ui.support.write"});
    brush.Label(letter, "Address", {content.x + 120, content.y + 160, FullWidth - 240, 40}, "help",
                {.face = Face::Bold, .color = "paper.accent", .at = "Center", .key = "CsMailAddress.default"});
    bind(brush.Button(letter, "Write", {640 - 150, content.y + 230, 300, 62}, "primary", "Write", "mail", 22, "ui.support.mail"),
         "OnEvent_MailClick");
    bind(brush.Button(letter, "Coupon", {640 - 150, content.y + 306, 300, 56}, "paper", "Use a code in the browser", "gift", 20,
                      "ui.support.coupon"),
         "OnEvent_CouponClick");
    // The three parts share the same area. Only the questions are visible at first; the popup gets
    // all three as roots further down.
    answer.isActive = letter.isActive = false;

    // These tabs have no pages, so the selection goes to the popup's own handler, bound below. The
    // tab's key serves as its text key as well.
    Node& tabs = SheetTabs(brush, root,
                           {{"CsFaqCategoryStart", "On the road", "CsFaqCategoryStart", nullptr},
                            {"CsFaqCategoryCompany", "My company", "CsFaqCategoryCompany", nullptr},
                            {"CsFaqCategoryBuying", "Buying", "CsFaqCategoryBuying", nullptr},
                            {"CsFaqCategoryOthers", "With others", "CsFaqCategoryOthers", nullptr},
                            {"CsFaqCategoryMail", "Write to us", "CsFaqCategoryMail", nullptr}});
    Brush::Bind(*tabs.Find("UITabString"), "SelectedEvent", root, "UICustomerSupportPopup", "OnEvent_FaqCategorySelect");
    popup.Set("categoryTab", tabs, "UITabString").Set("list", list, "UICustomerSupportList");
    popup.Set("faqItemListRoot", questions).Set("faqFragmentRoot", answer).Set("mailFragmentRoot", letter);
    CloseButton(brush, root, "UICustomerSupportPopup");
    return root.ToJson();
}

/// In the lower corner, with a camera of its own: the covers over other scenes don't hide it.
std::string FpsMeter(const Brush& brush) {
    constexpr int Layer = 30;
    Node root("FpsMeter", Screen, Layer);
    root.With("UIRoot");
    // The mask has the single bit of this layer, so the camera draws nothing else. Bit 30 is the
    // highest that stays positive in a 32-bit int.
    root.With("UICamera").Set("mask", 1 << Layer).Set("order", 1000);
    Node& panel = root.Add("Panel", Screen);
    panel.With("UIPanel");
    const Area area{1176, 694, 100, 24};
    brush.Sprite(panel, "Ground", area, "white", "night.ground");
    const Node& label = brush.Label(panel, "Label", area, "", {.size = 18, .color = "night.text", .at = "Center", .isFixed = false});
    panel.With("UIFpsMeter").Set("label", label);
    return root.ToJson();
}

}  // namespace

void MakeOptionTemplates(const Brush& brush, MadeTemplates& made) {
    made["ui/popup/UIOption"] = Options(brush);
    made["ui/popup/CustomerSupportPopup"] = SupportPopup(brush);
    made["_Prefab/Question"] = Question(brush);
    made["_Prefab/FpsMeter"] = FpsMeter(brush);
}

}  // namespace content
