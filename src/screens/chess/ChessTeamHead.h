#pragma once

#include "chess/net/ChessGame.h"
#include "engine/base/Ptr.h"
#include "engine/object/Ref.h"
#include "engine/record/Type.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class UICountryInfo;

/// Who somebody is, over a board, in a draft and beside numbers: flag, tier, region, name, rank, and what his leader does.
struct ChessTeamHead {
    void Show(const ChessGameTeam& team, bool tellsRegion = false) const;
    void ShowLeaderSkill(int32_t leaderRace) const;  // 0: nobody leads yet

    Ref<UITexture> texLeagueTierIcon;
    Ref<UICountryInfo> infoCountry;
    Ref<UILabel> labelRegion, labelTeamName, labelRank, labelLeaderSkill;
    Ref<GameObject> crown;  // seen once somebody leads
    static const RecordType Type;
};

}  // namespace game
