#pragma once

#include <optional>

#include "account/social/IChatNotificationAcceptable.h"
#include "screens/guild/HouseWords.h"
#include "screens/guild/UIGuildMemberInfo.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/ViewBase.h"

namespace engine {
class UIInput;
class UISlider;
}  // namespace engine

namespace game {

struct GuildMgrViewParam : ViewParam {
    String contextName;       // a tab's key: "Member", "Applicant" or "Config"
    int32_t rank = 0;         // below 1: none
    bool isUpToDate = false;  // the way here has just asked who lives there, and who waits at the door
};

/// The player's house from inside: its people, who waits at the door, and its rules.
class GuildMgrView : public ViewBaseEx<GuildMgrViewParam>, public IChatNotificationAcceptable {
    COMPONENT(GuildMgrView, ViewBaseEx<GuildMgrViewParam>)
public:
    void OnEvent_TabClick(const String& tab) { Param()->contextName = tab; }
    void OpenTab(const char* key);
    bool CanShowChatNotifictaion() const override { return true; }

protected:
    void OnStartup() override;
    String GetTargetViewContextName() const override { return Param()->contextName; }

private:
    Ref<UITabString> menuTab;
};

/// Everything here is about the player's own house, and changes it at once.
class GuildMgrViewContext : public ViewContextEx<GuildMgrView, GuildMgrViewParam> {
    COMPONENT(GuildMgrViewContext, ViewContextEx<GuildMgrView, GuildMgrViewParam>)
public:
    /// Others have changed something: what the player has chosen or typed stays.
    virtual void LookAgain() {}

protected:
    static const Ptr<game::GuildSchema>& GuildSchema();
};

/// People. What can be done about the chosen one stands beside them.
class GuildMgrViewContextPeople : public GuildMgrViewContext {
    COMPONENT(GuildMgrViewContextPeople, GuildMgrViewContext)
public:
    void OnSelect(UIGuildMemberListElem& row);
    void OnDetail();
    void OnEvent_GuildMemberFilterClick();
    void OnEvent_InviteClick();
    void Refresh();
    void LookAgain() override;

protected:
    void OnStartup() override {
        _filterCtx = std::make_shared<GuildMemberFilterContext>();
        chosen = nullptr;
    }
    void OnEnter() override;

    virtual bool IsAnybodyThere() const { return false; }
    virtual void RequestPeople() {}
    void ShowPeople();
    virtual GuildMemberSources Sources() const { return Empty; }
    template <class R>
    void Request(typename R::RequestData data);
    RequestSequence::ResultCallback ThenRefresh();

    GuildPeople people;
    Ptr<UIGuildMemberInfoSource> chosen;
    Ptr<GuildMemberFilterContext> _filterCtx;

private:
    void ShowChosen();

    Ref<UIGuildMemberList> guildMemberList;
    Ref<UIGuildMemberInfo> infoChosen;
    Ref<UIGuildInfo> guildInfo;
    Ref<GameObject> listEmptyGadget, objForAll, rootOrder;
};

class GuildMgrViewContextMember : public GuildMgrViewContextPeople {
    COMPONENT(GuildMgrViewContextMember, GuildMgrViewContextPeople)
public:
    void OnEvent_RemoveClick();
    void OnEvent_AuthorityClick();
    void OnEvent_PositionClick();

protected:
    void OnStartup() override;
    bool IsAnybodyThere() const override;
    void RequestPeople() override;
    GuildMemberSources Sources() const override { return people.Members(GuildSchema()); }
};

class GuildMgrViewContextApplicant : public GuildMgrViewContextPeople {
    COMPONENT(GuildMgrViewContextApplicant, GuildMgrViewContextPeople)
public:
    void OnEvent_AcceptClick();
    void OnEvent_RejectClick();
    void OnEvent_AcceptAllClick() { AnswerAll(true); }
    void OnEvent_RejectAllClick() { AnswerAll(false); }

protected:
    void OnStartup() override;
    bool IsAnybodyThere() const override;
    void RequestPeople() override;
    GuildMemberSources Sources() const override { return people.Applicants(GuildSchema()); }

private:
    void AnswerAll(bool accept);
    /// From the last to the first, each once the one before has been answered.
    void AnswerNext(bool accept, List<String> waiting, int32_t done, int32_t failed);
};

/// How the house is called, who may come in, and its sign.
class GuildMgrViewContextConfig : public GuildMgrViewContext {
    COMPONENT(GuildMgrViewContextConfig, GuildMgrViewContext)
public:
    void OnEvent_NameChange();
    void OnEvent_NameChangeClick();
    void OnEvent_DescChange();
    void OnEvent_DescChangeClick();
    void OnEvent_TypeOpenClick() { SetOpenType(GuildOpenType::Open); }
    void OnEvent_TypeHalfOpenClick() { SetOpenType(GuildOpenType::HalfOpen); }
    void OnEvent_TypeClosedClick() { SetOpenType(GuildOpenType::Closed); }
    void OnEvent_JoinReqTeamLevelSpinDownClick();
    void OnEvent_JoinReqTeamLevelSpinUpClick();
    void OnEvent_JoinReqTeamLevelSliderChange();
    void OnEvent_SetGuildJoinRequirementsClick();
    void OnEvent_GuildMarkChangeClick();
    void OnEvent_RankingClick();
    void OnEvent_RemoveGuildClick();
    void OnEvent_LeaveGuildClick();
    void Refresh();
    void LookAgain() override;

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    void SetOpenType(GuildOpenType type);
    void SetLevel(int32_t level);
    void ResetName();
    void ResetDesc();
    void LightNews();  // only what is other than before can be saved
    /// Out of the house, by oneself or because it is taken down.
    template <class R>
    void Leave(const char* command, std::optional<GuildMemberPrivilegeClass> among, const String& question, const char* notice);

    Ref<UIGuildInfo> guildInfo;
    Ref<UIInput> nameInput, descInput;
    String shownName, shownDesc;  // before he wrote
    Ref<UISlider> joinReqTeamLevelSlider;
    int32_t maxTeamLevel = 99;
    Ref<UILabel> rankLabel;
    Ptr<UISwitcherByBool> switcherNewName, switcherNewDesc, switcherNewLevel;

    HouseWords names{HouseWords::Name}, descriptions{HouseWords::Description};
    /// What the server has agreed to last. The record shows what is being tried.
    struct Rules {
        int32_t openType = 0, joinReqTeamLv = 0;
    } accepted;
    int32_t triedLevel = 0;  // 0: none
};

}  // namespace game
