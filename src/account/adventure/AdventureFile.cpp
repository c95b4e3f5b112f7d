/*
 * Holds the parts of the story's file that aren't plain 4-byte values: markers, yes or no, and
 * texts. Each function runs for both directions and asks isReading where they differ; Bytes then
 * moves the data and checks the bounds when reading.
 */
#include "account/adventure/AdventureFile.h"

namespace game {

void AdventureFile::Unknown(const char* record, int32_t type) {
    throw Error(std::string("there is no ") + record + " of type " + std::to_string(type));
}

void AdventureFile::Marker(std::span<const uint8_t> marker) {
    // Room for the longest marker, 4 bytes. When writing, it is filled first, so the comparison
    // below holds by itself.
    uint8_t found[4] = {};
    if (!isReading) std::copy(marker.begin(), marker.end(), found);
    Bytes(found, marker.size());
    if (!std::equal(marker.begin(), marker.end(), found)) throw Error("Invalid data marker!");
}

void AdventureFile::Value(bool& value) {
    uint8_t byte = value;
    Bytes(&byte, 1);
    if (isReading) value = byte != 0;
}

void AdventureFile::Flag(int32_t& value) {
    // Any number but 0 is stored as 1, so a 7 comes back as 1.
    bool flag = value != 0;
    Value(flag);
    if (isReading) value = flag;
}

void AdventureFile::Value(String& value) {
    Marker(StringMarker);
    // A null text and an empty one stay different: null ends after this byte, an empty one goes on
    // with length 0.
    bool isPresent = !value.IsNull();
    Value(isPresent);
    if (!isPresent) {
        if (isReading) value = nullptr;
        return;
    }
    // The length has 7 bits a byte, the lowest first; the high bit says that more follow.
    uint32_t length = isReading ? 0 : uint32_t(value.size());
    if (!isReading) {
        // 300 is written as 172 (its low 7 bits, 44, plus 128) and then 2.
        for (uint32_t rest = length;; rest >>= 7) {
            uint8_t byte = uint8_t(rest < 128 ? rest : (rest & 127) | 128);
            Bytes(&byte, 1);
            if (rest < 128) break;
        }
        Bytes(value.data(), length);
        return;
    }
    for (int shift = 0;; shift += 7) {
        uint8_t byte = 0;
        Bytes(&byte, 1);
        // The fifth byte holds bits 28 to 30, so the length stays below 2^31. A byte up to 7 has
        // no high bit, so the loop ends here at the latest.
        if (shift == 28 && byte > 7) throw Error("a text has no valid length");
        length |= uint32_t(byte & 127) << shift;
        if (byte < 128) break;
    }
    if (length > size_t(end - at)) throw Error("a text is longer than its file");
    value = std::string_view(reinterpret_cast<const char*>(at), length);
    at += length;
}

}  // namespace game
