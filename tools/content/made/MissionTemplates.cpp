/*
 * Builds the prefabs of the mission screens as trees of nodes and stores each one as JSON under
 * its path. Each builder starts with a root node, lets the Brush draw sprites and labels at places
 * worked out from a few areas, and ties these nodes to the fields of components through Set, Bind
 * or small JSON texts made by the helpers. Texts that the game fills begin empty. The views name
 * the card, degree, reward and tooltip prefabs by path, so those strings must match the keys in
 * MakeMissionTemplates.
 */
#include "tools/content/made/MissionTemplates.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

// The whole screen. Nodes that only hold others together, such as "Strength" and "Squad", get this
// area too, so it says nothing about where their contents lie.
constexpr Area Screen{0, 0, 1280, 720};

/// A label that the game fills from a format: the values it takes, and when.
std::string Filled(const Node& label, const char* key, const std::vector<std::string>& values, const char* when = "Always") {
    // The label is named by its path, so it must already hang in the tree. `key`, `when` and the
    // path go in unescaped and must hold no quotes or backslashes.
    return std::string(R"({"key":")") + key + R"(","args":)" + ListOf(values) + R"(,"condition":")" + when + R"(","label":")" +
           label.Path() + "\"}";
}
std::string Joined(std::initializer_list<std::string> entries) {
    std::string json;
    for (const std::string& entry : entries) json += (json.empty() ? "" : ",") + entry;
    return "[" + json + "]";
}
// Either side may be null and is then left out: ByBool(&strength) yields one config for OnTrue and
// nothing for OnFalse.
std::string ByBool(const Node* onTrue, const Node* onFalse = nullptr) {
    std::string json;
    for (const auto& [op, node] : {std::pair{"OnTrue", onTrue}, std::pair{"OnFalse", onFalse}})
        if (node) json += std::string(json.empty() ? "" : ",") + R"({"op":")" + op + R"(","target":")" + node->Path() + R"("})";
    return R"({"configs":[)" + json + "]}";
}

/// A night between two lamps, and whoever stands there.
Node& Stage(const Brush& brush, Node& on, Area area) {
    // Depth 1 for the night and 2 for the host keeps whoever stands there in front. The host is
    // returned with an empty picture, for the caller to tie to `textureHost`.
    Node& night = brush.Picture(on, "Night", area, "look/stage.png");
    night.Find("UITexture")->Set("depth", 1);
    Node& host = brush.Figure(on, "Host", {area.x, area.y + 8, area.width, area.height - 12}, "");
    host.Find("UITexture")->Set("depth", 2);
    return host;
}

// ---- the missions ----

constexpr int Upgrade = 600;  // a sound
// The grid in NormalMissionView counts on this size: its cells of 300 by 576 leave 16 between
// cards.
constexpr Area Card{0, 0, 284, 560};

// From the top: the stage down to 272, name, task and reward down to 436, and from 456 to 540 a
// foot with room for one of four states.
std::string MissionCard(const Brush& brush) {
    Node root("Mission", Card);
    root.With("UIWidget").Set("width", int(Card.width)).Set("height", int(Card.height));
    root.With("UICollider");
    root.With("UIToggle");
    Node::Component& info = root.With("UIMissionListElem");
    brush.Sprite(root, "Ground", Card, "night");
    const Area window{Card.x + 8, Card.y + 8, Card.width - 16, 264};
    info.Set("textureHost", Stage(brush, root, window));

    // Every label made here is filled by the game, so `isFixed` is cleared in one place; `look` is
    // a copy, and the caller's stays as it was.
    const auto label = [&](const char* name, double y, double height, TextLook look) -> Node& {
        look.isFixed = false;
        return brush.Label(root, name, {Card.x + 22, Card.y + y, Card.width - 44, height}, "", look);
    };
    const Node& name = label("Name", 286, 40, {.size = 28, .face = Face::Display});
    const Node& task = label("Task", 330, 54, {.at = "TopLeft", .lines = 2});
    brush.Sign(root, {Card.x + 22, Card.y + 397, 24, 24}, "gift", "night.accent");
    info.Set("labelMissionRewardDesc", brush.Label(root, "Reward", {Card.x + 54, Card.y + 384, Card.width - 76, 52}, "",
                                                   {.size = 18, .color = "night.muted", .lines = 2, .isFixed = false}));

    // What stands at the foot depends on whether one can go.
    const Area foot{Card.x + 16, Card.y + 456, Card.width - 32, 84};
    // All four lie on the same foot and begin inactive, so that none covers another before a state
    // is chosen through `stateContexts`.
    const auto state = [&](const char* of, const char* sign, const char* color) -> Node& {
        Node& node = brush.Sprite(root, of, foot, "night-soft");
        brush.Sign(node, {foot.x + 14, foot.y + 30, 24, 24}, sign, color);
        node.isActive = false;
        return node;
    };
    const Area words{foot.x + 50, foot.y + 6, foot.width - 62, foot.height - 12};
    Node& open = state("Open", "lantern", "night.accent");
    Node& tries = brush.Label(open, "Tries", words, "", {.size = 22, .face = Face::Bold, .isFixed = false});
    Node& locked = state("Locked", "lock", "night.muted");
    Node& why = brush.Label(locked, "Why", words, "", {.size = 18, .color = "night.muted", .lines = 3, .isFixed = false});
    Node& shut = state("Shut", "clock", "night.muted");
    const Node& opens = brush.Label(shut, "Opens", words, "Not now", {.color = "night.muted", .lines = 2, .key = "ui.mission.notnow"});
    Node& rests = state("Rests", "clock", "night.accent");
    const Node& ready = brush.Label(rests, "Ready", words, "", {.lines = 2, .isFixed = false});

    // `time` is the label for the remaining time; a null leaves the field out, as for the open and
    // the locked state.
    const auto context = [](const char* of, const Node& node, const Node* time) {
        return std::string(R"({"state":")") + of + R"(","objState":")" + node.Path() + "\"" +
               (time ? R"(,"labelRemainedTime":")" + time->Path() + "\"" : std::string()) + "}";
    };
    // The first word is the state's name, which can differ from the node's: "WaitOpen" goes with
    // "Shut" and "WaitCoolTime" with "Rests".
    info.SetJson("stateContexts", Joined({context("Open", open, nullptr), context("Locked", locked, nullptr),
                                          context("WaitOpen", shut, &opens), context("WaitCoolTime", rests, &ready)}));
    // `opens` has no entry here: it has its own text, "Not now", and is handed over only as the
    // time label above.
    info.SetJson("labelFormatters",
                 Joined({Filled(name, "ui.mission.plain", {"Name"}), Filled(task, "ui.mission.plain", {"DescShort"}),
                         Filled(tries, "ui.mission.tries", {"RemainedBattleCnt", "MaxBattleCnt"}),
                         Filled(why, "ui.mission.plain", {"UnlockDesc"}), Filled(ready, "code.uimissioninfo.1", {"RemainedWaitTime"})}));
    return root.ToJson();
}

std::string NormalMissionView(const Brush& brush) {
    Node root("NormalMissionView", Screen, game::LayerUi);
    root.With("UIPanel");
    Node::Component& view = root.With("NormalMissionView");
    brush.Backdrop(root);
    Node& list = root.Add("Missions", Screen);
    // Half a card in from the corner, as the cards lie centred on their cells: 48 + 142 = 190 and
    // 104 + 280 = 384 put the first card's corner at 48, 104.
    Node& grid = list.Add("Grid", {48 + Card.width / 2, 104 + Card.height / 2, 0, 0});
    // Four cells of 300 less the last gap of 16 are 1184 wide, which leaves 48 on either side of
    // the 1280.
    grid.With("UIGrid").Set("cellWidth", 300).Set("cellHeight", 576).Set("perLine", 4).Set("pivot", "TopLeft");
    // The prefab's path is a key in MakeMissionTemplates; if one changes, the other must too.
    Node::Component& missions =
        list.With("UIMissionList").Set("cont", grid).Set("contElemPrefab", "_Prefab/MissionCard").Set("selectMode", "EventSelect");
    Brush::Bind(missions, "SelectedEvent", root, "NormalMissionView", "OnSelectedMissionElem");
    view.Set("missionList", list);
    return root.ToJson();
}

// ---- one mission ----

std::string DegreeRow(const Brush& brush) {
    // As wide as a cell of the grid in NormalMissionEntryView and 12 lower than its 74, which is
    // the gap between rows.
    const Area area{0, 0, 210, 62};
    Node root("Degree", area);
    root.With("UIWidget").Set("width", int(area.width)).Set("height", int(area.height));
    root.With("UICollider");
    Node::Component& info = root.With("UIDegreeListElem");
    brush.Sprite(root, "Ground", area, "button-paper");
    // A negative inset grows the area: the ring is 218 by 70 and reaches 4 beyond the row on every
    // side.
    Node& on = brush.Sprite(root, "On", area.Inset(-4), "ring-choice");
    root.With("UIToggle").Set("mark", on);
    const Node& name =
        brush.Label(root, "Name", {18, 0, 130, 58}, "", {.size = 22, .face = Face::Bold, .color = "paper.text", .isFixed = false});
    const Area mark{166, 16, 26, 26};
    // The lock and all three stars share one spot. The stars hang under "Unlocked", so they come
    // and go with it, and the lock stands outside it.
    Node& locked = brush.Sign(root, mark, "lock", "paper.muted");
    Node& unlocked = root.Add("Unlocked", area);
    Node& none = brush.Sign(unlocked, mark, "star-empty", "paper.muted");
    Node& some = brush.Sign(unlocked, mark, "star", "paper.muted");
    Node& all = brush.Sign(unlocked, mark, "star", "paper.accent");
    info.Set("stateLocked", locked).Set("stateUnlocked", unlocked).Set("starNull", none).Set("starSilver", some).Set("starGold", all);
    info.SetJson("labelFormatters", Joined({Filled(name, "ui.mission.plain", {"Name"})}));
    // The lock is seen once more, then falls off.
    info.SetJson("frontFxVarying", R"([{"method":"ActivateStateLock"},{"method":"ActivateStateUnlock","startTime":0.7},)"
                                   R"({"method":"PlaySound","startTime":0.7,"soundType":)" +
                                       std::to_string(Upgrade) + "}]");
    return root.ToJson();
}

std::string RewardTile(const Brush& brush) {
    // The cells for it are 224 by 66, which leaves 12 beside and 10 below each tile.
    const Area area{0, 0, 212, 56};
    Node root("Reward", area);
    root.With("UIWidget").Set("width", int(area.width)).Set("height", int(area.height));
    root.With("UICollider");
    root.With("UIDragForwarder");
    brush.Sprite(root, "Ground", area, "paper-plain");
    const Node& icon = brush.Sprite(root, "Icon", {8, 6, 44, 44}, "Item_Icon_Gold");
    const Node& name = brush.Label(root, "Name", {60, 4, 144, 26}, "", {.size = 18, .color = "paper.muted", .isFixed = false});
    const Node& amount = brush.Label(root, "Amount", {60, 27, 144, 26}, "", {.face = Face::Bold, .color = "paper.text", .isFixed = false});
    root.With("UIRewardGenInfo").Set("spriteIcon", icon).Set("labelName", name).Set("labelAmount", amount);
    return root.ToJson();
}

std::string RewardTooltip(const Brush& brush) {
    // The description gets a sheet of its own, 4 below the first: 280 + 80 + 4 = 364.
    const Area area{480, 280, 340, 80}, below{480, 364, 340, 78};
    Node root("UIRewardGenInfoTooltip", area, game::LayerPopup);
    // A touch anywhere closes it.
    root.With("UICollider").Set("fitsWidget", false).SetJson("size", "[3200,1440]");
    Node& ground = brush.Sprite(root, "Ground", area, "tooltip");
    const Node& icon = brush.Sprite(ground, "Icon", {area.x + 16, area.y + 14, 52, 52}, "Item_Icon_Gold");
    const Node& name = brush.Label(ground, "Name", {area.x + 80, area.y + 12, area.width - 96, 28}, "",
                                   {.face = Face::Bold, .color = "night.accent", .isFixed = false});
    const Node& amount = brush.Label(ground, "Amount", {area.x + 80, area.y + 40, area.width - 96, 26}, "", {.isFixed = false});
    // Hangs on the root and not on `ground`, so `rootDesc` can be switched without touching the
    // rest.
    Node& more = brush.Sprite(root, "More", below, "tooltip");
    const Node& about = brush.Label(more, "About", below.Inset(14), "", {.size = 18, .at = "TopLeft", .lines = 2, .isFixed = false});
    // The same component as on the reward tile, with the description and its sheet added.
    ground.With("UIRewardGenInfo")
        .Set("spriteIcon", icon)
        .Set("labelName", name)
        .Set("labelAmount", amount)
        .Set("labelDesc", about)
        .Set("rootDesc", more);
    root.With("UIRewardGenInfoTooltip").Set("rewardGenInfo", ground);
    Brush::Bind(*root.Find("UICollider"), "Clicked", root, "UIRewardGenInfoTooltip", "DestroySelf");
    return root.ToJson();
}

/// A fact on paper: sign, what it is, and its value, which is returned.
Node& Fact(const Brush& brush, Node& on, Area area, const char* sign, const char* caption, const char* key) {
    // `caption` is both the node's name and the text to show, so a change of the words renames the
    // node too.
    Node& ground = brush.Sprite(on, caption, area, "paper-plain");
    brush.Sign(ground, {area.x + 12, area.y + (area.height - 24) / 2, 24, 24}, sign, "paper.accent");
    brush.Label(ground, "Caption", {area.x + 46, area.y, 100, area.height}, caption, {.size = 18, .color = "paper.muted", .key = key});
    return brush.Label(ground, "Value", {area.x + 120, area.y, area.width - 134, area.height}, "",
                       {.face = Face::Bold, .color = "paper.text", .at = "Right", .isFixed = false});
}

std::string NormalMissionEntryView(const Brush& brush) {
    Node root("NormalMissionEntryView", Screen, game::LayerUi);
    root.With("UIPanel");
    Node::Component& view = root.With("NormalMissionEntryView");
    // Takes only nodes that already have a UIButton, since Find looks for it and the result is
    // dereferenced.
    const auto bind = [&](Node& button, const char* method) {
        Brush::Bind(*button.Find("UIButton"), "OnClick", root, "NormalMissionEntryView", method);
    };
    brush.Backdrop(root);

    // ---- who asks for help, and with what ----
    const Area picture{24, 92, 400, 604};
    Node& asked = brush.Sprite(root, "Asked", picture, "night");
    Node::Component& info = asked.With("UIMissionInfo");
    info.Set("textureHost", Stage(brush, asked, {picture.x + 8, picture.y + 8, picture.width - 16, 384}));
    const Area below{picture.x + 24, picture.y + 404, picture.width - 48, 184};
    view.Set("labelModelName", brush.Label(asked, "Host", {below.x, below.y, below.width, 32}, "",
                                           {.size = 22, .face = Face::Bold, .color = "night.accent", .isFixed = false}));
    const Node& desc =
        brush.Label(asked, "Desc", {below.x, below.y + 36, below.width, 84}, "", {.at = "TopLeft", .lines = 3, .isFixed = false});
    const Node& tries = brush.Label(asked, "Tries", {below.x, below.y + 124, below.width, 28}, "", {.face = Face::Bold, .isFixed = false});
    view.Set("labelRemainedmissionEntryCountInitTime", brush.Label(asked, "Next", {below.x, below.y + 152, below.width, 26}, "",
                                                                   {.size = 18, .color = "night.muted", .isFixed = false}));
    info.SetJson("labelFormatters", Joined({Filled(desc, "ui.mission.plain", {"Desc"}),
                                            Filled(tries, "ui.mission.tries", {"RemainedBattleCnt", "MaxBattleCnt"})}));
    view.Set("missionInfo", asked);

    // ---- how hard ----
    const Area sheet{440, 92, 816, 604};
    Node& paper = brush.Sprite(root, "Sheet", sheet, "paper");
    bind(brush.RoundButton(paper, "Easier", {sheet.x + 28, sheet.y + 24, 52, 56}, "left"), "OnPrevHigherDegreeSelected");
    view.Set("labelDifficultyName",
             brush.Label(paper, "Difficulty", {sheet.x + 84, sheet.y + 24, 106, 52}, "",
                         {.size = 24, .face = Face::Display, .color = "paper.text", .at = "Center", .isFixed = false}));
    bind(brush.RoundButton(paper, "Harder", {sheet.x + 194, sheet.y + 24, 52, 56}, "right"), "OnNextHigherDegreeSelected");
    // The height shows five rows of 74 and part of a sixth (5 x 74 = 370), and the scroll view
    // moves the rest.
    const Area ladder{sheet.x + 30, sheet.y + 104, 210, 400};
    Node& scroll = brush.ScrollView(paper, "Scroll", {ladder.x, ladder.y, ladder.width + 16, ladder.height});
    Node& steps = scroll.Add("Steps", ladder);
    // Half a row in: 210 / 2 = 105. Downwards it is 62 / 2 = 31 and 4 more, so the ring of a
    // chosen first row, which reaches 4 beyond it, is not cut off at the top.
    Node& rungs = steps.Add("Grid", {ladder.x + 105, ladder.y + 35, 0, 0});
    rungs.With("UIGrid").Set("cellWidth", 210).Set("cellHeight", 74).Set("perLine", 1).Set("pivot", "TopLeft");
    Node::Component& degrees = steps.With("UIDegreeList").Set("cont", rungs).Set("contElemPrefab", "_Prefab/MissionDegree");
    // The arrows above step through the higher degrees, and a choice in this list reports the
    // lower one.
    Brush::Bind(degrees, "SelectedEvent", root, "NormalMissionEntryView", "OnSelectedLowerDegree");
    view.Set("difficultyDegreeList", steps);
    view.Set("labelDifficultyDegreeProgress", brush.Label(paper, "Progress", {ladder.x, sheet.y + 528, 214, 44}, "",
                                                          {.size = 18, .color = "paper.muted", .lines = 2, .isFixed = false}));

    // ---- what awaits them, what it gives, who goes ----
    const double left = sheet.x + 282, width = sheet.width - 282 - 32;
    // The width is 816 - 282 - 32 = 502, so two facts of 245 stand side by side with 12 between
    // them.
    view.Set("labelEnemyLevel",
             Fact(brush, paper, {left, sheet.y + 28, (width - 12) / 2, 48}, "skull", "Creatures", "ui.missionentry.creatures"));
    // Fact returns only its value label, so a holder around it is what can be switched as a whole.
    Node& strength = paper.Add("Strength", Screen);
    view.Set("labelSuggestedTeamBattlePower", Fact(brush, strength, {left + (width + 12) / 2, sheet.y + 28, (width - 12) / 2, 48}, "sword",
                                                   "Advised", "ui.missionentry.advised"));
    strength.isActive = false;
    // No node for OnFalse: without an advised power the place stays empty.
    view.SetJson("switcherHasSuggestedPower", ByBool(&strength));

    const TextLook heading{.size = 22, .face = Face::Display, .color = "paper.text"};
    const auto title = [&](const char* name, double y, const char* key) {
        TextLook look = heading;
        look.key = key;
        brush.Label(paper, name, {left, y, width, 34}, name, look);
    };
    title("Perhaps you find", sheet.y + 92, "ui.missionentry.finds");
    const Area finds{left, sheet.y + 130, width, 192};
    Node& shelf = brush.ScrollView(paper, "Shelf", finds);
    Node& rewards = shelf.Add("Rewards", finds);
    Node& tiles = rewards.Add("Grid", {finds.x + 106, finds.y + 30, 0, 0});
    // Two tiles need 224 + 212 = 436 of the 502; the height of 192 shows not quite three rows of
    // 66.
    tiles.With("UIGrid").Set("cellWidth", 224).Set("cellHeight", 66).Set("perLine", 2).Set("pivot", "TopLeft");
    rewards.With("UIRewardGenList").Set("cont", tiles).Set("contElemPrefab", "_Prefab/MissionReward").Set("selectMode", "EventSelect");
    view.Set("rewardList", rewards);
    // Beside the tile, above it where there is room.
    rewards.With("UIRewardTooltipOpener")
        .Set("tooltipTemplate", "ui/prefab/UIRewardGenInfoTooltip")
        .SetJson("param", R"({"showPosPivot":"Top","tooltipPivot":"Bottom","offset":[0,8]})");
    // The opener sits on the same node as the list and gets its event there, not through the view
    // as the choice of a degree does.
    Brush::Bind(*rewards.Find("UIRewardGenList"), "SelectedEvent", rewards, "UIRewardTooltipOpener", "ShowRewardGenInfoTooltip");

    title("Who goes", sheet.y + 336, "ui.missionentry.squad");
    const double row = sheet.y + 374;
    Node& squad = paper.Add("Squad", Screen);
    std::string places;
    // Five faces 74 apart end at 4 x 74 + 64 = 360; the "Change" button begins at 406, both
    // counted from `left`.
    for (int i = 0; i < 5; ++i) {
        const Area face{left + i * 74.0, row, 64, 64};
        Node& place = squad.Add("Place", face);
        brush.Sprite(place, "Disc", face, "disc");
        Node& portrait = brush.Picture(place, "Portrait", face.Inset(2), "");
        // The ring below gets depth 2 and so lies over the edge of the portrait at 1. The uvRect
        // takes only a part of the picture, 0.66 of its width and 0.6 of its height.
        portrait.Find("UITexture")->Set("round", true).SetJson("uvRect", "[0.17,0.04,0.66,0.6]").Set("depth", 1);
        brush.Sprite(place, "Ring", face, "ring-portrait").Find("UISprite")->Set("depth", 2);
        const Node& level = brush.Label(place, "Level", {face.x - 6, face.y + 64, 76, 24}, "",
                                        {.size = 18, .color = "paper.muted", .at = "Center", .isFixed = false});
        places += (places.empty() ? "" : ",") + (R"({"root":")" + place.Path()) + R"(","texturePortrait":")" + portrait.Path() +
                  R"(","labelLevel":")" + level.Path() + "\"}";
    }
    squad.With("UISquadInfo").SetJson("places", "[" + places + "]");
    view.Set("squadInfo", squad);
    // Lies where the faces are; the switcher below shows either the squad or this.
    Node& nobody =
        brush.Label(paper, "Nobody", {left, row, 340, 64}, "Nobody yet", {.color = "paper.muted", .key = "ui.missionentry.nobody"});
    view.SetJson("switcherHasSquad", ByBool(&squad, &nobody));
    bind(brush.Button(paper, "Change", {sheet.x + sheet.width - 32 - 96, row + 4, 96, 56}, "paper", "Change", {}, 20,
                      "ui.missionentry.change"),
         "MoveToSquadView");

    const Area go{left, sheet.y + sheet.height - 104, width, 72};
    // Both buttons lie on the same area with the same words and both call OnBattle, so a press on
    // the one that looks disabled is bound to the view as well.
    const auto start = [&](const char* name, const char* look) -> Node& {
        Node& button = brush.Button(paper, name, go, look, "Set out", "lantern", 28, "ui.hub.setout");
        bind(button, "OnBattle");
        return button;
    };
    Node& ready = start("Go", "primary");
    // A child of "Go", so the cost disappears with it when "NotNow" is shown.
    Node& cost = ready.Add("Cost", go);
    brush.Sprite(cost, "Line", {go.x + go.width - 118, go.y + 16, 1, go.height - 36}, "white", "onButton.primary");
    brush.Sprite(cost, "Picture", {go.x + go.width - 104, go.y + 13, 42, 42}, "Item_Icon_Energy");
    view.Set("labelEnergyCost", brush.Label(cost, "Amount", {go.x + go.width - 58, go.y, 48, go.height - 4}, "",
                                            {.size = 24, .face = Face::Bold, .color = "onButton.primary", .isFixed = false}));
    view.SetJson("switcherCanDoBattle", ByBool(&ready, &start("NotNow", "disabled")));
    return root.ToJson();
}

std::string ChargePopup(const Brush& brush) {
    const Area sheet{390, 220, 500, 280};
    Node root("MissionCntChargePopup", Screen, game::LayerPopup);
    Node::Component& popup = root.With("UIMissionCntChargePopup").Set("useBlurredBackground", true);
    Node& paper = brush.HungSheet(root, "Sheet", sheet);
    brush.Label(paper, "Title", {sheet.x + 36, sheet.y + 30, sheet.width - 72, 44}, "One more try?",
                {.size = 32, .face = Face::Display, .color = "paper.text", .at = "Center", .key = "ui.missioncharge.title"});
    popup.Set("labelRemainedChargeCnt", brush.Label(paper, "Left", {sheet.x + 36, sheet.y + 92, sheet.width - 72, 60}, "",
                                                    {.color = "paper.text", .at = "Center", .lines = 2, .isFixed = false}));
    // The buttons are 62 high, so 98 leaves 36 below them, as much as at the sides.
    const double row = sheet.y + sheet.height - 98;
    const auto bind = [&](Node& button, const char* method) {
        Brush::Bind(*button.Find("UIButton"), "OnClick", root, "UIMissionCntChargePopup", method);
    };
    bind(brush.Button(paper, "No", {sheet.x + 36, row, 190, 62}, "paper", "Not now", {}, 22, "ui.idlogin.cancel"), "No");
    const Area buy{sheet.x + 242, row, 222, 62};
    // Put together from single parts, as it carries a picture of the money and a price instead of
    // words, both tied to the popup. The UIButton must be there before `bind` looks for it.
    Node& yes = brush.Sprite(paper, "Buy", buy, "button-primary");
    yes.With("UICollider");
    yes.With("UIButton").Set("pressedSprite", "button-primary-pressed");
    bind(yes, "Charge");
    popup.Set("sprGameResource", brush.Sprite(yes, "Money", {buy.x + 58, buy.y + 9, 42, 42}, "Item_Icon_Crystal"));
    popup.Set("labelPrice", brush.Label(yes, "Price", {buy.x + 108, buy.y, 100, buy.height - 3}, "",
                                        {.size = 24, .face = Face::Bold, .color = "onButton.primary", .isFixed = false}));
    return root.ToJson();
}

}  // namespace

// Writes over whatever stood under these keys. The order is free, since the builders share nothing
// but the brush and refer to each other only by path.
void MakeMissionTemplates(const Brush& brush, MadeTemplates& made) {
    made["_Prefab/MissionCard"] = MissionCard(brush);
    made["_Prefab/MissionDegree"] = DegreeRow(brush);
    made["ui/prefab/UIRewardGenInfoTooltip"] = RewardTooltip(brush);
    made["_Prefab/MissionReward"] = RewardTile(brush);
    made["ui/prefab/NormalMissionView"] = NormalMissionView(brush);
    made["ui/prefab/NormalMissionEntryView"] = NormalMissionEntryView(brush);
    made["ui/popup/MissionCntChargePopup"] = ChargePopup(brush);
}

}  // namespace content
