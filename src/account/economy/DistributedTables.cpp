/*
 * Draws an index from a list of chances with the help of a table per name, which carries over from
 * one draw to the next. GetDistributedPartition finds the table in memory, else in its file, else
 * generates one, and notes its name in changed. Save then writes the noted tables. The names
 * contain the chances, so altered chances lead to a different table.
 */
#include "account/economy/DistributedTables.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <filesystem>

#include "core/AppPath.h"
#include "core/FileUtil.h"
#include "core/KnockBackLottery.h"
#include "engine/base/Log.h"
#include "engine/base/PerWorld.h"

namespace game {

DistributedTables& DistributedTables::OfThisDevice() {
    static PerWorld<DistributedTables> tables;
    return tables.Get([] { return std::make_unique<DistributedTables>(String(AppPath::persistentDataPath() + "/GotchaDatabase/0")); });
}

int32_t DistributedTables::GetDistributedPartition(const std::string& name, const List<int32_t>& chances, float factor,
                                                   MersenneTwister& random) {
    const auto weight = [&chances](int i) { return float(std::max(0, chances[size_t(i)])); };
    // Returns before a table is looked up, so a list without a positive chance creates and marks
    // nothing.
    if (std::none_of(chances.begin(), chances.end(), [](int32_t chance) { return chance > 0; })) return -1;

    const int count = int(chances.size());
    MersenneTwisterGenerator generator(random);
    List<float>& table = tables[name];
    if (table.size() != chances.size()) table = Load(name, chances.size());
    if (table.empty()) {
        table = KnockBackLottery::GenerateModTable(count);
        // The results of these draws are thrown away; they only work the new table in before the
        // first one that counts.
        for (int i = 0; i < warmUps; ++i) KnockBackLottery::Oracle(false, count, weight, table, factor, generator);
    }
    const float drawn = KnockBackLottery::Oracle(false, count, weight, table, factor, generator);
    if (!changed.Contains(name)) changed.push_back(name);

    // Finds the slice in which drawn falls. Chances {10, -5, 30} weigh 10, 0 and 30, so 12 passes
    // the sums 10 and 10 and stops at 40, index 2.
    float sum = 0;
    for (int i = 0; i < count; ++i)
        if (drawn < (sum += weight(i))) return i;
    // Reached only if drawn isn't below the full sum, for example through float rounding.
    return count - 1;
}

// ---- names ----

static std::string Joined(const List<int32_t>& chances) {
    std::string text;
    for (const int32_t chance : chances) text += (text.empty() ? "" : "_") + std::to_string(chance);
    return text;
}
std::string DistributedTables::GetRarityDatabaseName(int32_t gotchaId, std::string_view tableName, const List<int32_t>& chances) {
    return std::to_string(gotchaId) + "_" + std::string(tableName) + "_rarity{" + Joined(chances) + "}";
}
// The brace must stay the first one in the name, because FileOf cuts long names there.
std::string DistributedTables::GetGroupDatabaseName(int32_t gotchaId, std::string_view tableName, int32_t rarityGroup,
                                                    const List<int32_t>& chances) {
    return std::to_string(gotchaId) + "_" + std::string(tableName) + "_rarity[" + std::to_string(rarityGroup) + "]_group{" +
           Joined(chances) + "}";
}

// ---- files: a line an entry, the bytes of its float from the lowest on, as hexadecimal digits ----

String DistributedTables::FileOf(const std::string& name) const {
    constexpr size_t LongestName = 255;  // file systems take no more
    if (name.size() <= LongestName) return folder + "/" + name;
    // FNV-1a over the whole name, so long names that differ only in their chances still get
    // separate files.
    uint64_t hash = 0xcbf29ce484222325;
    for (const char c : name) hash = (hash ^ uint8_t(c)) * 0x100000001b3;
    char digits[17];
    std::snprintf(digits, sizeof digits, "%016llx", static_cast<unsigned long long>(hash));
    return folder + "/" + name.substr(0, name.find('{')) + "{" + digits + "}";
}

List<float> DistributedTables::Load(const std::string& name, size_t count) const {
    List<float> table = Empty;
    if (folder.empty()) return table;
    try {
        const std::optional<std::string> text = ReadFile(FileOf(name));
        for (size_t at = 0; text && at < text->size();) {
            const size_t end = std::min(text->find('\n', at), text->size());
            uint32_t bits = 0;
            const auto [rest, error] = std::from_chars(text->data() + at, text->data() + end, bits, 16);
            // The digits list the lowest byte first: "0000803f" parses as 0x0000803f and swaps to
            // 0x3f800000, which is 1.0.
            const float value = std::bit_cast<float>(__builtin_bswap32(bits));
            // One bad line rejects the whole file, and the caller then generates a new table.
            if (error != std::errc() || end - at < 8 || !std::isfinite(value)) return Empty;
            table.push_back(value);
            at = end + 1;
        }
    } catch (const std::exception& error) {
        LogWarning("Importing distribution table for " + name + " failed: " + error.what());
        return Empty;
    }
    if (table.size() != count) table.clear();  // of other data: it begins anew
    return table;
}

void DistributedTables::Save() {
    if (!folder.empty())
        for (const String& name : changed) try {
                std::string text;
                for (const float value : tables[name]) {
                    // Eight digits, the line break and the terminating zero.
                    char line[10];
                    std::snprintf(line, sizeof line, "%08x\n", __builtin_bswap32(std::bit_cast<uint32_t>(value)));
                    text += line;
                }
                std::filesystem::create_directories(std::string(folder));
                WriteFileAtomically(FileOf(name), text);
            } catch (const std::exception& error) {
                LogWarning("Exporting distribution table for " + name + " failed: " + error.what());
            }
    // Names are dropped even if writing failed or there is no folder; the next draw from a table
    // notes it again.
    changed.clear();
}

}  // namespace game
