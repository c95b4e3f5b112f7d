/*
 * Draws the rival house's forts for the player and lets him take a share of a fallen one or open
 * one to attack. Refresh asks the server, keeps the day, the entry state and the teams for the
 * later steps, and has Create turn the forts into shuffled rows. ShowWhatIsLeft then reads the
 * rows again to set the two switches for the whole page. A touched row goes to TakeReward or
 * ShowFort. Param()->chosen remembers which fort is open, so that an answer arriving after the
 * page has been left and entered again can reopen it; 0 stands for none.
 */
#include "screens/guildwar/GuildWarOffenseView.h"

#include <algorithm>

#include "account/guild/GuildDescTool.h"
#include "account/guild/GuildWarHours.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/MersenneTwister.h"
#include "data/GuildRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guildwar/LeaveWithTheWar.h"
#include "screens/guildwar/UIGuildWarOffenseEntryPopup.h"
#include "screens/guildwar/UIGuildWarOffenseRecordList.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIGuildWarOffenseFortressListElem, labelType, labelName, labelGuard, labelHp, labelAttackCount, sprIcon, barHp, switcherByOccupied,
        switcherByHasRecords, switcherByInCombat, switcherByHasReward, switcherByTried)
MEMBERS(UIGuildWarOffenseFortressList)
MEMBERS(GuildWarOffenseView, labelScore, labelOccupyCount, labelBattleCount, infoTargetGuild, fortressList, switcherIsKnown,
        switcherHasReward, switcherCanAttack)
METHODS(GuildWarOffenseView, OnSelectedFortressListElem)

namespace {

// The param is required: Refresh reads the rival's guildId from it and ShowFort writes the chosen
// fort into it, both without a null check.
const Screen<GuildWarOffenseView> screen(
    {.needsParam = true, .title = "code.uitopbar.60", .music = SoundCategory::GuildWarMainView, .hasPurses = false});

/// What everybody's order is drawn from. Ids are plain letters and digits.
int32_t OrderSeed(const String& teamId, int64_t resetTime) {
    // Unsigned on purpose, since the multiplication wraps for longer ids and signed overflow would
    // be undefined. For "ab" it goes 97, then 97 * 31 + 98 = 3105.
    uint32_t hash = 0;
    for (const char letter : teamId.View()) hash = hash * 31 + uint8_t(letter);
    // Both halves of the 64-bit time go in, so nothing of it is cut off. With 3105 and a reset
    // time of 5 the seed is 3108, and it stays so for as long as the team and the reset time do.
    return int32_t(hash ^ uint32_t(resetTime) ^ uint32_t(resetTime >> 32));
}

}  // namespace

// ---- a fort ----

int32_t UIGuildWarOffenseFortressListElemSource::MaxHp() const {
    return GuildWarFortressMaxHp(_season, _fortress->type, _fortress->teamId);
}
// TakeReward adds our team id to the rewarded list of the listed fort, which turns this false
// without another question to the server.
bool UIGuildWarOffenseFortressListElemSource::HasReward() const { return HasFallen() && !_fortress->rewarded.Contains(Team()._id); }

List<Ptr<UIGuildWarOffenseFortressListElemSource>> UIGuildWarOffenseFortressListElemSource::Create(
    const GuildWarEntryStateSchema& entryState, int32_t season, const List<Ptr<GuildWarOffenseFortressSchema>>& fortresses,
    const List<Ptr<TeamSchema>>& teams) {
    List<Ptr<UIGuildWarOffenseFortressListElemSource>> sources = Empty;
    for (const auto& fort : fortresses) {
        if (!fort) continue;
        // An unguarded fort has an empty teamId, and is given a null team without a search. Combat
        // and tried marks are looked up by guild and type together, and copied here, so they stay
        // as they were until the next answer.
        sources.push_back(std::make_shared<UIGuildWarOffenseFortressListElemSource>(UIGuildWarOffenseFortressListElemSource{
            season, fort, fort->teamId.empty() ? nullptr : FindRecord(teams, &TeamSchema::_id, fort->teamId),
            entryState.IsInCombat(fort->guildId, fort->type), entryState.IsTried(fort->guildId, fort->type)}));
    }
    // The generator is made anew from the same seed at each call, so a refresh on the same day
    // keeps the rows in place as long as the forts arrive in the same order and number.
    MersenneTwister order(OrderSeed(Team()._id, entryState.resetTime));
    Shuffle(order, sources);
    return sources;
}

void UIGuildWarOffenseFortressListElem::OnRefresh() {
    if (!Source()) return;
    const UIGuildWarOffenseFortressListElemSource& source = *Source();
    const GuildWarOffenseFortressSchema& fort = *source._fortress;
    const int32_t most = source.MaxHp();
    Write(labelName, GuildWarDescTool::BuildFortressName(fort, source._team.get()));
    if (labelGuard) labelGuard->SetPlainText(source._team ? source._team->name : Localizer::LT("code.uiguildwardefensefortresslistelem.1"));
    Write(labelType, GuildWarDescTool::BuildTypeName(fort));
    // A hidden fort gets a fixed text instead of its hit points.
    Write(labelHp, fort.IsHidden() ? Localizer::LT("code.uiguildwaroffensefortresslistelem.1") : Format("{0}/{1}", fort.hp, most));
    Write(labelAttackCount, Format("{0}", int32_t(fort.records.size())));
    if (sprIcon) {
        sprIcon->SetSprite(GuildWarDescTool::BuildIconName(source._season, fort));
        const bool isOver = source.HasFallen() || source._tried;
        // Grey for a fort that has fallen or that we have tried already. White has to be set
        // explicitly, because the row may have been grey before.
        sprIcon->SetColor(isOver ? Color{0.321f, 0.321f, 0.321f, 0.894f} : Color{1, 1, 1, 1});
    }
    // Without a maximum the bar is empty instead of dividing by zero. 300 of 1200 gives 0.25; the
    // casts keep this from being an integer division, which would give 0.
    if (barHp) barHp->Set(most > 0 ? float(fort.hp) / float(most) : 0);
    Switch(switcherByOccupied, source.HasFallen());
    Switch(switcherByHasRecords, !fort.IsHidden());
    Switch(switcherByInCombat, source._inCombat);
    Switch(switcherByHasReward, source.HasReward());
    Switch(switcherByTried, source._tried);
}

// ---- the table ----

void GuildWarOffenseView::ResetPrivateVariables() {
    // With the entry state gone, OnSelectedFortressListElem ignores touches until Refresh has its
    // answer.
    _daily = nullptr;
    _entryState = nullptr;
    _teams = Empty;
}
void GuildWarOffenseView::OnStartup() {
    Session::Instance().TeamSaveData()->DisableGuildWarOffenseNotifierToday();
    NotifierManager::Instance().InvalidateAll();
    LeaveWithTheWar(*this, "ui.war.dayover");
    // Taken off before it is added, so that opening the page again doesn't leave two listeners and
    // refresh twice.
    GuildRequestUtil::LookedAgain.RemoveAllOf(this);
    GuildRequestUtil::LookedAgain.Add(this, [this] {  // a housemate has felled that fort meanwhile
        if (!IsStarted()) return;
        // The open popup still shows the fort as it was. It is closed and the choice forgotten
        // before the refresh, otherwise the answer would open the same fort again.
        UIPopupBase::CloseSpecifiedPopups<UIGuildWarOffenseEntryPopup>();
        Param()->chosen = 0;
        Refresh();
    });
    // Rows of an earlier visit go away at once, and switcherIsKnown stays off until the first
    // answer is in.
    if (fortressList) fortressList->Clear();
    Switch(switcherIsKnown, false);
    Refresh();
    LookAtTheWarAgain(*this, [this] {
        // An open popup holds records of the last answer, so the list isn't replaced behind it.
        if (UIPopupBase::Popups().empty()) Refresh();
    });
}
void GuildWarOffenseView::OnCleanup() { TimeEventSystem::Attach(Object()).Clear(); }

void GuildWarOffenseView::Refresh() {
    AskServer<GameRequest::EnterGuildWarOffenseView>({Param()->guildId}, [self = Ref<GuildWarOffenseView>(this)](const auto& answer) {
        // The answer may come after the page has closed, or lack its records. Nothing is stored
        // then, and what was shown stays.
        if (!self || !self->IsStarted() || !answer.daily || !answer.entryState) return;
        self->_daily = answer.daily;
        self->_entryState = answer.entryState;
        self->_teams = answer.teams;
        Switch(self->switcherIsKnown, true);
        const String& rival = self->Param()->guildId;
        const int32_t season = answer.daily->season;
        const int32_t fallen = int32_t(std::ranges::count_if(answer.fortresses, [](const auto& fort) { return fort && fort->hp < 1; }));
        Write(self->labelOccupyCount, Format("{0}/{1}", fallen, int32_t(answer.fortresses.size())));
        const GuildWarSeasonData* war = answer.daily->CachedSeasonData();
        const int32_t battles = war ? war->maxBattleCount : 0;
        // Battles left of those allowed against this rival: 5 allowed and 2 fought gives "3/5".
        Write(self->labelBattleCount, Format("{0}/{1}", battles - answer.entryState->GetBattleCount(rival), battles));
        Write(self->labelScore,
              Localizer::LTFormat("code.guildwaroffenseview.1", Format("{0:N0}", answer.daily->GetTotalOffenseScore(rival))));
        if (self->infoTargetGuild) self->infoTargetGuild->SetSource(answer.guild);
        if (self->fortressList)
            self->fortressList
                ->SetSourceList(
                    UIGuildWarOffenseFortressListElemSource::Create(*answer.entryState, season, answer.fortresses, answer.teams))
                .Renew();
        // Comes after the list has its new sources and the fields are stored, since it reads both.
        self->ShowWhatIsLeft();
        if (UIPopupBase::GetLastPopup()) return;  // he has touched one meanwhile
        // Reopens the fort that was chosen before the page was left. The loop ends at the first
        // match, and a type that is no longer listed opens nothing.
        for (auto* row : self->Rows())
            if (row->Source()->_fortress->type == self->Param()->chosen) return self->ShowFort(*row);
    }, [self = Ref<GuildWarOffenseView>(this)] {  // who has fought over midnight has another rival now
        // Both have to hold, the server's Guild_Changed and a war that is open at this moment. For
        // another error this returns false and the page stays.
        const bool hasAnotherRival = GameClient::Instance().LastErrMsg() == "Guild_Changed" && GuildWarHours::At(Now()).IsOpen();
        if (hasAnotherRival && self && self->IsStarted()) LeaveAfterTheWar(*self, "ui.war.dayover");
        return hasAnotherRival;  // told by the client, it would bring the house up to date, and this page would ask again
    });
}

/// What somebody can still do there comes first: a share to take, then a fort to attack.
void GuildWarOffenseView::ShowWhatIsLeft() {
    // The rows are asked, not the server, so this can be called again after a reward has been
    // taken. Where there are rows, _daily and _entryState must be set.
    const List<UIGuildWarOffenseFortressListElem*> rows = Rows();
    Switch(switcherHasReward, std::ranges::any_of(rows, [](const auto* row) { return row->Source()->HasReward(); }));
    Switch(switcherCanAttack, std::ranges::any_of(rows, [this](const auto* row) {
        const GuildWarOffenseFortressSchema& fort = *row->Source()->_fortress;
        // A fort counts only while it stands, hasn't been tried by us and still has a battle left
        // for it.
        return fort.hp > 0 && !row->Source()->_tried && _entryState->HasRemainedBattleCount(_daily->season, fort.guildId, fort.type);
    }));
}

List<UIGuildWarOffenseFortressListElem*> GuildWarOffenseView::Rows() const {
    if (!fortressList) return Empty;
    return fortressList->ContElems();
}
void GuildWarOffenseView::OnSelectedFortressListElem(UIGuildWarOffenseFortressListElem& elem) {
    const auto fort = elem.Source();
    if (!fort || !_entryState) return;
    // The reward goes first. Once it has been taken, the same touch opens the fallen fort like
    // another one.
    if (fort->HasReward()) TakeReward(fort);
    else ShowFort(elem);
}
void GuildWarOffenseView::ShowFort(UIGuildWarOffenseFortressListElem& elem) {
    const auto fort = elem.Source();
    Param()->chosen = fort->_fortress->type;
    // Holds a Ref instead of the reference, because the popup may close after the list has been
    // renewed and the row is gone.
    const auto mark = [row = Ref<UIGuildWarOffenseFortressListElem>(&elem)](bool isChosen) {
        if (!row) return;
        row->SetTagActive("Chosen", isChosen);
        row->RefreshTags();
    };
    mark(true);
    // The first callback forgets the choice before it refreshes, so the answer doesn't reopen the
    // popup. The second runs with the popup's result and takes the mark off the row.
    UIGuildWarOffenseEntryPopup::Show(_entryState, _daily->season, fort->_fortress, fort->_team, _teams,
                                      [self = Ref<GuildWarOffenseView>(this)] {
        if (!self || !self->IsStarted()) return;
        self->Param()->chosen = 0;
        self->Refresh();
    }, [mark, type = Param()->chosen, self = Ref<GuildWarOffenseView>(this)](UIPopupResult) {
        mark(false);
        // The choice is kept while another view is loading, for that is how the fort is found
        // again on return. It is also kept if it has changed meanwhile: closing fort 3 after fort
        // 5 was chosen must leave the 5.
        if (self && self->IsStarted() && !ViewLoader::Instance().IsLoading() && self->Param()->chosen == type) self->Param()->chosen = 0;
    });
    LetAnotherBeChosen(*fortressList, elem);
}

void GuildWarOffenseView::TakeReward(const Ptr<UIGuildWarOffenseFortressListElemSource>& fort) {
    AskServer<GameRequest::GetGuildWarOccupyReward>({fort->_fortress->guildId, {fort->_fortress->type}},
                                                    [self = Ref<GuildWarOffenseView>(this), fort](const auto& answer) {
        // An empty list means that the server granted nothing, so neither the fort nor the team is
        // changed.
        if (answer.appliedTargetTypes.empty()) return UIAlert::Refuse("code.guildwaroffenseview.2");
        if (self && self->fortressList)
            for (const auto& listed : self->fortressList->Sources())  // they may have been listed anew meanwhile
                if (listed->_fortress->type == fort->_fortress->type) listed->_fortress->rewarded.push_back(Team()._id);
        // Applied even if the page is gone: the reward belongs to the team, and only the drawing
        // depends on self.
        ApplyAnswer(answer, {AnalyticsActionType::GetGuildWarOccupyReward});
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, [self] {
            if (!self) return;
            // The sources were changed above, so redrawing the rows and the switches is enough and
            // no new Refresh is needed.
            for (auto* row : self->Rows()) row->Refresh();
            self->ShowWhatIsLeft();
        });
    });
}

}  // namespace game
