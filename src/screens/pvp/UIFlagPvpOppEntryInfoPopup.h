#pragma once

#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
}

namespace game {

class UIActorList;

/// A rival from close by: who stands in his squads, how strong they are and how they have fared. The same for both leagues, for rivals who
/// are there and for those whom a battle's record remembers.
class UIFlagPvpOppEntryInfoPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpOppEntryInfoPopup, UIPopupBase)
public:
    static void Show(const FlagPvpEntrySchema& entry, const Ptr<TeamSchema>& team);
    static void Show(const FlagPvpRecordSchema& record, FlagPvpType type, bool isAttack);
    /// Asks for the squads first: of a team in a ranking only the leader is known.
    static void ShowFromRanking(const Ptr<FlagPvpEntrySchema>& entry);
    void OnChangeSquad(const String& tab);
    void OnChangeTab(const String& tab);

private:
    struct Hero {
        Ptr<ActorSchema> actor;
        int32_t power = 0;
    };
    struct Squad {
        std::vector<Hero> heroes, reserves;
    };
    void Init(const String& name, int32_t level, int32_t rank);
    void InitSquads(std::vector<Squad> squads, const Ptr<TeamSchema>& team);

    Ref<UILabel> labelTeamName, labelRank, labelBattlePower, labelAttacks, labelDefences;
    Ref<UIActorList> listActor;
    List<Ref<UILabel>> labelSquadPowers;  // of each squad of the Great Stage
    Ref<UITabString> tabSquad;            // Def, Atk
    Ref<UITabString> tabBreakInto;        // Main, BreakInto
    Ptr<UISwitcherByBool> switcherHasBoth, switcherHasReserves, switcherHasAttacks, switcherHasDefences;
    Ptr<TeamSchema> _team;                          // none: a record remembers only faces
    std::vector<Squad> _squads, _defence, _attack;  // those that are shown, and between which one chooses
};

}  // namespace game
