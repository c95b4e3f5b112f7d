// Raids, the world boss and manors, as places where things can be got.

#include <algorithm>
#include <optional>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/RaidDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/GameType.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/boss/WorldBossView.h"
#include "screens/manor/ManorDefenseView.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {
namespace {

using Places = LocationKind::Places;

// The common start of every look: it sets isUnlocked, which SayHowOften and the later steps read,
// so it has to come first.
LocationContext Gate(UnlockId content) {
    LocationContext context;
    context.unlockId = content;
    context.isUnlocked = UnlockDescTool::IsUnlocked(int32_t(content));
    return context;
}
/// How often the player may still go today.
void SayHowOften(LocationContext& context, int32_t left, int32_t most) {
    // Three cases in this order: still locked, a limit to count against, and no limit at all. With
    // 2 left of 5 the middle text gets 2 and 5; a most of 0 never shows numbers.
    context.desc = !context.isUnlocked ? Localizer::LT("code.uilocationinfo.21")
                   : most > 0          ? Localizer::LTFormat("ui.where.tries", left, most)
                                       : Localizer::LT("code.uilocationinfo.20");
}

// ---- raids: `id` is the boss of a card that the player holds, 0 while he has to look for one ----

void FindRaids(const LocationWish& wish, Places& places) {
    if (wish.type != GameResourceType::Item) return;
    if (const Ptr<RaidSchema>& raid = Team().raid)
        for (const auto& card : raid->cards) {
            // A card that is done or has run out counts as having no degree. One that expires
            // exactly now is already out.
            const RaidCardDegreeData* degree = card->done || card->expireTime <= Now() ? nullptr : card->CachedDegreeData();
            if (degree && wish.IsIn(degree->rewards)) {
                // The first held card that brings the item ends the search, so no place with id 0
                // is offered beside it.
                LocationKind::Add(places, card->bossType, degree->degree);
                return;
            }
        }
    // A search finds the hardest that the heroes are ready for. What only harder ones bring has to wait.
    const RaidSchema raid = Team().raid ? *Team().raid : RaidSchema();
    // Worked out once, ahead of the loops, and handed to each check.
    const int32_t strongest = HeroPower::OfBest(1, int32_t(EquipPresetIdx::Raid));
    constexpr int32_t None = -1;
    int32_t place = None;
    for (const auto& card : ArenaRows().raidCards)
        for (const auto& degree : card->degrees) {
            // Each degree the heroes are ready for wipes what was found before it, and then may
            // set itself. Say a card has degrees 1 to 5, the heroes are ready up to 3, and the
            // item is in 2 and 5: 2 is noted, 3 wipes it, and 5 is what remains. If 3 brought it
            // too, 3 would remain, since 4 and 5 wipe nothing.
            if (raid.CheckRequirements(*degree, Team(), strongest)) place = None;
            if (place == None && wish.IsIn(degree->rewards)) place = degree->degree;
        }
    if (place != None) LocationKind::Add(places, 0, place);
}

LocationContext LookAtRaid(const UILocationInfoSource& place) {
    LocationContext context = Gate(UnlockId::Raid);
    const RaidCardCommonData* rules = ArenaRows().raidCardCommon.get();
    const int32_t most = rules ? rules->dailyFreeSearchCount + rules->dailyPaidSearchCount : 0;
    const RaidSchema raid = RaidDeals::Today(Team().raid ? *Team().raid : RaidSchema(), Now());
    // Free and paid searches are cut off at 0 one by one, so too many of one kind don't eat into
    // the other. With limits of 3 and 2 and counts of 4 and 0, this gives 0 + 2 = 2, where a
    // single subtraction would give 1.
    const int32_t left = rules ? std::max(0, rules->dailyFreeSearchCount - raid.freeSearchCount) +
                                     std::max(0, rules->dailyPaidSearchCount - raid.paidSearchCount)
                               : 0;
    // A held card counts as reached without a check. For a search, one card whose data has this
    // degree and whose requirements are met is enough.
    const bool isReached = place.id > 0 || std::ranges::any_of(ArenaRows().raidCards, [&](const auto& card) {
        const RaidCardDegreeData* degree = card->GetDegreeData(place.degree);
        return degree && raid.CheckRequirements(*degree, Team());
    });
    // The searches left matter only for id 0, as a card in hand needs none.
    context.isActable = context.canGetNow = context.isUnlocked && isReached && (place.id > 0 || left > 0);
    if (context.isUnlocked && !context.isActable)
        context.whyNot = Localizer::LT(isReached ? "code.startmissionbattleutil.1" : "code.uiarenagamelistelem.14");
    context.name = place.id > 0 ? Localizer::LTFormat("code.uilocationinfo.9", ActorDescTool::GetActorName(place.id), place.degree)
                                : Localizer::LTFormat("code.uilocationinfo.10", place.degree);
    if (place.id > 0 && context.canGetNow) context.desc = Localizer::LT("code.uilocationinfo.18");
    else SayHowOften(context, left, most);
    // Comes after SayHowOften and replaces its text: a count of searches is no help for a degree
    // out of reach.
    if (context.isUnlocked && !isReached) context.desc = Localizer::LT("code.uilocationinfo.19");
    return context;
}

void GoToRaid(const UILocationInfoSource&, const LocationCallback& callback) {
    // Asked before the way is called, since the answer is about the state the player came from.
    // The way is called even when it is closed, and the callback then hears Fail.
    const bool isThere = Ways::raid.IsOpen();
    Ways::raid();
    if (callback) callback(isThere ? LocationResult::OkAndViewChange : LocationResult::Fail);
}

const LocationKind raids(
    {.type = UILocationType::Raid, .order = 100, .sprite = "Main_Icon_Camp_Raid", .find = FindRaids, .look = LookAtRaid, .go = GoToRaid});

// ---- the world boss: `id` is the difficulty, `degree` the step ----

const WorldBossData* Boss() {
    // Null while the feature is closed or no boss is found for now, so each caller has to test it
    // before use.
    return UnlockManager::IsFeatureOpen(FeatureType::WorldBoss) ? ArenaRows().GetLastWorldBossData(Now()) : nullptr;
}

/// The hardest step that the best heroes together are up to; without one the first.
void FindBoss(const LocationWish& wish, Places& places) {
    const WorldBossData* boss = wish.type == GameResourceType::Item ? Boss() : nullptr;
    if (!boss) return;
    const int32_t own = WorldBossUtil::PowerAlone(*boss);
    const auto add = [&](int32_t difficulty, int32_t step) { LocationKind::Add(places, difficulty, step); };
    // Holds the last step that brings the item and that the heroes are up to. It stays empty until
    // there is one.
    std::optional<std::pair<int32_t, int32_t>> best;
    for (const auto& difficulty : boss->difficulties)
        for (int32_t step = 0; step < int32_t(difficulty->steps.size()); ++step) {
            const auto* extra = difficulty->GetExtraRewards(step);
            // Steps without the item are passed over before their power is looked at, so they
            // can't end the search. Extra rewards may be missing for a step.
            if (!wish.IsIn(difficulty->basicRewards) && !(extra && wish.IsIn(*extra))) continue;
            const int32_t game = GameType::Make(GameCategoryType::WorldBoss, boss->season, step + difficulty->type);
            // Stops at the first fitting step that is too hard. With a power of 5000 and steps
            // asking 3000, 4500 and 6000, the third ends the search and the second is added. If
            // the very first asks 6000, it is added itself, so the player sees at least where the
            // item is.
            if (own < ArenaRows().CalcSuggestedBattlePower(game, 0, false))
                return best ? add(best->first, best->second) : add(difficulty->type, step);
            best = {difficulty->type, step};
        }
    // Reached when no fitting step was too hard; then the last one is taken, or nothing if the
    // item is nowhere.
    if (best) add(best->first, best->second);
}

LocationContext LookAtBoss(const UILocationInfoSource& place) {
    LocationContext context = Gate(UnlockId::WorldBoss);
    const WorldBossData* boss = Boss();
    context.name = Localizer::LTFormat("code.uilocationinfo.11", place.id);
    const Ptr<WorldBossEntrySchema> own = boss ? Team().FindWorldBossEntry(boss->season) : nullptr;
    // Without an entry for this season nothing has been used up, so all of them are left. Without
    // a boss both numbers are 0.
    const int32_t most = boss ? boss->maxSuccessCnt : 0, left = own ? own->GetRemainedSuccessCount(Now()) : most;
    // The page can be opened with no tries left; only canGetNow asks for one.
    context.isActable = context.isUnlocked && boss;
    context.canGetNow = context.isActable && left > 0;
    SayHowOften(context, left, most);
    return context;
}

void GoToBoss(const UILocationInfoSource& place, const LocationCallback& callback) {
    const auto page = std::make_shared<WorldBossViewParam>();
    // The page wants one number, the difficulty's type plus the step, the same sum that FindBoss
    // uses to ask for the power. A type of 100 with step 3 opens 103.
    page->selectedDegree = place.id + place.degree;
    UILocationUtil::GoToView(ViewType::WorldBossView, page, callback);
}

const LocationKind bosses({.type = UILocationType::WorldBoss,
                           .order = 106,
                           .sprite = "Main_Icon_Camp_Raid",
                           .isOnePlace = true,
                           .find = FindBoss,
                           .look = LookAtBoss,
                           .go = GoToBoss});

// Pushes the view directly, with no callback to report to, unlike GoToBoss.
void GoWithCandles(int32_t degree) {
    const auto page = std::make_shared<WorldBossViewParam>();
    page->selectedDegree = degree;
    ViewLoader::Instance().Push(ViewType::WorldBossView, page);
}
/// How many candles it were the last time may be from weeks ago.
bool IsOutgrown(const WorldBossData& boss) {
    const int32_t last = Session::Instance().TeamSaveData()->GetLastWorldBossDegree(boss.season);
    const int32_t game = GameType::Make(GameCategoryType::WorldBoss, boss.season, last);
    const int32_t asked = ArenaRows().CalcSuggestedBattlePower(game, -1, false);
    // If nothing is asked for the last degree, it doesn't count as outgrown and is kept.
    return asked > 0 && !NextStep::IsWorthTheWalk(asked, WorldBossUtil::PowerAlone(boss));
}
/// Whoever hasn't met him yet doesn't begin with one candle.
const Fills ways([] {
    Ways::worldBoss = [] {
        constexpr int32_t AsLastTime = -1;
        const WorldBossData* boss = Boss();
        const bool isNew = boss && !Session::Instance().TeamSaveData()->HasMetWorldBoss(boss->season);
        // IsOutgrown is asked only for a boss that has been met. Without a boss both conditions
        // are false, so the pointer isn't followed and the view is opened with -1.
        GoWithCandles(isNew || (boss && IsOutgrown(*boss)) ? WorldBossUtil::FittingDegree(*boss) : AsLastTime);
    };
});

/// As long as he has something left for today. Whoever looks for something to do finds a fight that he may lose.
NextStep ToBoss() {
    const WorldBossData* boss = Boss();
    // Only the type is filled in: the tries and their text don't depend on the place, and the
    // name, which does, isn't used here.
    const LocationContext today = LookAtBoss({.type = UILocationType::WorldBoss});
    // canGetNow has to be tested first, since it is true only if LookAtBoss had a boss; the lines
    // below follow the pointer without another test.
    if (!today.canGetNow || boss->difficulties.empty()) return {};
    const int32_t degree = WorldBossUtil::DaringDegree(*boss);
    const int32_t race = ArenaDescTool::GetBossRaceType(*boss->GetDifficultyData(degree));
    // The degree is captured by value, because the step may be taken long after this function has
    // returned.
    return {ActorDescTool::GetActorName(race), today.desc, race, [degree] { GoWithCandles(degree); }};
}
const NextStep::Offers offers(NextStep::Kind::GreatBoss, ToBoss);

// ---- manors ----

void FindManors(const LocationWish& wish, Places& places) {
    const ManorDefenseBalanceData* rules = BalanceManager::GetManorDefenseBalanceData();
    if (wish.type != GameResourceType::Item || !rules || !UnlockManager::IsFeatureOpen(FeatureType::ManorDefense)) return;
    for (const auto& manor : rules->manors) {
        // Takes an index into the manor's degrees, from 0 on, and doesn't check it. A degree
        // without a stage row gives nothing.
        const auto gives = [&](int32_t degree) {
            const StageData* stage = RowOf::Stage(manor->degrees[size_t(degree)]->stageId);
            return stage && wish.IsIn(stage->rewardGens);
        };
        const int32_t count = int32_t(manor->degrees.size());
        int32_t open = 0;
        // Cut off at the number of degrees, so that open - 1 is a valid index or -1. A manor the
        // team has no record of stays at 0.
        if (Team().manorDefense)
            for (const auto& own : Team().manorDefense->manors)
                if (own->type == manor->type) open = std::min(own->degree, count);
        // Looks downwards from the last open degree first, for the hardest one that brings the
        // item.
        int32_t best = open - 1;
        while (best >= 0 && !gives(best)) --best;
        // None of the open ones has it, so the easiest of the rest is taken. With open at 3 and
        // the item in 1 and 4, the first loop stops at 1; with the item only in 4, it runs down to
        // -1 and this one climbs to 4. If it is nowhere, best ends at count and nothing is added.
        if (best < 0) {
            best = 0;
            while (best < count && !gives(best)) ++best;
        }
        if (best < count) LocationKind::Add(places, manor->type, best);
    }
}

LocationContext LookAtManor(const UILocationInfoSource& place) {
    LocationContext context = Gate(UnlockId::ManorDefense);
    context.name =
        Format("{0}: {1}", ManorDefenseDescTool::BuildManorName(place.id), ManorDefenseDescTool::BuildManorDegreeName(place.degree));
    const ManorDefenseBalanceData& rules = ManorDefenseRows();
    const ManorDefenseSchema* own = Team().manorDefense.get();
    int32_t left = own ? own->GetRemainedBattleCount(Now()) : -1, open = 0;
    // Covers a team without manor data and a negative answer from the schema alike: both count as
    // a full set of battles.
    if (left < 0) left = rules.maxBattleCnt;
    if (own)
        for (const auto& manor : own->manors)
            if (manor->type == place.id) open = manor->degree;
    context.isActable = context.isUnlocked && rules.FindManor(place.id);
    // The place's degree counts from 0, so an open of 3 lets 0 to 3 through, the last being the
    // one that comes next.
    context.canGetNow = context.isActable && open >= place.degree && left > 0;
    SayHowOften(context, left, rules.maxBattleCnt);
    // Replaces the count of battles, as they are of no use for a degree that isn't open yet.
    if (context.isUnlocked && open < place.degree) context.desc = Localizer::LT("code.uilocationinfo.19");
    return context;
}

void GoToManor(const UILocationInfoSource& place, const LocationCallback& callback) {
    const auto page = std::make_shared<ManorDefenseViewParam>();
    page->manorType = place.id;
    page->degree = place.degree;
    UILocationUtil::GoToView(ViewType::ManorDefenseView, page, callback);
}

// The three functions have to agree on what a place means: the search stores the manor's type as
// id and the index as degree, and the other two read them back that way.
const LocationKind manors({.type = UILocationType::ManorDefense,
                           .order = 105,
                           .sprite = "Main_Icon_Camp_Challenge",
                           .find = FindManors,
                           .look = LookAtManor,
                           .go = GoToManor});

}  // namespace
}  // namespace game
