/*
 * Plays whole fights and tallies behaviour that looks wrong to a player. WatchFights sets up a
 * company, starts a battle and hangs a Watcher on it; after each step the Watcher gets the time
 * that has passed and compares each fighter with what it remembers of him. Healing is judged from
 * events instead, a few seconds after the skill was used. All battles add to the same Oddities,
 * which are printed at the end.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/FairFight.h"

namespace game {
namespace {

/// What nobody expects of a fighter, by what he does: how often, and where it was seen first.
struct Oddities {
    struct Seen {
        int times = 0;
        std::string first;
    };
    std::map<std::string, Seen> all;

    void Add(const std::string& what, const IActor& who, const std::string& battle, float seconds) {
        // The race is part of the key, as in "runs on the spot 15", so the same habit in many
        // fights becomes one line with one count.
        Seen& seen = all[what + " " + std::to_string(who.Parameter().RaceType())];
        if (seen.times++ == 0) seen.first = battle + " at " + std::to_string(int(seconds)) + " s";
    }
};

/// Looks at everybody in each step of one battle.
class Watcher {
public:
    // The listeners hold on to this object, so it has to stay at its address for as long as the
    // battle may raise events. Those who come later are reached through ActorAdded.
    Watcher(const BattleRunner& battle, std::string name, Oddities& odd) : battle(battle), name(std::move(name)), odd(odd) {
        const auto listen = [this](IActor& actor) {
            known.erase(&actor);  // another may have lived there
            actor.Events().Healed.Add([this](IActor& who, const HealInfo& heal) {
                // A heal counts for every open help of its healer, whichever skill it came from.
                // It is wasted only if it restored nothing and the healed one has full life.
                for (Help& help : helps)
                    if (help.by.Get() == heal.invoker) ++(heal.amount > 0 || who.CurHpRatio() < 1 ? help.needed : help.wasted);
            });
            actor.Events().SkillUse.Add([this](IActor& who, Skill& skill) {
                if (skill.HasHealOrShieldOp() && !skill.IsInstantSlot()) helps.push_back({&who, skill.Type(), this->battle.Seconds()});
            });
        };
        for (const auto& actor : ActorManager::Instance().Actors()) listen(*actor);
        ActorManager::Instance().ActorAdded.Add(listen);
    }

    void Look(float seconds) {
        constexpr float HelpLasts = 3;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && !actor->IsDead() && ActorTypeUtil::IsCharacterType(actor->ActorType) && !actor->IsFixture())
                LookAt(*actor, seconds);
        // Judges each help as it is removed: one begun at 10 s is looked at once 13 s are reached.
        // Without any heal, as when there was only a shield, nothing is wasted and nothing is
        // told. Helps still open when the battle ends aren't judged.
        std::erase_if(helps, [&](const Help& help) {
            if (battle.Seconds() - help.begun < HelpLasts) return false;
            if (help.by && help.wasted && !help.needed)
                odd.Add("mends only the unhurt with " + std::to_string(help.skill), *help.by, name, help.begun);
            return true;
        });
    }

private:
    struct Known {
        Vec3 place, stood, ran, began;  // now; where he last stood idle, ran on the spot, and began to be measured
        // Angle in degrees; idle, onSpot and measured in seconds. Walked and turned add up over
        // the measured time.
        float angle = 0, idle = 0, onSpot = 0, measured = 0, walked = 0, turned = 0;
    };
    struct Help {
        Ref<IActor> by;
        int32_t skill;
        float begun;
        int needed = 0, wasted = 0;
    };

    static bool CantAct(const IActor& actor) {
        const IConditionSystem& conditions = actor.ConditionSystem();
        return actor.ActionSystem().IsInMovingCC() || conditions.CantCommandActorByConditions() || conditions.CantMoveByConditions();
    }
    void LookAt(IActor& actor, float seconds) {
        constexpr float Idle = 8, OnSpot = 1.5f, Measured = 6, Far = 9, Near = 2, ThreeTurns = 1080;
        const Vec3 place = actor.Position();
        // At first sight all places are where he stands now, so no distance is counted from the
        // origin. Later looks find the stored entry unchanged.
        const auto [seen, isNew] = known.try_emplace(&actor, Known{place, place, place, place, actor.Angle()});
        Known& one = seen->second;
        const AnimationStateType state = actor.AnimationSystem().CurState();
        const bool acts = AnimationStateUtility::IsAttackState(state) || AnimationStateUtility::IsSkillState(state);
        // Only who could do something and has a reason to is judged. The player's actor is left
        // out, as Lead or nobody moves him.
        const bool isFree = !acts && !CantAct(actor) && &actor != Stage::PlayerActor() && ActorManager::Instance().HasEnemy(actor);
        const auto hasGone = [place](Vec3 from, float distance) { return MathHelper::Distance2D(place, from) > distance; };
        // Advances the clock as well as asking, so it may be called just once a step for each
        // timer. It is true only in the step that passes the limit: 8.00 s isn't enough, 8.02 s
        // is, and after that the time stands still until it is set to 0.
        const auto lasts = [seconds](float& time, float most) { return time <= most && (time += seconds) > most; };  // told once

        // Shuffling within half a metre still counts as standing.
        if (!isFree || hasGone(one.stood, 0.5f)) one.idle = 0, one.stood = place;
        else if (lasts(one.idle, Idle)) odd.Add("does nothing for 8 s", actor, name, battle.Seconds());
        if (!isFree || !AnimationStateUtility::IsMovingState(state) || hasGone(one.ran, 0.3f)) one.onSpot = 0, one.ran = place;
        else if (lasts(one.onSpot, OnSpot)) odd.Add("runs on the spot", actor, name, battle.Seconds());

        // Adds up the path, while hasGone measures from where it began: 5 m out and 5 m back
        // within the time is 10 m walked and none gained, which is told.
        one.walked += MathHelper::Distance2D(place, one.place);
        // The remainder takes the shorter way round: from 350 to 10 degrees is 20, not 340.
        one.turned += std::abs(std::remainder(actor.Angle() - one.angle, 360.0f));
        one.measured += seconds;
        if (one.measured > Measured && one.walked > Far && !hasGone(one.began, Near))
            odd.Add("runs to and fro", actor, name, battle.Seconds());
        else if (one.measured > Measured && one.turned > ThreeTurns) odd.Add("turns round and round", actor, name, battle.Seconds());
        // Has to follow the two checks above, which need the sums. A moment in which he isn't free
        // also starts the measuring over.
        if (!isFree || one.measured > Measured) one.measured = one.walked = one.turned = 0, one.began = place;
        one.place = place, one.angle = actor.Angle();
    }

    const BattleRunner& battle;
    const std::string name;
    Oddities& odd;
    std::map<const IActor*, Known> known;
    std::vector<Help> helps;
};

// Called before every step, so the goal, 2 m ahead, moves along with him. Without a foe within 30
// m he heads for the next wave, if there is one.
void Lead(IActor& hero) {
    constexpr float Sight = 30, Step = 2;
    IActor* foe = ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), Sight);
    const auto next = foe ? std::optional(foe->Position()) : Stage::Instance()->NextWavePosition(hero.Position());
    // He stops at 85% of his range, not at its edge: with a range of 2 m he comes within 1.7 m.
    const bool isThere =
        foe && MathHelper::ActorDistanceWithRadius(hero.Position(), *foe) < hero.ActionSystem().DefaultAttackRange() * 0.85f;
    if (next && !isThere)
        hero.ControlSystem().CommandMoveTo(hero.Position() + Normalized((*next - hero.Position()) * Vec3{1, 0, 1}) * Step);
}

/// The company that begins, of these heroes.
void Bring(const std::vector<int32_t>& races) {
    // Changes the shared rows, so it must come before the BattleRunner that is to fight with this
    // company.
    TeamSchema& company = *TeamRows().initialTeamData;
    // Holds the first actor, which is the pattern for all the others, beyond the clear below.
    const Ptr<ActorSchema> first = company.actors.front();
    company.actors.clear();
    company.squads.front()->slots.clear();
    for (size_t i = 0; i < races.size(); ++i) {
        company.actors.push_back(Clone(first));
        // Slots find their actors by id, and a company may have the same race twice, so each copy
        // needs an id of its own.
        company.actors.back()->_id = String("00000000000000000000000" + std::to_string(i + 1));
        company.actors.back()->race = races[i];
        company.squads.front()->slots.push_back(
            std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = company.actors.back()->_id, .isControlActor = i == 0}));
    }
}

/// Names what looks odd in whole fights, by companies of all kinds, on Auto and led by somebody who only walks: those who stand about, run
/// to and fro or round and round, and mend the unhurt. How often, and where it was first: there one looks. Some of it is meant so, as
/// whoever guards a lamp stands. FROM=105000 TO=105999 are the stages, EVERY=7 takes each seventh fight.
void WatchFights(benchmark::State& state) {
    constexpr float Patience = 300;
    // Anything that isn't a number is read as 0. EVERY has to be at least 1, as it is a divisor.
    const auto number = [](const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; };
    const std::vector<int32_t> squads[] = {{1, 2, 3, 8}, {6, 15, 6, 15}, {2, 5, 22, 3}, {8, 18, 4, 9}, {4, 7, 16, 6, 33}, {1}};
    const BattleContent content;
    Oddities odd;
    int fights = 0, count = 0;
    for (auto _ : state)
        for (const auto& [id, stage] : StageRows().stageDataMap) {
            if (id < number("FROM", 101000) || id > number("TO", 106999) || stage->enemies.empty()) continue;
            for (const auto& squad : squads)
                for (const bool isLed : {false, true}) {
                    // Skipped fights count too. A stage has 12, six companies on Auto and led;
                    // with 7 the first stage gives fights 0 and 7, the first company on Auto and
                    // the fourth led. As 12 and 7 share no factor, later stages bring the other
                    // pairings.
                    if (count++ % number("EVERY", 7)) continue;
                    ++fights;
                    Bring(squad);
                    const auto& level = stage->enemies.front()->level;
                    BattleRunner battle(id, 1, FairFight::GroundFor(*stage), level ? std::max(1, level->x) : 1, isLed);
                    battle.EquipAsAdvised();
                    Watcher watcher(battle,
                                    std::to_string(id) + (isLed ? " led, first hero " : " on Auto, first hero ") + std::to_string(squad[0]),
                                    odd);
                    while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) {
                        if (IActor* hero = isLed ? Stage::PlayerActor() : nullptr; hero && !hero->IsDead()) Lead(*hero);
                        // The time comes from the battle's own clock, so the limits hold whatever
                        // the length of a step.
                        const float before = battle.Seconds();
                        battle.Step();
                        watcher.Look(battle.Seconds() - before);
                    }
                }
        }
    for (const auto& [what, seen] : odd.all) std::printf("%4d times: %s, first in %s\n", seen.times, what.c_str(), seen.first.c_str());
    state.SetLabel(std::to_string(fights) + " fights");
}
BENCHMARK(WatchFights)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
