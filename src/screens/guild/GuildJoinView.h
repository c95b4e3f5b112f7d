#pragma once

#include "engine/base/Dict.h"
#include "screens/guild/HouseWords.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace engine {
class UIInput;
class UISlider;
}  // namespace engine

namespace game {

class UIModelViewer;
class UINpcSpeech;

/// What was found stays, also after a visit to somebody's yard.
struct GuildJoinViewParam : ViewParam {
    struct JoinContextData {
        List<Ptr<GuildSchema>> guilds;  // null until it was asked for
        int64_t refreshTime = 0;        // when that was
    };
    String contextName;            // a tab's key
    Ptr<GuildSchema> guildSchema;  // the house that is being thought of
    JoinContextData invitedContextData, recommendContextData, searchContextData;
    bool isJoinSearchMode = false;  // what was looked for is shown, in place of the tab's own list
};

/// The street on which the houses stand, for those who have none.
class GuildJoinView : public ViewBaseEx<GuildJoinViewParam> {
    COMPONENT(GuildJoinView, ViewBaseEx<GuildJoinViewParam>)
public:
    void OnEvent_TabClick(const String& tab) { Param()->contextName = tab; }
    void OnEvent_ModelClick();
    void OnEvent_ApplicationCancelClick();

    /// The door at which the player waits.
    void UpdateApplicationGuild();
    void ShowCreation();
    void ShowOpenHouses();
    /// The street's keeper says what fits the tab and what is known of it.
    void Welcome(const ViewContext& context);

protected:
    void OnStartup() override;
    void OnUpdate() override;
    void OnContextEntered(ViewContext& context) override;
    String GetTargetViewContextName() const override { return Param()->contextName; }

private:
    void ShowApplication(const Ptr<GuildSchema>& guild);
    void HearAnswer();

    Ref<UIModelViewer> modelViewer;
    Ref<UINpcSpeech> npcSpeech;
    Ref<UITabString> menuTab;
    Ref<UIGuildInfo> applicationGuildInfo;
    Ptr<GuildSchema> _applicationGuildSource;
    bool _isFetchingApplicationGuild = false;
    double lastLook = 0;  // whether the house has answered; on the unscaled clock
    String toldHome;      // that he lives there now: two questions may be under way
};

class GuildJoinViewContext : public ViewContextEx<GuildJoinView, GuildJoinViewParam> {
    COMPONENT(GuildJoinViewContext, ViewContextEx<GuildJoinView, GuildJoinViewParam>)
};

/// Doors: those next to each other, or those behind which somebody waits for the player.
class GuildJoinViewContextJoin : public GuildJoinViewContext {
    COMPONENT(GuildJoinViewContextJoin, GuildJoinViewContext)
public:
    void OnEvent_ListRefreshClick();
    void OnEvent_SearchClick();
    void OnEvent_SearchTextChange();
    void OnSelect(UIGuildListElem& door) { Choose(door.Source()); }
    void ShowOpenHouses() { View()->ShowOpenHouses(); }
    void ShowCreation() { View()->ShowCreation(); }
    void OnPrevPage() { Turn(-1); }
    void OnNextPage() { Turn(1); }
    // With the chosen house:
    void OnEvent_VisitClick();
    void OnEvent_JoinClick();
    void OnEvent_AcceptClick();
    void OnEvent_RejectClick();
    void Refresh();
    /// The player no longer waits there.
    void LeaveDoor(const String& guildId);

    /// Whole seconds, begun ones too.
    static int32_t CalcRemainCooldownSeconds(int64_t eventTick, int64_t currentTick, int32_t cooldownSeconds);

protected:
    void ResetPrivateVariables() override { people = Empty; }
    void OnEnter() override;
    void OnExit() override;
    void OnUpdate() override;

private:
    void StandBefore(const Ptr<GuildSchema>& house);

    using Data = GuildJoinViewParam::JoinContextData;
    Data& ListContextData() const { return isInvitedMode ? Param()->invitedContextData : Param()->recommendContextData; }
    Data& ContextData() const { return Param()->isJoinSearchMode ? Param()->searchContextData : ListContextData(); }
    void TakeList(const List<Ptr<GuildSchema>>& guilds);
    void Turn(int32_t pages);
    void Choose(const Ptr<GuildSchema>& house);
    void ShowPeople(UIGuildListElem& door);
    void RequestPeople(const GuildSchema& house);
    void LookAgainAt(const Ptr<GuildSchema>& house);
    bool IsTooSoon(int64_t& lastTry, int64_t delay) const;
    bool CanSearch() const;  // what is typed can be a house's name

    Ref<UIGuildList> guildList;
    Ref<UIInput> searchInput;
    bool isInvitedMode = false;
    Ref<UILabel> refreshCooldownLabel;
    Ref<GameObject> objCooldown, objRefresh, objHasMore;
    Ref<UIGuildInfo> infoChosen;
    int32_t refreshCooldownSeconds = 10, searchCooldownSeconds = 3;
    Ref<GameObject> listEmptyGadget, searchEmptyGadget, housedGadget;  // the last one for whoever has a house already
    Ptr<UISwitcherByBool> switcherCanSearch;

    Ptr<GuildSchema> chosen;
    Dict<String, List<int32_t>> people = Empty;  // the heroes who are seen at a house's windows in this visit
    int32_t _guildListRefreshCooldownSec = -1;
    int64_t _second = 0;
    int64_t _prevVisitTryTick = 0, _prevJoinOrAcceptTryTick = 0;
};

/// A house of one's own: its name, its sign, and who may come in.
class GuildJoinViewContextCreate : public GuildJoinViewContext {
    COMPONENT(GuildJoinViewContextCreate, GuildJoinViewContext)
public:
    void OnEvent_ShowCreationPrerequisiteClick();
    void OnEvent_NameChange();
    void OnEvent_NameCheckClick();
    void OnEvent_TypeOpenClick() { SetOpenType(GuildOpenType::Open); }
    void OnEvent_TypeHalfOpenClick() { SetOpenType(GuildOpenType::HalfOpen); }
    void OnEvent_TypeClosedClick() { SetOpenType(GuildOpenType::Closed); }
    void OnEvent_JoinReqTeamLevelSpinDownClick() { SetLevel(Draft().joinReqTeamLv - 1); }
    void OnEvent_JoinReqTeamLevelSpinUpClick() { SetLevel(Draft().joinReqTeamLv + 1); }
    void OnEvent_JoinReqTeamLevelSliderChange();
    void OnEvent_GuildMarkChangeClick();
    void OnEvent_CreateClick();
    void Refresh();

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    GuildSchema& Draft() const { return *Param()->guildSchema; }
    const char* WhyNot() const;
    void WaitAfterMovingOut();
    void SetOpenType(GuildOpenType type);
    void SetLevel(int32_t level);
    void ForgetName(const char* why);
    void RequestCreateGuild();

    Ref<UIGuildInfo> guildInfo;
    Ref<UIInput> nameInput;
    Ref<UISlider> joinReqTeamLevelSlider;
    Ref<UILabel> labelWait;
    int32_t maxTeamLevel = 99;
    Ptr<UISwitcherByBool> switcherCanBuild, switcherHasWords;
    HouseWords name{HouseWords::Name};
};

}  // namespace game
