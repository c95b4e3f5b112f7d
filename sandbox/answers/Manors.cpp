// Manors: their towers and hired hands, who holds a door, and who holds it best.

#include <algorithm>

#include "account/economy/RewardMaker.h"
#include "account/modes/ManorDeals.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Battles.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/RankingPage.h"
#include "sandbox/ScoreBoard.h"
#include "server/requests/ManorRequests.h"

namespace game {
namespace {

using namespace GameRequest;

// Answers the requests about manors: it stores tower layouts and posted mercenaries, sells and
// upgrades mercenaries, shows a manor's ranking, and begins and ends battles. Each handler looks
// up its balance row first, throws a Refusal for anything that doesn't fit, and changes the
// caller's ManorDefenseSchema in place. A battle crosses two requests: start keeps its kind and
// stage under a seed through Battles::Begin, and end gets them back through Battles::Fought.
// Clearing a stage also writes to the manor's ScoreBoard, from which both the ranking page and the
// new rank are read.
const ManorData& Find(int32_t manorType) {
    const ManorData* manor = ManorDefenseRows().FindManor(manorType);
    if (!manor) throw Refusal("Manor_Gone");
    return *manor;
}
const MercenaryData& FindHand(int32_t type) {
    const MercenaryData* hand = ManorDefenseRows().FindMercenary(type);
    if (!hand) throw Refusal("Manor_Gone");
    return *hand;
}

// ---- towers and hired hands ----

const Answers<SaveManorLayout> saveTowers([](Caller& caller, const auto& sent, auto&) {
    const ManorData& manor = Find(sent.type);
    // A request may come without a layout, so the pointer is tested before FindFault reads through
    // it.
    if (!sent.layout || ManorDeals::FindFault(manor, *sent.layout) != ManorDeals::LayoutFault::None) throw Refusal("Manor_NotPossible");
    ManorDeals::SaveLayout(*caller.Team().GetManorDefense()->GetManor(sent.type), *sent.layout);
});

const Answers<UpdateMercenarySlot> postHands([](Caller& caller, const auto& sent, auto&) {
    // Called only for its refusal: an unknown manor type must stop here, before a record is asked
    // for.
    Find(sent.manorType);
    const Ptr<ManorDefenseSchema> own = caller.Team().GetManorDefense();
    if (!ManorDeals::CanPost(caller.Team(), *own, sent.mercs)) throw Refusal("Manor_NotPossible");
    own->GetManor(sent.manorType)->mercSlots = sent.mercs;
});

const Answers<BuyMercenary> hire([](Caller& caller, const auto& sent, auto& answer) {
    const MercenaryData& hand = FindHand(sent.type);
    const Ptr<ManorDefenseSchema> own = caller.Team().GetManorDefense();
    // A team hires each type once. The records are looked up by type, so a second one of the same
    // type could not be told from the first.
    if (own->FindMercenary(sent.type)) throw Refusal("Manor_NotPossible");
    answer.merc = std::make_shared<MercenarySchema>();
    answer.merc->type = sent.type;
    // The answer and the team's record share this one object; a later change to either shows in
    // both.
    own->mercs.push_back(answer.merc);
    Agree(caller, answer, ManorDeals::Buy(hand));
});

const Answers<UpgradeMercenary> teach([](Caller& caller, const auto& sent, auto& answer) {
    const MercenaryData& hand = FindHand(sent.type);
    const Ptr<MercenarySchema> own = caller.Team().GetManorDefense()->FindMercenary(sent.type);
    // Null means the team never hired this type. At the highest upgrade count there is nothing
    // left to teach.
    if (!own || own->upgradeCnt >= ManorDataUtil::GetMaxUpgrade(hand)) throw Refusal("Manor_NotPossible");
    // The price is taken for the count before the step: at 2 upgrades Teach is given 2, and only
    // then does the count go to 3, which the answer carries.
    Agree(caller, answer, ManorDeals::Teach(hand, own->upgradeCnt));
    answer.upgradeCnt = ++own->upgradeCnt;
});

// ---- who holds it best ----

ScoreBoard ScoresAt(const Caller& caller, const ManorData& manor) {
    // One board for each manor type, so "scores at manor 3" and "scores at manor 4" never mix.
    // Reader and writer both have to come through here to meet at the same subject.
    return {caller.GetAccounts(), Format("scores at manor {0}", manor.type)};
}
/// Neighbours have held some step, each the same way every day.
ScoreBoard::Ranks RankingOf(const Caller& caller, const ManorData& manor) {
    // Seeding with the manor type alone makes each call draw the same numbers. Another draw, or a
    // changed order of draws, would alter the scores of all neighbours that follow.
    MersenneTwister random(manor.type);
    return ScoresAt(caller, manor).Ranking([&](size_t) {
        const int32_t degree = random.Next(int32_t(manor.degrees.size()) - 1);
        // Separate declarations fix the order of the draws. Written as arguments of CalcScore,
        // they could be evaluated in any order and differ between compilers.
        const int32_t seconds = random.Next(150, 300), life = random.Next(1, 10), heroes = random.Next(1, 5), points = random.Next(10, 150);
        return ManorDefenseRows().CalcScore(manor.type, degree, float(seconds), life, heroes, heroes, points);
    });
}

const Answers<GetManorDefenseRankingList> getRanking([](Caller& caller, const auto& sent, auto& answer) {
    const auto rows = RankingOf(caller, Find(sent.type));
    const RankingPage page(rows, caller.Team()._id, sent.isTop, sent.page, answer);
    for (size_t i = page.begin; i < page.end; ++i) {
        const Ptr<TeamSchema> team = Neighbours::Find(caller, rows[i]->m);
        // A row whose team isn't found is left out, so the answer can hold fewer teams than the
        // page has rows. The representatives can be fewer still, so the two lists don't match by
        // index.
        if (!team) continue;
        answer.teams.push_back(Neighbours::Card(*team));
        if (const Ptr<ActorSchema> hero = Neighbours::Representative(*team)) answer.repActors.push_back(hero);
    }
});

// ---- a battle ----

const Answers<StartManorDefenseBattle> start([](Caller& caller, const auto& sent, auto& answer) {
    const ManorData& manor = Find(sent.manorType);
    const int32_t degree = ManorDataUtil::GetDegreeByStageId(manor, sent.stageId);
    const Ptr<ManorDefenseSchema> own = caller.Team().GetManorDefense();
    const Ptr<ManorSchema> record = own->GetManor(sent.manorType);
    const int64_t now = caller.Now();
    if (degree < 0) throw Refusal("Manor_Gone");
    if (!ManorDataUtil::IsOpen(manor, now)) throw Refusal("Manor_Closed");
    // The record's degree is the highest one open: with 2, the degrees 0 to 2 may begin and 3 is
    // refused, unless the manor opens all of them.
    if (!ManorDataUtil::IsUnlockAllDegree(manor) && record->degree < degree) throw Refusal("Manor_StepLocked");
    // Energy matters only while counted battles remain. With none left, the battle may begin
    // however little energy the team has.
    if (own->GetRemainedBattleCount(now) > 0 && caller.Team().GetCurEnergy(now) < ManorDefenseRows().energyCost)
        throw Refusal("Mission_NotEnoughEnergy");

    // Read while resetTime still holds the earlier time, which the next line overwrites.
    record->usedActorIds = record->GetUsedActorIds(now);
    record->resetTime = now;
    const bool isPaid = ManorDeals::Start(*own, now);
    // The sum stores both the kind of battle and the manor in one number, so that end can tell
    // them apart without asking the client.
    answer.battleSeed = Battles::Begin(caller, (isPaid ? Battles::PaidManor : Battles::FreeManor) + manor.type, sent.stageId);
    answer.manorDefense = own;
    answer.manor = record;
});

/// More than this nobody has left at the end.
constexpr int32_t MostHeroes = 5, MostPoints = 2000;

const Answers<EndManorDefenseBattle> end([](Caller& caller, const auto& sent, auto& answer) {
    const ManorData& manor = Find(sent.manorType);
    const OpenBattle battle = Battles::Fought(caller, sent.battleSeed, sent.isCleared);
    const bool isPaid = battle.missionType == Battles::PaidManor + manor.type;
    // The stored battle decides, not the request: one begun as PaidManor + 3 doesn't match a
    // request that names manor 4, nor one that names another stage.
    if (battle.stageId != sent.stageId || (!isPaid && battle.missionType != Battles::FreeManor + manor.type))
        throw Refusal("Mission_NoBattle");
    const int32_t degree = ManorDataUtil::GetDegreeByStageId(manor, sent.stageId);
    const Ptr<ManorDefenseSchema> own = caller.Team().GetManorDefense();
    const Ptr<ManorSchema> record = own->GetManor(manor.type);
    const List<String> heroes = ManorDeals::HeroesOf(caller.Team(), sent.squadIdx);
    // The squad index comes from the client and has to be one of those set aside for this manor.
    const bool isOwnSquad = SquadSchemaUtil::GetManorDefenseSquadIdxList(manor.type).Contains(sent.squadIdx);
    const List<String> used = record->GetUsedActorIds(caller.Now());
    if (!isOwnSquad || heroes.empty()) throw Refusal("Manor_NotPossible");
    // Only a paid battle uses heroes up, so a free one may be fought with heroes who have already
    // been in a paid one.
    if (isPaid && std::ranges::any_of(heroes, [&used](const String& id) { return used.Contains(id); })) throw Refusal("Manor_NotPossible");

    answer.rewards = Empty;
    if (sent.isCleared) {
        const int32_t life = manor.GetDegreeData(degree)->life;
        // The bounds come from the score formula itself: the best end is 0 seconds with full life
        // and everything left, the worst an endless battle with nothing left. A score outside them
        // is refused.
        const int32_t most = ManorDefenseRows().CalcScore(manor.type, degree, 0, life, MostHeroes, MostHeroes, MostPoints);
        const int32_t least = ManorDefenseRows().CalcScore(manor.type, degree, 1e9f, 0, 0, 0, 0);
        if (sent.score < least || sent.score > most) throw Refusal("Manor_NotPossible");
        const ScoreBoard scores = ScoresAt(caller, manor);
        // The board keeps the best score: with 900 written and 700 sent, 900 stays.
        scores.Write(caller.Team()._id, std::max<int64_t>(scores.ScoreOf(caller.Team()._id), sent.score));
        if (isPaid) {
            List<int32_t> races = Empty;
            for (const String& id : heroes) races.push_back(caller.Team().FindActor(id)->race);
            // The battle's own seed makes the draw repeatable: the same seed, races and rewardGens
            // give the same rewards.
            MersenneTwister random(battle.seed);
            RewardMaker::MakeGameResourcesFromRewardGenDatas(RowOf::Stage(sent.stageId)->rewardGens, &races, random, answer.rewards);
        }
    }
    // This runs for lost battles too. A perfect clear counts only together with a clear, whatever
    // the client sends.
    Agree(
        caller, answer,
        ManorDeals::EndBattle(caller.Team(), manor, degree, isPaid, sent.isCleared, sent.isCleared && sent.isPerfectCleared, caller.Now()));
    if (isPaid) {
        answer.usedActorIds = heroes;
        // Done whether the battle was won or lost: a paid battle uses its heroes up either way.
        for (const String& id : heroes) record->usedActorIds.push_back(id);
    }
    // Built after the score was written, so the new rank already includes this battle.
    const auto rows = RankingOf(caller, manor);
    const auto place = std::ranges::find(rows, caller.Team()._id, [](const auto& row) { return row->m; });
    // Rank 0 means that the team has no row on this board.
    answer.newRank = place == rows.end() ? 0 : (*place)->cachedRank;
    answer.battleCnt = own->battleCnt;
    answer.degree = record->degree;
    answer.isChallenge = !isPaid;
});

}  // namespace
}  // namespace game
