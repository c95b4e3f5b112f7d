#pragma once

#include "account/team/TeamCache.h"
#include "data/ArenaGameRecords.h"
#include "server/requests/ArenaRequests.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UIInput;
class UILabel;
}  // namespace engine

namespace game {

class NS_Arena;
class UIActorInfo;
class UITeamInfo;
struct ArenaRule;

/// A company that may be asked to come.
struct UIArenaInviteUserListElemSource {
    Ptr<Arena_GameInfo> gameInfo;
    Ptr<TeamSchema> teamSchema;
};
class UIArenaInviteUserListElem : public UIInfo<UIArenaInviteUserListElemSource> {
    COMPONENT(UIArenaInviteUserListElem, UIInfo<UIArenaInviteUserListElemSource>)
public:
    Ptr<UISwitcherByBool> switcherByIsBtnOn, switcherIsInvited, switcherIsHere;
    Ptr<UISwitcherByBool> switcherIsHeroHere;  // a hero of theirs, hired, and not they themselves

protected:
    void OnRefresh() override;

private:
    Ref<UITeamInfo> teamInfo;
};
class UIArenaInviteUserList : public UIList<UIArenaInviteUserListElem, UIArenaInviteUserListElemSource> {
    COMPONENT(UIArenaInviteUserList, UIList<UIArenaInviteUserListElem, UIArenaInviteUserListElemSource>)
};

/// A hero who may come along without his company: one more of one's own, or somebody's for hire.
struct UIArenaInviteUserBotListElemSource {
    Ptr<Arena_GameInfo> gameInfo;
    Ptr<TeamSchema> teamSchema;
    Ptr<ActorSchema> actorSchema;
    /// Buttons; 0 for one's own, and where nobody is paid.
    int32_t Price() const;
};
class UIArenaInviteUserBotListElem : public UIInfo<UIArenaInviteUserBotListElemSource> {
    COMPONENT(UIArenaInviteUserBotListElem, UIInfo<UIArenaInviteUserBotListElemSource>)
public:
    Ptr<UISwitcherByBool> switcherByIsBtnOn, switcherComesAlong, switcherHasDouble;
    Ptr<UISwitcherByBool> switcherIsWelcome;  // nothing but Buttons may be missing
    /// Red when the purse doesn't hold it, with all who are hired already.
    void ShowPrice(bool canPay);

protected:
    void OnRefresh() override;

private:
    Ref<UITeamInfo> teamInfo;
    Ref<UIActorInfo> actorInfo;
    Ref<UILabel> labelGoldCost;
    Ptr<UISwitcherByBool> switcherByIsFree;
    bool _canPay = true;  // is told before the row is drawn
};
class UIArenaInviteUserBotList : public UIList<UIArenaInviteUserBotListElem, UIArenaInviteUserBotListElemSource> {
    COMPONENT(UIArenaInviteUserBotList, UIList<UIArenaInviteUserBotListElem, UIArenaInviteUserBotListElemSource>)
};

/// Fills the free places of a room: with people who are asked to come, and with heroes who come at once.
///
/// It never changes the room: that comes back as news from its server, by which the entries are tested again.
class UIArenaInvitePopup : public UIPopupBase {
    COMPONENT(UIArenaInvitePopup, UIPopupBase)
public:
    /// With a bot company's id, one more hero for that one.
    static UIArenaInvitePopup* Show(const Ptr<Arena_GameInfo>& gameInfo, const String& targetTeamId);

    void ChangeTab(const String& tabName);
    void OnSelectedUser(UIArenaInviteUserListElem& row);
    void OnSelectedHero(UIArenaInviteUserBotListElem& row);
    void OnTyped();
    void FindDirectUser();

protected:
    void OnDestroy() override;

private:
    using Answer = GameRequest::GetArenaUserInfos::ResponseData;
    NS_Arena* Line() const;
    const ArenaRule& Rule() const;
    bool IsSolo() const;
    int32_t GetRemainedEntryNum() const;

    // ---- people ----
    void ShowFriends();
    void ShowRecentMet();
    void ShowGuildMembers();
    using KnownTeams = TeamCache::ArenaTeamSchemaCache TeamCache::*;
    void ShowKnown(KnownTeams known, const List<String>& teamIds);
    void Ask(const List<String>& teamIds, Func<void(const Answer&)> then);
    void ShowTeams(const List<Ptr<TeamSchema>>& teams);
    String Typed() const;
    /// Null: she may be asked. Otherwise the words for why not.
    String WhyNot(const TeamSchema& team) const;

    // ---- heroes ----
    String OwnWithRoom() const;
    void ShowOwnHeroes();
    void ShowHired();
    void ShowHeroes(const List<Ptr<TeamSchema>>& teams);
    String WhyNot(const UIArenaInviteUserBotListElemSource& hero) const;
    bool CanPay(const UIArenaInviteUserBotListElemSource& hero) const;
    void Added(const UIArenaInviteUserBotListElemSource& hero);

    /// Nothing but words.
    void Lock(const String& why);
    void Refresh();
    static void ClearBotCache();

    Ref<UITabString> tab;
    Ptr<UISwitcherByString> switcherByTab;
    Ptr<UISwitcherByBool> switcherIsOpen;  // otherwise the reason stands there
    Ref<UILabel> labelLockReason;
    Ref<UIArenaInviteUserList> listUsers;
    Ref<UIArenaInviteUserBotList> listHeroes;
    Ref<UIInput> inputDirectUserName;
    Ptr<UISwitcherByBool> switcherHasName;

    Ptr<Arena_GameInfo> _gameInfo;
    String _targetTeamId, curTab;
    List<String> _invitedTeamNames = Empty;
    List<String> possible;  // who may be asked, by the present tab's answer; null: everybody
    Dict<String, List<String>> possibleByTab = Empty;
    List<String> _guildMembers;  // null: not asked yet
};

}  // namespace game
