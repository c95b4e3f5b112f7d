#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

// Taking on the inn's quests, giving them up, and handing them in. Whoever starts these tells SpecialQuestManager what came of it. Drawing
// them is PickQuestsInSpecialQuestPackSequence.

/// `done` hears whether it was taken on; `dateChanged`: a new day has begun since the quests were shown, and nothing has happened.
struct AcceptSpecialQuestPackSequence {
    using Callback = OwnedCallback<bool, bool>;  // done, dateChanged
    static void Run(int32_t questPackType, int64_t clientPickTime, Callback callback);
    /// Why the player can't take it on now. "": he can.
    static String GetAcceptErrorMessage(int32_t questPackType);
};
struct CancelSpecialQuestPackSequence {
    static void Run(int32_t questPackType, bool dontAsk, RequestSequence::ResultCallback callback);
};
/// Reports at once; the player goes on looking at what came.
struct CompleteSpecialQuestPackSequence {
    static void Run(int32_t questPackType, RequestSequence::ResultCallback callback);
};

}  // namespace game
