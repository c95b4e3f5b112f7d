#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
#include "data/BalanceManager.h"
#include "engine/base/Zip.h"
#include "engine/record/RecordJson.h"
#include "tools/content/Command.h"
#include "tools/content/data/Story.h"

namespace content {
namespace {

using namespace game;

/// One container from its rows, with every problem named.
Ptr<void> ReadRows(const std::string& source, const String& name, std::vector<std::string>& faults) {
    const RecordType& type = *RecordType::Find(name);
    String error;
    const Ptr<const Json> json = Json::Load(source + "/data/" + name + ".json", &error);
    if (!json) {
        faults.push_back(error);
        return nullptr;
    }
    const Ptr<void> record = type.create();
    std::vector<JsonProblem> problems;
    ReadJson(*json, type, record.get(), &problems);
    for (const JsonProblem& problem : problems) faults.push_back("data/" + name + ".json: " + problem.where + ": " + problem.what);
    return record;
}

const Maker data("data", {"data"}, 2, [](const std::string& source, const std::string& output) {
    std::vector<std::string> faults;
    std::vector<ZipEntry> entries;
    for (const String& name : BalanceManager::GetFileNames())
        if (const Ptr<void> record = ReadRows(source, name, faults))
            entries.push_back({name + ".compiled.bytes", BalanceDataSerializer::WriteCompiled(*RecordType::Find(name), record.get())});
    const Ptr<AdventureCoreData> story = ReadStory(source, faults);
    if (!faults.empty())
        throw std::runtime_error(faults[0] + (faults.size() > 1 ? " and " + std::to_string(faults.size() - 1) + " more faults" : ""));
    entries.push_back({std::string(BalanceDataLoader::AdventureCoreData) + ".bytes", AdventureTool::FileHandler::Save(*story)});
    const std::vector<uint8_t> zip = WriteZip(entries);
    std::ofstream(output + "/balance.zip", std::ios::binary).write(reinterpret_cast<const char*>(zip.data()), std::streamsize(zip.size()));
});

const Checker rows("rows", [](const std::string& source) {
    std::vector<std::string> faults;
    for (const String& name : BalanceManager::GetFileNames()) ReadRows(source, name, faults);
    return faults;
});

}  // namespace
}  // namespace content
