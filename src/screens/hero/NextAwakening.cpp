// Who could awaken next, and where what he lacks for it can be won today.

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/progress/UIAchievementLocationInfo.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// A fight that gives it today. Null: it has to be bought, or waits.
Ptr<UILocationInfoSource> FightFor(const GameResourceData& thing) {
    using enum UILocationType;
    // The whole list of places is fetched first, since both the filter and the sorter below work
    // on it in place.
    UILocationFinder::Places places = UILocationFinder::FindLocationsOf(thing);
    // Whatever is no fight, or is a fight that can't be entered now, goes out here. This comes
    // before the sorting, so the first entry afterwards is the sorter's favourite among the fights
    // that are left.
    std::erase_if(places, [](const auto& place) {
        const bool isFight = place->type == Adventure || place->type == Mission || place->type == WorldBoss || place->type == Raid;
        return !isFight || !UILocationUtil::GetLocationContext(*place).canGetNow;
    });
    UILocationFinder::DefaultSorter(places);
    return places.ValueAt(0);
}

/// Whether a deed can be done there today.
bool IsOpenNow(const UIAchievementLocationInfoSource& place) {
    if (!place.WhyNot().IsNull()) return false;
    // Only missions need a second look. Places of other types count as open once WhyNot has no
    // reason to give.
    if (place.type != UIAchievementLocationType::Mission) return true;
    MissionContext mission;
    // The check is narrowed to the mission type in the deed's own condition, so a notice about
    // some other mission doesn't make this place look open.
    mission.missionTypes = {place.achievement->cond->missionType};
    return NotifierManager::Check({NotifierType::Mission}, &mission) > 0;
}
/// Where he has still to win before he awakens further.
NextStep ToDeedOf(const ActorSchema& hero) {
    const RaceData* race = hero.CachedRaceData();
    // The present level is the key: a hero with awkLevel 2 gets the conditions filed under 2. A
    // race without awakening data ends with an empty step.
    const auto* conditions = race && race->awakeningData ? race->awakeningData->condsByLevel.At(hero.awkLevel) : nullptr;
    if (!conditions) return {};
    for (const auto& condition : *conditions) {
        // A condition already met leaves deed null, and that leaves place null too. So the one
        // test below passes over met conditions, deeds without a place and places that are closed.
        const AchievementData* deed = condition->IsSatisfied(Team()) ? nullptr : RowOf::Achievement(condition->aid);
        const auto place = deed ? UIAchievementLocationInfoSource::FindLocation(*deed) : nullptr;
        if (!place || !IsOpenNow(*place)) continue;
        return {ActorDescTool::GetActorName(hero.race),
                Localizer::LTFormat("ui.next.awakenwins", AchievementContSchemaUtil::GetProgress(AchievementUtil::ValueOf(Team(), *deed)),
                                    deed->GetTargetProgress()),
                hero.race, [place] { place->Go(); }};
    }
    return {};
}

// Tries three things in turn: a fight for a lacking item, a deed still to be done, then the
// awakening page itself. A step without go means that this hero has nothing to offer, and
// ToAwakening asks the next one.
NextStep Awaken(const ActorSchema& hero) {
    // The call gets a clone, because hero is const here and is still read below with his present
    // awkLevel.
    const GameResources costs = ActorGrowth::LevelUpAwakening(*Clone(hero)).costs;
    if (costs.IsNull()) return {};
    for (const auto& cost : costs) {
        const int32_t own = cost->item ? Team().CountItemByItemType(cost->item->type) : 0;
        // Costs that are no items are passed over here and only count in CanPayCosts further down.
        // With 3 of 10 owned the search goes on to a fight, with 10 of 10 it moves to the next
        // cost.
        if (!cost->item || own >= cost->item->count) continue;
        const auto fight = FightFor(*cost);
        if (!fight) continue;  // something else that he lacks may be won today
        return {fight->type == UILocationType::Mission
                    ? StageDescTool::BuildMissionName(MissionType(fight->id))  // the way out has no room for steps
                    : UILocationUtil::GetLocationContext(*fight).name,
                Format("{0} {1}/{2}", ItemDescTool::GetItemName(cost->item->type), own, cost->item->count), hero.race,
                [fight] { UILocationUtil::CheckAndMoveToLocation(*fight, nullptr); }};
    }
    // Items may still be lacking at this point, only without a fight for them today. A deed is
    // therefore offered before the payment is looked at.
    if (NextStep deed = ToDeedOf(hero); deed.go) return deed;
    const bool isPaid = GameResourceDataUtil::CanPayCosts(costs, Team(), Now());
    // The page is withheld if the costs can't be paid, or if both calls answer with something that
    // counts as true. One empty answer is enough to let it through.
    if (!isPaid || (ActorGrowth::ToOpenTemple(hero, Team()) && ActorGrowth::ToLevelUpAwakening(hero, Team()))) return {};
    // The race is copied into the callback, since hero is only a reference and go runs later.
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
    // Level and grade must both be at their top while awkLevel still has room. The bare pointers
    // serve only within this call.
    for (const auto& hero : Team().actors)
        if (hero->level >= hero->MaxLevel() && hero->grade >= rules.GetActorMaxGrade() && hero->awkLevel < rules.maxAwakeningLevel)
            ready.emplace_back(ActorSchemaUtil::CalcBattlePower(*hero, 1, 15), hero.get());
    // Pairs compare by power first. Heroes of equal power fall back on their addresses, so their
    // order among themselves means nothing.
    std::ranges::sort(ready, std::greater());
    // The strongest hero with a step wins, not simply the strongest. With powers 900 and 700, the
    // second is asked only if the first has no go.
    for (const auto& [power, hero] : ready)
        if (NextStep step = Awaken(*hero); step.go) return step;
    return {};
}

// This object is built at start-up and hands ToAwakening over under its kind. Nothing else here
// calls the function.
const NextStep::Offers offers(NextStep::Kind::Awakening, ToAwakening);

}  // namespace
}  // namespace game
