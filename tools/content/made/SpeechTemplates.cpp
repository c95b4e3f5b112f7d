/*
 * Builds each template as a tree of nodes and files it as JSON under the path it is loaded by. A
 * builder starts from a root with a panel depth, hangs painted parts under it through the brush
 * and returns the text of the whole tree. Components refer to other nodes, so a node has to be
 * added before the field that names it is set. Parts that show only at times are written inactive.
 */
#include "tools/content/made/SpeechTemplates.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};
constexpr int SpeechDepth = 25, GuideDepth = 30;  // above every screen, and the way out above what is said

// Both ends go in as raw JSON, so each must be a whole list such as [0.8,0.8,1]. A tween of
// anything but the scale has to name its property.
void Pulse(Node& node, const char* from, const char* to, double seconds, const char* property = "Scale") {
    node.With("UITween")
        .Set("property", property)
        .SetJson("from", from)
        .SetJson("to", to)
        .Set("seconds", seconds)
        .Set("ease", "InOutSine")
        .Set("repeat", "ThereAndBack");
}

/// One layout of the box: with a face or without.
Node& Layout(const Brush& brush, Node& on, const char* type, bool withFace) {
    // Both boxes are centred on 640: 150 + 980 / 2 and 190 + 900 / 2. Change x and width together
    // to keep that.
    const Area box{withFace ? 150.0 : 190.0, 540, withFace ? 980.0 : 900.0, 148};
    Node& node = on.Add(type, Screen);
    brush.Sprite(node, "Ground", box, "night");
    Node::Component& context = node.With("SpeechContext").Set("speechType", type);
    // With a face the words start at 150 + 176 = 326, 16 past the face's right edge, and are 1130
    // - 70 - 326 = 734 wide. The 70 left free on the right holds the arrow, which starts 54 before
    // the edge.
    const double left = box.x + (withFace ? 176 : 36), width = box.x + box.width - 70 - left;
    if (withFace) {
        const Area face{box.x + 10, box.y - 36, 150, 172};
        brush.Sprite(node, "Frame", face.Inset(-6), "paper-plain").Find("UISprite")->Set("depth", 1);
        Node& picture = brush.Picture(node, "Face", face, "");
        picture.Find("UITexture")->Set("depth", 2);
        context.Set("texturePortrait", picture);
    }
    context.Set("labelName", brush.Label(node, "Name", {left, box.y + 12, 420, 34}, "",
                                         {.size = 26, .face = Face::Display, .color = "night.accent", .isFixed = false}));
    context.Set("labelName2", brush.Label(node, "Title", {left + 300, box.y + 16, width - 300, 30}, "",
                                          {.size = 18, .color = "night.muted", .at = "Right", .isFixed = false}));
    context.Set("labelText",
                brush.Label(node, "Text", {left, box.y + 52, width, 84}, "", {.size = 26, .at = "TopLeft", .lines = 2, .isFixed = false}));
    Node& arrow = brush.Sign(node, {box.x + box.width - 54, box.y + box.height - 50, 30, 30}, "down", "night.accent");
    Pulse(arrow, "[0.8,0.8,1]", "[1.1,1.1,1]", 0.5);
    context.Set("objArrow", arrow);
    return node;
}

std::string Speech(const Brush& brush) {
    Node root("Speech", Screen, game::LayerUi);
    root.With("UIPanel").Set("depth", SpeechDepth);
    Node& touch = root.Add("Touch", Screen);  // anywhere
    // Larger than the 1280 by 720 screen, so touches beyond it on wider displays count too. Depth
    // -1 keeps it behind the skip button, which needs its own touches.
    touch.With("UIWidget").Set("width", 3200).Set("height", 1440).Set("depth", -1);
    touch.With("UICollider");
    touch.With("UIButton").Set("sound", -1).Set("pressedScale", 1);
    std::vector<std::string> layouts;
    for (const auto& [type, withFace] :
         {std::pair{"Model", true}, {"ModelMini", true}, {"Portrait", false}, {"NoPortraitAndModel", false}}) {
        Node& layout = Layout(brush, root, type, withFace);
        // No layout shows until one is switched on by its path.
        layout.isActive = false;
        layouts.push_back(layout.Path());
    }
    Node& jump = brush.Button(root, "Jump", {1010, 480, 120, 48}, "quiet", "Skip", {}, 20, "ui.speech.skip");
    root.With("Speech").SetJson("speechContexts", ListOf(layouts)).Set("btnJump", jump);
    Brush::Bind(*touch.Find("UIButton"), "OnClick", root, "Speech", "OnClick");
    Brush::Bind(*jump.Find("UIButton"), "OnClick", root, "Speech", "OnClick");
    return root.ToJson();
}

// The opening tween sits on Content, which holds both words and grounds, so they grow together
// while the root keeps its own scale.
std::string Balloon(const Brush& brush) {
    const Area area{540, 340, 200, 40};
    Node root("SpeechBalloon", {640, 360, 0, 0}, game::LayerUi);
    root.With("UIPanel").Set("depth", 4);
    Node& content = root.Add("Content", {640, 360, 0, 0});
    Node& words = content.Add("Words", {640, 360, 0, 0});
    Node& label = brush.Label(words, "Text", area, "", {.size = 18, .color = "paper.text", .at = "Center", .isFixed = false});
    label.Find("UILabel")->Set("overflow", "ResizeFreely").Set("depth", 2);
    Node& picture = brush.Sprite(words, "Picture", {620, 340, 40, 40}, "");
    picture.Find("UISprite")->Set("depth", 2);
    picture.isActive = false;
    content.With("UITween").SetJson("from", "[0.4,0.4,1]").SetJson("to", "[1,1,1]").Set("seconds", 0.16).Set("ease", "OutCubic");
    std::string configs;
    for (const char* type : {"Normal", "Battle", "Special"}) {
        Node& ground = brush.Sprite(content, type, {640, 360, 0, 0}, "paper-plain");
        // With the pivot at the bottom the lower edge stays in place when the size changes, so a
        // taller balloon grows upward.
        ground.Find("UISprite")->Set("pivot", "Bottom").Set("width", 200).Set("height", 40);
        // Joined by hand, with a comma before each entry but the first. Nothing is escaped, so a
        // type must hold no quotes or backslashes.
        configs += std::string(configs.empty() ? "" : ",") + R"({"bgType":")" + type + R"(","bgBalloon":")" + ground.Path() +
                   R"(","bgBorder":[20,20],"alpha":1})";
    }
    root.With("SpeechBalloon")
        .Set("label", label)
        .Set("sprImage", picture)
        .Set("root", words)
        .Set("scaleTween", content)
        .SetJson("bgConfigs", "[" + configs + "]");
    return root.ToJson();
}

/// A ring that breathes around what is to be touched.
std::string GuideTouch(const Brush& brush) {
    const Area area{595, 315, 90, 90};
    Node root("UIGuideTouch", {640, 360, 0, 0}, game::LayerUi);
    root.With("UIPanel").Set("depth", GuideDepth - 2);
    Node& ring = brush.Sprite(root, "Ring", area, "ring-choice");
    Pulse(ring, "[0.9,0.9,1]", "[1.12,1.12,1]", 0.45);
    // The tween sets the height itself, from 84 to 70 above the middle with y pointing up. The
    // ring reaches 45 * 1.12 = 50.4 at its widest, so the hand stays above it.
    Node& hand = brush.Sign(root, {624, 250, 32, 32}, "down", "night.accent");
    Pulse(hand, "[0,84,0]", "[0,70,0]", 0.45, "Position");
    return root.ToJson();
}

/// Night over everything but the middle.
std::string GuideMask(const Brush& brush) {
    // The hole spans 578 to 702 across and 298 to 422 down, which leaves room for the touch ring
    // at its largest, 90 * 1.12 = 100.8. Far exceeds the screen's width, so the edges stay covered
    // wherever on the screen the root is put.
    constexpr double Far = 2400, Hole = 124;
    Node root("UIGuideMask", {640, 360, 0, 0}, game::LayerUi);
    root.With("UIPanel").Set("depth", GuideDepth - 3);
    const double x = 640 - Hole / 2, y = 360 - Hole / 2;
    // The upper and lower sides take the corners, and the other two are only as tall as the hole.
    // The color is translucent, so sides that overlapped would show darker patches.
    for (const Area& side : {Area{x - Far, y - Far, 2 * Far + Hole, Far}, Area{x - Far, y + Hole, 2 * Far + Hole, Far},
                             Area{x - Far, y, Far, Hole}, Area{x + Hole, y, Far, Hole}})
        brush.Sprite(root, "Night", side, "white").Find("UISprite")->Set("color", "0b0f24a0");
    return root.ToJson();
}

std::string IntroGuide(const Brush& brush) {
    Node root("IntroGuide", Screen, game::LayerUi);
    root.With("UIPanel").Set("depth", GuideDepth);
    // Each offset has to carry its part off the screen: a shade 150 tall moves 170, the sheet,
    // whose top is 290 above the lower edge, moves 420, and the strip, which ends at 72, moves
    // 110.
    const auto slide = [](Node& node, const char* from) {
        node.With("UISlide").SetJson("from", from).Set("_slideIn", false).Set("duration", 0.24);
    };
    for (const auto& [name, area, sprite, from] : {std::tuple{"Upper", Area{-960, 0, 3200, 150}, "shade-top", "[0,170,0]"},
                                                   {"Lower", Area{-960, 570, 3200, 150}, "shade-bottom", "[0,-170,0]"}}) {
        Node& edge = root.Add(name, Screen);
        brush.Sprite(edge, "Shade", area, sprite).Find("UISprite")->Set("depth", -5);
        slide(edge, from);
    }
    Node& main = root.Add("Main", Screen);
    const Area sheet{330, 430, 620, 112};
    brush.Sprite(main, "Sheet", sheet, "paper");
    brush.Label(main, "Text", {sheet.x + 34, sheet.y + 10, sheet.width - 68, sheet.height - 20}, "",
                {.size = 24, .face = Face::Bold, .color = "paper.text", .at = "Center", .lines = 2, .isFixed = false});
    slide(main, "[0,-420,0]");
    Node& next = brush.Sign(main, {sheet.x + sheet.width - 44, sheet.y + sheet.height - 40, 24, 24}, "down", "paper.accent");
    next.With("UITween").SetJson("from", "[0.6,0.6,1]").SetJson("to", "[1,1,1]").Set("playOnEnable", false);

    Node& sub = root.Add("Sub", Screen);
    const Area strip{330, 14, 620, 58};  // where other battles show their course
    brush.Sprite(sub, "Strip", strip, "night");
    brush.Label(sub, "Text", {strip.x + 24, strip.y + 4, strip.width - 48, strip.height - 8}, "",
                {.size = 22, .face = Face::Bold, .color = "night.accent", .at = "Center", .lines = 2, .isFixed = false});
    slide(sub, "[0,110,0]");

    Node& finger = root.Add("Finger", {440, 330, 0, 0});
    brush.Sprite(finger, "Disc", {400, 290, 80, 80}, "stick-knob");
    // Positions count from the middle of the screen, so the finger goes from 580 to 410 across.
    // Again starts over from the right, where ThereAndBack would also show a stroke back.
    finger.With("UITween")
        .Set("property", "Position")
        .SetJson("from", "[-60,30,0]")
        .SetJson("to", "[-230,30,0]")
        .Set("seconds", 1)
        .Set("ease", "InOutSine")
        .Set("repeat", "Again");
    finger.isActive = false;

    Node& corner = Brush::Side(root, "Corner", "RightSafe");
    brush.Button(corner, "Skip", {1030, 20, 150, 48}, "quiet", "Leave the tale", {}, 18, "ui.intro.leave").isActive = false;
    return root.ToJson();
}

}  // namespace

// Assignment replaces whatever was filed under these paths before. The box of words is built once
// and serves both languages.
void MakeSpeechTemplates(const Brush& brush, MadeTemplates& made) {
    made["ui/prefab/Speech_En"] = made["ui/prefab/Speech_Kr"] = Speech(brush);
    made["ui/prefab/SpeechBalloon"] = Balloon(brush);
    made["ui/prefab/UIGuideTouch"] = GuideTouch(brush);
    made["ui/prefab/UIGuideMask"] = GuideMask(brush);
    made["ui/prefab/IntroGuide"] = IntroGuide(brush);
}

}  // namespace content
