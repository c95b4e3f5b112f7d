// How heroes grow. What their screens refuse is refused here too, by the same questions.

#include <algorithm>

#include "account/hero/ActorGrowth.h"
#include "account/hero/CostumeManager.h"
#include "account/hero/FoodDataUtil.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Battles.h"
#include "sandbox/Payment.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/HeroRequests.h"
#include "server/requests/InnRequests.h"
#include "server/requests/SkillRequests.h"

namespace game {
namespace {

void Demand(bool holds) {
    if (!holds) throw Refusal("Actor_NotPossible");
}
// An obstacle is the opposite of a condition: if there is one, the request fails. Thanks to this
// overload the handlers can pass the answer of ActorGrowth as it is, without turning it round each
// time. The negation gives a bool, so the call goes to the function above and not back to this
// one.
void Demand(ActorGrowth::Obstacle obstacle) { Demand(!obstacle); }

// Returns the very reference it was given, which may belong to a temporary. Callers must copy the
// pointer within the same statement, as HeroOf does by returning it by value.
const Ptr<ActorSchema>& Found(const Ptr<ActorSchema>& hero) {
    if (!hero) throw Refusal("Actor_Gone");
    return hero;
}
Ptr<ActorSchema> HeroOf(Caller& caller, const String& id) { return Found(caller.Team().FindActor(id)); }

// Most handlers here go the same way: find the hero in the caller's team, ask ActorGrowth whether
// the step is possible, then let Agree settle the deal. The question has to come first, with the
// same arguments as the step.
const Answers<GameRequest::LevelUpActor> levelUp([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToUsePotions(*hero, sent.usedItems));
    Agree(caller, answer, ActorGrowth::UsePotions(*hero, sent.usedItems));
});

const Answers<GameRequest::EnchantActor> enchant([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToEnchant(*hero));
    // The client says how often it wants to enchant, and the server counts how often it can. With
    // a count of 4, requests from 1 to 4 pass; with a count of 0 none does.
    Demand(sent.maxEnchantableTimes >= 1 &&
           sent.maxEnchantableTimes <= ActorGrowth::CountEnchantments(*hero, caller.Team(), caller.Now(), true));
    // The same seed goes into the answer and into Enchant, so the client learns which one its
    // result came from. It must be set before the call that uses it.
    answer.seed = NewSeed();
    Agree(caller, answer, ActorGrowth::Enchant(*hero, sent.maxEnchantableTimes, answer.seed).deal);
});

const Answers<GameRequest::EvolveActor> evolve([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToEvolve(*hero));
    Agree(caller, answer, ActorGrowth::Evolve(*hero));
});

const Answers<GameRequest::UseActorGrowTicket> useTicket([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToUseGrowTicket(*hero, sent.itemType));
    Agree(caller, answer, ActorGrowth::UseGrowTicket(*hero, sent.itemType));
});

const Answers<GameRequest::LevelUpActorSkill> levelUpSkill([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    // Skill and number of levels are judged together, so a request for more levels than are
    // possible is refused whole and not cut down.
    Demand(ActorGrowth::ToLevelUpSkill(*hero, sent.skillId, sent.levelUpCount));
    Agree(caller, answer, ActorGrowth::LevelUpSkill(*hero, sent.skillId, sent.levelUpCount));
});

const Answers<GameRequest::LevelUpActorAttr> levelUpAttribute([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    // The attribute question also takes the team, so the hero alone doesn't decide it.
    Demand(ActorGrowth::ToLevelUpAttr(*hero, sent.attrType, caller.Team()));
    Agree(caller, answer, ActorGrowth::LevelUpAttr(*hero, sent.attrType));
});

const Answers<GameRequest::LevelUpActorRuneCostLevel> levelUpRuneCost([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToLevelUpRuneCost(*hero));
    Agree(caller, answer, ActorGrowth::LevelUpRuneCost(*hero));
});

// ---- awakening ----

const Answers<GameRequest::OpenAwakeningTemple> openTemple([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToOpenTemple(*hero, caller.Team()));
    Agree(caller, answer, ActorGrowth::OpenTemple(*hero));
});

const Answers<GameRequest::LevelUpActorAwakeningLevel> levelUpAwakening([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToLevelUpAwakening(*hero, caller.Team()));
    Agree(caller, answer, ActorGrowth::LevelUpAwakening(*hero));
});

const Answers<GameRequest::StartAwakeningBattle> startAwakening([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    // Stage 0 means that there is no battle for this hero now. It is ruled out separately, or a
    // request for stage 0 would match it.
    const int32_t stage = ActorGrowth::GetAwakeningStage(*hero);
    Demand(stage != 0 && sent.stageId == stage);
    // The client has to send this seed back at the end, as that is how the battle is found again.
    answer.battleSeed = Battles::Begin(caller, Battles::Awakening, stage);
});

const Answers<GameRequest::EndAwakeningBattle> endAwakening([](Caller& caller, const auto& sent, auto& answer) {
    // This comes before the look at isCleared, so lost battles are reported to Battles as well.
    // Only won ones go on to the reward.
    const OpenBattle battle = Battles::Fought(caller, sent.battleSeed, sent.isCleared);
    if (!sent.isCleared) return;
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    // The hero is named anew at the end, so it might be another than at the start. The stages must
    // agree: a battle begun for stage 12 does nothing for a hero who stands at 13.
    Demand(ActorGrowth::GetAwakeningStage(*hero) == battle.stageId);  // each hero has its own
    Agree(caller, answer, ActorGrowth::WinAwakening(*hero));
});

/// Some skills are a hero's own, in a place that is theirs; those of the other categories are for everybody to choose.
bool IsOffered(int32_t sid, int32_t type) {
    const SkillBalanceData& rules = SkillRows();
    // The place is looked up by sid and the category by type, and either may be unknown. Both must
    // exist, the place must not be fixed, and the category must not be Permanent.
    const AwkSkillUnlockData* place = rules.FindAwkSkillUnlockData(sid);
    const AwkSkillCategoryData* category = rules.FindAwkCategoryDataBySkillType(type);
    return place && !place->isFixed && category && category->type != int32_t(AwkSkillCategoryType::Permanent);
}
const Answers<GameRequest::SelectActorAwkSkill> selectSkill([](Caller& caller, const auto& sent, auto&) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    // The first question concerns this hero, the second only the pair of place and skill. Both
    // must hold before anything is written. Choosing has no price, so there is no Agree.
    Demand(ActorGrowth::ToSelectAwkSkill(*hero, sent.sid, sent.type));
    Demand(IsOffered(sent.sid, sent.type));
    ActorGrowth::SelectAwkSkill(*hero, sent.sid, sent.type);
});
const Answers<GameRequest::UnselectActorAwkSkill> unselectSkill([](Caller& caller, const auto& sent, auto&) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    Demand(ActorGrowth::ToUnselectAwkSkill(*hero, sent.sid));
    ActorGrowth::UnselectAwkSkill(*hero, sent.sid);
});

// ---- clothes, meals, cheers ----

const Answers<GameRequest::ChangeCostume> changeCostume([](Caller& caller, const auto& sent, auto&) {
    const Ptr<ActorSchema> hero = HeroOf(caller, sent.actorId);
    // The number is checked before it is joined with the race into one costume type, so a value
    // out of range never goes into that sum. Limit itself is still allowed.
    Demand(sent.costumeType >= 0 && sent.costumeType <= int32_t(CostumeType::Limit));
    Demand(CostumeManager::IsWearable(caller.Team(), RaceTypeUtil::BuildRaceAndCostumeType(hero->race, sent.costumeType), true));
    // Changing clothes is no deal: the hero's record is written directly.
    hero->costume = sent.costumeType;
});

const Answers<GameRequest::EatFood> eat([](Caller& caller, const auto& sent, auto& answer) {
    // Meals name the hero by race, not by id as the other requests do.
    const Ptr<ActorSchema> hero = Found(caller.Team().FindActorByRaceType(sent.race));
    Demand(hero->awkLevel >= 1 && FoodDataUtil::CanEat(*hero, sent.consumableFoodType) == CanEatResultType::OK);
    MersenneTwister random(NewSeed());
    // The dice are thrown once. The client is told the same two numbers that Eat then applies, so
    // its display and the hero's record can't differ.
    const Tuple2 gained = FoodDataUtil::GetRandomIncAmountAndSatietyByEat(*hero, sent.consumableFoodType, random);
    answer.incAmount = gained.x;
    answer.incSatiety = gained.y;
    Agree(caller, answer, FoodDataUtil::Eat(*hero, sent.consumableFoodType, gained.x, gained.y));
});

const Answers<GameRequest::UseRozoSupport> useSupport([](Caller& caller, const auto& sent, auto&) {
    // A reference to the team's own record, so what Use changes remains with the team.
    RozoSupportSchema& support = *caller.Team().support;
    Demand(RozoSupportBuffUtil::CanUseSupport(support, sent.supportType, caller.Now()) == RozoSupportBuffUtil::CanUseSupportResult::Ok);
    RozoSupportBuffUtil::Use(support, *RozoSupportRows().FindRozoSupportData(sent.supportType), caller.Now());
});

}  // namespace
}  // namespace game
