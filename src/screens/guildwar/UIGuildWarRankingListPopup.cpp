/*
 * Shows the guild war rankings page by page, for guilds, teams or the members of the player's own
 * guild. The category tab decides which request RequestPage sends; Ask then joins each rank of the
 * answer with its team and guild, and passes the finished page to the base popup through Arrived.
 * The place given to RequestPage travels unchanged through the request and comes back with the
 * page. The labels and the list are written only when the function handed over with the page is
 * run.
 */
#include "screens/guildwar/UIGuildWarRankingListPopup.h"

#include "account/modes/RankDataSchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "data/RecordLists.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/parts/team/UITeamInfo.h"
#include "server/AskServer.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIGuildWarRankingListElem, infoTeam, infoGuild, labelRank, labelScore, switcherIsMine, switcherByWho)
MEMBERS(UIGuildWarRankingList)
MEMBERS(UIGuildWarRankingListPopup, tabCategory, listRanking, labelRank, labelScore)
METHODS(UIGuildWarRankingListPopup, OnChangeCategory)

static bool IsMine(const UIGuildWarRankingSource& row) { return row.rank->m == Team()._id || row.rank->m == Team().guildId; }

void UIGuildWarRankingListElem::OnRefresh() {
    if (!Source()) return;
    const UIGuildWarRankingSource& row = *Source();
    if (infoTeam) infoTeam->SetSource(row.team);
    if (infoGuild) infoGuild->SetSource(row.guild);
    Write(labelRank, Localizer::LTFormat("code.uiguildwarguildrankinglistelem.1", row.rank->cachedRank));
    Write(labelScore, Localizer::LTFormat("code.uiguildwarguildrankinglistelem.2", row.rank->s));
    Switch(switcherIsMine, IsMine(row));
    // The kind of row follows from what was found: no team means a guild, team and guild together
    // mean a team, and a team without its guild is shown as a member.
    Switch(switcherByWho, !row.team ? "Guild" : row.guild ? "Team" : "Member");
}

void UIGuildWarRankingListPopup::Show() {
    auto* popup = UIPopupBase::Show<UIGuildWarRankingListPopup>("Ui/Popup/GuildWar/GuildWarRankingListPopup");
    if (!popup) return;
    if (popup->tabCategory) popup->tabCategory->Init("Guild");
    if (popup->rankTab) popup->rankTab->Init("Top");
    // Set last, so that a change reported while the tabs get their start values doesn't make
    // OnChangeCategory reload.
    popup->_isOpen = true;
}

int32_t UIGuildWarRankingListPopup::Ranking() const {
    const String category = tabCategory ? tabCategory->Source() : String("Guild");
    // A missing tab or an unknown name counts as Guild.
    return int32_t(category == "Team" ? CategoryMode::Team : category == "Member" ? CategoryMode::Member : CategoryMode::Guild);
}
void UIGuildWarRankingListPopup::RequestPage(bool isTop, int32_t page, int32_t place) {
    const String& house = Team().guildId;
    switch (CategoryMode(Ranking())) {
        case CategoryMode::Guild:
            return Ask<GameRequest::GetGuildWarGuildRankingPaged>({house, isTop, page}, place);
        case CategoryMode::Team:
            return Ask<GameRequest::GetGuildWarTeamRankingPaged>({isTop, page}, place);
        case CategoryMode::Member:
            return Ask<GameRequest::GetGuildWarMemberRankingPaged>({house, isTop, page}, place);
    }
}

template <class R>
void UIGuildWarRankingListPopup::Ask(typename R::RequestData data, int32_t place) {
    AskServer<R>(this, std::move(data), [this, place](const auto& answer) {
        RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(answer.pageRanks, answer.pageTopRank, answer.page2ndRank);
        List<Ptr<UIGuildWarRankingSource>> rows = Empty;
        for (const auto& rank : answer.pageRanks) {
            const auto row = std::make_shared<UIGuildWarRankingSource>();
            row->rank = rank;
            // Answer types differ, so the compiler checks for each list; where there is no teams
            // list, row->team stays null and rank->m is read as the guild's id.
            if constexpr (requires { answer.teams; }) row->team = FindRecord(answer.teams, &TeamSchema::_id, rank->m);
            if constexpr (requires { answer.guilds; })
                row->guild = FindRecord(answer.guilds, &GuildSchema::_id, row->team ? row->team->guildId : rank->m);
            if (row->team) row->team->guild = row->guild;
            rows.push_back(row);
        }
        if constexpr (requires { answer.teams; })
            for (const auto& team : answer.teams)
                if (team) team->SetupServerBulkDatas({.actors = answer.repActors});
        // The function may run after the answer is gone, so it holds its own rows and numbers.
        Arrived(place, PageOf(answer, [this, rows, rank = answer.myRank, score = answer.myScore, total = answer.totalRank] {
            ShowOwnPlace(rank, total, rows.empty(), CategoryMode(Ranking()) == CategoryMode::Guild);
            // A rank below 1 means no place, so a fixed text stands in for the number.
            Write(labelRank, rank < 1 ? Localizer::LT("code.uiguildwarrankinglistpopup.2")
                                      : Localizer::LTFormat("code.uiguildwarrankinglistpopup.1", Format("{0:N0}", rank)));
            Write(labelScore, Localizer::LTFormat("code.uiguildwarrankinglistpopup.3", Format("{0:N0}", score)));
            if (!listRanking) return;
            listRanking->SetSourceList(rows).Renew();
            if (IsNear()) listRanking->Focus([](auto& elem) { return IsMine(*elem.Source()); });
        }));
    }, Again());
}

}  // namespace game
