#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// Has a pack's quests and rewards drawn for the period that began at `clientPickTime`. Reports false also when they are drawn already.
class PickQuestsInSpecialQuestPackSequence : public RequestSequence {
public:
    static void Run(int32_t questPackType, int64_t clientPickTime, ResultCallback callback);
    PickQuestsInSpecialQuestPackSequence(int32_t type, int64_t time) : questPackType(type), clientPickTime(time) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t questPackType;
    int64_t clientPickTime;
};

}  // namespace game
