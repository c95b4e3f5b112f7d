/*
 * Lets the player look for a house to join: recommended houses, invitations, search by name, and
 * the application that is still open. GuildJoinView holds the tabs, the greeting and the
 * application, and asks the server regularly whether the house has answered.
 * GuildJoinViewContextJoin shows the doors of one tab and carries out visiting, joining, accepting
 * and rejecting at the chosen one. The lists live in the view's parameter, so they outlast a
 * change of tab. Answers from the server update the local team record first, and then the doors
 * and the application are drawn from it. Callbacks that can outlive the view hold it through Ref
 * and check it.
 */
#include "screens/guild/GuildJoinView.h"

#include <algorithm>
#include <cmath>

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/World.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UIInput.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/parts/flow/RequestSequence.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildRequests.h"
#include "showcase/UIModelViewer.h"
#include "text/TimeFormatter.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"
#include "ui/UINpcSpeech.h"

namespace game {

MEMBERS(GuildJoinView, modelViewer, npcSpeech, menuTab, applicationGuildInfo)
METHODS(GuildJoinView, OnEvent_TabClick, OnEvent_ModelClick, OnEvent_ApplicationCancelClick)
MEMBERS(GuildJoinViewContext)
MEMBERS(GuildJoinViewContextJoin, guildList, searchInput, isInvitedMode, refreshCooldownLabel, objCooldown, objRefresh, objHasMore,
        infoChosen, refreshCooldownSeconds, searchCooldownSeconds, listEmptyGadget, searchEmptyGadget, housedGadget, switcherCanSearch)
MAY_LACK(GuildJoinViewContextJoin, searchInput, refreshCooldownLabel, objCooldown, objRefresh, switcherCanSearch)
METHODS(GuildJoinViewContextJoin, ShowOpenHouses, ShowCreation, OnEvent_ListRefreshClick, OnEvent_SearchClick, OnEvent_SearchTextChange,
        OnSelect, OnPrevPage, OnNextPage, OnEvent_VisitClick, OnEvent_JoinClick, OnEvent_AcceptClick, OnEvent_RejectClick)

static const Screen<GuildJoinView> screen({.title = "code.uitopbar.21", .hasPurses = false});

namespace {

// Serves both as the key of the tab that ShowCreation selects and as the context name that Welcome
// looks for, so the two must stay the same.
constexpr const char* Create = "Create";
// Judges by whether the id is a valid one, so an empty or null id counts as having no house.
bool HasHouse() { return GuildApi::IsValidObjectId(Team().guildId.View()); }

void TellThenEnter(const char* key) {
    // The player enters once he has answered the notice, whatever button he used. Nothing here
    // needs the view, so this works even if it has closed meanwhile.
    UINoticePopup::Show(Localizer::LT(key), [](UIPopupResult) { GuildViewUtil::EnterNewHouse(); });
}

}  // namespace

// ---- the street ----

void GuildJoinView::OnStartup() {
    if (applicationGuildInfo) applicationGuildInfo->Object().SetActive(false);
    // Forgets which house was already announced, so a fresh start of the view can tell about it
    // again.
    toldHome = Empty;
    // Removed before it is added, so starting the view again doesn't leave two listeners that
    // would each react to one message.
    ChatDirectMessage::atDoor.RemoveAllOf(this);
    ChatDirectMessage::atDoor.Add(this, [this](ChatDirectMessage::MessageType what) {
        if (!IsStarted()) return;
        if (what == ChatDirectMessage::MessageType::HouseAnswer) return HearAnswer();
        // News other than a house's answer makes the stored invitations stale. They are thrown
        // away, so the tab asks the server again when it is next entered. If the player is in that
        // tab now, it is entered anew at once.
        Param()->invitedContextData = {};
        if (Param()->contextName == "Invited") return GetCurrentViewContext<ViewContext>()->Enter();
        const GameClient::Glance glance;
        HearAnswer();  // he may stand at that very door
    });
    // Without a wanted tab the view starts with the recommended houses.
    menuTab->Init(Param()->contextName.empty() ? String("Recommend") : Param()->contextName);
    UpdateApplicationGuild();
}
void GuildJoinView::OnContextEntered(ViewContext& context) {
    Welcome(context);
    UpdateApplicationGuild();
}
void GuildJoinView::Welcome(const ViewContext& context) {
    // The first condition that holds decides the speech. A player with a house hears "housed" on
    // the creation tab and on an empty invitation tab. On the recommended tab, invitations are
    // pointed out only to those without a house; the rest hear the usual greeting.
    const bool isUninvited = context.GetName() == "Invited" && Team().guildInv.empty(), isNew = context.GetName() == Create;
    const bool isInvited = context.GetName() == "Recommend" && !Team().guildInv.empty() && !HasHouse();
    if (npcSpeech)
        npcSpeech->Begin(Localizer::LT((isNew || isUninvited) && HasHouse() ? "ui.guild.speech.housed"
                                       : isNew                              ? "ui.guild.speech.found"
                                       : isUninvited                        ? "ui.guild.speech.uninvited"
                                       : isInvited                          ? "ui.guild.speech.invited"
                                                                            : "UGuildJoinView_NpcSpeech.Lb"));
}
void GuildJoinView::ShowCreation() {
    menuTab->Select([](const String& key) { return key == Create; });
}
void GuildJoinView::ShowOpenHouses() {
    menuTab->Select([](const String& key) { return key == "Recommend"; });
}
void GuildJoinView::OnEvent_ModelClick() {
    if (modelViewer) modelViewer->ChangeCharacterState("action2");
}

void GuildJoinView::ShowApplication(const Ptr<GuildSchema>& guild) {
    // Remembered for two reasons: UpdateApplicationGuild needn't ask for the same house again, and
    // HearAnswer can tell that an application was open before the synchronisation.
    _applicationGuildSource = guild;
    applicationGuildInfo->Object().SetActive(guild != nullptr);
    if (guild) applicationGuildInfo->SetSource(guild);
}
// Brings the application box in line with the team's `guildApplId`. No valid id hides it, a house
// already at hand is shown directly, and otherwise the server is asked for it.
void GuildJoinView::UpdateApplicationGuild() {
    constexpr int32_t UpdateApplication = 0;
    // One request at a time. Calls made while it runs are dropped.
    if (!applicationGuildInfo || _isFetchingApplicationGuild) return;
    const String& wanted = Team().guildApplId;
    if (!GuildApi::IsValidObjectId(wanted.View())) return ShowApplication(nullptr);
    if (_applicationGuildSource && _applicationGuildSource->_id == wanted) return ShowApplication(_applicationGuildSource);
    _isFetchingApplicationGuild = true;
    // Used for success and failure alike, because the flag must be cleared either way or the
    // application would never be looked up again. The request isn't bound to the view, hence the
    // check of `self`.
    const auto show = [self = Ref(this)](const Ptr<GuildSchema>& found) {
        if (!self) return;
        self->_isFetchingApplicationGuild = false;
        self->ShowApplication(found);
    };
    AskServer<GameRequest::FindGuildById>({wanted, UpdateApplication}, [show](const auto& answer) {
        // An answer without a house means it no longer exists, so the application is struck from
        // the team record, even if the view is gone. When the request itself fails the id stays,
        // and a later call asks again.
        if (!answer.guild) {
            Team().guildApplId = nullptr;
            UIAlert::Refuse("code.guildview.6");
        }
        show(answer.guild);
    }, [show] { show(nullptr); });
}
/// The house answers while the player stands here.
void GuildJoinView::OnUpdate() {
    constexpr double Pause = 10;  // seconds
    ViewBaseEx<GuildJoinViewParam>::OnUpdate();
    // Without an open application there is no answer to wait for, and the server is left in peace.
    if (!GuildApi::IsValidObjectId(Team().guildApplId.View())) return;
    const double now = GetWorld().Clock().unscaledTime;
    if (now - lastLook < Pause) return;
    const GameClient::Glance glance;
    HearAnswer();
}
void GuildJoinView::HearAnswer() {
    // Set before the request and not on its answer, so a slow server doesn't get a new one in each
    // frame. A look caused by a message also puts off the next regular one by the full pause.
    lastLook = GetWorld().Clock().unscaledTime;
    GuildRequestUtil::RequestSync(GuildSyncUnit::Team, [self = Ref(this)](GuildRequestUtil::GuildSyncResult result) {
        if (!self || !self->IsStarted() || result != GuildRequestUtil::GuildSyncResult::Success) return;
        if (HasHouse()) {
            const ByItself happens;
            // The exchange stores the house's id and returns the one told before. The first time
            // they differ and the notice appears; the next synchronisation finds them equal and
            // stays silent.
            if (std::exchange(self->toldHome, Team().guildId) != Team().guildId) TellThenEnter("code.guildviewcontext.8");
            return;
        }
        // The synchronisation has brought no house and taken the application away, although one
        // was on show: the house has said no.
        const bool isTurnedAway = self->_applicationGuildSource && !GuildApi::IsValidObjectId(Team().guildApplId.View());
        if (!isTurnedAway) return;
        UIAlert::Refuse("ui.guild.turnedaway");
        // Must come before UpdateApplicationGuild, which sets `_applicationGuildSource` to null
        // and with it loses the id needed here.
        if (auto* doors = self->GetCurrentViewContext<GuildJoinViewContextJoin>()) doors->LeaveDoor(self->_applicationGuildSource->_id);
        self->UpdateApplicationGuild();
    });
}
void GuildJoinView::OnEvent_ApplicationCancelClick() {
    AskPlayer(*this, Localizer::LT("code.guildview.3"), [this] {
        // What the server has to say about it comes with the next synchronisation.
        const auto leave = [self = Ref(this)](bool isHeard) {
            // Takes the id out while clearing it, since the door still has to be found by it. The
            // application is cleared in both cases; if the request failed, HearAnswer fetches what
            // really became of it.
            const String left = std::exchange(Team().guildApplId, nullptr);
            UIAlert::Tell("code.guildview.4");
            if (!self) return;
            if (auto* doors = self->GetCurrentViewContext<GuildJoinViewContextJoin>()) doors->LeaveDoor(left);
            self->UpdateApplicationGuild();
            if (!isHeard) self->HearAnswer();  // the house was quicker
        };
        AskServer<GameRequest::CancelGuildJoin>({Team().guildApplId}, [leave] { leave(true); }, [leave] { leave(false); });
    });
}

// ---- doors ----

int32_t GuildJoinViewContextJoin::CalcRemainCooldownSeconds(int64_t eventTick, int64_t currentTick, int32_t cooldownSeconds) {
    // Whole seconds left, rounded up, from ticks in milliseconds. An event at 10000 with a
    // cooldown of 5 seconds leaves 3 at 12001, 1 at 14999 and 0 from 15000 on. An event tick of 0
    // means it never happened, so there is nothing to wait for.
    return eventTick == 0 ? 0 : int32_t(std::max<int64_t>(0, (eventTick + int64_t(cooldownSeconds) * 1000 - currentTick + 999) / 1000));
}

void GuildJoinViewContextJoin::OnEnter() {
    // No real remainder is negative, so the first OnUpdate sees a change and sets the button and
    // the label.
    _guildListRefreshCooldownSec = -1;
    if (searchInput) {
        searchInput->SetText(Empty);
        searchInput->limit = HouseWords(HouseWords::WantedName).MaxLength();
        searchInput->OnSubmit.RemoveAllOf(this);
        searchInput->OnSubmit.Add(this, [this] { OnEvent_SearchClick(); });
        Switch(switcherCanSearch, CanSearch());
    }
    if (guildList->FilteredSources().empty()) {  // nobody knows yet who lives there
        guildList->SetSourceList(List<Ptr<GuildSchema>>(Empty)).Renew();
        Choose(nullptr);
    }
    // A list fetched earlier is shown again without asking. The server is asked only when this tab
    // has none yet.
    if (ContextData().refreshTime != 0) Refresh();
    else OnEvent_ListRefreshClick();
    // Taken out of the parameter as it is used, so the player is led back to that door once and
    // not on each later entry.
    StandBefore(std::exchange(Param()->guildSchema, nullptr));
}
/// Whoever has looked in somewhere comes back to that door.
void GuildJoinViewContextJoin::StandBefore(const Ptr<GuildSchema>& house) {
    // Compares the pointers and not the ids, so the house must be the very record in the current
    // list.
    if (!house || !ContextData().guilds.Contains(house)) return;
    // Turns the pages until one shows the house, or until there is no next page.
    while (!guildList->FilteredSources().Contains(house) && guildList->HasPage(guildList->CurPage() + 1))
        guildList->SetToNextPage().Renew();
    Choose(house);
}
void GuildJoinViewContextJoin::OnExit() {
    // A house left in the parameter means the player is just looking in there and will come back,
    // so his search is kept. Otherwise the result is forgotten, and the time of the last search
    // with it.
    if (Param()->guildSchema) return;
    Param()->searchContextData = {};
    Param()->isJoinSearchMode = false;
}
void GuildJoinViewContextJoin::OnUpdate() {
    const int64_t now = Now();
    // The chosen house's details depend on the time, and drawing them once a second is enough.
    if (std::exchange(_second, now / 1000) != now / 1000 && chosen) infoChosen->Refresh();  // who has moved out may come in again soon
    const int32_t left = CalcRemainCooldownSeconds(ListContextData().refreshTime, now, refreshCooldownSeconds);
    // Goes on only when the number of whole seconds has changed, so the label isn't written in
    // each frame.
    if (std::exchange(_guildListRefreshCooldownSec, left) == left) return;
    Show(objCooldown, left > 0);
    Show(objRefresh, left == 0);
    if (left > 0)
        Write(refreshCooldownLabel,
              Localizer::LTFormat("code.guildviewcontextjoin.2", TimeFormatter::GetSpecifiedTimeString(int64_t(left) * 1000, 4)));
}

void GuildJoinViewContextJoin::OnEvent_ListRefreshClick() {
    const int64_t now = Now();
    if (CalcRemainCooldownSeconds(ListContextData().refreshTime, now, refreshCooldownSeconds) > 0)
        return UIAlert::Refuse("code.guildviewcontextjoin.5");
    // Stamped before the answer comes, so further clicks are refused while the request is under
    // way. A failed request uses up the cooldown as well.
    ListContextData().refreshTime = now;
    const auto take = [this](const auto& answer) { TakeList(answer.guilds); };
    // If the list can't be had, the player is led to founding a house of his own.
    const auto showCreation = [this] { View()->ShowCreation(); };
    if (isInvitedMode) AskServer<GameRequest::GetInvitedGuilds>(this, {}, take, showCreation);
    else AskServer<GameRequest::GetRecommendedGuilds>(this, {}, take, showCreation);
}
void GuildJoinViewContextJoin::TakeList(const List<Ptr<GuildSchema>>& guilds) {
    // Drops the invitations the server no longer lists and enters those it does. An empty list
    // clears them out, whereas a null one leaves the team's record alone. The greeting depends on
    // the invitations, so it is spoken again afterwards.
    if (isInvitedMode && !guilds.IsNull()) {  // the player's own record follows the server's
        std::erase_if(Team().guildInv,
                      [&guilds](const auto& invitation) { return !FindRecord(guilds, &GuildSchema::_id, invitation->guildId); });
        for (const auto& guild : guilds) GuildApi::AddInvitationLocal(Team(), guild->_id, GameClient::Instance().LastTimestamp());
        View()->Welcome(*this);
    }
    ListContextData().guilds = List<Ptr<GuildSchema>>(guilds.begin(), guilds.end());
    Param()->isJoinSearchMode = false;
    const Ptr<GuildSchema> before = isInvitedMode ? chosen : nullptr;  // another invitation may have come
    // With nothing chosen and the list on its first page, Refresh takes the first door.
    chosen = nullptr;
    if (guildList) guildList->SetPage(1);
    Refresh();
    // The answer brings new records, so the house chosen before is found again by its id. If it is
    // gone, the first door stays chosen.
    if (before) StandBefore(FindRecord(ContextData().guilds, &GuildSchema::_id, before->_id.View()));
}

bool GuildJoinViewContextJoin::CanSearch() const {
    const HouseWords names(HouseWords::WantedName);
    // Judges the name as cleaned, the same form OnEvent_SearchClick sends, so what passes here is
    // what is searched for.
    return names.Judge(names.Cleaned(searchInput->Text())) != HouseWords::Invalid;
}
void GuildJoinViewContextJoin::OnEvent_SearchTextChange() {
    searchInput->SetText(GuildViewUtil::RemoveControlChars(searchInput->Text()));
    Switch(switcherCanSearch, CanSearch());
}
void GuildJoinViewContextJoin::OnEvent_SearchClick() {
    if (!CanSearch()) return UIAlert::Refuse(searchInput->Text().empty() ? "code.guildviewcontextjoin.8" : "code.guildviewcontextjoin.1");
    const String name = HouseWords(HouseWords::WantedName).Cleaned(searchInput->Text());
    Param()->isJoinSearchMode = true;
    auto& found = Param()->searchContextData;
    const int64_t now = Now();
    if (CalcRemainCooldownSeconds(found.refreshTime, now, searchCooldownSeconds) > 0) return UIAlert::Refuse("code.guildviewcontextjoin.6");
    found.refreshTime = now;
    constexpr int32_t GuildJoinViewSearch = 3;
    // Shared by a hit, a miss and a failed request. A null house leaves an empty result in search
    // mode, which Refresh shows with its own notice. Without a parameter the view has closed, and
    // there is nothing to draw.
    const auto show = [this](const Ptr<GuildSchema>& house) {
        if (!Param()) return;
        searchInput->SetText(Empty);
        // The input has just been emptied, so there is nothing to search for until the player
        // types again.
        Switch(switcherCanSearch, false);
        Param()->searchContextData.guilds = Empty;
        if (house) Param()->searchContextData.guilds = {house};
        chosen = nullptr;
        Refresh();
    };
    AskServer<GameRequest::FindGuildByName>(this, {name, GuildJoinViewSearch}, [this, show](const auto& answer) {
        // Only an answer that found nothing is told this way; a failed request goes straight to
        // `show`.
        if (!answer.guild && Param()) UIAlert::Refuse("code.guildviewcontextjoin.7");
        show(answer.guild);
    }, [show] { show(nullptr); });
}

// Draws the current list again, with its notices, doors and chosen house. It asks for no new list,
// so it can follow any change made to the local records.
void GuildJoinViewContextJoin::Refresh() {
    const List<Ptr<GuildSchema>>& guilds = ContextData().guilds;
    const bool isSearch = Param()->isJoinSearchMode;
    // An empty list shows exactly one of these three: a search without result, no houses for a
    // player without one, or the notice for a player who already has one.
    game::Show(listEmptyGadget, guilds.empty() && !isSearch && !HasHouse());
    game::Show(housedGadget, guilds.empty() && !isSearch && HasHouse());
    game::Show(searchEmptyGadget, guilds.empty() && isSearch);
    // Set before Renew, so the doors that are filled there get their people too.
    guildList->postProcessor = [this](UIGuildListElem& door) { ShowPeople(door); };
    guildList->SetSourceList(guilds.IsNull() ? List<Ptr<GuildSchema>>(Empty) : guilds).Renew();
    game::Show(objHasMore, guildList->PageCount() > 1);
    const auto& shown = guildList->FilteredSources();
    // The chosen house stays chosen while the page still shows it; otherwise the first door takes
    // its place.
    Choose(shown.Contains(chosen) ? chosen : shown.ValueAt(0));
}
void GuildJoinViewContextJoin::LeaveDoor(const String& guildId) {
    // The local record still counts the player as an applicant. He is taken off it so that the
    // door shows at once that he may ask again.
    if (const Ptr<GuildSchema> house = FindRecord(ContextData().guilds, &GuildSchema::_id, guildId))
        GuildApi::RemoveApplicantLocal(*house, Team()._id);
    Refresh();
}
void GuildJoinViewContextJoin::Turn(int32_t pages) {
    // Pages count from 1. With 3 pages, one step on from page 3 gives (3 - 1 + 1 + 3) % 3 + 1 = 1,
    // and one step back from page 1 gives 3. Adding `count` keeps the sum from turning negative
    // for a single step; there must be at least one page.
    const int32_t count = guildList->PageCount(), page = (guildList->CurPage() - 1 + pages + count) % count + 1;  // the street is a ring
    guildList->SetPage(page).Renew();
    Choose(guildList->FilteredSources().ValueAt(0));
}
// Marks the door of this house and clears the mark on the others. Null is allowed: no door is
// marked and the details are hidden.
void GuildJoinViewContextJoin::Choose(const Ptr<GuildSchema>& house) {
    chosen = house;
    for (UIGuildListElem* door : guildList->ContElems()) {
        if (!door) continue;
        door->SetTagActive("Chosen", door->Source() == house);
        door->RefreshTags();
    }
    infoChosen->Object().SetActive(house != nullptr);
    if (house) infoChosen->SetSource(house);
}

// ---- who lives there ----

void GuildJoinViewContextJoin::ShowPeople(UIGuildListElem& door) {
    if (!door.Source()) return;
    // No entry means nobody has asked yet, and the windows stay dark while the request runs. An
    // empty entry means it was already asked for, so it isn't asked for again.
    const List<int32_t>* heroes = people.Find(door.Source()->_id);
    door.ShowAtWindows(heroes ? *heroes : List<int32_t>(Empty));
    if (!heroes) RequestPeople(*door.Source());
}
/// A house that doesn't answer is dark, and nobody minds.
void GuildJoinViewContextJoin::RequestPeople(const GuildSchema& house) {
    // Entered before the request, because ShowPeople runs at each redraw and would otherwise send
    // one each time. If the server fails, the empty entry remains.
    people[house._id] = Empty;
    List<String> ids = Empty;
    // Asks for no more members than a door has windows.
    for (size_t i = 0; i < std::min(house.members.size(), UIGuildListElem::Windows); ++i) ids.push_back(house.members[i]->teamId);
    if (ids.empty()) return;
    const GameClient::Glance glance;
    AskServer<GameRequest::GetGuildElemTeams>(this, {house._id, ids}, [this, id = house._id](const auto& answer) {
        for (const auto& hero : answer.actors)
            if (hero) people[id].push_back(hero->race);
        // By now the doors may show other houses, so the right one is found by its id and not
        // remembered from before the request.
        for (UIGuildListElem* door : guildList->ContElems())
            if (door && door->Source() && door->Source()->_id == id) ShowPeople(*door);
    }, Silently());
}

/// Its people have changed something meanwhile, or it is gone.
void GuildJoinViewContextJoin::LookAgainAt(const Ptr<GuildSchema>& house) {
    constexpr int32_t UpdateDoor = 0;
    AskServer<GameRequest::FindGuildById>(this, {house->_id, UpdateDoor}, [this, house](const auto& answer) {
        if (!Param()) return;
        auto& guilds = ContextData().guilds;
        // The list may have been replaced while the request ran. If the old record is no longer in
        // it, the answer is out of date and is dropped.
        const auto door = std::ranges::find(guilds, house);
        if (door == guilds.end()) return;
        // The choice moves to the new record along with the list, or Refresh would not find it
        // there and would jump to the first door. If the house is gone, the choice becomes null.
        if (chosen == house) chosen = answer.guild;
        if (answer.guild) *door = answer.guild;
        else guilds.erase(door);
        Refresh();
    }, Silently());
}

// ---- what is done at one ----

bool GuildJoinViewContextJoin::IsTooSoon(int64_t& lastTry, int64_t delay) const {
    const int64_t now = TimeUtil::GetCurrentClientTick();
    if (now - lastTry < delay) return UIAlert::Refuse("code.guildjoinviewcontextjoin.1"), true;
    lastTry = now;
    return false;
}
void GuildJoinViewContextJoin::OnEvent_VisitClick() {
    if (!chosen || IsTooSoon(_prevVisitTryTick, 200)) return;
    GuildViewUtil::Visit(chosen->_id, [self = Ref(this), house = chosen] {
        // Leaves the house in the parameter, which makes OnExit keep the search and the next
        // OnEnter return to this door.
        if (self && self->Param()) self->Param()->guildSchema = house;
    });
}

void GuildJoinViewContextJoin::OnEvent_JoinClick() {
    if (!chosen) return;
    // A half-open house has to agree first, so the player sends an application and is asked a
    // different question.
    const bool isAsked = chosen->openType == int32_t(GuildOpenType::HalfOpen);
    // The name is escaped so that markup in it appears as plain text in the question.
    const String question =
        Localizer::LTFormat(isAsked ? "ui.guild.askfirst" : "code.guildviewcontext.7", EscapeMarkup(chosen->name.View()));
    // Holds on to the house the question was about, since another door may be chosen before the
    // player answers.
    AskPlayer(*this, question, [this, isAsked, guild = chosen] {
        using enum GuildRequestUtil::RequestGuildJoinResult;
        // Checked after the answer and not before the question, as the rules may give another
        // result by then.
        if (const char* whyNot = GuildApi::ToJoin(Team(), *guild, Now())) return UIAlert::Refuse(whyNot);
        // Shares its time with OnEvent_AcceptClick, so joining and accepting can't follow each
        // other within 500 milliseconds.
        if (IsTooSoon(_prevJoinOrAcceptTryTick, 500)) return;
        GuildRequestUtil::RequestGuildJoin(guild, isAsked, [self = Ref(this), isAsked, guild](auto result) {
            if (result == Joined) return TellThenEnter("code.guildviewcontext.8");
            // A failure, or a direct join that didn't end in Joined, suggests that the record
            // shown is out of date, so the house is fetched again.
            if (self && (result == Failed || !isAsked)) self->LookAgainAt(guild);
            if (result != Requested) return;
            UIAlert::Tell("code.guildviewcontext.9");
            if (!self || !self->View()) return;
            // Shows the new application in the view, then redraws the doors, which offer something
            // else to an applicant.
            self->View()->UpdateApplicationGuild();
            self->Refresh();
        });
    });
}
void GuildJoinViewContextJoin::OnEvent_AcceptClick() {
    if (!chosen) return;
    AskPlayer(*this, Localizer::LTFormat("code.guildviewcontext.1", EscapeMarkup(chosen->name.View())), [this, guild = chosen] {
        if (const char* whyNot = GuildApi::ToAcceptInvitation(Team(), *guild, Now())) return UIAlert::Refuse(whyNot);
        if (IsTooSoon(_prevJoinOrAcceptTryTick, 500)) return;
        GuildRequestUtil::RequestAcceptGuildInvitation(guild->_id, [self = Ref(this), guild](bool worked) {
            // Success leads into the house even if the view is gone. Looking at the door again
            // needs the view.
            if (worked) TellThenEnter("code.guildviewcontext.2");
            else if (self) self->LookAgainAt(guild);
        });
    });
}
void GuildJoinViewContextJoin::OnEvent_RejectClick() {
    if (!chosen) return;
    AskPlayer(*this, Localizer::LTFormat("code.guildviewcontext.4", EscapeMarkup(chosen->name.View())), [this, id = chosen->_id] {
        AskServer<GameRequest::RejectGuildInvitation>({id}, [self = Ref(this), id](const auto&) {
            // Done before the view is checked, because the team's record must lose the invitation
            // even when nobody is looking any more.
            GuildApi::RemoveInvitationLocal(Team(), id);
            UIAlert::Tell("code.guildviewcontext.5");
            if (!self || !self->Param()) return;
            // Takes the house off the tab's own list, so it doesn't come back when the tab is
            // drawn from the stored one. With the choice cleared, Refresh goes on to the first
            // door left.
            RemoveRecord(self->ListContextData().guilds, &GuildSchema::_id, id);
            self->chosen = nullptr;
            self->Refresh();
        });
    });
}

}  // namespace game
