/*
 * Runs the popups for hired hands and for what a place in the ranking pays. Hiring and firing ask
 * the server first and then change the fortress record that the opener passed in; Changed redraws
 * the beds from it and calls the opener back. The hire result reuses the list of beds with a
 * single entry. The reward popup keeps both rank numbers, because OnChangeTabMode needs them each
 * time the tab changes.
 */
#include "screens/guildwar/GuildWarPopups.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/guild/GuildWarDeals.h"
#include "account/hero/ActorDescTool.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/rank/UIRankInfo.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

MEMBERS(UIGuildWarMercenaryListElem, labelName, labelDesc, labelLevel, texPortrait, objStars, gridStars, switcherByIsNull)
MAY_LACK(UIGuildWarMercenaryListElem, labelDesc, labelLevel, gridStars, switcherByIsNull)
MEMBERS(UIGuildWarMercenaryList)
MEMBERS(UIGuildWarMercenaryPopup, mercList, labelFreeCount, hireCost, switcherByHasFreeCount, switcherHasFreePlace)
METHODS(UIGuildWarMercenaryPopup, Hire, OnSelectedMercenaryListElem)
MEMBERS(UIGuildWarMercenaryHireResultPopup, unitList)
MEMBERS(UIGuildWarRewardPopup, tabMode, listReward, labelGuildWarRank, labelGuildWarScore, labelCurHigherRewardAmount,
        labelCurHonorRewardAmount, switcherPaysGlory)
METHODS(UIGuildWarRewardPopup, OnChangeTabMode)

// ---- hired hands ----

void UIGuildWarMercenaryListElem::OnRefresh() {
    // No source, or a type that the table doesn't know, gives null, and the row is then drawn as
    // an empty bed.
    const GuildFortressUnitData* hand = Source() ? GuildWarRows().FindUnit(Source()->type) : nullptr;
    Switch(switcherByIsNull, !hand);
    // Done before the return below, so that a bed that has become free loses its stars. With star
    // = 3 the objects 0, 1 and 2 are shown and the rest hidden.
    for (size_t i = 0; i < objStars.size(); ++i) Show(objStars[i], hand && int64_t(i) < hand->star);
    if (gridStars) gridStars->RepositionLater();
    if (!hand) return;
    Write(labelName, ActorDescTool::GetActorName(hand->raceType));
    Write(labelDesc, ActorDescTool::BuildActorDesc(hand->raceType));
    Write(labelLevel, Format("{0}", hand->level));
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hand->raceType, 0));
}

void UIGuildWarMercenaryPopup::Show(const Ptr<GuildWarFortressSchema>& fortress, Func<void()> callback) {
    auto* popup = UIPopupBase::Show<UIGuildWarMercenaryPopup>("Ui/Popup/GuildWar/GuildWarMercenaryPopup");
    if (!popup) return;
    // Has to be set before Refresh, which reads the fortress without a null check.
    popup->_fortress = fortress;
    popup->_callback = std::move(callback);
    popup->Refresh();
}

void UIGuildWarMercenaryPopup::Refresh() {
    // Units of other categories are left out, and the list is filled up with blank units to
    // maxMercenarySlot: 2 hands and 4 slots give 2 blank beds. A blank one has no id, by which
    // OnSelectedMercenaryListElem knows it.
    List<Ptr<GuildWarFortressUnitSchema>> beds = Empty;
    for (const auto& unit : _fortress->units) {
        const GuildFortressUnitData* row = unit ? GuildWarRows().FindUnit(unit->type) : nullptr;
        if (row && row->category == int32_t(GuildFortressUnitCategoryType::Mercenary)) beds.push_back(unit);
    }
    while (int64_t(beds.size()) < GuildWarRows().maxMercenarySlot) beds.push_back(std::make_shared<GuildWarFortressUnitSchema>());
    if (mercList) mercList->SetSourceList(beds).Renew();

    // Drops below zero once more have been hired than are free: 3 free and 5 hired gives -2. That
    // is why the tests ask for more than 0 rather than for a difference.
    const int32_t all = GuildWarRows().mercenaryFreeHireCount, free = all - _fortress->mercHireCount;
    Switch(switcherByHasFreeCount, free > 0);
    Switch(switcherHasFreePlace, HasFreePlace());
    if (free > 0) Write(labelFreeCount, Localizer::LTFormat("code.uiguildwarmercenarypopup.3", free, all));
    // The first entry of the cost table is the one shown; with an empty table the price stays as
    // it was.
    if (hireCost && !GuildWarRows().mercenaryHireCosts.empty()) hireCost->SetSource(GuildWarRows().mercenaryHireCosts[0]);
}
// The fortress record must be up to date before this is called, since both the redraw and the
// opener may read it.
void UIGuildWarMercenaryPopup::Changed() {
    Refresh();
    if (_callback) _callback();
}

bool UIGuildWarMercenaryPopup::HasFreePlace() const {
    return _fortress->GetUnitCount(GuildFortressUnitCategoryType::Mercenary) < GuildWarRows().maxMercenarySlot;
}
void UIGuildWarMercenaryPopup::Hire() {
    if (!HasFreePlace()) return UIAlert::Refuse("code.uiguildwarmercenarypopup.1");
    // Checked here before the server is asked, with the price for the present number of hires, so
    // a player who can't pay sees what he lacks.
    const GameResources missing =
        GameResourceDataUtil::GetNotAppliableGameResources(GuildWarDeals::Hire(_fortress->mercHireCount).costs, Team(), Now());
    if (!missing.empty()) return GameResourceNotAppliablePopupUtil::Show(missing);
    // The fortress is captured beside the popup, so the record and the team are brought up to date
    // even when the popup has closed before the answer.
    AskServer<GameRequest::HireGuildWarFortressMercenary>(
        {}, [self = Ref<UIGuildWarMercenaryPopup>(this), fortress = _fortress](const auto& answer) {
        // Built from the old count, before mercHireCount is overwritten below; afterwards it would
        // describe the next hire.
        Deal deal = GuildWarDeals::Hire(fortress->mercHireCount);
        deal.costs = answer.costs;  // the day may have changed since the page was opened
        ApplyAnswer(answer, deal);
        fortress->units.push_back(answer.unit);
        fortress->mercHireCount = answer.mercHireCount;
        if (!self) return;
        self->Changed();
        UISoundTable::PlaySound(UISoundType::ManorDefense_Buy);
        UIGuildWarMercenaryHireResultPopup::Show(answer.unit);
    });
}

void UIGuildWarMercenaryPopup::OnSelectedMercenaryListElem(UIGuildWarMercenaryListElem& elem) {
    const auto hand = elem.Source();
    // A bed without an id is free, so there is nobody to let go.
    if (!hand || hand->id.empty()) return;
    // The id is copied into the answer handler, which then doesn't depend on what the row shows
    // when the player says yes.
    AskPlayer(*this, Localizer::LT("code.uiguildwarmercenarypopup.2"), [this, id = hand->id] { Fire(id); });
}
/// Whoever can't be let go stays, and nothing is said about it.
void UIGuildWarMercenaryPopup::Fire(const String& unitId) {
    AskServer<GameRequest::FireGuildWarFortressMercenary>({unitId},
                                                          [self = Ref<UIGuildWarMercenaryPopup>(this), fortress = _fortress, unitId] {
        // Removed by id and not by position, since the units may have changed while the request
        // was under way.
        RemoveRecord(fortress->units, &GuildWarFortressUnitSchema::id, unitId);
        if (self) self->Changed();
    }, Silently());
}

void UIGuildWarMercenaryHireResultPopup::Show(const Ptr<GuildWarFortressUnitSchema>& unit) {
    auto* popup = UIPopupBase::Show<UIGuildWarMercenaryHireResultPopup>("Ui/Popup/GuildWar/GuildWarMercenaryHireResultPopup");
    if (popup && popup->unitList) popup->unitList->SetSourceList({unit}).Renew();
}

// ---- what places are worth ----

void UIGuildWarRewardPopup::Show(int32_t rank, int32_t totalRank, int32_t score) {
    auto* popup = UIPopupBase::Show<UIGuildWarRewardPopup>("Ui/Popup/GuildWar/GuildWarRewardPopup");
    if (!popup) return;
    popup->_guildWarRank = rank;
    popup->_guildWarTotalRank = totalRank;
    // A rank below 1 means that the house has no place, and gets a text of its own instead of a
    // number.
    Write(popup->labelGuildWarRank, rank < 1 ? Localizer::LT("code.uiguildwarrewardpopup.2")
                                             : Localizer::LTFormat("code.uiguildwarrewardpopup.1", Format("{0:N0}", rank)));
    Write(popup->labelGuildWarScore, Localizer::LTFormat("code.uiguildwarrewardpopup.3", Format("{0:N0}", score)));
    // Adds up the upper bounds of the rewards by kind: two Honor entries with a max of 100 and 50
    // show 150. Entries without a point range and other kinds are passed over.
    int64_t honor = 0, glory = 0;
    for (const auto& gen : GuildWarRows().GetRankRewards(rank, totalRank)) {
        if (!gen || !gen->point) continue;
        if (gen->type == int32_t(GameResourceType::Honor)) honor += gen->point->max;
        if (gen->type == int32_t(GameResourceType::GloryCoin)) glory += gen->point->max;
    }
    Write(popup->labelCurHonorRewardAmount, Format("{0:N0}", honor));
    Write(popup->labelCurHigherRewardAmount, Format("{0:N0}", glory));
    Switch(popup->switcherPaysGlory, glory > 0);
    // Comes last, so that a tab change set off by it finds both rank numbers in place.
    if (popup->tabMode) popup->tabMode->Init("Honor");
}

void UIGuildWarRewardPopup::OnChangeTabMode(const String& mode) {
    // An unknown tab name changes nothing, and the list keeps its rows.
    if (!listReward || (mode != "Honor" && mode != "Glory")) return;
    const List<Ptr<RankRewardData>>& rows = mode == "Glory" ? GuildWarRows().higherRankRewardDatas : GuildWarRows().rankRewardDatas;
    listReward->ShowFor(rows, _guildWarRank, _guildWarTotalRank);
}

}  // namespace game
