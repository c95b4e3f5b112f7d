/*
 * Shows one guild on tabs for its standing, its members and its vault. Show fills the popup from a
 * guild record with rank and score, while ShowOf first fetches these by id, or goes to the
 * player's own guild screen. Tab clicks set the mode and lead to Refresh, which writes just the
 * parts of that tab; the member tab first loads the people it needs. When a new week begins,
 * LookAgain updates the standing and has the members loaded again.
 */
#include "screens/guild/UIGuildInfoPopup.h"

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/RankRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/friend/FriendUtil.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guild/UIGuildNoticeEditPopup.h"
#include "screens/guild/UIGuildOrnamentInfo.h"
#include "screens/parts/menu/Ways.h"
#include "server/AskServer.h"
#include "server/requests/GuildRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIGuildInfoPopup, modeTab, guildInfo, rankLabel, scoreLabel, guildCoinLabel, expBar, guildMemberList, guildOrnamentList,
        switcherGuildOrnamentListIsEmpty, switcherIsOwn)
METHODS(UIGuildInfoPopup, OnEvent_TabClick, OnEvent_ImpossibleTabClick, OnEvent_NoticeEditClick)

static const Fills ways([] { Ways::guildOf = [](const String& guildId) { UIGuildInfoPopup::ShowOf(guildId); }; });

void UIGuildInfoPopup::Show(const Ptr<GuildSchema>& guild, int32_t rank, int32_t score) {
    auto* popup = UIPopupBase::Show<UIGuildInfoPopup>("Ui/Popup/Guild/GuildInfoPopup");
    if (!popup) return;
    // Has to be set before IsOwn is asked below, since IsOwn reads the id from this record.
    popup->_guildSchema = guild;
    popup->_rank = rank;
    popup->_score = score;
    if (auto* vault = popup->modeTab->GetTabConfigBySource("Vault")) vault->isLocked = !popup->IsOwn();
    Switch(popup->switcherIsOwn, popup->IsOwn());
    popup->modeTab->Init("Guild");
    GuildViewUtil::WhenWeekBegins(popup->Object(), [popup] { popup->LookAgain(); });
}
static constexpr int32_t GuildInfoPopupVisitGuild = 2;

void UIGuildInfoPopup::ShowOf(const String& guildId) {
    // The player's own guild has a screen of its own, so no request is made for it.
    if (GuildApi::IsValidObjectId(Team().guildId.View()) && Team().guildId == guildId) return Ways::guildInfo();
    if (!GuildRequestUtil::CheckGuildRequestAvailability(false)) return;
    AskServer<GameRequest::FindGuildById>({guildId, GuildInfoPopupVisitGuild}, [](const auto& answer) {
        if (!answer.guild) return UIAlert::Refuse("ui.guild.gone");
        Show(answer.guild, answer.rank, answer.score);
    });
}
// Takes over rank and score but keeps the guild record. Clearing the member flag makes the tab
// click below request the ranking again if the member tab is open; otherwise that waits until it
// is clicked.
void UIGuildInfoPopup::LookAgain() {
    AskServer<GameRequest::FindGuildById>(this, {_guildSchema->_id, GuildInfoPopupVisitGuild}, [this](const auto& answer) {
        _rank = answer.rank;
        _score = answer.score;
        _hasMemberList = false;
        OnEvent_TabClick(_mode);
    }, Silently());
}
// The validity check keeps a team without a guild from matching merely because two unset ids are
// equal.
bool UIGuildInfoPopup::IsOwn() const { return GuildApi::IsValidObjectId(Team().guildId.View()) && Team().guildId == _guildSchema->_id; }

void UIGuildInfoPopup::OnEvent_TabClick(const String& key) {
    _mode = key;
    // Members are requested on the first visit to their tab; a guild with an empty list is drawn
    // without asking.
    if (key == "Member" && !_hasMemberList && !_guildSchema->members.empty()) RequestMembers();
    else Refresh();
}
void UIGuildInfoPopup::OnEvent_ImpossibleTabClick(const String&) { UIAlert::Refuse("code.uiguildinfopopup.1"); }
void UIGuildInfoPopup::OnEvent_NoticeEditClick() {
    // The popup may be gone by the time the editor closes, hence the checked reference.
    UIGuildNoticeEditPopup::Show([self = Ref(this)](UIPopupResult result) {
        if (self && result == UIPopupResult::Ok) self->Refresh();
    });
}

void UIGuildInfoPopup::RequestMembers() {
    // On failure the popup returns to the guild tab, and as the flag stays false, the next click
    // on the member tab tries again.
    AskServer<GameRequest::GetGuildMemberRanking>(this, {_guildSchema->_id, true}, [this](const auto& answer) {
        _hasMemberList = true;
        people.Take(answer);
        Refresh();
    }, [this] { modeTab->Select([](const String& key) { return key == "Guild"; }); });
}

void UIGuildInfoPopup::Refresh() {
    const GuildSchema& guild = *_guildSchema;
    if (guildInfo) guildInfo->SetSource(_guildSchema);
    if (_mode == "Guild") {
        Write(rankLabel, _rank < 1 ? Localizer::LT("code.uiguildinfopopup.3") : Localizer::LTFormat("code.uiguildinfopopup.2", _rank));
        Write(scoreLabel, Localizer::LTFormat("code.uiguildinfopopup.4", _score));
        const int32_t level = GuildApi::GetGuildLevel(guild.accumExp);
        const auto needed = double(GuildApi::GetGuildReqExpToNextLevel(level));
        // At the highest level the bar is simply full and no division takes place. Below it, 30
        // points of 120 needed give 0.25.
        if (expBar) expBar->Set(level >= GuildApi::GetGuildMaxLevel() ? 1 : float(double(GuildApi::GetGuildExp(guild.accumExp)) / needed));
    } else if (_mode == "Member" && guildMemberList) {
        // Row handler and sorter are set before the list gets its source, so that Renew already
        // works with them.
        guildMemberList->postProcessor = [](UIGuildMemberListElem& row) {
            row.OnDetail = [](const auto& source) { FriendUtil::ShowTeam(source->teamId); };
        };
        guildMemberList->customSorter = UIGuildMemberListSorter::GuildInfoPopupPrivateSorter();
        guildMemberList->SetSourceList(people.Members(_guildSchema)).Renew();
    } else if (_mode == "Vault") {
        Write(guildCoinLabel, Localizer::LTFormat("code.uiguildinfopopup.5", GuildApi::GetGuildCoin(&guild)));
        List<int32_t> ornaments = Empty;
        for (const auto& owned : guild.ornaments) ornaments.push_back(owned->type);
        if (guildOrnamentList) guildOrnamentList->SetSourceList(ornaments).Renew();
        Switch(switcherGuildOrnamentListIsEmpty, ornaments.empty());
    }
}

}  // namespace game
