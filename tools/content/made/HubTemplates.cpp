#include "tools/content/made/HubTemplates.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};
constexpr double RoundSize = 64, BarHeight = 44;

/// Follows its side of a wide window.
Node& Side(Node& on, const char* name, const char* side) {
    Node& node = on.Add(name, Screen);
    node.With("WideScreenAlignedObject").Set("side", side);
    return node;
}

/// Text that stands on a scene.
Node& Caption(const Brush& brush, Node& on, const char* name, Area area, const char* text, TextLook look) {
    Node& label = brush.Label(on, name, area, text, look);
    label.Find("UILabel")->Set("outlineColor", brush.ColorOf("outline"));
    return label;
}

/// What a badge counts, and about what: the class of its context.
struct Badge {
    const char* type;                   // "UINullContextNotifier"
    std::vector<const char*> counts;
};

std::string Names(const std::vector<const char*>& names) {
    std::string json = "[";
    for (const char* name : names) json += (json.size() > 1 ? ",\"" : "\"") + std::string(name) + "\"";
    return json + "]";
}

/// The red dot at the upper right of a button. Badges about other things count towards the first.
void AddBadges(const Brush& brush, Node& on, Area button, const std::vector<Badge>& badges, bool withNumber = true) {
    if (badges.empty()) return;
    const Area area{button.x + button.width - 20, button.y - 5, 26, 26};
    Node& notifier = on.Add("Notifier", area);
    Node& dot = notifier.Add("Dot", area);
    Node& ground = brush.Sprite(dot, "Ground", area, "badge");
    ground.Find("UISprite")->Set("depth", 5);
    Node::Component& first = notifier.With(badges[0].type).Set("useDefaultContext", true).SetJson("types", Names(badges[0].counts));
    first.Set("target", dot);
    if (withNumber) {
        Node& number = brush.Label(dot, "Number", area, "", {.size = 18, .face = Face::Bold, .color = "onButton.danger", .at = "Center", .isFixed = false});
        number.Find("UILabel")->Set("depth", 6);
        first.Set("countLabel", number);
    }
    dot.isActive = false;
    for (size_t i = 1; i < badges.size(); ++i)
        notifier.Add("More", area).With(badges[i].type).Set("useDefaultContext", true).SetJson("types", Names(badges[i].counts));
}

const std::vector<Badge> HeroBadges{{"UIActorContextNotifier",
                                     {"ActorEnchantable", "ActorEvolvable", "ActorSkillLevelUp", "ActorAttributeLevelUp", "ActorAwakening", "ActorAwkSkill"}}};
const std::vector<Badge> BagBadges{{"UIItemContextNotifier", {"EquipNew", "RuneNew", "ElStoneNew", "PetNew"}}};
const std::vector<Badge> ForgeBadges{{"UIItemCraftContextNotifier", {"ItemCraft"}}};
const std::vector<Badge> ShopBadges{{"UIShopContextNotifier", {"Shop", "ShopDiscount"}}, {"UIGotchaContextNotifier", {"GotchaFreePick"}}};
const std::vector<Badge> GuildBadges{{"UINullContextNotifier", {"AchievementGuild", "AchievementGuildMember", "GuildWarOffense", "GuildWarFortress"}},
                                     {"UIGuildChatContextNotifier", {"GuildChat"}}};
const std::vector<Badge> StageBadges{{"UIFlagPvpContextNotifier", {"FlagPvp"}}, {"UINullContextNotifier", {"SurvivalPvp"}}};
const std::vector<Badge> InnBadges{{"UIInnFreeInteractionContextNotifier", {"InnFreeInteraction"}},
                                   {"UIInnRelationContextNotifier", {"InnRelation"}},
                                   {"UISpecialQuestPackContextNotifier", {"AcceptableSpecialQuestPack", "CompletableSpecialQuestPack"}},
                                   {"UIAlchemyContextNotifier", {"Alchemy"}}};
const std::vector<Badge> TodayBadges{{"UINullContextNotifier",
                                      {"AchievementDaily", "AchievementWeekly", "AchievementAdventure", "AchievementGrowing", "DailyReward"}}};
const std::vector<Badge> EventBadges{{"UIUnifiedEventContextNotifier", {"UnifiedEvent"}}};
const std::vector<Badge> MailBadges{{"UIMailContextNotifier", {"MailOpened"}}};
const std::vector<Badge> FriendBadges{{"UIFriendContextNotifier", {"Friendship", "FriendIvite", "FriendCommonReward"}}};
const std::vector<Badge> MissionBadges{{"UIMissionSetContextNotifier", {"Mission"}},
                                       {"UINullContextNotifier", {"ExpeditionNormalMission", "ExpeditionAdventMission", "ExpeditionManorDefense"}}};
const std::vector<Badge> RaidBadges{{"UINullContextNotifier", {"RaidOfficeReward", "WorldBoss"}}};

/// A round button with its name under it. The whole column can be touched.
Node& RoundWithName(const Brush& brush, Node& on, const char* name, double x, double y, const char* sign, const char* caption, const char* key,
                    const std::vector<Badge>& badges = {}) {
    const Area face{x, y, RoundSize, RoundSize + 4};
    Node& button = brush.RoundButton(on, name, face, sign);
    Caption(brush, button, "Label", {x - 22, y + 72, RoundSize + 44, 24}, caption, {.size = 18, .face = Face::Bold, .at = "Center", .key = key});
    button.Find("UICollider")->Set("fitsWidget", false).SetJson("center", "[0,-14]").SetJson("size", "[88,104]");
    AddBadges(brush, button, face, badges);
    return button;
}

// ---- the camp ----

std::string CampView(const Brush& brush) {
    Node root("CampView", Screen, game::LayerUi);
    Node::Component& view = root.With("CampView");
    root.With("UIPanel");
    root.With("UIQuickWays");
    root.With("UIPopupOpener");
    const auto bind = [&](Node& button, const char* type, const char* method) { Brush::Bind(*button.Find("UIButton"), "OnClick", root, type, method); };

    Node& shade = brush.Sprite(root, "Shade", {0, 560, 1280, 160}, "shade-bottom");
    shade.With("WideScreenAlignedObject").Set("side", "StretchWidgetMax");
    shade.Find("UISprite")->Set("depth", -2);

    std::string slides;
    const auto slide = [&](Node& node, const char* from) {
        node.With("UISlide").SetJson("from", from).Set("_slideIn", true).Set("duration", 0.24);
        slides += (slides.empty() ? "\"" : ",\"") + node.Path() + "\"";
    };

    // ---- below: where one goes every day ----
    Node& ways = Side(root, "Ways", "LeftSafe").Add("Row", Screen);
    const struct {
        const char *name, *sign, *caption, *key, *method;
        const std::vector<Badge>& badges;
    } doors[] = {
        {"Heroes", "hero", "Heroes", "ui.hub.heroes", "ClickGrowth", HeroBadges},  {"Bag", "bag", "Bag", "ui.hub.bag", "ClickBag", BagBadges},
        {"Forge", "forge", "Forge", "ui.hub.forge", "ClickEquipForge", ForgeBadges}, {"Market", "shop", "Market", "ui.hub.market", "ClickShop", ShopBadges},
        {"House", "guild", "House", "ui.hub.house", "ClickGuild", GuildBadges},      {"Stage", "arena", "Stage", "ui.hub.stage", "ClickFlagPvpNormal", StageBadges},
        {"Inn", "inn", "Inn", "ui.hub.inn", "ClickSpecialQuest", InnBadges},
    };
    double x = 30;
    for (const auto& door : doors) {
        bind(RoundWithName(brush, ways, door.name, x, 618, door.sign, door.caption, door.key, door.badges), "UIQuickWays", door.method);
        x += 92;
    }
    bind(RoundWithName(brush, ways, "Menu", x, 618, "menu", "More", "ui.hub.more"), "CampView", "ShowQuickMenu");
    slide(ways, "[0,-140,0]");

    // ---- at the right: what is on ----
    Node& today = Side(root, "Today", "RightSafe").Add("Column", Screen);
    bind(RoundWithName(brush, today, "Today", 1188, 120, "calendar", "Today", "ui.hub.today", TodayBadges), "UIQuickWays", "ClickAchievement");
    bind(RoundWithName(brush, today, "Festival", 1188, 226, "gift", "Festival", "ui.hub.festival", EventBadges), "UIQuickWays",
         "ClickUnifiedEventReward");
    bind(RoundWithName(brush, today, "Packages", 1188, 332, "crystal", "Packages", "ui.hub.packages"), "CampView", "GoToPackageShop");
    Node& season = today.Add("Season", Screen);
    bind(RoundWithName(brush, season, "Pass", 1096, 120, "star", "Season", "ui.hub.season", {{"UISeasonPassContextNotifier", {"SeasonPass"}}}), "CampView",
         "ShowSeasonPass");
    season.isActive = false;
    view.SetJson("seasonPassBtnSwitcher", R"({"configs":[{"op":"OnTrue","target":")" + season.Path() + "\"}]}");
    slide(today, "[180,0,0]");

    // ---- the way out, and what the others say ----
    Node& out = Side(root, "Out", "RightSafe").Add("Corner", Screen);
    const Area face{992, 612, 260, 80};
    Node& glow = brush.Sprite(out, "Glow", face.Inset(-2), "button-glow");
    glow.Find("UISprite")->Set("depth", -1);
    glow.With("UITween").Set("property", "Alpha").SetJson("from", "[0.85,0,0]").SetJson("to", "[1,0,0]").Set("seconds", 1.3).Set("ease", "InOutSine").Set("repeat", "ThereAndBack");
    Node& go = brush.Sprite(out, "SetOut", face, "button-primary");
    go.With("UICollider");
    go.With("UIButton").Set("pressedSprite", "button-primary-pressed").Set("sound", 208);
    brush.Sprite(go, "Sign", {1046, 632, 34, 34}, "sign-lantern-large", "onButton.primary");
    brush.Label(go, "Label", {1092, 612, 150, 74}, "Set out", {.size = 30, .face = Face::Display, .color = "onButton.primary", .key = "ui.hub.setout"});
    bind(go, "UIQuickWays", "ClickAdventure");
    slide(out, "[0,-200,0]");

    view.SetJson("exclusiveHidingSlides", "[" + slides + "]");
    return root.ToJson();
}

// ---- the top bar ----

struct Purse {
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
    Node::Component& money = on.With("UIMoney");
    for (const Purse& purse : Purses) {
        const Area area{x, 28, withNames ? purse.wide : purse.narrow, BarHeight};
        Node& ground = brush.Sprite(on, purse.name, area, "night-soft");
        ground.With("UICollider");
        ground.With("UIButton");
        Brush::Bind(*ground.Find("UIButton"), "OnClick", on, "UIMoney", purse.buy);
        brush.Sprite(ground, "Picture", {area.x + 6, area.y + 1, 42, 42}, purse.picture);
        double left = area.x + 54;
        if (withNames) {
            brush.Label(ground, "Name", {left, area.y, 90, BarHeight}, purse.caption, {.size = 18, .color = "night.muted", .key = purse.key});
            left += brush.Width(purse.caption, 18, Face::Regular) + 10;
        }
        money.Set(purse.label, brush.Label(ground, "Amount", {left, area.y, area.x + area.width - 38 - left, BarHeight}, "",
                                           {.face = Face::Bold, .isFixed = false}));
        brush.Sign(ground, {area.x + area.width - 32, area.y + 12, 20, 20}, "plus", "night.accent");
        x += area.width + 12;
    }
}

/// Who plays: his hero, his level and how far it is to the next.
Node& CompanyPlate(const Brush& brush, Node& on) {
    Node& plate = brush.Sprite(on, "Company", {62, 26, 282, 54}, "night-soft");
    plate.With("UICollider");
    plate.With("UIButton");
    const Area face{24, 16, 76, 76};
    brush.Sprite(plate, "Disc", face, "disc");
    Node& picture = brush.Picture(plate, "Face", face.Inset(2), "");
    picture.Find("UITexture")->Set("round", true).SetJson("uvRect", "[0.17,0.04,0.66,0.6]").Set("depth", 1);
    brush.Sprite(plate, "Ring", face, "ring-portrait").Find("UISprite")->Set("depth", 2);
    Node& level = brush.Label(plate, "Level", {112, 30, 90, 28}, "", {.face = Face::Bold, .color = "night.accent", .isFixed = false});
    Node& name = brush.Label(plate, "Name", {194, 30, 142, 28}, "", {.size = 18, .color = "night.muted", .isFixed = false});
    Node& bar = brush.Gauge(plate, "Growth", {112, 60, 212, 18}, "fill-amber", 0);
    Node::Component& info = plate.With("UITeamInfoAuto");
    info.Set("texLeaderPortrait", picture).Set("barExp", bar);
    info.SetJson("labelFormatters", R"([{"key":"ui.topbar.level","args":["Level"],"label":")" + level.Path() +
                                        R"("},{"fmt":"{0}","args":["Name"],"label":")" + name.Path() + R"("}])");
    return plate;
}

std::string TopBar(const Brush& brush) {
    Node root("TopBar", Screen, game::LayerUi);
    root.With("UIPanel").Set("depth", 60);
    Node::Component& bar = root.With("UITopBar");
    root.With("UISlide").SetJson("from", "[0,120,0]").Set("_slideIn", true).Set("duration", 0.24);
    root.With("UIPopupOpener");
    Node& shade = brush.Sprite(root, "Shade", {0, 0, 1280, 130}, "shade-top");
    shade.With("WideScreenAlignedObject").Set("side", "StretchWidgetMax");
    shade.Find("UISprite")->Set("depth", -1);

    Node& portrait = root.Add("Portrait", Screen);
    Node& left = Side(portrait, "Left", "LeftSafe");
    Brush::Bind(*CompanyPlate(brush, left).Find("UIButton"), "OnClick", root, "UITopBar", "MoveToTeamView");
    AddPurses(brush, Side(portrait, "Money", "LeftSafe"), 361, true);
    Node& right = Side(portrait, "Right", "RightSafe");
    const Area mail{1132, 20, 56, 60}, options{1200, 20, 56, 60};
    Node& letters = brush.RoundButton(right, "Mail", mail, "mail");
    AddBadges(brush, letters, mail, MailBadges);
    Brush::Bind(*letters.Find("UIButton"), "OnClick", root, "UIPopupOpener", "ShowMailBox");
    Brush::Bind(*brush.RoundButton(right, "Options", options, "settings").Find("UIButton"), "OnClick", root, "UIPopupOpener", "ShowOptionPopup");

    Node& backable = root.Add("Backable", Screen);
    Node& heading = Side(backable, "Heading", "LeftSafe");
    Brush::Bind(*brush.RoundButton(heading, "Back", {24, 14, 56, 60}, "back").Find("UIButton"), "OnClick", root, "UITopBar", "BackToPrev");
    const Node& title = brush.Label(heading, "Title", {96, 14, 560, 56}, "", {.size = 36, .face = Face::Display, .isFixed = false});
    Node& money = Side(backable, "Money", "RightSafe");
    AddPurses(brush, money, 700, false);
    backable.isActive = false;

    bar.SetJson("defaultContext", R"({"contextType":"Backable","target":"Backable","labelName":")" + title.Path() + "\"}");
    bar.SetJson("contexts", R"([{"contextType":"Portrait","target":"Portrait","types":["CampView"]}])");
    return root.ToJson();
}

}  // namespace

void MakeHubTemplates(const Brush& brush, MadeTemplates& made) {
    made["ui/prefab/CampView"] = CampView(brush);
    made["ui/prefab/TopBar"] = TopBar(brush);
}

}  // namespace content
