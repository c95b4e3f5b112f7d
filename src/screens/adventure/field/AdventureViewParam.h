#pragma once

#include "battle/rules/stage/BattleViewParam.h"

namespace game {

/// What the field must know when it is seen again after a battle or a cutscene.
class AdventureViewParam : public ViewParam {
public:
    struct PlayingCutsceneInfo {
        String cutsceneSceneName, cutsceneName;
        int32_t completeQuestAfterPlayingCutscene = 0;  // 0: none
        bool withAreaTeleport = false;
    };

    Ptr<BattleViewOutput> battleViewOutput;
    Ptr<PlayingCutsceneInfo> playingCutsceneInfo;
    bool battleDefeatAndRequiresGuide = false;  // read once by whoever guides
    int32_t litLamp = 0;                        // the point that has just been won: there the company stands; 0: none
    bool isMovingArea = false;
    int32_t foughtForQuest = 0;  // somebody whom that quest wants was the battle's foe; 0: none

    /// The party sees another field than the one that it left.
    bool LeadsElsewhere() const { return isMovingArea || (playingCutsceneInfo && playingCutsceneInfo->withAreaTeleport); }
};

}  // namespace game
