// Who could awaken next, and where what he lacks for it can be won today.

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/menu/NextStep.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// A fight that gives it today. Null: it has to be bought, or waits.
Ptr<UILocationInfoSource> FightFor(const GameResourceData& thing) {
    using enum UILocationType;
    UILocationFinder::Places places = UILocationFinder::FindLocationsOf(thing);
    std::erase_if(places, [](const auto& place) {
        const bool isFight = place->type == Adventure || place->type == Mission || place->type == WorldBoss || place->type == Raid;
        return !isFight || !UILocationUtil::GetLocationContext(*place).canGetNow;
    });
    UILocationFinder::DefaultSorter(places);
    return places.ValueAt(0);
}

NextStep Awaken(const ActorSchema& hero) {
    const GameResources costs = ActorGrowth::LevelUpAwakening(*Clone(hero)).costs;
    if (costs.IsNull()) return {};
    for (const auto& cost : costs) {
        const int32_t own = cost->item ? Team().CountItemByItemType(cost->item->type) : 0;
        if (!cost->item || own >= cost->item->count) continue;
        const auto fight = FightFor(*cost);
        if (!fight) return {};
        return {fight->type == UILocationType::Mission
                    ? StageDescTool::BuildMissionName(MissionType(fight->id))  // the way out has no room for steps
                    : UILocationUtil::GetLocationContext(*fight).name,
                Format("{0} {1}/{2}", ItemDescTool::GetItemName(cost->item->type), own, cost->item->count), hero.race,
                [fight] { UILocationUtil::CheckAndMoveToLocation(*fight, nullptr); }};
    }
    const bool isPaid = GameResourceDataUtil::CanPayCosts(costs, Team(), Now());
    if (!isPaid || (ActorGrowth::ToOpenTemple(hero, Team()) && ActorGrowth::ToLevelUpAwakening(hero, Team()))) return {};
    return {ActorDescTool::GetActorName(hero.race), Localizer::LT("ui.next.awaken"), hero.race, [race = hero.race] {
        const auto page = std::make_shared<HeroViewParam>();
        page->startupMode = "Awakening";
        page->startupActorRaceType = race;
        ViewLoader::Instance().Push(ViewType::HeroView, page);
    }};
}

/// Whoever stands at his highest level, the strongest first.
NextStep ToAwakening() {
    const ActorBalanceData& rules = ActorRows();
    if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorAwaken))) return {};
    std::vector<std::pair<int32_t, const ActorSchema*>> ready;
    for (const auto& hero : Team().actors)
        if (hero->level >= hero->MaxLevel() && hero->grade >= rules.GetActorMaxGrade() && hero->awkLevel < rules.maxAwakeningLevel)
            ready.emplace_back(ActorSchemaUtil::CalcBattlePower(*hero, 1, 15), hero.get());
    std::ranges::sort(ready, std::greater());
    for (const auto& [power, hero] : ready)
        if (NextStep step = Awaken(*hero); step.go) return step;
    return {};
}

const NextStep::Offers offers(NextStep::Kind::Awakening, ToAwakening);

}  // namespace
}  // namespace game
