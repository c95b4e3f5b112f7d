/*
 * Runs heroes, gear and creatures through short simulated battles on the game's own balance rows,
 * and compares what happens with what texts, aiming outlines and rows say. Most tests build a
 * SkillTrial, let its hero act, advance time with Wait, and then look through the recorded changes
 * or count events. The first test also turns a skill's description into numbers, by way of
 * PromisesOf and the small predicates before it. Each test holds a BattleContent for its whole
 * body, made before rows are read. Tests that walk over rows count what they covered and expect a
 * minimum, since a filter that lets nothing through would otherwise pass unnoticed.
 */
#include <algorithm>
#include <cmath>
#include <regex>
#include <set>
#include <sstream>

#include "account/hero/SkillDescTool.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/tables/BattleTables.h"
#include "engine/text/TextLayout.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/SkillTrial.h"
#include "tests/text/GameTexts.h"

namespace game {
namespace {

using Changes = std::vector<SkillTrial::Change>;

// The tolerance is 2.5% of the promised value but at least 0.06, and the two meet at 2.4. A
// promise of 100 accepts 97.5 to 102.5, while one of 2 accepts 1.94 to 2.06, which leaves room for
// a text rounded to one decimal.
bool IsAbout(float seen, float promised) { return std::abs(seen - promised) <= std::max(0.06f, 0.025f * promised); }

// One change of this length is enough, whatever its kind and whoever has it. The margin stays at
// 0.06 s for long durations too.
bool Lasts(const Changes& changes, float seconds) {
    return std::ranges::any_of(changes, [=](const auto& change) { return std::abs(change.lasted - seconds) < 0.06f; });
}
// The sign is dropped because the number from the text comes without one: "-20%" is read as 20 and
// has to match a recorded -20.
bool Amounts(const Changes& changes, float percent) {
    return std::ranges::any_of(changes, [=](const auto& change) { return IsAbout(std::abs(change.amount), percent); });
}
/// Each foe in the way is hit as often, or all of them together.
bool Hits(const Changes& changes, float percent, int times) {
    // With "× 3" and two foes each hit three times, the sum is 6 but each foe's own count is 3, so
    // the promise is kept. Three foes hit once each keep it by the sum. The comparison is exact,
    // so a fourth hit on a single foe breaks it.
    std::map<const Character*, int> each;
    int all = 0;
    for (const auto& change : changes)
        if (change.what == SkillTrial::Hit && IsAbout(change.amount, percent)) ++each[change.who], ++all;
    return all == times || std::ranges::any_of(each, [=](const auto& one) { return one.second == times; });
}

/// What a text promises in numbers, by what has to be seen of it.
struct Promise {
    // The matched piece of text, kept to name the promise in a failure message.
    std::string words;
    // A plain function pointer, so only lambdas that capture nothing fit here; what they need
    // comes in through the arguments.
    bool (*isKept)(const Changes& changes, float number, int times);
    float number;
    // PromisesOf puts 0 here when the text names no count, and the damage check then asks only for
    // the amount.
    int times = 1;
};
// Reads the text line by line and collects one promise for each match, so a single line can give
// several, such as a damage, a duration and a bonus.
std::vector<Promise> PromisesOf(const std::string& text) {
    // Group 1 is always the number, and only the damage pattern has a second group, for the count.
    // Percentages need a sign in front, so "Damage 120%" isn't read a second time as a bonus. The
    // word boundary after "s" keeps "for 3 stacks" from being taken for seconds.
    static const std::regex hits("Damage ([0-9.]+)%(?: × ([0-9]+))?"), seconds("for ([0-9.]+) s\\b"), percents("[+-]([0-9.]+)%");
    std::vector<Promise> all;
    const auto find = [&](const std::string& line, const std::regex& what, auto isKept) {
        // The size of a match includes the whole match: 3 for the damage pattern, 2 for the
        // others. The size is checked first, so group 2 is asked for only where the pattern has
        // one, and it is converted only if it took part in the match.
        for (std::sregex_iterator at(line.begin(), line.end(), what), end; at != end; ++at)
            all.push_back({at->str(), isKept, std::stof((*at)[1]), at->size() > 2 && (*at)[2].matched ? std::stoi((*at)[2]) : 0});
    };
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        // Only this line is dropped; the other lines of the same text are still held to their
        // numbers.
        if (line.find("from afar") != line.npos) continue;  // nobody stands nowhere
        find(line, hits,
             [](const Changes& seen, float percent, int times) { return times ? Hits(seen, percent, times) : Amounts(seen, percent); });
        find(line, seconds, [](const Changes& seen, float number, int) { return Lasts(seen, number); });
        // With "+5% for each" and three of them, a single change of 15 would be seen, which the 5
        // in the text can't match.
        if (line.find("for each") == line.npos)  // they come in one sum
            find(line, percents, [](const Changes& seen, float number, int) { return Amounts(seen, number); });
    }
    return all;
}

// Each promise stays open until one of the trials keeps it. Different trials may keep different
// promises of the same skill, and what is open after the last trial is reported by its words.
TEST(SkillWords, WhatAHeroPressesDoesWhatItSays) {
    constexpr int32_t Level = 10, FirstHero = 1, LastHero = 99;
    const BattleContent content;
    const GameTexts texts = GameTexts::World();
    int promises = 0;
    for (const auto& [race, row] : ActorRows().raceDataMap)
        for (const auto& known : row->actorSkillList) {
            const SkillData& skill = *RowOf::Skill(known->skillType);
            const bool isPressed = !skill.HasTag(int32_t(SkillTagType::DefaultSlot) | int32_t(SkillTagType::PassiveSlot) |
                                                 int32_t(SkillTagType::SpecialSlot) | int32_t(SkillTagType::Auto));
            if (race < FirstHero || race > LastHero || !isPressed) continue;
            // Stands for the owner whose skill is described. It carries the same level as the
            // trials below, as otherwise the text and the battle would speak of different numbers.
            SkillOwner owner(race);
            owner.skills.push_back(Global::MakeLong(skill.type, Level));
            // The markup has to go first, because a tag between "Damage" and its number would hide
            // the promise from the patterns.
            std::vector<Promise> open =
                PromisesOf(std::string(StripMarkup(SkillDescTool::BuildSkillAbilDesc(&owner, skill.type, Level).View()).View()));
            promises += int(open.size());
            // Some things need what has been gathered, room, or luck.
            const int32_t gathered = std::max(1, skill.requireStackMaxCount);
            // The plain case comes first, then the same with stacks gathered, then a foe at 5.8 m,
            // and last four more seeds for effects that depend on chance. Each try changes one
            // thing against the first.
            const struct {
                float distance;
                int32_t gathered, seed;
            } tries[] = {{1.4f, 0, 1}, {1.4f, gathered, 1}, {5.8f, 0, 1}, {1.4f, 0, 2}, {1.4f, 0, 3}, {1.4f, 0, 4}, {1.4f, 0, 5}};
            for (const auto& one : tries) {
                // A skill without promises, or with all of them kept, needs no further battle.
                if (open.empty()) break;
                SkillTrial trial({race, skill.type, Level, one.distance, one.gathered, one.seed});
                // Both are wounded before the skill is used, so that healing has missing life to
                // fill.
                trial.hurt->SetCurHp(trial.hurt->MaxHp() * 0.2f);
                trial.hero->SetCurHp(trial.hero->MaxHp() * 0.5f);
                trial.Use();
                trial.Wait(16);
                std::erase_if(open, [&](const Promise& promise) { return promise.isKept(trial.Changes(), promise.number, promise.times); });
            }
            for (const Promise& promise : open) ADD_FAILURE() << row->modelName << ", skill " << skill.type << ": " << promise.words;
        }
    // If the wording changed so that the patterns found nothing, every list would be empty and no
    // failure would be added above.
    EXPECT_GT(promises, 150);
}

/// Half a metre before a hero shots begin, and a leap there has no way.
TEST(SkillWords, BlowsAndSkillsReachWhoeverStandsAtHisBreast) {
    const BattleContent content;
    constexpr int32_t Drawn = 33021;  // luck says whom it is for
    int tried = 0;
    for (const auto& [race, row] : ActorRows().raceDataMap) {
        if (!row || !row->IsHero() || row->actorSkillList.empty()) continue;
        // The first skill only fills in the setting; the blows and skills tried below are gathered
        // from the hero himself.
        const SkillTrial::Setting close{.race = race, .skill = row->actorSkillList.front()->skillType, .distance = 0.5f};
        std::vector<AnimationStateType> deeds{AnimationStateType::Attack1, AnimationStateType::Attack2, AnimationStateType::Attack3};
        // This first trial is there only to ask the hero which skills he has. Its skills are used
        // before it goes, and only their animation values are kept in the list.
        auto known = std::make_unique<SkillTrial>(close);  // one at a time
        // Only skills aimed at an enemy with damage in at least one of their groups can be
        // expected to hit.
        for (const Skill* skill : known->hero->SkillSystem().ControllSkills())
            if (skill->TargetType() == TargetType::Enemy && skill->Type() != Drawn &&
                std::ranges::any_of(skill->Data().opGroups, [](const auto& group) { return !group->damageOp.empty(); }))
                deeds.push_back(skill->NextAnimation());
        // Has to happen before the loop below makes its own trials, as two must not exist
        // together.
        known.reset();
        for (const AnimationStateType deed : deeds) {
            // A new battle for each deed, so that a hit left over from an earlier blow can't count
            // for this one.
            SkillTrial trial(close);
            trial.Strike(*trial.hero, *trial.foe, deed);
            trial.Wait(3);
            // A hit on anyone other than the foe in front doesn't count.
            const auto isHit = [&](const auto& change) { return change.who == trial.foe && change.what == SkillTrial::Hit; };
            EXPECT_TRUE(std::ranges::any_of(trial.Changes(), isHit)) << row->modelName << " " << int(deed);
            ++tried;
        }
    }
    EXPECT_GT(tried, 100);
}

/// Also when he looks elsewhere, where somebody else stands.
TEST(SkillWords, WhatThePlayerAimsGoesWhereHeAimsIt) {
    const BattleContent content;
    int tried = 0;
    for (const auto& [race, row] : ActorRows().raceDataMap) {
        if (!row || !row->IsHero()) continue;
        for (const auto& known : row->actorSkillList) {
            const SkillData& skill = *RowOf::Skill(known->skillType);
            // The emptiness checks come first because the lookup reads the first animation, and
            // the damage check reads the first group. A skill without damage in its first group is
            // passed over, as no hit could show where it went.
            const SkillControlData* control =
                skill.animationTypes.empty() || skill.opGroups.empty() || skill.opGroups.front()->damageOp.empty()
                    ? nullptr
                    : SkillControlDataTable::Instance().GetSkillControlData(row->modelName.View(), skill.animationTypes.front().View());
            if (!control || control->controlType != SkillControlType::Direction) continue;
            SkillTrial trial({.race = race, .skill = skill.type});
            // The second foe stands along z and the hero is turned to him, while the aim below
            // points along x. A skill that followed the hero's facing would strike the wrong one.
            trial.otherFoe->SetPosition({0, 0, 1.4f});
            trial.hero->LookAt(trial.otherFoe->Position(), true);
            const ActionTarget aim{ActionTargetType::Direction, {}, Vec3{1, 0, 0}};
            // The aim travels inside the command, so it doesn't depend on where the hero looks
            // when the command is carried out.
            trial.hero->Exec(&ExecuteActionCmd::Create(*trial.hero, trial.Tried()->NextAnimation(), aim));
            trial.Wait(3);
            // A hit on the other foe is no success: that would be the very mix-up this test looks
            // for.
            const auto isHit = [&](const auto& change) { return change.who == trial.foe && change.what == SkillTrial::Hit; };
            EXPECT_TRUE(std::ranges::any_of(trial.Changes(), isHit)) << row->modelName << ", skill " << skill.type;
            ++tried;
        }
    }
    EXPECT_GT(tried, 20);
}

/// Of what goes off around whomever or wherever he aims at.
TEST(SkillWords, TheOutlineIsAsWideAsWhatGoesOffThere) {
    const BattleContent content;
    int compared = 0;
    for (const auto& [race, row] : ActorRows().raceDataMap) {
        if (!row || !row->IsHero()) continue;
        const auto data = RuntimeActionData::Of(row->modelName);
        for (const auto& known : row->actorSkillList)
            for (const String& animation : RowOf::Skill(known->skillType)->animationTypes) {
                // Outlines are looked up by model and animation, so a skill with several
                // animations is compared once for each.
                const SkillControlData* control =
                    SkillControlDataTable::Instance().GetSkillControlData(row->modelName.View(), animation.View());
                // An instant skill isn't aimed, so there is no outline to compare.
                if (!control || control->controlType == SkillControlType::Instant) continue;
                // Both are the largest radius found: one among what the animation's steps set off,
                // the other among what the player is shown.
                float wide = 0, shown = 0;
                // Only circles are measured; areas of other shapes leave the width as it is.
                const auto widen = [&wide](const List<HitAreaData>& areas) {
                    for (const HitAreaData& area : areas)
                        if (area.type == HitAreaType::Circle) wide = std::max(wide, area.value);
                };
                // Three kinds of step can widen the reach: a hit on enemies, an area that is laid
                // down, and the areas a projectile brings along. For a step of another kind each
                // cast gives null and nothing changes.
                for (const RuntimeActionData::Step& step : data->StepsOf(AnimationStateUtility::Parse(animation.View()))) {
                    const auto* hit = dynamic_cast<const ActionArg::Hit*>(step.arg.get());
                    if (hit && hit->target == TargetType::Enemy) widen(hit->hitAreas);
                    if (const auto* area = dynamic_cast<const ActionArg::CreateAoE*>(step.arg.get()))
                        wide = std::max(wide, area->range.value);
                    if (const auto* shot = dynamic_cast<const ActionArg::FireProjectile*>(step.arg.get()))
                        for (const HitInfo& info : shot->hitInfos) widen(info.hitAreas);
                }
                for (const SkillIndicator& outline : control->indicators)
                    if (outline.indicatorType == SkillIndicatorType::Circle) shown = std::max(shown, outline.value1);
                constexpr float OneBody = 1;
                // This also leaves out animations without any circle, whose width is still 0.
                if (wide <= OneBody) continue;
                // A wider outline passes and a narrower one fails: for a blast of 2.5 an outline
                // of 2.5 will do, but 2 won't. With no circle outline at all the shown width is 0
                // and fails too.
                EXPECT_GE(shown, wide) << row->modelName << " " << animation;
                ++compared;
            }
    }
    EXPECT_GT(compared, 10);
}

/// Their numbers stand in rows that words can't name.
TEST(SkillWords, MarksThatServeEverybodyTellWhatTheirRowsHold) {
    const BattleContent content;
    const GameTexts texts = GameTexts::World();
    const SkillBalanceData& skills = SkillRows();
    // The expected numbers come from the rows themselves, so new balance values need no change
    // here as long as the text follows them.
    const struct {
        const char* words;
        float percent;
    } cases[] = {{"SkillAbilSubStr_Spotlight", skills.FindDmgAddMarkingData(int32_t(ActorStackType::DmgAddMarking))->dmgAddRate},
                 {"SkillAbil_6021", skills.FindHealMarkingData(int32_t(ActorStackType::HealMarking))->healRate}};
    // The space in front belongs to the search: without it a value of 5 would also be found inside
    // "15%".
    for (const auto& c : cases) EXPECT_NE(Localizer::LT(c.words).find(Format(" {0}%", c.percent)), String::npos) << c.words;
}

// In each case nothing may help by itself during the first half second, and then one event has to
// bring help exactly once.
TEST(SkillWords, FriendsHelpInTheMiddleOfASkillAndWhileTheyAreHeld) {
    const BattleContent content;
    const struct {
        int32_t race;
        const char* when;
        void (*happens)(SkillTrial& trial);
    } cases[] = {
        {22, "on hitting with a skill", [](SkillTrial& t) { t.Strike(*t.hero, *t.foe, AnimationStateType::Skill1); }},
        {15, "on healing with a skill", [](SkillTrial& t) { t.Strike(*t.hero, *t.hurt, AnimationStateType::Skill4); }},
        {12, "on being held",
         [](SkillTrial& t) { t.hero->ConditionSystem().Add(ActorConditionType::Frozen, t.foe, 1, ConditionKeepType::OnTime, 1000, -1); }},
    };
    for (const auto& c : cases) {
        // The number of the helping skill is built from the hero's: 22 gives 22041.
        SkillTrial trial({c.race, c.race * 1000 + 41});
        int helped = 0;
        // Counts every automatic skill this hero reports, so a second one of another type would
        // also spoil the expected count.
        trial.hero->Events().AutoSkillUsed.Add([&](IActor&, Skill&) { ++helped; });
        trial.Wait(0.5f);
        trial.hurt->SetCurHp(trial.hurt->MaxHp() / 2);
        // Without this check, help that came at the start of the battle could pass for an answer
        // to the event.
        EXPECT_EQ(helped, 0) << c.when;
        c.happens(trial);
        trial.Wait(3);
        EXPECT_EQ(helped, 1) << c.when;
    }
}

/// In a live battle they are gone a moment later: until then he would do it again in every step.
TEST(SkillWords, WhatUsesMarksUpRestsUntilTheyAreGone) {
    // Checks rows only and runs no battle.
    const BattleContent content;
    int tried = 0;
    for (const auto& [type, skill] : SkillRows().skillDataMap)
        for (const auto& constraint : skill->autoUseConstraints) {
            // Leaves out conditions that ask for no marks of his own, and skills that already rest
            // by their own cooldown.
            if (constraint->reqSelfStackType == 0 || skill->cooldown > 0) continue;
            ++tried;
            // Both are required: the switch that turns the rest on, and a time above zero.
            EXPECT_TRUE(constraint->useSelfCooltime && constraint->selfCooltime > 0) << type << ", operation " << constraint->opIdx;
        }
    EXPECT_GT(tried, 20);
}

/// Some foes take every help away, for good. What gear gives for the whole battle is back with the next mark.
TEST(SkillWords, GearHelpsAgainAfterAFoeHasTakenItsHelpAway) {
    constexpr int32_t Fletta = 2, Ferrul = 4;
    const BattleContent content;
    const struct {
        int32_t race, skill;
        ActorAbilityType ability;
    } cases[] = {{Ferrul, 910004, ActorAbilityType::AllAtkRate}, {Fletta, 921301, ActorAbilityType::AllDefRate}};
    for (const auto& c : cases) {
        SkillTrial trial({.race = c.race, .skill = c.skill});
        // Takes one blow from the foe, allows two seconds for the gear to answer, and reads the
        // resulting ability.
        const auto whenStruck = [&] {
            trial.Strike(*trial.foe, *trial.hero, AnimationStateType::Attack1);
            trial.Wait(2);
            return trial.hero->Parameter().GetFinalAbility(c.ability);
        };
        const float more = whenStruck();
        EXPECT_GT(more, 0) << c.skill;
        // Takes the bonus away in the name of the foe, as his own skill would.
        trial.hero->ChangeParameter().RemoveBuffDebuff(0, c.ability, trial.foe, false);
        trial.Wait(8);
        // Compared exactly: the second blow has to bring back the whole bonus, neither a part of
        // it nor a doubled one.
        EXPECT_EQ(whenStruck(), more) << c.skill;
    }
}

/// What gathers later would grow nothing without it.
TEST(SkillWords, WhatBeginsWithTheBattleComesThoughItsOwnerActsAtOnce) {
    constexpr int32_t Fletta = 2, FirstOfCreatures = 10000000;
    const BattleContent content;
    int tried = 0;
    for (const auto& [type, skill] : SkillRows().skillDataMap) {
        // A skill is taken if at least one of its conditions is the start of the battle.
        const auto begins = [](const auto& constraint) { return constraint->cond == SkillConstraint_ConditionType::Started; };
        if (type >= FirstOfCreatures || !skill->HasTag(int32_t(SkillTagType::Auto)) ||
            std::ranges::none_of(skill->autoUseConstraints, begins))
            continue;
        // Numbers below 100000 carry their hero in the thousands, so 4011 belongs to 4. The others
        // name no hero that way and are given to Fletta.
        SkillTrial trial({.race = type < 100000 ? type / 1000 : Fletta, .skill = type});
        int begun = 0;
        // Only the skill in question counts, since the hero may have other automatic skills.
        trial.hero->Events().AutoSkillUsed.Add([&](IActor&, Skill& used) { begun += used.Type() == type; });
        // Strikes with no Wait before it, so the hero is already acting when the battle's start
        // should set off the skill.
        trial.Strike(*trial.hero, *trial.foe, AnimationStateType::Skill1);
        trial.Wait(0.2f);
        EXPECT_GT(begun, 0) << type;
        ++tried;
    }
    EXPECT_GT(tried, 10);
}

/// What comes after another animation has begun never comes: so somebody may heal himself by a meal that is over before.
TEST(SkillWords, EachStepOfASkillHasItsTime) {
    // Gathered per model over all the trials of its skills. The data is held here because the
    // finished steps are remembered by address and compared with its own steps at the end.
    struct Seen {
        std::shared_ptr<const RuntimeActionData> data;
        std::set<AnimationStateType> played;
        std::set<const ActionArg::Header*> done;
    };
    constexpr int32_t FirstThing = 20000, LastThing = 29999;
    const BattleContent content;
    std::map<std::string, Seen> models;
    for (const auto& [race, row] : ActorRows().raceDataMap) {
        const std::string model(row->modelName.View());
        // Several rows may share a model; the first one met speaks for all of them.
        if (model.empty() || (race >= FirstThing && race <= LastThing) || models.count(model)) continue;
        Seen& seen = models[model];
        seen.data = RuntimeActionData::Of(row->modelName);
        for (const auto& known : row->actorSkillList) {
            const SkillData& skill = *RowOf::Skill(known->skillType);
            // Skills of the special slot stay in, unlike in the test of the descriptions.
            constexpr int32_t NoSkill =
                int32_t(SkillTagType::DefaultSlot) | int32_t(SkillTagType::PassiveSlot) | int32_t(SkillTagType::Auto);
            if (skill.animationTypes.empty() || skill.HasTag(NoSkill)) continue;
            SkillTrial trial({.race = race, .skill = skill.type});
            // Notes which animations really began, since only their steps can be expected to
            // happen.
            trial.hero->Events().AnimationStateChanged.Add(
                [&](IActor&, AnimationStateType, AnimationStateType next) { seen.played.insert(next); });
            trial.hero->Events().ActionArgExecuted.Add([&](IActor&, const ActionArg::Header& step) { seen.done.insert(&step); });
            trial.Use();
            trial.Wait(4);
        }
    }
    int steps = 0;
    // Judged only after all trials, because a step counts as done if any skill of the model
    // reached it.
    for (const auto& [model, seen] : models)
        for (const auto& [state, time, step] : seen.data->Steps()) {
            // Steps that are disabled or depend on conditions may rightly stay out, and so may
            // those of animations that never began.
            if (!seen.played.count(state) || step->disable || !step->conditions.empty()) continue;
            ++steps;
            EXPECT_TRUE(seen.done.count(step.get())) << model << ": " << step->key << " at " << time;
        }
    EXPECT_GT(steps, 700);
}

TEST(SkillWords, OneSkillTurnsWhatAnotherDoesNext) {
    constexpr int32_t Akarel = 19, WholeSky = 19021;
    using enum AnimationStateType;
    const BattleContent content;
    SkillTrial trial({Akarel, WholeSky});
    // Refers to the skill inside the running trial, so each round below reads its present state.
    const Skill& sky = *trial.Tried();
    // Three rounds show that the change goes there, back and there again; two would not tell a
    // lasting alternation from a single return.
    for (const AnimationStateType next : {Skill4_2, Skill4, Skill4_2}) {
        trial.Strike(*trial.hero, *trial.foe, Skill2);
        trial.Wait(2);
        EXPECT_EQ(sky.NextAnimation(), next);
    }
}

/// Ferrul's third blow is harder while his first skill waits, and each brings it a second closer: it may be ready by that alone.
TEST(SkillWords, ASkillWaitsToBeUsedAlsoWhenABlowHasMadeItReady) {
    constexpr int32_t Ferrul = 4, HearMe = 4011;
    const BattleContent content;
    SkillTrial trial({Ferrul, HearMe});
    // The stack is the visible sign that the first skill is ready, and the third blow depends on
    // it.
    const auto waits = [&trial] { return trial.hero->Parameter().GetStackCount(ActorStackType::HalvardEquipStack) > 0; };
    trial.Wait(0.1f);
    EXPECT_TRUE(waits());
    trial.Use();
    trial.Wait(1);
    EXPECT_FALSE(waits());
    // Leaves about 0.9 s of the delay, less than the second that the blow takes off. With 7 s to
    // go it would wait 6.1 s, and the blow would cover the rest.
    trial.Wait(trial.Tried()->CoolDownDelay() - 0.9f);
    trial.Strike(*trial.hero, *trial.foe, AnimationStateType::Attack3);
    trial.Wait(1);
    EXPECT_TRUE(waits());
}

/// A creature beside one hero; another, farther off, does something to its mind.
TEST(SkillWords, WhoseMindIsHeldDoesWhatTheWordsSay) {
    using enum ActorConditionType;
    // For each condition: whether the near hero is hurt, whether the far one is, and whether the
    // creature ends up close to the far one. The first row, without a condition, shows what it
    // does when left alone.
    const struct {
        ActorConditionType condition;
        bool fightsNear, fightsFar, comes;
    } cases[] = {{None, true, false, false},  {Taunt, false, true, true},    {Charm, false, false, true},
                 {Fear, false, false, false}, {Frozen, false, false, false}, {Hold, true, false, false}};
    const BattleContent content;
    for (const auto& c : cases) {
        PlainField field(1);
        Character &near = field.Add(1, TeamFlagType::Red, {1.2f, 0, 0}, false), &far = field.Add(8, TeamFlagType::Red, {-6, 0, 0}, false);
        Character& creature = field.Add(10001, TeamFlagType::Blue, {});
        field.Begin();
        // The listeners are added only after these steps, so blows from before the condition don't
        // count.
        for (int i = 0; i < 20; ++i) field.Step();
        int atNear = 0, atFar = 0;
        near.Events().Damaged.Add([&](IActor&, const DamageInfo&) { ++atNear; });
        far.Events().Damaged.Add([&](IActor&, const DamageInfo&) { ++atFar; });
        // The far hero is named as the source, and so is the one the creature is drawn to or
        // turned against.
        if (c.condition != None) creature.ConditionSystem().Add(c.condition, &far, 1, ConditionKeepType::OnTime, 5000, -1);
        for (int i = 0; i < 240; ++i) field.Step();
        EXPECT_EQ(atNear > 0, c.fightsNear) << int(c.condition);
        EXPECT_EQ(atFar > 0, c.fightsFar) << int(c.condition);
        // The two start 6 m apart, so the creature must have covered at least half the way. Where
        // it isn't expected to come, its place isn't checked at all.
        if (c.comes) EXPECT_LT(Length(creature.Position() - far.Position()), 3) << int(c.condition);
    }
}

TEST(SkillWords, ACharmGrowsWithEachCreatureFelled) {
    constexpr int32_t Charm = 930003;
    const BattleContent content;
    SkillTrial trial({.race = 2, .skill = Charm});
    trial.Wait(0.5f);
    // Read after half a second, so that what the charm and the hero give from the start isn't
    // counted as growth.
    const float before = trial.hero->Parameter().GetFinalAbility(ActorAbilityType::AllAtkRate);
    for (Character* foe : {trial.foe, trial.otherFoe}) {
        // With one point of life left, a single blow fells the foe.
        foe->SetCurHp(1);
        trial.Strike(*trial.hero, *foe, AnimationStateType::Attack1);
        trial.Wait(2);
        EXPECT_TRUE(foe->IsDead());
    }
    // The growth of both deaths together; if only the first counted, the sum would fall short.
    EXPECT_NEAR(trial.hero->Parameter().GetFinalAbility(ActorAbilityType::AllAtkRate) - before, 1.2f, 0.01f);
}

}  // namespace
}  // namespace game
