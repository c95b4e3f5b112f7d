#include "battle/rules/actor/AIOption.h"

#include "battle/rules/actor/IActor.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(AIOptionType, HalfCoolDown, NoDead, UseUltimateSkill, DefaultAttackTime, IdleTime, MoveAroundTime, ChangeTeamFlag,
            ForbidTargetingFromFriendSkill, Group_FollowControlActor_FrontAdvance, Group_KeepPoint_CenterPos, Group_KeepPoint_Range,
            Group_FormationType)

void IActor::SetAIOptions(std::span<const AIOption> options) {
    const auto habit = [this](const char* least, const char* most, Vec2 range) {
        AISystem().SetVariable(least, range.x);
        AISystem().SetVariable(most, range.y);
    };
    for (const AIOption& option : options) {
        switch (option.key) {
            case AIOptionType::HalfCoolDown:
                AIHalfCoolDown = option.As<bool>();
                break;
            case AIOptionType::NoDead:
                AINoDead = option.As<bool>();
                break;
            case AIOptionType::UseUltimateSkill:
                AIUseUltimateSkill = option.As<bool>();
                break;
            case AIOptionType::ForbidTargetingFromFriendSkill:
                AIForbidTargetingFromFriendSkill = option.As<bool>();
                break;
            case AIOptionType::DefaultAttackTime:
                habit("minDefaultAttackTime", "maxDefaultAttackTime", option.As<Vec2>());
                break;
            case AIOptionType::IdleTime:
                habit("minIdleTime", "maxIdleTime", option.As<Vec2>());
                break;
            case AIOptionType::MoveAroundTime:
                habit("minMoveAroundTime", "maxMoveAroundTime", option.As<Vec2>());
                break;
            case AIOptionType::ChangeTeamFlag: {
                int32_t side = 0;
                if (!EnumNames(static_cast<const TeamFlagType*>(nullptr))->Parse(option.As<String>().View(), side)) break;
                TeamFlag = TeamFlagType(side);
                AISystem().ResetTarget(true);
                AISystem().Restart();
                break;
            }
            default:
                break;  // its group's
        }
    }
}

}  // namespace game
