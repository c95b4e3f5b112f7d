/*
 * Measures the lists, templates, pools, tables and labels of the UI without drawing, on a null
 * renderer. Shop builds the common stage: an application, a root with a spawn pool and a list, and
 * a loader that hands out one element template made from generated JSON. Statistics adds a table
 * to it. The benchmarks come in groups that reach a like result by different ways, and what only
 * prepares or clears up lies outside the loop or between PauseTiming and ResumeTiming where it
 * would blur the comparison.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/app/Application.h"
#include "engine/object/Asset.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"
#include "ui/UIGridTable.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISpawnPool.h"

namespace game {
namespace {

struct Wares {
    int number = 0;
};

/// As rich as the richest panels: five texts and twenty conditions.
class WaresInfo : public UIInfo<Wares> {
    COMPONENT(WaresInfo, UIInfo<Wares>)
public:
    enum class Value : int32_t { Number };
    enum class Condition : int32_t { Always, IsEven };
    using LabelFormatter = LabelFormatterBase<Value, Condition>;
    using Switcher = SwitcherBase<Condition>;

protected:
    void OnRefresh() override {
        // One test serves the labels and the switchers. Always holds for each number, IsEven for 4
        // but not for 5.
        const auto holds = [this](Condition c) { return c == Condition::Always || Source()->number % 2 == 0; };
        // The formatter's argument is ignored, because Value has a single member.
        ProcessLabelFormatters(labelFormatters, [this](Value) { return FormatValue(Source()->number); }, holds);
        ProcessSwitchers(switchers, holds);
    }

private:
    List<Ptr<LabelFormatter>> labelFormatters;
    List<Ptr<Switcher>> switchers;
};
const EnumType* EnumNames(const WaresInfo::Value*);
const EnumType* EnumNames(const WaresInfo::Condition*);
RECORD_ENUM_NAMED(WaresInfo::Value, "WaresValue", Number)
RECORD_ENUM_NAMED(WaresInfo::Condition, "WaresCondition", Always, IsEven)
MEMBERS(WaresInfo, labelFormatters, switchers)

class WaresList : public UIList<WaresInfo, Wares> {
    COMPONENT(WaresList, UIList<WaresInfo, Wares>)
public:
    using UIList::settings;
};
MEMBERS(WaresList)

std::string WaresText() {
    // Three JSON arrays grow side by side. Formatters and switchers refer to the children by name,
    // so a name has to be the same in both places.
    std::string formatters, switchers, children;
    for (int i = 0; i < 5; ++i) {
        const std::string name = "\"Text" + std::to_string(i) + "\"";
        // The comma goes before an element and is left out for the first, so the array has none at
        // its end.
        formatters += (i ? "," : "") + (R"({"fmt":"Lv.{0:N0}","args":["Number"],"label":)" + name) + "}";
        children += (i ? "," : "") + (R"({"name":)" + name) + R"(,"components":[{"type":"UILabel"}]})";
    }
    for (int i = 0; i < 20; ++i) {
        const std::string name = "\"Sign" + std::to_string(i) + "\"";
        switchers += (i ? "," : "") + (R"({"condition":"IsEven","actives":[true],"targets":[)" + name) + "]}";
        // The comma needs no condition here: five labels are already in the array when the first
        // sign is added. Together they make 25 children.
        children += R"(,{"name":)" + name + R"(,"components":[{"type":"UIWidget"}]})";
    }
    return R"({"name":"Wares","components":[{"type":"UIWidget"},{"type":"UICollider"},{"type":"WaresInfo","labelFormatters":[)" +
           formatters + R"(],"switchers":[)" + switchers + R"(]}],"children":[)" + children + "]}";
}

// The stage for the benchmarks of this namespace. It sets a static loader, so two of them must not
// overlap: the destructor of one would take the loader from the other.
struct Shop {
    Shop() {
        prefab = Template::Read(Json::Parse(WaresText()), "ui/Wares");
        // The path is ignored, and each request gets the same element. The lambda holds this,
        // which is why the destructor has to remove it. It is set before the scene is made, as the
        // list there names its element by path.
        AssetLoader<const Template>::load = [this](const String&) { return prefab; };
        const auto scene = Template::Read(Json::Parse(R"({"name":"Root","layer":8,"components":[{"type":"UIRoot"},{"type":"UISpawnPool"}],
            "children":[{"name":"List","components":[{"type":"WaresList","cont":"List/Grid","contElemPrefab":"ui/Wares"}],
            "children":[{"name":"Grid","components":[{"type":"UIGrid","perLine":5}]}]}]})"),
                                          "scene");
        root = &scene->Instantiate(app.GetWorld());
        app.GetWorld().Create("camera").Add<UICamera>();
        // The list exists only once the scene has been instantiated.
        list = app.GetWorld().Find<WaresList>();
        Frame();
    }
    ~Shop() { AssetLoader<const Template>::load = nullptr; }
    void Frame() { app.Frame(0.016f); }
    void Show(int count) {
        List<Ptr<Wares>> wares = Empty;
        // The shift grows with each element and is kept between calls, so an element's number
        // differs from the one shown in its place before. On a new Shop, Show(3) gives 1, 3, 5 and
        // the next Show(3) gives 4, 6, 8. With 300 elements each place rises by 300.
        for (int i = 0; i < count; ++i) wares.push_back(std::make_shared<Wares>(Wares{i + ++shift}));
        list->SetSourceList(wares).Renew();
    }

    // The order of these members matters: the application is built on the renderer, so the
    // renderer comes first and is destroyed after it.
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    Ptr<const Template> prefab;
    GameObject* root = nullptr;
    WaresList* list = nullptr;
    int shift = 0;
};

// 300 elements: reused in place, taken from the pool, made anew.
void RenewRecycled(benchmark::State& state) {
    Shop shop;
    // The elements are made here, outside the timing, so the loop meets a list that is already
    // full.
    shop.Show(300);
    for (auto _ : state) shop.Show(300);
}
void RenewFromPool(benchmark::State& state) {
    Shop shop;
    shop.Show(300);
    for (auto _ : state) {
        state.PauseTiming();
        // Emptying the list and the frame after it are not timed. What remains is the filling of
        // an empty list.
        shop.list->Clear();
        shop.Frame();
        state.ResumeTiming();
        shop.Show(300);
    }
}
void RenewFresh(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // A new Shop brings a new world, so no element of an earlier turn can be used again.
        auto shop = std::make_unique<Shop>();
        state.ResumeTiming();
        shop->Show(300);
        state.PauseTiming();
        // Destroyed before the next turn builds its Shop. The other way round, this destructor
        // would clear the loader that the new one had just set.
        shop.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(RenewRecycled)->Unit(benchmark::kMillisecond);
BENCHMARK(RenewFromPool)->Unit(benchmark::kMillisecond);
BENCHMARK(RenewFresh)->Unit(benchmark::kMillisecond);

// 200 objects with a widget each: from a template, and by hand.
void InstanceTemplate(benchmark::State& state) {
    Shop shop;
    std::string children;
    // 199 parts and the screen itself make 200 objects.
    for (int i = 0; i < 199; ++i)
        children += (i ? "," : "") + std::string(R"({"name":"Part","components":[{"type":"UIWidget","width":30}]})");
    const auto screen =
        Template::Read(Json::Parse(R"({"name":"Screen","components":[{"type":"UIWidget"}],"children":[)" + children + "]}"), "s");
    for (auto _ : state) {
        GameObject& made = screen->Instantiate(shop.app.GetWorld(), shop.root);
        state.PauseTiming();
        // The made objects go within the pause, so that the world does not grow from one iteration
        // to the next.
        made.Destroy();
        shop.Frame();
        state.ResumeTiming();
    }
}
void InstanceByHand(benchmark::State& state) {
    Shop shop;
    World& world = shop.app.GetWorld();
    for (auto _ : state) {
        GameObject& made = world.Create("Screen", shop.root);
        made.Add<UIWidget>();
        // The same number of parts and the same width as in the template, so the two times can be
        // compared.
        for (int i = 0; i < 199; ++i) world.Create("Part", &made).Add<UIWidget>().SetWidth(30);
        state.PauseTiming();
        made.Destroy();
        shop.Frame();
        state.ResumeTiming();
    }
}
BENCHMARK(InstanceTemplate)->Unit(benchmark::kMicrosecond);
BENCHMARK(InstanceByHand)->Unit(benchmark::kMicrosecond);

// One of so many.
void SelectNext(benchmark::State& state) {
    Shop shop;
    shop.Show(int(state.range(0)));
    shop.Frame();
    for (auto _ : state) shop.list->SelectNext();
}
BENCHMARK(SelectNext)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

// 200 numbers over blows come and go: switched off in the pool, made and destroyed.
template <bool pooled>
void Blows(benchmark::State& state) {
    Shop shop;
    // Kept outside the loop: clear() leaves the capacity, so later iterations do not pay for the
    // vector's growth.
    std::vector<GameObject*> out;
    for (auto _ : state) {
        for (int i = 0; i < 200; ++i)
            out.push_back(pooled ? UISpawnPool::Spawn(shop.prefab, shop.root) : &shop.prefab->Instantiate(shop.app.GetWorld(), shop.root));
        for (GameObject* one : out) pooled ? UISpawnPool::Despawn(one) : one->Destroy();
        out.clear();
        // The sweep counts in both variants, so destroyed objects are paid for in the time of
        // those who destroyed them.
        shop.app.GetWorld().Sweep();
    }
}
BENCHMARK(Blows<true>)->Name("BlowsPooled")->Unit(benchmark::kMillisecond);
BENCHMARK(Blows<false>)->Name("BlowsMadeAnew")->Unit(benchmark::kMillisecond);

// 100 rows by 10 columns: everything, and only the order.
struct Statistics : Shop {
    // Shop's constructor has run by now, so the world and the root are ready to take the table.
    Statistics() {
        // One template serves as header and as cell. Its labelData names the child that carries
        // the label.
        templates = Template::Read(Json::Parse(R"({"name":"Cell","components":[{"type":"UIGridTableHeader","labelData":"Text"}],
            "children":[{"name":"Text","components":[{"type":"UILabel"}]}]})"),
                                   "ui/Cell");
        table = &app.GetWorld().Create("Table", root).Add<UIGridTable>();
        List<UIGridTableColumn> columns = Empty;
        List<UIGridTable::Row> rows = Empty;
        for (int i = 0; i < 10; ++i) {
            UIGridTableColumn& column = columns.emplace_back();
            column.name = std::to_string(i);
            column.headerPrefab = column.cellPrefab = templates;
            column.fmt = "{0:N0}";
        }
        for (int i = 0; i < 100; ++i) {
            UIGridTable::Row& row = rows.emplace_back();
            // Row 3, column 2 gives (111 + 22) % 101 = 32. As 101 is prime and there are only 100
            // rows, no number occurs twice within a column, and sorting meets no ties.
            for (int j = 0; j < 10; ++j) row.push_back((i * 37 + j * 11) % 101);
        }
        table->SetHeaders(columns);
        table->SetRowDatas(rows);
        table->Renew();
    }
    Ptr<const Template> templates;
    UIGridTable* table = nullptr;
};
void TableRenewed(benchmark::State& state) {
    Statistics s;
    for (auto _ : state) s.table->Renew();
}
void TableSorted(benchmark::State& state) {
    Statistics s;
    int i = 0;
    for (auto _ : state) {
        ++i;
        // The counter starts at 1 and moves to another column each time, so no sort repeats the
        // one before. Turn 3 sorts column 3 with true, turn 4 sorts column 4 with false.
        s.table->SortByHeaderIdx(i % 10, i % 3 == 0);
    }
}
BENCHMARK(TableRenewed)->Unit(benchmark::kMillisecond);
BENCHMARK(TableSorted)->Unit(benchmark::kMillisecond);

// 10,000 texts: from a panel's format, and the plain number.
void FormatLabels(benchmark::State& state) {
    Shop shop;
    UIInfoLabelFormatter formatter;
    formatter.fmt = "Lv.{0:N0} / {1}";
    UILabel& label = shop.app.GetWorld().Create("Label", shop.root).Add<UILabel>();
    formatter.label = &label;
    int n = 0;
    for (auto _ : state)
        for (int i = 0; i < 10000; ++i) {
            // The first value fills {0} and changes with each text, so the label never gets the
            // text it already has. The 10 fills {1}.
            const FormatValue values[] = {++n, 10};
            formatter.Format(values);
        }
}
void PlainLabels(benchmark::State& state) {
    Shop shop;
    UILabel& label = shop.app.GetWorld().Create("Label", shop.root).Add<UILabel>();
    int n = 0;
    for (auto _ : state)
        for (int i = 0; i < 10000; ++i) label.SetText(std::to_string(++n));
}
// The time shown is that of 10,000 texts: 5 ms would mean half a microsecond for each.
BENCHMARK(FormatLabels)->Unit(benchmark::kMillisecond);
BENCHMARK(PlainLabels)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
