#include <filesystem>
#include <stdexcept>

#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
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
    for (const auto& [name, record] : rows.Containers())
        entries.push_back({name + ".compiled.bytes", BalanceDataSerializer::WriteCompiled(*RecordType::Find(name), record.get())});
    const Ptr<AdventureCoreData> story = ReadStory(source, faults);
    if (!faults.empty())
        throw std::runtime_error(faults[0] + (faults.size() > 1 ? " and " + std::to_string(faults.size() - 1) + " more faults" : ""));
    entries.push_back({std::string(BalanceDataLoader::AdventureCoreData) + ".bytes", AdventureTool::FileHandler::Save(*story)});
    const std::vector<uint8_t> zip = WriteZip(entries);
    WriteFile(output + "/balance.zip", {reinterpret_cast<const char*>(zip.data()), zip.size()});
});

}  // namespace
}  // namespace content
