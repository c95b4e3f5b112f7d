/*
 * Measures the screens that show many things, with a bag filled to a given number of swords. A
 * simulated player goes from the bag to a hero's gear, the forge, the collection and at last a
 * single item's panel. On the way, choosing, renewing, drawing and idle frames are measured by
 * themselves and reported under the step they belong to. Lists are found in whichever view is
 * current, so each lookup has to follow the step that opens its view.
 */
#include <algorithm>
#include <string>

#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "bench/startup/Visits.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "screens/item/EquipCollectionView.h"
#include "screens/item/UIItemPreviewPopup.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "screens/parts/item/UIItemList.h"

using namespace game;

namespace {

/// As many swords lie in the bag, and nothing else that can be worn or fed to them.
void FillBag(int pieces) {
    TeamSchema& team = Team();
    // The loop walks a copy of the list, since RemoveItemById changes the list itself, and
    // removing from what is being walked would upset the iteration.
    for (const auto& item : List<Ptr<ItemSchema>>(team.items))
        if (ItemTypeUtil::IsEquipment(item->type) || ItemKindTypeUtil::IsEnchantStone(ItemKindType(item->CachedItemData()->kindType)))
            team.RemoveItemById(item->_id.View());
    MersenneTwister random(1);
    for (int i = 0; i < pieces; ++i) {
        // Rarities go round from 1 to 6: of 20 swords, rarities 1 and 2 get four each and the
        // others three.
        const Ptr<ItemSchema> sword = ItemSchemaUtil::CreateDefaultEquipment({.itemType = 21, .rarity = 1 + i % 6, .level = 1}, random);
        // Ids count up from 10,000,000, so no two of these swords share one.
        sword->_id = std::to_string(10'000'000 + i);
        team.AddItem(sword);
    }
}
/// The longest list on the screen.
template <class T>
T& Longest() {
    std::vector<T*> lists;
    ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(lists, true);
    // With no lists, max_element would return the end, which must not be dereferenced.
    if (lists.empty()) throw std::runtime_error("there is no such list");
    // If several lists are equally long, the first one found is taken.
    return **std::ranges::max_element(lists, {}, [](const T* list) { return list->Sources().size(); });
}
/// How long it takes to choose a thing there, after so many others.
template <class T>
double Choose(T& list, int others) {
    // The earlier choices are made before the clock starts. With others = 18, indices 0 to 17 are
    // selected untimed and index 18, the 19th thing, is timed; so the list needs more than that
    // many entries.
    for (int i = 0; i < others; ++i) list.SelectIndex(i);
    const auto begin = SteadyClock::now();
    list.SelectIndex(others);
    return Since(begin) * 1000;
}

/// Things where they are many. The argument: how many pieces of gear there are.
void LookAtThings(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        FillBag(int(state.range(0)));
        const TeamSchema& team = Team();
        player.See("bag", ViewType::BagView);

        const auto gear = std::make_shared<HeroViewParam>();
        gear->startupMode = "Equip";
        player.See("what a hero wears", ViewType::HeroView, gear);
        auto& shelf = Longest<UIItemList>();
        player.Tell("what a hero wears", "ms to choose", Choose(shelf, 1));
        constexpr int Renewals = 20, Frames = 120;
        const auto renewed = SteadyClock::now();
        // Twenty renewals are timed together and divided, which evens out a single slow one.
        for (int i = 0; i < Renewals; ++i) shelf.Renew();
        player.Tell("what a hero wears", "ms to renew", Since(renewed) * 1000 / Renewals);
        // Two seconds pass before the count begins, so that what the renewals leave to be done
        // isn't charged to the idle frames.
        player.Play("sleep 2");
        const uint64_t before = allocations;
        for (int i = 0; i < Frames; ++i) player.Frame();
        player.Tell("what a hero wears", "allocations a frame", double(allocations - before) / Frames);

        const auto forge = std::make_shared<ForgeViewParam>();
        forge->startupMode = "Enchant";
        // The forge is opened with the last item in the bag, so the bag must not be empty.
        forge->enchantContextParam.startupEnchantEquipId = team.items.back()->_id;
        player.See("forge", ViewType::ForgeView, forge);
        auto& materials = Longest<UIItemAllInOneList>();
        player.Tell("forge", "ms for the 19th material", Choose(materials, 18));
        player.Tell("forge", "materials", materials.FilteredSourceCount());

        player.See("collection", ViewType::EquipCollectionView);
        auto& book = *ViewLoader::Instance().GetView<EquipCollectionView>(ViewType::EquipCollectionView);
        const auto& categories = ItemRows().equipCollectionData->EquipCategories();
        player.Work("categories", int(categories.size()), [&](int i) { book.OnSelectCategory(categories[size_t(i)]->categoryNameKey); });

        player.GoHome();
        UIItemPreviewPopup::ShowCollected(21, 0);
        player.Play("sleep 1");
        // The panel is looked up in the popup opened last, once it has had a second to appear.
        auto& panel = *UIPopupBase::GetLastPopup()->Object().GetInChildren<UIItemInfo>();
        constexpr int Times = 500;
        const auto drawn = SteadyClock::now();
        for (int i = 0; i < Times; ++i) panel.Refresh();
        player.Tell("a thing's panel", "ms anew", Since(drawn) * 1000 / Times);
        player.Tell("a thing's panel", "options", double(panel.CachedBuffOps().size()));
        const auto listed = SteadyClock::now();
        // Builds the options of the same item without drawing anything, to be held against the
        // time for the whole panel above.
        for (int i = 0; i < Times; ++i) benchmark::DoNotOptimize(ItemSchemaUtil::BuildBuffOps(*panel.Source()));
        player.Tell("a thing's panel", "ms for its options alone", Since(listed) * 1000 / Times);
    }
}
// The whole visit is made once for each bag size.
BENCHMARK(LookAtThings)->ArgName("pieces")->Arg(20)->Arg(200)->Arg(3000)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
