#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// Uses tickets that bring pieces, or cards for them. Where the player chooses, the next ticket asks at once, until he has none.
class UseChessActorRewardTicketSequence : public RequestSequence {
public:
    static void Run(int32_t itemType, int32_t count, ResultCallback callback);
    /// The ticket comes with another request. Only what the player chooses is settled now.
    static void RunDeffered(int32_t itemType, int32_t count, DefferedExecutionResultCallback callback);
    UseChessActorRewardTicketSequence(int32_t itemType, int32_t count) : _itemType(itemType), _count(count) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _itemType, _count, _idx = -1;
};

/// A piece of the company rises by so many levels.
class LevelUpChessActorSequence : public RequestSequence {
public:
    static void Run(int32_t race, int32_t incLevel, ResultCallback callback);
    LevelUpChessActorSequence(int32_t race, int32_t incLevel) : _race(race), _incLevel(incLevel) {}

protected:
    void Execute(ResultCallback report) override;

private:
    int32_t _race, _incLevel;
};

/// Slate for Amber, for a draw that the player wants.
class ChargeChessPaidCoinSequence : public RequestSequence {
public:
    static void Run(int32_t id, int32_t amount, ResultCallback callback);
    ChargeChessPaidCoinSequence(int32_t id, int32_t amount) : _id(id), _amount(amount) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _id, _amount;
};

}  // namespace game
