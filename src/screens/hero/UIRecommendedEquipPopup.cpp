#include "screens/hero/UIRecommendedEquipPopup.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/economy/UILocationInfo.h"
#include "screens/item/UIEquipFilterPopup.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIRecommendedEquipPopup, tabEquipType, listRecommendedEquip, labelHeroName, labelEquipName, texHeroPortrait, switcherIsItemSelected,
        switcherHasEquip)
METHODS(UIRecommendedEquipPopup, OnChangeTab, OnSelectEquip, ShowLocations)

void UIRecommendedEquipPopup::Show(int32_t race, const String& selectedTabStr, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIRecommendedEquipPopup>("Ui/Popup/RecommendedEquipPopup", std::move(callback));
    if (!popup) return;
    popup->_selectedRace = race;
    popup->labelHeroName->SetText(Localizer::LTFormat("code.uirecommendedequippopup.1", ActorDescTool::GetActorName(race)));
    popup->texHeroPortrait->SetPicture(IllustTable::Instance().GetTexture(race));
    popup->RefreshAcquiredItemList();
    popup->BuildItemList();
    popup->listRecommendedEquip->postProcessor = [popup](UIItemListElem& element) {
        element.SetTagActive("Missing", !popup->acquired.Contains(element.Source()->type));
        element.RefreshTags();
    };
    popup->tabEquipType->Init(selectedTabStr);
}

/// In the bag or on anybody; only lamp glass made for one hero counts for him alone.
void UIRecommendedEquipPopup::RefreshAcquiredItemList() {
    const auto take = [this](const Ptr<ItemSchema>& item) {
        const ItemData* data = item && ItemTypeUtil::IsEquipment(item->type) ? item->CachedItemData() : nullptr;
        if (!data || acquired.Contains(item->type)) return;
        if (ItemKindType(data->kindType) == ItemKindType::ElStoneMain && !data->elStoneReqHeroTypes.Contains(_selectedRace)) return;
        acquired.push_back(item->type);
    };
    const TeamSchema& team = Session::Instance().Team();
    for (const auto& item : team.items) take(item);
    for (const auto& hero : team.actors)
        for (const auto& item : hero->GetAllPresetEquips()) take(item);
}

void UIRecommendedEquipPopup::BuildItemList() {
    const ItemBalanceData& rules = *BalanceManager::GetItemBalanceData();
    for (const auto& row : rules.recommendedEquipDatas) {
        if (row->heroType != _selectedRace) continue;
        for (const auto& entry : row->recommEquipList) {
            const ItemData* data = rules.FindItemData(entry->x);
            if (!data) continue;
            const auto item = std::make_shared<ItemSchema>();
            item->type = entry->x;
            item->rarity = data->minRarity;
            item->heroBonus = entry->y;
            _itemSchemas.push_back(item);
        }
        return;
    }
}

void UIRecommendedEquipPopup::OnChangeTab(const String& tabName) {
    EquipFilterContext filter;
    filter.SetEquipType(tabName);
    switcherIsItemSelected->Switch(false);
    listRecommendedEquip->kindTypeFilters = UIEquipFilterPopup::Filter(filter);
    listRecommendedEquip->SetSourceList(_itemSchemas).Renew();
    switcherHasEquip->Switch(listRecommendedEquip->FilteredSourceCount() > 0);
}

void UIRecommendedEquipPopup::OnSelectEquip(UIItemListElem& element) {
    labelEquipName->SetText(ItemDescTool::GetItemName(element.Source()->type));
    switcherIsItemSelected->Switch(true);
}
void UIRecommendedEquipPopup::ShowLocations() {
    if (const Ptr<ItemSchema> item = listRecommendedEquip->Source())
        UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeMaterialCost(item->type, 1));
}

}  // namespace game
