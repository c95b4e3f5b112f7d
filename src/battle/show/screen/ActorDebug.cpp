/*
 * Describes one fighter in lines of text for debugging. BuildActorDebugInfo first asks
 * FilterDebugActorType whether he is wanted, then goes through a table of sections and lets each
 * one whose option is on append to the same string. The sections don't depend on one another, and
 * many leave out lines that have nothing to tell. Filters and options are static switches, read
 * anew on each call.
 */
#include "battle/show/screen/ActorDebug.h"

#include "battle/rules/actor/Condition.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/skill/Skill.h"
#include "battle/show/screen/PlayerController.h"
#include "data/BalanceManager.h"
#include "data/Enums.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "engine/object/GameObject.h"
#include "engine/text/Format.h"

namespace game {
namespace {

template <class E>
String NameOf(E value) {
    // A value without a name in the enum is shown as its number, so 42 gives "42".
    const char* name = EnumTypeOf<E>()->NameOf(int32_t(value));
    return name ? String(name) : Format("{0}", int32_t(value));
}

/// "Stack:[Burn:2], [Chill:1]"; nothing for an empty list.
class Entries {
public:
    Entries(String& text, const char* heading, const char* between) : text(text), heading(heading), between(between) {}
    // The line ends when the object goes out of scope, so whatever is to follow on a new line must
    // wait until then. Without entries neither heading nor line break is written.
    ~Entries() {
        if (count > 0) text += '\n';
    }
    template <class T>
    void Add(const String& name, T value) {
        constexpr int InLine = 5;
        // Before the sixth entry, the eleventh and so on. The break comes ahead of the separator,
        // so such a line begins with it.
        if (breaksLines && count > 0 && count % InLine == 0) text += '\n';
        text += count == 0 ? heading : between;
        text += Format("[{0}:{1}]", name, value);
        ++count;
    }
    bool breaksLines = false;
    int count = 0;

private:
    String& text;
    const char *heading, *between;
};

void AddMind(String& text, const IActor& body) {
    // Another kind of mind, or one without a tree, gives no lines at all.
    const auto* mind = dynamic_cast<const AISystem*>(&body.AISystem());
    const BehaviorTree* tree = mind ? mind->BehaviorTree() : nullptr;
    if (!tree) return;
    text += Format("Ctrl:{0}\n", body.HasControlAuthority() ? "O" : "X");
    text += Format("Beh:{0}\n", tree->Name().empty() ? String("-") : tree->Name());
    text += "Tsk:";
    if (const std::string_view task = tree->Doing(); !task.empty()) text += Format("{0},", task);
    text += '\n';
}

// Conditions without units aren't listed. Heading and line break are written only if at least one
// has some.
void AddConditions(String& text, const IActor& body) {
    bool isFirst = true;
    body.ConditionSystem().ForEach([&](const Condition& condition) {
        if (!isFirst) text += ',';
        if (condition.GetUnitCount() < 1) return;
        if (std::exchange(isFirst, false)) text += "Conds:";
        text += Format("[{0}:{1}]", NameOf(condition.Type()), condition.GetUnitCount());
    });
    if (!isFirst) text += '\n';
}

void AddBasicAbilities(String& text, const ActorParameterBase& parameter) {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    if (!rules) return;
    text += Format("MaxHP:{0:N0}\n", rules->CalcMaxHp(parameter, false));
    text += Format("Atk:{0:N0}\n", rules->CalcAttack(parameter, parameter.DamageType(), false, true, false, 0, nullptr));
    text += Format("PhyDef:{0:N0}\n", rules->CalcDefense(parameter, int32_t(DamageType::Physical), false, true));
    text += Format("MagDef:{0:N0}\n", rules->CalcDefense(parameter, int32_t(DamageType::Magic), false, true));
}

// Asks for each type from 0 up to MaxCount and shows those that aren't 0, one per line. The word
// in front names the source, as three sections share this function.
template <class Get>
void AddAbilities(String& text, const char* from, Get get) {
    for (int32_t type = 0; type < int32_t(ActorAbilityType::MaxCount); ++type)
        if (const float value = get(ActorAbilityType(type)); value != 0)
            text += Format("{0} [{1}:{2}]\n", from, NameOf(ActorAbilityType(type)), value);
}

void AddBuffOps(String& text, const char* heading, const List<int32_t>& ops) {
    // Several ops can change the same ability, so amounts are added up by type first: 5 for type
    // 3, 2 for type 7 and 1 for type 3 give 6 and 2. The vector keeps the order of first
    // appearance, which a sorted map would lose.
    std::vector<std::pair<int32_t, float>> sums;  // in the order in which the abilities come first
    for (const int32_t op : ops) {
        const int32_t type = ExtraBuffOpUtil::GetAbilityType(op);
        const auto known = std::ranges::find(sums, type, [](const auto& sum) { return sum.first; });
        const float amount = ExtraBuffOpUtil::GetAbilityAmount(op);
        if (known == sums.end()) sums.emplace_back(type, amount);
        else known->second += amount;
    }
    Entries entries(text, heading, ", ");
    entries.breaksLines = true;
    for (const auto& [type, amount] : sums) entries.Add(NameOf(ActorAbilityType(type)), amount);
}

void AddStacks(String& text, const ActorParameter& parameter) {
    Entries entries(text, "Stack:", ", ");
    // Walks the enum's table of names, so a stack type missing there isn't shown. A count below 1
    // is left out.
    for (const auto& type : EnumTypeOf<ActorStackType>()->names)
        if (const int32_t count = parameter.GetStackCount(ActorStackType(type.value)); count >= 1) entries.Add(String(type.name), count);
}

void AddActions(String& text, const IActor& body) {
    const IAnimationSystem& animation = body.AnimationSystem();
    text += Format("Anim: {0}, {1}\n", NameOf(animation.CurState()), NameOf(animation.NextState()));
    const auto* mind = dynamic_cast<const AISystem*>(&body.AISystem());
    // Reservations are read from an AISystem; for another kind of mind both show as None.
    const auto reserved = [mind](bool next) {
        return NameOf(!mind ? AnimationStateType::None : next ? mind->NextReserved().state : mind->CurrentReserved().state);
    };
    text += Format("Reserve: {0}, {1}\n", reserved(false), reserved(true));
}

void AddTargets(String& text, const IActor& body) {
    if (const IActor* target = body.AISystem().GetLockOnTarget()) text += Format("LockT: {0}\n", target->Object().Name());
    if (const IActor* target = body.AISystem().GetTarget(true)) text += Format("CurrT: {0}\n", target->Object().Name());
}

void AddSkills(String& text, const IActor& body) {
    // One skill per tag is shown. Where several carry the same tag, the last in the list wins, and
    // a skill with more than one tag counts for the first that matches in the order Friendship,
    // Rage, Equip.
    const Skill *friendship = nullptr, *rage = nullptr, *equip = nullptr;
    for (const Skill* skill : body.SkillSystem().ActiveSkills())
        if (skill->HasTag(SkillTagType::Friendship)) friendship = skill;
        else if (skill->HasTag(SkillTagType::Rage)) rage = skill;
        else if (skill->HasTag(SkillTagType::Equip)) equip = skill;
    if (friendship) text += Format("Friendship: [Cool:{0:0.0}]\n", friendship->CoolDownDelay());
    if (rage) text += Format("Rage: [Cool:{0:0.0}, RP:{1}]\n", rage->CoolDownDelay(), body.CurRp());
    if (equip) text += Format("Equip: [Cool:{0:0.0}]\n", equip->CoolDownDelay());
}

}  // namespace

bool ActorDebug::FilterDebugActorType(const IActor& body) {
    using Filter = ActorDebugInfoFilter;
    // Heroes are judged by these two switches only: the enemy filters below never reach them.
    if (body.ActorType == ActorType::Hero) return Filter::allActor || (Filter::controlActor && body.IsControlled());
    // allEnemy decides alone when it is on, or when lockOnEnemy is off. Past this line just the
    // one is left whom the steered hero has locked on; without such a hero it is nobody.
    if (Filter::allEnemy || !Filter::lockOnEnemy) return Filter::allEnemy;
    const IActor* hero = PlayerController::HasInstance() ? PlayerController::Instance().ControlActor() : nullptr;
    return hero && hero->AISystem().GetLockOnTarget() == &body;
}

String ActorDebug::BuildActorDebugInfo(IActor& body) {
    using Option = ActorDebugInfoOption;
    if (!FilterDebugActorType(body) || !body.HasControlAuthority()) return Empty;
    const ActorParameter& parameter = body.Parameter();
    // The order of the rows is the order of the text. The lambdas hold references to body and
    // parameter, which works because the table doesn't outlive the call.
    const struct {
        bool isWanted;
        Func<void(String&)> add;
    } sections[] = {
        {Option::showAIInfo, [&](String& text) { AddMind(text, body); }},
        {Option::showTacticsInfo,
         [&](String& text) {
        text += Format("Agg:{0}\n", NameOf(AIAggressionTacticsType(body.AIAggressionTactics)));
        text += Format("Tar:{0}\n", NameOf(AITargetTacticsType(body.AITargetTactics)));
    }},
        {Option::showConditionInfo, [&](String& text) { AddConditions(text, body); }},
        {Option::showBasicAbilityInfo, [&](String& text) { AddBasicAbilities(text, parameter); }},
        {Option::showItemStaticBuffOpInfo,
         [&](String& text) {
        AddAbilities(text, "ItemStatic", [&](auto type) { return parameter.GetStaticAbility(type, true, false, false); });
    }},
        {Option::showSkillStaticBuffOpInfo,
         [&](String& text) {
        AddAbilities(text, "SkillStatic", [&](auto type) { return parameter.GetStaticAbility(type, false, true, false); });
    }},
        {Option::showDynamicBuffOpInfo,
         [&](String& text) { AddAbilities(text, "Dynamic", [&](auto type) { return parameter.GetDynamicAbility(type); }); }},
        {Option::showExtraBuffOpInfo,
         [&](String& text) {
        AddBuffOps(text, "ExBuf:", parameter.ExtraBuffOps());
        AddBuffOps(text, "ExAutoBuf:", parameter.ExtraAutoBuffOps());
    }},
        {Option::showGlobalBuffOpInfo, [&](String& text) { AddBuffOps(text, "GlobalBuf:", parameter.GlobalBuffOps()); }},
        {Option::showStackInfo, [&](String& text) { AddStacks(text, parameter); }},
        {Option::showActionInfo, [&](String& text) { AddActions(text, body); }},
        {Option::showTargetInfo, [&](String& text) { AddTargets(text, body); }},
        {Option::showSkillInfo, [&](String& text) { AddSkills(text, body); }},
    };
    // Null lasts only while no option is on. The first wanted section turns it into Empty, even if
    // it then writes nothing, as with stacks wanted and none present.
    String text = nullptr;
    for (const auto& section : sections)
        if (section.isWanted) {
            if (text.IsNull()) text = Empty;
            section.add(text);
        }
    return text;
}

}  // namespace game
