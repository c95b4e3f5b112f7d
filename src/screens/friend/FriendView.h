#pragma once

#include "account/social/IChatNotificationAcceptable.h"
#include "data/TimeEventSystem.h"
#include "screens/friend/FriendUtil.h"
#include "screens/friend/UIFriendInfo.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UINpcSpeech;

struct FriendViewParam : ViewParam {
    String startupMode = "Friend";  // a tab's key; while the page is open, empty
};

/// Other companies, as photographs on a line: friends, what they share, who asks, and new faces.
class FriendView : public ViewBaseEx<FriendViewParam>, public IChatNotificationAcceptable {
    COMPONENT(FriendView, ViewBaseEx<FriendViewParam>)
public:
    void OnClickModel();
    void ShowTab(const String& key) { tabMode->SetSourceOnly(key); }
    bool CanShowChatNotifictaion() const override { return true; }

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void CheckWhenBack(Func<void(bool)> callback) override;
    String GetTargetViewContextName() const override { return tabMode ? tabMode->Source() : String(Empty); }

private:
    Ref<UITabString> tabMode;
    Ref<UINpcSpeech> npcSpeech;
};

/// What the four lists have in common.
class FriendViewContext : public ViewContextEx<FriendView, FriendViewParam> {
    COMPONENT(FriendViewContext, ViewContextEx<FriendView, FriendViewParam>)
public:
    void OnChatFriend(const Ptr<UIFriendInfoSource>& source);
    void OnShowTeamDetail(const Ptr<UIFriendInfoSource>& source) { FriendUtil::ShowTeam(source->teamSchema->_id); }
    void MeetOthers() { View()->ShowTab("Recommend"); }

protected:
    using Mode = UIFriendInfoSource::FilterMode;
    /// Those of a cache whom the player knows by `record`; without it all of them. They keep their place while they are read.
    void ShowTeams(UIFriendList& list, const TeamCache::TeamSchemaCache& cache, Mode mode,
                   const Func<Ptr<FriendSchema>(const TeamSchema&)>& record, const Func<void(UIFriendListElem&)>& bind,
                   const FriendFilterContext& order);
    /// Whoever isn't in the chat can't be written to, unless the two have a room already.
    static void AskWhoIsThere(UIFriendList& list, const UIFriendListSorter::Sources& companies);
    static int32_t RankOf(const TeamCache::TeamSchemaCache& cache, const String& teamId);
    /// Asks now and later, whenever the servers have others than the list: somebody may come while it is being read. `isAsking` is the
    /// answer's to clear; after an error nobody asks until the tab is opened again.
    void KeepUp(TeamCache::TeamSchemaCache TeamCache::* list, Func<void()> ask);
    bool isAsking = false;

    using Step = Func<void(const String& teamId, Func<void(bool)> done)>;
    /// Does the same to many, each once the one before has been answered, and tells how often it worked.
    void DoToAll(const List<String>& teamIds, Step step, Func<void(int32_t count)> finished);

private:
    static Routine OneByOne(List<String> teamIds, Step step, Func<void(int32_t)> finished);
};

class FriendViewContextFriend : public FriendViewContext {
    COMPONENT(FriendViewContextFriend, FriendViewContext)
public:
    void SendAllFriendships();
    void ChangeToRemoveMode() { SetMode(Mode::Remove); }
    void CancelRemoveMode() { SetMode(Mode::Send); }
    bool IsParting() const { return _executeMode == Mode::Remove; }
    void AutoRemove();
    void ShowFilterPopup();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override { _filterCtx = std::make_shared<FriendFilterContext>(); }
    void OnEnter() override;

private:
    void SetMode(Mode mode);
    void RefreshList();
    void OnSendFriendship(const Ptr<UIFriendInfoSource>& source);
    void RequestSendFriendships(const List<String>& friendTeamIds);
    void LookAgain();
    void Remove(const List<String>& away);

    Ref<UIFriendList> listFriend;
    Ptr<UISwitcherByBool> switcherByHasFriend, switcherByRemoveMode, switcherCanGreet, switcherSomeStayAway;
    Ref<UILabel> labelFriendNum;
    Mode _executeMode = Mode::Send;
    Ptr<FriendFilterContext> _filterCtx;
};

/// Friends who hunt bring something home for everybody.
class FriendViewContextCommonReward : public FriendViewContext {
    COMPONENT(FriendViewContextCommonReward, FriendViewContext)
public:
    void ReceiveAllFriendCommonRewards();
    void RemoveExpiredRewards();

protected:
    void OnEnter() override;
    void OnExit() override { TimeEventSystem::Attach(Object()).Clear(); }

private:
    using Gifts = List<Ptr<FriendCommonRewardRewardSchema>>;
    void GetFriendCommonRewards(bool force);
    void RefreshList();
    void CountDown();
    void RefreshButtons();
    void OnReceive(const Ptr<UIFriendInfoSource>& source);
    /// Hears false when there is no room, unless the player takes what fits.
    static void PreCheckBagSpace(const Gifts& gifts, Func<void(bool)> callback);
    void RequestReceive(const Gifts& gifts);

    Ref<UIFriendList> listCommonReward;
    Ptr<UISwitcherByBool> switcherByHasReward, switcherCanTake, switcherHasExpired;
    Ref<UILabel> labelCommonRewardNum;
};

class FriendViewContextInviter : public FriendViewContext {
    COMPONENT(FriendViewContextInviter, FriendViewContext)
public:
    void AcceptAllInviters();
    void RejectAllInviters();
    void ShowFilterPopup();

protected:
    void ResetPrivateVariables() override { _filterCtx = nullptr; }
    void OnStartup() override { _filterCtx = std::make_shared<FriendFilterContext>(); }
    void OnEnter() override;

private:
    void RefreshList();
    void RequestGetInviters();

    Ref<UIFriendList> listInviter;
    Ptr<UISwitcherByBool> switcherByHasInviter, switcherHasRoom;
    Ref<UILabel> labelInviterNum;
    Ptr<FriendFilterContext> _filterCtx;
};

/// Others come by as long as one looks.
class FriendViewContextRecommend : public FriendViewContext {
    COMPONENT(FriendViewContextRecommend, FriendViewContext)
public:
    void FindTeam();
    void InviteAllTeam();

protected:
    void OnEnter() override;
    void OnExit() override { TimeEventSystem::Attach(Object()).Clear(); }

private:
    void RefreshList();
    void RefreshTimer();
    void RequestGetRecommendedFriends();

    Ref<UIFriendList> listRecommended;
    Ptr<UISwitcherByBool> switcherByHasRecommended, switcherHasRoom;
    Ref<UILabel> labelRemainedTime;
};

}  // namespace game
