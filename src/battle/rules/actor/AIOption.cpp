/*
 * Turns the options that authors write as text into typed values and applies them to an actor.
 * Read chooses the kind of value by the key, and SetAIOptions asks for the same kind again through
 * As, so both switches have to agree: a mismatch gives an empty value and no error. Options go to
 * the actor's own fields, to variables of its mind or to its team; those for groups are read here
 * but passed over when applied.
 */
#include "battle/rules/actor/AIOption.h"

#include <cstdlib>
#include <cstring>

#include "battle/rules/actor/IActor.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(AIOptionType, HalfCoolDown, NoDead, UseUltimateSkill, DefaultAttackTime, IdleTime, MoveAroundTime, ChangeTeamFlag,
            ForbidTargetingFromFriendSkill, Group_FollowControlActor_FrontAdvance, Group_KeepPoint_CenterPos, Group_KeepPoint_Range,
            Group_FormationType)

/// "1, 3" or "4, 0, 2"; the last number serves for those that are missing.
static Vec3 ReadNumbers(std::string_view text) {
    // strtof needs a terminating zero, which a view doesn't promise, hence the copy; `end` points
    // into it.
    const std::string words(text);
    char* end = nullptr;
    const float first = std::strtof(words.c_str(), &end);
    const auto next = [&end](float before) {
        end += std::strspn(end, ", ");
        // "1, 3" gives 1, 3, 3 and "2.5" gives 2.5 three times. Text that doesn't begin with a
        // number, such as "abc", gives zeros.
        return *end ? std::strtof(end, &end) : before;
    };
    // Kept apart from the return, since each call moves `end` forward and the third number has to
    // be read after the second.
    const float second = next(first);
    return {first, second, next(second)};
}

AIOption AIOption::Read(AIOptionType key, std::string_view text) {
    switch (key) {
        case AIOptionType::DefaultAttackTime:
        case AIOptionType::IdleTime:
        case AIOptionType::MoveAroundTime: {
            const Vec3 range = ReadNumbers(text);
            // A single number makes a range without width: "2" becomes 2 to 2.
            return {key, Vec2{range.x, range.y}};
        }
        case AIOptionType::Group_KeepPoint_CenterPos:
            return {key, ReadNumbers(text)};
        case AIOptionType::Group_KeepPoint_Range:
            return {key, ReadNumbers(text).x};
        case AIOptionType::ChangeTeamFlag:
        case AIOptionType::Group_FormationType:
            return {key, String(text)};
        default:
            // Only these three spellings mean true; other text, such as "TRUE" or "yes", counts as
            // false.
            return {key, text == "true" || text == "True" || text == "1"};
    }
}

void IActor::SetAIOptions(std::span<const AIOption> options) {
    const auto habit = [this](const char* least, const char* most, Vec2 range) {
        // The two bounds go to the mind as separate variables.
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
                // The null pointer is never read; its type alone picks the right table of names.
                // An unknown name leaves the team and the target as they were.
                if (!EnumNames(static_cast<const TeamFlagType*>(nullptr))->Parse(option.As<String>().View(), side)) break;
                TeamFlag = TeamFlagType(side);
                // Follows the change of team, because the old target may now be a friend; the mind
                // then starts over with the new side.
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
