#pragma once

#include "screens/parts/hero/UIActorInfo.h"
#include "server/requests/DuelRequests.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace game {

// Lists about the Ring of Lamps. Marks of games are Arena::GameResultState, or -1 for one that is still to come.

class UIPromotionSeriesElem : public UIInfo<int32_t> {
    COMPONENT(UIPromotionSeriesElem, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByInt> state;
};
class UIPromotionSeriesList : public UIList<UIPromotionSeriesElem, int32_t> {
    COMPONENT(UIPromotionSeriesList, UIList<UIPromotionSeriesElem, int32_t>)
};

/// A company of one's own league.
class UIDominionRankingListElem : public UIInfo<GameRequest::GetDominionRankingList::RankInfo> {
    COMPONENT(UIDominionRankingListElem, UIInfo<GameRequest::GetDominionRankingList::RankInfo>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelRank, labelName, labelLeaguePoint, labelWinningStreak;
    Ref<UIPromotionSeriesList> promotionSeriesList;  // while one runs
    Ptr<UISwitcherByBool> stateSelf;
};
class UIDominionRankingList : public UIList<UIDominionRankingListElem, GameRequest::GetDominionRankingList::RankInfo> {
    COMPONENT(UIDominionRankingList, UIList<UIDominionRankingListElem, GameRequest::GetDominionRankingList::RankInfo>)
};

/// How a company has done in the game that is being played.
struct UIDominionBattleRecordListSource {
    enum class Type : int32_t { Mine, OurTeam, EnemyTeam };
    Type type = Type::Mine;
    String name;
    int32_t kill = 0, death = 0, assist = 0;
    /// One's own first, then by what they have done.
    static bool IsBefore(const UIDominionBattleRecordListSource& a, const UIDominionBattleRecordListSource& b);
};
class UIDominionBattleRecordListElem : public UIInfo<UIDominionBattleRecordListSource> {
    COMPONENT(UIDominionBattleRecordListElem, UIInfo<UIDominionBattleRecordListSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelKill, labelDeath, labelAssist;
    Ptr<UISwitcherByInt> switcherByType;
};
class UIDominionBattleRecordList : public UIList<UIDominionBattleRecordListElem, UIDominionBattleRecordListSource> {
    COMPONENT(UIDominionBattleRecordList, UIList<UIDominionBattleRecordListElem, UIDominionBattleRecordListSource>)
};

/// A hero and how much he is at home at the Ring.
struct UIDominionHeroResultListSource {
    int32_t raceType = 0, costume = 0, proficiency = 0;
    int32_t kill = 0, death = 0, assist = 0;
};
class UIDominionHeroResultListElem : public UIInfo<UIDominionHeroResultListSource> {
    COMPONENT(UIDominionHeroResultListElem, UIInfo<UIDominionHeroResultListSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texPortrait;
    Ref<UILabel> labelHeroName, labelProficiency, labelKill, labelDeath, labelAssist;
    Ref<UIProgressBar> barProficiency;
};
class UIDominionHeroResultList : public UIList<UIDominionHeroResultListElem, UIDominionHeroResultListSource> {
    COMPONENT(UIDominionHeroResultList, UIList<UIDominionHeroResultListElem, UIDominionHeroResultListSource>)
};

}  // namespace game
