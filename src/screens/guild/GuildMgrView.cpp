/*
 * Runs the screen on which a house's members and applicants are managed, with a context for each
 * of these tabs. A list comes in two steps: a sync renews the guild that Team() holds, then a
 * request fetches the teams behind its ids, and Refresh draws them and keeps somebody chosen.
 * Commands go to the server first; on success the same change is made in the local guild, the
 * person concerned is sent a message, a change of position apart, and the list is redrawn.
 * Incoming messages and the week's turn lead back to the sync. The guild can be gone when an
 * answer arrives, so callbacks test it again.
 */
#include "screens/guild/GuildMgrView.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/friend/FriendUtil.h"
#include "screens/guild/HouseChange.h"
#include "screens/guild/UIGuildInvitePopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(GuildMgrView, menuTab)
METHODS(GuildMgrView, OnEvent_TabClick)
MEMBERS(GuildMgrViewContext)
MEMBERS(GuildMgrViewContextPeople, guildMemberList, infoChosen, guildInfo, listEmptyGadget, objForAll, rootOrder)
MAY_LACK(GuildMgrViewContextPeople, objForAll)
METHODS(GuildMgrViewContextPeople, OnSelect, OnDetail, OnEvent_GuildMemberFilterClick, OnEvent_InviteClick)
MEMBERS(GuildMgrViewContextMember)
METHODS(GuildMgrViewContextMember, OnEvent_RemoveClick, OnEvent_AuthorityClick, OnEvent_PositionClick)
MEMBERS(GuildMgrViewContextApplicant)
METHODS(GuildMgrViewContextApplicant, OnEvent_AcceptClick, OnEvent_RejectClick, OnEvent_AcceptAllClick, OnEvent_RejectAllClick)

static const Screen<GuildMgrView> screen({.title = "code.uitopbar.39", .hasPurses = false, .keepsLines = true});

static constexpr const char* NotAllowed = "code.guildviewcontextmember.1";

/// Two may stand there: the question names who is meant.
static String Asking(const char* question, const String& name) { return Localizer::LTFormat(question, EscapeMarkup(name.View())); }

void GuildMgrView::OnStartup() {
    // Taking the old listener out first keeps a second startup from leaving two, which would look
    // twice at each call. The same goes for atDoor below.
    GuildRequestUtil::LookedAgain.RemoveAllOf(this);
    GuildRequestUtil::LookedAgain.Add(this, [this] {
        auto* context = IsStarted() ? GetCurrentViewContext<GuildMgrViewContext>() : nullptr;
        if (context) context->LookAgain();
    });
    ChatDirectMessage::atDoor.RemoveAllOf(this);
    ChatDirectMessage::atDoor.Add(this, [this](ChatDirectMessage::MessageType what) {
        using enum GuildSyncUnit;
        using enum ChatDirectMessage::MessageType;
        if (!IsStarted()) return;
        auto* people = GetCurrentViewContext<GuildMgrViewContextPeople>();
        // Changed keys matter whatever tab is open, a newcomer where people are listed. Any other
        // message renews the applicants' tab if that is the open one; elsewhere a knock fetches
        // the applicants alone.
        if (what == HouseKeys || (people && what == HouseNewcomer)) return GuildRequestUtil::LookAgain(Basic | Member | Applicant);
        if (auto* door = dynamic_cast<GuildMgrViewContextApplicant*>(people)) return door->LookAgain();
        const GameClient::Glance glance;
        if (what == HouseKnock) GuildRequestUtil::RequestSync(Applicant, [](auto) {});  // the tab says how many wait there
    });
    GuildViewUtil::WhenWeekBegins(Object(), [this] {  // the house's place, and everybody's points
        GuildRequestUtil::RequestSync(GuildSyncUnit::GuildRank | GuildSyncUnit::Member,
                                      Here([this](GuildRequestUtil::GuildSyncResult result) {
            if (result != GuildRequestUtil::GuildSyncResult::Success) return;
            // The new rank has to be in Param before LookedAgain tells the listeners, among them
            // the one added above, which makes the open tab look again.
            Param()->rank = Session::Instance().TeamCache()->GuildRank;
            GuildRequestUtil::LookedAgain();
        }));
    });
    menuTab->Init(Param()->contextName.empty() ? String("Member") : Param()->contextName);
}
void GuildMgrView::OpenTab(const char* key) {
    menuTab->Select([key](const String& tab) { return tab == key; });
}
// A reference to the team's own pointer, not a copy: it turns null or points to another house as
// soon as the team's guild does. Test it anew after every wait.
const Ptr<GuildSchema>& GuildMgrViewContext::GuildSchema() { return Team().guild; }

// ---- people ----

/// Whoever has moved or knocked since the last look stands there, too.
void GuildMgrViewContextPeople::OnEnter() {
    ShowChosen();  // nobody yet
    // The flag is used up by the first entry, which trusts the data that came with the view; later
    // entries ask for a sync.
    std::exchange(Param()->isUpToDate, false) ? ShowPeople() : LookAgain();
}
void GuildMgrViewContextPeople::LookAgain() {
    using enum GuildSyncUnit;
    // The result is ignored on purpose of the flow: after a failed sync the list is still drawn
    // from the guild as it is known.
    GuildRequestUtil::RequestSync(Member | Position | Applicant, [self = Ref(this)](GuildRequestUtil::GuildSyncResult) {
        if (self && self->View()) self->ShowPeople();
    });
}
void GuildMgrViewContextPeople::ShowPeople() {
    // Without anybody there the request is skipped, and Refresh shows the gadget for an empty
    // list.
    if (!GuildSchema()) return;
    if (IsAnybodyThere()) RequestPeople();
    else Refresh();
}
// Asks for the teams and hands the answer to people before drawing, as the rows are made from it.
// The answer is kept even if the view has gone meanwhile; only the drawing needs it. On failure
// the player is taken to the Config tab.
template <class R>
void GuildMgrViewContextPeople::Request(typename R::RequestData data) {
    AskServer<R>(this, std::move(data), [this](const auto& answer) {
        people.Take(answer);
        if (View()) Refresh();
    }, [this] {
        if (View()) View()->OpenTab("Config");
    });
}

void GuildMgrViewContextPeople::Refresh() {
    if (!GuildSchema()) return;
    guildInfo->SetSource(GuildSchema());
    guildMemberList->customSorter = UIGuildMemberFilterPopup::Sorter(*_filterCtx);
    // The old rows are copied before SetSourceList replaces them, since the place of the chosen
    // one is looked up in them further down.
    const GuildMemberSources sources = Sources(), before = guildMemberList->FilteredSources();
    for (const auto& source : sources) source->sortedBy = _filterCtx->sorterType;
    guildMemberList->SetSourceList(sources).Renew();
    const GuildMemberSources& shown = guildMemberList->FilteredSources();
    game::Show(listEmptyGadget, shown.empty());
    // Taken before chosen is overwritten; the loop below looks for the same team by its id,
    // because the sources may be new objects.
    const String wanted = chosen ? chosen->teamId : String();
    const auto place = std::ranges::find(before, chosen) - before.begin();  // whoever stood beside him is the next
    // With A, B, C, D and C chosen at place 2, C's leaving gives A, B, D and place 2 is D. Had D
    // left from place 3, the minimum of 3 and 2 picks C, the new last one. Without an earlier
    // choice the first row is taken.
    chosen = shown.ValueAt(chosen ? std::min(place, std::ssize(shown) - 1) : 0);
    for (const auto& source : shown)
        if (source->teamId == wanted) chosen = source;
    guildMemberList->Select([this](UIGuildMemberListElem& row) { return row.Source() == chosen; });
    ShowChosen();
}
void GuildMgrViewContextPeople::ShowChosen() {
    // Sorting and answering for all make sense from two rows on; with one or none both controls
    // are hidden.
    const bool areMany = guildMemberList->FilteredSources().size() > 1;
    game::Show(objForAll, areMany);
    game::Show(rootOrder, areMany);
    if (!infoChosen) return;
    infoChosen->Object().SetActive(chosen != nullptr);
    if (chosen) infoChosen->SetSource(chosen);
}
void GuildMgrViewContextPeople::OnSelect(UIGuildMemberListElem& row) {
    chosen = row.Source();
    ShowChosen();
}
void GuildMgrViewContextPeople::OnDetail() {
    if (chosen) FriendUtil::ShowTeam(chosen->teamId);
}
void GuildMgrViewContextPeople::OnEvent_GuildMemberFilterClick() {
    UIGuildMemberFilterPopup::Show(_filterCtx, [self = Ref(this)](bool mayRenew) {
        if (!self || !mayRenew) return;
        self->guildMemberList->Clear();  // another order is read from its first
        self->Refresh();
    });
}
/// Another one needs a bed. Says so when all are taken.
static bool HasBed(const Ptr<GuildSchema>& guild) {
    // Without a guild the answer is no, but nothing is said; the words are for a full house.
    if (guild && GuildApi::IsFull(*guild)) UIAlert::Refuse("Error_Guild_FullMember");
    return guild && !GuildApi::IsFull(*guild);
}
void GuildMgrViewContextPeople::OnEvent_InviteClick() {
    // An invitation has no member as its target yet, so the permission is asked for the class of
    // those without a guild. It comes before the bed: whoever may not invite doesn't learn that
    // the house is full.
    if (!GuildViewUtil::HasPermission(GuildSchema().get(), "SendGuildInvitation", GuildMemberPrivilegeClass::Unguileded))
        return UIAlert::Refuse(NotAllowed);
    if (HasBed(GuildSchema())) UIGuildInvitePopup::Show();
}

RequestSequence::ResultCallback GuildMgrViewContextPeople::ThenRefresh() {
    // Bound to this context, and quiet unless the change was done: a refused or cancelled one has
    // altered nothing to draw.
    return {this, [this](bool done) {
        if (done) Refresh();
    }};
}

// ---- who lives there ----

/// By their places, the keyholder first, until the player wants another order.
void GuildMgrViewContextMember::OnStartup() {
    GuildMgrViewContextPeople::OnStartup();
    // Set after the base class's startup, so that this order is the one that stands.
    _filterCtx->sorterType = "GuildInfoPopupPrivate";
}
bool GuildMgrViewContextMember::IsAnybodyThere() const { return !GuildSchema()->members.empty(); }
void GuildMgrViewContextMember::RequestPeople() { Request<GameRequest::GetGuildMemberRanking>({GuildSchema()->_id, true}); }

static void TellOfKeys(const String& target) { ChatDirectMessage::Send(ChatDirectMessage::MessageType::HouseKeys, {target}); }

void GuildMgrViewContextMember::OnEvent_RemoveClick() {
    if (!chosen) return;
    // The id is copied because a click on another row, or a Refresh, can move chosen while the
    // question is open. The other commands do the same.
    const String target = chosen->teamId;
    HouseChange<GameRequest::RemoveGuildMember>::Run({.command = "RemoveGuildMember",
                                                      .target = target,
                                                      .refused = NotAllowed,
                                                      .question = Asking("code.guildviewcontextmember.3", chosen->team->name),
                                                      .done = "code.guildviewcontextmember.4"},
                                                     {GuildSchema()->_id, target}, [target](game::GuildSchema& guild, int64_t) {
        GuildApi::RemoveMemberLocal(guild, target);
        TellOfKeys(target);
    }, ThenRefresh());
}

void GuildMgrViewContextMember::OnEvent_AuthorityClick() {
    if (!chosen) return;
    const String target = chosen->teamId;
    // The popup offers both kinds of keys, so both permissions are needed before it opens; with
    // just one of them the player is refused.
    for (const char* command : {"SetGuildMaster", "SetGuildViceMaster"})
        if (!GuildViewUtil::HasPermission(GuildSchema().get(), command, target)) return UIAlert::Refuse(NotAllowed);
    UIGuildMemberSelectPopup::ShowKeys(GuildSchema(), chosen->team->name, target,
                                       [self = Ref(this), target, name = chosen->team->name](GuildMemberPrivilegeClass keys) {
        if (!self || !GuildSchema()) return;
        const String& house = GuildSchema()->_id;
        // Handing over the house is asked about once more. The deputy's keys, further down, pass
        // null as the question and go straight to the server.
        if (keys == GuildMemberPrivilegeClass::Master)
            return HouseChange<GameRequest::SetGuildMaster>::Run({.command = "SetGuildMaster",
                                                                  .target = target,
                                                                  .refused = NotAllowed,
                                                                  .question = Asking("code.guildmgrviewcontextmember.1", name),
                                                                  .done = "code.guildmgrviewcontextmember.2"},
                                                                 {house, target}, [target](game::GuildSchema& guild, int64_t) {
                GuildApi::SetMasterLocal(guild, target);
                TellOfKeys(target);
            }, self->ThenRefresh());
        // Whatever class was picked besides ViceMaster takes the deputy's keys away; the same bool
        // picks the request's direction, the local change and the words.
        const bool set = keys == GuildMemberPrivilegeClass::ViceMaster;
        HouseChange<GameRequest::SetGuildViceMaster>::Run(
            {"SetGuildViceMaster", target, NotAllowed, nullptr, set ? "code.guildviewcontextmember.8" : "code.guildviewcontextmember.9"},
            {house, target, set}, [target, set](game::GuildSchema& guild, int64_t) {
            if (set) GuildApi::AddViceMasterLocal(guild, target);
            else GuildApi::RemoveViceMasterLocal(guild, target);
            TellOfKeys(target);
        }, self->ThenRefresh());
    });
}

void GuildMgrViewContextMember::OnEvent_PositionClick() {
    if (!chosen) return;
    const String target = chosen->teamId;
    if (!GuildViewUtil::HasPermission(GuildSchema().get(), "SetGuildMemberPosition", target)) return UIAlert::Refuse(NotAllowed);
    const int32_t position = GuildApi::GetPosition(GuildSchema().get(), target.View());
    // The place he holds now is handed in; the callback's own position is the newly picked one and
    // hides the outer variable.
    UIGuildMemberSelectPopup::ShowPositions(GuildSchema(), chosen->team->name, position, [self = Ref(this), target](int32_t position) {
        if (!self || !GuildSchema()) return;
        HouseChange<GameRequest::SetGuildMemberPosition>::Run(
            {"SetGuildMemberPosition", target, NotAllowed, nullptr, "code.guildviewcontextmember.12"},
            {GuildSchema()->_id, target, position}, [target, position](game::GuildSchema& guild, int64_t) {
            GuildApi::SetPositionLocal(guild, target, position);
        }, self->ThenRefresh());
    });
}

// ---- who waits at the door ----

void GuildMgrViewContextApplicant::OnStartup() {
    GuildMgrViewContextPeople::OnStartup();
    // Turns the shared list and filter to those who don't live here.
    _filterCtx->livesHere = false;
}
bool GuildMgrViewContextApplicant::IsAnybodyThere() const { return !GuildSchema()->appls.empty(); }
void GuildMgrViewContextApplicant::RequestPeople() {
    List<String> ids = Empty;
    // The guild knows applicants by id; their teams have to be fetched before rows can be drawn.
    for (const auto& applicant : GuildSchema()->appls) ids.push_back(applicant->teamId);
    Request<GameRequest::GetGuildElemTeams>({GuildSchema()->_id, ids});
}

/// The server has done it, and whoever waits there hears it.
static void LetIn(GuildSchema& guild, const String& target, int64_t time) {
    // Shared by the single answer and the answer to all. The time is the server's, and the message
    // goes out last, after the local guild has the newcomer among its members and no longer among
    // those who wait.
    GuildApi::AddMemberLocal(guild, target, time);
    GuildApi::RemoveApplicantLocal(guild, target);
    ChatDirectMessage::Send(ChatDirectMessage::MessageType::HouseAnswer, {target}, true);
}
static void TurnAway(GuildSchema& guild, const String& target) {
    GuildApi::RemoveApplicantLocal(guild, target);
    ChatDirectMessage::Send(ChatDirectMessage::MessageType::HouseAnswer, {target}, false);
}
void GuildMgrViewContextApplicant::OnEvent_AcceptClick() {
    // HasBed tells the player itself when the house is full, so nothing more is said here. Turning
    // somebody away needs no bed, and the handler below doesn't ask.
    if (!chosen || !HasBed(GuildSchema())) return;
    const String target = chosen->teamId;
    HouseChange<GameRequest::AcceptGuildJoin>::Run(
        {.command = "AcceptGuildJoin",
         .target = target,
         .refused = NotAllowed,
         .question = Asking("code.guildviewcontextapplicant.3", chosen->team->name),
         .done = "code.guildviewcontextapplicant.4"},
        {GuildSchema()->_id, target}, [target](game::GuildSchema& guild, int64_t time) { LetIn(guild, target, time); }, ThenRefresh());
}
void GuildMgrViewContextApplicant::OnEvent_RejectClick() {
    if (!chosen) return;
    const String target = chosen->teamId;
    HouseChange<GameRequest::RejectGuildJoin>::Run({.command = "RejectGuildJoin",
                                                    .target = target,
                                                    .refused = NotAllowed,
                                                    .question = Asking("code.guildviewcontextapplicant.6", chosen->team->name),
                                                    .done = "code.guildviewcontextapplicant.7"},
                                                   {GuildSchema()->_id, target},
                                                   [target](game::GuildSchema& guild, int64_t) { TurnAway(guild, target); }, ThenRefresh());
}

void GuildMgrViewContextApplicant::AnswerAll(bool accept) {
    // Cheap refusals come first, so that the question is put only when there is somebody to
    // answer, the right to do so and, for letting in, a free bed.
    if (!GuildSchema() || GuildSchema()->appls.empty()) return UIAlert::Refuse("code.guildmgrviewcontextapplicant.1");
    if (!GuildViewUtil::HasPermission(GuildSchema().get(), accept ? "AcceptGuildJoin" : "RejectGuildJoin",
                                      GuildMemberPrivilegeClass::Unguileded))
        return UIAlert::Refuse(NotAllowed);
    if (accept && !HasBed(GuildSchema())) return;
    List<String> waiting = Empty;  // whoever knocks while he thinks about it isn't meant
    for (const auto& applicant : GuildSchema()->appls) waiting.push_back(applicant->teamId);
    AskPlayer(*this, Localizer::LT(accept ? "code.guildviewcontextapplicant.11" : "code.guildviewcontextapplicant.12"),
              [this, accept, waiting] { AnswerNext(accept, waiting, 0, 0); });
}
// Answers one applicant per call and goes on from the server's reply, so requests don't overlap
// and the bed count is fresh each time. The list is passed by value and shrinks by one or more
// until it is empty. With three waiting and one bed, the first is let in, the full house then
// counts the other two as failed, and the player reads 1 of 3 with 2 failed.
void GuildMgrViewContextApplicant::AnswerNext(bool accept, List<String> waiting, int32_t done, int32_t failed) {
    if (!GuildSchema()) return;
    // Whoever has gone or been answered elsewhere meanwhile is dropped and counts neither as done
    // nor as failed.
    std::erase_if(waiting, [](const String& id) { return !GuildApi::HasApplicant(GuildSchema().get(), id.View()); });
    if (accept && GuildApi::IsFull(*GuildSchema())) {  // nobody needs to ask for the others
        failed += int32_t(waiting.size());
        waiting.clear();
    }
    if (waiting.empty()) {
        // The answers in between change the guild but don't draw; the list is renewed once, at the
        // end.
        Refresh();
        const char* words = accept ? "code.guildviewcontextapplicant.9" : "code.guildviewcontextapplicant.10";
        return UIAlert::Show(Localizer::LTFormat(words, done, done + failed, failed), failed > 0);
    }
    // Taken from the end, and removed before the request is sent: a refused applicant still stands
    // in the guild's list, and would otherwise be asked about forever.
    const String target = waiting.back();
    waiting.pop_back();
    const auto next = [self = Ref(this), accept, waiting, done, failed](bool worked) {
        // If the context is gone, the row of requests stops here and the rest stay unanswered. The
        // bool counts as 1 or 0, so each answer raises exactly one of the two counts.
        if (self) self->AnswerNext(accept, waiting, done + worked, failed + !worked);
    };
    const auto answered = [accept, target, next] {
        // Doesn't depend on the context: the server has already done it, so the local guild has to
        // follow even if the player has left the tab.
        if (GuildSchema() && accept) LetIn(*GuildSchema(), target, GameClient::Instance().LastTimestamp());
        else if (GuildSchema()) TurnAway(*GuildSchema(), target);
        next(true);
    };
    // One refusal doesn't end the round; it is counted, and the next in line is asked about.
    const auto refused = [next] { next(false); };
    if (accept) AskServer<GameRequest::AcceptGuildJoin>({GuildSchema()->_id, target}, answered, refused);
    else AskServer<GameRequest::RejectGuildJoin>({GuildSchema()->_id, target}, answered, refused);
}

}  // namespace game
