/*
 * Reads and writes ZIP archives held wholly in memory. ReadZip finds the end record, walks the
 * central directory from there, and follows each entry to its local header and data; every read
 * goes through Reader, which throws when it would pass the end. WriteZip builds the entries and
 * the directory side by side and joins them at the end. Both sides must agree on the field
 * offsets, which are counted in bytes from each record's mark.
 */
#include "engine/base/Zip.h"

#include <cstring>

#include <zlib.h>

namespace engine {
namespace {

constexpr uint32_t LocalMark = 0x04034B50, CentralMark = 0x02014B50, EndMark = 0x06054B50;

class Reader {
public:
    explicit Reader(std::span<const uint8_t> b) : bytes(b) {}
    // Low byte first, at most four bytes: 50 4B 01 02 grows from 02 through 0201 and 02014B to
    // 02014B50, which is CentralMark.
    uint32_t Number(size_t at, size_t size) const {
        const uint8_t* from = Part(at, size);
        uint32_t value = 0;
        for (size_t i = size; i-- > 0;) value = value << 8 | from[i];
        return value;
    }
    const uint8_t* Part(size_t at, size_t size) const {
        // Written as a subtraction because `at + size` could wrap round. With 100 bytes, 4 at 98
        // fail as 4 > 2; the first test keeps the subtraction from going below zero.
        if (at > bytes.size() || size > bytes.size() - at) throw std::runtime_error("the archive is cut off");
        return bytes.data() + at;
    }
    size_t Size() const { return bytes.size(); }

private:
    std::span<const uint8_t> bytes;
};

std::vector<uint8_t> Inflate(const uint8_t* from, size_t packed, size_t size) {
    std::vector<uint8_t> out(size);
    z_stream stream{};
    // Negative window bits mean raw deflate data without a zlib header, as ZIP stores it.
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw std::runtime_error("no memory to unpack an archive");
    uint8_t none;
    stream.next_in = const_cast<uint8_t*>(from);
    stream.avail_in = uInt(packed);
    // zlib refuses a null output pointer, which an empty vector may give. Nothing is written to
    // `none`, as avail_out is 0.
    stream.next_out = out.empty() ? &none : out.data();
    stream.avail_out = uInt(size);
    const int end = inflate(&stream, Z_FINISH);
    // Both tests are needed: a stream may end properly and yet give fewer bytes than the directory
    // promised.
    const bool whole = end == Z_STREAM_END && stream.total_out == size;
    inflateEnd(&stream);
    if (!whole) throw std::runtime_error("an entry of the archive is damaged");
    return out;
}

void Append(std::vector<uint8_t>& out, uint32_t value, int size) {
    for (int i = 0; i < size; ++i) out.push_back(uint8_t(value >> (8 * i)));
}

}  // namespace

bool IsSafeRelativePath(std::string_view path) {
    // The length 3 is given because the set contains a zero byte, at which a plain C string would
    // end.
    if (path.empty() || path[0] == '/' || path.find_first_of(std::string_view("\\:\0", 3)) != std::string_view::npos) return false;
    // Compares whole parts between slashes: "a/../b" fails at its second part, while "a..b"
    // passes.
    for (size_t at = 0; at <= path.size();) {
        const size_t end = std::min(path.find('/', at), path.size());
        const std::string_view part = path.substr(at, end - at);
        if (part == ".." || part == ".") return false;
        at = end + 1;
    }
    return true;
}

std::vector<ZipEntry> ReadZip(std::span<const uint8_t> archive, size_t mostBytes, size_t mostEntries) {
    const Reader in(archive);
    // The directory stands at the end, behind which a comment may follow.
    size_t end = archive.size() < 22 ? std::string::npos : archive.size() - 22;
    // Steps back from the last place where the 22-byte end record fits. A comment has at most
    // 65535 bytes, so the search gives up beyond 22 + 65535 = 65557 from the end.
    while (end != std::string::npos && in.Number(end, 4) != EndMark)
        end = end == 0 || archive.size() - end > 65557 ? std::string::npos : end - 1;
    if (end == std::string::npos) throw std::runtime_error("this is no archive");
    const size_t count = in.Number(end + 10, 2);
    if (count > mostEntries) throw std::runtime_error("the archive has too many entries");
    std::vector<ZipEntry> entries;
    size_t at = in.Number(end + 16, 4), total = 0;
    for (size_t i = 0; i < count; ++i) {
        if (in.Number(at, 4) != CentralMark) throw std::runtime_error("the archive's directory is damaged");
        const uint32_t method = in.Number(at + 10, 2), sum = in.Number(at + 16, 4), packed = in.Number(at + 20, 4),
                       size = in.Number(at + 24, 4);
        const uint32_t nameSize = in.Number(at + 28, 2), skip = in.Number(at + 30, 2) + in.Number(at + 32, 2),
                       local = in.Number(at + 42, 4);
        const std::string name(reinterpret_cast<const char*>(in.Part(at + 46, nameSize)), nameSize);
        // Moved on before folders are skipped below, or the next round would read the same record
        // again.
        at += 46 + nameSize + skip;
        if (name.empty() || name.back() == '/') continue;
        if (!IsSafeRelativePath(name)) throw std::runtime_error("an entry of the archive leads out of its folder");
        // Tested before unpacking, so the promised sizes limit the memory: with a limit of 100,
        // entries of 60 and 50 stop at 110 before the second is inflated.
        if ((total += size) > mostBytes) throw std::runtime_error("the archive is too large when unpacked");
        if (in.Number(local, 4) != LocalMark) throw std::runtime_error("an entry of the archive is damaged");
        // The local header has its own name and extra lengths, and its extra field may differ from
        // the directory's, so they are read again here.
        const size_t data = local + 30 + in.Number(local + 26, 2) + in.Number(local + 28, 2);
        const uint8_t* from = in.Part(data, packed);
        ZipEntry entry{name, {}};
        if (method == 8) entry.bytes = Inflate(from, packed, size);
        else if (method == 0 && packed == size) entry.bytes.assign(from, from + size);
        else throw std::runtime_error("an entry of the archive is packed in an unknown way");
        if (crc32(0, entry.bytes.data(), uInt(entry.bytes.size())) != sum) throw std::runtime_error("an entry of the archive is damaged");
        entries.push_back(std::move(entry));
    }
    return entries;
}

std::vector<uint8_t> WriteZip(std::span<const ZipEntry> entries) {
    std::vector<uint8_t> out, directory;
    for (const ZipEntry& entry : entries) {
        z_stream stream{};
        deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
        // deflateBound gives room for the worst case, so one call with Z_FINISH can complete the
        // stream.
        std::vector<uint8_t> packed(deflateBound(&stream, uLong(entry.bytes.size())));
        stream.next_in = const_cast<uint8_t*>(entry.bytes.data());
        stream.avail_in = uInt(entry.bytes.size());
        stream.next_out = packed.data();
        stream.avail_out = uInt(packed.size());
        deflate(&stream, Z_FINISH);
        packed.resize(stream.total_out);
        deflateEnd(&stream);

        // Where this entry's local header starts; the directory record points back to it.
        const uint32_t local = uint32_t(out.size());
        std::vector<uint8_t> common;  // what both headers share; no date, so that equal content gives equal bytes
        Append(common, 20, 2);
        Append(common, 0x0800, 2);
        Append(common, 8, 2);
        Append(common, 0x00210000, 4);
        Append(common, uint32_t(crc32(0, entry.bytes.data(), uInt(entry.bytes.size()))), 4);
        Append(common, uint32_t(packed.size()), 4);
        Append(common, uint32_t(entry.bytes.size()), 4);
        Append(common, uint32_t(entry.name.size()), 2);
        Append(common, 0, 2);
        Append(out, LocalMark, 4);
        out.insert(out.end(), common.begin(), common.end());
        out.insert(out.end(), entry.name.begin(), entry.name.end());
        out.insert(out.end(), packed.begin(), packed.end());
        Append(directory, CentralMark, 4);
        Append(directory, 20, 2);
        directory.insert(directory.end(), common.begin(), common.end());
        // Ten zero bytes for fields left unused. With the mark (4), the extra version (2) and
        // `common` (26) they make 42, where ReadZip looks for the local offset.
        for (int i = 0; i < 5; ++i) Append(directory, 0, 2);
        Append(directory, local, 4);
        directory.insert(directory.end(), entry.name.begin(), entry.name.end());
    }
    // Taken before the directory is appended, as the end record must tell where it starts.
    const uint32_t start = uint32_t(out.size());
    out.insert(out.end(), directory.begin(), directory.end());
    Append(out, EndMark, 4);
    // These four zero bytes put the second count at offset 10 and `start` at 16, where ReadZip
    // reads them.
    Append(out, 0, 4);
    Append(out, uint32_t(entries.size()), 2);
    Append(out, uint32_t(entries.size()), 2);
    Append(out, uint32_t(directory.size()), 4);
    Append(out, start, 4);
    Append(out, 0, 2);
    return out;
}

}  // namespace engine
