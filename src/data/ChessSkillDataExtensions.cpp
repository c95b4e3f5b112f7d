/*
 * Sorts skill actions and effects into the classes that decide how they are carried out. One group
 * of functions looks at an action and tells its place within the skill and the way its chance is
 * worked out; the other looks at an effect and tells at which moments it acts and ends.
 * PostProcess of the balance data sorts by GetPriority. The functions keep no state and depend on
 * nothing but their arguments and the enum numbers.
 */
#include "data/ChessSkillDataExtensions.h"

#include <algorithm>
#include <stdexcept>

#include "engine/record/Record.h"

namespace game {

using enum ChessSkillAction;

bool ChessSkillDataExtensions::IsSingle(ChessSkillTarget target) {
    using enum ChessSkillTarget;
    // AllEnemy, AllFriend, Selected and None all give false.
    return target == Self || target == Enemy || target == Friend || target == TriggerInvoker;
}

// Lists the actions one by one and not by priority group, because a group can mix methods: in
// group A, RemoveGoodEffect goes against resistance while RemoveBadEffect has a pure chance.
ChessSkillActionChanceCalcMethod ChessSkillDataExtensions::GetChanceCalcMethod(const ChessSkillActionData& action) {
    using enum ChessSkillActionChanceCalcMethod;
    switch (action.action) {
        case ChessSkillAction::None:
            return Invalid;
        case RemoveRecovery:
        case RemoveGoodEffect:
        case DecGoodEffectKeepTime:
        case StealGoodEffect:
        case RemoveSuperEffect:
        case AbsorbActionGauge:
        case DecActionGauge:
        case MaximizeCooltime:
        case IncBadEffectKeepTime:
            return AsBadEffect;
        case RemoveAllCC:
        case RemoveBadEffect:
        case IncActionGauge:
        case DecCooltime:
        case ResetCooltime:
        case IncGoodEffectKeepTime:
        case NoCooltime:
        case AtkEnhance_BreakMaxHp:
        case AtkEnhance_IgnoreDmgReduction:
        case AtkEnhance_IgnoreDeathResist:
        case AtkEnhance_AttrAdvantage:
        case AtkEnhance_Vampiric:
        case AtkEnhance_Critical:
        case AtkEnhance_Silent:
        case AtkEnhance_BlockCounterAttack:
        case AtkEnhance_DecDmgByEnemyGoodEffect:
        // This is the action of group E, not the effect of the same name in ChessEffect.
        case Recovery:
        case StealHp:
        case Resurrection:
            return Pure;
        case Attack:
        case AttackByTargetMaxHp:
        case VampiricAttack:
            return Always;
        case AddEffect: {
            using namespace ChessEffectExtentions;
            // AddEffect depends on what it adds: Recovery, MaxHP or StunImmune give Pure. What
            // lies outside the three ranges, such as Stun, gives AsBadEffect.
            return IsGoodEffect(action.vEffect) || IsBuffEffect(action.vEffect) || IsImmuneEffect(action.vEffect) ? Pure : AsBadEffect;
        }
        // The group markers end up here, as does a number without an enumerator. For the latter no
        // name is found, and the message shows the number instead.
        default: {
            const char* name = engine::EnumTypeOf<ChessSkillAction>()->NameOf(int32_t(action.action));
            throw std::runtime_error("Action:" + (name ? std::string(name) : std::to_string(int32_t(action.action))) + " is not supported");
        }
    }
}

bool ChessSkillDataExtensions::HasAttrAdvantage(const List<Ptr<ChessSkillActionData>>& actions) {
    return std::any_of(actions.begin(), actions.end(), [](const auto& a) { return a->action == AtkEnhance_AttrAdvantage; });
}

int32_t ChessSkillDataExtensions::GetPriority(const ChessSkillActionData& action) {
    struct Group {
        ChessSkillAction first, last;
    };
    // The groups are in the order of their effect, so the index gives the priority. AddEffect
    // (101) falls in the second group and gives 2, and VampiricAttack (403) gives 5.
    constexpr Group groups[] = {{PriorityA_Begin, PriorityA_End},
                                {PriorityB_Begin, PriorityB_End},
                                {PriorityC_Begin, PriorityC_End},
                                {PriorityD_Begin, PriorityD_End},
                                {PriorityE_Begin, PriorityE_End}};
    for (int32_t i = 0; i < int32_t(std::size(groups)); ++i)
        if (action.action >= groups[i].first && action.action <= groups[i].last) return i + 1;
    // None and numbers between the groups sort behind everything else.
    return 999;
}

int32_t ChessEffectExtentions::GetProcess(ChessEffect effect) {
    switch (effect) {
        case ChessEffect::Stun:
        case ChessEffect::Freeze:
        case ChessEffect::Sleep:
            // The flags are single bits and can be joined: Pre and RemoveAtPost make 1 | 8 = 9.
            // These effects thus act at the start and last until the end.
            return Process::Pre | Process::RemoveAtPost;
        case ChessEffect::ContinuousDamage:
        case ChessEffect::Bomb:
        case ChessEffect::Recovery:
            // Acts and ends in the same early phase, unlike the group above.
            return Process::Pre | Process::RemoveAtPre;
        case ChessEffect::Threat:
            // Carries neither of the two removal flags; it is tied to damage and not to the Pre or
            // Post phase.
            return Process::NormalDamaged | Process::StealHpDamaged;
        default:
            // Also covers effects added later, so one that must act early needs a case of its own.
            return Process::Post | Process::RemoveAtPost;
    }
}

}  // namespace game
