#pragma once

#include "core/ViewParam.h"

namespace game {

enum class MissionSetType : int32_t;
struct BattleViewOutput;
struct MissionSchema;

struct NormalMissionViewParam : ViewParam {};

struct NormalMissionEntryViewParam : ViewParam {
    Ptr<MissionSchema> missionSchema;
    int32_t selectedHigherDegree = -1, selectedLowerDegree = -1;  // -1: where the player was last
    Ptr<BattleViewOutput> battleViewOutput;                       // of the battle that was begun here
};

struct AdventMissionViewParam : ViewParam {
    MissionSetType selectedMissionSetType{1};
    int32_t selectedMissionType = -1, selectedDegree = -1, selectedMultiSquadIdx = -1;  // -1: where the player was last
    bool beginsWithWhatSuits = false;        // not below it, however low the last fight there was
    Ptr<BattleViewOutput> battleViewOutput;  // of the battle that was begun here
};

struct ExpeditionViewParam : ViewParam {
    String startupMode = "All";  // a tab's name
    int64_t startupExpeditionUid = 0;
    bool showGameResourceLocationInfoPopup = false;  // the player went from here to where there is oil
};

}  // namespace game
