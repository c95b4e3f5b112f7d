/*
 * Gives a company what it would have after weeks of play: friends, a trained squad, missions won,
 * expeditions under way, rewards taken, league places and kettles at work. The helpers change the
 * team directly and gather in one list what it has done; GivePast hands that list to Count at its
 * end. GivePast has to come before SendOut, which fills squads that WinMissions has made, and
 * before TakePastRewards, which claims what has been counted.
 */
#include "sandbox/CompanyPast.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "account/adventure/AdventureBattle.h"
#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/inn/AlchemyDeals.h"
#include "account/inn/InnDeals.h"
#include "account/progress/AchievementUtil.h"
#include "account/progress/EventSchemas.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/social/FriendDeals.h"
#include "account/team/SquadSchemaUtil.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/BattleStatRecords.h"
#include "data/EventRecords.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"

namespace game {
namespace {

void MeetFriends(TeamSchema& team, int64_t now) {
    constexpr size_t Friends = 7;
    constexpr int64_t Ago = 30 * PlanSchemaUtil::OneDay;
    const auto& all = Neighbours::All();
    // With fewer than seven neighbours, all of them become friends, since 30 days ago.
    for (size_t i = 0; i < std::min(Friends, all.size()); ++i) FriendDeals::BeAccepted(team, all[i]->_id, now - Ago);
}

/// Those who have lit the lamps. They have learned by it.
List<int32_t> TrainSquad(TeamSchema& team, List<AchievementUpdater>& counted) {
    using Updater = AchievementProgressUpdater;
    constexpr int32_t Level = 25, Stars = 3;
    // The races of those who fought, which GivePast hands on to CountLamps and WinMissions.
    List<int32_t> races = Empty;
    const Ptr<SquadSchema> squad = team.GetSquad(0);
    // A team without this squad goes through an empty list, and slots without a hero are passed
    // over.
    for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>(Empty))
        if (const Ptr<ActorSchema> hero = team.FindActor(slot->actorId)) {
            // exchange hands back the old value, so only the growth is counted: from level 10 to
            // 25 it is 15. A hero already above these limits keeps its level and stars, and its
            // growth is 0.
            const int32_t level = std::exchange(hero->level, std::max(hero->level, Level));
            const int32_t stars = std::exchange(hero->grade, std::max(hero->grade, Stars));
            races.push_back(hero->race);
            counted.push_back(Updater::CreateActorLevelUpCount(hero->level - level));
            counted.push_back(Updater::CreateActorLevel(hero->race, hero->level));
            for (auto& one : AchievementEvents::OfHeroRaised(*hero, stars, hero->awkLevel)) counted.push_back(one);
        }
    return races;
}

/// Each of the stage's groups has been beaten once, and who leads them.
List<Ptr<KillDesc>> BeatenAt(const StageData& stage) {
    List<Ptr<KillDesc>> beaten = Empty;
    const auto fall = [&](const Ptr<SpawnUnitData>& enemy) {
        beaten.push_back(std::make_shared<KillDesc>(KillDesc{.raceType = enemy->raceType, .count = 1}));
    };
    // The groups hold indexes into stage.enemies, which must lie within it. An enemy that stands
    // in two groups is entered twice, each time with a count of 1.
    for (const auto& group : stage.spawnSets)
        for (const int32_t index : group->unitIdxs) fall(stage.enemies[size_t(index)]);
    for (const auto& boss : stage.bosses) fall(boss);
    return beaten;
}

void CountLamps(Caller& caller, const List<int32_t>& heroes, List<AchievementUpdater>& counted) {
    for (const auto& lamp : caller.Story().pointDatas) {
        const auto own = caller.Team().adventure->GetWorldPoint(lamp->uid);
        const StageData* stage = AdventureBattle::StageAt(*lamp, lamp->stageId);
        // Left out are lamps for which the team has no point, those without a stage, and those of
        // rank 0, which count as not won.
        if (!own || !stage || own->GetRank(0) == 0) continue;
        // One victory is assumed for each lamp, so its energy is counted once.
        counted.push_back(AchievementProgressUpdater::CreateUsedEnergyCountCmd(stage->energyCost));
        for (auto& one : AchievementEvents::OfAdventureWon(*lamp, *stage, own->GetRank(0), BeatenAt(*stage), heroes, true))
            counted.push_back(one);
    }
}

// Degrees 0 and 1 are won; squads and expeditions go by the last of them, Steps - 1 = 1.
constexpr int32_t Steps = 2;  // of each mission that the company knows

void SendAlso(TeamSchema& team, int32_t squadIdx, size_t most) {
    // A squad that is there already stays as it is, so repeated calls add nothing.
    if (team.GetSquad(squadIdx)) return;
    const Ptr<SquadSchema> squad = Clone(*team.GetSquad(SquadSchema::MainSquadIdx));
    // The copy needs an id and an index of its own, or it would pass for the main squad.
    squad->_id = Global::CreateObjectId();
    squad->idx = squadIdx;
    // Cuts only what is too long; with SIZE_MAX the squad keeps its full size.
    if (squad->slots.size() > most) squad->slots.resize(most);
    team.squads.push_back(squad);
}

/// The company knows all missions. The main squad also receives the first guest of a night.
void WinMissions(TeamSchema& team, const List<int32_t>& heroes, List<AchievementUpdater>& counted) {
    for (const MissionData* mission : StageRows().GetAllMissionDatas()) {
        // Stands before the check for normal missions, so that the others get their squad of this
        // kind, too. The indexes lie ten apart for each type: type 3 gets the first one plus 30.
        if (mission && mission->useMultiSquad) SendAlso(team, SquadSchema::MissionMultiSqudIdx_Begin + mission->missionType * 10, SIZE_MAX);
        if (!mission || mission->setType != int32_t(MissionSetType::Normal)) continue;
        // The loop below counts steps 0 and 1, so degree 2 says that both are done.
        team.GetMission(mission->missionType)->degree = Steps;
        for (int32_t step = 0; step < Steps; ++step) {
            const List<Ptr<KillDesc>> beaten = BeatenAt(*RowOf::Stage(mission->GetStageIdByDegree(step)));
            for (auto& one : AchievementEvents::OfMissionWon(*mission, step, beaten, heroes)) counted.push_back(one);
        }
        // SendOut works out its index in the same way from type and degree, and relies on finding
        // the squad there.
        const int32_t squadIdx = SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission->missionType, Steps - 1);
        SendAlso(team, squadIdx, mission->missionType == int32_t(MissionType::Solo) ? 1 : SIZE_MAX);
    }
}

/// The main squad stays at home. Of the others the best go who aren't out yet.
void FillWithOthers(TeamSchema& team, int32_t squadIdx) {
    List<String> busy = Empty;
    for (const auto& slot : team.GetSquad(SquadSchema::MainSquadIdx)->slots) busy.push_back(slot->actorId);
    for (const auto& expedition : team.expeditions) busy.insert(busy.end(), expedition->curActorIds.begin(), expedition->curActorIds.end());
    List<Ptr<ActorSchema>> others = Empty;
    for (const auto& hero : team.actors)
        if (!busy.Contains(hero->_id)) others.push_back(hero);
    // Level decides, and grade only between equal levels: (12, 3) goes before (12, 2), and both
    // before (9, 4). Equal heroes keep the team's order, so the choice is the same each time.
    std::ranges::stable_sort(others, std::greater(), [](const auto& hero) { return std::pair(hero->level, hero->grade); });
    const auto& slots = team.GetSquad(squadIdx)->slots;
    // With fewer free heroes than slots, the slots left over stay as they are.
    for (size_t i = 0; i < std::min(slots.size(), others.size()); ++i) slots[i]->actorId = others[i]->_id;
}

}  // namespace

void GivePast(Caller& caller) {
    TeamSchema& team = caller.Team();
    MeetFriends(team, caller.Now());
    // Taken before TrainSquad, so the team is counted as it began and the training is added to
    // that.
    List<AchievementUpdater> counted = AchievementEvents::OfNewTeam(team.actors);
    counted.push_back(AchievementProgressUpdater::CreateTeamLevel(team.level));
    const List<int32_t> heroes = TrainSquad(team, counted);
    CountLamps(caller, heroes, counted);
    WinMissions(team, heroes, counted);
    // The time is a day back, so these deeds belong to yesterday and not to today.
    Count(caller, counted, caller.Now() - PlanSchemaUtil::OneDay);
}

void SendOut(TeamSchema& team, int64_t now) {
    constexpr int32_t Battles = 3;
    constexpr int64_t Hour = PlanSchemaUtil::OneDay / 24;
    const auto send = [&](MissionType mission, int64_t ago) {
        const int32_t squadIdx = SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(int32_t(mission), Steps - 1);
        const int32_t road = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(ExpeditionType::NormalMission), int32_t(mission), 1);
        // Filled just before each start, since FillWithOthers looks in team.expeditions for those
        // already out; the second group must not take heroes of the first.
        FillWithOthers(team, squadIdx);
        ExpeditionUtil::Start(team, road, squadIdx, Steps - 1, Battles, now - ago);
    };
    // This one left four hours ago, the next one Hour / 3, or 20 minutes, ago, so they have come
    // differently far.
    send(MissionType::Escort, 4 * Hour);
    send(MissionType::Conquest, Hour / 3);
}

void TakePastRewards(TeamSchema& team, int64_t now) {
    constexpr size_t StillWaiting = 3;  // in each part of the book
    for (const auto& set : AchievementRows().achievementSetDatas) {
        const auto type = AchievementSetType(set->type);
        if (type != AchievementSetType::GrowingAchievement && type != AchievementSetType::AdventureAchievement &&
            type != AchievementSetType::ActorAchievement)
            continue;
        // Gathered in full before anything is completed, so that it is known which three come
        // last.
        List<const AchievementData*> reached = Empty;
        for (const auto& data : set->achievementDatas)
            if (AchievementUtil::IsClaimable(team, *data)) reached.push_back(data.get());
        // Adding on the left avoids size() - 3, which would wrap around for short lists. Of five
        // reached, numbers 0 and 1 are completed; of three or fewer, none.
        for (size_t i = 0; i + StillWaiting < reached.size(); ++i) AchievementUtil::Complete(team, *reached[i], now);
    }
}

bool FillKettle(TeamSchema& team, int32_t kettle, List<String>* whoStirs) {
    const auto recipes = std::views::reverse(ItemRows().alchemyDatas);  // those for beginners take nothing
    // Searched from the end of the list: the last recipe that isn't locked for the team and of
    // which CountFree gives more than 0.
    const auto recipe = std::ranges::find_if(
        recipes, [&team](const auto& one) { return !AlchemyDeals::WhyLocked(*one, team) && AlchemyDeals::CountFree(*one, team) > 0; });
    if (recipe == recipes.end()) return false;
    AlchemyDeals::ChangeRecipe(team, kettle, (*recipe)->gameResourceType, (*recipe)->itemType);
    // Asked only after the recipe is set, since the seats are chosen for the kettle as it then
    // stands.
    const List<AlchemyDeals::Seat> seats = AlchemyDeals::ChooseActors(team, kettle);
    for (const AlchemyDeals::Seat& seat : seats) {
        AlchemyDeals::ChangeActor(team, kettle, seat.actorSlotIdx, seat.actorId);
        if (whoStirs) whoStirs->push_back(seat.actorId);
    }
    // False also when nobody takes a seat, though the recipe stays set even so. MeetWithWeeks
    // starts its first kettle only on true.
    return !seats.empty();
}

/// What it has won there yesterday still waits. Today's place has to be found anew.
static void StandInLeagues(TeamSchema& team, int64_t now) {
    constexpr int32_t Place = 38, Companies = 240, Tier = 3, Power = 8'000;
    const auto round = std::make_shared<FlagPvpEntrySchema>();
    round->teamId = team._id;
    round->type = int32_t(FlagPvpType::Normal);
    round->curAtkSquadIdx = SquadSchema::FlagPvpAtk1SquadIdx;
    round->rewardTier = Tier;
    round->rewardAssignedBp = Power;
    const auto doors = std::make_shared<SurvivalPvpEntrySchema>();
    doors->teamId = team._id;
    // One lambda serves both kinds of entry, which are separate types but name these fields alike.
    const auto stood = [now](auto& entry) {
        entry.rewardRank = Place;
        entry.rewardTotalRank = Companies;
        entry.rewardResetTime = now;
    };
    stood(*round);
    stood(*doors);
    PutRecord(team.flagPvpEntries, &FlagPvpEntrySchema::type, round);
    team.survivalPvpEntry = doors;
}

/// A weapon has grown as far as it takes to go into a better one.
static void GrowMainPiece(TeamSchema& team) {
    // Recipes are tried in their order, and only the first fitting item is raised; one that is
    // already higher keeps its level.
    for (const auto& recipe : ItemRows().itemCraftDatas)
        for (const auto& item : team.items)
            if (recipe->customItemCostTypes.Contains(item->type) && item->rarity >= recipe->customItemCostRarity) {
                item->level = std::max(item->level, recipe->customItemCostLevel);
                return;
            }
}

void MeetWithWeeks(Caller& caller) {
    TeamSchema& team = caller.Team();
    StandInLeagues(team, caller.Now());
    GrowMainPiece(team);
    const auto& guests = InnRows().relationDatas;
    // The first race for which ToCreate gives nothing back; if there is none, no relation begins.
    const auto guest = std::ranges::find_if(guests, [&team](const auto& one) { return !InnDeals::ToCreate(team, one->race); });
    if (guest != guests.end()) InnDeals::Create(team, (*guest)->race);
    PutIntoBox(team, LetterOfCoupon("FIRSTLAMP"));
    for (const SeasonPassData* season : SeasonPassUtil::GetCreatableSeasonPassDatas({}, caller.Now()))
        SeasonPassUtil::Begin(team, season->type, caller.Now());
    for (const int32_t practice : JumpingEventSchemaUtil::GetJumpingEventTypesInProgress(caller.Now()))
        team.jumpingEvents.push_back(std::make_shared<JumpingEventSchema>(JumpingEventSchema{
            ._id = Global::CreateObjectId(), .teamId = team._id, .type = practice, .startTime = caller.Now(), .rewarded = Empty}));
    constexpr int32_t KettleLevel = 5, Batches = 5;  // a third kettle, and nothing in it
    // A company that is already further keeps its level.
    team.alcLevel = std::max(team.alcLevel, KettleLevel);
    // Kettle 0 works on five batches from now on; kettle 1 only gets its recipe and those who
    // stir, and isn't started.
    if (FillKettle(team, 0)) AlchemyDeals::Start(team, 0, Batches, caller.Now());
    FillKettle(team, 1);
}

}  // namespace game
