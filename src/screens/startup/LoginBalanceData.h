#pragma once

#include "content/Exception.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/Routine.h"

namespace engine {
class Component;
}

namespace game {

/// What came of loading the game's data.
struct LoadServerBalanceDataResult {
    bool success = false;
    String errorMsg = Empty;      // the file that is missing or damaged, or "UpdateError"
    Ptr<void> adventureCoreData;  // see LoginContext
    Exception failure;            // why nothing could be written
};

/// Makes the game's data current: loads what the device has, lets the game server say whether there is something newer, installs that
/// and loads again. Reading and decoding happen beside the main thread; the work ends with its owner.
class LoginBalanceData {
public:
    using Callback = Func<void(LoadServerBalanceDataResult)>;
    /// No answer when the server refuses: the player has then been told, and the connection ends.
    static void RequestGetBalanceData(Component& owner, Callback callback);

    /// What the device has.
    static Routine LoadServerBalanceData(Callback callback);
    /// Puts an archive's files in the place of what it has.
    static Routine UpdateBalanceData(List<uint8_t> archive, Callback callback);

private:
    static Routine GetBalanceData(Callback callback);
};

}  // namespace game
