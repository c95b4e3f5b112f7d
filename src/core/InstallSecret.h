#pragma once

#include "core/crypto/Cipher.h"

namespace game {

/// Random bytes that this installation made for itself, in a file that only the player can read.
class InstallSecret {
public:
    /// For what must stay secret: see Seal. A new one is kept at once, if the device takes it: see Save.
    static ByteView Key();
    /// Throws std::system_error while the key isn't on the device: what is hidden under it would be lost when the program ends.
    static void Save();
    /// The key of earlier runs was damaged in both copies: what was hidden under it is gone.
    static bool IsLost();
    /// What settings are hidden under: the one that the program was built with, else this installation's own.
    static String StoreSecret();
};

}  // namespace game
