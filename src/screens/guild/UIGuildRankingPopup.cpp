/*
 * Shows the ranking of houses page by page, lets the player visit one of them, and shows the
 * rewards for a place. A page is requested from the server, its ranks are joined with the houses'
 * records and sorted, and a closure handed to the base class puts the rows on the screen. A visit
 * takes along a function that later opens the ranking again at the same tab, page and house. For
 * that the popup keeps the page it shows, and two values that the next request and the next
 * display use up.
 */
#include "screens/guild/UIGuildRankingPopup.h"

#include <utility>

#include "account/guild/GuildApi.h"
#include "account/modes/RankDataSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/World.h"
#include "screens/guild/GuildRequestUtil.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIGuildRankEntryInfo, guildInfo, labelFormatters, switchers)
METHODS(UIGuildRankEntryInfo, OnEvent_VisitClick)
MEMBERS(UIGuildRankEntryList)
MEMBERS(UIGuildRankingPopup, listEntries)
MEMBERS(UIGuildRankRewardPopup, listGuildReward, labelRank)

void UIGuildRankEntryInfo::OnRefresh() {
    if (!Source()) return;
    const UIGuildRankEntry& entry = *Source();
    AnswerLayout([&entry](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::Rank:
                return entry.rank->cachedRank;
            case LabelFormatterValueType::Point:
                return entry.rank->s;
            case LabelFormatterValueType::MonthAndDay: {
                const DateTime day = TimeUtil::GetServerDateTime(entry.timestamp);
                return Localizer::LTFormat("code.uiguildrankentryinfo.1", day.Month(), day.DayOfMonth());
            }
            case LabelFormatterValueType::None:
                break;
        }
        return {};
    }, [&entry](LabelFormatterConditionType condition) {
        // Anything but Always is answered as IsOwn, the one other condition this layout declares.
        // A further condition would need a case of its own here.
        return condition == LabelFormatterConditionType::Always || entry.rank->m == Team().guildId;
    });
    if (guildInfo) guildInfo->SetSource(entry.guild);
}
void UIGuildRankEntryInfo::OnEvent_VisitClick() {
    if (!Source()) return;
    const double now = GetWorld().Clock().time;
    if (Source()->rank->m == Team().guildId) return UIAlert::Refuse("code.uiguildrankentrylistelem.1");
    if (GuildApi::GetCurMemberNum(Source()->guild.get()) == 0) return UIAlert::Refuse("code.uiguildrankentrylistelem.3");
    // Measured from the last try that got through, since refused clicks don't set the time. After
    // one at 10.0, a click at 10.1 is refused and one at 10.25 passes. The initial -1 lets a first
    // click pass even at time 0.
    if (now - prevVisitTryTime < 0.2) return UIAlert::Refuse("code.uiguildrankentrylistelem.2");
    prevVisitTryTime = now;
    // A row that isn't inside the ranking popup has no way back to offer, so the visit gets null.
    const auto* ranking = Object().GetInParent<UIGuildRankingPopup>();
    GuildViewUtil::Visit(Source()->rank->m, ranking ? ranking->WayBack(Source()->rank->m) : nullptr);
}

static constexpr const char* Template = "Ui/Popup/Guild/GuildRankingPopup";

void UIGuildRankingPopup::Show() {
    if (auto* popup = UIPopupBase::Show<UIGuildRankingPopup>(Template)) popup->rankTab->Init("Top");
}
Func<void()> UIGuildRankingPopup::WayBack(const String& house) const {
    // Tab, page and house are captured by value, because this popup may be gone when the function
    // runs.
    return [tab = rankTab->Source(), page = shownPage, house] {
        const auto& stack = ViewLoader::Instance().ViewStack();
        // The reopening is reserved with the topmost view's parameter; without a view or a
        // parameter there is nowhere to leave it, and the ranking stays closed.
        if (stack.empty() || !stack.back()->viewParam) return;
        stack.back()->viewParam->ReserveStartupAction([tab, page, house](ViewBase&) {
            auto* popup = UIPopupBase::Show<UIGuildRankingPopup>(Template);
            if (!popup) return;
            // Page and house are set before Init, so that the first request and the first display
            // find them.
            popup->firstPage = page;
            popup->visited = house;
            popup->rankTab->Init(tab);
        });
    };
}

void UIGuildRankingPopup::RequestPage(bool isTop, int32_t page, int32_t place) {
    // A negative page leaves the choice to the server, unless a way back has left a page here.
    // That one is used once: with firstPage 3, the first such request asks for 3 and the next one
    // for -1.
    if (page < 0) page = std::exchange(firstPage, -1);
    AskServer<GameRequest::GetGuildRankingPaged>(this, {Team().guildId, isTop, page}, [this, place](const auto& answer) {
        // Has to come before the sorting below, which compares cachedRank.
        RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(answer.pageRanks, answer.pageTopRank, answer.page2ndRank);
        // One record stands in for every ranked house that the answer has no record of. Its rows
        // share it, so nothing particular to one house may be written into it; the house's id is
        // read from the rank instead.
        const auto gone = std::make_shared<GuildSchema>();
        gone->name = Localizer::LT("code.uiguildrankingpopup.1");
        gone->desc = Localizer::LT("code.uiguildrankingpopup.2");
        gone->mark = GuildRows().defaultGuildMarks.ValueAt(0);
        List<Ptr<UIGuildRankEntry>> entries = Empty;
        for (const auto& rank : answer.pageRanks) {
            const Ptr<GuildSchema> guild = FindRecord(answer.guilds, &GuildSchema::_id, rank->m);
            entries.push_back(
                std::make_shared<UIGuildRankEntry>(UIGuildRankEntry{rank, guild ? guild : gone, GameClient::Instance().LastTimestamp()}));
        }
        Sort(entries, [](const auto& a, const auto& b) { return a->rank->cachedRank < b->rank->cachedRank; });
        // What the rows need is captured by value, since the answer itself isn't kept. shownPage
        // is set when the page is displayed and not when it arrives, so WayBack takes the page the
        // player sees.
        Arrived(place, PageOf(answer, [this, entries, rank = answer.myRank, total = answer.totalRank, page = answer.page] {
            ShowOwnPlace(rank, total, entries.empty(), true);
            shownPage = page;
            listEntries->SetSourceList(entries).Renew();
            // A house the player comes back from goes before his own, which is looked for only
            // when no other is noted and IsNear holds. Taking the note away keeps later pages from
            // looking for the visited house again.
            const String seen = std::exchange(visited, Empty), sought = seen.empty() && IsNear() ? Team().guildId : seen;
            listEntries->Focus([&sought](UIGuildRankEntryInfo& row) { return row.Source()->rank->m == sought; });
        }));
    }, Again());
}

// ---- what a place is worth ----

void UIGuildRankRewardPopup::Show(int32_t myGuildRank, int32_t totalGuildRank) {
    auto* popup = UIPopupBase::Show<UIGuildRankRewardPopup>("Ui/Popup/Guild/GuildRankRewardPopup");
    if (!popup) return;
    // A rank below 1 means no place and gets a sentence of its own. Other ranks are written with
    // N0, that is, without decimals and with the digits grouped.
    Write(popup->labelRank, myGuildRank < 1 ? Localizer::LT("code.uiguildwarrewardpopup.2")
                                            : Localizer::LTFormat("code.uiguildwarrewardpopup.1", Format("{0:N0}", myGuildRank)));
    if (popup->listGuildReward) popup->listGuildReward->ShowFor(GuildWarRows().guildRankRewardDatas, myGuildRank, totalGuildRank);
}

}  // namespace game
