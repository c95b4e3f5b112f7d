/*
 * Loads and saves the story and finds the lamp that belongs to a quest. One Transfer per record
 * serves both directions: the AdventureFile knows whether it reads or writes, so a record's
 * members are listed once. Loading takes off a coding header, fills a fresh object and gives null
 * on a damaged file.
 */
#include "account/adventure/AdventureCoreData.h"

#include <algorithm>

#include "account/adventure/AdventureFile.h"
#include "data/AdventureRecords.h"
#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
#include "engine/base/Log.h"
#include "engine/record/Record.h"

namespace game {

RECORD(AdventureCoreData, entityGroupDatas, questGroupDatas, areaDatas, pointDatas)

void TransferRecord(AdventureFile& file, WorldPointData& point) {
    // The order here is the layout of the file: moving, adding or dropping a member makes files
    // that are already written unreadable.
    file(point.name, point.uid, point.x, point.y, point.pointType, point.isSubPoint, point.isBossPoint, point.areaId, point.stageId,
         point.levelSceneName, point.customLayoutId, point.locked, point.reqTeamLevel, point.openOrder, point.code, point.randSeed,
         point.maxDailyBattleCnt);
}

void AdventureCoreData::Transfer(AdventureFile& file) { file(entityGroupDatas, questGroupDatas, areaDatas, pointDatas); }

int32_t AdventureCoreData::LampOf(int32_t questId) const {
    for (const EntityGroupData& group : entityGroupDatas)
        for (const EntityData& entity : group.entities)
            for (const EntityBehaviorData& behavior : entity.behaviors)
                for (const EntityActionData& action : behavior.actions) {
                    // A popup whose point is unknown or isn't a Field doesn't end the search; a
                    // later action of the same quest may still give the lamp.
                    if (action.type != EntityActionType::ShowAdventureEntryPopup || action.refQuestId != questId) continue;
                    const auto point = std::ranges::find(pointDatas, action.refWorldPointUid, [](const auto& one) { return one->uid; });
                    if (point != pointDatas.end() && (*point)->pointType == WorldPointType::Field) return action.refWorldPointUid;
                }
    return 0;
}

namespace AdventureTool {

Ptr<AdventureCoreData> FileHandler::LoadFromServerData(std::span<const uint8_t> bytes) {
    // The first thing AdventureFile expects is the marker of the outermost record, so a header
    // must be gone before it starts.
    if (BalanceDataSerializer::IsStartingWithCodingHeader(bytes)) BalanceDataSerializer::GetCodingAndSkipHeader(bytes);
    const auto data = std::make_shared<AdventureCoreData>();
    try {
        AdventureFile file(bytes);
        file(*data);
    } catch (const AdventureFile::Error& error) {
        // A half-filled object is dropped here, so callers get a whole story or null. Exceptions
        // of other types pass through to the caller.
        LogError(std::string("the story's file: ") + error.what());
        return nullptr;
    }
    return data;
}

std::vector<uint8_t> FileHandler::Save(const AdventureCoreData& data) {
    AdventureFile file;
    file(const_cast<AdventureCoreData&>(data));  // writing changes nothing
    return file.Take();
}

}  // namespace AdventureTool
}  // namespace game
