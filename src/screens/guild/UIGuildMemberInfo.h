#pragma once

#include "engine/base/Dict.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "ui/FilterContextBase.h"
#include "ui/UIFilterBasePopup.h"
#include "ui/UISwitcher.h"

namespace engine {
class UITexture;
}

namespace game {

struct ActorSchema;

/// Somebody in a house, or at its door.
struct UIGuildMemberInfoSource {
    String teamId = Empty;
    int32_t score = 0;
    Ptr<GuildSchema> guild;
    Ptr<TeamSchema> team;

    // As the house's record had it when the list was made: rows ask for them again and again.
    GuildMemberPrivilegeClass keys = GuildMemberPrivilegeClass::Unguileded;
    int32_t position = 0;

    String sortedBy = Empty;  // what a list is ordered by is seen in it
};
using GuildMemberSources = List<Ptr<UIGuildMemberInfoSource>>;

/// The companies of a house, as an answer has brought them. A list shows them by the house's own record: whoever has moved out since isn't
/// there.
class GuildPeople {
public:
    template <class Answer>
    void Take(const Answer& answer) {
        Take(answer.teams, answer.actors);
        scores = Empty;
        if constexpr (requires { answer.ranks; })
            for (const auto& rank : answer.ranks) scores[rank->m] = int32_t(rank->s);
    }
    Ptr<TeamSchema> Find(const String& teamId) const;
    GuildMemberSources Members(const Ptr<GuildSchema>& guild) const;
    GuildMemberSources Applicants(const Ptr<GuildSchema>& guild) const;

private:
    void Take(const List<Ptr<TeamSchema>>& all, const List<Ptr<ActorSchema>>& heroes);
    template <class Records>
    GuildMemberSources SourcesOf(const Ptr<GuildSchema>& guild, const Records& records) const;

    Dict<String, Ptr<TeamSchema>> teams = Empty;
    Dict<String, int32_t> scores = Empty;
};

class UIGuildMemberInfo : public UIInfo<UIGuildMemberInfoSource> {
    COMPONENT(UIGuildMemberInfo, UIInfo<UIGuildMemberInfoSource>)
    LAYOUT_ASKS((None, Name, Level, LastActiveTime, PartableName, Autority = 10, Position, Score),
                (Always, IsMaster, IsViceMaster, IsNormalMember, IsMember, IsNotMember, IsApplicant, IsPlayerTeam = 10, IsPosition1 = 21,
                 IsPosition2, IsPosition3, IsPosition4, IsPosition5, IsPosition6, IsPosition7, IsPosition8, IsPosition9, CanRemove = 40,
                 CanChangeAutority, CanChangePosition, CanAcceptApplicant, CanRejectApplicant, IsSortedByLevel, IsSortedByPoint, HasBed))
public:
    using Action = Func<void(const Ptr<UIGuildMemberInfoSource>&)>;
    void OnDetailButtonClicked() { Do(OnDetail); }
    void OnEvent_RemoveClick() { Do(OnRemove); }
    void OnEvent_AuthorityClick() { Do(OnAuthority); }
    void OnEvent_PositionClick() { Do(OnPosition); }
    void OnEvent_AcceptClick() { Do(OnAccept); }
    void OnEvent_RejectClick() { Do(OnReject); }

    /// Set by the list's screen after each renewal.
    Action OnDetail, OnRemove, OnAuthority, OnPosition, OnAccept, OnReject;

protected:
    void OnRefresh() override;
    void OnDisable() override { OnDetail = OnRemove = OnAuthority = OnPosition = OnAccept = OnReject = nullptr; }

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    void Do(const Action& action) {
        if (action && Source()) action(Source());
    }
    Ref<UITexture> texRepActorPortrait, texRepActorFigure;
};

class UIGuildMemberListElem : public UIGuildMemberInfo {
    COMPONENT(UIGuildMemberListElem, UIGuildMemberInfo)
public:
    using UIGuildMemberInfo::SetSourceOnly;
    UISource<UIGuildMemberInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIGuildMemberInfo::SetSourceOnly(source, param);
    }
};
class UIGuildMemberList : public UIList<UIGuildMemberListElem, UIGuildMemberInfoSource> {
    COMPONENT(UIGuildMemberList, UIList<UIGuildMemberListElem, UIGuildMemberInfoSource>)
};

// ---- their order ----

/// Whatever an order asks first, the others decide between equals, all in the same direction.
struct UIGuildMemberListSorter {
    using Sorter = Func<void(GuildMemberSources&)>;
    static Sorter ActiveTimeSorter(bool isAscending);
    static Sorter LevelSorter(bool isAscending);
    static Sorter NameSorter(bool isAscending);
    static Sorter ScoreSorter(bool isAscending);
    static Sorter GuildInfoPopupPrivateSorter();  // by keys, position and standing
};

/// From the start, who was there last comes first.
struct GuildMemberFilterContext : FilterContextBase {
    GuildMemberFilterContext() { sorterType = "ActiveTime"; }
    bool livesHere = true;  // whoever only waits at the door has neither a position nor points
};

class UIGuildMemberFilterPopup : public UIFilterBasePopup<GuildMemberFilterContext> {
    COMPONENT(UIGuildMemberFilterPopup, UIFilterBasePopup<GuildMemberFilterContext>)
public:
    static void Show(const Ptr<GuildMemberFilterContext>& ctx, CallbackDelegate callback);
    static UIGuildMemberListSorter::Sorter Sorter(const GuildMemberFilterContext& ctx);
    void Reset() override;
};

// ---- what somebody with keys changes about one of them ----

struct GuildMemberChoice {
    int32_t value = 0;
    String name;
    const char* whyNot = nullptr;  // the key of what is said instead of choosing it
    bool isCurrent = false;
};
class UIGuildMemberChoiceInfo : public UIInfo<GuildMemberChoice> {
    COMPONENT(UIGuildMemberChoiceInfo, UIInfo<GuildMemberChoice>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
    Ptr<UISwitcherByBool> switcherByCurrent, switcherByLocked;
};
class UIGuildMemberChoiceList : public UIList<UIGuildMemberChoiceInfo, GuildMemberChoice> {
    COMPONENT(UIGuildMemberChoiceList, UIList<UIGuildMemberChoiceInfo, GuildMemberChoice>)
};

/// Which position, or which keys somebody gets. `chosen` hears when it is other than now.
class UIGuildMemberSelectPopup : public UIPopupBase {
    COMPONENT(UIGuildMemberSelectPopup, UIPopupBase)
public:
    /// `name`: whose position or keys it is.
    static void ShowPositions(const Ptr<GuildSchema>& guildSchema, const String& name, int32_t position, Func<void(int32_t)> chosen);
    static void ShowKeys(const Ptr<GuildSchema>& guildSchema, const String& name, const String& teamId,
                         Func<void(GuildMemberPrivilegeClass)> chosen);
    void OnSelect(UIGuildMemberChoiceInfo& choice);

private:
    static void Show(const String& title, const char* about, const List<Ptr<GuildMemberChoice>>& choices, Func<void(int32_t)> chosen);
    Ref<UILabel> labelTitle, labelAbout;
    Ref<UIGuildMemberChoiceList> listChoices;
    Func<void(int32_t)> _chosen;
};

}  // namespace game
