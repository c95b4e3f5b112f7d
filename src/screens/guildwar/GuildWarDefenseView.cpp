/*
 * Shows how the guild's own forts have held against the rival guild, as a table with a popup for a
 * single fort. Each Refresh asks the server, counts the guarded forts, picks the open or closed
 * state and turns the answer into row sources. A selected row opens the popup, and the view keeps
 * a reference to it so that a later answer can refill it in place. Rows and popup read the same
 * source, which joins a fort with its defender, yesterday's record and the rival's record of the
 * attack.
 */
#include "screens/guildwar/GuildWarDefenseView.h"

#include <algorithm>
#include <cmath>

#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/GuildRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/IconTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/guildwar/LeaveWithTheWar.h"
#include "screens/guildwar/UIGuildWarOffenseRecordList.h"
#include "server/AskServer.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(UIGuildWarDefenseFortressListElem, labelTeamName, labelName, labelType, labelDefRate, labelHp, sprFortress, barHp,
        switcherByOccupied, switcherByHasDefender, switcherByIsMine)
MEMBERS(UIGuildWarDefenseFortressList)
MEMBERS(GuildWarDefenseView, labelNotice, labelGuildName, labelAvgDefRate, labelAssignedFortressCount, sprGuildMark, fortressList,
        switcherByState, switcherByHasRival, switcherByIsOnGuard)
METHODS(GuildWarDefenseView, OnSelectedFortressListElem)
MEMBERS(UIGuildWarDefenseEntryPopup, sprFortress, labelType, labelHp, labelTeamName, labelDefRate, labelYesterdayDefRate, barHp, records,
        switcherByHasRecords, switcherByOccupied)

namespace {

const Screen<GuildWarDefenseView> screen({.title = "code.uitopbar.59", .music = SoundCategory::GuildWarMainView, .hasPurses = false});

/// 100 only where the rival has won nothing.
float RateOf(const GuildWarDefenseFortressSchema& fort) {
    // Rounded down, so that a single lost point already shows: 299 over 3 attacks is 99.67 and
    // gives 99. A fort without attacks counts as 100, which also avoids dividing by zero.
    return fort.defCount < 1 ? 100 : std::floor(fort.totalDef / float(fort.defCount));
}

}  // namespace

// ---- a fort ----

int32_t UIGuildWarDefenseFortressListElemSource::MaxHp() const {
    return GuildWarFortressMaxHp(_season, _fortress->type, _fortress->teamId);
}
String UIGuildWarDefenseFortressListElemSource::TeamName() const {
    if (_fortress->teamId.empty()) return Localizer::LT("code.uiguildwardefensefortresslistelem.1");
    // The number only tells namesakes apart: it stands back.
    return _team ? Format("{0} [9aa0d0]#{1}[-]", EscapeMarkup(_team->name.View()), _team->nameNo) : String("??");
}
float UIGuildWarDefenseFortressListElemSource::DefAvgRate() const { return _fortress->defCount < 0 ? 0 : RateOf(*_fortress); }

// Builds one source per fort, in the order given, and skips null entries. The records are joined
// by id here, once, so rows and popup need no further searching. Whatever isn't found stays null
// and has to be checked by the reader.
List<Ptr<UIGuildWarDefenseFortressListElemSource>> UIGuildWarDefenseFortressListElemSource::Create(
    const String& guildId, int32_t season, const List<Ptr<GuildWarDefenseFortressSchema>>& fortresses,
    const List<Ptr<GuildWarDefenseFortressSchema>>& yesterdayFortresses, const List<Ptr<TeamSchema>>& teams,
    const GuildWarDailySchema* oppDaily) {
    List<Ptr<UIGuildWarDefenseFortressListElemSource>> sources = Empty;
    for (const auto& fort : fortresses) {
        if (!fort) continue;
        const auto source = std::make_shared<UIGuildWarDefenseFortressListElemSource>();
        source->_fortress = fort;
        source->_season = season;
        source->_team = FindRecord(teams, &TeamSchema::_id, fort->teamId);
        // Yesterday's fort is looked up by its defender, not by its type, since a team may have
        // changed forts overnight. Without this check, an unguarded fort would be matched with
        // some fort that was unguarded yesterday.
        if (!fort->teamId.empty() && fort->teamId != NilId)
            source->_yesterdayFortress = FindRecord(yesterdayFortresses, &GuildWarDefenseFortressSchema::teamId, fort->teamId);
        // The rival's list may name forts of other guilds, so guild and type must both match. The
        // first match is taken. Without the rival's day _attacked stays null.
        if (oppDaily)
            for (const auto& attacked : oppDaily->offForts)
                if (attacked && attacked->guildId == guildId && attacked->type == fort->type) {
                    source->_attacked = attacked;
                    break;
                }
        sources.push_back(source);
    }
    return sources;
}

void UIGuildWarDefenseFortressListElem::OnRefresh() {
    if (!Source()) return;
    const UIGuildWarDefenseFortressListElemSource& fort = *Source();
    const int32_t most = fort.MaxHp(), hp = fort._attacked ? fort._attacked->hp : 0;
    if (sprFortress) sprFortress->SetSprite(GuildWarDescTool::BuildIconName(fort._season, fort._fortress->type));
    Write(labelTeamName, fort.TeamName());
    // Falls back to TeamName when there is no team record, so an unguarded fort still gets its
    // text here.
    Write(labelName, fort._team ? String(EscapeMarkup(fort._team->name.View())) : fort.TeamName());
    Write(labelType, Format("{0}", fort._fortress->type));
    Write(labelHp, Format("{0}/{1}", hp, most));
    Write(labelDefRate, Format("{0:F0}%", fort.DefAvgRate()));
    // Both numbers are converted first, as whole numbers would give 0 for anything below full: 30
    // of 120 must fill a quarter.
    if (barHp) barHp->Set(most > 0 ? float(hp) / float(most) : 0);
    Switch(switcherByOccupied, fort._fortress->hp < 1);
    Switch(switcherByHasDefender, !fort._fortress->teamId.empty());
    Switch(switcherByIsMine, fort._fortress->teamId == Team()._id);
}

// ---- the table ----

void GuildWarDefenseView::OnStartup() {
    // Until the first answer arrives the view stands in "Init" and rows can't be opened, because
    // OnSelectedFortressListElem checks this flag.
    _hasRival = false;
    if (switcherByState) switcherByState->Switch("Init");
    LeaveWithTheWar(*this, "ui.war.dayover");
    Refresh();
    LookAtTheWarAgain(*this, [this] { Refresh(); });
}
void GuildWarDefenseView::OnCleanup() { TimeEventSystem::Attach(Object()).Clear(); }

void GuildWarDefenseView::Refresh() {
    // The answer may arrive after the view has been closed or destroyed, so the callback holds a
    // Ref and checks it before touching anything.
    AskServer<GameRequest::EnterGuildWarDefenseView>({}, [self = Ref<GuildWarDefenseView>(this)](const auto& answer) {
        if (!self || !self->IsStarted()) return;
        self->_hasRival = answer.oppDaily && !answer.oppTeams.IsNull();
        self->_oppTeams = answer.oppTeams;
        int32_t assigned = 0, all = 0;
        float sum = 0;
        for (const auto& fort : answer.fortresses) {
            if (!fort) continue;
            // The comparison adds 1 for a guarded fort and 0 for an unguarded one.
            assigned += !fort->teamId.empty();
            // Unguarded forts enter the average as well, and each rate is already rounded down.
            // Rates of 100, 100 and 99 make 299, and 299 / 3 shows as 99 below, so the average
            // reads 100 only if every fort does.
            sum += RateOf(*fort);
            ++all;
        }
        const bool isOpen = answer.guild && assigned >= GuildWarRows().reqFortressCountForDefense;
        Switch(self->switcherByState, isOpen ? "Open" : "Close");
        Switch(self->switcherByHasRival, self->_hasRival);
        Switch(self->switcherByIsOnGuard, FindRecord(answer.fortresses, &GuildWarDefenseFortressSchema::teamId, Team()._id) != nullptr);
        Write(self->labelNotice, Localizer::LT(answer.day == 1 ? "code.guildwardefenseview.2" : "code.guildwardefenseview.3"));
        // The lines below read answer.guild without checking it. isOpen includes that check, so
        // this return must stay ahead of them.
        if (!isOpen) return;
        if (self->labelGuildName) self->labelGuildName->SetPlainText(answer.guild->name);
        if (self->sprGuildMark) self->sprGuildMark->SetSprite(GuildMarkIconTable::Instance().GetSpriteName(answer.guild->mark));
        Write(self->labelAssignedFortressCount, Format("{0}/{1}", assigned, all));
        Write(self->labelAvgDefRate, Localizer::LTFormat("code.guildwardefenseview.1", all ? std::floor(sum / float(all)) : 100));
        if (self->fortressList)
            self->fortressList
                ->SetSourceList(UIGuildWarDefenseFortressListElemSource::Create(
                    answer.guild->_id, answer.season, answer.fortresses, answer.yesterdayFortresses, answer.teams, answer.oppDaily.get()))
                .Renew();
        // A popup that is still open gets the new numbers too. Its fort is found again by type,
        // since the sources it was first filled from have just been replaced.
        if (!self->_card || !self->fortressList) return;
        for (const auto& fort : self->fortressList->Sources())
            if (fort->_fortress->type == self->_card->Type()) self->_card->Set(*fort, answer.oppTeams);
    });
}

void GuildWarDefenseView::OnSelectedFortressListElem(UIGuildWarDefenseFortressListElem& elem) {
    if (!elem.Source() || !_hasRival) return;
    // The row is held by a Ref because the popup's callback runs much later, when a refresh may
    // already have done away with the row.
    const auto mark = [row = Ref<UIGuildWarDefenseFortressListElem>(&elem)](bool isChosen) {
        if (!row) return;
        row->SetTagActive("Chosen", isChosen);
        row->RefreshTags();
    };
    mark(true);
    // Kept so that Refresh can reach the popup while it is open. The callback takes the mark off
    // the row once the popup reports its result.
    _card = UIGuildWarDefenseEntryPopup::Show(*elem.Source(), _oppTeams, [mark](UIPopupResult) { mark(false); });
    LetAnotherBeChosen(*fortressList, elem);
}

// ---- one of them ----

UIGuildWarDefenseEntryPopup* UIGuildWarDefenseEntryPopup::Show(const UIGuildWarDefenseFortressListElemSource& fort,
                                                               const List<Ptr<TeamSchema>>& oppTeams, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGuildWarDefenseEntryPopup>("Ui/Popup/GuildWar/GuildWarDefenseEntryPopup", std::move(callback));
    if (popup) popup->Set(fort, oppTeams);
    return popup;
}
// Runs when the popup opens and again on each refresh while it is open. It therefore writes every
// part anew, including those that have become empty, and keeps the type by which Refresh finds the
// fort.
void UIGuildWarDefenseEntryPopup::Set(const UIGuildWarDefenseFortressListElemSource& fort, const List<Ptr<TeamSchema>>& oppTeams) {
    const GuildWarDefenseFortressSchema& own = *fort._fortress;
    _type = own.type;
    // Unlike the table, a day without attacks shows a text here instead of 100%. With attacks, a
    // total of 250 over 4 is 62.5 and shows as 62%.
    const auto rate = [](const GuildWarDefenseFortressSchema* day) {
        return day && day->defCount > 0 ? Format("{0:F0}%", RateOf(*day)) : Localizer::LT("code.uiguildwardefenseentrypopup.1");
    };
    Write(labelType, Format("No.{0}", GuildWarDescTool::BuildTypeName(own)));
    Write(labelTeamName, GuildWarDescTool::BuildFortressName(own, fort._team.get()));
    if (sprFortress) sprFortress->SetSprite(GuildWarDescTool::BuildIconName(fort._season, own.type));
    Write(labelDefRate, rate(&own));
    Write(labelYesterdayDefRate, rate(fort._yesterdayFortress.get()));

    const List<Ptr<GuildWarOffenseRecordSchema>> attacks =
        fort._attacked ? fort._attacked->records : List<Ptr<GuildWarOffenseRecordSchema>>();
    // Without recorded attacks the fort counts as untouched and shows its full points. Where there
    // are attacks, _attacked can't be null, because the list came from it.
    const int32_t most = fort.MaxHp(), hp = attacks.empty() ? most : fort._attacked->hp;
    if (records) records->SetSourceList(UIGuildWarOffenseRecordListElemSource::Create(attacks, oppTeams)).Renew();
    Write(labelHp, Format("{0:N0}/{1:N0}", hp, most));
    // A maximum of 0 gives a full bar instead of a division by zero.
    if (barHp) barHp->Set(most > 0 ? float(hp) / float(most) : 1);
    Switch(switcherByHasRecords, !attacks.empty());
    // Whether the fort has fallen is read from our own record, not from the rival's points shown
    // above.
    Switch(switcherByOccupied, own.hp < 1);
}

}  // namespace game
