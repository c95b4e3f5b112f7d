/*
 * Shows one ranking of teams, for hiring or helping, page by page, with details of the selected
 * team. Two sets of pages are kept, one from the top and one around the player's own place;
 * Pages() chooses by isNear, so isNear must be right before a page is asked for.
 * RequestAndInvalidate takes a page from its set or from the server and leads to Refresh, which
 * builds the rows and selects one. A selected row goes to OnSelectedRank, which keeps its own
 * store of details. ForgetOldPages must run before the first request on entering, or stale pages
 * would be shown.
 */
#include "screens/office/RaidOfficeViewContextRanking.h"

#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/rank/AsksAgain.h"
#include "server/AskServer.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

RECORD_ENUM(UIArenaHireHelpRankingType, TotalHireRanking, MonthlyHireRanking, TotalHelpRanking, MonthlyHelpRanking)
MEMBERS(UIArenaHireHelpRankingInfo, infoTeam, labelFormatters, switchers)
MEMBERS(UIArenaHireHelpRankingListElem)
MEMBERS(UIArenaHireHelpRankingList)
MEMBERS(RaidOfficeViewContextRanking, rankingType, rankTab, labelTitle, labelReset, labelRank, labelBattlePower, listRanks, selectedTeam,
        repActor, modelViewer, switcherIsEmpty, switcherWaitForResponse, switcherHasPrevPage, switcherHasNextPage, switcherNoSelectedRank)
METHODS(RaidOfficeViewContextRanking, OnRankTab, ShowPrevPage, ShowNextPage, OnSelectedRank)

void UIArenaHireHelpRankingInfo::OnRefresh() {
    const Value row = Source();
    if (!row) return;
    if (infoTeam && row->team) infoTeam->SetSource(row->team);
    const bool isOwn = row->team && row->team->_id == Team()._id;
    using Holds = LabelFormatterConditionType;
    using Asked = LabelFormatterValueType;
    // Own and foreign rows share one test: for the player's team isOwn is true and matches
    // IsMyTeam, for others it is false and matches IsNotMyTeam. A row without a team says yes to
    // Always alone.
    const auto holds = [&](Holds condition) {
        return condition == Holds::Always || (row->team && isOwn == (condition == Holds::IsMyTeam));
    };
    const auto valueOf = [&](Asked value) -> FormatValue {
        switch (value) {
            case Asked::Rank:
                return row->rank;
            case Asked::Score:
                return row->score;
            case Asked::Type:
                // The text keys count from 1 and the enum from 0, so TotalHireRanking (0) reads
                // key 1 and MonthlyHelpRanking (3) reads key 4. Reordering the enum would mix up
                // the texts.
                return Localizer::LT(Format("code.uiarenahirehelprankinginfo.{0}", int32_t(row->type) + 1).View());
            case Asked::None:
                break;
        }
        return String();
    };
    AnswerLayout(valueOf, holds);
}

// ---- coming and going ----

bool RaidOfficeViewContextRanking::IsMonthlyRanking() const {
    return rankingType == UIArenaHireHelpRankingType::MonthlyHireRanking || rankingType == UIArenaHireHelpRankingType::MonthlyHelpRanking;
}

void RaidOfficeViewContextRanking::OnEnter() {
    ForgetOldPages();
    Switch(switcherWaitForResponse, false);
    Switch(switcherNoSelectedRank, true);
    if (IsMonthlyRanking()) WaitForNextMonth();
    // Set before the tab and the request below, since Pages() depends on it. The tab is then
    // started to match.
    isNear = Param()->startsNear;
    if (rankTab) rankTab->Init(isNear ? "Near" : "Top");
    RequestAndInvalidate(Pages().page);
}
void RaidOfficeViewContextRanking::OnExit() {
    TimeEventSystem::Attach(Object()).Clear();
    // The age of the pages is counted from leaving, not from when each was fetched.
    lastCacheTime = Now();
}

/// Pages are believed for a while, and never into the next month.
void RaidOfficeViewContextRanking::ForgetOldPages() {
    // Ten minutes. Back after 9 (540,000 ms) the pages are kept, after 11 they are dropped.
    constexpr int64_t Trusted = 600'000;  // ms
    const int64_t now = Now();
    const int64_t month = PlanSchemaUtil::GetPeriodStart(ArenaRows().hireHelpRankResetPlan, now);
    // A monthly ranking must also have been left within the current period. Left 3 minutes before
    // the reset and entered 2 minutes after it, its pages are only 5 minutes old, but
    // lastCacheTime lies before the period's start, so they go. The total rankings look at the age
    // alone.
    if (now - lastCacheTime <= Trusted && (!IsMonthlyRanking() || lastCacheTime >= month)) return;
    // Both sets and the details go together, so a fresh ranking is not paired with old details.
    top = near = {};
    details = {};
}
void RaidOfficeViewContextRanking::WaitForNextMonth() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    times.SetPlanStartTime("month", TimeEventPriority::VeryHigh, ArenaRows().hireHelpRankResetPlan)
        .SetOnUpdate([this](int64_t remaining) {
        Write(labelReset, TimeFormatter::GetRemainTimeString(remaining));
    }).SetOnTime([this](int64_t) {
        // The page may have been entered only minutes ago, so its last leaving could still pass
        // the age test; 0 makes it fail for certain. The page asked for next then comes from the
        // server.
        lastCacheTime = 0;
        ForgetOldPages();
        RequestAndInvalidate(Pages().page);
        return TimeEventOnTimeResult::StopRunning;
    });
}

// ---- pages ----

void RaidOfficeViewContextRanking::OnRankTab(const String& tab) {
    // Kept in the param, where OnEnter reads it, so the choice outlasts this visit. Any tab name
    // other than "Near" means the top.
    Param()->startsNear = tab == "Near";
    if (std::exchange(isNear, Param()->startsNear) != isNear) RequestAndInvalidate(Pages().page);
}
void RaidOfficeViewContextRanking::TurnPage(int32_t offset) {
    // Refused before anything is asked, so a press at either end leaves the current page as it is.
    if (!Pages().Has(offset)) return UIAlert::Refuse("code.collectionviewcontextheroranking.5");
    RequestAndInvalidate(Pages().page + offset);
}

void RaidOfficeViewContextRanking::RequestAndInvalidate(int32_t page) {
    Write(labelTitle, Localizer::LT(isNear ? "code.collectionviewcontextheroranking.2" : "code.collectionviewcontextheroranking.1"));
    // Turn says whether the set already has the page; if so it is drawn at once, with no request.
    if (Pages().Turn(page)) return Refresh();
    Switch(switcherWaitForResponse, true);
    // asked remembers which set the request was for, because the tab may change before the answer
    // comes. The answer is kept in that set either way, but drawn only if the set is still the one
    // on show.
    AskServer<GameRequest::GetArenaHireHelpRankingPaged>(this, {IsHire(), IsMonthlyRanking(), !isNear, page},
                                                         [this, asked = &Pages()](const Ptr<Page>& answer) {
        asked->Keep(answer);
        if (asked == &Pages()) Refresh();
    }, [this, asked = &Pages(), again = AsksAgain(*this, [this] {
        // Asks again only if the set on show still has no current page, so a page that arrived
        // meanwhile is not fetched twice.
        if (!Pages().Current()) RequestAndInvalidate(Pages().page);
    })] {
        // On failure Refresh still has work to do: it ends the waiting state and sets the page
        // buttons, even when there is no page to list.
        if (asked == &Pages()) Refresh();
        return again();
    });
}

void RaidOfficeViewContextRanking::Refresh() {
    Switch(switcherWaitForResponse, false);
    Switch(switcherHasPrevPage, Pages().Has(-1));
    Switch(switcherHasNextPage, Pages().Has(1));
    const Ptr<Page> page = Pages().Current();
    if (!page || !listRanks) return;
    List<Ptr<UIArenaHireHelpRankingInfoSource>> rows = Empty;
    for (const auto& place : page->pageRanks) {
        const auto row = std::make_shared<UIArenaHireHelpRankingInfoSource>();
        row->type = rankingType;
        row->rank = place->cachedRank;
        row->score = int32_t(place->s);
        // The page carries its teams apart from its places, so each row looks its team up by id. A
        // row without one stays in the list, and the code that reads it checks for null.
        row->team = FindRecord(page->teams, &TeamSchema::_id, place->m);
        rows.push_back(row);
    }
    Switch(switcherIsEmpty, rows.empty());
    // Must come before the selection below: ShowDetail turns this switch off, and setting it
    // afterwards would hide details already shown.
    Switch(switcherNoSelectedRank, true);
    listRanks->SetSourceList(rows).Renew();
    const String& own = Team()._id;
    // Near the player the own team's row is sought, passing over rows without a team; from the top
    // the first row is taken.
    if (isNear) listRanks->SelectAndFocus([&own](auto& elem) { return elem.Source()->team && elem.Source()->team->_id == own; });
    else listRanks->SelectIndex(0);
}

// ---- who that is ----

void RaidOfficeViewContextRanking::OnSelectedRank(UIArenaHireHelpRankingListElem& elem) {
    const auto row = elem.Source();
    if (!row || !row->team) return;
    const String& teamId = row->team->_id;
    // Details fetched before are shown at once, without asking the server.
    if (const Ptr<Detail> known = details.ValueOf(teamId)) return ShowDetail(*row, *known);
    AskServer<GameRequest::GetArenaHireHelpRankingDetailInfo>(this, {teamId}, [this, row, teamId](const Ptr<Detail>& answer) {
        details[teamId] = answer;
        // The answer is stored in any case, but shown only if its row is still selected, so a slow
        // answer cannot replace the details of a row picked later.
        if (listRanks && listRanks->Source() == row) ShowDetail(*row, *answer);
    });
}

void RaidOfficeViewContextRanking::ShowDetail(const UIArenaHireHelpRankingInfoSource& row, const Detail& detail) {
    Switch(switcherNoSelectedRank, false);
    // Done before SetSource, so the card finds the guild when it draws. The team is shared with
    // the stored details, which therefore keep the guild too.
    if (detail.team) detail.team->guild = detail.guild;  // the card itself only has its number
    if (selectedTeam) selectedTeam->SetSource(detail.team);
    Write(labelRank, Localizer::LTFormat("code.raidofficeviewcontextranking.1", row.rank));
    Write(labelBattlePower, FormatValue(detail.battlePower).Text("N0"));
    if (!detail.actor) return;
    if (repActor) repActor->SetSource(detail.actor);
    if (modelViewer) modelViewer->SetActorRaceType(detail.actor->race, detail.actor->costume).Refresh();
}

}  // namespace game
