/*
 * Plays through the hero screens with a simulated player and reports what each step costs. One
 * benchmark fills the company up to 300 heroes and then opens the list, the gear page and the
 * level-up page, where jars are used up steadily. The other taps through the collection and
 * compares memory early and late. In both, Visits is made first, and pages are looked up after the
 * step that opens them.
 */
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "bench/startup/Visits.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"
#include "screens/hero/CollectionViewParam.h"
#include "screens/hero/HeroViewContextLevelUp.h"

using namespace game;

namespace {

constexpr int32_t Polish = 50003;

/// The company has so many heroes, and jars without end.
void Grow(size_t heroes) {
    TeamSchema& team = Team();
    // The index walks the same list that the loop lengthens, so the team needs at least one hero
    // to begin with. If it starts with 10 and AddActor appends, i runs from 0 to 289, and from 10
    // on twins are cloned from twins.
    for (size_t i = 0; team.actors.size() < heroes; ++i) {
        const Ptr<ActorSchema> twin = Clone(team.actors[i]);
        twin->_id = Format("twin {0}", int32_t(i));
        twin->level = 1;
        team.AddActor(twin);
    }
    const Ptr<ItemSchema> jars = ItemSchemaUtil::CreateMaterial(Polish, 100'000);
    jars->_id = "jars";
    // A stack the team already owns has its count set, not added to, and the new record is
    // dropped; so there aren't two stacks of the same type.
    if (const Ptr<ItemSchema> own = team.FindItemByItemType(Polish)) own->count = jars->count;
    else team.AddItem(jars);
}

/// Everything about heroes, for a company of 300.
void LookAtHeroes(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        Grow(300);
        player.See("heroes", ViewType::HeroView);
        const auto gear = std::make_shared<HeroViewParam>();
        gear->startupMode = "Equip";
        player.See("gear", ViewType::HeroView, gear);

        // Ten jars a second.
        const auto polish = std::make_shared<HeroViewParam>();
        polish->startupMode = "LevelUp";
        player.See("polish", ViewType::HeroView, polish);
        // The result of Find is dereferenced unchecked, so the page must already be open.
        auto& page = *Application::Instance()->GetWorld().Find<HeroViewContextLevelUp>();
        const Ptr<ActorSchema> hero = page.View()->SelectedActorSchema();
        const Ptr<ItemSchema> jar = Team().FindItemByItemType(Polish);
        // The selected hero may be one of the first ones, whose level Grow leaves alone; from
        // level 1 he has room to rise.
        hero->level = 1;
        // Every sixth of 120 frames uses one jar, which makes 20.
        player.Work("polish held", 120, [&](int frame) {
            if (frame % 6 == 0) page.UseItems(jar, 1);
        });
    }
}
// One iteration keeps the library from repeating the whole visit until its timing settles.
BENCHMARK(LookAtHeroes)->Unit(benchmark::kMillisecond)->Iterations(1);

/// 200 taps through the book of heroes, each of which shows another figure. It should keep what it has seen, and grow no more.
void LeafThroughTheCollection(benchmark::State& state) {
    constexpr int Taps = 200, Known = 50;
    for (auto _ : state) {
        Visits player(state);
        const auto param = std::make_shared<CollectionViewParam>();
        param->startupMode = "HeroCostume";
        player.See("collection", ViewType::CollectionView, param);
        auto& heroes = *ViewLoader::Instance().CurrentView()->Object().GetInChildren<UIActorList>();
        double before = 0;
        player.Work("taps", Taps, [&](int tap) {
            // Read just before tap 50, so taps 0 to 49 are left out of the growth and taps 50 to
            // 199 make it up.
            if (tap == Known) before = MemoryInMb();
            // The remainder starts the list over when it has fewer than 200 entries: with 120, tap
            // 120 selects index 0 again. The list mustn't be empty, or this divides by zero.
            heroes.SelectIndex(tap % heroes.FilteredSourceCount());
        });
        player.Tell("taps", "MB more after the first 50", MemoryInMb() - before);
    }
}
BENCHMARK(LeafThroughTheCollection)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
