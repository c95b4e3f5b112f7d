#pragma once

#include <deque>

#include "battle/rules/actor/ActorSystem.h"

namespace game {

/// What a player orders by hand: to walk somewhere, or to wait.
struct UserCommand {
    enum class Kind : int32_t { Move, Wait };
    Kind type = Kind::Move;
    Vec3 pos;
    float waitTime = 0;    // below 0: until it is taken back
    bool deleted = false;  // taken back: whoever carries it out stops
};

/// The orders of one actor, the oldest first. His mind carries them out.
class ControlSystem : public IControlSystem {
public:
    void Init(IActor& actor) override { _body = &actor; }
    void CommandSleep(float duration, bool deletePrevCommand) override;
    bool CommandMoveTo(Vec3 targetPos) override;
    bool CommandAttack(IActor& target) override;
    void DeleteAllCommand() override;
    void DeleteCommand(const UserCommand& command) override;
    bool HasUserCommand() const override { return !_commands.empty(); }
    const UserCommand* GetCommand() const override { return _commands.empty() ? nullptr : _commands.front().get(); }
    bool HasMoveCommand() const override { return HasUserCommand() && _commands.front()->type == UserCommand::Kind::Move; }
    bool IsTryingMoveControl() const override { return HasMoveCommand(); }

private:
    bool CanMove(Vec3 targetPos) const;

    IActor* _body = nullptr;
    std::deque<std::shared_ptr<UserCommand>> _commands;
};

}  // namespace game
