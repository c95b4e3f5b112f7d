/*
 * Lays out the notice row, the board that lists notices or shows one in full, and two banners,
 * each as a node tree that is turned into JSON before its function returns. Nodes are created
 * first and then named in the component values, because a reference is the node's path at that
 * moment. Areas are in screen units, except for the row, which is measured from its own corner.
 * The board finds the row by its template name, and the running text of the strip is built by a
 * helper of its own.
 */
#include "tools/content/made/NoticeTemplates.h"

#include "core/VantorHelper.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};
// The clip in Slide adds one to this, so that its text sorts above the panel of the strip around
// it.
constexpr int NoticeSorting = 24000;  // above every popup

// ---- the board ----

constexpr Area Row{0, 0, 700, 68};

std::string NoticeRow(const Brush& brush) {
    Node root("Notice", Row);
    Node& ground = brush.Sprite(root, "Ground", Row, "paper-row");
    root.With("UIWidget").Set("width", int(Row.width)).Set("height", int(Row.height));
    root.With("UICollider");
    root.With("UIToggle");
    root.With("UIDragForwarder");
    // The parts of the row share the middle line y = 34: here 20 + 14, for the title 8 + 26, for
    // the mark 23 + 11.
    brush.Sign(ground, {22, 20, 28, 28}, "quest", "paper.accent");
    Node& title =
        brush.Label(ground, "Title", {66, 8, 540, 52}, "", {.size = 22, .face = Face::Bold, .color = "paper.text", .isFixed = false});
    Node& fresh = brush.Sprite(ground, "New", {618, 23, 22, 22}, "badge");
    brush.Sign(ground, {656, 24, 20, 20}, "right", "paper.accent");
    root.With("UIGameNoticeListElem").Set("labelSubject", title).Set("newMark", fresh);
    return root.ToJson();
}

/// All notices, or one of them in full.
std::string NoticeBoard(const Brush& brush) {
    // The page is as wide as a row, which leaves 40 units on both sides of the 780 wide sheet. It
    // runs from y = 166 to 558, and the foot with the buttons starts at 576.
    const Area sheet{250, 70, 780, 590}, page{sheet.x + 40, sheet.y + 96, Row.width, 392};
    Node root("GameNoticePopup", Screen, game::LayerPopup);
    // This reference is held until the end, when the nodes that the popup needs exist; components
    // added to the root later don't move it.
    Node::Component& popup = root.With("UIGameNoticePopup").Set("useBlurredBackground", true);
    Node& paper = brush.HungSheet(root, "Sheet", sheet);
    Node& close = brush.RoundButton(paper, "Close", {sheet.x + sheet.width - 70, sheet.y + 16, 56, 60}, "close");
    Brush::Bind(*close.Find("UIButton"), "OnClick", root, "UIGameNoticePopup", "Close");
    const Area foot{sheet.x + 40, sheet.y + sheet.height - 84, 220, 56};
    // The right edge is that of the page: 290 + 700 - 180 gives x = 810, and 810 + 180 = 990.
    Node& ours = brush.Button(paper, "Ours", {foot.x + page.width - 180, foot.y, 180, foot.height}, "paper", "Our page", "book", 20);
    Brush::Bind(*ours.Find("UIButton"), "OnClick", root, "UIGameNoticePopup", "OnSelectedLinkToHomePage");

    // The list and the single notice are siblings over the same sheet, so one of them has to be
    // inactive while the other shows.
    Node& all = paper.Add("All", sheet);
    brush.Label(all, "Title", {sheet.x + 100, sheet.y + 28, sheet.width - 200, 44}, "Notice board",
                {.size = 32, .face = Face::Display, .color = "paper.text", .at = "Center"});
    Node& list = all.Add("List", page);
    // An area without size has its middle at its corner, so the entries' origin is the middle of a
    // first row at the top of the page: x = 290 + 350 = 640, y = 166 + 34 = 200.
    Node& entries = brush.ScrollView(list, "Scroll", page).Add("Entries", {page.x + Row.width / 2, page.y + Row.height / 2, 0, 0});
    // Cells are 78 high for rows of 68, which leaves 10 units between them.
    entries.With("UIGrid").Set("perLine", 1).Set("cellWidth", Row.width).Set("cellHeight", Row.height + 10);
    // The prefab name has to match the key under which MakeNoticeTemplates stores the row.
    list.With("UIGameNoticetList").Set("cont", entries).Set("contElemPrefab", "_Prefab/NoticeRow").Set("selectMode", "EventSelect");
    Brush::Bind(*list.Find("UIGameNoticetList"), "SelectedEvent", root, "UIGameNoticePopup", "OnSelectedElem");

    brush.Label(all, "None", page.Inset(40), "Nobody has pinned anything up.",
                {.size = 22, .color = "paper.muted", .at = "Center", .lines = 2, .key = "ui.notices.none"});

    Node& one = paper.Add("One", sheet);
    Node& title = brush.Label(one, "Title", {page.x, sheet.y + 28, page.width - 60, 44}, "",
                              {.size = 30, .face = Face::Display, .color = "paper.text", .isFixed = false});
    Node& view = brush.ScrollView(one, "Scroll", page);
    Node& text = brush.Label(view, "Text", {page.x, page.y, page.width - 24, page.height}, "",
                             {.size = 22, .color = "paper.text", .at = "TopLeft", .lines = 0, .isFixed = false});
    // Set replaces a value of the same name, so this holds whatever the label was made with, as
    // long as it comes afterwards.
    text.Find("UILabel")->Set("overflow", "ResizeHeight");
    Node& back = brush.Button(one, "Back", foot, "paper", "All notices", "left", 20);
    Brush::Bind(*back.Find("UIButton"), "OnClick", root, "UIGameNoticePopup", "OnCloseGameNoticeDetail");
    // The board is written with the list showing and the single notice hidden.
    one.isActive = false;

    // The switchers name their targets by paths written out by hand, unlike the values set from
    // nodes. Renaming "All", "None" or "One" above has to be repeated here, as does moving them.
    popup.Set("list", list)
        .Set("labelSubject", title)
        .Set("labelContents", text)
        .Set("contentsScrollView", view)
        .SetJson("switcherIsNotEmptyItemList", R"({"configs":[{"op":"OnFalse","target":"Sheet/All/None"}]})")
        .SetJson("switcherIsNoticeItemList", R"({"configs":[{"op":"OnTrue","target":"Sheet/All"},{"op":"OnFalse","target":"Sheet/One"}]})");
    return root.ToJson();
}

// ---- the banners ----

/// One line of text in `area`, which runs through where it is too long.
Node& Slide(const Brush& brush, Node& on, Area area, const char* color) {
    // The tween sits on a node between the clip and the running label, so the label moves with it,
    // while the standing label hangs on the clip itself and stays. Both start from the same
    // middle.
    Node& clip = on.Add("Clip", area);
    // The clip size is the area cut to whole units: the strip passes 438 by 27, which gives
    // "[438,27]".
    clip.With("UIPanel")
        .Set("clips", true)
        .Set("sortingOrder", NoticeSorting + 1)
        .SetJson("clipSize", "[" + std::to_string(int(area.width)) + "," + std::to_string(int(area.height)) + "]")
        .SetJson("clipSoftness", "[10,0]");
    const TextLook look{.size = 18, .color = color, .at = "Center", .isFixed = false};
    Node& runs = clip.Add("Runs", area);
    runs.With("UITween").Set("property", "Position").Set("repeat", "Again").Set("playOnEnable", false);
    Node& running = brush.Label(runs, "Text", area, "", look);
    running.Find("UILabel")->Set("overflow", "ResizeFreely");
    Node& standing = brush.Label(clip, "Standing", area, "", look);
    // These values are paths from the root, so `on` must already hang in the finished tree when it
    // is passed in.
    on.With("UINoticeSlide")
        .Set("noticeSlidePanel", clip)
        .Set("noticeSlideLabel", running)
        .Set("noticeFixedLabel", standing)
        .Set("noticeSlideTween", runs);
    return on;
}

/// At the very edge, between what stands in the corners, and above all else.
std::string NoticeStrip(const Brush& brush) {
    const Area strip{400, 0, 480, 27};
    Node root("UINoticeAlert", Screen, game::LayerPopup);
    root.With("UIPanel").Set("sortingOrder", NoticeSorting);
    Node& ground = brush.Sprite(root, "Ground", strip, "night-soft");
    brush.Sign(ground, {strip.x + 8, strip.y + 4, 18, 18}, "quest", "night.accent");
    // The text starts at x = 432, right of the sign that ends at 426, and stops at 870, 10 units
    // before the end of the strip. Slide returns the ground, so "slide" refers to the node that
    // carries UINoticeSlide.
    root.With("UINoticeAlert").Set("slide", Slide(brush, ground, {strip.x + 32, strip.y, strip.width - 42, strip.height}, "night.text"));
    return root.ToJson();
}

std::string NoticeOnce(const Brush& brush) {
    const Area sheet{330, 120, 620, 84};
    Node root("UINoticeAlertOnce", Screen, game::LayerPopup);
    // The panel is a child and not the root itself, so alphaPanel gets the path "Panel"; the
    // root's path would be empty.
    Node& panel = root.Add("Panel", Screen);
    panel.With("UIPanel").Set("sortingOrder", NoticeSorting);
    Node& ground = brush.Sprite(panel, "Ground", sheet, "paper-plain");
    brush.Sign(ground, {sheet.x + 22, sheet.y + 26, 32, 32}, "quest", "paper.accent");
    // The text ends at 330 + 72 + 526 = 928, 22 units before the sheet's right edge, the same
    // margin as the sign has on the left.
    Node& text = brush.Label(ground, "Text", {sheet.x + 72, sheet.y + 10, sheet.width - 94, sheet.height - 20}, "",
                             {.color = "paper.text", .lines = 2, .isFixed = false});
    root.With("UINoticeAlertOnce").Set("alphaPanel", panel).Set("alertLabel", text).Set("duration", 11.0);
    return root.ToJson();
}

}  // namespace

void MakeNoticeTemplates(const Brush& brush, MadeTemplates& made) {
    made["_Prefab/NoticeRow"] = NoticeRow(brush);
    made["ui/popup/GameNoticePopup"] = NoticeBoard(brush);
    made["ui/prefab/UINoticeAlert"] = NoticeStrip(brush);
    made["ui/prefab/UINoticeAlertOnce"] = NoticeOnce(brush);
}

}  // namespace content
