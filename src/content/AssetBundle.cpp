/*
 * Writes bundles and reads them back through a memory map. The constructor checks the frame and
 * the header, then fills parallel lists of names, contents and sums, and an index from lower-case
 * keys to positions in them. Find looks a key up there, and Read copies the bytes out after
 * testing their sum. The contents are views into the mapping, so they hold only as long as the
 * bundle lives.
 */
#include "content/AssetBundle.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <cstring>
#include <stdexcept>

#include "engine/base/LetterCase.h"
#include "engine/json/Json.h"

namespace game {
namespace {

constexpr std::string_view Magic = "LRBUNDL1";
// Eight bytes of Magic and four of length.
constexpr size_t HeaderStart = 12;

int64_t SumOf(const void* bytes, size_t size) { return int64_t(crc32_z(0, static_cast<const Bytef*>(bytes), size)); }

}  // namespace

Bytes AssetBundle::Write(const String& name, std::span<const Source> assets) {
    JsonWriter header;
    header.BeginObject().Name("name").Text(name).Name("assets").BeginList();
    size_t offset = 0;
    for (const Source& asset : assets) {
        // Offsets count from the end of the header, so they don't depend on how long it becomes.
        header.BeginObject()
            .Name("path")
            .Text(asset.path)
            .Name("offset")
            .Int(int64_t(offset))
            .Name("length")
            .Int(int64_t(asset.bytes.size()))
            .Name("sum")
            .Int(SumOf(asset.bytes.data(), asset.bytes.size()));
        header.EndObject();
        offset += asset.bytes.size();
    }
    header.EndList().EndObject();
    Bytes out;
    const auto add = [&out](std::string_view text) { out.insert(out.end(), text.begin(), text.end()); };
    add(Magic);
    // Lowest byte first: a header of 812 bytes is written as 2C 03 00 00. The constructor reads
    // them back from the last to the first.
    for (int i = 0; i < 4; ++i) out.push_back(uint8_t(header.Result().size() >> 8 * i));
    add(header.Result());
    for (const Source& asset : assets) add(asset.bytes);
    return out;
}

AssetBundle::AssetBundle(const String& path) {
    const auto refuse = [&](const char* why) { throw std::runtime_error("bundle " + path + ": " + why); };
    const int handle = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) refuse("can't be opened");
    struct stat facts{};
    ::fstat(handle, &facts);
    const size_t size = size_t(facts.st_size);
    // The size is tested first because the length bytes are read before anything else is checked.
    // The mapping stays valid after the handle is closed.
    void* mapped = size > HeaderStart ? ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, handle, 0) : MAP_FAILED;
    ::close(handle);
    if (mapped == MAP_FAILED) refuse("is too short or can't be read");
    file = {static_cast<const uint8_t*>(mapped), size};
    // A constructor that throws gets no destructor call, so the mapping has to be undone here.
    try {
        size_t headerSize = 0;
        for (int i = 4; i-- > 0;) headerSize = headerSize << 8 | file[Magic.size() + size_t(i)];
        if (std::memcmp(file.data(), Magic.data(), Magic.size()) != 0 || headerSize > size - HeaderStart) refuse("is no bundle");
        const Ptr<const Json> header = Json::Parse({reinterpret_cast<const char*>(file.data()) + HeaderStart, headerSize});
        if (!header || !(*header)["assets"].IsList()) refuse("has a damaged header");
        const ByteView data = file.subspan(HeaderStart + headerSize);
        for (const Json& asset : (*header)["assets"]) {
            const uint64_t offset = uint64_t(asset["offset"].Int64(-1)), length = uint64_t(asset["length"].Int64(-1));
            // A missing number arrives as -1 and turns into a huge unsigned one, which fails here.
            // Subtracting instead of adding keeps offset plus length from wrapping around.
            if (offset > data.size() || length > data.size() - offset) refuse("is cut off");
            const uint32_t at = uint32_t(names.size());
            names.push_back(asset["path"].Text());
            contents.push_back(data.subspan(offset, length));
            sums.push_back(asset["sum"].Int64(-1));

            const std::string full = Lower(names.back());
            const size_t slash = full.rfind('/'), start = slash == full.npos ? 0 : slash + 1;
            const size_t dot = full.rfind('.');
            // "ui/CampView.json" gets the keys "ui/campview.json", "campview.json", "ui/campview"
            // and "campview". emplace leaves an existing key alone, so the first asset in the
            // header keeps it.
            index.emplace(full, at);
            index.emplace(full.substr(start), at);
            if (dot == full.npos) continue;
            index.emplace(full.substr(0, dot), at);
            if (dot > start) index.emplace(full.substr(start, dot - start), at);
        }
    } catch (...) {
        ::munmap(mapped, size);
        throw;
    }
}

AssetBundle::~AssetBundle() { ::munmap(const_cast<uint8_t*>(file.data()), file.size()); }

const uint32_t* AssetBundle::Find(std::string_view asset) const {
    const auto found = index.find(Lower(asset));
    return found == index.end() ? nullptr : &found->second;
}

std::optional<std::string> AssetBundle::Read(std::string_view asset) const {
    const uint32_t* found = Find(asset);
    if (!found) return std::nullopt;
    const ByteView bytes = contents[*found];
    // A negative sum means that there is none to compare: a CRC-32 widened to 64 bits is at least
    // 0.
    if (sums[*found] >= 0 && SumOf(bytes.data(), bytes.size()) != sums[*found])
        throw std::runtime_error("bundle asset " + names[*found] + " is damaged");
    return std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size());
}

}  // namespace game
