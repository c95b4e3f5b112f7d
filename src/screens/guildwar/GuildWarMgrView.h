#pragma once

#include "data/GuildWarRecords.h"
#include "screens/guild/UIGuildMemberInfo.h"
#include "ui/ViewBase.h"

namespace engine {
class UISprite;
}

namespace game {

/// Somebody of the house, and the fort that he has built for tomorrow.
struct UIGuildWarEntryListElemSource {
    int32_t _season = 0;
    Ptr<UIGuildMemberInfoSource> _member;
    Ptr<GuildWarFortressSchema> _fortress;      // null: none yet
    Ptr<GuildWarEntryStateSchema> _entryState;  // null: he has said nothing
    bool _assigned = false;
    int32_t _fortressType = 0;  // which of the house's forts his will be; 0: none
    bool _hasRoom = true;       // one of those has no guard yet

    int32_t BattlePower() const { return _fortress ? _fortress->bp : 0; }
    int32_t FortressHp() const;
    bool IsValid() const;  // enough heroes stand in it
    bool RefuseAssign() const { return _entryState && _entryState->refuseAssign; }
    bool CanGuard() const { return IsValid() && !RefuseAssign(); }
};
using GuildWarEntries = List<Ptr<UIGuildWarEntryListElemSource>>;

class UIGuildWarEntryListElem : public UIInfo<UIGuildWarEntryListElemSource> {
    COMPONENT(UIGuildWarEntryListElem, UIInfo<UIGuildWarEntryListElemSource>)
public:
    using Action = Func<void(const Ptr<UIGuildWarEntryListElemSource>&)>;
    Action AssignDelegate, DeassignDelegate, MoveToFortressDelegate;
    void Assign() { Do(AssignDelegate); }
    void Deassign() { Do(DeassignDelegate); }
    void MoveToFortress() { Do(MoveToFortressDelegate); }

protected:
    void OnRefresh() override;

private:
    void Do(const Action& action) {
        if (action && Source()) action(Source());
    }
    Ref<UIGuildMemberInfo> memberInfo;
    Ref<UILabel> labelHp, labelBattlePower;
    Ref<UISprite> sprFortress;
    Ptr<UISwitcherByBool> switcherByAssigned, switcherByRefuseAssign, switcherByIsValid, switcherByHoldsKeys;
};
class UIGuildWarEntryList : public UIList<UIGuildWarEntryListElem, UIGuildWarEntryListElemSource> {
    COMPONENT(UIGuildWarEntryList, UIList<UIGuildWarEntryListElem, UIGuildWarEntryListElemSource>)
};

struct GuildWarManageViewParam : ViewParam {
    String lookedAt = Empty;  // whose fort: whoever comes back from there finds him again
};

/// Who defends tomorrow: our people by the strength of their forts. Whoever holds the house's keys posts them.
class GuildWarMgrView : public ViewBaseEx<GuildWarManageViewParam> {
    COMPONENT(GuildWarMgrView, ViewBaseEx<GuildWarManageViewParam>)
public:
    void AutoAssign();

    /// The strongest forts that are still free, as many as there is room for. Whoever has asked to be left out isn't among them, and
    /// doesn't count either.
    static List<String> ChooseGuards(const GuildWarEntries& entries, int32_t fortresses);

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    using Entry = Ptr<UIGuildWarEntryListElemSource>;
    void Look(Func<void()> then);
    void AssignEntry(const Entry& entry);
    void DeassignEntry(const Entry& entry);
    void Assign(const List<String>& teamIds, const char* refused);
    void RefreshList();
    bool DemandKeys() const;      // says so when they are another's
    bool DemandFreeFort() const;  // or when there is none
    int32_t FortressCount() const;

    Ref<UIGuildWarEntryList> entryList;
    Ref<UILabel> labelSeason, labelRemainedTime, labelAssignedCount, labelPossibleState;
    Ptr<UISwitcherByBool> switcherByHoldsKeys, switcherCanChoose;

    Ptr<GuildWarDailySchema> _tomorrow;
    GuildWarEntries _entries = Empty;
};

}  // namespace game
