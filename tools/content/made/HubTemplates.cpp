/*
 * Builds the top bar, the quick menu and its side menu as trees of nodes and stores their JSON
 * under the names of their templates. Each builder gives its root a controlling component, lays
 * out the nodes, binds clicks to methods by name, and hands over the nodes that the controller
 * must fill, fade or switch. Many of these are handed over as paths inside JSON text, so a node
 * has to be in its place in the tree before its path is read. AddBadges serves all three builders,
 * and what can't be known yet, such as a red dot or a lock, starts hidden.
 */
#include "tools/content/made/HubTemplates.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};
// Has the same middle as Screen: -960 + 3200 / 2 = 640 and -360 + 1440 / 2 = 360. The quick menu's
// collider repeats this size as text, so change both together.
constexpr Area Whole{-960, -360, 3200, 1440};  // covers windows of every shape
constexpr double BarHeight = 44;

// Makes the settings of a switcher: for {"Normal", &all} an OnEqual entry with the value "Normal"
// and the path of that node as target. Names go into the JSON unescaped, so they may hold no
// quotes or backslashes. The nodes must already hang in their tree, as their paths are read here.
// No nodes give an empty list.
std::string ByName(std::initializer_list<std::pair<const char*, const Node*>> nodes) {
    std::string json;
    for (const auto& [name, node] : nodes)
        json += std::string(json.empty() ? "" : ",") + R"({"op":"OnEqual","value":")" + name + R"(","target":")" + node->Path() + R"("})";
    return R"({"configs":[)" + json + "]}";
}

/// Text that stands on a scene.
Node& Caption(const Brush& brush, Node& on, const char* name, Area area, const char* text, TextLook look) {
    Node& label = brush.Label(on, name, area, text, look);
    brush.Outline(label);
    return label;
}

/// What a badge counts, and about what: the class of its context.
struct Badge {
    const char* type;  // "UINullContextNotifier"
    // Written as they stand into the "types" of the component.
    std::vector<std::string> counts;
};

/// The red dot at the upper right of a button. Badges about other things count towards the first.
void AddBadges(const Brush& brush, Node& on, Area button, const std::vector<Badge>& badges, bool withNumber = true) {
    // No badges, no nodes: callers pass an empty list for a button without a dot. It also guards
    // the badges[0] below.
    if (badges.empty()) return;
    // The dot stands out over the corner: for the mail button at x 1132, y 20 and 56 wide it goes
    // from 1168 to 1194, 6 beyond the right edge, and begins at 15, 5 above the top.
    const Area area{button.x + button.width - 20, button.y - 5, 26, 26};
    // Notifier and Dot are two nodes because the dot gets switched off. The component sits on the
    // parent, which stays active and can go on counting while its target is hidden.
    Node& notifier = on.Add("Notifier", area);
    Node& dot = notifier.Add("Dot", area);
    Node& ground = brush.Sprite(dot, "Ground", area, "badge");
    // Depth 5 for the red ground and 6 for the number keep both above the button's own parts and
    // below a lock, which uses 10 and 11.
    ground.Find("UISprite")->Set("depth", 5);
    Node::Component& first = notifier.With(badges[0].type).Set("useDefaultContext", true).SetJson("types", ListOf(badges[0].counts));
    first.Set("target", dot);
    // Without a number the component gets no countLabel, and there is just the dot.
    if (withNumber) {
        Node& number = brush.Label(dot, "Number", area, "",
                                   {.size = 18, .face = Face::Bold, .color = "onButton.danger", .at = "Center", .isFixed = false});
        number.Find("UILabel")->Set("depth", 6);
        first.Set("countLabel", number);
    }
    // Hidden from the start, so that no red dot shows before something has been counted.
    dot.isActive = false;
    // Begins at 1, because the first badge is already on the notifier. The others become its
    // children and get neither a target nor a label of their own. For ShopBadges, the gotcha
    // notifier hangs under that of the shop.
    for (size_t i = 1; i < badges.size(); ++i)
        notifier.Add("More", area).With(badges[i].type).Set("useDefaultContext", true).SetJson("types", ListOf(badges[i].counts));
}

// In these lists the order matters: the first entry gets the dot and the number, later ones are
// hung below it. Kinds that share a context class stand together in one entry, and another class
// needs another entry. So InnBadges, with four classes, makes one Notifier with three More below
// it.
const std::vector<Badge> HeroBadges{
    {"UIActorContextNotifier",
     {"ActorEnchantable", "ActorEvolvable", "ActorSkillLevelUp", "ActorAttributeLevelUp", "ActorAwakening", "ActorAwkSkill"}}};
const std::vector<Badge> BagBadges{{"UIItemContextNotifier", {"EquipNew", "RuneNew", "ElStoneNew", "PetNew"}}};
const std::vector<Badge> ForgeBadges{{"UIItemCraftContextNotifier", {"ItemCraft"}}};
const std::vector<Badge> ShopBadges{{"UIShopContextNotifier", {"Shop", "ShopDiscount"}}, {"UIGotchaContextNotifier", {"GotchaFreePick"}}};
const std::vector<Badge> GuildBadges{
    {"UINullContextNotifier", {"AchievementGuild", "AchievementGuildMember", "GuildWarOffense", "GuildWarFortress"}},
    {"UIGuildChatContextNotifier", {"GuildChat"}}};
const std::vector<Badge> StageBadges{{"UIFlagPvpContextNotifier", {"FlagPvp"}}, {"UINullContextNotifier", {"SurvivalPvp"}}};
const std::vector<Badge> InnBadges{{"UIInnFreeInteractionContextNotifier", {"InnFreeInteraction"}},
                                   {"UIInnRelationContextNotifier", {"InnRelation"}},
                                   {"UISpecialQuestPackContextNotifier", {"AcceptableSpecialQuestPack", "CompletableSpecialQuestPack"}},
                                   {"UIAlchemyContextNotifier", {"Alchemy"}}};
const std::vector<Badge> TodayBadges{
    {"UINullContextNotifier", {"AchievementDaily", "AchievementWeekly", "AchievementAdventure", "AchievementGrowing", "DailyReward"}}};
const std::vector<Badge> EventBadges{{"UIUnifiedEventContextNotifier", {"UnifiedEvent"}}};
const std::vector<Badge> MailBadges{{"UIMailContextNotifier", {"MailOpened"}}};
const std::vector<Badge> NoticeBadges{{"UIGameNoticeContextNotifier", {"GameNoticeOpened"}}};
const std::vector<Badge> FriendBadges{{"UIFriendContextNotifier", {"Friendship", "FriendIvite", "FriendCommonReward"}}};
const std::vector<Badge> MissionBadges{
    {"UIMissionSetContextNotifier", {"Mission"}},
    {"UINullContextNotifier", {"ExpeditionNormalMission", "ExpeditionAdventMission", "ExpeditionManorDefense"}}};
const std::vector<Badge> RaidBadges{{"UINullContextNotifier", {"RaidOfficeReward", "WorldBoss"}}};

// ---- the top bar ----

struct Purse {
    // "label" is the property of UIMoney that receives the amount's label, and "buy" the method of
    // UIMoney that a click calls; both must be spelled as that component knows them. "key" is the
    // text key that goes with the caption.
    const char *name, *picture, *caption, *key, *label, *buy;
    double wide, narrow;  // with the money's name, and without
};
const Purse Purses[] = {
    {"Energy", "Item_Icon_Energy", "Lamp oil", "GameResourceName_100", "labelEnergy", "OnBuyEnergy", 250, 186},
    {"Gold", "Item_Icon_Gold", "Buttons", "GameResourceName_101", "labelGold", "OnBuyGold", 256, 196},
    {"Crystal", "Item_Icon_Crystal", "Amber", "GameResourceName_102", "labelCrystal", "OnBuyCrystal", 209, 150},
};

/// Purses in a row that begins at `x`.
void AddPurses(const Brush& brush, Node& on, double x, bool withNames) {
    // One UIMoney on the parent serves all three purses: it gets their labels and takes their
    // clicks. A parent can therefore hold one row of purses, which is why each caller makes a side
    // node for it.
    Node::Component& money = on.With("UIMoney");
    for (const Purse& purse : Purses) {
        const Area area{x, 28, withNames ? purse.wide : purse.narrow, BarHeight};
        Node& ground = brush.Sprite(on, purse.name, area, "night-soft");
        ground.With("UICollider");
        ground.With("UIButton");
        Brush::Bind(*ground.Find("UIButton"), "OnClick", on, "UIMoney", purse.buy);
        brush.Sprite(ground, "Picture", {area.x + 6, area.y + 1, 42, 42}, purse.picture);
        // The picture begins at 6 and is 42 wide, so it ends at 48; the text follows 6 later.
        double left = area.x + 54;
        if (withNames) {
            brush.Label(ground, "Name", {left, area.y, 90, BarHeight}, purse.caption,
                        {.size = 18, .color = "night.muted", .key = purse.key});
            // The amount follows 10 behind the measured end of the caption, not behind the 90 its
            // label is given, so a short name leaves no hole.
            left += brush.Width(purse.caption, 18, Face::Regular) + 10;
        }
        // The amount ends 38 before the right edge, and the plus begins 32 before it, which keeps
        // 6 between them. In the narrow Energy purse this leaves 186 - 54 - 38 = 94 for the
        // digits. A longer caption takes its room from here.
        money.Set(purse.label, brush.Label(ground, "Amount", {left, area.y, area.x + area.width - 38 - left, BarHeight}, "",
                                           {.face = Face::Bold, .isFixed = false}));
        brush.Sign(ground, {area.x + area.width - 32, area.y + 12, 20, 20}, "plus", "night.accent");
        x += area.width + 12;
    }
}

/// Who plays: his hero, his level and how far it is to the next.
Node& CompanyPlate(const Brush& brush, Node& on) {
    // The plate begins at 62, which is also the middle of the face (24 + 76 / 2), so half of the
    // disc stands out to the left of it. The texts begin at 112, behind the disc's end at 100.
    Node& plate = brush.Sprite(on, "Company", {62, 26, 282, 54}, "night-soft");
    plate.With("UICollider");
    plate.With("UIButton");
    const Area face{24, 16, 76, 76};
    brush.Sprite(plate, "Disc", face, "disc");
    Node& picture = brush.Picture(plate, "Face", face.Inset(2), "");
    // Depth 1 puts the portrait over the disc, and the ring at 2 covers its rim. The cut is
    // centred across the texture: 0.17 + 0.66 + 0.17 = 1.
    picture.Find("UITexture")->Set("round", true).SetJson("uvRect", "[0.17,0.04,0.66,0.6]").Set("depth", 1);
    brush.Sprite(plate, "Ring", face, "ring-portrait").Find("UISprite")->Set("depth", 2);
    Node& level = brush.Label(plate, "Level", {112, 30, 90, 28}, "", {.face = Face::Bold, .color = "night.accent", .isFixed = false});
    Node& name = brush.Label(plate, "Name", {194, 30, 142, 28}, "", {.size = 18, .color = "night.muted", .isFixed = false});
    Node& bar = brush.Gauge(plate, "Growth", {112, 60, 212, 18}, "fill-amber", 0);
    // This component fills the plate at run time: it gets the portrait and the bar as nodes, and
    // the two labels through formatters below. The level goes through a text key that can put
    // words around it, while "{0}" shows the name as it is.
    Node::Component& info = plate.With("UITeamInfoAuto");
    info.Set("texLeaderPortrait", picture).Set("barExp", bar);
    info.SetJson("labelFormatters", R"([{"key":"ui.topbar.level","args":["Level"],"label":")" + level.Path() +
                                        R"("},{"fmt":"{0}","args":["Name"],"label":")" + name.Path() + R"("}])");
    // Given back so that the caller can bind the click: its target is the root of the top bar,
    // which isn't known here.
    return plate;
}

std::string TopBar(const Brush& brush) {
    Node root("TopBar", Screen, game::LayerUi);
    // Panels of greater depth lie in front. The bar has 60, the quick menu 90, its groups 100, its
    // dimmer 101, its title and close button 103, and the side menu 104. Keep this order when
    // changing one of them.
    root.With("UIPanel").Set("depth", 60);
    Node::Component& bar = root.With("UITopBar");
    root.With("UISlide").SetJson("from", "[0,120,0]").Set("_slideIn", true).Set("duration", 0.24);
    root.With("UIPopupOpener");
    // Makes one of the bar's alternative faces: a node over the whole screen with its own shade,
    // which the caller then fills. The name matters, since the contexts below use it as their
    // target.
    const auto context = [&](const char* name) -> Node& {
        Node& made = root.Add(name, Screen);
        // Reaches 20 beyond the screen on both sides and is told to stretch in wider windows.
        // Depth -1 keeps it behind the buttons.
        Node& shade = brush.Sprite(made, "Shade", {-20, 0, 1320, 130}, "shade-top");
        shade.With("WideScreenAlignedObject").Set("side", "StretchWidgetMax");
        shade.Find("UISprite")->Set("depth", -1);
        return made;
    };

    Node& portrait = context("Portrait");
    Node& left = Brush::Side(portrait, "Left", "LeftSafe");
    Brush::Bind(*CompanyPlate(brush, left).Find("UIButton"), "OnClick", root, "UITopBar", "MoveToTeamView");
    // On a screen of 1280 the wide purses take 250 + 256 + 209 and two gaps of 12, so they end at
    // 361 + 739 = 1100, 32 before the mail button. A wider purse or a longer row uses up that
    // space.
    AddPurses(brush, Brush::Side(portrait, "Money", "LeftSafe"), 361, true);
    Node& right = Brush::Side(portrait, "Right", "RightSafe");
    // Named because the mail area is used twice: the badge finds its corner from the same
    // rectangle as the button.
    const Area mail{1132, 20, 56, 60}, options{1200, 20, 56, 60};
    Node& letters = brush.RoundButton(right, "Mail", mail, "mail");
    letters.With("UIQuickWay").Set("way", "ClickMail");
    AddBadges(brush, letters, mail, MailBadges);
    Brush::Bind(*letters.Find("UIButton"), "OnClick", root, "UIPopupOpener", "ShowMailBox");
    Brush::Bind(*brush.RoundButton(right, "Options", options, "settings").Find("UIButton"), "OnClick", root, "UIPopupOpener",
                "ShowOptionPopup");

    Node& backable = context("Backable");
    Node& heading = Brush::Side(backable, "Heading", "LeftSafe");
    Brush::Bind(*brush.RoundButton(heading, "Back", {24, 14, 56, 60}, "back").Find("UIButton"), "OnClick", root, "UITopBar", "BackToPrev");
    // Left without words here; its path goes into the default context below, so that the bar can
    // write the title of the current screen.
    const Node& title = brush.Label(heading, "Title", {96, 14, 560, 56}, "", {.size = 36, .face = Face::Display, .isFixed = false});
    Node& money = Brush::Side(backable, "Money", "RightSafe");
    // Without names the row is 186 + 196 + 150 + 24 = 556 wide and ends at 1256, the right edge of
    // the options button on the other face. The row thus keeps the same margin of 24.
    AddPurses(brush, money, 700, false);
    // The two faces take the same space, so just one may be active at first, and that is Portrait.
    backable.isActive = false;

    // Backable is the default and Portrait is named by its type, so a context without an entry of
    // its own gets the face with the back button. The targets are plain names, since both faces
    // are direct children of the root.
    bar.SetJson("defaultContext", R"({"contextType":"Backable","target":"Backable","labelName":")" + title.Path() + "\"}");
    bar.SetJson("contexts", R"([{"contextType":"Portrait","target":"Portrait"}])");
    return root.ToJson();
}

// ---- the menu that leads everywhere ----

struct GroupButton {
    // "method" serves twice: as what a click calls and as the "way" of UIQuickWay. "depth" is the
    // group's type in the menu's settings; null means a button that opens at once and has no
    // group.
    const char *name, *sign, *caption, *key, *method, *depth;
    std::vector<Badge> badges;
    // The component named here must be on the menu's root. Notices is the one entry that names
    // another, UIPopupOpener, and QuickMenu adds that to the root for it.
    const char* owner = "UIQuickMenu";  // of the method
};

/// One group, or a button that opens at once: a panel of its own, so that it can stand before the dimmed others.
void AddGroup(const Brush& brush, Node& root, Node& on, double x, double y, const GroupButton& group, std::string& depths,
              std::string& fades) {
    // This Face is a number and hides the type of that name, but Face::Bold below still works:
    // before "::" only types and namespaces are looked for.
    constexpr double Width = 132, Face = 84;
    Node& panel = on.Add(group.name, {x, y, Width, 136});
    // One below the dimmer's 101, so a group is covered by it as long as its panel isn't raised.
    panel.With("UIPanel").Set("depth", 100);
    // Whole lies between the panel and the rest so that two things can be steered apart: the
    // panel's path goes into `depths`, and Whole's path into `fades`, where its widget fades
    // button and caption together.
    Node& whole = panel.Add("Whole", panel.area);
    whole.With("UIWidget").Set("width", int(Width)).Set("height", 136);
    // The face is centred in the 132: (132 - 84) / 2 = 24 on both sides.
    const Area face{x + (Width - Face) / 2, y, Face, Face + 4};
    // The negative inset makes the light larger than the face by 44 on each side, so 84 becomes
    // 172. It stays behind the button and hidden; its path is handed over as "effectRoot".
    Node& light = brush.Sprite(whole, "Light", face.Inset(-44), "spot");
    light.Find("UISprite")->Set("color", "ffb45480").Set("depth", -1);
    light.isActive = false;
    Node& button = brush.RoundButton(whole, "Button", face, group.sign);
    Caption(brush, button, "Label", {x - 6, y + 94, Width + 12, 26}, group.caption, {.face = Face::Bold, .at = "Center", .key = group.key});
    // The finger may hit the caption too, so the collider is set by hand instead of following the
    // face. Its middle lies 16 below that of the face, as y counts upwards here. With a height of
    // 136 it reaches from 8 above the face to 8 below the caption.
    button.Find("UICollider")->Set("fitsWidget", false).SetJson("center", "[0,-16]").SetJson("size", "[132,136]");
    Brush::Bind(*button.Find("UIButton"), "OnClick", root, group.owner, group.method);
    Node::Component& way = button.With("UIQuickWay").Set("way", group.method);
    if (group.depth) way.Set("group", group.depth);
    AddBadges(brush, button, face, group.badges);
    // The test also protects the string made from `depth`, which can't be built from a null
    // pointer. Entries are joined by commas, with none before the first.
    if (group.depth)
        depths += (depths.empty() ? "" : ",") + (R"({"type":")" + std::string(group.depth)) + R"(","panel":")" + panel.Path() +
                  R"(","effectRoot":")" + light.Path() + "\"}";
    // The order of the calls becomes the order in the fading sequence. The menu passes lists that
    // already hold the ground, so its groups come after a comma.
    fades += (fades.empty() ? "\"" : ",\"") + whole.Path() + "\"";
}

std::string QuickMenu(const Brush& brush) {
    Node root("QuickMenu", Screen, game::LayerUi);
    Node::Component& menu = root.With("UIQuickMenu");
    root.With("UIPopupOpener");
    root.With("UIPanel").Set("depth", 90);
    // Covers the whole ground, so a tap beside the buttons closes the menu.
    root.With("UICollider").Set("fitsWidget", false).SetJson("size", "[3200,1440]");
    Brush::Bind(*root.Find("UICollider"), "Clicked", root, "UIQuickMenu", "Close");
    Node& ground = root.Add("Ground", Whole);
    ground.With("UIWidget").Set("width", int(Whole.width)).Set("height", int(Whole.height));
    brush.Sprite(ground, "Dark", Whole, "white").Find("UISprite")->Set("color", "0a0e22cc");
    // Both sequences begin with the ground: `guildFades` copies `fades` before a group is added,
    // and from then on the pages grow apart. `depths` is one list for both pages.
    std::string fades = "\"" + ground.Path() + "\"", guildFades = fades, depths;

    // Dims the other groups while one is open.
    Node& dim = root.Add("Dim", Screen);
    // Transparent at first, and handed to the menu as its panelBackground. Depth 101 puts it over
    // the groups at 100 but under the title and the close button at 103, which stay clear while a
    // group is open.
    dim.With("UIPanel").Set("depth", 101).Set("alpha", 0);
    brush.Sprite(dim, "Dark", Whole, "white").Find("UISprite")->Set("color", "0a0e2299");
    menu.Set("panelBackground", dim);

    Node& top = root.Add("Top", Screen);
    top.With("UIPanel").Set("depth", 103);
    brush.Label(Brush::Side(top, "Left", "LeftSafe"), "Title", {48, 30, 600, 56}, "Where to?",
                {.size = 36, .face = Face::Display, .key = "ui.quickmenu.title"});
    Brush::Bind(*brush.RoundButton(Brush::Side(top, "Right", "RightSafe"), "Close", {1200, 20, 56, 60}, "close").Find("UIButton"),
                "OnClick", root, "UIQuickMenu", "Close");

    // The order gives the place on the page, five to a row, and the turn in the fading. Fifteen
    // entries fill three rows. Mail and Notices have no group and open at once.
    const std::vector<GroupButton> normal{
        {"Hero", "hero", "Heroes", "ui.hub.heroes", "ClickHero", "Hero", HeroBadges},
        {"Forge", "forge", "Forge", "ui.hub.forge", "ClickForge", "Forge", ForgeBadges},
        {"Collection", "book", "Notebook", "ui.quickmenu.notebook", "ClickCollection", "Collection", {}},
        {"Shop", "shop", "Market", "ui.hub.market", "ClickShop", "Shop", ShopBadges},
        {"Inn", "inn", "Inn", "ui.hub.inn", "ClickInn", "Inn", InnBadges},
        {"Challenge", "quest", "Missions", "ui.quickmenu.missions", "ClickChallenge", "Challenge", MissionBadges},
        {"Pvp", "arena", "Stage", "ui.hub.stage", "ClickPvp", "Pvp", StageBadges},
        {"Raid", "shield", "Night Watch", "ui.quickmenu.watch", "ClickRaid", "Raid", RaidBadges},
        {"Chess",
         "dice",
         "Chalk and Pegs",
         "ui.quickmenu.chess",
         "ClickChess",
         "Chess",
         {{"UINullContextNotifier", {"ChessFullFreeCoin"}}}},
        {"War",
         "guild",
         "House war",
         "ui.quickmenu.war",
         "ClickGuildWarNormal",
         "GuildWar_Normal",
         {{"UINullContextNotifier", {"GuildWarOffense", "GuildWarFortress"}}}},
        {"Event", "calendar", "Today", "ui.hub.today", "ClickEvent", "Event", TodayBadges},
        {"Community", "friends", "Company", "ui.quickmenu.community", "ClickCommunity", "Community", FriendBadges},
        {"Mail", "mail", "Letters", "ui.quickmenu.mail", "ClickMail", nullptr, MailBadges},
        {"Notices", "scroll", "Notices", "ui.quickmenu.notices", "ShowGameNoticePopup", nullptr, NoticeBadges, "UIPopupOpener"},
        {"Move", "map", "Places", "ui.quickmenu.move", "ClickMove", "Move", {}},
    };
    // Both pages write into the same `depths`, so a type must not occur on both. The house war is
    // therefore "GuildWar_Normal" above and "GuildWar_Guild" here, and Move has a group just on
    // the other page.
    const std::vector<GroupButton> guild{
        {"Info", "info", "Our house", "ui.quickmenu.guildinfo", "ClickGuildInfo", nullptr, {}},
        {"Manage", "settings", "Order", "ui.quickmenu.guildmgr", "ClickGuildMgr", "GuildMgr", {}},
        {"Pub", "potion", "House Pub", "ui.quickmenu.pub", "ClickGuildShop", nullptr, {}},
        {"Letters", "mail", "Letters", "ui.quickmenu.mail", "ClickGuildMail", nullptr, {{"UIMailContextNotifier", {"GuildMailOpened"}}}},
        {"Ranking", "trophy", "Standing", "ui.quickmenu.ranking", "ClickGuildRanking", "GuildRanking", {}},
        {"Achievement",
         "star",
         "Things done",
         "ui.quickmenu.done",
         "ClickGuildAchievement",
         "GuildAchievement",
         {{"UINullContextNotifier", {"AchievementGuild", "AchievementGuildMember"}}}},
        {"GuildRaid", "shield", "Night Watch", "ui.quickmenu.watch", "ClickGuildRaid", "GuildRaid", {}},
        {"War", "guild", "House war", "ui.quickmenu.war", "ClickGuildWarGuild", "GuildWar_Guild", {}},
        {"Move", "map", "Places", "ui.quickmenu.move", "ClickMove", nullptr, {}},
    };
    // Makes a page and fills it with groups. `sequence` is the fading list of that page alone,
    // while `depths` is shared through the capture.
    const auto lay = [&](const char* name, const std::vector<GroupButton>& groups, std::string& sequence) -> Node& {
        Node& page = root.Add(name, Screen);
        Node& side = Brush::Side(page, "Groups", "LeftSafe");
        // Five columns, with the row found by whole division before it becomes a double. Entry 7
        // has column 2 and row 1, so it stands at 48 + 304 = 352 and 138 + 178 = 316. The fifth
        // column ends at 788, which leaves the right side to the side menu that begins at 852.
        for (size_t i = 0; i < groups.size(); ++i)
            AddGroup(brush, root, side, 48 + 152 * double(i % 5), 138 + 178 * double(i / 5), groups[i], depths, sequence);
        return page;
    };
    Node& all = lay("Normal", normal, fades);
    Node& house = lay("GuildSquare", guild, guildFades);
    house.isActive = false;

    // Paths and lists are handed over only now, when both pages are filled; before the calls to
    // `lay` they would be incomplete. The names "Normal" and "GuildSquare" must be the same in the
    // switcher and in the fading sequences.
    menu.SetJson("switcherQuickMenuType", ByName({{"Normal", &all}, {"GuildSquare", &house}}));
    menu.SetJson("depthMunuConfigs", "[" + depths + "]");
    menu.SetJson("fadeInSequenceByQuickMenuType",
                 R"([{"type":"Normal","fadeInSequence":[)" + fades + R"(]},{"type":"GuildSquare","fadeInSequence":[)" + guildFades + "]}]");
    menu.Set("fadeInInterval", 0.02).Set("fadeInTime", 0.16);
    return root.ToJson();
}

struct Entry {
    // "type" names the row's node and also its settings, so it must occur only once in the list:
    // two rows of the same name under the grid couldn't be told apart by path. Captions and
    // methods may repeat, as with Growth and Equip, which both call ClickGrowth.
    const char *type, *sign, *caption, *key, *method;
    std::vector<Badge> badges;
    // With 0 the row gets no lock at all.
    int unlock = 0;  // the content that must be open
};

std::string QuickSubMenu(const Brush& brush) {
    // A step of 74 for rows of 64 leaves 10 between them.
    constexpr double Width = 380, Height = 64, Step = 74;
    Node root("QuickSubMenu", Screen, game::LayerUi);
    Node::Component& menu = root.With("UIQuickSubMenu");
    root.With("UIPanel").Set("depth", 104);
    Node& column = Brush::Side(root, "Column", "RightSafe");
    // Ends at 852 + 380 = 1232, 48 from the right edge, the same margin that the groups of the
    // quick menu keep on the left.
    Node& grid = column.Add("Entries", {852, 138, Width, Height});
    grid.With("UIGrid").Set("cellWidth", Width).Set("cellHeight", Step).Set("perLine", 1).Set("pivot", "TopLeft");
    menu.Set("grid", grid);

    const std::vector<Entry> entries{
        {"Growth", "hero", "Heroes", "ui.hub.heroes", "ClickGrowth", HeroBadges},
        {"Equip", "armour", "Gear", "ui.quicksub.gear", "ClickGrowth", {{"UIItemContextNotifier", {"EquipNew"}}}, 20200},
        {"Bag", "bag", "Bag", "ui.hub.bag", "ClickBag", BagBadges},
        {"EquipForge", "forge", "Gear", "ui.quicksub.gear", "ClickEquipForge", ForgeBadges, 32500},
        {"RuneForge", "star", "Runes", "code.uitopbar.50", "ClickRuneForge", {}, 20300},
        {"ElStoneForge", "crystal", "Lamp glass", "code.uitopbar.61", "ClickElStoneForge", {}, 20400},
        {"PetForge", "heart", "Pets", "code.uitopbar.62", "ClickPetForge", {}, 20500},
        {"Collection", "book", "Kew's notebook", "code.uitopbar.5", "ClickCollection", {}},
        {"EquipCollection", "armour", "Gear, page by page", "code.uitopbar.41", "ClickEquipCollection", {}, 20200},
        {"RuneCollection", "star", "Runes, page by page", "code.uitopbar.42", "ClickRuneCollection", {}, 20300},
        {"ElStoneCollection", "crystal", "Lamp glass, page by page", "code.uitopbar.63", "ClickElStoneCollection", {}, 20400},
        {"PetCollection", "heart", "Pets, page by page", "code.uitopbar.64", "ClickPetCollection", {}, 20500},
        {"Gotcha", "dice", "Draws", "ui.quicksub.draws", "ClickGotcha", {{"UIGotchaContextNotifier", {"GotchaFreePick"}}}, 31200},
        {"Shop", "shop", "Market", "code.uitopbar.4", "ClickShop", {{"UIShopContextNotifier", {"Shop", "ShopDiscount"}}}},
        {"SpecialShop", "crystal", "Amber", "GameResourceName_102", "ClickSpecialShop", {}},
        {"Package", "gift", "Packages", "code.uitopbar.36", "ClickPackage", {}},
        {"ActorScout",
         "friends",
         "At the table",
         "code.uitopbar.25",
         "ClickActorScout",
         {{"UIInnFreeInteractionContextNotifier", {"InnFreeInteraction"}}, {"UIInnRelationContextNotifier", {"InnRelation"}}},
         32400},
        {"SpecialQuest",
         "quest",
         "Inn quests",
         "code.uitopbar.52",
         "ClickSpecialQuest",
         {{"UISpecialQuestPackContextNotifier", {"AcceptableSpecialQuestPack", "CompletableSpecialQuestPack"}}},
         33100},
        {"StoryQuest", "book", "Heroes' stories", "code.uitopbar.55", "ClickStoryQuest", {}, 33100},
        {"AlchemyAndCook",
         "potion",
         "Kitchen and kettles",
         "code.uitopbar.53",
         "ClickAlchemyAndCook",
         {{"UIAlchemyContextNotifier", {"Alchemy"}}},
         32800},
        {"Expedition",
         "map",
         "Out on the road",
         "code.uitopbar.54",
         "ClickExpedition",
         {{"UINullContextNotifier", {"ExpeditionNormalMission", "ExpeditionAdventMission", "ExpeditionManorDefense"}}},
         33600},
        {"NormalMission", "quest", "Missions", "code.uitopbar.13", "ClickNormalMission", MissionBadges, 30700},
        {"AdventMission", "puppet", "Guest Nights", "code.uitopbar.17", "ClickAdventMission", {}, 31000},
        {"EventMission", "gift", "Festival nights", "code.uitopbar.43", "ClickEventMission", {}},
        {"ManorDefense", "home", "Manors", "code.uitopbar.44", "ClickManorDefense", {}, 33200},
        {"FlagPvpNormal", "arena", "Round Stage", "code.uitopbar.9", "ClickFlagPvpNormal", StageBadges, 30300},
        {"SurvivalPvp", "lock", "House of Shut Doors", "code.uitopbar.51", "ClickSurvivalPvp", {}, 33400},
        {"Plaza", "lantern", "The yard", "ui.quicksub.yard", "ClickRaidLobby", {}, 30500},
        {"RaidOffice",
         "shield",
         "Night Watch office",
         "code.uitopbar.35",
         "ClickRaidOffice",
         {{"UINullContextNotifier", {"RaidOfficeReward"}}},
         30500},
        {"Raid", "sword", "Raids", "code.uitopbar.18", "ClickRaid", {}, 30500},
        {"WorldBoss", "skull", "World boss", "code.uitopbar.47", "ClickWorldBoss", {{"UINullContextNotifier", {"WorldBoss"}}}, 33300},
        {"Achievement", "check", "Things done", "code.uitopbar.6", "ClickAchievement", TodayBadges, 30200},
        {"Attendance",
         "calendar",
         "Every day",
         "ui.quicksub.everyday",
         "ClickAttendance",
         {{"UINullContextNotifier", {"DailyReward"}}},
         32300},
        {"AdmobShop", "eye", "For watching", "ui.quicksub.adverts", "ClickAdmobShopPopup", {}},
        {"UnifiedEvent", "gift", "Festival", "ui.hub.festival", "ClickUnifiedEventReward", EventBadges},
        {"Friend", "friends", "Friends", "code.uitopbar.33", "ClickFriend", FriendBadges},
        {"Guild", "guild", "House yard", "code.uitopbar.38", "ClickGuild", GuildBadges, 30900},
        {"GuildMgr", "guild", "Our house", "code.uitopbar.39", "ClickGuildMgr", {}},
        {"GuildSquareMgr", "edit", "Dress the yard", "code.uitopbar.40", "ClickGuildSquareMgr", {}},
        {"GuildRanking", "trophy", "Standing", "ui.quickmenu.ranking", "ClickGuildRanking", {}},
        {"GuildRankReward", "gift", "For our standing", "ui.quicksub.rankreward", "ClickGuildRankReward", {}},
        {"GuildMemberWeeklyAchievement",
         "calendar",
         "This week",
         "ui.quicksub.week",
         "ClickGuildMemberWeeklyAchievement",
         {{"UINullContextNotifier", {"AchievementGuildMember"}}}},
        {"GuildAchievement",
         "check",
         "Things done",
         "code.uitopbar.6",
         "ClickGuildAchievement",
         {{"UINullContextNotifier", {"AchievementGuild"}}}},
        {"GuildWar", "guild", "House war", "code.uitopbar.56", "ClickGuildWar", {{"UINullContextNotifier", {"GuildWarOffense"}}}, 30900},
        {"GuildWarFortress",
         "home",
         "The fort",
         "code.uitopbar.58",
         "ClickGuildWarFortress",
         {{"UINullContextNotifier", {"GuildWarFortress"}}},
         30900},
        {"GuildWarMgr", "shield", "Tomorrow's guards", "code.uitopbar.57", "ClickGuildWarMgr", {}, 30900},
        {"Adventure", "map", "The road", "code.uitopbar.11", "ClickAdventure", {}},
        {"Camp", "home", "Camp", "ui.quicksub.camp", "ClickCamp", {}},
    };
    std::string configs, unlocks;
    for (const Entry& entry : entries) {
        // All rows are made at the same place on purpose: the grid sets them one below the other,
        // and shifting them here as well would be of no use.
        const Area area{852, 138, Width, Height};
        Node& row = grid.Add(entry.type, area);
        // The widget is on the row, above button and lock, so that the path given as "fadeIn"
        // fades both together.
        row.With("UIWidget").Set("width", int(Width)).Set("height", int(Height));
        Node& ground = brush.Sprite(row, "Ground", area, "button-secondary");
        ground.With("UICollider");
        ground.With("UIButton").Set("pressedSprite", "button-secondary-pressed").Set("disabledSprite", "button-disabled");
        ground.With("UIQuickWay").Set("way", entry.method);
        Brush::Bind(*ground.Find("UIButton"), "OnClick", root, "UIQuickSubMenu", entry.method);
        brush.Sign(ground, {area.x + 20, area.y + 15, 28, 28}, entry.sign, "night.accent");
        // The caption ends at 62 + 264 = 326, before the arrow at 340. That of the lock below may
        // be 26 longer, because it has no arrow beside it.
        brush.Label(ground, "Label", {area.x + 62, area.y, Width - 116, Height - 5}, entry.caption,
                    {.size = 22, .face = Face::Bold, .color = "onButton.secondary", .key = entry.key});
        Node& open = ground.Add("Open", area);
        brush.Sign(open, {area.x + Width - 40, area.y + 18, 22, 22}, "right", "night.muted");
        // The width is given 4 larger than the row's, which moves the dot outwards: it ends at
        // 1242, 10 beyond the row.
        AddBadges(brush, open, {area.x, area.y, Width + 4, Height}, entry.badges);
        configs += (configs.empty() ? "" : ",") + (R"({"type":")" + std::string(entry.type)) + R"(","fadeIn":")" + row.Path() + "\"}";
        // Ends the work for a row without a condition, so whatever is meant for all rows must
        // stand above this line.
        if (!entry.unlock) continue;
        // A lock lies over the button, and says what is missing.
        Node& info = row.Add("Unlock", area);
        // At depth 10 the ground of the lock covers the button and also its badge, which has 5 and
        // 6; sign and caption need 11 to be seen on it. Its own collider takes the tap, so that
        // the button beneath isn't pressed.
        Node& locked = brush.Sprite(info, "Locked", area, "button-disabled");
        locked.Find("UISprite")->Set("depth", 10);
        locked.With("UICollider");
        locked.With("UIButton");
        brush.Sign(locked, {area.x + 20, area.y + 15, 28, 28}, "lock", "onButton.disabled").Find("UISprite")->Set("depth", 11);
        brush
            .Label(locked, "Label", {area.x + 62, area.y, Width - 90, Height - 5}, entry.caption,
                   {.size = 22, .face = Face::Bold, .color = "onButton.disabled", .key = entry.key})
            .Find("UILabel")
            ->Set("depth", 11);
        // The click goes to UIUnlockInfo on the parent, which gets that component in the next
        // statement; the binding names it by its class.
        Brush::Bind(*locked.Find("UIButton"), "OnClick", info, "UIUnlockInfo", "ShowLockedAlert");
        // The component is on the parent and not on the lock itself: the parent stays active and
        // can switch the lock on when IfIsLocked holds.
        info.With("UIUnlockInfo")
            .SetJson("switchers", R"([{"condition":"IfIsLocked","targets":[")" + locked.Path() + R"("],"actives":[true]}])");
        locked.isActive = false;
        // Several rows may wait for the same number: Plaza, RaidOffice and Raid all have 30500.
        // Each still gets an entry of its own, since each has its own lock to show.
        unlocks +=
            (unlocks.empty() ? "" : ",") + (R"({"unlockId":)" + std::to_string(entry.unlock)) + R"(,"unlockInfo":")" + info.Path() + "\"}";
    }
    menu.SetJson("menuConfigs", "[" + configs + "]").SetJson("unlockConfigs", "[" + unlocks + "]");
    menu.Set("fadeInInterval", 0.03).Set("fadeInTime", 0.16);

    // Where the law asks for it.
    Node& law = brush.Button(column, "Law", {852, 640, Width, 52}, "quiet", "Who sells this", "info", 20, "ui.quicksub.law");
    // The button belongs to the column and not to the grid, so it keeps its place at 640 instead
    // of being set among the rows. Six rows end at 138 + 5 * 74 + 64 = 572, above it.
    Brush::Bind(*law.Find("UIButton"), "OnClick", root, "UIQuickSubMenu", "ClickCommercialLaw");
    // Hidden until the menu, which gets the node as stateCommercialLaw, shows it.
    law.isActive = false;
    menu.Set("stateCommercialLaw", law);
    return root.ToJson();
}

}  // namespace

// The three trees are built independently, so their order doesn't matter. A template already
// stored under one of these names is replaced.
void MakeHubTemplates(const Brush& brush, MadeTemplates& made) {
    made["ui/prefab/TopBar"] = TopBar(brush);
    made["ui/prefab/QuickMenu"] = QuickMenu(brush);
    made["ui/prefab/QuickSubMenu"] = QuickSubMenu(brush);
}

}  // namespace content
