/*
 * Puts a company's team into one of three prepared conditions: everything of the day used up,
 * every hero at work, or everything finished. NeedOf reads the wanted condition from the start of
 * a name, StoryOf names the quest that goes with it, and Bring makes the changes by way of
 * SpendAll, SendEverybodyOut or Finish. LeaveATry goes the other way and gives back one free try
 * where the day's tries were used up. All of them change the caller's team in place and stamp it
 * with the caller's time. The order of steps counts: what brings rewards runs before purses and
 * bags are emptied or filled, and levels are set before anything is measured by them.
 */
#include "sandbox/BuildersCompany.h"

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/CostumeManager.h"
#include "account/inn/AlchemyDeals.h"
#include "account/modes/FlagPvpDeals.h"
#include "account/modes/MiniGameDeals.h"
#include "account/modes/RaidOfficeDeals.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "account/progress/AchievementUtil.h"
#include "account/progress/DailyRewardUtil.h"
#include "account/social/FriendDeals.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "sandbox/CompanyPast.h"
#include "sandbox/FilledBag.h"
#include "sandbox/Payment.h"
#include "sandbox/Sandbox.h"
#include "server/requests/InnRequests.h"

namespace game {
namespace {

/// With room for what comes.
void FillPurses(TeamSchema& team, int64_t now, int32_t amount) {
    // The kinds of resource come from the enum's own names; one for which the team has no field
    // yields null and is passed over. A purse gets the amount, but at most half of what it can
    // hold: with 10,000,000 asked and a limit of 1,000,000 it holds 500,000. An amount of 0
    // empties it.
    for (const EnumType::Name& known : EnumTypeOf<GameResourceType>()->names)
        if (int32_t* purse = team.PointField(GameResourceType(known.value)))
            *purse = std::min(amount, TeamRows().GetMaxGameResourcePointAmount(GameResourceType(known.value)) / 2);
    // Filling never lowers the energy, so a team that has more than its maximum keeps it. Only an
    // amount of 0 or less takes it away.
    team.energy = amount > 0 ? std::max(team.energy, team.GetMaxEnergy()) : 0;
    team.lastEnergyTime = now;
}
void ThrowAwayMaterials(TeamSchema& team) {
    // Only what stacks is thrown away; pieces that don't stack stay in the bag.
    std::erase_if(team.items, [](const Ptr<ItemSchema>& item) { return ItemTypeUtil::IsStackable(item->type); });
    team.mails = Empty;  // gifts, too
}

/// Whatever waits to be taken is taken, and gone.
void TakeEverything(TeamSchema& team, int64_t now) {
    // Rewards land in the team itself, so this has to run before the purses get their final
    // amounts. SpendAll calls it first, and Finish calls it before FillPurses.
    if (DailyRewardUtil::CanGetTodayReward(team, now)) DailyRewardUtil::ReceiveTodayReward(team, now);
    for (const auto& set : AchievementRows().achievementSetDatas)
        for (const auto& data : set->achievementDatas)
            if (!AchievementUtil::IsOfGuild(*data) && AchievementUtil::IsClaimable(team, *data))
                AchievementUtil::Complete(team, *data, now);
    for (const auto& expedition : team.expeditions) ExpeditionUtil::Collect(team, *expedition, now);
    team.friendCommonRewardRewards = Empty;
}

// ---- today's tries, calls and purchases ----

void UseUpMissions(TeamSchema& team, int64_t now) {
    // Each count goes to its limit and is stamped with the present time, so that it stands as a
    // count of today. The team needs a record for every mission and every set in the tables.
    const StageBalanceData& rules = StageRows();
    for (const MissionData* mission : rules.GetAllMissionDatas()) {
        MissionSchema& own = *team.GetMission(mission->missionType);
        own.battleCnt = mission->maxBattleCnt;
        own.chargeCnt = mission->GetMaxChargeCnt();
        own.battleCntResetTime = own.lastChargeTime = own.battleTime = now;
    }
    for (const auto& set : rules.missionSetDatas) {
        MissionSetSchema& own = *team.GetMissionSet(set->setType);
        // A limit below 0 would otherwise be stored as a negative count; -1 becomes 0 here.
        own.battleCnt = std::max(0, set->maxSetBattleCnt);
        own.battleCntResetTime = now;
    }
    ManorDefenseSchema& manors = *team.GetManorDefense();
    manors.battleCnt = ManorDefenseRows().maxBattleCnt;
    manors.battleCntResetTime = now;
}

void UseUpLamps(const Caller& caller, int64_t now) {
    // Touches only points that the team has a record of and that have a daily limit. Those with a
    // limit of 0 or less stay as they were.
    for (const auto& point : caller.Story().pointDatas)
        if (const Ptr<WorldPointSchema> own = caller.Team().adventure->GetWorldPoint(point->uid); own && point->maxDailyBattleCnt > 0) {
            own->dailyBattleCnt = point->maxDailyBattleCnt;
            own->lastBattleTime = now;
        }
}

void UseUpNightWatch(TeamSchema& team, int64_t now) {
    const ArenaBalanceData& rules = ArenaRows();
    // The free and the paid counts both go to their daily limits. Tickets at hand are a number of
    // their own and have to be 0 too, or there would still be a way to join.
    RaidSchema& raid = *team.GetRaid();
    raid.freeSearchCount = rules.raidCardCommon->dailyFreeSearchCount;
    raid.paidSearchCount = rules.raidCardCommon->dailyPaidSearchCount;
    raid.freeJoinCount = rules.raidCardCommon->dailyFreeJoinCount;
    raid.paidJoinTicketBuyCount = rules.raidCardCommon->dailyPaidJoinTicketCount;
    raid.paidJoinTicketCount = 0;
    raid.lastResetTime = now;
    // Without a season there is nothing to use up, and no entry is made. The entry is put under
    // its season's number, by which LeaveATry finds it again.
    if (const WorldBossData* season = rules.GetLastWorldBossData(now)) {
        const auto entry = std::make_shared<WorldBossEntrySchema>();
        entry->_id = Global::CreateObjectId();
        entry->teamId = team._id;
        entry->season = season->season;
        entry->successCnt = season->maxSuccessCnt;
        entry->successCntResetTime = now;
        PutRecord(team.worldBossEntries, &WorldBossEntrySchema::season, entry);
    }
}

void FieldSquads(TeamSchema& team, std::initializer_list<int32_t> places) {
    for (const int32_t place : places) {
        // A squad that the team has put up itself is left alone; only missing places get a copy of
        // the main squad.
        if (team.GetSquad(place)) continue;
        // The slots of the copy are moved below, so it must have slots of its own; otherwise the
        // main squad's heroes would change their places too.
        const Ptr<SquadSchema> squad = Clone(*team.GetSquad(SquadSchema::MainSquadIdx));
        squad->_id = Global::CreateObjectId();
        squad->idx = place;
        int32_t line = 0;
        // The first slot goes to (0, 0), the next to (0, 1), and so on, so no two of them share a
        // place.
        for (const auto& slot : squad->slots) slot->SetGridXY(0, line++);             // on the stages each has a place of his own
        // With 4 slots copied and 6 allowed, two empty ones are added. A copy that is already
        // larger than the limit isn't cut.
        const int32_t most = SquadSchemaUtil::GetMaxActorNumInSquad(place, nullptr);  // and more of them may go
        while (int32_t(squad->slots.size()) < most) squad->slots.push_back(std::make_shared<SquadSlotSchema>());
        team.squads.push_back(squad);
    }
}

/// It stands in the leagues already, has called all the rivals that come in a day, and has been behind all doors.
void UseUpStages(TeamSchema& team, int64_t now) {
    // The squads come first, because the tier below is assigned by the strength of the attacking
    // one.
    FieldSquads(team, {SquadSchema::FlagPvpAtk1SquadIdx, SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::SurvivalPvpAtkSquadIdx,
                       SquadSchema::SurvivalPvpDefSquadIdx});
    const StageBalanceData& stages = StageRows();
    const FlagPvpData& rules = *stages.flagPvpNormalData;
    const auto round = std::make_shared<FlagPvpEntrySchema>();
    round->teamId = team._id;
    round->type = int32_t(FlagPvpType::Normal);
    round->curAtkSquadIdx = SquadSchema::FlagPvpAtk1SquadIdx;
    round->tierAssignedBp = team.CalcSquadBattlePowerOnlyMainActors(SquadSchema::FlagPvpAtk1SquadIdx);
    round->tier = stages.AssignFlagPvpTier(round->type, round->tierAssignedBp, 0);
    round->tierAssignedTime = round->lastOpponentResetCntResetTime = now;
    // Tier and reward are stamped with the start of their plan's running period, not with the
    // present time, so they belong to the period that holds now.
    round->tierResetTime = PlanSchemaUtil::GetPeriodStart(rules.resetTierPlan, now);
    round->rewardResetTime = PlanSchemaUtil::GetPeriodStart(rules.resetRewardPlan, now);
    round->rewardTier = round->rewardRank = FlagPvpDeals::Waits;
    round->opponentResetCnt = rules.maxResetOpponentCnt;
    PutRecord(team.flagPvpEntries, &FlagPvpEntrySchema::type, round);

    const auto doors = std::make_shared<SurvivalPvpEntrySchema>();
    doors->teamId = team._id;
    doors->battleCnt = SurvivalPvpDeals::Rules().maxBattleCnt;
    doors->battleCntResetTime = doors->rewardResetTime = PlanSchemaUtil::GetPeriodStart(SurvivalPvpDeals::Rules().rewardResetPlan, now);
    team.survivalPvpEntry = doors;
}

/// Shelves are empty, and nobody fills them again today.
void BuyOut(TeamSchema& team, int64_t now) {
    // The seed is fixed, so the same tables give the same products each time.
    MersenneTwister random(1);
    for (const auto& data : ItemRows().shopDatas) {
        if (ShopSchemaUtil::IsGuildShop(data->shopType)) continue;
        // A shop that the team knows is changed in place; one it hasn't visited yet is made, so
        // that no shop of the tables is left to be stocked afresh. Shops of guilds are skipped.
        const Ptr<ShopSchema> known = team.FindShopByShopType(data->shopType);
        const Ptr<ShopSchema> shop = known ? known : std::make_shared<ShopSchema>();
        shop->teamId = team._id;
        shop->type = data->shopType;
        shop->products = data->RandomProducts(random);
        // A stock above the threshold counts as endless and can't be emptied. Costumes keep their
        // stock as well.
        for (const auto& product : shop->products)  // whoever has bought a costume wears it: none is sold out otherwise
            if (product->stock <= ShopSchemaUtil::InfinityStockThreshold && product->type != int32_t(GameResourceType::Costume))
                product->stock = 0;
        shop->lastRefreshTime = shop->lastTotalBuyCntChangeTime = now;
        // Limits below 0 are stored as 0, here and for the resets done by hand.
        shop->totalBuyCnt = std::max(0, data->maxTotalBuyCnt);
        if (data->resetData) shop->resetCnt = std::max(0, data->resetData->manuallyResetCnt);
        if (data->CanResetCntResetByPlan())
            shop->lastResetTime = PlanSchemaUtil::GetPeriodStart(data->resetData->manuallyResetCntResetPlan, now);
        team.SetShop(shop);
    }
    // One draw may have several free picks, so the loop goes on until none is left. It ends only
    // because each round records a pick at the same time that the question is asked for.
    for (const auto& draw : GotchaRows().gotchas)
        while (GotchaLastPickTimeUpdater::IsFreePickableNow(team.gotchas, draw->gotchaId, now))
            team.gotchas = GotchaLastPickTimeUpdater::UpdateLastFreePick(team.gotchas, draw->gotchaId, 1, now);
}

void GreetEverybody(TeamSchema& team, int64_t now) {
    List<String> friends = Empty;
    for (const auto& one : team.friends) friends.push_back(one->id);
    FriendDeals::SendFriendships(team, friends, now);
    // A team without an inn gets an empty list. The list is a copy, but it holds pointers, so the
    // counts reach the team's own relations.
    for (const auto& guest : team.inn ? team.inn->relations : List<Ptr<InnRelationSchema>>(Empty))
        for (const EnumType::Name& way : EnumTypeOf<InnInteractionType>()->names)
            while (!guest->IsInteractionCntMax(way.value, now)) guest->CountInteraction(way.value, now);
    // Support and chat are taken for granted here, unlike the inn: the team must have both.
    RozoSupportSchema& kew = *team.support;
    kew.dailyUsedCnt = RozoSupportRows().maxNormalSupportUseCnt;
    kew.eventDailyUsedCnt = RozoSupportRows().maxEventSupportUseCnt;
    kew.lastUsedTime = kew.lastEventUsedTime = now;
    team.chat->freeShoutTicketCount = 0;
    team.chat->freeShoutTicketChargeStartTime = now;
}

void SpendAll(Caller& caller) {
    // TakeEverything is first, and FillPurses and ThrowAwayMaterials are last, because the steps
    // between can still bring something in, such as the daily gifts of the stalls. Emptied
    // earlier, purses and bags wouldn't stay empty. One time serves for all the stamps.
    TeamSchema& team = caller.Team();
    const int64_t now = caller.Now();
    TakeEverything(team, now);
    UseUpMissions(team, now);
    UseUpLamps(caller, now);
    UseUpNightWatch(team, now);
    UseUpStages(team, now);
    for (const MiniGameType stall : MiniGameBalanceData::GetAllMiniGameTypes())
        if (const MiniGameData* data = MiniGameDeals::FindData(int32_t(stall))) {
            // Tries are used up by starting games until none is left. The daily gift is taken only
            // where at least one game has been counted, so a stall that allows no tries gives
            // none.
            MiniGameSchema& own = MiniGameDeals::RecordOf(team, int32_t(stall));
            while (MiniGameDeals::TriesLeft(*data, own) > 0) MiniGameDeals::Start(own, now);
            if (own.challengeCnt > 0) MiniGameDeals::TakeDailyGift(own);
        }
    BuyOut(team, now);
    GreetEverybody(team, now);
    FillPurses(team, now, 0);
    ThrowAwayMaterials(team);
}

// ---- every hero at work ----

/// On all roads, at all manors, in the Night Watch's office and at the kettles; the last kettle is left for whoever looks for somebody.
void SendEverybodyOut(TeamSchema& team, int64_t now) {
    // The ids are copied before anything else, because the last loop removes heroes from the team
    // while it walks through them. What is in busy has a place already and is neither sent again
    // nor removed.
    List<String> all = Empty, busy = Empty;
    for (const auto& hero : team.actors) all.push_back(hero->_id);
    for (const MissionData* mission : StageRows().GetAllMissionDatas()) {
        MissionSchema& own = *team.GetMission(mission->missionType);
        // Only missions that forbid a hero to come twice keep a list of those used; for them
        // everybody counts as used.
        if (mission->cantUseUsedActors) own.usedActorIds = all;
        own.battleCntResetTime = now;
    }
    for (const auto& manor : ManorDefenseRows().manors) {
        ManorSchema& own = *team.GetManorDefense()->GetManor(manor->type);
        own.usedActorIds = all;
        own.resetTime = now;
    }
    // An end time of 0 means that nobody is on that road. Heroes on the others are busy before the
    // office and the kettles choose theirs.
    for (const auto& expedition : team.expeditions)
        if (expedition->endTime != 0) busy.insert(busy.end(), expedition->curActorIds.begin(), expedition->curActorIds.end());

    team.GetRaid()->hunterLv = ArenaRows().maxHunterLv;
    size_t next = 0;
    // The place in the list is shared by all calls, so each hero is offered once at most, even
    // when a slot refuses him. With A, B and C, and B busy, the answers are A, then C, then NilId.
    const auto nextIdle = [&] {
        while (next < all.size() && busy.Contains(all[next])) ++next;
        return next < all.size() ? all[next++] : String(NilId);
    };
    for (const auto& place : ArenaRows().raidOfficeSlotDatas)
        if (const String hero = nextIdle(); RaidOfficeDeals::CanAssign(team, place->slotId, hero))
            busy.push_back(hero), team.GetRaid()->AssignActorToOfficeSlot(place->slotId, hero);

    const ItemBalanceData& rules = ItemRows();
    // The level is raised first, since the number of open kettles is read from it.
    team.alcLevel = TeamRows().maxAlcLevel;
    const int32_t kettles = rules.GetUnlockedAlchemySlotCount(team.alcLevel);
    // With 4 kettles open, 0, 1 and 2 are filled and 3 stays free; with one or none, nothing is
    // filled. The first kettle that can't be filled ends the loop, and the later ones stay empty
    // too.
    for (int32_t kettle = 0; kettle + 1 < kettles; ++kettle) {
        if (!FillKettle(team, kettle, &busy)) break;
        constexpr int32_t Batches = 5;
        AlchemyDeals::Start(team, kettle, Batches, now);
    }
    // Whoever finds no place has never come along.
    for (const String& id : all)
        if (!busy.Contains(id) && !team.GetSquad(SquadSchema::MainSquadIdx)->FindSquadSlotByActorId(id)) team.RemoveActorById(id);
}

// ---- all is done ----

/// Until nothing but a price could stop him, and none does.
void RaiseToTheTop(TeamSchema& team, ActorSchema& hero) {
    const ActorBalanceData& rules = ActorRows();
    // The order matters: the highest enchantment is looked up by the grade, and the level is set
    // to MaxLevel only after grade, enchantment and awakening. Skills, attributes and runes are
    // raised last, when the hero is otherwise complete.
    hero.grade = rules.GetActorMaxGrade();
    hero.encLevel = rules.GetActorMaxEnchantLevel(hero.grade);
    hero.encExp = hero.exp = 0;
    // A race without awakening data keeps its awakening level, costume and awakened skills as they
    // are.
    if (hero.CachedRaceData()->awakeningData) {
        hero.awkLevel = rules.maxAwakeningLevel;
        hero.costume = int32_t(CostumeType::Awakening);
        ActorSchemaUtil::SetDefaultAwkSkills(hero.race, hero.awkLevel, hero.awkSkills);
    }
    hero.level = hero.MaxLevel();
    // ToLevelUpSkill answers with what stands in the way, and as long as that is nothing, one more
    // level is added. Attributes and the rune cost below work alike. Each loop ends only if its
    // step comes nearer to the limit that the question checks. Skills that belong to the character
    // are left out.
    for (const auto& row : hero.CachedRaceData()->actorSkillList)
        if (const SkillData* skill = RowOf::Skill(row->skillType); skill && !ActorGrowth::IsOfCharacter(*skill))
            while (!ActorGrowth::ToLevelUpSkill(hero, skill->skillId, 1)) ActorGrowth::LevelUpSkill(hero, skill->skillId, 1);
    for (const auto& row : hero.CachedRaceData()->attrDatas)
        while (!ActorGrowth::ToLevelUpAttr(hero, row->attrType, team)) ActorGrowth::LevelUpAttr(hero, row->attrType);
    while (!ActorGrowth::ToLevelUpRuneCost(hero)) ActorGrowth::LevelUpRuneCost(hero);
    // The old list is replaced as a whole by each ability of the hero's tastes at its highest
    // amount. Without tastes in the tables he keeps what he has.
    if (const ActorFoodData* tastes = FoodRows().FindActorFoodData(hero.race)) {
        hero.foodAbils = Empty;
        for (const int32_t taste : tastes->GetAllAbilityTypes())
            hero.foodAbils.push_back(
                std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{.abilType = taste, .amount = tastes->GetMaxAbilAmount(taste)}));
    }
}

/// As large as they can be, and not one piece more fits.
void FillBags(TeamSchema& team) {
    const ItemBalanceData& rules = ItemRows();
    // Bags are extended before anything goes in, because GetBagSize is asked for each item below.
    team.bagExtendCnts = Empty;
    for (const int32_t bag : rules.GetBagIds())
        team.bagExtendCnts.push_back(std::make_shared<BagExtendSchema>(BagExtendSchema{bag, rules.GetMaxBagExtendCnt(bag)}));
    constexpr int MoreThanFits = 3000;
    for (const Ptr<ItemSchema>& item : MakeFilledBag(MoreThanFits, team._id)) {
        const int32_t bag = rules.GetBagIdByItemType(item->type), size = team.GetBagSize(bag);
        // What stacks and is owned already gets no second row: its count is raised to the larger
        // of the two, so 20 owned and 50 offered make 50, not 70. This needs no free place, so it
        // works in a full bag too.
        const Ptr<ItemSchema> owned = ItemTypeUtil::IsStackable(item->type) ? team.FindItemByItemType(item->type) : nullptr;
        if (owned) owned->count = std::max(owned->count, item->count);
        else if (size < 0 || team.CountItemByBagId(bag) < size) team.items.push_back(item);
    }
}

void WinEverything(TeamSchema& team) {
    FieldSquads(team, {SquadSchema::FlagPvpAtk1SquadIdx, SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::FlagPvpGrandSquad1Idx,
                       SquadSchema::SurvivalPvpAtkSquadIdx, SquadSchema::SurvivalPvpDefSquadIdx});
    // The degree reached is the number of degrees there are, so a mission with 10 of them stands
    // at 10. The manors are done likewise.
    for (const MissionData* mission : StageRows().GetAllMissionDatas())
        team.GetMission(mission->missionType)->degree = int32_t(mission->stageIdsByDegree.size());
    for (const auto& manor : ManorDefenseRows().manors)
        team.GetManorDefense()->GetManor(manor->type)->degree = int32_t(manor->degrees.size());
}

void MeetEverybody(Caller& caller) {
    List<Ptr<RewardGenData>> others = Empty;
    for (const int32_t race : ActorRows().CachedHeroRaceType()) {
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = race;
        // Only races that the team doesn't have yet are added, so nobody joins twice and heroes
        // already there aren't replaced.
        if (!caller.Team().FindActorByRaceType(race)) others.push_back(RewardGenDataUtil::CreateActor(1000, hero));
    }
    GameRequest::InteractionWithInnActor::ResponseData joined;
    MersenneTwister random(1);
    joined.rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas(others, nullptr, random);
    // The heroes join through Agree, as rewards of an answer. That answer is needed only for this
    // and is dropped afterwards.
    Agree(caller, joined, {AnalyticsActionType::InteractionWithInnActor});
}

void Finish(Caller& caller) {
    TeamSchema& team = caller.Team();
    const int64_t now = caller.Now();
    // New heroes must be there before the loop that raises everybody, or they would stay at their
    // beginnings. Levels and degrees are set before TakeEverything, so that achievements are
    // judged by the finished team. Purses and bags are filled last, over whatever the rewards and
    // shops have left.
    MeetEverybody(caller);
    const TeamBalanceData& rules = TeamRows();
    team.level = rules.maxLevel;
    team.cookLevel = rules.maxCookLevel;
    team.alcLevel = rules.maxAlcLevel;
    team.exp = team.cookExp = team.alcExp = 0;
    team.GetRaid()->hunterLv = ArenaRows().maxHunterLv;
    WinEverything(team);
    for (const auto& hero : team.actors) RaiseToTheTop(team, *hero);
    TakeEverything(team, now);
    BuyOut(team, now);
    // This is only an upper bound; FillPurses still stops at half of each purse's limit.
    FillPurses(team, now, 1'000'000'000);
    FillBags(team);
}

}  // namespace

BuildersCompany::Need BuildersCompany::NeedOf(const String& name) {
    // Only the beginning is compared, so several companies can share a condition:
    // "workbench-busy-2" is Busy as well. Capitals count, and a plain "workbench" is Nothing.
    return name.starts_with("workbench-spent")  ? Spent
           : name.starts_with("workbench-busy") ? Busy
           : name.starts_with("workbench-end")  ? AtEnd
                                                : Nothing;
}

// Every need but AtEnd gets the fixed quest. For AtEnd each main group with quests overwrites the
// one before, so the last quest of the last such group in the list remains. If there is none, the
// fixed one stays.
String BuildersCompany::StoryOf(Need need, const AdventureCoreData& story) {
    String last = "MainQuest_3_15";
    if (need == AtEnd)
        for (const QuestGroupData& group : story.questGroupDatas)
            if (group.type == QuestGroupData_Type::MainQuest && !group.quests.empty()) last = group.quests.back().name;
    return last;
}

void BuildersCompany::LeaveATry(Caller& caller) {
    constexpr int32_t OilForABattle = 5;
    // Lowers a count and never raises it. With a limit of 3, a count of 3 becomes 2 and a count of
    // 1 stays 1. A limit of 1, 0 or -1 gives 0, so the count never falls below 0 through this.
    const auto leaveOne = [](int32_t& used, int32_t most) { used = std::min(used, std::max(0, most - 1)); };
    TeamSchema& team = caller.Team();
    const StageBalanceData& rules = StageRows();
    for (const MissionData* mission : rules.GetAllMissionDatas()) {
        MissionSchema& own = *team.GetMission(mission->missionType);
        leaveOne(own.battleCnt, mission->maxBattleCnt);
        // A try alone isn't enough where heroes may come only once, so the list of those used is
        // emptied too, here and for the manors.
        own.usedActorIds = Empty;
    }
    for (const auto& set : rules.missionSetDatas) leaveOne(team.GetMissionSet(set->setType)->battleCnt, set->maxSetBattleCnt);
    leaveOne(team.GetManorDefense()->battleCnt, ManorDefenseRows().maxBattleCnt);
    for (const auto& manor : team.GetManorDefense()->manors) manor->usedActorIds = Empty;
    const RaidCardCommonData& raids = *ArenaRows().raidCardCommon;
    // Only the free searches and joins get a try back; the paid ones stay as they are.
    leaveOne(team.GetRaid()->freeSearchCount, raids.dailyFreeSearchCount);
    leaveOne(team.GetRaid()->freeJoinCount, raids.dailyFreeJoinCount);
    // There may be no season, or no entry of the team for it; then there is nothing to give back.
    // The entry of the doors below may be missing in the same way.
    if (const WorldBossData* season = ArenaRows().GetLastWorldBossData(caller.Now()))
        if (const auto entry = FindRecord(team.worldBossEntries, &WorldBossEntrySchema::season, season->season))
            leaveOne(entry->successCnt, season->maxSuccessCnt);
    if (team.survivalPvpEntry) leaveOne(team.survivalPvpEntry->battleCnt, SurvivalPvpDeals::Rules().maxBattleCnt);
    // Raises the energy to 5 if there is less; a team with more loses nothing.
    team.energy = std::max(team.energy, OilForABattle);
}

void BuildersCompany::Bring(Caller& caller, Need need) {
    // A need of Nothing leaves the team as it is. For Busy the materials are thrown away before
    // the heroes are sent, so whatever that step leaves in the bag stays there. The purses are
    // filled before it as well, so they don't cover up what it changes in them.
    TeamSchema& team = caller.Team();
    if (need == Spent) SpendAll(caller);
    if (need == AtEnd) Finish(caller);
    if (need != Busy) return;
    ThrowAwayMaterials(team);
    FillPurses(team, caller.Now(), 10'000'000);
    SendEverybodyOut(team, caller.Now());
}

}  // namespace game
