#include <filesystem>
#include <stdexcept>

#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
#include "data/CommonRecords.h"
#include "engine/base/Zip.h"
#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"
#include "tools/content/data/SourceRows.h"
#include "tools/content/data/Story.h"

namespace content {
namespace {

using namespace game;

const Maker data("data", {"data", "look/places.json"}, [](const std::string& source, const std::string& output) {
    std::vector<std::string> faults;
    std::vector<ZipEntry> entries;
    const SourceRows rows(source, faults);
    const auto add = [&](const String& name, const void* record) {
        entries.push_back({name + ".compiled.bytes", BalanceDataSerializer::WriteCompiled(*RecordType::Find(name), record)});
    };
    for (const auto& [name, record] : rows.Containers())
        if (name != BalanceVersion::Type.name) add(name, record.get());
    const Ptr<AdventureCoreData> story = ReadStory(source, faults);
    if (!faults.empty())
        throw std::runtime_error(faults[0] + (faults.size() > 1 ? " and " + std::to_string(faults.size() - 1) + " more faults" : ""));
    entries.push_back({std::string(BalanceDataLoader::AdventureCoreData) + ".bytes", AdventureTool::FileHandler::Save(*story)});
    // Devices keep what they have until the servers' number is another one: it follows from all rows, so nobody forgets to raise it.
    BalanceVersion version = rows.Get<BalanceVersion>();
    uint32_t sum = uint32_t(version.version);
    for (const ZipEntry& entry : entries)
        for (const uint8_t byte : entry.bytes) sum = (sum ^ byte) * 16777619u;
    version.version = int32_t(sum >> 1);
    add(BalanceVersion::Type.name, &version);
    const std::vector<uint8_t> zip = WriteZip(entries);
    WriteFile(output + "/balance.zip", {reinterpret_cast<const char*>(zip.data()), zip.size()});
});

}  // namespace
}  // namespace content
