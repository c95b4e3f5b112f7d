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
    bool isMovingArea = false;
};

}  // namespace game
