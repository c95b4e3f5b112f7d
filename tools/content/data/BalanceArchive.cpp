/*
 * Packs the game's tables and its story into balance.zip. Each container of rows becomes a
 * compiled entry, then comes the story, and the version record goes in last, because its number is
 * computed from the entries before it. Faults in rows and story are gathered in one list, and a
 * single one stops the work before anything is written.
 */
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

/// Whoever has other rows fetches these: their number follows from all that they say.
int32_t NumberOf(const std::vector<ZipEntry>& entries) {
    uint32_t number = 2166136261;
    // Each step depends on the one before, so the order of the entries counts as well as their
    // bytes; their names don't.
    for (const ZipEntry& entry : entries)
        for (const uint8_t byte : entry.bytes) number = (number ^ byte) * 16777619;
    // Drops the lowest bit so that the number fits and is never negative: 0xFFFFFFFF becomes
    // 0x7FFFFFFF.
    return int32_t(number >> 1);
}

const Maker data("data", {"data", "look/places.json"}, [](const std::string& source, const std::string& output) {
    std::vector<std::string> faults;
    std::vector<ZipEntry> entries;
    const SourceRows rows(source, faults);
    const auto add = [&entries](const std::string& name, const void* record) {
        entries.push_back({name + ".compiled.bytes", BalanceDataSerializer::WriteCompiled(*RecordType::Find(name), record)});
    };
    const std::string_view itself = BalanceVersion::Type.name;
    BalanceVersion version;
    for (const auto& [name, record] : rows.Containers())
        if (name == itself) version = *static_cast<const BalanceVersion*>(record.get());
        else add(name, record.get());
    const Ptr<AdventureCoreData> story = ReadStory(source, faults);
    // Three faults give the text of the first "and 2 more faults".
    if (!faults.empty())
        throw std::runtime_error(faults[0] + (faults.size() > 1 ? " and " + std::to_string(faults.size() - 1) + " more faults" : ""));
    entries.push_back({std::string(BalanceDataLoader::AdventureCoreData) + ".bytes", AdventureTool::FileHandler::Save(*story)});
    version.version = NumberOf(entries);
    add(std::string(itself), &version);
    const std::vector<uint8_t> zip = WriteZip(entries);
    WriteFile(output + "/balance.zip", {reinterpret_cast<const char*>(zip.data()), zip.size()});
});

}  // namespace
}  // namespace content
