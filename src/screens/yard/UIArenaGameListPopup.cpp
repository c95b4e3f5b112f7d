/*
 * Fills two popups with rooms and lets the player narrow and sort them. Show subscribes to an
 * ArenaManager event, each list that comes is turned into rows, and SetRooms hands these to the
 * list and calls Renew. The filter popup works on the same context object that the list's filter
 * and sorter hold, so after a change Renew is enough. OnUpdate runs beside this and turns the
 * manager's delays into the label and the state of the refresh button. The subscriptions hold bare
 * popup pointers, so OnDestroy has to take them back.
 */
#include "screens/yard/UIArenaGameListPopup.h"

#include <algorithm>

#include "arena/net/NetworkService.h"
#include "core/ByItself.h"
#include "engine/object/Members.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIArenaRoomsPopup, stateEmpty, rootChoices, rootHelper, labelRemainRefreshDelay, listRaidGame, switcherRefreshBtn,
        switcherByIsHelper, switcherByNothingLeft)
METHODS(UIArenaRoomsPopup, ShowFilter, ToggleHelper)
MEMBERS(UIArenaGameListPopup, rootOpen)
METHODS(UIArenaGameListPopup, Refresh)
MEMBERS(UIArenaInvitationListPopup, rootRooms)
METHODS(UIArenaInvitationListPopup, Sync, ShowRooms)
MEMBERS(UIArenaGameListFilterPopup, channelTab, rankTab, switcherByHasChannel)
METHODS(UIArenaGameListFilterPopup, ChangeChannelFilter, ChangeRankFilter, ResetFilter, SortAscending, SortDescending, ChangeSorterType)

// ---- what both have ----

void UIArenaRoomsPopup::Begin() {
    // Until the first SetRooms the popup counts as empty, with nothing to choose.
    game::Show(stateEmpty, true);
    game::Show(rootChoices, false);
    Switch(switcherByIsHelper, false);
    Switch(switcherByNothingLeft, false);
    if (!listRaidGame) return;
    // Both lambdas share ownership of the one context, so later edits reach them without being set
    // again. Putting another object into _filter after this would leave the list with the old one.
    listRaidGame->customFilter = [filter = _filter](const auto& rooms) { return filter->Filter(rooms); };
    listRaidGame->customSorter = [filter = _filter](auto& rooms) { filter->Sort(rooms); };
}
void UIArenaRoomsPopup::SetRooms(List<Ptr<UIArenaGameListSource>> rooms) {
    game::Show(stateEmpty, rooms.empty());
    game::Show(rootChoices, !rooms.empty());
    game::Show(rootHelper, std::ranges::any_of(rooms, [](const auto& row) { return GameType::IsPvE(row->room.type); }));
    // Rows are created anew for each list and know nothing of the player's choice, so it is
    // carried over before the list gets them.
    for (const auto& room : rooms) room->isHelper = isHelper;
    if (listRaidGame) listRaidGame->SetSourceList(rooms);
    Renew();
    RefreshDepth();  // else the rewards in rows that come now would lie below the sheet
}
void UIArenaRoomsPopup::Renew() {
    if (!listRaidGame) return;
    listRaidGame->Renew();
    // Tells "all filtered out" from "no rooms at all": five sources with none left switch it on,
    // while zero sources leave it off, since stateEmpty covers that.
    Switch(switcherByNothingLeft, !listRaidGame->Sources().empty() && listRaidGame->FilteredSourceCount() == 0);
}
void UIArenaRoomsPopup::OnUpdate() {
    const float delay = RefreshDelay();
    const bool isDated = AgeText() && LastRefresh() > 0;  // away from the yard no list has come yet
    const int32_t age = isDated ? int32_t(GetWorld().Clock().unscaledTime - LastRefresh()) : 0;
    // One number stands for both phases, so that a single comparison finds a change. A delay of
    // 3.7 gives 3; without a delay, age 0 gives -1 and age 12 gives -13. The extra -1 keeps the
    // last part of a second (0.4 gives 0) apart from age 0, else the button would not switch at
    // that moment.
    const int32_t seconds = delay > 0 ? int32_t(delay) : -1 - age;
    // Button and label are touched only when the number changes, not in each frame. The initial
    // INT32_MIN lets the first pass through.
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    Switch(switcherRefreshBtn, delay <= 0);
    String told = Empty;
    if (delay > 0) told = Localizer::LTFormat(DelayText(), seconds);
    else if (isDated) told = Localizer::LTFormat(AgeText(), TimeFormatter::GetSpecifiedTimeString(std::max(age, 1) * 1000, 1));
    Write(labelRemainRefreshDelay, told);
}
// Refresh and Sync ask this before a request. When it returns true the player has already been
// told, so they just stop.
bool UIArenaRoomsPopup::IsTooSoon() const {
    if (RefreshDelay() <= 0) return false;
    UIAlert::Refuse("code.guildsquareview.3");
    return true;
}
void UIArenaRoomsPopup::ToggleHelper() {
    isHelper = !isHelper;
    Switch(switcherByIsHelper, isHelper);
    if (!listRaidGame) return;
    // The flag goes to all sources, also those that the filter hides now, so they are right when a
    // later Renew brings them back.
    for (const auto& room : listRaidGame->Sources()) room->isHelper = isHelper;
    listRaidGame->RefreshAllElems();
}
void UIArenaRoomsPopup::ShowFilter() {
    // The popup may have gone before the filter calls back, hence the Ref that is checked instead
    // of a bare this.
    UIArenaGameListFilterPopup::Show(_filter, [self = Ref<UIArenaRoomsPopup>(this)](bool canRenew) {
        if (canRenew && self) self->Renew();
    });
}

// ---- the yard's ----

void UIArenaGameListPopup::Show(GameCategoryType only) {
    auto* popup = UIPopupBase::Show<UIArenaGameListPopup>("ui/popup/ArenaGameListPopup");
    if (!popup) return;
    popup->Begin();
    game::Show(popup->rootOpen, only != GameCategoryType::Dominion);  // there a room opens on the page beneath
    // Subscribed before the request below, so that its list can't be missed. The popup is also the
    // key by which OnDestroy removes the handler.
    ArenaManager::Instance().OnUpdateGameList.Add(popup, [popup, only](const ArenaManager::Rooms& rooms) {
        List<Ptr<UIArenaGameListSource>> rows = Empty;
        for (const auto& room : rooms)
            if (only == GameCategoryType::None || GameType::GetCategory(room.type) == only)
                rows.push_back(UIArenaGameListSource::Create(room));
        popup->SetRooms(std::move(rows));
    });
    ArenaManager::Instance().RefreshGameList(true);
}
void UIArenaGameListPopup::OnDestroy() {
    if (ArenaManager::HasInstance()) ArenaManager::Instance().OnUpdateGameList.RemoveAllOf(this);
}

// ---- invitations ----

void UIArenaInvitationListPopup::Show() {
    auto* popup = UIPopupBase::Show<UIArenaInvitationListPopup>("ui/popup/ArenaInvitationListPopup");
    if (!popup) return;
    // Makes the filter popup switch its channel part off and ChangeChannelFilter ignore what it is
    // given.
    popup->_filter->hasChannel = false;
    popup->Begin();
    ArenaManager::Instance().OnUpdateInvitationList.Add(popup, [popup] {
        const ByItself happens;
        popup->ShowInvitations();
    });
    // What the manager already holds is shown at once; the handler above shows the list again when
    // it is updated.
    popup->ShowInvitations();
    const GameClient::Glance glance;
    ArenaManager::Instance().SyncInvitation(true);  // hosts may have asked for another power since
}
void UIArenaInvitationListPopup::ShowInvitations() {
    List<Ptr<UIArenaGameListSource>> rows = Empty;
    for (const auto& room : ArenaManager::Instance().InvitationList()) rows.push_back(UIArenaGameListSource::Create(*room));
    SetRooms(std::move(rows));
    game::Show(rootRooms, NetworkServiceManager::Find<NS_Lobby>() != nullptr);  // without a line to the yard nobody knows any
}
void UIArenaInvitationListPopup::ShowRooms() {
    Close();
    UIArenaGameListPopup::Show();
}
void UIArenaInvitationListPopup::OnDestroy() {
    if (ArenaManager::HasInstance()) ArenaManager::Instance().OnUpdateInvitationList.RemoveAllOf(this);
}

// ---- the filter ----

static constexpr const char* AnyRank = "Any";

void UIArenaGameListFilterPopup::Show(const Ptr<ArenaGameListFilterContext>& context, CallbackDelegate callback) {
    auto* popup = UIPopupBase::Show<UIArenaGameListFilterPopup>("ui/popup/ArenaGameListFilterPopup");
    if (!popup) return;
    popup->Init(context, std::move(callback));
    Switch(popup->switcherByHasChannel, context->hasChannel);
    if (popup->channelTab) popup->channelTab->Init(context->channel);
    // Ranks from 1 up name their own tab, so 3 selects "3"; 0 and -1 both select AnyRank.
    if (popup->rankTab) popup->rankTab->Init(context->rank > 0 ? Format("{0}", context->rank) : String(AnyRank));
}
void UIArenaGameListFilterPopup::ChangeChannelFilter(const String& channel) {
    if (!Context() || !Context()->hasChannel) return;
    Context()->channel = channel;
    Changed();
}
void UIArenaGameListFilterPopup::ChangeRankFilter(const String& rank) {
    if (!Context()) return;
    // The text is copied because atoi needs a terminating zero, which a view doesn't promise. "3"
    // gives 3, and text without a leading number gives 0.
    Context()->rank = rank == AnyRank ? -1 : std::atoi(std::string(rank.View()).c_str());
    Changed();
}
void UIArenaGameListFilterPopup::ResetFilter() {
    const bool hasChannel = Context()->hasChannel;
    *Context() = {};
    // Whether there are channels is set by whoever opened the list, not by the player, so it
    // outlives the reset. The assignment above overwrites the object in place, which keeps the
    // list's filter and sorter tied to it.
    Context()->hasChannel = hasChannel;
    Reset();
    if (sortTypeTab) sortTypeTab->Init(Context()->sorterType);
    if (channelTab) channelTab->Init("All");
    if (rankTab) rankTab->Init(AnyRank);
    Changed();
}

}  // namespace game
