/*
 * Lists the members of the house for tomorrow's defense and lets the master give forts out or take
 * them back. Look fetches everything, rebuilds and sorts _entries, and RefreshList works out fort
 * numbers, free room and counts from it. Assign and DeassignEntry change only the _assigned flags
 * once the server has answered, then call RefreshList. The order of _entries matters beyond
 * display, since it decides who gets which fort.
 */
#include "screens/guildwar/GuildWarMgrView.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/guildwar/GuildWarFortressRequests.h"
#include "screens/guildwar/LeaveWithTheWar.h"
#include "server/AskServer.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIGuildWarEntryListElem, memberInfo, labelHp, labelBattlePower, sprFortress, switcherByAssigned, switcherByRefuseAssign,
        switcherByIsValid, switcherByHoldsKeys)
METHODS(UIGuildWarEntryListElem, Assign, Deassign, MoveToFortress)
MEMBERS(UIGuildWarEntryList)
MEMBERS(GuildWarMgrView, entryList, labelSeason, labelRemainedTime, labelAssignedCount, labelPossibleState, switcherByHoldsKeys,
        switcherCanChoose)
METHODS(GuildWarMgrView, AutoAssign)

namespace {

const Screen<GuildWarMgrView> screen({.title = "code.uitopbar.57", .music = SoundCategory::GuildWarMgrView, .hasPurses = false});

// Looked up in the session on each call, so a change of role there counts from the next press or
// redraw.
bool HoldsKeys() { return GuildApi::GetMemberPrivilegeClass(Team().guild.get(), Team()._id) == GuildMemberPrivilegeClass::Master; }

}  // namespace

// ---- one of us ----

int32_t UIGuildWarEntryListElemSource::FortressHp() const {
    // Each step may find nothing: no fortress record, an unknown season, or a type the season
    // doesn't have. All of these give 0.
    const GuildWarSeasonData* season = _fortress ? GuildWarRows().FindSeason(_fortress->season) : nullptr;
    const GuildFortressData* fort = season ? season->FindFortress(_fortressType) : nullptr;
    return fort ? fort->hp : 0;
}
bool UIGuildWarEntryListElemSource::IsValid() const { return GuildWarRows().IsAssignable(_fortress.get()); }

void UIGuildWarEntryListElem::OnRefresh() {
    if (!Source()) return;
    const UIGuildWarEntryListElemSource& entry = *Source();
    if (memberInfo) memberInfo->SetSource(entry._member);
    if (sprFortress) sprFortress->SetSprite(GuildWarDescTool::BuildIconName(entry._season, entry._fortressType));
    Write(labelBattlePower, Format("{0:N0}", entry.BattlePower()));
    Write(labelHp, Format("{0:N0}", entry.FortressHp()));
    Switch(switcherByAssigned, entry._assigned);
    Switch(switcherByRefuseAssign, entry.RefuseAssign());
    // Two things must hold: this member can guard, and the house still has a fort to give. The
    // second is the same for every row and is set by RefreshList.
    Switch(switcherByIsValid, entry.CanGuard() && entry._hasRoom);
    Switch(switcherByHoldsKeys, HoldsKeys());
}

// ---- all of us ----

void GuildWarMgrView::ResetPrivateVariables() {
    _tomorrow = nullptr;
    _entries = Empty;
}
void GuildWarMgrView::OnStartup() {
    Write(labelSeason, Localizer::LT("code.guildwarmgrview.1"));
    Switch(switcherByHoldsKeys, HoldsKeys());
    if (entryList) {
        // The list starts out empty, and Look fills it when the answer comes.
        entryList->SetSourceList(_entries).Renew();
        // A row knows only its own entry. The screen hangs its handlers on the row here, so checks
        // of role and room stay in one place.
        entryList->postProcessor = [this](UIGuildWarEntryListElem& row) {
            row.AssignDelegate = [this](const Entry& entry) { AssignEntry(entry); };
            row.DeassignDelegate = [this](const Entry& entry) { DeassignEntry(entry); };
            // The team's id is left in the param before the fort opens; the next Look takes it
            // from there and brings the list back to that row.
            row.MoveToFortressDelegate = [this](const Entry& entry) { ShowTomorrowsFortress(Param()->lookedAt = entry->_member->teamId); };
        };
    }
    LeaveWithTheWar(*this, "code.guildwarmgrview.4", [this](int64_t remaining) {
        Write(labelRemainedTime, Localizer::LTFormat("code.guildwarmgrview.3", TimeFormatter::GetRemainTimeString(remaining)));
    });
    Look(nullptr);
}

/// While he looks, others go on building.
void GuildWarMgrView::Look(Func<void()> then) {
    // What is passed as then runs last, on fresh entries and a refreshed list, and not at all if
    // the screen is gone or tomorrow is missing. Its callers can therefore use a bare this.
    AskServer<GameRequest::EnterGuildWarMgrView>({}, [self = Ref<GuildWarMgrView>(this), then](const auto& answer) {
        if (!self || !self->IsStarted() || !answer.tomorrow) return;
        // Stored first and then read through: the member keeps the record alive for the reference
        // used below.
        const GuildWarDailySchema& tomorrow = *(self->_tomorrow = answer.tomorrow);
        Write(self->labelSeason, Localizer::LTFormat("code.guildwarmgrview.2", tomorrow.season, tomorrow.day));
        GuildPeople people;
        people.Take(answer);
        self->_entries = Empty;
        // Every member gets an entry, with or without a fortress record. Being assigned means
        // having a row among tomorrow's defending forts.
        for (const auto& member : people.Members(Team().guild))
            self->_entries.push_back(std::make_shared<UIGuildWarEntryListElemSource>(UIGuildWarEntryListElemSource{
                tomorrow.season, member, FindRecord(answer.fortresses, &GuildWarFortressSchema::teamId, member->teamId),
                FindRecord(answer.entryStates, &GuildWarEntryStateSchema::teamId, member->teamId),
                FindRecord(tomorrow.defForts, &GuildWarDefenseFortressSchema::teamId, member->teamId) != nullptr}));
        // The tuple sorts upwards, so the power is negated to bring the strongest first: 900 and
        // 700 become -900 and -700. Equal power falls to keys, then name, then the name's number,
        // which keeps the order steady between looks.
        const auto place = [](const Entry& entry) {
            const UIGuildMemberInfoSource& member = *entry->_member;
            return std::tuple(-int64_t(entry->BattlePower()), member.keys, member.team->name.View(), member.team->nameNo);
        };
        Sort(self->_entries, [place](const Entry& a, const Entry& b) { return place(a) < place(b); });
        if (self->entryList) {
            const ByItself happens;  // he has only asked how it stands now
            self->entryList->SetSourceList(self->_entries).Renew();
        }
        self->RefreshList();
        // Taken out and emptied in one step, so the list jumps to that row once and later looks
        // leave the scrolling alone.
        const String seen = std::exchange(self->Param()->lookedAt, Empty);
        if (self->entryList && !seen.empty())
            self->entryList->Focus([&seen](UIGuildWarEntryListElem& row) { return row.Source()->_member->teamId == seen; });
        if (then) then();
    });
}
void GuildWarMgrView::OnCleanup() { TimeEventSystem::Attach(Object()).Clear(); }

int32_t GuildWarMgrView::FortressCount() const {
    // Before the first answer there is no tomorrow and the count is 0, so DemandFreeFort finds no
    // room and refuses.
    const GuildWarSeasonData* season = _tomorrow ? _tomorrow->CachedSeasonData() : nullptr;
    return season ? int32_t(season->fortresses.size()) : 0;
}

/// The house's forts are given out from the first on, the strongest guards first.
void GuildWarMgrView::RefreshList() {
    // Both the count so far and the number of the next fort. For entries assigned, free, assigned
    // the types become 1, 0 and 2; if the first then loses its fort, the third moves up to 1.
    int32_t assigned = 0;
    for (const Entry& entry : _entries) {
        if (entry->_assigned) ++assigned;
        // Entries exist only after Look has stored tomorrow, so inside this loop _tomorrow can't
        // be null.
        const GuildWarSeasonData* season = _tomorrow->CachedSeasonData();
        entry->_fortressType = entry->_assigned && season && season->FindFortress(assigned) ? assigned : 0;
    }
    // A loop of its own, because the full count is known only when the first one has finished.
    for (const Entry& entry : _entries) entry->_hasRoom = assigned < FortressCount();
    // Free forts alone aren't enough: the button also needs somebody whom ChooseGuards would pick.
    Switch(switcherCanChoose, assigned < FortressCount() && !ChooseGuards(_entries, FortressCount()).empty());
    if (entryList) entryList->RefreshAllElems();
    Write(labelAssignedCount, Format("{0}/{1}", assigned, FortressCount()));
    // With 5 forts required and 3 given out, the text says 2; at 0 or below it says the defense
    // can stand.
    const int32_t missing = GuildWarRows().reqFortressCountForDefense - assigned;
    Write(labelPossibleState,
          missing > 0 ? Localizer::LTFormat("code.guildwarmgrview.10", missing) : Localizer::LT("code.guildwarmgrview.11"));
}

// ---- whoever holds the keys ----

bool GuildWarMgrView::DemandKeys() const {
    const bool holds = HoldsKeys();
    if (!holds) UIAlert::Refuse("code.guildwarmgrview.5");
    return holds;
}

List<String> GuildWarMgrView::ChooseGuards(const GuildWarEntries& entries, int32_t fortresses) {
    int64_t room = fortresses;
    GuildWarEntries free = Empty;
    for (const Entry& entry : entries) {
        // Those who asked to be left out, and those with no battle power, are never picked.
        if (entry->RefuseAssign() || entry->BattlePower() <= 0) continue;
        if (entry->_assigned) --room;
        else free.push_back(entry);
    }
    // Sorted here again, so the choice doesn't rest on the order of the caller's list. With room
    // for 2 and free members of 500, 900 and 700, those with 900 and 700 are chosen.
    Sort(free, [](const Entry& a, const Entry& b) { return a->BattlePower() > b->BattlePower(); });
    List<String> chosen = Empty;
    // Compared as signed numbers: if the room has sunk to zero or below, nobody is chosen.
    for (const Entry& entry : free)
        if (int64_t(chosen.size()) < room) chosen.push_back(entry->_member->teamId);
    return chosen;
}
/// Whoever holds one holds it, willing or not.
bool GuildWarMgrView::DemandFreeFort() const {
    const bool isFree = std::ranges::count_if(_entries, [](const Entry& one) { return one->_assigned; }) < FortressCount();
    if (!isFree) UIAlert::Refuse("code.guildwarmgrview.7");
    return isFree;
}

void GuildWarMgrView::AutoAssign() {
    if (!DemandKeys()) return;
    // Others may have changed things since the list was drawn, so room and guards are judged only
    // after a new look.
    Look([this] {
        if (!DemandFreeFort()) return;
        const List<String> guards = ChooseGuards(_entries, FortressCount());
        // No refusal text is passed: if the server assigns nobody, the list is simply redrawn.
        if (!guards.empty()) return Assign(guards, nullptr);
        // Nobody could be chosen. This tells apart two reasons: some fort is ready but its owner
        // wants to rest, or none is ready.
        const bool isReady =
            std::ranges::any_of(_entries, [](const Entry& one) { return !one->_assigned && one->IsValid() && one->RefuseAssign(); });
        UIAlert::Refuse(isReady ? "ui.war.othersrest" : "code.guildwarmgrview.6");
    });
}
void GuildWarMgrView::AssignEntry(const Entry& entry) {
    if (!DemandKeys() || !DemandFreeFort()) return;
    const String& teamId = entry->_member->teamId;
    // If the entry in hand can guard, the server is asked at once. Otherwise the entry may be out
    // of date, so a new look comes before any refusal.
    if (entry->CanGuard()) return Assign({teamId}, "code.guildwarmgrview.9");
    // The id is captured as a copy, and the member is searched for by it, because Look replaces
    // all the entries.
    Look([this, teamId] {
        const auto now = std::ranges::find_if(_entries, [&](const Entry& one) { return one->_member->teamId == teamId; });
        // The search may find nobody if the member has left in the meantime; that counts as not
        // ready, and the iterator isn't followed.
        const bool isReady = now != _entries.end() && (*now)->IsValid();
        if (isReady && (*now)->CanGuard()) Assign({teamId}, "code.guildwarmgrview.9");
        else UIAlert::Refuse(isReady ? "ui.war.rests" : "code.uiguildwarentrylistelem.1");
    });
}
void GuildWarMgrView::Assign(const List<String>& teamIds, const char* refused) {
    AskServer<GameRequest::AssignGuildFortressEntry>({teamIds}, [self = Ref<GuildWarMgrView>(this), refused](const auto& answer) {
        // The refusal comes before the check of the screen, so the player hears of it even after
        // leaving.
        if (answer.assignedIds.empty() && refused) return UIAlert::Refuse(refused);
        if (!self || !self->IsStarted()) return;
        // Only the ids the server confirms are marked. If two were asked for and one came back,
        // the other stays free.
        for (const Entry& entry : self->_entries)
            if (answer.assignedIds.Contains(entry->_member->teamId)) entry->_assigned = true;
        self->RefreshList();
    });
}
void GuildWarMgrView::DeassignEntry(const Entry& entry) {
    if (!DemandKeys()) return;
    // The row pressed exists only after a Look, so tomorrow is there to name the season and day.
    // The captured entry stays alive until the answer comes.
    AskServer<GameRequest::DeassignGuildFortressEntry>({_tomorrow->season, _tomorrow->day, entry->_member->teamId},
                                                       [self = Ref<GuildWarMgrView>(this), entry](const auto&) {
        entry->_assigned = false;
        if (self && self->IsStarted()) self->RefreshList();
    });
}

}  // namespace game
