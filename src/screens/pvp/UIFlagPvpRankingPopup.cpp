#include "screens/pvp/UIFlagPvpRankingPopup.h"

#include <algorithm>

#include "account/modes/FlagPvpDeals.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "arena/LeagueDescTools.h"
#include "core/PlanSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/rank/UIRankInfo.h"
#include "server/AskServer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIFlagPvpRankingPopup, myEntryInfo, listEntries, rankTab, labelMyRankRate, labelTier, switcherNoMyRank, switcherHasPrevPage,
        switcherHasNextPage, switcherRankListRoot, trendDateLabels, trendRankLabels, trendRankPoints, trendRankLines, trendRankGraphRadius)
METHODS(UIFlagPvpRankingPopup, SwitchTab, ShowPrevPage, ShowNextPage, ShowLowerTier, ShowHigherTier)

static Tuple2 TiersOf(const FlagPvpEntrySchema& entry) { return BalanceManager::GetStageBalanceData()->GetFlagPvpTierRange(entry.type); }

void UIFlagPvpRankingPopup::Show(const Ptr<FlagPvpEntrySchema>& entry) {
    auto* popup = UIPopupBase::Show<UIFlagPvpRankingPopup>("Ui/Popup/FlagPvp/FlagPvpRankingPopup");
    if (!popup) return;
    popup->_entry = entry;
    popup->_tier = std::clamp(entry->tier, TiersOf(*entry).x, TiersOf(*entry).y);
    if (popup->rankTab) popup->rankTab->Init("Near");
}

void UIFlagPvpRankingPopup::SwitchTab(const String& tab) {
    _tab = tab;
    if (switcherRankListRoot) switcherRankListRoot->Switch(tab == "Trend" ? "Trend" : "List");
    if (tab == "Trend") return RequestTrend();
    if (Current().Shown()) Refresh();
    else Request(-1);
}
void UIFlagPvpRankingPopup::TurnPage(int32_t step) {
    const Page* shown = _tab == "Trend" ? nullptr : Current().Shown();
    const int32_t wanted = shown ? shown->page + step : -1;
    if (!shown || wanted < shown->minPageIndex || wanted > shown->maxPageIndex)
        return UIAlert::Show(Localizer::LT("code.uiflagpvprankingpopup.6"));
    if (!Current().pages.Find(wanted)) return Request(wanted);
    Current().page = wanted;
    Refresh();
}
void UIFlagPvpRankingPopup::ChangeTier(int32_t step) {
    const Tuple2 tiers = TiersOf(*_entry);
    _tier += step;
    if (_tier < tiers.x) _tier = tiers.y;
    if (_tier > tiers.y) _tier = tiers.x;
    SwitchTab(String(_tab));
}

/// The page that is shown stays until the other one has come.
void UIFlagPvpRankingPopup::Request(int32_t page) {
    GameRequest::GetFlagPvpRankingPaged::Request(
        {_entry->type, _tier, _tab == "Top", page},
        [self = Ref<UIFlagPvpRankingPopup>(this), place = &Current()](GameResponseType type, const Ptr<Page>& answer) {
            if (type != GameResponseType::OK) return false;
            if (!self) return true;
            for (const auto& team : answer->entryTeams)
                if (team) team->SetupServerBulkDatas({.actors = answer->entryRepActors});
            const Page* before = place->Shown();
            if (before && answer->maxPageIndex < before->maxPageIndex) place->pages = {};  // it has become shorter
            place->pages[answer->page] = answer;
            place->page = answer->page;
            self->Refresh();
            return true;
        });
}

void UIFlagPvpRankingPopup::Refresh() {
    const Page* shown = Current().Shown();
    Write(labelTier, FlagPvpDescTool::BuildTierName(_tier));
    if (!shown) return;
    Ptr<FlagPvpEntrySchema> own = _entry;
    if (_entry->tier != _tier) {
        own = std::make_shared<FlagPvpEntrySchema>();
        own->teamId = _entry->teamId;
        own->type = _entry->type;
        own->tier = _tier;
    }
    if (myEntryInfo)
        myEntryInfo->SetSource(own, std::make_shared<UIFlagPvpEntryInfoParam>(Session::Instance().TeamPtr(), shown->totalRank));
    Switch(switcherHasPrevPage, shown->page > shown->minPageIndex);
    Switch(switcherHasNextPage, shown->page < shown->maxPageIndex);
    Switch(switcherNoMyRank, shown->pageEntries.empty());
    const bool isRanked = own->rank > 0 && shown->totalRank > 0;
    const float place = shown->totalRank > 1 ? float(own->rank - 1) / float(shown->totalRank - 1) : 0;
    Write(labelMyRankRate, isRanked ? Localizer::LTFormat("code.uiflagpvprankingpopup.2", place) : String(Empty));
    if (!listEntries) return;
    listEntries->postProcessor = [teams = shown->entryTeams](UIFlagPvpEntryListElem& element) {
        const String& id = element.Source()->teamId;
        const bool isOwn = id == Session::Instance().Team()._id;
        element.SetTagActive("Own", isOwn);
        element.SetParamOnly(
            std::make_shared<UIFlagPvpEntryInfoParam>(isOwn ? Session::Instance().TeamPtr() : FindRecord(teams, &TeamSchema::_id, id), 0));
    };
    listEntries->SetSourceList(shown->pageEntries).Renew();
    if (_tab == "Near")
        listEntries->Focus([](UIFlagPvpEntryListElem& element) { return element.Source()->teamId == Session::Instance().Team()._id; });
}

// ---- how one's place has changed ----

void UIFlagPvpRankingPopup::RequestTrend() {
    if (const List<int32_t>* known = _trends.Find(_tier)) return RefreshTrend(*known);
    AskServer<GameRequest::GetFlagPvpRankingTrend>({_entry->type, _tier},
                                                   [self = Ref<UIFlagPvpRankingPopup>(this), tier = _tier](const auto& answer) {
                                                       if (!self) return;
                                                       self->_trends[tier] = answer.trendRanks;
                                                       if (self->_tier == tier && self->_tab == "Trend")
                                                           self->RefreshTrend(answer.trendRanks);
                                                   });
}
void UIFlagPvpRankingPopup::RefreshTrend(const List<int32_t>& ranks) {
    const int32_t points = int32_t(trendRankPoints.size());
    const int64_t today =
        PlanSchemaUtil::GetPeriodStart(FlagPvpDeals::DataOf(_entry->type)->resetRewardPlan, TimeUtil::GetCurrentServerTick());
    Write(labelTier, FlagPvpDescTool::BuildTierName(_tier));
    Switch(switcherNoMyRank, std::ranges::none_of(ranks, [](int32_t rank) { return rank > 0; }));
    UIRankGraphUtil::Refresh(
        trendRankPoints, trendRankLines, points, trendRankGraphRadius, [&](int32_t i) { return ranks.ValueAt(int64_t(points) - 1 - i); },
        [&](int32_t i, int32_t rank) {
            const DateTime date = TimeUtil::GetServerDateTime(today - (points - 1 - i) * PlanSchemaUtil::OneDay);
            Write(trendDateLabels.ValueAt(i), Localizer::LTFormat("code.uiflagpvprankingpopup.3", date.Month(), date.DayOfMonth()));
            Write(trendRankLabels.ValueAt(i),
                  rank < 1 ? Localizer::LT("code.uiflagpvprankingpopup.4") : Localizer::LTFormat("code.uiflagpvprankingpopup.5", rank));
        });
}

}  // namespace game
