/*
 * Supplies a league's tiers to the ranking popup base. The base decides when a page or a trend is
 * wanted; this class asks the server for it with the current tier and hands the answer back
 * through Arrived or TrendArrived. Ranking returns the tier, so what has come is stored apart for
 * each tier, and a change of tier has to be followed by a reload or another tab. One's own row is
 * drawn at once when the tier changes and again with a shown page, which may bring a new total.
 */
#include "screens/pvp/UIFlagPvpRankingPopup.h"

#include <algorithm>

#include "account/modes/FlagPvpDeals.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "server/AskServer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIFlagPvpRankingPopup, myEntryInfo, listEntries, labelTier)
METHODS(UIFlagPvpRankingPopup, ShowLowerTier, ShowHigherTier)

static Tuple2 TiersOf(const FlagPvpEntrySchema& entry) { return StageRows().GetFlagPvpTierRange(entry.type); }

void UIFlagPvpRankingPopup::Show(const Ptr<FlagPvpEntrySchema>& entry, int32_t lastTier) {
    auto* popup = UIPopupBase::Show<UIFlagPvpRankingPopup>("Ui/Popup/FlagPvp/FlagPvpRankingPopup");
    if (!popup) return;
    popup->_entry = entry;
    // The entry's own tier counts if it is above 0, otherwise lastTier. With tiers 1 to 5, a tier
    // of 0 and no lastTier give 1.
    popup->_tier = std::clamp(entry->tier > 0 ? entry->tier : lastTier, TiersOf(*entry).x, TiersOf(*entry).y);
    // Step 0 writes the tier's name, the own row and the Near tab, and returns before asking for
    // anything.
    popup->ChangeTier(0);
    if (popup->rankTab) popup->rankTab->Init(popup->HasPlace() ? "Near" : "Top");
}
void UIFlagPvpRankingPopup::ChangeTier(int32_t step) {
    const Tuple2 tiers = TiersOf(*_entry);
    _tier += step;
    // Runs round at both ends: with tiers 1 to 5, a step up from 5 gives 6 and so 1, a step down
    // from 1 gives 0 and so 5.
    if (_tier < tiers.x) _tier = tiers.y;
    if (_tier > tiers.y) _tier = tiers.x;
    Write(labelTier, FlagPvpDescTool::BuildTierName(_tier));
    ShowOwn(false);
    if (const auto* around = rankTab ? rankTab->GetTabConfigBySource("Near") : nullptr) game::Show(around->gameObject, HasPlace());
    if (step == 0) return;
    // Near has just been hidden for this tier, so it can't stay the chosen tab.
    if (IsNear() && !HasPlace()) rankTab->Init("Top");
    else Reload();
}
/// Nobody stands around one who has none.
bool UIFlagPvpRankingPopup::HasPlace() const { return _entry->tier == _tier && _entry->rank > 0; }

void UIFlagPvpRankingPopup::RequestPage(bool isTop, int32_t page, int32_t place) {
    AskServer<GameRequest::GetFlagPvpRankingPaged>(this, {_entry->type, _tier, isTop, page},
                                                   [this, place](const Ptr<GameRequest::GetFlagPvpRankingPaged::ResponseData>& answer) {
        for (const auto& team : answer->entryTeams)
            if (team) team->SetupServerBulkDatas({.actors = answer->entryRepActors});
        // The closure holds the answer, so a stored page can be shown again without asking.
        Arrived(place, PageOf(*answer, [this, answer] { ShowEntries(*answer); }));
    }, Again());
}
void UIFlagPvpRankingPopup::RequestTrend(int32_t place) {
    AskServer<GameRequest::GetFlagPvpRankingTrend>({_entry->type, _tier},
                                                   [self = Ref<UIFlagPvpRankingPopup>(this), place](const auto& answer) {
        if (self) self->TrendArrived(place, answer.trendRanks);
    }, Again());
}
int64_t UIFlagPvpRankingPopup::TrendStart() const {
    return PlanSchemaUtil::GetPeriodStart(FlagPvpDeals::DataOf(_entry->type)->resetRewardPlan, Now());
}

void UIFlagPvpRankingPopup::ShowEntries(const GameRequest::GetFlagPvpRankingPaged::ResponseData& page) {
    // The total of a foreign tier says nothing about one's own rank, so the last one from one's
    // own tier is kept.
    if (_entry->tier == _tier) _ownTotal = page.totalRank;
    ShowOwn(page.pageEntries.empty());
    ShowRows<UIFlagPvpEntryInfoParam>(listEntries, page);
}
/// One has a place in one's own league alone.
void UIFlagPvpRankingPopup::ShowOwn(bool isEmpty) {
    Ptr<FlagPvpEntrySchema> own = _entry;
    if (_entry->tier != _tier) {
        own = std::make_shared<FlagPvpEntrySchema>();
        own->teamId = _entry->teamId;
        own->type = _entry->type;
        own->tier = _tier;
    }
    if (myEntryInfo) myEntryInfo->SetSource(own, std::make_shared<UIFlagPvpEntryInfoParam>(Session::Instance().TeamPtr(), _ownTotal));
    ShowOwnPlace(own->rank, _ownTotal, isEmpty);
}

}  // namespace game
