/*
 * Previews an item in one of two ways: as a craft with a given range of potential, or as a piece
 * of the collection whose level and potential can be moved. Open makes the popup and the `about`
 * parameter, which the caller fills before the first refresh. Buttons and sliders lead to SetLevel
 * or SetPotential, which limit the value, store it and call RefreshItemDetail to write everything
 * back to the views. Setting sliders there calls back into the setters, so isRefreshing turns them
 * away meanwhile.
 */
#include "screens/item/UIItemPreviewPopup.h"

#include <algorithm>
#include <cmath>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "text/Localizer.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIItemPreviewPopup, infoItem, infoCraftBuffOpGroup, infoCraft, sliderEquipLevel, sliderEquipPoten, labelEquipLevel,
        labelEquipPotenRate, labelEquipPotenRank, switcherCanChange, switcherByPotenFixed, switcherHasHeroes)
METHODS(UIItemPreviewPopup, LowerLevel, RaiseLevel, SlideLevel, LowerPotential, RaisePotential, SlidePotential, ShowHeroes, FindIt)

UIItemPreviewPopup* UIItemPreviewPopup::Open(const Ptr<ItemSchema>& item) {
    auto* popup = UIPopupBase::Show<UIItemPreviewPopup>("Ui/Popup/Item/ItemPreviewPopup");
    if (!popup) return nullptr;
    // The pointer is kept, not a clone: a hero, level or potential chosen in the popup is written
    // into the very object that was passed in.
    popup->item = item;
    popup->about = std::make_shared<UIItemCraftBuffOpGroupParam>();
    Switch(popup->switcherHasHeroes, !ItemSchemaUtil::FindBonusHeroes(item->type).empty());
    return popup;
}

// The limits are in thousandths, with -1 for none. They must be in `about` before the refresh,
// which hands them to both the card and the option list.
void UIItemPreviewPopup::ShowCraft(const Ptr<ItemSchema>& item, int32_t minPoten, int32_t maxPoten) {
    UIItemPreviewPopup* popup = Open(item);
    if (!popup) return;
    popup->about->minPoten = minPoten;
    popup->about->maxPoten = maxPoten;
    Switch(popup->switcherCanChange, false);
    popup->RefreshItemDetail();
}

void UIItemPreviewPopup::ShowCollected(int32_t itemType, int32_t heroBonus) {
    const ItemBalanceData& rules = ItemRows();
    const ItemData* data = rules.FindItemData(itemType);
    if (!data) return;
    const auto item = std::make_shared<ItemSchema>();
    item->type = itemType;
    item->grade = 1;
    item->count = 1;
    item->rarity = data->minRarity;
    // Starts at the highest level for the rarity; the max keeps an item without enchant levels at
    // 1.
    item->level = std::max(1, rules.FindEnchantMaxLevel(data->minRarity, itemType));
    item->heroBonus = heroBonus;
    UIItemPreviewPopup* popup = Open(item);
    if (!popup) return;
    popup->about->isCollectionBuffOpGroup = true;
    Switch(popup->switcherCanChange, true);
    Switch(popup->switcherByPotenFixed, ItemTypeUtil::HasFixedPotential(itemType));
    // Also does the first refresh, so none is called here. The seed and the item's `ops` are set
    // on the way.
    popup->SetPotential(1);
}

int32_t UIItemPreviewPopup::LevelAt(float slider, int32_t maxLevel) {
    // Rounds to the nearest step: with 10 levels, slider 0.25 gives 9 * 0.25 = 2.25, so 2, and
    // level 3. The ends 0 and 1 give levels 1 and 10. A maximum below 1 still yields level 1.
    return std::clamp(int32_t(std::nearbyint(float(maxLevel - 1) * slider)) + 1, 1, std::max(maxLevel, 1));
}
void UIItemPreviewPopup::SlideLevel() { SetLevel(LevelAt(sliderEquipLevel->Value(), item->CachedMaxLevel())); }
void UIItemPreviewPopup::SlidePotential() { SetPotential(RateAt(sliderEquipPoten->Value())); }

void UIItemPreviewPopup::SetLevel(int32_t level) {
    if (isRefreshing) return;
    item->level = std::clamp(level, 1, std::max(1, item->CachedMaxLevel()));
    RefreshItemDetail();
}
void UIItemPreviewPopup::SetPotential(float newRate) {
    if (isRefreshing) return;
    const bool isFixed = ItemTypeUtil::HasFixedPotential(item->type);
    rate = isFixed ? 1 : std::clamp(std::round(newRate * 1000) / 1000, 0.3f, 1.0f);  // as fine as players read it: steps add up
    // Turns the rate into a 16-bit seed: 0.65 gives 42598. A rate of 1 would give 65536, one too
    // many, hence the clamp. Items with a fixed potential take their seed from the balance data,
    // whatever rate was asked for.
    about->collectionOpSeed = isFixed ? ItemSchemaUtil::MakeItemOpSeeds(ItemRows().itemElStonePotential)
                                      : std::clamp(int32_t(std::nearbyint(rate * 65536)), 0, 65535);
    // The main number on the card is that of a piece with this potential.
    item->ops = {ItemSchemaUtil::MakeOpVal(ItemBuffOpCategoryType::Default, 0, about->collectionOpSeed)};
    RefreshItemDetail();
}

void UIItemPreviewPopup::RefreshItemDetail() {
    isRefreshing = true;
    const auto range = std::make_shared<UIItemInfoParam>();
    range->minEquipmentPoten = about->minPoten;
    range->maxEquipmentPoten = about->maxPoten;
    if (infoItem) infoItem->SetSource(item, range);
    // Only one of the two lists is filled, by mode; the other keeps what it has.
    if (const auto& all = about->isCollectionBuffOpGroup ? infoCraftBuffOpGroup : infoCraft) all->SetSource(item, about);
    const int32_t most = item->CachedMaxLevel();
    // The way back from LevelAt: level 4 of 10 stands at 3/9. With a single level the division
    // would be by zero, so the slider stays at 0.
    if (sliderEquipLevel) sliderEquipLevel->Set(most > 1 ? float(item->level - 1) / float(most - 1) : 0);
    // Undoes RateAt: 0.65 puts the slider in the middle. The 0.3 and 0.7 here must change together
    // with those there and with the lower limit in SetPotential.
    if (sliderEquipPoten) sliderEquipPoten->Set((rate - 0.3f) / 0.7f);
    ShowEnds(Object(), item->level > 1, item->level < most, "Lower", "Raise");
    ShowEnds(Object(), rate > 0.3f, rate < 1, "Weaker", "Stronger");
    if (labelEquipLevel) labelEquipLevel->SetText(Localizer::LTFormat("code.equipcollectionviewcontextcommon.6", item->level));
    Write(labelEquipPotenRate, Format("{0}%", ItemDescTool::BuildItemBuffOpPotentialRate(rate)));
    Write(labelEquipPotenRank, ItemDescTool::BuildItemBuffOpPotentialRankName(ItemRows().CalcItemBuffOpPotentialRank(rate)));
    isRefreshing = false;
}

/// Where the thing can do more for one of them, choosing him shows what.
void UIItemPreviewPopup::ShowHeroes() {
    const ItemData* data = item->CachedItemData();
    const List<int32_t> heroes = ItemSchemaUtil::FindBonusHeroes(item->type);
    // Nobody gets more out of it: the refusal names the one it is reserved for, if there is one.
    if (heroes.empty())
        return data && data->exclusiveRaceType != 0
                   ? UIAlert::Refuse("code.uiiteminfo.1", ActorDescTool::GetActorName(data->exclusiveRaceType))
                   : UIAlert::Refuse("ui.item.suitsnobodymore");
    // Choosing makes sense only if this rarity grants at least one hero option. Otherwise the
    // heroes are merely listed, further down.
    if (data && !data->heroBonusTypes.empty() && ItemRows().FindHeroBonusBuffOpCount(item->type, item->rarity) > 0)
        return UIItemActorCardSelectionPopup::Show(heroes, [popup = Ref(this)](int32_t race) {
            // The popup may be gone by the time a choice arrives, so it is held as a Ref and
            // tested. Race 0 is no choice.
            if (!popup || race == 0) return;
            popup->item->heroes = {race};
            // The bonus depends on the hero, so both change together before the refresh: the
            // option list takes its heading from one and its options from the other.
            popup->item->heroBonus = ItemSchemaUtil::FindHeroBonusFor(popup->item->type, race);
            popup->RefreshItemDetail();
        }, Localizer::LT("code.equipcollectionviewcontextcommon.9"), item->heroes.ValueAt(0));
    UIActorListPopup::Show(Localizer::LT("code.equipcollectionviewcontextcommon.9"),
                           Localizer::LTFormat("code.equipcollectionviewcontextcommon.10", ItemDescTool::GetItemName(item->type)), heroes,
                           nullptr);
}
void UIItemPreviewPopup::FindIt() { UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeItemReward(item)); }

}  // namespace game
