/*
 * Wraps and unwraps balance files: a coding header, then for compiled files the container's type
 * name and its record. Read takes off the header and passes only the Compiled coding on to
 * ReadCompiled, which creates the record that the name calls for. WriteCompiled makes the body,
 * and AddCodingHeaderToBytes puts the header in front.
 */
#include "data/BalanceDataSerializer.h"

#include <stdexcept>

#include "data/BalanceManager.h"
#include "engine/base/Log.h"
#include "engine/record/Compiled.h"

namespace game {
namespace {

constexpr std::string_view Prefix = "***Lib:";
constexpr size_t LongestName = 128;
// Indexed by the value of Lib, so the order must follow that enum.
constexpr const char* LibNames[] = {"Binary", "Compiled"};

}  // namespace

bool BalanceDataSerializer::IsStartingWithCodingHeader(std::span<const uint8_t> bytes) {
    return bytes.size() >= Prefix.size() && std::equal(Prefix.begin(), Prefix.end(), bytes.begin());
}

// For the second coding the front reads "***Lib:Compiled*".
List<uint8_t> BalanceDataSerializer::AddCodingHeaderToBytes(std::span<const uint8_t> bytes, Lib lib) {
    const std::string front = std::string(Prefix) + LibNames[int(lib)] + "*";
    List<uint8_t> out(front.begin(), front.end());
    out.insert(out.end(), bytes.begin(), bytes.end());
    return out;
}

// Moves `bytes` on to the body. After the prefix comes either one digit, with the body right
// behind it, or a name closed by '*' whose outer spaces are ignored. Without a header `bytes`
// stays whole and counts as Binary.
BalanceDataSerializer::Lib BalanceDataSerializer::GetCodingAndSkipHeader(std::span<const uint8_t>& bytes) {
    // At least one byte must follow the prefix, since rest[0] is read next.
    if (bytes.size() <= Prefix.size() || !IsStartingWithCodingHeader(bytes)) return Lib::Binary;
    std::span<const uint8_t> rest = bytes.subspan(Prefix.size());
    if (rest[0] >= '0' && rest[0] <= '9') {
        bytes = rest.subspan(1);
        return Lib(rest[0] - '0');
    }
    std::string name;
    size_t at = 0;
    for (; at < rest.size() && rest[at] != '*'; ++at) {
        if (name.size() == LongestName) throw std::runtime_error("the coding's name is too long");
        name += char(rest[at]);
    }
    if (at == rest.size()) throw std::runtime_error("the coding's name has no end");
    bytes = rest.subspan(at + 1);
    while (!name.empty() && name.back() == ' ') name.pop_back();
    name.erase(0, name.find_first_not_of(' ') == std::string::npos ? name.size() : name.find_first_not_of(' '));
    for (int lib = 0; lib < 2; ++lib)
        if (name == LibNames[lib]) return Lib(lib);
    throw std::runtime_error("there is no coding \"" + name + "\"");
}

// Limits what a file may name to the known containers and WorldData, so other record types can't
// be created as a root.
const RecordType* BalanceDataSerializer::FindRootType(std::string_view name) {
    return name == "WorldData" || BalanceManager::GetFileNames().Contains(name) ? RecordType::Find(name) : nullptr;
}

Ptr<void> BalanceDataSerializer::ReadCompiled(std::span<const uint8_t> body, const RecordType** type) {
    try {
        CompiledReader reader(body);
        const std::string name = reader.ReadPlainText();
        const RecordType* found = FindRootType(name);
        if (!found) throw CompiledError("\"" + name.substr(0, 64) + "\" is no container");
        const Ptr<void> record = found->create();
        // On every failure the result is null and `type` is left unset.
        if (!reader.ReadRecord(*found, record.get())) return nullptr;
        if (type) *type = found;
        return record;
    } catch (const std::exception& error) {
        LogError(std::string("a data file can't be read: ") + error.what());
        return nullptr;
    }
}

// A malformed header throws out of here, since it is parsed outside ReadCompiled's try;
// BalanceDataLoader::Load catches it.
Ptr<void> BalanceDataSerializer::Read(std::span<const uint8_t> file, const RecordType** type) {
    std::span<const uint8_t> body = file;
    return GetCodingAndSkipHeader(body) == Lib::Compiled ? ReadCompiled(body, type) : nullptr;
}

// The name must come first, as ReadCompiled needs it to choose the type. The coding header is not
// included.
List<uint8_t> BalanceDataSerializer::WriteCompiled(const RecordType& type, const void* record) {
    CompiledWriter writer;
    writer.WritePlainText(type.name);
    writer.WriteRecord(type, record);
    return writer.Take();
}

}  // namespace game
