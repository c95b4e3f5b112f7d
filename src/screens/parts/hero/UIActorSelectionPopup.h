#pragma once

#include "screens/parts/hero/UIActorFilterPopup.h"

namespace game {

class UIActorDetailInfo;

/// Chooses a hero for a place, or empties it. Whoever opens it says who is there to choose, and what a choice does.
class UIActorSelectionPopup : public UIPopupBase {
    COMPONENT(UIActorSelectionPopup, UIPopupBase)
public:
    enum class Type : int32_t {
        Raid,
        Dominion,
        RaidOffice,
        TeamView,
        SquadView,
        BreakInto,
        Duel,
        WorldBoss,
        SurvivalPvp,
        GuildWarOffense,
        Kettle  // not to fight: shows how much more comes out with each
    };
    enum class ActionButtonType : int32_t { None, Unselect, SetAsLeader };

    using ActorSchemaDelegate = Func<bool(const Ptr<ActorSchema>&)>;
    struct ShowParam {
        Type type = Type::SquadView;
        bool showModel = true, showStats = true;
        bool canBeNone = false;  // whoever is in the place can be taken out: by the action button or a second tap
        ActionButtonType actionButtonType = ActionButtonType::None;
        String curActorId;  // who is in the place now; empty or the null id: nobody
        String offeredId;   // who is looked at first, in place of him
        /// The chosen hero, null to empty the place, and `curActorId`. True: accepted, and the popup closes.
        Func<bool(const Ptr<ActorSchema>&, const String&)> selectCallback;
        ActorSchemaDelegate checkSelectCallback;    // who may be chosen; the others stand last
        ActorSchemaDelegate assignedStateDelegate;  // who has a place already
        bool asksAboutAssigned = true;              // false: `selectCallback` asks whether he shall leave it
        ActorSchemaDelegate cantUseStateDelegate;
        /// Told as soon as such a hero is touched. Null: he can be looked at all the same.
        Func<String(const ActorSchema&)> whyCantUse;
        ActorSchemaDelegate setAsLeaderDelegate;
        List<Ptr<ActorSchema>> actors;  // null: all of the company
        int32_t enemyRaceTag = 0;
        String blockReason;                                     // nobody can be chosen, and why
        String breakIntoDesc;                                   // how often one may still call, or what counts here
        int32_t alchemySlotIdx = -1, alchemyActorSlotIdx = -1;  // the place beside a kettle
        int32_t equipPresetIdx = 0;
        Func<UIActorListSorter::Sorter(const ActorFilterContext&)> customSorter;
    };

    /// Null when one is open already.
    static UIActorSelectionPopup* Show(ShowParam param, UIPopupCallback callback);
    static void CloseForcefully();
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    void OnChangeRoleFilter(const String& role);
    void ShowNotExistActorAlert(const String& role);
    void OnSelectedActor(UIActorListElem& element);
    void OnUnselectedActor(UIActorListElem& element);
    void ShowFilterPopup();
    void ShowActorDetail();
    void HideActorDetail();
    void Action();

private:
    void Init(ShowParam param);
    void Renew();
    void ShowSelected();
    bool IsFilled() const { return !_param.curActorId.empty() && _param.curActorId != NilId; }
    void SwitchByChoice(bool isSelected);
    bool CanUse(const Ptr<ActorSchema>& hero) const;
    /// Empty: the chosen one can be taken along.
    String WhyNot() const;
    bool HasRole(const String& role) const;
    Ptr<UIActorInfoParam> About(const ActorSchema& hero) const;
    const List<Ptr<ActorSchema>>& Actors() const;

    Ref<UIActorList> listActor;
    Ref<UITabString> tabRoleFilter;
    Ref<UIActorInfo> infoDetail;
    Ref<UIActorDetailInfo> infoAllDetailPopup;
    Ref<UITexture> texIllust;
    Ref<UILabel> labelBlockReason, labelActionButton, labelBreakIntoDesc;
    Ptr<UISwitcherByBool> switcherByIsBlocked, switcherByIsSelected, switcherByShowDetail, switcherByHasActionButton, switcherByIsRotation,
        switcherCanTake, switcherCanAct;
    Ptr<UISwitcherByString> switcherByType, switcherByChoice;  // "Hero", "Nobody" where the place can be emptied, else "None"

    ShowParam _param;
    Ptr<ActorSchema> _selectedActor;
    Ptr<ActorFilterContext> _filterCtx;
};
const EnumType* EnumNames(const UIActorSelectionPopup::Type*);
const EnumType* EnumNames(const UIActorSelectionPopup::ActionButtonType*);

}  // namespace game
