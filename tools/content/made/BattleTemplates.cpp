#include "tools/content/made/BattleTemplates.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};

Node& Face(const Brush& brush, Node& on, const char* name, Area area) {
    Node& picture = brush.Picture(on, name, area, "");
    picture.Find("UITexture")->Set("round", true);
    return picture;
}

/// A gauge's filling without its trough, to lie over another gauge of the same area.
Node& FillingOver(const Brush& brush, Node& on, const char* name, Area area, const char* sprite, int value) {
    Node& node = on.Add(name, area);
    const Area inner = area.Inset(3);
    Node& fill = brush.Sprite(node, "Fill", {inner.x, inner.y, 0, inner.height}, sprite);  // grows from its left end
    fill.Find("UISprite")->Set("width", int(inner.width)).Set("pivot", "Left").Set("depth", 3);
    node.With("UIProgressBar").Set("front", fill).Set("stretches", true).Set("value", value);
    return node;
}

// ---- the battle ----

/// A face, and what its hero has left.
Node& Hero(const Brush& brush, Node& on, double y) {
    const Area row{20, y, 200, 58};
    Node& node = on.Add("Hero", row);
    node.With("UIWidget").Set("width", int(row.width)).Set("height", int(row.height));
    node.With("UICollider");
    brush.Sprite(node, "Ground", {70, y + 6, 150, 46}, "night-soft");
    Node& led = brush.Sprite(node, "Led", {16, y - 4, 66, 66}, "knob-on");
    Node& face = Face(brush, node, "Face", {21, y + 1, 56, 56});
    face.Find("UITexture")->Set("depth", 1);
    const Node& hp = brush.Gauge(node, "Health", {88, y + 10, 122, 20}, "fill-hp", 1);
    const Node& mp = brush.Gauge(node, "Power", {88, y + 32, 122, 16}, "fill-mp", 1);
    Node& fallen = brush.Sign(node, {34, y + 14, 30, 30}, "skull", "night.danger");
    fallen.Find("UISprite")->Set("depth", 2);
    fallen.isActive = false;
    node.With("UIBattleHero").Set("texturePortrait", face).Set("barHp", hp).Set("barMp", mp).Set("markLed", led).Set("markFallen", fallen);
    node.With("UIButton");
    Brush::Bind(*node.Find("UIButton"), "OnClick", node, "UIBattleHero", "Select");
    return node;
}

/// The picture of a skill, a shade that falls while it rests, and the seconds that are left.
Node& Skill(const Brush& brush, Node& on, Area area, const char* type) {
    Node& node = on.Add("Skill", area);
    node.With("UIWidget").Set("width", int(area.width)).Set("height", int(area.height));
    node.With("UICollider");
    Node& ready = brush.Sprite(node, "Ready", area.Inset(-5), "knob-on");
    Node& icon = Face(brush, node, "Icon", area);
    icon.Find("UITexture")->Set("depth", 1);
    Node& shade = brush.Sprite(node, "Shade", area.Inset(2), "skill-off");
    shade.Find("UISprite")->Set("fillDirection", "Up").Set("depth", 2);
    Node& rest = brush.Label(node, "Rest", area, "", {.size = int(area.width / 2.6), .face = Face::Bold, .at = "Center", .isFixed = false});
    rest.Find("UILabel")->Set("depth", 3);
    brush.Outline(rest);
    node.With("UIButton").Set("sound", -1).Set("scaled", icon);
    node.With(type).Set("texIcon", icon).Set("labelCoolTime", rest).Set("sliderCoolTime", shade).Set("readyState", ready);
    return node;
}

/// With a stick that opens under the finger. Far away from where it came down, letting go means no.
Node& AimedSkill(const Brush& brush, Node& on, Area area) {
    constexpr const char* Type = "UIControlActorSkillController_Joystick";
    Node& node = Skill(brush, on, area, Type);
    const auto around = [&](double side) { return Area{area.x + (area.width - side) / 2, area.y + (area.height - side) / 2, side, side}; };
    Node& stick = node.Add("Joystick", area);
    stick.With("UIPanel").Set("depth", 5);
    Node& ring = brush.Sprite(stick, "Area", around(180), "stick");
    Node& knob = brush.Sprite(stick, "Stick", around(70), "stick-knob");
    knob.Find("UISprite")->Set("depth", 1);
    Node& cancel = brush.Sign(ring, around(56), "close", "night.danger");
    cancel.Find("UISprite")->Set("depth", 2);
    cancel.isActive = false;
    stick.With("VirtualJoyStick").Set("type", "Skill").Set("area", ring).Set("stick", knob).Set("range", 70);
    stick.isActive = false;
    node.Find(Type)->Set("joystick", stick).Set("cancelMark", cancel);
    return node;
}

/// One of somebody who fights by himself, with his face; his others come up above it.
Node& FriendSkill(const Brush& brush, Node& on, Area area) {
    constexpr const char* Type = "UINonControlActorSkillController";
    Node& node = Skill(brush, on, area, Type);
    node.With("UIPanel").Set("depth", 3);
    const Area small{area.x + area.width - 26, area.y - 10, 36, 36};
    Node& face = Face(brush, node, "Face", small);
    face.Find("UITexture")->Set("depth", 4);
    Node& dead = brush.Sign(node, small.Inset(4), "skull", "night.danger");
    dead.Find("UISprite")->Set("depth", 5);
    dead.isActive = false;
    Node& asked = brush.Sprite(node, "Asked", area.Inset(-8), "ring-choice");
    asked.Find("UISprite")->Set("depth", 4);
    asked.isActive = false;
    std::vector<std::string> choices, marks;
    for (int i = 0; i < 3; ++i) {
        const Area place{area.x, area.y - 84 - i * 78, area.width, area.height};
        Node& choice = Skill(brush, node, place, "UISkillControllerBase");
        Node& mark = brush.Sprite(choice, "Mark", place.Inset(-8), "ring-choice");
        mark.Find("UISprite")->Set("depth", 4);
        mark.isActive = choice.isActive = false;
        choices.push_back(choice.Reference("UISkillControllerBase"));
        marks.push_back(mark.Path());
    }
    node.Find(Type)
        ->Set("alphaPanel", node)
        .Set("portrait", face)
        .Set("deadState", dead)
        .Set("reserveState", asked)
        .SetJson("choices", ListOf(choices))
        .SetJson("selectionMarks", ListOf(marks));
    return node;
}

/// Its children slide out together, and in again.
Node& Sliding(Node& on, const char* from, std::vector<std::string>& slides) {
    Node& node = on.Add("Panel", Screen);
    node.With("UISlide").SetJson("from", from).Set("_slideIn", true).Set("duration", 0.24);
    slides.push_back(node.Path());
    return node;
}

std::string BattleView(const Brush& brush) {
    Node root("BattleView", Screen, game::LayerUi);
    Node::Component& view = root.With("BattleView");
    root.With("UIPanel");
    const auto bind = [&](Node& button, const char* method) {
        Brush::Bind(*button.Find("UIButton"), "OnClick", root, "BattleView", method);
    };
    Node& world = root.Add("World", Screen);  // beneath everything else
    world.With("UIPanel").Set("depth", -10);
    world.With("HudRoot");
    world.With("ActorStateTexts");
    Node& controls = root.Add("Controls", Screen);

    std::vector<std::string> heroes, skills, friends, slides;
    Node& left = Sliding(Brush::Side(controls, "Heroes", "LeftSafe"), "[-260,0,0]", slides);
    for (int i = 0; i < 5; ++i) heroes.push_back(Hero(brush, left, 16 + i * 64).Reference("UIBattleHero"));
    view.SetJson("heroes", ListOf(heroes));

    Node& course = brush.Sprite(Sliding(controls, "[0,110,0]", slides), "Course", {444, 14, 392, 58}, "night-soft");
    view.Set("rootCourse", course);
    Node& grid = course.Add("Waves", {596, 43, 0, 0});
    grid.With("UIGrid").Set("cellWidth", 36).Set("cellHeight", 36).Set("pivot", "Right");
    std::vector<std::string> lamps, lights;
    for (int i = 0; i < 4; ++i) {
        Node& lamp = brush.Sign(grid, {589, 28, 30, 30}, "lantern", "night.muted");
        Node& light = brush.Sign(lamp, {589, 28, 30, 30}, "lantern", "night.accent");
        light.Find("UISprite")->Set("depth", 2);
        Node& glow = brush.Sprite(light, "Glow", {569, 8, 70, 70}, "spot");
        glow.Find("UISprite")->Set("color", "ffb45460").Set("depth", 1);
        lamps.push_back(lamp.Path());
        lights.push_back(light.Path());
    }
    view.Set("gridWaves", grid).SetJson("waveLamps", ListOf(lamps)).SetJson("waveLights", ListOf(lights));
    view.Set("labelWave", brush.Label(course, "Wave", {620, 14, 124, 58}, "", {.size = 20, .face = Face::Bold, .isFixed = false}));
    brush.Sprite(course, "Line", {754, 28, 1, 30}, "white", "night.line");
    view.Set("labelTime", brush.Label(course, "Time", {758, 14, 64, 58}, "",
                                      {.size = 22, .face = Face::Bold, .color = "night.accent", .at = "Right", .isFixed = false}));

    Node& corner = Brush::Side(controls, "Steering", "LeftSafe");
    const Area reach{20, 470, 230, 230}, ring{49, 499, 172, 172};
    Node& stick = corner.Add("Joystick", reach);
    stick.With("UIWidget").Set("width", int(reach.width)).Set("height", int(reach.height));
    stick.With("UICollider");
    Node& area = brush.Sprite(stick, "Area", ring, "stick");
    Node& knob = brush.Sprite(stick, "Stick", {97, 547, 76, 76}, "stick-knob");
    knob.Find("UISprite")->Set("depth", 1);
    stick.With("VirtualJoyStick").Set("area", area).Set("stick", knob).Set("range", 64);
    stick.isActive = false;
    view.Set("rootJoystick", stick);

    Node& right = Sliding(Brush::Side(controls, "Commands", "RightSafe"), "[320,0,0]", slides);
    bind(brush.RoundButton(right, "Pause", {1202, 14, 58, 62}, "pause"), "ToggleGameState");
    // Lit while it is on.
    const auto lasting = [&](const char* name, double y, const char* sign, const char* method, const char* mark) {
        Node& button = brush.RoundButton(right, name, {1202, y, 58, 62}, sign);
        Node& lit = brush.RoundButton(button, "Lit", {1202, y, 58, 62}, sign, true);
        lit.isActive = false;
        bind(button, method);
        bind(lit, method);
        view.Set(mark, lit);
    };
    lasting("Speed", 84, "speed", "ToggleSpeed", "markFast");
    lasting("Auto", 154, "auto", "ToggleAutoBattle", "markAuto");

    Node& attack = brush.RoundButton(right, "Attack", {1122, 562, 124, 128}, "sword");
    view.Set("attackArea", attack);
    Node& buttons = right.Add("Skills", Screen);
    Node& own = buttons.Add("Own", Screen);
    for (const Area& place : {Area{980, 588, 96, 96}, {1016, 490, 78, 78}, {1094, 436, 78, 78}, {1184, 440, 78, 78}})
        skills.push_back(AimedSkill(brush, own, place).Reference("UIControlActorSkillController_Joystick"));
    Node& others = buttons.Add("Others", Screen);
    for (const double x : {890.0, 806.0, 722.0, 638.0})
        friends.push_back(FriendSkill(brush, others, {x, 630, 62, 62}).Reference("UINonControlActorSkillController"));
    buttons.With("UIPlayerController").SetJson("skills", ListOf(skills)).SetJson("nonControlHeroSkills", ListOf(friends));
    view.Set("rootSkills", own).Set("rootTeamSkills", others).SetJson("slides", ListOf(slides));
    view.Set("rootControls", controls);

    Node& paused = root.Add("Paused", Screen);
    paused.With("UIPanel").Set("depth", 20);
    Node& veil = brush.Sprite(paused, "Veil", {-960, -360, 3200, 1440}, "white", "night.hollow");
    veil.With("UICollider");
    veil.Find("UISprite")->Set("depth", -1);
    const Area sheet{440, 210, 400, 300};
    Node& paper = brush.Sprite(paused, "Sheet", sheet, "paper");
    brush.Label(paper, "Title", {460, 232, 360, 50}, "A short rest",
                {.size = 32, .face = Face::Display, .color = "paper.text", .at = "Center", .key = "ui.battle.paused"});
    bind(brush.Button(paper, "GoOn", {490, 296, 300, 60}, "primary", "Go on", "play", 24, "ui.battle.goon"), "ToggleGameState");
    Node& options = brush.Button(paper, "Options", {490, 364, 300, 56}, "paper", "Options", {}, 22, "ui.battle.options");
    paused.With("UIPopupOpener");
    Brush::Bind(*options.Find("UIButton"), "OnClick", paused, "UIPopupOpener", "ShowOptionPopup");
    bind(brush.Button(paper, "TurnBack", {490, 430, 300, 56}, "paper", "Turn back", {}, 22, "ui.battle.turnback"), "Exit");
    paused.isActive = false;
    view.Set("rootPaused", paused);
    return root.ToJson();
}

/// The big boss's name and health, below the course.
std::string TargetHp(const Brush& brush) {
    Node root("UIBattleTargetHp", Screen, game::LayerUi);
    Node& boss = root.Add("BigBoss", Screen);
    brush.Sprite(boss, "Ground", {400, 80, 480, 66}, "night-soft");
    const Node& name = brush.Label(boss, "Name", {420, 84, 300, 30}, "", {.size = 22, .face = Face::Display, .isFixed = false});
    const Node& share = brush.Label(boss, "Share", {760, 84, 100, 30}, "", {.face = Face::Bold, .at = "Right", .isFixed = false});
    const Node& gauge = brush.Gauge(boss, "Health", {416, 116, 448, 22}, "fill-danger", 1);
    root.With("UIBattleTargetHp")
        .SetJson("configs", R"([{"type":"BigBoss","root":")" + boss.Path() + R"(","labelName":")" + name.Path() + R"(","labelHpPer":")" +
                                share.Path() + R"(","hpBar":")" + gauge.Path() + "\"}]");
    return root.ToJson();
}

std::string ActorHud(const Brush& brush) {
    const Area area{590, 350, 100, 18};
    Node root("ActorHud", area, game::LayerUi);
    Node& late = brush.Gauge(root, "Late", area, "fill-late", 1);
    const Node& health = FillingOver(brush, root, "Health", area, "fill-plain", 1);
    root.With("ActorHud").Set("barHp", health).Set("barLate", late);
    return root.ToJson();
}

/// Small, for developers only.
std::string ActorState(const Brush& brush) {
    const Area area{440, 350, 400, 20};
    Node root("ActorState", area, game::LayerUi);
    brush.Outline(brush.Label(root, "State", area, "", {.size = 14, .at = "Center", .isFixed = false}));
    return root.ToJson();
}

/// Where a finger came down, where it is now, and dots between them.
std::string DragState(const Brush& brush) {
    Node root("DragControlState", Screen, game::LayerUi);
    root.With("UIPanel").Set("depth", -5);
    const Area middle{640, 360, 0, 0};
    const auto round = [&](const char* name, double side, const char* sprite) -> Node& {
        return brush.Sprite(root, name, {middle.x - side / 2, middle.y - side / 2, side, side}, sprite);
    };
    const Node& point = round("Point", 84, "stick");
    const Node& target = round("Target", 52, "stick-knob");
    Node& anchor = root.Add("Anchor", middle);
    Node& line = brush.Sprite(anchor, "Line", {middle.x, middle.y - 2, 0, 4}, "white");
    line.Find("UISprite")->Set("pivot", "Left").Set("color", "f3e6c8a0").Set("depth", -1);
    root.With("UIDragControlState")
        .Set("point", point)
        .Set("pointTarget", target)
        .Set("lineAnchor", anchor)
        .Set("line", line)
        .Set("lineStartOffset", 42)
        .Set("lineEndOffset", 26);
    return root.ToJson();
}

/// A number that jumps up and fades.
std::string DamageText(const Brush& brush) {
    const Area area{540, 330, 200, 60};
    Node root("DamageText", area, game::LayerUi);
    root.With("UIFollowWorld");
    Node& moving = root.Add("Moving", area);
    Node& label = brush.Label(moving, "Number", area, "", {.size = 36, .face = Face::Display, .at = "Center", .isFixed = false});
    label.Find("UILabel")->Set("depth", 10);
    brush.Outline(label);
    moving.With("UITween")
        .Set("property", "Position")
        .SetJson("from", "[0,0,0]")
        .SetJson("to", "[0,64,0]")
        .Set("seconds", 0.9)
        .Set("ease", "OutCubic")
        .Set("repeat", "Once");
    label.With("UITween")
        .Set("property", "Scale")
        .SetJson("from", "[1.7,1.7,1]")
        .SetJson("to", "[1,1,1]")
        .Set("seconds", 0.18)
        .Set("ease", "OutCubic")
        .Set("repeat", "Once");
    label.With("UITween")
        .Set("property", "Alpha")
        .SetJson("from", "[1,0,0]")
        .SetJson("to", "[0,0,0]")
        .Set("seconds", 0.3)
        .Set("delay", 0.6);
    return root.ToJson();
}

// ---- the report ----

Node& ReportHero(const Brush& brush, Node& on, double y) {
    const Area row{116, y, 488, 74};
    Node& node = brush.Sprite(on, "Hero", row, "night-soft");
    const Node& face = brush.Picture(node, "Face", {122, y + 3, 66, 68}, "");
    const Node& name = brush.Label(node, "Name", {200, y + 8, 200, 28}, "", {.face = Face::Bold, .isFixed = false});
    const Node& level = brush.Label(node, "Level", {450, y + 8, 140, 28}, "", {.at = "Right", .isFixed = false});
    Node& rose = brush.Label(node, "Rose", {330, y + 8, 150, 28}, "Level up",
                             {.face = Face::Bold, .color = "night.good", .at = "Right", .key = "ui.report.levelup"});
    const Node& after = brush.Gauge(node, "Practice", {200, y + 42, 390, 20}, "fill-late", 0);
    const Node& before = FillingOver(brush, node, "Before", {200, y + 42, 390, 20}, "fill-amber", 0);
    node.With("UIReportHero")
        .Set("texturePortrait", face)
        .Set("labelName", name)
        .Set("labelLevel", level)
        .Set("barExp", after)
        .Set("barBefore", before)
        .Set("markLevelUp", rose);
    return node;
}

Node& ReportReward(const Brush& brush, Node& on, Area area) {
    Node& node = brush.Sprite(on, "Reward", area, "paper-plain");
    const Node& icon = brush.Sprite(node, "Icon", {area.x + 8, area.y + 6, 44, 44}, "Item_Icon_Gold");
    const Node& name =
        brush.Label(node, "Name", {area.x + 58, area.y, 96, area.height}, "", {.size = 18, .color = "paper.text", .isFixed = false});
    const Node& amount = brush.Label(node, "Amount", {area.x + 140, area.y, area.width - 152, area.height}, "",
                                     {.face = Face::Bold, .color = "paper.text", .at = "Right", .isFixed = false});
    node.With("UIReportReward").Set("spriteIcon", icon).Set("labelName", name).Set("labelAmount", amount);
    return node;
}

std::string ReportView(const Brush& brush) {
    Node root("ReportView", Screen, game::LayerUi);
    Node::Component& view = root.With("ReportView");
    root.With("UIPanel");
    const auto bind = [&](Node& button, const char* method) {
        Brush::Bind(*button.Find("UIButton"), "OnClick", root, "ReportView", method);
    };
    Node& veil = brush.Sprite(root, "Veil", {-960, -360, 3200, 1440}, "white", "night.hollow");
    veil.With("UICollider");
    veil.Find("UISprite")->Set("depth", -5);

    // Three stars on cords; each one earned swings in with its own light.
    std::vector<std::string> stars, heroes, rewards;
    double delay = 0.3;
    for (const Area& star : {Area{468, 70, 80, 80}, {592, 48, 96, 96}, {732, 70, 80, 80}}) {
        const double middle = star.x + star.width / 2;
        Node& cord = brush.Sprite(root, "Cord", {middle - 1, -40, 2, star.y + 50}, "white", "night.text");
        cord.Find("UISprite")->Set("depth", -1);
        brush.Sign(root, star, "star-empty", "night.muted");
        Node& lit = root.Add("Star", star);
        Node& glow = brush.Sprite(lit, "Glow", star.Inset(-70), "spot");
        glow.Find("UISprite")->Set("color", "ffb45466").Set("depth", -2);
        Node& edge = brush.Sign(lit, star.Inset(-7), "star", "night.ground");
        edge.Find("UISprite")->Set("depth", 2);
        Node& face = brush.Sign(lit, star, "star", "night.accent");
        face.Find("UISprite")->Set("depth", 3);
        lit.With("UITween")
            .Set("property", "Scale")
            .SetJson("from", "[0,0,1]")
            .SetJson("to", "[1,1,1]")
            .Set("seconds", 0.35)
            .Set("delay", delay)
            .Set("ease", "OutBack")
            .Set("repeat", "Once");
        delay += 0.3;
        stars.push_back(lit.Path());
    }
    view.SetJson("stars", ListOf(stars));
    Node& title =
        brush.Label(root, "Title", {240, 158, 800, 72}, "", {.size = 52, .face = Face::Display, .at = "Center", .isFixed = false});
    brush.Outline(title);
    view.Set("labelTitle", title);
    // What was fought, and how long: side by side in the middle.
    view.Set("labelPlace", brush.Label(root, "Place", {236, 230, 434, 30}, "", {.color = "night.muted", .at = "Right", .isFixed = false}));
    view.Set("labelTime", brush.Label(root, "Time", {686, 230, 200, 30}, "", {.face = Face::Bold, .isFixed = false}));

    Node& company = brush.Sprite(root, "Company", {96, 276, 528, 324}, "night");
    for (int i = 0; i < 4; ++i) heroes.push_back(ReportHero(brush, company, 290 + i * 76).Reference("UIReportHero"));
    view.SetJson("heroes", ListOf(heroes));

    Node& finds = brush.Sprite(root, "Finds", {656, 276, 528, 324}, "paper");
    Node& found = finds.Add("Found", Screen);
    brush.Label(found, "Heading", {686, 292, 460, 40}, "Found on the way",
                {.size = 26, .face = Face::Display, .color = "paper.text", .key = "ui.report.found"});
    for (int i = 0; i < 8; ++i)
        rewards.push_back(ReportReward(brush, found, {686.0 + i % 2 * 238, 338.0 + i / 2 * 62, 230, 56}).Reference("UIReportReward"));
    view.SetJson("rewards", ListOf(rewards));
    Node& nothing = finds.Add("Nothing", Screen);
    brush.Label(nothing, "Text", {696, 320, 448, 240}, "Nothing this time. Better gear or one more level may help.",
                {.size = 24, .color = "paper.text", .at = "Center", .lines = 4, .key = "ui.report.nothing"});
    view.Set("rootFound", found).Set("rootNothing", nothing);

    bind(brush.Button(root, "Back", {96, 626, 180, 60}, "quiet", "Go back", {}, 22, "ui.report.back"), "ExitStage");
    bind(brush.Button(root, "Again", {884, 626, 300, 64}, "primary", "Once more", "refresh", 24, "ui.report.again"), "RetryStage");
    return root.ToJson();
}

}  // namespace

void MakeBattleTemplates(const Brush& brush, MadeTemplates& made) {
    made["ui/prefab/BattleView"] = BattleView(brush);
    made["ui/prefab/BattleView/Sub/UIBattleTargetHp"] = TargetHp(brush);
    made["ui/prefab/ActorHud"] = ActorHud(brush);
    made["ui/prefab/ActorState"] = ActorState(brush);
    made["ui/prefab/DamageText"] = DamageText(brush);
    made["ui/prefab/UIDragControlState"] = DragState(brush);
    made["ui/prefab/ReportView"] = ReportView(brush);
}

}  // namespace content
