#include "battle/rules/actor/AIOption.h"

#include <cstdlib>
#include <cstring>

#include "battle/rules/actor/IActor.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(AIOptionType, HalfCoolDown, NoDead, UseUltimateSkill, DefaultAttackTime, IdleTime, MoveAroundTime, ChangeTeamFlag,
            ForbidTargetingFromFriendSkill, Group_FollowControlActor_FrontAdvance, Group_KeepPoint_CenterPos, Group_KeepPoint_Range,
            Group_FormationType)

/// "1, 3"; a single number serves for both.
static Vec2 ReadRange(std::string_view text) {
    const std::string words(text);
    char* end = nullptr;
    const float least = std::strtof(words.c_str(), &end);
    end += std::strspn(end, ", ");
    return {least, *end ? std::strtof(end, nullptr) : least};
}
AIOption AIOption::Read(AIOptionType key, std::string_view text) {
    switch (key) {
        case AIOptionType::DefaultAttackTime:
        case AIOptionType::IdleTime:
        case AIOptionType::MoveAroundTime:
            return {key, ReadRange(text)};
        case AIOptionType::Group_KeepPoint_Range:
            return {key, ReadRange(text).x};
        case AIOptionType::ChangeTeamFlag:
        case AIOptionType::Group_FormationType:
            return {key, String(text)};
        default:
            return {key, text == "true" || text == "True" || text == "1"};
    }
}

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
