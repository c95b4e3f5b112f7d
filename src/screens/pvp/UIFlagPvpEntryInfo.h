#pragma once

#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UITexture;
}

namespace game {

class UISquadInfo;
class UITeamInfo;

/// Whose entry it is, and what a battle against it would bring.
struct UIFlagPvpEntryInfoParam : UIParam {
    UIFlagPvpEntryInfoParam() = default;
    UIFlagPvpEntryInfoParam(Ptr<TeamSchema> team, int32_t total) : teamSchema(std::move(team)), totalRank(total) {}

    Ptr<TeamSchema> teamSchema;
    int32_t specificDefSquadIdx = -1, specificAtkSquadIdx = -1;  // -1: those that defend and attack
    int32_t totalRank = 0;
    bool isTournament = false;
    int32_t lpGain = 0, retryCnt = 0;
};

/// How a company stands in a league, wherever that is shown: its own page, a rival, one of the two sides of a battle, a line of a ranking.
class UIFlagPvpEntryInfo : public UIInfo<FlagPvpEntrySchema> {
    COMPONENT(UIFlagPvpEntryInfo, UIInfo<FlagPvpEntrySchema>)
    LAYOUT_ASKS((None = 0, Name = 100, Rank, AtkSucRate, DefSucRate, VariationRank = 105, AtkTotalNum, AtkWinNum, DefTotalNum, DefWinNum,
                 AtkLoseNum, DefLoseNum, OpponentRefreshCost = 113, HonorReward = 120, GloryCoinReward, AtkBattlePower = 130,
                 DefBattlePower, FlagPvpGrandBattlePower, Tier = 140, Promotion = 150, Lp = 160, LpGainInRound = 170,
                 RemainedRetryCnt = 180, MaxRetryCnt),
                (Always = 0, HasRank = 10, HasNotRank, HasAttacked = 20, HasNotAttacked, HasDefended = 30, HasNotDefended,
                 IsRankUpByLastRank = 50, IsRankDownByLastRank, IsRankKeepByLastRank, HasLastRank = 60, HasNotLastRank, IsMyEntryInfo = 70,
                 IsNotMyEntryInfo, IsFlagPvpNormal = 80, IsFlagPvpGrand, IsTournament = 85, HasGotReward = 90, HasReward = 100))
public:
    /// Of those who defend, as a rival's card tells it.
    static int32_t DefencePowerOf(const Ptr<TeamSchema>& team, int32_t type);
    const UIFlagPvpEntryInfoParam* EntryParam() const { return dynamic_cast<const UIFlagPvpEntryInfoParam*>(Param().get()); }

protected:
    void OnRefresh() override;
    bool IsMine() const;

private:
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType value) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType condition) const;
    int32_t LastRank() const;
    String RewardOf(GameResourceType type) const;
    int32_t AtkSquadIdx() const;
    int32_t DefSquadIdx() const;

    Ref<GameObject> stateMyEntry, stateNotMyEntry;
    Ref<UITexture> texPromotionIcon, texPromotionSmallIcon;
    Ref<UITeamInfo> teamInfo;
    Ref<UISquadInfo> squadInfoAtk, squadInfoDef;
};

class UIFlagPvpEntryListElem : public UIFlagPvpEntryInfo {
    COMPONENT(UIFlagPvpEntryListElem, UIFlagPvpEntryInfo)
public:
    void OnStartBattle();
    void ShowRival();
};
class UIFlagPvpEntryList : public UIList<UIFlagPvpEntryListElem, FlagPvpEntrySchema> {
    COMPONENT(UIFlagPvpEntryList, UIList<UIFlagPvpEntryListElem, FlagPvpEntrySchema>)
};

}  // namespace game
