/*
 * Turns a command's order number into a fresh command of the matching class, taken from that
 * class's pool. MakerOf holds the list of classes, Find picks the one whose Order matches, and
 * CmdKinds::Pop keeps the answers in a table indexed by the order.
 */
#include "battle/rules/skill/CmdKinds.h"

#include "battle/rules/actor/RecoveryCmd.h"
#include "battle/rules/actor/StackCmds.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/skill/ShotCmds.h"
#include "battle/rules/skill/SummonCmd.h"

namespace game {
namespace {

using Make = ActorCmd* (*)(IActor* actor);

template <class... Commands>
Make Find(CmdArgType order) {
    // Makes one object of each class just to ask its order. All are tried, so if two shared an
    // order the later one in the list would win.
    Make found = nullptr;
    const auto test = [&]<class T>() {
        if (T().Order() == order) found = [](IActor* actor) -> ActorCmd* { return &T::Pop(actor); };
    };
    (test.template operator()<Commands>(), ...);
    return found;
}

/// All of them.
Make MakerOf(CmdArgType order) {
    // A new command class has to be entered here, or Pop returns null for its order.
    return Find<MoveCmd, AddBuffCmd, AddConditionCmd, AddStackCmd, DamageCmd, BleedingCmd, PoisoningCmd, ReflectDmgCmd, DrainCmd, HealCmd,
                NullMoveCmd, RecoveryHpCmd, RecoveryMpCmd, ReduceCooldownCmd, RemoveBuffCmd, RemoveConditionCmd, RemoveStackCmd, StopCmd,
                UsePotionCmd, SummonCmd, UnsummonCmd, ExecuteActionCmd, CancelActionCmd, FlashFragCmd, SelfDestructCmd, IgnoreConditionCmd,
                BurningCmd, AddGlobalBuffCmd, CreateAoeCmd, AttachAoeCmd, DestroyAoeCmd, FireProjectileCmd, ReturnProjectileCmd,
                ShowWarningMarkCmd, ShowEffectCmd>(order);
}

}  // namespace

ActorCmd* CmdKinds::Pop(CmdArgType order, IActor* actor) {
    // Built once, at the first call. It ends at AddGlobalBuff, so an order beyond that needs a
    // higher bound here.
    static const std::vector<Make> makers = [] {
        std::vector<Make> all;
        for (int32_t i = 0; i <= int32_t(CmdArgType::AddGlobalBuff); ++i) all.push_back(MakerOf(CmdArgType(i)));
        return all;
    }();
    // A negative order turns into a huge size_t and fails this check as well, so it gives null
    // like one that is too large.
    const Make make = size_t(order) < makers.size() ? makers[size_t(order)] : nullptr;
    return make ? make(actor) : nullptr;
}

}  // namespace game
