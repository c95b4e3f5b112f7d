#pragma once

#include "core/crypto/Bytes.h"

namespace game {

/// AES in the form of the content network's encrypted files: keys are hexadecimal text, and the cipher text brings its own
/// random vector along, as its last 16 bytes and one that counts them.
///
/// The format notices no tampering: new secrets use Seal (Cipher.h). Whatever doesn't decipher throws CryptoError.
class BasicCrypto {
public:
    /// A trailing odd digit is ignored.
    static Bytes HexStringToBytes(std::string_view hex);
    static String BytesToHexString(ByteView bytes);

    /// Made of the device's own id, so that what is stored under it opens on this device only.
    static String GetDefaultKey();

    static Bytes EncryptEx(std::string_view key, ByteView srcBytes);
    static Bytes DecryptEx(std::string_view key, ByteView encBytes);
    /// Text, and Base64 of the above.
    static String Encrypt(std::string_view key, std::string_view src);
    static String Decrypt(std::string_view key, std::string_view enc);
};

}  // namespace game
