/*
 * Lets the player buy towers for a guild war fort. Show fills the list with the tower rows of the
 * balance data and selects the first; a selection updates the details and the price. Buy runs a
 * BuyTowerSequence, which checks the costs, asks the server and adds the new unit to the shared
 * fort record. Once the sequence reports success, the popup refreshes its price and calls the
 * caller's function.
 */
#include "screens/guildwar/UIGuildWarTowerBuyPopup.h"

#include "account/guild/GuildWarDeals.h"
#include "data/BalanceManager.h"
#include "data/GuildWarRecords.h"
#include "data/tables/SoundTables.h"
#include "screens/parts/flow/RequestSequence.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

MEMBERS(UIGuildWarTowerBuyPopup, selectedTowerInfo, towerList, infoPrice)
METHODS(UIGuildWarTowerBuyPopup, OnSelectedTowerListElem, Buy)

namespace {

class BuyTowerSequence : public RequestSequence {
public:
    BuyTowerSequence(const GuildFortressUnitData& tower, Ptr<GuildWarFortressSchema> fortress)
        : _tower(tower), _fortress(std::move(fortress)) {}

protected:
    // The costs come from the same deal that Execute returns, so what is checked and what is
    // booked can't drift apart.
    void PreCheck(ResultCallback report) override { CheckResources(report, GuildWarDeals::BuyTower(_tower).costs); }
    void Execute(ResultCallback report) override {
        // The handler holds the row's address and a share of the fort, not the sequence itself, so
        // it doesn't rely on the sequence still being there.
        Send<GameRequest::BuyGuildWarFotressTower>(report, {_tower.type},
                                                   [tower = &_tower, fortress = _fortress](const auto& answer, int64_t) {
            if (answer.unit) fortress->units.push_back(answer.unit);
            UISoundTable::PlaySound(UISoundType::ManorDefense_Buy);
            return GuildWarDeals::BuyTower(*tower);
        });
    }

private:
    // A reference into the balance rows, which must outlive the sequence and the answer.
    const GuildFortressUnitData& _tower;
    Ptr<GuildWarFortressSchema> _fortress;
};

}  // namespace

void UIGuildWarTowerBuyPopup::Show(const Ptr<GuildWarFortressSchema>& fortress, Func<void()> onBuy) {
    auto* popup = UIPopupBase::Show<UIGuildWarTowerBuyPopup>("Ui/Popup/GuildWar/GuildWarTowerBuyPopup");
    if (!popup) return;
    popup->_fortress = fortress;
    popup->_onBuy = std::move(onBuy);
    List<Ptr<UIGuildFortressUnitInfoSource>> kinds = Empty;
    for (const auto& row : GuildWarRows().units)
        if (row->category == int32_t(GuildFortressUnitCategoryType::Tower))
            kinds.push_back(std::make_shared<UIGuildFortressUnitInfoSource>(GuildFortressUnitContext::Create(row->type)));
    popup->towerList->SetSourceList(kinds).Renew();
    popup->towerList->SelectIndex(0);
}

void UIGuildWarTowerBuyPopup::OnSelectedTowerListElem(UIGuildFortressUnitListElem& elem) {
    if (selectedTowerInfo) selectedTowerInfo->SetSource(elem.Source());
    const GuildFortressUnitData* row = GuildWarRows().FindUnit(elem.Source()->Context->type);
    // Only the first cost is shown, even if a row has several.
    if (infoPrice && row && !row->costs.empty()) infoPrice->SetSource(row->costs[0]);
}
void UIGuildWarTowerBuyPopup::Buy() {
    const auto chosen = towerList->Source();
    if (!chosen) return;
    const GuildFortressUnitData& row = *GuildWarRows().FindUnit(chosen->Context->type);
    std::make_shared<BuyTowerSequence>(row, _fortress)->RunSequence(RequestSequence::ResultCallback{this, [this](bool done) {
        if (!done) return;
        UIAlert::Tell("code.uiguildwartowerbuypopup.1");
        if (infoPrice) infoPrice->Refresh();
        if (_onBuy) _onBuy();
    }});
}

}  // namespace game
