#pragma once

#include "account/adventure/EntityData.h"

namespace game {

struct WorldPointData;

/// The whole story: who stands in the world, the quests, the fields, and the points of the world map.
struct AdventureCoreData {
    List<EntityGroupData> entityGroupDatas = Empty;
    List<QuestGroupData> questGroupDatas = Empty;
    List<AreaData> areaDatas = Empty;
    List<Ptr<WorldPointData>> pointDatas = Empty;

    /// The lamp on the road that a quest is about, by its point's number. 0: it is done without one.
    int32_t LampOf(int32_t questId) const;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

namespace AdventureTool {

class FileHandler {
public:
    /// From a file as the servers give it away. Null when it is damaged.
    static Ptr<AdventureCoreData> LoadFromServerData(std::span<const uint8_t> bytes);
    static std::vector<uint8_t> Save(const AdventureCoreData& data);
};

}  // namespace AdventureTool
}  // namespace game
