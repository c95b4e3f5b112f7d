#pragma once

#include <memory>
#include <stdexcept>

#include "core/crypto/Bytes.h"

namespace game {

/// Packed data that are damaged, or want more than this device should give.
class LzmaDataException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Unpacks piece by piece what the content network sends: a header of 5 bytes of settings and 8 of the plain length, then one LZMA
/// stream. The common tools call it ".lzma". Throws LzmaDataException; a dictionary above 64 MB is refused.
class LzmaReader {
public:
    explicit LzmaReader(ByteView packed);  // which must outlive the reader
    explicit LzmaReader(const String& path);
    ~LzmaReader();

    /// Of the plain data, as the header promises.
    int64_t Length() const;
    /// The next piece, valid until the next call; empty at the end. Never gives more than Length().
    ByteView Next();

private:
    struct Impl;
    std::unique_ptr<Impl> impl;
};

struct LzmaUtil {
    /// `dictionarySizeBits` 0: the usual 8 MB.
    static Bytes Encode(ByteView plain, int dictionarySizeBits = 0);
    static Bytes Decode(ByteView packed, int64_t mostBytes);
};

/// A small container for one block: 4 bytes of plain length, then the block. Nothing in gives nothing out; so does, with a line in
/// the log, a damaged one.
struct LZ4Util {
    static Bytes Encode(ByteView plain);
    static Bytes Decode(ByteView packed);
};

}  // namespace game
