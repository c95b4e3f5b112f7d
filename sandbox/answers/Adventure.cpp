// The story as the server knows it, and the special quests that it draws and pays.

#include <algorithm>
#include <cstdlib>

#include "account/adventure/AdventureBattle.h"
#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/SpecialQuestSchemaUtil.h"
#include "account/adventure/WorldMap.h"
#include "account/economy/RewardMaker.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/modes/StageRank.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/AdventureSyncContext.h"
#include "data/BalanceManager.h"
#include "data/GameResourceApplyParam.h"
#include "data/Global.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Battles.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/RoadLamps.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/SpecialQuestRequests.h"

namespace game {
namespace {

// The client sends what has changed, not the whole story, and the first change creates the team's
// record. Parts that it doesn't mention stay as they are.
const Answers<GameRequest::SyncAdventure> syncAdventure([](Caller& caller, const auto& sent, auto&) {
    if (!sent.syncContext) return;
    Ptr<AdventureSchema>& adventure = caller.Team().adventure;
    if (!adventure) adventure = std::make_shared<AdventureSchema>();
    adventure->teamId = caller.Team()._id;
    const AdventureSyncContext& change = *sent.syncContext;
    // What has changed comes as gone and as new. No number may ever be there twice: nobody could sign in with it.
    const auto merge = [](auto& rows, const auto& removed, const auto& added, auto id) {
        const auto drop = [&](int32_t key) { std::erase_if(rows, [&](const auto& row) { return (*row).*id == key; }); };
        for (const int32_t key : removed) drop(key);
        for (const auto& row : added) {
            // Dropping before adding makes a row that is already there a replacement. It also
            // covers a number that is sent twice among the new ones: the later row stays.
            drop((*row).*id);
            rows.push_back(row);
        }
    };
    if (change.play) adventure->play = change.play;
    merge(adventure->entities, change.remEntityIds, change.addEntities, &AdventureCore_EntitySchema::eid);
    merge(adventure->questGroups, change.remQuestGroupIds, change.addQuestGroups, &AdventureCore_QuestGroupSchema::gid);
    constexpr size_t MostOfAStory = 1000;  // four times as many as there are
    // Counted after the merge, so that a full story may still change if it loses as many rows as
    // it gains. Exactly 1000 is allowed.
    if (adventure->entities.size() > MostOfAStory || adventure->questGroups.size() > MostOfAStory) throw Refusal("BadRequest");
});

// ---- battles of the road ----

const WorldPointData& PointOf(const Caller& caller, int32_t uid) {
    for (const Ptr<WorldPointData>& point : caller.Story().pointDatas)
        if (point->uid == uid) return *point;
    throw Refusal("Adventure_Gone");
}
/// Its record, from the first battle on.
Ptr<WorldPointSchema> RecordOf(Caller& caller, const WorldPointData& point) {
    // Needs a story that has been synced at least once. The new record is shared with the team's
    // list, so what endBattle writes into it is the team's own.
    const Ptr<AdventureSchema>& adventure = caller.Team().adventure;
    if (!adventure) throw Refusal("Adventure_Gone");
    if (const Ptr<WorldPointSchema> known = adventure->GetWorldPoint(point.uid)) return known;
    const auto record = std::make_shared<WorldPointSchema>();
    record->pointUid = point.uid;
    record->type = int32_t(point.pointType);
    adventure->points.push_back(record);
    return record;
}

/// What Kew's cheers add to what was won.
void Cheer(Caller& caller, const WorldPointData& point, MersenneTwister& random, GameResources& rewards) {
    // The boost comes first and works on what the battle brought; the bonuses are added after it
    // and so aren't boosted themselves. The tag lets them be told from the rest.
    const RozoSupportSchema& support = *caller.Team().support;
    const auto kind = int32_t(RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(point));
    RozoSupportBuffUtil::CheckAndApplyPointRewardBoost(support, kind, caller.Now(), rewards);
    for (const Ptr<GameResourceData>& bonus : RozoSupportBuffUtil::GetAccumBonusRewards(support, kind, 1, caller.Now(), random)) {
        bonus->tag = int32_t(GameResourceTag::RozoBonusReward);
        rewards.push_back(bonus);
    }
}

/// A lamp's luck stays until a battle there has ended: nobody begins again and again until the rarest thing lies there.
String LuckAt(const WorldPointData& point) { return Format("luck at {0}", point.uid); }
// The seed is kept for each team and lamp, and posted before it is returned, so a battle that is
// broken off and begun again gets the same one. endBattle empties the entry, and the next start
// draws anew.
int32_t SeedAt(const Caller& caller, const WorldPointData& point) {
    const String known = caller.GetAccounts().Posted(LuckAt(point), caller.Team()._id);
    if (!known.empty()) return std::atoi(std::string(known.View()).c_str());
    // At least 1: neither zero nor a negative number is kept.
    const int32_t seed = std::max(1, NewSeed());
    caller.GetAccounts().Post(LuckAt(point), caller.Team()._id, Format("{0}", seed));
    return seed;
}

const Answers<GameRequest::StartAdventureBattle> startBattle([](Caller& caller, const auto& sent, auto& answer) {
    const WorldPointData& point = PointOf(caller, sent.pointUid);
    const StageData* stage = AdventureBattle::StageAt(point, sent.stageId);
    const int64_t now = caller.Now();
    if (!stage || point.locked || caller.Team().level < point.reqTeamLevel || !RoadLamps::IsReached(caller, point.uid))
        throw Refusal("Adventure_Gone");
    // The record is needed even for the first battle there, since the count of tries left is
    // worked out from it.
    const Ptr<WorldPointSchema> record = RecordOf(caller, point);
    if (point.maxDailyBattleCnt > 0 && WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*caller.Team().adventure, *record, now) < 1)
        throw Refusal("Mission_NoBattleLeft");
    // Energy is only compared here; this handler takes none away.
    if (caller.Team().GetCurEnergy(now) < AdventureBattle::GetEnergyCost(caller.Team(), caller.Story(), point.uid, *stage))
        throw Refusal("Mission_NotEnoughEnergy");
    // The uid goes in as a negative mission type, which marks a battle of the road: lamp 340 is
    // kept as -340, and endBattle turns it round again. It refuses types from 0 up.
    answer.battleSeed = Battles::Begin(caller, -point.uid, sent.stageId, SeedAt(caller, point));
});

const Answers<GameRequest::EndAdventureBattle> endBattle([](Caller& caller, const auto& sent, auto& answer) {
    BattleReport report{sent.stageRank != 0, sent.actorIds, Empty, sent.actorRaces, sent.enemyKillDescs};
    // Fought gets the report as a variable, and the rewards and the end of the battle go by its
    // survivors, races and kills as they stand after this call, not by what was sent.
    const OpenBattle battle = Battles::Fought(caller, sent.battleSeed, report);
    if (battle.missionType >= 0) throw Refusal("Mission_NoBattle");
    const WorldPointData& point = PointOf(caller, -battle.missionType);
    // Emptied after a defeat as well as after a victory, since either ends the battle.
    caller.GetAccounts().Post(LuckAt(point), caller.Team()._id, Empty);
    // startBattle begins a battle only at a stage that StageAt finds for this point, so it isn't
    // asked again.
    const StageData& stage = *AdventureBattle::StageAt(point, battle.stageId);
    const int32_t degree = StageBalanceData::GetAdventureStageDegree(battle.stageId), perfect = StageRank::GetPerfectRank(stage);
    // The rank is a set of bits, and none may lie outside the perfect one. With a perfect rank of
    // 7, 5 passes and 8 is refused. Where the perfect rank is 0, a plain 1 still passes.
    if (sent.stageRank & ~std::max(perfect, 1)) throw Refusal("Mission_InvalidRank");
    const Ptr<WorldPointSchema> record = RecordOf(caller, point);
    const int64_t now = caller.Now();

    answer.rewards = Empty;
    answer.repeatType = -1;
    bool isPerfectNow = false;
    if (sent.stageRank != 0) {
        // Ranks add up over several victories: 3 before and 5 now make 7. If 7 is perfect,
        // `isPerfectNow` holds this once; next time `before` is 7 already, and the prize for it
        // doesn't come again.
        const int32_t before = record->GetRank(degree), rank = before | sent.stageRank;
        isPerfectNow = before != perfect && rank == perfect;
        // A replay brings neither rewards nor cheers, but its rank and its try are still written
        // down below.
        if (!AdventureBattle::IsStoryReplay(caller.Team(), caller.Story(), point.uid)) {  // that costs nothing, as often as one likes
            // One generator serves the stage's rewards, those for the perfect rank and the cheers,
            // in that order. Another order would give other things for the same seed.
            MersenneTwister random(battle.seed);
            RewardMaker::MakeGameResourcesFromRewardGenDatas(stage.rewardGens, &report.races, random, answer.rewards);
            if (isPerfectNow)
                RewardMaker::MakeGameResourcesFromRewardGenDatas(stage.rewardGensForPerfectRank, &report.races, random, answer.rewards);
            Cheer(caller, point, random, answer.rewards);
        }
        record->SetRank(rank, degree);
        // One that has begun before midnight is a try of that day.
        const int32_t left = WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*caller.Team().adventure, *record, battle.begun);
        // The tries used so far and this one: with 3 a day and 2 left, 3 - 2 + 1 = 2. When all 3
        // are left it begins again at 1. A point without a limit keeps 0. A defeat doesn't come
        // here and leaves the count alone.
        record->dailyBattleCnt = point.maxDailyBattleCnt > 0 ? point.maxDailyBattleCnt - left + 1 : 0;
        record->lastBattleTime = battle.begun;
    }
    // Done after a defeat, too, with empty rewards. End is handed the rewards, so they must be
    // complete by now.
    Agree(caller, answer,
          AdventureBattle::End(caller.Team(), caller.Story(), point, stage, {sent.stageRank, report.survivors, report.races, report.kills},
                               answer.rewards, isPerfectNow, now));
    answer.point = record;
});

// ---- special quests ----

using Quests = SpecialQuestSchemaUtil;

const SpecialQuestPackData& DataOf(int32_t packType) {
    const SpecialQuestPackData* data = SpecialQuestRows().FindSpecialQuestPackData(packType);
    if (!data) throw Refusal("SpecialQuest_Gone");
    return *data;
}
SpecialQuestPackSchema& RecordOf(Caller& caller, int32_t packType) { return Quests::GetPack(caller.Team(), packType); }

// Packs name their quest groups, while the team's record holds their ids. RewardOf later matches
// groups and rewards by their place in the two lists, so both must stay in the order in which they
// were picked.
void Pick(Caller& caller, const SpecialQuestPackData& data, int64_t pickTime, MersenneTwister& random) {
    const SpecialQuestPackData::Picks picks = data.PickQuestGroupNamesAndRewardIdxs(random);
    List<int32_t> gids = Empty;
    for (const String& name : picks.questGroupNames) {
        const auto group = std::ranges::find(caller.Story().questGroupDatas, name, &QuestGroupData::name);
        if (group != caller.Story().questGroupDatas.end()) gids.push_back(group->groupId);
    }
    Quests::Offer(caller.Team(), data, {gids, picks.rewardIdxs, picks.completeRewardIdx}, pickTime);
}

/// The start of the period for which the pack is drawn. Whoever could choose it would draw until he likes what comes.
int64_t PickTimeOf(const SpecialQuestPackData& data, int64_t now) {
    const SpecialQuestMatrixData* matrix = SpecialQuestRows().FindSpecialQuestMatrixDataByType(data.questPackType);
    // A pack without a matrix has a single period, which starts at 0.
    return matrix ? matrix->GetTodayPickTime(now) : 0;
}
/// Only heroes' stories are told anew, and only their own stops begin anew with them.
List<int32_t> Dropped(const Caller& caller, const SpecialQuestPackData& data, const List<int32_t>& points) {
    // The client proposes the points, and those that don't belong to the story fall out here. For
    // a pack that isn't a story the list stays empty whatever was sent.
    List<int32_t> dropped = Empty;
    if (!Quests::IsStory(data)) return dropped;
    for (const int32_t uid : points)
        if (AdventureBattle::IsOfStory(caller.Team(), caller.Story(), uid)) dropped.push_back(uid);
    return dropped;
}

const Answers<GameRequest::PickQuestsInSpecialQuestPack> pickQuests([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialQuestPackData& data = DataOf(sent.questPackType);
    SpecialQuestPackSchema& pack = RecordOf(caller, sent.questPackType);
    if (pack.IsAccepted()) throw Refusal("SpecialQuest_AlreadyAccepted");
    // The client's time must be that of the current period, and a pack that already has quests for
    // this period isn't drawn again. The time alone isn't enough for that: a pack without a matrix
    // has pick time 0 from the start, so the empty `gids` show that nothing was drawn yet.
    if (sent.clientPickTime != PickTimeOf(data, caller.Now()) || (!pack.gids.empty() && pack.pickTime == sent.clientPickTime))
        throw Refusal("SpecialQuest_NotAcceptable");
    MersenneTwister random(NewSeed());
    Pick(caller, data, sent.clientPickTime, random);
    // `pack` refers to the team's own record, which Pick has just filled, so these are the new
    // quests.
    answer.gids = pack.gids;
    answer.rewardIdxs = pack.rewardIdxs;
    answer.completeRewardIdx = pack.completeRewardIdx;
});

const Answers<GameRequest::AcceptSpecialQuestPack> acceptPack([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialQuestPackData& data = DataOf(sent.questPackType);
    SpecialQuestPackSchema& pack = RecordOf(caller, sent.questPackType);
    SpecialQuestMatrixSchema* matrix = Quests::GetMatrix(caller.Team(), sent.questPackType);
    const int64_t now = caller.Now();
    // A period that has ended meanwhile is an answer and not a refusal: the client learns of it,
    // and nothing has been changed.
    answer.dateChanged = sent.clientPickTime != PickTimeOf(data, now);
    if (answer.dateChanged) return;
    // A negative `maxCompleteCount` means no limit. The limits on accepted and daily packs hold
    // only where the pack has a matrix.
    if (!data.IsAllConditionsSatisfied(caller.Team()) || pack.IsAccepted() || pack.IsExpired(now) ||
        pack.IsWaitingForNextAcceptanceDelay(now) || (data.maxCompleteCount >= 0 && pack.completedCnt >= data.maxCompleteCount) ||
        (matrix && (matrix->IsMaxLiveAccepts() || matrix->IsMaxDailyCompletes(now))))
        throw Refusal("SpecialQuest_NotAcceptable");
    if (data.questPackCategory == int32_t(SpecialQuestPackCategory::Battle)) {  // the client has drawn the same
        // The seed follows from the team's id, the period and the pack type, so the same three
        // give the same quests however often it is asked. That is why battle packs may be drawn on
        // acceptance, while the others must have come through pickQuests first.
        MersenneTwister random(SpecialQuestPackData::GetBattleCategoryRandomSeed(Global::GetObjectIdTicks(caller.Team()._id),
                                                                                 sent.clientPickTime, sent.questPackType));
        Pick(caller, data, sent.clientPickTime, random);
    }
    if (pack.gids.empty()) throw Refusal("SpecialQuest_NotPicked");
    Quests::Accept(caller.Team(), data, sent.clientPickTime, now);
});

const Answers<GameRequest::CancelSpecialQuestPack> cancelPack([](Caller& caller, const auto& sent, auto&) {
    const SpecialQuestPackData& data = DataOf(sent.questPackType);
    SpecialQuestPackSchema& pack = RecordOf(caller, sent.questPackType);
    if (!pack.IsAccepted()) throw Refusal("SpecialQuest_NotAccepted");
    Quests::Cancel(caller.Team(), data, Dropped(caller, data, sent.dropStoryPoints), caller.Now());
});

/// Null when nothing is set on it. `questId` -1: the whole group, with the reward that was drawn for it.
const SpecialQuestRewardData* RewardOf(Caller& caller, const SpecialQuestPackData& data, const SpecialQuestPackSchema& pack, int32_t gid,
                                       int32_t questId) {
    if (questId == -1) {
        // A group that isn't in the list gets the place after the last, for which there is no
        // reward. With groups 31 and 45 and reward indexes 4 and 2, group 45 has place 1 and gets
        // candidate 2.
        const size_t place = size_t(std::ranges::find(pack.gids, gid) - pack.gids.begin());
        const int32_t* reward = pack.rewardIdxs.At(place);
        const Ptr<SpecialQuestRewardData>* drawn = reward ? data.questRewardCandidates.At(*reward) : nullptr;
        return drawn ? drawn->get() : nullptr;
    }
    // completeQuest comes here only after IsCompleted has agreed to this group and quest.
    const auto group = std::ranges::find(caller.Story().questGroupDatas, gid, &QuestGroupData::groupId);
    const auto quest = std::ranges::find(group->quests, questId, &QuestData::questId);
    return data.GetQuestStepReward(quest->name);
}

// Both are paid once, and only when the server's own copy of the story says that they are done.
const Answers<GameRequest::CompleteSpecialQuest> completeQuest([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialQuestPackData& data = DataOf(sent.questPackType);
    SpecialQuestPackSchema& pack = RecordOf(caller, sent.questPackType);
    // Groups and quests have separate lists, so that a group's number can't be mistaken for a
    // quest's. It is a reference: what is added at the end goes into the pack.
    List<int32_t>& paid = sent.questId == -1 ? pack.rewardedGids : pack.rewardedQids;
    const int32_t what = sent.questId == -1 ? sent.gid : sent.questId;
    if (!pack.gids.Contains(sent.gid) || paid.Contains(what) ||
        !SyncedQuests::IsCompleted(caller.Story(), caller.Team(), sent.gid, sent.questId))
        throw Refusal("SpecialQuest_NotCompleted");
    const SpecialQuestRewardData* reward = RewardOf(caller, data, pack, sent.gid, sent.questId);
    // Nothing is paid when no reward is set or when the pack is played again.
    answer.hasRewards = reward && !Quests::IsPlayedAgain(data, pack);
    if (answer.hasRewards) PayFor(caller, {AnalyticsActionType::CompleteSpecialQuest}, reward->rewardGens, answer);
    // Noted even when nothing was paid, so that a second request for the same quest or group is
    // refused.
    paid.push_back(what);
});
const Answers<GameRequest::CompleteSpecialQuestPack> completePack([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialQuestPackData& data = DataOf(sent.questPackType);
    SpecialQuestPackSchema& pack = RecordOf(caller, sent.questPackType);
    if (!pack.IsAllQuestsCompleted(caller.Team())) throw Refusal("SpecialQuest_NotCompleted");
    // Asked before Complete below, which changes the team's state of this pack; the prize is
    // likewise taken from the pack while it still stands as it was played.
    const bool isPaid = !Quests::IsPlayedAgain(data, pack);
    const List<Ptr<RewardGenData>> prize = isPaid ? pack.GetCompleteRewards(&data) : List<Ptr<RewardGenData>>(Empty);
    // A pack played again goes through the same call with an empty prize, so it is completed all
    // the same.
    PayFor(caller, Quests::Complete(caller.Team(), data, Dropped(caller, data, sent.dropStoryPoints), caller.Now()), prize, answer);
});

}  // namespace
}  // namespace game
