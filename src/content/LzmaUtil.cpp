/*
 * Packs and unpacks blocks of bytes with liblzma and LZ4. LzmaReader takes its input from memory
 * or a file through More, learns the plain length in Begin and hands out up to 262,144 bytes a
 * call from Next, so a large file needn't be in memory whole. LzmaUtil::Decode gathers these
 * pieces, and Encode writes the same header by hand before the raw stream. The LZMA side throws on
 * damaged data, whereas LZ4Util::Decode logs and returns nothing.
 */
#include "content/LzmaUtil.h"

#include <fcntl.h>
#include <lz4.h>
#include <lzma.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <system_error>
#include <utility>

#include "engine/base/Log.h"

namespace game {
namespace {

constexpr size_t PropertiesSize = 5, HeaderSize = 13;
constexpr uint64_t MostMemory = (64 << 20) + (1 << 20);  // the largest dictionary, and what the decoder needs beside it

uint64_t ReadNumber(const uint8_t* bytes, int count) {
    uint64_t value = 0;
    // The lowest byte comes first, so the loop starts at the last: the bytes 10 01 in hexadecimal
    // give 1, then 1 * 256 + 16 = 272.
    for (int i = count; i-- > 0;) value = value << 8 | bytes[i];
    return value;
}
void WriteNumber(uint64_t value, uint8_t* bytes, int count) {
    for (int i = 0; i < count; ++i) bytes[i] = uint8_t(value >> 8 * i);
}

}  // namespace

struct LzmaReader::Impl {
    ByteView memory;
    int file = -1;
    int64_t length = 0, given = 0;
    lzma_stream stream = LZMA_STREAM_INIT;
    bool ended = false;
    std::array<uint8_t, 65536> in;
    std::array<uint8_t, 262144> out;

    ~Impl() {
        // Also right when Begin failed before setting up the decoder, since LZMA_STREAM_INIT
        // leaves lzma_end nothing to free.
        lzma_end(&stream);
        if (file >= 0) ::close(file);
    }

    ByteView More() {
        // Memory is given whole once and then as an empty view, which means the end just as a read
        // of 0 bytes does.
        if (file < 0) return std::exchange(memory, {});
        ssize_t got;
        do got = ::read(file, in.data(), in.size());
        while (got < 0 && errno == EINTR);
        if (got < 0) throw std::system_error(errno, std::generic_category(), "can't read packed data");
        return {in.data(), size_t(got)};
    }

    void Begin() {
        const ByteView first = More();
        if (first.size() < PropertiesSize) throw LzmaDataException("input .lzma is too short");
        if (first.size() < HeaderSize) throw LzmaDataException("Can't Read 1");
        length = int64_t(ReadNumber(first.data() + PropertiesSize, 8));
        // Eight bytes of FF, the format's sign for an unknown length, become -1 and are refused
        // here.
        if (length < 0) throw LzmaDataException("the packed data don't say how long they are");
        if (lzma_alone_decoder(&stream, MostMemory) != LZMA_OK) throw std::bad_alloc();
        // The header is handed over too, because lzma_alone_decoder reads it for itself.
        stream.next_in = first.data();
        stream.avail_in = first.size();
    }

    ByteView Next() {
        stream.next_out = out.data();
        stream.avail_out = out.size();
        while (!ended && stream.avail_out > 0) {
            bool last = false;
            if (stream.avail_in == 0) {
                const ByteView more = More();
                stream.next_in = more.data();
                stream.avail_in = more.size();
                last = more.empty();
            }
            // With no more input lzma_code gets LZMA_FINISH; if it then neither ends the stream
            // nor fills out, the data were cut short.
            const lzma_ret result = lzma_code(&stream, last ? LZMA_FINISH : LZMA_RUN);
            if (result == LZMA_STREAM_END) ended = true;
            else if (result == LZMA_MEMLIMIT_ERROR) throw LzmaDataException("the packed data want too much memory");
            else if (result != LZMA_OK || (last && stream.avail_out > 0)) throw LzmaDataException("the packed data are damaged");
        }
        const size_t count = out.size() - stream.avail_out;
        given += int64_t(count);
        // The pieces add up to exactly length or this throws. For 300,000 bytes they are 262,144
        // and 37,856, then an empty one, which can only come once the stream has ended.
        if (given > length || (ended && given < length)) throw LzmaDataException("the packed data are damaged");
        return {out.data(), count};
    }
};

LzmaReader::LzmaReader(ByteView packed) : impl(std::make_unique<Impl>()) {
    impl->memory = packed;
    impl->Begin();
}
LzmaReader::LzmaReader(const String& path) : impl(std::make_unique<Impl>()) {
    // Kept in impl before Begin, so that ~Impl closes it if Begin throws.
    impl->file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (impl->file < 0) throw std::system_error(errno, std::generic_category(), "can't open " + path);
    impl->Begin();
}
LzmaReader::~LzmaReader() = default;
int64_t LzmaReader::Length() const { return impl->length; }
ByteView LzmaReader::Next() { return impl->Next(); }

Bytes LzmaUtil::Decode(ByteView packed, int64_t mostBytes) {
    LzmaReader reader(packed);
    // The header's length is enough to refuse before any unpacking, as Next never gives more.
    if (reader.Length() > mostBytes) throw LzmaDataException("the packed data are longer than allowed");
    Bytes plain;
    for (ByteView part; !(part = reader.Next()).empty();) plain.insert(plain.end(), part.begin(), part.end());
    return plain;
}

Bytes LzmaUtil::Encode(ByteView plain, int dictionarySizeBits) {
    lzma_options_lzma options{};
    lzma_lzma_preset(&options, 9);
    // The remainder keeps the shift below 32. 16 gives 65,536 bytes; 27 gives 134,217,728, which
    // is above MostMemory, so LzmaReader can't read the result back.
    options.dict_size = dictionarySizeBits >= 1 ? uint32_t(1) << (dictionarySizeBits % 32) : uint32_t(1) << 23;
    options.lc = 3;
    options.lp = 0;
    options.pb = 2;
    options.nice_len = 128;
    options.mf = LZMA_MF_BT4;
    options.ext_flags = 0;  // no mark at the end: readers stop at the length
    const lzma_filter filters[] = {{LZMA_FILTER_LZMA1EXT, &options}, {LZMA_VLI_UNKNOWN, nullptr}};

    // For 1,000 plain bytes this is 13 + 1,000 + 333 + 128 = 1,474.
    Bytes packed(HeaderSize + plain.size() + plain.size() / 3 + 128);  // what is packed already grows
    // One byte holds all three settings: 3 + 9 * 0 + 45 * 2 = 93.
    packed[0] = uint8_t(options.lc + 9 * options.lp + 45 * options.pb);
    WriteNumber(options.dict_size, &packed[1], 4);
    WriteNumber(plain.size(), &packed[PropertiesSize], 8);
    // The encoder writes from here on and moves end behind its last byte.
    size_t end = HeaderSize;
    if (lzma_raw_buffer_encode(filters, nullptr, plain.data(), plain.size(), packed.data(), &end, packed.size()) != LZMA_OK)
        throw std::bad_alloc();
    packed.resize(end);
    return packed;
}

Bytes LZ4Util::Encode(ByteView plain) {
    if (plain.empty() || plain.size() > LZ4_MAX_INPUT_SIZE) return {};
    // LZ4_compressBound is the worst case, so the block fits even when packing makes it longer.
    Bytes packed(4 + size_t(LZ4_compressBound(int(plain.size()))));
    WriteNumber(plain.size(), packed.data(), 4);
    const int size = LZ4_compress_default(reinterpret_cast<const char*>(plain.data()), reinterpret_cast<char*>(&packed[4]),
                                          int(plain.size()), int(packed.size() - 4));
    packed.resize(4 + size_t(size));
    return packed;
}

Bytes LZ4Util::Decode(ByteView packed) {
    if (packed.empty()) return {};
    // No block unpacks to more than 255 times its length: whatever promises more is damaged.
    const uint64_t length = packed.size() > 4 ? ReadNumber(packed.data(), 4) : 0;
    // Tested before the memory is taken: 10 packed bytes may promise 2,550 at most.
    if (length > 0 && length <= packed.size() * 255) {
        Bytes plain(length);
        const int got = LZ4_decompress_safe(reinterpret_cast<const char*>(&packed[4]), reinterpret_cast<char*>(plain.data()),
                                            int(packed.size() - 4), int(length));
        // A negative result means damage, a smaller one a block shorter than promised.
        if (got == int(length)) return plain;
    }
    LogError("a packed block is damaged");
    return {};
}

}  // namespace game
