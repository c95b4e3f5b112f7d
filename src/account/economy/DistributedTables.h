#pragma once

#include "core/RecordBasics.h"

namespace game {

class MersenneTwister;

/// Draws that even out luck: what was drawn lately comes later again. How things stand is remembered for every table of chances, by name.
///
/// The same seed therefore draws the same only from tables that have the same past. Replays, tests and servers begin with fresh ones.
class DistributedTables {
public:
    /// `warmUps`: how often a table is drawn from before its first real draw, with the caller's numbers.
    explicit DistributedTables(int warmUps = 100) : warmUps(warmUps) {}
    /// Kept in this folder, and read from there when a table is first needed.
    explicit DistributedTables(String folder) : folder(std::move(folder)) {}

    /// Those that the player's own draws use, kept on this device.
    static DistributedTables& OfThisDevice();

    /// An index; -1, and nothing is drawn, when there is no weight. What is below 0 counts as 0.
    int32_t GetDistributedPartition(const std::string& name, const List<int32_t>& chances, float distributionFactor,
                                    MersenneTwister& random);
    /// Writes what has changed since the last call. A table that can't be written stays as it is in memory.
    void Save();

    const List<float>* Find(const std::string& name) const { return tables.Find(name); }

    /// "401_normal_rarity{900_100}"
    static std::string GetRarityDatabaseName(int32_t gotchaId, std::string_view tableName, const List<int32_t>& chances);
    /// "401_normal_rarity[3]_group{10_20}"
    static std::string GetGroupDatabaseName(int32_t gotchaId, std::string_view tableName, int32_t rarityGroup,
                                            const List<int32_t>& chances);

private:
    String FileOf(const std::string& name) const;
    List<float> Load(const std::string& name, size_t count) const;

    String folder;
    int warmUps = 100;
    Dict<String, List<float>> tables;
    List<String> changed;
};

}  // namespace game
