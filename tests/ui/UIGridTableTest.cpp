/*
 * Drives a table of three columns through its rows, its headers, a finger and a mouse wheel, and
 * reads the outcome from where the cells stand. The fixture writes the templates, opens the scene
 * and sets the headers; a test then gives the rows and calls Renew before it looks. The table is
 * spread over separate views for the frozen corner, the other headers, the frozen cells and the
 * other cells, so much of what is checked is that these views keep together.
 */
#include "GameFixture.h"

#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"
#include "ui/UIGridTable.h"

namespace game {
namespace {

/// Three columns, the first of them frozen, in a window of 150 by 100 units.
class UIGridTableTest : public GameFixture {
protected:
    // The templates must be in place before Open and LoadAsset ask for them. Each prefab takes its
    // size from the child Wide, 40 high and as wide as its name says, while the small sprite Bg
    // carries the collider that a finger meets.
    UIGridTableTest() {
        for (const char* kind : {"Header", "Cell"})
            for (const int width : {91, 50, 65})
                templates[std::string("ui/") + kind + std::to_string(width)] = R"({"name":"C","components":[{"type":"UIGridTable)" +
                                                                               std::string(kind) + R"(","spriteBg":"Bg"}],"children":[
                    {"name":"Bg","components":[{"type":"UISprite","width":4,"height":4},{"type":"UICollider"},{"type":"UIDragForwarder"}]},
                    {"name":"Wide","components":[{"type":"UIWidget","height":40,"width":)" +
                                                                               std::to_string(width) + "}]}]}";
        // Right moves up and down and carries Sideways within its grid, so the unfrozen cells can
        // go both ways. Headers follows only the sideways part and Left only the other one.
        templates["scene/S"] = R"({"roots":[{"name":"Camera","components":[{"type":"UICamera"}]},
            {"name":"Root","layer":8,"components":[{"type":"UIRoot"}],"children":[{"name":"Table","layer":8,"components":[
            {"type":"UIGridTable","gridFixed":"Table/Corner/Place","gridHeader":"Table/Headers/Grid","gridLeftCell":"Table/Left/Grid",
             "gridRightCell":"Table/Right/Grid/Sideways/Grid","defaultCellPadding":[10,0],"fixedHeaderNum":1},
            {"type":"UIGridTableScroller","widgetLimitArea":"Table/Limit","panelFixed":"Table/Corner"}],"children":[
            {"name":"Limit","components":[{"type":"UIWidget","width":150,"height":100,"pivot":"TopLeft"}]},
            {"name":"Corner","layer":8,"components":[{"type":"UIPanel","clips":true}],"children":[{"name":"Place","layer":8}]},
            {"name":"Headers","layer":8,"components":[{"type":"UIPanel","clips":true},{"type":"UIScrollView","movement":"Horizontal"}],
             "children":[{"name":"Grid","layer":8}]},
            {"name":"Left","layer":8,"components":[{"type":"UIPanel","clips":true},{"type":"UIScrollView"}],"children":[{"name":"Grid","layer":8}]},
            {"name":"Right","layer":8,"components":[{"type":"UIPanel","clips":true},{"type":"UIScrollView"}],"children":[{"name":"Grid","layer":8,
             "children":[{"name":"Sideways","layer":8,"components":[{"type":"UIPanel","clips":true},{"type":"UIScrollView","movement":"Horizontal"}],
             "children":[{"name":"Grid","layer":8}]}]}]}]}]}]})";
        Open("S");
        table = app.GetWorld().Find<UIGridTable>();
        List<UIGridTableColumn> columns = Empty;
        for (const char* width : {"91", "50", "65"}) {
            UIGridTableColumn& column = columns.emplace_back();
            column.name = width;
            column.headerPrefab = LoadAsset<const Template>("ui/Header" + String(width));
            column.cellPrefab = LoadAsset<const Template>("ui/Cell" + String(width));
        }
        table->SetHeaders(columns);
    }
    GameObject& At(const char* path) { return *table->Object().Find(path); }
    /// The rows' first values from top to bottom, and the places of the others.
    std::string Rows() {
        std::vector<std::pair<float, std::string>> rows;
        // Cells that are being removed can still be children of the grid after a renewal, so they
        // are left out. The height is negated because y falls from row to row and the sort is
        // ascending.
        for (const auto& child : At("Left/Grid").Children())
            if (!child->IsDying()) rows.emplace_back(-child->LocalPosition().y, std::get<String>(child->Get<UIGridTableCell>()->data));
        std::sort(rows.begin(), rows.end());
        std::string text;
        for (const auto& row : rows) text += row.second;
        return text;
    }
    // Puts a finger down and moves it step by step, but doesn't lift it, so the views are still
    // held afterwards. Places count from the middle of a 1280 by 720 screen with y upwards, while
    // events count fractions with y downwards: {125, -60} becomes about {0.598, 0.583}.
    void Drag(Vec2 from, std::vector<Vec2> moves) {
        InputEvent event;
        event.finger = 1;
        const auto send = [&](InputEvent::Kind kind) {
            event.kind = kind;
            event.position = {0.5f + from.x / 1280, 0.5f - from.y / 720};
            app.Handle(event);
        };
        send(InputEvent::Kind::PointerDown);
        for (const Vec2 by : moves) {
            from = from + by;
            send(InputEvent::Kind::PointerMove);
        }
    }
    UIGridTable* table = nullptr;
};

}  // namespace

TEST_F(UIGridTableTest, ColumnsStandSideBySideHoweverOftenTheyAreRenewed) {
    // The rows differ in length on purpose: the second has a value more than there are columns,
    // the third only its frozen one.
    table->SetRowDatas({{String("a"), 1, 2}, {String("b"), 1, 2, 3}, {String("c")}});
    for (int time = 0; time < 3; ++time) {
        table->Renew();
        std::vector<float> x{At("Corner/Place").Children()[0]->LocalPosition().x};
        for (const auto& header : At("Headers/Grid").Children()) x.push_back(header->LocalPosition().x);
        // With the padding of 10 the columns are 101, 60 and 75 wide. Half widths alone would put
        // the centres 80.5 and 67.5 apart; the steps expected here are the whole numbers 80 and
        // 68.
        EXPECT_EQ(x, (std::vector<float>{50.5f, 130.5f, 198.5f}));
        EXPECT_EQ(table->ColumnCellSizes()[2], (Vec2{75, 40}));
        // The header and the first row take 40 each, and half of the second row makes it 100.
        EXPECT_EQ(At("Left/Grid").Children()[1]->LocalPosition().y, -100);
        // Two cells for each of the first two rows and none for the third: the surplus 3 gets no
        // cell, and missing values don't either.
        EXPECT_EQ(At("Right/Grid/Sideways/Grid").Children().size(), 4u);
    }
}

TEST_F(UIGridTableTest, HeadersSortAndTurnTheOrder) {
    table->SetRowDatas({{String("b"), 10, 0.5f}, {String("a"), 9, 0.25f}, {String("C"), 20}});
    table->Renew();
    EXPECT_EQ(Rows(), "abC");
    auto* second = At("Headers/Grid").Children()[0]->Get<UIGridTableHeader>();
    auto* third = At("Headers/Grid").Children()[1]->Get<UIGridTableHeader>();
    // The first switch to a column sorts it downwards, the next one upwards. The values count as
    // numbers: 20, 10, 9 gives Cba, whereas as text 9 would come first.
    second->SwitchingSortOrder();
    EXPECT_EQ(Rows(), "Cba");
    second->SwitchingSortOrder();
    EXPECT_EQ(Rows(), "abC");
    third->SwitchingSortOrder();
    EXPECT_EQ(Rows(), "baC") << "a row without a value stands last";
    EXPECT_EQ(table->SortedHeaderIdx(), 2);
    EXPECT_TRUE(table->IsDescendingSort());
    EXPECT_FALSE(second->IsSelected() || second->IsDescending());
    // Indices count the frozen column too, so 0 to 2 exist here. 3 is out of range and leaves the
    // order as it was.
    table->SortByHeaderIdx(3, false);
    EXPECT_EQ(table->SortedHeaderIdx(), 2);
}

TEST_F(UIGridTableTest, ADragMovesAllViewsOfTheDirectionInWhichItBegan) {
    List<UIGridTable::Row> rows = Empty;
    for (int i = 0; i < 6; ++i) rows.push_back({String(std::to_string(i)), i, i});
    table->SetRowDatas(rows);
    table->Renew();
    Frames(1);
    EXPECT_NEAR(At("Headers").Get<UIPanel>()->ClipRect().width, 49.5f, 0.01f);  // from the frozen column to the window's edge
    // The window is 100 high and the header takes 40 of it.
    EXPECT_NEAR(At("Right").Get<UIPanel>()->ClipRect().height, 60, 0.01f);
    const struct {
        std::vector<Vec2> moves;
        // The first move decides. {-20, 15} is wider than high, so the later 30 upwards is
        // ignored; {-20, 20} is a tie, which goes to the vertical, and the later -30 sideways is
        // ignored.
        float sideways, down;
    } cases[] = {{{{-20, 15}, {0, 30}}, -20, 0}, {{{-20, 20}, {-30, 0}}, 0, 20}};
    for (const auto& c : cases) {
        table->Renew();  // back to the start
        Drag({125, -60}, c.moves);
        EXPECT_NEAR(At("Headers").LocalPosition().x, c.sideways, 0.01f);
        EXPECT_NEAR(At("Right/Grid/Sideways").LocalPosition().x, c.sideways, 0.01f);
        EXPECT_NEAR(At("Left").LocalPosition().y, c.down, 0.01f);
        EXPECT_NEAR(At("Right").LocalPosition().y, c.down, 0.01f);
        table->SortByHeaderIdx(1, true);
        EXPECT_NEAR(At("Left").LocalPosition().y, 0, 0.01f) << "whoever sorts wants to see who is first";
        // The touched cells go; nothing stays held.
        table->SetRowDatas(rows);
        Frames(1);
        EXPECT_FALSE(At("Headers").Get<UIScrollView>()->IsPressed() || At("Left").Get<UIScrollView>()->IsPressed());
    }
    table->Renew();
    InputEvent wheel;
    wheel.kind = InputEvent::Kind::Wheel;
    // The same point as in the drags, over the first row of an unfrozen column. Six rows of 40 in
    // a view of 60 leave 180 to scroll, so the step of 60 isn't cut short.
    wheel.position = {0.5f + 125 / 1280.0f, 0.5f + 60 / 720.0f};
    wheel.delta = {0, -1};
    app.Handle(wheel);
    EXPECT_NEAR(At("Left").LocalPosition().y, 60, 0.01f);
    EXPECT_NEAR(At("Right").LocalPosition().y, 60, 0.01f);
}

}  // namespace game
