/*
 * Times work on a large signed-in account: finding where a thing can be had, checking red dots,
 * and taking letters. The first two have a plain walk over the same kind of data beside them as a
 * yardstick. Each benchmark holds a SignedIn for its whole run, which starts the session before
 * anything asks for the team and ends it on the way out.
 */
#include <benchmark/benchmark.h>

#include "account/economy/GameRequestUtil.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/social/MailSchemaUtil.h"
#include "account/team/Session.h"
#include "bench/Allocations.h"
#include "bench/team/BigAccount.h"
#include "data/GotchaRecords.h"
#include "data/RecordLists.h"
#include "engine/record/Record.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

struct SignedIn {
    SignedIn() { Session::Instance().Init(MakeTeam(300, 3000)); }
    ~SignedIn() { Session::End(); }
    // As a member it is made before the constructor's body runs MakeTeam, and goes only after the
    // destructor's body has ended the session.
    const BattleContent content;
};

/// Everywhere one thing can be had: missions, shops, draws within draws. Beside one walk over the draws alone.
void PlacesOfOneThing(benchmark::State& state) {
    const SignedIn player;
    size_t places = 0;
    for (auto _ : state) places = UILocationFinder::FindLocationsByItemType(int32_t(state.range(0))).size();
    state.counters["places"] = double(places);
}
BENCHMARK(PlacesOfOneThing)->Arg(50003)->Arg(60003)->Arg(27101)->Unit(benchmark::kMillisecond);

// The yardstick visits each unit of each draw once and does not follow draws within draws. Draws
// without a table are skipped, and a unit without an item adds 1.
void PlacesOfOneThing_OneWalk(benchmark::State& state) {
    const SignedIn player;
    for (auto _ : state) {
        int64_t rewards = 0;
        for (const auto& gotcha : GotchaRows().gotchas)
            if (gotcha->table)
                for (const auto& pack : gotcha->table->groupPacks)
                    for (const auto& group : pack->groups)
                        for (const auto& unit : group->units) rewards += unit->item ? unit->item->itemType : 1;
        // Without a use of the sum the compiler could drop the whole walk.
        benchmark::DoNotOptimize(rewards);
    }
}
BENCHMARK(PlacesOfOneThing_OneWalk)->Unit(benchmark::kMillisecond);

/// Every kind of red dot at once, each asked about everything it knows. The game asks for one badge a frame. Beside one look at each hero
/// and thing.
void AllDots(benchmark::State& state) {
    const SignedIn player;
    List<NotifierType> types = Empty;
    // The null pointer is there for its type alone, to pick the enum whose names are wanted.
    for (const auto& [name, value] : EnumNames(static_cast<const NotifierType*>(nullptr))->names) types.push_back(NotifierType(value));
    // One default-made context of each kind.
    const std::tuple<NullContext, ActorContext, ItemContext, StackableItemContext, BagContext, ItemCraftContext, AlchemyContext,
                     ShopContext, GotchaContext, EventGotchaContext, MonthlyShopSlotContext, CashShopProductContext, MailContext,
                     FriendContext, FlagPvpContext, MissionContext, MissionSetContext, RaidContext, ManorDefenseContext, InnRelationContext,
                     SpecialQuestPackContext, SeasonPassContext, UnifiedEventContext>
        contexts;
    int32_t count = 0;
    for (auto _ : state) {
        // Starts over on each pass, so the counter tells the dots of one pass and not of all.
        count = 0;
        // Unfolds into one Check for each of the 23 contexts, in the order of the tuple, each with
        // the full list of types.
        std::apply([&](const auto&... context) { ((count += NotifierManager::Check(types, &context)), ...); }, contexts);
    }
    state.counters["dots"] = count;
}
BENCHMARK(AllDots)->Unit(benchmark::kMillisecond);

void AllDots_OneWalk(benchmark::State& state) {
    const SignedIn player;
    for (auto _ : state) {
        int64_t seen = 0;
        for (const auto& hero : Team().actors) seen += hero->level;
        for (const auto& item : Team().items) seen += item->count;
        benchmark::DoNotOptimize(seen);
    }
}
BENCHMARK(AllDots_OneWalk)->Unit(benchmark::kMillisecond);

// Stands in the place of a server's answer: ApplyAnswer is given the rewards through it.
struct Taken {
    GameResources rewards;
};
/// 100 letters with three things each, taken at once.
void TakeLetters(benchmark::State& state) {
    const SignedIn player;
    TeamSchema& team = Team();
    std::vector<int32_t> materials;
    for (const auto& [type, data] : ItemRows().itemDataMap) {
        // Once a hundred are found, the size test keeps further materials from being created,
        // though the walk goes on to the end.
        const Ptr<ItemSchema> own = type >= 25000 && materials.size() < 100 ? ItemSchemaUtil::CreateMaterial(type, 1) : nullptr;
        if (!own || team.FindItemByItemType(type)) continue;
        // Types are the keys of the map, so these ids differ from each other: type 25000 gets
        // 925000.
        own->_id = Id(900000 + type);
        team.AddItem(own);  // more of the same comes
        materials.push_back(type);
    }
    // The team is not made anew between passes, so amounts pile up: one pass hands out 1,000 gold,
    // 100 crystals and two of each material. The index below needs all hundred materials to have
    // been found.
    for (auto _ : state)
        for (int i = 0; i < 100; ++i) {
            MailSchema letter;
            const GameResources rewards{GameResourceDataUtil::MakePointReward(GameResourceType::Gold, 10),
                                        GameResourceDataUtil::MakePointReward(GameResourceType::Crystal, 1),
                                        GameResourceDataUtil::MakeMaterial(materials[size_t(i)], GameResourceOpType::Reward, 2)};
            // Take comes first, because ApplyAnswer needs the deal it returns.
            const Deal deal = MailSchemaUtil::Take(team, letter);
            ApplyAnswer(team, Taken{rewards}, deal, 0);
        }
}
BENCHMARK(TakeLetters)->Unit(benchmark::kMillisecond);

}  // namespace
