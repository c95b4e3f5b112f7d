/*
 * Drives the friends' screen with its tabs for friends, inviters, recommended companies and shared
 * gifts. On entering, the tabs draw what account and caches already hold or ask the server when
 * that is too old; an answer is stored first and the list then drawn again from the same place.
 * The base class builds the rows in `ShowTeams`, watches for old data in `KeepUp`, and works
 * through many companies in `DoToAll`. Answers can arrive after the player has left, so account
 * and caches are updated regardless, while drawing waits for a living, active tab.
 */
#include "screens/friend/FriendView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/social/FriendDeals.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/UIChat.h"
#include "screens/friend/FriendSequences.h"
#include "screens/friend/UIInviteFriendPopup.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/FriendRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/AskPlayer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UINpcSpeech.h"

namespace game {

MEMBERS(FriendView, tabMode, npcSpeech)
METHODS(FriendView, OnClickModel)
MEMBERS(FriendViewContext)
METHODS(FriendViewContext, MeetOthers)
MEMBERS(FriendViewContextFriend, listFriend, switcherByHasFriend, switcherByRemoveMode, labelFriendNum, switcherCanGreet,
        switcherSomeStayAway)
METHODS(FriendViewContextFriend, SendAllFriendships, ChangeToRemoveMode, CancelRemoveMode, AutoRemove, ShowFilterPopup)
MEMBERS(FriendViewContextCommonReward, listCommonReward, switcherByHasReward, labelCommonRewardNum, switcherCanTake, switcherHasExpired)
METHODS(FriendViewContextCommonReward, ReceiveAllFriendCommonRewards, RemoveExpiredRewards)
MEMBERS(FriendViewContextInviter, listInviter, switcherByHasInviter, switcherHasRoom, labelInviterNum)
METHODS(FriendViewContextInviter, AcceptAllInviters, RejectAllInviters, ShowFilterPopup)
MEMBERS(FriendViewContextRecommend, listRecommended, switcherByHasRecommended, switcherHasRoom, labelRemainedTime)
METHODS(FriendViewContextRecommend, FindTeam, InviteAllTeam)

static const Screen<FriendView> screen({.title = "code.uitopbar.33", .hasPurses = false});

namespace {

TeamCache& Cache() { return *Session::Instance().TeamCache(); }

void Write(const Ref<UILabel>& label, size_t count, int32_t most) {
    if (label) label->SetText(Format("{0}/{1}", int32_t(count), most));
}
/// Before the servers have told it, neither those who are there are seen nor that there is nobody.
void ShowWhether(const Ptr<UISwitcherByBool>& somebody, const TeamCache::TeamSchemaCache& cache) {
    // A sync time of 0 with no teams leaves the switcher as it stood. A single cached team is
    // enough to show the list, even before the first sync.
    if (somebody && (cache.LastDataSyncTime() != 0 || !cache.Datas().empty())) somebody->Switch(!cache.Datas().empty());
}
// Makes a list of ids apart from the cache. Accepting or rejecting takes teams out of that cache
// while `DoToAll` is still walking through the ids.
List<String> IdsOf(const List<Ptr<TeamSchema>>& teams) {
    List<String> ids = Empty;
    for (const auto& team : teams)
        if (team) ids.push_back(team->_id);
    return ids;
}

}  // namespace

// ---- the porch ----

void FriendView::OnStartup() {
    // The number of inviters is the server's, so this works before their teams have been fetched.
    const bool isFirstAtTheDoor = Team().friends.empty() && Cache().InviterTeamsCache.GetDataNumInServer() > 0;
    if (Param()->startupMode == "Friend" && isFirstAtTheDoor) Param()->startupMode = "Inviter";  // nobody can be greeted yet
    // The wish for a tab is used up here, so it can't count twice; `OnCleanup` writes the tab that
    // was open back into the same field.
    if (!Param()->startupMode.empty()) tabMode->Init(std::exchange(Param()->startupMode, Empty));
    if (npcSpeech) npcSpeech->Begin(Localizer::LT("UFriendView_NpcSpeech.Lb"));
    ViewBackgroundManager::Instance().ChangeBackground("Friend", [] {
        const auto place = [](int32_t spot, const Ptr<ActorSchema>& who) {
            ViewBackgroundManager::Instance().CreateActor(spot, who, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
        };
        place(0, RozoAndPetUtil::CreateRozoActorSchema());
        place(1, RozoAndPetUtil::CreatePetActorSchema());
    });
}
void FriendView::OnCleanup() {
    Param()->startupMode = tabMode->Source();  // the page may be made anew by the time he is back
    ViewBackgroundManager::Leave();
}
void FriendView::CheckWhenBack(Func<void(bool)> callback) {
    auto* friends = GetCurrentViewContext<FriendViewContextFriend>();
    // The mode is read before it is cancelled, because the answer depends on it. In remove mode,
    // going back only ends that mode and the callback gets false; the next time it gets true.
    const bool isParting = friends && friends->IsParting();
    if (isParting) friends->CancelRemoveMode();
    callback(!isParting);
}
void FriendView::OnClickModel() { ViewBackgroundManager::Instance().PlayGesture(RozoAndPetUtil::RozoRaceType); }

// ---- lists of companies ----

void FriendViewContext::OnChatFriend(const Ptr<UIFriendInfoSource>& source) {
    if (source->teamSchema) UIChatPopup::ShowPrivate(source->teamSchema->_id);
}

// 0 stands for a company without a rank.
int32_t FriendViewContext::RankOf(const TeamCache::TeamSchemaCache& cache, const String& teamId) {
    const Ptr<RankData> rank = FindRecord(cache.RankDatas, &RankData::teamId, teamId.View());
    return rank ? rank->rank : 0;
}

// Asks again whenever the list has grown old while the tab is open. The cache is reached anew
// through the member pointer at each look. Whoever handles the answer to `ask` has to set
// `isAsking` back to false; otherwise nothing more is asked until the tab is entered again.
void FriendViewContext::KeepUp(TeamCache::TeamSchemaCache TeamCache::* list, Func<void()> ask) {
    isAsking = false;
    const auto look = [this, list, ask = std::move(ask)](uint32_t) {
        // The flag is raised before `ask` runs. The other way round, an answer that came at once
        // would lower it first and leave it raised for good.
        if (Object().IsActive() && !isAsking && (Cache().*list).ShouldSync(Now())) isAsking = true, ask();
    };
    // Each entering comes through here, so the earlier listener has to go, or they would pile up
    // and each would look.
    AccountChanges::Instance().Told.RemoveAllOf(this);
    AccountChanges::Instance().Told.Add(this, look);
    // Looks once right away instead of waiting for the next change; the argument isn't used.
    look(0);
}

// Turns a cache into rows. `record` finds the account's own entry for a team, and a null `record`
// means that none is needed, as with recommended companies.
void FriendViewContext::ShowTeams(UIFriendList& list, const TeamCache::TeamSchemaCache& cache, Mode mode,
                                  const Func<Ptr<FriendSchema>(const TeamSchema&)>& record, const Func<void(UIFriendListElem&)>& bind,
                                  const FriendFilterContext& order) {
    UIFriendListSorter::Sources sources = Empty;
    for (const Ptr<TeamSchema>& team : cache.Datas()) {
        const Ptr<FriendSchema> own = team && record ? record(*team) : nullptr;
        // With a `record` given, a team without an entry gets no row. Somebody who has left the
        // account's list thus disappears even while his team is still cached.
        if (!team || (record && !own)) continue;
        const auto source = std::make_shared<UIFriendInfoSource>();
        source->mode = mode;
        source->friendSchema = own;
        source->teamSchema = team;
        source->actorRank = RankOf(cache, team->_id);
        source->showsLevel = order.sorterType == "Level";
        sources.push_back(source);
    }
    // Handlers and sorter are put in place before `Renew`, so that the rows it makes already have
    // them.
    list.postProcessor = [this, bind](UIFriendListElem& element) {
        element.OnDetail = [this](const auto& source) { OnShowTeamDetail(source); };
        element.OnChat = [this](const auto& source) { OnChatFriend(source); };
        bind(element);
    };
    list.customSorter = UIFriendFilterPopup::Sorter(order);
    list.SetSourceList(sources).Renew();
    // Gets the very sources the rows show, so a late answer can mark them without building the
    // list again.
    AskWhoIsThere(list, sources);
}

// Asks the chat who is online, but only about companies with whom no private room is joined. If
// none remain, no request goes out.
void FriendViewContext::AskWhoIsThere(UIFriendList& list, const UIFriendListSorter::Sources& companies) {
    List<String> rooms = Empty, ids = Empty;
    for (const auto& room : SDK::Chat::GetJoinedRooms(ChatRoomType::Private)) rooms.push_back(room->roomId);
    for (const auto& company : companies)
        if (const String& id = company->teamSchema->_id; !rooms.Contains(SDK::Chat::GetPrivateRoomId(Team()._id, id))) ids.push_back(id);
    if (ids.empty()) return;
    // The list may be gone by the time of the answer, hence the Ref. The companies are held as
    // shared pointers: if the list has moved on to other sources, an old answer merely changes its
    // own.
    SDK::Chat::GetUserInfos(ids, [list = Ref(&list), companies](const List<SDK::GetUserInfosElement>* infos) {
        if (!infos || !list) return;
        for (const auto& company : companies) {
            const auto info = std::ranges::find(*infos, company->teamSchema->_id, &SDK::GetUserInfosElement::userId);
            // Away means that the chat knows the company and says it is offline. Whoever is
            // missing from the answer isn't marked as away.
            company->isAway = info != infos->end() && !info->online;
        }
        list->Refresh();
    });
}

void FriendViewContext::DoToAll(const List<String>& teamIds, Step step, Func<void(int32_t)> finished) {
    GetWorld().Start(*this, OneByOne(teamIds, std::move(step), std::move(finished)));
}
// The parameters are taken by value because the routine outlives the call that starts it;
// references would point to what is gone after the first wait.
Routine FriendViewContext::OneByOne(List<String> teamIds, Step step, Func<void(int32_t)> finished) {
    int32_t count = 0;
    for (const String& id : teamIds) {
        // Three states in one: empty while waiting, then false or true. It is shared with the
        // callback, which can still write into it if the routine has ended before.
        const auto result = std::make_shared<std::optional<bool>>();
        step(id, [result](bool worked) { *result = worked; });
        // The next company's turn comes only after this one has reported, so a step that never
        // calls back would hold up the rest and `finished` too.
        co_await Until([result] { return result->has_value(); });
        // The first star opens the pointer, the second the optional; a bool adds 1 or 0. Reports
        // of true, false, true give 2.
        count += **result;
    }
    finished(count);
}

// ---- friends ----

void FriendViewContextFriend::ResetPrivateVariables() {
    _executeMode = Mode::Send;
    _filterCtx = nullptr;
}
void FriendViewContextFriend::OnEnter() {
    // Always starts in sending mode, and draws the cached friends before `KeepUp` may ask for
    // newer ones.
    SetMode(Mode::Send);
    KeepUp(&TeamCache::FriendTeamsCache, [this] { LookAgain(); });
}
void FriendViewContextFriend::LookAgain() {
    FriendUtil::RequestGetFriends(OwnedCallback<>{this, [this] {
        // The flag falls even while the tab is hidden, so that `KeepUp` can ask again later. Only
        // the drawing is skipped, and entering the tab makes up for that.
        isAsking = false;
        if (Object().IsActive()) RefreshList();
    }});
}
void FriendViewContextFriend::SetMode(Mode mode) {
    // The mode is written into each row's source, so changing it means building the list anew.
    _executeMode = mode;
    if (switcherByRemoveMode) switcherByRemoveMode->Switch(mode == Mode::Remove);
    RefreshList();
}

// Both the button's state and the button's action use this, so the button is lit exactly when
// there is somebody to greet.
static List<String> ThoseToGreet() {
    List<String> ids = Empty;
    for (const auto& own : Team().friends)
        if (own && FriendDeals::CanSendFriendship(*own, Now())) ids.push_back(own->id);
    return ids;
}
/// Friends of a day or two aren't sent away.
static List<String> ThoseWhoStayAway() {
    const int64_t now = Now();
    List<String> away = Empty;
    for (const auto& own : Team().friends) {
        // A friend whose team isn't cached is passed over, since nothing tells when he was last
        // active.
        const Ptr<TeamSchema> team = own ? Cache().FriendTeamsCache.FindData(own->id.View()) : nullptr;
        // Both spans must have passed. With delays of 1 and 7 days, a friend of 3 days who was
        // last active 8 days ago is listed; one of 12 hours isn't, however long he has been away.
        // The first condition matches the check in `RemoveFriendSequence`, which would refuse him
        // anyway.
        if (team && now - own->time >= TeamRows().removeFriendDelay && now - team->lastActiveTime >= TeamRows().autoRemoveFriendDelay)
            away.push_back(own->id);
    }
    return away;
}
void FriendViewContextFriend::RefreshList() {
    const auto& cache = Cache().FriendTeamsCache;
    ShowWhether(switcherByHasFriend, cache);
    Switch(switcherCanGreet, !ThoseToGreet().empty());
    Switch(switcherSomeStayAway, !ThoseWhoStayAway().empty());
    ShowTeams(*listFriend, cache, _executeMode, [](const TeamSchema& team) { return Team().FindFriend(team._id.View()); },
              [this](UIFriendListElem& element) {
        element.OnSend = [this](const auto& source) { OnSendFriendship(source); };
        element.OnRemove = [this](const auto& source) {
            RemoveFriendSequence::Run(source->teamSchema->_id, true, {this, [this](bool worked) {
                if (!worked) return;
                RefreshList();
            }});
        };
    }, *_filterCtx);
    // Before the first sync the cache would say 0; the account's records already give the right
    // number, say 12.
    const size_t count = cache.LastDataSyncTime() != 0 ? cache.Datas().size() : Team().friends.size();  // their faces are on the way
    Write(labelFriendNum, count, TeamRows().CalcMaxFriendNum(Team().level));
}

void FriendViewContextFriend::OnSendFriendship(const Ptr<UIFriendInfoSource>& source) {
    // The record is looked up again, because the row may be older than the account: the friend may
    // have parted since it was drawn.
    const Ptr<FriendSchema> own = Team().FindFriend(source->teamSchema->_id.View());
    if (!own) return;
    if (FriendDeals::CanSendFriendship(*own, Now())) RequestSendFriendships({own->id});
    else UIAlert::Refuse("code.friendviewcontextfriend.5");
}
void FriendViewContextFriend::SendAllFriendships() {
    const List<String> ids = ThoseToGreet();
    if (ids.empty()) UIAlert::Refuse("code.friendviewcontextfriend.4");
    else RequestSendFriendships(ids);
}
void FriendViewContextFriend::RequestSendFriendships(const List<String>& friendTeamIds) {
    // Nothing changes in the account until the server agrees. The same ids that were sent are then
    // marked with the server's time, and if it refuses, the friends are fetched anew.
    AskServer<GameRequest::SendFriendships>({friendTeamIds}, [friendTeamIds, tab = Ref<FriendViewContextFriend>(this)](const auto&) {
        FriendDeals::SendFriendships(Team(), friendTeamIds, GameClient::Instance().LastTimestamp());
        UIAlert::Tell("code.friendviewcontextfriend.6", int32_t(friendTeamIds.size()));
        if (tab && tab->Object().IsActive()) tab->RefreshList();
    }, [tab = Ref<FriendViewContextFriend>(this)] {  // somebody has parted meanwhile
        if (tab) tab->LookAgain();
    });
}

void FriendViewContextFriend::AutoRemove() {
    // The list is fixed before the question is put, so a yes applies to those who were away at
    // that moment.
    const List<String> away = ThoseWhoStayAway();
    if (away.empty()) return UIAlert::Refuse("ui.friend.nobodyaway");
    const String since = TimeFormatter::GetSpecifiedTimeString(TeamRows().autoRemoveFriendDelay, 1);
    AskPlayer(*this, Localizer::LTFormat("code.friendviewcontextfriend.1", since), [this, away] { Remove(away); });
}
void FriendViewContextFriend::Remove(const List<String>& away) {
    // Each removal runs quietly, and the player hears one sum at the end. Removals that fail
    // aren't counted.
    DoToAll(away, [](const String& id, Func<void(bool)> done) { RemoveFriendSequence::Run(id, false, std::move(done)); },
            [this](int32_t count) {
        if (count < 1) return UIAlert::Refuse("code.friendviewcontextfriend.3");
        UIAlert::Tell("code.friendviewcontextfriend.2", count);
        RefreshList();
    });
}
void FriendViewContextFriend::ShowFilterPopup() {
    UIFriendFilterPopup::Show(_filterCtx, OwnedCallback<bool>{this, [this](bool canRenew) {
        if (!canRenew) return;
        listFriend->Clear();  // another order is read from its first
        RefreshList();
    }});
}

// ---- who asks ----

void FriendViewContextInviter::OnEnter() {
    RefreshList();
    // Comes after the first drawing, so cached inviters are visible while newer ones are on their
    // way.
    KeepUp(&TeamCache::InviterTeamsCache, [this] { RequestGetInviters(); });
}
void FriendViewContextInviter::RefreshList() {
    const auto& cache = Cache().InviterTeamsCache;
    ShowWhether(switcherByHasInviter, cache);
    Switch(switcherHasRoom, !FriendDeals::IsFull(Team()));
    // Makes a handler out of either `Run` function, since accepting and rejecting have the same
    // signature and both redraw only after success.
    const auto answer = [this](auto run) {
        return [this, run](const Ptr<UIFriendInfoSource>& source) {
            run(source->teamSchema->_id, true, RequestSequence::ResultCallback{this, [this](bool worked) {
                if (!worked) return;
                RefreshList();
            }});
        };
    };
    ShowTeams(*listInviter, cache, Mode::Invite, [](const TeamSchema& team) { return Team().FindInviter(team._id.View()); },
              [answer](UIFriendListElem& element) {
        element.OnAccept = answer(AcceptFriendInvitationSequence::Run);
        element.OnReject = answer(RejectFriendInvitationSequence::Run);
    }, *_filterCtx);
    Write(labelInviterNum, cache.Datas().size(), TeamRows().maxInviterNum);
}
void FriendViewContextInviter::RequestGetInviters() {
    AskServer<GameRequest::GetInviters>({}, [tab = Ref<FriendViewContextInviter>(this)](const auto& answer) {
        // The new inviters are stored before the pruning, so that those who are friends by now are
        // dropped from this list and not just from the old one.
        Team().inviters = answer.inviters;
        FriendUtil::ForgetThoseWhoAreFriends();
        FriendUtil::Keep(Cache().InviterTeamsCache, answer, GameClient::Instance().LastTimestamp());
        // Everything above is kept even if the tab is gone; from here on it is about the tab
        // itself.
        if (!tab) return;
        tab->isAsking = false;
        if (tab->Object().IsActive()) tab->RefreshList();
    });
}
void FriendViewContextInviter::AcceptAllInviters() {
    DoToAll(IdsOf(Cache().InviterTeamsCache.Datas()), [](const String& id, Func<void(bool)> done) {
        AcceptFriendInvitationSequence::Run(id, false, std::move(done));
    }, [this](int32_t count) {
        if (count < 1) UIAlert::Refuse("code.friendviewcontextinviter.2");
        else UIAlert::Tell("code.friendviewcontextinviter.1", count);
        // When nobody was accepted nothing has changed, and the list stays as it is.
        if (count > 0) RefreshList();
    });
}
void FriendViewContextInviter::RejectAllInviters() {
    DoToAll(IdsOf(Cache().InviterTeamsCache.Datas()), [](const String& id, Func<void(bool)> done) {
        RejectFriendInvitationSequence::Run(id, false, std::move(done));
    }, [this](int32_t count) {
        UIAlert::Show(Localizer::LT(count < 1 ? "code.friendviewcontextinviter.4" : "code.friendviewcontextinviter.3"), count < 1);
        if (count > 0) RefreshList();
    });
}
void FriendViewContextInviter::ShowFilterPopup() {
    UIFriendFilterPopup::Show(_filterCtx, OwnedCallback<bool>{this, [this](bool canRenew) {
        if (!canRenew) return;
        listInviter->Clear();
        RefreshList();
    }});
}

// ---- new faces ----

void FriendViewContextRecommend::OnEnter() {
    RefreshList();
    // Stands in until `RefreshTimer` has a time to show. This tab renews itself by that timer and
    // not through `KeepUp`.
    if (labelRemainedTime) labelRemainedTime->SetText(Localizer::LT("code.friendviewcontextrecommend.1"));
    if (Cache().RecommendedFriendTeamsCache.ShouldSync(Now())) RequestGetRecommendedFriends();
    else RefreshTimer();
}
void FriendViewContextRecommend::RefreshList() {
    const auto& cache = Cache().RecommendedFriendTeamsCache;
    ShowWhether(switcherByHasRecommended, cache);
    Switch(switcherHasRoom, !FriendDeals::IsFull(Team()));
    // New faces have no record in the account, so `record` is null and every cached team gets a
    // row. The order is the default one, as this tab has no filter.
    ShowTeams(*listRecommended, cache, Mode::Recommend, nullptr, [this](UIFriendListElem& element) {
        element.OnInvite = [this](const Ptr<UIFriendInfoSource>& source) {
            InviteFriendSequence::Run(source->teamSchema->_id, true, {this, [this](bool worked) {
                if (worked) RefreshList();
            }});
        };
    }, {});
}
void FriendViewContextRecommend::RequestGetRecommendedFriends() {
    AskServer<GameRequest::GetRecommendedFriends>({}, [tab = Ref<FriendViewContextRecommend>(this)](const auto& answer) {
        // Has to come before `RefreshTimer`, which counts from the sync time that is stored here.
        FriendUtil::Keep(Cache().RecommendedFriendTeamsCache, answer, GameClient::Instance().LastTimestamp());
        if (tab && tab->Object().IsActive()) {
            tab->RefreshList();
            tab->RefreshTimer();
        }
    });
}
/// The next ones come when these are old.
void FriendViewContextRecommend::RefreshTimer() {
    TimeEventSystem& events = TimeEventSystem::Attach(Object());
    // Drops the earlier countdown, so that two never run side by side and ask twice.
    events.Clear();
    // The moment of the last sync plus the interval, less the present: synced at 1000 with an
    // interval of 600, at 1450 there are 150 left.
    const int64_t left = Cache().RecommendedFriendTeamsCache.LastDataSyncTime() + TeamRows().recommendFriendRefreshInterval - Now();
    events.SetTimeout("RefreshRecommendedFriends", TimeEventPriority::High, left)
        .SetOnUpdate([this](int64_t remaining) {
        if (labelRemainedTime)
            labelRemainedTime->SetText(
                Localizer::LTFormat("code.friendviewcontextrecommend.4", TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) {
        const GameClient::Glance glance;  // nobody has asked for them
        RequestGetRecommendedFriends();
        // This timer is done; the next one is set by `RefreshTimer` when the answer arrives and
        // the tab is active.
        return TimeEventOnTimeResult::StopRunning;
    });
}
void FriendViewContextRecommend::FindTeam() { UIInviteFriendPopup::Show(); }
void FriendViewContextRecommend::InviteAllTeam() {
    DoToAll(IdsOf(Cache().RecommendedFriendTeamsCache.Datas()),
            [](const String& id, Func<void(bool)> done) { InviteFriendSequence::Run(id, false, std::move(done)); }, [this](int32_t count) {
        if (count < 1) UIAlert::Refuse("code.friendviewcontextrecommend.3");
        else UIAlert::Tell("code.friendviewcontextrecommend.2", count);
        RefreshList();
    });
}

// ---- what friends share ----

void FriendViewContextCommonReward::OnEnter() {
    // Friends come first if their teams are old, because `RefreshList` gives a gift a row only
    // when it finds the giver's team in that cache.
    if (Cache().FriendTeamsCache.ShouldSync(Now()))
        FriendUtil::RequestGetFriends(OwnedCallback<>{this, [this] { GetFriendCommonRewards(false); }});
    else GetFriendCommonRewards(false);
}
void FriendViewContextCommonReward::GetFriendCommonRewards(bool force) {
    TeamCache& cache = Cache();
    // Draws what is there unless it is forced, something new has been announced, or the delay is
    // over. With a delay of 60, a last request 30 ago only draws, and so does one exactly 60 ago;
    // at 61 the server is asked.
    if (!force && !cache.CanGetFriendCommonReward && Now() - cache.LastGetFriendCommonRewardsTime <= TeamRows().getFriendCommonRewardDelay)
        return RefreshList();
    AskServer<GameRequest::GetFriendCommonRewards>({}, [tab = Ref<FriendViewContextCommonReward>(this)](const auto& answer) {
        // A null list means no news: the gifts stay, and the time isn't moved, so the next look
        // may ask again.
        if (!answer.rewards.IsNull()) {
            Cache().LastGetFriendCommonRewardsTime = GameClient::Instance().LastTimestamp();
            Team().friendCommonRewardRewards = answer.rewards;
        }
        if (tab && tab->Object().IsActive()) tab->RefreshList();
    });
}

void FriendViewContextCommonReward::RefreshList() {
    // The announcement is taken back once the gifts are drawn; `GetFriendCommonRewards` has read
    // it by then.
    Cache().CanGetFriendCommonReward = false;
    const Gifts& gifts = Team().friendCommonRewardRewards;
    if (switcherByHasReward) switcherByHasReward->Switch(!gifts.empty());
    UIFriendListSorter::Sources sources = Empty;
    for (const auto& gift : gifts) {
        const Ptr<TeamSchema> team = Cache().FriendTeamsCache.FindData(gift->friendId.View());
        const Ptr<FriendSchema> own = Team().FindFriend(gift->friendId.View());
        // A row needs both the giver's team and the friend's record. The number written below
        // counts all gifts, with or without a row.
        if (team && own)
            sources.push_back(std::make_shared<UIFriendInfoSource>(
                UIFriendInfoSource{Mode::Reward, own, team, gift, RankOf(Cache().FriendTeamsCache, team->_id)}));
    }
    listCommonReward->postProcessor = [this](UIFriendListElem& element) {
        element.OnDetail = [this](const auto& source) { OnShowTeamDetail(source); };
        element.OnChat = [this](const auto& source) { OnChatFriend(source); };
        element.OnReward = [this](const auto& source) { OnReceive(source); };
    };
    listCommonReward->SetSourceList(sources).Renew();
    Write(labelCommonRewardNum, gifts.size(), TeamRows().maxFriendCommonRewardCount);
    RefreshButtons();
    // Comes after `Renew`, as it walks through the rows that are shown.
    CountDown();
}

// The last moment already counts as expired, in step with `CountDown`, which sets no timer at
// zero.
static bool IsExpired(const Ptr<FriendCommonRewardRewardSchema>& gift) { return Now() >= gift->expireTime; }
void FriendViewContextCommonReward::RefreshButtons() {
    const Gifts& gifts = Team().friendCommonRewardRewards;
    // The expired ones are struck from `due` and not from the account's list, where the second
    // switcher still has to find them.
    Gifts due = gifts;
    std::erase_if(due, IsExpired);
    Switch(switcherCanTake, !due.empty() && FriendUtil::HasRoomFor(due));
    Switch(switcherHasExpired, std::ranges::any_of(gifts, IsExpired));
}

void FriendViewContextCommonReward::CountDown() {
    TimeEventSystem& events = TimeEventSystem::Attach(Object());
    // The rows may show other gifts than last time, so the old timers go before new ones are set.
    events.Clear();
    for (UIFriendListElem* element : listCommonReward->ContElems()) {
        if (!element || !element->Source()) continue;
        const auto& gift = *element->Source()->friendCommonRewardRewardSchema;
        const int64_t left = gift.expireTime - Now();
        // Set before the check below, so that expired rows get their label too, though no timer
        // follows.
        element->SetRemainedTimeLabel(left);
        if (left <= 0) continue;
        // A row can be gone before its timer ends, so the timer asks the Ref each time.
        const Ref<UIFriendListElem> shown(element);
        // The gift's id makes the name unique, which keeps the timers of several rows apart.
        events.SetTimeout(Format("RemainedTime_{0}", gift.id), TimeEventPriority::High, left)
            .SetOnUpdate([shown](int64_t remaining) {
            if (shown) shown->SetRemainedTimeLabel(remaining);
        }).SetOnTime([this, shown](int64_t) {
            if (shown) shown->Refresh();
            // One more gift has expired: there may be nothing left to take, and there is now
            // something to sweep away.
            RefreshButtons();
            return TimeEventOnTimeResult::StopRunning;
        });
    }
}

void FriendViewContextCommonReward::OnReceive(const Ptr<UIFriendInfoSource>& source) {
    const auto& gift = source->friendCommonRewardRewardSchema;
    if (!gift) return;
    // Checked again at the tap, since the row may have been drawn while the gift was still good.
    if (IsExpired(gift)) return UIAlert::Refuse("code.friendviewcontextcommonreward.5");
    // The lambda holds its own pointer to the gift, which stays valid if the list is replaced
    // while a popup is open.
    PreCheckBagSpace({gift}, OwnedCallback<bool>{this, [this, gift](bool fits) {
        if (fits) RequestReceive({gift});
    }});
}
void FriendViewContextCommonReward::ReceiveAllFriendCommonRewards() {
    if (Team().friendCommonRewardRewards.empty()) return UIAlert::Refuse("code.friendviewcontextcommonreward.3");
    Gifts due = Empty;
    for (const auto& gift : Team().friendCommonRewardRewards)
        if (!IsExpired(gift)) due.push_back(gift);
    // Having no gifts and having only expired ones are told apart, each with its own message.
    if (due.empty()) return UIAlert::Refuse("code.friendviewcontextcommonreward.4");
    PreCheckBagSpace(due, OwnedCallback<bool>{this, [this, due](bool fits) {
        if (fits) RequestReceive(due);
    }});
}

// Decides whether the request may go out, and answers through `callback` since a popup may have to
// be waited for. The two numbers below are the same as in `FriendUtil::MostIn` and have to change
// together with them.
void FriendViewContextCommonReward::PreCheckBagSpace(const Gifts& gifts, Func<void(bool)> callback) {
    constexpr int32_t Raid = 2, WorldBoss = 4;
    List<Ptr<RewardGenData>> most = Empty;
    for (const auto& gift : gifts) {
        const int32_t category = gift->gameType >> 24;
        // One gift of another category turns down the whole batch. `MostIn` finds nothing in such
        // a gift, and an empty list would look as if it fitted.
        if (category != Raid && category != WorldBoss) return callback(false);
        for (const auto& gen : FriendUtil::MostIn(*gift)) most.push_back(gen);
    }
    GameResources overflow;
    if (ViewCommonUtil::CheckBagSpace(most, overflow)) return callback(true);
    using Popup = GameResourceNotAppliablePopupUtil;
    // Overflow in the inventory is the one result that still lets the gifts be taken; any other
    // ends with false.
    Popup::Show(overflow, Popup::RewardOption::CanBattle,
                [callback](Popup::Result result) { callback(result == Popup::Result::OverflowInventory); });
}

void FriendViewContextCommonReward::RequestReceive(const Gifts& gifts) {
    List<String> ids = Empty;
    // Gifts are remembered by id, because the account's list may be replaced before the answer
    // comes and the pointers would then no longer match.
    for (const auto& gift : gifts) ids.push_back(gift->id);
    const auto tab = Ref<FriendViewContextCommonReward>(this);
    AskServer<GameRequest::ReceiveFriendCommonRewards>({ids}, [ids, tab](const auto& answer) {
        // Taken gifts leave the list before the answer is applied, so they are gone even when that
        // fails and the function returns early.
        std::erase_if(Team().friendCommonRewardRewards, [&](const auto& gift) { return ids.Contains(gift->id); });
        if (!ApplyAnswer(answer, FriendDeals::ReceiveShared()).isApplied) return;
        GameResources shown = Empty;
        // Equal things from both lists are merged into one entry. Experience and Gotcha entries
        // are left out of the popup only; the answer has been applied in full above.
        for (const auto& thing :
             GameResourceDataUtil::MergeGameResources(GameResourceDataSet().Add(answer.rewards).Add(answer.gotchaRewards).ToList()))
            if (!GameResourceDataUtil::IsExpType(thing->type) && thing->type != int32_t(GameResourceType::Gotcha)) shown.push_back(thing);
        UIRewardPopup::Show(Localizer::LT("code.friendviewcontextcommonreward.2"), shown,
                            [](UIPopupResult) { UIRewardPopupUtil::ShowHeroesNext(); });
        if (tab && tab->Object().IsActive()) tab->RefreshList();
    }, [tab] {
        // Some have gone meanwhile: the player is told, and sees what is left.
        if (GameClient::Instance().LastErrMsg() == "Friend_InvalidCommonRewards" && tab && tab->Object().IsActive())
            tab->GetFriendCommonRewards(true);
    });
}

void FriendViewContextCommonReward::RemoveExpiredRewards() {
    const Gifts& gifts = Team().friendCommonRewardRewards;
    if (gifts.empty()) return UIAlert::Refuse("code.friendviewcontextcommonreward.3");
    // Spares the server a request that would change nothing.
    if (std::ranges::none_of(gifts, IsExpired)) return UIAlert::Refuse("code.friendviewcontextcommonreward.6");
    AskServer<GameRequest::RemoveExpiredFriendCommonRewards>({}, [tab = Ref<FriendViewContextCommonReward>(this)](const auto& answer) {
        Gifts& gifts = Team().friendCommonRewardRewards;
        // Swept and counted before the server's list takes over, because the message needs the
        // number: of 5 gifts with 2 expired it tells 2, whatever the new list holds. If the answer
        // brings no list, this sweep is what remains.
        const auto swept = std::erase_if(gifts, IsExpired);
        if (!answer.rewards.IsNull()) gifts = answer.rewards;  // others may have come meanwhile
        UIAlert::Tell("code.friendviewcontextcommonreward.7", int32_t(swept));
        if (tab && tab->Object().IsActive()) tab->RefreshList();
    });
}

}  // namespace game
