/*
 * Walks the events of a race's animator table and loads the sounds and effects they name before
 * they are played.
 */
#include "chess/show/ChessResourcePreloader.h"

#include "battle/show/effect/EffectLoader.h"
#include "chess/show/ChessAnimatorEventSystem.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "sound/SoundManager.h"

namespace game {

void ChessResourcePreloader::Preload(int32_t race) {
    const ChessRaceData* row = ChessRows().FindChessRaceData(race);
    const ChessAnimatorDataTable* table = row ? ChessAnimatorEventSystem::GetTable(row->modelName) : nullptr;
    // A race without a row, or a model without a table, simply loads nothing.
    if (!table) return;
    const auto effect = [](const String& path) {
        if (!path.empty()) EffectLoader::Preload(path, 1);
    };
    for (const ChessAnimatorData& state : table->datas)
        for (const ChessAnimatorEventData& event : state.events) {
            if (event.type == ChessAnimatorEventType::PlaySound && !event.soundData.clipPath.empty())
                SoundManager::Instance().Load(event.soundData.clipPath);
            if (event.type != ChessAnimatorEventType::PlayFx) continue;
            effect(event.fxData.prefabPath);
            // This is what ChessFxManager spawns when a flying effect arrives, so it is loaded
            // together with the first one; the lambda skips empty paths.
            effect(event.fxData.additionalFxPrefabPath);
        }
}

}  // namespace game
