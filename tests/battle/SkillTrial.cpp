/*
 * Sets a hero among two foes and two friends, lets him use one skill and turns what happens into a
 * list of timed changes. The constructor flattens the balance, places everybody, gives out stacks
 * and takes a first picture of each. From then on changes come in two ways: events report blows,
 * healing, losses and summoning, while Wait compares abilities, conditions, marks and cooldowns
 * with the last picture after every step. Use doesn't wait after its last strike, so a Wait has to
 * follow before Changes is read.
 */
#include "tests/battle/SkillTrial.h"

#include <algorithm>
#include <cmath>

#include "account/hero/SkillSchemaUtil.h"
#include "battle/rules/actor/Condition.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/text/Format.h"

namespace game {
namespace {

constexpr int32_t Foe = 10001, Friends[] = {5, 2, 3};  // whoever isn't tried himself

/// They end with the BattleContent.
void TakeLuckAway() {
    // These rows are shared by whatever reads BattleRows(), so this has to come before the first
    // blow, and it changes the numbers of any other battle on the same content.
    auto& rules = const_cast<BattleBalanceData&>(BattleRows());
    rules.minDmgStart = 100;
    rules.maxCriRate = rules.maxEvdRate = 0;
    rules.defWeight1 = rules.defWeight2 = 0;
    rules.strongTagWeight = rules.weakTagWeight = 0;
    for (const auto& [type, marking] : SkillRows().dmgAddMarkingDataMap) marking->dmgAddRate = 0;
}

// The measure of a hit, taken from the attacker's parameters when the blow lands, not from those
// at the start.
float AttackOf(const IActor& attacker, int32_t hitType) {
    const ActorParameter& parameter = attacker.Parameter();
    return float(BattleRows().CalcAttack(parameter, parameter.DamageType(), false, true, true, hitType, nullptr));
}

}  // namespace

SkillTrial::SkillTrial(const Setting& s) : setting(s), field(s.seed) {
    TakeLuckAway();
    hero = &Place(s.race, TeamFlagType::Red, {}, true);
    foe = &Place(Foe, TeamFlagType::Blue, {s.distance, 0, 0}, false);
    otherFoe = &Place(Foe, TeamFlagType::Blue, {s.distance, 0, 0.7f}, false);
    // Three races are enough for two friends unlike the hero and each other: for race 5 they are 3
    // and 2, for race 2 they are 5 and 3, for any other 5 and 2.
    hurt = &Place(Friends[s.race == Friends[0] ? 2 : 0], TeamFlagType::Red, {-1.5f, 0, 0}, false);
    well = &Place(Friends[s.race == Friends[1] ? 2 : 1], TeamFlagType::Red, {-1.5f, 0, 1}, false);
    for (Character* one : {foe, otherFoe}) {
        // The maximum has to be set first, since the current life is taken from it.
        one->FixedMaxHp = 1000000;
        one->SetCurHp(one->MaxHp());
    }
    hero->SetCurRp(0);
    field.Begin();
    for (Character* one : {hero, foe, otherFoe, hurt, well}) {
        // Stacks go in before Follow, which takes them as the starting point; given later they
        // would be listed as changes. If Tried finds no skill, nobody gets any.
        if (const Skill* tried = s.gathered > 0 ? Tried() : nullptr)
            for (const int32_t type : GatheredFor(tried->Data()))
                one->ChangeParameter().Stacks.Add(hero, ActorStackType(type), 0, 100, s.gathered, -1);
        Follow(*one);
    }
}

/// He knows his blows, his pressed skills, and whatever else is tried; the others have only what is pressed.
Character& SkillTrial::Place(int32_t race, TeamFlagType side, Vec3 place, bool isHero) {
    GameCharacterCreateParam param;
    param.schema = std::make_shared<ActorSchema>();
    param.schema->race = race;
    param.schema->level = side == TeamFlagType::Red ? 20 : 1;
    param.schema->grade = side == TeamFlagType::Red ? 6 : 1;
    // Both foes are of one race, so the id comes from the place, which tells them apart.
    param.schema->_id = std::to_string(place.x) + " " + std::to_string(place.z);
    for (const auto& known : RowOf::Race(race)->actorSkillList) {
        const SkillData* data = RowOf::Skill(known->skillType);
        const bool worksAlone = data->HasTag(int32_t(SkillTagType::PassiveSlot) | int32_t(SkillTagType::Auto));
        // The hero's tried skill gets the level asked for even if it is passive or automatic. The
        // others of that sort get -1, the rest 1.
        const int32_t level = isHero && known->skillType == setting.skill ? setting.level : worksAlone ? -1 : 1;
        param.schema->skills.push_back(SkillSchemaUtil::CreateSkillSchema(data->skillId, level));
    }
    const auto isOwn = [&](const auto& known) { return known->skillType == setting.skill; };
    if (isHero && std::ranges::none_of(RowOf::Race(race)->actorSkillList, isOwn))
        param.extraSkills.push_back(Global::MakeLong(setting.skill, setting.level));  // of his gear
    param.type = side == TeamFlagType::Red ? ActorType::Hero : ActorType::Npc;
    param.teamFlag = side;
    param.dontDestroyAfterDie = true;
    param.pos = place;
    param.lookPos = Vec3{0, 0, place.z};
    param.useAI = false;
    return *GameCharacterMaker::Create(param);
}

Skill* SkillTrial::Tried() const { return hero->SkillSystem().FindSkill(setting.skill); }

// Each type is kept once, in the order of finding, because the constructor gives stacks for every
// entry: a type listed twice would be given twice. 0 stands for no type.
std::vector<int32_t> SkillTrial::GatheredFor(const SkillData& skill) {
    std::vector<int32_t> types;
    const auto add = [&](int32_t type) {
        if (type != 0 && std::ranges::find(types, type) == types.end()) types.push_back(type);
    };
    const auto addAll = [&](const auto&... lists) {
        (std::ranges::for_each(lists, [&](const auto& op) { add(op->requireStackType); }), ...);
    };
    add(skill.requireStackType);
    for (const auto& group : skill.opGroups) {
        addAll(group->damageOp, group->drainOp, group->healOp, group->addBuffOp, group->addConditionOp, group->addStackOp,
               group->reduceCooldownOp);
        for (const auto& op : group->damageOp) {
            using enum AddDamageConditionType;
            const auto type = AddDamageConditionType(op->addDamageConditionType);
            // Only under these three kinds is addDamageCondition taken for a stack type.
            if (type == Stack || type == AccumPerStack || type == StackAndMaxHP) add(op->addDamageCondition);
        }
        for (const auto& op : group->healOp) add(op->refStackType);
        for (const auto& op : group->addBuffOp) add(op->refStackType), add(op->reqStackType);
    }
    return types;
}

// ---- what he does ----

void SkillTrial::Strike(Character& who, Character& whom, AnimationStateType how) {
    // Filled up before every strike, so that a long row of steps doesn't run out of mana.
    who.SetCurMp(who.MaxMp());
    who.Exec(&ExecuteActionCmd::Create(who, how, ActionTarget{ActionTargetType::Actor, &whom, {}}));
}
void SkillTrial::Use() {
    constexpr float Step = 1.5f;
    const Skill& skill = *Tried();
    // The id of the skill that has to go ahead is counted from FollowSkillId_Start: a type 40
    // above it means skill 40.
    const int32_t followed = skill.Data().gradationType - int32_t(SkillGradationType::FollowSkillId_Start);
    // A maxGradation of 0 still gives one strike. With 3 they come at 0, 1.5 and 3 seconds; if
    // another skill has to go ahead, that one comes at 1.5 and 4.5, and the tried one at 0, 3 and
    // 6.
    for (int32_t i = 0; i < std::max(1, skill.Data().maxGradation); ++i) {
        if (i > 0) Wait(Step);
        for (const Skill* other : hero->SkillSystem().ControllSkills())
            if (i > 0 && other->Data().skillId == followed) {  // it has to go a step ahead
                Strike(*hero, *foe, other->NextAnimation());
                Wait(Step);
            }
        Strike(*hero, skill.TargetType() == TargetType::Enemy ? *foe : *hurt, skill.NextAnimation());
    }
}
void SkillTrial::Wait(float seconds) {
    constexpr float Step = 0.02f;
    // The end lies half a step early, so that small rounding errors don't add a step: 1.5 seconds
    // are 75 steps, 0 seconds none. Events raised inside Step carry the time before it, whatever
    // Compare finds the time after it.
    for (const float end = now + seconds - Step / 2; now < end;) {
        field.Step();
        now += Step;
        for (Known& known : everybody) Compare(known);
    }
}

// ---- what comes of it ----

void SkillTrial::Note(const Character& who, std::string what, float amount) { changes.push_back({&who, std::move(what), amount, now}); }
// Closes the first open change of that name and amount. If there is none, the opposite is noted as
// a change of its own.
void SkillTrial::End(const Character& who, std::string_view what, float amount) {
    const auto open = std::ranges::find_if(changes, [&](const Change& change) {
        return change.who == &who && change.what == what && change.lasted < 0 && (amount == 0 || std::abs(change.amount - amount) < 0.01f);
    });
    if (open != changes.end()) open->lasted = now - open->from;
    else Note(who, std::string(what), -amount);
}

void SkillTrial::Follow(Character& who) {
    // This reference holds only until the next emplace_back, which may move the elements, so the
    // handlers below capture who and not known. They also keep this: the trial must stay where it
    // was built.
    Known& known = everybody.emplace_back(Known{&who, {}, {}, {}});
    for (int32_t type = 0; type < ActorParameterBase::AbilityCount; ++type)
        known.abilities.push_back(who.Parameter().GetFinalAbility(ActorAbilityType(type)));
    CompareMarks(known);
    changes.clear();  // what has been gathered before is no news
    ActorEvents& events = who.Events();
    events.Damaged.Add([this, &who](IActor&, const DamageInfo& blow) {
        constexpr int32_t Slow = HitTypeDefine::Bleeding | HitTypeDefine::Poisoning | HitTypeDefine::Burning;
        if (!blow.attacker) return;
        // What goes by the second is measured by the smaller maximum life: 50 taken from a foe
        // with 1000000 by a hero with 5000 gives 1. Other blows are measured by the attack: 300 at
        // an attack of 200 gives 150.
        const float whole = blow.hitType & Slow ? std::min(blow.attacker->MaxHp(), who.MaxHp()) : AttackOf(*blow.attacker, blow.hitType);
        Note(who, blow.hitType & Slow ? Ailing : Hit, 100 * float(blow.amount) / whole);
    });
    events.Healed.Add([this, &who](IActor&, const HealInfo& info) { Note(who, Healed, 100 * info.amount / who.MaxHp()); });
    events.MpLosed.Add([this, &who](IActor&, float amount) { Note(who, "loses mana", amount); });
    events.HpLosed.Add([this, &who](IActor&, float amount) { Note(who, "loses life", amount); });
    events.Summoned.Add([this, &who](IActor&, IActor& slave) {
        const auto race = float(slave.Parameter().RaceType());
        Note(who, "calls", race);
        slave.Events().Died.Add([this, &who, race](IActor&, IActor*) { End(who, "calls", race); });
    });
}

void SkillTrial::Compare(Known& known) {
    const Character& who = *known.who;
    for (int32_t type = 0; type < ActorParameterBase::AbilityCount; ++type) {
        const float value = who.Parameter().GetFinalAbility(ActorAbilityType(type));
        float more = value - known.abilities[size_t(type)];
        // The picture isn't renewed here, so a slow drift adds up until it is big enough to be
        // noted.
        if (std::abs(more) < 0.005f) continue;
        const bool isShield = type == int32_t(ActorAbilityType::Shield) || type == int32_t(ActorAbilityType::UsableShield);
        if (isShield) more *= 100 / who.MaxHp();
        // The sign is turned because End looks for what this change undoes. A rise by 20 finds no
        // open -20 and is noted as 20; the later fall finds that 20 and closes it. Gains of 20 and
        // 30 lost in one step match neither and give -50.
        End(who, Format("{0}", ActorAbilityType(type)).View(), -more);
        known.abilities[size_t(type)] = value;
    }
    CompareConditions(known);
    CompareMarks(known);
    for (const Skill* skill : who.SkillSystem().ControllSkills()) {
        // The first comparison starts from 0, so a cooldown already running isn't noted. Later a
        // drop above 0.1 is more than a step of 0.02 seconds explains: from 8 to 5.98 gives 2.02.
        const float before = std::exchange(known.rests[skill->Type()], skill->CoolDownDelay()), less = before - skill->CoolDownDelay();
        if (less > 0.1f) Note(who, "rests less", less);
    }
}
void SkillTrial::CompareConditions(Known& known) {
    std::map<int32_t, float> present;
    // There is one entry for each type: of several conditions of one type, the last visited gives
    // the value.
    known.who->ConditionSystem().ForEach([&](const Condition& one) { present[int32_t(one.Type())] = one.GetValue(); });
    const auto nameOf = [](int32_t type) { return std::string(Format("{0}", ActorConditionType(type)).View()); };
    for (const auto& [type, value] : present)
        if (!known.conditions.count(type)) Note(*known.who, nameOf(type), value);
    for (const auto& [type, value] : known.conditions)  // of which some have grown
        if (!present.count(type)) End(*known.who, nameOf(type), 0);
    known.conditions = std::move(present);
}

/// Several may end at once: whoever gives another one lets the others stay, too.
void SkillTrial::CompareMarks(Known& known) {
    const Character& who = *known.who;
    for (const auto& kind : EnumNames(static_cast<const ActorStackType*>(nullptr))->names) {
        const int32_t count = who.Parameter().GetStackCount(ActorStackType(kind.value)),
                      before = std::exchange(known.marks[kind.value], count);
        if (count > before) Note(who, kind.name, float(count - before));
        // Gains are closed from the oldest on until the loss is covered: with 2 and 3 open, a fall
        // from 5 to 0 closes both, a fall from 5 to 4 only the 2. What no open gain covers, such
        // as stacks from before the start, is noted as a loss. After a rise this is negative and
        // nothing closes.
        int32_t gone = before - count;
        for (Change& open : changes) {
            if (gone <= 0 || open.who != &who || open.what != kind.name || open.lasted >= 0 || open.amount < 0) continue;
            open.lasted = now - open.from;
            gone -= int32_t(open.amount);
        }
        if (gone > 0) Note(who, kind.name, float(-gone));
    }
}

}  // namespace game
