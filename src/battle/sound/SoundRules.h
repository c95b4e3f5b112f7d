#pragma once

#include "data/BackgroundSoundTable.h"
#include "data/MissionRecords.h"

namespace game {

/// What the background sound wants to know of a battle. Numbers are those of the battle's own enumerations.
struct BattleSoundFacts {
    int32_t contentsType = -1;
    MissionType missionType = MissionType::None;
    int32_t modeType = -1;
    int32_t areaId = 0;          // of the battle's point in the world; 0: none
    int32_t customLayoutId = 0;  // of that point
};

/// What it wants to know of a battle's report.
struct ReportSoundFacts {
    bool isWin = false;
    int32_t contentsType = -1, reportType = -1;
    const MissionSetType* missionSet = nullptr;  // null: unknown mission
};

SoundCategory SoundOfAdventureArea(int32_t areaId);
SoundCategory SoundOfBattle(const BattleSoundFacts& battle);
/// The fade speed changes only where the report starts at once.
SoundCategory SoundOfReport(const ReportSoundFacts& report, float& fadeSpeed);
SoundCategory SoundOfArenaBoss(int32_t race);

}  // namespace game
